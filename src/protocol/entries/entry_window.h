#pragma once

#include "protocol/automatic/first_entry.h"
#include "protocol/entries/card/card.h"
#include "protocol/entries/info_panel.h"
#include "protocol/entries/intake/file_channel.h"
#include "protocol/entries/intake/intake.h"
#include "protocol/entries/intake/intake_panel.h"
#include "protocol/entries/list/list_panel.h"
#include "protocol/entries/list/search_panel.h"

namespace Protocollo {

// One register: its list, the card of an entry, its history and the search. Takes what RichiestaProtocollo describes.
class frmProtRegistrazione : public Finestra
{
public:
    frmProtRegistrazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;
    void keyPressEvent(QKeyEvent *evento) override;

private:
    enum Linguetta { Tabella, Scheda, Info, Ricerca };

    // It locks whichever entry is current, and asks the electronic register before it is modified.
    class MascheraVoce : public Maschera
    {
    public:
        explicit MascheraVoce(frmProtRegistrazione *finestra);

    private:
        DaBloccare daBloccare(Modo modo) const override;
        void rileggi() override;

        frmProtRegistrazione &m_voci;
    };

    // entry_window.cpp: how it is built, and what it shows when.
    Elemento testata();
    Elemento consultazione();
    Elemento linguette();
    Elemento comandi();
    void preparaNascosti();
    void SetForm();
    void coloraTipo();
    void adatta();
    void adattaConsultazione();
    void adattaLinguette();
    void vaiA(Linguetta linguetta);

    // entry_window_viewing.cpp
    void AggiornaElenco(const std::optional<Chiave> &corrente = {});
    void cerca(const Criteri &criteri);
    void CaricaProtocollo();
    void apriScheda();
    void mostraInfo();
    void annota();
    void stampaRicevuta();
    void stampaEtichetta();
    void esporta();
    void annullaProtocollo();
    void registraAttivita(const QString &attivita, const std::optional<Chiave> &chiave = {}) const;
    void sbloccaAnagrafica();
    void attivaInformatico();
    void attivaRecupero();

    // entry_window_editing.cpp
    Voce voceVuota();
    void inserisci();
    void inserisciMultiplo();
    void ProtocollaAutomaticamente();
    void NuovaVoce(const Acquisizione &proposta, bool multipla = false);
    void acquisisci(const std::function<Acquisizione()> &leggi);
    void RegistraFile(const QString &percorso, bool daProgramma);
    void ReceiveMessage(const QString &percorso);
    void preparaModifica();
    void conferma(bool continua);
    void confermaSalvataggio(const Voce &voce) const;
    void salva();
    void salvaMultiplo();
    void salvato();
    void annulla();

    const QString m_tipo;
    const std::optional<Criteri> m_richiesti; // the window only shows these entries
    PrimaVoce *const m_automatica; // ... or only inserts this one
    Regime m_regime;
    const bool m_conSegnatura = m_regime.informatico(); // else its button is among the hidden ones
    std::optional<Voce> m_corrente;
    bool m_modificabile = false; // by this user, as long as his right on the protocol allows it
    std::optional<Criteri> m_cercati; // the list shows what was found by them
    bool m_notifichePendenti = false;

    // While an entry is inserted or modified.
    struct Lavoro
    {
        Voce proposta; // what a new entry begins with
        Voce scritta; // what was saved,
        QStringList allegati; // and with which files
        QString FileOrigine;
        int SchedaIniziale = Tabella;
        bool multiplo = false;
        bool AnagraficaSbloccata = false;
        bool continua = false; // he goes on with the entry after its insertion
    } m_lavoro;

    PannelloElenco *m_elenco;
    PannelloPosta *m_posta;
    SchedaVoce *m_scheda;
    PannelloInfo *m_info = new PannelloInfo;
    PannelloRicerca *m_ricerca;
    QWidget *m_acquisizione = nullptr;
    QWidget *m_consultazione = nullptr;
    QWidget *m_comandi = nullptr;
    QTabWidget *m_linguette = nullptr;
    Scritta *m_registro = conNome(u"lblTipo"_s, new Scritta);
    QLabel *m_ente = etichetta(sessione().collegio.nome);
    Scritta *m_aperto = conNome(u"lblAperto"_s, new Scritta); // in its place: which entry is being modified
    QPushButton *m_inserisci = nullptr;
    QPushButton *m_multiplo = nullptr;
    QPushButton *m_annullaProtocollo = nullptr;
    QPushButton *m_informazioni = nullptr;
    QPushButton *m_annotazioni = nullptr;
    QPushButton *m_ricevuta = nullptr;
    QPushButton *m_etichetta = nullptr;
    QPushButton *m_email = nullptr;
    QPushButton *m_conferma = nullptr;
    QPushButton *m_continua = nullptr;
    QPushButton *m_confermaMultiplo = nullptr;
    MascheraVoce m_maschera;
    std::optional<CanaleFile> m_canale;
};

} // namespace Protocollo
