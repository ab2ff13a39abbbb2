/*
 * Shows the attachments of an entry and lets the user add, delete, view, export and check them.
 * The window works directly on the opener's document; viewing, export and fingerprints go through
 * UsoAllegati. Each button is registered with an index and a right, and mostra() uses that
 * register to rebuild the list and decide what is enabled. Changes to the document end in
 * cambiati(), which marks the outcome as confirmed and refreshes the list.
 */
#include "core/window.h"
#include "protocol/documents/attachment_use.h"
#include "protocol/documents/viewer.h"
#include "protocol/service/logs.h"

using namespace Protocollo;

// The attachments of one entry. Takes AllegatiDaGestire, and comes back confirmed when they have changed.
class frmAllegati : public Finestra
{
public:
    frmAllegati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QPushButton *comando(int indice, const QString &testo, int diritto, const std::function<void()> &azione);
    std::function<void()> sulloScelto(const std::function<void(const QString &)> &azione);
    Elemento comandi();
    void preparaIncolla();
    bool haDiritto(int diritto) const
    {
        return sessione().utente.amministratore() || sessione().utente.puo(Area::Protocollo, diritto);
    }
    void mostra(const QString &scelto = {});
    void cambiati(const QString &scelto = {});
    void aggiungi(const QString &percorso);
    void nuovo();
    void incolla();
    void elimina(const QString &nome);
    void esporta(const std::function<void(const QString &)> &in);
    void importa();
    void impronta(const QString &nome);

    // A reference to the opener's own object, which must outlive the window. It is declared before
    // m_uso, which is built from it and keeps a reference too.
    cDocumento &m_documento;
    const bool m_solaLettura;
    const UsoAllegati m_uso;
    QListWidget *m_elenco = conNome(u"lstAllegati"_s, new QListWidget);
    QPlainTextEdit *m_impronta = conNome(u"txtImpronta"_s, new QPlainTextEdit);
    std::map<int, std::pair<QPushButton *, int>> m_comandi; // by index, each with the right that it needs
};

static const Catalogo::Voce<frmAllegati> voce(u"frmAllegati", Area::Protocollo);

namespace {

// The values become part of the button names, from cmdOK0 for Nuovo to cmdOK8 for Impronta.
// Inserting one in the middle would rename the buttons after it.
enum Indice { Nuovo, Elimina, Visualizza, Esporta, Esci, EsportaTutto, Outlook, ConFreeViewer, Impronta };

} // namespace

frmAllegati::frmAllegati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_documento(*apertura.dati.come<AllegatiDaGestire>().Documento),
      m_solaLettura(apertura.dati.come<AllegatiDaGestire>().ReadOnly),
      m_uso(sessione, m_documento)
{
    setWindowTitle(u"Allegati"_s);
    m_elenco->setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().height() * 12);
    m_impronta->setReadOnly(true);
    m_impronta->setFixedHeight(fontMetrics().height() * 4);
    disponi(this, Colonna{m_elenco, m_impronta, comandi()});
    // comandi() in the line above has filled the map. Earlier, the lookup would create an entry
    // with a null button.
    m_comandi[ConFreeViewer].first->setVisible(FreeViewer::installato());
    m_comandi[Impronta].first->setVisible(informatico(sessione));
    // The fingerprint shown belongs to the row it was computed for, so it disappears when another
    // row is selected.
    quando(m_elenco, &QListWidget::currentRowChanged, [this] { m_impronta->hide(); });
    // Goes through the button because click() does nothing on a disabled one, so activating a row
    // obeys the same rights as the button.
    quando(m_elenco, &QListWidget::itemActivated, [this] { m_comandi[Visualizza].first->click(); });
    preparaIncolla();
    mostra();
}

// Keeps the button together with the right it needs, so that mostra() can enable or disable it
// later.
QPushButton *frmAllegati::comando(int indice, const QString &testo, int diritto, const std::function<void()> &azione)
{
    m_comandi[indice] = {pulsante(u"cmdOK%1"_s.arg(indice), testo, azione), diritto};
    return m_comandi[indice].first;
}

// Wraps an action so that it looks up the selection when the button is pressed, not when it is
// made. With nothing selected it does nothing.
std::function<void()> frmAllegati::sulloScelto(const std::function<void(const QString &)> &azione)
{
    return [this, azione] {
        if (m_elenco->currentItem())
            azione(m_elenco->currentItem()->text());
    };
}

Elemento frmAllegati::comandi()
{
    const auto visualizza = [this](const std::function<void(const QString &)> &apri) {
        return sulloScelto([this, apri](const QString &nome) { m_uso.visualizza(nome, apri); });
    };
    // The inner function may hold the name by reference because esporta() calls it before
    // returning.
    const auto esportaUno = [this](const QString &nome) {
        esporta([&](const QString &cartella) { m_uso.esporta({nome}, cartella); });
    };
    // The exit button doesn't go through comando(), so it is not in m_comandi and mostra() never
    // disables it.
    return Pulsanti(
        {comando(Nuovo, u"&Nuovo"_s, Modificare, [this] { nuovo(); }),
         comando(Outlook, u"&Outlook"_s, Modificare, [this] { importa(); }),
         comando(Elimina, u"Eli&mina"_s, Modificare, sulloScelto([this](const QString &nome) { elimina(nome); })),
         comando(Visualizza, u"&Visualizza"_s, Aprire,
                 visualizza([this](const QString &file) { dialogo().mostraDocumento(file); })),
         comando(ConFreeViewer, u"&Free Viewer"_s, Aprire, visualizza(FreeViewer::apri)),
         comando(Impronta, u"&Impronta"_s, Aprire, sulloScelto([this](const QString &nome) { impronta(nome); })),
         comando(Esporta, u"E&sporta"_s, Esportare, sulloScelto(esportaUno)),
         comando(EsportaTutto, u"Esporta &tutto"_s, Esportare,
                 [this] { esporta([this](const QString &cartella) { m_uso.esportaTutto(cartella); }); })},
        {uscita(u"cmdOK%1"_s.arg(Esci), u"Esci"_s)});
}

void frmAllegati::preparaIncolla()
{
    auto *menu = conNome(u"mnuAllegati"_s, new QMenu(this));
    quando(conNome(u"mnuIncolla"_s, menu->addAction(u"Incolla"_s)), &QAction::triggered, [this] { incolla(); });
    m_elenco->setContextMenuPolicy(Qt::CustomContextMenu);
    // The menu appears only when Nuovo is enabled and the clipboard holds files; otherwise a right
    // click shows nothing.
    quando(m_elenco, &QWidget::customContextMenuRequested, [this, menu](QPoint dove) {
        if (m_comandi[Nuovo].first->isEnabled() && !dialogo().fileCopiati().isEmpty())
            menu->popup(m_elenco->mapToGlobal(dove));
    });
}

void frmAllegati::mostra(const QString &scelto)
{
    const QStringList nomi = m_documento.nomi();
    m_elenco->clear();
    m_elenco->addItems(nomi);
    // indexOf gives -1 for an empty or unknown name, which becomes row 0. In an empty list that
    // selects nothing.
    m_elenco->setCurrentRow(std::max(0, int(nomi.indexOf(scelto))));
    m_impronta->hide();
    for (const auto &[indice, comando] : m_comandi) {
        const auto [bottone, diritto] = comando;
        // In read-only mode everything but the modifying commands is possible. Otherwise an entry
        // without attachments leaves only Nuovo and Outlook, since the others need something to
        // work on. The user's right is then required as well.
        const bool possibile =
            m_solaLettura ? diritto != Modificare : indice == Nuovo || indice == Outlook || !nomi.isEmpty();
        bottone->setEnabled(possibile && haDiritto(diritto));
    }
}

void frmAllegati::cambiati(const QString &scelto)
{
    // Never set back here, so one change is enough for the opener to learn of it, whatever the
    // user does afterwards.
    m_esito.confermato = true;
    mostra(scelto);
}

void frmAllegati::aggiungi(const QString &percorso)
{
    // The key returned for the new attachment selects its row. If the user ignores an error,
    // cambiati() is not reached and the list stays as it was.
    m_uso.passo([&] { cambiati(m_documento.NuovoAllegato(percorso).Key); });
}

void frmAllegati::nuovo()
{
    if (const QString file = dialogo().apriFile(u"Aggiungi allegato"_s, {}, u"Tutti i file (*)"_s); !file.isEmpty())
        aggiungi(file);
}

void frmAllegati::incolla()
{
    const QStringList copiati = dialogo().fileCopiati();
    // The state of Nuovo stands for both the right to modify and a window that is not read-only,
    // so pasting needs no test of its own.
    if (!m_comandi[Nuovo].first->isEnabled() || copiati.isEmpty()
        || !dialogo().confermaConNo(u"Confermi l'inserimento di n. %1 documenti copiati?"_s.arg(copiati.size()), {},
                                    Icona::Informazione))
        return;
    for (const QString &file : copiati) {
        // Folders and files that have vanished since they were copied are passed over.
        if (QFileInfo(file).isFile())
            tenta([&] { aggiungi(file); });
    }
    // Emptied after pasting so that the same files aren't added a second time by mistake;
    // answering no returns earlier and keeps them.
    QGuiApplication::clipboard()->clear();
}

void frmAllegati::elimina(const QString &nome)
{
    dialogo().mostra(u"Attenzione: l'eliminazione dell'allegato non potrà essere annullata!"_s, Icona::Avviso);
    if (!dialogo().confermaConNo(u"Confermi l'eliminazione dell'allegato '%1'?"_s.arg(nome)))
        return;
    m_documento.RimuoviAllegato(nome);
    // No name is passed, since the selected attachment is gone: the first remaining row is
    // selected.
    cambiati();
}

void frmAllegati::esporta(const std::function<void(const QString &)> &in)
{
    if (const QString cartella = dialogo().scegliCartella(u"Cartella di esportazione"_s, {}); !cartella.isEmpty())
        in(cartella);
}

void frmAllegati::importa()
{
    // With no attachments yet, the first operand is true and the question about replacing them is
    // skipped.
    proseguiSe(m_documento.allegati().empty()
               || dialogo().domanda(
                      u"Sono già stati inseriti degli allegati.\nIn caso d'importazione di un messaggio email, \n"
                      "tutti gli allegati di questo protocollo verranno sostituiti."_s,
                      u"Attenzione"_s, {Risposta::Ok, Risposta::Annulla}, Icona::Informazione)
                      == Risposta::Ok);
    // The mail window receives a pointer to the same document and not a read-only one, so the list
    // has to be read again afterwards.
    Catalogo::apri(sessione(), u"frmEmail"_s, {.dati = AllegatiDaGestire{&m_documento, false}}, this);
    cambiati();
}

void frmAllegati::impronta(const QString &nome)
{
    const QString attuale = m_uso.controllaImpronta(nome);
    m_impronta->setPlainText(u"Impronta del file: "_s + nome + u'\n' + attuale);
    // An empty result, as after an ignored error, leaves the box hidden instead of showing a
    // heading with no fingerprint.
    m_impronta->setVisible(!attuale.isEmpty());
}
