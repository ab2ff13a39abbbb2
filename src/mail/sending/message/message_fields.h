#pragma once

#include "mail/sending/message/attachments_panel.h"
#include "mail/sending/message/html_field.h"

namespace Spedizione {

// The boxes of the message, for the window to lay out: with an HTML text in the newer window, with a fax cover in the
// older one.
class CaselleMessaggio
{
public:
    CaselleMessaggio(Finestra &finestra, const Coda &coda);

    CampoTesto *oggetto() const { return m_oggetto; }
    Elemento testo();
    Elemento copertina();
    PannelloAllegati *allegati() const { return m_allegati; }

    Bozza bozza() const;
    void imposta(const Bozza &bozza);
    void PulisciMessaggio(); // the HTML document stays

private:
    void ingrandisci(CampoMemo *casella, const QString &titolo);
    void ingrandisciTesto();
    void daFile();
    void conEditorEsterno();

    Finestra &m_finestra;
    const bool m_conHtml;
    const QString m_editorEsterno; // empty when there is none
    CampoTesto *m_oggetto = conNome(u"txtOggetto"_s, new CampoTesto(100));
    CampoMemo *m_testo = conNome(u"txtMessaggio"_s, new CampoMemo);
    CampoSpunta *m_lettura = conNome(u"chkLettura"_s, new CampoSpunta(u"Richiesta conferma di lettura"_s));
    PannelloAllegati *m_allegati;
    CampoHtml *m_html = nullptr;
    CampoSpunta *m_inHtml = nullptr;
    CampoSpunta *m_conCopertina = nullptr;
    CampoMemo *m_copertina = nullptr;
};

} // namespace Spedizione
