#include "platform/documents/libreoffice.h"

#include "platform/documents/replace_file.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"

namespace {

constexpr int alLavoro = 200; // files in one call: more only fill its memory
constexpr std::chrono::seconds avvio{60};
constexpr std::chrono::seconds perFile{10};
constexpr std::chrono::seconds perMegabyte{30}; // a sheet of the whole register has millions of cells

constexpr char versioneMai[] = "999.0"; // whatever comes is no news to the user

QString programma()
{
    for (const QString &nome : {u"soffice"_s, u"libreoffice"_s}) {
        if (const QString trovato = Programma::cerca(nome); !trovato.isEmpty())
            return trovato;
    }
    throw Errore(u"LibreOffice non è installato!"_s);
}

// What the program calls the formats that its own guess by extension would miss.
QString formato(const QString &estensione)
{
    static const QHash<QString, QString> formati{
        // A finished letter: its fields are no longer to be filled in, and comments stay in the office.
        {u"pdf"_s, uR"(pdf:writer_pdf_Export:{"ExportFormFields":{"type":"boolean","value":"false"},)"
                   uR"("ExportNotes":{"type":"boolean","value":"false"}})"_s},
        {u"docx"_s, u"docx:MS Word 2007 XML"_s},
        {u"xls"_s, u"xls:MS Excel 97"_s},
    };
    return formati.value(estensione, estensione);
}

struct Impostazione
{
    const char *gruppo;
    const char *nome;
    const char *valore;
};

void scriviProfilo(const QString &cartella, std::initializer_list<Impostazione> impostazioni)
{
    QByteArray voci;
    for (const auto &[gruppo, nome, valore] : impostazioni)
        voci += QByteArray(R"(<item oor:path="/org.openoffice.)") + gruppo + R"("><prop oor:name=")" + nome
                + R"(" oor:op="fuse"><value>)" + valore + "</value></prop></item>";
    creaCartella(cartella + u"/user"_s);
    scriviFile(cartella + u"/user/registrymodifications.xcu"_s,
               R"(<oor:items xmlns:oor="http://openoffice.org/2001/registry">)" + voci + "</oor:items>");
}

// A profile of its own, with two settings. Without the first it would print a blank sheet between joined letters that
// each begin at page 1. Without the second it would take itself for newly installed, and test its graphics for seconds.
QStringList senzaFinestra(const QDir &cartella)
{
    scriviProfilo(cartella.filePath(u"profilo"_s), {{"Office.Writer/Print", "EmptyPages", "false"},
                                                    {"Setup/Product", "ooSetupLastVersion", versioneMai}});
    return {u"-env:UserInstallation="_s + QUrl::fromLocalFile(cartella.filePath(u"profilo"_s)).toString(),
            u"--headless"_s, u"--norestore"_s};
}

// Its own copies of the files stay in that folder too: when it is ended half way it removes none. Says what it
// complains of.
QByteArray eseguiIn(const QDir &cartella, const QStringList &argomenti, std::chrono::seconds attesa)
{
    const QStringList comando{u"TMPDIR="_s + cartella.path(), programma()};
    try {
        return Programma{
            u"/usr/bin/env"_s, comando + argomenti, {}, attesa, u"LibreOffice sta elaborando i documenti ..."_s}
            .esegui()
            .errori;
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &) {
        throw Errore(u"LibreOffice si è interrotto prima di concludere la conversione."_s);
    }
}

// Files of the same extension, numbered, since their names may be the same in different folders.
void convertiInsieme(std::span<const LibreOffice::Conversione> file, QStringList &mancanti)
{
    QTemporaryDir lavoro;
    const QDir cartella(lavoro.path());
    const QString estensione = QFileInfo(file.front().a).suffix().toLower();
    QStringList argomenti = senzaFinestra(cartella);
    argomenti << u"--convert-to"_s << formato(estensione) << u"--outdir"_s << cartella.filePath(u"fatti"_s);
    if (!file.front().filtro.isEmpty())
        argomenti << u"--infilter="_s + file.front().filtro;
    int numero = 0;
    auto attesa = avvio;
    for (const auto &[da, a, filtro] : file) {
        attesa += perFile + perMegabyte * (QFileInfo(da).size() / 1'000'000);
        const QString copia = cartella.filePath(QString::number(numero++) + u'.' + QFileInfo(da).suffix());
        if (QFile::copy(da, copia))
            argomenti << copia;
    }

    const QByteArray lamentele = eseguiIn(cartella, argomenti, attesa);

    numero = 0;
    for (const auto &[da, a, filtro] : file) {
        const QString fatto = u"fatti/%1.%2"_s.arg(numero++).arg(estensione);
        if (lamentele.contains('/' + fatto.toUtf8() + '>')) // of what the disk hasn't taken it leaves a part
            QFile::remove(cartella.filePath(fatto));
        try {
            sostituisciFile(cartella.filePath(fatto), a);
        } catch (const Errore &) {
            mancanti << QDir::toNativeSeparators(a);
        }
    }
}

} // namespace

void LibreOffice::converti(const std::vector<Conversione> &file)
{
    QStringList mancanti;
    for (std::span<const Conversione> resto(file); !resto.empty();) {
        const size_t quanti = std::min<size_t>(resto.size(), alLavoro);
        convertiInsieme(resto.first(quanti), mancanti);
        resto = resto.subspan(quanti);
    }
    if (!mancanti.isEmpty())
        throw NonConvertiti(u"LibreOffice non ha prodotto:\n"_s + mancanti.join(u'\n'));
}

void LibreOffice::converti(const QString &da, const QString &a)
{
    converti({{da, a}});
}

void LibreOffice::stampa(const QStringList &file, const QString &stampante)
{
    const QTemporaryDir lavoro;
    const QDir cartella(lavoro.path());
    eseguiIn(cartella, senzaFinestra(cartella) + QStringList{u"--pt"_s, stampante} + file,
             std::chrono::minutes(10) + perFile * file.size());
}

bool LibreOffice::legge(const QString &percorso)
{
    static const QStringList estensioni = u"doc docx dot dotx odt rtf txt htm html xls xlsx ods csv"_s.split(u' ');
    return estensioni.contains(QFileInfo(percorso).suffix(), Qt::CaseInsensitive);
}

void LibreOffice::preparaPrimoAvvio()
{
    const QString suo = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + u"/libreoffice/4"_s;
    if (!QFileInfo::exists(suo))
        scriviProfilo(suo, {{"Office.Common/Misc", "ShowTipOfTheDay", "false"},
                            {"Office.Linguistic/General", "UILocale", "it"},
                            {"Office.Writer/Print", "EmptyPages", "false"}, // between letters that end on odd ones
                            {"Setup/Product", "ooSetupLastVersion", versioneMai}});
}

void LibreOffice::apri(const QString &percorso)
{
    Programma{programma(), {u"--nologo"_s, QFileInfo(percorso).absoluteFilePath()}}.avvia();
}
