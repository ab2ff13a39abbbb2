/*
 * Runs the program for the tests as an office would use it, one working day at a time. The
 * constructor starts the servers and sets the environment; ilGiorno then opens the register, logs
 * in and creates the driver of the main window, which apre uses to reach the others. The scripted
 * dialogue outlives each day, so it carries the clock, the queued answers and the messages that
 * legge checks.
 */
#include "story/office.h"

#include "platform/documents/word_document.h"
#include "platform/values/format.h"
#include "shell/first_start.h"
#include "shell/login_window.h"
#include "support/test_online_service.h"

Ufficio::Ufficio()
{
    // Each server makes its own certificate the only trusted one.
    const auto certificato = [] { return leggiFile(qEnvironmentVariable("SSL_CERT_FILE")); };
    pec.emplace(ServerSmtp::Implicita);
    // Has to be read before the next server starts, because that one points SSL_CERT_FILE at its
    // own certificate. The joined file lets the program trust both.
    const QByteArray primo = certificato();
    conservazione.emplace();
    scriviFile(percorso(u"fidati.pem"_s), primo + certificato());
    qputenv("SSL_CERT_FILE", QFile::encodeName(percorso(u"fidati.pem"_s)));

    // Letters in the making get a folder that no other test writes in; the database server can't live there.
    const PostgresProva avviato(u"online"_s);
    creaCartella(percorso(u"tmp"_s));
    qputenv("TMPDIR", QFile::encodeName(percorso(u"tmp"_s)));
}

Ufficio::~Ufficio()
{
    chiude();
}

void Ufficio::ilGiorno(QStringView giorno, const Azioni &primaPassword, const Azioni &datiDellEnte)
{
    chiude();
    // The clock is set before the register is opened, so that everything from the opening on sees
    // the new day.
    dialogo.impostaAdesso({dataDaTesto(giorno.toString()), QTime(9, 0)});
    m_registro = RegistroAperto::apri(registro(), edizione, dialogo);

    Pilota avvio;
    if (primaPassword)
        avvio.quandoSiApre(u"frmParametri13", primaPassword);
    avvio.quandoSiApre(u"frmLogin", [](Pilota &accesso) {
        accesso.scrivi(u"txtUtente", u"SYSADM");
        accesso.scrivi(u"txtPassword", password);
        accesso.premi(u"cmdAccedi");
    });
    avvio.agisci(u"l'avvio", [this] { sessione().utente = chiediAccesso(sessione()).value_or(Utente()); });
    // The user's code is known only after the login, so the database learns it here.
    sessione().db.impostaPostazione({sessione().utente.codice, sessione().postazione});
    if (datiDellEnte)
        avvio.quandoSiApre(u"frm03", datiDellEnte);
    avvio.agisci(u"il primo avvio", [this] { QVERIFY(completaPrimoAvvio(sessione())); });
    m_principale.emplace(sessione(), u"frmMain");
}

void Ufficio::chiude()
{
    // The window works on the session that the register owns, so it goes first. On the first day
    // both are empty and nothing happens.
    m_principale.reset();
    m_registro.reset();
}

void Ufficio::apre(const Pilota::Nome &voce, const Pilota::Nome &finestra, const Azioni &azioni)
{
    static const QStringList affiancate{u"Ravi"_s, u"Praticanti"_s, u"Quote"_s, u"Protocollo"_s};
    // Other entries hold the press until their window closes, so the handler has to be registered
    // beforehand. These four return at once, and their window is then looked up by name and worked
    // from here.
    if (!affiancate.contains(voce.testo)) {
        m_principale->quandoSiApre(finestra, azioni);
        return m_principale->premi(voce);
    }
    m_principale->premi(voce);
    QWidget *aperta = m_principale->finestra()->findChild<QWidget *>(finestra.testo);
    if (!aperta)
        throw Pilota::Impossibile(finestra, u"non si è aperta"_s);
    Pilota accanto(aperta);
    azioni(accanto);
    accanto.chiudi();
    // Carries out pending deletions now. A closed window still in the tree could be found by its
    // name the next time.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void Ufficio::conferma(Pilota &finestra, const Pilota::Nome &pulsante, int domande)
{
    // The questions come up during the press, so the answers must be waiting.
    for (int i = 0; i < domande; ++i)
        dialogo.rispondi(Risposta::Si);
    finestra.premi(pulsante);
}

void Ufficio::legge(std::initializer_list<QStringView> attesi, Luogo dove)
{
    const QStringList detti = dialogo.detti();
    const auto comeAtteso = [](const QString &detto, QStringView atteso) { return detto.contains(atteso); };
    // Number and order must match too: two messages against one expected fail even if the first
    // fits.
    if (!std::ranges::equal(detti, attesi, comeAtteso))
        throw Pilota::Impossibile({u"il programma", dove}, u"ha detto: [%1]"_s.arg(detti.join(u"] ["_s)));
    // An answer still queued means that a question never came.
    if (!dialogo.finito())
        throw Pilota::Impossibile({u"una domanda", dove}, u"non è stata fatta"_s);
}

QString Ufficio::dati(const QString &sql)
{
    return righeInChiaro(sessione().db, sql).join(u" | "_s);
}

QString Ufficio::documento()
{
    const QStringList aperti = dialogo.documenti();
    // With no letter or several, the count is returned, such as "2 documenti", so a failed
    // comparison shows it.
    return aperti.size() == 1 ? DocumentoWord(aperti.front()).testo() : u"%1 documenti"_s.arg(aperti.size());
}
