/*
 * Update steps that correct or fill in the members' records: enrolment dates, section numbers,
 * seniority texts, qualifications. Each takes the shared Dati, works through SQL on dati.db or
 * hands over to a class such as clsStatus, and returns its outcome as text. Some leave a setting
 * in VEKGenerali and do nothing when they find it again; others select by their conditions the
 * fields still to be filled. The two steps that copy section numbers share one setting, so
 * whichever succeeds first shuts out the other.
 */
#include "core/setting_names.h"
#include "registers/common/people/member.h"
#include "registers/common/people/search_surname.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_engine.h"
#include "registers/common/status/status_seniority.h"
#include "registers/qualifications/study_titles.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

namespace {

// A section number that one of the member's events has given him is his, also in a register that lacks the setting.
const QString senzaNumeroDeliberato =
    u" AND NOT EXISTS (SELECT 1 FROM status_ragioniere S WHERE S.cd_matr = ragioniere.cd_matr "
    "AND S.nr_sezione > 0 AND S.nr_sezione = ragioniere.nr_sezione)"_s;

// One statement of copiaNumeri with the words that report it when it fails.
struct Fase
{
    QString testo;
    QString sql;
};

// Once: a setting remembers it. An error says how far it got.
QString copiaNumeri(Dati &dati, std::initializer_list<Fase> fasi)
{
    constexpr QStringView segno = Impostazioni::CopiaNrCollegioInNrSezione.nome;
    if (EsisteInVekGenerali(dati.db, segno))
        return u"non necessario."_s;
    // Set before each statement and kept outside the lambda, so that after an error it still names
    // the phase that failed.
    QString raggiunta;
    const auto errore = dati.tenta([&] {
        // The phases and the setting share one transaction: the setting must not remain without
        // the copies, or a later run would skip them.
        Transazione transazione(dati.db);
        for (const Fase &fase : fasi) {
            raggiunta = fase.testo;
            dati.db.esegui(fase.sql);
        }
        raggiunta = u"Creazione valore di controllo in VEKGenerali ... "_s;
        ScriviVekGenerali(dati.db, segno, dati.sessione.dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss"_s));
        transazione.conferma();
    });
    return errore ? raggiunta + u"\nErrore %1: "_s.arg(errore->numero()) + errore->descrizione() : u"fatto."_s;
}

// Takes the periods of the register that the elenco flag points to, in order of enrolment.
QString CalcolaAnzianita(Database &db, const Record &membro)
{
    std::vector<Storia::Periodo> periodi;
    for (const Riga &riga : db.righe(u"SELECT dt_iscrizione, dt_cancellazione FROM status_anzianita "
                                     "WHERE cd_matr = ? AND fl_iscritto_elenco = ? ORDER BY dt_iscrizione"_s,
                                     membro.intero(u"cd_matr"), membro.vero(u"elenco")))
        periodi.push_back({riga.data(0), riga.data(1)});
    // Without recorded periods, one open period from dt_anzianita stands in. The caller has
    // already turned away members whose dt_anzianita is null.
    if (periodi.empty())
        periodi.push_back({membro.data(u"dt_anzianita"), {}});
    return Anzianita::testo(periodi);
}

QString DescriviIscritto(const Record &membro)
{
    return u"(%1 IscrEL=%2 NrAlbo=%3 NrCollegio=%4)...."_s.arg(membro.testo(u"cd_matr"),
                                                               membro.vero(u"elenco") ? u"True"_s : u"False"_s,
                                                               membro.testo(u"nr_albo"), membro.testo(u"nr_collegio"));
}

} // namespace

QString AggiornaDataIscrizione(Dati &dati)
{
    // Sets the column to the latest enrolment event up to today: with events in 2001 and 2010 the
    // date is that of 2010, and one dated tomorrow doesn't count. Members without such an event
    // keep what they have. The column name is put in with arg because SQL can't bind a name.
    const auto aggiorna = [&](QStringView colonna, const QString &registro, const QString &passaggio) {
        return dati.db.esegui(
            u"UPDATE ragioniere SET %1 = U.giorno FROM (SELECT cd_matr, MAX(dt_evento) AS giorno FROM "
            u"status_ragioniere "
            "WHERE cd_evento = ? AND cd_tip_evento = 'IS' AND cd_mot_evento IN ('IS', 'RE', ?, 'TR', 'PR', 'PC') "
            "AND dt_evento <= ? GROUP BY cd_matr) U WHERE U.cd_matr = ragioniere.cd_matr"_s.arg(colonna),
            registro, passaggio, dati.sessione.dialogo.oggi());
    };
    const int albo = aggiorna(u"dt_iscrizione", u"AL"_s, u"TE"_s);
    return u"(Records AL: %1, EL: %2) ... fatto"_s.arg(albo).arg(aggiorna(u"dt_iscrizione_elenco", u"EL"_s, u"TA"_s));
}

QString ImpostaEtichettaSettori(Dati &dati)
{
    // The error is shown and then thrown on, so that the caller still learns that the step failed.
    try {
        Sezioni::aggiorna(dati.sessione);
    } catch (const Errore &errore) {
        dati.sessione.dialogo.mostra(u"Errore: "_s + QString::fromUtf8(errore.what()), Icona::Errore);
        throw;
    }
    return u"fatto."_s;
}

QString CoerenzaStatoAttuale(Dati &dati)
{
    clsStatus stati(dati.sessione);
    // False means that the rebuilding failed, and the warnings become the error text. Warnings
    // after a success are the members whose state changed.
    if (!stati.ricostruisci())
        throw Errore(stati.Warnings());
    if (stati.Warnings().isEmpty())
        return u"fatto."_s;
    // The dialog gets a shortened list, the summary below the full one.
    dati.sessione.dialogo.mostra(u"Attenzione, i professionisti in elenco (%1) hanno cambiato lo 'Stato Attuale', "
                                 "si prega di verificare lo Status!\n"_s.arg(stati.ContaCambiStatoAttuale())
                                     + elencoBreve(stati.Warnings().split(u'\n')),
                                 Icona::Avviso);
    dati.riepilogo.riga(stati.Warnings() + u'\n');
    return u"fatto."_s;
}

QString CoerenzaRagioniere(Dati &dati)
{
    clsStatus(dati.sessione).ricostruisci();
    return u"fatto."_s;
}

QString CopiaNumeroSezioneDoppia(Dati &dati)
{
    // The order counts. NULL satisfies neither = 0 nor <> 0, so without the first phase such
    // members would be passed over by both copies. With nr_collegio 57, a Nr_SezioneB of 0 gives
    // section 57 and one of 12 gives 12, unless an event of the member confirms the number he has.
    return copiaNumeri(
        dati, {{u"Sostituzione del valore Null con 0 nel campo Nr_SezioneB ... "_s,
                u"UPDATE ragioniere SET Nr_SezioneB = 0 WHERE Nr_SezioneB IS NULL"_s},
               {u"Copia del valore nr_collegio nel campo Nr_Sezione dove Nr_SezioneB=0 ... "_s,
                u"UPDATE ragioniere SET nr_sezione = nr_collegio WHERE Nr_SezioneB = 0"_s + senzaNumeroDeliberato},
               {u"Copia del valore Nr_SezioneB nel campo Nr_Sezione dove Nr_SezioneB diverso da 0 ... "_s,
                u"UPDATE ragioniere SET nr_sezione = Nr_SezioneB WHERE Nr_SezioneB <> 0"_s + senzaNumeroDeliberato}});
}

QString CopiaNumeroSezione(Dati &dati)
{
    // Only a positive nr_collegio is copied, so a zero or null one doesn't wipe out a section
    // number.
    return copiaNumeri(
        dati, {{u"Copia del valore nr_collegio nel campo Nr_Sezione ... "_s,
                u"UPDATE ragioniere SET nr_sezione = nr_collegio WHERE nr_collegio > 0"_s + senzaNumeroDeliberato}});
}

QString ImpostaCognomeRicerca(Dati &dati)
{
    CognomeRicerca::aggiorna(dati.db);
    return u"fatto"_s;
}

QString AggiornaDescrizioneAnzianita(Dati &dati)
{
    // Only empty descriptions are taken, so texts already written are kept and a repeated run goes
    // on with the rest.
    const std::vector<Record> membri = dati.db.tutte(
        u"SELECT cd_matr, nr_albo, nr_collegio, dt_anzianita, cd_stato_elenco IN ('IS', 'SO') AS elenco "
        "FROM ragioniere WHERE %1 AND COALESCE(ds_anzianita, '') = '' ORDER BY cd_matr"_s.arg(sqlPresente()));
    for (const Record &membro : membri) {
        // The first member without a date ends the step, and the text returned identifies him.
        // Those with a lower cd_matr have had their description written by then.
        if (membro.nullo(u"dt_anzianita")) {
            dati.avvisa(
                u"ATTENZIONE! Si è verificato un errore durante l'aggiornamento della 'Descrizione Anzianità'"_s);
            return u"Anzianità=Null "_s + DescriviIscritto(membro) + u"Errore"_s;
        }
        dati.db.esegui(u"UPDATE ragioniere SET ds_anzianita = ? WHERE cd_matr = ?"_s,
                       CalcolaAnzianita(dati.db, membro).left(255), membro.intero(u"cd_matr"));
    }
    return membri.empty() ? u"non necessario"_s : u"fatto (NroRecords: %1)"_s.arg(membri.size());
}

QString AllineaNrElenco(Dati &dati)
{
    dati.db.esegui(u"UPDATE ragioniere SET nr_elenco = nr_collegio WHERE nr_elenco = 0"_s);
    // Counts groups, not members: three members with the same nr_albo and the same number make
    // one. Duplicates are only reported, not changed. nr_elenco is counted after the UPDATE above,
    // so copied numbers are included.
    const auto doppi = [&](QStringView colonna, const QString &esito) {
        const int gruppi = dati.db
                               .valore(u"SELECT COUNT(*) FROM (SELECT 1 FROM ragioniere WHERE %1 IS NOT NULL "
                                       "GROUP BY nr_albo, %1 HAVING COUNT(*) > 1)"_s.arg(colonna))
                               .toInt();
        return gruppi > 0 ? esito.arg(gruppi) : QString();
    };
    return doppi(u"nr_collegio", u" (%1  NrCollegio Doppi) ..."_s) + doppi(u"nr_elenco", u" (%1  NrElenco Doppi) ..."_s)
           + u"fatto"_s;
}

QString AssegnaAbilitazione8108(Dati &dati)
{
    constexpr QStringView scelta = Impostazioni::AssegnazioneLegge8108.nome;
    // Only the presence of the setting is tested, not its value, so a refusal stored as 0 also
    // keeps the question from being asked again.
    if (EsisteInVekGenerali(dati.db, scelta))
        return u"non necessario"_s;
    const bool assegna = dati.sessione.dialogo.conferma(
        u"Vuoi assegnare automaticamente l'abilitazione al Dlgs. 81/08 per chi era abilitato al Dlgs. 494/96?"_s);
    ScriviVekGenerali(dati.db, scelta, assegna ? u"1"_s : u"0"_s,
                      u"Assegnazione automatica Dlgs. 81/08 per gli abilitati Dlgs. 494/96"_s);
    if (!assegna)
        return u"non fatto"_s;
    // The slash in both names makes the quotes necessary. The old qualification serves as the
    // condition itself, so 0 and null are left out.
    return fattoSe(dati.db.esegui(u"UPDATE ragioniere SET \"fl_legge81/08\" = 1 WHERE \"legge494/96\""_s) > 0);
}

QString ImpostaTitoloStudioAbilitazioni(Dati &dati)
{
    // A title is linked only when the member has exactly one. If its progressivo is 3, the field
    // becomes 3; with none or two, HAVING leaves no row and COALESCE keeps the 0, since nothing
    // tells which title applies.
    return fattoSe(
        dati.db.esegui(
            u"UPDATE Settori_Rag SET ProgressivoTS = COALESCE((SELECT MIN(progressivo) FROM titolo_studio_rag T "
            "WHERE T.cd_matr = Settori_Rag.cd_matr HAVING COUNT(*) = 1), 0) WHERE ProgressivoTS = 0"_s)
        > 0);
}

QString AllineaTipiTitoliStudio(Dati &dati)
{
    return fattoSe(TitoliStudio::allineaTipi(dati.sessione) > 0);
}

QString RicordaPecInviate(Dati &dati)
{
    // Fills only a null ds_ini_pec, so a value already recorded stays. The comparison with the
    // empty text also excludes a null ds_legalmail, because comparing null is never true.
    return fattoSe(dati.db.esegui(u"UPDATE ragioniere SET ds_ini_pec = TRIM(ds_legalmail) WHERE ds_ini_pec IS NULL "
                                  "AND cd_ini_pec IN (1, 3) AND TRIM(ds_legalmail) <> ''"_s)
                   > 0);
}

} // namespace Aggiornamento
