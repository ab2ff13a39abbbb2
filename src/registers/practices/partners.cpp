/*
 * Reads and writes the rows of componenti_associati and builds the queries on them that windows
 * and prints use. aggiungi(), modifica() and togli() hand their change to scrivi(), which puts the
 * lock, the check of the period and the web flag around it in one transaction. A member is
 * identified by practice, class and key, and the class decides which table his name comes from.
 * di() goes from a practice to its members, studiDi() from a member to his practices.
 */
#include "registers/practices/partners.h"

#include "platform/database/locks.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/company_status.h"
#include "registers/other/records.h"

using Soci::Socio;

namespace {

// Both ends count as inside, and a missing one sets no limit. With a practice founded on 1 March
// 2010 and not ceased, 28 February is refused and 1 March accepted. Only dates present in valori
// are tested, so an edit that leaves them alone passes; the practice itself must exist in any
// case.
void VerificaPeriodoStudio(Database &db, int gruppo, const QVariantMap &valori)
{
    const auto studio = AltriRegistri::leggi(db, u"A", gruppo);
    esigi(studio.has_value(), u"Manca lo Studio Associato!!"_s);
    const QDate dal = studio->data(u"dt_istituzione");
    const QDate al = studio->data(u"dt_cessazione");
    for (const QString &colonna : {u"dt_ingresso"_s, u"dt_cessazione"_s}) {
        const QDate giorno = valori.value(colonna).toDate();
        esigi(!giorno.isValid() || ((!dal.isValid() || giorno >= dal) && (!al.isValid() || giorno <= al)),
              u"La data di ingresso/cessazione del Professionista dev'essere compresa nel periodo di costituzione "
              "dello Studio Associato a cui appartiene!"_s);
    }
}

void scrivi(const Sessione &sessione, int gruppo, const QVariantMap &valori, const std::function<void()> &cambio)
{
    // Taken before the transaction begins and, being declared first, released after it has ended.
    const BloccoRecord blocco(sessione.db, u"associati"_s, gruppo);
    Transazione transazione(sessione.db);
    VerificaPeriodoStudio(sessione.db, gruppo, valori);
    // Whatever cambio() refuses leaves this function before conferma(), so neither the change nor
    // the flag is confirmed.
    cambio();
    FlagWeb::impostaClasse(sessione, u"A", gruppo);
    transazione.conferma();
}

} // namespace

// Uses the condition from chi.dove(), as update and deletion do, so that all of them address the
// same row.
std::optional<Record> Soci::leggi(Database &db, const Socio &chi)
{
    return db.primaRiga(u"SELECT * FROM componenti_associati WHERE "_s + chi.dove().testo, chi.dove().valori);
}

void Soci::aggiungi(const Sessione &sessione, const Socio &chi, QVariantMap valori)
{
    // Inserting a map replaces equal keys, so practice, class and key come from chi even if valori
    // holds them too.
    valori.insert({{u"cd_gruppo"_s, chi.gruppo}, {u"cd_classe"_s, chi.classe}, {u"cd_matr"_s, chi.chiave}});
    scrivi(sessione, chi.gruppo, valori, [&] {
        // Asked inside the transaction, right before the insertion, so the answer still holds when
        // the row is written.
        esigi(!leggi(sessione.db, chi), u"Componente già inserito nello Studio Associato!"_s, {}, Icona::Informazione);
        sessione.db.inserisci(u"componenti_associati"_s, valori);
    });
}

void Soci::modifica(const Sessione &sessione, const Socio &chi, const QVariantMap &cambiati)
{
    // With nothing changed there is no lock, no check and no new web flag.
    if (!cambiati.isEmpty())
        scrivi(sessione, chi.gruppo, cambiati,
               [&] { sessione.db.aggiorna(u"componenti_associati"_s, cambiati, chi.dove()); });
}

void Soci::togli(const Sessione &sessione, const Socio &chi)
{
    // The empty map has no dates to test, so members can be removed whatever their period was.
    // Deleting no row counts as a failure and keeps the flag from being set.
    scrivi(sessione, chi.gruppo, {}, [&] {
        esigi(sessione.db.esegui(u"DELETE FROM componenti_associati WHERE "_s + chi.dove().testo, chi.dove().valori)
                  > 0,
              u"Cancellazione NON avvenuta!"_s);
    });
}

Componenti::Scheda Soci::scheda(const Sessione &sessione, const Socio &chi)
{
    Componenti::Scheda sua = Componenti::scheda(sessione, chi.classe, chi.chiave);
    // For class S the first two addresses change places, which brings the office to the front.
    if (chi.classe == u"S")
        std::swap(sua.indirizzi[0], sua.indirizzi[1]);
    // The card of a body is replaced as a whole, then its first address gets the six columns in
    // the order of the list. If the body is not found, the card stays as it was.
    if (const auto ente = chi.classe == u"E" ? AltriRegistri::leggi(sessione.db, u"E", chi.chiave) : std::nullopt) {
        sua = {u"Enti e Società"_s,
               ente->testo(u"ds_ente"),
               ente->testo(u"ind_internet"),
               ente->testo(u"ds_legalmail"),
               {}};
        for (const QString &colonna : u"ds_ind cd_cap ds_comune cd_sg_prov nr_tel1 nr_fax"_s.split(u' '))
            sua.indirizzi[0].dati << ente->testo(colonna);
    }
    return sua;
}

std::vector<Record> Soci::di(Database &db, int gruppo, QDate giorno)
{
    // An invalid day becomes a condition that is always true, so former members are listed as
    // well.
    const Condizione quali = giorno.isValid() ? ancoraSocio(giorno, u"c."_s) : Condizione{u"1"_s, {}};
    // Keys are unique only within a class, hence the class in each of the first four joins: member
    // S 12 must not pick up ragioniere 12. The tables that don't match give nulls, and COALESCE
    // takes the one that does. %2 stands after the ? of the practice, so gruppo is bound before
    // the values of quali.
    return db.tutte(
        u"SELECT c.cd_classe, c.Fl_legale_rapp, %1 AS titolo, "
        "trim(COALESCE(r.ds_cognome, s.ds_cognome, p.ds_cognome, e.ds_ente)) AS cognome, "
        "trim(COALESCE(r.ds_nome, s.ds_nome, p.ds_nome)) AS nome, COALESCE(r.cd_sesso, s.cd_sesso) AS cd_sesso, "
        "COALESCE(r.ds_comune_res, s.ds_localita_ab) AS comune, "
        "COALESCE(r.ds_ind_res, s.ds_indirizzo_ab) AS indirizzo, r.ds_luogo_nascita, r.dt_nascita, c.cd_matr, "
        "IIF(%3, r.dt_iscrizione_elenco, r.dt_iscrizione) AS dt_iscrizione, %4 AS cd_stato_attuale, %5 AS deceduto, "
        "r.ds_ordine_attuale, r.ds_ordine1, r.ds_ordine2, r.ds_ordine3, s.fl_professionista, s.nr_iscrizione, "
        "s.ds_albo, s.ds_ordine, a.ds_albo AS registro, v.ds_provincia "
        "FROM componenti_associati c LEFT JOIN ragioniere r ON c.cd_classe = 'C' AND r.cd_matr = c.cd_matr "
        "LEFT JOIN simpatizzante s ON c.cd_classe = 'S' AND s.cd_matr = c.cd_matr "
        "LEFT JOIN praticante p ON c.cd_classe = 'P' AND p.cd_matr = c.cd_matr "
        "LEFT JOIN enti e ON c.cd_classe = 'E' AND e.cd_ente = c.cd_matr "
        "LEFT JOIN altri_albi a ON a.albo = s.cd_albo LEFT JOIN tb_italia_prov v ON v.cd_sg_prov = s.prov_iscrizione "
        "WHERE c.cd_gruppo = ? AND %2 ORDER BY cognome COLLATE nomi, nome COLLATE nomi"_s.arg(
            sqlTitoloInternoOEsterno(u"r", u"s"), quali.testo, sqlInElenco(u"r."), sqlStatoIscritto(u"r."),
            sqlDeceduto(u"r.")),
        gruppo, quali.valori);
}

QStringList Soci::legaliRappresentanti(const Sessione &sessione, int gruppo)
{
    QStringList righe;
    for (const Record &socio : di(sessione.db, gruppo, sessione.dialogo.oggi())) {
        const QString classe = socio.testo(u"cd_classe");
        // Whatever is not C, S or E is called a trainee, so a new class would need its own case
        // here.
        const QString tipo = classe == u"C"   ? u"Interno"_s
                             : classe == u"S" ? u"Esterno "_s + socio.testo(u"ds_ordine")
                             : classe == u"E" ? u"Enti e Società"_s
                                              : u"Praticante"_s;
        // simplified() closes the gap left by an empty name: a body "Alfa" would give "Alfa  -
        // Enti e Società" with two spaces.
        if (socio.vero(u"Fl_legale_rapp"))
            righe << u"%1 %2 - %3"_s.arg(socio.testo(u"cognome"), socio.testo(u"nome"), tipo).simplified();
    }
    return righe;
}

Condizione Soci::studiDi(const QString &classe, int chiave, QDate attiviIl)
{
    // The closing date is that of the practice, not the member's own: who has left a practice that
    // still exists is listed too. Both tables have a dt_cessazione, hence the prefix.
    Condizione sql{
        u"SELECT cd_gruppo AS cd_matr, ds_descrizione, %1 AS STP, Fl_legale_rapp, Fl_socio_invest, "
        "fl_socio_tecnico, Fl_non_socio, a.dt_cessazione FROM componenti_associati c "
        "JOIN associati a USING (cd_gruppo) WHERE c.cd_classe = ? AND c.cd_matr = ?"_s.arg(clsStpStatus::sqlStato),
        {classe, chiave}};
    // A practice that ceased on the very day is left out: one closed on 30 June shows for 29 June
    // but not for 30 June.
    if (attiviIl.isValid())
        sql += eAnche({u"a.dt_cessazione IS NULL OR a.dt_cessazione > ?"_s, {attiviIl}});
    // Added last, since no condition may follow the ORDER BY.
    return sql + Condizione{u" ORDER BY ds_descrizione COLLATE nomi"_s, {}};
}
