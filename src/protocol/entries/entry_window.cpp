/*
 * Runs the window of one register, incoming, outgoing or internal as m_tipo says, with tabs for
 * the list, the card, the history and the search around one current entry. The constructor builds
 * the panels and connects them, then SetForm applies permissions and requested criteria and loads
 * the list. m_maschera holds the editing state; adatta and adattaLinguette derive from it, and
 * from the tab in front, which buttons and tabs can be used. Work on the entry is passed to the
 * panels and to functions shared with other code.
 */
#include "protocol/entries/entry_window.h"

#include "core/hidden_command.h"
#include "core/setting_names.h"
#include "protocol/automatic/automatic_registration.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/entries/entry_outputs.h"
#include "protocol/entries/intake/intake_bar.h"
#include "protocol/entries/notes_window.h"
#include "protocol/service/requests.h"
#include "protocol/service/visibility.h"

namespace Protocollo {

namespace {

// Constructing this constant is what enters the window in the catalogue under its name; nothing
// else here refers to it.
const Catalogo::Voce<frmProtRegistrazione> iscritta(u"frmProtRegistrazione", Area::Protocollo);

struct Registro
{
    QString titolo;
    QString nome;
    QString colori;
};

// Looked up with at(), which throws for an unknown key, so the operation that opens the window
// must be IN, OUT or INT.
const std::map<QString, Registro> registri{
    {u"IN"_s, {u"Protocollo in Ingresso"_s, u"INGRESSO"_s, u"color: black; background: #8FD694;"_s}},
    {u"OUT"_s, {u"Protocollo in Uscita"_s, u"USCITA"_s, u"color: white; background: #1F6FB2;"_s}},
    {u"INT"_s, {u"Protocollo Interno"_s, u"INTERNO"_s, u"color: black; background: #FFE066;"_s}}};

// Typing replaces what a box holds, also when it was entered with the mouse.
void selezionaEntrando(QWidget *finestra)
{
    // The signal comes from the whole application, so the box must be checked to lie within this
    // window. Passing the window as context ends the connection when it is destroyed.
    QObject::connect(qApp, &QApplication::focusChanged, finestra, [finestra](QWidget *prima, QWidget *ora) {
        // Matches the start of object names, such as so_msk, sf_msk, mskAnnoProt or mskIdProt.
        // Renaming one of these boxes would silently take it out of this behaviour.
        static const QRegularExpression caselle(u"^(s[of]_msk|msk(Anno|Data|Id)Prot)"_s);
        auto *casella = qobject_cast<QLineEdit *>(ora);
        // prima is null when focus arrives from outside the application; the text is then left as
        // it was.
        if (prima && casella && finestra->isAncestorOf(casella) && casella->objectName().contains(caselle)
            && QApplication::mouseButtons() == Qt::LeftButton)
            QTimer::singleShot(0, casella,
                               [casella] { casella->hasFocus() ? casella->selectAll() : casella->deselect(); });
    });
}

} // namespace

frmProtRegistrazione::frmProtRegistrazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_tipo(apertura.operazione),
      m_richiesti(criteriRichiesti(db(), apertura)),
      m_automatica(apertura.dati.comeOVuoto<RichiestaProtocollo>().automatica),
      m_regime(Regime::leggi(sessione)),
      m_elenco(new PannelloElenco(*this, m_tipo,
                                  {.ricarica =
                                       [this] {
                                           // Forgetting the last search brings the list back to
                                           // its own period.
                                           m_cercati.reset();
                                           AggiornaElenco();
                                       },
                                   .cercaNumero =
                                       [this](int numero) {
                                           // The number is sought within the criteria the window
                                           // was opened with, if any, and otherwise within the
                                           // year shown by the list. The year is read at each
                                           // search, because the user may have changed it.
                                           const int anno = m_elenco->periodo().anno;
                                           Criteri suoi =
                                               m_richiesti.value_or(Criteri{.annoDal = anno, .annoAl = anno});
                                           // Typing 15 gives the range from 15 to 15; the other
                                           // criteria are kept.
                                           suoi.numeroDal = suoi.numeroAl = numero;
                                           m_ricerca->scriviNumero(suoi.annoDal, numero);
                                           cerca(suoi);
                                       }})),
      m_posta(new PannelloPosta(*this, m_tipo,
                                {.registra =
                                     [this](const QString &nome, const QByteArray &eml) {
                                         // The message is read inside the function passed on, so
                                         // acquisisci controls when that happens.
                                         acquisisci([&] {
                                             return AcquisisciMessaggio(this->sessione(), voceVuota(), nome, eml);
                                         });
                                     },
                                 .cambiato = [this] { adattaLinguette(); }})),
      m_scheda(new SchedaVoce(*this, m_tipo, m_regime)),
      m_ricerca(new PannelloRicerca(*this, m_tipo, [this] { cerca(m_ricerca->criteri()); })),
      m_maschera(this)
{
    setWindowTitle(registri.at(m_tipo).titolo
                   + (apertura.nominativo.isEmpty() ? QString() : u" - "_s + apertura.nominativo));
    disponi(this, Colonna{testata(), linguette(), comandi()});
    resize(1240, 680);
    preparaNascosti();
    selezionaEntrando(this);
    quando(m_linguette, &QTabWidget::currentChanged, [this] { adattaLinguette(); });
    quando(m_elenco->griglia(), &Griglia::scelta, [this] { apriScheda(); });
    // Moving to another row reloads the entry, but not during editing, when a reload would replace
    // what is being typed.
    quando(m_elenco->griglia(), &Griglia::rigaCambiata, [this] {
        if (!m_maschera.scrive())
            m_maschera.ricarica();
    });
    // Comes after the connections, because it loads the list and moves to its first row, and the
    // handlers must be in place for that.
    SetForm();
    // A window opened for automatic registration does its own work at once and does not listen for
    // files. The others take file paths from m_canale, except in an assistenza session; tenta
    // wraps the call because no button stands behind it.
    if (m_automatica)
        ProtocollaAutomaticamente();
    else if (!sessione.assistenza)
        m_canale.emplace([this](const QString &percorso) { tenta([&] { ReceiveMessage(percorso); }); });
}

Elemento frmProtRegistrazione::testata()
{
    m_registro->setText(registri.at(m_tipo).nome);
    coloraTipo();
    m_aperto->setStyleSheet(u"font-weight: bold; padding: 3px 14px; border-radius: 3px; color: black; "
                            "background: #FFD8A8;"_s);
    return Fila{m_registro, conNome(u"lblSigla"_s, new Scritta(sessione().impostazioni(Impostazioni::ProtocolloSigla))),
                m_ente,     m_aperto,
                Spazio(),   consultazione()};
}

// What the current entry offers besides being edited.
Elemento frmProtRegistrazione::consultazione()
{
    m_annotazioni = pulsante(u"cmdAN"_s, FinestraAnnotazioni::titolo(sessione(), m_tipo), [this] { annota(); });
    m_informazioni = pulsante(u"cmdInfo"_s, u"Info Utente"_s, [this] { mostraInfo(); });
    m_ricevuta = pulsante(u"cmdRicevuta"_s, u"Ricevuta"_s, [this] { stampaRicevuta(); });
    m_etichetta = pulsante(u"cmdEtichetta"_s, u"Etichetta"_s, [this] { stampaEtichetta(); });
    // Uses the current entry without a test: adattaConsultazione enables the button only while
    // there is one.
    m_email = pulsante(u"cmdMailto"_s, u"Email"_s, [this] { preparaEmail(sessione(), *m_corrente); });
    // One widget for the whole row, so that adattaLinguette can disable it in a single call. The
    // buttons are placed in it before their visibility is set: showing a widget that has no parent
    // opens it as a window of its own.
    m_consultazione = Fila{m_ricevuta, m_etichetta, m_email, m_annotazioni, m_informazioni}.widget();
    m_ricevuta->setHidden(m_richiesti || m_tipo == u"INT");
    m_etichetta->setVisible(!m_richiesti && etichetteDirette(sessione())
                            && Catalogo::apribile(sessione(), u"frmetch1"_s));
    m_email->setVisible(!m_richiesti && sessione().impostazioni(Impostazioni::ProtocolloMailto) > 0);
    // An empty title means that there are no notes to offer for this register.
    m_annotazioni->setHidden(m_richiesti || m_annotazioni->text().isEmpty());
    m_informazioni->setHidden(sessione().utente.livello == u"3");
    return m_consultazione;
}

void frmProtRegistrazione::coloraTipo()
{
    // Recovery mode replaces the register's own colours with red, whichever register is open.
    m_registro->setStyleSheet(
        u"font-weight: bold; padding: 3px 14px; border-radius: 3px; "_s
        + (m_regime.ModoRecupero ? u"color: white; background: #B3261E;"_s : registri.at(m_tipo).colori));
}

Elemento frmProtRegistrazione::linguette()
{
    m_acquisizione = new BarraAcquisizione(*this, m_tipo, *m_posta,
                                           [this](const QString &percorso) { RegistraFile(percorso, false); });
    // Tabella, Scheda, Info and Ricerca serve as tab indexes elsewhere, so these tabs must stay in
    // the same order. The list and the mail panel share the first one, and adattaLinguette shows
    // the list only while the mail is hidden.
    const Schede schede{{u"Tabella", Colonna{m_elenco, conNome(u"panElencoFile"_s, m_posta), m_acquisizione}},
                        {u"Scheda", m_scheda},
                        {u"Info", m_info},
                        {u"Ricerca", m_ricerca}};
    m_linguette = conNome(u"TabProt"_s, schede.linguette());
    return schede;
}

Elemento frmProtRegistrazione::comandi()
{
    m_inserisci = pulsante(u"cmdInserisce"_s, u"&Inserisce"_s, [this] { inserisci(); });
    m_multiplo = pulsante(u"cmdInsMultiplo"_s, u"Ins. multiplo"_s, [this] { inserisciMultiplo(); });
    // Has no caption yet: adatta writes "Riattiva" or "Annulla" according to the current entry.
    m_annullaProtocollo = pulsante(u"cmdAnnullaProt"_s, {}, [this] { annullaProtocollo(); });
    m_conferma = pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(false); });
    m_continua = pulsante(u"cmdConfermaContinua"_s, u"Conferma e continua"_s, [this] { conferma(true); });
    m_continua->setToolTip(u"Registra la voce e la lascia aperta, per aggiungervi altro. Per un'altra lettera: "
                           "\"Conferma\", poi \"Inserisce\""_s);
    // Does the same as the plain confirm button; only the caption differs, and adatta shows one or
    // the other.
    m_confermaMultiplo =
        pulsante(u"cmdConfermaMultiplo"_s, u"&Conferma inserimento multiplo"_s, [this] { conferma(false); });
    QPushButton *rinuncia = pulsante(u"cmdAnnulla"_s, u"&Annulla"_s, [this] { annulla(); });
    // m_maschera looks after the state of the buttons wrapped by comeModifica and inModifica, here
    // and in the next row, so adatta does not enable them itself.
    QWidget *scrittura =
        Fila{m_inserisci, m_maschera.comandi(), m_multiplo, m_maschera.comeModifica(m_annullaProtocollo)}.widget();
    QWidget *conclusione = Fila{m_conferma, m_continua, m_confermaMultiplo, m_maschera.inModifica(rinuncia)}.widget();
    m_comandi = conNome(u"panButton"_s, Pulsanti({scrittura}, {conclusione, uscita()}).widget());

    const Sessione &s = sessione();
    // A window opened on requested criteria is for looking only, so both groups of writing buttons
    // go and the way out remains.
    scrittura->setHidden(m_richiesti.has_value());
    conclusione->setHidden(m_richiesti.has_value());
    // The parties of a multiple insertion are picked from the contacts and members, so an office
    // that works without contacts is not offered it, not even in an assistenza session.
    m_multiplo->setVisible((s.assistenza || s.impostazioni(Impostazioni::ProtInserimentoMultiplo))
                           && s.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) != 1);
    return m_comandi;
}

// Commands for those who know their key.
void frmProtRegistrazione::preparaNascosti()
{
    comandoNascosto(*this, u"cmdModificaAnagrafica"_s, u"&X Modifica anagrafica (pulsante nascosto)"_s,
                    [this] { sbloccaAnagrafica(); });
    comandoNascosto(*this, u"cmdAttivaProtocolloInformatico"_s,
                    u"&Y Attiva Protocollo Informatico (pulsante nascosto)"_s, [this] { attivaInformatico(); });
    comandoNascosto(*this, u"cmdRecupero"_s, u"&W Recupero (pulsante nascosto)"_s, [this] { attivaRecupero(); });
    comandoNascosto(*this, u"cmdEsporta"_s, u"&K Attiva esportazione (pulsante nascosto)"_s, [this] { esporta(); });
    comandoNascosto(*this, u"cmdProtocollazioneAutomatica"_s,
                    u"&J Protocollazione automatica allegati (pulsante nascosto)"_s, [this] {
                        // Must not run during editing, since the list is loaded again at the end.
                        proseguiSe(!m_maschera.scrive());
                        protocollaCartellaMessaggi(sessione(), this);
                        AggiornaElenco();
                    });
    // Added only where m_conSegnatura is false; adatta passes the same flag to the card.
    if (!m_conSegnatura)
        comandoNascosto(*this, u"cmdSegnaturaNascosta"_s, u"&Genera Segnatura"_s,
                        [this] { m_scheda->allegati().generaSegnatura(); });
}

void frmProtRegistrazione::SetForm()
{
    // Only a warning: the window goes on opening under the old regime.
    if (!m_regime.informatico() && sessione().impostazioni(Impostazioni::ProtocolloInformatico) != 0)
        dialogo().mostra(
            u"Attenzione, per l'adeguamento al protocollo informatico occorre inserire la numerazione unica di protocollo!"_s,
            Icona::Avviso);
    registraAttivita(u"Accesso al "_s + registri.at(m_tipo).titolo.toLower());
    if (m_richiesti) {
        // Must precede the call to permesso() below, which decides whether the acquisition bar is
        // shown.
        m_maschera.vieta();
        m_elenco->senzaPeriodo();
        m_scheda->senzaMezzi();
        m_ricerca->preimposta(*m_richiesti, apertura().nominativo);
    }
    m_acquisizione->setVisible(m_maschera.permesso());
    m_maschera.avvia();
    m_elenco->griglia()->setFocus();
    // Done before the list is loaded: if the user accepts, the first load already uses the
    // notification criteria; if not, the ordinary list appears.
    if (apertura().dati.comeOVuoto<RichiestaProtocollo>().nuoveNotifiche) {
        const int quante = quanteDaVisionare(sessione(), m_tipo);
        m_ricerca->NuoveNotifiche(quante);
        // Stays set even if the user declines to see them now.
        m_notifichePendenti = quante > 0;
        if (m_notifichePendenti && dialogo().conferma(u"Vuoi visualizzare le nuove notifiche?"_s))
            m_cercati = Criteri{.notifica = u"S"_s};
    }
    AggiornaElenco();
    m_elenco->griglia()->vaiA(0);
}

void frmProtRegistrazione::adatta()
{
    // Leaving the editing state ends a multiple insertion and locks the party again. Both flags
    // must be cleared before the card is given them, or the next entry would inherit them.
    const bool scrive = m_maschera.scrive();
    if (!scrive)
        m_lavoro.multiplo = m_lavoro.AnagraficaSbloccata = false;
    m_scheda->adatta({m_maschera.modo(), m_lavoro.multiplo, m_lavoro.AnagraficaSbloccata, m_conSegnatura});
    for (QPushButton *nuova : {m_inserisci, m_multiplo})
        nuova->setEnabled(m_maschera.permesso() && !scrive);
    // Without a current entry the caption falls back to the annulling one.
    m_annullaProtocollo->setText(m_corrente && m_corrente->annullato ? u"Riattiva protocollo"_s
                                                                     : u"Annulla protocollo"_s);
    adattaConsultazione();
    // Modo::Modifica has to imply a current entry, whose number is read below without a test.
    const bool modifica = m_maschera.modo() == Modo::Modifica;
    m_ente->setHidden(modifica); // there isn't room for both
    m_aperto->setVisible(modifica);
    if (modifica)
        m_aperto->setText(u"Modifica del protocollo %1, già registrato"_s.arg(
            numeroConAnno(m_corrente->chiave.numero, m_corrente->chiave.anno)));
    m_conferma->setEnabled(scrive);
    // Offered only while inserting, and not in the automatic window.
    m_continua->setEnabled(m_maschera.inserisce() && !m_automatica);
    m_confermaMultiplo->hide(); // all three at once would widen the window
    m_conferma->setHidden(m_lavoro.multiplo);
    m_continua->setHidden(m_lavoro.multiplo);
    m_confermaMultiplo->setVisible(m_lavoro.multiplo);
    if (scrive)
        vaiA(Scheda);
    // The card has been brought to the front by now. Disabling the tab that is in front would make
    // the tab widget choose another by itself.
    m_linguette->setTabEnabled(Tabella, !scrive);
    m_linguette->setTabEnabled(Ricerca, !scrive);
    // Called directly as well, because the tab may not have changed, and then currentChanged would
    // not fire. The default button still has to follow m_lavoro.multiplo.
    adattaLinguette();
}

void frmProtRegistrazione::adattaConsultazione()
{
    // During editing nothing in this row can be used, though there may be a current entry.
    const bool inVista = m_corrente && !m_maschera.scrive();
    const bool usabile = inVista && sessione().utente.livello != u"3";
    m_informazioni->setEnabled(inVista);
    m_ricevuta->setEnabled(usabile);
    m_etichetta->setEnabled(usabile);
    // usabile must stand first: it is false when there is no current entry, and so guards the
    // dereference here and in the next line.
    m_email->setEnabled(usabile && documentiAccessibili(sessione().utente, *m_corrente)); // it takes them along
    m_annotazioni->setEnabled(usabile && conParte(sessione(), *m_corrente));
}

void frmProtRegistrazione::vaiA(Linguetta linguetta)
{
    // adattaLinguette may have hidden the tab when it was last left, so it is shown before being
    // selected.
    m_linguette->setTabVisible(linguetta, true);
    m_linguette->setCurrentIndex(linguetta);
}

// The card and the history are there only while they are of use.
void frmProtRegistrazione::adattaLinguette()
{
    // The tab in front also decides which button Enter presses: the search button on Ricerca,
    // elsewhere the confirm button that suits the kind of insertion.
    const int davanti = m_linguette->currentIndex();
    // The card's tab goes only on return to the list, so the user can move from the card to the
    // history and back. The history's tab goes as soon as any other is in front.
    if (davanti == Tabella)
        m_linguette->setTabVisible(Scheda, false);
    if (davanti != Info)
        m_linguette->setTabVisible(Info, false);
    // isHidden tells whether the panel itself was hidden. isVisible would also be false when
    // another tab is in front, and the list would then be shown over an open mail panel.
    m_elenco->setVisible(m_posta->isHidden());
    // While the mail is being looked at, the list's current entry is out of sight, so the commands
    // that act on it are withdrawn.
    const bool sullaPosta = !m_posta->isHidden() && davanti == Tabella;
    m_comandi->setHidden(sullaPosta);
    m_consultazione->setDisabled(sullaPosta);
    (davanti == Ricerca ? m_ricerca->comando() : m_lavoro.multiplo ? m_confermaMultiplo : m_conferma)->setDefault(true);
}

// Esc goes back one step: from editing, from the mail or another tab to the list, from there out.
void frmProtRegistrazione::keyPressEvent(QKeyEvent *evento)
{
    // The order of the tests is the order of the steps. From the history with the mail open, the
    // first Esc returns to the first tab, the second closes the mail, the third leaves the window.
    if (!evento->matches(QKeySequence::Cancel))
        Finestra::keyPressEvent(evento);
    else if (m_maschera.scrive())
        tenta([this] { annulla(); });
    else if (m_linguette->currentIndex() != Tabella)
        vaiA(Tabella);
    else if (!m_posta->isHidden())
        m_posta->chiudi();
    else
        close();
}

bool frmProtRegistrazione::puoChiudere()
{
    const QString cosa = m_maschera.inserisce() ? u"l'inserimento"_s : u"la modifica"_s;
    // The question is asked only during editing; otherwise the first test already settles it. True
    // means that the window may close.
    return !m_maschera.scrive() || dialogo().confermaConNo(u"Vuoi annullare %1 del protocollo?"_s.arg(cosa));
}

} // namespace Protocollo
