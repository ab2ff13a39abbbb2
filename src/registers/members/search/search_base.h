#pragma once

#include "registers/lists/list_window.h"
#include "registers/members/search/search_panel.h"
#include "ui/choices.h"

// What the register search and the person picker share: the boxes on top, the list below, the further criteria, and the
// ways to hand the members found to another window.
class FinestraRicerca : public FinestraElenco
{
protected:
    FinestraRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                    PannelloCriteri::Parole parole);

    using Azione = std::function<void()>;

    // The boxes and the three buttons beside them: search, reset, further criteria. The last one resets too, and says
    // so.
    Elemento criteri(const Azione &ricerca, const std::function<void(bool perAltriCriteri)> &imposta);
    static BarraScelte *barraVerso(); // ascending or descending
    void impostaAltriCriteri(const Condizione &criteri);
    void nessunTrovato();

    // The list becomes this workstation's selection, for the windows that work on it. False without members.
    bool scriviSelezione();
    virtual QVariantList membri() const { return m_elenco->modello()->valori(u"cd_matr"_s); }
    // How the members were found, for the heading of a print.
    virtual QString descrizione() const { return m_sorteggio; }
    // A button that hands the list over. Disabled while the other window doesn't exist.
    QPushButton *versoFinestra(const QString &nome, const QString &testo, const QString &suggerimento,
                               const QString &finestra);
    QPushButton *scarico(const QString &testo, const QString &suggerimento = {}); // hidden where there is none

    // An export that frmParametri makes, by its operation code.
    struct Esportazione
    {
        QString nome;
        QString testo;
        QString operazione;
        bool sullElenco = false; // works on the members found, not on the whole register
    };
    QPushButton *menuEsportazioni(const std::vector<Esportazione> &esportazioni);
    // A button or menu entry that is enabled only while somebody is in the list.
    template<class C> C *sullElenco(C *comando)
    {
        if (!comando->isEnabled())
            return comando;
        comando->setEnabled(false);
        quando(m_elenco->modello(), &QAbstractItemModel::modelReset,
               [this, comando] { comando->setEnabled(m_elenco->righe() > 0); });
        return comando;
    }

    PannelloCriteri *m_criteri;
    Condizione m_altriCriteri; // WhereAgg: each condition begins with " AND "

private:
    void chiediAltriCriteri();

    QPushButton *m_altri = nullptr; // "Altri Criteri"
};

// A caption in another colour tells that something out of sight narrows the list.
void evidenzia(QAbstractButton *pulsante, bool si);
