/*
 * Lets the user browse, search, edit, delete and print the groups, and opens the windows that work
 * on the one selected. The base class drives list, detail and editing; it calls back into the
 * overrides and lambdas given here, which pass the database work on to Gruppi and Responsabili.
 * The record read, m_letto, and its key, chiave(), are the shared state: adatta() derives from
 * them and from the current mode what is enabled and shown. A search goes out to frmLGrup and
 * comes back as a group code.
 */
#include "core/documents.h"
#include "exchange/online/link/pending.h"
#include "prints/data/report_printing.h"
#include "protocol/service/requests.h"
#include "registers/common/people/record_commands.h"
#include "registers/other/archive_window.h"
#include "registers/other/groups/groups.h"
#include "registers/other/groups/heads.h"
#include "registers/other/groups/members.h"
#include "ui/lists.h"

// The work groups and commissions, and the way to their members, heads, meetings and documents.
class frmGrup : public FinestraArchivio
{
public:
    frmGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento anagrafica();
    Elemento sede();
    QWidget *comandi();
    QMenuBar *menu();

    Condizione elenco() const override { return Gruppi::elenco(); }
    // m_letto decides what saving means: empty inserts a new group, filled updates the one that
    // was read.
    int registra(const QVariantMap &valori) override { return Gruppi::salva(sessione(), m_letto, valori); }
    void primaDiMostrare() override;
    void aperto() override;
    void adatta() override;
    int trova(const QVariantMap &esempio) override;
    void controlla() const;
    void apri(const ComandoScheda &comando);
    void stampa(int gruppo);
    // Reads the category now chosen in the list, not the stored one, so it follows the user's
    // choice before anything is saved.
    bool conPadre() const { return m_categoria->codice().toInt() == Gruppi::sottocommissione; }

    CampoTesto *m_codice = conNome(u"FldCd_gruppo"_s, new CampoTesto(9));
    CampoLista *m_categoria = nuovaLista(db(), u"SELECT ds_descrizione, cd_codice FROM tb_gruppi ORDER BY rowid"_s);
    CampoLista *m_padre = new CampoLista;
    QLabel *m_responsabile = conNome(u"lblResponsabile"_s, new Scritta);
    QAction *m_stampaUno = azione(u"elenco"_s, u"&Gruppo selezionato"_s, [this] {
        // The check has to come before stampa(), for which key 0 means all the groups.
        esigi(chiave() != 0, u"Non è stato selezionato nessun gruppo!"_s);
        stampa(chiave());
    });
    QWidget *m_collegamenti = nullptr;
    QPushButton *m_documenti = nullptr;
};

static const Catalogo::Voce<frmGrup> voce(u"frmGrup", Area::Gruppi);

static std::vector<ColonnaGriglia> colonne()
{
    return {{u"ds_descrizione"_s, u"Denominazione"_s, 42},
            {u"ds_categoria"_s, u"Categoria"_s, 18},
            {u"dt_istituzione"_s, u"Data costituzione"_s, 0, Formato::Data},
            {u"dt_cessazione"_s, u"Data cessazione"_s, 0, Formato::Data},
            {u"ds_internet"_s, u"Email"_s, 28},
            {u"ds_indirizzo"_s, u"Indirizzo recapito"_s, 28},
            {u"cd_cap"_s, u"C.A.P."_s, 7},
            {u"ds_localita"_s, u"Località"_s, 20},
            {u"cd_provincia"_s, u"Prov."_s},
            {u"nr_telefono"_s, u"Telefono"_s, 14},
            {u"nr_fax"_s, u"Fax"_s, 14},
            {u"TxtSpedizione"_s, u"Spedizione"_s}};
}

frmGrup::frmGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraArchivio(sessione, apertura, padre,
                       {.classe = u"G"_s,
                        .conteggio = u"%1 gruppi trovati"_s,
                        .misura = {1080, 500},
                        .criteri = {u"cd_tipo"_s, u"ds_descrizione"_s, u"dt_istituzione"_s, u"dt_cessazione"_s,
                                    u"ds_indirizzo"_s, u"cd_cap"_s, u"ds_localita"_s, u"cd_provincia"_s,
                                    u"nr_telefono"_s, u"nr_fax"_s, u"ds_internet"_s, u"cd_gruppo_padre"_s}})
{
    setWindowTitle(sessione.collegio.nome + u" - Gruppi di lavoro"_s);
    // The lambdas run long after the constructor and capture just this, hence this->sessione() in
    // place of the parameter of the same name. Before a deletion ControllaSorvaneSoggetto() gets
    // its say on the group; Gruppi::elimina() then removes it together with its dependent rows.
    prepara({.area = Area::Gruppi,
             .comandi = {.inserisci = {u"ButNuovo"_s, u"&Nuovo"_s},
                         .modifica = {u"ButModifica"_s, u"&Modifica"_s},
                         .elimina = {u"ButCancella"_s, u"Canc&ella"_s},
                         .conferma = {u"ButConferma"_s, u"&Conferma"_s},
                         .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                         .uscita = {u"Uscita"_s, u"&Uscita!"_s}},
             .obbligatori = {{u"cd_tipo"_s, u"La Categoria è obbligatoria !"_s},
                             {u"ds_descrizione"_s, u" La denominazione del gruppo e' obbligatoria"_s}},
             .controlla = [this] { controlla(); },
             .primaDiEliminare = [this] { Sorvane::ControllaSorvaneSoggetto(this->sessione(), u"G"_s, chiave()); },
             .domandaElimina = u"Confermi la cancellazione del gruppo selezionato?"_s,
             .elimina = [this] { Gruppi::elimina(db(), chiave()); },
             .titoloElimina = u"CANCELLAZIONE GRUPPO"_s});
    m_elenco->impostaColonne(colonne());
    const Colonna dettaglio{anagrafica(), sede(), Spazio{}};
    // comandi() sets m_documenti too. adatta() dereferences both pointers, so they must be filled
    // before its first call.
    m_collegamenti = comandi();
    avvia(u"tabGruppi"_s, {{u"Elenco Gruppi", lista()}, {u"Dettaglio", Fila{dettaglio, m_collegamenti}}},
          {pulsanteTrova(u"ButRicerca"_s, u"&Ricerca"_s)});
    layout()->setMenuBar(menu());
    // The buttons are looked up by object name and used without a null test, so this must follow
    // prepara() and avvia(), and a button renamed there must be renamed here.
    for (const auto &[nome, aiuto] : {std::pair(u"ButNuovo"_s, u"Inserimento Nuovo Gruppo di Lavoro"_s),
                                      std::pair(u"ButRicerca"_s, u"Ricerca Gruppo di Lavoro"_s),
                                      std::pair(u"ButCancella"_s, u"Cancellazione Gruppo di Lavoro"_s)})
        findChild<QPushButton *>(nome)->setToolTip(aiuto);
}

Elemento frmGrup::anagrafica()
{
    // activated is emitted when the user picks an entry, not when code sets one, so showing a
    // record does not touch its parent.
    quando(m_categoria, &QComboBox::activated, [this] {
        // A category other than Gruppi::sottocommissione takes no parent. While searching, the
        // field is emptied so that it is no criterion; otherwise it goes to 0, the entry that
        // stands for no parent.
        if (!conPadre())
            cerca() ? m_padre->svuota() : m_padre->imposta(0);
        adatta();
    });
    // m_codice is placed here without being registered in m_campi, unlike the category and the
    // parent. The number is therefore no editable value of the record: adatta() shows it and
    // trova() reads it by hand.
    return Quadro{
        {{u"Categoria", m_campi.usa(u"cd_tipo"_s, m_categoria, u"CmbCategoria"_s)}, {u"Progressivo", m_codice}},
        {{u"Denominazione", maiuscolo(u"FldDs_descrizione", u"ds_descrizione")}},
        {{u"Data costituzione",
          data(u"FldDt_istituzione", u"dt_istituzione", u"La data di costituzione del gruppo non corretta"_s)},
         {u"Data cessazione",
          data(u"FldDt_cessazione", u"dt_cessazione", u"La data di cessazione del gruppo non è corretta"_s)}},
        {{u"Commissione padre", m_campi.usa(u"cd_gruppo_padre"_s, m_padre, u"cmbGruppoPadre"_s)}},
        {{u"Responsabile", m_responsabile}},
    };
}

Elemento frmGrup::sede()
{
    // These three are kept in variables because the warning beside the province takes all of them.
    CampoTesto *cap = cifre(u"FldCd_cap", u"cd_cap");
    CampoTesto *comune = maiuscolo(u"FldDs_localita", u"ds_localita");
    CampoTesto *prov = provincia(u"FldCd_provincia", u"cd_provincia");
    return Gruppo{u"Recapito sede", Quadro{
                                        {{u"Indirizzo", maiuscolo(u"FldDs_indirizzo", u"ds_indirizzo")}},
                                        {{u"C.A.P.", cap},
                                         {u"Località", comune},
                                         {u"Prov.", Fila{prov, avviso(u"pbUffWarning"_s, cap, comune, prov)}}},
                                        {{u"Telefono", testo(u"FldNr_Telefono", u"nr_telefono")},
                                         {u"Fax", testo(u"FldNr_fax", u"nr_fax")}},
                                        {{u"Email", testo(u"FldRec_Int", u"ds_internet")}},
                                        {{u"Spedizione", spedizione()}},
                                    }};
}

QWidget *frmGrup::comandi()
{
    // The rights to documents come from Area::Albo, not from the area of the groups, so a user may
    // edit a group and still be unable to change its documents.
    const RichiestaDocumenti documenti{.visualizza = sessione().utente.puo(Area::Albo, Aprire),
                                       .modifica = sessione().utente.puo(Area::Albo, Modificare)};
    QWidget *colonna =
        colonnaComandi(*this,
                       {{u"ButComponenti"_s, u"&Inserimento Nuovi Componenti"_s, u"frmComp"_s},
                        {u"cmdLista"_s, u"&Lista Componenti"_s, u"componenti"_s},
                        {u"cmdCambia"_s, u"Cam&bia Responsabile"_s, u"frmSelRespGrup"_s},
                        {u"ButStoricoResp"_s, u"S&torico dei Responsabili"_s, u"frmStoricoRespGrup"_s},
                        {u"ButRelazioni"_s, u"Rela&zioni/Calendario Gruppo di Lavoro"_s, u"frmRelazGrup"_s},
                        {u"cmdDocumenti"_s, u"&Documenti"_s, u"frmDocumenti"_s, {}, {}, documenti}},
                       [this](const ComandoScheda &comando) { apri(comando); });
    // These names, and the one looked up below, must match the button names in the list above,
    // since the result of findChild is used unchecked.
    for (const QString &nome : {u"ButComponenti"_s, u"cmdCambia"_s, u"cmdDocumenti"_s})
        m_maschera->comeModifica(colonna->findChild<QPushButton *>(nome));
    m_documenti = colonna->findChild<QPushButton *>(u"cmdDocumenti"_s);
    return colonna;
}

QMenuBar *frmGrup::menu()
{
    auto *barra = new QMenuBar(this);
    QMenu *stampe = conNome(u"stampa"_s, barra->addMenu(u"&Stampa"_s));
    // 0 asks preparaStampa() for all the groups.
    QAction *tutti = azione(u"elenco2"_s, u"&Tutti i gruppi"_s, [this] { stampa(0); });
    stampe->addActions({m_stampaUno, tutti});
    tutti->setEnabled(sessione().utente.puo(Area::Gruppi, Stampare));
    // Without the right to print the whole menu is off. m_stampaUno has the further condition of a
    // record being read, which adatta() applies.
    stampe->setEnabled(tutti->isEnabled());
    return barra;
}

void frmGrup::primaDiMostrare()
{
    // A parent must itself have no parent, stored as either NULL or 0, and must not have ceased by
    // today. With today at 10 March, a group ceasing on the 11th is still offered and one ceasing
    // on the 10th is not. The group being edited may appear here as well; Gruppi::salva() refuses
    // it as its own parent.
    riempiLista(m_padre, db(),
                u"SELECT ds_descrizione, cd_gruppo FROM gruppi WHERE COALESCE(cd_gruppo_padre, 0) = 0 "
                "AND (dt_cessazione IS NULL OR dt_cessazione > ?) ORDER BY ds_descrizione"_s,
                dialogo().oggi());
    // The blank first entry has code 0, the value that Gruppi::salva() stores for a group without
    // a parent.
    m_padre->insertItem(0, u" "_s, 0);
}

void frmGrup::aperto()
{
    // A record was read but its category matched no entry of the list, which is filled from
    // tb_gruppi.
    if (m_letto && !m_categoria->scelto())
        dialogo().mostra(u"Attenzione, categoria inesistente!"_s, Icona::Avviso);
}

void frmGrup::adatta()
{
    // The number can be typed as a search criterion and in no other mode. While searching it is
    // not overwritten, or what the user typed would be lost.
    m_codice->soloLettura(!cerca());
    if (!cerca())
        m_codice->imposta(m_letto ? QVariant(chiave()) : QVariant());
    // While occupata() holds, the parent can be chosen just for the category that has one.
    m_padre->setEnabled(!occupata() || conPadre());
    // This is the latest appointed among those who are still members, so it can differ from the
    // head named in the group's row, who signs the letters.
    m_responsabile->setText(Responsabili::ultimoTraIComponenti(db(), chiave()));
    // The commands work on a stored group, and apri() dereferences m_letto, so they wait for a
    // record to be read and for any operation under way to end.
    m_collegamenti->setEnabled(m_letto && !occupata());
    m_stampaUno->setEnabled(m_letto && sessione().utente.puo(Area::Gruppi, Stampare));
    const QString documenti = m_letto ? contaDocumenti(db(), chiave(), u"G"_s) : QString();
    m_documenti->setText(documenti.isEmpty() ? u"&Documenti"_s : u"&Documenti (%1)"_s.arg(documenti));
}

void frmGrup::controlla() const
{
    m_campi.campo(u"dt_istituzione"_s)->esigiLeggibile();
    esigiSpedizione();
    controllaEmail(u"ds_internet"_s, u"Email"_s);
}

int frmGrup::trova(const QVariantMap &esempio)
{
    Gruppi::Ricerca ricerca{esempio};
    // The number is not among the fields' values in esempio, so it is added under its column name.
    // Typing 12 adds the criterion cd_gruppo = 12 to the others.
    if (!m_codice->testo().isEmpty())
        ricerca.esempio[u"cd_gruppo"_s] = m_codice->testo();
    // frmLGrup hands back the group's code as cdMatr.
    return Catalogo::apri(sessione(), u"frmLGrup"_s, {.dati = ricerca}, this).cdMatr;
}

void frmGrup::apri(const ComandoScheda &comando)
{
    const Passaggio gruppo{.classe = u"G"_s, .cdMatr = chiave(), .nominativo = m_letto->testo(u"ds_descrizione")};
    // frmComp is opened for a new membership and takes the group as an Appartenenza; the other
    // windows get the group as class and key, completed by the command.
    Catalogo::apri(sessione(), comando.finestra,
                   comando.finestra == u"frmComp" ? Passaggio{.dati = Componenti::Appartenenza{chiave()}}
                                                  : comando.per(gruppo),
                   this);
    // The window just closed may have changed the head or the documents, so the record is read
    // again.
    m_maschera->ricarica();
}

void frmGrup::stampa(int gruppo)
{
    Report report = Stampe::apriReport(sessione(), u"stmgrp.rpt"_s);
    Gruppi::preparaStampa(sessione(), report, gruppo);
    Stampe::stampa(sessione(), report, u"Gruppi di lavoro"_s, true, this);
}
