/*
 * Turns the days and initials of a list into report criteria that begin with " and ", so they must
 * follow another condition, and writes the days into the heading.
 */
#include "prints/lists/list_period.h"

#include "platform/values/plain_letters.h"

Condizione PeriodoLista::formula(const QString &campo) const
{
    const QString fino = u" and "_s + campo + u" <= ?"_s;
    if (dal.isValid() && al.isValid())
        return {u" and "_s + campo + u" >= ?"_s + fino, {dal, al}};
    return {fino, {al.isValid() ? al : dal}};
}

QVariantMap PeriodoLista::testata(std::optional<int> tipo) const
{
    // A single day goes to dt_iscrizione; dt_iscrizione2 is then null, which also clears a start
    // left by an earlier print.
    QVariantMap valori{{u"dt_iscrizione"_s, testoData(al.isValid() ? al : dal)},
                       {u"dt_iscrizione2"_s, dal.isValid() && al.isValid() ? QVariant(testoData(dal)) : QVariant()}};
    if (tipo)
        valori.insert(u"tipo_stampa"_s, *tipo);
    return valori;
}

void PeriodoLista::scriviTestata(Database &db, Report &report, std::optional<int> tipo) const
{
    const QVariantMap valori = testata(tipo);
    db.aggiorna(u"tb_certificati_setup"_s, valori, {u"rowid = (SELECT MIN(rowid) FROM tb_certificati_setup)"_s});
    for (const auto &[nome, valore] : valori.asKeyValueRange())
        report.offri(nome, valore);
}

// Both limits are included: B and D keep surnames from B to D. With neither letter the condition
// stays empty.
Condizione Iniziali::formula(const QString &cognome) const
{
    const QString iniziale = u" and PlainLetters ("_s + cognome + u")[1]"_s;
    Condizione condizione;
    if (!dalla.isEmpty())
        condizione += {iniziale + u" >= ?"_s, {senzaAccenti(dalla)}};
    if (!alla.isEmpty())
        condizione += {iniziale + u" <= ?"_s, {senzaAccenti(alla)}};
    return condizione;
}
