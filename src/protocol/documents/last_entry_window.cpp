/*
 * Finds the newest entry of the sequence chosen by year, month and kind, shows it, and deletes it
 * once the user confirms. A change of choice drops what was read. cerca() stores its result in
 * m_ultimo and starts a timer that searches again after ten seconds, so the user learns of a newer
 * entry. elimina() hands m_ultimo to eliminaUltimo(), which compares it with the database under a
 * lock before deleting, and then searches anew.
 */
#include "core/window.h"
#include "protocol/documents/last_entry.h"
#include "protocol/service/numbering.h"
#include "ui/lists.h"

using namespace Protocollo;

// Deletes the newest incoming or outgoing entry; with the operation "INT", the newest internal one.
class frmProtElimina : public Finestra
{
public:
    frmProtElimina(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento riquadro();
    // A key holding just the kind is enough to name the table. It depends on the operation and not
    // on m_tipo, since incoming and outgoing entries share one.
    QString tabella() const { return Chiave{.tipo = apertura().operazione}.tabella(); }
    Sequenza sequenza() const;
    void annoScelto();
    void sceltaCambiata();
    void cerca();
    void mostra(const std::optional<Ultimo> &ultimo);
    void elimina();

    const bool m_interno = apertura().operazione == u"INT";
    CampoLista *m_anno = conNome(u"cmbAnno"_s, new CampoLista);
    CampoLista *m_mese = conNome(u"cmbMese"_s, new CampoLista);
    CampoOpzioni *m_tipo = conNome(
        u"optTipo"_s, new CampoOpzioni({{u"Ingresso"_s, u"IN"_s}, {u"Uscita"_s, u"OUT"_s}}, {}, Qt::Horizontal));
    QPushButton *m_ricerca = pulsante(u"cmdRicerca"_s, u"Ricerca"_s, [this] { cerca(); });
    QPushButton *m_elimina = pulsante(u"cmdElimina"_s, u"Elimina"_s, [this] { elimina(); });
    QLabel *m_messaggio = conNome(u"lblMessaggio"_s, new Scritta);
    QWidget *m_riquadro = nullptr;
    // Filled by riquadro() and read by mostra() under the same captions; a caption missing there
    // would yield a null label.
    std::map<QString, QLabel *> m_dati; // by caption
    QTimer *m_rilettura = conNome(u"tmrCheck"_s, new QTimer(this));
    // While it is empty, mostra() keeps the group with the delete button hidden, which is why
    // elimina() can dereference it.
    std::optional<Ultimo> m_ultimo;
};

static const Catalogo::Voce<frmProtElimina> voce(u"frmProtElimina", Area::Protocollo);

frmProtElimina::frmProtElimina(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elimina ultimo protocollo "_s + (m_interno ? u"Interno"_s : u"Ingresso/Uscita"_s));
    const Colonna contenuto{
        Fila{etichetta(u"&Anno"_s, m_anno), m_anno, etichetta(u"&Mese"_s, m_mese), m_mese, Spazio{}},
        Modulo{{u"&Scegliere il tipo di protocollo", m_tipo}},
        m_messaggio,
        riquadro(),
        Spazio{},
        Pulsanti({m_ricerca}, {uscita(u"cmdEsci"_s, u"Esci"_s)})};
    disponi(this, contenuto);
    setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().height() * 20);
    m_elimina->setEnabled(sessione.utente.puo(Area::Protocollo, Modificare));
    m_ricerca->setDefault(true);
    m_rilettura->setInterval(std::chrono::seconds(10));
    // One shot at a time: cerca() starts it again as its last step, so no search runs while its
    // warning is still open.
    m_rilettura->setSingleShot(true);

    // From one year to the one before it: the entries between them are not read.
    riempiLista(m_anno, db(),
                u"WITH RECURSIVE anni(anno) AS (SELECT MAX(anno) FROM %1 UNION ALL "
                "SELECT (SELECT MAX(v.anno) FROM %1 v WHERE v.anno < anni.anno) FROM anni WHERE anno IS NOT NULL) "
                "SELECT anno FROM anni WHERE anno IS NOT NULL"_s.arg(tabella()));
    // The query steps down from the highest year, say 2024, 2023, 2020, then a NULL that ends the
    // recursion and is filtered out. Index 0 is thus the latest year; an empty table gives an
    // empty list.
    m_anno->setCurrentIndex(0);
    annoScelto();
    quando(m_anno, &QComboBox::currentIndexChanged, [this] { annoScelto(); });
    quando(m_mese, &QComboBox::currentIndexChanged, [this] { sceltaCambiata(); });
    quando(m_tipo, &CampoOpzioni::cambiata, [this] { sceltaCambiata(); });
    quando(m_rilettura, &QTimer::timeout, [this] { cerca(); });
    // A finished dialog may live on for a while, and must not go on searching or show warnings.
    connect(this, &QDialog::finished, m_rilettura, &QTimer::stop);
}

Elemento frmProtElimina::riquadro()
{
    std::vector<Modulo::Voce> voci;
    for (const QString &nome : {u"Anno"_s, u"Mese"_s, u"Numero"_s, u"Data"_s, u"Tipo"_s})
        voci.emplace_back(nome, m_dati[nome] = conNome(u"lbl"_s + nome, new Scritta));
    return m_riquadro =
               Gruppo{u"Ultimo protocollo inserito", Fila{Modulo(voci), Spazio{}, Colonna{Spazio{}, m_elimina}}}
                   .riquadro();
}

// With nothing chosen the numbers are 0 and the kind is empty. Under the single numbering that
// does no harm, as CercaUltimo() then looks at the year alone.
Sequenza frmProtElimina::sequenza() const
{
    return {m_interno, m_anno->codice().toInt(), m_mese->codice().toInt(), m_tipo->valore().toString()};
}

void frmProtElimina::annoScelto()
{
    // True for a year whose numbers start again each month; only then do month and kind matter. As
    // the last parameter of the query, false lets no row through and so empties the month list.
    const bool perMese = m_anno->scelto() && !numerazioneUnica(sessione(), sequenza().anno);
    riempiLista(m_mese, db(), u"SELECT DISTINCT mese FROM %1 WHERE anno = ? AND ? ORDER BY mese"_s.arg(tabella()),
                sequenza().anno, perMese);
    // The months are in ascending order, so this picks the latest; an empty list gives -1, no
    // choice.
    m_mese->setCurrentIndex(m_mese->count() - 1);
    m_tipo->svuota();
    mostraRiga(m_mese, perMese);
    mostraRiga(m_dati[u"Mese"_s], perMese);
    mostraRiga(m_tipo, !m_interno && m_mese->scelto());
    // Called outright because the signals may stay silent, as when the month list was empty and
    // remains so.
    sceltaCambiata();
}

// What was read belongs to another sequence.
void frmProtElimina::sceltaCambiata()
{
    m_rilettura->stop();
    mostra(std::nullopt);
    m_messaggio->setText(u"Inserire i parametri di ricerca e premere il pulsante Ricerca"_s);
    const Sequenza scelta = sequenza();
    // Under the single numbering a year is enough. Otherwise a month is needed as well, and for
    // incoming and outgoing entries also the kind.
    m_ricerca->setEnabled(
        m_anno->scelto()
        && (numerazioneUnica(sessione(), scelta.anno) || (m_mese->scelto() && (m_interno || !scelta.tipo.isEmpty()))));
}

void frmProtElimina::cerca()
{
    m_rilettura->stop();
    const std::optional<Ultimo> ultimo = CercaUltimo(sessione(), sequenza());
    // Compared before mostra() overwrites m_ultimo. It takes two readings, so a first search gives
    // no warning, while a number deleted and given again does, because inserito differs.
    const bool cambiato = m_ultimo && ultimo && m_ultimo != ultimo;
    mostra(ultimo);
    m_messaggio->setText(u"Nessun protocollo trovato!"_s);
    if (cambiato)
        dialogo().mostra(u"Attenzione, sono stati inseriti altri protocolli dopo l'ultima lettura!"_s, Icona::Avviso);
    m_rilettura->start();
}

void frmProtElimina::mostra(const std::optional<Ultimo> &ultimo)
{
    m_ultimo = ultimo;
    m_messaggio->setVisible(!ultimo);
    m_riquadro->setVisible(ultimo.has_value());
    if (!ultimo)
        return;
    m_dati[u"Anno"_s]->setNum(ultimo->chiave.anno);
    m_dati[u"Mese"_s]->setNum(ultimo->chiave.mese);
    m_dati[u"Numero"_s]->setText(numeroTesto(ultimo->chiave.numero));
    m_dati[u"Data"_s]->setText(testoData(ultimo->data));
    m_dati[u"Tipo"_s]->setText(ultimo->chiave.tipo);
}

void frmProtElimina::elimina()
{
    // Otherwise a search during the confirmation could replace m_ultimo, and the entry deleted
    // would not be the one the user was asked about.
    m_rilettura->stop();
    tenta([this] {
        // Refuses before the question is put; eliminaUltimo() checks again under the lock.
        controllaEliminabile(sessione(), *m_ultimo);
        proseguiSe(dialogo().confermaConNo(u"Confermi l'eliminazione permanente del protocollo indicato?"_s));
        // When another entry has become the newest, this stops with m_ultimo still set, so the
        // search below notices the difference and warns.
        proseguiSe(eliminaUltimo(sessione(), sequenza(), *m_ultimo));
        m_ultimo.reset(); // the one before it is no surprise
        m_esito.confermato = true;
        dialogo().mostra(u"Protocollo eliminato!"_s, Icona::Nessuna);
    });
    cerca();
}
