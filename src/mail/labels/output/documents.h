#pragma once

#include "core/session.h"
#include "mail/labels/formats.h"
#include "mail/labels/print_order.h"
#include "platform/documents/word_document.h"

// What the word processor gets from the bookings of a postal class.
namespace Etichette {

enum class TipoUnione { Etichette, Elenco };

struct SceltaEtichette
{
    TipoUnione tipo = TipoUnione::Etichette;
    FormatoFoglio formato;
    bool automatica = true; // else a main document, linked to its data, for the user to merge
    Ordinamento ordine = {};
};
DocumentoWord UnioneEtichette(const Sessione &sessione, const QString &tipoPosta, const SceltaEtichette &scelta);

// Main documents. The user's own one takes the bookings of every class, with registration dates and signatures.
DocumentoWord ApriCircolareNuova(const Sessione &sessione, const QString &tipoPosta);
DocumentoWord ApriCircolareEsistente(const Sessione &sessione, const QString &percorso);

} // namespace Etichette
