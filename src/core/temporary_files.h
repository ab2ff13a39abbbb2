#pragma once

// Letters and lists in the temporary folder hold people's data. A program that shows one may still want it, so they go
// after half a day. The print databases stay.
void eliminaVecchiTemporanei(const QString &cartella, const QDateTime &adesso);
