#pragma once

const QStringList &nomiDiFinestra();
// The name is that of a window, whether this program has it or not.
bool nomeDiFinestra(const QString &nome);
