/*
 * Describes the sheets in which one person may fill several rows: study titles, register entries
 * and further qualifications. Study titles have rows of their own in the database. The other two
 * sheets make rows out of columns of ragioniere, by pairing each member with a fixed list and
 * testing one condition for each pair. All of them pass through foglio, which puts the tax code,
 * and the names if requested, before the sheet's own columns.
 */
#include "exchange/exports/national_sheets.h"
#include "exchange/unload/person_columns.h"
#include "prints/data/print_query.h"

using namespace Scarico;

namespace RaviUnico {
namespace {

struct Qualifica
{
    QStringView condizione; // on the member's row
    QStringView nome;
};

Piano foglio(const QString &nome, const Richiesta &richiesta, const Origine &righe, const Dati &dati)
{
    const Dati persona = Dati{testo(u"codice_fiscale", u"cd_fiscale")} + (richiesta.conNomi ? nominativo() : Dati());
    return {.tabella = nome, .chiavi = {}, .persona = righe, .dati = persona + dati, .dettaglio = true};
}

// Makes headings without a source, which hold the place of columns that the sheet must have but
// that get no value here.
Dati vuote(std::initializer_list<QStringView> nomi)
{
    Dati dati;
    for (const QStringView nome : nomi)
        dati << testo(nome);
    return dati;
}

// A row for each of them that a member has, with its place in the list as "numero" and its name as "qualifica".
Origine possedute(std::initializer_list<Qualifica> qualifiche)
{
    QStringList voci;
    QString casi;
    for (const auto &[condizione, nome] : qualifiche) {
        // The size before the entry is added serves as its number, so numbering starts at 0 and
        // follows the order of the list.
        const QString numero = QString::number(voci.size());
        // A name can contain an apostrophe, as in "dell'art. 34", which would end a plainly quoted
        // SQL text.
        voci << u"(%1, %2)"_s.arg(numero, Espressioni::letterale(nome));
        // The condition is put right behind "p.", so it must begin with a column name. For the
        // first two entries of iscrizioni this builds WHEN 0 THEN p.legge818 <> '' WHEN 1 THEN
        // p.fl_ctg.
        casi += u" WHEN %1 THEN p.%2"_s.arg(numero, condizione);
    }
    // SQLite calls the columns of a VALUES list column1 and column2. The cross join pairs every
    // member with every entry, and the CASE picks the condition that belongs to the entry's
    // number.
    return {u"ragioniere p CROSS JOIN (SELECT column1 AS numero, column2 AS qualifica FROM (VALUES %1)) q"_s.arg(
                voci.join(u", "_s)),
            u"p.cd_matr"_s, u"q.numero"_s, u"CASE q.numero%1 END"_s.arg(casi)};
}

} // namespace

Piano titoliDiStudio(const Richiesta &richiesta)
{
    // Adds the person's row under the alias p to the rows of titles, which titoliIn reads under
    // the alias d.
    Origine titoli = titoliIn(richiesta.praticanti ? u"titolo_studio_prat" : u"titolo_studio_rag");
    titoli.da += u" JOIN %1 p ON p.cd_matr = d.cd_matr"_s.arg(richiesta.praticanti ? u"praticante"_s : u"ragioniere"_s);
    const QString genere = u"CASE %1 WHEN 'D' THEN 'Diploma di maturita' WHEN 'L' THEN 'Laurea' "
                           "WHEN 'U' THEN 'Diploma universitario' ELSE t.ds_titolo END"_s;
    // For type L and the title "Economia" the note reads "Laurea in Economia", while genere gives
    // just "Laurea". The limit of 255 characters includes the words put in front.
    const QString note = u"substr(CASE %1 WHEN 'D' THEN 'Diploma di ' WHEN 'L' THEN 'Laurea in ' "
                         "WHEN 'U' THEN 'Diploma universitario di in ' ELSE '' END || t.ds_titolo, 1, 255)"_s;
    Dati dati;
    dati << testo(u"Titolo di Studio", genere.arg(tipoTitolo()))
         << testo(u"Tipo Specializzazione", u"t.ds_specializzazione") << testo(u"Istituto", u"d.ds_istituto")
         << vuote({u"Indirizzo Istituto", u"Cap"}) << testo(u"Località \\ Frazione istituto", u"d.ds_citta")
         << testo(u"Anno scolastico di conseguimento DA")
         << testo(u"Anno scolastico di conseguimento A", u"d.data_titolo_studio") << testo(u"Voto", u"d.ds_votazione")
         << vuote({u"Voto Max", u"Data rilascio", u"Num Stampa", u"Anno stampa", u"Data consegna", u"Num registro"})
         << testo(u"Note", note.arg(tipoTitolo()));
    return foglio(u"Titoli_Di_Studio"_s, richiesta, titoli, dati);
}

Piano iscrizioni(const Richiesta &richiesta)
{
    // The entry with legge818 must stay first: the columns below recognise it by q.numero = 0.
    const Origine elenchi = possedute({
        {u"legge818 <> ''", u"Professionista antincendio ai sensi del DM 5 agosto 2011 n. 151"},
        {u"fl_ctg", u"Consulente Tecnico del Tribunale Civile"},
        {u"fl_ct", u"Consulente Tecnico del Tribunale Penale"},
    });
    // A member with a legge818 code and fl_ctg gets two rows. The first shows SI or NO and the
    // code; the second leaves both columns empty, since they concern only entry 0.
    return foglio(u"Iscrizioni"_s, richiesta, elenchi,
                  {testo(u"TipoCorsoAbilitante", u"q.qualifica"),
                   testo(u"Sospensione", u"iif(q.numero = 0, iif(fl_sosp818, 'SI', 'NO'), '')"),
                   testo(u"CodicePersonaleDiPrevenzioneIncendi", u"iif(q.numero = 0, legge818, '')")});
}

Piano altreAbilitazioni(const Richiesta &richiesta)
{
    // The brackets quote column names that contain a slash, which SQL would otherwise read as a
    // division. No column here tests q.numero, so the order of this list only decides the order of
    // the rows.
    const Origine abilitazioni = possedute({
        {u"[legge46/90A]", u"Abilitaz. CCIAA sez. A imp. Energia elettrica"},
        {u"[legge46/90B]", u"Abilitaz. CCIAA sez. B imp. Radiotelevisivi"},
        {u"[legge46/90C]", u"Abilitaz. CCIAA sez. C imp. Riscaldamento climatizzato"},
        {u"[legge46/90D]", u"Abilitaz. CCIAA sez. D imp. Idrosanitari"},
        {u"[legge46/90E]", u"Abilitaz. CCIAA sez. E imp. Gas"},
        {u"[legge46/90F]", u"Abilitaz. CCIAA sez. F imp. Sollevamento"},
        {u"[legge46/90G]", u"Abilitaz. CCIAA sez. G imp. Antincendio"},
        {u"[legge494/96]", u"Abilitazione 494/96"},
        {u"[legge626/94]", u"Abilitazione 626/94 e s.p."},
        {u"[fl_legge81/08]", u"Abilitazione 81/08 e s.m.i."},
        {u"fl_certificatore_energetico", u"Certificatore energetico degli edifici"},
        {u"eureta", u"EURETA"},
        {u"fl_acustica", u"Tecnico Competente in Acustica"},
        {u"fl_RuoloNazAss", u"Perito Assicurativo"},
        {u"[fl_legge81/08_RSPP]",
         u"Responsabile servizi di prevenzione e protezione, ai sensi dell'art. 34 del D.Lgs. n. 81/2008"},
        {u"fl_criter", u"Abilitazione per Tecnici Ispettori di Impianti termici - sistema Criter"},
    });
    const Dati altre =
        vuote({u"Num iscrizione Registro praticanti", u"Data iscr reg prat", u"Stato abilitazione",
               u"Data inizio sospensione", u"Data fine sospensione", u"Sede esame", u"Indirizzo sede esame", u"Cap",
               u"Località", u"Località sede esame", u"Data esame", u"Num Commissione", u"Ricevuta attestato",
               u"Tipo requisito", u"Data pagamento", u"Importo pagamento", u"Tipo pagamento", u"Note"});
    return foglio(u"AltreAbilitazioni"_s, richiesta, abilitazioni,
                  Dati{testo(u"Tipo Abilitazione", u"q.qualifica")} + altre);
}

} // namespace RaviUnico
