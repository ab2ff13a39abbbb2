#pragma once

#include "core/window.h"
#include "protocol/service/parties.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Protocollo {

// The parties of a multiple insertion: each gets an entry of his own.
class PannelloMultiplo : public QWidget
{
public:
    // The function hides the rest of the card, or brings it back.
    PannelloMultiplo(Finestra &finestra, const std::function<void(bool)> &ingrandisci);

    void avvia();
    void svuota();
    QList<Corrispondente> scelti() const;

private:
    struct Elenco
    {
        QString classe;
        QString descrizione;
        Griglia *griglia;
    };
    Elemento conContatore(Griglia *griglia, int indice);
    Elemento ricercaIscritti();
    void cercaIscritti();
    void riepiloga();
    std::array<Elenco, 2> elenchi() const;

    Finestra &m_finestra;
    Griglia *m_corrispondenti;
    Griglia *m_iscritti;
    Griglia *m_riepilogo;
    QTabWidget *m_schede = nullptr;
    QPushButton *m_espandi = nullptr;
    std::vector<std::pair<QString, CampoSpunta *>> m_stati;
    CampoOpzioni *m_ordine =
        conNome(u"optOrdine"_s, new CampoOpzioni({{u"A-Z"_s, u"A"_s}, {u"1-9"_s, u"N"_s}}, u"A"_s, Qt::Horizontal));
};

} // namespace Protocollo
