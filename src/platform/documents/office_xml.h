#pragma once

#include "platform/documents/package.h"

#include <pugixml.hpp>

// What the XML parts of Office files have in common.

inline const QString parteImpostazioni = u"word/settings.xml"_s;
inline const QByteArray spazioRelazioni = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";

inline constexpr unsigned opzioniXml = pugi::parse_default | pugi::parse_ws_pcdata_single;
pugi::xml_document leggiXml(const QByteArray &testo, const QString &parte); // throws when it cannot be read
QByteArray scriviXml(const pugi::xml_document &documento);
QByteArray testoXml(pugi::xml_node nodo); // the node alone: equal texts, equal nodes

inline bool haNome(pugi::xml_node nodo, std::string_view nome)
{
    return nome == nodo.name();
}

inline QByteArray valore(pugi::xml_node nodo, const char *attributo = "w:val")
{
    return nodo.attribute(attributo).value();
}
void scriviAttributo(pugi::xml_node nodo, const char *attributo, const QByteArray &valore);

// The child of that name. The place of elements among their brothers is fixed: a new one goes in front of the first of
// those that must follow.
pugi::xml_node figlioPrimaDi(pugi::xml_node padre, const char *nome, std::initializer_list<std::string_view> seguenti);

// A part's relations to others stand beside it: word/document.xml, word/_rels/document.xml.rels.
QString relazioniDi(const QString &parte);
QString parteIndicata(const QString &da, pugi::xml_node relazione);
// One more in such a list, which may still be empty; the type by its last word.
pugi::xml_node aggiungiRelazione(pugi::xml_document &elenco, const QByteArray &chiave, const QByteArray &tipo,
                                 const QByteArray &meta);
inline bool esterna(pugi::xml_node relazione)
{
    return valore(relazione, "TargetMode") == "External";
}
// The part that holds a file's main text or its list of sheets.
QString partePrincipale(const Pacchetto &pacchetto);
