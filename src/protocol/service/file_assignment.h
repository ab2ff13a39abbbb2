#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

namespace Protocollo {

// The files (fascicoli) that an entry or a document is filed in. CampoFascicoli shows and changes them.
class clsFascicolo
{
public:
    struct Fascicolo
    {
        int id;
        QString nome;
    };

    // A document never has more than one.
    clsFascicolo(Database &db, bool flMultiFascicolo) : m_db(&db), m_multipli(flMultiFascicolo) { }
    static QString Leggi(Database &db, int id); // its name; empty for 0

    bool flMultiFascicolo() const { return m_multipli; }
    const std::vector<Fascicolo> &elenco() const { return m_elenco; }
    int codice() const { return m_codice; } // the current one, 0 for none
    const QString &Modifiche() const { return m_modifiche; } // for the change log, one on each line

    void Clear();
    // Adds it, or puts it in place of the only one; 0 empties the list.
    void impostaCodice(int id);
    void togli(int id);

    // The rows of prot_reg_fascicoli, which only incoming and outgoing entries with several files have.
    void Carica(const Chiave &chiave);
    void Salva(const Chiave &chiave) const;

private:
    void controllaMultipli(const Chiave &chiave) const;

    Database *m_db;
    bool m_multipli;
    std::vector<Fascicolo> m_elenco;
    int m_codice = 0;
    QString m_modifiche;
};

// What frmFascicoli is handed to let the user pick a file, and hands back with the one he picked.
struct SceltaFascicolo
{
    int id_fascicolo = 0;
    bool SoloVisualizzazione = false;
};

} // namespace Protocollo
