#pragma once

#include "core/session.h"

namespace Spedizione {

// The letters of the column TIPO.
namespace Canale {
constexpr char16_t Email = u'E';
constexpr char16_t Pec = u'C';
constexpr char16_t Fax = u'F';
constexpr char16_t Etichetta = u'P';
constexpr char16_t NonTrovato = u'N'; // the recipient's record is gone
// Only handed over: the recipient's record decides.
constexpr char16_t EmailOPec = u'T';
constexpr char16_t Automatico = u'A';
} // namespace Canale

struct Destinatario
{
    QString classe; // C, P, S, E, G, A; D a correspondent of the protocol; X an address without a record
    int id = 0;
    QString nome;
    QChar canale;
    QString indirizzo = {}; // only of those without a record
    QString parametri = {}; // for a report that is generated for him
    QStringList documenti = {}; // files made for him alone, by a letter
    bool automatico = false; // queued by a letter: he gets a message of his own
};

// The recipients that this workstation is about to write to: either those handed over last, or the "recent" ones that
// earlier hand-overs left unsent.
//
//   Coda(sessione).consegna(destinatari);
//   Catalogo::apri(sessione, u"frmVekMailFax"_s, {.operazione = u"C"_s}, this); // with the channel
class Coda
{
public:
    enum Tabella { tmpMailFax, tmppf }; // of frmVekMailFax and of frmSpedizione

    explicit Coda(const Sessione &sessione, Tabella tabella = tmpMailFax, bool recenti = false);

    const Sessione &sessione() const { return *m_sessione; }
    Tabella tabella() const { return m_tabella; }
    bool recenti() const { return m_recenti; }
    Coda lotto(bool recenti) const;

    // A new list; what was there becomes recent.
    void consegna(const std::vector<Destinatario> &destinatari) const;
    void aggiungi(const std::vector<Destinatario> &destinatari) const;
    void accantona() const;

    // These work on its own rows only, narrowed by the condition.
    Condizione selezione(const QString &colonne, const Condizione &quali = {}) const;
    std::vector<Record> righe(const QString &colonne, const Condizione &quali = {}) const;
    int conta(const Condizione &quali = {}) const;
    void aggiorna(const QVariantMap &valori, const Condizione &quali = {}) const;
    void elimina(const Condizione &quali = {}) const;

    struct Totali
    {
        QMap<QChar, int> perCanale;
        QMap<QString, int> perClasse;
        int righe = 0;
    };
    Totali totali() const;

private:
    QString nome() const;
    Condizione dove(const Condizione &quali) const;

    const Sessione *m_sessione;
    Tabella m_tabella;
    bool m_recenti;
};

Condizione diCanale(const QString &canali); // "EC"
Condizione laRiga(qint64 id);
// TIPO and the four ticks that show it.
QVariantMap colonneDelCanale(QChar canale);

// What frmVekMailFax may be opened with: a report to generate for each recipient.
struct ReportDaAllegare
{
    QString percorso;
};

} // namespace Spedizione
