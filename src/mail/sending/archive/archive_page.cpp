/*
 * Searches the sent mail, lists it in a grid and shows the archived message of the current row
 * below. A change of row leads to mostraRiga(), which works out the path of the message and has it
 * read and displayed when the file exists. m_file and m_messaggio hold what is on show, and the
 * opening of attachments and of the EML relies on them. The export builds its criteria anew from
 * the search fields, so it follows what these say at that moment and not the rows in the grid.
 */
#include "mail/sending/archive/archive_page.h"

#include "mail/sender/sent_mail.h"
#include "ui/progress.h"
#include "ui/save_choice.h"
#include "ui/yes_no_column.h"

namespace Spedizione {
namespace {

std::vector<ColonnaGriglia> ImpostaGrigliaInviati()
{
    // Only negative codes are errors to show, and they appear without their sign: -5 is shown as
    // 5, while 0 and above leave the cell empty.
    const auto errore = [](const Record &riga, Cella &cella) {
        cella.testo = riga.intero(u"CodErrore") < 0 ? QString::number(-riga.intero(u"CodErrore")) : QString();
    };
    return {{u"DataInvio"_s, u"Data Invio"_s, 13, Formato::Data},
            {u"OraInvio"_s, u"Ora Invio"_s},
            {u"Tipo"_s, u"Tipo"_s, 7},
            {u"Account"_s, u"Mittente"_s, 18},
            {u"NomeDestinatario"_s, u"Destinatario"_s, 26},
            {u"Destinatario"_s, u"Indirizzo"_s, 30},
            {u"Oggetto"_s, u"Oggetto"_s, 30},
            colonnaSiNo(u"ConfermaLettura"_s, u"Conferma Lettura"_s, u" "_s),
            {.chiave = u"CodErrore"_s, .titolo = u"Errore"_s, .aspetto = errore},
            colonnaSiNo(u"FlAllegati"_s, u"Allegati"_s, u" "_s),
            {u"InsData"_s, u"Data Ins."_s, 13, Formato::Data},
            {u"InsComputer"_s, u"Computer"_s, 14}};
}

} // namespace

PaginaInviati::PaginaInviati(Finestra &finestra, std::unique_ptr<Database> posta)
    : m_finestra(finestra),
      m_posta(std::move(posta)),
      m_esporta(finestra.pulsante(u"cmdEsporta"_s, u"Esporta"_s, [this] { esporta(); })),
      m_griglia(conNome(u"dbgInvio"_s, new Griglia(ImpostaGrigliaInviati())))
{
    // Until a search finds rows; cerca() decides again after each one.
    m_esporta->setEnabled(false);
    m_allegati->setFlow(QListView::LeftToRight);
    m_allegati->setSpacing(3);
    m_allegati->setFixedHeight(3 * fontMetrics().height());
    m_testo->setReadOnly(true);
    // With their width ignored by the layout, a long subject or name can't force the page to grow
    // wider.
    for (Scritta *scritta : {m_da, m_a, m_titolo})
        scritta->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    QPushButton *apri = finestra.pulsante(u"cmdApriEML"_s, u"Apri EML"_s, [this] { apriEml(); });
    m_pannello = conNome(u"panRicInfo"_s, Colonna{m_testo, Fila{m_allegati, Spazio{}, apri}}.widget());
    m_pannello->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);

    // The local button hides the method of the same name, hence this->cerca() in the lambdas.
    QPushButton *cerca = finestra.pulsante(u"cmdCerca"_s, u"Cerca"_s, [this] { this->cerca(); });
    disponi(this, Colonna{Fila{etichetta(u"Destinatario"_s), m_nome, etichetta(u"Oggetto"_s), m_oggetto, m_nelContenuto,
                               etichetta(u"Dalla data"_s), m_dal, etichetta(u"alla data"_s), m_al, cerca, m_esporta},
                          m_griglia, Modulo{{u"Da:", m_da}, {u"A:", m_a}, {u"Oggetto:", m_titolo}}, m_pannello});
    layout()->setContentsMargins({});
    m_pannello->hide();

    for (QLineEdit *casella : std::initializer_list<QLineEdit *>{m_nome, m_oggetto, m_dal, m_al})
        finestra.quando(casella, &QLineEdit::returnPressed, [this] { this->cerca(); });
    finestra.quando(m_griglia, &Griglia::rigaCambiata, [this] { mostraRiga(); });
    finestra.quando(m_allegati, &QListWidget::itemActivated, [this] { apriAllegato(); });
}

// An empty diUtente means no limit to one sender, since the query adds that condition only for a
// text that isn't empty.
RicercaInviati PaginaInviati::ricerca() const
{
    return {.nome = m_nome->testo(),
            .oggetto = m_oggetto->testo(),
            .ancheNelContenuto = m_nelContenuto->isChecked(),
            .dal = m_dal->data(),
            .al = m_al->data(),
            .diUtente = soloInviatiDa(m_finestra.sessione().utente)};
}

void PaginaInviati::cerca()
{
    const Condizione sql = CercaInviati(ricerca());
    const Clessidra clessidra;
    m_griglia->mostra(*m_posta, sql.testo, sql.valori);
    m_esporta->setEnabled(m_griglia->righe() > 0);
}

void PaginaInviati::esporta()
{
    // Taken before the file dialog, so the criteria are those in force when the button was
    // pressed.
    const RicercaInviati quali = ricerca();
    const QString file = fileDaSalvare(m_finestra.dialogo(), u"Esportazione Excel"_s, u"VekMailFax.xls"_s);
    {
        // Kept to this block, so that it is gone before the closing message appears.
        const Clessidra clessidra;
        esportaInviati(*m_posta, quali, file);
    }
    m_finestra.dialogo().mostra(u"Esportazione terminata correttamente!"_s);
}

void PaginaInviati::mostraRiga()
{
    const auto riga = m_griglia->corrente();
    m_da->setText(riga ? riga->testo(u"Account") : QString());
    m_a->setText(riga ? riga->testo(u"NomeDestinatario") : QString());
    m_titolo->setText(riga ? riga->testo(u"Oggetto") : QString());
    // The path follows from the id of the sending and the year in which it was inserted. Without a
    // current row, or with the flag "P", it stays empty and nothing is shown.
    const QString file =
        riga && riga->testo(u"FlagInvio") != u"P"
            ? fileArchiviato(m_finestra.sessione(), {riga->lungo(u"IdInvio"), riga->data(u"InsData").year()})
            : QString();
    // The grid has a row for each recipient, so neighbouring rows can share one message, which is
    // then not read again. Two rows without a file stop here as well, both paths being empty.
    if (file == m_file)
        return;
    // Cleared before the new file is tried, so that a missing or unreadable one doesn't leave the
    // previous message standing as the current one.
    m_file.clear();
    m_pannello->hide();
    if (QFileInfo::exists(file))
        MostraMessaggioInviato(file);
}

void PaginaInviati::MostraMessaggioInviato(const QString &percorso)
{
    // Read before m_file is set: should this throw, the page still has no message and the panel
    // stays hidden.
    m_messaggio = Posta::Messaggio::leggiFile(percorso);
    m_file = percorso;
    m_testo->mostra(m_messaggio);
    m_allegati->clear();
    for (const Posta::Allegato &allegato : std::as_const(m_messaggio.allegati))
        m_allegati->addItem(allegato.nomeFile());
    m_allegati->setHidden(m_messaggio.allegati.isEmpty());
    m_pannello->show();
}

// The rows of the list were filled from m_messaggio.allegati in the same order, so the row serves
// as index. What opens is a copy saved outside the message.
void PaginaInviati::apriAllegato()
{
    m_finestra.dialogo().mostraDocumento(
        m_messaggio.allegati.at(m_allegati->currentRow()).salvaIn(Cartelle::perDaFuori()));
}

void PaginaInviati::apriEml()
{
    // The file was there when the message was shown, but may have gone since.
    esigi(QFileInfo::exists(m_file), u"File non trovato o non impostato!"_s);
    m_finestra.dialogo().mostraDocumento(m_file);
}

} // namespace Spedizione
