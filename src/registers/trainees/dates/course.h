#pragma once

#include "core/session.h"

namespace Tirocinio {

// A row of status_praticante.
struct Evento
{
    QString tipo;
    QString motivo;
    QDate evento = {};
    QDate finale = {};
    QDate delibera = {}; // of a report, the first day of its period
    double giorni = 0;
    int mesi = 0;
    std::optional<QString> sezione = {};

    bool e(QStringView suoTipo, QStringView suoMotivo) const { return tipo == suoTipo && motivo == suoMotivo; }
};

// A degree that he had not yet taken when he was registered.
struct Laurea
{
    bool attesa = false;
    QDate data = {};
};

struct CambioStudio
{
    QDate dal;
    QString nome;
};

// All that the dates of a traineeship follow from.
struct DatiFinePratica
{
    int cdMatr = 0;
    QString nominativo = {};
    QString codiceFiscale = {};
    QString stato = {};
    QDate inizio = {};
    QDate fine = {}; // these two as they are stored
    QDate scadenza = {};
    bool compiuto = false;
    bool esameSuperato = false;
    std::optional<QString> ditta = {}; // its name, when he is not at a professional's office

    Laurea specialistica = {}; // these four in DORVALIS alone
    Laurea triennale = {};
    bool passatoDaB = false;
    bool aDopoB = false;

    std::vector<Evento> eventi = {}; // since he was last registered, as they were recorded
    std::vector<CambioStudio> cambi = {}; // by date
};

// The trainees that a condition on praticante names, by key.
std::vector<DatiFinePratica> LeggiDatiFinePratica(const Sessione &sessione, const Condizione &quali);
std::optional<DatiFinePratica> LeggiDatiFinePratica(const Sessione &sessione, int cdMatr);

// Brings some trainees up to date. They are looked over without the write lock; only those who need it are read again
// and written, in one transaction.
void aggiornaSuperati(const Sessione &sessione, const Condizione &quali,
                      const std::function<bool(const DatiFinePratica &)> &superato,
                      const std::function<void(const DatiFinePratica &)> &aggiorna);

} // namespace Tirocinio
