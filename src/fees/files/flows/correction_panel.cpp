/*
 * Settles one row of a Flusso at a time. MostraCorrezione binds the flow and the row's Id and
 * fills the fields; from there conferma applies the chosen solution, and scegliAnagrafica names
 * another payer. Both change the flow first and then report the Id to the callback given at
 * construction. The flow is held by plain pointer, so it must live as long as it is bound here.
 */
#include "fees/files/flows/correction_panel.h"

#include "core/operations.h"
#include "registers/lists/trainee_choice.h"

namespace Quote {

PannelloCorrezione::PannelloCorrezione(Finestra &finestra, std::function<void(int)> corretta)
    : m_finestra(finestra),
      m_corretta(std::move(corretta)),
      m_seleziona(finestra.pulsante(u"cmdAnagrafica"_s, u"Se&leziona"_s, [this] { scegliAnagrafica(); })),
      m_conferma(finestra.pulsante(u"cmdConferma"_s, u"C&onferma"_s, [this] { conferma(); }))
{
    const Edizione &edizione = finestra.sessione().edizione;
    for (const QString &classe : classiDelFlusso(edizione))
        m_classe->aggiungi(DescrizioneClasse(edizione, classe), classe);
    m_anagrafica->soloLettura(true);
    m_codiceFiscale->soloLettura(true);
    m_soluzione->setMinimumContentsLength(48);
    QFont grassetto = m_errore->font();
    grassetto.setBold(true);
    m_errore->setFont(grassetto);
    // Connected after the list is filled, so that adding the classes does not run adatta.
    finestra.quando(m_classe, &QComboBox::currentIndexChanged, [this] { adatta(); });
}

Elemento PannelloCorrezione::contenuto() const
{
    const Modulo campi{
        {u"Anagrafica", Fila{m_anagrafica, m_codiceFiscale, etichetta(u"Ti&po"_s, m_classe), m_classe, m_seleziona}},
        {u"&Soluzione", Fila{m_soluzione, m_tutti, Spazio{}, m_conferma}}};
    return Gruppo{u"Versamento da correggere", Colonna{m_errore, campi}};
}

// Without a flow a default row blanks the texts and adatta turns both buttons off. With one, the
// Id must exist, or at() throws.
void PannelloCorrezione::MostraCorrezione(Flusso *flusso, int id)
{
    m_flusso = flusso;
    m_id = id;
    const RigaFlusso riga = flusso ? flusso->righe().at(id) : RigaFlusso();
    m_errore->setText(riga.Nota);
    m_anagrafica->imposta(riga.CognomeNome.trimmed().isEmpty() ? riga.CognomeNomeAlbo : riga.CognomeNome);
    m_codiceFiscale->imposta(riga.CodiceFiscale);
    m_classe->imposta(riga.debitore ? riga.debitore->classe : u"C"_s);
    m_soluzione->clear();
    for (const auto &[testo, soluzione] : soluzioniPer(riga.CodErrore))
        m_soluzione->aggiungi(testo, int(soluzione));
    // Nothing is preselected, so a solution has to be picked before conferma can apply it.
    m_soluzione->setCurrentIndex(-1);
    // Called outright, because the signal is not sent when the class stays the same.
    adatta();
}

void PannelloCorrezione::adatta() const
{
    m_conferma->setEnabled(m_flusso != nullptr);
    m_seleziona->setEnabled(m_flusso && Catalogo::apribile(m_finestra.sessione(), finestraDiScelta()));
}

void PannelloCorrezione::conferma()
{
    esigi(m_soluzione->scelto(), u"Inserire una soluzione per correggere il problema rilevato!"_s, m_soluzione,
          Icona::Avviso);
    m_flusso->applica(m_id, Soluzione(m_soluzione->codice().toInt()), m_tutti->isChecked());
    // The tick holds for one confirmation; left on, it would spread the next solution too.
    m_tutti->setChecked(false);
    m_corretta(m_id);
}

// adatta enables the button by this window and scegliAnagrafica opens it, so the two can't
// disagree.
QString PannelloCorrezione::finestraDiScelta() const
{
    const QString classe = m_classe->codice().toString();
    return classe == u"A" ? u"frmAssociati"_s : classe == u"P" ? u"RicPrat"_s : u"frm00"_s;
}

void PannelloCorrezione::scegliAnagrafica()
{
    const QString classe = m_classe->codice().toString();
    const QString operazione = classe == u"A"   ? Operazioni::SceltaSocieta
                               : classe == u"P" ? Operazioni::EstrattoConto
                                                : Operazioni::Scelta;
    Passaggio ricerca{.operazione = operazione, .classe = classe};
    if (classe == u"P")
        ricerca.dati = PraticantiCercati{u"IS"_s};
    const Passaggio scelta = Catalogo::apri(m_finestra.sessione(), finestraDiScelta(), ricerca, &m_finestra);
    m_anagrafica->svuota();
    // A cdMatr of 0 means that nobody was chosen; the flow then stays as it is.
    const auto pagante =
        scelta.cdMatr == 0 ? std::nullopt : CaricaAnagraficaScelta(m_finestra.db(), {classe, scelta.cdMatr});
    if (!pagante)
        return;
    m_flusso->assegna(m_id, *pagante);
    m_corretta(m_id);
}

} // namespace Quote
