#include "benchmark.h"
#include "core/open_register.h"
#include "core/window.h"
#include "ui/style.h"

// From the double click on the next member to his record on the screen, painted.
static const Misurazione scheda(u"scheda", [](Banco &banco) {
    DialogoUtente dialogo;
    const auto registro = RegistroAperto::apri(banco.db.percorso(), banco.edizione.codice, dialogo);
    Sessione &sessione = registro->sessione();
    sessione.utente = {.codice = u"PROVA"_s, .livello = u"1"_s, .diritti = {{Area::Albo, Aprire | Modificare}}};
    impostaStile(*qApp, sessione.cartelle.dati);

    int cdMatr = 15000;
    for (const QString &finestra : {u"frm01"_s, u"frm15"_s, u"inforag"_s}) {
        banco.misura(u"apre "_s + finestra + u" dell'iscritto successivo"_s, [&] {
            const auto aperta = Catalogo::crea(sessione, finestra, {.classe = u"C"_s, .cdMatr = ++cdMatr}, nullptr);
            aperta->show();
            aperta->grab();
        });
    }
});
