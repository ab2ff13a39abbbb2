/*
 * Takes a file of MAV results from its choice to its recording. cerca clears what the previous
 * file left and checks the new one, leggi fills a fresh work table and shows it, and aggiorna asks
 * about unknown causal codes before it hands the table to AggiornaQuoteMav. These steps share
 * m_tabella, the table's name, and m_daRegistrare. adatta derives the state of the buttons from
 * that flag and from m_fase2, so it has to run after either changes.
 */
#include "core/setting_names.h"
#include "core/window.h"
#include "fees/common/failure_text.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "fees/files/results/mav_sheet.h"
#include "platform/values/long_work.h"
#include "ui/grid.h"
#include "ui/lists.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

using namespace Quote;

// Reads the bank's MAV results, shows what they would do, and records them.
class frmQuoteRecuperoMav : public Finestra
{
public:
    frmQuoteRecuperoMav(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    Elemento contenuto();
    void cerca();
    void leggi(const QString &percorso);
    void adatta();
    void estendiDescrizione(bool si);
    void chiediDelleCausaliIgnote();
    void aggiorna();
    void riferisci(const EsitoMav &esito);
    void esporta();
    // Without this right a file can still be read and exported, but neither the dues nor the
    // chosen method are saved.
    bool puoModificare() const { return sessione().utente.puo(Area::Quote, Modificare); }

    // The table of the latest reading, empty before the first. It keeps its name when a later file
    // is refused; the disabled buttons then keep export and recording away from it.
    QString m_tabella;
    bool m_daRegistrare = false; // a file has been read, and not recorded yet
    CampoTesto *m_file = conNome(u"txtNomeFile"_s, new CampoTesto);
    QLabel *m_conteggio = conNome(u"lblDisposizioni"_s, new Scritta);
    CampoSpunta *m_estesa = conNome(u"chkDescrizione"_s, new CampoSpunta(u"&Descrizione del debito per esteso"_s));
    Griglia *m_esiti;
    Griglia *m_riepilogo;
    CampoLista *m_metodo;
    CampoLista *m_pagamento;
    // Null until contenuto has run, and adatta reads it without a check.
    QWidget *m_fase2 = nullptr;
    QPushButton *m_esporta = pulsante(u"cmdExport"_s, u"&Esporta in Excel"_s, [this] { esporta(); });
    QPushButton *m_aggiorna = pulsante(u"cmdAggiorna"_s, u"&Aggiorna quote"_s, [this] { aggiorna(); });
};

static const Catalogo::Voce<frmQuoteRecuperoMav> voce(u"frmQuoteRecuperoMav", Area::Quote);

namespace {

// The first text of each column is the name of a column of sqlEsitiMav, so the order here is free,
// unlike in the sheet. Stato, Causale, TipoCodice and CodiceDebitore are in the sheet but not
// shown here.
std::vector<ColonnaGriglia> colonneEsiti()
{
    return {{u"Esito"_s, u"Esito\ndisposizione"_s, 12},
            {u"StatoDisposizione"_s, u"Stato\nversamenti"_s, 33},
            {u"Id"_s, u"Prog."_s, 6, Formato::Numero},
            {u"DataScadenza"_s, u"Data\nscadenza"_s, 10, Formato::Data},
            {u"ImportoPagato"_s, u"Importo\npagato"_s, 10, Formato::Euro},
            {u"Debito"_s, u"Situazione\nattuale E/C"_s, 11, Formato::Euro},
            {u"Differenza"_s, u"Saldo\nprevisto"_s, 10, Formato::Euro},
            {u"CodiceFiscaleDebitore"_s, u"Codice Fiscale\ndebitore"_s, 21},
            {u"DescrizioneDebitore"_s, u"Descrizione\ndebitore"_s, 30},
            {u"IndirizzoDebitore"_s, u"Indirizzo\ndebitore"_s, 30},
            {u"CapDebitore"_s, u"Cap\ndebitore"_s, 8},
            {u"ComuneProvDebitore"_s, u"Comune Provincia\ndebitore"_s, 28},
            {u"DescrizioneDebito"_s, u"Descrizione\ndebito"_s, 50},
            {u"NumeroDisposizione"_s, u"Numero\ndisposizione"_s, 12, Formato::Numero},
            {u"CodiceUnivoco"_s, u"Codice\nunivoco"_s, 14},
            {u"ImportoCommissioni"_s, u"Importo\ncommissioni"_s, 12, Formato::Euro},
            {u"ValutaCommissioni"_s, u"Data valuta\ncommissioni"_s, 12, Formato::Data},
            {u"DataAccredito"_s, u"Data\naccredito"_s, 10, Formato::Data},
            {u"DataPagamento"_s, u"Data\npagamento"_s, 10, Formato::Data},
            {u"TipoCollegio"_s, u"TipoCollegio"_s},
            {u"NomeSupporto"_s, u"Nome Supporto"_s, 22}};
}

std::vector<ColonnaGriglia> colonneRiepilogo()
{
    return {{u"testo"_s, u"Esito"_s, 46},
            {u"conteggio"_s, u"Conteggio"_s, 0, Formato::Numero},
            {u"pagato"_s, u"Valore"_s, 13, Formato::Euro},
            {u"debito"_s, u"Debito E/C"_s, 13, Formato::Euro},
            {u"differenza"_s, u"Differenza"_s, 12, Formato::Euro},
            {u"commissioni"_s, u"Commissioni"_s, 0, Formato::Euro}};
}

} // namespace

frmQuoteRecuperoMav::frmQuoteRecuperoMav(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_esiti(conNome(u"dbgMav"_s, new Griglia(colonneEsiti()))),
      m_riepilogo(conNome(u"grdRiepilogo"_s, new Griglia(colonneRiepilogo()))),
      m_metodo(conNome(u"cmbMetodo"_s, new CampoLista)),
      m_pagamento(conNome(u"cmbPagamento0"_s,
                          nuovaLista(db(), u"SELECT ds_tip_pagamento, cd_tip_pagamento FROM tb_tip_pagamento"_s)))
{
    setWindowTitle(u"Versamenti Quote M.Av."_s);
    // Has to come before the first reading of this window, since it drops the work tables that it
    // finds.
    CreaStatiMav(sessione);
    m_file->soloLettura(true);
    m_metodo->addItems({u"a partire dall'importo meno recente (default)"_s,
                        u"a partire dalla scadenza del mav andando poi a ritroso"_s});
    // The position in the list is the method itself: aggiorna casts it to MetodoMav and
    // puoChiudere saves it. A new entry may therefore not be put between these two. A stored 1
    // chooses the second, any other value the first.
    m_metodo->setCurrentIndex(sessione.impostazioni(Impostazioni::MetodoRecuperoMav) == 1 ? 1 : 0);
    m_pagamento->imposta(sessione.impostazioni(Impostazioni::TipoPagamentoMav));
    disponi(this, contenuto());
    // Connected after contenuto has made m_fase2 and after the stored payment type has been set,
    // so that no change of the list can reach adatta while m_fase2 is null.
    quando(m_pagamento, &QComboBox::currentIndexChanged, [this] { adatta(); });
    quando(m_estesa, &QCheckBox::toggled, [this](bool si) { estendiDescrizione(si); });
    // A click on a description goes through the check box, so the box and the height of the rows
    // stay in step.
    quando(m_esiti, &QTableView::clicked, [this](const QModelIndex &cella) {
        if (cella.column() == m_esiti->modello()->colonna(u"DescrizioneDebito"))
            m_estesa->toggle();
    });
    m_fase2->setEnabled(false);
    adatta();
    resize(1330, 700);
}

// Builds the layout and sets m_fase2 on the way, so the constructor must call it before adatta.
// The export and update buttons stand outside the group of phase 2: disabling the group does not
// reach them, and adatta has to.
Elemento frmQuoteRecuperoMav::contenuto()
{
    const Gruppo fase3{u"Fase 3",
                       Colonna{etichetta(u"Scegliere il &metodo di chiusura quote dovute"_s, m_metodo), m_metodo,
                               etichetta(u"Scegliere il tipo di &pagamento corrispondente a M.Av."_s, m_pagamento),
                               m_pagamento, Spazio{}}};
    QWidget *piede = Fila{m_riepilogo, fase3}.widget();
    // Room for eleven rows of default height and 12 pixels more: with rows of 20 pixels, 20 * 11 +
    // 12 = 232.
    piede->setFixedHeight(m_riepilogo->verticalHeader()->defaultSectionSize() * 11 + 12);
    const Gruppo fase2{u"Fase 2", Colonna{Fila{m_conteggio, Spazio{}, m_estesa}, m_esiti, piede}};
    m_fase2 = conNome(u"fraFase1"_s, fase2.riquadro());
    return Colonna{Gruppo{u"Fase 1", Fila{etichetta(u"Percorso file M.Av. da importare"_s), m_file,
                                          pulsante(u"cmdCerca"_s, u"&Cerca"_s, [this] { cerca(); })}},
                   fase2, Pulsanti{{m_esporta}, {m_aggiorna, uscita()}}};
}

void frmQuoteRecuperoMav::cerca()
{
    const QString percorso =
        dialogo().apriFile(windowTitle(), m_file->testo(), u"File di testo (*.txt);;Tutti i file (*)"_s);
    m_file->imposta(QDir::toNativeSeparators(percorso));
    // The old results go before the new file is checked, so a refused file or an empty path leaves
    // empty grids and no way to record the file before it.
    m_esiti->modello()->svuota();
    m_riepilogo->modello()->svuota();
    m_fase2->setEnabled(false);
    m_daRegistrare = false;
    adatta();
    if (VerificaFileMav(percorso))
        leggi(percorso);
    else
        m_conteggio->setText(percorso.isEmpty() ? QString() : u"Il file non contiene disposizioni M.Av."_s);
}

// Each reading gets a table of its own. If it fails, the grid still shows the dispositions read
// until then, but m_daRegistrare stays false, and with it phase 2, the export and the recording
// stay off: a partial reading must not be recorded.
void frmQuoteRecuperoMav::leggi(const QString &percorso)
{
    m_tabella = nuovaTabellaMav(dialogo().adesso());
    m_daRegistrare = tenta([&] {
        const Clessidra attesa;
        LeggiFileMav(sessione(), percorso, m_tabella);
        m_riepilogo->mostra(db(), sqlRiepiloghiMav(m_tabella));
    });
    m_esiti->mostra(db(), sqlEsitiMav(m_tabella));
    m_conteggio->setText(m_esiti->righe() == 0 ? u"Nessuna disposizione"_s
                                               : u"Disposizioni presenti:%1"_s.arg(m_esiti->righe()));
    m_fase2->setEnabled(m_daRegistrare);
    adatta();
}

// Export follows phase 2, recording follows m_daRegistrare. After a recording the flag falls while
// phase 2 stays enabled, so the results can still be exported but not recorded again. Recording
// also needs a payment type and the right to modify.
void frmQuoteRecuperoMav::adatta()
{
    m_esporta->setEnabled(m_fase2->isEnabled());
    m_pagamento->setEnabled(m_daRegistrare);
    m_aggiorna->setEnabled(m_daRegistrare && m_pagamento->scelto() && puoModificare());
}

// Every row becomes as high as the description of the current one.
void frmQuoteRecuperoMav::estendiDescrizione(bool si)
{
    const auto corrente = m_esiti->corrente();
    // Lines are one more than the line breaks: a description with two breaks gives 3, and with a
    // line spacing of 15 a height of 3 * 15 + 8 = 53. With the box unticked or no current row the
    // count is 0, which leaves 8.
    const int righe = si && corrente ? int(corrente->testo(u"DescrizioneDebito").count(u'\n')) + 1 : 0;
    m_esiti->impostaAltezza(righe * m_esiti->fontMetrics().lineSpacing() + 8);
}

// Such a code may well be the bank's word for "unpaid", and the grid does not show its dispositions.
void frmQuoteRecuperoMav::chiediDelleCausaliIgnote()
{
    // The refused codes are gathered first and excluded after the last answer, so that Annulla at
    // a later question leaves the table as it was.
    QVariantList escluse;
    for (const CausaleIgnota &ignota : causaliIgnote(db(), m_tabella)) {
        // Shown with five digits, so 7 reads 00007. The code itself goes unchanged into the list,
        // null included, because escludiCausale must find the same dispositions.
        const QString codice =
            ignota.codice.isNull() ? u"(assente)"_s : ignota.codice.toString().rightJustified(5, u'0');
        const Risposta risposta = dialogo().domanda(
            u"Disposizioni non elencate, con la causale sconosciuta %1: %2, per %3.\n"
            "Potrebbero essere M.Av. non pagati. Registrarle ugualmente come pagamenti?"_s.arg(
                codice, QString::number(ignota.disposizioni), ignota.importo.conSimbolo()),
            windowTitle(), {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Avviso, Risposta::No);
        proseguiSe(risposta != Risposta::Annulla);
        if (risposta == Risposta::No)
            escluse << ignota.codice;
    }
    for (const QVariant &codice : escluse)
        escludiCausale(db(), m_tabella, codice);
    if (!escluse.isEmpty())
        m_riepilogo->mostra(db(), sqlRiepiloghiMav(m_tabella));
}

// The questions come before the hourglass, and the lambda ends it before riferisci opens its
// messages.
void frmQuoteRecuperoMav::aggiorna()
{
    chiediDelleCausaliIgnote();
    const EsitoMav esito = [this] {
        const Clessidra attesa;
        return AggiornaQuoteMav(sessione(), m_tabella, MetodoMav(m_metodo->currentIndex()),
                                m_pagamento->codice().toString());
    }();
    // Reached once AggiornaQuoteMav has returned. If it throws, the flag stays true and the button
    // remains available for another attempt.
    m_daRegistrare = false;
    m_esito.confermato = true;
    adatta();
    riferisci(esito);
}

// Each credit gets a message of its own, before the totals, because somebody has to check that
// member's account. The line on skipped dispositions appears when there are some.
void frmQuoteRecuperoMav::riferisci(const EsitoMav &esito)
{
    for (const CreditoMav &credito : esito.crediti) {
        dialogo().mostra(u"Credito verso iscritto per %1!\nVerificare l'estratto conto di %2"_s.arg(
                             credito.importo.testo(), DescrizioneIscritto(sessione(), credito.debitore)),
                         Icona::Avviso, u"Pagamento che genera un credito verso iscritto"_s);
    }
    QString testo =
        u"Disposizion M.Av. elaborate : %1\nQuote aggiornate: %2"_s.arg(esito.elaborate).arg(esito.aggiornate);
    if (esito.superate > 0)
        testo += u"\nTralasciate perché nel frattempo già registrate o senza quota: %1"_s.arg(esito.superate);
    dialogo().mostra(testo);
}

void frmQuoteRecuperoMav::esporta()
{
    const QString titolo = u"Esportazione su Foglio Excel"_s;
    const QString percorso = fileDaSalvare(dialogo(), titolo, {}, u"Cartella di lavoro Microsoft Excel (*.xls)"_s);
    try {
        const Clessidra attesa;
        esportaEsitiMav(db(), m_tabella, percorso);
    } catch (const Interrotto &) {
        throw;
    } catch (const std::exception &errore) {
        throw Rifiuto(testoErrore(u"Errore "_s, errore), {}, Icona::Avviso, titolo);
    }
    dialogo().mostra(u"Esportazione terminata."_s, Icona::Informazione, titolo);
}

// Never holds the window back; closing is merely the moment when the method is saved, as the 0 or
// 1 that the constructor reads. The payment type chosen here is not saved.
bool frmQuoteRecuperoMav::puoChiudere()
{
    if (puoModificare()) {
        sessione().impostazioni.ScriviByNome(
            Impostazioni::MetodoRecuperoMav.nome.toString(), QString::number(m_metodo->currentIndex()),
            u"0-a partire dalla quota meno recente, 1-a partire dalla data scadenza mav e poi a ritroso"_s);
    }
    return true;
}
