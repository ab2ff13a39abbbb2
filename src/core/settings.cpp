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
    m_db.esegui(u"INSERT INTO VekGenerali (Nome, Valore, note) VALUES (?, ?, ?) "
                "ON CONFLICT (Nome) DO UPDATE SET Valore = excluded.Valore, note = excluded.note"_s,
                nome, valore, testoONull(note));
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
    return valore == u"1" || valore == u"-1";
}

int clsVekGenerali::operator()(const Intera &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    if (!voce)
        return impostazione.predefinita;
    bool numero = false;
    const int valore = voce->Valore.trimmed().toInt(&numero);
    if (!numero && impostazione.minimo == INT_MIN)
        return impostazione.predefinita;
    if (!numero || valore < impostazione.minimo || valore > impostazione.massimo)
        throw Errore(u"Parametro '"_s + impostazione.nome.toString() + u"' errato!"_s);
    return valore;
}

QString clsVekGenerali::operator()(const Testuale &impostazione) const
{
    const auto voce = LeggiByNome(impostazione.nome.toString());
    return voce && !voce->Valore.isEmpty() ? voce->Valore : impostazione.predefinita.toString();
}

QString clsVekGenerali::operator()(const Nota &impostazione) const
{
    return LeggiByNome(impostazione.nome.toString()).value_or(Voce{}).note;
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
    const auto parti = forma.match(voce ? voce->Valore : QString());
    if (!parti.hasMatch())
        return impostazione.predefinita;
    const double misura = parti.captured(1).replace(u',', u'.').toDouble();
    const QString unita = parti.captured(2);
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
