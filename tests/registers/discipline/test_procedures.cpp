#include "core/setting_names.h"
#include "national/communications/national_office.h"
#include "platform/sheets/sheet_reader.h"
#include "protocol/service/requests.h"
#include "registers/discipline/procedures.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        // The types get the keys 1 and 2 that aperto refers to. This body runs after the members
        // below are created, so clearing fl_web removes the marks of their creation and a later
        // mark can only come from the tested action.
        db.eseguiTutti(u"INSERT INTO tb_tipi_disciplinare (ds_disciplinare) VALUES ('Deontologia'), ('Morosità');"
                       "UPDATE ragioniere SET fl_web = 0"_s);
        impostazioni.imposta(Impostazioni::DataFinePubblicazione, true);
    }

    void aperto(int cdMatr, int tipo = 1)
    {
        db.esegui(
            u"INSERT INTO disciplinare (cd_matr, id_tipo_disciplinare, dt_istruttoria) VALUES (?, ?, '2019-01-01')"_s,
            cdMatr, tipo);
    }
    // Queue exactly as many answers as the next action will ask for, in the order of the
    // questions.
    void risposte(std::initializer_list<Risposta> tutte)
    {
        for (const Risposta una : tutte)
            dialogo.rispondi(una);
    }
    // Both arguments are pasted into the SQL, so tabella may carry a WHERE clause and cosa may be
    // an expression. NULL values are left out of the list.
    QString tutti(const QString &cosa, const QString &tabella = u"disciplinare"_s)
    {
        return db.valore(u"SELECT group_concat(%1, ' ') FROM %2"_s.arg(cosa, tabella)).toString();
    }

    const int rossi = iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int verdi = iscritto(u"VERDI"_s, u"UGO"_s);
    // Declared after rossi because it uses his key. Every button that picks a person therefore
    // returns ROSSI, already confirmed.
    Controfigura scelta{u"frm00", Passaggio{.cdMatr = rossi, .confermato = true}};
};

} // namespace

class TestProcedimenti : public QObject
{
    Q_OBJECT

private slots:
    void censura();
    void durataInMesi();
    void committente();
    void filtriESchedaIscritto();
    void morosi();
    void alboUnico();
    void censuraComunicata();
    void tipi();
};

void TestProcedimenti::censura()
{
    Ufficio prova;
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    // Presses OK and returns the first message. Each of the checks below supplies what the
    // previous message asked for, which fixes the order in which fields are validated.
    const auto conferma = [&] {
        finestra.premi(u"cmdOkAnnulla1");
        return prova.dialogo.detti().value(0);
    };
    finestra.premi(u"cmdNuovo");
    QCOMPARE(conferma(), u"Indicare il soggetto!"_s);
    finestra.premi(u"cmdProfessionista");
    QCOMPARE(conferma(), u"Indicare il tipo di procedimento!"_s);
    finestra.scegli(u"cmbTipi", u"Deontologia");
    // A day that does not exist is treated like a missing date.
    finestra.scrivi(u"txtData1", u"31/02/2021");
    QCOMPARE(conferma(), u"Indicare la data istruttoria!"_s);
    finestra.scrivi(u"txtData1", u"02/09/2019");
    finestra.scegli(u"cmbTipoProvvedimento", u"Censura");
    QCOMPARE(conferma(), u"Indicare la data di chiusura del provvedimento!"_s);
    finestra.scrivi(u"txtData5", u"10/01/2020");
    finestra.scrivi(u"txtData6", u"10/01/2022");
    // The No is used up by the first confirmation, which stops the save; the two Yes answer the
    // warning and the confirmation that follow.
    prova.risposte({Risposta::No, Risposta::Si, Risposta::Si});
    QCOMPARE(conferma(), u"Confermi i dati inseriti?"_s);
    // Two full years from 10/01/2020 end on 10/01/2022, which passed above without a warning. One
    // day less triggers it.
    finestra.scrivi(u"txtData6", u"09/01/2022");
    QCOMPARE(
        conferma(),
        u"Attenzione, la data fine pubblicazione disciplina è inferiore ai 2 anni previsti per Censura! Confermi?"_s);
    QCOMPARE(prova.tutti(u"tipo_provvedimento || '/' || dt_fine_pub"_s), u"3/2022-01-09"_s);
    // Only the member concerned is marked for the web; VERDI stays clear.
    QCOMPARE(prova.tutti(u"ds_cognome"_s, u"ragioniere WHERE fl_web"_s), u"ROSSI"_s);

    // A second procedure of the same type, so the report has something to leave out when it
    // filters by member.
    prova.aperto(prova.verdi);
    Report report = Procedimenti::stampa(prova.sessione, {.cdMatr = prova.rossi, .tipo = 1});
    QStringList stampate;
    // The hook is called for the sections as they are printed; only Procedura carries the values
    // wanted here.
    report.quandoStampa = [&stampate](SezioneInStampa &sezione) {
        if (sezione.nome == u"Procedura")
            stampate << sezione.valore(u"Nome"_s).toString() << sezione.valore(u"Specie"_s).toString();
    };
    report.componi(prova.db);
    QCOMPARE(stampate, QStringList({u"ROSSI ANNA"_s, u"Censura"_s}));

    // The apostrophe is deliberate: the export has to cope with it in a file name.
    const QString file = prova.sessione.cartelle.stampe() + u"l'elenco.xls"_s;
    prova.risposte({Risposta::Si});
    prova.dialogo.scrivi(file);
    finestra.premi(u"mnuEsporta");
    const Foglio foglio = Foglio::leggi(file);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"CognomeNome")), u"ROSSI ANNA"_s);
    QCOMPARE(foglio.data(0, foglio.colonna(u"DataChiusura")), QDate(2020, 1, 10));
}

void TestProcedimenti::durataInMesi()
{
    // In this edition the minimum for a warning is given in months: six from 10/01/2020 end on
    // 10/07/2020, so the 9th is one day short.
    Ufficio prova(u"NEBROVA"_s);
    prova.aperto(prova.rossi);
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    finestra.premi(u"cmdModifica");
    finestra.scegli(u"cmbTipoProvvedimento", u"Avvertimento");
    finestra.scrivi(u"txtData5", u"10/01/2020");
    finestra.scrivi(u"txtData6", u"09/07/2020");
    prova.risposte({Risposta::No});
    finestra.premi(u"cmdOkAnnulla1");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"ai 6 mesi previsti"));
    // Refusing the warning puts the cursor back on the date that has to be corrected.
    QCOMPARE(finestra.fuoco(), u"txtData6"_s);
}

void TestProcedimenti::committente()
{
    Ufficio prova;
    prova.aperto(prova.verdi);
    // Both documents belong to VERDI, but only the first is tied to procedure 1; the second points
    // to 2 and serves as the control.
    prova.db.esegui(u"INSERT INTO documenti (cd_matr, cd_classe, cd_proc, id_proc, ds_documento, dt_documento) "
                    "VALUES (?1, 'C', 'PD', 1, 'Esposto', '2019-01-01'), (?1, 'C', 'PD', 2, 'Altro', '2019-01-01')"_s,
                    prova.verdi);
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    // Saves and returns class, key and name of whoever asked for the procedure. printf writes NULL
    // as an empty string, so cleared columns appear as nothing between the bars.
    const auto salva = [&] {
        prova.risposte({Risposta::Si});
        finestra.premi(u"cmdOkAnnulla1");
        return prova.tutti(u"printf('%s|%s|%s', cd_classe_comm, cd_matr_comm, committente)"_s);
    };
    finestra.premi(u"cmdModifica");
    finestra.scegli(u"optCommittente", prova.sessione.edizione.professione);
    finestra.premi(u"cmdCommittente");
    QCOMPARE(salva(), u"C|%1|ROSSI ANNA"_s.arg(prova.rossi));
    finestra.premi(u"cmdModifica");
    // Switching to an outside party must clear the class and key of the member chosen before, not
    // only change the name.
    finestra.scegli(u"optCommittente", u"Esterno");
    finestra.scrivi(u"txtCommittente", u"Condominio L'Olmo");
    QCOMPARE(salva(), u"||Condominio L'Olmo"_s);

    finestra.premi(u"cmdModifica");
    finestra.scrivi(u"txtCommittente", u"Altro");
    // The Yes agrees to drop the changes, and the field returns to the saved name.
    prova.risposte({Risposta::Si});
    finestra.premi(u"cmdOkAnnulla0");
    QCOMPARE(finestra.testo(u"txtCommittente"), u"Condominio L'Olmo"_s);

    finestra.premi(u"cmdModifica");
    finestra.premi(u"cmdProfessionista"); // it was entered against the wrong one
    // Only the save matters here, its result is not used. The document of this procedure must
    // follow it to ROSSI while the other stays with VERDI.
    salva();
    QCOMPARE(prova.tutti(u"ds_documento"_s, u"documenti WHERE cd_matr = %1"_s.arg(prova.rossi)), u"Esposto"_s);
}

void TestProcedimenti::filtriESchedaIscritto()
{
    Ufficio prova;
    const Controfigura documenti(u"frmDocumenti");
    prova.aperto(prova.verdi);
    prova.aperto(prova.rossi, 2);
    // Set before the window opens, with only opening and changing allowed: hence printing is
    // disabled and the delete button hidden further down.
    prova.sessione.utente.diritti[Area::Disciplinare] = Aprire | Modificare;
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    QVERIFY(!finestra.attivo(u"mnuStampaPPD"));
    finestra.scegli(u"cmbTipiRicerca", u"Deontologia");
    QCOMPARE(finestra.colonna(u"dbgDisciplinare", u"CognomeNome"), QStringList{u"VERDI UGO"_s});
    // On the type filter the key clears the choice and deletes no procedure, so both rows are
    // back.
    finestra.tasto(Qt::Key_Delete);
    QCOMPARE(finestra.righe(u"dbgDisciplinare"), 2);

    finestra.premi(u"cmdProfessionistaRicerca");
    QCOMPARE(finestra.colonna(u"dbgDisciplinare", u"CognomeNome"), QStringList{u"ROSSI ANNA"_s});
    finestra.premi(u"cmdDocumentiDettaglio");
    QCOMPARE(documenti.ricevuto().cdMatr, prova.rossi);
    // ROSSI's procedure was inserted second, so the documents window must receive 2 along with his
    // key.
    QCOMPARE(documenti.ricevuto().dati.come<RichiestaDocumenti>().idProcedura, 2);
    finestra.scegli(u"optSemaforo", u"GIALLO");
    finestra.premi(u"cmdConferma");
    // Yellow is stored as G and marks the member for the web.
    QCOMPARE(prova.tutti(u"ds_cognome || cd_disciplinare"_s, u"ragioniere WHERE fl_web"_s), u"ROSSIG"_s);
    finestra.premi(u"cmdAnnullaSemaforo");
    finestra.premi(u"cmdConferma");
    // Joining a text with NULL gives NULL, which group_concat would skip. Reading ROSSI therefore
    // means the light was cleared to an empty string.
    QCOMPARE(prova.tutti(u"ds_cognome || cd_disciplinare"_s, u"ragioniere WHERE fl_web"_s), u"ROSSI"_s);
    QVERIFY(!finestra.visibile(u"cmdElimina"));

    finestra.scegli(u"tabDisciplinare", u"Ricerca");
    finestra.premi(u"cmdNuovo");
    // With a member chosen in the search, a new procedure starts out with that person, and the
    // button to pick another is disabled.
    QCOMPARE(finestra.testo(u"txtProfessionista"), u"ROSSI ANNA"_s);
    QVERIFY(!finestra.attivo(u"cmdProfessionista"));
}

void TestProcedimenti::morosi()
{
    Ufficio prova;
    // Opens the window with both members and the years each one owes. The result is the last
    // message, or aperta if the window did not close.
    const auto istruisci = [&prova](const QString &anniVerdi, std::initializer_list<Risposta> risposte) {
        Pilota finestra(prova.sessione, u"frmDisciplinare",
                        {.dati = ProcedimentoMorosi{{{prova.rossi, u"2024"_s}, {prova.verdi, anniVerdi}}}});
        finestra.scegli(u"cmbTipi", u"Morosità");
        finestra.scrivi(u"txtData1", u"02/03/2026");
        prova.risposte(risposte);
        finestra.premi(u"cmdOkAnnulla1");
        return finestra.aperta() ? u"aperta"_s : prova.dialogo.detti().last();
    };
    QCOMPARE(istruisci(u"2024"_s, {Risposta::Si}), u"2 procedimenti disciplinari inseriti!"_s);
    // ROSSI already has a procedure for 2024, and the No skips him. For VERDI 2024-2025 is not the
    // same as 2024, so his is added without a question.
    QCOMPARE(istruisci(u"2024-2025"_s, {Risposta::Si, Risposta::No}), u"1 procedimenti disciplinari inseriti!"_s);
    // Now both are repeats and both are refused, so nothing is inserted and the last message is
    // about VERDI.
    QVERIFY(istruisci(u"2024"_s, {Risposta::Si, Risposta::No, Risposta::No}).startsWith(u"VERDI UGO: esiste già"));
    QCOMPARE(prova.tutti(u"ds_elaborazione"_s), u"M2024 M2024 M2024-2025"_s);

    // The callback agrees to a repeat only when no transaction is open. Were the question asked
    // inside one, ROSSI would be skipped and the count would be 1, so this proves that no
    // transaction waits for the user.
    const int ripetuti = Procedimenti::istruisci(prova.db, {{{prova.verdi, u"2030"_s}, {prova.rossi, u"2024"_s}}},
                                                 {{u"dt_istruttoria"_s, QDate(2026, 3, 2)}},
                                                 [&prova](const QString &) { return !prova.db.inTransazione(); });
    QCOMPARE(ripetuti, 2);
}

void TestProcedimenti::alboUnico()
{
    RegistroProva prova;
    // Builds a row from constants without touching any table, since the function needs only these
    // two columns from before and after.
    const auto con = [&prova](int cdMatr, int tipo) {
        return *prova.db.primaRiga(u"SELECT ? AS cd_matr, ? AS tipo_provvedimento"_s, cdMatr, tipo);
    };
    const Edizione &nazionale = Edizione::trova(u"MERIDANT"_s);
    QCOMPARE(Procedimenti::daNotificare(nazionale, {}, con(1, 3)), QList{1});
    // Sanction 3 has to be reported when it is withdrawn as well as when it is imposed.
    QCOMPARE(Procedimenti::daNotificare(nazionale, con(1, 3), con(1, 1)), QList{1});
    // Moving the sanction to another member concerns both: the first loses it, the second receives
    // it.
    QCOMPARE(Procedimenti::daNotificare(nazionale, con(1, 3), con(2, 3)), QList({1, 2}));
    // Neither 2 nor 4 is a sanction to report, so a change between them tells nobody.
    QCOMPARE(Procedimenti::daNotificare(nazionale, con(1, 2), con(1, 4)), QList<int>());
}

void TestProcedimenti::censuraComunicata()
{
    UfficioNazionale prova;
    prova.db.esegui(u"INSERT INTO tb_tipi_disciplinare (ds_disciplinare) VALUES ('Deontologia')"_s);
    prova.db.esegui(
        u"INSERT INTO disciplinare (cd_matr, id_tipo_disciplinare, dt_istruttoria) VALUES (?, 1, '2019-01-01')"_s,
        prova.membro);
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    finestra.premi(u"cmdModifica");
    finestra.scegli(u"cmbTipoProvvedimento", u"Censura");
    finestra.scrivi(u"txtData5", u"10/01/2020");
    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.rispondi(Risposta::Si);
    // Registered before the press, because this page opens while the save is still running and has
    // to be confirmed from within.
    finestra.quandoSiApre(u"frmParametri12", [](Pilota &pagina) { pagina.premi(u"cmdAU_Conferma"); });
    finestra.premi(u"cmdOkAnnulla1");
    // On failure the messages shown by the window are printed, as they are the likeliest clue to
    // why nothing is waiting.
    QVERIFY2(prova.inAttesa().startsWith(u'0'), qPrintable(prova.dialogo.detti().join(u'\n'))); // the whole record
}

void TestProcedimenti::tipi()
{
    Ufficio prova;
    prova.aperto(prova.rossi);
    {
        // The inner block closes this window before the tables are emptied below.
        Pilota tabella(prova.sessione, u"frmGestTipiDisciplinare");
        prova.risposte({Risposta::Si});
        tabella.premi(u"cmdCancella");
        // A type still used by a procedure cannot be removed, even after the user has said yes.
        QVERIFY(prova.dialogo.detti().last().startsWith(u"Non è possibile cancellare il tipo specificato!"));
    }
    prova.db.eseguiTutti(u"DELETE FROM disciplinare; DELETE FROM tb_tipi_disciplinare"_s);
    Pilota finestra(prova.sessione, u"frmDisciplinare");
    finestra.premi(u"cmdNuovo");
    finestra.premi(u"cmdProfessionista");
    // With no types left the list offers only this prompt, and choosing it must count as no
    // choice. Comparing the whole list of messages also proves that nothing else was shown.
    finestra.scegli(u"cmbTipi", u"Inserire almeno un tipo");
    finestra.premi(u"cmdOkAnnulla1");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Indicare il tipo di procedimento!"_s});
    finestra.quandoSiApre(u"frmGestTipiDisciplinare", [](Pilota &tabella) {
        tabella.premi(u"cmdInserisce");
        tabella.scrivi(u"s_mskTipo", u"Formazione");
        tabella.premi(u"cmdConferma");
    });
    finestra.premi(u"mnuTipi");
    // The open window has to reload its list after the types change, and the prompt must give way
    // to the new entry.
    QCOMPARE(finestra.voci(u"cmbTipi"), QStringList{u"Formazione"_s});
}

PROVA(TestProcedimenti)
#include "test_procedures.moc"
