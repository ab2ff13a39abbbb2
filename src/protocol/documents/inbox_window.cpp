/*
 * Shows the incoming mail of an IMAP mailbox in a grid and turns the selected message into the
 * attachments of a document lent by the caller. The constructor fills and sorts the grid once.
 * After that a change of row runs mostra(), which asks scelto() for the message. scelto() keeps
 * the last one read, so importing what is on screen needs no second download. A finished import
 * sets m_esito.confermato and closes the window.
 */
#include "core/window.h"
#include "platform/mail/imap.h"
#include "protocol/documents/attachment_use.h"
#include "protocol/service/mailboxes.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

using namespace Protocollo;

// The inbox of the user's first mailbox: one message becomes the attachments of an entry. Takes AllegatiDaGestire.
class frmEmail : public Finestra
{
public:
    frmEmail(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void ordinaDallUltimo(int colonna);
    const Posta::Messaggio &scelto();
    void mostra();
    void importa();

    // A reference to the caller's document, changed in place by importa(), so it has to outlive
    // the window.
    cDocumento &m_documento;
    Posta::Imap m_casella;
    // The hidden uid column ties a row to its message whatever the sorting.
    Griglia *m_elenco = conNome(u"lvwElenco"_s, new Griglia({{u"mittente"_s, u"Mittente"_s, 32},
                                                             {u"data"_s, u"Data"_s, 18, Formato::DataOra},
                                                             {u"oggetto"_s, u"Oggetto"_s, 50},
                                                             {.chiave = u"uid"_s, .nascosta = true}}));
    QPlainTextEdit *m_testo = conNome(u"txtNote"_s, new QPlainTextEdit);
    QListWidget *m_allegati = conNome(u"lstAllegati"_s, new QListWidget);
    QPushButton *m_importa = pulsante(u"cmdOk0"_s, u"Importa"_s, [this] { importa(); });
    // At -1 it matches no column, so the first call of ordinaDallUltimo() does sort.
    int m_ordinata = -1; // column
    // Starts with UID 0, which IMAP never gives to a message, so the first lookup can't be taken
    // for one already read.
    std::pair<qint64, Posta::Messaggio> m_letto; // by its UID
};

static const Catalogo::Voce<frmEmail> voce(u"frmEmail", Area::Protocollo);

namespace {

Posta::Server primaCasella(const Sessione &sessione)
{
    const QList<int> posti = postiImapUtente(sessione);
    esigi(!posti.isEmpty(),
          u"Account IMAP non trovato nella configurazione!\nSi aggiunge nei parametri del protocollo: "
          "Alt+X in una delle sue finestre di stampa."_s);
    return LeggiCfgImap(sessione, posti.first()).server();
}

} // namespace

frmEmail::frmEmail(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_documento(*apertura.dati.come<AllegatiDaGestire>().Documento),
      m_casella(primaCasella(sessione))
{
    setWindowTitle(u"Importa messaggio da Outlook"_s);
    m_testo->setReadOnly(true);
    m_testo->setTabChangesFocus(true);
    m_allegati->setMaximumHeight(fontMetrics().height() * 6);
    disponi(this, Colonna{etichetta(u"Elenco messaggi Posta in Arrivo"_s), m_elenco,
                          etichetta(u"Testo del messaggio"_s), m_testo, etichetta(u"Allegati"_s), m_allegati,
                          Pulsanti({}, {m_importa, uscita(u"cmdOk1"_s, u"Esci"_s)})});
    // Runs before the signals are connected, so sorting and moving to the first row don't call
    // mostra(); the call at the end shows that row.
    carica();
    quando(m_elenco->horizontalHeader(), &QHeaderView::sectionClicked,
           [this](int colonna) { ordinaDallUltimo(colonna); });
    quando(m_elenco, &Griglia::rigaCambiata, [this] { mostra(); });
    tenta([this] { mostra(); });
}

void frmEmail::carica()
{
    const Clessidra attesa;
    QList<QVariantList> righe;
    for (const auto &[uid, ricevuto, messaggio] : m_casella.elenco(Posta::Imap::inArrivo)) {
        const auto &[nome, indirizzo] = messaggio.mittente;
        // A sender without a name is listed by address. With the year first, the dates fall in
        // order of time even when compared as text.
        righe << QVariantList{nome.isEmpty() ? indirizzo : nome, ricevuto.toString(u"yyyy-MM-dd HH:mm:ss"),
                              messaggio.oggetto, uid};
    }
    mostraValori(*m_elenco, db(), righe);
    m_elenco->horizontalHeader()->setSortIndicatorClearable(false);
    // Going through ordinaDallUltimo() records the date column too, so a first click on its
    // heading already counts as the second one and reverses it.
    ordinaDallUltimo(m_elenco->modello()->colonna(u"data"));
    m_elenco->vaiA(0);
    m_importa->setEnabled(!righe.isEmpty());
}

// A second click on the same heading reverses the order by itself.
void frmEmail::ordinaDallUltimo(int colonna)
{
    // After loading, a click on the subject finds another column stored and sorts it descending,
    // replacing the order the heading has just set. Clicking it again finds the same column, and
    // the heading's own reversal stands.
    if (std::exchange(m_ordinata, colonna) != colonna)
        m_elenco->sortByColumn(colonna, Qt::DescendingOrder);
}

// Needs a current row, which both callers check first. The reference points into m_letto and
// changes when another row is read.
const Posta::Messaggio &frmEmail::scelto()
{
    const Clessidra attesa;
    // If the download throws, nothing has been assigned: m_letto still pairs the old UID with its
    // message, and the next call tries again.
    if (const qint64 uid = m_elenco->corrente()->lungo(u"uid"); uid != m_letto.first)
        m_letto = {uid, Posta::Messaggio::leggi(m_casella.messaggio(Posta::Imap::inArrivo, uid))};
    return m_letto.second;
}

void frmEmail::mostra()
{
    // Emptied before the download, so a message that fails to load doesn't leave the previous text
    // beside the new row.
    m_testo->clear();
    m_allegati->clear();
    if (!m_elenco->corrente())
        return;
    const Posta::Messaggio &messaggio = scelto();
    m_testo->setPlainText(messaggio.testoSemplice());
    for (const Posta::Allegato &allegato : messaggio.allegati + messaggio.immagini)
        m_allegati->addItem(allegato.nomeFile());
}

void frmEmail::importa()
{
    proseguiSe(m_elenco->corrente().has_value());
    // The question is put only when the document already has attachments to lose.
    proseguiSe(m_documento.allegati().empty()
               || dialogo().domanda(u"Gli allegati definiti in precedenza verranno sostituiti"_s, u"Attenzione"_s,
                                    {Risposta::Ok, Risposta::Annulla}, Icona::Avviso, Risposta::Annulla)
                      == Risposta::Ok);
    importaMessaggio(m_documento, scelto(), m_elenco->corrente()->dataOra(u"data"));
    m_esito.confermato = true;
    close();
}
