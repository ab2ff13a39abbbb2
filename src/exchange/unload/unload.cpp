/*
 * Carries out plans: it reads the columns of the chosen persons and passes the rows to a
 * Scrittore. Columns with the same origin share a query, a Passata. Persons are handled in
 * batches, whose cells are gathered in memory by key and then written in the order of the plan's
 * keys. Several plans go into one file, and concludi() is called after the last of them, so a stop
 * or an error leaves the file unfinished.
 */
#include "exchange/unload/unload.h"

namespace Scarico {
namespace {

// Limits what is held in memory and sets how often progress is told: 1200 persons make batches of
// 500, 500 and 200.
constexpr qsizetype personePerLotto = 500;

// One query, and the columns that it fills.
struct Passata
{
    Origine origine;
    // Indexes into Piano::dati, in the order in which the query selects them.
    QList<qsizetype> colonne = {};
    QString spunte = {}; // or the expression of Yes/No columns, and the column for each of its values
    QHash<QString, qsizetype> colonnaDi = {};
};

using Lotto = std::unordered_map<int, QVariantList>;

std::vector<Passata> passatePerOrigine(const Piano &piano)
{
    std::vector<Passata> passate;
    for (qsizetype i = 0; i < piano.dati.size(); ++i) {
        // A column without its own origin is read from the person's.
        const Origine &origine = piano.dati[i].origine.da.isEmpty() ? piano.persona : piano.dati[i].origine;
        auto sua = std::ranges::find(passate, origine, &Passata::origine);
        if (sua == passate.end())
            sua = passate.insert(sua, {origine});
        sua->colonne << i;
    }
    return passate;
}

// One Yes/No column for each value that anybody in the register has, as far as there is room.
void EsportaTabellaPivot(Database &db, Piano &piano, std::vector<Passata> &passate)
{
    // Walks a copy, because the loop body appends to piano.dati.
    for (const Dato &dato : Dati(piano.dati)) {
        if (dato.spunte.isEmpty())
            continue;
        Passata &passata = passate.emplace_back(Passata{.origine = dato.origine, .spunte = dato.spunte});
        // upper() joins spellings that differ in case: "Uno" and "UNO" share the column UNO. Blank
        // values get no column.
        const QString sql = u"SELECT DISTINCT upper(voce) FROM (SELECT DISTINCT %1 AS voce FROM %2 WHERE %3) "
                            "WHERE trim(voce) <> '' ORDER BY 1"_s.arg(dato.spunte, dato.origine.da, dato.origine.dove);
        for (const Riga &riga : db.righe(sql)) {
            if (piano.dati.size() == colonneMassime) {
                piano.avvisi
                    << u"EsportaTabellaPivot: è stato raggiunto il numero di campi massimo per l'esportazione!"_s;
                return;
            }
            // The current size is the index that the column appended next will have. The map keeps
            // the value itself as its key, even when nomeLibero() gives the column another name.
            passata.colonnaDi.insert(riga.testo(0), piano.dati.size());
            piano.dati << Dato{piano.nomeLibero(riga.testo(0)), Tipo::Spunta, {}};
        }
    }
}

Condizione interrogazione(const Passata &passata, const Dati &dati)
{
    const Origine &origine = passata.origine;
    // The keys travel as one JSON array, so the SQL has the same placeholders whatever the size of
    // the batch. That parameter comes first, followed by those of the columns in their order, and
    // callers have to pass them so. The key is column 0 of the result.
    Condizione sql{u"WITH scelti AS (SELECT value FROM json_each(?)) SELECT "_s + origine.chiave};
    for (const qsizetype i : passata.colonne)
        sql += {u", "_s + dati[i].valore, dati[i].parametri};
    if (!passata.spunte.isEmpty())
        sql.testo += u", upper(%1)"_s.arg(passata.spunte);
    // The brackets are needed because the condition may contain an OR, which would otherwise let
    // in persons outside the batch.
    sql.testo += u" FROM %1 WHERE %2 IN scelti AND (%3)"_s.arg(origine.da, origine.chiave, origine.dove);
    if (!origine.ordine.isEmpty())
        sql.testo += u" ORDER BY "_s + origine.ordine;
    return sql;
}

void raccogli(const Dato &dato, QVariant &cella, QVariant letto)
{
    // UltimaRiga overwrites even with NULL. Otherwise the first value that is not NULL stays, and
    // Elenco appends the later ones: A, NULL and B with "-" as separatore give A-B.
    if (dato.raccolta == Dato::UltimaRiga || cella.isNull())
        cella = std::move(letto);
    else if (dato.raccolta == Dato::Elenco && !letto.isNull())
        cella = QString(cella.toString() + dato.separatore + letto.toString());
}

void leggi(Database &db, const Passata &passata, const Dati &dati, const QString &scelti, Lotto &lotto)
{
    const Condizione sql = interrogazione(passata, dati);
    for (const Riga &riga : db.righe(sql.testo, scelti, sql.valori)) {
        // The key is certain to be there, because the query returns just keys of this batch, for
        // which leggiLotto() has made the rows.
        QVariantList &celle = lotto.at(riga.intero(0));
        // Raised before use, so reading starts at 1, after the key.
        int posizione = 0;
        for (const qsizetype i : passata.colonne)
            raccogli(dati[i], celle[i], riga.valore(++posizione));
        if (passata.spunte.isEmpty())
            continue;
        // Position 1 holds the value because passes with spunte have no ordinary columns. A value
        // that got no column, for lack of room, gives -1 and is passed over.
        if (const qsizetype i = passata.colonnaDi.value(riga.testo(1), -1); i >= 0)
            celle[i] = 1;
    }
}

Lotto leggiLotto(Database &db, const std::vector<Passata> &passate, const Dati &dati, const QList<int> &chiavi)
{
    QVariantList vuota;
    // Yes/No cells start at 0, so a person for whom no row is found reads as No instead of empty.
    for (const Dato &dato : dati)
        vuota << (dato.tipo == Tipo::Spunta ? QVariant(0) : QVariant());
    Lotto lotto;
    for (const int chiave : chiavi)
        lotto.emplace(chiave, vuota);
    const QString scelti = comeElenco(QVariantList(chiavi.begin(), chiavi.end()));
    for (const Passata &passata : passate)
        leggi(db, passata, dati, scelti, lotto);
    // Runs after the passes, when the cells are complete, and once for each distinct key, also for
    // persons without rows.
    for (qsizetype i = 0; i < dati.size(); ++i) {
        if (!dati[i].ritocco)
            continue;
        for (auto &[chiave, celle] : lotto)
            celle[i] = dati[i].ritocco(chiave, celle[i]);
    }
    return lotto;
}

QList<QVariantList> righePersone(Database &db, const std::vector<Passata> &passate, const Dati &dati,
                                 const QList<int> &chiavi)
{
    const Lotto lotto = leggiLotto(db, passate, dati, chiavi);
    QList<QVariantList> righe;
    // Follows the keys, not the map, which has no order and holds a repeated key once: 7, 9, 7
    // give three rows.
    for (const int chiave : chiavi)
        righe << lotto.at(chiave);
    return righe;
}

QList<QVariantList> righeDettaglio(Database &db, const Passata &passata, const Dati &dati, const QList<int> &chiavi)
{
    const Condizione sql = interrogazione(passata, dati);
    QHash<int, QList<QVariantList>> perChiave;
    // Each row of the query stays a row of the file, without the key in front. Neither raccolta
    // nor ritocco is applied here.
    for (const Riga &riga : db.righe(sql.testo, comeElenco(QVariantList(chiavi.begin(), chiavi.end())), sql.valori))
        perChiave[riga.intero(0)] << Record(riga).valori().mid(1);
    QList<QVariantList> righe;
    for (const int chiave : chiavi)
        righe << perChiave.value(chiave);
    return righe;
}

// "prosegui" is told how many more persons are done; False when it stopped the work.
bool scriviTabella(Database &db, Piano &piano, Scrittore &scrittore, const std::function<bool(int)> &prosegui)
{
    esigi(!piano.dati.isEmpty(), u"I dati scelti non danno alcuna colonna da scaricare."_s, {}, Icona::Informazione);
    // Checked before the pivot, which stops by itself on reaching the same limit.
    esigi(piano.dati.size() <= colonneMassime,
          u"I dati scelti danno %1 colonne: il massimo è %2."_s.arg(piano.dati.size()).arg(colonneMassime));
    std::vector<Passata> passate = passatePerOrigine(piano);
    // Has to come before tabella(), since it adds columns to the plan.
    EsportaTabellaPivot(db, piano, passate);

    scrittore.tabella(piano.tabella, piano.dati);
    qsizetype scritte = 0;
    for (qsizetype prima = 0; prima < piano.chiavi.size(); prima += personePerLotto) {
        const QList<int> chiavi = piano.chiavi.mid(prima, personePerLotto);
        // Detail reads the first pass alone, so the columns of such a plan need a common origin.
        // There is a first pass because the plan has at least one column.
        const QList<QVariantList> righe = piano.dettaglio ? righeDettaglio(db, passate.front(), piano.dati, chiavi)
                                                          : righePersone(db, passate, piano.dati, chiavi);
        scritte += righe.size();
        // Comes before the batch is written, so the rows handed to the writer do not exceed the
        // limit.
        esigi(scritte <= piano.righeMassime,
              u"%1 supera le %2 righe che il file può contenere."_s.arg(piano.tabella).arg(piano.righeMassime));
        for (const QVariantList &riga : righe)
            scrittore.riga(riga);
        if (!prosegui(int(chiavi.size())))
            return false;
    }
    return true;
}

} // namespace

bool Piano::ha(const QString &colonna) const
{
    // Ignores case, as SQLite does with column names.
    return std::ranges::any_of(dati,
                               [&](const Dato &dato) { return dato.nome.compare(colonna, Qt::CaseInsensitive) == 0; });
}

QString Piano::nomeLibero(const QString &nome) const
{
    QString libero = nome;
    // With EMail and EMail 2 taken, EMail becomes EMail 3.
    for (int numero = 2; ha(libero); ++numero)
        libero = nome + u' ' + QString::number(numero);
    return libero;
}

std::optional<QStringList> esegui(Database &db, Piano piano, const Destinazione &destinazione,
                                  const Progresso &progresso)
{
    return eseguiInsieme(db, {std::move(piano)}, destinazione, progresso);
}

std::optional<QStringList> eseguiInsieme(Database &db, QList<Piano> piani, const Destinazione &destinazione,
                                         const Progresso &progresso)
{
    int tutte = 0;
    for (const Piano &piano : std::as_const(piani))
        tutte += int(piano.chiavi.size());
    int fatte = 0;
    // The count runs on over all the plans, so the progress does not start again with each table.
    // Without a progresso the work cannot be stopped.
    const auto prosegui = [&](int altre) { return !progresso || progresso(fatte += altre, tutte); };

    const auto scrittore = Scrittore::apri(destinazione);
    QStringList avvisi;
    for (Piano &piano : piani) {
        // Leaves without concludi(), and the empty optional tells the caller that the work was
        // stopped, as opposed to an empty list of notices.
        if (!scriviTabella(db, piano, *scrittore, prosegui))
            return {};
        avvisi << piano.avvisi;
    }
    scrittore->concludi();
    return avvisi;
}

Rifiuto erroreIn(QStringView procedura, const ErroreDatabase &errore, bool aCapo)
{
    // With aCapo the description starts on a new line after the number; the procedure's name is
    // passed on as the title.
    return Rifiuto(
        u"Errore %1: %2%3"_s.arg(QString::number(errore.numero()), aCapo ? u"\n"_s : QString(), errore.descrizione()),
        {}, Icona::Errore, procedura.toString());
}

} // namespace Scarico
