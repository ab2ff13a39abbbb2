/*
 * Decides which areas a user may work in, reads the college's record and finds the folders and
 * print layouts of the installation. The folders derive from the path of the database: shared ones
 * are made in the parent of its folder, while the supplied files are sought upwards from the
 * program. The user's own folders come from the system's standard places instead. Failures to make
 * a folder, and an empty college record, are thrown as Errore; a layout that is not found gives an
 * empty text.
 */
#include "core/session.h"

#include "platform/values/files.h"
#include "platform/values/plain_letters.h"

namespace {

// Older versions of the program put a copy of every layout into Stampe, which would hide the new ones for ever.
bool copiaMaiCambiata(const QString &percorso, const QString &dati)
{
    // Read once per process, so the folder given at the first call counts for all later ones. Each
    // line is compared with a SHA-1 in lower-case hexadecimal.
    static const QList<QByteArray> note = leggiFile(dati + u"stampe-copiate.txt"_s).split('\n');
    return note.contains(QCryptographicHash::hash(leggiFile(percorso), QCryptographicHash::Sha1).toHex());
}

QString soloSua(const QString &in)
{
    // An existing folder passes mkpath, but on Unix only its owner can change its permissions, so
    // one made here by another user ends in the error.
    const QString cartella = in + u"/Tessavorne/"_s;
    if (!QDir().mkpath(cartella)
        || !QFile::setPermissions(cartella, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner))
        throw Errore(u"Impossibile usare la cartella "_s + QDir::toNativeSeparators(cartella));
    return cartella;
}

} // namespace

bool Utente::puo(Area area, int diritto) const
{
    if (area == Area::Amministratori)
        return amministratore();
    // Stands before the test for Libera: level 3 may modify nothing, not even there.
    if (diritto == Modificare && livello == u"3")
        return false;
    if (area == Area::Libera)
        return true;
    if (area == Area::AlboOPraticanti)
        return puo(Area::Albo, diritto) || puo(Area::Praticanti, diritto);
    const auto trovata = diritti.find(area);
    // All the bits asked for must be present: with 5 stored (Aprire and Stampare), 4 is granted
    // and 2 refused. Administrators too need an entry here.
    return trovata != diritti.end() && (trovata->second & diritto) == diritto;
}

Collegio Collegio::leggi(Database &db)
{
    const auto riga = db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    if (!riga)
        throw Errore(u"L'anagrafica dell'ente è vuota: il database non è completo."_s);
    Collegio collegio;
    collegio.citta = riga->testo(u"ds_citta").trimmed();
    collegio.nome = riga->testo(u"ds_collegio").trimmed();
    if (!collegio.citta.isEmpty() && !regionale(db)) // a new register has no town yet
        collegio.nome += u" DI "_s + collegio.citta;
    collegio.provincia = riga->testo(u"cd_sg_prov").trimmed();
    collegio.codiceCliente = riga->testo(u"CodiceCliente").trimmed();
    collegio.idCliente = riga->intero(u"IDCliente");
    collegio.idTipoOrdine = riga->intero(u"IDTipoOrdine");
    collegio.codiceIpa = riga->testo(u"cod_ipa").trimmed();
    collegio.codiceFiscale = riga->testo(u"cd_piva").trimmed();
    collegio.partitaIva = riga->testo(u"cd_partita_iva").trimmed();
    // MAX over an empty table is NULL, which toInt turns into 0; the lower bound makes it one
    // register.
    collegio.numeroAlbi = std::max(1, db.valore(u"SELECT MAX(nr_albo) FROM tb_collegio_setup"_s).toInt());
    // Needs provincia, read above; without a match the code stays 0.
    collegio.cdConcessione =
        db.valore(u"SELECT MIN(cd_concessione) FROM concessionario JOIN tb_comune USING (cd_comune) "
                  "WHERE cd_sg_prov = ?"_s,
                  collegio.provincia)
            .toInt();
    collegio.codiceTribunale = db.valore(u"SELECT codice_trib FROM italia_comuni_tribunale "
                                         "JOIN italia_comuni USING (ISTAT) "
                                         "WHERE stesso_luogo(Comune, ?) AND Provincia = ? AND DataFine IS NULL"_s,
                                         collegio.citta, collegio.provincia)
                                   .toInt();
    return collegio;
}

bool Collegio::regionale(Database &db)
{
    const auto riga = db.primaRiga(
        u"SELECT ds_collegio, ds_regione FROM collegio_provinciale JOIN tb_italia_prov USING (cd_sg_prov)"_s);
    const QString regione = riga ? nomeDiLuogo(riga->testo(u"ds_regione")) : QString();
    // Every text contains the empty one, so without the first test a missing region would make any
    // college regional. It also keeps a missing row from being read.
    return !regione.isEmpty() && nomeDiLuogo(riga->testo(u"ds_collegio")).contains(regione);
}

Cartelle Cartelle::di(const QString &percorsoDatabase)
{
    Cartelle cartelle;
    cartelle.programma = QCoreApplication::applicationDirPath() + u'/';
    cartelle.database = QFileInfo(percorsoDatabase).absolutePath() + u'/';
    // Installed beside the programs; in a build folder one or two floors up.
    QDir cerca(cartelle.programma);
    // Stops at the first folder that holds data/schema, or at the root, where cdUp fails.
    while (!cerca.exists(u"data/schema"_s) && cerca.cdUp())
        ;
    cartelle.dati = cerca.absoluteFilePath(u"data/"_s);
    return cartelle;
}

QString Cartelle::padre() const
{
    // absolutePath of QDir drops the final separator; with it, QFileInfo would give the folder
    // itself. So /a/db/ becomes /a/db and then /a/.
    return QFileInfo(QDir(database).absolutePath()).absolutePath() + u'/';
}

QString Cartelle::crea(const QString &nome) const
{
    const QString cartella = padre() + nome + u'/';
    if (!QDir().mkpath(cartella))
        throw Errore(u"Impossibile creare la cartella "_s + cartella);
    return cartella;
}

QString Cartelle::temporanea()
{
    // Under the common temporary folder anybody could have taken our name.
    return soloSua(QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation));
}

QString Cartelle::perDaFuori()
{
    QTemporaryDir nuova(temporanea() + u"XXXXXX"_s);
    if (!nuova.isValid())
        throw Errore(u"Impossibile creare una cartella temporanea: "_s + nuova.errorString());
    // Otherwise the folder would be deleted as soon as this function returns.
    nuova.setAutoRemove(false);
    return nuova.path() + u'/';
}

QString Cartelle::conservata()
{
    return soloSua(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation));
}

bool Cartelle::custodisce(const QString &percorso) const
{
    // In Documenti, which may be the user's own, its files bear the number of their record. Templates and layouts may
    // lie beside the database.
    static const QRegularExpression suoi(
        uR"(^(segreti2?\.key$|Scan/|Stampe/|Tesserini/|Sorvane/|Allegati[^/]*/|Documenti/\d{10}\b)|\bVekMailFax/)"
        uR"(|^[^./][^/]*/[^/]+\.(?i:docx?|dotx?|rpt|xsl)$)"_s);
    const QString vero = QFileInfo(percorso).canonicalFilePath(); // empty where there is none yet
    // Both sides are canonical, so links don't disguise a path. Documenti/0000000123.pdf matches,
    // Documenti/lettera.pdf does not; a .docx matches exactly one folder down.
    return !vero.isEmpty() && QDir(QFileInfo(padre()).canonicalFilePath()).relativeFilePath(vero).contains(suoi);
}

QString Cartelle::cerca(const QString &cartella, const QString &nome)
{
    const QDir dove(cartella);
    // The exact spelling wins over a file that differs only in capitals.
    if (dove.exists(nome))
        return dove.absoluteFilePath(nome);
    // The installation grew up on a file system that does not tell capitals apart.
    for (const QString &presente : dove.entryList(QDir::Files)) {
        if (presente.compare(nome, Qt::CaseInsensitive) == 0)
            return dove.absoluteFilePath(presente);
    }
    return {};
}

QString Cartelle::trovaFileStampa(const QString &nome) const
{
    const QString fornito = cerca(dati + u"stampe/"_s, nome);
    for (const QString &cartella : {stampe(), database}) {
        const QString suo = cerca(cartella, nome);
        // An unchanged old copy is passed over only if there is a supplied layout to take its
        // place; otherwise it is still used.
        if (!suo.isEmpty() && (fornito.isEmpty() || !copiaMaiCambiata(suo, dati)))
            return suo;
    }
    return fornito;
}
