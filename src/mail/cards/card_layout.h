#pragma once

#include "platform/database/database.h"

namespace Tesserini {

// One thing on a card: a row of tb_tesserini_setup. Lengths are millimetres.
struct ElementoCarta
{
    enum Tipo { Form, Sfondo, Foto, Descrizione, Campo }; // in the order in which they are painted

    Tipo tipo = Campo;
    QString chiave; // NomeCampo
    QString descrizione = {};
    QRectF area = {}; // of a text only the corner counts
    bool visibile = true;
    QString carattere = u"Arial"_s;
    double corpo = 8.25;
    bool grassetto = true;
    bool corsivo = false;
    QColor colore = Qt::black;
    bool bordo = false; // around the photo
    qint64 riga = 0;
    bool eliminato = false; // its row goes when the layout is stored

    bool scritta() const { return tipo >= Descrizione; }
    bool inVista() const { return visibile && !eliminato; }
};

// How all cards of a class look.
class Impaginazione
{
public:
    Impaginazione(Database &db, const QString &classe); // a class without rows has a card with a photo

    QSizeF dimensioni() const { return elementi.front().area.size(); }
    ElementoCarta *foto();

    // These three are stored at once.
    void completa(); // the rows that were only assumed
    void aggiungi(ElementoCarta nuovo);
    void mostraCampo(const QString &chiave, bool visibile);
    // Places, sizes, fonts, texts and deletions.
    void salva() const;

    std::vector<ElementoCarta> elementi; // the card itself first

private:
    void inserisci(ElementoCarta &elemento) const;

    Database *m_db;
    QString m_classe;
};

} // namespace Tesserini
