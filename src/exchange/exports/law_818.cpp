/*
 * Writes one year's rows of ragioniere or status_ragioniere as a text file with fixed columns. The
 * year is checked first and an empty result ends the export before the file is touched. The query
 * and the layout are built separately for the chosen list and meet by position alone: result
 * column i goes into field i, so a change to one needs the same change to the other.
 */
#include "exchange/exports/law_818.h"

#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"
#include "registers/common/status/status_conditions.h"

namespace Legge818 {
namespace {

constexpr int annoDellaLegge = 1984;

// Each field bears its heading as its name.
std::vector<Tracciato::Campo> campi(Elenco elenco)
{
    // Positions count from 1 and each field begins where the one before it ends: 81 + 5 = 86, 86 +
    // 10 = 96.
    return {{1, 20, u"COGNOME"_s},
            {21, 20, u"NOME"_s},
            {41, 20, u"CODICE"_s},
            {61, 20, u"LUOGO DI NASCITA"_s},
            {81, 5, u"PROV."_s},
            {86, 10, u"DATA"_s},
            elenco == Elenco::Variazioni ? Tracciato::Campo{96, 40, u"MOTIVO"_s}
                                         : Tracciato::Campo{96, 15, u"REQUISITI"_s}};
}

// Its columns are the fields, in their order.
Condizione interrogazione(Elenco elenco, int anno)
{
    // Fills the first six fields; each query adds the seventh. A birth date of 1960-05-07 comes
    // out as "07 05 60".
    const QString persona = u"ds_cognome, ds_nome, legge818, ds_luogo_nascita, cd_sg_prov_nascita, "
                            "strftime('%d %m ', dt_nascita) || substr(dt_nascita, 3, 2)"_s;
    // strftime yields text, and SQLite never finds a text equal to a bound number here, so the
    // year is bound as text.
    const QString scritto = QString::number(anno);
    if (elenco == Elenco::NuoviInserimenti) {
        return {u"SELECT %1, Requisiti818 FROM ragioniere WHERE legge818 <> '' AND strftime('%Y', dt_delibera818) = ? "
                "ORDER BY cd_matr"_s.arg(persona),
                {scritto}};
    }
    // Whoever decides his leaving is asked whether to record a change: the list has that already, by its own day.
    const QString gia =
        Stato::ultimoEvento(u"evento.cd_evento = 'AL' AND evento.cd_tip_evento = 'CA' "
                            "AND evento.cd_mot_evento IS NOT 'TE'"_s,
                            u"ragioniere.cd_matr"_s, u"evento.dt_evento <= ragioniere.dt_modifica818"_s);
    // UNION ALL keeps both rows of a member whose data changed in March and who was cancelled in
    // October. IS NOT also lets a missing dt_delibera818 through, where <> would drop the row.
    // Changes carry a NULL codice, which SQLite sorts first, so they precede the cancellations and
    // transfers.
    return {u"SELECT %1, v.motivo FROM (SELECT cd_matr, cd_mot_evento AS codice, "
            "CASE WHEN cd_mot_evento IN ('AN', 'DE', 'IR', 'RA', 'RI') THEN 'CANCELLAZIONE' "
            "WHEN cd_mot_evento = 'TR' THEN 'TRASFERIMENTO' ELSE 'MOTIVO SCONOSCIUTO' END AS motivo "
            "FROM status_ragioniere WHERE cd_evento = 'AL' AND cd_tip_evento = 'CA' AND cd_mot_evento IS NOT 'TE' "
            "AND strftime('%Y', dt_evento) = ? "
            "UNION ALL SELECT cd_matr, NULL, 'VARIAZIONE ANAGRAFICA' FROM ragioniere "
            "WHERE strftime('%Y', dt_modifica818) = ? AND strftime('%Y', dt_delibera818) IS NOT ? "
            "AND %2 IS NOT 1) v "
            "JOIN ragioniere USING (cd_matr) WHERE legge818 <> '' ORDER BY v.codice, ds_cognome, ds_nome"_s.arg(persona,
                                                                                                                gia),
            {scritto, scritto, scritto}};
}

} // namespace

void esigiAnno(int anno)
{
    esigi(anno >= annoDellaLegge, u"L'anno indicato non e` corretto!"_s, u"mskAnno"_s, Icona::Avviso);
}

int esporta(const Sessione &sessione, Elenco elenco, int anno, const QString &percorso)
{
    esigiAnno(anno);
    const Condizione sql = interrogazione(elenco, anno);
    const std::vector<Record> iscritti = sessione.db.tutte(sql.testo, sql.valori);
    esigi(!iscritti.empty(), u"Non esistono dati da elaborare per l'anno indicato!"_s, {}, Icona::Avviso);

    const std::vector<Tracciato::Campo> colonne = campi(elenco);
    // The width follows from the last field: 96 + 40 - 1 = 135 for Variazioni, 96 + 15 - 1 = 110
    // for the other list.
    const Tracciato tracciato(colonne.back().posizione + colonne.back().larghezza - 1, colonne);
    const auto riga = [&](const auto &valoreDi) {
        QVariantMap valori;
        for (int i = 0; i < int(colonne.size()); ++i)
            valori.insert(colonne[i].nome, valoreDi(i));
        return tracciato.scrivi(valori);
    };
    // Empty entries become blank lines in the join. The join sets no ending after the last line,
    // so it is added when the file is written.
    QByteArrayList righe{inAnsi(sessione.collegio.nome), {}};
    if (elenco == Elenco::Variazioni)
        righe << "MODIFICA DEI DATI GIA` IN VOSTRO POSSESSO" << QByteArray();
    righe << riga([&](int i) { return colonne[i].nome; }) << QByteArray();
    for (const Record &iscritto : iscritti)
        righe << riga([&](int i) { return iscritto.testo(i); });
    scriviFile(percorso, righe.join(Tracciato::fineRiga) + Tracciato::fineRiga);
    return int(iscritti.size());
}

} // namespace Legge818
