#pragma once

#include "core/session.h"

// What frmScan takes.
struct ImmagineDaGestire
{
    QString percorso; // without its ".jpg"
    bool Qualita = false; // it starts with "Alta qualità"
};

// The photos of persons: one file each, named by class and record key.
namespace Foto {

QString percorso(const Sessione &sessione, QStringView classe, int chiave); // empty without one
bool presenti(const Sessione &sessione, QStringView classe); // somebody of the class has one
// Fitted into the label, which keeps what it showed when there is no photo.
void mostra(const Sessione &sessione, QStringView classe, int chiave, QLabel *riquadro);
void mostra(const QString &file, QLabel *riquadro);
QPixmap ridotta(const QString &file, const QSize &spazio); // null when it can't be read
// Lets the user scan, choose or remove it in frmScan, and marks the person for publication. False when it stayed as it
// was.
bool cambia(const Sessione &sessione, QStringView classe, int chiave, QWidget *finestra);

// Comes before a key is given to somebody: the photo that lies there is of a person whom a restored register has lost.
void libera(const Cartelle &cartelle, QStringView classe, int chiave);
// A photo follows its person to a new key, and goes with him when he is deleted: the key may come back.
void rinumera(const Sessione &sessione, QStringView classe, int chiave, int nuova);
void elimina(const Sessione &sessione, QStringView classe, int chiave);
// Commits the change of a key. From then on the old one is free for the next person: the photo must have left it.
void confermaConChiave(const Sessione &sessione, Transazione &transazione, QStringView classe, int prima, int dopo);

struct Esportate
{
    int copiate = 0;
    int mancanti = 0;
};
// Copies the members' photos to a folder, each named by its tax code. Rows hold cd_matr and cd_fiscale. Who has no
// code, or the code of somebody copied before him, counts as missing.
Esportate esporta(const Sessione &sessione, const QString &cartella, const std::vector<Record> &membri);

} // namespace Foto
