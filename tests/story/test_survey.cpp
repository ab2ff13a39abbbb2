#include "national/communications/survey.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/suspensions.h"
#include "registers/qualifications/sectors/sectors.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "support/test_main.h"
#include "support/test_register.h"

// The quarterly survey of people whose lives are known, decided as the office does.
class TestRilevazioneDiVite : public QObject
{
    Q_OBJECT

private slots:
    void ogniCasella_data();
    void ogniCasella();
};

namespace {

using Domande::Tipo;

struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &edizione) : RegistroProva(edizione)
    {
        dialogo.impostaAdesso({QDate(2026, 3, 1), QTime(9, 0)});
    }

    QVariantMap dati(QDate giorno, const QString &motivo)
    {
        return {{u"cd_data_pres"_s, giorno},
                {u"dt_protocollo"_s, giorno},
                {u"nr_protocollo"_s, QString::number(++protocollo)},
                {u"cd_sg_prov_collegio"_s, motivo == u"TR" ? u"FE"_s : QString()},
                {u"cd_mot_evento"_s, motivo}};
    }
    int decidi(const Domande::Domanda &domanda, QDate giorno, const QString &sezione = u"A"_s)
    {
        Domande::registra(db, domanda);
        return Delibere::decidi(sessione,
                                {.domanda = db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag"_s).toLongLong(),
                                 .data = giorno,
                                 .decorrenza = giorno,
                                 .numeri = {.sezione = sezione}})
            .cdMatr;
    }
    int entra(const QString &cognome, QDate giorno, const QString &motivo = u"IS"_s, const QString &sezione = u"A"_s)
    {
        return decidi({.persona = {{u"ds_cognome"_s, cognome},
                                   {u"ds_nome"_s, u"ANNA"_s},
                                   {u"cd_sesso"_s, u"F"_s},
                                   {u"dt_nascita"_s, QDate(1985, 4, 12)},
                                   {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                   {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                   {u"cd_sta_nascita"_s, u"ITA"_s},
                                   {u"cd_fiscale"_s, cognome},
                                   {u"ds_ind_res"_s, u"VIA PO"_s},
                                   {u"ds_comune_res"_s, u"IMOLA"_s},
                                   {u"cd_cap_res"_s, u"40026"_s},
                                   {u"cd_sg_prov_res"_s, u"BO"_s},
                                   {u"codice_trib"_s, 1}},
                       .dati = dati(giorno, motivo)},
                      giorno, sezione);
    }
    void esce(int chi, QDate giorno, const QString &motivo = u"RI"_s)
    {
        decidi({.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = dati(giorno, motivo)}, giorno);
    }
    void settore(int chi, const QString &codice, QDate dal)
    {
        const qint64 riga = Settori::aggiungi(sessione, chi, codice, dal);
        Record scritto =
            *db.primaRiga(u"SELECT IDSettoreRag AS riga, * FROM Settori_Rag WHERE IDSettoreRag = ?"_s, riga);
        Settori::salva(sessione, scritto, {{u"DataIscr"_s, dal}});
    }

    int pratica(const QString &cognome, QDate giorno)
    {
        DomandePrat::SalvaDomandaIscrizione(
            db, {{{u"ds_cognome"_s, cognome}, {u"ds_nome"_s, u"EVA"_s}}, dati(giorno, {})}, false);
        DomandePrat::DeliberaIscrizione(sessione, db.ultimaChiave(), ++praticanti, giorno, giorno);
        return praticanti;
    }
    void finisce(int chi, QDate giorno)
    {
        EventiPrat::registra(sessione, {.operazione = u"FP"_s, .cdMatr = chi, .data = giorno, .dal = giorno});
    }
    void lascia(int chi, QDate giorno, const QString &motivo = u"RI"_s)
    {
        const qint64 domanda = DomandePrat::SalvaDomandaCancellazione(db, chi, dati(giorno, motivo));
        DomandePrat::DeliberaCancellazione(sessione, domanda, giorno, giorno);
    }

    // Category, name, section and number, and what it counts as in which column.
    QStringList rilevati(QDate dal)
    {
        Rilevazione::elabora(sessione, {.dal = dal, .al = dal.addMonths(3).addDays(-1)});
        QStringList righe;
        for (const Riga &riga : db.righe(
                 u"SELECT Stato || ' ' || substr(Nome, 1, instr(Nome, ' ')) || \"Set\" || NumIscr || "
                 "COALESCE(' A' || SezioneA, '') || COALESCE(' B' || SezioneB, '') || COALESCE(' E' || Elenco, '') "
                 "|| COALESCE(' PA' || RegistroA, '') || COALESCE(' PB' || RegistroB, '') FROM tmpRSO "
                 "WHERE CdMatr IS NOT NULL"_s))
            righe << riga.testo(0);
        righe.sort();
        return righe;
    }

    int protocollo = 0;
    int praticanti = 0;
};

} // namespace

void TestRilevazioneDiVite::ogniCasella_data()
{
    QTest::addColumn<QStringList>("trimestre"); // what there is besides the lives that every edition has
    QTest::addColumn<QStringList>("annoDopo");
    for (const char *edizione : {"DORVALIS", "KELVANTO", "MERIDANT"})
        QTest::newRow(edizione) << QStringList() << QStringList();
    QTest::newRow("FALCORIN") << QStringList{u"1 SALE B1 B1"_s,    u"6 SALE B1 B-1"_s,    u"6 SALE A11 A1"_s,
                                             u"1 SALITA A12 A1"_s, u"3 SALITA A12 A1"_s,  u"2 BREVE B3 B1"_s,
                                             u"3 BREVE B3 B1"_s,   u"2 PROMOSSO B4 B1"_s, u"3 PROMOSSO B4 B1"_s}
                              << QStringList{u"1 SALE A11 A1"_s};
    QTest::newRow("SOLVARIS") << QStringList{u"1 SALE B11 B1"_s,   u"6 SALE B11 B-1"_s,    u"6 SALE A11 A1"_s,
                                             u"1 SALITA A12 A1"_s, u"3 SALITA A12 A1"_s,   u"2 BREVE B13 B1"_s,
                                             u"3 BREVE B13 B1"_s,  u"2 PROMOSSO B14 B1"_s, u"3 PROMOSSO B14 B1"_s}
                              << QStringList{u"1 SALE A11 A1"_s};
    QTest::newRow("CARVENTI") << QStringList{u"1 DOPPIA A11 A1"_s,  u"2 DOPPIA B1 B1"_s,   u"1 DUE A12 A1"_s,
                                             u"1 DUE B2 B1"_s,      u"6 DUE A12 A-1"_s,    u"6 DUE B2 B-1"_s,
                                             u"6 DUE A13 E1"_s,     u"1 RIENTRA A15 E1"_s, u"6 RIENTRA A15 E-1"_s,
                                             u"6 RIENTRA A16 A1"_s, u"6 RIENTRA B3 B1"_s}
                              << QStringList{u"1 DOPPIA A11 A1"_s,  u"1 DOPPIA B1 B1"_s,    u"1 DUE A13 E1"_s,
                                             u"1 RIENTRA A14 A1"_s, u"1 RIENTRA A14 A-1"_s, u"1 RIENTRA A16 A1"_s,
                                             u"1 RIENTRA B3 B1"_s,  u"1 RIENTRA B3 B-1"_s,  u"1 RIENTRA B3 B1"_s};
    QTest::newRow("NEBROVA") << QStringList{u"2 SPECIALE C1 E1"_s, u"2 STRANIERA D1 E1"_s}
                             << QStringList{u"1 SPECIALE C1 E1"_s, u"1 STRANIERA D1 E1"_s};
}

void TestRilevazioneDiVite::ogniCasella()
{
    QFETCH(QStringList, trimestre);
    QFETCH(QStringList, annoDopo);
    Ufficio u(QString::fromLatin1(QTest::currentDataTag()));
    const QDate prima(2015, 1, 1);
    u.entra(u"RESTA"_s, prima);
    u.entra(u"CAPODANNO"_s, {2025, 1, 1});
    u.esce(u.entra(u"SANSILVESTRO"_s, prima), {2024, 12, 31});
    u.esce(u.entra(u"MUORE"_s, prima), {2025, 2, 1}, u"DE"_s);
    u.esce(u.entra(u"PARTE"_s, prima), {2025, 3, 31}, u"TR"_s);
    u.entra(u"VIENE"_s, {2025, 3, 1}, u"TR"_s);
    const int torna = u.entra(u"TORNA"_s, prima);
    u.esce(torna, {2020, 1, 1});
    u.decidi({.tipo = Tipo::Reiscrizione, .cdMatr = torna, .dati = u.dati({2025, 2, 10}, u"RE"_s)}, {2025, 2, 10});
    const int passa = u.entra(u"PASSA"_s, prima);
    u.decidi({.tipo = Tipo::Passaggio, .cdMatr = passa, .dati = u.dati({2025, 2, 15}, {})}, {2025, 2, 15});
    if (u.sessione.edizione.e({u"FALCORIN", u"SOLVARIS"})) {
        for (const auto &[cognome, dal] : {std::pair(u"SALE"_s, QDate(2025, 2, 20)), {u"SALITA"_s, {2020, 2, 20}}}) {
            const int chi = u.entra(cognome, prima, u"IS"_s, u"B"_s);
            u.settore(chi, u"Ba"_s, prima);
            u.settore(chi, u"Aa"_s, dal);
            if (cognome == u"SALITA")
                u.esce(chi, {2025, 2, 21});
        }
        // On one day he comes and goes, or passes and dies.
        u.esce(u.entra(u"BREVE"_s, {2025, 2, 22}, u"IS"_s, u"B"_s), {2025, 2, 22});
        const int muore = u.entra(u"PROMOSSO"_s, {2025, 1, 2}, u"IS"_s, u"B"_s);
        u.settore(muore, u"Aa"_s, {2025, 2, 22});
        u.esce(muore, {2025, 2, 22}, u"DE"_s);
    }
    if (u.sessione.edizione.e({u"CARVENTI"})) {
        const int doppia = u.entra(u"DOPPIA"_s, prima);
        u.settore(doppia, u"A-"_s, prima);
        u.settore(doppia, u"B-"_s, {2025, 2, 20});
        // On the Elenco Speciale he counts once.
        const int inElenco = u.entra(u"DUE"_s, prima);
        u.settore(inElenco, u"A-"_s, prima);
        u.settore(inElenco, u"B-"_s, {2016, 1, 1});
        u.decidi({.tipo = Tipo::Passaggio, .cdMatr = inElenco, .dati = u.dati({2025, 2, 15}, {})}, {2025, 2, 15});
        const int rientra = u.entra(u"RIENTRA"_s, prima);
        u.settore(rientra, u"A-"_s, prima);
        u.settore(rientra, u"B-"_s, {2016, 1, 1});
        u.decidi({.tipo = Tipo::Passaggio, .cdMatr = rientra, .dati = u.dati({2020, 2, 15}, {})}, {2020, 2, 15});
        u.decidi(
            {.tipo = Tipo::Passaggio, .elencoSpeciale = true, .cdMatr = rientra, .dati = u.dati({2025, 2, 15}, {})},
            {2025, 2, 15});
    }
    if (u.sessione.edizione.e({u"NEBROVA"})) {
        u.entra(u"SPECIALE"_s, {2025, 2, 20}, u"IS"_s, u"C"_s);
        u.entra(u"STRANIERA"_s, {2025, 2, 20}, u"IS"_s, u"D"_s);
    }

    u.pratica(u"ARRIVA"_s, {2025, 1, 1});
    u.finisce(u.pratica(u"FINISCE"_s, {2022, 1, 10}), {2025, 1, 10});
    u.lascia(u.pratica(u"LASCIA"_s, {2022, 1, 10}), {2025, 3, 31});
    const int finito = u.pratica(u"FINITO"_s, {2018, 1, 10});
    u.finisce(finito, {2020, 1, 10});
    u.lascia(finito, {2025, 2, 10});
    u.lascia(u.pratica(u"TRASLOCA"_s, {2022, 1, 10}), {2025, 3, 1}, u"TR"_s);

    trimestre += {u"1 RESTA A1 A1"_s,     u"2 CAPODANNO A2 A1"_s, u"1 MUORE A4 A1"_s,   u"3 MUORE A4 A1"_s,
                  u"1 PARTE A5 A1"_s,     u"5 PARTE A5 A1"_s,     u"4 VIENE A6 A1"_s,   u"2 TORNA A8 A1"_s,
                  u"1 PASSA A9 A1"_s,     u"6 PASSA A9 A-1"_s,    u"6 PASSA A10 E1"_s,  u"2 ARRIVA A1 PA1"_s,
                  u"1 FINISCE A2 PA1"_s,  u"3 FINISCE A2 PA1"_s,  u"1 LASCIA A3 PA1"_s, u"3 LASCIA A3 PA1"_s,
                  u"1 TRASLOCA A5 PA1"_s, u"5 TRASLOCA A5 PA1"_s};
    trimestre.sort();
    QCOMPARE(u.rilevati({2025, 1, 1}), trimestre);
    annoDopo += {u"1 RESTA A1 A1"_s,  u"1 CAPODANNO A2 A1"_s, u"1 VIENE A6 A1"_s,  u"1 TORNA A7 A1"_s,
                 u"1 TORNA A7 A-1"_s, u"1 TORNA A8 A1"_s,     u"1 PASSA A10 E1"_s, u"1 ARRIVA A1 PA1"_s};
    annoDopo.sort();
    QCOMPARE(u.rilevati({2026, 1, 1}), annoDopo);
}

PROVA(TestRilevazioneDiVite)
#include "test_survey.moc"
