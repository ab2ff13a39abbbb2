/*
 * Builds the export columns on a member's standing in the register: state and history, transfers,
 * disciplinary measures, cards, stamps, training and pension fund. Small helpers compose SQL text,
 * which the public functions wrap as named columns. The current state comes from the rows s and r,
 * completed where needed by a subquery on the last matching event; the history comes from the
 * events e, joined with type t and motive m and gathered into a list. Events are told apart by
 * their type and motive codes, often run together into four letters. Some columns change with the
 * edition.
 */
#include "exchange/unload/members/groups.h"
#include "exchange/unload/person_columns.h"
#include "prints/data/declared_queries.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/status_conditions.h"

using Espressioni::giorno;
using Espressioni::letterale;

namespace Scarico {
namespace {

// The application d of an event e.
const QString domanda = u" LEFT JOIN tb_domande_rag d ON d.rowid = "_s + Stato::domanda(u"e"_s);
// The province of an order is that of its seat alone: from elsewhere only the name helps that was written there.
const QString ordineDellaDomanda = u"COALESCE(%1, NULLIF(d.ds_ordine, ''))"_s.arg(
    descrizione(u"d.cd_sg_prov_collegio", u"tb_ordini", u"cd_sg_prov", u"ds_ordine"));
// Matches events of the same type and motive as the current state in s. It is written for the
// alias evento, as the conditions handed to Stato::ultimoEvento are, and can be narrowed with a
// further AND.
const QString eventoAttuale =
    u"evento.cd_tip_evento = s.cd_tip_evento_al AND evento.cd_mot_evento = s.cd_mot_evento_al"_s;

// Of the member's last event of that kind.
QString dellEvento(const QString &valore, const QString &quale)
{
    // The subquery is tied to the member in r. valore may use the event e and its application d,
    // while quale has to speak of evento. If no event fits, the result is NULL. The three texts go
    // in with a single arg call, so a placeholder inside one of them is not filled by another.
    return u"(SELECT %1 FROM status_ragioniere e%2 WHERE e.rowid = %3)"_s.arg(
        valore, domanda, Stato::ultimoEvento(u"evento.rowid"_s, u"r.cd_matr"_s, quale));
}

// Lists events by date, with the row number settling equal dates. unione decides what becomes of
// an event whose type or motive has no entry: CROSS JOIN drops it, and in SQLite also keeps the
// tables in the written order, while LEFT JOIN keeps it with NULL descriptions. altro follows the
// last ON condition directly, so it must begin with a blank and a join or an AND.
Origine eventi(const QString &unione, const QString &altro = {})
{
    return {u"status_ragioniere e %1 tipo_evento t ON t.cd_evento = e.cd_evento AND t.cd_tip_evento = e.cd_tip_evento "
            "%1 motivo_evento m ON m.cd_evento = e.cd_evento AND m.cd_tip_evento = e.cd_tip_evento "
            "AND m.cd_mot_evento = e.cd_mot_evento%2"_s.arg(unione, altro),
            u"e.cd_matr"_s, u"e.dt_evento, e.rowid"_s};
}

// "Data: 12/05/2010; Iscritto all'Ravi - Prima iscrizione"
QString statoInParole(QStringView revoca, bool tuttiIMotivi)
{
    // The keys are type and motive run together: IS with SO gives ISSO. Only the wording for ISRS
    // is left to the caller.
    QList<std::pair<QStringView, QStringView>> parole{
        {u"ISIS", u"Iscritto all'Ravi - Prima iscrizione"},
        {u"ISRE", u"Iscritto all'Ravi - Reiscritto stesso Ravi"},
        {u"ISTE", u"Iscritto all'Ravi - Iscriz. per canc. dall'El. Speciale"},
        {u"ISTR", u"Iscritto all'Ravi - Iscrizione per trasf. da altra prov."},
        {u"ISSO", u"Iscritto all'Ravi - Sospeso"},
        {u"ISRS", revoca},
        {u"CAAN", u"Cancellato dall'Ravi - Annullamento della iscrizione"},
        {u"CAIR", u"Cancellato dall'Ravi - Irreperibilità"},
        {u"CARA", u"Cancellato dall'Ravi - Radiazione"},
        {u"CADE", u"Cancellato dall'Ravi - Deceduto"},
        {u"CARI", u"Cancellato dall'Ravi - Cancellazione richiesta dall'iscritto"},
        {u"CATE", u"Cancellato dall'Ravi - Cancellazione per Iscrizione all'El. Speciale"},
        {u"CATR", u"Cancellato dall'Ravi - Cancellazione per trasf. altra prov."},
    };
    // Without these three, such codes fall to the empty ELSE and only the date part remains.
    if (tuttiIMotivi) {
        parole.append({{u"ISPC", u"Iscritto per passaggio da Ordine Commercialisti"},
                       {u"ISPR", u"Iscritto per passaggio da Collegio Ragionieri"},
                       {u"CAAL", u"Cancellato dall'Ravi - Altro"}});
    }
    QString casi;
    // The wording contains apostrophes, which would close a plain SQL literal, hence letterale.
    for (const auto &[codici, parola] : std::as_const(parole))
        casi += u" WHEN %1 THEN %2"_s.arg(letterale(codici), letterale(parola));
    return conEtichetta(u"Data: ", giorno(u"s.dt_evento_al"), u"; ")
           + u" || CASE s.cd_tip_evento_al || s.cd_mot_evento_al%1 ELSE '' END"_s.arg(casi);
}

// In SQL a single NULL piece makes the whole concatenation NULL. stato therefore covers the number
// and the dates before passing them; provenienza passes them bare, so its sentence disappears as
// soon as one is missing.
QString provenienteDa(const QString &ordine, const QString &numero, const QString &dal, const QString &al)
{
    return dellEvento(
        u"'Proveniente dall''Ravi di ' || %1 || ' dove era iscritto con il numero ' || %2 || ' dal ' || %3 "
        "|| ' al ' || %4"_s.arg(ordine, numero, dal, al),
        eventoAttuale);
}

QString seEvento(QStringView codici, const QString &valore)
{
    return u"iif(s.cd_tip_evento_al || s.cd_mot_evento_al = %1, %2, NULL)"_s.arg(letterale(codici), valore);
}

// Gives a date only if the state code equals codice and conferma, an SQL condition, holds as well;
// the default 1 adds nothing. The choice between dt_evento_el and dt_evento_al follows the same
// flag by which codiceStato picks the code, so date and code belong to the same list.
QString dataDelloStato(QStringView codice, QStringView conferma = u"1")
{
    return u"iif(%1 = %2 AND %3, iif(s.fl_iscritto_elenco, dt_evento_el, dt_evento_al), NULL)"_s.arg(
        codiceStato(), letterale(codice), conferma);
}

// quali is appended to the condition as it stands, so it must be empty or begin with a blank and
// AND.
Origine tesserini(const QString &quali)
{
    return {u"tb_tesserini"_s, u"cd_matr"_s, u"dt_tesserino, rowid"_s,
            u"cd_classe = 'C' AND NOT fl_annullato"_s + quali};
}

} // namespace

Dato elencoSpeciale()
{
    return spunta(u"Elenco Speciale", u"r.fl_iscritto_elenco");
}

Dato elencoSpecialeScritto()
{
    return testo(u"Elenco Speciale", u"iif(r.fl_iscritto_elenco, 'Iscritto', 'Non iscritto')");
}

Dato numeroIscrizione(QStringView nome)
{
    return intero(nome, u"iif(r.fl_iscritto_elenco, nr_elenco, r.nr_collegio)");
}

Dato sezione()
{
    // The brackets are needed because SET is an SQL keyword.
    return testo(u"Sezione", u"r.[Set]");
}

// On the register of his row s, which he may have left.
QString codiceStato()
{
    return u"iif(s.fl_iscritto_elenco, cd_stato_elenco, cd_stato_attuale)"_s;
}

// altrimenti is an SQL expression, not plain text. It fills Stato when the last event is neither
// IS nor CA and, in the DORVALIS edition, also when s.nr_albo is not 1.
Dati stato(const Edizione &edizione, QStringView altrimenti)
{
    const QString inParole = u"iif(s.cd_tip_evento_al IN ('IS', 'CA')%1, %2, %3)"_s.arg(
        edizione.e({u"DORVALIS"}) ? u" AND s.nr_albo = 1"_s : QString(),
        statoInParole(u"Iscritto all'Ravi - Revoca sospensione", true), altrimenti);
    const QString motivo = u"d.ds_motivo"_s;
    // CATR is caught before the ELSE, so a transfer away shows the province and the other
    // cancellations show the motive of the application. For a suspension the event must also carry
    // the date of the state, taken from dt_dec_canc or, where that is NULL, from dt_evento; for a
    // cancellation dt_dec_canc itself has to match.
    const QString dettaglio =
        u"CASE s.cd_tip_evento_al || s.cd_mot_evento_al WHEN 'ISTR' THEN %1 WHEN 'ISSO' THEN %2 WHEN 'CATR' THEN %3 "
        "ELSE iif(s.cd_tip_evento_al = 'CA', %4, NULL) END"_s.arg(
            provenienteDa(edizione.e({u"QUINTAVE"}) ? u"d.reg_collegio"_s : u"d.cd_sg_prov_collegio"_s,
                          u"COALESCE(d.cd_old_iscr, ' ')"_s, oVuoto(giorno(u"d.cd_data_dal")),
                          oVuoto(giorno(u"d.cd_data_al"))),
            dellEvento(motivo,
                       eventoAttuale + u" AND COALESCE(evento.dt_dec_canc, evento.dt_evento) = s.dt_evento_al"_s),
            dellEvento(u"d.cd_sg_prov_collegio"_s, eventoAttuale),
            dellEvento(motivo, u"evento.cd_tip_evento = 'CA' AND evento.dt_dec_canc = s.dt_evento_al"_s));
    return {testo(u"Stato", inParole), testo(u"Descrizione Stato", dettaglio)};
}

Dato statoDellEvento(QStringView revoca)
{
    return testo(u"Stato", statoInParole(revoca, false));
}

Dato provenienza()
{
    return testo(u"Descrizione Stato",
                 seEvento(u"ISTR", provenienteDa(u"d.cd_sg_prov_collegio"_s, u"d.cd_old_iscr"_s,
                                                 giorno(u"d.cd_data_dal"), giorno(u"d.cd_data_al"))));
}

// Trasferito Da follows the last transfer in, even if the state has changed since. Trasferito A is
// filled only while the current state is CATR.
Dati trasferimenti()
{
    return {testo(u"Trasferito Da",
                  dellEvento(ordineDellaDomanda, u"evento.cd_tip_evento = 'IS' AND evento.cd_mot_evento = 'TR'"_s)),
            testo(u"Trasferito A", seEvento(u"CATR", dellEvento(ordineDellaDomanda, eventoAttuale)))};
}

Dato dataIscrizione()
{
    return data(u"Data Iscrizione", u"dt_iscrizione");
}

Dato dataSospensione()
{
    return data(u"Data Sospensione", dataDelloStato(u"SO"));
}

Dato dataCancellazione()
{
    return data(u"Data Cancellazione", dataDelloStato(u"CA"));
}

// Stricter than dataSospensione: r and s must also agree on nr_albo.
Dato sospensioneConfermata()
{
    return data(u"Data Sospensione", dataDelloStato(u"SO", u"r.nr_albo = s.nr_albo"));
}

// Stricter than dataCancellazione: besides the state code, the last event in s must itself be of
// type CA.
Dato cancellazioneConfermata()
{
    return data(u"Data Cancellazione", dataDelloStato(u"CA", u"s.cd_tip_evento_al = 'CA'"));
}

Dati primaIscrizione(QStringView provincia)
{
    // Where no first enrolment is recorded, the date of the present one stands in for it.
    return {data(u"Data Prima Iscrizione", u"COALESCE(dt_prima_iscrizione, dt_iscrizione)"),
            testo(u"Prov Provenienza", u"%1 || ' '"_s.arg(oVuoto(provincia)))};
}

Dato status()
{
    // A suspension counts from dt_dec_canc if that is filled, everything else from dt_evento: an
    // IS SO event of 12/05/2010 with dt_dec_canc 01/06/2010 is listed under 01/06/2010.
    const QString dal =
        u"COALESCE(iif(e.cd_tip_evento = 'IS' AND e.cd_mot_evento = 'SO', e.dt_dec_canc, NULL), e.dt_evento)"_s;
    // The CROSS JOIN has already left out events without a motive entry, so 'Altri motivi' here
    // serves an entry whose text is NULL.
    return elenco(u"Status", eventi(u"CROSS JOIN"_s, domanda),
                  u"%1 || trim(%2 || COALESCE(m.ds_mot_evento || %3, 'Altri motivi') || %4)"_s.arg(
                      conEtichetta({}, giorno(dal), u"  "), conEtichetta({}, u"t.ds_tip_evento", u"  "),
                      u"' ' || "_s + oVuoto(u"d.ds_motivo"), conEtichetta(u" sino al ", giorno(u"e.dt_fine_sosp"))));
}

Dato statusBreve()
{
    return elenco(u"Status", eventi(u"CROSS JOIN"_s),
                  Espressioni::unite({giorno(u"e.dt_evento"), u"t.ds_tip_evento"_s, u"m.ds_mot_evento"_s}, u"   "));
}

// The last event u decides: who is simply registered has no history, who came back or from elsewhere only that motive.
Dato statusConOrdini(QDate oggi)
{
    // u depends on the member and on oggi, not on the single event, so it is the same beside each
    // of his rows. Being a plain JOIN, it leaves no rows for a member without such an event.
    const QString ultimo = u" JOIN status_ragioniere u ON u.rowid = "_s
                           + Stato::ultimoEvento(u"evento.rowid"_s, u"e.cd_matr"_s, u"1"_s, oggi);
    // NULLIF makes an empty motive text count as missing, so that it too becomes 'Altri motivi'.
    // The order of the application is added in brackets for TR alone.
    const QString evento =
        u"%1 || '   ' || trim(%2) || '   ' || COALESCE(NULLIF(m.ds_mot_evento, ''), 'Altri motivi') || ' ' || %3 "
        "|| ' ' || iif(e.cd_mot_evento = 'TR', '(' || %4 || ')', '')"_s.arg(
            oVuoto(giorno(u"e.dt_evento")), oVuoto(u"t.ds_tip_evento"), oVuoto(u"d.ds_motivo"),
            oVuoto(ordineDellaDomanda));
    // There is no ELSE, so rows that match neither branch give NULL. If u is IS TR, only its own
    // row shows the motive; if u is IS SO, or of a type other than IS, the full text is written
    // for each event; if u is IS IS, nothing is.
    return elenco(u"Status", eventi(u"LEFT JOIN"_s, domanda + ultimo),
                  u"CASE WHEN u.cd_tip_evento IS NOT 'IS' OR u.cd_mot_evento IN ('SO', 'RS') THEN %1 "
                  "WHEN u.cd_mot_evento IN ('RE', 'TR') AND u.rowid = e.rowid THEN m.ds_mot_evento END"_s.arg(evento))
        .poi(maiNullo);
}

// Only the few who have a measure or a suspension are looked at one by one.
Dato provvedimenti(const Sessione &sessione)
{
    // The query returns the name for members with something to look up and NULL for the others.
    // The plus before cd_mot_evento keeps SQLite from using an index on that column, which leaves
    // the search to cd_matr. The function given to poi holds sessione by reference, so the session
    // must outlive the column.
    return testo(u"ProvvedimentiDisciplinari",
                 u"iif(EXISTS (SELECT 1 FROM disciplinare WHERE cd_matr = r.cd_matr) OR EXISTS (SELECT 1 FROM "
                 u"status_ragioniere "
                 "WHERE cd_matr = r.cd_matr AND +cd_mot_evento = 'SO'), %1 || ' ' || %2, NULL)"_s.arg(
                     oVuoto(u"ds_cognome"), oVuoto(u"ds_nome")))
        .poi([&sessione](int chiave, const QVariant &nome) -> QVariant {
            // NULL is the query's sign that there is nothing to look up; answering here spares the
            // call to Disciplina::scheda.
            if (nome.isNull())
                return u""_s;
            return maiNullo(
                chiave,
                testoONull(Disciplina::scheda(sessione, chiave, nome.toString(), sessione.dialogo.oggi()).testo));
        });
}

Dati tesserino(bool conSmartCard, bool conNumero)
{
    Dati dati{elencoTesserini(tesserini({}))};
    if (conNumero) {
        // Ordinary and smart cards share one table, so each group needs its own source, or a
        // number could come from the other kind of card.
        const Origine semplici = tesserini(u" AND NOT fl_smartcard"_s);
        dati << intero(u"NumeroTesserino", u"numero").da(semplici)
             << data(u"DataTesserino", u"dt_tesserino").da(semplici);
    }
    dati << testo(u"Password"); // never handed out
    if (conSmartCard) {
        const Origine carte = tesserini(u" AND fl_smartcard"_s);
        dati << testo(u"Smart Card ID", u"id_smartcard").da(carte) << testo(u"Smart Card Numero", u"numero").da(carte)
             << dataScritta(u"Smart Card Data", u"dt_tesserino").da(carte)
             << dataScritta(u"Smart Card Scadenza", u"dt_scadenza").da(carte);
    }
    return dati;
}

Dato timbriSigilli(const Edizione &edizione)
{
    // These two editions describe a stamp by what it is for, the others by its number.
    QString voce = edizione.e({u"LUMERADO", u"TESSAVORNE"})
                       ? u"'Timbro ' || iif(legge818, '818 ', '') || iif(firma_digitale, 'Firma Digitale ', '') "
                         "|| iif(firma_digitale_CNS, 'Firma Digitale CNS ', '')"_s
                       : u"'Timbro ' || %1"_s.arg(conEtichetta(u"nr. ", u"numero", u" "));
    voce += u" || iif(fl_consegnato, 'consegnato', 'restituito') || "_s + conEtichetta(u" il ", giorno(u"dt_sigillo"));
    // A NULL note makes the inner text NULL and COALESCE turns it into a blank; otherwise the
    // whole entry would be lost.
    if (edizione.e({u"SOLVARIS"}))
        voce += u" || COALESCE(' - ' || note, ' ')"_s;
    return elenco(u"TimbriSigilli", {u"tb_sigilli"_s, u"cd_matr"_s, u"Progressivo"_s}, voce);
}

Dati praticantato(QStringView numero)
{
    // Member and trainee are matched by tax code. Blank codes are shut out because they would
    // equal one another and join different people.
    const Origine pratica{u"ragioniere r JOIN praticante t ON t.cd_fiscale = r.cd_fiscale"_s, u"r.cd_matr"_s,
                          u"t.cd_matr"_s, u"trim(r.cd_fiscale) <> ''"_s};
    return {testo(u"DantePratica_Cognome", u"t.ds_cognome_prof").da(pratica),
            testo(u"DantePratica_Nome", u"t.ds_nome_prof").da(pratica),
            data(u"Data Inizio Pratica", u"t.dt_inizio_pratica").da(pratica),
            data(u"Data Fine Pratica", u"t.dt_fine_pratica").da(pratica),
            intero(u"Numero Iscrizione Praticante", numero).da(pratica)};
}

// The record shows "Non iscritto" where nobody has entered a state; the file leaves it open.
Dati cassa(const Edizione &edizione)
{
    // NULLIF lets an empty iscr_cassa_prev count as not entered. One filled field of the two is
    // enough to bring in the wording of statoCassa.
    return {testo(u"Stato Cassa Prev", u"iif(COALESCE(iscr_eppi, NULLIF(iscr_cassa_prev, '')) IS NULL, NULL, %1)"_s.arg(
                                           Stampe::statoCassa(edizione))),
            data(u"Data Iscrizione Cassa Prev", u"dt_iscr_eppi")};
}

Dati cassaConMatricola(const Edizione &edizione)
{
    return Dati{testo(u"Codice Cassa Prev", u"COALESCE(matr_iscr_eppi, '') || ' '"_s)} + cassa(edizione);
}

Dato variazioniCassa(const Edizione &edizione)
{
    // Entries are ordered by progressivo, not by the date of the change.
    return elenco(u"Variazioni Cassa Previdenza", {u"variazioni_eppi"_s, u"cd_matr"_s, u"progressivo"_s},
                  u"%1 || %2 || %3"_s.arg(conEtichetta({}, giorno(u"dt_cambio"), u" "),
                                          Stampe::posizioneCassa(edizione, u"stato"),
                                          conEtichetta(u" (", giorno(u"dt_iscrizione"), u")")));
}

} // namespace Scarico
