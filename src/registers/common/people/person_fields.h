#pragma once

#include "core/session.h"
#include "registers/common/people/tax_code.h"
#include "ui/fields.h"

// The boxes of a person that help one another: the tax code tells the birth data and is checked against them, the
// postcode tells the municipality.
class CampiPersona
{
public:
    struct Caselle
    {
        Campo *cognome;
        Campo *nome;
        Campo *sesso;
        Campo *nascita;
        Campo *comune; // of birth
        Campo *provincia;
        Campo *stato;
        Campo *codiceFiscale;
        Campo *cap; // of residence
        Campo *comuneResidenza;
        Campo *provinciaResidenza;
    };

    CampiPersona(const Sessione &sessione, QWidget *finestra, const Caselle &caselle)
        : m_sessione(sessione), m_finestra(finestra), m_caselle(caselle)
    {
    }

    // When a box is left:
    void capLasciato();
    void comuneLasciato();
    void codiceLasciato();

    void calcolaCodice(); // into an incomplete tax code
    // Before a save: asks about an unknown municipality and a code that doesn't fit. False: the user corrects first.
    bool verifica();
    CodiceFiscale::Persona persona() const;

private:
    QString testo(const Campo *campo) const { return campo->valore().toString(); }

    const Sessione &m_sessione;
    QWidget *m_finestra;
    Caselle m_caselle;
    QString m_comuneVisto; // the user needn't answer twice for one name
};
