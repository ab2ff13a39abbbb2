#pragma once

#include "protocol/service/parties.h"

// Which entries a list of the register prints, and how its subtitle says so.
namespace Protocollo {

// One end of a range of entries. The month only counts in the years that were numbered month by month.
struct Estremo
{
    std::optional<int> anno;
    std::optional<int> mese;
    std::optional<int> numero;
};

// What is empty asks for nothing.
struct SelezioneStampa
{
    QString tipo; // IN, OUT or INT; empty for incoming and outgoing
    QDate dal;
    QDate al;
    Estremo primo;
    Estremo ultimo;
    QString riferimento;
    QString archivio;
    QString parola;
    QVariant idUo;
    QVariantList argomenti; // their keys
    Corrispondente parte; // without a key, all of that letter
    bool conArgomenti = false; // they are printed
};

struct FiltroStampa
{
    Condizione dove; // to append to a WHERE on the register's table
    QStringList descrizione;

    void aggiungi(const Condizione &condizione, const QString &testo);
};

FiltroStampa filtroEstremi(const Estremo &primo, const Estremo &ultimo, int annoNumerazioneUnica);
// With what the user at the desk may see. It names the party, but leaves choosing by it to the rows of the list.
FiltroStampa filtroDi(const Sessione &sessione, const SelezioneStampa &selezione);

} // namespace Protocollo
