/*
 * Lets the user export the members to an XML file for the RegIndE, either the whole register or
 * the changes since the last sending. The mask calls carica() to choose between the two according
 * to the date of the last sending, and esporta() on confirmation. That warns the user, and
 * comunica() then builds the communication from opzioni() and either saves it where the user says
 * or, if it cannot be sent, shows its errors. A hidden command deletes the last communication and
 * calls carica() again, so that the choice follows what is left.
 */
#include "core/editor.h"
#include "core/hidden_command.h"
#include "core/report_error.h"
#include "core/secrets.h"
#include "core/setting_names.h"
#include "national/communications/export_files.h"
#include "national/communications/export_window.h"
#include "national/communications/reginde.h"
#include "platform/values/files.h"
#include "ui/enter_key.h"
#include "ui/progress.h"

#include <QRadioButton>

// The communication of the members to the register of electronic addresses.
class frmParametri2 : public FinestraComunicazione
{
public:
    frmParametri2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    RegIndE::Opzioni opzioni() const;
    void esporta();
    void comunica();
    void eliminaUltima();

    QRadioButton *m_intero = conNome(u"optRegIndE0"_s, new QRadioButton(u"Comunicazione dell'intero Ravi"_s));
    // Has no text of its own: carica() gives it one, with the date of the last sending if there is
    // one.
    QRadioButton *m_modifiche = conNome(u"optRegIndE1"_s, new QRadioButton);
    CampoSpunta *m_elenco = conNome(u"chkElencoSpeciale"_s, new CampoSpunta(u"Comunica anche l'Elenco Speciale"_s));
    CampoSpunta *m_senzaEmail = conNome(u"chkNoEmail"_s, new CampoSpunta(u"Escludi Email "_s));
    CampoSpunta *m_senzaErrate = conNome(u"chkNoEmailPecErrate"_s, new CampoSpunta(u"Escludi Email e Pec errate"_s));
    CampoSpunta *m_senzaTelefoni = conNome(u"ChkNoTelefoni"_s, new CampoSpunta(u"Escludi Telefoni e Fax"_s));
    CampoSpunta *m_senzaEstero = conNome(u"chkNoResidentiEstero"_s, new CampoSpunta(u"Escludi Residenti all'estero"_s));
    // Declared after the fields above, so they already exist when the mask is built with callbacks
    // that use them.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmParametri2> voce(u"frmParametri2", Area::Export);

namespace {

const QString nomeFile = u"ComunicazioneSoggetti.XML"_s;
const QString informazioni =
    u"Si comunica che, a partire dal 24/04/2022, è previsto il rilascio di una modifica relativa al cambio delle "
    "modalità di trasmissione a ReGIndE degli albi professionali.\n"
    "In particolare la modalità di trasmissione totale dell’albo con il tag <ComunicazioneInteroAlbo> impostata a "
    "<true> sarà reso possibile esclusivamente in occasione del primo censimento da parte di un ordine che si è appena "
    "abilitato.\n"
    "Nel caso di trasmissione successiva al primo invio il sistema restituirà l’eccezione 'F004 <ENTE NON AUTORIZZATO "
    "ALL'INVIO DELL'INTERO RAVI>' e rigetterà il messaggio.\n"
    "In tutti gli altri casi la trasmissione dell’albo XML dovrà prevedere il tag <ComunicazioneInteroAlbo> a <false> "
    "e, conseguentemente per tutti gli iscritti già censiti a ReGIndE, il tag <OperazioneRichiesta> potrà essere posto "
    "in 'modifica'/'cancellazione'. Il tag 'inserimento' potrà essere utilizzato solo nel caso di nuovi soggetti non "
    "ancora censiti. Per i nuovi iscritti a ReGIndE il predetto tag dovrà essere posto in 'inserimento'.\n"
    "Nel caso si tenti di inserire un soggetto che risulti già censito, il sistema restituirà il messaggio 'E003 "
    "<Impossibile inserire il soggetto in quanto già presente nell'ente mittente>' relativo all’inserimento del "
    "singolo "
    "soggetto, eccezione che non è bloccante per la comunicazione degli altri soggetti."_s;
const QString primoInvio =
    u"Attenzione, non risultano comunicazioni precedenti al Reginde. Se non è il Vostro primo censimento, elaborate la "
    "'Comunicazione intero Ravi' senza inviarla al Reginde. In questo modo verrà abilitata la possibilità di invio "
    "delle "
    "sole modifiche.\n"
    "Per inviare professionisti modificati prima della 'Comunicazione intero Ravi', contattate la nostra assistenza "
    "tecnica."_s;

} // namespace

frmParametri2::frmParametri2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraComunicazione(sessione, apertura, padre),
      m_maschera(this, {.area = Area::Export,
                        .subito = Modo::Inserimento,
                        .poi = Maschera::Poi::Ancora,
                        .comandi = {.conferma = {u"cmdRegIndE0"_s, u"&Esporta"_s}},
                        .carica = [this] { carica(); },
                        .salva = [this] { esporta(); }})
{
    setWindowTitle(u"Esportazione RegIndE"_s);
    auto *nota = conNome(u"txtInfoReginde"_s, new QPlainTextEdit(informazioni));
    nota->setReadOnly(true);
    const Fila scelte{Gruppo{u"Tipo di comunicazione", Colonna{m_intero, m_modifiche, m_elenco, Spazio{}}},
                      Gruppo{u"Esclusioni", Colonna{m_senzaEmail, m_senzaErrate, m_senzaTelefoni, m_senzaEstero}}};
    componi(u"RegIndE"_s, Colonna{scelte, nota}, m_maschera.pulsanti());
    // Hidden here, not removed: opzioni() reads the box in every edition.
    m_elenco->setVisible(!sessione.edizione.e({u"MERIDANT"}));
    comandoNascosto(*this, u"cmdRegIndE1"_s, u"&X Elimina ultimo RegIndE (pulsante nascosto)"_s,
                    [this] { eliminaUltima(); });
    resize(780, 560);
    // The button is not held in a member: it is found by the name given to the mask in comandi, so
    // the two names must stay the same.
    TastoInvio::escludi(findChild<QPushButton *>(u"cmdRegIndE0"_s));
    // Comes after the layout and before the test below, because which of the two buttons is
    // checked is decided in carica() and not in this constructor.
    m_maschera.avvia();
    if (m_intero->isChecked())
        dialogo().mostra(primoInvio);
}

// The whole register is sent only once.
void frmParametri2::carica()
{
    // An invalid date means that nothing has been sent yet. Exactly one of the two choices is
    // enabled, and the same one is checked: the whole register without a date, the changes with
    // one.
    const QDate ultimo = RegIndE::ultimoInvio(db());
    m_intero->setEnabled(!ultimo.isValid());
    m_modifiche->setEnabled(ultimo.isValid());
    (ultimo.isValid() ? m_modifiche : m_intero)->setChecked(true);
    m_modifiche->setText(ultimo.isValid() ? u"Comunicazione modifiche successive al "_s + testoData(ultimo)
                                          : u"Comunicazione modifiche"_s);
}

RegIndE::Opzioni frmParametri2::opzioni() const
{
    // Filled by position, in the order in which Opzioni declares its fields. All six are bool, so
    // two swapped here would compile and silently export the wrong people or data.
    return {m_intero->isChecked(),      m_elenco->isChecked(),        m_senzaEmail->isChecked(),
            m_senzaErrate->isChecked(), m_senzaTelefoni->isChecked(), m_senzaEstero->isChecked()};
}

// The try covers the whole body. A Rifiuto goes on unchanged, and its handler stands first so that
// it is not reported as an error; any other Errore is reported in full and then becomes a short
// Rifiuto for the user.
void frmParametri2::esporta()
try {
    // Clears the outcome of an earlier export, which would otherwise stay in view if this one
    // stops halfway.
    mostraEsito({}, {});
    dialogo().mostra(m_intero->isChecked()
                         ? u"La procedura prevede l'esportazione di tutto l'Ravi.\nAssicurarsi che nella comunicazione "
                           "RegIndE da inviare siano presenti tutti gli iscritti!"_s
                         : u"La procedura prevede l'esportazione ad integrazione di comunicazione precedente.\nNella "
                           "comunicazione saranno inseriti nuovi soggetti da censire e soggetti da aggiornare o da "
                           "cancellare."_s);
    comunica();
} catch (const Rifiuto &) {
    throw;
} catch (const Errore &errore) {
    segnalaErrore(dialogo(), errore, objectName());
    // Null unless the error is tied to one person; only then is his name added to the message.
    const auto *suo = dynamic_cast<const RegIndE::ErroreSulSoggetto *>(&errore);
    throw Rifiuto(u"Attenzione, la comunicazione RegIndE è stata interrotta per errori!"_s
                      + (suo ? u"\nPossibile errore sul professionista: "_s + suo->chi : QString()),
                  {}, Icona::Avviso);
}

void frmParametri2::comunica()
{
    // Held in an optional so that the wait can end with reset() before the first dialog, and not
    // at the end of the method. If the constructor of the communication throws, the optional ends
    // it as well.
    std::optional<Clessidra> attesa(std::in_place);
    const RegIndE::Comunicazione comunicazione(sessione(), opzioni());
    attesa.reset();
    // A communication with errors never reaches salva(): its report is shown and the XML goes to
    // the temporary folder without asking for a place.
    if (!comunicazione.inviabile()) {
        mostraEsito(u"Errori"_s, comunicazione.resoconto());
        return scriviFile(Cartelle::temporanea() + nomeFile, comunicazione.xml()); // to be looked at
    }
    // An empty path counts as a cancelled choice. It is checked before salva(), so nothing is
    // saved and no outcome is shown.
    const QString percorso = dialogo().salvaFile(windowTitle(), nomeFile, u"File XML (*.xml *.XML)"_s);
    esigi(!percorso.isEmpty(), RegIndE::annullata, {}, Icona::Avviso);
    comunicazione.salva(percorso);
    mostraEsito(u"Esito"_s, comunicazione.resoconto());
    dialogo().mostra(u"Esportazione terminata correttamente (%1 anagrafiche)!"_s.arg(comunicazione.soggetti()));
}

void frmParametri2::eliminaUltima()
{
    // The conditions are tried from left to right, so the code and the confirmation are asked for
    // only when the mask permits it and there is a sending to delete, which is what the enabled
    // button tells.
    proseguiSe(m_maschera.permesso() && m_modifiche->isEnabled()
               && Segreti::chiediCodice(sessione(), Impostazioni::RegIndECodiceManutenzione)
               && dialogo().confermaConNo(u"Attenzione, vuoi eliminare l'ultima comunicazione RegIndE?"_s));
    RegIndE::eliminaUltimaComunicazione(db());
    carica();
}
