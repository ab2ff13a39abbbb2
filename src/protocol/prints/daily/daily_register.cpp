/*
 * Closes the register of entries one day at a time, as a PDF with its database rows, or just
 * prints the day. ElaboraRGP() finds the day, checks its numbers and asks its questions without a
 * lock, then works under the lock of the numbering. A Giornata carries the day's figures through
 * these steps and is worked out again under the lock, so that what was confirmed is what gets
 * registered. When a run fails before its rows are committed, produci() removes its PDF, except
 * when the outcome of the commit is unknown.
 */
#include "protocol/prints/daily/daily_register.h"

#include "core/local_database.h"
#include "core/set_aside.h"
#include "core/setting_names.h"
#include "prints/data/report_printer.h"
#include "prints/data/report_printing.h"
#include "protocol/prints/activity.h"
#include "protocol/service/folders.h"
#include "protocol/service/numbering.h"
#include "protocol/service/preservation_account.h"
#include "protocol/service/register_data.h"
#include "protocol/service/register_days.h"

namespace Protocollo {

namespace {

const QString incongruenza = u"Attenzione, incongruenza nel calcolo dell'ultimo registro di protocollo elaborato!"_s;

// The figures of a day as the user confirms them. Equality covers every field: an entry added
// meanwhile moves ultimo from 12 to 13, and ricontrolla() refuses.
struct Giornata
{
    QDate giorno;
    // The value -1 means no register yet, which numeroRaggiunto() has to tell from a register that
    // ended at 0.
    int precedente = -1; // the last number of the register before, where there is one
    int primo = 0; // both 0 on a day of changes alone
    int ultimo = 0;
    int variazioni = 0;

    bool operator==(const Giornata &) const = default;
    QString nomeFile() const { return u"RGP_"_s + giorno.toString(u"yyyyMMdd"_s) + u".pdf"_s; }
};

int contaModifiche(const Sessione &sessione, QDate giorno)
{
    // The same condition selects the changes that are counted here, printed by elabora() and
    // marked by scriviRighe(), so the three agree.
    const Condizione modifiche = modificheDaElencare(sessione, giorno);
    return sessione.db.valore(u"SELECT count(*) FROM prot_reg_mod WHERE "_s + modifiche.testo, modifiche.valori)
        .toInt();
}

QDate prossimoGiorno(const Sessione &sessione, QDate ultimo)
{
    // Fails if another day has been closed since the caller read the date, which is also how
    // ricontrolla() notices it. Two invalid dates are equal and pass, so that the next check can
    // give the more exact message.
    esigi(DataUltimoRegistroGiornaliero(sessione) == ultimo, incongruenza);
    esigi(ultimo.isValid(), u"Attenzione, data di partenza del registro giornaliero di protocollo non impostata!"_s);
    const QDate giorno = primoGiornoAperto(sessione.db, ultimo);
    // With the last register on 10 May, no later entry and two changes to list, the next day is 11
    // May.
    if (!giorno.isValid() && contaModifiche(sessione, ultimo) > 0)
        return ultimo.addDays(1); // changes made after the last day was closed need not wait for an entry
    esigi(giorno.isValid(), u"Attenzione, non esistono movimenti di protocollo successivi al "_s + testoData(ultimo));
    return giorno;
}

// Those before it that nobody has registered: after a restore the office may have gone on after the lost ones.
QString comeRecuperare(const Sessione &sessione, QDate giorno, int atteso, int trovato)
{
    // Expecting 8 and finding 12 looks at 8 to 11. When the number found is not above the expected
    // one, as with 301 and 4, the numbers have started again, and 1 to 3 are looked at.
    const int primo = atteso < trovato ? atteso : 1;
    QSet<int> presenti;
    for (const Riga &voce : sessione.db.righe(
             u"SELECT id_prot FROM prot_registrazione WHERE anno = ? AND mese = 0 AND id_prot BETWEEN ? AND ?"_s,
             giorno.year(), primo, trovato - 1))
        presenti << voce.intero(0);
    QStringList mancanti;
    for (int numero = primo; numero < trovato; ++numero) {
        if (!presenti.contains(numero))
            mancanti << QString::number(numero);
    }
    if (mancanti.isEmpty())
        return {};
    // With 8 to 11 all absent the text is "dal 8 al 11"; if 9 is there, the numbers are listed as
    // 8, 10, 11. One or two missing numbers are always listed.
    const bool diSeguito = mancanti.size() > 2 && presenti.isEmpty();
    return u"\r\nNumeri mancanti: %1. Per inserirli, con la data del %2, premere Alt+W nella finestra del protocollo."_s
        .arg(diSeguito ? u"dal %1 al %2"_s.arg(mancanti.first(), mancanti.last()) : mancanti.join(u", "_s),
             testoData(giorno));
}

// Names the entry that the user can put right: the expected one stands elsewhere, or the one that was found is wrong.
// In a new year the expected one is that before it.
[[noreturn]] void rifiuta(const Sessione &sessione, QDate giorno, int atteso, int trovato, const QString &motivo)
{
    // The order matters, as the first entry that qualifies is the one named. A number without a
    // row is passed over.
    for (const int numero : {atteso, trovato - 1, trovato}) {
        const auto voce = sessione.db.primaRiga(
            u"SELECT * FROM prot_registrazione WHERE anno = ? AND mese = 0 AND id_prot = ?"_s, giorno.year(), numero);
        const QDate data = voce ? voce->data(u"dt_protocollo") : QDate();
        // The entry that was found is a candidate whatever its date, the other two only when they
        // are dated on a different day.
        const bool altrove = numero == trovato || data != giorno;
        if (voce && altrove && dataDaCorreggere(sessione, Chiave::di(*voce), data))
            throw Rifiuto(motivo + u"\r\nOccorre correggere la data del protocollo "_s + numeroConData(numero, data)
                          + u'.');
    }
    // Reached when no date can be corrected, so the advice turns to the missing numbers. Both ways
    // out throw, as noreturn requires.
    throw Rifiuto(motivo + comeRecuperare(sessione, giorno, atteso, trovato));
}

// Refuses a day whose numbers don't follow one another and those of the register before.
Giornata leggiGiornata(const Sessione &sessione, QDate giorno)
{
    Database &db = sessione.db;
    Giornata giornata{.giorno = giorno, .variazioni = contaModifiche(sessione, giorno)};
    // The latest register by date gives the number to carry on from.
    if (const auto prima = db.primaRiga(u"SELECT prot_fin FROM prot_rgp ORDER BY dt_protocollo DESC"_s))
        giornata.precedente = prima->intero(0);

    // scriviRighe() adds a row here for each entry registered. While there is none, the first
    // number of the day may be any.
    const bool prosegue = db.esiste(u"SELECT 1 FROM prot_rgp_reg"_s); // registers of changes alone begin no sequence
    for (const Record &voce :
         db.tutte(u"SELECT id_prot FROM prot_registrazione WHERE dt_protocollo = ? ORDER BY id_prot"_s, giorno)) {
        const int numero = voce.intero(0);
        // The first entry is measured against the register before, each later one against its
        // predecessor. After a register ending at 40, the numbers 41, 42 and 44 are refused at 44,
        // since 43 was expected.
        const int atteso = (giornata.primo == 0 ? giornata.precedente : giornata.ultimo) + 1;
        if (giornata.primo == 0) {
            // A first number of 1 is accepted whatever came before, because the numbering starts
            // again with a new year.
            if (prosegue && numero != atteso && numero != 1)
                rifiuta(sessione, giorno, atteso, numero,
                        u"Attenzione, numero di protocollo iniziale non in sequenza col registro precedente: %1"_s.arg(
                            giornata.precedente));
            giornata.primo = numero;
        } else if (numero != atteso) {
            rifiuta(sessione, giorno, atteso, numero, u"Attenzione, numero di protocollo mancante: %1"_s.arg(atteso));
        }
        giornata.ultimo = numero;
    }
    // A day may consist of changes alone, but not of nothing.
    esigi(giornata.primo > 0 || giornata.variazioni > 0, u"Non esistono movimenti di protocollo da elaborare!"_s);
    return giornata;
}

void chiediPerNonInviato(const Sessione &sessione)
{
    const QDate giorno = primoDaInviare(sessione.db);
    // An invalid date means no register is waiting, and the question makes sense only where the
    // settings have the PDF sent.
    if (giorno.isValid() && LeggiParamSdC(sessione).inviaIlPdf())
        proseguiSe(sessione.dialogo.confermaConNo(
            u"Il registro del giorno %1 non risulta inviato in conservazione. Continuo?"_s.arg(testoData(giorno)), {},
            Icona::Avviso));
}

void chiediPerGiornoAperto(const Sessione &sessione, QDate giorno)
{
    const QDate oggi = Protocollo::oggi(sessione);
    // Past days go through without a question. Today needs the setting and a confirmation, and a
    // later day is refused outright; that can come up when today is already closed and changes
    // made since push the day to tomorrow.
    if (giorno < oggi)
        return;
    const QString avviso =
        u"Attenzione, non sono ancora scaduti i termini per l'invio del registro del "_s + testoData(giorno);
    esigi(giorno == oggi && sessione.impostazioni(Impostazioni::ProtocolloRgpOggi), avviso);
    proseguiSe(sessione.dialogo.confermaConNo(avviso + u"\r\nContinuo?"_s));
}

void chiediConferma(Dialogo &dialogo, const Giornata &giornata)
{
    QString domanda = u"La stampa del registro giornaliero di protocollo blocca automaticamente l'inserimento di nuovi "
                      "protocolli per la data elaborata.\r\n"
                      "Confermi la generazione del registro giornaliero di protocollo per il "_s
                      + testoData(giornata.giorno);
    // The range is left out on a day of changes alone, where both numbers are 0.
    if (giornata.primo > 0)
        domanda += u", dal protocollo %1 al protocollo %2"_s.arg(giornata.primo).arg(giornata.ultimo);
    if (giornata.variazioni > 0)
        domanda += u" (variazioni %1)"_s.arg(giornata.variazioni);
    proseguiSe(dialogo.confermaConNo(domanda + u'?'));
}

BloccoTabella bloccaRegistro(Database &db)
{
    try {
        // The lock is returned to the caller and lasts as long as the caller's variable. A busy
        // database becomes a refusal that the user can understand.
        return BloccoTabella(db, u"prot_rgp"_s); // the lock of the numbering
    } catch (const DatabaseOccupato &errore) {
        throw Rifiuto(u"Attenzione, la procedura non è in grado di bloccare i dati perchè in uso da altro utente o "
                      "applicazione!\r\n"_s
                      + errore.descrizione());
    }
}

void ricontrolla(const Sessione &sessione, QDate ultimo, const Giornata &confermata)
{
    // Works everything out again from the database, so either inner call may refuse first with its
    // own message. It has to run under the lock to be of use, since otherwise numbers could still
    // be added after it.
    esigi(leggiGiornata(sessione, prossimoGiorno(sessione, ultimo)) == confermata,
          u"Attenzione, i movimenti di protocollo sono cambiati nel frattempo: occorre ripetere l'operazione!"_s);
}

VociDaStampare vociDi(const Giornata &giornata)
{
    return {giornata.giorno, giornata.giorno, giornata.primo, giornata.ultimo};
}

int elabora(const Sessione &sessione, const Giornata &giornata, const QStringList &senzaImpronta)
{
    // The number returned is passed on to StampaProtGG() as primo, which needs it when the day has
    // no entries.
    return ElaboraProt(sessione, vociDi(giornata), modificheDaElencare(sessione, giornata.giorno), senzaImpronta);
}

void stampa(const Sessione &sessione, const Giornata &giornata, int primo, const QString &pdf = {})
{
    StampaProtGG(sessione, vociDi(giornata), primo, giornata.variazioni, pdf);
    // Logged after the printing, so an error thrown there leaves no record of the activity.
    registraAttivitaRGP(sessione, u"Attivato %1 del registro di protocollo del %2"_s.arg(
                                      pdf.isEmpty() ? u"stampa"_s : u"generazione"_s, testoData(giornata.giorno)));
}

// The number that a register of changes alone carries on.
int numeroRaggiunto(Database &db, const Giornata &giornata)
{
    // Before the first register the number comes from the last entry up to that day. The year
    // sorts first because the numbers start again.
    return giornata.precedente != -1 ? giornata.precedente
                                     : db.valore(u"SELECT id_prot FROM prot_registrazione WHERE dt_protocollo <= ? "
                                                 "ORDER BY anno DESC, mese DESC, id_prot DESC LIMIT 1"_s,
                                                 giornata.giorno)
                                           .toInt();
}

void scriviRighe(const Sessione &sessione, const Giornata &giornata)
{
    Database &db = sessione.db;
    const bool conVoci = giornata.primo > 0;
    // A day of changes alone stores the number reached as both its first and its last. If the
    // register before ended at 40, prot_ini and prot_fin are 40, and the next day still expects
    // 41.
    const int raggiunto = conVoci ? 0 : numeroRaggiunto(db, giornata);
    const Condizione modifiche = modificheDaElencare(sessione, giornata.giorno);
    db.inserisci(u"prot_rgp"_s, {{u"dt_protocollo"_s, giornata.giorno},
                                 {u"dataora"_s, adesso(sessione)},
                                 {u"Username"_s, sessione.postazione},
                                 {u"cd_utente"_s, sessione.utente.codice},
                                 {u"NomeFile"_s, giornata.nomeFile()},
                                 {u"prot_ini"_s, conVoci ? giornata.primo : raggiunto},
                                 {u"prot_fin"_s, conVoci ? giornata.ultimo : raggiunto},
                                 {u"nr_var"_s, giornata.variazioni},
                                 {u"fl_pdf"_s, true}});
    // Read straight after the insert, before another one can replace the last key.
    const qlonglong id_rgp = db.ultimaChiave();
    db.esegui(u"INSERT INTO prot_rgp_reg (id_rgp, anno, mese, id_prot, tipo) "
              "SELECT ?, anno, mese, id_prot, tipo FROM prot_registrazione WHERE dt_protocollo = ?"_s,
              id_rgp, giornata.giorno);
    // Ties the listed changes to this register, with the very condition that counted them.
    db.aggiorna(u"prot_reg_mod"_s, {{u"id_rgp"_s, id_rgp}}, modifiche);
}

// A restored register has lost the row of a day's register, but not its PDF, nor what was signed and sent with it.
void accantonaPerduto(const Sessione &sessione, const QFileInfo &pdf)
{
    QStringList suoi;
    // For RGP_20240510.pdf the pattern is RGP_20240510.*, which also finds files with a further
    // suffix after .pdf.
    for (const QFileInfo &file : pdf.dir().entryInfoList({pdf.completeBaseName() + u".*"_s}, QDir::Files))
        suoi << file.filePath();
    accantona(sessione.cartelle, pdf.completeBaseName(), suoi);
}

// Under the lock, so a PDF that appears at the path is this run's. Returns it.
QString produci(const Sessione &sessione, QDate ultimo, const Giornata &giornata, const QStringList &senzaImpronta)
{
    const QString pdf = ProtDir(sessione, giornata.giorno.year()) + u'/' + giornata.nomeFile();
    // Refused only when the file exists and a register names it. A file without a row is left over
    // from a lost register and is set aside next.
    esigi(!QFileInfo::exists(pdf)
              || !sessione.db.esiste(u"SELECT 1 FROM prot_rgp WHERE NomeFile = ?"_s, giornata.nomeFile()),
          u"Attenzione, esiste già una copia del registro giornaliero di protocollo per questa data!"_s);
    accantonaPerduto(sessione, QFileInfo(pdf));
    // Armed only after the old files are out of the way, so it can delete nothing but this run's
    // PDF. Any exception before the commit leaves no PDF without a row.
    auto senzaRiga = qScopeGuard([&pdf] { QFile::remove(pdf); });
    stampa(sessione, giornata, elabora(sessione, giornata, senzaImpronta), pdf);
    // Checked before the rows are written, so that no register is recorded without its PDF.
    esigi(QFileInfo::exists(pdf),
          u"Attenzione, si sono verificati errori durante la preparazione del registro giornaliero di protocollo!"_s);

    Transazione transazione(sessione.db);
    ricontrolla(sessione, ultimo, giornata); // who only modifies an entry takes no lock
    scriviRighe(sessione, giornata);
    try {
        transazione.conferma();
    } catch (const EsitoIncerto &) {
        // The commit may have taken effect, and then a row names this PDF, so it is kept while the
        // error goes on to the caller.
        senzaRiga.dismiss();
        throw;
    }
    // The row is committed and the PDF now belongs to it.
    senzaRiga.dismiss();
    return pdf;
}

// The register is made, and has to go on to preservation, also where nothing shows a PDF.
void mostraSePossibile(Dialogo &dialogo, const QString &pdf)
try {
    dialogo.mostraDocumento(pdf);
} catch (const Errore &errore) {
    dialogo.mostra(u"Il registro giornaliero è stato elaborato.\n"_s + QString::fromUtf8(errore.what()),
                   Icona::Informazione);
}

} // namespace

void StampaProtGG(const Sessione &sessione, const VociDaStampare &voci, int primo, int modifiche, const QString &pdf)
{
    const QString report = Stampe::apriReport(sessione, u"prot_rgp.rpt"_s).layout().file;
    QStringList variabili{u"ReportPathName="_s + Stampatore::percorso(report),
                          u"DbPathName="_s + Stampatore::percorso(DatabaseLocale::percorso(sessione.db))};
    if (!pdf.isEmpty())
        variabili << u"PdfPathName="_s + Stampatore::percorso(pdf);
    // On a day of changes alone parNumIni is 0 and primo takes its place as ProtIni, while ProtFin
    // stays 0.
    variabili += {u"Section=Section9"_s,
                  u"FieldProt=Field5"_s,
                  u"FieldData=Field7"_s,
                  u"SectionSubReport=Section2"_s,
                  u"FieldNumRec=Field1"_s,
                  u"DataRegIni="_s + testoData(voci.parDataIni),
                  u"DataRegFin="_s + testoData(voci.parDataFin),
                  u"ProtIni=%1"_s.arg(voci.parNumIni == 0 ? primo : voci.parNumIni),
                  u"ProtFin=%1"_s.arg(voci.parNumFin),
                  u"NumRec=%1"_s.arg(modifiche),
                  u"Intestazione="_s + Stampatore::formula(sessione.collegio.nome)};
    // An empty path means printing: no PdfPathName is given, and the same test is passed on here.
    Stampatore::esegui(sessione, u"prot_rgp.ini"_s, variabili, pdf.isEmpty(),
                       u"Generazione del registro giornaliero"_s);
}

QDate ElaboraRGP(const Sessione &sessione, QDate ultimo, bool soloStampa)
{
    // A date given by the caller is not taken on trust: prossimoGiorno() compares it with the last
    // register.
    if (!ultimo.isValid())
        ultimo = DataUltimoRegistroGiornaliero(sessione);
    const QDate giorno = prossimoGiorno(sessione, ultimo);
    chiediPerNonInviato(sessione);
    // Printing alone closes no day, so it needs neither this question nor the confirmation below.
    if (!soloStampa)
        chiediPerGiornoAperto(sessione, giorno);
    const Giornata giornata = leggiGiornata(sessione, giorno);
    if (!soloStampa)
        chiediConferma(sessione.dialogo, giornata);

    // The lock ends with this: the others' entries must not wait while he reads.
    const auto sottoBlocco = [&](const auto &azione) {
        return ancheSenzaImpronta(sessione.dialogo, [&](const QStringList &senzaImpronta) {
            // The lock lives inside the inner function, so each run of it locks, checks again and
            // releases on return.
            const auto blocco = bloccaRegistro(sessione.db);
            ricontrolla(sessione, ultimo, giornata);
            return azione(senzaImpronta);
        });
    };
    if (soloStampa)
        stampa(sessione, giornata,
               sottoBlocco([&](const QStringList &senza) { return elabora(sessione, giornata, senza); }));
    else
        mostraSePossibile(sessione.dialogo, sottoBlocco([&](const QStringList &senza) {
                              // The PDF and its rows are made wholly under the lock; the document
                              // is shown after its release.
                              return produci(sessione, ultimo, giornata, senza);
                          }));
    return giorno;
}

QString fileRegistro(const Sessione &sessione, const Record &registro)
{
    // Only the name is taken from the row; the folder is worked out again from the year of the
    // register.
    return ProtDir(sessione, registro.data(u"dt_protocollo").year()) + u'/'
           + QFileInfo(registro.testo(u"NomeFile")).fileName();
}

QDate primoDaInviare(Database &db)
{
    // MIN gives one row even when nothing matches, so there is always a row to read. Its null then
    // comes out as an invalid date, which chiediPerNonInviato() tests for.
    return db.primaRiga(u"SELECT MIN(dt_protocollo) FROM prot_rgp WHERE NOT fl_invio"_s)->data(0);
}

} // namespace Protocollo
