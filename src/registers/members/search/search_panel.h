#pragma once

#include "registers/members/search/criteria.h"
#include "ui/fields.h"

// The boxes that every search of members begins with: name, tax code and number in one line; addresses and the rest
// unfold below it.
class PannelloCriteri : public QWidget
{
public:
    enum Parole { Ricerca, Scelta }; // the two searches word some labels differently; only the first one has sections

    PannelloCriteri(const Sessione &sessione, Parole parole);

    CriteriPersona criteri() const;
    int numero() const { return m_numero->intero(); }
    int nrAlbo() const { return m_registro->codice().toInt(); } // 0: all of the college's registers
    QString settore() const { return m_settore->codice().toString(); }
    QString nomeSettore() const { return m_settore->currentText(); }

    void nascondiRegistri();
    void svuota();
    // After a search that found nothing: what was typed goes, the choices stay.
    void svuotaDigitati();
    void fuoco() const { m_cognome->setFocus(); }

private:
    void preparaRegistri();
    void scegliRegistro();
    void segnalaNascosti();

    const Sessione &m_sessione;
    CampoTesto *m_cognome;
    CampoTesto *m_nome;
    CampoTesto *m_codiceFiscale;
    CampoNumero *m_numero;
    CampoLista *m_registro;
    CampoSpunta *m_tuttiRegistri;
    QToolButton *m_apri;

    QWidget *m_piega;
    CampoTesto *m_comuneStudio;
    CampoTesto *m_capStudio;
    CampoTesto *m_provinciaStudio;
    CampoTesto *m_comuneResidenza;
    CampoTesto *m_capResidenza;
    CampoTesto *m_provinciaResidenza;
    CampoLista *m_sesso;
    CampoLista *m_email;
    CampoLista *m_settore;
};
