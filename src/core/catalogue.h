#pragma once

#include "core/handover.h"
#include "core/session.h"

class Finestra;

// The windows by name. Each enters itself beside its code:
//
//   const Catalogo::Voce<frmGestTitoliStudi> voce(u"frmGestTitoliStudi", Area::Libera);
//
// Every name stands in window_names.cpp; any other throws, wherever it is used.
// frmParametri has served a dozen purposes by number; each is a window of its own here: frmParametri13 changes
// passwords.
class Catalogo
{
public:
    using Crea = std::function<Finestra *(const Sessione &, const Passaggio &, QWidget *)>;
    struct Iscritta
    {
        Area area;
        Crea crea;
    };

    template<class F> struct Voce
    {
        Voce(const char16_t *nome, Area area)
        {
            iscrivi(QStringView(nome).toString(),
                    {area, [](const Sessione &sessione, const Passaggio &apertura, QWidget *padre) {
                         return new F(sessione, apertura, padre);
                     }});
        }
    };

    static void iscrivi(const QString &nome, Iscritta finestra); // throws when the name is taken
    static std::optional<Iscritta> ritira(const QString &nome); // so that a test can put another in its place

    static const std::map<QString, Iscritta> &tutte() { return finestre(); }
    // This program has the window.
    static bool contiene(const QString &nome);
    // ... and the user may open it.
    static bool apribile(const Sessione &sessione, const QString &nome);

    // Shows a window over its opener and returns what it hands back. Of one that declines the user sees the message,
    // and nothing is confirmed.
    static Passaggio apri(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre);
    // Shows a window beside the others, or brings the open one to the front.
    static void mostra(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre);
    // Only makes it; none when it declines.
    static std::unique_ptr<Finestra> crea(const Sessione &sessione, const QString &nome, const Passaggio &apertura,
                                          QWidget *padre);

private:
    static std::map<QString, Iscritta> &finestre();
};
