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
    int numero = 0;

    bool e(QStringView suoTipo, QStringView suoMotivo) const { return tipo == suoTipo && motivo == suoMotivo; }
    bool attesta() const { return e(u"RE", u"P") || e(u"RE", u"A"); }
    bool interrompe() const { return tipo == u"IN" || tipo == u"PD"; }
    bool riprende() const { return e(u"IS", u"RI") || e(u"IS", u"RD"); }
    bool sospesa() const { return tipo == u"PD" || motivo == u"RD"; } // of these two: a suspension, no interruption
    QDate giorno() const { return tipo == u"RE" ? delibera : evento; } // when it happened, whenever it was recorded
};

// An interruption or a suspension. It lasts until the resumption recorded for it; only without one does the next report
// end it, or another of its kind take its place.
struct Pausa
{
    Evento evento;
    QDate dal;
    QDate al; // the first day after it; none while nobody knows
    std::optional<int> ripresa = {}; // the number of the resumption
    bool inCorso = false; // nothing has ended it yet: "al" is what was planned
};

// As they were recorded, by day, each with its own resumption, in whatever order they were entered.
std::vector<Pausa> pauseRegistrate(std::vector<Evento> eventi);
// Those from a day on. None begins before the one before it is over.
std::vector<Pausa> pause(std::vector<Evento> eventi, QDate dal);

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
    QDate inizio = {}; // typed or attested
    QDate inizioQui = {}; // without the time in another order; else the registration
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
