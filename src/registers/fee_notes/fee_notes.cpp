/*
 * Reads and writes the table parcelle, and builds the query of the search list. The two reading
 * functions share one SELECT, filled in with a different source and key, so a record from either
 * gives the same columns for member and practice.
 */
#include "registers/fee_notes/fee_notes.h"

#include "platform/database/names.h"
#include "platform/values/refusal.h"
#include "registers/common/people/honorary_title.h"

namespace {

// Of several practices, one that he still belongs to. "%1" says from where, "%2" which one, "%3" is his title.
const QString conStudio =
    u"SELECT r.cd_matr AS iscritto, r.ds_cognome, r.ds_nome, r.cd_sesso, r.ds_comune_studio, r.ds_ind_studio, "
    "%3 AS titolo, a.ds_descrizione, a.ds_localita, a.ds_indirizzo %1 "
    "LEFT JOIN componenti_associati c ON c.cd_classe = 'C' AND c.cd_matr = r.cd_matr "
    "LEFT JOIN associati a ON a.cd_gruppo = c.cd_gruppo WHERE %2 = ? "
    "ORDER BY COALESCE(c.dt_cessazione, '9999') DESC, a.dt_cessazione IS NOT NULL, a.cd_gruppo"_s;

} // namespace

// The first row wins: a membership without an end date sorts as '9999' and so comes first, then
// practices still open, then the lowest group. The LEFT JOINs keep a member who has no practice.
std::optional<Record> NoteParcella::leggi(Database &db, const QString &protocollo)
{
    return db.primaRiga(conStudio.arg(u", p.* FROM parcelle p JOIN ragioniere r ON r.cd_matr = p.cd_matr"_s,
                                      u"p.nr_prot"_s, sqlTitoloOnorifico(u"r")),
                        protocollo);
}

std::optional<Record> NoteParcella::iscritto(Database &db, int cdMatr)
{
    return db.primaRiga(conStudio.arg(u"FROM ragioniere r"_s, u"r.cd_matr"_s, sqlTitoloOnorifico(u"r")), cdMatr);
}

void NoteParcella::aggiungi(Database &db, const QVariantMap &valori)
{
    // The check and the insert share one transaction, and a refusal leaves before conferma().
    Transazione transazione(db);
    esigi(!db.esiste(u"SELECT 1 FROM parcelle WHERE nr_prot = ?"_s, valori[u"nr_prot"_s]),
          u"Attenzione! Esiste già una parcella con lo stesso protocollo!\n"
          "Se è di un altro anno, si può scrivere con l'anno, come 12/2027."_s,
          u"nr_prot"_s);
    db.inserisci(u"parcelle"_s, valori);
    transazione.conferma();
}

void NoteParcella::modifica(Database &db, const QString &protocollo, const QVariantMap &cambiati)
{
    // No changes means no statement and no refusal. Otherwise exactly one row must be updated;
    // none means that the note is gone.
    esigi(cambiati.isEmpty() || db.aggiorna(u"parcelle"_s, cambiati, {u"nr_prot = ?"_s, {protocollo}}) == 1,
          u"La parcella è stata cancellata da un altro utente."_s);
}

void NoteParcella::elimina(Database &db, const QString &protocollo)
{
    db.esegui(u"DELETE FROM parcelle WHERE nr_prot = ?"_s, protocollo);
}

bool NoteParcella::iniziaConNumero(const QString &testo)
{
    // "012" and " 7/B" match; "0", "A12" and an empty text do not.
    static const QRegularExpression numero(uR"(^\s*0*[1-9])"_s);
    return numero.match(testo).hasMatch();
}

Condizione NoteParcella::Ricerca::istruzione() const
{
    // WHERE 1 lets each condition be appended in the same way, or none. A member or type of 0 sets
    // no limit; the values travel as parameters beside the text.
    Condizione sql{u"SELECT nr_prot, ds_cognome, ds_ragsoc, nr_parcella, ip_parcella, ds_lavoro FROM parcelle p "
                   "JOIN ragioniere r ON r.cd_matr = p.cd_matr LEFT JOIN tb_lavori l ON l.cd_lavoro = p.cd_lavoro "
                   "WHERE 1"_s,
                   {}};
    if (cdMatr)
        sql += eAnche({u"p.cd_matr = ?"_s, {cdMatr}});
    if (lavoro)
        sql += eAnche({u"p.cd_lavoro = ?"_s, {lavoro}});
    return sql + eNomeIniziaCon(u"ds_ragsoc"_s, committente) + Condizione{u" ORDER BY nr_prot"_s, {}};
}
