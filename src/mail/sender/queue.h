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

// A list of recipients that this workstation is about to write one message to. Each hand-over makes one; those that
// earlier ones left unsent are "recent", each with its own message. As among the messages sent, who may not see the
// protocol finds only his own.
//
//   Coda(sessione).consegna(destinatari);
//   Catalogo::apri(sessione, u"frmVekMailFax"_s, {.operazione = u"C"_s}, this); // with the channel
class Coda
{
public:
    enum Tabella { tmpMailFax, tmppf }; // of frmVekMailFax and of frmSpedizione; both lie in the same file

    // The list handed over last, unless another one is named.
    explicit Coda(const Sessione &sessione, Tabella tabella = tmpMailFax, qint64 elenco = 0);

    const Sessione &sessione() const { return *m_sessione; }
    Tabella tabella() const { return m_tabella; }
    qint64 elenco() const { return m_elenco; } // 0 before anything was handed over
    bool recente() const;
    // ID, Oggetto, "Data Emissione", "Ora Emissione" and destinatari of those that still have somebody, newest first.
    Condizione recenti() const;

    // This becomes a new list, and what was there recent.
    void consegna(std::vector<Destinatario> destinatari);
    void aggiungi(const std::vector<Destinatario> &destinatari);
    void accantona() const;
    void eliminaRecenti() const;
    // Lists that everybody has left, and recipients whose records are gone. Not while a window shows one.
    void eliminaFiniti() const;

    // For the QTemporaryDir that becomes its "Cartella", and lasts as long as the list.
    QString modelloCartella() const;
    // What was last written to all of them: a row with the columns of the message.
    std::optional<Record> messaggio() const;
    void scrivi(const QVariantMap &messaggio) const;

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
    Condizione suoiElenchi() const;
    Condizione elenchiInVista() const; // by this user
    Condizione dove(const Condizione &quali) const;

    const Sessione *m_sessione;
    Tabella m_tabella;
    qint64 m_elenco;
};

// A list waits, and the key of a recipient's record may have passed to another since he was deleted. Whether the name
// in the list and that of the record, or a part of it, are one.
bool eAncoraLui(const QString &nellElenco, const QString &inArchivio);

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
