#pragma once

#include <QLockFile>

// A folder among the temporary ones for what a window holds until it is saved. It goes with the object, and not before.
class CartellaProvvisoria : public QTemporaryDir
{
public:
    CartellaProvvisoria();

private:
    QLockFile m_tenuta;
};

// Letters and lists in the temporary folder hold people's data. A program that shows one may still want it, so they go
// after half a day. The print databases stay, and what a running program holds.
void eliminaVecchiTemporanei(const QString &cartella, const QDateTime &adesso);
