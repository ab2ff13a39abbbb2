#pragma once

#include "core/session.h"
#include "platform/values/short_list.h"
#include "update/work.h"

// The data steps. One that fails throws; sequence.cpp has their order, their editions and their words.
namespace Aggiornamento {

// The register that is being updated, also as a session for the code that the office program shares with the steps.
struct Dati : Lavoro
{
    const Sessione &sessione;
    QStringList avvisi = {}; // shown after the last step

    void avvisa(const QString &testo) { avvisi << testo; }
};

inline QString fattoSe(bool fatto)
{
    return fatto ? u"fatto"_s : u"non necessario"_s;
}

// Once in the life of a register, guarded by its version.
void CorreggiTelFaxSimpatizzanti(Dati &dati);
void AggiungiNomeProgetto(Dati &dati);
void ImpostaCampoPostaDefault(Dati &dati);
void ImpostaScadenzaRelazione(Dati &dati);
void ConvertiQuoteInEuro(Dati &dati);
void ConvertiCompensiInEuro(Dati &dati);
void ImpostaDatiProfessionali(Dati &dati);
void ImpostaComuniPreferenza(Dati &dati);
void ImpostaSessioneEsame(Dati &dati);
void ImpostaNomeCollegio(Dati &dati);
void CorreggiIndiceMatricolaTmpPrat(Dati &dati);
void ImpostaPrivacyResidenza(Dati &dati);
void CorreggiArgomentiProtocolloUscita(Dati &dati);
void SpostaDataFineSospensione(Dati &dati);
void AssegnaChiavi(Dati &dati);
void AssegnaModificheAiRegistri(Dati &dati);
void ChiudiNotificheMaiMostrate(Dati &dati);
void CompletaDateTirocinio(Dati &dati);
void CollegaVersamenti(Dati &dati);
void SpostaAttestatiDichiarati(Dati &dati);
void RicordaQuoteScelte(Dati &dati);
void CorreggiDateTirocinio(Dati &dati);
void RipubblicaInLinea(Dati &dati);
void RipubblicaChiHaRipreso(Dati &dati);
void RicordaProvenienza(Dati &dati);
void RiportaStatiCassa(Dati &dati);
void RiportaAbilitazioni(Dati &dati);
void TogliNoteSuperate(Dati &dati);
void MostraNumeroRegistro(Dati &dati);

// The others see from the data whether there is anything to do, and return what the log says.

// Members
QString AggiornaDataIscrizione(Dati &dati);
QString ImpostaEtichettaSettori(Dati &dati);
QString CoerenzaStatoAttuale(Dati &dati);
QString CoerenzaRagioniere(Dati &dati);
QString CopiaNumeroSezioneDoppia(Dati &dati);
QString CopiaNumeroSezione(Dati &dati);
QString ImpostaCognomeRicerca(Dati &dati);
QString AggiornaDescrizioneAnzianita(Dati &dati);
QString AllineaNrElenco(Dati &dati);
QString AssegnaAbilitazione8108(Dati &dati);
QString ImpostaTitoloStudioAbilitazioni(Dati &dati);
QString AllineaTipiTitoliStudio(Dati &dati);
QString RicordaPecInviate(Dati &dati);

// Trainees
QString ImpostaScadenzeAttestatiPraticanti(Dati &dati);
QString ImpostaSezionePraticanti(Dati &dati);
QString ImpostaSezioneProfessionistaPraticanti(Dati &dati);
QString AggiornaProfessionistaEsterno(Dati &dati);
// A check outside the sequence: it looks up every trainee's professional again, and reports its own failure.
QString VerificaDominusPraticanti(Database &db, Dialogo &dialogo);

// Code rows
QString InserisciMotiviMancanti(Dati &dati);
QString DescriviEventoTrasferimento(Dati &dati);
QString DescriviEventoReiscrizione(Dati &dati);
QString DescriviEventoServizioCivile(Dati &dati);
QString InserisciMotivoLaureaFuoriCorso(Dati &dati);
QString InserisciCertificato(Dati &dati, const QString &descrizione, const QString &modello, const QString &stato);
QString InserisciNotifiche(Dati &dati);
QString CompletaNotifiche(Dati &dati);
QString CompletaComuni(Dati &dati);
QString CompletaOrdini(Dati &dati);
QString CompletaSezioni(Dati &dati);

// The rest of the office
QString ImpostaDataAggiornamento(Dati &dati);
QString PulisciTabelleTemporanee(Dati &dati);
QString ImpostaFTP(Dati &dati);
QString ProtocolloNumerazioneUnica(Dati &dati);
QString RimuoviComponentiIncoerenti(Dati &dati);
QString ImpostaCognomiNomiMaiuscoli(Dati &dati);
QString AggiornaPermessiSysadm(Dati &dati);
QString ImpostaClasseTesserini(Dati &dati);
QString ImpostaQuoteAgevolate(Dati &dati);
QString AggiornaChiaviParametriQuote(Dati &dati);
QString DividiPostaInElenchi(Dati &dati);

} // namespace Aggiornamento
