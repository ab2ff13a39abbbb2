/*
 * Lists the label formats of the chosen kind of printer, loads one into the boxes and reads the
 * boxes back as a FormatoFoglio. A change of printer kind runs elenca(), which fills the list and
 * calls carica(); that fills the boxes, lets adegua() correct the pitches and redraw the preview,
 * and then tells the window through m_caricato. Edits in a box go straight to adegua(). What
 * leaves the panel for saving or printing goes through formato(), which adjusts and checks first.
 */
#include "mail/labels/format_panel.h"

#include "ui/lists.h"

namespace Etichette {

using enum FormatoFoglio::Misura;

PannelloFormato::PannelloFormato(Finestra &finestra, std::function<void()> caricato)
    : m_finestra(finestra),
      m_caricato(std::move(caricato)),
      m_tipo(conNome(u"TipoStampa"_s,
                     new CampoOpzioni({{u"Ad aghi"_s, u"A"_s}, {u"Laser"_s, u"L"_s}}, u"L"_s, Qt::Horizontal))),
      m_alimentazione(
          conNome(u"alimenta"_s, nuovaLista(finestra.db(), u"SELECT descrizione, codice FROM tb_alimentazione"_s))),
      m_unita(conNome(u"unita"_s, nuovaLista(finestra.db(), u"SELECT descrizione, codice FROM tb_misura"_s))),
      m_colonne(casella(u"numero0"_s, 1)),
      m_righe(casella(u"numero1"_s, 1))
{
    // The index is that of FormatoFoglio::Misura, and the names are those controlla() refuses
    // with: dm_etichetta4 is the height.
    for (size_t i = 0; i < m_misure.size(); ++i)
        m_misure[i] = casella(u"dm_etichetta%1"_s.arg(i), 0.1);
    finestra.quando(m_tipo, &CampoOpzioni::cambiata, [this] { elenca(); });
    finestra.quando(m_elenco, &QListWidget::currentRowChanged, [this] { carica(); });
    finestra.quando(m_unita, &QComboBox::currentIndexChanged, [this] { cambiaUnita(); });
    m_alimentazione->setCurrentIndex(0);
    m_unita->setCurrentIndex(1);
}

CasellaMisura *PannelloFormato::casella(const QString &nome, double passo)
{
    auto *nuova = conNome(nome, new CasellaMisura(passo));
    m_finestra.quando(nuova, &QAbstractSpinBox::editingFinished, [this] { adegua(); });
    return nuova;
}

Elemento PannelloFormato::contenuto()
{
    return Fila{
        Colonna{Gruppo{u"Informazioni Stampante", Colonna{m_tipo, Modulo{{u"Alimentazione:", m_alimentazione}}}},
                etichetta(u"Etichetta:"_s, m_elenco), m_elenco},
        Gruppo{u"Misure", Modulo{{u"Unità di misura:", m_unita},
                                 {u"Margine superiore", m_misure[MargineSuperiore]},
                                 {u"Margine laterale", m_misure[MargineLaterale]},
                                 {u"Passo verticale", m_misure[PassoVerticale]},
                                 {u"Passo orizzontale", m_misure[PassoOrizzontale]},
                                 {u"Altezza etichetta", m_misure[Altezza]},
                                 {u"Larghezza etichetta", m_misure[Larghezza]},
                                 {u"Numero orizzontale", m_colonne},
                                 {u"Numero verticale", m_righe}}},
        Gruppo{u"Anteprima", m_anteprima},
    };
}

void PannelloFormato::elenca()
{
    {
        // Clearing and choosing a row would each run carica() through the signal; it is called
        // once below instead, also when the list is empty and the boxes get the defaults.
        const QSignalBlocker zitto(m_elenco);
        m_formati = formati(m_finestra.db(), laser());
        m_elenco->clear();
        for (const FormatoFoglio &formato : m_formati)
            m_elenco->addItem(formato.nome);
        m_elenco->setCurrentRow(0);
    }
    m_alimentazione->setEnabled(laser());
    carica();
}

void PannelloFormato::scegli(int codice)
{
    // A code that isn't listed leaves the choice as it was.
    if (const auto trovato = std::ranges::find(m_formati, codice, &FormatoFoglio::codice); trovato != m_formati.end())
        m_elenco->setCurrentRow(int(trovato - m_formati.begin()));
}

FormatoFoglio PannelloFormato::formato()
{
    // Comes first, so that the boxes show the raised pitches that the checks and the caller then
    // get.
    adegua();
    const FormatoFoglio formato = letto();
    formato.controlla();
    return formato;
}

FormatoFoglio PannelloFormato::letto() const
{
    // The cap comes before the conversion, because a huge number would not fit an int. Decimals
    // are cut: 3,7 counts as 3.
    const auto quante = [](const CasellaMisura *casella) { return int(std::min(casella->valore(), 1000.0)); };
    // Starting from the listed format keeps its name and code, even when the measures were edited
    // since.
    FormatoFoglio formato = scelto() ? m_formati.at(size_t(m_elenco->currentRow())) : FormatoFoglio();
    std::ranges::transform(m_misure, formato.misure.begin(), &CasellaMisura::valore);
    formato.colonne = quante(m_colonne);
    formato.righe = quante(m_righe);
    formato.laser = laser();
    // Without a choice the code would read as 0, which is inches; -1 makes controlla() refuse
    // instead.
    formato.unita = m_unita->scelto() ? m_unita->codice().toInt() : -1;
    formato.alimentazione = m_alimentazione->codice().toInt();
    return formato;
}

void PannelloFormato::carica()
{
    const FormatoFoglio formato = scelto() ? m_formati.at(size_t(m_elenco->currentRow())) : FormatoFoglio();
    // The unit goes before the measures, since imposta() writes the suffix that cambiaUnita() has
    // set by then.
    if (scelto())
        m_unita->setCurrentIndex(m_unita->findData(formato.unita));
    for (size_t i = 0; i < m_misure.size(); ++i)
        m_misure[i]->imposta(formato.misure[i]);
    m_colonne->imposta(formato.colonne);
    m_righe->imposta(formato.righe);
    adegua();
    m_caricato();
}

// Converts no numbers: 2,5 stays 2,5 and counts in the new unit, so the preview changes size.
// Without a unit the suffix is empty.
void PannelloFormato::cambiaUnita()
{
    static const QStringList suffissi{u"\""_s, u" cm"_s, u" pt"_s, u" pi"_s};
    const FormatoFoglio formato = letto();
    for (CasellaMisura *misura : m_misure)
        misura->impostaUnita(suffissi.value(formato.unita));
    m_anteprima->mostra(formato.foglio(), !laser());
}

void PannelloFormato::adegua()
{
    FormatoFoglio formato = letto();
    formato.adeguaPassi();
    for (const auto passo : {PassoVerticale, PassoOrizzontale}) {
        // Only a raised pitch is written back, so that what the user typed isn't reformatted. With
        // a height of 3 and a pitch of 2, the pitch box becomes 3.
        if (formato.misure[passo] != m_misure[passo]->valore())
            m_misure[passo]->imposta(formato.misure[passo]);
    }
    // On continuous forms a single row or column has no next label to measure to, so its pitch
    // can't be edited.
    m_misure[PassoVerticale]->setEnabled(laser() || formato.righe > 1);
    m_misure[PassoOrizzontale]->setEnabled(laser() || formato.colonne > 1);
    m_anteprima->mostra(formato.foglio(), !laser());
}

} // namespace Etichette
