/*
 * Holds the rows of a mail merge and saves them as tab-separated text on construction. They can
 * then be merged straight from memory, or written to a workbook that a main document is linked to.
 * Both files share one random base name, and each new source first clears the old files of its
 * kind.
 */
#include "mail/labels/output/merge_data.h"

#include "core/setting_names.h"
#include "platform/documents/mail_merge.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"

namespace Etichette {

namespace {

QDir cartellaDiLavoro(const Sessione &sessione)
{
    const QString alternativa = sessione.impostazioni(Impostazioni::TempAlternativa).trimmed();
    return alternativa.isEmpty() ? Cartelle::temporanea() : alternativa;
}

// They hold people's addresses, and no run replaces another's.
void eliminaVecchi(const QDir &cartella, const QString &nome)
{
    // A day's grace spares files that a linked document may still be using.
    const QDateTime limite = QDateTime::currentDateTime().addDays(-1);
    // Must match the names made in the constructor, where 255 would be padded to 00000000000000ff.
    const QString forma = nome + u'-' + u"[0-9a-f]"_s.repeated(16);
    for (const QFileInfo &file :
         cartella.entryInfoList({forma + u".txt"_s, forma + u".xlsx"_s, forma + u".odb"_s}, QDir::Files)) {
        if (file.lastModified() < limite)
            QFile::remove(file.filePath());
    }
}

} // namespace

OrigineDati::OrigineDati(const Sessione &sessione, const QString &nome, QStringList colonne,
                         std::vector<QStringList> righe)
    : m_colonne(std::move(colonne)), m_righe(std::move(righe))
{
    const QDir cartella = cartellaDiLavoro(sessione);
    eliminaVecchi(cartella, nome);
    m_percorso = cartella.filePath(nome + u"-%1"_s.arg(QRandomGenerator::global()->generate64(), 16, 16, QChar(u'0')));
    QString testo = m_colonne.join(u'\t') + u"\r\n"_s;
    for (const QStringList &riga : m_righe)
        testo += riga.join(u'\t') + u"\r\n"_s;
    scriviFile(m_percorso + u".txt"_s, inAnsi(testo));
}

DocumentoWord OrigineDati::unisci(const DocumentoWord &principale, DocumentoWord::Inizio inizio) const
{
    return StampaUnione(principale, m_colonne).unisci(m_righe, inizio);
}

DocumentoWord OrigineDati::collega(DocumentoWord principale, DocumentoWord::Principale tipo, int perFoglio) const
{
    const QString file = m_percorso + u".xlsx"_s;
    const QString foglio = u"Elenco"_s;
    QStringList titoli = m_colonne;
    std::vector<QStringList> righe = m_righe;
    // Works on copies and may change titles and rows, so the columns are built only afterwards.
    StampaUnione::condizioniInColonne(principale, titoli, righe);
    std::vector<ColonnaFoglio> colonne;
    // Each address on a sheet has its own set of columns: the first keeps the plain titles, the
    // second adds "_2", and so on.
    for (int posto = 1; posto <= perFoglio; ++posto) {
        for (QString titolo : titoli) // as the merge fields are named
            colonne.push_back({titolo.replace(u' ', u'_') + (posto > 1 ? u"_%1"_s.arg(posto) : QString())});
    }
    ScrittoreFogli fogli(file);
    fogli.foglio(foglio, colonne);
    QVariantList celle;
    for (const QStringList &riga : righe) {
        celle += QVariantList(riga.begin(), riga.end());
        // With 20 titles and 3 addresses per sheet, a row is written at 60 cells; the last may be
        // shorter. The test compares the place in memory, not the content, so a duplicate of the
        // last address doesn't end a row early.
        if (celle.size() >= std::ssize(colonne) || &riga == &righe.back())
            fogli.riga(std::exchange(celle, {}));
    }
    // The workbook has to be complete before the document is linked to it.
    fogli.concludi();
    principale.collega(file, foglio, tipo);
    return principale;
}

} // namespace Etichette
