/*
 * Turns a list of commands into a column of flat buttons; a click hands its command to the
 * caller's function, and per then completes the person's Passaggio with it.
 */
#include "registers/common/people/record_commands.h"

Passaggio ComandoScheda::per(Passaggio persona) const
{
    persona.operazione = operazione;
    // An empty caption stays empty, instead of leaving the name behind a lone colon.
    persona.titolo = titolo.isEmpty() ? QString() : titolo + u": "_s + persona.nominativo;
    persona.dati = dati;
    return persona;
}

QWidget *colonnaComandi(Finestra &scheda, const std::vector<ComandoScheda> &comandi,
                        const std::function<void(const ComandoScheda &)> &apri)
{
    auto *riquadro = new QWidget;
    riquadro->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    auto *colonna = new QVBoxLayout(riquadro);
    colonna->setContentsMargins({});
    colonna->setSpacing(0);
    for (const ComandoScheda &comando : comandi) {
        // The lambda holds copies, as it runs long after the arguments are gone.
        QPushButton *nuovo =
            scheda.pulsante(comando.nome, comando.testo, comando.finestra, [apri, comando] { apri(comando); });
        nuovo->setFlat(true);
        colonna->addWidget(nuovo);
    }
    colonna->addStretch();
    return riquadro;
}
