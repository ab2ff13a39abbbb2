#pragma once

#include "core/catalogue.h"

// One entry of the main window: what it is called, who sees it, and the window behind it.
struct VoceMenu
{
    QString nome; // object name, and the icon in the toolbar
    QString titolo; // "" a separator
    Area area = Area::Libera;
    QString finestra; // its name in the catalogue
    Passaggio apertura;
    bool affiancata = false; // stays open beside the main window
    QStringList edizioni; // only in these; empty: in all
    void (*azione)(const Sessione &, QWidget *) = nullptr; // instead of a window
    QString programma; // the other program that it starts

    bool visibile(const Sessione &sessione) const;
    bool abilitata(const Sessione &sessione) const;
    void apri(const Sessione &sessione, QWidget *principale, bool sempreSopra = false) const;
};

struct Menu
{
    QString titolo;
    std::vector<VoceMenu> voci;
};

namespace MenuPrincipale {

const std::vector<Menu> &menu();
const std::vector<VoceMenu> &barra();

} // namespace MenuPrincipale
