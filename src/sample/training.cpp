/*
 * Makes a sample file of training credits next to the register, for the two editions named at the
 * top of the function. The register supplies the members; the regulations, the constraints and the
 * yearly events are fixed text. Remainders of the member number, in one case with the year added,
 * decide who lacks or gains something, so the same register and year give the same rows. An
 * existing file is left alone.
 */
#include "sample/training.h"

#include "core/session.h"
#include "core/setting_names.h"

void aggiungiFormazione(Database &registro, const QString &cartellaDati, const Edizione &edizione, QDate oggi)
{
    if (!edizione.e({u"DORVALIS", u"SOLVARIS"}))
        return;
    const QFileInfo accanto(registro.percorso());
    const QString file = accanto.baseName() + u"-FPC.mdb"_s;
    // Written before the test for the file, so a register whose training file is already there
    // still gets its name. Kestrova.mdb gives Kestrova-FPC.mdb.
    clsVekGenerali(registro).imposta(Impostazioni::FpcDB, file);
    if (accanto.dir().exists(file))
        return;
    const QString ordine = edizione.e({u"DORVALIS"}) ? u"KZC"_s : u"KZB"_s;
    Database db(accanto.dir().filePath(file), Database::CreaSeManca);
    Schema::leggi(cartellaDati + u"schema/training.schema"_s).crea(db);
    Transazione transazione(db);
    db.esegui(u"INSERT INTO fpc_regolamenti VALUES (?1, 1, 'Regolamento 2008'), (?1, 2, 'Regolamento 2017')"_s, ordine);
    db.esegui(
        u"INSERT INTO fpc_vincoli VALUES (1, ?1, 2, 'Obbligo del triennio 2017-2019', 30, 3), "
        "(2, ?1, 2, 'Obbligo del triennio 2020-2022', 30, 3), (3, ?1, 2, 'Minimo annuale', 20, 0), "
        "(4, ?1, 2, 'Obbligo del triennio 2023-2025', 30, 3), (5, ?1, 2, 'Obbligo del triennio 2026-2028', 30, 3)"_s,
        ordine);
    // The year after enrolment bounds the credits below: enrolled in 2019, a member collects from
    // 2020 on; enrolled this year, none yet.
    for (const Riga &iscritto :
         registro.righe(u"SELECT cd_fiscale, cd_matr, ds_cognome || ' ' || ds_nome, strftime('%Y', dt_iscrizione) + 1 "
                        "FROM ragioniere WHERE cd_matr > 0 AND cd_fiscale <> ''"_s))
        db.esegui(u"INSERT OR IGNORE INTO fpc_professionisti VALUES (?, ?, ?, ?, ?, NULL)"_s, iscritto.testo(0), ordine,
                  iscritto.intero(1), iscritto.testo(2), iscritto.intero(3));
    // Four events a year; every fifth member misses the largest.
    db.esegui(
        u"WITH RECURSIVE anni(anno) AS (SELECT 2014 UNION ALL SELECT anno + 1 FROM anni WHERE anno < ?), "
        "eventi(n, evento, crediti, ambito) AS (VALUES (1, 'Deontologia e ordinamento', 3, NULL), "
        "(2, 'Aggiornamento annuale', 20, NULL), (3, 'Revisione legale', 5.5, 'REL'), (4, 'Pubblicazione', 4, NULL)) "
        "INSERT INTO fpc_accreditamenti SELECT codice_fiscale, anno, evento, crediti, n = 4, "
        "n = 4 AND (cd_matr + anno) % 7 = 0, 1, n = 1, n IN (2, 3), ambito FROM fpc_professionisti, anni, eventi "
        "WHERE anno >= primo_anno AND NOT (n = 2 AND cd_matr % 5 = 0)"_s,
        oggi.year());
    // Member 18 gets the row if his first year is 2021 or earlier; a member whose number nine
    // doesn't divide gets none.
    db.esegui(u"INSERT INTO fpc_esenzioni SELECT codice_fiscale, 2021, 27, 3 FROM fpc_professionisti "
              "WHERE cd_matr % 9 = 0 AND primo_anno <= 2021"_s);
    transazione.conferma();
}
