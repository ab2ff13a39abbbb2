/*
 * Holds the layouts of the 120-character MAV records, as fields with a start, a width, the key of
 * their value and, where needed, a type. Two builders add what header and trailer, or the records
 * of an order, have in common, and RecordMav hands out the finished layout for a type. Whoever
 * writes a record supplies a map with the same keys, so a key renamed here must be renamed there
 * too.
 */
#include "fees/files/orders/mav_records.h"

namespace Quote {

namespace {

using enum Tracciato::Tipo;
using Campi = std::vector<Tracciato::Campo>;

Tracciato diSupporto(const QString &tipo, Campi campi)
{
    // Positions count from 1. The shared fields end at 34 and resume at 114, which leaves the room
    // between them to the trailer's own.
    campi.insert(campi.end(), {Tracciato::fisso(2, tipo),
                               {4, 5, u"sia"_s},
                               {9, 5, u"abi"_s, Numero},
                               {14, 6, u"creazione"_s, Data},
                               {20, 15, u"supporto"_s},
                               Tracciato::fisso(114, u"E"_s)});
    return {120, campi};
}

Tracciato diOrdine(int tipo, Campi campi)
{
    // The type stands at 2 and the running number at 4 to 10, so the fields of each record may
    // begin at 11.
    campi.insert(campi.end(), {Tracciato::fisso(2, QString::number(tipo)), {4, 7, u"progressivo"_s, Numero}});
    return {120, campi};
}

Tracciato descrizione(int tipo, int larghezza)
{
    // A width of 40 gives 11 to 50 and 51 to 90. With 55 the second part ends exactly at 120, so
    // no wider one fits.
    return diOrdine(tipo, {{11, larghezza, u"prima"_s}, {11 + larghezza, larghezza, u"seconda"_s}});
}

} // namespace

const Tracciato &RecordMav(int tipo)
{
    // Built at the first call and kept, so the references handed out stay valid. In the trailer
    // the numbers follow each other without a gap: orders 46 to 52, total 53 to 67, zeros 68 to
    // 82, records 83 to 89.
    static const std::map<int, Tracciato> tracciati{
        {TestaMav, diSupporto(u"IM"_s, {})},
        {14, diOrdine(14, {{23, 6, u"scadenza"_s, Data},
                           Tracciato::fisso(29, u"07000"_s),
                           {34, 13, u"importo"_s, Numero},
                           Tracciato::fisso(47, u"-"_s),
                           {48, 5, u"abi"_s, Numero},
                           {53, 5, u"cab"_s, Numero},
                           {58, 12, u"conto"_s},
                           {92, 5, u"sia"_s},
                           Tracciato::fisso(97, u"4"_s),
                           {98, 16, u"debitore"_s},
                           Tracciato::fisso(120, u"E"_s)})},
        {16, diOrdine(16, {{11, 2, u"stato"_s},
                           {13, 2, u"controllo"_s, Numero},
                           {15, 1, u"cin"_s},
                           {16, 5, u"abi"_s, Numero},
                           {21, 5, u"cab"_s, Numero},
                           {26, 12, u"conto"_s}})},
        {20, diOrdine(20, {{11, 96, u"creditore"_s}})},
        {30, diOrdine(30, {{11, 60, u"nome"_s}, {71, 16, u"fiscale"_s}})},
        {40, diOrdine(40, {{11, 30, u"via"_s}, {41, 5, u"cap"_s}, {46, 25, u"comune"_s}})},
        {50, descrizione(50, 40)},
        {51, diOrdine(51, {{11, 10, u"disposizione"_s, Numero}})},
        {59, descrizione(59, 55)},
        {70, diOrdine(70, {{94, 1, u"bollettino"_s}})},
        {CodaMav, diSupporto(u"EF"_s, {{46, 7, u"ordini"_s, Numero},
                                       {53, 15, u"totale"_s, Numero},
                                       Tracciato::fisso(68, QString(15, u'0')),
                                       {83, 7, u"record"_s, Numero}})},
    };
    // A type that has no layout throws std::out_of_range.
    return tracciati.at(tipo);
}

const Tracciato &record50Largo()
{
    // Static because the caller gets a reference, and FileMav keeps it for as long as it writes.
    static const Tracciato largo = descrizione(50, 55);
    return largo;
}

} // namespace Quote
