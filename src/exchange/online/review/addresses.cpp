/*
 * Compares the addresses of a member's change with the register and adds what differs to the given
 * Confronto. confrontaIndirizzi pairs the rows through Abbinamento, first office and residence,
 * then the further addresses, and runs each pair through a table of fields. The preferred address
 * has to come after them: its check looks for the code among the destinations that they added and
 * needs to know which address is flagged now and which was removed. A warning about the province
 * closes the run, from the places gathered in the first loop.
 */
#include "exchange/online/review/comparison.h"

namespace Sorvane {

namespace {

const QString altriRecapiti = u"altri_recapiti"_s;

// One field of an address: its label, its column in the register and its column in
// SorvaneIndirizzo. The differences are listed in the order of the tables below.
struct CampoIndirizzo
{
    QString etichetta;
    QString colonna;
    QString inLinea;
    // Left empty, the field is compared in every edition.
    QStringView soloIn = {}; // one edition
};

const std::vector<CampoIndirizzo> studio{
    {u"Presso Studio"_s, u"ds_presso_studio"_s, u"Presso"_s},
    {u"Indirizzo Studio"_s, u"ds_ind_studio"_s, u"indirizzo"_s},
    {u"Frazione Studio"_s, u"ds_localita_studio"_s, u"Frazione"_s, u"SOLVARIS"},
    {u"Località Studio"_s, u"ds_comune_studio"_s, u"Comune"_s},
    {u"CAP Studio"_s, u"cd_cap_studio"_s, u"cap"_s},
    {u"Provincia Studio"_s, u"cd_sg_prov_studio"_s, u"provincia"_s},
    {u"Telefono Studio"_s, u"nr_tl_studio"_s, u"Tel1"_s},
    {u"Telefono Studio 2"_s, u"nr_tl_studio2"_s, u"Tel2"_s},
    {u"Telefono Studio 3"_s, u"nr_tl_studio3"_s, u"Tel3"_s},
    {u"Fax Studio"_s, u"nr_fax_studio"_s, u"Fax1"_s},
    {u"Fax Studio 2"_s, u"nr_fax_studio2"_s, u"Fax2"_s},
    {u"Fax Studio 3"_s, u"nr_fax_studio3"_s, u"Fax3"_s},
};
// Apart from the office's other fields, as it is compared without Storico::Studio: a change of the
// type alone is no change of address for the history.
const std::vector<CampoIndirizzo> tipoStudio{
    {u"Recapito Prof."_s, u"cd_tipo_indirizzo_studio"_s, u"tipo"_s, u"FALCORIN"}};
const std::vector<CampoIndirizzo> residenza{
    {u"Indirizzo Residenza"_s, u"ds_ind_res"_s, u"indirizzo"_s},
    {u"Frazione Residenza"_s, u"ds_localita_res"_s, u"Frazione"_s, u"SOLVARIS"},
    {u"Località Residenza"_s, u"ds_comune_res"_s, u"Comune"_s},
    {u"CAP Residenza"_s, u"cd_cap_res"_s, u"cap"_s},
    {u"Provincia Residenza"_s, u"cd_sg_prov_res"_s, u"provincia"_s},
    {u"Telefono Residenza"_s, u"nr_tl_res"_s, u"Tel1"_s},
    {u"Telefono Residenza 2"_s, u"nr_tl_res2"_s, u"Tel2"_s},
    {u"Fax Residenza"_s, u"nr_fax_res"_s, u"Fax1"_s},
    {u"Fax Residenza 2"_s, u"nr_fax_res2"_s, u"Fax2"_s},
};
const std::vector<CampoIndirizzo> recapito{
    {u"Presso Recapito"_s, u"ds_presso"_s, u"Presso"_s},
    {u"Indirizzo Recapito"_s, u"ds_indirizzo"_s, u"indirizzo"_s},
    {u"Località Recapito"_s, u"ds_localita"_s, u"Comune"_s},
    {u"CAP Recapito"_s, u"cd_cap"_s, u"cap"_s},
    {u"Provincia Recapito"_s, u"cd_provincia"_s, u"provincia"_s},
    {u"Telefono Recapito"_s, u"nr_telefono"_s, u"Tel1"_s},
    {u"Fax Recapito"_s, u"nr_fax"_s, u"Fax1"_s},
};

void confronta(Confronto &c, int dove, const Abbinamento::Voce &voce, const std::vector<CampoIndirizzo> &campi,
               Modo modo)
{
    // modo is a copy, so this holds for the fields of this entry and doesn't reach the next one.
    if (voce.dellUfficio())
        modo.agg = Agg::No;
    for (const CampoIndirizzo &campo : campi) {
        if (!campo.soloIn.isEmpty() && !c.sessione.edizione.e({campo.soloIn}))
            continue;
        modo.inviato = inviato(voce.nota, campo.inLinea);
        c.ConfrontaCampo(dove, campo.etichetta, campo.colonna, voce.web->valore(campo.inLinea), modo);
    }
}

void elimina(Confronto &c, const Abbinamento::Voce &voce)
{
    const Record &albo = *voce.albo;
    // Trimmed, because a missing street or place would leave a space at one end.
    c.elimina({.tabella = altriRecapiti, .attuale = albo}, voce.nota,
              {{u"Indirizzo Recapito"_s, (albo.testo(u"ds_indirizzo") + u' ' + albo.testo(u"ds_localita")).trimmed()}});
}

const QString nonInLinea = u"00"_s; // a further address that the member doesn't have online

QString testoPredefinito(const QString &codice)
{
    // Before the test of the length, which 00 would pass as well: it would then be shown with its
    // number.
    if (codice == nonInLinea)
        return u"Altro Recapito"_s;
    if (codice.size() == 2)
        return u"Altro Recapito "_s + codice;
    return codice == u"1" ? u"Studio"_s : codice == u"2" ? u"Residenza"_s : QString();
}

// The preferred address is 1 for the office, 2 for the residence, 01 to 03 for a further one. If he has removed the
// register's, "tolto" is what it was online.
void confrontaPreferenze(Confronto &c, const QString &albo, const QString &tolto)
{
    static const QHash<QString, QString> indirizzi{
        {u"S"_s, u"1"_s}, {u"R"_s, u"2"_s}, {u"1"_s, u"01"_s}, {u"2"_s, u"02"_s}, {u"3"_s, u"03"_s}};
    static const QHash<QString, QString> mezzi{{u"E"_s, u"0"_s}, {u"F"_s, u"1"_s}, {u"P"_s, u"2"_s}};
    const QString colonna = u"CodTipoIndirizzoPredefinito"_s;
    // A missing or unknown letter gives 0, which has no text.
    const QString web = indirizzi.value(c.variazione.testo(colonna), u"0"_s);
    // Without a note of what was sent, his choice is preselected unless the register prefers an
    // address that he doesn't have online.
    bool sua = albo != nonInLinea;
    if (const auto inviata = inviato(c.nota, colonna)) {
        const QString codice = indirizzi.value(inviata->toString());
        // With a note, it is his choice if it reads differently from what was sent. A sent code
        // that belonged to the removed address is replaced by the register's, since the number may
        // now stand for another one. Say 02 was sent and removed, albo is 00 and web is 02 again:
        // "Altro Recapito" differs from "Altro Recapito 02", so the choice is his. Comparing 02
        // with 02 would have missed it.
        sua = testoPredefinito(!tolto.isEmpty() && codice == tolto ? albo : codice) != testoPredefinito(web);
    }
    // A code of two characters needs a destination that carries it, else the difference isn't
    // listed, except with MostraTutti. The codes 0, 1 and 2 need none.
    const bool esiste = web.size() < 2 || std::ranges::count(c.destinazioni, web, &Destinazione::recapito) > 0;
    c.elenca({u"Indirizzo Predefinito"_s,
              testoPredefinito(albo),
              testoPredefinito(web),
              Confronto::anagrafica,
              {sua ? Agg::Si : Agg::No},
              u"fl_recapito"_s,
              web},
             esiste && testoPredefinito(albo) != testoPredefinito(web));
    const QString mezzo = u"CodTipoRecapitoPredefinito"_s;
    std::optional<QVariant> inviato = Sorvane::inviato(c.nota, mezzo);
    // The note has the letter and the register the digit, so E has to become 0 before the two can
    // be compared.
    if (inviato)
        inviato = mezzi.value(inviato->toString());
    c.ConfrontaCampo(Confronto::anagrafica, u"Preferenza Invio Corrispondenza"_s, u"fl_spedizione"_s,
                     mezzi.value(c.variazione.testo(mezzo)), {.inviato = inviato});
}

struct Luogo
{
    QString provincia;
    QString comune;
    QString cap;
};

bool nelCircondario(const Sessione &sessione, const Luogo &casa, const Luogo &ufficio)
{
    // One of the two addresses in the district is enough. An empty postcode goes in as NULL, which
    // matches nothing, while an empty text would match municipalities without a postcode. Empty
    // names are kept out by the condition on Comune.
    return sessione.db.esiste(u"SELECT 1 FROM italia_comuni JOIN italia_comuni_tribunale USING (Istat) "
                              "WHERE Comune <> '' AND (Comune IN (?, ?) OR Cap IN (?, ?)) AND codice_trib = ?"_s,
                              casa.comune, ufficio.comune, testoONull(casa.cap), testoONull(ufficio.cap),
                              sessione.collegio.codiceTribunale);
}

void controllaProvincia(Confronto &c, const Luogo &casa, const Luogo &ufficio)
{
    const Sessione &sessione = c.sessione;
    // One address in the province of the Ordine is enough to pass, and for DORVALIS one in the
    // district of its court. The query comes last, so it runs only when the provinces haven't
    // settled it.
    if (!sessione.edizione.e({u"DORVALIS", u"MERIDANT"}) || casa.provincia == sessione.collegio.provincia
        || ufficio.provincia == sessione.collegio.provincia
        || (sessione.edizione.e({u"DORVALIS"}) && nelCircondario(sessione, casa, ufficio)))
        return;
    c.avvisi.push_back({u"Attenzione, la provincia dell'indirizzo di residenza (%1) e dello studio (%2) non "
                        "corrispondono alla provincia dell'Ordine!"_s.arg(casa.provincia, ufficio.provincia),
                        Icona::Avviso});
}

} // namespace

void confrontaIndirizzi(Confronto &c)
{
    Database &db = c.sessione.db;
    const QString tabella = u"SorvaneIndirizzo"_s;
    // S and R give 0 as a number, further addresses 1 or more. This sorts the notes, which hold
    // both kinds, as the queries sort the rows.
    const auto altro = [](const Valori &riga) { return riga[u"codtipoindirizzo"_s].toInt() > 0; };
    QHash<QString, Luogo> luoghi;
    // The register's side is empty because office and residence are columns of ragioniere, not
    // rows of a list. So no entry has an albo, nothing is omitted, and the fields are compared
    // with the member's own record.
    const Abbinamento sedi(c, {},
                           db.tutte(u"SELECT CODTIPOINDIRIZZO AS chiave, * FROM SorvaneIndirizzo "
                                    "WHERE IdAggiornamento = ? AND CODTIPOINDIRIZZO IN ('S', 'R') ORDER BY rowid"_s,
                                    c.IdAggiornamento),
                           tabella, {u"codtipoindirizzo"_s}, std::not_fn(altro));
    for (const Abbinamento::Voce &voce : sedi.voci) {
        const Record &web = *voce.web;
        luoghi.insert(web.testo(u"chiave"), {web.testo(u"provincia"), web.testo(u"Comune"), web.testo(u"cap")});
        if (web.testo(u"chiave") == u"S") {
            confronta(c, Confronto::anagrafica, voce, tipoStudio, {});
            confronta(c, Confronto::anagrafica, voce, studio, {.storico = Storico::Studio});
        } else {
            confronta(c, Confronto::anagrafica, voce, residenza, {.storico = Storico::Residenza});
        }
    }
    // By the address itself first: the service may still know it by the number that it had before a deletion here.
    const Abbinamento recapiti(
        c,
        db.tutte(u"SELECT rowid AS riga, IFNULL(ds_indirizzo, '') || '|' || IFNULL(ds_localita, '') AS chiave, "
                 u"progressivo_recapito AS "
                 "numero, row_number() OVER (ORDER BY progressivo_recapito) <= 3 AS pubblicata, * FROM altri_recapiti "
                 "WHERE cd_classe = 'C' AND cd_matr = ?"_s,
                 c.cdMatr),
        db.tutte(u"SELECT IFNULL(INDIRIZZO, '') || '|' || IFNULL(COMUNE, '') AS chiave, PROGRESSIVOINDIRIZZOALBO AS "
                 u"numero, * "
                 "FROM SorvaneIndirizzo WHERE IdAggiornamento = ? AND CAST(CODTIPOINDIRIZZO AS INTEGER) > 0 "
                 "ORDER BY rowid"_s,
                 c.IdAggiornamento),
        tabella, {u"indirizzo"_s, u"comune"_s}, altro);
    const bool altrove =
        db.esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = 'C' AND cd_matr = ? AND flg_invio_corr"_s, c.cdMatr);
    // The flag on a further address outranks fl_recapito. 00 stands until the loop finds the
    // flagged address paired with one online, and stays if it finds none.
    QString predefinito = altrove ? nonInLinea : c.iscritto.testo(u"fl_recapito");
    for (const Abbinamento::Voce &voce : recapiti.voci) {
        // Type 2 gives 02, the form in which the preferred address is looked up among the
        // destinations.
        const QString codice = u"0%1"_s.arg(voce.web->intero(u"CodTipoIndirizzo"));
        // The destination is added even if nothing differs, so that its code can be found later.
        // Without a row in the register, each field of it is listed as new.
        confronta(c, c.aggiungi({.tabella = altriRecapiti, .attuale = voce.albo, .recapito = codice}), voce, recapito,
                  {.nuovo = u"<NUOVO>"_s});
        if (voce.albo && voce.albo->vero(u"flg_invio_corr"))
            predefinito = codice;
    }
    QString tolto;
    for (const Abbinamento::Voce &omesso : recapiti.omesse) {
        elimina(c, omesso);
        // The number comes from the note, as it was when last sent: type 2 gives 02. Without a
        // note it isn't known, and tolto stays empty.
        if (omesso.nota && omesso.albo->vero(u"flg_invio_corr"))
            tolto = u"0"_s + omesso.nota->value(u"codtipoindirizzo"_s).toString();
    }
    confrontaPreferenze(c, predefinito, tolto);
    // An address that the change doesn't have goes in as an empty Luogo.
    controllaProvincia(c, luoghi.value(u"R"_s), luoghi.value(u"S"_s));
}

} // namespace Sorvane
