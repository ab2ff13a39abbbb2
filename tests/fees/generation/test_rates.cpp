/*
 * Fills small registers with members, trainees or companies, runs calcolaQuote() on an Emissione
 * and compares who is charged and how much. importi() turns the yearly dues into one text of key
 * and cents, so a single comparison covers the persons, the amounts and their order. People who
 * are not charged are looked for in the lists of the same Calcolo: suspended, excluded, not
 * covered by a row, or reduced without an amount. Missing personal data stops the whole run with a
 * message, which rifiuto() catches. Keys follow the order of insertion, so adding a member in the
 * middle shifts the expected texts.
 */
#include "fee_register.h"
#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/yearly/rates.h"
#include "support/member_life.h"

using namespace Quote;

// Who owes how much under each model.
class TestTariffe : public QObject
{
    Q_OBJECT

private slots:
    void rate();
    void chiDeve();
    void alPrimoGennaio();
    void soloNellElenco();
    void quotaRidotta();
    void nazionaleAgevolata();
    void nuoviIscritti_data();
    void nuoviIscritti();
    void abilitazione();
    void suddivisa_data();
    void suddivisa();
    void praticanti();
    void societa();
};

namespace {

// Seventy euro for everybody in 2027. The calculation takes the set from the Emissione, so tests
// using this one need not save it.
const ParametriQuota unica{.ambito = {2027}, .criteri = {.quotaUnica = true}, .importo = euro(70)};

// "key=cents" for everybody who is charged.
QString importi(RegistroQuote &prova, const Emissione &emissione)
{
    QStringList testi;
    // The text keeps the order of annuali, so a change of sorting fails the tests too.
    for (const Dovuta &dovuta : calcolaQuote(prova.sessione, emissione).annuali)
        testi << u"%1=%2"_s.arg(dovuta.cdMatr).arg(dovuta.importo.centesimi());
    return testi.join(u' ');
}

// Adds a member registered on 1 June of the given year. Both dates are written over the same keys
// in altro, so they can't be changed through it. The name is the same for all, which leaves the
// key to tell them apart.
int nato(RegistroQuote &prova, QDate nascita, int iscrizione, QVariantMap altro = {})
{
    altro.insert({{u"dt_nascita"_s, nascita}, {u"dt_iscrizione"_s, QDate(iscrizione, 6, 1)}});
    return prova.iscritto(u"ROSSI"_s, u"ANNA"_s, altro);
}

} // namespace

void TestTariffe::rate()
{
    QCOMPARE(inRate(euro(100), 1), std::vector{euro(100)});
    // Each instalment is rounded to the cent and the last one takes the difference: 33.33 twice
    // leaves 33.34.
    QCOMPARE(inRate(euro(100), 3), std::vector({euro(33.33), euro(33.33), euro(33.34)}));
    // Rounding up makes the last one smaller: 66.67 twice leaves 66.66 of 200.
    QCOMPARE(inRate(euro(200), 3), std::vector({euro(66.67), euro(66.67), euro(66.66)}));
    // Half a cent goes up: 50.005 becomes 50.01 and 50 is left.
    QCOMPARE(inRate(euro(100.01), 2), std::vector({euro(50.01), euro(50)}));
}

void TestTariffe::chiDeve()
{
    RegistroQuote prova;
    Emissione emissione{.parametri = unica, .contributo = euro(1), .nazionale = euro(30)};
    // An empty register is refused with a message instead of giving an empty result.
    QCOMPARE(rifiuto([&] { importi(prova, emissione); }),
             u"Non esistono Periti Industriali con i parametri impostati!"_s);
    // Keys 1 to 5; number 4 alone is in register 2.
    for (const int nrAlbo : {1, 1, 1, 2, 1})
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"nr_albo"_s, nrAlbo}});
    // Of the five, 2 is suspended, 3 is cancelled and 5 passes to the Elenco, so 1 and 4 remain.
    // They pay 70 + 1 + 30 = 101 euro.
    scriviEvento(prova.db, 2, u"AL IS SO 2026-01-10"_s);
    scriviEvento(prova.db, 3, u"AL CA RI 2026-01-10"_s);
    scriviEvento(prova.db, 5, u"AL CA TE 2026-01-10"_s);
    scriviEvento(prova.db, 5, u"EL IS TA 2026-01-10"_s);
    QCOMPARE(importi(prova, emissione), u"1=10100 4=10100"_s);
    // A surname of his own shows which member the list of suspended names.
    prova.db.esegui(u"UPDATE ragioniere SET ds_cognome = 'SOSPESI' WHERE cd_matr = 2"_s);
    QCOMPARE(calcolaQuote(prova.sessione, emissione).sospesi, QStringList{u"SOSPESI ANNA"_s});
    // The suspended member is in register 1, so a run for register 2 must not report him.
    emissione.parametri.ambito.nrAlbo = 2;
    QCOMPARE(calcolaQuote(prova.sessione, emissione).sospesi, QStringList());
    // Once suspended members are charged too, he moves from the list to the dues.
    emissione.sospesi = true;
    emissione.parametri.ambito.nrAlbo = 1;
    QCOMPARE(calcolaQuote(prova.sessione, emissione).sospesi, QStringList());
    QCOMPARE(importi(prova, emissione), u"1=10100 2=10100"_s);
    emissione.parametri.ambito.soggetti = Soggetti::Elenco;
    QCOMPARE(importi(prova, emissione), u"5=10100"_s);
}

// Decided before the run for next year, each counts from its day.
void TestTariffe::alPrimoGennaio()
{
    RegistroQuote prova(u"DORVALIS"_s);
    // Six members, one per entry. What counts is their position on 1 January 2027, and the second
    // date of an event is the one it takes effect: the cancellation of 31 December removes member
    // 2, while that of 31 January still leaves 3 to pay. The third date ends a suspension, so 5 is
    // free again on 1 January and 6 is not.
    const QStringList decisi[]{{},
                               {u"AL CA RI 2026-03-01 2026-12-31"_s},
                               {u"AL CA RI 2026-03-01 2027-01-31"_s},
                               {u"AL CA TE 2027-01-01 2027-01-01"_s, u"EL IS TA 2027-01-01 - - - 9 C 7"_s},
                               {u"AL IS SO 2026-03-01 2026-03-01 2026-12-31 1"_s},
                               {u"AL IS SO 2026-03-01 2026-12-15 2027-01-31 1"_s}};
    for (const QStringList &eventi : decisi) {
        const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}});
        for (const QString &evento : eventi)
            scriviEvento(prova.db, chiave, evento);
    }
    Emissione emissione{.parametri = unica};
    QCOMPARE(importi(prova, emissione), u"1=7000 3=7000 5=7000"_s);
    emissione.sospesi = true;
    QCOMPARE(importi(prova, emissione), u"1=7000 3=7000 5=7000 6=7000"_s);
    emissione.parametri.ambito.soggetti = Soggetti::Elenco;
    // Member 4 is stored in section A, but his passage gives him C. The only row is for C, so he
    // is charged 30 euro only if the section is taken from the event.
    emissione.parametri.criteri = {.suddivisione = Suddivisione::Sezione};
    QVERIFY(aggiungiRiga(prova.db, emissione.parametri, {.valore = u"C"_s, .importo = euro(30)}));
    QCOMPARE(importi(prova, emissione), u"4=3000"_s);

    // For 2026 nothing has happened yet on 1 January, so all six pay in the Albo, member 4
    // included.
    emissione.parametri.ambito = {2026};
    emissione.parametri.criteri = {.quotaUnica = true};
    QCOMPARE(importi(prova, emissione), u"1=7000 2=7000 3=7000 4=7000 5=7000 6=7000"_s);
}

// By registration, on the Elenco Speciale too: who was never on the Ravi has only that day.
void TestTariffe::soloNellElenco()
{
    RegistroQuote prova;
    // Member 1 has no date of registration in the Albo, member 2 has one of 1999.
    for (const QVariant &ravi : {QVariant(), QVariant(QDate(1999, 5, 1))}) {
        const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                          {{u"dt_iscrizione"_s, ravi}, {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 1)}});
        // Clears the status rows, so that the entry in the Elenco is the only event on record.
        prova.db.esegui(u"DELETE FROM status_ragioniere WHERE cd_matr = ?"_s, chiave);
        scriviEvento(prova.db, chiave, u"EL IS IS 2020-01-01"_s);
    }
    // They had passed to it before two colleges became one: a record keeps the first day there until an update.
    for (const QDate nellElenco : {QDate(2020, 1, 1), QDate(2022, 1, 1)}) {
        const int chiave = prova.iscritto(
            u"VERDI"_s, u"UGO"_s, {{u"dt_iscrizione"_s, QDate(1999, 5, 1)}, {u"dt_iscrizione_elenco"_s, nellElenco}});
        for (const QString &evento :
             {u"AL CA TE 2020-01-01"_s, u"EL IS TA 2020-01-01"_s, u"EL CA DI 2021-12-31"_s, u"EL IS PC 2022-01-01"_s})
            scriviEvento(prova.db, chiave, evento);
    }
    // Cancelled there and registered here on one day, without a passage: he has been a member since 1999.
    const int senzaPassaggio = prova.iscritto(
        u"NERI"_s, u"IVO"_s, {{u"dt_iscrizione"_s, QDate(1999, 5, 1)}, {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 1)}});
    for (const QString &evento :
         {u"AL CA RI 1997-01-01"_s, u"AL IS RE 1999-05-01"_s, u"AL CA RI 2020-01-01"_s, u"EL IS IS 2020-01-01"_s})
        scriviEvento(prova.db, senzaPassaggio, evento);
    // The set is saved before its rows, which split at 1 January 2020: 50 euro up to the day
    // before, 20 from then on. Only member 1 falls in the second interval.
    const Emissione emissione{.parametri = prova.salva({.ambito = {2027, Soggetti::Elenco},
                                                        .criteri = {.iscrizione = DataIscrizione::Iscrizione}})};
    QVERIFY(aggiungiRiga(prova.db, emissione.parametri, {{}, {1990, 1, 1}, {2019, 12, 31}, euro(50)}));
    QVERIFY(aggiungiRiga(prova.db, emissione.parametri, {{}, {2020, 1, 1}, {2027, 12, 31}, euro(20)}));
    QCOMPARE(importi(prova, emissione), u"1=2000 2=5000 3=5000 4=5000 5=5000"_s);
}

void TestTariffe::quotaRidotta()
{
    RegistroQuote prova(u"FALCORIN"_s);
    nato(prova, {1970, 1, 1}, 2000);
    nato(prova, {1970, 1, 1}, 2000, {{u"fl_quota_ridotta"_s, true}});
    Emissione emissione{.parametri = unica};
    QCOMPARE(importi(prova, emissione), u"1=7000"_s);
    // With no reduced amount the member is not charged but named, so that the omission can be
    // noticed.
    QCOMPARE(calcolaQuote(prova.sessione, emissione).ridotteSenzaImporto, QStringList{u"ROSSI ANNA (102)"_s});
    emissione.nazionale = euro(30);
    // This college still asks the national share of a reduced member: 30 alone, against 70 + 30
    // for the other.
    QCOMPARE(importi(prova, emissione), u"1=10000 2=3000"_s);
    RegistroQuote senzaRidotte; // TESSAVORNE charges them nothing
    nato(senzaRidotte, {1970, 1, 1}, 2000, {{u"fl_quota_ridotta"_s, true}});
    QCOMPARE(importi(senzaRidotte, emissione), QString());
    emissione.nazionale = {};
    // With an amount given the reduced member pays 20 in place of 70.
    emissione.parametri.ridotta = euro(20);
    QCOMPARE(importi(prova, emissione), u"1=7000 2=2000"_s);
    // In the model for new members the flag has no effect and both pay the ordinary 70.
    emissione.parametri.criteri = {.nascita = true, .iscrizione = DataIscrizione::Iscrizione};
    QCOMPARE(importi(prova, emissione), u"1=7000 2=7000"_s);
}

void TestTariffe::nazionaleAgevolata()
{
    RegistroQuote prova;
    // Born on the reference day itself, member 1 pays the full share; 2, born one day later, pays
    // 70 + 10. The same day counts as inside in nuoviIscritti().
    nato(prova, {1990, 1, 1}, 2010);
    nato(prova, {1990, 1, 2}, 2010);
    // Birth and years are alternatives here: member 3 is too old but registered in 2025. Number 4
    // registered that year too, yet his first registration of 1999 decides.
    nato(prova, {1960, 1, 1}, 2025);
    nato(prova, {1960, 1, 1}, 2025, {{u"dt_prima_iscrizione"_s, QDate(1999, 1, 1)}});
    const Emissione emissione{
        .parametri = unica, .nazionale = euro(30), .nazionaleAgevolata = {2025, 2026, {1990, 1, 1}, euro(10)}};
    QCOMPARE(importi(prova, emissione), u"1=10000 2=8000 3=8000 4=10000"_s);
    const Dovuta agevolata = calcolaQuote(prova.sessione, emissione).annuali[1];
    QVERIFY(agevolata.nazionaleAgevolata && agevolata.quotaNazionale == euro(10));
    // The helper gives him no date of birth. One such member stops the run for everybody, and the
    // message names him.
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    QCOMPARE(rifiuto([&] { importi(prova, emissione); }),
             u"Manca la data di nascita di: Perito Industriale BIANCHI UGO (105)!"_s);
}

void TestTariffe::nuoviIscritti_data()
{
    using enum DataIscrizione;
    QTest::addColumn<Agevolazione>("nuovi");
    QTest::addColumn<Agevolazione>("senior");
    QTest::addColumn<DataIscrizione>("data");
    QTest::addColumn<QString>("attesi");
    // Registered from 2024 to 2026 and born on 1 January 1990 or later. Expected amounts are in
    // cents: 1 for new members, 2 for seniors, 3 for the others.
    const Agevolazione entrambe{2024, 2026, {1990, 1, 1}};
    QTest::newRow("both conditions") << entrambe << Agevolazione() << Iscrizione << u"1=1 2=3 3=3 4=1"_s;
    // Member 4 first registered in 2018, outside the years, and falls back to the ordinary fee.
    // The others have no first date, so their registration counts.
    QTest::newRow("first registration") << entrambe << Agevolazione() << Prima << u"1=1 2=3 3=3 4=3"_s;
    // Member 1 has seniority from 2015 and drops out; 4 has none and is judged by his registration
    // in 2026.
    QTest::newRow("seniority") << entrambe << Agevolazione() << Anzianita << u"1=3 2=3 3=3 4=1"_s;
    // Years of 0 mean no limit, so member 3 qualifies despite registering in 2023.
    QTest::newRow("birth alone") << Agevolazione{0, 0, {1990, 1, 1}} << Agevolazione() << Iscrizione
                                 << u"1=1 2=3 3=1 4=1"_s;
    QTest::newRow("years alone") << Agevolazione{2024, 2026} << Agevolazione() << Iscrizione << u"1=1 2=1 3=3 4=1"_s;
    // An empty reduction matches nobody rather than everybody.
    QTest::newRow("no condition") << Agevolazione() << Agevolazione() << Iscrizione << u"1=3 2=3 3=3 4=3"_s;
    // Member 2 meets both: he registered in 2026 and was born on the senior limit. The senior
    // amount wins.
    QTest::newRow("senior by birth, on the day")
        << Agevolazione{2024, 2026} << Agevolazione{0, 0, {1989, 12, 31}} << Iscrizione << u"1=1 2=2 3=3 4=1"_s;
    // 2024 belongs to both ranges and member 1 again gets the senior amount.
    QTest::newRow("senior by year") << entrambe << Agevolazione{2020, 2024} << Iscrizione << u"1=2 2=3 3=2 4=1"_s;
}

void TestTariffe::nuoviIscritti()
{
    QFETCH(Agevolazione, nuovi);
    QFETCH(Agevolazione, senior);
    QFETCH(DataIscrizione, data);
    RegistroQuote prova(u"DORVALIS"_s);
    nato(prova, {1990, 1, 1}, 2024, {{u"dt_anzianita"_s, QDate(2015, 1, 1)}});
    nato(prova, {1989, 12, 31}, 2026);
    nato(prova, {1995, 1, 1}, 2023);
    nato(prova, {1995, 1, 1}, 2026, {{u"dt_prima_iscrizione"_s, QDate(2018, 1, 1)}});
    // One, two and three cents make plain in the result which of the amounts was used.
    nuovi.importo = euro(0.01);
    senior.importo = euro(0.02);
    const Emissione emissione{prova.salva({.ambito = {2027},
                                           .criteri = {.nascita = true, .iscrizione = data},
                                           .importo = euro(0.03),
                                           .nuovi = nuovi,
                                           .senior = senior})};
    QTEST(importi(prova, emissione), "attesi");
    // Index 1 is member 2, who pays one, two or three cents depending on the row: the flag is set
    // whichever amount applies.
    QVERIFY(calcolaQuote(prova.sessione, emissione).annuali[1].agevolata);
}

void TestTariffe::abilitazione()
{
    RegistroQuote prova;
    const struct
    {
        int iscrizione;
        QDate abilitazione;
        // The first pair shows that calendar years are compared: 2020 less 2018 is 2 and within
        // the limit, 2020 less 2017 is 3 and not, though only a day lies between the
        // qualifications. Number 3 registered before 2020 and number 4 has no qualification, so
        // both pay in full.
        QString laurea, spedizione;
    } persone[]{{2020, {2018, 1, 1}, {}, u"0"_s},    {2020, {2017, 12, 31}, u"1987"_s, {}},
                {2019, {2019, 1, 1}, {}, u"2"_s},    {2022, {}, u"n.d."_s, u"1"_s},
                {2022, {2022, 1, 1}, u"1986"_s, {}}, {2022, {2022, 1, 1}, u"12/07/1986"_s, {}}};
    for (const auto &chi : persone) {
        const int chiave =
            nato(prova, {1960, 1, 1}, chi.iscrizione, {{u"fl_spedizione"_s, testoONull(chi.spedizione)}});
        prova.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataAbil) VALUES (?, 'A', 'a', ?)"_s,
                        chiave, chi.abilitazione);
        prova.db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, tipo_studio, data_titolo_studio) "
                        "VALUES (?, 1, 'L', ?)"_s,
                        chiave, chi.laurea);
    }
    // The reduced fee is for those registered from 2020 on and at most 2 years after qualifying.
    // Over 40 years from the degree nothing is due: 2027 less 1987 is 40 and still pays, less 1986
    // is 41 and does not. The 5 euro are added where fl_spedizione is 1 or 2, not for 0 or null.
    Emissione emissione{prova.salva({.ambito = {2027},
                                     .criteri = {.abilitazione = true},
                                     .importo = euro(100),
                                     .ridotta = euro(50),
                                     .abilitazione = {2020, 2, 40, euro(5)}})};
    QCOMPARE(importi(prova, emissione), u"1=5000 2=10000 3=10500 4=10500"_s);
    // Zero switches the degree limit off, and the two members with a degree of 1986 appear at the
    // reduced fee. The year is found both in "1986" and in "12/07/1986".
    emissione.parametri.abilitazione.anniLaurea = 0;
    QVERIFY(importi(prova, emissione).endsWith(u"5=5000 6=5000"));
}

void TestTariffe::suddivisa_data()
{
    using enum Suddivisione;
    using Righe = std::vector<RigaParametri>;
    QTest::addColumn<Criteri>("criteri");
    QTest::addColumn<Righe>("righe");
    QTest::addColumn<QString>("attesi");
    QTest::addColumn<QString>("manca");
    // A row for one value of the division, without dates.
    const auto per = [](const char16_t *valore, int importo) {
        return RigaParametri{.valore = QStringView(valore).toString(), .importo = euro(importo)};
    };
    // Two adjoining intervals that split between 1 and 2 June 2010; member 1 registered on 1 June,
    // so the last day is shown to be included.
    const Righe anni{{{}, {1900, 1, 1}, {2010, 6, 1}, euro(1)}, {{}, {2010, 6, 2}, {2030, 1, 1}, euro(2)}};
    // Member 2 belongs to court 4, which has no row, and is reported instead of charged. A missing
    // court is not an error, hence the empty last column.
    QTest::newRow("court") << Criteri{.suddivisione = Tribunale} << Righe{per(u"3", 1)} << u"1=3100"_s << QString();
    // Member 2 is stored with a small "b" and must still match row B.
    QTest::newRow("section") << Criteri{.suddivisione = Sezione} << Righe{per(u"A", 1), per(u"B", 2)}
                             << u"1=3100 2=3200"_s << u"Manca la sezione!"_s;
    // State 0 is a value like any other and must not be taken for a missing one.
    QTest::newRow("fund state, 0 among them")
        << Criteri{.suddivisione = StatoCassa} << Righe{per(u"0", 1), per(u"1", 2)} << u"1=3100 2=3200"_s
        << u"Manca lo stato di iscrizione alla cassa di previdenza!"_s;
    // Here the row's own share replaces the 30 euro of the emission: 1 + 5 for the first category,
    // 2 + 0 for the second, which gives none.
    QTest::newRow("category, with its own share")
        << Criteri{.suddivisione = Categoria} << Righe{{u"1"_s, {}, {}, euro(1), euro(5)}, per(u"2", 2)}
        << u"1=600 2=200"_s << u"Manca la categoria anagrafica!"_s;
    QTest::newRow("registration") << Criteri{.iscrizione = DataIscrizione::Iscrizione} << anni << u"1=3100 2=3200"_s
                                  << u"Manca la data di iscrizione!"_s;
    // Member 2 first registered in 2005 and moves to the older interval.
    QTest::newRow("first registration") << Criteri{.iscrizione = DataIscrizione::Prima} << anni << u"1=3100 2=3100"_s
                                        << u"Manca la data di iscrizione!"_s;
    // Both conditions must hold: member 1 has court 3 but was born in 1970, before its interval.
    // Number 2 was born on the first day of his and is covered.
    QTest::newRow("court and birth") << Criteri{.suddivisione = Tribunale, .nascita = true}
                                     << Righe{{u"3"_s, {1971, 1, 1}, {1999, 1, 1}, euro(1)},
                                              {u"4"_s, {1980, 1, 1}, {1999, 1, 1}, euro(2)}}
                                     << u"2=3200"_s << u"Manca la data di nascita!"_s;
}

void TestTariffe::suddivisa()
{
    QFETCH(Criteri, criteri);
    QFETCH(std::vector<RigaParametri>, righe);
    RegistroQuote prova(u"NEBROVA"_s);
    nato(prova, {1970, 1, 1}, 2010,
         {{u"codice_trib"_s, 3}, {u"Set"_s, u"A"_s}, {u"iscr_eppi"_s, 0}, {u"cd_categoria"_s, 1}});
    nato(prova, {1980, 1, 1}, 2020,
         {{u"codice_trib"_s, 4},
          {u"Set"_s, u"b"_s},
          {u"iscr_eppi"_s, 1},
          {u"cd_categoria"_s, 2},
          {u"dt_prima_iscrizione"_s, QDate(2005, 1, 1)}});
    const Emissione emissione{.parametri = prova.salva({.ambito = {2027}, .criteri = criteri}), .nazionale = euro(30)};
    // Rows refer to the saved set, so it has to exist in the Emissione before this loop.
    for (const RigaParametri &riga : righe)
        QVERIFY(aggiungiRiga(prova.db, emissione.parametri, riga));
    QTEST(importi(prova, emissione), "attesi");
    const Calcolo calcolo = calcolaQuote(prova.sessione, emissione);
    // Nobody may vanish: of the two members, whoever is not charged must be among those not
    // covered.
    QCOMPARE(calcolo.annuali.size() + size_t(calcolo.scoperti.size()), 2u);

    // A third member without any of the data the models look at.
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"dt_iscrizione"_s, QVariant()}});
    // Takes the first line after the heading with his name. If that heading is absent, section()
    // gives an empty text, as the court row expects.
    QTEST(rifiuto([&] { importi(prova, emissione); })
              .section(u"BIANCHI UGO (103) non sono corretti!\n"_s, 1)
              .section(u'\n', 0, 0),
          "manca");
}

void TestTariffe::praticanti()
{
    RegistroQuote prova;
    // ALFA to IOTA differ by state and dates. The states of ETA, ZETA, THETA and IOTA are judged
    // with the end dates in status_praticante: a suspension or interruption ending on 31 December
    // 2026 is over for 2027, one ending a day later or left open is not. IOTA also shows that the
    // ended first event must not hide the open second one.
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_iscrizione, dt_fine_pratica, "
        "codice_contribuente) VALUES (1, 'ALFA', 'A', 'IS', '2025-01-01', '2026-12-31', NULL), "
        "(2, 'BETA', 'B', 'IS', '2025-01-01', '2027-01-01', 'K2'), (3, 'GAMMA', 'C', 'IS', '2026-01-01', NULL, NULL), "
        "(4, 'DELTA', 'D', 'CA', '2025-01-01', NULL, NULL), (5, 'ETA', 'E', 'PD', '2025-01-01', NULL, NULL), "
        "(6, 'ZETA', 'F', 'PD', '2025-01-01', NULL, NULL), (7, 'THETA', 'G', 'IN', '2025-01-01', NULL, NULL), "
        "(8, 'IOTA', 'H', 'IN', '2025-01-01', NULL, NULL);"
        "INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
        "dt_finale) VALUES (5, 1, 'PR', 'PD', 'PD', '2026-02-01', '2026-12-31'), "
        "(6, 1, 'PR', 'PD', 'PD', '2026-02-01', '2027-01-01'), (7, 1, 'PR', 'IN', '03', '2026-02-01', '2026-12-31'), "
        "(8, 1, 'PR', 'PD', 'PD', '2025-02-01', '2025-03-01'), (8, 2, 'PR', 'IN', '03', '2026-02-01', NULL)"_s);
    // Practice that ends by this day is not charged. The national share is given on purpose
    // although trainees don't pay it: 60 + 1 is 61 euro. The division by court needs no rows here
    // and the amount of the set applies.
    Emissione emissione{.parametri = {.ambito = {2027, Soggetti::Praticanti},
                                      .criteri = {.suddivisione = Suddivisione::Tribunale},
                                      .importo = euro(60)},
                        .contributo = euro(1),
                        .nazionale = euro(30),
                        .finePratica = {2026, 12, 31}};
    // Sorted by surname, so ETA, key 5, comes before GAMMA, key 3.
    QCOMPARE(importi(prova, emissione), u"2=6100 5=6100 3=6100 7=6100"_s);
    emissione.parametri.criteri = {.iscrizione = DataIscrizione::Iscrizione};
    // The row covers 2025 alone, so GAMMA, registered on 1 January 2026, is no longer charged but
    // reported.
    QVERIFY(aggiungiRiga(prova.db, emissione.parametri, {{}, {2025, 1, 1}, {2025, 12, 31}, euro(40)}));
    const Calcolo calcolo = calcolaQuote(prova.sessione, emissione);
    QCOMPARE(importi(prova, emissione), u"2=4100 5=4100 7=4100"_s);
    // BETA comes first; the due carries class P and the code stored for the trainee.
    QCOMPARE(calcolo.annuali[0].classe + calcolo.annuali[0].codiceContribuente, u"PK2"_s);
    // ALFA ends on the very day given in finePratica and is excluded; BETA ends a day later and
    // pays.
    QCOMPARE(calcolo.esclusi, {u"ALFA A - Pratica terminata il 31/12/2026"_s});
    QCOMPARE(calcolo.sospesi, QStringList({u"IOTA H"_s, u"ZETA F"_s}));
    QCOMPARE(calcolo.scoperti, {u"I parametri per il calcolo delle quote del Perito Industriale GAMMA C\n"
                                "con data iscrizione 01/01/2026 non comprendono questo iscritto!"_s});
}

void TestTariffe::societa()
{
    RegistroQuote prova;
    // STUDIO has neither section nor state and must stay out of the run.
    prova.db.eseguiTutti(
        u"INSERT INTO associati (cd_gruppo, ds_descrizione, nr_sezione, cd_stato_attuale, dt_iscrizione) "
        "VALUES (7, 'ALFA STP', 1, 'IS', '2020-01-01'), (8, 'STUDIO', NULL, NULL, NULL)"_s);
    Emissione emissione{.parametri = unica, .nazionale = euro(30)};
    emissione.parametri.ambito.soggetti = Soggetti::Societa;
    QCOMPARE(importi(prova, emissione), u"7=10000"_s);
    emissione.parametri.criteri = {.iscrizione = DataIscrizione::Iscrizione};
    // A company without a matching row is reported in words of its own, different from those for a
    // person.
    QCOMPARE(calcolaQuote(prova.sessione, emissione).scoperti,
             {u"I parametri per il calcolo delle quote per la STP ALFA STP (1)\n"
              "con data iscrizione 01/01/2020 non comprendono questa STP!"_s});
    // An interval of a single day covers the company registered on it: 40 + 30 is 70 euro.
    QVERIFY(aggiungiRiga(prova.db, emissione.parametri, {{}, {2020, 1, 1}, {2020, 1, 1}, euro(40)}));
    QCOMPARE(importi(prova, emissione), u"7=7000"_s);

    // Both are suspended, but BETA STP only until 31 December 2026, so it pays for 2027; GAMMA STP
    // has no end date and does not.
    prova.db.eseguiTutti(
        u"INSERT INTO associati (cd_gruppo, ds_descrizione, nr_sezione, cd_stato_attuale, dt_iscrizione) "
        "VALUES (9, 'BETA STP', 2, 'SO', '2020-01-01'), (10, 'GAMMA STP', 3, 'SO', '2020-01-01');"
        "INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, cd_motivo, dt_evento, dt_fine_sosp) "
        "VALUES (9, 1, 3, 'SO', 'TD', '2026-02-01', '2026-12-31'), (10, 1, 3, 'SO', 'TI', '2026-02-01', NULL)"_s);
    QCOMPARE(importi(prova, emissione), u"7=7000 9=7000"_s);
}

PROVA(TestTariffe)
#include "test_rates.moc"
