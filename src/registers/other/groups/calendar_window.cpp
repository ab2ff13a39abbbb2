/*
 * Edits the meetings of one working group and prints the convocation for the one selected.
 * MascheraElenco runs the list and the editing by the rules that regole returns, and calls back
 * into this window. Date and time have a box each but share the column cd_data: mostra splits the
 * stored value, completa joins it again before the save, and colora marks in the meantime what
 * cannot be read.
 */
#include "core/list_editor.h"
#include "letters/engine/show_document.h"
#include "registers/common/people/web_flag.h"
#include "registers/other/groups/convocation.h"

// The meetings of the group whose code is the key, each with its agenda and its letter of convocation.
class frmRelazGrup : public Finestra
{
public:
    frmRelazGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    QTime ora() const; // invalid when the box holds none
    QDateTime registrata();
    void mostra();
    void colora();
    void completa(QVariantMap &valori);
    void elimina();
    void StampaConvocazione();

    CampoData *m_data = conNome(u"mskData"_s, new CampoData);
    CampoTesto *m_ora = conNome(u"mskOra"_s, new CampoTesto(5));
    QPushButton *m_stampa = pulsante(u"cmdGestione3"_s, u"S&tampa"_s, [this] { StampaConvocazione(); });
    MascheraElenco m_riunioni;
};

static const Catalogo::Voce<frmRelazGrup> voce(u"frmRelazGrup", Area::Gruppi);

frmRelazGrup::frmRelazGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_riunioni(this, regole())
{
    setWindowTitle(u"Relazioni/Calendario Gruppo di Lavoro"_s);
    m_data->segnaObbligatorio(true);
    m_ora->accetta(u"[0-9.:]*"_s);
    const Colonna contenuto{
        Intestazione{{u"Gruppo", apertura.nominativo}},
        m_riunioni.elenco(),
        Modulo{{u"&Data", Fila{m_riunioni.inModifica(m_data), etichetta(u"&Ora"_s, m_ora), m_riunioni.inModifica(m_ora),
                               Spazio{}}},
               {u"&Note", m_riunioni.campi().crea<CampoMemo>(u"cd_note"_s, u"txtNote"_s)}},
        m_riunioni.pulsanti(
            {m_riunioni.comeModifica(pulsante(u"cmdGestione2"_s, u"&Elimina"_s, [this] { elimina(); })), m_stampa}),
    };
    disponi(this, contenuto);
    for (const QLineEdit *casella : std::initializer_list<const QLineEdit *>{m_data, m_ora})
        quando(casella, &QLineEdit::editingFinished, [this] { colora(); });
    m_riunioni.avvia();
}

MascheraElenco::Regole frmRelazGrup::regole()
{
    // The group's code ties everything together: it owns the rows of gruppi_calendario, names the
    // record of gruppi that is locked, and goes to FlagWeb. It is copied into the lambda, which
    // outlives this method.
    const int gruppo = apertura().cdMatr;
    return {
        .area = Area::Gruppi,
        .tabella = {.nome = u"gruppi_calendario"_s,
                    .proprietario = {{u"cd_gruppo"_s, gruppo}},
                    .ordine = u"cd_data"_s,
                    .insieme = [this, gruppo] { FlagWeb::impostaClasse(sessione(), u"G", gruppo); }},
        .blocco = {u"gruppi"_s, gruppo},
        .griglia = u"dbgCalendario"_s,
        .colonne = {{.chiave = u"cd_data"_s,
                     .titolo = u"Data e ora"_s,
                     .larghezza = 18,
                     .formato = Formato::DataOra,
                     .aspetto = [](const Record &, Cella &cella) { cella.testo.replace(u':', u'.'); }},
                    {.chiave = u"cd_note"_s,
                     .titolo = u"Note"_s,
                     .larghezza = 70,
                     .aspetto = [](const Record &, Cella &cella) { cella.testo = cella.testo.simplified(); }}},
        .comandi = {.inserisci = {u"cmdGestione0"_s, u"Nuo&vo"_s},
                    .modifica = {u"cmdGestione1"_s, u"&Modifica"_s},
                    .elimina = {},
                    .conferma = {u"cmdConferma1"_s, u"&Salva"_s},
                    .annulla = {u"cmdConferma0"_s, u"&Annulla"_s},
                    .uscita = {u"mnuFileEsci"_s, u"Es&ci"_s}},
        .mostra = [this] { mostra(); },
        .nuovo = [this] { m_ora->imposta(u"00.00"_s); },
        .adatta =
            [this] {
                // Printing needs a row that is not being edited, because the letter is made from
                // the stored values and not from the boxes. It also ensures the current row that
                // StampaConvocazione uses untested.
                m_stampa->setEnabled(m_riunioni.corrente() && !m_riunioni.scrive());
                colora();
            },
        .controlla =
            [this] {
                esigi(m_data->valida(), u"Controllare la data"_s, m_data, Icona::Errore, u"Errore inserimento"_s);
            },
        .completa = [this](QVariantMap &valori) { completa(valori); },
    };
}

// "15.30", "9:30", "1530" or "15".
QTime frmRelazGrup::ora() const
{
    // The separator is optional and the hour takes two digits if it can: 1530 is read as 15 and
    // 30, while 930 falls back to 9 and 30. With 15 alone the second group is empty and counts as
    // 0 minutes. 25.00 fits the pattern too, but gives an invalid QTime.
    static const QRegularExpression forma(u"^(\\d\\d?)(?:[.:]?(\\d\\d))?$"_s);
    const QRegularExpressionMatch letta = forma.match(m_ora->testo());
    return letta.hasMatch() ? QTime(letta.captured(1).toInt(), letta.captured(2).toInt()) : QTime();
}

QDateTime frmRelazGrup::registrata()
{
    // Without a current row the result is invalid, and mostra then has neither date nor time to
    // show.
    return m_riunioni.corrente() ? m_riunioni.corrente()->dataOra(u"cd_data") : QDateTime();
}

void frmRelazGrup::mostra()
{
    m_data->impostaData(registrata().date());
    m_ora->imposta(registrata().toString(Gruppi::formaOra));
}

// A time that is none will be saved as midnight: the colour says so beforehand.
void frmRelazGrup::colora()
{
    const auto segna = [this](QLineEdit *casella, bool errata) {
        // Marks a box only while a meeting is being written; otherwise the empty style removes the
        // colour again.
        casella->setStyleSheet(errata && m_riunioni.scrive() ? u"background: cyan"_s : QString());
    };
    segna(m_data, m_data->errato());
    segna(m_ora, !ora().isValid());
}

// Puts the date and time boxes together into cd_data; a time that cannot be read becomes 00:00.
void frmRelazGrup::completa(QVariantMap &valori)
{
    const QDateTime quando(m_data->data(), ora().isValid() ? ora() : QTime(0, 0));
    const QDateTime prima = registrata();
    // The boxes hold no seconds, so the stored ones are taken off before comparing. A meeting
    // stored at 15:30:45 and left at 15.30 counts as unchanged and keeps its 45 seconds; changed
    // to 15.31 it is written as 15:31:00.
    if (m_riunioni.inserisce() || quando != prima.addSecs(-prima.time().second()))
        valori[u"cd_data"_s] = quando;
}

void frmRelazGrup::elimina()
{
    // Takes the same lock on the group as the rules name for editing, and holds it until the
    // method ends, reload included.
    const BloccoRecord blocco(db(), u"gruppi"_s, apertura().cdMatr);
    tenta([this] { m_riunioni.tabella().elimina(db(), *m_riunioni.corrente()); });
    m_riunioni.ricarica(); // also when another workstation's change stood in the way
}

void frmRelazGrup::StampaConvocazione()
{
    // Date and notes come from the selected row; cmdGestione3 is enabled only when there is one.
    const Lettera lettera =
        Gruppi::convocazione(sessione(), apertura().cdMatr, registrata(), m_riunioni.corrente()->testo(u"cd_note"));
    mostraDocumento(sessione(), lettera.documento(), u"Lettera Convocazione Commissione"_s);
}
