/*
 * Lays out the columns of three edition tables, all of which use residenzaERecapiti for home
 * address and contacts. Several of their boxes overlap, so a table asks which boxes are taken and
 * drops a column that another group already writes; some groups also follow a box other than their
 * own. The lists are joined in the order of the columns, and a table is cut into first, middle and
 * last parts only so that the shared groups can go between them. Changing what one group contains
 * means checking the conditions of the groups that overlap it.
 */
#include "exchange/unload/members/editions.h"

namespace Scarico {
namespace {

Dato numeroSezione()
{
    return intero(u"Nr Sezione", u"nr_sezione");
}

Dato consulenze(bool conSpunte)
{
    return dichiarati(u"Consulenze Tecniche", u"consulenze_giudice_dichiarate", u"consulenza", conSpunte);
}

// Shared by falcorin and zorvante, which differ in the flag handed on to the history of draws. The
// histories of nominations and proposals have columns only when Nominativo is taken as well as
// their own box.
GruppiDati commissioniECassa(const Contesto &in, bool senzaEsclusi)
{
    return {
        {Preferenze, zonePreferite()},
        {Nomine, {nomine()}},
        {Cassa, cassa(in.sessione.edizione)},
        {Sorteggi, {storicoSorteggi(true, senzaEsclusi)}},
        {StoricoNomine, solo(in.preso(Nominativo), {storicoNomine(Commissioni::DaTabella)})},
        {StoricoProposte, solo(in.preso(Nominativo), {storicoProposte(Commissioni::DaTabella)})},
    };
}

GruppiDati residenzaERecapiti()
{
    return {{Residenza, residenza()}, {TelResidenza, telefoniResidenza()}, {AltriRecapiti, altriRecapiti(u"C")}};
}

Dati abilitazioniFalcorin()
{
    const Dati incarichi{siNo(u"CTU", u"fl_ctg"), data(u"Data CTU", u"dt_ctg"),
                         siNo(u"Perito Penale", u"perito_penale"), data(u"Data Perito Penale", u"dt_perito_penale")};
    const Dati collaudi{data(u"Data Collaudatore Opere", u"dt_collaud_opere"),
                        siNo(u"Collaudatore Tecnico Amministrativo", u"collaud_tecn_amm"),
                        siNo(u"Collaudatore di Impianti Elettrici", u"collaud_imp_elettrici"),
                        siNo(u"Tecnico in Acustica Ambientale", u"fl_acustica")};
    const Dati sicurezza{siNo(u"RSPP 626/94", u"fl_RSPP626"), data(u"Data RSPP 626/94", u"dt_RSPP626")};
    // The order of the columns is set here: the offices open the list and the older safety rules
    // close it, though both are declared above.
    return incarichi + legge818() + legge494() + legge81() + certificazioni() + collaudi + certificatoreEnergetico()
           + sicurezza;
}

Dati psicoterapia()
{
    // The flag is a number, not a yes/no: 0 gives no, 1 gives yes with Art.3, 2 Art.35 and 3 both
    // articles. A higher value would still give yes, with no article. The field fl_ctg, headed CTU
    // in falcorin, is the honorary judge here.
    return {
        siNo(u"Psicoterapia", u"fl_psicoterapia > 0"),
        testo(u"Abil Psicoterapia",
              u"CASE fl_psicoterapia WHEN 1 THEN 'Art.3' WHEN 2 THEN 'Art.35' WHEN 3 THEN 'Artt. 3 e 35' END"),
        data(u"Domanda Annotazione", u"dt_dom_annotazione"),
        data(u"Delibera Annotazione", u"dt_annotazione"),
        testo(u"Scuola", descrizioneOCodice(u"r.cd_scuola", u"enti", u"cd_ente", u"ds_ente")),
        siNo(u"Giudice onorario Tribunale", u"fl_ctg"),
    };
}

Dati alboZorvante()
{
    // The last column boils the current event down to a letter. An IS event gives S when its
    // reason is SO and A otherwise; a CA event gives R when its reason is RA and C otherwise.
    // Other events give an empty text, and a missing reason falls under A or C.
    return Dati{elencoSpecialeScritto(), statoDellEvento(u"Iscritto all'Ravi - Revoca Sospensione"), sezione(),
                numeroSezione()}
           << trasferimenti()
           << testo(u"StatoCNOP", u"CASE s.cd_tip_evento_al WHEN 'IS' THEN iif(s.cd_mot_evento_al = 'SO', 'S', 'A') "
                                  "WHEN 'CA' THEN iif(s.cd_mot_evento_al = 'RA', 'R', 'C') ELSE '' END");
}

Dati sospensioneERevoca()
{
    // The date counts only if the event belongs to the member's present register number and not to
    // the special list. The condition put in for %1 is joined with AND, so one containing OR would
    // need its own brackets.
    const QString quando = u"iif(r.nr_albo = s.nr_albo AND NOT s.fl_iscritto_elenco AND %1, dt_evento_al, NULL)"_s;
    // Both columns read the same event date, and the states SO and IS cannot hold together, so at
    // most one is filled. After a revocation the first column is empty again.
    return {data(u"Data Sospensione", quando.arg(u"cd_stato_attuale = 'SO'"_s)),
            data(u"Data Revoca Sospensione", quando.arg(u"cd_stato_attuale = 'IS' AND cd_mot_evento_al = 'RS'"_s))};
}

} // namespace

GruppiDati falcorin(const Contesto &in)
{
    // AltriDati heads two groups in a row, which only splits a long list: both go with the same
    // box.
    const GruppiDati gruppi{
        {DatiAlbo,
         {elencoSpecialeScritto(), intero(u"Num Interno", u"r.nr_collegio"),
          statoDellEvento(u"Iscritto all'Ravi - Revoca sospensione"), provenienza(), sezione(), numeroSezione()}},
        {Status, {statusBreve()}},
        {AltriAlbi, altroAlbo()},
        {Studio, studio(true)},
        {TelStudio, telefoniStudio()},
        {Iscrizione, {dataIscrizione()}},
        {Abilitazione,
         {abilitazione(), testo(u"Sessione Esame", u"ds_sessione_esame"),
          testo(u"Luogo Abilitazione", u"ds_prov_abil")}},
        {Cancellazione, {dataCancellazione()}},
        {Sospensione, {dataSospensione()}},
        {PrimaIscrizione, primaIscrizione()},
        {Email, email(true, true)},
        {Lingue, {lingue()}},
        {StatoCivile, {statoCivileFisso()}},
        {Corrispondenza, corrispondenza({.nominaAltro = true})},
        {PartitaIva, {partitaIva()}},
        {Titoli, titoliBrevi()},
        {Attestati, attestati(in.sessione.edizione)},
        {AltreAbilitazioni, abilitazioniFalcorin()},
        {AltriDati, Dati{siNo(u"Invio Newsletter", u"fl_newsletter")} + alboDiProvenienza()},
        {AltriDati, Dati{assicurazione(), tribunale(), note()} << nazioni() << noteMemo()},
        {Prevalente, {altriDati(u"Attività Prevalente", u"AP")}},
        {Disponibilita, {altriDati(u"Disponibilità", u"DS")}},
        {Consulenze, {consulenze(true)}},
        {Specifiche, {attivitaSpecifiche(true, u"Specializzazioni")}},
        {Occupazioni, {occupazioni(true)}},
    };
    // Each sector is found by its letter after a dash and a space, anywhere in the text, so a
    // member whose text holds both "- a" and "- c" gets yes in two columns.
    const GruppiDati ultimi{
        {Settori,
         {settori(), siNo(u"Settore Civile Ambientale", u"r.Settori LIKE '%- a%'"),
          siNo(u"Settore Industriale", u"r.Settori LIKE '%- b%'"),
          siNo(u"Settore Informazione", u"r.Settori LIKE '%- c%'")}},
        {Professori, professore()},
        {Provvedimenti, {provvedimenti(in.sessione)}},
    };
    // The tax code goes in by itself between the personal data and the home address, so
    // anagraficaERecapiti, which has it further on, does not fit here.
    return anagrafica() << GruppoDati{CodiceFiscale, {codiceFiscale()}} << residenzaERecapiti() << gruppi
                        << commissioniECassa(in, true) << ultimi;
}

GruppiDati zorvante(const Contesto &in)
{
    // This customer gets a further name column, read from the field of the acquired surname, and a
    // status that depends on today's date as given by the dialogue.
    const bool conAlias = in.cliente(u"QZA-05");
    const Risposte risposte{.conNote = true};
    const GruppiDati primi{
        {Nominativo, nominativo() + solo(conAlias, {testo(u"Alias", u"ds_cognome_acq")})},
        {Nascita, nascita(true)},
        {Decesso, decesso()},
        {Sesso, {sesso()}},
        {CodiceFiscale, {codiceFiscale()}},
    };
    // Keeps columns from coming out twice. With DatiAlbo taken, DatiIscrizione leaves out section
    // and number; with DatiIscrizione taken, Iscrizione leaves out the date. The honorary judge is
    // in AltriDati only when AltreAbilitazioni, which has the same column, is not taken. The
    // tribunal follows the AltriDati box, so it stands between the two groups of that box.
    const GruppiDati gruppi{
        {DatiAlbo, alboZorvante()},
        {Status, {conAlias ? statusConOrdini(in.sessione.dialogo.oggi()) : status()}},
        {DatiIscrizione, solo(!in.preso(DatiAlbo), {sezione(), numeroSezione()}) << dataIscrizione()},
        {AltriAlbi, {altroAlbo().first()}},
        {Studio, studio()},
        {TelStudio, telefoniStudio()},
        {Iscrizione, solo(!in.preso(DatiIscrizione), {dataIscrizione()})},
        {Abilitazione, {abilitazione()}},
        {Cancellazione, {dataCancellazione()}},
        {Sospensione, sospensioneERevoca()},
        {PrimaIscrizione, primaIscrizione()},
        {Email, email(true, true)},
        {Lingue, {lingue()}},
        {StatoCivile, {statoCivileFisso()}},
        {Corrispondenza, corrispondenza({.pressoStudio = false})},
        {PartitaIva, {partitaIva()}},
        {Titoli, {titoliBrevi().first()}},
        {Attestati, attestati(in.sessione.edizione)},
        {AltreAbilitazioni, psicoterapia()},
        {AltriDati,
         alboDiProvenienza() + solo(!in.preso(AltreAbilitazioni), {spunta(u"Giudice onorario Tribunale", u"fl_ctg")})},
        {Tribunale, {tribunale()}, in.preso(AltriDati)},
        {AltriDati, Dati{testo(u"Note", u"ds_note"), testo(u"NoteE/C", u"ds_note_ec")} + nazioni()},
        {Professionali, {risposte.di(Professionali)}},
        {Prevalente, {risposte.di(Prevalente)}},
        {Disponibilita, {risposte.di(Disponibilita)}},
        {Facoltative, {risposte.di(Facoltative)}},
        {Consulenze, {consulenze(false)}},
        {Specifiche, {attivitaSpecifiche()}},
        {Occupazioni, {dichiarati(u"Occupazioni Dichiarate", u"occupazioni_dichiarate", u"occupazione")}},
    };
    const GruppiDati ultimi{{Settori, {primaAbilitazione(in.sessione.edizione), settori()}},
                            {Provvedimenti, {provvedimenti(in.sessione)}}};
    // The commissions come after the declared activities, and only sectors and disciplinary
    // measures follow them.
    return primi + residenzaERecapiti() + gruppi + commissioniECassa(in, false) + ultimi;
}

GruppiDati palmerodeEBelmirax(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    // The two editions share one table, and this flag marks each difference: the heading of the
    // number, the memo note, the declared occupations and how much of the card is written.
    const bool palmerode = edizione.e({u"PALMERODE"});
    // Used for the number in both DatiAlbo and DatiIscrizione, so the heading is the same
    // whichever box brings it.
    const QStringView numero = palmerode ? u"Num Iscrizione" : u"Num Interno";
    const GruppiDati primi{
        {StatoCivile, {statoCivile()}},
        {Email, email(true, true)},
        {CodiceFiscale, {codiceFiscale()}},
        {PartitaIva, {partitaIva()}},
    };
    // DatiIscrizione gives the register number in any case, but the second number only when
    // DatiAlbo has not written it already. With both boxes taken, the number comes from DatiAlbo
    // and the enrolment date from DatiIscrizione, each once. The tribunal again goes by AltriDati.
    // For PALMERODE the card keeps just its first column, and for BELMIRAX the occupations are an
    // empty group.
    const GruppiDati gruppi{
        {DatiAlbo, Dati{numeroIscrizione(numero)} + stato(edizione)},
        {Status, {statusBreve()}},
        {DatiIscrizione, Dati{intero(u"Num Ravi", u"r.nr_albo")}
                             << solo(!in.preso(DatiAlbo), {intero(numero, u"r.nr_collegio")}) << dataIscrizione()},
        {AltriAlbi, altroAlbo()},
        {Studio, studio()},
        {TelStudio, telefoniStudio()},
        {Iscrizione, solo(!in.preso(DatiIscrizione), {dataIscrizione()})},
        {Abilitazione, {abilitazione()}},
        {Cancellazione, {dataCancellazione()}},
        {Sospensione, {dataSospensione()}},
        {PrimaIscrizione, primaIscrizione()},
        {Lingue, {lingue()}},
        {Corrispondenza, corrispondenza({.nominaAltro = true})},
        {Titoli, titoliBrevi()},
        {Attestati, attestati(edizione)},
        {AltriDati, alboDiProvenienza()},
        {Tribunale, {tribunale()}, in.preso(AltriDati)},
        {AltriDati, Dati{note()} << nazioni() << solo(palmerode, {noteMemo()})},
        {Disponibilita, {dichiarati(u"Disponibilità", u"disponibilita_dichiarate", u"disponibilita")}},
        {Specifiche, {attivitaSpecifiche()}},
        {Occupazioni, solo(palmerode, {occupazioni()})},
        {Cassa, cassa(edizione)},
        {Tesserino, palmerode ? tesserino().first(1) : tesserino()},
    };
    return anagrafica() + primi + residenzaERecapiti() + gruppi;
}

} // namespace Scarico
