/*
 * Brings the tables of a register to the structure described in the reference database.
 * Allineamento reads the rows meant for all or for this application, and works in a fixed order:
 * tables and fields, fields to remove, indexes, relations, since the later ones rest on fields
 * that the earlier ones make. What already agrees is left alone; otherwise the table's Struttura
 * is changed in memory and the table rewritten from it. Each index and relation reads the
 * structure afresh, because the step before may have rewritten the table.
 */
#include "update/schema/synchronisation.h"

#include "update/schema/table_structure.h"

namespace Aggiornamento {

namespace {

// Left out of tables, indexes and relations when the work is not conSorvane; see daTrattare.
const QStringList tabelleSorvane{u"SorvaneAltriDati"_s, u"SorvaneAnagrafica"_s, u"SorvaneFoto"_s,
                                 u"SorvaneIndirizzo"_s, u"SorvanePrivacy"_s,    u"SorvaneTitoloStudio"_s};

class Allineamento
{
public:
    explicit Allineamento(const Lavoro &lavoro)
        : m_lavoro(lavoro), m_db(lavoro.db), m_log(lavoro.riepilogo), m_sorvane(lavoro.conSorvane())
    {
    }
    void esegui();

private:
    std::vector<Record> descritte(const QString &tabella, const Condizione &dove = {}) const;
    bool daTrattare(const QString &tabella) const;
    void creaTabella(const QString &nome, const std::vector<Record> &righe);
    void allineaCampi(const QString &nome, const std::vector<Record> &righe);
    void aggiungiCampo(Struttura &tabella, const Record &riga);
    void modificaCampo(Struttura &tabella, const ColonnaSchema &voluta);
    void togliCampo(const QString &tabella, const QString &campo);
    void allineaIndice(const Record &riga);
    void allineaRelazione(const Record &riga);

    const Lavoro &m_lavoro;
    Database &m_db;
    const Riepilogo &m_log;
    const bool m_sorvane;
};

ColonnaSchema colonnaDi(const Record &riga)
{
    QString predefinito = riga.testo(u"DefaultValue");
    // A default kept as "N" becomes N, and Definizione::di puts the SQL quotes on later. The size
    // test leaves a lone quote as it is.
    if (predefinito.size() > 1 && predefinito.startsWith(u'"') && predefinito.endsWith(u'"'))
        predefinito = predefinito.mid(1).chopped(1);
    return {.nome = riga.testo(u"Campo"),
            .tipo = tipoDelCodice(riga.intero(u"tipo"), riga.intero(u"Attributi")),
            .obbligatoria = riga.vero(u"Required"),
            .predefinito = predefinito};
}

bool daRifare(const Definizione &presente, const Definizione &voluta)
{
    // A default that the table has and the release doesn't ask for is no reason to rebuild. Nor is
    // a difference in NOT NULL on a counter, whose definition never carries it.
    return presente.tipo != voluta.tipo
           || (!voluta.predefinito.isEmpty() && !stessoNome(presente.predefinito, voluta.predefinito))
           || (!voluta.contatore && presente.obbligatoria != voluta.obbligatoria);
}

// The engine takes any value into any column. In the condition, %1 is the column.
QString nonConvertito(TipoColonna tipo)
{
    switch (tipo) {
    case TipoColonna::Testo:
    case TipoColonna::Memo: return u"typeof(%1) = 'blob'"_s;
    // The caller also asks for IS NOT NULL, so this finds nothing: a binary column takes any
    // value.
    case TipoColonna::Binario: return u"%1 IS NULL"_s;
    case TipoColonna::Reale: return u"typeof(%1) <> 'real'"_s;
    case TipoColonna::Data:
    // The modifier makes SQLite work the day out again: 30 February turns into a day of March and
    // no longer equals its own first ten characters. Text that is no date gives NULL, which IS NOT
    // reports as different.
    case TipoColonna::DataOra: return u"date(%1, '+0 days') IS NOT substr(%1, 1, 10)"_s;
    default: return u"typeof(%1) <> 'integer'"_s;
    }
}

// For a column of whole numbers: decimals are rounded, a half to the even number. %1 is the column, %2 any other value.
const QString interi = u"CASE WHEN typeof(%1) <> 'real' THEN %2 WHEN abs(%1 - round(%1)) = 0.5 THEN 2 * round(%1 / 2) "
                       "ELSE round(%1) END"_s;

[[noreturn]] void senzaCampi(const QString &nome)
{
    throw ErroreDatabase(3264, u"Nessun campo definito per '%1'."_s.arg(nome));
}

void Allineamento::esegui()
{
    QMap<QString, std::vector<Record>> tabelle;
    // Grouped by the name in small letters, so that rows which write a table in different capitals
    // still describe one table.
    for (const Record &riga : descritte(u"CampiTabella"_s))
        tabelle[riga.testo(u"Tabella").toLower()].push_back(riga);
    for (std::vector<Record> &righe : tabelle) {
        // Fields must come in ascending position: aggiungiCampo puts each at its index, which is
        // right only when those before it are already there. The stable sort keeps the order of
        // the rows for equal positions.
        std::ranges::stable_sort(righe, {}, [](const Record &riga) { return riga.intero(u"OrdinalPosition"); });
        const QString nome = righe.front().testo(u"Tabella");
        if (daTrattare(nome))
            m_db.esisteTabella(nome) ? allineaCampi(nome, righe) : creaTabella(nome, righe);
    }
    // Not filtered by daTrattare: togliCampo passes over a field that the register doesn't have.
    for (const Record &riga : descritte(u"CampiDaEliminare"_s))
        togliCampo(riga.testo(u"Tabella"), riga.testo(u"Campo"));
    for (const Record &riga : descritte(u"Indici"_s)) {
        if (daTrattare(riga.testo(u"Tabella")))
            allineaIndice(riga);
    }
    for (const Record &riga : descritte(u"Relazioni"_s)) {
        // Relations that carry attribute 2 are described but not made: 258 & 2 gives 2, and the
        // row is skipped.
        if (daTrattare(riga.testo(u"Table")) && !(riga.intero(u"Attributi") & NonImposta))
            allineaRelazione(riga);
    }
}

std::vector<Record> Allineamento::descritte(const QString &tabella, const Condizione &dove) const
{
    // The application's value comes first, then those of the added condition, in the order of
    // their question marks. The order by rowid matters as well: fields of an index and pairs of a
    // relation are taken in the order in which they were written.
    const Condizione sue = Condizione{u"Ravi IN ('Tutti', ?)"_s, {m_lavoro.applicazione}} + eAnche(dove);
    return m_lavoro.riferimento.tutte(u"SELECT * FROM %1 WHERE %2 ORDER BY rowid"_s.arg(tabella, sue.testo),
                                      sue.valori);
}

bool Allineamento::daTrattare(const QString &tabella) const
{
    return m_sorvane || !tabelleSorvane.contains(tabella, Qt::CaseInsensitive);
}

void Allineamento::creaTabella(const QString &nome, const std::vector<Record> &righe)
{
    m_log.riga(u"Tabella %1 in creazione"_s.arg(nome));
    Struttura nuova{nome};
    for (const Record &riga : righe) {
        m_log.riga(u"- campo %1 in creazione..."_s.arg(riga.testo(u"Campo")));
        nuova.colonne.push_back(Definizione::di(colonnaDi(riga)));
        m_log.segue(u"fatto."_s);
    }
    // Only the columns are made here, with the key of a counter. Other keys, indexes and relations
    // follow in the later passes of esegui.
    nuova.crea(m_db);
    m_log.riga(u"Tabella %1 inserita."_s.arg(nome));
}

void Allineamento::allineaCampi(const QString &nome, const std::vector<Record> &righe)
{
    // Read once for all the fields: aggiungiCampo and modificaCampo change this same object, so
    // the next field sees the table as it has become.
    Struttura tabella = Struttura::leggi(m_db, nome);
    for (const Record &riga : righe) {
        const ColonnaSchema voluta = colonnaDi(riga);
        const QString campo = u"Tabella %1- campo %2"_s.arg(nome, voluta.nome);
        if (const Definizione *presente = tabella.colonna(voluta.nome); !presente) {
            m_log.riga(campo + u" in creazione..."_s);
            aggiungiCampo(tabella, riga);
            m_log.segue(u"fatto."_s);
        } else if (daRifare(*presente, Definizione::di(voluta))) {
            m_log.riga(campo + u" in modifica"_s);
            modificaCampo(tabella, voluta);
            m_log.riga(campo + u" fatto."_s);
        }
    }
}

// At its own place, not at the end: some statements give their values by position.
void Allineamento::aggiungiCampo(Struttura &tabella, const Record &riga)
{
    const Definizione nuova = Definizione::di(colonnaDi(riga));
    // Held within the table: position 7 in a table of 4 columns becomes 4, the end.
    const int posto = std::clamp(riga.intero(u"OrdinalPosition"), 0, int(tabella.colonne.size()));
    tabella.colonne.insert(tabella.colonne.begin() + posto, nuova);
    // Rows already there get NULL in the new column, even if it has a default. The exceptions are
    // a required column, which could not hold NULL, a counter, and a default that the release
    // wants given to old rows too.
    if (nuova.obbligatoria || nuova.contatore || riga.vero(u"UpdateDefaultValue"))
        tabella.riscrivi(m_db);
    else
        tabella.riscrivi(m_db, {{nuova.nome, u"NULL"_s}});
}

void Allineamento::modificaCampo(Struttura &tabella, const ColonnaSchema &voluta)
{
    const Definizione nuova = Definizione::di(voluta);
    // Puts the new definition in the structure and compares the type of the old one with it, in
    // one step. From here the structure is ahead of the table until riscrivi.
    const bool altroTipo = std::exchange(*tabella.colonna(voluta.nome), nuova).tipo != nuova.tipo;
    const QString campo = identificatore(nuova.nome);
    QString valore = campo;
    // Empty text has no meaning in a column that isn't text, and would fail the check below; it
    // becomes NULL.
    if (altroTipo && voluta.tipo != TipoColonna::Testo && voluta.tipo != TipoColonna::Memo)
        valore = u"NULLIF(%1, '')"_s.arg(campo);
    // 2.5 is 0.5 away from round(2.5) = 3, so it gives 2 * round(1.25) = 2; 3.5 gives 2 *
    // round(1.75) = 4, and 2.7 simply 3. Values that aren't real keep the expression built so far.
    if (altroTipo && voluta.tipo == TipoColonna::Intero)
        valore = interi.arg(campo, valore);
    // Comes last, around the other conversions, so that the NULLs they produce get the default as
    // well; NOT NULL would refuse them.
    if (nuova.obbligatoria && !nuova.predefinito.isEmpty())
        valore = u"COALESCE(%1, %2)"_s.arg(valore, nuova.predefinito);

    // Rewriting and check belong together: a value that didn't convert throws before the commit,
    // and the rewriting is given up.
    Transazione transazione(m_db);
    tabella.riscrivi(m_db, {{nuova.nome, valore}});
    if (altroTipo) {
        // Looked for after the rewriting, because the engine converts what it can while storing
        // and keeps the rest as it was. One offending value is enough; the message shows its first
        // 50 characters.
        const QVariant errato = m_db.valore(u"SELECT %1 FROM %2 WHERE %1 IS NOT NULL AND %3"_s.arg(
            campo, identificatore(tabella.nome), nonConvertito(voluta.tipo).arg(campo)));
        if (!errato.isNull()) {
            throw ErroreDatabase(3421, u"Errore di conversione del tipo di dati: il campo %1 della tabella %2 "
                                       "contiene '%3'."_s.arg(nuova.nome, tabella.nome, errato.toString().left(50)));
        }
    }
    transazione.conferma();
}

void Allineamento::togliCampo(const QString &tabella, const QString &campo)
{
    if (!m_db.esisteColonna(tabella, campo))
        return;
    m_log.riga(u"Tabella %1- campo %2 in eliminazione..."_s.arg(tabella, campo));
    eliminaCampo(m_db, tabella, campo);
    m_log.segue(u"fatto."_s);
}

void Allineamento::allineaIndice(const Record &riga)
{
    Struttura tabella = Struttura::leggi(m_db, riga.testo(u"Tabella"));
    indice voluto{riga.testo(u"Indice"), riga.vero(u"Primary"), riga.vero(u"Unique"), riga.vero(u"IgnoreNulls")};
    // Only the descending flag is kept of a field's attributes, since come() compares them whole
    // and another bit would make equal indexes differ.
    for (const Record &campo :
         descritte(u"CampiIndice"_s, {u"Tabella = ? AND Indice = ?"_s, {tabella.nome, voluto.Name}}))
        voluto.campi.push_back({campo.testo(u"Campo"), {}, campo.intero(u"Attributi") & Decrescente});
    if (voluto.campi.empty())
        senzaCampi(voluto.Name);

    const auto presente = std::ranges::find_if(tabella.indici, [&](const indice &suo) {
        // The primary key is found by its role and not by its name, which the engine doesn't keep;
        // the others are found by name.
        return voluto.Primary ? suo.Primary : stessoNome(suo.Name, voluto.Name);
    });
    if (presente != tabella.indici.end() && presente->come(voluto))
        return;
    const QString quale = u" indice %1 nella tabella %2..."_s.arg(voluto.Name, tabella.nome);
    Transazione transazione(m_db);
    if (presente != tabella.indici.end()) {
        m_log.riga(u"Cancello"_s + quale);
        // A primary key is part of the table and goes with the rewriting below; another index is
        // dropped by itself. The drop needs the name, so it comes before the erase that makes
        // presente invalid.
        if (!voluto.Primary)
            m_db.esegui(u"DROP INDEX "_s + identificatore(presente->Name));
        tabella.indici.erase(presente);
        m_log.segue(u"fatto"_s);
    }
    m_log.riga(u"Creo"_s + quale);
    // A new key means rewriting the whole table, while another index is simply added to the table
    // as it stands.
    if (voluto.Primary) {
        // A counter is its table's key, and stops being one when the key is another.
        for (Definizione &colonna : tabella.colonne)
            colonna.contatore &= voluto.campi == campi{{colonna.nome}};
        tabella.indici.push_back(voluto);
        tabella.riscrivi(m_db);
    } else {
        tabella.creaIndice(m_db, voluto);
    }
    transazione.conferma();
    m_log.segue(u"fatto"_s);
}

void Allineamento::allineaRelazione(const Record &riga)
{
    const QString nome = riga.testo(u"Relazione");
    Struttura tabella = Struttura::leggi(m_db, riga.testo(u"ForeignTable"));
    // Both names are taken from the structures read from the register and not from the row, which
    // may write them in other capitals.
    relazione voluta{Struttura::leggi(m_db, riga.testo(u"Table")).nome, tabella.nome, riga.intero(u"Attributi")};
    for (const Record &coppia : descritte(u"CampiRelazione"_s, {u"Relazione = ?"_s, {nome}}))
        voluta.campi.push_back({coppia.testo(u"Campo"), coppia.testo(u"ForeignName")});
    if (voluta.campi.empty())
        senzaCampi(nome);
    if (std::ranges::any_of(tabella.relazioni, [&](const relazione &sua) { return sua.come(voluta); }))
        return;

    // The engine keeps no name: a relation is known by the field that it starts from.
    const auto presente = std::ranges::find_if(tabella.relazioni, [&](const relazione &sua) {
        // Starting from the same field isn't enough: the relation must also point at the same
        // table or have as many fields. A relation of two fields to another table thus stays
        // beside a new one of a single field.
        return stessoNome(sua.campi.front().ForeignName, voluta.campi.front().ForeignName)
               && (stessoNome(sua.Table, voluta.Table) || sua.campi.size() == voluta.campi.size());
    });
    if (presente != tabella.relazioni.end()) {
        m_log.riga(u"Cancello relazione %1..."_s.arg(nome));
        // Removed only from the structure. The one riscrivi below takes the old relation away and
        // brings the new one in together.
        tabella.relazioni.erase(presente);
        m_log.segue(u"fatto"_s);
    }
    m_log.riga(u"Creo relazione %1..."_s.arg(nome));
    tabella.relazioni.push_back(voluta);
    tabella.riscrivi(m_db);
    m_log.segue(u"fatto"_s);
}

} // namespace

void allineaSchema(const Lavoro &lavoro)
{
    Allineamento(lavoro).esegui();
}

// Must run before allineaSchema, which would otherwise add a described short name as a new column,
// without the values under the long one. A table that doesn't exist has none of the fields, so
// nothing is done and the result is false.
bool AccorciaNomiCampi(const Lavoro &lavoro, const QString &tabella)
{
    Database &db = lavoro.db;
    for (const auto &[lungo, breve] : {std::pair{u"ds_regione_certificatore_energetico"_s, u"ds_reg_cert_energetico"_s},
                                       {u"ds_regione_certificatore_acustico"_s, u"ds_reg_cert_acustico"_s},
                                       {u"ds_regione_certificatore_energetico2"_s, u"ds_reg_cert_energetico2"_s},
                                       {u"CompagniaAssicurazioneProfessionale"_s, u"CompagniaAssicurazione"_s}}) {
        if (!db.esisteColonna(tabella, lungo))
            continue;
        lavoro.riepilogo.riga(u"Tabella %1 - campo %2 in modifica"_s.arg(tabella, lungo));
        // With both names present a renaming would clash: the long field is removed, and the short
        // one keeps its own values.
        if (db.esisteColonna(tabella, breve))
            eliminaCampo(db, tabella, lungo);
        else
            db.esegui(u"ALTER TABLE %1 RENAME COLUMN %2 TO %3"_s.arg(identificatore(tabella), lungo, breve));
    }
    return db.esisteTabella(tabella);
}

} // namespace Aggiornamento
