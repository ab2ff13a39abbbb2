#pragma once

// Names below one another, for a message box; more than it could show are only counted.
QString elencoBreve(const QStringList &voci);
