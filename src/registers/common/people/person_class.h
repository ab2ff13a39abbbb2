#pragma once

// Where the record of a person lies, by the letter of his class: C member, P trainee, S external person, E body,
// A practice or company, G work group.
struct TabellaPersona
{
    QString nome;
    QString chiave;
};
TabellaPersona tabellaPersona(QStringView classe);
