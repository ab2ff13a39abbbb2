/*
 * Turns the choices for a defaulters' print into the person half of its query: table, key,
 * columns, conditions and order. personeMorose picks trainees, practices or members by classe, and
 * the helpers build only SQL text with its bound values; nothing is run here. The three column
 * lists give contact data the same aliases, from Indirizzo to Fax1, and call the key cd_matr, so
 * that one print can read any of the classes.
 */
#include "prints/data/defaulters_people.h"

#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"

namespace {

// The default lists fit members and practices; trainees pass their own, because several of their
// codes count as suspended or cancelled. Tutti gives an empty condition, not one that lists all
// codes.
Condizione inStato(const QString &colonna, SceltaMorosi::Stato stato, const QVariantList &sospesi = {u"SO"_s},
                   const QVariantList &cancellati = {u"CA"_s})
{
    switch (stato) {
    case SceltaMorosi::Iscritti: return traValori(colonna, {u"IS"_s});
    case SceltaMorosi::Sospesi: return traValori(colonna, sospesi);
    case SceltaMorosi::IscrittiESospesi: return traValori(colonna, QVariantList{u"IS"_s} + sospesi);
    case SceltaMorosi::Cancellati: return traValori(colonna, cancellati);
    case SceltaMorosi::Tutti: break;
    }
    return {};
}

// SenzaOrdine gives an empty text, so a caller must not write ORDER BY without looking at it
// first.
QString ordine(const SceltaMorosi &scelta, const QString &nome, const QString &numero)
{
    return scelta.ordine == SceltaMorosi::PerNome     ? nome
           : scelta.ordine == SceltaMorosi::PerNumero ? numero
                                                      : QString();
}

Condizione conEvento(const SceltaMorosi &scelta)
{
    const auto nelPeriodo = [&](const QString &colonna) { return traDate(colonna, scelta.eventoDal, scelta.eventoAl); };
    if (scelta.evento == SceltaMorosi::Nessuno)
        return {};
    // A cancellation is looked up among the status events, by the day it was decided or the day it
    // took effect. IN keeps a member to one row even if several of his events fall in the period.
    if (scelta.evento != SceltaMorosi::Iscrizione) {
        return Condizione{u"p.cd_matr IN (SELECT cd_matr FROM status_ragioniere WHERE cd_tip_evento = 'CA' AND "_s}
               + nelPeriodo(scelta.evento == SceltaMorosi::DeliberaCancellazione ? u"dt_evento"_s : u"dt_dec_canc"_s)
               + Condizione{u")"_s};
    }
    const Condizione ravi = nelPeriodo(u"dt_iscrizione"_s);
    const Condizione elenco = nelPeriodo(u"dt_iscrizione_elenco"_s);
    // With no register chosen, an enrolment in either one within the period is enough.
    if (scelta.registro == SceltaMorosi::Entrambi)
        return ravi + Condizione{u" OR "_s} + elenco;
    return scelta.registro == SceltaMorosi::Ravi ? ravi : elenco;
}

Condizione condizioniIscritti(const SceltaMorosi &scelta, bool anniSommati)
{
    Condizione stato = inStato(sqlStatoIscritto(), scelta.stato);
    // Joined before eAnche, so that it belongs to the state condition and not to the whole WHERE.
    // AND binds tighter than OR: a member cancelled from the special list is added only if his
    // other state is not IS. IS NOT also accepts a NULL there, which <> would drop.
    if (scelta.stato == SceltaMorosi::Cancellati && !anniSommati)
        stato.testo += u" OR cd_stato_elenco = 'CA' AND cd_stato_attuale IS NOT 'IS'"_s;
    Condizione condizioni = eAnche(stato) + eAnche(conEvento(scelta));
    // The flag is bound as true for ElencoSpeciale and false for Ravi; a row where it is NULL
    // matches neither.
    if (scelta.registro != SceltaMorosi::Entrambi)
        condizioni += {u" AND fl_iscritto_elenco = ?"_s, {scelta.registro == SceltaMorosi::ElencoSpeciale}};
    if (scelta.senzaDeceduti)
        condizioni.testo += u" AND NOT "_s + sqlDeceduto();
    if (!scelta.datiProfessionali.isEmpty()) {
        // Compared as a whole value, not as a part of it; IN again avoids a second row for a
        // member with repeated declarations.
        condizioni += {u" AND p.cd_matr IN (SELECT cd_matr FROM dati_professionali_dich WHERE DatiProf = ?)"_s,
                       {scelta.datiProfessionali}};
    }
    return condizioni;
}

// These lists show the office first.
QString colonneIscritti(const Edizione &edizione)
{
    using enum IndirizzoPostale::Parte;
    // An empty or missing fl_recapito counts as '2'.
    const SqlPosta posta(
        u"C"_s, {SqlPosta::Regola::Mai, IndirizzoPostale::Studio, u"COALESCE(NULLIF(fl_recapito, ''), '2')"_s});
    QString colonne =
        u"p.cd_matr AS cd_matr, ds_cognome, ds_nome, cd_fiscale, dt_nascita, fl_decesso, dt_decesso, "
        "nr_albo, ds_internet, %1 AS Indirizzo, %2 AS Localita, %3 AS Cap, %4 AS Prov, %5 AS Telefono1, "
        "%6 AS Telefono2, %7 AS Telefono3, %8 AS Fax1"_s.arg(posta[Via], posta[Comune], posta[Cap], posta[Provincia],
                                                             posta[Tel], posta[Tel2], posta[Tel3], posta[Fax]);
    // "Set" must stay in double quotes, since SET is an SQL keyword.
    colonne += u", nr_collegio, fl_iscritto_elenco, nr_elenco, \"Set\", cd_stato_attuale, cd_stato_elenco"_s;
    if (edizione.conSezioni() || edizione.e({u"RUSTAVEN"}))
        colonne += u", nr_sezione, \"Set\" AS Sezione"_s;
    return colonne;
}

PersoneMorose praticanti(const Edizione &edizione, const SceltaMorosi &scelta)
{
    // For trainees PD, SO and IN are the suspended states, CA and FP the cancelled ones:
    // IscrittiESospesi therefore looks for IS, PD, SO and IN. Where trainees have no number by
    // section, their key stands in as nr_collegio. Fax1 is an empty text only to keep the column.
    return {u"P"_s,
            u"praticante"_s,
            u"cd_matr"_s,
            u"p.cd_matr AS cd_matr, ds_cognome, ds_nome, cd_fiscale, dt_nascita, cd_stato_corr, %1, ds_internet, "
            "ds_ind_res AS Indirizzo, ds_com_res AS Localita, cd_cap_res AS Cap, cd_prov_res AS Prov, "
            "ds_tel_res AS Telefono1, ds_tel_dom AS Telefono2, ds_tel_prof AS Telefono3, '' AS Fax1"_s.arg(
                edizione.praticantiPerSezione ? u"nr_sezione AS nr_collegio, sezione"_s
                                              : u"p.cd_matr AS nr_collegio, NULL AS sezione"_s),
            eAnche(inStato(u"cd_stato_corr"_s, scelta.stato, {u"PD"_s, u"SO"_s, u"IN"_s}, {u"CA"_s, u"FP"_s})),
            ordine(scelta, u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s, u"p.cd_matr"_s)};
}

PersoneMorose studi(const SceltaMorosi &scelta)
{
    // A practice has one ds_descrizione instead of surname and name, and is sorted by it.
    return {u"A"_s,
            u"associati"_s,
            u"cd_gruppo"_s,
            u"cd_gruppo AS cd_matr, ds_descrizione, cd_fiscale, cd_stato_attuale, nr_sezione, NULL AS sezione, "
            "ds_internet, ds_indirizzo AS Indirizzo, ds_localita AS Localita, cd_cap AS Cap, cd_provincia AS Prov, "
            "nr_telefono AS Telefono1, nr_telefono2 AS Telefono2, nr_telefono3 AS Telefono3, nr_fax AS Fax1"_s,
            eAnche(inStato(u"cd_stato_attuale"_s, scelta.stato)),
            ordine(scelta, u"ds_descrizione COLLATE nomi"_s, u"nr_sezione"_s)};
}

} // namespace

PersoneMorose personeMorose(const Edizione &edizione, const SceltaMorosi &scelta, bool anniSommati)
{
    // Any class other than P and A is read as members; anniSommati matters only to them.
    if (scelta.classe == u"P")
        return praticanti(edizione, scelta);
    if (scelta.classe == u"A")
        return studi(scelta);
    return {u"C"_s,
            u"ragioniere"_s,
            u"cd_matr"_s,
            colonneIscritti(edizione),
            condizioniIscritti(scelta, anniSommati),
            ordine(scelta, u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s, u"nr_collegio"_s)};
}
