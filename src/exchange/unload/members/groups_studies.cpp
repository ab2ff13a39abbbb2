/*
 * Builds the export columns on education and professional qualifications: degrees, the qualifying
 * exam, course certificates, sectors, and the fields tied to certain laws and certifications.
 * Degrees come from the shared source studi, sectors from primiSettori. Their rows end up either
 * in one joined list or in numbered columns, where an iif lets a single row through and gives NULL
 * for the rest. The other fields are mostly read directly, without a source of their own. The
 * edition decides which sectors and which kinds of certificate are included.
 */
#include "exchange/unload/members/groups.h"
#include "prints/data/print_query.h"
#include "registers/common/codes/courses.h"

using Espressioni::giorno;

namespace Scarico {
namespace {

// Built before main starts, so titoliIn must not depend on a global of another source file that is
// itself initialised at run time.
const Origine studi = titoliIn(u"titolo_studio_rag");

// "Laurea in: FISICA"
QString titoloConTipo(QStringView stacco)
{
    // A type other than D, L, U or M makes the CASE NULL, and with it label and separator, so the
    // title stands alone. stacco is put between SQL quotes as it is and must not contain an
    // apostrophe.
    return u"COALESCE(CASE %1 WHEN 'D' THEN 'Diploma di' WHEN 'L' THEN 'Laurea in' WHEN 'U' THEN 'Dip. "
           u"Universitario in' "
           "WHEN 'M' THEN 'Master in' END || '%2', '') || %3"_s.arg(tipoTitolo(), stacco, oVuoto(u"ds_titolo"));
}

// A title without this detail keeps its place, so that the lists can be read side by side.
Dato diOgniTitolo(QStringView nome, QStringView colonna)
{
    return elenco(nome, studi, oVuoto(colonna));
}

// A member's first four sectors, numbered in n.
Origine primiSettori(const Edizione &edizione)
{
    // The numbering needs an inner query, because SQL cannot filter on a window function in the
    // same WHERE; the outer condition then keeps n up to 4. With DataIscr in 2001, 1998 and 2005,
    // the row of 1998 gets n = 1. The surrounding query must provide a table named scelti.
    return {u"(SELECT *, row_number() OVER (PARTITION BY cd_matr ORDER BY DataIscr, Sezione, Settore) AS n FROM "
            u"Settori_Rag "
            "JOIN tb_settori USING (Sezione, Settore) WHERE AppName = %1 AND cd_matr IN scelti)"_s.arg(
                Espressioni::letterale(edizione.codice)),
            u"cd_matr"_s, u"n"_s, u"n <= 4"_s};
}

} // namespace

Dato titoliEstesi()
{
    return titoliConDettagli(studi, titoloConTipo(u": "));
}

// inMezzo lets the caller place columns between the plain list of titles and the lists of details.
Dati titoli(const Dati &inMezzo)
{
    return Dati{titoliEstesi(), elenco(u"TitoliStudio", studi, u"ds_titolo", u", ")} + inMezzo
           + Dati{elenco(u"TitoliStudioDescrizione", studi, titoloConTipo(u": ")),
                  diOgniTitolo(u"TitoliStudioData", u"data_titolo_studio"),
                  diOgniTitolo(u"TitoliStudioIstituto", u"ds_istituto"),
                  diOgniTitolo(u"TitoliStudioLuogo", u"ds_citta")};
}

Dati titoliBrevi()
{
    // Here a type other than D or L, even a missing one, takes the label of the university
    // diploma, whereas titoloConTipo leaves unknown types without a label.
    return {
        elenco(
            u"Titoli di Studio", studi,
            u"CASE %1 WHEN 'D' THEN 'Diploma di: ' WHEN 'L' THEN 'Laurea in: ' ELSE 'Dip. universitario in: ' END || %2"_s
                .arg(tipoTitolo(), oVuoto(u"ds_titolo"))),
        diOgniTitolo(u"Data Titoli di Studio", u"data_titolo_studio"),
        diOgniTitolo(u"Luogo Titoli di Studio", u"ds_citta")};
}

Dati laurea()
{
    Origine lauree = studi;
    // This replaces the condition of the copied source instead of adding to it.
    lauree.dove = u"%1 = 'L'"_s.arg(tipoTitolo());
    return {testo(u"DataLaurea", u"data_titolo_studio").da(lauree), testo(u"CittaLaurea", u"ds_citta").da(lauree),
            testo(u"UniversitaLaurea", u"ds_istituto").da(lauree)};
}

Dati primiTitoli()
{
    // Rows with another progressivo give NULL, so del(2, ...) yields the title numbered 2 or, if
    // there is none, no value.
    const auto del = [](int progressivo, QStringView nome, QStringView valore) {
        return testo(nome, u"iif(d.progressivo = %1, %2, NULL)"_s.arg(QString::number(progressivo), valore))
            .da(studi, Dato::PrimoValore);
    };
    const QString titolo = titoloConTipo(u" ") + u" || "_s + conEtichetta(u" (Classe ", u"codice_classe", u")");
    return {del(1, u"TitoloStudio1", titolo), del(1, u"DataTitoloStudio1", u"data_titolo_studio"),
            del(1, u"LuogoTitoloStudio1", u"ds_citta"), del(2, u"TitoloStudio2", titolo)};
}

// dataEsame is the SQL expression of the exam date; left empty, the date is omitted.
Dato abilitazione(QStringView dataEsame, bool conIstitutoEVoto)
{
    QStringList parti{conEtichetta(u" Sessione: ", u"ds_sessione_esame"), conEtichetta(u" Luogo: ", u"ds_prov_abil")};
    if (conIstitutoEVoto)
        parti << conEtichetta(u" Istituto: ", u"ds_istituto_esame");
    if (!dataEsame.isEmpty())
        parti << conEtichetta(u" Data Esame: ", giorno(dataEsame));
    // The flag is tested a second time to keep the order: the institute goes before the exam date,
    // the mark after it.
    if (conIstitutoEVoto)
        parti << conEtichetta(u" Votazione: ", u"voto_esame");
    return testo(u"Abilitazione Professionale", parti.join(u" || "_s));
}

// Its name ends with a blank.
Dato sessioneAbilitazione()
{
    // Without a valid date only ds_prov_abil is shown. Otherwise months 01 to 06 make the first
    // session: RM with 2009-04-15 gives "RM 1° Sessione  2009". Comparing months as text works
    // because strftime pads them to two digits.
    return testo(u"AbilitazioneSessione ", u"iif(date(dt_abilitazione) IS NULL, ds_prov_abil, COALESCE(ds_prov_abil, "
                                           u"'') || iif(strftime('%m', dt_abilitazione) <= '06', "
                                           "' 1° Sessione  ', ' 2° Sessione  ') || strftime('%Y', dt_abilitazione))");
}

Dato tipoAbilitazione()
{
    return testo(u"Abilitazione", descrizione(u"r.cd_abilitazione", u"esame", u"codice_esame", u"tipo_esame"));
}

Dato luogoAbilitazione()
{
    return testo(u"Abilitazione Luogo", u"ds_prov_abil");
}

Dati attestati(const Edizione &edizione)
{
    const Origine corsi{Corsi::tabellaAttestati(edizione) + u" d JOIN attestati_frequenza c ON c.attfreq = d.attfreq"_s,
                        u"d.cd_matr"_s, u"d.rowid"_s};
    const QString corso =
        u"d.attfreq || ' | ' || %1 || ' | ' || %2"_s.arg(oVuoto(giorno(u"dt_corso")), oVuoto(u"NULLIF(ore_corso, 0)"));
    // The other editions get type 0 alone, which also takes in certificates without a type.
    // Corsi::tipi() must therefore hold at least one entry, and its order must follow the numbers
    // in tip_attfreq.
    const size_t tipi = edizione.e({u"LUMERADO", u"TESSAVORNE", u"SOLVARIS", u"FALCORIN"}) ? Corsi::tipi().size() : 1;
    Dati dati;
    for (size_t tipo = 0; tipo < tipi; ++tipo) {
        dati << elenco(u"Attestati Frequenza %1"_s.arg(Corsi::tipi()[tipo].nome).trimmed(), corsi,
                       u"iif(COALESCE(tip_attfreq, 0) = %1, %2, NULL)"_s.arg(QString::number(tipo), corso));
    }
    return dati;
}

Dato settori()
{
    return testo(u"Settori", u"r.Settori");
}

Dati titoliProfessionali(const Edizione &edizione)
{
    const Origine origine = primiSettori(edizione);
    Dati dati{elenco(u"TitoloProfessionale", origine, u"Titolo", u", ")};
    for (const QString &numero : {u"1"_s, u"2"_s, u"3"_s, u"4"_s}) {
        // Each field is a template, copied because name and expression change with the number: for
        // 2, Data becomes DataTitoloProfessionale2 and has a value only where n = 2. The empty
        // name becomes plain TitoloProfessionale2.
        for (Dato dato : {testo(u"", u"Titolo"), data(u"Data", u"DataIscr"), data(u"DataAbil", u"DataAbil"),
                          testo(u"Sessione", u"SessioneAbil"), testo(u"Luogo", u"LuogoAbil"),
                          testo(u"Istituto", u"IstitutoAbil")}) {
            dato.nome += u"TitoloProfessionale"_s + numero;
            dato.valore = u"iif(n = %1, %2, NULL)"_s.arg(numero, dato.valore);
            dati << dato.da(origine, Dato::PrimoValore);
        }
    }
    return dati << settori();
}

// The 1st of January stands for a year alone: then the session gives the month.
Dato primaAbilitazione(const Edizione &edizione)
{
    // 2004-01-01 with session "II" gives 2004-11-01, with "Prima" 2004-07-01. Any other session
    // text makes the concatenation NULL, and COALESCE goes on to a date sought in that text, as it
    // does when DataAbil is missing. Dates other than the 1st of January are kept.
    return data(
               u"DataAbilTitoloProfessionale",
               u"COALESCE(iif(substr(DataAbil, 6, 5) = '01-01', substr(DataAbil, 1, 4) || CASE WHEN "
               u"lower(SessioneAbil) IN ('prima', 'i', '1') "
               "THEN '-07-01' WHEN lower(SessioneAbil) IN ('seconda', 'ii', '2') THEN '-11-01' END, date(DataAbil)), %1)"_s
                   .arg(Espressioni::dataInTesto(u"SessioneAbil")))
        .da(primiSettori(edizione), Dato::PrimoValore);
}

Dati legge818()
{
    return {testo(u"Legge818", u"NULLIF(legge818, '')"), testo(u"Requisiti818", u"NULLIF(Requisiti818, '')"),
            data(u"Domanda Abilitazione818", u"dt_domanda818"), data(u"Delibera Abilitazione818", u"dt_delibera818"),
            data(u"Modifica Anagrafica818", u"dt_modifica818")};
}

Dati sospensione818()
{
    return {siNo(u"Sospeso818", u"fl_sosp818"), data(u"Data Fine Sospensione818", u"dt_finesosp818")};
}

Dati legge494(bool conData)
{
    // The brackets are required: without them the slash in the column name would be read as a
    // division.
    Dati dati{siNo(u"Legge494/96", u"[legge494/96]"), intero(u"Ore Corso", u"orecorso")};
    if (conData)
        dati.insert(1, data(u"Data Abilitazione Legge 494/96", u"[dt_legge494/96]"));
    return dati;
}

Dati legge81(QStringView norma)
{
    // norma changes the headings only; the columns read stay the same.
    return {siNo(u"%1 81/08"_s.arg(norma), u"[fl_legge81/08]"),
            data(u"Data Abilitazione %1 81/08"_s.arg(norma), u"[dt_abil_legge81/08]"),
            data(u"Data Aggiornamento %1 81/08"_s.arg(norma), u"[dt_agg_legge81/08]")};
}

Dati certificatoreEnergetico(QStringView numero)
{
    // numero is the suffix of headings and columns alike: 2 reads fl_certificatore_energetico2.
    // Left empty, it leads to the unnumbered columns, and trimmed removes the blank that would end
    // the heading.
    const QString nome = u"Certificatore Energetico %1"_s.arg(numero).trimmed();
    return {siNo(nome, u"fl_certificatore_energetico%1"_s.arg(numero)),
            intero(u"N° Iscrizione %1"_s.arg(nome), u"nr_certificatore_energetico%1"_s.arg(numero)),
            data(u"Data %1"_s.arg(nome), u"dt_certificatore_energetico%1"_s.arg(numero)),
            testo(u"Regione %1"_s.arg(nome), u"ds_reg_cert_energetico%1"_s.arg(numero))};
}

Dati certificazioni()
{
    return {siNo(u"Esperto Certificazione", u"esperto_certificazione"),
            siNo(u"Studio Certificato iso9001", u"studio_certificato_iso"),
            siNo(u"Collaudatore Opere", u"collaud_opere")};
}

Dati professore()
{
    return {siNo(u"Professore Tempo Pieno", u"fl_prof_tempo_pieno"), data(u"Professore Dal", u"dt_prof_tempo_pieno"),
            testo(u"Professore Università", u"uni_prof_tempo_pieno")};
}

} // namespace Scarico
