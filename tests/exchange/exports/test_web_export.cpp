#include "exchange/exports/web_export.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QStringEncoder>

class TestTiravel : public QObject
{
    Q_OBJECT

private slots:
    void iscritti();
    void privacy();
    void praticanti();
    void ilVecchioFileResta();
};

namespace {

// The columns of one row, a Null as "-".
QString celle(const Record &riga, QStringView colonne)
{
    QStringList lette;
    for (const QStringView colonna : colonne.split(u'|'))
        lette << (riga.nullo(colonna) ? u"-"_s : riga.testo(colonna));
    return lette.join(u'|');
}

// The names of sheets stand in a workbook with one byte to a letter, or with two.
bool nomina(const QString &file, const QString &nome)
{
    const QByteArray contenuto = leggiFile(file);
    return contenuto.contains(nome.toLatin1())
           || contenuto.contains(QByteArray(QStringEncoder(QStringEncoder::Utf16LE)(nome)));
}

} // namespace

void TestTiravel::iscritti()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    prova.iscritto(u"ZANI"_s, u"UGO"_s,
                   {{u"cd_fiscale"_s, u"ZNA"_s}, {u"cd_stato_attuale"_s, u"CA"_s}, {u"cd_cap_res"_s, u"00100"_s}});
    prova.iscritto(u"D'ADDA"_s, u"EVA"_s,
                   {{u"cd_fiscale"_s, u""_s}, {u"ds_ind_res"_s, QString(70, u'À')}, {u"ds_ind_studio"_s, u"VIA PO"_s}});
    prova.db.esegui(u"UPDATE ragioniere SET cd_domanda = 1 WHERE cd_matr = 2"_s); // to be cancelled
    prova.iscritto(u"SENZA STATO"_s, u"LIA"_s, {{u"cd_stato_attuale"_s, u""_s}});
    prova.iscritto(u"DOMANDA"_s, u"LIA"_s, {{u"cd_matr"_s, -1}, {u"cd_domanda"_s, 1}});
    prova.db.eseguiTutti(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
        "VALUES (1, 'AL', 'CA', 'RA', '2022-01-01'), (1, 'AL', 'CA', 'TR', '2015-01-01');"
        "INSERT INTO titolo_studio (cd_titolo, ds_specializzazione) VALUES (901, ''), (902, 'EDILE'), (903, 'CHIMICA');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, data_titolo_studio) "
        "VALUES (1, 1, 901, '1990'), (1, 2, 903, '12/03/2001'), (1, 3, 902, 'a.s. 03'), (1, 4, 903, '2010');"
        "INSERT INTO tb_sigilli (cd_matr, Progressivo, legge818, dt_sigillo, fl_consegnato) VALUES "
        "(1, 1, 0, '2011-01-01', 1), (1, 2, 1, '2012-01-01', 1), (2, 1, 0, '2011-01-01', 1), (2, 2, 0, '2013-01-01', "
        "0);"
        "INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino, fl_annullato) VALUES "
        "(1, 'C', 1, '2014-01-01', 0), (2, 'C', 1, '2016-01-01', 1), (3, 'P', 1, '2018-01-01', 0)"_s);
    const QString file = cartella.filePath(u"l'albo.MDB"_s);
    const QString excel = cartella.filePath(u"l'albo.xls"_s);
    Pilota finestra(prova.sessione, u"frmTiravel");
    finestra.scrivi(u"txtFileAccess", file + u'x');
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il nome del file non è un Database Access!"_s});
    QVERIFY(QFile::link(prova.db.percorso(), cartella.filePath(u"stesso.mdb"_s)));
    finestra.scrivi(u"txtFileAccess", cartella.filePath(u"stesso.mdb"_s));
    finestra.premi(u"cmdAvvio");
    QVERIFY(!prova.dialogo.detti().value(0).contains(u"esportate") && finestra.attivo(u"cmdAvvio"));

    finestra.scrivi(u"txtFileAccess", file);
    scriviFile(excel, "altro"); // nobody has chosen that name
    for (const Risposta risposta : {Risposta::No, Risposta::Si}) {
        QVERIFY(!QFile::exists(file));
        prova.dialogo.rispondi(risposta);
        finestra.premi(u"cmdAvvio");
    }
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    const QStringList detti = prova.dialogo.detti().mid(2);
    QCOMPARE(detti.value(0), u"2 anagrafiche esportate"_s);
    QVERIFY(detti.value(1).startsWith(u"File '%1' creato!"_s.arg(excel)) && detti[1].contains(u"SQLite"));
    QVERIFY(!finestra.attivo(u"cmdAvvio") && !finestra.attivo(u"cmdSfoglia"));
    QCOMPARE(finestra.testo(u"txtIncomplete"),
             u"D'ADDA EVA: cod_fis vuoto, res_ind troncato a 60 caratteri, stu_cap vuoto"_s);

    Database letto(file, Database::SolaLettura);
    const auto ravi = letto.tutte(u"SELECT * FROM %1"_s.arg(u"Ravi"));
    const auto indirizzi = letto.tutte(u"SELECT * FROM %1"_s.arg(u"Indirizzi"));
    QCOMPARE(ravi.at(0).valori().size(), 17);
    QCOMPARE(indirizzi.at(0).valori().size(), 20);
    const auto colonne =
        u"matricola|cod_fis|Status iscrizione|Specializza1|spe_1_anno|Specializza2|spe_2_anno|Timbro|Tessera";
    QCOMPARE(celle(ravi.at(0), colonne), u"102|-|ISCRITTO|||||-|-"_s);
    QCOMPARE(celle(ravi.at(1), colonne), u"101|ZNA|RADIATO|CHIMICA|2001|EDILE|a.s. 03|2011-01-01|2014-01-01"_s);
    QCOMPARE(indirizzi.at(0).testo(u"res_ind"), QString(60, u'À'));
    QCOMPARE(celle(indirizzi.at(1), u"matricola|res_cap|res_loc|res_cel"), u"101|00100|-|"_s);

    const Foglio foglio = Foglio::leggi(excel);
    QCOMPARE(foglio.colonne, ravi[0].colonne().nomi());
    QCOMPARE(foglio.righe.at(1).at(foglio.colonna(u"Timbro")), QVariant(QDate(2011, 1, 1)));
    QVERIFY(nomina(excel, u"Indirizzi"_s) && nomina(excel, u"stu_email_2"_s));
}

// A datum stands in the file unless one of the member's own consents refuses it.
void TestTiravel::privacy()
{
    RegistroProva prova(u"CARVENTI"_s);
    const QTemporaryDir cartella;
    for (const QString &cognome : {u"ALLOWS"_s, u"NEVER ASKED"_s, u"ONE REFUSES"_s, u"REFUSES ALL"_s, u"WAS"_s})
        prova.iscritto(cognome, u"EVA"_s, {{u"cd_fiscale"_s, u"CF"_s}, {u"nr_sezione"_s, 5}, {u"Set"_s, u"A"_s}});
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET ds_ind_res = 'VIA RE', ds_ind_studio = 'VIA PO', nr_tl_res = '051', "
        "nr_tl_studio2 = '052', ds_internet = 'a@b.it';"
        "UPDATE ragioniere SET cd_stato_attuale = 'CA' WHERE cd_matr = 5;"
        "INSERT INTO privacy (classe, cd_matr, id, aut_studio, aut_tel_studio2, aut_cd_fiscale) VALUES "
        "('C', 1, 1, 1, 1, 1), ('P', 2, 1, 0, 0, 0), ('C', 3, 1, 1, 1, 1), ('C', 3, 2, 1, 0, 0), "
        "('C', 4, 1, 0, 0, 0), ('C', 99, 1, 0, 0, 0)"_s);
    const QString file = cartella.filePath(u"albo.mdb"_s);
    QVERIFY(Tiravel::EsportaDati(prova.sessione, Tiravel::Registro::Iscritti, file));
    Database letto(file, Database::SolaLettura);
    const auto ravi = letto.tutte(u"SELECT * FROM %1"_s.arg(u"Ravi"));
    QCOMPARE(ravi.at(0).valori().size(), 17); // also where members are numbered within their section
    QStringList letti;
    for (const Record &riga : letto.tutte(u"SELECT * FROM %1"_s.arg(u"Indirizzi")))
        letti << celle(ravi.at(size_t(letti.size())), u"matricola|cod_fis") + u'|'
                     + celle(riga, u"res_ind|stu_ind|res_tel|stu_tel_2|stu_email_1");
    QCOMPARE(letti,
             QStringList({u"101|CF|-|VIA PO|-|052|-"_s, u"102|CF|VIA RE|VIA PO|051|052|a@b.it"_s,
                          u"103|-|-|VIA PO|-|-|-"_s, u"104|-|-|-|-|-|-"_s, u"105|CF|VIA RE|VIA PO|051|052|a@b.it"_s}));
}

void TestTiravel::praticanti()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    prova.sessione.collegio.citta = u"REGGIO NELL'EMILIA"_s;
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, cd_fiscale, cd_stato_corr, cd_domanda, ds_com_res) "
        "VALUES (1, 'BINI', 'BNI', 'FP', 1, 'IMOLA'), (-2, 'DOMANDA', 'DMN', 'IS', 1, NULL), "
        "(3, 'SOLO ESAME', 'SME', 'NI', 0, NULL)"_s);
    Pilota finestra(prova.sessione, u"frmTiravelPrat");
    prova.dialogo.scrivi(cartella.filePath(u"p.mdb"_s));
    finestra.premi(u"cmdSfoglia");
    finestra.premi(u"cmdAvvio");
    QVERIFY(prova.dialogo.detti().contains(u"1 anagrafiche esportate"_s));
    QVERIFY(!finestra.visibile(u"txtIncomplete"));
    const Record riga = Database(cartella.filePath(u"p.mdb"_s)).tutte(u"SELECT * FROM %1"_s.arg(u"Praticanti")).at(0);
    QCOMPARE(riga.valori().size(), 14);
    QCOMPARE(celle(riga, u"Collegio|StatoIscrizione|Comune|Localita|Specializzazione1"),
             u"REGGIO NELL'EMIL|PRATICA TERMINATA|IMOLA|IMOLA|"_s);
    const QString excel = cartella.filePath(u"p.xls"_s);
    QVERIFY(nomina(excel, u"Ravi"_s) && !nomina(excel, u"Praticanti"_s));
}

void TestTiravel::ilVecchioFileResta()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"albo.mdb"_s);
    prova.iscritto(u"ZANI"_s, u"UGO"_s);
    scriviFile(file, "vecchio");
    QVERIFY(!Tiravel::EsportaDati(prova.sessione, Tiravel::Registro::Iscritti, file,
                                  [](int fatte, int tutte) { return fatte < tutte; }));
    prova.db.esegui(u"DROP TABLE tb_sigilli"_s);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Tiravel::EsportaDati(prova.sessione, Tiravel::Registro::Iscritti, file));
    QCOMPARE(leggiFile(file), "vecchio");
    QCOMPARE(QDir(cartella.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
}

PROVA(TestTiravel)
#include "test_web_export.moc"
