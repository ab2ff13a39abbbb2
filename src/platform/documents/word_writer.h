#pragma once

#include "platform/documents/package.h"
#include "platform/documents/word_content.h"

#include <pugixml.hpp>

// From content to Word's XML.
namespace Word {

Pacchetto pacchetto(const Documento &documento);

QByteArray ventesimi(double millimetri); // of a point
// A last child, with its attributes.
pugi::xml_node aggiungi(pugi::xml_node padre, const char *nome,
                        std::initializer_list<std::pair<const char *, QByteArray>> attributi = {});

// Adds what the run asks for to a look (w:rPr).
void completaAspetto(pugi::xml_node aspetto, const Brano &brano);

} // namespace Word
