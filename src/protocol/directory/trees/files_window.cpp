/*
 * Shows the files as an editable tree, with the entries and documents of each file hung under it
 * as rows that are read on demand. Filling the tree marks the files that hold something; unfolding
 * a marked file, searching or expanding everything reads its content into m_contenuto and takes
 * the mark away. On activation a row either opens its entry or document or, when the window was
 * opened with data, hands back the file picked. A content row keeps only its position in the list
 * of its file, so rows and m_contenuto must change together.
 */
#include "platform/values/long_work.h"
#include "protocol/directory/trees/files.h"
#include "protocol/directory/trees/tree_editor.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/requests.h"
#include "protocol/service/topics.h"

using Protocollo::SceltaFascicolo;

// The tree of files with the entries and documents in them. With a SceltaFascicolo it serves to pick one.
class frmFascicoli : public Finestra
{
public:
    frmFascicoli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    AlberoModificabile::Regole regole();
    QMenuBar *creaMenu();
    void riempi();
    void aggiungiAtti(QTreeWidgetItem *fascicolo);
    void aggiungiTuttiGliAtti();
    void espandi(bool tutto);
    void scegli(const QTreeWidgetItem *nodo);
    void apri(const QTreeWidgetItem *nodo);

    // True for any data passed at the opening, even when SoloVisualizzazione then forbids handing
    // a file back.
    const bool m_ricerca = !apertura().dati.vuoti();
    const SceltaFascicolo m_scelta = apertura().dati.comeOVuoto<SceltaFascicolo>();
    // regole() runs before the two boxes below and m_contenuto are initialised. It may do so
    // because it only stores lambdas, which must not be called until the constructor body.
    AlberoModificabile *m_albero = conNome(u"tvwFascicoli"_s, new AlberoModificabile(this, regole()));
    CampoSpunta *m_chiusi = conNome(u"chkChiusi"_s, new CampoSpunta(u"&Visualizza i fascicoli chiusi"_s));
    CampoSpunta *m_conContenuto = conNome(u"chkContenuto"_s, new CampoSpunta(u"Visualizza c&ontenuto"_s));
    QHash<int, std::vector<Fascicoli::Atto>> m_contenuto; // of the files that have been unfolded
};

static const Catalogo::Voce<frmFascicoli> voce(u"frmFascicoli", Area::Libera);

namespace {

const QString stato = u"DU/FascicoloStato"_s;
constexpr int ruoloAtto = Protocollo::ruoloChiuso + 1; // its place among those of its file

// Files may hold most of the register, so the content of each is read when it is unfolded.
bool daLeggere(const QTreeWidgetItem &fascicolo)
{
    // The indicator policy doubles as the flag for unread content: riempi() sets it and
    // aggiungiAtti() resets it. A file without content never gets it, and so is never queried.
    return fascicolo.childIndicatorPolicy() == QTreeWidgetItem::ShowIndicator;
}

} // namespace

frmFascicoli::frmFascicoli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Gestione Fascicoli"_s + (m_ricerca ? u" - Ricerca"_s : QString()));
    const bool sceglie = m_ricerca && !m_scelta.SoloVisualizzazione;
    QPushButton *scelto = pulsante(u"cmdScegli"_s, u"Sce&gli"_s, [this] { scegli(m_albero->currentItem()); });
    auto *aiuto =
        new Scritta(u"Il fascicolo si sceglie con un doppio clic o con \"Scegli\": \"Uscita\" non lo assegna."_s);
    const Colonna contenuto{Fila{m_chiusi, m_conContenuto, m_albero->ricerca()}, m_albero, aiuto,
                            Pulsanti{{m_albero->pulsanteNuovo(u"&Nuovo Fascicolo"_s),
                                      pulsante(u"cmdEspandi"_s, u"&Espandi tutto"_s, [this] { espandi(true); }),
                                      pulsante(u"cmdComprimi"_s, u"&Comprimi tutto"_s, [this] { espandi(false); })},
                                     {scelto, uscita()}}};
    disponi(this, contenuto);
    scelto->setVisible(sceglie);
    aiuto->setVisible(sceglie);
    layout()->setMenuBar(creaMenu());
    m_albero->setMinimumSize(980, 440);
    m_albero->setExpandsOnDoubleClick(!m_ricerca);
    // Ticked before the handler below is connected, so that this does not fill the tree; the first
    // fill is the ricarica() further down.
    m_conContenuto->setChecked(!m_ricerca);
    m_conContenuto->setVisible(m_ricerca);
    quando(m_chiusi, &QCheckBox::toggled, [this] { m_albero->ricarica(); });
    // A one-way step: once the content has been asked for, the box hides and the tree is filled
    // again with the marks.
    quando(m_conContenuto, &QCheckBox::toggled, [this] {
        m_conContenuto->hide();
        m_albero->ricarica();
    });
    quando(m_albero, &QTreeWidget::itemActivated,
           [this](const QTreeWidgetItem *nodo, int) { m_ricerca ? scegli(nodo) : apri(nodo); });

    // Connected before the first fill, because ricarica() unfolds again the files that were open,
    // and this signal is what reads their content.
    quando(m_albero, &QTreeWidget::itemExpanded, [this](QTreeWidgetItem *nodo) { aggiungiAtti(nodo); });
    m_albero->ricarica(m_scelta.id_fascicolo);
    // An id of 0 matches no row, since rami() leaves out keys of 0; trova() then gives null and
    // nothing is unfolded.
    if (QTreeWidgetItem *preselezionato = m_albero->trova(m_scelta.id_fascicolo))
        preselezionato->setExpanded(true);
    m_albero->setFocus();
}

AlberoModificabile::Regole frmFascicoli::regole()
{
    return {.tabella = Protocollo::TabellaAlbero::fascicoli(),
            .nuovaRadice = u"Nuovo fascicolo"_s,
            .nuovoFiglio = u"<nuovo fascicolo>"_s,
            .delRamo = u"del fascicolo e dei sottofascicoli"_s,
            .riempi = [this] { riempi(); },
            .completa = [this] { aggiungiTuttiGliAtti(); }};
}

QMenuBar *frmFascicoli::creaMenu()
{
    using Voce = const QTreeWidgetItem &;
    QAction *piega = m_albero->comando(
        u"mnuEspandi"_s, u"Es&pandi/Comprimi"_s,
        [this] { m_albero->currentItem()->setExpanded(!m_albero->currentItem()->isExpanded()); },
        [](Voce nodo) { return nodo.childCount() > 0 || daLeggere(nodo); });
    quando(m_albero->menu(), &QMenu::aboutToShow, [this, piega] {
        piega->setText(m_albero->isExpanded(m_albero->currentIndex()) ? u"Com&primi"_s : u"Es&pandi"_s);
    });
    m_albero->comando(u"mnuInserisci"_s, u"&Inserisci"_s, [this] { m_albero->inserisci(m_albero->currentItem()); });
    // An unread file has no child rows yet, so childCount() alone would take it for an empty one.
    m_albero->comando(
        u"mnuElimina"_s, u"&Elimina"_s, [this] { m_albero->elimina(); },
        [](Voce nodo) { return nodo.childCount() == 0 && !daLeggere(nodo); });
    m_albero->comando(u"mnuRinomina"_s, u"&Rinomina"_s, [this] { m_albero->rinomina(); });
    m_albero->comandiChiusura(u"&Chiudi"_s, u"&Apri"_s);
    m_albero->menu()->setTitle(u"&Modifica"_s);

    auto *barra = new QMenuBar(this);
    barra->addMenu(m_albero->menu());
    barra->addMenu(u"&Strumenti"_s)->addAction(azione(u"mnuEsporta"_s, u"Esporta in formato Excel"_s, [this] {
        Excel::esporta(dialogo(), u"Fascicoli"_s, Fascicoli::foglio(sessione(), m_chiusi->isChecked()));
    }));
    return barra;
}

void frmFascicoli::riempi()
{
    const bool chiusi = m_chiusi->isChecked();
    Protocollo::mostraAlbero(m_albero,
                             Protocollo::comeAlbero(Protocollo::TabellaAlbero::fascicoli().righe(db(), chiusi)));
    m_contenuto.clear();
    // One query tells which files to mark, in place of one for each file. With the content
    // switched off the set is empty, so no file is marked and none is read.
    const QSet<int> pieni = m_conContenuto->isChecked() ? Fascicoli::conContenuto(db()) : QSet<int>();
    for (QTreeWidgetItem *fascicolo : m_albero->rami()) {
        if (pieni.contains(AlberoModificabile::chiave(fascicolo)))
            fascicolo->setChildIndicatorPolicy(QTreeWidgetItem::ShowIndicator);
    }
    // Runs at every fill and not just at the opening: as long as the saved state is to expand,
    // each reload reads and unfolds all the files again.
    if (QSettings().value(stato).toString() == u"Espandi")
        tenta([this] { espandi(true); });
}

void frmFascicoli::aggiungiTuttiGliAtti()
{
    // The files are listed beforehand, since the loop inserts rows into the same tree. Those
    // already read have lost their mark and are passed over.
    const QList<QTreeWidgetItem *> fascicoli = m_albero->rami();
    LavoroLungo lavoro(u"Lettura dei fascicoli"_s, int(fascicoli.size()));
    for (int letti = 0; QTreeWidgetItem * fascicolo : fascicoli) {
        lavoro.vaiA(letti++);
        aggiungiAtti(fascicolo);
    }
}

void frmFascicoli::aggiungiAtti(QTreeWidgetItem *fascicolo)
{
    // The signal comes at each unfolding; without this check a second one would add the same rows
    // again.
    if (!daLeggere(*fascicolo))
        return;
    const int id = AlberoModificabile::chiave(fascicolo);
    // The mark goes only at the end, so if this throws, the file still counts as unread.
    m_contenuto[id] = Fascicoli::contenuto(sessione(), id);
    const QHash<QString, QIcon> icone{{u"IN"_s, style()->standardIcon(QStyle::SP_ArrowDown)},
                                      {u"OUT"_s, style()->standardIcon(QStyle::SP_ArrowUp)},
                                      {QString(), style()->standardIcon(QStyle::SP_FileIcon)}};
    QList<QTreeWidgetItem *> nodi;
    for (const Fascicoli::Atto &atto : m_contenuto[id]) {
        auto *nodo = new QTreeWidgetItem(QStringList{atto.testo()});
        nodo->setIcon(0, icone.value(atto.protocollo.tipo));
        // The size before the row is appended is the index of its entry: the third one finds two
        // rows in the list and stores 2.
        nodo->setData(0, ruoloAtto, int(nodi.size()));
        nodi << nodo;
    }
    // Inserted at 0, so that the content stands above the subfiles.
    fascicolo->insertChildren(0, nodi);
    // conContenuto() knows nothing of the user, while contenuto() gives only what he may see. A
    // marked file can therefore turn out empty, and then loses its arrow here.
    fascicolo->setChildIndicatorPolicy(QTreeWidgetItem::DontShowIndicatorWhenChildless);
}

void frmFascicoli::espandi(bool tutto)
{
    QSettings().setValue(stato, u"Comprimi"_s); // also when he stops it: he would have to at every opening
    if (!tutto)
        return m_albero->collapseAll();
    // The content must be in the tree before expandAll(), which unfolds rows without the
    // itemExpanded signal that would read it.
    aggiungiTuttiGliAtti();
    m_albero->expandAll();
    QSettings().setValue(stato, u"Espandi"_s);
}

void frmFascicoli::scegli(const QTreeWidgetItem *nodo)
{
    if (m_scelta.SoloVisualizzazione)
        return;
    const int id = AlberoModificabile::chiave(nodo);
    esigi(id != 0, u"Occorre selezionare un fascicolo!"_s, {}, Icona::Avviso);
    m_esito.dati = SceltaFascicolo{id};
    m_esito.confermato = true;
    close();
}

void frmFascicoli::apri(const QTreeWidgetItem *nodo)
{
    // The row of a file has no position, so activating it opens nothing.
    const QVariant posto = nodo->data(0, ruoloAtto);
    if (!posto.isValid())
        return;
    // A copy, since a reload clears m_contenuto and a reference into it would then dangle.
    const Fascicoli::Atto atto = m_contenuto[AlberoModificabile::chiave(nodo->parent())].at(posto.toUInt());
    const QString finestra = atto.idDocumento != 0 ? u"frmDocumenti"_s : u"frmProtRegistrazione"_s;
    esigi(Catalogo::apribile(sessione(), finestra), u"Mancano i diritti per aprire questa finestra."_s);
    const auto &[anno, mese, numero, tipo] = atto.protocollo;
    Catalogo::apri(
        sessione(), finestra,
        atto.idDocumento != 0
            ? Passaggio{.classe = u"X"_s, .dati = RichiestaDocumenti{.idDocumento = atto.idDocumento}}
            : Passaggio{.operazione = tipo, .dati = RichiestaProtocollo{.anno = anno, .mese = mese, .numero = numero}},
        this);
}
