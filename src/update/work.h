#pragma once

#include "platform/database/database.h"

namespace Aggiornamento {

// The log of an update.
struct Riepilogo
{
    std::function<void(const QString &testo, bool nuovaRiga)> ScriviRiepilogo;

    void riga(const QString &testo = {}) const { ScriviRiepilogo(testo, true); }
    void segue(const QString &testo) const { ScriviRiepilogo(testo, false); }
};

// The update of one register, as its steps see it.
struct Lavoro
{
    Database &db;
    Database &riferimento;
    QString applicazione;
    const Riepilogo &riepilogo;
    std::function<void()> prosegui = [] {}; // between two phases: throws Interrotto once the user has stopped it

    bool per(const QStringList &applicazioni) const { return applicazioni.contains(applicazione, Qt::CaseInsensitive); }
    bool soloUnaFunzione() const;
    bool conSorvane() const; // the online service is on
    // Runs a step that the update can do without, and returns its error. Trouble with the file or the disk is thrown,
    // as is the user's stop.
    std::optional<ErroreDatabase> tenta(const std::function<void()> &passo) const;
};

// Any error with a number: 0 when it is not the database's.
ErroreDatabase conNumero(const std::exception &errore);

// The settings of a register of any age. Nothing without the row, which is not the same as Null.
std::optional<QVariant> LeggiVekGenerali(Database &db, QStringView nome);
bool EsisteInVekGenerali(Database &db, QStringView nome);
// Without a note the row keeps its own.
void ScriviVekGenerali(Database &db, QStringView nome, const QString &valore, const QString &nota = {});
QString testoVekGenerali(Database &db, QStringView nome); // trimmed; empty without the row

} // namespace Aggiornamento
