/*
 * Turns a script into a tree of lines by their indentation. One line counter is shared by all
 * levels of the recursion, so each level goes on where the deeper one stopped.
 */
#include "play/script.h"

#include "platform/values/files.h"

namespace {

// The lines from this one on that are indented as far as it.
std::vector<Battuta> leggi(const QString &nome, const QStringList &testo, int &numero, qsizetype rientro)
{
    std::vector<Battuta> battute;
    while (numero < testo.size()) {
        const QString riga = testo[numero].trimmed();
        const qsizetype suo = testo[numero].indexOf(riga);
        // Blank lines and remarks have no say in the nesting; a blank line has indentation 0 and
        // would otherwise close the block around it.
        const bool muta = riga.isEmpty() || riga.startsWith(u'#');
        // The line is not consumed: the outer level reads it next.
        if (!muta && suo < rientro)
            break;
        if (!muta && suo > rientro && !battute.empty()) {
            battute.back().dentro = leggi(nome, testo, numero, suo);
            continue;
        }
        if (!muta)
            battute.push_back({u"%1:%2"_s.arg(nome).arg(numero + 1), testo[numero], riga.split(u' ')});
        ++numero;
    }
    return battute;
}

} // namespace

std::vector<Battuta> leggiCopione(const QString &percorso, const QString &cartella)
{
    const QString testo = QString::fromUtf8(leggiFile(percorso)).replace(u"OUT/"_s, cartella);
    int numero = 0;
    return leggi(QFileInfo(percorso).fileName(), testo.split(u'\n'), numero, 0);
}
