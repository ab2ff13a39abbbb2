#include "core/setting_names.h"
#include "core/unattended.h"
#include "national/link/national_register.h"
#include "national/link/notices.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/ftp_server.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

#include <QTcpServer>

namespace {

// ROSSI, member 12, is published, and the window is open.
class Sportello : public RegistroProva
{
public:
    explicit Sportello(const QString &opzioni = {}, Dialogo *altro = nullptr, const QString &ordine = u"TESSAVORNE"_s)
        : RegistroProva(ordine, {}, {}, altro), web(sessione, opzioni)
    {
        iscritto(u"ROSSI"_s, u"ADA"_s,
                 {{u"cd_matr"_s, 12},
                  {u"cd_fiscale"_s, u"CF"_s},
                  {u"fl_web"_s, true},
                  {u"cd_ini_pec"_s, 1},
                  {u"ds_ind_studio"_s, u"VIA VECCHIA"_s}});
        db.eseguiTutti(u"UPDATE status_ragioniere SET cd_matr = 12; UPDATE stato_attuale SET cd_matr = 12"_s);
    }

    void apri()
    {
        finestra.emplace(sessione, u"frmSorvane");
        dialogo.detti();
    }
    // Says yes to its question, then gives the other answers. Returns what the user is told after that question.
    QStringList premi(const Pilota::Nome &nome, std::initializer_list<Risposta> risposte = {})
    {
        if (!finestra)
            apri();
        dialogo.rispondi(Risposta::Si);
        for (const Risposta risposta : risposte)
            dialogo.rispondi(risposta);
        finestra->premi(nome);
        return dialogo.detti().mid(1);
    }
    QStringList sincronizza(std::initializer_list<Risposta> risposte = {})
    {
        return premi(u"mnuSincronizza", risposte);
    }
    void cambia(const QString &colonne = {}) { web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1"_s + colonne); }
    void dichiara(int id, const QString &colonne, const QString &valori)
    {
        web.db->esegui(u"INSERT INTO AutocertificazioneUtente (IDAutocertificazioneUtente, IDAnagrafica, "
                       "IdTipoAutocertificazione, Doc_Anno, Doc_DataCompilazione, InsData, %1) "
                       "VALUES (?, 1, 1, 2025, '2026-01-10', ?, %2)"_s.arg(colonne, valori),
                       id, QDateTime({2026, 2, id}, {9, 0}));
        cambia();
    }
    void invia(const QString &file)
    {
        web.db->esegui(u"UPDATE Anagrafica SET flgFotoAggiornata = 1, FileFotoAggiornata = ?"_s, file);
    }
    QString leggi(const QString &sql) { return righeInChiaro(db, sql).join(u' '); }
    QString inLinea(const QString &sql) { return web.leggi(sql).join(u' '); }

    const SorvaneProva web;
    std::optional<Pilota> finestra;
};

QByteArray ritratto(const QString &file, QColor colore, int lato)
{
    QImage immagine(lato, lato, QImage::Format_RGB32);
    immagine.fill(colore);
    immagine.save(file, "JPG");
    return leggiFile(file);
}

} // namespace

class TestVariazioniInLinea : public QObject
{
    Q_OBJECT

private slots:
    void accettaCampoPerCampo();
    void sospendeAnnullaEChiude();
    void esitoSulCollegamentoDellaFinestra();
    void notificaAllAlboUnico();
    void autocertificazione();
    void revisoreLegale();
    void nonEsercitaPiu();
    void revisoreSenzaNessunoAlBanco();
    void fotoAndataERitorno();
    void fotoGuaste();
    void fotoDeiPraticanti();
    void sitoInterno();
};

void TestVariazioniInLinea::accettaCampoPerCampo()
{
    Sportello s;
    s.sincronizza();
    s.cambia(u", email = 'ada@example.org', legalmail = 'ada@pec.it', NotePerSegreteria = 'grazie'"_s);
    s.web.db->esegui(u"UPDATE Indirizzo SET indirizzo = 'Via Nuova' WHERE CodTipoIndirizzo = 'S'"_s);
    s.sincronizza();
    Pilota &finestra = *s.finestra;
    finestra.apriRiga(u"dbgElenco", 0);
    QCOMPARE(finestra.colonna(u"dbgScheda", u"Campo"),
             QStringList({u"Email"_s, u"LegalMail"_s, u"Indirizzo Studio"_s}));
    QCOMPARE(finestra.testo(u"txtShow"), u"NOTE PER LA SEGRETERIA:\ngrazie"_s);
    auto *griglia = finestra.trova<QTableView>(u"dbgScheda");
    const QRect agg = griglia->visualRect(griglia->model()->index(0, griglia->model()->columnCount() - 1));
    QTest::mouseClick(griglia->viewport(), Qt::LeftButton, {}, agg.center());
    QCOMPARE(finestra.cella(u"dbgScheda", 0, u"Agg"), u"No"_s);
    finestra.tasto(Qt::Key_Return);
    finestra.vaiA(u"dbgScheda", 2);
    finestra.tasto(Qt::Key_Return);
    QCOMPARE(finestra.colonna(u"dbgScheda", u"Agg"), QStringList({u"Sì"_s, u"Sì"_s, u"No"_s}));
    QCOMPARE(s.premi(u"cmdAggiorna", {Risposta::Si, Risposta::Si}),
             QStringList({u"Vuoi registrare la variazione di indirizzo email?"_s,
                          u"Vuoi registrare la variazione di indirizzo PEC?"_s}));
    QCOMPARE(s.leggi(u"SELECT ds_internet, ds_legalmail, ds_ind_studio, cd_ini_pec FROM ragioniere"_s),
             u"ada@example.org;ada@pec.it;VIA VECCHIA;2"_s);
    QCOMPARE(s.leggi(u"SELECT tipo, ds_email_pec FROM tb_indirizzo"_s), u"E;ada@example.org P;ada@pec.it"_s);
    QCOMPARE(s.inLinea(u"SELECT CodEsitoModifiche FROM Anagrafica"_s), u"A"_s);
    QCOMPARE(finestra.righe(u"dbgElenco"), 0);

    finestra.scegli(u"cmbStato", u"Aggiornamenti Elaborati");
    finestra.apriRiga(u"dbgElenco", 0);
    QVERIFY(
        finestra.testo(u"txtShow").contains(u">>> [Indirizzo Studio] <<< (scartato)\nRavi=VIA VECCHIA\nWeb=VIA NUOVA"));
    QVERIFY(finestra.righe(u"dbgScheda") > 20 && !finestra.attivo(u"cmdAggiorna") && !finestra.attivo(u"cmdAnnulla"));
    s.sincronizza();
    QCOMPARE(s.inLinea(u"SELECT indirizzo FROM Indirizzo WHERE CodTipoIndirizzo = 'S'"_s), u"VIA VECCHIA"_s);
}

void TestVariazioniInLinea::sospendeAnnullaEChiude()
{
    Sportello s;
    s.sincronizza();
    s.cambia();
    s.sincronizza();
    s.cambia(u", email = 'ada@example.org'"_s);
    s.sincronizza();
    Pilota &finestra = *s.finestra;
    const auto stato = [&] {
        return s.leggi(u"SELECT Stato FROM SorvaneAnagrafica ORDER BY IdAggiornamento"_s) + u' '
               + s.leggi(u"SELECT fl_web, ds_internet FROM ragioniere"_s) + u' '
               + s.inLinea(u"SELECT CodEsitoModifiche FROM Anagrafica"_s);
    };
    const QString livello = std::exchange(s.sessione.utente.livello, u"3"_s);
    finestra.apriRiga(u"dbgElenco", 0);
    QCOMPARE(s.dialogo.detti(), {u"Attenzione, non sono state rilevate differenze sull'aggiornamento selezionato!"_s});
    finestra.apriRiga(u"dbgElenco", 1);
    QVERIFY(!finestra.attivo(u"cmdAggiorna") && !finestra.attivo(u"cmdSospendi") && !finestra.attivo(u"cmdAnnulla"));
    QCOMPARE(stato(), u"N N 0;Null Null"_s);

    s.sessione.utente.livello = livello;
    finestra.apriRiga(u"dbgElenco", 1);
    s.premi(u"cmdSospendi");
    QCOMPARE(stato(), u"N S 0;Null Null"_s);
    QCOMPARE(finestra.testo(u"lblSospesi"), u"1 aggiornamenti sospesi ..."_s);
    finestra.apriRiga(u"dbgElenco", 0);
    QCOMPARE(stato(), u"E S 1;Null A"_s);

    s.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s);
    finestra.scegli(u"cmbStato", u"Aggiornamenti Sospesi");
    finestra.apriRiga(u"dbgElenco", 0);
    QVERIFY(!finestra.attivo(u"cmdSospendi"));
    s.premi(u"cmdAnnulla");
    QCOMPARE(stato(), u"E A 1;Null R"_s);
}

void TestVariazioniInLinea::esitoSulCollegamentoDellaFinestra()
{
    Sportello s;
    s.sincronizza();
    for (const QString &sito : {u"a"_s, u"b"_s}) {
        s.cambia(u", sitoweb = '%1'"_s.arg(sito));
        s.sincronizza();
    }
    const QString esito = u"SELECT CodEsitoModifiche FROM Anagrafica"_s;
    s.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, QString()); // no new log-in would succeed
    s.finestra->apriRiga(u"dbgElenco", 0);
    QCOMPARE(s.premi(u"cmdAggiorna"), QStringList());
    QCOMPARE(s.inLinea(esito), u"A"_s);

    s.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, s.web.connessione);
    s.inLinea(u"SELECT pg_terminate_backend(pid, 30000) FROM pg_stat_activity "
              "WHERE datname = current_database() AND pid <> pg_backend_pid()"_s); // not SQLite
    s.finestra->apriRiga(u"dbgElenco", 0);
    QCOMPARE(s.premi(u"cmdAnnulla"), QStringList());
    QCOMPARE(s.inLinea(esito), u"R"_s);
}

void TestVariazioniInLinea::notificaAllAlboUnico()
{
    Sportello s({}, nullptr, u"MERIDANT"_s);
    const PostgresProva nazionale(u"national"_s);
    nazionale.db->esegui(u"INSERT INTO Ordine VALUES ('BO1')"_s);
    nazionale.db->esegui(u"INSERT INTO Config VALUES (14)"_s);
    s.impostazioni.imposta(Impostazioni::AlboUnico, 1);
    s.impostazioni.imposta(AlboUnico::ConnessionePrimaria, nazionale.connessione);
    s.db.esegui(u"UPDATE ragioniere SET cd_sg_prov_studio = ?"_s, s.sessione.collegio.provincia);
    s.sincronizza();
    s.cambia(u", sitoweb = 'nuovo'"_s);
    s.sincronizza();
    Controfigura rivista(u"frmParametri12");
    rivista.mentreAperta = [&](const Passaggio &ricevuto) {
        rivista.esito = ricevuto;
        rivista.esito->confermato = true;
    };
    s.finestra->apriRiga(u"dbgElenco", 0);
    QCOMPARE(s.premi(u"cmdAggiorna", {Risposta::Si}),
             {u"Vuoi inserire l'anagrafica fra gli aggiornamenti da inviare all'Ravi Unico del CNO?"_s});
    QCOMPARE(rivista.ricevuto().dati.come<AlboUnico::Notifica>().CdMatr, 12);
    const QString inAttesa = u"SELECT fl_albo_unico, cd_albo_unico FROM ragioniere"_s;
    QCOMPARE(s.leggi(inAttesa), u"1;0"_s);

    // Nor is anything of it lost where his e-mail address waits.
    s.db.esegui(u"UPDATE ragioniere SET cd_albo_unico = '5'"_s);
    s.cambia(u", sitoweb = 'altro'"_s);
    s.sincronizza();
    s.finestra->apriRiga(u"dbgElenco", 0);
    s.premi(u"cmdAggiorna", {Risposta::Si});
    QCOMPARE(s.leggi(inAttesa), u"1;05"_s);
}

void TestVariazioniInLinea::autocertificazione()
{
    Sportello s(u"FlgAutocertificazione"_s);
    s.sincronizza();
    s.web.db->esegui(
        u"UPDATE TipoAutocertificazione SET flgCampi_Assicurazione = 1, flgCampi_GodimentoDirittiCivili = 1"_s);
    s.dichiara(1, u"Campi_GodimentoDirittiCiviliNo, Campi_GodimentoDirittiCiviliNo_Motivo"_s, u"1, 'interdizione'"_s);
    s.sincronizza();
    const QString attivita = u"SELECT cd_att, ds_descrizione FROM altreattivita WHERE cd_matr = 12 ORDER BY 1"_s;
    QCOMPARE(s.leggi(attivita), u"20250000; 20250920;interdizione"_s);
    QVERIFY(!s.leggi(u"SELECT * FROM tb_attivita"_s).contains(u"interdizione"));

    s.dichiara(2,
               u"Campi_AssicurazioneSi, Campi_AssicurazioneSi_Compagnia, Campi_AssicurazioneSi_NumPolizza, "
               "Campi_AssicurazioneSi_DataScadenza, Campi_AssicurazioneSi_Massimale, Campi_DipendenteSi"_s,
               u"1, 'Alfa', '123', '2026-12-31', 500000, 1"_s);
    QVERIFY(s.sincronizza().last().contains(u"Scaricate 1 autocertificazioni"));
    s.cambia();
    QVERIFY(!s.sincronizza().last().contains(u"Scaricate"));
    QCOMPARE(s.leggi(attivita), u"20250000; 20250210;<Compagnia>Alfa\r\n<NumeroPolizza>123\r\n"
                                "<DataScadenza>31/12/2026\r\n<Massimale>500000"_s);
    QCOMPARE(s.leggi(u"SELECT ds_assicurazione, nr_assicurazione_massimale FROM ragioniere"_s),
             u"Alfa - N.123 - Scad. 31/12/2026;50000000"_s);
    QCOMPARE(s.leggi(u"SELECT Differenze FROM SorvaneAnagrafica WHERE IdAggiornamento = 2"_s),
             u"Aggiornata Autocertificazione inserita il 02/02/2026\r\n>>> [Assicurazione Professionale] <<< "
             "(aggiornato)\r\nRavi=\r\nWeb=Alfa - N.123 - Scad. 31/12/2026\r\n"_s);

    // Last year's, late: he declares it, but he is insured with Alfa now.
    s.dichiara(3, u"Campi_AssicurazioneSi, Campi_AssicurazioneSi_Compagnia"_s, u"1, 'Vecchia'"_s);
    s.web.db->esegui(u"UPDATE AutocertificazioneUtente SET Doc_Anno = 2024 WHERE IDAutocertificazioneUtente = 3"_s);
    s.sincronizza();
    QCOMPARE(s.leggi(u"SELECT group_concat(cd_att), ds_assicurazione FROM ragioniere, (SELECT cd_att FROM "
                     "altreattivita ORDER BY 1)"_s),
             u"20240000,20240210,20250000,20250210;Alfa - N.123 - Scad. 31/12/2026"_s);
}

void TestVariazioniInLinea::revisoreLegale()
{
    Sportello s(u"FlgAutocertificazione"_s);
    s.sincronizza();
    s.web.db->esegui(u"UPDATE TipoAutocertificazione SET flgCampi_RevLegSiNo = 1, flgCampi_RevLegAltriDati = 1, "
                     "flgCampi_EsercizioAttivitaProf = 1"_s);
    s.dichiara(1, u"Campi_EsercizioAttivitaProfSi"_s, u"1"_s);
    s.dichiara(2, u"Campi_RevLegSi, Campi_RevLeg_DataGazzetta, Campi_RevLeg_NumIscrizione"_s,
               u"1, '2001-05-06', '77'"_s);
    const auto stato = [&] {
        return s.leggi(u"SELECT fl_attivita_ex, fl_revisore_conta, dt_gazzetta_rev, nr_iscr_rev, "
                       "(SELECT group_concat(cd_att % 10000) FROM altreattivita) FROM ragioniere"_s)
               + u' ' + s.inLinea(u"SELECT SUM(flgDatiScaricatiInAlbo) FROM AutocertificazioneUtente"_s);
    };
    const QStringList detti = s.sincronizza({Risposta::Si, Risposta::Annulla});
    QCOMPARE(detti.first(), u"Il professionista ROSSI ADA (CF) ha dichiarato di essere un revisore legale:\r\n"
                            "<DataGazzetta>06/05/2001\r\n<NumeroIscrizione>77\r\n"
                            "Vuoi aggiungere l'abilitazione 'Revisore Legale' in Ravi?"_s);
    QCOMPARE(detti.last(), u"Aggiornamento interrotto dall'utente!"_s);
    QCOMPARE(stato(), u"0;0;Null;Null;Null 0"_s);
    s.sincronizza({Risposta::Si, Risposta::Si});
    QCOMPARE(stato(), u"1;1;2001-05-06;77;0,1010,1030 2"_s);
    s.dichiara(3, u"Campi_RevLegNo"_s, u"1"_s);
    s.sincronizza({Risposta::Si});
    QCOMPARE(stato(), u"1;0;Null;Null;0,1020 3"_s);

    s.dichiara(4, u"Campi_RevLegNo"_s, u"1"_s);
    s.web.db->esegui(u"UPDATE AutocertificazioneUtente SET IdTipoAutocertificazione = 9"_s);
    const Controfigura elenco(u"frmTextBox");
    QCOMPARE(s.sincronizza().first(), u"Attenzione, record 'TipoAutocertificazione' non inserito! "_s);
    QVERIFY(elenco.ricevuto().testo.contains(u"\nROSSI ADA - CF: Il tipo di autocertificazione ricevuta non esiste!"));
}

// He stopped, went on last September and says now that he doesn't practise: last year's communication still has that he
// went on.
void TestVariazioniInLinea::nonEsercitaPiu()
{
    Sportello s(u"FlgAutocertificazione"_s);
    s.sincronizza();
    s.web.db->esegui(u"UPDATE TipoAutocertificazione SET flgCampi_EsercizioAttivitaProf = 1"_s);
    const auto dopoLaRipresaDel = [&](int modulo, const QString &ripresa) {
        s.sessione.db.esegui(u"UPDATE ragioniere SET fl_non_esercente = 1, dt_fine_attivita = '2015-05-01', "
                             "dt_ripresa_attivita = ?"_s,
                             ripresa);
        s.dichiara(modulo, u"Campi_EsercizioAttivitaProfNo"_s, u"1"_s);
        s.sincronizza();
        return s.leggi(u"SELECT fl_non_esercente, dt_fine_attivita, dt_ripresa_attivita FROM ragioniere"_s);
    };
    QCOMPARE(dopoLaRipresaDel(1, u"2025-09-01"_s), u"1;2026-01-10;2025-09-01"_s);
    QCOMPARE(dopoLaRipresaDel(2, u"2026-02-01"_s), u"1;2015-05-01;2026-02-01"_s); // since he said so
}

void TestVariazioniInLinea::revisoreSenzaNessunoAlBanco()
{
    const QTemporaryDir cartella;
    DialogoAutomatico log(cartella.filePath(u"log.txt"_s));
    Sportello s(u"FlgAutocertificazione"_s, &log);
    s.impostazioni.ScriviByNome(u"AggiornamentiAutomatici"_s, u"1"_s, u"SincronizzaSorvane"_s);
    eseguiAggiornamentiAutomatici(s.sessione, log);
    s.web.db->esegui(u"UPDATE TipoAutocertificazione SET flgCampi_RevLegSiNo = 1"_s);
    s.dichiara(1, u"Campi_RevLegSi"_s, u"1"_s);
    eseguiAggiornamentiAutomatici(s.sessione, log);
    QVERIFY(log.registro().contains(u"Vuoi aggiungere l'abilitazione"));
    QCOMPARE(s.leggi(u"SELECT fl_revisore_conta, MAX(cd_att) FROM ragioniere, altreattivita"_s), u"0;20251010"_s);
}

void TestVariazioniInLinea::fotoAndataERitorno()
{
    Sportello s(u"FlgFoto FlgFotoAgg FlgPraticanti FlgFotoPraticanti"_s);
    const ServerFtp ftp;
    ftp.ospita(s.sessione);
    const QString tesserini = s.sessione.cartelle.tesserini();
    const QString pubblicata = ftp.percorso(u"/Foto/BO1/1.jpg"_s);
    const QString segni = u"SELECT flgFotoAggiornata, FileFotoAggiornata, flgFotoApprovataCaricata FROM Anagrafica"_s;
    const QByteArray vecchia = ritratto(tesserini + u"C12.jpg"_s, Qt::red, 40);
    s.sincronizza();
    QCOMPARE(leggiFile(pubblicata), vecchia);
    QVERIFY(!s.finestra->visibile(u"dbgFoto"));

    const QByteArray nuova = ritratto(ftp.percorso(u"/UploadTemp/x.jpg"_s), Qt::blue, 200);
    s.invia(u"x.jpg"_s);
    s.sincronizza();
    s.finestra->vaiA(u"dbgFoto", 0);
    const auto colore = [&](const Pilota::Nome &nome) {
        return s.finestra->trova<QLabel>(nome)->pixmap().toImage().pixelColor(5, 5);
    };
    QVERIFY(colore(u"picFotoAlbo").red() > 200 && colore(u"picFotoWeb").blue() > 200);
    QCOMPARE(s.premi(u"cmdAggiornaFoto"), QStringList());
    QCOMPARE(leggiFile(tesserini + u"C12.jpg"_s), nuova);
    QCOMPARE(leggiFile(tesserini + u"Cestino/C12.jpg"_s), vecchia);
    QVERIFY(!s.finestra->visibile(u"dbgFoto") && QDir(tesserini + u"../Sorvane"_s).isEmpty());
    s.sincronizza();
    QCOMPARE(leggiFile(pubblicata), nuova);
    QCOMPARE(s.inLinea(segni), u"0;Null;1"_s);

    s.invia(u"x.jpg"_s);
    s.sincronizza();
    s.invia(u"y.jpg"_s); // while the other still waits
    s.premi(u"cmdAnnullaFoto");
    QCOMPARE(s.leggi(u"SELECT Stato FROM SorvaneFoto"_s) + s.inLinea(segni), u"S A1;y.jpg;1"_s);
    ritratto(ftp.percorso(u"/UploadTemp/y.jpg"_s), Qt::green, 80);
    eliminaFile(tesserini + u"C12.jpg"_s);
    s.sincronizza();
    s.premi(u"cmdAnnullaFoto");
    QCOMPARE(s.inLinea(segni), u"0;Null;0"_s);
    QVERIFY(!QFile::exists(pubblicata));

    // A trainee's row has the number of the member's.
    s.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr, fl_web) VALUES (5, 'NERI', 'IS', 1)"_s);
    const QByteArray sua = ritratto(tesserini + u"P5.jpg"_s, Qt::red, 40);
    s.sincronizza();
    QCOMPARE(leggiFile(ftp.percorso(u"/Foto/BO1/Prat1.jpg"_s)), sua);
    QCOMPARE(s.inLinea(segni), u"0;Null;0"_s);
}

void TestVariazioniInLinea::fotoGuaste()
{
    Sportello s(u"FlgFotoAgg"_s);
    const Controfigura lasciati(u"frmTextBox");
    s.sincronizza();
    s.invia(u"x.jpg"_s);
    QCOMPARE(s.sincronizza().first(),
             u"Errore durante la connessione FTP: manca il parametro SorvaneFtpHost nella tabella VekGenerali."_s);
    const ServerFtp ftp;
    ftp.ospita(s.sessione);
    const QString ricevuta = s.sessione.cartelle.padre() + u"Sorvane/C12.jpg"_s;
    const QByteArray vecchia = ritratto(s.sessione.cartelle.tesserini() + u"C12.jpg"_s, Qt::red, 40);
    for (const QString &file : {u"/x.jpg"_s, u"/UploadTemp/rotta.jpg"_s})
        ritratto(ftp.percorso(file), Qt::blue, 40);
    for (const QString &file : {u"../x.jpg"_s, u"..\\x.jpg"_s, u"rotta.jpg"_s, u"manca.jpg"_s}) {
        s.invia(file);
        s.sincronizza();
        QVERIFY(lasciati.ricevuto().testo.contains(u"\nROSSI ADA - CF: Errore sulla ricezione della foto!"));
        QVERIFY(!QFile::exists(ricevuta));
    }
    scriviFile(ftp.percorso(u"/UploadTemp/manca.jpg"_s), "non è una foto");
    s.sincronizza();
    QCOMPARE(s.premi(u"cmdAggiornaFoto"), {u"Il file ricevuto non è un'immagine leggibile!"_s});
    eliminaFile(ricevuta);
    QVERIFY(s.premi(u"cmdAggiornaFoto").first().contains(u"Impossibile leggere"));
    QCOMPARE(leggiFile(s.sessione.cartelle.tesserini() + u"C12.jpg"_s), vecchia);

    s.sessione.utente.livello = u"3"_s;
    s.apri();
    QCOMPARE(s.finestra->colonna(u"dbgFoto", u"Cognome"), {u"ROSSI"_s});
    QVERIFY(!s.finestra->attivo(u"cmdAggiornaFoto") && !s.finestra->attivo(u"cmdAnnullaFoto"));
}

void TestVariazioniInLinea::fotoDeiPraticanti()
{
    Sportello s(u"FlgPraticanti FlgFotoPraticanti"_s);
    const ServerFtp ftp;
    ftp.ospita(s.sessione);
    s.impostazioni.imposta(Impostazioni::SorvaneFtpHost, u"altrove.invalid"_s);
    s.impostazioni.imposta(Impostazioni::SorvaneFtpServerNoti, u"db.invalid; 127.0.0.1"_s);
    s.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr, fl_web) VALUES (12, 'NERI', 'IS', 1)"_s);
    const QByteArray sua = ritratto(s.sessione.cartelle.tesserini() + u"P12.jpg"_s, Qt::red, 40);
    s.sincronizza();
    QCOMPARE(leggiFile(ftp.percorso(u"/Foto/BO1/Prat1.jpg"_s)), sua);
    s.db.esegui(u"UPDATE praticante SET cd_stato_corr = 'CA', fl_web = 1"_s);
    s.sincronizza();
    QVERIFY(QDir(ftp.percorso(u"/Foto/BO1"_s)).isEmpty());
}

void TestVariazioniInLinea::sitoInterno()
{
    Sportello s(u"FlgFoto"_s);
    s.impostazioni.imposta(Impostazioni::SorvaneFtpInternoHost, u"ftp://127.0.0.1"_s);
    s.impostazioni.imposta(Impostazioni::SorvaneFtpInternoUtente, u"ordine"_s);
    s.impostazioni.imposta(Impostazioni::SorvaneFtpInternoPassword, u"segreta"_s);
    QTcpServer muto;
    QVERIFY(muto.listen(QHostAddress::LocalHost));
    s.impostazioni.imposta(Impostazioni::SorvaneFtpInternoPorta, muto.serverPort());
    s.apri();
    s.finestra->attendi([&] { return muto.hasPendingConnections(); });
    QTcpSocket *chiamata = muto.nextPendingConnection();
    QVERIFY(!chiamata->waitForDisconnected(0)); // the window is open while the call still waits
    QVERIFY(!s.finestra->visibile(u"frmSitoFTP"));
    chiamata->abort();

    const ServerFtp ftp;
    s.impostazioni.imposta(Impostazioni::SorvaneFtpInternoPorta, ftp.porta());
    s.apri();
    s.finestra->attendi([&] { return s.finestra->visibile(u"frmSitoFTP"); });
    QVERIFY(s.finestra->spuntato(u"optInterno"));
    const Controfigura lasciati(u"frmTextBox");
    QCOMPARE(s.sincronizza().size(), 1); // no box for each of hundreds
    QVERIFY(lasciati.ricevuto().testo.contains(
        u"\nROSSI ADA - CF: Errore sulla pubblicazione della foto! Errore nella cartella remota: "));
}

PROVA(TestVariazioniInLinea)
#include "test_members_changes.moc"
