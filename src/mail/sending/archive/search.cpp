/*
 * Builds the query on the sent mail and writes its result into a workbook. Search and export share
 * one builder and differ only in the expression for the Contenuto column, so the same criteria
 * give the same rows in the same order.
 */
#include "mail/sending/archive/search.h"

#include "platform/database/names.h"
#include "platform/sheets/sheet_writer.h"

namespace Spedizione {
namespace {

// contenuto becomes part of the SQL text, so it must be an expression fixed in the code and not
// something typed.
Condizione inviati(const RicercaInviati &ricerca, const QString &contenuto)
{
    // The sendings come first, so that a text is searched once and not for each of its recipients.
    Condizione sql{
        u"SELECT DataInvio, substr(OraInvio, 1, 5) AS OraInvio, iif(flPec, 'PEC', iif(flPec IS NULL, '', 'Email')) "
        "AS Tipo, Account, "
        "NomeDestinatario, Destinatario, Oggetto, %1 AS Contenuto, ConfermaLettura, CodErrore, FlAllegati, InsData, "
        "InsUtente, InsComputer, Invio.IdInvio, Invio.FlagInvio FROM Invio LEFT JOIN Account USING (IdAccount) "
        "LEFT JOIN Destinatario ON Destinatario.IdInvio = Invio.IdInvio WHERE TipoInvio = 'E'"_s.arg(contenuto)};
    sql += eNomeIniziaCon(u"NomeDestinatario"_s, ricerca.nome);
    if (!ricerca.oggetto.isEmpty()) {
        // Both alternatives are joined before eAnche() takes them as one condition. Appended
        // loose, the OR would let in rows that fail the other conditions.
        Condizione testo = contiene(u"Oggetto"_s, ricerca.oggetto);
        if (ricerca.ancheNelContenuto)
            testo += Condizione{u" OR "_s} + contiene(u"Invio.Contenuto"_s, ricerca.oggetto);
        sql += eAnche(testo);
    }
    // One valid date is enough for the range to apply.
    if (ricerca.dal.isValid() || ricerca.al.isValid())
        sql += eAnche(traDate(u"DataInvio"_s, ricerca.dal, ricerca.al));
    if (!ricerca.diUtente.isEmpty())
        sql += eAnche({u"InsUtente = ?"_s, {ricerca.diUtente}});
    // OraInvio is qualified to sort by the stored time. The selected column is cut to five
    // characters, where 10:15:07 and 10:15:42 would both be 10:15.
    return sql + Condizione{u" ORDER BY DataInvio, Invio.OraInvio, Invio.IdInvio"_s};
}

} // namespace

Condizione CercaInviati(const RicercaInviati &ricerca)
{
    // Keeps the column in place without fetching any text.
    return inviati(ricerca, u"NULL"_s);
}

void esportaInviati(Database &posta, const RicercaInviati &ricerca, const QString &percorso)
{
    static const QHash<QString, Formato> formati{
        {u"DataInvio"_s, Formato::Data},    {u"InsData"_s, Formato::DataOra}, {u"ConfermaLettura"_s, Formato::Spunta},
        {u"FlAllegati"_s, Formato::Spunta}, {u"IdInvio"_s, Formato::Numero},  {u"CodErrore"_s, Formato::Numero}};
    const Condizione sql = inviati(ricerca, u"substr(Invio.Contenuto, 1, 32000)"_s); // what a cell takes
    ScrittoreFogli fogli(percorso);
    {
        // Confined to this block, so the query is released before the workbook is concluded.
        Righe righe = posta.righe(sql.testo, sql.valori);
        std::vector<ColonnaFoglio> colonne;
        for (const QString &nome : righe.colonne().nomi())
            colonne.push_back({nome, formati.value(nome, Formato::Testo)});
        fogli.foglio(u"VekMailFax"_s, colonne);
        for (const Riga &riga : righe)
            fogli.riga(Record(riga).valori());
    }
    fogli.concludi();
}

} // namespace Spedizione
