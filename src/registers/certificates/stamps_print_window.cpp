/*
 * Asks in which order to list the delivered stamps and prints the report. The chosen option's
 * value is converted straight into a Timbri::Ordine, which selects the report file and shapes the
 * query behind it.
 */
#include "core/window.h"
#include "prints/data/report_printing.h"
#include "registers/certificates/stamps.h"
#include "ui/fields.h"

// The list of the stamps that were delivered.
class frmStampaTimbri : public Finestra
{
public:
    frmStampaTimbri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void stampa(Timbri::Ordine ordine);
};

static const Catalogo::Voce<frmStampaTimbri> voce(u"frmStampaTimbri", Area::Albo);

frmStampaTimbri::frmStampaTimbri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa elenco Timbri"_s);
    // The values are the numbers of Timbri::Ordine, not positions in the list: the delivery date
    // stays 3 even where the stamp number, 2, isn't offered. A change to the enum must be repeated
    // here.
    std::vector<std::pair<QString, QString>> ordini{{u"Per cognome, nome"_s, u"0"_s},
                                                    {u"Per numero iscrizione"_s, u"1"_s}};
    if (Timbri::numerati(sessione.edizione))
        ordini.emplace_back(u"Per numero di timbro"_s, u"2"_s);
    ordini.emplace_back(u"Per data di consegna"_s, u"3"_s);
    auto *ordine = conNome(u"ordinamento"_s, new CampoOpzioni(ordini, u"0"_s));
    // The order is read at the click, not when the button is made, so the current choice counts.
    QPushButton *comando =
        pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this, ordine] { stampa(Timbri::Ordine(ordine->valore().toInt())); });
    disponi(this,
            Colonna{Gruppo{u"Ordinamento", ordine}, Pulsanti{{}, {comando, uscita(u"mnuUscita"_s, u"&Uscita!"_s)}}});
    ordine->setMinimumWidth(fontMetrics().averageCharWidth() * 44); // room for the caption
}

void frmStampaTimbri::stampa(Timbri::Ordine ordine)
{
    Report report = Stampe::apriReport(sessione(), Timbri::nomeReport(ordine));
    // Stores qSigilli and offers the report its options, so it has to come between opening the
    // report and printing it.
    Timbri::prepara(sessione(), report, ordine);
    Stampe::stampa(sessione(), report, windowTitle(), true, this);
}
