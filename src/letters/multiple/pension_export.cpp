/*
 * Writes a workbook with one row for each person of a batch. colonne() gives the headings and
 * riga() the values; the two must agree in number and order, twenty in all: the city of the
 * college, the fifteen fields of dallElenco and four more at the end. The privacy profile of the
 * batch decides whether the certified mail, the e-mail and the mobile number are filled in or left
 * empty.
 */
#include "letters/multiple/pension_export.h"

#include "core/setting_names.h"
#include "platform/sheets/sheet_writer.h"
#include "registers/common/places/places.h"

namespace StampeMultiple {

namespace {

// Heading and field of the record. Both colonne() and riga() walk through it, so a pair added here
// appears in the headings and in the rows at the same place.
constexpr std::pair<QStringView, QStringView> dallElenco[]{{u"Titolo", u"titolo"},
                                                           {u"Cognome", u"ds_cognome"},
                                                           {u"Nome", u"ds_nome"},
                                                           {u"Sezione", u"Sezione"},
                                                           {u"Matricola", u"NumeroIscrizione"},
                                                           {u"Comune Nascita", u"ds_luogo_nascita"},
                                                           {u"Prov Nascita", u"cd_sg_prov_nascita"},
                                                           {u"Data Nascita", u"dt_nascita"},
                                                           {u"Comune Residenza", u"ds_comune_res"},
                                                           {u"Prov Res", u"cd_sg_prov_res"},
                                                           {u"CAP", u"cd_cap_res"},
                                                           {u"Indirizzo Residenza", u"ds_ind_res"},
                                                           {u"CodiceFiscale", u"cd_fiscale"},
                                                           {u"Data Prima Iscrizione", u"dt_prima_iscrizione"},
                                                           {u"Data iscrizione", u"dt_iscrizione"}};

std::vector<ColonnaFoglio> colonne()
{
    std::vector<ColonnaFoglio> tutte{{u"Ordine Appartenenza"_s}};
    // The format follows from the name of the field: the three that begin with dt_ are dates, the
    // rest is text, the postcode too.
    for (const auto &[titolo, colonna] : dallElenco)
        tutte.push_back({titolo.toString(), colonna.startsWith(u"dt_") ? Formato::Data : Formato::Testo});
    // The order is that of the values that riga() adds after the table.
    for (const QString &titolo : {u"PEC"_s, u"email"_s, u"cellulare"_s, u"Ordine provenienza"_s})
        tutte.push_back({titolo});
    return tutte;
}

// The office says in which of the telephones it keeps it.
QVariant cellulare(const Sessione &sessione, const Record &iscritto, const Consensi &consensi)
{
    // The column of each telephone with the consent that covers it.
    const QHash<QString, bool> concessi{{u"nr_tl_res"_s, consensi.TelRes1},
                                        {u"nr_tl_res2"_s, consensi.TelRes2},
                                        {u"nr_tl_studio"_s, consensi.TelStudio1},
                                        {u"nr_tl_studio2"_s, consensi.TelStudio2},
                                        {u"nr_tl_studio3"_s, consensi.TelStudio3}};
    // The setting is put in small letters to match the keys above: NR_TL_STUDIO becomes
    // nr_tl_studio and then depends on TelStudio1.
    const QString colonna = sessione.collegio.codiceCliente == u"QZA-01"
                                ? u"nr_tl_res2"_s
                                : sessione.impostazioni(Impostazioni::Cellulare).toLower();
    // An empty or unknown column isn't among the keys, so value() gives false and the record is
    // never asked for a field that it may not have.
    return concessi.value(colonna) ? iscritto.valore(QStringView(colonna)) : QVariant();
}

QVariantList riga(const Sessione &sessione, const Record &iscritto, int profilo)
{
    const int chiave = iscritto.intero(u"cd_matr");
    // The record comes from the search, and the member may have gone from the table since.
    esigi(sessione.db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ?"_s, chiave),
          u"Attenzione, professionista non trovato durante l'elaborazione delle informazioni di stampa!"_s);
    // Without stored consents for this person and profile the default ones of Consensi apply.
    const Consensi consensi = Consensi::leggi(sessione, profilo, u"C", chiave).value_or(Consensi{});
    QVariantList valori{sessione.collegio.citta};
    for (const auto &[titolo, colonna] : dallElenco)
        valori << iscritto.valore(colonna);
    // A contact that is withheld still takes its place as an empty value, or the cells after it
    // would move under the wrong headings.
    return valori << (consensi.pec ? iscritto.valore(u"ds_legalmail") : QVariant())
                  << (consensi.email ? iscritto.valore(u"ds_internet") : QVariant())
                  << cellulare(sessione, iscritto, consensi)
                  << Luoghi::nomeProvincia(sessione.db, iscritto.testo(u"cd_sg_prov_collegio")).toUpper();
}

} // namespace

void esportaInarCassa(const Sessione &sessione, const Lotto &lotto, const QString &percorso)
{
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Elenco"_s, colonne());
    // riga() stops at a person who is no longer found, and then concludi() is not reached.
    for (const Record &iscritto : lotto.persone)
        fogli.riga(riga(sessione, iscritto, lotto.profilo));
    fogli.concludi();
}

} // namespace StampeMultiple
