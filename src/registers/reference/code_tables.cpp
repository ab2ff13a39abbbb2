/*
 * Describes the simple code tables as data and turns an entry into what a generic list editor
 * needs: captions, key, sort order and a test of whether a row is in use. The texts colonne and
 * usi are small formats that didascalie() and righe() take apart on demand, so a further table of
 * this kind needs an entry in tutte() and no new code. elimina() expects the RigheTabella that
 * righe() made from the same entry. It adds the SQL condition usataSe for tables where usi, a
 * plain list of table.column names, can't tell whether a row is used.
 */
#include "registers/reference/code_tables.h"

#include "registers/common/people/signers.h"

namespace {

// A zero stands for all: the row is the heading of those that have a code there.
const QString dichiarato =
    u"EXISTS (SELECT 1 FROM %1 d WHERE d.tipo = questa.tipo AND questa.cd_base IN (0, d.cd_base) "
    "AND questa.cd_dettaglio IN (0, d.cd_dettaglio))"_s;

// Of a section the last row may not go while somebody is in it, whatever his sector.
const QString settoreUsato =
    u"EXISTS (SELECT 1 FROM Settori_Rag s WHERE s.Sezione = questa.Sezione AND s.Settore = questa.Settore) "
    "OR (SELECT COUNT(*) FROM tb_settori t WHERE t.AppName = questa.AppName AND t.Sezione = questa.Sezione) = 1 "
    "AND EXISTS (SELECT 1 FROM ragioniere r WHERE questa.Sezione IN (r.\"Set\", r.SetBis))"_s;

} // namespace

// The list is built at the first call and lives until the program ends, so callers may keep
// references to its entries, as the lambdas of frmTabelle do. The first call must come after
// static initialisation, because some entries copy the condition strings defined above. The
// position of an entry matters too: frmTabelle uses the index in its drop-down list as the index
// here.
const std::vector<TabellaCodici> &TabellaCodici::tutte()
{
    // In colonne a comma and a space part the columns, so no caption may contain that pair; the
    // first column also gives the sort order. In usi a space parts the names. As an example of
    // dichiarato, a row with tipo 1, cd_base 3 and cd_dettaglio 0 counts as used once a declared
    // row has tipo 1 and cd_base 3, whatever its cd_dettaglio.
    static const std::vector<TabellaCodici> tabelle{
        {u"altri_albi"_s, u"Albi di altri ordini"_s, u"albo=Codice, ds_albo=Albo, ds_titolo=Titolo proposto"_s,
         u"ragioniere.cd_ordine1 ragioniere.cd_ordine2 ragioniere.cd_ordine3 ragioniere.cd_ordine_attuale "
         "simpatizzante.cd_albo"_s},
        {u"tb_altri_dati"_s,
         u"Altri dati dichiarati"_s,
         u"tipo=Tipo, cd_base=Voce, cd_dettaglio=Dettaglio, descr=Descrizione"_s,
         {},
         dichiarato.arg(u"altri_dati"_s)},
        {u"tb_altri_dati2"_s,
         u"Altri dati: questionario"_s,
         u"tipo=Tipo, cd_base=Domanda, cd_dettaglio=Risposta, descr=Descrizione"_s,
         {},
         dichiarato.arg(u"altri_dati2"_s)},
        {u"tb_attivita"_s,
         u"Attività"_s,
         u"tipo_att=Tipo, cd_att=Codice, descrizione=Descrizione, descrizione_estesa=Descrizione estesa"_s,
         {},
         u"EXISTS (SELECT 1 FROM altreattivita a WHERE a.tipo_att = questa.tipo_att AND a.cd_att = questa.cd_att)"_s},
        {u"tb_cariche"_s, u"Cariche del consiglio"_s, u"cd_tip_evento=Codice, ds_tip_evento=Carica"_s,
         u"ragioniere.Carica"_s,
         u"EXISTS (SELECT 1 FROM status_ragioniere s WHERE s.cd_evento = 'CS' "
         "AND s.cd_tip_evento = questa.cd_tip_evento)"_s},
        {u"tb_gruppi"_s, u"Categorie dei gruppi di lavoro"_s, u"cd_codice=Codice, ds_descrizione=Categoria"_s,
         u"gruppi.cd_tipo"_s},
        {u"tb_lauree"_s,
         u"Classi di laurea"_s,
         u"IdLaurea=Numero, codice=Classe, NomeClasse=Nome, Tipo=Tipo"_s,
         {},
         u"EXISTS (SELECT 1 FROM titolo_studio t WHERE t.codice_classe = questa.codice)"_s},
        {u"tb_commissioni"_s, u"Commissioni"_s, u"codice=Codice, descrizione=Commissione"_s},
        {u"italia_comuni"_s, u"Comuni d'Italia"_s,
         u"Comune=Comune, Comune2=Altro nome, Provincia=Prov., Cap=CAP, ISTAT=Codice catastale, DataFine=Valido "
         "fino al"_s},
        {u"tb_comune"_s, u"Comuni della riscossione"_s, u"cd_comune=Codice, ds_comune=Comune, cd_sg_prov=Prov."_s},
        {u"tb_conc_com"_s, u"Comuni delle concessioni"_s, u"cd_concessione=Concessione, cd_comune=Codice comune"_s},
        {u"tb_compenso"_s, u"Compensi della riscossione"_s,
         u"cd_concessione=Concessione, vl_ali_ruoli=Aliquota, ip_min_ruoliEuro=Minimo, ip_max_ruoliEuro=Massimo"_s},
        {u"concessionario"_s, u"Concessionari della riscossione"_s,
         u"cd_concessione=Concessione, ds_concessionario=Concessionario, ds_indirizzo=Indirizzo, cd_cap=CAP, "
         "cd_comune=Codice comune"_s},
        {u"tb_conoscenza_lingue"_s, u"Conoscenza delle lingue"_s, u"codice_grado=Codice, grado_conoscenza=Grado"_s,
         u"lingue_rag.codice_grado"_s},
        {u"tb_lavori"_s, u"Lavori delle parcelle"_s, u"cd_lavoro=Codice, ds_lavoro=Lavoro, descrizione=Descrizione"_s,
         u"parcelle.cd_lavoro"_s},
        {u"tb_lingue"_s, u"Lingue"_s, u"cd_lingua=Codice, lingua=Lingua"_s, u"lingue_rag.cd_lingua"_s},
        {u"tb_mandamenti"_s, u"Mandamenti"_s, u"cd_mandamento=Codice, ds_mandamento=Mandamento"_s,
         u"ragioniere.cd_mandamento"_s},
        {u"natura_ente"_s, u"Natura degli enti"_s, u"cd_ente=Codice, ds_ente=Natura"_s,
         u"collegio_provinciale.cd_natura_ente"_s},
        {u"tb_nazioni"_s, u"Nazioni"_s, u"cd_nazione=Codice, ds_nazione=Nazione"_s,
         u"ragioniere.cd_nazio ragioniere.cd_naz_di_corr ragioniere.cd_naz_con_corr"_s},
        {u"tab_note"_s, u"Note codificate"_s, u"Nota=Codice, ds_nota=Nota"_s, u"ragioniere.cd_commento1"_s},
        {u"occupazioni"_s, u"Occupazioni"_s, u"occupazione=Occupazione"_s, u"occupazioni_dichiarate.occupazione"_s},
        {u"ElencoOrdini"_s, u"Ordini dello stesso tipo"_s,
         u"ID=Codice, Comune=Comune, Ordine=Ordine, Sigla=Sigla, CodTipoOrdine=Tipo, indirizzo=Indirizzo, cap=CAP, "
         "provincia=Prov."_s},
        {u"tb_ordini"_s, u"Ordini per provincia"_s, u"cd_ordine=Codice, ds_ordine=Ordine, cd_sg_prov=Prov."_s,
         u"collegio_provinciale.cd_ordine"_s},
        {u"tb_privacy"_s, u"Profili privacy"_s, u"ID=Codice, Profilo=Profilo"_s, u"privacy.id"_s},
        {u"tb_italia_prov"_s, u"Province"_s, u"cd_sg_prov=Sigla, ds_provincia=Provincia, ds_regione=Regione"_s},
        {u"tb_collegio_setup"_s, u"Registri tenuti"_s, u"nr_albo=Numero, ds_collegio=Registro, fl_default=Proposto"_s,
         u"ragioniere.nr_albo"_s},
        {u"tb_settori"_s,
         u"Sezioni e settori"_s,
         u"AppName=Edizione, Sezione=Sezione, Settore=Settore, Titolo=Titolo professionale, TitoloOnorifico=Titolo "
         "onorifico, NomeSezione=Nome della sezione, NomeSettore=Nome del settore, Descrizione=Descrizione"_s,
         {},
         settoreUsato},
        {u"tb_stato_civile"_s, u"Stato civile"_s, u"cd_stato_civ=Codice, ds_stato_civ=Stato civile"_s,
         u"ragioniere.cd_stato_civ praticante.cd_stato_civ"_s},
        {u"tb_cittadinanze"_s, u"Stati esteri"_s, u"id_cittadinanza=Codice, ds_stato_estero=Stato"_s,
         u"ragioniere.cd_nazione_studio ragioniere.cd_nazione_res"_s},
        {u"strumentazioni"_s, u"Strumentazioni"_s, u"strumentazione=Strumentazione"_s,
         u"strumentazioni_dichiarate.strumentazione"_s},
        {u"tb_pagamento"_s, u"Tipi di pagamento dell'anagrafica"_s, u"cd_tip=Codice, des_pagamento=Pagamento"_s,
         u"ragioniere.cd_tip_pagamento"_s},
        {u"tb_tip_pagamento"_s, u"Tipi di pagamento delle quote"_s,
         u"cd_tip_pagamento=Codice, ds_tip_pagamento=Pagamento, fl_ruolo=A ruolo"_s,
         u"quote_dovute.cd_tip_pagamento quote_pagate.cd_tip_pagamento"_s},
        {u"tb_tip_versamento"_s, u"Tipi di versamento"_s,
         u"cd_tip_versamento=Codice, ds_tip_versamento=Versamento, cd_tip_versamento_rif=Contato come"_s,
         u"quote_dovute.cd_tip_versamento quote_pagate.cd_tip_versamento"_s},
        {u"titolo"_s, u"Titoli onorifici"_s, u"cd_titolo=Codice, titolo=Titolo"_s,
         u"ragioniere.cd_titolo praticante.cd_titolo simpatizzante.cd_titolo"_s},
        {u"tribunale"_s, u"Tribunali"_s,
         u"codice_trib=Codice, ds_tribunale=Tribunale, fl_sez_distaccata=Sezione distaccata"_s,
         u"ragioniere.codice_trib"_s},
        {u"italia_comuni_tribunale"_s, u"Tribunali dei comuni"_s,
         u"Istat=Codice catastale, codice_trib=Codice tribunale"_s},
        {u"zone"_s, u"Zone"_s, u"id=Codice, descr=Zona"_s,
         u"ragioniere.zona_pref1 ragioniere.zona_pref2 ragioniere.zona_pref3"_s},
    };
    return tabelle;
}

// From "cd_tip=Codice, des_pagamento=Pagamento" come the pairs (cd_tip, Codice) and
// (des_pagamento, Pagamento). The order of the text is kept: righe() sorts by the first pair, and
// frmTabelle adds its fields in this order.
std::vector<std::pair<QString, QString>> TabellaCodici::didascalie() const
{
    std::vector<std::pair<QString, QString>> didascalie;
    for (const QString &colonna : colonne.split(u", "_s))
        didascalie.emplace_back(colonna.section(u'=', 0, 0), colonna.section(u'=', 1));
    return didascalie;
}

// The key comes from the schema and not from the entry, so the two can't disagree. The schema must
// know the table, since the result of the lookup is used without a test.
RigheTabella TabellaCodici::righe(const Schema &schema) const
{
    std::vector<ColonnaSchema> chiave;
    std::ranges::copy_if(schema.tabella(nome)->colonne, std::back_inserter(chiave), &ColonnaSchema::chiave);
    // A single integer column is the one kind of key that can be drawn. With a text key, or a key
    // of two columns, numero stays empty and frmTabelle makes the user fill in the key columns.
    const bool numerata = chiave.size() == 1 && chiave.front().tipo == TipoColonna::Intero;
    // SkipEmptyParts turns an empty usi into an empty list; a plain split would give a list with
    // one empty name in it.
    return {.nome = nome,
            .ordine = identificatore(didascalie().front().first),
            .numero = numerata ? chiave.front().nome : QString(),
            .duplicato = u"Il codice è già presente in archivio !"_s,
            .usi = usi.split(u' ', Qt::SkipEmptyParts)};
}

// Check and deletion share one transaction, so both see the same state of the tables. The record
// must carry the rowid under the name "riga", because the condition is tested on that row alone.
void TabellaCodici::elimina(Database &db, const RigheTabella &righe, const Record &riga) const
{
    Transazione transazione(db);
    // Without usataSe no query is run, as empty parentheses would not be valid SQL. The
    // parentheses around %2 are needed because settoreUsato contains an OR, which would otherwise
    // escape the rowid test. For a section with two rows the count is 2, so a row is held only by
    // people in its own sector; with one row left, anybody in the section holds it.
    esigi(usataSe.isEmpty()
              || !db.esiste(u"SELECT 1 FROM %1 questa WHERE rowid = ? AND (%2)"_s.arg(identificatore(nome), usataSe),
                            riga.valore(u"riga")),
          righe.inUso);
    righe.elimina(db, riga);
    transazione.conferma();
}

// Applies to the names in tb_cariche and lets every other table and column through. It needs the
// row as it was before the change, with the new values apart in cambiati.
void TabellaCodici::esigiRinominabile(const Record &riga, const QVariantMap &cambiati) const
{
    const QString carica = u"ds_tip_evento"_s;
    if (nome != u"tb_cariche" || !cambiati.contains(carica))
        return;
    // An office that no signer is tied to may be renamed freely. Otherwise the new name must lead
    // conCarica() to the very same signer: if it finds none, or a different one, the change is
    // refused and the message is tied to the column of the name.
    const Firmatario *firma = Firmatario::conCarica(riga.testo(carica));
    esigi(!firma || firma == Firmatario::conCarica(cambiati[carica].toString()),
          u"Chi ricopre questa carica firma le lettere: la carica non può cambiare nome."_s, carica);
}
