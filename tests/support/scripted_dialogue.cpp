#include "support/scripted_dialogue.h"

namespace {

template<class T> T prossima(std::vector<T> &script, const QString &domanda)
{
    if (script.empty())
        throw std::logic_error((u"Domanda senza risposta nel copione: "_s + domanda).toStdString());
    const T risposta = script.front();
    script.erase(script.begin());
    return risposta;
}

} // namespace

Risposta DialogoProva::domanda(const QString &testo, const QString &, std::initializer_list<Risposta>, Icona)
{
    m_detti << testo;
    return prossima(m_risposte, testo);
}

std::optional<QString> DialogoProva::chiediTesto(const QString &testo, const QString &, const QString &)
{
    m_detti << testo;
    const QString risposta = prossima(m_testi, testo);
    return risposta.isNull() ? std::nullopt : std::optional(risposta);
}

QString DialogoProva::file(const QString &titolo)
{
    return prossima(m_testi, titolo);
}
