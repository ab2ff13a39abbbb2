#include "core/setting_names.h"
#include "mail_office.h"
#include "platform/documents/word_document.h"
#include "support/driver.h"
#include "support/test_main.h"

using namespace Spedizione;

class TestOlderWindow : public QObject
{
    Q_OBJECT

private slots:
    void aMailingIsQueuedListedAndWithdrawn()
    {
        UfficioPosta ufficio;
        const auto iscritto = [&](const QString &cognome, const QVariantMap &recapiti) {
            return Destinatario{u"C"_s, ufficio.iscritto(cognome, u"UGO"_s, recapiti), cognome, Canale::Automatico};
        };
        Coda elenco(ufficio.sessione, Coda::tmppf);
        elenco.consegna({iscritto(u"ALFIERI"_s, {{u"ds_internet"_s, u"a@x.it"_s}}),
                         iscritto(u"BASSANI"_s, {{u"ds_internet"_s, u"b@x.it"_s}}),
                         iscritto(u"CALVINO"_s, {{u"nr_fax_studio"_s, u"051"_s}}), iscritto(u"DELEDDA"_s, {})});
        ufficio.db.esegui(u"INSERT INTO PostaFax (npc, Oggetto) VALUES ('ALTRA', 'Altrui')"_s);
        ufficio.impostazioni.imposta(Impostazioni::frmSpedizioneAggiungiData, u"Il"_s);
        ufficio.impostazioni.ScriviByNome(u"StampaMailFaxOscuraEmail"_s, {});
        const auto inCoda = [&] {
            return ufficio.colonna(u"SELECT Tipo || internetfax || coalesce(Messaggio, \"Testo Copertina\") || "
                                   "\"Ora Emissione\" FROM PostaFax WHERE npc = 'BANCO'"_s);
        };

        Pilota finestra(ufficio.sessione, u"frmSpedizione", {.operazione = u"A"_s});
        QCOMPARE(finestra.colonna(u"grdTotali", u"Totale").join(u' '), u"1 1 2 0 4"_s);
        finestra.scrivi(u"txtOggetto", u"L'assemblea");
        finestra.scrivi(u"txtOra", u"25:00");
        finestra.premi(u"cmdInvia");
        finestra.scrivi(u"txtOra", u"18:00");
        finestra.premi(u"cmdInvia");
        finestra.scrivi(u"txtMessaggio", u"Venite");
        finestra.premi(u"cmdInvia");
        QCOMPARE(ufficio.dialogo.detti(),
                 (QStringList{u"Data Emissione inserita non valida"_s, u"Oggetto o messaggio mancanti"_s,
                              u"Allegati e copertina mancanti"_s}));
        QCOMPARE(inCoda(), QStringList());

        // A channel that can't be queued keeps its rows.
        finestra.spunta(u"chkCopertina");
        finestra.scrivi(u"txtCopertina", u"Urgente");
        ufficio.db.esegui(u"CREATE TEMP TRIGGER guasto BEFORE INSERT ON PostaFax WHEN NEW.Tipo = 'E' BEGIN "
                          "SELECT RAISE(ABORT, 'x'); END"_s);
        finestra.premi(u"cmdInvia");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"TIPO").join(u""), u"EEP"_s);
        const QString accodato = u"Messaggio in coda per il servizio di spedizione. Destinatari: %1.\n"
                                 "Resta 1 da spedire per posta: Invia Etichette"_s;
        QCOMPARE(ufficio.dialogo.detti().value(1), accodato.arg(u"1 Fax"));
        ufficio.db.esegui(u"DROP TRIGGER guasto"_s);
        finestra.premi(u"cmdInvia");
        QCOMPARE(ufficio.dialogo.detti(), QStringList{accodato.arg(u"2 Email")});
        QCOMPARE(inCoda(),
                 (QStringList{u"F051Urgente18:00:00"_s, u"Ea@x.it?b@x.it?Venite\r\nIl 16/03/202610:30:00"_s}));

        finestra.quandoSiApre(u"frmStampaMailFax", [&](Pilota &spedite) {
            QCOMPARE(spedite.righe(u"dbgElenco"), 3);
            spedite.scrivi(u"txtMessaggio", u"venite");
            spedite.premi(u"cmdRicerca");
            QCOMPARE(spedite.colonna(u"dbgElenco", u"Tipo"), QStringList{u"E"_s});
            spedite.apriRiga(u"dbgElenco", 0);
        });
        finestra.premi(u"mnuStampaElenco");
        const QString documento = DocumentoWord(ufficio.dialogo.documenti().value(0)).testo().simplified();
        QVERIFY2(documento.contains(u"ALFIERI a@xxxxxxxxx.xx BASSANI b@xxxxxxxxx.xx Totale e-mail 2"),
                 qPrintable(documento));

        // Who may not see the protocol finds his own mailings, not those of others.
        ufficio.db.esegui(u"INSERT INTO PostaFax (npc, cd_utente, Oggetto) VALUES ('BANCO', 'UGO', 'Di Ugo')"_s);
        ufficio.sessione.utente = {
            .codice = ufficio.sessione.utente.codice, .livello = u"2"_s, .diritti = {{Area::Etichette, Aprire}}};
        QCOMPARE(Pilota(ufficio.sessione, u"frmStampaMailFax").righe(u"dbgElenco"), 2);

        finestra.premi(u"mnuVisualizza3");
        QVERIFY(!finestra.attivo(u"cmdInvia"));
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina1");
        ufficio.dialogo.rispondi(Risposta::Annulla);
        finestra.premi(u"mnuElimina3");
        QCOMPARE(finestra.colonna(u"dbgElenco", u"TIPO"), QStringList{u"E"_s});
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"mnuElimina3");
        QCOMPARE(ufficio.colonna(u"SELECT Oggetto FROM PostaFax"_s), QStringList({u"Altrui"_s, u"Di Ugo"_s}));
        finestra.premi(u"mnuUscita");
        QCOMPARE(ufficio.recenti(Coda::tmppf).at(0).righe(u"ds_dest"_s).at(0).testo(0), u"DELEDDA"_s);
    }
};

PROVA(TestOlderWindow)
#include "test_older_window.moc"
