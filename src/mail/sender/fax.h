#pragma once

#include "core/session.h"

namespace Spedizione {

// Hands documents to the fax server, one fax for each.
class clsMsFax
{
public:
    explicit clsMsFax(const Sessione &sessione);

    QString NomeServer; // "host" or "host:port"; at first that of the settings
    QStringList allegati;
    QString Soggetto;
    QString Destinatario;
    QString NumeroFax;
    bool Copertina = false; // before the first document
    QString Nota; // on the cover

    bool Installato() const;
    void Pulisci();
    // Throws at the first document that is refused; those before it stay submitted.
    void Spedisci() const;
    bool EsisteServer(const QString &nome = {}) const;

private:
    QStringList argomenti(const QString &documento, bool conCopertina) const;

    QString m_programma;
};

} // namespace Spedizione
