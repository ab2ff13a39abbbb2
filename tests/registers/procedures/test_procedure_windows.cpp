/*
 * Drives the windows of the registration procedures as a user would, then checks the messages
 * shown, the state of the controls and the rows left in the database. Each test builds its own
 * Prova, which joins a test register to at most one open window. Answers to questions are handed
 * to the dialogue before the button is pressed, because the question comes up while the press is
 * still being handled. Applications are entered through a window or written directly with
 * Domande::registra, and are then decided in a window or with Delibere::decidi.
 */
#include "letters/engine/letter_request.h"
#include "platform/database/locks.h"
#include "platform/values/long_work.h"
#include "registers/common/people/tax_code.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/notifications.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/enter_key.h"

// Qt Test runs each private slot as a test, except that eventoSuperato_data supplies the rows for
// eventoSuperato. No test relies on another, since the register is created afresh inside each.
class TestFinestrePratiche : public QObject
{
    Q_OBJECT

private slots:
    void dallaDomandaAllaDelibera();
    void ilCodiceCorrettoEDiUnAltro();
    void annoSbagliato();
    void numeroSbagliato();
    void dueNumeri();
    void unoSoloDelibera();
    void sospensione();
    void iscrizioniMultiple();
    void cariche();
    void chiVedeSoltantoNonCambia();
    void ogniRegistroLeSueDomande();
    void nessunoNuovoNellElencoDeiGiornalisti();
    void decisaUnaRestanoLeAltre();
    void elencoSuperato();
    void iscrizioniMultipleInterrotteOSuperate();
    void eventoSuperato_data();
    void eventoSuperato();
    void notificaConIlDirittoDellaClasse();
    void ogniNotificaIlSuoNumero();
    void cancellazionePerDecesso();
    void lUnicoEventoNonSiElimina();
    void chiStaUscendoNonNeFaDomanda();
};

namespace {

// The window is a member here while session, database and dialogue come from the base. C++
// destroys members before bases, so the window goes first and never outlives what it works on.
struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    // emplace destroys the window held so far before it builds the new one, so a test that calls
    // this twice works with the second window only.
    void apri(const Pilota::Nome &nome, const Passaggio &apertura) { finestra.emplace(sessione, nome, apertura); }
    // What the user is told when he confirms.
    QStringList conferma()
    {
        finestra->premi(u"conferma");
        return dialogo.detti();
    }
    // Writes the application without going through a window, so the tax code X is stored with no
    // question asked. Applicants differ only in surname, protocol number and register; a test that
    // needs a correct code has to put it in itself.
    void domanda(const QString &cognome, int protocollo, bool elencoSpeciale = false)
    {
        Domande::registra(db, {.elencoSpeciale = elencoSpeciale,
                               .persona = {{u"ds_cognome"_s, cognome},
                                           {u"ds_nome"_s, u"ANNA"_s},
                                           {u"dt_nascita"_s, u"1985-04-12"_s},
                                           {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                           {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                           {u"cd_sta_nascita"_s, u"ITA"_s},
                                           {u"cd_fiscale"_s, u"X"_s},
                                           {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                                           {u"ds_comune_res"_s, u"IMOLA"_s},
                                           {u"cd_cap_res"_s, u"40026"_s},
                                           {u"cd_sg_prov_res"_s, u"BO"_s},
                                           {u"codice_trib"_s, 1}},
                               .dati = {{u"cd_data_pres"_s, u"2026-03-01"_s},
                                        {u"dt_protocollo"_s, u"2026-03-01"_s},
                                        {u"nr_protocollo"_s, QString::number(protocollo)},
                                        {u"cd_mot_evento"_s, u"IS"_s}}});
    }
    // Empty until apri is called. A test resets it when it needs the window gone, for example to
    // have its record lock released.
    std::optional<Pilota> finestra;
};

// Compared with the whole list of messages, so an additional warning makes the test fail as well.
const QStringList eseguita{u"Operazione correttamente eseguita"_s};

} // namespace

void TestFinestrePratiche::dallaDomandaAllaDelibera()
{
    Prova prova;
    // Provides the court that is chosen by name below; OR REPLACE copes with a row already there
    // under the same key.
    prova.db.esegui(u"INSERT OR REPLACE INTO tribunale VALUES (1, 'Bologna', 0)"_s);
    const CodiceFiscale::Persona persona{u"ROSSI"_s, u"ANNA"_s, u"F"_s,     {1985, 4, 12},
                                         u"IMOLA"_s, u"BO"_s,   u"ITALIA"_s};
    prova.apri(u"frm06"_s, {.nrAlbo = 1});
    // The protocol date, 31/02/2026, does not exist on purpose: the first confirmation must be
    // refused with the name of that field.
    const std::vector<std::pair<QString, QString>> valori{
        {u"icognome"_s, u"rossi"_s},
        {u"inome"_s, u"anna"_s},
        {u"datanascita"_s, u"12/04/1985"_s},
        {u"cittanas"_s, u"IMOLA"_s},
        {u"provnas"_s, u"BO"_s},
        {u"naz"_s, u"ITA"_s},
        {u"codfisc"_s, CodiceFiscale::calcola(persona, CodiceFiscale::codiceLuogo(prova.db, persona))},
        {u"viares"_s, u"VIA EMILIA 1"_s},
        {u"capres"_s, u"40026"_s},
        {u"cittares"_s, u"IMOLA"_s},
        {u"ProvRes"_s, u"BO"_s},
        {u"datainvio"_s, u"01/03/2026"_s},
        {u"dataprot"_s, u"31/02/2026"_s},
        {u"numproto"_s, u"12"_s}};
    prova.finestra->scegli(u"sesso", u"F");
    prova.finestra->scegli(u"ctribunale", u"Bologna");
    for (const auto &[nome, valore] : valori)
        prova.finestra->scrivi(nome, valore);
    QCOMPARE(prova.conferma(), QStringList{u"Data non corretta!\nCampo: Data protocollo"_s});
    // The refusal leaves the window open with its contents, so correcting the one date is enough.
    prova.finestra->scrivi(u"dataprot"_s, u"02/03/2026"_s);
    QCOMPARE(prova.conferma(), eseguita);
    // Once the application is stored the button goes dead, and a second press cannot register it
    // twice.
    QVERIFY(!prova.finestra->attivo(u"conferma"));
    // Reads as ROSSI, -1 and 1: an applicant has a negative cd_matr until he is enrolled, and 1 is
    // the number of his application.
    QCOMPARE(prova.db.valore(u"SELECT ds_cognome || cd_matr || cd_domanda FROM ragioniere"_s), u"ROSSI-11"_s);

    prova.apri(u"frmistr"_s, {.operazione = u"IA"_s, .cdMatr = -1});
    QCOMPARE(prova.conferma(), QStringList{u"E' necessario digitare una data delibera !"_s});
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2026"_s);
    // Takes number 1 while the decision window is already open. The confirmation must therefore
    // work with the numbers as they are at that moment and give ROSSI 2.
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 1}}); // meanwhile, at another workstation
    QCOMPARE(prova.conferma(), eseguita);
    QCOMPARE(prova.finestra->testo(u"numalbo"), u"2"_s);
    // IS followed by 1: the state of an enrolled member, then the fl_web flag.
    QCOMPARE(prova.db.valore(u"SELECT cd_stato_attuale || fl_web FROM ragioniere WHERE nr_collegio = 2"_s), u"IS1"_s);
}

// The next member would be numbered on from the typo.
void TestFinestrePratiche::numeroSbagliato()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    prova.apri(u"frmistr"_s, {.operazione = u"IA"_s, .cdMatr = -1});
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2026"_s);
    // The register has no members yet, so the first free number is 1 and 1222 leaves a gap that
    // has to be confirmed.
    prova.finestra->scrivi(u"numalbo"_s, u"1222"_s);
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(prova.conferma().value(0), u"Il primo numero di iscrizione libero è 1. Assegnare comunque il 1222?"_s);
    // With No as the default, pressing Enter without reading does not accept the typo.
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    // The highest cd_matr is still that of the applicant, so refusing has enrolled nobody.
    QCOMPARE(prova.db.valore(u"SELECT MAX(cd_matr) FROM ragioniere"_s), -1);
}

// A dentist comes with his number 77; lists and certificates bear that of the section.
void TestFinestrePratiche::dueNumeri()
{
    Prova prova(u"CARVENTI"_s);
    // Has the highest number in section B, 90, from which the window arrives at 91 for the next
    // member. His general number 200 is a separate series.
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 200}, {u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 90}});
    prova.domanda(u"ROSSI"_s, 1);
    prova.apri(u"frmistr"_s, {.operazione = u"IA"_s, .cdMatr = -1});
    QCOMPARE(prova.finestra->voci(u"sezione"), QStringList({u"A  Medici Chirurghi"_s, u"B  Odontoiatri"_s}));
    prova.finestra->scegli(u"sezione", u"B  Odontoiatri");
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2026"_s);
    prova.finestra->scrivi(u"numalbo"_s, u"77"_s);
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(prova.conferma(), QStringList{u"Elenchi e certificati riporteranno B 91. Proseguire?"_s});
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    // After a No the cursor waits in the field to be corrected, the section number, and not in the
    // general number 77 that was typed deliberately.
    QCOMPARE(prova.finestra->fuoco(), u"numsezione"_s);
    prova.finestra->scrivi(u"numsezione"_s, u"77"_s);
    prova.conferma();
    // Section B with number 77, a space, then the general number 77: both were stored as typed,
    // although 90 and 200 were already in use.
    QCOMPARE(prova.db.valore(u"SELECT \"Set\" || nr_sezione || ' ' || nr_collegio FROM ragioniere "
                             "WHERE ds_cognome = 'ROSSI'"_s),
             u"B77 77"_s);
}

void TestFinestrePratiche::ilCodiceCorrettoEDiUnAltro()
{
    Prova prova;
    const CodiceFiscale::Persona persona{u"ROSSI"_s, u"ANNA"_s, u"F"_s,     {1985, 4, 12},
                                         u"IMOLA"_s, u"BO"_s,   u"ITALIA"_s};
    // Calculated from the applicant's real details, so it is correct for her; the warning below
    // can only be about its being in use.
    const QString codice = CodiceFiscale::calcola(persona, CodiceFiscale::codiceLuogo(prova.db, persona));
    // The member's surname is written with a space, so the two records differ in name and it is
    // the tax code that brings them together.
    prova.db.esegui(u"UPDATE ragioniere SET cd_fiscale = ? WHERE cd_matr = ?"_s, codice,
                    prova.iscritto(u"RO SSI"_s, u"ANNA"_s));
    prova.domanda(u"ROSSI"_s, 1); // with a wrong one
    const qint64 riga = prova.db.valore(u"SELECT rowid FROM tb_domande_rag"_s).toLongLong();
    prova.apri(u"frm06"_s, {.operazione = u"MO"_s, .riga = riga});
    // The application written by domanda() carries no sex, so it is chosen here before the code is
    // confirmed.
    prova.finestra->scegli(u"sesso", u"F");
    prova.finestra->scrivi(u"codfisc", codice);
    // Cancelling at the question leaves the window without saving, so no message of success
    // follows the warning.
    prova.dialogo.rispondi(Risposta::Annulla);
    QCOMPARE(prova.conferma(), QStringList{u"Codice fiscale già presente in archivio ! Continuare ?"_s});
}

void TestFinestrePratiche::annoSbagliato()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    prova.apri(u"frmistr"_s, {.operazione = u"IA"_s, .cdMatr = -1});
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2062"_s);
    // The same date is confirmed twice, first with No and then with Si. The check at the top of
    // the second round proves that No enrolled nobody.
    for (const Risposta giusta : {Risposta::No, Risposta::Si}) {
        QCOMPARE(prova.db.valore(u"SELECT MAX(cd_matr) FROM ragioniere"_s), -1);
        prova.dialogo.rispondi(giusta);
        QCOMPARE(prova.conferma().value(0), u"La data 10/03/2062 è fra più di un anno. È giusta?"_s);
        QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    }
    // The distant date is questioned but not forbidden: after a Si it is stored as typed.
    QCOMPARE(prova.db.valore(u"SELECT dt_iscrizione FROM ragioniere"_s), u"2062-03-10"_s);
}

void TestFinestrePratiche::unoSoloDelibera()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    prova.apri(u"frmistr"_s, {.operazione = u"IA"_s, .cdMatr = -1});
    // A second connection to the same database file plays the other workstation.
    Database altraPostazione(prova.db.percorso());
    const qint64 domanda = prova.db.valore(u"SELECT rowid FROM tb_domande_rag"_s).toLongLong();
    // The open decision window holds the lock on the application, so nobody else can take it.
    QVERIFY_THROWS_EXCEPTION(RecordInUso, BloccoRecord(altraPostazione, u"tb_domande_rag"_s, domanda));
    prova.finestra.reset();
    // Constructing the lock is itself the check: it would throw RecordInUso if closing the window
    // had not released the record.
    const BloccoRecord libera(altraPostazione, u"tb_domande_rag"_s, domanda);
}

void TestFinestrePratiche::sospensione()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // Opens frm09 afresh on each call and returns what the user was told. An empty end date is not
    // typed at all, which makes the suspension open-ended.
    const auto registra = [&](const QString &operazione, const QString &dal, const QString &al) {
        prova.apri(u"frm09"_s, {.operazione = operazione, .cdMatr = membro});
        prova.finestra->scrivi(u"datadelibera"_s, u"01/03/2026"_s);
        prova.finestra->scrivi(u"datada"_s, dal);
        if (!al.isEmpty())
            prova.finestra->scrivi(u"dataal"_s, al);
        prova.finestra->scrivi(u"dataprot"_s, u"01/03/2026"_s);
        // The protocol number is built from the start date, for example P02/03/2026, so the
        // entries that are stored do not share one.
        prova.finestra->scrivi(u"numproto"_s, u"P"_s + dal);
        return prova.conferma();
    };
    const auto stato = [&] { return prova.db.valore(u"SELECT cd_stato_attuale FROM ragioniere"_s); };
    QCOMPARE(registra(u"RS"_s, u"02/03/2026"_s, {}), QStringList{u"Non ci sono sospensioni da revocare!"_s});
    // The end, 1 March, comes a day before the start, 2 March, and the message names the field Al.
    QCOMPARE(registra(u"SO"_s, u"02/03/2026"_s, u"01/03/2026"_s),
             QStringList{u"La data digitata non e' corretta !\nCampo: Al"_s});
    QCOMPARE(registra(u"SO"_s, u"02/03/2026"_s, {}), QStringList{u"Operazione terminata correttamente !"_s});
    QCOMPARE(stato(), u"SO"_s);
    prova.dialogo.rispondi(Risposta::No); // a second one would take the place of the first
    registra(u"SO"_s, u"05/03/2026"_s, {});
    // Still the one row of the first suspension: the second was given up at the question.
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM tb_domande_rag"_s), 1);
    QCOMPARE(registra(u"RS"_s, u"10/03/2026"_s, {}), QStringList{u"Operazione terminata correttamente !"_s});
    // The revocation puts the member back to IS, the state of someone enrolled.
    QCOMPARE(stato(), u"IS"_s);
}

void TestFinestrePratiche::iscrizioniMultiple()
{
    Prova prova(u"FALCORIN"_s);
    // A former member of section A with number 7. He must come back into his own section, whatever
    // is chosen for the newcomers.
    const int torna = prova.iscritto(u"TORNA"_s, u"UGO"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 7}});
    const auto chiede = [&](Domande::Tipo tipo, const QString &motivo, const QString &giorno) {
        Domande::registra(prova.db, {.tipo = tipo,
                                     .cdMatr = torna,
                                     .dati = {{u"cd_data_pres"_s, giorno},
                                              {u"dt_protocollo"_s, giorno},
                                              {u"nr_protocollo"_s, u"90"_s},
                                              {u"cd_mot_evento"_s, motivo}}});
    };
    chiede(Domande::Tipo::Cancellazione, u"RI"_s, u"2020-01-10"_s);
    // He has to be cancelled first, since the application that follows is to enrol him again. His
    // cancellation is the first application in the database, hence the key 1.
    Delibere::decidi(prova.sessione, {.domanda = 1, .data = {2020, 2, 1}, .decorrenza = {2020, 2, 1}});
    chiede(Domande::Tipo::Reiscrizione, u"RE"_s, u"2026-01-10"_s);
    // The length of the surname serves as protocol number: 7, 4 and 5, all different.
    for (const QString &cognome : {u"BIANCHI"_s, u"NERI"_s, u"VERDI"_s})
        prova.domanda(cognome, int(cognome.size()));
    prova.apri(u"frmIscrizioniMultiple"_s, {});
    // The rows run BIANCHI, NERI, TORNA, VERDI. Only TORNA brings a section with him, so only the
    // third cell is filled.
    QCOMPARE(prova.finestra->colonna(u"elenco", u"Set"), QStringList({{}, {}, u"A"_s, {}}));
    // NERI, row 1, is left out to show that unticked applications are not touched.
    for (const int riga : {0, 2, 3})
        prova.finestra->segna(u"elenco", riga);
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2026"_s);
    prova.finestra->scegli(u"sezione"_s, u"B"_s);
    const QStringList detti = prova.conferma();
    QCOMPARE(detti.size(), 1);
    QVERIFY(detti.first().startsWith(eseguita.first() + u"\n\nCertificati"_s));
    // The certificates are announced for the three enrolled, in the order of the list and without
    // NERI.
    QVERIFY(detti.first().contains(u"titolo professionale di:\nBIANCHI ANNA\nTORNA UGO\nVERDI ANNA\nVa inserito"));
    QCOMPARE(prova.finestra->righe(u"elenco"), 1);
    // General numbers follow the list: BIANCHI 102, TORNA 103, VERDI 104. Section numbers run
    // separately: TORNA goes on from 7 to A8, while the newcomers open section B with 1 and 2.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(ds_cognome || nr_collegio || \"Set\" || nr_sezione, ' ') "
                             "FROM ragioniere WHERE cd_matr > 0"_s),
             u"TORNA103A8 BIANCHI102B1 VERDI104B2"_s);
}

void TestFinestrePratiche::cariche()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.apri(u"frmcaric"_s, {.cdMatr = membro});
    prova.finestra->premi(u"cmdInserisce"_s);
    prova.finestra->scegli(u"carica", u"Presidente"_s);
    prova.finestra->scrivi(u"dal"_s, u"01/01/2026"_s);
    // Ends the day before it begins, so it must be refused.
    prova.finestra->scrivi(u"al"_s, u"31/12/2025"_s);
    QCOMPARE(prova.conferma(), QStringList{u"La data digitata non e' corretta !\nCampo: Al"_s});
    // An empty end date is accepted: the office is still held.
    prova.finestra->scrivi(u"al"_s, {});
    QCOMPARE(prova.conferma(), eseguita);
    // Reads the office in the member's record together with the president named in the provincial
    // data, because both have to change at once. In SQL a null makes the whole concatenation null,
    // so each half that is not set shows as a dash.
    const auto presidente = [&] {
        return prova.db.valore(u"SELECT COALESCE(Carica, '-') || COALESCE(cd_matr_pres || ds_cognome_pres, '-') "
                               "FROM ragioniere, collegio_provinciale"_s);
    };
    // PR from the member's record, then his number 1 and surname from the provincial data.
    QCOMPARE(presidente(), u"PR1ROSSI"_s);
    prova.dialogo.rispondi(Risposta::Si);
    prova.finestra->premi(u"cancella"_s);
    // Deleting the office clears both places, not just the member's record.
    QCOMPARE(presidente(), u"--"_s);
}

void TestFinestrePratiche::chiVedeSoltantoNonCambia()
{
    Prova prova;
    // Set before the window is opened. With this level the user still gets in, but the buttons
    // that start a procedure are disabled.
    prova.sessione.utente.livello = u"3"_s;
    prova.apri(u"frm05"_s, {});
    QVERIFY(!prova.finestra->attivo(u"domiscr"));
    QVERIFY(!prova.finestra->attivo(u"iscralbo"));
    QVERIFY(!prova.finestra->attivo(u"cancprat"));
}

void TestFinestrePratiche::ogniRegistroLeSueDomande()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    // The only application for the special list; each of the two windows below must show one name
    // and not the other.
    prova.domanda(u"VERDI"_s, 2, true);
    prova.apri(u"frmIscrizioniMultiple"_s, {});
    QCOMPARE(prova.finestra->colonna(u"elenco", u"nome"), QStringList{u"ROSSI ANNA"_s});
    prova.apri(u"frmDomandeAlbo"_s, {.operazione = u"IA"_s, .elencoSpeciale = true});
    QCOMPARE(prova.finestra->colonna(u"GrTable", u"nome"), QStringList{u"VERDI ANNA"_s});
    // Has to be arranged before the press, because the decision window opens during it. It must
    // take the register over from the list it was opened from.
    prova.finestra->quandoSiApre(u"frmistr",
                                 [](Pilota &delibera) { QCOMPARE(delibera.testo(u"registro"), u"Elenco Speciale"_s); });
    prova.finestra->premi(u"cmdScegli");
}

// Theirs is a section of the Ravi. Whoever an old register has on the other one can leave it.
void TestFinestrePratiche::nessunoNuovoNellElencoDeiGiornalisti()
{
    const Controfigura scelta(u"frm00");
    Prova medici(u"CARVENTI"_s);
    medici.apri(u"frm05"_s, {});
    // In this register new applications and transfers are both possible on the other list.
    medici.finestra->premi(u"optRegistro1");
    QVERIFY(medici.finestra->attivo(u"domiscr") && medici.finestra->attivo(u"cmdpassaggio"));

    Prova prova(u"NEBROVA"_s);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.apri(u"frm05"_s, {});
    // With nobody on the other list there is nothing to choose, so the option and the transfer are
    // hidden.
    QVERIFY(!prova.finestra->visibile(u"optRegistro1") && !prova.finestra->visibile(u"cmdpassaggio"));
    QVERIFY(prova.finestra->attivo(u"domiscr"));

    // One member with any state on the other list is enough to make it selectable. The window is
    // opened again so that it finds him.
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"cd_stato_elenco"_s, u"CA"_s}});
    prova.apri(u"frm05"_s, {});
    QVERIFY(prova.finestra->attivo(u"domiscr") && !prova.finestra->attivo(u"cmdpassaggio"));
    prova.finestra->premi(u"optRegistro1");
    // On the other list the buttons swap: no new application, but a transfer out of it.
    QVERIFY(!prova.finestra->attivo(u"domiscr") && prova.finestra->attivo(u"cmdpassaggio"));
    QVERIFY(prova.finestra->attivo(u"Command3D1"));
}

void TestFinestrePratiche::decisaUnaRestanoLeAltre()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    prova.domanda(u"VERDI"_s, 2);
    prova.apri(u"frmDomandeAlbo"_s, {.operazione = u"IA"_s});
    // Decides the selected application from start to finish. The steps inside run while premi is
    // still at work, and Return after the confirmation must close the decision window, or the list
    // would not get control back.
    const auto decidi = [&prova] {
        prova.finestra->quandoSiApre(u"frmistr", [](Pilota &delibera) {
            delibera.scrivi(u"delibera", u"16/03/2026");
            delibera.premi(u"conferma");
            delibera.tasto(Qt::Key_Return);
            QVERIFY(!delibera.aperta());
        });
        prova.finestra->premi(u"cmdScegli");
    };
    decidi();
    QCOMPARE(prova.finestra->colonna(u"GrTable", u"nome"), QStringList{u"VERDI ANNA"_s});
    // After a decision the focus is on the exit button and Enter is tied to it, so one keystroke
    // too many leaves the list and does not open the next application.
    QCOMPARE(prova.finestra->fuoco(), u"esci"_s);
    QVERIFY(TastoInvio::inRisalto(prova.finestra->trova<QPushButton>(u"esci")));
    decidi();
    // With the last application decided the list is empty and closes by itself.
    QVERIFY(!prova.finestra->aperta());

    prova.domanda(u"NERI"_s, 3);
    prova.apri(u"frmDomandeAlbo"_s, {.operazione = u"SN"_s});
    // Only decided applications wait for a notice, so NERI, registered but not decided, is not in
    // this list.
    QCOMPARE(prova.finestra->colonna(u"GrTable", u"nome"), QStringList({u"ROSSI ANNA"_s, u"VERDI ANNA"_s}));
}

void TestFinestrePratiche::elencoSuperato()
{
    Prova prova;
    const auto riga = [&prova] { return prova.db.valore(u"SELECT rowid FROM tb_domande_rag"_s).toLongLong(); };
    prova.domanda(u"ROSSI"_s, 1);
    const qint64 elencata = riga();
    prova.apri(u"frmDomandeAlbo"_s, {.operazione = u"CP"_s});
    // Read while ROSSI's application still exists, to be used after the row has passed to someone
    // else.
    const Notifiche::Pratica daNotificare = Notifiche::leggi(prova.db, u"C"_s, elencata, 0);
    Domande::elimina(prova.sessione, elencata);
    prova.domanda(u"VERDI"_s, 2);
    // SQLite hands the freed rowid to the new application. The test depends on it: with a
    // different key, a plain lookup would already fail and nothing would be proved.
    QCOMPARE(riga(), elencata);
    // The key is found but belongs to VERDI now, so the notice must be refused and not marked on
    // the wrong application.
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Notifiche::segna(prova.db, daNotificare, u"9"_s));
    prova.dialogo.rispondi(Risposta::Si);
    prova.finestra->premi(u"cmdScegli");
    QCOMPARE(prova.dialogo.detti().last(), u"La domanda non è più in archivio!");
    // VERDI's application has survived the Si that was meant for ROSSI's.
    QCOMPARE(prova.db.valore(u"SELECT ds_cognome FROM ragioniere"_s).toString(), u"VERDI");
}

void TestFinestrePratiche::iscrizioniMultipleInterrotteOSuperate()
{
    Prova prova;
    const auto iscritti = [&prova] {
        return prova.db.valore(u"SELECT group_concat(ds_cognome) FROM ragioniere WHERE cd_matr > 0"_s).toString();
    };
    prova.domanda(u"BIANCHI"_s, 1);
    prova.domanda(u"ROSSI"_s, 2);
    prova.apri(u"frmIscrizioniMultiple"_s, {});
    prova.finestra->premi(u"cmdSeleziona");
    prova.finestra->scrivi(u"delibera"_s, u"10/03/2026"_s);
    {
        // The progress display answers whether to go on: yes while 0 are done, no after the first.
        // This stops the work at 1 of 2.
        LavoroLungo::mostraCon([](const QString &, int) { return [](int fatte) { return fatte == 0; }; }, {});
        // QCOMPARE returns from the test when it fails, so the guard is what restores the display
        // for the tests that follow.
        const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
        QCOMPARE(prova.conferma(), QStringList{u"Operazione interrotta: iscrizioni eseguite 1 su 2."_s});
    }
    // The interruption does not undo what was completed: BIANCHI stays enrolled.
    QCOMPARE(iscritti(), u"BIANCHI");

    // Removes ROSSI's application, which has the highest rowid, so VERDI's can receive the same
    // key while the window still lists ROSSI.
    Domande::elimina(prova.sessione, prova.db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag"_s).toLongLong());
    prova.domanda(u"VERDI"_s, 3);
    prova.finestra->premi(u"cmdSeleziona");
    QCOMPARE(prova.conferma(), QStringList{u"La domanda non è più in archivio!"_s});
    // VERDI has not been enrolled in the place of ROSSI.
    QCOMPARE(iscritti(), u"BIANCHI");
}

void TestFinestrePratiche::eventoSuperato_data()
{
    // The tag of each row is also the name of the window to open. The event is written as three
    // codes, split at the spaces into cd_evento, cd_tip_evento and cd_mot_evento.
    QTest::addColumn<QString>("pulsante");
    QTest::addColumn<QString>("evento");
    QTest::newRow("frm02") << "cancella"
                           << "AL CA RI";
    QTest::newRow("frm09") << "elimina"
                           << "AL IS SO";
    QTest::newRow("frmcaric") << "cancella"
                              << "CS PR PR";
}

// While a list is open its last event is deleted elsewhere, and the row goes to an event of another member.
void TestFinestrePratiche::eventoSuperato()
{
    QFETCH(QString, pulsante);
    QFETCH(QString, evento);
    Prova prova;
    const int suo = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int altro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    const QStringList codici = evento.split(u' ');
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
                    "VALUES (?, ?, ?, ?, '2026-01-01')"_s,
                    suo, codici[0], codici[1], codici[2]);
    // Must be read straight after the insert, since it is the key of the latest row added.
    const qint64 riga = prova.db.ultimaChiave();
    prova.apri(QString::fromLatin1(QTest::currentDataTag()), {.operazione = u"SO"_s, .cdMatr = suo});
    // Changing the owner under an unchanged rowid has the same effect as a deletion followed by
    // reuse of the key.
    prova.db.esegui(u"UPDATE status_ragioniere SET cd_matr = ? WHERE rowid = ?"_s, altro, riga);
    if (evento != u"AL CA RI") // that window looks before it asks
        prova.dialogo.rispondi(Risposta::Si);
    prova.finestra->premi(pulsante);
    QCOMPARE(prova.dialogo.detti().last(), u"L'evento è stato modificato o eliminato da un altro utente.");
    // The event, now VERDI's, is still there: the window compared more than the key before
    // deleting.
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE rowid = ?"_s, riga));
}

void TestFinestrePratiche::notificaConIlDirittoDellaClasse()
{
    Prova prova;
    prova.popola();
    // Takes the place of the letter window and reports it as confirmed, so the notice goes through
    // without printing anything.
    const Controfigura lettere(u"frmStampaLettere", Passaggio{.confermato = true});
    const qint64 sospensione =
        prova.db.valore(u"SELECT rowid FROM tb_domande_rag WHERE st_istruttoria = 'SO'"_s).toLongLong();
    prova.apri(u"frm10"_s, {.classe = u"C"_s, .riga = sospensione});
    prova.finestra->premi(u"stampa");
    QCOMPARE(lettere.ricevuto().dati.come<RichiestaLettera>().domanda, sospensione);
    // The application is marked as notified once the letter window has been confirmed.
    QCOMPARE(prova.db.valore(u"SELECT cd_notifica FROM tb_domande_rag WHERE rowid = ?"_s, sospensione), 1);

    // The user keeps a right on one area only. The same window must then refuse class C and open
    // for class P.
    prova.sessione.utente.diritti = {{Area::PraticantiPratiche, Aprire}};
    prova.apri(u"frm10"_s, {.classe = u"C"_s, .riga = sospensione});
    QVERIFY(!prova.finestra->aperta());
    prova.apri(u"frm10"_s,
               {.classe = u"P"_s, .riga = prova.db.valore(u"SELECT MIN(rowid) FROM tb_domande_prat"_s).toLongLong()});
    QVERIFY(prova.finestra->aperta());
}

// The procedure is opened with a notice, too.
void TestFinestrePratiche::ogniNotificaIlSuoNumero()
{
    Prova prova(u"DORVALIS"_s);
    const Controfigura lettere(u"frmStampaLettere", Passaggio{.confermato = true});
    prova.domanda(u"ROSSI"_s, 1);
    const qint64 domanda = prova.db.valore(u"SELECT rowid FROM tb_domande_rag"_s).toLongLong();
    // Returns the number the window proposed, a > and the number stored afterwards, so one
    // comparison covers both.
    const auto notifica = [&](const QString &numero) {
        prova.apri(u"frm10"_s, {.classe = u"C"_s, .riga = domanda});
        const QString prima = prova.finestra->testo(u"protonotifica");
        prova.finestra->scrivi(u"protonotifica", numero);
        prova.finestra->premi(u"stampa");
        return prima + u'>' + prova.db.valore(u"SELECT nr_prot_notifica FROM tb_domande_rag"_s).toString();
    };
    // The list does not stay open when it has nothing to show, so a closed window counts as 0.
    const auto daNotificare = [&] {
        prova.apri(u"frmDomandeAlbo"_s, {.operazione = u"SN"_s});
        return prova.finestra->aperta() ? prova.finestra->righe(u"GrTable") : 0;
    };
    QCOMPARE(notifica(u"5"_s), u">5"_s);
    Delibere::decidi(prova.sessione, {.domanda = domanda, .data = {2026, 3, 10}, .numeri = {.sezione = u"A"_s}});
    QCOMPARE(daNotificare(), 1);
    // The 5 of the first notice is not proposed again: the decision needs a notice with a number
    // of its own.
    QCOMPARE(notifica(u"9"_s), u">9"_s);
    QCOMPARE(daNotificare(), 0);
    // A further notice about the same decision does start from the number already given, 9, and
    // replaces it with 12.
    QCOMPARE(notifica(u"12"_s), u"9>12"_s); // to the public prosecutor
}

// The tick in his record alone keeps fees and reminders from him.
void TestFinestrePratiche::cancellazionePerDecesso()
{
    Prova prova;
    const int chi = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const QStringList daSegnare{
        u"Va segnato «Deceduto» anche nella scheda: altrimenti, fino alla delibera, riceve quote e solleciti."_s};
    prova.apri(u"frm06"_s, {.operazione = u"CA"_s, .classe = u"C"_s, .cdMatr = chi});
    prova.finestra->scrivi(u"datainvio"_s, u"01/03/2026"_s);
    prova.finestra->scrivi(u"dataprot"_s, u"01/03/2026"_s);
    prova.finestra->scrivi(u"numproto"_s, u"12"_s);
    QCOMPARE(prova.conferma(), eseguita);
    // Reopens the stored application to change the reason for leaving, and returns the messages of
    // that confirmation.
    const auto corretta = [&](QStringView motivo) {
        prova.apri(u"frm06"_s, {.operazione = u"MO"_s,
                                .riga = prova.db.valore(u"SELECT rowid FROM tb_domande_rag"_s).toLongLong()});
        prova.finestra->scegli(u"motcanc", motivo);
        return prova.conferma();
    };
    // The reminder comes in addition to the success message: the correction is saved all the same.
    QCOMPARE(corretta(u"Deceduto"), daSegnare + eseguita);
    prova.db.esegui(u"UPDATE ragioniere SET fl_decesso = 'S'"_s);
    // With the tick already in the record there is nothing left to remind of.
    QCOMPARE(corretta(u"Deceduto"), eseguita);
}

void TestFinestrePratiche::lUnicoEventoNonSiElimina()
{
    Prova prova;
    // The member has no event besides his enrolment. No answer is prepared, because the refusal
    // comes without a question.
    prova.apri(u"frm02"_s, {.cdMatr = prova.iscritto(u"ROSSI"_s, u"ANNA"_s)});
    prova.finestra->premi(u"cancella");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La prima iscrizione non può essere eliminata!"_s});
}

// His application could only be turned down or deleted again.
void TestFinestrePratiche::chiStaUscendoNonNeFaDomanda()
{
    Prova prova;
    prova.domanda(u"ROSSI"_s, 1);
    // Decides the most recent application. The decision is dated 10 March each time; only the day
    // it takes effect varies.
    const auto approva = [&](QDate giorno) {
        const qint64 domanda = prova.db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag"_s).toLongLong();
        return Delibere::decidi(prova.sessione, {.domanda = domanda, .data = {2026, 3, 10}, .decorrenza = giorno});
    };
    const int chi = approva({2026, 3, 10}).cdMatr;
    const Passaggio domanda{.operazione = u"CA"_s, .classe = u"C"_s, .cdMatr = chi};
    prova.apri(u"frm06"_s, domanda);
    // An enrolled member with no departure decided can apply to leave.
    QVERIFY(prova.finestra->aperta());
    prova.finestra.reset();
    Domande::registra(prova.db, {.tipo = Domande::Tipo::Cancellazione,
                                 .cdMatr = chi,
                                 .dati = {{u"cd_data_pres"_s, u"2026-03-11"_s},
                                          {u"dt_protocollo"_s, u"2026-03-11"_s},
                                          {u"nr_protocollo"_s, u"2"_s},
                                          {u"cd_mot_evento"_s, u"RI"_s}}});
    // Decided on 10 March but effective from 31 December. The decision alone is enough to bar
    // another application, and the message gives the day it takes effect.
    approva({2026, 12, 31});
    prova.apri(u"frm06"_s, domanda);
    QVERIFY(!prova.finestra->aperta());
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il nominativo non è più iscritto nel registro dal 31/12/2026!"_s});
}

PROVA(TestFinestrePratiche)
#include "test_procedure_windows.moc"
