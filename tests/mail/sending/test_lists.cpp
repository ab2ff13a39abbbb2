/*
 * Drives the mail window as a user with several waiting lists would, choosing each step by a
 * seeded random generator, and compares what the server received with what was on the screen at
 * sending. Scrivania delivers the lists and then, until no row is left, opens a fresh window,
 * picks a list and edits, discards, removes or sends. Each sending notes the messages expected
 * from it, so a mix-up between lists shows up in the final comparison. A last test measures how
 * much room a long message takes.
 */
#include "mail/sending/message/draft.h"
#include "mail_office.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"

#include <QRandomGenerator>

using namespace Spedizione;

namespace {

// Lists with the same subject and an attachment of the same name wait side by side, and the user does with them
// whatever comes to his mind.
class Scrivania
{
public:
    // One recipient to a message, so that each person's mail can be compared by itself.
    explicit Scrivania(quint32 seme) : m_caso(seme) { m_ufficio.account(m_server.account(), {{u"MaxDest"_s, 1}}); }

    void consegna(const QString &lista)
    {
        std::vector<Destinatario> persone;
        for (const QChar numero : u"123"_s)
            persone.push_back(UfficioPosta::libero(lista + numero + u"@x.it"_s));
        // Only the second person has a letter of his own, and it holds his name, so a letter sent
        // to the wrong one would be noticed.
        persone[1].documenti = {file(u"lettera.pdf"_s, persone[1].nome)};
        // Sets the previous list aside. The message is then written in the window and stored with
        // cmdApplicaModifiche, as a user would do it.
        m_ufficio.coda.consegna(persone);
        Pilota &finestra = apri();
        finestra.scrivi(u"txtOggetto", u"Avviso");
        scrivi(finestra, lista);
        finestra.premi(u"cmdApplicaModifiche");
    }

    // Until nobody is left.
    void lavora()
    {
        while (m_ufficio.db.esiste(u"SELECT 1 FROM tmpMailFax"_s)) {
            Pilota &finestra = apri();
            const int recenti = int(m_ufficio.recenti().size());
            // With an empty current list a recent one must be chosen, or there would be nothing to
            // act on; otherwise it is an even chance.
            if (recenti > 0 && (finestra.righe(u"dbgElenco") == 0 || m_caso.bounded(2) == 0))
                scegliRecente(finestra, recenti);
            agisci(finestra);
        }
    }

    QStringList attesi() const { return m_attesi; }
    QStringList arrivati()
    {
        QStringList messaggi;
        for (const auto &[destinatari, eml] : m_server.ricevuti()) {
            const auto messaggio = Posta::Messaggio::leggi(eml);
            messaggi << destinatari.join(u' ') + u": "_s + messaggio.testo.trimmed();
            for (const Posta::Allegato &allegato : messaggio.allegati)
                messaggi.last() += u' ' + allegato.nome + u'=' + QString::fromUtf8(allegato.dati);
        }
        // The order of sending depends on the random choices, so both sides are sorted before they
        // are compared.
        messaggi.sort();
        return messaggi;
    }

private:
    QString file(const QString &nome, const QString &contenuto)
    {
        // Each file gets a numbered folder of its own. The names are the same on purpose, and a
        // later avviso.pdf must not overwrite one that a waiting list may still refer to.
        const QString cartella = m_ufficio.sessione.cartelle.padre() + u"file%1/"_s.arg(++m_file);
        creaCartella(cartella);
        scriviFile(cartella + nome, contenuto.toUtf8());
        return cartella + nome;
    }

    Pilota &apri()
    {
        m_finestra.reset();
        // The window asks about recent lists only if there are some, and the answer has to be
        // ready before it opens. The wait below lasts until that answer is used up.
        if (!m_ufficio.recenti().empty())
            m_ufficio.dialogo.rispondi(Risposta::No); // not the recent ones
        m_finestra = std::make_unique<Pilota>(m_ufficio.sessione, u"frmVekMailFax");
        m_finestra->attendi([&] { return m_ufficio.dialogo.finito(); });
        return *m_finestra;
    }

    void scegliRecente(Pilota &finestra, int quanti)
    {
        // A single recent list opens straight away, while several bring up a window to choose
        // from. Its handler has to be set before the menu is pressed.
        if (quanti > 1) {
            finestra.quandoSiApre(u"frmDatiRecenti", [&](Pilota &elenchi) {
                QCOMPARE(elenchi.righe(u"dbgElenchi"), quanti);
                elenchi.apriRiga(u"dbgElenchi", m_caso.bounded(quanti));
            });
        }
        finestra.premi(u"mnuVisualizza2");
    }

    // The text and the file tell of which list they are.
    void scrivi(Pilota &finestra, const QString &testo)
    {
        finestra.scrivi(u"txtMessaggio", testo);
        finestra.spunta(u"chkAllegati");
        // The earlier avviso.pdf is taken out first, so each message carries exactly one, with the
        // same text as its body.
        if (finestra.righe(u"lstAllegati") > 0)
            finestra.premi(u"cmdElimina");
        m_ufficio.dialogo.scrivi(file(u"avviso.pdf"_s, testo));
        finestra.premi(u"cmdInserisci");
    }

    void agisci(Pilota &finestra)
    {
        // Without its digit the name gives the list, as corso2 gives corso. The message must begin
        // with it, however many + and - were added since.
        const QString lista = finestra.cella(u"dbgElenco", 0, u"ds_dest").chopped(1);
        QVERIFY2(finestra.testo(u"txtMessaggio").startsWith(lista), qPrintable(lista));
        finestra.apriCella(u"dbgElenco", m_caso.bounded(finestra.righe(u"dbgElenco")), u"ds_dest");
        // Five equal chances, of which 3 and 4 both send, so the lists get shorter and the loop
        // comes to an end.
        switch (m_caso.bounded(5)) {
        case 0: // changes the message, and leaves it for later
            scrivi(finestra, finestra.testo(u"txtMessaggio") + u'+');
            finestra.premi(u"cmdApplicaModifiche");
            break;
        case 1: // ... and thinks better of it
            // If this text were stored in spite of the closing, the check at the top would fail
            // the next time the list is opened.
            scrivi(finestra, u"scartato"_s);
            m_ufficio.dialogo.rispondi(Risposta::Si);
            finestra.chiudi();
            break;
        case 2: { // takes somebody off while he writes
            const QString scritto = finestra.testo(u"txtMessaggio") + u'-';
            scrivi(finestra, scritto);
            m_ufficio.dialogo.rispondi(Risposta::Si);
            finestra.premi(u"cmdElimina1");
            // The one taken off was the last, so there is nobody to send to.
            if (finestra.righe(u"dbgElenco") == 0)
                break;
            // Moving to another row must not put the stored message back over the one being
            // written. It is sent without being applied first, and the person taken off is not
            // expected to get anything.
            finestra.apriCella(u"dbgElenco", 0, u"ds_dest");
            QCOMPARE(finestra.testo(u"txtMessaggio"), scritto);
            spedisci(finestra, false);
            break;
        }
        default: spedisci(finestra, m_caso.bounded(2) == 0);
        }
    }

    void spedisci(Pilota &finestra, bool interrompi)
    {
        const QString testo = finestra.testo(u"txtMessaggio");
        // Read before sending, because whoever has been served disappears from the grid.
        const QStringList nomi = finestra.colonna(u"dbgElenco", u"ds_dest");
        QObject::connect(finestra.trova<QProgressBar>(u"pgrInvio"), &QProgressBar::valueChanged, finestra.finestra(),
                         [&finestra, interrompi](int percento) {
                             // Stops at the first step between the ends. With three people that is
                             // after one, and two remain; with a single person the bar has no such
                             // step and he is served, which agrees with size - 1.
                             if (interrompi && percento > 0 && percento < 100)
                                 finestra.finestra()->findChild<QPushButton *>(u"cmdInterrompi"_s)->click();
                         });
        finestra.premi(u"cmdInvia");
        const QStringList rimasti = finestra.colonna(u"dbgElenco", u"ds_dest");
        QCOMPARE(rimasti.size(), interrompi ? nomi.size() - 1 : 0);
        for (const QString &nome : nomi) {
            if (rimasti.contains(nome))
                continue;
            m_attesi << u"%1@x.it: %2 avviso.pdf=%2"_s.arg(nome, testo);
            if (nome.endsWith(u'2'))
                m_attesi.last() += u" lettera.pdf="_s + nome;
        }
        m_attesi.sort();
    }

    UfficioPosta m_ufficio;
    ServerSmtp m_server;
    QRandomGenerator m_caso;
    // Declared after the office and the server, so the window is destroyed before the session it
    // works on.
    std::unique_ptr<Pilota> m_finestra;
    int m_file = 0;
    QStringList m_attesi; // what each should have got
};

} // namespace

class TestLists : public QObject
{
    Q_OBJECT

private slots:
    void everybodyGetsWhatWasWrittenForHim_data()
    {
        QTest::addColumn<quint32>("seme");
        // Fixed seeds make a failing run repeatable, and the row's name tells which one it was.
        for (quint32 seme = 1; seme <= 4; ++seme)
            QTest::addRow("%u", seme) << seme;
    }

    void everybodyGetsWhatWasWrittenForHim()
    {
        QFETCH(quint32, seme);
        Scrivania scrivania(seme);
        // Each delivery sets the one before it aside, so the work begins with corso current and
        // two recent lists behind it.
        for (const QString &lista : {u"assemblea"_s, u"sollecito"_s, u"corso"_s})
            scrivania.consegna(lista);
        scrivania.lavora();
        QCOMPARE(scrivania.arrivati(), scrivania.attesi());
    }

    void theMessageIsKeptOnceForItsList()
    {
        UfficioPosta ufficio;
        // Kept with each person the text would take 5,000 times 200,000 characters, about 1 GB.
        // The limit of 10 MB leaves room for the rows and a few copies of the text, but not for
        // one copy each.
        ufficio.coda.consegna(std::vector<Destinatario>(5000, UfficioPosta::libero(u"a@x.it"_s)));
        ApplicaModifiche(ufficio.coda, {.oggetto = u"Circolare"_s, .testo = u"x"_s.repeated(200'000)},
                         ufficio.dialogo.adesso());
        QVERIFY(ufficio.db.valore(u"PRAGMA coda.page_count"_s).toInt()
                    * ufficio.db.valore(u"PRAGMA coda.page_size"_s).toInt()
                < 10'000'000);
    }
};

PROVA(TestLists)
#include "test_lists.moc"
