/*
 * Loads, checks and saves the record whose controls record_form.cpp builds. regole() gives
 * m_maschera the callbacks, and the editor drives the window through them. CaricaPraticante()
 * fills m_praticante and m_situazione, which adatta(), apri() and SalvaScheda() then rely on. A
 * save gathers the changes of the trainee's own fields and of the supervisor panel into one map,
 * writes them through salvaScheda(), and only then deals with a change of studio.
 */
#include "registers/trainees/record/record_window.h"

#include "core/documents.h"
#include "core/operations.h"
#include "letters/engine/letter_templates.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/trainees/record/collection_place.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "registers/trainees/trainee.h"

using namespace Praticanti;

static const Catalogo::Voce<frm12> voce(u"frm12", Area::Praticanti);

// Builds the pages and commands, lays them out, adds the menu and starts the editor, in that
// order.
frm12::frm12(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"praticante")),
      m_professionista(new RiquadroProfessionista(*this, sessione)),
      m_maschera(this, regole())
{
    const Schede schede{{u"Anagrafica", Colonna{anagrafica(), registro(), m_professionista, Spazio{}}},
                        {u"Altre Informazioni", altreInformazioni()},
                        {u"Certificati", certificati()}};
    m_comandi = comandi();
    // The click comes after the constructor has ended, so session and opening data are read from
    // the window through this->, not from the parameters of the same name.
    QPushButton *cambi = pulsante(u"GestCambi"_s, u"Cambi &Studio"_s, [this] {
        Catalogo::apri(this->sessione(), u"FrmGestCambi"_s, {.classe = u"P"_s, .cdMatr = this->apertura().cdMatr},
                       this);
    });
    disponi(this, Colonna{Fila{schede, m_comandi}, m_maschera.pulsanti({cambi})});
    preparaMenu();
    // Has to stay last: the callbacks reach controls of all the pages, and some are found with
    // findChild, which sees only widgets already placed under the window.
    m_maschera.avvia();
}

// Three sets of fields are edited as one: the trainee's columns, the supervisor's and those the
// panel keeps outside the table. The tax code is not among the required fields because
// controllaCodice() checks it during the save, together with its length and its owner.
Maschera::Regole frm12::regole()
{
    return {.area = Area::Praticanti,
            .campi = {&m_campi, &m_professionista->campi(), &m_professionista->fuoriTabella()},
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .comandi = {.modifica = {u"modifica"_s, u"&Modifica"_s},
                        .conferma = {u"conferma"_s, u"&Conferma"_s},
                        .annulla = {u"annulla"_s, u"&Annulla"_s},
                        .uscita = {u"esci"_s, u"&Uscita!"_s}},
            .obbligatori = {{u"ds_cognome"_s, u" Il cognome e' obbligatorio"_s},
                            {u"ds_nome"_s, u" Il nome e' obbligatorio"_s},
                            {u"ds_luogo_nascita"_s, u" Il luogo di nascita e' obbligatorio"_s},
                            {u"cd_prov_nascita"_s, u" La provincia di nascita è obbligatoria"_s},
                            {u"dt_nascita"_s, u"Data di nascita non corretta"_s},
                            {u"cd_sta_nascita"_s, u" Lo stato di nascita è obbligatorio"_s},
                            {u"dt_iscrizione"_s, u"Data di iscrizione non corretta"_s}},
            .carica = [this] { CaricaPraticante(); },
            .adatta = [this] { adatta(); },
            .controlla = [this] { controllaDate(); },
            .salva = [this] { SalvaScheda(); },
            .eseguita = u"Operazione correttamente eseguita"_s};
}

void frm12::CaricaPraticante()
{
    const int cdMatr = apertura().cdMatr;
    m_praticante = leggi(db(), cdMatr);
    setWindowTitle(nominativo(m_praticante) + u" - Registro dei Praticanti - "_s + sessione().collegio.nome);
    // The last argument is true only when the window was opened for a named operation other than
    // Scheda; an empty operation counts as plain viewing.
    m_situazione =
        situazione(db(), m_praticante, !apertura().operazione.isEmpty() && apertura().operazione != Operazioni::Scheda);
    // Defaults and the computed end date go into a copy, so m_praticante stays as it was read and
    // is what salvaScheda() receives. A missing fund state is shown as 2, which is not the code
    // that opens the fund's date and number.
    Record mostrato = m_praticante;
    if (mostrato.nullo(u"iscr_cassa"))
        mostrato.imposta(u"iscr_cassa", 2);
    mostrato.imposta(u"dt_fine_pratica", Tirocinio::finePratica(sessione(), cdMatr)); // stored with the next save
    m_campi.mostra(mostrato);
    m_professionista->mostra(m_praticante);

    // Direct access means no registration number: the title and the number disappear, and printing
    // certificates is disabled further down.
    const bool diretto = m_situazione.accessoDiretto;
    m_registro->setTitle(diretto ? QString() : u"Registro Praticanti"_s);
    m_numero->setNum(cdMatr);
    mostraRiga(m_numero, !diretto);
    m_stato->setText(m_situazione.stato);
    // Numbers follow Italian usage: 2.5 reads "Eventi Formativi per 2,5 giorni". With 0 days the
    // label is hidden.
    m_formativi->setText(
        u"Eventi Formativi per %1 giorni"_s.arg(QLocale(QLocale::Italian).toString(m_situazione.giorniFormativi)));
    m_formativi->setVisible(m_situazione.giorniFormativi > 0);
    m_certificato->setEnabled(m_situazione.praticaFinita);
    // The old picture goes first, because the label is then shown or hidden by whether it holds
    // one.
    m_foto->clear();
    Foto::mostra(sessione(), u"P", cdMatr, m_foto);
    m_foto->setVisible(!m_foto->pixmap().isNull());

    const QString documenti = contaDocumenti(db(), cdMatr, u"P"_s);
    findChild<QPushButton *>(u"cmdDocumenti"_s)
        ->setText(documenti.isEmpty() ? u"&Documenti"_s : u"&Documenti (%1)"_s.arg(documenti));
    findChild<QPushButton *>(u"cmdcertificato"_s)->setEnabled(!diretto && Catalogo::apribile(sessione(), u"frm04"_s));
    // Letters need both the right window and at least one template under LP_.
    findChild<QPushButton *>(u"cmdlettera"_s)
        ->setEnabled(Catalogo::apribile(sessione(), u"frmStampaLettere"_s)
                     && !ModelliLettera::elenco(sessione(), u"LP_"_s).isEmpty());
}

// Sets what can be touched in the present mode. Besides the editor, the fund list and the
// certificate date call it while the user is writing, so it must work from the current contents of
// the boxes. Outside writing the conditional boxes stay enabled.
void frm12::adatta()
{
    const bool scrive = m_maschera.scrive();
    m_comandi->setVisible(!scrive);
    m_professionista->adatta(scrive);
    casellaData(u"dt_fine_pratica"_s)->soloLettura(!scrive || !m_situazione.accessoDiretto);
    casellaData(u"dt_consfineprat"_s)->setEnabled(!scrive || casellaData(u"dt_certfineprat"_s)->valida());
    for (const QString &colonna : {u"dt_iscr_cassa"_s, u"matr_iscr_cassa"_s})
        m_campi.campo(colonna)->widget()->setEnabled(!scrive || m_campi.valore(u"iscr_cassa"_s) == 1);
}

// Opens the window of a command for this trainee and reloads the record afterwards, since that
// window may have changed it.
void frm12::apri(const ComandoScheda &comando)
{
    const int cdMatr = apertura().cdMatr;
    // The tax code check has no window to open: it runs here on the stored code and the persona
    // fields, and nothing is reloaded.
    if (comando.finestra == u"frmFisc2") {
        CodiceFiscale::verifica(sessione(), this, m_praticante.testo(u"cd_fiscale"), m_persona->persona(), false);
        return;
    }
    // A negative key still travels as cdMatr, but numero becomes 0: key -5 gives 0, key 120 gives
    // 120.
    const Passaggio lui{
        .classe = u"P"_s, .cdMatr = cdMatr, .numero = std::max(cdMatr, 0), .nominativo = nominativo(m_praticante)};
    // Once one window has confirmed, the record stays confirmed even if a later one is cancelled.
    // The call stands on the right of |=, so it runs in either case.
    m_esito.confermato |= Catalogo::apri(sessione(), comando.finestra, comando.per(lui), this).confermato;
    m_maschera.ricarica();
}

// An empty box is refused like a wrong letter. The box is cleared before the throw.
void frm12::controllaSesso() const
{
    auto *sesso = m_campi.campo<CampoTesto>(u"cd_sesso"_s);
    if (sesso->testo() == u"F" || sesso->testo() == u"M")
        return;
    sesso->clear();
    throw Rifiuto(u"Sesso : valori ammessi F oppure M"_s, sesso, Icona::Informazione);
}

// First makes sure that the typed dates can be read, then compares them: certificate not before
// the end of the traineeship, delivery not before the certificate.
void frm12::controllaDate() const
{
    const CampoData *fine = casellaData(u"dt_fine_pratica"_s);
    // The list's type is spelled out because the elements are pointers to different classes.
    for (const Campo *casella : std::initializer_list<const Campo *>{
             casellaData(u"dt_inizio_pratica"_s), fine, m_professionista->campi().campo(u"dt_iscrizione_prof"_s),
             casellaData(u"dt_libretto"_s), casellaData(u"dt_libretto_res"_s), casellaData(u"dt_iscr_cassa"_s)})
        casella->esigiLeggibile();

    // Empty or non-writable boxes are skipped. The same day passes: with an end on 10 March, a
    // certificate of 10 March is accepted and one of 9 March refused.
    const auto nonPrima = [](CampoData *casella, const CampoData *di, const QString &testo) {
        if (casella->scrivibile() && !casella->vuoto())
            esigi(casella->data() >= dataDaTesto(di->text()), testo, casella);
    };
    CampoData *certificato = casellaData(u"dt_certfineprat"_s);
    nonPrima(certificato, fine, u"Data certificato di compiuto tirocinio antecedente la data di fine pratica"_s);
    nonPrima(casellaData(u"dt_consfineprat"_s), certificato,
             u"Data di consegna del certificato di compiuto tirocinio antecedente la data di stampa"_s);
}

// Goes from the cheapest test to those that may ask the user: present, 16 characters long,
// consistent with the person, not somebody else's. The trainee's own key goes along with the last
// one.
void frm12::controllaCodice()
{
    auto *codice = m_campi.campo<CampoTesto>(u"cd_fiscale"_s);
    esigi(!codice->testo().isEmpty(), u" Il codice fiscale e' obbligatorio"_s, codice);
    esigi(codice->testo().size() == 16, u" Il codice fiscale deve essere di 16 caratteri"_s, codice);
    proseguiSe(m_persona->verifica(), codice);
    proseguiSe(
        CodiceFiscale::confermaSeDiAltri(sessione(), u"P", {{u"cd_fiscale"_s, codice->testo()}}, apertura().cdMatr),
        codice);
}

void frm12::SalvaScheda()
{
    if (m_campi.cambiati().contains(u"cd_sesso"_s)) // an access key confirms without leaving the box
        controllaSesso();
    // The panel's choice must be settled before its changes are collected below.
    m_professionista->confermaScelta();
    controllaCodice();
    Campo *comune = m_professionista->campi().campo(u"ds_comune_prof"_s);
    // The town may be replaced here, so this too comes before cambiate() is read.
    comune->imposta(comuneDiRiscossione(sessione(), this, comune->valore().toString()));

    QVariantMap cambiate = m_campi.cambiati();
    // Where both maps hold a column, the panel's value wins.
    cambiate.insert(m_professionista->cambiate());
    const int cdMatr = apertura().cdMatr;
    // Read before the save, since afterwards the database holds the new place. It is what
    // FrmCambioStudio receives as the place he leaves.
    const QVariantMap lascia = posto(db(), cdMatr);
    const Tirocinio::FineRicalcolata fine = salvaScheda(sessione(), m_praticante, cambiate);
    if (m_professionista->altraPersona()) {
        // The window opens only after a yes. A no, or a window closed without confirming, leaves
        // traccia false, and the place just saved is recorded as the first studio instead.
        const bool traccia =
            dialogo().conferma(u"E' stato cambiato un campo relativo allo studio del professionista. Si desidera "
                               "lasciar traccia di questa variazione?"_s)
            && Catalogo::apri(sessione(), u"FrmCambioStudio"_s, {.classe = u"P"_s, .cdMatr = cdMatr, .dati = lascia},
                              this)
                   .confermato;
        if (!traccia)
            registraPrimoStudio(db(), cdMatr, posto(db(), cdMatr));
    }
    // The recalculated end is reported last, when the questions about the studio are over.
    fine.riferisci(dialogo());
}
