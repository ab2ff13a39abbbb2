#pragma once

#include "core/window.h"

namespace Protocollo {

// The mailboxes that messages are registered from. Each is saved by itself, at once.
class PannelloCaselle : public QWidget
{
public:
    explicit PannelloCaselle(Finestra &finestra);

protected:
    void keyPressEvent(QKeyEvent *evento) override;

private:
    void CaricaAccountImap();
    void ApriAccountImap(int posto);
    void aggiungi();
    void elimina();
    void adatta();
    int postoCorrente() const;

    Finestra &m_finestra;
    const Sessione &m_sessione = m_finestra.sessione();
    QCheckBox *m_attive = conNome(u"chkEmailIMAP"_s, new QCheckBox(u"Abilita la lettura email da servizio IMAP"_s));
    QListWidget *m_elenco = conNome(u"lstIMAP"_s, new QListWidget);
    QPushButton *m_aggiungi = m_finestra.pulsante(u"cmdEmailIMAP"_s, u"+"_s, [this] { aggiungi(); });
};

} // namespace Protocollo
