/*
 * Builds SQL expressions for what a member has declared, and the words and tables for pension-fund
 * states. The expressions are subqueries that name ragioniere.cd_matr, so they work only inside a
 * query that has ragioniere under that very name, not under an alias. Two functions write to the
 * database, for occupations and for fund states; the others return text. Words and table for the
 * states draw on one list per edition and so agree.
 */
#include "prints/data/declared_queries.h"

#include "prints/data/print_data.h"
#include "registers/common/codes/fund_states.h"

using namespace Espressioni;

namespace {

const QString sue = u" d WHERE d.cd_matr = ragioniere.cd_matr "_s;
// Built from sue and therefore defined after it. The rowid settles ties, so the single occupation
// is also the first one of the list.
const QString occupazioniInOrdine =
    u"SELECT occupazione AS voce FROM occupazioni_dichiarate"_s + sue + u"ORDER BY Predefinito DESC, d.rowid"_s;

QString tagliato(const QString &testo)
{
    // SQL counts characters from 1, and a Null stays Null.
    return u"substr(%1, 1, 255)"_s.arg(testo);
}

QStringList nomiStatiCassa(const Edizione &edizione)
{
    // The order matters, as a name is found by its position: a new one in the middle would shift
    // the meaning of those after it.
    if (edizione.e({u"TESSAVORNE"}))
        return {u"Iscritto"_s, u"Iscritto non libero professionista"_s, u"Non iscritto"_s, u"Sconosciuto"_s};
    QStringList nomi;
    for (const VoceLista &voce : StatiCassa::voci(edizione))
        nomi << voce.testo;
    return nomi;
}

} // namespace

QString Dichiarati::attivitaPrevalente()
{
    // b is the general entry, the one with cd_dettaglio 0, and must exist; t is the detail and may
    // be missing. A declaration whose own detail is 0 gets no t, or its general description would
    // appear twice. MAX reduces several declarations to one value and gives Null when there are
    // none.
    return u"(SELECT MAX(%1) FROM altri_dati d "
           "JOIN tb_altri_dati b ON b.tipo = d.tipo AND b.cd_base = d.cd_base AND b.cd_dettaglio = 0 "
           "LEFT JOIN tb_altri_dati t ON t.tipo = d.tipo AND t.cd_base = d.cd_base AND t.cd_dettaglio = d.cd_dettaglio "
           "AND d.cd_dettaglio <> 0 WHERE d.cd_matr = ragioniere.cd_matr AND d.tipo = 'AP')"_s.arg(
               unite({u"b.descr"_s, u"t.descr"_s}, u" "));
}

QString Dichiarati::attivitaSpecifica()
{
    return u"(SELECT MIN(attspec) FROM attivita_specifiche_dichiarate"_s + sue + u')';
}

QString Dichiarati::occupazione()
{
    return u'(' + occupazioniInOrdine + u" LIMIT 1)"_s;
}

QString Dichiarati::attivitaSpecifiche()
{
    return tagliato(elenco(u"SELECT attspec AS voce FROM attivita_specifiche_dichiarate"_s + sue + u"ORDER BY 1"_s));
}

QString Dichiarati::occupazioni(QStringView separatore)
{
    return tagliato(elenco(occupazioniInOrdine, separatore));
}

QString Dichiarati::titoliStudio()
{
    return tagliato(elenco(u"SELECT ds_titolo AS voce FROM titolo_studio_rag d JOIN titolo_studio USING (cd_titolo) "
                           "WHERE d.cd_matr = ragioniere.cd_matr ORDER BY progressivo"));
}

QString Dichiarati::dateTitoliStudio()
{
    // Where the date expression gives Null, the stored text itself is taken; an empty one counts
    // as Null.
    return tagliato(elenco(u"SELECT COALESCE(%1, NULLIF(data_titolo_studio, '')) AS voce FROM titolo_studio_rag"_s.arg(
                               giorno(dataInTesto(u"data_titolo_studio")))
                           + sue + u"ORDER BY progressivo"_s));
}

QString Dichiarati::datiProfessionali()
{
    return elenco(u"SELECT DatiProf AS voce FROM dati_professionali_dich"_s + sue + u"ORDER BY 1"_s);
}

void Stampe::CreaTmpOccupazioni(Database &db, QStringView separatore)
{
    // The IN condition keeps out members without occupations, so a join to this table must allow
    // for a missing row.
    CreaLocalTabella(
        db,
        {u"SELECT cd_matr, %1 AS Occupazioni FROM ragioniere "
         "WHERE cd_matr IN (SELECT cd_matr FROM occupazioni_dichiarate)"_s.arg(Dichiarati::occupazioni(separatore))},
        u"tmpOccupazioni"_s);
    // SQLite wants the database name before the index, not before the table. Being unique, the
    // index also fails if a member should appear twice.
    db.esegui(u"CREATE UNIQUE INDEX locale.tmpOccupazioni_matr ON tmpOccupazioni (cd_matr)"_s);
}

QString Stampe::posizioneCassa(const Edizione &edizione, QStringView codice)
{
    return perCodice(codice, nomiStatiCassa(edizione));
}

QString Stampe::statoCassa(const Edizione &edizione)
{
    const QString stato = StatiCassa::sqlStato(edizione);
    // The current state decides whenever it is not Null. Only otherwise is the older column
    // iscr_cassa_prev read, with its own list of words, and 'Sconosciuto' stands in when that
    // gives nothing either.
    return u"CASE WHEN %1 IS NOT NULL THEN %2 ELSE COALESCE(%3, 'Sconosciuto') END"_s.arg(
        stato, posizioneCassa(edizione, stato), perCodice(u"iscr_cassa_prev", StatiCassa::vecchi(edizione)));
}

void Stampe::CreaStatiCassa(Database &db, const Edizione &edizione, const QString &database)
{
    const QString tabella = identificatore(database) + u".StatiCassa"_s;
    db.esegui(u"DROP TABLE IF EXISTS "_s + tabella);
    // Comes after the DROP, so that an edition without this table does not keep one left from
    // before.
    if (!edizione.e({u"LUMERADO", u"TESSAVORNE"}))
        return;
    db.esegui(u"CREATE TABLE %1 (iscr_eppi INTEGER PRIMARY KEY, ds_iscr_eppi TEXT COLLATE NOCASE)"_s.arg(tabella));
    // json_each numbers the entries of an array from 0, and that number becomes the code: the
    // first name gets 0, the second 1.
    db.esegui(u"INSERT INTO %1 SELECT key, value FROM json_each(?)"_s.arg(tabella),
              comeElenco(QVariant(nomiStatiCassa(edizione)).toList()));
}
