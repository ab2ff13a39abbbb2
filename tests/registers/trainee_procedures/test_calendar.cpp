#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainees/trainee_fixture.h"
#include "support/test_main.h"

#include <QRandomGenerator>

// Traineeships with pauses and reports of whole half-years, entered late and in any order, against a plain calendar.
class TestCalendario : public QObject
{
    Q_OBJECT

private slots:
    void viteACaso_data();
    void viteACaso();
};

namespace {

struct Sosta
{
    QDate dal;
    QDate al; // as planned, if it was
    QDate ripresa; // as recorded, if it was
};

struct Vita
{
    explicit Vita(quint32 seme);
    void registra(RegistroPraticanti &prova) const;

    QDate ritorno(const Sosta &sosta) const;
    bool riposa(QDate giorno) const;
    QDate fine(const QString &edizione) const;
    QDate scadenza(const QString &edizione, QDate fine) const;
    QString racconto() const;

    QRandomGenerator caso;
    QDate iscritto;
    bool trasferito;
    QDate scritto; // the start, when the office typed it
    std::vector<Sosta> soste;
    std::vector<QDate> semestri; // the first days of those attested
    QDate inizio;
};

QDate fineSemestre(QDate giorno)
{
    return giorno.month() <= 6 ? QDate(giorno.year(), 6, 30) : QDate(giorno.year(), 12, 31);
}

Vita::Vita(quint32 seme)
    : caso(seme), iscritto(QDate(2021, 1, 1).addDays(caso.bounded(365))), trasferito(caso.bounded(3) == 0)
{
    if (caso.bounded(3) == 0)
        scritto = iscritto.addDays(trasferito ? -caso.bounded(140) : caso.bounded(20));
    QDate giorno = iscritto.addDays(caso.bounded(5, 90));
    for (int quante = caso.bounded(3); quante > 0; --quante) {
        const QDate ripresa = giorno.addDays(caso.bounded(1, 60));
        const QDate prevista = caso.bounded(2) ? ripresa.addDays(caso.bounded(-20, 40)) : QDate();
        soste.push_back({giorno, prevista >= giorno ? prevista : QDate(), ripresa});
        giorno = ripresa.addDays(caso.bounded(30));
    }
    if (!soste.empty() && caso.bounded(4) == 0)
        soste.back().ripresa = {};
    QDate primo = fineSemestre(iscritto).addDays(caso.bounded(3) == 0 ? 1 : -150);
    primo = {primo.year(), primo.month() <= 6 ? 1 : 7, 1};
    for (int quanti = caso.bounded(4); quanti > 0; --quanti, primo = primo.addMonths(6))
        semestri.push_back(primo);

    const QDate attestato = semestri.empty() ? iscritto : semestri.front();
    inizio = scritto.isValid() ? scritto : trasferito ? attestato : std::max(attestato, iscritto);
}

void Vita::registra(RegistroPraticanti &prova) const
{
    prova.praticante(1, u"ROSSI"_s, {{u"dt_iscrizione"_s, iscritto}, {u"dt_inizio_pratica"_s, scritto}});
    prova.db.esegui(u"UPDATE status_praticante SET dt_finale = ?, cd_mot_evento = ?"_s, iscritto,
                    trasferito ? u"TR"_s : u"IS"_s);
    QRandomGenerator ordine = caso;
    std::vector<std::function<void()>> fatti;
    const auto decidi = [&prova](const QString &operazione, QDate dal, QDate al = {}) {
        EventiPrat::registra(prova.sessione,
                             {.operazione = operazione, .cdMatr = 1, .data = dal, .dal = dal, .al = al});
    };
    QDate daUltimo; // a resumption that comes after all the rest was entered
    for (const Sosta &sosta : soste) {
        const bool subito = sosta.dal != soste.back().dal || ordine.bounded(2);
        if (!subito)
            daUltimo = sosta.ripresa;
        fatti.push_back([=] {
            decidi(u"IP"_s, sosta.dal, sosta.al);
            if (subito && sosta.ripresa.isValid())
                decidi(u"RP"_s, sosta.ripresa);
        });
    }
    for (const QDate primo : semestri) {
        fatti.push_back([=, &prova] {
            AttestatiPrat::salva(prova.sessione, 1, 0,
                                 {{u"cd_mot_evento"_s, u"P"_s},
                                  {u"dt_delibera"_s, primo},
                                  {u"dt_finale"_s, fineSemestre(primo)},
                                  {u"dt_evento"_s, fineSemestre(primo)}});
        });
    }
    std::shuffle(fatti.begin(), fatti.end(), ordine);
    for (const auto &fatto : fatti)
        fatto();
    if (daUltimo.isValid())
        decidi(u"RP"_s, daUltimo);
    EventiPrat::ricalcolaDate(prova.sessione, 1); // for whom nothing happened
}

// The first day on which he practises again; none while nobody knows.
QDate Vita::ritorno(const Sosta &sosta) const
{
    const auto attestato = std::ranges::upper_bound(semestri, sosta.dal);
    return sosta.ripresa.isValid() ? sosta.ripresa : attestato != semestri.end() ? *attestato : sosta.al.addDays(1);
}

bool Vita::riposa(QDate giorno) const
{
    return std::ranges::any_of(soste,
                               [&](const Sosta &sosta) { return giorno >= sosta.dal && giorno < ritorno(sosta); });
}

QDate Vita::fine(const QString &edizione) const
{
    const QMap<QString, int> mesi{{u"KELVANTO"_s, 36}, {u"SOLVARIS"_s, 12}};
    const bool inGiorni = edizione == u"LUMERADO" || edizione == u"TESSAVORNE";
    if (!soste.empty() && !ritorno(soste.back()).isValid())
        return {};
    if (!scritto.isValid() && semestri.empty()) // nobody has said when he began
        return {};
    qint64 mancano = inGiorni ? 548 : inizio.daysTo(inizio.addMonths(mesi.value(edizione, 18)));
    QDate giorno = inizio;
    for (; mancano > 0; giorno = giorno.addDays(1))
        mancano -= !riposa(giorno);
    return giorno;
}

QDate Vita::scadenza(const QString &edizione, QDate fine) const
{
    const QDate coperto =
        semestri.empty() ? std::max(inizio, trasferito ? iscritto : inizio) : fineSemestre(semestri.back());
    if (!semestri.empty() && fine.isValid() && coperto.addDays(1) >= fine)
        return {};
    int riposati = 0;
    QDate ultimo = coperto; // the last day that needs no report
    for (QDate giorno = semestri.empty() ? coperto : coperto.addDays(1); giorno < coperto.addYears(1);
         giorno = giorno.addDays(1)) {
        if (riposa(giorno)) {
            ++riposati;
            ultimo = giorno;
        }
    }
    const QDate prossima = edizione == u"DORVALIS" || edizione == u"TESSAVORNE" ? fineSemestre(ultimo.addDays(1))
                           : edizione == u"SOLVARIS"                            ? ultimo.addMonths(6)
                                                     : coperto.addMonths(6).addDays(riposati);
    return semestri.empty() || !fine.isValid() ? prossima : std::min(prossima, fine);
}

QString Vita::racconto() const
{
    QStringList parole{testoData(iscritto), trasferito ? u"da altro ordine"_s : u""_s, testoData(scritto)};
    for (const Sosta &sosta : soste)
        parole << u"pausa"_s << testoData(sosta.dal) << testoData(sosta.al) << testoData(sosta.ripresa);
    for (const QDate primo : semestri)
        parole << u"semestre"_s << testoData(primo);
    return parole.join(u' ');
}

} // namespace

void TestCalendario::viteACaso_data()
{
    QTest::addColumn<int>("tolleranza"); // where months have thirty days
    for (const auto &[edizione, tolleranza] : {std::pair{"LUMERADO", 0},
                                               {"TESSAVORNE", 0},
                                               {"KELVANTO", 0},
                                               {"SOLVARIS", 0},
                                               {"DORVALIS", 6},
                                               {"MERIDANT", 6}})
        QTest::newRow(edizione) << tolleranza;
}

void TestCalendario::viteACaso()
{
    QFETCH(int, tolleranza);
    const QString edizione = QString::fromLatin1(QTest::currentDataTag());
    RegistroPraticanti prova(edizione);
    const auto vicine = [tolleranza](QDate una, QDate altra) {
        return una.isValid() == altra.isValid() && std::abs(una.daysTo(altra)) <= tolleranza;
    };
    for (quint32 seme = 1; seme <= 40; ++seme) {
        const Vita vita(seme);
        const QDate fine = vita.fine(edizione);
        if (!vita.semestri.empty() && std::abs(fineSemestre(vita.semestri.back()).daysTo(fine)) <= 6)
            continue; // whether another report is due depends on holidays, and on months of thirty days
        const Transazione transazione(prova.db); // gone with him
        vita.registra(prova);
        const Record riga = prova.riga(1);
        const QDate scadenza = vita.scadenza(edizione, fine);
        QVERIFY2(vicine(riga.data(u"dt_fine_pratica"), fine) && vicine(riga.data(u"dt_scadenza_relazione"), scadenza),
                 qPrintable(u"%1: %2: fine %3 per %4, relazione %5 per %6"_s.arg(seme).arg(
                     vita.racconto(), testoData(riga.data(u"dt_fine_pratica")), testoData(fine),
                     testoData(riga.data(u"dt_scadenza_relazione")), testoData(scadenza))));
    }
}

PROVA(TestCalendario)
#include "test_calendar.moc"
