#include "platform/values/files.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/repointing.h"
#include "protocol/service/topics.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

QVariantMap di(const QString &tipo, int id)
{
    return {{u"tipo_corrispondente"_s, tipo}, {u"id_corrispondente"_s, id}};
}

QString disegno(const std::vector<Argomento> &argomenti)
{
    QStringList nomi;
    for (const Argomento &argomento : argomenti)
        nomi << argomento.descr + (argomento.figli.empty() ? QString() : u'(' + disegno(argomento.figli) + u')');
    return nomi.join(u' ');
}

} // namespace

class TestParties : public QObject
{
    Q_OBJECT

private slots:
    void aMemberIsNamedWithHisNumber_data()
    {
        QTest::addColumn<QString>("edizione");
        QTest::addColumn<QString>("cliente");
        QTest::addColumn<QString>("cambia");
        QTest::addColumn<QString>("nome");
        const auto caso = [](const char16_t *edizione, const char16_t *cliente, const char16_t *cambia,
                             const char16_t *numero) {
            QTest::newRow(qPrintable(QString::fromUtf16(numero)))
                << QString::fromUtf16(edizione) << QString::fromUtf16(cliente) << QString::fromUtf16(cambia)
                << u"ROSSI ANNA "_s + QString::fromUtf16(numero);
        };
        caso(u"TESSAVORNE", u"", u"cd_stato_attuale = 'CA'", u"(* Ravi  12)");
        caso(u"TESSAVORNE", u"", u"fl_iscritto_elenco = 1, nr_elenco = 3, cd_stato_attuale = 'CA'", u"(E.S.  3)");
        caso(u"TESSAVORNE", u"", u"cd_stato_attuale = NULL, cd_stato_elenco = 'CA', nr_elenco = 3", u"(* E.S.  3)");
        caso(u"FALCORIN", u"", u"nr_sezione = 7", u"(Ravi A 7)");
        caso(u"FALCORIN", u"", u"nr_sezione = NULL", u"(Ravi A-)");
        caso(u"FALCORIN", u"QZA-01", u"nr_sezione = 7, controllo_qza01 = 'K'", u"(Ravi 00007 K)");
        caso(u"FALCORIN", u"QZA-03", u"nr_sezione = 7, fl_old_ordinamento = 1", u"(Ravi   7)");
        caso(u"SOLVARIS", u"", u"nr_sezione = 7", u"(Ravi A  12)");
    }
    void aMemberIsNamedWithHisNumber()
    {
        QFETCH(QString, edizione);
        QFETCH(QString, cliente);
        QFETCH(QString, cambia);
        RegistroProva prova(edizione, cliente);
        const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"nr_collegio"_s, 12}, {u"Set"_s, u"A"_s}});
        prova.db.esegui(u"UPDATE ragioniere SET "_s + cambia);
        QTEST(LeggiMittDest(prova.sessione, {u"A"_s, membro}).denominazione, "nome");
    }

    void anApplicantHasNoNumberYet()
    {
        RegistroProva prova;
        prova.db.eseguiTutti(u"INSERT INTO ragioniere (cd_matr, nr_collegio, ds_cognome, ds_nome) "
                             "VALUES (-3, -3, 'ROSSI', 'ANNA');"
                             "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (-2, 'NERI', 'LUCA')"_s);
        QCOMPARE(nomiDi(prova.sessione, {{u"A"_s, -3}, {u"P"_s, -2}}), (QStringList{u"ROSSI ANNA"_s, u"NERI LUCA"_s}));
    }

    void partiesWithOneKeyAreToldApart()
    {
        RegistroProva prova;
        const int id = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                      {{u"nr_collegio"_s, 12},
                                       {u"ds_ind_studio"_s, u""_s},
                                       {u"ds_ind_res"_s, u"VIA CASA"_s},
                                       {u"cd_fiscale"_s, u"RSS"_s}});
        prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (?, 'NERI', 'LUCA')"_s, id);
        prova.db.esegui(u"INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome) VALUES (?, 'BLU', 'EVA')"_s, id);
        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, pec) VALUES (?, 'COMUNE', 'c@pec.it')"_s,
                        id);
        prova.db.esegui(u"INSERT INTO prot_liste (id, descr) VALUES (?, 'Consiglio')"_s, id);
        int numero = 0;
        for (const QChar tipo : u"APSCL"_s)
            registra(prova, {2026, 0, ++numero, u"IN"_s}, di(tipo, id));
        registra(prova, {2026, 0, ++numero, u"IN"_s}, {{u"mittdest_ext"_s, u"Un passante"_s}});

        QCOMPARE(colonnaDi(prova.db, u"SELECT "_s + sqlMittDest(prova.sessione, u"r"_s)
                                         + u" FROM prot_registrazione r ORDER BY id_prot"_s),
                 QStringList({u"ROSSI ANNA (Ravi  12)"_s, u"NERI LUCA (Prat. %1)"_s.arg(id), u"BLU EVA"_s, u"COMUNE"_s,
                              u"Consiglio"_s, u"Un passante"_s}));
        for (const QChar tipo : u"APSCL"_s)
            QVERIFY(LeggiMittDest(prova.sessione, {tipo, id}).trovato);
        QCOMPARE(LeggiMittDest(prova.sessione, {u"A"_s, id}).indirizzo, u"VIA CASA"_s);
        QCOMPARE(LeggiMittDest(prova.sessione, {u"C"_s, id}).pec, u"c@pec.it"_s);
        QCOMPARE(LeggiMittDest(prova.sessione, {u"X"_s, id}).denominazione, u"*** anagrafica non trovata ***"_s);
        QCOMPARE(LeggiMittDestDaProtocollo(prova.sessione, {2026, 0, 1, u"IN"_s}).codicefiscale, u"RSS"_s);
    }

    void aPracticeIsNeverTakenForAMember()
    {
        RegistroProva prova;
        const int membro =
            prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_legalmail2"_s, u"d'a@pec.it"_s}, {u"ds_internet"_s, u""_s}});
        prova.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione, cd_iva) VALUES (?, 'STUDIO', '123')"_s,
                        membro);
        QVERIFY(!CercaEmailPEC(prova.db, u" "_s, {}, {}).trovato);
        QVERIFY(!CercaEmailPEC(prova.db, {}, {}, u"123"_s).trovato);

        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, pec, cd_partita_iva) "
                        "VALUES (9, 'DITTA', 'd''a@pec.it', '123')"_s);
        const Titolare perIva = CercaEmailPEC(prova.db, {}, {}, u"123"_s);
        QVERIFY(perIva.trovato == Corrispondente({u"C"_s, 9}));
        QCOMPARE(perIva.RicTrovati, u"STUDIO - Ravi\r\n"_s);
        const Titolare perPosta = CercaEmailPEC(prova.db, u"D'A@pec.it"_s, {}, {});
        QVERIFY(perPosta.trovato == Corrispondente({u"A"_s, membro}));
        QCOMPARE(perPosta.RicDenominazione + u'|' + perPosta.RicTrovati, u"ROSSI ANNA|DITTA - Corrispondente\r\n"_s);
    }

    void ofSeveralWithOneAddressTheRightOneIsTaken()
    {
        RegistroProva prova;
        const auto socio = [&](const QString &cognome, const QString &nome, const QVariant &stato) {
            return prova.iscritto(cognome, nome,
                                  {{u"ds_internet"_s, u"studio@posta.it"_s}, {u"cd_stato_attuale"_s, stato}});
        };
        socio(u"ROSSI"_s, u"LUCA"_s, u"CA"_s); // the father
        const int verdi = socio(u"VERDI"_s, u"ANNA"_s, u"IS"_s);
        const int rossi = socio(u"ROSSI"_s, u"LUCA"_s, u"IS"_s);
        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, pec, dt_cessazione) "
                        "VALUES (1, 'COMUNE', 'comune@pec.it', '2025-12-31'), (2, 'UNIONE', 'comune@pec.it', NULL)"_s);
        for (const auto &[nome, atteso] :
             {std::pair(u"dott. Luca Rossi"_s, rossi), {u"Anna Verdi"_s, verdi}, {u"Studio"_s, verdi}}) {
            const Titolare titolare = CercaEmailPEC(prova.db, u"studio@posta.it"_s, {}, {}, nome);
            QVERIFY2(titolare.trovato == Corrispondente({u"A"_s, atteso}), qPrintable(nome));
            QCOMPARE(titolare.RicTrovati.count(u"\r\n"), 2);
        }
        const Titolare unione = CercaEmailPEC(prova.db, u"comune@pec.it"_s, {}, {}, u"Comune"_s);
        QCOMPARE(unione.RicDenominazione, u"UNIONE");
    }

    void usesAreListedUpToTwenty()
    {
        RegistroProva prova;
        registra(prova, {2026, 0, 1, u"OUT"_s}, di(u"C"_s, 4));
        prova.db.eseguiTutti(
            u"INSERT INTO prot_liste VALUES (1, 'Consiglio'); INSERT INTO prot_lista_componenti VALUES (1, 4, 'C');"
            "INSERT INTO prot_sviluppo_liste VALUES (2025, 0, 8, 1, 'C', 4);"
            "UPDATE prot_registrazione SET id_origine = '<a''b@c>'"_s);
        QCOMPARE(ProtocolliDelCorrispondente(prova.db, {u"C"_s, 4}),
                 u"1/2026 del 16/03/2026 OUT\r\n8/2025 - LISTA\r\nLista di Corrispondenti: Consiglio\r\n"_s);
        QCOMPARE(ProtocolliDelCorrispondente(prova.db, {u"A"_s, 4}), QString());
        for (int numero = 2; numero <= 25; ++numero)
            registra(prova, {2026, 0, numero, u"IN"_s}, di(u"C"_s, 4));
        QVERIFY(
            ProtocolliDelCorrispondente(prova.db, {u"C"_s, 4}).endsWith(u"\n6/2026 del 16/03/2026 IN\r\n.... (altri)"));

        QCOMPARE(LeggiIdOrigine(prova.db, u"<a'b@c>"_s, u"IN"_s), u"0000001/2026"_s);
        QCOMPARE(LeggiIdOrigine(prova.db, u"<a'b@c>"_s, u"INT"_s), QString());
        QCOMPARE(LeggiIdOrigine(prova.db, u"<a'b@c>"_s, u"OUT"_s, {u"C"_s, 4}), u"0000001/2026"_s);
        QCOMPARE(LeggiIdOrigine(prova.db, u"<a'b@c>"_s, u"OUT"_s, {u"A"_s, 4}), QString()); // a member with his key
    }

    void entriesFollowTheTaxCode()
    {
        RegistroProva prova;
        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, cd_fiscale) "
                        "VALUES (1, 'Rossi Anna', 'RSS'), (2, 'SENZA', ''), (3, 'DITTA NERI', 'NRE')"_s);
        prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_fiscale) "
                        "VALUES (70, 'NERI', 'LUCA', 'NRE'), (71, 'ROSSI', 'ANNINA', 'RSS')"_s);
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSS"_s}, {u"cd_stato_attuale"_s, u"CA"_s}});
        const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSS"_s}});
        int numero = 0;
        for (const int corrispondente : {1, 1, 2, 3})
            registra(prova, {2026, 0, ++numero, u"IN"_s}, di(u"C"_s, corrispondente));
        registra(prova, {2026, 0, 5, u"OUT"_s}, di(u"L"_s, -1));
        registra(prova, {2026, 0, 6, u"OUT"_s}, di(u"A"_s, 1)); // a member with a correspondent's key
        prova.db.eseguiTutti(
            u"INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 5, -1, 'C', 1), (2026, 0, 5, -1, 'C', 3),"
            "(2026, 0, 5, -1, 'A', 50)"_s);
        const auto parti = [&] {
            return colonnaDi(
                       prova.db,
                       u"SELECT tipo_corrispondente || id_corrispondente FROM prot_registrazione ORDER BY id_prot"_s)
                .join(u' ');
        };

        QCOMPARE(AggiornaProtAlboDaCorrispondenti(prova.sessione, {u"A"_s, 50}, u""_s), 0);
        QVERIFY(rifiutoDi([&] {
                    AggiornaProtAlboDaCorrispondenti(prova.sessione, {u"X"_s, 50}, u"RSS"_s);
                }).contains(u"classe"));
        prova.dialogo.rispondi(Risposta::No);
        QCOMPARE(AggiornaProtAlboDaCorrispondenti(prova.sessione, {u"A"_s, 50}, u"RSS"_s), 0);
        prova.dialogo.rispondi(Risposta::Si);
        QCOMPARE(AggiornaProtAlboDaCorrispondenti(prova.sessione, {u"A"_s, 50}, u"RSS"_s, 2026, 2), 1);
        QCOMPARE(prova.dialogo.detti().last(), u"Aggiornati nr. 1 protocolli."_s);
        QCOMPARE(parti(), u"C1 A50 C2 C3 L-1 A1"_s);
        prova.dialogo.rispondi(Risposta::Si);
        QCOMPARE(AggiornaProtAlboDaCorrispondenti(prova.sessione, {u"A"_s, 50}, u"RSS"_s, 2026, 5), 1);
        QCOMPARE(colonnaDi(prova.db, u"SELECT tipo_componente || id_componente FROM prot_sviluppo_liste"_s).join(u' '),
                 u"A50 C3");

        prova.dialogo.rispondi(Risposta::Si); // the two trainees' names differ from the correspondents'
        prova.dialogo.rispondi(Risposta::No);
        const QByteArray diario = leggiFile(AggiornaProtAlboDaCorrispondentiTutti(prova.sessione));
        QCOMPARE(parti(), u"A%1 A50 C2 P70 L-1 A1"_s.arg(membro));
        QCOMPARE(prova.dialogo.detti().last(), u"Aggiornati nr. 2 protocolli per i Praticante."_s);
        QVERIFY2(diario.contains("A  RSS  ROSSI ANNA -> ROSSI ANNA [Anche: ROSSI ANNINA]"), diario.constData());
    }

    void topicsHangUnderTheirParentsWhateverTheirKeys()
    {
        RegistroProva prova;
        prova.db.esegui(u"INSERT INTO prot_contenuti (id, descr, id_padre, fl_chiuso) VALUES (9, 'Z', NULL, 0), "
                        "(1, 'b', 9, 1), (2, 'C', 1, 0), (3, 'A', 9, 0), (4, 'X', 5, 0), (5, 'Y', 4, 0)"_s);
        QCOMPARE(disegno(alberoArgomenti(prova.db, true)), u"Z(A b(C)) X(Y)"_s);
        QCOMPARE(disegno(alberoArgomenti(prova.db, false)), u"C Z(A) X(Y)"_s);
        QTreeWidget albero;
        RiempiTree(prova.db, &albero, true, true);
        QCOMPARE(albero.currentItem()->child(1)->child(0)->data(0, Qt::UserRole), 2);
    }

    void anEntryIsFiledInOneFileOrInSeveral()
    {
        RegistroProva prova;
        prova.db.esegui(
            u"INSERT INTO fascicoli (id_fascicolo, ds_fascicolo) VALUES (1, 'Uno'), (2, 'Due'), (3, 'Tre')"_s);
        const Chiave chiave{2026, 0, 1, u"IN"_s};
        clsFascicolo solo(prova.db, false);
        solo.impostaCodice(1);
        solo.impostaCodice(9);
        QCOMPARE(solo.elenco().size(), 1);
        QCOMPARE(solo.elenco()[0].nome, u"<fascicolo inesistente!>"_s);
        QVERIFY(rifiutoDi([&] { solo.Salva(chiave); }).contains(u"non abilitati"));

        clsFascicolo molti(prova.db, true);
        molti.impostaCodice(1);
        molti.impostaCodice(2);
        molti.Salva(chiave);
        molti.Salva({2026, 0, 1, u"OUT"_s});
        molti.Clear();
        molti.Carica(chiave);
        molti.impostaCodice(2);
        molti.impostaCodice(3);
        molti.togli(1);
        molti.Salva(chiave);
        QCOMPARE(molti.Modifiche(), u"Aggiunto Fascicolo [Tre]\r\nEliminato Fascicolo [Uno]\r\n"_s);
        QCOMPARE(colonnaDi(prova.db, u"SELECT tipo || id_fascicolo FROM prot_reg_fascicoli ORDER BY 1"_s).join(u' '),
                 u"IN2 IN3 OUT1 OUT2"_s);
    }
};

PROVA(TestParties)
#include "test_parties.moc"
