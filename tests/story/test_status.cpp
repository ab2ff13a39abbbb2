/*
 * Moves one member through registrations, suspensions, passages and cancellations, and checks that
 * search, prints, lists, fees, certificates, letters and exports agree on how he stands. Prova
 * compares states over seeded lives, with the life itself as the measure. Spostata makes real
 * applications and decisions and keeps its own list of registrations, from which the expected
 * number and day are worked out. Both depend on the clock of the test dialogue: it has to be set,
 * and the state brought up to that day, before anybody is asked.
 */
#include "core/operations.h"
#include "core/setting_names.h"
#include "exchange/unload/unload_fixture.h"
#include "fees/generation/yearly/payers.h"
#include "letters/engine/letters.h"
#include "national/tax_registry/selection.h"
#include "prints/data/print_table.h"
#include "prints/data/status_at_date.h"
#include "prints/lists/change_card.h"
#include "prints/lists/changes.h"
#include "prints/lists/member_list.h"
#include "registers/certificates/certificates.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/sections.h"
#include "registers/members/record/record.h"
#include "registers/members/search/search.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/events.h"
#include "registers/procedures/status_upkeep.h"
#include "registers/qualifications/sectors/sectors.h"
#include "support/driver.h"
#include "support/member_life.h"
#include "support/test_main.h"

// Everybody who asks what a member is today hears the same.
class TestStatoOvunque : public QObject
{
    Q_OBJECT

private slots:
    void tuttiDiconoLoStesso_data();
    void tuttiDiconoLoStesso();
    void ilNumeroDiQuelGiorno_data();
    void ilNumeroDiQuelGiorno();
    void cambiaSezionePrimaDelPassaggio_data();
    void cambiaSezionePrimaDelPassaggio();
    void ilNumeroCorrettoStaSulCertificato();
    void tornaSullElenco();
};

namespace {

// One member, and what each feature takes him for on one of the registers: IS, SO, CA, or nothing.
struct Prova : ProvaScarico
{
    // Number and day on the Elenco Speciale are there from the start, because a life may take him
    // to that register without an application that would give them. His key doesn't change between
    // lives, so the selection is written once.
    explicit Prova(const QString &edizione) : ProvaScarico(edizione)
    {
        impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 5); // the suspensions in course
        lui = iscritto(u"ROSSI"_s, u"UGO"_s,
                       {{u"nr_elenco"_s, 7},
                        {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 1)},
                        {u"dt_nascita"_s, QDate(1980, 1, 1)}});
        Selezione::scrivi(sessione, {lui});
    }

    // Asks once for each state and joins those under which he is found. One hit gives "SO", none
    // gives an empty text, and a member found under two gives "IS+SO", which equals no expected
    // state and so makes the test fail.
    QString perStato(const std::function<bool(const QString &)> &trovato)
    {
        QStringList stati{u"IS"_s, u"SO"_s, u"CA"_s};
        stati.removeIf([&](const QString &stato) { return !trovato(stato); });
        return stati.join(u'+');
    }
    QString ricerca(bool elenco)
    {
        return perStato([&](const QString &stato) {
            return !RicercaAlbo{.elencoSpeciale = elenco, .stato = stato}.trovati(sessione).isEmpty();
        });
    }
    QString stampaAlbo(bool elenco)
    {
        // The three states are printed together, so it is the row that must say which one is his.
        Stampe::creaStatoAllaData(sessione,
                                  {.stati = u"IS-SO-CA"_s, .giorno = dialogo.oggi(), .elencoSpeciale = elenco});
        return db.valore(u"SELECT StatoAttuale FROM locale.tmpStampaAlbo"_s).toString();
    }
    QString elenco(bool elenco)
    {
        // The list refuses when it can't be prepared, and that counts as not being on it. The
        // period has no beginning and ends in 2099, so it leaves out no day of the lives.
        return perStato([&](const QString &stato) {
            try {
                ElencoIscritti{.elencoSpeciale = elenco, .stato = stato, .periodo = {{}, {2099, 1, 1}}}.prepara(
                    sessione);
                return true;
            } catch (const Rifiuto &) {
                return false;
            }
        });
    }
    QString quote(bool elenco)
    {
        // A run is for the current year and for one register; a refusal counts as nobody to pay.
        const auto paga = [&](bool sospesi) {
            Quote::Emissione emissione{.sospesi = sospesi};
            emissione.parametri.ambito = {dialogo.oggi().year(),
                                          elenco ? Quote::Soggetti::Elenco : Quote::Soggetti::Albo};
            try {
                return !Quote::leggiContribuenti(sessione, emissione).empty();
            } catch (const Rifiuto &) {
                return false;
            }
        };
        // The run without the suspended comes first: who pays there is IS, and SO is left for who
        // pays only when the suspended are let in. Someone cancelled pays in neither, so this
        // returns an empty text and not CA.
        return paga(false) ? u"IS"_s : paga(true) ? u"SO"_s : QString();
    }
    QString certificato(bool elenco)
    {
        const auto chi = Certificati::leggi(sessione, false, lui, elenco);
        // The answer may concern the other register, and then he has no certificate on this one. A
        // suspension is told by the reason and not by the state, so the reason is looked at first.
        return chi.elencoSpeciale != elenco ? QString() : chi.motivo == u"SO" ? u"SO"_s : chi.stato;
    }
    QString scarico(bool elenco)
    {
        Scarico::scaricaIscritti(
            sessione,
            {.caselle = {Scarico::Nominativo, Scarico::Sospensione, Scarico::Cancellazione}, .elencoSpeciale = elenco},
            {file()});
        const std::vector<Record> righe = scaricate();
        // The order matters: a row with both a suspension and a cancellation day belongs to
        // somebody who has left, so CA is tried before SO. No row at all means that he isn't on
        // this register.
        return righe.empty()                                      ? QString()
               : !righe[0].testo(u"Data Cancellazione").isEmpty() ? u"CA"_s
               : !righe[0].testo(u"Data Sospensione").isEmpty()   ? u"SO"_s
                                                                  : u"IS"_s;
    }
    // The card isn't asked for one register, so the caller compares it with a suspension on either
    // of them.
    bool pubblicatoSospeso()
    {
        return !Disciplina::scheda(sessione, lui, u"ROSSI UGO"_s, dialogo.oggi()).sospensioni.isEmpty();
    }

    int lui;
};

// One member whom the council moves about, and with what he was registered each time.
struct Spostata : RegistroProva
{
    struct Iscrizione
    {
        QDate dal; // on that register, or in that section
        bool elenco;
        QString numero; // "501", "B 21"
    };

    // The first member is there to hold the numbers 500 and B 20, so that hers become 501 or B 21.
    // His events and his current state are removed, which keeps him out of prints and fee runs
    // where the first row is taken to be hers.
    explicit Spostata(const QString &edizione) : RegistroProva(edizione)
    {
        iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 500}, {u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 20}});
        db.esegui(u"DELETE FROM status_ragioniere"_s);
        db.esegui(u"DELETE FROM stato_attuale"_s);
    }
    void ilGiorno(QDate giorno)
    {
        // The clock goes first, since nuovoGiorno brings into effect what was decided for a day
        // that has now come. Moving the clock without it would leave a passage decided in December
        // for January waiting.
        dialogo.impostaAdesso(giorno.startOfDay());
        novita = Scadenze::nuovoGiorno(sessione);
    }
    // She applies and the council decides on that day; from the other one it counts.
    void decide(Domande::Tipo tipo, QDate giorno, QDate dal, bool elenco = false)
    {
        using enum Domande::Tipo;
        // The day comes before the application, so that whatever fell due earlier has already
        // happened when the council decides.
        ilGiorno(giorno);
        const QString motivo = tipo == Passaggio       ? QString()
                               : tipo == Cancellazione ? u"RI"_s
                               : tipo == Reiscrizione  ? u"RE"_s
                                                       : u"IS"_s;
        // Her particulars go along only the first time, when lei is still 0 and there is no record
        // to refer to. Later applications find her by her key.
        Domande::registra(db, {.tipo = tipo,
                               .elencoSpeciale = elenco,
                               .cdMatr = lei,
                               .persona = tipo == Iscrizione ? persona : QVariantMap(),
                               .dati = {{u"cd_data_pres"_s, giorno},
                                        {u"dt_protocollo"_s, giorno},
                                        {u"nr_protocollo"_s, QString::number(++protocollo)},
                                        {u"cd_mot_evento"_s, motivo}}});
        // The application just registered is the one with the highest rowid, so nothing may be
        // registered between the two calls.
        const Delibere::Risultato esito =
            Delibere::decidi(sessione, {.domanda = db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag"_s).toLongLong(),
                                        .data = giorno,
                                        .decorrenza = dal,
                                        .numeri = {.sezione = sezione}});
        lei = esito.cdMatr;
        // Written as the certificate has it: "B 21" where the edition has sections, "501" where it
        // hasn't. Without a number the result is 0, which would show up as a mismatch in the
        // comparisons.
        const QString numero = sessione.edizione.conSezioni()
                                   ? sezione + u' ' + QString::number(esito.numeri.nellaSezione.value_or(0))
                                   : QString::number(esito.numeri.iscrizione.value_or(0));
        // The flag says where she stands when she applies, so a passage is noted on the opposite
        // register: with false she ends on the Elenco Speciale. A cancellation adds nothing,
        // because afterwards the registration that she left is still the one to be shown.
        if (tipo != Cancellazione)
            iscrizioni.push_back({dal, tipo == Passaggio ? !elenco : elenco, numero});
    }
    // A change of section takes no application: she gets a sector of section A and the section
    // follows from it. Later decisions ask for A as well, since sezione is changed here.
    void passaInSezioneA(QDate dal)
    {
        ilGiorno(dal);
        sezione = u"A"_s;
        db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) SELECT ?, Sezione, Settore, ? "
                  "FROM tb_settori WHERE Sezione = 'A' AND UPPER(AppName) = ? LIMIT 1"_s,
                  lei, dal, sessione.edizione.codice);
        Sezioni::aggiorna(sessione, lei);
        // The new number is read back from the program and not worked out here, so for this entry
        // the checks show that the others agree with it.
        iscrizioni.push_back({dal, false, NumeroIscrizione::testo(sessione, u"C", lei)});
    }
    // Undoes the event in the first row of her history and forgets the last registration noted
    // here. The two match only right after a decision that added one; after a cancellation the
    // wrong entry would go.
    void annullaIscrizione()
    {
        const Condizione storico = Eventi::storico(lei);
        Eventi::eliminaUltimo(sessione, *db.primaRiga(storico.testo, storico.valori));
        iscrizioni.pop_back();
    }
    // "B 21 dal 10/03/2015", or nothing
    QString atteso(bool elenco, QDate giorno) const
    {
        // Searching from the end finds the latest registration on that register that had begun by
        // then, which needs the list to be in order of day. With a passage from 1 January 2020,
        // the day before gives her number on the Ravi and nothing on the Elenco Speciale.
        const auto sua = std::ranges::find_if(iscrizioni | std::views::reverse, [&](const Iscrizione &iscrizione) {
            return iscrizione.elenco == elenco && iscrizione.dal <= giorno;
        });
        return sua == iscrizioni.rend() ? QString() : sua->numero + u" dal "_s + testoData(sua->dal);
    }

    QString stampaAlbo(bool elenco, QDate giorno)
    {
        // CA is among the states, so a register that she has left still prints her with the number
        // she had there.
        Stampe::creaQStampa(sessione, {.situazione = {u"IS-SO-CA"_s, giorno, elenco}});
        const auto riga = db.primaRiga(u"SELECT NumeroRegistro, DataRegistro FROM locale.qStampa"_s);
        return riga ? riga->testo(0) + u" dal "_s + testoData(riga->data(1)) : QString();
    }
    QString certificato(bool elenco)
    {
        const QString testo =
            Certificati::certificatoIscritto(sessione, lei, {.modello = u"certis3.doc"_s, .elencoSpeciale = elenco})
                .documento()
                .testo();
        // The dots in the day stand for any character. If the sentence isn't found the capture is
        // empty, and the comparison with the expected text fails.
        static const QRegularExpression iscritta(u"al n\\. (.* dal ../../....)"_s);
        return iscritta.match(testo).captured(1);
    }
    QString lettera(bool elenco)
    {
        const QString testo = letteraIscritto(sessione, {.modello = u"LA_Conferma di iscrizione.doc"_s,
                                                         .chiave = lei,
                                                         .nrAlbo = 1,
                                                         .elencoSpeciale = elenco,
                                                         .stato = u"IS"_s})
                                  .documento()
                                  .testo();
        static const QRegularExpression iscritta(
            u"Numero di iscrizione\\s+(\\d+) ?([AB]?)[^\\n]*\\s+Data di iscrizione\\s+(\\S+)"_s);
        const auto trovata = iscritta.match(testo);
        // The letter puts the number before the section, so "21 B" is turned into "B 21"; without
        // a section the space in front is trimmed and "501" remains.
        return (trovata.captured(2) + u' ' + trovata.captured(1)).trimmed() + u" dal "_s + trovata.captured(3);
    }
    // What her record shows: the register that she is on, or left last.
    QString scheda()
    {
        const auto posizione = SchedaIscritto::posizione(sessione, *SchedaIscritto::leggi(db, lei));
        // The first letter is the register, E or A, and not the section: "A B 21" is number 21 of
        // section B on the Ravi.
        return (posizione.elencoSpeciale ? u"E "_s : u"A "_s)
               + (sessione.edizione.conSezioni()
                      ? posizione.sezione.lettera + u' ' + QString::number(posizione.sezione.numero)
                      : QString::number(posizione.numero));
    }
    // Of the membership that the year ended with, or that ended in it.
    QString anagrafeTributaria(int anno)
    {
        AnagrafeTributaria::seleziona(sessione, {.anno = anno,
                                                 .modo = AnagrafeTributaria::ModoEsercizio::SenzaInformazioni,
                                                 .sezione = AnagrafeTributaria::SezioneSpeciale::ElencoSpeciale});
        // A membership still open bears the end 9999-12-31, so it sorts before those that ended,
        // and among these the latest comes first.
        return db.valore(u"SELECT NumIscrizione FROM locale.tmpAnaTri ORDER BY DataCancellazione DESC"_s).toString();
    }

    const QVariantMap persona{{u"ds_cognome"_s, u"ROSSI"_s},
                              {u"ds_nome"_s, u"ANNA"_s},
                              {u"cd_sesso"_s, u"F"_s},
                              {u"dt_nascita"_s, u"1970-01-01"_s},
                              {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                              {u"cd_sg_prov_nascita"_s, u"BO"_s},
                              {u"cd_sta_nascita"_s, u"ITA"_s},
                              {u"cd_fiscale"_s, u"RSSNNA70A41A944X"_s},
                              {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                              {u"ds_comune_res"_s, u"IMOLA"_s},
                              {u"cd_cap_res"_s, u"40026"_s},
                              {u"cd_sg_prov_res"_s, u"BO"_s},
                              {u"codice_trib"_s, 1}};
    // Stays 0 until the first decision gives her a key.
    int lei = 0;
    // What the last change of day reported; the next one replaces it.
    QStringList novita;
    QString sezione = u"B"_s;
    // Kept in the order in which they begin; atteso depends on it.
    std::vector<Iscrizione> iscrizioni;
    // Raised before use, so the first application has 101 and no two share a number.
    int protocollo = 100;
};

} // namespace

void TestStatoOvunque::tuttiDiconoLoStesso_data()
{
    QTest::addColumn<QString>("edizione");
    // The life and the program must be given the same value, or they would count a suspension from
    // different days.
    QTest::addColumn<bool>("perDecorrenza");
    QTest::newRow("TESSAVORNE") << u"TESSAVORNE"_s << false;
    QTest::newRow("DORVALIS") << u"DORVALIS"_s << true;
}

void TestStatoOvunque::tuttiDiconoLoStesso()
{
    QFETCH(const QString, edizione);
    QFETCH(const bool, perDecorrenza);
    Prova prova(edizione);
    prova.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, perDecorrenza);
    // Fixed seeds make a failure repeatable: the message names the life, the day and who answered
    // wrongly.
    for (uint seme = 100; seme < 104; ++seme) {
        // The member is kept from one life to the next, so the events of the one before have to
        // go.
        prova.db.esegui(u"DELETE FROM status_ragioniere"_s);
        Vita vita(prova.db, prova.lui, seme, perDecorrenza);
        // The pair is indexed by the flag elenco: 0 for the Ravi, 1 for the Elenco Speciale.
        std::map<QDate, std::array<QString, 2>> attesi;
        // The whole year is lived before anybody is asked. When the questions go back to a day in
        // March the later events are already in the table, and the features must not count them
        // yet.
        for (QDate giorno(2020, 1, 1); giorno < QDate(2020, 12, 31); giorno = giorno.addDays(1)) {
            vita.vivi(giorno);
            attesi[giorno] = {vita.stato(false), vita.stato(true)};
        }
        std::set<QDate> giorni; // before, on and after each event
        // An event on 10 March gives the 9th, 10th and 11th, and its other two days do the same.
        // An empty day stays empty when shifted and isn't among those lived, so it drops out
        // together with days outside the year; the set removes repetitions.
        for (const Riga &riga : prova.db.righe(u"SELECT dt_evento, dt_dec_canc, dt_fine_sosp FROM status_ragioniere"_s))
            for (const int colonna : {0, 1, 2})
                for (const int scarto : {-1, 0, 1})
                    if (const QDate giorno = riga.data(colonna).addDays(scarto); attesi.contains(giorno))
                        giorni.insert(giorno);

        for (const QDate giorno : giorni) {
            prova.dialogo.impostaAdesso(giorno.startOfDay());
            // The current state is stored, so it has to be worked out again for the new today;
            // otherwise the features would read that of the day asked before.
            clsStatus(prova.sessione).ricostruisci();
            bool sospeso = false;
            for (const bool elenco : {false, true}) {
                const QString atteso = attesi[giorno][elenco];
                // True for the Ravi when he now stands on the other register and hasn't left that
                // one too.
                const bool passato = !elenco && !attesi[giorno][1].isEmpty() && attesi[giorno][1] != u"CA";
                sospeso |= atteso == u"SO";
                // Who has left owes nothing, so the fee run is expected to answer nothing where
                // the others say CA.
                const QString attivo = atteso == u"CA" ? QString() : atteso;
                const std::pair<const char *, std::pair<QString, QString>> risposte[]{
                    {"search", {prova.ricerca(elenco), atteso}},
                    {"register print", {prova.stampaAlbo(elenco), atteso}},
                    // The Ravi's lists leave out who has passed to the Elenco Speciale.
                    {"list", {prova.elenco(elenco), passato ? QString() : atteso}},
                    {"fee run", {prova.quote(elenco), attivo}},
                    {"certificate", {prova.certificato(elenco), atteso}},
                    {"unload", {prova.scarico(elenco), atteso}},
                };
                // Questions are put for both registers on the same day, so an answer that mixes
                // them up fails as well.
                for (const auto &[chi, risposta] : risposte)
                    QVERIFY2(risposta.first == risposta.second,
                             qPrintable(u"life %1, %2, %3: the %4 says \"%5\" instead of \"%6\""_s.arg(seme).arg(
                                 giorno.toString(Qt::ISODate), elenco ? u"Elenco" : u"Ravi", QString::fromLatin1(chi),
                                 risposta.first, risposta.second)));
            }
            // Compared after both registers, as sospeso is true if he is suspended on either.
            QVERIFY2(prova.pubblicatoSospeso() == sospeso, qPrintable(giorno.toString(Qt::ISODate)));
        }
    }
}

void TestStatoOvunque::ilNumeroDiQuelGiorno_data()
{
    QTest::addColumn<QString>("edizione");
    // The test itself asks the edition what it has, sections or registers, and doesn't go by these
    // names.
    for (const char *edizione : {"TESSAVORNE", "DORVALIS", "FALCORIN", "CARVENTI"})
        QTest::newRow(edizione) << QString::fromLatin1(edizione);
}

// She enters, comes into another section, passes to the Elenco Speciale from 1 January and back, leaves from 31
// December and is registered again. A passage, and another registration, are taken back. On each of these days
// everybody is asked how she stands there, and stood on others.
void TestStatoOvunque::ilNumeroDiQuelGiorno()
{
    QFETCH(const QString, edizione);
    using enum Domande::Tipo;
    Spostata prova(edizione);
    const auto chiedi = [&](QDate oggi) {
        prova.ilGiorno(oggi);
        // Here both registers count, for the card shows a single position. On 31 December the
        // passage from 1 January is already in the list but hasn't begun, so the card must still
        // show the Ravi. The first day asked is that of her registration, so something is found.
        const auto ultima = std::ranges::find_if(prova.iscrizioni | std::views::reverse,
                                                 [&](const auto &iscrizione) { return iscrizione.dal <= oggi; });
        QCOMPARE(prova.scheda(), (ultima->elenco ? u"E "_s : u"A "_s) + ultima->numero);
        for (const bool elenco : {false, true}) {
            const QString attesa = prova.atteso(elenco, oggi);
            // A certificate or letter is asked for only where she is or has been registered.
            if (!attesa.isEmpty()) {
                QCOMPARE(prova.certificato(elenco), attesa);
                QCOMPARE(prova.lettera(elenco), attesa);
            }
            // Some of these days lie ahead of today, and a print for them must count what is
            // already decided: on 31 December 2019 the one for the end of 2020 has her on the
            // Elenco Speciale.
            for (const QDate giorno : {QDate(2016, 12, 31), QDate(2019, 12, 31), QDate(2020, 12, 31),
                                       QDate(2022, 12, 31), QDate(2023, 12, 31), oggi}) {
                const QString trovata = prova.stampaAlbo(elenco, giorno);
                QVERIFY2(trovata == prova.atteso(elenco, giorno),
                         qPrintable(u"printed on %1 for %2: %3"_s.arg(oggi.toString(Qt::ISODate),
                                                                      giorno.toString(Qt::ISODate), trovata)));
            }
        }
    };
    const auto fineAnno = [&](int anno, bool elenco) { // as the file has it, in capitals and with the number first
        // "B 21" becomes "21 B"; a number without a section is a single part and stays as it is.
        const QStringList parti = prova.atteso(elenco, {anno, 12, 31}).section(u" dal "_s, 0, 0).split(u' ');
        return QStringList(parti.rbegin(), parti.rend()).join(u' ');
    };

    prova.decide(Iscrizione, {2015, 3, 10}, {2015, 3, 10});
    chiedi({2015, 3, 10});
    const bool registri = Settori::sonoRegistri(prova.sessione.edizione);
    // Where the sections are registers of their own she can't simply change, so she keeps the
    // first one until she is registered again.
    if (prova.sessione.edizione.conLettera() && !registri)
        prova.passaInSezioneA({2018, 5, 2});
    chiedi({2018, 5, 2});
    prova.decide(Passaggio, {2019, 6, 3}, {2019, 6, 3});
    // The passage is taken back on the day it was made, and the day after nobody may show a trace
    // of it.
    prova.annullaIscrizione();
    chiedi({2019, 6, 4});
    // Decided in one year and effective in the next, so the last day before and the first day
    // after are both asked.
    prova.decide(Passaggio, {2019, 12, 10}, {2020, 1, 1});
    for (const QDate oggi : {QDate(2019, 12, 31), QDate(2020, 1, 1)})
        chiedi(oggi);
    const QString lasciato = prova.atteso(false, {2019, 12, 31}).section(u" dal "_s, 0, 0);
    // The news is that of the last day set, 1 January, when the passage takes her off the Ravi. It
    // has to be read before the next decision moves the clock.
    QCOMPARE(prova.novita.last(), u"Cancellazione: ROSSI ANNA (%1)"_s.arg(lasciato));
    QCOMPARE(prova.anagrafeTributaria(2019), fineAnno(2019, false));
    // The flag is true because she leaves from the Elenco Speciale; she goes back to the Ravi.
    prova.decide(Passaggio, {2021, 2, 1}, {2021, 2, 1}, true);
    chiedi({2021, 2, 2});
    // At the end of 2020 she was still on the Elenco Speciale; the return in February belongs to
    // the following year.
    QCOMPARE(prova.anagrafeTributaria(2020), fineAnno(2020, true));
    prova.decide(Cancellazione, {2022, 12, 10}, {2022, 12, 31});
    for (const QDate oggi : {QDate(2022, 12, 30), QDate(2022, 12, 31)})
        chiedi(oggi);
    for (const bool elenco : {false, true}) {
        // The application for another registration must show the one she left on the register she
        // applies to, and the day it ended: the passage back for the Elenco Speciale, the
        // cancellation for the Ravi.
        Pilota domanda(prova.sessione, u"frm06",
                       {.operazione = Operazioni::DomandaReiscrizione,
                        .classe = u"C"_s,
                        .cdMatr = prova.lei,
                        .elencoSpeciale = elenco});
        QCOMPARE(domanda.testo(u"oldiscr") + u" dal "_s + domanda.testo(u"olddata_dal"),
                 prova.atteso(elenco, prova.dialogo.oggi()));
        QCOMPARE(domanda.testo(u"olddata_al"), elenco ? u"01/02/2021"_s : u"31/12/2022"_s);
    }
    if (registri) { // on the other one: she has one number
        prova.sezione = u"A"_s;
        prova.decide(Reiscrizione, {2023, 1, 20}, {2023, 1, 20});
        chiedi({2024, 1, 7});
        return;
    }
    prova.decide(Reiscrizione, {2023, 1, 10}, {2023, 1, 10});
    // A registration taken back must leave her as cancelled as before, and must not disturb the
    // real one ten days later.
    prova.annullaIscrizione();
    chiedi({2023, 1, 11});
    prova.decide(Reiscrizione, {2023, 1, 20}, {2023, 1, 20});
    chiedi({2024, 1, 7});
    // Back to a day when she is registered again: the report for 2022 must still give the
    // membership that ended on its last day, not the new one.
    prova.ilGiorno({2023, 2, 1});
    QCOMPARE(prova.anagrafeTributaria(2022), fineAnno(2022, false));

    // Each event with what she had then.
    const std::vector<QStringList> schede = Variazioni::raccogli(prova.sessione, {{2015, 1, 1}, {2024, 1, 1}}).schede;
    const auto campo = [](const QStringList &scheda, const QString &nome) {
        return scheda.at(Variazioni::campiScheda().indexOf(nome));
    };
    // In on 10 March 2015, 1 January 2020, 1 February 2021 and 20 January 2023; out on the second
    // and third of these days and on 31 December 2022. The two events taken back and the change of
    // section give no card.
    QCOMPARE(schede.size(), size_t(7)); // entered four times, left three
    for (const QStringList &scheda : schede) {
        const bool esce = campo(scheda, u"Tipo"_s) == u"Cancellazione";
        const QDate giorno = dataDaTesto(campo(scheda, u"Data"_s));
        // A card of leaving tells of the registration that ends, so the day before is looked up:
        // for the Ravi left on 1 January 2020 that is 31 December 2019. A card of entering has its
        // own day.
        const QStringList attesa =
            prova.atteso(campo(scheda, u"Ravi/Elenco"_s) == u"E", esce ? giorno.addDays(-1) : giorno).split(u" dal "_s);
        QCOMPARE(campo(scheda, u"DtIscrizione"_s), attesa.value(1));
        if (!prova.sessione.edizione.conSezioni()) // there they bear the register's own number
            QCOMPARE(campo(scheda, u"Numero"_s), attesa[0]);
    }
}

void TestStatoOvunque::cambiaSezionePrimaDelPassaggio_data()
{
    QTest::addColumn<QString>("edizione");
    for (const char *edizione : {"FALCORIN", "SOLVARIS"})
        QTest::newRow(edizione) << QString::fromLatin1(edizione);
}

// The passage that was decided before takes her section of that day along, and so does its being taken back.
void TestStatoOvunque::cambiaSezionePrimaDelPassaggio()
{
    QFETCH(const QString, edizione);
    Spostata prova(edizione);
    prova.decide(Domande::Tipo::Iscrizione, {2015, 3, 10}, {2015, 3, 10});
    prova.decide(Domande::Tipo::Passaggio, {2018, 4, 20}, {2018, 6, 1});
    prova.passaInSezioneA({2018, 5, 2});
    // COALESCE keeps the letter when there is no number, as joining with NULL would make the whole
    // text NULL.
    const auto sezione = [&] {
        return prova.db.valore(u"SELECT \"Set\" || COALESCE(nr_sezione, '') FROM ragioniere WHERE cd_matr = ?"_s,
                               prova.lei);
    };
    const QVariant nuova = sezione();
    QVERIFY(nuova.toString().startsWith(u'A'));
    // The passage was decided in April, while she was in section B, and takes effect now. Her
    // record must keep the section she got in May.
    prova.ilGiorno({2018, 6, 1});
    QVERIFY(prova.scheda().startsWith(u'E'));
    QCOMPARE(sezione(), nuova);
    prova.annullaIscrizione();
    // This A is the register, the Ravi; the section is compared on the next line.
    QVERIFY(prova.scheda().startsWith(u'A'));
    QCOMPARE(sezione(), nuova);
}

void TestStatoOvunque::ilNumeroCorrettoStaSulCertificato()
{
    Spostata prova(u"FALCORIN"_s);
    prova.decide(Domande::Tipo::Iscrizione, {2026, 3, 10}, {2026, 3, 10});
    // The number after B 20, which the first member holds.
    QCOMPARE(prova.certificato(false), u"B 21 dal 10/03/2026"_s);
    Pilota scheda(prova.sessione, u"frm01", {.cdMatr = prova.lei});
    scheda.premi(u"infana");
    // 20 in section B is taken, so the correction is refused; the window stays open and the next
    // attempt goes on from there.
    scheda.scrivi(u"nrsezione", u"20");
    scheda.premi(u"AccettaMod");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il n° di iscrizione è già presente nell'albo !"_s});
    scheda.scegli(u"sezione", u"A");
    scheda.scrivi(u"nrsezione", u"12");
    scheda.premi(u"AccettaMod");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Modifiche correttamente eseguite"_s});
    QCOMPARE(prova.certificato(false), u"A 12 dal 10/03/2026"_s);
    // Her move to A 12 frees B 21, and the highest left in B is 20, so 21 is proposed again.
    QCOMPARE(Delibere::proponi(prova.sessione, 1, false, u"B"_s).nellaSezione, 21);
}

// Who passed to the Elenco Speciale, left it and comes back there has been registered since then, though her record
// still has her day on the Ravi.
void TestStatoOvunque::tornaSullElenco()
{
    using enum Domande::Tipo;
    Spostata prova(u"TESSAVORNE"_s);
    prova.decide(Iscrizione, {2015, 3, 10}, {2015, 3, 10});
    prova.decide(Passaggio, {2020, 2, 3}, {2020, 2, 3});
    // She leaves from the Elenco Speciale and later applies to the same register, so both
    // decisions have the flag set.
    prova.decide(Cancellazione, {2025, 2, 3}, {2025, 2, 3}, true);
    prova.decide(Reiscrizione, {2025, 9, 1}, {2025, 9, 1}, true);

    Quote::Emissione emissione;
    emissione.parametri.ambito = {2026, Quote::Soggetti::Elenco};
    // The fee run must take the day she came back, not 2015 or the passage of 2020.
    QCOMPARE(Quote::leggiContribuenti(prova.sessione, emissione).front().iscrizione, QDate(2025, 9, 1));

    prova.ilGiorno({2026, 1, 7});
    // Called for the table that it fills; the number it returns isn't needed.
    prova.anagrafeTributaria(2025);
    // The passage of 2020 doesn't split the membership: it runs from 2015 to the cancellation, and
    // the second begins with the return and is still open. The inner ORDER BY puts the rows in
    // order before they are joined.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(DataIscrizione || ' ' || DataCancellazione, ', ') FROM (SELECT * "
                             "FROM locale.tmpAnaTri WHERE Cognome = 'ROSSI' ORDER BY DataIscrizione)"_s),
             u"2015-03-10 2025-02-03, 2025-09-01 9999-12-31"_s);
}

PROVA(TestStatoOvunque)
#include "test_status.moc"
