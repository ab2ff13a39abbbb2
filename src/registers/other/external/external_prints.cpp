/*
 * Keeps in tmp_simp the persons to print, a set of rows for each workstation, and points a report
 * at them. scegli has to run first, because prepara only updates rows that are already there and
 * filters the report by the same workstation.
 */
#include "registers/other/external/external_prints.h"

void StampaEsterni::scegli(const Sessione &sessione, const QVariantList &chiavi)
{
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"DELETE FROM tmp_simp WHERE username = ?"_s, sessione.postazione);
    // An empty list inserts nothing, so the call then just clears the choice.
    sessione.db.esegui(u"INSERT INTO tmp_simp (username, matricola) SELECT ?, value FROM json_each(?) ORDER BY key"_s,
                       sessione.postazione, comeElenco(chiavi));
    transazione.conferma();
}

void StampaEsterni::prepara(const Sessione &sessione, Report &report, const QString &nome, QVariantMap spunte,
                            Ordine ordine)
{
    spunte[u"nome_stampa"_s] = nome;
    sessione.db.aggiorna(u"tmp_simp"_s, spunte, {u"username = ? AND matricola > 0"_s, {sessione.postazione}});
    report.seleziona({u"{tmp_simp.username} = ?"_s, {sessione.postazione}});
    report.offri(u"Intestazione"_s, sessione.collegio.nome);

    const QStringList perNome{u"+{simpatizzante.ds_cognome}"_s, u"+{simpatizzante.ds_nome}"_s};
    // With studio ticked the postcode is the office's, otherwise the home's; equal codes fall back
    // on surname and name.
    const QString cap =
        spunte.value(u"studio"_s).toBool() ? u"+{simpatizzante.cd_cap_st}"_s : u"+{simpatizzante.cd_cap_ab}"_s;
    switch (ordine) {
    case PerMatricola: return report.ordina({u"+{simpatizzante.cd_matr}"_s});
    case PerNome: return report.ordina(perNome);
    case PerCap: return report.ordina(QStringList{cap} + perNome);
    case Nessuno: return;
    }
}
