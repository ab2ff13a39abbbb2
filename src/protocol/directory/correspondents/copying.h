#pragma once

#include "platform/database/database.h"

namespace Corrispondenti {

// Another register whose rows can be copied into the address book.
struct Archivio
{
    QString lettera;
    QString titolo;
    QString tabella;
    QString chiave;
    QString nome; // SQL
    QString recapiti; // the columns of its address, numbers and codes, as far as it has them

    // G work groups, A practices, S external persons, E bodies.
    static const Archivio &ParametriArchivio(const QString &lettera);

    Condizione daCopiare() const; // chiave and nome of those who are not in it yet
    void copia(Database &db, const QVariantList &chiavi) const; // all or none
};

} // namespace Corrispondenti
