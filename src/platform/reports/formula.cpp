/*
 * Translates a report formula into SQL text together with the values bound to its question marks.
 * The text is cut into words, then read by recursive descent: one method for each level of
 * precedence, from If and Or down to a single value, each returning a term made of SQL, values and
 * a rough type. The types decide how a comparison is written and what "+" yields. A formula named
 * by another is translated in place by the same translator, which sets its words, values and
 * position aside meanwhile, while the counters of depth and steps run on.
 */
#include "platform/reports/formula.h"

#include "platform/values/error.h"

namespace {

// What is known of a value before a row is read. Fields and formulas written in SQL are Ignoto, so
// in a comparison the other side decides how both are treated.
enum class Tipo { Ignoto, Testo, Numero, Data, Logico, Segnaposto };

// The bound values must stay in the order of the question marks in the text. Terms are therefore
// joined through componi or +=, which carry text and values together.
struct Termine : Condizione
{
    Tipo tipo = Tipo::Ignoto;
};

// Formulas name one another, so a few lines can ask for more than any machine has. The engine would refuse far less.
constexpr int livelliMassimi = 300;
// Counted over a whole translation, named formulas included, because depth alone does not stop
// doubling. With f2 = f1 + f1, f3 = f2 + f2 and so on, f14 reads f1 8192 times at three steps or
// more each, at least 24576 steps, though it is nested only a few levels deep.
constexpr int passiMassimi = 20000;
constexpr qsizetype lunghezzaMassima = 100000;

void limita(bool superato)
{
    if (superato)
        throw Errore(u"la formula è troppo complessa"_s);
}

// Puts the parts where the pattern says $1, $2 ..., as often as it says so, and their values in the same order.
Termine componi(Tipo tipo, QStringView modello, const std::vector<Termine> &parti)
{
    Termine risultato{{}, tipo};
    // One digit follows each "$", so a pattern can name nine parts at most. An inserted part is
    // not searched again, so a "$" inside it does no harm to the pattern.
    for (qsizetype i = 0; i < modello.size(); ++i) {
        if (modello[i] == u'$')
            risultato += parti.at(size_t(modello[++i].digitValue() - 1));
        else
            risultato.testo += modello[i];
    }
    // Checked at each join, so a text that doubles from formula to formula stops near the limit
    // instead of filling the memory first.
    limita(risultato.testo.size() > lunghezzaMassima);
    return risultato;
}

// The value travels beside the SQL and not in it, so quotes in a text need no escaping.
Termine valore(Tipo tipo, const QVariant &quale)
{
    return {{u"?"_s, {quale}}, tipo};
}

Termine nullo(Tipo tipo = Tipo::Ignoto)
{
    return {{u"NULL"_s, {}}, tipo};
}

struct Funzione
{
    Tipo tipo;
    QStringView sql;
};

// By name and number of arguments.
const QHash<QString, Funzione> &funzioni()
{
    // The key is the name in lower case, a slash and the number of arguments: Round(x, 2) is
    // looked up as "round/2". A new function needs just a line here, with $1, $2 for its
    // arguments. date(2024,1,1) becomes '2024-01-01', which sorts as text in the order of the
    // days; thousands turns 1234567 into 1.234.567.
    static const QHash<QString, Funzione> tutte{
        {u"date/3"_s, {Tipo::Data, u"printf('%04d-%02d-%02d', $1, $2, $3)"}},
        {u"year/1"_s, {Tipo::Numero, u"CAST(substr(COALESCE($1, ''), 1, 4) AS INTEGER)"}},
        {u"isnull/1"_s, {Tipo::Logico, u"($1 IS NULL)"}},
        {u"round/1"_s, {Tipo::Numero, u"round($1)"}},
        {u"round/2"_s, {Tipo::Numero, u"round($1, $2)"}},
        {u"totext/1"_s, {Tipo::Testo, u"totext($1)"}},
        {u"totext/2"_s, {Tipo::Testo, u"totext($1, $2)"}}, // decimals, or 'dd/MM/yyyy'
        {u"thousands/1"_s, {Tipo::Testo, u"replace(printf('%,d', $1), ',', '.')"}},
        {u"uppercase/1"_s, {Tipo::Testo, u"upper($1)"}},
        {u"plainletters/1"_s, {Tipo::Testo, u"senza_accenti($1)"}},
        {u"trim/1"_s, {Tipo::Testo, u"trim($1)"}},
    };
    return tutte;
}

QStringList parole(const QString &formula)
{
    // The order of the alternatives matters: "<=" and "<>" are tried before the single "<". Texts
    // keep their quotes and fields their braces, so the text 'and' is not mistaken for the
    // operator. The final "$" takes blanks at the end and yields an empty word.
    static const QRegularExpression parola(
        u"\\s*(\\{[^{}]+\\}|'(?:[^']|'')*'|\"(?:[^\"]|\"\")*\"|\\d+(?:\\.\\d+)?|\\w+|<=|>=|<>|[-+*/=<>()\\[\\],?]|$)"_s);
    QStringList trovate;
    QRegularExpression::MatchOptions opzioni = QRegularExpression::AnchorAtOffsetMatchOption;
    for (qsizetype inizio = 0; inizio < formula.size();) {
        const auto trovata = parola.match(formula, inizio, QRegularExpression::NormalMatch, opzioni);
        // Checking the whole text anew for each word would take minutes on a long one.
        opzioni |= QRegularExpression::DontCheckSubjectStringMatchOption;
        if (!trovata.hasMatch())
            throw Errore(u"non si capisce \""_s + formula.mid(inizio, 30).trimmed() + u'"');
        trovate << trovata.captured(1);
        inizio = trovata.capturedEnd();
    }
    // The list must close with exactly one empty word. The parser looks at the current word
    // without checking the position, and this word matches nothing it asks for, so reading stops
    // there.
    if (trovate.isEmpty() || !trovate.last().isEmpty())
        trovate << QString(); // the end
    return trovate;
}

class Traduttore
{
public:
    Traduttore(const Formule &formule, Formule::Uso uso) : m_formule(formule), m_uso(uso) { }

    // Translates one complete formula. It is entered again from formula() and chiave() in the
    // middle of another one, whose state comes back at the end. After a throw the state is not
    // restored, so the translator must not be used any further.
    Termine traduci(const Condizione &formula)
    {
        // A blank formula has no word to start from, and primario() would refuse it.
        if (formula.testo.trimmed().isEmpty())
            return valore(Tipo::Testo, u""_s);
        // A formula may name others; each is read on its own.
        const auto parole = std::exchange(m_parole, ::parole(formula.testo));
        const auto valori = std::exchange(m_valori, formula.valori);
        const auto posizione = std::exchange(m_posizione, 0);
        Termine risultato = espressione();
        // Words left over are an error: in "a < b < c" the comparison ends after b, and the second
        // "<" is reported here.
        if (!parola().isEmpty())
            atteso(u"la fine"_s);
        m_parole = parole;
        m_valori = valori;
        m_posizione = posizione;
        return risultato;
    }

private:
    const QString &parola() const { return m_parole[m_posizione]; }
    // Moves on only when the word matches, so callers can try one word after another. Case is
    // ignored: If, IF and if are the same.
    bool prende(QStringView attesa)
    {
        if (parola().compare(attesa, Qt::CaseInsensitive) != 0)
            return false;
        ++m_posizione;
        return true;
    }
    void pretende(const QString &attesa)
    {
        if (!prende(attesa))
            atteso(u'"' + attesa + u'"');
    }
    [[noreturn]] void atteso(const QString &cosa) const
    {
        throw Errore(u"atteso "_s + cosa
                     + (parola().isEmpty() ? u" alla fine della formula"_s : u" al posto di \""_s + parola() + u'"'));
    }

    // One level further in, for as long as the result lives.
    [[nodiscard]] auto scendi()
    {
        // The recursion passes through espressione, negazione or fattore, and each of them calls
        // this. One pair of brackets costs all three levels, so 300 levels allow 99 nested pairs.
        // Group keys that refer to themselves through RecordNumber also end here, since m_aperte
        // does not list them.
        limita(++m_livelli > livelliMassimi || ++m_passi > passiMassimi);
        return qScopeGuard([this] { --m_livelli; });
    }

    Termine espressione()
    {
        const auto livello = scendi();
        // "If" is looked for only at the start of an expression. As an operand it needs brackets:
        // 1 + (If a Then 2).
        if (prende(u"if")) {
            const Termine condizione = espressione();
            pretende(u"then"_s);
            const Termine allora = espressione();
            // Without Else the result is Null, given the type of the Then branch so that the whole
            // keeps that type.
            const Termine altrimenti = prende(u"else") ? espressione() : nullo(allora.tipo);
            return componi(allora.tipo == altrimenti.tipo ? allora.tipo : Tipo::Ignoto,
                           u"CASE WHEN $1 THEN $2 ELSE $3 END", {condizione, allora, altrimenti});
        }
        Termine sinistra = congiunzione();
        while (prende(u"or"))
            sinistra = componi(Tipo::Logico, u"($1 OR $2)", {sinistra, congiunzione()});
        return sinistra;
    }

    Termine congiunzione()
    {
        Termine sinistra = negazione();
        while (prende(u"and"))
            sinistra = componi(Tipo::Logico, u"($1 AND $2)", {sinistra, negazione()});
        return sinistra;
    }

    // "not" stands above the comparison: "not a = b" denies the whole of a = b, not a alone.
    Termine negazione()
    {
        const auto livello = scendi();
        return prende(u"not") ? componi(Tipo::Logico, u"(NOT $1)", {negazione()}) : confronto();
    }

    Termine confronto()
    {
        const Termine sinistra = somma();
        if (prende(u"in"))
            return appartenenza(sinistra);
        for (const QString &segno : {u"="_s, u"<>"_s, u"<="_s, u">="_s, u"<"_s, u">"_s}) {
            if (prende(segno))
                return confronta(sinistra, segno, somma());
        }
        return sinistra;
    }

    // The order of the tests is the rule: a flag on either side wins over a date, a date over a
    // text. Both sides get the same treatment, so {t.c} = 'CA' becomes
    // (rtrim(COALESCE($1,''))=rtrim(COALESCE($2,'')) COLLATE NOCASE). When neither side has one of
    // these types, they are compared as they stand and Null equals nothing.
    Termine confronta(const Termine &sinistra, const QString &segno, const Termine &destra)
    {
        const auto uno = [&](Tipo tipo) { return sinistra.tipo == tipo || destra.tipo == tipo; };
        const auto forma = [&](const QString &lato, const QString &dopo = {}) {
            return componi(Tipo::Logico, u'(' + lato.arg(1) + segno + lato.arg(2) + dopo + u')', {sinistra, destra});
        };
        if (uno(Tipo::Segnaposto))
            throw Errore(u"i numeri di pagina e di riga si possono stampare, non confrontare"_s);
        if (uno(Tipo::Logico))
            return forma(u"(COALESCE($%1,0)<>0)"_s);
        if (uno(Tipo::Data)) // a moment belongs to its day
            return forma(u"substr($%1,1,10)"_s);
        return uno(Tipo::Testo) ? forma(u"rtrim(COALESCE($%1,''))"_s, u" COLLATE NOCASE"_s) : forma(u"$%1"_s);
    }

    // "x in a to b", "x in ['A', 'B']", "'word' in text"; "x in ?" takes a list of keys, however long.
    Termine appartenenza(const Termine &cercato)
    {
        // The type is checked before the "?" is taken, so a single value stays in the list for
        // consegnato(). value(0) gives an invalid variant when no values are left. The whole list
        // is bound as one value.
        if (m_valori.value(0).typeId() == QMetaType::QVariantList && prende(u"?"))
            return componi(Tipo::Logico, u"($1 IN (SELECT value FROM json_each($2)))",
                           {cercato, valore(Tipo::Testo, comeElenco(m_valori.takeFirst().toList()))});
        if (prende(u"[")) {
            // Each entry goes through confronta(), so case and blanks at the end are treated as
            // with "=".
            Termine uno = confronta(cercato, u"="_s, somma());
            while (prende(u","))
                uno = componi(Tipo::Logico, u"($1 OR $2)", {uno, confronta(cercato, u"="_s, somma())});
            pretende(u"]"_s);
            return uno;
        }
        // Only the word after this operand tells a range from a search in a text. A range includes
        // both ends, and with dates the whole last day: 31 January at 14:30 is within
        // date(2024,1,1) to date(2024,1,31).
        const Termine dove = somma();
        if (!prende(u"to"))
            return componi(Tipo::Logico, u"(instr(upper($1), upper($2))>0)", {dove, cercato});
        return componi(Tipo::Logico, u"($1 AND $2)",
                       {confronta(cercato, u">="_s, dove), confronta(cercato, u"<="_s, somma())});
    }

    // "+" joins as soon as one side is a text; the engine knows when the rows come.
    Termine somma()
    {
        Termine sinistra = prodotto();
        while (true) {
            if (prende(u"+")) {
                const Termine destra = prodotto();
                const bool numeri = sinistra.tipo == Tipo::Numero && destra.tipo == Tipo::Numero;
                const bool testo = sinistra.tipo == Tipo::Testo || destra.tipo == Tipo::Testo;
                sinistra = componi(testo    ? Tipo::Testo
                                   : numeri ? Tipo::Numero
                                            : Tipo::Ignoto,
                                   u"unisci($1, $2)", {sinistra, destra});
            } else if (prende(u"-")) {
                sinistra = componi(Tipo::Numero, u"($1-$2)", {sinistra, prodotto()});
            } else {
                return sinistra;
            }
        }
    }

    Termine prodotto()
    {
        Termine sinistra = fattore();
        while (true) {
            if (prende(u"*"))
                sinistra = componi(Tipo::Numero, u"($1*$2)", {sinistra, fattore()});
            else if (prende(u"/"))
                sinistra = componi(Tipo::Numero, u"($1*1.0/$2)", {sinistra, fattore()});
            else
                return sinistra;
        }
    }

    Termine fattore()
    {
        const auto livello = scendi();
        // The brackets also keep two minus signs apart, since "--" would begin a comment in SQL.
        if (prende(u"-"))
            return componi(Tipo::Numero, u"(-$1)", {fattore()});
        const Termine base = primario();
        if (!prende(u"["))
            return base;
        const Termine posizione = espressione();
        pretende(u"]"_s);
        // Positions count from 1: 'ABC'[2] is B.
        return componi(Tipo::Testo, u"substr($1, $2, 1)", {base, posizione});
    }

    Termine primario()
    {
        const QString corrente = parola();
        const QChar iniziale = corrente.isEmpty() ? QChar() : corrente.front();
        if (corrente.isEmpty() || !(iniziale.isLetterOrNumber() || u"{'\"(?"_s.contains(iniziale)))
            atteso(u"un valore"_s);
        // Must come before campo(), which may translate another formula: the position put aside
        // there has to lie behind this word already.
        ++m_posizione;
        if (iniziale == u'{')
            return campo(corrente.mid(1, corrente.size() - 2).trimmed());
        if (iniziale == u'\'' || iniziale == u'"')
            return valore(Tipo::Testo,
                          corrente.mid(1, corrente.size() - 2).replace(QString(2, iniziale), QString(iniziale)));
        // Whole numbers stay integers, so amounts in cents are not turned into floating point.
        if (iniziale.isDigit())
            return valore(Tipo::Numero,
                          corrente.contains(u'.') ? QVariant(corrente.toDouble()) : QVariant(corrente.toLongLong()));
        if (iniziale == u'?')
            return consegnato();
        if (iniziale == u'(') {
            const Termine dentro = espressione();
            pretende(u")"_s);
            return componi(dentro.tipo, u"($1)", {dentro});
        }
        return nome(corrente);
    }

    Termine campo(const QString &nome)
    {
        if (nome.startsWith(u'@'))
            return formula(nome.mid(1));
        const qsizetype punto = nome.indexOf(u'.');
        // Refuses a name without a dot and one that begins with it. Further dots belong to the
        // column.
        if (punto < 1)
            throw Errore(u"{"_s + nome + u"} non indica tabella e colonna"_s);
        if (m_uso == Formule::SenzaRighe)
            return nullo();
        return {{identificatore(nome.left(punto)) + u'.' + identificatore(nome.mid(punto + 1)), {}}, Tipo::Ignoto};
    }

    Termine formula(const QString &nome)
    {
        const auto trovata = m_formule.tutte().find(nome);
        if (trovata == m_formule.tutte().end())
            throw Errore(u"la formula "_s + nome + u" non esiste"_s);
        // SQL written by hand is taken over with its values and is not parsed, so it is not
        // checked for rings either.
        if (trovata->second.sql)
            return m_uso == Formule::SenzaRighe ? nullo() : Termine{trovata->second.testo, Tipo::Ignoto};
        // Only formulas still being translated are listed. Naming the same one twice side by side
        // is allowed; a ring is not.
        if (m_aperte.contains(nome))
            throw Errore(u"la formula "_s + nome + u" richiama sé stessa"_s);
        m_aperte << nome;
        const Termine risultato = traduci(trovata->second.testo);
        m_aperte.removeLast();
        return risultato;
    }

    Termine consegnato()
    {
        if (m_valori.isEmpty())
            throw Errore(u"manca il valore di un \"?\""_s);
        // Values are used up from the front, in the order in which the "?" are read.
        const QVariant dato = m_valori.takeFirst();
        if (dato.typeId() == QMetaType::QString)
            return valore(Tipo::Testo, dato);
        return valore(dato.typeId() == QMetaType::QDate  ? Tipo::Data
                      : dato.typeId() == QMetaType::Bool ? Tipo::Logico
                                                         : Tipo::Numero,
                      dato);
    }

    Termine nome(const QString &scritto)
    {
        const QString minuscolo = scritto.toLower();
        if (minuscolo == u"true" || minuscolo == u"false")
            return {{minuscolo == u"true" ? u"1"_s : u"0"_s, {}}, Tipo::Logico};
        if (minuscolo == u"pagenumber")
            return valore(Tipo::Segnaposto, QString(Segnaposto::pagina));
        if (minuscolo == u"totalpagecount")
            return valore(Tipo::Segnaposto, QString(Segnaposto::pagine));
        std::vector<Termine> argomenti;
        // Brackets must hold at least one argument. Names that take none, such as RecordNumber for
        // the whole report, are written without them.
        if (prende(u"(")) {
            do
                argomenti.push_back(espressione());
            while (prende(u","));
            pretende(u")"_s);
        }
        if (minuscolo == u"recordnumber")
            return progressivo(argomenti);
        if ((minuscolo == u"sum" || minuscolo == u"count") && (argomenti.size() == 1 || argomenti.size() == 2))
            return totale(minuscolo, argomenti);
        const auto funzione = funzioni().find(minuscolo + u'/' + QString::number(argomenti.size()));
        if (funzione == funzioni().end())
            throw Errore(scritto + u" non è una funzione, o non prende questi argomenti"_s);
        return componi(funzione->tipo, funzione->sql, argomenti);
    }

    // The number of a row in the report, or within its group: RecordNumber({quote_dovute.cd_ann_comp})
    Termine progressivo(const std::vector<Termine> &argomenti)
    {
        const QChar segno = argomenti.empty() ? Segnaposto::riga : Segnaposto::rigaNelGruppo(gruppo(argomenti.front()));
        return valore(Tipo::Segnaposto, QString(segno));
    }

    // Sum(what) over the whole report, Sum(what, group) over the rows of a group.
    Termine totale(const QString &funzione, const std::vector<Termine> &argomenti)
    {
        const QString somma = funzione == u"sum" ? u"COALESCE(SUM($1)%1, 0)"_s : u"COUNT($1)%1"_s;
        // A condition on whole groups takes the plain aggregate; a second argument is not looked
        // at.
        if (m_uso == Formule::PerGruppo)
            return componi(Tipo::Numero, somma.arg(QString()), argomenti);
        Termine insieme;
        // All outer keys join the partition, otherwise equal inner keys in different outer groups
        // would be added together. Level 1 gives PARTITION BY k0 COLLATE NOCASE, k1 COLLATE
        // NOCASE. With one argument the window stays empty, OVER (), and covers all rows.
        if (argomenti.size() == 2 && m_uso == Formule::PerRiga) {
            const int livello = gruppo(argomenti[1]);
            for (int i = 0; i <= livello; ++i)
                insieme += componi(Tipo::Ignoto, i == 0 ? u"PARTITION BY $1 COLLATE NOCASE" : u", $1 COLLATE NOCASE",
                                   {chiave(i)});
        }
        return componi(Tipo::Numero, somma.arg(u" OVER ($2)"_s), {argomenti.front(), insieme});
    }

    Termine chiave(int livello) { return traduci(m_formule.gruppi()[size_t(livello)]); }

    int gruppo(const Termine &cercato)
    {
        for (int i = 0; i < int(m_formule.gruppi().size()); ++i) {
            const Termine trovata = chiave(i);
            // Compares the translations and not the spelling, so blanks make no difference and
            // {@name} matches a key that spells out the same formula.
            if (trovata.testo == cercato.testo && trovata.valori == cercato.valori)
                return i;
        }
        throw Errore(u"il report non ha un gruppo per questo campo"_s);
    }

    const Formule &m_formule;
    const Formule::Uso m_uso;
    QStringList m_parole;
    QVariantList m_valori;
    qsizetype m_posizione = 0;
    // The named formulas being translated at this moment, outermost first.
    QStringList m_aperte;
    int m_livelli = 0;
    int m_passi = 0;
};

} // namespace

Condizione Formule::sql(const Condizione &formula, Uso uso) const
{
    // A new translator for each call, so the counters start at zero and a failed translation
    // leaves nothing behind.
    return Traduttore(*this, uso).traduci(formula);
}

Condizione Formule::sqlOrdine(const QString &campo) const
{
    // The sign is optional and its absence means ascending. No values are handed over, so a "?" in
    // a sort field is refused.
    const bool decrescente = campo.startsWith(u'-');
    const bool segno = decrescente || campo.startsWith(u'+');
    Condizione ordine = sql({segno ? campo.mid(1) : campo, {}});
    ordine.testo += decrescente ? u" COLLATE nomi DESC"_s : u" COLLATE nomi"_s;
    return ordine;
}
