/*
 * Declares the settings window, whose methods fall into two groups: those that build the sections
 * and their boxes, and those that move values between the boxes and m_parametri. The building
 * methods fill the pointers and the three lists of boxes, which loading and saving then walk
 * through.
 */
#pragma once

#include "core/editor.h"
#include "protocol/prints/settings/parameters.h"

namespace Protocollo {

class PannelloSegnatura;

// The protocol's settings. Its opener has asked for the access code.
class frmProtParametri : public Finestra
{
public:
    frmProtParametri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // parameters_layout.cpp
    Elemento registro();
    Elemento conservazione();
    Elemento registrazione();
    Elemento documenti();
    Elemento sicurezza();
    template<class C> C *campo(const QString &nome, C *nuovo, const QString &aiuto = {});
    template<class C> C *semplice(QStringView impostazione, C *suo); // a box that holds the setting as it is
    CampoSpunta *spunta(const QString &nome, const QString &testo, const QString &aiuto = {});
    CampoOpzioni *opzioni(const QString &nome, const QStringList &scelte); // their codes count from 0
    CampoData *data(const QString &nome, const QString &seErrata);
    CampoTesto *segreto(const QString &nome);

    // parameters_window.cpp
    QVariant &valore(const Intera &impostazione) { return m_parametri.semplici[impostazione.nome.toString()]; }
    // Replaces what is on screen with the stored settings, the list of accounts included.
    void carica();
    void caricaAccount();
    void adatta();
    void salva();
    // Called by salva() alone, after the plain boxes have been collected.
    void raccogliComposti();
    void aggiornaCorrispondenti();

    // Declared before the fields below and so constructed before them. Its callbacks use those
    // fields, which is why they must not run until the constructor calls avvia().
    Maschera m_maschera;
    // The working copy between storage and screen; valore() hands out references into its
    // semplici.
    ParametriProtocollo m_parametri;
    // Keyed by setting name; the pointers are to widgets of this window.
    std::map<QString, Campo *> m_semplici;
    std::map<QString, CampoTesto *> m_codici;
    // Each box with the member of ParametriSdC that it shows.
    std::vector<std::pair<CampoTesto *, QString ParametriSdC::*>> m_servizio;
    CampoOpzioni *m_firma = nullptr;
    CampoOpzioni *m_informatico = nullptr;
    CampoData *m_primoRegistro = nullptr;
    CampoData *m_inizioUnita = nullptr;
    // Enabled as a whole while the mode in m_informatico is not 0.
    QWidget *m_riquadroListe = nullptr;
    CampoOpzioni *m_liste = nullptr;
    // Holds the count for the FinoA choice of m_liste.
    CampoTesto *m_componenti = nullptr;
    CampoSpunta *m_etichette = nullptr;
    CampoSpunta *m_mailto = nullptr;
    CampoSpunta *m_eml = nullptr;
    CampoSpunta *m_fascicoli = nullptr;
    CampoSpunta *m_annotazioni = nullptr;
    CampoSpunta *m_notifiche = nullptr;
    CampoMemo *m_utenti = nullptr;
    // Disabled when the accounts cannot be read, and then left out of saving.
    CampoLista *m_account = nullptr;
    PannelloSegnatura *m_segnatura = nullptr;
};

} // namespace Protocollo
