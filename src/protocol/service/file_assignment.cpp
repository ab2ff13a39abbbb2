/*
 * Keeps the files chosen for an entry together with a readable record of the changes, and stores
 * them as link rows. Changes go through impostaCodice and togli, which update the list, the
 * current code and the record together; Carica and Salva exchange the list with the database and
 * refuse contexts where several files are not allowed.
 */
#include "protocol/service/file_assignment.h"

namespace Protocollo {

QString clsFascicolo::Leggi(Database &db, int id)
{
    // 0 stands for no file and needs no query; a key without a row gives a visible text instead of
    // an empty name.
    if (id == 0)
        return {};
    const auto riga = db.primaRiga(u"SELECT ds_fascicolo FROM fascicoli WHERE id_fascicolo = ?"_s, id);
    return riga ? riga->testo(0) : u"<fascicolo inesistente!>"_s;
}

// Assigning a fresh object keeps the database and the mode but resets the rest, the change record
// included.
void clsFascicolo::Clear()
{
    *this = clsFascicolo(*m_db, m_multipli);
}

void clsFascicolo::impostaCodice(int id)
{
    if (id == 0) {
        m_elenco.clear();
        m_codice = 0;
        return;
    }
    // The old file leaves together with its line in the record.
    if (!m_multipli)
        Clear();
    // A file already in the list is neither added nor logged again.
    if (std::ranges::find(m_elenco, id, &Fascicolo::id) != m_elenco.end())
        return;
    m_elenco.push_back({id, Leggi(*m_db, id)});
    m_codice = id;
    m_modifiche += u"Aggiunto Fascicolo ["_s + m_elenco.back().nome + u"]\r\n"_s;
}

void clsFascicolo::togli(int id)
{
    const auto trovato = std::ranges::find(m_elenco, id, &Fascicolo::id);
    if (trovato == m_elenco.end())
        return;
    // The name must be read before the erase, which invalidates the iterator.
    m_modifiche += u"Eliminato Fascicolo ["_s + trovato->nome + u"]\r\n"_s;
    m_elenco.erase(trovato);
    m_codice = 0;
}

void clsFascicolo::controllaMultipli(const Chiave &chiave) const
{
    if (chiave.interno() || !m_multipli)
        throw Rifiuto(u"Attenzione: fascicoli multipli non abilitati in questo contesto!"_s);
}

void clsFascicolo::Carica(const Chiave &chiave)
{
    controllaMultipli(chiave);
    const Condizione dove = chiave.doveConTipo();
    for (const Record &riga :
         m_db->tutte(u"SELECT id_fascicolo FROM prot_reg_fascicoli WHERE "_s + dove.testo, dove.valori))
        impostaCodice(riga.intero(0));
    // Loading goes through impostaCodice, which records each file as added; that is no change by
    // the user.
    m_modifiche.clear();
}

void clsFascicolo::Salva(const Chiave &chiave) const
{
    controllaMultipli(chiave);
    const Condizione dove = chiave.doveConTipo();
    Transazione transazione(*m_db);
    m_db->esegui(u"DELETE FROM prot_reg_fascicoli WHERE "_s + dove.testo, dove.valori);
    // The condition supplies the first four values, so its order must match these columns.
    for (const Fascicolo &fascicolo : m_elenco)
        m_db->esegui(
            u"INSERT INTO prot_reg_fascicoli (anno, mese, id_prot, tipo, id_fascicolo) VALUES (?, ?, ?, ?, ?)"_s,
            dove.valori, fascicolo.id);
    transazione.conferma();
}

} // namespace Protocollo
