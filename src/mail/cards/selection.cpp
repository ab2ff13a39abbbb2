/*
 * Turns the limits of a selection into one query and returns the cards in the order asked for.
 * controlla() is a separate step that refuses a selection without limits; tesserini() does not
 * call it. Limits left empty add nothing to the query, and the photo is checked on the rows found.
 */
#include "mail/cards/selection.h"

#include "platform/database/names.h"
#include "registers/common/people/member.h"
#include "registers/common/people/photos.h"

namespace Tesserini {

namespace {

// The column of the registration number, and the order of the register.
std::pair<QString, QString> numerazione(const Edizione &edizione, bool praticanti)
{
    // Gives first the column compared with a registration number, then the columns to sort by.
    // Trainees, the class "P", come before the test on the edition.
    if (praticanti && edizione.praticantiPerSezione)
        return {u"nr_sezione"_s, u"sezione, nr_sezione"_s};
    if (praticanti)
        return {u"chi.cd_matr"_s, u"chi.cd_matr"_s};
    if (edizione.e({u"FALCORIN", u"ZORVANTE", u"DORVALIS", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        return {u"nr_sezione"_s, u"nr_albo, \"Set\", nr_sezione"_s};
    return {u"nr_collegio"_s, u"nr_albo, nr_collegio"_s};
}

Condizione limite(const QString &confronto, const QVariant &valore)
{
    // The first test stops a 0, the second an empty text or an invalid date, whose text is empty
    // too. So tra() from 10 to 0 yields just "numero >= 10".
    const bool posto = valore != 0 && !valore.toString().isEmpty();
    return posto ? eAnche({confronto + u" ?"_s, {valore}}) : Condizione();
}

Condizione tra(const QString &colonna, const QVariant &dal, const QVariant &al)
{
    return limite(colonna + u" >="_s, dal) + limite(colonna + u" <="_s, al);
}

} // namespace

void Selezione::controlla() const
{
    // Names count as a limit only in alphabetical order, as tesserini() ignores them otherwise.
    const bool perNome = ordine == Alfabetico && !(dalNome.isEmpty() && alNome.isEmpty());
    // A range of numbers needs its upper end: 0 to 50 will do, 10 to 5 or 10 to 0 will not by
    // itself.
    esigi(cdMatr != 0 || numiscr != 0 || numtess != 0 || (alNumero != 0 && alNumero >= dalNumero) || dallaData.isValid()
              || allaData.isValid() || perNome,
          u"Selezione di stampa errata!"_s, {}, Icona::Informazione);
}

std::vector<Record> Selezione::tesserini(const Sessione &sessione) const
{
    const bool praticanti = classe == u"P";
    const auto [iscrizione, ordineDelRegistro] = numerazione(sessione.edizione, praticanti);
    // The values in braces follow the order of the question marks, and each condition added later
    // brings its own text and values to the end.
    Condizione sql{u"SELECT numero, chi.cd_matr, ds_cognome, ds_nome FROM %1 chi JOIN tb_tesserini t USING (cd_matr) "
                   "WHERE %2 AND t.cd_classe = ? AND NOT fl_annullato AND fl_smartcard = ?"_s.arg(
                       praticanti ? u"praticante"_s : u"ragioniere"_s,
                       praticanti ? u"cd_stato_corr = 'IS'"_s
                                  : u"'IS' IN (cd_stato_attuale, cd_stato_elenco) AND NOT "_s + sqlDeceduto()),
                   {classe, smartCard}};
    // The limits add up: a card must meet every one that is set.
    sql += tra(u"numero"_s, dalNumero, alNumero) + tra(u"dt_tesserino"_s, dallaData, allaData)
           + limite(u"chi.cd_matr ="_s, cdMatr) + limite(iscrizione + u" ="_s, numiscr)
           + limite(u"numero ="_s, numtess);
    // Stays empty for PerNumero; the other orders end in a comma, because "numero" always follows.
    QString come;
    if (ordine == Alfabetico) {
        // A missing first name must not turn the whole name into NULL, which no comparison would
        // match.
        sql += traNomi(u"ds_cognome || ' ' || COALESCE(ds_nome, '')"_s, dalNome, alNome);
        come = u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi, "_s;
    } else if (ordine == PerIscrizione) {
        sql += tra(iscrizione, dallIscrizione, allIscrizione);
        come = ordineDelRegistro + u", "_s;
    }
    std::vector<Record> trovati = sessione.db.tutte(sql.testo + u" ORDER BY %1numero"_s.arg(come), sql.valori);
    // intero(1) is cd_matr, the second column of the SELECT, so the order of the columns there
    // matters.
    if (soloConFoto)
        std::erase_if(trovati,
                      [&](const Record &riga) { return Foto::percorso(sessione, classe, riga.intero(1)).isEmpty(); });
    return trovati;
}

} // namespace Tesserini
