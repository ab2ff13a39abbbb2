// Called by the build: modelli TEXTS_FOLDER TARGET_FOLDER makes a Word template of every text.

#include "platform/documents/template_text.h"
#include "platform/documents/word_document.h"

int main(int argc, char **argv)
{
    const QCoreApplication app(argc, argv);
    if (argc != 3) {
        qCritical("Uso: modelli CARTELLA_DEI_TESTI CARTELLA_DEI_MODELLI");
        return 2;
    }
    try {
        QDir modelli(QCoreApplication::arguments()[2]);
        modelli.mkpath(u"."_s);
        for (const QString &vecchio : modelli.entryList({u"*.docx"_s}))
            modelli.remove(vecchio);
        // Texts whose names begin with "_" are only there to be included.
        for (const QFileInfo &testo : QDir(QCoreApplication::arguments()[1]).entryInfoList({u"[!_]*.txt"_s}))
            DocumentoWord(leggiModello(testo.filePath()))
                .salva(modelli.filePath(testo.completeBaseName() + u".docx"_s));
        return 0;
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 1;
    }
}
