/*
 * Reads a person's standing from the registers: profession, province of transfer, and a trainee's
 * state with its dates.
 */
#include "letters/engine/standing.h"

#include "registers/common/status/traineeship.h"

QString professioneDi(const QString &settori)
{
    // The first match wins: sectors that name both "dottore" and "esperto" give Dottore
    // Commercialista.
    return settori.contains(u"dottore"_s)      ? u"Dottore Commercialista"_s
           : settori.contains(u"ragioniere"_s) ? u"Ragioniere Commercialista"_s
           : settori.contains(u"esperto"_s)    ? u"Esperto Contabile"_s
                                               : QString();
}

QString provinciaDiTrasferimento(Database &db, int cdMatr, bool elencoSpeciale)
{
    // IS NOT also keeps applications whose st_istruttoria is null, which <> would drop. Among
    // equal dates the row with the highest rowid counts.
    return db
        .valore(u"SELECT ds_provincia FROM tb_domande_rag LEFT JOIN tb_italia_prov ON cd_sg_prov = cd_sg_prov_collegio "
                "WHERE cd_tipo_domanda = 'CA' AND cd_mot_evento = 'TR' AND st_istruttoria IS NOT 'DR' AND cd_matr = ? "
                "AND fl_iscritto_elenco = ? ORDER BY dt_istruttoria DESC, tb_domande_rag.rowid DESC"_s,
                cdMatr, elencoSpeciale)
        .toString();
}

StatoPraticante StatoPraticante::leggi(Database &db, int cdMatr)
{
    // The state in words, the day from which it runs, the day of its deliberation.
    static const QHash<QString, std::array<QString, 3>> stati{
        {u"IS"_s, {u"Iscritto"_s, u"dt_finale"_s, u"dt_evento"_s}},
        {u"CA"_s, {u"Cancellato"_s, u"dt_finale"_s, u"dt_evento"_s}},
        {u"FP"_s, {u"Fine pratica"_s, u"dt_finale"_s, u"dt_evento"_s}},
        {u"PD"_s, {u"Sospeso"_s, u"dt_evento"_s, u"dt_delibera"_s}},
        {u"IN"_s, {u"Interruzione pratica"_s, u"dt_evento"_s, u"dt_delibera"_s}},
        {u"ET"_s, {u"Praticante Esterno"_s, u"dt_evento"_s, u"dt_evento"_s}}};
    const QString codice = db.valore(u"SELECT cd_stato_corr FROM praticante WHERE cd_matr = ?"_s, cdMatr).toString();
    const auto evento = Tirocinio::ultimoEvento(db, cdMatr, Tirocinio::delloStato);
    // An unknown or missing code gives three empty strings: no text, and no columns to read.
    const auto [testo, dal, delibera] = stati.value(codice);
    if (!evento)
        return {testo};
    // The table names the column for each date: for PD the state runs from dt_evento and was
    // deliberated on dt_delibera. An empty name gives a null date, while the event's own day is
    // still filled in.
    const auto giorno = [&evento](QStringView colonna) { return colonna.isEmpty() ? QDate() : evento->data(colonna); };
    return {testo, giorno(dal), giorno(delibera), giorno(u"dt_evento")};
}
