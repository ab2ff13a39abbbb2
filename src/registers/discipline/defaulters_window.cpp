/*
 * Opens disciplinary proceedings for a group of defaulters through one form filled in once. The
 * window only connects the parts: the form's callbacks go to the shared detail panel, and saving
 * hands the typed values and the list received at opening to istruisci().
 */
#include "registers/discipline/defaulters_window.h"

#include "registers/discipline/procedures.h"

using namespace Procedimenti;

// The callbacks capture only this, because m_dettaglio is built from m_maschera and doesn't exist
// yet when they are made. The form starts last, once the layout and the number of defaulters are
// set.
FinestraMorosi::FinestraMorosi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(tabella.nome)),
      m_maschera(this, {.area = Area::Disciplinare,
                        .campi = {&m_campi},
                        .subito = Modo::Inserimento,
                        .poi = Maschera::Poi::Chiude,
                        .comandi = comandi,
                        .adatta = [this] { m_dettaglio.adatta(); },
                        .controlla = [this] { m_dettaglio.controlla(); },
                        .salva = [this] { salva(); }}),
      m_dettaglio(*this, m_maschera, m_campi)
{
    setWindowTitle(titolo);
    disponi(this, Colonna{m_dettaglio.modulo(), m_maschera.pulsanti()});
    m_dettaglio.perMorosi(int(apertura.dati.come<ProcedimentoMorosi>().morosi.size()));
    m_maschera.avvia();
}

void FinestraMorosi::salva()
{
    m_dettaglio.chiediConferma();
    // Passed on as a question, so that istruisci() can ask by name about each duplicate it meets.
    const auto ancora = [this](const QString &nome) {
        return dialogo().conferma(
            nome
            + u": esiste già un procedimento disciplinare per il periodo specificato! Vuoi inserirlo comunque? "_s);
    };
    // A count of zero shows no message.
    if (const int quanti = istruisci(db(), apertura().dati.come<ProcedimentoMorosi>(), m_campi.valori(), ancora))
        dialogo().mostra(u"%1 procedimenti disciplinari inseriti!"_s.arg(quanti));
}
