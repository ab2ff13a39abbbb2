/*
 * Hands on the whole content of the finished file at once.
 */
#include "platform/documents/replace_file.h"

#include "platform/values/files.h"

void sostituisciFile(const QString &da, const QString &a)
{
    scriviFile(a, leggiFile(da));
}
