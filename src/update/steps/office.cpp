/*
 * Small repairs to an office's own tables: settings, protocol, rights, cards, fees and queued
 * mail. Sequenza::passo in sequence.cpp calls them one at a time at every update, so each has to
 * bear being run again on data it has already put right. They share nothing but the Dati passed
 * in, and they hand back the words for the log. A database error leaves them as an exception, and
 * the writes made before it stay unless the step opened its own transaction.
 */
#include "core/setting_names.h"
#include "fees/common/detail_key.h"
#include "mail/sender/queue_tables.h"
#include "update/reference_database.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

// Written at every run without looking at the stored value, so the setting follows the reference
// database in use at the last update.
QString ImpostaDataAggiornamento(Dati &dati)
{
    ScriviVekGenerali(dati.db, Impostazioni::DataBrunnak.nome, dataDelRiferimento(dati.riferimento.percorso()),
                      u"Data Ultimo aggiornamento con Brunnak. Formato: AnnoMeseGiorno"_s);
    return u"fatto."_s;
}

// The rows go but the tables stay, with their columns, for whatever fills them next.
QString PulisciTabelleTemporanee(Dati &dati)
{
    for (const QString &tabella : {u"tmp_rag"_s, u"tmp_prat"_s, u"tmp_morosi"_s, u"tmp_simp"_s})
        dati.db.esegui(u"DELETE FROM "_s + tabella);
    return u"fatto."_s;
}

// Nothing reads an account from FTPSend, so none is put there.
QString ImpostaFTP(Dati &)
{
    return u"non necessario"_s;
}

// Turns the monthly keys of one year into the single annual one by moving month 1 to month 0. That
// works only if no later month has been used. A refusal is returned as text, not thrown, so the
// sequence logs it as an ordinary outcome and goes on.
QString ProtocolloNumerazioneUnica(Dati &dati)
{
    // A missing or non-numeric setting becomes 0 here and falls back to 2004. The bounds
    // themselves are excluded: 1901 to 2098 are accepted.
    const int scelto = testoVekGenerali(dati.db, Impostazioni::AnnoProtocolloNumerazioneUnica.nome).toInt();
    const int anno = scelto > 1900 && scelto < 2099 ? scelto : 2004;
    // In the chosen year months 0 and 1 pass; in later years only month 0 does. With 2004, an
    // entry of 2004/2 or 2005/1 stops the step, while 2004/1 and 2005/0 do not.
    if (dati.db.esiste(u"SELECT 1 FROM prot_registrazione WHERE anno >= ?1 AND mese > iif(anno = ?1, 1, 0)"_s, anno)) {
        dati.sessione.dialogo.mostra(u"Non è possibile aggiornare automaticamente i dati del protocollo %1\n"
                                     "alla numerazione unica annuale.\n"
                                     "Contattare l'assistenza del programma per risolvere il problema."_s.arg(anno),
                                     Icona::Errore, u"Aggiornamento Protocollo %1"_s.arg(anno));
        return u"Impossibile effettuare l'aggiornamento"_s;
    }
    // A second run ends here, since the first left no entry in month 1.
    if (!dati.db.esiste(u"SELECT 1 FROM prot_registrazione WHERE anno = ? AND mese = 1"_s, anno))
        return u"Aggiornamento non necessario"_s;
    // Files, logs and daily registers name an entry by the same key, and move with it.
    Transazione transazione(dati.db);
    // The transaction covers all nine tables: an error in one must not leave entries under month 0
    // with their contents still under month 1.
    for (const QString &tabella :
         {u"prot_int_contenuti"_s, u"prot_interno"_s, u"prot_reg_contenuti"_s, u"prot_registrazione"_s,
          u"prot_sviluppo_liste"_s, u"prot_reg_att"_s, u"prot_reg_fascicoli"_s, u"prot_reg_mod"_s, u"prot_rgp_reg"_s})
        dati.db.esegui(u"UPDATE %1 SET mese = 0 WHERE anno = ? AND mese = 1"_s.arg(tabella), anno);
    transazione.conferma();
    return u"Aggiornamento effettuato"_s;
}

// The class says where cd_matr is to be looked up: C in ragioniere, S in simpatizzante, E in enti.
// A row of any other class, or of none, is judged by its group alone. A row whose group is gone is
// deleted whatever its class.
QString RimuoviComponentiIncoerenti(Dati &dati)
{
    const int rimossi =
        dati.db.esegui(u"DELETE FROM componenti_associati AS C WHERE NOT EXISTS (SELECT 1 FROM associati WHERE "
                       u"cd_gruppo = C.cd_gruppo) "
                       "OR (cd_classe = 'C' AND NOT EXISTS (SELECT 1 FROM ragioniere WHERE cd_matr = C.cd_matr)) "
                       "OR (cd_classe = 'S' AND NOT EXISTS (SELECT 1 FROM simpatizzante WHERE cd_matr = C.cd_matr)) "
                       "OR (cd_classe = 'E' AND NOT EXISTS (SELECT 1 FROM enti WHERE cd_ente = C.cd_matr))"_s);
    return rimossi > 0 ? u"trovati e rimossi record non coerenti"_s : u"non necessario"_s;
}

// The default is written only where the setting is missing, so an office that chose 0 keeps it.
QString ImpostaCognomiNomiMaiuscoli(Dati &dati)
{
    constexpr QStringView nome = Impostazioni::CognomiNomiMaiuscoli.nome;
    if (EsisteInVekGenerali(dati.db, nome))
        return u"non necessario"_s;
    ScriviVekGenerali(dati.db, nome, u"1"_s, u"Cognome e nomi maiuscoli: 1=Sì (default) 0=No"_s);
    return u"fatto."_s;
}

QString AggiornaPermessiSysadm(Dati &dati)
{
    QVariantMap diritti;
    // The names are split at single spaces, so each piece of the literal but the last must end
    // with one. Without it two areas would fuse into the name of one column.
    for (const QString &area :
         u"albo albo_pratiche praticanti praticanti_pratiche praticanti_scadenze gruppi connessioni "
         "utilita quote studi_associati esterni protocollo etichette statistiche ordine "
         "commissioni_edilizie sorteggi parcelle export delibere certificati dichiarazioni "
         "disciplinare"_s.split(u' '))
        diritti[u"fl_"_s + area] = Aprire | Modificare | Stampare | Esportare;
    dati.db.aggiorna(u"sicurezza"_s, diritti, {u"cd_utente = 'SYSADM'"_s, {}});
    return u"fatto."_s;
}

QString ImpostaClasseTesserini(Dati &dati)
{
    // This change does not count in the outcome, which reports only the cards below.
    dati.db.esegui(u"UPDATE tb_tesserini_setup SET Classe = 'C' WHERE COALESCE(Classe, '') = ''"_s);
    // OR IGNORE passes over a card whose new key would clash with an existing one; it keeps its
    // empty class and does not stop the others.
    return fattoSe(dati.db.esegui(u"UPDATE OR IGNORE tb_tesserini SET cd_classe = 'C' WHERE cd_classe = ''"_s) > 0);
}

// A fee with any reduced amount gets all three flags unless the first two are both on already.
// With fl_nascita 1 and fl_iscrizione 0 all become 1; with both at 1 the row is left alone, even
// if fl_prima_iscrizione is 0. That is also why a second run finds nothing.
QString ImpostaQuoteAgevolate(Dati &dati)
{
    return fattoSe(dati.db.esegui(u"UPDATE tb_quote SET fl_nascita = 1, fl_iscrizione = 1, fl_prima_iscrizione = 1 "
                                  "WHERE (ip_quota_gEuro > 0 OR ip_quota_g > 0 OR ip_quota_sEuro > 0) "
                                  "AND NOT (fl_nascita AND fl_iscrizione)"_s)
                   > 0);
}

// Computes each key afresh from the row's other columns, so that stored keys agree with what
// ChiaveParametriQuota gives now. The old key finds the row to change.
QString AggiornaChiaviParametriQuote(Dati &dati)
{
    for (const Record &riga : dati.db.tutte(
             u"SELECT chiave, cd_anno, nr_albo, fl_albo, fl_elenco, fl_stp, fl_praticante, tipo, fl_iscrizione, "
             "fl_nascita, dt_inizio, codice_trib, sezione, stato_cassa, Categoria FROM tb_quote_param"_s)) {
        QVariantMap valori;
        for (const QString &colonna : riga.colonne().nomi())
            valori[colonna] = riga.valore(colonna);
        dati.db.esegui(u"UPDATE tb_quote_param SET chiave = ? WHERE chiave = ?"_s, Quote::ChiaveParametriQuota(valori),
                       riga.testo(u"chiave"));
    }
    return u"fatto"_s;
}

// The Messaggio column in tmppf is the sign that the queue still has to be divided; without it
// nothing is touched.
QString DividiPostaInElenchi(Dati &dati)
{
    const bool daDividere = dati.db.esisteColonna(u"tmppf"_s, u"Messaggio"_s);
    if (daDividere)
        Spedizione::dividiInElenchi(dati.db, u"tmppf"_s);
    return fattoSe(daDividere);
}

} // namespace Aggiornamento
