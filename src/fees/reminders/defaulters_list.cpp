/*
 * Builds the SQL that lists who owes dues, tells whether rows read earlier still match the
 * database, and records reminder states on the dues behind them. sqlMorosi() wraps a defaulters'
 * query in an outer SELECT whose name, status and number depend on class and edition;
 * importiAttuali() runs that SQL again and compares. avvertenza() and AssegnaStatoSollecito() work
 * on rows read from it, so they rely on its column names.
 */
#include "fees/reminders/defaulters_list.h"

#include "registers/common/people/member.h"
#include "registers/common/status/company_status.h"

namespace Quote {

namespace {

const QString nominativo = u"ds_cognome || ' ' || COALESCE(ds_nome, '')"_s;

// Letter 'A' and number 12 give 'A 12'; without a letter the trim leaves '12', and without either
// an empty text.
QString conLettera(const QString &lettera, const QString &numero)
{
    return u"trim(COALESCE(%1, '') || ' ' || COALESCE(%2, ''))"_s.arg(lettera, numero);
}

QString colonne(const QString &soggetto, const QString &status, const QString &debitore, const QString &numero)
{
    return u"%1 AS soggetto, %2 AS status, %3 AS debitore, %4 AS numero"_s.arg(soggetto, status, debitore, numero);
}

QString colonneIscritti(const Edizione &edizione)
{
    // Who is on the special list goes by nr_elenco, the others by nr_collegio. "Set" stays in
    // quotes below because SET is a keyword of SQL.
    const QString numero = u"IIF(%1, nr_elenco, nr_collegio)"_s.arg(sqlInElenco());
    return colonne(u"IIF(%1, 'Elenco Speciale', 'Ravi')"_s.arg(sqlInElenco()),
                   u"CASE %1 WHEN 'IS' THEN 'Iscritto' WHEN 'SO' THEN 'Sospeso' WHEN 'CA' THEN 'Cancellato' END"_s.arg(
                       sqlStatoIscritto()),
                   nominativo,
                   edizione.conSezioni()                    ? conLettera(u"\"Set\""_s, u"nr_sezione"_s)
                   : edizione.e({u"SOLVARIS", u"BELMIRAX"}) ? conLettera(u"\"Set\""_s, numero)
                                                            : numero);
}

QString colonneSoggetto(const Edizione &edizione, const QString &classe)
{
    if (classe == u"A") {
        return colonne(u"'Società'"_s, clsStpStatus::sqlStato, u"ds_descrizione"_s, u"nr_sezione"_s);
    }
    if (classe != u"P")
        return colonneIscritti(edizione);
    return colonne(u"'Praticante'"_s,
                   u"CASE cd_stato_corr WHEN 'IS' THEN 'Iscritto' WHEN 'SO' THEN 'Sospeso' WHEN 'PD' THEN 'Sospeso' "
                   "WHEN 'IN' THEN 'Interruz.' WHEN 'FP' THEN 'Fine Pratica' WHEN 'CA' THEN 'Cancellato' END"_s,
                   nominativo,
                   edizione.e({u"DORVALIS", u"KELVANTO"}) ? conLettera(u"sezione"_s, u"nr_collegio"_s)
                                                          : u"nr_collegio"_s);
}

QString colonneAnni(const FiltriMorosi &filtri)
{
    if (!filtri.anniRaggruppati)
        return u"cd_ann_comp AS anni, COALESCE(CAST(stato AS INTEGER), 0) AS sollecito"_s;
    // A member who owes for 2023 alone shows '2023', a trainee '2023-2023'. The state is a
    // constant 0, as one row may cover years with different states.
    return u"IIF(cd_tip_collegio = 'C' AND anno_ini = anno_fin, anno_ini, anno_ini || '-' || anno_fin) AS anni, "
           "0 AS sollecito"_s;
}

// The bar keeps neighbouring values apart: without it 1 and 23 would read like 12 and 3. Name,
// status and reminder state are left out, so a change in those doesn't count.
QString posizione(const Record &moroso)
{
    QString testo;
    for (const QStringView colonna :
         {u"cd_matr", u"anni", u"ImportoDovuto", u"ImportoVersato", u"Scoperto", u"MoraDovuta", u"MoraPagata"})
        testo += moroso.testo(colonna) + u'|';
    return testo;
}

} // namespace

Condizione sqlMorosi(const Sessione &sessione, const FiltriMorosi &filtri)
{
    const Condizione quote = (filtri.anniRaggruppati ? Stampe::SQLStampaMorosiRaggruppati
                                                     : Stampe::SQLStampaMorosi)(sessione, filtri.scelta);
    // The outer columns are filled in before quote.testo is appended, so a percent sign in the
    // inner query is left alone. WHERE 1 lets further conditions follow with AND.
    Condizione sql{u"SELECT cd_tip_collegio AS classe, cd_matr, %1, %2, ImportoDovuto, ImportoVersato, "
                   "ImportoDaVersare, ImportoPagato, ImportoScaduto - ImportoVersato AS Scoperto, MoraDovuta, "
                   "MoraPagata, MoraDaPagare, MoraScaduta - MoraPagata AS MoraScoperta, NULLIF(DeltaPV, 0) AS DeltaPV "
                   "FROM ("_s.arg(colonneSoggetto(sessione.edizione, filtri.scelta.classe), colonneAnni(filtri))
                       + quote.testo + u") WHERE 1"_s,
                   quote.valori};
    if (filtri.sollecito && !filtri.anniRaggruppati)
        sql += {u" AND sollecito = ?"_s, {*filtri.sollecito}};
    return sql;
}

bool importiAttuali(const Sessione &sessione, FiltriMorosi filtri, const std::vector<Record> &morosi)
{
    filtri.sollecito.reset(); // rows stay in the list when they are given another state
    const Condizione sql = sqlMorosi(sessione, filtri);
    QSet<QString> attuali;
    for (const Record &moroso : sessione.db.tutte(sql.testo, sql.valori))
        attuali << posizione(moroso);
    // Rows that are new in the database don't matter here, and an empty list passes.
    return std::ranges::all_of(morosi, [&](const Record &moroso) { return attuali.contains(posizione(moroso)); });
}

QString FormattaEuro(Euro importo)
{
    return u"€  "_s + importo.testo().rightJustified(7);
}

QString avvertenza(const Record &moroso)
{
    // The list turns a DeltaPV of 0 into NULL, so null means that the amounts agree.
    if (moroso.nullo(u"DeltaPV"))
        return {};
    return u"Attenzione! Importo Pagato %1 incoerente rispetto a quello Versato %2!"_s.arg(
        FormattaEuro(moroso.euro(u"ImportoPagato")), FormattaEuro(moroso.euro(u"ImportoVersato")));
}

QList<int> AssegnaStatoSollecito(Database &db, const std::vector<Record> &morosi, int stato, bool dopoLettera)
{
    // After a letter the higher state wins: with 1 to record, dues at 2 stay at 2, but otherwise
    // they drop to 1. State 0 is stored as NULL, which toInt() reads back as 0. The year is
    // compared with a single cd_ann_comp, so a grouped '2021-2023' finds no dues.
    static const QString assegna =
        u"UPDATE quote_dovute AS d SET stato = NULLIF(IIF(?5, MAX(?1, COALESCE(%1, '')), ?1), '0') "
        "WHERE cd_tip_collegio = ?2 AND cd_matr = ?3 AND cd_ann_comp = ?4 RETURNING stato"_s.arg(
            Stampe::sqlSollecito(u"d"_s));
    QList<int> stati;
    Transazione transazione(db);
    for (const Record &moroso : morosi)
        stati << db.valore(assegna, QString::number(stato), moroso.testo(u"classe"), moroso.intero(u"cd_matr"),
                           moroso.testo(u"anni"), dopoLettera)
                     .toInt();
    transazione.conferma();
    return stati;
}

} // namespace Quote
