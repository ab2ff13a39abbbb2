/*
 * Builds SQL text for the registration number, not the number itself. parti picks the expressions
 * for number, letter and second section by class, edition and customer; espressione and
 * espressioneTesto join them, number first or letter first. The testo functions run such an
 * expression, over the person's table or over a row already read. NULL carries the logic
 * throughout: a missing part makes its whole piece vanish, separator included.
 */
#include "registers/common/people/registration_number.h"

#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace {

// Each string is an SQL expression. The letter "NULL" stands for none and drops out in the
// COALESCE around it.
struct Parti
{
    QString numero;
    QString lettera = u"NULL"_s;
    bool conSeconda = false; // section
};

// An applicant's number is provisional, and below zero: he has none yet.
QString definitivo(const QString &numero)
{
    // Key -3 becomes NULL, which espressione shows as "-" and espressioneTesto as nothing.
    return u"CASE WHEN %1 < 0 THEN NULL ELSE %1 END"_s.arg(numero);
}

// 0 and the empty string count as no second section: as NULL they take the comma and the blank
// with them.
const QString numeroSeconda = u"NULLIF(ragioniere.nr_sezioneBis, 0)"_s;
const QString letteraSeconda = u"NULLIF(ragioniere.SetBis, '')"_s;

Parti parti(const Sessione &sessione, QStringView classe)
{
    const Edizione &edizione = sessione.edizione;
    if (classe == u"A")
        return {u"associati.nr_sezione"_s};
    if (classe == u"P") {
        if (!edizione.praticantiPerSezione)
            return {definitivo(u"praticante.cd_matr"_s)};
        return {u"praticante.nr_sezione"_s, edizione.e({u"MERIDANT"}) ? u"NULL"_s : u"praticante.sezione"_s};
    }
    // Without sections the number comes from the register the member is on, and sqlInElenco's text
    // decides which. sulRegistro looks for exactly that text later.
    Parti risultato{edizione.conSezioni() ? u"ragioniere.nr_sezione"_s
                                          : u"CASE WHEN %1 THEN %2 ELSE %3 END"_s.arg(
                                              sqlInElenco(u"ragioniere."), definitivo(u"ragioniere.nr_elenco"_s),
                                              definitivo(u"ragioniere.nr_collegio"_s))};
    if (edizione.conLettera())
        risultato.lettera = u"ragioniere.\"Set\""_s;
    // Comes after conLettera because it overrides it. A member whose flag is NULL gets no letter
    // either, since NOT NULL is NULL.
    if (sessione.collegio.codiceCliente == u"QZA-03")
        risultato.lettera = u"CASE WHEN NOT ragioniere.fl_old_ordinamento THEN ragioniere.\"Set\" END"_s;
    risultato.conSeconda = edizione.numerazione == Numerazione::SezioneDoppia;
    return risultato;
}

// Section A with a check value behind the number, the others with the letter before it.
QString numeroQza01()
{
    // In section A number 123 with check value X gives "00123 X"; in section B number 12 gives
    // "B12", without a blank.
    return u"CASE WHEN ragioniere.\"Set\" = 'A' THEN printf('%05d ', ragioniere.nr_sezione) "
           "|| COALESCE(ragioniere.controllo_qza01, '') ELSE COALESCE(ragioniere.\"Set\", '') "
           "|| ragioniere.nr_sezione END"_s;
}

bool comeQza01(const Sessione &sessione, QStringView classe)
{
    return classe == u"C" && sessione.collegio.codiceCliente == u"QZA-01";
}

} // namespace

QString NumeroIscrizione::espressione(const Sessione &sessione, QStringView classe, bool senzaLettera)
{
    const auto [numero, lettera, conSeconda] = parti(sessione, classe);
    // Returns before the customer's own form, so that the bare number comes out there too.
    if (senzaLettera)
        return u"COALESCE(%1, '-')"_s.arg(numero);
    if (comeQza01(sessione, classe))
        return u"COALESCE(%1, '-')"_s.arg(numeroQza01());
    const QString seconda =
        conSeconda ? u" || COALESCE(', ' || %1 || ' ' || %2, '')"_s.arg(numeroSeconda, letteraSeconda) : QString();
    // Number 12 in A and 5 in B give "12 A, 5 B". Concatenating a NULL number makes everything
    // NULL, hence "-" even where a letter is present.
    return u"COALESCE((%1) || COALESCE(' ' || NULLIF(%2, ''), '')%3, '-')"_s.arg(numero, lettera, seconda);
}

QString NumeroIscrizione::espressioneTesto(const Sessione &sessione, QStringView classe)
{
    if (comeQza01(sessione, classe))
        return u"COALESCE(%1, '')"_s.arg(numeroQza01());
    const auto [numero, lettera, conSeconda] = parti(sessione, classe);
    const QString seconda =
        conSeconda ? u" || COALESCE(', ' || %1 || ' ' || %2, '')"_s.arg(letteraSeconda, numeroSeconda) : QString();
    // The same parts turned round: "A 12, B 5".
    return u"COALESCE(COALESCE(NULLIF(%2, '') || ' ', '') || (%1)%3, '')"_s.arg(numero, lettera, seconda);
}

QString NumeroIscrizione::espressioneSezione(const Sessione &sessione, QStringView classe)
{
    if (classe == u"P")
        return u"COALESCE(praticante.sezione, '-')"_s;
    // Sections A and B give "A B"; without a first section the result is "-", whatever the second
    // holds.
    if (sessione.edizione.numerazione == Numerazione::SezioneDoppia)
        return u"COALESCE(ragioniere.\"Set\" || COALESCE(' ' || ragioniere.SetBis, ''), '-')"_s;
    return u"COALESCE(ragioniere.\"Set\", '-')"_s;
}

QString NumeroIscrizione::testo(const Sessione &sessione, QStringView classe, int chiave)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    return sessione.db
        .valore(
            u"SELECT %1 FROM %2 WHERE %3 = ?"_s.arg(espressioneTesto(sessione, classe), tabella.nome, tabella.chiave),
            chiave)
        .toString();
}

QString NumeroIscrizione::testo(Database &db, const QString &espressione, const Record &iscritto)
{
    // The subquery offers these columns and no others: one that parti or numeroQza01 begins to
    // read for a member must be added here, or the statement fails.
    QStringList colonne;
    QVariantList valori;
    for (const QString &colonna : {u"fl_iscritto_elenco"_s, u"nr_collegio"_s, u"nr_elenco"_s, u"Set"_s, u"nr_sezione"_s,
                                   u"SetBis"_s, u"nr_sezioneBis"_s, u"fl_old_ordinamento"_s, u"controllo_qza01"_s}) {
        // Set is an SQL keyword and can't stand as a bare alias.
        colonne << u"? AS "_s + identificatore(colonna);
        valori << iscritto.valore(colonna);
    }
    // The one-row subquery is called ragioniere, so the expressions work on it unchanged. The
    // register is taken from the row's own flag instead of sqlInElenco's condition.
    return db
        .valore(u"SELECT %1 FROM (SELECT %2) ragioniere"_s.arg(
                    sulRegistro(espressione, u"ragioniere.fl_iscritto_elenco"_s), colonne.join(u", "_s)),
                valori)
        .toString();
}

QString NumeroIscrizione::sulRegistro(QString espressione, const QString &elencoSpeciale)
{
    // A plain replacement of text: an expression without that condition comes back as it was.
    return espressione.replace(sqlInElenco(u"ragioniere."), elencoSpeciale);
}

QStringList NumeroIscrizione::campiOrdine(const Edizione &edizione, QStringView classe)
{
    if (classe == u"P") {
        return edizione.praticantiPerSezione ? QStringList{u"+{praticante.sezione}"_s, u"+{praticante.nr_sezione}"_s}
                                             : QStringList{u"+{praticante.cd_matr}"_s};
    }
    // Letter before number, so that a report runs section by section.
    QStringList campi;
    if (edizione.conLettera())
        campi << u"+{ragioniere.Set}"_s;
    return campi << (edizione.conSezioni() ? u"+{ragioniere.nr_sezione}"_s
                                           : u"+If {ragioniere.fl_iscritto_elenco} Then {ragioniere.nr_elenco} "
                                             "Else {ragioniere.nr_collegio}"_s);
}
