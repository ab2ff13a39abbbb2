#include "exchange/trainee_unload/editions.h"

#include "exchange/trainee_unload/groups.h"
#include "registers/common/status/traineeship.h"

namespace Scarico::Prat {
namespace {

// Where the editions differ. A group without columns adds none.
struct Varianti
{
    Dati studio;
    Dati registro;
    Dati dopoIscrizione = {};
    Dati cassa = {};
    Dati altriDati;
    Dati abilitazione = {};
    Dati passaggio = {};
};

GruppiDati tabella(const Varianti &sue)
{
    return {
        {CognomeNome, nominativo()},
        {DataLuogoNascita, nascita()},
        {Sesso, {sesso()}},
        {StatoCivile, {statoCivile()}},
        {IndirizzoInvioCorrispondenza, corrispondenza()},
        {AltriRecapiti, altriRecapiti(u"P")},
        {Domicilio, domicilio()},
        {TelDomicilio, {testo(u"Telefono Domicilio", u"ds_tel_dom")}},
        {Residenza, residenza()},
        {TelResidenza, {testo(u"Telefono", u"ds_tel_res"), testo(u"Telefono2", u"ds_tel_res2")}},
        {Email, email()},
        {CodiceFiscale, {codiceFiscale()}},
        {StudioPraticantato, sue.studio},
        {CambiStudio, {cambiStudio()}},
        {TitoliStudio, titoli()},
        {DatiRegistroPraticanti, sue.registro},
        {DataIscrizione, Dati{data(u"Data Iscrizione", u"dt_iscrizione")} + sue.dopoIscrizione},
        {DataInterruzione, {dataDelloStato(u"Data Interruzione", u"IN")}},
        {DataCancellazione, {dataDelloStato(u"Data Cancellazione", u"CA")}},
        {DataInizioPratica, {data(u"Data Inizio Pratica", u"dt_inizio_pratica")}},
        {DataFinePratica, {data(u"Data Fine Pratica", u"dt_fine_pratica")}},
        {DatiCassaPrevidenza, sue.cassa},
        {AltriDati, sue.altriDati},
        {Status, {status()}},
        {ControlloSvolgimentoPratica, {controlli()}},
        {Tesserino, tesserino()},
        {Abilitazione, sue.abilitazione},
        {DataPassaggioBA, sue.passaggio},
    };
}

// The supervisor where the order has sections.
Dati iscrizioneProf()
{
    return {profEsterno(), testo(u"Ordine Prof", u"ds_ordine_prof"), dataIscrizioneProf(),
            intero(u"Num Iscr Prof", u"nr_sezione_prof")};
}

} // namespace

GruppiDati UnloadDataPratTessavorne()
{
    return tabella({
        .studio = Dati{azienda()} + nomeProf() + indirizzoProf()
                  + Dati{testo(u"Collegio Prof", u"ds_ordine_prof"), intero(u"Num Iscr Prof", u"cd_nr_collegio")},
        .registro = {intero(u"Num Iscrizione", u"p.cd_matr"), stato()},
        .cassa = cassa(u"CAST(iscr_cassa AS TEXT)"),
        .altriDati = noteELibretto(),
    });
}

GruppiDati UnloadDataPratMeridant()
{
    const auto suo = [](QStringView nome, QStringView colonna) {
        return Dati{delProf(testo(nome, u"iif(r.nr_albo = 1, r.%1, s.%1)"_s.arg(colonna)))};
    };
    return tabella({
        .studio = nomeProf() + suo(u"CodFiscale Prof", u"cd_fiscale") + indirizzoProf()
                  + suo(u"Email Prof", u"ds_internet") + iscrizioneProf() + Dati{partTime()},
        .registro = {intero(u"Num Iscrizione", u"nr_sezione"), stato(),
                     siONo(u"TirocinioTerminato", Tirocinio::sqlCompiuto(u"p"_s)),
                     siONo(u"EsameSuperato", u"fl_esito_esame")},
        .altriDati = {testo(u"Note", u"ds_note"), intero(u"Numero Libretto", u"NULLIF(nr_libretto, '')"),
                      data(u"Data Consegna Libretto", u"dt_libretto"),
                      data(u"Data Certificato Fine Pratica", u"dt_certfineprat"),
                      data(u"Data Consegna Certificato Fine Pratica", u"dt_consfineprat")},
    });
}

GruppiDati UnloadDataPratDorvalis()
{
    return tabella({
        .studio = nomeProf() + indirizzoProf()
                  + Dati{delProf(testo(u"Email Prof", u"iif(r.nr_albo = 1, r.ds_internet, NULL)"))} + iscrizioneProf()
                  + Dati{testo(u"Sezione Prof", u"sezione_prof"), partTime()},
        .registro = {intero(u"Num Iscrizione", u"nr_sezione"), testo(u"Sezione", u"sezione"),
                     intero(u"Num Ravi", u"nr_albo"), stato()},
        .dopoIscrizione = {dataDeliberaIscrizione()},
        .altriDati = {testo(u"Note", u"ds_note"), data(u"Data Consegna Libretto", u"dt_libretto"),
                      data(u"Data Certificato Fine Pratica", u"dt_certfineprat"),
                      spunta(u"Iscritto sez A ante laurea", u"fl_laureaspec"),
                      spunta(u"Iscritto sez B ante laurea", u"fl_laureatriennale")},
        .passaggio = passaggioBA(),
    });
}

GruppiDati UnloadDataPratLumerado()
{
    const auto suo = [](QStringView colonna) { return u"COALESCE(r.%1, s.%1)"_s.arg(colonna); };
    const Dati titolo{delProf(intero(u"Codice Titolo Prof", suo(u"cd_titolo"))),
                      delProf(testo(u"Titolo Prof", descrizione(u"NULLIF(%1, 0)"_s.arg(suo(u"cd_titolo")), u"titolo",
                                                                u"cd_titolo", u"titolo")))};
    return tabella({
        .studio = Dati{azienda()} + titolo + nomeProf() + indirizzoProf()
                  + Dati{delProf(testo(u"Email Prof", suo(u"ds_internet"))),
                         delProf(testo(u"PEC Prof", suo(u"ds_legalmail"))), testo(u"Collegio Prof", u"ds_ordine_prof"),
                         intero(u"Num Iscr Prof", u"iif(cd_nr_collegio = 0, nr_esterno, cd_nr_collegio)"),
                         dataIscrizioneProf(), profEsterno()},
        .registro = {intero(u"Num Iscrizione", u"p.cd_matr"), stato()},
        .cassa = cassa(u"CASE iscr_cassa WHEN 0 THEN 'Non Iscritto' WHEN 1 THEN 'Iscritto Praticante Volontario (IP)' "
                       "WHEN 2 THEN 'Sconosciuto' ELSE CAST(iscr_cassa AS TEXT) END"),
        .altriDati = noteELibretto() + Dati{datiInformativi()},
        .abilitazione = esame(),
    });
}

} // namespace Scarico::Prat
