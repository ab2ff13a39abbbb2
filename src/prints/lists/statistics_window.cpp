/*
 * Shows the counts from Statistiche in two windows, frmstat and frmstat3. Their constructors look
 * at the operation they were opened with, run the queries and pass the results to the shared base
 * class. There riquadro turns one Statistica into a panel with grid, total, chart and buttons, and
 * componi lays out one or two such panels. The counts are taken once, when the window opens, and
 * the buttons work on the chart made then.
 */
#include "core/window.h"
#include "prints/lists/statistics.h"
#include "ui/chart.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

#include <QPrinter>

using Statistiche::Registro;

namespace {

// One or two counts, each as a grid beside its chart.
class FinestraStatistiche : public Finestra
{
protected:
    using Finestra::Finestra;

    // The first or the second; the label stands over the grid.
    Elemento riquadro(int numero, const QString &titolo, const QString &didascalia, const Statistica &statistica);
    void componi(const Elemento &riquadri) { disponi(this, Colonna{riquadri, Pulsanti{{}, {uscita()}}}); }

private:
    Griglia *griglia(int numero, const Statistica &statistica);
    void stampa(const Grafico &grafico);
    void salva(const Grafico &grafico, int numero);
};

Elemento FinestraStatistiche::riquadro(int numero, const QString &titolo, const QString &didascalia,
                                       const Statistica &statistica)
{
    // numero starts at 1 and makes the control names unique within the window: the first panel has
    // Graph1, Grid1 and lbltotale1. The buttons count from 0, so theirs are cmdstampa0, cmdcopia0
    // and cmdfile0.
    auto *grafico = conNome(u"Graph%1"_s.arg(numero), new Grafico(titolo, statistica.voci, statistica.quanti));
    if (statistica.totale <= 10)
        grafico->fissaScala(statistica.totale);
    // Captures by reference because it is used only before riquadro returns. The actions given to
    // the buttons run later, so they hold the chart pointer and the number by value.
    const auto comando = [&](const QString &nome, const QString &testo, const std::function<void()> &azione) {
        QPushButton *nuovo = pulsante(nome + QString::number(numero - 1), testo, azione);
        // With nobody counted the chart is hidden, and there is nothing to print, copy or save.
        nuovo->setEnabled(statistica.totale > 0);
        return nuovo;
    };
    const auto copia = [this, grafico] {
        dialogo().copia(grafico->immagine());
        dialogo().mostra(u"Il grafico è stato copiato negli appunti!"_s);
    };
    const Gruppo gruppo(
        titolo,
        Fila{Colonna{new Scritta(didascalia), griglia(numero, statistica),
                     Fila{u"Totale:",
                          conNome(u"lbltotale%1"_s.arg(numero), new Scritta(QString::number(statistica.totale))),
                          Spazio{}},
                     Fila{comando(u"cmdstampa"_s, u"Stampa"_s, [this, grafico] { stampa(*grafico); }),
                          comando(u"cmdcopia"_s, u"Copia"_s, copia),
                          comando(u"cmdfile"_s, u"Salva"_s, [this, grafico, numero] { salva(*grafico, numero); })}},
             grafico});
    // Comes after the chart has been placed in the group, because in Qt a widget shown without a
    // parent opens as a window of its own.
    grafico->setVisible(statistica.totale > 0);
    return gruppo;
}

Griglia *FinestraStatistiche::griglia(int numero, const Statistica &statistica)
{
    auto *nuova =
        conNome(u"Grid%1"_s.arg(numero),
                new Griglia({{u"voce"_s, u"Descrizione"_s, 24},
                             {.chiave = u"quanti"_s, .titolo = u"Numero"_s, .larghezza = 12, .centrata = true}}));
    // Label and count are paired by position, so quanti needs at least as many entries as voci.
    QList<QVariantList> righe;
    for (qsizetype i = 0; i < statistica.voci.size(); ++i)
        righe << QVariantList{statistica.voci[i], statistica.quanti[i]};
    mostraValori(*nuova, db(), righe);
    // Must follow the filling: the length of the vertical header is the sum of the row heights.
    // Header, rows and frame together give a height at which the whole grid fits.
    nuova->setFixedSize(nuova->fontMetrics().averageCharWidth() * 46, nuova->horizontalHeader()->sizeHint().height()
                                                                          + nuova->verticalHeader()->length()
                                                                          + 2 * nuova->frameWidth());
    return nuova;
}

void FinestraStatistiche::stampa(const Grafico &grafico)
{
    // Owned here until the method ends, so the printer outlives the drawing.
    const std::unique_ptr<QPrinter> stampante = dialogo().apriStampante();
    proseguiSe(dialogo().scegliStampante(*stampante, 1));
    grafico.stampa(*stampante);
}

void FinestraStatistiche::salva(const Grafico &grafico, int numero)
{
    // The name depends on the panel alone, so the first panel of either window is saved as
    // GRAF1.BMP in the same folder.
    const QString nome = u"GRAF%1.BMP"_s.arg(numero);
    const QString cartella = sessione().cartelle.stampe();
    // Folder and name are joined as they are, so the folder must already end with a separator.
    grafico.salva(cartella + nome);
    dialogo().mostra(u"Salvato grafico come %1\n(%2)"_s.arg(nome, QDir::toNativeSeparators(cartella)));
}

// By status and by age: the Ravi, the Elenco Speciale (operation PE) or the trainees (PP).
class frmstat : public FinestraStatistiche
{
public:
    frmstat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraStatistiche(sessione, apertura, padre)
    {
        const Clessidra attesa;
        // The trainees have fixed wording; the other registers build theirs from the edition's
        // words for its professionals, hence the early return.
        if (apertura.operazione == u"PP") {
            mostra(Registro::Praticanti, u"Registro dei Praticanti"_s, u"Registro Praticanti"_s, u"Praticanti"_s,
                   u"Praticanti iscritti al Registro"_s);
            return;
        }
        // Any operation other than PP and PE shows the Ravi.
        const bool elenco = apertura.operazione == u"PE";
        const QString nome = elenco ? u"Elenco Speciale"_s : u"Ravi"_s;
        const Edizione &edizione = sessione.edizione;
        mostra(elenco ? Registro::ElencoSpeciale : Registro::Ravi, nome + u' ' + edizione.professionisti,
               nome + u' ' + edizione.professionistiBreve, edizione.professionistiBreve,
               edizione.professionisti + u" iscritti all'"_s + nome);
    }

private:
    // nome goes into the window title and breve over the first grid; iscritti and chi do the same
    // for the title and label of the age panel.
    void mostra(Registro registro, const QString &nome, const QString &breve, const QString &chi,
                const QString &iscritti)
    {
        // Must come before the panels: the first one takes its heading from windowTitle().
        setWindowTitle(u"Statistica "_s + nome);
        componi(Colonna{riquadro(1, windowTitle(), breve, Statistiche::perStato(db(), registro)),
                        riquadro(2, u"Statistica "_s + iscritti + u" per fasce d'età"_s,
                                 chi + u" iscritti con un'età compresa tra:"_s,
                                 Statistiche::perEta(db(), registro, dialogo().oggi()))});
    }
};

// By seniority, or by sex (operation SS).
class frmstat3 : public FinestraStatistiche
{
public:
    frmstat3(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraStatistiche(sessione, apertura, padre)
    {
        const Clessidra attesa;
        const QString &chi = sessione.edizione.professionisti;
        const QString ravi = u"Ravi "_s + chi;
        // Any operation but SS leads here, with a single panel. Seniority is counted on the Ravi,
        // so the trainees have no panel.
        if (apertura.operazione != u"SS") {
            setWindowTitle(u"Statistica Anzianità d'Iscrizione "_s + chi);
            componi(
                riquadro(1, u"Statistica Anzianità d'Iscrizione "_s + ravi, ravi, Statistiche::perAnzianita(sessione)));
            return;
        }
        setWindowTitle(u"Statistiche Maschi-Femmine "_s + chi + u"/Praticanti"_s);
        // Two separate counts, so each panel has its own total and its own buttons.
        componi(Colonna{riquadro(1, u"Maschi/Femmine "_s + ravi, ravi, Statistiche::perSesso(db(), Registro::Ravi)),
                        riquadro(2, u"Maschi/Femmine Registro Praticanti"_s, u"Registro Praticanti"_s,
                                 Statistiche::perSesso(db(), Registro::Praticanti))});
    }
};

// Both classes are local to this file, so the rest of the program can reach them only through
// entries such as these.
const Catalogo::Voce<frmstat> voce(u"frmstat", Area::Statistiche);
const Catalogo::Voce<frmstat3> voce3(u"frmstat3", Area::Statistiche);

} // namespace
