#include "mail/sending/older/outside_queue.h"

#include "mail/sender/sent_mail.h"
#include "mail/sending/recipients/resolution.h"
#include "platform/documents/replace_file.h"

namespace Spedizione::PostaFax {
namespace {

Condizione nonInviate(const Sessione &sessione)
{
    return {u"npc = ? AND NOT Inviata"_s, {sessione.postazione}};
}

// As among those sent, who may not see the protocol finds only his own.
Condizione inVista(const Sessione &sessione)
{
    const QString solo = soloInviatiDa(sessione.utente);
    return solo.isEmpty() ? nonInviate(sessione) : nonInviate(sessione) + eAnche({u"cd_utente = ?"_s, {solo}});
}

// The service looks for them by their bare names in the workstation's folder, where those of a mailing that still waits
// stay as they are. Returns the names, each followed by "?".
QString depositaAllegati(const Sessione &sessione, const QList<FileAllegato> &allegati)
{
    const Condizione inAttesa = nonInviate(sessione) + eAnche({u"instr('?' || Files, '?' || ? || '?')"_s});
    QString nomi;
    for (const FileAllegato &allegato : allegati) {
        const QFileInfo file(allegato.percorso);
        QString nome = file.fileName();
        for (int copia = 2;
             QString(u'?' + nomi).contains(u'?' + nome + u'?')
             || sessione.db.esiste(u"SELECT 1 FROM PostaFax WHERE "_s + inAttesa.testo, inAttesa.valori, nome);
             ++copia)
            nome = u"%1 (%2).%3"_s.arg(file.completeBaseName(), QString::number(copia), file.suffix());
        if (const QString deposito = sessione.cartelle.allegati() + nome; QFileInfo(deposito) != file)
            sostituisciFile(allegato.percorso, deposito);
        nomi += nome + u'?';
    }
    return nomi;
}

// What all rows of the mailing say.
QVariantMap comune(const Coda &coda, const QString &files)
{
    const Record scritto = coda.messaggio().value();
    return {{u"npc"_s, coda.sessione().postazione},
            {u"cd_utente"_s, coda.sessione().utente.codice},
            {u"Data Emissione"_s, scritto.valore(u"Data Emissione")},
            {u"Ora Emissione"_s, scritto.valore(u"Ora Emissione")},
            {u"Oggetto"_s, scritto.valore(u"Oggetto")},
            {u"Files"_s, files},
            {u"Allegati"_s, !files.isEmpty()}};
}

void AccodaFax(const Coda &coda, QVariantMap valori)
{
    const Bozza scritta = bozzaDi(coda);
    valori[u"Copertina"_s] = scritta.copertina;
    valori[u"Testo Copertina"_s] = testoONull(scritta.testoCopertina);
    for (const Record &riga : coda.righe(u"TIPO, destinatario, internetfax, ds_dest, id_dest"_s, diCanale(u"F"_s))) {
        for (const QString &colonna : riga.colonne().nomi())
            valori[colonna] = riga.valore(colonna);
        coda.sessione().db.inserisci(u"PostaFax"_s, valori);
    }
}

void AccodaEmail(const Coda &coda, QChar canale, QVariantMap valori)
{
    const std::vector<Record> righe = coda.righe(u"ds_dest, internetfax"_s, diCanale(canale));
    if (righe.empty())
        return;
    QString nomi;
    QString indirizzi;
    for (const Record &riga : righe) {
        nomi += riga.testo(u"ds_dest") + u'?';
        indirizzi += riga.testo(u"internetfax") + u'?';
    }
    const Bozza scritta = bozzaDi(coda);
    valori.insert({{u"Tipo"_s, QString(canale)},
                   {u"RichiestaConfermaLettura"_s, scritta.confermaLettura},
                   {u"Messaggio"_s, QString(scritta.testo + righeDiChiusura(coda))},
                   {u"internetfax"_s, indirizzi},
                   {u"nominativiemail"_s, nomi}});
    coda.sessione().db.inserisci(u"PostaFax"_s, valori);
}

// How many recipients the service will send to.
int accodaCanale(const Coda &coda, QChar canale, const QString &files)
{
    try {
        Transazione transazione(coda.sessione().db);
        const QVariantMap valori = comune(coda, files);
        const int destinatari = coda.conta(diCanale(canale));
        canale == Canale::Fax ? AccodaFax(coda, valori) : AccodaEmail(coda, canale, valori);
        coda.elimina(diCanale(canale));
        transazione.conferma();
        return destinatari;
    } catch (const Errore &errore) {
        const QString testo = canale == Canale::Fax     ? u"Si e' verificato un errore durante l'invio dei fax"_s
                              : canale == Canale::Email ? u"Si e' verificato un errore durante l'invio delle email"_s
                                                        : u"Si e' verificato un errore durante l'invio delle PEC"_s;
        coda.sessione().dialogo.mostra(testo + u'\n' + QString::fromUtf8(errore.what()), Icona::Avviso,
                                       u"ATTENZIONE!"_s);
        return 0;
    }
}

} // namespace

void accoda(const Coda &coda, const QString &canali, const Bozza &bozza, const QDateTime &emissione)
{
    esigiMessaggio(coda, canali, bozza);
    ApplicaModifiche(coda, bozza, emissione);
    rileggiIndirizzi(coda);
    for (const QChar canale : canali)
        canale == Canale::Fax ? esigiFax(coda) : esigiPosta(coda, canale);
    const QString files = depositaAllegati(coda.sessione(), bozzaDi(coda).allegati);
    QStringList accodati;
    for (const QChar canale : canali) {
        if (const int destinatari = accodaCanale(coda, canale, files))
            accodati << u"%1 %2"_s.arg(destinatari)
                            .arg(canale == Canale::Fax     ? u"Fax"_s
                                 : canale == Canale::Email ? u"Email"_s
                                                           : u"PEC"_s);
    }
    if (!accodati.isEmpty())
        coda.sessione().dialogo.mostra(
            u"Messaggio in coda per il servizio di spedizione. Destinatari: %1."_s.arg(accodati.join(u", "_s))
            + restanoPerPosta(coda));
}

Condizione inCoda(const Sessione &sessione)
{
    return Condizione{uR"(SELECT ID, Tipo AS TIPO, coalesce(nominativiemail, ds_dest) AS ds_dest, 0 AS eliminare, )"
                      R"(Oggetto, Messaggio, RichiestaConfermaLettura, internetfax, Copertina, "Testo Copertina", )"
                      R"(destinatario, "Data Emissione", "Ora Emissione", Allegati, NULL AS tipoemail, )"
                      R"(NULL AS tipofax, NULL AS tipoposta, NULL AS tipopec, NULL AS tClasse FROM PostaFax WHERE )"_s}
           + inVista(sessione);
}

void elimina(const Sessione &sessione, const Condizione &quali)
{
    const Condizione dove = inVista(sessione) + eAnche(quali);
    sessione.db.esegui(u"DELETE FROM PostaFax WHERE "_s + dove.testo, dove.valori);
}

} // namespace Spedizione::PostaFax
