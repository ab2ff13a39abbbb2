/*
 * Prints the list of registered letters in an order picked by the user. The value of the chosen
 * option is itself the list of formulas to sort by, so stampa needs no case for each option: it
 * splits the value, adds the date as the last field and hands the report to the common printing
 * code.
 */
#include "core/window.h"
#include "mail/labels/output/addresses.h"
#include "prints/data/report_printing.h"
#include "ui/fields.h"

// The list that goes to the post office with the registered letters.
class frmStampaDistinta : public Finestra
{
public:
    frmStampaDistinta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void stampa();

    // Each code names the formulas to sort by, before the date.
    CampoOpzioni *m_ordine =
        conNome(u"optOrdinamento"_s, new CampoOpzioni({{u"CAP e Data"_s, u"CAP"_s},
                                                       {u"Destinatario e Data"_s, u"CognomeNew"_s},
                                                       {u"CAP, Destinatario e Data"_s, u"CAP CognomeNew"_s}},
                                                      u"CAP"_s));
};

static const Catalogo::Voce<frmStampaDistinta> voce(u"frmStampaDistinta", Area::Etichette);

frmStampaDistinta::frmStampaDistinta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa Distinta delle raccomandate"_s);
    // The button hides the method of the same name, hence this-> in the call.
    QPushButton *stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { this->stampa(); });
    m_ordine->setMinimumWidth(340); // room for the window's title
    disponi(this,
            Colonna{Gruppo{u"Ordinamento", m_ordine}, Pulsanti{{}, {stampa, uscita(u"SSCommand1"_s, u"&Esci"_s)}}});
}

void frmStampaDistinta::stampa()
{
    Report report = Etichette::distinta(sessione());
    QStringList campi;
    // "CAP CognomeNew" gives +{@CAP} and +{@CognomeNew}; the date that follows orders the letters
    // that are equal in both.
    for (const QString &formula : m_ordine->valore().toString().split(u' '))
        campi << u"+{@%1}"_s.arg(formula);
    report.ordina(campi << u"+{etichette_prenotate.data_sped}"_s);
    Etichette::avvisaScomparsi(sessione(), traValori(u"tipo_posta"_s, {u"R"_s, u"AR"_s}));
    Stampe::stampa(sessione(), report, windowTitle(), true, this);
}
