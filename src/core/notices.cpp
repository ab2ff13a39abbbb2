/*
 * Collects texts and menu marks from registered functions, and turns an exception from one of them
 * into text, so that the others still run.
 */
#include "core/notices.h"

std::vector<Avvisi::Testo> &Avvisi::voci()
{
    // Built on first use, so static objects in other files can register whatever the order of
    // their construction.
    static std::vector<Testo> voci;
    return voci;
}

QString Avvisi::raccogli(const Sessione &sessione)
{
    QStringList testi;
    for (const Testo &testo : voci()) {
        try {
            testi << testo(sessione).trimmed();
        } catch (const std::exception &errore) {
            testi << QString::fromUtf8(errore.what());
        }
    }
    testi.removeAll(QString());
    return testi.join(u"\n\n"_s);
}

std::map<QString, SegnaleMenu::Controllo> &SegnaleMenu::controlli()
{
    static std::map<QString, Controllo> controlli;
    return controlli;
}

SegnaleMenu::SegnaleMenu(const char16_t *voce, Controllo controllo)
{
    // emplace keeps the first function registered for an entry; a second one is dropped.
    controlli().emplace(QStringView(voce).toString(), std::move(controllo));
}

SegnaleMenu::Stato SegnaleMenu::di(const Sessione &sessione, const QString &voce)
{
    const auto trovato = controlli().find(voce);
    if (trovato == controlli().end())
        return {};
    try {
        return trovato->second(sessione);
    } catch (const std::exception &errore) {
        return {.suggerimento = QString::fromUtf8(errore.what())};
    }
}
