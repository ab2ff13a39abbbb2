#pragma once

#include "platform/database/rows.h"

namespace Anni {

// A line for each column of a table that changed between two readings: how often, and an example.
QStringList differenze(const QString &tabella, const std::vector<Record> &prima, const std::vector<Record> &dopo);

} // namespace Anni
