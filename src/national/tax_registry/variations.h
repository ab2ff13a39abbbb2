#pragma once

#include "national/tax_registry/options.h"

// Years before 2020: the registrations and cancellations of the year, as the file CATORD.
namespace AnagrafeTributaria {

std::vector<Record> variazioni(const Sessione &sessione, const Opzioni &opzioni);

// Writes them into a folder, or on as many diskettes as they need, each time with a summary to print.
class clsVarFloppy
{
public:
    clsVarFloppy(const Sessione &sessione, const Opzioni &opzioni, std::vector<Record> righe);

    int CreaFloppy(const QString &percorso) const; // talks to the user; returns how many diskettes, 1 for a file

private:
    void scrivi(const QDir &cartella, int numero, std::span<const Record> righe) const;
    QVariantMap ente(const QString &invio) const;

    const Sessione &m_sessione;
    const Opzioni m_opzioni;
    const std::vector<Record> m_righe;
    const Record m_ente;
};

} // namespace AnagrafeTributaria
