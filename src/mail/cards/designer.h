#pragma once

#include "core/window.h"
#include "mail/cards/card_view.h"
#include "platform/database/locks.h"

namespace Tesserini {

// The administrator's commands on the layout of a class. From avvia() on no other workstation can change it.
class Progettista
{
public:
    Progettista(Finestra &finestra, VistaTesserino &vista, Impaginazione &impaginazione, const QString &classe);

    QMenu *menuCampi() const { return m_campi; } // hidden until then
    void avvia();
    bool attivo() const { return m_blocco != nullptr; }
    void concludi(); // asks whether the changes are to be stored

private:
    void creaCampi();
    void creaContestuale();
    void spuntaCampi();
    void apriContestuale(const QPoint &dove);
    void cambiato();
    void mostraCampo(const QString &chiave, bool visibile);
    QString chiedi(const QString &domanda, const QString &titolo, const QString &proposta = {}) const;
    void aggiungi(const ElementoCarta &nuovo);
    void nuovaDescrizione();
    void nuovoSfondo();
    void modifica();
    void carattere();
    void colore();
    void cambiaSfondo();

    Finestra &m_finestra;
    VistaTesserino &m_vista;
    Impaginazione &m_impaginazione;
    const QString m_classe;
    QMenu *m_campi;
    QMenu *m_contestuale;
    QAction *m_bordo = nullptr;
    std::vector<std::pair<QAction *, std::function<bool(const ElementoCarta &)>>> m_comandi; // and what each is for
    std::unique_ptr<BloccoRecord> m_blocco;
    bool m_modificato = false;
    QColor m_ultimoColore = Qt::black;
};

} // namespace Tesserini
