/*
 * Shows the configured IMAP mailboxes and lets the user add, change or delete them. A mailbox
 * lives in a numbered slot, which its item in the list carries along; changes are written by slot
 * and the list is then read again.
 */
#include "protocol/prints/settings/mailbox_panel.h"

#include "protocol/service/mailboxes.h"
#include "ui/enter_key.h"

namespace Protocollo {

namespace {

const QString finestraAccount = u"frmParametri11"_s;

} // namespace

PannelloCaselle::PannelloCaselle(Finestra &finestra) : m_finestra(finestra)
{
    disponi(this, Colonna{Fila{m_attive, Spazio{}, m_aggiungi}, m_elenco});
    layout()->setContentsMargins({});
    m_aggiungi->setToolTip(u"Aggiungi servizio IMAP"_s);
    m_elenco->setToolTip(u"Doppio clic per modificare, Canc per eliminare"_s);
    CaricaAccountImap();
    // The tick isn't read from a setting: it starts on if there is a mailbox. It is set before the
    // signal is connected, so the closing call of adatta sets the first state.
    m_attive->setChecked(m_elenco->count() > 0);
    finestra.quando(m_attive, &QCheckBox::toggled, [this] { adatta(); });
    TastoInvio::lasciaA(m_elenco);
    finestra.quando(m_elenco, &QListWidget::doubleClicked, [this] { ApriAccountImap(postoCorrente()); });
    adatta();
}

void PannelloCaselle::keyPressEvent(QKeyEvent *evento)
{
    // Both keys need a current item in a focused list; otherwise they go on to the base class.
    const bool suUnaCasella = m_elenco->hasFocus() && m_elenco->currentItem();
    if (suUnaCasella && evento->key() == Qt::Key_Delete)
        m_finestra.tenta([this] { elimina(); });
    else if (suUnaCasella && (evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter))
        m_finestra.tenta([this] { ApriAccountImap(postoCorrente()); });
    else
        QWidget::keyPressEvent(evento);
}

void PannelloCaselle::CaricaAccountImap()
{
    m_elenco->clear();
    for (const auto &[posto, nome] : caselleImap(m_sessione)) {
        m_elenco->addItem(nome);
        // Slots can have gaps, so the row isn't the slot: with 1 and 3 taken, rows 0 and 1 carry 1
        // and 3.
        m_elenco->item(m_elenco->count() - 1)->setData(Qt::UserRole, posto);
    }
}

void PannelloCaselle::ApriAccountImap(int posto)
{
    const Passaggio esito =
        Catalogo::apri(m_sessione, finestraAccount, {.dati = LeggiCfgImap(m_sessione, posto)}, &m_finestra);
    // Nothing is written unless the window was confirmed, not even for a new slot.
    proseguiSe(esito.confermato);
    SalvaCfgImap(m_sessione, posto, esito.dati.come<AccountImap>());
    CaricaAccountImap();
}

void PannelloCaselle::aggiungi()
{
    const std::map<int, QString> occupati = caselleImap(m_sessione);
    int posto = 1;
    // Takes the lowest free slot: with 1 and 3 taken it stops at 2. When all are taken it ends one
    // past postiImap, which the check below refuses.
    while (occupati.contains(posto))
        ++posto;
    esigi(posto <= postiImap, u"Si possono configurare al massimo %1 servizi IMAP!"_s.arg(postiImap));
    ApriAccountImap(posto);
}

void PannelloCaselle::elimina()
{
    // Read first, so that no question is asked without a selected mailbox.
    const int posto = postoCorrente();
    proseguiSe(m_sessione.dialogo.confermaConNo(u"Confermi l'eliminazione della configurazione IMAP selezionata?"_s));
    // Saving an empty configuration is what deletes; the other slots keep their numbers.
    SalvaCfgImap(m_sessione, posto, {});
    CaricaAccountImap();
}

void PannelloCaselle::adatta()
{
    // Clearing the tick disables the controls but erases no mailbox.
    m_elenco->setEnabled(m_attive->isChecked());
    m_aggiungi->setEnabled(m_attive->isChecked() && Catalogo::apribile(m_sessione, finestraAccount));
}

int PannelloCaselle::postoCorrente() const
{
    proseguiSe(m_elenco->currentItem() != nullptr);
    return m_elenco->currentItem()->data(Qt::UserRole).toInt();
}

} // namespace Protocollo
