#pragma once

#include "core/session.h"

// The events of a professional company: application (DI), registration (IS) or refusal (DR), suspension (SO) and its
// end (TS), cancellation (CA). They alone write the company's status, iter, number and date of registration.
namespace Stp {

Condizione elenco(int gruppo); // in their order, with the texts Evento, Motivo and OrdineExt

// What has happened so far.
struct Storia
{
    static Storia di(Database &db, int gruppo);

    int gruppo = 0;
    std::vector<Record> eventi;

    int progressivo() const { return eventi.empty() ? 0 : eventi.back().intero(u"Progressivo"); }
    bool ammette(const QString &evento) const; // as the next one
    bool inSequenza() const;
    bool conIterEsterni() const;
    QString ultimoEvento() const; // in words
};

// The columns of the next event, as far as they follow from those before it.
QVariantMap proposta(Database &db, const Storia &storia, const QString &evento);
// Refuses, or asks the user; the event has all its columns.
void controlla(const Sessione &sessione, const Storia &storia, const QVariantMap &evento);

// Each refuses when the history is no longer the one that was read. Only the last event can be changed or deleted.
void aggiungi(const Sessione &sessione, const Storia &storia, const QVariantMap &evento);
void modifica(const Sessione &sessione, const Storia &storia, const QVariantMap &cambiati);
void elimina(const Sessione &sessione, const Storia &storia);

} // namespace Stp
