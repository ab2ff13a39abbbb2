/*
 * Fills a day's list with closures that the caller runs later, in the order they were pushed.
 * Which deeds the day has is drawn while the list is built. The person or letter for most of them
 * is drawn only when the closure runs, so that it sees what the deeds before it have done.
 */
#include "calendar.h"

namespace Anni {

// A day at the protocol's desk.
void Calendario::protocollo(QDate oggi, std::vector<Scelta> &fatti)
{
    const auto scrive = [this, oggi](const QString &cosa, const QMap<QString, QString> &altro = {}) {
        return [=, this]() -> std::optional<Fatto> {
            const Persona *chi =
                chiunque([](const Persona &una) { return (una.iscritto() || una.praticante()) && una.chiave > 0; });
            if (!chi)
                return {};
            // Remainders by 5 and then 3 turn 0 to 4 into 0, 1, 2, 0, 1: IN and OUT come twice in
            // five, INT once. The letter's number is used up only when somebody was found to write
            // it.
            QMap<QString, QString> con{{u"id"_s, u"L%1"_s.arg(++m_scritti)},
                                       {u"kind"_s, QStringList{u"IN"_s, u"OUT"_s, u"INT"_s}[aCaso(100) % 5 % 3]}};
            con.insert(altro);
            return Fatto{oggi, cosa, chi->sigla, con};
        };
    };
    const auto ritocca = [this, oggi]() -> std::optional<Fatto> {
        const std::vector<Scritto> &scritti = m_ufficio.taccuino.scritti;
        if (scritti.empty())
            return {};
        const int quanti = int(scritti.size()); // mostly one of the last
        // Of 20 letters, the short draw gives 0 to 7 and so places 19 to 12; the long one reaches
        // all 20.
        const Scritto &uno = scritti[size_t(quanti - 1 - aCaso(percento(70) ? std::min(quanti, 8) : quanti))];
        const int tiro = aCaso(100);
        QMap<QString, QString> con{{u"id"_s, uno.sigla}};
        if (tiro < 40 && !m_ufficio.usa(u"today"))
            con[u"to"_s] = iso(uno.giorno.addDays(aCaso(7) - 3));
        const QString cosa = tiro < 60 ? u"correct-letter"_s : tiro < 80 ? u"annul-letter"_s : u"annotate-letter"_s;
        return Fatto{oggi, cosa, uno.chi, con};
    };
    // Keeps its own copy of the deed, whose details are thus settled now and not when it runs.
    const auto fisso = [&](const Fatto &fatto) { fatti.push_back([fatto] { return std::optional(fatto); }); };

    if (oggi.dayOfWeek() > 5) { // somebody puts things right at the weekend
        if (percento(15))
            fatti.push_back(ritocca);
        return;
    }
    if (percento(85))
        fisso({oggi, u"daily-registers"_s, u"RGP"_s});
    // Weekends have returned above, so a letter begun on Friday waits for Monday.
    for (const Scritto &iniziato : m_ufficio.taccuino.iniziati)
        fisso({oggi, u"finish-letter"_s, iniziato.chi, {{u"id"_s, iniziato.sigla}}});
    for (int volte = aCaso(5); volte > 0; --volte) {
        const int tiro = aCaso(100);
        if (tiro < 45)
            fatti.push_back(scrive(u"letter"_s));
        else if (tiro < 55)
            fatti.push_back(scrive(u"letter"_s, {{u"back"_s, u"1"_s}}));
        else if (tiro < 62)
            fatti.push_back(scrive(u"letter"_s, {{u"more"_s, u"1"_s}}));
        else if (tiro < 92)
            fatti.push_back(ritocca);
        else if (tiro < 95)
            fisso({oggi, u"delete-last-letter"_s, u"RGP"_s});
        else
            fatti.push_back(scrive(u"emergency"_s, {{u"rows"_s, QString::number(1 + aCaso(4))},
                                                    {u"back"_s, QString::number(aCaso(4))},
                                                    {u"number"_s, QString::number(1 + aCaso(200))}}));
    }
    if (percento(20)) // in the evening; it is finished on the next day
        fatti.push_back(scrive(u"begin-letter"_s));
    if (percento(15)) {
        fisso({oggi, u"daily-registers"_s, u"RGP"_s, {{u"today"_s, u"1"_s}}});
        fatti.push_back(ritocca);
    }
}

} // namespace Anni
