#include "update/update_window.h"

#include "core/session.h"
#include "platform/values/files.h"
#include "update/patch/installer.h"
#include "update/patch/patch_window.h"
#include "update/reference_database.h"
#include "update/run.h"

#include <QMimeData>

using namespace Aggiornamento;

namespace {

bool conPatch(const QString &cartella)
{
    return !Cartelle::cerca(cartella, nomeListaPatch).isEmpty();
}

} // namespace

frmAggMain::frmAggMain(Dialogo &dialogo, const std::optional<Installata> &affidata, const QString &Path)
    : FinestraDiServizio(u"frmAggMain"_s, u"Aggiornamento Database Ravi"_s, dialogo),
      m_affidata(affidata),
      m_cartella(Path),
      m_conPatch(conPatch(Path))
{
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    componi();
    tenta([this] { carica(); });
    adatta();
}

void frmAggMain::componi()
{
    QMenu *file = conNome(u"mnuFile"_s, m_menu->addMenu(u"&File"_s));
    file->addAction(m_voceAggiorna);
    file->addSeparator();
    file->addAction(azione(u"mnuFileEsci"_s, u"&Esci"_s, [this] { reject(); }));

    m_elenco->setFixedHeight(110);
    m_file->setReadOnly(true);
    m_file->installEventFilter(this);
    disponi(this, Colonna{m_etichetta, m_elenco, Fila{m_file, m_seleziona}, m_riepilogo,
                          Pulsanti{{m_altro, m_descrizioni}, {m_aggiorna, m_esci}}});
    layout()->setMenuBar(m_menu);
    m_menu->setHidden(m_affidata.has_value());
    file->menuAction()->setVisible(!m_affidata);
    m_altro->hide();
    m_descrizioni->setVisible(QFileInfo(m_analisi).isFile());
    m_aggiorna->setDefault(true);
    resize(760, 560);

    connect(m_altro, &QCheckBox::toggled, this, &frmAggMain::adatta);
    connect(m_file, &QLineEdit::textChanged, this, &frmAggMain::adatta);
    connect(m_elenco, &QListWidget::currentRowChanged, this, &frmAggMain::adatta);
    connect(m_elenco, &QListWidget::doubleClicked, m_aggiorna, &QPushButton::click);
}

void frmAggMain::carica()
{
    const QString riferimento = Cartelle::cerca(m_cartella, nomeRiferimento);
    esigi(!riferimento.isEmpty(), u"Database mancante"_s);
    m_riferimento.emplace(riferimento, Database::SolaLettura);
    m_installate = m_affidata ? std::vector{*m_affidata} : applicazioniInstallate(*m_riferimento);
    m_altro->setVisible(haCodiceAssistenza(u"DU/OTHERDB"_s, m_installate));
    const bool assistenza = haCodiceAssistenza(u"DU/DEBUG"_s, m_installate);

    m_elenco->addItem(u"Specificare l'applicazione:"_s);
    for (const Installata &una : m_installate)
        m_elenco->addItem(una.applicazione.toUpper() + (assistenza ? u" (%1)"_s.arg(una.database) : u" "_s));
    const QString sua = m_affidata ? m_affidata->applicazione : applicazioneDellaPatch();
    const auto proposta = std::ranges::find(m_installate, sua.toLower(),
                                            [](const Installata &una) { return una.applicazione.toLower(); });
    if (proposta != m_installate.end())
        m_elenco->setCurrentRow(int(proposta - m_installate.begin()) + 1);
}

bool frmAggMain::aMano() const
{
    return m_riferimento && (m_altro->isChecked() || m_installate.empty());
}

void frmAggMain::adatta()
{
    m_etichetta->setHidden(m_altro->isChecked());
    m_elenco->setHidden(m_altro->isChecked());
    m_elenco->setEnabled(!m_installate.empty());
    m_file->setVisible(aMano());
    m_seleziona->setVisible(aMano());
    const bool scelto = QFileInfo(LeggiDatabaseScelto().database).isFile();
    m_aggiorna->setEnabled(scelto);
    m_voceAggiorna->setEnabled(scelto);
}

// A file dropped on the box.
bool frmAggMain::eventFilter(QObject *oggetto, QEvent *evento)
{
    auto *lasciato = dynamic_cast<QDropEvent *>(evento);
    if (!lasciato || lasciato->mimeData()->urls().isEmpty())
        return FinestraDiServizio::eventFilter(oggetto, evento);
    lasciato->acceptProposedAction();
    if (evento->type() == QEvent::Drop) {
        const QString file = lasciato->mimeData()->urls().front().toLocalFile();
        m_file->setText(file.endsWith(u"mdb", Qt::CaseInsensitive) ? file : QString());
    }
    return true;
}

void frmAggMain::scegliFile()
{
    const QString file = dialogo().apriFile(u"Seleziona database"_s, m_file->text(), u"Database Access (*.mdb)"_s);
    if (QFileInfo(file).isFile())
        m_file->setText(file);
}

// A file chosen by hand has no application yet.
Installata frmAggMain::LeggiDatabaseScelto() const
{
    if (aMano())
        return {{}, m_file->text().trimmed()};
    return m_elenco->currentRow() > 0 ? m_installate.at(size_t(m_elenco->currentRow()) - 1) : Installata{};
}

// Under another one's name the steps of its own edition would be skipped for good.
QString frmAggMain::ChiediNomeApplicazione(const QString &database)
{
    const QString sua = applicazioneDi(database).trimmed();
    const QString dellaPatch = applicazioneDellaPatch();
    QString nome = dellaPatch.isEmpty() ? sua : dellaPatch;
    for (;;) {
        nome = dialogo()
                   .chiediTesto(u"Inserire il nome della applicazione a cui si riferisce il database"_s,
                                u"Nome applicazione"_s, nome)
                   .value_or(QString())
                   .trimmed();
        if (nome.isEmpty())
            return {};
        if (!m_riferimento->esiste(u"SELECT 1 FROM Albi WHERE lower(albo) = lower(?)"_s, nome))
            dialogo().mostra(u"L'applicazione \"%1\" non esiste!"_s.arg(nome), Icona::Errore);
        else if (sua.isEmpty() || sua.compare(nome, Qt::CaseInsensitive) == 0
                 || dialogo().confermaConNo(
                     u"Il database è dell'applicazione \"%1\". Aggiornarlo come \"%2\"?"_s.arg(sua, nome)))
            return nome;
    }
}

void frmAggMain::aggiorna()
{
    m_riepilogo->clear();
    auto [applicazione, database, programma] = LeggiDatabaseScelto();
    if (!QFileInfo(database).isFile())
        return;
    if (!m_affidata && brunnakVietato(database)) {
        dialogo().mostra(u"Attenzione, per questioni di sicurezza non è consentita l'esecuzione della patch Brunnak.\n"
                         "Procedere con la funzione 'Controllo Aggiornamenti'"_s,
                         Icona::Errore);
        return done(Rejected);
    }
    if (applicazione.isEmpty())
        applicazione = ChiediNomeApplicazione(database);
    proseguiSe(!applicazione.isEmpty());
    if (m_conPatch)
        Patch(m_cartella, dialogo(), m_affidata).provaCartelle(); // an updated register needs the new programs

    const Richiesta richiesta{database, applicazione, m_descrizioni->isChecked() ? m_analisi : QString(),
                              m_affidata.has_value()};
    const Riepilogo riepilogo{
        [this](const QString &testo, bool nuovaRiga) { m_riepilogo->aggiungi(nuovaRiga ? u'\n' + testo : testo); }};
    lavora({m_elenco, m_file, m_seleziona, m_altro, m_descrizioni, m_aggiorna, m_esci, m_menu}, [&] {
        const Esito esito = AggiornaDatabase(richiesta, *m_riferimento, dialogo(), riepilogo);
        m_aggiornato |= esito == Esito::Completato;
        if (esito != Esito::Rinunciato)
            SalvaRiepilogo();
    });
}

void frmAggMain::SalvaRiepilogo()
{
    const QString programma = QFileInfo(QCoreApplication::arguments().front()).completeBaseName();
    const QString cartella =
        m_affidata ? QFileInfo(m_affidata->programma).path() : QCoreApplication::applicationDirPath();
    try {
        scriviFile(cartella + u'/' + programma + dialogo().adesso().toString(u"yyMMddHHmmss "_s) + u".log"_s,
                   (m_riepilogo->toPlainText() + u'\n').toUtf8());
    } catch (const Errore &) {
        dialogo().mostra(u"Non è possibile salvare il file log"_s, Icona::Nessuna, u"Salvataggio riepilogo"_s);
    }
}

void frmAggMain::reject()
{
    if (occupata())
        return;
    done(m_aggiornato ? Accepted : Rejected);
    if (!m_aggiornato)
        dialogo().mostra(u"Non è stato eseguito nessun aggiornamento al database. Operazione annullata!"_s,
                         Icona::Avviso);
    else if (m_conPatch)
        mostraPatch(dialogo(), m_cartella, FinestraPatch::DopoIlDatabase, m_affidata);
}

void mostraAggiornamento(Dialogo &dialogo, const std::optional<Installata> &affidata, const QString &Path)
{
    if (affidata && conPatch(Path) && giaAggiornato(affidata->database, Cartelle::cerca(Path, nomeRiferimento)))
        mostraPatch(dialogo, Path, FinestraPatch::DopoIlDatabase, affidata);
    else
        frmAggMain(dialogo, affidata, Path).exec();
}
