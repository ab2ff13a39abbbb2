#pragma once

#include "core/window.h"
#include "mail/sending/message/draft.h"
#include "ui/fields.h"

namespace Spedizione {

// The files that go with the message.
class PannelloAllegati : public QGroupBox
{
public:
    PannelloAllegati(Finestra &finestra, const Coda &coda);

    // Nothing while it shows one recipient's own documents: these must never go to all.
    std::optional<QList<FileAllegato>> allegati() const;
    void imposta(const QList<FileAllegato> &allegati);
    void mostraDocumenti(const QStringList &documenti);
    void Inserisci_Allegato(const FileAllegato &allegato);

private:
    void scegliFile();
    void scegliReport();
    void TogliAllegato();
    void StatoAllegati();

    Finestra &m_finestra;
    const Coda &m_coda;
    QList<FileAllegato> m_allegati;
    bool m_diUnaRiga = false;
    CampoSpunta *m_spunta = conNome(u"chkAllegati"_s, new CampoSpunta(u"Allegati"_s));
    QListWidget *m_lista = conNome(u"lstAllegati"_s, new QListWidget);
    QPushButton *m_inserisci;
    QPushButton *m_genera;
    QPushButton *m_rimuovi;
};

} // namespace Spedizione
