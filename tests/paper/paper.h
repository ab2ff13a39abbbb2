#pragma once

#include "platform/documents/word_document.h"
#include "platform/reports/report.h"
#include "support/test_register.h"

// Every template and every layout in data/ is printed from the sample register. Who supplies one says how, in a file of
// his own beside this one; names may hold "*". With PAGINE=folder in the environment the pages stay there, as PDF;
// EDIZIONE=FALCORIN prints those of another edition.

// The documents that the program makes of a template. Each of its form fields must be filled in at least one of them.
class ProvaModello
{
public:
    using Componi =
        std::function<std::vector<DocumentoWord>(RegistroProva &, const QString &modello)>; // "LA_Saluti.doc"
    ProvaModello(QStringView nomi, Componi componi) { tutte().emplace_back(nomi.toString(), std::move(componi)); }
    static std::vector<std::pair<QString, Componi>> &tutte();
};

// What a layout needs before it can be printed: its work tables, its formulas, by the program's own functions. One that
// reads only the register's own tables, and needs only the office's name, needs nothing.
class ProvaReport
{
public:
    using Prepara = std::function<void(RegistroProva &, Report &)>;
    ProvaReport(QStringView nomi, Prepara prepara) { tutte().emplace_back(nomi.toString(), std::move(prepara)); }
    static std::vector<std::pair<QString, Prepara>> &tutte();
};

// Who supplies a file: of several whose names match, the one that says most.
template<class Voci> typename Voci::value_type::second_type perFile(const Voci &voci, const QString &nome)
{
    const typename Voci::value_type *migliore = nullptr;
    for (const auto &voce : voci) {
        if (QRegularExpression::fromWildcard(voce.first).match(nome).hasMatch()
            && (!migliore || voce.first.size() > migliore->first.size()))
            migliore = &voce;
    }
    return migliore ? migliore->second : nullptr;
}
