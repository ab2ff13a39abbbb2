/*
 * Tests the recovery of letters that were numbered by hand on a spreadsheet during an emergency.
 * cartella() writes such a sheet, leggiEmergenza() reads and checks it for a stated number of
 * rows, and recuperaEmergenza() enters the rows in the register, under their own numbers where
 * there is room and otherwise under new ones dated today. Answers have to be queued before each of
 * these steps. Several tests end with chiudi(), which makes sure that the recovered entries still
 * let the daily registers follow one another.
 */
#include "office.h"
#include "platform/sheets/sheet_writer.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/prints/emergency/recovery.h"
#include "protocol/service/numbering.h"
#include "protocol/service/pickers.h"
#include "support/stand_in.h"
#include "support/test_main.h"

using namespace Protocollo;
using enum Risposta;

namespace {

// The order matters: the kind is in column B and the protocol date in column C, and the error
// messages name those cells.
const QString intestazioni = u"Numero|IN/OUT|DATA del PROTOCOLLO|Data spedizione|Riferimento numero|Data riferimento|"
                             "Mittente/Destinatario|C.F. o Email|Oggetto|Argomenti"_s;
// The emergenza column is filled for recovered entries, so this query passes over ordinary ones.
const QString numeri = u"SELECT id_prot FROM prot_registrazione WHERE emergenza IS NOT NULL ORDER BY id_prot"_s;

// "number|kind|day of March|..."
QString riga(const QString &numero, const QString &tipo, int giorno, const QString &riferimento = {})
{
    // For example "1", "IN" and 16 give 1|IN|16/03/2026|16/03/2026|||Comune and so on. The day
    // isn't padded, so it needs two digits.
    return u"%1|%2|%3/03/2026|%3/03/2026||%4|Comune|comune@pec.it|Urgenza|Iscritti"_s.arg(
        numero, tipo, QString::number(giorno), riferimento);
}

QString cartella(Segreteria &prova, const QStringList &righe, const QString &titoli = intestazioni,
                 const QString &nome = u"emergenza.xlsx"_s)
{
    const QString percorso = prova.sessione.cartelle.padre() + nome;
    std::vector<ColonnaFoglio> colonne;
    for (const QString &titolo : titoli.split(u'|'))
        colonne.push_back({titolo});
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Registro"_s, colonne);
    // The titles take row 1, so the first entry lands in row 2. An empty string still makes a row
    // with one empty cell, which is how the tests leave a gap in the sheet.
    for (const QString &celle : righe)
        fogli.riga(QVariant(celle.split(u'|')).toList());
    fogli.concludi();
    return percorso;
}

// On the next day. What was recovered must not keep the daily registers from being made.
void chiudi(Segreteria &prova, std::initializer_list<QDate> giorni)
{
    prova.dialogo.impostaAdesso(prova.dialogo.adesso().addDays(1));
    // One run for each expected day, in order. A day that was skipped, or one too many in between,
    // shows up as a wrong date.
    for (const QDate giorno : giorni) {
        prova.dialogo.rispondi(Si);
        QCOMPARE(ElaboraRGP(prova.sessione, {}, false), giorno);
    }
}

} // namespace

class TestEmergency : public QObject
{
    Q_OBJECT

private slots:
    void recoveredAndPrinted()
    {
        Segreteria prova;
        // Answers for the search form: whoever opens it gets list 1, CONSIGLIO, as if the user had
        // picked and confirmed it.
        const Controfigura ricerca(
            u"frmProtRicCorrispondente",
            Passaggio{.dati = CorrispondenteScelto{{u"L"_s, 1}, u"CONSIGLIO"_s}, .confermato = true});
        prova.db.eseguiTutti(
            u"INSERT INTO prot_liste (id, descr) VALUES (1, 'CONSIGLIO');"
            "INSERT INTO prot_lista_componenti (id, tipo_componente, id_componente) VALUES (1, 'C', 1)"_s);
        const auto finestra = prova.apri(5);
        QVERIFY(prova.premi(*finestra, u"cmdLeggiEmergenza"_s).startsWith(u"Occorre inserire il numero"));
        finestra->scrivi(u"txtTotProt", u"2");
        prova.dialogo.scrivi(cartella(
            prova,
            {u"1|IN|16/03/2026|15/03/2026|R7|14/03/2026|Rossi|RSSNNA80A41A944X|Richiesta urgente|iscritti\nCONTABILITÀ"_s,
             u"2|OUT|16/03/2026|16/03/2026|||Ignoto||Replica|Sport"_s},
            intestazioni, u"emergenza.xls"_s));
        QCOMPARE(prova.premi(*finestra, u"cmdLeggiEmergenza"_s), QString());
        // The first row has a fiscal code and is matched to ROSSI ANNA; the second has a name
        // alone that matches nobody. Recovery is refused until that row gets a correspondent.
        QCOMPARE(finestra->colonna(u"grdProt", u"anagrafica"),
                 QStringList({u"ROSSI ANNA (Professionista)"_s, u"*** ANAGRAFICA NON TROVATA ***"_s}));
        QCOMPARE(finestra->cella(u"grdProt", 0, u"dt_ricev_sped"), u"15/03/2026");
        QCOMPARE(prova.premi(*finestra, u"cmdElaboraEmergenza"_s),
                 u"Occorre aggiornare l'anagrafica sul protocollo 2!");
        finestra->vaiA(u"grdProt", 1);
        finestra->premi(u"cmdAggiornaAnagrafica");
        // Must be set up before the button is pressed, since the window opens during that press.
        // An unknown topic is reported there but doesn't stop the recovery.
        finestra->quandoSiApre(u"frmParametri8", [](Pilota &problemi) {
            QVERIFY(problemi.testo(u"txtWarning").contains(u"Argomento non trovato [Sport] sul protocollo 2"));
        });
        QCOMPARE(prova.premi(*finestra, u"cmdElaboraEmergenza"_s), u"Generati protocolli dal 18 al 19");
        QVERIFY(!finestra->attivo(u"cmdElaboraEmergenza"));
        // The topics cell holds two names separated by a line break, and each becomes a row of its
        // own.
        QCOMPARE(prova.leggi(u"SELECT id_contenuti FROM prot_reg_contenuti WHERE id_prot = 18"_s).size(), 2);
        // "1C119" is list 1, component type C, component 1 and protocol 19: the chosen list is
        // expanded for the second letter.
        QCOMPARE(
            prova.leggi(u"SELECT id_lista || tipo_componente || id_componente || id_prot FROM prot_sviluppo_liste"_s),
            QStringList{u"1C119"_s});
        QVERIFY(prova.leggi(u"SELECT emergenza FROM prot_registrazione WHERE id_prot = 18"_s)
                    .first()
                    .startsWith(u"Protocollo=1\r\nData Protocollo=16/03/2026\r\nMittente/Destinatario=Rossi "
                                u"(RSSNNA80A41A944X) \r\nOggetto="));

        const auto elenco = prova.apri(0);
        elenco->spunta(u"chkAnteprima", false);
        elenco->premi(u"cmdStampa0");
        const QString testo = prova.stampato();
        // Circolare belongs to an ordinary entry, so its absence shows that this printout is
        // limited to the recovered ones.
        QVERIFY2(testo.contains(u"18/2026") && testo.contains(u"Replica") && !testo.contains(u"Circolare"),
                 qPrintable(testo));
    }

    void refusals()
    {
        const QString in = u"IN"_s;
        // Messages end with either the emergency number or the cell at fault. Each sheet is read
        // for two entries: the blank row 3 isn't counted, so reading goes on to B4, while a sheet
        // with a single entry fails at C3, where the second should be.
        const std::vector<std::pair<QStringList, QString>> casi{
            {{riga(u"1"_s, in, 16), riga(u"2"_s, in, 15)},
             u"La data del protocollo di emergenza non è in sequenza con il protocollo precedente! (2)"_s},
            {{riga(u"5"_s, in, 10), riga(u"5"_s, in, 10)},
             u"Il numero di protocollo di emergenza non è in sequenza con il protocollo precedente! (5)"_s},
            {{riga(u"1"_s, in, 17)}, u"superiore alla data odierna! (1)"_s},
            {{riga(u"1"_s, in, 15, u"16/03/2026"_s)}, u"non è coerente con la data del protocollo! (1)"_s},
            {{riga(u"1,5"_s, in, 16)}, u"non è un numero intero valido! (1,5)"_s},
            {{riga(u"1"_s, u"in"_s, 16)}, u"Tipo dell'operazione non corretta! Cella=B2"_s},
            {{riga(u"1"_s, in, 16), QString(), riga(u"2"_s, u"in"_s, 16)},
             u"Tipo dell'operazione non corretta! Cella=B4"_s},
            {{riga(u"1"_s, in, 16)}, u"Data protocollo non corretta! Cella=C3"_s}};
        for (const auto &[righe, atteso] : casi) {
            Segreteria prova;
            prova.dialogo.rispondi(Si);
            prova.dialogo.rispondi(Si);
            const QString file = cartella(prova, righe);
            // Reading and recovery share one lambda because the refusal may come from either.
            const QString rifiuto =
                rifiutoDi([&] { recuperaEmergenza(prova.sessione, leggiEmergenza(prova.sessione, file, 2)); });
            QVERIFY2(rifiuto.endsWith(atteso), qPrintable(rifiuto));
            QVERIFY(prova.leggi(numeri).isEmpty());
        }
        Segreteria prova;
        const QString file = cartella(prova, {}, QString(intestazioni).replace(u"PROTOCOLLO"_s, u"protocollo vero"_s));
        QVERIFY(rifiutoDi([&] { leggiEmergenza(prova.sessione, file, 1); }).startsWith(u"Le intestazioni"));
    }

    // Four letters, and a row with a blank in it.
    void theLastNumberIsNotHowManyThereAre()
    {
        Segreteria prova;
        const QString in = u"IN"_s;
        // Four letters in five rows, with 2 used twice, so the last number, 3, isn't the count.
        // Asked for 3, the reader finds one more and says so; asked for 4, it takes them all and
        // they become 18 to 21. The repeated number is accepted here on today's date, whereas
        // refusals() has one rejected on the 10th.
        const QString file = cartella(
            prova, {riga(u"1"_s, in, 16), u" "_s, riga(u"2"_s, in, 16), riga(u"2"_s, in, 16), riga(u"3"_s, in, 16)});
        prova.dialogo.rispondi(No);
        QCOMPARE(rifiutoDi([&] { leggiEmergenza(prova.sessione, file, 3); }), QString());
        QVERIFY(prova.dialogo.detti().last().contains(u"altre registrazioni, oltre alle prime 3: 1."));
        QCOMPARE(recuperaEmergenza(prova.sessione, leggiEmergenza(prova.sessione, file, 4)).esito,
                 u"Generati protocolli dal 18 al 21");
    }

    void olderRowsKeepTheirNumbers()
    {
        Segreteria prova;
        // Leaves a hole at 17 that the sheet's first row can fill, with 18 already taken by
        // today's letter.
        prova.db.esegui(u"DELETE FROM prot_registrazione WHERE id_prot = 17"_s);
        prova.voce(18, u"OUT"_s, {}, prova.dialogo.oggi());
        const auto leggi = [&](const QString &secondo) {
            prova.dialogo.rispondi(Si);
            return leggiEmergenza(prova.sessione,
                                  cartella(prova, {riga(u"17"_s, u"IN"_s, 13), riga(secondo, u"IN"_s, 16)}), 2);
        };
        // Who doesn't want the second one today has neither.
        for (const auto &[secondo, atteso] :
             {std::pair(u"18"_s, u"18: il numero è già stato utilizzato"_s), {u"30"_s, u"30: prima mancherebbero"_s}}) {
            // Number 18 is in use, and 30 would leave 19 to 29 missing. The No turns down
            // registering that row today, and then 17, which would have fitted, isn't entered
            // either.
            const auto righe = leggi(secondo);
            prova.dialogo.rispondi(Si);
            prova.dialogo.rispondi(No);
            QVERIFY(rifiutoDi([&] { recuperaEmergenza(prova.sessione, righe); }).isEmpty());
            QVERIFY(prova.dialogo.detti().last().contains(atteso));
            QVERIFY(prova.leggi(numeri).isEmpty());
        }
        // Number 19 comes right after 18, so both rows can keep their numbers. The same rows are
        // used again after the failed attempt under the other user's lock, which must have left
        // nothing behind.
        const auto righe = leggi(u"19"_s);
        {
            Database altra(prova.db.percorso());
            const BloccoNumerazione blocco(altra);
            prova.dialogo.rispondi(Si);
            QVERIFY(rifiutoDi([&] { recuperaEmergenza(prova.sessione, righe); }).startsWith(u"Un altro utente"));
        }
        prova.dialogo.rispondi(Si);
        QCOMPARE(recuperaEmergenza(prova.sessione, righe).esito, u"Generati protocolli dal 17 al 19");
        // The message gives the range 17 to 19, but 18 was there before and isn't a recovered
        // entry.
        QCOMPARE(prova.leggi(numeri).join(u' '), u"17 19");
        chiudi(prova, {prova.venerdi, prova.venerdi.addDays(3)});
    }

    void someKeepTheirPlaceAndOthersAreRegisteredToday()
    {
        Segreteria prova;
        prova.db.esegui(u"DELETE FROM prot_registrazione WHERE id_prot = 17"_s);
        prova.voce(18, u"OUT"_s, {}, prova.dialogo.oggi());
        const QString file = cartella(prova, {riga(u"17"_s, u"IN"_s, 13), riga(u"18"_s, u"IN"_s, 13)});
        // One answer for reading the sheet and two for the recovery, which has to register the
        // second row today.
        for (int domande = 0; domande < 3; ++domande)
            prova.dialogo.rispondi(Si);
        // Number 17 goes into its hole with Friday's date. Number 18 is taken, so that letter gets
        // the next free number, 19, and today's date.
        QCOMPARE(recuperaEmergenza(prova.sessione, leggiEmergenza(prova.sessione, file, 2)).esito,
                 u"Generati protocolli dal 17 al 17\r\nGenerati protocolli dal 19 al 19, con la data di oggi");
        chiudi(prova, {prova.venerdi, prova.venerdi.addDays(3)});
    }

    void theNumbersBeginAgainWithTheYear()
    {
        Segreteria prova;
        const QDate rientro(2027, 1, 4);
        prova.dialogo.impostaAdesso(QDateTime(rientro, QTime(9, 0)));
        prova.voce(2, u"IN"_s, {}, rientro);
        const QString file = cartella(prova, {u"18|IN|30/12/2026|30/12/2026|||Comune|comune@pec.it|A|Iscritti"_s,
                                              u"1|OUT|02/01/2027|02/01/2027|||Comune|comune@pec.it|B|Iscritti"_s});
        prova.dialogo.rispondi(Si);
        prova.dialogo.rispondi(Si);
        // The range runs from the first row to the last, not from the lowest number to the
        // highest: 18 belongs to 2026 and 1 to 2027, ahead of the 2 already registered on the 4th.
        QCOMPARE(recuperaEmergenza(prova.sessione, leggiEmergenza(prova.sessione, file, 2)).esito,
                 u"Generati protocolli dal 18 al 1");
        chiudi(prova, {prova.venerdi, {2026, 12, 30}, {2027, 1, 2}, rientro});
    }

    // The office is back, has closed Friday and registered today's first letter before it thinks of the sheet.
    void whatHasNoPlaceAnyMoreIsRegisteredTodayOnce()
    {
        Segreteria prova;
        // Closes Friday by hand with 15 to 17, so nothing dated the 13th can be added to it any
        // more.
        prova.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo, prot_ini, prot_fin) VALUES (?, 15, 17)"_s,
                        prova.venerdi);
        prova.voce(18, u"IN"_s, {}, prova.dialogo.oggi());
        const QString file = cartella(prova, {riga(u"18"_s, u"IN"_s, 13), riga(u"19"_s, u"OUT"_s, 13)});
        const auto recupera = [&] {
            prova.dialogo.rispondi(Si);
            const auto righe = leggiEmergenza(prova.sessione, file, 2);
            prova.dialogo.rispondi(Si);
            return recuperaEmergenza(prova.sessione, righe).esito;
        };
        QCOMPARE(recupera(), u"Generati protocolli dal 19 al 20, con la data di oggi");
        QVERIFY(prova.dialogo.detti().last().contains(u"18: il numero è già stato utilizzato"));
        // The entry carries today's date, while the first 41 characters of emergenza keep the
        // number and date from the sheet.
        QCOMPARE(prova.leggi(u"SELECT dt_protocollo || substr(emergenza, 1, 41) FROM prot_registrazione "
                             "WHERE id_prot > 18"_s),
                 QStringList({u"2026-03-16Protocollo=18\r\nData Protocollo=13/03/2026"_s,
                              u"2026-03-16Protocollo=19\r\nData Protocollo=13/03/2026"_s}));
        // A second recovery is recognised by the sheet's own numbers, 18 and 19, not by the 19 and
        // 20 the letters were given.
        QVERIFY(rifiutoDi([&] { recupera(); }).endsWith(u"vanno tolti dal foglio: 18, 19"));
        // Friday is already closed, so today's register is the one left to make.
        chiudi(prova, {prova.dialogo.oggi()});
    }
};

PROVA(TestEmergency)
#include "test_emergency.moc"
