/*
 * Turns the ticked people, or a workbook named by the user, into letters, PDFs, an address sheet
 * or an export. The actions on ticked people start from lotto(), which reads the form and the
 * records of the grid at that moment. The two PDF generators ask for the outputs through
 * uscitePdf() before they work and end in concludi(), which forwards the documents or tells where
 * they are. The code after esigi() and proseguiSe() counts on their condition being true.
 */
#include "letters/multiple/multiple_window.h"

#include "letters/engine/college_fields.h"
#include "letters/engine/letter_templates.h"
#include "letters/engine/show_document.h"
#include "letters/multiple/merge.h"
#include "letters/multiple/pdf_tools.h"
#include "letters/multiple/pension_export.h"
#include "letters/multiple/summary.h"
#include "platform/values/long_work.h"
#include "prints/data/user_report.h"
#include "registers/lists/deceased.h"
#include "ui/progress.h"

// What the window of the multiple prints makes of the people who are ticked.
namespace StampeMultiple {

namespace {

// A template for groups gives dozens of them, and each takes the desk a moment to open.
void mostraTutti(const Sessione &sessione, const std::vector<DocumentoWord> &documenti, const QString &titolo)
{
    // The progress counts documents already opened, so it stands at 0 while the first one opens.
    LavoroLungo lavoro(u"Apertura dei documenti"_s, int(documenti.size()));
    for (int aperti = 0; const DocumentoWord &documento : documenti) {
        lavoro.vaiA(aperti++);
        mostraDocumento(sessione, documento, titolo);
    }
}

} // namespace

Lotto frmStampeMultiple::lotto() const
{
    // The values go in by position and must follow the order of the fields of Lotto; the people
    // are added below.
    Lotto lotto{m_classe, {}, m_profilo->codice().toInt(), m_data->data(), m_protocollo->testo()};
    // An empty field leaves progressivo unset and RigaPersona then writes no running number.
    // Converting the empty text would give 0, and the letters would be numbered 0, 1, 2.
    if (!m_progressivo->testo().isEmpty())
        lotto.progressivo = m_progressivo->testo().toInt();
    const QList<int> segnate = m_elenco->modello()->segnate();
    LavoroLungo lavoro(u"Lettura dei nominativi"_s, int(segnate.size()));
    for (const int riga : segnate) {
        lavoro.vaiA(int(lotto.persone.size()));
        lotto.persone.push_back(m_elenco->modello()->record(riga));
    }
    esigi(!lotto.persone.empty(), u"Nessuna anagrafica selezionata!"_s);
    return lotto;
}

Lotto frmStampeMultiple::destinatari() const
{
    Lotto scelti = lotto();
    // The search for deaths goes by the keys of members, and a trainee's key may also be that of a
    // member.
    if (scelti.praticanti())
        return scelti;
    QVariantList membri;
    for (const Record &persona : scelti.persone)
        membri << persona.valore(u"cd_matr");
    // The map is keyed by cd_matr: with 12, 15 and 18 ticked and 15 in the map, 12 and 18 stay in
    // the batch.
    const QMap<int, QString> deceduti = Deceduti::traScelti(db(), membri);
    std::erase_if(scelti.persone, [&](const Record &uno) { return deceduti.contains(uno.intero(u"cd_matr")); });
    Deceduti::nomina(sessione(), deceduti);
    return scelti;
}

void frmStampeMultiple::stampaUnione()
{
    const UsciteDocumenti uscite = m_uscite->scelte();
    // motivoScelto() fills m_modelli and the list together, so the index fits both. With nothing
    // chosen it is -1, which at() refuses with an exception; adatta() keeps the button off in that
    // case.
    const Modello &modello = m_modelli.at(size_t(m_stampe->currentIndex()));
    // Comes before the people are read, so that a vacant office is known before any letter is
    // made.
    CampiEnte::avvisaSeVacante(
        sessione(), ModelliLettera::apri(sessione(), modello.catalogo() ? modello.involucro() : modello.file),
        Firma::SegretarioEPresidente);
    // A template with catalogo() gets everyone who is ticked, the deceased included; the others go
    // through destinatari().
    const Lotto scelti = modello.catalogo() ? lotto() : destinatari();
    // On this way no document is opened on the screen, and the wish for paper is handed to
    // unisciInPdf(). Otherwise the documents are opened first and then printed if the box is
    // ticked.
    if (uscite.richiedonoPdf())
        return Stampe::inoltraDocumenti(sessione(), unisciInPdf(sessione(), modello, scelti, m_suCarta->isChecked()),
                                        uscite, this);
    const std::vector<DocumentoWord> documenti = unisci(sessione(), modello, scelti);
    mostraTutti(sessione(), documenti, modello.nome());
    if (m_suCarta->isChecked())
        stampaSuCarta(sessione(), documenti);
}

void frmStampeMultiple::mostraFoglio()
{
    const Lotto scelti = lotto();
    const Clessidra attesa;
    dialogo().mostraDocumento(foglioIndirizzi(sessione(), scelti));
}

void frmStampeMultiple::stampaRiepilogo()
{
    const Clessidra attesa;
    // Takes no account of the ticks: it needs just the first date, and motivoScelto() enables its
    // button for the mode Deliberate with the type Tutti alone.
    mostraDocumento(sessione(), riepilogoDelibera(sessione(), criteri().dal).documento(), u"Riepilogo"_s);
}

void frmStampeMultiple::esportaPerLaCassa()
{
    const Lotto scelti = lotto();
    const QString percorso = dialogo().salvaFile(m_cassa->text(), u"Inarcassa.xls"_s, u"Foglio Excel (*.xls)"_s);
    if (percorso.isEmpty())
        return;
    {
        // The braces end the wait before the message below, which needs the user.
        const Clessidra attesa;
        esportaInarCassa(sessione(), scelti, percorso);
    }
    dialogo().mostra(u"File %1 generato correttamente!"_s.arg(QDir::toNativeSeparators(percorso)));
}

UsciteDocumenti frmStampeMultiple::uscitePdf() const
{
    const UsciteDocumenti uscite = m_uscite->scelte();
    // With no output chosen the files would merely lie in a folder, so he has to confirm;
    // otherwise the first half of the condition holds and no question is put.
    proseguiSe(
        !uscite.nessuna()
        || dialogo().conferma(u"Non è stata inserita nessuna opzione successiva alla generazione del PDF, continuo?"_s,
                              {}, Icona::Avviso));
    return uscite;
}

void frmStampeMultiple::generaDaReport()
{
    const UsciteDocumenti uscite = uscitePdf();
    const Lotto scelti = lotto();
    // The catalogue is opened for an operation made of a prefix and the class, so trainees get
    // DUV_P.
    const Passaggio scelta =
        Catalogo::apri(sessione(), u"frmStampeUtenteElenco"_s, {.operazione = u"DUV_"_s + m_classe}, this);
    if (!scelta.confermato)
        return;
    const QString &nome = scelta.dati.come<ReportUtente>().NomeFile;
    const QString report = sessione().cartelle.trovaFileStampa(nome);
    // trovaFileStampa() gives an empty path for a report that it can't find; this stops before the
    // user is asked to confirm.
    esigi(!report.isEmpty(), u"Manca il file "_s + nome);
    proseguiSe(dialogo().conferma(u"Confermi la generazione degli allegati per l'elenco selezionato?"_s));
    concludi(pdfDaReport(sessione(), report, scelti), uscite);
}

// The first time it only shows where the two files are named.
void frmStampeMultiple::generaDaFoglio()
{
    if (m_personalizzata->isHidden()) {
        m_riquadroStampa->hide();
        m_personalizzata->show();
        m_fileModello->setFocus();
        // The panel is visible now, so adatta() turns off the controls that work on ticked people.
        return adatta();
    }
    const UsciteDocumenti uscite = uscitePdf();
    // The people come from the rows of the workbook, not from the grid, so nobody need be ticked.
    concludi(pdfDaFoglio(sessione(), m_fileModello->testo(), m_fileDati->testo()), uscite);
}

void frmStampeMultiple::concludi(const Protocollo::DocumentiInUscita &documenti, const UsciteDocumenti &uscite)
{
    if (!uscite.nessuna())
        return Stampe::inoltraDocumenti(sessione(), documenti, uscite, this);
    // The folder named is that of the first document. The test for an empty list has to come
    // first, as front() needs an element.
    const QFileInfo primo(documenti.empty() ? Cartelle::temporanea() : documenti.front().FileDocumento);
    dialogo().mostra(u"PDF generati nella cartella %1: %2"_s.arg(QDir::toNativeSeparators(primo.path()),
                                                                 QString::number(documenti.size())));
}

} // namespace StampeMultiple
