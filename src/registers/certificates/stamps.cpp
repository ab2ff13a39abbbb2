/*
 * Supplies the SQL for the stamps, both the history of one member and the list of those still held
 * by members. The list is stored as a local query that the report reads, together with the heading
 * and the options offered to it. nomeReport and prepara must be given the same order, since the
 * report's file and its data both depend on it.
 */
#include "registers/certificates/stamps.h"

#include "prints/data/print_data.h"
#include "registers/common/people/registration_number.h"

namespace {

// Of rows of tb_sigilli s: since then more of the kind were handed back than given.
const QString restituito =
    u"EXISTS (SELECT 1 FROM (SELECT SUM(IIF(t.fl_consegnato, -1, 1)) OVER (ORDER BY t.dt_sigillo, t.Progressivo) "
    "AS resi FROM tb_sigilli t WHERE t.cd_matr = s.cd_matr AND (t.dt_sigillo, t.Progressivo) > "
    "(s.dt_sigillo, s.Progressivo) AND (t.legge818, t.firma_digitale, t.firma_digitale_CNS) = "
    "(s.legge818, s.firma_digitale, s.firma_digitale_CNS)) WHERE resi > 0)"_s;

} // namespace

// The stamp of law 818 bears the last digits of the member's code, the ordinary one his number.
Condizione Timbri::elenco(const Sessione &sessione, int cdMatr)
{
    // "AB123" gives "123". A code that doesn't end in a digit, or a missing one, gives an empty
    // text, and the description then ends after "timbro n° ".
    static const QRegularExpression ultimeCifre(u"\\d*$"_s);
    const QString codice =
        sessione.db.valore(u"SELECT legge818 FROM ragioniere WHERE cd_matr = ?"_s, cdMatr).toString();
    // The values are bound in the order of the question marks: first the digits inside the CASE,
    // then the key in the WHERE. Law 818 is tested first, so it prevails on a row that also has a
    // signature flag.
    return {u"SELECT s.rowid AS riga, s.*, IIF(fl_consegnato, 'Consegnato ', 'Restituito ') || CASE "
            "WHEN s.legge818 THEN 'timbro n° ' || COALESCE(?, '') "
            "WHEN s.firma_digitale OR s.firma_digitale_CNS THEN 'KIT' "
            "ELSE 'timbro n° ' || COALESCE(%1, '') END AS descrizione "
            "FROM tb_sigilli s JOIN ragioniere USING (cd_matr) WHERE cd_matr = ? ORDER BY s.Progressivo"_s.arg(
                NumeroIscrizione::espressioneTesto(sessione, u"C")),
            {ultimeCifre.match(codice).captured(), cdMatr}};
}

bool Timbri::numerati(const Edizione &edizione)
{
    // The editions listed here fill legge818 in the report's query and leave numero NULL; the
    // others do the reverse. The print window offers the order by stamp number only to the others.
    return !edizione.e({u"LUMERADO", u"TESSAVORNE"});
}

QString Timbri::nomeReport(Ordine ordine)
{
    return ordine == Ordine::Nome || ordine == Ordine::Iscrizione ? u"sttimbri.rpt"_s : u"sttimbri2.rpt"_s;
}

void Timbri::prepara(const Sessione &sessione, Report &report, Ordine ordine)
{
    // Returns are matched with the latest deliveries of the same kind. After given, given,
    // returned, the rows later than the first sum to -1 and then 0, so it is still held; those
    // later than the second reach 1, so it counts as handed back.
    const QString sql =
        u"SELECT ds_cognome, ds_nome, dt_nascita, nr_collegio, nr_elenco, fl_iscritto_elenco, \"Set\", nr_sezione, %1, "
        "fl_consegnato, dt_sigillo, s.firma_digitale OR s.firma_digitale_CNS AS kit, "
        "%2 AS iscrizione, CAST(%3 AS INTEGER) AS ordine_iscrizione, "
        "row_number() OVER (ORDER BY s.%4, ds_cognome COLLATE nomi, ds_nome COLLATE nomi) AS posizione "
        "FROM tb_sigilli s JOIN ragioniere USING (cd_matr) WHERE fl_consegnato AND NOT "_s
        + restituito;
    // One call fills all four places, so a percent sign within an inserted expression isn't taken
    // for a place. Orders other than by number set posizione by date, with equal ones by surname
    // and name. The cast lets 10 follow 9, which text would not.
    Stampe::CreaLocalQueryDef(
        sessione.db,
        sql.arg(numerati(sessione.edizione) ? u"NULL AS legge818, s.numero"_s : u"s.legge818, NULL AS numero"_s,
                NumeroIscrizione::espressioneTesto(sessione, u"C"), NumeroIscrizione::espressione(sessione, u"C", true),
                ordine == Ordine::Numero ? u"numero"_s : u"dt_sigillo"_s),
        u"qSigilli"_s);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    // Indexed by the value of Ordine, so the texts must stay in the order of that enum.
    static const QStringList ordini{u"per cognome e nome"_s, u"per numero di iscrizione"_s, u"per numero di timbro"_s,
                                    u"per data di consegna"_s};
    report.offri(u"Ordinamento"_s, ordini[int(ordine)]);
    // The orders by name and by registration share a report file; this value tells them apart.
    report.offri(u"gruppopas"_s, ordine == Ordine::Iscrizione ? u"2"_s : u"1"_s);
}
