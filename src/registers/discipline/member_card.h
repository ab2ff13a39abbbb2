#pragma once

#include "core/window.h"
#include "ui/fields.h"

namespace Procedimenti {

// The documents of one procedure, or with 0 of all the member's.
void apriDocumenti(Finestra &finestra, int cdMatr, int procedimento);

// What an administrator keeps about a member beside his procedures: the traffic light, the notes, the documents.
class PannelloIscritto
{
public:
    explicit PannelloIscritto(Finestra &finestra) : m_finestra(finestra) { }

    Elemento modulo();
    void mostra(int cdMatr);

private:
    void note();

    Finestra &m_finestra;
    int m_cdMatr = 0;
    CampoOpzioni *m_semaforo = conNome(
        u"optSemaforo"_s, new CampoOpzioni({{u"ROSSO"_s, u"R"_s}, {u"GIALLO"_s, u"G"_s}, {u"VERDE"_s, u"V"_s}}));
    QPushButton *m_note = nullptr;
    QPushButton *m_documenti = nullptr;
};

} // namespace Procedimenti
