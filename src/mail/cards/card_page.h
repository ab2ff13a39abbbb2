#pragma once

#include "mail/cards/card.h"
#include "mail/cards/card_layout.h"
#include "platform/reports/document.h"

namespace Tesserini {

// Turns cards into pages of their size, which the screen and the printer paint alike.
class Compositore
{
public:
    Compositore(const Sessione &sessione, const Impaginazione &impaginazione);

    DocumentoStampa documento() const; // still without pages

    struct Carta
    {
        std::vector<Segno> segni;
        std::vector<QRectF> aree; // that each element of the layout takes
        QStringList errori; // of its fields
        QStringList illeggibili; // files that are there, but are no pictures
    };
    Carta componi(const Tesserino &tesserino) const;
    // The stripe's lines at the top edge, as text for the printer's driver.
    std::vector<Segno> banda(const QStringList &righe) const;

    // In the folder of the photos; empty when it is not there.
    static QString fileDelloSfondo(const Sessione &sessione, const QString &nome);

private:
    QRectF scritta(Carta &carta, int numero, const Tesserino &tesserino) const;
    double spazioPer(const ElementoCarta &elemento) const;
    void immagine(Carta &carta, int numero, const QString &file) const;

    const Sessione &m_sessione;
    const Impaginazione m_impaginazione;
    std::vector<StileStampa> m_stili; // one for each element, again in smaller letters, then two for the stripe
};

} // namespace Tesserini
