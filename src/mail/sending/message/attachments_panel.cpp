/*
 * Keeps the files attached to a message and mirrors them in its widgets. m_allegati is what
 * counts: the visible list is rebuilt from it by StatoAllegati(), which also sets the buttons.
 * Files from the disk and reports from the chooser both enter through Inserisci_Allegato(), which
 * refuses a name that is already there. Clearing the tick box empties the list, while the
 * documents of a single recipient are only displayed and don't enter m_allegati.
 */
#include "mail/sending/message/attachments_panel.h"

#include "mail/sending/run/personal_reports.h"
#include "prints/data/user_report.h"

namespace Spedizione {
namespace {

QString filtri(Coda::Tabella tabella)
{
    QStringList filtri{u"Rich Text Format (*.rtf)"_s,
                       u"Documento di testo (*.txt)"_s,
                       u"Documento Microsoft Word (*.doc *.docx)"_s,
                       u"Foglio di lavoro Microsoft Excel (*.xls *.xlsx)"_s,
                       u"Database di Microsoft Access (solo e-mail!) (*.mdb)"_s,
                       u"Presentazione Microsoft PowerPoint (solo e-mail!) (*.ppt *.pps)"_s,
                       u"File di immagine (*.gif *.jpg *.jpeg *.bmp *.pcx)"_s,
                       u"Tutti i file (*)"_s};
    // Index 2 is the Word entry and the last one is "all files", so a change in the order above
    // has to be followed here.
    filtri.move(tabella == Coda::tmppf ? 2 : filtri.size() - 1, 0); // the first one is chosen
    return filtri.join(u";;");
}

// The rows keep the order of percorsi, on which TogliAllegato() depends.
void mostraFile(QListWidget *lista, const QStringList &percorsi)
{
    lista->clear();
    for (const QString &percorso : percorsi)
        (new QListWidgetItem(QFileInfo(percorso).fileName(), lista))->setToolTip(percorso);
}

} // namespace

PannelloAllegati::PannelloAllegati(Finestra &finestra, const Coda &coda)
    : m_finestra(finestra),
      m_coda(coda),
      m_inserisci(finestra.pulsante(u"cmdInserisci"_s, u"I&nserisci allegato"_s, [this] { scegliFile(); })),
      m_genera(finestra.pulsante(u"cmdGenera"_s, u"&Genera allegato"_s, [this] { scegliReport(); })),
      m_rimuovi(finestra.pulsante(u"cmdElimina"_s, u"&Rimuovi allegato"_s, [this] { TogliAllegato(); }))
{
    const bool vecchia = coda.tabella() == Coda::tmppf;
    setObjectName(u"fraListaAllegati"_s);
    setTitle(vecchia ? u"Lista Allegati ( Posta Elettronica - Fax )"_s : u"Lista Allegati"_s);
    for (QListWidget *lista : {m_lista, m_documenti})
        lista->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    m_genera->setToolTip(u"Genera PDF allegato da report Ravi"_s);
    disponi(this, Fila{Colonna{m_lista, m_titoloDocumenti, m_documenti},
                       Colonna{m_spunta, m_inserisci, m_genera, m_rimuovi, Spazio{}}});
    m_genera->setHidden(vecchia || coda.sessione().edizione.e({u"VEKMAILPEC"}));
    // Unticking calls imposta(), which unticks the box once more; as its state no longer changes,
    // no second signal follows.
    finestra.quando(m_spunta, &QCheckBox::toggled, [this](bool si) { si ? StatoAllegati() : imposta({}); });
    StatoAllegati();
    mostraDocumenti();
}

// The list is assigned before the box is touched, because a change of the box emits toggled and
// its handler already works on m_allegati.
void PannelloAllegati::imposta(const QList<FileAllegato> &allegati)
{
    m_allegati = allegati;
    m_spunta->setChecked(!allegati.isEmpty());
    // Not left to the signal, which stays silent when the box keeps its state, as when a second
    // file joins the first.
    StatoAllegati();
}

// An empty list hides both the title and the list, which is what a call without arguments does.
void PannelloAllegati::mostraDocumenti(const QString &destinatario, const QStringList &documenti)
{
    m_titoloDocumenti->setText(u"Solo per "_s + destinatario);
    mostraFile(m_documenti, documenti);
    m_titoloDocumenti->setHidden(documenti.isEmpty());
    m_documenti->setHidden(documenti.isEmpty());
}

void PannelloAllegati::Inserisci_Allegato(const FileAllegato &allegato)
{
    const QFileInfo file(allegato.percorso);
    // A file lying directly in the common attachments folder isn't added; the box is only brought
    // back in line with the list.
    if (file.dir() == QDir(m_finestra.sessione().cartelle.allegati()))
        return m_spunta->setChecked(!m_allegati.isEmpty());
    // Only the names are compared, without regard to case: a/Foto.jpg and b/foto.JPG clash. The
    // copies for the list all go into one folder under these names, where two alike would share a
    // file.
    for (const FileAllegato &presente : std::as_const(m_allegati))
        esigi(QFileInfo(presente.percorso).fileName().compare(file.fileName(), Qt::CaseInsensitive) != 0,
              u"Allegato esistente"_s, {}, Icona::Informazione, u"Info"_s);
    imposta(m_allegati + QList{allegato});
}

void PannelloAllegati::scegliFile()
{
    const QString file = m_finestra.dialogo().apriFile(u"Seleziona file da allegare"_s, {}, filtri(m_coda.tabella()));
    // An empty path is no file either, so it adds nothing.
    if (QFileInfo(file).isFile())
        Inserisci_Allegato({file});
}

void PannelloAllegati::scegliReport()
{
    const Sessione &sessione = m_finestra.sessione();
    const Passaggio scelta =
        Catalogo::apri(sessione, u"frmStampeUtenteElenco"_s, {.operazione = tipoDeiReport(m_coda)}, &m_finestra);
    if (!scelta.confermato)
        return;
    // A report whose file can't be found adds nothing. The true marks it as a report, as
    // allegatiDa() does when it reads the list back.
    if (const QString report = sessione.cartelle.trovaFileStampa(scelta.dati.come<ReportUtente>().NomeFile);
        !report.isEmpty())
        Inserisci_Allegato({report, true});
}

void PannelloAllegati::TogliAllegato()
{
    if (m_lista->currentRow() < 0)
        return;
    m_allegati.removeAt(m_lista->currentRow());
    StatoAllegati();
}

void PannelloAllegati::StatoAllegati()
{
    QStringList file;
    for (const FileAllegato &allegato : std::as_const(m_allegati))
        file << allegato.percorso;
    mostraFile(m_lista, file);
    // The last file becomes current, so repeated removals work their way up. For an empty list
    // this is row -1, at which TogliAllegato() stops.
    m_lista->setCurrentRow(m_lista->count() - 1);
    const bool attivo = m_spunta->isChecked();
    m_lista->setEnabled(attivo);
    m_inserisci->setEnabled(attivo);
    m_genera->setEnabled(attivo && Catalogo::apribile(m_finestra.sessione(), u"frmStampeUtenteElenco"_s));
    m_rimuovi->setEnabled(attivo && !m_allegati.isEmpty());
}

} // namespace Spedizione
