/*
 * Packs a daily register with its manifest, sends it to the preservation service and records the
 * outcome in prot_rgp. InviaRGP leads: it locks the day, checks the row and its turn, picks the
 * plain or the signed file, and has CreaPdV_RegistroGiornaliero build, validate, zip and send.
 * Once an identifier has come back, segnaInviato stores it in a short transaction of its own,
 * opened after the last question to the user. aggiornaVersamento stores an identifier without
 * sending anything.
 */
#include "protocol/prints/daily/submission.h"

#include "core/setting_names.h"
#include "platform/database/locks.h"
#include "platform/database/long_wait.h"
#include "platform/preservation/service.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/xml/xml_files.h"
#include "protocol/prints/activity.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/service/fingerprint.h"
#include "protocol/service/preservation_account.h"
#include "protocol/service/register_days.h"
#include "registers/common/people/tax_code.h"
#include "ui/progress.h"

#include <QVersionNumber>

namespace Protocollo {

namespace {

// Collects the manifest's data and refuses at the first missing code, before anything is written
// or sent. Name and fingerprint are taken from the file that will travel, which is the signed one
// under manual signature, while day and numbers come from the row.
Conservazione::Manifesto manifestoDi(const Sessione &sessione, const ParametriSdC &parametri, int id_rgp,
                                     const QString &file)
{
    const Collegio ente = Collegio::leggi(sessione.db); // as it is now: a missing code may just have been entered
    esigi(!parametri.CodClienteSdC.isEmpty(), u"Codice cliente SDC non inserito!"_s);
    esigi(!parametri.CodEnteSdC.isEmpty(), u"Codice ente SDC non inserito!"_s);
    esigi(!ente.codiceIpa.isEmpty(), u"Codice IPA non inserito sull'anagrafica ente!"_s);
    const auto registro = sessione.db.primaRiga(u"SELECT * FROM prot_rgp WHERE id_rgp = ?"_s, id_rgp);
    esigi(registro.has_value(), u"Attenzione, nessun record con questo id_rgp (%1)!"_s.arg(id_rgp));
    esigi(!ente.codiceFiscale.isEmpty() && CodiceFiscale::valido(ente.codiceFiscale),
          u"Codice fiscale dell'Ente non corretto o non inserito!"_s);
    const auto versione = QVersionNumber::fromString(QCoreApplication::applicationVersion());
    return {.programma = QFileInfo(QCoreApplication::arguments().first()).completeBaseName(),
            .versione =
                QVersionNumber(versione.majorVersion(), versione.minorVersion(), versione.microVersion()).toString(),
            .indirizzoIp = Conservazione::LeggiIndirizzoIP(),
            .ente = ente.nome,
            .codiceFiscale = ente.codiceFiscale,
            .partitaIva = ente.partitaIva,
            .codiceIpa = ente.codiceIpa,
            .CodClienteSdC = parametri.CodClienteSdC,
            .CodEnteSdC = parametri.CodEnteSdC,
            .CodRgpSdC = parametri.CodRgpSdC,
            .giorno = registro->data(u"dt_protocollo"),
            .prot_ini = registro->intero(u"prot_ini"),
            .prot_fin = registro->intero(u"prot_fin"),
            .nomeFile = QFileInfo(file).fileName(),
            .impronta = CalcolaImpronta(file)};
}

// One of its own, also within the same second. It stays, like the zip, until old temporary files are cleared.
QString ZipPath(const Sessione &sessione)
{
    return Cartelle::perDaFuori() + u"RGP_"_s + sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmmss"_s);
}

// Returns the identifier of the package just sent, or of one already held by the service if the
// user accepts it. The caller treats both alike and marks the register as sent.
QString InviaPdV(const Sessione &sessione, const ParametriSdC &parametri, const QString &ZipFilePath)
{
    constexpr int troppoCorto = 20; // for the identifier of a package
    const Conservazione::Servizio servizio{sessione.impostazioni(Impostazioni::ConservazioneIndirizzo),
                                           parametri.UsernameSdC, parametri.PwdSoapSdC, sessione.assistenza};
    try {
        // Belongs to the try block, so it is gone before a handler opens a dialog.
        const Clessidra attesa;
        // Manuale sets the flag and leaves the format empty, RemotaMassiva clears the flag and
        // asks for PADES, and other values give neither.
        return servizio.versa(ZipFilePath, parametri.FlFirmaSdC == ParametriSdC::Manuale,
                              parametri.FlFirmaSdC == ParametriSdC::RemotaMassiva ? u"PADES"_s : QString());
    } catch (const Conservazione::ErroreServizio &errore) {
        esigi(!errore.nonAttivo(),
              u"Attenzione, servizio di conservazione sostitutiva al momento non attivo!\n\n"_s + errore.descrizione);
        const QString presente = errore.pacchettoPresente();
        // Accepting the identifier repairs a register that arrived earlier but was not marked
        // here. It must be longer than 20 characters; otherwise, or if the user declines, the
        // service's own message becomes the refusal.
        if (presente.size() > troppoCorto
            && sessione.dialogo.confermaConNo(u"Attenzione, il registro è già presente in conservazione con ID %1\n"
                                              "Vuoi aggiornare il protocollo con l'ID del registro?"_s.arg(presente),
                                              {}, Icona::Avviso))
            return presente;
        throw Rifiuto(QString::fromUtf8(errore.what()), {}, Icona::Nessuna);
    }
}

// Expects exactly one row for the day, so none and two are both refused. The sent flag is tested
// before the turn, because a sent register would fail that test too, with a less fitting message.
Record registroDaInviare(Database &db, QDate giorno)
{
    const std::vector<Record> righe = db.tutte(u"SELECT * FROM prot_rgp WHERE dt_protocollo = ?"_s, giorno);
    esigi(righe.size() == 1, u"Attenzione, elaborazione non trovata!"_s);
    esigi(!righe.front().vero(u"fl_invio"), u"Attenzione, il registro risulta già inviato!"_s);
    controllaTurnoInvio(db, giorno);
    return righe.front();
}

QString scegliFirmato(Dialogo &dialogo, const QString &pdf)
{
    // The filter appends the suffix to the whole name: for registro.pdf it shows registro.pdf.p7m,
    // looked for in the PDF's own folder. A result that is not an existing file ends the sending.
    const QString file =
        dialogo.apriFile(u"Apri registro giornaliero di protocollo firmato digitalmente"_s, QFileInfo(pdf).path(),
                         u"Registro giornaliero (%1.p7m)"_s.arg(QFileInfo(pdf).fileName()));
    proseguiSe(QFileInfo(file).isFile());
    return file;
}

void segnaInviato(const Sessione &sessione, const Record &registro, const QString &IdPdV)
{
    // The flag, the identifier and the activity entry are confirmed together, so the log and the
    // row cannot disagree.
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"UPDATE prot_rgp SET dataora = ?, Username = ?, cd_utente = ?, fl_invio = 1, IdPdV = ? "
                       "WHERE id_rgp = ?"_s,
                       adesso(sessione), sessione.postazione, sessione.utente.codice, IdPdV,
                       registro.intero(u"id_rgp"));
    registraAttivitaRGP(sessione, u"Completato l'invio del registro di protocollo del "_s
                                      + testoData(registro.data(u"dt_protocollo")));
    transazione.conferma();
}

void segnalaMancatoInvio(const Sessione &sessione, QDate giorno, const Errore &errore)
{
    Dialogo &dialogo = sessione.dialogo;
    const QString dettaglio = QString::fromUtf8(errore.what());
    dialogo.copia(dettaglio);
    dialogo.mostra(u"Errore durante l'invio in conservazione!\r\n"_s + dettaglio, Icona::Errore);
    // The offer needs a register of an earlier day; for today's the comparison is false and
    // nothing is asked. What is stored is today's date, not the register's.
    if (sessione.impostazioni(Impostazioni::ProtocolloInformatico) == 2 && giorno < oggi(sessione)
        && dialogo.confermaConNo(u"Si desidera abilitare temporaneamente l'inserimento di nuovi protocolli?"_s))
        sessione.impostazioni.ScriviByNome(Impostazioni::ProtocolloDataTmpBypass.nome.toString(),
                                           oggi(sessione).toString(Qt::ISODate),
                                           u"Data di bypass temporaneo invio registro"_s);
}

} // namespace

QString CreaPdV_RegistroGiornaliero(const Sessione &sessione, int id_rgp, const QString &PdfPath,
                                    const QString &XMLPath, Conservazione::Versione versione)
{
    esigi(QFileInfo(PdfPath).isFile(), u"Attenzione, file PDF '%1' non trovato!"_s.arg(PdfPath));
    const ParametriSdC parametri = LeggiParamSdC(sessione);
    const QByteArray manifesto = manifestoDi(sessione, parametri, id_rgp, PdfPath).xml(versione);
    const QString nomeSchema = Conservazione::nomeSchema(versione);
    const QString schema = sessione.cartelle.trovaFileStampa(nomeSchema);
    esigi(!schema.isEmpty(), u"Attenzione: schema del pacchetto di versamento '%1' non trovato!"_s.arg(nomeSchema));
    // Validated in memory, against the schema of the same version that xml() was given, before the
    // file is written. An invalid manifest thus reaches neither the disk nor the service.
    FileXml::convalida(manifesto, schema);
    scriviFile(XMLPath, manifesto);
    return InviaPdV(sessione, parametri, Conservazione::creaPacchetto(ZipPath(sessione), XMLPath, PdfPath));
}

// Enforces the order of sending. With the 3rd, 4th and 5th unsent, asking for the 5th is refused
// with the 3rd named. An invalid day from primoDaInviare means that nothing is waiting, which
// needs its own message.
void controllaTurnoInvio(Database &db, QDate giorno)
{
    const QDate primo = primoDaInviare(db);
    esigi(primo.isValid(), u"Non risultano registri da inviare!"_s);
    esigi(giorno == primo, u"Il registro successivo da inviare è relativo al %1!"_s.arg(testoData(primo)));
}

bool InviaRGP(const Sessione &sessione, QDate giorno)
{
    const ParametriSdC parametri = LeggiParamSdC(sessione);
    proseguiSe(parametri.completi());
    const BloccoRecord blocco(sessione.db, u"prot_rgp_reg"_s, giorno.toString(Qt::ISODate)); // entries go on meanwhile
    // Read after the lock is taken, so a sending that another workstation has just finished shows
    // in fl_invio.
    const Record registro = registroDaInviare(sessione.db, giorno);
    const QString pdf = fileRegistro(sessione, registro);
    const QString file = parametri.FlFirmaSdC == ParametriSdC::Manuale ? scegliFirmato(sessione.dialogo, pdf) : pdf;
    esigi(QFileInfo(file).isFile(), u"Attenzione, file del registro non trovato [%1]"_s.arg(file));

    QString IdPdV;
    try {
        // chopped(4) removes ".pdf", so registro.pdf gives registro.xml. The path derives from pdf
        // and not from file, which keeps the manifest beside the original even when a .p7m is
        // sent.
        IdPdV = CreaPdV_RegistroGiornaliero(sessione, registro.intero(u"id_rgp"), file, pdf.chopped(4) + u".xml"_s);
    } catch (const Errore &errore) {
        segnalaMancatoInvio(sessione, giorno, errore);
        return false;
    }
    // The service holds the package from here on, so the row has to be marked. This stands outside
    // the try, so that a database error is not reported as a failed sending.
    AttesaLunga::daPortareAFine();
    segnaInviato(sessione, registro, IdPdV);
    return true;
}

void aggiornaVersamento(Database &db, int id_rgp, const QString &IdPdV)
{
    // The condition on fl_invio keeps an identifier already recorded from being overwritten: a
    // sent or unknown row changes nothing, the count is 0 and the call is refused.
    esigi(db.esegui(u"UPDATE prot_rgp SET IdPdV = ?, fl_invio = 1 WHERE id_rgp = ? AND NOT fl_invio"_s, IdPdV, id_rgp)
              == 1,
          u"Errore durante la selezione del record"_s);
}

} // namespace Protocollo
