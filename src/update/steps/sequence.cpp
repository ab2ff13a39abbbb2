/*
 * Runs the data changes of an update in a fixed order and logs the outcome of each.
 * EseguiModificheDati builds the session and the shared Dati, then calls the six phases of
 * Sequenza one after the other. A phase hands its steps either to passo, which runs them at every
 * update, or to versione, which runs them once and records their number in the register. Errors of
 * the database are logged and do not stop the sequence, though a failed version holds back the
 * later ones. Warnings gathered on the way are shown at the end.
 */
#include "update/steps/sequence.h"

#include "core/setting_names.h"
#include "update/applications.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

namespace {

// One text serves both state checks in coerenza(), which is why it names two tables.
const QString erroreStato = u"ATTENZIONE! Si è verificato un errore durante l'aggiornamento delle tabelle "
                            "'stato_attuale' e/o 'anagrafica Ravi'"_s;
const QString nonFatto = u"non fatto"_s;
const QString erroreAggiornamento = u"Errore durante l'aggiornamento"_s;

// Holds the order of the steps and what one must know of another, which is only whether a version
// has failed. It keeps references to the caller's Dati and to its log, so it must not outlive
// them.
class Sequenza
{
public:
    explicit Sequenza(Dati &dati) : m_dati(dati), m_log(dati.riepilogo) { }
    void primeVersioni();
    void coerenza();
    void anagrafiche();
    void eventi();
    void versioni();
    void codici();

private:
    using Passo = std::function<QString(Dati &)>;
    // Takes the editions as one string with single spaces between them.
    bool per(const QString &applicazioni) const { return m_dati.per(applicazioni.split(u' ')); }
    bool passo(const QString &prima, const Passo &esegui, const QString &seFallisce = u"Errore"_s);
    void versione(const QString &prima, const QString &numero, const QString &nota, void (*esegui)(Dati &));
    void certificato(const QString &prima, const QString &descrizione, const QString &modello, const QString &stato);
    void scriviErrore(const QString &esito, const ErroreDatabase &errore) const;

    Dati &m_dati;
    const Riepilogo &m_log;
    // Once true it stays so for the whole run: versione() returns before reaching the assignment
    // when it is set. The next update starts with a new Sequenza and tries the failed version
    // again.
    bool m_versioneFallita = false;
};

// In the outcome, %1 is the error's number.
void Sequenza::scriviErrore(const QString &esito, const ErroreDatabase &errore) const
{
    // With error 19, "errore %1!" becomes "errore 19!". Texts without the mark pass unchanged,
    // where QString::arg would complain of a missing place.
    m_log.segue(QString(esito).replace(u"%1"_s, QString::number(errore.numero())));
    m_log.riga(u"Errore %1: "_s.arg(errore.numero()) + errore.descrizione());
}

// What it has done before an error stays, unless it has a transaction of its own.
bool Sequenza::passo(const QString &prima, const Passo &esegui, const QString &seFallisce)
{
    m_log.riga(prima);
    QString esito;
    // Opened outside tenta, so that the confirmation below is reached after an error too. In
    // versione() the transaction is inside, and there an error undoes everything.
    Transazione transazione(m_dati.db);
    const auto errore = m_dati.tenta([&] { esito = esegui(m_dati); });
    transazione.conferma();
    errore ? scriviErrore(seFallisce, *errore) : m_log.segue(esito);
    // True means only that nothing was thrown. A step that declines and says so in its text, as
    // ProtocolloNumerazioneUnica can, counts as done.
    return !errore;
}

// The step and its number land together. After one that failed no later one runs: its number would hide the first.
void Sequenza::versione(const QString &prima, const QString &numero, const QString &nota, void (*esegui)(Dati &))
{
    // From 0013 on the log uses full sentences. Numbers are compared as text, here and below,
    // which works only because all have four digits with leading zeros.
    const bool conFrase = numero >= u"0013";
    m_log.riga(prima);
    // The register stores just the highest number reached, not a list. With "0016" stored, 0015
    // and 0016 are unnecessary and 0017 runs; with nothing stored, all run. So the calls must
    // stand in ascending order: a step called after one with a higher number would be taken for
    // done.
    if (testoVekGenerali(m_dati.db, Impostazioni::DBVersione.nome) >= numero)
        return m_log.segue(conFrase ? u"Aggiornamento non necessario."_s : u"non necessario"_s);
    // Only versions are held back. The steps given to passo() still run after a failure.
    if (m_versioneFallita)
        return m_log.segue(u"saltato (un aggiornamento precedente non è riuscito)."_s);
    // An error leaves the block before the confirmation, so neither the changes nor the number
    // remain, and tenta hands the error back.
    const auto errore = m_dati.tenta([&] {
        Transazione transazione(m_dati.db);
        esegui(m_dati);
        ScriviVekGenerali(m_dati.db, Impostazioni::DBVersione.nome, numero, nota);
        transazione.conferma();
    });
    m_versioneFallita = errore.has_value();
    if (errore)
        scriviErrore(conFrase ? erroreAggiornamento : u"Errore"_s, *errore);
    else
        m_log.segue(conFrase ? u"Aggiornamento effettuato."_s : u"fatto."_s);
}

// Wraps the three texts in a function of the shape passo() wants. Capturing them by reference is
// sound because passo() calls it before returning.
void Sequenza::certificato(const QString &prima, const QString &descrizione, const QString &modello,
                           const QString &stato)
{
    passo(
        prima, [&](Dati &dati) { return InserisciCertificato(dati, descrizione, modello, stato); }, nonFatto);
}

// Versions 0001 to 0012, with two repeated steps among them. Some are for single editions; the
// others pass over those numbers.
void Sequenza::primeVersioni()
{
    versione(u"Aggiusta Tel/Fax in simpatizzante..."_s, u"0001"_s, u"Risolto problema tel/fax in simpatizzante"_s,
             CorreggiTelFaxSimpatizzanti);
    versione(u"Aggiungo Nome Progetto..."_s, u"0002"_s, u"Aggiunto NomeProgetto in VEKGenerali"_s,
             AggiungiNomeProgetto);
    versione(u"Imposto Campo Posta di default..."_s, u"0003"_s, u"Impostato Campo Posta di Default"_s,
             ImpostaCampoPostaDefault);
    passo(u"Imposto Data Brunnak..."_s, ImpostaDataAggiornamento);
    versione(u"Imposto Data Scadenza Relazione..."_s, u"0004"_s, u"Risolto problema Data Scadenza Relazione"_s,
             ImpostaScadenzaRelazione);
    versione(u"Imposto Quote in Euro..."_s, u"0005"_s, u"QuoteInEuro"_s, ConvertiQuoteInEuro);
    versione(u"Imposto i compensi in Euro..."_s, u"0006"_s, u"CompensiInEuro"_s, ConvertiCompensiInEuro);
    versione(u"Imposto i Dati Professionali..."_s, u"0007"_s, u"RagDatiProfessionali"_s, ImpostaDatiProfessionali);
    // An edition left out here goes from 0007 to a later number. Once it has stored 0012, adding
    // it to this list would no longer make the step run on that register.
    if (per(u"falcorin"_s))
        versione(u"Imposto i Comuni di Preferenza..."_s, u"0008"_s, u"ZoneComuniPreferenze"_s, ImpostaComuniPreferenza);
    if (per(u"lumerado tessavorne"_s))
        versione(u"Imposto la sessione esame..."_s, u"0009"_s, u"SessioneEsame"_s, ImpostaSessioneEsame);
    if (per(u"tessavorne"_s))
        versione(u"Imposto il nome del collegio..."_s, u"0010"_s, u"NomeCollegio"_s, ImpostaNomeCollegio);
    if (per(u"lumerado tessavorne meridant"_s))
        passo(u"Imposto le scadenze degli attestati dei praticanti..."_s, ImpostaScadenzeAttestatiPraticanti);
    versione(u"Aggiusto il numero di matricola..."_s, u"0012"_s, u"MatricolaTmpPrat"_s, CorreggiIndiceMatricolaTmpPrat);
}

// Repeated checks on members, protocol and settings, with versions 0013 and 0014 placed where
// their data is ready.
void Sequenza::coerenza()
{
    passo(u"Aggiorno Data Iscrizione su tabella ragioniere "_s, AggiornaDataIscrizione, u"... non fatto"_s);
    passo(u"Imposto etichetta Settori..."_s, ImpostaEtichettaSettori);
    passo(u"Pulisco tabelle temporanee..."_s, PulisciTabelleTemporanee);
    // The result is kept rather than tested at once, because the next check must run even when
    // this one fails. In the condition below, the call stands first for the same reason: with
    // !stato in front, a failure here would skip it. If both fail there is still one warning.
    const bool stato = passo(u"Setto la coerenza nella tabella stato attuale..."_s, CoerenzaStatoAttuale);
    if (!passo(u"Setto la coerenza nella tabella ragioniere..."_s, CoerenzaRagioniere) || !stato)
        m_dati.avvisa(erroreStato);
    passo(u"Setto le impostazioni per l'FTP..."_s, ImpostaFTP);
    passo(u"Protocollo (Numerazione Unica) ..."_s, ProtocolloNumerazioneUnica, erroreAggiornamento);
    // Both editions need the section number, but by different functions. The inner test gives
    // falcorin its own, and quintave gets the other.
    if (per(u"falcorin quintave"_s)) {
        passo(u"Copia nr_collegio in Nr_Sezione ... "_s,
              per(u"falcorin"_s) ? CopiaNumeroSezioneDoppia : CopiaNumeroSezione);
    }
    passo(u"Coerenza componenti studio associato ..."_s, RimuoviComponentiIncoerenti);
    // With an empty failure text, an error shows only in the line that scriviErrore adds with its
    // number and description.
    passo(u"Inserimento eventuali valori mancanti in tabella motivo_evento ..."_s, InserisciMotiviMancanti, {});
    versione(u"Aggiornamento privacy per residenza a True ..."_s, u"0013"_s,
             u"Impostazione privacy.aut_res a True per tutti i record già esistenti"_s, ImpostaPrivacyResidenza);
    passo(u"Aggiornamento record VekGenerali ..."_s, ImpostaCognomiNomiMaiuscoli);
    // A register without this table is passed over without a line in the log; the step itself
    // would end in an error there. The %1 in the failure text is filled in by scriviErrore.
    if (m_dati.db.esisteTabella(u"sicurezza"_s))
        passo(u"Aggiorno permessi SYSADM ..."_s, AggiornaPermessiSysadm, u"errore %1!"_s);
    versione(u"Aggiornamento argomenti del protocollo in uscita ..."_s, u"0014"_s,
             u"Correzione argomenti protocollo in uscita effettuato "_s, CorreggiArgomentiProtocolloUscita);
}

// Repeated corrections to the records of members, trainees and fees. None depends here on the
// success of another: each result of passo() is ignored, and a failure is only logged as "non
// fatto".
void Sequenza::anagrafiche()
{
    if (per(u"solvaris"_s))
        passo(u"Aggiorno il campo di ricerca 'ds_cognome_ric' ... "_s, ImpostaCognomeRicerca, nonFatto);
    // Decided by a property of the edition instead of a list of names, so an edition that gains
    // the property gets the step without a change here. It looks at the application that runs the
    // update, while the session's edition comes from the register.
    if (Edizione::trova(m_dati.applicazione).praticantiPerSezione)
        passo(u"Aggiorno il numero di iscrizione e la sezione dei praticanti ... "_s, ImpostaSezionePraticanti,
              nonFatto);
    if (per(u"dorvalis"_s)) {
        passo(u"Aggiorno il numero di iscrizione e la sezione del professionista sui praticanti ... "_s,
              ImpostaSezioneProfessionistaPraticanti, nonFatto);
    }
    if (per(u"dorvalis meridant"_s))
        passo(u"Aggiorno la descrizione dell'anzianità dei professionisti ... "_s, AggiornaDescrizioneAnzianita,
              nonFatto);
    if (per(u"dorvalis"_s))
        passo(u"Aggiorno NrElenco = NrCollegio ... "_s, AllineaNrElenco, nonFatto);
    passo(u"Aggiorno la classe su Tesserini ... "_s, ImpostaClasseTesserini, nonFatto);
    if (per(u"tessavorne falcorin lumerado solvaris"_s))
        passo(u"Aggiorno l'abilitazione Dlgs. 81/08 ... "_s, AssegnaAbilitazione8108, nonFatto);
    passo(u"Aggiorno il titolo di studio su Abilitazioni 328 ... "_s, ImpostaTitoloStudioAbilitazioni, nonFatto);
    passo(u"Aggiorno il tipo dei titoli di studio ... "_s, AllineaTipiTitoliStudio, nonFatto);
    passo(u"Aggiorno gli indirizzi noti a INI-PEC ... "_s, RicordaPecInviate, nonFatto);
    passo(u"Aggiorno i parametri delle quote agevolate ... "_s, ImpostaQuoteAgevolate, nonFatto);
}

// Descriptions and reasons of events, edition by edition, and last a step on the trainees' outside
// professionals.
void Sequenza::eventi()
{
    if (per(u"zorvante quintave"_s))
        passo(u"Aggiorno descrizione evento 'TR' ... "_s, DescriviEventoTrasferimento, nonFatto);
    if (per(u"meridant"_s))
        passo(u"Aggiorno descrizione evento 'RE' ... "_s, DescriviEventoReiscrizione, nonFatto);
    if (per(u"dorvalis meridant lumerado tessavorne"_s))
        passo(u"Aggiorno descrizione evento per praticanti ... "_s, DescriviEventoServizioCivile, nonFatto);
    if (per(u"dorvalis"_s)) {
        passo(u"Inserimento motivo_evento 'PR IN 04 - Laurea Spec fuori corso' ... "_s, InserisciMotivoLaureaFuoriCorso,
              nonFatto);
    }
    // Must stay ahead of versioni(): for trainees whose professional has no number, AssegnaChiavi
    // in 0016 copies cd_matr_esterno into the new key. As that version runs once, values put right
    // later would not be taken up by it.
    if (per(u"lumerado tessavorne"_s))
        passo(u"Aggiornamento praticanti professionista esterno ... "_s, AggiornaProfessionistaEsterno, u"errore"_s);
}

// From 0015 on; 0016 needs AggiornaProfessionistaEsterno done. The earlier ones stand among the other steps: 0014 needs
// ProtocolloNumerazioneUnica.
void Sequenza::versioni()
{
    // A new version goes after the last call of this function, with a number higher than all those
    // before it. Gaps do no harm, as between 0027 and 0029, since only the order is compared.
    versione(u"Spostamento data fine sospensione a tempo determinato ... "_s, u"0015"_s,
             u"Spostamento data fine sospensione (tempo determinato) nel campo dt_fine_sosp"_s,
             SpostaDataFineSospensione);
    // Succeeds even when some applications or professionals cannot be matched to one person.
    // AssegnaChiavi lists those in the log and in a warning, and 0016 is stored all the same, so
    // the list appears at this update only.
    versione(u"Assegnazione di domande e professionisti alle loro anagrafiche ... "_s, u"0016"_s,
             u"Domande e professionisti dei praticanti riferiti alla chiave dell'anagrafica"_s, AssegnaChiavi);
    versione(u"Assegnazione delle modifiche del protocollo ai registri giornalieri ... "_s, u"0017"_s,
             u"Ogni modifica del protocollo riporta il registro giornaliero che la elenca"_s,
             AssegnaModificheAiRegistri);
    versione(u"Chiusura delle notifiche del protocollo mai mostrate ... "_s, u"0018"_s,
             u"Notifiche del protocollo mostrate anche senza workflow"_s, ChiudiNotificheMaiMostrate);
    versione(u"Date mancanti dei tirocini ... "_s, u"0019"_s, u"Fine del tirocinio calcolata dove mancava"_s,
             CompletaDateTirocinio);
    versione(u"Collegamento dei versamenti alle loro quote ... "_s, u"0020"_s,
             u"Ogni versamento è collegato alla quota che paga, e quelli in eccesso saldano le altre dell'anno"_s,
             CollegaVersamenti);
    versione(u"Attestati di frequenza inseriti dalla scheda ... "_s, u"0021"_s,
             u"Attestati di frequenza nella tabella della propria edizione"_s, SpostaAttestatiDichiarati);
    versione(u"Quote per cui sono stati fatti i versamenti ... "_s, u"0022"_s,
             u"Ogni versamento ricorda per quale quota è stato fatto, e le sue parti sono uno solo"_s,
             RicordaQuoteScelte);
    versione(u"Date dei tirocini con interruzioni e attestati di interi semestri ... "_s, u"0023"_s,
             u"Le interruzioni durano fino alla ripresa, e un attestato non anticipa l'iscrizione"_s,
             CorreggiDateTirocinio);
    versione(u"Dati da inviare di nuovo al servizio in linea ... "_s, u"0024"_s,
             u"Praticanti, studi, gruppi e provvedimenti disciplinari pubblicati di nuovo"_s, RipubblicaInLinea);
    versione(u"Chi ha ripreso l'attività ... "_s, u"0025"_s, u"Chi ha ripreso l'attività torna esercente in linea"_s,
             RipubblicaChiHaRipreso);
    versione(u"Ordini di provenienza ... "_s, u"0026"_s, u"L'Ordine da cui proviene chi si è trasferito"_s,
             RicordaProvenienza);
    versione(u"Stato della cassa di previdenza ... "_s, u"0027"_s,
             u"Lo stato della cassa di previdenza è quello della scheda"_s, RiportaStatiCassa);
    versione(u"Consulenti del Tribunale e tecnici in acustica ... "_s, u"0029"_s,
             u"CTU e tecnici in acustica sono quelli della scheda"_s, RiportaAbilitazioni);
    versione(u"Dati già inviati al servizio in linea ... "_s, u"0030"_s,
             u"Di ogni iscritto si annota solo ciò che il servizio ha ricevuto"_s, TogliNoteSuperate);
    versione(u"Numero di iscrizione sui tesserini forniti ... "_s, u"0031"_s,
             u"I tesserini forniti hanno il numero di iscrizione delle lettere"_s, MostraNumeroRegistro);
}

// Rows of codes and templates that the program expects, plus two conversions of stored data. It
// comes after the versions but does not wait for their success, so a failed one does not keep
// these rows from being added.
void Sequenza::codici()
{
    // The last argument is the state handed on to InserisciCertificato: both annexes go with IS,
    // the certificate of lumerado below with F2.
    if (per(u"meridant"_s)) {
        certificato(u"Inserimento certificati praticanti (allegato 9) ... "_s,
                    u"Certificazione sostitutiva praticantato all.9"_s, u"certprat_all9.doc"_s, u"IS"_s);
        certificato(u"Inserimento certificati praticanti (allegato 10) ... "_s, u"Certificazione praticantato all.10"_s,
                    u"certprat_all10.doc"_s, u"IS"_s);
    }
    if (per(u"lumerado"_s)) {
        certificato(u"Inserimento certificato di compiuto tirocinio ... "_s,
                    u"Certificato di compiuto tirocincio (DPR 137/2012)"_s, u"certpratbis.doc"_s, u"F2"_s);
    }
    if (per(u"dorvalis"_s))
        passo(u"Aggiornamento notifiche ... "_s, InserisciNotifiche, u"errore"_s);
    // These two come from office.cpp and work on all editions. The first rewrites its keys at
    // every update; the second acts only while tmppf still has its old column.
    passo(u"Aggiornamento parametri quote ... "_s, AggiornaChiaviParametriQuote, nonFatto);
    passo(u"Divisione in elenchi della posta da spedire ... "_s, DividiPostaInElenchi, nonFatto);
    passo(u"Inserimento notifiche mancanti ... "_s, CompletaNotifiche, nonFatto);
    passo(u"Inserimento comuni cessati e nuovi ... "_s, CompletaComuni, nonFatto);
    passo(u"Inserimento ordini mancanti ... "_s, CompletaOrdini, nonFatto);
    if (per(u"nebrova"_s))
        passo(u"Inserimento sezioni mancanti ... "_s, CompletaSezioni, nonFatto);
}

} // namespace

// Entry point for the data changes; the schema must already be up to date, since the steps name
// its tables and columns. It returns nothing: what went wrong is in the log and in the dialogues.
void EseguiModificheDati(const Lavoro &lavoro, Dialogo &dialogo)
{
    // Sectors and states follow the register's own edition, also when a program for one purpose updates it.
    const Schema senzaSchema;
    clsVekGenerali impostazioni(lavoro.db, &dialogo);
    const QString cliente = lavoro.db.valore(u"SELECT CodiceCliente FROM collegio_provinciale"_s).toString().trimmed();
    // Dati keeps only a reference to this session, so the session must be declared before it and
    // live as long as the sequence runs.
    const Sessione sessione{.db = lavoro.db,
                            .schema = senzaSchema,
                            .edizione = Edizione::trova(edizioneDelRegistro(lavoro.db, lavoro.applicazione)),
                            .collegio = {.codiceCliente = cliente},
                            .cartelle = Cartelle::di(lavoro.db.percorso()),
                            .impostazioni = impostazioni,
                            .dialogo = dialogo};
    // The Lavoro part is copied from the caller's, and the list of warnings starts empty. Steps
    // add to it through avvisa().
    Dati dati{lavoro, sessione};
    Sequenza sequenza(dati);
    // The order of the phases is part of the logic: eventi() prepares data for 0016 in versioni(),
    // and the versions spread over primeVersioni(), coerenza() and versioni() must rise from one
    // to the next.
    for (const auto fase : {&Sequenza::primeVersioni, &Sequenza::coerenza, &Sequenza::anagrafiche, &Sequenza::eventi,
                            &Sequenza::versioni, &Sequenza::codici}) {
        (sequenza.*fase)();
        // Called between phases, when the transaction of every step has ended, so no half-done
        // step is open at this point.
        lavoro.prosegui();
    }
    // Shown in the order in which they were raised, once all phases are over, so they do not
    // interrupt the steps. ProtocolloNumerazioneUnica is different: it opens its own message while
    // it runs.
    for (const QString &avviso : dati.avvisi)
        dialogo.mostra(avviso, Icona::Avviso);
}

} // namespace Aggiornamento
