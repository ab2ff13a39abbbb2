#include "registers/procedures/notifications.h"

#include "registers/common/people/member.h"

namespace {

struct Tabelle
{
    QString domande;
    QString persone;
    QString legame;
    QString registro;
    QString deceduto;
};

Tabelle tabelle(const QString &classe)
{
    if (classe == u"P")
        return {u"tb_domande_prat"_s, u"praticante"_s, u"r.cd_matr = d.nr_collegio"_s, u"0, 0"_s, u"0"_s};
    return {u"tb_domande_rag"_s, u"ragioniere"_s, u"r.cd_matr = d.cd_matr"_s, u"d.nr_albo, d.fl_iscritto_elenco"_s,
            sqlDeceduto(u"r.")};
}

// The values of cd_statomot that fit, the one that says most first; the empty one is a notice for any state.
QVariantList casi(const Notifiche::Pratica &pratica)
{
    // These are filed as registrations and cancellations, which they are not.
    static const QStringList altro{u"ISSO"_s, u"ISRS"_s, u"ISIN"_s, u"ISRI"_s, u"ISPD"_s, u"ISRD"_s, u"CAFP"_s};
    if (pratica.stato == u"DP" || pratica.stato == u"DR")
        return {pratica.stato + pratica.motivo, pratica.stato, u""_s}; // "DRTR": a transfer was rejected
    if (pratica.stato == u"O1" || pratica.stato == u"O2") // the inquiry goes on
        return {pratica.stato, u"DP"_s, u""_s};
    if (pratica.tipo == u"CA" && pratica.deceduto)
        return {u"DE"_s};
    if (altro.contains(pratica.tipo + pratica.motivo))
        return {pratica.motivo};
    return {pratica.motivo, pratica.tipo, u""_s};
}

} // namespace

Notifiche::Pratica Notifiche::leggi(Database &db, const QString &classe, qint64 riga, int cdMatr)
{
    const Tabelle t = tabelle(classe);
    const auto trovata = db.primaRiga(
        u"SELECT d.rowid, r.cd_matr, %5, RTRIM(r.ds_cognome) || ' ' || RTRIM(r.ds_nome), d.cd_tipo_domanda, "
        "d.st_istruttoria, d.cd_mot_evento, d.nr_prot_notifica, %6 FROM %1 d JOIN %2 r ON %3 WHERE %4 "
        "= ? ORDER BY d.rowid DESC"_s.arg(t.domande, t.persone, t.legame, riga ? u"d.rowid"_s : u"r.cd_matr"_s,
                                          t.registro, t.deceduto),
        riga ? riga : cdMatr);
    if (!trovata)
        throw Errore(u"Dati non trovati per la selezione effettuata !"_s);
    return {.classe = classe,
            .riga = trovata->lungo(0),
            .cdMatr = trovata->intero(1),
            .nrAlbo = trovata->intero(2),
            .elencoSpeciale = trovata->vero(3),
            .nome = trovata->testo(4),
            .tipo = trovata->testo(5),
            .stato = trovata->testo(6),
            .motivo = trovata->testo(7),
            .protocollo = trovata->testo(8),
            .deceduto = trovata->vero(9)};
}

Condizione Notifiche::elenco(const Pratica &pratica)
{
    const QString &stato = pratica.stato;
    const bool inIstruttoria = stato == u"DP" || stato == u"O1" || stato == u"O2" || stato == u"DR";
    // Of those for any state the rejection (notrig.doc) and the inquiry's notices (II) may fit less than the others.
    return {u"SELECT ds_notifica, cd_rep_nome FROM tb_notifiche n JOIN json_each(?) caso "
            "ON caso.value = COALESCE(cd_statomot, '') WHERE (cd_tipo = 'PR') = ? AND cd_stato = ? "
            "GROUP BY ds_notifica, cd_rep_nome " // it may stand there for this state and for any
            "ORDER BY cd_rep_nome = 'notrig.doc' AND ?, cd_tipo = 'II' AND ?, MIN(caso.key), Progressivo"_s,
            {comeElenco(casi(pratica)), int(pratica.classe == u"P"), pratica.tipo, stato != u"DR", !inIstruttoria}};
}

void Notifiche::segna(Database &db, const Pratica &pratica, const QString &protocollo)
{
    Transazione transazione(db);
    // While the letter was written it may have been deleted, and its row given to the next application.
    const Pratica adesso = leggi(db, pratica.classe, pratica.riga, pratica.cdMatr);
    esigi(adesso.nome == pratica.nome && adesso.tipo == pratica.tipo, u"La domanda non è più in archivio!"_s);
    db.esegui(u"UPDATE "_s + tabelle(pratica.classe).domande
                  + u" SET cd_notifica = 1, nr_prot_notifica = ?, st_istruttoria = CASE WHEN st_istruttoria IN "
                    "('DP', 'O1', 'O2', 'DR') THEN st_istruttoria ELSE 'NS' END WHERE rowid = ?"_s,
              protocollo, pratica.riga);
    transazione.conferma();
}

void Notifiche::impostaDestinatari(Database &db, const QString &tipoDomanda, const QVariantList &enti)
{
    Transazione transazione(db);
    db.esegui(
        u"DELETE FROM enti_dest WHERE cd_tipo_domanda = ? AND fl_abil AND cd_ente IN (SELECT cd_ente FROM enti)"_s,
        tipoDomanda);
    for (const QVariant &ente : enti) {
        db.esegui(u"DELETE FROM enti_dest WHERE cd_tipo_domanda = ? AND cd_ente = ?"_s, tipoDomanda, ente);
        db.esegui(u"INSERT INTO enti_dest (cd_ente, cd_tipo_domanda, fl_abil) VALUES (?, ?, 1)"_s, ente, tipoDomanda);
    }
    transazione.conferma();
}
