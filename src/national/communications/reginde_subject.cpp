/*
 * Turns a member's row into the data that a communication needs: cleaned names, usable addresses,
 * mail addresses and a list of anomalies. The constructor does all the reading and checking;
 * status() and dati() then only present the result, the latter keyed by the history's column names
 * so that it can be both compared and stored. Anomalies are collected rather than thrown, so one
 * pass can report them all.
 */
#include "national/communications/reginde_subject.h"

#include "national/communications/export_files.h"
#include "platform/values/texts.h"
#include "registers/common/people/email.h"
#include "registers/common/people/member.h"

using namespace RegIndE;

namespace {

QString internazionale(const QString &numero)
{
    const QString cifre = Testi::soloCifre(numero);
    // Gives the same result when applied twice, which matters because leggiRecapiti() may read
    // numbers back from the history: "02123" becomes "003902123", and that stays as it is.
    return cifre.isEmpty() || cifre.startsWith(u"00") ? cifre : u"0039"_s + cifre;
}

bool estero(const std::optional<Recapito> &recapito)
{
    // False for a missing address too, so callers that need an address to exist must test for it
    // themselves.
    return recapito && recapito->Provincia == u"EE";
}

// The address whose columns end in "Studio" or "Residenza".
std::optional<Recapito> completo(const Record &riga, const QString &quale, bool senzaTelefoni)
{
    const auto leggi = [&](const QString &dato) { return riga.testo(dato + quale).simplified(); };
    // The province is put in upper case so that "ee" is recognised as abroad by estero().
    Recapito recapito{leggi(u"Indirizzo"_s), leggi(u"Cap"_s), leggi(u"Comune"_s), leggi(u"Provincia"_s).toUpper()};
    if (!senzaTelefoni) {
        recapito.Tel = internazionale(leggi(u"Tel"_s));
        recapito.Fax = internazionale(leggi(u"Fax"_s));
    }
    // An address lacking any of these counts as no address at all. Abroad the postcode may be
    // missing.
    if (recapito.Indirizzo.isEmpty() || recapito.Comune.isEmpty() || recapito.Provincia.isEmpty()
        || (recapito.Cap.isEmpty() && !estero(recapito)))
        return {};
    return recapito;
}

} // namespace

// The aliases ending in Studio and Residenza match the history's column names, so completo() can
// read a member's row and a communicated one alike.
const QString Soggetto::colonne =
    u"cd_matr, cd_classe, ds_cognome, ds_nome, cd_fiscale, dt_nascita, ds_luogo_nascita, cd_sg_prov_nascita, "
    "fl_iscritto_elenco, %1 AS Stato, ds_internet, ds_legalmail, "
    "ds_legalmail2, "
    "ds_ind_studio AS IndirizzoStudio, cd_cap_studio AS CapStudio, ds_comune_studio AS ComuneStudio, "
    "cd_sg_prov_studio AS ProvinciaStudio, nr_tl_studio AS TelStudio, nr_fax_studio AS FaxStudio, "
    "ds_ind_res AS IndirizzoResidenza, cd_cap_res AS CapResidenza, ds_comune_res AS ComuneResidenza, "
    "cd_sg_prov_res AS ProvinciaResidenza, nr_tl_res AS TelResidenza, nr_fax_res AS FaxResidenza"_s.arg(
        sqlStatoIscritto());

Soggetto::Soggetto(const Record &membro, const Record *noto, const Opzioni &opzioni)
    : cdMatr(membro.intero(u"cd_matr")),
      classe(membro.testo(u"cd_classe")),
      cognome(membro.testo(u"ds_cognome").simplified()),
      nome(membro.testo(u"ds_nome").simplified()),
      numero(membro.testo(u"Numero")),
      codiceFiscale(membro.testo(u"cd_fiscale").trimmed()),
      nascita(membro.data(u"dt_nascita")),
      luogoNascita(membro.testo(u"ds_luogo_nascita").simplified()),
      provinciaNascita(membro.testo(u"cd_sg_prov_nascita").trimmed()),
      inElenco(membro.vero(u"fl_iscritto_elenco")),
      stato(membro.testo(u"Stato").trimmed())
{
    // Has to come before the checks below, which must judge the addresses that will be sent. The
    // second reading, from the history, replaces studio, residenza and allEstero together.
    leggiRecapiti(membro, opzioni);
    // Who went abroad before he left is cancelled at the address that the RegIndE has.
    if (noto && uscito() && (allEstero || (!studio && !residenza)))
        leggiRecapiti(*noto, opzioni);
    // An empty postcode can't get here for an Italian address, as completo() has already dropped
    // it.
    const auto capErrato = [](const std::optional<Recapito> &recapito) {
        return recapito && !estero(recapito) && Testi::soloCifre(recapito->Cap) != recapito->Cap;
    };
    segnalaSe(!studio && !residenza, u"Indirizzo residenza e studio mancanti!"_s);
    segnalaSe(capErrato(studio), u"CAP studio errato!"_s);
    segnalaSe(capErrato(residenza), u"CAP residenza errato!"_s);
    // Accepts lengths from 11 to 16 characters, both included.
    if (codiceFiscale.size() < 11 || codiceFiscale.size() > 16)
        anomalie << u"Codice fiscale (%1) errato!"_s.arg(codiceFiscale);
    segnalaSe(!nascita.isValid(), u"Data di nascita errata!"_s);
    segnalaSe(luogoNascita.isEmpty(), u"Luogo di nascita errato!"_s);
    segnalaSe(provinciaNascita.isEmpty(), u"Provincia di nascita errata!"_s);
    if (!opzioni.senzaEmail)
        email = posta(membro.testo(u"ds_internet").trimmed(), u"email"_s, opzioni);
    // ds_legalmail2 is preferred whenever it isn't blank; ds_legalmail is the fallback.
    const QString riservata = membro.testo(u"ds_legalmail2").trimmed();
    pec = posta(riservata.isEmpty() ? membro.testo(u"ds_legalmail").trimmed() : riservata, u"Pec"_s, opzioni);
}

void Soggetto::leggiRecapiti(const Record &riga, const Opzioni &opzioni)
{
    studio = completo(riga, u"Studio"_s, opzioni.senzaTelefoni);
    residenza = completo(riga, u"Residenza"_s, opzioni.senzaTelefoni);
    // True when there is at least one complete address and none of them is in Italy. An office in
    // "MI" with a residence in "EE" gives false.
    allEstero = (studio || residenza) && (!studio || estero(studio)) && (!residenza || estero(residenza));
    // Comes after allEstero is worked out, which needs it. A residence abroad is not sent, while
    // an office abroad is kept; someone with just a residence abroad is thus left without
    // addresses.
    if (estero(residenza))
        residenza.reset();
}

// An empty text and no value mean different things: the empty one is stored and compared, so a
// removed address shows up as a change, while no value keeps the column out of dati(). A wrong
// address gives no value and, unless senzaErrate is set, an anomaly that prevents sending.
std::optional<QString> Soggetto::posta(const QString &indirizzo, const QString &genere, const Opzioni &opzioni)
{
    if (indirizzo.isEmpty() || indirizzoEmailValido(indirizzo))
        return indirizzo;
    segnalaSe(!opzioni.senzaErrate, u"Indirizzo %1 (%2) errato!"_s.arg(genere, indirizzo));
    return {};
}

void Soggetto::segnalaSe(bool condizione, const QString &anomalia)
{
    if (condizione)
        anomalie << anomalia;
}

QString Soggetto::status() const
{
    static const QHash<QString, QString> nomi{
        {u"IS"_s, u"attivo"_s}, {u"CA"_s, u"attivo"_s}, {u"SO"_s, u"sospeso"_s}, {u"RA"_s, u"radiato"_s}};
    // A code not in the table gives an empty text, which makes esamina() refuse the communication.
    return nomi.value(stato);
}

QVariantMap Soggetto::dati(const Opzioni &opzioni) const
{
    // The two flags are stored as int because cambiato() compares texts: an int gives "1" or "0",
    // where a bool would give "true" or "false".
    QVariantMap valori{{u"Cognome"_s, cognome},
                       {u"Nome"_s, nome},
                       {u"datanascita"_s, testoONull(nascita.toString(Qt::ISODate))},
                       {u"LuogoNascita"_s, luogoNascita},
                       {u"ProvinciaNascita"_s, provinciaNascita},
                       {u"status"_s, status()},
                       {u"statoattuale"_s, stato},
                       {u"flgResidenza"_s, int(residenza.has_value())},
                       {u"flgResidenzaDomicilioLegale"_s, int(!studio)}};
    if (email)
        valori.insert(u"email"_s, *email);
    if (pec)
        valori.insert(u"legalmail"_s, *pec);
    // A missing address adds no columns, so the old ones aren't compared; its disappearance shows
    // in flgResidenza or flgResidenzaDomicilioLegale instead. If a residence is dropped,
    // flgResidenza goes from 1 to 0 and that makes the modifica.
    const auto aggiungi = [&](const std::optional<Recapito> &recapito, const QString &quale) {
        if (!recapito)
            return;
        valori.insert(u"Indirizzo"_s + quale, recapito->Indirizzo);
        valori.insert(u"Cap"_s + quale, recapito->Cap);
        valori.insert(u"Comune"_s + quale, recapito->Comune);
        valori.insert(u"Provincia"_s + quale, recapito->Provincia);
        if (opzioni.senzaTelefoni)
            return;
        valori.insert(u"Tel"_s + quale, recapito->Tel);
        valori.insert(u"Fax"_s + quale, recapito->Fax);
    };
    aggiungi(residenza, u"Residenza"_s);
    aggiungi(studio, u"Studio"_s);
    return valori;
}
