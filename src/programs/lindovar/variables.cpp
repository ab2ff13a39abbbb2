/*
 * Turns the lines of a variables file into the members of Variabili. A table links each key to a
 * pointer to its member, and the member's type chooses how the value is read. Unknown keys are
 * passed over, but a value that can't be converted throws and ends the reading.
 */
#include "programs/lindovar/variables.h"

#include "platform/values/error.h"

namespace {

// The numbers that writers of variables files know these errors by.
[[noreturn]] void nonConvertibile()
{
    throw Errore(u"13 - Tipo non corrispondente"_s);
}

// The number a text begins with, 0 without one.
int intero(const QString &valore)
{
    static const QRegularExpression numero(u"^[+-]?\\d*\\.?\\d*"_s);
    // "12,5" gives 12, since the match ends at the comma, and "abc" gives 0. Halves go to the even
    // number by default: "2.5" gives 2.
    const double letto = std::nearbyint(numero.match(valore).captured().toDouble());
    // Tested before the cast, because converting a double outside the range of int is undefined.
    if (letto < INT_MIN || letto > INT_MAX)
        throw Errore(u"6 - Overflow"_s);
    return int(letto);
}

bool logico(const QString &valore)
{
    bool numero = false;
    const double letto = valore.toDouble(&numero);
    const bool vero = valore.compare(u"True", Qt::CaseInsensitive) == 0;
    if (!numero && !vero && valore.compare(u"False", Qt::CaseInsensitive) != 0)
        nonConvertibile();
    // Any number but 0 is true, so "-1" is true; "yes" and an empty value have already thrown.
    return vero || (numero && letto != 0);
}

QDate data(const QString &valore)
{
    const QDate letta = QDate::fromString(valore, u"d/M/yyyy"_s);
    if (!letta.isValid())
        nonConvertibile();
    return letta;
}

using Membro = std::variant<QString Variabili::*, bool Variabili::*, int Variabili::*, QDate Variabili::*>;

const QHash<QString, Membro> &chiavi()
{
// Makes the key and the member pointer from one word, so they can't differ. A new member needs an
// entry below before a file can set it, and keys are case-sensitive.
#define CHIAVE(nome)                            \
    {                                           \
        QStringLiteral(#nome), &Variabili::nome \
    }
    static const QHash<QString, Membro> tutte{
        CHIAVE(ReportPathName), CHIAVE(DbPathName),   CHIAVE(PdfPathName),      CHIAVE(StampaImmediata),
        CHIAVE(Section),        CHIAVE(FieldCdMatr),  CHIAVE(SectionSubReport), CHIAVE(FieldPicture),
        CHIAVE(FieldProt),      CHIAVE(FieldData),    CHIAVE(FieldNumRec),      CHIAVE(Debug),
        CHIAVE(Formula),        CHIAVE(DataRegIni),   CHIAVE(DataRegFin),       CHIAVE(ProtIni),
        CHIAVE(ProtFin),        CHIAVE(NumRec),       CHIAVE(Intestazione),     CHIAVE(CdMatr),
        CHIAVE(NrIscrizione),   CHIAVE(CartellaFoto),
    };
#undef CHIAVE
    return tutte;
}

} // namespace

void Variabili::ImpostaVariabile(const QString &riga)
{
    const qsizetype uguale = riga.indexOf(u'=');
    const auto chiave = chiavi().find(riga.left(uguale).trimmed());
    if (uguale < 0 || chiave == chiavi().end())
        return;
    // Only the first "=" separates, so a value may contain others.
    const QString valore = riga.mid(uguale + 1);
    if (const auto *testo = std::get_if<QString Variabili::*>(&*chiave))
        this->**testo = valore.trimmed();
    else if (const auto *scelta = std::get_if<bool Variabili::*>(&*chiave))
        this->**scelta = logico(valore);
    else if (const auto *numero = std::get_if<int Variabili::*>(&*chiave))
        this->**numero = intero(valore.trimmed());
    else if (const auto *giorno = std::get_if<QDate Variabili::*>(&*chiave))
        this->**giorno = data(valore.trimmed());
}

void Variabili::LeggiFileVariabili(const QString &percorso)
{
    QFile file(percorso);
    if (!file.exists())
        throw Errore(u"53 - File non trovato"_s);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(u"70 - "_s + file.errorString());
    // Accepts lines ending in LF or CRLF; a carriage return left on would make a value such as
    // "True" unreadable.
    for (const QString &riga : QString::fromLocal8Bit(file.readAll()).split(u'\n'))
        ImpostaVariabile(riga.endsWith(u'\r') ? riga.chopped(1) : riga);
}
