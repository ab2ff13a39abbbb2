/*
 * Keeps the events of a company and their motives in one table, eventi(), and reads it in two
 * ways: by code from C++, and as CASE expressions for queries. A code added there therefore
 * appears in both. The states in sqlStato are a list of their own and don't follow it.
 */
#include "registers/common/status/company_status.h"

namespace {

struct Evento
{
    QString nome;
    // Empty for an event that has no motives, such as DR.
    std::vector<VoceLista> motivi = {};
};

const std::map<QString, Evento> &eventi()
{
    static const std::vector<VoceLista> diIscrizione{{u"Prima iscrizione"_s, u"IS"_s},
                                                     {u"Trasferimento da altro ordine"_s, u"TR"_s}};
    static const std::vector<VoceLista> diSospensione{{u"Sospensione a tempo determinato"_s, u"TD"_s},
                                                      {u"Sospensione a tempo indeterminato"_s, u"TI"_s}};
    // A motive's code has a meaning only together with its event: TR under IS is a transfer from
    // another order, under CA a transfer to one.
    static const std::map<QString, Evento> tutti{{u"DI"_s, {u"Domanda di iscrizione"_s, diIscrizione}},
                                                 {u"IS"_s, {u"Iscrizione"_s, diIscrizione}},
                                                 {u"DR"_s, {u"Diniego di iscrizione"_s}},
                                                 {u"SO"_s, {u"Sospensione"_s, diSospensione}},
                                                 {u"TS"_s, {u"Termine sospensione"_s, diSospensione}},
                                                 {u"CA"_s,
                                                  {u"Cancellazione"_s,
                                                   {{u"Richiesta della società"_s, u"RI"_s},
                                                    {u"Trasferimento ad altro ordine"_s, u"TR"_s},
                                                    {u"Sopravvenuto difetto requisito di iscrizione"_s, u"DR"_s},
                                                    {u"Radiazione"_s, u"RA"_s}}}}};
    return tutti;
}

// The text goes between the quotes as it is, so no entry of eventi() may contain an apostrophe.
QString caso(const QString &codice, const QString &testo)
{
    return u" WHEN '%1' THEN '%2'"_s.arg(codice, testo);
}

} // namespace

QString clsStpStatus::evento(const QString &codice)
{
    return eventi().contains(codice) ? eventi().at(codice).nome : QString();
}

std::vector<VoceLista> clsStpStatus::motivi(const QString &evento)
{
    // An unknown event and one without motives give the same empty list.
    return eventi().contains(evento) ? eventi().at(evento).motivi : std::vector<VoceLista>();
}

QString clsStpStatus::sqlEvento()
{
    QString sql = u"CASE cd_evento"_s;
    for (const auto &[codice, evento] : eventi())
        sql += caso(codice, evento.nome);
    return sql + u" END"_s;
}

QString clsStpStatus::sqlMotivo()
{
    // The two columns are joined to one key, as in "ISTR" and "CATR". An event without motives
    // adds no WHEN, so its rows give null.
    QString sql = u"CASE cd_evento || cd_motivo"_s;
    for (const auto &[codice, evento] : eventi()) {
        for (const VoceLista &motivo : evento.motivi)
            sql += caso(codice + motivo.codice.toString(), motivo.testo);
    }
    return sql + u" END"_s;
}
