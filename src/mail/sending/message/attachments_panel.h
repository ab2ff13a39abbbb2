#pragma once

#include "core/window.h"
#include "mail/sending/message/draft.h"
#include "ui/fields.h"

namespace Spedizione {

// The files that go with the message. Beside them, for the user to see, those that one recipient alone gets.
class PannelloAllegati : public QGroupBox
{
public:
    PannelloAllegati(Finestra &finestra, const Coda &coda);

    const QList<FileAllegato> &allegati() const { return m_allegati; }
    void imposta(const QList<FileAllegato> &allegati);
    void mostraDocumenti(const QString &destinatario = {}, const QStringList &documenti = {});
    void Inserisci_Allegato(const FileAllegato &allegato);

private:
    void scegliFile();
    void scegliReport();
    void TogliAllegato();
    void StatoAllegati();

    Finestra &m_finestra;
    const Coda &m_coda;
    QList<FileAllegato> m_allegati;
    CampoSpunta *m_spunta = conNome(u"chkAllegati"_s, new CampoSpunta(u"Allegati"_s));
    QListWidget *m_lista = conNome(u"lstAllegati"_s, new QListWidget);
    Scritta *m_titoloDocumenti = conNome(u"lblDocumenti"_s, new Scritta);
    QListWidget *m_documenti = conNome(u"lstDocumenti"_s, new QListWidget);
    QPushButton *m_inserisci;
    QPushButton *m_genera;
    QPushButton *m_rimuovi;
};

} // namespace Spedizione
