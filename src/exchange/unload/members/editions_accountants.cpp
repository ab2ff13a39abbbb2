/*
 * Lays out the columns that five edition tables unload for a member. Each table is a sum of lists
 * of groups, and the order of the sum is the order of the columns, so moving a term moves columns
 * in the written file. Small helpers hold the columns that more than one table uses; the tables
 * differ in which they take, where they put them and with what options. The same box can head
 * several groups, which then go together. Most columns just name a heading and what to read, but
 * iscrizioneInSezione also adds a step that works on the value read.
 */
#include "exchange/unload/members/editions.h"
#include "registers/common/status/sections.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace Scarico {
namespace {

Dati dueIscrizioni()
{
    return {dataIscrizione(), data(u"Data Iscrizione Elenco", u"dt_iscrizione_elenco")};
}

Dati esameConSessione()
{
    return {abilitazione(u"dt_abilitazione"), sessioneAbilitazione()};
}

Dato numeroDiSezione()
{
    return intero(u"Num Iscrizione", u"nr_sezione");
}

Dati anzianita()
{
    return {data(u"Data Anzianita", u"dt_anzianita"), testo(u"Anzianita", u"ds_anzianita")};
}

Dato consulente()
{
    return spunta(u"Consulente Tecnico", u"fl_ct");
}

Dato perito()
{
    return spunta(u"Perito del Tribunale", u"fl_perito_tribunale");
}

// Gives seven columns, or six without the date of the tribunal's expert, which is the form
// meridant asks for. That date comes last, so leaving it out moves none of the others.
Dati incarichi(bool conDataPerito = true)
{
    return Dati{titoloOnorifico(),
                consulente(),
                intero(u"Consulente Tecnico Numero", u"n_ct"),
                data(u"Consulente Tecnico Data", u"dt_ct"),
                perito(),
                intero(u"Perito Tribunale Numero", u"n_perito_tribunale")}
           + solo(conDataPerito, {data(u"Perito Tribunale Data", u"dt_perito_tribunale")});
}

Dati curatore()
{
    return {spunta(u"Curatore Fallimentare", u"fl_fallimentare"),
            data(u"Curatore Fallimentare Data", u"dt_fallimentare")};
}

// The seal's three columns stay empty: stamps have a group of their own.
Dati noteESigillo()
{
    return {note(), noteMemo(), intero(u"Numero Sigillo"), testo(u"Data Sigillo"), testo(u"Data Richiesta Sigillo")};
}

// The letter is the code of the kind of activity and the text its heading. Codes belong to the
// edition: P is Pubblicistiche here but Professionali in nebrovaECarventi, so the lists cannot be
// merged.
Dati attivitaDiStudio(const Sessione &sessione)
{
    return altreAttivitaPerTipo(sessione, {{u"Altre Attività Specialistiche"_s, u"S"_s},
                                           {u"Altre Attività Pubblicistiche"_s, u"P"_s},
                                           {u"Altre Attività Collaterali"_s, u"C"_s}});
}

// Shared by collegio and kelvanto, which put it at different places. The other tables number by
// section or use another suspension date, and so spell these groups out themselves.
GruppiDati alboEDate(const Edizione &edizione)
{
    return {
        {DatiAlbo, Dati{elencoSpecialeScritto(), numeroIscrizione()} + stato(edizione)},
        {Iscrizione, dueIscrizioni()},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {cancellazioneConfermata()}},
        {PrimaIscrizione, primaIscrizione()},
    };
}

// The day he entered the section he stands in, where his events tell it.
Dato iscrizioneInSezione(const Sessione &sessione)
{
    // Packs the section and the general date into one column, so that the step below has both. The
    // step keeps a reference to the session, which must therefore outlive the column.
    return data(u"Data Iscrizione", u"json_array(r.[Set], dt_iscrizione)")
        .poi([&sessione](int chiave, const QVariant &letto) {
            // Text that is not a JSON array gives an empty one, whose elements read as empty
            // strings, so the step goes on without failing.
            const QJsonArray suo = QJsonDocument::fromJson(letto.toByteArray()).array();
            // Takes the first entry into the same section that has a valid date. With ["A",
            // "2001-05-03"] read and an entry into A on 2010-02-01, the result is 2010-02-01.
            for (const Sezioni::Iscrizione &iscrizione : Sezioni::iscrizioni(sessione, Storia::di(sessione, chiave))) {
                if (iscrizione.sezione == suo[0].toString() && iscrizione.dal.isValid())
                    return QVariant(iscrizione.dal.toString(Qt::ISODate));
            }
            // With no such entry the date of enrolment read from the record stands: 2001-05-03 in
            // the same example.
            return testoONull(suo[1].toString());
        });
}

} // namespace

// Does not start from anagraficaERecapiti because the tax code comes first here, the e-mail comes
// after the register, and marital status and VAT number are missing. Those two boxes are disabled
// for this edition in the table of boxes.
GruppiDati collegio(const Contesto &in)
{
    const GruppiDati recapiti{
        {CodiceFiscale, {codiceFiscale()}},      {Corrispondenza, corrispondenza({})},
        {AltriRecapiti, altriRecapiti(u"C")},    {RecapitoProf, studio()},
        {TelStudio, telefoniStudio(true)},       {Residenza, residenza()},
        {TelResidenza, telefoniResidenza(true)},
    };
    const GruppiDati ultimi{
        {Email, email()},
        {Status, {status()}},
        {Titoli, titoli() + laurea()},
        {Abilitazione, esameConSessione()},
        {AltriDati, Dati{consulente()} << revisore() << note() << noteMemo()},
    };
    return anagrafica() + recapiti + alboEDate(in.sessione.edizione) + ultimi;
}

GruppiDati kelvanto(const Contesto &in)
{
    // Degrees and pension fund go before the register data, the rest after it, hence two lists
    // around alboEDate.
    const GruppiDati primi{{Titoli, titoli() + laurea()}, {Cassa, cassaConMatricola(in.sessione.edizione)}};
    const GruppiDati ultimi{
        {Tesserino, tesserino()},
        {Lingue, {lingue()}},
        {AltriAlbi, {altroAlbo().first()}},
        {AltriDati, Dati{consulente(), perito()} << revisore() << note() << noteMemo()},
        {Abilitazione, esameConSessione()},
        {Tribunale, {tribunale()}},
        {AltreAttivita, {altreAttivita()}},
        {Status, {status()}},
    };
    return anagraficaERecapiti({.unaLinea = true}) + primi + alboEDate(in.sessione.edizione) + ultimi;
}

GruppiDati dorvalis(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    // DatiAlbo and AltriDati each head two groups in a row, so their columns stay next to each
    // other. In the earlier registration numbers a zero means none: NULLIF turns 0 into null and
    // leaves 125 as it is.
    const GruppiDati gruppi{
        {Titoli, titoli(laurea() + primiTitoli())},
        {Cassa, cassaConMatricola(edizione)},
        {DatiAlbo, Dati{elencoSpecialeScritto(), numeroDiSezione(), sezione()} + stato(edizione)},
        {DatiAlbo,
         {intero(u"ExNumIscr DottComm", u"NULLIF(ex_nr_odc, 0)"), testo(u"ExOrdine DottComm", u"ex_ds_odc"),
          intero(u"ExNumIscr Ragionieri", u"NULLIF(ex_nr_rag, 0)"), testo(u"ExCollegio Ragionieri", u"ex_ds_rag")}},
        {Iscrizione, dueIscrizioni()},
        {Sospensione, {sospensioneConfermata()}},
        {Cancellazione, {cancellazioneConfermata()}},
        {PrimaIscrizione, primaIscrizione()},
        {Anzianita, anzianita()},
        {Settori, titoliProfessionali(edizione)},
        {Tesserino, tesserino(true)},
        {Lingue, {lingue()}},
        {AltriAlbi, altroAlbo()},
        {AltriDati, incarichi() << curatore() << revisore(true) << spunta(u"Non Esercente", u"fl_non_esercente")},
        {AltriDati, Dati{assicurazione()} << noteESigillo() << studiAssociati()},
        {Abilitazione, esameConSessione() << tipoAbilitazione() << luogoAbilitazione()},
        {Tribunale, {tribunale()}},
        {AltreAttivita, attivitaDiStudio(in.sessione)},
        {Status, {status()}},
        {Praticantato, praticantato(u"t.nr_sezione")},
        {Provvedimenti, {provvedimenti(in.sessione)}},
    };
    return anagraficaERecapiti({.pressoStudio = true, .posta = email(false, true)}) + gruppi;
}

GruppiDati meridant(const Contesto &in)
{
    // Headings with no field behind them: the columns stay empty but keep their place, where
    // dorvalis passes laurea().
    const Dati senzaLaurea{testo(u"DataLaurea"), testo(u"CittaLaurea"), testo(u"UniversitaLaurea")};
    const GruppiDati gruppi{
        {Titoli, titoli(senzaLaurea + primiTitoli())},
        {Cassa, cassaConMatricola(in.sessione.edizione)},
        {DatiAlbo, Dati{numeroDiSezione()} + stato(in.sessione.edizione)},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {cancellazioneConfermata()}},
        {PrimaIscrizione, primaIscrizione()},
        {Anzianita, anzianita()},
        {Tesserino, tesserino(true)},
        {Lingue, {lingue()}},
        {AltriAlbi, altroAlbo()},
        {AltriDati, incarichi(false) << curatore() << assicurazione() << revisore(true) << noteESigillo()},
        {Abilitazione, {data(u"Abilitazione Data", u"dt_abilitazione"), tipoAbilitazione(), luogoAbilitazione()}},
        {Tribunale, {tribunale()}},
        {AltreAttivita, attivitaDiStudio(in.sessione)},
        {Status, {status()}},
        {Praticantato, praticantato(u"t.nr_sezione")},
    };
    return anagraficaERecapiti({.pressoStudio = true}) + gruppi;
}

GruppiDati nebrovaECarventi(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    // Decides only the enrolment date: NEBROVA takes the one for the member's section, the other
    // editions the one on the record. The rest of the table is common.
    const bool nebrova = edizione.e({u"NEBROVA"});
    const QList<TipoAttivita> attivita{{u"Qualifiche"_s, u"Q"_s}, {u"Professionali"_s, u"P"_s}, {u"Docenze"_s, u"D"_s}};
    // AbilitazioneSessione has a heading and no field, so it holds its place with nothing in it.
    // The register data are split in two groups under one box, with the second section before the
    // status.
    const GruppiDati gruppi{
        {Titoli, titoli(laurea() + primiTitoli())},
        {Cassa, cassaConMatricola(edizione)},
        {DatiAlbo,
         {elencoSpecialeScritto(), numeroDiSezione(), sezione(), intero(u"Num Iscrizione II", u"nr_sezioneBis"),
          testo(u"Sezione II", u"SetBis")}},
        {DatiAlbo, stato(edizione)},
        {Iscrizione, {nebrova ? iscrizioneInSezione(in.sessione) : dataIscrizione()}},
        {Sospensione, {sospensioneConfermata()}},
        {Cancellazione, {cancellazioneConfermata()}},
        {PrimaIscrizione, primaIscrizione()},
        {Settori, titoliProfessionali(edizione)},
        {Tesserino, tesserino(true)},
        {Lingue, {lingue()}},
        {AltriDati, incarichi() << assicurazione() << noteESigillo() << studiAssociati()},
        {Abilitazione,
         {abilitazione(u"dt_abilitazione"), testo(u"AbilitazioneSessione"), tipoAbilitazione(), luogoAbilitazione()}},
        {Tribunale, {tribunale()}},
        {AltreAttivita, altreAttivitaPerTipo(in.sessione, attivita)},
        {Status, {status()}},
    };
    return anagraficaERecapiti({.pressoStudio = true, .posta = email(false, true)}) + gruppi;
}

} // namespace Scarico
