/*
 * Composes the letter to an associated practice by filling a template from the practice's row, its
 * latest events, its postal address and its partners. letteraStudioAssociato runs the steps on one
 * Lettera and hands it back. The queries name their columns after the fields they fill, so an
 * alias changed here must match the templates. The list of partners comes as ready text from
 * SociStudio and goes to a bookmark rather than a field. The signature comes last and is written
 * only when the caller gives one.
 */
#include "letters/engine/college_fields.h"
#include "letters/single/practice_members.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/status/company_status.h"

namespace {

// "%1" is the SQL expression for the status, put in by the caller.
const QString studio =
    u"SELECT cd_gruppo AS CodiceSA, ds_descrizione AS DenominazioneSA, ds_indirizzo AS IndirizzoSA, cd_cap AS CapSA, "
    "ds_localita AS LocalitaSA, cd_provincia AS ProvinciaSA, nr_telefono AS Telefono1SA, nr_telefono2 AS Telefono2SA, "
    "nr_telefono3 AS Telefono3SA, nr_fax AS Fax1SA, nr_fax2 AS Fax2SA, nr_fax3 AS Fax3SA, cd_iva AS PartitaIvaSA, "
    "cd_fiscale AS CodiceFiscaleSA, dt_istituzione AS DataCostituzioneSA, dt_cessazione AS DataCessazioneSA, "
    "CASE WHEN certif_iso THEN 'Sì' ELSE 'No' END AS CertificazioneIsoSA, ds_internet AS EmailSA, "
    "ds_legalmail AS PecSA, ds_oggetto_prof AS OggettoProfSA, "
    "%1 AS StatoSTP, "
    "dt_iscrizione AS DataIscrizioneSTP, nr_sezione AS NumeroIscrizioneSTP FROM associati WHERE cd_gruppo = ?"_s;

// The fields of each kind of event; the latest of a kind wins.
const std::pair<QString, QString> campiEvento[]{
    {u"DI"_s, u"dt_evento AS DataDomIscrSTP, motivo AS MotivoIscriSTP, nr_protocollo AS NrProtDomIscrSTP, "
              "dt_protocollo AS DtProtDomIscrSTP"_s},
    {u"IS"_s, u"dt_delibera AS DataDelIscrSTP, motivo AS MotivoIscrSTP, nr_protocollo AS NrProtIscrSTP, "
              "dt_protocollo AS DtProtIscrSTP"_s},
    {u"SO"_s, u"dt_evento AS DataSospSTP, dt_delibera AS DataDelSospSTP, motivo AS MotivoSospSTP"_s},
    {u"CA"_s,
     u"dt_evento AS DataCancSTP, dt_evento AS DataCancSTP2, dt_delibera AS DataDelCancSTP, motivo AS MotivoCancSTP, "
     "dt_protocollo AS DtProtCancSTP, nr_protocollo AS NrProtCancSTP"_s}};

// The tail of a query that starts with a kind's columns. The subquery gives the reason expression
// the name motivo, which those columns use, and puts the highest progressivo first. The
// placeholders take the practice, then the kind of event.
const QString eventi =
    u" FROM (SELECT s.*, %1 AS motivo FROM associati_status s JOIN associati a USING (cd_gruppo, cd_iter) "
    "WHERE s.cd_gruppo = ? AND s.cd_evento = ? AND COALESCE(s.cd_ordine_collegio_iter_ext, 0) = 0 "
    "AND a.cd_stato_attuale <> '' ORDER BY s.progressivo DESC)"_s;

void scriviSoci(Lettera &lettera, const Sessione &sessione, int gruppo)
{
    const auto scrivi = [&](const QString &segnalibro, const QString &testo) {
        lettera.documento().scriviAlSegnalibro(segnalibro, testo);
        lettera.documento().proteggi();
    };
    const DocumentoWord &documento = lettera.documento();
    // The notification form splits the partners into two lists, professionals then investors; a
    // side without partners adds nothing, not even its heading.
    if (documento.contieneSegnalibro(u"DettaglioComponentiNotifica"_s)) {
        scrivi(u"DettaglioComponentiNotifica"_s,
               SociStudio::elenco(sessione, gruppo, SociStudio::Dettagliato, false)
                   + SociStudio::elenco(sessione, gruppo, SociStudio::Dettagliato, true));
        return;
    }
    // The form follows from DettaglioComponenti alone, but ElencoComponenti is tried first: a
    // template with both gets the long form at ElencoComponenti and nothing at the other.
    const auto forma =
        documento.contieneSegnalibro(u"DettaglioComponenti"_s) ? SociStudio::Dettagliato : SociStudio::Breve;
    for (const QString &segnalibro : {u"ElencoComponenti"_s, u"DettaglioComponenti"_s}) {
        if (documento.contieneSegnalibro(segnalibro))
            return scrivi(segnalibro, SociStudio::elenco(sessione, gruppo, forma));
    }
}

} // namespace

Lettera letteraStudioAssociato(const Sessione &sessione, const DatiLettera &dati)
{
    Lettera lettera(sessione, dati.modello);
    lettera.InserisciFormFieldDaSQL(studio.arg(clsStpStatus::sqlStato), 2, dati.chiave);
    lettera.imposta(u"datacorrente"_s, testoData(sessione.dialogo.oggi()));
    lettera.InserisciFormFieldRecapito(u"A"_s, dati.chiave);
    lettera.imposta(u"pressocorr"_s, IndirizzoPostale::di(sessione.db, u"A"_s, dati.chiave).presso);
    // One query for each kind, bound in the order that eventi expects: practice, kind.
    for (const auto &[evento, campi] : campiEvento)
        lettera.impostaDaSQL(u"SELECT "_s + campi + eventi.arg(clsStpStatus::sqlMotivo()), dati.chiave, evento);
    lettera.imposta(u"LegaleR"_s, SociStudio::legaliRappresentanti(sessione, dati.chiave));
    scriviSoci(lettera, sessione, dati.chiave);

    CampiEnte::scriviIntestazione(lettera, sessione);
    if (sessione.edizione.e({u"ZORVANTE"})) // "Emilia-Romagna": written as it is read
        lettera.impostaDaSQL(
            u"SELECT ds_ordine AS conalbo FROM collegio_provinciale LEFT JOIN tb_ordini USING (cd_ordine)"_s);
    else
        lettera.imposta(u"conalbo"_s, Testi::inizialiMaiuscole(sessione.collegio.citta));
    if (dati.firma)
        CampiEnte::scriviFirmaETitolo(lettera, sessione, *dati.firma);
    return lettera;
}
