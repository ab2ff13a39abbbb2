#include "letters/single/member_letter.h"
#include "platform/values/format.h"

namespace {

QString giorno(const Record &riga, QStringView colonna)
{
    return testoData(riga.data(colonna));
}

// Who is registered may have come from the other register: Elenco Speciale and Ravi hand their members over.
void scriviRegistroDiOrigine(LetteraInCorso &in)
{
    const bool elenco = in.iscritto.vero(u"fl_iscritto_elenco");
    const auto evento = in.sessione.db.primaRiga(
        u"SELECT * FROM status_ragioniere WHERE cd_matr = ? AND cd_evento = ? AND cd_tip_evento = 'CA' "
        "AND cd_mot_evento = ? ORDER BY dt_evento DESC"_s,
        in.dati.chiave, elenco ? u"AL"_s : u"EL"_s, elenco ? u"TE"_s : u"TA"_s);
    if (!evento)
        return;
    QString numero = evento->testo(evento->vero(u"fl_iscritto_elenco") ? u"nr_elenco" : u"nr_collegio");
    if (in.edizione({u"DORVALIS"})) {
        const QString sezione = evento->testo(u"Set");
        numero = evento->testo(u"nr_sezione");
        in.lettera.ImpostaFormField(u"DaSezione"_s, sezione);
        if (sezione == u"A" || sezione == u"B")
            in.lettera.ImpostaFormField(u"DaSezioneXE"_s,
                                        sezione == u"A" ? u"commercialisti"_s : u"esperti contabili"_s);
    }
    in.lettera.ImpostaFormField(u"DaNumero"_s, numero);
    in.lettera.ImpostaFormField(u"DaData"_s, giorno(in.iscritto, elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione"));
    in.lettera.ImpostaFormField(u"DaDtCanc"_s, giorno(*evento, u"dt_dec_canc"));
}

// The events of the present status with their motive and application, the latest first. A suspension that has run out
// says nothing any more.
std::vector<Record> eventiDelloStato(const LetteraInCorso &in)
{
    return in.sessione.db.tutte(
        u"SELECT s.cd_tip_evento, s.cd_mot_evento, s.dt_evento, s.dt_dec_canc, m.ds_mot_evento, d.ds_motivo, "
        "d.dt_istruttoria, d.cd_data_dal, d.cd_data_al, o.Ordine FROM status_ragioniere s "
        "JOIN motivo_evento m USING (cd_evento, cd_tip_evento, cd_mot_evento) "
        "LEFT JOIN tb_domande_rag d ON d.cd_matr = s.cd_matr "
        "AND d.nr_protocollo = s.nr_protocollo AND d.fl_iscritto_elenco = s.fl_iscritto_elenco "
        "LEFT JOIN ElencoOrdini o ON o.Sigla = d.cd_sg_prov_collegio "
        "WHERE s.cd_matr = ? AND s.cd_tip_evento = ? AND s.nr_albo = ? AND s.fl_iscritto_elenco = ? "
        "AND (o.ID IS NULL OR o.CodTipoOrdine = ?) AND NOT (s.cd_mot_evento = 'SO' AND COALESCE(s.dt_fine_sosp, '9') < "
        "?) "
        "ORDER BY s.dt_evento DESC"_s,
        in.dati.chiave, in.dati.stato, in.dati.nrAlbo, in.dati.elencoSpeciale, in.sessione.edizione.siglaTipoOrdine,
        in.sessione.dialogo.oggi());
}

void scriviEvento(LetteraInCorso &in, const Record &evento)
{
    const QString tipo = evento.testo(u"cd_tip_evento");
    const bool sospeso = evento.testo(u"cd_mot_evento") == u"SO";
    const QString stato = sospeso         ? u"Sospeso"_s
                          : tipo == u"IS" ? u"Iscritto"_s
                          : tipo == u"CA" ? u"Cancellato"_s
                                          : u""_s;
    if (!stato.isEmpty())
        in.lettera.ImpostaFormField(u"DecorEvento"_s,
                                    giorno(evento, stato == u"Iscritto" ? u"dt_evento" : u"dt_dec_canc"));
    in.lettera.ImpostaFormField(u"Stato"_s, stato);

    const QString altro = evento.testo(u"ds_motivo");
    const bool altroMotivo =
        !altro.isEmpty() && ((tipo == u"CA" && evento.testo(u"cd_mot_evento") == u"AL") || (tipo == u"IS" && sospeso));
    in.lettera.ImpostaFormField(u"Motivo"_s, altroMotivo ? altro : evento.testo(u"ds_mot_evento"));
    if (!altro.isEmpty())
        in.lettera.ImpostaFormField(u"AltroMotivo"_s, altro);
    in.lettera.ImpostaFormField(u"DeliberaEvento"_s, giorno(evento, u"dt_istruttoria"));
}

// Registered before, here or with another college.
void scriviIscrizionePrecedente(LetteraInCorso &in, const Record &evento)
{
    const bool trasferito = evento.testo(u"cd_mot_evento") == u"TR";
    const QString dal = giorno(evento, u"cd_data_dal");
    const QString al = giorno(evento, u"cd_data_al");
    const QString descrizione =
        u"precedentemente iscritto all'Ravi "_s
        + (trasferito ? u"del Collegio di "_s + evento.testo(u"Ordine") : u"di questo Collegio"_s) + u" dal "_s + dal
        + u" al "_s + al;
    in.lettera.ImpostaFormField(u"OrdineIP"_s, trasferito ? evento.testo(u"Ordine") : in.sessione.collegio.citta);
    in.lettera.ImpostaFormField(u"DescrizioneIP"_s, descrizione);
    in.lettera.ImpostaFormField(u"DescrizioneIP2"_s,
                                u"Dai dati in nostro posssesso si certifica inoltre che il Geometra \n"_s
                                    + in.iscritto.testo(u"ds_cognome") + u' ' + in.iscritto.testo(u"ds_nome")
                                    + u"\nè stato "_s + descrizione + u'.');
    in.lettera.ImpostaFormField(u"DalDataIP"_s, dal);
    in.lettera.ImpostaFormField(u"AlDataIP"_s, al);
}

} // namespace

void scriviStato(LetteraInCorso &in)
{
    if (in.dati.stato == u"IS")
        scriviRegistroDiOrigine(in);
    const std::vector<Record> eventi = eventiDelloStato(in);
    if (eventi.empty())
        return;
    scriviEvento(in, eventi.front());
    const auto precedente = std::ranges::find_if(eventi, [](const Record &evento) {
        const QString motivo = evento.testo(u"cd_mot_evento");
        return evento.testo(u"cd_tip_evento") == u"IS" && (motivo == u"TR" || motivo == u"RE");
    });
    if (precedente != eventi.end())
        scriviIscrizionePrecedente(in, *precedente);
}
