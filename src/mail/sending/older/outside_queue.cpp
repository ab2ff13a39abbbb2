#include "mail/sending/older/outside_queue.h"

namespace Spedizione::PostaFax {
namespace {

void AccodaFax(const Coda &coda)
{
    const QString colonne = uR"("Ora Emissione", "Data Emissione", Files, Allegati, Oggetto, Messaggio, destinatario, )"
                            R"(Tipo, "Testo Copertina", Copertina, internetfax, npc, ds_dest, id_dest)"_s;
    const Condizione righe = coda.selezione(colonne + u", ?"_s, diCanale(u"F"_s));
    coda.sessione().db.esegui(u"INSERT INTO PostaFax (%1, cd_utente) "_s.arg(colonne) + righe.testo,
                              coda.sessione().utente.codice, righe.valori);
}

void AccodaEmail(const Coda &coda, QChar canale)
{
    const std::vector<Record> righe = coda.righe(u"ID, ds_dest, internetfax"_s, diCanale(canale));
    if (righe.empty())
        return;
    QString nomi;
    QString indirizzi;
    for (const Record &riga : righe) {
        nomi += riga.testo(u"ds_dest") + u'?';
        indirizzi += riga.testo(u"internetfax") + u'?';
    }
    const QString colonne =
        uR"(Tipo, "Ora Emissione", "Data Emissione", Allegati, Files, RichiestaConfermaLettura, Oggetto, npc)"_s;
    const Condizione prima = coda.selezione(colonne + u", Messaggio || ?, ?, ?, ?"_s, laRiga(righe.front().lungo(0)));
    coda.sessione().db.esegui(
        u"INSERT INTO PostaFax (%1, Messaggio, internetfax, nominativiemail, cd_utente) "_s.arg(colonne) + prima.testo,
        u""_s + righeDiChiusura(coda), indirizzi, nomi, coda.sessione().utente.codice, prima.valori);
}

void accodaCanale(const Coda &coda, QChar canale)
{
    try {
        Transazione transazione(coda.sessione().db);
        canale == Canale::Fax ? AccodaFax(coda) : AccodaEmail(coda, canale);
        coda.elimina(diCanale(canale));
        transazione.conferma();
    } catch (const Errore &errore) {
        const QString testo = canale == Canale::Fax     ? u"Si e' verificato un errore durante l'invio dei fax"_s
                              : canale == Canale::Email ? u"Si e' verificato un errore durante l'invio delle email"_s
                                                        : u"Si e' verificato un errore durante l'invio delle PEC"_s;
        coda.sessione().dialogo.mostra(testo + u'\n' + QString::fromUtf8(errore.what()), Icona::Avviso,
                                       u"ATTENZIONE!"_s);
    }
}

Condizione nonInviate(const Sessione &sessione)
{
    return {u"npc = ? AND NOT Inviata"_s, {sessione.postazione}};
}

} // namespace

void accoda(const Coda &coda, const QString &canali, const Bozza &bozza, const QDateTime &emissione)
{
    esigiMessaggio(coda, canali, bozza);
    ApplicaModifiche(coda, bozza, emissione);
    esigiEmissione(coda, canali);
    for (const QChar canale : canali)
        canale == Canale::Fax ? esigiFax(coda) : esigiPosta(coda, canale);
    for (const QChar canale : canali)
        accodaCanale(coda, canale);
}

Condizione inCoda(const Sessione &sessione)
{
    return Condizione{uR"(SELECT ID, Tipo AS TIPO, coalesce(nominativiemail, ds_dest) AS ds_dest, 0 AS eliminare, )"
                      R"(Oggetto, Messaggio, RichiestaConfermaLettura, internetfax, Copertina, "Testo Copertina", )"
                      R"(destinatario, "Data Emissione", "Ora Emissione", Allegati, NULL AS tipoemail, )"
                      R"(NULL AS tipofax, NULL AS tipoposta, NULL AS tipopec, NULL AS tClasse FROM PostaFax WHERE )"_s}
           + nonInviate(sessione);
}

void elimina(const Sessione &sessione, const Condizione &quali)
{
    const Condizione dove = nonInviate(sessione) + eAnche(quali);
    sessione.db.esegui(u"DELETE FROM PostaFax WHERE "_s + dove.testo, dove.valori);
}

} // namespace Spedizione::PostaFax
