/*
 * Collects the options for the two exports in one window and starts the one that the year calls
 * for. The remembered options fill the fields once at opening; at each export the fields are read
 * back into a fresh Opzioni, so they hold nearly all the state. Signals keep the window
 * consistent: the year decides which groups are visible, the tick boxes and the type which fields
 * are enabled, and the mode what the list below it offers. Reading a receipt either prepares a
 * replacement communication or closes the export.
 */
#include "core/window.h"
#include "national/tax_registry/export_runs.h"
#include "national/tax_registry/pension_fund.h"
#include "national/tax_registry/practice.h"
#include "national/tax_registry/receipt.h"
#include "ui/enter_key.h"
#include "ui/fields.h"

#include <QListWidget>
#include <QMenuBar>
#include <QSpinBox>

using namespace AnagrafeTributaria;

// The yearly communication to the tax registry, and its receipt.
class frmVarAnagTrib : public Finestra
{
public:
    frmVarAnagTrib(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento competenza();
    Elemento registri();
    Elemento scelte();
    Elemento invio();
    QMenuBar *menu();
    void collega();
    void mostra(const Opzioni &opzioni);
    void ImpostaOpzioniAnno();
    void adatta();
    void modoScelto();
    Opzioni opzioni() const;
    void esporta();
    void leggiRicevuta();
    void importaDaCassa();
    bool conComunicazione() const { return m_anno->value() >= primoAnnoComunicazione; }
    QString manuale() const
    {
        return Cartelle::cerca(sessione().cartelle.database, u"ManualeAnagrafeTributaria2022.pdf"_s);
    }

    // The special section that this office can offer, fixed while the window lives. The tick box
    // only says whether it is wanted, and opzioni() turns that into this value or Nessuna.
    const SezioneSpeciale m_sezioneOfferta;
    // Whether the remembered options had a region. opzioni() goes by it, so a regional body with
    // an empty field gives region 0, not an unset one.
    bool m_regionale = false;
    QSpinBox *m_anno = conNome(u"spnAnnoCompetenza"_s, new QSpinBox);
    CampoData *m_dataInvio = conNome(u"mskDataInvio"_s, new CampoData);
    CampoTesto *m_regione = conNome(u"txtCodRegione"_s, new CampoTesto(2));
    QLabel *m_nomeRegione = conNome(u"lblRegione"_s, new Scritta);
    // Not among the fields that mostra() restores: like the choice of register, the type and the
    // list entries, it starts from its default at each opening.
    CampoOpzioni *m_metodo =
        conNome(u"optMetodo"_s, new CampoOpzioni({{u"Data decorrenza"_s, u"0"_s}, {u"Data delibera"_s, u"1"_s}}, u"0"_s,
                                                 Qt::Horizontal));
    CampoSpunta *m_tutti = conNome(u"Checkana"_s, new CampoSpunta(u"Tutti"_s));
    CampoLista *m_registri = conNome(u"cmbAnagrafiche"_s, new CampoLista);
    CampoSpunta *m_senzaSospesi = conNome(u"ChkNoSospesi"_s, new CampoSpunta(u"Escludi Sospensioni"_s));
    CampoSpunta *m_morosita =
        conNome(u"chkPubblicaMorosita"_s, new CampoSpunta(u"Esporta le sospensioni per morosità"_s));
    CampoSpunta *m_incompatibilita =
        conNome(u"chkVerificaIncompatibilita"_s,
                new CampoSpunta(u"Verifica le cancellazioni per incompatibilità (se previste dall'Ravi)"_s));
    CampoSpunta *m_sezione =
        conNome(u"chkSezioneSpeciale"_s, new CampoSpunta(u"Aggiungi anche gli iscritti all'Elenco Speciale"_s));
    CampoLista *m_modo = conNome(u"cmbEsercizioAttivita"_s, new CampoLista);
    QListWidget *m_voci = conNome(u"lstEsercizioAttivita"_s, new QListWidget);
    CampoOpzioni *m_tipo = conNome(u"optTipo"_s, new CampoOpzioni({{u"Comunicazione ordinaria"_s, u"0"_s},
                                                                   {u"Comunicazione sostitutiva"_s, u"1"_s},
                                                                   {u"Comunicazione di annullamento"_s, u"2"_s}},
                                                                  u"0"_s));
    CampoTesto *m_protocollo = conNome(u"txtProtocollo"_s, new CampoTesto(17));
    CampoTesto *m_progressivo = conNome(u"txtProgressivo"_s, new CampoTesto(6));
    CampoSpunta *m_conIntermediario = conNome(
        u"chkIntermediario"_s,
        new CampoSpunta(u"L'ente si avvale di un intermediario telematico per l'invio all'Agenzia delle Enrate"_s));
    CampoTesto *m_intermediario = conNome(u"txtCFIntermediario"_s, new CampoTesto(16));
    CampoTesto *m_email = conNome(u"txtEmail"_s, new CampoTesto(100));
    QPushButton *m_esporta = pulsante(u"cmdEsporta"_s, u"&Esporta"_s, [this] { esporta(); });
    QPushButton *m_ricevuta = pulsante(u"cmdRicevuta"_s, u"Ricevuta AdE"_s, [this] { leggiRicevuta(); });
    QPushButton *m_guida = pulsante(u"cmdGuida"_s, u"Guida (?)"_s, [this] { dialogo().mostraDocumento(manuale()); });
    QAction *m_natura = azione(u"mnuNaturaEnte"_s, u"&Natura Ente"_s,
                               [this] { Catalogo::apri(sessione(), u"frmNaturaEnte"_s, {}, this); });
    // Containers kept for hiding whole groups. scelte() sets the first two and the constructor the
    // third, before a signal is connected that uses them.
    QWidget *m_esercizio = nullptr;
    QWidget *m_elenco = nullptr;
    QWidget *m_invio = nullptr;
};

static const Catalogo::Voce<frmVarAnagTrib> voce(u"frmVarAnagTrib", Area::Export);

// The order matters. The groups are built and placed before visibility is changed, as a widget
// made visible without a parent would open as a window of its own. collega() comes after the
// building, so that filling the lists triggers none of its handlers, and before mostra(), so that
// setting the year also adapts the window.
frmVarAnagTrib::frmVarAnagTrib(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_sezioneOfferta(sezioneOfferta(sessione))
{
    setWindowTitle(u"Esportazione Anagrafe Tributaria "_s);
    m_ricevuta->setToolTip(u"Leggi il contenuto della ricevuta dell'Agenzia delle Entrate"_s);
    const Elemento sinistra = Colonna{competenza(), registri(), scelte(), Spazio{}};
    m_invio = invio().widget();
    TastoInvio::escludi(m_esporta);
    disponi(this, Colonna{Fila{sinistra, m_invio}, Pulsanti{{m_ricevuta, m_guida}, {m_esporta, uscita()}}});
    layout()->setMenuBar(menu());
    collega();
    mostra(ricordate(sessione));
}

Elemento frmVarAnagTrib::competenza()
{
    // Lifts the box from its initial 0 to 1900, so mostra() causes a change signal for any later
    // year that it sets.
    m_anno->setRange(1900, 9998);
    m_anno->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    m_regione->accetta(u"\\d*"_s);
    return Modulo{{u"&Anno di competenza", m_anno},
                  {u"&Data invio", m_dataInvio},
                  {u"Codice &Regione", Fila{m_regione, m_nomeRegione}},
                  {u"Metodo di selezione cancellazioni", m_metodo}};
}

Elemento frmVarAnagTrib::registri()
{
    const Gruppo gruppo{u"Scelta Ravi", Fila{m_tutti, m_registri}};
    // Register 0 is left out, because 0 is what opzioni() yields when no register is chosen.
    riempiLista(m_registri, db(), u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s);
    m_tutti->setChecked(true);
    if (sessione().collegio.numeroAlbi < 2)
        gruppo.riquadro()->hide();
    return gruppo;
}

Elemento frmVarAnagTrib::scelte()
{
    if (m_sezioneOfferta == SezioneSpeciale::DocentiATempoPieno)
        m_sezione->setText(u"Contrassegna docenti/ricercatori a tempo pieno come appartenenti a sezione speciale"_s);
    m_sezione->setEnabled(m_sezioneOfferta != SezioneSpeciale::Nessuna);
    riempiLista(m_modo, modiEsercizio(sessione().edizione));
    m_voci->setSelectionMode(QAbstractItemView::MultiSelection);
    m_elenco =
        Colonna{etichetta(u"Seleziona gli elementi per determinare il mancato esercizio dell'attività"_s, m_voci),
                m_voci}
            .widget();
    // The list sits inside the group of the mode, so the year can hide both while modoScelto()
    // hides the list alone.
    m_esercizio =
        Colonna{etichetta(u"Sezione dedicata all'esercizio dell'attività"_s, m_modo), m_modo, m_elenco}.widget();
    return Gruppo{u"Opzioni", Colonna{m_senzaSospesi, m_morosita, m_incompatibilita, m_sezione, m_esercizio}};
}

Elemento frmVarAnagTrib::invio()
{
    m_protocollo->accetta(u"\\d*"_s);
    m_progressivo->accetta(u"\\d*"_s);
    m_intermediario->soloMaiuscole();
    return Colonna{Gruppo{u"Tipo di Comunicazione",
                          Colonna{m_tipo, Quadro{{{u"N. &Prot.", m_protocollo}, {u"Pro&gressivo", m_progressivo}}}}},
                   Gruppo{u"Altre Opzioni",
                          Colonna{m_conIntermediario, Modulo{{u"Codice &Fiscale dell'Intermediario", m_intermediario},
                                                             {u"&Indirizzo email di riferimento", m_email}}}},
                   Spazio{}};
}

QMenuBar *frmVarAnagTrib::menu()
{
    auto *barra = new QMenuBar(this);
    barra->addAction(m_natura);
    if (sessione().edizione.e({u"LUMERADO"})) {
        QAction *importa = azione(u"mnuImpFileCassa"_s, u"Importa cessazione/ripresa attività da file cassa"_s,
                                  [this] { importaDaCassa(); });
        importa->setEnabled(sessione().utente.puo(Area::Albo, Modificare));
        conNome(u"mnuStrumenti"_s, barra->addMenu(u"Strumenti"_s))->addAction(importa);
    }
    return barra;
}

void frmVarAnagTrib::collega()
{
    quando(m_anno, &QSpinBox::valueChanged, [this] { ImpostaOpzioniAnno(); });
    quando(m_modo, &CampoLista::currentIndexChanged, [this] { modoScelto(); });
    // Leading zeros make no difference, as 05 and 5 both look up 5, and an empty field looks up 0.
    quando(m_regione, &CampoTesto::textChanged,
           [this] { m_nomeRegione->setText(CercaRegione(m_regione->testo().toInt()).nome); });
    // Ticking clears the choice, so no single register reaches opzioni(); unticking starts from
    // the first one.
    quando(m_tutti, &CampoSpunta::toggled, [this](bool tutti) {
        m_registri->setCurrentIndex(tutti ? -1 : 0);
        adatta();
    });
    quando(m_conIntermediario, &CampoSpunta::toggled, [this] { adatta(); });
    quando(m_tipo, &CampoOpzioni::cambiata, [this] { adatta(); });
}

void frmVarAnagTrib::mostra(const Opzioni &opzioni)
{
    // A year that differs from the one in the box runs ImpostaOpzioniAnno() through its signal,
    // which is why there is no call to it below.
    m_anno->setValue(opzioni.anno);
    m_dataInvio->impostaData(opzioni.dataInvio);
    m_regionale = opzioni.regione.has_value();
    mostraRiga(m_regione, m_regionale);
    m_nomeRegione->setVisible(m_regionale);
    // An unset region and region 0 both fail this comparison and leave the field empty; 5 is shown
    // as 05.
    if (opzioni.regione > 0)
        m_regione->setText(QString::asprintf("%02d", *opzioni.regione));
    m_morosita->setChecked(opzioni.morosita);
    m_incompatibilita->setChecked(opzioni.incompatibilita);
    m_sezione->setChecked(opzioni.sezione != SezioneSpeciale::Nessuna);
    // Index -1 means that nothing is chosen; findData() gives it too for a remembered mode that is
    // not in the list.
    m_modo->setCurrentIndex(opzioni.modo ? m_modo->findData(int(*opzioni.modo)) : -1);
    m_conIntermediario->setChecked(opzioni.intermediario.has_value());
    m_intermediario->setText(opzioni.intermediario.value_or(QString()));
    m_email->setText(opzioni.email);
    // Called outright, since the setters above emit nothing where the value has not changed.
    modoScelto();
    adatta();
}

void frmVarAnagTrib::ImpostaOpzioniAnno()
{
    const bool nuova = conComunicazione();
    for (QWidget *controllo :
         std::initializer_list<QWidget *>{m_invio, m_morosita, m_incompatibilita, m_sezione, m_esercizio, m_ricevuta})
        controllo->setVisible(nuova);
    m_senzaSospesi->setVisible(!nuova);
    m_natura->setVisible(!nuova);
    mostraRiga(m_dataInvio, !nuova);
    // Without a manual the button is hidden. With one, a communication year shows it and an
    // earlier year leaves it as it is. isHidden() is asked because isVisible() is false as long as
    // the window itself is not shown.
    m_guida->setVisible(!manuale().isEmpty() && (nuova || !m_guida->isHidden()));
}

void frmVarAnagTrib::adatta()
{
    m_registri->setEnabled(!m_tutti->isChecked());
    m_intermediario->setEnabled(m_conIntermediario->isChecked());
    // Disabled fields keep their text and opzioni() still returns it; frontespizio() ignores it
    // for an ordinary communication.
    for (CampoTesto *campo : {m_protocollo, m_progressivo})
        campo->setEnabled(Tipo(m_tipo->valore().toInt()) != Tipo::Ordinaria);
}

// Also runs with no mode chosen, when the code reads as 0. Refilling deletes the old entries and
// with them the selection, so the entries must be picked again after each change of mode.
void frmVarAnagTrib::modoScelto()
{
    const auto modo = ModoEsercizio(m_modo->codice().toInt());
    m_voci->clear();
    for (const auto &[testo, codice] : vociEsercizio(sessione(), modo))
        (new QListWidgetItem(testo, m_voci))->setData(Qt::UserRole, codice);
    m_elenco->setVisible(conElenco(modo));
}

Opzioni frmVarAnagTrib::opzioni() const
{
    Opzioni scelte{.anno = m_anno->value(),
                   .perDelibera = m_metodo->valore().toInt() == 1,
                   .nrAlbo = m_registri->codice().toInt(),
                   .tipo = Tipo(m_tipo->valore().toInt()),
                   .protocollo = m_protocollo->testo(),
                   .progressivo = m_progressivo->testo(),
                   .email = m_email->testo(),
                   .incompatibilita = m_incompatibilita->isChecked(),
                   .morosita = m_morosita->isChecked(),
                   .sezione = m_sezione->isChecked() ? m_sezioneOfferta : SezioneSpeciale::Nessuna,
                   .dataInvio = dataDaTesto(m_dataInvio->text()),
                   .senzaSospensioni = m_senzaSospesi->isChecked()};
    // What follows is set only where it applies, so that the exports can tell a missing value from
    // an empty or zero one.
    if (m_conIntermediario->isChecked())
        scelte.intermediario = m_intermediario->testo();
    if (m_regionale)
        scelte.regione = m_regione->testo().toInt();
    if (m_modo->scelto())
        scelte.modo = ModoEsercizio(m_modo->codice().toInt());
    for (const QListWidgetItem *scelta : m_voci->selectedItems())
        scelte.nonEsercenti << scelta->data(Qt::UserRole);
    return scelte;
}

void frmVarAnagTrib::esporta()
{
    conComunicazione() ? EsportaAnagrafeTributaria(sessione(), opzioni(), this)
                       : EsportaVariazioni(sessione(), opzioni());
}

void frmVarAnagTrib::leggiRicevuta()
{
    const QString percorso = dialogo().apriFile(u"Ricevuta AdE"_s, {}, u"File di Testo (*.txt)"_s);
    proseguiSe(!percorso.isEmpty());
    Ricevuta ricevuta;
    const bool letta = tenta([&] { ricevuta.leggi(sessione(), percorso); });
    // Comes before the check of letta: a receipt that could not be read to its end may still have
    // given its protocol, which a replacement needs.
    if (!ricevuta.protocollo.isEmpty()) {
        m_tipo->imposta(QString::number(int(Tipo::Sostitutiva)));
        m_protocollo->setText(ricevuta.protocollo);
        m_progressivo->setText(ricevuta.progressivo);
    }
    proseguiSe(letta);
    if (ricevuta.errori.isEmpty()) {
        // Nothing in this class enables the button again, so after a receipt without errors
        // another export needs the window to be reopened.
        m_esporta->setEnabled(false);
        return dialogo().mostra(u"La ricevuta non presenta errori"_s);
    }
    Catalogo::apri(sessione(), u"frmParametri8"_s,
                   {.testo = u"Errori rilevati dall'Agenzia delle Entrate sul file %1:\r\n%2"_s.arg(ricevuta.file,
                                                                                                    ricevuta.errori)},
                   this);
}

void frmVarAnagTrib::importaDaCassa()
{
    const QString percorso = dialogo().apriFile(u"Apri documento contenente le variazioni anagrafiche della cassa"_s,
                                                {}, u"File di Excel (*.xlsx);;File di Excel 97-2003 (*.xls)"_s);
    proseguiSe(!percorso.isEmpty());
    // The file is read before the question, so a failure in reading it comes before the user
    // confirms and before any data change.
    const auto righe = CassaPrevidenza::leggiFileCassa(percorso);
    proseguiSe(dialogo().conferma(
        u"Confermi l'aggiornamento dei dati relativi all'esercizio dell'attività (non esercente)?"_s));
    const auto [aggiornate, avvisi] = CassaPrevidenza::importa(db(), righe);
    for (const QString &avviso : avvisi)
        dialogo().mostra(avviso, Icona::Errore);
    dialogo().mostra(u"Aggiornamento completato. %1 anagrafiche aggiornate"_s.arg(aggiornate));
    // The import has updated the data on those who do not practise, so the window turns to the
    // mode of that name.
    m_modo->imposta(int(ModoEsercizio::NonEsercente));
}
