#pragma once

#include "core/session.h"

// What the user should know when he opens the program. Features enter their notices beside their code:
//
//   const Avvisi::Voce avviso([](const Sessione &sessione) { return scadenze(sessione.db); });
class Avvisi
{
public:
    using Testo = std::function<QString(const Sessione &)>; // "" nothing to say
    struct Voce
    {
        explicit Voce(Testo testo) { voci().push_back(std::move(testo)); }
    };

    // All texts, one below the other. An error in one is a notice too.
    static QString raccogli(const Sessione &sessione);

private:
    static std::vector<Testo> &voci();
};

// An entry of the main window that may call for attention: checks that are overdue, data that wait online. Features
// enter it under the entry's name:
//
//   const SegnaleMenu segnale(u"Sorvane", [](const Sessione &sessione) { return statoServizio(sessione); });
class SegnaleMenu
{
public:
    struct Stato
    {
        bool abilitata = true;
        bool daVedere = false;
        QString suggerimento;
    };
    using Controllo = std::function<Stato(const Sessione &)>;

    SegnaleMenu(const char16_t *voce, Controllo controllo);
    static Stato di(const Sessione &sessione, const QString &voce);

private:
    static std::map<QString, Controllo> &controlli();
};
