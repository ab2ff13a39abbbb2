/*
 * Lets the user pick a file of dues, shows its lines in a grid and has the good ones stored. The
 * lines are held twice, in m_contributi and in the grid, and the column posto leads from a grid
 * row to its place in the vector. Changes in the grid are copied back as they are made, so that
 * creation works from the vector alone. A chosen file goes through cerca to mostra; crea checks
 * the entries, asks its questions, writes and then empties the window.
 */
#include "core/editor.h"
#include "fees/common/fee_fields.h"
#include "fees/generation/import/dues_import.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

using namespace Quote;

// Shows the lines of a file of dues with what is wrong in them, and writes the good ones.
class frmQuoteImporta : public Finestra
{
public:
    frmQuoteImporta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void cerca();
    void aiuto();
    void mostra(std::vector<Contributo> contributi);
    void senzaFile();
    void riprendi(int riga);
    void crea();
    int accettaDoppi();

    Maschera m_maschera{this, {Area::Quote}};
    // What will be written; the grid only shows these lines, and riprendi brings its changes back
    // here.
    std::vector<Contributo> m_contributi;
    CampoTesto *m_file = conNome(u"txtNomeFile"_s, new CampoTesto);
    QLabel *m_totale = conNome(u"lblTotale"_s, new Scritta);
    Griglia *m_elenco;
    // Declared before m_riquadroCrea, which the constructor builds from these fields: members are
    // initialised in the order of their declaration.
    CampiPagamento m_pagamento{db()};
    QWidget *m_riquadroCrea;
    QPushButton *m_crea = pulsante(u"cmdCrea"_s, u"C&rea"_s, [this] { crea(); });
};

static const Catalogo::Voce<frmQuoteImporta> voce(u"frmQuoteImporta", Area::Quote);

namespace {

// The order has to match the values in righeDi, which are given by position; mostra and riprendi
// go by the keys.
std::vector<ColonnaGriglia> colonne()
{
    return {{u"CodiceFiscale"_s, u"Cod.Fiscale"_s, 22},
            {u"CognomeNome"_s, u"Denominazione"_s, 26},
            {u"Anno"_s, u"Anno"_s, 6},
            {u"DataSca"_s, u"Data Sca."_s, 12, Formato::Data},
            {.chiave = u"Causale"_s, .titolo = u"Causale"_s, .larghezza = 20, .modificabile = true},
            {.chiave = u"Importo"_s, .titolo = u"Quota Tot."_s, .formato = Formato::Euro, .modificabile = true},
            {.chiave = u"ImportoCN"_s, .titolo = u"Quota C.N."_s, .formato = Formato::Euro, .modificabile = true},
            {u"posto"_s, {}, 0, Formato::Numero, true}, // among the lines of the file
            {u"flErr"_s, u"Err."_s, 0, Formato::Spunta},
            {u"MsgErr"_s, u"Annotazioni"_s, 44}};
}

bool errato(const Contributo &contributo)
{
    return !contributo.errori.isEmpty();
}

QList<QVariantList> righeDi(const std::vector<Contributo> &contributi)
{
    QList<QVariantList> righe;
    for (const Contributo &riga : contributi) {
        // posto is the size before the line is added, so the first line gets 0 and the second 1,
        // which are their indexes in the vector.
        righe << Parametri(riga.codiceFiscale, riga.nome, riga.anno, riga.scadenza, riga.causale, riga.importo,
                           riga.nazionale, righe.size(), errato(riga), riga.errori.join(u' '))
                     .valori();
    }
    return righe;
}

} // namespace

frmQuoteImporta::frmQuoteImporta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(conNome(u"dbgQuote"_s, new Griglia(colonne()))),
      m_riquadroCrea(conNome(u"fraCrea"_s, m_pagamento.modulo().widget()))
{
    setWindowTitle(u"Importa contributi da file CSV"_s);
    m_file->soloLettura(true);
    for (Campo *richiesto : std::array<Campo *, 2>{m_pagamento.pagamento, m_pagamento.versamento})
        richiesto->segnaObbligatorio(true);
    m_crea->setToolTip(u"Elabora il file selezionato"_s);
    // A line with errors is greyed; the others get an invalid QColor, which stands for no colour
    // of their own.
    m_elenco->modello()->impostaColore(
        [](const Record &riga) { return riga.vero(u"flErr") ? QColor(224, 224, 224) : QColor(); });
    disponi(this, Colonna{
                      Fila{etichetta(u"Percorso file esterno da importare"_s), m_file,
                           m_maschera.comeModifica(pulsante(u"cmdCerca"_s, u"&Cerca"_s, [this] { cerca(); })),
                           pulsante(u"cmdHelp"_s, u"?"_s, [this] { aiuto(); })},
                      m_totale,
                      m_elenco,
                      m_riquadroCrea,
                      Pulsanti{{}, {m_crea, uscita()}},
                  });
    quando(m_elenco, &Griglia::cellaModificata, [this](int riga, const QString &) { riprendi(riga); });
    // Comes after the layout, because it already switches the columns, the box for creation and
    // the button to the state without a file.
    senzaFile();
    m_maschera.avvia();
    resize(1200, 560);
}

void frmQuoteImporta::cerca()
{
    const QString percorso = dialogo().apriFile(u"Apri documento contenente il flusso dei contributi"_s,
                                                m_file->testo(), u"File CSV (*.csv);;Documento di Testo (*.txt)"_s);
    if (percorso.isEmpty())
        return;
    // The path is entered only after reading and showing have succeeded, so a refused file leaves
    // the earlier path together with the earlier lines.
    mostra(LeggiFileContributi(sessione(), percorso));
    m_file->imposta(QDir::toNativeSeparators(percorso));
}

void frmQuoteImporta::aiuto()
{
    dialogo().mostra(u"Il flusso deve avere il seguente formato CSV (intestazione dei campi sulla prima riga): \n"
                     "CodiceFiscale;[CognomeNome];Anno;Importo(*);[ImportoCN];DataScadenza;Causale\n"
                     "(*) Importo comprensivo della quota CN"_s);
}

void frmQuoteImporta::mostra(std::vector<Contributo> contributi)
{
    const Clessidra attesa;
    // Has to run before the move below, since righeDi still reads contributi.
    mostraValori(*m_elenco, db(), righeDi(contributi));
    m_contributi = std::move(contributi);
    Euro totale;
    bool conNazionale = false;
    for (const Contributo &contributo : m_contributi) {
        // Lines with errors are in this total as well, so it can be more than what is created
        // later.
        totale += contributo.importo;
        // One amount other than zero is enough to show the column. If the file has the column but
        // only zeros in it, it stays hidden, just as when it is missing.
        conNazionale |= contributo.nazionale.value_or(Euro()) != Euro();
    }
    const bool pieno = !m_contributi.empty();
    const bool conErrori = std::ranges::any_of(m_contributi, errato);
    m_totale->setText(pieno
                          ? u"N° Contributi: %1 per un totale di %2"_s.arg(m_contributi.size()).arg(totale.conSimbolo())
                          : QString());
    m_elenco->mostraColonna(u"ImportoCN", conNazionale);
    m_elenco->mostraColonna(u"flErr", conErrori);
    m_elenco->mostraColonna(u"MsgErr", conErrori);
    m_riquadroCrea->setVisible(pieno);
    m_crea->setEnabled(pieno);
}

// An empty list would say that nothing was found.
void frmQuoteImporta::senzaFile()
{
    mostra({});
    m_elenco->modello()->svuota();
}

// What the user changes in the grid is written as it stands.
void frmQuoteImporta::riprendi(int riga)
{
    const Record cambiata = m_elenco->modello()->record(riga);
    // posto finds the line wherever its row stands in the grid, and at() throws if the place is
    // out of range.
    Contributo &contributo = m_contributi.at(size_t(cambiata.intero(u"posto")));
    // errori stays as reading has set it: a line with an error is still left out after its amount
    // has been changed.
    contributo.causale = cambiata.testo(u"Causale");
    contributo.importo = cambiata.euro(u"Importo");
    // If the file had no such column, nazionale stays empty and doesn't turn into a zero.
    if (contributo.nazionale)
        contributo.nazionale = cambiata.euro(u"ImportoCN");
}

void frmQuoteImporta::crea()
{
    esigi(!m_pagamento.tipoPagamento().isEmpty(), u"Occorre selezionare la modalità di pagamento!"_s,
          m_pagamento.pagamento);
    esigi(m_pagamento.versamento->scelto(), u"Occorre selezionare il tipo di versamento!"_s, m_pagamento.versamento);
    // Agreeing means only that the bad lines are left out; GeneraContributi skips them by itself.
    proseguiSe(std::ranges::none_of(m_contributi, errato)
               || dialogo().conferma(u"Attenzione: sono state rilevate righe con errori che non saranno importate. "
                                     "Vuoi continuare?"_s,
                                     {}, Icona::Avviso));
    proseguiSe(dialogo().conferma(u"Confermi la generazione dei contributi in elenco?"_s));
    // Arguments are evaluated before the call, so the questions of accettaDoppi are asked before
    // the transaction begins. Its result is the limit that is tested inside.
    const int create = GeneraContributi(sessione(), m_contributi, m_pagamento.tipoPagamento(),
                                        m_pagamento.tipoVersamento(), accettaDoppi());
    // The lines are dropped once they are written, so that a second click can't create the same
    // list again.
    senzaFile();
    dialogo().mostra(u" %1 quote create correttamente!"_s.arg(create));
}

// Warns once for each repetition until the user chooses to ignore the rest; a no to the warning
// cancels the creation by an exception. The full number is returned in either case: with 3
// repetitions and the rest ignored after the first warning, the result is still 3, as
// GeneraContributi would refuse with a lower limit.
int frmQuoteImporta::accettaDoppi()
{
    const int doppi = contaDoppi(db(), m_contributi);
    for (int chiesti = 0; chiesti < doppi; ++chiesti) {
        esigi(dialogo().conferma(u"Attenzione: esiste già in archivio una quota per lo stesso soggetto di pari importo "
                                 "e scadenza!\nVuoi continuare?"_s,
                                 {}, Icona::Avviso),
              u"Generazione annullata!"_s);
        if (dialogo().conferma(u"Vuoi ignorare i messaggi di duplicazione quota?"_s))
            break;
    }
    return doppi;
}
