/*
 * Reads from the service's database what the tenant may use and turns it into the flags of
 * Opzioni. LeggiOpzioni builds an OpzioniCliente, which fetches the whole catalogue with one
 * query, and then looks up each code of logiche to set the flag beside it. A code that the
 * catalogue lacks is reported and ends the reading, so no caller gets a half-filled result.
 * RicercaTipoAutocertificazione reads the sections of a form, and also serves LeggiOpzioni as a
 * check that one exists.
 */
#include "exchange/online/link/options.h"

namespace Sorvane {

namespace {

// The codes are the service's, with their spelling.
const std::pair<QStringView, bool Opzioni::*> logiche[] = {
    {u"FlgCollaudatoreOpereCementoArmato", &Opzioni::FlCollaudatoreOpereCA},
    {u"FlgCTU", &Opzioni::FlCTU},
    {u"FlgAbilitazioneSicurezzaCantieri", &Opzioni::FlSicurezzaCantieri},
    {u"FlgAbilitazioneSicurezzaCantieriAgg", &Opzioni::FlSicurezzaCantieriAgg},
    {u"FlgAbilitazioneSicurezzaLavoro", &Opzioni::FlSicurezzaSulLavoro},
    {u"FlgAbilitazioneSicurezzaLavoroAgg", &Opzioni::FlSicurezzaSulLavoroAgg},
    {u"FlgRSPP", &Opzioni::FlRSPP},
    {u"FlgRSPPAgg", &Opzioni::FlRSPPAgg},
    {u"FlgAbilitazioneAntincendio", &Opzioni::Fl818},
    {u"FlgCertificazioneEnergetica", &Opzioni::FlCertificazioneEnergetica},
    {u"FlgCertificazioneEnergeticaAgg", &Opzioni::FlCertificazioneEnergeticaAgg},
    {u"FlgCertificazioneEnergetica2", &Opzioni::FlCertificazioneEnergetica2},
    {u"FlgCertificazioneEnergetica2Agg", &Opzioni::FlCertificazioneEnergetica2Agg},
    {u"FlgCertificazioneAcustica", &Opzioni::FlCertificazioneAcustica},
    {u"FlgCertificazioneAcusticaAgg", &Opzioni::FlCertificazioneAcusticaAgg},
    {u"FlgTitoloDiStudio", &Opzioni::FlTitoloDiStudio},
    {u"FlgTitoloDiStudioAgg", &Opzioni::FlTitoloDiStudioAgg},
    {u"FlgSezioneSettore", &Opzioni::FlSezioneSettore},
    {u"FlgOccupazione", &Opzioni::FlOccupazione},
    {u"FlgOccupazioneAgg", &Opzioni::FlOccupazioneAgg},
    {u"FlgAttivitaSpecifiche", &Opzioni::FlAttivitaSpecifiche},
    {u"FlgAttivitaSpecificheAgg", &Opzioni::FlAttivitaSpecificheAgg},
    {u"FlgAssicurazioneProfessionale", &Opzioni::FlAssicurazioneProfessionale},
    {u"FlgAssicurazioneProfessionaleAgg", &Opzioni::FlAssicurazioneProfessionaleAgg},
    {u"FlgNewsletter", &Opzioni::FlNewsletter},
    {u"FlgNewsletterAgg", &Opzioni::FlNewsletterAgg},
    {u"FlgFoto", &Opzioni::FlFoto},
    {u"FlgFotoAgg", &Opzioni::FlFotoAgg},
    {u"FlgPecRegIndE", &Opzioni::FlPecRegIndE},
    {u"FlgPecRegIndEAgg", &Opzioni::FlPecRegIndEAgg},
    {u"FlgDM3708", &Opzioni::FlDM3708},
    {u"FlgAutocertificazione", &Opzioni::FlAutocertificazione},
    {u"FlgPraticanti", &Opzioni::flPraticanti},
    {u"FlgFotoPraticanti", &Opzioni::FlPraticantiFoto},
    {u"FlgGruppi", &Opzioni::FlGruppi},
    {u"FlgStp", &Opzioni::flSTP},
    {u"FlgStudiAssociati", &Opzioni::FlStudiAssociati},
    {u"flgQuoteAttivaCaricamento", &Opzioni::FlQuote},
    {u"FlgQuoteCaricaSoloScoperte", &Opzioni::FlQuoteScoperte},
    {u"FlgQuoteRagruppaPerAnno", &Opzioni::FlQuoteRaggruppa},
};

// Takes the words in either language and any whole number: Vero gives 1, 2010 gives 2010, while an
// empty text gives nothing. Numbers above 1 must pass, because the starting year of the fees is
// read through here too.
std::optional<int> numero(const QString &valore)
{
    const QString testo = valore.trimmed().toLower();
    if (testo == u"true" || testo == u"vero")
        return 1;
    if (testo == u"false" || testo == u"falso")
        return 0;
    bool intero = false;
    const int letto = testo.toInt(&intero);
    return intero ? std::optional(letto) : std::nullopt;
}

} // namespace

OpzioniCliente::OpzioniCliente(const clsSorvane &servizio)
{
    // The tenant is tested in the join and not in a WHERE, so an option for which he has no row
    // still arrives, with a Null CodCliente. Otherwise it would look as if the catalogue lacked
    // it.
    for (const Riga &riga :
         servizio.Cnn().righe(u"SELECT o.CodOpzione, c.CodCliente, c.Valore FROM L_Opzione o "
                              "LEFT JOIN ClienteOpzione c ON c.CodOpzione = o.CodOpzione AND c.CodCliente = ?"_s,
                              servizio.CodCliente())) {
        // The entry is made even when no value follows; an empty list is how LeggiOpzione tells an
        // option without a value from an unknown one. The small letters must match those of its
        // lookup.
        QStringList &valori = m_valori[riga.testo(0).trimmed().toLower()];
        if (!riga.nullo(1))
            valori << riga.testo(2);
    }
}

std::optional<int> OpzioniCliente::LeggiOpzione(const QString &codice,
                                                const std::function<void(const QString &)> &segnala) const
{
    const auto valori = m_valori.find(codice.toLower());
    if (valori == m_valori.end()) {
        segnala(u"Attenzione, opzione non prevista: "_s + codice);
        return std::nullopt;
    }
    // No row of the tenant means off; several rows, which may contradict each other, also read as
    // 0, and neither case is reported.
    if (valori->size() != 1)
        return 0;
    const std::optional<int> valore = numero(valori->first());
    if (!valore)
        segnala(u"Attenzione, valore non valido per l'opzione %1: %2"_s.arg(codice, valori->first()));
    // A value that can't be read is reported and counts as 0, so it doesn't end the reading as an
    // unknown option does.
    return valore.value_or(0);
}

Opzioni LeggiOpzioni(const clsSorvane &servizio, Dialogo &dialogo)
{
    const OpzioniCliente righe(servizio);
    const auto leggi = [&](QStringView codice) {
        const std::optional<int> valore =
            righe.LeggiOpzione(codice.toString(), [&](const QString &testo) { dialogo.mostra(testo, Icona::Errore); });
        // Has to come before the value is taken out, which needs one to be there.
        proseguiSe(valore.has_value());
        return *valore;
    };
    Opzioni opzioni{.lette = true};
    // The second half of each pair is a pointer to a member, so a new flag needs only its field
    // and its row in the table. Any number but 0 turns it on.
    for (const auto &[codice, opzione] : logiche)
        opzioni.*opzione = leggi(codice) != 0;
    // Kept out of the table because its value is a year, which the test against 0 would reduce to
    // yes or no.
    opzioni.QuoteAnnoIni = leggi(u"QuoteCaricaDaAnno");
    if (opzioni.FlAutocertificazione)
        RicercaTipoAutocertificazione(servizio); // without one no form could be read
    return opzioni;
}

TipoAutocertificazione RicercaTipoAutocertificazione(const clsSorvane &servizio, int IdTipoAutocertificazione)
{
    // Without an id the highest one comes first and is the row taken. With an id the tenant is
    // still part of the condition, so the form of another tenant isn't found.
    const Condizione quale = IdTipoAutocertificazione > 0
                                 ? Condizione{u" AND IdTipoAutocertificazione = ?"_s, {IdTipoAutocertificazione}}
                                 : Condizione{u" ORDER BY IdTipoAutocertificazione DESC"_s};
    const auto tipo =
        servizio.Cnn().primaRiga(u"SELECT * FROM TipoAutocertificazione WHERE CodCliente = ?"_s + quale.testo,
                                 servizio.CodCliente(), quale.valori);
    esigi(tipo.has_value(), u"Attenzione, record 'TipoAutocertificazione' non inserito! "_s);
    // The values follow the order of the fields in TipoAutocertificazione; as nearly all are bool,
    // two in the wrong order would compile without a word.
    return {
        tipo->testo(u"CodTipoAutocertificazione"),
        tipo->vero(u"flgCampi_EsercizioAttivitaProf"),
        tipo->vero(u"flgCampi_Assicurazione"),
        tipo->vero(u"flgCampi_Dipendente"),
        tipo->vero(u"flgCampi_CarichiPendenti"),
        tipo->vero(u"flgCampi_CondannePenali"),
        tipo->vero(u"flgCampi_AttivitaIncompatibili"),
        tipo->vero(u"flgCampi_AdempimentiAntiriciclaggio"),
        tipo->vero(u"flgCampi_ProcConcorsualeSovraindeb"),
        tipo->vero(u"flgCampi_GodimentoDirittiCivili"),
        tipo->vero(u"flgCampi_RevLegSiNo"),
        tipo->vero(u"flgCampi_RevLegAltriDati"),
    };
}

} // namespace Sorvane
