/*
 * Lays out the columns of three edition tables, of which solvaris is by far the most dependent on
 * settings and customer. Its table joins personaSolvaris, for identity and addresses, to a list of
 * groups filled by helpers that look at the session, the customer and the boxes taken. The other
 * two tables are mostly fixed lists behind the shared opening groups. A column that a setting or
 * another box rules out leaves an empty group in place, so the order of the others does not
 * change. SQL expressions written here are evaluated for each member when the data are read.
 */
#include "core/setting_names.h"
#include "exchange/unload/members/editions.h"
#include "prints/data/print_query.h"

namespace Scarico {
namespace {

Dato professionePrecedente()
{
    return testo(u"Professione precedente", u"ds_attivita");
}

// Gives the same six headings from either of two sets of fields, so the file looks alike for the
// customer with fields of its own and for the others.
Dati incarichiDelTribunale(bool colonneProprie)
{
    // Returns a view and not a copy. This holds because the arguments are literals; a QString
    // built in the call would be gone before its view is used.
    const auto da = [colonneProprie](QStringView propria, QStringView comune) {
        return colonneProprie ? propria : comune;
    };
    // The customer's own set has no yes/no field, so the answer is derived: a date, or a number
    // above zero, means yes. Number 7 without a date gives yes, number 0 without a date gives no.
    return {
        siNo(u"Consulente Tecnico Tribunale", da(u"Qza24DataCTT IS NOT NULL OR Qza24numCTT > 0", u"fl_ctg")),
        intero(u"Numero CTU", da(u"Qza24numCTT", u"n_ctg")),
        data(u"Data CTU", da(u"Qza24DataCTT", u"dt_ctg")),
        siNo(u"Perito Tribunale", da(u"Qza24DataPT IS NOT NULL OR Qza24NumPT > 0", u"fl_perito_tribunale")),
        intero(u"Numero Perito Tribunale", da(u"Qza24NumPT", u"n_perito_tribunale")),
        data(u"Data Perito Tribunale", da(u"Qza24DataPT", u"dt_perito_tribunale")),
    };
}

Dati abilitazioniSolvaris(const Contesto &in)
{
    // The square brackets keep the slash inside the field's name; without them SQL would read a
    // division.
    const Dati impianti{siNo(u"Legge 18 del 1997", u"fl_L18_1997"), siNo(u"Legge 46/90", u"[legge46/90]"),
                        data(u"Data Legge 46/90", u"[dt_legge46/90]")};
    const Dati sicurezza{siNo(u"Dlgs 81/08 Coordinatore Sicurezza", u"[fl_legge81/08_CS]"),
                         siNo(u"Dlgs 81/08 RSPP-ASPP", u"[fl_legge81/08_RSPP]"),
                         data(u"Data RSPP", u"[dt_legge81/08_RSPP]")};
    const Dati ambiente{siNo(u"Esperto Bellezze Naturali Legge 20/91", u"[fl_LR20/91]"),
                        siNo(u"Collaudatore Legge 34/93", u"[fl_LR34/93]"),
                        siNo(u"Tecnico Acustico Ambientale Legge 447/95", u"[fl_l447/95]"),
                        siNo(u"Gestione Tecnica Emergenza Sismica", u"fl_sismica")};
    // This sum, not the order of the lists above, sets the order of the columns: the tribunal's
    // offices stand between law 494 and the certifications, and the plant laws come after those.
    return legge818() + sospensione818() + legge494(true) + incarichiDelTribunale(in.cliente(u"QZA-24"))
           + certificazioni() + impianti + legge81() + sicurezza + certificatoreEnergetico() + ambiente;
}

GruppiDati personaSolvaris(const Sessione &sessione)
{
    const QString cellulare = sessione.impostazioni(Impostazioni::Cellulare);
    // The flag chooses what goes around the acquired surname. For Abc, 1 gives "in Abc", 2 gives
    // "Ved.Abc", 3 gives "(Abc)" and other values plain "Abc". COALESCE is needed because joining
    // a null would make the whole text null.
    const Dato acquisito =
        testo(u"Cognome2", u"CASE fl_cognome_acq WHEN 1 THEN 'in ' WHEN 2 THEN 'Ved.' WHEN 3 THEN '(' ELSE '' END "
                           "|| COALESCE(ds_cognome_acq, '') || iif(fl_cognome_acq = 3, ')', '')");
    // Code 0 stands for no district, so it becomes null before the description is looked up.
    const Dato mandamento = testo(u"Mandamento", descrizione(u"NULLIF(r.cd_mandamento, 0)", u"tb_mandamenti",
                                                             u"cd_mandamento", u"ds_mandamento"));
    // Two groups answer to Nominativo: the second, with the name of the practice, has a column
    // only when its setting is on. The district likewise needs both the Residenza box and its
    // setting.
    return {
        {Nominativo, nominativo() << acquisito},
        {Nominativo, solo(sessione.impostazioni(Impostazioni::DenominazioneStudio),
                          {testo(u"Denominazione Studio", u"ds_denom_studio")})},
        {Nascita, nascita()},
        {Decesso, decesso()},
        {Sesso, {sesso()}},
        {StatoCivile, {statoCivile()}},
        {Corrispondenza, corrispondenza({.frazione = true})},
        {AltriRecapiti, altriRecapiti(u"C")},
        {RecapitoProf, studio(true, true)},
        {TelStudio, telefoniStudio(false, cellulare)},
        {Residenza, residenza(true) + solo(sessione.impostazioni(Impostazioni::MandamentoResidenza), {mandamento})},
        {TelResidenza, telefoniResidenza(false, cellulare)},
        {Email, email(true, true) << testo(u"LinkedIn", u"ds_linkedin")},
        {CodiceFiscale, {codiceFiscale()}},
        {PartitaIva, {partitaIva()}},
    };
}

Dati esameSolvaris()
{
    // The second column falls back on the day of the exam when the session is null or empty; the
    // two that follow give session and date separately. An empty session with an exam on 10 June
    // 2004 thus shows that day in the second column and nothing in the third.
    return {abilitazione(u"dt_esame", true),
            testo(u"Abilitazione Sessione o DataEsame",
                  u"COALESCE(NULLIF(ds_sessione_esame, ''), %1)"_s.arg(Espressioni::giorno(u"dt_esame"))),
            testo(u"Abilitazione Sessione", u"ds_sessione_esame"),
            dataScritta(u"Abilitazione DataEsame", u"dt_esame"),
            luogoAbilitazione(),
            testo(u"Abilitazione Istituto", u"ds_istituto_esame")};
}

Dati alboSolvaris(const Contesto &in)
{
    // Section B counts from 10001 in the records, and from 1 on paper.
    const bool daUno = in.cliente(u"QZA-12") || in.sessione.impostazioni(Impostazioni::ArchAltraNumSezioneB);
    // With daUno, 10001 becomes 1 and 10235 becomes 235. Numbers up to 10000 are left alone, so
    // 10000 itself stays, and the same number can then appear in both sections; the section column
    // tells them apart.
    const Dato numero =
        intero(u"Num Iscrizione", daUno ? u"r.nr_collegio - iif(r.nr_collegio > 10000, 10000, 0)" : u"r.nr_collegio");
    return Dati{elencoSpecialeScritto(), numero} << stato(in.sessione.edizione) << sezione();
}

// The four groups of other data and the questionnaire in solvaris are all drawn from this one
// object.
Risposte risposteSolvaris(const Contesto &in)
{
    if (!in.sessione.impostazioni(Impostazioni::Questionario2K))
        return {};
    // The second value is an SQL condition, and 0 is false: unless the questionnaire's box is
    // taken, it holds for no row.
    return {u"altri_dati2"_s, in.preso(Questionario) ? u"d.cd_dettaglio <> 0"_s : u"0"_s};
}

} // namespace

GruppiDati solvaris(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    const Risposte risposte = risposteSolvaris(in);
    // The pension fund number goes between the first and last columns of cassa, which must not be
    // empty; a column between those two would be left out. The histories of nominations and
    // proposals need two boxes, their own and Nominativo. Here they use the fixed commissions,
    // while the engineers' tables pass DaTabella.
    const GruppiDati gruppi{
        {Titoli, titoli()},
        {Abilitazione, esameSolvaris()},
        {Attestati, attestati(edizione)},
        {Cassa, {cassa(edizione).first(), testo(u"Matricola Cassa Prev", u"matr_iscr_eppi"), cassa(edizione).last()}},
        {DatiAlbo, alboSolvaris(in)},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {dataCancellazione()}},
        {PrimaIscrizione, primaIscrizione()},
        {Tesserino, tesserino()},
        {Preferenze, preferenze(true)},
        {Nomine, {nomine(true)}},
        {Lingue, {lingue()}},
        {AltreAbilitazioni, abilitazioniSolvaris(in)},
        {AltriAlbi, altroAlbo()},
        {AltriDati, {noteConCategoria(), professionePrecedente(), titoloOnorifico(), noteMemo()}},
        {Professionali, {risposte.di(Professionali)}},
        {Prevalente, {risposte.di(Prevalente)}},
        {Disponibilita, {risposte.di(Disponibilita)}},
        {Facoltative, {risposte.di(Facoltative)}},
        {Status, {status()}},
        {Sorteggi, {storicoSorteggi(false, false)}},
        {StoricoNomine, solo(in.preso(Nominativo), {storicoNomine(Commissioni::Fisse)})},
        {StoricoProposte, solo(in.preso(Nominativo), {storicoProposte(Commissioni::Fisse)})},
        {Questionario, risposte.questionario(in.sessione.db)},
        {Settori, titoliProfessionali(edizione)},
        {Tribunale, {tribunale()}},
        {Professori, professore()},
        {Provvedimenti, {provvedimenti(in.sessione)}},
    };
    return personaSolvaris(in.sessione) + gruppi;
}

GruppiDati sevrante(const Contesto &in)
{
    // Reduces the status code to one word: CA and SO have their own, and any other code, such as
    // IS, counts as Iscritto. Without a code no branch applies and the column is null. The single
    // arg call fills all three places of %1.
    const Dato inBreve = testo(
        u"Stato",
        u"CASE WHEN %1 = 'CA' THEN 'Cancellato' WHEN %1 = 'SO' THEN 'Sospeso' WHEN %1 IS NOT NULL THEN 'Iscritto' END"_s
            .arg(codiceStato()));
    // Two groups do not follow their own box alone. The mailing address is written when either
    // Corrispondenza or AltriRecapiti is taken, since this table has no group for the latter; the
    // status is written whatever its box says.
    const GruppiDati gruppi{
        {StatoCivile, {statoCivile()}},
        {Corrispondenza, corrispondenza({.pressoStudio = false}), in.preso(Corrispondenza) || in.preso(AltriRecapiti)},
        {RecapitoProf, studio()},
        {TelStudio, telefoniStudio(true)},
        {Residenza, residenza()},
        {TelResidenza, telefoniResidenza(true)},
        {Email, email()},
        {CodiceFiscale, {codiceFiscale()}},
        {PartitaIva, {partitaIva()}},
        {Titoli, {titoliEstesi()}},
        {Abilitazione, {abilitazione(u"dt_esame", true)}},
        {Attestati, {dichiarati(u"Attestati di frequenza", u"attestati_frequenza_arch", u"attfreq")}},
        {Cassa, cassa(in.sessione.edizione)},
        {DatiAlbo, {elencoSpeciale(), numeroIscrizione(), inBreve}},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {dataCancellazione()}},
        {Preferenze, preferenze(true)},
        {Nomine, {nomine()}},
        {Lingue, {lingue()}},
        {AltreAbilitazioni,
         legge818() << legge494() << siNo(u"Consulente Tecnico Tribunale", u"fl_ctg") << certificazioni()},
        {AltriAlbi, altroAlbo()},
        {AltriDati, {noteConCategoria(), professionePrecedente(), noteMemo()}},
        {Professionali, {altriDati(u"Dati Professionali", u"DP")}},
        {Prevalente, {altriDati(u"Attività Prevalente", u"AP")}},
        {Disponibilita, {altriDati(u"Disponibilità", u"DS")}},
        {Facoltative, {altriDati(u"Informazioni Facoltative", u"IF")}},
        {Status, {statusBreve()}, true},
    };
    return anagrafica() + gruppi;
}

GruppiDati quintave(const Contesto &in)
{
    // The register data are two groups under one box: first the internal number and the status,
    // then the section with its own number. Both numbers are kept, under different headings.
    const GruppiDati gruppi{
        {Titoli, titoli()},
        {Abilitazione, {abilitazione()}},
        {Cassa, cassa(in.sessione.edizione)},
        {DatiAlbo,
         Dati{elencoSpeciale(), numeroIscrizione(u"Num interno")} + stato(in.sessione.edizione, codiceStato())},
        {DatiAlbo, {sezione(), intero(u"Num Sezione", u"nr_sezione")}},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {dataCancellazione()}},
        {PrimaIscrizione, primaIscrizione()},
        {Preferenze, preferenze(false)},
        {Nomine, {nomine()}},
        {Lingue, {lingue()}},
        {AltriAlbi, altroAlbo()},
        {AltriDati,
         {siNo(u"Consulente Tecnico", u"fl_ct"), siNo(u"Attività Professionale Esclusiva", u"fl_attivita_ex"), note(),
          professionePrecedente(), noteMemo()}},
        {Specifiche, {attivitaSpecifiche(true)}},
        {Professionali, {datiProfessionali()}},
        {Status, {status()}},
        {Settori, {settori()}},
        {Provvedimenti, {provvedimenti(in.sessione)}},
    };
    return anagraficaERecapiti() + gruppi;
}

} // namespace Scarico
