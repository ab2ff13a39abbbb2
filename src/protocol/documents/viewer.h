#pragma once

// The outside program that shows signed files, where this workstation has it.
namespace FreeViewer {

bool installato();
void apri(const QString &percorso);

} // namespace FreeViewer
