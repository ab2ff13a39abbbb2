#include "core/setting_names.h"
#include "registers/common/status/history.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <random>

class TestStoria : public QObject
{
    Q_OBJECT

private slots:
    void ogniGiorno_data();
    void ogniGiorno();
    void sospensioni();
    void periodi();
};

namespace {

// Events are written as "AL IS SO 2020-01-10 2020-02-01 2020-06-30 1": register, type, motive, date, effective date,
// end and number of a suspension. "-" is empty.
struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
        db.esegui(u"DELETE FROM status_ragioniere"_s);
    }
    void evento(const QString &testo, int albo = 1)
    {
        const QStringList parti = testo.split(u' ');
        const auto parte = [&](int i) { return parti.value(i) == u"-" ? QVariant() : testoONull(parti.value(i)); };
        db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, membro},
                                              {u"cd_evento"_s, parte(0)},
                                              {u"cd_tip_evento"_s, parte(1)},
                                              {u"cd_mot_evento"_s, parte(2)},
                                              {u"dt_evento"_s, parte(3)},
                                              {u"dt_dec_canc"_s, parte(4)},
                                              {u"dt_fine_sosp"_s, parte(5)},
                                              {u"nr_sospensione"_s, parte(6)},
                                              {u"nr_albo"_s, albo}});
    }
    Storia storia() { return Storia::di(db, sessione.edizione, membro); }

    int membro;
};

// Somebody's way through the registers, one day after the other: what an attentive secretary would say of him today.
class Vita
{
public:
    Vita(Prova &prova, uint seme, bool perDecorrenza) : m_prova(prova), m_perDecorrenza(perDecorrenza), m_dado(seme) { }

    void vivi(QDate oggi)
    {
        m_oggi = oggi;
        if (m_uscita == oggi)
            esci();
        if (m_sospeso && m_fine.isValid() && m_fine < oggi)
            m_sospeso = false;
        if (m_inizio == oggi)
            m_sospeso = true;
        if (m_uscita < oggi && m_inizio < oggi && a(10) == 0)
            decidi();
    }
    QString stato(bool elenco) const { return m_stato[elenco] == u"IS" && m_sospeso ? u"SO"_s : m_stato[elenco]; }

private:
    int a(int quanti) { return int(m_dado() % uint(quanti)); }
    bool iscritto() const { return m_stato[0] == u"IS" || m_stato[1] == u"IS"; }
    void scrivi(bool elenco, const QString &cosa, QDate dal = {}, QDate al = {}, int numero = 0)
    {
        const auto giorno = [](QDate data) { return data.isValid() ? data.toString(Qt::ISODate) : u"-"_s; };
        m_prova.evento(QStringList{elenco ? u"EL"_s : u"AL"_s, cosa, giorno(m_oggi), giorno(dal), giorno(al),
                                   numero ? QString::number(numero) : u"-"_s}
                           .join(u' '));
    }
    void esci()
    {
        m_stato[m_elenco] = u"CA"_s;
        m_sospeso = false;
    }
    void decidi()
    {
        if (!iscritto()) {
            m_elenco = a(4) == 0;
            m_stato[m_elenco] = u"IS"_s;
            return scrivi(m_elenco, u"IS IS"_s);
        }
        switch (a(5)) {
        case 0: // some days ahead
            m_uscita = m_oggi.addDays(a(20));
            scrivi(m_elenco, u"CA RI"_s, m_uscita);
            if (m_uscita == m_oggi)
                esci();
            return;
        case 1:
            scrivi(m_elenco, m_elenco ? u"CA TA"_s : u"CA TE"_s, m_oggi);
            esci();
            m_elenco = !m_elenco;
            m_stato[m_elenco] = u"IS"_s;
            return scrivi(m_elenco, m_elenco ? u"IS TA"_s : u"IS TE"_s);
        case 2:
            if (m_sospeso)
                scrivi(m_elenco, u"IS RS"_s, {}, {}, m_numero);
            m_sospeso = false;
            return;
        default:
            if (m_sospeso)
                return;
            m_inizio = m_oggi.addDays(a(20));
            m_fine = a(2) ? m_inizio.addDays(a(40)) : QDate();
            scrivi(m_elenco, u"IS SO"_s, m_inizio, m_fine, ++m_numero);
            m_sospeso = !m_perDecorrenza || m_inizio == m_oggi;
        }
    }

    Prova &m_prova;
    const bool m_perDecorrenza;
    std::mt19937 m_dado;
    QDate m_oggi;
    std::array<QString, 2> m_stato;
    bool m_elenco = false;
    bool m_sospeso = false;
    int m_numero = 0;
    QDate m_uscita, m_inizio, m_fine;
};

} // namespace

void TestStoria::ogniGiorno_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<bool>("perDecorrenza");
    for (const QString &edizione : {u"TESSAVORNE"_s, u"DORVALIS"_s}) {
        QTest::addRow("%s", qPrintable(edizione)) << edizione << false;
        QTest::addRow("%s, suspensions from their first day", qPrintable(edizione)) << edizione << true;
    }
}

void TestStoria::ogniGiorno()
{
    QFETCH(const QString, edizione);
    QFETCH(const bool, perDecorrenza);
    Prova prova(edizione);
    prova.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, perDecorrenza);
    const QDate inizio(2020, 1, 1);
    for (uint seme = 0; seme < 40; ++seme) {
        const Transazione vitaDaDimenticare(prova.db);
        Vita vita(prova, seme, perDecorrenza);
        QStringList attesi;
        for (int giorno = 0; giorno < 500; ++giorno) {
            vita.vivi(inizio.addDays(giorno));
            attesi << vita.stato(false) + u'/' + vita.stato(true);
        }
        // What he does on the college's other register is no business of this one.
        prova.evento(u"AL IS IS 2020-12-31"_s, 2);
        prova.evento(u"AL CA RI 2021-02-01"_s, 2);
        const Storia storia = prova.storia();
        for (int giorno = 0; giorno < attesi.size(); ++giorno) {
            const QDate oggi = inizio.addDays(giorno);
            const QString trovato = storia.posizione(false, oggi).stato + u'/' + storia.posizione(true, oggi).stato;
            QVERIFY2(trovato == attesi[giorno], qPrintable(u"life %1, %2: %3 instead of %4"_s.arg(seme).arg(
                                                    oggi.toString(Qt::ISODate), trovato, attesi[giorno])));
        }
    }
}

void TestStoria::sospensioni()
{
    Prova prova;
    prova.evento(u"AL IS IS 2010-05-12"_s);
    prova.evento(u"AL IS SO 2015-01-10 2015-02-01 - 1"_s);
    prova.evento(u"AL CA RA 2016-03-01 2016-03-01"_s);
    prova.evento(u"AL IS RE 2024-01-01"_s);
    prova.evento(u"AL IS SO 2024-06-01 2024-06-01 2024-12-31 1"_s); // the number of a suspension that seemed open
    prova.evento(u"AL IS SO 2024-09-01 2024-09-01 2025-06-30 1"_s); // takes the place of the one before
    prova.evento(u"AL IS SO 2025-01-01 2025-01-01 2025-01-31 2"_s);
    const Storia storia = prova.storia();
    const auto inCorso = [&](QDate giorno) {
        QStringList trovate;
        for (const Storia::Sospensione &sospensione : storia.sospensioni()) {
            if (sospensione.inCorso(giorno))
                trovate << sospensione.evento->data.toString(Qt::ISODate);
        }
        return trovate.join(u' ');
    };
    QCOMPARE(inCorso({2016, 2, 28}), u"2015-02-01"_s);
    QCOMPARE(inCorso({2016, 3, 1}), QString());
    QCOMPARE(inCorso({2024, 5, 31}), QString());
    QCOMPARE(inCorso({2024, 8, 31}), u"2024-06-01"_s);
    QCOMPARE(inCorso({2024, 9, 1}), u"2024-09-01"_s);
    QCOMPARE(inCorso({2025, 1, 31}), u"2024-09-01 2025-01-01"_s);
    QCOMPARE(storia.posizione(false, {2025, 2, 1}).stato, u"SO"_s); // the short one is over, the long one isn't
    const Storia::Posizione libero = storia.posizione(false, {2025, 7, 1});
    QCOMPARE(libero.stato + libero.motivo + libero.data.toString(Qt::ISODate), u"ISRS2025-07-01"_s);
}

void TestStoria::periodi()
{
    Prova prova;
    QVERIFY(prova.storia().periodi(false).empty());
    prova.evento(u"AL IS IS 2010-01-01"_s);
    prova.evento(u"AL IS SO 2011-01-01 2011-01-01 2011-06-30 1"_s);
    prova.evento(u"AL CA TE 2012-01-01 2012-01-01"_s);
    prova.evento(u"EL IS TA 2012-01-01"_s);
    prova.evento(u"AL IS IS 2013-01-01"_s, 2);
    prova.evento(u"AL IS IS 2014-01-01"_s);
    prova.evento(u"AL CA RI 2015-01-01 2015-02-01"_s, 2);
    const auto testo = [&](bool elenco) {
        QStringList parti;
        for (const auto &[dal, al] : prova.storia().periodi(elenco))
            parti << dal.toString(Qt::ISODate) + u'/' + al.toString(Qt::ISODate);
        return parti.join(u' ');
    };
    QCOMPARE(testo(false), u"2010-01-01/2012-01-01 2013-01-01/"_s);
    QCOMPARE(testo(true), u"2012-01-01/"_s);
}

PROVA(TestStoria)
#include "test_history.moc"
