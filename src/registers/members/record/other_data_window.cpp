/*
 * Shows the further data of a member in tabs and lets the user edit them. The constructor builds
 * the fields, which tie columns of ragioniere to widgets, and then starts m_maschera, which was
 * given the functions for loading, adapting, checking and saving. Fields that make sense only with
 * a certain box or list code are described in a table and followed during editing. The edition
 * decides which professional fields exist, so a dependency is hooked up only if its deciding field
 * was built. Saving goes through AltriDati, which can turn down a law-818 code that is already
 * taken.
 */
#include "core/editor.h"
#include "national/link/notices.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/status/law818.h"
#include "registers/members/record/other_data.h"
#include "registers/members/record/record.h"
#include "ui/lists.h"

namespace {

// A tick box: the column it is bound to and the text beside it.
struct Casella
{
    QString colonna;
    QString testo;
};

// The order decides the widget names, since caselle() counts them up as dati0, dati1 and so on. A
// new entry in the middle would rename the ones after it.
const Casella altreAbilitazioni[]{
    {u"fl_ct"_s, u"Consulente Tecnico (CTP)"_s},    {u"fl_attivita_ex"_s, u"Attività Professionale Esclusiva"_s},
    {u"fl_ctg"_s, u"Cons.Tec.del Giudice (CTU)"_s}, {u"fl_RuoloNazAss"_s, u"Ruolo Nazionale Periti Assicurativi"_s},
    {u"fl_acustica"_s, u"Tecnico in Acustica "_s},  {u"fl_criter"_s, u"Ispettore Impianti termici sistema Criter"_s},
};

// What only some professions have.
const std::pair<Casella, QString> dellaProfessione[]{
    {{u"fl_perito_tribunale"_s, u"Perito Tribunale"_s}, u"DORVALIS SOLVARIS LUMERADO CARVENTI GALDRONE"_s},
    {{u"fl_gestore_crisi"_s, u"Gestore Crisi OCC"_s}, u"DORVALIS"_s},
    {{u"collaud_opere"_s, u"Collaudo CA"_s}, u"SOLVARIS FALCORIN"_s},
    {{u"fl_prof_tempo_pieno"_s, u"Professore Ricercatore"_s}, u"SOLVARIS FALCORIN"_s},
    {{u"perito_penale"_s, u"Perito Penale"_s}, u"FALCORIN"_s},
};

// What can be filled in only while a box is ticked, or a list's code has this bit, and whether it is emptied else.
struct Dipendenza
{
    // The deciding field: a tick box, or a list whose code is read as bits.
    QString da;
    QStringList colonne;
    // True empties the dependent fields when the condition fails during editing; false only
    // disables them and keeps what they contain.
    bool svuota;
    // Tested with &, so a list code of 3 would satisfy the entries for bit 1 and bit 2, a code of
    // 2 only the latter.
    int bit = 1;
};

// Gives the columns of sections A to G: "legge46/90" and "_2" lead to legge46/90A_2 up to
// legge46/90G_2.
QStringList sezioni(const QString &legge, const QString &coda)
{
    QStringList colonne;
    for (const QChar lettera : u"ABCDEFG"_s)
        colonne << legge + lettera + coda;
    return colonne;
}

// One deciding field may have several entries: unticking 81/08 empties its dates but leaves the
// two roles as they are. A dependent column, however, belongs in one entry only, because
// seguiSpunte() goes through them in turn and the last one would win. m_dipendenze and the
// handlers made in segui() refer to these elements directly, so the array has to live as long as
// the program.
const Dipendenza dipendenze[]{
    {u"fl_certificatore_energetico"_s,
     {u"nr_certificatore_energetico"_s, u"dt_certificatore_energetico"_s, u"ds_reg_cert_energetico"_s},
     true},
    {u"fl_legge81/08"_s, {u"dt_abil_legge81/08"_s, u"dt_agg_legge81/08"_s}, true},
    {u"fl_legge81/08"_s, {u"fl_legge81/08_CS"_s, u"fl_legge81/08_RSPP"_s}, false},
    {u"legge46/90"_s, sezioni(u"legge46/90"_s, {}), false},
    {u"legge46/90_2"_s, sezioni(u"legge46/90"_s, u"_2"_s), false},
    {u"fl_revisore_conta"_s, {u"nr_iscr_rev"_s, u"dt_decreto_rev"_s, u"nr_gazzetta_rev"_s, u"dt_gazzetta_rev"_s}, true},
    {u"fl_psicoterapia"_s, {u"dt_annotazione"_s}, true, 1},
    {u"fl_psicoterapia"_s, {u"dt_annotazione_art35"_s}, true, 2},
};

} // namespace

// The further data of a member: titles, other registers, special qualifications, notes. Opened with his key.
class inforag : public Finestra
{
public:
    inforag(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    CampoLista *lista(const QString &colonna, const QString &nome, const QString &sql);
    CampoLista *lista(const QString &colonna, const QString &nome, const QStringList &testi);
    CampoTesto *testo(const QString &colonna, const QString &nome);
    CampoData *giorno(const QString &colonna, const QString &nome);
    CampoSpunta *spunta(const QString &colonna, const QString &nome, const QString &testo);
    Elemento albo(const QString &numero, int posto);
    Elemento altriDati();
    Elemento abilitazioni();
    Elemento prevenzioneIncendi();
    Elemento certificazione();
    Elemento sicurezza();
    Elemento impianti();
    Elemento caselle(std::span<const Casella> caselle);
    QVBoxLayout *datiProfessione();
    Elemento revisore();
    Elemento psicoterapia();
    QPushButton *corsi(int tipo);
    Elemento comandi();

    void carica();
    void segui(const Dipendenza &dipendenza);
    bool serve(const Dipendenza &dipendenza) const;
    void seguiSpunte();
    void calcola();
    void controllaData(CampoData *campo, bool ammettePrima);
    void controlla();
    void salva();

    // The record as carica() read it. The date checks and the proposal of a code work on this, not
    // on what is being typed, and salva() passes it on together with the changes.
    Record m_iscritto;
    // Declared before m_maschera, which is given its address; members are initialised in the order
    // of declaration.
    CampiTabella m_campi;
    // Fields of the same table that are only shown. They are not among those given to m_maschera,
    // and salva() does not collect changes from them.
    CampiTabella m_fissi;
    std::vector<const Dipendenza *> m_dipendenze; // of this profession's fields
    bool m_cambiato = false; // by the last save
    Maschera m_maschera;
};

// Windows are opened by such a name through Catalogo::apri, so the string has to stay as the
// callers write it.
static const Catalogo::Voce<inforag> voce(u"inforag", Area::Albo);

// The functions given to m_maschera capture this while the window is still under construction and
// reach for fields that do not exist yet. That is why avvia() is called only after the tabs are
// built and the dependencies hooked up.
inforag::inforag(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"ragioniere")),
      m_fissi(sessione.schema.tabella(u"ragioniere")),
      m_maschera(this, {
                           .area = Area::Albo,
                           .campi = {&m_campi},
                           .blocco = {u"ragioniere"_s, apertura.cdMatr},
                           .comandi = {.modifica = {u"cmdinserisci"_s, u"&Modifica"_s},
                                       .conferma = {u"cmdconferma"_s, u"&Conferma"_s},
                                       .uscita = {u"cmdesci"_s, u"&Esci"_s}},
                           .carica = [this] { carica(); },
                           .adatta = [this] { seguiSpunte(); },
                           .controlla = [this] { controlla(); },
                           .salva = [this] { salva(); },
                           .eseguita = u"Operazione correttamente eseguita!"_s,
                           .salvato =
                               [this] {
                                   // m_cambiato comes from salva(), so confirming without a change
                                   // sends no notice.
                                   if (m_cambiato)
                                       AlboUnico::notifica(this->sessione(), this, this->apertura().cdMatr,
                                                           {.completa = true});
                               },
                       })
{
    // A title given by the opener takes precedence over this one.
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Altri Dati"_s + sessione.edizione.del() + sessione.edizione.professione);
    QVBoxLayout *propri = datiProfessione();
    // Asked before addStretch(), because the stretch counts as an item and count() would no longer
    // be 0.
    const bool nessuno = propri->count() == 0;
    propri->addStretch();
    const Schede schede{
        {u"Altri Dati", altriDati()},
        {u"Abilitazioni", abilitazioni()},
        {u"Dati della professione", Fila{propri, Spazio{}}},
        {u"Note", m_campi.crea(u"ds_note"_s, u"txtnote"_s)->widget()},
    };
    const Colonna contenuto{schede, m_maschera.pulsanti({comandi()})};
    disponi(this, contenuto);
    // Position 2, counted from 0, is "Dati della professione". Whoever adds or moves a tab before
    // it in the list above must change this number too.
    if (nessuno)
        delete schede.linguette()->widget(2);
    // Comes after the tabs, since altriDati() creates these fields.
    m_fissi.soloLettura(true);
    // Tells which columns have a field in this edition. Without revisore(), for instance, there is
    // no fl_revisore_conta, and segui() would look for fields that were never made.
    const QVariantMap presenti = m_campi.valori();
    for (const Dipendenza &dipendenza : dipendenze) {
        if (presenti.contains(dipendenza.da))
            segui(dipendenza);
    }
    // The lines below read m_iscritto, which carica() fills, so the record has to be loaded by the
    // time this returns.
    m_maschera.avvia();
    const QString requisito = m_iscritto.testo(u"Requisiti818");
    // The record has a requirement but the field is empty after loading: the stored text has no
    // entry in the list. The message quotes it, since the field cannot show it.
    if (!requisito.isEmpty() && m_campi.campo(u"Requisiti818"_s)->valore().isNull())
        dialogo().mostra(u"Attenzione, requisito 818 non trovato ("_s + requisito + u')', Icona::Avviso);
}

// The first entry of each list is none.
CampoLista *inforag::lista(const QString &colonna, const QString &nome, const QString &sql)
{
    auto *nuova = m_campi.usa(colonna, new CampoLista, nome);
    // sql has to give two columns, the text and then the code, to fit the UNION. The queries
    // passed in leave out code 0 themselves, otherwise there would be two entries with it.
    riempiLista(nuova, db(), u"SELECT '', 0 UNION ALL "_s + sql);
    return nuova;
}

CampoLista *inforag::lista(const QString &colonna, const QString &nome, const QStringList &testi)
{
    auto *nuova = m_campi.usa(colonna, new CampoLista, nome);
    // These lists have no separate code: the text is also the value, and the empty entry has
    // neither.
    nuova->aggiungi({}, {});
    for (const QString &testo : testi)
        nuova->aggiungi(testo, testo);
    return nuova;
}

CampoTesto *inforag::testo(const QString &colonna, const QString &nome)
{
    return m_campi.crea<CampoTesto>(colonna, nome);
}

CampoData *inforag::giorno(const QString &colonna, const QString &nome)
{
    return m_campi.crea<CampoData>(colonna, nome);
}

CampoSpunta *inforag::spunta(const QString &colonna, const QString &nome, const QString &testo)
{
    return m_campi.usa(colonna, new CampoSpunta(testo), nome);
}

// Another register and his title there, which the register proposes.
Elemento inforag::albo(const QString &numero, int posto)
{
    // numero ends the column names and posto the widget names: albo("_attuale", 3) makes
    // cd_ordine_attuale and altrialbi3.
    CampoLista *albo = lista(u"cd_ordine"_s + numero, u"altrialbi"_s + QString::number(posto),
                             u"SELECT ds_albo, albo FROM altri_albi WHERE albo <> 0"_s);
    CampoTesto *titolo = testo(u"ds_ordine"_s + numero, u"desalbo"_s + QString::number(posto));
    // activated is sent only when the user picks an entry, not when the program sets one. Showing
    // a record therefore does not replace the stored title with the proposed one.
    quando(albo, &QComboBox::activated, [this, albo, titolo] {
        titolo->imposta(db().valore(u"SELECT ds_titolo FROM altri_albi WHERE albo = ?"_s, albo->codice()));
    });
    return Modulo{{u"Albo", albo}, {u"Titolo", titolo}};
}

// The two fields under "Ravi di Provenienza" come from m_fissi, unlike the others here, and so
// stay out of editing.
Elemento inforag::altriDati()
{
    const QString nazioni = u"SELECT ds_nazione, cd_nazione FROM tb_nazioni WHERE cd_nazione <> 0"_s;
    // Made ahead of the layout because it is used there twice, for its label and as the field
    // itself.
    CampoData *attoNotorio = giorno(u"dt_atto_notorio"_s, u"mskDataAttoNotorio"_s);
    attoNotorio->seErrato(u"Data Atto Notorio non valida !"_s);
    quandoLascia(attoNotorio, [attoNotorio] { attoNotorio->esigiLeggibile(); });
    return Fila{
        Colonna{
            Quadro{
                {{u"Tit. On.",
                  lista(u"cd_titolo"_s, u"titolon"_s, u"SELECT titolo, cd_titolo FROM titolo WHERE cd_titolo <> 0"_s)}},
                {{u"Profes. Prec.", testo(u"ds_attivita"_s, u"professioni"_s)}},
                {{u"Codice Nazionale", testo(u"codnaz"_s, u"mskCodNaz"_s)}},
                {{u"", Fila{spunta(u"atto_notorio"_s, u"chkAttoNotorio"_s, u"Atto Notorio"_s),
                            etichetta(u"in data"_s, attoNotorio), attoNotorio, Spazio{}}}},
                {{u"",
                  spunta(u"iscr_camera_arbitrale"_s, u"chkIscrCameraArbitrale"_s, u"Iscritto Camera Arbitrale"_s)}},
                {{u"", spunta(u"eureta"_s, u"chkEurEta"_s,
                              u"Iscritto EurEta - Associazione Europea Professioni Tecniche dell'Ingegneria"_s)}},
            },
            Gruppo{u"Prima Iscrizione",
                   Quadro{{{u"Data", giorno(u"dt_prima_iscrizione"_s, u"mskDataPrimaIscrizione"_s)},
                           {u"Prov.", testo(u"cd_sg_prov_prima_iscrizione"_s, u"mskProvPrimaIscrizione"_s)}}}},
            Gruppo{u"Note", Modulo{{u"Nota", lista(u"cd_commento1"_s, u"cnota"_s,
                                                   u"SELECT ds_nota, Nota FROM tab_note WHERE Nota <> 0"_s)},
                                   {u"Testo", testo(u"ds_commento1"_s, u"desnote"_s)}}},
            Spazio{},
        },
        Colonna{
            Gruppo{u"Altri Albi", Colonna{albo(u"1"_s, 0), albo(u"2"_s, 1), albo(u"3"_s, 2)}},
            Gruppo{u"Ravi di  appartenenza", albo(u"_attuale"_s, 3)},
            Gruppo{u"Internazionale",
                   Modulo{{u"Naz. di provenienza", lista(u"cd_nazio"_s, u"internazionale0"_s, nazioni)},
                          {u"Corrisp. di Studi Esteri", lista(u"cd_naz_di_corr"_s, u"internazionale1"_s, nazioni)},
                          {u"Corrisp. con Studi Esteri", lista(u"cd_naz_con_corr"_s, u"internazionale2"_s, nazioni)}}},
            Gruppo{u"Ravi di Provenienza", Quadro{{{u"Prov.", m_fissi.crea<CampoTesto>(u"cd_ordine"_s)},
                                                   {u"Data", m_fissi.crea<CampoData>(u"dt_ordine"_s)}}}},
            Spazio{},
        },
    };
}

Elemento inforag::abilitazioni()
{
    return Colonna{
        Fila{prevenzioneIncendi(),
             Colonna{certificazione(), Gruppo{u"Altre Abilitazioni", caselle(altreAbilitazioni)}}},
        Fila{sicurezza(), impianti()},
    };
}

Elemento inforag::prevenzioneIncendi()
{
    CampoTesto *codice = testo(u"legge818"_s, u"mskLegge818"_s);
    // AltriDati::salva looks for the code as it was typed, without upper(), whereas the search for
    // the next number converts to capitals first. With capitals only, both see the same text.
    codice->soloMaiuscole();
    CampoData *domanda = giorno(u"dt_domanda818"_s, u"mskDataDomanda818"_s);
    CampoData *delibera = giorno(u"dt_delibera818"_s, u"mskDataDelibera818"_s);
    CampoData *variazione = giorno(u"dt_modifica818"_s, u"mskDataModifica818"_s);
    // For these two a date that is too early only leads to a question, and the first registration
    // counts if there is one.
    for (CampoData *data : {domanda, delibera})
        quandoLascia(data, [this, data] { controllaData(data, true); });
    // For the last variation an early date is refused, and it is measured against the current
    // registration alone.
    quandoLascia(variazione, [this, variazione] { controllaData(variazione, false); });
    CampoSpunta *sospeso = spunta(u"fl_sosp818"_s, u"ChkSospeso818"_s, u"Sospeso"_s);
    sospeso->setToolTip(u"Sospensione per mancato aggiornamento"_s);
    CampoData *ripresa = giorno(u"dt_finesosp818"_s, u"mskDataFineSosp818"_s);
    ripresa->setToolTip(u"Data di ripristino abilitazione 818"_s);
    return Gruppo{u"Legge 818/84 - Prevenzione Incendi",
                  Modulo{{u"Codice", Fila{codice, m_maschera.inModifica(
                                                      pulsante(u"cmdCalcola"_s, u"Calcola"_s, [this] { calcola(); }))}},
                         {u"Requisiti", lista(u"Requisiti818"_s, u"cmbRequisiti818"_s, Elenchi::requisiti818())},
                         {u"Data Domanda", domanda},
                         {u"Data Delibera", delibera},
                         {u"Data Ultima Variazione", variazione},
                         {u"", sospeso},
                         {u"Data Fine Sospensione", ripresa},
                         {u"", Fila{corsi(1), Spazio{}}}}};
}

// The number, the date and the region hang on the tick box through dipendenze and are emptied when
// it is unticked during editing.
Elemento inforag::certificazione()
{
    return Gruppo{
        u"Certificazione Energetica",
        Colonna{
            Fila{spunta(u"fl_certificatore_energetico"_s, u"chkCe"_s, u"Certificatore Energetico - N° Iscrizione"_s),
                 m_campi.crea<CampoNumero>(u"nr_certificatore_energetico"_s, u"mskCeNumero"_s), Spazio{}},
            Quadro{{{u"Data abilitazione", giorno(u"dt_certificatore_energetico"_s, u"mskCeData"_s)},
                    {u"Regione", lista(u"ds_reg_cert_energetico"_s, u"cmbCeRegione"_s, Elenchi::regioni())}}}}};
}

// "Dlgs 81/08" governs the two dates and the two roles, though only the dates are emptied with it.
// The boxes for the earlier laws depend on nothing.
Elemento inforag::sicurezza()
{
    return Gruppo{
        u"Sicurezza sul Lavoro",
        Colonna{
            Fila{spunta(u"fl_legge81/08"_s, u"chkLegge8108"_s, u"Dlgs 81/08 "_s), Spazio{}, corsi(2)},
            Quadro{{{u"Data abilitazione", giorno(u"dt_abil_legge81/08"_s, u"mskLegge8108DataAbil"_s)},
                    {u"Data aggiornam.", giorno(u"dt_agg_legge81/08"_s, u"mskLegge8108DataAgg"_s)}}},
            spunta(u"fl_legge81/08_CS"_s, u"chkLegge8108CS"_s, u"Dlgs 81/08 - Coordinatore della Sicurezza"_s),
            spunta(u"fl_legge81/08_RSPP"_s, u"chkLegge8108RSPP"_s, u"Dlgs 81/08 - RSPP / ASPP"_s),
            Gruppo{u"Leggi precedenti",
                   Fila{spunta(u"legge626/94"_s, u"chkLegge62694"_s, u"Dlgs 626/94"_s),
                        spunta(u"legge494/96"_s, u"chkLegge49496"_s, u"Dlgs 494/96 -  Ore corso"_s),
                        m_campi.crea<CampoNumero>(u"orecorso"_s, u"mskOreCorso"_s), Spazio{}}},
        },
    };
}

Elemento inforag::impianti()
{
    // Called once for the columns without an ending and once for those that end in "_2"; coda goes
    // into the column names and the widget names alike.
    const auto legge = [this](const QString &coda, const QString &testoLegge) {
        auto *lettere = new QGridLayout;
        int posto = 0;
        for (const QString &colonna : sezioni(u"legge46/90"_s, coda)) {
            // "legge46/90" has 10 characters, so index 10 is the letter of the section, such as D
            // in legge46/90D_2. Another law name in sezioni() would need another index.
            const QChar lettera = colonna[10];
            // Four boxes to a row: section F is number 5 and goes to row 1, column 1, both counted
            // from 0.
            lettere->addWidget(spunta(colonna, u"chkLegge4690"_s + lettera + coda, u"Sezione "_s + lettera), posto / 4,
                               posto % 4);
            ++posto;
        }
        return Colonna{Fila{spunta(u"legge46/90"_s + coda, u"chkLegge4690"_s + coda, testoLegge), Spazio{},
                            etichetta(u"N.CCIAA"_s),
                            testo(u"legge46/90Numero"_s + coda, u"mskLegge4690Numero"_s + coda)},
                       lettere};
    };
    return Gruppo{u"Altre Leggi", Colonna{legge({}, u"DM 37/08 Verifiche Impianti (Legge 46/90)"_s),
                                          legge(u"_2"_s, u"DM 37/08 Impresa Esercente Attività Impiantistica"_s),
                                          spunta(u"legge40/2000"_s, u"chkLegge402000"_s,
                                                 u"Dlgs 40/00 - Consulente Trasporto Merci Pericolose"_s)}};
}

Elemento inforag::caselle(std::span<const Casella> caselle)
{
    auto *colonna = new QVBoxLayout;
    int posto = 0;
    for (const auto &[nome, testo] : caselle)
        colonna->addWidget(spunta(nome, u"dati"_s + QString::number(posto++), testo));
    return colonna;
}

// Empty where the profession has none.
QVBoxLayout *inforag::datiProfessione()
{
    // What is left out here has consequences in the constructor: an empty column removes the tab,
    // and a missing deciding field leaves its dependencies unhooked.
    const Edizione &edizione = sessione().edizione;
    auto *colonna = new QVBoxLayout;
    if (edizione.e({u"COLLEGIO", u"DORVALIS", u"KELVANTO", u"MERIDANT"}))
        colonna->addWidget(revisore().widget());
    for (const auto &[casella, edizioni] : dellaProfessione) {
        // Split into words first, so that a code which is merely part of a longer one does not
        // match.
        if (edizioni.split(u' ').contains(edizione.codice))
            colonna->addWidget(spunta(casella.colonna, {}, casella.testo));
    }
    if (edizione.e({u"ZORVANTE"}))
        colonna->addWidget(psicoterapia().widget());
    if (edizione.e({u"NEBROVA"})) {
        std::vector<VoceLista> categorie = Elenchi::vociCategorie(sessione());
        // This list is not made by lista(), so the empty choice has to be put in front by hand.
        categorie.insert(categorie.begin(), VoceLista());
        colonna->addWidget(
            Elemento(Modulo{{u"Categoria", m_campi.usa(u"cd_categoria"_s, nuovaLista(categorie))}}).widget());
    }
    return colonna;
}

// The four fields below the box are emptied when it is unticked during editing.
Elemento inforag::revisore()
{
    return Colonna{
        spunta(u"fl_revisore_conta"_s, {}, u"Revisore Legale"_s),
        Quadro{
            {{u"N. Iscrizione", testo(u"nr_iscr_rev"_s, {})}, {u"Data Decreto", giorno(u"dt_decreto_rev"_s, {})}},
            {{u"Gazzetta n.", testo(u"nr_gazzetta_rev"_s, {})}, {u"Data Gazzetta", giorno(u"dt_gazzetta_rev"_s, {})}}}};
}

// The code of the list is read as bits: bit 1 opens the annotation for art. 3, bit 2 the one for
// art. 35.
Elemento inforag::psicoterapia()
{
    return Modulo{
        {u"Attività Psicoterapeutica", m_campi.usa(u"fl_psicoterapia"_s, nuovaLista(Elenchi::psicoterapia()))},
        {u"Annotazione art. 3", giorno(u"dt_annotazione"_s, {})},
        {u"Annotazione art. 35", giorno(u"dt_annotazione_art35"_s, {})}};
}

// The refresher courses of one law.
QPushButton *inforag::corsi(int tipo)
{
    // tipo goes into the button's name and, as operazione, to the window: corsi(2) makes
    // cmdAttFreq2 and passes "2".
    return pulsante(u"cmdAttFreq"_s + QString::number(tipo), u"Corsi Agg."_s, u"frmAttFreqArch"_s, [this, tipo] {
        Catalogo::apri(sessione(), u"frmAttFreqArch"_s,
                       {.operazione = QString::number(tipo), .classe = u"C"_s, .cdMatr = apertura().cdMatr}, this);
    });
}

Elemento inforag::comandi()
{
    const auto apri = [this](const QString &nome, const QString &testo, const QString &finestra) {
        // finestra is captured by value, because the click comes after this call has returned and
        // the parameter is gone.
        return m_maschera.inVista(pulsante(nome, testo, finestra, [this, finestra] {
            Catalogo::apri(sessione(), finestra, {.classe = u"C"_s, .cdMatr = apertura().cdMatr}, this);
        }));
    };
    QPushButton *cancella = pulsante(u"cmdcancella"_s, u"Cance&lla"_s, [this] {
        // His roles stay, as when "Dlgs 81/08" alone is unticked.
        const QList<Campo *> ruoli{m_campi.campo(u"fl_legge81/08_CS"_s), m_campi.campo(u"fl_legge81/08_RSPP"_s)};
        // Emptying a box can set off the handlers from segui(). They do no harm to the two roles,
        // whose entry has svuota set to false, and the other fields they empty are due in this
        // loop anyway.
        for (Campo *campo : m_campi.tutti()) {
            if (!ruoli.contains(campo))
                campo->svuota();
        }
    });
    cancella->setToolTip(u"Svuota tutte le schede"_s);
    return Fila{m_maschera.inModifica(cancella), apri(u"cmdattivita"_s, u"&Attiv. Spec. Dich."_s, u"frmAttSpecDich"_s),
                apri(u"cmdProfessionali"_s, u"&Dati Profess.li"_s, u"frmDatiProf"_s)};
}

void inforag::carica()
{
    const auto iscritto = SchedaIscritto::leggi(db(), apertura().cdMatr);
    if (!iscritto)
        throw Errore(u"L'anagrafica è stata cancellata da un altro utente."_s);
    // Replaced at each loading, so the checks and the next proposal of a code start from the
    // record as it now stands.
    m_iscritto = *iscritto;
    m_campi.mostra(m_iscritto);
    m_fissi.mostra(m_iscritto);
}

void inforag::segui(const Dipendenza &dipendenza)
{
    // seguiSpunte() visits only what is entered here, and it looks up the columns without asking
    // whether they have a field.
    m_dipendenze.push_back(&dipendenza);
    const auto cambiata = [this, &dipendenza] {
        // Emptying is tied to editing. While a record is only being shown, a change of the
        // deciding field must not touch the values that depend on it.
        if (m_maschera.scrive() && dipendenza.svuota && !serve(dipendenza)) {
            for (const QString &colonna : dipendenza.colonne)
                m_campi.campo(colonna)->svuota();
        }
        seguiSpunte();
    };
    // currentIndexChanged, unlike activated, is also sent when the program changes the entry, so
    // the dependent fields follow after "Cancella" too. The same holds for toggled below. A
    // deciding field that is not a list is taken for a tick box.
    if (auto *lista = dynamic_cast<CampoLista *>(m_campi.campo(dipendenza.da)))
        quando(lista, &QComboBox::currentIndexChanged, cambiata);
    else
        quando(m_campi.campo<CampoSpunta>(dipendenza.da), &QCheckBox::toggled, cambiata);
}

bool inforag::serve(const Dipendenza &dipendenza) const
{
    // Any bit left over counts as true: code 2 with bit 2 gives 2, with bit 1 it gives 0. An empty
    // value reads as 0 and so opens nothing.
    return m_campi.valore(dipendenza.da).toInt() & dipendenza.bit;
}

void inforag::seguiSpunte()
{
    const bool inModifica = m_maschera.scrive();
    for (const Dipendenza *dipendenza : m_dipendenze) {
        // Outside editing the dependent fields are enabled whatever the box says; during editing
        // only those whose condition holds. Nothing is emptied here, so this can run as often as
        // needed.
        for (const QString &colonna : dipendenza->colonne)
            m_campi.campo(colonna)->widget()->setEnabled(serve(*dipendenza) || !inModifica);
    }
}

// A date before the registration is an error, or at least a question.
void inforag::controllaData(CampoData *campo, bool ammettePrima)
{
    const QDate iscrizione = m_iscritto.data(u"dt_iscrizione");
    const QDate prima = m_iscritto.data(u"dt_prima_iscrizione");
    // Take a member first registered twelve years before the current registration. A decision
    // dated seven years before the current one passes without a question, since the first
    // registration counts; a variation dated the same is refused.
    const QDate riferimento = ammettePrima && prima.isValid() ? prima : iscrizione;
    // A date equal to the reference passes. An invalid QDate sorts before the valid ones, so an
    // invalid reference objects to no valid date.
    if (campo->vuoto() || campo->data() >= riferimento)
        return;
    // Demands ammettePrima, so the question below is meant only for dates that may be early.
    esigi(ammettePrima, u"Data non congruente!"_s, campo, Icona::Nessuna, sessione().edizione.titoloEnte);
    proseguiSe(dialogo().conferma(u"Data non congruente con la data di iscrizione! Confermi?"_s), campo);
}

void inforag::calcola()
{
    auto *codice = m_campi.campo(u"legge818"_s);
    // An empty field is filled without a question, since || stops at the first true part. The new
    // code is only put into the field and reserves nothing in the database; if someone else saves
    // it first, AltriDati::salva notices.
    if (codice->valore().isNull() || dialogo().conferma(u"Il calcolo cancellera` il codice attuale. Continuo?"_s))
        codice->imposta(AltriDati::prossimoCodice818(sessione(), m_iscritto));
}

// Who has a law-818 code should have its article and the council's decision.
void inforag::controlla()
{
    // Without a code neither the requirement nor the decision is asked for.
    if (m_campi.valore(u"legge818"_s).isNull())
        return;
    // At most one question per attempt: if both are missing, only the requirement is mentioned.
    // The user may insist in either case; otherwise the column named last tells which field is
    // concerned.
    if (m_campi.valore(u"Requisiti818"_s).isNull())
        proseguiSe(dialogo().conferma(
                       u"I requisiti per l'abilitazione alla legge 818 sono obbligatori! Vuoi comunque confermare?"_s),
                   u"Requisiti818"_s);
    else if (m_campi.valore(u"dt_delibera818"_s).isNull())
        proseguiSe(
            dialogo().conferma(
                u"La data della delibera per l'abilitazione alla legge 818 e` obbligatoria! Vuoi comunque confermare?"_s),
            u"dt_delibera818"_s);
}

void inforag::salva()
{
    QVariantMap cambiati = m_campi.cambiati();
    Campo *codice = m_campi.campo(u"legge818"_s);
    // Asked for any code that is not empty, even one that has not changed. Today's date goes
    // straight into the changes and replaces a variation date typed by the user, while the field
    // itself is left as it is.
    if (!codice->valore().isNull() && confermaVariazione818(dialogo()))
        cambiati[u"dt_modifica818"_s] = dialogo().oggi();
    m_cambiato = m_maschera.cambiata();
    if (AltriDati::salva(sessione(), m_iscritto, cambiati))
        return;
    // The highest number is read again from the database, so the new proposal takes account of the
    // code that got in the way. It is only put into the field: the exception ends this attempt,
    // and the user has to confirm again to save it.
    codice->imposta(AltriDati::prossimoCodice818(sessione(), m_iscritto));
    throw Rifiuto(u"Il codice della legge 818 appartiene già a un altro iscritto: ne è stato calcolato uno nuovo."_s,
                  codice, Icona::Avviso);
}
