/*
 * Reads, adds and deletes the rows that hold the amounts of a split set. A table of the four key
 * columns ties each kind of split to its column and to the neutral value that marks it as not
 * used. The query tests against that value and the insert writes it, so the two must stay in step.
 * Reading returns the key under one name, whichever column it comes from. Adding works out a text
 * key from the finished columns, and deleting goes by that key.
 */
#include "fees/generation/parameters/detail_rows.h"

#include "fees/common/detail_key.h"

namespace Quote {

namespace {

struct ColonnaChiave
{
    Suddivisione suddivisione;
    QString nome;
    QVariant neutro; // what it holds in the rows of a set that doesn't use it; older rows hold Null
};

const std::array<ColonnaChiave, 4> colonneChiave{{{Suddivisione::Tribunale, u"codice_trib"_s, 0},
                                                  {Suddivisione::Sezione, u"sezione"_s, u""_s},
                                                  {Suddivisione::StatoCassa, u"stato_cassa"_s, 0},
                                                  {Suddivisione::Categoria, u"Categoria"_s, 0}}};

} // namespace

// Each key column is brought to one form first: Null becomes the neutral value, then the text is
// trimmed and put in capitals. A set by court asks for codice_trib <> '0' and for the neutral
// value in the other three columns, which keeps out the rows of a set by section. The scope
// condition goes in twice, outside and inside NOT EXISTS, and brings its bound values each time,
// so text and values must be joined in the same order.
Condizione selezioneRighe(const ParametriQuota &parametri)
{
    const Criteri &criteri = parametri.criteri;
    Condizione valore{u"''"_s, {}};
    Condizione dove =
        parametri.ambito.dove()
        + Condizione{u" AND fl_nascita = ? AND fl_iscrizione = ?"_s, {criteri.nascita, criteri.perIscrizione()}};
    for (const ColonnaChiave &colonna : colonneChiave) {
        const Condizione testo{u"UPPER(TRIM(COALESCE(%1, ?)))"_s.arg(colonna.nome), {colonna.neutro}};
        const bool usata = colonna.suddivisione == criteri.suddivisione;
        if (usata)
            valore = testo;
        // The fund state 0 is a state like the others.
        if (!usata || colonna.suddivisione != Suddivisione::StatoCassa)
            dove += eAnche(testo + Condizione{usata ? u" <> ?"_s : u" = ?"_s, {colonna.neutro.toString()}});
    }
    // An empty or Null type counts as the set's own. A set of type S gets the rows marked S or
    // unmarked; rows marked P come back only when there are none of those.
    const Condizione proprie = eAnche({u"COALESCE(NULLIF(tipo, ''), ?) = ?"_s, {parametri.tipo, parametri.tipo}});
    return Condizione{u"SELECT *, "_s} + valore + Condizione{u" AS valore FROM tb_quote_param WHERE "_s} + dove
           + Condizione{u" AND (1"_s} + proprie + Condizione{u" OR NOT EXISTS (SELECT 1 FROM tb_quote_param WHERE "_s}
           + dove + proprie + Condizione{u"))"_s};
}

std::vector<RigaParametri> leggiRighe(Database &db, const ParametriQuota &parametri)
{
    const Condizione selezione = selezioneRighe(parametri);
    std::vector<RigaParametri> righe;
    for (const Riga &riga : db.righe(selezione.testo, selezione.valori)) {
        righe.push_back({riga.testo(u"valore"), riga.data(u"dt_inizio"), riga.data(u"dt_fine"),
                         riga.euro(u"ip_quotaEuro"), riga.euro(u"ip_quota_CN_Euro")});
    }
    return righe;
}

bool aggiungiRiga(Database &db, const ParametriQuota &parametri, const RigaParametri &riga)
{
    // Without a date split both days take this fixed value, and riga.dal and riga.al are ignored.
    const QDate senzaIntervallo(1899, 12, 30);
    const Criteri &criteri = parametri.criteri;
    QVariantMap valori = parametri.ambito.colonne();
    valori.insert({{u"tipo"_s, parametri.tipo},
                   {u"fl_nascita"_s, criteri.nascita},
                   {u"fl_iscrizione"_s, criteri.perIscrizione()},
                   {u"fl_prima_iscrizione"_s, criteri.iscrizione == DataIscrizione::Prima},
                   {u"fl_anzianita"_s, criteri.iscrizione == DataIscrizione::Anzianita},
                   {u"dt_inizio"_s, criteri.perData() ? riga.dal : senzaIntervallo},
                   {u"dt_fine"_s, criteri.perData() ? riga.al : senzaIntervallo},
                   {u"ip_quotaEuro"_s, riga.importo.centesimi()},
                   {u"ip_quota_CN_Euro"_s, riga.nazionale.centesimi()}});
    for (const ColonnaChiave &colonna : colonneChiave)
        valori[colonna.nome] = colonna.suddivisione == criteri.suddivisione ? riga.valore : colonna.neutro;
    // The key is worked out from the columns, so the loop above must have filled the four key
    // columns first.
    const QString chiave = ChiaveParametriQuota(valori);
    valori[u"chiave"_s] = chiave;

    Transazione transazione(db);
    // A duplicate leaves here before the insert and without conferma(), with nothing written.
    if (db.esiste(u"SELECT 1 FROM tb_quote_param WHERE chiave = ?"_s, chiave))
        return false;
    db.inserisci(u"tb_quote_param"_s, valori);
    transazione.conferma();
    return true;
}

bool eliminaRiga(Database &db, const QString &chiave)
{
    return db.esegui(u"DELETE FROM tb_quote_param WHERE chiave = ?"_s, chiave) > 0;
}

} // namespace Quote
