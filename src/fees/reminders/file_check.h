#pragma once

#include "core/session.h"

namespace Quote {

// Which of the tax codes in the first column of a file without headings belong to members with overdue dues. Returns
// the workbook that lists them, written above the database's folder; nothing when there are none.
std::optional<QString> controllaMorosi(const Sessione &sessione, const QString &file);

} // namespace Quote
