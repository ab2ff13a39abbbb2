/*
 * Builds qStampa, the table that lists of members or trainees are printed from. For members,
 * tmpStampaAlbo first holds the people with their status, either chosen by hand or taken from the
 * register on a day. The print queries are stored as views, joined side by side to it and written
 * out as one table, which is then blanked, numbered and completed. Trainees go straight from
 * tmp_prat to the numbered table. The order counts, as later steps read what earlier ones have
 * left in the print database.
 */
#include "prints/data/print_table.h"

#include "core/setting_names.h"
#include "platform/database/names.h"
#include "platform/values/long_work.h"
#include "prints/data/address_queries.h"
#include "prints/data/member_row.h"
#include "prints/data/print_data.h"
#include "prints/data/print_table_steps.h"
#include "prints/data/privacy_blanking.h"
#include "prints/data/status_at_date.h"
#include "prints/data/study_queries.h"
#include "prints/data/trainee_row.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"

namespace {

const QString qStampa = u"qStampa"_s;

// Several print queries side by side, for the people whose key an earlier table gives.
struct QueryAffiancate
{
    // Stores the queries and collects the joins and columns for the SELECT that the caller writes
    // around them. The first query gets a plain JOIN and so decides who appears at all; the others
    // get a LEFT JOIN, so that somebody without a second title or address keeps his row, with
    // Nulls.
    QueryAffiancate(Database &db, const QString &chiave, const std::vector<QueryStampa> &queries)
    {
        for (const QueryStampa &query : queries) {
            query.registra(db);
            legami += u" %1JOIN %2 ON %2.cd_matr = %3"_s.arg(legami.isEmpty() ? u"" : u"LEFT ", query.nome, chiave);
            for (const CampoStampa &campo : query.campi) {
                // The key is prefixed even in the first query, which gives
                // qProfessionista_cd_matr, the name that later updates look for. Other names are
                // compared without regard to case, as SQLite does with columns.
                const bool presa = campo.nome == u"cd_matr" || ha(campo.nome);
                nomi << (presa ? query.nome + u'_' + campo.nome : campo.nome);
                colonne << query.nome + u'.' + identificatore(campo.nome) + u" AS "_s + identificatore(nomi.last());
            }
        }
    }
    bool ha(QStringView nome) const { return nomi.contains(nome, Qt::CaseInsensitive); }

    // The names as the finished table has them, prefixes included. ha() looks here to tell whether
    // an optional column can be used.
    QStringList nomi;
    QStringList colonne;
    QString legami;
};

// Those chosen in a list are shown as they are today.
void statoDeiScelti(const Sessione &sessione)
{
    Stampe::creaTabella(sessione, u"tmpStampaAlbo"_s);
    // Somebody chosen twice gets one row, at his smallest progressivo. The order of insertion
    // matters, because creaQStampa() sorts the chosen by rowid.
    sessione.db.esegui(
        u"INSERT INTO locale.tmpStampaAlbo (CdMatr, FlIscrittoElenco, StatoAttuale, NrAlbo, NrSezioneStatus, "
        "SezioneStatus) SELECT cd_matr, %1, %2, nr_albo, nr_sezione, \"Set\" FROM tmp_rag "
        "JOIN ragioniere USING (cd_matr) WHERE UserName = ? GROUP BY cd_matr ORDER BY MIN(progressivo)"_s.arg(
            sqlInElenco(), sqlStatoIscritto()),
        sessione.postazione);
}

// The rows of ragioniere as tmpStampaAlbo has them: on the register and day that are printed he may have had another
// state, number, section and date than today.
QString schedeAllaData(Database &db)
{
    // Only the register that is printed takes the value of the day. With FlIscrittoElenco 0,
    // cd_stato_attuale comes from s.StatoAttuale while cd_stato_elenco stays as it is in r; with 1
    // it is the other way round.
    const QString perRegistro = u"IIF(s.FlIscrittoElenco = %1, s.%2, r.%3)"_s;
    const std::map<QString, QString> allora{
        {u"fl_iscritto_elenco"_s, u"s.FlIscrittoElenco"_s},
        {u"cd_stato_attuale"_s, perRegistro.arg(u"0"_s, u"StatoAttuale"_s, u"cd_stato_attuale"_s)},
        {u"cd_stato_elenco"_s, perRegistro.arg(u"1"_s, u"StatoAttuale"_s, u"cd_stato_elenco"_s)},
        {u"dt_iscrizione"_s, perRegistro.arg(u"0"_s, u"DataIscrStatus"_s, u"dt_iscrizione"_s)},
        {u"dt_iscrizione_elenco"_s, perRegistro.arg(u"1"_s, u"DataIscrStatus"_s, u"dt_iscrizione_elenco"_s)},
        {u"nr_collegio"_s, u"s.NumeroStatus"_s},
        {u"nr_elenco"_s, u"s.NumeroStatus"_s},
        {u"Set"_s, u"s.SezioneStatus"_s},
        {u"nr_sezione"_s, u"s.NrSezioneStatus"_s},
        {u"SetBis"_s, u"s.SezioneBisStatus"_s},
        {u"nr_sezioneBis"_s, u"s.NrSezioneBisStatus"_s}};
    QStringList colonne;
    for (const QString &colonna : db.colonne(u"ragioniere"_s)) {
        // The map compares by case, so its keys must be spelled as the database spells the
        // columns. A column that is not found is taken from r unchanged.
        const auto altra = allora.find(colonna);
        colonne << (altra == allora.end() ? u"r."_s + identificatore(colonna)
                                          : altra->second + u" AS "_s + identificatore(colonna));
    }
    // Bears the name and all the column names of ragioniere, so that the fields of the query still
    // find them when this takes the place of its tables.
    return u"(SELECT %1 FROM locale.tmpStampaAlbo s JOIN ragioniere r ON r.cd_matr = s.CdMatr) ragioniere"_s.arg(
        colonne.join(u", "_s));
}

QueryStampa professionista(const Sessione &sessione, bool oggi)
{
    QueryStampa query = Stampe::SQLProfessionista(sessione, Stampe::Uso::Elenco);
    query.campi += CampiStampa{{u"NumeroRegistro", NumeroIscrizione::espressioneTesto(sessione, u"C")},
                               {u"DataRegistro", u"IIF(%1, dt_iscrizione_elenco, dt_iscrizione)"_s.arg(sqlInElenco())}};
    // Members chosen in a list keep the query's own tables, and with them today's data.
    if (!oggi)
        query.da = schedeAllaData(sessione.db);
    return query;
}

// The list of a section has number and date of that one, also where it is somebody's second.
void primaLaSezione(Database &db, const QString &sezione)
{
    // SQLite reads all the values on the right before it assigns any, so the two sections change
    // places without a help column. Somebody in A with B as his second has B first in the list of
    // B.
    db.esegui(u"UPDATE locale.tmpStampaAlbo SET (SezioneStatus, NrSezioneStatus, DataIscrStatus, SezioneBisStatus, "
              "NrSezioneBisStatus, DataIscrBisStatus) = (SezioneBisStatus, NrSezioneBisStatus, DataIscrBisStatus, "
              "SezioneStatus, NrSezioneStatus, DataIscrStatus) WHERE SezioneBisStatus = ?"_s,
              sezione);
}

Condizione condizioni(const Sessione &sessione, const SceltaStampa &scelta, const QueryAffiancate &query)
{
    // The constant condition lets each one below start with AND, whether or not others came before
    // it.
    Condizione dove{u" WHERE 1"_s};
    if (scelta.cancellatiPerDelibera && scelta.situazione.cancellatiDal.isValid())
        dove += {u" AND (StatoAttuale <> 'CA' OR DtEventoStatus >= ?)"_s, {scelta.situazione.cancellatiDal}};
    if (scelta.nrAlbo > 0 && sessione.edizione.e({u"DORVALIS"}))
        dove += {u" AND NumAlbo = ?"_s, {scelta.nrAlbo}};
    dove += traNomi(u"CognomeProf"_s, scelta.dallaLettera, scelta.allaLettera);
    // No value means no filter, while an empty text asks for those without a section. NULLIF keeps
    // an empty second section out of the comparison; otherwise a member of A without a second one
    // would pass as having none.
    if (scelta.sezione) {
        const QString seconda = query.ha(u"SezioneBis") ? u", NULLIF(SezioneBis, '')"_s : QString();
        dove += {u" AND COALESCE(?, '') IN (COALESCE(\"Set\", '')%1)"_s.arg(seconda), {*scelta.sezione}};
    }
    // Without a settore it is enough to be in the section or to have any sector of it; with one,
    // only that very sector counts. A sector without a registration date is let in.
    if (!scelta.sezioneDelSettore.isEmpty()) {
        const bool tutti = scelta.settore.isEmpty();
        dove += {u" AND ((? AND ? IN (SezioneStatus, SezioneBisStatus)) OR CdMatr IN (SELECT cd_matr FROM Settori_Rag "
                 "WHERE Sezione = ? AND (? OR Settore = ?) AND COALESCE(DataIscr <= ?, TRUE)))"_s,
                 {tutti, scelta.sezioneDelSettore, scelta.sezioneDelSettore, tutti, scelta.settore,
                  scelta.situazione.giorno}};
    }
    // The column is looked for first, since naming one that no query has brought would make the
    // statement fail.
    if (sessione.impostazioni(Impostazioni::EscludiProfessori) && query.ha(u"ElencoSpeciale"))
        dove.testo += u" AND NOT ElencoSpeciale"_s;
    return dove;
}

QString ordine(const Edizione &edizione, SceltaStampa::Ordine scelto, const QueryAffiancate &query)
{
    const bool dorvalis = edizione.e({u"DORVALIS"});
    const QString allaData = u"SezioneStatus, NrSezioneStatus"_s;
    // nomi is not one of SQLite's built-in collations, so it must be registered on the connection
    // that runs the query.
    const QString nome = u"CognomeProf COLLATE nomi, NomeProf COLLATE nomi"_s;
    switch (scelto) {
    case SceltaStampa::PerNumero: return u"NumIscrizione"_s;
    case SceltaStampa::PerDataIscrizione: return u"DataPrimaIscrProf, "_s + (dorvalis ? allaData : u"NumIscrizione"_s);
    case SceltaStampa::PerSezione:
        return dorvalis ? allaData : u"\"Set\", "_s + (query.ha(u"Nr_Sezione") ? u"Nr_Sezione"_s : u"NumIscrizione"_s);
    case SceltaStampa::PerAnzianita:
        return (query.ha(u"DataAnzianita") ? u"DataAnzianita"_s : u"DataPrimaIscrProf"_s) + u", DataNascitaProf, "_s
               + nome;
    // Goes on to the common end below, where two editions put namesakes in order of DataAnzianita.
    case SceltaStampa::PerCognome: break;
    }
    return edizione.e({u"DORVALIS", u"MERIDANT"}) ? nome + u", DataAnzianita"_s : nome;
}

void completa(const Sessione &sessione, const SceltaStampa &scelta, QDate giorno)
{
    using namespace Stampe;
    AggiungiDescrizioneSettori(sessione, qStampa, giorno);
    AggiungiDatiDomandaIscrizione(sessione, qStampa);
    if (sessione.impostazioni(Impostazioni::DatiProfAbbreviati))
        AggiungiDatiProfessionali(sessione.db, qStampa);
    // Marks all rows without a test of its own. In lists from the register condizioni() has
    // already let in only those who match.
    if (!scelta.sezioneDelSettore.isEmpty())
        sessione.db.esegui(u"UPDATE locale.qStampa SET SettoreOk = 1"_s);
    CreaQAbilitazioni(sessione, qStampa);
    // Both the caller and the setting must ask for it; otherwise the column keeps the Null that
    // creaQStampa() gave it.
    if (scelta.disciplina && sessione.impostazioni(Impostazioni::PubblicazioneDisciplina) != 0)
        AggiungiSchedaDisciplinare(sessione, qStampa, giorno);
    if (scelta.studiMultipli)
        AggiornaStudiAssociatiMultipli(sessione, qStampa, giorno);
}

int righe(Database &db)
{
    return db.valore(u"SELECT COUNT(*) FROM locale.qStampa"_s).toInt();
}

} // namespace

int Stampe::creaQStampa(const Sessione &sessione, const SceltaStampa &scelta)
{
    Database &db = sessione.db;
    // A copy, since day and limit change for the status step while condizioni() still reads the
    // caller's own limit.
    clsStatus::Situazione situazione = scelta.situazione;
    if (!situazione.giorno.isValid())
        situazione.giorno = sessione.dialogo.oggi();
    // The limit is left to condizioni(), which compares it with DtEventoStatus instead.
    if (scelta.cancellatiPerDelibera)
        situazione.cancellatiDal = {};
    // No states means members chosen by hand: they keep their order, and condizioni() is not
    // applied to them.
    const bool scelti = situazione.stati.isEmpty();
    LavoroLungo lavoro(u"Preparazione dei dati di stampa"_s, 3);
    scelti ? statoDeiScelti(sessione) : creaStatoAllaData(sessione, situazione);
    // Must come before the query, which reads the columns that are swapped here. A sezione that is
    // given but empty wins over sezioneDelSettore too, and then nothing is swapped.
    if (const QString sezione = scelta.sezione.value_or(scelta.sezioneDelSettore); !sezione.isEmpty())
        primaLaSezione(db, sezione);

    // professionista() must stay first: it is the one with the plain JOIN, and where names clash
    // the earlier query keeps the bare one.
    const QueryAffiancate query(db, u"s.CdMatr"_s,
                                {professionista(sessione, scelti), SQLCorrProf(), SQLIndProf(), SQLTitoloStudioProf(),
                                 SQLTitoloStudio2Prof(), SQLUltimoTitoloStudioProf(),
                                 SQLAssociatiProf(sessione, situazione.giorno, scelta.studiMultipli),
                                 SQLSpecializzProf(), SQLAltroRecapitoPrimo()});
    // The consent columns all start at 1: names a and b become "1 AS a, 1 AS b".
    // SchedaDisciplinare is made here because completa() only updates columns that already exist.
    Condizione sql{u"SELECT %1, s.*, 1 AS %2, NULL AS SchedaDisciplinare FROM locale.tmpStampaAlbo s%3"_s.arg(
        query.colonne.join(u", "_s), colonneConsenso().join(u", 1 AS "_s), query.legami)};
    // CdMatr comes last in the order, so that members who are equal in all else come out the same
    // way each time.
    sql += scelti ? Condizione{u" ORDER BY s.rowid"_s}
                  : condizioni(sessione, scelta, query)
                        + Condizione{u" ORDER BY "_s + ordine(sessione.edizione, scelta.ordine, query) + u", CdMatr"_s};
    lavoro.vaiA(1);
    CreaLocalTabella(db, sql, qStampa);
    OscuraDatiPrivacy(sessione, qStampa, scelta.profilo, u"C");
    rinumera(db, qStampa);
    lavoro.vaiA(2);
    completa(sessione, scelta, situazione.giorno);
    return righe(db);
}

int Stampe::creaQStampaPraticanti(const Sessione &sessione)
{
    const QueryAffiancate query(sessione.db, u"s.matricola"_s,
                                {SQLPrat(sessione), SQLCorrispPraticante(), SQLTitoloStudioPrat()});
    // Somebody chosen twice gets one row, at his smallest Progressivo; equal places fall back on
    // the rowid. The 0 only makes the column that rinumera() fills.
    CreaLocalTabella(sessione.db,
                     {u"SELECT %1, 0 AS ProgressivoStampa FROM (SELECT matricola, MIN(Progressivo) AS posto, "
                      "MIN(rowid) AS riga FROM tmp_prat WHERE username = ? GROUP BY matricola) s%2 "
                      "ORDER BY posto, riga"_s.arg(query.colonne.join(u", "_s), query.legami),
                      {sessione.postazione}},
                     qStampa);
    rinumera(sessione.db, qStampa);
    return righe(sessione.db);
}
