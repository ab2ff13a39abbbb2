/*
 * Offers the ways into a new entry: pasting a file on a label, opening the intake folder from that
 * label, and a button for the mail server. Pasting gives the path straight to registraFile; the
 * other two only open PannelloPosta, where a row is then chosen. The folder is offered only for
 * type IN with a path configured, and both the label's text and the event filter go by that one
 * flag.
 */
#include "protocol/entries/intake/intake_bar.h"

#include "core/setting_names.h"
#include "protocol/service/mailboxes.h"
#include "ui/enter_key.h"

namespace Protocollo {

BarraAcquisizione::BarraAcquisizione(Finestra &finestra, const QString &tipo, PannelloPosta &posta,
                                     const std::function<void(const QString &)> &registraFile)
    : m_finestra(finestra),
      m_posta(posta),
      m_conCartella(tipo == u"IN" && !finestra.sessione().impostazioni(Impostazioni::ProtocolloPercorsoI).isEmpty())
{
    m_incolla->setText(u"Incolla qui un file di tipo EML o FatturaPA per inserire un nuovo protocollo automatico."_s
                       + (m_conCartella ? u"\nDoppio click per leggere l'elenco file da cartella."_s : QString()));
    m_incolla->setToolTip(u"Tasto destro del mouse, oppure Ctrl+V"_s);
    m_incolla->setAlignment(Qt::AlignCenter);
    m_incolla->setStyleSheet(u"#lblIncolla { border: 1px dashed #8FA3B5; border-radius: 4px; padding: 6px; }"
                             "#lblIncolla:focus { border: 1px solid #1F6FB2; }"_s);
    m_incolla->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    // A label takes no focus by default, and without it Enter would not reach the event filter.
    m_incolla->setFocusPolicy(Qt::StrongFocus);
    m_incolla->setContextMenuPolicy(Qt::CustomContextMenu);
    m_incolla->installEventFilter(this);
    TastoInvio::lasciaA(m_incolla);

    QAction *incolla = finestra.azione(u"mnuIncolla"_s, u"Incolla"_s, [this, registraFile] {
        const QStringList copiati = m_finestra.dialogo().fileCopiati();
        // Both checks stand before first(), which needs a list that isn't empty. With two files
        // copied neither is taken.
        esigi(!copiati.isEmpty(), u"Negli appunti non c'è un file: va prima copiato, dal gestore di file."_s, {},
              Icona::Avviso);
        esigi(copiati.size() == 1, u"Attenzione, è possibile incollare solo un file alla volta!"_s);
        registraFile(copiati.first());
    });
    incolla->setShortcut(QKeySequence::Paste);
    m_incolla->addAction(incolla);
    finestra.quando(m_incolla, &QWidget::customContextMenuRequested, [this, incolla](const QPoint &punto) {
        // The result of exec isn't needed: the chosen action runs its own handler.
        QMenu::exec({incolla}, m_incolla->mapToGlobal(punto), nullptr, m_incolla);
    });

    QPushButton *server = finestra.pulsante(u"lblIMAP"_s, u"Click per leggere dal &server di posta elettronica"_s,
                                            [this] { m_posta.apriServer(); });
    disponi(this, Fila{m_incolla, server});
    layout()->setContentsMargins({});
    // Decided once, when the bar is built; nothing here shows the button later.
    server->setHidden(postiImapUtente(finestra.sessione()).isEmpty());
}

bool BarraAcquisizione::eventFilter(QObject *, QEvent *evento)
{
    // The cast is valid only for a key event, so the type is tested first; 0 matches neither key
    // below.
    const int tasto = evento->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(evento)->key() : 0;
    const bool apre =
        m_conCartella
        && (evento->type() == QEvent::MouseButtonDblClick || tasto == Qt::Key_Return || tasto == Qt::Key_Enter);
    // apriCartella refuses an empty folder, and Qt doesn't support exceptions that leave an event
    // handler, hence the call through tenta.
    if (apre)
        m_finestra.tenta([this] { m_posta.apriCartella(); });
    // True keeps the event from the label; without a folder it goes on as usual.
    return apre;
}

} // namespace Protocollo
