/*
 * Holds the table of editions, finds the one that belongs to a program, and builds Italian phrases
 * around its profession and its body. A single classification of a word by its first letters
 * decides the article, and the phrases with articles and prepositions rest on it. The table is
 * built at its first use and never changed, so references into it stay valid. An edition that
 * needs another code is therefore a copy.
 */
#include "core/edition.h"

#include "core/article.h"

namespace {

enum class Articolo { Il, Elisione, Lo }; // il perito, l'ingegnere, lo psicologo

// Vowels are tried first, then the beginnings that take "lo". Ingegnere is elided, Psicologo
// matches "ps" and gets Lo, and Perito matches neither and gets Il. An s counts only before
// something other than a, e, i, o or u, so Studio gets Lo and Segretario gets Il. An empty word
// gets Il.
Articolo articolo(const QString &parola)
{
    static const QRegularExpression vocale(u"^[aeiouàèéìòù]"_s, QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression lo(u"^(z|x|gn|ps|pn|s[^aeiou])"_s, QRegularExpression::CaseInsensitiveOption);
    if (vocale.match(parola).hasMatch())
        return Articolo::Elisione;
    return lo.match(parola).hasMatch() ? Articolo::Lo : Articolo::Il;
}

} // namespace

// The preposition comes without its l, which is added here: "de" before Ordine gives "dell'". The
// word itself isn't part of the result. The space is included where one is needed, so callers
// append the word directly.
QString articolata(const QString &preposizione, const QString &parola)
{
    switch (articolo(parola)) {
    case Articolo::Elisione: return preposizione + u"ll'"_s;
    case Articolo::Lo: return preposizione + u"llo "_s;
    case Articolo::Il: break;
    }
    return preposizione + u"l "_s;
}

const std::vector<Edizione> &Edizione::tutte()
{
    using enum Numerazione;
    // The first row is also what trova falls back on, so a new edition must not be put before it.
    // The values are given by position and many neighbours are strings, so the compiler won't
    // notice two that are swapped. Codes have to be in capitals, since names are turned into
    // capitals before they are compared.
    static const std::vector<Edizione> edizioni{
        {u"COLLEGIO"_s, u"Collegio"_s, u"Ragioniere"_s, u"Ragioniera"_s, u"Ragionieri"_s, u"Ragionieri"_s, u"Rag."_s,
         u""_s, Collegio, false, false},
        {u"TESSAVORNE"_s, u"Collegio"_s, u"Perito Industriale"_s, u"Perito Industriale"_s, u"Periti Industriali"_s,
         u"Periti"_s, u"P.I."_s, u"KZI"_s, Collegio, false, false},
        {u"DORVALIS"_s, u"Ordine"_s, u"Commercialista"_s, u"Commercialista"_s, u"Commercialisti"_s, u"Commercialisti"_s,
         u"Dott."_s, u"KZC"_s, Sezione, true, false},
        {u"MERIDANT"_s, u"Consiglio"_s, u"Consulente del Lavoro"_s, u"Consulente del Lavoro"_s,
         u"Consulenti del Lavoro"_s, u"Consulenti"_s, u"Cons."_s, u"KZD"_s, Sezione, true, false},
        {u"FALCORIN"_s, u"Ordine"_s, u"Ingegnere"_s, u"Ingegnere"_s, u"Ingegneri"_s, u"Ingegneri"_s, u"Ing."_s,
         u"KZA"_s, Sezione, false, true},
        {u"QUINTAVE"_s, u"Ordine"_s, u"Geologo"_s, u"Geologa"_s, u"Geologi"_s, u"Geologi"_s, u"Dott."_s, u"KZF"_s,
         Sezione, false, false},
        {u"SOLVARIS"_s, u"Ordine"_s, u"Architetto"_s, u"Architetto"_s, u"Architetti"_s, u"Architetti"_s, u"Arch."_s,
         u"KZB"_s, CollegioConLettera, false, true},
        {u"BELMIRAX"_s, u"Ordine"_s, u"Professionista"_s, u"Professionista"_s, u"Professionisti"_s, u"Professionisti"_s,
         u"Dott."_s, u"KZG"_s, CollegioConLettera, false, false},
        {u"ZORVANTE"_s, u"Ordine"_s, u"Psicologo"_s, u"Psicologa"_s, u"Psicologi"_s, u"Psicologi"_s, u"Dott."_s,
         u"KZE"_s, Sezione, false, false},
        {u"LUMERADO"_s, u"Collegio"_s, u"Geometra"_s, u"Geometra"_s, u"Geometri"_s, u"Geometri"_s, u"Geom."_s, u"KZH"_s,
         Collegio, false, false},
        {u"CARVENTI"_s, u"Ordine"_s, u"Medico"_s, u"Medico"_s, u"Medici e Odontoiatri"_s, u"Medici"_s, u"Dott."_s,
         u"KZK"_s, SezioneDoppia, false, false},
        {u"NEBROVA"_s, u"Ordine"_s, u"Giornalista"_s, u"Giornalista"_s, u"Giornalisti"_s, u"Giornalisti"_s, u"Giorn."_s,
         u"KZL"_s, SezioneDoppia, false, false},
        {u"GALDRONE"_s, u"Collegio"_s, u"Professionista"_s, u"Professionista"_s, u"Professionisti"_s,
         u"Professionisti"_s, u"Sig."_s, u"KZM"_s, SezioneDoppia, false, false},
        {u"VESPARIN"_s, u"Ordine"_s, u"Professionista"_s, u"Professionista"_s, u"Professionisti"_s, u"Professionisti"_s,
         u"Dott."_s, u""_s, Collegio, false, false},
        {u"KELVANTO"_s, u"Ordine"_s, u"Dottore Commercialista"_s, u"Dottore Commercialista"_s,
         u"Dottori Commercialisti"_s, u"Commercialisti"_s, u"Dott."_s, u""_s, Collegio, true, false},
        {u"RUSTAVEN"_s, u"Ordine"_s, u"Agronomo Forestale"_s, u"Agronoma Forestale"_s, u"Agronomi Forestali"_s,
         u"Agronomi"_s, u"Dott."_s, u""_s, Collegio, false, false},
        {u"PALMERODE"_s, u"Collegio"_s, u"Perito Agrario"_s, u"Perito Agrario"_s, u"Periti Agrari"_s, u"Periti"_s,
         u"P.A."_s, u"KZJ"_s, Collegio, false, false},
        {u"SEVRANTE"_s, u"Collegio"_s, u"Professionista"_s, u"Professionista"_s, u"Professionisti"_s,
         u"Professionisti"_s, u"Sig."_s, u""_s, Collegio, false, false},
    };
    return edizioni;
}

// Case doesn't matter, and an unknown or empty name gives the first edition instead of an error,
// so callers can't tell from the result alone that nothing was found.
const Edizione &Edizione::trova(const QString &nomeProgramma)
{
    const auto trovata = std::ranges::find(tutte(), nomeProgramma.toUpper(), &Edizione::codice);
    return trovata == tutte().end() ? tutte().front() : *trovata;
}

// These programs have no row of their own in the table, so trova would give them the first
// edition.
bool Edizione::soloUnaFunzione(const QString &nomeProgramma)
{
    const QString codice = nomeProgramma.toUpper();
    return codice == u"PROTOCOLLO" || codice == u"VEKMAILPEC";
}

Edizione Edizione::perRegistro(const QString &nomeProgramma, const QString &registro)
{
    if (!soloUnaFunzione(nomeProgramma))
        return trova(nomeProgramma);
    // It is a copy, so that changing the code leaves the table alone. The program protocollo with
    // the register FALCORIN gets the words and numbering of the engineers under the code
    // PROTOCOLLO.
    Edizione edizione = trova(registro);
    edizione.codice = nomeProgramma.toUpper();
    return edizione;
}

// In capitals for the start of a sentence, with the space included except after the apostrophe:
// "Il ", "Lo " or "L'".
QString Edizione::il() const
{
    const Articolo suo = articolo(professione);
    return suo == Articolo::Il ? u"Il "_s : suo == Articolo::Lo ? u"Lo "_s : u"L'"_s;
}

QString Edizione::i() const
{
    // The plural has no elision, so both other cases take "Gli": Gli Ingegneri, Gli Psicologi, but
    // I Geologi. The plural noun is what is judged here, not the singular.
    return articolo(professionisti) == Articolo::Il ? u"I "_s : u"Gli "_s;
}

QString Edizione::del() const
{
    // Unlike dal and al, this begins with a space, so it is appended straight to the word before
    // it.
    return u' ' + articolata(u"de"_s, professione);
}

QString Edizione::dal() const
{
    return articolata(u"da"_s, professione);
}

QString Edizione::al() const
{
    return articolata(u"a"_s, professione);
}

QString Edizione::dei() const
{
    // "I " becomes "dei " and "Gli " becomes "degli ", each with its space at the end.
    return u"de"_s + i().toLower();
}

QString Edizione::delEnteDi(const QString &ordine) const
{
    // The name may already begin with the title of the body, which must not appear twice. With the
    // title Ordine, both "Torino" and "Ordine di Torino" give "dell'Ordine di Torino". The article
    // can be chosen from the title in either case, because the text after it begins with that
    // word.
    const bool intero = ordine.startsWith(titoloEnte, Qt::CaseInsensitive);
    return articolata(u"de"_s, titoloEnte) + (intero ? ordine : titoloEnte + u" di "_s + ordine);
}

QString Edizione::alRegistro(const QString &nome)
{
    // The word boundary asks for the whole word: "Albo speciale" matches and becomes "all'Albo
    // speciale", while a longer word that only begins with those letters doesn't match.
    static const QRegularExpression ente(u"^(ordine|elenco|albo|collegio|registro|consiglio)\\b"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    return ente.match(nome).hasMatch() ? articolata(u"a"_s, nome) + nome : u"all'Ravi "_s + nome;
}

QString Edizione::nomeEnte() const
{
    // Gives "Ordine degli Ingegneri" or "Collegio dei Geometri"; the space before the last word
    // comes from dei().
    return titoloEnte + u' ' + dei() + professionisti;
}

QString Edizione::nomeEnteDi() const
{
    // Ends with a space, ready for the name of the province.
    return nomeEnte() + u" della Provincia di "_s;
}
