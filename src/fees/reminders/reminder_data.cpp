/*
 * Turns rows of the defaulters' list into the data that reminder letters are filled from, and can
 * write the same data to a workbook. datiSolleciti() fixes the column names first, then gathers
 * person, postal address and amounts for one row after another in a hash keyed by those names, and
 * copies the hash out in column order. A value whose key isn't among the columns is dropped, and a
 * column without a value stays empty, so the aliases in the SQL have to match the names in
 * colonne() exactly.
 */
#include "fees/reminders/reminder_data.h"

#include "core/setting_names.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/reminder_letter.h"
#include "platform/database/long_reading.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/long_work.h"
#include "prints/data/print_query.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/status/status_conditions.h"

namespace Quote {

namespace {

using Espressioni::giorno;
using Valori = QHash<QString, QString>;

QStringList colonne(const Sessione &sessione, const LottoSolleciti &lotto)
{
    // The text is split at single spaces in the end, so a piece added to it starts with one space;
    // a second one would make a column without a name.
    QString nomi =
        u"cd_matr Cognome Nome CodiceFiscale CognomeAcq Denominazione FlagCognomeAcq Sesso LuogoNascita ProvNascita "
        "DataNascita Deceduto DataDecesso EgregioGent Titolo ViaRes CapRes ComuneRes ProvRes PressoRecapito "
        "ViaRecapito CapRecapito ComuneRecapito ProvRecapito PressoCorr ViaCorr CapCorr ComuneCorr ProvCorr Email "
        "NrIscrizione DataIscrizione DataPrimaIscrizione DataSospensione DataCancellazione MotivoCancellazione Pec"_s;
    // sqlIscritto() reads PecAttiva in either case; without this column the value is dropped.
    if (sessione.impostazioni(Impostazioni::PecQza04))
        nomi += u" PecAttiva"_s;
    nomi += u" TelRes1 TelRes2 TelStudio1 TelStudio2 TelStudio3"_s;
    nomi += lotto.anniRaggruppati ? u" AnnoIni AnnoFin"_s : u" AnnoQuota"_s;
    nomi += u" ImportoDovuto ImportoPagato ImportoDaPagare ImportoScaduto MoraDovuta MoraPagata MoraDaPagare "
            "MoraScaduta QuotaDovuta QuotaPagata QuotaDaPagare QuotaScaduta Warnings Presidente Segretario "
            "DataDocumento NrDocumento NrProtocollo"_s;
    if (sessione.collegio.codiceCliente == u"QZA-01")
        nomi += u" TitoloStudio1 AnnoTS1 TitoloStudio2 AnnoTS2"_s;
    nomi += u" EgrGent PressoEsteso NumeroEsteso ProtocolloEsteso LocalitaEstesa EuroQuota EuroMora EuroPagato "
            "EuroDaPagare"_s;
    return nomi.split(u' ');
}

QString numeroIscrizione(const Edizione &edizione)
{
    // Editions with sections add the letter, but for one; the others leave it out, but for two.
    // The number comes before the letter here, while the list puts the letter first.
    const QString numero =
        edizione.conSezioni() ? u"nr_sezione"_s : u"IIF(%1, nr_elenco, nr_collegio)"_s.arg(sqlInElenco());
    const bool conLettera = edizione.conSezioni() ? !edizione.e({u"MERIDANT"}) : edizione.e({u"SOLVARIS", u"BELMIRAX"});
    return conLettera ? Espressioni::unite({numero, u"\"Set\""_s}, u" ") : numero;
}

// Suspension and cancellation aren't read from the member's own row: date and reason come from his
// last event of that kind, looked up with oggi as the day.
QString sqlIscritto(const Edizione &edizione, QDate oggi)
{
    const auto dellUltimo = [oggi](const QString &valore, const QString &quale) {
        return Stato::ultimoEvento(valore, u"r.cd_matr"_s, quale, oggi);
    };
    const QString decorrenza = giorno(Stato::decorrenza(u"evento"_s));
    const QString cancellazione = u"evento.cd_tip_evento = 'CA'"_s;
    // A reason with another code gives NULL, and so an empty column.
    const QString motivo = u"CASE cd_mot_evento WHEN 'RI' THEN 'Dimissioni' WHEN 'TR' THEN 'Trasferimento' WHEN 'IR' "
                           u"THEN 'Irreperibilità' "
                           "WHEN 'DE' THEN 'Decesso' WHEN 'RA' THEN 'Radiazione' WHEN 'AL' THEN 'Altro' END"_s;
    const QStringList calcolate{sqlTitoloOnorifico(u"r") + u" AS Titolo"_s,
                                giorno(u"dt_nascita") + u" AS DataNascita"_s,
                                u"IIF(%1, 'Sì', '') AS Deceduto"_s.arg(sqlDeceduto()),
                                giorno(u"dt_decesso") + u" AS DataDecesso"_s,
                                giorno(u"dt_iscrizione") + u" AS DataIscrizione"_s,
                                giorno(u"dt_prima_iscrizione") + u" AS DataPrimaIscrizione"_s,
                                numeroIscrizione(edizione) + u" AS NrIscrizione"_s,
                                dellUltimo(decorrenza, u"evento.cd_mot_evento = 'SO'"_s) + u" AS DataSospensione"_s,
                                dellUltimo(decorrenza, cancellazione) + u" AS DataCancellazione"_s,
                                dellUltimo(motivo, cancellazione) + u" AS MotivoCancellazione"_s};
    return u"SELECT ds_cognome AS Cognome, ds_nome AS Nome, cd_fiscale AS CodiceFiscale, ds_cognome_acq AS CognomeAcq, "
           "fl_cognome_acq AS FlagCognomeAcq, cd_sesso AS Sesso, ds_luogo_nascita AS LuogoNascita, "
           "cd_sg_prov_nascita AS ProvNascita, ds_ind_res AS ViaRes, cd_cap_res AS CapRes, "
           "ds_comune_res AS ComuneRes, cd_sg_prov_res AS ProvRes, ds_presso_studio AS PressoRecapito, "
           "ds_ind_studio AS ViaRecapito, cd_cap_studio AS CapRecapito, ds_comune_studio AS ComuneRecapito, "
           "cd_sg_prov_studio AS ProvRecapito, ds_internet AS Email, ds_legalmail AS Pec, fl_legalmail AS PecAttiva, "
           "nr_tl_res AS TelRes1, nr_tl_res2 AS TelRes2, nr_tl_studio AS TelStudio1, nr_tl_studio2 AS TelStudio2, "
           "nr_tl_studio3 AS TelStudio3, %1 FROM ragioniere r "
           "WHERE cd_matr = ?"_s.arg(calcolate.join(u", "_s));
}

const QString sqlPraticante = // "%1" is his title
    u"SELECT ds_cognome AS Cognome, ds_nome AS Nome, cd_fiscale AS CodiceFiscale, cd_sesso AS Sesso, "
    "ds_ind_res AS ViaRes, cd_cap_res AS CapRes, ds_com_res AS ComuneRes, cd_prov_res AS ProvRes, "
    "ds_dom AS ViaRecapito, cd_cap_dom AS CapRecapito, ds_com_dom AS ComuneRecapito, ds_prov_dom AS ProvRecapito, "
    "ds_internet AS Email, %1 AS Titolo FROM praticante WHERE cd_matr = ?"_s;
// The cd_matr of the list is looked up as cd_gruppo here. There is no Sesso, so aggiungiPersona()
// falls back to 'Spettabile' and 'Spett.le'.
const QString sqlSocieta =
    u"SELECT cd_fiscale AS CodiceFiscale, ds_descrizione AS Denominazione, ds_indirizzo AS ViaRes, cd_cap AS CapRes, "
    "ds_localita AS ComuneRes, cd_provincia AS ProvRes, ds_internet AS Email, ds_legalmail AS Pec FROM associati "
    "WHERE cd_gruppo = ?"_s;

void aggiungiPersona(Valori &valori, const Record &persona, const IndirizzoPostale &indirizzo)
{
    // Column names and values run in the same order, so the counter pairs them.
    for (int i = 0; const QString &nome : persona.colonne().nomi())
        valori[nome] = persona.testo(i++);
    const QString sesso = valori.value(u"Sesso"_s).toUpper();
    valori[u"EgregioGent"_s] = sesso == u"M" ? u"Egr."_s : sesso == u"F" ? u"Gent.ma"_s : u"Spettabile"_s;
    valori[u"EgrGent"_s] = sesso == u"M" ? u"Egr."_s : sesso == u"F" ? u"Gent."_s : u"Spett.le"_s;
    valori[u"PressoCorr"_s] = indirizzo.presso;
    valori[u"PressoEsteso"_s] = indirizzo.presso.isEmpty() ? QString() : u"c/o "_s + indirizzo.presso;
    valori[u"ViaCorr"_s] = indirizzo.via;
    valori[u"CapCorr"_s] = indirizzo.cap;
    valori[u"ComuneCorr"_s] = indirizzo.comune;
    valori[u"ProvCorr"_s] = indirizzo.provincia;
    // The no-break space keeps the province on the same line as the town: 20100, Milano and MI
    // give '20100 Milano (MI)'. The trim below removes the space left over when there is no
    // postcode.
    const QString sigla = indirizzo.provincia.isEmpty() ? QString() : u"\u00a0(%1)"_s.arg(indirizzo.provincia);
    valori[u"LocalitaEstesa"_s] = QString(indirizzo.cap + u' ' + indirizzo.comune + sigla).trimmed();
}

void aggiungiImporti(Valori &valori, const Record &moroso)
{
    // A line holds three names to fill, then the two fields of the list that they come from. The
    // names don't always agree: ImportoScaduto is filled from Scoperto, what is overdue after
    // payments, not from the list's own ImportoScaduto. The third name gets the difference: 110
    // with 10 of mora gives a quota of 100.
    static const std::array<std::array<QString, 5>, 4> importi{{
        {u"ImportoDovuto"_s, u"MoraDovuta"_s, u"QuotaDovuta"_s, u"ImportoDovuto"_s, u"MoraDovuta"_s},
        {u"ImportoPagato"_s, u"MoraPagata"_s, u"QuotaPagata"_s, u"ImportoVersato"_s, u"MoraPagata"_s},
        {u"ImportoDaPagare"_s, u"MoraDaPagare"_s, u"QuotaDaPagare"_s, u"ImportoDaVersare"_s, u"MoraDaPagare"_s},
        {u"ImportoScaduto"_s, u"MoraScaduta"_s, u"QuotaScaduta"_s, u"Scoperto"_s, u"MoraScoperta"_s},
    }};
    for (const auto &[tutto, mora, quota, daTutto, daMora] : importi) {
        valori[tutto] = FormattaEuro(moroso.euro(daTutto));
        valori[mora] = FormattaEuro(moroso.euro(daMora));
        valori[quota] = FormattaEuro(moroso.euro(daTutto) - moroso.euro(daMora));
    }
    // Those are padded, as the list shows them; within a sentence that is a gap.
    const auto inLettera = [](Euro importo) { return importo.conSimbolo().replace(u' ', QChar::Nbsp); };
    // A letter asks for what is overdue, or for all where nothing is.
    const bool scaduto = moroso.euro(u"Scoperto") > Euro();
    const Euro daPagare = moroso.euro(scaduto ? u"Scoperto" : u"ImportoDaVersare");
    // Mora that was already paid counts too. With Scoperto 60, MoraScoperta 5, MoraPagata 5 and
    // ImportoVersato 40, the mora is 10 and EuroQuota is 60 + 40 - 10 = 90, so quota and mora
    // together equal the 40 paid plus the 60 to pay.
    const Euro mora = moroso.euro(scaduto ? u"MoraScoperta" : u"MoraDaPagare") + moroso.euro(u"MoraPagata");
    const Euro versato = moroso.euro(u"ImportoVersato");
    valori[u"EuroQuota"_s] = inLettera(daPagare + versato - mora);
    valori[u"EuroMora"_s] = inLettera(mora);
    valori[u"EuroPagato"_s] = inLettera(versato);
    valori[u"EuroDaPagare"_s] = inLettera(daPagare);
    const QString anni = moroso.testo(u"anni");
    valori[u"cd_matr"_s] = moroso.testo(u"cd_matr");
    valori[u"AnnoQuota"_s] = anni;
    // '2021-2023' gives 2021 and 2023, and the single year '2023' gives itself twice.
    valori[u"AnnoIni"_s] = anni.left(4);
    valori[u"AnnoFin"_s] = anni.right(4);
    valori[u"Warnings"_s] = avvertenza(moroso);
}

void aggiungiTitoliStudio(Valori &valori, Database &db, int cdMatr)
{
    // LIMIT 2 fits the two pairs of columns that colonne() offers. posto moves on in the second
    // assignment, so both parts of a title share a number.
    for (int posto = 1; const Riga &titolo : db.righe(
                            u"SELECT ds_titolo, codice_classe, data_titolo_studio FROM titolo_studio_rag "
                            "JOIN titolo_studio USING (cd_titolo) WHERE cd_matr = ? ORDER BY progressivo LIMIT 2"_s,
                            cdMatr)) {
        valori[u"TitoloStudio%1"_s.arg(posto)] = titolo.testo(0) + u" - "_s + titolo.testo(1);
        valori[u"AnnoTS%1"_s.arg(posto++)] = titolo.testo(2);
    }
}

} // namespace

DatiSolleciti datiSolleciti(const Sessione &sessione, const std::vector<Record> &morosi, const LottoSolleciti &lotto)
{
    Database &db = sessione.db;
    DatiSolleciti dati{colonne(sessione, lotto)};
    const Valori sql{{u"C"_s, sqlIscritto(sessione.edizione, sessione.dialogo.oggi())},
                     {u"P"_s, sqlPraticante.arg(sqlTitoloOnorifico(u"praticante"))},
                     {u"A"_s, sqlSocieta}};
    // These are the same for the whole batch, so they are read once and copied into the values of
    // each row.
    const Valori comuni{
        {u"Presidente"_s, LeggiConsigliere(sessione.db, u"cd_matr_pres"_s)},
        {u"Segretario"_s, LeggiConsigliere(sessione.db, u"cd_matr_seg"_s)},
        {u"DataDocumento"_s, testoData(lotto.dataDocumento)},
        {u"NrProtocollo"_s, lotto.protocollo},
        {u"ProtocolloEsteso"_s, lotto.protocollo.isEmpty() ? QString() : u"Prot. n. "_s + lotto.protocollo}};
    const bool conTitoli = dati.colonne.contains(u"TitoloStudio1");
    LavoroLungo lavoro(u"Dati dei solleciti"_s, int(morosi.size()));
    LetturaLunga lettura(db);
    for (const Record &moroso : morosi) {
        lavoro.vaiA(int(dati.righe.size()));
        lettura.prosegue();
        const QString classe = moroso.testo(u"classe");
        const int chiave = moroso.intero(u"cd_matr");
        const auto persona = db.primaRiga(sql[classe], chiave);
        // A row whose person isn't found is left out, so the result may be shorter than morosi.
        if (!persona)
            continue;
        Valori valori = comuni;
        aggiungiPersona(valori, *persona, LeggiRecapitoCorrispondenza(db, classe, chiave));
        aggiungiImporti(valori, moroso);
        if (conTitoli && classe == u"C")
            aggiungiTitoliStudio(valori, db, chiave);
        // With primoNumero 100 the third row gets 102. Counting the rows made so far leaves no gap
        // for skipped ones, but it has to happen before the new row is added, or the numbers would
        // start at 101. With 0 or less the letters stay unnumbered.
        if (lotto.primoNumero > 0) {
            const QString numero = QString::number(lotto.primoNumero + qint64(dati.righe.size()));
            valori[u"NrDocumento"_s] = numero;
            valori[u"NumeroEsteso"_s] = u"Lettera n. "_s + numero;
        }
        QStringList &riga = dati.righe.emplace_back();
        // value() gives an empty text for a missing name, so a row has as many cells as there are
        // columns; ExportExcel() counts on that.
        for (const QString &colonna : dati.colonne)
            riga << valori.value(colonna);
    }
    return dati;
}

void ExportExcel(const DatiSolleciti &dati, const QString &percorso)
{
    // The other columns are written as text, so a postcode such as 00100 keeps its zeros.
    static const QStringList numeri{u"cd_matr"_s, u"FlagCognomeAcq"_s, u"PecAttiva"_s};
    std::vector<ColonnaFoglio> colonne;
    for (const QString &nome : dati.colonne)
        colonne.push_back({nome, numeri.contains(nome) ? Formato::Numero : Formato::Testo});
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Elenco"_s, colonne);
    for (const QStringList &riga : dati.righe) {
        QVariantList celle;
        // An empty number goes to testoONull(), since toInt() would turn it into 0.
        for (size_t i = 0; const QString &testo : riga)
            celle << (colonne[i++].formato == Formato::Numero && !testo.isEmpty() ? testo.toInt() : testoONull(testo));
        fogli.riga(celle);
    }
    fogli.concludi();
}

} // namespace Quote
