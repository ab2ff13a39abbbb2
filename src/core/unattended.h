#pragma once

#include "core/session.h"

// Nobody sits at the desk: what the program has to say goes to the run log, and every question is answered with No.
class DialogoAutomatico : public Dialogo
{
public:
    explicit DialogoAutomatico(const QString &fileLog) : m_file(fileLog) { }

    // What was said so far.
    const QString &registro() const { return m_registro; }

    void mostra(const QString &testo, Icona icona = {}, const QString &titolo = {}) override;
    Risposta domanda(const QString &testo, const QString &titolo, std::initializer_list<Risposta> risposte, Icona icona,
                     std::optional<Risposta>) override;
    std::optional<QString> chiediTesto(const QString &testo, const QString &, const QString &) override;
    std::optional<QString> chiediPassword(const QString &testo, const QString &) override;
    QString apriFile(const QString &titolo, const QString &, const QString &) override;
    QString chiediDoveSalvare(const QString &titolo, const QString &, const QString &) override;
    QString scegliCartella(const QString &titolo, const QString &) override;

private:
    QString m_file;
    QString m_registro;
};

// The work of the unattended mode, in its order. Features enter their tasks beside their code:
//
//   const CompitoAutomatico compito(Turno::Sincronizzazione, [](const Sessione &sessione) { pubblica(sessione); });
enum class Turno {
    NuovoGiorno, // always, and nothing else when it fails
    Sincronizzazione,
};

class CompitoAutomatico
{
public:
    using Lavoro = std::function<void(const Sessione &)>;
    CompitoAutomatico(Turno turno, Lavoro lavoro);

    // The mail that ends a run.
    struct Rapporto
    {
        int idAccount = 0;
        QString indirizzo;
        QString oggetto;
        QString testo;
    };
    using Invio = std::function<void(const Sessione &, const Rapporto &)>;
    explicit CompitoAutomatico(Invio invio);
};

// What time has changed since the last day on which somebody worked here: the first program of a day does it too, where
// no unattended run has. Costs nothing once it is done.
void svolgiNuovoGiorno(const Sessione &sessione);
// Runs the tasks that the setting AggiornamentiAutomatici names and mails the run log.
void eseguiAggiornamentiAutomatici(const Sessione &sessione, const DialogoAutomatico &dialogo);
