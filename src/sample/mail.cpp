#include "core/new_register.h"
#include "platform/values/files.h"
#include "sample/site.h"

namespace {

const QString oggetto = u"Convocazione dell'assemblea annuale"_s;
const QString testo = u"Gentili colleghi,\r\n\r\nl'assemblea per l'approvazione del bilancio si terrà in sede.\r\n\r\n"
                      "La Segreteria\r\n"_s;

void archivia(const QDir &cartella, QDate giorno)
{
    const QString anno = cartella.filePath(u"VekMailFax/%1/OUT/"_s.arg(giorno.year()));
    creaCartella(anno);
    scriviFile(anno + u"1.eml"_s,
               u"From: Segreteria <segreteria@ordine.example>\r\nSubject: %1\r\nMIME-Version: 1.0\r\n"
               "Content-Type: text/plain; charset=utf-8\r\n\r\n%2"_s.arg(oggetto, testo)
                   .toUtf8());
}

} // namespace

void aggiungiPostaInviata(Database &registro, QDate oggi)
{
    const QDir cartella = QFileInfo(registro.percorso()).dir();
    Database posta(cartella.filePath(nomeDatabasePosta));
    Transazione transazione(posta);
    if (posta.esiste(u"SELECT 1 FROM Account"_s))
        return;
    // Their servers don't exist: nothing leaves the house by mistake.
    posta.esegui(
        u"INSERT INTO Account (Account, AccountEmail, flPec, SmtpHost, SmtpPort, SmtpTLS, SmtpSSL, flDefault, MaxDest) "
        "VALUES ('Segreteria', 'segreteria@ordine.example', 0, 'smtp.ordine.example', 587, 1, 0, 1, 50), "
        "('Segreteria PEC', 'ordine@pec.example', 1, 'smtp.pec.example', 465, 0, 1, 1, 1)"_s);

    const QDateTime quando(oggi.addDays(-20), QTime(9, 45));
    posta.esegui(u"INSERT INTO Invio (IdAccount, TipoInvio, Oggetto, Contenuto, TipoContenuto, DataInvio, OraInvio, "
                 "FlagInvio, InsComputer, InsUtente, InsData) VALUES (1, 'E', ?, ?, 'T', ?, ?, 'I', 'BANCO', "
                 "'SEGRETERIA', ?)"_s,
                 oggetto, testo, quando.date(), quando.toString(u"HH:mm:ss"_s), quando);
    for (const Riga &iscritto : registro.righe(u"SELECT ds_cognome || ' ' || ds_nome, ds_internet, 'C' || cd_matr "
                                               "FROM ragioniere WHERE ds_internet <> '' ORDER BY 1 LIMIT 40"_s))
        posta.esegui(u"INSERT INTO Destinatario (IdInvio, NomeDestinatario, Destinatario, CodDestinatario, FlagInvio) "
                     "VALUES (1, ?, ?, ?, 'I')"_s,
                     Record(iscritto).valori());
    archivia(cartella, quando.date());
    transazione.conferma();
}
