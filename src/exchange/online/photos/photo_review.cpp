/*
 * Settles a photo that a member has sent, by accepting or cancelling it. Both paths check that the
 * row is still the one the user saw, then ElaboraFoto checks again inside a transaction, records
 * the new state and removes the received file. Accepting also puts the photo in the office's
 * folder; cancelling first clears its name on the service.
 */
#include "exchange/online/photos/photo_review.h"

#include "exchange/online/photos/photo_exchange.h"
#include "platform/database/locks.h"
#include "platform/values/files.h"
#include "platform/values/picture_reader.h"

namespace Sorvane {

namespace {

QString nome(const Record &foto)
{
    return nomeFoto(foto.testo(u"Classe"), foto.intero(u"CdMatr"));
}

// A second upload takes the row of the first: the user decides only on the photo that he has seen.
void controlla(Database &db, const Record &foto)
{
    // IS, unlike =, also matches NULL with NULL, so a row without a date can still be settled.
    esigi(db.esiste(u"SELECT 1 FROM SorvaneFoto WHERE IDProgressivo = ? AND Stato = 'N' AND DataAggiornamento IS ?"_s,
                    foto.intero(u"IDProgressivo"), foto.valore(u"DataAggiornamento")),
          u"La foto è stata elaborata o sostituita da un altro utente!"_s);
    esigi(db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ?"_s, foto.intero(u"CdMatr")),
          u"Attenzione, anagrafica non trovata su Ravi!"_s);
}

void ElaboraFoto(const Sessione &sessione, const Record &foto, const QString &stato,
                 const std::function<void()> &sistemaFile = {})
{
    Database &db = sessione.db;
    Transazione transazione(db);
    // Repeated although the callers have checked: the row may have changed in between.
    controlla(db, foto);
    db.esegui(u"UPDATE ragioniere SET fl_web = 1 WHERE cd_matr = ?"_s, foto.intero(u"CdMatr"));
    db.esegui(u"UPDATE SorvaneFoto SET Stato = ? WHERE IDProgressivo = ?"_s, stato, foto.intero(u"IDProgressivo"));
    // Runs before conferma(), so that an exception while writing the files leaves the new state
    // unconfirmed.
    if (sistemaFile)
        sistemaFile();
    transazione.conferma();
    QFile::remove(fotoRicevuta(sessione, foto)); // one that stays is replaced by his next
}

void sostituisci(const QString &cartella, const QString &file, const QByteArray &nuova)
{
    // The same photo a second time must not push the old one out of the bin.
    const QByteArray vecchia = QFileInfo::exists(cartella + file) ? leggiFile(cartella + file) : nuova;
    if (vecchia != nuova) {
        creaCartella(cartella + u"Cestino"_s);
        scriviFile(cartella + u"Cestino/"_s + file, vecchia);
    }
    scriviFile(cartella + file, nuova);
}

} // namespace

QString fotoRicevuta(const Sessione &sessione, const Record &foto)
{
    return cartellaFotoRicevute(sessione) + nome(foto);
}

void accettaFoto(const Sessione &sessione, const Record &foto)
{
    const BloccoRecord blocco(sessione.db, u"ragioniere"_s, foto.intero(u"CdMatr"));
    controlla(sessione.db, foto);
    const QByteArray nuova = leggiFile(fotoRicevuta(sessione, foto));
    // The picture is decoded before a row or file is changed; an unreadable one stays waiting in
    // state N.
    esigi(!LettoreImmagine(fotoRicevuta(sessione, foto)).read().isNull(),
          u"Il file ricevuto non è un'immagine leggibile!"_s);
    ElaboraFoto(sessione, foto, u"S"_s, [&] { sostituisci(sessione.cartelle.tesserini(), nome(foto), nuova); });
}

void annullaFoto(const Sessione &sessione, const Record &foto)
{
    controlla(sessione.db, foto);
    // Comes before the local change: if the service cannot be reached, the row keeps its N and the
    // cancellation can be repeated.
    dimenticaFotoInviata(clsSorvane(sessione), foto.intero(u"IdAnagrafica"));
    ElaboraFoto(sessione, foto, u"A"_s);
}

} // namespace Sorvane
