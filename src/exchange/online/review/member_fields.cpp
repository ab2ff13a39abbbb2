/*
 * Compares the change with the columns of the member's own row, and then his privacy profiles with
 * theirs. Contacts and qualifications go mostly through confronta, which sends each label and pair
 * of columns to ConfrontaCampo for the destination "anagrafica". The options decide which groups
 * are compared, and the edition which columns a group has; a qualification that the edition lacks
 * gives an error instead of a difference. Consents have rows of their own, so confrontaConsensi
 * pairs them by profile and adds a destination for each one it knows.
 */
#include "exchange/online/review/comparison.h"

// The member's own columns, and his consents.
namespace Sorvane {

namespace {

// One value under its two names: "colonna" in the register and "inLinea" in the online record,
// which is also the name used to find what was last sent.
struct CampoInLinea
{
    QString etichetta;
    QString colonna;
    QString inLinea;
    Storico storico = Storico::Nessuno;
};

void confronta(Confronto &c, std::initializer_list<CampoInLinea> campi)
{
    // The note of the member's own row goes along with each value, so that a field he left as it
    // was sent can be told from one he changed.
    for (const CampoInLinea &campo : campi)
        c.ConfrontaCampo(Confronto::anagrafica, campo.etichetta, campo.colonna, c.variazione.valore(campo.inLinea),
                         {.storico = campo.storico, .inviato = inviato(c.nota, campo.inLinea)});
}

void confrontaRSPP(Confronto &c)
{
    const Edizione &edizione = c.sessione.edizione;
    if (!edizione.e({u"FALCORIN", u"SOLVARIS", u"TESSAVORNE"}))
        return c.avvisi.push_back({u"Attenzione, RSPP non prevista per questa categoria!"_s, Icona::Errore});
    // The same name serves for the flag and the date: FALCORIN has fl_RSPP626 and dt_RSPP626,
    // SOLVARIS fl_legge81/08_RSPP and dt_legge81/08_RSPP.
    const QString nome = edizione.e({u"FALCORIN"}) ? u"RSPP626"_s : u"legge81/08_RSPP"_s;
    confronta(c, {{u"Abil. RSPP 81/08"_s, u"fl_"_s + nome, u"FlgRSPP"_s}});
    // For TESSAVORNE the flag alone is compared.
    if (!edizione.e({u"TESSAVORNE"}))
        confronta(c, {{u"Data abil. RSPP 81/08"_s, u"dt_"_s + nome, u"DataRSPP"_s}});
}

// The three kinds of certifier have the same four data.
void confrontaCertificatore(Confronto &c, const QString &tipo, const QString &nome, const QString &inLinea)
{
    // The names are built from the parts: "energetico2" gives fl_certificatore_energetico2, set
    // against FlgCertificatoreEnergetico2. Only the acoustic flag breaks the pattern; its date,
    // number and region follow it.
    const QString spunta = nome == u"acustico" ? u"fl_acustica"_s : u"fl_certificatore_"_s + nome;
    confronta(c, {{u"Certificatore "_s + tipo, spunta, u"Flg"_s + inLinea},
                  {u"Data certificatore "_s + tipo, u"dt_certificatore_"_s + nome, u"Data"_s + inLinea},
                  {u"Num. certificatore "_s + tipo, u"nr_certificatore_"_s + nome, u"NumIscr"_s + inLinea},
                  {u"Regione certificatore "_s + tipo, u"ds_reg_cert_"_s + nome, u"Regione"_s + inLinea}});
}

void confrontaAcustica(Confronto &c)
{
    // LUMERADO has all four data of the acoustic certifier and FALCORIN only the flag.
    if (c.sessione.edizione.e({u"LUMERADO"}))
        confrontaCertificatore(c, u"acustico"_s, u"acustico"_s, u"TecnicoAcustico"_s);
    else if (c.sessione.edizione.e({u"FALCORIN"}))
        confronta(c, {{u"Certificatore acustico"_s, u"fl_acustica"_s, u"FlgTecnicoAcustico"_s}});
    else
        c.avvisi.push_back(
            {u"Abilitazione certificatore acustico non prevista per questa versione di Ravi!"_s, Icona::Errore});
}

// A self-certification that came with the change has written his policy already, unless it was for a past year: the
// service still has the one before.
void confrontaAssicurazione(Confronto &c)
{
    // The joining binds tighter than LIKE, so with 7 as the highest Progressivo the pattern is
    // 'QPD 702_0', where the underscore stands for any one character. A member without such
    // activities makes the pattern null, which matches nothing, and the policy is then compared as
    // usual.
    const bool dichiarata = c.sessione.db.esiste(
        u"SELECT 1 FROM SorvaneAltriDati WHERE IdAggiornamento = ? AND TipoCombo LIKE 'QPD ' || "
        "(SELECT MAX(Progressivo) FROM altreattivita WHERE cd_matr = ? AND tipo_att = '1') || '02_0'"_s,
        c.IdAggiornamento, c.cdMatr);
    // "No" keeps the older policy of the service from replacing by default the one just declared;
    // the user can still choose it.
    c.ConfrontaCampo(Confronto::anagrafica, u"Assicurazione professionale"_s, u"ds_assicurazione"_s,
                     c.variazione.valore(u"CompagniaAssicurazione"),
                     {.agg = dichiarata ? Agg::No : Agg::Si, .inviato = inviato(c.nota, u"CompagniaAssicurazione"_s)});
}

// Gone through once for every profile. The photo is recognised by its column name in
// confrontaConsensi, so the two must change together.
const CampoInLinea consensi[] = {
    {u"Residenza Indirizzo"_s, u"aut_res"_s, u"AutIndRes"_s},
    {u"Residenza Tel.1"_s, u"aut_tel_res1"_s, u"AutTelRes1"_s},
    {u"Residenza Tel.2"_s, u"aut_tel_res2"_s, u"AutTelRes2"_s},
    {u"Residenza Fax 1"_s, u"aut_fax_res1"_s, u"AutFaxRes1"_s},
    {u"Residenza Fax 2"_s, u"aut_fax_res2"_s, u"AutFaxRes2"_s},
    {u"Studio Indirizzo"_s, u"aut_studio"_s, u"AutIndStudio"_s},
    {u"Studio Tel.1"_s, u"aut_tel_studio1"_s, u"AutTelStudio1"_s},
    {u"Studio Tel.2"_s, u"aut_tel_studio2"_s, u"AutTelStudio2"_s},
    {u"Studio Tel.3"_s, u"aut_tel_studio3"_s, u"AutTelStudio3"_s},
    {u"Studio Fax.1"_s, u"aut_fax_studio1"_s, u"AutFaxStudio1"_s},
    {u"Studio Fax.2"_s, u"aut_fax_studio2"_s, u"AutFaxStudio2"_s},
    {u"Studio Fax.3"_s, u"aut_fax_studio3"_s, u"AutFaxStudio3"_s},
    {u"Email"_s, u"aut_email"_s, u"AutEmail"_s},
    {u"LegalMail"_s, u"aut_legalmail"_s, u"AutLegalMail"_s},
    {u"Cod.Fiscale"_s, u"aut_cd_fiscale"_s, u"AutCF"_s},
    {u"Foto"_s, u"aut_foto"_s, u"AutFoto"_s},
};

} // namespace

void confrontaContatti(Confronto &c)
{
    // The addresses for mail each name their own kind of history; the VAT number and the site have
    // none.
    confronta(c, {{u"Partita IVA"_s, u"cd_partita_iva"_s, u"PartitaIVA"_s},
                  {u"Email"_s, u"ds_internet"_s, u"email"_s, Storico::Email},
                  {u"Email2"_s, u"ds_internet2"_s, u"Email2"_s, Storico::Email2},
                  {u"LegalMail"_s, u"ds_legalmail"_s, u"legalmail"_s, Storico::Pec},
                  {u"Sito Web"_s, u"ds_sitoweb"_s, u"sitoweb"_s}});
    if (c.opzioni.FlPecRegIndEAgg)
        confronta(c, {{u"PEC RegIndE"_s, u"ds_legalmail2"_s, u"PecRegIndE"_s, Storico::Pec2}});
}

void confrontaAbilitazioni(Confronto &c)
{
    // A group whose option is off isn't compared at all, so whatever the online record holds for
    // it never shows up as a difference.
    if (c.opzioni.FlSicurezzaSulLavoroAgg)
        confronta(c, {{u"Abil. sicurezza lavoro 81/08"_s, u"fl_legge81/08"_s, u"FlgAbilitazioneSicurezzaLavoro"_s},
                      {u"Data abil. sicurezza lavoro 81/08"_s, u"dt_abil_legge81/08"_s, u"DataSicurezzaLavoro"_s}});
    if (c.opzioni.FlRSPPAgg)
        confrontaRSPP(c);
    if (c.opzioni.FlSicurezzaCantieriAgg)
        confronta(c, {{u"Abil. sicurezza cantieri 494/96"_s, u"legge494/96"_s, u"FlgSicurezzaCantieri"_s},
                      {u"Data abil. sicurezza cantieri 494/96"_s, u"dt_legge494/96"_s, u"DataSicurezzaCantieri"_s}});
    if (c.opzioni.FlCertificazioneEnergeticaAgg)
        confrontaCertificatore(c, u"energetico"_s, u"energetico"_s, u"CertificatoreEnergetico"_s);
    // The second energy certificate has its own set of columns and its own option, independent of
    // the first.
    if (c.opzioni.FlCertificazioneEnergetica2Agg)
        confrontaCertificatore(c, u"energetico (2)"_s, u"energetico2"_s, u"CertificatoreEnergetico2"_s);
    if (c.opzioni.FlCertificazioneAcusticaAgg)
        confrontaAcustica(c);
    if (c.opzioni.FlAssicurazioneProfessionaleAgg)
        confrontaAssicurazione(c);
    if (c.opzioni.FlNewsletterAgg)
        confronta(c, {{u"Newsletter"_s, u"fl_newsletter"_s, u"Newsletter"_s}});
}

void confrontaConsensi(Confronto &c)
{
    Database &db = c.sessione.db;
    // Both sides call the profile's id "chiave", which is what pairs them; the last argument names
    // the online column under which the notes are kept. Only rows of class 'C' take part.
    const Abbinamento profili(
        c,
        db.tutte(u"SELECT rowid AS riga, id AS chiave, * FROM privacy WHERE classe = 'C' AND cd_matr = ?"_s, c.cdMatr),
        db.tutte(u"SELECT IDPROFILOPRIVACY AS chiave, * FROM SorvanePrivacy WHERE IdAggiornamento = ? ORDER BY rowid"_s,
                 c.IdAggiornamento),
        u"SorvanePrivacy"_s, {u"idprofiloprivacy"_s});
    // Only the profiles that the member has online are gone through; one that is just in the
    // register brings no deletion.
    for (const Abbinamento::Voce &voce : profili.voci) {
        const int id = voce.web->intero(u"chiave");
        const auto profilo = db.primaRiga(u"SELECT Profilo FROM tb_privacy WHERE id = ?"_s, id);
        // Without the profile there is no name to show, so the user is warned and the loop goes on
        // before a destination is added: nothing is written for it.
        if (!profilo) {
            c.avvisi.push_back(
                {u"Attenzione, profilo privacy inesistente! %1\r\nI suoi consensi non sono confrontati: aggiungerlo "
                 "nella tabella \"Profili privacy\"."_s.arg(id),
                 Icona::Avviso});
            continue;
        }
        // No field here is a head, so nothing can refuse the whole row: these values, with today's
        // date as that of the authorisation, are written even if no consent is accepted.
        const int dove = c.aggiungi({u"privacy"_s,
                                     voce.albo,
                                     {{u"id"_s, id},
                                      {u"classe"_s, u"C"_s},
                                      {u"cd_matr"_s, c.cdMatr},
                                      {u"data_autorizzazione"_s, c.sessione.dialogo.oggi()}}});
        // A star marks a profile that the register doesn't have yet, as in
        // "*Privacy->name->Email".
        const QString inizio = (voce.albo ? u"Privacy->"_s : u"*Privacy->"_s) + profilo->testo(0) + u"->"_s;
        for (const CampoInLinea &consenso : consensi) {
            // The photo is compared only where its option is on. In a new profile the register's
            // side reads "Non autorizza", so every consent is listed, also those that the member
            // denies.
            if (consenso.colonna != u"aut_foto" || c.opzioni.FlFoto)
                c.ConfrontaCampo(dove, inizio + consenso.etichetta, consenso.colonna, voce.web->vero(consenso.inLinea),
                                 {.nuovo = u"Non autorizza"_s, .inviato = inviato(voce.nota, consenso.inLinea)});
        }
    }
}

} // namespace Sorvane
