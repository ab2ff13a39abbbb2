/*
 * Turns the ticked boxes into an export plan: the edition selects a table of column groups, the
 * ticked groups supply the columns, and the workstation's selection supplies the keys. The
 * finished plan goes to esegui(), which does the export.
 */
#include "exchange/trainee_unload/trainee_unload.h"

#include "exchange/trainee_unload/editions.h"
#include "exchange/trainee_unload/groups.h"

namespace Scarico::Prat {
namespace {

struct Procedura
{
    QStringView edizione;
    QStringView nome;
    GruppiDati (*gruppi)();
};

// Dereferencing is valid only because esigi() has refused an unknown edition first. The reference
// points into a static table and stays valid after the call.
const Procedura &procedura(const Edizione &edizione)
{
    static constexpr Procedura procedure[]{
        {u"TESSAVORNE", u"UnloadDataPratTessavorne", UnloadDataPratTessavorne},
        {u"MERIDANT", u"UnloadDataPratMeridant", UnloadDataPratMeridant},
        {u"DORVALIS", u"UnloadDataPratDorvalis", UnloadDataPratDorvalis},
        {u"LUMERADO", u"UnloadDataPratLumerado", UnloadDataPratLumerado},
    };
    const auto sua = std::ranges::find(procedure, QStringView(edizione.codice), &Procedura::edizione);
    esigi(sua != std::end(procedure), u"Categoria professionale non prevista!"_s);
    return *sua;
}

void scegliPraticanti(const Sessione &sessione, Piano &piano)
{
    int scelti = 0;
    // The left join keeps chosen trainees whose record is gone, with a Null key. They are counted
    // but not exported, so 10 chosen with 2 gone gives the notice "8 su 10".
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr FROM (SELECT DISTINCT matricola FROM tmp_prat WHERE username = ? AND matricola <> 0) "
             "LEFT JOIN praticante ON cd_matr = matricola "
             "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi, cd_matr"_s,
             sessione.postazione)) {
        ++scelti;
        if (!riga.nullo(0))
            piano.chiavi << riga.intero(0);
    }
    if (piano.chiavi.size() < scelti) {
        piano.avvisi << u"Nominativi scaricati: %1 su %2 scelti.\nGli altri non sono più nel registro."_s
                            .arg(piano.chiavi.size())
                            .arg(scelti);
    }
}

} // namespace

void esigiEdizionePrevista(const Edizione &edizione)
{
    // Called only for its refusal; the result isn't needed.
    procedura(edizione);
}

std::optional<QStringList> scaricaPraticanti(const Sessione &sessione, const Caselle &caselle,
                                             const Destinazione &destinazione, const Progresso &progresso)
{
    const Procedura &come = procedura(sessione.edizione);
    Piano piano{nomeTabella, {}, rigaPraticante(), {}};
    // The columns follow the edition's table, not the order of the boxes.
    for (const GruppoDati &gruppo : come.gruppi()) {
        if (caselle.contains(gruppo.casella))
            piano.dati << gruppo.dati;
    }
    // Database errors are rethrown under the name of the edition's procedure; other exceptions
    // pass through unchanged.
    try {
        scegliPraticanti(sessione, piano);
        return esegui(sessione.db, piano, destinazione, progresso);
    } catch (const ErroreDatabase &errore) {
        throw erroreIn(come.nome, errore, true);
    }
}

} // namespace Scarico::Prat
