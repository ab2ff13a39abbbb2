/*
 * Shows the files of a record in a list, while m_fascicoli holds the real state: imposta(),
 * Carica(), scegli() and togli() work on it first and then call mostra(), which rebuilds the list
 * from it. The button, the double click and the Delete key reach their methods through
 * finestra->tenta(). Choosing and looking share apriAlbero(), which opens the window named by
 * albero and gives 0 unless it was confirmed.
 */
#include "protocol/service/file_field.h"

namespace Protocollo {

namespace {

const QString albero = u"frmFascicoli"_s;

} // namespace

CampoFascicoli::CampoFascicoli(const Sessione &sessione, Finestra *finestra, bool flMultiFascicolo)
    : m_sessione(sessione), m_fascicoli(sessione.db, flMultiFascicolo)
{
    m_cerca->setText(flMultiFascicolo ? u" + "_s : u"...."_s);
    m_cerca->setToolTip(u"Scegliere il fascicolo"_s);
    m_cerca->setAutoDefault(false);
    m_elenco->setToolTip(u"Il tasto Canc toglie il fascicolo selezionato"_s);
    m_elenco->setFixedHeight(m_cerca->sizeHint().height() * (flMultiFascicolo ? 2 : 1));
    m_elenco->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    auto *fila = new QHBoxLayout(this);
    fila->setContentsMargins({});
    fila->addWidget(m_elenco, 1);
    fila->addWidget(m_cerca, 0, Qt::AlignTop);
    setFocusProxy(m_elenco);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);

    // The lambdas keep the plain window pointer, so the window has to live as long as the field
    // can still send signals.
    const auto azione = [this, finestra](void (CampoFascicoli::*metodo)()) {
        return [this, finestra, metodo] { finestra->tenta([&] { (this->*metodo)(); }); };
    };
    connect(m_cerca, &QPushButton::clicked, this, azione(&CampoFascicoli::scegli));
    connect(m_elenco, &QListWidget::itemDoubleClicked, this, azione(&CampoFascicoli::guarda));
    // WidgetShortcut lets Delete act only while the list itself has the focus.
    connect(new QShortcut(QKeySequence::Delete, m_elenco, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
            this, azione(&CampoFascicoli::togli));
    m_cerca->setEnabled(Catalogo::apribile(sessione, albero));
}

QVariant CampoFascicoli::valore() const
{
    QVariantList chiavi;
    for (const clsFascicolo::Fascicolo &fascicolo : m_fascicoli.elenco())
        chiavi << fascicolo.id;
    // Without files value(0) gives an invalid QVariant, not 0 and not an empty list, even where
    // several are allowed.
    return m_fascicoli.flMultiFascicolo() && !chiavi.isEmpty() ? chiavi : chiavi.value(0);
}

void CampoFascicoli::imposta(const QVariant &id)
{
    m_fascicoli.Clear();
    m_fascicoli.impostaCodice(id.toInt());
    mostra();
}

void CampoFascicoli::Carica(const Chiave &chiave)
{
    m_fascicoli.Carica(chiave);
    mostra();
}

void CampoFascicoli::soloLettura(bool si)
{
    Campo::soloLettura(si);
    // Leaving read-only mode must not bring the button back where the window can't be opened.
    m_cerca->setEnabled(!si && Catalogo::apribile(m_sessione, albero));
}

void CampoFascicoli::mostra()
{
    m_elenco->clear();
    for (const auto &[id, nome] : m_fascicoli.elenco()) {
        auto *voce = new QListWidgetItem(nome, m_elenco);
        voce->setData(Qt::UserRole, id);
        // NoUpdate makes the item current without selecting it; guarda() and togli() go by the
        // current item.
        if (id == m_fascicoli.codice())
            m_elenco->setCurrentItem(voce, QItemSelectionModel::NoUpdate);
    }
}

// The file that was picked, 0 for none.
int CampoFascicoli::apriAlbero(int id)
{
    const Passaggio esito = Catalogo::apri(m_sessione, albero, {.dati = SceltaFascicolo{id, inSolaLettura()}}, this);
    return esito.confermato ? esito.dati.come<SceltaFascicolo>().id_fascicolo : 0;
}

void CampoFascicoli::scegli()
{
    if (const int scelto = apriAlbero(m_fascicoli.flMultiFascicolo() ? 0 : m_fascicoli.codice()); scelto != 0)
        m_fascicoli.impostaCodice(scelto);
    mostra();
}

void CampoFascicoli::guarda()
{
    // A double click also arrives in read-only mode, when the button is off, so the right to open
    // is asked here. The returned key is dropped, as looking changes nothing.
    if (m_elenco->currentItem() && Catalogo::apribile(m_sessione, albero))
        apriAlbero(m_elenco->currentItem()->data(Qt::UserRole).toInt());
}

void CampoFascicoli::togli()
{
    if (inSolaLettura() || !m_elenco->currentItem()
        || !m_sessione.dialogo.confermaConNo(u"Confermi l'eliminazione del fascicolo selezionato?"_s))
        return;
    m_fascicoli.togli(m_elenco->currentItem()->data(Qt::UserRole).toInt());
    mostra();
}

} // namespace Protocollo
