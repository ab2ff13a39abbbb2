/*
 * Produces the letters to members, practices, towns and many people at once, choosing the function
 * by the prefix of the template's name. The single letters differ in what DatiLettera or its
 * equivalent carries: a person, a practice, a commission or nobody. The multiple ones start from a
 * selection or from a resolution date.
 */
#include "letters/engine/letters.h"

#include "letters/multiple/merge.h"
#include "letters/multiple/summary.h"
#include "paper/paper.h"
#include "registers/lists/selection.h"

namespace {

int iscritto(RegistroProva &prova)
{
    // The join leaves out members without a study title, so that a letter that prints the title
    // has one to print.
    return prova.db
        .valore(u"SELECT cd_matr FROM ragioniere JOIN titolo_studio_rag USING (cd_matr) "
                "WHERE cd_stato_attuale = 'IS' AND NOT fl_iscritto_elenco"_s)
        .toInt();
}

const Commissione edilizia{u"Imola"_s, QDate(2026, 3, 10), u"edilizia"_s, {1, 2, 3}};

// The brackets take one letter, so this covers LA_ and LC_ but not LCT_, which has its own entry
// below.
const ProvaModello aUnIscritto(u"L[AC]_*", [](RegistroProva &prova, const QString &modello) {
    const DatiLettera dati{.modello = modello,
                           .chiave = iscritto(prova),
                           .nrAlbo = 1,
                           .stato = u"IS"_s,
                           .firma = Firma::SegretarioEPresidente,
                           .commissione = edilizia};
    return std::vector{letteraIscritto(prova.sessione, dati).documento()};
});

const ProvaModello aUnoStudio(u"LX_*", [](RegistroProva &prova, const QString &modello) {
    const DatiLettera dati{.modello = modello, .chiave = 1, .firma = Firma::SegretarioEPresidente};
    return std::vector{letteraStudioAssociato(prova.sessione, dati).documento()};
});

// No key is given, as these letters are addressed to no person in the register.
const ProvaModello generica(u"L_*", [](RegistroProva &prova, const QString &modello) {
    const DatiLettera dati{.modello = modello, .firma = Firma::SegretarioEPresidente};
    return std::vector{letteraGenerica(prova.sessione, dati).documento()};
});

const ProvaModello alComune(u"LCT_*", [](RegistroProva &prova, const QString &modello) {
    return std::vector{letteraCommissione(prova.sessione, {.modello = modello, .commissione = edilizia}).documento()};
});

// A wrapper is printed with its catalogue.
const ProvaModello aMolti(u"[SP]U_X_*", [](RegistroProva &prova, QString modello) {
    using namespace StampeMultiple;
    // The first letter gives the class: PU_X_ is for trainees, class P, and SU_X_ for members,
    // class C.
    const Ricerca ricerca{.classe = modello.startsWith(u'P') ? u"P"_s : u"C"_s};
    QVariantList chiavi;
    for (int chiave = 1; chiave <= 30; ++chiave)
        chiavi << chiave;
    // Keys 1 to 30 become the session's selection before the list's query is built and run.
    Selezione::scrivi(prova.sessione, chiavi);
    const Condizione sql = sqlElenco(prova.sessione, ricerca);
    // The name is changed in place, which is why the function takes it by value: PU_X_D_1.doc is
    // merged as PU_X_C_1.doc. A name without "_D_" is used as it is.
    return unisci(prova.sessione, {modello.replace(u"_D_"_s, u"_C_"_s)},
                  {ricerca.classe, prova.db.tutte(sql.testo, sql.valori), Consensi::TuttiIDati, prova.dialogo.oggi(),
                   u"412"_s, 1});
});

const ProvaModello riepilogo(u"SM_*", [](RegistroProva &prova, const QString &) {
    // Needs at least one resolution date for class C; the first one returned is used.
    const QDate ultima = StampeMultiple::dateDelibere(prova.db, u"C"_s).at(0).codice.toDate();
    return std::vector{StampeMultiple::riepilogoDelibera(prova.sessione, ultima).documento()};
});

} // namespace
