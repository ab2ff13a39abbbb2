/*
 * Plays the user from two queues: m_risposte for buttons, m_testi for whatever is typed or chosen,
 * each used from the front. Files, fonts and colours share m_testi, so a test must enter them in
 * the order in which the program asks.
 */
#include "support/scripted_dialogue.h"

#include "support/shared.h"

#include <QPrinter>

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

Risposta DialogoProva::domanda(const QString &testo, const QString &, std::initializer_list<Risposta> risposte, Icona,
                               std::optional<Risposta> proposta)
{
    // Without a proposal the first button is the default, so the list must not be empty.
    m_predefinita = proposta.value_or(*risposte.begin());
    m_detti << testo;
    return prossima(m_risposte, testo);
}

std::optional<QString> DialogoProva::chiediTesto(const QString &testo, const QString &, const QString &)
{
    m_detti << testo;
    const QString risposta = prossima(m_testi, testo);
    // Null means that the user gave up; an empty text that is not null is still an answer.
    return risposta.isNull() ? std::nullopt : std::optional(risposta);
}

QString DialogoProva::file(const QString &titolo)
{
    return prossima(m_testi, titolo);
}

std::optional<QFont> DialogoProva::scegliCarattere(const QFont &)
{
    QFont carattere;
    const QString risposta = prossima(m_testi, u"Carattere"_s);
    return !risposta.isNull() && carattere.fromString(risposta) ? std::optional(carattere) : std::nullopt;
}

std::optional<QColor> DialogoProva::scegliColore(const QColor &)
{
    const QString risposta = prossima(m_testi, u"Colore"_s);
    return risposta.isNull() ? std::nullopt : std::optional(QColor(risposta));
}

std::unique_ptr<QPrinter> DialogoProva::collegaStampante(const QString &nome)
{
    // Counts across all dialogues, because they share one temporary folder and would otherwise
    // overwrite each other's files.
    static int numero = 0;
    m_stampati.push_back({nome, condiviso<QTemporaryDir>().filePath(u"%1.pdf"_s.arg(++numero))});
    auto stampante = std::make_unique<QPrinter>(QPrinter::HighResolution);
    stampante->setOutputFileName(m_stampati.back().pdf);
    return stampante;
}
