#pragma once

#include "exchange/online/link/service.h"

// What a synchronisation hands to the features that stand beside it.
namespace Sorvane {

// Which of the service's sites takes photos and logins; the internal ones are the support's.
enum class Sito { Pubblico, Interno, Interno2 };

// The exchange of photos, for the length of one run. It connects when it first needs to and disconnects when it goes.
// The first two refuse with the cause: it belongs to that person, and there may be hundreds.
class ScambioFoto
{
public:
    virtual ~ScambioFoto() = default;

    virtual void ScaricaFoto(const QString &classe, int cdMatr, const QString &FileFotoAggiornata) = 0;
    virtual void PubblicaFoto(const QString &classe, int cdMatr, int idRemoto, const QString &prefisso) = 0;
    virtual void EliminaFotoRemota(int idRemoto, const QString &prefisso) = 0;
};

// The new self-certifications of a member whose change is being fetched.
struct AutocertificazioniLette
{
    int quante = 0;
    // Marks them as fetched, inside the service's transaction; what he has sent since then is still to be fetched.
    std::function<void()> segna = {};
    // Runs inside the register's transaction, so without a question or the link. Returns the text of differences.
    std::function<QString(int IdAggiornamento)> scrivi = {};
};

// What is missing here is left alone on the service.
struct Estensioni
{
    std::function<std::unique_ptr<ScambioFoto>(const clsSorvane &)> foto = {};
    // Reads the forms, and may ask: nothing of the service is locked yet. Refuses by throwing.
    std::function<AutocertificazioniLette(const clsSorvane &, int IDAnagrafica, int cdMatr)> ImportaAutocertificazioni =
        {};
};

} // namespace Sorvane
