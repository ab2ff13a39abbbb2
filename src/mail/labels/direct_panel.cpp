/*
 * A panel for printing labels straight to a printer, with a choice of printer and a filter by
 * place or Cap. The constructor restores the printer and the tick from QSettings and saves them
 * when they change; contenuto() lays the fields out for the host window. Printing and counting
 * both go by filtro(), which reads the fields at the moment of the click.
 */
#include "mail/labels/direct_panel.h"

#include "core/setting_names.h"
#include "protocol/service/print_query.h"
#include "ui/lists.h"
#include "ui/overtyping.h"
#include "ui/progress.h"

namespace Etichette {

static const QString postoStampante = u"EtichetteDirette/DefaultPrinter"_s;

PannelloDiretta::PannelloDiretta(Finestra &finestra, const QString &tipoPosta)
    : m_finestra(finestra),
      m_tipoPosta(tipoPosta),
      m_filtro(conNome(u"cmbFiltro"_s, nuovaLista({{u"(tutte)"_s, FiltroDiretta::Tutte},
                                                   {u"Italia"_s, FiltroDiretta::Italia},
                                                   {u"Estero"_s, FiltroDiretta::Estero},
                                                   {u"Dal Cap al Cap ..."_s, FiltroDiretta::PerCap}})))
{
    const Dialogo &dialogo = finestra.dialogo();
    m_stampanti->addItems(dialogo.stampanti());
    // The default printer serves only when none is saved; a saved one that is not in the list
    // gives -1 and leaves the box without a choice.
    m_stampanti->setCurrentIndex(
        m_stampanti->findText(QSettings().value(postoStampante, dialogo.stampantePredefinita()).toString()));
    m_subito->setChecked(QSettings().value(Protocollo::postoStampaDiretta).toBool());
    // Connected after the saved choice is set, so restoring it does not write the setting again.
    finestra.quando(m_stampanti, &QComboBox::currentTextChanged,
                    [](const QString &nome) { QSettings().setValue(postoStampante, nome); });
    finestra.quando(m_subito, &QCheckBox::toggled,
                    [](bool si) { QSettings().setValue(Protocollo::postoStampaDiretta, si); });
    for (CampoTesto *cap : {m_dalCap, m_alCap})
        scegliTuttoEntrando(cap);
    finestra.quando(m_filtro, &QComboBox::currentIndexChanged, [this] {
        for (CampoTesto *cap : {m_dalCap, m_alCap})
            cap->setEnabled(filtro().dove == FiltroDiretta::PerCap);
    });
    m_filtro->setCurrentIndex(0);
}

Elemento PannelloDiretta::contenuto(bool protocollo)
{
    const Fila scelta{etichetta(u"Stampante"_s, m_stampanti), m_stampanti, m_subito, Spazio{}};
    // Made a widget of its own so that it can be hidden without the printer row.
    QWidget *moduli = Fila{
        etichetta(u"Filtro di stampa"_s, m_filtro),
        m_filtro,
        etichetta(u"dal Cap"_s, m_dalCap),
        m_dalCap,
        etichetta(u"al Cap"_s, m_alCap),
        m_alCap,
        Spazio{},
        m_finestra.pulsante(u"cmdStampaED0"_s, u"&Stampa"_s, [this] { stampa(); }),
        m_finestra.pulsante(u"cmdStampaED1"_s, u"&Conteggio"_s, [this] {
            conta();
        })}.widget();
    const Gruppo gruppo{u"Stampa etichette &direttamente su stampante", Colonna{scelta, moduli}};
    conNome(u"fraStampaED"_s, gruppo.riquadro());
    // With the setting off, protocollo keeps the printer and the tick in view and hides just the
    // filter row with its buttons; otherwise the whole group goes.
    if (!m_finestra.sessione().impostazioni(Impostazioni::EDEtichetteDirette))
        (protocollo ? moduli : gruppo.riquadro())->hide();
    return gruppo;
}

FiltroDiretta PannelloDiretta::filtro() const
{
    return {m_tipoPosta, FiltroDiretta::Dove(m_filtro->codice().toInt()), m_dalCap->testo(), m_alCap->testo()};
}

void PannelloDiretta::conta() const
{
    m_finestra.dialogo().mostra(u"Totale selezione: %1"_s.arg(etichetteDirette(m_finestra.db(), filtro(), {}).size()),
                                Icona::Informazione,
                                u"Stampa etitchette direttamente su stampante a modulo continuo"_s);
}

void PannelloDiretta::stampa() const
{
    // Lives until the method returns, so it covers the whole of stampaDiretta(), also when that
    // throws.
    const Clessidra attesa;
    stampaDiretta(m_finestra.sessione(), filtro(), Ordinamento::letto(), stampante());
}

} // namespace Etichette
