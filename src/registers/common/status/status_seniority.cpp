#include "registers/common/status/status_seniority.h"

#include "platform/values/format.h"
#include "registers/common/status/status_conditions.h"

namespace {

std::map<int, std::vector<Anzianita::Periodo>> periodiDi(Database &db, const Condizione &chi, bool elencoSpeciale)
{
    std::map<int, std::vector<Anzianita::Periodo>> tutti;
    for (const Riga &evento :
         db.righe(u"SELECT cd_tip_evento = 'IS', %1 AS data, cd_matr FROM status_ragioniere "
                  "WHERE %2 AND cd_evento = ? AND cd_tip_evento IN ('IS', 'CA') "
                  "AND cd_mot_evento NOT IN ('SO', 'RS') ORDER BY data, rowid"_s.arg(Stato::decorrenza(), chi.testo),
                  chi.valori, elencoSpeciale ? u"EL"_s : u"AL"_s)) {
        std::vector<Anzianita::Periodo> &suoi = tutti[evento.intero(2)];
        const bool entra = evento.vero(0);
        const bool iscritto = !suoi.empty() && !suoi.back().al.isValid();
        if (entra && !iscritto)
            suoi.push_back({evento.data(1), {}});
        else if (!entra && iscritto)
            suoi.back().al = evento.data(1);
    }
    return tutti;
}

} // namespace

std::vector<Anzianita::Periodo> Anzianita::periodi(Database &db, int cdMatr, bool elencoSpeciale)
{
    return periodiDi(db, {u"cd_matr = ?"_s, {cdMatr}}, elencoSpeciale)[cdMatr];
}

std::map<int, std::vector<Anzianita::Periodo>> Anzianita::periodiDegliIscritti(Database &db)
{
    return periodiDi(
        db, {u"cd_matr IN (SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' AND NOT fl_iscritto_elenco)"_s},
        false);
}

QDate Anzianita::data(const std::vector<Periodo> &periodi)
{
    if (periodi.empty())
        return {};
    qint64 giorni = 0;
    for (const Periodo &periodo : periodi | std::views::take(periodi.size() - 1))
        giorni += periodo.dal.daysTo(periodo.al);
    return periodi.back().dal.addDays(-giorni);
}

QString Anzianita::testo(const std::vector<Periodo> &periodi)
{
    QStringList parti;
    for (const Periodo &periodo : periodi) {
        parti << u"dal "_s + testoData(periodo.dal)
                     + (periodo.al.isValid() ? u" al "_s + testoData(periodo.al) : QString());
    }
    return parti.isEmpty() ? QString() : u"Iscritto "_s + parti.join(u" e "_s);
}

bool Anzianita::concorda(Database &db, int cdMatr, bool elencoSpeciale)
{
    const auto membro = db.primaRiga(u"SELECT dt_anzianita FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    return membro && membro->data(0) == data(periodi(db, cdMatr, elencoSpeciale));
}

void Anzianita::aggiorna(Database &db, int cdMatr, bool elencoSpeciale)
{
    const std::vector<Periodo> suoi = periodi(db, cdMatr, elencoSpeciale);
    Transazione transazione(db);
    db.esegui(u"DELETE FROM status_anzianita WHERE cd_matr = ? AND fl_iscritto_elenco = ?"_s, cdMatr, elencoSpeciale);
    for (const Periodo &periodo : suoi)
        db.esegui(u"INSERT INTO status_anzianita VALUES (?, ?, ?, ?)"_s, cdMatr, elencoSpeciale, periodo.dal,
                  periodo.al);
    if (!suoi.empty() && !suoi.back().al.isValid())
        db.esegui(u"UPDATE ragioniere SET dt_anzianita = ?, ds_anzianita = ? WHERE cd_matr = ?"_s, data(suoi),
                  testo(suoi).left(255), cdMatr);
    transazione.conferma();
}
