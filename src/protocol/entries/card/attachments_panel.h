/*
 * Declares the group box that shows an entry's attachments and page images with their buttons. The
 * owner calls mostra() to change the entry and adatta() to change the mode. The panel keeps its
 * own copy of the entry.
 */
#pragma once

#include "core/editor.h"
#include "protocol/service/attachments.h"
#include "protocol/service/entry.h"
#include "protocol/service/page_images.h"

namespace Protocollo {

// The attachments and the page images of the entry on the card.
class PannelloAllegati : public QGroupBox
{
public:
    explicit PannelloAllegati(Finestra &finestra);

    void mostra(const std::optional<Voce> &voce);
    void aggiungi(const QString &nome, const QByteArray &contenuto);
    void adatta(Modo modo, bool conSegnatura); // whether its button is in sight
    void generaSegnatura();

    // This and immagini() may be called only after mostra() was given an entry; otherwise the
    // optionals are empty.
    cDocumento &documento() { return *m_documento; }
    const cVekscan &immagini() const { return *m_immagini; }

private:
    bool solaLettura() const { return m_modo == Modo::Vista; }
    bool segnabile() const;
    void elenca();
    void gestisci();
    void apri(const QString &nome);
    void mostraImmagini();
    void scansiona();
    void timbra();

    Finestra &m_finestra;
    const Sessione &m_sessione;
    Modo m_modo = Modo::Vista;
    std::optional<Voce> m_voce;
    // Filled and emptied together with m_voce, so testing m_voce is enough before using either
    // this or m_immagini.
    std::optional<cDocumento> m_documento;
    std::optional<cVekscan> m_immagini;
    QListWidget *m_elenco = conNome(u"lstAllegati"_s, new QListWidget);
    QPushButton *m_allegati;
    QPushButton *m_immagine;
    QPushButton *m_protocollatore;
    QPushButton *m_segnatura;
};

} // namespace Protocollo
