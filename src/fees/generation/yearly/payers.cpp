#include "fees/generation/yearly/payers.h"

#include "platform/values/format.h"
#include "platform/values/refusal.h"
#include "registers/common/people/registration_number.h"

namespace Quote {

namespace {

// A suspended trainee has the state PD.
Condizione attivi(const QString &colonnaStato, const Emissione &emissione)
{
    return traValori(colonnaStato, emissione.sospesi ? QVariantList{u"IS"_s, u"SO"_s, u"PD"_s} : QVariantList{u"IS"_s});
}

Condizione nellAlbo(const Emissione &emissione)
{
    return {u" AND ? IN (0, nr_albo)"_s, {emissione.parametri.ambito.nrAlbo}};
}

QString espressioneChiave(Suddivisione suddivisione)
{
    switch (suddivisione) {
    case Suddivisione::Tribunale: return u"COALESCE(codice_trib, 0)"_s;
    case Suddivisione::Sezione: return u"UPPER(TRIM(\"Set\"))"_s;
    case Suddivisione::StatoCassa: return u"TRIM(iscr_cassa_prev)"_s;
    case Suddivisione::Categoria: return u"NULLIF(cd_categoria, 0)"_s;
    case Suddivisione::Nessuna: break;
    }
    return u"NULL"_s;
}

// The column holds a date, or a year alone, or any text.
int annoDi(const QString &testo)
{
    bool numero = false;
    const int anno = testo.toInt(&numero);
    if (numero)
        return anno;
    const QDate giorno = dataDaTesto(testo);
    return (giorno.isValid() ? giorno : QDate::fromString(testo.left(10), Qt::ISODate)).year();
}

void aggiungiTitoli(Database &db, std::vector<Contribuente> &iscritti)
{
    QHash<int, int> lauree;
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, data_titolo_studio FROM titolo_studio_rag WHERE tipo_studio = 'L'"_s)) {
        if (const int anno = annoDi(riga.testo(1)); anno > 0)
            lauree[riga.intero(0)] = std::min(anno, lauree.value(riga.intero(0), anno));
    }
    // A sector without its date leaves the first qualification unknown.
    QHash<int, int> abilitazioni;
    for (const Riga &riga : db.righe(u"SELECT cd_matr, MIN(COALESCE(DataAbil, '')) FROM Settori_Rag GROUP BY 1"_s))
        abilitazioni[riga.intero(0)] = riga.data(1).year();
    for (Contribuente &iscritto : iscritti) {
        iscritto.annoLaurea = lauree.value(iscritto.cdMatr);
        iscritto.annoAbilitazione = abilitazioni.value(iscritto.cdMatr);
    }
}

std::vector<Contribuente> leggiIscritti(Database &db, const Emissione &emissione)
{
    const ParametriQuota &parametri = emissione.parametri;
    const bool elenco = parametri.ambito.soggetti == Soggetti::Elenco;
    const Condizione dove = attivi(elenco ? u"cd_stato_elenco"_s : u"cd_stato_attuale"_s, emissione)
                            + Condizione{u" AND fl_iscritto_elenco = ?"_s, {elenco}}
                            + nellAlbo(emissione)
                            // He stays registered until the council decides his cancellation.
                            + Condizione{u" AND NOT (fl_decesso IS 'S' AND COALESCE(dt_decesso, '') < ?)"_s,
                                         {QDate(parametri.ambito.anno, 1, 1)}};
    std::vector<Contribuente> trovati;
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, ds_cognome, ds_nome, nr_collegio, dt_nascita, dt_iscrizione, dt_prima_iscrizione, "
                  "dt_anzianita, %1 AS valore, cd_tip_pagamento, fl_quota_ridotta, fl_spedizione NOT IN ('0', '') AS "
                  "posta FROM ragioniere WHERE %2 ORDER BY cd_matr"_s.arg(
                      espressioneChiave(parametri.criteri.suddivisione), dove.testo),
                  dove.valori)) {
        trovati.push_back({.cdMatr = riga.intero(u"cd_matr"),
                           .nome = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome"),
                           .numero = riga.testo(u"nr_collegio"),
                           .nascita = riga.data(u"dt_nascita"),
                           .iscrizione = riga.data(u"dt_iscrizione"),
                           .primaIscrizione = riga.data(u"dt_prima_iscrizione"),
                           .anzianita = riga.data(u"dt_anzianita"),
                           .valoreChiave = riga.testo(u"valore"),
                           .tipoPagamento = riga.testo(u"cd_tip_pagamento").trimmed(),
                           .quotaRidotta = riga.vero(u"fl_quota_ridotta"),
                           .perPosta = riga.vero(u"posta")});
    }
    if (parametri.criteri.modello() == Modello::Abilitazione)
        aggiungiTitoli(db, trovati);
    return trovati;
}

std::vector<Contribuente> leggiPraticanti(const Sessione &sessione, const Emissione &emissione)
{
    const Condizione dove = attivi(u"cd_stato_corr"_s, emissione);
    std::vector<Contribuente> trovati;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr, ds_cognome, ds_nome, %1 AS numero, dt_nascita, dt_iscrizione, dt_fine_pratica, "
             "codice_contribuente FROM praticante WHERE %2 ORDER BY ds_cognome, ds_nome"_s.arg(
                 NumeroIscrizione::espressioneTesto(sessione, u"P"), dove.testo),
             dove.valori)) {
        trovati.push_back({.cdMatr = riga.intero(u"cd_matr"),
                           .nome = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome"),
                           .numero = riga.testo(u"numero"),
                           .nascita = riga.data(u"dt_nascita"),
                           .iscrizione = riga.data(u"dt_iscrizione"),
                           .finePratica = riga.data(u"dt_fine_pratica"),
                           // A trainee has no court of his own.
                           .valoreChiave = QString::number(sessione.collegio.codiceTribunale),
                           .codiceContribuente = riga.testo(u"codice_contribuente")});
    }
    return trovati;
}

std::vector<Contribuente> leggiSocieta(Database &db, const Emissione &emissione)
{
    const Condizione dove = attivi(u"cd_stato_attuale"_s, emissione) + nellAlbo(emissione);
    std::vector<Contribuente> trovate;
    for (const Riga &riga :
         db.righe(u"SELECT cd_gruppo, ds_descrizione, nr_sezione, dt_iscrizione FROM associati WHERE "_s + dove.testo,
                  dove.valori)) {
        trovate.push_back({.cdMatr = riga.intero(u"cd_gruppo"),
                           .nome = riga.testo(u"ds_descrizione"),
                           .numero = riga.testo(u"nr_sezione"),
                           .iscrizione = riga.data(u"dt_iscrizione")});
    }
    return trovate;
}

} // namespace

std::vector<Contribuente> leggiContribuenti(const Sessione &sessione, const Emissione &emissione)
{
    const Soggetti soggetti = emissione.parametri.ambito.soggetti;
    const bool praticanti = soggetti == Soggetti::Praticanti;
    std::vector<Contribuente> trovati = iscritti(soggetti) ? leggiIscritti(sessione.db, emissione)
                                        : praticanti       ? leggiPraticanti(sessione, emissione)
                                                           : leggiSocieta(sessione.db, emissione);
    if (trovati.empty()) {
        const QString chi = iscritti(soggetti) ? sessione.edizione.professionisti
                            : praticanti       ? u"Praticanti"_s
                                               : u"STP"_s;
        throw Rifiuto(u"Non esistono %1 con i parametri impostati!"_s.arg(chi), {}, Icona::Errore, u"ATTENZIONE!"_s);
    }
    return trovati;
}

QString nessunIscritto(Database &db, Soggetti soggetti)
{
    if (soggetti == Soggetti::Praticanti && !db.esiste(u"SELECT 1 FROM praticante WHERE cd_stato_corr = 'IS'"_s))
        return u"Non ci sono praticanti iscritti!"_s;
    if (soggetti == Soggetti::Societa && !db.esiste(u"SELECT 1 FROM associati WHERE cd_stato_attuale = 'IS'"_s))
        return u"Non ci sono società iscritte!"_s;
    return {};
}

} // namespace Quote
