#pragma once

#include "platform/database/condition.h"
#include "platform/database/errors.h"
#include "platform/database/prepared.h"

struct sqlite3;

// Any value a statement takes: texts, numbers, dates, amounts, a Condizione's list of values, nullptr for Null.
class Parametri
{
public:
    template<class... V> explicit Parametri(const V &...valori) { (aggiungi(valori), ...); }
    QVariantList valori() const { return QVariantList(m_valori.begin(), m_valori.end()); }
    std::span<const QVariant> suPosto() const { return m_valori; }

private:
    void aggiungi(std::nullptr_t) { m_valori << QVariant(); }
    void aggiungi(const QVariantList &lista)
    {
        for (const QVariant &valore : lista)
            aggiungi(valore);
    }
    void aggiungi(const QVariantMap &valori) // in the order of their names
    {
        for (const QVariant &valore : valori)
            aggiungi(valore);
    }
    void aggiungi(const QVariant &valore);
    void aggiungi(bool valore) { m_valori << int(valore); }
    void aggiungi(Euro valore) { m_valori << QVariant::fromValue(valore); } // each engine has its own unit
    void aggiungi(QDate valore) { m_valori << (valore.isValid() ? valore.toString(Qt::ISODate) : QVariant()); }
    void aggiungi(const QDateTime &valore)
    {
        m_valori << (valore.isValid() ? valore.toString(u"yyyy-MM-dd HH:mm:ss"_s) : QVariant());
    }
    template<class T> void aggiungi(const std::optional<T> &valore) { valore ? aggiungi(*valore) : aggiungi(nullptr); }
    template<class T>
    requires(!std::is_same_v<T, bool> && std::is_constructible_v<QVariant, T>) void aggiungi(const T &valore)
    {
        m_valori << QVariant(valore);
    }

    QVarLengthArray<QVariant, 12> m_valori; // mostly without asking for memory
};

// An empty text as Null, for columns where "not given" is Null.
inline QVariant testoONull(const QString &testo)
{
    return testo.isEmpty() ? QVariant() : QVariant(testo);
}

// The rows of a running select: for (const Riga &riga : db.righe(...)).
class Righe
{
public:
    explicit Righe(IstruzioniPronte::Presa istruzione) : m_istruzione(std::move(istruzione)), m_riga(*m_istruzione) { }
    Righe(const Righe &) = delete;

    class Iteratore
    {
    public:
        explicit Iteratore(Righe *righe) : m_righe(righe) { ++*this; }
        const Riga &operator*() const { return m_righe->m_riga; }
        Iteratore &operator++()
        {
            if (!m_righe->avanti())
                m_righe = nullptr;
            return *this;
        }
        bool operator!=(std::default_sentinel_t) const { return m_righe != nullptr; }

    private:
        Righe *m_righe;
    };
    Iteratore begin() { return Iteratore(this); }
    std::default_sentinel_t end() const { return {}; }

    bool avanti() { return m_istruzione->avanti(); }
    const Riga &riga() const { return m_riga; }
    const Colonne &colonne() const { return m_riga.colonne(); }

private:
    IstruzioniPronte::Presa m_istruzione;
    Riga m_riga;
};

// Who works here: the names that others read when they are refused.
struct Postazione
{
    QString utente;
    QString macchina = QSysInfo::machineHostName();
};

class Blocchi;

// One connection to one SQLite file, with others attached to it, or to a server through ODBC.
class Database
{
public:
    enum Apertura { SoloEsistente, CreaSeManca, SolaLettura };

    explicit Database(const QString &percorso, Apertura apertura = SoloEsistente);
    // A server keeps amounts in euros: give and read them as Euro. Gives up when it does not let us in within the time.
    static std::unique_ptr<Database> odbc(const QString &connessione,
                                          std::chrono::seconds attesa = std::chrono::seconds(15));
    Database(const Database &) = delete;
    ~Database();

    const QString &percorso() const { return m_percorso; }
    const Postazione &postazione() const { return m_postazione; }
    void impostaPostazione(const Postazione &postazione) { m_postazione = postazione; }

    template<class... V> Righe righe(const QString &sql, const V &...valori)
    {
        return Righe(avvia(sql, Parametri(valori...)));
    }
    template<class... V> std::optional<Record> primaRiga(const QString &sql, const V &...valori)
    {
        Righe trovate = righe(sql, valori...);
        return trovate.avanti() ? std::optional<Record>(trovate.riga()) : std::nullopt;
    }
    template<class... V> std::vector<Record> tutte(const QString &sql, const V &...valori)
    {
        std::vector<Record> risultato;
        for (const Riga &riga : righe(sql, valori...))
            risultato.emplace_back(riga);
        return risultato;
    }
    // The first column of the first row; Null without rows.
    template<class... V> QVariant valore(const QString &sql, const V &...valori)
    {
        Righe trovate = righe(sql, valori...);
        return trovate.avanti() ? trovate.riga().valore(0) : QVariant();
    }
    template<class... V> bool esiste(const QString &sql, const V &...valori) { return righe(sql, valori...).avanti(); }

    // Runs a statement and returns how many rows it changed.
    template<class... V> int esegui(const QString &sql, const V &...valori)
    {
        const IstruzioniPronte::Presa istruzione = avvia(sql, Parametri(valori...));
        istruzione->avanti();
        return istruzione->cambiate();
    }
    // Several statements without parameters, separated by semicolons.
    void eseguiTutti(const QString &sql);
    // The key that the last insert gave to a counter.
    qint64 ultimaChiave() const;

    // Inserts a row from column names and values. The names come from the code, never from outside.
    void inserisci(const QString &tabella, const QVariantMap &valori);
    // Changes the rows that the condition names; returns how many.
    int aggiorna(const QString &tabella, const QVariantMap &valori, const Condizione &dove);

    void allega(const QString &nome, const QString &percorso);
    void stacca(const QString &nome);
    // A stored query: a temporary view of this connection.
    void creaVista(const QString &nome, const QString &sql);
    void eliminaVista(const QString &nome);
    // Drops a temporary table. While a query of this connection still runs that is refused: then it is only emptied,
    // and goes with the connection.
    void scarta(const QString &tabella) noexcept;

    bool esisteTabella(const QString &nome); // table or view, attached files included
    bool esisteColonna(const QString &tabella, const QString &colonna);
    QStringList colonne(const QString &tabella);

    bool inTransazione() const { return m_profondita > 0; }
    sqlite3 *maniglia() const { return m_motore; } // the engine's own handle; none for a server
    const std::shared_ptr<Blocchi> &blocchi(); // for BloccoRecord

private:
    friend class Transazione;

    explicit Database(std::unique_ptr<Connessione> connessione);
    IstruzioniPronte::Presa avvia(const QString &sql, const Parametri &parametri);
    QString citato(const QString &nome) const;
    const QString &inserimento(const QString &tabella, const QVariantMap &valori);

    QString m_percorso;
    Postazione m_postazione;
    std::unique_ptr<Connessione> m_connessione;
    sqlite3 *m_motore = nullptr;
    IstruzioniPronte m_pronte;
    struct Inserimento
    {
        QString tabella;
        QStringList colonne;
        QString sql;
    };
    std::unordered_map<size_t, Inserimento> m_inserimenti; // the text for each table and set of columns
    std::shared_ptr<Blocchi> m_blocchi; // made with the first lock
    int m_profondita = 0;
};

// Everything written in its lifetime lands together with conferma(), or not at all. The outermost one takes the write
// lock at once, so ask every question before; inner ones are savepoints.
class Transazione
{
public:
    explicit Transazione(Database &db);
    Transazione(const Transazione &) = delete;
    ~Transazione();
    void conferma();

private:
    Database &m_db;
    int m_livello;
    bool m_aperta = true;
};
