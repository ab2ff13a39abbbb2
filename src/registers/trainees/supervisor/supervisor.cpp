/*
 * Fills, counts, records and prints the places where a trainee practises. A supervisor found by
 * key comes back under the column names of praticante; posto turns those columns of the trainee's
 * row into the columns of a stay, and the functions on stays write them through permanenze. A
 * change of place must be saved in praticante first, because registraCambioStudio reads the new
 * place back from there. StoricoProfessionistiPraticante reads the stays again to print them.
 */
#include "registers/trainees/supervisor/supervisor.h"

#include "platform/values/format.h"
#include "platform/values/refusal.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/status/traineeship.h"

namespace {

QVariantMap colonneDi(const std::optional<Record> &riga)
{
    QVariantMap colonne;
    for (const QString &nome : riga ? riga->colonne().nomi() : QStringList())
        colonne[nome] = riga->valore(nome);
    return colonne;
}

// A stay of a former traineeship may never have been closed.
bool haPermanenze(Database &db, int cdMatr, QDate inizio)
{
    // Only a stay that reaches past inizio counts: with a start on 1 March, one closed on 1 March
    // is left out, one closed on 2 March or still open is kept. One that began before both inizio
    // and dt_iscrizione is dropped too, but only if the trainee has a status row that fails
    // sqlAttuale. Without a start date both comparisons give NULL, and the COALESCE defaults then
    // drop nothing.
    return db.esiste(
        u"SELECT 1 FROM status_prof_praticante s JOIN praticante p USING (cd_matr) WHERE cd_matr = ?1 "
        "AND COALESCE(data_fine > ?2, 1) AND %1 AND NOT (COALESCE(data_cambio < MIN(?2, p.dt_iscrizione), 0) "
        "AND EXISTS (SELECT 1 FROM status_praticante e WHERE e.cd_matr = ?1 AND NOT %2))"_s.arg(
            Tirocinio::sqlPermanenzaAttuale(u"s"_s), Tirocinio::sqlAttuale(u"e"_s)),
        cdMatr, inizio);
}

QString presso(const Record &permanenza)
{
    QStringList parole{permanenza.testo(u"titolo"), permanenza.testo(u"cognome"), permanenza.testo(u"nome")};
    // Qt holds null and empty strings equal, so this drops both, and a firm without title or
    // surname leaves no stray spaces.
    parole.removeAll(QString());
    return parole.join(u' ');
}

QString rigaStorico(const Record &permanenza, int forma, const QString &citta)
{
    const QString dal = testoData(permanenza.data(u"data_cambio"));
    const QString al = testoData(permanenza.data(u"data_fine"));
    // Form 4 has a wording of its own and returns early; the others grow by steps, so 2 and 3
    // share the address and differ only for a stay that has an end. The order's city follows only
    // where nr_collegio is above 0.
    if (forma == 4)
        return u"- dal %1 %2 presso %3%4"_s.arg(dal, al.isEmpty() ? al : u"al %1 "_s.arg(al), presso(permanenza),
                                                permanenza.intero(u"nr_collegio") > 0 ? u" -  Ordine di "_s + citta
                                                                                      : QString());
    QString riga = presso(permanenza);
    if (forma > 1)
        riga += u" - %1 - %2"_s.arg(permanenza.testo(u"indirizzo"), permanenza.testo(u"comune"));
    if (forma > 1 && !permanenza.testo(u"provincia").isEmpty())
        riga += u" (%1)"_s.arg(permanenza.testo(u"provincia"));
    riga += u", a far data dal "_s + dal;
    return forma == 3 && !al.isEmpty() ? riga + u" fino al "_s + al : riga;
}

} // namespace

QVariantMap Praticanti::professionistaIscritto(Database &db, int cdMatr)
{
    return colonneDi(db.primaRiga(
        u"SELECT 'C' AS cd_classe_prof, cd_matr AS cd_matr_prof, nr_collegio AS cd_nr_collegio, nr_albo AS cd_nr_albo, "
        u"dt_iscrizione AS dt_iscrizione_prof, "
        "ds_cognome AS ds_cognome_prof, ds_nome AS ds_nome_prof, ds_ind_studio AS ds_ind_studio_prof, "
        "cd_cap_studio AS ds_cap_prof, ds_comune_studio AS ds_comune_prof, cd_sg_prov_studio AS ds_prov_prof, "
        "nr_tl_studio AS ds_tel_prof FROM ragioniere WHERE cd_matr = ?"_s,
        cdMatr));
}

QVariantMap Praticanti::professionistaEsterno(Database &db, int cdMatr)
{
    // The order's name is pieced together: ds_albo 'Albo', no ds_ordine and ds_provincia 'Bologna'
    // give 'ALBO DI BOLOGNA'. With both places missing, ' DI ' || NULL is NULL and the outer
    // COALESCE drops the ending.
    return colonneDi(db.primaRiga(
        u"SELECT 'S' AS cd_classe_prof, cd_matr AS cd_matr_prof, cd_matr AS cd_matr_esterno, nr_iscrizione AS "
        u"nr_esterno, dt_iscrizione AS dt_iscrizione_prof, "
        "UPPER(COALESCE(ds_albo, '') || COALESCE(' DI ' || COALESCE(NULLIF(ds_ordine, ''), ds_provincia), '')) "
        "AS ds_ordine_prof, ds_cognome AS ds_cognome_prof, ds_nome AS ds_nome_prof, "
        "ds_indirizzo_St AS ds_ind_studio_prof, cd_cap_St AS ds_cap_prof, ds_localita_St AS ds_comune_prof, "
        "cd_provincia_St AS ds_prov_prof, nr_telefono_St AS ds_tel_prof "
        "FROM simpatizzante LEFT JOIN tb_italia_prov ON prov_iscrizione = cd_sg_prov WHERE cd_matr = ?"_s,
        cdMatr));
}

bool Praticanti::professionistaCancellato(Database &db, const QVariantMap &professionista)
{
    return professionista[u"cd_classe_prof"_s] == u"C"_s
           && db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND cd_stato_attuale = 'CA'"_s,
                        professionista[u"cd_matr_prof"_s]);
}

int Praticanti::ContaPraticantiProfessionista(Database &db, const QVariantMap &professionista, int escluso)
{
    // A member is matched by key. Anyone else may have been typed in without one, so surname and
    // first name stand in for it, and rows of class C are left out lest a member of the same name
    // add his trainees.
    const Condizione suoi =
        professionista[u"cd_classe_prof"_s] == u"C"_s
            ? Condizione{u"cd_classe_prof = 'C' AND cd_matr_prof = ?"_s, {professionista[u"cd_matr_prof"_s]}}
            : Condizione{u"COALESCE(cd_classe_prof, '') <> 'C' AND ds_cognome_prof = ? "
                         "AND COALESCE(ds_nome_prof, '') = ? COLLATE NOCASE"_s,
                         {professionista[u"ds_cognome_prof"_s], u""_s + professionista[u"ds_nome_prof"_s].toString()}};
    return db
        .valore(u"SELECT COUNT(*) FROM praticante WHERE COALESCE(cd_stato_corr, '') NOT IN ('CA', 'FP', 'IN') "
                "AND cd_matr <> ? AND "_s
                    + suoi.testo,
                escluso, suoi.valori)
        .toInt();
}

// Trainees in status IN count here and those with fl_compiuto_tirocinio don't, so the two
// overloads can differ for the same member.
int Praticanti::ContaPraticantiProfessionista(Database &db, int iscritto, int escluso)
{
    return db
        .valore(u"SELECT COUNT(*) FROM praticante WHERE cd_stato_corr NOT IN ('CA', 'FP') "
                "AND NOT fl_compiuto_tirocinio AND cd_classe_prof = 'C' AND cd_matr_prof = ? AND cd_matr <> ?"_s,
                iscritto, escluso)
        .toInt();
}

RigheTabella Praticanti::permanenze(int cdMatr)
{
    return {.nome = u"status_prof_praticante"_s,
            .proprietario = {{u"cd_matr"_s, cdMatr}},
            .numero = u"progressivo"_s,
            .senzaBuchi = true};
}

QVariantMap Praticanti::posto(Database &db, int cdMatr)
{
    return colonneDi(db.primaRiga(
        u"SELECT ds_cognome_prof AS cognome, ds_nome_prof AS nome, ds_ind_studio_prof AS indirizzo, "
        "ds_cap_prof AS cap, ds_comune_prof AS comune, ds_prov_prof AS provincia, ds_tel_prof AS telefono, "
        "COALESCE(cd_nr_collegio, 0) AS nr_collegio, cd_nr_albo AS nr_albo, dt_iscrizione_prof AS dt_iscrizione, "
        "cd_classe_prof, cd_matr_prof, COALESCE(cd_matr_esterno, 0) AS cd_matr_esterno, nr_esterno, "
        "nr_sezione_prof AS nr_sezione FROM praticante WHERE cd_matr = ?"_s,
        cdMatr));
}

void Praticanti::registraPrimoStudio(Database &db, int cdMatr, QVariantMap primo)
{
    // registraCambioStudio hands on an empty map when its caller named no place to leave; that
    // ends here without a row.
    if ((primo[u"cognome"_s].toString() + primo[u"nome"_s].toString()).isEmpty())
        return;
    Transazione transazione(db);
    const QDate inizio = Tirocinio::inizioQui(db, cdMatr);
    if (!haPermanenze(db, cdMatr, inizio)) {
        primo[u"data_cambio"_s] = inizio;
        permanenze(cdMatr).aggiungi(db, primo);
    }
    transazione.conferma();
}

void Praticanti::registraCambioStudio(Database &db, int cdMatr, QDate dal, const QVariantMap &lascia)
{
    Transazione transazione(db);
    // The place he leaves must go in first: once the new stay is there, haPermanenze can find it
    // and the first would not be written. A trainee without stays who started on 10 January and
    // moves on 1 May gets two, one from each date. The earlier one isn't closed here.
    registraPrimoStudio(db, cdMatr, lascia);
    QVariantMap permanenza = posto(db, cdMatr);
    // This refusal comes before conferma(), so a first stay just added isn't confirmed either.
    esigi(!permanenza.isEmpty(), u"Il praticante non è in archivio!"_s);
    permanenza[u"data_cambio"_s] = dal;
    permanenze(cdMatr).aggiungi(db, permanenza);
    transazione.conferma();
}

void Praticanti::chiudiPermanenza(Database &db, Record permanenza, QDate al)
{
    esigi(al.isValid(), u"Data non inserita correttamente!"_s);
    esigi(al >= permanenza.data(u"data_cambio"), u"La data non è congruente con quella di inizio!"_s);
    permanenze(permanenza.intero(u"cd_matr")).modifica(db, permanenza, {{u"data_fine"_s, al}});
}

void Praticanti::eliminaPermanenze(Database &db, const std::vector<Record> &scelte)
{
    Transazione transazione(db);
    for (const Record &permanenza : scelte)
        permanenze(permanenza.intero(u"cd_matr")).elimina(db, permanenza);
    transazione.conferma();
}

QString Praticanti::StoricoProfessionistiPraticante(const Sessione &sessione, int forma, int cdMatr)
{
    if (forma <= 0)
        return {};
    QStringList righe;
    // Members and external people have keys of their own, so each join asks for the class too. The
    // name printed is the one saved with the stay, while the title is looked up now. A stay at a
    // firm matches neither join and is kept by the LEFT JOINs.
    for (const Record &permanenza :
         sessione.db.tutte(u"SELECT s.*, %1 AS titolo FROM status_prof_praticante s "
                           "LEFT JOIN ragioniere r ON s.cd_classe_prof = 'C' AND r.cd_matr = s.cd_matr_prof "
                           "LEFT JOIN simpatizzante e ON s.cd_classe_prof = 'S' AND e.cd_matr = s.cd_matr_prof "
                           "WHERE s.cd_matr = ? AND %2 ORDER BY s.data_cambio, s.progressivo"_s.arg(
                               sqlTitoloInternoOEsterno(u"r", u"e"), Tirocinio::sqlPermanenzaAttuale(u"s"_s)),
                           cdMatr))
        righe << rigaStorico(permanenza, forma, sessione.collegio.citta);
    return righe.join(u'\r');
}
