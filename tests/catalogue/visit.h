#pragma once

#include "catalogue/watch.h"
#include "openings/openings.h"
#include "support/driver.h"
#include "support/flashes.h"

// A user without a script: gives one answer to every question, and notes the errors that are reported to him.
class DialogoDocile : public DialogoProva
{
public:
    void mostra(const QString &testo, Icona icona, const QString &titolo) override;
    Risposta domanda(const QString &, const QString &, std::initializer_list<Risposta> risposte, Icona,
                     std::optional<Risposta>) override;
    std::optional<QString> chiediTesto(const QString &, const QString &, const QString &proposta) override;
    QString apriFile(const QString &, const QString &, const QString &) override { return {}; }
    QString chiediDoveSalvare(const QString &, const QString &partenza, const QString &) override;
    QString scegliCartella(const QString &, const QString &) override { return m_cartella.path(); }

    // Every "save as" is tried first on a file that the office keeps: those of them that were replaced.
    QStringList sostituiti() const;
    // The workbooks that were saved since the last call and that LibreOffice doesn't open.
    QStringList illeggibili() const;

    Cartelle ufficio;
    bool acconsente = true;
    QStringList guasti; // faults of the program: wrong names, wrong SQL
    QStringList errori; // those in the user's own words, except refusals

private:
    QString custodito(const QString &estensione);

    QTemporaryDir m_cartella;
    std::map<QString, QByteArray> m_custoditi;
    bool m_suo = true; // the next file is his own
    int m_domande = 0;
};

// One window, freshly opened on a copy of a sample register.
class Visita
{
public:
    enum Chi { Amministratore, Lettore };
    struct Caso
    {
        const Apertura &apertura;
        QString edizione;
        QString registro;
    };

    Visita(const Caso &caso, Chi chi);
    ~Visita();

    // Does something as the user; whatever window it opens is closed again.
    void agisci(const std::function<void()> &azione);

    bool tieneUnBlocco();

    const Caso caso;
    const Chi chi;
    DialogoDocile dialogo;
    Campione prova;
    std::optional<Vedetta> vedetta;
    Lampi lampi;
    std::optional<Pilota> pilota; // none when he may not open it
};
