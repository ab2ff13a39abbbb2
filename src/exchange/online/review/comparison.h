#pragma once

#include "exchange/online/link/options.h"
#include "exchange/online/publish/known_rows.h"

// A staged change set against the register: the differences that the user decides on, and the rows that they go into.
// It only reads and says nothing, so it can be made again inside a transaction. Where the service has from the member
// what it had been sent, he has changed nothing: there "No" is proposed.
namespace Sorvane {

enum class Agg { Si, No, SenzaScelta }; // the last goes with its head, if it has one
enum class Storico { Nessuno, Studio, Residenza, Email, Email2, Pec, Pec2 };

// A row of the register.
struct Destinazione
{
    QString tabella;
    std::optional<Record> attuale = {}; // with its rowid as "riga"; none for a new one
    Valori fissi = {}; // written also where no difference is accepted, unless the head is refused
    bool eliminata = false; // unless the head is refused
    QString avviso = {}; // to be confirmed before it is deleted
    QString recapito = {}; // of a further address: "01", "02" ...
};

// How a field is listed and decided.
struct Modo
{
    Agg agg = Agg::Si;
    bool capo = false; // refusing it leaves the whole row alone
    Storico storico = Storico::Nessuno;
    std::optional<QString> nuovo = {}; // shown for the register where the row is new; the field is then always listed
    std::optional<QVariant> inviato = {}; // the value last sent to the service, where it is known
};

struct Differenza
{
    QString Campo; // labels repeat: a difference is known by its place in the list
    QString Ravi;
    QString Web;
    int destinazione = 0;
    Modo modo = {};
    QString colonna = {}; // empty: it only informs
    QVariant valore = {};
};

// A row as it was last sent before the change; nothing where nobody noted it.
using Nota = std::optional<Valori>;
std::optional<QVariant> inviato(const Nota &nota, const QString &inLinea);

class Confronto
{
public:
    // Refuses when the change or its member is missing, or the member is another person.
    Confronto(const Sessione &aperta, const Opzioni &concesse, int id);

    const Sessione &sessione;
    const Opzioni opzioni;
    const int IdAggiornamento;
    const Record variazione;
    const int cdMatr;
    const Record iscritto;
    const bool MostraTutti; // the change is closed already: every field is listed

    static constexpr int anagrafica = 0; // the member's own row
    std::vector<Destinazione> destinazioni;
    std::vector<Differenza> differenze;
    std::vector<std::pair<QString, Icona>> avvisi;
    QStringList cancellazioni(const QString &tabella = {}) const; // the warnings of those that are accepted so far

    // What follows serves the blocks below.
    const NoteInLinea note;
    const Nota nota; // of the member's own row
    const bool tuttoInviato; // all that the register has, though nothing of it was ever noted
    bool cambiato(const QString &tabella, const QString &colonna, const QVariant &inviato, const QVariant &web) const;
    int aggiungi(const Destinazione &destinazione);
    void elenca(const Differenza &differenza, bool diversa = true);
    void ConfrontaCampo(int dove, const QString &etichetta, const QString &colonna, const QVariant &web,
                        Modo modo = {});
    // A row that the member has removed, shown by labels with what they hold.
    void elimina(const Destinazione &destinazione, const Nota &nota,
                 const std::vector<std::pair<QString, QString>> &campi);
};

// The rows of a list in the register and online, paired by their column "chiave"; those left over by "numero", where
// they have one. A row of the register that its column "pubblicata" denies never was online.
class Abbinamento
{
public:
    struct Voce
    {
        std::optional<Record> web = {};
        std::optional<Record> albo = {};
        Nota nota = {}; // of one that only the web has, nothing too where it is new
        QString numero = {}; // counts from 1

        bool dellUfficio() const { return albo && nota && nota->isEmpty(); } // it was never sent
    };
    // What was noted of the list stands under the name of its staging table, with those columns as "chiave".
    Abbinamento(const Confronto &confronto, const std::vector<Record> &albo, const std::vector<Record> &web,
                const QString &tabella, const QStringList &chiave,
                const std::function<bool(const Valori &)> &quali = {});

    std::vector<Voce> voci; // what the member has online
    std::vector<Voce> omesse; // what he doesn't, and once had or may have had
};

QString testoCodice(const QString &colonna, const QString &codice); // the code itself, where the column has no words

// The blocks, in their order.
void confrontaContatti(Confronto &confronto);
void confrontaIndirizzi(Confronto &confronto);
void confrontaAbilitazioni(Confronto &confronto);
void confrontaConsensi(Confronto &confronto);
void confrontaTitoli(Confronto &confronto);
void confrontaOccupazioni(Confronto &confronto);
void confrontaAttivita(Confronto &confronto);
void elencaAutocertificazioni(Confronto &confronto);

} // namespace Sorvane
