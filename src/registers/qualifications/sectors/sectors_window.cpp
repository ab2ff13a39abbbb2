/*
 * A window over the sections and sectors of one member, with the exam data kept for each. The list
 * editor m_settori drives it through the callbacks that regole() hands over: mostra() fills what
 * is derived from the row, adatta() follows once the fields hold it. Additions, changes and
 * deletions go to the Settori functions by way of scrivi(), which compares the member's number
 * before and after. New rows take a path of their own, from the list of offered sectors through
 * aggiungi().
 */
#include "core/list_editor.h"
#include "core/setting_names.h"
#include "registers/common/people/registration_number.h"
#include "registers/qualifications/sectors/recognition.h"
#include "registers/qualifications/sectors/recognition_panel.h"
#include "registers/qualifications/sectors/sectors.h"
#include "registers/qualifications/titles/person_titles.h"
#include "registers/qualifications/titles/qualification.h"

// The sections and sectors of a member, each with the exam that admitted him. Opened with his key.
class frmSettore : public Finestra
{
public:
    frmSettore(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento appartenenza(const QString &parola);
    Elemento abilitazione();
    CampoLista *suggerita(const QString &colonna, const QString &nome, CampoLista *lista);
    CampoLista *sessioni() const;
    void mostra();
    void adatta();
    void aggiungi();
    qint64 salva(QVariantMap cambiati);
    void scrivi(const std::function<void()> &azione);

    // Members are built in the order of their declaration, and regole() reads this key while
    // m_settori is being built. The key has to stay above m_settori, and m_settori above the
    // fields that are made through it.
    const int m_cdMatr = apertura().cdMatr;
    MascheraElenco m_settori;
    CampoLista *m_offerti = conNome(u"cmb"_s, new CampoLista);
    CampoLista *m_tipo = conNome(u"cmbEsami"_s, nuovaLista(db(), Abilitazione::tipi));
    CampoTesto *m_sezione = conNome(u"txt0"_s, new CampoTesto(1));
    CampoTesto *m_settore = conNome(u"txt1"_s, new CampoTesto(1));
    CampoTesto *m_titolo = conNome(u"txt2"_s, new CampoTesto);
    CampoTesto *m_anno = conNome(u"txtAnno"_s, new CampoTesto(4));
    CampoLista *m_titoloStudio = m_settori.campi().usa(u"ProgressivoTS"_s, new CampoLista, u"cmbTitoloStudio"_s);
    CampoLista *m_sessione = suggerita(u"SessioneAbil"_s, u"cmbSessione"_s, sessioni());
    CampoNumero *m_numero = m_settori.campi().crea<CampoNumero>(u"NrSezioneBis"_s, u"txtNrIscrizioneBis"_s);
    CampoSpunta *m_vecchio = m_settori.campi().usa(u"fl_old_ordinamento"_s, new CampoSpunta(u"Vecchio Ordinamento"_s),
                                                   u"chkOldOrdinamento"_s);
    // Takes m_settori and m_sessione, so it has to be declared after both.
    PannelloRiconoscimento *m_riconoscimento = new PannelloRiconoscimento(*this, m_settori, m_sessione);
    // True in the CARVENTI edition for a member whose cd_abilitazione is that of a recognition.
    // The constructor sets it once; mostra() and adatta() rely on it.
    bool m_riconosciuto = false;
    qint64 m_mostrato = 0; // a row's faulty recognition is reported once, not at every reading
};

// The titles window opens this one by the name given here, so the two texts have to stay equal.
static const Catalogo::Voce<frmSettore> voce(u"frmSettore", Area::Libera);

frmSettore::frmSettore(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_settori(this, regole())
{
    const Edizione &edizione = sessione.edizione;
    const QString parola = edizione.e({u"DORVALIS"}) ? u"Sezioni"_s : u"Settori"_s;
    const bool conTipo = edizione.e({u"CARVENTI", u"NEBROVA"});
    setWindowTitle(conTipo ? u"Abilitazione alla professione"_s : parola);
    disponi(this, Colonna{Fila{appartenenza(parola), abilitazione()}, m_riconoscimento, m_settori.pulsanti()});

    const int tipo = Abilitazione::leggi(db(), u"C"_s, m_cdMatr).intero(u"cd_abilitazione");
    m_tipo->imposta(tipo);
    m_riconosciuto = edizione.e({u"CARVENTI"}) && tipo == Riconoscimento::tipoAbilitazione;
    m_riconoscimento->setVisible(m_riconosciuto);
    m_sessione->setEnabled(!m_riconosciuto);
    m_sessione->setMinimumContentsLength(m_riconosciuto ? 44 : 24); // that text is seen whole
    mostraRiga(m_tipo, conTipo);
    mostraRiga(m_settore, Settori::conSettore(edizione));
    mostraRiga(m_vecchio, sessione.impostazioni(Impostazioni::VecchioOrdinamentoSettori));
    // None of these five is a column to be edited: the type belongs to the member, the year
    // follows the date, and mostra() fills the other three.
    for (Campo *fisso : std::initializer_list<Campo *>{m_tipo, m_sezione, m_settore, m_titolo, m_anno})
        fisso->soloLettura(true);
    // Comes last, since mostra() and adatta() depend on m_riconosciuto and on which rows are
    // hidden.
    m_settori.avvia();
}

MascheraElenco::Regole frmSettore::regole()
{
    // This runs while m_settori is still being built, before the fields exist. It may use the
    // session and m_cdMatr directly, but the fields only inside the lambdas, which are called
    // later.
    const bool registri = Settori::sonoRegistri(sessione().edizione);
    // A key below 0, such as -12, belongs to Area::AlboPratiche, any other to Area::Albo. The
    // insert command stays empty because appartenenza() makes its own button for that.
    return {
        .area = m_cdMatr < 0 ? Area::AlboPratiche : Area::Albo,
        .tabella = Settori::tabella(sessione(), m_cdMatr),
        .blocco = TitoliPersona::blocco(u"C"_s, m_cdMatr),
        .griglia = u"lst"_s,
        .colonne = {{u"voce"_s, u"Descrizione"_s, 36}},
        .elenco = [this] { return Settori::elenco(sessione().edizione, m_cdMatr); },
        .comandi = {.inserisci = {},
                    .elimina = {u"cmdElimina"_s, u"&Elimina"_s},
                    .conferma = {u"cmdSalva"_s, u"&Salva"_s}},
        .domandaElimina = registri ? u"Confermi l'eliminazione dal registro?"_s : QString(),
        .mostra = [this] { mostra(); },
        .adatta = [this] { adatta(); },
        .salva = [this](const QVariantMap &cambiati) { return salva(cambiati); },
        .primaDiEliminare = [this] { Settori::esigiEliminabile(sessione(), *m_settori.corrente()); },
        .elimina = [this](const Record &settore) { scrivi([&] { Settori::elimina(sessione(), settore); }); },
    };
}

Elemento frmSettore::appartenenza(const QString &parola)
{
    const Condizione offerti = Settori::offerti(sessione().edizione);
    riempiLista(m_offerti, db(), offerti.testo, offerti.valori);
    // findData() gives -1 for a code that is not offered, and max() turns that into 0, the first
    // entry; a code found at position 3 stays 3.
    m_offerti->setCurrentIndex(std::max(0, m_offerti->findData(Settori::proposto(sessione(), m_cdMatr))));
    m_settori.griglia()->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Expanding); // the fields need the room
    m_settori.griglia()->setMinimumWidth(380);
    QPushButton *aggiunge = pulsante(u"cmdAdd"_s, u"A&ggiungi Settore"_s, [this] { aggiungi(); });
    // Has to follow the filling of m_offerti: with nothing chosen there, aggiungi() would have no
    // code to enter.
    aggiunge->setEnabled(m_settori.permesso() && m_offerti->scelto());
    return Colonna{Gruppo{parola + u" DPR 328"_s,
                          Colonna{m_settori.inVista(m_offerti), Fila{Spazio{}, m_settori.inVista(aggiunge)}}},
                   Gruppo{parola + u" di appartenenza"_s, m_settori.griglia()}};
}

Elemento frmSettore::abilitazione()
{
    CampiTabella &campi = m_settori.campi();
    auto *data = campi.crea<CampoData>(u"DataAbil"_s, u"txtData"_s);
    // The year is worked out again at each change of the text: a date in 2004 gives 2004, and text
    // that makes no valid date gives an empty year.
    quando(data, &QLineEdit::textChanged,
           [this](const QString &testo) { m_anno->setText(dataDaTesto(testo).toString(u"yyyy"_s)); });
    m_titoloStudio->setToolTip(u"Specificare il titolo di studio che ha permesso l'ammissione all'esame"_s);
    m_titoloStudio->setMinimumContentsLength(36);
    CampoLista *istituti = nuovaLista(db(), u"SELECT istituto FROM istituti"_s);
    // The client code changes the caption of the date alone; the column is DataAbil in both cases.
    return Gruppo{u"Abilitazione", Modulo{{u"Tipo di abilitazione", m_tipo},
                                          {u"Sezione", m_sezione},
                                          {u"Settore", m_settore},
                                          {u"Titolo", m_titolo},
                                          {u"&Titolo di Studio Ammissione Esame", m_titoloStudio},
                                          {sessione().collegio.codiceCliente == u"QZA-05" ? u"Esame/PPV" : u"&Data",
                                           Fila{data, etichetta(u"Anno"_s, m_anno), m_anno, Spazio{}}},
                                          {u"&Voto esame", campi.crea<CampoTesto>(u"VotoAbil"_s, u"txt7"_s)},
                                          {u"&Luogo", campi.crea<CampoTesto>(u"LuogoAbil"_s, u"txt4"_s)},
                                          {u"Sessi&one esame", m_sessione},
                                          {u"&Istituto", suggerita(u"IstitutoAbil"_s, u"cmbIstituto"_s, istituti)},
                                          {u"Data is&crizione", campi.crea<CampoData>(u"DataIscr"_s, u"txtDataIscr"_s)},
                                          {u"&Nr. Iscrizione", m_numero},
                                          {u"", m_vecchio}}};
}

// Takes any text that fits the column.
CampoLista *frmSettore::suggerita(const QString &colonna, const QString &nome, CampoLista *lista)
{
    // A QComboBox has no lineEdit() until it can be edited, so this has to come before the limit
    // is set.
    lista->ancheAltro();
    // The limit is the column's size in Settori_Rag. The name has to be one that the schema knows,
    // as the result is used at once.
    lista->lineEdit()->setMaxLength(sessione().schema.colonna(u"Settori_Rag", colonna)->dimensione);
    return m_settori.campi().usa(colonna, lista, nome);
}

// Setting 1 offers "Prima" and "Seconda", setting 2 the numbered names. Any other value finds
// nothing in the hash and leaves the blank entry alone; a session can still be typed, since
// suggerita() opens the list to other text.
CampoLista *frmSettore::sessioni() const
{
    static const QHash<int, QStringList> nomi{{1, {u"Prima"_s, u"Seconda"_s}},
                                              {2, {u"1° Sessione"_s, u"2° Sessione"_s}}};
    auto *lista = new CampoLista;
    lista->addItem({});
    lista->addItems(nomi.value(sessione().impostazioni(Impostazioni::SessioneAbilitazioneTipo)));
    return lista;
}

void frmSettore::mostra()
{
    const auto &settore = m_settori.corrente();
    // There may be no row, as for a member without sectors: the texts are then empty, the title is
    // null and the number's row is hidden.
    const auto testo = [&](QStringView colonna) { return settore ? settore->testo(colonna) : QString(); };
    riempiLista(m_titoloStudio, db(), Settori::titoli, m_cdMatr);
    m_sezione->imposta(testo(u"Sezione"));
    m_settore->imposta(testo(u"Settore"));
    m_titolo->imposta(settore ? m_settori.griglia()->corrente()->valore(u"Titolo") : QVariant());
    // adatta() asks whether this field is hidden, so that has to be settled here first.
    mostraRiga(m_numero, settore && Settori::delSecondoRegistro(sessione(), *settore));
    if (m_riconosciuto)
        m_riconoscimento->mostra(testo(u"SessioneAbil"));
}

// Here the fields show the new row already: the message stands over what it speaks of.
void frmSettore::adatta()
{
    // A stored 0 is shown as a blank. isHidden() tells whether the field itself was hidden, while
    // isVisible() would also be false as long as the window is not on screen.
    if (!m_numero->isHidden() && m_numero->text() == u"0")
        m_numero->clear();
    const auto &settore = m_settori.corrente();
    // exchange() stores the new row and returns the one before: for rows 7, 7, 9 it gives 0, 7, 7,
    // so the check below runs at the first 7 and at 9. The tests before it end the condition
    // early, and m_mostrato then keeps its value.
    if (!m_riconosciuto || !settore || std::exchange(m_mostrato, settore->lungo(u"riga")) == settore->lungo(u"riga"))
        return;
    if (!Riconoscimento::leggi(settore->testo(u"SessioneAbil")))
        dialogo().mostra(
            u"Attenzione, titolo di riconoscimento ministeriale non inserito o non formattato correttamente!"_s,
            Icona::Errore);
}

void frmSettore::aggiungi()
{
    const QString codice = m_offerti->codice().toString();
    std::optional<QDate> iscrizione;
    // All questions come before scrivi(), so a refusal or a cancelled answer ends the work with
    // nothing written. The day is asked for whenever this returns true, the confirmation only
    // where sections are registers.
    if (Settori::controllaNuovo(sessione(), m_cdMatr, codice)) {
        proseguiSe(!Settori::sonoRegistri(sessione().edizione)
                   || dialogo().conferma(u"Confermi l'iscrizione al nuovo Ravi?"_s));
        iscrizione = dialogo().chiediData(u"Inserisci la data di iscrizione:"_s);
        proseguiSe(iscrizione.has_value());
    }
    scrivi([&] {
        const qint64 riga = Settori::aggiungi(sessione(), m_cdMatr, codice, iscrizione.value_or(QDate()));
        // The new row is not in the grid until it is read again, so vaiA() has to come second.
        // Both stand inside scrivi() so that its message appears over the new row.
        m_settori.ricarica();
        m_settori.griglia()->vaiA(u"riga", riga);
    });
}

qint64 frmSettore::salva(QVariantMap cambiati)
{
    // A choice without a number becomes 0, the number of "Non Specificato" in Settori::titoli and
    // also what a sector gets when its title is deleted.
    if (cambiati.contains(u"ProgressivoTS"_s))
        cambiati[u"ProgressivoTS"_s] = m_titoloStudio->codice().toInt();
    scrivi([&] { Settori::salva(sessione(), *m_settori.corrente(), cambiati); });
    return m_settori.corrente()->lungo(u"riga");
}

// With his section a member's number may change.
void frmSettore::scrivi(const std::function<void()> &azione)
{
    // Read from the database at each call, a null counting as 0. With 120 before and 45 after, the
    // message gives the new number; equal numbers pass in silence. If azione() throws, the second
    // reading and the message are skipped.
    const auto numero = [this] {
        return db().valore(u"SELECT nr_sezione FROM ragioniere WHERE cd_matr = ?"_s, m_cdMatr).toInt();
    };
    const int prima = numero();
    azione();
    if (numero() != prima)
        dialogo().mostra(u"Con la sezione è cambiato il numero di iscrizione: ora è %1."_s.arg(
                             NumeroIscrizione::testo(sessione(), u"C", m_cdMatr)),
                         Icona::Informazione);
}
