/*
 * Invents what happens in an office on each day, as deeds with a date, a kind, a person and
 * further values. giorno makes the day's list, partly from fixed dates and partly by chance, and
 * leaves the choice of many deeds to iscritto, praticante, soldi, posta and altri. These look in
 * the office's notebook for somebody to whom the deed can apply, and return nothing when there is
 * nobody. disturba can then add to a deed that another desk works meanwhile or that one of its
 * writes fails.
 */
#include "calendar.h"

namespace Anni {

namespace {

// Nothing when there is nobody to do it with.
std::optional<Fatto> fatto(QDate oggi, QStringView cosa, const Persona *chi, const QMap<QString, QString> &con = {})
{
    // The values in con have been worked out by the caller before this test, so numero() is called
    // even for a deed that is then dropped.
    if (!chi)
        return {};
    return Fatto{oggi, cosa.toString(), chi->sigla, con};
}

} // namespace

// One throw from 0 to 99 is held against rising limits, so a deed's share is the distance from the
// limit before: suspend has 12 in 100, from 45 to 56. To change one share, all later limits have
// to move. A branch that finds nobody returns nothing and does not try the next.
std::optional<Fatto> Calendario::iscritto(QDate oggi)
{
    // Leaves out whoever has an application pending, so that no second one is made before the
    // first is decided or withdrawn.
    const auto presente = [&](const Persona &una) {
        return una.iscritto() && una.domanda.isEmpty() && una.attivo(oggi);
    };
    const int attivi = int(m_ufficio.taccuino.tutte(presente).size());
    const int tiro = aCaso(100);
    // With fewer than 25 active members every call is an application, which fills an empty
    // register before anything else happens to it.
    if (attivi < 25 || tiro < 15) {
        QMap<QString, QString> con{{u"n"_s, numero()}};
        if (m_ufficio.usa(u"second") && percento(40))
            con[u"register"_s] = u"2"_s;
        if (percento(10))
            con[u"special"_s] = u"1"_s;
        if (percento(15))
            con[u"why"_s] = u"TR"_s;
        // Looks for a trainee who has passed and whose tax code no member has yet. The one taken
        // last is skipped by name, because that person counts as free until the notebook shows the
        // new member.
        if (const Persona *promosso = chiunque([&](const Persona &una) {
                return una.promosso && una.sigla != m_ultimoPromosso
                       && std::ranges::none_of(m_ufficio.taccuino.persone, [&](const auto &altra) {
                              return altra.second.iscritto() && altra.second.codiceFiscale == una.codiceFiscale;
                          });
            }))
            con[u"was"_s] = m_ultimoPromosso = promosso->sigla;
        return Fatto{oggi, u"apply"_s, u"M%1"_s.arg(++m_iscritti), con};
    }
    if (tiro < 25)
        return fatto(
            oggi, u"leave", chiunque(presente),
            {{u"n"_s, numero()}, {u"why"_s, QStringList{u"RI"_s, u"RI"_s, u"DE"_s, u"TR"_s, u"RA"_s}[aCaso(5)]}});
    // Only somebody who has been through at least one change, is no longer active and has not died
    // can come back.
    if (tiro < 35)
        return fatto(oggi, u"return", chiunque([&](const Persona &una) {
                         return una.iscritto() && una.domanda.isEmpty() && !una.svolte.empty() && !una.attivo(oggi)
                                && !una.morto;
                     }),
                     {{u"n"_s, numero()}, {u"special"_s, percento(15) ? u"1"_s : u"0"_s}});
    if (tiro < 45)
        return fatto(oggi, u"pass", chiunque(presente), {{u"n"_s, numero()}});
    if (tiro < 57) {
        QMap<QString, QString> con{{u"n"_s, numero()}};
        if (percento(60))
            con[u"until"_s] = iso(oggi.addDays(10 + aCaso(200)));
        if (m_ufficio.usa(u"ahead") && percento(50)) {
            // The end is drawn anew from the later start. The first draw could lie before it: a
            // start in 40 days and an end in 10.
            const QDate da = oggi.addDays(1 + aCaso(40));
            con[u"from"_s] = iso(da);
            if (con.contains(u"until"_s))
                con[u"until"_s] = iso(da.addDays(aCaso(120)));
        }
        return fatto(oggi, u"suspend", chiunque([&](const Persona &una) {
                         return presente(una) && una.stato(una.presente(true, oggi), oggi) == u"IS";
                     }),
                     con);
    }
    if (tiro < 66)
        return fatto(oggi, u"resume", chiunque([&](const Persona &una) {
                         return una.iscritto() && (una.stato(false, oggi) == u"SO" || una.stato(true, oggi) == u"SO");
                     }),
                     {{u"n"_s, numero()}});
    // Only the last change can be undone, and only while it is less than 60 days old: 59 days will
    // do, 60 will not.
    if (tiro < 72)
        return fatto(oggi, u"undo", chiunque([&](const Persona &una) {
                         return una.iscritto() && !una.svolte.empty() && una.svolte.back().deciso.daysTo(oggi) < 60;
                     }));
    if (tiro < 75)
        return fatto(oggi, u"undo-suspension", chiunque([&](const Persona &una) {
                         return una.iscritto() && !una.svolte.empty()
                                && (una.svolte.back().tipo == Svolta::Sospeso
                                    || una.svolte.back().tipo == Svolta::Riprende)
                                && una.svolte.back().deciso.daysTo(oggi) < 60;
                     }));
    // The reverse of presente: here an application must be pending.
    if (tiro < 80)
        return fatto(oggi, u"withdraw",
                     chiunque([](const Persona &una) { return una.iscritto() && !una.domanda.isEmpty(); }));
    if (tiro < 83)
        return fatto(oggi, u"pec", chiunque(presente), {{u"to"_s, u"m%1@pec.it"_s.arg(aCaso(1000))}});
    if (tiro < 86)
        return fatto(
            oggi, u"rename", chiunque(presente),
            {{u"surname"_s, u"NUOVO%1"_s.arg(aCaso(1000))},
             {u"code"_s, m_ufficio.usa(u"online") && !m_ufficio.usa(u"restore") && percento(50) ? u"1"_s : u"0"_s}});
    // Moves the last change by -3 to 3 days, 0 included, and only if its day has already come.
    if (tiro < 88)
        return fatto(oggi, u"redate", chiunque([&](const Persona &una) {
                         return una.iscritto() && una.domanda.isEmpty() && !una.svolte.empty()
                                && una.svolte.back().giorno <= oggi;
                     }),
                     {{u"by"_s, QString::number(aCaso(7) - 3)}});
    if (tiro < 89)
        return fatto(oggi, u"renumber", chiunque(presente), {{u"to"_s, QString::number(2000 + m_numero)}});
    if (tiro < 95)
        return fatto(oggi, u"move", chiunque(presente), {{u"street"_s, u"VIA_MAZZINI_%1"_s.arg(aCaso(200))}});
    return fatto(oggi, u"elect", chiunque(presente), {{u"until"_s, iso(oggi.addYears(2))}});
}

std::optional<Fatto> Calendario::praticante(QDate oggi)
{
    const auto nelCorso = [&](const QString &corso) {
        return chiunque(
            [&](const Persona &una) { return una.praticante() && una.domanda.isEmpty() && una.corso == corso; });
    };
    // Two of the deeds below need a professional. Without one their conditions fail and the throw
    // falls through to the next limit that fits: a 30 then becomes trainee-reports.
    const Persona *professionista =
        chiunque([&](const Persona &una) { return una.iscritto() && una.presente(false, oggi); });
    const int tiro = aCaso(100);
    if (tiro < 25)
        return Fatto{oggi, u"trainee-applies"_s, u"T%1"_s.arg(++m_praticanti), {{u"n"_s, numero()}}};
    if (tiro < 45 && professionista)
        return fatto(oggi, u"trainee-begins", chiunque([](const Persona &una) {
                         return una.praticante() && una.corso == u"IS" && una.domanda.isEmpty()
                                && !una.inizio.isValid();
                     }),
                     {{u"with"_s, professionista->sigla}});
    if (tiro < 50 && professionista)
        return fatto(oggi, u"trainee-supervisor", nelCorso(u"IS"_s), {{u"with"_s, professionista->sigla}});
    if (tiro < 55)
        return fatto(oggi, u"trainee-reports", nelCorso(u"IS"_s));
    if (tiro < 65)
        return fatto(oggi, u"trainee-interrupts", nelCorso(u"IS"_s),
                     {{u"suspended"_s, percento(30) ? u"1"_s : u"0"_s}});
    // The course is drawn before anybody is looked for, so nothing happens if nobody is in the one
    // drawn, even when the other has trainees.
    if (tiro < 77)
        return fatto(oggi, u"trainee-goes-on", nelCorso(percento(50) ? u"IN"_s : u"PD"_s));
    // Needs more than 550 days since the beginning, about eighteen months.
    if (tiro < 85)
        return fatto(oggi, u"trainee-finishes", chiunque([&](const Persona &una) {
                         return una.praticante() && una.corso == u"IS" && una.domanda.isEmpty() && una.inizio.isValid()
                                && una.inizio.daysTo(oggi) > 550;
                     }));
    if (tiro < 95)
        return fatto(oggi, u"trainee-exam", chiunque([](const Persona &una) {
                         return una.praticante() && una.corso == u"FP" && !una.promosso && una.domanda.isEmpty();
                     }));
    // The first course is never undone, as there must be more than one.
    if (tiro < 97)
        return fatto(oggi, u"undo-trainee", chiunque([](const Persona &una) { return una.corsi.size() > 1; }));
    return fatto(oggi, u"trainee-leaves", nelCorso(u"IS"_s), {{u"n"_s, numero()}});
}

// Throws below 70 are payments as long as somebody owes. With no debtor they fall through to
// give-back, which in turn needs somebody with a credit this year.
std::optional<Fatto> Calendario::soldi(QDate oggi)
{
    const Persona *debitore = chiunque([](const Persona &una) {
        return std::ranges::any_of(una.anni(), [&](int anno) { return una.deve(anno) > 0; });
    });
    const int tiro = aCaso(100);
    if (debitore && tiro < 70) {
        int anno = 0;
        // Takes the first year with a debt and leaves later ones alone; 0 means that none has been
        // found yet.
        for (const int una : debitore->anni())
            if (debitore->deve(una) > 0 && !anno)
                anno = una;
        // Paid on the due itself, as the menu of a due has it, or without one.
        qint64 pagato = debitore->pagato(anno), dovuto = 0;
        int quale = 0, indice = 0;
        // What was paid for the year is used up due by due, and the first that it does not cover
        // is the one to pay. With two dues of 10000 and 12000 paid, the first leaves 2000, so the
        // second lacks 8000 and quale is 1. Once dovuto is set, later dues no longer change it.
        for (const Dovuta &dovuta : debitore->dovute) {
            if (dovuta.anno != anno)
                continue;
            const qint64 netto = dovuta.centesimi - dovuta.abbuonato;
            if (dovuto == 0 && pagato < netto) {
                dovuto = netto - pagato;
                quale = indice;
            }
            pagato = std::max<qint64>(pagato - netto, 0);
            ++indice;
        }
        // Pays in full in 70 cases of 100, half in 21 and 1000 cents too much in 9. For 8000 that
        // is 8000, 4000 or 9000. Half of a single cent would be 0, so the amount is raised to at
        // least 1.
        const qint64 centesimi = percento(70) ? dovuto : percento(70) ? dovuto / 2 : dovuto + 1000;
        QMap<QString, QString> con{{u"year"_s, QString::number(anno)},
                                   {u"cents"_s, QString::number(std::max<qint64>(centesimi, 1))}};
        // The index counts from 0 among the dues of that year only, not among all that the person
        // has.
        if (percento(50))
            con[u"due"_s] = QString::number(quale);
        return Fatto{oggi, u"pay"_s, debitore->sigla, con};
    }
    if (tiro < 73) {
        const Persona *creditore = chiunque([&](const Persona &una) { return una.deve(oggi.year()) < 0; });
        return fatto(oggi, u"give-back"_s, creditore, {{u"year"_s, QString::number(oggi.year())}});
    }
    const Persona *pagante = chiunque(
        [&](const Persona &una) { return !una.pagamenti.empty() && una.pagamenti.back().giorno.daysTo(oggi) < 90; });
    if (tiro < 78 && pagante)
        return Fatto{oggi, u"take-back-payment"_s, pagante->sigla};
    if (tiro < 86 && pagante)
        return Fatto{
            // Gives 10.00 to 200.00 euro in steps of ten, whatever was paid before.
            oggi, u"change-payment"_s, pagante->sigla, {{u"cents"_s, QString::number(1000 + aCaso(20) * 1000)}}};
    // Takes the last year on the debtor's account, which need not be the one that is owed. A
    // debtor has at least one year, so there is a last one.
    if (tiro < 92 && debitore)
        return Fatto{oggi, u"forgive"_s, debitore->sigla, {{u"year"_s, QString::number(*debitore->anni().rbegin())}}};
    if (tiro < 94)
        return Fatto{oggi,
                     percento(50) ? u"bank"_s : u"flow"_s,
                     u"-"_s,
                     {{u"year"_s, QString::number(oggi.year())},
                      {u"first"_s, u"4"_s},
                      {u"more"_s, QStringList{u"0"_s, u"0"_s, u"500"_s, u"-500"_s, u"30000"_s}[aCaso(5)]}}};
    const Persona *qualcuno = chiunque([&](const Persona &una) { return una.iscritto() && una.attivo(oggi); });
    // Only throws from 94 up get here, since the branch above returns for all below. In November
    // and December half of them pay for the coming year when an active member is found.
    if (qualcuno && oggi.month() > 10 && percento(50)) // before next year's run
        return Fatto{
            oggi,
            u"pay"_s,
            qualcuno->sigla,
            {{u"year"_s, QString::number(oggi.year() + 1)}, {u"cents"_s, percento(50) ? u"20000"_s : u"10000"_s}}};
    if (tiro < 96 && qualcuno)
        return Fatto{
            oggi, u"charge"_s, qualcuno->sigla, {{u"year"_s, QString::number(oggi.year())}, {u"euro"_s, u"30"_s}}};
    if (tiro < 97 && qualcuno)
        return Fatto{oggi, u"uncharge"_s, qualcuno->sigla};
    // Also the way out for throws of 94 to 96 when there is no active member.
    return Fatto{oggi, u"collect"_s, u"-"_s, {{u"year"_s, QString::number(oggi.year())}, {u"first"_s, u"3"_s}}};
}

std::optional<Fatto> Calendario::posta(QDate oggi)
{
    const int tiro = aCaso(100);
    // Without letters there is nothing to correct or annul, so a new one is written. This also
    // keeps the draw below from an empty list.
    if (tiro < 75 || m_ufficio.taccuino.scritti.empty()) {
        const Persona *chi = chiunque([](const Persona &una) { return una.iscritto() || una.praticante(); });
        if (!chi)
            return {};
        return Fatto{
            oggi,
            u"letter"_s,
            chi->sigla,
            {{u"id"_s, u"L%1"_s.arg(++m_scritti)}, {u"kind"_s, QStringList{u"IN"_s, u"OUT"_s, u"INT"_s}[aCaso(3)]}}};
    }
    const Scritto &scritto = m_ufficio.taccuino.scritti[size_t(aCaso(int(m_ufficio.taccuino.scritti.size())))];
    return Fatto{oggi, tiro < 90 ? u"correct-letter"_s : u"annul-letter"_s, u"-"_s, {{u"id"_s, scritto.sigla}}};
}

std::optional<Fatto> Calendario::altri(QDate oggi)
{
    const Persona *gruppo = chiunque([](const Persona &una) { return una.sigla.startsWith(u'G') || una.studio(); });
    const Persona *persona =
        chiunque([&](const Persona &una) { return (una.iscritto() || una.praticante()) && una.chiave > 0; });
    const int tiro = aCaso(100);
    // As long as there is no group the only deed is to found one. Studios and other groups share
    // one counter, so S1 may be followed by G2 and no number occurs twice.
    if (!gruppo || tiro < 15) {
        const QString sigla = (percento(50) ? u"S%1"_s : u"G%1"_s).arg(++m_gruppi);
        return Fatto{oggi, u"found"_s, sigla, {{u"name"_s, u"STUDIO"_s + sigla}}};
    }
    if (!persona)
        return {};
    if (tiro < 45)
        return Fatto{oggi, u"join"_s, gruppo->sigla, {{u"person"_s, persona->sigla}}};
    if (tiro < 55 && !gruppo->componenti.isEmpty())
        return Fatto{
            oggi, u"quit"_s, gruppo->sigla, {{u"person"_s, gruppo->componenti[aCaso(int(gruppo->componenti.size()))]}}};
    // A group that is not a studio falls through: a 60 then becomes a trial, provided that the
    // person drawn is a member.
    if (tiro < 85 && gruppo->studio())
        return Fatto{
            oggi,
            u"company"_s,
            gruppo->sigla,
            {{u"event"_s, QStringList{u"DI"_s, u"IS"_s, u"SO"_s, u"TS"_s, u"CA"_s}[aCaso(5)]}, {u"n"_s, numero()}}};
    if (!persona->iscritto())
        return {};
    return Fatto{oggi, tiro < 93 ? u"trial"_s : u"verdict"_s, persona->sigla};
}

void Calendario::disturba(Fatto &fatto)
{
    if (fatto.cosa == u"copy" || fatto.cosa == u"restore")
        return;
    // Returns at once, so a deed gets either a second desk or a failure, never both. Deeds without
    // a person, marked by a dash, get no second desk.
    if (m_ufficio.usa(u"desks") && fatto.chi != u"-" && fatto.cosa != u"withdraw" && percento(40)) {
        fatto.con[u"meanwhile"_s] = QString::number(1 + aCaso(25));
        return;
    }
    if (!m_ufficio.usa(u"breaks") || !percento(50))
        return;
    // Between its writes: before the first one there is nothing to take back.
    const int scritture = m_ufficio.scritture(fatto.cosa);
    // A deed with three writes fails at the second or third. With one write or none the number is
    // drawn from 1 to 8.
    fatto.con[u"fails"_s] = QString::number(scritture > 1 ? 2 + aCaso(scritture - 1) : 1 + aCaso(8));
}

// The list is in the order in which the day is to run. A choice made by fisso has its person and
// values settled now. The others look for theirs only when called, and so go by the notebook as it
// is at that moment. They hold this, so the calendar must outlive them.
std::vector<Calendario::Scelta> Calendario::giorno(QDate oggi)
{
    std::vector<Scelta> fatti;
    const QString anno = QString::number(oggi.year());
    const auto fisso = [&](const Fatto &fatto) { fatti.push_back([fatto] { return std::optional(fatto); }); };
    if (m_ufficio.usa(u"restore")) {
        if (percento(6))
            fisso({oggi,
                   u"restore"_s,
                   u"-"_s,
                   {{u"how"_s, QStringList{u"utility"_s, u"hand"_s, u"folder"_s}[aCaso(3)]},
                    {u"numbers"_s, m_ufficio.usa(u"protocol") && percento(50) ? u"after"_s : u"again"_s}}});
        else if (percento(15))
            fisso({oggi, u"copy"_s});
    }
    if (m_ufficio.usa(u"protocol"))
        protocollo(oggi, fatti);
    if (oggi.day() == 20) { // the council meets
        // Every pending application gets a decision, even when the 20th falls on a weekend, as the
        // test for weekdays comes later. Trainees are always accepted, others in 92 cases of 100.
        for (const Persona *persona :
             m_ufficio.taccuino.tutte([](const Persona &una) { return !una.domanda.isEmpty(); })) {
            const bool praticante = persona->praticante();
            QMap<QString, QString> con{{u"vote"_s, praticante || percento(92) ? u"yes"_s : u"no"_s}};
            // Dates the decision 1 to 20 days back.
            if (!praticante && percento(15))
                con[u"on"_s] = iso(oggi.addDays(-1 - aCaso(20)));
            // The effect may begin from 19 days ago to 40 days ahead, so both late and early dates
            // occur.
            if ((persona->domanda == u"leave" || persona->domanda == u"pass") && percento(30))
                con[u"from"_s] = iso(oggi.addDays(40 - aCaso(60)));
            fisso({oggi, praticante ? u"trainee-decided"_s : u"decide"_s, persona->sigla, con});
        }
    }
    // Both ways out of giorno go through here, so the month's reports come last even when it ends
    // on a weekend. Asking whether tomorrow is the first finds the last day of a month of any
    // length.
    const auto sera = [&] { // the national registers are told once everything else is done
        if (oggi.addDays(1).day() == 1) {
            fisso({oggi, u"tell-index"_s});
            fisso({oggi, u"tell-ministry"_s});
            if (m_ufficio.usa(u"online"))
                fisso({oggi, u"publish"_s, u"-"_s, {{u"all"_s, oggi.month() == 12 ? u"1"_s : u"0"_s}}});
        }
        return fatti;
    };
    if (const Persona *senza =
            chiunque([&](const Persona &una) { return una.iscritto() && una.attivo(oggi) && una.pec.isEmpty(); });
        senza && percento(30))
        fisso({oggi, u"pec"_s, senza->sigla, {{u"to"_s, senza->sigla.toLower() + u"@pec.it"_s}}});
    // Half of these changes empty the address. The others put the date into it, so that it differs
    // from the one given above.
    if (const Persona *altro = chiunque([](const Persona &una) { return una.iscritto() && !una.pec.isEmpty(); });
        altro && percento(10))
        fisso({oggi,
               u"pec"_s,
               altro->sigla,
               {{u"to"_s, percento(50) ? QString() : altro->sigla.toLower() + iso(oggi) + u"@pec.it"_s}}});
    if (oggi.month() == 2 && oggi.day() == 1)
        for (const QString &di : {u"ravi"_s, u"special"_s, u"trainees"_s})
            fisso({oggi,
                   u"yearly-run"_s,
                   u"-"_s,
                   {{u"year"_s, anno},
                    {u"of"_s, di},
                    {u"euro"_s, di == u"ravi" ? u"200"_s : u"80"_s},
                    {u"parts"_s, di == u"ravi" ? u"2"_s : u"1"_s}}});
    // Only in odd years, one day after the run. Each run is undone before it is made again at 190
    // euro in two parts; that of the trainees stays as it was.
    if (oggi.month() == 2 && oggi.day() == 2 && oggi.year() % 2 == 1) // the amount was wrong
        for (const QString &di : {u"ravi"_s, u"special"_s}) {
            fisso({oggi, u"undo-run"_s, u"-"_s, {{u"year"_s, anno}, {u"of"_s, di}}});
            fisso({oggi,
                   u"yearly-run"_s,
                   u"-"_s,
                   {{u"year"_s, anno}, {u"of"_s, di}, {u"euro"_s, u"190"_s}, {u"parts"_s, u"2"_s}}});
        }
    if (oggi.month() == 7 && oggi.day() == 1)
        fisso({oggi, u"late-fees"_s, u"-"_s, {{u"year"_s, anno}, {u"of"_s, anno + u"-06-30"_s}}});
    // Falls on the 10th of January, April, July and October. The value of more runs from -5000 to
    // 15000 in steps of 5000, so it can be negative or 0.
    if (oggi.month() % 3 == 1 && oggi.day() == 10)
        fisso({oggi,
               percento(50) ? u"bank"_s : u"flow"_s,
               u"-"_s,
               {{u"year"_s, anno}, {u"first"_s, u"6"_s}, {u"more"_s, QString::number((aCaso(5) - 1) * 5000)}}});
    if (oggi.month() == 9 && oggi.day() == 1)
        fisso({oggi, u"remind"_s, u"-"_s, {{u"year"_s, anno}, {u"step"_s, u"1"_s}}});
    if (oggi.month() == 12 && oggi.day() == 28)
        fisso({oggi, u"new-members-dues"_s, u"-"_s, {{u"year"_s, anno}}});
    if (m_ufficio.usa(u"online") && percento(6)) // also at the weekend
        fatti.push_back([this, oggi] {
            return fatto(oggi, u"move-online",
                         chiunque([&](const Persona &una) { return una.iscritto() && una.attivo(oggi); }),
                         {{u"street"_s, u"VIA_LAME_%1"_s.arg(aCaso(200))}});
        });
    // Saturday and Sunday end here. What belongs to working days only has to be added below, and
    // what can happen on any day above.
    if (oggi.dayOfWeek() > 5)
        return sera();
    if (m_ufficio.usa(u"online") && percento(10))
        fisso({oggi, u"review"_s, u"-"_s, {{u"vote"_s, percento(75) ? u"yes"_s : u"no"_s}}});
    if (percento(45))
        fatti.push_back([this, oggi] { return iscritto(oggi); });
    if (percento(20))
        fatti.push_back([this, oggi] { return praticante(oggi); });
    if (percento(45))
        fatti.push_back([this, oggi] { return soldi(oggi); });
    if (percento(15))
        fatti.push_back([this, oggi] { return posta(oggi); });
    if (percento(10))
        fatti.push_back([this, oggi] { return altri(oggi); });
    return sera();
}

} // namespace Anni
