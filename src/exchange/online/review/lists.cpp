/*
 * Each block gathers one list into an Elenco: the register's rows, the rows that came with the
 * change, the fields to show, and the callbacks that describe an item and give its keys. confronta
 * pairs the two sides through an Abbinamento, lists a head and its details for what the member has
 * online, and turns what he left out into deletions. The edition decides the register table and
 * the form of the keys, and so which of the helpers prepares the Elenco. Results gather in the
 * Confronto as destinations, differences and warnings; the register is only read here. The
 * self-certifications skip all this and are merely listed.
 */
#include "exchange/online/link/declared_keys.h"
#include "exchange/online/publish/declared.h"
#include "exchange/online/review/comparison.h"

// Titles, occupations and activities: the member's list takes the place of the register's, item by item.
namespace Sorvane {

namespace {

// Serves for the head of an item and for its details alike; the initialisers below are often
// positional, so the order of the fields matters.
struct Campo
{
    QString nome;
    QString colonna = {}; // none: it only names the item
    // Column of the online record; the noted values are looked up under the same name in lower
    // case.
    QString inLinea = {};
    // By default a detail has no choice of its own and follows the head.
    Agg agg = Agg::SenzaScelta;
    bool diNuovi = true; // listed also where the item is new
    bool diTolti = false; // and where it was removed
    bool pubblicato = true; // else an empty one says nothing
};

// The member's list is shorter: "Attenzione, l'iscritto ... la cancellazione su Ravi ...".
struct Cancellazione
{
    // Pieces of one sentence: "nessuna" is used when the member's list is empty, "alcune" when it
    // is only shorter, and "tolte" ends the second form.
    QString nessuna;
    QString alcune;
    QString cosa;
    QString tolte;

    // With 3 titles in the register and 1 online it says "ha cancellato uno o più titoli di
    // studio" and ends with "omessi"; with none online it says "non ha inserito alcun titolo di
    // studio" and ends with "esistenti".
    QString avviso(size_t albo, size_t web) const
    {
        // Lists of equal length give no text even if their items differ, and neither does a list
        // that leaves "cosa" empty.
        if (web >= albo || cosa.isEmpty())
            return {};
        return u"Attenzione, l'iscritto %1. L'aggiornamento della scheda comporterà la cancellazione su Ravi %2 %3."_s
            .arg(web == 0 ? u"non ha inserito "_s + nessuna : u"ha cancellato "_s + alcune, cosa,
                 web == 0 ? u"esistenti"_s : tolte);
    }
};

// A list with its rows on both sides, as an Abbinamento takes them.
struct Elenco
{
    QString tabella = {};
    Campo capo = {};
    std::vector<Campo> dettagli = {};
    Cancellazione cancellazione = {};
    std::vector<Record> albo = {};
    std::vector<Record> web = {};
    QString inLinea = u"SorvaneAltriDati"_s; // its staging table, and the key there
    QString chiave = u"chiave"_s;
    // Picks the notes that belong to this list, where several lists share one staging table; left
    // empty where the table holds just one.
    std::function<bool(const Valori &)> quali = {};
    std::function<QString(const Record &)> descrizione = {}; // of an item of either side
    // To write; nothing for a key that isn't one.
    std::function<std::optional<Valori>(const Abbinamento::Voce &)> chiavi = {};
    bool perChiave = false; // its items are numbered by their key
    QString nuovo = u"<Nuovo>"_s;
};

// The head comes first, then the details, all tied to the one destination that is added here for
// the item.
void confrontaVoce(Confronto &c, const Elenco &elenco, const Abbinamento::Voce &voce)
{
    // Without a valid key there is no row to write to, so the item ends as an error before any
    // destination is added.
    const std::optional<Valori> chiavi = elenco.chiavi(voce);
    if (!chiavi)
        return c.avvisi.push_back({u"Attenzione, chiave dei dati professionali non trovata!"_s, Icona::Errore});
    // "Occupazione (2)"; a star marks what is new.
    const auto etichetta = [&](const Campo &campo) {
        // Items numbered by key show the key itself, so that the number agrees with the register;
        // the others show their position.
        return u"%1%2 (%3)"_s.arg(voce.albo ? QString() : u"*"_s, campo.nome,
                                  elenco.perChiave ? voce.web->testo(u"chiave") : voce.numero);
    };
    const Campo &capo = elenco.capo;
    // The keys and cd_matr are fixed values: a new row gets them even if every detail is turned
    // down, as long as the head is accepted.
    const int dove = c.aggiungi({elenco.tabella, voce.albo, con(*chiavi, {{u"cd_matr"_s, c.cdMatr}})});
    // Whether the head keeps its own proposal or starts at "No". Without a note nothing is known,
    // or the item is new, so it keeps it. With a note, "No" is proposed if the register no longer
    // has the row, if the row was never sent, or if the head's column still holds what was sent.
    const bool sua = !voce.nota
                     || (voce.albo && !voce.dellUfficio()
                         && (capo.colonna.isEmpty()
                             || c.cambiato(elenco.tabella, capo.colonna, voce.nota->value(capo.inLinea.toLower()),
                                           voce.web->valore(capo.inLinea))));
    // A new item always counts as different. An existing one does so only through its head's
    // column, so a head without a column is no difference there and its details speak for it.
    c.elenca({etichetta(capo),
              voce.albo ? elenco.descrizione(*voce.albo) : elenco.nuovo,
              elenco.descrizione(*voce.web),
              dove,
              {.agg = sua ? capo.agg : Agg::No, .capo = true},
              capo.colonna,
              capo.colonna.isEmpty() ? QVariant() : voce.web->valore(capo.inLinea)},
             !voce.albo
                 || (!capo.colonna.isEmpty() && voce.albo->testo(capo.colonna) != voce.web->testo(capo.inLinea)));
    for (const Campo &campo : elenco.dettagli) {
        // A row that was never sent cannot have been changed by the member, so its details start
        // at "No" whatever the field says.
        Modo modo{.agg = voce.dellUfficio() ? Agg::No : campo.agg};
        // An existing row is judged against what was last sent. A new one has no such value; a
        // detail with its own choice gets the placeholder instead, which makes it listed even when
        // empty.
        if (voce.albo)
            modo.inviato = inviato(voce.nota, campo.inLinea);
        else if (campo.agg == Agg::Si)
            modo.nuovo = elenco.nuovo;
        // On an existing row, an empty value in a field that isn't published may only mean that
        // the service never had it, so it isn't shown as a removal.
        if (voce.albo ? campo.pubblicato || !voce.web->testo(campo.inLinea).isEmpty() : campo.diNuovi)
            c.ConfrontaCampo(dove, etichetta(campo), campo.colonna, voce.web->valore(campo.inLinea), modo);
    }
}

void confronta(Confronto &c, const Elenco &elenco)
{
    const Abbinamento righe(c, elenco.albo, elenco.web, elenco.inLinea, {elenco.chiave}, elenco.quali);
    for (const Abbinamento::Voce &voce : righe.voci)
        confrontaVoce(c, elenco, voce);
    // Counts the register's side from the pairs and the omissions, so rows that the Abbinamento
    // puts in neither don't count. With 2 pairs and 1 omission against 2 items online it compares
    // 3 with 2 and warns; one new item more makes it 3 with 3, and the warning is empty.
    const auto presenti = std::ranges::count_if(righe.voci, [](const auto &voce) { return voce.albo.has_value(); });
    const QString avviso = elenco.cancellazione.avviso(size_t(presenti) + righe.omesse.size(), righe.voci.size());
    for (const Abbinamento::Voce &omessa : righe.omesse) {
        const QString numero = elenco.perChiave ? u" (%1)"_s.arg(omessa.albo->testo(u"chiave")) : QString();
        // The head comes first, described from the register's row, since there is no online one.
        std::vector campi{std::pair{elenco.capo.nome + numero, elenco.descrizione(*omessa.albo)}};
        for (const Campo &campo : elenco.dettagli) {
            if (campo.diTolti)
                campi.emplace_back(campo.nome + numero, testoCodice(campo.colonna, omessa.albo->testo(campo.colonna)));
        }
        // Every omitted row carries the same warning, so it is there whichever of the deletions is
        // accepted.
        c.elimina({.tabella = elenco.tabella, .attuale = omessa.albo, .avviso = avviso}, omessa.nota, campi);
    }
}

// What the member has declared, under the keys of one of the service's lists.
Elenco dichiarati(const Confronto &c, const QString &TipoCombo, const Cancellazione &cancellazione)
{
    // Occupations, activities and self-certifications share this staging table, so the rows and
    // the notes are both narrowed to one TipoCombo. The filter holds its own copy of it because
    // the Elenco outlives this call.
    return {.cancellazione = cancellazione,
            .web = c.sessione.db.tutte(u"SELECT chiave, Valore FROM SorvaneAltriDati WHERE IdAggiornamento = ? "
                                       "AND TipoCombo = ? ORDER BY IDAltriDati"_s,
                                       c.IdAggiornamento, TipoCombo),
            .quali = [TipoCombo](const Valori &riga) { return riga[u"tipocombo"_s] == TipoCombo; },
            .descrizione = [](const Record &riga) { return riga.testo(u"chiave"); }};
}

// A list whose items are their own text.
void confrontaTesti(Confronto &c, Elenco elenco, const QString &tabella, const Campo &capo,
                    const std::vector<Campo> &dettagli = {})
{
    elenco.tabella = tabella;
    elenco.capo = capo;
    elenco.dettagli = dettagli;
    // Names of tables and columns can't be bound as parameters, so they are put into the text;
    // they come from the callers' literals. The alias gives both sides the same key name.
    elenco.albo = c.sessione.db.tutte(
        u"SELECT rowid AS riga, %1 AS chiave, * FROM %2 WHERE cd_matr = ?"_s.arg(capo.colonna, tabella), c.cdMatr);
    // This refers to the parameter "capo", which is sound because confronta runs before the
    // function returns; such an Elenco must not be kept.
    elenco.chiavi = [&](const Abbinamento::Voce &voce) { return Valori{{capo.colonna, voce.web->valore(u"chiave")}}; };
    confronta(c, elenco);
}

// What of the register's list is published, for a json_each.
QString chiaviDi(const std::vector<VoceDichiarata> &pubblicate)
{
    QVariantList chiavi;
    for (const VoceDichiarata &voce : pubblicate)
        chiavi << voce.chiave;
    // Bound to a single parameter, whatever the length of the list.
    return comeElenco(chiavi);
}

// SOLVARIS: entries of tb_altri_dati, DP for occupations and AP for activities.
void confrontaCoppie(Confronto &c, Elenco elenco, const QString &tipo)
{
    const Sessione &sessione = c.sessione;
    const bool diAttivita = tipo == u"AP";
    const QString nome = diAttivita ? u"Attività"_s : u"Occupazione"_s;
    // Loaded once, so that describing an item needs no query; a key without a text is shown as it
    // is.
    QHash<QString, QString> descrizioni;
    for (const VoceDichiarata &voce : diAttivita ? attivita(sessione, {}) : occupazioni(sessione))
        descrizioni.insert(voce.chiave, voce.testo.toString());
    elenco.tabella = u"altri_dati"_s;
    elenco.capo = {.nome = nome, .agg = Agg::Si};
    // The note of a new item isn't listed, because it is written with the keys below. An empty one
    // online counts as a change for activities only.
    elenco.dettagli = {{.nome = nome + u" Note"_s,
                        .colonna = u"ds_note"_s,
                        .inLinea = u"Valore"_s,
                        .diNuovi = false,
                        .pubblicato = diAttivita}};
    // Codes 3 and 12 give the key "3_12", the form that the online rows use and that is split
    // again below.
    elenco.albo = sessione.db.tutte(
        u"SELECT rowid AS riga, cd_base || '_' || cd_dettaglio AS chiave, cd_base || '_' || cd_dettaglio IN "
        "(SELECT value FROM json_each(?)) AS pubblicata, * FROM altri_dati WHERE cd_matr = ? AND tipo = ?"_s,
        chiaviDi(diAttivita ? attivitaDi(sessione, {}, c.cdMatr) : occupazioniDi(sessione, c.cdMatr)), c.cdMatr, tipo);
    // Done before the pairing, so that the note that is compared is also the one that is written.
    for (Record &riga : elenco.web)
        riga.imposta(u"Valore", sessione.schema.taglia(elenco.tabella, u"ds_note", riga.testo(u"Valore")));
    elenco.descrizione = [&](const Record &riga) {
        return descrizioni.value(riga.testo(u"chiave"), riga.testo(u"chiave"));
    };
    elenco.chiavi = [&](const Abbinamento::Voce &voce) -> std::optional<Valori> {
        const auto codici = GetChiaveDoppia(voce.web->testo(u"chiave"));
        if (!codici)
            return std::nullopt;
        Valori valori{{u"tipo"_s, tipo}, {u"cd_base"_s, codici->first}, {u"cd_dettaglio"_s, codici->second}};
        // Left out for an existing row: as a fixed value it would replace the register's note even
        // where that difference is refused.
        if (!voce.albo)
            valori.insert(u"ds_note"_s, testoONull(voce.web->testo(u"Valore")));
        return valori;
    };
    confronta(c, elenco);
}

// DORVALIS: the activities of one type.
void confrontaAltreAttivita(Confronto &c, Elenco elenco)
{
    Database &db = c.sessione.db;
    const QString tipo = VerificaTipoAttivita(c.sessione, c.opzioni);
    elenco.tabella = u"altreattivita"_s;
    // The head has neither a column nor a choice; what the user decides on is the note.
    elenco.capo = {u"Attività"_s};
    elenco.dettagli = {{u"Attività Note"_s, u"ds_descrizione"_s, u"Valore"_s, Agg::Si, true, true}};
    elenco.albo = db.tutte(u"SELECT rowid AS riga, cd_att AS chiave, cd_att IN (SELECT value FROM json_each(?)) AS "
                           "pubblicata, ds_descrizione FROM altreattivita WHERE cd_matr = ? AND tipo_att = ?"_s,
                           chiaviDi(attivitaDi(c.sessione, tipo, c.cdMatr)), c.cdMatr, tipo);
    elenco.nuovo = u"<NUOVO>"_s;
    elenco.descrizione = [&](const Record &riga) {
        const auto attivita =
            db.primaRiga(u"SELECT descrizione_estesa FROM tb_attivita WHERE tipo_att = ? AND cd_att = ?"_s, tipo,
                         riga.intero(u"chiave"));
        // An activity missing from the table still appears in the list, under this text.
        return attivita ? attivita->testo(0) : u"*** attività inesistente ***"_s;
    };
    elenco.chiavi = [&](const Abbinamento::Voce &voce) -> std::optional<Valori> {
        bool numerica = false;
        const int codice = voce.web->testo(u"chiave").toInt(&numerica);
        // "12" becomes 12, while "12a" or an empty key ends in the error of confrontaVoce.
        if (!numerica)
            return std::nullopt;
        // The date of the change and the position in the member's list are fixed values, so they
        // are written on existing rows too, not just on new ones.
        return Valori{{u"tipo_att"_s, tipo},
                      {u"cd_att"_s, codice},
                      {u"dt_att"_s, c.variazione.data(u"DataAggiornamento")},
                      {u"Progressivo"_s, voce.numero.toInt()}};
    };
    confronta(c, elenco);
}

} // namespace

void confrontaTitoli(Confronto &c)
{
    Database &db = c.sessione.db;
    const QString nome = u"Titolo di Studio"_s;
    Elenco elenco{
        .tabella = u"titolo_studio_rag"_s,
        .capo = {nome, u"cd_titolo"_s, u"CdTitolo"_s, Agg::Si},
        .cancellazione = {u"alcun titolo di studio"_s, u"uno o più titoli di studio"_s, u"dei titoli di studio"_s,
                          u"omessi"_s},
        .albo = db.tutte(u"SELECT rowid AS riga, progressivo AS chiave, cd_titolo AS CdTitolo, * FROM "
                         "titolo_studio_rag WHERE cd_matr = ?"_s,
                         c.cdMatr),
        .web = db.tutte(u"SELECT Progressivo AS chiave, * FROM SorvaneTitoloStudio WHERE IdAggiornamento = ? "
                        "ORDER BY 1"_s,
                        c.IdAggiornamento),
        .inLinea = u"SorvaneTitoloStudio"_s,
        .chiave = u"progressivo"_s,
        .descrizione =
            [&](const Record &riga) {
                // The register's query gives cd_titolo the online name as well, so this one lookup
                // serves both sides.
                const auto titolo = db.primaRiga(u"SELECT ds_titolo FROM titolo_studio WHERE cd_titolo = ?"_s,
                                                 riga.intero(u"CdTitolo"));
                return titolo ? titolo->testo(0) : QString(19, u'?');
            },
        .chiavi =
            [](const Abbinamento::Voce &voce) {
                // The progressive number identifies the title, so a different cd_titolo under the
                // same number is a change of that row, not a removal and an addition.
                return Valori{{u"progressivo"_s, voce.web->valore(u"chiave")},
                              {u"cd_titolo"_s, voce.web->valore(u"CdTitolo")}};
            },
        .perChiave = true,
    };
    // The details have no choice of their own and go with the title; only tipo_studio is also
    // shown for a title that was removed.
    for (const auto &[parola, colonna, inLinea] : dettagliTitolo)
        elenco.dettagli.push_back({parola + nome, colonna, inLinea, Agg::SenzaScelta, true, colonna == u"tipo_studio"});
    confronta(c, elenco);
}

void confrontaOccupazioni(Confronto &c)
{
    const Elenco elenco = dichiarati(
        c, comboOccupazioni,
        {u"alcuna occupazione"_s, u"una o più occupazioni dichiarate"_s, u"delle occupazioni"_s, u"eliminate"_s});
    const QString nome = u"Occupazione"_s;
    // SOLVARIS keeps occupations as pairs of codes, while the other editions keep the text itself,
    // in a table and column that depend on the edition.
    if (c.sessione.edizione.e({u"SOLVARIS"}))
        confrontaCoppie(c, elenco, u"DP"_s);
    else if (c.sessione.edizione.e({u"TESSAVORNE"}))
        confrontaTesti(c, elenco, u"dati_professionali_dich"_s, {nome, u"DatiProf"_s, u"chiave"_s, Agg::Si});
    else
        confrontaTesti(c, elenco, u"occupazioni_dichiarate"_s, {nome, u"occupazione"_s, u"chiave"_s, Agg::Si});
}

void confrontaAttivita(Confronto &c)
{
    const bool prevalenti = c.sessione.edizione.e({u"SOLVARIS"});
    // The empty Cancellazione means that no warning goes with the deletions here; omitted rows are
    // still proposed for them.
    if (c.sessione.edizione.e({u"DORVALIS"}))
        return confrontaAltreAttivita(c, dichiarati(c, comboAttivita, {}));
    const Elenco elenco =
        dichiarati(c, comboAttivita,
                   {prevalenti ? u"alcuna attività prevalente"_s : u"alcuna attività specifica"_s,
                    prevalenti ? u"una o più attività prevalente"_s : u"una o più attività specifiche"_s,
                    u"delle attività"_s, u"omesse"_s});
    if (prevalenti)
        return confrontaCoppie(c, elenco, u"AP"_s);
    // The note follows its activity, and is shown for new and removed ones too.
    confrontaTesti(c, elenco, u"attivita_specifiche_dichiarate"_s, {u"Att.Spec."_s, u"attspec"_s, u"chiave"_s, Agg::Si},
                   {{u"Att.Spec. Note"_s, u"ds_note"_s, u"Valore"_s, Agg::SenzaScelta, true, true}});
}

void elencaAutocertificazioni(Confronto &c)
{
    // With no column these entries only inform. The key and its value share the online side, on
    // two lines, and the register's side stays empty.
    for (const Riga &voce :
         c.sessione.db.righe(u"SELECT chiave, Valore FROM SorvaneAltriDati WHERE IdAggiornamento = ? "
                             "AND TipoCombo LIKE 'QPD%' ORDER BY IDAltriDati"_s,
                             c.IdAggiornamento))
        c.elenca({u"Autocertificazione"_s, {}, voce.testo(0) + u"\r\n"_s + voce.testo(1)});
}

} // namespace Sorvane
