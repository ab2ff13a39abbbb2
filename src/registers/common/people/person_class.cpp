/*
 * Looks the letter up in a map built at the first call; an unknown one throws, so no statement is
 * made with an empty table name. The keys can be views because they point at literals.
 */
#include "registers/common/people/person_class.h"

#include "platform/values/error.h"

TabellaPersona tabellaPersona(QStringView classe)
{
    static const std::map<QStringView, TabellaPersona> tabelle{
        {u"C", {u"ragioniere"_s, u"cd_matr"_s}},    {u"P", {u"praticante"_s, u"cd_matr"_s}},
        {u"S", {u"simpatizzante"_s, u"cd_matr"_s}}, {u"E", {u"enti"_s, u"cd_ente"_s}},
        {u"A", {u"associati"_s, u"cd_gruppo"_s}},   {u"G", {u"gruppi"_s, u"cd_gruppo"_s}},
    };
    const auto trovata = tabelle.find(classe);
    if (trovata == tabelle.end())
        throw Errore(u"Codice classe errato! (%1)"_s.arg(classe));
    return trovata->second;
}
