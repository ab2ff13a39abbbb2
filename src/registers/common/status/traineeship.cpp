/*
 * Composes SQL expressions about a trainee's events and dates, each built from simpler ones, and
 * runs a few of them for a single person. All rest on sqlAttuale(), which cuts the history at the
 * last registration, so a change there moves every start date and completion test.
 */
#include "registers/common/status/traineeship.h"

namespace {

// The expression must refer to the alias p. A missing trainee gives an invalid date.
QDate data(Database &db, int cdMatr, const QString &quale)
{
    const auto praticante = db.primaRiga(u"SELECT %1 FROM praticante p WHERE cd_matr = ?"_s.arg(quale), cdMatr);
    return praticante ? praticante->data(0) : QDate();
}

// NULL for who has no registration event; IIF then takes its second branch, as for an ordinary
// registration.
QString daAltroOrdine(const QString &praticante)
{
    return u"(SELECT cd_mot_evento = 'TR' FROM status_praticante WHERE rowid = %1)"_s.arg(
        Tirocinio::sqlUltimoEvento(praticante + u".cd_matr"_s, Tirocinio::iscrizione));
}

} // namespace

std::optional<Record> Tirocinio::ultimoEvento(Database &db, int cdMatr, const QString &quale)
{
    return db.primaRiga(
        u"SELECT rowid AS riga, * FROM status_praticante WHERE rowid = "_s + sqlUltimoEvento(u"?"_s, quale), cdMatr);
}

// The alias e is part of the contract, since conditions such as interruzione refer to it. The key
// expression appears once, so ultimoEvento() can pass a single placeholder.
QString Tirocinio::sqlUltimoEvento(const QString &cdMatr, const QString &quale)
{
    return u"(SELECT e.rowid FROM status_praticante e WHERE e.cd_matr = %1 AND (%2) AND %3 "
           "ORDER BY e.cd_prg DESC LIMIT 1)"_s.arg(cdMatr, quale, sqlAttuale(u"e"_s));
}

// With events 1 IS, 2 RE, 3 IS and 4 RE, only 3 and 4 pass. Without a registration the limit is 0.
QString Tirocinio::sqlAttuale(const QString &eventi)
{
    return u"%1.cd_prg >= COALESCE((SELECT MAX(cd_prg) FROM status_praticante i WHERE i.cd_matr = %1.cd_matr AND %2), "
           "0)"_s.arg(eventi, iscrizione);
}

// The first period attested may begin after his registration, or in another order before it.
QString Tirocinio::sqlPermanenzaAttuale(const QString &permanenze)
{
    // An open last stay has no end to compare, and the outer COALESCE counts it as current. The
    // '9' sorts behind ISO dates, so a missing date cannot win the MIN.
    return u"COALESCE(COALESCE(%1.data_fine, (SELECT d.data_cambio FROM status_prof_praticante d WHERE d.cd_matr = "
           "%1.cd_matr AND d.progressivo > %1.progressivo ORDER BY d.progressivo LIMIT 1)) > "
           "(SELECT MIN(%2, COALESCE(t.dt_inizio_pratica, t.dt_iscrizione, '9')) FROM praticante t "
           "WHERE t.cd_matr = %1.cd_matr), 1)"_s.arg(permanenze, sqlInizio(u"t"_s));
}

QDate Tirocinio::inizio(Database &db, int cdMatr)
{
    return data(db, cdMatr, sqlInizio(u"p"_s));
}

// SQLite's MAX of two values is NULL if either is, so without an attested period the result is
// NULL and sqlInizio() falls back. Attested from 2020-01-10 but registered on 2020-03-01, he
// begins on 2020-03-01; coming from another order, on 2020-01-10.
QString Tirocinio::sqlInizioAttestato(const QString &praticante)
{
    return u"COALESCE(%1.dt_inizio_pratica, MAX((SELECT MIN(a.dt_delibera) FROM status_praticante a WHERE a.cd_matr = "
           "%1.cd_matr AND a.cd_tip_evento = 'RE' AND a.cd_mot_evento IN ('P', 'A') AND %2), IIF(%3, '', "
           "COALESCE(%1.dt_iscrizione, ''))))"_s.arg(praticante, sqlAttuale(u"a"_s), daAltroOrdine(praticante));
}

QString Tirocinio::sqlInizio(const QString &praticante)
{
    return u"COALESCE(%2, %1.dt_iscrizione)"_s.arg(praticante, sqlInizioAttestato(praticante));
}

QDate Tirocinio::inizioQui(Database &db, int cdMatr)
{
    return data(db, cdMatr, sqlInizioQui(u"p"_s));
}

QString Tirocinio::sqlInizioQui(const QString &praticante)
{
    return u"MAX(%2, IIF(%3, COALESCE(%1.dt_iscrizione, ''), ''))"_s.arg(praticante, sqlInizio(praticante),
                                                                         daAltroOrdine(praticante));
}

QString Tirocinio::sqlCompiuto(const QString &praticante)
{
    return u"(%1.fl_compiuto_tirocinio OR %1.cd_stato_corr = 'FP' OR %2 IS NOT NULL)"_s.arg(
        praticante, sqlUltimoEvento(praticante + u".cd_matr"_s, termine));
}

// A blank tax code must not match blank members. A cancelled member still has a state and counts.
QString Tirocinio::sqlDivenutoIscritto(const QString &praticante, const QString &quale)
{
    return u"EXISTS (SELECT 1 FROM ragioniere r WHERE r.cd_fiscale = %1.cd_fiscale AND %1.cd_fiscale <> '' "
           "AND COALESCE(r.cd_stato_attuale, r.cd_stato_elenco) IS NOT NULL AND %2)"_s.arg(praticante, quale);
}
