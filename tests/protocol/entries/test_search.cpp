/*
 * Checks which entries the search and the list return, for single criteria, for some pairs of them
 * and under the limits set on a user. sqlRicerca and sqlElenco build a condition of SQL text and
 * bound values; Archivio::numeri runs it on a small fixed register and gives back the numbers.
 * They come in the order of the query, so the expected lists also check that the highest number is
 * first.
 */
#include "office.h"
#include "protocol/entries/list/entry_query.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

// Outgoing: 1 to the member, 2 to a list with him, 3 to the correspondent of the same key, 41. Internal: 2.
struct Archivio : Ufficio
{
    Archivio()
    {
        // altro is taken by value because the common columns are merged into it before the entry
        // is registered.
        const auto lettera = [this](int numero, const QString &tipo, int id, const QString &oggetto,
                                    QVariantMap altro) {
            altro.insert({{u"tipo_corrispondente"_s, tipo}, {u"id_corrispondente"_s, id}, {u"note"_s, oggetto}});
            registra(*this, {2026, 0, numero, u"OUT"_s}, altro);
        };
        db.eseguiTutti(u"INSERT INTO prot_uo (id_uo, descrizione) VALUES (1, 'Segreteria')"_s);
        lettera(1, u"A"_s, rossi, u"Quota dell'anno"_s, {{u"Riferimento"_s, u"AB/12"_s}, {u"cd_utente"_s, u"lucia"_s}});
        lettera(2, u"L"_s, -1, u"Assemblea"_s, {{u"Riferimento"_s, u"12/AB"_s}, {u"id_uo"_s, 1}});
        lettera(3, u"C"_s, 1, u"Sconto 100%"_s, {{u"dt_protocollo"_s, QDate(2026, 1, 5)}});
        registra(*this, {2026, 0, 2, u"INT"_s}, {{u"mittdest_ext"_s, u"Università"_s}});
        // The two people on the list of entry 2. These rows hold year, month, number and list but
        // no kind, so internal entry 2 shares their key and must not be found through them.
        db.esegui(u"INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 2, -1, 'A', ?), (2026, 0, 2, -1, 'S', 1)"_s,
                  rossi);
        db.eseguiTutti(u"INSERT INTO simpatizzante (cd_matr, cd_fiscale) VALUES (1, '80012345678')"_s);
        db.eseguiTutti(u"INSERT INTO prot_reg_contenuti VALUES (2026, 0, 1, 'OUT', 1), (2026, 0, 3, 'OUT', 2)"_s);
    }

    QList<int> numeri(const Condizione &sql)
    {
        QList<int> trovati;
        for (const Riga &riga : db.righe(sql.testo, sql.valori))
            trovati << riga.intero(u"id_prot");
        return trovati;
    }
};

} // namespace

class TestSearch : public QObject
{
    Q_OBJECT

private slots:
    void criteria()
    {
        Archivio archivio;
        // Entry 3 has the same key under type C, so a search that compared the key without the
        // type would return it as well.
        const Corrispondente rossi{u"A"_s, archivio.rossi};
        // A reference matches from its start: ab finds AB/12, while *ab finds 12/AB, which ends
        // with it. In the subject || separates alternatives, the spaces around them are dropped
        // and an empty one is ignored, or it would match entry 3 too. A percent sign is plain
        // text, found just in Sconto 100%. Accents and capitals don't count. senzaListe leaves out
        // whoever is reached through a list, so 2 goes and 1 stays. A range of years from 1900 to
        // 1900 filters nothing.
        const std::vector<std::pair<Criteri, QList<int>>> casi{
            {{.annoDal = 1900, .annoAl = 1900}, {41, 3, 2, 1}},
            {{.riferimento = u"ab"_s}, {1}},
            {{.riferimento = u"*ab"_s}, {2}},
            {{.oggetto = u"DELL'||blea||"_s}, {2, 1}},
            {{.oggetto = u"quota || assemblea "_s}, {2, 1}},
            {{.oggetto = u"%"_s}, {3}},
            {{.denominazione = u"ossi"_s}, {2, 1}},
            {{.denominazione = u"òssi"_s, .senzaListe = true}, {1}},
            {{.codiceFiscale = u"RSSNNA80A41A944X"_s}, {2, 1}},
            {{.codiceFiscale = u"80012345678"_s}, {2}},
            {{.codiceFiscale = u"RSSNNA80A41A944X"_s, .senzaListe = true}, {1}},
            {{.idUo = 1}, {2}},
            {{.destinazione = rossi}, {2, 1}},
            {{.destinazione = rossi, .senzaListe = true}, {1}},
            {{.al = QDate(2026, 1, 5)}, {3}},
            {{.numeroDal = 2, .numeroAl = 3}, {3, 2}},
            {{.argomenti = {1, 2}}, {3, 1}},
        };
        for (const auto &[criteri, attesi] : casi)
            QCOMPARE(archivio.numeri(sqlRicerca(archivio.sessione, u"OUT"_s, criteri)), attesi);
        QVERIFY(archivio.numeri(sqlRicerca(archivio.sessione, u"INT"_s, {.destinazione = rossi})).isEmpty());
        QCOMPARE(archivio.numeri(sqlRicerca(archivio.sessione, u"INT"_s, {.denominazione = u"universita"_s})), {2});
        // A code of the wrong shape is refused with a message, not answered with an empty list.
        QVERIFY(!rifiutoDi([&] { sqlRicerca(archivio.sessione, u"IN"_s, {.codiceFiscale = u"123"_s}); }).isEmpty());
    }

    void restrictionsHoldForListAndSearch_data()
    {
        QTest::addColumn<int>("sicurezza");
        QTest::addColumn<QString>("unita");
        QTest::addColumn<int>("visibile");
        // Entry 1 was written by lucia in small letters and the user is LUCIA, so the comparison
        // must ignore case.
        QTest::newRow("own entries") << 1 << QString() << 1;
        // Entry 3 has content 2, which the test ties to the workflow that names this user.
        QTest::newRow("workflow") << 2 << QString() << 3;
        // Entry 2 belongs to unit 1, for which the user has the right to outgoing entries.
        QTest::newRow("unit") << 0 << u"01/01/2026"_s << 2;
    }
    void restrictionsHoldForListAndSearch()
    {
        QFETCH(int, sicurezza);
        QFETCH(QString, unita);
        QFETCH(int, visibile);
        Archivio archivio;
        archivio.sessione.utente = {u"LUCIA"_s, u"2"_s};
        archivio.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, sicurezza);
        archivio.impostazioni.imposta(Impostazioni::ProtocolloUnitaOrganizzative, unita);
        // All three grants are present in each row of data, so it is the settings that pick the
        // one that counts.
        archivio.db.eseguiTutti(u"INSERT INTO prot_workflow (id_workflow, Utenti) VALUES (1, 'LUCIA');"
                                "UPDATE prot_contenuti SET id_workflow = 1 WHERE id = 2;"
                                "INSERT INTO prot_sicurezza (cd_utente, id_uo, fl_prot_OUT) VALUES ('LUCIA', 1, 1)"_s);
        QCOMPARE(archivio.numeri(sqlElenco(archivio.sessione, {2026, 0, 0, u"OUT"_s})), QList{visibile});
        for (const Criteri &criteri : {Criteri(), {.denominazione = u"o"_s}}) // each letter has somebody with an O
            QCOMPARE(archivio.numeri(sqlRicerca(archivio.sessione, u"OUT"_s, criteri)), QList{visibile});
        // None of the grants reaches the internal entry, which must stay out of the list in all
        // three cases.
        QVERIFY(archivio.numeri(sqlElenco(archivio.sessione, {2026, 0, 0, u"INT"_s})).isEmpty());
    }
};

PROVA(TestSearch)
#include "test_search.moc"
