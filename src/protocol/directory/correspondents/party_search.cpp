/*
 * Copies the parties of one kind into a temporary table, with an accent-free column to search in,
 * and composes the queries that sift it. The constructor does the reading, while con() only
 * returns SQL and its parameters, which the caller runs on the same connection while the object
 * lives.
 */
#include "protocol/directory/correspondents/party_search.h"

#include "platform/values/plain_letters.h"
#include "protocol/directory/correspondents/correspondents.h"
#include "protocol/directory/people_sql.h"

namespace Protocollo {

namespace {

// In the order of the table's columns.
QString tutti(const Sessione &sessione, const QString &tipo)
{
    if (tipo == u"L")
        return u"SELECT descr, 0, id, descr, NULL, NULL, NULL, NULL FROM prot_liste WHERE id >= 0 ORDER BY descr"_s;
    if (tipo == u"C")
        return u"SELECT %1, dt_cessazione IS NOT NULL, id, denominazione%2, attenzione, cd_fiscale, indirizzo, citta "
               "FROM prot_corrispondenti ORDER BY denominazione COLLATE nomi"_s.arg(
                   Corrispondenti::sqlCercato(sessione),
                   sessione.collegio.codiceCliente == u"VEK"
                       ? u" || ' - ' || COALESCE(citta, '') || ' (' || COALESCE(provincia, '') || ')'"_s
                       : QString());
    const SqlParte parte = SqlParte::di(sessione, tipo, IndirizzoPostale::Nessuno);
    return u"SELECT %1, 0, cd_matr, %2, NULL, cd_fiscale, %3, %4 FROM %5 ORDER BY %6"_s.arg(
        parte.nome, parte.conNumero, parte.indirizzo, parte.citta, parte.tabella, parte.ordine);
}

const QString mostrate = u"id, DenominazioneCalc, attenzione, cd_fiscale, indirizzo, citta"_s;

} // namespace

RicercaParti::RicercaParti(const Sessione &sessione, const QString &tipo) : m_db(sessione.db)
{
    // Gives each object a table name of its own, so that two searches on one connection don't
    // collide.
    static int numero = 0;
    m_tabella = u"parti_"_s + QString::number(++numero);
    // The names listed in parti() match the columns of tutti() by position. Rows go in by its
    // ORDER BY, and con() adds no sorting.
    m_db.esegui(u"CREATE TEMP TABLE %1 AS WITH parti (cercato, cessato, %2) AS (%3) "
                "SELECT senza_accenti(cercato) AS cercato, cessato, %2 FROM parti"_s.arg(m_tabella, mostrate,
                                                                                         tutti(sessione, tipo)));
}

Condizione RicercaParti::con(const QString &testo, bool cessati) const
{
    // With cessati at 1 the first test passes for all rows; with 0 it drops the ceased ones.
    return Condizione{u"SELECT %1 FROM temp.%2 WHERE (? OR NOT cessato)"_s.arg(mostrate, m_tabella), {int(cessati)}}
           + eAnche(testo.isEmpty() ? Condizione() : contiene(u"cercato"_s, senzaAccenti(testo)));
}

} // namespace Protocollo
