#pragma once

#include "support/scripted_dialogue.h"

// The user of a script: answers as it says, else as the program proposes, and tells all that she gets to see.
class Segretaria : public DialogoProva
{
public:
    explicit Segretaria(const QString &cartella) : m_cartella(cartella) { } // with its slash: gets the papers

    static const QHash<QString, Risposta> &risposte(); // as a script calls them
    void risponde(Risposta risposta) { m_risposte << risposta; }
    void digita(const QString &testo) { m_testi << testo; }
    bool dimentica(); // answers that nobody asked for; False when there were none

    // Long lists and papers are told in part.
    void racconta(const QString &titolo, const QStringList &righe = {});
    void legge(const QString &carta); // a file of the folder
    void prende(const QString &file, const QString &nome); // ... copied into it
    // Whether what she has seen since the last action began says that.
    void agisce() { m_visto.clear(); }
    bool haVisto(const QString &parole) const;
    // Each word whole, and an amount, too: 300,00 is not in 1.300,00. " ... " stands for anything on the same line.
    static bool siLegge(const QString &testo, const QString &parole);

    void mostra(const QString &testo, Icona, const QString &) override { racconta(testo); }
    Risposta domanda(const QString &testo, const QString &, std::initializer_list<Risposta> possibili, Icona,
                     std::optional<Risposta> predefinita) override;
    std::optional<QString> chiediTesto(const QString &testo, const QString &, const QString &proposto) override;
    QString apriFile(const QString &titolo, const QString &proposto, const QString &) override;
    QString chiediDoveSalvare(const QString &titolo, const QString &proposto, const QString &tipi) override
    {
        return apriFile(titolo, proposto, tipi);
    }
    QString scegliCartella(const QString &, const QString &) override { return m_cartella; }
    void mostraDocumento(const QString &percorso) override { prende(percorso, QFileInfo(percorso).fileName()); }

private:
    const QString m_cartella;
    QList<Risposta> m_risposte;
    QStringList m_testi;
    QString m_visto;
};
