#pragma once

#include "registers/common/status/discipline.h"

namespace AnagrafeTributaria {

using Avviso = std::function<void(const QString &)>;

struct Periodo
{
    QDate dal;
    QDate al;
};

// One person's suspensions, in the order of their beginning, as the at most five periods that lie within the year.
std::vector<Periodo> PeriodiSospensione(const std::vector<Disciplina::Periodo> &sospensioni, int anno,
                                        const QString &nome, const Avviso &avvisa);

// A company's suspensions, from its rows of associati_status in the order of their dates.
std::vector<Disciplina::Periodo> sospensioniDiSocieta(const std::vector<Record> &eventi);

} // namespace AnagrafeTributaria
