#include "fees/files/orders/mav_debtors.h"

#include "prints/data/address_queries.h"
#include "registers/common/people/person_class.h"

namespace Quote {

namespace {

// Expressions over the debtor's record, and over the stored query of his postal address where one is named.
struct Recapito
{
    QStringList campi; // street, postcode, municipality, province
    QString presso = u"NULL"_s;
    std::optional<QueryStampa> query = {};
};

// The first address for flag 1, and for no flag when it has a street; the residence otherwise.
QStringList perCartella(const QString &flag, const QStringList &primo, const QStringList &residenza)
{
    QStringList campi;
    for (qsizetype i = 0; i < primo.size(); ++i) {
        campi << u"CASE COALESCE(NULLIF(%1, ''), '0') WHEN '0' THEN IIF(TRIM(%2) <> '', %3, %4) WHEN '1' THEN %3 "
                 "WHEN '2' THEN %4 END"_s.arg(flag, primo[0], primo[i], residenza[i]);
    }
    return campi;
}

Recapito recapitoIscritto(const Edizione &edizione, bool cartella)
{
    if (!cartella) {
        return {{u"IndCorrispProf"_s, u"CAPCorrispProf"_s, u"ComuneCorrispProf"_s, u"ProvCorrispProf"_s},
                u"PressoCorrispProf"_s,
                Stampe::SQLCorrProf()};
    }
    Recapito recapito{perCartella(
        u"fl_Cartella"_s, {u"ds_ind_studio"_s, u"cd_cap_studio"_s, u"ds_comune_studio"_s, u"cd_sg_prov_studio"_s},
        {u"ds_ind_res"_s, u"cd_cap_res"_s, u"ds_comune_res"_s, u"cd_sg_prov_res"_s})};
    if (edizione.e({u"FALCORIN", u"SOLVARIS", u"DORVALIS", u"MERIDANT", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        recapito.presso = u"IIF(COALESCE(fl_Cartella, '') IN ('', '0', '1'), ds_presso_studio, NULL)"_s;
    return recapito;
}

Recapito recapitoDi(const Edizione &edizione, const QString &classe, bool cartella)
{
    if (classe == u"C")
        return recapitoIscritto(edizione, cartella);
    if (classe == u"A") {
        return {.campi = {u"IndCorrispAsso"_s, u"CAPCorrispAsso"_s, u"ComuneCorrispAsso"_s, u"ProvCorrispAsso"_s},
                .query = Stampe::SQLCorrispAssociati()};
    }
    if (!cartella) {
        return {.campi = {u"IndCorrispPrat"_s, u"CAPCorrispPrat"_s, u"ComuneCorrispPrat"_s, u"ProvCorrispPrat"_s},
                .query = Stampe::SQLCorrispPraticante()};
    }
    return {perCartella(u"fl_cartella_pr"_s, {u"ds_dom"_s, u"cd_cap_dom"_s, u"ds_com_dom"_s, u"ds_prov_dom"_s},
                        {u"ds_ind_res"_s, u"cd_cap_res"_s, u"ds_com_res"_s, u"cd_prov_res"_s})};
}

QString iscrizioneInElenco(const Edizione &edizione, const Riga &iscritto)
{
    const bool perSezione =
        edizione.e({u"FALCORIN", u"DORVALIS", u"ZORVANTE", u"QUINTAVE", u"CARVENTI", u"GALDRONE", u"NEBROVA"});
    return u"Elenco speciale N. "_s
           + (perSezione ? iscritto.testo(u"Set") + u' ' + iscritto.testo(u"nr_sezione")
                         : iscritto.testo(u"nr_elenco"));
}

QString iscrizioneInAlbo(const Sessione &sessione, const Riga &iscritto)
{
    if (!sessione.edizione.e(
            {u"FALCORIN", u"DORVALIS", u"ZORVANTE", u"QUINTAVE", u"MERIDANT", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        return u"Iscritto all'albo N."_s + iscritto.testo(u"nr_collegio");
    const QString inizio = u"Iscritto all'albo N. "_s;
    const QString sezione = iscritto.testo(u"Set");
    const QString numero = iscritto.testo(u"nr_sezione");
    const QString &cliente = sessione.collegio.codiceCliente;
    if (cliente == u"QZA-01" && sezione == u"A")
        return inizio + numero.rightJustified(5, u'0') + u' ' + iscritto.testo(u"controllo_qza01");
    if (cliente == u"QZA-03" && iscritto.vero(u"fl_old_ordinamento"))
        return inizio + numero;
    return inizio + sezione + (cliente == u"QZA-01" || cliente == u"QZA-03" ? QString() : u" "_s) + numero;
}

QString iscrizioneDi(const Sessione &sessione, const QString &classe, const Riga &riga)
{
    if (classe == u"A")
        return u"Societa' tra professionisti N."_s + riga.testo(u"nr_sezione");
    if (classe == u"C")
        return riga.vero(u"fl_iscritto_elenco") ? iscrizioneInElenco(sessione.edizione, riga)
                                                : iscrizioneInAlbo(sessione, riga);
    const bool perSezione = sessione.edizione.e({u"MERIDANT", u"DORVALIS", u"KELVANTO"});
    return u"Registro praticanti n."_s
           + (perSezione ? riga.testo(u"sezione") + u' ' + riga.testo(u"nr_sezione") : riga.testo(u"cd_matr"));
}

QString sqlOrdini(const QString &classe, const Recapito &recapito)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    const QString nomi =
        classe == u"A" ? u"ds_descrizione AS cognome, '' AS nome"_s : u"ds_cognome AS cognome, ds_nome AS nome"_s;
    const QString numeri = classe == u"C" ? u"fl_iscritto_elenco, nr_collegio, nr_elenco, \"Set\", nr_sezione, "
                                            "controllo_qza01, fl_old_ordinamento"_s
                           : classe == u"P" ? u"sezione, nr_sezione"_s
                                            : u"nr_sezione"_s;
    const QString posta =
        recapito.query ? u"CROSS JOIN %1 posta ON posta.cd_matr = q.cd_matr"_s.arg(recapito.query->nome) : QString();
    const QString indirizzo = u"%1 AS via, %2 AS cap, %3 AS comune, %4 AS provincia, %5 AS presso"_s.arg(
        recapito.campi[0], recapito.campi[1], recapito.campi[2], recapito.campi[3], recapito.presso);
    return u"SELECT q.*, %1, %2, %3, cd_fiscale, ds_internet, ds_legalmail FROM qImportiMav q "
           "CROSS JOIN %4 p ON p.%5 = q.cd_matr %6 WHERE q.cd_tip_collegio = ? "
           "ORDER BY DataScadenza, cognome, nome, q.cd_matr, UltimoProgressivo"_s.arg(
               nomi, numeri, indirizzo, tabella.nome, tabella.chiave, posta);
}

// One that is too long loses the end of its name and keeps the province.
QString comuneConProvincia(const Riga &riga)
{
    const QString comune =
        SostituisciAccentate((riga.testo(u"comune").trimmed() + u' ' + riga.testo(u"provincia")).trimmed());
    return comune.size() > 25 ? comune.left(22) + comune.right(3) : comune;
}

} // namespace

std::vector<OrdineMav> ordiniMav(const Sessione &sessione, const QString &classe, int tipoIndirizzo)
{
    const Recapito recapito = recapitoDi(sessione.edizione, classe, tipoIndirizzo == 1);
    if (recapito.query)
        recapito.query->registra(sessione.db);
    std::vector<OrdineMav> ordini;
    for (const Riga &riga : sessione.db.righe(sqlOrdini(classe, recapito), classe)) {
        const QString nominativo = (riga.testo(u"cognome").trimmed() + u' ' + riga.testo(u"nome").trimmed()).trimmed();
        const QString presso = riga.testo(u"presso").trimmed();
        ordini.push_back(
            {.classe = classe,
             .cdMatr = riga.intero(u"cd_matr"),
             .rata = riga.testo(u"rata"),
             .importo = riga.euro(u"TotaleMav"),
             .scadenza = riga.data(u"DataScadenza"),
             .creazione = riga.data(u"DataCreazione"),
             .disposizione = riga.lungo(u"UltimoProgressivo"),
             .nominativo = nominativo,
             .nome = SostituisciAccentate(presso.isEmpty() ? nominativo : nominativo + u" c/o "_s + presso),
             .codiceFiscale = riga.testo(u"cd_fiscale"),
             .via = SostituisciAccentate(riga.testo(u"via").trimmed()),
             .cap = riga.testo(u"cap"),
             .comune = comuneConProvincia(riga),
             .iscrizione = iscrizioneDi(sessione, classe, riga).left(40),
             .email = riga.testo(u"ds_internet").trimmed(),
             .pec = riga.testo(u"ds_legalmail").trimmed()});
    }
    return ordini;
}

QString SostituisciAccentate(const QString &testo)
{
    constexpr QStringView accentate = u"àèéìòùÀÈÉÌÒÙ";
    constexpr QStringView semplici = u"aeeiouAEEIOU";
    QString sostituito = testo.normalized(QString::NormalizationForm_C);
    for (qsizetype i = 0; i < sostituito.size(); ++i) {
        const QChar lettera = sostituito.at(i);
        if (const qsizetype quale = lettera.unicode() < 0x80 ? -1 : accentate.indexOf(lettera); quale >= 0)
            sostituito.replace(i, 1, semplici[quale] + u"'"_s);
    }
    return sostituito;
}

} // namespace Quote
