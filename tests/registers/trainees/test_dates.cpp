#include "core/setting_names.h"
#include "registers/trainees/dates/day_counts.h"
#include "registers/trainees/dates/end_date.h"
#include "registers/trainees/dates/report_due.h"
#include "support/test_main.h"
#include "trainee_fixture.h"

using namespace Tirocinio;

class TestDateTirocinio : public QObject
{
    Q_OBJECT

private slots:
    void mesiDiTrentaGiorni();
    void finePratica_data();
    void finePratica();
    void scriveEAvvisaSoloQuandoCambia();
    void tutteLeFini();
    void scadenza_data();
    void scadenza();
    void tutteLeScadenze();
    void quelleDelBiennio();
};

namespace {

struct Caso
{
    QString edizione;
    const char *inizio;
    const char *attesa;
    std::vector<Evento> eventi = {};
    QVariantMap riga = {};
    QMap<QString, QString> impostazioni = {};
    QString cliente = {};
};

Evento evento(const char *codice, const char *dal, const char *al = "", const char *delibera = "")
{
    const QString testo = QString::fromLatin1(codice);
    return {testo.left(2), testo.mid(3), giorno(dal), giorno(al), giorno(delibera)};
}

Evento sconto(const QString &motivo, int giorni, int mesi)
{
    return {.tipo = u"IS"_s, .motivo = motivo, .evento = giorno("01/06/2020"), .giorni = double(giorni), .mesi = mesi};
}

std::unique_ptr<RegistroPraticanti> prepara(Caso caso)
{
    auto prova = std::make_unique<RegistroPraticanti>(caso.edizione, caso.cliente);
    for (const auto &[nome, valore] : caso.impostazioni.asKeyValueRange())
        prova->impostazioni.ScriviByNome(nome, valore);
    caso.riga[u"dt_inizio_pratica"_s] = giorno(caso.inizio);
    prova->praticante(1, u"ROSSI"_s, caso.riga);
    for (const Evento &evento : caso.eventi)
        prova->evento(1, evento);
    return prova;
}

const QString T = u"TESSAVORNE"_s;
const QString M = u"MERIDANT"_s;
const QString D = u"DORVALIS"_s;
const QString fine = u"dt_fine_pratica"_s;

} // namespace

void TestDateTirocinio::mesiDiTrentaGiorni()
{
    QCOMPARE(GiorniCommerciali(giorno("15/01/2023"), giorno("14/03/2023")), 59);
    QCOMPARE(GiorniCommerciali(giorno("01/03/2023"), giorno("31/01/2022")), -390);
    const std::tuple<const char *, int, const char *> somme[]{
        {"28/01/2023", 5, "03/02/2023"},   {"10/03/2023", -15, "25/02/2023"}, {"29/01/2023", 1, "30/01/2023"},
        {"31/01/2023", 360, "31/01/2024"}, {"10/03/2023", -10, "28/02/2023"}, {"31/01/2024", 29, "29/02/2024"},
        {"20/12/2023", 15, "05/01/2024"}};
    for (const auto &[dal, giorni, al] : somme)
        QCOMPARE(AggiungiGiorniCommerciali(giorni, giorno(dal)), giorno(al));
}

void TestDateTirocinio::finePratica_data()
{
    QTest::addColumn<Caso>("caso");
    const Evento interrotta = evento("IN 02", "01/02/2021");
    const Evento ripresa = evento("IS RI", "01/03/2021");
    const QVariantMap giaScritta{{fine, giorno("05/05/2021")}};
    const QVariantMap compiuto{{fine, giorno("05/05/2021")}, {u"fl_compiuto_tirocinio"_s, true}};
    const auto laurea = [](const char *data, bool attesa = true, bool daB = false) {
        return QVariantMap{{u"fl_laureaspec"_s, attesa}, {u"dt_laureaspec"_s, giorno(data)}, {u"fl_pass_da_B"_s, daB}};
    };
    const auto triennale = [](const QString &sezione) {
        return QVariantMap{
            {u"sezione"_s, sezione}, {u"fl_laureatriennale"_s, true}, {u"dt_laureatriennale"_s, giorno("20/03/2021")}};
    };
    Evento inSezioneB = evento("CA 00", "10/02/2020");
    inSezioneB.sezione = u"B"_s;
    const std::pair<const char *, Caso> casi[]{
        {"548 giorni", {T, "01/03/2020", "31/08/2021"}},
        {"anni interi", {u"LUMERADO"_s, "01/03/2020", "01/03/2022", {}, {}, {}, u"TAR-VO"_s}},
        {"giorni spenti", {T, "01/03/2020", "01/03/2022", {}, {}, {{u"CalcoloInGiorniScadenzaPratica"_s, u"0"_s}}}},
        {"mesi accesi", {T, "01/03/2020", "01/09/2021", {}, {}, {{u"CalcoloInMesiScadenzaPratica"_s, u"1"_s}}}},
        {"sempre mesi", {M, "15/01/2020", "15/07/2021", {}, {}, {{u"CalcoloInGiorniScadenzaPratica"_s, u"1"_s}}}},
        {"differenza", {T, "01/03/2020", "30/08/2021", {}, {}, {{u"DifferenzaInGiorniScadenzaPratica"_s, u"-1"_s}}}},
        {"senza durata", {u"COLLEGIO"_s, "01/03/2020", "05/05/2021", {interrotta}, giaScritta}},
        {"senza durata, deliberata",
         {u"COLLEGIO"_s, "01/03/2020", "07/07/2021", {evento("FP 00", "20/07/2021", "07/07/2021")}, giaScritta}},
        {"Pasqua 2031", {M, "13/10/2029", "15/04/2031"}},
        {"San Francesco 2027", {M, "04/04/2026", "05/10/2027"}},
        {"prima del 2026", {M, "04/04/2020", "04/10/2021"}},
        {"ripresa", {T, "01/03/2020", "28/09/2021", {interrotta, ripresa}}},
        {"ripresa in mesi", {D, "15/01/2020", "15/08/2021", {interrotta, ripresa}}},
        {"interruzione a termine", {T, "01/03/2020", "28/09/2021", {evento("PD PD", "01/02/2021", "28/02/2021")}}},
        {"interruzione aperta", {T, "01/03/2020", "", {interrotta}, giaScritta}},
        {"conta la seconda", {T, "01/03/2020", "28/09/2021", {evento("IN 01", "01/12/2020"), interrotta, ripresa}}},
        {"un attestato non anticipa la ripresa",
         {T,
          "01/03/2020",
          "28/09/2021",
          {interrotta, evento("RE P", "01/07/2021", "30/06/2021", "11/02/2021"), ripresa}}},
        {"senza ripresa la chiude un attestato",
         {T, "01/03/2020", "10/09/2021", {interrotta, evento("RE P", "01/07/2021", "30/06/2021", "11/02/2021")}}},
        {"interruzione durante una sospensione",
         {T,
          "01/03/2020",
          "28/09/2021",
          {interrotta, ripresa, evento("PD PD", "10/02/2021"), evento("IS RD", "20/02/2021")}}},
        {"cancellato", {T, "01/03/2020", "", {evento("CA 00", "01/02/2021")}, giaScritta}},
        {"cancellato dopo il compimento", {T, "01/03/2020", "05/05/2021", {evento("CA 00", "01/06/2021")}, compiuto}},
        {"compiuto", {T, "01/03/2020", "05/05/2021", {}, compiuto}},
        {"deliberata", {T, "01/03/2020", "07/07/2021", {evento("FP 00", "20/07/2021", "07/07/2021")}}},
        {"accesso diretto",
         {T, "01/03/2020", "05/05/2021", {}, {{fine, giorno("05/05/2021")}, {u"cd_stato_corr"_s, u"NI"_s}}}},
        {"inizio dal primo attestato",
         {T, "", "31/08/2021", {evento("RE P", "05/07/2020", "30/06/2020", "01/03/2020")}}},
        {"un attestato non anticipa l'iscrizione",
         {D,
          "",
          "15/11/2023",
          {evento("RE P", "05/07/2022", "30/06/2022", "01/01/2022")},
          {{u"dt_iscrizione"_s, giorno("15/05/2022")}}}},
        {"inizio dopo un sollecito",
         {T,
          "",
          "31/08/2021",
          {evento("RE RA", "01/07/2020"), evento("RE P", "05/07/2020", "30/06/2020", "01/03/2020")}}},
        {"senza inizio resta quella scritta", {T, "", "05/05/2021", {evento("IN 02", "01/02/2021")}, giaScritta}},
        {"senza alcun inizio",
         {T, "", "07/07/2021", {evento("FP 00", "20/07/2021", "07/07/2021")}, {{u"dt_iscrizione"_s, {}}}}},
        {"iscritto di nuovo",
         {T,
          "01/09/2022",
          "02/03/2024",
          {evento("CA 00", "01/02/2021", "01/02/2021"), evento("IS IS", "20/08/2022", "01/09/2022")},
          {{u"dt_iscrizione"_s, giorno("01/09/2022")}}}},
        {"attestato senza date", {T, "01/03/2020", "05/05/2021", {evento("RE P", "05/07/2020")}, giaScritta}},
        {"giorni riconosciuti", {T, "01/03/2020", "01/08/2021", {sconto(u"EF"_s, 30, 0)}}},
        {"mesi scontati", {T, "01/03/2020", "30/06/2021", {sconto(u"RX"_s, 0, 3), sconto(u"SE"_s, 0, 1)}}},
        {"dalla sezione B", {D, "15/01/2020", "15/01/2021", {inSezioneB, evento("IS BA", "01/03/2020")}}},
        {"laurea prima del 2008", {D, "10/09/2007", "20/03/2009", {}, laurea("20/03/2009")}},
        {"un anno dopo la laurea", {D, "10/01/2008", "21/03/2010", {}, laurea("20/03/2009")}},
        {"passato da B", {D, "15/01/2020", "20/03/2022", {}, laurea("20/03/2021", false, true)}},
        {"interrotta dopo la laurea", {D, "15/01/2020", "02/03/2022", {interrotta, ripresa}, laurea("10/02/2021")}},
        {"fuori corso",
         {D, "15/01/2020", "01/03/2022", {evento("IN 04", "01/02/2021", "28/02/2021"), ripresa}, laurea("10/02/2021")}},
        {"triennale", {D, "15/01/2020", "21/03/2022", {}, triennale(u"B"_s)}},
        {"triennale in sezione A", {D, "15/01/2020", "15/07/2021", {}, triennale(u"A"_s)}},
        {"lauree di altra edizione", {M, "15/01/2020", "15/07/2021", {}, laurea("20/03/2021")}},
    };
    for (const auto &[nome, caso] : casi)
        QTest::newRow(nome) << caso;
}

void TestDateTirocinio::finePratica()
{
    QFETCH(Caso, caso);
    const auto prova = prepara(caso);
    QCOMPARE(Tirocinio::finePratica(prova->sessione, 1), giorno(caso.attesa));
    QCOMPARE(ricalcolaFinePratica(prova->sessione, 1).data, giorno(caso.attesa));
    QCOMPARE(prova->riga(1).data(fine), giorno(caso.attesa));
}

void TestDateTirocinio::scriveEAvvisaSoloQuandoCambia()
{
    const auto prova = prepara({M, "25/06/2020", "", {}, {{u"cd_fiscale"_s, u"RSS"_s}}});
    CalcolaFinePratica(prova->sessione);
    prova->db.eseguiTutti(u"PRAGMA query_only = 1"_s);
    CalcolaFinePratica(prova->sessione);
    QCOMPARE(prova->dialogo.avvisi(),
             QStringList{u"ROSSI MARIO (RSS) - Data Inizio pratica: 25/06/2020 - Data fine pratica: sostituito [] con "
                         "[27/12/2021] - [Scartato: 26/12/2021 - Domenica]"_s});

    prova->db.eseguiTutti(u"PRAGMA query_only = 0"_s);
    prova->evento(1, sconto(u"RX"_s, 0, 20));
    CalcolaFinePratica(prova->sessione);
    QCOMPARE(prova->riga(1).data(fine), giorno("27/04/2020"));
    QVERIFY(prova->dialogo.detti().join(u' ').endsWith(u"antecedente la data di inizio pratica (ROSSI MARIO)!"));
}

void TestDateTirocinio::tutteLeFini()
{
    RegistroPraticanti prova;
    const QDate vecchia(2019, 1, 1);
    prova.praticante(1, u"UNO"_s);
    prova.praticante(2, u"ABILITATO"_s, {{u"cd_abilitazione"_s, 1}, {fine, vecchia}});
    prova.praticante(3, u"SENZA INIZIO"_s, {{u"dt_inizio_pratica"_s, {}}, {fine, vecchia}});
    prova.evento(prova.praticante(4, u"CANCELLATO"_s, {{fine, vecchia}}), evento("CA 00", "01/02/2021"));
    prova.evento(prova.praticante(5, u"CINQUE"_s), sconto(u"EF"_s, 10, 0));
    CalcolaFinePratica(prova.sessione);
    QCOMPARE(prova.testi(u"SELECT dt_fine_pratica FROM praticante ORDER BY cd_matr"_s).join(u'|'),
             u"2021-07-16|2019-01-01|2019-01-01||2021-07-06"_s);
    QCOMPARE(prova.dialogo.avvisi().size(), 2);
    QCOMPARE(prova.dialogo.detti(), QStringList());
}

void TestDateTirocinio::scadenza_data()
{
    QTest::addColumn<Caso>("caso");
    const Evento primo = evento("RE P", "05/07/2024", "30/06/2024", "10/02/2024");
    const Evento marzo = evento("RE P", "05/04/2024", "31/03/2024", "10/02/2024");
    const std::pair<const char *, Caso> casi[]{
        {"iscritto", {T, "10/02/2024", "30/06/2024"}},
        {"attestato", {T, "10/02/2024", "31/12/2024", {primo}}},
        {"interruzione", {T, "10/02/2024", "30/06/2025", {primo, evento("IN 02", "01/09/2024", "31/12/2024")}}},
        {"ripresa in anticipo",
         {T,
          "10/02/2024",
          "31/12/2024",
          {primo, evento("IN 02", "01/09/2024", "31/12/2024"), evento("IS RI", "01/10/2024")}}},
        {"sollecito", {T, "10/02/2024", "31/12/2024", {primo, evento("RE RA", "10/01/2025")}}},
        {"ultimo", {T, "10/02/2024", "11/08/2024", {primo}, {{fine, giorno("11/08/2024")}}}},
        {"cancellato", {T, "10/02/2024", "", {primo, evento("CA 00", "01/09/2024", "01/09/2024")}}},
        {"senza inizio", {T, "", "30/06/2020"}},
        {"ultimo consegnato", {T, "10/02/2024", "", {primo}, {{fine, giorno("01/07/2024")}}}},
        {"fine slittata per Pasquetta", {M, "10/02/2024", "", {marzo}, {{fine, giorno("02/04/2024")}}}},
        {"dall'iscrizione", {M, "", "15/07/2020"}},
        {"sei mesi", {u"SOLVARIS"_s, "10/02/2024", "30/09/2024", {marzo}}},
        {"un anno", {u"SOLVARIS"_s, "10/02/2024", "31/03/2025", {marzo}, {}, {{u"ScadRelazPratAnnuale"_s, u"1"_s}}}},
        {"slitta", {u"COLLEGIO"_s, "30/12/2023", "30/07/2024", {evento("IN 02", "01/03/2024", "30/03/2024")}}},
    };
    for (const auto &[nome, caso] : casi)
        QTest::newRow(nome) << caso;
}

void TestDateTirocinio::scadenza()
{
    QFETCH(Caso, caso);
    const auto prova = prepara(caso);
    AggiornaScadenzaRelazionePrat(prova->sessione, 1);
    QCOMPARE(prova->riga(1).data(u"dt_scadenza_relazione"), giorno(caso.attesa));
    QVERIFY(prova->riga(1).vero(u"fl_web"));
}

void TestDateTirocinio::tutteLeScadenze()
{
    for (const auto &[edizione, attese] :
         {std::pair{T, u"2020-06-30||"_s}, {D, u"2020-06-30|2020-06-30|"_s}, {u"LUMERADO"_s, u"||"_s}}) {
        RegistroPraticanti prova(edizione);
        prova.praticante(1, u"UNO"_s);
        prova.praticante(2, u"ABILITATO"_s, {{u"cd_abilitazione"_s, 1}});
        prova.praticante(3, u"PROMOSSO"_s, {{u"fl_esito_esame"_s, true}});
        CalcolaScadenzaRelazione(prova.sessione);
        QCOMPARE(prova.testi(u"SELECT dt_scadenza_relazione FROM praticante ORDER BY cd_matr"_s).join(u'|'), attese);
    }
}

// Only where reports go by the half-years do letters.
void TestDateTirocinio::quelleDelBiennio()
{
    for (const Edizione &edizione : Edizione::tutte()) {
        const auto prova = prepara({edizione.codice, "31/08/2023", ""});
        for (const bool annuale : {false, true}) {
            prova->impostazioni.imposta(Impostazioni::ScadRelazPratAnnuale, annuale);
            QStringList giorni;
            for (const QDate scadenza : scadenzeDelBiennio(prova->sessione, 1))
                giorni << scadenza.toString(u"dd/MM/yy"_s);
            QCOMPARE(giorni.join(u' '), edizione.e({T, D}) ? u"31/12/23 30/06/24 31/12/24 30/06/25"
                                        : annuale          ? u"31/08/24 31/08/25"
                                                           : u"29/02/24 31/08/24 28/02/25 31/08/25");
        }
    }
}

PROVA(TestDateTirocinio)
#include "test_dates.moc"
