/*
 * Condenses the registration periods of a member into one date and one sentence, and stores both
 * in his record. The date and the text are pure calculations on the periods; the update rewrites
 * the period rows and then decides whether the record may be touched.
 */
#include "registers/common/status/status_seniority.h"

#include "platform/values/format.h"

// Periods must be in order of time. With 01/01/2000 to 11/01/2000, and again from 01/03/2001, the
// 10 earlier days move the start to 19/02/2001. The end of the last period plays no part.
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

bool Anzianita::concorda(const Sessione &sessione, int cdMatr, bool elencoSpeciale)
{
    const auto membro = sessione.db.primaRiga(u"SELECT dt_anzianita FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    return membro && membro->data(0) == data(Storia::di(sessione, cdMatr).periodi(elencoSpeciale));
}

void Anzianita::aggiorna(Database &db, const Storia &storia, QDate prima)
{
    Transazione transazione(db);
    db.esegui(u"DELETE FROM status_anzianita WHERE cd_matr = ?"_s, storia.cdMatr());
    for (const bool elencoSpeciale : {false, true}) {
        for (const auto &[dal, al] : storia.periodi(elencoSpeciale))
            db.esegui(u"INSERT INTO status_anzianita VALUES (?, ?, ?, ?)"_s, storia.cdMatr(), elencoSpeciale, dal, al);
    }
    const std::vector<Storia::Periodo> suoi = storia.ultimoRegistro();
    if (data(suoi) != prima) {
        db.esegui(u"UPDATE ragioniere SET dt_anzianita = ?, ds_anzianita = ? WHERE cd_matr = ?"_s, data(suoi),
                  testo(suoi).left(255), storia.cdMatr());
    } else if (!suoi.empty()) { // only the end may have come or gone
        // The date is unchanged, so the text is replaced only if it is the one testo() gives for
        // these periods, with no final end or with any final date; the underscores of LIKE stand
        // for the digits. Other wording stays.
        std::vector<Storia::Periodo> senzaFine = suoi;
        senzaFine.back().al = {};
        db.esegui(u"UPDATE ragioniere SET ds_anzianita = ?1 WHERE cd_matr = ?2 AND ds_anzianita <> ?1 "
                  "AND (ds_anzianita = ?3 OR ds_anzianita LIKE ?3 || ' al __/__/____')"_s,
                  testo(suoi).left(255), storia.cdMatr(), testo(senzaFine));
    }
    transazione.conferma();
}
