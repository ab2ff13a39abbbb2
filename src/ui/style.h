#pragma once

// The one look of all windows. The icons stand in the folder "icone" of the installed data.
void impostaStile(QApplication &app, const QString &cartellaDati);

namespace Stile {

QLabel *marchio(); // the program's own sign
QLabel *titolo(const QString &testo);
QLabel *sottotitolo(const QString &testo);
// An icon of the program by name; with a mark when it asks for attention.
QIcon icona(const QString &nome, bool daVedere = false);

} // namespace Stile
