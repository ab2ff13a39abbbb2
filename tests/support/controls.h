#pragma once

// What a user can see of a control or a menu entry, and do with it.
namespace Controlli {

bool visibile(const QObject *controllo); // on the present tab, or on one that he can turn to
// Why he can't press or change it; empty when he can.
QString impedimento(const QObject *controllo);
void portaInVista(QWidget *controllo);
// Those of the window itself, not of the windows that it has opened.
QList<QObject *> tutti(const QWidget *finestra);
QString senzaTasto(QString didascalia); // "&Conferma" reads "Conferma"
void scegli(QComboBox *lista, int voce);
void apri(QAbstractItemView *elenco, const QModelIndex &riga); // a double click
// Sends a key as the keyboard does, whatever letter it is.
void batti(QWidget *controllo, int tasto, const QString &testo = {}, Qt::KeyboardModifiers con = {});

} // namespace Controlli
