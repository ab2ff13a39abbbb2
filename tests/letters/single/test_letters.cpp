#include "letters/engine/letter_templates.h"
#include "letters/engine/letters.h"
#include "platform/documents/libreoffice.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QListWidget>

class TestLettere : public QObject
{
    Q_OBJECT

private slots:
    void campiRipetutiELunghi();
    void dataCorrente();
    void rigaInPiuCopie();
    void salutiPerSesso_data();
    void salutiPerSesso();
    void recapitoPrimaQuelloScelto();
    void modelliPerNome();
    void letteraDiUnIscritto();
    void maiLaDomandaDiUnAltro_data();
    void maiLaDomandaDiUnAltro();
    void laDomandaAncheDopoLaNotifica_data();
    void laDomandaAncheDopoLaNotifica();
    void laDomandaDelPraticanteNotificata();
    void laNotificaDiIscrizione_data();
    void laNotificaDiIscrizione();
    void laConfermaDiceStatoENumero_data();
    void laConfermaDiceStatoENumero();
    void ilNumeroDelPassaggio();
    void ilGiornoDellIscrizioneEDellaSezione();
    void numeriPerEdizione_data();
    void numeriPerEdizione();
    void chiHaSoloFattoDomandaNonHaNumero();
    void letteraDiUnoStudio();
    void letteraDiUnOrdineRegionale();
    void letteraGenericaECommissione();
    void cambiDiStudio();
    void finestraScriveLaLettera();
    void chiApreSceglieIlModello();
};

namespace {

// A register with the data of its college, and templates of the test's own in the print folder.
struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        db.aggiorna(u"collegio_provinciale"_s,
                    {{u"ds_ind"_s, u"Via Galliera 12"_s},
                     {u"cd_cap"_s, u"40121"_s},
                     {u"ds_citta"_s, u"Bologna"_s},
                     {u"nr_tl_collegio"_s, u"051 123456"_s},
                     {u"nr_fax"_s, u"051 123457"_s},
                     {u"cd_piva"_s, u"80012340371"_s},
                     {u"e_mail"_s, u"segreteria@collegio.example"_s},
                     {u"legalmail"_s, u"collegio@pec.example"_s}},
                    {u"1 = 1"_s, {}});
    }

    // A template with these form fields and a bookmark.
    void modello(const QString &nome, const QStringList &campi, const QString &segnalibro = {})
    {
        Word::Documento nuovo;
        for (const QString &campo : campi)
            nuovo.testo.push_back(Word::Paragrafo{{{.testo = campo, .tipo = Word::Brano::Campo, .voci = {u"?"_s}}}});
        if (!segnalibro.isEmpty())
            nuovo.testo.push_back(Word::Paragrafo{{{.testo = segnalibro, .tipo = Word::Brano::Segnalibro}}});
        DocumentoWord(nuovo).salva(sessione.cartelle.stampe() + nome);
    }
};

QString valore(const Lettera &lettera, QStringView campo)
{
    return lettera.documento().risultato(lettera.documento().campo(campo));
}

} // namespace

void TestLettere::campiRipetutiELunghi()
{
    Prova prova;
    prova.modello(u"LA_Campi.docx"_s,
                  {u"Cognome"_s, u"cognome1"_s, u"COGNOME12"_s, u"cognome_1"_s, u"cognome123"_s, u"lungo"_s,
                   u"cognome_1"_s, u"cognome123"_s}); // the last two as the office copied them
    prova.impostazioni.ScriviByNome(u"cognomeInizialiMaiuscole"_s, u"1"_s);
    Lettera lettera(prova.sessione, u"LA_Campi.doc"_s);
    lettera.ImpostaFormField(u"cognome"_s, u"ROSSI"_s);
    QCOMPARE(valore(lettera, u"cognome"), u"ROSSI"_s);
    QCOMPARE(valore(lettera, u"cognome1"), u"ROSSI"_s);
    QCOMPARE(valore(lettera, u"cognome12"), u"ROSSI"_s);
    QCOMPARE(valore(lettera, u"cognome_1"), u"?"_s);
    QCOMPARE(valore(lettera, u"cognome123"), u"?"_s);

    lettera.ScriviFormField(u"cognome"_s, u"DE ROSSI"_s);
    lettera.ScriviFormField(u"cognome_1"_s, u"DE ROSSI"_s); // a setting of its own
    QCOMPARE(valore(lettera, u"cognome"), u"De Rossi"_s);
    QCOMPARE(valore(lettera, u"cognome_1"), u"DE ROSSI"_s);
    QCOMPARE(lettera.documento().risultato(6), u"DE ROSSI"_s);
    lettera.imposta(u"cognome123"_s, u"BIANCHI"_s);
    QCOMPARE(lettera.documento().risultato(7), u"BIANCHI"_s);

    lettera.ScriviFormField(u"lungo"_s, QString(255, u'a'));
    QCOMPARE(valore(lettera, u"lungo"), QString(255, u'a'));
    lettera.ScriviFormField(u"lungo"_s, QString(256, u'b'));
    QCOMPARE(valore(lettera, u"lungo"), QString());
    QVERIFY(lettera.documento().testo().contains(u'\n' + QString(256, u'b') + u'\n'));
    QVERIFY(lettera.documento().protetto());
}

void TestLettere::dataCorrente()
{
    Prova prova;
    prova.modello(u"L_Data.docx"_s, {u"Testo1"_s, u"Testo2"_s});
    const QString percorso = prova.sessione.cartelle.stampe() + u"L_Data.docx"_s;
    const QString corpo = u"word/document.xml"_s;
    const QByteArray vuoto = "<w:textInput/>";
    const QByteArray oggi =
        "<w:textInput><w:type w:val=\"currentTime\"/><w:format w:val=\"d MMMM yyyy\"/></w:textInput>";
    Pacchetto pacchetto(percorso);
    QByteArray testo = pacchetto.leggi(corpo);
    pacchetto.scrivi(corpo, testo.replace(testo.indexOf(vuoto), vuoto.size(), oggi));
    pacchetto.salva(percorso);
    const QString giorno = QLocale(QLocale::Italian).toString(prova.dialogo.oggi(), u"d MMMM yyyy"_s);
    QCOMPARE(Lettera(prova.sessione, u"L_Data.doc"_s).documento().testo(), giorno + u"\n?\n"_s);
}

void TestLettere::rigaInPiuCopie()
{
    Prova prova;
    prova.modello(u"LA_Copie.docx"_s, {u"Nato"_s, u"Nato_1"_s, u"Nato_2"_s, u"Nato_3"_s});
    Lettera lettera(prova.sessione, u"LA_Copie.doc"_s);
    const QString sql = u"SELECT ? AS nato UNION SELECT 'altra riga'"_s;
    lettera.InserisciFormFieldDaSQL(sql, 0, QDate(1970, 3, 1));
    QCOMPARE(lettera.documento().testo(), u"?\n?\n?\n?\n"_s);
    lettera.InserisciFormFieldDaSQL(sql, 1, QDate(1970, 3, 1));
    QCOMPARE(lettera.documento().testo(), u"01/03/1970\n?\n?\n?\n"_s);
    lettera.InserisciFormFieldDaSQL(sql, 2, QDate(1970, 3, 1));
    QCOMPARE(lettera.documento().testo(), u"01/03/1970\n01/03/1970\n01/03/1970\n?\n"_s);
    lettera.InserisciFormFieldDaSQL(u"SELECT nulla FROM nessuna"_s, 1); // told, and the letter goes on
    QCOMPARE(prova.dialogo.detti().size(), 1);
}

void TestLettere::salutiPerSesso_data()
{
    QTest::addColumn<QString>("modello");
    QTest::addColumn<QString>("sesso");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("uomo") << u"LA_S.doc"_s << u"M"_s << u"Egr. Egr. Dottore dal il"_s;
    QTest::newRow("donna") << u"LA_S.doc"_s << u"F"_s << u"Gent. Gent.ma Dott.ssa dalla la"_s;
    QTest::newRow("non detto") << u"LA_S.doc"_s << u"m"_s << u"Gent. Gent.ma Dott.ssa dalla la"_s;
    QTest::newRow("bollo") << u"bS.doc"_s << u"M"_s << u"Egr. Egr. Dottore o ?"_s;
}

void TestLettere::salutiPerSesso()
{
    QFETCH(QString, modello);
    QFETCH(QString, sesso);
    QFETCH(QString, atteso);
    Prova prova;
    prova.modello(modello + u'x', {u"EgrGent"_s, u"EgrGent2"_s, u"DottDottssa"_s, u"testo4"_s, u"testo5"_s});
    Lettera lettera(prova.sessione, modello);
    lettera.InserisciFormFieldSaluti(sesso);
    QCOMPARE(lettera.documento().testo().trimmed().replace(u'\n', u' '), atteso);
}

void TestLettere::recapitoPrimaQuelloScelto()
{
    Prova prova;
    prova.modello(u"LA_R.docx"_s, {u"viacorr"_s, u"cittacorr"_s});
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                      {{u"fl_recapito"_s, u"1"_s},
                                       {u"ds_presso_studio"_s, u"STUDIO TRE"_s},
                                       {u"ds_ind_studio"_s, u"VIA STUDIO 1"_s},
                                       {u"ds_comune_studio"_s, u"BOLOGNA"_s},
                                       {u"ds_ind_res"_s, u"VIA CASA 2"_s},
                                       {u"ds_comune_res"_s, u"IMOLA"_s}});
    const auto indirizzo = [&] {
        Lettera lettera(prova.sessione, u"LA_R.doc"_s);
        lettera.InserisciFormFieldRecapito(u"C"_s, membro);
        return lettera.documento().testo();
    };
    QCOMPARE(indirizzo(), u"c/o STUDIO TRE\nVIA STUDIO 1\nBOLOGNA\n"_s);
    prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = '2'"_s);
    QCOMPARE(indirizzo(), u"VIA CASA 2\nIMOLA\n"_s);
    prova.db.inserisci(u"altri_recapiti"_s, {{u"cd_classe"_s, u"C"_s},
                                             {u"cd_matr"_s, membro},
                                             {u"progressivo_recapito"_s, 1},
                                             {u"ds_presso"_s, u"BIANCHI"_s},
                                             {u"ds_indirizzo"_s, u"VIA ALTRA 3"_s},
                                             {u"ds_localita"_s, u"CENTO"_s},
                                             {u"flg_invio_corr"_s, 1}});
    QCOMPARE(indirizzo(), u"c/o BIANCHI\nVIA ALTRA 3\nCENTO\n"_s);
}

void TestLettere::modelliPerNome()
{
    Prova prova;
    prova.modello(u"LZ_Studi.docx"_s, {u"a"_s});
    QVERIFY(QFile::copy(prova.sessione.cartelle.stampe() + u"LZ_Studi.docx"_s,
                        prova.sessione.cartelle.database + u"lz_STUDI.docx"_s));
    const QString vecchio = prova.sessione.cartelle.database + u"LZ_Antico.doc"_s;
    LibreOffice::converti(prova.sessione.cartelle.stampe() + u"LZ_Studi.docx"_s, vecchio);
    QCOMPARE(ModelliLettera::elenco(prova.sessione, u"LZ_"_s), (QStringList{u"Studi"_s, u"Antico"_s}));
    QCOMPARE(ModelliLettera::trova(prova.sessione, u"lz_studi.doc"_s),
             prova.sessione.cartelle.stampe() + u"LZ_Studi.docx"_s);

    // Converted once, and listed under its own name alone.
    const QString convertito = ModelliLettera::trova(prova.sessione, u"LZ_Antico.doc"_s);
    QCOMPARE(convertito, vecchio + u".docx"_s);
    QCOMPARE(DocumentoWord(convertito).campi(), QStringList{u"a"_s});
    QCOMPARE(ModelliLettera::elenco(prova.sessione, u"LZ_"_s), (QStringList{u"Studi"_s, u"Antico"_s}));
    QFile segno(convertito);
    QVERIFY(segno.open(QIODevice::Append));
    const QDateTime quando = QFileInfo(vecchio).lastModified();
    QVERIFY(segno.write("x") == 1 && segno.flush() && segno.setFileTime(quando, QFileDevice::FileModificationTime));
    segno.close();
    const qint64 lunghezza = QFileInfo(convertito).size();
    ModelliLettera::trova(prova.sessione, u"LZ_Antico.doc"_s);
    QCOMPARE(QFileInfo(convertito).size(), lunghezza);

    // What is lost in the conversion is refused, whether the file has one byte for a letter or two.
    for (const QByteArray &campo : {QByteArray("\x13 IF \x13 MERGEFIELD Sesso"), QByteArray("\x13 NEXT \x15"),
                                    QByteArray("\x13\0 \0I\0F\0 \0", 10)}) {
        scriviFile(vecchio, "\xd0\xcf\x11\xe0" + campo);
        QVERIFY_THROWS_EXCEPTION(Rifiuto, ModelliLettera::apri(prova.sessione, u"LZ_Antico.doc"_s));
        QVERIFY_THROWS_EXCEPTION(Rifiuto, ModelliLettera::apriFile(prova.sessione, vecchio));
    }

    try {
        ModelliLettera::trova(prova.sessione, u"LZ_Nessuno.doc"_s);
        QFAIL("found a template that is not there");
    } catch (const Errore &errore) {
        QVERIFY(QString::fromUtf8(errore.what()).contains(u"LZ_Nessuno.doc"_s));
    }
}

void TestLettere::letteraDiUnIscritto()
{
    Prova prova;
    const int presidente = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_titolo"_s, 1}});
    prova.db.aggiorna(
        u"collegio_provinciale"_s,
        {{u"cd_matr_pres"_s, presidente}, {u"ds_nome_pres"_s, u"UGO"_s}, {u"ds_cognome_pres"_s, u"VERDI"_s}},
        {u"1 = 1"_s, {}});
    const int membro = prova.iscritto(u"D'ADDA"_s, u"NICCOLÒ"_s,
                                      {{u"dt_nascita"_s, QDate(1970, 3, 1)},
                                       {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                                       {u"cd_fiscale"_s, u"DDDNCL70C01A944X"_s}});
    prova.modello(u"LA_Tutto.docx"_s, {u"cogno"_s, u"datanas"_s, u"nalbo"_s, u"dataisc"_s, u"Stato"_s, u"DecorEvento"_s,
                                       u"Motivo"_s, u"oa"_s, u"tpresidente"_s, u"presidente"_s, u"titolostudio"_s,
                                       u"annoquota"_s, u"DataPagamentoQuota"_s});
    prova.db.esegui(u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, ip_quotaEuro, data_pagamento) "
                    "VALUES ('P', ?, '2026', 10000, '2026-02-01')"_s,
                    membro); // a trainee with his key
    const Lettera lettera = letteraIscritto(
        prova.sessione,
        {.modello = u"LA_Tutto.doc"_s, .chiave = membro, .nrAlbo = 1, .stato = u"IS"_s, .firma = Firma::Presidente});
    QCOMPARE(prova.dialogo.detti(), QStringList());
    QCOMPARE(lettera.documento().testo(),
             u"D'ADDA\n01/03/1970\n%1\n12/05/2010\nIscritto\n12/05/2010\nPrima iscrizione\no\nIL PRESIDENTE\n"
             "(DOTT. UGO VERDI)\n\n?\n?\n"_s.arg(membro + 100));
    QVERIFY_THROWS_EXCEPTION(Errore, letteraIscritto(prova.sessione, {.modello = u"LA_Tutto.doc"_s, .chiave = 999}));

    // The profession asks for a diploma: a degree doesn't stand in for it.
    const auto titolo = [&] {
        return valore(letteraIscritto(prova.sessione, {.modello = u"LA_Tutto.doc"_s, .chiave = membro, .nrAlbo = 1}),
                      u"titolostudio");
    };
    prova.db.eseguiTutti(u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (91, 'L', 'Fisica'), "
                         "(92, 'L', 'Chimica'), (93, 'D', 'Geometra')"_s);
    const QString suo = u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (?, ?, ?)"_s;
    prova.db.esegui(suo, membro, 1, 92);
    prova.db.esegui(suo, membro, 2, 91);
    QCOMPARE(titolo(), QString());
    prova.db.esegui(suo, membro, 3, 93);
    QCOMPARE(titolo(), u"Geometra"_s);
}

void TestLettere::maiLaDomandaDiUnAltro_data()
{
    QTest::addColumn<bool>("elenco");
    QTest::newRow("the same protocol number in another year") << false;
    QTest::newRow("his number on the special list is the other's on the register") << true;
}

void TestLettere::maiLaDomandaDiUnAltro()
{
    QFETCH(bool, elenco);
    Prova prova(u"SOLVARIS"_s);
    const int altro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    const int membro =
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"fl_iscritto_elenco"_s, elenco}, {u"nr_elenco"_s, altro + 100}});
    prova.db.esegui(u"UPDATE status_ragioniere SET cd_tip_evento = 'CA', cd_mot_evento = 'TR', nr_protocollo = '12', "
                    "fl_iscritto_elenco = ?1, cd_evento = IIF(?1, 'EL', 'AL')"_s,
                    elenco);
    const QString domanda =
        u"INSERT INTO tb_domande_rag (nr_albo, cd_matr, fl_iscritto_elenco, nr_protocollo, cd_mot_domanda, "
        "cd_tipo_domanda, cd_mot_evento, st_istruttoria, dt_istruttoria, ds_motivo, cd_sg_prov_collegio) "
        "VALUES (1, ?1, ?2, '12', IIF(?2, 'EL', 'AL'), 'CA', 'TR', 'CA', ?3, ?4, ?5)"_s;
    prova.db.esegui(domanda, altro, elenco, QDate(2025, 2, 3), u"Di Verdi"_s, u"MI"_s);
    prova.db.esegui(domanda, membro, elenco, QDate(2020, 6, 7), u"Di Rossi"_s, u"TO"_s);
    prova.db.esegui(QString(domanda).replace(u"'12'"_s, u"'11'"_s), membro, elenco, QDate(2011, 6, 7), u"Vecchia"_s,
                    u"NA"_s);
    prova.modello(u"LA_Domanda.docx"_s, {u"dataconsiglio"_s, u"DeliberaEvento"_s, u"AltroMotivo"_s, u"albotrasf"_s});
    const Lettera lettera = letteraIscritto(
        prova.sessione,
        {.modello = u"LA_Domanda.doc"_s, .chiave = membro, .nrAlbo = 1, .elencoSpeciale = elenco, .stato = u"CA"_s});
    QCOMPARE(lettera.documento().testo().toUpper(), u"07/06/2020\n07/06/2020\nDI ROSSI\nTORINO\n"_s);
}

void TestLettere::laDomandaAncheDopoLaNotifica_data()
{
    QTest::addColumn<QString>("ultima");
    QTest::addColumn<QString>("testo");
    QTest::newRow("notified") << u"'IS', 'IS', 'NS'"_s << u"05/06/2025\n07/08/2025\n12\n"_s;
    QTest::newRow("refused") << u"'IS', 'RE', 'DR'"_s << u"05/06/2025\n07/08/2025\n12\n"_s;
    QTest::newRow("not yet decided") << u"'IS', 'RE', 'DP'"_s << u"05/06/2025\n\n12\n"_s;
    QTest::newRow("of another kind") << u"'CA', 'RI', 'DP'"_s << u"01/02/2010\n03/04/2010\n11\n"_s;
    QTest::newRow("a suspension is none") << u"'IS', 'SO', 'SO'"_s << u"01/02/2010\n03/04/2010\n11\n"_s;
}

void TestLettere::laDomandaAncheDopoLaNotifica()
{
    QFETCH(QString, ultima);
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.eseguiTutti(
        u"INSERT INTO tb_domande_rag (nr_albo, cd_matr, cd_mot_domanda, cd_data_pres, dt_istruttoria, nr_protocollo, "
        "cd_tipo_domanda, cd_mot_evento, st_istruttoria) VALUES "
        "(1, %1, 'AL', '2010-02-01', '2010-04-03', '11', 'IS', 'IS', 'NS'), "
        "(1, %1, 'AL', '2025-06-05', '2025-08-07', '12', %2)"_s.arg(membro)
            .arg(ultima));
    prova.modello(u"LA_Domanda.docx"_s, {u"datadomanda"_s, u"dataconsiglio"_s, u"protdomanda"_s});
    const Lettera lettera = letteraIscritto(
        prova.sessione, {.modello = u"LA_Domanda.doc"_s, .chiave = membro, .nrAlbo = 1, .stato = u"IS"_s});
    QTEST(lettera.documento().testo(), "testo");
}

void TestLettere::laDomandaDelPraticanteNotificata()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr) VALUES (5, 'NERI', 'EVA', 'IS');"
        "INSERT INTO tb_domande_prat (nr_collegio, cd_data_pres, dt_istruttoria, cd_tipo_domanda, cd_mot_evento, "
        "st_istruttoria) VALUES (5, '2024-01-02', '2024-02-03', 'IS', 'IS', 'NS'), "
        "(5, '2025-01-02', '2025-02-03', 'IS', 'IN', 'NS')"_s);
    prova.modello(u"LP_Domanda.docx"_s, {u"datadomanda"_s, u"dataconsiglio"_s});
    const Lettera lettera = letteraPraticante(prova.sessione, {.modello = u"LP_Domanda.doc"_s, .chiave = 5});
    QCOMPARE(lettera.documento().testo(), u"02/01/2024\n03/02/2024\n"_s);
}

void TestLettere::laNotificaDiIscrizione_data()
{
    QTest::addColumn<QString>("modello");
    QTest::addColumn<QString>("stato");
    QTest::addColumn<QString>("detto");
    const QString daFissare = u"nella seduta del (indicare la seduta), esaminata"_s;
    QTest::newRow("before the session") << u"mod02.doc"_s << u"DP"_s << daFissare;
    QTest::newRow("after obstacles") << u"mod14.doc"_s << u"O1"_s << daFissare;
    QTest::newRow("after other obstacles") << u"mod14.doc"_s << u"O2"_s << daFissare;
    QTest::newRow("decided") << u"mod02.doc"_s << u"IS"_s << u"nella seduta del 07/08/2025, esaminata"_s;
    QTest::newRow("of the obstacles") << u"mod06.doc"_s << u"O1"_s << u"07/08/2025, ha rilevato"_s;
    QTest::newRow("notice") << u"notis.doc"_s << u"IS"_s
                            << u"La preghiamo di comunicare alla Segreteria ogni variazione dei Suoi recapiti."_s;
}

void TestLettere::laNotificaDiIscrizione()
{
    QFETCH(QString, modello);
    QFETCH(QString, stato);
    QFETCH(QString, detto);
    Prova prova(u"DORVALIS"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.esegui(u"INSERT INTO tb_domande_rag (nr_albo, cd_matr, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, "
                    "dt_istruttoria, st_istruttoria) VALUES (1, ?, 'AL', 'IS', 'IS', '2025-08-07', ?)"_s,
                    membro, stato);
    const Lettera lettera = letteraIscritto(
        prova.sessione, {.modello = modello, .chiave = membro, .nrAlbo = 1, .domanda = prova.db.ultimaChiave()});
    QVERIFY2(lettera.documento().testo().contains(detto), qPrintable(lettera.documento().testo()));
}

void TestLettere::laConfermaDiceStatoENumero_data()
{
    QTest::addColumn<QString>("numero");
    QTest::newRow("FALCORIN") << u"7 B"_s;
    QTest::newRow("CARVENTI") << u"7 B, 12 A"_s; // doctors may be dentists too
}

void TestLettere::laConfermaDiceStatoENumero()
{
    QFETCH(QString, numero);
    Prova prova(QString::fromLatin1(QTest::currentDataTag()));
    const int membro =
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                       {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 7}, {u"SetBis"_s, u"A"_s}, {u"nr_sezioneBis"_s, 12}});
    prova.db.esegui(u"UPDATE status_ragioniere SET cd_tip_evento = 'CA', cd_mot_evento = 'RI'"_s);
    const Lettera lettera = letteraIscritto(
        prova.sessione,
        {.modello = u"LA_Conferma di iscrizione.doc"_s, .chiave = membro, .nrAlbo = 1, .stato = u"CA"_s});
    QCOMPARE(valore(lettera, u"Stato"), u"Cancellato"_s);
    QCOMPARE(valore(lettera, u"NumeroRegistro"), numero);
}

// The notice of a passage is sent before its day.
void TestLettere::ilNumeroDelPassaggio()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"nr_collegio"_s, 101}});
    const QVariantMap passaggio{{u"cd_matr"_s, membro},        {u"nr_albo"_s, 1},
                                {u"nr_collegio"_s, 7},         {u"fl_iscritto_elenco"_s, true},
                                {u"cd_mot_evento"_s, u"TA"_s}, {u"nr_protocollo"_s, u"12"_s}};
    QVariantMap domanda = passaggio;
    domanda.insert({{u"cd_mot_domanda"_s, u"EL"_s}, {u"cd_tipo_domanda"_s, u"IS"_s}, {u"st_istruttoria"_s, u"IS"_s}});
    prova.db.inserisci(u"tb_domande_rag"_s, domanda);
    DatiLettera dati{.modello = u"LA_Numero.doc"_s,
                     .chiave = membro,
                     .nrAlbo = 1,
                     .elencoSpeciale = true,
                     .stato = u"IS"_s,
                     .domanda = prova.db.ultimaChiave()};
    QVariantMap evento = passaggio;
    const QDate domani = prova.dialogo.oggi().addDays(1);
    evento.insert(
        {{u"cd_evento"_s, u"EL"_s}, {u"cd_tip_evento"_s, u"IS"_s}, {u"dt_evento"_s, domani}, {u"nr_elenco"_s, 7}});
    prova.db.inserisci(u"status_ragioniere"_s, evento);
    prova.modello(u"LA_Numero.docx"_s, {u"NumeroRegistro"_s, u"nalbo"_s, u"dataisc"_s});
    QCOMPARE(letteraIscritto(prova.sessione, dati).documento().testo(), u"7\n7\n%1\n"_s.arg(testoData(domani)));
    dati.domanda = 0;
    dati.elencoSpeciale = false;
    QCOMPARE(letteraIscritto(prova.sessione, dati).documento().testo(), u"101\n101\n12/05/2010\n"_s);
}

// He passed from section B to A.
void TestLettere::ilGiornoDellIscrizioneEDellaSezione()
{
    Prova prova(u"FALCORIN"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}});
    prova.db.eseguiTutti(u"UPDATE status_ragioniere SET \"Set\" = 'B';"
                         "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) SELECT cd_matr, column1, 'a', "
                         "column2 FROM ragioniere, (VALUES ('B', '2010-05-12'), ('A', '2021-01-07'))"_s);
    prova.modello(u"LA_G.docx"_s, {u"dataisc"_s, u"dataiscsezione"_s});
    QCOMPARE(
        letteraIscritto(prova.sessione, {.modello = u"LA_G.doc"_s, .chiave = membro, .nrAlbo = 1}).documento().testo(),
        u"12/05/2010\n07/01/2021\n"_s);
}

void TestLettere::numeriPerEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("cliente");
    QTest::addColumn<QString>("numeri"); // nalbo, NumeroIscrizione, nalbolett
    QTest::newRow("solo numero") << u"TESSAVORNE"_s << u""_s << u"10023|A 45|?"_s;
    QTest::newRow("numero di sezione") << u"QUINTAVE"_s << u""_s << u"45|A 45|?"_s;
    QTest::newRow("lettera in fondo") << u"DORVALIS"_s << u""_s << u"45 A|45 A|?"_s;
    QTest::newRow("in lettere") << u"SOLVARIS"_s << u""_s << u"10023|A 45|diecimilaventitré"_s;
    QTest::newRow("sezione B senza i diecimila") << u"SOLVARIS"_s << u"QZA-12"_s << u"23|A 45|ventitré"_s;
}

void TestLettere::numeriPerEdizione()
{
    QFETCH(QString, edizione);
    QFETCH(QString, cliente);
    QFETCH(QString, numeri);
    Prova prova(edizione);
    prova.sessione.collegio.codiceCliente = cliente;
    const int membro =
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"nr_collegio"_s, 10023}, {u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 45}});
    prova.modello(u"LA_N.docx"_s, {u"nalbo"_s, u"NumeroIscrizione"_s, u"nalbolett"_s});
    const Lettera lettera =
        letteraIscritto(prova.sessione, {.modello = u"LA_N.doc"_s, .chiave = membro, .nrAlbo = 1, .stato = u"IS"_s});
    QCOMPARE(lettera.documento().testo().trimmed().replace(u'\n', u'|'), numeri);
}

void TestLettere::chiHaSoloFattoDomandaNonHaNumero()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, ds_cognome) VALUES (-2, 1, -2, 'BLU');"
        "INSERT INTO praticante (cd_matr, ds_cognome) VALUES (-2, 'BLU')"_s);
    prova.modello(u"Numero.docx"_s, {u"cogno"_s, u"nalbo"_s});
    for (const auto componi : {letteraIscritto, letteraPraticante})
        QCOMPARE(componi(prova.sessione, {.modello = u"Numero.doc"_s, .chiave = -2}).documento().testo().trimmed(),
                 u"BLU");
}

void TestLettere::letteraDiUnoStudio()
{
    Prova prova;
    const int socio = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                     {{u"cd_sesso"_s, u"F"_s},
                                      {u"dt_nascita"_s, QDate(1980, 5, 7)},
                                      {u"ds_luogo_nascita"_s, u"Forlì"_s},
                                      {u"cd_fiscale"_s, u"RSSNNA80E47D704W"_s},
                                      {u"ds_comune_res"_s, u"CASTEL MAGGIORE"_s},
                                      {u"ds_ind_res"_s, u"VIA ROMA 1"_s}});
    prova.db.eseguiTutti(
        u"INSERT INTO associati (cd_gruppo, ds_descrizione, ds_localita, ds_indirizzo, cd_stato_attuale, cd_iter) "
        "VALUES (7, 'STUDIO ROSSI', 'BOLOGNA', 'VIA PO 3', 'IS', 1);"
        "INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, cd_motivo, dt_delibera) "
        "VALUES (7, 1, 1, 'IS', 'IS', '2020-01-15'), (7, 1, 2, 'IS', 'TR', '2021-02-16');"
        "INSERT INTO simpatizzante (cd_matr, cd_classe, ds_cognome, ds_nome, cd_sesso, fl_professionista, cd_albo, "
        "prov_iscrizione, nr_iscrizione) VALUES (4, 'S', 'VERDI', 'UGO', 'M', 1, 5, 'MI', '12');"
        "INSERT INTO enti (cd_ente, ds_ente, cd_fiscale) VALUES (4, 'Banca prova', '123');"_s);
    const auto aggiungi = [&](const QString &classe, int chiave, bool legale, bool investe) {
        prova.db.inserisci(u"componenti_associati"_s, {{u"cd_gruppo"_s, 7},
                                                       {u"cd_classe"_s, classe},
                                                       {u"cd_matr"_s, chiave},
                                                       {u"Fl_legale_rapp"_s, int(legale)},
                                                       {u"Fl_socio_invest"_s, int(investe)}});
    };
    aggiungi(u"S"_s, 4, false, false);
    aggiungi(u"C"_s, socio, true, false);
    aggiungi(u"E"_s, 4, false, true);
    aggiungi(u"E"_s, 5, false, false);
    prova.db.esegui(u"UPDATE componenti_associati SET Fl_non_socio = 1 WHERE cd_matr = 5"_s);

    prova.modello(u"LX_Studio.docx"_s,
                  {u"DenominazioneSA"_s, u"DenominazioneSA_2"_s, u"viacorr"_s, u"DataDelIscrSTP"_s, u"MotivoIscrSTP"_s,
                   u"LegaleR"_s},
                  u"DettaglioComponentiNotifica"_s);
    const Lettera lettera = letteraStudioAssociato(prova.sessione, {.modello = u"LX_Studio.doc"_s, .chiave = 7});
    QCOMPARE(prova.dialogo.detti(), QStringList());
    QCOMPARE(lettera.documento().testo(),
             u"STUDIO ROSSI\nSTUDIO ROSSI\nVIA PO 3\n16/02/2021\nTrasferimento da altro ordine\n ROSSI ANNA\n\n"
             "Composta dai seguenti soci professionisti:\n"
             "1) Legale rappresentante ROSSI ANNA nata a FORLÌ il 07/05/1980 CF RSSNNA80E47D704W, risulta iscritta "
             "all'Ravi Professionale del Collegio dei Periti Industriali della Provincia di Bologna al n° %1 dal "
             "12/05/2010.\n"
             "2) VERDI UGO nato a  il  CF , risulta iscritto all'Ravi Avvocati di Milano al n° 12.\n"
             "E dai seguenti soci con finalità di investimento:\nBANCA PROVA  CF 123.\n"_s.arg(socio + 100));
    for (const QString &fuori : {u"cd_stato_attuale = NULL, cd_stato_elenco = 'CA'"_s, u"cd_stato_attuale = 'CA'"_s,
                                 u"cd_stato_attuale = 'IS', fl_decesso = 'S'"_s}) {
        prova.db.esegui(u"UPDATE ragioniere SET "_s + fuori);
        QVERIFY(letteraStudioAssociato(prova.sessione, {.modello = u"LX_Studio.doc"_s, .chiave = 7})
                    .documento()
                    .testo()
                    .contains(u"CF RSSNNA80E47D704W,.\n2) "));
    }
}

void TestLettere::letteraDiUnOrdineRegionale()
{
    Prova prova(u"ZORVANTE"_s);
    prova.db.esegui(u"INSERT INTO associati (cd_gruppo) VALUES (7)"_s);
    prova.modello(u"LX_Studio.docx"_s, {u"conalbo"_s});
    for (const auto &[ordine, nome] : {std::pair(QVariant(), QString()), {5, u"Emilia-Romagna"_s}}) {
        prova.db.esegui(u"UPDATE collegio_provinciale SET cd_ordine = ?"_s, ordine);
        const Lettera lettera = letteraStudioAssociato(prova.sessione, {.modello = u"LX_Studio.doc"_s, .chiave = 7});
        QCOMPARE(valore(lettera, u"conalbo"), nome);
    }
}

void TestLettere::letteraGenericaECommissione()
{
    Prova prova;
    const int segretario =
        prova.iscritto(u"BIANCHI"_s, u"LEA"_s, {{u"nr_tl_studio2"_s, u"051 1"_s}, {u"ds_comune_res"_s, u"IMOLA"_s}});
    prova.db.aggiorna(u"collegio_provinciale"_s,
                      {{u"cd_matr_seg"_s, segretario}, {u"seg_nome"_s, u"Lea"_s}, {u"seg_cognome"_s, u"Bianchi"_s}},
                      {u"1 = 1"_s, {}});
    prova.modello(u"L_G.docx"_s, {u"datacorrente"_s, u"capalbo"_s, u"tsegretario"_s, u"segretario"_s, u"tpresidente"_s,
                                  u"presidente"_s});
    const DatiLettera generica{.modello = u"L_G.doc"_s, .firma = Firma::SegretarioEPresidente};
    QCOMPARE(letteraGenerica(prova.sessione, generica).documento().testo(),
             u"16/03/2026\n40121 Bologna\nIL SEGRETARIO\n(LEA BIANCHI)\nIL PRESIDENTE\n\n"_s);
    prova.sessione.collegio.codiceCliente = u"QZA-01"_s;
    QVERIFY(letteraGenerica(prova.sessione, generica).documento().testo().contains(u"\nLea Bianchi\n"_s));

    prova.modello(u"LCT_C.docx"_s, {u"Comune"_s, u"DataConsiglio"_s, u"nominativo1commedil"_s, u"telefono1commedil"_s,
                                    u"res1commedil"_s, u"nominativo2commedil"_s});
    const Commissione commissione{u"Imola"_s, QDate(2026, 4, 1), u"edilizia"_s, {segretario}};
    QCOMPARE(
        letteraCommissione(prova.sessione, {.modello = u"LCT_C.doc"_s, .commissione = commissione}).documento().testo(),
        u"Imola\n01/04/2026\nBIANCHI LEA\n051 1\nIMOLA, \n\n"_s);
}

void TestLettere::cambiDiStudio()
{
    Prova prova;
    prova.modello(u"LP_C.docx"_s, {u"CambioStUltimo3"_s, u"CSUCognProf"_s, u"CognProfPrec"_s, u"DataFineCambioSt_2"_s});
    const auto campi = [&] {
        Lettera lettera(prova.sessione, u"LP_C.doc"_s);
        lettera.InserisciFormFieldCambiStudio(5);
        return lettera.documento().testo().trimmed().replace(u'\n', u'|');
    };
    QCOMPARE(campi(), u"?|?|?|?"_s);
    prova.db.esegui(u"INSERT INTO status_prof_praticante (cd_matr, progressivo, data_cambio, cognome, data_fine) "
                    "VALUES (5, 1, '2024-01-10', 'VERDI', '2025-02-01')"_s);
    QCOMPARE(campi(), u"10/01/2024|VERDI|?|?"_s);
    prova.db.esegui(u"INSERT INTO status_prof_praticante (cd_matr, progressivo, data_cambio, cognome) "
                    "VALUES (5, 2, '2025-02-02', 'NERI')"_s);
    QCOMPARE(campi(), u"02/02/2025|NERI|VERDI|01/02/2025"_s);
}

void TestLettere::finestraScriveLaLettera()
{
    Prova prova;
    const int presidente = prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_titolo"_s, 1}});
    prova.db.aggiorna(
        u"collegio_provinciale"_s,
        {{u"cd_matr_pres"_s, presidente}, {u"ds_nome_pres"_s, u"Ugo"_s}, {u"ds_cognome_pres"_s, u"Verdi"_s}},
        {u"1 = 1"_s, {}});
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                      {{u"cd_sesso"_s, u"F"_s},
                                       {u"dt_nascita"_s, QDate(1980, 5, 7)},
                                       {u"ds_luogo_nascita"_s, u"FORLÌ"_s},
                                       {u"cd_sg_prov_nascita"_s, u"FC"_s},
                                       {u"cd_fiscale"_s, u"RSSNNA80E47D704W"_s},
                                       {u"ds_ind_res"_s, u"VIA DELLE ROSE 5"_s},
                                       {u"cd_cap_res"_s, u"40026"_s},
                                       {u"ds_comune_res"_s, u"IMOLA"_s},
                                       {u"cd_sg_prov_res"_s, u"BO"_s},
                                       {u"ds_internet"_s, u"anna.rossi@studio.example"_s},
                                       {u"ds_legalmail"_s, u"anna.rossi@pec.example"_s}});
    Pilota finestra(prova.sessione, u"frmStampaLettere", {.operazione = u"A"_s, .cdMatr = membro, .nrAlbo = 1});
    QCOMPARE(finestra.testo(u"nomecognome"), u"ANNA ROSSI"_s);
    QCOMPARE(finestra.testo(u"statoa"), u"Iscritto"_s);
    QCOMPARE(finestra.righe(u"lstLettere"), 1);
    finestra.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList());
    const QStringList aperti = prova.dialogo.documenti();
    QCOMPARE(aperti.size(), 1);
    const QString testo = DocumentoWord(aperti.front()).testo();
    QVERIFY(Pacchetto(aperti.front()).leggi(u"word/header.xml"_s).contains("COLLEGIO DI PROVA\u00a0DI\u00a0Bologna"));
    QVERIFY2(testo.contains(
                 u"Numero di iscrizione\n%1 (Perito Industriale)\nData di iscrizione\n12/05/2010"_s.arg(membro + 100)),
             qPrintable(testo));

    finestra.premi(u"cmdStampa");
    QVERIFY(prova.dialogo.documenti().value(0, aperti.front()) != aperti.front()); // the first may still be unread
}

void TestLettere::chiApreSceglieIlModello()
{
    Prova prova;
    prova.modello(u"mod01.docx"_s, {u"cognome"_s});
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    Pilota finestra(prova.sessione, u"frmStampaLettere",
                    {.operazione = u"A"_s, .cdMatr = membro, .nrAlbo = 1, .dati = RichiestaLettera{u"mod01.doc"_s}});
    QCOMPARE(finestra.righe(u"lstLettere"), 1);
    finestra.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList());
    QCOMPARE(prova.dialogo.documenti().size(), 1);
    QVERIFY(finestra.esito().confermato);

    prova.modello(u"mod01.docx"_s, {u"cognome"_s, u"tpresidente"_s, u"presidente"_s});
    finestra.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.detti(),
             QStringList{u"Nei dati dell'ente non è indicato il presidente: la firma sarà senza nome."_s});
}

PROVA(TestLettere)
#include "test_letters.moc"
