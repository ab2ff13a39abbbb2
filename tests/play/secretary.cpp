/*
 * Plays the user of a script. Questions take the queued answers in the order they were given, and
 * what is shown goes both to the output and to a memory that siLegge searches. Papers are first
 * turned into text according to their suffix, so they can be checked in the same way as messages.
 */
#include "play/secretary.h"

#include "platform/documents/word_document.h"
#include "platform/sheets/sheet_reader.h"
#include "support/sample_pdf.h"

#include <iostream>

namespace {

QString testoDelFoglio(const QString &file)
{
    const Foglio foglio = Foglio::leggi(file, Foglio::SenzaIntestazione);
    QString testo;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga) {
        for (int colonna = 0; colonna < foglio.righe[riga].size(); ++colonna)
            testo += foglio.testo(riga, colonna) + u" | "_s;
        testo += u'\n';
    }
    return testo;
}

QString testoDi(const QString &file)
{
    const QString tipo = QFileInfo(file).suffix().toLower();
    if (tipo == u"pdf")
        return testoDelPdf(leggiFile(file), u"-layout"_s);
    if (tipo == u"docx" || tipo == u"dotx")
        return DocumentoWord(file).testo();
    if (tipo == u"xls" || tipo == u"xlsx")
        return testoDelFoglio(file);
    // Latin-1 gives one character for each byte, so files of any other kind can be read without
    // decoding errors.
    return QString::fromLatin1(leggiFile(file));
}

} // namespace

const QHash<QString, Risposta> &Segretaria::risposte()
{
    static const QHash<QString, Risposta> risposte{
        {u"Si"_s, Risposta::Si}, {u"No"_s, Risposta::No}, {u"Ok"_s, Risposta::Ok}, {u"Annulla"_s, Risposta::Annulla}};
    return risposte;
}

bool Segretaria::dimentica()
{
    // Joined with + and not with ||, which would leave the texts in their queue whenever there
    // were answers.
    return std::exchange(m_risposte, {}).size() + std::exchange(m_testi, {}).size() > 0;
}

void Segretaria::racconta(const QString &titolo, const QStringList &righe)
{
    constexpr int alPiu = 40;
    // The memory gets all rows; only the output is cut. Of 45 rows 40 are printed, then "... e
    // altre 5 righe", but a check still finds the last one.
    m_visto += titolo + u'\n' + righe.join(u'\n') + u'\n';
    std::cout << "  " << titolo.toStdString() << '\n';
    for (const QString &riga : righe.mid(0, alPiu))
        std::cout << "    " << riga.toStdString() << '\n';
    if (righe.size() > alPiu)
        std::cout << "    ... e altre " << righe.size() - alPiu << " righe\n";
}

void Segretaria::legge(const QString &carta)
{
    QStringList righe = testoDi(m_cartella + carta).split(u'\n');
    righe.removeIf([](const QString &riga) { return riga.trimmed().isEmpty(); });
    racconta(carta + u':', righe);
}

void Segretaria::prende(const QString &file, const QString &nome)
{
    // A file that is already in its place is not written over itself.
    if (file != m_cartella + nome)
        scriviFile(m_cartella + nome, leggiFile(file));
    legge(nome);
}

bool Segretaria::haVisto(const QString &parole) const
{
    if (m_visto.isEmpty())
        throw Errore(u"l'ultima azione non ha mostrato niente"_s);
    return siLegge(m_visto, parole);
}

bool Segretaria::siLegge(const QString &testo, const QString &parole)
{
    QStringList pezzi;
    for (const QString &pezzo : parole.split(u" ... "_s)) {
        // "12" is not found in "12,50", but it is at the end of a sentence, in "12.". Spaces in
        // the sought words match any run of white space, line breaks included.
        pezzi << u"(?<!\\w|\\w[.,])%1(?!\\w|[.,]\\d)"_s.arg(
            QRegularExpression::escape(pezzo).replace(u"\\ "_s, u"\\s+"_s));
    }
    // The Unicode option makes accented letters count as parts of words: "citt" is not found in
    // "città".
    return testo.contains(QRegularExpression(pezzi.join(u".*"_s), QRegularExpression::UseUnicodePropertiesOption));
}

Risposta Segretaria::domanda(const QString &testo, const QString &, std::initializer_list<Risposta> possibili, Icona,
                             std::optional<Risposta> predefinita)
{
    // With no answer queued, the program's default is taken, or else the first of the possible
    // ones.
    const Risposta data = m_risposte.isEmpty() ? predefinita.value_or(*possibili.begin()) : m_risposte.takeFirst();
    racconta(testo + u" -> "_s + risposte().key(data));
    return data;
}

std::optional<QString> Segretaria::chiediTesto(const QString &testo, const QString &, const QString &proposto)
{
    // A text is returned in any case, which apriFile relies on when it dereferences the result.
    const QString scritto = m_testi.isEmpty() ? proposto : m_testi.takeFirst();
    racconta(testo + u" -> "_s + scritto);
    return scritto;
}

QString Segretaria::apriFile(const QString &titolo, const QString &proposto, const QString &)
{
    // Only the name is kept from the proposed path, so the file ends up in the script's folder.
    return m_cartella + *chiediTesto(titolo, {}, QFileInfo(proposto).fileName());
}
