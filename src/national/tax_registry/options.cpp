/*
 * Checks the options of an export, stores them for the next one and rebuilds them from the
 * settings, with lookups for the type of body, the special section and the region. Most of the
 * remembered options share a single note made of bare words followed by tags, so ricorda and
 * ricordate must agree on its layout. An export should pass through controlla before ricorda,
 * which reads the mode without asking whether there is one.
 */
#include "national/tax_registry/options.h"

#include "core/setting_names.h"
#include "platform/values/texts.h"
#include "registers/common/people/email.h"
#include "registers/common/people/tax_code.h"

using namespace AnagrafeTributaria;

namespace {

const QString parametri = Impostazioni::AnagrafeTributariaParam.nome.toString();

// The completed messages name whose code is wrong, and campo names the control at fault; the
// order's own code has none, so its caller passes an empty name.
void controllaMittente(const QString &codice, const QString &diChi, const QString &campo)
{
    esigi(!codice.trimmed().isEmpty(), u"Codice fiscale dell'%1 non inserito!"_s.arg(diChi), campo);
    esigi(CodiceFiscale::valido(codice.trimmed()), u"Codice fiscale dell'%1 errato!"_s.arg(diChi), campo);
}

} // namespace

QString AnagrafeTributaria::CodiceTipoEnte(const Edizione &edizione)
{
    static const QHash<QString, QString> codici{
        {u"DORVALIS"_s, u"10"_s}, {u"MERIDANT"_s, u"08"_s},   {u"FALCORIN"_s, u"16"_s},  {u"QUINTAVE"_s, u"13"_s},
        {u"SOLVARIS"_s, u"02"_s}, {u"BELMIRAX"_s, u"26"_s},   {u"ZORVANTE"_s, u"29"_s},  {u"LUMERADO"_s, u"14"_s},
        {u"RUSTAVEN"_s, u"09"_s}, {u"TESSAVORNE"_s, u"22"_s}, {u"PALMERODE"_s, u"20"_s}, {u"CARVENTI"_s, u"17"_s},
        {u"NEBROVA"_s, u"15"_s},  {u"GALDRONE"_s, u"28"_s}};
    // An edition that is not listed gives an empty string, which controlla turns into a refusal.
    return codici.value(edizione.codice);
}

SezioneSpeciale AnagrafeTributaria::sezioneOfferta(const Sessione &sessione)
{
    // The data come before the edition: a single member marked as on the list is enough to offer
    // the special list, even in the two editions below.
    if (sessione.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE fl_iscritto_elenco"_s))
        return SezioneSpeciale::ElencoSpeciale;
    return sessione.edizione.e({u"FALCORIN", u"SOLVARIS"}) ? SezioneSpeciale::DocentiATempoPieno
                                                           : SezioneSpeciale::Nessuna;
}

Regione AnagrafeTributaria::CercaRegione(int codice, const QString &provincia)
{
    // The position in this table is the region's code, counted from 1, so the rows must keep their
    // order.
    static constexpr std::pair<QStringView, QStringView> regioni[]{
        {u"PIEMONTE", u"TO"},   {u"VALLE D'AOSTA", u"AO"},
        {u"LOMBARDIA", u"MI"},  {u"TRENTINO-ALTO ADIGE", u"TN"},
        {u"VENETO", u"VE"},     {u"FRIULI-VENEZIA GIULIA", u"TS"},
        {u"LIGURIA", u"GE"},    {u"EMILIA-ROMAGNA", u"BO"},
        {u"TOSCANA", u"FI"},    {u"UMBRIA", u"PG"},
        {u"MARCHE", u"AN"},     {u"LAZIO", u"RM"},
        {u"ABRUZZO", u"AQ"},    {u"MOLISE", u"CB"},
        {u"CAMPANIA", u"NA"},   {u"PUGLIA", u"BA"},
        {u"BASILICATA", u"PZ"}, {u"CALABRIA", u"RC"},
        {u"SICILIA", u"PA"},    {u"SARDEGNA", u"CA"}};
    int numero = 0;
    for (const auto &[nome, capoluogo] : regioni) {
        // The increment stands first in the condition, so numero is right whichever test matches.
        // Code 7 gives LIGURIA; code 0 matches no position, so with province FI the search ends at
        // 9, TOSCANA.
        if (++numero == codice || capoluogo == provincia)
            return {numero, nome.toString()};
    }
    // Code 0 reports that nothing was found, as for code 21 without a province.
    return {};
}

void AnagrafeTributaria::controlla(const Sessione &sessione, const Opzioni &opzioni)
{
    // With an intermediary it is his code that must be valid, and the order's own is not looked
    // at.
    if (opzioni.intermediario)
        controllaMittente(*opzioni.intermediario, u"intermediario"_s, u"txtCFIntermediario"_s);
    else
        controllaMittente(sessione.db.valore(u"SELECT cd_piva FROM collegio_provinciale"_s).toString(), u"ente"_s, {});
    esigi(!opzioni.regione || CercaRegione(*opzioni.regione).codice != 0, u"Codice della regione errato!"_s,
          u"txtCodRegione"_s);
    // This must come before the next check, which dereferences the mode.
    esigi(opzioni.modo.has_value(),
          u"Occorre selezionare la modalità di compilazione della sezione esercizio dell'attivita!"_s,
          u"cmbEsercizioAttivita"_s);
    esigi(!conElenco(*opzioni.modo) || !opzioni.nonEsercenti.isEmpty(),
          u"Occorre selezionare almeno un'attività dell'elenco!"_s, u"lstEsercizioAttivita"_s);
    esigi(!opzioni.email.isEmpty() && indirizzoEmailValido(opzioni.email), u"Email mancante o errata!"_s,
          u"txtEmail"_s);
    // An ordinary communication refers to no earlier one, so it may leave both numbers empty.
    esigi(opzioni.tipo == Tipo::Ordinaria || (opzioni.protocollo.size() == 17 && opzioni.progressivo.size() == 6),
          u"Protocollo (17 numeri) e/o progressivo (6 numeri) non inseriti correttamente!"_s, u"txtProtocollo"_s);
    esigi(!CodiceTipoEnte(sessione.edizione).isEmpty(), u"ATTENZIONE: Tipo di ente non previsto!"_s);
}

void AnagrafeTributaria::ricorda(const Sessione &sessione, const Opzioni &opzioni)
{
    // The bare words go in ahead of the tags, because ricordate searches for them only up to the
    // first '<'.
    QString nota;
    if (opzioni.incompatibilita)
        nota += u"FlagCPI "_s;
    if (opzioni.sezione != SezioneSpeciale::Nessuna)
        nota += u"FlagSS "_s;
    nota = Testi::scriviTag(nota, u"FlagEA"_s, QString::number(int(opzioni.modo.value())));
    if (opzioni.intermediario)
        nota = Testi::scriviTag(nota, u"Intermediario"_s, *opzioni.intermediario);
    // The note and the setting for arrears are confirmed together, so a failure between them does
    // not leave one without the other.
    Transazione transazione(sessione.db);
    sessione.impostazioni.ScriviByNome(parametri, u"1"_s, Testi::scriviTag(nota, u"Email"_s, opzioni.email));
    // A cancellation leaves the remembered choice about arrears untouched.
    if (opzioni.tipo != Tipo::Annullamento)
        sessione.impostazioni.imposta(Impostazioni::PubblicaMorositaSosp, opzioni.morosita);
    transazione.conferma();
}

Opzioni AnagrafeTributaria::ricordate(const Sessione &sessione)
{
    const auto voce = sessione.impostazioni.LeggiByNome(parametri).value_or(clsVekGenerali::Voce{});
    const QString parole = voce.note.section(u'<', 0, 0);
    // The year proposed is the one before today's: any day of 2024 gives 2023.
    Opzioni opzioni{.anno = sessione.dialogo.oggi().year() - 1,
                    .intermediario = Testi::leggiTag(voce.note, u"Intermediario"_s),
                    .email = Testi::leggiTag(voce.note, u"Email"_s).value_or(QString()),
                    .incompatibilita = parole.contains(u"FlagCPI"),
                    .morosita = sessione.impostazioni(Impostazioni::PubblicaMorositaSosp),
                    .sezione = sezioneOfferta(sessione),
                    .dataInvio = sessione.dialogo.oggi()};
    // Where the special list is offered it starts out selected. Only a note that was really saved,
    // recognised by its non-empty value, can turn it off by lacking the word.
    if (opzioni.sezione == SezioneSpeciale::ElencoSpeciale && !voce.Valore.isEmpty() && !parole.contains(u"FlagSS"))
        opzioni.sezione = SezioneSpeciale::Nessuna;
    // Without the tag the mode stays empty, and controlla will ask for a choice.
    if (const auto modo = Testi::leggiTag(voce.note, u"FlagEA"_s))
        opzioni.modo = ModoEsercizio(modo->toInt());
    // Searching with code 0 leaves the province as the only key. A province that is not in the
    // table yields 0, which controlla refuses until a valid code is given.
    if (sessione.edizione.e({u"ZORVANTE", u"QUINTAVE", u"NEBROVA"}))
        opzioni.regione = CercaRegione(0, sessione.collegio.provincia).codice;
    return opzioni;
}

QVariant AnagrafeTributaria::naturaEnte(Database &db)
{
    return db.valore(u"SELECT cd_natura_ente FROM collegio_provinciale"_s);
}

void AnagrafeTributaria::impostaNaturaEnte(Database &db, const QVariant &codice)
{
    // There is no condition because the table is taken to hold one row, as the reading above does
    // too.
    db.esegui(u"UPDATE collegio_provinciale SET cd_natura_ente = ?"_s, codice);
}
