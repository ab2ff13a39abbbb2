/*
 * Lets the user export one register, of members or of trainees, to an Access file and, if ticked,
 * to an Excel workbook beside it. Both windows share one class; the Registro given to the
 * constructor picks the title, the proposed file name and the data. A run goes from the typed path
 * through controlla to EsportaDati, then to the list of incomplete people, and last to
 * EsportaExcel, which copies the file just written. Once the data is out, both buttons stay
 * disabled for as long as the window is open.
 */
#include "exchange/exports/web_export.h"
#include "exchange/unload/export_window.h"

using namespace Scarico;
using Tiravel::Registro;

// Writes a whole register for its publication on the web, once for each opening.
class frmTiravel : public FinestraEsportazione
{
public:
    frmTiravel(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
               Registro registro = Registro::Iscritti);

private:
    void sfoglia();
    void avvia();
    void elenca(const QStringList &incomplete);

    const Registro m_registro;
    QLineEdit *m_file = conNome(u"txtFileAccess"_s, new QLineEdit);
    QCheckBox *m_excel = conNome(u"chkExcel"_s, new QCheckBox(u"&Esporta anche in formato Excel"_s));
    QPlainTextEdit *m_incomplete = conNome(u"txtIncomplete"_s, new QPlainTextEdit);
    QPushButton *m_sfoglia = pulsante(u"cmdSfoglia"_s, u"S&foglia"_s, [this] { sfoglia(); });
    QPushButton *m_avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { avvia(); });
    // Set by the constructor after the layout is built, and shown by elenca when there is
    // something to list.
    QGroupBox *m_riquadroIncomplete = nullptr;
};

class frmTiravelPrat : public frmTiravel
{
public:
    frmTiravelPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : frmTiravel(sessione, apertura, padre, Registro::Praticanti)
    {
    }
};

static const Catalogo::Voce<frmTiravel> voceIscritti(u"frmTiravel", Area::Export);
static const Catalogo::Voce<frmTiravelPrat> vocePraticanti(u"frmTiravelPrat", Area::Export);

frmTiravel::frmTiravel(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Registro registro)
    : FinestraEsportazione(sessione, apertura, padre), m_registro(registro)
{
    setWindowTitle(registro == Registro::Iscritti ? u"Esportazione dati  per Tiravel"_s
                                                  : u"Esportazione dati Praticanti per Tiravel"_s);
    m_file->setMinimumWidth(50 * fontMetrics().averageCharWidth());
    m_incomplete->setReadOnly(true);
    m_incomplete->setTabChangesFocus(true);
    // One person is one line, so a long line scrolls sideways instead of looking like two people.
    m_incomplete->setLineWrapMode(QPlainTextEdit::NoWrap);
    m_incomplete->setMinimumWidth(90 * fontMetrics().averageCharWidth());
    m_avvio->setDefault(true);
    m_excel->setChecked(true); // the only one of the two that most programs read
    const Gruppo incomplete{u"Anagrafiche con dati troncati o mancanti", Colonna{m_incomplete}};
    const Colonna contenuto{
        Gruppo{u"Nome del file di Access", Fila{m_file, m_sfoglia}},
        m_excel,
        incomplete,
        Spazio{},
        Pulsanti{{}, {m_avvio, uscita()}},
    };
    disponi(this, contenuto);
    m_riquadroIncomplete = incomplete.riquadro();
    QSizePolicy cresce = m_riquadroIncomplete->sizePolicy();
    cresce.setVerticalStretch(100); // once it shows, spare room is for the list
    m_riquadroIncomplete->setSizePolicy(cresce);
    // The window opens without the list; elenca brings it back only when it has lines.
    m_riquadroIncomplete->hide();
}

void frmTiravel::sfoglia()
{
    // For members and the city Roma the dialog proposes TiravelRoma.mdb.
    const QString inizio = m_registro == Registro::Iscritti ? u"Tiravel"_s : u"TiravelPraticanti"_s;
    const QString percorso = dialogo().salvaFile(windowTitle(), inizio + sessione().collegio.citta + u".mdb"_s,
                                                 u"Database Access (*.mdb)"_s);
    // An empty path leaves what the field already holds.
    if (!percorso.isEmpty())
        m_file->setText(QDir::toNativeSeparators(percorso));
}

void frmTiravel::avvia()
{
    // Read once, so that the check, the export, the copy and the messages all speak of the same
    // file.
    const QString percorso = percorsoDigitato(m_file->text());
    // The workbook is checked here too, so that one that can't be written is found before the
    // export and not after it.
    Tiravel::controlla(sessione(), m_registro, percorso, m_excel->isChecked());
    const auto esito = conAvanzamento(
        [&](const Progresso &progresso) { return Tiravel::EsportaDati(sessione(), m_registro, percorso, progresso); });
    m_avvio->setEnabled(false);
    m_sfoglia->setEnabled(false);
    elenca(esito->incomplete);
    const QString &titolo = sessione().edizione.professionisti;
    const QString fatte = u"%1 anagrafiche esportate"_s.arg(esito->anagrafiche);
    const QString descrizione = u"\n\n"_s + Destinazione{percorso}.descrizione();
    // Without a workbook one message tells both the count and the destination; with it, the
    // destination waits until the workbook exists.
    if (!m_excel->isChecked())
        return dialogo().mostra(fatte + descrizione, Icona::Informazione, titolo);

    dialogo().mostra(fatte, Icona::Informazione, titolo);
    conAvanzamento(
        [&](const Progresso &progresso) { return Tiravel::EsportaExcel(sessione(), m_registro, percorso, progresso); });
    dialogo().mostra(u"File '%1' creato!"_s.arg(Tiravel::percorsoExcel(percorso)) + descrizione, Icona::Informazione,
                     titolo);
}

void frmTiravel::elenca(const QStringList &incomplete)
{
    if (incomplete.isEmpty())
        return;
    m_incomplete->setPlainText(incomplete.join(u'\n'));
    m_riquadroIncomplete->show();
    // A layout is recomputed lazily; activating it now makes sizeHint count the box that was just
    // shown.
    layout()->activate();
    // This only ever enlarges: a window of 900 x 300 with a hint of 800 x 500 becomes 900 x 500.
    resize(size().expandedTo(sizeHint()));
    mettiSulloSchermo(this);
}
