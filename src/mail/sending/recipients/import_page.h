#pragma once

#include "core/window.h"
#include "mail/sending/recipients/address_files.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Spedizione {

// Checks a file of addresses, then adds its lines to the current list.
class PaginaImporta : public QWidget
{
public:
    PaginaImporta(Finestra &finestra, std::function<void(const Coda &)> importati);

private:
    void elabora();
    void importa();

    Finestra &m_finestra;
    const std::function<void(const Coda &)> m_importati;
    std::vector<RigaImportata> m_righe;
    CampoOpzioni *m_canale;
    Scritta *m_titolo = conNome(u"lblImporta"_s, new Scritta);
    Griglia *m_griglia;
    QPushButton *m_importa;
};

} // namespace Spedizione
