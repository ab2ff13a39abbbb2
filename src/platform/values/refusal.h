#pragma once

#include "platform/values/error.h"

enum class Icona { Nessuna, Informazione, Domanda, Avviso, Errore };

// The field at fault. Logic knows it by its column, a window has the control itself.
struct Colpevole
{
    Colpevole() = default;
    Colpevole(const QString &colonnaOControllo) : nome(colonnaOControllo) { }
    template<class C> Colpevole(C *campo)
    {
        if constexpr (std::is_base_of_v<QObject, C>)
            controllo = campo;
        else
            controllo = campo->widget();
    }

    QString nome;
    QPointer<QObject> controllo;
};

// What the user asked for is not done, and why. The window shows the text, turns to the field's tab and puts the focus
// there. Without a text it says nothing.
class Rifiuto : public Errore
{
public:
    explicit Rifiuto(const QString &testo, const Colpevole &campo = {}, Icona icona = Icona::Errore,
                     const QString &titolo = {})
        : Errore(testo), testo(testo), campo(campo), icona(icona), titolo(titolo)
    {
    }

    QString testo;
    Colpevole campo;
    Icona icona;
    QString titolo; // empty: "Attenzione!"
};

// esigi(al >= dal, u"La data finale precede quella iniziale!"_s, u"dt_fine"_s);
inline void esigi(bool condizione, const QString &testo, const Colpevole &campo = {}, Icona icona = Icona::Errore,
                  const QString &titolo = {})
{
    if (!condizione)
        throw Rifiuto(testo, campo, icona, titolo);
}

// Stops without a word, for a user who has just said so: proseguiSe(dialogo().conferma(...), m_comune);
inline void proseguiSe(bool condizione, const Colpevole &campo = {})
{
    esigi(condizione, {}, campo);
}
