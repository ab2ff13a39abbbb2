#include "office.h"
#include "support/test_main.h"

class TestQuoteInLinea : public QObject
{
    Q_OBJECT

private slots:
    void raggruppatePerAnno();
    void soloLeScoperte();
    void chiHaPagatoDiPiu();
    void unaQuotaPagataNonCambia();
    void unErroreLasciaIlSegno();
};

namespace {

// Dues 12 and 13 of 2025, of which 100 euros are paid; 112 of 2024; and one of the trainee with his key.
void conQuote(Ufficio &u)
{
    u.segnato(u"ROSSI"_s);
    u.db.eseguiTutti(
        u"INSERT INTO quote_dovute (progressivo, cd_tip_collegio, cd_matr, cd_ann_comp, Causale, dt_scadenza, "
        "ip_quotaEuro, ip_abbuonoEuro, quota_pagataEuro) VALUES (12, 'C', 1, '2025', 'Quota', '2025-03-31', 12000, 0, "
        "10000), (13, 'C', 1, '2025', 'Saldo', '2025-09-30', 8000, 3000, 0), (112, 'C', 1, '2024', NULL, NULL, 1999, "
        "0, 0), "
        "(14, 'P', 1, '2025', 'Tirocinio', NULL, 5000, 0, 0);"
        "INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, ip_versatoEuro) "
        "VALUES ('C', 1, '2025', 12, 10000), ('P', 1, '2025', 0, 500)"_s);
}

QString quote(const Ufficio &u, const QString &colonne)
{
    return u.web.leggi(u"SELECT IdRiferimentoAlbo, %1 FROM AnagraficaQuota ORDER BY IdAnagraficaQuota"_s.arg(colonne))
        .join(u' ');
}

const QStringList pubblicato = completato(u"1 anagrafiche pubblicate"_s);

} // namespace

void TestQuoteInLinea::raggruppatePerAnno()
{
    Ufficio u(u"flgQuoteAttivaCaricamento FlgQuoteRagruppaPerAnno"_s);
    conQuote(u);
    for (int volte = 0; volte < 2; ++volte) {
        QCOMPARE(u.pubblicaTutti(), pubblicato);
        QCOMPARE(
            quote(u, u"CAST(ImportoDovuto AS text), ImportoSaldato, ImportoScoperto, DataScadenza, flgDaEliminare"_s),
            u"112;19.9900;0;19.99;1899-12-30;0 12|13;170.0000;100;70;2025-09-30;0"_s);
    }
    QCOMPARE(u.web.leggi(u"SELECT descrizione FROM AnagraficaQuota WHERE anno = 2025"_s),
             {u"Quota\r\nSaldo (abbuono di 30,00)\r\n"_s});

    u.db.esegui(u"UPDATE quote_dovute SET cd_ann_comp = '2026' WHERE progressivo = 13"_s);
    u.web.imposta(u"QuoteCaricaDaAnno"_s, u"2025"_s);
    QCOMPARE(u.pubblicaTutti(), pubblicato);
    QCOMPARE(quote(u, u"ImportoDovuto, flgDaEliminare"_s), u"112;19.99;1 12;120;0 13;50;0"_s);
}

void TestQuoteInLinea::soloLeScoperte()
{
    Ufficio u(u"flgQuoteAttivaCaricamento FlgQuoteCaricaSoloScoperte"_s);
    conQuote(u);
    QCOMPARE(u.sincronizza(), pubblicato);
    u.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 12000 WHERE progressivo = 12"_s);
    QCOMPARE(u.pubblicaTutti().first(),
             u"ANOMALIE RISCONTRATE NELLA PUBBLICAZIONE DEGLI ESTRATTI CONTO\r\nROSSI ADA - CFROSSI\r\n"
             "Attenzione: totale pagato (120,00) diverso dal totale versato (100,00)\r\n"_s);
    QCOMPARE(quote(u, u"flgDaEliminare"_s), u"112;0 12;1 13;0"_s);
    u.db.esegui(u"UPDATE quote_dovute SET quota_pagataEuro = 10000 WHERE progressivo = 12"_s);
    QCOMPARE(u.pubblicaTutti(), pubblicato);
    QCOMPARE(quote(u, u"flgDaEliminare"_s), u"112;0 12;0 13;0"_s);
}

void TestQuoteInLinea::chiHaPagatoDiPiu()
{
    Ufficio u(u"flgQuoteAttivaCaricamento"_s);
    conQuote(u);
    u.segnato(u"VERDI"_s);
    u.db.esegui(u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, ip_versatoEuro) "
                "VALUES ('C', 1, '2025', 0, 700)"_s);
    QCOMPARE(u.sincronizza().first(),
             u"ANOMALIE RISCONTRATE NELLA PUBBLICAZIONE DEGLI ESTRATTI CONTO\r\nROSSI ADA - CFROSSI\r\n"
             "Attenzione: totale pagato (100,00) diverso dal totale versato (107,00)\r\n"_s);
}

void TestQuoteInLinea::unaQuotaPagataNonCambia()
{
    Ufficio u(u"flgQuoteAttivaCaricamento"_s);
    conQuote(u);
    u.sincronizza();
    u.web.db->esegui(u"UPDATE AnagraficaQuota SET DataPagamentoConfermato = '2026-01-10', NumeroAvviso = '3001'"_s);
    u.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 0"_s);
    QVERIFY(
        u.pubblicaTutti().first().endsWith(u"già pagata con pagoPA! (Anno=2025 Importo=50,00 NumeroAvviso=3001)\r\n"));
    const QString colonne = u"ImportoDovuto, flgBloccaPagamenti, flgDaEliminare"_s;
    QCOMPARE(quote(u, colonne), u"112;19.99;0;0 12;120;0;0 13;50;1;0"_s);
    u.db.esegui(u"UPDATE quote_dovute SET ip_abbuonoEuro = 3000 WHERE progressivo = 13"_s);
    QCOMPARE(u.pubblicaTutti(), pubblicato);
    QCOMPARE(quote(u, colonne), u"112;19.99;0;0 12;120;0;0 13;50;0;0"_s);
}

void TestQuoteInLinea::unErroreLasciaIlSegno()
{
    Ufficio u(u"flgQuoteAttivaCaricamento"_s);
    conQuote(u);
    u.segnato(u"VERDI"_s);
    u.sincronizza();
    u.web.db->esegui(u"ALTER TABLE AnagraficaQuota ADD CHECK (ImportoDovuto < 150)"_s);
    u.db.esegui(u"UPDATE quote_dovute SET ip_quotaEuro = ip_quotaEuro * 2"_s);
    QVERIFY(u.pubblicaTutti().first().contains(u"\nROSSI ADA - CFROSSI: "));
    QCOMPARE(u.segnati(), {u"ROSSI;1"_s});
    QCOMPARE(quote(u, u"ImportoDovuto"_s), u"112;19.99 12;120 13;50"_s);
}

PROVA(TestQuoteInLinea)
#include "test_fees.moc"
