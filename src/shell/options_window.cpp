/*
 * Lets the user name the register's database, either before a register is open or while the
 * program runs. Both dialogues share CampoDatabase, a box with a button that looks for the file.
 * chiediDatabase hands the chosen path back to its caller and may offer a remedy for the refused
 * one. frmOpzioni tests the path by opening it, and then only stores it in the settings.
 */
#include "shell/options_window.h"

#include "core/open_register.h"
#include "core/window.h"
#include "shell/startup.h"
#include "ui/fields.h"

namespace {

// The path of the database with the button that looks for it.
class CampoDatabase : public QWidget
{
public:
    CampoDatabase(Dialogo &dialogo, const QString &percorso)
        : m_dialogo(dialogo), m_percorso(conNome(u"txtPercorso"_s, new CampoTesto))
    {
        m_percorso->setMinimumWidth(420);
        m_percorso->setText(QDir::toNativeSeparators(percorso));
        setFocusProxy(m_percorso);
        auto *sfoglia = new QPushButton(u"&Sfoglia..."_s);
        // In a dialogue an auto-default button can become the one that Enter presses; this one
        // must not take that place from the confirming button.
        sfoglia->setAutoDefault(false);
        connect(sfoglia, &QPushButton::clicked, this, &CampoDatabase::sfoglia);
        disponi(this, Fila{m_percorso, sfoglia});
        layout()->setContentsMargins({});
    }
    // The box shows the platform's own separators, while callers get forward slashes.
    // chiediDatabase relies on this when it compares the text with the path it was given.
    QString percorso() const { return QDir::fromNativeSeparators(m_percorso->testo()); }
    const QLineEdit *casella() const { return m_percorso; }

private:
    void sfoglia()
    {
        const QString scelto = m_dialogo.apriFile(u"Database dei Ravi"_s, QFileInfo(percorso()).path(),
                                                  u"Database (*.mdb);;Tutti i file (*)"_s);
        if (!scelto.isEmpty())
            m_percorso->setText(QDir::toNativeSeparators(scelto));
    }

    Dialogo &m_dialogo;
    CampoTesto *m_percorso;
};

} // namespace

QString chiediDatabase(Dialogo &dialogo, const QString &percorso, const QString &motivo,
                       const std::optional<Rimedio> &rimedio)
{
    // Accepted is 1 and Rejected is 0, so this result is 2 and cannot be mistaken for either.
    constexpr int rimediare = QDialog::Accepted + 1;
    QDialog finestra;
    finestra.setObjectName(u"frmOpzioni"_s);
    finestra.setWindowTitle(u"Opzioni Database"_s);
    auto *campo = new CampoDatabase(dialogo, percorso);
    auto *spiegazione = new Scritta(motivo);
    spiegazione->setWordWrap(true);
    spiegazione->setTextInteractionFlags(Qt::TextSelectableByMouse); // it may hold a command
    auto *pulsanti = new QDialogButtonBox;
    QPushButton *conferma = pulsanti->addButton(u"&Conferma"_s, QDialogButtonBox::AcceptRole);
    pulsanti->addButton(u"&Annulla"_s, QDialogButtonBox::RejectRole);
    QObject::connect(pulsanti, &QDialogButtonBox::accepted, &finestra, &QDialog::accept);
    QObject::connect(pulsanti, &QDialogButtonBox::rejected, &finestra, &QDialog::reject);
    disponi(&finestra, Colonna{spiegazione, Modulo{{u"&Percorso Database", campo}}, pulsanti});
    campo->setFocus();
    if (rimedio) {
        auto *pulsante = conNome(u"cmdRimedio"_s, new QPushButton(rimedio->testo));
        pulsanti->addButton(pulsante, QDialogButtonBox::ActionRole);
        QObject::connect(pulsante, &QPushButton::clicked, &finestra, [&finestra] { finestra.done(rimediare); });
        pulsante->setDefault(true);
        pulsante->setFocus();
        // It helps the refused register: whoever names another one confirms that.
        QObject::connect(campo->casella(), &QLineEdit::textChanged, pulsante, [=] {
            // Typing another path disables the remedy and gives Enter to the confirming button;
            // typing the refused path again turns both back. The comparison is by text, so another
            // spelling of the same file counts as another one.
            const bool rifiutato = campo->percorso() == percorso;
            pulsante->setEnabled(rifiutato);
            (rifiutato ? pulsante : conferma)->setDefault(true);
        });
    }
    const int scelta = finestra.exec();
    // The remedy works on the refused path, whatever the box holds. When it returns false another
    // program takes over, and the caller gets the same empty path as after a refusal by the user.
    if (scelta == rimediare)
        return rimedio->applica() ? percorso : QString();
    return scelta == QDialog::Accepted ? campo->percorso() : QString();
}

// The same choice while the program runs: the new database counts from the next start.
class frmOpzioni : public Finestra
{
public:
    frmOpzioni(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();

    CampoDatabase *m_campo;
};

static const Catalogo::Voce<frmOpzioni> voce(u"frmOpzioni", Area::Amministratori);

frmOpzioni::frmOpzioni(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_campo(new CampoDatabase(sessione.dialogo, sessione.db.percorso()))
{
    setWindowTitle(u"Opzioni Database"_s);
    QPushButton *conferma = pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { this->conferma(); });
    disponi(this, Colonna{Modulo{{u"&Percorso Database", m_campo}},
                          Pulsanti{{}, {conferma, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
}

void frmOpzioni::conferma()
{
    const QString percorso = m_campo->percorso();
    // Compared as files and not as text: another spelling of the database in use closes the window
    // without a new setting or a message.
    if (QFileInfo(percorso) == QFileInfo(db().percorso())) {
        close();
        return;
    }
    try {
        // Opened only as a test. Nobody keeps the result, so the register is closed again at once.
        RegistroAperto::apri(percorso, sessione().edizione.codice, dialogo()); // throws when it is not a good one
    } catch (const RegistroRifiutato &rifiutato) {
        // A damaged register is passed on as an error and never reaches the setting; one refused
        // for another reason can still be chosen after a question.
        if (rifiutato.motivo == RegistroRifiutato::Danneggiato)
            throw;
        proseguiSe(dialogo().confermaConNo(QString::fromUtf8(rifiutato.what())
                                           + u"\n\nSceglierlo lo stesso? Il prossimo avvio offre di aggiornare."_s));
    }
    // The session keeps the register it has open: databaseAttuale reads this setting at the next
    // start.
    QSettings().setValue(PostazioneLocale::percorsoDatabase, percorso);
    close();
    dialogo().mostra(u"Il nuovo database è stato scelto.\nChiudi il programma e avvialo di nuovo per usarlo."_s);
}
