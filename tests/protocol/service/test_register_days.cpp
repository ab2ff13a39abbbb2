#include "core/setting_names.h"
#include "platform/database/presence.h"
#include "protocol/service/entry_save.h"
#include "support/test_entries.h"
#include "support/test_main.h"
#include "support/wrong_clock.h"

using namespace Protocollo;

namespace {

// Monday 16/03/2026. Friday's register lists 15 to 17; 18 and 19 are of today.
struct Ufficio : RegistroProva
{
    explicit Ufficio(int modo = 1)
    {
        impostazioni.imposta(Impostazioni::ProtocolloInformatico, modo);
        for (int numero = 15; numero <= 19; ++numero)
            registra(*this, {2026, 0, numero, u"IN"_s}, {{u"dt_protocollo"_s, numero <= 17 ? venerdi : oggi}});
        chiudi(venerdi);
    }

    void chiudi(QDate giorno)
    {
        db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES (?)"_s, giorno);
        db.esegui(u"INSERT INTO prot_rgp_reg SELECT ?, anno, mese, id_prot, tipo FROM prot_registrazione "
                  "WHERE dt_protocollo = ?"_s,
                  db.ultimaChiave(), giorno);
    }
    // As an older version let him.
    void scriviData(int numero, QDate data)
    {
        db.esegui(u"UPDATE prot_registrazione SET dt_protocollo = ? WHERE id_prot = ?"_s, data, numero);
    }
    Chiave salva(Voce voce, Salvataggio come = {})
    {
        cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, voce.nuova);
        come.regime = Regime::leggi(sessione);
        return salvaVoce(sessione, voce, documento, come);
    }
    // Returns the refusal.
    QString sposta(int numero, QDate data)
    {
        Voce voce = Voce::leggi(sessione, {2026, 0, numero, u"IN"_s});
        voce.dt_protocollo = data;
        return rifiutoDi([&] { salva(voce); });
    }
    QString dataDi(int numero)
    {
        return colonnaDi(db, u"SELECT dt_protocollo FROM prot_registrazione WHERE id_prot = ?"_s, {numero}).value(0);
    }

    static inline const QDate venerdi{2026, 3, 13};
    static inline const QDate oggi{2026, 3, 16};
};

} // namespace

class TestRegisterDays : public QObject
{
    Q_OBJECT

private slots:
    void aWorkstationADayAheadFollowsTheServer()
    {
        Ufficio ufficio(2);
        const std::chrono::hours unGiorno(24);
        spostaOrologio(unGiorno);
        const auto torna = qScopeGuard([] { spostaOrologio({}); });
        ufficio.dialogo.impostaAdesso(ufficio.dialogo.adesso().addDays(1));
        const UsoCondiviso aperto(ufficio.db);
        Voce voce = Voce::diOggi(ufficio.sessione, u"IN"_s);
        voce.note = u"A"_s;
        QCOMPARE(ufficio.dataDi(ufficio.salva(voce).numero), Ufficio::oggi.toString(Qt::ISODate));
        QCOMPARE(ufficio.dialogo.avvisi().size(), 1);
        QVERIFY(ufficio.dialogo.avvisi()[0].contains(u"17/03/2026"));
    }

    void aSavedEntryKeepsToTheOpenDays()
    {
        Ufficio ufficio;
        ufficio.scriviData(18, ufficio.oggi.addDays(-1));
        const std::vector<std::tuple<int, QDate, QString>> casi{
            {17, ufficio.oggi, u"già elaborato per il 13/03/2026"_s},
            {18, ufficio.venerdi, u"già elaborato per il 13/03/2026"_s},
            {19, ufficio.oggi.addDays(1), u"nel futuro"_s},
            {19, ufficio.oggi.addDays(-2), u"protocollo precedente! (0000018 del 15/03/2026)"_s},
            {19, QDate(2025, 3, 16), u"L'anno non corrisponde"_s},
            {19, ufficio.oggi.addDays(-1), QString()},
            {18, ufficio.oggi, u"protocollo successivo! (0000019 del 15/03/2026)"_s}};
        for (const auto &[numero, data, atteso] : casi) {
            const QString rifiuto = ufficio.sposta(numero, data);
            QVERIFY2(atteso.isEmpty() ? rifiuto.isEmpty() : rifiuto.contains(atteso), qPrintable(rifiuto + atteso));
        }
        ufficio.chiudi(ufficio.oggi);
        QVERIFY(ufficio.sposta(17, ufficio.venerdi).contains(u"Non è consentita la modifica"));
    }

    // What an older version has left can be put right, with today's date alone allowed as well, and days later.
    void aWrongDateCanBeMended()
    {
        const std::vector<std::tuple<int, QDate, QDate>> casi{
            {18, {2026, 5, 1}, Ufficio::oggi}, // mistyped: it keeps every new entry out
            {18, Ufficio::venerdi, Ufficio::oggi}, // put into a closed day, whose register lacks it
            {17, Ufficio::oggi, Ufficio::venerdi}}; // taken out of the one that lists it
        for (const int modo : {1, 2}) {
            for (const auto &[numero, sbagliata, giusta] : casi) {
                Ufficio ufficio(modo);
                ufficio.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 27), QTime(9, 0)));
                QVERIFY(!dataDaCorreggere(ufficio.sessione, {2026, 0, numero, u"IN"_s}, giusta));
                ufficio.scriviData(numero, sbagliata);
                QVERIFY(dataDaCorreggere(ufficio.sessione, {2026, 0, numero, u"IN"_s}, sbagliata));
                QCOMPARE(ufficio.sposta(numero, giusta), QString());
            }
        }
    }

    // Neither has a place between its neighbours while the other one stands where it is.
    void twoWrongDatesSideBySideCanBeMended()
    {
        Ufficio ufficio;
        ufficio.scriviData(18, {2026, 5, 1});
        ufficio.scriviData(19, Ufficio::venerdi);
        for (const int numero : {18, 19}) {
            Voce voce = Voce::leggi(ufficio.sessione, {2026, 0, numero, u"IN"_s});
            voce.dt_protocollo = Ufficio::oggi;
            ControllaDataProtocollo(ufficio.sessione, voce, Regime::leggi(ufficio.sessione));
            QCOMPARE(ufficio.sposta(numero, Ufficio::oggi), QString());
        }
    }

    // The first of them is in order with the second.
    void aRunOfWrongDatesCanBeMendedDaysLater()
    {
        Ufficio ufficio;
        registra(ufficio, {2026, 0, 20, u"IN"_s}, {{u"dt_protocollo"_s, Ufficio::oggi}});
        ufficio.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 27), QTime(9, 0)));
        for (const int numero : {18, 19})
            ufficio.scriviData(numero, {2026, 3, 20});
        for (const int numero : {18, 19})
            QCOMPARE(ufficio.sposta(numero, Ufficio::oggi), QString());
    }

    void aTypedNumberDoesNotStopTheDailyRegister()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"DELETE FROM prot_registrazione WHERE id_prot = 18"_s); // an older version left a gap
        Voce voce = Voce::diOggi(ufficio.sessione, u"IN"_s);
        for (const auto &[numero, atteso] : {std::pair(21, u"mancherebbero dei numeri: il prossimo è 0000020"_s),
                                             {19, u"0000019 è già stato utilizzato"_s},
                                             {14, u"protocollo successivo! (0000015 del 13/03/2026)"_s},
                                             {18, QString()},
                                             {20, QString()}}) {
            voce.chiave.numero = numero;
            cDocumento documento(ufficio.sessione, voce.chiave, voce.dt_protocollo, true);
            const QString rifiuto = rifiutoDi([&] {
                salvaVoce(ufficio.sessione, voce, documento,
                          {.regime = {.ProtocolloInformatico = 1, .ModoRecupero = true}});
            });
            QVERIFY2(atteso.isEmpty() ? rifiuto.isEmpty() : rifiuto.contains(atteso), qPrintable(rifiuto));
        }
    }

    void aLockedDateFollowsTheClock()
    {
        Ufficio ufficio(2);
        const Voce voce = Voce::diOggi(ufficio.sessione, u"OUT"_s);
        ufficio.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 17), QTime(0, 1)));
        QCOMPARE(ufficio.salva(voce).numero, 20);
        QCOMPARE(ufficio.dataDi(20), u"2026-03-17");
        ufficio.dialogo.impostaAdesso(QDateTime(QDate(2027, 1, 1), QTime(0, 1)));
        QCOMPARE(ufficio.salva(voce), Chiave({2027, 0, 1, u"OUT"_s}));
    }

    void whatIsAddedAfterTheInsertionIsLoggedOnceTheDayIsClosed()
    {
        Ufficio ufficio;
        Voce voce = Voce::leggi(ufficio.sessione, {2026, 0, 19, u"IN"_s});
        for (const QString &oggetto : {u"A"_s, u"B"_s}) {
            voce.note = oggetto;
            ufficio.salva(voce, {.continua = true});
            ufficio.chiudi(ufficio.oggi);
            ufficio.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 17), QTime(9, 0)));
        }
        QCOMPARE(colonnaDi(ufficio.db, u"SELECT modifica FROM prot_reg_mod"_s),
                 QStringList{u"Oggetto: sostituito [A] con [B]\r\n"_s});
    }

    void anInternalEntryIsOfItsYear()
    {
        Ufficio ufficio;
        Voce voce = Voce::diOggi(ufficio.sessione, u"INT"_s);
        voce.dt_protocollo = QDate(2025, 3, 16);
        QVERIFY(rifiutoDi([&] { ufficio.salva(voce); }).startsWith(u"L'anno non corrisponde"));
    }
};

PROVA(TestRegisterDays)
#include "test_register_days.moc"
