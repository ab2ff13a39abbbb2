#include "platform/values/format.h"
#include "registers/common/people/member.h"
#include "registers/common/people/supervisor_copies.h"
#include "update/steps/steps.h"

// Before version 0016 applications and supervisors were known by the registration number alone, which a register may
// give again to somebody else once its member has left.
namespace Aggiornamento {

namespace {

// The member whom most speaks for; nobody when two are as likely. The candidates are rows of cd_matr and voto.
QString ilMigliore(const QString &candidati)
{
    return u"(SELECT MIN(cd_matr) FROM (SELECT cd_matr, voto, MAX(voto) OVER () AS massimo FROM (%1)) "
           "WHERE voto = massimo HAVING COUNT(*) = 1)"_s.arg(candidati);
}

// One still to be decided is that of the number's holder of today: of one who is out if it asks to enter, else of one
// who is on the register that he wants to leave. The event that it led to names who made any other, or else where he
// was then: the Ravi and the Elenco Speciale may give the same number too.
void assegnaDomande(Database &db)
{
    const QString entra =
        u"(d.cd_tipo_domanda = 'IS' AND COALESCE(d.cd_mot_evento, '') NOT IN ('TE', 'TA', 'SO', 'RS'))"_s;
    const QString lascia = u"COALESCE(IIF((d.fl_iscritto_elenco <> 0) <> (d.cd_tipo_domanda = 'IS'), "
                           "r.cd_stato_elenco, r.cd_stato_attuale) IN ('IS', 'SO'), 0)"_s;
    const QString evento = u"EXISTS (SELECT 1 FROM status_ragioniere s WHERE s.cd_matr = r.cd_matr "
                           "AND s.nr_protocollo = d.nr_protocollo AND s.dt_protocollo IS d.dt_protocollo "
                           "AND s.cd_evento = d.cd_mot_domanda AND s.cd_tip_evento = d.cd_tipo_domanda "
                           "AND s.cd_mot_evento = d.cd_mot_evento)"_s;
    const QString iscrittoAllora =
        u"COALESCE((SELECT s.cd_tip_evento = 'IS' FROM status_ragioniere s WHERE s.cd_matr = r.cd_matr "
        "AND s.cd_evento IN ('AL', 'EL') AND s.dt_evento < d.dt_istruttoria "
        "ORDER BY s.dt_evento DESC, s.rowid DESC LIMIT 1), 0)"_s;
    db.esegui(
        u"UPDATE tb_domande_rag AS d SET cd_matr = "_s
        + ilMigliore(u"SELECT r.cd_matr, IIF(d.st_istruttoria IN ('DP', 'O1', 'O2'), "
                     "IIF(%1, NOT %2, %3 AND %5) * (1 + IIF(d.fl_iscritto_elenco, r.cd_domanda_elenco, r.cd_domanda) "
                     "+ 2 * (r.nr_albo IS d.nr_albo AND r.nr_collegio IS d.nr_collegio)), "
                     "2 * %4 + (%5 <> %1)) AS voto FROM titolari t JOIN ragioniere r USING (cd_matr) "
                     "WHERE t.nr_albo = d.nr_albo AND t.nr_collegio = d.nr_collegio"_s.arg(
                         entra, sqlPresente(u"r."), lascia, evento, iscrittoAllora)));
}

struct Copia
{
    QString tabella;
    QString numero;
    QString albo;
    QString cognome;
    QString nome;
    QString iscrizione;
};

// Number, surname or first name may have been corrected since, but not two of them. With another surname the day of his
// registration must be the same: many share a first name with who has the number now.
void assegnaProfessionisti(Database &db, const Copia &copia)
{
    const auto uguale = [](const QString &suo, const QString &copiato) {
        return u"COALESCE(TRIM(%1) = TRIM(%2) COLLATE NOCASE, 0)"_s.arg(suo, copiato);
    };
    const QString candidati =
        u"SELECT r.cd_matr, 2 * (4 * %1 + 3 * %2 + %3 + 2 * (r.cd_matr IN (SELECT cd_matr FROM titolari t "
        "WHERE t.nr_collegio = p.%4 AND COALESCE(p.%5, 0) IN (0, t.nr_albo)))) + %6 AS voto FROM ragioniere r "
        "WHERE voto >= 12 AND (r.ds_cognome = p.%7 OR r.cd_matr IN (SELECT cd_matr FROM titolari "
        "WHERE nr_collegio = p.%4))"_s.arg(uguale(u"r.ds_cognome"_s, u"p."_s + copia.cognome),
                                           uguale(u"r.ds_nome"_s, u"p."_s + copia.nome),
                                           uguale(u"r.dt_iscrizione"_s, u"p."_s + copia.iscrizione), copia.numero,
                                           copia.albo, sqlPresente(u"r."), copia.cognome);
    db.esegui(u"UPDATE %1 AS p SET cd_classe_prof = 'C', cd_matr_prof = %2 WHERE %3 > 0"_s.arg(
        copia.tabella, ilMigliore(candidati), copia.numero));
    db.esegui(u"UPDATE %1 SET cd_classe_prof = 'S', cd_matr_prof = cd_matr_esterno WHERE COALESCE(%2, 0) = 0 "
              "AND cd_matr_esterno IN (SELECT cd_matr FROM simpatizzante)"_s.arg(copia.tabella, copia.numero));
    db.esegui(u"UPDATE %1 SET cd_classe_prof = NULL WHERE cd_matr_prof IS NULL"_s.arg(copia.tabella));
}

// Before version 0016 their offices' addresses were cut to the width of narrower columns.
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
    assegnaProfessionisti(db, {u"praticante"_s, u"cd_nr_collegio"_s, u"cd_nr_albo"_s, u"ds_cognome_prof"_s,
                               u"ds_nome_prof"_s, u"dt_iscrizione_prof"_s});
    assegnaProfessionisti(
        db, {u"status_prof_praticante"_s, u"nr_collegio"_s, u"nr_albo"_s, u"cognome"_s, u"nome"_s, u"dt_iscrizione"_s});
    CopieProfessionista::aggiorna(db, u"C");
    completaStudi(db);

    QStringList dubbi;
    for (const Riga &riga :
         db.righe(u"SELECT nr_protocollo, dt_protocollo, nr_collegio, st_istruttoria IN ('DP', 'O1', 'O2') AS inAttesa "
                  "FROM tb_domande_rag WHERE cd_matr IS NULL AND (nr_albo, nr_collegio) IN "
                  "(SELECT nr_albo, nr_collegio FROM titolari) ORDER BY inAttesa DESC, rowid"_s))
        dubbi << u"Domanda prot. %1 del %2: più persone hanno avuto il n. %3"_s.arg(
                     riga.testo(0), testoData(riga.data(1)), riga.testo(2))
                     + (riga.vero(u"inAttesa") ? u" (da deliberare: registrarla di nuovo)"_s : QString());
    for (const Riga &riga : db.righe(u"SELECT ds_cognome, ds_nome, ds_cognome_prof, ds_nome_prof, cd_nr_collegio "
                                     "FROM praticante WHERE cd_nr_collegio > 0 AND cd_matr_prof IS NULL "
                                     "ORDER BY ds_cognome, ds_nome"_s))
        dubbi << u"Praticante %1 %2: professionista %3 %4, n. %5, non riconosciuto"_s.arg(
            riga.testo(0), riga.testo(1), riga.testo(2), riga.testo(3), riga.testo(4));
    db.esegui(u"DROP TABLE temp.titolari"_s);
    if (dubbi.isEmpty())
        return;
    dati.avvisa(u"Attenzione, non è stato possibile stabilire a chi si riferiscono:\n"_s + elencoBreve(dubbi));
    dati.riepilogo.riga(dubbi.join(u'\n') + u'\n');
}

} // namespace Aggiornamento
