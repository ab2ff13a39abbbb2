#pragma once

#include "core/example_search.h"
#include "registers/lists/list_window.h"

class AvvisoIndirizzo;

// A small register in one window: the list on the first tab, one record on the second. The record's boxes also take the
// example for a search, which needs no right to modify. As a picker it hands back the key that was chosen.
class FinestraArchivio : public FinestraElenco
{
protected:
    struct Forma
    {
        QString classe;
        QString conteggio; // "%1 enti"
        QSize misura; // as it first opens
        QStringList perScegliere = {}; // the operations that make it a picker
        QStringList senzaModifiche = {}; // ... in which it may add, but neither change nor delete
        QStringList criteri = {}; // the columns of a search by example; the first gets the focus
        bool segueElenco = false; // its tab too shows the current row, after a deletion or a dropped insertion
    };

    FinestraArchivio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Forma forma);

    // A constructor calls prepara() with the rules that are its own, makes its controls and ends with avvia().
    void prepara(Maschera::Regole regole);
    void avvia(const QString &nome, const Schede &schede, const std::vector<Elemento> &altri = {});

    virtual Condizione elenco() const = 0; // with the key AS cd_matr
    virtual int registra(const QVariantMap &valori) = 0; // all of a new record, else what was changed; returns the key
    virtual void registrato(bool /*nuovo*/) { }
    virtual void primaDiMostrare() { }
    virtual void aperto() { } // the user has chosen the record to look at
    virtual void adatta() { }
    virtual int trova(const QVariantMap & /*esempio*/) { return 0; } // the key to show, 0 for none

    // Boxes of the record.
    CampoTesto *testo(QStringView nome, QStringView colonna);
    CampoTesto *maiuscolo(QStringView nome, QStringView colonna);
    CampoTesto *cifre(QStringView nome, QStringView colonna);
    CampoTesto *provincia(QStringView nome, QStringView colonna);
    CampoData *data(QStringView nome, QStringView colonna, const QString &seErrata);
    CampoOpzioni *spedizione(bool richiesta = true); // then it is marked, and esigiSpedizione() wants it
    QWidget *avviso(const QString &nome, CampoTesto *cap, CampoTesto *comune, CampoTesto *provincia);
    Elemento lista(); // the grid with its count
    QPushButton *pulsanteTrova(const QString &nome, const QString &testo);

    void esigiSpedizione() const;
    void controllaEmail(const QString &colonna, const QString &nome) const;
    void CaricaElenco();
    void mostra(int chiave);
    void consegna(int chiave); // 0: nobody was chosen
    int chiave() const { return m_letto ? m_chiave : 0; }
    bool cerca() const { return m_ricerca.inCorso(); }
    bool occupata() const { return cerca() || std::ranges::any_of(maschere(), &Maschera::scrive); }

    CampiTabella m_campi;
    std::optional<Record> m_letto;
    std::unique_ptr<Maschera> m_maschera;

private:
    bool puoChiudere() override;
    int chiaveInElenco() const;
    bool modificabile() const;
    void carica();
    void nuovo();
    void salvato();
    void aggiornaControlli();
    void rigaCambiata();
    void scegli();
    void iniziaRicerca();
    void eseguiRicerca();
    void concludiRicerca(int trovato);

    const Forma m_forma;
    int m_chiave = 0;
    int m_scelto = 0;
    RicercaPerEsempio m_ricerca;
    bool m_elenca = false; // the grid is being filled
    bool m_nuovo = false; // what was saved last
    Comandi m_comandi;
    QStringList m_obbligatori;
    std::vector<AvvisoIndirizzo *> m_avvisi;
    QLabel *m_conteggio = conNome(u"lblNumRec"_s, new Scritta);
    QTabWidget *m_schede = nullptr;
    QPushButton *m_trova = nullptr;
};
