/*
 * Checks the register of council deliberations: numbering, topics, search, printing and deletion.
 * Some tests work through the windows, while the search tests build the condition and run it
 * directly on the database, comparing the number of rows. Topics are tied to a deliberation by its
 * number as text, so a change of number has to carry them along.
 */
#include "printed.h"
#include "protocol/directory/deliberations/council_register.h"
#include "support/test_entries.h"
#include "support/test_main.h"

namespace {

// Deliberation 11/2026 has topic 3 alone. Its note ends in a percent sign, for the search that
// must take that sign literally.
struct Ufficio : RegistroProva
{
    Ufficio()
    {
        db.esegui(u"INSERT INTO delib_contenuti VALUES (1, 'Bilancio'), (2, 'Corsi'), (3, 'Quote')"_s);
        RegistroDelibere::aggiungi(
            sessione,
            {{u"delibera"_s, u"11/2026"_s}, {u"dt_delibera"_s, QDate(2026, 1, 9)}, {u"note"_s, u"Sconto 5%"_s}}, {3});
    }
    // Each link as number:topic, sorted as text, so that one comparison shows links lost, left
    // behind or doubled.
    QString argomenti()
    {
        return colonnaDi(db, u"SELECT delibera || ':' || id_contenuti FROM delib_reg_contenuti ORDER BY 1"_s)
            .join(u' ');
    }
};

} // namespace

class TestCouncilRegister : public QObject
{
    Q_OBJECT

private slots:
    void topicsFollowANewNumber()
    {
        Ufficio prova;
        Pilota delibere(prova.sessione, u"frmDelibRegistrazione");
        delibere.premi(u"cmdInserisce");
        delibere.scrivi(u"f_mskDelibera", u"12/2026");
        delibere.scrivi(u"sf_txtNote", u"Consuntivo");
        // Rows 0 and 2 are Bilancio and Quote, topics 1 and 3. The handler is set before
        // cmdContenuti, which opens the window.
        delibere.quandoSiApre(u"frmDelibSelContenuti", [](Pilota &scelta) {
            scelta.seleziona(u"lstContenutiDisp", {0, 2});
            scelta.premi(u"cmdAggiunge");
            scelta.premi(u"cmdOK");
        });
        delibere.premi(u"cmdContenuti");
        delibere.premi(u"cmdConferma");

        delibere.premi(u"cmdModifica");
        // The number is taken, so the change is refused and the window stays in editing: the next
        // number is typed without pressing cmdModifica again.
        delibere.scrivi(u"f_mskDelibera", u"11/2026");
        delibere.premi(u"cmdConferma");
        QCOMPARE(prova.dialogo.detti(),
                 QStringList{u"La delibera è già presente in archivio !\n"
                             "Se è di un altro anno, si può scrivere con l'anno, come 12/2027."_s});
        delibere.scrivi(u"f_mskDelibera", u"13/2026");
        delibere.premi(u"cmdConferma");
        // No link is left under 12/2026, and the one of 11/2026 is untouched by the refused
        // attempt.
        QCOMPARE(prova.argomenti(), u"11/2026:3 13/2026:1 13/2026:3"_s);

        delibere.scrivi(u"mskDeliberaDal", u"13/2026");
        delibere.premi(u"cmdRicerca");
        QCOMPARE(delibere.colonna(u"grdDelibRegistrazione", u"delibera"), QStringList{u"13/2026"_s});
        // Prints what the last search found, so 11/2026 must be missing; mnuTutte below ignores
        // the search.
        delibere.premi(u"mnuRicercate");
        const QString foglio = stampato(prova, delibere);
        QVERIFY2(foglio.contains(u"13/2026") && foglio.contains(u"Bilancio") && !foglio.contains(u"11/2026"),
                 qPrintable(foglio));
        delibere.premi(u"mnuTutte");
        QVERIFY(stampato(prova, delibere).contains(u"11/2026"));

        prova.dialogo.rispondi(Risposta::Si);
        delibere.premi(u"cmdElimina");
        // Deleting 13/2026 takes its two links with it.
        QCOMPARE(prova.argomenti(), u"11/2026:3"_s);
    }

    void allConditionsOfASearchHold()
    {
        Ufficio prova;
        RegistroDelibere::aggiungi(prova.sessione, {{u"delibera"_s, u"12/2026"_s}, {u"note"_s, u"Sconto 50"_s}},
                                   {1, 3});
        // The limits are inclusive: 11/2026 and its own date both find it. "5%" must not find
        // "Sconto 50", as it would if the sign were a wildcard. Topics 1 and 3 together find
        // 12/2026 alone, since a deliberation must have every topic asked for.
        const std::vector<std::pair<RegistroDelibere::Ricerca, int>> casi{{{}, 2},
                                                                          {{.alla = u"11/2026"_s}, 1},
                                                                          {{.al = QDate(2026, 1, 9)}, 1},
                                                                          {{.oggetto = u"5%"_s}, 1},
                                                                          {{.argomenti = {1, 3}}, 1},
                                                                          {{.argomenti = {2}}, 0}};
        for (const auto &[ricerca, attese] : casi) {
            const Condizione sql = ricerca.istruzione(prova.db);
            QCOMPARE(int(prova.db.tutte(sql.testo, sql.valori).size()), attese);
        }
    }

    void numbersAreComparedAsNumbers()
    {
        RegistroProva prova;
        for (int numero = 1; numero <= 20; ++numero)
            RegistroDelibere::aggiungi(prova.sessione, {{u"delibera"_s, u"%1/2026"_s.arg(numero)}}, {});
        // The year may come before the number, or be absent, as in "9 bis", where it is taken from
        // the date.
        for (const QString &numero : {u"2025/8"_s, u"2025/9"_s, u"9 bis"_s})
            RegistroDelibere::aggiungi(prova.sessione, {{u"delibera"_s, numero}, {u"dt_delibera"_s, QDate(2025, 3, 1)}},
                                       {});
        // As text 10/2026 would come before 8/2026. From 8/2026 to 12/2026 there are 5. Without a
        // year, 8 to 12 counts those 5 plus 2025/8, 2025/9 and 9 bis, hence 8. From 2025/9 to
        // 2026/1 there are 2025/9, 9 bis and 1/2026. An empty limit leaves that side open.
        for (const auto &[dalla, alla, attese] : {std::tuple(u"1/2026"_s, u"20/2026"_s, 20),
                                                  {u"8/2026"_s, u"12/2026"_s, 5},
                                                  {u"8"_s, u"12"_s, 8},
                                                  {u"2025/9"_s, u"2026/1"_s, 3},
                                                  {u"20"_s, QString(), 1},
                                                  {QString(), u"8/2025"_s, 1}}) {
            const Condizione sql = RegistroDelibere::Ricerca{.dalla = dalla, .alla = alla}.istruzione(prova.db);
            QCOMPARE(int(prova.db.tutte(sql.testo, sql.valori).size()), attese);
        }
    }

    void aTopicInUseStays()
    {
        Ufficio prova;
        Pilota argomenti(prova.sessione, u"frmDelibContenuti");
        // Row 2 is Quote, the topic that 11/2026 uses. The Yes accepts the deletion, which is then
        // refused.
        argomenti.vaiA(u"grdContenuti", 2);
        prova.dialogo.rispondi(Risposta::Si);
        argomenti.premi(u"cmdCancella");
        QCOMPARE(prova.dialogo.detti().back(), u"L'argomento è utilizzato nelle delibere !"_s);
    }
};

PROVA(TestCouncilRegister)
#include "test_council_register.moc"
