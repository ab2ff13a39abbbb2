#pragma once

// The one look of all windows.
void impostaStile(QApplication &app);
