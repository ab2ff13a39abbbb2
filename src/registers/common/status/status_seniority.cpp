#include "registers/common/status/status_seniority.h"

#include "platform/values/format.h"
#include "registers/common/status/status_conditions.h"

std::vector<Anzianita::Periodo> Anzianita::periodi(Database &db, int cdMatr, bool elencoSpeciale)
{
    std::vector<Periodo> trovati;
    for (const Riga &evento : db.righe(u"SELECT cd_tip_evento, "_s + Stato::decorrenza()
                                           + u" AS data FROM status_ragioniere WHERE cd_matr = ? AND cd_evento = ? "
                                             "AND cd_tip_evento IN ('IS', 'CA') AND cd_mot_evento NOT IN ('SO', 'RS') "
                                             "ORDER BY data, rowid"_s,
                                       cdMatr, elencoSpeciale ? u"EL"_s : u"AL"_s)) {
        const bool iscritto = !trovati.empty() && !trovati.back().al.isValid();
        if (evento.testo(0) == u"IS" && !iscritto)
            trovati.push_back({evento.data(1), {}});
        else if (evento.testo(0) == u"CA" && iscritto)
            trovati.back().al = evento.data(1);
    }
    return trovati;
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
