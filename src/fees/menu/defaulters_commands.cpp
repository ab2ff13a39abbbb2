/*
 * Carries out the menu commands of the defaulters' list: reminders, merged letters, export,
 * reminder states and disciplinary proceedings. sollecita works on the current row, the others
 * mostly on the marked ones. Merging and exporting both pass through datiSegnati, which stops when
 * the amounts on screen are out of date. After a letter the new state is stored only if the user
 * agrees, and the grid is then updated in place from the states handed back.
 */
#include "fees/common/marks.h"
#include "fees/menu/defaulters_grid.h"
#include "fees/reminders/file_check.h"
#include "fees/reminders/reminder_letter.h"
#include "fees/reminders/reminder_merge.h"
#include "letters/engine/college_fields.h"
#include "letters/engine/letter_templates.h"
#include "letters/engine/show_document.h"
#include "registers/lists/defaulter_procedures.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

namespace Quote {

namespace {

// Position in unioni of the entry that lets the user choose a document. The three before it are
// used as numbers too: the position picks the template SU_Sollecito0 to SU_Sollecito2, and one
// more than it is the state stored afterwards, so their order can't change alone.
constexpr int documentoScelto = 3;
const QStringList unioni{
    u"Stampa unione Sollecito Provvisorio (SU_Sollecito0)"_s, u"Stampa unione Sollecito Definitivo (SU_Sollecito1)"_s,
    u"Stampa unione Provvedimento Disciplinare (SU_Sollecito2)"_s, u"Stampa unione (Apri documento)"_s};

DocumentoWord documentoPrincipale(const Sessione &sessione, int quale)
{
    if (quale != documentoScelto)
        return ModelliLettera::apri(sessione, u"SU_Sollecito%1.doc"_s.arg(quale));
    const QString file =
        sessione.dialogo.apriFile(u"Apri documento Word per Stampa unione"_s, sessione.cartelle.stampe(),
                                  u"Documento di Word (*.doc *.docx);;Modello di documento (*.dot *.dotx)"_s);
    // Closing the file dialog without a choice ends the whole command here.
    proseguiSe(!file.isEmpty());
    return ModelliLettera::apriFile(sessione, file);
}

} // namespace

QAction *ElencoMorosi::voce(QMenu *menu, const QString &nome, const QString &testo, const std::function<void()> &azione)
{
    QAction *nuova = m_finestra.azione(nome, testo, azione);
    // The entry copies the menu's state at this moment, so a menu that is to be disabled must be
    // so before it is filled.
    nuova->setEnabled(menu->isEnabled());
    menu->addAction(nuova);
    return nuova;
}

void ElencoMorosi::aggiungiSolleciti(QMenu *stampe)
{
    // The number is both the kind of letter to print and the state recorded once it is sent.
    voce(stampe, u"solleciti_prov"_s, u"&Sollecito provvisorio"_s, [this] { sollecita(1); });
    voce(stampe, u"solleciti_def"_s, u"Sollecito &definitivo"_s, [this] { sollecita(2); });
    voce(stampe, u"StampaProvvDisciplinare"_s, u"Sollecito di&sciplinare"_s, [this] { sollecita(3); });
}

void ElencoMorosi::aggiungiStrumenti(QMenu *strumenti)
{
    const QStringList stati{u"Nessun Sollecito"_s, u"Sollecito Provvisorio"_s, u"Sollecito Definitivo"_s};
    for (int i = 0; i < stati.size(); ++i) {
        // Here the position is itself the state to store: 0 clears the reminder, 1 is provisional
        // and 2 final.
        m_perAnno << voce(strumenti, u"mnuStrumentiAssegna%1"_s.arg(i), u"Assegna %1 alla selezione"_s.arg(stati[i]),
                          [this, i] { assegna(i, false); });
    }
    strumenti->addSeparator();
    for (int i = 0; i < unioni.size(); ++i)
        m_unioni << voce(strumenti, u"mnuStrumentiStampaUnione%1"_s.arg(i), unioni[i], [this, i] { unisci(i); });
    m_esporta = voce(strumenti, u"mnuStrumentiStampaUnione4"_s, u"Esporta in Excel"_s, [this] { esporta(); });
    // A mere switch: choosing it runs nothing, and unisci reads whether it is ticked when it
    // merges.
    m_automatica = voce(strumenti, u"mnuStrumentiStampaUnioneAutomatica"_s, u"Stampa unione automatica"_s, [] {});
    m_automatica->setCheckable(true);
    m_automatica->setChecked(true);
    strumenti->addSeparator();
    // The entry is added for everybody but shown for one client code only.
    voce(strumenti, u"mnuControlloMorosi"_s, u"Controllo Morosi"_s, [this] {
        controlla();
    })->setVisible(m_finestra.sessione().collegio.codiceCliente == u"QZA-15");
    m_disciplinare = voce(strumenti, u"mnuStrumentiDisciplinare"_s, u"Istruisci procedimento disciplinare"_s,
                          [this] { disciplinare(); });
}

void ElencoMorosi::assegna(int stato, bool dopoLettera)
{
    const Clessidra attesa;
    const QList<int> stati = AssegnaStatoSollecito(m_finestra.db(), righeSegnate(*m_griglia), stato, dopoLettera);
    ModelloGriglia *righe = m_griglia->modello();
    // Matches states to rows by position alone, so righeSegnate and segnate() must go through the
    // marked rows in the same order, with one state for each.
    for (int i = 0; const int riga : righe->segnate())
        righe->imposta(riga, u"sollecito"_s, stati[i++]);
}

void ElencoMorosi::sollecita(int tipo)
{
    const Sessione &sessione = m_finestra.sessione();
    const std::optional<Record> moroso = m_griglia->corrente();
    esigi(moroso.has_value(), u"Non è stato selezionato alcun moroso!"_s, {}, Icona::Avviso);
    const std::optional<Sollecito> sollecito = StampaSollecito(sessione, *moroso, tipo);
    if (!sollecito) {
        // The list is read again before the message is shown. moroso is a copy taken earlier, so
        // the name is still at hand even if the row has gone.
        rileggi(); // he has paid since it was read
        esigi(false, u"%1 non ha nulla da pagare: nessun sollecito."_s.arg(moroso->testo(u"debitore").simplified()), {},
              Icona::Informazione);
    }
    if (!sollecito->giaStampato.isEmpty())
        sessione.dialogo.mostra(sollecito->giaStampato, Icona::Informazione, u"Attenzione!"_s);
    CampiEnte::avvisaSeVacante(sessione, sollecito->lettera.documento(), Firma::SegretarioEPresidente);
    // Drops the last four characters of the template's name, as in SU_Sollecito1.doc, to give the
    // document its title.
    mostraDocumento(sessione, sollecito->lettera.documento(), sollecito->lettera.modello().chopped(4));
    // Who may not modify isn't asked; the letter has been shown, but no state is stored.
    if (!modifica() || !sessione.dialogo.conferma(u"Vuoi memorizzare l'invio del sollecito?"_s, u"Conferma"_s))
        return;
    // The reminder may cover several years, each with its state; the row has room for one and
    // shows the first.
    const QList<int> stati = AssegnaStatoSollecito(sessione.db, sollecito->anni, tipo, true);
    m_griglia->modello()->imposta(m_griglia->rigaCorrente(), u"sollecito"_s, stati.front());
}

DatiSolleciti ElencoMorosi::datiSegnati(const QString &titolo)
{
    const LottoSolleciti lotto = m_pannello->lotto();
    const std::vector<Record> morosi = righeSegnate(*m_griglia);
    esigi(!morosi.empty(), u"Selezionare almeno una riga"_s, {}, Icona::Avviso, titolo);
    const auto stato = [](const Record &moroso) { return moroso.intero(u"sollecito"); };
    // Counts the rows in the same state as the first: with states 1, 1 and 2 that makes 2 out of
    // 3, so the user is asked whether one letter suits them all. When the years are grouped the
    // question is skipped.
    if (!lotto.anniRaggruppati && std::ranges::count(morosi, stato(morosi.front()), stato) != std::ssize(morosi)) {
        proseguiSe(m_finestra.dialogo().conferma(u"Attenzione!\nSono stati selezionati nominativi con stati di "
                                                 "avanzamento sollecito diversi.\nVuoi procedere con questo modello "
                                                 "di stampa?"_s,
                                                 titolo, Icona::Avviso));
    }
    const Clessidra attesa;
    // Compares the marked rows with the amounts of today, so that no letter or sheet is made from
    // old figures. If they differ, the list is refreshed and the command stops; the user has to
    // look at it and start again.
    if (!importiAttuali(m_finestra.sessione(), m_filtri, morosi)) {
        rileggi();
        esigi(false,
              u"Le quote di alcuni nominativi selezionati sono cambiate e l'elenco è stato aggiornato: "
              "controllarlo e ripetere l'operazione."_s,
              {}, Icona::Avviso, titolo);
    }
    return datiSolleciti(m_finestra.sessione(), morosi, lotto);
}

// The list may hold all dues, not only those still open.
void ElencoMorosi::escludiChiHaPagato(const QString &titolo)
{
    ModelloGriglia *righe = m_griglia->modello();
    int pagati = 0;
    {
        // Without the block each row unmarked would send its own signal. The inner braces matter:
        // the blocker must be gone before segniCambiati is emitted below, or that signal would be
        // lost as well.
        const QSignalBlocker unaVoltaSola(righe);
        for (const int riga : righe->segnate()) {
            if (righe->record(riga).euro(u"ImportoDaVersare") > Euro())
                continue;
            righe->segna(riga, false);
            ++pagati;
        }
    }
    if (pagati == 0)
        return;
    // The grid heard nothing while the signals were blocked, so it has to be told to repaint.
    m_griglia->viewport()->update();
    emit righe->segniCambiati();
    m_finestra.dialogo().mostra(u"Righe senza nulla da pagare, tolte dalla selezione: %1"_s.arg(pagati),
                                Icona::Informazione, titolo);
}

void ElencoMorosi::unisci(int quale)
{
    const Sessione &sessione = m_finestra.sessione();
    // Comes before datiSegnati, which refuses an empty selection: if everybody marked has paid,
    // the command ends there. For a document of the user's own choice, rows with nothing to pay
    // stay marked.
    if (quale != documentoScelto)
        escludiChiHaPagato(unioni[quale]);
    const DatiSolleciti dati = datiSegnati(unioni[quale]);
    const DocumentoWord principale = documentoPrincipale(sessione, quale);
    CampiEnte::avvisaSeVacante(sessione, principale, Firma::SegretarioEPresidente);
    {
        const Clessidra attesa;
        sessione.dialogo.mostraDocumento(unisciSolleciti(sessione, principale, dati, m_automatica->isChecked()));
    }
    // A chosen document says nothing about which reminder it was, so it never changes the state.
    // For the others the state is one above the position: SU_Sollecito1 stores 2.
    if (quale != documentoScelto
        && sessione.dialogo.conferma(u"Vuoi aggiornare lo stato di avanzamento dei solleciti?"_s, unioni[quale]))
        assegna(quale + 1, true);
}

void ElencoMorosi::esporta()
{
    // Collected before the file name is asked for, so a refused selection doesn't put the user
    // through the save dialog first.
    const DatiSolleciti dati = datiSegnati(m_esporta->text());
    const QString file = fileDaSalvare(m_finestra.dialogo(), u"Salva elenco su Microsoft Excel"_s, u"Elenco.xls"_s,
                                       u"Foglio di Microsoft Excel (*.xls)"_s);
    const Clessidra attesa;
    ExportExcel(dati, file);
}

void ElencoMorosi::controlla()
{
    const QString file = m_finestra.dialogo().apriFile(u"Apri documento contenente i nominativi"_s, {},
                                                       u"File CSV (*.csv);;Documento di Testo (*.txt)"_s);
    proseguiSe(!file.isEmpty());
    // The inner function confines the wait cursor to the check itself; it is gone by the time the
    // message appears. An empty result means that no defaulters were found.
    const std::optional<QString> elenco = [&] {
        const Clessidra attesa;
        return controllaMorosi(m_finestra.sessione(), file);
    }();
    m_finestra.dialogo().mostra(elenco ? u"File %1 generato correttamente."_s.arg(QDir::toNativeSeparators(*elenco))
                                       : u"Non sono stati rilevati professionisti morosi."_s);
}

void ElencoMorosi::disciplinare()
{
    proseguiSe(m_finestra.dialogo().conferma(
        u"Confermi la generazione della procedura disciplinare per i morosi selezionati?"_s));
    ProcedimentoMorosi procedimento;
    for (const Record &moroso : righeSegnate(*m_griglia)) {
        // Proceedings are opened by member number, so rows without one are passed over. Nothing is
        // stored here: the numbers and their years are handed to frmDisciplinare.
        if (!moroso.nullo(u"cd_matr"))
            procedimento.morosi.push_back({moroso.intero(u"cd_matr"), moroso.testo(u"anni")});
    }
    Catalogo::apri(m_finestra.sessione(), u"frmDisciplinare"_s, {.classe = u"C"_s, .dati = procedimento}, &m_finestra);
}

} // namespace Quote
