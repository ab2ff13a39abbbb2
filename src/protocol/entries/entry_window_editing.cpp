/*
 * Takes an entry from proposal to saved row. The insertion commands build an Acquisizione and hand
 * it to NuovaVoce, which keeps it in m_lavoro and puts m_maschera into insertion; a modification
 * begins from the entry in m_corrente. The mask then calls back through the functions given to its
 * constructor: salva or salvaMultiplo to write, salvato for what follows, which takes over the
 * result left in m_lavoro. Checks and questions come before the writing, so a refusal leaves the
 * register as it was.
 */
#include "platform/values/files.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/entries/entry_window.h"
#include "protocol/service/entry_save.h"
#include "protocol/service/notice.h"
#include "protocol/service/scanning.h"
#include "ui/progress.h"

// Inserting and modifying in the entry window.
namespace Protocollo {

namespace {

QString domandaConferma(const Voce &voce)
{
    // Indexing a const QMap with a missing key gives an empty string and adds nothing, so another
    // type would leave a blank in the question.
    const QMap<QString, QString> registri{
        {u"IN"_s, u"in INGRESSO"_s}, {u"OUT"_s, u"in USCITA"_s}, {u"INT"_s, u"INTERNO"_s}};
    return voce.nuova ? u"Confermi l'inserimento del nuovo protocollo %1?"_s.arg(registri[voce.chiave.tipo])
                      : u"Confermi le modifiche apportate?"_s;
}

// A party that an invoice names, but who is not in the directory, may be entered there at once.
void proponiCorrispondente(Finestra &finestra, Acquisizione &letta)
{
    if (letta.sconosciuto.isEmpty())
        return;
    const QString rubrica = u"frmProtCorrispondenti"_s;
    QStringList dati;
    for (const QString &colonna : {u"denominazione"_s, u"e-mail"_s, u"pec"_s})
        dati << letta.sconosciuto.value(colonna).toString();
    // Missing columns are dropped before joining: a name and a pec without an e-mail give "name,
    // pec", not "name, , pec".
    dati.removeAll(QString());
    const QString chi = u'\n' + dati.join(u", "_s);
    // Whoever cannot open the directory is only told; the entry goes on without that party.
    if (!Catalogo::apribile(finestra.sessione(), rubrica))
        return finestra.dialogo().mostra(u"L'anagrafica non è stata trovata."_s + chi, Icona::Avviso);
    if (!finestra.dialogo().conferma(u"L'anagrafica non è stata trovata. Vuoi inserire un nuovo corrispondente?"_s
                                     + chi))
        return;
    const Passaggio esito =
        Catalogo::apri(finestra.sessione(), rubrica, {.dati = NuovoCorrispondente{letta.sconosciuto}}, &finestra);
    // The party goes into letta itself, so this has to run before NuovaVoce copies the entry into
    // m_lavoro.
    if (esito.confermato && esito.riga > 0)
        letta.voce.aggiungiParte({u"C"_s, int(esito.riga)});
}

} // namespace

// The card's fields and m_tipo are read here, so both must be set first: m_maschera is declared
// after them in the window. The functions instead read the window when they are called, so
// m_lavoro.multiplo, set by NuovaVoce, decides which of the two saves runs.
frmProtRegistrazione::MascheraVoce::MascheraVoce(frmProtRegistrazione *finestra)
    : Maschera(
        finestra,
        {.area = Area::Protocollo,
         .campi = {&finestra->m_scheda->campi()},
         .comandi = {.inserisci = {}},
         .obbligatori = {{u"dt_protocollo"_s, u"Attenzione, data protocollo non inserita!"_s},
                         {u"dt_ricev_sped"_s, finestra->m_tipo == u"OUT" ? u"Inserire la data di spedizione!"_s
                                                                         : u"Inserire la data di ricevimento!"_s}},
         .carica = [finestra] { finestra->CaricaProtocollo(); },
         .nuovo = [finestra] { finestra->m_scheda->mostra(finestra->m_lavoro.proposta); },
         .adatta = [finestra] { finestra->adatta(); },
         .salva = [finestra] { finestra->m_lavoro.multiplo ? finestra->salvaMultiplo() : finestra->salva(); },
         .salvato = [finestra] { finestra->salvato(); },
         .presente = [finestra] { return finestra->m_modificabile; }}),
      m_voci(*finestra)
{
}

DaBloccare frmProtRegistrazione::MascheraVoce::daBloccare(Modo modo) const
{
    // A new entry has no row to lock yet. Modifying needs a current entry: value() throws without
    // one.
    if (modo != Modo::Modifica)
        return {};
    const Chiave &chiave = m_voci.m_corrente.value().chiave;
    return {chiave.tabella(), chiaveBlocco(chiave)};
}

void frmProtRegistrazione::MascheraVoce::rileggi()
{
    // Reloading comes first, so that the checks in preparaModifica judge the entry as it is stored
    // now.
    ricarica();
    m_voci.preparaModifica();
}

void frmProtRegistrazione::preparaModifica()
{
    // Set by salvato when the user goes on with what he has just inserted: that is one piece of
    // work, so it is neither checked nor logged again as a modification.
    if (m_lavoro.continua)
        return;
    controllaModificabile(sessione(), *m_corrente, m_regime);
    registraAttivita(u"Attivato modifica del protocollo"_s, m_corrente->chiave);
    if (m_notifichePendenti)
        MarcaNotificheLette(sessione(), m_corrente->chiave);
}

Voce frmProtRegistrazione::voceVuota()
{
    // The list has to move to the new year before periodo() is read, since that key replaces the
    // one made by diOggi.
    m_elenco->passaAllAnnoNuovo();
    Voce voce = Voce::diOggi(sessione(), m_tipo);
    voce.chiave = m_elenco->periodo();
    return voce;
}

void frmProtRegistrazione::inserisci()
{
    if (m_regime.informatico())
        ControllaRegistroGiornaliero(sessione(), oggi(sessione()));
    registraAttivita(u"Attivato inserimento nuovo protocollo"_s);
    m_posta->chiudi();
    NuovaVoce({voceVuota()});
}

void frmProtRegistrazione::inserisciMultiplo()
{
    if (m_regime.informatico())
        ControllaRegistroGiornaliero(sessione(), oggi(sessione()));
    registraAttivita(u"Attivato inserimento multiplo"_s);
    NuovaVoce({voceVuota()}, true);
    // Comes after NuovaVoce, which may stop at the question about later years.
    m_scheda->multiplo().avvia();
}

void frmProtRegistrazione::ProtocollaAutomaticamente()
{
    // The state of the insert button serves as the permission, here and in acquisisci.
    esigi(m_inserisci->isEnabled(), u"Attenzione, inserimento del protocollo non autorizzato!"_s);
    if (m_regime.informatico())
        ControllaRegistroGiornaliero(sessione(), oggi(sessione()));
    registraAttivita(u"Attivato inserimento nuovo protocollo"_s);
    NuovaVoce({m_automatica->voce, m_automatica->allegati});
    // Reached only if NuovaVoce was not stopped.
    m_automatica->presentata = true;
}

void frmProtRegistrazione::NuovaVoce(const Acquisizione &proposta, bool multipla)
{
    const Chiave &chiave = proposta.voce.chiave;
    // Asks when the table holds a later year, whatever the register: with an entry of 2024 stored,
    // inserting in 2023 asks, inserting in 2024 does not. Internal entries skip the query.
    proseguiSe(chiave.interno() || !db().esiste(u"SELECT 1 FROM prot_registrazione WHERE anno > ?"_s, chiave.anno)
               || dialogo().conferma(u"Attenzione, esistono registrazioni inserite in anni successivi al %1\n"
                                     "Vuoi continuare con l'inserimento del protocollo?"_s.arg(chiave.anno),
                                     {}, Icona::Avviso));
    // Replaces the whole struct, so that continua and AnagraficaSbloccata fall back to false, and
    // does so before inserisci(), because the mask shows m_lavoro.proposta as the new entry.
    m_lavoro = {.proposta = proposta.voce,
                .FileOrigine = proposta.FileOrigine,
                .SchedaIniziale = multipla ? m_linguette->currentIndex() : Tabella,
                .multiplo = multipla};
    m_maschera.inserisci();
    portaA(m_scheda->primoCampo());
    for (const auto &[nome, contenuto] : proposta.allegati)
        m_scheda->allegati().aggiungi(nome, contenuto);
}

void frmProtRegistrazione::acquisisci(const std::function<Acquisizione()> &leggi)
{
    // The source is passed as a function so that nothing is read, and the list does not change
    // year, before this check.
    esigi(m_inserisci->isEnabled(), u"Operazione non autorizzata!"_s);
    Acquisizione letta = leggi();
    proponiCorrispondente(*this, letta);
    m_posta->lascia();
    NuovaVoce(letta);
}

void frmProtRegistrazione::RegistraFile(const QString &percorso, bool daProgramma)
{
    acquisisci([&] { return AcquisisciFile(sessione(), voceVuota(), percorso, daProgramma); });
}

// It is dropped unless the user is looking at the list.
void frmProtRegistrazione::ReceiveMessage(const QString &percorso)
{
    const QWidget *davanti = QApplication::activeModalWidget();
    if (m_linguette->currentIndex() != Tabella || (davanti && davanti != this))
        return;
    raise();
    activateWindow();
    RegistraFile(percorso, true);
}

void frmProtRegistrazione::conferma(bool continua)
{
    // While modifying, the flag keeps what salvato put there; confermaSalvataggio and salva still
    // need it to know that the entry was inserted just before.
    if (m_maschera.inserisce())
        m_lavoro.continua = continua;
    m_maschera.conferma();
}

// Whoever went on after an insertion may have begun the next letter over this one.
void frmProtRegistrazione::confermaSalvataggio(const Voce &voce) const
{
    const QString domanda = domandaConferma(voce);
    // The plain question is enough unless an entry just inserted had a subject and that subject
    // has changed.
    if (voce.nuova || !m_lavoro.continua || m_corrente->note.isEmpty() || voce.note == m_corrente->note)
        return proseguiSe(dialogo().conferma(domanda));
    const auto oggetto = [](const Voce &quale) { return quale.note.simplified().left(80); };
    proseguiSe(dialogo().confermaConNo(
        u"L'oggetto del protocollo %1, già registrato, cambia da «%2» in «%3».\n"
        "Per registrare un'altra lettera: No, poi \"Annulla\" e \"Inserisce\".\n\n"_s.arg(
            numeroConAnno(voce.chiave.numero, voce.chiave.anno), oggetto(*m_corrente), oggetto(voce))
            + domanda,
        {}, Icona::Avviso));
}

void frmProtRegistrazione::salva()
{
    // Before voce() is read, so that the entry carries the updated day.
    m_scheda->aggiornaGiorno();
    Voce voce = m_scheda->voce();
    PannelloAllegati &allegati = m_scheda->allegati();
    ControllaVoce(sessione(), voce, m_regime);
    confermaSalvataggio(voce);
    if (voce.nuova)
        chiediSeRegistrato(sessione(), voce, u"Il documento"_s); // by a colleague, since it was taken in
    // A change of the party is always logged: it took the code.
    Salvataggio come{m_regime, &allegati.immagini(), {}, m_lavoro.continua && !m_lavoro.AnagraficaSbloccata};
    if (voce.nuova && allegati.documento().flMicroREI()
        && dialogo().conferma(u"Vuoi attivare la protocollazione del documento?"_s)) {
        // An empty scan stops the save here, before anything is written.
        come.scansione = scansionaPdf(sessione());
        esigi(!come.scansione.isEmpty(), erroreMicroREI);
    }
    // The caller's attachments are replaced by those now on the card, read from their files before
    // salvaVoce is called.
    if (m_automatica) {
        m_automatica->allegati.clear();
        for (const cAllegato &allegato : allegati.documento().allegati())
            m_automatica->allegati.emplace_back(allegato.Key, leggiFile(allegato.FullPathName));
    }
    // From here voce carries the key under which it was stored, which m_automatica, the list and
    // the messages of salvato rely on.
    voce.chiave = salvaVoce(sessione(), voce, allegati.documento(), come);
    voce.dt_protocollo = allegati.documento().DtProtocollo(); // midnight may have passed
    if (m_automatica)
        m_automatica->voce = voce;
    m_lavoro.scritta = voce;
    m_lavoro.allegati = allegati.documento().nomi();
    if (voce.nuova)
        m_cercati.reset(); // it is not among them
    m_elenco->vaiA({});
}

void frmProtRegistrazione::salvaMultiplo()
{
    m_scheda->aggiornaGiorno();
    Voce voce = m_scheda->voce();
    ControllaVoceMultipla(sessione(), voce, m_regime);
    proseguiSe(dialogo().conferma(u"Confermi l'inserimento multiplo?"_s));
    const Clessidra attesa;
    const QList<Chiave> scritte = salvaVoceMultipla(sessione(), voce, m_scheda->multiplo().scelti(), m_regime);
    // With nuova false, salvato skips the number message, the notification, the mail panel and the
    // going on. It moves the list to the last key written; for an empty list, value(-1) gives a
    // default key instead of failing.
    m_lavoro.scritta = {.chiave = scritte.value(scritte.size() - 1), .nuova = false}; // nothing is said of each
    m_cercati.reset();
    m_elenco->vaiA({});
}

// The entry stands, whatever fails here.
void frmProtRegistrazione::salvato()
{
    // m_lavoro is emptied first, so that what is called below finds no work in progress; fatto
    // keeps the values. Each step has its own tenta, so one that fails does not hold up the next.
    const Lavoro fatto = std::exchange(m_lavoro, {});
    const Voce &voce = fatto.scritta;
    if (m_regime.informatico() && QFileInfo::exists(fatto.FileOrigine))
        tenta([&] { ScriviRicevutaFile(fatto.FileOrigine, voce.chiave.numero, voce.dt_protocollo); });
    tenta([&] { AggiornaElenco(voce.chiave); }); // so the card shows it while he reads its number
    if (voce.nuova && !m_automatica) {
        dialogo().mostra(u"Inserito protocollo "_s + numeroTesto(voce.chiave.numero));
        tenta([&] { PreparaInviaNotifica(sessione(), cDocumento(sessione(), voce.chiave, voce.dt_protocollo)); });
        tenta([&] { m_posta->registrato(voce.chiave, fatto.allegati); });
    }
    // Only a multiple insertion records the tab it began from; a single one goes back to the list.
    vaiA(fatto.SchedaIniziale == Ricerca ? Ricerca : Tabella);
    if (voce.nuova && fatto.continua) {
        // Has to be set before modifica(), since preparaModifica looks at it. Afterwards it stays
        // true only if the mask is really writing; otherwise a later modification would skip its
        // checks.
        m_lavoro.continua = true;
        tenta([this] { m_maschera.modifica(); });
        m_lavoro.continua = m_maschera.scrive(); // unless a colleague has it
    }
    if (m_automatica)
        close();
}

void frmProtRegistrazione::annulla()
{
    proseguiSe(dialogo().confermaConNo(u"Confermi l'annullamento delle modifiche?"_s));
    // Logged before m_maschera.annulla(), while the mask still tells an insertion from a
    // modification. Only the latter can count on a current entry for the key.
    if (m_maschera.inserisce())
        registraAttivita(u"Attivato annullamento inserimento del protocollo"_s);
    else
        registraAttivita(u"Attivato annullamento modifica del protocollo"_s, m_corrente->chiave);
    m_posta->lascia();
    m_maschera.annulla();
    // Otherwise an unlocked party or the going on would pass to the next modification.
    m_lavoro = {};
    vaiA(Tabella);
    if (m_automatica)
        close();
}

} // namespace Protocollo
