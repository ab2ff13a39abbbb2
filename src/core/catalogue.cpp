/*
 * Keeps the makers of windows by name and opens windows through them. Opening over a parent and
 * showing beside the others both go through the same creation, which checks first that the window
 * is here, then the user's rights, and only then calls the maker. Names are checked against the
 * known ones before the map is searched.
 */
#include "core/catalogue.h"

#include "core/window.h"
#include "core/window_names.h"

namespace {

const QString &conosciuto(const QString &nome)
{
    if (!nomeDiFinestra(nome))
        throw std::logic_error((u"Finestra sconosciuta: "_s + nome).toStdString());
    return nome;
}

} // namespace

std::map<QString, Catalogo::Iscritta> &Catalogo::finestre()
{
    // Being local, the map is built at its first use, so the static entries of other source files
    // can reach it in whatever order they are initialised.
    static std::map<QString, Iscritta> finestre;
    return finestre;
}

void Catalogo::iscrivi(const QString &nome, Iscritta finestra)
{
    // emplace leaves an existing entry as it is and reports false, so the first window keeps the
    // name when the second one throws.
    if (!finestre().emplace(conosciuto(nome), std::move(finestra)).second)
        throw std::logic_error((u"Finestra iscritta due volte: "_s + nome).toStdString());
}

std::optional<Catalogo::Iscritta> Catalogo::ritira(const QString &nome)
{
    // The entry leaves the map altogether, so the name is free to be entered again.
    const auto ritirata = finestre().extract(conosciuto(nome));
    return ritirata ? std::optional(ritirata.mapped()) : std::nullopt;
}

bool Catalogo::contiene(const QString &nome)
{
    return finestre().contains(conosciuto(nome));
}

bool Catalogo::apribile(const Sessione &sessione, const QString &nome)
{
    // The order matters: at() would throw for a known name that this program doesn't have.
    return contiene(nome) && sessione.utente.puo(finestre().at(nome).area, Aprire);
}

std::unique_ptr<Finestra> Catalogo::crea(const Sessione &sessione, const QString &nome, const Passaggio &apertura,
                                         QWidget *padre)
{
    if (!contiene(nome))
        throw std::logic_error((u"Finestra assente da questo programma: "_s + nome).toStdString());
    if (!apribile(sessione, nome))
        throw Errore(u"Mancano i diritti per aprire questa finestra."_s);
    // Only a Rifiuto thrown while the window is made is shown here and becomes a null pointer;
    // other exceptions go on to the caller.
    try {
        std::unique_ptr<Finestra> finestra(finestre().at(nome).crea(sessione, apertura, padre));
        // mostra recognises an open window by this name.
        finestra->setObjectName(nome);
        return finestra;
    } catch (const Rifiuto &rifiuto) {
        segnalaErrore(sessione.dialogo, rifiuto, nome);
        return nullptr;
    }
}

Passaggio Catalogo::apri(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre)
{
    // The window must outlive exec(), since its result is read after it has closed.
    const std::unique_ptr<Finestra> finestra = crea(sessione, nome, apertura, padre);
    if (!finestra)
        return {};
    finestra->exec();
    return finestra->esito();
}

void Catalogo::mostra(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre)
{
    for (QWidget *widget : QApplication::topLevelWidgets()) {
        auto *aperta = dynamic_cast<Finestra *>(widget);
        // One window for each register: the special list beside the ordinary one.
        if (!aperta || !aperta->isVisible() || aperta->objectName() != nome
            || aperta->esito().elencoSpeciale != apertura.elencoSpeciale)
            continue;
        // Only the minimised flag is cleared, so a window that was maximised comes back maximised.
        aperta->setWindowState(aperta->windowState() & ~Qt::WindowMinimized);
        aperta->raise();
        aperta->activateWindow();
        return;
    }
    // From here no smart pointer owns the window: it deletes itself when it is closed.
    Finestra *finestra = crea(sessione, nome, apertura, padre).release();
    if (!finestra)
        return;
    finestra->setAttribute(Qt::WA_DeleteOnClose);
    finestra->show();
}
