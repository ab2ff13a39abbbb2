#include "registers/common/places/places.h"
#include "registers/reference/consent_records.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestAnagraficaEnte : public QObject
{
    Q_OBJECT

private slots:
    void salvaSoltantoIlCambiato();
    void ordineRegionale();
    void nomeConLaRegione();
};

void TestAnagraficaEnte::salvaSoltantoIlCambiato()
{
    RegistroProva prova;
    Pilota finestra(prova.sessione, u"frm03");
    const auto conferma = [&] { finestra.premi(u"cmdConferma"); };
    const auto salvato = [&](const QString &colonna) {
        return prova.db.valore(u"SELECT "_s + colonna + u" FROM collegio_provinciale"_s).toString();
    };
    prova.db.eseguiTutti(u"UPDATE collegio_provinciale SET nr_fax = '051 2'"_s); // another workstation, meanwhile

    finestra.scrivi(u"cd_piva", u"07643520568");
    prova.dialogo.rispondi(Risposta::Si);
    conferma();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, il codice fiscale non è corretto. Vuoi correggere?"_s});
    QCOMPARE(salvato(u"cd_piva"_s), QString());

    finestra.scrivi(u"cd_piva", u"07643520567");
    conferma();
    QCOMPARE(salvato(u"cd_piva"_s), u"07643520567"_s);
    QCOMPARE(salvato(u"nr_fax"_s), u"051 2"_s);

    finestra.scrivi(u"ds_collegio", {});
    prova.dialogo.detti();
    conferma();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Inserire la denominazione!"_s});
}

void TestAnagraficaEnte::ordineRegionale()
{
    RegistroProva prova(u"ZORVANTE"_s);
    Pilota finestra(prova.sessione, u"frm03");
    finestra.scegli(u"cd_ordine", u"Emilia-Romagna");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.db.valore(u"SELECT cd_ordine FROM collegio_provinciale"_s).toInt(), 5);
    QCOMPARE(Luoghi::luogoDelRegistro(prova.sessione), u"Emilia-Romagna"_s);

    const RegistroProva altra;
    QVERIFY(!Pilota(altra.sessione, u"frm03").visibile(u"cd_ordine"));
}

// Only a name that says which region it is stands without the town.
void TestAnagraficaEnte::nomeConLaRegione()
{
    RegistroProva prova(u"NEBROVA"_s);
    const auto nomi = [&](const QString &ente) {
        prova.db.esegui(u"UPDATE collegio_provinciale SET ds_collegio = ?"_s, ente);
        prova.sessione.collegio = Collegio::leggi(prova.db);
        return QStringList{prova.sessione.collegio.nome, Luoghi::enteDellaProvincia(prova.sessione, u"BOLOGNA"_s),
                           Luoghi::luogoDelRegistro(prova.sessione)};
    };
    const QString regionale = u"ORDINE DEI GIORNALISTI dell'Emilia Romagna"_s;
    QCOMPARE(nomi(regionale), QStringList({regionale, regionale, u"EMILIA-ROMAGNA"_s}));
    QCOMPARE(nomi(u"ORDINE DELL'UMBRIA"_s),
             QStringList({u"ORDINE DELL'UMBRIA DI Bologna"_s, prova.sessione.edizione.nomeEnteDi() + u"BOLOGNA"_s,
                          u"Bologna"_s}));
}

PROVA(TestAnagraficaEnte)
#include "test_college_window.moc"
