#include "core/catalogue.h"

#include "core/window.h"

std::map<QString, Catalogo::Iscritta> &Catalogo::finestre()
{
    static std::map<QString, Iscritta> finestre;
    return finestre;
}

bool Catalogo::apribile(const Sessione &sessione, const QString &nome)
{
    const auto trovata = finestre().find(nome);
    return trovata != finestre().end() && sessione.utente.puo(trovata->second.area, Aprire);
}

std::unique_ptr<Finestra> Catalogo::crea(const Sessione &sessione, const QString &nome, const Passaggio &apertura,
                                         QWidget *padre)
{
    const auto trovata = finestre().find(nome);
    if (trovata == finestre().end())
        throw std::logic_error((u"Finestra sconosciuta: "_s + nome).toStdString());
    if (!sessione.utente.puo(trovata->second.area, Aprire))
        throw Errore(u"Non hai i diritti per aprire questa finestra."_s);
    std::unique_ptr<Finestra> finestra(trovata->second.crea(sessione, apertura, padre));
    finestra->setObjectName(nome);
    return finestra;
}

Passaggio Catalogo::apri(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre)
{
    const std::unique_ptr<Finestra> finestra = crea(sessione, nome, apertura, padre);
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
        aperta->setWindowState(aperta->windowState() & ~Qt::WindowMinimized);
        aperta->raise();
        aperta->activateWindow();
        return;
    }
    Finestra *finestra = crea(sessione, nome, apertura, padre).release();
    finestra->setAttribute(Qt::WA_DeleteOnClose);
    finestra->show();
}
