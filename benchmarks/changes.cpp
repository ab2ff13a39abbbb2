/*
 * Times the document of changes for the whole calendar year before the bench's today, with no
 * target for the time but at most 5,000 operations on the register's files.
 */
#include "benchmark.h"
#include "prints/lists/changes_document.h"

static const Misurazione variazioni(u"variazioni", [](Banco &banco) {
    const QTemporaryDir cartella;
    const int anno = banco.dialogo.oggi().year() - 1;
    const Variazioni::Richiesta richiesta{.dal = {anno, 1, 1}, .al = {anno, 12, 31}};
    banco.misura(u"documento delle variazioni di un anno"_s,
                 [&] { Variazioni::scriviDocumenti(banco.sessione, richiesta, cartella.path() + u'/'); }, 0,
                 {.operazioni = 5000});
});
