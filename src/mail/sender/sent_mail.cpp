/*
 * Opens the database of sent mail, logs sendings in it and works out where their .eml files lie.
 * percorsoPosta turns the setting into the path that ApriDB opens and, if the setting contains a
 * slash, that the archive lies beside. registraInvio comes first for each sending, since its key
 * and year are what registraDestinatario and fileArchiviato work with. The year's folder is made
 * by CreaCartelleAnno alone; the others just name it.
 */
#include "mail/sender/sent_mail.h"

#include "core/set_aside.h"
#include "core/setting_names.h"
#include "platform/database/long_wait.h"
#include "platform/values/files.h"

namespace Spedizione {
namespace {

const Schema &schemaPosta(const Sessione &sessione)
{
    // Read once, at the first call; later calls get the same schema whatever session they pass.
    static const Schema schema = Schema::leggi(sessione.cartelle.dati + u"schema/sentmail.schema"_s);
    return schema;
}

// Older files lack these.
void aggiungiColonne(Database &posta, const Schema &schema)
{
    // SQLite ignores case in column names, so the comparison does too; adding a column that
    // differs only in case would fail.
    const QStringList presenti = posta.colonne(u"Account"_s);
    for (const QString &nome : {u"SmtpTLS"_s, u"TimerSecondi"_s}) {
        if (!presenti.contains(nome, Qt::CaseInsensitive))
            posta.esegui(u"ALTER TABLE Account ADD COLUMN "_s + schema.colonna(u"Account", nome)->sql());
    }
}

QString cartellaAnno(const Sessione &sessione, int anno)
{
    // A bare file name means the program's own archive folder. With a slash the archive lies
    // beside the database: for /dati/posta/a.db and the year 2030 it is
    // /dati/posta/VekMailFax/2030/OUT/.
    const bool senzaCartella = !sessione.impostazioni(Impostazioni::VekMailFaxDB).contains(u'/');
    const QString archivio =
        senzaCartella ? sessione.cartelle.vekMailFax() : QFileInfo(percorsoPosta(sessione)).path() + u"/VekMailFax/"_s;
    return archivio + QString::number(anno) + u"/OUT/"_s;
}

} // namespace

bool postaConfigurata(const Sessione &sessione)
{
    return sessione.impostazioni(Impostazioni::VekMailFax) && !percorsoPosta(sessione).isEmpty();
}

QString percorsoPosta(const Sessione &sessione)
{
    const QString nota = sessione.impostazioni(Impostazioni::VekMailFaxDB).trimmed();
    // A relative setting counts from the database folder, while an absolute one stays as it is.
    // Blanks alone count as not set.
    return nota.isEmpty() ? QString() : QDir(sessione.cartelle.database).absoluteFilePath(nota);
}

std::unique_ptr<Database> ApriDB(const Sessione &sessione)
{
    const QString percorso = percorsoPosta(sessione);
    esigi(!percorso.isEmpty(), u"Attenzione, servizio VekMailFax non configurato!"_s);
    esigi(QFileInfo(percorso).isFile(), u"Attenzione, database VekMailFax non trovato o percorso non corretto!"_s);
    auto posta = std::make_unique<Database>(percorso);
    AttesaLunga::sorveglia(posta->maniglia(), [](std::string_view, std::string_view) { return true; });
    aggiungiColonne(*posta, schemaPosta(sessione));
    return posta;
}

QString soloInviatiDa(const Utente &utente)
{
    return utente.puo(Area::Protocollo, Aprire) ? QString() : utente.codice;
}

Registrato registraInvio(Database &posta, const Sessione &sessione, const Invio &invio)
{
    // Read once, so that the date in the row and the year of the archive folder agree even if
    // midnight on the last day of the year passes meanwhile.
    const QDateTime adesso = sessione.dialogo.adesso();
    posta.esegui(u"INSERT INTO Invio (IdAccount, TipoInvio, Oggetto, Contenuto, TipoContenuto, FlAllegati, "
                 "allegati, DataInvio, OraInvio, ConfermaLettura, FlagInvio, InsComputer, InsUtente, InsData) "
                 "VALUES (?, 'E', ?, ?, ?, ?, ?, ?, ?, ?, 'I', ?, ?, ?)"_s,
                 invio.idAccount, invio.oggetto, invio.contenuto, invio.html ? u"H"_s : u"T"_s, invio.conAllegati,
                 testoONull(invio.allegati), adesso.date(), adesso.toString(u"HH:mm:ss"_s), invio.confermaLettura,
                 schemaPosta(sessione).taglia(u"Invio", u"InsComputer", sessione.postazione), sessione.utente.codice,
                 adesso);
    // The key has to be fetched before anything else is inserted through this connection.
    const Registrato nuovo{posta.ultimaChiave(), adesso.date().year()};
    // A log that was put back from a copy gives numbers anew, and the messages that it has lost lie under them.
    if (const QString altrui = fileArchiviato(sessione, nuovo); QFileInfo::exists(altrui))
        accantona(sessione.cartelle, u"Posta"_s, {altrui});
    return nuovo;
}

void registraDestinatario(Database &posta, const Registrato &invio, const Posta::Indirizzo &destinatario,
                          const QString &codice)
{
    // The row belongs to the sending through IdInvio, so the caller passes what registraInvio
    // returned, on the same database.
    posta.esegui(u"INSERT INTO Destinatario (IdInvio, NomeDestinatario, Destinatario, CodDestinatario, FlagInvio) "
                 "VALUES (?, ?, ?, ?, 'I')"_s,
                 invio.idInvio, destinatario.nome, destinatario.indirizzo, codice);
}

void CreaCartelleAnno(const Sessione &sessione, int anno)
{
    creaCartella(cartellaAnno(sessione, anno));
}

QString fileArchiviato(const Sessione &sessione, const Registrato &invio)
{
    // Builds the path only, such as 12.eml for sending 12, and does not tell whether the file
    // exists.
    return cartellaAnno(sessione, invio.anno) + QString::number(invio.idInvio) + u".eml"_s;
}

} // namespace Spedizione
