#pragma once

#include "core/window.h"
#include "mail/labels/format_controls.h"
#include "mail/labels/formats.h"
#include "ui/fields.h"

namespace Etichette {

// The formats of one kind of printer, and the measures of the chosen one, which the user may adjust.
class PannelloFormato
{
public:
    // The function hears that another format was loaded, or none.
    PannelloFormato(Finestra &finestra, std::function<void()> caricato);

    Elemento contenuto();
    void elenca(); // anew, with the first one chosen
    void scegli(int codice); // where it is listed
    bool scelto() const { return m_elenco->currentRow() >= 0; }
    QString nome() const { return m_formati.at(size_t(m_elenco->currentRow())).nome; }
    void vaiAlleMisure() const { m_misure.front()->setFocus(); }

    // What the boxes say, after the rule of the pitches and the checks.
    FormatoFoglio formato();

private:
    bool laser() const { return m_tipo->valore() == u"L"_s; }
    CasellaMisura *casella(const QString &nome, double passo);
    FormatoFoglio letto() const;
    void carica();
    void cambiaUnita();
    void adegua();

    Finestra &m_finestra;
    const std::function<void()> m_caricato;
    std::vector<FormatoFoglio> m_formati;
    QListWidget *m_elenco = conNome(u"ListEtichette"_s, new QListWidget);
    CampoOpzioni *m_tipo;
    CampoLista *m_alimentazione;
    CampoLista *m_unita;
    std::array<CasellaMisura *, FormatoFoglio::Misure> m_misure{};
    CasellaMisura *m_colonne;
    CasellaMisura *m_righe;
    AnteprimaFoglio *m_anteprima = conNome(u"Image3"_s, new AnteprimaFoglio);
};

} // namespace Etichette
