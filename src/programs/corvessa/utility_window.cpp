/*
 * Lets the user back up, restore, compact and repair the register, and read the logs of that work.
 * Each command checks its conditions, asks where needed, and passes opera a function that works on
 * a Manutenzione and returns messages with their outcome. opera shows the state, runs the
 * function, reads the list of backups anew and only then shows the messages. When the window
 * closes, the office program is started again if it is known.
 */
#include "programs/corvessa/utility_window.h"

#include "platform/process/program.h"
#include "platform/values/ansi.h"
#include "ui/style.h"

namespace {

const QString info = u"Info"_s;
const QString attenzione = u"ATTENZIONE!"_s;

// Shows a log in a box of its own. A file that is empty or can't be opened leaves the box blank
// and the title at Log.
class frmLog : public FinestraDiServizio
{
public:
    frmLog(const QString &FileName, Dialogo &dialogo, QWidget *padre)
        : FinestraDiServizio(u"frmLog"_s, u"Log"_s, dialogo, padre)
    {
        auto *testo = new Diario(u"txtLog"_s);
        if (QFile file(FileName); file.open(QIODevice::ReadOnly | QIODevice::Text) && file.size() > 0) {
            testo->setPlainText(daAnsi(file.readAll()));
            testo->moveCursor(QTextCursor::End); // it grows for years, and the latest entry is the one wanted
            setWindowTitle(u"File di Log"_s);
        }
        disponi(this, Colonna{testo, Pulsanti{{}, {pulsante(u"cmdChiudi"_s, u"&Chiudi"_s, [this] { close(); })}}});
        resize(620, 520);
    }
};

} // namespace

frmCorvessa::frmCorvessa(const DatiUtilita &dati, Dialogo &dialogo)
    : FinestraDiServizio(u"frmCorvessa"_s, u"Utilità Database RAVI"_s, dialogo), m_dati(dati)
{
    // The commands and the list share one widget, so that a single setEnabled or one entry in
    // lavora covers them together.
    m_comandi = Colonna{Fila{pulsante(u"cmdCompatta"_s, u"&Compatta Kestrova"_s, [this] { compatta(); }),
                             pulsante(u"cmdRipristina"_s, u"&Ripristina Kestrova"_s, [this] { ripara(); }), Spazio{},
                             pulsante(u"cmdViewLog2"_s, u"Log"_s, [this] { mostraLog(m_dati.log2()); })},
                        conNome(u"Label2"_s, etichetta(u"Elenco dei backup effettuati:"_s, m_elenco)), m_elenco,
                        Fila{pulsante(u"cmdBackup"_s, u"&Effettua Backup"_s, [this] { backup(); }), m_ripristina,
                             pulsante(u"cmdAltroFile"_s, u"Altro &file..."_s, [this] { ripristinaAltroFile(); }),
                             Spazio{}, pulsante(u"cmdViewLog"_s, u"Log"_s, [this] { mostraLog(m_dati.log1()); })}}
                    .widget();
    m_comandi->layout()->setContentsMargins({});
    disponi(this, Colonna{conNome(u"Label1"_s, Stile::titolo(windowTitle())), m_comandi,
                          Pulsanti{{m_attendere, m_stato}, {m_annulla}}});
    m_attendere->hide();
    m_stato->hide();
    resize(560, 440);

    QAction *chiudi = azione(u"mnuChiudi"_s, {}, [this] { close(); });
    chiudi->setShortcut(Qt::CTRL | Qt::Key_X);
    addAction(chiudi);
    // Goes through the button rather than calling the restore directly: a click on a disabled
    // button does nothing, so the double click obeys the same condition.
    connect(m_elenco, &QListWidget::doubleClicked, m_ripristina, &QPushButton::click);
    // Without folder, application or workstation no backup or log could be named, so the commands
    // stay off and the list isn't read.
    m_comandi->setEnabled(m_dati.completi());
    if (m_dati.completi())
        AggiornaElencoBackup();
}

void frmCorvessa::done(int esito)
{
    // Once the window is hidden, a further call doesn't start the program a second time. An empty
    // path doesn't exist, so nothing is started then either.
    if (isVisible() && QFileInfo::exists(m_dati.programma))
        tenta([this] { Programma{m_dati.programma}.avvia(); });
    FinestraDiServizio::done(esito);
}

void frmCorvessa::AggiornaElencoBackup()
{
    // Row n of the list stands for m_backup[n], and RipristinaScelto relies on it: the two must be
    // filled together and in the same order.
    m_backup = elencoBackup(m_dati);
    m_elenco->clear();
    for (const Backup &backup : m_backup)
        m_elenco->addItem(u"Backup creato il %1 alle ore %2 (%3)"_s.arg(
            backup.momento.toString(u"dd/MM/yyyy"_s), backup.momento.toString(u"HH:mm:ss"_s), backup.postazione));
    m_elenco->setCurrentRow(0);
    m_ripristina->setEnabled(!m_backup.empty());
}

void frmCorvessa::opera(const QString &stato, const Operazione &operazione)
{
    m_stato->setText(stato);
    m_attendere->show();
    m_stato->show();
    // Also covers the way out by an exception, when the lines below are not reached.
    const auto finito = qScopeGuard([this] {
        m_attendere->hide();
        m_stato->hide();
    });
    Esiti esiti;
    lavora({m_comandi, m_annulla}, [&] {
        dialogo().attendi(std::chrono::seconds(1)); // the office program may still be closing
        try {
            // Built inside the try because its constructor throws DatabaseAperto when the register
            // is in use. It ends with this block, and the exclusive use of the register with it.
            Manutenzione manutenzione(m_dati, dialogo(), stato);
            esiti = operazione(manutenzione);
        } catch (const Interrotto &fermata) {
            esiti = {{true, fermata.testo}}; // a restore may have made its backup, which the list must show
        } catch (const DatabaseAperto &aperto) { // by which program, and where
            throw Rifiuto(QString::fromUtf8(aperto.what()), {}, Icona::Informazione, info);
        }
    });
    // Only now: the other workstations don't wait for somebody to close a box.
    m_attendere->hide();
    // The state stays visible only if the operation has replaced its text by a result. A backup
    // that succeeds does so, while a compaction leaves the text as it was and the line disappears.
    m_stato->setVisible(m_stato->text() != stato);
    AggiornaElencoBackup();
    // There may be more than one message: a failed compaction shows its own first, then whether
    // the old register still opens.
    for (const auto &[riuscito, testo] : esiti)
        dialogo().mostra(testo, riuscito ? Icona::Informazione : Icona::Errore, riuscito ? info : attenzione);
}

frmCorvessa::Esito frmCorvessa::esitoDelRipristino(bool riuscito)
{
    return {riuscito, riuscito ? u"Ripristino del database effettuato correttamente!"_s
                               : u"Si è verificato un errore durante il ripristino del database"_s};
}

void frmCorvessa::backup()
{
    proseguiSe(QFileInfo::exists(m_dati.database));
    opera(u"Creazione del backup in corso..."_s, [this](Manutenzione &manutenzione) -> Esiti {
        if (!manutenzione.CreaBackup())
            return {{false, u"Si è verificato un errore durante la copia del database."_s}};
        m_stato->setText(u"Backup del database creato correttamente!"_s);
        return {{true, m_stato->text()}};
    });
}

void frmCorvessa::RipristinaScelto()
{
    // The current row is -1 when the list is empty, which must not become an index.
    proseguiSe(m_elenco->currentRow() >= 0);
    RipristinaBackup(m_backup.at(size_t(m_elenco->currentRow())).percorso);
}

// A copy that was kept elsewhere, or has another name.
void frmCorvessa::ripristinaAltroFile()
{
    const QString file =
        dialogo().apriFile(u"Backup da ripristinare"_s, m_dati.cartella, u"Database (*.mdb);;Tutti i file (*)"_s);
    proseguiSe(!file.isEmpty());
    // Canonical paths see through links and relative parts, so the register can't be chosen as its
    // own backup under another spelling.
    esigi(QFileInfo(file).canonicalFilePath() != QFileInfo(m_dati.database).canonicalFilePath()
              && copiaDelRegistro(m_dati, file),
          u"Il file %1 non è una copia di questo registro."_s.arg(QDir::toNativeSeparators(file)));
    const QString attuale = enteDi(m_dati.database), suo = enteDi(file);
    // No question is asked when both have the same owner, or when that of the present register
    // can't be read, as with a damaged one. If only the chosen file gives no owner, the texts
    // differ and the user is asked.
    proseguiSe(attuale.isEmpty() || attuale == suo
               || dialogo().confermaConNo(u"Il file è il registro di \"%1\", e questo è di \"%2\".\n"
                                          "È davvero una sua copia?"_s.arg(suo, attuale),
                                          attenzione, Icona::Avviso));
    RipristinaBackup(file);
}

void frmCorvessa::RipristinaBackup(const QString &backup)
{
    // Only Si goes on: No, which is preselected, and Annulla both end here.
    proseguiSe(dialogo().domanda(u"Il database KESTROVA.MDB verrà sostituito con il BACKUP selezionato.\n"
                                 "Per precauzioni verrà creata una copia in locale. Si desidera continuare ?"_s,
                                 u"Conferma ripristina backup"_s, {Risposta::Si, Risposta::No, Risposta::Annulla},
                                 Icona::Domanda, Risposta::No)
               == Risposta::Si);
    // Looked at after the answer, since the file may have gone since the list was read.
    proseguiSe(QFileInfo::exists(backup));
    // backup may refer to an element of m_backup, which opera replaces when it reads the list
    // again. It may be used inside this function, but not after opera has returned.
    opera(u"Ripristino del backup in corso..."_s, [&](Manutenzione &manutenzione) -> Esiti {
        if (!manutenzione.RipristinaBackup(backup))
            return {{false, u"Ripristino del database di backup non effettuato!"_s}};
        m_stato->setText(u"Ripristino del backup effettuato!"_s);
        return {{true, u"Ripristino del database di backup effettuato correttamente!"_s}};
    });
}

void frmCorvessa::compatta()
{
    proseguiSe(QFileInfo::exists(m_dati.database));
    opera(u"Compattazione in corso del database..."_s, [](Manutenzione &manutenzione) -> Esiti {
        const Manutenzione::Compattazione esito = manutenzione.CompattaDatabase();
        if (esito == Manutenzione::Compattato)
            return {{true, u"Compattazione eseguita correttamente!"_s}};
        if (esito == Manutenzione::NonSostituito)
            return {{false, u"Impossibile continuare con la compattazione!"_s}};
        // RipristinaCopia runs while this list is being built, so it still has the same
        // Manutenzione and its hold on the register.
        return {
            {false,
             u"Si è verificato un errore durante la compattazione, avverrà il ripristino del database precedente..."_s},
            esitoDelRipristino(manutenzione.RipristinaCopia())};
    });
}

void frmCorvessa::ripara()
{
    // A repair needs a file to read. If the register is missing altogether, restoring a backup is
    // the way, and that doesn't ask for this file.
    proseguiSe(QFileInfo::exists(m_dati.database));
    opera(u"Ripristino del database in corso..."_s,
          [](Manutenzione &manutenzione) { return Esiti{esitoDelRipristino(manutenzione.RiparaDatabase())}; });
}

void frmCorvessa::mostraLog(const QString &FileName)
{
    esigi(QFileInfo::exists(FileName), u"File di log non trovato!"_s, {}, Icona::Informazione, attenzione);
    frmLog(FileName, dialogo(), this).exec();
}
