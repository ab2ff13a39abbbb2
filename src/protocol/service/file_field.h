#pragma once

#include "core/window.h"
#include "protocol/service/file_assignment.h"
#include "ui/fields.h"

namespace Protocollo {

// The files of a record as a field. Its button picks one in frmFascicoli, a double click looks at one there, and the
// Delete key takes one away. Its value is the file's key; with several files, the list of their keys.
class CampoFascicoli : public QWidget, public Campo
{
public:
    CampoFascicoli(const Sessione &sessione, Finestra *finestra, bool flMultiFascicolo);

    const clsFascicolo &fascicoli() const { return m_fascicoli; }
    void Carica(const Chiave &chiave); // after imposta(), for an entry with several files

    QVariant valore() const override;
    void imposta(const QVariant &id) override;
    QWidget *widget() override { return this; }
    void soloLettura(bool si) override;

private:
    void mostra();
    void scegli();
    void guarda();
    void togli();
    int apriAlbero(int id);

    const Sessione &m_sessione;
    clsFascicolo m_fascicoli;
    QListWidget *m_elenco = conNome(u"lstFascicolo"_s, new QListWidget);
    QPushButton *m_cerca = conNome(u"cmdRicercaFascicolo"_s, new QPushButton);
};

} // namespace Protocollo
