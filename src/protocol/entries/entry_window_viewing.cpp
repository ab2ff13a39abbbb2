/*
 * Finds, shows, prints, exports and annuls entries, and holds the commands that ask for a code.
 * The list decides which entry is current; CaricaProtocollo reads it into m_corrente, from which
 * the other commands work. m_cercati remembers the last successful search, so that AggiornaElenco
 * can repeat it. The commands that change m_regime or unlock the party then call
 * m_maschera.aggiorna() to bring the window into line.
 */
#include "core/secrets.h"
#include "core/setting_names.h"
#include "prints/data/report_printing.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/entries/entry_outputs.h"
#include "protocol/entries/entry_window.h"
#include "protocol/entries/notes_window.h"
#include "protocol/service/access_codes.h"
#include "protocol/service/logs.h"
#include "protocol/service/numbering.h"
#include "protocol/service/visibility.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

// What the entry window does while no entry is being written, and its hidden commands.
namespace Protocollo {

void frmProtRegistrazione::AggiornaElenco(const std::optional<Chiave> &corrente)
{
    // The last search is kept only if it still finds something and, when an entry is asked for,
    // that entry is among the results. If a changed subject takes an entry out of them, the search
    // is dropped and the list shows that entry's period instead.
    if (m_cercati && !m_richiesti && m_elenco->cerca(*m_cercati) && (!corrente || m_elenco->vaiA(corrente)))
        return;
    m_ricerca->dimenticaNumero();
    if (m_richiesti) {
        cerca(*m_richiesti);
    } else {
        if (m_cercati && corrente) // it is no longer among those
            m_elenco->mostraPeriodo(*corrente);
        m_cercati.reset();
        m_elenco->AggiornaElenco();
    }
    m_elenco->vaiA(corrente);
}

void frmProtRegistrazione::cerca(const Criteri &criteri)
{
    const bool trovati = m_elenco->cerca(criteri);
    // A search without results is forgotten, or the next AggiornaElenco would repeat it. The tab
    // and the mail panel then stay as they are.
    m_cercati = trovati ? std::optional(criteri) : std::nullopt;
    if (!trovati)
        return dialogo().mostra(u"Nessun protocollo trovato coi parametri specificati!"_s, Icona::Nessuna);
    m_posta->chiudi();
    vaiA(Tabella);
}

void frmProtRegistrazione::CaricaProtocollo()
{
    // Cleared before reading, so that a failure leaves no current entry and nothing modifiable.
    // With no row selected the card is shown empty.
    m_corrente.reset();
    m_modificabile = false;
    try {
        if (const std::optional<Chiave> chiave = m_elenco->corrente()) {
            m_corrente = Voce::leggi(sessione(), *chiave);
            // Both must hold: the check on the entry's party and the user's right to change it.
            m_modificabile = conParte(sessione(), *m_corrente) && puoCambiare(sessione(), *chiave);
        }
    } catch (const Errore &) {
        m_scheda->mostra({}); // not the entry that was shown before
        throw;
    }
    m_scheda->mostra(m_corrente);
}

void frmProtRegistrazione::registraAttivita(const QString &attivita, const std::optional<Chiave> &chiave) const
{
    // Activity is logged only under the electronic register. Without an entry, the key carries
    // just the type of this register.
    if (m_regime.informatico())
        RegProtAttivita(sessione(), chiave.value_or(Chiave{.tipo = m_tipo}), attivita);
}

void frmProtRegistrazione::apriScheda()
{
    proseguiSe(m_corrente.has_value());
    registraAttivita(u"Visualizzazione scheda"_s, m_corrente->chiave);
    if (m_notifichePendenti)
        MarcaNotificheLette(sessione(), m_corrente->chiave);
    vaiA(Scheda);
}

void frmProtRegistrazione::mostraInfo()
{
    // Unlike apriScheda, it does not test m_corrente, so it must be called with an entry current;
    // the same goes for annota and the two prints.
    m_info->mostra(db(), *m_corrente, m_regime.ProtocolloInformatico != 0);
    vaiA(Info);
}

void frmProtRegistrazione::annota()
{
    vaiA(Scheda);
    FinestraAnnotazioni(sessione(), m_corrente->chiave, this).exec();
    // exec() returns when the notes window is closed; the entry is read again to take in what was
    // written there.
    m_maschera.ricarica();
}

void frmProtRegistrazione::stampaRicevuta()
{
    Stampe::stampa(sessione(), ricevutaDi(sessione(), *m_corrente), u"Ricevuta di protocollo"_s, true, this);
}

void frmProtRegistrazione::stampaEtichetta()
{
    Catalogo::apri(sessione(), u"frmetch1"_s, {.dati = EtichetteProtocollo{soloLaVoce(*m_corrente)}}, this);
}

void frmProtRegistrazione::esporta()
{
    using namespace Impostazioni;
    proseguiSe(Segreti::chiediUnCodice(sessione(), {ProtocolloCodiceManutenzione, ProtocolloCodiceEsportazione}));
    const QString scelto =
        dialogo().salvaFile(u"Apri cartella di esportazione"_s, fileEsportazione, u"File Excel (*.xls)"_s);
    proseguiSe(!scelto.isEmpty()
               && dialogo().conferma(u"Confermi l'esportazione dei documenti relativi ai protocolli selezionati?"_s));
    // Only the folder of the chosen path is used. The file name does not reach esportaVoci.
    const QDir cartella = QFileInfo(scelto).absoluteDir();
    proseguiSe(!cartella.exists()
               || dialogo().conferma(
                   u"Attenzione, la cartella di esportazione esiste già; i files saranno aggiunti, confermi?"_s));
    const std::vector<Record> voci = m_elenco->tutte();
    proseguiSe(!voci.empty());
    // The save dialog asked about the name that was typed. If he chose prova.xls, an existing file
    // called fileEsportazione has not been mentioned yet, so it is asked about here.
    if (QFileInfo(scelto).fileName() != fileEsportazione) // which he has not been asked about
        chiediSeSostituire(dialogo(), {cartella.filePath(fileEsportazione)});
    // The inner function ends the wait cursor before the closing message appears.
    const QString percorso = [&] {
        const Clessidra attesa;
        return esportaVoci(sessione(), m_tipo, voci, cartella.path());
    }();
    dialogo().mostra(u"Esportazione terminata!\n"_s + QDir::toNativeSeparators(percorso));
}

void frmProtRegistrazione::annullaProtocollo()
{
    // A copy, because AggiornaElenco reloads m_corrente while the key is still needed.
    const Voce voce = *m_corrente;
    controllaAnnullabile(sessione(), voce, m_regime);
    // An annulled entry is being reactivated: it gets an empty reason, which still counts as a
    // value, and no text is asked. Only a missing value stops the command below.
    const std::optional<QString> motivo =
        voce.annullato ? QString()
                       : dialogo().chiediTesto(u"Inserire il motivo dell'annullamento e/o eventuali riferimenti agli "
                                               "estremi del provvedimento amministrativo"_s,
                                               u"Annullamento protocollo"_s);
    proseguiSe(motivo
               && dialogo().confermaConNo((voce.annullato ? u"Attivare"_s : u"Annullare"_s)
                                              + u" il protocollo selezionato ?"_s,
                                          sessione().edizione.titoloEnte));
    // The list is refreshed even if this fails.
    tenta([&] { annullaVoce(sessione(), voce, *motivo); });
    vaiA(Tabella);
    AggiornaElenco(voce.chiave);
}

void frmProtRegistrazione::sbloccaAnagrafica()
{
    using namespace Impostazioni;
    // The code is asked for last, so nobody is prompted outside a modification or when the party
    // is already unlocked. The flag lasts as long as m_lavoro does, and salva passes it on to the
    // saving.
    proseguiSe(
        m_maschera.modo() == Modo::Modifica && !m_lavoro.AnagraficaSbloccata
        && Segreti::chiediUnCodice(sessione(), {ProtocolloCodiceManutenzione, ProtocolloCodiceAccesso,
                                                ProtocolloCodiceAnagrafica, ProtocolloCodiceModificaCorrispondente}));
    m_lavoro.AnagraficaSbloccata = true;
    m_maschera.aggiorna();
}

void frmProtRegistrazione::attivaInformatico()
{
    using namespace Impostazioni;
    esigi(m_regime.ProtocolloInformatico == 0, u"Il protocollo informatico è già attivo!"_s, {}, Icona::Informazione);
    proseguiSe(Segreti::chiediUnCodice(sessione(), {ProtocolloCodiceManutenzione, ProtocolloCodiceAccesso}));
    sessione().impostazioni.imposta(ProtocolloInformatico, 1);
    // Read again so that informatico() follows the new setting. m_conSegnatura is const and keeps
    // the value it had when the window was built.
    m_regime = Regime::leggi(sessione());
    m_maschera.aggiorna();
    dialogo().mostra(u"Protocollo attivato!"_s);
}

void frmProtRegistrazione::attivaRecupero()
{
    using namespace Impostazioni;
    // Either way is enough: an active electronic register with a valid start date, or numbers
    // reported by numeriPersi.
    esigi((m_regime.informatico() && sessione().impostazioni(DataProtocolloInformatico).isValid())
              || numeriPersi(sessione()),
          u"Il protocollo informatico non è attivo oppure non è stata definita la data di attivazione!"_s);
    chiediAccesso(sessione(), u"Modalità di recupero"_s, {ProtocolloCodiceRecupero, ProtocolloCodiceArretrato});
    // Set on this window's own m_regime and not written to the settings; coloraTipo and the mask
    // are refreshed after it.
    m_regime.ModoRecupero = true;
    coloraTipo();
    m_maschera.aggiorna();
    dialogo().mostra(u"Aggiornamento in modalità di recupero attivato."_s);
}

} // namespace Protocollo
