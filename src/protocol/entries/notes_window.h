#pragma once

#include "core/editor.h"
#include "protocol/service/entry_key.h"

namespace Protocollo {

// The annotations of a saved entry, and the operators who are to look at it.
class FinestraAnnotazioni : public Finestra
{
public:
    FinestraAnnotazioni(const Sessione &sessione, const Chiave &chiave, QWidget *padre);

    // What it is called for this office and register; empty when there is nothing that this user could do in it.
    static QString titolo(const Sessione &sessione, const QString &tipo);

private:
    void carica();
    void salva();
    void tieniNotifica(QListWidgetItem *operatore);
    QStringList spuntati() const;

    const Chiave m_chiave;
    QVariant m_lette;
    QStringList m_notificati;
    CampoMemo *m_annotazioni = conNome(u"sf_txtAnnotazioniExt_Bis"_s, new CampoMemo);
    QListWidget *m_operatori = conNome(u"sf_lstUtenti"_s, new QListWidget);
    Maschera m_maschera;
};

} // namespace Protocollo
