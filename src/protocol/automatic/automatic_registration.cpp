/*
 * Registers a batch of finished outgoing documents in the protocol, one entry each. The first
 * document goes through the entry window, and the entry that the user saves there becomes the
 * model for the rest, which are saved without that window. Recipients and rights are checked
 * before the first entry is offered. The run writes numbers, stored files and added recipients
 * straight into the caller's list, and a number of 0 marks a document still to be done; the loop,
 * its question and the closing summary go by that mark.
 */
#include "protocol/automatic/automatic_registration.h"

#include "core/catalogue.h"
#include "core/operations.h"
#include "core/report_error.h"
#include "mail/sender/queue.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "protocol/automatic/first_entry.h"
#include "protocol/service/entry_save.h"
#include "protocol/service/requests.h"

namespace Protocollo {

namespace {

constexpr qsizetype massimoDestinatari = 10; // that one document may pass on to the others
const QString titolo = u"Protocollazione automatica documenti"_s;
const QString sorgente = u"ProtocollazioneAutomatica"_s;

using Allegati = decltype(PrimaVoce::allegati);

QString nomeFile(const DocumentoDaProtocollare &documento)
{
    return QFileInfo(documento.FileDocumento).fileName();
}

bool rivoltoA(const DocumentoDaProtocollare &documento, const Corrispondente &parte)
{
    return std::ranges::count(documento.destinatari, parte, &DestinatarioDocumento::chi) > 0;
}

// Throws at the first recipient that fails, so a document passes as a whole or not at all.
// Recipients of type "@" are skipped but still count for the first test: a list holding only "@"
// passes.
void controllaDestinatari(const Sessione &sessione, const DocumentoDaProtocollare &documento)
{
    esigi(!documento.destinatari.isEmpty(), u"Attenzione, nessuna anagrafica configurata!"_s);
    for (const DestinatarioDocumento &destinatario : documento.destinatari) {
        if (destinatario.nessuno())
            continue;
        const QString &tipo = destinatario.chi.tipo;
        esigi(QStringList{u"A"_s, u"P"_s, u"C"_s, u"S"_s}.contains(tipo),
              u"Attenzione, tipo di anagrafica non previsto: "_s + tipo);
        const MittDest suo = LeggiMittDest(sessione, destinatario.chi);
        esigi(suo.trovato && Spedizione::eAncoraLui(destinatario.nome, suo.denominazione),
              u"Attenzione, il destinatario del documento %1 non è in archivio!"_s.arg(nomeFile(documento)));
    }
}

// A new entry on that model, for the document's recipients alone.
Voce vocePer(Voce voce, const DocumentoDaProtocollare &documento)
{
    // The entry comes in by value, so the model stays as it was. Number 0 makes it one still to be
    // numbered, and the model's people are cleared before the document's own are added, else each
    // letter would also name the first one's recipients. front() needs a list that is not empty,
    // which controllaDestinatari has made sure of.
    voce.chiave.numero = 0;
    voce.id_origine = documento.IdOrigine;
    voce.copiaPer = documento.destinatari.front().chi;
    voce.giaRegistrata.clear();
    voce.corrispondente = {};
    voce.componenti.clear();
    voce.mittdest_ext.clear();
    voce.Image = voce.aggiornaEsame = false;
    for (const DestinatarioDocumento &destinatario : documento.destinatari) {
        if (!destinatario.nessuno())
            voce.aggiungiParte(destinatario.chi);
    }
    return voce;
}

// The document itself comes first.
void annota(DocumentoDaProtocollare &documento, const cDocumento &salvato)
{
    documento.IdProtocollo = salvato.chiave().numero;
    for (const cAllegato &allegato : salvato.allegati()) {
        // The document's own file goes to place 0, the others to the end: stored files a, letter,
        // b become letter, a, b.
        const bool suo = allegato.Key == nomeFile(documento);
        documento.AllegatiSalvati.insert(suo ? 0 : documento.AllegatiSalvati.size(), allegato.FullPathName);
    }
}

class Protocollazione
{
public:
    Protocollazione(const Sessione &sessione, DocumentiInUscita &documenti, QWidget *padre)
        : m_sessione(sessione), m_dialogo(sessione.dialogo), m_documenti(documenti), m_padre(padre)
    {
    }

    void esegui();
    void riepiloga() const;

private:
    PrimaVoce presentaPrima() const;
    void propagaDestinatari(const QList<Corrispondente> &parti);
    bool stessiDestinatari() const;
    Allegati allegatiComuni(Allegati allegati) const;
    qsizetype mancanti() const { return std::ranges::count(m_documenti, 0, &DocumentoDaProtocollare::IdProtocollo); }
    bool registraGliAltri(const Voce &modello, const Allegati &comuni);
    void registra(DocumentoDaProtocollare &documento, const Voce &modello, const Allegati &comuni) const;

    const Sessione &m_sessione;
    Dialogo &m_dialogo;
    DocumentiInUscita &m_documenti;
    size_t m_prossimo = 0;
    QWidget *m_padre;
};

void Protocollazione::esegui()
{
    esigi(!m_documenti.empty(), u"Attenzione, nessun allegato da protocollare è presente nell'elenco automatico!"_s);
    esigiDirittoDiProtocollare(m_sessione);
    for (const DocumentoDaProtocollare &documento : m_documenti)
        controllaDestinatari(m_sessione, documento);

    const PrimaVoce prima = presentaPrima();
    // The first number is noted at once: if the user breaks off at one of the later questions, the
    // summary and the caller still see it.
    annota(m_documenti.front(), cDocumento(m_sessione, prima.voce.chiave, prima.voce.dt_protocollo));
    // A single document that is not to be sent has no use for added recipients.
    if (m_documenti.size() > 1 || !m_documenti.front().TipoSpedizione.isEmpty())
        propagaDestinatari(prima.voce.parti());
    if (m_documenti.size() == 1)
        return;

    const Allegati comuni = allegatiComuni(prima.allegati);
    // A round ends when all have numbers or one fails. On yes the next round takes up only those
    // still at 0; on no the numbers given so far stand.
    while (!registraGliAltri(prima.voce, comuni)) {
        if (!m_dialogo.conferma(u"Documenti ancora senza protocollo: %1 di %2.\nVuoi continuare con questi?\n"
                                "Rispondere 'No' per stampare e inoltrare solo quelli protocollati."_s.arg(mancanti())
                                    .arg(m_documenti.size())))
            return;
    }
}

// False when it was stopped half way: a new run would give second numbers to those that have one. It goes on behind the
// one that failed, which may do so again.
bool Protocollazione::registraGliAltri(const Voce &modello, const Allegati &comuni)
{
    try {
        LavoroLungo lavoro(titolo, int(m_documenti.size()));
        while (const qsizetype senza = mancanti()) {
            lavoro.vaiA(int(std::ssize(m_documenti) - senza));
            // The counter moves on before registra can throw, and it is not reset between rounds.
            // If index 2 of 5 fails, the next round starts at 3 and returns to 2 by way of 4, 0
            // and 1, passing over those that have a number.
            DocumentoDaProtocollare &documento = m_documenti[m_prossimo++ % m_documenti.size()];
            if (documento.IdProtocollo == 0)
                registra(documento, modello, comuni);
        }
        return true;
    } catch (const std::exception &errore) {
        segnalaErrore(m_dialogo, errore, sorgente);
        return false;
    }
}

PrimaVoce Protocollazione::presentaPrima() const
{
    const DocumentoDaProtocollare &documento = m_documenti.front();
    while (true) {
        // Built anew on each round, so nothing of an unsaved attempt is carried over. The window
        // gets its address through the request and fills it in before apri returns.
        PrimaVoce prima{vocePer(Voce::diOggi(m_sessione, u"OUT"_s), documento),
                        {{nomeFile(documento), leggiFile(documento.FileDocumento)}}};
        Catalogo::apri(m_sessione, u"frmProtRegistrazione"_s,
                       {.operazione = u"OUT"_s, .dati = RichiestaProtocollo{.automatica = &prima}}, m_padre);
        if (prima.salvata())
            return prima;
        // If the window declined, no question is put and the run ends. Otherwise the user can
        // answer No and gets the window again.
        proseguiSe(prima.presentata
                   && !m_dialogo.confermaConNo(u"Attenzione, documento non protocollato correttamente!\n"
                                               "Vuoi interrompere la protocollazione automatica?"_s,
                                               {}, Icona::Avviso));
    }
}

void Protocollazione::propagaDestinatari(const QList<Corrispondente> &parti)
{
    const DocumentoDaProtocollare primo = m_documenti.front();
    // Only a list longer than the first document's real recipients leads on. "@" is left out of
    // the count because vocePer makes no party of it.
    if (parti.size() <= std::ranges::count(primo.destinatari, false, &DestinatarioDocumento::nessuno))
        return;
    const bool unico = m_documenti.size() == 1;
    // The limit counts all parties of the entry, not just the added ones: with 11 nothing is
    // propagated, and the user can only go on like that or stop. A single document has no limit.
    if (!unico && parti.size() > massimoDestinatari)
        return proseguiSe(
            !m_dialogo.conferma(u"Attenzione, non è possibile aggiungere tutti i destinatari ai protocolli successivi! "
                                "Vuoi interrompere l'operazione?"_s,
                                {}, Icona::Avviso));
    if (!unico && !stessiDestinatari())
        return;
    for (const Corrispondente &parte : parti) {
        if (rivoltoA(primo, parte))
            continue;
        const DestinatarioDocumento aggiunto{parte, LeggiMittDest(m_sessione, parte).denominazione};
        for (DocumentoDaProtocollare &documento : m_documenti) {
            // A later document may already be addressed to this person, who must not stand in it
            // twice.
            if (!rivoltoA(documento, parte))
                documento.destinatari << aggiunto;
        }
    }
}

bool Protocollazione::stessiDestinatari() const
{
    // Annulla does not settle the question: it leads to another, whether to stop the run, and if
    // not, back to this one.
    while (true) {
        const Risposta risposta =
            m_dialogo.domanda(u"Voui aggiungere gli stessi destinatari a tutti i protocolli da inserire?"_s, {},
                              {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Domanda, Risposta::Annulla);
        if (risposta != Risposta::Annulla)
            return risposta == Risposta::Si;
        proseguiSe(!m_dialogo.conferma(u"Vuoi interrompere l'operazione di protocollazione automatica?"_s));
    }
}

// Never the first person's letter, nor a signed copy of it, nor the stamp file of his entry.
Allegati Protocollazione::allegatiComuni(Allegati allegati) const
{
    const QString lettera = QFileInfo(m_documenti.front().FileDocumento).completeBaseName();
    // Names are compared by their beginning, without the extension and without regard to case: for
    // Lettera.docx both lettera.pdf and Lettera.docx.p7m go. erase_if gives the number removed;
    // more than 0 means that the letter was recognised, and what remains is passed on without
    // asking.
    const bool trovata =
        std::erase_if(allegati, [&](const auto &uno) { return uno.first.startsWith(lettera, Qt::CaseInsensitive); });
    std::erase_if(allegati, [](const auto &uno) { return QDir::match(u"segnatura*.xml"_s, uno.first); });
    if (trovata || allegati.empty())
        return allegati;

    QStringList nomi; // one of them may be his letter under another name
    for (const auto &[nome, contenuto] : allegati)
        nomi << nome;
    const QString domanda = u"Il primo protocollo non contiene più il documento %1.\n"
                            "Vuoi aggiungere questi allegati a tutti i protocolli successivi?\n\n%2"_s;
    return m_dialogo.confermaConNo(domanda.arg(nomeFile(m_documenti.front()), nomi.join(u'\n')), {}, Icona::Avviso)
               ? allegati
               : Allegati();
}

void Protocollazione::registra(DocumentoDaProtocollare &documento, const Voce &modello, const Allegati &comuni) const
{
    controllaDestinatari(m_sessione, documento); // again: the letters may have waited over night
    Voce voce = vocePer(modello, documento);
    const Regime regime = Regime::leggi(m_sessione);
    // Comes before the copy is taken, so the entry that is checked and the one that is saved
    // differ only in the cleared day.
    seguiOrologio(m_sessione, voce, regime);
    Voce daControllare = voce;
    daControllare.dt_ricev_sped = {}; // he has been asked about that day once
    ControllaVoce(m_sessione, daControllare, regime);

    // The number in voce is still 0 here. The attachments are gathered first and go to salvaVoce
    // together with the entry; annota has to come after that, since it takes the number from
    // allegati.
    cDocumento allegati(m_sessione, voce.chiave, voce.dt_protocollo, true);
    allegati.NuovoAllegato(documento.FileDocumento);
    for (const auto &[nome, contenuto] : comuni)
        allegati.NuovoAllegato(nome, contenuto);
    salvaVoce(m_sessione, voce, allegati, {.regime = regime, .attende = true});
    annota(documento, allegati);
}

void Protocollazione::riepiloga() const
{
    QStringList righe;
    QStringList mancanti;
    for (const DocumentoDaProtocollare &documento : m_documenti) {
        const QString nome = u"%1 [%2]"_s.arg(documento.NomeStampa, documento.destinatari.value(0).nome);
        if (documento.IdProtocollo > 0)
            righe << nome + u" - Assegnato protocollo n. "_s + numeroTesto(documento.IdProtocollo);
        else
            mancanti << nome;
    }
    // Nothing is shown for a single document or when none was registered. Otherwise, with 3 of 5
    // registered, the text opens with the 2 that are missing and then lists the 3 numbers.
    if (righe.isEmpty() || m_documenti.size() < 2)
        return;
    if (!mancanti.isEmpty())
        righe.prepend(u"Protocollazione interrotta. Documenti non protocollati: %1.\n%2\n"_s.arg(
            QString::number(mancanti.size()), mancanti.join(u'\n')));
    Catalogo::apri(m_sessione, u"frmTextBox"_s,
                   {.operazione = Operazioni::SolaLettura, .titolo = titolo, .testo = righe.join(u'\n')}, m_padre);
}

} // namespace

void esigiDirittoDiProtocollare(const Sessione &sessione)
{
    esigi(sessione.utente.puo(Area::Protocollo, Modificare),
          u"Attenzione, inserimento del protocollo non autorizzato!"_s);
}

bool ProtocollazioneAutomatica(const Sessione &sessione, DocumentiInUscita &documenti, QWidget *padre)
{
    Protocollazione protocollazione(sessione, documenti, padre);
    try {
        protocollazione.esegui();
    } catch (const std::exception &errore) { // the reason first, then the numbers already given
        segnalaErrore(sessione.dialogo, errore, sorgente);
    }
    protocollazione.riepiloga();
    return std::ranges::any_of(
        documenti, [](int numero) { return numero > 0; }, &DocumentoDaProtocollare::IdProtocollo);
}

} // namespace Protocollo
