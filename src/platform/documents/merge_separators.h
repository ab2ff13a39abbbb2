#pragma once

#include "platform/documents/word_fields.h"

// Blanks and punctuation between the merge fields of a line ("«VIA», «CAP» «LOCALITA» («PR»)") go with a value that is
// empty. Between two values that stay, the longest of those that stood there stays.
class Punteggiatura
{
public:
    // Each field in document order, as long as it has its marks.
    void incontra(const CampoWord &campo, bool vuoto);
    void concludi(); // behind the last one, and where something else stands between two

private:
    std::vector<pugi::xml_node> m_stacco; // since the last value that is not empty
    pugi::xml_node m_seguito; // what stands behind the last field
    bool m_conValore = false;
};
