#pragma once

// One function for each kind of file: rows as they stand, the heading row included.
using RigheFoglio = std::vector<QVariantList>;

RigheFoglio leggiXlsx(const QString &percorso);
RigheFoglio leggiXls(const QString &percorso);
RigheFoglio leggiCsv(const QByteArray &contenuto);
