#pragma once

// What all windows have in common and a machine can see. Each function gives the faults of a window as it stands.
namespace Maniere {

QStringList tastiDoppi(const QWidget *finestra); // an access key that two controls in sight answer to
QStringList articoliErrati(const QString &testo); // "del Ingegnere", "degli Periti", "dell'Dott."
// Those, on every tab, and: a closing button at the lower right, every control within the reach of Tab, no caption cut.
QStringList difetti(QWidget *finestra);

} // namespace Maniere
