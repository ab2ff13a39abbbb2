/*
 * Builds the queries that list a register's entries, as SQL text together with the values for its
 * placeholders. Small conditions are joined with + and eAnche, and since text and values grow side
 * by side, the pieces must be added in the order in which their placeholders appear. The lists of
 * a period and the search all end in righe, so they give the same columns and the grid can swap
 * one for another. criteriRichiesti works ahead of this, turning what an opener asks for into the
 * Criteri that sqlRicerca reads.
 */
#include "protocol/entries/list/entry_query.h"

#include "platform/values/plain_letters.h"
#include "protocol/service/requests.h"
#include "protocol/service/visibility.h"

namespace Protocollo {

namespace {

// The entry is among those of these rows: "table WHERE ...".
Condizione traLeVoci(const Condizione &righe)
{
    // All three columns are needed: the same id_prot comes back in other years, and in other
    // months where numbering is monthly.
    return {u"(anno, mese, id_prot) IN (SELECT anno, mese, id_prot FROM "_s + righe.testo + u')', righe.valori};
}

Condizione delTipo(const Chiave &registro)
{
    // TRUE instead of nothing, because the conditions added afterwards bring their own AND and
    // need something before it.
    return registro.interno() ? Condizione{u"TRUE"_s} : Condizione{u"tipo = ?"_s, {registro.tipo}};
}

Condizione visibili(const Sessione &sessione, const Chiave &registro)
{
    // The period lists get here through delPeriodo and the search directly. A new query that
    // doesn't start from this would also list entries the user may not see.
    return delTipo(registro) + eAnche(vociVisibili(sessione, registro));
}

Condizione delPeriodo(const Sessione &sessione, const Chiave &periodo)
{
    // A year with a single numbering has mese 0 in its key, and its entries are looked for under 0
    // too.
    return visibili(sessione, periodo) + eAnche({u"anno = ? AND mese = ?"_s, {periodo.anno, periodo.mese}});
}

Condizione righe(const Chiave &registro, const QString &nome, const Condizione &dove, const QString &ordine)
{
    // "posto" packs the key into one number: year 2024, month 3, number 57 give 20240300000057,
    // the same as postoDi. It tells entries apart as long as id_prot stays below 100000000. Only
    // the values of dove are passed on, so nome and ordine must hold no placeholders.
    return {u"SELECT anno * 10000000000 + mese * 100000000 + id_prot AS posto, anno, mese, id_prot, dt_protocollo, "
            "dt_ricev_sped, riferimento, dt_riferimento, archivio, annullato, image, allegati, username, cd_utente, "
            "tipo_corrispondente, id_corrispondente, "
            "substr(note, 1, 255) AS Nota, %1 AS denominazione, CASE tipo_corrispondente WHEN 'C' THEN "
            "(SELECT attenzione FROM prot_corrispondenti WHERE id = id_corrispondente) END AS attenzione "
            "FROM %2 WHERE %3 ORDER BY %4"_s.arg(nome, registro.tabella(), dove.testo, ordine),
            dove.valori};
}

Condizione perInizio(const QString &colonna, const QString &testo)
{
    // Text without an asterisk is taken as a beginning: "AB" is searched as "AB*", while "*AB"
    // stays as typed and finds what ends in AB.
    return testo.isEmpty() ? Condizione() : comeModello(colonna, testo.contains(u'*') ? testo : testo + u'*');
}

Condizione perParola(const QString &colonna, const QStringList &parole)
{
    // Blank alternatives are skipped, otherwise their pattern would match any text: "gas|| ||luce"
    // leaves two patterns joined by OR. The ORs carry no brackets of their own.
    Condizione una;
    for (const QString &parola : parole) {
        if (const QString sola = parola.trimmed(); !sola.isEmpty())
            una += Condizione{una.vuota() ? QString() : u" OR "_s} + comeModello(colonna, u'*' + sola + u'*');
    }
    return una;
}

Condizione perDestinazione(const Chiave &registro, const Criteri &criteri)
{
    const auto &[tipo, id] = criteri.destinazione;
    if (tipo.isEmpty())
        return {};
    const Condizione sue{u"tipo_corrispondente = ? AND id_corrispondente = ?"_s, {tipo, id}};
    // A list is matched only where the entry names it; so is anyone else when lists are left out
    // or the register is internal.
    if (tipo == u"L" || criteri.senzaListe || registro.interno())
        return sue;
    // The union collects the entries that name him and those sent to a list he was a member of.
    // prot_sviluppo_liste is matched here by year, month and number without the register, so the
    // last condition keeps only entries that went to a list or name him directly.
    return traLeVoci(Condizione{u"prot_registrazione WHERE "_s} + sue
                     + Condizione{u" UNION SELECT anno, mese, id_prot FROM prot_sviluppo_liste "
                                  "WHERE tipo_componente = ? AND id_componente = ?"_s,
                                  {tipo, id}})
           + eAnche(Condizione{u"tipo_corrispondente = 'L' OR "_s} + sue); // once both registers had the same numbers
}

// The entry names one of these, or its letter went to several with one of them: " IN (SELECT letter, key ...)".
Condizione perPersone(const Chiave &registro, const Criteri &criteri, const Condizione &persone)
{
    // persone goes in twice, and its values with it. The part about lists needs no brackets, since
    // AND binds tighter than OR.
    const Condizione sua = Condizione{u"(tipo_corrispondente, id_corrispondente)"_s} + persone;
    if (criteri.senzaListe || registro.interno())
        return sua;
    return sua + Condizione{u" OR tipo_corrispondente = 'L' AND "_s}
           + traLeVoci(Condizione{u"prot_sviluppo_liste WHERE (tipo_componente, id_componente)"_s} + persone);
}

Condizione perDenominazione(const Sessione &sessione, const Chiave &registro, const Criteri &criteri)
{
    // Accents are taken off both the word and the column, so either spelling finds the other. The
    // list holds one word, as "||" isn't split here; the last perParola therefore adds no OR that
    // would escape the AND before it. That last part covers entries with no correspondent type,
    // whose name is plain text in mittdest_ext.
    const QStringList parola{senzaAccenti(criteri.denominazione)};
    const Condizione chiamati = perParola(u"senza_accenti(nome)"_s, parola);
    if (chiamati.vuota())
        return {};
    // Each name is looked at once, however many letters went there.
    return perPersone(registro, criteri,
                      Condizione{u" IN (SELECT tipo, id FROM (%1) WHERE "_s.arg(sqlCorrispondenti(sessione))} + chiamati
                          + Condizione{u")"_s})
           + Condizione{u" OR tipo_corrispondente IS NULL AND "_s}
           + perParola(u"senza_accenti(mittdest_ext)"_s, parola);
}

Condizione perCodiceFiscale(const Chiave &registro, const Criteri &criteri)
{
    const QString &codice = criteri.codiceFiscale;
    if (codice.isEmpty())
        return {};
    esigi(codice.size() == 11 || codice.size() == 16, u"Attenzione, codice fiscale per la ricerca non corretto!"_s,
          u"txtCodiceFiscaleR"_s);
    // Each SELECT has its own placeholder, hence the code four times: another source needs another
    // value. The letters are those stored in tipo_corrispondente.
    return perPersone(registro, criteri,
                      {u" IN (SELECT 'C', id FROM prot_corrispondenti WHERE cd_fiscale = ? "
                       "UNION ALL SELECT 'A', cd_matr FROM ragioniere WHERE cd_fiscale = ? "
                       "UNION ALL SELECT 'P', cd_matr FROM praticante WHERE cd_fiscale = ? "
                       "UNION ALL SELECT 'S', cd_matr FROM simpatizzante WHERE cd_fiscale = ?)"_s,
                       {codice, codice, codice, codice}});
}

Condizione perLimiti(const Criteri &criteri)
{
    constexpr int primoAnno = 1900;
    Condizione dove;
    // Each limit adds its own AND, so the result can follow visibili directly and is empty when
    // nothing is set.
    const auto limite = [&](bool vale, const QString &confronto, const QVariant &valore) {
        if (vale)
            dove += eAnche({confronto, {valore}});
    };
    limite(!criteri.idUo.isNull(), u"id_uo = ?"_s, criteri.idUo);
    limite(criteri.dal.isValid(), u"dt_protocollo >= ?"_s, criteri.dal);
    limite(criteri.al.isValid(), u"dt_protocollo <= ?"_s, criteri.al);
    // Years up to 1900 count as not given, which covers the default 0. Years and numbers are
    // limited separately: 2022 to 2023 with 10 to 20 finds numbers 10 to 20 of both years, not a
    // run from one to the other.
    limite(criteri.annoDal > primoAnno, u"anno >= ?"_s, criteri.annoDal);
    limite(criteri.annoAl > primoAnno, u"anno <= ?"_s, criteri.annoAl);
    limite(criteri.numeroDal > 0, u"id_prot >= ?"_s, criteri.numeroDal);
    limite(criteri.numeroAl > 0, u"id_prot <= ?"_s, criteri.numeroAl);
    limite(criteri.mese > 0, u"mese = ?"_s, criteri.mese);
    return dove;
}

Corrispondente corrispondenteDi(Database &db, const RichiestaProtocollo &richiesta)
{
    const auto trovati = db.tutte(u"SELECT id FROM prot_corrispondenti WHERE cd_fiscale = ? OR cd_partita_iva = ?"_s,
                                  testoONull(richiesta.codiceFiscale), testoONull(richiesta.partitaIva));
    // Either code may match, but exactly one record must come out, so that no arbitrary person is
    // picked from several.
    esigi(!trovati.empty(), u"Attenzione, nessun corrispondente trovato con questo codice fiscale!"_s);
    esigi(trovati.size() == 1, u"Attenzione, troppi corrispondenti trovati con questo codice fiscale!"_s);
    return {u"C"_s, trovati.front().intero(0)};
}

} // namespace

Condizione comeModello(const QString &colonna, const QString &modello)
{
    // The escaping comes first and the asterisks are replaced afterwards: the other way round the
    // new percent signs would be escaped as well and match only themselves.
    return {colonna + u" LIKE ? ESCAPE '\\'"_s, {testoPerLike(modello).replace(u'*', u'%')}};
}

qint64 postoDi(const Chiave &chiave)
{
    // Must stay equal to the "posto" worked out in righe, because the list finds a row by
    // comparing the two. The large factor makes the sum 64 bits wide, as a year multiplied by it
    // doesn't fit an int.
    return chiave.anno * 10'000'000'000 + chiave.mese * 100'000'000LL + chiave.numero;
}

Condizione sqlElenco(const Sessione &sessione, const Chiave &periodo, Ordinamento ordinamento)
{
    // Year and month are fixed by the period, so id_prot alone gives the full order.
    return righe(periodo, sqlMittDest(sessione, periodo.tabella()), delPeriodo(sessione, periodo),
                 (ordinamento.perDenominazione ? u"denominazione"_s : u"id_prot"_s)
                     + (ordinamento.crescente ? u" ASC"_s : u" DESC"_s));
}

Condizione sqlElencoRapido(const Sessione &sessione, const Chiave &periodo, bool crescente)
{
    // Rows of type 'A' come with a null name, which the grid's name column fills in when it needs
    // the cell. Rows and other columns are those of sqlElenco, so that query can replace this one
    // later.
    return righe(periodo, u"IIF(tipo_corrispondente = 'A', NULL, %1)"_s.arg(sqlMittDest(sessione, periodo.tabella())),
                 delPeriodo(sessione, periodo), crescente ? u"id_prot ASC"_s : u"id_prot DESC"_s);
}

Condizione sqlRicerca(const Sessione &sessione, const QString &tipo, const Criteri &criteri)
{
    const Chiave registro{.tipo = tipo};
    Condizione dove = visibili(sessione, registro) + perLimiti(criteri);
    dove += eAnche(perInizio(u"riferimento"_s, criteri.riferimento));
    dove += eAnche(perInizio(u"archivio"_s, criteri.archivio));
    // "gas||luce" finds subjects with either word. The whole note is searched, though the list
    // shows only its first 255 characters.
    dove += eAnche(perParola(u"note"_s, criteri.oggetto.split(u"||"_s)));
    dove += eAnche(perDestinazione(registro, criteri));
    dove += eAnche(perCodiceFiscale(registro, criteri));
    dove += eAnche(perDenominazione(sessione, registro, criteri));
    if (!criteri.argomenti.isEmpty())
        dove += eAnche(conArgomento(registro, traValori(u"+prot_contenuti.id"_s, criteri.argomenti)));
    if (!criteri.notifica.isEmpty())
        dove += eAnche(vociNotificate(sessione, registro, {criteri.notifica}));
    // A word may stand in any year. The plus has the entries read in their own order and sorted afterwards: backwards,
    // a share gives one page at a time.
    return righe(registro, sqlMittDest(sessione, registro.tabella()), dove, u"+anno DESC, mese DESC, id_prot DESC"_s);
}

std::optional<Criteri> criteriRichiesti(Database &db, const Passaggio &apertura)
{
    const auto richiesta = apertura.dati.comeOVuoto<RichiestaProtocollo>();
    // A number wins over anything else in the request. Equal bounds pick that number in that year,
    // and a mese of 0 sets no limit on the month.
    if (richiesta.numero > 0)
        return Criteri{.annoDal = richiesta.anno,
                       .annoAl = richiesta.anno,
                       .numeroDal = richiesta.numero,
                       .numeroAl = richiesta.numero,
                       .mese = richiesta.mese};
    // The opener's class letters aren't those of tipo_corrispondente: class C becomes type A, and
    // class A becomes type C through corrispondenteDi. Only P keeps its letter.
    if (apertura.classe == u"C" || apertura.classe == u"P")
        return Criteri{.destinazione = {apertura.classe == u"C" ? u"A"_s : u"P"_s, apertura.cdMatr}};
    if (apertura.classe == u"A")
        return Criteri{.destinazione = corrispondenteDi(db, richiesta)}; // he may have no tax code, or come in a list
    if (!richiesta.codiceFiscale.isEmpty())
        return Criteri{.codiceFiscale = richiesta.codiceFiscale};
    return std::nullopt;
}

} // namespace Protocollo
