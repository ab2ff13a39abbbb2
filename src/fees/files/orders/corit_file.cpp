/*
 * Writes the CO.RI.T roll as one fixed-width record of 512 characters for each member and plan
 * with something still open. sqlRuoli sums the open dues in SQL, valoriDi turns a row into values
 * keyed by field name, and PreparaFileCorit adds the progressive number and what is the same for
 * the whole file, then has the layout format the record. Layout and values meet only through those
 * names, so a name changed in one must change in the other. The text is gathered in memory and
 * saved after the last row.
 */
#include "fees/files/orders/corit_file.h"

#include "fees/common/dues.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"
#include "platform/values/long_work.h"
#include "platform/values/rounding.h"
#include "registers/common/people/mailing_address.h"

namespace Quote {

namespace {

const Tracciato &tracciato()
{
    using enum Tracciato::Tipo;
    // An entry gives its first position, counted from 1, and then its width: nome at 17 with 30
    // characters is followed by via at 47. "numero" stands twice and takes the same value in both
    // places, ten characters wide at 7 and seven at 306.
    static const Tracciato corit(512, {{1, 6, u"ente"_s, Numero},
                                       {7, 10, u"numero"_s, Numero},
                                       {17, 30, u"nome"_s},
                                       {47, 25, u"via"_s},
                                       {72, 5, u"cap"_s, Numero},
                                       {77, 30, u"comune"_s},
                                       {107, 2, u"provincia"_s},
                                       {109, 8, u"nascita"_s, Numero},
                                       {117, 30, u"comuneNascita"_s},
                                       {147, 2, u"provinciaNascita"_s},
                                       {149, 16, u"fiscale"_s},
                                       Tracciato::fisso(220, u"00000"_s),
                                       Tracciato::fisso(257, u"00000000"_s),
                                       {281, 2, u"rate"_s, Numero},
                                       {283, 2, u"periodo"_s},
                                       {285, 8, u"scadenza"_s, Data},
                                       {293, 9, u"importo"_s, Numero},
                                       {302, 4, u"anno"_s, Numero},
                                       {306, 7, u"numero"_s, Numero},
                                       {313, 80, u"note"_s}});
    return corit;
}

// What is still open, in the instalments that are left. The roll takes whole lire from the dues that have them, and
// cents from all others.
Condizione sqlRuoli(const clsExportQuote &scelte)
{
    // Conditions and bound values grow together and in the same order, because the question marks
    // are matched by position.
    Condizione dove{u"cd_tip_collegio = 'C' AND cd_ann_comp = ?"_s, {QString::number(scelte.anno)}};
    if (!scelte.TipoPagamento.isEmpty())
        dove += eAnche({u"cd_tip_pagamento = ?"_s, {scelte.TipoPagamento}});
    if (scelte.TipoQuota != u"T")
        dove += eAnche({u"cd_tipo_ruolo = ?"_s, {scelte.TipoQuota}});
    using enum IndirizzoPostale::Parte;
    // A filled fl_Cartella other than '0' decides the address; otherwise fl_recapito does.
    const SqlPosta posta(u"C"_s, {.altro = SqlPosta::Regola::Mai,
                                  .scelta = u"COALESCE(NULLIF(NULLIF(fl_Cartella, ''), '0'), fl_recapito)"_s});
    // The inner query marks the open instalments and brings each residue to hundredths: 5000 cents
    // become 500000, while a due with ip_quota takes the unpaid share of that amount. The outer
    // one subtracts the instalments no longer open from the plan, so 4 with 1 closed leaves 3, and
    // the two-argument MAX keeps at least 1. Closed rows must therefore stay in until the
    // grouping; HAVING then drops the plans with nothing open.
    return {
        u"SELECT q.*, ds_cognome, ds_nome, dt_nascita, ds_luogo_nascita, cd_sg_prov_nascita, cd_fiscale, %2 AS via, "
        "%3 AS cap, %4 AS comune, %5 AS provincia FROM (SELECT cd_matr, max_rata, "
        "MAX(max_rata - COUNT(*) FILTER (WHERE NOT aperta), 1) AS rate, SUM(importo) FILTER (WHERE aperta) AS "
        "ImportoTotale, MIN(dt_scadenza) FILTER (WHERE aperta) AS DataPrimaRata, MAX(dt_scadenza) FILTER (WHERE "
        "aperta) AS DataUltimaRata FROM (SELECT *, %6 AS aperta, COALESCE(NULLIF(ip_quota, 0) * %7 / ip_quotaEuro, "
        "%7 * 100) AS importo FROM quote_dovute WHERE %1) GROUP BY cd_matr, max_rata HAVING MAX(aperta)) q "
        "JOIN ragioniere USING (cd_matr) ORDER BY cd_matr, max_rata"_s.arg(
            dove.testo, posta[Via], posta[Cap], posta[Comune], posta[Provincia], sqlAperta, sqlResiduo),
        dove.valori};
}

QVariantMap valoriDi(const Riga &ruolo)
{
    // A plan without a count is taken as a single instalment here, so that its period is left
    // blank.
    const int rate = ruolo.nullo(u"rate") ? 1 : ruolo.intero(u"rate");
    return {{u"nome"_s, ruolo.testo(u"ds_cognome") + u'-' + ruolo.testo(u"ds_nome")},
            {u"via"_s, ruolo.testo(u"via")},
            {u"cap"_s, ruolo.testo(u"cap").toUInt() % 100000}, // 0 for one abroad
            {u"comune"_s, ruolo.testo(u"comune")},
            {u"provincia"_s, ruolo.testo(u"provincia")},
            {u"nascita"_s, ruolo.data(u"dt_nascita").toString(u"ddMMyyyy")},
            {u"comuneNascita"_s, ruolo.testo(u"ds_luogo_nascita")},
            {u"provinciaNascita"_s, ruolo.testo(u"cd_sg_prov_nascita")},
            {u"fiscale"_s, ruolo.testo(u"cd_fiscale")},
            {u"rate"_s, ruolo.intero(u"rate")},
            {u"periodo"_s, CodicePeriodicita(rate, ruolo.data(u"DataPrimaRata"), ruolo.data(u"DataUltimaRata"))},
            {u"scadenza"_s, ruolo.data(u"DataPrimaRata")},
            {u"importo"_s, dividiAlPari(ruolo.lungo(u"ImportoTotale"), 100)}};
}

} // namespace

OrdiniScritti PreparaFileCorit(Database &db, const clsExportQuote &scelte)
{
    const int ente = db.valore(u"SELECT cd_ente_pubblico FROM collegio_provinciale"_s).toInt();
    const Condizione sql = sqlRuoli(scelte);
    QByteArray file;
    OrdiniScritti scritti;
    LavoroLungo lavoro(u"Preparazione del file CO.RI.T ..."_s);
    for (const Riga &ruolo : db.righe(sql.testo, sql.valori)) {
        lavoro.vaiA();
        QVariantMap valori = valoriDi(ruolo);
        // The number goes up before it is used, so the records count from 1 and quanti ends as
        // their number.
        valori.insert(
            {{u"ente"_s, ente}, {u"numero"_s, ++scritti.quanti}, {u"anno"_s, scelte.anno}, {u"note"_s, scelte.note}});
        // Adds the figure already rounded for the record, so the total is the sum of what the
        // records carry.
        scritti.totale += Euro::daCentesimi(valori[u"importo"_s].toLongLong());
        try {
            file += tracciato().scrivi(valori) + Tracciato::fineRiga;
        } catch (const Errore &errore) {
            // The member's name goes in front, so that the row at fault can be found among the
            // others.
            throw Errore(valori[u"nome"_s].toString() + u": "_s + QString::fromUtf8(errore.what()));
        }
    }
    scriviFile(scelte.PathFileExport, file);
    return scritti;
}

// Divides the months between the first and last date by the gaps, one fewer than the instalments.
// From November to the next February there are 12 + 2 - 11 = 3 months; with 4 instalments that is
// 3 / 3 = 1, "ME". Days of the month do not count, and a gap of 5 months has no code.
QString CodicePeriodicita(int rate, QDate prima, QDate ultima)
{
    static const QMap<qint64, QString> codici{{1, u"ME"_s}, {2, u"BI"_s}, {3, u"TR"_s}, {4, u"QU"_s}, {6, u"SE"_s}};
    const QString errore = u"errore"_s;
    // Comes first because a single instalment needs no dates, and because it would make the
    // divisor rate - 1 zero.
    if (rate == 1)
        return u"  "_s;
    if (rate < 1 || !prima.isValid() || !ultima.isValid())
        return errore;
    const int mesi = (ultima.year() - prima.year()) * 12 + ultima.month() - prima.month();
    return codici.value(dividiAlPari(mesi, rate - 1), errore);
}

} // namespace Quote
