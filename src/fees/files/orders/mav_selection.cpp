/*
 * Chooses the dues to be collected and prepares qImportiMav, the query from which the orders are
 * read. For each class, conditions on debtors and dues are put together as SQL text with their
 * bound values. The dues then go into tmpPreparazioneMav one by one or, when unpaid ones are to be
 * gathered, as a single balance for each debtor. qImportiMav sums that table by debtor and, if so
 * chosen, by instalment. The account statement borrows its conditions on the dues from here.
 */
#include "fees/files/orders/mav_selection.h"

#include "fees/common/dues.h"
#include "prints/data/print_data.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace Quote {

namespace {

// Dues and payments alike.
Condizione negliAnni(const clsExportQuote &scelte)
{
    // The year is compared as a number for "up to" and as text for "equal to". The column has no
    // table name, so the same piece fits both quote_dovute and quote_pagate.
    if (scelte.insoluti == Insoluti::Precedenti)
        return {u"CAST(cd_ann_comp AS INTEGER) <= ?"_s, {scelte.anno}};
    return {u"cd_ann_comp = ?"_s, {QString::number(scelte.anno)}};
}

// Banks are not asked for a single cent.
Condizione almenoIlMinimo(const clsExportQuote &scelte, const QString &importo)
{
    // Amounts are in cents: a minimum of 5,00 binds 500, and without a minimum the bound is 2.
    return {importo + u" >= ?"_s, {scelte.ImportoMinimo > Euro() ? scelte.ImportoMinimo.centesimi() : 2}};
}

Condizione dovuteScelte(const clsExportQuote &scelte, const QString &classe, bool perTipo)
{
    Condizione dove = Condizione{u"d.cd_tip_collegio = ?"_s, {classe}} + eAnche(negliAnni(scelte));
    // For a balance only class and year count here. The minimum is applied later to what remains,
    // as a single due says little about it.
    if (scelte.insoluti != Insoluti::Nessuno)
        return dove;
    dove += eAnche(almenoIlMinimo(scelte, sqlResiduo));
    if (!scelte.TipoPagamento.isEmpty())
        dove += eAnche({u"d.cd_tip_pagamento = ?"_s, {scelte.TipoPagamento}});
    // The text "Null" asks for dues with no such type, whereas an empty choice sets no condition
    // at all.
    if (scelte.TipoVersamento == u"Null")
        dove += eAnche({u"COALESCE(d.cd_tip_versamento, '') = ''"_s, {}});
    else if (!scelte.TipoVersamento.isEmpty())
        dove += eAnche({u"d.cd_tip_versamento = ?"_s, {scelte.TipoVersamento}});
    // SenzaNumero takes dues without an instalment, and a number from 0 up takes that instalment.
    if (scelte.NumeroRata == clsExportQuote::SenzaNumero)
        dove += eAnche({u"COALESCE(d.pr_rata, '') = ''"_s, {}});
    else if (scelte.NumeroRata >= 0)
        dove += eAnche({u"d.pr_rata = ?"_s, {QString::number(scelte.NumeroRata)}});
    if (perTipo && scelte.TipoQuota != u"T")
        dove += eAnche({u"d.tipo = ?"_s, {scelte.TipoQuota}});
    return dove;
}

Condizione iscrittiScelti(const clsExportQuote &scelte)
{
    Condizione dove;
    // When both kinds or neither are chosen there is nothing to tell apart. Otherwise
    // TipoPersonaES alone says which value of the flag is wanted.
    if (scelte.TipoPersonaProfessionisti != scelte.TipoPersonaES)
        dove += eAnche({u"fl_iscritto_elenco = ?"_s, {int(scelte.TipoPersonaES)}});
    if (!scelte.IncludiSospesi)
        dove += eAnche({sqlStatoIscritto() + u" IS NOT 'SO'"_s, {}});
    if (!scelte.IncludiCancellati) {
        // A member with CA in cd_stato_attuale stays if he is on the list, and one with CA in
        // cd_stato_elenco stays only while cd_stato_attuale is IS.
        dove += eAnche({u"NOT (cd_stato_attuale IS 'CA' AND NOT fl_iscritto_elenco) "
                        "AND NOT (cd_stato_elenco IS 'CA' AND cd_stato_attuale IS NOT 'IS')"_s,
                        {}});
    }
    return dove;
}

// The keys of the debtors that the choices leave in.
Condizione debitoriScelti(const clsExportQuote &scelte, const QString &classe)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    // The pieces added below bring their own AND, and "WHERE 1" gives them something to follow
    // even when no other condition comes.
    Condizione chiavi{u"SELECT %1 FROM %2 WHERE 1"_s.arg(tabella.chiave, tabella.nome), {}};
    if (classe == u"C")
        chiavi += iscrittiScelti(scelte);
    // Leaves out whoever enrolled from 1 January of the chosen year on; the last day of the year
    // before still passes, as does an empty date.
    if (scelte.insoluti != Insoluti::Nessuno && !scelte.IncludiIscrittiAnno)
        chiavi += eAnche({u"dt_iscrizione IS NULL OR dt_iscrizione < ?"_s, {QDate(scelte.anno, 1, 1)}});
    // Debtors without a payment type pass along with those of the chosen one.
    if (classe != u"A" && !scelte.TipoPagamentoAnag.isEmpty())
        chiavi +=
            eAnche({u"COALESCE(cd_tip_pagamento, '') = '' OR cd_tip_pagamento = ?"_s, {scelte.TipoPagamentoAnag}});
    return chiavi;
}

void inserisciSingole(Database &db, const Condizione &dove)
{
    // There is no column list, so the SELECT must follow the columns of tmpPreparazioneMav in
    // number and order.
    db.esegui(u"INSERT INTO tmpPreparazioneMav SELECT progressivo, cd_tip_collegio, dt_creazione, cd_tip_pagamento, "
              "cd_matr, cd_ann_comp, pr_rata, ip_quotaEuro, dt_scadenza, anno_emissione_ruolo, mese_emissione_ruolo, "
              "tipo, %1 FROM quote_dovute d WHERE %2"_s.arg(sqlResiduo, dove.testo),
              dove.valori);
}

// One row for each debtor: all that he was asked for, less all that he has paid, an agent's fee included.
void inserisciSommate(Database &db, const clsExportQuote &scelte, const Condizione &dove)
{
    const Condizione anni = negliAnni(scelte);
    const Condizione minimo = almenoIlMinimo(scelte, u"resto"_s);
    // Dues of 100 and 50 with 120 paid leave one row of 30. The values are bound in the order in
    // which their conditions stand in the text: years of the payments, dues, minimum. Grouping by
    // cd_matr is enough because the condition on the dues fixes the class.
    db.esegui(
        u"INSERT INTO tmpPreparazioneMav (progressivo, cd_tip_collegio, dt_creazione, cd_matr, dt_scadenza, "
        "ImportoMav) WITH somme AS MATERIALIZED (SELECT MAX(progressivo), cd_tip_collegio, MAX(dt_creazione), "
        "cd_matr, MAX(dt_scadenza), SUM(ip_quotaEuro - ip_abbuonoEuro) - (SELECT COALESCE(SUM(ip_versatoEuro), 0) "
        "FROM quote_pagate p WHERE p.cd_tip_collegio = d.cd_tip_collegio AND p.cd_matr = d.cd_matr AND %1) "
        "AS resto FROM quote_dovute d WHERE %2 GROUP BY cd_matr) SELECT * FROM somme WHERE %3"_s.arg(
            anni.testo, dove.testo, minimo.testo),
        anni.valori, dove.valori, minimo.valori);
}

} // namespace

void selezionaMav(const Sessione &sessione, const clsExportQuote &scelte)
{
    Database &db = sessione.db;
    Stampe::creaTabella(sessione, u"tmpPreparazioneMav"_s);
    for (const QString &classe : scelte.classi()) {
        const Condizione debitori = debitoriScelti(scelte, classe);
        // The type of due is a filter for class C alone. The debtor keys come last in the text,
        // and so do their values.
        const Condizione dove = dovuteScelte(scelte, classe, classe == u"C")
                                + eAnche({u"d.cd_matr IN (%1)"_s.arg(debitori.testo), debitori.valori});
        if (scelte.insoluti == Insoluti::Nessuno)
            inserisciSingole(db, dove);
        else
            inserisciSommate(db, scelte, dove);
    }
    // A chosen date replaces that of each due; otherwise qImportiMav takes the latest date among
    // the dues of an order.
    if (scelte.DataScadenza.isValid())
        db.esegui(u"UPDATE tmpPreparazioneMav SET dt_scadenza = ?"_s, scelte.DataScadenza);
    // Instalments of 50 and 70 make two orders when they are kept apart. Otherwise rata is NULL in
    // each row, and the grouping joins them into one of 120.
    Stampe::CreaLocalQueryDef(
        db,
        u"SELECT cd_tip_collegio, cd_matr, %1 AS rata, SUM(ImportoMav) AS TotaleMav, MAX(dt_scadenza) AS DataScadenza, "
        "MAX(dt_creazione) AS DataCreazione, MAX(progressivo) AS UltimoProgressivo FROM tmpPreparazioneMav "
        "GROUP BY cd_tip_collegio, cd_matr, rata ORDER BY cd_tip_collegio, cd_matr"_s.arg(
            scelte.NumeroRata == clsExportQuote::Suddivise ? u"pr_rata"_s : u"NULL"_s),
        u"qImportiMav"_s);
}

// The conditions call the table d, so a query that uses them must give quote_dovute that alias.
Condizione dovuteInEstratto(const clsExportQuote &scelte, const QString &classe)
{
    return dovuteScelte(scelte, classe, true);
}

} // namespace Quote
