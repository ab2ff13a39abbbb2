#pragma once

#include "letters/engine/outputs.h"
#include "ui/layout.h"

// The "Opzioni" of the windows that write letters: each is offered where the user and the workstation have it.
class RiquadroUscite : public QGroupBox
{
public:
    enum Stampa { SenzaStampa, ConStampa };
    RiquadroUscite(const Sessione &sessione, Stampa stampa);

    // Refuses sending without a channel and registering without the right, before any letter is written.
    UsciteDocumenti scelte() const;

private:
    const Sessione &m_sessione;
    const QString m_comandoStampa;
    QCheckBox *m_protocollo = conNome(u"chkProtocollo"_s, new QCheckBox(u"Protocolla automaticamente"_s));
    QCheckBox *m_stampa = conNome(u"chkStampaPDF"_s, new QCheckBox(u"Stampa Automatica"_s));
    QCheckBox *m_invio = conNome(u"chkVekMailFax"_s, new QCheckBox(u"Inoltra con VekMailFax:"_s));
    QCheckBox *m_email = conNome(u"chkEmail"_s, new QCheckBox(u"Email"_s));
    QCheckBox *m_pec = conNome(u"chkPEC"_s, new QCheckBox(u"PEC"_s));
};
