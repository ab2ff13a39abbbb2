#pragma once

#include "platform/documents/word_content.h"

// A template written as text, as data/modelli/LEGGIMI.md tells. Throws with file, line and what is wrong.
Word::Documento leggiModello(const QString &percorso);
