#pragma once

#include "core/editor.h"
#include "fees/collections/statement/statement.h"
#include "fees/common/fee_fields.h"
#include "ui/grid.h"

namespace Quote {

// What the boxes for a due and those for a payment have in common. Each panel edits the chosen row of its grid, with a
// Maschera of its own.
class RiquadroMovimento
{
public:
    struct Ambiente
    {
        Finestra &finestra;
        const Intestatario &chi;
        const CampoCifre *anno; // of what is entered
        std::function<void()> adatta; // after every change of mode
        std::function<void()> ricarica; // the grids, after every change of data
        std::function<void()> rinfresca; // the same before a new entry: the due that it is for stays chosen
    };

    virtual ~RiquadroMovimento() = default;
    Maschera &maschera() { return m_maschera; }
    QGroupBox *riquadro() const { return m_riquadro; }
    qint64 chiave() const; // of the chosen row, 0 without one
    void possibileSe(std::function<bool()> possibile) { m_possibile = std::move(possibile); }
    bool possibile() const { return !m_possibile || m_possibile(); }
    bool modificabile() const { return chiave() != 0 && possibile(); }

protected:
    RiquadroMovimento(const Ambiente &ambiente, const Griglia *griglia, const Comandi &comandi);

    // These refuse, or stop at the user's word, like all that a Maschera calls.
    virtual void nuovo() = 0;
    virtual void carica(qint64 chiave) = 0;
    virtual void controlla() = 0;
    virtual void salva(qint64 chiave) = 0; // 0 for a new one
    virtual void elimina(qint64 chiave) = 0;
    virtual QString titolo() const = 0; // with a place for the key
    virtual QString domandaElimina() const = 0;

    void disponi(const Elemento &caselle);
    void mostraTipi(const QString &pagamento, const QString &versamento);
    void avverti(bool condizione, const QString &testo, const Colpevole &campo) const;
    void chiedi(const QString &domanda, const Colpevole &campo = {}, const QString &titolo = {}) const;
    QString tipoPagamento() const { return m_pagamento->codice().toString(); }
    QString tipoVersamento() const { return m_versamento->codice().toString(); }

    Finestra &m_finestra;
    const Intestatario &m_chi;
    int m_anno = 0;
    CampoLista *m_pagamento;
    CampoLista *m_versamento;
    CampoData *m_data = nuovaData(u"FldData"_s);
    CampoImporto *m_importo = new CampoImporto(u"txtImporto"_s);
    CampoTesto *m_causale = conNome(u"txtCausale"_s, new CampoTesto(255));
    CampoSpunta *m_travaso = conNome(u"chkTravaso"_s, new CampoSpunta(u"Trasferito in contabilità"_s));

private:
    Maschera::Regole regole(const Ambiente &ambiente, const Comandi &comandi);
    void iniziaNuovo(int anno);
    void controllaTutto();

    const Griglia *m_griglia;
    std::function<bool()> m_possibile;
    QGroupBox *m_riquadro = nullptr;
    Maschera m_maschera;
};

} // namespace Quote
