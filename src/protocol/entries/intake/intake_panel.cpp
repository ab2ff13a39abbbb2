/*
 * Lists the files of the intake folder or the messages of a mailbox, and begins an entry from the
 * chosen row. One grid serves both sources: m_cartella holds the path while files are shown and is
 * empty for the server, and dalServer() goes by that alone. registra passes the message to the
 * owner and keeps the row's key in m_preso; registrato later uses it to mark or hide the row,
 * while lascia forgets it. elenca reloads whichever source is open.
 */
#include "protocol/entries/intake/intake_panel.h"

#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/entries/intake/intake.h"
#include "protocol/service/mailboxes.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

namespace Protocollo {

PannelloPosta::PannelloPosta(Finestra &finestra, const QString &tipo, const Azioni &azioni)
    : m_finestra(finestra),
      m_tipo(tipo),
      m_azioni(azioni),
      m_elimina(finestra.pulsante(u"cmdEliminaEmail"_s, u"Elimina"_s, [this] { elimina(); }))
{
    m_server = Fila{etichetta(u"Servizio"_s, m_account),
                    m_account,
                    etichetta(u"Elenco cartelle"_s, m_cartelle),
                    m_cartelle,
                    etichetta(u"Dal"_s, m_dal),
                    m_dal,
                    Spazio()}
                   .widget();
    const Pulsanti comandi({finestra.pulsante(u"cmdRegistraEmail"_s, u"&Protocolla"_s, [this] { registra(); }),
                            finestra.pulsante(u"cmdVisualizzaEmail"_s, u"&Visualizza"_s, [this] { visualizza(); }),
                            m_elimina, finestra.pulsante(u"cmdCaricaEmail"_s, u"Aggio&rna"_s, [this] { elenca(); })},
                           {finestra.pulsante(u"cmdChiudiElenco"_s, u"C&hiudi"_s, [this] { chiudi(); })});
    disponi(this, Colonna{m_server, m_elenco, comandi});
    hide();
    finestra.quando(m_elenco, &Griglia::scelta, [this] { registra(); });
    // activated comes only from a choice of the user, so filling the lists in code neither saves a
    // setting nor starts a listing.
    finestra.quando(m_account, &QComboBox::activated, [this] { cambiaAccount(); });
    finestra.quando(m_cartelle, &QComboBox::activated, [this] {
        QSettings().setValue(cartellaRicordata(), m_cartelle->currentText());
        elenca();
    });
    finestra.quando(m_dal, &QLineEdit::returnPressed, [this] { elenca(); });
}

void PannelloPosta::apriCartella()
{
    const QString cartella = m_finestra.sessione().impostazioni(Impostazioni::ProtocolloPercorsoI);
    const PostaInAttesa posta = ElencoFileDaProtocollare(m_finestra.sessione(), m_tipo, cartella);
    // Checked before m_cartella changes, so an empty folder doesn't switch the panel away from the
    // server.
    esigi(!posta.righe.isEmpty(), u"Nessun file da protocollare!"_s, {}, Icona::Avviso);
    m_cartella = cartella;
    apri();
    mostra(posta);
}

void PannelloPosta::apriServer()
{
    const Sessione &sessione = m_finestra.sessione();
    // The accounts are loaded at the first opening; later ones keep the account that was chosen.
    if (m_account->count() == 0) {
        for (const int posto : postiImapUtente(sessione))
            m_account->aggiungi(LeggiCfgImap(sessione, posto).nome, posto);
        m_account->setCurrentIndex(0);
    }
    esigi(m_account->scelto(), u"Account IMAP non trovato nella configurazione!"_s);
    // This switches to the server, so it comes before apri and elenca, which both ask dalServer().
    // The old rows go too, as their keys are file names.
    m_cartella.clear();
    m_elenco->modello()->svuota();
    apri(); // first, so that another account can be chosen when this one fails
    elenca();
}

void PannelloPosta::apri()
{
    setTitle(dalServer() ? u"Elenco dei messaggi da protocollare"_s : u"Elenco dei file da protocollare"_s);
    m_server->setVisible(dalServer());
    m_elimina->setVisible(!dalServer());
    show();
    m_azioni.cambiato();
    m_elenco->setFocus();
}

void PannelloPosta::chiudi()
{
    lascia();
    hide();
    m_azioni.cambiato();
}

void PannelloPosta::lascia()
{
    // Without a key, registrato leaves the list alone.
    m_preso = {};
    m_elenco->setCurrentIndex({});
}

void PannelloPosta::mostra(const PostaInAttesa &posta)
{
    m_elenco->modello()->svuota();
    m_elenco->impostaColonne(posta.colonne);
    mostraValori(*m_elenco, m_finestra.db(), posta.righe);
    // A key kept from the former rows could point to the wrong one. An entry begun before a reload
    // therefore marks no row when it is saved.
    lascia();
}

void PannelloPosta::cambiaAccount()
{
    // An empty folder list makes elenca fetch the folders of the new account and set the starting
    // date again.
    m_cartelle->clear();
    m_elenco->modello()->svuota();
    elenca();
}

QString PannelloPosta::cartellaRicordata() const
{
    // Each account and type has its own folder: account 2 with type IN gives DU/CartellaImap2IN.
    return u"DU/CartellaImap"_s + m_account->codice().toString() + m_tipo;
}

Posta::Imap PannelloPosta::casella() const
{
    const Sessione &sessione = m_finestra.sessione();
    Posta::Server server = LeggiCfgImap(sessione, m_account->codice().toInt()).server();
    if (sessione.assistenza)
        server.diario = sessione.cartelle.padre() + u"ChilkatLog.txt"_s;
    return Posta::Imap(server);
}

void PannelloPosta::elenca()
{
    if (!dalServer()) {
        // Emptied first, because apriCartella stops at an empty folder before it shows anything:
        // after the last file is deleted, its row would stay.
        m_elenco->modello()->svuota();
        return apriCartella();
    }
    const Clessidra attesa;
    Posta::Imap aperta = casella();
    // Only at the first listing of an account. A later refresh keeps the folder and the date that
    // the user has set.
    if (m_cartelle->count() == 0) {
        for (const QString &cartella : aperta.cartelle())
            m_cartelle->aggiungi(cartella, cartella);
        m_cartelle->imposta(QSettings().value(cartellaRicordata()));
        const int giorni = LeggiCfgImap(m_finestra.sessione(), m_account->codice().toInt()).GiorniRicerca;
        // With 30 days, a search on 31 March starts from 1 March.
        m_dal->impostaData(m_finestra.dialogo().oggi().addDays(-giorni));
    }
    esigi(m_cartelle->scelto(), u"Selezionare la cartella del provider!"_s, m_cartelle, Icona::Avviso);
    esigi(m_dal->valida(), u"Occorre specificare una data di partenza valida!"_s, m_dal);
    mostra(LeggiCasellaImap(m_finestra.db(), m_tipo, aperta, m_cartelle->currentText(), m_dal->data()));
    // Set only once the listing has succeeded. If it fails, the rows are still those of the former
    // folder, and eml() must fetch from there, not from the one now selected.
    m_elencata = m_cartelle->currentText();
}

QVariant PannelloPosta::scelto() const
{
    esigi(m_elenco->corrente().has_value(), u"Nessun elemento selezionato!"_s, {}, Icona::Avviso);
    return m_elenco->corrente()->valore(u"chiave");
}

QString PannelloPosta::nomeEml(const QVariant &chiave) const
{
    // Key 42 on the server gives Email42, and offerta.msg in the folder gives offerta. registrato
    // looks for this same name among the attachments, so the rule must stay the same for both.
    const QString nome = dalServer() ? u"Email"_s + chiave.toString() : QFileInfo(chiave.toString()).completeBaseName();
    return Posta::Allegato{nome + u".eml"_s}.nomeFile();
}

QByteArray PannelloPosta::eml(const QVariant &chiave) const
{
    const Clessidra attesa;
    return dalServer() ? casella().messaggio(m_elencata, chiave.toLongLong())
                       : emlDelFile(QDir(m_cartella).filePath(chiave.toString()));
}

void PannelloPosta::registra()
{
    const QVariant chiave = scelto();
    m_azioni.registra(nomeEml(chiave), eml(chiave));
    // After the call, which throws when no entry is begun: that row must not count as taken.
    m_preso = chiave;
}

// A file that the user has taken off the entry is nowhere else: it stays.
void PannelloPosta::registrato(const Chiave &chiave, const QStringList &allegati)
{
    // Copied before lascia clears it.
    const QVariant preso = m_preso;
    lascia();
    // Null when the entry wasn't begun from this list; -1 also when the row is no longer there.
    const int riga = preso.isNull() ? -1 : m_elenco->modello()->cerca(u"chiave"_s, preso);
    if (riga < 0)
        return;
    // A message on the server, or a file whose name isn't among the saved attachments, keeps its
    // row and gets the number. Otherwise the row is hidden, and the file is deleted if the setting
    // is above 0.
    if (dalServer() || !allegati.contains(nomeEml(preso)))
        return m_elenco->modello()->imposta(riga, u"Protocollo"_s, QString::number(chiave.numero));
    m_elenco->modello()->nascondi({riga});
    if (m_finestra.sessione().impostazioni(Impostazioni::ProtocolloEliminaFileDopoConferma) > 0)
        eliminaFile(QDir(m_cartella).filePath(preso.toString()));
}

void PannelloPosta::visualizza()
{
    const QVariant chiave = scelto();
    // A file is opened where it lies; a message from the server is first written to the temporary
    // folder, to have a path.
    const QString percorso =
        dalServer() ? Cartelle::temporanea() + nomeEml(chiave) : QDir(m_cartella).filePath(chiave.toString());
    if (dalServer())
        scriviFile(percorso, eml(chiave));
    m_finestra.dialogo().mostraDocumento(percorso);
}

void PannelloPosta::elimina()
{
    const QString nome = scelto().toString();
    proseguiSe(m_finestra.dialogo().confermaConNo(u"Confermi l'eliminazione dell'email [%1] ?"_s.arg(nome)));
    // apri shows the delete button only for the folder, so the key is a file name within
    // m_cartella.
    eliminaFile(QDir(m_cartella).filePath(nome));
    elenca();
}

} // namespace Protocollo
