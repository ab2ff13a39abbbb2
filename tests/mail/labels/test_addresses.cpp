#include "core/setting_names.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/direct_print.h"
#include "mail/labels/output/hybrid_mail.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "support/pdf_pages.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Etichette;

class TestIndirizzi : public QObject
{
    Q_OBJECT

private slots:
    void ogniClasse_data();
    void ogniClasse();
    void chiMancaENominato();
    void numeri();
    void moduloContinuo();
};

namespace {

// Each class has somebody with the key 1.
void riempi(RegistroProva &prova)
{
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.db.eseguiTutti(
        u"INSERT INTO titolo (cd_titolo, titolo) VALUES (90, 'Dott.'), (91, 'Egregio Ing.');"
        "INSERT OR REPLACE INTO tb_cittadinanze VALUES (900, 'Francia');"
        "UPDATE ragioniere SET cd_sesso = 'M', cd_titolo = 90, nr_collegio = 12, nr_sezione = 7, fl_recapito = '2', "
        "ds_ind_res = 'Via Casa', cd_cap_res = '47121', ds_comune_res = 'Forlì', cd_sg_prov_res = 'FC', "
        "ds_localita_res = 'Borgo', ds_presso_studio = 'Alfa', ds_ind_studio = 'Via Studio', cd_cap_studio = '00000', "
        "ds_comune_studio = 'Nizza', cd_sg_prov_studio = 'EE', ds_localita_studio = 'Porto', cd_nazione_studio = 900;"
        "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_sesso, ds_ind_res, cd_cap_res, ds_com_res, "
        "cd_prov_res, ds_dom, cd_cap_dom, ds_com_dom, ds_prov_dom, ds_cognome_prof, ds_nome_prof, ds_ind_studio_prof, "
        "ds_cap_prof, ds_comune_prof, ds_prov_prof) VALUES (1, 'NERI', 'EVA', 'F', 'Via R', '1', 'Res', 'RR', 'Via D', "
        "'2', 'Dom', 'DD', 'BLU', 'ADA', 'Via P', '3', 'Prof', 'PP');"
        "INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome, fl_recapito_pr, ds_indirizzo_Ab, cd_cap_Ab, "
        "ds_localita_Ab, cd_provincia_ab) VALUES (1, 'BRUNI', 'LIA', '1', 'Via A', '4', 'Ab', 'AB');"
        "INSERT INTO gruppi (cd_gruppo, ds_descrizione, ds_indirizzo, cd_cap, ds_localita) "
        "VALUES (1, 'Catasto', 'Via' || char(9) || 'G' || char(13, 10) || '1', '5', 'Gru');"
        "INSERT INTO enti (cd_ente, ds_ente, ds_intestazione, ds_ind, cd_cap, ds_comune, cd_sg_prov) "
        "VALUES (1, 'Comune', 'Al', 'Via E', '6', 'Ente', 'EN')"_s);
}

const QString altro = u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_presso, ds_indirizzo, "
                      "cd_cap, ds_localita, cd_provincia, flg_invio_corr) VALUES ('%1', %2, 1, 'Zia', 'Via Z', '9', "
                      "'Altro', 'AL', 1)"_s;

} // namespace

void TestIndirizzi::ogniClasse_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("classe");
    QTest::addColumn<QString>("cambio");
    QTest::addColumn<QString>("riga");
    QTest::addColumn<QString>("postel");
    const QString studio = u"UPDATE ragioniere SET fl_recapito = '1'"_s;
    QTest::newRow("residenza") << "TESSAVORNE"
                               << "C"
                               << ""
                               << "12|Egr. Dott.|ROSSI|UGO|||Via Casa||47121|Forlì|(FC)|"
                               << "Egr. Dott. ROSSI UGO|Via Casa |47121 Forlì FC";
    QTest::newRow("eredi") << "TESSAVORNE"
                           << "C"
                           << "UPDATE ragioniere SET fl_decesso = 'S', cd_titolo = 0"
                           << "12|Agli eredi di|ROSSI|UGO|||Via Casa||47121|Forlì|(FC)|"
                           << "Agli eredi di ROSSI UGO|Via Casa |47121 Forlì FC";
    QTest::newRow("studio") << "ZORVANTE"
                            << "C" << QString(studio + u", cd_titolo = 91"_s)
                            << "7|Egregio Ing.|ROSSI|UGO||c/o Alfa|Via Studio|||Nizza|(EE)|"
                            << "Egregio Ing. ROSSI UGO|c/o Alfa|Via Studio | Nizza EE";
    QTest::newRow("di sezione") << "FALCORIN"
                                << "C"
                                << "UPDATE ragioniere SET \"Set\" = 'A', cd_titolo = 0;"
                                   "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, 'B', 'a'), "
                                   "(1, 'A', 'b')" // he has passed from B
                                << "7|Egr. Sig.|ROSSI|UGO|Ingegnere Industriale||Via Casa||47121|Forlì|(FC)|"
                                << "Egr. Sig. ROSSI UGO|Via Casa |47121 Forlì FC";
    QTest::newRow("estero") << "SOLVARIS"
                            << "C" << studio << "12|Egr. Dott.|ROSSI|UGO||c/o Alfa|Via Studio|Porto||Nizza|(EE)|FRANCIA"
                            << "Egr. Dott. ROSSI UGO|c/o Alfa|Via Studio Porto| Nizza EE FRANCIA";
    QTest::newRow("senza stato") << "SOLVARIS"
                                 << "C"
                                 << ""
                                 << "12|Egr. Dott.|ROSSI|UGO|||Via Casa|Borgo|47121|Forlì|(FC)|"
                                 << "Egr. Dott. ROSSI UGO|Via Casa Borgo|47121 Forlì FC";
    QTest::newRow("altro") << "SOLVARIS"
                           << "C" << altro.arg(u"C", u"1") << "12|Egr. Dott.|ROSSI|UGO||Zia|Via Z||9|Altro|(AL)|"
                           << "Egr. Dott. ROSSI UGO|Zia|Via Z|9 Altro AL";
    QTest::newRow("praticante") << "TESSAVORNE"
                                << "P"
                                << ""
                                << "1|Gent. Sig.ra|NERI|EVA|||Via R||1|Res|(RR)|"
                                << "Gent. Sig.ra NERI EVA|Via R |1 Res RR";
    QTest::newRow("dal professionista") << "TESSAVORNE"
                                        << "P"
                                        << "UPDATE praticante SET fl_recapito_pr = '1'"
                                        << "1|Gent. Sig.ra|NERI|EVA||c/o BLU ADA|Via P||3|Prof|(PP)|"
                                        << "Gent. Sig.ra NERI EVA|c/o BLU ADA Via P|3 Prof PP";
    QTest::newRow("domicilio") << "TESSAVORNE"
                               << "P"
                               << "UPDATE praticante SET fl_recapito_pr = '3'"
                               << "1|Gent. Sig.ra|NERI|EVA|||Via D||2|Dom|(DD)|"
                               << "Gent. Sig.ra NERI EVA|Via D |2 Dom (DD)";
    QTest::newRow("esterno") << "TESSAVORNE"
                             << "S"
                             << ""
                             << "|Spett.le|BRUNI|LIA|||Via A||4|Ab|(AB)|"
                             << "Spett.le BRUNI LIA|Via A|4 Ab (AB)";
    QTest::newRow("esterno altrove") << "TESSAVORNE"
                                     << "S" << altro.arg(u"S", u"1") << "|Spett.le|BRUNI|LIA||Zia|Via Z||9|Altro|(AL)|"
                                     << "Spett.le BRUNI LIA|Zia Via Z|9 Altro AL\t";
    QTest::newRow("gruppo") << "TESSAVORNE"
                            << "G"
                            << ""
                            << "|Spett.le|Catasto||||Via G 1||5|Gru||"
                            << "Spett.le Catasto|Via G 1|5 Gru ";
    QTest::newRow("ente") << "TESSAVORNE"
                          << "E"
                          << ""
                          << "|Al|Comune||||Via E||6|Ente|(EN)|"
                          << "Al Comune|Via E|6 Ente EN";
}

void TestIndirizzi::ogniClasse()
{
    QFETCH(QString, edizione);
    QFETCH(QString, classe);
    QFETCH(QString, cambio);
    QFETCH(QString, postel);
    RegistroProva prova(edizione);
    riempi(prova);
    prova.db.eseguiTutti(cambio);
    PrenotaDaElenco(prova.sessione, classe, {.chiavi = {1}}, u"R"_s);
    const QStringList riga = indirizzi(prova.sessione, ogniTipo).front().riga();
    QTEST(riga.first(12).join(u'|'), "riga");
    const QString sezione = edizione == u"FALCORIN" ? u"A "_s : QString();
    QCOMPARE(riga[12], riga[0].isEmpty() ? QString() : u"Iscr. n. "_s + sezione + riga[0]);
    QCOMPARE(riga[13], classe == u"C" ? u"Egr."_s : classe == u"P" ? u"Gent."_s : u"Spett.le"_s);
    if (classe == u"C") {
        const QString diretta = etichetteDirette(prova.db, {ogniTipo}, {}).at(0).at(0);
        QVERIFY(diretta.endsWith(u" 12") && diretta.startsWith(u"Agli") == riga[1].startsWith(u"Agli"));
    }

    const QTemporaryDir cartella;
    scriviPostel(prova.sessione, u"R"_s, cartella.filePath(u"a"_s));
    QCOMPARE(daAnsi(leggiFile(cartella.filePath(u"a.IND"_s))).replace(u"\r\n"_s, u"|"_s), u"@A%1|@E1|"_s.arg(postel));
    QCOMPARE(leggiFile(cartella.filePath(u"a.HEA"_s)), "Data 16-03-2026\r\nIndirizziNum  1 \r\nNota \r\n");
}

void TestIndirizzi::chiMancaENominato()
{
    RegistroProva prova;
    riempi(prova);
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_elenco = NULL, cd_titolo = NULL"_s);
    prova.impostazioni.imposta(Impostazioni::EtichetteEgrGent, false);
    PrenotaDaElenco(prova.sessione, u"C"_s, {.chiavi = {77, 1}}, u"R"_s);
    PrenotaDaElenco(prova.sessione, u"E"_s, {.chiavi = {1}}, u"OR"_s);
    const std::vector<Indirizzo> letti = indirizzi(prova.sessione, u"R"_s);
    QCOMPARE(letti.size(), 1U);
    QCOMPARE(letti[0].titolo, u"Sig.");
    const QStringList detti = prova.dialogo.detti();
    QCOMPARE(detti.size(), 2);
    QVERIFY(detti[0].endsWith(u"Prenotazione 1: iscritto con codice 77") && detti[1].endsWith(u"ROSSI UGO"));
    const QTemporaryDir cartella;
    QCOMPARE(scriviPostel(prova.sessione, ogniTipo, cartella.filePath(u"a"_s)), 2);

    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 0, nr_collegio = -4"_s); // still an applicant
    QCOMPARE(indirizzi(prova.sessione, u"R"_s)[0].numero, u"");
}

void TestIndirizzi::numeri()
{
    QCOMPARE(formattaNumero(42, {}), u"42");
    QCOMPARE(formattaNumero(42, u"A-0000/x"_s), u"A-0042/x");
    QCOMPARE(formattaNumero(42, u"n. ###0"_s), u"n. 42");
    QCOMPARE(formattaNumero(12345, u"0-00"_s), u"123-45");
}

void TestIndirizzi::moduloContinuo()
{
    RegistroProva prova;
    riempi(prova);
    prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = '1', fl_iscritto_elenco = 1, nr_elenco = 15, "
                    "ds_cognome_acq = 'Blu', fl_cognome_acq = 2"_s);
    RichiestaEtichette tutti{.chiavi = {1}};
    for (int i = 2; i <= 7; ++i)
        tutti.chiavi << prova.iscritto(u"NOME%1"_s.arg(i), {},
                                       {{u"fl_recapito"_s, u"2"_s}, {u"cd_cap_res"_s, 20110 - i}});
    prova.db.eseguiTutti(altro.arg(u"C", u"2"));
    PrenotaDaElenco(prova.sessione, u"C"_s, tutti, u"R"_s);
    PrenotaDaElenco(prova.sessione, u"P"_s, {.chiavi = {1}}, u"R"_s);
    PrenotaDaElenco(prova.sessione, u"C"_s, {.chiavi = {2}}, u"OR"_s);

    const auto estere = etichetteDirette(prova.db, {ogniTipo, FiltroDiretta::Estero}, {});
    QCOMPARE(estere.size(), 1U);
    QCOMPARE(estere[0].join(u'|'),
             u"Egr. Dott.%1E.S.15|ROSSI UGO vedova Blu|c/o Alfa|Via Studio|Porto|00000 Nizza EE|Francia"_s.arg(
                 QString(20, u' ')));
    QCOMPARE(etichetteDirette(prova.db, {u"R"_s, FiltroDiretta::Italia}, {}).size(), 6U);
    QCOMPARE(etichetteDirette(prova.db, {u"R"_s, FiltroDiretta::PerCap, u"20105"_s, u"x"_s}, {}).size(), 4U);

    // Of the usual three columns, A4 holds two.
    prova.impostazioni.imposta(Impostazioni::EDEtichetteVerticale, 3);
    prova.impostazioni.ScriviByNome(u"EDPassoVerrticale"_s, u"4cm"_s);
    stampaDiretta(prova.sessione, {u"R"_s}, {u"0"_s}, u"Laser"_s);
    const auto pagine = pagineDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf));
    QCOMPARE(pagine.size(), 2U);
    const QPointF origine = pagine[0].dove(u"ROSSI").topLeft();
    QVERIFY((pagine[0].dove(u"NOME5").topLeft() - origine - QPointF(103.7, 40)).manhattanLength() < 0.3);
    QCOMPARE(pagine[1].dove(u"NOME2").topLeft(), origine);
}

PROVA(TestIndirizzi)
#include "test_addresses.moc"
