/*
 * Gives a SQLite connection its own text functions and the collation "nomi". registraFunzioniSql
 * hands the engine the callbacks above it; like, upper and lower replace built-in ones, whose
 * treatment of case ends at the plain letters. A callback reads its arguments and leaves its
 * result in the context, and one that returns without setting a result yields Null. testoDi and
 * risultato carry texts between the engine's UTF-8 and QString.
 */
#include "platform/database/sql_functions.h"

#include "platform/values/plain_letters.h"

#include <sqlite3.h>

namespace {

// Reads one UTF-8 character, folded to lower case. The engine hands over valid, zero-terminated text.
char32_t prossimo(const unsigned char *&testo)
{
    char32_t c = *testo++;
    if (c < 0x80)
        return c >= 'A' && c <= 'Z' ? c + 32 : c;
    // The first byte tells how many follow. For È, the bytes C3 88, one follows: C3 keeps its low
    // 5 bits, 3, and 3 * 64 + 8 is C8, which is then lowered to E8, è.
    int altri = c >= 0xF0 ? 3 : c >= 0xE0 ? 2 : 1;
    c &= 0x3F >> altri;
    // The terminating zero is no continuation byte, so a sequence that is cut short ends the loop
    // there. Callers must not start on the zero itself, which would be stepped over.
    while (altri-- > 0 && (*testo & 0xC0) == 0x80)
        c = (c << 6) | (*testo++ & 0x3F);
    return QChar::toLower(c);
}

// "%" any text, "_" any one character, "escape" makes the next character an ordinary one.
bool somiglia(const unsigned char *modello, const unsigned char *testo, char32_t escape)
{
    const unsigned char *dopoStella = nullptr; // where to go on when a later part of the pattern fails
    const unsigned char *ripresa = nullptr;
    while (true) {
        if (*modello == '%') {
            // Remembering the last "%" is enough, since whatever an earlier one could still take,
            // this one can take too. "%ab" on "aab" fails at the second a, starts again one
            // character later and matches.
            dopoStella = ++modello;
            ripresa = testo;
            if (!*modello)
                return true;
            continue;
        }
        const bool fineTesto = !*testo;
        if (!*modello && fineTesto)
            return true;
        bool uguale = false;
        if (*modello && !fineTesto) {
            const bool unoQualsiasi = *modello == '_';
            char32_t atteso = prossimo(modello);
            bool letterale = false;
            // The escape and the character after it are read in one step, so an escaped "%"
            // doesn't reach the test at the top of the loop. An escape at the very end of the
            // pattern stands for itself.
            if (escape && atteso == escape && *modello) {
                atteso = prossimo(modello);
                letterale = true;
            }
            const char32_t trovato = prossimo(testo);
            uguale = atteso == trovato || (unoQualsiasi && !letterale);
        }
        if (uguale)
            continue;
        // Once the text is used up, starting later would only leave less of it, so there is no
        // second try.
        if (!dopoStella || fineTesto)
            return false;
        prossimo(ripresa);
        testo = ripresa;
        modello = dopoStella;
    }
}

void like(sqlite3_context *contesto, int quanti, sqlite3_value **valori)
{
    // The engine turns "x LIKE y" into like(y, x): the pattern comes first. Null on either side
    // gives Null.
    const unsigned char *modello = sqlite3_value_text(valori[0]);
    const unsigned char *testo = sqlite3_value_text(valori[1]);
    if (!modello || !testo)
        return;
    char32_t escape = 0;
    if (quanti == 3) {
        const unsigned char *carattere = sqlite3_value_text(valori[2]);
        if (!carattere || !*carattere)
            return sqlite3_result_error(contesto, "ESCAPE expression must be a single character", -1);
        escape = prossimo(carattere);
    }
    sqlite3_result_int(contesto, somiglia(modello, testo, escape));
}

QString testoDi(sqlite3_value *valore)
{
    // Null has no bytes and becomes an empty text, which totext relies on.
    return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_value_text(valore)), sqlite3_value_bytes(valore));
}

void risultato(sqlite3_context *contesto, const QString &testo)
{
    const QByteArray utf8 = testo.toUtf8();
    // SQLITE_TRANSIENT has the engine make its own copy, because utf8 is gone when this function
    // returns.
    sqlite3_result_text(contesto, utf8.constData(), int(utf8.size()), SQLITE_TRANSIENT);
}

// Joins when one of the two is a text, adds when both are numbers; Null counts as nothing.
void unisci(sqlite3_context *contesto, int, sqlite3_value **valori)
{
    const int primo = sqlite3_value_type(valori[0]);
    const int secondo = sqlite3_value_type(valori[1]);
    // When both are Null the second is handed back, so the result is Null.
    if (primo == SQLITE_NULL || secondo == SQLITE_NULL)
        return sqlite3_result_value(contesto, valori[primo == SQLITE_NULL ? 1 : 0]);
    // 2 and 3 give 5, but '2' and 3 give '23'.
    if (primo == SQLITE_TEXT || secondo == SQLITE_TEXT)
        return risultato(contesto, testoDi(valori[0]) + testoDi(valori[1]));
    if (primo == SQLITE_INTEGER && secondo == SQLITE_INTEGER)
        return sqlite3_result_int64(contesto, sqlite3_value_int64(valori[0]) + sqlite3_value_int64(valori[1]));
    sqlite3_result_double(contesto, sqlite3_value_double(valori[0]) + sqlite3_value_double(valori[1]));
}

// A number with so many decimals, a date in such a form ('dd/MM/yyyy'); Null as an empty text.
void totext(sqlite3_context *contesto, int quanti, sqlite3_value **valori)
{
    if (quanti == 1 || sqlite3_value_type(valori[0]) == SQLITE_NULL)
        return risultato(contesto, testoDi(valori[0]));
    // The type of the second argument decides: a text is the form of a date, anything else a
    // number of decimals, held between 0 and 10. 1234.5 with 2 gives 1234,50.
    if (sqlite3_value_type(valori[1]) != SQLITE_TEXT) {
        const int decimali = std::clamp(sqlite3_value_int(valori[1]), 0, 10);
        return risultato(contesto, QString::number(sqlite3_value_double(valori[0]), 'f', decimali).replace(u'.', u','));
    }
    const QDateTime momento = QDateTime::fromString(testoDi(valori[0]), Qt::ISODate);
    // What can't be read as an ISO date gives an empty text.
    risultato(contesto, momento.toString(testoDi(valori[1])));
}

void stessoLuogo(sqlite3_context *contesto, int, sqlite3_value **valori)
{
    const unsigned char *primo = sqlite3_value_text(valori[0]);
    const unsigned char *secondo = sqlite3_value_text(valori[1]);
    if (!primo || !secondo)
        return sqlite3_result_int(contesto, false);
    // Ten thousand names are gone through: most differ in a plain letter before anything else comes.
    const auto semplice = [](unsigned char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; };
    // A difference here answers without nomeDiLuogo, so that function must not level names that
    // differ in their leading plain letters. "Rom" and "Roma" end the loop at the zero and are
    // left to it.
    for (; semplice(*primo) && semplice(*secondo); ++primo, ++secondo) {
        if ((*primo | 32) != (*secondo | 32))
            return sqlite3_result_int(contesto, false);
    }
    const QString nome = nomeDiLuogo(testoDi(valori[0]));
    // Two names of which nothing remains are not the same place.
    sqlite3_result_int(contesto, !nome.isEmpty() && nome == nomeDiLuogo(testoDi(valori[1])));
}

// The conversion is a template argument because the engine takes a plain function pointer; each
// conversion thus gets a callback of its own. Null stays Null.
template<QString (*Converti)(const QString &)> void converti(sqlite3_context *contesto, int, sqlite3_value **valori)
{
    if (sqlite3_value_type(valori[0]) == SQLITE_NULL)
        return;
    risultato(contesto, Converti(testoDi(valori[0])));
}

QString maiuscolo(const QString &testo)
{
    return testo.toUpper();
}
QString minuscolo(const QString &testo)
{
    return testo.toLower();
}

// Plain letters first, so that an accent decides only between names that are otherwise alike. What columns take for
// equal stays equal: the rows of a group are not parted.
int confrontaNomi(void *, int lunghezza1, const void *testo1, int lunghezza2, const void *testo2)
{
    const QByteArrayView primo(static_cast<const char *>(testo1), lunghezza1);
    const QByteArrayView secondo(static_cast<const char *>(testo2), lunghezza2);
    const auto lettera = [](QByteArrayView testo, qsizetype i) {
        // Past its end a name reads as 0, so "Roma" comes before "Romano".
        const int c = i < testo.size() ? uchar(testo[i]) : 0;
        return c >= 'a' && c <= 'z' ? c - 32 : c;
    };
    const qsizetype fine = std::max(primo.size(), secondo.size());
    qsizetype i = 0;
    while (i < fine && lettera(primo, i) == lettera(secondo, i))
        ++i;
    const int diversi = lettera(primo, i) - lettera(secondo, i);
    // Two plain bytes settle the order without any conversion to QString, and 0 means that the
    // names are equal but for the case of plain letters.
    if (diversi == 0 || (lettera(primo, i) < 0x80 && lettera(secondo, i) < 0x80))
        return diversi;
    const int semplici = senzaAccenti(QString::fromUtf8(primo)).compare(senzaAccenti(QString::fromUtf8(secondo)));
    return semplici != 0 ? semplici : diversi;
}

} // namespace

// SQLite keeps functions and collations per connection, so each one that runs such queries needs
// this call first. An index sorted by "nomi" would have to be rebuilt if confrontaNomi came to
// order differently.
void registraFunzioniSql(sqlite3 *maniglia)
{
    // SQLITE_DETERMINISTIC lets the engine reuse a result, so these functions must depend on
    // nothing but their arguments.
    constexpr int tipo = SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS;
    sqlite3_create_function(maniglia, "like", 2, tipo, nullptr, like, nullptr, nullptr);
    sqlite3_create_function(maniglia, "like", 3, tipo, nullptr, like, nullptr, nullptr);
    sqlite3_create_function(maniglia, "upper", 1, tipo, nullptr, converti<maiuscolo>, nullptr, nullptr);
    sqlite3_create_function(maniglia, "lower", 1, tipo, nullptr, converti<minuscolo>, nullptr, nullptr);
    sqlite3_create_function(maniglia, "senza_accenti", 1, tipo, nullptr, converti<senzaAccenti>, nullptr, nullptr);
    sqlite3_create_collation(maniglia, "nomi", SQLITE_UTF8, nullptr, confrontaNomi);
    sqlite3_create_function(maniglia, "unisci", 2, tipo, nullptr, unisci, nullptr, nullptr);
    sqlite3_create_function(maniglia, "stesso_luogo", 2, tipo, nullptr, stessoLuogo, nullptr, nullptr);
    sqlite3_create_function(maniglia, "totext", 1, tipo, nullptr, totext, nullptr, nullptr);
    sqlite3_create_function(maniglia, "totext", 2, tipo, nullptr, totext, nullptr, nullptr);
}
