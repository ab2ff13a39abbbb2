/*
 * Supplies the member columns that only some editions have, for SQLProfessionista to put between
 * the common ones and the tail. campiEdizione chooses one list by edition; the lists are put
 * together from small groups, such as fire safety, teachers or declared activities, that several
 * editions share. A change to a group therefore reaches all the lists that use it. Some lists
 * split a group with first() and last(), so the order within those groups matters too.
 */
#include "prints/data/declared_queries.h"
#include "prints/data/member_row.h"
#include "registers/common/codes/fund_states.h"

using namespace Espressioni;

namespace {

// A code of zero or NULL gives an empty text, but a positive code with no such exam gives NULL.
const QString tipoEsame = u"CASE WHEN cd_abilitazione > 0 THEN "
                          "(SELECT tipo_esame FROM esame WHERE codice_esame = cd_abilitazione) ELSE '' END"_s;

// The double quotes are required because the column names contain a slash. tessavorne takes the
// two entries apart by position: Lex494 must stay first and Lex81 last.
CampiStampa sicurezza()
{
    return {{u"Lex494", u"\"legge494/96\""}, {u"Lex81", u"\"fl_legge81/08\""}};
}

// Without conSospensione the flag is left out, as for ZORVANTE; the other columns keep their
// order.
CampiStampa antincendio(bool conSospensione = true)
{
    CampiStampa campi{{u"legge818"}, {u"requisiti818"}};
    if (conSospensione)
        campi << CampoStampa(u"fl_sosp818");
    return campi
           + CampiStampa{{u"DataDomanda818", u"dt_domanda818"},
                         {u"DataDelibera818", u"dt_delibera818"},
                         {u"DataModifica818", u"dt_modifica818"}};
}

CampiStampa docenti()
{
    return {{u"ElencoSpeciale", u"fl_prof_tempo_pieno"},
            {u"DataElencoSpeciale", u"dt_prof_tempo_pieno"},
            {u"UniversitaElencoSpeciale", u"uni_prof_tempo_pieno"}};
}

// lumerado places the first and the last entry apart. A third one added between them would be
// missing there, while it would appear in the editions that take the whole group.
CampiStampa attivita()
{
    return {{u"AttSpecifica", Dichiarati::attivitaSpecifica()}, {u"AttSpecTutte", Dichiarati::attivitaSpecifiche()}};
}

CampiStampa titoli()
{
    return {{u"TitoliStudio", Dichiarati::titoliStudio()}, {u"DateTitoliStudio", Dichiarati::dateTitoliStudio()}};
}

CampiStampa sezioneEOccupazione()
{
    // NumSezioneBSt pads the number, with a blank before it, to five characters: 12 gives 'B
    // 12'. A longer number is not cut, so 12345 gives 'B 12345' and the blank remains. Without a
    // number the CASE is NULL, and so is the whole text, without a lone B.
    return {{u"NumSezioneB", u"Nr_SezioneB"},
            {u"NumSezioneBSt", u"'B' || CASE WHEN Nr_SezioneB IS NOT NULL THEN printf('%5s', ' ' || Nr_SezioneB) END"},
            {u"Occupazione", Dichiarati::occupazione()},
            {u"Note1", u"ds_commento1"},
            {u"Nr_Sezione"}};
}

CampiStampa solvaris(const Edizione &edizione)
{
    return sicurezza() + antincendio()
           + CampiStampa{{u"CollaudatoreOpere", u"collaud_opere"},
                         {u"ConsulenteTecnicoTribunale", u"fl_ctg"},
                         {u"PeritoTribunale", u"fl_perito_tribunale"},
                         {u"TecnicoAcusticaAmbientale44795", u"\"fl_l447/95\""},
                         {u"fl_sismica"},
                         {u"StatoCassaPrev", Stampe::statoCassa(edizione)},
                         {u"MatricolaCassaPrev", u"matr_iscr_eppi"},
                         {u"DataCassaPrev", u"dt_iscr_eppi"},
                         {u"AttPrevalente", Dichiarati::attivitaPrevalente()},
                         {u"IstitutoEsame", u"ds_istituto_esame"},
                         {u"DataEsame", u"dt_esame"},
                         {u"AnnoDataEsame", anno(u"dt_esame")}}
           + docenti();
}

CampiStampa lumerado(const Edizione &edizione)
{
    const QString stato = StatiCassa::sqlStato(edizione);
    // AlboCassa lets the state through only if it is a valid position in the list of fund states:
    // with four entries, 0 to 3. Any other value gives NULL. The bound is taken from the list
    // itself, so it follows when entries are added.
    return CampiStampa{{u"MatricolaCassa", u"matr_iscr_eppi"},
                       {u"DataCassa", u"dt_iscr_eppi"},
                       {u"AlboCassa", u"CASE WHEN %1 BETWEEN 0 AND %2 THEN %1 END"_s.arg(
                                          stato, QString::number(StatiCassa::voci(edizione).size() - 1))},
                       {u"PosizioneCassa", Stampe::statoCassa(edizione)},
                       attivita().first()}
           + sicurezza() + antincendio()
           + CampiStampa{attivita().last(),
                         {u"PeritoTribunale", u"fl_perito_tribunale"},
                         {u"ConsulenteTribunale", u"fl_ctg"},
                         {u"EsameStatoVoto", u"voto_esame"},
                         {u"EsameStatoData", u"dt_esame"},
                         {u"CertificatoreEnergetico", u"fl_certificatore_energetico"},
                         {u"CertificatoreAcustico", u"fl_acustica"},
                         {u"comprensorio"}};
}

CampiStampa commercialisti(const Edizione &edizione)
{
    // MeseAbilitazione has two digits, such as '03', and is an empty text without a date.
    // IscrRevContabile uses printf, which writes a NULL as nothing: the sentence appears even for
    // members without a decree, where || would have made it NULL. The %s marks are for SQLite;
    // only %1 and %2 are filled in here.
    return {{u"DottCommAbilitaz", tipoEsame},
            {u"DataAbilitazione", u"dt_abilitazione"},
            {u"MeseAbilitazione", u"COALESCE(strftime('%m', dt_abilitazione), '')"},
            {u"AnnoAbilitazione", anno(u"dt_abilitazione")},
            {u"LuogoAbilitazione", u"ds_prov_abil"},
            {u"ConsulenteTecnico", u"fl_ct"},
            {u"AttProfEsclusiva", u"fl_attivita_ex"},
            {u"AbilInsegnamento", u"fl_abil_insegnamento"},
            {u"PeritoTribunale", u"fl_perito_tribunale"},
            {u"InsConcorsuali", u"fl_Concorsuali"},
            {u"InsFallimentare", u"fl_fallimentare"},
            {u"flRevContabile", u"fl_revisore_conta"},
            {u"flNonEsercente", u"fl_non_esercente"},
            {u"RevContabile", u"CASE WHEN fl_revisore_conta THEN 'RC' ELSE '' END"},
            {u"DataDecretoRev", u"dt_decreto_rev"},
            {u"DataGazzettaRev", u"dt_gazzetta_rev"},
            {u"NrGazzettaRev", u"nr_gazzetta_rev"},
            {u"NrIscrRev", u"' ' || nr_iscr_rev"},
            {u"IscrRevContabile", u"printf('D.M. %s in G.U. n.%s del %s', %1, nr_gazzetta_rev, %2)"_s.arg(
                                      giorno(u"dt_decreto_rev"), giorno(u"dt_gazzetta_rev"))},
            {u"StatoCassaPrev", Stampe::statoCassa(edizione)},
            {u"DataCassaPrev", u"dt_iscr_eppi"},
            {u"MatrCassaPrev", u"matr_iscr_eppi"}};
}

// How three customers write the number.
CampiStampa numeriDeiClienti()
{
    const QString numero = u"COALESCE(nr_sezione, '')"_s;
    // The star takes the number of digits from the next argument: 5 digits turn 42 into 00042, and
    // a longer number is kept whole. A missing number gives an empty text, not zeros.
    const auto conZeri = [](int cifre) {
        return u"CASE WHEN nr_sezione IS NULL THEN '' ELSE printf('%.*d', %1, nr_sezione) END"_s.arg(cifre);
    };
    // First the form for section B, then the one for all other rows, including those with no
    // section.
    const QString perSezione = u"CASE WHEN \"Set\" = 'B' THEN 'B' || %1 ELSE %2 END"_s;
    // For number 42, Qza01 gives 'B42' in section B and otherwise '00042', a blank and the control
    // text; the blank stays if that text is missing. Qza13 pads the other way round: 'B0042' in
    // section B, else '42', where || '' turns the number into text. Qza03 puts a blank before the
    // number under the old system, else the section, as in 'A42'.
    return {
        {u"NumeroIscrizioneQza01", perSezione.arg(numero, conZeri(5) + u" || ' ' || COALESCE(controllo_qza01, '')"_s)},
        {u"NumeroIscrizioneQza13", perSezione.arg(conZeri(4), numero + u" || ''"_s)},
        {u"NumeroIscrizioneQza03",
         u"CASE WHEN fl_old_ordinamento THEN ' ' ELSE COALESCE(\"Set\", '') END || "_s + numero}};
}

CampiStampa ingegneri(const Edizione &edizione, Stampe::Uso uso)
{
    CampiStampa campi;
    if (edizione.e({u"FALCORIN"}))
        campi << CampoStampa(u"fl_albo_unico");
    campi += CampiStampa{{u"PressoStudio", u"ds_presso_studio"}, {u"DatiProfTutti", Dichiarati::occupazioni(u"\r\n")}}
             + antincendio()
             + CampiStampa{{u"DataCollaudatOpere", u"dt_collaud_opere"}, {u"CollaudatoreOpere", u"collaud_opere"}}
             + sezioneEOccupazione() + numeriDeiClienti() + CampiStampa{{u"fl_old_ordinamento"}} + titoli() + docenti();
    // Letters only. The type of order is written into the expression as a literal, since a column
    // here has no place for bound values. If no order matches, the column is NULL.
    if (uso == Stampe::Uso::Lettera) {
        campi << CampoStampa(u"AlboPrimaIscrProfCal",
                             u"(SELECT Ordine FROM ElencoOrdini WHERE Sigla = cd_sg_prov_prima_iscrizione "
                             "AND CodTipoOrdine = %1)"_s.arg(letterale(edizione.siglaTipoOrdine)));
    }
    return campi;
}

CampiStampa zorvante()
{
    // fl_psicoterapia chooses what DtAnnotazione shows: 1 the first date, 2 that of article 35, 3
    // both with a dash between them, anything else NULL. Psicoterapia names the articles by the
    // same codes, starting from 1, so the two must be changed together. Both dates also go out
    // unchanged in columns of their own.
    return antincendio(false) + sezioneEOccupazione()
           + CampiStampa{
               {u"DtAnnotazione",
                u"CASE fl_psicoterapia WHEN 1 THEN %1 WHEN 2 THEN %2 WHEN 3 THEN printf('%s - %s', %1, %2) END"_s.arg(
                    giorno(u"dt_annotazione"), giorno(u"dt_annotazione_art35"))},
               {u"FlagPsicoterapia", u"fl_psicoterapia"},
               {u"Psicoterapia", perCodice(u"fl_psicoterapia", {u"Art.3"_s, u"Art.35"_s, u"Artt. 3 e 35"_s}, 1)},
               {u"DtAnnArt3", u"dt_annotazione"},
               {u"DtAnnArt35", u"dt_annotazione_art35"}};
}

CampiStampa tessavorne()
{
    // The safety group is split here so that the course hours stand next to Lex494.
    return CampiStampa{{u"PeritiAbilitaz", tipoEsame}} + antincendio()
           + CampiStampa{sicurezza().first(),
                         {u"OreCorsoLegge494", u"orecorso"},
                         {u"legge46/90"},
                         {u"legge626/94"},
                         sicurezza().last(),
                         {u"EurEta"},
                         {u"ConsulenteTecnico", u"fl_ct"},
                         {u"ConsulenteGiudice", u"fl_ctg"},
                         {u"AttProfEsclusiva", u"fl_attivita_ex"},
                         {u"RuoNazPerAssicur", u"fl_RuoloNazAss"}}
           + attivita() + CampiStampa{{u"fl_acustica"}} + titoli();
}

CampiStampa quintave()
{
    return CampiStampa{{u"ConsulenteTecnico", u"fl_ct"}, {u"AttProfEsclusiva", u"fl_attivita_ex"}} + attivita()
           + CampiStampa{{u"Nr_Sezione"}};
}

} // namespace

// The first match returns, so an edition gets just one list. Only ingegneri looks at uso. An
// edition not named here gets no columns of its own, which is a valid result: the row then has
// just the common ones.
CampiStampa Stampe::campiEdizione(const Edizione &edizione, Uso uso)
{
    if (edizione.e({u"SOLVARIS"}))
        return solvaris(edizione);
    if (edizione.e({u"LUMERADO"}))
        return lumerado(edizione);
    if (edizione.e({u"KELVANTO", u"DORVALIS", u"MERIDANT"}))
        return commercialisti(edizione);
    if (edizione.e({u"FALCORIN", u"RUSTAVEN"}))
        return ingegneri(edizione, uso);
    if (edizione.e({u"ZORVANTE"}))
        return zorvante();
    if (edizione.e({u"TESSAVORNE"}))
        return tessavorne();
    if (edizione.e({u"QUINTAVE"}))
        return quintave();
    return edizione.e({u"BELMIRAX"}) ? attivita() : CampiStampa();
}
