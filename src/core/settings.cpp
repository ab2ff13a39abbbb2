/*
 * Reads and writes named settings as rows of the table VekGenerali, with the type of the
 * descriptor choosing the overload. Each read goes through LeggiByNome, which asks the database
 * anew, so nothing is cached here; the overload then turns the text into a flag, number, date or
 * length and decides when the default applies. Writes through imposta end in scriviValore or
 * scriviNota, which leave the other column of an existing row alone.
 */
#include "core/settings.h"

std::optional<clsVekGenerali::Voce> clsVekGenerali::LeggiByNome(const QString &nome) const
{
    const auto riga = m_db.primaRiga(u"SELECT Valore, note, dati FROM VekGenerali WHERE Nome = ?"_s, nome);
    if (!riga)
        return std::nullopt;
    return Voce{riga->testo(0), riga->testo(1), riga->testo(2)};
}

void clsVekGenerali::ScriviByNome(const QString &nome, const QString &valore, const QString &note)
{
    // On a conflict both columns are overwritten, so a call without a note also replaces the
    // stored one; dati stays. ON CONFLICT needs a unique index on Nome, here and in the two
    // statements below.
    m_db.esegui(u"INSERT INTO VekGenerali (Nome, Valore, note) VALUES (?, ?, ?) "
                "ON CONFLICT (Nome) DO UPDATE SET Valore = excluded.Valore, note = excluded.note"_s,
                nome, valore, testoONull(note));
}

void clsVekGenerali::scriviNota(const QString &nome, const QString &nota, const QString &valoreNuovo)
{
    // valoreNuovo only counts when the row is created; an existing row keeps its Valore.
    m_db.esegui(u"INSERT INTO VekGenerali (Nome, Valore, note) VALUES (?, ?, ?) "
                "ON CONFLICT (Nome) DO UPDATE SET note = excluded.note"_s,
                nome, valoreNuovo, testoONull(nota));
}

void clsVekGenerali::scriviValore(const QString &nome, const QString &valore)
{
    m_db.esegui(u"INSERT INTO VekGenerali (Nome, Valore) VALUES (?, ?) "
                "ON CONFLICT (Nome) DO UPDATE SET Valore = excluded.Valore"_s,
                nome, valore);
}

bool clsVekGenerali::operator()(const Logica &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    if (!voce)
        return impostazione.predefinita;
    const QString valore = voce->Valore.trimmed();
    // The default is for a missing row only. A row with any other text, even an empty one, is
    // false although predefinita may be true.
    return valore == u"1" || valore == u"-1";
}

int clsVekGenerali::operator()(const Intera &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    if (!voce)
        return impostazione.predefinita;
    bool numero = false;
    const int valore = voce->Valore.trimmed().toInt(&numero);
    // Text that is no int gives the default only if the setting has no lower bound. With minimo =
    // 1, "abc" goes on to the error below, just as 0 does.
    if (!numero && impostazione.minimo == INT_MIN)
        return impostazione.predefinita;
    if (numero && valore >= impostazione.minimo && valore <= impostazione.massimo)
        return valore;
    const QString errore = u"Parametro '"_s + impostazione.nome.toString() + u"' errato!"_s;
    if (!m_dialogo)
        throw Errore(errore);
    m_dialogo->mostra(errore, Icona::Errore);
    return 0;
}

QString clsVekGenerali::operator()(const Testuale &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    // An empty value counts as not set, like a missing row. Other text is returned untrimmed.
    return voce && !voce->Valore.isEmpty() ? voce->Valore : impostazione.predefinita.toString();
}

QString clsVekGenerali::operator()(const Nota &impostazione) const
{
    return LeggiByNome(impostazione.nome.toString()).value_or(Voce{}).note;
}

QDate clsVekGenerali::operator()(const DataInNota &impostazione) const
{
    // Ten characters are the length of 2024-03-05, so whatever follows such a date in the note is
    // cut off.
    const QString testo = (*this)(Nota{impostazione.nome}).trimmed().left(10);
    const QDate giorno = QDate::fromString(testo, Qt::ISODate);
    return giorno.isValid() ? giorno : QDate::fromString(testo, u"d/M/yyyy"_s); // as older versions wrote it
}

bool clsVekGenerali::operator()(const Presenza &impostazione) const
{
    return LeggiByNome(impostazione.nome.toString()).has_value();
}

int clsVekGenerali::operator()(const Lunghezza &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    static const QRegularExpression forma(u"^\\s*(\\d+(?:[.,]\\d+)?)\\s*(cm|\")?\\s*$"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    // A missing row is matched as empty text, which fails for want of a digit and so gives the
    // default, as unreadable text does.
    const auto parti = forma.match(voce ? voce->Valore : QString());
    if (!parti.hasMatch())
        return impostazione.predefinita;
    const double misura = parti.captured(1).replace(u',', u'.').toDouble();
    const QString unita = parti.captured(2);
    // An inch has 1440 twips: "2,5 cm" becomes 2.5 * 1440 / 2.54 = 1417.3, rounded to 1417, while
    // a bare "300" stays 300.
    return qRound(misura * (unita.isEmpty() ? 1 : unita == u"\"" ? 1440 : 1440 / 2.54));
}

void clsVekGenerali::imposta(const Logica &impostazione, bool valore)
{
    scriviValore(impostazione.nome.toString(), valore ? u"1"_s : u"0"_s);
}

void clsVekGenerali::imposta(const Intera &impostazione, int valore)
{
    scriviValore(impostazione.nome.toString(), QString::number(valore));
}

void clsVekGenerali::imposta(const Testuale &impostazione, const QString &valore)
{
    scriviValore(impostazione.nome.toString(), valore);
}

void clsVekGenerali::imposta(const Nota &impostazione, const QString &nota)
{
    // A row that only holds a note has always had a full stop as its value.
    scriviNota(impostazione.nome.toString(), nota, u"."_s);
}

void clsVekGenerali::imposta(const DataInNota &impostazione, QDate giorno)
{
    // A row created here gets the value 0, so the same name read as Logica is false.
    scriviNota(impostazione.nome.toString(), giorno.toString(Qt::ISODate), u"0"_s);
}

bool clsVekGenerali::InizialiMaiuscole(const QString &campo) const
{
    // Logica holds only a view of the name, so nome must outlive the lookup. Without a row for the
    // field the answer is false.
    const QString nome = campo + u"InizialiMaiuscole"_s;
    return (*this)(Logica{nome});
}
