#pragma once

#include "core/temporary_files.h"
#include "protocol/service/deposit.h"
#include "protocol/service/entry_key.h"

namespace Protocollo {

// The scanned pages of one entry: JPEG files, numbered from 2026-00-42-001.pic on. The window frmPagine shows them.
class cVekscan
{
public:
    explicit cVekscan(const Sessione &sessione); // of an entry that is not saved yet: they wait in a temporary folder
    cVekscan(const Sessione &sessione, const Chiave &chiave);

    bool Nuovo() const { return m_provvisoria != nullptr; }
    QStringList pagine() const; // their paths, in order
    int NumPagine() const { return int(pagine().size()); }

    void aggiungi(const QImage &pagina);
    void togli(int pagina); // from 0; those after it move up
    void Elimina();
    // Refuses when pages that were scanned are gone. Told that, he goes on with those that are left.
    void riconta();

    // The pages of a new entry under its final number; refuses likewise. After the commit the entry has a cVekscan of
    // its own.
    [[nodiscard]] Deposito Salva(const Chiave &chiave) const;

private:
    const Sessione &m_sessione;
    std::unique_ptr<CartellaProvvisoria> m_provvisoria;
    int m_scansionate = 0; // those that wait in it
    QString m_percorso; // what their names begin with
};

// For an entry that is being given its number: the pages that lie under it are nobody's, unless another entry shares
// their names.
QStringList pagineAbbandonate(const Sessione &sessione, const Chiave &chiave);

// What frmPagine is handed.
struct PagineDaMostrare
{
    cVekscan *pagine = nullptr;
    bool ReadOnly = true;
    QDate DataProtocollo;
};

} // namespace Protocollo
