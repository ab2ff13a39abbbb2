#include "core/setting_names.h"
#include "exchange/unload/unload_fixture.h"
#include "fees/generation/yearly/payers.h"
#include "prints/data/status_at_date.h"
#include "prints/lists/member_list.h"
#include "registers/certificates/certificates.h"
#include "registers/common/status/discipline.h"
#include "registers/members/search/search.h"
#include "support/member_life.h"
#include "support/test_main.h"

// Everybody who asks what a member is today hears the same.
class TestStatoOvunque : public QObject
{
    Q_OBJECT

private slots:
    void tuttiDiconoLoStesso_data();
    void tuttiDiconoLoStesso();
};

namespace {

// One member, and what each feature takes him for on one of the registers: IS, SO, CA, or nothing.
struct Prova : ProvaScarico
{
    explicit Prova(const QString &edizione) : ProvaScarico(edizione)
    {
        impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 5); // the suspensions in course
        lui = iscritto(u"ROSSI"_s, u"UGO"_s,
                       {{u"nr_elenco"_s, 7},
                        {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 1)},
                        {u"dt_nascita"_s, QDate(1980, 1, 1)}});
        Selezione::scrivi(sessione, {lui});
    }

    QString perStato(const std::function<bool(const QString &)> &trovato)
    {
        QStringList stati{u"IS"_s, u"SO"_s, u"CA"_s};
        stati.removeIf([&](const QString &stato) { return !trovato(stato); });
        return stati.join(u'+');
    }
    QString ricerca(bool elenco)
    {
        return perStato([&](const QString &stato) {
            return !RicercaAlbo{.elencoSpeciale = elenco, .stato = stato}.trovati(sessione).isEmpty();
        });
    }
    QString stampaAlbo(bool elenco)
    {
        Stampe::creaStatoAllaData(sessione,
                                  {.stati = u"IS-SO-CA"_s, .giorno = dialogo.oggi(), .elencoSpeciale = elenco});
        return db.valore(u"SELECT StatoAttuale FROM locale.tmpStampaAlbo"_s).toString();
    }
    QString elenco(bool elenco)
    {
        return perStato([&](const QString &stato) {
            try {
                ElencoIscritti{.elencoSpeciale = elenco, .stato = stato, .periodo = {{}, {2099, 1, 1}}}.prepara(
                    sessione);
                return true;
            } catch (const Rifiuto &) {
                return false;
            }
        });
    }
    QString quote(bool elenco)
    {
        const auto paga = [&](bool sospesi) {
            Quote::Emissione emissione{.sospesi = sospesi};
            emissione.parametri.ambito = {2021, elenco ? Quote::Soggetti::Elenco : Quote::Soggetti::Albo};
            try {
                return !Quote::leggiContribuenti(sessione, emissione).empty();
            } catch (const Rifiuto &) {
                return false;
            }
        };
        return paga(false) ? u"IS"_s : paga(true) ? u"SO"_s : QString();
    }
    QString certificato(bool elenco)
    {
        const auto chi = Certificati::leggi(sessione, false, lui, elenco);
        return chi.elencoSpeciale != elenco ? QString() : chi.motivo == u"SO" ? u"SO"_s : chi.stato;
    }
    QString scarico(bool elenco)
    {
        Scarico::scaricaIscritti(
            sessione,
            {.caselle = {Scarico::Nominativo, Scarico::Sospensione, Scarico::Cancellazione}, .elencoSpeciale = elenco},
            {file()});
        const std::vector<Record> righe = scaricate();
        return righe.empty()                                      ? QString()
               : !righe[0].testo(u"Data Cancellazione").isEmpty() ? u"CA"_s
               : !righe[0].testo(u"Data Sospensione").isEmpty()   ? u"SO"_s
                                                                  : u"IS"_s;
    }
    bool pubblicatoSospeso()
    {
        return !Disciplina::scheda(sessione, lui, u"ROSSI UGO"_s, dialogo.oggi()).sospensioni.isEmpty();
    }

    int lui;
};

} // namespace

void TestStatoOvunque::tuttiDiconoLoStesso_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<bool>("perDecorrenza");
    QTest::newRow("TESSAVORNE") << u"TESSAVORNE"_s << false;
    QTest::newRow("DORVALIS") << u"DORVALIS"_s << true;
}

void TestStatoOvunque::tuttiDiconoLoStesso()
{
    QFETCH(const QString, edizione);
    QFETCH(const bool, perDecorrenza);
    Prova prova(edizione);
    prova.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, perDecorrenza);
    for (uint seme = 100; seme < 104; ++seme) {
        prova.db.esegui(u"DELETE FROM status_ragioniere"_s);
        Vita vita(prova.db, prova.lui, seme, perDecorrenza);
        std::map<QDate, std::array<QString, 2>> attesi;
        for (QDate giorno(2020, 1, 1); giorno < QDate(2020, 12, 31); giorno = giorno.addDays(1)) {
            vita.vivi(giorno);
            attesi[giorno] = {vita.stato(false), vita.stato(true)};
        }
        std::set<QDate> giorni; // before, on and after each event
        for (const Riga &riga : prova.db.righe(u"SELECT dt_evento, dt_dec_canc, dt_fine_sosp FROM status_ragioniere"_s))
            for (const int colonna : {0, 1, 2})
                for (const int scarto : {-1, 0, 1})
                    if (const QDate giorno = riga.data(colonna).addDays(scarto); attesi.contains(giorno))
                        giorni.insert(giorno);

        for (const QDate giorno : giorni) {
            prova.dialogo.impostaAdesso(giorno.startOfDay());
            clsStatus(prova.db, prova.sessione.edizione, giorno).ricostruisci();
            bool sospeso = false;
            for (const bool elenco : {false, true}) {
                const QString atteso = attesi[giorno][elenco];
                const bool passato = !elenco && !attesi[giorno][1].isEmpty() && attesi[giorno][1] != u"CA";
                sospeso |= atteso == u"SO";
                const QString attivo = atteso == u"CA" ? QString() : atteso;
                const std::pair<const char *, std::pair<QString, QString>> risposte[]{
                    {"search", {prova.ricerca(elenco), atteso}},
                    {"register print", {prova.stampaAlbo(elenco), atteso}},
                    // The Ravi's lists leave out who has passed to the Elenco Speciale.
                    {"list", {prova.elenco(elenco), passato ? QString() : atteso}},
                    {"fee run", {prova.quote(elenco), attivo}},
                    {"certificate", {prova.certificato(elenco), atteso}},
                    {"unload", {prova.scarico(elenco), atteso}},
                };
                for (const auto &[chi, risposta] : risposte)
                    QVERIFY2(risposta.first == risposta.second,
                             qPrintable(u"life %1, %2, %3: the %4 says \"%5\" instead of \"%6\""_s.arg(seme).arg(
                                 giorno.toString(Qt::ISODate), elenco ? u"Elenco" : u"Ravi", QString::fromLatin1(chi),
                                 risposta.first, risposta.second)));
            }
            QVERIFY2(prova.pubblicatoSospeso() == sospeso, qPrintable(giorno.toString(Qt::ISODate)));
        }
    }
}

PROVA(TestStatoOvunque)
#include "test_status.moc"
