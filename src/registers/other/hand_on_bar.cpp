/*
 * Passes rows of a list to one of two callbacks, labels or workbook, as the option m_uso says.
 * Both buttons end in inoltra with row numbers, while adatta enables them anew when the option,
 * the rows or the selection change.
 */
#include "registers/other/hand_on_bar.h"

#include "registers/other/export_file.h"
#include "ui/fields.h"
#include "ui/grid.h"

BarraInoltro::BarraInoltro(Finestra &finestra, Griglia *elenco, Regole regole)
    : m_finestra(finestra),
      m_elenco(elenco),
      m_regole(std::move(regole)),
      m_uso(conNome(u"OptEsporta"_s,
                    new CampoOpzioni({{u"Prenotazione Etichette"_s, u"P"_s}, {u"Esportazione Excel"_s, u"E"_s}}, u"P"_s,
                                     Qt::Horizontal))),
      m_tutti(finestra.pulsante(u"ButEticTot"_s, u"&Tutti i Nominativi"_s,
                                [this] {
                                    // Counted at the click: three rows give 0, 1, 2.
                                    QList<int> tutte(m_elenco->righe());
                                    std::iota(tutte.begin(), tutte.end(), 0);
                                    inoltra(tutte);
                                })),
      m_scelti(
          finestra.pulsante(u"ButEtic"_s, u"Nominativi Se&lezionati"_s, [this] { inoltra(m_elenco->selezionate()); }))
{
    // An empty widget takes the place of a missing one, so the layout and adatta need no null
    // test.
    if (!m_regole.perEtichette)
        m_regole.perEtichette = new QWidget;
    disponi(this, Colonna{Fila{m_uso, Spazio{}, m_regole.perEtichette, m_tutti, m_scelti}});
    layout()->setContentsMargins({});
    connect(m_uso, &CampoOpzioni::cambiata, this, &BarraInoltro::adatta);
    // Needed beside selectionChanged, because a reset clears the selection without that signal.
    connect(m_elenco->modello(), &QAbstractItemModel::modelReset, this, &BarraInoltro::adatta);
    connect(m_elenco->selectionModel(), &QItemSelectionModel::selectionChanged, this, &BarraInoltro::adatta);
    adatta();
}

bool BarraInoltro::suFile() const
{
    return m_uso->valore() == u"E"_s;
}

void BarraInoltro::adatta()
{
    // Labels need the window frmetic to be available; a workbook does not.
    const bool possibile = suFile() || Catalogo::apribile(m_finestra.sessione(), u"frmetic"_s);
    m_regole.perEtichette->setEnabled(!suFile());
    m_tutti->setEnabled(possibile && m_elenco->righe() > 0);
    m_scelti->setEnabled(possibile && m_elenco->selectionModel()->hasSelection());
}

void BarraInoltro::inoltra(const QList<int> &righe)
{
    if (!suFile())
        return m_regole.prenota(righe);
    const QVariantList tutte = m_elenco->modello()->valori(u"cd_matr"_s);
    QVariantList chiavi;
    // prenota takes row numbers, the export takes keys: with keys 11, 12, 13, rows 0 and 2 give 11
    // and 13.
    for (const int riga : righe)
        chiavi << tutte[riga];
    // The callback holds chiavi by reference, so it must run before this method returns.
    AltriRegistri::esportaElenco(m_finestra.dialogo(), m_regole.file,
                                 [&](const QString &percorso) { m_regole.esporta(m_finestra.db(), chiavi, percorso); });
}
