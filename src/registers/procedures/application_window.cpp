/*
 * Shows one form for first registration, re-registration, cancellation and passage between the two
 * registers, and files or corrects the application. The constructor lays out the boxes, links them
 * and starts the mask, whose callbacks drive the rest: apri() settles the kind, the member and the
 * starting values, prepara() shows what that kind needs, and adatta() locks or unlocks. On
 * confirming, domanda() gathers the boxes into a Domande::Domanda, which the Domande functions
 * check and write. m_riga tells a stored application from a new one.
 */
#include "core/menu_bar.h"
#include "core/operations.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/common/procedures/application_parts.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/events.h"
#include "ui/lists.h"

using namespace Operazioni;
using Domande::Tipo;

// An application to the register: a first one, another kind with its operation and the member, or the row of one to
// change or look at.
class frm06 : public Finestra
{
public:
    frm06(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    template<class C = CampoTesto> C *persona(const char16_t *colonna, const char16_t *nome, C *campo = nullptr)
    {
        return crea(m_persona, colonna, nome, campo);
    }
    template<class C = CampoTesto> C *dato(const char16_t *colonna, const char16_t *nome, C *campo = nullptr)
    {
        return crea(m_dati, colonna, nome, campo);
    }
    // The box of a column under the name that the window knows it by.
    template<class C> C *crea(CampiTabella &campi, const char16_t *colonna, const char16_t *nome, C *campo)
    {
        const QString nomeColonna = QStringView(colonna).toString();
        C *nuovo =
            conNome(QStringView(nome).toString(), campo ? campi.usa(nomeColonna, campo) : campi.crea<C>(nomeColonna));
        nuovo->seErrato(u"Data non corretta!"_s);
        return nuovo;
    }
    Elemento anagrafica();
    Elemento iscrizione();
    Elemento allegati();
    void disponiFinestra();
    void collega();
    void preparaMenu();
    void caricaIstituti();

    void apri();
    void mostraMembro();
    void prepara();
    void adatta();
    void aggiornaCollegio();
    QString titolo() const;

    void trovaCollegio();
    void copiaPraticante();
    Domande::Domanda domanda() const;
    void salva();

    Tipo m_tipo = Tipo::Iscrizione;
    // The rowid of a stored application, 0 for one still to be filed: salva() chooses between
    // modifica() and registra() by it.
    qint64 m_riga = 0;
    // Comes from the opening, then from the stored application. apri() sets 0 for a new first
    // application, and registra() returns the key that replaces it.
    int m_cdMatr;
    int m_praticante = 0; // whose data were taken over
    bool m_elenco;
    QString m_entrata; // motive that the window opens with
    CampiTabella m_persona;
    CampiTabella m_dati;
    // Starts empty and is handed to ModuloDomanda::collega(). The tax code button and salva()
    // dereference it without a test, so collega() has to run before the user can act.
    std::optional<CampiPersona> m_aiuto;
    CampoLista *m_albo = conNome(u"albo"_s, new CampoLista);
    CampoLista *m_motivo = new CampoLista;
    // By index: 0 first registration (IS), 1 transfer from another college (TR), 2 re-registration
    // (RE). prepara(), adatta() and domanda() rely on this order.
    std::array<QRadioButton *, 3> m_provenienza{};
    QTabWidget *m_schede = nullptr;
    QGroupBox *m_uscita = nullptr; // why a member leaves
    QGroupBox *m_collegio = nullptr; // the other college of a transfer
    QPushButton *m_ricerca;
    QPushButton *m_titoli;
    Maschera m_maschera;
};

// Its construction at startup enters the window in the catalogue under the key frm06; nothing here
// refers to the object by name.
static const Catalogo::Voce<frm06> voce(u"frm06", Area::AlboPratiche);

// The layout must come first, because collega() looks up boxes that disponiFinestra() creates.
// vieta() precedes avvia() so that a window opened to look at starts locked, and the title waits
// until apri() has settled the kind and the register.
frm06::frm06(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_cdMatr(apertura.cdMatr),
      m_elenco(apertura.elencoSpeciale),
      m_persona(sessione.schema.tabella(u"ragioniere")),
      m_dati(sessione.schema.tabella(u"tb_domande_rag")),
      m_ricerca(pulsante(u"Ricerca"_s, u"&Ricerca..."_s, [this] { copiaPraticante(); })),
      m_titoli(pulsante(u"cmdtitolo"_s, u"Ti&toli di studio"_s,
                        [this] {
                            const QString nominativo = m_persona.valore(u"ds_cognome"_s).toString() + u' '
                                                       + m_persona.valore(u"ds_nome"_s).toString();
                            Catalogo::apri(Finestra::sessione(), u"titolo"_s,
                                           {.classe = u"C"_s, .cdMatr = m_cdMatr, .nominativo = nominativo}, this);
                        })),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .campi = {&m_persona, &m_dati},
                     .blocco = apertura.operazione == ModificaDomanda ? DaBloccare{u"tb_domande_rag"_s, apertura.riga}
                                                                      : DaBloccare{},
                     .subito = Modo::Modifica,
                     .comandi = {.conferma = {u"conferma"_s, u"&Conferma"_s},
                                 .annulla = {u"annulla"_s, u"&Annulla"_s},
                                 .uscita = {u"esci"_s, u"&Uscita!"_s}},
                     .carica =
                         [this] {
                             // prepara() depends on m_tipo, m_riga and m_entrata, which apri()
                             // sets.
                             apri();
                             prepara();
                         },
                     .adatta = [this] { adatta(); },
                     .controlla = [this] { Domande::controlla(db(), domanda()); },
                     .salva = [this] { salva(); },
                     .eseguita = u"Operazione correttamente eseguita"_s,
                 })
{
    disponiFinestra();
    preparaMenu();
    collega();
    if (apertura.operazione == SolaLettura)
        m_maschera.vieta();
    m_maschera.avvia();
    setWindowTitle(titolo());
    // For the other kinds the personal data are read-only, so typing starts at the date of
    // presentation.
    if (m_tipo != Tipo::Iscrizione)
        m_dati.campo(u"cd_data_pres"_s)->widget()->setFocus();
}

void frm06::disponiFinestra()
{
    // No member keeps this button: prepara() finds it again by the name cmdCalcola.
    QPushButton *calcola =
        m_maschera.inModifica(pulsante(u"cmdCalcola"_s, u"Ca&lcola CF"_s, [this] { m_aiuto->calcolaCodice(); }));
    const Gruppo nominativo{u"Nominativo",
                            Quadro{{{u"C&ognome", persona(u"ds_cognome", u"icognome")},
                                    {u"&Nome", persona(u"ds_nome", u"inome")},
                                    {u"", Fila{m_ricerca, Spazio{}}}},
                                   {{u"Cod. &Fisc.", Fila{persona(u"cd_fiscale", u"codfisc"), calcola, Spazio{}}}}}};
    const Schede schede{
        {u"Informazioni anagrafiche", anagrafica()}, {u"Iscrizione", iscrizione()}, {u"Allegati", allegati()}};
    const Gruppo uscita{u"Motivo della Cancellazione",
                        Quadro{{{u"Motivo", dato(u"cd_mot_evento", u"motcanc", m_motivo)}},
                               {{u"Al&tro", dato<CampoMemo>(u"ds_motivo", u"motivo")}}}};
    const Gruppo collegio{u"Altro "_s + sessione().edizione.titoloEnte,
                          Quadro{{{u"Prov.", dato(u"cd_sg_prov_collegio", u"txtcollegio")},
                                  {u"Nome", dato(u"ds_ordine", u"ds_ordine")},
                                  {u"Data nulla osta", dato<CampoData>(u"dt_nulla_osta", u"dt_nulla_osta")}}}};
    const Elemento estremi = ModuloDomanda::estremi(m_dati);
    m_dati.campo(u"ds_motivo"_s)->widget()->setFixedHeight(4 * fontMetrics().lineSpacing());
    m_schede = schede.linguette();
    m_uscita = uscita.riquadro();
    m_collegio = collegio.riquadro();
    disponi(this, Colonna{nominativo, schede, uscita, collegio, estremi, m_maschera.pulsanti({m_titoli})});
}

Elemento frm06::anagrafica()
{
    auto *tribunale = nuovaLista(db(), Elenchi::tribunali);
    const Quadro dati{
        {{u"&Sesso", persona(u"cd_sesso", u"sesso", ModuloDomanda::listaSesso())},
         {u"Data di nascita", persona<CampoData>(u"dt_nascita", u"datanascita")},
         {u"Naz.", persona(u"cd_sta_nascita", u"naz")}},
        {{u"Luo&go di nascita", persona(u"ds_luogo_nascita", u"cittanas")},
         {u"Prov.", persona(u"cd_sg_prov_nascita", u"provnas")}},
        {{u"Indiri&zzo", persona(u"ds_ind_res", u"viares")}},
        {{u"C.A.P.", persona(u"cd_cap_res", u"capres")},
         {u"Luogo di residenza", persona(u"ds_comune_res", u"cittares")},
         {u"Prov.", persona(u"cd_sg_prov_res", u"ProvRes")}},
        {{u"Telefono", persona(u"nr_tl_res", u"telefono")},
         {u"Tri&bunale", persona(u"codice_trib", u"ctribunale", tribunale)}},
    };
    return Colonna{dati, Spazio{}};
}

Elemento frm06::iscrizione()
{
    const QStringList testi{u"Prima i&scrizione"_s, u"Proveni&ente da altro "_s + sessione().edizione.titoloEnte,
                            u"Re&iscrizione"_s};
    // Making the buttons fires nothing yet: the first toggled signal comes from prepara(), when
    // m_collegio already exists. Choosing another button fires twice, once for the one switched
    // off; the handler can run twice because it merely sets the boxes from the current state.
    for (size_t i = 0; i < m_provenienza.size(); ++i) {
        m_provenienza[i] = conNome(u"flag_prov(%1)"_s.arg(i), new QRadioButton(testi[int(i)]));
        connect(m_provenienza[i], &QRadioButton::toggled, this, [this] { aggiornaCollegio(); });
    }
    auto *esami = new CampoLista;
    riempiLista(esami, db(),
                u"SELECT tipo_esame, codice_esame FROM esame WHERE codice_esame <> 0 ORDER BY codice_esame"_s);
    riempiLista(m_albo, db(),
                u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo > 0 ORDER BY nr_albo"_s);
    return Colonna{
        Fila{m_provenienza[0], m_provenienza[1], m_provenienza[2], Spazio{}, m_albo},
        Gruppo{u"Iscrizione precedente", Quadro{{{u"Dal", dato<CampoData>(u"cd_data_dal", u"olddata_dal")},
                                                 {u"Al", dato<CampoData>(u"cd_data_al", u"olddata_al")},
                                                 {u"Numero di iscrizione", dato(u"cd_old_iscr", u"oldiscr")}}}},
        Gruppo{u"Abilitazione", Quadro{{{u"Esame", persona(u"cd_abilitazione", u"esami", esami)},
                                        {u"Prov.", persona(u"ds_prov_abil", u"provabil")},
                                        {u"Sessione", persona(u"ds_sessione_esame", u"data_abil")}}}},
    };
}

Elemento frm06::allegati()
{
    // The column's name serves as the box's name too. Ticking cd_allegato8 makes
    // controllaIstituto() demand titolo_studio when saving.
    const auto documento = [this](const char16_t *colonna, const char16_t *testo) {
        return dato(colonna, colonna, new CampoSpunta(QStringView(testo).toString()));
    };
    return Colonna{
        documento(u"cd_allegato0",
                  u"Dichiaraz. Comune di res. che attesti, nascita, residenza, cittadinanza e godimento "
                  "diritti politici"),
        documento(u"cd_allegato1", u"Attestato di Godimento dei Diritti Civili"),
        documento(u"cd_allegato2", u"Certificato Generale Casellario Giudiziale"),
        documento(u"cd_allegato3", u"Titolo di Studio"),
        documento(u"cd_allegato4", u"Certificato di Abilitazione Professionale"),
        documento(u"cd_allegato8", u"Autocertificazione"),
        Modulo{{u"Titolo di studio conseguito presso:", dato(u"titolo_studio", u"titolo_studio", new CampoLista)},
               {u"Abilitazione conseguita presso:", dato(u"abilitazione", u"abilitazione", new CampoLista)}},
    };
}

void frm06::preparaMenu()
{
    const auto ricarica = [this] { caricaIstituti(); };
    QMenu *destinazioni = barraMenu(*this)->addMenu(u"&Destinaz. notifiche autocertificazione"_s);
    ModuloDomanda::vociDestinazioni(*this, destinazioni, ricarica);
    ModuloDomanda::voceTabella(*this, destinazioni, {u"mnuCasellariGiudiziali"_s, u"Casellari &Giudiziali..."_s},
                               u"frmCasellGiudizAutocert"_s, ricarica);
}

// Boxes that help one another while the user types.
void frm06::collega()
{
    ModuloDomanda::collega(*this, m_aiuto, m_persona,
                           {u"cd_sg_prov_nascita"_s, u"ds_comune_res"_s, u"cd_sg_prov_res"_s});
    quandoLascia(m_dati.campo<CampoTesto>(u"cd_sg_prov_collegio"_s), [this] { trovaCollegio(); });
    quando(m_motivo, &CampoLista::currentIndexChanged, [this] { aggiornaCollegio(); });

    // Text boxes are turned to capitals, except surname and name where the session leaves them as
    // typed. The cast yields null for boxes of other kinds, which are skipped.
    const bool nomiLiberi = !ModuloDomanda::nomiInMaiuscolo(sessione());
    for (const CampiTabella *campi : {&m_persona, &m_dati}) {
        for (const QString &colonna : campi->valori().keys()) {
            auto *testo = dynamic_cast<CampoTesto *>(campi->campo(colonna));
            if (testo && !(nomiLiberi && (colonna == u"ds_cognome" || colonna == u"ds_nome")))
                testo->soloMaiuscole();
        }
    }
}

void frm06::caricaIstituti()
{
    for (const QString &colonna : {u"titolo_studio"_s, u"abilitazione"_s})
        ModuloDomanda::caricaIstituti(m_dati.campo<CampoLista>(colonna), db());
}

// What the window starts from, by what it was opened for.
void frm06::apri()
{
    const QString &operazione = apertura().operazione;
    // Opening to change or to look at also falls through to Iscrizione here; the stored row then
    // gives the real kind.
    m_tipo = operazione == DomandaReiscrizione    ? Tipo::Reiscrizione
             : operazione == DomandaCancellazione ? Tipo::Cancellazione
             : operazione == DomandaPassaggio     ? Tipo::Passaggio
                                                  : Tipo::Iscrizione;
    std::optional<Domande::Presentata> presentata;
    if (apertura().riga) {
        m_riga = apertura().riga;
        presentata = Domande::leggi(db(), m_riga);
        m_tipo = presentata->genere();
        m_cdMatr = presentata->cdMatr();
        m_elenco = presentata->elencoSpeciale();
    }
    // prepara() chooses the radio button by this: a stored transfer gives TR, a new
    // re-registration RE, a new application of another kind IS.
    m_entrata = presentata ? presentata->motivo() : m_tipo == Tipo::Reiscrizione ? u"RE"_s : u"IS"_s;
    // Comparisons sort as 0 or 1, so RI comes first, AL last and the others by text between them.
    // TE and TA are left out because they mark the halves of a passage. The AL in the ORDER BY is
    // a motive, while the bound AL or EL is a register.
    riempiLista(m_motivo, db(),
                u"SELECT COALESCE(NULLIF(ds_mot_evento, ''), 'Altro'), cd_mot_evento FROM motivo_evento "
                "WHERE cd_evento = ? AND cd_tip_evento = 'CA' AND cd_mot_evento NOT IN ('TE', 'TA') "
                "ORDER BY cd_mot_evento <> 'RI', cd_mot_evento = 'AL', ds_mot_evento"_s,
                m_elenco ? u"EL"_s : u"AL"_s);
    // The lists need their entries before mostra() puts stored values into them.
    caricaIstituti();
    if (presentata) {
        m_dati.mostra(presentata->dati);
        m_persona.mostra(presentata->persona);
        m_albo->imposta(presentata->dati.valore(u"nr_albo"));
        return;
    }
    m_motivo->imposta(u"RI"_s);
    if (m_tipo != Tipo::Iscrizione)
        return mostraMembro();
    // A first applicant has no record yet; 0 also keeps the qualifications button disabled in
    // adatta().
    m_cdMatr = 0;
    // The number passed in wins if it is positive; otherwise the default register is taken, or the
    // lowest number if none is marked as default.
    m_albo->imposta(apertura().nrAlbo > 0 ? apertura().nrAlbo
                                          : db().valore(u"SELECT nr_albo FROM tb_collegio_setup WHERE nr_albo > 0 "
                                                        "ORDER BY fl_default DESC, nr_albo"_s));
}

// Serves the kinds whose applicant is already on file. A cancellation or passage stops once the
// registration is confirmed; a re-registration goes on to fill in the period and number of the one
// that was left.
void frm06::mostraMembro()
{
    const auto membro = db().primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, m_cdMatr);
    if (!membro)
        throw Errore(sessione().edizione.il() + sessione().edizione.professione.toLower() + u" non è in anagrafica!"_s);
    m_persona.mostra(*membro);
    m_albo->imposta(membro->valore(u"nr_albo"));
    const Storia storia = Storia::di(sessione(), m_cdMatr);
    if (m_tipo != Tipo::Reiscrizione) // nor would the council's decision count for who is leaving already
        return Eventi::esigiIscritto(storia, m_elenco, QDate(9999, 12, 31));
    // The latest cancellation from the same register; one from the other register doesn't count.
    // Without any, the boxes of the previous registration stay empty.
    const Storia::Evento *uscita = storia.ultimo(
        [this](const Storia::Evento &evento) { return evento.cancella() && evento.elencoSpeciale == m_elenco; });
    if (!uscita)
        return;
    const Storia::Iscrizione lasciata = storia.iscrizione(*uscita);
    // A copy takes the old registration's values, so the number is written as it stood then while
    // the boxes keep the present record.
    Record allora = *membro;
    lasciata.scriviIn(allora, m_elenco);
    m_dati.campo(u"cd_data_dal"_s)->imposta(lasciata.dal);
    m_dati.campo(u"cd_data_al"_s)->imposta(uscita->data);
    m_dati.campo(u"cd_old_iscr"_s)
        ->imposta(NumeroIscrizione::testo(db(), NumeroIscrizione::espressioneTesto(sessione(), u"C"), allora));
}

// Shows what the kind of application needs.
void frm06::prepara()
{
    const bool nuovo = m_tipo == Tipo::Iscrizione;
    m_schede->setVisible(nuovo || m_tipo == Tipo::Reiscrizione);
    // Attachments belong to a first application. A re-registration opens on the second tab, since
    // its personal data can't be edited.
    m_schede->setTabVisible(2, nuovo);
    m_schede->setCurrentIndex(nuovo ? 0 : 1);
    m_uscita->setVisible(m_tipo == Tipo::Cancellazione);
    m_ricerca->setVisible(nuovo && !m_riga);
    m_titoli->setVisible(nuovo);
    findChild<QPushButton *>(u"cmdCalcola"_s)->setVisible(nuovo);
    m_albo->setVisible(sessione().collegio.numeroAlbi > 1);
    // A stored cancellation can carry TR as well and ticks button 1, but its tabs are hidden and
    // aggiornaCollegio() goes by the motive list.
    m_provenienza[m_entrata == u"TR" ? 1 : m_entrata == u"RE" ? 2 : 0]->setChecked(true);
    // A required column belongs to the personal boxes if they have it, otherwise to the
    // application's: ds_cognome is marked in m_persona, nr_protocollo in m_dati.
    const QVariantMap dellaPersona = m_persona.valori();
    for (const QString &colonna : Domande::obbligatori(m_tipo))
        (dellaPersona.contains(colonna) ? m_persona : m_dati).campo(colonna)->segnaObbligatorio(true);
}

// Who applies, and how, is fixed once the application stands.
void frm06::adatta()
{
    const bool nuovo = m_tipo == Tipo::Iscrizione;
    // True while a new application is being written. Once it is stored, protocol number, register
    // and origin can't be changed even in edit mode.
    const bool daPresentare = m_maschera.scrive() && !m_riga;
    // Unlike those, the personal data of a first application stay editable when it is corrected.
    m_persona.soloLettura(!nuovo || !m_maschera.scrive());
    m_dati.campo(u"nr_protocollo"_s)->soloLettura(!daPresentare);
    m_albo->soloLettura(!nuovo || !daPresentare);
    // A first application may choose buttons 0 and 1, a re-registration 0 and 2.
    for (size_t i = 0; i < m_provenienza.size(); ++i)
        m_provenienza[i]->setEnabled(daPresentare && (nuovo ? i != 2 : i != 1));
    m_ricerca->setEnabled(daPresentare && Catalogo::apribile(sessione(), u"FrmLPrat"_s));
    // Qualifications hang on a member's key, so a first applicant needs a record before this
    // button works.
    m_titoli->setEnabled(m_cdMatr && Catalogo::apribile(sessione(), u"titolo"_s));
    aggiornaCollegio();
}

void frm06::aggiornaCollegio()
{
    const bool uscita = m_tipo == Tipo::Cancellazione;
    // On leaving, the group names the college of destination and shows for motive TR; on a first
    // registration it names the one of origin and shows for button 1. A re-registration or passage
    // never shows it.
    m_collegio->setVisible(uscita ? m_motivo->codice() == u"TR"_s
                                  : m_tipo == Tipo::Iscrizione && m_provenienza[1]->isChecked());
    m_dati.campo(u"dt_nulla_osta"_s)->widget()->setEnabled(uscita);
    // Free text goes with the motive AL, the one sorted last in the list.
    m_dati.campo(u"ds_motivo"_s)->widget()->setEnabled(m_motivo->codice() == u"AL"_s);
}

QString frm06::titolo() const
{
    const Edizione &edizione = sessione().edizione;
    const QString ravi = edizione.nomeRegistro();
    const QString registro = m_elenco ? u"Elenco Speciale"_s : ravi;
    const QString professionisti = u' ' + edizione.dei() + edizione.professionisti;
    switch (m_tipo) {
    case Tipo::Iscrizione: return u"Domanda di Iscrizione all'"_s + registro + professionisti;
    case Tipo::Reiscrizione: return sessione().collegio.nome + u" - Reiscrizione all'"_s + registro;
    case Tipo::Cancellazione:
        return u"Domanda di Cancellazione dall'"_s + registro
               + (m_elenco ? u' ' + edizione.nomeEnte() : professionisti);
    case Tipo::Passaggio:
        // m_elenco is the register being left, so a passage with it set reads from the Elenco
        // Speciale to the ordinary register.
        return u"Passaggio "_s + registro + u" / "_s + (m_elenco ? ravi : u"Elenco Speciale"_s) + u' '
               + edizione.professionisti;
    }
    return {};
}

void frm06::trovaCollegio()
{
    // Both the abbreviation and the type of college must match; if nothing is found, a name
    // already typed stays.
    const QString nome =
        db().valore(u"SELECT Ordine FROM ElencoOrdini WHERE Sigla = ? AND COALESCE(CodTipoOrdine, '') = ?"_s,
                    m_dati.campo(u"cd_sg_prov_collegio"_s)->valore(), sessione().edizione.siglaTipoOrdine)
            .toString();
    if (!nome.isEmpty())
        m_dati.campo(u"ds_ordine"_s)->imposta(nome);
}

// A former trainee applies: his data are known.
void frm06::copiaPraticante()
{
    const Passaggio scelto =
        Catalogo::apri(sessione(), u"FrmLPrat"_s, {.operazione = SceltaExPraticante, .classe = u"P"_s}, this);
    if (!scelto.confermato)
        return;
    // The aliases give the trainee's columns the names of the member's, because the loop below
    // finds the boxes by column name. A column added here needs a box in m_persona.
    if (const auto praticante = db().primaRiga(
            u"SELECT ds_cognome, ds_nome, cd_fiscale, cd_sesso, dt_nascita, cd_sta_nascita, ds_luogo_nascita, "
            "cd_prov_nascita AS cd_sg_prov_nascita, ds_ind_res, cd_cap_res, ds_com_res AS ds_comune_res, "
            "cd_prov_res AS cd_sg_prov_res, ds_tel_res AS nr_tl_res FROM praticante WHERE cd_matr = ?"_s,
            scelto.cdMatr)) {
        for (const QString &colonna : praticante->colonne().nomi())
            m_persona.campo(colonna)->imposta(praticante->valore(QStringView(colonna)));
        // registra() uses the key to bring over what the form doesn't show, such as
        // qualifications.
        m_praticante = scelto.cdMatr;
    }
}

Domande::Domanda frm06::domanda() const
{
    Domande::Domanda domanda{.tipo = m_tipo,
                             .riga = m_riga,
                             .elencoSpeciale = m_elenco,
                             .nrAlbo = m_albo->scelto() ? m_albo->codice().toInt() : 1,
                             .cdMatr = m_cdMatr,
                             .praticante = m_praticante,
                             .dati = m_dati.valori()};
    // Left empty for the other kinds, so a member's record isn't written from this form.
    if (m_tipo == Tipo::Iscrizione)
        domanda.persona = m_persona.valori();
    // The buttons replace what the motive list holds, because that list has motives of
    // cancellation alone.
    if (m_tipo == Tipo::Iscrizione || m_tipo == Tipo::Reiscrizione)
        domanda.dati[u"cd_mot_evento"_s] = m_provenienza[0]->isChecked()   ? u"IS"_s
                                           : m_provenienza[1]->isChecked() ? u"TR"_s
                                                                           : u"RE"_s;
    if (sessione().edizione.e({u"QUINTAVE"}))
        domanda.dati[u"reg_collegio"_s] = domanda.dati[u"ds_ordine"_s];
    return domanda;
}

void frm06::salva()
{
    // Done first because it can stop the save or change the tax code that domanda() collects next.
    proseguiSe(m_tipo != Tipo::Iscrizione || m_aiuto->verifica());
    const Domande::Domanda daScrivere = domanda(); // the check may have corrected the tax code
    Domande::controllaIstituto(daScrivere);
    if (m_riga) {
        proseguiSe(CodiceFiscale::confermaSeDiAltri(sessione(), u"C", m_persona.cambiati(), m_cdMatr), u"cd_fiscale"_s);
        Domande::modifica(db(), daScrivere);
    } else {
        // omonimo() looks for a person with the same tax code, and its result goes to the
        // confirmation before a second record is made. registra() repeats the search inside its
        // transaction and refuses a registered member of the same name outright.
        if (m_tipo == Tipo::Iscrizione)
            confermaNuovaAnagrafica(dialogo(), Domande::omonimo(db(), daScrivere.persona));
        m_cdMatr = Domande::registra(db(), daScrivere);
    }
    m_esito.cdMatr = m_cdMatr;
    // A notice after the save, not a check: the application stands whether or not the death is
    // marked in the record.
    if (m_tipo == Tipo::Cancellazione && m_motivo->codice() == u"DE"_s
        && !db().esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND "_s + sqlDeceduto(), m_cdMatr))
        dialogo().mostra(
            u"Va segnato «Deceduto» anche nella scheda: altrimenti, fino alla delibera, riceve quote e solleciti."_s,
            Icona::Avviso);
}
