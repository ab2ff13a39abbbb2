#include "core/window.h"

#include "core/editor.h"
#include "core/refusal_title.h"
#include "platform/database/reading.h"
#include "ui/field_name.h"

static constexpr char titoloRifiuti[] = "titoloRifiuti"; // a property of the window

void intitolaRifiutiAllEnte(Finestra &finestra)
{
    finestra.setProperty(titoloRifiuti, finestra.sessione().edizione.titoloEnte);
}

namespace {

// Until the window waits for the user, all that it reads is of one moment and asks for the register's lock once.
struct PrimaLettura : QObject
{
    explicit PrimaLettura(Finestra *finestra) : QObject(finestra), insieme(finestra->db()) { }

    const Lettura insieme;
};

// Logic may name a column that this window has no box for: then none.
QWidget *trova(const Finestra &finestra, const Colpevole &campo)
{
    if (auto *controllo = qobject_cast<QWidget *>(campo.controllo))
        return controllo;
    for (QWidget *controllo : finestra.findChildren<QWidget *>()) {
        const auto *casella = dynamic_cast<Campo *>(controllo);
        if (siChiama(controllo, campo.nome) && (!casella || casella->scrivibile()))
            return controllo;
    }
    return nullptr;
}

// "Data non corretta!" is true of any box, so it goes on with the name of the one at fault.
QString conNomeDelCampo(const QString &testo, const QWidget *campo)
{
    static const QRegularExpression diChiunque(
        u"^(la )?(data|importo|numero|valore) ((introdotta |digitata )?non (e' |è )?(corrett|valid)|è obbligatori)"
        "[ao] ?!?$"_s,
        QRegularExpression::CaseInsensitiveOption);
    const QString nome = campo && diChiunque.match(testo).hasMatch() ? nomeDi(campo) : QString();
    return nome.isEmpty() ? testo : testo + u"\nCampo: "_s + nome;
}

} // namespace

Finestra::Finestra(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : QDialog(padre, Qt::Window | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowMinMaxButtonsHint
                         | Qt::WindowCloseButtonHint),
      m_esito(apertura),
      m_sessione(sessione),
      m_apertura(apertura)
{
    new PrimaLettura(this);
    m_esito.confermato = false;
    if (!apertura.titolo.isEmpty())
        setWindowTitle(apertura.titolo);
}

// A box that loses the focus now must not call into a window that is half gone.
Finestra::~Finestra()
{
    for (const QObject *figlio : findChildren<QObject *>())
        disconnect(figlio, nullptr, this, nullptr);
}

void Finestra::setVisible(bool visibile)
{
    const bool apre = visibile && isHidden();
    if (apre && !windowTitle().contains(m_apertura.nominativo))
        setWindowTitle(m_apertura.nominativo + u" - "_s + windowTitle());
    const QString posto = u"Finestre/"_s + objectName() + windowRole();
    if (apre) {
        mettiSulloSchermo(this);
        restoreGeometry(QSettings().value(posto).toByteArray());
    } else if (!visibile && isVisible() && size() != m_dimensione) {
        QSettings().setValue(posto, saveGeometry());
    }
    QDialog::setVisible(visibile);
    if (apre)
        m_dimensione = size();
}

bool Finestra::tenta(const std::function<void()> &azione)
{
    try {
        azione();
        return true;
    } catch (Rifiuto &rifiuto) {
        if (rifiuto.titolo.isEmpty())
            rifiuto.titolo = property(titoloRifiuti).toString();
        // The message takes the focus from the box that he is in: its own check on leaving must not speak as well.
        const QPointer casella = qobject_cast<QLineEdit *>(focusWidget());
        const bool scritta = casella && casella->isModified();
        if (scritta)
            casella->setModified(false);
        rifiuto.testo = conNomeDelCampo(rifiuto.testo, trova(*this, rifiuto.campo));
        segnalaErrore(dialogo(), rifiuto, objectName());
        indica(rifiuto.campo);
        if (scritta && casella)
            casella->setModified(true);
        return false;
    } catch (const std::exception &errore) {
        segnalaErrore(dialogo(), errore, objectName());
        return false;
    }
}

void Finestra::indica(const Colpevole &campo)
{
    if (QWidget *controllo = trova(*this, campo))
        portaA(controllo);
}

bool Finestra::puoChiudere()
{
    return std::ranges::all_of(m_maschere, &Maschera::lasciabile);
}

void Finestra::reject()
{
    bool chiude = true;
    tenta([&] { chiude = puoChiudere(); });
    if (chiude)
        QDialog::reject();
}

// Esc goes back one step: from editing to looking, from there out.
void Finestra::keyPressEvent(QKeyEvent *evento)
{
    bool usato = false;
    if (evento->matches(QKeySequence::Cancel)
        && (!tenta([&] { usato = std::ranges::any_of(m_maschere, &Maschera::abbandona); }) || usato))
        return;
    QDialog::keyPressEvent(evento);
}
