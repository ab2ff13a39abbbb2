#pragma once

#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/generation/parameters/detail_rows.h"
#include "ui/grid.h"

namespace Quote {

// The detail rows of a split set: the values of its key, and beside them the date ranges of the chosen value.
class PannelloRighe : public QWidget
{
public:
    explicit PannelloRighe(Finestra &finestra);

    // Hides itself for a set without rows.
    void mostra(const std::optional<ParametriQuota> &parametri);
    void abilita(bool si); // rows can be added and deleted

private:
    struct Sezione
    {
        Griglia *griglia;
        CampoImporto *importo;
        QPushButton *conferma;
        QPushButton *cancella;
        QWidget *comandi = nullptr; // the boxes and buttons for a row
        QGroupBox *riquadro = nullptr;
    };

    Sezione nuovaSezione(int numero, const QString &griglia);
    const Criteri &criteri() const { return m_parametri.criteri; }
    const Sezione &attiva() const { return criteri().perData() ? m_intervalli : m_chiavi; } // the one with amounts
    bool propria(const Record &riga) const { return QStringList{{}, m_parametri.tipo}.contains(riga.testo(u"tipo")); }
    void prepara();
    void caricaChiavi();
    void caricaIntervalli();
    void chiaveScelta();
    void intervalloScelto();
    RigaParametri leggi() const;
    void aggiungi();
    void elimina();

    Finestra &m_finestra;
    ParametriQuota m_parametri;
    Sezione m_chiavi;
    Sezione m_intervalli;
    CampoLista *m_valore = conNome(u"combo1"_s, new CampoLista);
    CampoImporto *m_nazionale = new CampoImporto(u"txtImportoCN"_s);
    CampoData *m_dal = nuovaData(u"datadal"_s);
    CampoData *m_al = nuovaData(u"dataal"_s);
};

} // namespace Quote
