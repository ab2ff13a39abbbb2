#pragma once

#include "platform/values/error.h"

// LibreOffice without a window, for what only a word processor can do. Every call has a profile folder of its own, so
// that the user's open windows neither disturb it nor are disturbed.
namespace LibreOffice {

struct Conversione
{
    QString da;
    QString a; // the extension says the format: .pdf, .docx, .xls
    QString filtro = {}; // the source is read in this format or not at all; the first file's holds for all
};

// The program has run, but some files did not come out.
class NonConvertiti : public Errore
{
public:
    using Errore::Errore;
};

// Converts any number of files in one go; each target is written beside its place and then replaces it. Throws with the
// names of the files that did not come out; the others are there.
void converti(const std::vector<Conversione> &file);
void converti(const QString &da, const QString &a);

// Onto that printer, in their order.
void stampa(const QStringList &file, const QString &stampante);

// With a window, for the user: texts and sheets, on a desk that has no other program for them.
bool legge(const QString &percorso);
void apri(const QString &percorso);
// Before it first runs for this user, whoever starts it: it will speak Italian, as we do, and no "Tip of the Day"
// covers his letter.
void preparaPrimoAvvio();

} // namespace LibreOffice
