#include "registers/qualifications/study_titles.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestTitoliStudio : public QObject
{
    Q_OBJECT

private slots:
    void primoCodiceEUsoBloccaLaCancellazione();
    void inserisceModificaEElimina();
    void laModificaTieneCioCheGliElenchiNonSanno();
    void ilTipoCorrettoSegueChiLoPossiede();
    void ilTipoSegueLaClasse();
    void chiVedeSoltantoNonCambia();
};

namespace {

struct Prova : RegistroProva
{
    Prova() { db.esegui(u"DELETE FROM titolo_studio"_s); }

    Pilota apri() { return Pilota(sessione, u"frmGestTitoliStudi"); }
    QString righe()
    {
        QStringList trovate;
        for (const Riga &riga : db.righe(u"SELECT cd_titolo, tipo_studio, ds_titolo, codice_classe, tipo_laurea, "
                                         "ds_specializzazione FROM titolo_studio ORDER BY cd_titolo"_s)) {
            QStringList valori;
            for (int i = 0; i < 6; ++i)
                valori << riga.testo(i);
            trovate << valori.join(u'|');
        }
        return trovate.join(u'\n');
    }
};

} // namespace

void TestTitoliStudio::primoCodiceEUsoBloccaLaCancellazione()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    for (int i = 0; i < 3; ++i)
        TitoliStudio::tabella(prova.sessione)
            .aggiungi(prova.db, {{u"tipo_studio"_s, u"D"_s}, {u"ds_titolo"_s, u"Geometra"_s}});
    prova.db.inserisci(u"titolo_studio_rag"_s, {{u"cd_matr"_s, membro}, {u"progressivo"_s, 1}, {u"cd_titolo"_s, 1}});
    prova.db.inserisci(u"titolo_studio_prat"_s, {{u"cd_matr"_s, 5}, {u"progressivo"_s, 1}, {u"cd_titolo"_s, 2}});
    QVERIFY_THROWS_EXCEPTION(Rifiuto, TitoliStudio::elimina(prova.db, 1));
    QVERIFY_THROWS_EXCEPTION(Rifiuto, TitoliStudio::elimina(prova.db, 2));
    TitoliStudio::elimina(prova.db, 3);
    QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM titolo_studio"_s).toInt(), 2);
}

void TestTitoliStudio::inserisceModificaEElimina()
{
    Prova prova;
    Pilota finestra = prova.apri();
    QVERIFY(!finestra.attivo(u"cmdElimina")); // an empty list
    finestra.premi(u"cmdNuovo");
    QVERIFY(!finestra.attivo(u"dbgElenco"));
    finestra.scegli(u"cmbTipoStudio", u"Laurea specialistica");
    finestra.scegli(u"cmbClasse", u"LM-23 - Ingegneria civile");
    finestra.scegli(u"cmbTipoLaurea", u"Laurea magistrale");
    finestra.scrivi(u"txtDescrizione", u"  Ingegneria civile ");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione eseguita correttamente!"_s});
    QCOMPARE(prova.righe(), u"1|L|Ingegneria civile|LM-23|M|"_s);

    finestra.premi(u"cmdNuovo"); // the same once more: asked, and refused
    finestra.scegli(u"cmbTipoStudio", u"Laurea");
    finestra.scrivi(u"txtDescrizione", u"ingegneria CIVILE");
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Titolo di Studio già presente. Confermi? "_s});
    finestra.premi(u"cmdAnnulla");
    QCOMPARE(finestra.testo(u"txtDescrizione"), u"Ingegneria civile"_s);

    finestra.premi(u"cmdModifica");
    finestra.scegli(u"cmbTipoStudio", u"Diploma");
    finestra.scegli(u"cmbSpecializzazioni", u"EDILE");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.righe(), u"1|D|Ingegneria civile|||EDILE"_s);

    prova.dialogo.detti();
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdElimina");
    QCOMPARE(prova.righe(), QString());
    QCOMPARE(prova.dialogo.detti().last(), u"Operazione eseguita correttamente!"_s);
}

void TestTitoliStudio::laModificaTieneCioCheGliElenchiNonSanno()
{
    Prova prova;
    TitoliStudio::tabella(prova.sessione)
        .aggiungi(prova.db, {{u"tipo_studio"_s, u"L"_s},
                             {u"ds_titolo"_s, u"Chimica"_s},
                             {u"codice_classe"_s, u"62/S"_s},
                             {u"ds_specializzazione"_s, u"Polimeri"_s}});
    Pilota finestra = prova.apri();
    QCOMPARE(finestra.testo(u"cmbTipoStudio"), u"Laurea"_s);
    QCOMPARE(finestra.testo(u"cmbClasse"), QString());
    finestra.premi(u"cmdModifica");
    finestra.scrivi(u"txtDescrizione", u"Chimica industriale");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.righe(), u"1|L|Chimica industriale|62/S||Polimeri"_s);
}

void TestTitoliStudio::ilTipoCorrettoSegueChiLoPossiede()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"fl_web"_s, 0}});
    prova.iscritto(u"NERI"_s, u"EVA"_s, {{u"fl_web"_s, 0}});
    prova.db.inserisci(u"praticante"_s, {{u"cd_matr"_s, 5}});
    TitoliStudio::tabella(prova.sessione)
        .aggiungi(prova.db, {{u"tipo_studio"_s, u"D"_s}, {u"ds_titolo"_s, u"Architettura"_s}});
    for (const auto &[tabella, chi] : {std::pair{u"titolo_studio_rag"_s, membro}, {u"titolo_studio_prat"_s, 5}})
        prova.db.inserisci(
            tabella, {{u"cd_matr"_s, chi}, {u"progressivo"_s, 1}, {u"cd_titolo"_s, 1}, {u"tipo_studio"_s, u"D"_s}});
    Pilota finestra = prova.apri();
    finestra.premi(u"cmdModifica");
    finestra.scegli(u"cmbTipoStudio", u"Laurea");
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.db.valore(u"SELECT (SELECT tipo_studio FROM titolo_studio_rag) || (SELECT tipo_studio FROM "
                             "titolo_studio_prat) || group_concat(fl_web, '') FROM ragioniere"_s),
             u"LL10"_s);
}

void TestTitoliStudio::ilTipoSegueLaClasse()
{
    Prova prova;
    TitoliStudio::tabella(prova.sessione).aggiungi(prova.db, {{u"tipo_studio"_s, u"D"_s}, {u"ds_titolo"_s, u"A"_s}});
    TitoliStudio::tabella(prova.sessione)
        .aggiungi(prova.db, {{u"tipo_studio"_s, u"L"_s}, {u"ds_titolo"_s, u"B"_s}, {u"codice_classe"_s, u"L-7"_s}});
    TitoliStudio::tabella(prova.sessione)
        .aggiungi(prova.db, {{u"tipo_studio"_s, u"L"_s}, {u"ds_titolo"_s, u"C"_s}, {u"codice_classe"_s, u"LM-4"_s}});
    Pilota finestra = prova.apri();
    for (const auto &[codice, tipo, classe] :
         {std::tuple{1, u"Diploma"_s, u""_s},
          {2, u"Laurea"_s, u"L-7 - Ingegneria civile e ambientale"_s},
          {3, u"Laurea specialistica"_s, u"LM-4 - Architettura e ingegneria edile-architettura"_s}}) {
        finestra.vaiA(u"dbgElenco", u"cd_titolo"_s, codice);
        QCOMPARE(finestra.testo(u"cmbTipoStudio"), tipo);
        QCOMPARE(finestra.testo(u"cmbClasse"), classe);
    }
    finestra.spunta(u"chkInUso", true);
    QCOMPARE(finestra.righe(u"dbgElenco"), 0);
    finestra.premi(u"cmdNuovo");
    QCOMPARE(finestra.righe(u"dbgElenco"), 3);
}

void TestTitoliStudio::chiVedeSoltantoNonCambia()
{
    Prova prova;
    prova.sessione.utente.livello = u"2"_s;
    prova.sessione.utente.diritti = {{Area::Albo, Aprire}, {Area::Praticanti, Aprire}};
    Pilota finestra = prova.apri();
    for (const QString &nome : {u"cmdNuovo"_s, u"cmdModifica"_s, u"cmdElimina"_s, u"cmdConferma"_s})
        QVERIFY(!finestra.attivo(nome));
}

PROVA(TestTitoliStudio)
#include "test_study_titles.moc"
