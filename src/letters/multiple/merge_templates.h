#pragma once

#include "letters/multiple/search.h"

namespace StampeMultiple {

// A template's name says for which search it is and how it is merged: SU_D_CA_RI_L_Comunicazione.doc is for members
// (PU_ for trainees), deliberated, cancelled, resigned; it makes letters, and the user reads "Comunicazione".
struct Modello
{
    QString file;

    QString nome() const { return file.mid(13).chopped(4); }
    // L letters, E labels, C a catalogue, 2 to 9 one for so many people; T and K are L and C with all the data.
    QChar modo() const { return file.at(11).toUpper(); }

    bool conTuttiIDati() const { return modo() == u'K' || modo() == u'T'; }
    bool catalogo() const { return !u"LET"_s.contains(modo()); }
    QString involucro() const { return QString(file).replace(11, 1, u'D'); } // the document that a catalogue goes into
    size_t gruppo() const { return modo() >= u'2' && modo() <= u'9' ? size_t(modo().digitValue()) : 0; }
    // Registered or sent, each person gets a document of his own.
    bool perPersona() const { return gruppo() == 0 && !u"ECK"_s.contains(modo()); }
};

// Those made for that very search come before the general ones, and hide those of the same name.
std::vector<Modello> modelliPer(const Sessione &sessione, const Ricerca &ricerca);

} // namespace StampeMultiple
