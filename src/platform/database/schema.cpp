/*
 * Reads a description of tables, one item to a line, and turns it into SQL. In Schema::leggi a
 * table line opens a table, and the reference and column lines after it add to the table opened
 * last; a column line can also start or extend an index. Errors found in a line are thrown without
 * their place and get path and line number in leggi. The finished Schema looks up tables and
 * columns without regard to case, and crea runs the CREATE statements of its tables in one
 * transaction.
 */
#include "platform/database/schema.h"

#include "platform/database/database.h"

namespace {

struct ErroreSchema : std::runtime_error
{
    ErroreSchema(const QString &percorso, int riga, const QString &motivo)
        : std::runtime_error(u"%1, riga %2: %3"_s.arg(percorso).arg(riga).arg(motivo).toStdString())
    {
    }
};

// Splits a line into words; a word between double quotes may hold blanks.
QStringList parole(const QString &riga)
{
    // The quoted forms are tried first. A quote that is not closed falls to the last branch and
    // stays part of its word.
    static const QRegularExpression parola(u"\"([^\"]*)\"|'([^']*)'|(\\S+)"_s);
    QStringList risultato;
    for (auto trovate = parola.globalMatch(riga); trovate.hasNext();) {
        const auto trovata = trovate.next();
        // One of the three groups takes part in a match, so the last one captured is the word
        // without its quotes.
        risultato << trovata.captured(trovata.lastCapturedIndex());
    }
    return risultato;
}

const QHash<QString, TipoColonna> tipi{
    {u"text"_s, TipoColonna::Testo},     {u"memo"_s, TipoColonna::Memo},        {u"integer"_s, TipoColonna::Intero},
    {u"double"_s, TipoColonna::Reale},   {u"currency"_s, TipoColonna::Euro},    {u"boolean"_s, TipoColonna::Logico},
    {u"date"_s, TipoColonna::Data},      {u"datetime"_s, TipoColonna::DataOra}, {u"counter"_s, TipoColonna::Contatore},
    {u"binary"_s, TipoColonna::Binario},
};

// The words are the name, the type with an optional size, then the keywords in any order. An index
// is added to tabella at once, while the column itself is returned for the caller to add.
ColonnaSchema leggiColonna(QStringList parti, const QString &descrizione, TabellaSchema &tabella)
{
    ColonnaSchema colonna{.nome = parti.takeFirst(), .descrizione = descrizione};
    const QString tipo = parti.isEmpty() ? QString() : parti.takeFirst();
    // For "text(40)" this is 4: the type is the first 4 characters, and "40)" without its last
    // character is the size. Without a parenthesis it is -1, and left(-1) gives the whole word.
    const qsizetype parentesi = tipo.indexOf(u'(');
    const auto trovato = tipi.constFind(tipo.left(parentesi));
    if (trovato == tipi.cend())
        throw Errore(u"tipo sconosciuto '%1'"_s.arg(tipo));
    colonna.tipo = *trovato;
    if (parentesi > 0)
        colonna.dimensione = tipo.mid(parentesi + 1).chopped(1).toInt();

    const auto seguente = [&parti] {
        if (parti.isEmpty())
            throw Errore(u"manca una parola in fondo alla riga"_s);
        return parti.takeFirst();
    };
    while (!parti.isEmpty()) {
        const QString parola = parti.takeFirst();
        if (parola == u"not") {
            // Takes the second word of "not null", which would otherwise be refused as an unknown
            // keyword.
            seguente();
            colonna.obbligatoria = true;
        } else if (parola == u"default") {
            colonna.predefinito = seguente();
        } else if (parola == u"key") {
            colonna.chiave = true;
        } else if (parola == u"index" || parola == u"unique") {
            const QString nome = seguente();
            // A name met again in the same table extends that index. Its columns therefore follow
            // the order of the lines, and whether it is unique is settled by the first of them.
            const auto indice = std::ranges::find(tabella.indici, nome, &IndiceSchema::nome);
            if (indice == tabella.indici.end())
                tabella.indici.push_back({nome, parola == u"unique", {colonna.nome}});
            else
                indice->colonne << colonna.nome;
        } else {
            throw Errore(u"parola sconosciuta '%1'"_s.arg(parola));
        }
    }
    return colonna;
}

// reference a,b -> tabella(c,d) cascade
RiferimentoSchema leggiRiferimento(const QStringList &parti)
{
    static const QRegularExpression forma(u"^([^(]+)\\(([^)]+)\\)$"_s);
    // The pattern splits "tabella(c,d)" into "tabella" and "c,d". The lists can't hold blanks
    // outside quotes, since parole would make separate words of them.
    const auto parente = parti.size() > 3 ? forma.match(parti[3]) : QRegularExpressionMatch();
    if (!parente.hasMatch())
        throw Errore(u"riferimento non valido"_s);
    // A missing fifth word reads as empty, which leaves aCascata false and gives RESTRICT.
    return {parti[1], parente.captured(1), parente.captured(2), parti.value(4) == u"cascade"};
}

QString elenco(const QStringList &nomi)
{
    QStringList citati;
    for (const QString &nome : nomi)
        citati << identificatore(nome);
    return citati.join(u", "_s);
}

} // namespace

QString ColonnaSchema::sql() const
{
    QString testo = identificatore(nome);
    switch (tipo) {
    case TipoColonna::Testo:
    // NOCASE makes comparisons, keys and indexes on the column ignore the case of plain letters.
    // The size isn't written into the SQL; it matters to Schema::taglia.
    case TipoColonna::Memo: testo += u" TEXT COLLATE NOCASE"_s; break;
    case TipoColonna::Data:
    case TipoColonna::DataOra: testo += u" TEXT"_s; break;
    case TipoColonna::Intero:
    case TipoColonna::Logico:
    case TipoColonna::Euro: testo += u" INTEGER"_s; break;
    case TipoColonna::Reale: testo += u" REAL"_s; break;
    case TipoColonna::Binario: testo += u" BLOB"_s; break;
    // Returns at once, because SQLite wants AUTOINCREMENT right after INTEGER PRIMARY KEY in the
    // column itself. NOT NULL and DEFAULT are not added to a counter.
    case TipoColonna::Contatore: return testo + u" INTEGER PRIMARY KEY AUTOINCREMENT"_s;
    }
    if (obbligatoria)
        testo += u" NOT NULL"_s;
    if (!predefinito.isEmpty()) {
        // What reads as a number goes in bare, the rest between quotes: 0 gives DEFAULT 0, abc
        // gives DEFAULT 'abc'.
        bool numero = false;
        predefinito.toDouble(&numero);
        testo += u" DEFAULT "_s + (numero ? predefinito : u'\'' + predefinito + u'\'');
    }
    return testo;
}

// Doesn't return null: an unknown name throws. The pointer leads into colonne and holds until that
// vector changes.
const ColonnaSchema *TabellaSchema::colonna(QStringView nomeColonna) const
{
    const auto trovata = std::ranges::find_if(colonne, [nomeColonna](const ColonnaSchema &colonna) {
        return nomeColonna.compare(colonna.nome, Qt::CaseInsensitive) == 0;
    });
    if (trovata == colonne.end())
        throw std::logic_error(u"La tabella %1 non ha la colonna %2"_s.arg(nome, nomeColonna).toStdString());
    return &*trovata;
}

QStringList TabellaSchema::sql(const QString &database) const
{
    const QString dove = database.isEmpty() ? QString() : identificatore(database) + u'.';
    QStringList definizioni;
    QStringList chiave;
    for (const ColonnaSchema &colonna : colonne) {
        definizioni << colonna.sql();
        // A counter already carries PRIMARY KEY in its own definition, and SQLite refuses a second
        // one in the same table.
        if (colonna.chiave && colonna.tipo != TipoColonna::Contatore)
            chiave << colonna.nome;
    }
    if (!chiave.isEmpty())
        definizioni << u"PRIMARY KEY ("_s + elenco(chiave) + u')';
    for (const RiferimentoSchema &riferimento : riferimenti) {
        // Deferred checks wait for the commit, so within a transaction a row may be written before
        // the one it refers to. RESTRICT doesn't wait: deleting a row that others refer to fails
        // at once.
        definizioni << u"FOREIGN KEY (%1) REFERENCES %2 (%3) ON UPDATE CASCADE ON DELETE %4 "
                       "DEFERRABLE INITIALLY DEFERRED"_s.arg(elenco(riferimento.colonne.split(u',')),
                                                             identificatore(riferimento.tabella),
                                                             elenco(riferimento.colonneRiferite.split(u',')),
                                                             riferimento.aCascata ? u"CASCADE"_s : u"RESTRICT"_s);
    }
    QStringList istruzioni{u"CREATE TABLE "_s + dove + identificatore(nome) + u" (\n  "_s + definizioni.join(u",\n  "_s)
                           + u"\n)"_s};
    for (const IndiceSchema &indice : indici) {
        // In SQLite the database name belongs before the index; the table after ON must stand
        // without it and is looked for in the same database.
        istruzioni << u"CREATE %1INDEX %2 ON %3 (%4)"_s.arg(indice.unico ? u"UNIQUE "_s : QString(),
                                                            dove + identificatore(indice.nome), identificatore(nome),
                                                            elenco(indice.colonne));
    }
    return istruzioni;
}

Schema Schema::leggi(const QString &percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(u"Impossibile leggere %1: %2"_s.arg(percorso, file.errorString()));

    Schema schema;
    int numero = 0;
    for (const QString &riga : QString::fromUtf8(file.readAll()).split(u'\n')) {
        ++numero;
        // A # with blanks on both sides begins the description of a column, hence the 3 characters
        // skipped below. Without one this is -1, and left(-1) keeps the whole line.
        const qsizetype commento = riga.indexOf(u" # "_s);
        const QStringList parti = riga.startsWith(u'#') ? QStringList() : parole(riga.left(commento));
        if (parti.isEmpty())
            continue;
        try {
            if (parti[0] == u"table") {
                // The size before push_back is the position that the new table is about to get, so
                // these two lines can't change places. Positions stay right when the vector grows,
                // as pointers would not.
                schema.m_posizioni.insert(parti.value(1).toLower(), schema.m_tabelle.size());
                schema.m_tabelle.push_back({.nome = parti.value(1)});
            } else if (schema.m_tabelle.empty()) {
                throw Errore(u"una colonna prima della sua tabella"_s);
            } else if (parti[0] == u"reference") {
                schema.m_tabelle.back().riferimenti.push_back(leggiRiferimento(parti));
            } else {
                TabellaSchema &tabella = schema.m_tabelle.back();
                tabella.colonne.push_back(
                    leggiColonna(parti, commento < 0 ? QString() : riga.mid(commento + 3).trimmed(), tabella));
            }
        } catch (const std::runtime_error &errore) {
            throw ErroreSchema(percorso, numero, QString::fromUtf8(errore.what()));
        }
    }
    return schema;
}

// Throws for an unknown name instead of returning null. The pointer leads into this Schema and
// must not outlive it.
const TabellaSchema *Schema::tabella(QStringView nome) const
{
    const auto posizione = m_posizioni.constFind(nome.toString().toLower());
    if (posizione == m_posizioni.cend())
        throw std::logic_error(u"Tabella sconosciuta: %1"_s.arg(nome).toStdString());
    return &m_tabelle[*posizione];
}

const ColonnaSchema *Schema::colonna(QStringView nomeTabella, QStringView nomeColonna) const
{
    return tabella(nomeTabella)->colonna(nomeColonna);
}

QString Schema::taglia(QStringView nomeTabella, QStringView nomeColonna, const QString &testo) const
{
    const ColonnaSchema *trovata = colonna(nomeTabella, nomeColonna);
    // With a size of 5, "Padova" becomes "Padov"; a size of 0 leaves the text whole.
    return trovata->dimensione > 0 ? testo.left(trovata->dimensione) : testo;
}

void Schema::crea(Database &db) const
{
    Transazione transazione(db);
    // The order of the file will do even when a table refers to a later one, as SQLite doesn't
    // look for the other table at CREATE TABLE.
    for (const TabellaSchema &tabella : m_tabelle) {
        for (const QString &istruzione : tabella.sql())
            db.esegui(istruzione);
    }
    transazione.conferma();
}
