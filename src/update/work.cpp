/*
 * Gives the steps of an update what they share: a way for an optional step to fail without ending
 * the whole, and the VekGenerali settings by name. All reads go through LeggiVekGenerali, so a
 * missing table, a missing row and the case of the name are dealt with there alone.
 */
#include "update/work.h"

#include "core/edition.h"
#include "core/setting_names.h"
#include "platform/values/long_work.h"

#include <sqlite3.h>

namespace Aggiornamento {

bool Lavoro::soloUnaFunzione() const
{
    return Edizione::soloUnaFunzione(applicazione.toUpper());
}

bool Lavoro::conSorvane() const
{
    return !soloUnaFunzione() && testoVekGenerali(db, Impostazioni::Sorvane.nome).toDouble() > 0;
}

std::optional<ErroreDatabase> Lavoro::tenta(const std::function<void()> &passo) const
{
    try {
        passo();
        return std::nullopt;
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &errore) {
        // The numbered copy serves for the test and the return; the bare throw below passes on the
        // original exception.
        const ErroreDatabase numerato = conNumero(errore);
        // When the engine has undone the whole transaction, what followed would be written without it.
        const bool annullata = db.inTransazione() && sqlite3_get_autocommit(db.maniglia());
        if (annullata || QList{3026, 3027, 3043, 3343}.contains(numerato.numero()))
            throw;
        return numerato;
    }
}

ErroreDatabase conNumero(const std::exception &errore)
{
    const auto *database = dynamic_cast<const ErroreDatabase *>(&errore);
    return ErroreDatabase(database ? database->numero() : 0, QString::fromUtf8(errore.what()));
}

std::optional<QVariant> LeggiVekGenerali(Database &db, QStringView nome)
{
    if (!db.esisteTabella(u"VekGenerali"_s))
        return std::nullopt;
    // A row whose Valore is Null gives an optional that holds a null QVariant, so
    // EsisteInVekGenerali still finds it.
    const auto riga = db.primaRiga(u"SELECT Valore FROM VekGenerali WHERE Nome = ? COLLATE NOCASE"_s, nome.toString());
    return riga ? std::optional(riga->valore(0)) : std::nullopt;
}

bool EsisteInVekGenerali(Database &db, QStringView nome)
{
    return LeggiVekGenerali(db, nome).has_value();
}

void ScriviVekGenerali(Database &db, QStringView nome, const QString &valore, const QString &nota)
{
    // Unlike reading, this needs the table to be there and a unique key on Nome, or ON CONFLICT is
    // an error.
    db.esegui(u"INSERT INTO VekGenerali (Nome, Valore, note) VALUES (?, ?, ?) "
              "ON CONFLICT (Nome) DO UPDATE SET Valore = excluded.Valore, note = COALESCE(excluded.note, note)"_s,
              nome.toString(), valore, testoONull(nota));
}

QString testoVekGenerali(Database &db, QStringView nome)
{
    return LeggiVekGenerali(db, nome).value_or(QVariant()).toString().trimmed();
}

} // namespace Aggiornamento
