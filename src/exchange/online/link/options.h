#pragma once

#include "exchange/online/link/service.h"

namespace Sorvane {

// What the service allows this tenant. A datum is published under its option; under the one that ends in Agg members
// may change it online, and their changes are fetched.
struct Opzioni
{
    bool FlCollaudatoreOpereCA = false;
    bool FlCTU = false;
    bool FlSicurezzaCantieri = false;
    bool FlSicurezzaCantieriAgg = false;
    bool FlSicurezzaSulLavoro = false;
    bool FlSicurezzaSulLavoroAgg = false;
    bool FlRSPP = false;
    bool FlRSPPAgg = false;
    bool Fl818 = false;
    bool FlCertificazioneEnergetica = false;
    bool FlCertificazioneEnergeticaAgg = false;
    bool FlCertificazioneEnergetica2 = false;
    bool FlCertificazioneEnergetica2Agg = false;
    bool FlCertificazioneAcustica = false;
    bool FlCertificazioneAcusticaAgg = false;
    bool FlTitoloDiStudio = false;
    bool FlTitoloDiStudioAgg = false;
    bool FlSezioneSettore = false;
    bool FlOccupazione = false;
    bool FlOccupazioneAgg = false;
    bool FlAttivitaSpecifiche = false;
    bool FlAttivitaSpecificheAgg = false;
    bool FlAssicurazioneProfessionale = false;
    bool FlAssicurazioneProfessionaleAgg = false;
    bool FlNewsletter = false;
    bool FlNewsletterAgg = false;
    bool FlFoto = false;
    bool FlFotoAgg = false;
    bool FlPecRegIndE = false;
    bool FlPecRegIndEAgg = false;
    bool FlDM3708 = false;
    bool FlAutocertificazione = false;
    bool flPraticanti = false;
    bool FlPraticantiFoto = false;
    bool FlGruppi = false;
    bool flSTP = false;
    bool FlStudiAssociati = false;
    bool FlQuote = false;
    bool FlQuoteScoperte = false;
    bool FlQuoteRaggruppa = false;
    int QuoteAnnoIni = 0;

    bool lette = false; // else they are all off only because nobody knows them
};

// The option rows as the service holds them.
class OpzioniCliente
{
public:
    explicit OpzioniCliente(const clsSorvane &servizio);

    // Yes is 1. Says so when the catalogue lacks the option, and gives nothing; or when its value is none, and gives 0.
    std::optional<int> LeggiOpzione(const QString &codice, const std::function<void(const QString &)> &segnala) const;

private:
    QHash<QString, QStringList> m_valori; // of every option of the catalogue, by its code in small letters
};

// All or, when one is missing, a refusal.
Opzioni LeggiOpzioni(const clsSorvane &servizio, Dialogo &dialogo);

// A kind of self-certification form, and the sections that it has.
struct TipoAutocertificazione
{
    QString CodTipoAutocertificazione;
    bool flAutocertificazioneEsercizioAttivitaProf = false;
    bool flAutocertificazioneAssicurazione = false;
    bool flAutocertificazioneDipendente = false;
    bool flAutocertificazioneCarichiPendenti = false;
    bool flAutocertificazioneCondannePenali = false;
    bool flAutocertificazioneAttivitaIncompatibili = false;
    bool flAutocertificazioneAdempimentiAntiriciclaggio = false;
    bool flAutocertificazioneConcorsualeSovraindeb = false;
    bool flAutocertificazioneGodimentoDirittiCivili = false;
    bool flAutocertificazioneRevisoreLegale = false;
    bool flAutocertificazioneRevisoreLegaleAltriDati = false;
};
// Without an id the tenant's newest one. Refuses when there is none.
TipoAutocertificazione RicercaTipoAutocertificazione(const clsSorvane &servizio, int IdTipoAutocertificazione = 0);

} // namespace Sorvane
