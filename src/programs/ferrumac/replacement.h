#pragma once

#include "ui/dialogue.h"

// Replaces the office program's file by a newer, signed one, and keeps the old one beside it.
struct Sostituzione
{
    QString sorgente;
    QString destinazione;
    QString versione;

    // Source, target and version. Throws without a target.
    static Sostituzione GetCommandLine(const QStringList &argomenti);
    QString backup() const;
    // Tells each step. Whatever fails, the target is a whole program afterwards.
    void esegui(Dialogo &dialogo, const std::function<void(const QString &)> &scrivi) const;
};
