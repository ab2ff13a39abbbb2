#pragma once

#include "core/session.h"

// Documents that a person declared himself at his registration, and that their issuers are asked to confirm.
namespace Autocert {

enum class Ente { Comune, Istituto, Casellario };

// Its place among a register's documents is the number in the columns allegato_, dt_notifica_ and dt_consegna_.
struct Documento
{
    QString didascalia;
    QString voceMenu;
    Ente ente;
    QString colonna; // of a check: names the body that confirms it
    QString etichettaEnte;
    QString modello;
    QString descrizione = didascalia; // in the letter
    QString richiesto = didascalia; // in the window that prints it for many
};

// Members and trainees differ in this alone.
struct Registro
{
    bool praticanti;
    Area area;
    QString tabella;
    QString persone;
    QString suffisso; // of its windows' names
    std::vector<Documento> documenti;

    int quanti() const { return int(documenti.size()); }
    const Documento &documento(int indice) const { return documenti.at(size_t(indice)); }
    // The checks, each with riga and what letters say of its person; conditions follow with eAnche.
    Condizione controlli() const;
};
const Registro &iscritti();
const Registro &praticanti();

inline QString colonna(QStringView prefisso, int documento)
{
    return prefisso.toString() + QString::number(documento);
}

// Which of a register's people are meant.
struct Ambito
{
    const Registro &registro;
    bool elencoSpeciale = false;
    int nrAlbo = 0; // 0: the college keeps only one

    Condizione controlli() const;
    QString dove() const; // "all'albo"
};

struct Ricerca
{
    enum Stato { Tutti, DaInviare, Inviate, InCorso, Conclusa };
    QString cognome;
    QString nome;
    QString protocollo;
    Stato stato = Tutti;
};
Condizione cerca(const Ambito &ambito, const Ricerca &ricerca);

// Refuses when it is gone: its place may be another person's by now.
Record leggi(Database &db, const Registro &registro, qint64 riga, int cdMatr);
// What was changed, and the two flags that follow from the dates.
void salva(Database &db, const Registro &registro, Record &letto, const QVariantMap &cambiati);
void impostaFineGestione(Database &db, const Registro &registro, const Record &controllo, bool conclusa);

// The bodies that have a notice to get for a document: nome, and of an institute citta.
std::vector<Record> entiInAttesa(Database &db, const Ambito &ambito, int documento);
std::vector<Record> inAttesa(Database &db, const Ambito &ambito, int documento, const QString &ente);
// Dates these documents of exactly these checks, where they have no date yet.
void segnaNotificati(Database &db, const Registro &registro, const std::vector<Record> &controlli,
                     const QList<int> &documenti, QDate giorno);

// How the checks of the Ravi, the Elenco Speciale or the trainees stand.
struct Situazione
{
    int inCorso = 0;
    int daInviare = 0;
    int scadute = 0;
};
Situazione situazione(Database &db, const Ambito &ambito, QDate oggi);
Condizione daInviare(const Ambito &ambito); // scadenza, cognome, nome

} // namespace Autocert
