// A simulated office. It lives some years by random but plausible deeds, through the functions that the program's
// windows call, and compares the program at the end of each month with a notebook that it keeps by itself. What breaks
// is shrunk to the shortest story that shows it.
//
//   years TESSAVORNE 1 60                 edition, seed, months from January 2021; about 15 s, then the shrinking
//   years DORVALIS 2 60 noshrink online   a summary alone, with words from the list below
//   years TESSAVORNE 1 60 only=state      shrinks this check's fault alone
//   years TESSAVORNE tell story.txt 2021-08-01 [online]      performs a story and checks it on that day
//   years stories FILE...                 ... several, each as its first line says; a fault fails
//
//   noshrink, log    only the summary; every deed as it happens
//   only=CHECK,...   shrinks these faults alone
//   online           the online service is there (a PostgreSQL server) and refuses somebody; what the monthly run
//   leaves
//                    there is what publishing everything anew would write
//   second           the office keeps two registers
//   protocol         the electronic protocol, closed day by day
//   today            ... whose entries have no other date than today's
//   receipts, ahead  receipts are numbered; suspensions are decided before they begin
//   marks            after each deed: whoever looks different online is marked for publication (not with "online",
//                    whose publication would miss the marks that this takes off)
//   steady           after each deed: a rebuild of all states changes nothing
//   breaks           now and then the engine fails in the middle of a deed, and the register is as before
//   desks            deeds of two workstations interleave
//   restore          now and then the register goes back to a copy, somebody new comes first, and what was lost is
//                    entered again: no number, photo, document, payment or password then belongs to two
//   update           at the end: a database update changes nothing
//
// Whoever mends a fault puts its story into stories/, where a test tells it.
#include "platform/values/files.h"
#include "platform/values/refusal.h"
#include "quiet.h"
#include "run.h"
#include "update_check.h"

namespace Anni {

namespace {

Storia leggiStoria(const QString &percorso)
{
    Storia storia;
    for (const QString &riga : QString::fromUtf8(leggiFile(percorso)).split(u'\n', Qt::SkipEmptyParts))
        if (!riga.startsWith(u'#'))
            storia.push_back(Fatto::leggi(riga));
    esigi(!storia.empty(), u"Una storia vuota: "_s + percorso);
    return storia;
}

bool riferisci(const Racconto &racconto)
{
    for (const QString &rifiutato : racconto.rifiutati)
        stampa(u"rifiutato: "_s + rifiutato);
    for (const Guasto &guasto : racconto.guasti)
        stampa(u"%1 %2: %3"_s.arg(guasto.controllo, guasto.chi, guasto.testo));
    return racconto.guasti.empty();
}

// The first line: "# DORVALIS 2021-04-01 online: nobody can be published".
bool raccontaTutte(const QStringList &file)
{
    bool sane = true;
    for (const QString &percorso : file) {
        const QString titolo = QString::fromUtf8(leggiFile(percorso)).section(u'\n', 0, 0);
        const QStringList parole = titolo.section(u':', 0, 0).split(u' ', Qt::SkipEmptyParts);
        stampa(QFileInfo(percorso).baseName());
        sane &= riferisci(racconta({parole.value(1), parole.mid(3)}, leggiStoria(percorso),
                                   QDate::fromString(parole.value(2), Qt::ISODate)));
    }
    return sane;
}

bool esegui(const QStringList &argomenti)
{
    const QString edizione = argomenti.value(0, u"TESSAVORNE"_s);
    QStringList soltanto;
    for (const QString &parola : argomenti)
        if (parola.startsWith(u"only="))
            soltanto = parola.mid(5).split(u',');
    if (edizione == u"stories")
        return raccontaTutte(argomenti.mid(1));
    if (argomenti.value(1) == u"tell") {
        const Storia storia = leggiStoria(argomenti.value(2));
        const QDate giorno = QDate::fromString(argomenti.value(3), Qt::ISODate);
        return riferisci(
            racconta({edizione, argomenti.mid(3)}, storia, giorno.isValid() ? giorno : storia.back().giorno));
    }

    Corsa corsa({edizione, argomenti}, argomenti.value(1, u"1"_s).toUInt(), argomenti.contains(u"log"_s));
    corsa.vivi(argomenti.value(2, u"60"_s).toInt());
    corsa.riferisci();
    bool sana = corsa.sana();
    if (argomenti.contains(u"update"_s)) {
        for (const QString &cambiato : cambiatiDallAggiornamento(corsa.ufficio(), edizione)) {
            stampa(u"aggiornamento: "_s + cambiato);
            sana = false;
        }
    }
    if (!argomenti.contains(u"noshrink"_s))
        corsa.raccontaGuasti(soltanto);
    return sana;
}

} // namespace

void stampa(const QString &riga)
{
    QTextStream(stdout) << riga << Qt::endl;
}

} // namespace Anni

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler(senzaRumore);
    const QApplication app(argc, argv);
    const QTemporaryDir postazione; // what windows remember
    QCoreApplication::setOrganizationName(u"Prove"_s);
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, postazione.path());
    QStandardPaths::setTestModeEnabled(true);
    try {
        return Anni::esegui(QCoreApplication::arguments().mid(1)) ? 0 : 1;
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 2;
    }
}
