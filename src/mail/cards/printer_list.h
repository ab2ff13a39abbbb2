#pragma once

#include "core/window.h"
#include "mail/cards/printing.h"
#include "ui/fields.h"

namespace Tesserini {

// The installed printers, after an empty entry for the default one. What the user picks is remembered.
inline CampoLista *listaStampanti(Finestra &finestra)
{
    auto *lista = conNome(u"cmbStampanti"_s, new CampoLista);
    lista->addItems(QStringList{u""_s} + finestra.dialogo().stampanti());
    lista->setCurrentIndex(stampanteScelta().isEmpty() ? 0 : lista->findText(stampanteScelta()));
    finestra.quando(lista, &QComboBox::currentTextChanged, &scegliStampante);
    return lista;
}

} // namespace Tesserini
