#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// Only the newest entry of a sequence can be deleted: its number is then the next to be given.
namespace Protocollo {

// One run of numbers. Month and kind only count before the single numbering.
struct Sequenza
{
    bool interna = false;
    int anno = 0;
    int mese = 0;
    QString tipo;
};

struct Ultimo
{
    Chiave chiave;
    QDate data;
    QString utente;
    QString inserito; // tells it from another that was given the same number after its deletion

    bool operator==(const Ultimo &) const = default;
};
std::optional<Ultimo> CercaUltimo(const Sessione &sessione, const Sequenza &sequenza);

// Refuses an entry of a closed day, and a colleague's where the user may not.
void controllaEliminabile(const Sessione &sessione, const Ultimo &ultimo);
// With its rows, attachments and pages. False, and nothing goes, when it is the newest no longer.
bool eliminaUltimo(const Sessione &sessione, const Sequenza &sequenza, const Ultimo &ultimo);

} // namespace Protocollo
