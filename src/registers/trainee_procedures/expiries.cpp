/*
 * Looks for trainees who have neither passed the exam nor become members, and compares their dates
 * with today. inAttesa makes the one selection that the notices on expired certificates, the
 * condition for cancellation and the mass cancellation start from, and gives each trainee a
 * reference date; five years after it he can be cancelled. cancellaScaduti writes an application
 * and its decision for each of them in one transaction, while CancellaPraticantiCCTScaduto puts
 * the questions around it. The notices on interruptions and on missing degree dates run queries of
 * their own.
 */
#include "registers/trainee_procedures/expiries.h"

#include "core/notices.h"
#include "core/report_error.h"
#include "core/setting_names.h"
#include "platform/values/format.h"
#include "registers/common/procedures/protocol_number.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainees/trainee.h"
#include "ui/progress.h"

namespace {

// One who has neither passed the exam nor become a member.
struct InAttesa
{
    Record riga;
    // True when riferimento is the certificate's date, false when it is the end of the
    // traineeship; the notices and the log word their lines by it.
    bool conCertificato;
    QDate riferimento;

    // The callers compare with <= today, so the anniversary itself already counts: 10 March 2019
    // expires on 10 March 2024. From 29 February 2020 Qt gives 28 February 2025.
    QDate scadenza() const { return riferimento.addYears(5); }
    QString nome() const { return Praticanti::nominativo(riga); }
};

std::vector<InAttesa> inAttesa(const Sessione &sessione)
{
    std::vector<InAttesa> trovati;
    // The bound ? is the edition test: in those two editions a trainee with an exam row marked
    // cd_promosso 'S' is left out too, elsewhere that clause has no effect. compiuto and
    // esaminando are computed here because the callers judge by them later. The order by cd_matr
    // is also the order in which cancellaScaduti hands out protocol numbers.
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr, ds_cognome, ds_nome, cd_fiscale, dt_certfineprat, dt_fine_pratica, "
             "%1 AS compiuto, EXISTS (SELECT 1 FROM esami_abilitazione_praticanti e WHERE e.cd_matr = p.cd_matr) AS "
             "esaminando FROM praticante p WHERE cd_stato_corr IN ('IS', 'FP') AND dt_inizio_pratica >= '2012-08-16' "
             "AND NOT fl_esito_esame AND NOT %2 AND NOT (? AND EXISTS (SELECT 1 FROM esami_abilitazione_praticanti e "
             "WHERE e.cd_matr = p.cd_matr AND e.cd_promosso = 'S')) ORDER BY cd_matr"_s.arg(
                 Tirocinio::sqlCompiuto(u"p"_s), Tirocinio::sqlDivenutoIscritto(u"p"_s)),
             sessione.edizione.e({u"LUMERADO", u"TESSAVORNE"}))) {
        // The certificate's date counts in this edition alone; elsewhere the end of the
        // traineeship is used even if dt_certfineprat is filled.
        const bool conCertificato = sessione.edizione.e({u"MERIDANT"}) && riga.data(u"dt_certfineprat").isValid();
        // Whoever has no valid reference date is dropped here, so scadenza() can rely on a valid
        // one.
        if (const QDate giorno = riga.data(conCertificato ? u"dt_certfineprat" : u"dt_fine_pratica"); giorno.isValid())
            trovati.push_back({Record(riga), conCertificato, giorno});
    }
    return trovati;
}

// Without the setting the start announces who has ended, but no window counts them among those to cancel.
int preavvisoAllAvvio(const Sessione &sessione)
{
    const Intera &giorni = Impostazioni::AvvisoScadenzaPraticantiGG;
    // A setting of 0 still lets the notice through for those who end today or earlier; a negative
    // one turns it off, in avvisoFinePratica and in the heading of AvvisoScadenzaPraticanti.
    return sessione.impostazioni(Presenza{giorni.nome}) ? sessione.impostazioni(giorni) : 0;
}

QString avvisoFinePratica(const InAttesa &praticante, QDate oggi, int preavviso)
{
    const QDate fine = praticante.riga.data(u"dt_fine_pratica");
    // With a notice of 30 days on 1 June, an end on 1 July is 30 days off and is announced, one on
    // 2 July is not. Past ends give a negative distance, so they pass however old they are.
    if (praticante.riga.vero(u"compiuto") || preavviso < 0 || !fine.isValid() || oggi.daysTo(fine) > preavviso)
        return {};
    // An end that falls today is still worded as approaching.
    return (fine < oggi ? u"Pratica scaduta per "_s : u"Pratica in scadenza per "_s) + praticante.nome()
           + u" in data "_s + testoData(fine) + u'\n';
}

// The right is tested first, so for a user who can't open the trainees' area no query runs and the
// text is empty.
const Avvisi::Voce avviso([](const Sessione &sessione) {
    return sessione.utente.puo(Area::Praticanti, Aprire) ? ScadenzePrat::AvvisoScadenzaPraticanti(sessione) : QString();
});

} // namespace

ScadenzePrat::CertificatiScaduti ScadenzePrat::PraticantiCCTScaduto(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    const int preavviso = preavvisoAllAvvio(sessione);
    // quanti counts expired certificates alone, while testo also holds the lines on ended
    // traineeships. It can therefore have text with a count of 0, which is why the mass
    // cancellation looks at quanti and not at the text.
    CertificatiScaduti scaduti;
    for (const InAttesa &praticante : inAttesa(sessione)) {
        if (praticante.scadenza() <= oggi) {
            ++scaduti.quanti;
            scaduti.testo +=
                u"Certificato compiuto tirocinio non più valido per "_s + praticante.nome()
                + (praticante.conCertificato ? u" - certificato rilasciato il "_s : u" - pratica terminata il "_s)
                + testoData(praticante.riferimento) + u'\n';
        }
        // Outside the test above on purpose of the result: one trainee can get both lines, for
        // instance when his traineeship ended six years ago and isn't completed.
        scaduti.testo += avvisoFinePratica(praticante, oggi, preavviso);
    }
    return scaduti;
}

Condizione ScadenzePrat::daCancellare(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    const int preavviso = sessione.impostazioni(Impostazioni::AvvisoScadenzaPraticantiGG);
    // Who has ended without completing is included ahead of the five years, unless he has an exam
    // row. With a notice of 30 on 1 June, an end up to 30 June qualifies; with 0, one up to
    // yesterday.
    const auto finita = [&](const Record &riga) {
        const QDate fine = riga.data(u"dt_fine_pratica");
        return preavviso >= 0 && fine.isValid() && fine < oggi.addDays(preavviso) && !riga.vero(u"compiuto")
               && !riga.vero(u"esaminando");
    };
    QVariantList chiavi;
    for (const InAttesa &praticante : inAttesa(sessione)) {
        if (praticante.scadenza() <= oggi || finita(praticante.riga))
            chiavi << praticante.riga.valore(u"cd_matr");
    }
    // The motive goes by calendar years alone: in 2025 an end in 2021 gives 4 and 'Fine pratica',
    // one in 2020 gives 5 and 'Praticantato scaduto'. A null dt_fine_pratica, possible when the
    // certificate's date put him here, makes the comparison null and so takes the second text. The
    // keys travel as one JSON parameter, so the statement stays the same however many they are.
    return {u"SELECT dt_fine_pratica, ds_cognome, ds_nome, "
            "IIF(? - strftime('%Y', dt_fine_pratica) < 5, 'Fine pratica', 'Praticantato scaduto') AS motivo "
            "FROM praticante WHERE cd_matr IN (SELECT value FROM json_each(?)) ORDER BY dt_fine_pratica"_s,
            {oggi.year(), comeElenco(chiavi)}};
}

QStringList ScadenzePrat::cancellaScaduti(const Sessione &sessione, QDate delibera)
{
    const QDate oggi = sessione.dialogo.oggi();
    // Opened before the first protocol number is taken and confirmed after the last decision: an
    // error in between leaves the loop before conferma().
    Transazione transazione(sessione.db);
    EventiPrat::Protocolli protocolli(sessione);
    QStringList diario;
    // inAttesa has read all its rows into a vector before the first write, so the changes of state
    // made in the loop can't disturb the selection.
    for (const InAttesa &praticante : inAttesa(sessione)) {
        // The cancellation takes effect on the day the five years ran out, not today or on the day
        // of the decision. An end on 10 March 2019 gives 10 March 2024 even if this runs in June,
        // and the same day dates the application and its protocol.
        const QDate dal = praticante.scadenza();
        if (dal > oggi)
            continue;
        // The application comes first because the decision needs its key. prossimo() is called
        // after the skip above, so trainees who aren't due use up no number.
        const qint64 domanda = DomandePrat::SalvaDomandaCancellazione(sessione.db, praticante.riga.intero(u"cd_matr"),
                                                                      {{u"cd_data_pres"_s, dal},
                                                                       {u"dt_protocollo"_s, dal},
                                                                       {u"nr_protocollo"_s, protocolli.prossimo()},
                                                                       {u"cd_mot_evento"_s, u"AL"_s},
                                                                       {u"ds_motivo"_s, certificatoScaduto}});
        DomandePrat::DeliberaCancellazione(sessione, domanda, delibera, dal);
        // One arg call with all the values replaces the markers in a single pass, so a name that
        // contained something like %3 would stay as it is.
        diario << u"%1 [%2] - %3%4 - cancellato dal Registro di Tirocinio il %5"_s.arg(
            praticante.nome(), praticante.riga.testo(u"cd_fiscale"),
            praticante.conCertificato ? u"certificato scaduto il "_s : u"pratica terminata il "_s,
            testoData(praticante.riferimento), testoData(dal));
    }
    transazione.conferma();
    return diario;
}

void ScadenzePrat::CancellaPraticantiCCTScaduto(const Sessione &sessione)
{
    Dialogo &dialogo = sessione.dialogo;
    // Counted for the question only. cancellaScaduti selects again, so the closing message reports
    // the number of its log lines and not this one.
    const int quanti = PraticantiCCTScaduto(sessione).quanti;
    if (quanti == 0)
        return dialogo.mostra(u"Non ci sono praticanti con CCT scaduto!"_s);
    const auto delibera =
        dialogo.chiediData(u"Data delibera cancellazione praticanti"_s,
                           u"Cancellazione massiva praticanti con CCT scaduto"_s, u"Data non valida!"_s);
    // Without a date the second question isn't asked, and in either case nothing has been written
    // yet.
    if (!delibera
        || !dialogo.confermaConNo(
            u"Confermi la cancellazione dei praticanti (%1) con 'Certificato di compiuto tirocinio' scaduto?"_s.arg(
                quanti)))
        return;
    QStringList cancellati;
    try {
        // Declared inside the try so that it is destroyed before the catch block shows its
        // messages.
        const Clessidra attesa;
        cancellati = cancellaScaduti(sessione, *delibera);
    } catch (const Errore &errore) {
        segnalaErrore(dialogo, errore, u"CancellaPraticantiCCTScaduto"_s);
        // Returning here keeps the message of success below from appearing with a count of 0.
        return dialogo.mostra(u"Attenzione, non è stato possibile cancellare i praticanti con CCT scaduto!"_s,
                              Icona::Avviso);
    }
    dialogo.mostra(u"Sono stati cancellati %1 praticanti con CCT scaduto."_s.arg(cancellati.size()));
}

QString ScadenzePrat::AvvisoInterruzioniPratica(const Sessione &sessione)
{
    QString testo;
    // Starts from trainees whose current state is IN and joins the one row of their last
    // interruption, so earlier interruptions don't count and each gives one line at most.
    for (const Record &riga : sessione.db.tutte(
             u"SELECT ds_cognome, ds_nome, TRIM(flag_giustificato) AS giustificato, dt_evento AS dal FROM praticante p "
             "JOIN status_praticante s ON s.rowid = %1 WHERE cd_stato_corr = 'IN' ORDER BY p.cd_matr"_s.arg(
                 Tirocinio::sqlUltimoEvento(u"p.cd_matr"_s, Tirocinio::interruzione)))) {
        const QString giustificato = riga.testo(u"giustificato");
        const int mesi = EventiPrat::mesiConsentiti(giustificato);
        const QDate termine = riga.data(u"dal").addMonths(mesi);
        // Zero months means that the event doesn't say whether it is justified; without this test
        // the term would be the first day of the interruption and nearly everyone would be
        // reported. On the day of the term itself there is no notice yet.
        if (mesi && termine.isValid() && termine < sessione.dialogo.oggi())
            testo += (giustificato == u"S" ? u"Interruzione pratica giustificata oltre i termini previsti per "_s
                                           : u"Interruzione pratica ingiustificata oltre i termini previsti per "_s)
                     + Praticanti::nominativo(riga) + u" - interruzione fuori termine dal "_s + testoData(termine)
                     + u'\n';
    }
    return testo;
}

QString ScadenzePrat::AvvisoLaureaPraticanti(const Sessione &sessione)
{
    QString testo;
    for (const Record &riga :
         sessione.db.tutte(u"SELECT ds_cognome, ds_nome, dt_iscrizione FROM praticante WHERE fl_laurea AND "
                           "cd_stato_corr <> 'CA' AND dt_laurea IS NULL AND dt_iscrizione IS NOT NULL"_s)) {
        // Six months to the day are enough: enrolled on 15 January, he is reported from 15 July
        // until dt_laurea is filled.
        if (const QDate iscrizione = riga.data(u"dt_iscrizione"); iscrizione.addMonths(6) <= sessione.dialogo.oggi())
            testo += u"Praticante iscritto prima del conseguimento della laurea "_s + Praticanti::nominativo(riga)
                     + u" - Manca data laurea - data iscrizione "_s + testoData(iscrizione) + u'\n';
    }
    return testo;
}

QString ScadenzePrat::AvvisoScadenzaPraticanti(const Sessione &sessione)
{
    QString testo;
    if (const QString elenco = PraticantiCCTScaduto(sessione).testo; !elenco.isEmpty()) {
        // The heading mentions ending traineeships under the same condition as avvisoFinePratica,
        // so it doesn't announce lines that can't be there.
        const bool ancheFine = preavvisoAllAvvio(sessione) >= 0;
        testo = u"Sono presenti praticanti con certificato di compiuto tirocinio scaduto"_s
                + (ancheFine ? u" o in scadenza fine pratica:\n"_s : u":\n"_s);
        if (!sessione.edizione.e({u"SOLVARIS"}))
            testo +=
                u"Per cancellarli tutti d'ufficio selezionare pulsante 'Pratiche - Praticanti', menù 'Cancellazioni' "
                "e sotto-menù 'Cancellazione praticanti con CCT scaduto'"_s;
        testo += u'\n' + elenco + u'\n';
    }
    // Added whether or not the list above is empty; the whole text is empty when neither part has
    // anything to say.
    return testo + AvvisoInterruzioniPratica(sessione);
}
