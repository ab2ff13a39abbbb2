#pragma once

#include "core/window.h"
#include "platform/database/locks.h"
#include "ui/fields.h"

enum class Modo { Vista, Inserimento, Modifica };

// A button by the name it is known by and its caption. {} is none.
struct Comando
{
    QString nome;
    QString testo;
};

struct Comandi
{
    Comando inserisci{u"cmdInserisce"_s, u"&Inserisce"_s};
    Comando modifica{u"cmdModifica"_s, u"&Modifica"_s};
    Comando elimina{u"cmdCancella"_s, u"C&ancella"_s};
    Comando conferma{u"cmdConferma"_s, u"&Conferma"_s};
    Comando annulla{u"cmdAnnulla"_s, u"&Annulla"_s};
    Comando uscita{u"cmdEsci"_s, u"&Uscita"_s};
};

// A field that may not stay empty: marked while it is edited, checked while it is shown and enabled.
struct Obbligatorio
{
    Colpevole campo; // by its column, by its name, or itself
    QString seVuoto = {}; // else a text that names its label
    Icona icona = Icona::Errore;
    QString titolo = {};
};

// The record that nobody else may change meanwhile.
struct DaBloccare
{
    QString tabella;
    QVariant chiave;
};

// How every window edits. It owns the three modes, the right to modify, the record lock, the buttons, Enter and Esc. A
// window keeps one as a member, lays out its pulsanti() and ends its constructor with avvia(). Several in one window
// edit by turns, under the first one's Conferma and Annulla.
class Maschera : public QObject
{
public:
    using Azione = std::function<void()>;
    // What follows the save of a form that opens already editing.
    enum class Poi { Vista, Ancora, Chiude };

    struct Regole
    {
        Area area; // whose right to modify is needed
        std::vector<CampiTabella *> campi = {};
        DaBloccare blocco = {};
        // A form that opens editing, for those who may: it has no Inserisci or Modifica, and Annulla closes it.
        Modo subito = Modo::Vista;
        Poi poi = Poi::Vista;
        Comandi comandi = {};
        std::vector<Obbligatorio> obbligatori = {}; // in the order of their refusals

        Azione carica = {}; // reads the record into the fields; runs again once it is locked, and after each change
        Azione nuovo = {}; // fills the emptied fields of a new record; without it there is no Inserisci
        std::function<bool()> inseribile = {}; // a new record can be begun now; else always
        Azione adatta = {}; // what else depends on the mode or the record; runs after every change of them
        Azione controlla = {}; // esigi(...), proseguiSe(...); unreadable boxes are refused after it
        Azione salva = {}; // asks what is left to ask and calls the logic; throws to stay in the mode
        QString eseguita = {}; // said after a save
        Azione salvato = {}; // last of all, with the lock gone

        std::function<bool()> presente = {}; // there is a record that may be modified or deleted; else always
        Azione primaDiEliminare = {}; // refusals that come before the question
        QString domandaElimina = u"Vuoi cancellare la riga selezionata?"_s;
        Azione elimina = {}; // without it there is no such button
        QString eliminata = {}; // said after a deletion

        QString titolo = {}; // of these boxes; else the organisation's word
        QString titoloElimina = {}; // of the question, where it has its own
        std::function<QVariant()> altroContenuto = {}; // what is edited outside fields, to tell whether it changed
        std::function<QString()> domandaAbbandono = {}; // before changes are lost
        Azione annulla = {}; // what the button does, where it is not to drop the changes
    };

    Maschera(Finestra *finestra, Regole regole);
    ~Maschera() override;

    // Controls outside the tables' fields that follow the modes. Each returns its argument, so it can stand in the
    // layout. A field turns read-only, anything else is disabled; what is disabled now stays so.
    template<class C> C *inModifica(C *controllo) { return segui(controllo, Quando::Scrive); }
    template<class C> C *inInserimento(C *controllo) { return segui(controllo, Quando::Inserisce); } // the key
    template<class C> C *inVista(C *controllo) { return segui(controllo, Quando::Guarda); }
    template<class C> C *comeModifica(C *controllo)
    {
        return segui(controllo, Quando::PuoCambiare);
    } // like that button

    // The window's row of buttons, with its own ones after Inserisci, Modifica and Cancella.
    Elemento pulsanti(std::vector<Elemento> altri = {});
    Elemento comandi(); // those three alone, for a window with several lists; pulsanti() then leaves them out
    void avvia(); // again, for a form that turns to other data

    Modo modo() const { return m_modo; }
    bool scrive() const { return m_modo != Modo::Vista; }
    bool inserisce() const { return m_modo == Modo::Inserimento; }
    bool permesso() const; // the user may modify
    bool cambiata() const; // since the editing began
    void domandaElimina(const QString &testo) { m_regole.domandaElimina = testo; } // one that names the record
    void vieta(); // nobody modifies, whatever his rights; before avvia()

    // What the buttons do, for a menu or a double click. Nothing happens while the button is disabled.
    void inserisci();
    void modifica();
    void elimina();
    void conferma();
    void annulla();
    void ricarica(); // after something else has changed the record
    void aggiorna(); // the same without reading

    bool lasciabile(); // nothing would be lost, or the user agrees
    bool abbandona(); // Esc: back to the view; False where there is none to go back to

protected:
    virtual DaBloccare daBloccare(Modo) const { return m_regole.blocco; }
    Finestra &finestra() const { return *m_finestra; }
    Campo *campo(const Obbligatorio &obbligatorio) const;
    bool avviata() const { return m_avviata; }
    virtual void rileggi(); // under the lock, before a record is modified

    Regole m_regole;

private:
    enum class Quando { Scrive, Inserisce, Guarda, PuoCambiare };
    struct Seguito
    {
        Quando quando;
        bool abilitato;
    };
    template<class C> C *segui(C *controllo, Quando quando)
    {
        registra(qobject_cast<QWidget *>(Colpevole(controllo).controllo), quando);
        return controllo;
    }
    void registra(QWidget *controllo, Quando quando);
    QPushButton *pulsante(const Comando &comando, void (Maschera::*azione)());
    void creaUscite();
    bool sempreAperta() const { return m_regole.subito != Modo::Vista; }
    bool vale(Quando quando) const;
    Maschera *attiva() const; // the one of the window that is editing
    std::vector<Campo *> caselle() const;
    QVariantList contenuto() const;
    std::unique_ptr<BloccoRecord> blocca(Modo modo) const;
    void entra(Modo modo);
    void esci();
    void controlla() const;
    void aggiornaControlli();
    void alPrimoCampo() const;
    QString titolo() const;
    void avvisa(const QString &testo) const;

    Finestra *m_finestra;
    Modo m_modo = Modo::Vista;
    bool m_avviata = false;
    bool m_vietata = false;
    std::unique_ptr<BloccoRecord> m_blocco;
    std::map<QWidget *, Seguito> m_seguiti;
    QVariantList m_iniziale;
    QPointer<QWidget> m_fuoco; // where the user was before he began to edit
    bool m_conComandi = false;
    QPushButton *m_conferma = nullptr;
    QPushButton *m_annulla = nullptr;
    QPushButton *m_uscita = nullptr;
    QPushButton *m_inserisci = nullptr;
};
