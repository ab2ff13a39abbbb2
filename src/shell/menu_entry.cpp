#include "shell/menu_entry.h"

#include "core/workstation.h"
#include "platform/values/files.h"

namespace {

// A path as the entry's command line wants it: two rules of escaping hold there, one upon the other.
QString citato(const QString &percorso)
{
    QString testo;
    for (const QChar c : percorso) {
        if (u"\"`$\\"_s.contains(c))
            testo += c == u'\\' ? u"\\\\\\"_s : u"\\\\"_s;
        testo += c == u'%' ? u"%%"_s : QString(c);
    }
    return u'"' + testo + u'"';
}

QString nomeDi(const Edizione &edizione)
{
    const QString funzione = edizione.e({u"PROTOCOLLO"})   ? u" - Protocollo"_s
                             : edizione.e({u"VEKMAILPEC"}) ? u" - Posta"_s
                                                           : QString();
    return edizione.nomeEnte() + funzione;
}

} // namespace

void inserisciNelMenu(const Edizione &edizione, const QString &programma)
{
    const QFileInfo icona(QFileInfo(programma).path() + u"/data/icone/programma.svg"_s);
    const QString voce = u"AppPaths/VoceMenu"_s; // the program that has entered itself
    if (!icona.isFile() || QSettings().value(voce).toString() == programma) // a build has its data elsewhere
        return;
    const QString menu = QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation);
    creaCartella(menu);
    scriviFile(
        menu + u"/tessavorne-%1.desktop"_s.arg(edizione.codice.toLower()),
        u"[Desktop Entry]\nType=Application\nName=%1\nExec=%2\nIcon=%3\nCategories=Office;\nStartupWMClass=%4\n"_s
            .arg(nomeDi(edizione), citato(programma), icona.filePath(), QFileInfo(programma).fileName())
            .toUtf8());
    QSettings().setValue(voce, programma);
}
