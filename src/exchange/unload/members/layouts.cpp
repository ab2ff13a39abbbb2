/*
 * Keeps named choices of boxes in tb_st_scarico, a row for a name and a column for a box. Reading
 * and writing both walk the boxes that the session offers and pass over those without a column, so
 * the two sides agree on what is stored.
 */
#include "exchange/unload/members/layouts.h"

#include "exchange/unload/layout_names.h"

namespace Scarico::Prospetti {

QStringList nomi(Database &db)
{
    QStringList nomi;
    for (const Riga &riga : db.righe(u"SELECT nome_prospetto FROM tb_st_scarico ORDER BY nome_prospetto"_s))
        nomi << riga.testo(0);
    return nomi;
}

std::optional<Caselle> leggi(const Sessione &sessione, const QString &nome)
{
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM tb_st_scarico WHERE nome_prospetto = ?"_s, nome);
    // No row gives an empty optional, whereas a row without ticks gives an empty set.
    if (!riga)
        return {};
    Caselle spuntate;
    for (const Offerta &offerta : ImpostaCaselle(sessione)) {
        if (!offerta.colonna.isEmpty() && riga->vero(QStringView(offerta.colonna)))
            spuntate.insert(offerta.casella);
    }
    return spuntate;
}

void scrivi(const Sessione &sessione, const QString &nome, const Caselle &spuntate, bool nuovo)
{
    QVariantMap valori{{u"nome_prospetto"_s, nome}};
    for (const Offerta &offerta : ImpostaCaselle(sessione)) {
        if (!offerta.colonna.isEmpty())
            valori.insert(offerta.colonna, int(spuntate.contains(offerta.casella)));
    }
    // Check, delete and insert share one transaction, so that the old row is not lost when the
    // insert fails.
    Transazione transazione(sessione.db);
    if (nuovo)
        esigiNomeLibero(nome, nomi(sessione.db));
    elimina(sessione.db, nome);
    sessione.db.inserisci(u"tb_st_scarico"_s, valori);
    transazione.conferma();
}

void elimina(Database &db, const QString &nome)
{
    db.esegui(u"DELETE FROM tb_st_scarico WHERE nome_prospetto = ?"_s, nome);
}

} // namespace Scarico::Prospetti
