/*
 * Finds whose account is wanted and prepares what the statement shows. leggiIntestatario turns the
 * opener's class and key into an Intestatario, whose suoi conditions then select his rows among
 * both dues and payments. leggiEstratto narrows them to the chosen years, computes the totals at
 * once and returns the two grid queries unrun, with their values, for the caller to load.
 * soloCambiati serves the saving of dues and payments, which write only what differs.
 */
#include "fees/collections/statement/statement.h"

#include "platform/database/row_update.h"

namespace Quote {

namespace {

QString intestazioneIscritto(const Sessione &sessione, const Record &iscritto)
{
    if (!sessione.edizione.conSezioni())
        return iscritto.testo(iscritto.vero(u"fl_iscritto_elenco") ? u"nr_elenco" : u"nr_collegio");
    const QString sezione = iscritto.testo(u"Set");
    // For this client the section is joined to the number without a space, and left out for
    // members under the old rules: section A and number 12 give "A12" or just "12". Elsewhere it
    // is "A 12".
    if (sessione.collegio.codiceCliente == u"QZA-03")
        return (iscritto.vero(u"fl_old_ordinamento") ? QString() : sezione) + iscritto.testo(u"nr_sezione");
    return sezione + u' ' + iscritto.testo(u"nr_sezione");
}

QString intestazionePraticante(const Sessione &sessione, const Record &praticante)
{
    if (sessione.edizione.praticantiPerSezione)
        return praticante.testo(u"sezione") + u' ' + praticante.testo(u"nr_sezione");
    return praticante.testo(u"cd_matr");
}

QString conNominativo(const QString &numero, const Record &persona)
{
    // The trimming removes the blank that an empty section leaves in front of the number.
    return numero.trimmed() + u" - "_s + persona.testo(u"ds_cognome") + u' ' + persona.testo(u"ds_nome");
}

Condizione negliAnni(const Intestatario &chi, const AnniEstratto &anni)
{
    if (anni.quali == AnniEstratto::Singolo)
        return chi.suoi(anni.anno);
    if (anni.quali == AnniEstratto::Tutti)
        return chi.suoi();
    // Takes the years in which at least one due is open, and then all rows of those years, settled
    // ones too. The inner query names quote_dovute because the outer one may run on payments. suoi
    // comes twice, so its values are bound twice, in the same order as the text.
    return chi.suoi() + Condizione{u" AND cd_ann_comp IN (SELECT cd_ann_comp FROM quote_dovute WHERE "_s} + chi.suoi()
           + Condizione{u" AND "_s + sqlAperta + u')'};
}

} // namespace

Condizione Intestatario::suoi() const
{
    return {u"cd_tip_collegio = ? AND cd_matr = ?"_s, {classe(), cdMatr}};
}

Condizione Intestatario::suoi(int anno) const
{
    return suoi() + Condizione{u" AND cd_ann_comp = ?"_s, {QString::number(anno)}};
}

Intestatario leggiIntestatario(const Sessione &sessione, const Passaggio &persona)
{
    Database &db = sessione.db;
    const int chiave = persona.cdMatr;
    const Soggetti soggetti = soggettiDi(persona);
    if (soggetti == Soggetti::Societa) {
        if (const auto riga = db.primaRiga(u"SELECT ds_descrizione FROM associati WHERE cd_gruppo = ?"_s, chiave))
            return {soggetti, chiave, riga->testo(0)};
    } else if (soggetti == Soggetti::Praticanti) {
        if (const auto riga = db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, chiave))
            return {soggetti, chiave, conNominativo(intestazionePraticante(sessione, *riga), *riga)};
    } else if (const auto riga = db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, chiave)) {
        // The stored row decides between list and register, whichever of them the opener asked
        // for.
        return {riga->vero(u"fl_iscritto_elenco") ? Soggetti::Elenco : Soggetti::Albo, chiave,
                conNominativo(intestazioneIscritto(sessione, *riga), *riga), *riga};
    }
    // The key stays 0 here, and the window takes that as the sign to forbid any entry.
    return {soggetti};
}

void salvaNote(Database &db, Record &iscritto, const QString &note)
{
    const QString colonna = u"ds_note_ec"_s;
    aggiornaLetta(db, u"ragioniere"_s, iscritto, {{colonna, testoONull(note)}},
                  {u"cd_matr = ?"_s, {iscritto.valore(u"cd_matr")}});
    // The row in memory gets the new text too, so that a second save starts from it and not from
    // the text first read.
    iscritto.imposta(colonna, testoONull(note));
}

EstrattoConto leggiEstratto(Database &db, const Intestatario &chi, const AnniEstratto &anni)
{
    const auto [dove, valori] = negliAnni(chi, anni);
    const QString verso = anni.dalPiuRecente ? u" DESC"_s : QString();
    // A query of sums without grouping returns one row even if there are no dues, so the result
    // can be used directly. Rebates are taken off: 100 with a rebate of 20 counts as 80. The
    // second value is true as soon as one open due has fl_m set.
    const Record dovute =
        *db.primaRiga(u"SELECT SUM(ip_quotaEuro - ip_abbuonoEuro), MAX(fl_m AND %1) FROM quote_dovute WHERE %2"_s.arg(
                          sqlAperta, dove),
                      valori);
    // The instalment is stored as text and cast to a number, as otherwise 10 would come before 2.
    // The direction is repeated after each column it applies to, because DESC holds for one column
    // only.
    return {{u"SELECT *, %1 AS residuo, IIF(quota_pagataEuro, data_pagamento, NULL) AS pagata_il, "
             "IIF(quota_pagataEuro, '✓', NULL) AS pagata FROM quote_dovute WHERE %2 "
             "ORDER BY cd_ann_comp%3, CAST(pr_rata AS INTEGER)%3, dt_scadenza%3, cd_tip_pagamento"_s.arg(sqlResiduo,
                                                                                                         dove, verso),
             valori},
            {u"SELECT progressivo, cd_ann_comp, ip_incassatoEuro + ip_interessiEuro AS totale, ip_incassatoEuro, "
             "dt_versamento, ds_tip_pagamento, Causale, ip_interessiEuro, nr_ricevuta, dt_accredito FROM %3 LEFT JOIN "
             "tb_tip_pagamento USING (cd_tip_pagamento) WHERE %1 ORDER BY cd_ann_comp%2, dt_versamento%2, 1"_s.arg(
                 dove, verso, sqlVersamenti),
             valori},
            dovute.euro(0),
            db.primaRiga(u"SELECT SUM(ip_versatoEuro) FROM quote_pagate WHERE "_s + dove, valori)->euro(0),
            dovute.vero(1)};
}

QString DescrizioneStato(const Record &dovuta)
{
    // As long as something is left to pay, the stored status holds. At zero, a quota of 100 with a
    // rebate of 100 is Abbuonato, and one of 100 with a rebate of 20 and 80 paid is Pagato.
    if (residuo(dovuta) != Euro())
        return nomeStato(dovuta.testo(u"cd_status"));
    const bool abbuonata = dovuta.euro(u"ip_abbuonoEuro") == dovuta.euro(u"ip_quotaEuro");
    return nomeStato(codice(abbuonata ? Stato::Abbuonato : Stato::Pagato));
}

QVariantMap soloCambiati(const Record &riga, QVariantMap valori)
{
    // Both sides are compared as text, with "0" turned into an empty one. A stored Null against a
    // new 0 is dropped, while a stored 5 against a new 0 stays and is written.
    const auto testo = [](const QVariant &valore) { return valore.toString() == u"0" ? QString() : valore.toString(); };
    valori.removeIf(
        [&](QVariantMap::iterator uno) { return testo(uno.value()) == testo(riga.valore(QStringView(uno.key()))); });
    return valori;
}

} // namespace Quote
