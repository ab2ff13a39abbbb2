/*
 * Creates the search controls and translates them into a Studi::Filtro. testo() and spunta() enter
 * each control in m_caselle as they make it, and that list serves both to link Enter to the search
 * and to clear the panel. filtro() reads the controls anew at each call and stores nothing, so the
 * caller decides when a change takes effect.
 */
#include "registers/practices/search_panel.h"

CampoTesto *PannelloFiltri::testo(const QString &nome, int dimensione)
{
    auto *campo = conNome(nome, new CampoTesto(dimensione));
    m_caselle.push_back(campo);
    return campo;
}

CampoSpunta *PannelloFiltri::spunta(const QString &nome, const QString &testo)
{
    auto *campo = conNome(nome, new CampoSpunta(testo));
    m_caselle.push_back(campo);
    return campo;
}

Elemento PannelloFiltri::contenuto(Finestra &finestra, bool soloSocieta, const std::function<void()> &cerca)
{
    // The list mixes text fields and boxes; the cast picks the former, as only they have
    // returnPressed.
    for (Campo *campo : m_caselle) {
        if (auto *scritto = dynamic_cast<CampoTesto *>(campo))
            finestra.quando(scritto, &QLineEdit::returnPressed, cerca);
    }
    // toggled, unlike clicked, also fires when svuota() unticks the box, so the fields it had
    // locked are freed again.
    finestra.quando(m_domanda, &QCheckBox::toggled, [this] { domandaCambiata(); });
    const Gruppo generali{
        u"Filtri di ricerca",
        Colonna{Quadro{{{u"&Denominazione", m_denominazione}, {u"Località", m_localita}, {u"Provincia", m_provincia}},
                       {{u"Email", m_email}, {u"PEC", m_pec}}},
                Fila{m_iso, m_senzaCessati, m_senzaStp, Spazio{}}}};
    const Gruppo societa{u"Filtri Società Tra Professionisti",
                         Colonna{m_domanda, Fila{m_stati[u"IS"_s], m_stati[u"SO"_s], m_stati[u"CA"_s], Spazio{}},
                                 Fila{etichetta(u"nell'anno"_s, m_anno), m_anno,
                                      etichetta(u"Nr. Iscrizione"_s, m_numero), m_numero, Spazio{}}}};
    // A starting value only; a picker of companies overrides it just below.
    m_stati[u"IS"_s]->setChecked(finestra.sessione().collegio.codiceCliente == u"QZA-21");
    // A picker must offer companies only. Disabling the group doesn't change its ticks, and
    // filtro() reads them all the same; taking the states out of m_caselle keeps svuota() from
    // unticking them, which would let other practices in.
    if (soloSocieta) {
        societa.riquadro()->setEnabled(false);
        for (CampoSpunta *stato : std::as_const(m_stati)) {
            stato->setChecked(true);
            std::erase(m_caselle, stato);
        }
    }
    return Colonna{Fila{generali, societa},
                   Fila{etichetta(u"&Ordinamento"_s, m_ordine), m_ordine, Spazio{},
                        finestra.pulsante(u"cmdCerca"_s, u"Ce&rca"_s, cerca),
                        finestra.pulsante(u"cmdSvuotaFiltro"_s, u"S&vuota filtro"_s, [this] { svuota(); })}};
}

void PannelloFiltri::svuota()
{
    std::ranges::for_each(m_caselle, &Campo::svuota);
}

void PannelloFiltri::domandaCambiata()
{
    const bool liberi = !m_domanda->isChecked();
    for (CampoSpunta *stato : std::as_const(m_stati)) {
        // Unticked in both directions: after the application box is cleared the states can be
        // chosen again, but earlier ticks don't come back.
        stato->setChecked(false);
        stato->setEnabled(liberi);
    }
    m_anno->setEnabled(liberi);
    m_numero->setEnabled(liberi);
}

Studi::Filtro PannelloFiltri::filtro() const
{
    QStringList stati = m_stati.keys();
    // Keeps the codes whose box is ticked; with none ticked the list is empty and
    // perStatoAttuale() is false.
    stati.removeIf([this](const QString &stato) { return !m_stati[stato]->isChecked(); });
    // toInt() gives 0 for empty or unreadable text, so a blank year counts as none and the ticked
    // states are then those of today.
    return {.denominazione = m_denominazione->testo(),
            .localita = m_localita->testo(),
            .provincia = m_provincia->testo(),
            .email = m_email->testo(),
            .pec = m_pec->testo(),
            .iso = m_iso->isChecked(),
            .senzaCessati = m_senzaCessati->isChecked(),
            .senzaStp = m_senzaStp->isChecked(),
            .domanda = m_domanda->isChecked(),
            .stati = stati,
            .anno = m_anno->testo().toInt(),
            .numero = m_numero->testo().toInt(),
            .ordine = m_ordine->valore().toString()};
}
