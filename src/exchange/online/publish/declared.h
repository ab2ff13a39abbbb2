#pragma once

#include "core/session.h"

// Occupations and specific activities, which each edition keeps in tables of its own, under the keys that the service
// knows them by.
namespace Sorvane {

inline const QString comboOccupazioni = u"OCCUPAZIONE"_s;
inline const QString comboAttivita = u"ATTIVITA_SPECIFICHE"_s;

struct VoceDichiarata
{
    QString chiave;
    QVariant testo; // in a list what is shown; of a member, his note
};

// What can be chosen.
std::vector<VoceDichiarata> occupazioni(const Sessione &sessione);
std::vector<VoceDichiarata> attivita(const Sessione &sessione, const QString &TipoAttivita);
// What a member has declared.
std::vector<VoceDichiarata> occupazioniDi(const Sessione &sessione, int cdMatr);
std::vector<VoceDichiarata> attivitaDi(const Sessione &sessione, const QString &TipoAttivita, int cdMatr);

// What a title of study has besides its code: the word before its name, its column here and on the service, and in the
// staging table.
struct DettaglioTitolo
{
    QString parola;
    QString colonna;
    QString inLinea;
};
inline const std::vector<DettaglioTitolo> dettagliTitolo{
    {u"Tipo "_s, u"tipo_studio"_s, u"TipoStudio"_s},
    {u"Data "_s, u"data_titolo_studio"_s, u"Data"_s},
    {u"Votazione "_s, u"ds_votazione"_s, u"Votazione"_s},
    {u"Istituto "_s, u"ds_istituto"_s, u"Istituto"_s},
    {u"Città "_s, u"ds_citta"_s, u"Citta"_s},
    {u"Matricola "_s, u"ds_matricola"_s, u"Matricola"_s},
};

// Keys that the server takes for the same come out equal: it minds neither case nor blanks at the end.
QString comeSulServer(QString chiave);

} // namespace Sorvane
