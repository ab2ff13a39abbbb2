/*
 * Turns a party's letter and key into a name and address, and searches the other way, from an
 * address, a tax code or the origin of a message. The name, address and union queries are put
 * together from anagrafi, which maps each letter to its table, key column, name expression and
 * contact columns. The name expressions of A and P end with the number from PreparaSQLNumIscr, so
 * they vary with the session's edition. A party that is not found comes out as NULL in the SQL and
 * as a default MittDest in C++.
 */
#include "protocol/service/parties.h"

#include "platform/values/plain_letters.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"

namespace Protocollo {

namespace {

// A number stands behind a blank, in the place of its sign.
QString conSegno(const QString &numero)
{
    // NULL has to become text, since a single NULL operand of || would wipe out the whole name. 12
    // gives ' 12', and -3 gives '-3'.
    return u"IIF(%1 IS NULL, '-', printf('% d', %1))"_s.arg(numero);
}

QString numeroDiSezione(const QString &cliente)
{
    // Letter B and number 42 read "B 42" in the general form. For QZA-01 the letter A gives five
    // digits and controllo_qza01 instead, as in "00042 X"; for QZA-03 a set fl_old_ordinamento
    // puts a blank in the place of the letter.
    const QString lettera = u"COALESCE(ragioniere.\"Set\", '')"_s;
    const QString numero = conSegno(u"ragioniere.nr_sezione"_s);
    if (cliente == u"QZA-01")
        return u"IIF(ragioniere.\"Set\" = 'A', printf('%05d ', ragioniere.nr_sezione) "
               "|| COALESCE(ragioniere.controllo_qza01, ''), "_s
               + lettera + u" || "_s + numero + u')';
    if (cliente == u"QZA-03")
        return u"IIF(ragioniere.fl_old_ordinamento, ' ', "_s + lettera + u") || "_s + numero;
    return lettera + u" || "_s + numero;
}

QString numeroIscritto(const Sessione &sessione)
{
    // An edition with sections never looks at nr_elenco or nr_collegio. In the others sqlInElenco
    // decides row by row which of the two is shown.
    if (sessione.edizione.conSezioni())
        return numeroDiSezione(sessione.collegio.codiceCliente);
    const QString numero = u"IIF(%1, %2, %3)"_s.arg(sqlInElenco(u"ragioniere."), conSegno(u"ragioniere.nr_elenco"_s),
                                                    conSegno(u"ragioniere.nr_collegio"_s));
    return sessione.edizione.conLettera() ? u"COALESCE(ragioniere.\"Set\", '') || ' ' || "_s + numero : numero;
}

QString numeroPraticante(const Edizione &edizione)
{
    if (!edizione.praticantiPerSezione)
        return u"praticante.cd_matr"_s;
    // Number 7 in section B reads "B 7", but just "7" in the MERIDANT edition; a missing number
    // shows as '-'.
    const QString numero = u"COALESCE(praticante.nr_sezione, '-')"_s;
    return edizione.e({u"MERIDANT"}) ? numero : u"COALESCE(praticante.sezione, '') || ' ' || "_s + numero;
}

// Where the parties of one letter are kept.
struct Anagrafe
{
    QString tabella;
    QString chiave;
    QString nome;
    // Exactly seven columns, because LeggiMittDest reads them by position behind the name. A
    // register that lacks one must put NULL in its place.
    QString recapiti; // in the order of MittDest
};

// The columns carry no table name, so that one expression serves ragioniere, praticante and
// simpatizzante. Missing names leave a blank and not NULL, which stays the sign of a missing row.
const QString cognomeNome = u"COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '')"_s;

// That address where there is one, else the home.
QString indirizzo(const QString &classe, IndirizzoPostale::Tipo primo)
{
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(classe, {SqlPosta::Regola::Mai, primo, u"''"_s});
    // The commas separate four columns of the SELECT, which must come in the order indirizzo,
    // localita, cap, provincia.
    return QStringList{posta[Via], posta[Comune], posta[Cap], posta[Provincia]}.join(u", ");
}

const QString indirizzoIscritto = indirizzo(u"C"_s, IndirizzoPostale::Studio);
const QString indirizzoPraticante = indirizzo(u"P"_s, IndirizzoPostale::Residenza);
const QString indirizzoEsterno = indirizzo(u"S"_s, IndirizzoPostale::Studio);

std::map<QString, Anagrafe> anagrafi(const Sessione &sessione)
{
    // Built on each call, because the number part depends on the session. The map hands out its
    // letters in the order A, C, L, P, S.
    const auto [diIscritto, diPraticante] = PreparaSQLNumIscr(sessione);
    const QString persona = u"ds_legalmail, ds_internet, %1, cd_fiscale"_s;
    return {{u"A"_s, {u"ragioniere"_s, u"cd_matr"_s, cognomeNome + diIscritto, persona.arg(indirizzoIscritto)}},
            {u"P"_s, {u"praticante"_s, u"cd_matr"_s, cognomeNome + diPraticante, persona.arg(indirizzoPraticante)}},
            {u"S"_s, {u"simpatizzante"_s, u"cd_matr"_s, cognomeNome, persona.arg(indirizzoEsterno)}},
            {u"C"_s,
             {u"prot_corrispondenti"_s, u"id"_s, u"denominazione"_s,
              u"pec, \"e-mail\", indirizzo, citta, cap, provincia, cd_fiscale"_s}},
            {u"L"_s, {u"prot_liste"_s, u"id"_s, u"descr"_s, u"NULL, NULL, NULL, NULL, NULL, NULL, NULL"_s}}};
}

QSet<QString> paroleDi(const QString &nome)
{
    // Whatever is not a capital or a digit separates words, so senzaAccenti has to deliver
    // capitals. As a set the words match in any order, and an empty name yields none.
    static const QRegularExpression separatore(u"[^A-Z0-9]+"_s);
    const QStringList parole = senzaAccenti(nome).split(separatore, Qt::SkipEmptyParts);
    return {parole.begin(), parole.end()};
}

} // namespace

SqlNumIscr PreparaSQLNumIscr(const Sessione &sessione)
{
    // The strings otherwise begin with ||, so an empty one still leaves a valid expression when it
    // is put behind a name.
    if (sessione.edizione.e({u"PROTOCOLLO"}))
        return {};
    const QString registro = u"IIF(%1 IS 'CA', '* ', '') || IIF(%2, 'E.S. ', 'Ravi ')"_s.arg(
        sqlStatoIscritto(u"ragioniere."), sqlInElenco(u"ragioniere."));
    // An applicant's key is provisional, and below zero: he has no number yet.
    return {u" || IIF(ragioniere.cd_matr < 0, '', ' (' || "_s + registro + u" || "_s + numeroIscritto(sessione)
                + u" || ')')"_s,
            u" || IIF(praticante.cd_matr < 0, '', ' (Prat. ' || "_s + numeroPraticante(sessione.edizione)
                + u" || ')')"_s};
}

// A bare id would bind to the inner table: prot_liste.id = id holds for each of its rows that has
// a key. A letter that fits no register, NULL included, takes the ELSE branch with libero. NOCASE
// lets comparisons and sorting by the name ignore case.
QString sqlNomeCorrispondente(const Sessione &sessione, const QString &tipo, const QString &id, const QString &libero)
{
    // All five values of a branch go through one arg call, which substitutes in a single pass. The
    // name may contain '%05d' from numeroDiSezione, and a further arg call could take that for a
    // place marker.
    QString sql = u"(CASE upper("_s + tipo + u')';
    for (const auto &[lettera, anagrafe] : anagrafi(sessione))
        sql += u" WHEN '%1' THEN (SELECT %2 FROM %3 WHERE %3.%4 = %5)"_s.arg(lettera, anagrafe.nome, anagrafe.tabella,
                                                                             anagrafe.chiave, id);
    return sql + u" ELSE "_s + libero + u" END COLLATE NOCASE)"_s;
}

QString sqlMittDest(const Sessione &sessione, const QString &tabella)
{
    return sqlNomeCorrispondente(sessione, tabella + u".tipo_corrispondente"_s, tabella + u".id_corrispondente"_s,
                                 tabella + u".mittdest_ext"_s);
}

QString sqlCorrispondenti(const Sessione &sessione)
{
    // UNION ALL is enough: the letter keeps rows of different registers apart even where their
    // keys are equal.
    QStringList parti;
    for (const auto &[lettera, anagrafe] : anagrafi(sessione))
        parti << u"SELECT '%1' AS tipo, %2 AS id, %3 AS nome FROM %4"_s.arg(lettera, anagrafe.chiave, anagrafe.nome,
                                                                            anagrafe.tabella);
    return parti.join(u" UNION ALL ");
}

MittDest LeggiMittDest(const Sessione &sessione, const Corrispondente &corrispondente)
{
    // The map stays in a local variable because the names bound below refer into it. The letter is
    // looked up exactly as given, without the upper() of the SQL.
    const auto tutte = anagrafi(sessione);
    if (!tutte.contains(corrispondente.tipo))
        return {};
    const auto &[tabella, chiave, nome, recapiti] = tutte.at(corrispondente.tipo);
    const auto riga = sessione.db.primaRiga(
        u"SELECT %1, %2 FROM %3 WHERE %4 = ?"_s.arg(nome, recapiti, tabella, chiave), corrispondente.id);
    if (!riga)
        return {};
    return {true,           riga->testo(0), riga->testo(1), riga->testo(2), riga->testo(3),
            riga->testo(4), riga->testo(5), riga->testo(6), riga->testo(7)};
}

MittDest LeggiMittDestDaProtocollo(const Sessione &sessione, const Chiave &chiave)
{
    const Condizione dove = chiave.dove();
    const auto riga = sessione.db.primaRiga(
        u"SELECT tipo_corrispondente, id_corrispondente FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo),
        dove.valori);
    // A missing entry and a letter outside the registers both end as not found; mittdest_ext is
    // not consulted here.
    return riga ? LeggiMittDest(sessione, {riga->testo(0), riga->intero(1)}) : MittDest();
}

QStringList nomiDi(const Sessione &sessione, const QList<Corrispondente> &parti)
{
    // Each party travels as one string, {A, 1234} as "A1234". An empty letter is padded to a
    // blank, so the key still begins at the second character; the blank fits no register and gives
    // the text for not found.
    QVariantList chiavi;
    for (const auto &[tipo, id] : parti)
        chiavi << QString(tipo.leftJustified(1, u' ', true) + QString::number(id));
    const QString nome =
        sqlNomeCorrispondente(sessione, u"substr(parte.value, 1, 1)"_s, u"CAST(substr(parte.value, 2) AS INTEGER)"_s);
    // One bound array carries all the parties, however many there are. Sorting by its index keeps
    // the result parallel to parti, with repeated parties repeated.
    QStringList nomi;
    for (const Riga &riga :
         sessione.db.righe(u"SELECT COALESCE(%1, ?) FROM json_each(?) AS parte ORDER BY parte.key"_s.arg(nome),
                           MittDest().denominazione, comeElenco(chiavi)))
        nomi << riga.testo(0);
    return nomi;
}

QList<Corrispondente> componentiDellaLista(Database &db, int lista)
{
    // The letters are put in capitals because LeggiMittDest looks them up exactly. The query asks
    // for no particular order.
    QList<Corrispondente> componenti;
    for (const Riga &riga :
         db.righe(u"SELECT tipo_componente, id_componente FROM prot_lista_componenti WHERE id = ?"_s, lista))
        componenti << Corrispondente{riga.testo(0).toUpper(), riga.intero(1)};
    return componenti;
}

Titolare CercaEmailPEC(Database &db, const QString &EmailPec, const QString &codfisc, const QString &partitaIva,
                       const QString &nome)
{
    // By class, the rank of each: 2 has ended, 1 isn't registered yet.
    const QString sql = u"SELECT 1 AS ordine, 'A', cd_matr, %1, 'Ravi', "
                        "IIF(%2 IS 'CA' OR %3, 2, %2 IS NULL) FROM ragioniere "
                        "WHERE ds_internet = ?1 OR ds_internet2 = ?1 OR ds_legalmail = ?1 OR ds_legalmail2 = ?1 "
                        "OR cd_fiscale = ?2 OR cd_partita_iva = ?3 "
                        "UNION ALL SELECT 2, NULL, cd_gruppo, ds_descrizione, 'Ravi', 0 FROM associati "
                        "WHERE ds_internet = ?1 OR ds_legalmail = ?1 OR cd_fiscale = ?2 OR cd_iva = ?3 "
                        "UNION ALL SELECT 3, 'P', cd_matr, %1, 'Praticante', "
                        "IIF(cd_stato_corr IN ('CA', 'FP'), 2, cd_stato_corr IS NULL) FROM praticante "
                        "WHERE ds_internet = ?1 OR ds_legalmail = ?1 OR cd_fiscale = ?2 "
                        "UNION ALL SELECT 10, 'C', id, denominazione, 'Corrispondente', "
                        "IIF(dt_cessazione IS NULL, 0, 2) FROM prot_corrispondenti "
                        "WHERE \"e-mail\" = ?1 OR pec = ?1 OR cd_fiscale = ?2 OR cd_partita_iva = ?3 "
                        "ORDER BY ordine, 3"_s.arg(cognomeNome, sqlStatoIscritto(), sqlDeceduto());
    // A criterion that is NULL equals nothing in SQL, so it cannot bring up the records whose own
    // column is empty.
    std::vector<Record> trovati =
        db.tutte(sql, testoONull(EmailPec.trimmed()), testoONull(codfisc.trimmed()), testoONull(partitaIva.trimmed()));
    // Of two members who have not ended, one sharing two words with the name but not yet
    // registered sorts as (1, false, -2, 1), ahead of a registered one sharing none, (1, false, 0,
    // 0). The sort has to be stable: full ties keep the query's order by key.
    std::ranges::stable_sort(trovati, {}, [&, parole = paroleDi(nome)](const Record &riga) {
        const int rango = riga.intero(5);
        return std::tuple(riga.intero(0), rango == 2, -(paroleDi(riga.testo(3)) & parole).size(), rango);
    });
    Titolare titolare;
    // The first row with a letter becomes the owner, and the rest go into the text. Rows from
    // associati have a NULL letter, so the text can be filled while trovato stays empty.
    for (const Record &riga : trovati) {
        if (titolare.trovato || riga.nullo(1)) {
            titolare.RicTrovati += riga.testo(3) + u" - "_s + riga.testo(4) + u"\r\n"_s;
        } else {
            titolare.trovato = {riga.testo(1), riga.intero(2)};
            titolare.RicDenominazione = riga.testo(3);
        }
    }
    return titolare;
}

QString ProtocolliDelCorrispondente(Database &db, const Corrispondente &corrispondente)
{
    constexpr int massimo = 20;
    // The limit holds for each query and, through elencati, for all together: 15 entries and 8 by
    // way of lists give 15 and 5 lines, and the third query is not run.
    QStringList elenchi{
        u"SELECT id_prot || '/' || anno || ' del ' || COALESCE(strftime('%d/%m/%Y', dt_protocollo), '') || ' ' || tipo "
        "FROM prot_registrazione WHERE tipo_corrispondente = ? AND id_corrispondente = ? "
        "ORDER BY anno DESC, id_prot DESC LIMIT 20"_s};
    // These take the same two values as the first query, so one loop can bind them all.
    if (corrispondente.tipo != u"L")
        elenchi << u"SELECT id_prot || '/' || anno || ' - LISTA' FROM prot_sviluppo_liste "
                   "WHERE tipo_componente = ? AND id_componente = ? ORDER BY anno DESC, id_prot DESC LIMIT 20"_s
                << u"SELECT 'Lista di Corrispondenti: ' || COALESCE(descr, '') FROM prot_lista_componenti "
                   "JOIN prot_liste USING (id) WHERE tipo_componente = ? AND id_componente = ? ORDER BY descr"_s;
    QString testo;
    int elencati = 0;
    for (const QString &sql : elenchi) {
        for (const Riga &riga : db.righe(sql, corrispondente.tipo, corrispondente.id)) {
            testo += riga.testo(0) + u"\r\n"_s;
            if (++elencati == massimo)
                return testo + u".... (altri)"_s;
        }
    }
    return testo;
}

QString LeggiIdOrigine(Database &db, const QString &IdOrigine, const QString &tipo, const Corrispondente &copiaPer)
{
    constexpr int lunghezzaColonna = 255;
    const QString origine = IdOrigine.trimmed().left(lunghezzaColonna); // as the entry keeps it
    if (origine.isEmpty())
        return {};
    // Without a party ?2 is NULL and any entry with this origin counts. With one, the entry must
    // name him directly or through the list as it was expanded for that entry. The earliest entry
    // is the one reported.
    const QString sql = u"SELECT id_prot, anno FROM %1 AS voce WHERE id_origine = ?1 AND (?2 IS NULL "
                        "OR (tipo_corrispondente = ?2 AND id_corrispondente = ?3) "
                        "OR EXISTS (SELECT 1 FROM prot_sviluppo_liste AS lista "
                        "WHERE lista.anno = voce.anno AND lista.mese = voce.mese AND lista.id_prot = voce.id_prot "
                        "AND tipo_componente = ?2 AND id_componente = ?3)) ORDER BY anno, mese, id_prot"_s;
    const auto riga =
        db.primaRiga(sql.arg(Chiave{.tipo = tipo}.tabella()), origine, testoONull(copiaPer.tipo), copiaPer.id);
    return riga ? numeroConAnno(riga->intero(0), riga->intero(1)) : QString();
}

} // namespace Protocollo
