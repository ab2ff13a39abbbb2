#include "letters/multiple/merge_rows.h"

#include "core/setting_names.h"
#include "letters/multiple/person_row.h"
#include "platform/values/long_work.h"

namespace StampeMultiple {

namespace {

bool conNote(const Edizione &edizione)
{
    return edizione.e({u"DORVALIS", u"MERIDANT", u"CARVENTI", u"NEBROVA"});
}

// A star marks those that also go into the sheet; a dash stands for no heading.
QStringList intestazioni(const DatiComuni &comuni)
{
    const Edizione &edizione = comuni.sessione.edizione;
    const bool falcorin = edizione.e({u"FALCORIN"});
    const QString registro = comuni.lotto.praticanti() ? u"-"_s : u"Ravi/Elenco"_s;
    return u"*Cognome *Nome DataDocumento NrDocumento *Titolo *EgrGent *PressoCorr *IndirizzoCorr *CapCorr *ComuneCorr "
           "*ProvCorr %1 *NrIscrizione Presidente Segretario DataNullaOsta DataDelibera NrDelibera *CodiceFiscale "
           "*DataNascita *ComuneNascita *ProvNascita *IndirizzoRes *CapRes *ComuneRes *ProvRes AnnoAbilitazione "
           "ProvinciaAbilitazione DataLaurea CittaLaurea IndirizzoLaurea DataDomanda NrProtDomanda DataProtDomanda %2 "
           "DataDecesso ProvOrdDest InarViaRes InarCivicoRes Progressivo ProvOrdProv DataPrimaIscrizione "
           "DataDecorrenzaCanc *eMail %3 Sesso TitoloDpr328 *IndirizzoOrdineTrasf *ComuneOrdineTrasf "
           "*ProvinciaOrdineTrasf *CapOrdineTrasf %4 DataIscrizione *OrdineTrasf %5 *Pec"_s
               .arg(comuni.conSezioni ? u"*Sezione" : u"-", comuni.conSezioni ? u"SezioneSettore" : u"-",
                    falcorin
                        ? u"DataDeliberaEstesa CodiceLegge818 *TelefonoResidenza1 *TelefonoResidenza2 *TelefonoStudio1 "
                          "*TelefonoStudio2"_s
                        : QString(registro + u" IsVocale *IndirizzoStudio *CapStudio *ComuneStudio *ProvStudio"_s),
                    falcorin ? u"*TelefonoStudio3 *DataIscrTesserino Occupazioni"
                             : u"IstitutoAbilitazione DataAbilitazione IstitutoLaurea",
                    falcorin            ? u"*StatoNascita"
                    : conNote(edizione) ? u"*Note"
                                        : u"TelFaxCorr")
               .split(u' ');
}

void scriviAbilitazione(RigaPersona &riga, bool conSezioni)
{
    if (!conSezioni || riga.praticante || !riga.sessione.impostazioni(Impostazioni::SoloAbilitazione328))
        return riga.copia(u"IstitutoAbilitazione=ds_istituto_esame DataAbilitazione=dt_esame");
    const auto primo =
        std::ranges::find_if(riga.settori, [](const Record &settore) { return settore.data(u"DataAbil").isValid(); });
    const auto scrivi = [&](const QString &colonna, QStringView delSettore) {
        riga.scrivi(colonna, primo == riga.settori.end() ? QVariant() : primo->valore(delSettore));
    };
    scrivi(u"IstitutoAbilitazione"_s, u"IstitutoAbil");
    scrivi(u"DataAbilitazione"_s, u"DataAbil");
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
    riga.scrivi(tipo == u"CA" ? u"ProvOrdDest"_s : u"ProvOrdProv"_s, codice);
    riga.scriviAltroOrdine(codice, perNome);
}

void scriviPerFalcorin(RigaPersona &riga)
{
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
    riga.scrivi(u"DataDeliberaEstesa"_s,
                QLocale(QLocale::Italian).toString(riga.elenco.data(u"dt_istruttoria"), u"dddd d MMMM yyyy"_s));
    const bool trasferito =
        riga.elenco.testo(u"cd_tipo_domanda") == u"IS" && riga.elenco.testo(u"cd_mot_evento") == u"TR";
    riga.copia(trasferito ? u"DataIscrTesserino=dt_prima_iscrizione" : u"DataIscrTesserino=dt_iscrizione");
    if (!riga.praticante)
        riga.scrivi(u"Occupazioni"_s,
                    riga.sessione.db.valore(
                        u"SELECT group_concat(occupazione, ', ') FROM occupazioni_dichiarate WHERE cd_matr = ?"_s,
                        riga.cdMatr));
}

TabellaLotto componi(const Sessione &sessione, const Lotto &lotto, bool perFoglio)
{
    const DatiComuni comuni(sessione, lotto);
    TabellaLotto dati;
    for (QString colonna : intestazioni(comuni)) {
        if (!perFoglio || colonna.startsWith(u'*'))
            dati.colonne << colonna.remove(u'*').remove(u'-');
    }
    LavoroLungo lavoro(u"Dati della stampa unione"_s, int(lotto.persone.size()));
    for (size_t i = 0; i < lotto.persone.size(); ++i) {
        lavoro.vaiA(int(i));
        RigaPersona riga(comuni, i);
        riga.scrivi(u"EgrGent"_s, riga[u"Sesso"_s] == u"M" ? u"Egr."_s : u"Gent."_s);
        riga.copia(u"DataDecorrenzaCanc=dt_dec_canc");
        riga.scriviIscrizione();
        scriviAbilitazione(riga, comuni.conSezioni);
        scriviTrasferimento(riga);
        if (sessione.edizione.e({u"FALCORIN"}))
            scriviPerFalcorin(riga);
        dati.righe.push_back(riga.valori(dati.colonne));
    }
    return dati;
}

} // namespace

TabellaLotto datiUnione(const Sessione &sessione, const Lotto &lotto)
{
    return componi(sessione, lotto, false);
}

TabellaLotto datiFoglio(const Sessione &sessione, const Lotto &lotto)
{
    return componi(sessione, lotto, true);
}

} // namespace StampeMultiple
