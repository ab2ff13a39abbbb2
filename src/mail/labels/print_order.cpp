/*
 * Keeps the user's label order in his settings as a string of digits, beside a description in
 * words that can be shown without reading the digits.
 */
#include "mail/labels/print_order.h"

namespace Etichette {

static const QString postoChiavi = u"etichette/tsort"_s;
static const QString postoDescrizione = u"etichette/dsort"_s;

Ordinamento Ordinamento::letto()
{
    Ordinamento ordine;
    // Unknown and repeated characters are dropped, so a stored "0270" comes back as "02".
    for (const QChar chiave : QSettings().value(postoChiavi).toString()) {
        if (!nomeDi(chiave).isEmpty() && !ordine.chiavi.contains(chiave))
            ordine.chiavi += chiave;
    }
    return ordine;
}

QString Ordinamento::descrizioneLetta()
{
    return QSettings().value(postoDescrizione).toString();
}

QString Ordinamento::nomeDi(QChar chiave)
{
    // The place in the list is the digit of the key. A character that is no digit counts as -1,
    // and value() answers an empty text outside the list.
    return QStringList{u"CAP"_s, u"COGNOME E NOME"_s, u"COMUNE"_s}.value(chiave.digitValue());
}

QString Ordinamento::descrizione() const
{
    QStringList nomi;
    for (const QChar chiave : chiavi)
        nomi << nomeDi(chiave);
    return u"Stampa ordinata per : "_s + nomi.join(u", ");
}

void Ordinamento::salva() const
{
    QSettings preferenze;
    preferenze.setValue(postoDescrizione, descrizione());
    preferenze.setValue(postoChiavi, chiavi);
}

} // namespace Etichette
