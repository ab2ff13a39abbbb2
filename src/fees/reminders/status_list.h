#pragma once

#include "prints/data/defaulters.h"
#include "ui/layout.h"
#include "ui/lists.h"

namespace Quote {

// The register statuses that defaulters are chosen by, each with its SceltaMorosi::Stato.
inline CampoLista *listaStatus()
{
    CampoLista *lista = nuovaLista({{u"(Tutti)"_s, int(SceltaMorosi::Tutti)},
                                    {u"Iscritti"_s, int(SceltaMorosi::Iscritti)},
                                    {u"Sospesi"_s, int(SceltaMorosi::Sospesi)},
                                    {u"Iscritti e Sospesi"_s, int(SceltaMorosi::IscrittiESospesi)},
                                    {u"Cancellati"_s, int(SceltaMorosi::Cancellati)}});
    lista->setCurrentIndex(0);
    return conNome(u"cmbStatus"_s, lista);
}

} // namespace Quote
