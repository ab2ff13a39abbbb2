#pragma once

#include "core/session.h"
#include "exchange/unload/unload.h"

// The workbooks in which the profession's national register takes the members or the trainees of a college.
namespace RaviUnico {

struct Richiesta
{
    QString base; // each workbook's name begins so
    bool praticanti = false;
    bool soloIscrittiESospesi = false;
    bool conNomi = false; // also in the sheets that have only the tax code

    QString file(const QString &foglio) const { return base + u'_' + foglio + u".xls"_s; }
};

// Returns how many persons it wrote; nothing when it was stopped. No old workbook goes before all new ones are whole.
std::optional<int> ExportazioneAlboUnico(const Sessione &sessione, const Richiesta &richiesta,
                                         const Scarico::Progresso &progresso = {});

} // namespace RaviUnico
