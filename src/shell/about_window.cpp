/*
 * Shows the edition's code, the program's version, the order's name and the path of the open
 * register, with a single button that closes the window.
 */
#include "core/window.h"
#include "ui/style.h"

class About : public Finestra
{
public:
    About(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

// The menu entry mnuInformazioni asks the catalogue for this exact name, so the two strings must
// change together.
static const Catalogo::Voce<About> voce(u"About", Area::Libera);

About::About(const Sessione &sessione, const Passaggio &apertura, QWidget *padre) : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Informazioni su "_s + sessione.edizione.codice);
    QPushButton *chiudi = uscita(u"cmdOk"_s, u"&OK"_s);
    chiudi->setDefault(true);
    disponi(this,
            Colonna{
                Fila{Stile::marchio(),
                     Colonna{Stile::titolo(sessione.edizione.codice),
                             Stile::sottotitolo(u"Versione "_s + QCoreApplication::applicationVersion())}},
                Modulo{{u"Ente:", sessione.collegio.nome}, {u"Database:", QDir::toNativeSeparators(db().percorso())}},
                Pulsanti{{}, {chiudi}},
            });
}
