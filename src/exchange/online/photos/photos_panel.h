#pragma once

#include "core/window.h"

class Griglia;

namespace Sorvane {

// The tab with the photos that wait, each beside the office's own.
class PannelloFoto : public QWidget
{
public:
    PannelloFoto(Finestra &finestra, std::function<void()> caricato);

    void CaricaFoto();
    bool vuoto() const;

private:
    void mostraFoto();
    void elabora(const QString &domanda, void (*azione)(const Sessione &, const Record &));

    Finestra &m_finestra;
    const std::function<void()> m_caricato;
    Griglia *m_elenco;
    QLabel *m_web;
    QLabel *m_albo;
};

} // namespace Sorvane
