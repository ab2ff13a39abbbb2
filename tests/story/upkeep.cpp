/*
 * Backs up the story's register, updates it, then damages and restores it, checking after the
 * update and the restore that no row was lost. The first chapter stores the rows in m_salvato just
 * before the backup; the second compares the restored register with the same list, so it needs the
 * first to have run. contenuto makes such lists and perse tells what is missing from the later
 * one.
 */
#include "programs/corvessa/utility_window.h"
#include "story/story.h"
#include "support/test_signer.h"
#include "update/update_window.h"

namespace {

void utilita(Ufficio &ufficio, const Azioni &azioni)
{
    // The office is closed first, because the utility works on the very register that it uses.
    ufficio.chiude();
    frmCorvessa finestra({ufficio.registro(), ufficio.percorso(u"Db/"_s), Ufficio::edizione, u"BANCO"_s},
                         ufficio.dialogo);
    // Declared after the window, which it doesn't own, so that it is destroyed first.
    Pilota pilota(&finestra);
    azioni(pilota);
}

// Every row of the register after the name of its table, without the work tables, which an update empties.
QStringList contenuto(const QString &registro)
{
    Database db(registro, Database::SolaLettura);
    QStringList righe;
    // After a restore sqlite_sequence goes on beyond the keys that were given since the backup.
    const QString tabelle = u"SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'tmp%' "
                            "AND name <> 'sqlite_sequence'"_s;
    for (const QString &tabella : righeInChiaro(db, tabelle)) {
        for (const QString &riga : righeInChiaro(db, u"SELECT * FROM "_s + identificatore(tabella)))
            righe << tabella + u": "_s + riga;
    }
    return righe;
}

QString perse(const QStringList &prima, const QStringList &dopo)
{
    // The difference of two sets: a changed row shows in its old form, a new one not at all, and
    // equal rows count once. With a, b, b before and a, c after it gives b. Empty means that
    // nothing was lost; at most twenty rows are named.
    return (QSet(prima.begin(), prima.end()) - QSet(dopo.begin(), dopo.end())).values().mid(0, 20).join(u'\n');
}

} // namespace

void TestStoria::ilRegistroSiSalvaESiAggiorna()
{
    Ufficio &ufficio = *m_ufficio;
    m_salvato = contenuto(ufficio.registro());
    // Makes sure that the list holds readable rows, since two empty lists would compare as equal
    // too.
    CONTIENE(m_salvato.filter(QRegularExpression(u"^ragioniere: "_s)).join(u'|'), codiceNicolo);
    utilita(ufficio, [](Pilota &utilita) { utilita.premi(u"cmdBackup"); });
    ufficio.legge({u"Backup del database creato correttamente!"});

    Database(ufficio.registro()).esegui(u"DROP TABLE tb_quote_mora"_s); // as if the new release brought it
    const ApplicazioneProva installata(Ufficio::edizione, ufficio.registro(), {});
    frmAggMain finestra(ufficio.dialogo, {}, QCoreApplication::applicationDirPath() + u"/../app"_s);
    Pilota aggiornamento(&finestra);
    aggiornamento.vaiA(u"lstDatabase", 1);
    aggiornamento.premi(u"cmdAggiorna");
    const QString riepilogo = aggiornamento.testo(u"txtRiepilogo");
    CONTIENE(riepilogo, u"puoi uscire");
    QVERIFY2(!riepilogo.contains(u"errore", Qt::CaseInsensitive), qPrintable(riepilogo));
    QVERIFY(!Database(ufficio.registro()).colonne(u"tb_quote_mora"_s).isEmpty());
    // Rows that the update adds don't matter here, only those that it drops or changes.
    QCOMPARE(perse(m_salvato, contenuto(ufficio.registro())), QString());
}

void TestStoria::dopoUnGuastoTuttoEAncoraLi()
{
    Ufficio &ufficio = *m_ufficio;
    // An SQLite file begins with its header, so without these bytes it no longer opens as a
    // database. The length stays the same if the file has at least 8192 bytes.
    scriviFile(ufficio.registro(), leggiFile(ufficio.registro()).replace(0, 8192, QByteArray(8192, 'x')));
    QVERIFY_THROWS_EXCEPTION(Errore, ufficio.ilGiorno(u"01/02/2027"));
    utilita(ufficio, [&](Pilota &utilita) {
        utilita.vaiA(u"lst1", 0);
        ufficio.conferma(utilita, u"cmdAvvia");
    });
    ufficio.legge({u"verrà sostituito con il BACKUP", u"Ripristino del database di backup effettuato correttamente!"});
    QCOMPARE(perse(m_salvato, contenuto(ufficio.registro())), QString());

    // As the secretariat sees it: what he owes, what he was sent, and the service, whose secrets still open.
    ufficio.ilGiorno(u"01/02/2027");
    ufficio.apre(u"Quote", u"frmQuoteMain", [](Pilota &quote) {
        quote.premi(u"ButRagMorosi");
        QCOMPARE(quote.colonna(u"grdMorosi", u"ImportoDaVersare"), {u"115,00"_s});
        QCOMPARE(quote.cella(u"grdMorosi", 0, u"sollecito"), u"Sollecito definitivo");
    });
    ufficio.apre(u"Ravi", u"frmRicAlbo", [](Pilota &albo) {
        albo.premi(u"optZ2");
        albo.premi(u"cmdRicerca");
        // Announced after the search, not before it: an announced window must open in the very
        // next action.
        albo.quandoSiApre(u"frm01", [](Pilota &scheda) {
            scheda.quandoSiApre(u"frmProtRegistrazione",
                                [](Pilota &sue) { QCOMPARE(sue.righe(u"grdCorrispondenti"), 4); });
            scheda.premi(u"cmdProt1");
        });
        albo.apriRiga(u"dbgElenco", 0);
    });
    ufficio.apre(u"mnuSpedizione", u"frmVekMailFax", [](Pilota &posta) {
        compila(posta, {{u"txtRicNome", u"d'amico"}, {u"txtDataDa", u"01/01/2025"}});
        posta.premi(u"cmdCerca");
        QCOMPARE(posta.righe(u"dbgInvio"), 4);
    });
    ufficio.apre(u"Sorvane", u"frmSorvane", [&](Pilota &servizio) {
        ufficio.conferma(servizio, u"mnuSincronizza");
        ufficio.legge({u"Confermi la sincronizzazione", u"Aggiornamento completato!"});
    });
}
