#include "core/window.h"
#include "registers/reference/consent_records.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/grid.h"

class TestAnagraficaEnte : public QObject
{
    Q_OBJECT

private slots:
    void salvaSoltantoIlCambiato();
};

void TestAnagraficaEnte::salvaSoltantoIlCambiato()
{
    RegistroProva prova;
    const auto finestra = Catalogo::crea(prova.sessione, u"frm03"_s, {}, nullptr);
    const auto campo = [&](const QString &nome) { return finestra->findChild<CampoTesto *>(nome); };
    const auto conferma = [&] { finestra->findChild<QPushButton *>(u"cmdConferma"_s)->click(); };
    const auto salvato = [&](const QString &colonna) {
        return prova.db.valore(u"SELECT "_s + colonna + u" FROM collegio_provinciale"_s).toString();
    };
    prova.db.eseguiTutti(u"UPDATE collegio_provinciale SET nr_fax = '051 2'"_s); // another workstation, meanwhile

    campo(u"cd_piva"_s)->setText(u"07643520568"_s);
    prova.dialogo.rispondi(Risposta::Si);
    conferma();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, il codice fiscale non è corretto. Vuoi correggere?"_s});
    QCOMPARE(salvato(u"cd_piva"_s), QString());

    campo(u"cd_piva"_s)->setText(u"07643520567"_s);
    conferma();
    QCOMPARE(salvato(u"cd_piva"_s), u"07643520567"_s);
    QCOMPARE(salvato(u"nr_fax"_s), u"051 2"_s);

    campo(u"ds_collegio"_s)->clear();
    prova.dialogo.detti();
    conferma();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Inserire la denominazione!"_s});
}

PROVA(TestAnagraficaEnte)
#include "test_college_window.moc"
