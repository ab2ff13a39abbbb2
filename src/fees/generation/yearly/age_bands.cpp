/*
 * Generates a year's dues with an amount set by the member's date of birth, or by his being in a
 * list of new parents that the user picks. The parameters are checked first, then the user
 * confirms the bands, the suspended members, the list of parents and the publication. Only then
 * does calcola() build the dues in memory, and emetti() issues them together. A summary by band
 * closes the run. The bands and their amounts come from fasciaDi() and importoDi(), which
 * quotaPerEta() shares for a single date of birth.
 */
#include "fees/generation/yearly/age_bands.h"

#include "fees/generation/yearly/payers.h"
#include "platform/values/format.h"
#include "registers/common/status/history.h"

namespace Quote {

namespace {

// The values are indexes into canali, the amounts of importoDi() and the counts of Conto.
// NeoGenitori must stay last, because genitoriPerEta has places only for the three age bands.
enum Fascia { Junior, Senior, SeniorUltra, NeoGenitori };

const std::array<QString, 4> canali{u"CR"_s, u"C1"_s, u"CS"_s, u"NM"_s};
// 40.00 euros, the same each year: the only amount that isn't read from the parameters, which is
// why verifica() doesn't look at it.
constexpr Euro quotaNeoGenitori = Euro::daCentesimi(4000);

// Here the senior date is the first day of birth of the middle band.
Fascia fasciaDi(const ParametriQuota &parametri, QDate nascita)
{
    // Both limits belong to the younger band. With limits of 1 January 1990 and 1 January 1955,
    // someone born on the first date is Junior and a day earlier Senior; born on the second he is
    // Senior and a day earlier SeniorUltra. The junior date has to be the later one, as it is
    // tried first.
    return nascita >= parametri.nuovi.nascita ? Junior : nascita >= parametri.senior.nascita ? Senior : SeniorUltra;
}

Euro importoDi(const ParametriQuota &parametri, Fascia fascia)
{
    // In the order of Fascia. The plain amount of the parameters goes to the oldest band here, and
    // the senior amount to the middle one.
    return std::array{parametri.nuovi.importo, parametri.senior.importo, parametri.importo, quotaNeoGenitori}[fascia];
}

void verifica(const ParametriQuota &parametri)
{
    // Runs before the question on the bands, which works out ages from these dates and would show
    // nonsense without them.
    const QString frase = u"Attenzione, %1 nella tabella parametri quote (tb_quote)!"_s;
    esigi(parametri.nuovi.nascita.isValid(), frase.arg(u"manca la data di nascita per Quota ridotta under 35"));
    esigi(parametri.senior.nascita.isValid(),
          frase.arg(u"manca la data di nascita per Quota iscritti da 36 a 70 anni"));
    for (const Fascia fascia : {Junior, Senior, SeniorUltra})
        esigi(importoDi(parametri, fascia) != Euro(),
              frase.arg(u"mancano importi quote (normale/ridotta/ridotta <= 35 anni)"));
}

QString domandaFasce(const ParametriQuota &parametri)
{
    // For 2024 with limits of 1 January 1989 and 1 January 1954, the text gives Junior up to 35,
    // as 2024 - 1989, and Senior ultra from 71, as 2024 - 1954 + 1, born up to 31 December 1953.
    // These are the ages reached in the course of the year.
    const int anno = parametri.ambito.anno;
    const QDate junior = parametri.nuovi.nascita;
    const QDate senior = parametri.senior.nascita;
    const auto quota = [&](Fascia fascia) { return u" Quota: "_s + importoDi(parametri, fascia).conSimbolo() + u'\n'; };
    return u"[Junior] <=%1 Da data nascita: "_s.arg(anno - junior.year()) + testoData(junior) + quota(Junior)
           + u"[Senior] Da data nascita: "_s + testoData(senior) + quota(Senior)
           + u"[Senior ultra] >=%1 Fino a data nascita: "_s.arg(anno - senior.year() + 1)
           + testoData(senior.addDays(-1)) + quota(SeniorUltra) + u"Confermi la generazione quote?"_s;
}

// The registered, and the suspended whose suspension has an end; each with his state.
QMap<int, QString> iscritti(const Sessione &sessione, const Emissione &emissione)
{
    const QDate giorno = giornoDelleQuote(sessione, emissione.parametri.ambito.anno);
    QMap<int, QString> trovati;
    for (const Storia &storia : Storia::tutte(sessione)) {
        const Storia::Posizione posizione = storia.posizione(false, giorno);
        // The event is looked at only for a suspended member, and its end must be a valid date.
        // Without the run's option for the suspended none of them gets in.
        const bool sospeso = emissione.sospesi && posizione.stato == u"SO" && posizione.evento->fine.isValid();
        if (posizione.stato == u"IS" || sospeso)
            trovati[storia.cdMatr()] = posizione.stato;
    }
    return trovati;
}

// The user gets to read this text, so the year stands in it.
QString selezione(const Emissione &emissione, const QString &dove = {})
{
    // Members registered within the year stay out: for 2024, one of 31 December 2023 is in and one
    // of 1 January 2024 is not. The extra condition is put after the others, so it must begin with
    // AND.
    const int anno = emissione.parametri.ambito.anno;
    return u"SELECT cd_matr, ds_cognome, ds_nome, nr_collegio, dt_nascita FROM ragioniere WHERE dt_iscrizione < "
           "'%1-01-01' AND %2%3 ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s.arg(QString::number(anno),
                                                                                              sqlVivi(anno), dove);
}

QString selezioneSospesi(const Sessione &sessione, const Emissione &emissione)
{
    // This query is only shown in the confirmation. calcola() chooses the suspended through
    // iscritti() instead, by the same states.
    QStringList chiavi;
    for (const int sospeso : iscritti(sessione, emissione).keys(u"SO"_s))
        chiavi << QString::number(sospeso);
    return selezione(emissione, u" AND cd_matr IN (%1)"_s.arg(chiavi.join(u", "_s)));
}

std::optional<QSet<int>> scegliNeoGenitori(const Sessione &sessione, int anno)
{
    // An empty or cancelled answer gives no value, and the generation stops. A confirmed list
    // without members gives an empty set, and the generation goes on with no new parents.
    const QString domanda = u"[Campo vuoto per uscire da Generazione]\nScelta Codice NeoGenitori: Anno %1"_s.arg(anno);
    for (;;) {
        const QString risposta = sessione.dialogo.chiediTesto(domanda, u"Codice NeoGenitori"_s).value_or(QString());
        if (risposta.isEmpty())
            return std::nullopt;
        bool numero = false;
        const int codice = risposta.toInt(&numero);
        const auto lista = sessione.db.primaRiga(
            u"SELECT descr FROM tb_altri_dati WHERE tipo = 'IF' AND cd_base = 4 AND cd_dettaglio = ?"_s, codice);
        // A text that isn't a number becomes code 0 in the query, so the conversion is checked as
        // well as the row. A wrong code or a refusal brings the question back.
        if (!numero || !lista
            || !sessione.dialogo.conferma(u"Confermi la tabella %1 per Quote NeoGenitori? "_s.arg(lista->testo(0))))
            continue;
        QSet<int> genitori;
        for (const Riga &riga : sessione.db.righe(
                 u"SELECT cd_matr FROM altri_dati WHERE tipo = 'IF' AND cd_base = 4 AND cd_dettaglio = ?"_s, codice))
            genitori << riga.intero(0);
        return genitori;
    }
}

struct Conto
{
    std::vector<Dovuta> dovute;
    // quanti counts each due once, by the band that is charged. genitoriPerEta counts the new
    // parents again, by the band their age would have given.
    std::array<int, 4> quanti{};
    std::array<int, 3> genitoriPerEta{};
    QStringList sospesi;
};

Conto calcola(const Sessione &sessione, const Emissione &emissione, const QSet<int> &genitori)
{
    const ParametriQuota &parametri = emissione.parametri;
    const QDate oggi = sessione.dialogo.oggi();
    const QMap<int, QString> stati = iscritti(sessione, emissione);
    Conto conto;
    for (const Riga &riga : sessione.db.righe(selezione(emissione))) {
        // A member whom iscritti() hasn't found has no state, and gets no due.
        const QString stato = stati.value(riga.intero(u"cd_matr"));
        if (stato.isEmpty())
            continue;
        const QString nome = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome");
        const QDate nascita = riga.data(u"dt_nascita");
        // One missing date of birth stops the whole run. Nothing has been issued by then, since
        // emetti() comes after this function.
        if (!nascita.isValid())
            throw Rifiuto(u"Attenzione, Data nascita errata o mancante per il professionista %1\n"
                          "Elaborazione interrotta!"_s.arg(nome));
        Fascia fascia = fasciaDi(parametri, nascita);
        // exchange() returns the age band and puts NeoGenitori in its place. A Junior parent thus
        // adds one to genitoriPerEta[0] and, in the next line, one to quanti[3], and pays the
        // parents' amount.
        if (genitori.contains(riga.intero(u"cd_matr")))
            ++conto.genitoriPerEta[std::exchange(fascia, NeoGenitori)];
        ++conto.quanti[fascia];
        // Each name brings its own line break, so the summary joins them with nothing between, and
        // an empty list adds no line.
        if (stato == u"SO")
            conto.sospesi << u'\n' + nome + u' ' + riga.testo(u"nr_collegio");
        conto.dovute.push_back({.cdMatr = riga.intero(u"cd_matr"),
                                .anno = parametri.ambito.anno,
                                .tipo = parametri.tipo,
                                .importo = importoDi(parametri, fascia),
                                .creazione = oggi,
                                .tipoPagamento = u"cm"_s,
                                .tipoVersamento = canali[fascia],
                                .causale = emissione.causale});
    }
    return conto;
}

QString riepilogo(const ParametriQuota &parametri, const Conto &conto)
{
    const std::pair<Fascia, QStringView> voci[]{{Senior, u"Quote normali"},
                                                {Junior, u"Quote ridotte (Under 35)"},
                                                {NeoGenitori, u"Quote neogenitori"},
                                                {SeniorUltra, u"Quote ridotte (>= 70 anni)"}};
    QStringList righe;
    Euro totale;
    for (const auto &[fascia, nome] : voci) {
        // The sum is worked out from the count, so 3 new parents make 120.00. All four bands are
        // listed, so their counts add up to the number of dues.
        const Euro somma = importoDi(parametri, fascia) * conto.quanti[fascia];
        righe << u"%1 = %2 %3"_s.arg(nome).arg(conto.quanti[fascia]).arg(somma.conSimbolo());
        totale += somma;
    }
    const auto [junior, senior, ultra] = conto.genitoriPerEta;
    righe << u"Totale = %1 %2"_s.arg(conto.dovute.size()).arg(totale.conSimbolo())
          << u"Sospesi = %1"_s.arg(conto.sospesi.size()) + conto.sospesi.join(QString())
          << u"NeoGenitori - Junior %1 Senior %2 SeniorUltra %3"_s.arg(junior).arg(senior).arg(ultra);
    return righe.join(u'\n');
}

} // namespace

bool perFasceDiEta(const Sessione &sessione, Soggetti soggetti)
{
    // This iscritti() takes a register and is another function than the one above, which gathers
    // the members.
    return iscritti(soggetti) && sessione.collegio.codiceCliente == u"QZA-04";
}

Euro quotaPerEta(const ParametriQuota &parametri, QDate nascita)
{
    // Age alone decides here, so the new parents' amount can't come out.
    return importoDi(parametri, fasciaDi(parametri, nascita));
}

bool genera_quote_QZA_04(const Sessione &sessione, const Emissione &emissione)
{
    Dialogo &dialogo = sessione.dialogo;
    const ParametriQuota &parametri = emissione.parametri;
    const QString anno = QString::number(parametri.ambito.anno);
    // The checks and questions stand before the calculation, so a false result means that the user
    // withdrew and no due was issued.
    verifica(parametri);
    if (!dialogo.conferma(domandaFasce(parametri)))
        return false;
    if (emissione.sospesi
        && !dialogo.conferma(
            u"Attenzione, i sospesi a tempo determinato sono quelli, attualmente sospesi, che non "
            "hanno mai avuto sospensioni a tempo indeterminato (non controlla che siano revocate, ma "
            "solo che non siano inserite!):\n\n%1\n\nConfermi?"_s.arg(selezioneSospesi(sessione, emissione))))
        return false;
    esigi(!sessione.db.esiste(u"SELECT 1 FROM quote_dovute WHERE cd_ann_comp = ? AND dt_creazione = ?"_s, anno,
                              dialogo.oggi()),
          u"Esistono già le quote per il "_s + anno);
    const auto genitori = scegliNeoGenitori(sessione, parametri.ambito.anno);
    if (!genitori)
        return false;
    const bool pubblica =
        dialogo.confermaConNo(u"Attenzione, vuoi pubblicare tutti i professionisti coinvolti nella generazione quote? "
                              "(fl_web = 1)\nRispondere No per pubblicazione posticipata delle quote"_s);

    const Conto conto = calcola(sessione, emissione, *genitori);
    Emissione inUnaRata = emissione;
    // Works on a copy that keeps only the first due date, so each due is issued in one instalment.
    // resize() would add a blank date to an empty list, so the run has to bring at least one.
    inUnaRata.scadenze.resize(1);
    emetti(sessione, inUnaRata, conto.dovute, pubblica);
    // Shown only after emetti() has returned, so it doesn't report dues whose issue has failed.
    dialogo.mostra(riepilogo(parametri, conto));
    return true;
}

} // namespace Quote
