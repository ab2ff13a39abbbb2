/*
 * Founds firms and groups, changes who belongs to them and enters the events of a firm. Like
 * people they live in taccuino.persone, with their name in cognome and the signs of those who
 * belong in componenti; gruppo.studio() decides which procedures a change goes through. The
 * handlers write to the database before they change the notebook, so a call that throws leaves the
 * notebook as it was.
 */
#include "office.h"

#include "registers/other/groups/groups.h"
#include "registers/other/groups/members.h"
#include "registers/practices/company_events.h"
#include "registers/practices/partners.h"
#include "registers/practices/practices.h"

namespace Anni {

void Ufficio::fonda(const Fatto &fatto)
{
    if (taccuino.trova(fatto.chi))
        throw Saltato();
    Persona una{.sigla = fatto.chi, .cognome = fatto.testo(u"name"_s)};
    std::optional<Record> nessuno;
    // A sign that starts with S makes a firm; any other makes a group, of the type with the lowest
    // code. nessuno is empty because there is no record yet to change.
    if (fatto.chi.startsWith(u'S'))
        una.chiave =
            Studi::salva(sessione, nessuno, {{u"ds_descrizione"_s, una.cognome}, {u"fl_spedizione"_s, u"2"_s}});
    else
        una.chiave = Gruppi::salva(
            sessione, nessuno,
            {{u"ds_descrizione"_s, una.cognome}, {u"cd_tipo"_s, db.valore(u"SELECT MIN(cd_codice) FROM tb_gruppi"_s)}});
    taccuino.persone[fatto.chi] = una;
}

void Ufficio::associa(const Fatto &fatto)
{
    Persona &gruppo = conosciuta(fatto);
    const Persona *chi = taccuino.trova(fatto.testo(u"person"_s));
    if (!chi || chi->chiave <= 0 || gruppo.componenti.contains(chi->sigla))
        throw Saltato();
    // The first partner is marked as legal representative. componenti must still be without him
    // here, so his sign is added after the call.
    if (gruppo.studio())
        Soci::aggiungi(sessione, {gruppo.chiave, chi->classe(), chi->chiave},
                       {{u"fl_legale_rapp"_s, gruppo.componenti.isEmpty()}});
    else
        Componenti::aggiungi(sessione, {gruppo.chiave, chi->classe(), chi->chiave}, u"Membro"_s);
    gruppo.componenti << chi->sigla;
}

void Ufficio::dissocia(const Fatto &fatto)
{
    Persona &gruppo = conosciuta(fatto);
    const Persona *chi = taccuino.trova(fatto.testo(u"person"_s));
    if (!chi || !gruppo.componenti.contains(chi->sigla))
        throw Saltato();
    if (gruppo.studio())
        Soci::togli(sessione, {gruppo.chiave, chi->classe(), chi->chiave});
    else
        Componenti::togli(sessione, {gruppo.chiave, chi->classe(), chi->chiave});
    gruppo.componenti.removeAll(chi->sigla);
}

void Ufficio::eventoStp(const Fatto &fatto)
{
    Persona &eventoStp = conosciuta(fatto);
    const QString evento = fatto.testo(u"event"_s);
    const Stp::Storia storia = Stp::Storia::di(db, eventoStp.chiave);
    if (!storia.ammette(evento))
        throw Saltato();
    QVariantMap valori = Stp::proposta(db, storia, evento);
    valori.insert({{u"cd_evento"_s, evento},
                   {u"dt_evento"_s, fatto.giorno},
                   {u"dt_delibera"_s, fatto.giorno},
                   {u"dt_protocollo"_s, fatto.giorno},
                   {u"nr_protocollo"_s, fatto.testo(u"n"_s)},
                   {u"fl_allegato1"_s, true},
                   {u"fl_allegato2"_s, true}});
    // Fills in a reason only when the proposal gave none: DI gets PI, SO gets TI, the rest RI.
    if (valori.value(u"cd_motivo"_s).toString().isEmpty())
        valori[u"cd_motivo"_s] = evento == u"DI" ? u"PI"_s : evento == u"SO" ? u"TI"_s : u"RI"_s;
    Stp::controlla(sessione, storia, valori);
    Stp::aggiungi(sessione, storia, valori);
    // TS leads back to IS, while an event such as DI empties corso.
    eventoStp.corso = evento == u"IS" || evento == u"TS" ? u"IS"_s
                      : evento == u"SO"                  ? u"SO"_s
                      : evento == u"CA"                  ? u"CA"_s
                                                         : u""_s;
}

} // namespace Anni
