/*
 * Describes, as data, what the publication takes from each register: the tables, their columns in
 * order, the SQL expression behind each column and the length of its text. No query is run here;
 * contenuto picks the register and returns the description. For members it builds two tables and
 * then has togliNegati wrap each column that depends on a consent, while trainees have one table
 * and no consents. Several expressions name the person as p, the alias that contenuto sets, so the
 * two must change together.
 */
#include "exchange/exports/web_tables.h"

#include "exchange/unload/person_columns.h"
#include "platform/values/format.h"
#include "registers/common/status/status_conditions.h"

using namespace Scarico;

namespace Tiravel {
namespace {

// Null and empty come out alike, as an empty text, which a NonAmmesso column doesn't accept.
constexpr QStringView fiscale = u"COALESCE(cd_fiscale, '')";

// A title's date is a free text: often the year alone.
QVariant annoDi(int chiave, const QVariant &letto)
{
    // The first ten characters are tried as an ISO date, so 2001-07-15 00:00:00 gives 2001.
    // Anything else goes to dataDaTesto, and what that can't read either is handed to maiNullo as
    // it was found, not lost.
    const QString scritto = letto.toString();
    const QDate iso = QDate::fromString(scritto.left(10), Qt::ISODate);
    const QDate giorno = iso.isValid() ? iso : dataDaTesto(scritto);
    return giorno.isValid() ? QString::number(giorno.year()) : maiNullo(chiave, letto);
}

// Of the first or second title that has a specialisation.
Dato specializzazione(QStringView nome, QStringView tabella, int quale, QStringView colonna = u"ds_specializzazione")
{
    // Only titles with a specialisation are numbered: if a person's first and third titles have
    // one, they get n = 1 and n = 2. So quale counts specialisations, not titles. The date comes
    // along so that a caller can ask for the year of the very same title.
    const Origine numerate{u"(SELECT d.cd_matr, ds_specializzazione, data_titolo_studio, "
                           "row_number() OVER (PARTITION BY d.cd_matr ORDER BY d.progressivo) AS n FROM %1 "
                           "WHERE ds_specializzazione <> '' AND d.cd_matr IN scelti)"_s.arg(titoliIn(tabella).da),
                           u"cd_matr"_s};
    // Rows with another n give Null, so at most one row for each person carries a value, however
    // many titles there are.
    return testo(nome, u"iif(n = %1, %2, NULL)"_s.arg(QString::number(quale), colonna))
        .da(numerate, Dato::PrimoValore)
        .poi(maiNullo);
}

QList<Campo> ravi()
{
    constexpr QStringView titoli = u"titolo_studio_rag";
    // Only a cancelled person needs the inner CASE, which looks at the reason of the cancellation
    // event. A reason other than the four, or none at all, gives CANCELLATO, so a cancelled person
    // never has an empty status.
    const QString stato =
        u"CASE cd_stato_attuale WHEN 'IS' THEN 'ISCRITTO' WHEN 'SO' THEN 'SOSPESO' WHEN 'CA' THEN "
        "CASE %1 WHEN 'TR' THEN 'TRASFERITO' "
        "WHEN 'DE' THEN 'DECEDUTO' WHEN 'RA' THEN 'RADIATO' WHEN 'IR' THEN 'IRREPERIBILE' ELSE 'CANCELLATO' END "
        "ELSE '' END"_s.arg(Stato::ultimoEvento(u"evento.cd_mot_evento"_s, u"p.cd_matr"_s,
                                                u"evento.cd_evento = 'AL' AND evento.cd_tip_evento = 'CA'"_s));
    // Stamps marked legge818 don't count here, and one not yet handed over gives no date, because
    // the column below tests fl_consegnato.
    const Origine timbri{u"tb_sigilli"_s, u"cd_matr"_s, u"progressivo"_s, u"NOT legge818"_s};
    const Origine tessere{u"tb_tesserini"_s, u"cd_matr"_s, u"dt_tesserino"_s,
                          u"cd_classe = 'C' AND NOT fl_annullato"_s};
    // Each entry is a datum, then the length of its text, whether an empty text is accepted, and
    // the column of privacy that may withhold it. Entries without that last part are exported
    // whatever the consents say.
    return {
        {intero(u"matricola", u"nr_collegio")},
        {testo(u"nome", u"ds_nome"), 50},
        {testo(u"cognome", u"ds_cognome"), 50},
        {testo(u"sesso", u"cd_sesso"), 1},
        {testo(u"nas_luo", u"ds_luogo_nascita"), 40},
        {testo(u"nas_provincia", u"cd_sg_prov_nascita"), 2},
        {data(u"nas_dat", u"dt_nascita")},
        {testo(u"nas_stato", u"cd_sta_nascita"), 3},
        {testo(u"cod_fis", fiscale), 16, Campo::NonAmmesso, u"aut_cd_fiscale"},
        {specializzazione(u"Specializza1", titoli, 1), 50},
        {specializzazione(u"Specializza2", titoli, 2), 50},
        {specializzazione(u"spe_1_anno", titoli, 1, u"data_titolo_studio").poi(annoDi), 10},
        {specializzazione(u"spe_2_anno", titoli, 2, u"data_titolo_studio").poi(annoDi), 10},
        {data(u"Data Iscrizione", u"dt_iscrizione")},
        {testo(u"Status iscrizione", stato), 50},
        {data(u"Timbro", u"iif(fl_consegnato, dt_sigillo, NULL)").da(timbri)},
        {data(u"Tessera", u"dt_tesserino").da(tessere)},
    };
}

QList<Campo> indirizzi()
{
    // Who has no office lacks no postcode.
    constexpr QStringView capStudio = u"iif(ds_ind_studio <> '', COALESCE(cd_cap_studio, ''), cd_cap_studio)";
    // An office address without a postcode gives an empty stu_cap, which NonAmmesso doesn't
    // accept; without an office a Null postcode stays Null. The single address ds_internet fills
    // both res_email and stu_email_1, so one refusal of aut_email empties the two together.
    return {
        {intero(u"matricola", u"nr_collegio")},
        {testo(u"res_ind", u"ds_ind_res"), 60, Campo::Ammesso, u"aut_res"},
        {testo(u"res_cap", u"cd_cap_res"), 5, Campo::Ammesso, u"aut_res"},
        {testo(u"res_loc"), 50},
        {testo(u"res_com", u"ds_comune_res"), 50, Campo::Ammesso, u"aut_res"},
        {testo(u"res_pro", u"cd_sg_prov_res"), 2, Campo::Ammesso, u"aut_res"},
        {testo(u"res_tel", u"nr_tl_res"), 20, Campo::Ammesso, u"aut_tel_res1"},
        {testo(u"res_fax", u"nr_fax_res"), 20, Campo::Ammesso, u"aut_fax_res1"},
        {testo(u"res_cel", u"''"), 20},
        {testo(u"res_email", u"ds_internet"), 255, Campo::Ammesso, u"aut_email"},
        {testo(u"stu_ind", u"ds_ind_studio"), 60, Campo::Ammesso, u"aut_studio"},
        {testo(u"stu_cap", capStudio), 5, Campo::NonAmmesso, u"aut_studio"},
        {testo(u"stu_loc", u"ds_comune_studio"), 50, Campo::Ammesso, u"aut_studio"},
        {testo(u"stu_pro"), 2},
        {testo(u"stu_tel_1", u"nr_tl_studio"), 20, Campo::Ammesso, u"aut_tel_studio1"},
        {testo(u"stu_tel_2", u"nr_tl_studio2"), 20, Campo::Ammesso, u"aut_tel_studio2"},
        {testo(u"stu_fax_1", u"nr_fax_studio"), 20, Campo::Ammesso, u"aut_fax_studio1"},
        {testo(u"stu_fax_2", u"nr_fax_studio2"), 20, Campo::Ammesso, u"aut_fax_studio2"},
        {testo(u"stu_email_1", u"ds_internet"), 255, Campo::Ammesso, u"aut_email"},
        {testo(u"stu_email_2", u"''"), 255},
    };
}

QList<Campo> praticanti(const QString &citta)
{
    constexpr QStringView titoli = u"titolo_studio_prat";
    // A code that isn't listed comes out as an empty text and not as the code itself, so a new
    // status has to be added here to be seen.
    constexpr QStringView stato =
        u"CASE cd_stato_corr WHEN 'IS' THEN 'ISCRITTO' WHEN 'PD' THEN 'PROVVEDIMENTO DISCIPLINARE' "
        "WHEN 'RD' THEN 'REVOCA PROVVEDIMENTO DISCIPLINARE' WHEN 'CA' THEN 'CANCELLATO' "
        "WHEN 'FP' THEN 'PRATICA TERMINATA' WHEN 'IN' THEN 'PRATICA INTERROTTA' ELSE '' END";
    constexpr int lunghezzaCitta = 16; // cut here: it is no trainee's fault
    // The city is a bound value, not part of the SQL, so its apostrophes do no harm: Reggio
    // nell'Emilia arrives as Reggio nell'Emil, its first 16 characters.
    return {
        {testo(u"Cognome", u"ds_cognome"), 50},
        {testo(u"Nome", u"ds_nome"), 50},
        {data(u"DataNascita", u"dt_nascita")},
        {testo(u"Codfiscale", fiscale), 16, Campo::NonAmmesso},
        {Dato{u"Collegio"_s, Tipo::Testo, u"?"_s, {testoONull(citta.left(lunghezzaCitta))}}, lunghezzaCitta},
        {data(u"DataIscrizione", u"dt_iscrizione")},
        {testo(u"StatoIscrizione", stato), 50},
        {testo(u"IndirizzoResidenza", u"ds_ind_res"), 60},
        {testo(u"Comune", u"ds_com_res"), 50},
        {testo(u"Cap", u"cd_cap_res"), 5},
        {testo(u"Localita", u"ds_com_res"), 50},
        {testo(u"Provincia", u"cd_prov_res"), 2},
        {specializzazione(u"Specializzazione1", titoli, 1), 50},
        {specializzazione(u"Specializzazione2", titoli, 2), 50},
    };
}

// Who has given or refused no consent has all.
void togliNegati(Tabella &tabella)
{
    for (Campo &campo : tabella.campi) {
        // The wrapping goes around the whole expression, so a refused tax code is Null and not the
        // empty text of its COALESCE. Both arguments are put in by one call of arg, so a percent
        // sign inside the old expression isn't taken for a placeholder.
        if (!campo.consenso.isEmpty())
            campo.dato.valore = u"iif(EXISTS (SELECT 1 FROM privacy WHERE classe = 'C' AND cd_matr = p.cd_matr "
                                "AND NOT %1), NULL, %2)"_s.arg(campo.consenso, campo.dato.valore);
    }
}

} // namespace

Contenuto contenuto(const Sessione &sessione, Registro registro)
{
    if (registro == Registro::Praticanti) {
        // Returns before togliNegati, since no trainee column names a consent.
        return {u"ExportPraticantiTiravel"_s,
                {u"praticante p"_s, u"p.cd_matr"_s},
                u"cd_stato_corr NOT IN ('', 'NI')"_s, // NI: admitted to the exam without a traineeship
                {{u"Praticanti"_s, u"Ravi"_s, praticanti(sessione.collegio.citta)}}};
    }
    Contenuto iscritti{u"ExportTiravel"_s,
                       {u"ragioniere p"_s, u"p.cd_matr"_s},
                       u"cd_stato_attuale <> ''"_s,
                       {{u"Ravi"_s, u"Ravi"_s, ravi()}, {u"Indirizzi"_s, u"Indirizzi"_s, indirizzi()}}};
    // By reference, because togliNegati rewrites the expressions in place.
    for (Tabella &tabella : iscritti.tabelle)
        togliNegati(tabella);
    return iscritti;
}

} // namespace Tiravel
