/*
 * Shows the external persons as a list and an editable detail page on top of FinestraArchivio,
 * whose virtual methods it overrides. The constructor sets the rules, builds the panels whose
 * boxes go into m_campi by column, and starts the window last. For a save, controlla examines the
 * boxes, registra passes the values with m_letto to Esterni::salva, and registrato may carry the
 * office on to the trainees. A search goes through trova to frmlsimp, and the key it brings is
 * either returned to this window or handed to the one that asked. m_letto is the person that was
 * read, empty when there is none.
 */
#include "core/operations.h"
#include "registers/common/people/record_commands.h"
#include "registers/common/people/tax_code.h"
#include "registers/other/archive_window.h"
#include "registers/other/export_file.h"
#include "registers/other/external/external_persons.h"
#include "ui/lists.h"

// The external persons. For whom another window picks there, it hands back the key.
class frmSimp : public FinestraArchivio
{
public:
    frmSimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento anagrafica();
    Elemento professione();
    Elemento indirizzo(const QString &titolo, const QString &sigla, const QString &nomeAvviso);
    Elemento recapiti();
    QWidget *comandi();

    Condizione elenco() const override { return Esterni::elenco(); }
    int registra(const QVariantMap &valori) override { return Esterni::salva(db(), m_letto, valori); }
    void registrato(bool nuovo) override;
    void adatta() override;
    int trova(const QVariantMap &esempio) override;
    void controlla();
    void controllaCorrispondenza() const;
    void apri(const ComandoScheda &comando);
    QString scritto(const QString &colonna) const { return m_campi.valore(colonna).toString(); }

    CampoTesto *m_codice = conNome(u"FldCd_matr"_s, new CampoTesto(8));
    QLabel *m_altriRecapiti = conNome(u"lab"_s, new Scritta(u"L'Esterno possiede altri recapiti"_s));
    QWidget *m_collegamenti = nullptr;
};

static const Catalogo::Voce<frmSimp> voce(u"frmSimp", Area::Esterni);

namespace {

// The operations in which another window waits for a person. The list serves twice: the
// constructor passes it as senzaModifiche, and trova hands the found key straight over when the
// operation is one of these.
const QStringList perAltri{Operazioni::SceltaComponente, Operazioni::SceltaSocio, Operazioni::SceltaSupervisoreEsterno};

// Nine digits with leading zeros; 0 when it is empty.
class CampoIscrizione : public CampoTesto
{
public:
    CampoIscrizione() : CampoTesto(9) { accetta(u"\\d*"_s); }
    // Nine digits reach 999999999 at most, which still fits an int.
    QVariant valore() const override { return testo().toInt(); }
    void imposta(const QVariant &numero) override
    {
        // 42 is shown as 000000042. Only null leaves the box empty; a stored 0 appears as nine
        // zeros.
        setText(numero.isNull() ? QString() : numero.toString().rightJustified(9, u'0'));
    }
};

// The columns of the home ("Ab") or the office ("St"), spelt as the table spells them.
QString colonnaDi(const QString &inizio, const QString &sigla)
{
    // For the home, cd_provincia gives cd_provincia_ab and nr_fax gives nr_fax_ab, while cd_cap
    // gives cd_cap_Ab. The office keeps its capital throughout, as in nr_fax_St. Search criteria
    // and detail boxes both take their names from here, so the two stay in step.
    const bool minuscola = sigla == u"Ab" && (inizio == u"cd_provincia" || inizio.startsWith(u"nr_"));
    return inizio + u'_' + (minuscola ? sigla.toLower() : sigla);
}

// The columns a search may use: seven of the person, then six for each of the two addresses, 19 in
// all. Birth data, PEC and enrolment are not among them.
QStringList criteri()
{
    QStringList colonne{u"ds_cognome"_s, u"ds_nome"_s, u"cd_titolo"_s,  u"ds_ente"_s,
                        u"cd_fiscale"_s, u"cd_iva"_s,  u"ds_internet"_s};
    for (const QString &inizio :
         {u"ds_indirizzo"_s, u"cd_cap"_s, u"ds_localita"_s, u"cd_provincia"_s, u"nr_telefono"_s, u"nr_fax"_s})
        colonne << colonnaDi(inizio, u"Ab"_s) << colonnaDi(inizio, u"St"_s);
    return colonne;
}

std::vector<ColonnaGriglia> colonne()
{
    return {{u"ds_cognome"_s, u"Cognome"_s, 18},
            {u"ds_nome"_s, u"Nome"_s, 16},
            {u"cd_fiscale"_s, u"Codice Fiscale"_s, 22},
            {u"ds_ente"_s, u"Ente"_s, 26},
            {u"professionista"_s, u"Professionista"_s},
            {u"ds_internet"_s, u"Email"_s, 28},
            {u"ds_legalmail"_s, u"PEC"_s, 28},
            {u"ds_indirizzo_Ab"_s, u"Indirizzo Abitazione"_s, 28},
            {u"cd_cap_Ab"_s, u"C.A.P."_s, 7},
            {u"ds_localita_Ab"_s, u"Località"_s, 20},
            {u"cd_provincia_ab"_s, u"Prov"_s},
            {u"nr_telefono_ab"_s, u"Telefono"_s, 14},
            {u"nr_fax_ab"_s, u"Fax"_s, 14},
            {u"ds_indirizzo_St"_s, u"Indirizzo Studio"_s, 28},
            {u"cd_cap_St"_s, u"C.A.P."_s, 7},
            {u"ds_localita_St"_s, u"Località"_s, 20},
            {u"cd_provincia_St"_s, u"Prov."_s},
            {u"nr_telefono_St"_s, u"Telefono"_s, 14},
            {u"nr_fax_St"_s, u"Fax"_s, 14},
            {u"TxtSpedizione"_s, u"Spedizione"_s},
            {u"cd_iva"_s, u"Partita IVA"_s, 13},
            {u"ds_note"_s, u"Note"_s, 30}};
}

} // namespace

frmSimp::frmSimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraArchivio(sessione, apertura, padre,
                       {.classe = u"S"_s,
                        .conteggio = u"%1 esterni trovati"_s,
                        .misura = {1240, 660},
                        .perScegliere = perAltri + QStringList{u"OC"_s, u"GE"_s},
                        .senzaModifiche = perAltri,
                        .criteri = criteri()})
{
    setWindowTitle(sessione.collegio.nome + u" - Esterni"_s);
    // Inside the lambdas this->sessione() names the method; a plain sessione would mean the
    // constructor's parameter, which they do not capture. chiave() is read when a lambda runs, so
    // it concerns the person in hand at that moment.
    prepara({.area = Area::Esterni,
             .comandi = {.inserisci = {u"cmdNuovo"_s, u"&Nuovo"_s},
                         .elimina = {u"cmdElimina"_s, u"&Elimina"_s},
                         .uscita = {u"cmdEsci"_s, u"&Uscita!"_s}},
             .obbligatori = {{u"ds_cognome"_s, u"Il cognome è obbligatorio !"_s},
                             {u"ds_nome"_s, u"Il nome è obbligatorio !"_s}},
             .controlla = [this] { controlla(); },
             .primaDiEliminare = [this] { Esterni::esigiEliminabile(this->sessione(), chiave()); },
             .domandaElimina = u"Confermi la cancellazione dell'Esterno?"_s,
             .elimina = [this] { Esterni::elimina(this->sessione(), chiave()); },
             .titoloElimina = u"CANCELLAZIONE ESTERNO"_s});
    m_elenco->impostaColonne(colonne());
    const Colonna dettaglio{
        anagrafica(),
        Fila{indirizzo(u"Abitazione"_s, u"Ab"_s, u"pbResWarning"_s),
             indirizzo(u"Studio"_s, u"St"_s, u"pbUffWarning"_s)},
        recapiti(),
        professione(),
        Modulo{{u"Note", m_campi.crea<CampoMemo>(u"ds_note"_s, u"txtNote"_s)}},
    };
    // The box exists only once the panels above have been built, so its size is set after them.
    // Ignored makes the layout disregard the memo's preferred height and give it what is left, and
    // the minimum keeps about two lines of text visible.
    m_campi.campo<CampoMemo>(u"ds_note"_s)->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    m_campi.campo<CampoMemo>(u"ds_note"_s)->setMinimumHeight(2 * fontMetrics().height() + 12);
    // Filled before avvia, because adatta uses the pointer without testing it.
    m_collegamenti = comandi();
    avvia(u"tabEsterni"_s, {{u"Elenco Esterni", lista()}, {u"Dettaglio", Fila{dettaglio, m_collegamenti}}},
          {pulsanteTrova(u"cmdRicerca"_s, u"&Trova"_s)});

    // This export takes the whole archive, whatever a search has found; the one in frmlsimp is
    // limited to the persons listed there.
    auto *barra = new QMenuBar(this);
    barra->addMenu(u"&Strumenti"_s)->addAction(azione(u"mnuEsportaExcel"_s, u"Esporta in formato &Excel"_s, [this] {
        AltriRegistri::esportaDaMenu(dialogo(), u"Esterni.xls"_s,
                                     [this](const QString &percorso) { Esterni::esportaTutti(db(), percorso); });
    }));
    layout()->setMenuBar(barra);
}

Elemento frmSimp::anagrafica()
{
    // The code has a box but no entry in m_campi, so it is not one of the edited columns; adatta
    // fills it from the key.
    m_codice->soloLettura(true);
    CampoTesto *sesso = maiuscolo(u"sesso", u"cd_sesso");
    // Empty, F and M pass. Anything else is wiped before the refusal is thrown, so that the box is
    // acceptable the next time it is left.
    quandoLascia(sesso, [sesso] {
        if (QStringList{QString(), u"F"_s, u"M"_s}.contains(sesso->testo()))
            return;
        sesso->clear();
        throw Rifiuto(u"Sesso : valori ammessi F oppure M"_s, sesso);
    });
    CampoLista *titoli = nuovaLista(db(), u"SELECT titolo, cd_titolo FROM titolo ORDER BY rowid"_s);
    return Quadro{
        {{u"Cognome", maiuscolo(u"FldDs_cognome", u"ds_cognome")},
         {u"Nome", maiuscolo(u"FldDs_nome", u"ds_nome")},
         {u"Titolo", m_campi.usa(u"cd_titolo"_s, titoli, u"CmbTitolo"_s)},
         {u"Codice", m_codice}},
        {{u"Ente", maiuscolo(u"FldDs_ente", u"ds_ente")},
         {u"Cod. Fisc.", maiuscolo(u"FldCd_fiscale", u"cd_fiscale")},
         {u"P.IVA", cifre(u"FldCd_iva", u"cd_iva")},
         {u"Sesso", sesso}},
        {{u"Luogo di nascita", maiuscolo(u"FldLuogoNascita", u"ds_luogo_nascita")},
         {u"Nazione", maiuscolo(u"FldStaNascita", u"cd_sta_nascita")},
         {u"Data di nascita", data(u"FldDt_nascita", u"dt_nascita", u"Data Nascita non corretta"_s)},
         {u"Prov.", maiuscolo(u"FldProvNascita", u"cd_sg_prov_nascita")}},
    };
}

// Builds the same group for either address. With "Ab" the postcode box is called FldCd_capAb and
// edits cd_cap_Ab, while the province box is called FldCd_provinciaAb and edits cd_provincia_ab.
// The notice gets the postcode, town and province boxes themselves, which is why they are created
// before the layout.
Elemento frmSimp::indirizzo(const QString &titolo, const QString &sigla, const QString &nomeAvviso)
{
    CampoTesto *cap = cifre(QString(u"FldCd_cap"_s + sigla), colonnaDi(u"cd_cap"_s, sigla));
    CampoTesto *comune = maiuscolo(QString(u"FldDs_comune"_s + sigla), colonnaDi(u"ds_localita"_s, sigla));
    CampoTesto *prov = provincia(QString(u"FldCd_provincia"_s + sigla), colonnaDi(u"cd_provincia"_s, sigla));
    return Gruppo{
        titolo,
        Modulo{{u"Indirizzo", maiuscolo(QString(u"FldDs_indirizzo"_s + sigla), colonnaDi(u"ds_indirizzo"_s, sigla))},
               {u"C.A.P.", Fila{cap, etichetta(u"Località"_s, comune), comune, etichetta(u"Prov."_s, prov), prov,
                                avviso(nomeAvviso, cap, comune, prov)}},
               {u"Telefono",
                Fila{testo(QString(u"FldNr_telefono"_s + sigla), colonnaDi(u"nr_telefono"_s, sigla)),
                     etichetta(u"Fax"_s), testo(QString(u"FldNr_fax"_s + sigla), colonnaDi(u"nr_fax"_s, sigla))}}}};
}

Elemento frmSimp::recapiti()
{
    // The codes are compared as text in controllaCorrispondenza: "1" makes the home address
    // compulsory, "2" the office, and "0", the default, neither.
    auto *dove = new CampoOpzioni(
        {{u"Non impostato"_s, u"0"_s}, {u"Presso l'abitazione"_s, u"1"_s}, {u"Presso lo studio"_s, u"2"_s}}, u"0"_s,
        Qt::Horizontal);
    return Quadro{
        {{u"Email", testo(u"FldRec_Int", u"ds_internet")}, {u"Pec", testo(u"FldDs_legalmail", u"ds_legalmail")}},
        {{u"Corrispondenza", m_campi.usa(u"fl_recapito_pr"_s, dove, u"Corri"_s)}, {u"Spedizione", spedizione()}},
        {{u"", m_altriRecapiti}},
    };
}

Elemento frmSimp::professione()
{
    CampoLista *albi = nuovaLista(db(), u"SELECT ds_albo, albo FROM altri_albi WHERE albo <> 0 ORDER BY rowid"_s);
    albi->insertItem(0, QString()); // so that a choice can be taken back
    CampoTesto *descrizione = testo(u"desalbo", u"ds_albo");
    // Qt sends activated only when the user chooses an entry, not when code sets one. Showing a
    // person therefore leaves his stored description alone, and only a new choice of register
    // replaces it with the register's own text.
    quando(albi, &QComboBox::activated, [this, albi, descrizione] {
        descrizione->imposta(db().valore(u"SELECT ds_titolo FROM altri_albi WHERE albo = ?"_s, albi->codice()));
    });
    CampoTesto *ordine = testo(u"ds_ordine", u"ds_ordine");
    ordine->setToolTip(u"Inserire la descrizione dell'Ordine se diversa dalla provincia"_s);
    return Gruppo{
        u"Professione",
        Quadro{
            {{u"",
              m_campi.usa(u"fl_professionista"_s, new CampoSpunta(u"Professionista"_s), u"FldFl_professionista"_s)},
             {u"Ravi di appartenenza", m_campi.usa(u"cd_albo"_s, albi, u"altrialbi"_s)},
             {u"Descrizione", descrizione}},
            {{u"Num. Iscrizione", m_campi.usa(u"nr_iscrizione"_s, new CampoIscrizione, u"FldNr_iscrizione"_s)},
             {u"Provincia", provincia(u"FldProv_iscrizione", u"prov_iscrizione")},
             {u"Ordine", ordine}},
            {{u"Data iscrizione", data(u"FldDt_iscrizione", u"dt_iscrizione", u"Data Iscrizione non corretta"_s)},
             {u"Data abilitazione", data(u"FldDtAbil", u"dt_abil", u"Data Abilitazione non corretta"_s)}},
        }};
}

QWidget *frmSimp::comandi()
{
    std::vector<ComandoScheda> tutti{{u"cmdAltriRecapiti"_s, u"Altri &recapiti"_s, u"frmrecap"_s},
                                     {u"cmdAssociati"_s, u"Studi Ass&ociati"_s, u"frmLAsso"_s},
                                     {u"cmdGruppi"_s, u"&Gruppi"_s, u"frmLGrup"_s}};
    // Only the MERIDANT edition gets the button for trainees.
    if (sessione().edizione.e({u"MERIDANT"}))
        tutti.push_back({u"cmdPraticanti"_s, u"&Praticanti"_s, u"frm13"_s});
    QWidget *colonna = colonnaComandi(*this, tutti, [this](const ComandoScheda &comando) { apri(comando); });
    const QHash<QString, QString> aiuti{{u"cmdAssociati"_s, u"Studi Associati di cui fa parte l'esterno"_s},
                                        {u"cmdGruppi"_s, u"Gruppi di cui fa parte l'esterno"_s},
                                        {u"cmdPraticanti"_s, u"Praticanti presso questo professionista"_s}};
    // A button without an entry in aiuti, such as cmdAltriRecapiti, gets an empty string and so
    // shows no tip.
    for (QPushButton *comando : colonna->findChildren<QPushButton *>())
        comando->setToolTip(aiuti.value(comando->objectName()));
    return colonna;
}

// Opens the window named by the command for the person in hand, passing his key and the name as it
// stands in the boxes.
void frmSimp::apri(const ComandoScheda &comando)
{
    const QString nominativo = scritto(u"ds_cognome"_s) + u' ' + scritto(u"ds_nome"_s);
    Catalogo::apri(sessione(), comando.finestra, {.classe = u"S"_s, .cdMatr = chiave(), .nominativo = nominativo},
                   this);
    // The window just closed may have changed what is shown here, for instance whether other
    // addresses exist. The commands are hidden while the window is occupied, so the reload does
    // not meet an edit in progress.
    m_maschera->ricarica();
}

// Fits the code, the side commands and the notice to the person in hand. Without one the code is
// emptied and the rest hidden; m_letto is tested first, so haAltriRecapiti is not asked about a
// person who is not there.
void frmSimp::adatta()
{
    m_codice->imposta(m_letto ? QVariant(chiave()) : QVariant());
    m_collegamenti->setVisible(m_letto && !occupata());
    m_altriRecapiti->setVisible(m_letto && Esterni::haAltriRecapiti(db(), chiave()));
}

// Runs the checks before a save, from the tax code to the e-mail addresses. A wrong tax code only
// brings up a warning and the checks go on, whereas a requirement that is not met stops the save
// and points to the column concerned.
void frmSimp::controlla()
{
    if (!CodiceFiscale::valido(scritto(u"cd_fiscale"_s)))
        dialogo().mostra(u"Attenzione, il codice fiscale non è corretto!"_s, Icona::Avviso);
    esigi(!scritto(u"cd_titolo"_s).isEmpty(), u"Titolo non presente in tabella !"_s, u"cd_titolo"_s);
    controllaCorrispondenza();
    esigiSpedizione();
    // Dispatch "0" needs an electronic address, and either one will do: the joined text is empty
    // only when both Email and PEC are.
    esigi(scritto(u"fl_spedizione"_s) != u"0" || !(scritto(u"ds_internet"_s) + scritto(u"ds_legalmail"_s)).isEmpty(),
          u"Non è stato inserito nessun indirizzo di posta elettronica!"_s, u"ds_internet"_s, Icona::Informazione,
          u"ATTENZIONE!"_s);
    for (const QString &giorno : {u"dt_nascita"_s, u"dt_iscrizione"_s, u"dt_abil"_s})
        m_campi.campo(giorno)->esigiLeggibile();
    controllaEmail(u"ds_internet"_s, u"Email"_s);
    controllaEmail(u"ds_legalmail"_s, u"PEC"_s);
}

// Mail can be directed only to an address that has at least street and town. Postcode and province
// are not required here, and with "0" nothing is.
void frmSimp::controllaCorrispondenza() const
{
    const auto indicato = [this](const QString &colonna, const QString &seManca) {
        esigi(!scritto(colonna).isEmpty(), seManca, colonna);
    };
    const QString dove = scritto(u"fl_recapito_pr"_s);
    if (dove == u"1") {
        indicato(u"ds_indirizzo_Ab"_s, u"L'indirizzo dell'abitazione non e' indicato!"_s);
        indicato(u"ds_localita_Ab"_s, u"Il comune dell'abitazione non e' indicato!"_s);
    } else if (dove == u"2") {
        indicato(u"ds_indirizzo_St"_s, u"L'indirizzo dello studio non e' indicato!"_s);
        indicato(u"ds_localita_St"_s, u"Il comune dello studio non e' indicato!"_s);
    }
}

void frmSimp::registrato(bool nuovo)
{
    // The question comes last, so it is put only for an existing person whose trainees would
    // follow the change. A new person is passed over, and a refusal leaves the trainees' copies as
    // they are.
    if (nuovo || !m_letto || !Esterni::seguePraticanti(sessione(), chiave())
        || !dialogo().conferma(u"Vuoi aggiornare l'indirizzo sui praticanti iscritti presso il professionista?"_s))
        return;
    Esterni::copiaStudio(sessione(), *m_letto);
    dialogo().mostra(u"Modifiche apportate correttamente ai praticanti!"_s, Icona::Informazione,
                     sessione().edizione.professionisti);
}

// Returns the key for this window to show. When the window was opened to pick somebody, the key
// goes to the opener through consegna instead, and 0 is returned because nothing remains to be
// shown here.
int frmSimp::trova(const QVariantMap &esempio)
{
    // The choice of an external supervisor is the one case that narrows the search to
    // professionals.
    const Esterni::Ricerca ricerca{esempio, apertura().operazione == Operazioni::SceltaSupervisoreEsterno};
    const Passaggio esito = Catalogo::apri(sessione(), u"frmlsimp"_s, {.dati = ricerca}, this);
    const bool trovati = !esito.dati.vuoti(); // a list that declines hands nothing back
    if (!trovati || !perAltri.contains(apertura().operazione))
        return esito.cdMatr;
    consegna(esito.cdMatr);
    return 0;
}
