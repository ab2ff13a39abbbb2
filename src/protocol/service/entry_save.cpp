/*
 * Gives an entry its number and saves its rows and files together. salvaVoce settles the
 * signatures, lets daScrivere bring the date and key up to date, then goes through inserisci or
 * modifica to scrivi, which prepares the files, opens the transaction, writes the rows and
 * confirms everything at the end. The numbering lock is taken before a number is computed and held
 * until the commit. salvaVoceMultipla instead runs one transaction over a whole series of entries
 * without files.
 */
#include "protocol/service/entry_save.h"

#include "core/setting_names.h"
#include "platform/database/reading.h"
#include "platform/values/long_work.h"
#include "protocol/service/entry_rows.h"
#include "protocol/service/logs.h"
#include "protocol/service/numbering.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

// One customer does without it, and is told when a number was taken meanwhile. Who waits is refused after ten seconds.
std::unique_ptr<BloccoNumerazione> bloccaNumerazione(const Sessione &sessione, bool attende = false)
{
    // Callers hold the result only for its lifetime, so a null pointer simply means that nothing
    // is locked.
    if (sessione.collegio.codiceCliente == u"QZA-11")
        return nullptr;
    LavoroLungo attesa(u"Un altro utente sta protocollando ..."_s);
    // With waiting there are up to 101 attempts and 100 pauses of 100 ms between them, hence the
    // ten seconds. Without it the counter starts at 0 and the first refusal is passed on.
    for (int tentativi = attende ? 100 : 0;; --tentativi) {
        try {
            return std::make_unique<BloccoNumerazione>(sessione.db);
        } catch (const Rifiuto &) {
            if (tentativi == 0)
                throw;
        }
        sessione.dialogo.attendi(std::chrono::milliseconds(100));
        attesa.vaiA();
    }
}

// Takes the entry by value, so the caller's copy keeps its old date and number. The clock comes
// first, because both the unit and the numbering depend on the day it sets.
Voce daScrivere(const Sessione &sessione, Voce voce, const Regime &regime)
{
    const Lettura insieme(sessione.db);
    seguiOrologio(sessione, voce, regime); // it may be midnight since the user was asked
    // The entry may still carry a unit although its day lies before units began.
    if (voce.dt_protocollo < DataUnitaOrganizzative(sessione))
        voce.id_uo = {};
    if (voce.nuova)
        riprendiNumerazione(sessione, voce.chiave);
    return voce;
}

void registraModifiche(const Sessione &sessione, const Voce &voce, bool avevaPagine, const cDocumento &documento,
                       const Salvataggio &come)
{
    // Reads the entry again inside the transaction, so the update is compared with what is stored
    // now and not with what the form loaded.
    const Voce prima = Voce::leggi(sessione, voce.chiave);
    // Two versions are needed: the log must compare the pages with those at the start, while
    // aggiornaRighe must compare with the real column.
    Voce allInizio = prima;
    allInizio.Image = avevaPagine; // the column has followed the pages meanwhile
    const QString modifiche = PreparaModifiche(sessione, allInizio, voce, documento.Modifiche());
    aggiornaRighe(sessione, prima, voce, come.regime);
    // Recovered entries dated before the start of the computerised register are not logged as
    // changes.
    const bool arretrato =
        come.regime.ModoRecupero && voce.dt_protocollo < sessione.impostazioni(Impostazioni::DataProtocolloInformatico);
    // The closed day is judged by the stored date, not by the new one.
    const bool continua = come.continua && !giornoChiuso(sessione, prima.dt_protocollo);
    if (!modifiche.isEmpty() && !arretrato && !continua)
        RegProtModifica(sessione, voce.chiave, modifiche);
}

// The files are prepared under the entry's number, then all lands together. Nothing when that number is taken; else
// whether the exam was updated.
std::optional<bool> scrivi(const Sessione &sessione, Voce voce, cDocumento &documento, const Salvataggio &come)
{
    // The number must be set before the scan is added, because the scan is stamped with it.
    documento.numera(voce.chiave, voce.dt_protocollo);
    const QString timbrata = come.scansione.isEmpty() ? QString() : documento.aggiungiScansione(come.scansione);
    // Runs on every exit except success, so a retry under another number stamps the scan afresh
    // instead of keeping two.
    auto senzaTimbrata = qScopeGuard([&] { documento.dimentica(timbrata); }); // it bears a number that was not given
    // Read after the scan was added, so that an entry whose only attachment is the scan is flagged
    // too.
    voce.allegati = !documento.allegati().empty();
    const bool avevaPagine = voce.Image;
    // Without a page object the flag stays as it was; with one, the page count decides.
    voce.Image = come.immagini ? come.immagini->NumPagine() > 0 : voce.Image;
    Deposito allegati = documento.SalvaAllegati({voce.argomenti, voce.id_uo});
    Deposito pagine = come.immagini ? come.immagini->Salva(voce.chiave) : Deposito(sessione.cartelle, {});

    Transazione transazione(sessione.db);
    if (!voce.nuova) {
        registraModifiche(sessione, voce, avevaPagine, documento, come);
    } else if (NumeroDuplicato(sessione, voce.chiave)) {
        // The transaction has not been confirmed and the guard is still armed, so inserisci can
        // call again with another number.
        return std::nullopt;
    } else {
        inserisciRighe(sessione, voce, come.regime);
        scriviSviluppoLista(sessione.db, voce);
    }
    // Comes after the rows, as it looks for the entry in the tables.
    notificaWorkflow(sessione, voce.chiave);
    if (come.regime.informatico())
        RegProtAttivita(sessione, voce.chiave,
                        voce.nuova && come.continua ? u"Attivato conferma e continua del protocollo"_s
                                                    : u"Attivato conferma del protocollo"_s);
    const bool esame =
        voce.aggiornaEsame && AggiornaEsameAbilitazione(sessione.db, voce.dt_riferimento, voce.corrispondente);
    // The files go to their places only when every row has been accepted, and the commit comes
    // last. The guard is dismissed after that, so a failure in any of these steps still drops the
    // stamped scan.
    allegati.metti();
    pagine.metti();
    Deposito::conferma(transazione, {&allegati, &pagine});
    senzaTimbrata.dismiss();
    return esame;
}

bool modifica(const Sessione &sessione, const Voce &voce, cDocumento &documento, const Salvataggio &come)
{
    // What isn't logged must not miss the daily register that is just being made.
    const auto blocco = come.continua ? bloccaNumerazione(sessione) : nullptr;
    // Dereferencing is sound because scrivi returns an empty result only for new entries.
    return *scrivi(sessione, voce, documento, come);
}

// In the years of the daily registers a typed number leaves none out, as the next entries would follow it, and keeps to
// the order of the days: else the register stops there.
void controllaDigitato(const Sessione &sessione, const Voce &voce)
{
    const Chiave &chiave = voce.chiave;
    const QDate inizio = inizioRegistri(sessione);
    // Internal entries and the years before the daily registers are free of these rules.
    if (chiave.interno() || !inizio.isValid() || chiave.anno < inizio.year())
        return;
    const int prossimo = prossimoNumero(sessione, chiave);
    // If the next number would be 1 and prot_rgp is empty, any starting number is accepted, as the
    // register may continue another one. Otherwise, with 42 as the next number, 42 or a lower one
    // passes here and 43 is refused; a number in use is found later by scrivi.
    const bool continuaAltroRegistro = prossimo == 1 && !sessione.db.esiste(u"SELECT 1 FROM prot_rgp"_s);
    esigi(chiave.numero <= prossimo || continuaAltroRegistro,
          u"Attenzione, prima del protocollo %1 mancherebbero dei numeri: il prossimo è %2."_s.arg(
              numeroTesto(chiave.numero), numeroTesto(prossimo)),
          u"v_lblProt"_s);
    for (const bool dopo : {false, true}) {
        const auto vicina = voceVicina(sessione, chiave, dopo);
        if (vicina && voce.dt_protocollo >= inizio)
            controllaOrdine(voce.dt_protocollo, *vicina, dopo);
    }
}

// Changes voce in place, so salvaVoce can return the number finally given. The lock lives until
// the return, and so covers every attempt.
bool inserisci(const Sessione &sessione, Voce &voce, cDocumento &documento, const Salvataggio &come)
{
    const auto blocco = bloccaNumerazione(sessione, come.attende);
    const bool digitato = come.regime.ModoRecupero && voce.chiave.numero > 0;
    if (digitato)
        controllaDigitato(sessione, voce);
    else
        voce.chiave.numero = prossimoNumero(sessione, voce.chiave);
    // A typed number that is taken ends in a refusal, since the user chose it deliberately. A
    // computed one is replaced by the next and the save is tried again.
    while (true) {
        if (const std::optional<bool> esame = scrivi(sessione, voce, documento, come))
            return *esame;
        esigi(!digitato, u"Il numero di protocollo %1 è già stato utilizzato!"_s.arg(numeroTesto(voce.chiave.numero)),
              u"v_lblProt"_s);
        voce.chiave.numero = prossimoNumero(sessione, voce.chiave);
        sessione.dialogo.mostra(
            u"Attenzione!\nIl numero di protocollo previsto è gia stato utilizzato nel frattempo da un altro utente,\n"
            "pertanto il nuovo numero di protocollo previsto sarà il seguente: %1"_s.arg(voce.chiave.numero),
            Icona::Informazione, u"Nuovo numero di protocollo"_s);
    }
}

} // namespace

Chiave salvaVoce(const Sessione &sessione, const Voce &voce, cDocumento &documento, const Salvataggio &come)
{
    // This question comes before the lock, so that colleagues don't wait for the answer.
    documento.chiediSegnature();
    Voce scritta = daScrivere(sessione, voce, come.regime);
    const bool esame =
        voce.nuova ? inserisci(sessione, scritta, documento, come) : modifica(sessione, scritta, documento, come);
    // Reached only after a successful save; a refusal leaves the temporary files alone.
    documento.EliminaTemp();
    // The entry is already saved, so a failed exam update is only reported. The lock was released
    // when inserisci or modifica returned.
    if (voce.aggiornaEsame)
        sessione.dialogo.mostra(esame ? u"Aggiornamento Esami di Abilitazione effettuato correttamente."_s
                                      : u"Aggiornamento Esami di Abilitazione NON riuscito. Verificare!"_s,
                                Icona::Nessuna);
    return scritta.chiave;
}

QList<Chiave> salvaVoceMultipla(const Sessione &sessione, const Voce &voce, const QList<Corrispondente> &parti,
                                const Regime &regime)
{
    Voce scritta = daScrivere(sessione, voce, regime);
    QList<Chiave> chiavi;
    // Does not wait: if a colleague is numbering, the whole series is refused before anything is
    // written.
    const auto blocco = bloccaNumerazione(sessione);
    Transazione transazione(sessione.db);
    LavoroLungo lavoro(u"Inserimento multiplo"_s, int(parti.size()));
    for (const Corrispondente &parte : parti) {
        lavoro.vaiA(int(chiavi.size()));
        scritta.corrispondente = parte;
        // Computed anew for each party inside the same transaction, so that the entry just
        // inserted is taken into account.
        scritta.chiave.numero = prossimoNumero(sessione, scritta.chiave);
        inserisciRighe(sessione, scritta, regime);
        chiavi << scritta.chiave;
    }
    // A refusal for any party skips this, and none of the entries remains.
    transazione.conferma();
    return chiavi;
}

} // namespace Protocollo
