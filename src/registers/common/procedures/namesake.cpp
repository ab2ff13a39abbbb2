/*
 * Deals with a new person whom the register may already know. The constructor turns the row that
 * was found into a readable text, and confermaNuovaAnagrafica shows it in a refusal or in a
 * question.
 */
#include "registers/common/procedures/namesake.h"

#include "platform/values/format.h"

// All seven values go in through one call of arg, so a "%1" inside a name isn't taken for a place
// to fill.
Omonimo::Omonimo(const Record &persona, bool iscritto)
    : iscritto(iscritto),
      testo(u"Nominativo: %1 %2\nCodice Fiscale : %3\nLuogo di nascita: %4 (%5)\nData nascita : %6\n"
            "Stato corrente: %7"_s.arg(persona.testo(u"ds_cognome"), persona.testo(u"ds_nome"),
                                       persona.testo(u"cd_fiscale"), persona.testo(u"ds_luogo_nascita"),
                                       persona.testo(u"provincia"), testoData(persona.data(u"dt_nascita")),
                                       persona.testo(u"stato")))
{
}

void confermaNuovaAnagrafica(Dialogo &dialogo, const std::optional<Omonimo> &omonimo)
{
    if (!omonimo)
        return;
    esigi(!omonimo->iscritto, giaIscritto + u"\n\n"_s + omonimo->testo, {}, Icona::Errore, u"Attenzione!"_s);
    proseguiSe(dialogo.confermaConNo(u"Attenzione, il nominativo è già presente in archivio.\n\n"_s + omonimo->testo
                                     + u"\n\nVuoi inserire una nuova anagrafica?"_s));
}
