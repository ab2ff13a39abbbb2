#pragma once

#include "platform/documents/word_document.h"

// Small Word files for tests, written in their own XML.
namespace Campione {

// A text form field as a word processor writes it.
QByteArray campo(const QByteArray &nome, const QByteArray &testo = "     ");
QByteArray campoUnione(const QByteArray &istruzione, const QByteArray &testo = "...");
QByteArray paragrafo(const QByteArray &contenuto, const QByteArray &forma = {});
QByteArray testo(const QByteArray &testo);

// A document with this body; the heading is a part of its own.
QString salva(const QTemporaryDir &cartella, const QString &nome, const QByteArray &corpo,
              const QByteArray &testata = {});

} // namespace Campione
