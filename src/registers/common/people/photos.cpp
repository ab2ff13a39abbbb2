/*
 * Finds a person's photo by file name alone, put together from the class and the record key, so a
 * photo belongs to whoever holds that key. Lookups go through percorso, whose empty string means
 * that there is no photo; showing, renumbering and deleting then do nothing. A change of key has a
 * fixed order: clear the new name, rename the file, commit, and rename it back if the commit
 * fails.
 */
#include "registers/common/people/photos.h"

#include "core/catalogue.h"
#include "core/set_aside.h"
#include "platform/documents/replace_file.h"
#include "platform/values/long_work.h"
#include "platform/values/picture_reader.h"
#include "platform/values/texts.h"
#include "registers/common/people/web_flag.h"

namespace {

// Class C with key 123 gives "C123.jpg", an applicant's key -1 gives "C-1.jpg". Nothing is put
// between folder and name, so tesserini() has to end with a separator. Whether the file exists is
// not asked here.
QString file(const Cartelle &cartelle, QStringView classe, int chiave)
{
    return cartelle.tesserini() + classe.toString() + QString::number(chiave) + u".jpg"_s;
}

} // namespace

QString Foto::percorso(const Sessione &sessione, QStringView classe, int chiave)
{
    const QString percorso = file(sessione.cartelle, classe, chiave);
    return QFileInfo::exists(percorso) ? percorso : QString();
}

bool Foto::presenti(const Sessione &sessione, QStringView classe)
{
    return !QDir(sessione.cartelle.tesserini()).entryList({classe.toString() + u"*.jpg"_s}, QDir::Files).isEmpty();
}

void Foto::mostra(const Sessione &sessione, QStringView classe, int chiave, QLabel *riquadro)
{
    mostra(percorso(sessione, classe, chiave), riquadro);
}

void Foto::mostra(const QString &file, QLabel *riquadro)
{
    if (file.isEmpty())
        return;
    const QPixmap foto = ridotta(file, riquadro->contentsRect().size());
    if (foto.isNull())
        return;
    riquadro->setPixmap(foto);
    riquadro->show();
}

QPixmap Foto::ridotta(const QString &file, const QSize &spazio)
{
    const QImage foto = LettoreImmagine(file, std::max(spazio.width(), spazio.height())).read();
    // Keeps the proportions: a picture of 300 x 400 in a space of 100 x 100 becomes 75 x 100.
    return foto.isNull() ? QPixmap()
                         : QPixmap::fromImage(foto.scaled(spazio, Qt::KeepAspectRatio, Qt::SmoothTransformation));
}

bool Foto::cambia(const Sessione &sessione, QStringView classe, int chiave, QWidget *finestra)
{
    const QString foto = file(sessione.cartelle, classe, chiave);
    // frmScan takes the path without its extension, so the name is cut at its last dot.
    const ImmagineDaGestire immagine{foto.left(foto.lastIndexOf(u'.'))};
    if (!Catalogo::apri(sessione, u"frmScan"_s, {.dati = immagine}, finestra).confermato)
        return false;
    FlagWeb::impostaClasse(sessione, classe, chiave);
    return true;
}

void Foto::libera(const Cartelle &cartelle, QStringView classe, int chiave)
{
    if (const QFileInfo foto(file(cartelle, classe, chiave)); foto.exists())
        accantona(cartelle, u"Foto"_s, {foto.filePath()});
}

void Foto::rinumera(const Sessione &sessione, QStringView classe, int chiave, int nuova)
{
    const QString foto = percorso(sessione, classe, chiave);
    // QFile::rename doesn't overwrite: it fails when a photo already lies under the new key. That
    // is why confermaConChiave calls libera first.
    if (!foto.isEmpty() && !QFile::rename(foto, file(sessione.cartelle, classe, nuova)))
        throw Errore(u"Impossibile rinominare il file '"_s + QDir::toNativeSeparators(foto) + u"'."_s);
}

void Foto::elimina(const Sessione &sessione, QStringView classe, int chiave)
{
    const QString foto = percorso(sessione, classe, chiave);
    if (!foto.isEmpty() && !QFile::remove(foto))
        throw Errore(u"Impossibile eliminare il file '"_s + QDir::toNativeSeparators(foto) + u"'."_s);
}

Foto::Esportate Foto::esporta(const Sessione &sessione, const QString &cartella, const std::vector<Record> &membri)
{
    Esportate esito;
    QSet<QString> scritti;
    LavoroLungo lavoro(u"Esportazione Foto"_s, int(membri.size()));
    for (const Record &membro : membri) {
        // Copied and missing together are the rows done so far, which is what the progress needs.
        if (!lavoro.prosegue(esito.copiate + esito.mancanti))
            throw Interrotto(u"Operazione interrotta: foto esportate %1."_s.arg(esito.copiate));
        const QString foto = percorso(sessione, u"C", membro.intero(u"cd_matr"));
        const QString nome =
            Testi::filtraCaratteri(membro.testo(u"cd_fiscale"), Testi::Ammessi::Alfanumerici).toUpper();
        // The set knows the names of this run alone, not what lay in the folder before.
        if (foto.isEmpty() || nome.isEmpty() || scritti.contains(nome)) {
            ++esito.mancanti;
        } else {
            const QString copia = QDir(cartella).filePath(nome + u".jpg"_s);
            sostituisciFile(foto, copia);
            scritti << nome;
            ++esito.copiate;
        }
    }
    return esito;
}

void Foto::confermaConChiave(const Sessione &sessione, Transazione &transazione, QStringView classe, int prima,
                             int dopo)
{
    // With an unchanged key libera would set aside the person's own photo.
    if (prima == dopo)
        return transazione.conferma();
    libera(sessione.cartelle, classe, dopo);
    rinumera(sessione, classe, prima, dopo);
    try {
        transazione.conferma();
    } catch (const EsitoIncerto &) {
        // The commit may have reached the database, so the photo stays under the new key; this has
        // to be caught ahead of the general Errore.
        throw;
    } catch (const Errore &) {
        // The old key is still valid. As libera emptied the new name, what lies there now can only
        // be this person's photo.
        rinumera(sessione, classe, dopo, prima);
        throw;
    }
}
