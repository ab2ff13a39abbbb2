#pragma once

#include "core/session.h"
#include "platform/documents/word_document.h"

// Opens it for the user as a document without a name of its own: who wants to keep it is asked for one.
void mostraDocumento(const Sessione &sessione, const DocumentoWord &documento, const QString &titolo);
