/*
 * Stores the chosen people in work tables under the workstation's name, and draws persons at
 * random. The two writers replace the workstation's rows in one transaction, so the old ones go
 * and the new ones come together. sorteggia touches no table: it returns one flag per person, for
 * the caller to apply to its list.
 */
#include "registers/lists/selection.h"

void Selezione::scrivi(const Sessione &sessione, const QVariantList &chiavi)
{
    Transazione transazione(sessione.db);
    // Only this workstation's rows go. In the insertion that follows, grouping drops repeated keys
    // and MIN(key) keeps each at its first place: 7, 4, 7 is stored as 7, 4.
    sessione.db.esegui(u"DELETE FROM tmp_rag WHERE UserName = ?"_s, sessione.postazione);
    // One statement for all of them: the other workstations wait for as long as it takes.
    sessione.db.esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) SELECT ?, value FROM json_each(?) GROUP BY value "
                       "ORDER BY MIN(key)"_s,
                       sessione.postazione, comeElenco(chiavi));
    transazione.conferma();
}

void Selezione::scriviPraticanti(const Sessione &sessione, const QVariantList &chiavi)
{
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"DELETE FROM tmp_prat WHERE username = ?"_s, sessione.postazione);
    sessione.db.esegui(u"INSERT INTO tmp_prat (username, matricola) SELECT ?, value FROM json_each(?) GROUP BY value "
                       "ORDER BY MIN(key)"_s,
                       sessione.postazione, comeElenco(chiavi));
    transazione.conferma();
}

std::optional<std::vector<bool>> Selezione::sorteggia(const Sessione &sessione, int persone)
{
    Dialogo &dialogo = sessione.dialogo;
    const QString risposta =
        dialogo.chiediTesto(u"Inserisci il numero di persone da sorteggiare"_s, u"Selezione Sorteggio"_s)
            .value_or(QString())
            .trimmed();
    if (risposta.isEmpty())
        return {};
    static const QRegularExpression inTesta(uR"(^[+-]?\d+([.,]\d+)?)"_s); // "3 persone" are three
    // A comma counts as a decimal point and the result is rounded: "2,5" gives 3. Without a number
    // at the start nothing is captured, which gives 0 and is refused below.
    const double numero = std::round(inTesta.match(risposta).captured().replace(u',', u'.').toDouble());
    // The number must stay below persone, so somebody is left out. With one person or none no
    // number passes, which also keeps the modulo below from dividing by zero.
    if (!(numero >= 1 && numero < persone)) {
        dialogo.mostra(u"Attenzione, per effettuare il sorteggio occorre inserire un numero compreso tra 1 e il numero "
                       "massimo selezionati nell'elenco!"_s,
                       Icona::Avviso);
        return {};
    }
    const int quanti = int(numero);
    if (!dialogo.conferma(u"Confermi il sorteggio di %1 persone su %2?"_s.arg(quanti).arg(persone)))
        return {};

    std::vector<bool> sorteggiate(size_t(persone), false);
    // A place that comes up again doesn't count, so exactly quanti different persons are drawn.
    for (int estratte = 0; estratte < quanti;) {
        const auto posto = size_t(std::round(QRandomGenerator::global()->generateDouble() * 1000000)) % size_t(persone);
        if (!sorteggiate[posto]) {
            sorteggiate[posto] = true;
            ++estratte;
        }
    }
    return sorteggiate;
}

QString Selezione::descrizioneSorteggio(const QString &quando, int sorteggiati)
{
    return u"Data del sorteggio: "_s + quando + u"\r\nNumero di nominativi sorteggiati: "_s
           + QString::number(sorteggiati);
}
