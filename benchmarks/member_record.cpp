#include "benchmark.h"
#include "core/window.h"

// From the double click on the next member to his record on the screen, painted.
static const Misurazione scheda(u"scheda", [](Banco &banco) {
    int cdMatr = 15000;
    for (const QString &finestra : {u"frm01"_s, u"frm15"_s, u"inforag"_s}) {
        banco.misura(u"apre "_s + finestra + u" dell'iscritto successivo"_s, [&] {
            const auto aperta =
                Catalogo::crea(banco.sessione, finestra, {.classe = u"C"_s, .cdMatr = ++cdMatr}, nullptr);
            aperta->show();
            aperta->grab();
        });
    }
});
