/*
 * Gathers what the caller changes in a report, formulas and tables written straight into its
 * layout and selections kept aside, until componi() hands it all to the typesetting as one query.
 */
#include "platform/reports/report.h"

#include "platform/reports/typesetting.h"

const OggettoReport &SezioneInStampa::oggetto(const QString &cercato, OggettoReport::Tipo tipo) const
{
    for (const OggettoReport &oggetto : m_sezione.oggetti) {
        if (oggetto.nome == cercato && oggetto.tipo == tipo)
            return oggetto;
    }
    throw Errore(u"La sezione %1 del report non ha l'oggetto %2."_s.arg(nome, cercato));
}

const QVariant &SezioneInStampa::valore(const QString &campo) const
{
    return m_valori[size_t(oggetto(campo, OggettoReport::Campo).colonna)];
}

void SezioneInStampa::impostaImmagine(const QString &immagine, const QString &file)
{
    m_immagini[oggetto(immagine, OggettoReport::Immagine).nome] = file;
}

void Report::richiede(const QString &formula) const
{
    if (!haFormula(formula))
        throw Errore(u"Il report %1 non ha la formula %2."_s.arg(QFileInfo(m_layout.file).fileName(), formula));
}

void Report::offri(const QString &nome, const QVariant &valore)
{
    if (haFormula(nome))
        imposta(nome, valore);
}

void Report::impostaFormula(const QString &nome, const Condizione &formula)
{
    richiede(nome);
    m_layout.formule.imposta(nome, formula);
}

void Report::impostaSql(const QString &nome, const QString &espressione)
{
    richiede(nome);
    m_layout.formule.impostaSql(nome, {espressione, {}});
}

void Report::sostituisci(const QString &tabella, const QString &righe)
{
    // The lookahead takes the name where it is joined, not where it qualifies a column: "JOIN
    // conti ON conti.id = r.id" becomes "JOIN (SELECT ...) conti ON conti.id = r.id". The name
    // stays as an alias, so the layout's formulas still find their columns.
    const QRegularExpression unita(u"\\b%1(?=\\s+(ON|USING|\\w+\\s+JOIN|JOIN)\\b|\\s*$)"_s.arg(tabella),
                                   QRegularExpression::CaseInsensitiveOption);
    m_layout.dati.replace(unita, righe + u' ' + tabella);
}

DocumentoStampa Report::componi(Database &db) const
{
    // The typesetting may adapt the columns of the layout it is given, so it works on a copy,
    // which outlives the query's references to it.
    LayoutReport layout = m_layout;
    return Impaginatore(db, layout, quandoStampa).componi({layout, layout.formule, m_selezione, m_selezioneGruppi});
}
