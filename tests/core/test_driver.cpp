#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"

// Wrong names and values are refused, and the driver what no user could do.
class TestPilota : public QObject
{
    Q_OBJECT

private slots:
    void nomiErrati();
    void datiDiAltroTipo();
    void rifiutaCioCheNessunoPotrebbeFare();
    void rispondeAllaFinestraFiglia();
    void controfigura();
    void unaFinestraRinuncia();
};

namespace {

class Cavia : public Finestra
{
public:
    Cavia(const Sessione &sessione, const Passaggio &apertura, QWidget *padre) : Finestra(sessione, apertura, padre)
    {
        esigi(apertura.operazione != u"NO", u"Nessun gruppo/commissione trovati"_s);
        auto *testo = new CampoTesto;
        auto *letto = new CampoTesto;
        testo->setObjectName(u"txtTesto"_s);
        letto->setObjectName(u"txtLetto"_s);
        letto->soloLettura(true);
        quandoLascia(testo, [=] { letto->setText(testo->text()); });
        auto *nascosto = pulsante(u"cmdNascosto"_s, {}, [] {});
        nascosto->hide();
        auto *cambia = pulsante(u"cmdCambia"_s, {}, [=, this] {
            letto->setText(Catalogo::apri(this->sessione(), u"frmTextBox"_s, {.testo = testo->text()}, this).testo);
        });
        disponi(this, Schede{{u"Prima", Fila{letto, nascosto, pulsante(u"cmdSpento"_s, {}, u"frmetic"_s, [] {})}},
                             {u"Seconda", Fila{testo, cambia}}});
    }
};

const Catalogo::Voce<Cavia> voce(u"frmLGrup", Area::Libera);

} // namespace

void TestPilota::nomiErrati()
{
    RegistroProva prova;
    QVERIFY(!Catalogo::apribile(prova.sessione, u"frmetic"_s));
    QVERIFY_THROWS_EXCEPTION(std::logic_error, Catalogo::apribile(prova.sessione, u"frmEtic"_s));
    QVERIFY_THROWS_EXCEPTION(std::logic_error, Catalogo::Voce<Cavia>(u"frmCavia", Area::Libera));
    QVERIFY_THROWS_EXCEPTION(std::logic_error, Catalogo::Voce<Cavia>(u"frmLGrup", Area::Libera));
    QVERIFY_THROWS_EXCEPTION(std::logic_error, prova.schema().tabella(u"ragionieri"));
    QVERIFY_THROWS_EXCEPTION(std::logic_error, CampiTabella(prova.schema().tabella(u"ragioniere")).crea(u"cognome"_s));
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, prova.db.valore(u"SELECT \"cognome\" FROM ragioniere"_s));
}

void TestPilota::datiDiAltroTipo()
{
    const Passaggio giorno{.dati = QDate(2026, 3, 16)};
    QCOMPARE(giorno.dati.come<QDate>().day(), 16);
    QVERIFY_THROWS_EXCEPTION(std::logic_error, giorno.dati.comeOVuoto<QTime>());
    QVERIFY_THROWS_EXCEPTION(std::logic_error, Passaggio().dati.come<QDate>());
    QVERIFY(Passaggio().dati.comeOVuoto<QDate>().isNull());
}

void TestPilota::rifiutaCioCheNessunoPotrebbeFare()
{
    RegistroProva prova;
    Pilota cavia(prova.sessione, u"frmLGrup");
    for (const char16_t *pulsante : {u"cmdAssente", u"cmdNascosto", u"cmdSpento", u"txtTesto"})
        QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.premi(pulsante));
    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.scrivi(u"txtLetto", u"x"));
    cavia.scrivi(u"txtTesto", u"prima");
    cavia.scrivi(u"txtTesto", u"Forlì € & C.");
    QCOMPARE(cavia.testo(u"txtLetto"), u"Forlì € & C."_s);
    cavia.tasto(Qt::Key_Escape);
    QVERIFY(!cavia.aperta());
    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.premi(u"cmdCambia"));
}

void TestPilota::rispondeAllaFinestraFiglia()
{
    RegistroProva prova;
    Pilota cavia(prova.sessione, u"frmLGrup");
    cavia.quandoSiApre(u"frmTextBox", [](Pilota &figlia) {
        figlia.scrivi(u"txtTesto", u"nuovo");
        figlia.premi(u"cmdOk");
    });
    cavia.premi(u"cmdCambia");
    QCOMPARE(cavia.testo(u"txtLetto"), u"nuovo"_s);

    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.premi(u"cmdCambia")); // nobody expects it
    cavia.quandoSiApre(u"frmTextBox", [](Pilota &figlia) { figlia.premi(u"cmdAssente"); });
    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.premi(u"cmdCambia"));
    cavia.quandoSiApre(u"frmTextBox");
    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, cavia.scrivi(u"txtTesto", u"x")); // it doesn't open
}

void TestPilota::controfigura()
{
    RegistroProva prova;
    const Controfigura testo(u"frmTextBox", Passaggio{.testo = u"risposta"_s});
    Pilota cavia(prova.sessione, u"frmLGrup");
    cavia.scrivi(u"txtTesto", u"domanda");
    cavia.premi(u"cmdCambia");
    QCOMPARE(testo.ricevuto().testo, u"domanda"_s);
    QCOMPARE(cavia.testo(u"txtLetto"), u"risposta"_s);
}

void TestPilota::unaFinestraRinuncia()
{
    RegistroProva prova;
    QVERIFY(!Catalogo::apri(prova.sessione, u"frmLGrup"_s, {.operazione = u"NO"_s}, nullptr).confermato);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nessun gruppo/commissione trovati"_s});
}

PROVA(TestPilota)
#include "test_driver.moc"
