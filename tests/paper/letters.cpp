#include "letters/engine/letters.h"

#include "paper/paper.h"

namespace {

int iscritto(RegistroProva &prova)
{
    return prova.db
        .valore(u"SELECT cd_matr FROM ragioniere JOIN titolo_studio_rag USING (cd_matr) "
                "WHERE cd_stato_attuale = 'IS' AND NOT fl_iscritto_elenco"_s)
        .toInt();
}

const ProvaModello aUnIscritto(u"LA_*", [](RegistroProva &prova, const QString &modello) {
    const DatiLettera dati{.modello = modello,
                           .chiave = iscritto(prova),
                           .nrAlbo = 1,
                           .stato = u"IS"_s,
                           .firma = Firma::SegretarioEPresidente};
    return std::vector{letteraIscritto(prova.sessione, dati).documento()};
});

const ProvaModello aUnoStudio(u"LX_*", [](RegistroProva &prova, const QString &modello) {
    const DatiLettera dati{.modello = modello, .chiave = 1, .firma = Firma::SegretarioEPresidente};
    return std::vector{letteraStudioAssociato(prova.sessione, dati).documento()};
});

} // namespace
