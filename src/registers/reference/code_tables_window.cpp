#include "core/window.h"
#include "registers/reference/code_tables.h"
#include "ui/fields.h"
#include "ui/grid.h"

// The code tables without a window of their own, one at a time. Opened with the name of a table, it shows that one
// alone.
class frmTabelle : public Finestra
{
public:
    frmTabelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    const TabellaCodici &tabella() const { return TabellaCodici::tutte()[size_t(m_tabelle->currentIndex())]; }
    RigheCodici righe() const { return RigheCodici(db(), sessione().schema, tabella()); }
    void cambiaTabella();
    void carica(qint64 riga = 0);
    void mostraRiga();
    void imposta(Modo modo);
    void conferma();
    void cancella();

    CampoLista *m_tabelle;
    Griglia *m_elenco;
    QWidget *m_scheda; // the fields of the table
    std::unique_ptr<CampiTabella> m_campi;
    QPushButton *m_inserisci;
    QPushButton *m_modifica;
    QPushButton *m_cancella;
    QPushButton *m_conferma;
    QPushButton *m_annulla;
    Modo m_modo = Modo::Vista;
};

static const Catalogo::Voce<frmTabelle> voce(u"frmTabelle", Area::Amministratori);

namespace {

ColonnaGriglia colonnaDi(const ColonnaSchema &colonna, const QString &titolo)
{
    switch (colonna.tipo) {
    case TipoColonna::Testo:
    case TipoColonna::Memo:
        return {colonna.nome, titolo, colonna.dimensione > 0 ? std::min(colonna.dimensione + 2, 36) : 36};
    case TipoColonna::Logico: return {colonna.nome, titolo, 0, Formato::Spunta};
    case TipoColonna::Data: return {colonna.nome, titolo, 12, Formato::Data};
    case TipoColonna::Euro: return {colonna.nome, titolo, 12, Formato::Euro};
    default: return {colonna.nome, titolo, 0, Formato::Numero};
    }
}

} // namespace

frmTabelle::frmTabelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_tabelle(new CampoLista),
      m_elenco(new Griglia),
      m_scheda(new QWidget),
      m_inserisci(pulsante(u"cmdInserisci"_s, u"&Inserisci"_s, [this] { imposta(Modo::Inserimento); })),
      m_modifica(pulsante(u"cmdModifica"_s, u"&Modifica"_s, [this] { imposta(Modo::Modifica); })),
      m_cancella(pulsante(u"cmdCancella"_s, u"Ca&ncella"_s, [this] { cancella(); })),
      m_conferma(pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); })),
      m_annulla(pulsante(u"cmdAnnulla"_s, u"&Annulla"_s, [this] { imposta(Modo::Vista); }))
{
    setWindowTitle(u"Tabelle"_s);
    m_tabelle->setObjectName(u"cmbTabelle"_s);
    m_elenco->setObjectName(u"elenco"_s);
    for (const TabellaCodici &tabella : TabellaCodici::tutte())
        m_tabelle->aggiungi(tabella.titolo, tabella.nome);
    if (!apertura.testo.isEmpty()) {
        m_tabelle->imposta(apertura.testo);
        m_tabelle->setEnabled(false);
    }
    if (!m_tabelle->scelto())
        m_tabelle->setCurrentIndex(0);

    const Colonna contenuto{
        Modulo{{u"&Tabella", m_tabelle}},
        m_elenco,
        m_scheda,
        Fila{m_inserisci, m_modifica, m_cancella, m_conferma, m_annulla, Spazio{},
             pulsante(u"cmdEsci"_s, u"&Uscita"_s, [this] { close(); })},
    };
    disponi(this, contenuto);
    quando(m_tabelle, &QComboBox::currentIndexChanged, [this] { cambiaTabella(); });
    quando(m_elenco, &Griglia::rigaCambiata, [this] { mostraRiga(); });
    quando(m_elenco, &Griglia::scelta, [this] { m_modifica->click(); });
    cambiaTabella();
}

void frmTabelle::cambiaTabella()
{
    const TabellaSchema *schema = sessione().schema.tabella(tabella().nome);
    m_campi = std::make_unique<CampiTabella>(schema);
    auto *scheda = new QWidget;
    auto *modulo = new QFormLayout(scheda);
    std::vector<ColonnaGriglia> colonne;
    for (const auto &[colonna, titolo] : tabella().didascalie()) {
        Campo *campo = m_campi->crea(colonna);
        campo->widget()->setObjectName(colonna);
        modulo->addRow(titolo, campo->widget());
        colonne.push_back(colonnaDi(*schema->colonna(colonna), titolo));
    }
    layout()->replaceWidget(m_scheda, scheda);
    delete std::exchange(m_scheda, scheda);
    m_elenco->impostaColonne(colonne);
    carica();
    imposta(Modo::Vista);
}

void frmTabelle::carica(qint64 riga)
{
    m_elenco->mostra(db(), tabella().elenco());
    if (riga != 0)
        m_elenco->vaiA(u"riga"_s, riga);
    mostraRiga();
}

void frmTabelle::mostraRiga()
{
    if (const auto riga = m_elenco->corrente())
        m_campi->mostra(*riga);
    else
        m_campi->svuota();
}

void frmTabelle::imposta(Modo modo)
{
    if (modo == Modo::Modifica && !m_elenco->corrente())
        return;
    m_modo = modo;
    const bool vista = modo == Modo::Vista;
    if (modo == Modo::Inserimento)
        m_campi->svuota();
    else
        mostraRiga();
    m_elenco->setEnabled(vista);
    m_tabelle->setEnabled(vista && apertura().testo.isEmpty());
    m_inserisci->setEnabled(vista);
    m_cancella->setEnabled(vista);
    m_conferma->setEnabled(!vista);
    m_annulla->setEnabled(!vista);

    const QStringList chiave = righe().chiave();
    QWidget *primo = nullptr;
    bool soloChiave = true;
    for (const auto &[colonna, titolo] : tabella().didascalie()) {
        Campo *campo = m_campi->campo(colonna);
        const bool bloccato = vista || (modo == Modo::Modifica && chiave.contains(colonna));
        campo->soloLettura(bloccato);
        if (!bloccato && !primo)
            primo = campo->widget();
        soloChiave &= chiave.contains(colonna);
    }
    m_modifica->setEnabled(vista && !soloChiave);
    if (primo)
        primo->setFocus();
}

void frmTabelle::conferma()
{
    qint64 riga = 0;
    if (m_modo == Modo::Inserimento) {
        riga = righe().aggiungi(m_campi->valori());
    } else {
        riga = m_elenco->corrente()->lungo(u"riga");
        righe().modifica(riga, m_campi->cambiati());
    }
    carica(riga);
    imposta(Modo::Vista);
}

void frmTabelle::cancella()
{
    const auto riga = m_elenco->corrente();
    if (!riga || !dialogo().conferma(u"Vuoi cancellare la riga selezionata?"_s))
        return;
    righe().elimina(riga->lungo(u"riga"));
    carica();
}
