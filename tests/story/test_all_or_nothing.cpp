#include "fees/collections/statement/single_dues.h"
#include "fees/generation/late_fees/late_fees.h"
#include "protocol/directory/deliberations/council_register.h"
#include "registers/common/people/further_addresses.h"
#include "registers/discipline/procedures.h"
#include "registers/members/contacts/contacts.h"
#include "registers/members/record/record.h"
#include "registers/practices/practices.h"
#include "registers/procedures/offices.h"
#include "registers/procedures/status_upkeep.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/checks.h"
#include "registers/trainee_procedures/follow_up/reminders.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "support/engine_failure.h"
#include "support/test_main.h"
#include "support/test_register.h"

// What the simulated office doesn't do: the engine fails at each write of a deed in turn, and nothing of it stays.
class TestTuttoONiente : public QObject
{
    Q_OBJECT

private slots:
    void nienteRestaAMeta();
};

namespace {

struct Prova : RegistroProva
{
    Prova() { popola(); }

    int trova(const QString &sql) { return db.valore(sql).toInt(); }
    Record riga(const QString &tabella, const QString &dove)
    {
        return db.primaRiga(u"SELECT rowid AS riga, * FROM %1 WHERE %2 ORDER BY 1"_s.arg(tabella, dove)).value();
    }
    Record recapito() { return riga(u"altri_recapiti"_s, u"ds_indirizzo = 'VIA PO 1'"_s); }

    int membro()
    {
        return trova(u"SELECT MIN(cd_matr) FROM ragioniere WHERE cd_stato_attuale = 'IS' AND cd_matr > 0"_s);
    }
    int praticante()
    {
        return trova(u"SELECT MIN(cd_matr) FROM praticante WHERE cd_stato_corr = 'IS' AND cd_matr > 0"_s);
    }
    const QDate oggi = dialogo.oggi();
};

struct Fatto
{
    QString nome;
    void (*compi)(Prova &);
};

const Fatto fatti[]{
    {u"a surname, with its copies"_s,
     [](Prova &p) {
         Record letto = *SchedaIscritto::leggi(p.db, p.membro());
         SchedaIscritto::memorizza(p.sessione, letto, {{u"ds_cognome"_s, u"NUOVO"_s}});
     }},
    {u"an address, with its history"_s,
     [](Prova &p) {
         Record letto = *SchedaIscritto::leggi(p.db, p.membro());
         RecapitiIscritto::salva(p.sessione, letto, {{u"ds_ind_studio"_s, u"VIA PO 1"_s}}, {{u"S"_s, p.oggi}});
     }},
    {u"a further address"_s,
     [](Prova &p) {
         AltriRecapiti::aggiungi(p.sessione, u"C"_s, p.membro(),
                                 {{u"ds_indirizzo"_s, u"VIA PO 1"_s}, {u"ds_localita"_s, u"BOLOGNA"_s}});
     }},
    {u"... which gets his post"_s, [](Prova &p) { AltriRecapiti::scambiaPrincipale(p.sessione, p.recapito()); }},
    {u"... and goes"_s, [](Prova &p) { AltriRecapiti::elimina(p.sessione, p.recapito()); }},
    {u"an office that he never held"_s,
     [](Prova &p) { Cariche::elimina(p.sessione, p.riga(u"status_ragioniere"_s, u"cd_tip_evento = 'PR'"_s)); }},
    {u"a disciplinary procedure"_s,
     [](Prova &p) {
         Procedimenti::aggiungi(p.sessione, {{u"cd_matr"_s, p.membro()}, {u"dt_istruttoria"_s, p.oggi}});
     }},
    {u"... which was a mistake"_s,
     [](Prova &p) { Procedimenti::elimina(p.sessione, p.riga(u"disciplinare"_s, u"cd_matr > 0"_s)); }},
    {u"a due"_s,
     [](Prova &p) {
         Quote::Scadenza dovuta;
         dovuta.cdMatr = p.membro();
         dovuta.anno = p.oggi.year();
         dovuta.importo = Euro::daCentesimi(5000);
         dovuta.scadenza = p.oggi;
         Quote::salvaScadenza(p.sessione, 0, dovuta);
     }},
    {u"... which was a mistake"_s,
     [](Prova &p) { Quote::eliminaScadenza(p.sessione, p.trova(u"SELECT MAX(progressivo) FROM quote_dovute"_s)); }},
    {u"the late fees of a year"_s,
     [](Prova &p) { Quote::eliminaMore(p.sessione, p.trova(u"SELECT MAX(id_quota) FROM quote_dovute WHERE fl_m"_s)); }},
    {u"a deliberation with its topics"_s,
     [](Prova &p) {
         RegistroDelibere::aggiungi(p.sessione, {{u"delibera"_s, u"99/2026"_s}, {u"dt_delibera"_s, p.oggi}},
                                    {p.trova(u"SELECT MIN(id) FROM delib_contenuti"_s)});
     }},
    {u"a trainee asks to leave"_s,
     [](Prova &p) {
         DomandePrat::SalvaDomandaCancellazione(p.db, p.praticante(),
                                                {{u"nr_protocollo"_s, u"999"_s}, {u"cd_data_pres"_s, p.oggi}});
     }},
    {u"... and may"_s,
     [](Prova &p) {
         const Record domanda = p.riga(u"tb_domande_prat"_s, u"nr_protocollo = '999'"_s);
         DomandePrat::DeliberaCancellazione(p.sessione, domanda.lungo(u"riga"), p.oggi, p.oggi);
     }},
    {u"who only wants to sit the exam"_s,
     [](Prova &p) {
         DomandePrat::SalvaDomandaIscrizione(
             p.db, {{{u"ds_cognome"_s, u"NUOVO"_s}}, {{u"nr_protocollo"_s, u"998"_s}, {u"cd_data_pres"_s, p.oggi}}},
             true);
     }},
    {u"... is admitted"_s,
     [](Prova &p) {
         DomandePrat::DeliberaAccessoEsame(p.sessione,
                                           p.riga(u"tb_domande_prat"_s, u"nr_protocollo = '998'"_s).lungo(u"riga"));
     }},
    {u"a visit to a trainee, numbered before the others"_s,
     [](Prova &p) {
         ControlliPrat::aggiungi(p.sessione, p.trova(u"SELECT MIN(cd_matr) FROM controlli_prat"_s),
                                 {{u"data_controllo"_s, p.oggi}});
     }},
    {u"a trainee is reminded"_s, [](Prova &p) { SollecitiPrat::registra(p.sessione, {p.praticante()}); }},
    {u"two stays"_s,
     [](Prova &p) {
         Praticanti::eliminaPermanenze(
             p.db, p.db.tutte(u"SELECT rowid AS riga, * FROM status_prof_praticante WHERE cd_matr > 0 LIMIT 2"_s));
     }},
    {u"a traineeship is interrupted"_s,
     [](Prova &p) {
         EventiPrat::registra(p.sessione, {u"IP"_s, p.praticante(), p.oggi, p.oggi, p.oggi.addDays(30), u"01"_s});
     }},
    {u"... a day later"_s,
     [](Prova &p) {
         const Record evento = p.riga(u"status_praticante"_s, u"rowid = (SELECT MAX(rowid) FROM status_praticante)"_s);
         EventiPrat::correggi(
             p.sessione, evento.lungo(u"riga"),
             {u"IP"_s, evento.intero(u"cd_matr"), p.oggi, p.oggi.addDays(1), p.oggi.addDays(30), u"01"_s});
     }},
    {u"a practice with its members"_s,
     [](Prova &p) {
         Studi::elimina(p.db, p.trova(u"SELECT cd_gruppo FROM componenti_associati WHERE cd_gruppo NOT IN "
                                      "(SELECT cd_gruppo FROM associati_status)"_s));
     }},
    {u"what a new day brings"_s,
     [](Prova &p) {
         p.dialogo.impostaAdesso(p.oggi.addYears(1).startOfDay());
         Scadenze::nuovoGiorno(p.sessione);
     }},
};

} // namespace

void TestTuttoONiente::nienteRestaAMeta()
{
    Prova prova;
    Cedimento cedimento(prova.db);
    QStringList guasti;
    for (const Fatto &fatto : fatti) {
        cedimento.alla(0);
        prova.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s); // to be marked anew
        int scrittura = 1;
        for (bool cede = true; cede; ++scrittura) {
            cedimento.resti();
            cedimento.alla(scrittura);
            try {
                fatto.compi(prova);
                cede = false;
                if (cedimento.avvenuto())
                    guasti << u"%1: the failure at write %2 is kept quiet"_s.arg(fatto.nome).arg(scrittura);
            } catch (const ErroreDatabase &) {
                if (!cedimento.avvenuto())
                    throw;
                if (!cedimento.restano().isEmpty())
                    guasti << u"%1: write %2 fails, and %3 stays"_s.arg(fatto.nome)
                                  .arg(scrittura)
                                  .arg(cedimento.restano());
            }
        }
        if (scrittura <= 3)
            guasti << u"%1: it has only one write, which needs no test"_s.arg(fatto.nome);
    }
    QVERIFY2(guasti.isEmpty(), qPrintable(guasti.join(u"\n"_s)));
}

PROVA(TestTuttoONiente)
#include "test_all_or_nothing.moc"
