/*
 * Works out what may be published about a member on a given day. scheda leads: it reads the mode
 * from the settings, takes the suspensions from his Storia by way of sospensioni and the other
 * measures from the table disciplinare, and has riga write the lines. durata knows how long a type
 * is published, and finePubblicazione adds that to a start date. cambiate compares the results of
 * scheda for two days.
 */
#include "registers/common/status/discipline.h"

#include "core/setting_names.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/status/history.h"

namespace {

using namespace Disciplina;

// Indexed by Tipo, so the order must match that enum. The names also serve as tags in the setting
// that durata reads; a renamed one would no longer find its period there.
const QStringList nomi{
    u""_s, u"Archiviazione"_s, u"Avvertimento"_s, u"Censura"_s, u"Sospensione"_s, u"Cancellazione"_s, u"Radiazione"_s};

struct Durata
{
    // Zero means that the type has no period.
    int quanti = 0;
    QChar unita = u'a'; // a years, m months, g days
};

Durata durata(const Sessione &sessione, int tipo)
{
    const Edizione &edizione = sessione.edizione;
    if (edizione.e({u"NEBROVA"})) {
        static const std::map<int, Durata> nebrova{
            {Avvertimento, {6, u'm'}}, {Censura, {1}}, {Sospensione, {2}}, {Radiazione, {5}}};
        const auto predefinita = nebrova.find(tipo);
        // A type without a default has no period, even if the setting names one.
        if (predefinita == nebrova.end())
            return {};
        // "<Censura>a2": the office's own periods
        const auto voce = sessione.impostazioni.LeggiByNome(Impostazioni::TipiProvvedimento.nome.toString());
        const auto propria = voce && !voce->Valore.isEmpty() ? Testi::leggiTag(voce->dati, nomi[tipo]) : std::nullopt;
        if (!propria || propria->isEmpty())
            return predefinita->second;
        // "a2" gives two years and "M6" six months; y is taken for a. Where no number follows the
        // letter, toInt gives 0, and so no period.
        const QChar unita = propria->front().toLower();
        return {QStringView(*propria).mid(1).trimmed().toInt(), unita == u'y' ? u'a' : unita};
    }
    if (tipo == Radiazione)
        return {edizione.e({u"DORVALIS", u"MERIDANT"}) ? 6 : 0};
    // The unit stays at its default, years: two for a censure, three for a suspension, none for
    // the rest.
    return {tipo == Censura ? 2 : tipo == Sospensione ? 3 : 0};
}

// What PubblicazioneDisciplina stands for.
enum Pubblicazione {
    // The number in the setting is compared with these directly, so their order must stay.
    Niente,
    Tutto,
    SoloScelti,
    SospesiInCorso,
    TuttoFinoAlTermine,
    SoloSospesiInCorso,
    TuttoSenzaNote
};

QString riga(const Periodo &periodo)
{
    // A suspension decided without end that something else has ended has an al, too, and reads as
    // one of fixed length.
    const QDate al = periodo.al();
    return (al.isValid() ? u"Sospeso a tempo determinato dal "_s : u"Sospeso a tempo indeterminato dal "_s)
           + testoData(periodo.dal) + (al.isValid() ? u" al "_s + testoData(al) : QString()) + u"\r\n"_s;
}

// The line of one measure; empty when it isn't published. Missing data are reported.
QString riga(const Sessione &sessione, const Record &misura, int modo, const QString &nome)
{
    const int tipo = misura.intero(u"tipo_provvedimento");
    const QDate chiusura = misura.data(u"dt_chiusura");
    // Gives back the empty line, so that a caller can report and leave the measure out in one
    // statement. Without a name it stays silent, which cambiate relies on.
    const auto manca = [&](const QString &testo) {
        if (!nome.isEmpty())
            sessione.dialogo.mostra(testo + nome, Icona::Errore);
        return QString();
    };
    if (modo == SoloScelti && !misura.vero(u"fl_pubblicazione"))
        return {};
    if (tipo == Nessuno && !chiusura.isValid())
        return {}; // still open
    if (tipo != Sospensione && !chiusura.isValid())
        return manca(u"Data di chiusura del procedimento disciplinare non indicata per "_s);
    const QString testo = nomi.value(tipo) + u" del "_s + testoData(chiusura) + u"\r\n"_s;
    // Outside SoloScelti a suspension gets no line here, because scheda has already written it
    // from the member's events.
    if (modo != SoloScelti)
        return tipo == Avvertimento || tipo == Censura || tipo == Radiazione ? testo : QString();

    if (tipo == Nessuno)
        return manca(u"Tipo del procedimento disciplinare non indicato per "_s);
    if (tipo == Archiviazione)
        return manca(u"Tipo del procedimento disciplinare non pubblicabile per "_s);
    if (tipo != Sospensione)
        return testo;
    // A chosen suspension is published in the words typed for it, not in a composed line.
    const QString provvedimento = misura.testo(u"Provvedimento").trimmed();
    if (provvedimento.isEmpty())
        return manca(u"Occorre indicare il provvedimento da pubblicare per la sospensione a carico di "_s);
    return provvedimento + u"\r\n"_s;
}

} // namespace

std::vector<VoceLista> Disciplina::tipi()
{
    std::vector<VoceLista> voci;
    // The size before the insertion is the code, so the first name gets 0 and the codes equal
    // Tipo.
    for (const QString &nome : nomi)
        voci.push_back({nome, int(voci.size())});
    return voci;
}

QDate Disciplina::finePubblicazione(const Sessione &sessione, int tipo, QDate inizio)
{
    const auto [quanti, unita] = durata(sessione, tipo);
    if (quanti == 0)
        return {};
    if (unita == u'g')
        return inizio.addDays(quanti);
    // Qt moves a day that doesn't exist to the last of its month: 31/08/2024 and six months give
    // 28/02/2025.
    return unita == u'm' ? inizio.addMonths(quanti) : inizio.addYears(quanti);
}

QString Disciplina::durataPubblicazione(const Sessione &sessione, int tipo)
{
    const auto [quanti, unita] = durata(sessione, tipo);
    return QString::number(quanti) + (unita == u'g' ? u" giorni"_s : unita == u'm' ? u" mesi"_s : u" anni"_s);
}

std::vector<Disciplina::Periodo> Disciplina::sospensioni(const Sessione &sessione, int cdMatr, QDate giorno)
{
    // The suspensions point to events inside this object, so it needs a name and must live through
    // the loop.
    const Storia storia = Storia::di(sessione, cdMatr);
    std::vector<Periodo> periodi;
    for (const Storia::Sospensione &sospensione : storia.sospensioni()) {
        const auto &[evento, ripresa, sostituita] = sospensione;
        const bool inCorso = sospensione.inCorso(giorno);
        // If the suspension was to begin on 10 March and its revocation counts from 1 March,
        // ripresa lies before the start and it is dropped, unless it is in course.
        if (!inCorso
            && ((sostituita.isValid() && sostituita <= giorno) || (ripresa.isValid() && ripresa < evento->data)))
            continue; // its dates were changed, or it never began
        periodi.push_back({.dal = evento->data,
                           .fine = evento->fine,
                           .ripresa = ripresa,
                           .finePubblicazione = finePubblicazione(sessione, Sospensione, evento->data),
                           .inCorso = inCorso});
    }
    return periodi;
}

Disciplina::Scheda Disciplina::scheda(const Sessione &sessione, int cdMatr, const QString &nome, QDate giorno)
{
    const int modo = sessione.impostazioni(Impostazioni::PubblicazioneDisciplina);
    Scheda scheda;
    if (modo == Niente)
        return scheda;
    // With SoloScelti the suspensions come from disciplinare like the other measures, so the
    // events are not read.
    if (modo != SoloScelti) {
        const bool soloInCorso = modo == SospesiInCorso || modo == SoloSospesiInCorso;
        for (const Periodo &periodo : sospensioni(sessione, cdMatr, giorno)) {
            if (periodo.inCorso)
                scheda.sospensioni += riga(periodo);
            // A suspension that is over stays in testo through the last day of its period: begun
            // on 10/05/2022 with three years, it still shows on 10/05/2025. Without a period
            // finePubblicazione is invalid, which compares as earlier than any day, so it goes at
            // once.
            if (periodo.inCorso || (!soloInCorso && periodo.dal <= giorno && periodo.finePubblicazione >= giorno))
                scheda.testo += riga(periodo);
        }
    }
    if (modo == SoloSospesiInCorso)
        return scheda;

    const bool finoAlTermine = modo == TuttoFinoAlTermine || sessione.impostazioni(Impostazioni::DataFinePubblicazione);
    for (const Record &misura :
         sessione.db.tutte(u"SELECT * FROM disciplinare WHERE cd_matr = ? ORDER BY dt_chiusura"_s, cdMatr)) {
        const QDate fine = misura.data(u"dt_fine_pub");
        // An invalid closing date compares as earlier than the day, so an open measure passes here
        // and riga decides about it. The last day of publication still counts.
        if (misura.data(u"dt_chiusura") > giorno || (finoAlTermine && fine.isValid() && fine < giorno))
            continue;
        const QString testo = riga(sessione, misura, modo, nome);
        scheda.testo += testo;
        // In this mode the measures stand in testo alone.
        if (modo != TuttoSenzaNote)
            scheda.provvedimenti += testo;
    }
    return scheda;
}

QVariantList Disciplina::cambiate(const Sessione &sessione, QDate prima, QDate dopo)
{
    QVariantList chi;
    if (sessione.impostazioni(Impostazioni::PubblicazioneDisciplina) == Niente)
        return chi;
    // UNION drops duplicates, so a member with both a measure and a suspension is compared once.
    for (const Record &membro :
         sessione.db.tutte(u"SELECT cd_matr FROM disciplinare UNION "
                           "SELECT cd_matr FROM status_ragioniere WHERE cd_mot_evento = 'SO'"_s)) {
        const int cdMatr = membro.intero(0);
        if (scheda(sessione, cdMatr, {}, prima) != scheda(sessione, cdMatr, {}, dopo))
            chi << cdMatr;
    }
    return chi;
}
