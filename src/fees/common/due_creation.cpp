/*
 * Inserts one due, settles how far it is paid, and confirms both steps together in a transaction.
 * An open due is matched with payments by abbinaVersamenti. One at no charge is closed by writing
 * its own row, and one already paid gets a payment for what remains.
 */
#include "fees/common/due_creation.h"

#include "fees/common/tying.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

qint64 CreaQuota(const Sessione &sessione, const Dovuta &dovuta)
{
    Transazione transazione(sessione.db);
    const qint64 chiave = inserisci(sessione.db, dovuta);
    abbinaVersamenti(sessione.db, dovuta.classe, dovuta.anno, {dovuta.cdMatr});
    FlagWeb::impostaClasse(sessione, dovuta.classe, dovuta.cdMatr);
    transazione.conferma();
    return chiave;
}

qint64 CreaQuotaAZero(Database &db, const Dovuta &dovuta)
{
    Transazione transazione(db);
    const qint64 chiave = inserisci(db, dovuta);
    // The paid sum goes straight into the due and no row is added to quote_pagate, so no payment
    // stands behind it.
    db.esegui(u"UPDATE quote_dovute SET cd_status = ?, quota_pagataEuro = ip_quotaEuro, data_pagamento = dt_creazione "
              "WHERE progressivo = ?"_s,
              codice(Stato::Pagato), chiave);
    transazione.conferma();
    return chiave;
}

qint64 CreaQuotaPagata(Database &db, const Dovuta &dovuta, const Saldo &saldo)
{
    const QDate giorno = saldo.data.isValid() ? saldo.data : dovuta.creazione;
    Transazione transazione(db);
    const qint64 chiave = inserisci(db, dovuta);
    const auto abbina = [&] { abbinaVersamenti(db, dovuta.classe, dovuta.anno, {dovuta.cdMatr}); };
    // Earlier payments are tied first, because the remainder read next must already allow for
    // them. If 30 of a due of 100 is covered this way, the new payment is 70; if nothing remains,
    // none is written.
    abbina();
    const Euro resto = residuo(*db.primaRiga(u"SELECT * FROM quote_dovute WHERE progressivo = ?"_s, chiave));
    if (resto > Euro()) {
        inserisci(db, Versamento{.classe = dovuta.classe,
                                 .cdMatr = dovuta.cdMatr,
                                 .anno = dovuta.anno,
                                 .dovuta = chiave,
                                 .data = giorno,
                                 .tipoPagamento = dovuta.tipoPagamento,
                                 .tipoVersamento = dovuta.tipoVersamento,
                                 .incassato = resto,
                                 .causale = saldo.causale,
                                 .ricevuta = saldo.ricevuta,
                                 .travasato = dovuta.travasata,
                                 .flusso = saldo.flusso ? marcaFlusso(u"CQ", giorno) : QString()});
        // The first call ran before this payment existed, so the tying is done again with it.
        abbina();
    }
    transazione.conferma();
    return chiave;
}

} // namespace Quote
