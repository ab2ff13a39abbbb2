#pragma once

#include "core/window.h"
#include "protocol/entries/list/entry_query.h"
#include "ui/choices.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Protocollo {

// The entries of a year or a month, or the result of a search.
class PannelloElenco : public QWidget
{
public:
    struct Azioni
    {
        std::function<void()> ricarica; // the user has chosen another period or order
        std::function<void(int numero)> cercaNumero;
    };
    PannelloElenco(Finestra &finestra, const QString &tipo, const Azioni &azioni);

    Griglia *griglia() const { return m_griglia; }
    Chiave periodo() const; // without a number
    std::optional<Chiave> corrente() const;
    std::vector<Record> tutte();

    void AggiornaElenco(); // afterwards no entry is current
    bool cerca(const Criteri &criteri); // False when nothing was found
    bool vaiA(const std::optional<Chiave> &chiave); // False, and no entry is current, when it isn't listed
    void mostraPeriodo(const Chiave &chiave); // for the next AggiornaElenco
    // If one has begun since the window was opened, or the list shows another that the user hasn't chosen.
    void passaAllAnnoNuovo();
    void senzaPeriodo() { m_periodo->hide(); }

protected:
    bool eventFilter(QObject *controllo, QEvent *evento) override;

private:
    std::vector<ColonnaGriglia> colonne() const;
    void preparaPeriodo();
    void mostraMese(int mese);
    void carica(const Condizione &sql, bool filtrato);
    void leggiTuttiINomi();
    void mostraPosizione();

    Finestra &m_finestra;
    const QString m_tipo;
    const Azioni m_azioni;
    bool m_filtrato = false;
    bool m_annoDiUnaVoce = false; // mostraPeriodo has changed the year
    Condizione m_conTuttiINomi; // the list's query, while members are named only as their rows come into view
    Griglia *m_griglia = conNome(u"grdCorrispondenti"_s, new Griglia(colonne()));
    CampoLista *m_anno = conNome(u"cmbAnno"_s, new CampoLista);
    QSpinBox *m_mese = conNome(u"txtMese"_s, new QSpinBox);
    QWidget *m_periodo = nullptr;
    BarraScelte *m_colonna = new BarraScelte(
        {{u"optCampoOrdinamento0"_s, u"Protocollo"_s, false}, {u"optCampoOrdinamento1"_s, u"Denominazione"_s, true}});
    BarraScelte *m_direzione =
        new BarraScelte({{u"optOrdinamento0"_s, u"Asc"_s, true}, {u"optOrdinamento1"_s, u"Disc"_s, false}});
    CampoTesto *m_numero = conNome(u"mskIdProt"_s, new CampoTesto(7));
    Scritta *m_posizione = conNome(u"datProtRegistrazioneTab"_s, new Scritta);
};

} // namespace Protocollo
