/*
 * Shows a staged change in a grid, one row for each difference, and lets the user flip, accept,
 * suspend or reject. apri builds the Revisione and either fills the widgets through mostra or,
 * with no differences, offers nothing to choose and closes the change. Choices go through scambia,
 * which changes the Revisione first and then the cell. The three buttons go through concludi,
 * which asks, runs the outcome and tells the owner through m_conclusa.
 */
#include "exchange/online/review/review_panel.h"

#include "national/link/notices.h"
#include "ui/grid_values.h"

namespace Sorvane {

namespace {

QString testoAgg(Agg agg)
{
    return agg == Agg::Si ? u"Sì"_s : agg == Agg::No ? u"No"_s : u"--"_s;
}

std::vector<ColonnaGriglia> colonne()
{
    // Of a stored \r\n only the \n stays, and blank lines at the ends go, so the row is no taller
    // than its text needs.
    const auto aCapo = [](const Record &, Cella &cella) { cella.testo = cella.testo.trimmed().remove(u'\r'); };
    const auto colorata = [](const Record &, Cella &cella) {
        // The choice is known by its text alone, so these comparisons hold only while the cells
        // are filled through testoAgg.
        if (cella.testo == testoAgg(Agg::SenzaScelta))
            return;
        cella.sfondo = cella.testo == testoAgg(Agg::Si) ? QColor(0xdc, 0xf0, 0xdc) : QColor(0xf8, 0xdc, 0xdc);
        // The fills are pale: the light text of a dark palette would be hard to read on them.
        cella.colore = Qt::black;
    };
    // The hidden posto carries the index into differenze, which scambia needs whatever place the
    // row has in the grid.
    return {{.chiave = u"posto"_s, .titolo = {}, .nascosta = true},
            {u"Campo"_s, u"Campo"_s},
            {.chiave = u"Ravi"_s, .titolo = u"Ravi"_s, .aspetto = aCapo},
            {.chiave = u"Web"_s, .titolo = u"Web"_s, .aspetto = aCapo},
            {.chiave = u"Agg"_s, .titolo = u"Agg"_s, .larghezza = 7, .centrata = true, .aspetto = colorata}};
}

} // namespace

PannelloRevisione::PannelloRevisione(Finestra &finestra, Collegamento &collegamento, std::function<void()> conclusa)
    : m_finestra(finestra),
      m_collegamento(collegamento),
      m_conclusa(std::move(conclusa)),
      m_campi(conNome(u"dbgScheda"_s, new Griglia(colonne()))),
      m_riquadro(Gruppo{QString(), m_campi}.riquadro())
{
    m_aggiorna = finestra.pulsante(u"cmdAggiorna"_s, u"&Aggiorna"_s, [this] {
        concludi(u"Confermi l'aggiornamento delle modifiche anagrafiche?"_s, [this] { accetta(); });
    });
    m_sospendi = finestra.pulsante(u"cmdSospendi"_s, u"&Sospendi"_s, [this] {
        concludi(u"Confermi la sospensione delle modifiche anagrafiche?"_s, [this] { m_revisione->sospendi(); });
    });
    m_annulla = finestra.pulsante(u"cmdAnnulla"_s, u"A&nnulla"_s, [this] {
        concludi(u"Confermi l'annullamento delle modifiche anagrafiche?"_s, [this] { m_revisione->annulla(); });
    });
    m_aggiorna->setToolTip(u"Aggiorna l'anagrafica con le modifiche apportate"_s);
    m_sospendi->setToolTip(u"Sospendi l'aggiornamento dell'anagrafica"_s);
    // However narrow the window, the choice stays in sight.
    m_campi->horizontalHeader()->setStretchLastSection(false);
    for (const QStringView colonna : {u"Campo", u"Ravi", u"Web"})
        m_campi->horizontalHeader()->setSectionResizeMode(m_campi->modello()->colonna(colonna), QHeaderView::Stretch);
    m_campi->setWordWrap(true); // he reads all of what he accepts
    // Fitting a row to its contents may not make it lower than the default height.
    m_campi->verticalHeader()->setMinimumSectionSize(m_campi->verticalHeader()->defaultSectionSize());
    m_campi->verticalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    m_note->setReadOnly(true);
    m_note->setAccessibleName(u"Differenze rilevate durante l'aggiornamento"_s);

    finestra.quando(m_campi, &Griglia::scelta, [this] { scambia(); });
    finestra.quando(m_campi, &Griglia::clicked, [this](const QModelIndex &cella) {
        if (cella.column() == m_campi->modello()->colonna(u"Agg"))
            scambia();
    });
    disponi(this, Colonna{m_riquadro, m_note, Fila{m_aiuto, Spazio{}, m_aggiorna, m_sospendi, m_annulla}});
    setFocusProxy(m_campi);
}

bool PannelloRevisione::apri(const Opzioni &opzioni, int IdAggiornamento)
{
    // Takes the place of an earlier review. The constructor shows its warnings before the grid is
    // filled.
    m_revisione.emplace(m_finestra.sessione(), m_collegamento, opzioni, IdAggiornamento);
    if (!m_revisione->confronto().differenze.empty()) {
        mostra();
        return true;
    }
    m_finestra.dialogo().mostra(u"Attenzione, non sono state rilevate differenze sull'aggiornamento selezionato!"_s);
    // Without the right to write, the change is left as it stands and m_conclusa is not called.
    if (puoScrivere()) {
        m_finestra.tenta([this] { m_revisione->chiudiSenzaDifferenze(); });
        m_conclusa();
    }
    return false;
}

void PannelloRevisione::svuota()
{
    m_campi->modello()->svuota();
    m_revisione.reset();
}

void PannelloRevisione::mostra()
{
    const Confronto &confronto = m_revisione->confronto();
    QList<QVariantList> righe;
    // The size is read before the row is appended, so the first row gets 0 and the second 1, as
    // Revisione::scambia expects.
    for (const Differenza &campo : confronto.differenze)
        righe << QVariantList{int(righe.size()), campo.Campo, campo.Ravi, campo.Web, testoAgg(campo.modo.agg)};
    mostraValori(*m_campi, m_finestra.db(), righe);
    m_campi->mostraColonna(u"Ravi", !confronto.MostraTutti);
    m_campi->mostraColonna(u"Agg", !confronto.MostraTutti);
    // A group box takes a single & in its title for a shortcut mark; doubled, it is shown as one
    // &.
    m_riquadro->setTitle(m_revisione->nominativo().replace(u'&', u"&&"_s));
    m_note->setPlainText(m_revisione->note());
    m_note->setFixedHeight((confronto.MostraTutti ? 8 : 5) * fontMetrics().lineSpacing());
    m_note->setVisible(!m_note->document()->isEmpty());
    m_aiuto->setVisible(puoScrivere());
    m_aggiorna->setEnabled(puoScrivere());
    m_annulla->setEnabled(puoScrivere());
    // A change already in S cannot be suspended again, but can still be accepted or rejected.
    m_sospendi->setEnabled(puoScrivere() && m_revisione->stato() == u"N");
}

bool PannelloRevisione::puoScrivere() const
{
    // The order matters: m_revisione may be empty and is dereferenced by the next test.
    return m_revisione && !m_revisione->confronto().MostraTutti
           && m_finestra.sessione().utente.puo(Area::Albo, Modificare);
}

void PannelloRevisione::scambia()
{
    // For a difference without a choice the cell is rewritten with the same "--".
    if (const std::optional<Record> campo = m_campi->corrente(); campo && puoScrivere())
        m_campi->modello()->imposta(m_campi->rigaCorrente(), u"Agg"_s,
                                    testoAgg(m_revisione->scambia(campo->intero(u"posto"))));
}

// However it ends, what the tab shows is no longer sure.
void PannelloRevisione::concludi(const QString &domanda, const std::function<void()> &esito)
{
    proseguiSe(m_finestra.dialogo().conferma(domanda));
    m_finestra.tenta(esito);
    m_conclusa();
}

void PannelloRevisione::accetta()
{
    // If this throws, the notice below is not sent.
    m_revisione->accetta();
    AlboUnico::notifica(m_finestra.sessione(), &m_finestra, m_revisione->confronto().cdMatr, {.completa = true});
}

} // namespace Sorvane
