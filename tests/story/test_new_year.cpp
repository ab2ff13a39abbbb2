#include "fees/collections/reports/fee_reports.h"
#include "fees/common/tying.h"
#include "fees/files/orders/corit_file.h"
#include "fees/generation/registration/registration_dues.h"
#include "fees/generation/yearly/rates.h"
#include "fees/reminders/defaulters_list.h"
#include "national/communications/inps.h"
#include "platform/values/files.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/status_upkeep.h"
#include "registers/procedures/suspensions.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Quote;

// An office from December to the middle of January, while people leave, pass, enter, pause, die and pay. Whether the
// run for the new year comes before the holidays or after them, the same people owe the same.
class TestCapodanno : public QObject
{
    Q_OBJECT

private slots:
    void chiDeveEQuanto_data();
    void chiDeveEQuanto();
};

namespace {

struct Capodanno : RegistroProva
{
    explicit Capodanno(const QString &edizione) : RegistroProva(edizione)
    {
        for (const QString &nome : u"ESCE FERMO MOROSO MUORE PAGAPRIMA PAGADOPO PASSA SOSPESO TARDI"_s.split(u' ')) {
            persone[nome] = iscritto(
                nome, u"X"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, int(persone.size()) + 1}, {u"cd_titolo"_s, 0}});
        }
        for (const auto &[soggetti, importo] : {std::pair(Soggetti::Albo, 200), {Soggetti::Elenco, 120}}) {
            std::ignore = salvaParametri(db, {.ambito = {2027, soggetti},
                                              .criteri = {.quotaUnica = true},
                                              .importo = Euro::daCentesimi(importo * 100)});
        }
        inserisci(db, Dovuta{.cdMatr = persone[u"MOROSO"_s],
                             .anno = 2026,
                             .importo = Euro::daCentesimi(5000),
                             .scadenza = {2026, 3, 31}});
    }

    void ilGiorno(QDate giorno)
    {
        dialogo.impostaAdesso(giorno.startOfDay());
        Scadenze::nuovoGiorno(sessione);
    }
    QVariantMap dati(const QString &motivo = {})
    {
        const QString oggi = dialogo.oggi().toString(Qt::ISODate);
        return {{u"cd_data_pres"_s, oggi},
                {u"dt_protocollo"_s, oggi},
                {u"nr_protocollo"_s, QString::number(++m_protocollo)},
                {u"cd_mot_evento"_s, motivo}};
    }
    void decide(int chi, QDate decorrenza, QDate delibera = {})
    {
        const qint64 domanda = Domande::leggi(db, 0, chi).riga;
        Delibere::concludi(sessione, Delibere::decidi(sessione, {.domanda = domanda,
                                                                 .data = delibera.isValid() ? delibera : dialogo.oggi(),
                                                                 .decorrenza = decorrenza,
                                                                 .numeri = {.sezione = u"A"_s}}));
    }
    void lascia(const QString &nome, Domande::Tipo tipo, const QString &motivo, QDate decorrenza)
    {
        Domande::registra(db, {.tipo = tipo, .cdMatr = persone[nome], .dati = dati(motivo)});
        decide(persone[nome], decorrenza);
    }
    void entra(const QString &nome, QDate decorrenza, QDate delibera = {})
    {
        const QVariantMap persona{{u"ds_cognome"_s, nome},
                                  {u"ds_nome"_s, u"X"_s},
                                  {u"cd_sesso"_s, u"F"_s},
                                  {u"dt_nascita"_s, u"1985-04-12"_s},
                                  {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                  {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                  {u"cd_sta_nascita"_s, u"ITA"_s},
                                  {u"cd_fiscale"_s, nome},
                                  {u"ds_ind_res"_s, u"VIA PO 1"_s},
                                  {u"ds_comune_res"_s, u"IMOLA"_s},
                                  {u"cd_cap_res"_s, u"40026"_s},
                                  {u"cd_sg_prov_res"_s, u"BO"_s},
                                  {u"codice_trib"_s, 1}};
        decide(Domande::registra(db, {.persona = persona, .dati = dati(u"IS"_s)}), decorrenza, delibera);
        persone[nome] = db.valore(u"SELECT cd_matr FROM ragioniere WHERE ds_cognome = ?"_s, nome).toInt();
    }
    void sospende(const QString &nome, QDate dal, QDate al)
    {
        QVariantMap delibera = dati();
        delibera.remove(u"cd_data_pres"_s);
        delibera.insert({{u"dt_istruttoria"_s, dialogo.oggi()}, {u"dt_dec_canc"_s, dal}, {u"dt_fine_sosp"_s, al}});
        Sospensioni::registra(sessione, {.cdMatr = persone[nome], .dati = delibera});
    }

    void generaQuote()
    {
        for (const Soggetti soggetti : {Soggetti::Albo, Soggetti::Elenco}) {
            const Emissione emissione{.parametri = *leggiParametri(db, {.ambito = {2027, soggetti}}),
                                      .scadenze = {{2027, 3, 31}}};
            std::vector<Dovuta> annuali = calcolaQuote(sessione, emissione).annuali;
            const QSet<int> gia = giaAddebitati(db, 2027);
            std::erase_if(annuali, [&](const Dovuta &dovuta) { return gia.contains(dovuta.cdMatr); });
            emetti(sessione, emissione, annuali, true);
        }
    }
    void nuoviIscritti()
    {
        for (const QuotaIscrizione &quota : quoteProposte(sessione, *emissioneIscrizione(db, 2027, Soggetti::Albo), {}))
            creaQuotaIscrizione(sessione, quota, {});
    }
    void paga(const QString &nome)
    {
        const int chi = persone[nome];
        inserisci(
            db, Versamento{.cdMatr = chi, .anno = 2027, .data = dialogo.oggi(), .incassato = Euro::daCentesimi(20000)});
        abbinaVersamenti(db, u"C"_s, 2027, {chi});
    }
    void eliminaQuota(const QString &nome)
    {
        eliminaDovute(sessione, u"C",
                      {u"cd_tip_collegio = 'C' AND cd_ann_comp = 2027 AND cd_matr = ?"_s, {persone[nome]}});
    }

    // Whom the reminders are for, and the letters with a statement.
    QString morosi()
    {
        const Condizione sql = sqlMorosi(sessione, {{.soloMorosi = true, .soloScaduti = true}});
        QStringList nomi;
        for (const Record &moroso : db.tutte(sql.testo, sql.valori))
            nomi << moroso.testo(u"debitore");
        stampaQuote(sessione, {.tipo = SceltaStampaQuote::LettereMorosi, .al = dialogo.oggi()});
        for (const Riga &riga : db.righe(u"SELECT DISTINCT CognomeNome FROM locale.tmp_quote_dovute_pagate"_s))
            nomi << riga.testo(0);
        return nomi.join(u", "_s);
    }
    QString aperte()
    {
        QStringList aperte;
        for (const Riga &riga :
             db.righe(u"SELECT ds_cognome, %1 FROM quote_dovute JOIN ragioniere USING (cd_matr) WHERE cd_ann_comp = "
                      "2027 AND %2 ORDER BY 1"_s.arg(sqlResiduo, sqlAperta)))
            aperte << riga.testo(0) + u' ' + riga.euro(1).testo();
        return aperte.join(u", "_s);
    }

    std::map<QString, int> persone;

private:
    int m_protocollo = 0;
};

} // namespace

void TestCapodanno::chiDeveEQuanto_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<bool>("prima");
    for (const QString &edizione : {u"TESSAVORNE"_s, u"DORVALIS"_s}) {
        QTest::addRow("%s, before the holidays", qPrintable(edizione)) << edizione << true;
        QTest::addRow("%s, after them", qPrintable(edizione)) << edizione << false;
    }
}

void TestCapodanno::chiDeveEQuanto()
{
    QFETCH(QString, edizione);
    QFETCH(bool, prima);
    Capodanno ufficio(edizione);
    QDate ieri(2026, 11, 30);
    const auto finoAl = [&](QDate giorno) { // every day somebody looks at the list of defaulters
        while (ieri < giorno) {
            ufficio.ilGiorno(ieri = ieri.addDays(1));
            if (ufficio.morosi() != u"MOROSO X, MOROSO X")
                return false;
        }
        return true;
    };
    using enum Domande::Tipo;

    QVERIFY(finoAl({2026, 12, 10}));
    ufficio.lascia(u"ESCE"_s, Cancellazione, u"RI"_s, {2026, 12, 31});
    ufficio.lascia(u"PASSA"_s, Passaggio, {}, {2027, 1, 1});
    ufficio.sospende(u"SOSPESO"_s, {2026, 12, 11}, {2026, 12, 31});
    ufficio.sospende(u"FERMO"_s, {2026, 12, 15}, {2027, 1, 31});
    QVERIFY(finoAl({2026, 12, 16}));
    if (prima)
        ufficio.generaQuote();
    QVERIFY(finoAl({2026, 12, 18}));
    ufficio.entra(u"ENTRA"_s, {});
    ufficio.entra(u"ENTRAPOI"_s, {2027, 1, 1});
    ufficio.entra(u"BREVE"_s, {});
    ufficio.lascia(u"BREVE"_s, Cancellazione, u"RI"_s, {2026, 12, 31});
    QVERIFY(finoAl({2026, 12, 30}));
    ufficio.paga(u"PAGAPRIMA"_s);
    QVERIFY(finoAl({2027, 1, 2}));
    ufficio.paga(u"PAGADOPO"_s);
    QVERIFY(finoAl({2027, 1, 4}));
    if (!prima)
        ufficio.generaQuote();
    ufficio.entra(u"ENTRATA"_s, {}, {2026, 12, 10}); // the run could not know her
    ufficio.nuoviIscritti();
    QCOMPARE(
        ufficio.aperte(),
        u"ENTRA 200,00, ENTRAPOI 200,00, ENTRATA 200,00, MOROSO 200,00, MUORE 200,00, PASSA 120,00, SOSPESO 200,00, TARDI 200,00"_s);

    QVERIFY(finoAl({2027, 1, 12}));
    QVERIFY(ufficio.dialogo.detti().isEmpty());
    ufficio.lascia(u"MUORE"_s, Cancellazione, u"DE"_s, {2026, 12, 28});
    ufficio.lascia(u"TARDI"_s, Cancellazione, u"RI"_s, {2026, 12, 31});
    const QStringList detti = ufficio.dialogo.detti();
    QVERIFY(detti.size() == 2 && detti[0].contains(u"2027: € 200,00") && detti[1].contains(u"2027: € 200,00"));
    ufficio.eliminaQuota(u"MUORE"_s);
    ufficio.eliminaQuota(u"TARDI"_s);
    QVERIFY(finoAl({2027, 1, 15}));
    QCOMPARE(ufficio.aperte(),
             u"ENTRA 200,00, ENTRAPOI 200,00, ENTRATA 200,00, MOROSO 200,00, PASSA 120,00, SOSPESO 200,00"_s);

    const QString file = ufficio.sessione.cartelle.padre() + u"ruolo.txt"_s;
    PreparaFileCorit(ufficio.db, {.PathFileExport = file, .anno = 2027, .TipoPagamento = {}});
    QStringList inRuolo;
    for (const QByteArray &record : leggiFile(file).split('\n'))
        inRuolo << QString::fromLatin1(record.mid(16, 30)).section(u'-', 0, 0);
    inRuolo.sort();
    QCOMPARE(inRuolo.join(u' ').trimmed(), u"ENTRA ENTRAPOI ENTRATA MOROSO PASSA SOSPESO"_s);
    QStringList cambiati;
    for (const QVariantList &riga : Comunicazioni::perInps(ufficio.sessione, {2026, 12, 1}, {2027, 1, 15}).righe)
        cambiati << riga.at(1).toString() + u' ' + riga.at(5).toString();
    QCOMPARE(cambiati.join(u", "_s), u"BREVE Cancellato, ENTRA Iscritto, ENTRAPOI Iscritto, ENTRATA Iscritto, ESCE "
                                     u"Cancellato, FERMO Sospeso, MUORE Cancellato, PASSA Cancellato, "
                                     "SOSPESO Iscritto, TARDI Cancellato"_s);
}

PROVA(TestCapodanno)
#include "test_new_year.moc"
