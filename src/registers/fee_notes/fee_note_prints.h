#pragma once

#include "core/session.h"
#include "platform/documents/word_document.h"

// The documents of a stored fee note, by its protocol number. A receipt needs its number and date.
namespace StampeParcella {

DocumentoWord ricevutaUnica(const Sessione &sessione, const QString &protocollo);
std::vector<DocumentoWord> doppiaRicevuta(const Sessione &sessione, const QString &protocollo); // the fee; the rest
DocumentoWord liquidazione(const Sessione &sessione, const QString &protocollo);

} // namespace StampeParcella
