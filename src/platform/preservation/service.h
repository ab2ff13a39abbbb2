#pragma once

#include "platform/values/error.h"

// What the program asks of a preservation service. No provider's own dialect is spoken: who connects one puts a gateway
// at the address, which must be https and takes the login as HTTP Basic.
//
//   POST address/pacchetti?prova=0&firmato=0&formato=PADES     the zip, as application/zip
//   GET  address/documenti?prova=0&ente=ENTE1&ricerca=...
//
// Both answer 2xx and {"id": "..."}, or another status and {"errore": "..."}. 503 says that the service is not active;
// a package that it holds already is answered with "documento già presente ... id pacchetto: X. id documento: Y".
namespace Conservazione {

class ErroreServizio : public Errore
{
public:
    ErroreServizio(int numero, const QString &descrizione)
        : Errore(u"Errore : %1 %2"_s.arg(QString::number(numero), descrizione)),
          numero(numero),
          descrizione(descrizione)
    {
    }

    bool nonAttivo() const { return numero == 503; }
    QString pacchettoPresente() const; // its identifier, when that is the complaint

    const int numero; // the HTTP status; below 100, libcurl's code for a request that got no answer
    const QString descrizione;
};

bool indirizzoValido(const QString &indirizzo);

// Neither call returns an empty identifier. Meanwhile the windows keep painting, but take no input.
struct Servizio
{
    QString indirizzo;
    QString utente;
    QString password;
    bool prova = false; // nothing is to be preserved

    // The service signs it in that format, when one is named.
    QString versa(const QString &zip, bool firmato, const QString &formatoFirma) const;
    QString RecuperaIdDoc(const QString &codiceEnte, const QString &Ricerca) const;
};

} // namespace Conservazione
