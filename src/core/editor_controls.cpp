/*
 * Builds the buttons of a Maschera and keeps the registered controls in step with the mode.
 * registra() notes when a control may be used, vale() answers that for the present moment, and
 * aggiornaControlli() applies the answer. aggiorna() does so for the started forms of the window
 * together, since one that begins to edit closes the commands of the others.
 */
#include "core/editor.h"
#include "ui/enter_key.h"

// The buttons of a Maschera, and what each control does in each mode.

void Maschera::registra(QWidget *controllo, Quando quando)
{
    // WA_ForceDisabled tells a control that was itself disabled from one that is grey only because
    // its parent is. aggiornaControlli() does not enable the first kind later.
    m_seguiti[controllo] = {quando, !controllo->testAttribute(Qt::WA_ForceDisabled)};
}

QPushButton *Maschera::pulsante(const Comando &comando, void (Maschera::*azione)())
{
    return m_finestra->pulsante(comando.nome, comando.testo, [this, azione] { (this->*azione)(); });
}

Elemento Maschera::comandi()
{
    const Comandi &dati = m_regole.comandi;
    auto *fila = new QHBoxLayout;
    // A second call gets an empty row, so pulsanti() does not make the buttons twice.
    if (std::exchange(m_conComandi, true))
        return fila;
    if (!sempreAperta() && m_regole.nuovo && !dati.inserisci.nome.isEmpty())
        fila->addWidget(m_inserisci = pulsante(dati.inserisci, &Maschera::inserisci));
    if (!sempreAperta() && m_regole.salva && !dati.modifica.nome.isEmpty())
        fila->addWidget(comeModifica(pulsante(dati.modifica, &Maschera::modifica)));
    if (m_regole.elimina && !dati.elimina.nome.isEmpty())
        fila->addWidget(comeModifica(pulsante(dati.elimina, &Maschera::elimina)));
    return fila;
}

void Maschera::creaUscite()
{
    const Comandi &dati = m_regole.comandi;
    // The form is looked up at the click, not bound here: with two forms in the window, the same
    // Conferma saves whichever is editing, and does nothing when none is.
    const auto diTutte = [this](const Comando &comando, void (Maschera::*azione)()) {
        return m_finestra->pulsante(comando.nome, comando.testo, [this, azione] {
            if (Maschera *chi = attiva())
                (chi->*azione)();
        });
    };
    if (m_regole.salva)
        m_conferma = diTutte(dati.conferma, &Maschera::conferma);
    if (m_regole.salva && !dati.annulla.nome.isEmpty() && m_regole.poi != Poi::Ancora)
        m_annulla = diTutte(dati.annulla, &Maschera::annulla);
    m_uscita = m_finestra->uscita(dati.uscita.nome, dati.uscita.testo);
    if (sempreAperta())
        TastoInvio::accogli(m_uscita);
}

Elemento Maschera::pulsanti(std::vector<Elemento> altri)
{
    altri.insert(altri.begin(), comandi());
    creaUscite();
    std::vector<Elemento> uscite;
    for (QPushButton *uscita : {m_conferma, m_annulla, m_uscita}) {
        if (uscita)
            uscite.emplace_back(uscita);
    }
    return Pulsanti(altri, uscite);
}

// With two ordinary lists in a window, editing the first makes attiva() non-null, so Modifica and
// Cancella of the second go grey. Without a presente rule a record is taken to be there.
bool Maschera::vale(Quando quando) const
{
    switch (quando) {
    case Quando::Scrive: return scrive();
    case Quando::Inserisce: return inserisce();
    case Quando::Guarda: return !attiva();
    case Quando::PuoCambiare: break;
    }
    // A form that is always editing has no other moment for deleting.
    return permesso() && (!attiva() || sempreAperta()) && (!m_regole.presente || m_regole.presente());
}

void Maschera::aggiornaControlli()
{
    for (const auto &[controllo, seguito] : m_seguiti) {
        const bool dato = seguito.quando == Quando::Scrive || seguito.quando == Quando::Inserisce;
        if (auto *campo = dato ? dynamic_cast<Campo *>(controllo) : nullptr)
            campo->soloLettura(!vale(seguito.quando));
        else
            controllo->setEnabled(seguito.abilitato && vale(seguito.quando));
    }
    if (m_inserisci)
        m_inserisci->setEnabled(permesso() && !attiva() && (!m_regole.inseribile || m_regole.inseribile()));
    if (!m_conferma)
        return;
    m_conferma->setEnabled(attiva());
    m_conferma->setDefault(attiva() && !TastoInvio::escluso(m_conferma));
    if (!m_annulla)
        return;
    m_annulla->setEnabled(attiva());
    if (sempreAperta()) { // both close it: one at a time
        m_annulla->setVisible(scrive());
        m_uscita->setVisible(!scrive());
    }
}

void Maschera::aggiorna()
{
    for (Maschera *maschera : m_finestra->m_maschere) {
        if (!maschera->m_avviata)
            continue;
        // The controls come first, so adatta has the last word and can reopen what was just
        // closed.
        maschera->aggiornaControlli();
        if (maschera->m_regole.adatta)
            maschera->m_regole.adatta();
    }
}

// The first that can be written in, on the tab in sight if it has one.
void Maschera::alPrimoCampo() const
{
    std::vector<Campo *> aperti = caselle();
    std::erase_if(aperti, [](const Campo *campo) { return !campo->scrivibile(); });
    // isVisibleTo() asks whether the field would show along with the window, so it also works when
    // avvia() runs in a constructor, before the window is on screen.
    const auto inVista =
        std::ranges::find_if(aperti, [this](Campo *campo) { return campo->widget()->isVisibleTo(m_finestra); });
    if (!aperti.empty())
        portaA((inVista == aperti.end() ? aperti.front() : *inVista)->widget());
}
