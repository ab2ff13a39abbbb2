#include "core/setting_names.h"
#include "core/users.h"
#include "protocol/service/rights.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

// One entry of every kind in no unit, in unit 3 and in unit 5; its number begins with its unit.
struct Ufficio : RegistroProva
{
    Ufficio()
    {
        db.esegui(u"INSERT INTO prot_uo (id_uo, descrizione) VALUES (3, 'Segreteria'), (5, 'Tesoreria')"_s);
        for (const int unita : {0, 3, 5}) {
            for (const QString &tipo : {u"IN"_s, u"OUT"_s, u"INT"_s})
                registra(*this, {2026, 0, unita, tipo}, {{u"id_uo"_s, unita ? QVariant(unita) : QVariant()}});
        }
        impostazioni.imposta(Impostazioni::ProtocolloUnitaOrganizzative, u"01/01/2020"_s);
        sessione.utente = {.codice = u"ANNA"_s, .livello = u"2"_s};
    }

    QString visti(const DirittiUnita &diritti)
    {
        const Condizione generali = eAnche(diritti.WhereIdUO_Tipo());
        const Condizione interni = eAnche(diritti.WhereIdUO_TipoInt());
        return colonnaDi(db,
                         u"SELECT id_prot || tipo FROM prot_registrazione WHERE TRUE"_s + generali.testo
                             + u" UNION SELECT id_prot || 'INT' FROM prot_interno WHERE TRUE"_s + interni.testo,
                         generali.valori + interni.valori)
            .join(u' ');
    }
};

const QString tutti = u"0IN 0INT 0OUT 3IN 3INT 3OUT 5IN 5INT 5OUT"_s;

} // namespace

class TestRights : public QObject
{
    Q_OBJECT

private slots:
    void grantsDecideWhatIsSeenAndWritten_data()
    {
        QTest::addColumn<QString>("ruolo");
        QTest::addColumn<QString>("permessi"); // unit, in, out, internal
        QTest::addColumn<QString>("visti");
        QTest::addColumn<bool>("scriveOutIn5");
        QTest::newRow("no grant") << u"2"_s << QString() << QString() << false;
        QTest::newRow("no grant, role T") << u"T"_s << QString() << tutti << true;
        QTest::newRow("only without a unit") << u"2"_s << u"(NULL, 0, 0, 0)"_s << tutti << true;
        QTest::newRow("one register of one unit") << u"1"_s << u"(5, 0, 1, 0)"_s << u"5OUT"_s << true;
        QTest::newRow("another register") << u"2"_s << u"(5, 0, 0, 1), (3, 0, 1, 0)"_s << u"3OUT 5INT"_s << false;
        QTest::newRow("a unit and none") << u"2"_s << u"(3, 1, 0, 0), (NULL, 1, 1, 1)"_s << u"0IN 0INT 0OUT 3IN"_s
                                         << true;
    }
    void grantsDecideWhatIsSeenAndWritten()
    {
        QFETCH(QString, ruolo);
        QFETCH(QString, permessi);
        Ufficio ufficio;
        ufficio.sessione.utente.livello = ruolo;
        if (!permessi.isEmpty())
            ufficio.db.esegui(u"INSERT INTO prot_sicurezza (cd_utente, id_uo, fl_prot_in, fl_prot_out, fl_prot_int) "
                              "SELECT 'ANNA', * FROM (VALUES %1)"_s.arg(permessi));
        const DirittiUnita diritti(ufficio.sessione);
        QTEST(ufficio.visti(diritti), "visti");
        QTEST(diritti.ControllaTipoIdUO(u"OUT"_s, 5), "scriveOutIn5");
    }

    void anotherOperatorHasHisOwnRoleAndUnits()
    {
        Ufficio ufficio;
        Utenti::crea(ufficio.db, ufficio.sessione.edizione, {.codice = u"CAPO"_s, .livello = u"1"_s},
                     u"una password"_s);
        ufficio.db.esegui(u"INSERT INTO prot_sicurezza (cd_utente, id_uo, fl_prot_in) VALUES ('LUCA', 3, 1)"_s);
        QCOMPARE(ufficio.visti(DirittiUnita(ufficio.sessione, u"CAPO"_s)), tutti);
        ufficio.sessione.utente.livello = u"1"_s;
        QCOMPARE(ufficio.visti(DirittiUnita(ufficio.sessione, u"IGNOTO"_s)), QString());
        const Condizione unita = DirittiUnita(ufficio.sessione, u"LUCA"_s).WhereIdUO();
        QCOMPARE(colonnaDi(ufficio.db, u"SELECT descrizione FROM prot_uo WHERE "_s + unita.testo, unita.valori),
                 QStringList{u"Segreteria"_s});
        QCOMPARE(LeggiIdUO(ufficio.db, 9), u"Unità Organizzativa inesistente!"_s);

        ufficio.impostazioni.imposta(Impostazioni::ProtocolloUnitaOrganizzative, u"no"_s);
        QCOMPARE(ufficio.visti(DirittiUnita(ufficio.sessione, u"LUCA"_s)), tutti);
    }

    void workflowsMatchWholeLines()
    {
        Ufficio ufficio;
        ufficio.db.eseguiTutti(
            u"INSERT INTO prot_workflow (id_workflow, Utenti) VALUES (1, 'ANNA\r\nLUCA\r\nANNA\r\n'), "
            "(2, 'MARIANNA\r\n'), (3, NULL);"
            "INSERT INTO prot_contenuti (id, id_workflow) VALUES (101, 1), (102, 2), (103, NULL)"_s);
        const auto argomenti = [&] {
            const Condizione dove = WhereWorkflow(ufficio.sessione);
            return colonnaDi(ufficio.db, u"SELECT id FROM prot_contenuti WHERE "_s + dove.testo, dove.valori);
        };
        QCOMPARE(argomenti(), QStringList{u"101"_s});
        ufficio.sessione.utente.codice = u"MARIA"_s;
        QCOMPARE(argomenti(), QStringList());

        ufficio.impostazioni.ScriviByNome(u"ProtocolloAnnotazioniExt"_s, u"1"_s, u"marianna\r\n\r\nLuca"_s);
        QVERIFY(CercaOperatoreAnnotazioniNotifiche(ufficio.sessione, u"LUCA"_s));
        QVERIFY(!CercaOperatoreAnnotazioniNotifiche(ufficio.sessione, u"ANNA"_s));
    }
};

PROVA(TestRights)
#include "test_rights.moc"
