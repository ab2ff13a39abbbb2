#include "prints/lists/list_period.h"

Condizione PeriodoLista::formula(const QString &campo) const
{
    const QString fino = u" and "_s + campo + u" <= ?"_s;
    if (dal.isValid() && al.isValid())
        return {u" and "_s + campo + u" >= ?"_s + fino, {dal, al}};
    return {fino, {al.isValid() ? al : dal}};
}

QVariantMap PeriodoLista::testata(std::optional<int> tipo) const
{
    const auto testo = [](QDate giorno) { return giorno.toString(u"dd/MM/yyyy"_s); };
    QVariantMap valori{{u"dt_iscrizione"_s, testo(al.isValid() ? al : dal)},
                       {u"dt_iscrizione2"_s, dal.isValid() && al.isValid() ? QVariant(testo(dal)) : QVariant()}};
    if (tipo)
        valori.insert(u"tipo_stampa"_s, *tipo);
    return valori;
}

void PeriodoLista::scriviTestata(Database &db, std::optional<int> tipo) const
{
    db.aggiorna(u"tb_certificati_setup"_s, testata(tipo), {u"rowid = (SELECT MIN(rowid) FROM tb_certificati_setup)"_s});
}

void PeriodoLista::scriviTestata(Report &report, std::optional<int> tipo) const
{
    for (const auto &[nome, valore] : testata(tipo).asKeyValueRange()) {
        if (report.haFormula(nome))
            report.imposta(nome, valore);
    }
}
