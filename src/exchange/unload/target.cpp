/*
 * Checks the file that an unload is to fill and writes tables into it. controlla() refuses
 * unsuitable paths and asks before replacing foreign content; Scrittore::apri() then gives the
 * writer for the kind of file. A writer takes tabella(), then the riga() calls for that table, and
 * concludi() once at the end. The database writer builds its file in a temporary folder and puts
 * it in place on concludi(), while the sheet writer passes its rows on to ScrittoreFogli.
 */
#include "exchange/unload/target.h"

#include "platform/database/database.h"
#include "platform/database/presence.h"
#include "platform/documents/replace_file.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "platform/values/refusal.h"
#include "ui/save_choice.h"

#include <fcntl.h>

namespace Scarico {
namespace {

// Another program holds a lock on the file, or one of ours works on it as its register.
bool DatabaseInUso(const QString &percorso)
{
    QFile file(percorso);
    // A file that does not exist yet ends here too, as not in use.
    if (!file.open(QIODevice::ReadOnly))
        return false;
    // LibreOffice says so with a file beside it, which other workstations see too.
    if (const QFileInfo aperto(percorso); aperto.dir().exists(u".~lock.%1#"_s.arg(aperto.fileName())))
        return true;
    // Zeroed, so the range starts at the beginning of the file, and a length of 0 means up to its
    // end.
    struct flock blocco
    {
    };
    // Asking about a write lock makes read locks of others count as a conflict too. F_GETLK takes
    // no lock: it sets l_type to F_UNLCK when nothing stands in the way, and it does not report
    // locks of this same process.
    blocco.l_type = F_WRLCK;
    if (::fcntl(file.handle(), F_GETLK, &blocco) == 0 && blocco.l_type != F_UNLCK)
        return true;
    // Resolved through symbolic links, so that the file is found beside the real database. Without
    // it there is no need to try for exclusive use.
    if (!QFile::exists(QFileInfo(percorso).canonicalFilePath() + u".blocchi"_s))
        return false;
    try {
        // Held just for this block: getting it shows that nobody else has the database, and
        // DatabaseAperto shows the opposite.
        const UsoEsclusivo prova(percorso);
        return false;
    } catch (const DatabaseAperto &) {
        return true;
    }
}

// What an older file of that name holds; nothing when it is of another kind.
QStringList tabelleDi(const Destinazione &vecchia)
{
    if (vecchia.tipo == TipoFile::Excel)
        return nomiFogli(vecchia.percorso);
    QStringList nomi;
    try {
        Database database(vecchia.percorso, Database::SolaLettura);
        // Indexes, views and triggers are listed as well, so a database that has them does not
        // pass for one of our plain tables.
        for (const Riga &riga : database.righe(u"SELECT name FROM sqlite_master"_s))
            nomi << riga.testo(0);
    } catch (const ErroreDatabase &) {
        // An unreadable file gives an empty list, which matches no expected tables, so controlla()
        // goes on to its question.
        return {};
    }
    return nomi;
}

QString tipoSql(Tipo tipo)
{
    switch (tipo) {
    case Tipo::Intero: return u"INTEGER"_s;
    case Tipo::Data: return u"DATE"_s;
    case Tipo::Spunta: return u"BOOLEAN"_s;
    default: return u"TEXT"_s;
    }
}

class ScrittoreDatabase : public Scrittore
{
public:
    explicit ScrittoreDatabase(const QString &percorso) : m_percorso(percorso)
    {
        if (!m_cartella.isValid())
            throw Errore(u"Impossibile creare il file di lavoro: %1"_s.arg(m_cartella.errorString()));
        m_db.emplace(lavoro(), Database::CreaSeManca);
        m_db->eseguiTutti(u"PRAGMA synchronous = OFF"_s); // it is copied once it is whole
        // One transaction for the whole file, as a commit for each row would be slow.
        m_transazione.emplace(*m_db);
    }

    void tabella(const QString &nome, const Dati &dati) override
    {
        QStringList colonne;
        for (const Dato &dato : dati)
            colonne << identificatore(dato.nome) + u' ' + tipoSql(dato.tipo);
        m_db->esegui(u"CREATE TABLE %1 (%2)"_s.arg(identificatore(nome), colonne.join(u", "_s)));
        // One placeholder for each column: three columns give ?,?,?. There has to be at least one
        // column.
        m_inserimento = u"INSERT INTO %1 VALUES (?%2)"_s.arg(identificatore(nome), u",?"_s.repeated(dati.size() - 1));
    }

    void riga(const QVariantList &valori) override { m_db->esegui(m_inserimento, valori); }

    void concludi() override
    {
        // The order matters: commit, drop the transaction while its database still exists, close
        // the database, and only then put the finished file in place.
        m_transazione->conferma();
        m_transazione.reset();
        m_db.reset();
        sostituisciFile(lavoro(), m_percorso);
    }

private:
    QString lavoro() const { return m_cartella.filePath(u"UnloadData.mdb"_s); }

    const QString m_percorso;
    // Declared before the database, so it is destroyed after it: the connection is closed before
    // the folder is removed. Work without concludi() disappears with the folder.
    QTemporaryDir m_cartella;
    std::optional<Database> m_db;
    std::optional<Transazione> m_transazione;
    QString m_inserimento;
};

class ScrittoreCartella : public Scrittore
{
public:
    explicit ScrittoreCartella(const QString &percorso) : m_fogli(percorso) { }

    void tabella(const QString &nome, const Dati &dati) override
    {
        // The positions belong to one table, so those of the previous sheet have to go.
        m_spunte.clear();
        std::vector<ColonnaFoglio> colonne;
        for (const Dato &dato : dati) {
            if (dato.tipo == Tipo::Spunta)
                m_spunte << qsizetype(colonne.size());
            // Yes/No columns are text as well, because riga() writes words into them.
            const Formato altro = dato.tipo == Tipo::Intero ? Formato::Numero : Formato::Testo;
            colonne.push_back({dato.nome, dato.tipo == Tipo::Data ? Formato::Data : altro});
        }
        m_fogli.foglio(nome, std::move(colonne));
    }

    void riga(const QVariantList &valori) override
    {
        QVariantList celle = valori;
        for (const qsizetype i : std::as_const(m_spunte))
            celle[i] = celle[i].toBool() ? u"Sì"_s : u"No"_s;
        m_fogli.riga(celle);
    }

    void concludi() override { m_fogli.concludi(); }

private:
    ScrittoreFogli m_fogli;
    QList<qsizetype> m_spunte;
};

} // namespace

QString Destinazione::descrizione() const
{
    // TipoFile::Access stands for the file of ScrittoreDatabase, which is SQLite whatever its
    // extension, hence this explanation for the user.
    const QString lettori =
        u"\n\nÈ un database SQLite: lo leggono DB Browser for SQLite e i programmi con un driver per "
        "SQLite, non Access né LibreOffice. Per questi serve il file di Excel."_s;
    return QDir::toNativeSeparators(percorso) + (tipo == TipoFile::Access ? lettori : QString());
}

bool percorsoUtilizzabile(const QString &percorso)
{
    const QFileInfo file(percorso);
    return !percorso.isEmpty() && !file.isDir() && file.dir().exists();
}

void controlla(const Sessione &sessione, const Destinazione &destinazione, QStringList tabelle, const QString &titolo,
               const TestiRifiuto &testi)
{
    const QString &percorso = destinazione.percorso;
    // Sends each refusal to the same control, with the same icon and title.
    const auto occorre = [&](bool condizione, const QString &messaggio) {
        esigi(condizione, messaggio, u"cmdSfoglia"_s, Icona::Informazione, titolo);
    };
    occorre(!percorso.endsWith(u"kestrova.mdb", Qt::CaseInsensitive),
            u"Il nome del file kestrova.mdb non è ammesso per l'esportazione dati !"_s);
    const QString estensione = destinazione.tipo == TipoFile::Excel ? u".xls"_s : u".mdb"_s;
    occorre(percorso.endsWith(estensione, Qt::CaseInsensitive), testi.nomeErrato);
    occorre(percorsoUtilizzabile(percorso), TestiRifiuto().nomeErrato);
    const QString cartella = QFileInfo(percorso).absolutePath();
    occorre(QFileInfo(cartella).isWritable(),
            u"Impossibile scrivere nella cartella %1"_s.arg(QDir::toNativeSeparators(cartella)));
    // First ours: merely opening and closing such a file would drop the engine's locks on it.
    try {
        rifiutaDatabaseAperto(percorso);
        sessione.dialogo.rifiutaFileUfficio(percorso, u'*' + estensione);
    } catch (const Errore &suo) {
        // Raised again through occorre(), so that the message of the inner check appears under the
        // caller's title.
        occorre(false, QString::fromUtf8(suo.what()));
    }
    occorre(!DatabaseInUso(percorso), testi.inUso);
    // With a new file there is nothing to replace.
    if (tabelle.isEmpty() || !QFileInfo::exists(percorso))
        return;
    QStringList presenti = tabelleDi(destinazione);
    // Both lists are sorted, so the order of the tables does not count. The same names mean an
    // earlier unload, which is replaced without a question.
    presenti.sort();
    tabelle.sort();
    if (presenti == tabelle)
        return;
    // Beside the register lie the mail and the copies.
    occorre(
        destinazione.tipo == TipoFile::Excel
            || QFileInfo(QFileInfo(percorso).canonicalFilePath()).dir() != QDir(sessione.cartelle.database),
        u"Il file %1 è un database dell'ufficio: scegliere un altro nome."_s.arg(QDir::toNativeSeparators(percorso)));
    proseguiSe(sostituibili(sessione.dialogo, {percorso}));
}

std::unique_ptr<Scrittore> Scrittore::apri(const Destinazione &destinazione)
{
    // Checked again here, since time may have passed after controlla(), or a caller may not have
    // used it.
    rifiutaDatabaseAperto(destinazione.percorso);
    if (destinazione.tipo == TipoFile::Excel)
        return std::make_unique<ScrittoreCartella>(destinazione.percorso);
    return std::make_unique<ScrittoreDatabase>(destinazione.percorso);
}

} // namespace Scarico
