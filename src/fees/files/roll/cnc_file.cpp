/*
 * Builds the whole file in memory as fixed-width records of 290 columns. The constructor writes
 * the opening records N0 and N1, aggiungiPersona an N2 for a member, aggiungiArticoli an N4 for
 * his due and perhaps one for the expenses, and concludi closes with N5 and N9. The calls must
 * come in that order, a member before his dues, because records are only appended. scrivi and
 * scriviArticolo keep the counts and the total that the trailers report.
 */
#include "fees/files/roll/cnc_file.h"

#include "fees/common/dues.h"

namespace Quote {

namespace {

using enum Tracciato::Tipo;
using Campi = std::vector<Tracciato::Campo>;

Tracciato::Campo zeri(int posizione, int larghezza)
{
    return Tracciato::fisso(posizione, QString(larghezza, u'0'));
}

// Layout of a record about the file as a whole. The type takes columns 1 and 2 and the entity 3 to
// 7, so the fields passed in start at 8; positions count from 1.
Tracciato diFile(const QString &tipo, Campi campi)
{
    campi.insert(campi.end(), {Tracciato::fisso(1, tipo), {3, 5, u"ente"_s}});
    return {290, campi};
}

// Layout of a record inside the roll. The type and the eight digits after it fill columns 1 to 10,
// so the fields passed in start at 11.
Tracciato diRuolo(const QString &tipo, Campi campi)
{
    campi.push_back(Tracciato::fisso(1, tipo + u"00000001"_s));
    return {290, campi};
}

// A number that is too long keeps its last digits.
QString ultime(int cifre, qint64 numero)
{
    // Cut to five digits, 123456 leaves 23456, and a shorter number stays as it is. A negative one
    // is not cut, since that could drop its sign and leave a plausible positive number.
    return numero < 0 ? QString::number(numero) : QString::number(numero).right(cifre);
}

} // namespace

// Only a reference to the parameters is kept, so they must outlive this object.
FileCNC::FileCNC(const ParametriCNC &parametri, QDate oggi, const Record &primoRuolo) : m_parametri(parametri)
{
    // The layouts are static and built once, so they may hold only positions and constants; what
    // differs between runs has to go in through the value map.
    static const Tracciato n0 = diFile(u"N0"_s, {{8, 8, u"giorno"_s}, Tracciato::fisso(288, u"R02"_s)});
    static const Tracciato n1 = diRuolo(u"N1"_s, {{11, 1, u"tipo"_s},
                                                  zeri(12, 4),
                                                  {16, 2, u"rate"_s, Numero},
                                                  zeri(18, 5),
                                                  Tracciato::fisso(23, u"5"_s),
                                                  {43, 2, u"convenzione"_s}});
    scrivi(n0, {{u"ente"_s, parametri.CodiceEnte}, {u"giorno"_s, oggi.toString(u"yyyyMMdd")}});
    // The single roll header takes its type and instalments from the first due. Type P gives 1 and
    // everything else 2. A missing max_rata counts as 1, and 112 would be written as 12.
    scrivi(n1, {{u"tipo"_s, primoRuolo.testo(u"cd_tipo_ruolo") == u"P" ? 1 : 2},
                {u"rate"_s, ultime(2, primoRuolo.nullo(u"max_rata") ? 1 : primoRuolo.intero(u"max_rata"))},
                {u"convenzione"_s, parametri.NumeroConvenzione}});
}

void FileCNC::aggiungiPersona(const Record &ruolo, const QString &codiceComune)
{
    // The names are the keys of the value map below, so a field renamed here must be renamed there
    // too.
    static const Tracciato n2 = diRuolo(u"N2"_s, {{11, 14, u"chiave"_s},
                                                  {25, 16, u"fiscale"_s},
                                                  zeri(41, 16),
                                                  {57, 30, u"via"_s},
                                                  zeri(87, 5),
                                                  zeri(94, 6),
                                                  {100, 5, u"cap"_s, Numero},
                                                  {105, 4, u"comune"_s},
                                                  {109, 21, u"localita"_s},
                                                  zeri(130, 6),
                                                  zeri(166, 5),
                                                  zeri(173, 11),
                                                  Tracciato::fisso(209, u"1"_s),
                                                  {210, 24, u"cognome"_s},
                                                  {234, 20, u"nome"_s},
                                                  {254, 1, u"sesso"_s},
                                                  {255, 8, u"nascita"_s, Data},
                                                  {263, 4, u"comuneNascita"_s}});
    const QString fiscale = ruolo.testo(u"cd_fiscale");
    // The place name is written only where the table gave no code. A code chosen by hand doesn't
    // suppress it, because Istat in the row is still null.
    const bool conLocalita = m_parametri.EsportaLocalita && ruolo.nullo(u"Istat");
    // chiave is the member's number, repeated in the same columns of his N4 records, which ties
    // them to him. A postcode that is not a number becomes 0 through toUInt. An Italian tax code
    // of 16 characters holds the place of birth in characters 12 to 15: one ending in A01H501U
    // gives H501, and a shorter one leaves the field empty.
    scrivi(n2, {{u"chiave"_s, ruolo.intero(u"cd_matr")},
                {u"fiscale"_s, fiscale},
                {u"via"_s, ruolo.testo(u"via")},
                {u"cap"_s, ultime(5, ruolo.testo(u"cap").toUInt())},
                {u"comune"_s, codiceComune},
                {u"localita"_s, conLocalita ? ruolo.testo(u"comune") : QString()},
                {u"cognome"_s, ruolo.testo(u"ds_cognome")},
                {u"nome"_s, ruolo.testo(u"ds_nome")},
                {u"sesso"_s, ruolo.testo(u"cd_sesso")},
                {u"nascita"_s, ruolo.data(u"dt_nascita")},
                {u"comuneNascita"_s, fiscale.size() > 15 ? fiscale.mid(11, 4) : QString()}});
    ++m_persone;
}

void FileCNC::aggiungiArticoli(const Record &ruolo)
{
    const int cdMatr = ruolo.intero(u"cd_matr");
    scriviArticolo(cdMatr, ruolo.testo(u"cd_tributo"),
                   m_parametri.SoloDaVersare ? residuo(ruolo) : ruolo.euro(u"ip_quotaEuro"),
                   m_parametri.EsportaCausale ? ruolo.testo(u"Causale") : m_parametri.DescrizioneTributo);
    // The expenses are added for each due, not for each member: two dues of 100.00 with expenses
    // of 5.00 make four N4 records and a total of 210.00. An amount of zero adds no record.
    if (m_parametri.ImportoSpese > Euro())
        scriviArticolo(cdMatr, m_parametri.CodiceTributoSpese, m_parametri.ImportoSpese, {});
}

// Appends the trailers to the content itself, so it has to be called once, after the last due; a
// second call would add them again.
QByteArray FileCNC::concludi()
{
    static const Tracciato n5 = diRuolo(u"N5"_s, {{11, 7, u"record"_s, Numero},
                                                  {18, 7, u"persone"_s, Numero},
                                                  zeri(25, 7),
                                                  {32, 7, u"articoli"_s, Numero},
                                                  {39, 15, u"totale"_s, Numero}});
    static const Tracciato n9 = diFile(u"N9"_s, {{8, 7, u"record"_s, Numero},
                                                 Tracciato::fisso(15, u"0000001"_s),
                                                 {22, 7, u"persone"_s, Numero},
                                                 zeri(29, 7),
                                                 {36, 7, u"articoli"_s, Numero},
                                                 Tracciato::fisso(43, u"0000001"_s)});
    // The roll counts its own trailer and not the file's header.
    scrivi(n5, {{u"record"_s, m_record},
                {u"persone"_s, m_persone},
                {u"articoli"_s, m_articoli},
                {u"totale"_s, ultime(15, m_totale.centesimi())}});
    // m_record now includes the N5 just written, and the 1 is for this N9. With one member and one
    // due, N5 reports 4 records (N1, N2, N4, N5) and N9 reports 6.
    scrivi(n9, {{u"ente"_s, m_parametri.CodiceEnte},
                {u"record"_s, m_record + 1},
                {u"persone"_s, m_persone},
                {u"articoli"_s, m_articoli}});
    return m_contenuto;
}

void FileCNC::scrivi(const Tracciato &tracciato, const QVariantMap &valori)
{
    m_contenuto += tracciato.scrivi(valori) + Tracciato::fineRiga;
    // Counted after the record is made: a trailer that passes m_record gets the number of records
    // before it.
    ++m_record;
}

void FileCNC::scriviArticolo(int cdMatr, const QString &tributo, Euro importo, const QString &descrizione)
{
    static const Tracciato n4 = diRuolo(u"N4"_s, {{11, 14, u"chiave"_s},
                                                  {25, 4, u"anno"_s},
                                                  {29, 4, u"tributo"_s},
                                                  zeri(33, 13),
                                                  {46, 13, u"importo"_s, Numero},
                                                  zeri(59, 10),
                                                  {71, 75, u"descrizione"_s}});
    // The amount goes in as cents without a separator, so 123.45 becomes 12345.
    scrivi(n4, {{u"chiave"_s, cdMatr},
                {u"anno"_s, m_parametri.Anno},
                {u"tributo"_s, tributo},
                {u"importo"_s, ultime(13, importo.centesimi())},
                {u"descrizione"_s, descrizione}});
    ++m_articoli;
    // The sum takes the amount itself and not the digits written, so an amount cut to 13 digits
    // still counts in full. Expenses are part of it.
    m_totale += importo;
}

} // namespace Quote
