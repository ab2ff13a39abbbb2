#pragma once

#include "core/session.h"

class Finestra;

// What one window hands to the next, and what comes back.
struct Passaggio
{
    QString operazione; // operation code, "" none
    QString classe; // person class letter
    int cdMatr = 0; // record key: never the registration number
    int numero = 0; // registration number
    int nrAlbo = 0; // which register
    bool elencoSpeciale = false;
    QString titolo; // caption, when the opener gives it
    QString testo; // a free value that the two windows agree on
    QVariantList valori; // several of them
    bool confermato = false; // the outcome
};

// The windows by name. Each enters itself beside its code:
//
//   const Catalogo::Voce<frmGestTitoliStudi> voce(u"frmGestTitoliStudi", Area::Libera);
//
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
            finestre().emplace(QStringView(nome).toString(),
                               Iscritta{area, [](const Sessione &sessione, const Passaggio &apertura, QWidget *padre) {
                                            return new F(sessione, apertura, padre);
                                        }});
        }
    };

    static const std::map<QString, Iscritta> &tutte() { return finestre(); }
    static bool contiene(const QString &nome) { return finestre().contains(nome); }
    // The window exists and the user may open it.
    static bool apribile(const Sessione &sessione, const QString &nome);

    // Shows a window over its opener and returns what it hands back.
    static Passaggio apri(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre);
    // Shows a window beside the others, or brings the open one to the front.
    static void mostra(const Sessione &sessione, const QString &nome, const Passaggio &apertura, QWidget *padre);
    // Only makes it.
    static std::unique_ptr<Finestra> crea(const Sessione &sessione, const QString &nome, const Passaggio &apertura,
                                          QWidget *padre);

private:
    static std::map<QString, Iscritta> &finestre();
};
