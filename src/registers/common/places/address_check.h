#pragma once

#include "registers/common/places/places.h"
#include "ui/fields.h"

// Postcode, municipality and province of an address must belong together.
struct Recapito
{
    QString cap;
    QString comune;
    QString provincia;

    // What is wrong, in one line; empty when nothing is, for an empty address and for one abroad.
    QString rilievi(Database &db) const;
    // Fills the empty ones when the others leave a single municipality.
    void completa(Database &db);
};

// The warning sign beside the three boxes of an address, with the findings as its tool tip
// (ControllaCapComuneProvincia). It follows the boxes by itself; the window tells it when a record is shown or saved.
// The setting CtrlCapComuneProv says when it looks at all.
class AvvisoIndirizzo : public QLabel
{
public:
    AvvisoIndirizzo(const Sessione &sessione, CampoTesto *cap, CampoTesto *comune, CampoTesto *provincia);

    QString mostrato() { return controlla(Mostrato); }
    QString salvato() { return controlla(Salvato); }

private:
    enum Momento { Mostrato, Lasciato, Salvato };
    QString controlla(Momento momento);
    bool tocca(Momento momento) const;

    const Sessione &m_sessione;
    CampoTesto *m_cap;
    CampoTesto *m_comune;
    CampoTesto *m_provincia;
};
