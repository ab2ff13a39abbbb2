/*
 * Checks, computes and reads back Italian tax codes. Sixteen characters hold three letters each
 * for surname and first name, then year, month, day with sex, place of birth and a check letter.
 * haLaForma comes before whatever reads a code by position, and wants capitals. Codes whose digits
 * were replaced by letters to tell namesakes apart go through senzaOmocodia before their date or
 * place is read. Places are looked up as they were on the day of birth.
 */
#include "registers/common/people/tax_code.h"

#include "platform/database/database.h"
#include "platform/values/refusal.h"
#include "platform/values/texts.h"

namespace {

// The letter for a month stands at its number less one: March is C.
constexpr QStringView mesi = u"ABCDEHLMPRST";
constexpr QStringView cifreOmocodia = u"LMNPQRSTUV"; // for 0 to 9
// Counted from zero: year 6 and 7, day 9 and 10, the place's digits 12 to 14. Month and place
// letter lie between them.
constexpr std::array posizioniCifre{6, 7, 9, 10, 12, 13, 14};
constexpr int etaMinima = 16;

// Digits and letters both start at 0, so '1' and 'B' are both 1. A small letter would give a value
// beyond the table in valoreDispari.
int valorePari(QChar c)
{
    return c.isDigit() ? c.unicode() - '0' : c.unicode() - 'A';
}

int valoreDispari(QChar c)
{
    static constexpr std::array valori{1,  0,  5, 7, 9, 13, 15, 17, 19, 21, 2,  4,  18,
                                       20, 11, 3, 6, 8, 12, 14, 16, 10, 22, 25, 24, 23};
    return valori[size_t(valorePari(c))];
}

QChar letteraDiControllo(QStringView primiQuindici)
{
    // The standard counts places from 1, so its odd ones have even indices here. The loop stops
    // after fifteen, so a whole code may be passed.
    int somma = 0;
    for (qsizetype i = 0; i < 15; ++i)
        somma += i % 2 == 0 ? valoreDispari(primiQuindici[i]) : valorePari(primiQuindici[i]);
    return QChar(u'A' + somma % 26);
}

// Three letters: consonants first, then vowels, then X. A first name leaves out its second consonant when it has four.
QString treLettere(const QString &testo, bool nome)
{
    QString consonanti;
    QString vocali;
    const QString lettere = Testi::normalizzaLettere(testo);
    for (const QChar c : lettere) {
        if (c == u'*')
            continue;
        (u"AEIOU"_s.contains(c) ? vocali : consonanti) += c;
    }
    if (consonanti.isEmpty() && vocali.isEmpty())
        throw Errore(u"Nominativo impossibile!"_s);
    // Gianfranco has G N F R N C; without the N the result is GFR. A surname keeps its first
    // three.
    if (nome && consonanti.size() >= 4)
        consonanti.remove(1, 1);
    // At least one letter is there by now, so two X are enough: Fo gives FOX.
    return (consonanti + vocali + u"XX"_s).left(3);
}

bool haLaForma(const QString &codice)
{
    // Where a digit belongs, the letters of cifreOmocodia pass too: L to V without O.
    static const QRegularExpression forma(
        u"^[A-Z]{6}[0-9L-NP-V]{2}[ABCDEHLMPRST][0-9L-NP-V]{2}[A-Z][0-9L-NP-V]{3}[A-Z]$"_s);
    return forma.match(codice).hasMatch();
}

// Women's days count from 41.
QDate dataDi(const QString &codice, int secolo)
{
    const int giorno = QStringView(codice).mid(9, 2).toInt();
    // Day 45 is the 5th. Impossible days, such as 35, give an invalid date, which the callers test
    // for.
    return QDate(secolo + QStringView(codice).mid(6, 2).toInt(), int(mesi.indexOf(codice[8])) + 1,
                 giorno > 40 ? giorno - 40 : giorno);
}

} // namespace

bool CodiceFiscale::partitaIvaValida(const QString &numero)
{
    static const QRegularExpression undiciCifre(u"^[0-9]{11}$"_s);
    if (!undiciCifre.match(numero).hasMatch())
        return false;
    int somma = 0;
    for (qsizetype i = 0; i < 11; ++i) {
        // Every second digit is doubled, and a result of two digits is reduced to their sum: 8
        // gives 16, then 7.
        const int cifra = numero[i].digitValue() * (i % 2 == 0 ? 1 : 2);
        somma += cifra > 9 ? cifra - 9 : cifra;
    }
    return somma % 10 == 0;
}

bool CodiceFiscale::valido(const QString &codice)
{
    // An empty code passes, and so does the eleven-digit number that may stand in its place.
    if (codice.isEmpty() || partitaIvaValida(codice))
        return true;
    const QString maiuscolo = codice.toUpper();
    // The shape is tested first, or a short code would be read past its end.
    return haLaForma(maiuscolo) && letteraDiControllo(maiuscolo) == maiuscolo[15];
}

QString CodiceFiscale::errore(const QString &codice, const QString &cognome, const QString &nome)
{
    const QString maiuscolo = codice.trimmed().toUpper();
    if (maiuscolo.size() != 16)
        return u"Il codice fiscale deve essere di 16 caratteri!"_s;
    if (!haLaForma(maiuscolo))
        return u"Il codice fiscale contiene caratteri non ammessi!"_s;
    if (letteraDiControllo(maiuscolo) != maiuscolo[15])
        return u"Il carattere di controllo del codice fiscale è errato!"_s;
    // The century is unknown, but 2000 will do: years 01 to 99 are leap years alike in both, and
    // of 1900 and 2000 only the latter has a 29 February.
    if (!dataDi(senzaOmocodia(maiuscolo), 2000).isValid())
        return u"La data di nascita del codice fiscale è impossibile!"_s;
    // A blank name is not compared, so the code can be checked on its own.
    if (!cognome.trimmed().isEmpty() && treLettere(cognome, false) != maiuscolo.left(3))
        return u"Il codice fiscale non corrisponde al cognome!"_s;
    if (!nome.trimmed().isEmpty() && treLettere(nome, true) != maiuscolo.mid(3, 3))
        return u"Il codice fiscale non corrisponde al nome!"_s;
    return {};
}

QString CodiceFiscale::calcola(const Persona &persona, const QString &codiceLuogo)
{
    const bool donna = persona.sesso.toUpper() == u"F";
    QStringList mancano;
    for (const auto &[manca, dato] : {std::pair{persona.cognome.trimmed().isEmpty(), u"cognome"_s},
                                      {persona.nome.trimmed().isEmpty(), u"nome"_s},
                                      {!donna && persona.sesso.toUpper() != u"M", u"sesso"_s},
                                      {!persona.nascita.isValid(), u"data di nascita"_s},
                                      {codiceLuogo.size() != 4, u"luogo di nascita"_s}})
        if (manca)
            mancano += dato;
    // Whatever is missing is named in one message. Past this point the date is valid, so the month
    // can serve as an index.
    if (!mancano.isEmpty())
        throw Rifiuto(u"Dati incompleti per il calcolo del codice fiscale: %1"_s.arg(mancano.join(u", "_s)));
    // A woman born on the 5th gets 45, a man "05".
    const int giorno = persona.nascita.day() + (donna ? 40 : 0);
    const QString codice = treLettere(persona.cognome, false) + treLettere(persona.nome, true)
                           + persona.nascita.toString(u"yy"_s) + mesi[persona.nascita.month() - 1]
                           + QString::number(giorno).rightJustified(2, u'0') + codiceLuogo.toUpper();
    return codice + letteraDiControllo(codice);
}

QString CodiceFiscale::codiceLuogo(Database &db, const Persona &persona)
{
    const QString comune = persona.comune.trimmed();
    const QString provincia = persona.provincia.trimmed().toUpper();
    if (provincia != u"EE") {
        // PATERNO is not PATERNÒ where both exist. One that has ceased since comes before its successor of the same
        // name. Most names are written as in the table, and are found without reading all of it.
        for (const QString &quale :
             {u"Comune = upper(?1) AND Provincia = ?3"_s, u"stesso_luogo(Comune, ?1) OR stesso_luogo(Comune2, ?1)"_s}) {
            // Comparisons yield 0 or 1, and 0 sorts first: the right province goes before the
            // exact spelling, and that before the date of ending.
            const QVariant codice =
                db.valore(u"SELECT ISTAT FROM italia_comuni WHERE (%1) AND ISTAT IS NOT NULL "
                          "AND (DataFine IS NULL OR DataFine >= ?2) "
                          "ORDER BY Provincia <> ?3, Comune <> upper(?1), DataFine IS NULL, DataFine"_s.arg(quale),
                          comune, persona.nascita, provincia);
            if (!codice.isNull())
                return codice.toString();
        }
    }
    // Reached with province EE, and also when no Italian town was found. The state may stand in
    // either field, as datiNascita fills both.
    const QVariant stato = db.valore(u"SELECT id_cittadinanza % 1000 FROM tb_cittadinanze "
                                     "WHERE stesso_luogo(ds_stato_estero, ?) OR stesso_luogo(ds_stato_estero, ?)"_s,
                                     persona.stato.trimmed(), comune);
    // Remainder 12 gives "Z012"; an empty result makes calcola report the place as missing.
    return stato.isNull() ? QString() : u'Z' + stato.toString().rightJustified(3, u'0');
}

QString CodiceFiscale::senzaOmocodia(const QString &codice)
{
    QString risultato = codice.toUpper();
    // A malformed code comes back merely in capitals, so callers have to test the shape again.
    if (!haLaForma(risultato))
        return risultato;
    for (const int posizione : posizioniCifre) {
        // The index is the digit itself: L becomes 0, M becomes 1. Real digits are not found and
        // stay.
        const qsizetype cifra = cifreOmocodia.indexOf(risultato[posizione]);
        if (cifra >= 0)
            risultato[posizione] = QChar(int('0' + cifra));
    }
    // The check letter was computed over the replaced characters and no longer fits.
    risultato[15] = letteraDiControllo(risultato);
    return risultato;
}

CodiceFiscale::DatiNascita CodiceFiscale::datiNascita(Database &db, const QString &codice, QDate oggi)
{
    const QString cifre = senzaOmocodia(codice.trimmed());
    if (!haLaForma(cifre))
        return {};
    // The first digit of the day tells the sex: men's days end at 31, women's begin at 41.
    DatiNascita dati{.data = dataDi(cifre, 2000), .sesso = cifre[9] >= u'4' ? u"F"_s : u"M"_s};
    // The later century is tried first and dropped for anybody who would be under 16. On a day in
    // 2025, year 05 stays 2005, while 15 becomes 1915.
    if (!dati.data.isValid() || dati.data.addYears(etaMinima) > oggi)
        dati.data = dataDi(cifre, 1900);
    const QString luogo = codiceLuogo(cifre);
    if (luogo[0] == u'Z') {
        // Several ids may share their last three digits; the lowest comes first.
        dati.stato = db.valore(u"SELECT ds_stato_estero FROM tb_cittadinanze WHERE id_cittadinanza % 1000 = ? "
                               "ORDER BY id_cittadinanza"_s,
                               luogo.mid(1).toInt())
                         .toString();
        dati.comune = dati.stato;
        dati.provincia = u"EE"_s;
        return dati;
    }
    dati.stato = u"ITALIA"_s;
    // Leaves out towns that had ended before the birth. If none is found, town and province stay
    // empty beside ITALIA.
    if (const auto comune =
            db.primaRiga(u"SELECT Comune, Provincia FROM italia_comuni WHERE ISTAT = ? "
                         "AND (DataFine IS NULL OR DataFine >= ?) ORDER BY DataFine IS NULL, DataFine"_s,
                         luogo, dati.data)) {
        dati.comune = comune->testo(0);
        dati.provincia = comune->testo(1);
    }
    return dati;
}
