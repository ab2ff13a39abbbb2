#pragma once

#include "core/editor.h"
#include "platform/database/table_rows.h"
#include "ui/grid.h"
#include "ui/lists.h"

// A column of the table as a labelled box. Its type and length come from the schema.
struct VoceTabella
{
    QString colonna;
    QString etichetta;
    QString nome = {}; // of the control; else the column's
    std::optional<QString> obbligatoria = {}; // what to say when it is empty; an empty text names the label
    bool chiave = false; // typed only in a new row
    bool maiuscole = false;
    int lunghezza = 0; // where it is less than the column's
    QString forma = {}; // a regular expression for what may be typed
    QString lista = {}; // a query of texts and codes: the box is a list, filled anew whenever the rows are read
};

// A grid with the fields of its current row: a code table, or the rows of one person. With the table and its boxes as
// data it reads, checks and writes by itself; the functions are for what a window does otherwise.
class MascheraElenco : public Maschera
{
public:
    struct Regole
    {
        Area area;
        RigheTabella tabella;
        DaBloccare blocco = {}; // the owner; else each row is locked by itself
        std::vector<VoceTabella> voci = {}; // further boxes come from campi()
        std::vector<Obbligatorio> obbligatori = {}; // checked after those of the voci
        bool senzaVirgolette = false; // the required texts may hold no double quote
        QString griglia = u"elenco"_s; // its name
        std::vector<ColonnaGriglia> colonne = {}; // else one for each of the voci
        std::function<Condizione()> elenco = {}; // its rows, with the table's rowid AS riga; else tabella.elenco()
        Comandi comandi = {};
        QString domandaElimina = u"Vuoi cancellare la riga selezionata?"_s;
        QString eseguita = {};
        QString eliminata = {};
        QString titolo = {};
        QString titoloElimina = {};

        Azione scelta = {}; // what a double click on a row does; else it is modified
        Azione mostra = {}; // before the fields show corrente(), which may be none
        Azione nuovo = {};
        std::function<bool()> inseribile = {};
        Azione adatta = {};
        std::function<bool(const Record &)> protetta = {}; // can be neither modified nor deleted
        Azione controlla = {};
        std::function<void(QVariantMap &)> completa = {}; // what is written: all of a new row, else what was changed
        std::function<qint64(const QVariantMap &)> salva = {}; // other logic than the table's; returns the row
        Azione salvato = {};
        Azione primaDiEliminare = {};
        std::function<void(const Record &)> elimina = {}; // other logic than the table's
        std::function<QVariant()> altroContenuto = {};
    };

    MascheraElenco(Finestra *finestra, Regole regole);

    Griglia *griglia() const { return m_griglia; }
    Elemento elenco(); // the grid, and under it "3 di 12"
    Elemento modulo(); // the boxes of the voci under one another
    Elemento tutto() { return Colonna{elenco(), modulo(), pulsanti()}; }
    CampiTabella &campi() { return m_campi; }
    std::optional<Record> &corrente() { return m_corrente; } // the table's own row, with "riga"
    const RigheTabella &tabella() const { return m_dati.tabella; }
    void impostaProprietario(const QVariantMap &proprietario); // a list that follows another one

private:
    Maschera::Regole regoleComuni();
    DaBloccare daBloccare(Modo modo) const override;
    void rileggi() override;
    void creaCampo(const VoceTabella &voce);
    void carica();
    void mostra();
    void controlla();
    void salva();
    void eliminaCorrente();

    Regole m_dati;
    CampiTabella m_campi;
    Griglia *m_griglia;
    QPointer<QLabel> m_posizione;
    std::optional<Record> m_corrente;
    std::optional<qint64> m_salvata; // the row to go to
    bool m_carica = false;
};

// A window that is nothing but one such list.
class FinestraTabella : public Finestra
{
public:
    FinestraTabella(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const QString &titolo,
                    MascheraElenco::Regole regole);

private:
    MascheraElenco m_righe;
};
