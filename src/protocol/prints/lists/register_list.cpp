/*
 * Fills the work table ProtInOut from the register and opens the report that prints it as a list
 * or as labels. The selection first becomes a condition on the register's own table, through
 * filtroDi. conLeParti then joins the members of lists to the entries found, and the chosen party
 * is tested last, on the joined rows. The two conditions carry their own values, which must be
 * bound in the order in which their texts stand in the statement.
 */
#include "protocol/prints/lists/register_list.h"

#include "prints/data/print_data.h"
#include "prints/data/report_printing.h"

namespace Protocollo {

namespace {

// Every entry with its party as "classe" and "chiave"; "lista" is the list that he was reached through.
Condizione conLeParti(const Sessione &sessione, const Chiave &registro, const Condizione &dove)
{
    // On the internal register the join starts with FALSE, so it matches nothing and an entry
    // stays one row with its own party. Elsewhere a list gives a row for each member whose name
    // expression isn't null.
    const QString sviluppo =
        u"%1 AND voce.tipo_corrispondente = 'L' AND membro.anno = voce.anno "
        "AND membro.mese = voce.mese AND membro.id_prot = voce.id_prot AND %2 IS NOT NULL"_s.arg(
            registro.interno() ? u"FALSE"_s : u"TRUE"_s,
            sqlNomeCorrispondente(sessione, u"membro.tipo_componente"_s, u"membro.id_componente"_s));
    // The filter stands inside the subselect, where its bare column names can't clash with those
    // of prot_sviluppo_liste. The LEFT JOIN keeps entries without members, and COALESCE then falls
    // back on the entry's own party. The outer statement needs a column tipo, so the internal
    // register gets a constant one.
    return {u"SELECT voce.*, upper(COALESCE(tipo_componente, tipo_corrispondente)) AS classe, "
            "COALESCE(id_componente, id_corrispondente) AS chiave, "
            "IIF(tipo_corrispondente = 'L', id_corrispondente, 0) AS lista "
            "FROM (SELECT *%1 FROM %2 WHERE (tipo_corrispondente IS NOT NULL OR mittdest_ext IS NOT NULL)%3) AS voce "
            "LEFT JOIN prot_sviluppo_liste AS membro ON %4"_s.arg(registro.interno() ? u", 'INT' AS tipo"_s : QString(),
                                                                  registro.tabella(), dove.testo, sviluppo),
            dove.valori};
}

Condizione dellaParte(const Corrispondente &parte)
{
    if (parte.tipo.isEmpty())
        return {};
    const bool lista = parte.tipo == u"L";
    // A list that was replaced by its members no longer has 'L' as classe, so it is sought by the
    // entry's own letter. With L and 7 the test is on tipo_corrispondente and lista; with C and 12
    // it is on classe and chiave, which also finds 12 as a member of a list.
    Condizione dove{lista ? u"tipo_corrispondente = ?"_s : u"classe = ?"_s, {parte.tipo}};
    if (parte.id != 0)
        dove += {lista ? u" AND lista = ?"_s : u" AND chiave = ?"_s, {parte.id}};
    return dove;
}

QString sqlArgomenti(const Chiave &registro)
{
    // A topic ends with its own line break, hence the empty separator. Entries in and out share
    // one key layout, so tipo must match too.
    return u"(SELECT group_concat(trim(descr) || char(13, 10), '') FROM %1 AS suoi "
           "JOIN prot_contenuti ON prot_contenuti.id = suoi.id_contenuti "
           "WHERE suoi.anno = riga.anno AND suoi.mese = riga.mese AND suoi.id_prot = riga.id_prot%2)"_s.arg(
               registro.tabellaArgomenti(), registro.interno() ? QString() : u" AND suoi.tipo = riga.tipo"_s);
}

} // namespace

QString PreparaProtInOut(const Sessione &sessione, const SelezioneStampa &selezione)
{
    const Chiave registro{.tipo = selezione.tipo};
    const FiltroStampa filtro = filtroDi(sessione, selezione);
    const Condizione righe = conLeParti(sessione, registro, filtro.dove);
    const Condizione parte = eAnche(dellaParte(selezione.parte));
    const QString colonne = u"anno, mese, id_prot, tipo, dt_protocollo, dt_ricev_sped, riferimento, dt_riferimento, "
                            "archivio, tipo_corrispondente, id_corrispondente, annullato, image, mezzo_sped, "
                            "mittdest_ext, username, cd_utente, note"_s;
    Stampe::creaTabella(sessione, u"ProtInOut"_s);
    // The party's key goes into the column of its letter and the others get 0. Member A 30 of list
    // 7 gives IdL 7, IdA 30, IdC 0 and IdP 0; list 7 without members gives IdL 7 and three zeros.
    sessione.db.esegui(
        u"INSERT INTO ProtInOut (%1, IdL, IdC, IdA, IdP, Denominazione, Contenuti) SELECT %1, lista, "
        "IIF(classe = 'C', chiave, 0), IIF(classe = 'A', chiave, 0), IIF(classe = 'P', chiave, 0), %2, %3 "
        "FROM (%4) AS riga WHERE TRUE%5"_s.arg(
            colonne, sqlNomeCorrispondente(sessione, u"riga.classe"_s, u"riga.chiave"_s, u"riga.mittdest_ext"_s),
            selezione.conArgomenti ? sqlArgomenti(registro) : u"NULL"_s, righe.testo, parte.testo),
        righe.valori, parte.valori);

    constexpr int massimo = 254;
    const QString descrizione = filtro.descrizione.join(u", ");
    // The three dots count towards the limit: 300 characters become 251 plus 3.
    return descrizione.size() > massimo ? descrizione.left(massimo - 3) + u"..."_s : descrizione;
}

ElencoDaStampare preparaElenco(const Sessione &sessione, const SelezioneStampa &selezione, bool etichette)
{
    Report report = Stampe::apriReport(sessione, etichette                  ? u"et_protinout.rpt"_s
                                                 : selezione.tipo == u"INT" ? u"protinter.rpt"_s
                                                                            : u"protinout.rpt"_s);
    // Needed for labels as well: they don't show the description, but the call also fills the
    // table.
    const QString descrizione = PreparaProtInOut(sessione, selezione);
    const QString sottotitolo = etichette ? sessione.collegio.citta : descrizione;
    report.offri(u"Intestazione"_s, etichette // the city stands below it
                                        ? sessione.db.valore(u"SELECT ds_collegio FROM collegio_provinciale"_s)
                                        : sessione.collegio.nome);
    report.offri(u"Sottotitolo"_s, sottotitolo);
    report.offri(u"VisualizzaCircoscrizioni"_s, int(sessione.collegio.numeroAlbi > 1));
    report.offri(u"HeadContenuti"_s, selezione.conArgomenti ? u"Argomento (Classificazione)"_s : u""_s);
    return {report, sottotitolo};
}

} // namespace Protocollo
