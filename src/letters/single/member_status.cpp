/*
 * Writes the event behind the member's status and, where there is one, the registration he had
 * before. scriviStato reads the history once and passes it on: scriviRegistroDiOrigine searches it
 * for a passage from the other register, and eventiDelloStato turns the fitting events into
 * records, latest first. That order carries the meaning, because the first record describes the
 * status and the first one with motive TR or RE describes the earlier registration. Both can be
 * the same record.
 */
#include "letters/single/member_letter.h"
#include "platform/values/format.h"
#include "registers/common/status/history.h"
#include "registers/common/status/status_conditions.h"

namespace {

QString giorno(const Record &riga, QStringView colonna)
{
    return testoData(riga.data(colonna));
}

// Who is registered may have come from the other register: Elenco Speciale and Ravi hand their members over.
void scriviRegistroDiOrigine(LetteraInCorso &in, const Storia &storia)
{
    const bool elenco = in.iscritto.vero(u"fl_iscritto_elenco");
    // Searches for the latest event that struck him off by a passage, on the register where he is
    // not now. Without one he did not come from there, and the fields are left alone.
    const Storia::Evento *uscita = storia.ultimo([elenco](const Storia::Evento &evento) {
        return evento.cancella() && evento.passaggio() && evento.elencoSpeciale != elenco;
    });
    if (!uscita)
        return;
    const Storia::Iscrizione lasciata = storia.iscrizione(*uscita);
    int numero = lasciata.numero;
    // This edition quotes the number within the section in place of the register's number.
    if (in.edizione({u"DORVALIS"})) {
        const QString &sezione = lasciata.sezione.lettera;
        numero = lasciata.sezione.numero;
        in.lettera.ImpostaFormField(u"DaSezione"_s, sezione);
        if (sezione == u"A" || sezione == u"B")
            in.lettera.ImpostaFormField(u"DaSezioneXE"_s,
                                        sezione == u"A" ? u"commercialisti"_s : u"esperti contabili"_s);
    }
    in.lettera.ImpostaFormField(u"DaNumero"_s, numero ? QString::number(numero) : QString());
    // The day he entered the present register, so the column follows the register he is on now.
    // The day he left the old one goes into DaDtCanc.
    in.lettera.ImpostaFormField(u"DaData"_s, giorno(in.iscritto, elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione"));
    in.lettera.ImpostaFormField(u"DaDtCanc"_s, testoData(uscita->data));
}

// The events of the present status with their motive and application, the latest first. A suspension that has run out
// says nothing any more.
std::vector<Record> eventiDelloStato(const LetteraInCorso &in, const Storia &storia)
{
    QVariantList righe;
    for (const Storia::Evento &evento : storia.eventi() | std::views::reverse) {
        // A suspension without an end date never runs out, and one that ends today still counts:
        // with an end on 10 May it drops out on 11 May.
        const bool finita = evento.sospende() && evento.fine.isValid() && evento.fine < storia.oggi();
        // Events that take effect after today are passed over, as are those of another status,
        // number or register.
        if (evento.dal <= storia.oggi() && evento.tipo == in.dati.stato && evento.nrAlbo == in.dati.nrAlbo
            && evento.elencoSpeciale == in.dati.elencoSpeciale && !finita)
            righe << evento.riga;
    }
    // The row numbers go in as one JSON list, and j.key is the position in it, so the final sort
    // keeps the latest first. The condition on o keeps events that have no matching Ordine and,
    // for the others, admits only the kind of Ordine of this edition. An event whose motive is not
    // in motivo_evento is dropped by the inner join.
    return in.sessione.db.tutte(
        u"SELECT s.cd_tip_evento, s.cd_mot_evento, s.dt_evento, s.dt_dec_canc, m.ds_mot_evento, d.ds_motivo, "
        "d.dt_istruttoria, d.cd_data_dal, d.cd_data_al, o.Ordine "
        "FROM json_each(?) j JOIN status_ragioniere s ON s.rowid = j.value "
        "JOIN motivo_evento m USING (cd_evento, cd_tip_evento, cd_mot_evento) "
        "LEFT JOIN tb_domande_rag d ON d.rowid = %1 "
        "LEFT JOIN ElencoOrdini o ON o.Sigla = d.cd_sg_prov_collegio "
        "WHERE o.ID IS NULL OR COALESCE(o.CodTipoOrdine, '') = ? ORDER BY j.key"_s.arg(Stato::domanda(u"s"_s)),
        comeElenco(righe), in.sessione.edizione.siglaTipoOrdine);
}

// scriviNotifica runs later and selects DecorEvento, Motivo and DeliberaEvento again, so on a
// notice its values count.
void scriviEvento(LetteraInCorso &in, const Record &evento)
{
    const QString tipo = evento.testo(u"cd_tip_evento");
    const bool sospeso = evento.testo(u"cd_mot_evento") == u"SO";
    // The motive SO is tested before the type, so a suspended member whose event is of type IS
    // reads as Sospeso and not as Iscritto.
    const QString stato = sospeso         ? u"Sospeso"_s
                          : tipo == u"IS" ? u"Iscritto"_s
                          : tipo == u"CA" ? u"Cancellato"_s
                                          : u""_s;
    // A registration counts from the event itself, the other two from dt_dec_canc. For any other
    // type DecorEvento keeps its value, while Stato is still written, as empty.
    if (!stato.isEmpty())
        in.lettera.ImpostaFormField(u"DecorEvento"_s,
                                    giorno(evento, stato == u"Iscritto" ? u"dt_evento" : u"dt_dec_canc"));
    in.lettera.ImpostaFormField(u"Stato"_s, stato);

    const QString altro = evento.testo(u"ds_motivo");
    // The application's own wording replaces the listed motive only for a CA event with motive AL
    // or a suspension of type IS. AltroMotivo gets that wording whenever there is some.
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
    const Edizione &edizione = in.sessione.edizione;
    // With TR the earlier registration was with another Ordine, named by the event's record;
    // otherwise it was with this college, whose own title and city are used.
    const bool trasferito = evento.testo(u"cd_mot_evento") == u"TR";
    const QString dal = giorno(evento, u"cd_data_dal");
    const QString al = giorno(evento, u"cd_data_al");
    const QString descrizione =
        u"precedentemente iscritto all'Ravi "_s
        + (trasferito ? edizione.delEnteDi(evento.testo(u"Ordine")) : u"di questo "_s + edizione.titoloEnte)
        + u" dal "_s + dal + u" al "_s + al;
    in.lettera.ImpostaFormField(u"OrdineIP"_s, trasferito ? evento.testo(u"Ordine") : in.sessione.collegio.citta);
    in.lettera.ImpostaFormField(u"DescrizioneIP"_s, descrizione);
    // The same description again, set in a full sentence with his name on a line of its own.
    in.lettera.ImpostaFormField(u"DescrizioneIP2"_s,
                                u"Dai dati in nostro posssesso si certifica inoltre che "_s + edizione.il().toLower()
                                    + edizione.professione + u" \n"_s + in.iscritto.testo(u"ds_cognome") + u' '
                                    + in.iscritto.testo(u"ds_nome") + u"\nè stato "_s + descrizione + u'.');
    in.lettera.ImpostaFormField(u"DalDataIP"_s, dal);
    in.lettera.ImpostaFormField(u"AlDataIP"_s, al);
}

} // namespace

void scriviStato(LetteraInCorso &in)
{
    const Storia storia = Storia::di(in.sessione, in.dati.chiave);
    // The origin is written even if the search below finds no event, so this has to stay ahead of
    // the early return.
    if (in.dati.stato == u"IS")
        scriviRegistroDiOrigine(in, storia);
    const std::vector<Record> eventi = eventiDelloStato(in, storia);
    if (eventi.empty())
        return;
    scriviEvento(in, eventi.front());
    // The records run from the latest back, so the first match is the most recent such
    // registration.
    const auto precedente = std::ranges::find_if(eventi, [](const Record &evento) {
        const QString motivo = evento.testo(u"cd_mot_evento");
        return evento.testo(u"cd_tip_evento") == u"IS" && (motivo == u"TR" || motivo == u"RE");
    });
    if (precedente != eventi.end())
        scriviIscrizionePrecedente(in, *precedente);
}
