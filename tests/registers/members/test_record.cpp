#include "platform/database/locks.h"
#include "platform/database/row_update.h"
#include "registers/common/status/status_engine.h"
#include "registers/members/record/record.h"
#include "support/driver.h"
#include "support/member_life.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestScheda : public QObject
{
    Q_OBJECT

private slots:
    void ilNumeroSiCorreggeOvunqueStia();
    void laCategoriaSegueLaSezione();
    void laDataSegueLEvento_data();
    void laDataSegueLEvento();
    void laDataDiDueEventi();
    void laDeliberaConLAnnoSbagliato();
    void controlliDellaFinestra();
    void salvaSoloCioCheCambia();
    void codiceDiUnAltroEDecesso();
    void leScelteRestanoAncheAnnullando();
    void ilSecondoSaChiLoStaModificando();
    void chiVedeSoltantoNonModifica();
    void gliAttestatiDellEdizione();
    void loStatoDellaCassaECheSiVede_data();
    void loStatoDellaCassaECheSiVede();
    void altraSezioneAltroNumero();
    void laSezioneColTitoloInserito_data();
    void laSezioneColTitoloInserito();
    void intantoInDueSezioni();
};

namespace {

struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s)
        : RegistroProva(edizione),
          membro(iscritto(u"ROSSI"_s, u"ANNA"_s,
                          {{u"cd_fiscale"_s, u"RSSNNA70A41A944X"_s},
                           {u"dt_nascita"_s, QDate(1970, 1, 1)},
                           {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                           {u"cd_sg_prov_nascita"_s, u"BO"_s},
                           {u"cd_sesso"_s, u"F"_s}}))
    {
    }
    Record scheda() { return *SchedaIscritto::leggi(db, membro); }
    QString valore(const QString &sql) { return db.valore(sql).toString(); }
    Pilota apri() { return Pilota(sessione, u"frm01", {.cdMatr = membro}); }
    int membro;
};

} // namespace

void TestScheda::ilNumeroSiCorreggeOvunqueStia()
{
    Prova prova;
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}});
    prova.iscritto(u"VERDI"_s, u"EVA"_s, {{u"nr_collegio"_s, 8}, {u"nr_albo"_s, 2}});
    // An older number of his stays in his history.
    prova.db.eseguiTutti(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, nr_albo, nr_collegio) "
        "VALUES (1, 'AL', 'CA', 1, 55);"
        "INSERT INTO tb_domande_rag (nr_protocollo, cd_matr, nr_collegio) VALUES ('12', 1, 101), "
        "('13', 2, 101);"
        "INSERT INTO praticante (cd_matr, cd_classe_prof, cd_matr_prof) VALUES (1, 'C', 1), (2, 'C', 2);"
        "UPDATE collegio_provinciale SET cd_matr_pres = 2, cd_matr_seg = 1, seg_cognome = 'ROSSI'"_s);
    Record letto = prova.scheda();
    const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
    QCOMPARE(posizione.numero, 101);
    QVERIFY_THROWS_EXCEPTION(Errore, SchedaIscritto::salva(prova.sessione, letto, posizione, {{}, 7, posizione.data}));

    // A suspension recorded meanwhile is not written over.
    prova.db.esegui(u"UPDATE stato_attuale SET cd_mot_evento_al = 'SO' WHERE cd_matr = 1"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, SchedaIscritto::salva(prova.sessione, letto, posizione, {{}, 8, posizione.data}));
    prova.db.esegui(u"UPDATE stato_attuale SET cd_mot_evento_al = 'IS' WHERE cd_matr = 1"_s);

    SchedaIscritto::salva(prova.sessione, letto, posizione,
                          {{{u"ds_cognome"_s, u"ROSSETTI"_s}}, 8, posizione.data}); // 8 is free on his register
    QCOMPARE(letto.intero(u"nr_collegio"), 8);
    QCOMPARE(SchedaIscritto::posizione(prova.sessione, letto).numero, 8);
    QCOMPARE(
        prova.valore(u"SELECT MIN(nr_collegio) || ',' || MAX(nr_collegio) FROM status_ragioniere WHERE cd_matr = 1"_s),
        u"8,55"_s);
    QCOMPARE(prova.valore(u"SELECT group_concat(nr_collegio) FROM tb_domande_rag"_s), u"8,101"_s);
    QCOMPARE(prova.valore(u"SELECT group_concat(ds_cognome_prof || cd_nr_collegio) FROM praticante"_s), u"ROSSETTI8"_s);
    QCOMPARE(prova.valore(u"SELECT fl_web FROM ragioniere WHERE cd_matr = 1"_s), u"1"_s);
    QCOMPARE(
        prova.valore(u"SELECT seg_nome || seg_cognome || COALESCE(ds_cognome_pres, '') FROM collegio_provinciale"_s),
        u"ANNAROSSETTI"_s); // she signs
}

// A journalist put right from section B to A pays the fee of the professionisti.
void TestScheda::laCategoriaSegueLaSezione()
{
    Prova prova(u"NEBROVA"_s);
    prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'B', nr_sezione = 4, cd_categoria = 2"_s);
    Record letto = prova.scheda();
    const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
    SchedaIscritto::salva(prova.sessione, letto, posizione,
                          {{}, posizione.numero, posizione.data, SchedaIscritto::NumeroSezione{u"A"_s, 1}});
    QCOMPARE(prova.scheda().intero(u"cd_categoria"), 1);
}

void TestScheda::laDataSegueLEvento_data()
{
    QTest::addColumn<QString>("tipo");
    QTest::addColumn<QString>("motivo");
    QTest::addColumn<bool>("elenco");
    QTest::addColumn<QString>("evento"); // dt_evento, dt_dec_canc
    QTest::addColumn<QString>("iscrizioni"); // dt_iscrizione, dt_iscrizione_elenco
    const QString nuova = u"2020-02-03"_s;
    QTest::newRow("registered") << u"IS"_s << u"IS"_s << false << nuova + u" -"_s << nuova + u" -"_s;
    QTest::newRow("on the Elenco Speciale") << u"IS"_s << u"IS"_s << true << nuova + u" -"_s << nuova + u' ' + nuova;
    QTest::newRow("back from a suspension") << u"IS"_s << u"RS"_s << false << nuova + u" -"_s << u"2010-05-12 -"_s;
    QTest::newRow("suspended") << u"IS"_s << u"SO"_s << false << nuova + u' ' + nuova << u"2010-05-12 -"_s;
    QTest::newRow("cancelled") << u"CA"_s << u"RI"_s << false << nuova + u' ' + nuova << u"2010-05-12 -"_s;
}

void TestScheda::laDataSegueLEvento()
{
    QFETCH(QString, tipo);
    QFETCH(QString, motivo);
    QFETCH(bool, elenco);
    QFETCH(QString, evento);
    QFETCH(QString, iscrizioni);
    Prova prova;
    const bool conDecorrenza = motivo == u"SO" || tipo == u"CA";
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = ?"_s, elenco);
    prova.db.esegui(u"UPDATE stato_attuale SET fl_iscritto_elenco = ?, cd_tip_evento_al = ?, cd_mot_evento_al = ?, "
                    "dt_evento_al = '2019-01-31', dt_evento_el = '2019-01-31'"_s,
                    elenco, tipo, motivo);
    // The day of the decision is another than the one from which it counts.
    prova.db.esegui(u"UPDATE status_ragioniere SET cd_evento = ?, cd_tip_evento = ?, cd_mot_evento = ?, dt_evento = ?, "
                    "dt_dec_canc = ?"_s,
                    elenco ? u"EL"_s : u"AL"_s, tipo, motivo, conDecorrenza ? u"2019-01-10"_s : u"2019-01-31"_s,
                    conDecorrenza ? QVariant(u"2019-01-31"_s) : QVariant());
    Record letto = prova.scheda();
    const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
    SchedaIscritto::salva(prova.sessione, letto, posizione, {{}, posizione.numero, QDate(2020, 2, 3)});
    QCOMPARE(prova.valore(u"SELECT dt_evento || ' ' || COALESCE(dt_dec_canc, '-') FROM status_ragioniere"_s), evento);
    QCOMPARE(prova.valore(u"SELECT dt_iscrizione || ' ' || COALESCE(dt_iscrizione_elenco, '-') FROM ragioniere"_s),
             iscrizioni);
    QCOMPARE(SchedaIscritto::posizione(prova.sessione, letto).data, QDate(2020, 2, 3));
}

// Where the state comes from two events, or from none of its own.
void TestScheda::laDataDiDueEventi()
{
    Prova prova;
    const auto scrivi = [&](const QStringList &eventi) {
        prova.db.esegui(u"DELETE FROM status_ragioniere"_s);
        for (const QString &evento : eventi)
            scriviEvento(prova.db, 1, evento);
        clsStatus(prova.sessione).ricostruisci();
    };
    const auto correggi = [&](QDate giorno) {
        Record letto = prova.scheda();
        const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
        try {
            SchedaIscritto::salva(prova.sessione, letto, posizione, {{}, posizione.numero, giorno});
        } catch (const Rifiuto &) {
            return u"refused"_s;
        }
        return prova.valore(u"SELECT group_concat(cd_evento || cd_tip_evento || ' ' || COALESCE(dt_fine_sosp, "
                            "dt_dec_canc, dt_evento), ', ') FROM status_ragioniere"_s);
    };
    const QString iscrizione = u"AL IS IS 2010-05-12"_s;
    scrivi({iscrizione, u"AL CA TE 2015-01-01 2015-01-01"_s, u"EL IS TA 2015-01-01"_s});
    QCOMPARE(correggi({2015, 2, 1}), u"ALIS 2010-05-12, ALCA 2015-02-01, ELIS 2015-02-01"_s);
    QCOMPARE(prova.valore(u"SELECT dt_anzianita FROM ragioniere"_s), u"2015-02-01"_s);
    QCOMPARE(correggi({2010, 5, 11}), u"refused"_s); // he was not on the Ravi yet
    QCOMPARE(correggi(prova.dialogo.oggi().addDays(1)), u"refused"_s); // he has the Elenco's number already
    scrivi({iscrizione, u"AL CA TE 2015-01-01 2015-01-01"_s, u"EL IS TA 2015-01-01"_s,
            u"EL CA RI 2018-01-01 2018-01-01"_s}); // he is shown as he left the last register
    QCOMPARE(correggi({2018, 3, 1}), u"ALIS 2010-05-12, ALCA 2015-01-01, ELIS 2015-01-01, ELCA 2018-03-01"_s);
    scrivi({iscrizione, u"AL IS SO 2015-01-01 2015-01-01 2015-06-30 1"_s}); // it has run out by itself
    QCOMPARE(correggi({2015, 8, 1}), u"ALIS 2010-05-12, ALIS 2015-07-31"_s);
    QCOMPARE(correggi({2014, 12, 31}), u"refused"_s);
    scrivi({u"EL IS IS 2010-05-12"_s, u"EL CA RI 2015-01-01 2015-01-01"_s});
    QCOMPARE(correggi({2015, 2, 1}), u"ELIS 2010-05-12, ELCA 2015-02-01"_s);
    scrivi({u"AL IS IS 2999-05-12"_s}); // a mistyped year
    QCOMPARE(correggi({2010, 5, 12}), u"ALIS 2010-05-12"_s);
    scrivi({u"EL IS IS 2999-05-12"_s});
    QCOMPARE(correggi({2010, 5, 12}), u"ELIS 2010-05-12"_s);
}

void TestScheda::laDeliberaConLAnnoSbagliato()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"DELETE FROM status_ragioniere;"
        "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, nr_protocollo) "
        "VALUES (1, 'AL', 'IS', 'IS', '2062-03-10', '5');"
        "INSERT INTO tb_domande_rag (cd_matr, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, nr_protocollo, "
        "dt_istruttoria, dt_protocollo) VALUES (1, 'AL', 'IS', 'IS', '5', '2062-03-10', '2026-02-01');"
        "UPDATE ragioniere SET dt_iscrizione = '2062-03-10', dt_prima_iscrizione = '2062-03-10'"_s);
    clsStatus(prova.sessione).ricostruisci();
    const auto correggi = [&](QDate giorno) {
        Record letto = prova.scheda();
        const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
        SchedaIscritto::salva(prova.sessione, letto, posizione, {{}, posizione.numero, giorno});
        return prova.valore(u"SELECT dt_iscrizione || ' ' || dt_prima_iscrizione || ' ' || dt_istruttoria "
                            "FROM ragioniere JOIN tb_domande_rag USING (cd_matr)"_s);
    };
    QCOMPARE(correggi({2026, 3, 10}), u"2026-03-10 2026-03-10 2026-03-10"_s);
    prova.db.esegui(u"UPDATE ragioniere SET dt_prima_iscrizione = '2001-02-03'"_s); // in another town
    QCOMPARE(correggi({2026, 3, 9}), u"2026-03-09 2001-02-03 2026-03-09"_s);
}

void TestScheda::controlliDellaFinestra()
{
    Prova prova;
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}});
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    const auto rifiuta = [&](const QString &nome, const QString &scritto, const QString &messaggio) {
        const QString prima = finestra.testo(nome);
        finestra.scrivi(nome, scritto);
        prova.dialogo.detti(); // what leaving the box may say
        finestra.premi(u"AccettaMod");
        const bool detto = prova.dialogo.detti() == QStringList{messaggio};
        finestra.scrivi(nome, prima);
        return detto;
    };
    QVERIFY(rifiuta(u"pnascita"_s, {}, u"E' necessario digitare la data di nascita !"_s));
    QVERIFY(rifiuta(u"pnascita"_s, u"31/02/1970"_s, u"Data non valida !\nCampo: Data nascita"_s));
    QVERIFY(rifiuta(u"codfisc"_s, {}, u"Occorre digitare il codice fiscale!"_s));
    QVERIFY(rifiuta(u"iscr"_s, {}, u"Occorre digitare il n° di iscrizione !"_s));
    QVERIFY(rifiuta(u"iscr"_s, u"7"_s, u"Il n° di iscrizione è già presente nell'albo !"_s));
    QVERIFY(rifiuta(u"discr"_s, u"31/02/2026"_s, u"Data di iscrizione non valida !"_s));

    // A tax code that is too short doesn't stay.
    finestra.scrivi(u"codfisc", u"rssnna70a41a944");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Codice fiscale non corretto!"_s});
    QCOMPARE(finestra.testo(u"codfisc"), QString());
}

void TestScheda::salvaSoloCioCheCambia()
{
    Prova prova;
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    finestra.scrivi(u"cognac", u"o'brien \"50%\" _["_s);
    // Meanwhile a procedure and another window write other columns, and somebody else the same one.
    prova.db.esegui(u"UPDATE ragioniere SET cd_partita_iva = '01234567890', ds_cognome_acq = 'ALTRUI'"_s);
    finestra.premi(u"AccettaMod");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"«ALTRUI»"_s));
    QCOMPARE(prova.scheda().testo(u"ds_cognome_acq"), u"ALTRUI"_s);
    finestra.premi(u"AccettaMod");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Modifiche correttamente eseguite"_s});
    QCOMPARE(prova.scheda().testo(u"ds_cognome_acq"), u"O'BRIEN \"50%\" _["_s);
    QCOMPARE(prova.scheda().testo(u"cd_partita_iva"), u"01234567890"_s);
    QVERIFY(!finestra.attivo(u"AccettaMod"));
}

void TestScheda::codiceDiUnAltroEDecesso()
{
    Prova prova;
    prova.iscritto(u"ROSSI'"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSSNNA70A41A944X"_s}});
    prova.db.esegui(u"UPDATE ragioniere SET cd_fiscale = '' WHERE cd_matr = ?"_s, prova.membro);
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    finestra.scrivi(u"codfisc", u"RSSNNA70A41A944X");
    finestra.spunta(u"flagdecesso");
    finestra.scrivi(u"idecesso", u"10/03/2026");
    prova.dialogo.rispondi(Risposta::Annulla);
    finestra.premi(u"AccettaMod");
    const QString giaPresente = u"Codice fiscale già presente in archivio ! Continuare ?"_s;
    QCOMPARE(prova.dialogo.detti(), QStringList{giaPresente});
    QCOMPARE(prova.dialogo.predefinita(), Risposta::Annulla);
    prova.dialogo.rispondi(Risposta::Ok);
    finestra.premi(u"AccettaMod");
    QCOMPARE(
        prova.dialogo.detti(),
        QStringList({giaPresente, u"Modifiche correttamente eseguite"_s,
                     u"Per ROSSI ANNA la cancellazione per decesso è ancora da deliberare. La domanda si inserisce "
                     "in «Pratiche - Ravi»."_s}));

    // The application is there already, on either register.
    for (const QString &domanda : {u"1, cd_domanda_elenco = 0"_s, u"0, cd_domanda_elenco = 1"_s}) {
        prova.db.esegui(u"UPDATE ragioniere SET fl_decesso = 'N', cd_domanda = %1 WHERE cd_matr = ?"_s.arg(domanda),
                        prova.membro);
        Pilota riaperta = prova.apri();
        riaperta.premi(u"infana");
        riaperta.spunta(u"flagdecesso");
        riaperta.premi(u"AccettaMod");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Modifiche correttamente eseguite"_s});
    }
}

void TestScheda::leScelteRestanoAncheAnnullando()
{
    Prova prova;
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    finestra.scegli(u"sta_civil", finestra.voci(u"sta_civil").first());
    finestra.premi(u"isesso");
    finestra.scrivi(u"cogno", u"X");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.tasto(Qt::Key_Escape); // leaves the changes, not yet the window
    QVERIFY(finestra.aperta());
    QCOMPARE(prova.scheda().intero(u"cd_stato_civ"), 1);
    QCOMPARE(prova.scheda().testo(u"cd_sesso"), u"M"_s);
    QCOMPARE(prova.scheda().testo(u"ds_cognome"), u"ROSSI"_s);
    QCOMPARE(finestra.testo(u"cogno"), u"ROSSI"_s);
    finestra.tasto(Qt::Key_Escape);
    QVERIFY(!finestra.aperta());
}

// Two workstations on one register: whoever comes second is told at once, in every window of the member.
void TestScheda::ilSecondoSaChiLoStaModificando()
{
    Prova prova;
    Database altrove(prova.db.percorso());
    altrove.impostaPostazione({u"ANNA"_s, u"SEGRETERIA1"_s});
    const std::pair<QString, QString> finestre[]{{u"frm01"_s, u"infana"_s}, {u"frm15"_s, u"modi"_s}};
    for (const auto &[nome, voce] : finestre) {
        auto blocco = std::make_optional<BloccoRecord>(altrove, u"ragioniere"_s, prova.membro);
        Pilota finestra(prova.sessione, nome, {.cdMatr = prova.membro});
        finestra.premi(voce);
        QVERIFY(prova.dialogo.detti().value(0).contains(u"dall'utente ANNA sulla macchina SEGRETERIA1"_s));
        QVERIFY(finestra.attivo(voce));
        blocco.reset();
        finestra.premi(voce);
        QCOMPARE(prova.dialogo.detti(), QStringList());
        QVERIFY_THROWS_EXCEPTION(RecordInUso, BloccoRecord(altrove, u"ragioniere"_s, prova.membro));
    }
}

void TestScheda::chiVedeSoltantoNonModifica()
{
    Prova prova;
    prova.sessione.utente.livello = u"3"_s;
    QVERIFY(!prova.apri().attivo(u"infana"));
}

// The dues and the prints read the code by the edition's own list.
// Each edition reads one table of certificates: they must not be entered into the other.
void TestScheda::gliAttestatiDellEdizione()
{
    for (const auto &[edizione, dichiarati] : {std::pair(u"LUMERADO"_s, 1), {u"SOLVARIS"_s, 0}}) {
        Prova prova(edizione);
        const Controfigura semplici(u"frmAttFreqDich");
        const Controfigura corsi(u"frmAttFreqArch");
        prova.apri().premi(u"cmdAttFreq");
        QCOMPARE(semplici.aperture(), dichiarati);
        QCOMPARE(corsi.aperture(), 1 - dichiarati);
    }
}

void TestScheda::loStatoDellaCassaECheSiVede_data()
{
    QTest::addColumn<int>("codice");
    QTest::newRow("TESSAVORNE") << 2;
    QTest::newRow("FALCORIN") << 2;
    QTest::newRow("NEBROVA") << 1;
}

// What the list shows is stored with the record: the file for the tax registry goes by the column.
void TestScheda::loStatoDellaCassaECheSiVede()
{
    Prova prova(QString::fromLatin1(QTest::currentDataTag()));
    const int altro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.esegui(u"UPDATE ragioniere SET iscr_eppi = NULL"_s);
    Pilota finestra = prova.apri();
    QCOMPARE(finestra.testo(u"cmbIscrEppi"), u"Non iscritto"_s);
    finestra.premi(u"infana");
    finestra.premi(u"AccettaMod"); // asks for no change of state
    QTEST(prova.scheda().intero(u"iscr_eppi"), "codice");
    QVERIFY(SchedaIscritto::leggi(prova.db, altro)->nullo(u"iscr_eppi"));

    // One of before that the list no longer has stays.
    prova.db.esegui(u"UPDATE ragioniere SET iscr_eppi = NULL, iscr_cassa_prev = '1'"_s);
    finestra.premi(u"infana");
    finestra.premi(u"AccettaMod");
    QVERIFY(prova.scheda().nullo(u"iscr_eppi"));
}

// Where each has numbers of its own; he was registered in A, which the windows propose.
void TestScheda::altraSezioneAltroNumero()
{
    Prova prova(u"NEBROVA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 1}});
    prova.db.eseguiTutti(u"UPDATE ragioniere SET \"Set\" = 'A', nr_sezione = 4 WHERE cd_matr = 1;"
                         "UPDATE status_ragioniere SET \"Set\" = r.\"Set\", nr_sezione = r.nr_sezione "
                         "FROM ragioniere r WHERE r.cd_matr = status_ragioniere.cd_matr"_s);
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    finestra.scegli(u"sezione", u"B");
    QCOMPARE(finestra.testo(u"nrsezione"), u"2"_s);
    finestra.scegli(u"sezione", u"A");
    QCOMPARE(finestra.testo(u"nrsezione"), u"4"_s);
    finestra.scegli(u"sezione", u"B");
    finestra.premi(u"AccettaMod");
    QCOMPARE(prova.scheda().testo(u"Set") + prova.scheda().testo(u"nr_sezione"), u"B2"_s);
}

void TestScheda::laSezioneColTitoloInserito_data()
{
    QTest::addColumn<QString>("scheda"); // section, number in it, second section
    QTest::addColumn<QString>("settori");
    QTest::addColumn<QString>("corretta"); // empty: the box is closed
    QTest::newRow("CARVENTI") << u"'A', 4, NULL"_s << u"A-"_s << u"B odontoiatra"_s;
    QTest::newRow("NEBROVA") << u"'A', 4, NULL"_s << u"A-"_s << u"B giornalista pubblicista"_s;
    QTest::newRow("NEBROVA without a number") << u"'A', NULL, ''"_s << u"A-"_s << u"B giornalista pubblicista"_s;
    QTest::newRow("GALDRONE") << u"'A', 4, NULL"_s << u"A-"_s << u"B professionista iunior"_s;
    QTest::newRow("CARVENTI in two") << u"'A', 4, NULL"_s << u"A- B-"_s << QString();
    QTest::newRow("NEBROVA in two") << u"'A', 4, 'B'"_s << u"A-"_s << QString(); // only his events say so
    QTest::newRow("FALCORIN") << u"'A', 4, NULL"_s << u"Aa"_s << QString();
}

// Registered in the wrong section from the beginning.
void TestScheda::laSezioneColTitoloInserito()
{
    QFETCH(QString, scheda);
    QFETCH(QString, settori);
    QFETCH(QString, corretta);
    Prova prova(QString::fromLatin1(QTest::currentDataTag()).section(u' ', 0, 0));
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 1}});
    prova.db.esegui(u"UPDATE ragioniere SET (\"Set\", nr_sezione, SetBis) = (%1) WHERE cd_matr = 1"_s.arg(scheda));
    prova.db.eseguiTutti(u"UPDATE status_ragioniere SET \"Set\" = r.\"Set\", nr_sezione = r.nr_sezione "
                         "FROM ragioniere r WHERE r.cd_matr = status_ragioniere.cd_matr;"
                         "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                         "\"Set\", nr_sezione) VALUES (1, 'EL', 'IS', 'TA', '2026-05-01', 'A', 9);" // decided already
                         "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (2, 'A', '-')"_s); // another's
    for (const QString &settore : settori.split(u' '))
        prova.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, ?, ?)"_s, settore.left(1),
                        settore.mid(1));
    Pilota finestra = prova.apri();
    finestra.premi(u"infana");
    QCOMPARE(finestra.attivo(u"sezione"), !corretta.isEmpty());
    if (corretta.isEmpty())
        return;
    const auto sua = [&] { return prova.scheda().testo(u"Set") + prova.scheda().testo(u"nr_sezione"); };
    const QString prima = sua();
    finestra.scegli(u"sezione", u"B");
    for (const Risposta risposta : {Risposta::No, Risposta::Si}) {
        QCOMPARE(sua(), prima);
        prova.dialogo.rispondi(risposta);
        finestra.premi(u"AccettaMod");
        QCOMPARE(prova.dialogo.detti().first(),
                 u"ROSSI ANNA risulterà nella sezione B fin dall'iscrizione, non da oggi. Confermi?"_s);
        QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    }
    QCOMPARE(sua(), u"B2"_s);
    QCOMPARE(prova.scheda().testo(u"Settori"), corretta);
    QCOMPARE(prova.valore(u"SELECT group_concat(cd_matr || Sezione) FROM Settori_Rag"_s), u"2A,1B"_s);
    QCOMPARE(prova.valore(u"SELECT group_concat(\"Set\" || nr_sezione) FROM status_ragioniere WHERE cd_matr = 1"_s),
             u"B2,B2"_s);
}

// Another workstation registers him as a dentist, too, while this one makes the doctor one.
void TestScheda::intantoInDueSezioni()
{
    Prova prova(u"CARVENTI"_s);
    prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'A', nr_sezione = 4"_s);
    Record letto = prova.scheda();
    const auto posizione = SchedaIscritto::posizione(prova.sessione, letto);
    prova.db.esegui(u"UPDATE ragioniere SET SetBis = 'B', nr_sezioneBis = 1"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, SchedaIscritto::salva(prova.sessione, letto, posizione,
                                                           {{}, posizione.numero, posizione.data, {{u"B"_s, 1}}}));
}

PROVA(TestScheda)
#include "test_record.moc"
