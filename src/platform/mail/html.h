#pragma once

#include "platform/mail/message.h"

namespace Posta {

// A web page in the character set that it names, with absolute addresses for the pictures beside it.
QString leggiPagina(const QString &percorso);
void salvaHtml(const QString &html, const QString &percorso);

// The same page without the tags that lie too deep in one another, but with all of its text. Qt needs twice the time
// for each table in a table, and the square of it for other tags; a page with many cells may have fewer tables in one
// another.
QString pocoAnnidata(const QString &html, int tabelleMassime = 10);

// The pictures that the HTML text takes from this computer become a part of the message; relative paths start from the
// folder. Throws at a file that is missing or no picture, so that no text can send a private file away.
void incorporaImmagini(Messaggio &messaggio, const QString &cartella = {});

// The same text, naming each picture of this computer as the file that the function puts in its place.
QString conImmagini(const QString &html, const std::function<QString(const QString &file)> &altra);

// The way back: the HTML text, naming its pictures as files that are saved into the folder.
QString estraiImmagini(const Messaggio &messaggio, const QString &cartella);

} // namespace Posta
