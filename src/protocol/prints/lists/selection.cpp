/*
 * Turns what was asked for in a print into a SQL condition and the words that describe it.
 * filtroDi starts from the limits of the user and passes one FiltroStampa through the helpers,
 * which add to both halves together, so the order of the calls is the order of the subtitle.
 * Ranges of entries are worked out apart in filtroEstremi, because numbers restart each month
 * before a given year and run through the whole year from then on.
 */
#include "protocol/prints/lists/selection.h"

#include "core/setting_names.h"
#include "protocol/service/rights.h"
#include "protocol/service/visibility.h"

namespace Protocollo {

namespace {

using Numero = std::optional<int>;

QString testo(const Numero &numero)
{
    // A missing number becomes 0, which lets perMesi compose its texts before it knows which of
    // them it will use.
    return QString::number(numero.value_or(0));
}

// The entry's place in the register against a limit, as far as that is given: "(anno, mese) >= (?, ?)".
Condizione confronto(const QString &verso, const std::vector<std::pair<QString, Numero>> &parti)
{
    QStringList colonne;
    QVariantList valori;
    for (const auto &[colonna, valore] : parti) {
        // A part means nothing without the ones before it, so the first missing one ends the
        // comparison: year 2010 and number 5 without a month compare the year alone.
        if (!valore)
            break;
        colonne << colonna;
        valori << *valore;
    }
    // The database compares the columns from left to right, so month 4 number 1 comes after month
    // 3 number 900. Three values give "(?, ?, ?)". At least the first part must be given, or the
    // columns would be empty; the callers test for it.
    return {u"(%1) %2 (?%3)"_s.arg(colonne.join(u", "), verso, u", ?"_s.repeated(valori.size() - 1)), valori};
}

Condizione nellAnno(const QString &verso, const Estremo &estremo)
{
    return confronto(verso, {{u"mese"_s, estremo.mese}, {u"id_prot"_s, estremo.numero}});
}

void perNumeri(FiltroStampa &filtro, const Numero &primo, const Numero &ultimo, const QString &al)
{
    // Two missing numbers are equal as well, hence the test on the first one. With neither given
    // nothing is added. 10 and 20 become a BETWEEN that includes both.
    if (primo && primo == ultimo)
        filtro.aggiungi({u"id_prot = ?"_s, {*primo}}, u"prot. nr. "_s + testo(primo));
    else if (primo && ultimo)
        filtro.aggiungi({u"id_prot BETWEEN ? AND ?"_s, {*primo, *ultimo}},
                        u"dal prot. nr. "_s + testo(primo) + al + testo(ultimo));
    else if (primo)
        filtro.aggiungi({u"id_prot >= ?"_s, {*primo}}, u"dal prot. nr. "_s + testo(primo));
    else if (ultimo)
        filtro.aggiungi({u"id_prot <= ?"_s, {*ultimo}}, u"fino al prot. nr. "_s + testo(ultimo));
}

// Within one year that was numbered month by month.
void perMesi(FiltroStampa &filtro, const Estremo &primo, const Estremo &ultimo)
{
    // Inside a single month the numbers don't restart, so they can be compared by themselves.
    if (primo.mese && primo.mese == ultimo.mese) {
        filtro.aggiungi({u"mese = ?"_s, {*primo.mese}}, u"mese "_s + testo(primo.mese));
        return perNumeri(filtro, primo.numero, ultimo.numero, u" al prot. nr. "_s);
    }
    const QString dal = primo.numero ? u"dal mese %1 prot. nr. %2"_s.arg(testo(primo.mese), testo(primo.numero))
                                     : u"dal primo numero del mese "_s + testo(primo.mese);
    const QString al = ultimo.numero ? u"al mese %1 prot. nr. %2"_s.arg(testo(ultimo.mese), testo(ultimo.numero))
                                     : u"all'ultimo numero del mese "_s + testo(ultimo.mese);
    // Across months the number counts only together with its month: from month 3 number 5 to month
    // 4 number 20 gives (mese, id_prot) >= (3, 5) and (mese, id_prot) <= (4, 20). An end without a
    // number takes in its whole month.
    if (primo.mese && ultimo.mese)
        filtro.aggiungi(nellAnno(u">="_s, primo) + eAnche(nellAnno(u"<="_s, ultimo)), dal + u' ' + al);
    else if (primo.mese)
        filtro.aggiungi(nellAnno(u">="_s, primo), dal);
    else if (ultimo.mese)
        filtro.aggiungi(nellAnno(u"<="_s, ultimo), u"fino "_s + al);
}

// One end of a range over several years.
struct Limite
{
    // The SQL operator; the three texts after it word the same limit.
    QString verso;
    // Goes before the number, when there is one.
    QString colNumero;
    // Replaces colNumero and the number when none is given.
    QString senzaNumero;
    // Joins senzaNumero to the year where numbering is yearly.
    QString dellAnnoUnico;

    // The year must be given, as confronto needs its first part; filtroEstremi checks it before
    // calling.
    void applica(FiltroStampa &filtro, const Estremo &estremo, bool mensile) const
    {
        const auto &[anno, mese, numero] = estremo;
        const QString inizio = numero ? colNumero + testo(numero) : senzaNumero;
        // With yearly numbering the month is left out of the comparison. The lower limit 2015 with
        // number 12 gives (anno, id_prot) >= (2015, 12) and "dal prot. nr. 12 anno 2015".
        if (!mensile)
            filtro.aggiungi(confronto(verso, {{u"anno"_s, anno}, {u"id_prot"_s, numero}}),
                            inizio + (numero ? u" anno "_s : dellAnnoUnico) + testo(anno));
        else
            filtro.aggiungi(confronto(verso, {{u"anno"_s, anno}, {u"mese"_s, mese}, {u"id_prot"_s, numero}}),
                            (mese ? inizio + u" del mese %1 anno "_s.arg(*mese) : senzaNumero + u" dell'anno "_s)
                                + testo(anno));
    }
};

const Limite inferiore{u">="_s, u"dal prot. nr. "_s, u"dal primo protocollo"_s, u" dell'anno "_s};
const Limite superiore{u"<="_s, u"fino al prot. nr. "_s, u"fino all'ultimo protocollo"_s, u" dell' anno "_s};

void perVerso(FiltroStampa &filtro, const QString &tipo)
{
    // INT passes through without a condition: filtroDi names that register itself, and its tipo is
    // a constant that conLeParti adds to the selected columns.
    if (tipo.isEmpty())
        filtro.descrizione << u"Protocollo Ingresso e Uscita"_s;
    else if (tipo != u"INT")
        filtro.aggiungi({u"tipo = ?"_s, {tipo}}, tipo == u"IN" ? u"Solo Prot. Ingresso"_s : u"Solo Prot. Uscita"_s);
}

void perDate(FiltroStampa &filtro, QDate dal, QDate al)
{
    if (!dal.isValid() && !al.isValid())
        return;
    // At least one date is valid here, so a missing end means that the other one is there.
    filtro.aggiungi(traDate(u"dt_protocollo"_s, dal, al), !al.isValid() ? u"dal "_s + testoData(dal)
                                                          : !dal.isValid()
                                                              ? u"fino al "_s + testoData(al)
                                                              : u"dal %1 al %2"_s.arg(testoData(dal), testoData(al)));
}

void perTesti(FiltroStampa &filtro, const SelezioneStampa &selezione)
{
    if (!selezione.riferimento.isEmpty())
        filtro.aggiungi(iniziaCon(u"riferimento"_s, selezione.riferimento),
                        u"nr. riferimento= "_s + selezione.riferimento);
    if (!selezione.archivio.isEmpty())
        filtro.aggiungi(iniziaCon(u"archivio"_s, selezione.archivio), u"archivio= "_s + selezione.archivio);
    if (!selezione.parola.isEmpty())
        filtro.aggiungi(
            contiene(u"note"_s, selezione.parola),
            (selezione.tipo == u"INT" ? u"oggetto contente la parola '%1'"_s : u"oggetto contenente la parola '%1'"_s)
                .arg(selezione.parola));
}

// Who only sees his workflows can choose only among their topics.
void perArgomenti(FiltroStampa &filtro, const Sessione &sessione, const SelezioneStampa &selezione)
{
    if (selezione.argomenti.isEmpty())
        return;
    // The plus sign leaves the value as it is, but keeps SQLite from using an index on the column
    // for this test.
    Condizione scelti = traValori(u"+prot_contenuti.id"_s, selezione.argomenti);
    QStringList nomi;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT descr FROM prot_contenuti WHERE %1 ORDER BY descr"_s.arg(scelti.testo), scelti.valori))
        nomi << riga.testo(0);
    // Added after the names are read, so the subtitle names the chosen topics as they are, while
    // the entries are held to the user's workflows.
    if (soloPropriWorkflow(sessione))
        scelti += eAnche(WhereWorkflow(sessione));
    filtro.aggiungi(conArgomento({.tipo = selezione.tipo}, scelti), u"Argomenti: "_s + nomi.join(u", "));
}

// A number says nothing without its year: that of the day beside it, unless one is typed.
Estremo conAnno(Estremo estremo, QDate giorno, const QString &campo)
{
    if (!estremo.anno && (estremo.numero || estremo.mese)) {
        // Must come before the year is taken, since an invalid date has year 0. Number 12 beside a
        // day in May 2015 becomes number 12 of 2015; an end with no number and no month stays
        // without a year and sets no limit.
        esigi(giorno.isValid(), u"Occorre indicare l'anno dei protocolli!"_s, campo);
        estremo.anno = giorno.year();
    }
    return estremo;
}

} // namespace

void FiltroStampa::aggiungi(const Condizione &condizione, const QString &testo)
{
    // The condition is joined with eAnche here, so callers pass it bare. Adding both halves in one
    // place keeps the subtitle in step with the rows.
    dove += eAnche(condizione);
    descrizione << testo;
}

FiltroStampa filtroEstremi(const Estremo &primo, const Estremo &ultimo, int annoNumerazioneUnica)
{
    FiltroStampa filtro;
    // A missing first year counts as monthly, so that the last year alone decides how the upper
    // limit is compared.
    const bool primoMensile = !primo.anno || *primo.anno < annoNumerazioneUnica;
    // Within one year the year is a plain equality, and what is left to compare is months or
    // numbers.
    if (primo.anno && primo.anno == ultimo.anno) {
        filtro.aggiungi({u"anno = ?"_s, {*primo.anno}}, u"Anno "_s + testo(primo.anno));
        primoMensile ? perMesi(filtro, primo, ultimo) : perNumeri(filtro, primo.numero, ultimo.numero, u" al nr. "_s);
        return filtro;
    }
    if (primo.anno)
        inferiore.applica(filtro, primo, primoMensile);
    // The upper limit uses months only if both ends lie before the change. With the change in
    // 2011, a range from 2009 to 2013 compares year, month and number below, but year and number
    // above.
    if (ultimo.anno)
        superiore.applica(filtro, ultimo, primoMensile && *ultimo.anno < annoNumerazioneUnica);
    return filtro;
}

FiltroStampa filtroDi(const Sessione &sessione, const SelezioneStampa &selezione)
{
    const Chiave registro{.tipo = selezione.tipo};
    // The user's limits come first and add no words by themselves; the lines below add them where
    // needed.
    FiltroStampa filtro{limitiDi(sessione, registro)}; // his own list: no entry that he was only notified of
    if (registro.interno())
        filtro.descrizione << u"Protocollo Interno"_s;
    if (SoloProtocolliPropri(sessione))
        filtro.descrizione << u"Operatore: "_s + sessione.utente.codice;
    perVerso(filtro, selezione.tipo);
    perDate(filtro, selezione.dal, selezione.al);
    const FiltroStampa estremi = filtroEstremi(conAnno(selezione.primo, selezione.dal, u"mskAnnoProtDal"_s),
                                               conAnno(selezione.ultimo, selezione.al, u"mskAnnoProtAl"_s),
                                               sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica));
    // This condition was already joined piece by piece in aggiungi, so it is appended as it
    // stands.
    filtro.dove += estremi.dove;
    filtro.descrizione += estremi.descrizione;
    perTesti(filtro, selezione);
    if (!selezione.idUo.isNull())
        filtro.aggiungi({u"id_uo = ?"_s, {selezione.idUo}},
                        u"Unità Organizzativa '%1'"_s.arg(LeggiIdUO(sessione.db, selezione.idUo)));
    perArgomenti(filtro, sessione, selezione);

    static const QMap<QString, QString> soltanto{{u"C"_s, u"solo Corrispondente"_s},
                                                 {u"A"_s, u"solo Professionista"_s},
                                                 {u"L"_s, u"solo Lista"_s},
                                                 {u"P"_s, u"solo Praticante"_s}};
    // Words only: the condition on the party is made by dellaParte, because it needs the joined
    // members. A letter without a key adds nothing to the subtitle.
    if (selezione.parte.id != 0 && soltanto.contains(selezione.parte.tipo))
        filtro.descrizione << soltanto[selezione.parte.tipo];
    return filtro;
}

} // namespace Protocollo
