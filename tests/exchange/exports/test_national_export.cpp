#include "exchange/exports/national_export.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/impatient_user.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRaviUnico : public QObject
{
    Q_OBJECT

private slots:
    void iscritti();
    void numeroMemorizzato();
    void praticanti();
    void iVecchiFileRestano();
    void troppeRighe();
};

namespace {

struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    // Those columns of every row of a workbook.
    QStringList righe(const QString &nome, QStringView colonne) const
    {
        const Foglio foglio = Foglio::leggi(file(nome));
        QStringList lette;
        for (size_t riga = 0; riga < foglio.righe.size(); ++riga) {
            QStringList celle;
            for (const QStringView colonna : colonne.split(u'|'))
                celle << (foglio.colonne.contains(colonna) ? foglio.testo(riga, int(foglio.colonne.indexOf(colonna)))
                                                           : u"?"_s);
            lette << celle.join(u'|');
        }
        return lette;
    }
    QString file(const QString &nome) const { return base + u'_' + nome + u".xls"_s; }

    QTemporaryDir cartella;
    QString base = cartella.filePath(u"l'albo"_s);
};

} // namespace

void TestRaviUnico::iscritti()
{
    Prova prova;
    prova.iscritto(u"BINI"_s, u"UGO"_s,
                   {{u"cd_fiscale"_s, u"BNI"_s},
                    {u"dt_nascita"_s, QDate(2025, 12, 31)},
                    {u"ds_luogo_nascita"_s, u"Forlì"_s},
                    {u"ds_ind_res"_s, u"Via Roma 12 - Frazione Alta"_s},
                    {u"cd_cap_res"_s, u"00100"_s},
                    {u"fl_recapito"_s, u"2"_s},
                    {u"legge818"_s, u"BO1"_s},
                    {u"fl_ctg"_s, 1},
                    {u"fl_ct"_s, 1},
                    {u"legge46/90E"_s, 1},
                    {u"eureta"_s, 1}});
    prova.iscritto(u"ADDA"_s, u"EVA"_s, {{u"cd_stato_attuale"_s, u"CA"_s}, {u"ds_ind_res"_s, u"Via Po 7-S. Pietro"_s}});
    prova.iscritto(u"CINI"_s, u"IDA"_s,
                   {{u"ds_ind_res"_s, u"Via Po, 12-14"_s},
                    {u"ds_ind_studio"_s, u"Via Po 1-3-Borgo"_s},
                    {u"fl_recapito"_s, u"1"_s}});
    prova.iscritto(u"DINI"_s, u"LIA"_s, {{u"ds_ind_res"_s, u"Via Saint-Exupery 4-B"_s}});
    prova.db.eseguiTutti(
        u"INSERT INTO stato_attuale (cd_matr, nr_albo, fl_iscritto_elenco, dt_evento_al) VALUES (1, 1, 1, "
        "'2001-01-01');"
        "UPDATE stato_attuale SET cd_mot_evento_al = 'DE' WHERE cd_matr = 2; DELETE FROM stato_attuale WHERE cd_matr "
        "= 3;"
        "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, flg_invio_corr) "
        "VALUES ('P', 2, 1, 'ALTRUI', 1), ('C', 4, 1, 'VIA ALTA', 1);"
        "INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (901, 'U', 'EDILIZIA'), (902, 'M', "
        "'MBA');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, ds_citta) "
        "VALUES (1, 2, 902, NULL), (1, 1, 901, 'PISA'), (2, 1, 902, NULL)"_s);
    Pilota finestra(prova.sessione, u"frmEsportazioneAlboUnico");
    finestra.spunta(u"chkCognomeNome");
    finestra.scrivi(u"txtFile", prova.base);
    finestra.premi(u"cmdAvvio");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"\n 4 anagrafiche esportate"));
    QVERIFY(!finestra.attivo(u"cmdAvvio"));

    QCOMPARE(Foglio::leggi(prova.file(u"Anagrafiche"_s)).colonne.join(u' '),
             u"CodiceFiscale Cognome Nome DataNascita LuogoNascita ProvNascita Sesso Eta TitoloOnorifico "
             "DataIscrizioneRegistroPraticanti NumeroIscrizione SuffissoIscrizione StatoIscrizione "
             "DataDecorrenzaStato Esercita Specializzazione Abilitazione ViaPiazza IndirizzoResidenza NumeroCivico "
             "CapResidenza LocalitaResidenza ComuneResidenza ProvinciaResidenza TelefonoResidenza FaxResidenza "
             "CellulareResidenza EmailResidenza DenominazioneStudio IndirizzoStudio CapStudio LocalitaStudio "
             "ComuneStudio ProvinciaStudio TelefonoStudio FaxStudio CellulareStudio EmailStudio SitoWebStudio "
             "IndirizzoPostale CapPostale LocalitaPostale ComunePostale ProvinciaPostale TelefonoPostale "
             "FaxPostale CellularePostale EmailPostale EmailPrincipale EmailPEC Ente Ravi"_s);
    QCOMPARE(prova.righe(u"Anagrafiche"_s, u"Cognome|Eta|LuogoNascita|StatoIscrizione|DataDecorrenzaStato"),
             QStringList({u"ADDA|||DECEDUTO|12/05/2010"_s, u"BINI|1|FORLÌ|ISCRITTO|12/05/2010"_s, u"CINI|||ISCRITTO|"_s,
                          u"DINI|||ISCRITTO|12/05/2010"_s}));
    QCOMPARE(prova.righe(u"Anagrafiche"_s, u"ViaPiazza|IndirizzoResidenza|NumeroCivico|LocalitaResidenza|"
                                           "IndirizzoPostale|LocalitaPostale|CapPostale"),
             QStringList({u"Via|Po|7|S. Pietro|||"_s, u"Via|Roma|12|Frazione Alta|Via Roma 12|Frazione Alta|00100"_s,
                          u"Via|Po|12-14||Via Po 1-3|Borgo|"_s, u"Via|Saint-Exupery|4-B||VIA ALTA||"_s}));
    QCOMPARE(prova.righe(u"Titoli_Di_Studio"_s, u"Cognome|Titolo di Studio|Località \\ Frazione istituto|Note"),
             QStringList({u"ADDA|MBA||MBA"_s, u"BINI|Diploma universitario|PISA|Diploma universitario di in EDILIZIA"_s,
                          u"BINI|MBA||MBA"_s}));
    QCOMPARE(
        prova.righe(u"Iscrizioni"_s, u"TipoCorsoAbilitante|Sospensione|CodicePersonaleDiPrevenzioneIncendi"),
        QStringList({u"Professionista antincendio ai sensi del DM 5 agosto 2011 n. 151|NO|BO1"_s,
                     u"Consulente Tecnico del Tribunale Civile||"_s, u"Consulente Tecnico del Tribunale Penale||"_s}));
    QCOMPARE(prova.righe(u"AltreAbilitazioni"_s, u"codice_fiscale|Tipo Abilitazione"),
             QStringList({u"BNI|Abilitaz. CCIAA sez. E imp. Gas"_s, u"BNI|EURETA"_s}));
}

void TestRaviUnico::numeroMemorizzato()
{
    Prova prova(u"DORVALIS"_s);
    prova.iscritto(u"BINI"_s, u"UGO"_s,
                   {{u"nr_collegio"_s, 907}, {u"nr_sezione"_s, 12}, {u"Set"_s, u"B"_s}, {u"cd_titolo"_s, 0}});
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr, nr_sezione, sezione) "
                    "VALUES (7, 'ADDA', 'IS', 34, 'A')"_s);
    for (const bool praticanti : {false, true})
        RaviUnico::ExportazioneAlboUnico(
            prova.sessione, {.base = praticanti ? prova.base + u'P' : prova.base, .praticanti = praticanti}, {});
    QCOMPARE(prova.righe(u"Anagrafiche"_s, u"NumeroIscrizione|SuffissoIscrizione|TitoloOnorifico"), {u"907||"_s});
    prova.base += u'P';
    QCOMPARE(prova.righe(u"Anagrafiche"_s, u"NumeroIscrizione|SuffissoIscrizione"), {u"7|"_s});
}

void TestRaviUnico::praticanti()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr, fl_esito_esame, dt_esame) VALUES "
        "(1, 'ADDA', 'IS', 1, '2025-11-03'), (2, 'BINI', 'IS', 0, NULL), (3, 'CINI', 'FP', 0, NULL)"_s);
    scriviFile(prova.file(u"Iscrizioni"_s), "degli iscritti");
    scriviFile(prova.file(u"Anagrafiche"_s), "dell'anno scorso"); // replaced without a question
    Pilota finestra(prova.sessione, u"frmEsportazioneAlboUnico");
    finestra.scegli(u"optAlbo", u"Praticanti");
    finestra.scegli(u"optStato", u"Iscritti e Sospesi");
    finestra.scrivi(u"txtFile", prova.base);
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.righe(u"Anagrafiche"_s, u"NumeroIscrizione|StatoIscrizione|DataDecorrenzaStato|CapPostale|Ravi"),
             QStringList({u"1|ABILITATO|03/11/2025||Praticante"_s, u"2|ISCRITTO|||Praticante"_s}));
    QCOMPARE(Foglio::leggi(prova.file(u"Titoli_Di_Studio"_s)).colonne.value(1), u"Titolo di Studio"_s);
    QCOMPARE(leggiFile(prova.file(u"Iscrizioni"_s)), "degli iscritti");
    QVERIFY(!QFile::exists(prova.file(u"AltreAbilitazioni"_s)));
}

void TestRaviUnico::iVecchiFileRestano()
{
    Prova prova;
    prova.iscritto(u"BINI"_s, u"UGO"_s);
    ScrittoreFogli vecchio(prova.file(u"Anagrafiche"_s));
    vecchio.foglio(u"Anagrafiche"_s, {{u"Vecchia"_s}});
    vecchio.concludi();
    const auto esporta = [&](const QString &base) {
        return RaviUnico::ExportazioneAlboUnico(prova.sessione, {base}, {});
    };
    for (const QString &base : {QString(), prova.cartella.path() + u'/', prova.cartella.filePath(u"manca/albo"_s)})
        QVERIFY_THROWS_EXCEPTION(Rifiuto, esporta(base));
    // Stopped while LibreOffice converts.
    {
        const UtenteImpaziente utente;
        QVERIFY_THROWS_EXCEPTION(Interrotto, esporta(prova.base));
    }
    QVERIFY(QFile::link(prova.db.percorso(), prova.file(u"AltreAbilitazioni"_s)));
    QVERIFY_THROWS_EXCEPTION(Rifiuto, esporta(prova.base));
    QCOMPARE(Foglio::leggi(prova.file(u"Anagrafiche"_s)).colonne, QStringList{u"Vecchia"_s});
    QCOMPARE(QDir(prova.cartella.path()).entryList(QDir::Files | QDir::Hidden).size(), 2);
}

// Sixteen qualifications of 4,096 members are one row more than a sheet takes below its headings.
void TestRaviUnico::troppeRighe()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 4096) "
        "INSERT INTO ragioniere (cd_matr, cd_stato_attuale, [legge46/90A], [legge46/90B], [legge46/90C], "
        "[legge46/90D], [legge46/90E], [legge46/90F], [legge46/90G], [legge494/96], [legge626/94], [fl_legge81/08], "
        "fl_certificatore_energetico, eureta, fl_acustica, fl_RuoloNazAss, [fl_legge81/08_RSPP], fl_criter) "
        "SELECT i, 'IS', 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1 FROM n"_s);
    Pilota finestra(prova.sessione, u"frmEsportazioneAlboUnico");
    finestra.digita(u"txtFile", prova.base);
    finestra.tasto(Qt::Key_Return);
    QCOMPARE(prova.dialogo.detti(),
             QStringList{u"AltreAbilitazioni supera le 65535 righe che il file può contenere."_s});
    QVERIFY(QDir(prova.cartella.path()).isEmpty() && finestra.attivo(u"cmdAvvio"));
}

PROVA(TestRaviUnico)
#include "test_national_export.moc"
