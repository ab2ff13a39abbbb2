#include "core/notices.h"
#include "core/setting_names.h"
#include "fees/common/dues.h"
#include "letters/engine/letters.h"
#include "letters/engine/standing.h"
#include "platform/values/files.h"
#include "registers/common/status/traineeship.h"
#include "registers/procedures/applications.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/history.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/expiries.h"
#include "registers/trainee_procedures/follow_up/checks.h"
#include "registers/trainees/trainee_fixture.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "ui/grid.h"

class TestVitaPraticante : public QObject
{
    Q_OBJECT

private slots:
    void dallaDomandaAllaNotifica();
    void laChiaveNuovaArrivaOvunque();
    void accessoDirettoEdEliminazione();
    void domandeInsieme();
    void elencoSuperato();
    void solaLettura();
    void sollecito();
    void interruzioneERipresa();
    void pausaVecchiaDuranteUnAltra();
    void pauseDiSeguito();
    void sospensioneEFine();
    void chiHaFinitoOLasciato();
    void attestatiEControlli();
    void certificatiScaduti();
    void stampaDelleDomande();
    void campiDellaLettera();
};

namespace {

struct Ufficio : RegistroPraticanti
{
    using RegistroPraticanti::RegistroPraticanti;

    void oggi(const char *testo) { dialogo.impostaAdesso({giorno(testo), QTime(9, 5, 7)}); }
    // The rows of a query, their columns between blanks.
    QString righe(const QString &sql)
    {
        QStringList tutte;
        for (const Record &riga : db.tutte(sql))
            tutte << QVariant(riga.valori()).toStringList().join(u' ').trimmed();
        return tutte.join(u"; ");
    }
    qint64 domanda(const QString &numero, bool diretto = false, bool trasferito = false)
    {
        DomandePrat::SalvaDomandaIscrizione(
            db,
            {{{u"ds_cognome"_s, u"N"_s + numero}},
             {{u"nr_protocollo"_s, numero}, {u"cd_data_pres"_s, giorno("5/1/2024")}, {u"fl_prov"_s, trasferito}}},
            diretto);
        return db.valore(u"SELECT MAX(rowid) FROM tb_domande_prat"_s).toLongLong();
    }
    QString lettera() { return DocumentoWord(dialogo.documenti().value(0)).testo(); }
};

QString rifiuto(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const Errore &errore) {
        return QString::fromUtf8(errore.what());
    }
    return {};
}

QString testoStampato(const DocumentoStampa &pagine)
{
    const QTemporaryDir cartella;
    pagine.salvaPdf(cartella.filePath(u"stampa.pdf"_s));
    return testoDelPdf(leggiFile(cartella.filePath(u"stampa.pdf"_s)));
}

void compila(Pilota &finestra, std::initializer_list<std::pair<const char16_t *, QStringView>> campi)
{
    for (const auto &[nome, testo] : campi)
        finestra.scrivi(nome, testo);
}

} // namespace

void TestVitaPraticante::dallaDomandaAllaNotifica()
{
    Ufficio u;
    u.praticante(7, u"VERDI"_s);
    u.db.eseguiTutti(
        u"INSERT INTO istituti (istituto) VALUES ('ITIS'); INSERT INTO tribunale (codice_trib, ds_tribunale) "
        "VALUES (9999, 'PROVA'); INSERT INTO tb_domande_prat (nr_protocollo, dt_protocollo) "
        "VALUES ('1', '2024-01-10'), ('2', '2023-12-20')"_s);
    Pilota menu(u.sessione, u"pratistr");
    menu.quandoSiApre(u"domprat", [&](Pilota &domanda) {
        compila(domanda, {{u"icognome", u"d'amico"},
                          {u"inome", u"anna"},
                          {u"cittanas", u"BOLOGNA"},
                          {u"provnas", u"BO"},
                          {u"datanascita", u"01/02/2000"},
                          {u"nazione", u"ITA"},
                          {u"viares", u"VIA PO 1"},
                          {u"cittares", u"IMOLA"},
                          {u"provres", u"BO"},
                          {u"capres", u"40026"},
                          {u"datainvio", u"15/01/2024"},
                          {u"dataprot", u"16/01/2024"},
                          {u"numproto", u"1"}});
        domanda.scegli(u"sesso", u"F");
        domanda.premi(u"cmdCalcola");
        domanda.premi(u"conferma");
        domanda.scegli(u"ctribunale", u"PROVA");
        domanda.premi(u"conferma");
        domanda.scrivi(u"numproto", u"2");
        domanda.spunta(u"allegato6");
        domanda.spunta(u"allegato0");
        domanda.premi(u"conferma");
        domanda.scegli(u"cmbTitoloStudio", u"ITIS");
        domanda.premi(u"conferma");
    });
    menu.premi(u"domiscr");
    QCOMPARE(u.dialogo.detti(),
             QStringList({u"Occorre inserire il tribunale!"_s, u"Numero di protocollo già assegnato!"_s,
                          u"Specificare l'istituto dove si ha conseguito il titolo di studio !"_s,
                          u"Operazione correttamente eseguita"_s}));
    const QString documenti =
        u"SELECT nr_collegio, cd_allegato0, cd_allegato2, cd_allegato8 FROM tb_domande_prat WHERE nr_collegio < 0"_s;
    QCOMPARE(u.righe(documenti), u"-1 0 1 1");

    menu.quandoSiApre(u"selpistr", [&](Pilota &elenco) {
        elenco.quandoSiApre(u"domprat", [&](Pilota &domanda) {
            QVERIFY(domanda.spuntato(u"allegato0") && !domanda.spuntato(u"allegato2") && !domanda.attivo(u"numproto"));
            QVERIFY(!domanda.attivo(u"cmbRequisiti")); // he doesn't go straight to the exam
            domanda.spunta(u"allegato8");
            domanda.premi(u"conferma");
        });
        elenco.apriRiga(u"GrTable", 0);
    });
    menu.premi(u"modifpra");
    QCOMPARE(u.righe(documenti), u"-1 0 1 0");

    menu.quandoSiApre(u"selpistr", [&](Pilota &elenco) {
        elenco.quandoSiApre(u"istrprat", [&](Pilota &delibera) {
            QCOMPARE(delibera.testo(u"numalbo"), u"8");
            compila(delibera, {{u"delibera", u"05/02/2024"}, {u"decorrenza", u"10/02/2024"}, {u"numalbo", u"7"}});
            for (const Risposta risposta : {Risposta::Si, Risposta::No, Risposta::Si})
                u.dialogo.rispondi(risposta);
            delibera.premi(u"conferma");
            QVERIFY(u.dialogo.detti().last().contains(u"gia' presente"));
            delibera.scrivi(u"numalbo", u"120");
            delibera.premi(u"conferma");
            QVERIFY(u.dialogo.detti().last().startsWith(u"Il primo numero di iscrizione libero è 8."));
            delibera.premi(u"conferma");
        });
        elenco.apriRiga(u"GrTable", 0);
    });
    menu.premi(u"iscralbo");
    QCOMPARE(
        u.righe(u"SELECT cd_stato_corr, cd_domanda, dt_iscrizione, dt_scadenza_relazione, st_istruttoria, s.dt_evento, "
                "a.dt_evento, allegato_0, allegato_1, allegato_2, fine_gestione FROM praticante JOIN tb_domande_prat d "
                "ON d.nr_collegio = 120 JOIN status_praticante s USING (cd_matr) JOIN stato_attuale_prat a "
                "USING (cd_matr) JOIN allegati_prat USING (cd_matr) WHERE cd_matr = 120"_s),
        u"IS 0 2024-02-10 2024-06-30 IS 2024-02-05 2024-02-10 0 1 0 0");

    menu.quandoSiApre(u"selpistr", [&](Pilota &elenco) {
        elenco.quandoSiApre(u"frm10", [](Pilota &notifica) {
            notifica.quandoSiApre(u"frmStampaLettere", [](Pilota &lettere) { lettere.premi(u"cmdStampa"); });
            notifica.premi(u"stampa");
        });
        elenco.apriRiga(u"GrTable", 0);
        QCOMPARE(elenco.righe(u"GrTable"), 0);
        elenco.premi(u"ButRicerca"); // to print it again
        QCOMPARE(elenco.righe(u"GrTable"), 1);
    });
    menu.premi(u"stampnot");
    const QString lettera = u.lettera();
    QVERIFY2(lettera.contains(u"ANNA D'AMICO") && lettera.contains(u"decorrenza dal 10/02/2024"), qPrintable(lettera));

    Controfigura scelta(u"RicPrat", Passaggio{.cdMatr = 120, .confermato = true});
    Pilota uscita(u.sessione, u"domprat", {.operazione = u"CA"_s});
    uscita.premi(u"Ricerca");
    compila(uscita, {{u"datainvio", u"01/03/2024"}, {u"dataprot", u"02/03/2024"}, {u"numproto", u"3"}});
    uscita.premi(u"conferma");
    const qint64 riga = u.db.valore(u"SELECT rowid FROM tb_domande_prat WHERE cd_mot_evento = 'RI'"_s).toLongLong();
    const auto cancella = [&] {
        DomandePrat::DeliberaCancellazione(u.sessione, riga, giorno("5/3/2024"), giorno("6/3/2024"));
    };
    Quote::inserisci(u.db,
                     Quote::Dovuta{.classe = u"P"_s, .cdMatr = 120, .anno = 2025, .importo = Euro::daCentesimi(6000)});
    Pilota delibera(u.sessione, u"istrprat", {.riga = riga});
    compila(delibera, {{u"delibera", u"05/03/2024"}, {u"decorrenza", u"06/03/2024"}});
    delibera.premi(u"conferma");
    QVERIFY(u.dialogo.detti().last().contains(u"2025: € 60,00"));
    QCOMPARE(rifiuto(cancella), u"La domanda è già stata deliberata!");
    QCOMPARE(u.righe(u"SELECT cd_prg, cd_tip_evento FROM status_praticante WHERE cd_matr = 120"_s), u"1 IS; 2 CA");
}

void TestVitaPraticante::laChiaveNuovaArrivaOvunque()
{
    Ufficio u;
    u.praticante(45, u"ROSSI"_s, {{u"cd_stato_corr"_s, u"CA"_s}});
    u.db.eseguiTutti(
        u"INSERT INTO etichette_prenotate (cd_matr, classe) VALUES (45, 'C'), (45, 'P');"
        "INSERT INTO allegati_prat (cd_matr, dt_notifica_0, dt_consegna_0) VALUES (45, '2020-02-01', '2020-03-01');"
        "INSERT INTO tb_domande_prat (nr_protocollo, nr_collegio, cd_tipo_domanda, cd_mot_evento, st_istruttoria) "
        "VALUES ('1', 45, 'CA', 'RI', 'CA'), ('2', 45, 'IS', 'IS', 'DP');"
        "CREATE TEMP TRIGGER guasto BEFORE INSERT ON allegati_prat BEGIN SELECT RAISE(ABORT, 'no'); END"_s);
    const auto iscrivi = [&] {
        DomandePrat::DeliberaIscrizione(u.sessione, 2, 300, giorno("5/3/2024"), giorno("6/3/2024"));
    };
    const QString chiavi =
        u"SELECT classe, cd_matr FROM etichette_prenotate UNION ALL SELECT st_istruttoria, nr_collegio "
        "FROM tb_domande_prat UNION ALL SELECT cd_prg, cd_matr FROM status_praticante ORDER BY 1"_s;
    QVERIFY(!rifiuto(iscrivi).isEmpty());
    QCOMPARE(u.righe(chiavi), u"1 45; C 45; CA 45; DP 45; P 45");
    u.db.esegui(u"DROP TRIGGER guasto"_s);
    iscrivi();
    QCOMPARE(u.righe(chiavi), u"1 300; 2 300; C 45; CA 300; IS 300; P 300");
    QCOMPARE(u.righe(u"SELECT cd_matr, dt_notifica_0, dt_consegna_0 FROM allegati_prat"_s), u"300");
    QVERIFY(DomandePrat::notificabile(u.db, 2));
}

void TestVitaPraticante::accessoDirettoEdEliminazione()
{
    Ufficio u;
    const qint64 diretta = u.domanda(u"1"_s, true);
    for (const QVariant &requisito : {QVariant(1), QVariant()}) {
        u.db.esegui(u"UPDATE tb_domande_prat SET cd_requisito = ?"_s, requisito);
        Pilota modifica(u.sessione, u"domprat", {.operazione = u"MO"_s, .riga = diretta});
        QVERIFY(modifica.spuntato(u"chkAccessoDiretto"));
        QCOMPARE(modifica.attivo(u"cmbRequisiti"), !requisito.isNull());
    }
    DomandePrat::DeliberaAccessoEsame(u.sessione, diretta);
    DomandePrat::elimina(u.sessione, u.domanda(u"2"_s));
    QCOMPARE(u.righe(u"SELECT cd_matr, cd_stato_corr, dt_iscrizione, fine_gestione FROM praticante "
                     "LEFT JOIN allegati_prat USING (cd_matr)"_s),
             u"-1 NI 2024-01-05 1");
    const qint64 riga = u.domanda(u"3"_s);
    u.db.esegui(u"INSERT INTO prot_registrazione (anno, mese, id_prot, tipo, tipo_corrispondente, id_corrispondente) "
                "VALUES (2024, 0, 1, 'IN', 'P', -3)"_s);
    QVERIFY(rifiuto([&] { DomandePrat::elimina(u.sessione, riga); }).startsWith(u"Ci sono dei Protocolli"));
    QCOMPARE(u.righe(u"SELECT nr_protocollo FROM tb_domande_prat ORDER BY 1"_s), u"1; 3");
    DomandePrat::elimina(u.sessione, u.domanda(u"4"_s, false, true)); // who comes from another college stays
    QCOMPARE(u.righe(u"SELECT nr_protocollo FROM tb_domande_prat ORDER BY 1"_s), u"1; 3");
    QCOMPARE(u.righe(u"SELECT cd_matr, cd_domanda FROM praticante ORDER BY cd_matr"_s), u"-4 0; -3 1; -1 0");
}

// Two applications of one trainee: deciding the first leaves the other in the list.
void TestVitaPraticante::domandeInsieme()
{
    Ufficio u;
    u.praticante(1, u"ROSSI"_s, {{u"dt_fine_pratica"_s, giorno("16/7/2021")}});
    const auto cancella = [&](const QString &numero) {
        return DomandePrat::SalvaDomandaCancellazione(
            u.db, 1, {{u"nr_protocollo"_s, numero}, {u"cd_data_pres"_s, giorno("5/1/2021")}});
    };
    const qint64 prima = cancella(u"1"_s);
    cancella(u"2"_s);
    DomandePrat::DeliberaCancellazione(u.sessione, prima, giorno("5/2/2021"), giorno("6/2/2021"));
    QCOMPARE(u.righe(u"SELECT cd_stato_corr, cd_domanda, dt_fine_pratica, dt_scadenza_relazione FROM praticante"_s),
             u"CA 1");
    QCOMPARE(Pilota(u.sessione, u"selpistr", {.operazione = u"CC"_s}).colonna(u"GrTable", u"nr_protocollo"),
             QStringList{u"2"_s});
    QCOMPARE(
        rifiuto([&] { DomandePrat::DeliberaCancellazione(u.sessione, 2, giorno("5/2/2021"), giorno("6/2/2021")); }),
        Domande::nonIscritto);

    Pilota domanda(u.sessione, u"domprat", {.operazione = u"NI"_s});
    domanda.scegli(u"dato", u"Proveniente da altro Ravi");
    domanda.spunta(u"chkAccessoDiretto");
    QCOMPARE(domanda.testo(u"dato"), u"Nuova Iscrizione");
}

void TestVitaPraticante::elencoSuperato()
{
    Ufficio u;
    const qint64 riga = u.domanda(u"1"_s);
    Pilota elenco(u.sessione, u"selpistr", {.operazione = u"CP"_s});
    DomandePrat::elimina(u.sessione, riga);
    QCOMPARE(u.domanda(u"2"_s), riga);
    u.dialogo.rispondi(Risposta::Si);
    elenco.premi(u"cmdScegli");
    QCOMPARE(u.dialogo.detti().last(), u"La domanda non è più in archivio!");
    QCOMPARE(u.righe(u"SELECT ds_cognome FROM praticante"_s), u"N2");
}

void TestVitaPraticante::solaLettura()
{
    Ufficio u;
    u.sessione.utente.livello = u"3"_s;
    Pilota menu(u.sessione, u"pratistr");
    for (const char16_t *voce : {u"domiscr", u"domcanc", u"iscralbo", u"cancalbo", u"stampnot", u"cmdinterruzione",
                                 u"cmdfine", u"modifpra", u"cancprat", u"mnuCancPratCCT"})
        QVERIFY2(!menu.attivo(voce), qPrintable(QString::fromUtf16(voce)));
    QVERIFY(menu.attivo(u"mnuStampaDomande"));
}

void TestVitaPraticante::sollecito()
{
    Ufficio u;
    u.praticante(120, u"ROSSI"_s, {{u"dt_inizio_pratica"_s, giorno("10/2/2024")}});
    u.oggi("10/7/2024");
    Pilota relazioni(u.sessione, u"frm16");
    relazioni.premi(u"cmdRicerca");
    QCOMPARE(relazioni.cella(u"Grid1", 0, u"scaduto"), u"In scadenza");
    u.oggi("11/7/2024");
    relazioni.premi(u"cmdRicerca");
    QCOMPARE(relazioni.cella(u"Grid1", 0, u"scaduto"), u"Scaduti");

    QFile rotto(u.sessione.cartelle.stampe() + u"prscad.docx"_s);
    QVERIFY(rotto.open(QIODevice::WriteOnly));
    relazioni.premi(u"stutti");
    QVERIFY(!u.riga(120).vero(u"flag_sollecito"));
    relazioni.spunta(u"intesta");
    relazioni.premi(u"stutti");
    QVERIFY(u.lettera().contains(u"30/06/2024"));
    QCOMPARE(relazioni.cella(u"Grid1", 0, u"dt_sollecito"), u"11/07/2024");
    QCOMPARE(u.righe(u"SELECT cd_tip_evento, cd_mot_evento FROM status_praticante WHERE cd_prg = 2"_s), u"RE RA");

    EventiPrat::elimina(u.sessione, EventiPrat::leggi(u.sessione.db, 120, 2));
    QCOMPARE(u.righe(u"SELECT flag_sollecito, dt_sollecito FROM praticante"_s), u"0");

    // All who are chosen in one document. A copy goes to the practice, unless its professional has died.
    const auto presso = [&u](const QString &cognome, const QString &decesso) {
        return QVariantMap{{u"dt_inizio_pratica"_s, giorno("10/2/2024")},
                           {u"cd_sesso"_s, u"F"_s},
                           {u"cd_classe_prof"_s, u"C"_s},
                           {u"cd_matr_prof"_s, u.iscritto(cognome, u"UGO"_s, {{u"fl_decesso"_s, decesso}})},
                           {u"ds_cognome_prof"_s, cognome},
                           {u"ds_nome_prof"_s, u"UGO"_s}};
    };
    u.sessione.db.eseguiTutti(
        u"INSERT INTO simpatizzante (cd_matr, ds_cognome, cd_titolo) VALUES (1, 'ESTERNI', 1);"
        "UPDATE praticante SET cd_sesso = 'M', cd_classe_prof = 'S', cd_matr_prof = 1, ds_cognome_prof = 'ESTERNI'"_s);
    u.praticante(121, u"VERDI"_s, presso(u"NERI"_s, u"N"_s));
    u.praticante(122, u"ZOLI"_s, presso(u"MORTI"_s, u"S"_s));
    Pilota altre(u.sessione, u"frm16");
    altre.premi(u"cmdRicerca");
    altre.spunta(u"intesta");
    altre.premi(u"cmdSeleziona");
    altre.premi(u"stutti");
    const QString lettere = u.lettera();
    QVERIFY2(lettere.contains(u"Egr. Sig. ROSSI") && lettere.contains(u"Gent. Sig.ra VERDI"), qPrintable(lettere));
    QVERIFY2(lettere.count(u"e p.c.") == 2 && lettere.contains(u"e p.c. Dott. ESTERNI")
                 && lettere.contains(u"NERI UGO"),
             qPrintable(lettere));
    QCOMPARE(altre.colonna(u"Grid1", u"flag_sollecito"), QStringList(3, u"Si"_s));
    QCOMPARE(u.righe(u"SELECT SUM(flag_sollecito) FROM praticante"_s), u"3");
}

void TestVitaPraticante::interruzioneERipresa()
{
    Ufficio u;
    u.oggi("14/2/2025");
    u.praticante(120, u"ROSSI"_s, {{u"dt_inizio_pratica"_s, giorno("10/2/2024")}});
    QVERIFY(!Pilota(u.sessione, u"delibpra", {.operazione = u"RP"_s, .cdMatr = 120}).aperta());
    QCOMPARE(u.dialogo.detti(), QStringList{u"Il praticante non ha interruzioni della pratica!"_s});
    {
        Pilota delibera(u.sessione, u"delibpra", {.operazione = u"IP"_s, .cdMatr = 120});
        compila(delibera, {{u"datadelibera", u"03/02/2025"}, {u"datada", u"01/02/2025"}, {u"dataal", u"02/05/2025"}});
        QCOMPARE(delibera.testo(u"esito"), u"Servizio di Leva");
        delibera.scegli(u"esito", u"Malattia");
        delibera.scegli(u"giustificato", u"No (massimo 3 mesi)");
        u.dialogo.rispondi(Risposta::No);
        delibera.premi(u"conferma");
        QVERIFY(u.dialogo.detti().last().contains(u"supera i 3 mesi"));
        delibera.scrivi(u"dataal", u"");
        delibera.premi(u"conferma");
    }
    for (const auto &[al, mesi] : {std::pair{"1/10/2021", 0}, {"2/10/2021", 9}})
        QCOMPARE(EventiPrat::mesiSuperati({.dal = giorno("1/1/2021"), .al = giorno(al), .giustificato = u"S"_s}), mesi);
    u.oggi("2/5/2025");
    QVERIFY(ScadenzePrat::AvvisoInterruzioniPratica(u.sessione).endsWith(u"fuori termine dal 01/05/2025\n"));
    u.oggi("14/2/2025"); // the same second again
    QCOMPARE(rifiuto([&] {
                 EventiPrat::registra(u.sessione, {u"RP"_s, 120, giorno("4/3/2025"), giorno("1/3/2024")});
             }),
             u"La data digitata non e' corretta !");
    {
        Pilota ripresa(u.sessione, u"delibpra", {.operazione = u"RP"_s, .cdMatr = 120});
        QVERIFY(ripresa.testo(u"esito") == u"Malattia" && !ripresa.attivo(u"esito") && !ripresa.visibile(u"motivoa"));
    }
    EventiPrat::registra(u.sessione, {u"RP"_s, 120, giorno("4/3/2025"), giorno("1/3/2025")});
    const qint64 ripresa =
        u.db.valore(u"SELECT rowid FROM status_praticante WHERE cd_mot_evento = 'RI'"_s).toLongLong();
    QCOMPARE(rifiuto([&] {
                 EventiPrat::correggi(u.sessione, ripresa, {u"RP"_s, 120, {}, giorno("31/1/2025")});
             }),
             u"La data digitata non e' corretta !");
    QCOMPARE(rifiuto([&] {
                 EventiPrat::correggi(u.sessione, ripresa - 1, {u"IP"_s, 120, giorno("3/2/2025"), giorno("2/3/2025")});
             }),
             u"La data digitata non e' corretta !");
    QCOMPARE(u.riga(120).data(u"dt_fine_pratica"), giorno("8/9/2025"));
    const QString domande =
        u"SELECT nr_protocollo, cd_data_pres, dt_protocollo, ds_motivo FROM tb_domande_prat ORDER BY 1"_s;
    QCOMPARE(u.righe(domande), u"45090507 2025-02-03 2025-02-14 Malattia; 45090508 2025-02-14 2025-03-04");

    QCOMPARE(Pilota(u.sessione, u"selpistr", {.operazione = u"SN"_s}).cella(u"GrTable", 0, u"nr_protocollo"),
             QString());

    Pilota storia(u.sessione, u"frm14", {.cdMatr = 120});
    QCOMPARE(storia.cella(u"Grid1", 1, u"descrizione"),
             u"Interruzione della pratica dal 01/02/2025 al 28/02/2025 a causa di : Malattia");
    storia.quandoSiApre(u"delibpra2");
    storia.apriRiga(u"Grid1", 1);
    QCOMPARE(storia.trova<Griglia>(u"Grid1")->rigaCorrente(), 1);
    storia.vaiA(u"Grid1", 0);
    u.dialogo.rispondi(Risposta::Si);
    storia.premi(u"butelimina");
    const QString stato =
        u"SELECT cd_stato_corr, cd_mot_evento, dt_evento FROM praticante JOIN stato_attuale_prat USING (cd_matr)"_s;
    QCOMPARE(u.righe(stato), u"IN 02 2025-02-01");
    QCOMPARE(u.righe(u"SELECT dt_finale FROM status_praticante WHERE cd_tip_evento = 'IN'"_s), QString());

    storia.quandoSiApre(u"delibpra2", [](Pilota &correzione) {
        correzione.scegli(u"esito", u"Altro");
        compila(correzione, {{u"motivoa", u"All'estero"}, {u"datada", u"05/02/2025"}});
        correzione.premi(u"conferma");
    });
    storia.apriRiga(u"Grid1", 0);
    QCOMPARE(u.righe(stato), u"IN 09 2025-02-05");
    QCOMPARE(u.righe(domande), u"45090507 2025-02-03 2025-02-14 All'estero");
    storia.vaiA(u"Grid1", 1);
    QVERIFY(!storia.attivo(u"butelimina"));
}

// Who is still away must not be listed as in practice, and reminded; and it is the later interruption that lasts.
void TestVitaPraticante::pausaVecchiaDuranteUnAltra()
{
    Ufficio u;
    u.praticante(1, u"ROSSI"_s);
    const auto delibera = [&u](const QString &operazione, const char *dal) {
        EventiPrat::registra(u.sessione, {operazione, 1, giorno(dal), giorno(dal), {}, u"02"_s, {}, u"N"_s});
    };
    delibera(u"IP"_s, "10/1/2021");
    delibera(u"IP"_s, "1/9/2020");
    delibera(u"RP"_s, "1/10/2020");
    u.oggi("1/2/2021");
    QCOMPARE(ScadenzePrat::AvvisoInterruzioniPratica(u.sessione), QString());
    QCOMPARE(StatoPraticante::leggi(u.db, 1).decorrenza, giorno("10/1/2021"));
    const QString stato =
        u"SELECT cd_stato_corr, cd_mot_evento, dt_evento FROM praticante JOIN stato_attuale_prat USING (cd_matr)"_s;
    QCOMPARE(u.righe(stato), u"IN 02 2021-01-10");
    delibera(u"DS"_s, "15/1/2021"); // a suspension ends no interruption
    delibera(u"RS"_s, "20/1/2021");
    QCOMPARE(u.righe(stato), u"IN 02 2021-01-10");
    delibera(u"RP"_s, "1/2/2021");
    QCOMPARE(u.righe(stato), u"IS RI 2021-02-01");
}

// An illness, and a maternity from the day on which it ended: each resumption belongs to its own.
void TestVitaPraticante::pauseDiSeguito()
{
    for (const bool maternitaPrima : {false, true}) {
        Ufficio u;
        u.praticante(1, u"ROSSI"_s);
        const auto delibera = [&u](const QString &operazione, const char *dal) {
            EventiPrat::registra(u.sessione, {operazione, 1, giorno(dal), giorno(dal), {}, u"02"_s});
            return u.db.valore(u"SELECT rowid FROM status_praticante ORDER BY cd_prg DESC"_s).toLongLong();
        };
        qint64 maternita = maternitaPrima ? delibera(u"IP"_s, "4/3/2021") : 0;
        delibera(u"IP"_s, "1/2/2021");
        const qint64 ripresa = delibera(u"RP"_s, "4/3/2021");
        if (!maternitaPrima)
            maternita = delibera(u"IP"_s, "4/3/2021");
        EventiPrat::correggi(u.sessione, maternita, {u"IP"_s, 1, giorno("4/3/2021"), giorno("10/3/2021")});
        EventiPrat::correggi(u.sessione, maternita, {u"IP"_s, 1, giorno("4/3/2021"), giorno("4/3/2021")});
        EventiPrat::correggi(u.sessione, ripresa, {u"RP"_s, 1, {}, giorno("3/3/2021")});
        EventiPrat::correggi(u.sessione, ripresa, {u"RP"_s, 1, {}, giorno("4/3/2021")});
        delibera(u"RP"_s, "1/6/2021");
        const QString pause =
            u"SELECT dt_evento, dt_finale FROM status_praticante WHERE cd_tip_evento = 'IN' ORDER BY 1"_s;
        QCOMPARE(u.righe(pause), u"2021-02-01 2021-03-03; 2021-03-04 2021-05-31");
        EventiPrat::elimina(u.sessione, EventiPrat::leggi(u.db, 1, ripresa));
        QCOMPARE(u.righe(pause), u"2021-02-01; 2021-03-04 2021-05-31");
    }
}

void TestVitaPraticante::sospensioneEFine()
{
    Ufficio u;
    u.praticante(1, u"ROSSI"_s);
    EventiPrat::registra(u.sessione, {u"DS"_s, 1, {}, giorno("1/6/2021"), giorno("31/12/2021")});
    const EventiPrat::Delibera corso{.operazione = u"EF"_s, .cdMatr = 1, .dal = giorno("1/7/2021"), .giorni = 2};
    QVERIFY(rifiuto([&] { EventiPrat::registra(u.sessione, corso); }).startsWith(u"Lo stato corrente"));
    const EventiPrat::Delibera prematura{u"RS"_s, 1, giorno("20/5/2021"), giorno("25/5/2021")};
    const QString errata = u"La data digitata non e' corretta !"_s;
    QCOMPARE(rifiuto([&] { EventiPrat::registra(u.sessione, prematura); }), errata);
    EventiPrat::registra(u.sessione, {u"RS"_s, 1, giorno("20/6/2021"), giorno("25/6/2021")});
    QCOMPARE(rifiuto([&] { EventiPrat::correggi(u.sessione, 3, prematura); }), errata);
    QCOMPARE(rifiuto([&] { EventiPrat::correggi(u.sessione, 2, {u"DS"_s, 1, {}, giorno("26/6/2021")}); }), errata);
    EventiPrat::registra(u.sessione, corso);
    EventiPrat::registra(u.sessione, {u"FP"_s, 1, giorno("10/9/2021"), giorno("1/9/2021")});
    EventiPrat::correggi(u.sessione, 5, {u"FP"_s, 1, giorno("11/9/2021"), giorno("2/9/2021")});
    EventiPrat::elimina(u.sessione, EventiPrat::leggi(u.sessione.db, 1, 4));
    QCOMPARE(
        u.righe(
            u"SELECT cd_prg, cd_mot_evento, dt_evento, dt_finale FROM status_praticante WHERE cd_prg > 1 ORDER BY 1"_s),
        u"2 PD 2021-06-01 2021-06-20; 3 RD 2021-06-25; 4 00 2021-09-11 2021-09-02");
    QCOMPARE(
        u.righe(
            u"SELECT cd_tip_evento, dt_evento, dt_istruttoria, dt_dec_canc FROM stato_attuale_prat, tb_domande_prat "
            "WHERE cd_tipo_domanda = 'CA'"_s),
        u"FP 2021-09-02 2021-09-11 2021-09-02");

    const Record superato = EventiPrat::leggi(u.sessione.db, 1, 5);
    EventiPrat::elimina(u.sessione, superato);
    EventiPrat::elimina(u.sessione, EventiPrat::leggi(u.sessione.db, 1, 3));
    QCOMPARE(u.righe(u"SELECT dt_finale FROM status_praticante WHERE cd_tip_evento = 'PD'"_s), u"2021-12-31");
    EventiPrat::registra(u.sessione, {u"RS"_s, 1, giorno("20/6/2021"), giorno("25/6/2021")});
    EventiPrat::registra(u.sessione, corso);
    EventiPrat::registra(u.sessione, corso);
    QVERIFY(rifiuto([&] { EventiPrat::elimina(u.sessione, superato); }).contains(u"modificato da un altro"));

    // Recognised days are no state.
    u.praticante(2, u"BIANCHI"_s);
    EventiPrat::registra(u.sessione, {.operazione = u"EF"_s, .cdMatr = 2, .dal = giorno("1/7/2021"), .giorni = 2});
    EventiPrat::registra(u.sessione, {u"IP"_s, 2, giorno("1/9/2021"), giorno("1/9/2021")});
    EventiPrat::elimina(u.sessione, *Tirocinio::ultimoEvento(u.db, 2, u"cd_tip_evento = 'IN'"_s));
    QCOMPARE(u.righe(u"SELECT cd_tip_evento, cd_mot_evento, dt_evento FROM stato_attuale_prat WHERE cd_matr = 2"_s),
             u"IS IS 2020-01-15");
}

// What is entered late must not bring back who has left, nor take his end from who has finished.
void TestVitaPraticante::chiHaFinitoOLasciato()
{
    Ufficio u;
    const auto delibera = [&u](const QString &operazione, int chi) {
        return rifiuto([&] {
            EventiPrat::registra(u.sessione, {operazione, chi, giorno("1/3/2021"), giorno("1/3/2021")});
        });
    };
    const auto cancella = [&u](int chi, const char *dal) {
        return rifiuto([&] {
            const qint64 domanda = DomandePrat::SalvaDomandaCancellazione(
                u.db, chi, {{u"nr_protocollo"_s, QString::fromLatin1(dal)}, {u"cd_data_pres"_s, giorno("5/1/2021")}});
            DomandePrat::DeliberaCancellazione(u.sessione, domanda, giorno("5/2/2021"), giorno(dal));
        });
    };
    u.praticante(1, u"ROSSI"_s);
    QCOMPARE(cancella(1, "10/2/1924"),
             u"La cancellazione di ROSSI MARIO non può decorrere da prima della sua iscrizione (15/01/2020)!");
    QCOMPARE(cancella(1, "10/2/2021"), QString());
    QCOMPARE(cancella(1, "11/2/2021"), Domande::nonIscritto);
    for (const QString &operazione : {u"IP"_s, u"RP"_s, u"DS"_s, u"RS"_s, u"FP"_s})
        QCOMPARE(delibera(operazione, 1), Domande::nonIscritto);
    QVERIFY(!Pilota(u.sessione, u"delibpra", {.operazione = u"IP"_s, .cdMatr = 1}).aperta());

    u.praticante(2, u"VERDI"_s);
    QCOMPARE(delibera(u"FP"_s, 2), QString());
    for (const QString &operazione : {u"IP"_s, u"DS"_s})
        QCOMPARE(delibera(operazione, 2), u"Il praticante ha già terminato la pratica!");
    QCOMPARE(u.righe(u"SELECT cd_stato_corr FROM praticante ORDER BY cd_matr"_s), u"CA; FP");
}

void TestVitaPraticante::attestatiEControlli()
{
    Ufficio u;
    u.praticante(1, u"ROSSI"_s);
    u.db.esegui(u"UPDATE status_praticante SET nr_protocollo = 'A1'"_s);
    u.praticante(2, u"VERDI"_s);
    EventiPrat::aggiungi(u.db, 2,
                         {u"RE"_s, u"P"_s, {{u"dt_evento"_s, giorno("1/7/2020")}, {u"nr_protocollo"_s, u"B2"_s}}});
    EventiPrat::aggiungi(u.db, 2,
                         {u"RE"_s, u"P"_s, {{u"dt_evento"_s, giorno("1/7/2019")}, {u"nr_protocollo"_s, u"A1"_s}}});
    Pilota attestato(u.sessione, u"relprat", {.cdMatr = 1});
    compila(
        attestato,
        {{u"mskDal", u"15/01/2020"}, {u"mskAl", u"30/06/2052"}, {u"dataric", u"05/07/2020"}, {u"protocollo", u"A1"}});
    attestato.spunta(u"selgiudizio");
    attestato.scegli(u"giudizio", u"Buono");
    u.dialogo.rispondi(Risposta::No);
    attestato.premi(u"conferma");
    QCOMPARE(u.dialogo.detti(), QStringList{u"La data 30/06/2052 è fra più di un anno. È giusta?"_s});
    attestato.scrivi(u"mskAl", u"30/06/2020");
    attestato.scrivi(u"protocollo", u"B2");
    attestato.premi(u"conferma");
    QCOMPARE(u.dialogo.detti(), QStringList{u"Il numero di protocollo è già utilizzato!"_s});
    attestato.scrivi(u"protocollo", u"A1"); // his own, and another's of the year before
    attestato.premi(u"conferma");
    QCOMPARE(u.riga(1).data(u"dt_scadenza_relazione"), giorno("31/12/2020"));
    EventiPrat::aggiungi(u.db, 1, {u"RE"_s, u"RA"_s, {{u"dt_evento"_s, giorno("11/1/2021")}}});
    QCOMPARE(Pilota(u.sessione, u"esitorel", {.cdMatr = 1}).testo(u"esito"), u"Buono");

    Pilota controlli(u.sessione, u"controllo", {.cdMatr = 1});
    for (const QStringView data : {u"01/03/2020", u"01/04/2020", u"01/05/2020"}) {
        controlli.tasto(Qt::Key_Return);
        controlli.scrivi(u"cdata", data);
        controlli.tasto(Qt::Key_Return);
    }
    controlli.premi(u"cmdModifica");
    controlli.scegli(u"opzioneM", u"Valutazione");
    controlli.scegli(u"opzioneE2", u"Assente");
    controlli.premi(u"cmdConferma");
    controlli.vaiA(u"Grid1", 1);
    u.dialogo.rispondi(Risposta::Si);
    controlli.premi(u"cmdCancella");
    QCOMPARE(u.righe(u"SELECT Progressivo, data_controllo FROM controlli_prat ORDER BY 1"_s),
             u"1 2020-05-01; 2 2020-03-01");
    QCOMPARE(controlli.colonna(u"Grid1", u"esito"), QStringList({u"Assente"_s, u"Trovato"_s}));

    const QString finoAdAprile =
        testoStampato(ControlliPrat::delPeriodo(u.sessione, {}, giorno("1/4/2020"), true).componi(u.db));
    QVERIFY(finoAdAprile.contains(u"Convocato") && !finoAdAprile.contains(u"Assente"));
    const QString suoi = testoStampato(ControlliPrat::delPraticante(u.sessione, 1).componi(u.db));
    QVERIFY(suoi.contains(u"Assente") && !suoi.contains(u"Controlli in elenco"));
}

void TestVitaPraticante::certificatiScaduti()
{
    Ufficio u;
    const auto finito = [&u](int chiave, const QString &cognome, const char *inizio) {
        u.praticante(chiave, cognome,
                     {{u"cd_fiscale"_s, cognome},
                      {u"dt_inizio_pratica"_s, giorno(inizio)},
                      {u"dt_fine_pratica"_s, giorno("10/5/2019")},
                      {u"fl_compiuto_tirocinio"_s, 1}});
    };
    finito(1, u"ROSSI"_s, "16/8/2012");
    finito(2, u"BIANCHI"_s, "1/1/2018");
    u.db.esegui(u"UPDATE praticante SET cd_stato_corr = 'FP', fl_compiuto_tirocinio = 0 WHERE cd_matr = 2"_s);
    finito(3, u"ANZIANO"_s, "15/8/2012");
    finito(4, u"ISCRITTO"_s, "1/1/2018");
    finito(5, u"PROMOSSO"_s, "1/1/2018");
    u.db.esegui(u"UPDATE praticante SET fl_esito_esame = 1 WHERE cd_matr = 5"_s);
    u.iscritto(u"ISCRITTO"_s, u"MARIO"_s, {{u"cd_fiscale"_s, u"ISCRITTO"_s}});
    finito(6, u"ATTESTATO"_s, "1/1/2018");
    u.db.esegui(u"UPDATE praticante SET dt_inizio_pratica = NULL WHERE cd_matr = 6"_s);
    EventiPrat::aggiungi(u.db, 6, {u"RE"_s, u"P"_s, {{u"dt_delibera"_s, giorno("1/1/2018")}}}); // nor typed
    u.oggi("9/5/2024");
    QCOMPARE(Avvisi::raccogli(u.sessione), QString());
    // Without the setting who has ended is announced; with a value that is no number he isn't.
    u.db.esegui(u"UPDATE praticante SET cd_stato_corr = 'IS' WHERE cd_matr = 2"_s);
    QVERIFY(Avvisi::raccogli(u.sessione).contains(u"Pratica scaduta per BIANCHI"));
    u.impostazioni.ScriviByNome(Impostazioni::AvvisoScadenzaPraticantiGG.nome.toString(), u"mai"_s);
    QCOMPARE(Avvisi::raccogli(u.sessione), QString());
    u.oggi("10/5/2024");
    QVERIFY(Avvisi::raccogli(u.sessione).contains(u"non più valido per ROSSI MARIO - pratica terminata il 10/05/2019"));

    Pilota menu(u.sessione, u"pratistr");
    const auto cancella = [&] {
        u.dialogo.scrivi(u"20/05/2024"_s);
        u.dialogo.rispondi(Risposta::Si);
        menu.premi(u"mnuCancPratCCT");
        return u.dialogo.detti().last();
    };
    u.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE INSERT ON status_praticante WHEN new.cd_matr = 2 "
                     "BEGIN SELECT RAISE(ABORT, 'no'); END"_s);
    QVERIFY(cancella().startsWith(u"Attenzione, non è stato possibile"));
    QCOMPARE(u.riga(1).testo(u"cd_stato_corr"), u"IS");
    u.db.esegui(u"DROP TRIGGER guasto"_s);
    QCOMPARE(cancella(), u"Sono stati cancellati 2 praticanti con CCT scaduto.");
    QCOMPARE(
        u.righe(u"SELECT nr_collegio, st_istruttoria, dt_istruttoria, dt_dec_canc FROM tb_domande_prat ORDER BY 1"_s),
        u"1 CA 2024-05-20 2024-05-10; 2 CA 2024-05-20 2024-05-10");
}

void TestVitaPraticante::stampaDelleDomande()
{
    Ufficio u;
    u.domanda(u"71"_s);
    u.domanda(u"72"_s);
    Pilota stampa(u.sessione, u"frmStampaPratichePrat");
    stampa.premi(u"cmdOK");
    QCOMPARE(u.dialogo.detti(), QStringList{u"Selezionare almeno una domanda nell'elenco"_s});
    stampa.segna(u"lstDomande", 1);
    stampa.premi(u"cmdOK");
    QCOMPARE(u.dialogo.detti(), QStringList());
    const QString testo = testoStampato(DomandePrat::report(u.sessione, {2}).componi(u.db));
    QVERIFY(testo.contains(u"N72") && !testo.contains(u"N71"));

    u.dialogo.impostaStampanti({});
    QVERIFY(!Pilota(u.sessione, u"frmStampaPratichePrat").aperta());
}

void TestVitaPraticante::campiDellaLettera()
{
    Ufficio u(u"DORVALIS"_s);
    const QVariantMap numeri{{u"nr_collegio"_s, 9}, {u"nr_sezione"_s, 9}, {u"Set"_s, u"A"_s}};
    u.iscritto(u"ALTRI"_s, u"LIA"_s, numeri); // had the same number
    const int professionista = u.iscritto(u"NERI"_s, u"UGO"_s, numeri);
    u.db.esegui(u"UPDATE ragioniere SET fl_revisore_conta = 1 WHERE cd_matr = ?"_s, professionista);
    u.praticante(1, u"ROSSI"_s,
                 {{u"cd_nr_collegio"_s, 9},
                  {u"cd_classe_prof"_s, u"C"_s},
                  {u"cd_matr_prof"_s, professionista},
                  {u"nr_sezione_prof"_s, 9},
                  {u"sezione_prof"_s, u"A"_s},
                  {u"sezione"_s, u"B"_s},
                  {u"nr_sezione"_s, 4},
                  {u"fl_recapito_pr"_s, u"1"_s},
                  {u"ds_ind_studio_prof"_s, u"VIA PO 2"_s},
                  {u"ds_cognome_prof"_s, u"NERI"_s},
                  {u"ds_nome_prof"_s, u"UGO"_s},
                  {u"ds_ind_studio_prof"_s, u"VIA PO"_s}});
    u.db.esegui(u"INSERT INTO status_prof_praticante (cd_matr, progressivo, nome, data_cambio, data_fine) VALUES "
                "(1, 1, 'DITTA', '2020-01-15', '2020-04-02'), (1, 2, 'UGO', '2020-04-03', NULL)"_s);
    for (const char *dal : {"1/5/2020", "1/9/2020"})
        EventiPrat::registra(u.sessione, {u"IP"_s, 1, giorno(dal), giorno(dal)});
    const QMap<QString, QString> attesi{{u"CognomePrat_2"_s, u"ROSSI"_s},
                                        {u"nome12"_s, u"MARIO"_s},
                                        {u"numero"_s, u"4 B"_s},
                                        {u"statodata"_s, u"01/09/2020"_s},
                                        {u"DataIntPrat"_s, u"01/05/2020"_s}, // the one that the notice is about
                                        {u"revisore"_s, u"(Revisore Legale nominato con D.M.)"_s},
                                        {u"pressocorr"_s, u"c/o NERI UGO"_s},
                                        {u"studio"_s, u"gli studi:"_s},
                                        {u"scadenza1"_s, u"30/06/2020"_s}, // as the reminders go by
                                        {u"scadenza4"_s, u"31/12/2021"_s}};
    Word::Documento modello;
    for (const QString &campo : attesi.keys() + QStringList{u"listastudiBS"_s, u"ElencoCambiStudio2"_s})
        modello.testo.push_back(Word::Paragrafo{{{.testo = campo, .tipo = Word::Brano::Campo}}});
    DocumentoWord(modello).salva(u.sessione.cartelle.stampe() + u"LP_Prova.docx"_s);
    u.dialogo.detti();

    const Lettera lettera = letteraPraticante(u.sessione, {.modello = u"LP_Prova.doc"_s, .chiave = 1, .domanda = 1});
    QCOMPARE(u.dialogo.detti(), QStringList());
    for (const auto &[campo, atteso] : attesi.asKeyValueRange())
        QCOMPARE(lettera.documento().risultato(lettera.documento().campo(campo)), atteso);
    const QString testo = lettera.documento().testo();
    QVERIFY2(testo.contains(u"SUBORDINATA") && testo.contains(u"al 02/04/2020   mesi 3"), qPrintable(testo));
    QVERIFY2(testo.contains(u"-  Sig. Ugo, iscritto nell'Ravi") && testo.contains(u"presso lo Studio dal 15/01/2020;")
                 && testo.contains(u"presso lo Studio dal 03/04/2020."),
             qPrintable(testo));
}

PROVA(TestVitaPraticante)
#include "test_trainee_life.moc"
