/*
 * Fills a list with one INSERT ... SELECT per call, so the database both picks and writes the
 * members. genera starts from the table of one register and appends a condition for each criterion
 * in use, text and bound values together; generaDaGruppo takes a whole work group.
 */
#include "protocol/directory/lists/generation.h"

#include "platform/database/names.h"
#include "protocol/directory/people_sql.h"

namespace Liste {

namespace {

// OR IGNORE passes over a row that the table's uniqueness rule refuses, instead of failing the
// statement. Each SELECT must give its columns in this order.
const QString inserisci = u"INSERT OR IGNORE INTO prot_lista_componenti (id, id_componente, tipo_componente) "_s;

Condizione se(const QString &confronto, const QString &valore)
{
    // A blank field adds neither text nor value, so placeholders and bound values stay in step.
    return valore.isEmpty() ? Condizione() : eAnche({confronto, {valore}});
}

Condizione nelPeriodo(const QString &colonna, QDate dal, QDate al)
{
    return dal.isValid() || al.isValid() ? eAnche(traDate(colonna, dal, al)) : Condizione();
}

// Status and date are those on the chosen register: who has left it is found as the search finds him. In any state only
// those whose register it is.
Condizione delRegistro(const Criteri &criteri)
{
    const auto su = [&](const QString &stato, const QString &iscrizione) {
        return se(stato + u" = ?"_s, criteri.stato) + nelPeriodo(iscrizione, criteri.iscrizioneDa, criteri.iscrizioneA);
    };
    if (criteri.registro == Praticanti)
        return su(u"cd_stato_corr"_s, u"dt_iscrizione"_s);
    const bool speciale = criteri.registro == ElencoSpeciale;
    const QString stato = speciale ? u"cd_stato_elenco"_s : u"cd_stato_attuale"_s;
    const QString suo = speciale ? u" AND fl_iscritto_elenco"_s : u" AND NOT fl_iscritto_elenco"_s;
    // A number of 0 lets every nr_albo through, while 3 passes only rows where it is 3. The flag
    // is tested only without a chosen state: with one, the state column alone decides.
    return eAnche({stato + u" <> '' AND ? IN (0, nr_albo)"_s + (criteri.stato.isEmpty() ? suo : QString()),
                   {criteri.nrAlbo}})
           + su(stato, speciale ? u"dt_iscrizione_elenco"_s : u"dt_iscrizione"_s);
}

} // namespace

int genera(const Sessione &sessione, int lista, const Criteri &criteri)
{
    const QString tipo = criteri.registro == Praticanti ? u"P"_s : u"A"_s;
    const auto parte = Protocollo::SqlParte::di(sessione, tipo);
    // WHERE TRUE lets each condition follow as an AND. Key and letter are bound first because
    // their placeholders come first.
    const Condizione sql =
        Condizione{inserisci + u"SELECT ?, cd_matr, ? FROM %1 WHERE TRUE"_s.arg(parte.tabella), {lista, tipo}}
        + delRegistro(criteri) + traNomi(u"ds_cognome"_s, criteri.cognomeDa, criteri.cognomeA)
        + nelPeriodo(u"dt_nascita"_s, criteri.nascitaDa, criteri.nascitaA) + se(parte.cap + u" >= ?"_s, criteri.capDa)
        + se(parte.cap + u" <= ?"_s, criteri.capA) + se(parte.provincia + u" = ? COLLATE NOCASE"_s, criteri.provincia)
        + se(u"cd_sesso = ?"_s, criteri.sesso);
    return sessione.db.esegui(sql.testo, sql.valori);
}

// A member, class C in a group, is A in the protocol.
int generaDaGruppo(Database &db, int lista, int gruppo)
{
    // Classes P and S keep their letter; other classes are left out.
    return db.esegui(inserisci
                         + u"SELECT ?, cd_matr, IIF(cd_classe = 'C', 'A', cd_classe) FROM componenti "
                           "WHERE cd_gruppo = ? AND cd_classe IN ('C', 'P', 'S')"_s,
                     lista, gruppo);
}

} // namespace Liste
