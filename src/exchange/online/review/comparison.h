#pragma once

#include "exchange/online/link/options.h"
#include "exchange/online/link/remote_rows.h"

// A staged change set against the register: the differences that the user decides on, and the rows that they go into.
// It only reads and says nothing, so it can be made again inside a transaction.
namespace Sorvane {

enum class Agg { Si, No, SenzaScelta }; // the last goes with its head, if it has one
enum class Storico { Nessuno, Studio, Residenza, Email, Email2, Pec, Pec2 };

// A row of the register.
struct Destinazione
{
    QString tabella;
    std::optional<Record> attuale = {}; // with its rowid as "riga"; none for a new one
    Valori fissi = {}; // written besides the differences, unless the head is refused
    bool eliminata = false; // whatever the choices
    QString recapito = {}; // of a further address: "01", "02" ...
};

// How a field is listed and decided.
struct Modo
{
    Agg agg = Agg::Si;
    bool capo = false; // refusing it leaves the whole row alone
    Storico storico = Storico::Nessuno;
    std::optional<QString> nuovo = {}; // shown for the register where the row is new; the field is then always listed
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
    QString avvisoTitoli; // told at the opening, and the first of the next
    QStringList cancellazioni; // to be confirmed before it is applied

    // What follows serves the blocks below.
    int aggiungi(const Destinazione &destinazione);
    void elenca(const Differenza &differenza, bool diversa = true);
    void ConfrontaCampo(int dove, const QString &etichetta, const QString &colonna, const QVariant &web,
                        const Modo &modo = {});
    // A row that the member has removed, shown by labels with what they hold.
    void elimina(const QString &tabella, const Record &riga, const std::vector<std::pair<QString, QString>> &campi);
};

// The rows of a list on both sides, paired by their column "chiave".
struct Abbinamento
{
    Abbinamento(const std::vector<Record> &albo, const std::vector<Record> &web);

    struct Voce
    {
        Record web;
        std::optional<Record> albo;
        QString numero; // counts from 1
    };
    std::vector<Voce> voci;
    std::vector<Record> omesse; // of the register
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
