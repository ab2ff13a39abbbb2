/*
 * Reads and writes the disciplinary procedures in the database. One filter serves the list on
 * screen, the exported sheet and the printed report, the first two through the same query and the
 * report through a selection of its own. Adding, changing and deleting a procedure each run in one
 * transaction together with the member's web flag, so neither is stored without the other. The
 * procedures against defaulters are inserted in bulk and carry a mark with the years, by which a
 * later run recognises them.
 */
#include "registers/discipline/procedures.h"

#include "platform/database/locks.h"
#include "platform/sheets/sheet_writer.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/discipline.h"

namespace {

QString marca(const ProcedimentoMorosi::Moroso &moroso)
{
    return u'M' + moroso.anni;
}

// Both the member and the years must match: a procedure for other years does not count.
bool giaIstruito(Database &db, const ProcedimentoMorosi::Moroso &moroso)
{
    return db.esiste(u"SELECT 1 FROM disciplinare WHERE cd_matr = ? AND ds_elaborazione = ?"_s, moroso.cdMatr,
                     marca(moroso));
}

} // namespace

// The rowid comes first because esporta() cuts off the first column and the window finds the saved
// row by "riga". A procedure whose member is missing still appears, thanks to the left join, while
// one whose type is missing does not. COALESCE keeps one absent name from making the whole name
// NULL. "WHERE 1" lets every condition be added with AND.
Condizione Procedimenti::elenco(const Filtro &filtro)
{
    Condizione sql{u"SELECT d.rowid AS riga, COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '') AS CognomeNome, "
                   "ds_disciplinare, d.descrizione, dt_istruttoria, dt_chiusura, Provvedimento FROM disciplinare d "
                   "JOIN tb_tipi_disciplinare USING (id_tipo_disciplinare) "
                   "LEFT JOIN ragioniere r ON r.cd_matr = d.cd_matr WHERE 1"_s};
    if (filtro.cdMatr != 0)
        sql += eAnche({u"d.cd_matr = ?"_s, {filtro.cdMatr}});
    if (!filtro.tipo.isNull())
        sql += eAnche({u"id_tipo_disciplinare = ?"_s, {filtro.tipo}});
    if (filtro.inCorso)
        sql += eAnche({u"dt_chiusura IS NULL"_s});
    return sql
           + Condizione{filtro.perNominativo ? u" ORDER BY CognomeNome COLLATE nomi, dt_istruttoria DESC"_s
                                             : u" ORDER BY dt_istruttoria DESC"_s};
}

// The same conditions as in elenco(), in the report's own formula language, so a new filter has to
// be added in both. The order by name is not passed on.
Report Procedimenti::stampa(const Sessione &sessione, const Filtro &filtro)
{
    Condizione selezione{u"1=1"_s};
    if (!filtro.tipo.isNull())
        selezione += {u" AND {disciplinare.id_tipo_disciplinare} = ?"_s, {filtro.tipo}};
    if (filtro.inCorso)
        selezione += {u" AND IsNull({disciplinare.dt_chiusura})"_s};
    if (filtro.cdMatr != 0)
        selezione += {u" AND {ragioniere.cd_matr} = ?"_s, {filtro.cdMatr}};
    Report report = Stampe::apriElenco(sessione, u"StmPPDisciplinare.rpt"_s, u"C");
    report.seleziona(selezione);
    return report;
}

void Procedimenti::esporta(Database &db, const Filtro &filtro, const QString &percorso)
{
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Disciplinare"_s, {{u"CognomeNome"_s},
                                     {u"TipoDisciplinare"_s},
                                     {u"Descrizione"_s},
                                     {u"DataIstruttoria"_s, Formato::Data},
                                     {u"DataChiusura"_s, Formato::Data},
                                     {u"Provvedimento"_s}});
    const Condizione sql = elenco(filtro);
    // The first value is the rowid, which has no heading. The others must keep the order of the
    // headings above.
    for (const Record &riga : db.tutte(sql.testo, sql.valori))
        fogli.riga(riga.valori().mid(1));
    fogli.concludi();
}

QString Procedimenti::nominativo(Database &db, int cdMatr)
{
    const auto iscritto = db.primaRiga(u"SELECT ds_cognome, ds_nome FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    // Key 0 means nobody even if the table should hold such a row. An unknown key gives an empty
    // name too.
    return iscritto && cdMatr != 0 ? iscritto->testo(0) + u' ' + iscritto->testo(1) : QString();
}

qint64 Procedimenti::aggiungi(const Sessione &sessione, const QVariantMap &valori)
{
    Transazione transazione(sessione.db);
    const qint64 riga = tabella.aggiungi(sessione.db, valori);
    FlagWeb::imposta(sessione, valori.value(u"cd_matr"_s).toInt());
    transazione.conferma();
    return riga;
}

// A procedure that passes to another member changes what is published of both.
void Procedimenti::modifica(const Sessione &sessione, Record &letto, const QVariantMap &cambiati)
{
    if (cambiati.isEmpty())
        return;
    // Read before the change, which may bring the record up to date with the new member.
    const QVariant prima = letto.valore(u"cd_matr");
    Transazione transazione(sessione.db);
    tabella.modifica(sessione.db, letto, cambiati);
    // The documents carry the member's key as well, so they follow the procedure to its new
    // member.
    if (cambiati.contains(u"cd_matr"_s))
        sessione.db.esegui(u"UPDATE documenti SET cd_matr = ? WHERE cd_proc = ? AND id_proc = ?"_s,
                           cambiati[u"cd_matr"_s], archivio, letto.valore(u"id_disciplinare"));
    // From member 12 to 15 the list is 12 and 15; with the member unchanged it is 12 twice.
    FlagWeb::impostaTutti(sessione, u"C", {prima, cambiati.value(u"cd_matr"_s, prima)});
    transazione.conferma();
}

void Procedimenti::elimina(const Sessione &sessione, const Record &letto)
{
    Transazione transazione(sessione.db);
    tabella.elimina(sessione.db, letto);
    FlagWeb::imposta(sessione, letto.intero(u"cd_matr"));
    transazione.conferma();
}

QList<int> Procedimenti::daNotificare(const Edizione &edizione, const std::optional<Record> &prima, const Record &dopo)
{
    const auto censura = [](const Record &uno) { return uno.intero(u"tipo_provvedimento") == Disciplina::Censura; };
    QList<int> iscritti;
    if (prima && censura(*prima))
        iscritti << prima->intero(u"cd_matr");
    // When the member is the same before and after the save, he is listed once.
    if (edizione.e({u"MERIDANT"}) && censura(dopo) && !iscritti.contains(dopo.intero(u"cd_matr")))
        iscritti << dopo.intero(u"cd_matr");
    return iscritti;
}

void Procedimenti::impostaSemaforo(const Sessione &sessione, int cdMatr, const QString &colore)
{
    // The member's record stays locked until the transaction has ended, as the lock is created
    // first and released last. A null colour is stored as an empty text.
    const BloccoRecord blocco(sessione.db, u"ragioniere"_s, cdMatr);
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"UPDATE ragioniere SET cd_disciplinare = COALESCE(?, '') WHERE cd_matr = ?"_s, colore, cdMatr);
    FlagWeb::imposta(sessione, cdMatr);
    transazione.conferma();
}

int Procedimenti::istruisci(Database &db, const ProcedimentoMorosi &morosi, QVariantMap valori,
                            const std::function<bool(const QString &)> &ancora)
{
    // All questions are asked before the transaction opens, so the database is not held while the
    // user thinks. The pointers refer to the caller's list, which does not change in the meantime.
    std::set<const ProcedimentoMorosi::Moroso *> daRipetere;
    for (const auto &moroso : morosi.morosi) {
        if (giaIstruito(db, moroso) && ancora(nominativo(db, moroso.cdMatr)))
            daRipetere.insert(&moroso);
    }

    // Looked at again: another workstation may have been at the same list meanwhile.
    int inseriti = 0;
    Transazione transazione(db);
    for (const auto &moroso : morosi.morosi) {
        // Skips those the user declined and those who got a procedure after the first look. With
        // 10 defaulters, 3 of them already marked and one of these approved, 8 are inserted. A
        // defaulter listed twice is caught here as well, because the rows just inserted are
        // already visible to this query.
        if (!daRipetere.contains(&moroso) && giaIstruito(db, moroso))
            continue;
        valori[u"cd_matr"_s] = moroso.cdMatr;
        valori[u"ds_elaborazione"_s] = marca(moroso);
        db.inserisci(tabella.nome, valori);
        ++inseriti;
    }
    transazione.conferma();
    return inseriti;
}
