/*
 * Describes the menus and the toolbar as data, and decides for one entry whether it is seen,
 * whether it can be used and what happens when it is chosen. barra() gives the entries of the
 * registers, menu() the other pull-down menus. frmMain turns both into actions: it asks visibile
 * once when it makes an action, abilitata again at every update, and calls apri when the action is
 * triggered. The lists hold nothing of the session, which is passed to these methods instead.
 */
#include "shell/menu.h"

#include "core/operations.h"
#include "core/signature.h"
#include "registers/common/people/member.h"
#include "shell/tools.h"

namespace {

// An entry with every field left at its default. The empty title is what frmMain::azioni takes for
// a separator; the lists below hold copies of it.
const VoceMenu separatore;

} // namespace

// An entry that the user has no right to is still visible, only disabled: rights belong to
// abilitata. What hides an entry is an edition outside its list or, where elencoSpeciale is set, a
// session for which tieneElencoSpeciale says no. mnuEsportazioneCNOG, for one, shows in NEBROVA
// alone.
bool VoceMenu::visibile(const Sessione &sessione) const
{
    return (edizioni.isEmpty() || edizioni.contains(sessione.edizione.codice))
           && (!apertura.elencoSpeciale || tieneElencoSpeciale(sessione));
}

// Needs the right to open the area, a window that the catalogue can open and a program that is
// present. An empty finestra or programma passes its test, so mnuEsci, which has neither, depends
// on the right alone. Without the right, neither the catalogue nor the folders are asked.
bool VoceMenu::abilitata(const Sessione &sessione) const
{
    return sessione.utente.puo(area, Aprire) && (finestra.isEmpty() || Catalogo::apribile(sessione, finestra))
           && (programma.isEmpty() || programmaPresente(sessione.cartelle, programma));
}

// Three ways, tried in this order. An entry with azione runs that function even if it names a
// window too: mnuSpedizione has both, and here its finestra serves only the test in abilitata.
// Otherwise affiancata chooses Catalogo::mostra, unless sempreSopra overrides it and sends the
// entry through Catalogo::apri like the rest.
void VoceMenu::apri(const Sessione &sessione, QWidget *principale, bool sempreSopra) const
{
    if (azione)
        azione(sessione, principale);
    else if (affiancata && !sempreSopra)
        Catalogo::mostra(sessione, finestra, apertura, principale);
    else
        Catalogo::apri(sessione, finestra, apertura, principale);
}

// Built at the first call and kept until the program ends. frmMain stores pointers to these
// entries and its lambdas hold references, so the list must stay static.
const std::vector<VoceMenu> &MenuPrincipale::barra()
{
    // The fields go by position, in the order of VoceMenu: the {} before true holds the place of
    // an unused apertura, so that true reaches affiancata. Ravi and ES open the same window and
    // differ in elencoSpeciale. frmMain::creaRiquadri looks some of these entries up by their
    // first field. They share one menu, so the letters after & are all different; a repeated one
    // would no longer trigger its entry directly.
    static const std::vector<VoceMenu> voci{
        {u"Ravi"_s, u"&Ravi"_s, Area::Albo, u"frmRicAlbo"_s, {}, true},
        {u"ES"_s, u"&Elenco Speciale"_s, Area::Albo, u"frmRicAlbo"_s, {.elencoSpeciale = true}, true},
        {u"PraticheA"_s, u"&Pratiche - Ravi"_s, Area::AlboPratiche, u"frm05"_s},
        separatore,
        {u"Praticanti"_s, u"Pra&ticanti"_s, Area::Praticanti, u"RicPrat"_s, {.operazione = Operazioni::Scheda}, true},
        {u"PraticheP"_s, u"Prat&iche - Praticanti"_s, Area::PraticantiPratiche, u"pratistr"_s},
        {u"Scadenze"_s, u"Re&lazioni Praticanti"_s, Area::PraticantiScadenze, u"frm16"_s},
        separatore,
        {u"Quote"_s, u"&Quote"_s, Area::Quote, u"frmQuoteMain"_s, {}, true},
        {u"Protocollo"_s, u"Pr&otocollo"_s, Area::Protocollo, u"frmProtMenu"_s, {}, true},
        {u"Delibere"_s, u"&Delibere"_s, Area::Delibere, u"frmDelibRegistrazione"_s},
        {u"Etichette"_s, u"Eti&chette"_s, Area::Etichette, u"frmetch"_s},
        separatore,
        {u"Gruppi"_s, u"&Gruppi"_s, Area::Gruppi, u"frmGrup"_s},
        {u"STP"_s, u"&STP"_s, Area::StudiAssociati, u"frmAssociati"_s, {}, true},
        {u"Esterni"_s, u"Ester&ni"_s, Area::Esterni, u"frmSimp"_s},
        {u"Parcelle"_s, u"P&arcelle"_s, Area::Parcelle, u"Parcelle"_s},
        separatore,
        {u"Info"_s, u"A&utocertificazioni"_s, Area::AlboOPraticanti, u"frmStatoAutocert"_s},
        {u"Sorvane"_s, u"Ser&vizio in linea"_s, Area::Connessioni, u"frmSorvane"_s},
    };
    return voci;
}

const std::vector<Menu> &MenuPrincipale::menu()
{
    // Several entries may name one window and tell it by operazione what is wanted: frmstampa2
    // opens with SP, AB or ST. Entries that skip fields in the middle name those they set, and the
    // rest keep the defaults of VoceMenu: mnuAggiornamenti gives no area and so has Area::Libera.
    // mnuAssociati opens the same window as STP in barra(), but under a name of its own, since
    // each name becomes the object name of an action in one window, where findChild must find the
    // right one.
    static const std::vector<Menu> menu{
        {u"&Archivi"_s,
         {
             {u"mnuEsterni"_s, u"&Esterni"_s, Area::Esterni, u"frmSimp"_s},
             {u"mnuEnti"_s, u"Gestione Enti e &Società"_s, Area::Utilita, u"enti"_s},
             {u"mnuGruppi"_s, u"&Gruppi di Lavoro e Commissioni"_s, Area::Gruppi, u"frmGrup"_s},
             {u"mnuAssociati"_s, u"Studi &Associati e STP"_s, Area::StudiAssociati, u"frmAssociati"_s, {}, true},
             separatore,
             {u"mnuTitoliStudio"_s, u"Gestione &Titoli di Studio"_s, Area::Libera, u"frmGestTitoliStudi"_s},
             {u"mnuEsamiAbilitazione"_s, u"Gestione Esami A&bilitazione"_s, Area::Praticanti,
              u"frmEsami_Abilitazione"_s},
             {u"mnuScadenze"_s, u"&Relazioni Praticanti"_s, Area::PraticantiScadenze, u"frm16"_s},
             separatore,
             {u"mnuLettere"_s, u"&Lettere"_s, Area::Libera, u"frmStampaLettere"_s},
             separatore,
             {.nome = u"mnuEsci"_s, .titolo = u"&Uscita"_s, .azione = Strumenti::esci},
         }},
        {u"Sta&mpe"_s,
         {
             {u"mnuStampaAlbo"_s,
              u"Elenco degli &Iscritti all'Ravi"_s,
              Area::Libera,
              u"frmStampa3"_s,
              {.operazione = u"0"_s}},
             {u"mnuStampaAlboOld"_s,
              u"Elenco degli iscritti all'&Ravi OLD"_s,
              Area::Albo,
              u"frmstampa"_s,
              {.operazione = u"PC"_s}},
             // The other lists of frmstampa are windows of their own.
             {u"mnuStampaPraticanti"_s, u"Elenco dei &Praticanti..."_s, Area::Libera, u"frmstampaPP"_s},
             {u"mnuStampaVariazioni"_s, u"Stampa delle &Variazioni Anagrafiche"_s, Area::Libera, u"frmstampaVA"_s},
             separatore,
             {u"mnuStampaSpecializzazione"_s,
              u"Elenco degli iscritti per &specializzazione"_s,
              Area::Libera,
              u"frmstampa2"_s,
              {.operazione = u"SP"_s}},
             {u"mnuStampaAbilitazione"_s,
              u"Elenco degli iscritti per &abilitazione"_s,
              Area::Libera,
              u"frmstampa2"_s,
              {.operazione = u"AB"_s}},
             {u"mnuStampaStrumentazione"_s,
              u"Elenco degli iscritti per s&trumentazione"_s,
              Area::Libera,
              u"frmstampa2"_s,
              {.operazione = u"ST"_s}},
             separatore,
             {u"mnuStampaTimbri"_s, u"Elenco dei Tim&bri Consegnati"_s, Area::Albo, u"frmStampaTimbri"_s},
             {u"mnuStampaControlli"_s, u"Elenco dei &controlli Praticanti"_s, Area::Libera,
              u"frmStampaControlliPraticanti"_s},
             {u"mnuStampaEsterni"_s, u"Elenco degli &Esterni..."_s, Area::Esterni, u"elsimp"_s},
             {u"mnuStampaTesserini"_s, u"Stampa Tesseri&ni"_s, Area::Albo, u"frmTesseriniStampa"_s},
         }},
        {u"S&tatistiche"_s,
         {
             {u"mnuStatRavi"_s, u"&Ravi"_s, Area::Statistiche, u"frmstat"_s, {.operazione = u"PC"_s}},
             {u"mnuStatElencoSpeciale"_s,
              u"&Elenco Speciale"_s,
              Area::Statistiche,
              u"frmstat"_s,
              {.operazione = u"PE"_s, .elencoSpeciale = true}},
             {u"mnuStatPraticanti"_s, u"&Praticanti"_s, Area::Statistiche, u"frmstat"_s, {.operazione = u"PP"_s}},
             separatore,
             {u"mnuStatAnzianita"_s,
              u"Anzianità di &Iscrizione Ravi"_s,
              Area::Statistiche,
              u"frmstat3"_s,
              {.operazione = u"RE"_s}},
             {u"mnuStatSesso"_s,
              u"&Maschi e Femmine Ravi"_s,
              Area::Statistiche,
              u"frmstat3"_s,
              {.operazione = u"SS"_s}},
             separatore,
             {u"mnuRilevazione"_s, u"Ri&levazione Statistica"_s, Area::Statistiche, u"frmParametri4"_s},
         }},
        {u"&Esportazioni"_s,
         {
             {u"mnuEsportazioneAnagTrib"_s, u"Esportazione Anagrafe &Tributaria"_s, Area::Export, u"frmVarAnagTrib"_s},
             {u"mnuEsportazioneAlboUnico"_s, u"Esportazione Albo&Unico"_s, Area::Export, u"frmEsportazioneAlboUnico"_s},
             {u"mnuEsportazioneDati818"_s, u"Esportazione dati &Legge 818"_s, Area::Export, u"frmExport818"_s},
             {.nome = u"mnuEsportazioneCNOG"_s,
              .titolo = u"Esportazione Iscritti e Cancellati per &CNOG"_s,
              .area = Area::Export,
              .finestra = u"frmParametri16"_s,
              .edizioni = {u"NEBROVA"_s}},
             separatore,
             {u"mnuTiravel"_s, u"Scarico dati &Ravi"_s, Area::Export, u"frmTiravel"_s},
             {u"mnuTiravelPrat"_s, u"Scarico dati &Praticanti"_s, Area::Export, u"frmTiravelPrat"_s},
         }},
        {u"&Utilità"_s,
         {
             {.nome = u"mnuSpedizione"_s,
              .titolo = u"Spedizione &Email/Pec"_s,
              .finestra = u"frmVekMailFax"_s,
              .azione = Strumenti::spedizione},
             {u"mnuControlloCap"_s, u"Controllo CA&P"_s, Area::Utilita, u"frmParametri15"_s},
             separatore,
             {.nome = u"mnuUtilitaDatabase"_s,
              .titolo = u"Utilità Database &Ravi"_s,
              .area = Area::Amministratori,
              .azione = Strumenti::utilitaDatabase,
              .programma = u"Corvessa"_s},
             {.nome = u"mnuAggiornamenti"_s,
              .titolo = u"&Controllo Aggiornamenti"_s,
              .azione = Strumenti::controllaAggiornamenti},
             separatore,
             {u"mnuAnagraficaEnte"_s, u"&Anagrafica Ente"_s, Area::Amministratori, u"frm03"_s},
             {u"mnuTabelle"_s, u"&Tabelle"_s, Area::Amministratori, u"frmTabelle"_s},
             {u"mnuUtenti"_s, u"Gestione &Utenti"_s, Area::Amministratori, u"frmuser"_s},
             {u"mnuDatabase"_s, u"&Database ..."_s, Area::Amministratori, u"frmOpzioni"_s},
             {u"mnuCambioPassword"_s, u"Ca&mbio Password"_s, Area::Libera, u"frmParametri13"_s},
         }},
        {u"&?"_s, {{u"mnuInformazioni"_s, u"&Informazioni su ..."_s, Area::Libera, u"About"_s}}},
    };
    return menu;
}
