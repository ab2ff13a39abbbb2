#pragma once

// LibreOffice takes the data of a main document only from a data source of its own. This writes one beside the
// workbook and returns the query by which a main document names that sheet of it.
QString creaOrigineDati(const QString &cartellaDiFogli, const QString &foglio);
