#pragma once

#include "registers/common/people/consents.h"

namespace StampeMultiple {

// The people that the user has ticked, and what he has typed for all of them.
struct Lotto
{
    QString classe = u"C"_s;
    std::vector<Record> persone; // rows of sqlElenco
    int profilo = Consensi::TuttiIDati;
    QDate dataDocumento = {};
    QString protocollo = {};
    std::optional<int> progressivo = {}; // of the first person

    bool praticanti() const { return classe == u"P"; }
};

struct TabellaLotto
{
    QStringList colonne;
    std::vector<QStringList> righe; // one for each person of the lot
};

// Who reads the data. Of tax code and telephones others get what each person allows them; his own letter has all.
enum class PerChi { Lui, Altri };

// The columns that templates know, as far as the edition has them.
TabellaLotto datiUnione(const Sessione &sessione, const Lotto &lotto, PerChi chi);
// Those of them that go into a sheet of addresses.
TabellaLotto datiFoglio(const Sessione &sessione, const Lotto &lotto);
// The columns of tmpTabFrmStampeMultiple, for the templates that take all the data.
TabellaLotto datiCompleti(const Sessione &sessione, const Lotto &lotto, PerChi chi);

} // namespace StampeMultiple
