/*
 * Builds the window's controls, binds them to table columns and links them so that a change in one
 * updates others. The controls of a registration and of a cancellation are created in either mode,
 * and the set not in use is hidden. The constructor lays out the window first, then fills the
 * lists, then links the signals, because the later steps look up controls that the layout creates.
 * The links mostly end in adatta(), which works out afresh what is enabled.
 */
#include "registers/common/codes/code_lists.h"
#include "registers/common/procedures/application_parts.h"
#include "registers/trainee_procedures/applications/application_window.h"
#include "registers/trainees/trainee.h"

// The controls of domprat, and how they help one another.

using namespace PratichePrat;

void domprat::disponiFinestra()
{
    // Each field gets a column, by which its CampiTabella finds it again, and a control name.
    // obbligatori() goes by the control name, so icognome here must match icognome there.
    const Quadro nominativo{{{u"C&ognome", m_persona.crea<CampoTesto>(u"ds_cognome"_s, u"icognome"_s)},
                             {u"&Nome", m_persona.crea<CampoTesto>(u"ds_nome"_s, u"inome"_s)}}};
    const Gruppo persona{u"Informazioni anagrafiche", anagrafica()};
    const Elemento estremi = ModuloDomanda::estremi(m_dati);
    // Both groups share one widget, so a single setVisible() hides the whole registration part.
    QWidget *ingresso = Fila{iscrizione(), Gruppo{u"Allegati", allegati()}}.widget();
    auto *motivi =
        new CampoOpzioni({{u"Richiesta dell'iscritto"_s, u"RI"_s}, {u"Altro"_s, u"AL"_s}}, u"RI"_s, Qt::Horizontal);
    const Gruppo uscita{u"Motivo della Cancellazione", Fila{m_uscita.usa(u"cd_mot_evento"_s, motivi, u"motcanc"_s),
                                                            m_uscita.crea<CampoTesto>(u"ds_motivo"_s, u"motivo"_s)}};
    disponi(this,
            Colonna{Fila{nominativo, m_ricerca}, persona, estremi, ingresso, uscita, Spazio{}, m_maschera.pulsanti()});

    // Hidden, not left out: collega() and adatta() look up fields of m_ingresso and of m_uscita
    // whatever the kind of application, so both sets must exist.
    ingresso->setVisible(!m_cancellazione);
    uscita.riquadro()->setVisible(m_cancellazione);
    m_ricerca->setVisible(m_cancellazione && nuova());
    m_calcola->setVisible(!m_cancellazione);
    // The court stands among the personal data but belongs to m_ingresso, so hiding the
    // registration widget doesn't reach it.
    mostraRiga(m_ingresso.campo(u"tribunale"_s)->widget(), !m_cancellazione);
    m_dati.campo<CampoTesto>(u"nr_protocollo"_s)->setMaxLength(nuova() ? 10 : 15);
    m_persona.campo(u"dt_nascita"_s)->seErrato(u"Data non corretta!"_s);
}

Elemento domprat::anagrafica()
{
    const auto testo = [this](const QString &colonna, const QString &nome) {
        auto *campo = m_persona.crea<CampoTesto>(colonna, nome);
        campo->soloMaiuscole();
        return campo;
    };
    CampoLista *tribunale = nuovaLista(db(), u"SELECT ds_tribunale FROM (%1)"_s.arg(Elenchi::tribunali));
    return Quadro{
        {{u"Codice &fiscale", Fila{testo(u"cd_fiscale"_s, u"codfisc"_s), m_maschera.inModifica(m_calcola)}},
         {u"&Sesso", m_persona.usa(u"cd_sesso"_s, ModuloDomanda::listaSesso(), u"sesso"_s)},
         {u"Data di nascita", m_persona.crea<CampoData>(u"dt_nascita"_s, u"datanascita"_s)}},
        {{u"Luo&go di nascita", testo(u"ds_luogo_nascita"_s, u"cittanas"_s)},
         {u"Prov.", testo(u"cd_prov_nascita"_s, u"provnas"_s)},
         {u"Naz.", testo(u"cd_sta_nascita"_s, u"nazione"_s)}},
        {{u"Indiri&zzo", testo(u"ds_ind_res"_s, u"viares"_s)}, {u"C.A.P.", testo(u"cd_cap_res"_s, u"capres"_s)}},
        {{u"Luogo di residenza", testo(u"ds_com_res"_s, u"cittares"_s)},
         {u"Prov.", testo(u"cd_prov_res"_s, u"provres"_s)},
         {u"Tri&bunale", m_ingresso.usa(u"tribunale"_s, tribunale, u"ctribunale"_s)}},
    };
}

Elemento domprat::iscrizione()
{
    // The values are the strings 0 and 1. adatta() reads them with toBool(), where QVariant takes
    // the string 0 as false, and domanda() turns them into an integer for the row.
    auto *provenienza = new CampoOpzioni(
        {{u"Nuova Iscrizione"_s, u"0"_s}, {u"Proveniente da altro "_s + sessione().edizione.nomeRegistro(), u"1"_s}},
        u"0"_s, Qt::Horizontal);
    auto *collegio = m_ingresso.crea<CampoTesto>(u"cd_sg_prov_collegio"_s, u"txtcollegio"_s);
    collegio->soloMaiuscole();
    return Colonna{
        Gruppo{u"Iscrizione",
               Colonna{Fila{m_ingresso.usa(u"fl_prov"_s, provenienza, u"dato"_s), etichetta(u"Prov."_s, collegio),
                            collegio},
                       etichetta(u"&Titolo di studio conseguito presso:"_s, m_istituto),
                       Fila{m_ingresso.usa(u"titolo_studio"_s, m_istituto, u"cmbTitoloStudio"_s), m_cittaIstituto}}},
        Gruppo{u"Accesso diretto all'esame di abilitazione",
               Colonna{m_maschera.inModifica(m_diretto),
                       Modulo{{u"Re&quisito", m_ingresso.usa(u"cd_requisito"_s, m_requisito, u"cmbRequisiti"_s)}}}},
    };
}

Elemento domprat::allegati()
{
    // The number makes both the column and the control name: 4 gives cd_allegato4 and allegato4.
    // The map is sorted by key, so the boxes appear in numeric order; there is none for 1. Numbers
    // 0, 2 and 8 are those that invertiAutocertificati() flips when 6 is ticked, so they can't be
    // renumbered here alone.
    static const std::map<int, QString> documenti{{0, u"Certificato di Cittadinanza e Residenza"_s},
                                                  {2, u"Titolo di Studio"_s},
                                                  {3, u"Due foto formato tessera"_s},
                                                  {4, u"Ricevuta del versamento della tassa di iscrizione"_s},
                                                  {5, u"Dichiarazione inizio svolgimento pratica del professionista"_s},
                                                  {6, u"Autocertificazione Legge 15/68"_s},
                                                  {7, u"Informativa Privacy"_s},
                                                  {8, u"Certificato Generale Casellario Giudiziale"_s},
                                                  {9, u"Documento d' Identità"_s},
                                                  {10, u"Dichiarazione Conoscenza Norme"_s}};
    auto *colonna = new QVBoxLayout;
    colonna->setSpacing(0);
    for (const auto &[numero, testo] : documenti)
        colonna->addWidget(
            m_ingresso.usa(u"cd_allegato%1"_s.arg(numero), new CampoSpunta(testo), u"allegato%1"_s.arg(numero)));
    return colonna;
}

void domprat::preparaMenu()
{
    const auto ricarica = [this] { caricaListe(); };
    QMenuBar *barra = barraMenu(*this);
    ModuloDomanda::vociDestinazioni(*this, barra->addMenu(u"D&estinaz. notifiche autocertificazione"_s), ricarica);
    ModuloDomanda::voceTabella(*this, barra->addMenu(u"Requ&isiti"_s), {u"mnuRequisiti"_s, u"&Requisiti"_s},
                               u"frmRequisitiPrat"_s, ricarica);
}

void domprat::collega()
{
    // m_aiuto is still empty when it is handed over here. The button for the tax code and
    // controllaIscrizione() dereference it without a test, so this call must come before either
    // can run.
    ModuloDomanda::collega(*this, m_aiuto, m_persona, {u"cd_prov_nascita"_s, u"ds_com_res"_s, u"cd_prov_res"_s});
    m_uscita.campo<CampoTesto>(u"ds_motivo"_s)->soloMaiuscole();
    if (ModuloDomanda::nomiInMaiuscolo(sessione())) {
        m_persona.campo<CampoTesto>(u"ds_cognome"_s)->soloMaiuscole();
        m_persona.campo<CampoTesto>(u"ds_nome"_s)->soloMaiuscole();
    }

    // adatta() derives each state from the current values, so it can run after any change and as
    // often as needed.
    for (CampoOpzioni *scelta :
         {m_ingresso.campo<CampoOpzioni>(u"fl_prov"_s), m_uscita.campo<CampoOpzioni>(u"cd_mot_evento"_s)})
        quando(scelta, &CampoOpzioni::cambiata, [this] { adatta(); });
    for (CampoSpunta *spunta : {m_diretto, m_ingresso.campo<CampoSpunta>(u"cd_allegato6"_s)})
        quando(spunta, &CampoSpunta::toggled, [this] { adatta(); });
    // SalvaDomandaIscrizione() lets fl_prov win over this box, and adatta() disables the choice
    // while the box is ticked, so a leftover 1 would be filed as a transfer.
    quando(m_diretto, &CampoSpunta::toggled, [this](bool diretto) {
        if (diretto)
            m_ingresso.campo(u"fl_prov"_s)->imposta(u"0"_s);
    });
    quando(m_istituto, &CampoLista::currentIndexChanged, [this] {
        const QString citta =
            db().valore(u"SELECT citta FROM istituti WHERE istituto = ?"_s, m_istituto->codice()).toString();
        // An empty city leaves the label blank instead of showing a lone "di"; Roma gives "di
        // Roma".
        m_cittaIstituto->setText(citta.isEmpty() ? citta : u"di "_s + citta);
    });
}

void domprat::caricaListe()
{
    ModuloDomanda::caricaIstituti(m_istituto, db());
    // Refilling replaces the entries, so the chosen requirement is kept aside and set again
    // afterwards.
    const QVariant requisito = m_requisito->valore();
    riempiLista(m_requisito, Praticanti::requisiti(db()));
    m_requisito->imposta(requisito);
}
