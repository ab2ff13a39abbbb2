/*
 * Performs deeds in an office, replays whole stories in a fresh one, and cuts a failing story down
 * by replaying parts of it. The reduction calls the replay for each candidate, and the replay
 * calls the checked deed for each line. Refusals come back as text, while faults gather in the
 * office and are read at the end.
 */
#include "telling.h"

#include <QDeadlineTimer>

#include <sqlite3.h>

namespace Anni {

QString compi(Ufficio &ufficio, const Fatto &fatto)
{
    // The published state is kept and the marks are cleared before the deed, so that the marks
    // found afterwards are those of this deed.
    std::map<Ufficio::Chi, size_t> mostrati;
    if (ufficio.usa(u"marks")) {
        mostrati = ufficio.pubblicato();
        ufficio.togliSegni();
    }
    // SQLite counts the rows changed on this connection since it was opened, so an equal count
    // after the deed means that it wrote nothing here.
    const int prima = sqlite3_total_changes(ufficio.db.maniglia());
    const QString rifiuto = ufficio.compi(fatto);
    if (!rifiuto.isEmpty())
        return rifiuto;
    const bool altrove = fatto.cosa == u"move-online" || fatto.cosa == u"publish" || fatto.cosa == u"copy"
                         || fatto.con.contains(u"meanwhile"_s);
    if (sqlite3_total_changes(ufficio.db.maniglia()) == prima && !altrove)
        ufficio.strano(fatto, u"fatto, e nulla è scritto"_s);
    if (ufficio.usa(u"steady")) {
        for (const Guasto &guasto : Controlli(ufficio).stabile())
            ufficio.strano(fatto, u"poi una ricostruzione "_s + guasto.testo);
    }
    if (ufficio.usa(u"marks")) {
        for (const auto &[classe, chiave] : ufficio.nonSegnati(mostrati))
            if (classe != u"P") // a trainee's record isn't marked
                ufficio.strano(
                    fatto, u"cambia ciò che si pubblica di %1, che non è segnato"_s.arg(ufficio.sigla(chiave, classe)));
    }
    return {};
}

Racconto racconta(const Luogo &luogo, const Storia &storia, QDate fino)
{
    Ufficio ufficio(luogo.edizione, luogo.usi);
    Racconto racconto;
    std::set<QString> messaggi;
    for (const Fatto &fatto : storia) {
        if (fatto.cosa == u"publish" || fatto.cosa.startsWith(u"tell-"))
            messaggi.insert(fatto.cosa);
        // A deed that throws Saltato counts neither as done nor as refused, and the story goes on
        // with the next.
        try {
            if (const QString rifiuto = compi(ufficio, fatto); !rifiuto.isEmpty())
                racconto.rifiutati << fatto.riga() + u" -> "_s + rifiuto;
        } catch (const Saltato &) {
        }
    }
    // What was told to others is told again, so that only what stays wrong is a fault.
    for (const QString &cosa : messaggi) {
        try {
            ufficio.compi({fino, cosa});
        } catch (const Saltato &) {
        }
    }
    ufficio.mattina(fino);
    racconto.guasti = ufficio.guasti;
    std::ranges::copy(Controlli(ufficio).tutti(), std::back_inserter(racconto.guasti));
    return racconto;
}

Storia riduci(const Luogo &luogo, Storia storia, QDate fino, const Guasto &guasto)
{
    // The time is looked at before each replay, so the last one may run past it. What is returned
    // then is the shortest story found so far.
    const QDeadlineTimer fine(std::chrono::seconds(40));
    const auto siVede = [&](const Storia &parte) {
        // The text of the fault may differ from one replay to the next, so only the check and whom
        // it concerns are compared.
        return std::ranges::any_of(racconta(luogo, parte, fino).guasti, [&](const Guasto &altro) {
            return altro.controllo == guasto.controllo && altro.chi == guasto.chi;
        });
    };
    // Leaves out what has a name, for as many names as it can: halves of them first, then one after the other.
    const auto togli = [&](const std::function<QString(size_t)> &nome) {
        QStringList nomi;
        for (size_t i = 0; i < storia.size(); ++i)
            nomi << nome(i);
        // Names are taken once, by place in the whole story, because the functions passed in read
        // the story while it shrinks.
        const QStringList diOgnuno = nomi;
        nomi.removeDuplicates();
        const Storia intera = storia;
        // With 5 names the pieces are of 2, then of 1. When a piece can go, the place stays the
        // same, since the next names have moved into it; otherwise it moves on by one piece.
        for (qsizetype pezzo = std::max<qsizetype>(nomi.size() / 2, 1); pezzo > 0; pezzo /= 2) {
            for (qsizetype da = 0; da < nomi.size() && !fine.hasExpired();) {
                const QStringList rimasti = nomi.first(da) + nomi.mid(da + pezzo);
                const QSet<QString> tenuti(rimasti.begin(), rimasti.end());
                Storia ridotta;
                for (size_t i = 0; i < intera.size(); ++i)
                    if (tenuti.contains(diOgnuno[qsizetype(i)]))
                        ridotta.push_back(intera[i]);
                if (siVede(ridotta)) {
                    storia = ridotta;
                    nomi = rimasti;
                } else {
                    da += pezzo;
                }
            }
        }
    };
    Storia sua; // often suffices
    std::ranges::copy_if(storia, std::back_inserter(sua),
                         [&](const Fatto &fatto) { return fatto.chi == guasto.chi || fatto.chi == u"-"; });
    if (!guasto.chi.isEmpty() && siVede(sua))
        storia = sua;
    togli([&](size_t i) { return storia[i].chi; });
    // Leaving out a later deed can make an earlier one needless, so the passes go on until one
    // removes nothing. The extra 1 lets the first pass run.
    for (size_t prima = storia.size() + 1; storia.size() < prima && !fine.hasExpired();) {
        prima = storia.size();
        togli([](size_t i) { return QString::number(i); });
    }
    return storia;
}

} // namespace Anni
