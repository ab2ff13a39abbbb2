/*
 * Builds and reads records of fixed width from a table of fields. The constructor sorts the fields
 * and checks that they fit, and the other methods rely on that. scrivi starts from a blank record
 * and lays each converted value over its own bytes; leggi cuts one field out and turns it into a
 * text, a number or a day. righe splits a whole file into records for leggi.
 */
#include "platform/values/fixed_record.h"

#include "platform/values/ansi.h"
#include "platform/values/error.h"
#include "platform/values/euro.h"

namespace {

using Campo = Tracciato::Campo;

[[noreturn]] void rifiuta(const Campo &campo, const QString &valore)
{
    throw Errore(u"Il valore \"%1\" non è valido per il campo %2 del tracciato."_s.arg(valore, campo.nome));
}

// True for an empty text too, which is how a missing number comes to be written as zeros.
bool soloCifre(QByteArrayView testo)
{
    return std::ranges::all_of(testo, [](char c) { return c >= '0' && c <= '9'; });
}

QByteArray scriviTesto(QString testo)
{
    for (QChar &c : testo) {
        if (c.isSpace() || c.category() == QChar::Other_Control)
            c = u' ';
    }
    return inAnsi(testo);
}

QByteArray scriviNumero(const Campo &campo, const QVariant &valore)
{
    const QByteArray cifre = valore.metaType() == QMetaType::fromType<Euro>()
                                 ? QByteArray::number(valore.value<Euro>().centesimi())
                                 : valore.toString().trimmed().toUtf8();
    // A minus sign is no digit, so negative amounts are refused as well. 12 in a field of width 7
    // becomes 0000012.
    if (cifre.size() > campo.larghezza || !soloCifre(cifre))
        rifiuta(campo, QString::fromUtf8(cifre));
    return cifre.rightJustified(campo.larghezza, '0');
}

QByteArray scriviData(const Campo &campo, const QVariant &valore)
{
    const QString testo = valore.toString();
    // The first ten characters hold the ISO day, so a value with a time behind it works too. An
    // empty value gives an invalid date, whose text is empty, and the field stays blank.
    const QDate giorno = QDate::fromString(testo.left(10), Qt::ISODate);
    if (!testo.isEmpty() && !giorno.isValid())
        rifiuta(campo, testo);
    return giorno.toString(campo.larghezza == 6 ? u"ddMMyy" : u"ddMMyyyy").toLatin1();
}

QByteArray scriviCampo(const Campo &campo, const QVariant &valore)
{
    switch (campo.tipo) {
    case Tracciato::Numero: return scriviNumero(campo, valore);
    case Tracciato::Data: return scriviData(campo, valore);
    case Tracciato::Maiuscolo: return scriviTesto(valore.toString().toUpper());
    case Tracciato::Testo: break;
    }
    return scriviTesto(valore.toString());
}

// Some senders leave out the blanks at the end of a record.
QByteArray ritaglia(QByteArrayView record, const Campo &campo)
{
    return record.toByteArray().mid(campo.posizione - 1, campo.larghezza).leftJustified(campo.larghezza);
}

} // namespace

Tracciato::Tracciato(int lunghezza, std::vector<Campo> campi) : m_lunghezza(lunghezza), m_campi(std::move(campi))
{
    std::ranges::sort(m_campi, {}, &Campo::posizione);
    // The first position still free. After a field at 4 of width 7 it is 11, so one at 10
    // overlaps; in a record of 120 it may reach 121. Starting from 1 also refuses position 0.
    int libera = 1;
    for (const Campo &campo : m_campi) {
        const bool sovrapposto = campo.posizione < std::exchange(libera, campo.posizione + campo.larghezza);
        if (sovrapposto || libera > lunghezza + 1
            || (campo.tipo == Data && campo.larghezza != 6 && campo.larghezza != 8))
            throw Errore(u"Il campo alla posizione %1 non sta nel tracciato."_s.arg(campo.posizione));
    }
}

const Campo &Tracciato::campo(const QString &nome) const
{
    const auto trovato = std::ranges::find(m_campi, nome, &Campo::nome);
    if (trovato == m_campi.end())
        throw Errore(u"Il tracciato non ha il campo %1."_s.arg(nome));
    return *trovato;
}

QByteArray Tracciato::scrivi(const QVariantMap &valori) const
{
    // Only for the throw: a misspelt name would otherwise leave its field blank unnoticed.
    for (auto nome = valori.keyBegin(); nome != valori.keyEnd(); ++nome)
        campo(*nome);
    QByteArray record(m_lunghezza, ' ');
    for (const Campo &campo : m_campi) {
        const QByteArray testo = scriviCampo(campo, valori.value(campo.nome, campo.testo)).left(campo.larghezza);
        record.replace(campo.posizione - 1, testo.size(), testo);
    }
    return record;
}

QVariant Tracciato::leggi(QByteArrayView record, const QString &nome) const
{
    const Campo &suo = campo(nome);
    const QByteArray testo = ritaglia(record, suo).trimmed();
    if (suo.tipo == Testo || suo.tipo == Maiuscolo)
        return daAnsi(testo);
    if (testo.isEmpty() || (suo.tipo == Data && testo.count('0') == testo.size()))
        return {};
    bool letto = false;
    const qint64 numero = testo.toLongLong(&letto);
    // toLongLong would accept a sign, which soloCifre refuses; a number too large for 64 bits
    // fails in letto.
    if (!letto || !soloCifre(testo))
        rifiuta(suo, daAnsi(testo));
    if (suo.tipo == Numero)
        return numero;
    // Two digits of a year count from 2000: 310125 is 31 January 2025. A day with blanks at either
    // end is shorter after trimming and is refused below.
    const QDate giorno(testo.mid(4).toInt() + (suo.larghezza == 6 ? 2000 : 0), testo.mid(2, 2).toInt(),
                       testo.left(2).toInt());
    if (!giorno.isValid() || testo.size() != suo.larghezza)
        rifiuta(suo, daAnsi(testo));
    return giorno;
}

QByteArrayList Tracciato::righe(const QByteArray &file)
{
    // "\r\n" becomes two breaks with an empty line between them, which removeIf drops.
    QByteArrayList righe = QByteArray(file).replace('\r', '\n').split('\n');
    righe.removeIf([](const QByteArray &riga) { return riga.isEmpty() || riga == "\x1a"; }); // an old end-of-file mark
    return righe;
}
