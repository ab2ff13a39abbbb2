#pragma once

#include "core/open_register.h"

// Settings of this workstation stand in QSettings, one INI file for each edition: section/name.
namespace PostazioneLocale {

inline const QString percorsoDatabase = u"DBSECTION/dbpath"_s;

} // namespace PostazioneLocale

// The program from its first moment to its end. Its name, the first argument, is the edition.
int avviaProgramma(const QStringList &argomenti);
