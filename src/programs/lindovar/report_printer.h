#pragma once

#include "platform/reports/report.h"
#include "programs/lindovar/register_check.h"
#include "ui/dialogue.h"

// One run of the program: reads the variables file, makes the report, puts it where the file says and judges the daily
// register. The caller that asked for a PDF takes its presence as success, so none is left behind by a run that fails.
class StampaDaVariabili
{
public:
    using Mostra = std::function<void(DocumentoStampa)>; // shows a finished report on the screen

    StampaDaVariabili(Dialogo &dialogo, Mostra mostra) : m_dialogo(dialogo), m_mostra(std::move(mostra)) { }

    void esegui(const QString &rigaComando);

private:
    enum class Tipo { ElencoFoto, RegistroProtocollo, Utente, Ignoto };

    bool tenta(const std::function<void()> &azione);
    bool leggi(const QString &percorso);
    bool riconosci();
    QString configurazioneFoto() const;
    void stampa();
    void impostaFormule(Report &report) const;
    void segui(Report &report);
    void riga(SezioneInStampa &sezione);
    void scriviOggetti(const LayoutReport &layout) const;
    void giudica();

    Dialogo &m_dialogo;
    const Mostra m_mostra;
    Variabili m_variabili;
    QString m_nomeReport;
    Tipo m_tipo = Tipo::Ignoto;
    ControlloRegistro m_controllo{m_variabili};
};
