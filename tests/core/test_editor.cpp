#include "core/list_editor.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestMaschera : public QObject
{
    Q_OBJECT

private slots:
    void nullaVaPerso_data();
    void nullaVaPerso();
    void ilRifiutoPortaAlCampo();
    void ilRifiutoSiDiceUnaVolta();
    void dueElenchiATurno();
};

namespace {

const QString abbandono = u"Attenzione, confermi l'annullamento delle modifiche apportate?"_s;

// One row with a text, and a day and an amount on a second tab.
class Quota : public Finestra
{
public:
    explicit Quota(const Sessione &sessione)
        : Finestra(sessione, {}, nullptr),
          m_campi(&m_tabella),
          maschera(this, {.area = Area::Quote,
                          .campi = {&m_campi},
                          .blocco = {u"quota"_s, 1},
                          .obbligatori = {{u"nome"_s}},
                          .carica = [this] { m_campi.mostra(*db().primaRiga(u"SELECT * FROM quota"_s)); },
                          .salva =
                              [this] {
                                  db().aggiorna(u"quota"_s, m_campi.valori(), {u"1"_s, {}});
                              }})
    {
        const auto campo = [this](const QString &colonna) { return m_campi.crea(colonna)->widget(); };
        disponi(this, Colonna{Schede{{u"Chi", Modulo{{u"&Nome:", campo(u"nome"_s)}}},
                                     {u"Quanto", Fila{campo(u"giorno"_s), campo(u"importo"_s)}}},
                              maschera.pulsanti()});
        maschera.avvia();
        show();
    }

private:
    const TabellaSchema m_tabella{u"quota"_s,
                                  {{u"nome"_s}, {u"giorno"_s, TipoColonna::Data}, {u"importo"_s, TipoColonna::Euro}}};
    CampiTabella m_campi;

public:
    Maschera maschera;
};

struct Prova : RegistroProva
{
    Prova() { db.eseguiTutti(u"CREATE TABLE quota AS SELECT 'A' AS nome, '2002-02-01' AS giorno, 1200 AS importo"_s); }
    QString riga() { return db.valore(u"SELECT nome || '|' || giorno || '|' || importo FROM quota"_s).toString(); }
};

// Its messages take the focus, as real ones do.
struct DialogoSulloSchermo : DialogoProva
{
    void mostra(const QString &testo, Icona icona, const QString &titolo) override
    {
        DialogoProva::mostra(testo, icona, titolo);
        QFocusEvent via(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
        QApplication::sendEvent(QApplication::focusWidget(), &via);
    }
};

// A button by its name, "box=text", or a key.
void fai(QWidget &finestra, const QString &passi)
{
    for (const QString &passo : passi.split(u' ')) {
        if (passo == u"Esc" || passo == u"Invio")
            QTest::keyClick(&finestra, passo == u"Esc" ? Qt::Key_Escape : Qt::Key_Return);
        else if (passo == u"Chiudi")
            finestra.close();
        else if (passo.contains(u'='))
            finestra.findChild<QLineEdit *>(passo.section(u'=', 0, 0))->setText(passo.section(u'=', 1));
        else
            finestra.findChild<QPushButton *>(passo)->click();
    }
}

} // namespace

void TestMaschera::nullaVaPerso_data()
{
    QTest::addColumn<QString>("caso");
    QTest::addColumn<QString>("passi");
    QTest::addColumn<QString>("detto");
    QTest::addColumn<QString>("stato");
    QTest::addColumn<QString>("riga");
    const auto caso = [](const char *nome, const QString &premessa, const QString &passi, const QString &detto,
                         const QString &stato, const QString &riga = u"A|2002-02-01|1200"_s) {
        QTest::newRow(nome) << premessa << u"cmdModifica "_s + passi << detto << stato << riga;
    };
    caso("Enter saves", {}, u"importo=12,5 Invio"_s, {}, u"vista"_s, u"A|2002-02-01|1250"_s);
    caso("view-only user", u"guarda"_s, u"nome=B Invio"_s, {}, u"vista"_s);
    caso("no right in the area", u"area"_s, u"nome=B Invio"_s, {}, u"vista"_s);
    caso("lock held elsewhere", u"blocco"_s, u"nome=B Invio"_s, u"utente ALTRO sulla macchina LONTANA"_s, u"vista"_s);
    caso("changed elsewhere since it was shown", u"altrove"_s, u"nome=B Invio"_s, {}, u"vista"_s,
         u"B|2002-02-01|900"_s);
    caso("unreadable date", {}, u"giorno=31/02/2002 Invio"_s, u"Data non valida !"_s, u"scrive"_s);
    caso("unreadable amount", {}, u"importo=12,5,5 Invio"_s, u"Importo non valido !"_s, u"scrive"_s);
    caso("required", {}, u"nome= Invio"_s, u"Il campo \"Nome\" è obbligatorio!"_s, u"scrive"_s);
    caso("Esc without changes", {}, u"Esc"_s, {}, u"vista"_s);
    caso("Esc twice", {}, u"Esc Esc"_s, {}, u"chiusa"_s);
    caso("Esc with changes, No", u"no"_s, u"nome=B Esc"_s, abbandono, u"scrive"_s);
    caso("Esc with changes, Yes", u"si"_s, u"importo=x Esc"_s, abbandono, u"vista"_s);
    caso("close box, No", u"no"_s, u"nome=B Chiudi"_s, abbandono, u"scrive"_s);
    caso("close box, Yes", u"si"_s, u"nome=B Chiudi"_s, abbandono, u"chiusa"_s);
    caso("an error while closing", {}, u"nome=B Chiudi"_s, u"senza risposta"_s, u"chiusa"_s);
    caso("Annulla asks nothing", {}, u"nome=B cmdAnnulla"_s, {}, u"vista"_s);
}

void TestMaschera::nullaVaPerso()
{
    QFETCH(QString, caso);
    QFETCH(QString, passi);
    QFETCH(QString, detto);
    Prova prova;
    Database altrove(prova.db.percorso());
    altrove.impostaPostazione({u"ALTRO"_s, u"LONTANA"_s});
    std::optional<BloccoRecord> blocco;
    if (caso == u"blocco")
        blocco.emplace(altrove, u"quota"_s, 1);
    if (caso == u"guarda")
        prova.sessione.utente.livello = u"3"_s;
    if (caso == u"area")
        prova.sessione.utente.diritti[Area::Quote] = Aprire;
    const bool chiede = caso == u"si" || caso == u"no";
    if (chiede)
        prova.dialogo.rispondi(caso == u"si" ? Risposta::Si : Risposta::No);

    Quota finestra(prova.sessione);
    if (caso == u"altrove")
        prova.db.esegui(u"UPDATE quota SET importo = 900"_s);
    fai(finestra, passi);
    const QString detti = prova.dialogo.detti().join(u'\n');
    QVERIFY2(detto.isEmpty() ? detti.isEmpty() : detti.contains(detto), qPrintable(detti));
    QTEST(!finestra.isVisible() ? u"chiusa"_s : finestra.maschera.scrive() ? u"scrive"_s : u"vista"_s, "stato");
    QTEST(prova.riga(), "riga");
    if (chiede)
        QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    if (finestra.maschera.scrive())
        QVERIFY_THROWS_EXCEPTION(RecordInUso, BloccoRecord(altrove, u"quota"_s, 1));
    else
        blocco.emplace(altrove, u"quota"_s, 1);
}

void TestMaschera::ilRifiutoPortaAlCampo()
{
    Prova prova;
    Quota finestra(prova.sessione);
    fai(finestra, u"cmdModifica"_s);
    QCOMPARE(finestra.focusWidget()->objectName(), u"nome"_s);
    QVERIFY(!finestra.tenta([] { esigi(false, u"Troppo poco"_s, u"importo"_s); }));
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Troppo poco"_s});
    QCOMPARE(finestra.focusWidget()->objectName(), u"importo"_s);
    QVERIFY(finestra.focusWidget()->isVisible());
}

// Whoever says it: Conferma, or the box that its message takes the focus from.
void TestMaschera::ilRifiutoSiDiceUnaVolta()
{
    DialogoSulloSchermo dialogo;
    const RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &dialogo);
    Finestra finestra(prova.sessione, {}, nullptr);
    const auto controlla = [] { esigi(false, u"Giorno chiuso"_s, u"giorno"_s); };
    auto *giorno = conNome(u"giorno"_s, new CampoData);
    disponi(&finestra, Colonna{giorno, finestra.pulsante(u"cmdConferma"_s, u"&Conferma"_s, controlla)});
    finestra.quandoLascia(giorno, controlla);
    finestra.show();
    QApplication::setActiveWindow(&finestra);
    giorno->setFocus();
    QTest::keyClicks(giorno, u"01/01/2030"_s);
    finestra.findChild<QPushButton *>()->click(); // as Alt+C does: it leaves the focus where it is
    QCOMPARE(dialogo.detti(), QStringList{u"Giorno chiuso"_s});
    QVERIFY(giorno->hasFocus());
}

// Bases and their details in one table: numbered within the owner, one Conferma for both.
void TestMaschera::dueElenchiATurno()
{
    RegistroProva prova;
    prova.db.eseguiTutti(u"DELETE FROM tb_altri_dati_prat"_s);
    Finestra finestra(prova.sessione, {}, nullptr);
    const auto regole = [](const QString &numero, const QVariantMap &proprietario) {
        return MascheraElenco::Regole{
            .area = Area::Praticanti,
            .tabella = {.nome = u"tb_altri_dati_prat"_s,
                        .proprietario = proprietario,
                        .filtro = numero + u" <> 0"_s,
                        .numero = numero,
                        .senzaBuchi = true,
                        .unici = {u"descr"_s},
                        .duplicato = u"Doppia"_s},
            .voci = {{.colonna = u"descr"_s, .nome = numero, .obbligatoria = u"Manca"_s}},
            .senzaVirgolette = true,
            .comandi = {.inserisci = {u"piu_"_s + numero, u"+"_s}, .elimina = {u"meno_"_s + numero, u"-"_s}}};
    };
    MascheraElenco basi(&finestra, regole(u"cd_base"_s, {{u"tipo"_s, u"DI"_s}, {u"cd_dettaglio"_s, 0}}));
    MascheraElenco dettagli(&finestra, regole(u"cd_dettaglio"_s, {{u"tipo"_s, u"DI"_s}, {u"cd_base"_s, 1}}));
    disponi(&finestra, Colonna{dettagli.elenco(), dettagli.modulo(), dettagli.comandi(), basi.tutto()});
    basi.avvia();
    dettagli.avvia();
    const auto righe = [&] {
        return prova.db.valore(u"SELECT group_concat(cd_base || cd_dettaglio || descr, ' ') FROM "
                               "(SELECT * FROM tb_altri_dati_prat ORDER BY cd_base, cd_dettaglio)"_s);
    };

    fai(finestra, u"piu_cd_base cd_base=A cmdConferma piu_cd_dettaglio cd_dettaglio=A cmdConferma piu_cd_dettaglio"_s);
    QVERIFY(!basi.griglia()->isEnabled());
    fai(finestra, u"piu_cd_base cmdConferma cd_dettaglio=a cmdConferma cd_dettaglio=\" cmdConferma"_s);
    QCOMPARE(prova.dialogo.detti(),
             (QStringList{u"Manca"_s, u"Doppia"_s, u"Il campo non può contenere il carattere \"."_s}));
    fai(finestra, u"cd_dettaglio=B cmdConferma piu_cd_dettaglio cd_dettaglio=C cmdConferma"_s);
    QCOMPARE(righe(), u"10A 11A 12B 13C"_s);

    dettagli.griglia()->vaiA(1);
    {
        Database altrove(prova.db.percorso());
        const BloccoRecord cambia(altrove, u"tb_altri_dati_prat"_s, u"riga "_s + dettagli.corrente()->testo(u"riga"));
        fai(finestra, u"meno_cd_dettaglio"_s);
        QVERIFY(prova.dialogo.detti().value(0).contains(u"sulla macchina"));
    }
    prova.dialogo.rispondi(Risposta::Si);
    fai(finestra, u"meno_cd_dettaglio"_s);
    QCOMPARE(righe(), u"10A 11A 12C"_s);
    QCOMPARE(dettagli.corrente()->testo(u"descr"), u"C"_s);

    // What another workstation has put in its place is not deleted unseen.
    prova.db.eseguiTutti(u"UPDATE tb_altri_dati_prat SET descr = 'D' WHERE descr = 'C'"_s);
    prova.dialogo.rispondi(Risposta::Si);
    fai(finestra, u"meno_cd_dettaglio"_s);
    QCOMPARE(righe(), u"10A 11A 12D"_s);
}

PROVA(TestMaschera)
#include "test_editor.moc"
