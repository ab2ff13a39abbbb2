/*
 * Builds the list of buttons beside a member's record, each with its name, its label, the window
 * it opens and, for some, an argument or a title. Edition and user's rights shape the list, which
 * is made anew at each call.
 */
#include "registers/members/record/record_commands.h"
#include "protocol/service/requests.h"
#include "registers/common/codes/courses.h"

std::vector<ComandoScheda> comandiScheda(const Sessione &sessione)
{
    const Edizione &edizione = sessione.edizione;
    const RichiestaDocumenti documenti{.visualizza = sessione.utente.puo(Area::Albo, Aprire),
                                       .modifica = sessione.utente.puo(Area::Albo, Modificare)};
    // The record window finds Stato_rag, praticanti and cmdDocumenti by these names to disable or
    // relabel them, and it runs frmFisc2 as a check of its own instead of opening it, so a name
    // changed here must be changed there too. Two entries open the same protocol window and differ
    // only by IN and OUT. For the certificates of attendance the window depends on the table that
    // the edition uses.
    std::vector<ComandoScheda> comandi{
        {u"Command3D1"_s, u"&Recapiti e Privacy"_s, u"frm15"_s},
        {u"cmdinfo"_s,
         u"&Altre Abilitazioni - Altri dati"_s,
         u"inforag"_s,
         {},
         u"Altri Dati"_s + edizione.del() + edizione.professione},
        {u"cmdstudi"_s,
         u"Titolo di Studio e Abilita&zione"_s,
         u"titolo"_s,
         {},
         u"Titoli di Studio conseguiti "_s + edizione.dal() + edizione.professione},
        {u"cmdAttFreq"_s, u"Attestati di Frequenza"_s,
         Corsi::tabellaAttestati(edizione) == u"attestati_frequenza_dich" ? u"frmAttFreqDich"_s : u"frmAttFreqArch"_s},
        {u"cmdFPC"_s, u"Formazione Continua"_s, u"frmFPC"_s},
        {u"cmdlingue"_s, u"&Lingue Straniere"_s, u"lingue"_s, {}, u"Lingue conosciute da "_s + edizione.titoloBreve},
        {u"cmdsigillo"_s, u"Sigilli e Tim&bri"_s, u"frmsigillo"_s},
        {u"Stato_rag"_s, u"Status Pr&ofessionale"_s, u"frm02"_s},
        {u"cmdDocumenti"_s, u"&Documenti"_s, u"frmDocumenti"_s, {}, {}, documenti},
        {u"cmdProt0"_s, u"Protocollo in &Ingresso"_s, u"frmProtRegistrazione"_s, u"IN"_s},
        {u"cmdProt1"_s, u"&Protocollo in Uscita"_s, u"frmProtRegistrazione"_s, u"OUT"_s},
        {u"cmdtessera"_s, u"T&esserini"_s, u"frmTesseriniGest"_s},
        {u"cmdQuote"_s, u"Estratto Conto &Quote"_s, u"frmQuoteEC"_s},
        {u"attiva_lettere"_s, u"Stampa Le&ttere"_s, u"frmStampaLettere"_s, u"A"_s},
        {u"attiva_cert"_s, u"Stampa &Certificati"_s, u"frm04"_s},
        {u"cmdstampaana"_s, u"Stampa Sc&heda"_s, u"frmstampa"_s, u"SS"_s},
        {u"cmdassocia"_s, u"Lista &Studi Associati"_s, u"frmLAsso"_s},
        {u"ButGruppi"_s, u"Lista Commissioni e &Gruppi di Lavoro"_s, u"frmLGrup"_s},
        {u"praticanti"_s, u"Lista Pratica&nti"_s, u"frm13"_s},
        {u"verfiscale"_s, u"Controllo Codice &Fiscale"_s, u"frmFisc2"_s},
    };
    // Only the two editions named here keep this entry. It is found by its window, not by its
    // button name.
    if (!edizione.e({u"DORVALIS", u"SOLVARIS"}))
        std::erase_if(comandi, [](const ComandoScheda &comando) { return comando.finestra == u"frmFPC"; });
    return comandi;
}
