/*
 * Keeps the documents of persons, groups and procedures as rows in the database with a file for
 * each in a common folder. Adding and deleting pair a Transazione with a Deposito and confirm the
 * two together, so that row and file do not drift apart. fileDi() only prepares the removal of
 * files and leaves the rest to its caller.
 */
#include "protocol/service/archive.h"

#include "core/set_aside.h"
#include "platform/values/files.h"
#include "registers/common/people/person_class.h"

namespace {

QString cartella(const Sessione &sessione)
{
    // The closing slash lets callers append a file name directly.
    return sessione.cartelle.padre() + u"Documenti/"_s;
}

QString estensione(const QString &file)
{
    // Looks at the file name alone, so a dot in a folder's name does not count. "atto.pdf.p7m"
    // gives ".p7m", and a name without a dot gives nothing.
    const QFileInfo nome(file);
    return nome.fileName().contains(u'.') ? u'.' + nome.suffix() : QString();
}

} // namespace

QString Archivio::nomeProprietario(Database &db, const QString &classe, int cdMatr)
{
    static const QHash<QString, QString> registri{
        {u"C"_s, u" (Ravi)"_s}, {u"P"_s, u" (Prat.)"_s}, {u"A"_s, u" (STP)"_s}, {u"G"_s, u" (Gruppi)"_s}};
    if (!registri.contains(classe))
        return {};
    // Table and key column cannot be bound as parameters, so they are put into the text; the
    // number is bound.
    const TabellaPersona tabella = tabellaPersona(classe);
    const auto riga = db.primaRiga(u"SELECT * FROM %1 WHERE %2 = ?"_s.arg(tabella.nome, tabella.chiave), cdMatr);
    if (!riga)
        return {};
    // Classes C and P have a surname and a first name, A and G a single description.
    const bool persona = classe == u"C" || classe == u"P";
    return (persona ? riga->testo(u"ds_cognome") + u' ' + riga->testo(u"ds_nome") : riga->testo(u"ds_descrizione"))
           + registri[classe];
}

QString Archivio::percorso(const Sessione &sessione, const Record &documento)
{
    // Only the last part of the stored name is used, so a path in the column cannot lead out of
    // the folder.
    return cartella(sessione) + QFileInfo(documento.testo(u"ds_nomefile")).fileName();
}

qint64 Archivio::NuovoDocumento(const Sessione &sessione, const QVariantMap &valori, const QString &file,
                                bool modificabile)
{
    Protocollo::Deposito deposito(sessione.cartelle, cartella(sessione));
    // The source is read before the transaction begins, so an unreadable file fails before there
    // is a row.
    const QString copia = deposito.prepara(leggiFile(file));
    // Keeps at most the read permissions, on the copy and not on the user's own file.
    if (!modificabile)
        QFile::setPermissions(copia,
                              QFile::permissions(copia) & (QFile::ReadOwner | QFile::ReadGroup | QFile::ReadOther));

    Transazione transazione(sessione.db);
    sessione.db.inserisci(u"documenti"_s, valori);
    const qint64 id = sessione.db.ultimaChiave();
    // The name needs the key, which exists only after the insert; hence the update that follows.
    // Key 57 and "lettera.pdf" give "0000000057.pdf".
    const QString nome = u"%1"_s.arg(id, 10, 10, QChar(u'0')) + estensione(file);
    sessione.db.esegui(u"UPDATE documenti SET ds_nomefile = ? WHERE id_documento = ?"_s, nome, id);
    // The key is new, so a file already bearing this name does not belong to the row; it is set
    // aside instead of being overwritten.
    if (const QString altrui = cartella(sessione) + nome; QFileInfo::exists(altrui))
        accantona(sessione.cartelle, u"Documento"_s, {altrui});
    deposito.chiama(copia, nome);
    deposito.metti();
    Protocollo::Deposito::conferma(transazione, {&deposito});
    return id;
}

void Archivio::elimina(const Sessione &sessione, const Record &documento)
{
    const QFileInfo file(percorso(sessione, documento));
    Protocollo::Deposito deposito(sessione.cartelle, file.path());
    Transazione transazione(sessione.db);
    // The row goes first. If it is already gone, the method ends quietly and does not complain
    // about a file that went with it.
    if (sessione.db.esegui(u"DELETE FROM documenti WHERE id_documento = ?"_s, documento.lungo(u"id_documento")) == 0)
        return; // another workstation was quicker
    // A refusal here leaves the transaction unconfirmed, and so the row stays.
    esigi(file.isFile(), u"Impossibile eliminare il documento: il file %1 non esiste."_s.arg(
                             QDir::toNativeSeparators(file.filePath())));
    deposito.togli(file.fileName());
    deposito.metti();
    Protocollo::Deposito::conferma(transazione, {&deposito});
}

Protocollo::Deposito Archivio::fileDi(const Sessione &sessione, QStringView classe, int cdMatr)
{
    Protocollo::Deposito deposito(sessione.cartelle, cartella(sessione));
    // Rows without a file name have nothing to remove. The removals are only noted here; the
    // caller has to carry them out and confirm them.
    for (const Riga &riga : sessione.db.righe(u"SELECT ds_nomefile FROM documenti WHERE cd_classe = ? AND cd_matr = ? "
                                              "AND ds_nomefile <> ''"_s,
                                              classe.toString(), cdMatr))
        deposito.togli(QFileInfo(riga.testo(0)).fileName());
    return deposito;
}
