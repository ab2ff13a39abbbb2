#pragma once

class LavoroLungo;

// Large files and programs. Whatever happens on the way, the target is the old file or the new one, whole.

// With the permissions and the date of the source. As a step of a long work it can be stopped.
void copiaFile(const QString &sorgente, const QString &destinazione, LavoroLungo *lavoro = nullptr);
// The finished file reaches the disk, then takes the target's place; a link is followed.
void mettiAlPosto(const QString &pronto, const QString &destinazione);
// A small one, at once. Where a file has that name already, the new one gets a number behind it. Returns its path.
QString aggiungiFile(const QString &cartella, const QString &nome, const QByteArray &contenuto);
// The name for this moment or, when a file has it already, for the first second after it.
QString nomeLibero(QDateTime momento, const std::function<QString(const QDateTime &)> &nome);
