#include "core/setting_names.h"
#include "core/unattended.h"
#include "mail/sending/recipients/resolution.h"
#include "mail/sending/run/sending_run.h"
#include "mail_office.h"
#include "platform/process/program.h"
#include "platform/values/long_work.h"
#include "support/test_main.h"

#include <sqlite3.h>

using namespace Spedizione;

namespace {

const QString fallitaEmail = u"Si e' verificato un errore durante l'invio delle Email"_s;
const QString fallitaPec = u"Si e' verificato un errore durante l'invio delle PEC"_s;

struct Giro : UfficioPosta
{
    explicit Giro(ServerSmtp::Cifratura cifratura = ServerSmtp::StartTls, const QVariantMap &altro = {})
        : server(cifratura)
    {
        richiesta.accountEmail = richiesta.accountPec = account(server.account(), altro);
        richiesta.mostraTesto = [this](const QString &testo) { testi << testo; };
    }

    // What it is refused with.
    QString invia()
    {
        try {
            EseguiInvio(coda, richiesta);
        } catch (const Rifiuto &rifiuto) {
            return rifiuto.testo;
        }
        return {};
    }
    // Each message as "recipients:attachments".
    QStringList arrivati()
    {
        QStringList messaggi;
        for (const auto &[destinatari, eml] : server.ricevuti()) {
            messaggi << destinatari.join(u' ') + u':';
            for (const Posta::Allegato &allegato : Posta::Messaggio::leggi(eml).allegati)
                messaggi.last() += allegato.nome;
        }
        return messaggi;
    }
    QStringList rimasti() { return colonna(u"SELECT internetfax FROM tmpMailFax ORDER BY ID"_s); }
    QStringList registrati() { return inviata(u"SELECT IdInvio || Destinatario FROM Destinatario"_s); }

    ServerSmtp server;
    RichiestaInvio richiesta{.bozza = {.oggetto = u"Avviso"_s, .testo = u"Testo"_s}};
    QStringList testi;
};

} // namespace

class TestSendingRun : public QObject
{
    Q_OBJECT

private slots:
    void aStopDoesNotWaitForThePauseToEnd()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 1}, {u"TimerSecondi"_s, 60}});
        giro.coda.consegna(
            {UfficioPosta::libero(u"a@x.it"_s), UfficioPosta::libero(u"b@x.it"_s), UfficioPosta::libero(u"c@x.it"_s)});
        const QDateTime inizio = giro.dialogo.adesso();
        const auto trascorsi = [&] { return inizio.secsTo(giro.dialogo.adesso()); };
        giro.richiesta.avanza = [&](const QString &, int) {
            if (trascorsi() >= 63)
                throw Interrotto();
        };
        QCOMPARE(giro.invia(), u"Operazione interrotta.\nGià inviati: 2 Email."_s);
        QCOMPARE(trascorsi(), 63);
        QCOMPARE(giro.arrivati(), QStringList({u"a@x.it:"_s, u"b@x.it:"_s}));
        QCOMPARE(giro.rimasti(), QStringList{u"c@x.it"_s});
    }

    void eachMemberGetsOnlyHisOwnReport()
    {
        Giro giro(ServerSmtp::Implicita);
        std::vector<Destinatario> iscritti;
        for (const auto &[cognome, pec] : {std::pair{u"ALFIERI"_s, u"a@pec.example"_s},
                                           {u"BASSANI"_s, u"b@rifiutato.example"_s},
                                           {u"CALVINO"_s, u"c@pec.example"_s}})
            iscritti.push_back(
                {u"C"_s, giro.iscritto(cognome, u"UGO"_s, {{u"ds_legalmail"_s, pec}}), cognome, Canale::Pec, pec});
        giro.coda.consegna(iscritti);
        giro.richiesta.bozza.allegati = {{giro.sessione.cartelle.trovaFileStampa(u"DUV_C_Dati.rpt"_s), true}};

        QCOMPARE(giro.invia(), QString());
        QVERIFY(giro.testi.value(0).startsWith(u"Invio eseguito. Destinatari: 2 PEC."));
        QVERIFY(giro.testi.value(0).contains(u"dominio non valido: b@rifiutato.example per BASSANI"));
        const auto ricevuti = giro.server.ricevuti();
        QCOMPARE(ricevuti.size(), 2);
        for (const auto &[ricevuto, suo] : {std::pair{ricevuti[0], u"ALFIERI"_s}, {ricevuti[1], u"CALVINO"_s}}) {
            const auto messaggio = Posta::Messaggio::leggi(ricevuto.eml);
            QCOMPARE(messaggio.a.value(0).nome, suo);
            QCOMPARE(messaggio.allegati.size(), 1);
            const QByteArray testo = Programma{u"pdftotext"_s, {u"-"_s, u"-"_s}, messaggio.allegati[0].dati}.leggi();
            for (const Destinatario &iscritto : iscritti)
                QCOMPARE(testo.contains(iscritto.nome.toUtf8()), iscritto.nome == suo);
        }
        QCOMPARE(giro.registrati(), (QStringList{u"1a@pec.example"_s, u"2c@pec.example"_s}));
        QCOMPARE(giro.rimasti(), QStringList{u"b@rifiutato.example"_s});
    }

    void aMessageThatMayHaveLeftIsNotSentAgainUnasked()
    {
        for (const auto &[risposta, partiti, rimasti] : {std::tuple{Risposta::Annulla, 1, 2}, {Risposta::No, 2, 0}}) {
            Giro giro(ServerSmtp::Implicita);
            giro.coda.consegna(
                {{.classe = u"X"_s, .nome = u"A"_s, .canale = Canale::Pec, .indirizzo = u"a@muto.example"_s},
                 {.classe = u"X"_s, .nome = u"B"_s, .canale = Canale::Pec, .indirizzo = u"b@x.it"_s}});
            giro.dialogo.rispondi(risposta);
            QCOMPARE(giro.invia(), risposta == Risposta::Annulla ? fallitaPec : QString());
            QVERIFY(giro.dialogo.detti().join(u' ').contains(u"può essere già partito"));
            QCOMPARE(giro.arrivati().size(), partiti);
            QCOMPARE(giro.rimasti().size(), rimasti);
            QCOMPARE(giro.registrati().size(), 2 - rimasti);
            if (rimasti == 0)
                continue;
            giro.dialogo.rispondi(Risposta::No); // he has asked A meanwhile
            QCOMPARE(giro.invia(), QString());
            QCOMPARE(giro.arrivati(), QStringList{u"b@x.it:"_s});
            QCOMPARE(giro.registrati().size(), 2);
        }
    }

    // The server had refused one of them before.
    void allWhoMayHaveItAreAskedAboutAtOnce()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 3}});
        giro.coda.consegna(
            {Giro::libero(u"a@x.it"_s), Giro::libero(u"b@rifiutato.example"_s), Giro::libero(u"c@muto.example"_s)});
        giro.dialogo.rispondi(Risposta::Annulla);
        QCOMPARE(giro.invia(), fallitaEmail);
        giro.dialogo.rispondi(Risposta::No);
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.registrati(), QStringList({u"1a@x.it"_s, u"1c@muto.example"_s}));
        QCOMPARE(giro.rimasti(), QStringList{u"b@rifiutato.example"_s});
    }

    void aLettersDocumentsGoToItsRecipientAlone()
    {
        Giro giro;
        std::vector<Destinatario> elenco;
        for (const QChar nome : u"abcde"_s)
            elenco.push_back(Giro::libero(nome + u"@x.it"_s));
        elenco[2].documenti = {giro.file(u"lettera.pdf"_s, "sua")};
        elenco[4].documenti = {u"/sparita.pdf"_s};
        giro.coda.consegna(elenco);
        giro.impostazioni.imposta(Impostazioni::frmVekMailFaxAggiungiSpeditoDa, u"Da"_s);
        giro.impostazioni.imposta(Impostazioni::frmVekMailFaxAggiungiOra, u"Ore"_s);
        giro.richiesta.copiaEml = true;
        const QString copia = giro.sessione.cartelle.padre() + u"copia.eml"_s;
        giro.dialogo.scrivi(copia);

        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), (QStringList{u"a@x.it b@x.it:"_s, u"c@x.it:lettera.pdf"_s, u"d@x.it:"_s}));
        QCOMPARE(giro.registrati(), (QStringList{u"1a@x.it"_s, u"1b@x.it"_s, u"2c@x.it"_s, u"3d@x.it"_s}));
        QCOMPARE(giro.rimasti(), QStringList{u"e@x.it"_s});
        QCOMPARE(giro.inviata(u"SELECT DISTINCT Contenuto FROM Invio"_s), QStringList{u"Testo\r\nDa PROVA"_s});
        QCOMPARE(Posta::Messaggio::leggiFile(copia).a.size(), 4);
    }

    void aRefusedAddressKeepsNobodyElseWaiting()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 3}});
        std::vector<Destinatario> iscritti;
        for (const auto &[cognome, email] : {std::pair{u"A"_s, u"a@x.it"_s},
                                             {u"B"_s, u"b@rifiutato.example"_s},
                                             {u"C"_s, u"senza chiocciola"_s},
                                             {u"D"_s, u"d@x.it"_s},
                                             {u"E"_s, u"e@pieno.example"_s},
                                             {u"F"_s, u"f@x.it"_s}})
            iscritti.push_back(
                {u"C"_s, giro.iscritto(cognome, u"UGO"_s, {{u"ds_internet"_s, email}}), cognome, Canale::Email, email});
        iscritti.push_back({u"C"_s, giro.iscritto(u"G"_s, u"UGO"_s), u"G"_s, Canale::Etichetta});
        giro.coda.consegna(iscritti);
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), (QStringList{u"a@x.it:"_s, u"d@x.it f@x.it:"_s}));
        QCOMPARE(giro.testi.size(), 1);
        QVERIFY(giro.testi[0].startsWith(u"Invio eseguito. Destinatari: 3 Email.\n"
                                         "Resta 1 da spedire per posta: Invia Etichette\n"));
        for (const QString &chi :
             {u"b@rifiutato.example per B"_s, u"senza chiocciola per C"_s, u"piena: e@pieno.example per E"_s})
            QVERIFY(giro.testi[0].contains(chi));

        // Corrected in the register, or taken out there.
        giro.db.eseguiTutti(u"UPDATE ragioniere SET ds_internet = 'b@x.it' WHERE ds_cognome = 'B';"
                            "UPDATE ragioniere SET ds_internet = NULL WHERE ds_cognome = 'C'"_s);
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), QStringList{u"b@x.it:"_s});
        QCOMPARE(giro.colonna(u"SELECT ds_dest || TIPO FROM tmpMailFax ORDER BY ID"_s),
                 (QStringList{u"CP"_s, u"EE"_s, u"GP"_s}));
    }

    void aWaitingLetterGoesToNobodyElse()
    {
        Giro giro;
        const int chiave = giro.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_internet"_s, u"anna@x.it"_s}});
        giro.coda.consegna({{u"C"_s, chiave, u"ROSSI ANNA"_s, Canale::Email, u"anna@x.it"_s}});
        // He was deleted, and his key is another's now.
        giro.db.eseguiTutti(u"UPDATE ragioniere SET ds_cognome = 'NERI', ds_internet = 'bruno@x.it'"_s);
        const qint64 riga = giro.coda.righe(u"ID"_s).at(0).lungo(0);
        QVERIFY(!impostaCanale(giro.coda, riga, Canale::Email));
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), QStringList{u"anna@x.it:"_s});
    }

    void aRefusedBatchStaysWithAllAfterIt()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 2}});
        const QStringList indirizzi{u"a@x.it"_s, u"b@x.it"_s, u"c@x.it"_s, u"d@occupato.example"_s, u"e@x.it"_s};
        for (const QString &indirizzo : indirizzi)
            giro.coda.aggiungi({Giro::libero(indirizzo)});
        giro.dialogo.rispondi(Risposta::Si);
        giro.dialogo.rispondi(Risposta::No);
        QCOMPARE(giro.invia(), fallitaEmail + u"\nGià inviati: 2 Email."_s);
        QVERIFY(giro.dialogo.finito());
        QVERIFY(giro.dialogo.detti().value(0).contains(u"d@occupato.example")); // before he decides
        QVERIFY(giro.testi.value(0).contains(u"d@occupato.example"));
        QCOMPARE(giro.arrivati(), QStringList{u"a@x.it b@x.it:"_s});
        QCOMPARE(giro.registrati().size(), 2);
        QCOMPARE(giro.rimasti(), indirizzi.mid(2));
    }

    void nobodyIsDroppedForTheAccountsFault()
    {
        for (const QVariantMap &guasto : {QVariantMap{{u"SmtpPassword"_s, u"altra"_s}},
                                          QVariantMap{{u"BccEmail"_s, u"copia@rifiutato.example"_s}}}) {
            Giro giro(ServerSmtp::StartTls, guasto);
            giro.coda.consegna({Giro::libero(u"a@x.it"_s)});
            giro.dialogo.rispondi(Risposta::No);
            QCOMPARE(giro.invia(), fallitaEmail);
            QCOMPARE(giro.arrivati() + giro.registrati(), QStringList());
            QCOMPARE(giro.rimasti(), QStringList{u"a@x.it"_s});
        }
    }

    void ofTwoAddressesTheGoodOneIsWrittenTo()
    {
        Giro giro;
        giro.coda.consegna({Giro::libero(u"a@rifiutato.example?a@x.it"_s)});
        QCOMPARE(giro.invia(), QString());
        QVERIFY(giro.testi.value(0).endsWith(u"dominio non valido: a@rifiutato.example per a\n"));
        QCOMPARE(giro.arrivati(), QStringList{u"a@x.it:"_s});
        QCOMPARE(giro.registrati(), QStringList{u"1a@x.it"_s});
        QCOMPARE(giro.rimasti(), QStringList());
    }

    void twoCertifiedAddressesAreTwoMessages()
    {
        Giro giro(ServerSmtp::Implicita);
        giro.coda.consegna({Giro::libero(u"a@x.it?a@occupato.example"_s, Canale::Pec)});
        giro.dialogo.rispondi(Risposta::No);
        QVERIFY(giro.invia().startsWith(fallitaPec));
        QCOMPARE(giro.arrivati(), QStringList{u"a@x.it:"_s});
        QCOMPARE(giro.rimasti(), QStringList{u"a@occupato.example"_s});
    }

    // The text and the attachments of a circular to a thousand members; a letter made for one of them is his.
    void aCertifiedCircularIsKeptOnce()
    {
        Giro giro(ServerSmtp::Implicita);
        std::vector<Destinatario> elenco;
        for (const QChar nome : u"abcd"_s)
            elenco.push_back(Giro::libero(nome + u"@x.it"_s, Canale::Pec));
        elenco[2].documenti = {giro.file(u"lettera.pdf"_s, "sua")};
        giro.coda.consegna(elenco);
        giro.richiesta.bozza.allegati = {{giro.file(u"tutti.pdf"_s, "di tutti"), false}};
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), (QStringList{u"a@x.it:tutti.pdf"_s, u"b@x.it:tutti.pdf"_s,
                                               u"c@x.it:tutti.pdflettera.pdf"_s, u"d@x.it:tutti.pdf"_s}));
        QCOMPARE(giro.registrati(), (QStringList{u"1a@x.it"_s, u"1b@x.it"_s, u"2c@x.it"_s, u"3d@x.it"_s}));
    }

    void aFailedLogNeverSendsTwice()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 0}});
        giro.coda.consegna({Giro::libero(u"a@x.it"_s), Giro::libero(u"b@x.it"_s)});
        giro.posta->esegui(
            u"CREATE TRIGGER guasto BEFORE INSERT ON Destinatario BEGIN SELECT RAISE(ABORT, 'x'); END"_s);
        QVERIFY(giro.invia().startsWith(fallitaEmail));
        QVERIFY(giro.dialogo.detti().value(0).contains(u"a@x.it è stato spedito, ma non registrato"));
        giro.posta->esegui(u"DROP TRIGGER guasto"_s);
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.arrivati(), (QStringList{u"a@x.it:"_s, u"b@x.it:"_s}));
    }

    void aRegisterThatCannotBeReadNeverSendsTwice()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 1}});
        giro.coda.consegna({Giro::libero(u"a@x.it"_s), Giro::libero(u"b@x.it"_s)});
        sqlite3_busy_timeout(giro.db.maniglia(), 0); // else it waits for a while
        Database collega(giro.db.percorso());
        QTimer::singleShot(0, [&] { collega.eseguiTutti(u"BEGIN EXCLUSIVE"_s); }); // while the server is asked
        QVERIFY(giro.invia().startsWith(fallitaEmail));
        collega.eseguiTutti(u"ROLLBACK"_s);
        QCOMPARE(giro.arrivati(), QStringList{u"a@x.it:"_s});
        QCOMPARE(giro.rimasti(), QStringList{u"b@x.it"_s});
    }

    void anotherWorkstationWritesWhileTheServerIsAsked()
    {
        Giro giro(ServerSmtp::StartTls, {{u"MaxDest"_s, 1}});
        giro.coda.consegna({Giro::libero(u"a@x.it"_s), Giro::libero(u"b@x.it"_s)});
        QTimer::singleShot(0, [&] {
            const auto altra = ApriDB(giro.sessione);
            Transazione transazione(*altra);
            altra->esegui(u"INSERT INTO Invio (IdAccount, InsData) VALUES (1, '2026-03-16')"_s);
            transazione.conferma();
        });
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.registrati(), (QStringList{u"2a@x.it"_s, u"2b@x.it"_s}));
    }

    void aTestLeavesNoTrace()
    {
        Giro giro;
        giro.coda.consegna({Giro::libero(u"a@x.it"_s), Giro::libero(u"b@x.it"_s)});
        giro.richiesta.indirizzoDiProva = u"io@x.it"_s;
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.dialogo.detti(), QStringList{u"Messaggio di prova inviato a io@x.it."_s});
        QCOMPARE(giro.arrivati(), QStringList{u"io@x.it:"_s});
        QCOMPARE(giro.rimasti().size(), 2);
        QVERIFY(!giro.posta->esiste(u"SELECT 1 FROM Invio"_s));
        giro.richiesta.canali = u"C"_s;
        QCOMPARE(giro.invia(), u"Nell'elenco non ci sono destinatari di tipo PEC."_s);
    }

    void whatCannotGoStaysInTheList()
    {
        Giro giro;
        Destinatario fax = Giro::libero(u"051"_s, Canale::Fax);
        giro.coda.consegna({Giro::libero(u"a b@x.it"_s), Giro::libero(u"p@x.it"_s, Canale::Pec), fax});
        giro.coda.aggiorna({{u"destinatario"_s, u"Rossi"_s}});
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.dialogo.detti(),
                 (QStringList{u"Questa finestra non invia fax: le righe di tipo Fax restano nell'elenco."_s,
                              u"Attenzione, nessun account PEC configurato!"_s}));
        QVERIFY(giro.testi.value(0).endsWith(u"non valido: a b@x.it per a b\n"));
        giro.richiesta.canali = u"C"_s;
        QCOMPARE(giro.invia(), QString());
        QCOMPARE(giro.dialogo.detti(), QStringList{u"Attenzione, nessun account PEC configurato!"_s});

        giro.richiesta.bozza.testo = u" "_s;
        QCOMPARE(giro.invia(), u"Indirizzo, oggetto o messaggio mancanti"_s);
        QCOMPARE(bozzaDi(giro.coda).testo, u"Testo"_s);
        QCOMPARE(giro.rimasti().size(), 3);
        QCOMPARE(giro.arrivati(), QStringList());
    }

    void theUnattendedRunMailsItsLog()
    {
        Giro giro;
        giro.impostazioni.ScriviByNome(u"AggiornamentiAutomatici"_s, u"1"_s, u"IdAccount=1 Email=capo@x.it"_s);
        DialogoAutomatico log(giro.sessione.cartelle.padre() + u"log.txt"_s);
        log.mostra(u"Tutto bene"_s);
        eseguiAggiornamentiAutomatici(giro.sessione, log);
        const auto ricevuto = giro.server.ricevuti().value(0);
        QCOMPARE(ricevuto.destinatari, QStringList{u"capo@x.it"_s});
        QVERIFY(Posta::Messaggio::leggi(ricevuto.eml).testo.contains(u"Tutto bene"));
    }
};

PROVA(TestSendingRun)
#include "test_sending_run.moc"
