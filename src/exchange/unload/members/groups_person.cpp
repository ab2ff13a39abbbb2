/*
 * Builds the export columns that describe the person: birth, death, addresses, telephone lines,
 * postal address and privacy consents. The functions pair a heading with the SQL expression that
 * fills it; no query is run here. One table of lines feeds both the telephone columns and the map
 * of required consents. That map is keyed by heading, so a heading changed in a column has to be
 * changed there too. Expressions use bare column names or the aliases r, for the member, and p,
 * for his consents, which the surrounding query must supply.
 */
#include "exchange/unload/members/groups.h"

#include "core/setting_names.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"

namespace Scarico {
namespace {

// One telephone or fax line: its heading in the export, the member column with the number, and the
// column of p with the consent for it. The views own nothing, so they must point at lasting text,
// as the literals below do.
struct Linea
{
    QStringView nome;
    QStringView colonna;
    QStringView consenso;
};

// The order here is the order of the exported columns. Headings end in a digit from the second
// line of a place on, and columns carry _res or _studio; telefoni relies on both.
constexpr Linea linee[]{
    {u"Telefono", u"nr_tl_res", u"aut_tel_res1"},
    {u"Telefono2", u"nr_tl_res2", u"aut_tel_res2"},
    {u"Fax", u"nr_fax_res", u"aut_fax_res1"},
    {u"Fax2", u"nr_fax_res2", u"aut_fax_res2"},
    {u"Telefono Studio", u"nr_tl_studio", u"aut_tel_studio1"},
    {u"Telefono Studio2", u"nr_tl_studio2", u"aut_tel_studio2"},
    {u"Telefono Studio3", u"nr_tl_studio3", u"aut_tel_studio3"},
    {u"Fax Studio", u"nr_fax_studio", u"aut_fax_studio1"},
    {u"Fax Studio2", u"nr_fax_studio2", u"aut_fax_studio2"},
    {u"Fax Studio3", u"nr_fax_studio3", u"aut_fax_studio3"},
};

// Takes from linee the lines whose column contains luogo. With unaLinea those with a heading
// ending in a digit drop out, so "_studio" leaves Telefono Studio and Fax Studio. A telephone
// column named by cellulare is headed Cellulare instead.
Dati telefoni(QStringView luogo, bool unaLinea, QStringView cellulare)
{
    Dati dati;
    for (const Linea &linea : linee) {
        // This comes before the renaming: with unaLinea and nr_tl_res2 as cellulare, Telefono2 is
        // skipped and no Cellulare column appears.
        if (!linea.colonna.contains(luogo) || (unaLinea && linea.nome.back().isDigit()))
            continue;
        const bool mobile = linea.colonna == cellulare && linea.nome.startsWith(u"Telefono");
        dati << testo(mobile ? u"Cellulare" : linea.nome, linea.colonna);
    }
    return dati;
}

// Where he gets his post, told from his row r.
SqlPosta posta()
{
    return SqlPosta(u"C"_s, {}, u"r"_s);
}

} // namespace

Dati nascita(bool comeData)
{
    return {(comeData ? data : dataScritta)(u"Data Nascita", u"dt_nascita"),
            testo(u"Luogo Nascita", u"ds_luogo_nascita"), testo(u"Prov Nascita", u"cd_sg_prov_nascita"),
            testo(u"Stato Nascita", u"cd_sta_nascita")};
}

Dati decesso()
{
    return {testo(u"Deceduto", u"iif(%1, 'Sì', ' ')"_s.arg(sqlDeceduto())),
            dataScritta(u"Data Decesso", u"dt_decesso")};
}

Dato statoCivile()
{
    return testo(u"Stato Civile", descrizione(u"r.cd_stato_civ", u"tb_stato_civile", u"cd_stato_civ", u"ds_stato_civ"));
}

// Unlike statoCivile, which looks the wording up in tb_stato_civile, this fixes it in the query: 2
// gives CONIUGATO/A, while NULL or a code outside 1 to 6 gives SCONOSCIUTO.
Dato statoCivileFisso()
{
    return testo(u"Stato Civile",
                 u"CASE cd_stato_civ WHEN 1 THEN 'CELIBE/NUBILE' WHEN 2 THEN 'CONIUGATO/A' "
                 "WHEN 3 THEN 'VEDOVO/A' WHEN 4 THEN 'SEPARATO/A' WHEN 5 THEN 'DIVORZIATO/A' WHEN 6 THEN 'DECEDUTO/A' "
                 "ELSE 'SCONOSCIUTO' END");
}

Dato partitaIva()
{
    return testo(u"Partita IVA", u"cd_partita_iva");
}

Dati residenza(bool conFrazione)
{
    Dati dati{testo(u"Indirizzo", u"ds_ind_res"), testo(u"Comune", u"ds_comune_res"), testo(u"Prov", u"cd_sg_prov_res"),
              testo(u"CAP", u"cd_cap_res")};
    if (conFrazione)
        dati.insert(1, testo(u"Fraz", u"ds_localita_res"));
    return dati;
}

Dati studio(bool conPresso, bool conFrazione)
{
    Dati dati{testo(u"Indirizzo Studio", u"ds_ind_studio"), testo(u"Comune Studio", u"ds_comune_studio"),
              testo(u"Prov Studio", u"cd_sg_prov_studio"), testo(u"CAP Studio", u"cd_cap_studio")};
    // This has to come before the prepend below: position 1 is right after the street only while
    // Indirizzo Studio is still first.
    if (conFrazione)
        dati.insert(1, testo(u"Fraz Studio", u"ds_localita_studio"));
    if (conPresso)
        dati.prepend(testo(u"Presso Studio", u"ds_presso_studio"));
    return dati;
}

// Without nominaAltro an address of type Altro leaves Invio Corrispondenza NULL; without
// pressoStudio the Presso part is asked for Altro alone.
Dati corrispondenza(const Invio &come)
{
    using enum IndirizzoPostale::Tipo;
    using enum IndirizzoPostale::Parte;
    // The call must be qualified, because the variable already hides the function of the same name
    // in its own initialiser.
    const SqlPosta posta = Scarico::posta();
    Dati dati{
        testo(u"Invio Corrispondenza", posta.secondo({{Altro, come.nominaAltro ? u"'Altro recapito'"_s : u"NULL"_s},
                                                      {Studio, u"'Studio'"_s},
                                                      {Residenza, u"'Residenza'"_s}})),
        testo(u"Presso Recapito",
              come.pressoStudio ? posta[Presso] : posta.secondo({{Altro, posta.di(Altro, Presso)}})),
        testo(u"Indirizzo Recapito", posta[Via]),
        testo(u"Comune Recapito", posta[Comune]),
        testo(u"Prov Recapito", posta[Provincia]),
        testo(u"CAP Recapito", posta[Cap]),
    };
    // Index 3 is the place right after Indirizzo Recapito.
    if (come.frazione)
        dati.insert(3, testo(u"Fraz Recapito", posta[Frazione]));
    return dati;
}

Dati telefoniResidenza(bool unaLinea, QStringView cellulare)
{
    return telefoni(u"_res", unaLinea, cellulare);
}

Dati telefoniStudio(bool unaLinea, QStringView cellulare)
{
    return telefoni(u"_studio", unaLinea, cellulare);
}

Dati consensi()
{
    // p.id serves twice, as the exported number and as the key to the description in tb_privacy.
    return {
        intero(u"AutPcyCodice", u"p.id"),
        testo(u"AutPcyDescrizione", descrizione(u"p.id", u"tb_privacy", u"ID", u"Profilo")),
        data(u"AutPcyData", u"p.data_autorizzazione"),
        spunta(u"AutPcyIndRes", u"p.aut_res"),
        spunta(u"AutPcyTelRes1", u"p.aut_tel_res1"),
        spunta(u"AutPcyTelRes2", u"p.aut_tel_res2"),
        spunta(u"AutPcyFaxRes1", u"p.aut_fax_res1"),
        spunta(u"AutPcyFaxRes2", u"p.aut_fax_res2"),
        spunta(u"AutPcyIndSt", u"p.aut_studio"),
        spunta(u"AutPcyTelSt1", u"p.aut_tel_studio1"),
        spunta(u"AutPcyTelSt2", u"p.aut_tel_studio2"),
        spunta(u"AutPcyTelSt3", u"p.aut_tel_studio3"),
        spunta(u"AutPcyFaxSt1", u"p.aut_fax_studio1"),
        spunta(u"AutPcyFaxSt2", u"p.aut_fax_studio2"),
        spunta(u"AutPcyFaxSt3", u"p.aut_fax_studio3"),
        spunta(u"AutPcyEmail", u"p.aut_email"),
        spunta(u"AutPcyPEC", u"p.aut_legalmail"),
        spunta(u"AutPcyCF", u"p.aut_cd_fiscale"),
        spunta(u"AutPcyFoto", u"p.aut_foto"),
    };
}

// Maps a heading to the SQL condition of consent for that column. residenzaObbligatoria replaces
// the consent for the home address with the constant 1, which holds for everybody, also where post
// goes to the home; an address of type Altro still asks for p.aut_res.
QHash<QString, QString> consensiRichiesti(const Sessione &sessione, bool residenzaObbligatoria)
{
    using enum IndirizzoPostale::Tipo;
    const QString studio = u"p.aut_studio"_s;
    const QString residenza = residenzaObbligatoria ? u"1"_s : u"p.aut_res"_s;
    const QString altro = u"p.aut_studio AND p.aut_res"_s; // it has no consent of its own
    // Headings under one condition are separated by bars. The condition for the postal address
    // varies by row: office post needs the office consent, home post the residence condition, and
    // Altro both consents.
    const std::pair<QString, QStringView> colonne[]{
        {residenza, u"Indirizzo|Fraz|Comune|Prov|CAP|Mandamento|IndirizzoResidenza|CivicoResidenza"},
        {studio, u"Presso Studio|Indirizzo Studio|Fraz Studio|Comune Studio|Prov Studio|CAP Studio"},
        {posta().secondo({{Altro, altro}, {Studio, studio}, {Residenza, residenza}}),
         u"Presso Recapito|Indirizzo Recapito|Fraz Recapito|Comune Recapito|Prov Recapito|CAP Recapito"},
        {altro, u"Presso|Indirizzo1|Località1|Prov1|CAP1"},
        {u"p.aut_tel_studio1 AND p.aut_tel_res1"_s, u"Telefono1"},
        {u"p.aut_fax_studio1 AND p.aut_fax_res1"_s, u"Fax1"},
        {u"p.aut_email"_s, u"EMail|EMail 2"},
        {u"p.aut_legalmail"_s, u"PEC|PEC RegIndE"},
        {u"p.aut_cd_fiscale"_s, u"Codice Fiscale"},
    };
    QHash<QString, QString> consensi;
    for (const auto &[consenso, nomi] : colonne) {
        for (const QStringView nome : nomi.split(u'|'))
            consensi.insert(nome.toString(), consenso);
    }
    // The line set as mobile is entered twice: with nr_tl_res2 in the settings, Telefono2 and
    // Cellulare both lead to p.aut_tel_res2. The consent fits the column only if telefoni is given
    // that same setting as cellulare.
    for (const Linea &linea : linee) {
        const QString consenso = u"p.%1"_s.arg(linea.consenso);
        consensi.insert(linea.nome.toString(), consenso);
        if (linea.colonna == sessione.impostazioni(Impostazioni::Cellulare))
            consensi.insert(u"Cellulare"_s, consenso);
    }
    return consensi;
}

} // namespace Scarico
