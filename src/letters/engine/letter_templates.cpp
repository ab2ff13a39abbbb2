/*
 * Finds letter templates by name in three folders, turns an old .doc into a .docx where needed,
 * and loads the result with letterhead and dates set. trova picks the file, and apri passes it to
 * apriFile, which reads it. elenco and esiste look at file names only and convert nothing. A .doc
 * found by name keeps its conversion beside it for the next time; one given to apriFile directly
 * is converted into the temporary folder at each call.
 */
#include "letters/engine/letter_templates.h"

#include "platform/documents/libreoffice.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"

namespace {

// The double ending tells a conversion from an office's own .docx, so that elenco can pass over
// it.
const QString convertito = u".doc.docx"_s;

// The office's own first; last those that the program brings along.
QStringList cartelle(const Sessione &sessione)
{
    // The order decides: trova stops at the first folder with a hit, and elenco lists the names in
    // this order.
    return {sessione.cartelle.stampe(), sessione.cartelle.database, sessione.cartelle.dati + u"modelli/"_s};
}

// From an old .doc these fields vanish without a trace.
void esigiConvertibile(const QString &vecchio)
{
    // In a .doc the bytes 0x13, 0x14 and 0x15 begin, divide and end a field. One of them, a blank
    // or a quote must follow the keyword, so a longer word that merely starts with IF does not
    // match.
    static const QRegularExpression persi(u"\\x13 *(IF|NEXT|NEXTIF|SKIPIF)[ \"\\x13-\\x15]"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    const QByteArray testo = leggiFile(vecchio).replace('\0', ""); // it may have two bytes for a letter
    esigi(!persi.match(QString::fromLatin1(testo)).hasMatch(),
          u"Il modello %1 ha condizioni o il campo \"Record successivo\", che LibreOffice perde quando lo converte. Va "
          "salvato come .docx con Word, o rifatto senza: per il saluto c'è il campo EgrGent, che non ha bisogno di "
          "condizioni, e ogni cella di un foglio di etichette prende da sé la persona seguente."_s.arg(
              QDir::toNativeSeparators(vecchio)));
}

// A conversion bears the time of its original.
QString converti(const QString &vecchio)
{
    // This comes before the look at an existing conversion, so a .doc with such fields is refused
    // even when a converted file lies beside it.
    esigiConvertibile(vecchio);
    const QString nuovo = vecchio.chopped(4) + convertito;
    const QDateTime quando = QFileInfo(vecchio).lastModified();
    // A missing conversion has an invalid time, which equals no real one. Comparing for equality,
    // not for newer, also catches an original replaced by an older copy.
    if (QFileInfo(nuovo).lastModified() == quando)
        return nuovo;
    LibreOffice::converti(vecchio, nuovo);
    QFile file(nuovo);
    // The time can only be set on an open file, and ReadWrite opens it without emptying it.
    if (!file.open(QIODevice::ReadWrite) || !file.setFileTime(quando, QFileDevice::FileModificationTime))
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(nuovo), file.errorString()));
    return nuovo;
}

// Too long for one line, it leaves more than its last word on the second.
QString senzaVedova(QString nome)
{
    // Each turn binds the last ordinary blank, and the second no longer sees the one already
    // replaced: in "Collegio dei Ragionieri di Roma" the last three words end up together.
    for (int legati = 0; legati < 2; ++legati) {
        if (const qsizetype spazio = nome.lastIndexOf(u' '); spazio > 0)
            nome[spazio] = QChar::Nbsp;
    }
    return nome;
}

// What every template may show, whoever fills it.
QHash<QString, QString> variabili(const Sessione &sessione)
{
    const Record ente = sessione.db.primaRiga(u"SELECT * FROM collegio_provinciale"_s).value();
    const auto dato = [&ente](const QString &etichetta, QStringView colonna) {
        const QString testo = ente.testo(colonna).trimmed();
        return testo.isEmpty() ? testo : etichetta + testo;
    };
    // Empty parts go before joining, so a missing fax number leaves neither its label nor a double
    // dash.
    const auto riga = [](QStringList dati) {
        dati.removeAll(QString());
        return dati.join(u" – "_s);
    };
    const QString &citta = sessione.collegio.citta;
    return {
        {u"Ente"_s, senzaVedova(sessione.collegio.nome)},
        {u"Sede"_s, riga({dato({}, u"ds_ind"), QString(dato({}, u"cd_cap") + u' ' + citta).trimmed(),
                          dato(u"C.F. "_s, u"cd_piva")})},
        {u"Contatti"_s, riga({dato(u"Tel. "_s, u"nr_tl_collegio"), dato(u"Fax "_s, u"nr_fax"), dato({}, u"e_mail"),
                              dato(u"PEC "_s, u"legalmail")})},
        {u"Citta"_s, Testi::inizialiMaiuscole(citta)},
        {u"Oggi"_s, testoData(sessione.dialogo.oggi())},
    };
}

} // namespace

QStringList ModelliLettera::elenco(const Sessione &sessione, const QString &prefisso)
{
    QStringList nomi;
    for (const QString &cartella : cartelle(sessione)) {
        for (const QFileInfo &file : QDir(cartella).entryInfoList({u"*.doc"_s, u"*.docx"_s}, QDir::Files, QDir::Name)) {
            const QString nome = file.completeBaseName().mid(prefisso.size());
            // With the prefix "LA_", the file "LA_Sollecito.doc" gives "Sollecito"; its conversion
            // would give "Sollecito.doc" and is left out.
            const bool suo = file.fileName().startsWith(prefisso, Qt::CaseInsensitive)
                             && !file.fileName().endsWith(convertito, Qt::CaseInsensitive);
            if (suo && !nomi.contains(nome, Qt::CaseInsensitive))
                nomi << nome;
        }
    }
    return nomi;
}

bool ModelliLettera::esiste(const Sessione &sessione, const QString &nome)
{
    return elenco(sessione, {}).contains(QFileInfo(nome).completeBaseName(), Qt::CaseInsensitive);
}

QString ModelliLettera::trova(const Sessione &sessione, const QString &nome)
{
    // The name must bring its extension: the suffix and one character for the dot are cut off,
    // whatever they are.
    const QString base = nome.chopped(QFileInfo(nome).suffix().size() + 1);
    for (const QString &cartella : cartelle(sessione)) {
        // Within a folder a .docx wins over a .doc, but a .doc in an earlier folder wins over a
        // .docx in a later one.
        if (const QString nuovo = Cartelle::cerca(cartella, base + u".docx"_s); !nuovo.isEmpty())
            return nuovo;
        if (const QString vecchio = Cartelle::cerca(cartella, base + u".doc"_s); !vecchio.isEmpty())
            return converti(vecchio);
    }
    throw Errore(u"Manca il modello "_s + nome);
}

DocumentoWord ModelliLettera::apri(const Sessione &sessione, const QString &nome)
{
    return apriFile(sessione, trova(sessione, nome));
}

DocumentoWord ModelliLettera::apriFile(const Sessione &sessione, const QString &percorso)
{
    QString file = percorso;
    if (!file.endsWith(u'x', Qt::CaseInsensitive)) {
        esigiConvertibile(percorso);
        file = sessione.cartelle.temporanea() + QFileInfo(percorso).completeBaseName() + convertito;
        LibreOffice::converti(percorso, file);
    }
    DocumentoWord modello(file);
    modello.impostaVariabili(variabili(sessione));
    modello.rinnovaDate(sessione.dialogo.oggi());
    return modello;
}
