#include "core/setting_names.h"
#include "core/users.h"
#include "mail/sender/email.h"
#include "mail/sender/hand_over.h"
#include "mail/sending/message/draft.h"
#include "mail/sending/run/personal_reports.h"
#include "mail_office.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "prints/data/user_report.h"
#include "protocol/service/mailboxes.h"
#include "registers/lists/requests.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"

#include <QTextEdit>

using namespace Spedizione;

namespace {

QString logo(const UfficioPosta &ufficio)
{
    QImage immagine(40, 30, QImage::Format_RGB32);
    immagine.fill(Qt::red);
    const QString percorso = ufficio.sessione.cartelle.padre() + u"logo dell'ordine.png"_s;
    immagine.save(percorso);
    return percorso;
}

void importa(Pilota &finestra, UfficioPosta &ufficio, const QByteArray &righe)
{
    ufficio.dialogo.scrivi(ufficio.file(u"indirizzi.csv"_s, "nome;email;seconda\n" + righe));
    finestra.premi(u"cmdElaboraFile");
}

void allega(Pilota &finestra, UfficioPosta &ufficio, const QString &file)
{
    finestra.spunta(u"chkAllegati");
    ufficio.dialogo.scrivi(file);
    finestra.premi(u"cmdInserisci");
}

} // namespace

class TestSendingWindow : public QObject
{
    Q_OBJECT

private slots:
    void aCircularFromTheAccountToTheArchive()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        QCOMPARE(ufficio.dialogo.detti(),
                 QStringList{u"Attenzione, nessun account di posta attivo elettronica configurato!"_s});
        finestra.quandoSiApre(u"frmParametri9", [&](Pilota &account) {
            account.scrivi(u"txtEAccount", u"Segreteria");
            account.scrivi(u"txtEmail", u"ordine@esempio.it");
            account.scrivi(u"txtEServer", u"127.0.0.1");
            account.scrivi(u"txtEUtente", u"ordine");
            account.premi(u"cmdEConferma");
            QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Occorre specificare la password dell'account email!"_s});
            account.scrivi(u"txtEPassword", u"segreta");
            account.scrivi(u"mskEPorta", QString::number(server.porta()));
            account.spunta(u"chkETLS");
            account.scrivi(u"txtEMaxDest", u"50");
            ufficio.dialogo.rispondi(Risposta::Si);
            account.premi(u"cmdEConferma");
        });
        finestra.premi(u"mnuAddEmailPec");
        QCOMPARE(finestra.testo(u"cmbAccount"), u"Segreteria"_s);
        QVERIFY(!ufficio.inviata(u"SELECT SmtpPassword FROM Account"_s).at(0).contains(u"segreta"));
        finestra.premi(u"cmdTest"); // asks for no address
        QVERIFY(ufficio.dialogo.detti().last().startsWith(u"Per la prova occorre un destinatario"));

        QByteArray righe;
        for (int i = 100; i < 220; ++i)
            righe += "Socio " + QByteArray::number(i) + ";socio" + QByteArray::number(i) + "@esempio.it\n";
        importa(finestra, ufficio, righe);
        QCOMPARE(finestra.testo(u"lblImporta"), u"120 email/PEC trovate"_s);
        finestra.premi(u"cmdImportaFile");
        QCOMPARE(finestra.colonna(u"grdTotali", u"Totale"), (QStringList{u"0"_s, u"120"_s, u"0"_s, u"120"_s}));

        finestra.scrivi(u"txtOggetto", u"Assemblea");
        finestra.spunta(u"chkHTML");
        finestra.quandoSiApre(u"frmEditorHTML", [&](Pilota &editor) {
            editor.premi(u"cmdTbrBold");
            editor.digita(u"htmlnocode", u"Siete invitati");
            ufficio.dialogo.scrivi(logo(ufficio));
            editor.premi(u"cmdTbrImage");
            editor.premi(u"cmdTbrOK");
        });
        finestra.premi(u"cmdZoom0");
        allega(finestra, ufficio, ufficio.file(u"ordine del giorno.txt"_s, "Bilancio"));
        ufficio.dialogo.detti();
        finestra.premi(u"cmdInvia");
        QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Invio eseguito. Destinatari: 120 Email."_s});

        QList<qsizetype> destinatari;
        for (const auto &ricevuto : server.ricevuti()) {
            destinatari << ricevuto.destinatari.size();
            QVERIFY(!ricevuto.eml.contains("socio"));
        }
        QCOMPARE(destinatari, (QList<qsizetype>{50, 50, 20}));
        QCOMPARE(finestra.righe(u"dbgElenco"), 0);
        QCOMPARE(ufficio.inviata(u"SELECT COUNT(*) FROM Invio UNION ALL SELECT COUNT(*) FROM Destinatario"_s),
                 (QStringList{u"1"_s, u"120"_s}));
        QCOMPARE(QDir(ufficio.sessione.cartelle.database + u"VekMailFax/2026/OUT"_s).entryList(QDir::Files),
                 QStringList{u"1.eml"_s});

        QFile::remove(logo(ufficio));
        finestra.scrivi(u"txtRicNome", u"socio 21");
        finestra.scrivi(u"txtRicOggetto", u"invitati");
        finestra.premi(u"cmdCerca");
        QVERIFY(!finestra.attivo(u"cmdEsporta"));
        finestra.spunta(u"chkRicContenuto");
        finestra.scrivi(u"txtDataA", u"16/03/2026");
        finestra.premi(u"cmdCerca");
        QCOMPARE(finestra.righe(u"dbgInvio"), 10);
        QCOMPARE(finestra.testo(u"lblDestinatario"), u"Socio 210"_s);
        QVERIFY(finestra.testo(u"webRic").contains(u"Siete invitati"));
        auto *testo = finestra.trova<QTextEdit>(u"webRic");
        const QUrl immagine(QRegularExpression(u"src=\"([^\"]+)"_s).match(testo->toHtml()).captured(1));
        QCOMPARE(testo->document()->resource(QTextDocument::ImageResource, immagine).value<QImage>().width(), 40);
        finestra.apriRiga(u"lstRicAllegati", 0);
        const QString aperto = ufficio.dialogo.documenti().value(0);
        QCOMPARE(Posta::Allegato::daFile(aperto).dati, "Bilancio");
        QFile::remove(aperto);

        const QString foglio = ufficio.sessione.cartelle.padre() + u"l'elenco.xlsx"_s;
        ufficio.dialogo.scrivi(foglio);
        finestra.premi(u"cmdEsporta");
        const Foglio letto = Foglio::leggi(foglio);
        QCOMPARE(letto.righe.size(), 10u);
        QCOMPARE(letto.testo(0, letto.colonna(u"Destinatario")), u"socio210@esempio.it"_s);
    }

    void aFaultyFileIsNotImported()
    {
        UfficioPosta ufficio;
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        importa(finestra, ufficio, "Rossi;a@x.it;b@\nVerdi;;\n");
        QCOMPARE(finestra.colonna(u"dbgImporta", u"Annotazioni"),
                 (QStringList{u"Email/PEC secondaria errata"_s, u"Email/PEC non presente"_s}));
        QVERIFY(!finestra.attivo(u"cmdImportaFile"));
        importa(finestra, ufficio, ";a@x.it;b@x.it\n");
        finestra.scegli(u"optImporta", u"Invio tramite PEC");
        finestra.premi(u"cmdImportaFile");
        QCOMPARE(ufficio.colonna(u"SELECT TIPO || ds_dest || ' ' || internetfax FROM tmpMailFax"_s),
                 QStringList{u"Ca@x.it a@x.it?b@x.it"_s});
    }

    void aStoppedSendingKeepsTheRestInTheList_data()
    {
        QTest::addColumn<bool>("conEsc");
        QTest::newRow("Interrompi") << false;
        QTest::newRow("Esc") << true;
    }

    void aStoppedSendingKeepsTheRestInTheList()
    {
        QFETCH(bool, conEsc);
        UfficioPosta ufficio;
        ServerSmtp server;
        ufficio.account(server.account(), {{u"MaxDest"_s, 1}});
        ufficio.coda.consegna({UfficioPosta::libero(u"a@x.it"_s), UfficioPosta::libero(u"b@x.it"_s)});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax", {.operazione = u"E"_s});
        finestra.scrivi(u"txtOggetto", u"Assemblea");
        finestra.spunta(u"chkHTML");
        const QString incollata = QUrl::fromLocalFile(logo(ufficio)).toString();
        auto *testo = finestra.trova<QTextEdit>(u"MessaggioHTML");
        testo->setHtml(u"Siete invitati<img src=\"%1\">"_s.arg(incollata));
        testo->document()->setModified(true);
        const QString allegato = ufficio.file(u"ordine del giorno.txt"_s, "Bilancio");
        allega(finestra, ufficio, allegato);
        connect(finestra.finestra()->findChild<QProgressBar *>(u"pgrInvio"_s), &QProgressBar::valueChanged,
                [&](int percento) {
                    if (percento == 50 && conEsc)
                        QTest::keyClick(finestra.finestra(), Qt::Key_Escape);
                    else if (percento == 50)
                        finestra.finestra()->findChild<QPushButton *>(u"cmdInterrompi"_s)->click();
                });
        ufficio.dialogo.detti();
        finestra.premi(u"cmdInvia");
        QCOMPARE(ufficio.dialogo.detti(),
                 QStringList{u"Invio interrotto: chi non ha ricevuto il messaggio resta nell'elenco.\n"
                             "Già inviati: 1 Email."_s});
        QCOMPARE(std::ssize(server.ricevuti()), 1);
        QCOMPARE(finestra.colonna(u"dbgElenco", u"ds_dest"), QStringList{u"b"_s});

        // The rest gets the same, wherever its files have gone.
        QVERIFY(QFile::remove(allegato) && QFile::remove(QUrl(incollata).toLocalFile()));
        finestra.premi(u"cmdInvia");
        QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Invio eseguito. Destinatari: 1 Email."_s});
        const auto secondo = Posta::Messaggio::leggi(server.ricevuti().value(0).eml);
        QCOMPARE(secondo.allegati.value(0).dati, "Bilancio");
        QCOMPARE(secondo.immagini.size(), 1);
    }

    void theUserChangesAndDeletesRows()
    {
        UfficioPosta ufficio;
        const int rossi = ufficio.iscritto(
            u"ROSSI"_s, u"ANNA"_s,
            {{u"ds_internet"_s, u"a@x.it"_s}, {u"nr_fax_studio"_s, u""_s}, {u"nr_fax_res"_s, u"051"_s}});
        ufficio.coda.consegna({{u"C"_s, rossi, u"ROSSI"_s, Canale::Pec}, UfficioPosta::libero(u"b@x.it"_s)});
        Controfigura etichette(u"frmetic");
        Pilota finestra(ufficio.sessione, u"frmVekMailFax", {.operazione = u"C"_s});
        ufficio.dialogo.detti();
        QStringList giro;
        for (int i = 0; i < 4; ++i) {
            finestra.apriCella(u"dbgElenco", 0, u"TIPO");
            giro << finestra.cella(u"dbgElenco", 0, u"internetfax");
        }
        QCOMPARE(giro, (QStringList{u"a@x.it"_s, u"a@x.it"_s, u"051"_s, u"PRENOTAZIONE ETICHETTA"_s}));
        finestra.apriCella(u"dbgElenco", 1, u"tipoemail");
        QCOMPARE(ufficio.dialogo.detti(), (QStringList{u"Nessuna PEC trovata!"_s, u"Nessuna InviaEmail trovata!"_s}));
        finestra.premi(u"cmdInvia2");
        QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().origine, RichiestaEtichette::Coda);

        finestra.apriCella(u"dbgElenco", 1, u"eliminare");
        finestra.tasto(Qt::Key_Space);
        finestra.premi(u"cmdEliminaSel");
        QVERIFY(ufficio.dialogo.detti().value(0).startsWith(u"Non è stato selezionato nessun dato"));
        finestra.apriCella(u"dbgElenco", 1, u"eliminare");
        finestra.premi(u"cmdEliminaSel");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"ds_dest"), QStringList{u"ROSSI"_s});
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdEliminaTipo0");
        QCOMPARE(ufficio.coda.conta(), 0);
    }

    void aListSetAsideComesBackWithItsMessage()
    {
        UfficioPosta ufficio;
        ufficio.coda.consegna({{u"C"_s, ufficio.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_internet"_s, u"a@x.it"_s}}),
                                u"ROSSI"_s, Canale::Email}});
        const QString pagina = u"<html><!-- com'era --><p style='x:y'>Ciao</p></html>"_s;
        Controfigura report(u"frmStampeUtenteElenco",
                            Passaggio{.dati = ReportUtente{u"DUV_C_Dati.rpt"_s}, .confermato = true});
        {
            Pilota finestra(ufficio.sessione, u"frmVekMailFax", {.operazione = u"E"_s});
            finestra.scrivi(u"txtOggetto", u"Quota");
            ufficio.dialogo.scrivi(ufficio.file(u"pagina.html"_s, pagina.toUtf8()));
            finestra.premi(u"cmdZoom2");
            allega(finestra, ufficio, ufficio.file(u"avviso.pdf"_s, "a"));
            allega(finestra, ufficio, ufficio.file(u"AVVISO.PDF"_s, "b"));
            QCOMPARE(ufficio.dialogo.detti().last(), u"Allegato esistente"_s);
            finestra.premi(u"cmdGenera");
            QCOMPARE(report.ricevuto().operazione, u"DUV_C"_s);
            ufficio.dialogo.rispondi(Risposta::No);
            finestra.chiudi();
            finestra.premi(u"cmdApplicaModifiche");
            finestra.chiudi();
            QVERIFY(!finestra.aperta());
        }
        ufficio.coda.consegna({});
        ufficio.dialogo.rispondi(Risposta::Si);
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.attendi([&] { return ufficio.dialogo.finito(); });
        QCOMPARE(ufficio.dialogo.predefinita(), Risposta::Si);
        QCOMPARE(finestra.testo(u"lblElenco"), u"Elenco Destinatari (Dati Recenti)"_s);
        QCOMPARE(finestra.testo(u"txtOggetto"), u"Quota"_s);
        finestra.premi(u"cmdApplicaModifiche");
        const Bozza bozza = bozzaDi(ufficio.recenti().at(0));
        QCOMPARE(bozza.testo, pagina);
        QCOMPARE(leggiFile(bozza.allegati.value(0).percorso), "a");
        QCOMPARE(bozza.allegati.value(1),
                 (FileAllegato{ufficio.sessione.cartelle.trovaFileStampa(u"DUV_C_Dati.rpt"_s), true}));

        // Who has just been chosen is not replaced by an Enter too many.
        ufficio.coda.consegna({UfficioPosta::libero(u"b@x.it"_s)});
        ufficio.dialogo.rispondi(Risposta::No);
        Pilota nuova(ufficio.sessione, u"frmVekMailFax");
        nuova.attendi([&] { return ufficio.dialogo.finito(); });
        QCOMPARE(ufficio.dialogo.predefinita(), Risposta::No);
        QCOMPARE(nuova.colonna(u"dbgElenco", u"internetfax"), QStringList{u"b@x.it"_s});
    }

    void whoWritesFirstLooksForTheRecipientsAfterwards()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        ufficio.account(server.account());
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.scrivi(u"txtOggetto", u"Assemblea");
        finestra.scrivi(u"txtMessaggio", u"Siete invitati");
        importa(finestra, ufficio, "Rossi;a@x.it\n");
        finestra.premi(u"cmdImportaFile");
        finestra.premi(u"cmdInvia");
        QCOMPARE(server.ricevuti().value(0).destinatari, QStringList{u"a@x.it"_s});

        importa(finestra, ufficio, "Verdi;b@x.it\n"); // nobody has written to them yet
        finestra.premi(u"cmdImportaFile");
        QCOMPARE(finestra.testo(u"txtOggetto"), QString());
        QCOMPARE(finestra.cella(u"dbgElenco", 0, u"Messaggio"), QString());
    }

    void aMessageOutlivesItsRecipients()
    {
        UfficioPosta ufficio;
        for (const std::map<Area, int> &diritti : {std::map<Area, int>{{Area::Protocollo, Aprire}}, {}}) {
            ufficio.sessione.utente = {.codice = u"ANNA"_s, .livello = u"2"_s, .diritti = diritti};
            ufficio.coda.consegna({UfficioPosta::libero(u"a@x.it"_s)});
            Pilota finestra(ufficio.sessione, u"frmVekMailFax");
            finestra.scrivi(u"txtOggetto", u"Assemblea");
            finestra.premi(u"cmdApplicaModifiche");
            ufficio.dialogo.rispondi(Risposta::Si);
            for (const QString &voce : {u"mnuElimina1"_s, u"mnuVisualizza1"_s}) {
                finestra.premi(voce);
                QCOMPARE(finestra.righe(u"dbgElenco"), 0);
                QCOMPARE(finestra.testo(u"txtOggetto"), u"Assemblea"_s);
            }
        }
    }

    void whatIsTakenOutOfAMessageIsNotForgotten()
    {
        UfficioPosta ufficio;
        ufficio.coda.consegna({UfficioPosta::libero(u"prima@x.it"_s)});
        ufficio.coda.consegna({UfficioPosta::libero(u"dopo@x.it"_s)});
        ufficio.dialogo.rispondi(Risposta::No);
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.attendi([&] { return ufficio.dialogo.finito(); });
        finestra.scrivi(u"txtOggetto", u"Corso");
        finestra.scrivi(u"txtMessaggio", u"Il corso di Anna è annullato");
        allega(finestra, ufficio, ufficio.file(u"avviso.pdf"_s, "vecchio"));
        finestra.premi(u"cmdApplicaModifiche");
        const auto resta = [&] {
            ufficio.dialogo.rispondi(Risposta::No);
            finestra.premi(u"mnuVisualizza2");
            return ufficio.dialogo.finito() && finestra.colonna(u"dbgElenco", u"ds_dest") == QStringList{u"dopo"_s};
        };
        finestra.scrivi(u"txtMessaggio", u"Il corso è annullato");
        QVERIFY(resta());
        finestra.scrivi(u"txtMessaggio", u"Il corso di Anna è annullato");
        finestra.premi(u"cmdElimina");
        QVERIFY(QDir(ufficio.sessione.cartelle.padre()).mkdir(u"nuovo"_s));
        const QString nuovo = ufficio.sessione.cartelle.padre() + u"nuovo/avviso.pdf"_s;
        scriviFile(nuovo, "nuovo");
        allega(finestra, ufficio, nuovo);
        QVERIFY(resta());
        finestra.premi(u"cmdApplicaModifiche");
        finestra.premi(u"mnuVisualizza2");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"ds_dest"), QStringList{u"prima"_s});
    }

    void lookingAtOneRowsDocumentsSendsThemToNobodyElse()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        ufficio.account(server.account());
        Destinatario anna = UfficioPosta::libero(u"anna@x.it"_s);
        anna.documenti = {ufficio.file(u"sua.pdf"_s, "a")};
        ufficio.coda.consegna({anna, UfficioPosta::libero(u"bruno@x.it"_s)});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.apriCella(u"dbgElenco", 0, u"ds_dest");
        QCOMPARE(finestra.righe(u"lstDocumenti"), 1);
        finestra.scrivi(u"txtOggetto", u"Lettera");
        finestra.scrivi(u"txtMessaggio", u"In allegato");
        finestra.premi(u"cmdInviaEmail");
        const auto ricevuti = server.ricevuti();
        QCOMPARE(ricevuti.size(), 2);
        QCOMPARE(Posta::Messaggio::leggi(ricevuti[0].eml).allegati.size(), 1);
        QCOMPARE(Posta::Messaggio::leggi(ricevuti[1].eml).allegati.size(), 0);
    }

    void theEditorHandsBackTheTypedSource()
    {
        UfficioPosta ufficio;
        Pilota editor(ufficio.sessione, u"frmEditorHTML");
        editor.premi(u"mnuDettagli");
        editor.digita(u"txtcode", u"<html><x-mio>");
        editor.premi(u"cmdTbrCentre");
        editor.premi(u"mnuDettagli");
        ufficio.dialogo.rispondi(Risposta::Annulla);
        editor.chiudi();
        QVERIFY(editor.aperta());
        ufficio.dialogo.rispondi(Risposta::Si);
        editor.chiudi();
        QVERIFY(editor.esito().confermato);
        QCOMPARE(editor.esito().testo, u"<html><x-mio><p align='center'>"_s);
    }

    void theEditorOpensSavesAndPrints()
    {
        UfficioPosta ufficio;
        Pilota editor(ufficio.sessione, u"frmEditorHTML");
        ufficio.dialogo.scrivi(ufficio.file(u"pagina.htm"_s, "<html><body>Perch\xe9 no</body></html>"));
        editor.premi(u"mnuApri");
        QCOMPARE(editor.testo(u"htmlnocode"), u"Perché no"_s);
        const QString copia = ufficio.sessione.cartelle.padre() + u"copia"_s;
        ufficio.dialogo.scrivi(copia);
        editor.premi(u"mnuSalva");
        QVERIFY(leggiFile(copia + u".html"_s).endsWith("<html><body>Perché no</body></html>"));
        editor.premi(u"mnuStampa");
        QVERIFY(testoDelPdf(leggiFile(ufficio.dialogo.stampati().at(0).pdf)).contains(u"Perché no"));
    }

    void anEmlFileGoesOutWithoutItsPeople()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        ufficio.account(server.account());
        ufficio.coda.consegna({UfficioPosta::libero(u"anna@x.it"_s)});
        Posta::Messaggio modello = corpoHtml(u"<html>Auguri<img src=\"%1\"></html>"_s.arg(logo(ufficio)));
        modello.mittente = {{}, u"estraneo@x.it"_s};
        modello.a = {modello.mittente};
        modello.allegati << Posta::Allegato{.nome = u"invito.txt"_s, .dati = "Cena"};
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        ufficio.dialogo.scrivi(ufficio.file(u"modello.eml"_s, modello.eml()));
        finestra.premi(u"cmdZoom2");
        finestra.scrivi(u"txtOggetto", u"Feste");
        finestra.premi(u"cmdInvia");
        const QByteArray eml = server.ricevuti().value(0).eml;
        QVERIFY(!eml.contains("estraneo"));
        const Posta::Messaggio arrivato = Posta::Messaggio::leggi(eml);
        QVERIFY(arrivato.html.contains(u"Auguri<img src=\"cid:"));
        QCOMPARE(arrivato.immagini.value(0).dati, modello.immagini.at(0).dati);
        QCOMPARE(arrivato.allegati.value(0).dati, "Cena");
    }

    void theMailProgramLoadsANewListIntoItsMainWindow()
    {
        UfficioPosta ufficio(u"VEKMAILPEC"_s);
        const int rossi = ufficio.iscritto(u"ROSSI"_s, u"ANNA"_s,
                                           {{u"ds_internet"_s, u"a@x.it"_s}, {u"ds_legalmail"_s, u"a@pec.it"_s}});
        ufficio.coda.consegna({UfficioPosta::libero(u"prima@x.it"_s)});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.attendi([&] { return !finestra.visibile(u"mnuVisualizza2"); });
        ufficio.coda.consegna({{u"C"_s, rossi, u"ROSSI"_s, Canale::Pec}});
        finestra.agisci(u"consegna", [&] { mostraConsegna(ufficio.sessione, Canale::Pec, nullptr); });
        QCOMPARE(finestra.colonna(u"dbgElenco", u"internetfax"), QStringList{u"a@pec.it"_s});
        finestra.premi(u"mnuVisualizza2");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"internetfax"), QStringList{u"prima@x.it"_s});
    }

    void theLettersOfWhoGetsALabelAreOpenedForPrinting()
    {
        UfficioPosta ufficio;
        const auto conPassword = [](const QString &testo, const QString &password) {
            return conQpdf(pdfDiProva({testo}), {u"--encrypt"_s, password, u"padrone"_s, u"256"_s, u"--"_s});
        };
        const std::vector<std::pair<QString, QByteArray>> lettere{
            {u"ROSSI"_s, pdfConCampo("/FT /Sig /V << >>", {u"Gentile Rossi"_s})},
            {u"NERI"_s, pdfDiProva({u"Gentile Neri"_s})},
            {u"VERDI"_s, conPassword(u"Gentile Verdi"_s, {})}, // against changes alone
            {u"BIANCHI"_s, pdfDiProva({u"Gentile Bianchi"_s})},
        };
        std::vector<Destinatario> elenco;
        for (const auto &[cognome, lettera] : lettere)
            elenco.push_back({u"C"_s,
                              ufficio.iscritto(cognome, u"ANNA"_s),
                              cognome,
                              Canale::Email,
                              {},
                              {},
                              {ufficio.file(cognome + u".pdf"_s, lettera)}});
        elenco.back().documenti << ufficio.file(u"chiusa.pdf"_s, conPassword({}, u"segreta"_s)) << u"/sparita.pdf"_s;
        ufficio.coda.consegna(elenco);
        Controfigura etichette(u"frmetic");
        Pilota finestra(ufficio.sessione, u"frmVekMailFax", {.operazione = u"E"_s});
        ufficio.dialogo.detti();
        finestra.premi(u"cmdInvia2");
        const QStringList aperti = ufficio.dialogo.documenti();
        QCOMPARE(aperti.size(), 1);
        QCOMPARE(testoDelPdf(leggiFile(aperti[0])).simplified(),
                 u"Gentile Rossi Gentile Neri Gentile Verdi Gentile Bianchi"_s);
        QVERIFY(ufficio.dialogo.detti().value(0).endsWith(u"chiusa.pdf [BIANCHI]\nsparita.pdf [BIANCHI]"));
        QCOMPARE(etichette.aperture(), 1);
    }

    void aLabelsReportThatFailsCanStopTheRest()
    {
        UfficioPosta ufficio;
        const auto senzaEmail = [&](const QString &cognome) {
            return Destinatario{u"C"_s, ufficio.iscritto(cognome, u"ANNA"_s), cognome, Canale::Email};
        };
        ufficio.coda.consegna({senzaEmail(u"ROSSI"_s), senzaEmail(u"NERI"_s)});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax", {.operazione = u"E"_s});
        ufficio.dialogo.detti();
        ufficio.dialogo.rispondi(Risposta::Si);
        ufficio.dialogo.rispondi(Risposta::No);
        QVERIFY_THROWS_EXCEPTION(Rifiuto,
                                 stampaAllegatiDelleEtichette(ufficio.coda, {{u"/manca/DUV_C_Dati.rpt"_s, true}}));
        const QStringList detti = ufficio.dialogo.detti();
        QCOMPARE(detti.first(), u"Procedo con la stampa immediata di tutti gli allegati?"_s);
        QVERIFY(detti.last().endsWith(u"per [ROSSI]. Continuo?"));
    }

    void contactsComeFromTheExportedAddressBook()
    {
        UfficioPosta ufficio;
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.quandoSiApre(u"frmAggiungiDestinatari", [&](Pilota &scelti) {
            scelti.quandoSiApre(u"frmRubrica", [&](Pilota &rubrica) {
                ufficio.dialogo.scrivi(ufficio.file(
                    u"contatti.csv"_s, "First Name,Last Name,E-mail Type,E-mail Address\n"
                                       "Ugo,Verdi,SMTP,SMTP:u@x.it\nAda,Neri,FAX,FAX:051\nIda,Bruni,,i@x.it\n"));
                rubrica.premi(u"cmdFile");
                rubrica.seleziona(u"dbgRubrica", {0, 1});
                rubrica.premi(u"cmdConferma");
            });
            scelti.premi(u"cmdRubrica");
            scelti.premi(u"mnuEliminaRiga");
            scelti.premi(u"cmdAggiungi");
        });
        finestra.premi(u"cmdAggiungiDestinatario");
        QCOMPARE(ufficio.colonna(u"SELECT tClasse || TIPO || tipoemail || ds_dest || internetfax FROM tmpMailFax"_s),
                 QStringList{u"XE1Verdi Ugou@x.it"_s});
        QCOMPARE(finestra.righe(u"dbgElenco"), 1);
    }

    void aMailboxGoesBackWithItsUsers()
    {
        UfficioPosta ufficio;
        for (const QString &codice : {u"ANNA"_s, u"BRUNO"_s})
            Utenti::crea(ufficio.db, ufficio.sessione.edizione, {.codice = codice, .livello = u"2"_s}, u"password1"_s);
        Protocollo::AccountImap casella{u"PEC"_s, u"o@pec.it"_s, u"imap"_s, 993,        true,
                                        u"o"_s,   u"p"_s,        7,         u"INBOX"_s, {u"BRUNO"_s, u"EX"_s}};
        Pilota pagina(ufficio.sessione, u"frmParametri11", {.dati = casella});
        pagina.quandoSiApre(u"frmParametri14", [](Pilota &utenti) { utenti.premi(u"cmdUConferma"); });
        pagina.premi(u"cmdEUtenti");
        QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Attenzione, utente 'EX' inesistente!"_s});
        ufficio.dialogo.rispondi(Risposta::Si);
        pagina.premi(u"cmdEConferma");
        casella.Utenti.removeLast();
        QVERIFY(pagina.esito().confermato);
        QVERIFY(pagina.esito().dati.come<Protocollo::AccountImap>() == casella);
    }

    void aSendingOpensTheAccountsToNobody()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        ufficio.account(server.account());
        ufficio.sessione.utente.livello = u"2"_s;
        ufficio.coda.consegna({UfficioPosta::libero(u"anna@x.it"_s)});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        const QAction *strumenti = finestra.trova<QMenu>(u"mnuStrumenti")->menuAction();
        QVERIFY(!strumenti->isEnabled());
        finestra.scrivi(u"txtOggetto", u"Assemblea");
        finestra.scrivi(u"txtMessaggio", u"Siete invitati");
        finestra.premi(u"cmdInvia");
        QCOMPARE(server.ricevuti().size(), 1);
        QVERIFY(!strumenti->isEnabled());
    }

    void whoMayOnlyLookSendsNothingAndFindsHisOwnMessages()
    {
        UfficioPosta ufficio;
        ServerSmtp server;
        const int account = ufficio.account(server.account());
        for (const QString &utente : {u"PROVA"_s, u"ALTRO"_s}) {
            ufficio.sessione.utente.codice = utente;
            const Registrato invio =
                registraInvio(*ufficio.posta, ufficio.sessione, {.idAccount = account, .oggetto = utente});
            registraDestinatario(*ufficio.posta, invio, {utente, u"a@x.it"_s});
        }
        const auto trovati = [&](const Utente &utente) {
            ufficio.sessione.utente = utente;
            Pilota finestra(ufficio.sessione, u"frmVekMailFax");
            finestra.premi(u"cmdCerca");
            return finestra.colonna(u"dbgInvio", u"Oggetto").join(u' ');
        };
        const Utente senzaDiritti{.codice = u"ALTRO"_s, .livello = u"3"_s};
        QCOMPARE(trovati({.codice = u"ALTRO"_s, .livello = u"3"_s, .diritti = {{Area::Protocollo, Aprire}}}),
                 u"PROVA ALTRO");
        QCOMPARE(trovati(senzaDiritti), u"ALTRO");

        ufficio.coda.consegna({UfficioPosta::libero(u"anna@x.it"_s)});
        const Controfigura etichette(u"frmetic");
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        finestra.scrivi(u"txtOggetto", u"Assemblea");
        finestra.scrivi(u"txtMessaggio", u"Siete invitati");
        ufficio.dialogo.detti();
        ufficio.coda.aggiungi({{.classe = u"C"_s,
                                .id = ufficio.iscritto(u"ROSSI"_s, u"UGO"_s),
                                .nome = u"ROSSI"_s,
                                .canale = Canale::Etichetta,
                                .documenti = {ufficio.file(u"decisione.pdf"_s, pdfDiProva({u"Sanzione"_s}))}}});
        for (const QString &pulsante : {u"cmdInvia"_s, u"cmdInvia2"_s}) {
            finestra.premi(pulsante);
            QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Attenzione, invio non autorizzato!"_s});
        }
        QCOMPARE(server.ricevuti().size(), 0);
        QCOMPARE(ufficio.dialogo.documenti(), QStringList());
    }

    void aDeletedAccountLeavesItsMessages()
    {
        UfficioPosta ufficio;
        const int account = ufficio.account(ServerSmtp().account());
        for (const int suo : {account, 99}) // the other one went before
            registraInvio(*ufficio.posta, ufficio.sessione, {.idAccount = suo, .oggetto = u"Avviso"_s});
        Pilota finestra(ufficio.sessione, u"frmVekMailFax");
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"mnuDelEmail");
        QCOMPARE(finestra.testo(u"cmbAccount"), QString());
        QCOMPARE(ufficio.inviata(u"SELECT FlDisattivato || SmtpPassword FROM Account"_s), QStringList{u"1"_s});
        finestra.premi(u"cmdCerca");
        QCOMPARE(finestra.righe(u"dbgInvio"), 2);
    }

    void whoMayAndWhereItOpens()
    {
        UfficioPosta ufficio(u"VEKMAILPEC"_s);
        ufficio.sessione.utente.livello = u"2"_s;
        {
            Pilota finestra(ufficio.sessione, u"frmVekMailFax");
            QVERIFY(!finestra.attivo(u"mnuAddEmailPec"));
            QVERIFY(!finestra.visibile(u"cmdInvia2"));
            QCOMPARE(finestra.colonna(u"grdTotali", u"Tipo").join(u""), u"EC*"_s);
        }
        ufficio.impostazioni.imposta(Impostazioni::VekMailFaxDB, u"manca.mdb"_s);
        QVERIFY(!Pilota(ufficio.sessione, u"frmVekMailFax").aperta());
        QCOMPARE(ufficio.dialogo.detti().last(),
                 u"Attenzione, database non presente o non configurato correttamente!"_s);
    }
};

PROVA(TestSendingWindow)
#include "test_sending_window.moc"
