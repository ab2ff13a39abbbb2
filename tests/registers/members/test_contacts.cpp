/*
 * Checks what happens when a member's contacts are saved, either by calling
 * RecapitiIscritto::salva or through the window frm15. A save can reach further than the record
 * itself: a new studio address goes to the member's trainees, a dated change goes to the history
 * in tb_indirizzo, and a new certified e-mail sets its sending status back. The tests start from
 * the same Prova, alter one thing, and compare the record, the trainees or the history as text.
 * The messages of the dialog are compared in order, as they tell which checks and questions came
 * up.
 */
#include "registers/common/people/address_history.h"
#include "registers/members/contacts/contacts.h"
#include "registers/members/record/record.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRecapiti : public QObject
{
    Q_OBJECT

private slots:
    void ilNuovoStudioArrivaAiPraticanti_data();
    void ilNuovoStudioArrivaAiPraticanti();
    void salvataggioConStoria();
    void controlliPrimaDiSalvare();
    void laPecCambiataTornaDaInviare_data();
    void laPecCambiataTornaDaInviare();
    void modifichePendenti();
    void ilPrimoCambioConservaIlVecchio();
    void storiaCancellataERinumerata();
    void statoPecSconosciuto();
};

namespace {

struct Prova : RegistroProva
{
    explicit Prova(const QVariantMap &altro = {}, const QString &edizione = u"TESSAVORNE"_s)
        : RegistroProva(edizione), membro(iscritto(u"ROSSI"_s, u"ANNA"_s, dati(altro)))
    {
    }
    // Starting values of the member. Those in altro win over the defaults, so a test can also
    // blank one, as with fl_spedizione, without which the window refuses to save.
    static QVariantMap dati(const QVariantMap &altro)
    {
        QVariantMap valori{{u"fl_spedizione"_s, u"2"_s},
                           {u"ds_ind_studio"_s, u"VIA ROMA 1"_s},
                           {u"ds_comune_studio"_s, u"BOLOGNA"_s},
                           {u"nr_tl_studio2"_s, u"051 2"_s}};
        valori.insert(altro);
        return valori;
    }
    // Reads the database at each call, so a record taken earlier does not follow later saves.
    Record scheda() { return *SchedaIscritto::leggi(db, membro); }
    // Each entry is number, type, date and address run together: "2S2026-03-01VIA PO 2". COALESCE
    // is needed because one NULL would make the whole entry NULL and group_concat would skip it.
    // The inner query fixes the order.
    QString storia()
    {
        return db
            .valore(u"SELECT group_concat(progressivo || tipo || COALESCE(dt_cambio, '') || "
                    "COALESCE(ds_ind, ds_email_pec), ' ') "
                    "FROM (SELECT * FROM tb_indirizzo ORDER BY progressivo)"_s)
            .toString();
    }
    Pilota apri() { return Pilota(sessione, u"frm15", {.cdMatr = membro}); }
    int membro;
};

} // namespace

void TestRecapiti::ilNuovoStudioArrivaAiPraticanti_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("aggiornati"); // keys: who gets the new telephone, and the new address
    QTest::newRow("those in course") << u"TESSAVORNE"_s << u"1,5 1,5"_s;
    QTest::newRow("all of his, without the telephone") << u"COLLEGIO"_s << u" 1,2,5"_s;
}

// Trainees of others keep their own, whatever number they have for them. His keep what has not changed, and get the new
// address whole, whatever theirs was.
void TestRecapiti::ilNuovoStudioArrivaAiPraticanti()
{
    QFETCH(QString, edizione);
    QFETCH(QString, aggiornati);
    Prova prova({}, edizione);
    // Trainees 1 and 5 are the member's and in state IS, 2 is his in state CA, 3 has another
    // professional, and 4 has a professional with the same key but class S. Their studio address
    // differs from the member's in both street and town, so one can see exactly what gets
    // overwritten.
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, cd_nr_albo, cd_nr_collegio, cd_classe_prof, cd_matr_prof, ds_tel_prof, "
        "cd_stato_corr) VALUES (1, 1, 99, 'C', 1, '051 7', 'IS'), (2, 1, 101, 'C', 1, '051 7', 'CA'), "
        "(3, 1, 101, 'C', 2, '051 7', 'IS'), (4, 0, 0, 'S', 1, '051 7', 'IS'), (5, 1, 101, 'C', 1, '051 7', 'IS');"
        "UPDATE ragioniere SET ds_ind_studio = 'CORSO ITALIA 43', ds_comune_studio = 'IMOLA' WHERE cd_matr = 1;"
        "UPDATE praticante SET ds_ind_studio_prof = 'C.SO ITALIA 43', ds_comune_prof = 'FORLI'"_s);
    // Keys of the trainees that meet a condition, joined by commas, or empty when none does.
    const auto con = [&prova](const QString &dove) {
        return prova.db.valore(u"SELECT group_concat(cd_matr) FROM praticante WHERE "_s + dove).toString();
    };
    Record letto = prova.scheda();
    // The second telephone does not concern trainees, so salva returns false.
    QVERIFY(!RecapitiIscritto::salva(prova.sessione, letto, {{u"nr_tl_studio2"_s, u"051 3"_s}}, {}));
    RecapitiIscritto::salva(prova.sessione, letto, {{u"nr_tl_studio"_s, u"051 8"_s}}, {});
    // Taken before the address is saved: a new telephone must leave the trainees' old street as it
    // was.
    const QString telefono = con(u"ds_tel_prof = '051 8' AND ds_ind_studio_prof = 'C.SO ITALIA 43'"_s);
    // Puts the old number back. The next save changes only the street, so '051 7' must survive it.
    prova.db.esegui(u"UPDATE praticante SET ds_tel_prof = '051 7'"_s);
    QVERIFY(RecapitiIscritto::salva(prova.sessione, letto, {{u"ds_ind_studio"_s, u"VIA PO 2"_s}}, {}));
    // Only the street was changed, yet IMOLA is expected too, because the address goes over as a
    // whole. With COLLEGIO nobody gets the telephone, hence the leading blank in the expected
    // text.
    QCOMPARE(telefono + u' '
                 + con(u"ds_ind_studio_prof = 'VIA PO 2' AND ds_comune_prof = 'IMOLA' AND ds_tel_prof = '051 7'"_s),
             aggiornati);
}

void TestRecapiti::salvataggioConStoria()
{
    Prova prova;
    Pilota finestra = prova.apri();
    finestra.premi(u"modi");
    finestra.scrivi(u"puffadd", u"via \"o'brien\" 5% _["_s);
    finestra.scrivi(u"pInternet", u"anna@rossi.it");
    // One yes for the change of studio address and one for the change of e-mail.
    for (int i = 0; i < 2; ++i)
        prova.dialogo.rispondi(Risposta::Si);
    // This day does not exist, so it is refused and the date asked again. The second answer then
    // serves the address and the third the e-mail.
    prova.dialogo.scrivi(u"31/02/2026"_s);
    prova.dialogo.scrivi(u"1/3/2026"_s);
    prova.dialogo.scrivi(u"02/03/2026"_s);
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(),
             (QStringList{u"Vuoi registrare la variazione dell'indirizzo dello studio?"_s,
                          u"Inserire la data della variazione di indirizzo"_s, u"Data non corretta!"_s,
                          u"Inserire la data della variazione di indirizzo"_s,
                          u"Vuoi registrare la varizione dell'ìndirizzo email"_s,
                          u"Inserire la data di variazione email"_s, u"Operazione correttamente eseguita"_s}));
    QCOMPARE(prova.scheda().testo(u"ds_ind_studio"), u"VIA \"O'BRIEN\" 5% _["_s);
    // The first change of the studio also keeps the old address, as number 1 without a date. There
    // was no e-mail before, so only the new one is entered.
    QCOMPARE(prova.storia(), u"1SVIA ROMA 1 2S2026-03-01VIA \"O'BRIEN\" 5% _[ 3E2026-03-02anna@rossi.it"_s);

    // A second telephone alone asks nothing; an address that is cleared is no new one.
    finestra.premi(u"modi");
    finestra.scrivi(u"pufftel1", u"051 9");
    finestra.scrivi(u"pInternet", {});
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione correttamente eseguita"_s});
    QVERIFY(prova.scheda().testo(u"ds_internet").isEmpty());
}

void TestRecapiti::controlliPrimaDiSalvare()
{
    // Without a type of shipping, and with the home chosen as the place for mail, which makes the
    // home address compulsory.
    Prova prova({{u"fl_spedizione"_s, {}}, {u"fl_recapito"_s, u"2"_s}});
    Pilota finestra = prova.apri();
    finestra.premi(u"modi");
    // Each attempt stops at the first check that fails and gives just that message, so the faults
    // are put right one at a time.
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il tipo di spedizione e' obbligatorio!"_s});
    finestra.scegli(u"fl_spedizione", u"Email");
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"L'indirizzo dell'abitazione non è valorizzato!"_s});
    finestra.scrivi(u"presadd", u"via po");
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il comune dell'abitazione non è valorizzato!"_s});
    finestra.scrivi(u"prescom", u"verona");
    finestra.scrivi(u"prescap", u"40026");
    // The postal code typed after the town neither replaces the town nor fills in the province.
    // Joining the two boxes shows both at once.
    QCOMPARE(finestra.testo(u"prescom") + finestra.testo(u"presprov"), u"VERONA"_s);
    finestra.scrivi(u"pLegalMail", u"anna");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"Conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"L'indirizzo PEC non è corretto. Vuoi correggerlo?"_s});
    // Yes means going back to correct the address, so nothing has been saved, not even the home
    // address that had passed.
    QVERIFY(prova.scheda().nullo(u"ds_ind_res"));
}

void TestRecapiti::laPecCambiataTornaDaInviare_data()
{
    QTest::addColumn<QVariant>("prima");
    QTest::addColumn<QVariant>("dopo");
    // A changed address turns 1 and 3 into 2. Status 4 and a missing one stay as they are.
    QTest::newRow("sent once") << QVariant(1) << QVariant(2);
    QTest::newRow("update sent") << QVariant(3) << QVariant(2);
    QTest::newRow("cancelled") << QVariant(4) << QVariant(4);
    QTest::newRow("missing") << QVariant() << QVariant();
}

void TestRecapiti::laPecCambiataTornaDaInviare()
{
    QFETCH(QVariant, prima);
    QFETCH(QVariant, dopo);
    Prova prova({{u"cd_ini_pec"_s, prima}});
    Pilota finestra = prova.apri();
    finestra.premi(u"modi");
    finestra.scrivi(u"pLegalMail", u"anna@pec.it");
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"Conferma");
    QCOMPARE(prova.scheda().valore(u"cd_ini_pec").toString(), dopo.toString());
    // Compared apart, since a null and an empty value give the same text.
    QCOMPARE(prova.scheda().nullo(u"cd_ini_pec"), dopo.isNull());
}

void TestRecapiti::modifichePendenti()
{
    Prova prova;
    Pilota finestra = prova.apri();
    finestra.premi(u"modi");
    finestra.chiudi();
    QVERIFY(!finestra.aperta()); // nothing changed, nothing asked
    Pilota altra = prova.apri();
    altra.premi(u"modi");
    // A long value must not crowd the other changes out of the question. They are listed in an
    // order of their own, with the shipping first although it was changed last.
    altra.scrivi(u"pSito", QString(1000, u'x').left(255));
    altra.scegli(u"fl_spedizione", u"Email");
    // Reading the messages also empties the list, so value(0) below is the question asked on
    // closing.
    prova.dialogo.detti();
    // No keeps the window open with its changes; only yes lets it close.
    prova.dialogo.rispondi(Risposta::No);
    altra.chiudi();
    QVERIFY(altra.aperta());
    QVERIFY(prova.dialogo.detti().value(0).contains(u"Spedizione: sostituito [Posta] con [Email]\r\nSitoWeb: "_s));
    prova.dialogo.rispondi(Risposta::Si);
    altra.chiudi();
    QVERIFY(!altra.aperta());
}

void TestRecapiti::ilPrimoCambioConservaIlVecchio()
{
    Prova prova({{u"ds_internet"_s, u"a@a.it"_s}, {u"ds_internet2"_s, u"b@b.it"_s}});
    // Reads the record anew before each save, so every change starts from what the one before it
    // stored.
    const auto cambia = [&](const QVariantMap &cambiati, const StoricoRecapiti::Variazione &variazione) {
        Record letto = prova.scheda();
        RecapitiIscritto::salva(prova.sessione, letto, cambiati, {variazione});
    };
    const QDate marzo(2026, 3, 1);
    cambia({{u"ds_comune_studio"_s, u"IMOLA"_s}}, {u"S"_s, marzo});
    cambia({{u"ds_ind_studio"_s, u"VIA PO 2"_s}}, {u"S"_s, marzo});
    cambia({{u"ds_ind_res"_s, u"VIA ALPI 3"_s}}, {u"A"_s, marzo}); // there was none
    cambia({{u"ds_internet"_s, u"c@c.it"_s}}, {u"E"_s, marzo, u"ds_internet"_s});
    cambia({{u"ds_internet2"_s, u"d@d.it"_s}}, {u"E"_s, marzo, u"ds_internet2"_s});
    // The second change of studio adds only the new address, as the history already has one of
    // type S. The two e-mails share type E but are told apart by column, so each keeps its own old
    // value: 5 and 6 for the first, 7 and 8 for the second.
    QCOMPARE(prova.storia(), u"1SVIA ROMA 1 2S2026-03-01VIA ROMA 1 3S2026-03-01VIA PO 2 4A2026-03-01VIA ALPI 3 "
                             "5Ea@a.it 6E2026-03-01c@c.it 7Eb@b.it 8E2026-03-01d@d.it"_s);
}

void TestRecapiti::storiaCancellataERinumerata()
{
    Prova prova;
    for (const QString &tipo : {u"S"_s, u"E"_s, u"R"_s, u"A"_s})
        StoricoRecapiti::aggiungi(prova.db, prova.membro,
                                  {{u"tipo"_s, tipo}, {u"dt_cambio"_s, QDate(2026, 1, 2)}, {u"ds_ind"_s, u"-"_s}});
    Pilota finestra(prova.sessione, u"address", {.cdMatr = prova.membro});
    // Four entries were added, but the e-mail one is not shown here.
    QCOMPARE(finestra.righe(u"dbgElenco"), 3);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdElimina0");
    // The first entry is gone and the others move up from 2, 3, 4 to 1, 2, 3.
    QCOMPARE(prova.storia(), u"1E2026-01-02- 2R2026-01-02- 3A2026-01-02-"_s);
    prova.dialogo.rispondi(Risposta::Si);
    // Takes all the addresses left in one go, with a single question.
    finestra.premi(u"cmdElimina1");
    QCOMPARE(prova.storia(), u"1E2026-01-02-"_s); // e-mail is another list
    prova.dialogo.detti();
    // With no address left there is no question, only a message; the remaining e-mail does not
    // count.
    finestra.premi(u"cmdElimina1");
    QCOMPARE(prova.dialogo.detti(),
             QStringList{u"Attualmente non è possibile selezionare nessuna variazione di indirizzo!"_s});
}

void TestRecapiti::statoPecSconosciuto()
{
    // No entry of the list stands for 7, so the bare number has to appear in the question about
    // changes.
    Prova prova({{u"cd_ini_pec"_s, 7}});
    Pilota finestra = prova.apri();
    finestra.premi(u"modi");
    finestra.scegli(u"cmbCdINIPEC", u"PEC non inviata");
    prova.dialogo.rispondi(Risposta::Si);
    // Escape goes the same way as closing and must ask first. The preset answer is no, so a hasty
    // Enter loses nothing.
    finestra.tasto(Qt::Key_Escape);
    QVERIFY(prova.dialogo.detti().value(0).contains(u"sostituito [7] con [PEC non inviata]"));
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
}

PROVA(TestRecapiti)
#include "test_contacts.moc"
