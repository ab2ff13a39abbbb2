#include "registers/common/status/status_seniority.h"

#include "platform/values/format.h"

QDate Anzianita::data(const std::vector<Storia::Periodo> &periodi)
{
    if (periodi.empty())
        return {};
    qint64 giorni = 0;
    for (const Storia::Periodo &periodo : periodi | std::views::take(periodi.size() - 1))
        giorni += periodo.dal.daysTo(periodo.al);
    return periodi.back().dal.addDays(-giorni);
}

QString Anzianita::testo(const std::vector<Storia::Periodo> &periodi)
{
    QStringList parti;
    for (const auto &[dal, al] : periodi)
        parti << u"dal "_s + testoData(dal) + (al.isValid() ? u" al "_s + testoData(al) : QString());
    return parti.isEmpty() ? QString() : u"Iscritto "_s + parti.join(u" e "_s);
}

bool Anzianita::concorda(Database &db, const Storia &storia, bool elencoSpeciale)
{
    const auto membro = db.primaRiga(u"SELECT dt_anzianita FROM ragioniere WHERE cd_matr = ?"_s, storia.cdMatr());
    return membro && membro->data(0) == data(storia.periodi(elencoSpeciale));
}

void Anzianita::aggiorna(Database &db, const Storia &storia)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM status_anzianita WHERE cd_matr = ?"_s, storia.cdMatr());
    std::vector<Storia::Periodo> ultimi;
    for (const bool elencoSpeciale : {false, true}) {
        std::vector<Storia::Periodo> suoi = storia.periodi(elencoSpeciale);
        for (const auto &[dal, al] : suoi)
            db.esegui(u"INSERT INTO status_anzianita VALUES (?, ?, ?, ?)"_s, storia.cdMatr(), elencoSpeciale, dal, al);
        const auto uscita = [](const std::vector<Storia::Periodo> &periodi) {
            return periodi.empty() ? QDate() : periodi.back().al.isValid() ? periodi.back().al : QDate(9999, 12, 31);
        };
        if (uscita(suoi) > uscita(ultimi))
            ultimi = std::move(suoi);
    }
    if (!ultimi.empty())
        db.esegui(u"UPDATE ragioniere SET dt_anzianita = ?, ds_anzianita = ? WHERE cd_matr = ?"_s,
                  Anzianita::data(ultimi), testo(ultimi).left(255), storia.cdMatr());
    transazione.conferma();
}
