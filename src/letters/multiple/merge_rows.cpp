/*
 * Decides which columns a merge or a sheet of addresses has and fills them for each person. The
 * table tutte ties every column to a use and a condition; colonne() turns the conditions into yes
 * or no for this edition and lot and keeps the names that pass. componi() then makes a row for
 * each person, lets the helpers write into it and reads the values out in the order of those
 * names. Letters and sheet share this path and differ in the use and in who is to read the data.
 */
#include "letters/multiple/merge_rows.h"

#include "core/setting_names.h"
#include "letters/multiple/person_row.h"
#include "platform/database/long_reading.h"
#include "platform/values/long_work.h"

namespace StampeMultiple {

namespace {

// Besides the Note column, this decides on TelFaxCorr and on which qualification columns are
// written.
bool conNote(const Edizione &edizione)
{
    return edizione.e({u"DORVALIS", u"MERIDANT", u"CARVENTI", u"NEBROVA"});
}

enum Uso { Lettere, Foglio }; // the sheet of addresses has some of the letters' columns
// Each value needs its entry in the hash of colonne(): a missing key reads as false there and
// silently drops its columns.
enum Quando { Sempre, ConSezioni, Iscritti, ConNote, SenzaNote, Falcorin, Altri }; // "Altri": the other editions

struct Colonna
{
    Uso uso;
    QStringView nome;
    Quando quando = Sempre;
};

// In the order of the data lines.
constexpr Colonna tutte[]{
    {Foglio, u"Cognome"},
    {Foglio, u"Nome"},
    {Lettere, u"DataDocumento"},
    {Lettere, u"NrDocumento"},
    {Foglio, u"Titolo"},
    {Foglio, u"EgrGent"},
    {Foglio, u"PressoCorr"},
    {Foglio, u"IndirizzoCorr"},
    {Foglio, u"CapCorr"},
    {Foglio, u"ComuneCorr"},
    {Foglio, u"ProvCorr"},
    {Foglio, u"Sezione", ConSezioni},
    {Foglio, u"NrIscrizione"},
    {Lettere, u"Presidente"},
    {Lettere, u"Segretario"},
    {Lettere, u"DataNullaOsta"},
    {Lettere, u"DataDelibera"},
    {Lettere, u"NrDelibera"},
    {Foglio, u"CodiceFiscale"},
    {Foglio, u"DataNascita"},
    {Foglio, u"ComuneNascita"},
    {Foglio, u"ProvNascita"},
    {Foglio, u"IndirizzoRes"},
    {Foglio, u"CapRes"},
    {Foglio, u"ComuneRes"},
    {Foglio, u"ProvRes"},
    {Lettere, u"AnnoAbilitazione"},
    {Lettere, u"ProvinciaAbilitazione"},
    {Lettere, u"DataLaurea"},
    {Lettere, u"CittaLaurea"},
    {Lettere, u"IndirizzoLaurea"},
    {Lettere, u"DataDomanda"},
    {Lettere, u"NrProtDomanda"},
    {Lettere, u"DataProtDomanda"},
    {Lettere, u"SezioneSettore", ConSezioni},
    {Lettere, u"DataDecesso"},
    {Lettere, u"ProvOrdDest"},
    {Lettere, u"InarViaRes"},
    {Lettere, u"InarCivicoRes"},
    {Lettere, u"Progressivo"},
    {Lettere, u"ProvOrdProv"},
    {Lettere, u"DataPrimaIscrizione"},
    {Lettere, u"DataDecorrenzaCanc"},
    {Foglio, u"eMail"},
    {Lettere, u"Ravi/Elenco", Iscritti},
    {Lettere, u"DataDeliberaEstesa", Falcorin},
    {Lettere, u"IsVocale", Altri},
    {Lettere, u"CodiceLegge818", Falcorin},
    {Foglio, u"IndirizzoStudio", Altri},
    {Foglio, u"TelefonoResidenza1", Falcorin},
    {Foglio, u"CapStudio", Altri},
    {Foglio, u"TelefonoResidenza2", Falcorin},
    {Foglio, u"ComuneStudio", Altri},
    {Foglio, u"TelefonoStudio1", Falcorin},
    {Foglio, u"ProvStudio", Altri},
    {Foglio, u"TelefonoStudio2", Falcorin},
    {Lettere, u"Sesso"},
    {Lettere, u"TitoloDpr328"},
    {Foglio, u"IndirizzoOrdineTrasf"},
    {Foglio, u"ComuneOrdineTrasf"},
    {Foglio, u"ProvinciaOrdineTrasf"},
    {Foglio, u"CapOrdineTrasf"},
    {Lettere, u"IstitutoAbilitazione", Altri},
    {Foglio, u"TelefonoStudio3", Falcorin},
    {Lettere, u"DataAbilitazione", Altri},
    {Foglio, u"DataIscrTesserino", Falcorin},
    {Lettere, u"IstitutoLaurea", Altri},
    {Lettere, u"Occupazioni", Falcorin},
    {Lettere, u"DataIscrizione"},
    {Foglio, u"OrdineTrasf"},
    {Foglio, u"Note", ConNote},
    {Foglio, u"StatoNascita", Falcorin},
    {Lettere, u"TelFaxCorr", SenzaNote},
    {Foglio, u"Pec"},
    {Lettere, u"ProtocolloEsteso"},
    {Lettere, u"NumeroEsteso"},
    {Lettere, u"TitoloProfessionale"},
};

QStringList colonne(const DatiComuni &comuni, Uso uso)
{
    const Edizione &edizione = comuni.sessione.edizione;
    const bool falcorin = edizione.e({u"FALCORIN"});
    // ConNote and SenzaNote are not opposites: FALCORIN has neither Note nor TelFaxCorr, as
    // conNote() is false for it and SenzaNote excludes it.
    const QHash<Quando, bool> ora{{Sempre, true},
                                  {ConSezioni, comuni.conSezioni},
                                  {Iscritti, !falcorin && !comuni.lotto.praticanti()},
                                  {ConNote, conNote(edizione)},
                                  {SenzaNote, !falcorin && !conNote(edizione)},
                                  {Altri, !falcorin},
                                  {Falcorin, falcorin}};
    QStringList nomi;
    for (const Colonna &colonna : tutte) {
        // Compares by the order of the enum, Lettere 0 and Foglio 1. Asking for Lettere lets both
        // uses pass, asking for Foglio only the Foglio lines: Cognome is in both tables,
        // Presidente only in the letters'.
        if (ora[colonna.quando] && colonna.uso >= uso)
            nomi << colonna.nome.toString();
    }
    return nomi;
}

void scriviAbilitazione(RigaPersona &riga, bool conSezioni)
{
    // The sectors count only for a member, in a register with sections, with the setting on;
    // otherwise the exam data of the person's own record are used.
    if (!conSezioni || riga.praticante || !riga.sessione.impostazioni(Impostazioni::SoloAbilitazione328))
        return riga.copia(u"IstitutoAbilitazione=ds_istituto_esame DataAbilitazione=dt_esame");
    // The first sector with a valid date, in the order of riga.settori, gives all the values, so
    // institute and date belong together.
    const auto primo =
        std::ranges::find_if(riga.settori, [](const Record &settore) { return settore.data(u"DataAbil").isValid(); });
    const auto scrivi = [&](const QString &colonna, QStringView delSettore) {
        // With no such sector the columns are written as null rather than left alone.
        riga.scrivi(colonna, primo == riga.settori.end() ? QVariant() : primo->valore(delSettore));
    };
    scrivi(u"IstitutoAbilitazione"_s, u"IstitutoAbil");
    scrivi(u"DataAbilitazione"_s, u"DataAbil");
    // For these editions year and province stay as the row already has them.
    if (conNote(riga.sessione.edizione) || riga.sessione.edizione.e({u"FALCORIN"}))
        return;
    scrivi(u"AnnoAbilitazione"_s, u"SessioneAbil");
    scrivi(u"ProvinciaAbilitazione"_s, u"LuogoAbil");
}

void scriviTrasferimento(RigaPersona &riga)
{
    const QString tipo = riga.elenco.testo(u"cd_tipo_domanda");
    if (tipo != u"CA" && tipo != u"IS")
        return;
    const bool perNome = riga.sessione.edizione.siglaTipoOrdine == u"KZC";
    const QString codice = riga.elenco.testo(QStringView(perNome ? u"ds_ordine" : u"cd_sg_prov_collegio"));
    // CA fills the destination and IS the origin. An empty code is written and passed on as well.
    riga.scrivi(tipo == u"CA" ? u"ProvOrdDest"_s : u"ProvOrdProv"_s, codice);
    riga.scriviAltroOrdine(codice, perNome);
}

void scriviPerFalcorin(RigaPersona &riga)
{
    // Pairs each consent flag with the copy it permits; without consent the number is not copied.
    // The flags are read directly, not through mostra().
    constexpr std::pair<bool Consensi::*, QStringView> telefoni[]{
        {&Consensi::TelRes1, u"TelefonoResidenza1=nr_tl_res"},
        {&Consensi::TelRes2, u"TelefonoResidenza2=nr_tl_res2"},
        {&Consensi::TelStudio1, u"TelefonoStudio1=nr_tl_studio"},
        {&Consensi::TelStudio2, u"TelefonoStudio2=nr_tl_studio2"},
        {&Consensi::TelStudio3, u"TelefonoStudio3=nr_tl_studio3"}};
    for (const auto &[consenso, colonne] : telefoni) {
        if (riga.consensi.*consenso)
            riga.copia(colonne);
    }
    riga.copia(u"CodiceLegge818=legge818 StatoNascita=cd_sta_nascita");
    // The locale is named so that the words do not depend on the computer: 5 March 2024 gives
    // martedì 5 marzo 2024. An invalid date gives an empty text.
    riga.scrivi(u"DataDeliberaEstesa"_s,
                QLocale(QLocale::Italian).toString(riga.elenco.data(u"dt_istruttoria"), u"dddd d MMMM yyyy"_s));
    // IS together with TR takes the date of first registration, any other case that of the present
    // one.
    const bool trasferito =
        riga.elenco.testo(u"cd_tipo_domanda") == u"IS" && riga.elenco.testo(u"cd_mot_evento") == u"TR";
    riga.copia(trasferito ? u"DataIscrTesserino=dt_prima_iscrizione" : u"DataIscrTesserino=dt_iscrizione");
    // One query for each member; the occupations come as a single text with commas between them,
    // and as null when there are none.
    if (!riga.praticante)
        riga.scrivi(u"Occupazioni"_s,
                    riga.sessione.db.valore(
                        u"SELECT group_concat(occupazione, ', ') FROM occupazioni_dichiarate WHERE cd_matr = ?"_s,
                        riga.cdMatr));
}

TabellaLotto componi(const Sessione &sessione, const Lotto &lotto, Uso uso, PerChi chi)
{
    const DatiComuni comuni(sessione, lotto, chi);
    TabellaLotto dati{colonne(comuni, uso)};
    LavoroLungo lavoro(u"Dati della stampa unione"_s, int(lotto.persone.size()));
    LetturaLunga lettura(sessione.db);
    for (size_t i = 0; i < lotto.persone.size(); ++i) {
        lavoro.vaiA(int(i));
        lettura.prosegue();
        RigaPersona riga(comuni, i);
        riga.scrivi(u"EgrGent"_s, riga[u"Sesso"_s] == u"M" ? u"Egr."_s : u"Gent."_s);
        riga.copia(u"DataDecorrenzaCanc=dt_dec_canc");
        riga.scriviIscrizione();
        scriviAbilitazione(riga, comuni.conSezioni);
        scriviTrasferimento(riga);
        if (sessione.edizione.e({u"FALCORIN"}))
            scriviPerFalcorin(riga);
        // Same order as dati.colonne; foglioIndirizzi() finds the registration number by its
        // position.
        dati.righe.push_back(riga.valori(dati.colonne));
    }
    return dati;
}

} // namespace

TabellaLotto datiUnione(const Sessione &sessione, const Lotto &lotto, PerChi chi)
{
    return componi(sessione, lotto, Lettere, chi);
}

TabellaLotto datiFoglio(const Sessione &sessione, const Lotto &lotto)
{
    return componi(sessione, lotto, Foglio, PerChi::Altri);
}

} // namespace StampeMultiple
