/*
 * Fills one reminder letter for a row of the defaulters' list. StampaSollecito drives it: it reads
 * the person, then the dues of the years that are still open, and gives up without a letter when
 * there are none. While it walks those dues it adds up the totals, finds the highest reminder
 * already issued and splits the row by year. Then it opens the template and passes the same
 * Lettera to three writers, for the addressee, the college and the amounts. The writers hold no
 * state, so what they write depends on their arguments, the session and the database.
 */
#include "fees/reminders/reminder_letter.h"

#include "fees/common/dues.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "prints/data/defaulters.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace Quote {

namespace {

// His dues, the latest first, of the years of a row in which something is open.
std::vector<Record> quoteAperte(Database &db, const Record &moroso, QDate oggi)
{
    const QString anni = moroso.testo(u"anni"); // "2026", or "2024-2026"
    // The first and last four characters bound the range: "2024-2026" asks for 2024 to 2026, and a
    // plain "2026" gives itself twice. The bound values follow the order of the question marks, so
    // today's date comes first, for scaduta. The descending order matters to scriviQuote, which
    // takes the first record as the latest due.
    std::vector<Record> quote = db.tutte(
        u"SELECT *, dt_scadenza <= ? AS scaduta, %1 AS sollecito FROM quote_dovute d WHERE cd_tip_collegio = ? "
        "AND cd_matr = ? AND cd_ann_comp BETWEEN ? AND ? ORDER BY dt_scadenza DESC"_s.arg(Stampe::sqlSollecito(u"d"_s)),
        oggi, moroso.valore(u"classe"), moroso.valore(u"cd_matr"), anni.left(4), anni.right(4));
    QHash<QString, Euro> aperte;
    for (const Record &dovuta : quote)
        aperte[dovuta.testo(u"cd_ann_comp")] += residuo(dovuta);
    // The balance is judged by year, not by due. Balances of 100 and -100 in one year make 0 and
    // both dues go; 100 and -30 make 70 and both stay, the negative one too.
    std::erase_if(quote, [&](const Record &dovuta) { return aperte[dovuta.testo(u"cd_ann_comp")] <= Euro(); });
    return quote;
}

// Whatever the class, the row has the same column names, so scriviDestinatario needn't know the
// table behind it. The key is a cd_gruppo for class "A" and a cd_matr otherwise. A class that is
// neither "A" nor "P" is looked up in ragioniere, where elenco is worked out instead of being a
// fixed 0.
Record SelezionaMoroso(Database &db, const QString &classe, int chiave)
{
    const QString titolo = sqlTitoloOnorifico(tabellaPersona(classe).nome);
    const QString sql =
        classe == u"A" ? u"SELECT ds_descrizione AS cogno, '' AS nome, 'Spettabile' AS titolo, '' AS cd_sesso, "
                         "ds_internet, ds_legalmail, 0 AS elenco FROM associati WHERE cd_gruppo = ?"_s
        : classe == u"P"
            ? u"SELECT ds_cognome AS cogno, ds_nome AS nome, %1 AS titolo, cd_sesso, ds_internet, "
              "ds_legalmail, 0 AS elenco FROM praticante WHERE cd_matr = ?"_s.arg(titolo)
            : u"SELECT ds_cognome AS cogno, ds_nome AS nome, %1 AS titolo, cd_sesso, ds_internet, ds_legalmail, "
              "%2 AS elenco FROM ragioniere WHERE cd_matr = ?"_s.arg(titolo, sqlInElenco());
    const auto persona = db.primaRiga(sql, chiave);
    // The record is dereferenced on the next line, so a person who can't be found has to end here.
    esigi(persona.has_value(), u"Non è stato selezionato alcun moroso!"_s, {}, Icona::Avviso);
    return *persona;
}

void scriviDestinatario(Lettera &lettera, const Record &persona, const IndirizzoPostale &indirizzo)
{
    const QString titolo = persona.testo(u"titolo").trimmed();
    const QString registro = persona.vero(u"elenco") ? u"Elenco Speciale"_s : u"Ravi"_s;
    const QString sesso = persona.testo(u"cd_sesso");
    const QString saluto = sesso == u"M" ? u"Egr."_s : u"Gent.ma"_s;
    // Without this a company would be greeted "Gent.ma Spettabile", since an empty sex counts as
    // not "M". A man with the title "Dott." gets "Dott." in EgrGent and "Egr. Dott." in saluto.
    const bool basta = sesso.isEmpty() && !titolo.isEmpty(); // a company's "Spettabile"
    const std::pair<QString, QString> campi[]{
        {u"viacorr"_s, Lettera::conPresso(indirizzo)},
        {u"capcorr"_s, indirizzo.cap},
        {u"loccorr"_s, indirizzo.comune},
        {u"provcorr"_s, indirizzo.provincia},
        {u"cogno"_s, persona.testo(u"cogno")},
        {u"nome"_s, persona.testo(u"nome")},
        {u"nominativo"_s, QString(persona.testo(u"nome") + u' ' + persona.testo(u"cogno")).trimmed()},
        {u"titolo"_s, titolo},
        {u"email"_s, persona.testo(u"ds_internet")},
        {u"pec"_s, persona.testo(u"ds_legalmail")},
        {u"EgrGent"_s, titolo.isEmpty() ? saluto : titolo},
        {u"saluto"_s, basta ? titolo : QString(saluto + u' ' + titolo).trimmed()},
        {u"alboelenco"_s, registro}};
    // ImpostaFormField also reaches numbered repeats such as viacorr2, so a template may show the
    // address more than once.
    for (const auto &[nome, valore] : campi)
        lettera.ImpostaFormField(nome, valore);
}

void scriviEnte(Lettera &lettera, const Sessione &sessione)
{
    // A vacant office gives an empty text rather than a pair of empty brackets.
    const auto firma = [&](const QString &carica) {
        const QString nome = LeggiConsigliere(sessione.db, carica);
        return nome.isEmpty() ? nome : QString(u'(' + nome + u')');
    };
    lettera.imposta(u"datacorrente"_s, testoData(sessione.dialogo.oggi()));
    lettera.imposta(u"citta"_s, Testi::inizialiMaiuscole(sessione.collegio.citta));
    lettera.imposta(u"tpresidente"_s, u"IL PRESIDENTE"_s);
    lettera.imposta(u"presidente"_s, firma(u"cd_matr_pres"_s));
    lettera.imposta(u"tsegretario"_s, u"IL SEGRETARIO"_s);
    lettera.imposta(u"segretario"_s, firma(u"cd_matr_seg"_s));
}

void scriviQuote(Lettera &lettera, const QString &anni, const std::vector<Record> &quote, Euro totale, Euro scaduto)
{
    lettera.imposta(u"data_pagamento"_s, u"ENTRO IL "_s);
    lettera.ImpostaFormField(u"anno_quota"_s, anni);
    lettera.imposta(u"anno_quota1"_s, u"ANNO "_s + anni);
    // Needs at least one due, which StampaSollecito has made sure of; the first is the one that
    // falls due last.
    lettera.imposta(u"data_scadenza"_s, testoData(quote.front().data(u"dt_scadenza")));
    lettera.ImpostaFormField(u"importo_quota"_s, quote.front().euro(u"ip_quotaEuro").conSimbolo());
    lettera.ImpostaFormField(u"tot_dovuto"_s, totale.conSimbolo());
    // Payments made ahead are taken off the overdue sum and can bring it to zero or below; the
    // full total is then shown instead. With 50 overdue and 20 not yet due, of which 80 was
    // already paid, scaduto is 50 - 80 = -30 and the letter says 70.
    lettera.ImpostaFormField(u"tot_scaduto"_s, (scaduto > Euro() ? scaduto : totale).conSimbolo());
}

} // namespace

// The office is pasted into the SQL as a column name, not bound as a value, so it must be a fixed
// name such as cd_matr_pres. The inner join yields no row when the column is empty or matches no
// member, hence the empty result. The final simplified() removes the spare blanks that a missing
// title leaves.
QString LeggiConsigliere(Database &db, const QString &carica)
{
    const auto riga = db.primaRiga(u"SELECT %2, r.ds_nome, r.ds_cognome FROM collegio_provinciale c "
                                   "JOIN ragioniere r ON r.cd_matr = c.%1"_s.arg(carica, sqlTitoloOnorifico(u"r")));
    return riga ? QVariant(riga->valori()).toStringList().join(u' ').simplified() : QString();
}

IndirizzoPostale LeggiRecapitoCorrispondenza(Database &db, const QString &classe, int chiave)
{
    auto indirizzo = IndirizzoPostale::di(db, classe, chiave);
    // With presso empty, Lettera::conPresso writes the street without a "c/o" line. Other classes,
    // and trainees who get their post elsewhere than at the Studio address, keep theirs.
    if (classe == u"P" && indirizzo.tipo == IndirizzoPostale::Studio)
        indirizzo.presso.clear();
    return indirizzo;
}

// The kind must be 1, 2 or 3, because it picks the template by position.
std::optional<Sollecito> StampaSollecito(const Sessione &sessione, const Record &moroso, int tipo)
{
    static const QStringList modelli{u"Sollecito quota.doc"_s, u"Ultimo Avviso.doc"_s,
                                     u"Provvedimento Disciplinare.doc"_s};
    static const QStringList giaStampato{u"Sollecito provvisorio gia' stampato in precedenza!"_s,
                                         u"Sollecito definitivo gia' stampato in precedenza!"_s,
                                         u"Sollecito con provvedimento disciplinare gia' stampato in precedenza!"_s};
    Database &db = sessione.db;
    const QString classe = moroso.testo(u"classe");
    const int chiave = moroso.intero(u"cd_matr");
    const Record persona = SelezionaMoroso(sessione.db, classe, chiave);
    const std::vector<Record> quote = quoteAperte(db, moroso, sessione.dialogo.oggi());
    if (quote.empty())
        return {};
    Euro totale, scaduto;
    int precedente = 0;
    std::vector<Record> anni;
    for (const Record &dovuta : quote) {
        totale += residuo(dovuta);
        // As the merged letter has it, what was paid ahead counts.
        scaduto += dovuta.vero(u"scaduta") ? residuo(dovuta) : -dovuta.euro(u"quota_pagataEuro");
        precedente = std::max(precedente, dovuta.intero(u"sollecito"));
        const QVariant anno = dovuta.valore(u"cd_ann_comp");
        // Two dues of one year give one row. For "2024-2026" with 2025 settled, the result is a
        // copy of the row for 2026 and one for 2024.
        if (std::ranges::none_of(anni, [&](const Record &riga) { return riga.valore(u"anni") == anno; }))
            anni.emplace_back(moroso).imposta(u"anni", anno);
    }
    Lettera lettera(sessione, modelli.at(tipo - 1));
    scriviDestinatario(lettera, persona, LeggiRecapitoCorrispondenza(db, classe, chiave));
    scriviEnte(lettera, sessione);
    scriviQuote(lettera, moroso.testo(u"anni"), quote, totale, scaduto);
    // When no due has had a reminder, precedente is 0 and value(-1) falls outside the list, which
    // gives an empty text instead of failing.
    return Sollecito{lettera, giaStampato.value(precedente - 1), anni};
}

} // namespace Quote
