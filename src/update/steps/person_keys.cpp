#include "platform/values/format.h"
#include "registers/common/people/supervisor_copies.h"
#include "update/steps/steps.h"

// Applications and supervisors were known by the registration number alone, which a register may give again to somebody
// else once its member has left.
namespace Aggiornamento {

namespace {

const QString presente = u"(COALESCE(r.cd_stato_attuale IN ('IS', 'SO'), 0) "
                         "OR COALESCE(r.cd_stato_elenco IN ('IS', 'SO'), 0))"_s;

// The member whom most speaks for; nobody when two are as likely. The candidates are rows of cd_matr and voto.
QString ilMigliore(const QString &candidati)
{
    return u"(SELECT MIN(cd_matr) FROM (SELECT cd_matr, voto, MAX(voto) OVER () AS massimo FROM (%1)) "
           "WHERE voto = massimo HAVING COUNT(*) = 1)"_s.arg(candidati);
}

// The event that it led to names him. Of those who have held the number, a pending application to enter is that of one
// who is out and has applied; any other is the registered member's, unless he came later.
void assegnaDomande(Database &db)
{
    const QString entra = u"(d.cd_tipo_domanda = 'IS' AND d.cd_mot_evento NOT IN ('TE', 'TA'))"_s;
    db.esegui(u"UPDATE tb_domande_rag AS d SET cd_matr = "_s
              + ilMigliore(u"SELECT r.cd_matr, CASE WHEN EXISTS (SELECT 1 FROM status_ragioniere s "
                           "WHERE s.cd_matr = r.cd_matr AND s.nr_protocollo = d.nr_protocollo "
                           "AND s.dt_protocollo IS d.dt_protocollo AND s.cd_evento = d.cd_mot_domanda "
                           "AND s.cd_tip_evento = d.cd_tipo_domanda AND s.cd_mot_evento = d.cd_mot_evento) THEN 4 "
                           "WHEN d.st_istruttoria IN ('DP', 'O1', 'O2') "
                           "THEN (r.cd_domanda OR r.cd_domanda_elenco) + 2 * (%1 <> %2) "
                           "WHEN r.dt_prima_iscrizione > d.dt_istruttoria THEN 0 ELSE %1 END AS voto "
                           "FROM titolari t JOIN ragioniere r USING (cd_matr) "
                           "WHERE t.nr_albo = d.nr_albo AND t.nr_collegio = d.nr_collegio"_s.arg(presente, entra)));
}

struct Copia
{
    QString tabella;
    QString numero;
    QString albo;
    QString cognome;
    QString nome;
};

// Number, surname or first name may have been corrected since, but not two of them.
void assegnaProfessionisti(Database &db, const Copia &copia)
{
    const auto uguale = [](const QString &suo, const QString &copiato) {
        return u"COALESCE(TRIM(%1) = TRIM(%2) COLLATE NOCASE, 0)"_s.arg(suo, copiato);
    };
    const QString candidati =
        u"SELECT r.cd_matr, 2 * (4 * %1 + 3 * %2 + 2 * (r.cd_matr IN (SELECT cd_matr FROM titolari t "
        "WHERE t.nr_collegio = p.%3 AND COALESCE(p.%4, 0) IN (0, t.nr_albo)))) + %5 AS voto FROM ragioniere r "
        "WHERE voto >= 10 AND (r.ds_cognome = p.%6 OR r.cd_matr IN (SELECT cd_matr FROM titolari "
        "WHERE nr_collegio = p.%3))"_s.arg(uguale(u"r.ds_cognome"_s, u"p."_s + copia.cognome),
                                           uguale(u"r.ds_nome"_s, u"p."_s + copia.nome), copia.numero, copia.albo,
                                           presente, copia.cognome);
    db.esegui(u"UPDATE %1 AS p SET cd_classe_prof = 'C', cd_matr_prof = %2 WHERE %3 > 0"_s.arg(
        copia.tabella, ilMigliore(candidati), copia.numero));
    db.esegui(u"UPDATE %1 SET cd_classe_prof = 'S', cd_matr_prof = cd_matr_esterno WHERE COALESCE(%2, 0) = 0 "
              "AND cd_matr_esterno IN (SELECT cd_matr FROM simpatizzante)"_s.arg(copia.tabella, copia.numero));
    db.esegui(u"UPDATE %1 SET cd_classe_prof = NULL WHERE cd_matr_prof IS NULL"_s.arg(copia.tabella));
}

// Their offices' addresses had been cut to the width of narrower columns.
void completaStudi(Database &db)
{
    const auto completa = [&db](const QString &copiata, const QString &sua, int larghezza) {
        db.esegui(
            u"UPDATE praticante SET %1 = suo.%2 FROM ragioniere suo WHERE cd_classe_prof = 'C' "
            "AND suo.cd_matr = cd_matr_prof AND length(suo.%2) > ?1 AND %1 = substr(suo.%2, 1, ?1)"_s.arg(copiata, sua),
            larghezza);
    };
    completa(u"ds_ind_studio_prof"_s, u"ds_ind_studio"_s, 30);
    completa(u"ds_comune_prof"_s, u"ds_comune_studio"_s, 30);
    completa(u"ds_tel_prof"_s, u"nr_tl_studio"_s, 15);
}

} // namespace

void AssegnaChiavi(Dati &dati)
{
    Database &db = dati.db;
    db.eseguiTutti(u"CREATE TEMP TABLE titolari AS SELECT nr_albo, nr_collegio, cd_matr FROM ragioniere "
                   "UNION SELECT nr_albo, nr_collegio, cd_matr FROM status_ragioniere;"
                   "CREATE INDEX temp.titolari_numero ON titolari (nr_collegio, nr_albo)"_s);
    assegnaDomande(db);
    assegnaProfessionisti(
        db, {u"praticante"_s, u"cd_nr_collegio"_s, u"cd_nr_albo"_s, u"ds_cognome_prof"_s, u"ds_nome_prof"_s});
    assegnaProfessionisti(db, {u"status_prof_praticante"_s, u"nr_collegio"_s, u"nr_albo"_s, u"cognome"_s, u"nome"_s});
    CopieProfessionista::aggiorna(db, u"C");
    completaStudi(db);

    QStringList dubbi;
    for (const Riga &riga : db.righe(u"SELECT nr_protocollo, dt_protocollo, nr_collegio FROM tb_domande_rag "
                                     "WHERE cd_matr IS NULL AND (nr_albo, nr_collegio) IN "
                                     "(SELECT nr_albo, nr_collegio FROM titolari) ORDER BY rowid"_s))
        dubbi << u"Domanda prot. %1 del %2: più persone hanno avuto il n. %3"_s.arg(
            riga.testo(0), testoData(riga.data(1)), riga.testo(2));
    for (const Riga &riga : db.righe(u"SELECT ds_cognome, ds_nome, ds_cognome_prof, ds_nome_prof, cd_nr_collegio "
                                     "FROM praticante WHERE cd_nr_collegio > 0 AND cd_matr_prof IS NULL "
                                     "ORDER BY ds_cognome, ds_nome"_s))
        dubbi << u"Praticante %1 %2: professionista %3 %4, n. %5, non riconosciuto"_s.arg(
            riga.testo(0), riga.testo(1), riga.testo(2), riga.testo(3), riga.testo(4));
    db.esegui(u"DROP TABLE temp.titolari"_s);
    if (dubbi.isEmpty())
        return;
    dati.avvisa(u"Attenzione, non è stato possibile stabilire a chi si riferiscono:\n"_s + primeRighe(dubbi));
    dati.riepilogo.riga(dubbi.join(u'\n'));
}

} // namespace Aggiornamento
