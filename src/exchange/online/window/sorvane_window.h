#pragma once

#include "core/window.h"
#include "exchange/online/window/online_service.h"

class CampoLista;
class Griglia;

namespace Sorvane {

class PannelloFoto;
class PannelloRevisione;
class PannelloSincronizzazione;

// The exchange with the online service: the changes that members have sent, the run, and their passwords.
class frmSorvane : public Finestra
{
public:
    frmSorvane(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    enum Scheda { Elenco, Aggiornamento, Esecuzione, Foto };

    Elemento elenco();
    QWidget *siti();
    QMenuBar *menu();
    void adatta();

    void CaricaElenco();
    void ChiudiScheda();
    void ElaboraScheda();
    void scegliIscritto();
    QString StatoElenco() const;

    bool scambiaFoto() const { return m_servizio.opzioni.FlFoto || m_servizio.opzioni.FlFotoAgg; }
    void adattaFoto();
    void scegliSito();
    Sito sito() const;

    void sincronizza(bool tutte);
    void esegui(const Richiesta &richiesta);
    void verificaPassword();
    void copiaLinkReset();

    Collegamento m_collegamento;
    Servizio m_servizio;
    bool m_inCorso = false;
    int m_cdMatrFiltro = 0; // 0: all members
    QString m_codiceFiscaleIscritto;

    QTabWidget *m_schede = nullptr;
    QLineEdit *m_professionista = nullptr;
    CampoLista *m_stato = nullptr;
    QLabel *m_sospesi = nullptr;
    Griglia *m_elenco = nullptr;
    QPushButton *m_password = nullptr;
    QWidget *m_siti = nullptr;
    QRadioButton *m_interno = nullptr;
    QRadioButton *m_interno2 = nullptr;
    PannelloSincronizzazione *m_esecuzione = nullptr;
    PannelloRevisione *m_revisione = nullptr;
    PannelloFoto *m_foto = nullptr;
    QMenu *m_portale = nullptr;
    QMenu *m_stampa = nullptr;
    QMenu *m_strumenti = nullptr;
    QMenu *m_areaRiservata = nullptr;
};

} // namespace Sorvane
