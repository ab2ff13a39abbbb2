/*
 * Shows the address book as a table and a card, to search, enter, change, delete, count and
 * export. m_elenco holds the search that is on view; CaricaCorrispondenti sets it from the fields,
 * and reloading and export read it rather than the fields. m_righe runs the editing and calls back
 * through the rules: controlla to check, salva to write, adatta to fit buttons and tabs. Opened
 * with a proposed correspondent, the window starts in insertion, closes once he is saved and
 * returns him through m_esito.
 */
#include "core/list_editor.h"
#include "core/setting_names.h"
#include "protocol/directory/correspondents/correspondents.h"
#include "protocol/directory/list_and_card.h"
#include "protocol/service/pickers.h"
#include "registers/common/people/tax_code.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

using Corrispondenti::Elenco;

// The protocol's address book. With a NuovoCorrispondente it only serves to enter that one.
class frmProtCorrispondenti : public Finestra
{
public:
    frmProtCorrispondenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    MascheraElenco::Regole regole();
    Elemento tabella();
    Elemento scheda();
    Elemento copie();
    QMenuBar *creaMenu();
    void AggiungiCorrispondente(const QVariantMap &proposti);
    void CaricaCorrispondenti(Elenco::Vista vista);
    void statistica();
    void esporta();
    void adatta();
    void controlla();
    void controllaNuovoNome();
    qint64 salva(const QVariantMap &valori);
    void salvato();

    // Stands above m_righe because members are built in the order of declaration, and regole(),
    // called to build m_righe, already reads m_vek for the columns.
    const bool m_vek = sessione().collegio.codiceCliente == u"VEK";
    const bool m_daSolo = sessione().edizione.e({u"PROTOCOLLO"});
    const bool flIns = !apertura().dati.vuoti();
    // Id of the last one inserted here, 0 until then. Changes to existing rows leave it alone, so
    // salvato and puoChiudere can tell an insertion by it.
    int IDIns = 0;
    Elenco m_elenco;
    MascheraElenco m_righe;
    ElencoEScheda m_schede;
    CampoTesto *m_cerca = conNome(u"txtRicerca"_s, new CampoTesto);
    CampoSpunta *m_cessati = conNome(u"chkCessati"_s, new CampoSpunta(u"Visualizza cessati"_s));
    QMenu *m_strumenti = nullptr;
    QList<QPushButton *> m_copie;
};

static const Catalogo::Voce<frmProtCorrispondenti> voce(u"frmProtCorrispondenti", Area::Protocollo);

namespace {

std::vector<ColonnaGriglia> colonne(bool vek, bool statistica)
{
    std::vector<ColonnaGriglia> tutte{{u"denominazione"_s, u"Denominazione"_s, vek ? 90 : 38},
                                      {u"attenzione"_s, u"C.A."_s, 14, Formato::Testo, vek},
                                      {u"citta"_s, u"Città"_s, 20},
                                      {u"indirizzo"_s, u"Indirizzo"_s, 26},
                                      {u"cap"_s, u"CAP"_s, 6},
                                      {u"provincia"_s, u"Prov."_s},
                                      {u"nazione"_s, u"Nazione"_s, 10},
                                      {u"telefono"_s, u"Telefono"_s, 14},
                                      {u"fax"_s, u"Fax"_s, 14},
                                      {u"cd_fiscale"_s, u"Codice Fiscale"_s, 20},
                                      {u"cd_partita_iva"_s, u"Partita IVA"_s, 13},
                                      {u"e-mail"_s, u"E-mail"_s, 24},
                                      {u"pec"_s, u"PEC"_s, 24},
                                      {u"dt_cessazione"_s, u"Cessazione"_s, 12, Formato::Data}};
    // The names are the aliases of the statistics query, so these columns can be filled only in
    // the two views that join it.
    if (statistica)
        tutte.insert(tutte.end(), {{u"TotProt"_s, u"Tot. Prot."_s, 0, Formato::Numero},
                                   {u"MinDtProtocollo"_s, u"Data Prot. Iniziale"_s, 0, Formato::Data},
                                   {u"MaxDtProtocollo"_s, u"Data Ultimo Prot."_s, 0, Formato::Data}});
    return tutte;
}

} // namespace

frmProtCorrispondenti::frmProtCorrispondenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_righe(this, regole())
{
    setWindowTitle(u"Elenco Corrispondenti"_s);
    disponi(this, Colonna{m_schede.crea(Schede{{u"Tabella", tabella()}, {u"Scheda", scheda()}}),
                          m_righe.pulsanti({copie()})});
    // adatta uses m_strumenti, so the menu has to be there before avvia sets the mask going.
    layout()->setMenuBar(creaMenu());
    m_righe.griglia()->setMinimumHeight(400);
    m_righe.avvia();
    m_cerca->setFocus();
    if (flIns)
        AggiungiCorrispondente(apertura.dati.come<Protocollo::NuovoCorrispondente>().valori);
}

MascheraElenco::Regole frmProtCorrispondenti::regole()
{
    return {
        .area = Area::Protocollo,
        .tabella = Corrispondenti::tabella(),
        .obbligatori = {{u"denominazione"_s, u"Inserire la denominazione."_s}},
        .senzaVirgolette = true,
        .griglia = u"grdCorrispondenti"_s,
        .colonne = colonne(m_vek, false),
        .elenco = [this] { return m_elenco.istruzione(sessione()); },
        .domandaElimina = u"Cancellare il corrispondente selezionato?"_s,
        .scelta = [this] { m_schede.allaScheda(); },
        .adatta = [this] { adatta(); },
        .controlla = [this] { controlla(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .salvato = [this] { salvato(); },
        .primaDiEliminare = [this] { Corrispondenti::esigiNonMovimentato(db(), m_righe.corrente()->intero(u"id")); },
        .elimina =
            [this](const Record &letto) {
                Corrispondenti::elimina(db(), letto);
                // The list goes back to everyone with totals. Both views have the same columns, so
                // the grid need not be rebuilt.
                if (m_elenco.vista == Elenco::NonMovimentati)
                    m_elenco.vista = Elenco::Statistica;
            },
    };
}

Elemento frmProtCorrispondenti::tabella()
{
    // A search or a click on the switch for ended ones returns to the plain view, so the totals
    // have to be asked for again.
    const auto cerca = [this] { CaricaCorrispondenti(Elenco::Semplice); };
    quando(m_cerca, &QLineEdit::returnPressed, cerca);
    quando(m_cessati, &QCheckBox::toggled, cerca);
    return Colonna{Fila{etichetta(u"&Denominazione"_s, m_cerca), m_cerca,
                        pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, cerca), m_cessati, Spazio{}},
                   m_righe.elenco()};
}

Elemento frmProtCorrispondenti::scheda()
{
    // Each field is created under its column name, and AggiungiCorrispondente looks it up by that
    // name, so a proposed column must have its field on this card.
    const auto testo = [this](QStringView colonna) { return m_righe.campi().crea<CampoTesto>(colonna.toString()); };
    auto *cessazione = m_righe.campi().crea<CampoData>(u"dt_cessazione"_s);
    cessazione->seErrato(u"La data di cessazione non è inserita correttamente!"_s);
    return Colonna{Quadro{{{u"Denom.", testo(u"denominazione")}},
                          {{u"C.A.", testo(u"attenzione")}},
                          {{u"Indirizzo", testo(u"indirizzo")}},
                          {{u"Cap", testo(u"cap")}, {u"Città", testo(u"citta")}},
                          {{u"Prov.", testo(u"provincia")}, {u"Nazione", testo(u"nazione")}},
                          {{u"Telefono", testo(u"telefono")}, {u"Fax", testo(u"fax")}},
                          {{u"E-mail", testo(u"e-mail")}, {u"PEC", testo(u"pec")}},
                          {{u"Sito Web", testo(u"ds_sitoweb")}},
                          {{u"C.F.", testo(u"cd_fiscale")}, {u"Partita IVA", testo(u"cd_partita_iva")}},
                          {{u"Data cessazione", cessazione}}},
                   Spazio{}};
}

Elemento frmProtCorrispondenti::copie()
{
    auto *fila = new QHBoxLayout;
    if (m_daSolo)
        return fila;
    const QList<std::pair<QString, QString>> archivi{
        {u"G"_s, u"Agg. Gruppi"_s}, {u"A"_s, u"Agg. St.Ass."_s}, {u"E"_s, u"Agg. Enti"_s}, {u"S"_s, u"Agg. Esterni"_s}};
    for (const auto &archivio : archivi) {
        // classe is captured as a copy, since archivio refers into a local list that is gone by
        // the time of the click.
        m_copie << pulsante(u"cmdAggiungi"_s + archivio.first, archivio.second, [this, classe = archivio.first] {
            Catalogo::apri(sessione(), u"frmProtAggGruppiStAss"_s, {.classe = classe}, this);
            CaricaCorrispondenti(Elenco::Semplice);
        });
        fila->addWidget(m_copie.back());
    }
    return fila;
}

QMenuBar *frmProtCorrispondenti::creaMenu()
{
    auto *barra = new QMenuBar(this);
    m_strumenti = barra->addMenu(u"&Strumenti"_s);
    m_strumenti->addActions(
        {azione(u"mnuStatistica"_s, u"Statistca protocolli corrispondenti"_s, [this] { statistica(); }),
         azione(u"mnuNonMovimentati"_s, u"&Visualizza corrispondenti non movimentati"_s,
                [this] { CaricaCorrispondenti(Elenco::NonMovimentati); }),
         azione(u"mnuEsporta"_s, u"&Esporta elenco in Excel"_s, [this] { esporta(); })});
    return barra;
}

void frmProtCorrispondenti::AggiungiCorrispondente(const QVariantMap &proposti)
{
    esigi(m_righe.permesso(), u"Mancano i diritti per inserire un corrispondente."_s);
    m_righe.inserisci();
    for (const auto &[colonna, valore] : proposti.asKeyValueRange())
        m_righe.campi().campo(colonna)->imposta(valore);
}

void frmProtCorrispondenti::CaricaCorrispondenti(Elenco::Vista vista)
{
    const Clessidra attesa;
    m_elenco = {m_cerca->testo(), m_cessati->isChecked(), vista};
    Griglia *griglia = m_righe.griglia();
    // The old rows go before the columns change and the new ones come after, so the grid does not
    // hold rows of one view under the columns of another.
    griglia->modello()->svuota();
    griglia->impostaColonne(colonne(m_vek, vista != Elenco::Semplice));
    m_righe.ricarica();
    m_schede.linguette()->setCurrentIndex(0);
}

void frmProtCorrispondenti::statistica()
{
    // Asked only when coming from the plain view; in the other two the totals are already in the
    // grid.
    proseguiSe(m_elenco.vista != Elenco::Semplice
               || dialogo().conferma(u"La statistica calcola il totale dei protocolli (Entrata/Uscita/Interno) e le "
                                     "date di riferimento per ogni corrispondente.\n"
                                     "Le informazioni saranno aggiunte in coda all'elenco. Continuo?"_s));
    CaricaCorrispondenti(Elenco::Statistica);
}

void frmProtCorrispondenti::esporta()
{
    const QString percorso = fileDaSalvare(dialogo(), u"Apri cartella di esportazione"_s, u"Corrispondenti.xls"_s);
    proseguiSe(dialogo().conferma(u"Confermi l'esportazione dei corrispondenti in elenco?"_s));
    // Runs the query of m_elenco again instead of reading the grid. Text typed into the search box
    // but not yet searched for has no effect on the sheet.
    m_elenco.foglio(sessione()).scrivi(percorso);
    dialogo().mostra(u"Esportazione terminata correttamente (%1)"_s.arg(percorso));
}

void frmProtCorrispondenti::adatta()
{
    m_schede.segui(m_righe);
    // The order of these names must be that of the enum: Semplice is 0, Statistica 1,
    // NonMovimentati 2.
    m_schede.linguette()->setTabText(
        0, QStringList{u"Tabella"_s, u"Statistica"_s, u"Non movimentati"_s}.at(m_elenco.vista));
    m_strumenti->setEnabled(!m_righe.scrive());
    for (QPushButton *copia : std::as_const(m_copie))
        copia->setEnabled(m_righe.permesso() && !m_righe.scrive());

    const bool importati = m_daSolo && m_vek; // they come from the accounting database
    findChild<QPushButton *>(u"cmdInserisce"_s)->setVisible(!importati);
    // Changing is offered only in the plain view; from the statistics the user has to search again
    // first.
    findChild<QPushButton *>(u"cmdModifica"_s)->setVisible(!importati && m_elenco.vista == Elenco::Semplice);
    // Where insertion and change are hidden, these two appear only while the mask is writing.
    for (const QString &nome : {u"cmdConferma"_s, u"cmdAnnulla"_s})
        findChild<QPushButton *>(nome)->setVisible(!importati || m_righe.scrive());
}

void frmProtCorrispondenti::controlla()
{
    const auto scritto = [this](const QString &colonna) { return m_righe.campi().valore(colonna).toString(); };
    // A new person is compared with those in the book, and each match costs one question; a single
    // No ends the saving. For an existing one only a changed name matters here, and blanks around
    // the stored name do not count as a change.
    if (m_righe.inserisce()) {
        QVariantMap nuovo;
        for (const QString &colonna : {u"denominazione"_s, u"cd_fiscale"_s, u"cd_partita_iva"_s})
            nuovo[colonna] = scritto(colonna);
        for (const auto &[colonna, domanda] : Corrispondenti::doppioni(db(), nuovo))
            proseguiSe(dialogo().conferma(domanda), colonna);
    } else if (scritto(u"denominazione"_s) != m_righe.corrente()->testo(u"denominazione").trimmed()) {
        controllaNuovoNome();
    }
    const auto codice = [&](const QString &colonna, const QString &domanda) {
        // The question comes only when the code fails the check, which is made in upper case; both
        // fields go through the same function. A code that fails can still be saved if the user
        // insists.
        proseguiSe(CodiceFiscale::valido(scritto(colonna).toUpper()) || dialogo().conferma(domanda), colonna);
    };
    codice(u"cd_fiscale"_s, u"Il codice fiscale è errato, continuo?"_s);
    codice(u"cd_partita_iva"_s, u"La partita IVA è errata, continuo?"_s);
}

// The entries that name him would all show the new name.
void frmProtCorrispondenti::controllaNuovoNome()
{
    // An empty text means that nothing names him, and the name may change freely. Otherwise the
    // same text tells the user where the person is used.
    const QString usi = Corrispondenti::usi(db(), m_righe.corrente()->intero(u"id"));
    if (usi.isEmpty())
        return;
    // A setting other than 0 forbids the change outright, without a question. At 0 the user
    // decides.
    const bool vietato = sessione().impostazioni(Impostazioni::ProtocolloInformatico) != 0;
    if (!vietato
        && dialogo().conferma(u"Attenzione, Corrispondente movimentato, confermi la modifica?\n"_s + usi, {},
                              Icona::Avviso))
        return;
    m_righe.annulla();
    // The change has been withdrawn in both cases. If the user said no himself, proseguiSe ends
    // the saving here; if the setting forbade it, control goes on to the refusal below, which
    // gives the reason.
    proseguiSe(vietato);
    throw Rifiuto(u"Attenzione, modifica della denominazione Corrispondente non consentita perchè è movimentato:\n"_s
                  + usi);
}

qint64 frmProtCorrispondenti::salva(const QVariantMap &valori)
{
    if (!m_righe.inserisce()) {
        m_righe.tabella().modifica(db(), *m_righe.corrente(), valori);
        return m_righe.corrente()->lungo(u"riga");
    }
    const qint64 riga = m_righe.tabella().aggiungi(db(), valori);
    // The card has no field for the id, so it is read back from the stored row.
    IDIns = m_righe.tabella().leggi(db(), riga)->intero(u"id");
    m_cerca->clear(); // the last search need not find him
    // Clearing the box alone would not do: the list's query takes its text from m_elenco.
    m_elenco.testo.clear();
    m_esito.riga = IDIns;
    if (flIns)
        m_esito.dati = Protocollo::CorrispondenteScelto{
            {u"C"_s, IDIns}, valori[u"denominazione"_s].toString(), valori[u"attenzione"_s].toString()};
    return riga;
}

void frmProtCorrispondenti::salvato()
{
    // An ordinary visit stays open for further work; only a window opened to enter a person
    // closes, and only after an insertion.
    if (flIns && IDIns > 0)
        close();
}

// Who asked for a new correspondent gets no other change for an answer.
bool frmProtCorrispondenti::puoChiudere()
{
    if (flIns)
        m_esito.confermato = IDIns > 0;
    return Finestra::puoChiudere();
}
