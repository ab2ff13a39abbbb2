/*
 * Runs a patch from a window that logs the messages of the copy. The list is read before the
 * window is built, so one that cannot be used goes to the error log and no window opens. Otherwise
 * the window takes its title and heading from the list. One button starts the copy; the other
 * stops it or, when nothing runs, closes the window.
 */
#include "update/patch/patch_window.h"

#include "core/error_log.h"
#include "core/tool_window.h"
#include "ui/style.h"
#include "update/patch/installer.h"

namespace Aggiornamento {

namespace {

class frmPatch : public FinestraDiServizio
{
public:
    frmPatch(Patch &patch, bool daSola, Dialogo &dialogo);
    // While the work runs, a request to close only cancels the patch; the window itself closes at
    // a later request, once the work is over.
    void reject() override { occupata() ? m_patch.annulla() : FinestraDiServizio::reject(); }

private:
    void aggiorna();

    Patch &m_patch;
    Diario *m_log = new Diario(u"txt"_s);
    QPushButton *m_aggiorna = pulsante(u"cmd"_s, u"Aggiorna"_s, [this] { aggiorna(); });
    QPushButton *m_esci = pulsante(u"cmdEsci"_s, u"ESCI"_s, [this] { reject(); });
};

frmPatch::frmPatch(Patch &patch, bool daSola, Dialogo &dialogo)
    : FinestraDiServizio(daSola ? u"fmrPatch"_s : u"frmPatch"_s, daSola ? u"Aggiornamento"_s : u"Patch"_s, dialogo),
      m_patch(patch)
{
    if (const QString titolo = valoreDi(patch.voci(), u"Caption", u"LBL"); !titolo.isEmpty())
        setWindowTitle(titolo);
    QLabel *intestazione = conNome(u"lblTop"_s, Stile::titolo(valoreDi(patch.voci(), u"Top", u"LBL")));
    intestazione->setWordWrap(true);
    m_log->setReadOnly(!daSola);
    disponi(this, Colonna{intestazione, m_log, Pulsanti{{}, {m_aggiorna, m_esci}}});
    intestazione->setHidden(intestazione->text().isEmpty());
    m_aggiorna->setDefault(true);
    m_aggiorna->setFocus();
    resize(640, 460);
}

void frmPatch::aggiorna()
{
    m_log->clear();
    m_esci->setText(u"Annulla"_s);
    // A guard, so that the label comes back also when the work ends with an exception.
    const auto finito = qScopeGuard([this] { m_esci->setText(u"ESCI"_s); });
    lavora({m_aggiorna}, [this] {
        // Comes first: if it throws, nothing has been copied yet.
        m_patch.provaCartelle();
        m_patch.StartCopy([this](const QString &testo) { m_log->aggiungi(testo); });
    });
}

} // namespace

bool mostraPatch(Dialogo &dialogo, const QString &cartella, FinestraPatch quale,
                 const std::optional<Installata> &installata)
{
    // Optional, so that it can be built inside the try and still outlive it: the window holds only
    // a reference.
    std::optional<Patch> patch;
    try {
        patch.emplace(cartella, dialogo, installata);
    } catch (const Errore &errore) {
        scriviErrorLog(dialogo, u"GetKeys"_s,
                       Errore(u"PatchList.txt non è compilato correttamente\n"_s + QString::fromUtf8(errore.what())),
                       true);
        return false;
    }
    frmPatch(*patch, quale == FinestraPatch::DaSola, dialogo).exec();
    return true;
}

} // namespace Aggiornamento
