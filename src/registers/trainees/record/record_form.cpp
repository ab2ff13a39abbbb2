/*
 * Builds the controls of frm12 and binds each one to a column of the trainee's record through
 * m_campi. The constructor calls these methods once to fill the three pages, the column of
 * commands and the menu bar. From then on the other half of the class finds a control by its
 * column or its object name, so both are a contract between the two halves. The methods also set
 * m_persona, m_registro and m_certificato, which loading and saving use without a check; all pages
 * must therefore exist before the first record is loaded.
 */
#include "core/setting_names.h"
#include "protocol/service/requests.h"
#include "registers/trainees/record/record_window.h"
#include "registers/trainees/trainee.h"

using namespace Praticanti;

// Takes the control's name first and its column second, while m_campi wants the column first. Both
// are plain UTF-16 strings, so swapping them compiles and binds the box to the wrong column. Input
// is forced to upper case unless maiuscole is false.
CampoTesto *frm12::testo(const char16_t *nome, const char16_t *colonna, bool maiuscole)
{
    auto *campo = m_campi.crea<CampoTesto>(QString::fromUtf16(colonna), QString::fromUtf16(nome));
    if (maiuscole)
        campo->soloMaiuscole();
    return campo;
}

// Same order of arguments as testo(). An empty seErrata leaves the box with whatever message it
// has of its own.
CampoData *frm12::data(const char16_t *nome, const char16_t *colonna, const QString &seErrata)
{
    auto *campo = m_campi.crea<CampoData>(QString::fromUtf16(colonna), QString::fromUtf16(nome));
    if (!seErrata.isEmpty())
        campo->seErrato(seErrata);
    return campo;
}

// The control is made here and handed to usa(), which binds it to the column and returns it for
// the layout.
CampoSpunta *frm12::spunta(const QString &nome, const QString &colonna, const QString &testo)
{
    return m_campi.usa(colonna, new CampoSpunta(testo), nome);
}

// Creates the personal boxes first, then gives the same pointers both to m_persona, which checks
// them together, and to the layout.
Elemento frm12::anagrafica()
{
    // For the client TAR-VO surname and name stay as typed; for the others they become upper case.
    // The remaining text boxes here do not depend on it.
    const bool maiuscole = sessione().collegio.codiceCliente != u"TAR-VO";
    const CampiPersona::Caselle caselle{.cognome = testo(u"cognome", u"ds_cognome", maiuscole),
                                        .nome = testo(u"nome", u"ds_nome", maiuscole),
                                        .sesso = testo(u"sesso", u"cd_sesso"),
                                        .nascita = data(u"datanasc", u"dt_nascita", u"Data di nascita non corretta"_s),
                                        .comune = testo(u"natoa", u"ds_luogo_nascita"),
                                        .provincia = testo(u"pvn", u"cd_prov_nascita"),
                                        .stato = testo(u"stato", u"cd_sta_nascita"),
                                        .codiceFiscale = testo(u"codicefiscale", u"cd_fiscale")};
    // m_persona can only be made now because it needs the boxes. apri() and controllaCodice()
    // dereference it unchecked, so this method has to run in the constructor.
    m_persona.emplace(sessione(), this, caselle);
    caselle.codiceFiscale->segnaObbligatorio(true);
    auto *sesso = m_campi.campo<CampoTesto>(u"cd_sesso"_s);
    // Leaving the box runs the check at once; SalvaScheda() repeats it for a changed value.
    quandoLascia(sesso, [this] { controllaSesso(); });
    // Code 0 is kept out of the choices by the query.
    CampoLista *civile = m_campi.usa(
        u"cd_stato_civ"_s,
        nuovaLista(db(), u"SELECT ds_stato_civ, cd_stato_civ FROM tb_stato_civile WHERE cd_stato_civ <> 0"_s),
        u"civile"_s);
    m_foto->setFixedSize(84, 104);
    const Quadro dati{
        {{u"Cognome", caselle.cognome->widget()}, {u"Nome", caselle.nome->widget()}, {u"Sesso", sesso}},
        {{u"Luogo di nascita", caselle.comune->widget()},
         {u"Data di nascita", caselle.nascita->widget()},
         {u"Prov.", caselle.provincia->widget()}},
        {{u"Cogn. acq.", testo(u"cognoacq", u"ds_cognome_acq")},
         {u"Stato civile", civile},
         {u"Naz.", caselle.stato->widget()}},
        {{u"Codice fiscale", caselle.codiceFiscale->widget()}},
    };
    return Gruppo{u"Dati Anagrafici", Fila{dati, m_foto}};
}

// The end date is built like the other dates, but adatta() keeps it read-only unless the trainee
// has direct access to the exam and the window is in writing.
Elemento frm12::registro()
{
    CampoData *iscrizione = data(u"dtiscr", u"dt_iscrizione", u"Data di iscrizione non corretta"_s);
    CampoData *inizio = data(u"mskInizPratica", u"dt_inizio_pratica", u"Data di inizio pratica non corretta"_s);
    CampoData *fine = data(u"mskFinePratica", u"dt_fine_pratica", u"Data di fine pratica non corretta"_s);
    const Modulo dati{
        {u"Stato", Fila{m_stato, Spazio{}, m_formativi, etichetta(u"Num. iscr."_s, m_numero), m_numero}},
        {u"Data iscr.", Fila{iscrizione, etichetta(u"Iniz. pratica"_s, inizio), inizio,
                             etichetta(u"Fine pratica"_s, fine), fine, Spazio{}}},
        {u"Requisito", Fila{m_campi.usa(u"cd_requisito"_s, nuovaLista(requisiti(db())), u"cmbRequisiti"_s),
                            spunta(u"chkEsitoEsame"_s, u"fl_esito_esame"_s, u"Esame superato"_s),
                            spunta(u"chkRivista"_s, u"fl_rivista"_s, u"Rivista"_s)}},
    };
    // The frame is remembered because CaricaPraticante() blanks its title for a trainee with
    // direct access.
    m_registro = Gruppo{u"Registro Praticanti", dati}.riquadro();
    return m_registro;
}

Elemento frm12::altreInformazioni()
{
    // The number makes both names: 1 gives the control chkSemestre1 on the column fl_relaz1, and
    // so on up to 4.
    const auto attestato = [this](int semestre) {
        CampoSpunta *ricevuto =
            spunta(u"chkSemestre%1"_s.arg(semestre), u"fl_relaz%1"_s.arg(semestre), nomeAttestato(semestre));
        // Without this setting the box is hidden rather than left out, so its column stays bound
        // to m_campi.
        if (!sessione().impostazioni(Impostazioni::RelazioniSemestraliPraticanti))
            ricevuto->hide();
        return ricevuto;
    };
    CampoLista *titolo =
        nuovaLista(db(), u"SELECT titolo, cd_titolo FROM titolo WHERE titolo <> '' AND cd_titolo <> 0"_s);
    // The query leaves out code 0 and empty titles, so a blank entry with code 0 is put on top. It
    // is the way to choose no title.
    titolo->insertItem(0, QString(), 0);
    const Modulo dati{
        {u"Titolo onorifico", m_campi.usa(u"cd_titolo"_s, titolo, u"cmbTitoloOnorifico"_s)},
        {u"Numero Libretto", testo(u"nr_libretto", u"nr_libretto", false)},
        {u"Data consegna ", data(u"dt_libretto", u"dt_libretto", u"Data consegna del libretto non corretta"_s)},
        {u"Data restituzione",
         data(u"dt_libretto_res", u"dt_libretto_res", u"Data restituzione del libretto non corretta"_s)},
    };
    return Colonna{Fila{dati, Colonna{attestato(1), attestato(2), attestato(3), attestato(4)}, Spazio{}}, cassa(),
                   Modulo{{u"Note", m_campi.crea<CampoMemo>(u"ds_note"_s, u"note"_s)}}};
}

// The fund's state rules the other two boxes: only code 1 lets them be filled in while writing, as
// adatta() decides.
Elemento frm12::cassa()
{
    CampoLista *stato = m_campi.usa(u"iscr_cassa"_s, nuovaLista(statiCassa()), u"cmbIscrCassa"_s);
    CampoData *dal =
        data(u"mskDataIscrCassa", u"dt_iscr_cassa", u"Data di iscrizione alla Cassa di Previdenza non corretta"_s);
    CampoTesto *matricola = testo(u"mskMatrIscrCassa", u"matr_iscr_cassa");
    // activated comes only from a choice by the user, not from a value set by the program, so
    // showing a record does not wipe the date and the number. Choosing 2 empties both, and
    // adatta() then disables them; choosing 1 keeps them and opens them.
    quando(stato, &QComboBox::activated, [=, this] {
        if (stato->codice() != 1) { // who is not in the fund has neither
            dal->clear();
            matricola->clear();
        }
        adatta();
    });
    const Gruppo cassa{u"Cassa Previdenza",
                       Modulo{{u"Stato", Fila{stato, Spazio{}}}, {u"Data Iscr.", dal}, {u"Matricola", matricola}}};
    // Outside this edition the frame is only hidden. Its fields must still be created, because
    // adatta() and controllaDate() look them up by column.
    if (!sessione().edizione.e({u"LUMERADO"}))
        cassa.riquadro()->hide();
    return cassa;
}

Elemento frm12::certificati()
{
    const auto spiegato = [](QWidget *campo, const QString &cosa) {
        campo->setToolTip(cosa + u" certificato di compiuto tirocinio"_s);
        return campo;
    };
    // The column serves as the control's name too. The text in cosa opens the message: "Data
    // domanda" gives "Data domanda certificato di compiuto tirocinio non corretta".
    const auto giorno = [this](const char16_t *colonna, const QString &cosa) {
        return data(colonna, colonna, cosa + u" certificato di compiuto tirocinio non corretta"_s);
    };
    CampoData *emesso = giorno(u"dt_certfineprat", u"Data"_s);
    // Each edit by the user runs adatta(), so the delivery date opens as soon as the certificate
    // date becomes valid and closes again when it is spoilt.
    quando(emesso, &QLineEdit::textEdited, [this] { adatta(); });
    const Modulo domanda{
        {u"Data domanda", spiegato(giorno(u"dt_dom_certfineprat", u"Data domanda"_s), u"Data domanda"_s)},
        {u"Data protocollo", spiegato(giorno(u"dt_prot_certfineprat", u"Data protocollo"_s), u"Data protocollo"_s)},
        {u"Numero protocollo",
         spiegato(testo(u"nr_prot_certfineprat", u"nr_prot_certfineprat", false), u"Numero protocollo"_s)},
    };
    const Modulo rilascio{
        {u"Data certificato", spiegato(emesso, u"Data"_s)},
        {u"Data consegna", spiegato(giorno(u"dt_consfineprat", u"Data di consegna del"_s), u"Data consegna"_s)},
    };
    const Gruppo certificato{u"Certificato Compiuto Tirocinio",
                             Colonna{rilascio, Gruppo{u"Domanda Certificato Compiuto Tirocinio", domanda}}};
    // CaricaPraticante() enables this frame only when the traineeship is finished. The frame of
    // the application sits inside it and is disabled with it.
    m_certificato = conNome(u"fraCCT"_s, certificato.riquadro());
    return Colonna{certificato, Spazio{}};
}

// Each entry pairs a button with the window it opens, and a click hands the whole entry to apri().
// CaricaPraticante() looks up cmdDocumenti, cmdcertificato and cmdlettera by name and uses the
// result unchecked, so those names cannot change here alone.
QWidget *frm12::comandi()
{
    // Seeing documents takes the right to open the trainees' area, changing them the right to
    // modify it.
    const RichiestaDocumenti documenti{.visualizza = sessione().utente.puo(Area::Praticanti, Aprire),
                                       .modifica = sessione().utente.puo(Area::Praticanti, Modificare)};
    const std::vector<ComandoScheda> tutti{
        {u"cmdrecapiti"_s, u"Reca&piti del Praticante"_s, u"pratreca"_s, {}, u"Recapiti del praticante"_s},
        {u"cmdtitolo"_s,
         u"&Titoli di studio conseguiti dal Praticante"_s,
         u"titolo"_s,
         {},
         u"Titoli di Studio conseguiti dal Praticante"_s},
        {u"status"_s, u"Status Pratica&nte"_s, u"frm14"_s, {}, u"Status del Praticante"_s},
        {u"cmdEsame"_s, u"&Esame di Abilitazione"_s, u"frmEsami_Abilitazione"_s},
        {u"cmdDatiInformativi"_s, u"Dati &Informativi"_s, u"frmDatiPrat"_s, {}, u"Dati Informativi del praticante"_s},
        {u"cmdDocumenti"_s, u"&Documenti"_s, u"frmDocumenti"_s, {}, {}, documenti},
        {u"cmdProt0"_s, u"Protocollo in Ingresso"_s, u"frmProtRegistrazione"_s, u"IN"_s},
        {u"cmdProt1"_s, u"Protocollo in Uscita"_s, u"frmProtRegistrazione"_s, u"OUT"_s},
        {u"cmdTessera"_s, u"Gestione Tesserini"_s, u"frmTesseriniGest"_s},
        {u"cmdQuote"_s, u"Estratto C&onto"_s, u"frmQuoteEC"_s},
        {u"cmdlettera"_s, u"Stampa &Lettere"_s, u"frmStampaLettere"_s, u"P"_s},
        {u"cmdcertificato"_s, u"Stampa Certificati"_s, u"frm04"_s},
        {u"cmdanagrafica"_s, u"Stampa Anagrafica"_s, u"frmstampa"_s, u"PS"_s},
        {u"cmdGruppi"_s, u"Gruppi di La&voro"_s, u"frmLGrup"_s},
        {u"cmdfiscale"_s, u"Controllo Codice &Fiscale"_s, u"frmFisc2"_s},
    };
    QWidget *colonna = colonnaComandi(*this, tutti, [this](const ComandoScheda &comando) { apri(comando); });
    colonna->findChild<QWidget *>(u"cmdGruppi"_s)
        ->setToolTip(u"Lista dei Gruppi di Lavoro a cui appartiene il Praticante"_s);
    return colonna;
}

// Needs the window's layout, which holds the menu bar, so the constructor calls it after
// disponi().
void frm12::preparaMenu()
{
    auto *barra = new QMenuBar(this);
    // Each call adds a menu of its own, even under a title already used. The window's name is
    // captured by value because the click comes long after this method has returned. The windows
    // are opened with an empty Passaggio, not with this trainee's key.
    const auto voce = [&](const QString &menu, const QString &nome, const QString &testo, const QString &finestra) {
        QAction *nuova = conNome(nome, barra->addMenu(menu)->addAction(testo));
        quando(nuova, &QAction::triggered, [this, finestra] { Catalogo::apri(sessione(), finestra, {}, this); });
    };
    voce(u"&Gestione"_s, u"mnuDatiInformativi"_s, u"Gestione Dati &Informativi"_s, u"frmDatiPratGest"_s);
    if (sessione().collegio.codiceCliente == u"TAR-VO")
        voce(u"Strumenti"_s, u"mnuCalcoloManualeFP"_s, u"&Calcolo manuale fine pratica"_s, u"frmCalcola"_s);
    layout()->setMenuBar(barra);
}
