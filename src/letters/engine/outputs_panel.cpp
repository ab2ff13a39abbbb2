/*
 * Shows the output options as check boxes and turns the ticked ones into a UsciteDocumenti. The
 * constructor settles what can be ticked at all; scelte reads the boxes when asked and throws if
 * the choice cannot be carried out.
 */
#include "letters/engine/outputs_panel.h"

#include "core/catalogue.h"
#include "mail/sender/sent_mail.h"
#include "protocol/automatic/automatic_registration.h"

RiquadroUscite::RiquadroUscite(const Sessione &sessione, Stampa stampa)
    : QGroupBox(u"Opzioni"_s),
      m_sessione(sessione),
      m_comandoStampa(QSettings().value(u"DU/StampaPDF"_s).toString().trimmed())
{
    setObjectName(u"fraProtInvio"_s);
    auto *fila = new QHBoxLayout(this);
    for (QCheckBox *spunta : {m_protocollo, m_stampa, m_invio, m_email, m_pec})
        fila->addWidget(spunta);
    fila->addStretch();

    m_protocollo->setEnabled(Catalogo::apribile(sessione, u"frmProtRegistrazione"_s));
    m_stampa->setHidden(stampa == SenzaStampa);
    // Printing depends on the same permission as registering, and on a command in the settings;
    // one of blanks only was trimmed to nothing.
    m_stampa->setEnabled(m_protocollo->isEnabled() && !m_comandoStampa.isEmpty());
    m_invio->setEnabled(Spedizione::postaConfigurata(sessione) && Catalogo::apribile(sessione, u"frmVekMailFax"_s));
    for (QCheckBox *canale : {m_email, m_pec}) {
        // The sending box starts unticked and toggled reports changes only, so the channels must
        // be disabled here once.
        canale->setEnabled(false);
        canale->setToolTip(u"Con Email e PEC insieme ognuno riceve un solo messaggio: chi ha entrambi gli indirizzi "
                           "per email, gli enti e i corrispondenti per PEC"_s);
        connect(m_invio, &QCheckBox::toggled, canale, &QWidget::setEnabled);
    }
}

UsciteDocumenti RiquadroUscite::scelte() const
{
    UsciteDocumenti uscite{m_protocollo->isChecked(), m_stampa->isChecked() ? m_comandoStampa : QString()};
    if (uscite.protocollo)
        Protocollo::esigiDirittoDiProtocollare(m_sessione);
    // Channels may still be ticked under an unticked sending box; they don't count then.
    if (!m_invio->isChecked())
        return uscite;
    esigi(m_email->isChecked() || m_pec->isChecked(), u"Occorre selezionare il tipo di spedizione VekMailFax!"_s,
          m_email);
    // Both channels give T, email alone E. The check above rules out neither, so the last case is
    // PEC alone.
    uscite.TipoSpedizione = !m_pec->isChecked() ? u"E"_s : m_email->isChecked() ? u"T"_s : u"C"_s;
    return uscite;
}
