#pragma once

#include "registers/common/people/consents.h"

// A person's consents under every profile, as his consent window shows and saves them.
struct ConsensiProfilo
{
    int profilo = 0;
    QString nome;
    Consensi consensi;
    QDate data;

    static std::vector<ConsensiProfilo> leggi(Database &db, QStringView classe, int chiave);
    // A profile that says nothing gets no row; a consent without a date is of today. Marks the person for publication.
    static void salva(const Sessione &sessione, QStringView classe, int chiave,
                      const std::vector<ConsensiProfilo> &profili);
};
