/*
 * Builds the queries behind the lists of trainee applications and decisions, with the texts and
 * the report that go with them. Queries are put together with + from Condizione pieces, SQL text
 * with its bound values. The filtering pieces bring their own AND, so a WHERE with some condition
 * must come before them. Rows are known by rowid, listed as riga, and the functions that work on
 * single rows take it back.
 */
#include "registers/trainee_procedures/applications/application_list.h"

#include "core/operations.h"
#include "platform/database/names.h"
#include "platform/database/searches.h"
#include "prints/data/report_printing.h"
#include "registers/common/procedures/protocol_number.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainees/trainee.h"

using namespace Operazioni;

namespace {

Condizione perNome(const QString &cognome, const QString &nome)
{
    return eNomeIniziaCon(u"ds_cognome"_s, cognome) + eNomeIniziaCon(u"ds_nome"_s, nome);
}

// soloDaNotificare is tested first and overrides the operation. Deciding registrations lists type
// IS, or NI with perEsame; deciding cancellations lists CA; an operation that isn't named here
// gets the three types together, still in state DP.
Condizione perOperazione(const DomandePrat::Ricerca &ricerca)
{
    const QString &operazione = ricerca.operazione;
    // cd_domanda is the trainee's flag that an application waits, so a decided one stays out of
    // the list while another of the same trainee is pending. In SQL NOT of a null is null, which
    // leaves such rows out too.
    if (ricerca.soloDaNotificare)
        return {u"NOT cd_domanda AND NOT cd_notifica AND st_istruttoria <> 'DP'"_s, {}};
    if (operazione == NotificaDomanda)
        return {u"NOT cd_domanda AND st_istruttoria IN ('IS', 'CA', 'IN', 'RI', 'PD', 'RD', 'FP', 'DP', 'NS')"_s, {}};
    const QVariantList tipi = operazione == DeliberaIscrizione      ? QVariantList{ricerca.perEsame ? u"NI"_s : u"IS"_s}
                              : operazione == DeliberaCancellazione ? QVariantList{u"CA"_s}
                                                                    : QVariantList{u"IS"_s, u"CA"_s, u"NI"_s};
    // The prefix d. is needed because tb_stati_domande, joined in elenco(), has a cd_tipo_domanda
    // as well.
    return Condizione{u"st_istruttoria = 'DP'"_s, {}} + eAnche(traValori(u"d.cd_tipo_domanda"_s, tipi));
}

} // namespace

Condizione DomandePrat::elenco(const Ricerca &ricerca)
{
    // The joins are inner, so an application whose type and state have no row in tb_stati_domande
    // isn't listed. The collation nomi isn't built into SQLite and must be registered on the
    // connection. rowid settles the order between equal names.
    return Condizione{
               u"SELECT d.rowid AS riga, nr_protocollo, %1 AS protocollata, %2 AS nome, d.cd_tipo_domanda, "
               "cd_mot_evento, ds_motivo, ds_stato_next FROM tb_domande_prat d "
               "JOIN praticante p ON p.cd_matr = d.nr_collegio "
               "JOIN tb_stati_domande s ON s.cd_tipo_domanda = d.cd_tipo_domanda "
               "AND s.st_successivo = d.st_istruttoria WHERE "_s.arg(sqlProtocollata, Praticanti::sqlNominativo()),
               {}}
           + perOperazione(ricerca) + eIniziaCon(u"nr_protocollo"_s, ricerca.protocollo)
           + perNome(ricerca.cognome, ricerca.nome)
           + Condizione{u" ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi, d.rowid"_s, {}};
}

// Type and motive joined make the key: CA with RI looks up CARI. An unknown key falls back to
// "Cancellazione " for type CA and to an empty text otherwise, while a known key with an empty
// half, such as ISRI for a change, gives an empty text.
QString DomandePrat::descrizione(const Record &domanda, const QString &operazione, const Edizione &edizione)
{
    // For deciding and notifying; for changing and deleting.
    static const QHash<QString, std::pair<QString, QString>> testi{
        {u"ISIS"_s, {u"Prima Iscrizione "_s, u"Prima iscrizione "_s}},
        {u"ISTR"_s, {u"Iscrizione per trasferimento da altro %1"_s, u"Iscrizione per trasferimento "_s}},
        {u"ISIN"_s, {u"Interruzione Pratica"_s, u"Interruzione Pratica"_s}},
        {u"ISRI"_s, {u"Ripresa Pratica"_s, {}}},
        {u"ISPD"_s, {u"Provvedimento Disciplinare"_s, {}}},
        {u"ISRD"_s, {u"Revoca Provvedimento Disciplinare"_s, {}}},
        {u"ISSO"_s, {{}, u"Sospensione "_s}},
        {u"ISRS"_s, {{}, u"Revoca di sospensione "_s}},
        {u"ISRE"_s, {{}, u"Reiscrizione "_s}},
        {u"CARI"_s, {u"Cancellazione su richiesta iscritto "_s, u"Cancellazione su richiesta iscritto "_s}},
        {u"CAFP"_s, {u"Fine Pratica"_s, u"Cancellazione "_s}},
        {u"CARA"_s, {u"Cancellazione "_s, u"Radiazione "_s}},
        {u"CATR"_s, {u"Cancellazione "_s, u"Cancellazione per trasferimento ad altro %1 "_s}},
    };
    const QString tipo = domanda.testo(u"cd_tipo_domanda");
    if (tipo == u"NI")
        return u"Accesso diretto all'esame di abilitazione"_s;
    const QString altro = tipo == u"CA" ? u"Cancellazione "_s : QString();
    // value() returns a copy, so replace() can work in place without touching the static table.
    // With a title "Ordine", ISTR reads "Iscrizione per trasferimento da altro Ordine" when it is
    // decided.
    auto [decisa, modificata] = testi.value(tipo + domanda.testo(u"cd_mot_evento"), {altro, altro});
    return operazione == EliminaDomanda || operazione == ModificaDomanda
               ? modificata.replace(u"%1"_s, edizione.titoloEnte.toLower())
               : decisa.replace(u"%1"_s, edizione.titoloEnte);
}

bool DomandePrat::notificabile(Database &db, qint64 riga)
{
    // The event is found by trainee and protocol number together; a null number matches none.
    return db.esiste(u"SELECT 1 FROM tb_domande_prat d JOIN status_praticante s ON s.cd_matr = d.nr_collegio "
                     "AND s.nr_protocollo = d.nr_protocollo WHERE d.rowid = ?"_s,
                     riga);
}

Condizione DomandePrat::daStampare(const QVariantList &tipi)
{
    return Condizione{u"SELECT d.rowid AS riga, nr_protocollo, cd_tipo_domanda, cd_mot_evento, %1 AS nome, "
                      "COALESCE(dt_protocollo, cd_data_dal) AS DataElenco FROM tb_domande_prat d "
                      "JOIN praticante p ON p.cd_matr = d.nr_collegio WHERE st_istruttoria = 'DP'"_s.arg(
                          Praticanti::sqlNominativo()),
                      {}}
           + eAnche(traValori(u"cd_tipo_domanda"_s, tipi)) + Condizione{u" ORDER BY DataElenco, nr_protocollo"_s, {}};
}

Report DomandePrat::report(const Sessione &sessione, const QList<qint64> &righe)
{
    Report report = Stampe::apriElenco(sessione, u"DomandePraticanti.rpt"_s, u"P");
    // The inner MAX runs over the rows and the outer one picks the larger of two values: a highest
    // key of 57 gives 57, one of -3 gives 1.
    report.offri(u"Maxpraticante"_s, sessione.db.valore(u"SELECT MAX(MAX(cd_matr), 1) FROM praticante"_s).toString());
    report.seleziona({u"{tb_domande_prat.rowid} in ?"_s, {QVariant(QVariantList(righe.begin(), righe.end()))}});
    return report;
}

Condizione DomandePrat::delibereDaNotificare(const QString &cognome, const QString &nome)
{
    return Condizione{
               u"SELECT d.rowid AS riga, cd_matr, %1 AS nome, "
               "CASE cd_operazione WHEN 'I' THEN 'Iscrizione ' WHEN 'C' THEN 'Cancellazione ' END AS tipo, "
               "IIF(st_Delibera = 'S', 'Stampata ', 'Non Stampata ') AS stato "
               "FROM del_praticante d JOIN praticante USING (cd_matr) WHERE 1"_s.arg(Praticanti::sqlNominativo()),
               {}}
           + perNome(cognome, nome);
}

void DomandePrat::segnaStampata(Database &db, qint64 riga)
{
    // The row is one of del_praticante, as delibereDaNotificare() lists it, not that of an
    // application.
    db.esegui(u"UPDATE del_praticante SET st_Delibera = 'S' WHERE rowid = ?"_s, riga);
}
