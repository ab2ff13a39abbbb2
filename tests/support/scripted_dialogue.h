#pragma once

#include "ui/dialogue.h"

// The user of a test: answers what the script says, remembers what he was told. A question without an answer fails.
class DialogoProva : public Dialogo
{
public:
    void rispondi(Risposta risposta) { m_risposte.push_back(risposta); }
    void scrivi(const QString &testo) { m_testi.push_back(testo); } // for text boxes and file choices
    void impostaAdesso(const QDateTime &adesso) { m_adesso = adesso; }

    // The texts since the last call, boxes and questions in their order.
    QStringList detti() { return std::exchange(m_detti, {}); }
    QStringList documenti() { return std::exchange(m_documenti, {}); } // opened since the last call
    Risposta predefinita() const { return m_predefinita; } // of the last question
    bool finito() const { return m_risposte.empty() && m_testi.empty(); }

    void mostra(const QString &testo, Icona, const QString &) override { m_detti << testo; }
    Risposta domanda(const QString &testo, const QString &, std::initializer_list<Risposta>, Icona,
                     std::optional<Risposta>) override;
    std::optional<QString> chiediTesto(const QString &testo, const QString &, const QString &) override;
    std::optional<QString> chiediPassword(const QString &testo, const QString &titolo) override
    {
        return chiediTesto(testo, titolo, {});
    }
    QString apriFile(const QString &titolo, const QString &, const QString &) override { return file(titolo); }
    QString chiediDoveSalvare(const QString &titolo, const QString &, const QString &) override { return file(titolo); }
    QString scegliCartella(const QString &titolo, const QString &) override { return file(titolo); }
    void mostraDocumento(const QString &percorso) override { m_documenti << percorso; }
    QDateTime adesso() const override { return m_adesso; }

    // The desk has two printers, "Laser" (the default one) and "Tesserini", unless the test says otherwise. What they
    // print becomes a PDF file.
    struct Stampato
    {
        QString stampante;
        QString pdf;
    };
    void impostaStampanti(const QStringList &nomi) { m_stampanti = nomi; }
    std::vector<Stampato> stampati() { return std::exchange(m_stampati, {}); } // since the last call
    QStringList stampanti() const override { return m_stampanti; }
    QString stampantePredefinita() const override { return m_stampanti.value(0); }

    // Answered with scrivi(): "Carlito,12", "#336699", or a null text for giving up.
    std::optional<QFont> scegliCarattere(const QFont &) override;
    std::optional<QColor> scegliColore(const QColor &) override;
    void copiaFile(const QStringList &percorsi) { m_fileCopiati = percorsi; }
    QStringList fileCopiati() const override { return m_fileCopiati; }
    // Nobody waits: the clock moves on.
    void attendi(std::chrono::milliseconds durata) override { m_adesso = m_adesso.addMSecs(durata.count()); }

private:
    std::unique_ptr<QPrinter> collegaStampante(const QString &nome) override;
    void mostraAvviso(const QString &) override { } // a test reads avvisi()
    QString file(const QString &titolo);

    std::vector<Risposta> m_risposte;
    std::vector<QString> m_testi;
    Risposta m_predefinita = Risposta::Ok;
    QStringList m_detti;
    QStringList m_documenti;
    QStringList m_fileCopiati;
    QStringList m_stampanti{u"Laser"_s, u"Tesserini"_s};
    std::vector<Stampato> m_stampati;
    QDateTime m_adesso{QDate(2026, 3, 16), QTime(10, 30)};
};
