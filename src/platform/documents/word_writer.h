#pragma once

#include "platform/documents/package.h"
#include "platform/documents/word_content.h"

#include <pugixml.hpp>

// From content to Word's XML.
namespace Word {

Pacchetto pacchetto(const Documento &documento);

// Adds what the run asks for to a look (w:rPr).
void completaAspetto(pugi::xml_node aspetto, const Brano &brano);

} // namespace Word
