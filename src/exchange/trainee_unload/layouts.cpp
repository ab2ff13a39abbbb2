/*
 * Stores named choices of boxes in ScaricoDati, one row for each name, with the ticked boxes as a
 * text of tags. Writing and reading both walk through offerte(), which ties each tag to its box,
 * so changing a tag there makes saved layouts lose that box.
 */
#include "exchange/trainee_unload/layouts.h"

#include "exchange/unload/layout_names.h"

namespace Scarico::Prat::Prospetti {
namespace {

const QString fineRiga = u"\r\n"_s;

QString ParametriProspetto(const Caselle &spuntate)
{
    // The tags follow the order of offerte(), and each ends with the separator, the last included.
    // No ticks give an empty text.
    QString parametri = u""_s;
    for (const Offerta &offerta : offerte()) {
        if (spuntate.contains(offerta.casella))
            parametri += offerta.tag.toString() + fineRiga;
    }
    return parametri;
}

} // namespace

QStringList nomi(Database &db)
{
    QStringList nomi;
    for (const Riga &riga :
         db.righe(u"SELECT NomeProspetto FROM ScaricoDati WHERE NomeProspetto <> '' ORDER BY NomeProspetto"_s))
        nomi << riga.testo(0);
    return nomi;
}

std::optional<Caselle> leggi(Database &db, const QString &nome)
{
    const auto riga = db.primaRiga(u"SELECT Parametri FROM ScaricoDati WHERE NomeProspetto = ?"_s, nome);
    if (!riga)
        return {};
    // The closing separator leaves an empty last piece, and tags that are no longer offered are
    // simply not looked up.
    const QStringList salvate = riga->testo(0).split(fineRiga);
    Caselle spuntate;
    for (const Offerta &offerta : offerte()) {
        if (salvate.contains(offerta.tag))
            spuntate.insert(offerta.casella);
    }
    return spuntate;
}

void scrivi(Database &db, const QString &nome, const Caselle &spuntate, bool nuovo)
{
    const QString parametri = ParametriProspetto(spuntate);
    Transazione transazione(db);
    if (nuovo)
        esigiNomeLibero(nome, nomi(db));
    // No row updated means that the name is new or was deleted meanwhile, so the layout is
    // inserted.
    if (db.esegui(u"UPDATE ScaricoDati SET Parametri = ? WHERE NomeProspetto = ?"_s, parametri, nome) == 0)
        db.esegui(u"INSERT INTO ScaricoDati (NomeProspetto, cd_classe, Parametri) VALUES (?, 'P', ?)"_s, nome,
                  parametri);
    transazione.conferma();
}

void elimina(Database &db, const QString &nome)
{
    db.esegui(u"DELETE FROM ScaricoDati WHERE NomeProspetto = ?"_s, nome);
}

} // namespace Scarico::Prat::Prospetti
