#pragma once

#include "core/session.h"

// Settings of this workstation stand in QSettings, one INI file for each program: section/name.
namespace PostazioneLocale {

inline const QString percorsoDatabase = u"DBSECTION/dbpath"_s;
inline const QString percorsoProgramma = u"AppPaths/Path"_s; // the office program writes it at every start

// From here on QSettings are those of this program.
void presenta(const QString &programma);

// What another program keeps on this workstation; empty when it has never run here.
QString programmaDi(const QString &applicazione);
QString databaseDi(const QString &applicazione);
// The database of a program in this folder, until somebody chooses another.
QString databaseUsuale(const QString &cartellaProgramma);

// The folders of the installation that a program file belongs to.
Cartelle installazioneDi(const QString &programma);

} // namespace PostazioneLocale
