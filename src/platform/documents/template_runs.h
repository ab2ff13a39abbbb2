#pragma once

#include "platform/documents/word_content.h"

// The text, fields and changes of look in one paragraph of a template written as text.
std::vector<Word::Brano> leggiBrani(const QString &riga, Word::Brano aspetto);
