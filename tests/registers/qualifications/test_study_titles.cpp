#include "core/window.h"
#include "registers/qualifications/study_titles.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/grid.h"

class TestTitoliStudio : public QObject
{
    Q_OBJECT

private slots:
    void primoCodiceEUsoBloccaLaCancellazione();
    void inserisceModificaEElimina();
    void laModificaTieneCioCheGliElenchiNonSanno();
    void ilTipoSegueLaClasse();
    void chiVedeSoltantoNonCambia();
};

namespace {

struct Prova : RegistroProva
{
    Prova() { db.esegui(u"DELETE FROM titolo_studio"_s); }

    void apri() { finestra = Catalogo::crea(sessione, u"frmGestTitoliStudi"_s, {}, nullptr), finestra->show(); }
    template<class C> C *trova(const QString &nome) { return finestra->findChild<C *>(nome); }
    void premi(const QString &nome) { trova<QPushButton>(nome)->click(); }
    // As the user does: the choice is told to the window.
    void scegli(const QString &nome, const QString &testo)
    {
        auto *lista = trova<CampoLista>(nome);
        lista->setCurrentText(testo);
        emit lista->activated(lista->currentIndex());
    }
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

    std::unique_ptr<Finestra> finestra;
};

} // namespace

void TestTitoliStudio::primoCodiceEUsoBloccaLaCancellazione()
{
    Prova prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    for (int i = 0; i < 3; ++i)
        TitoliStudio::tabella.aggiungi(prova.db, {{u"tipo_studio"_s, u"D"_s}, {u"ds_titolo"_s, u"Geometra"_s}});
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
    prova.apri();
    prova.premi(u"cmdElimina"_s); // an empty list: nothing happens
    prova.premi(u"cmdNuovo"_s);
    QVERIFY(!prova.trova<Griglia>(u"dbgElenco"_s)->isEnabled());
    prova.scegli(u"cmbTipoStudio"_s, u"Laurea specialistica"_s);
    prova.scegli(u"cmbClasse"_s, u"LM-23 - Ingegneria civile"_s);
    prova.scegli(u"cmbTipoLaurea"_s, u"Laurea magistrale"_s);
    prova.trova<CampoTesto>(u"txtDescrizione"_s)->setText(u"  Ingegneria civile "_s);
    prova.premi(u"cmdConferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione eseguita correttamente!"_s});
    QCOMPARE(prova.righe(), u"1|L|Ingegneria civile|LM-23|M|"_s);

    prova.premi(u"cmdNuovo"_s); // the same once more: asked, and refused
    prova.scegli(u"cmbTipoStudio"_s, u"Laurea"_s);
    prova.trova<CampoTesto>(u"txtDescrizione"_s)->setText(u"ingegneria CIVILE"_s);
    prova.dialogo.rispondi(Risposta::No);
    prova.premi(u"cmdConferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Titolo di Studio già presente. Confermi? "_s});
    prova.premi(u"cmdAnnulla"_s);
    QCOMPARE(prova.trova<CampoTesto>(u"txtDescrizione"_s)->text(), u"Ingegneria civile"_s);

    prova.premi(u"cmdModifica"_s);
    prova.scegli(u"cmbTipoStudio"_s, u"Diploma"_s);
    prova.scegli(u"cmbSpecializzazioni"_s, u"EDILE"_s);
    prova.premi(u"cmdConferma"_s);
    QCOMPARE(prova.righe(), u"1|D|Ingegneria civile|||EDILE"_s);

    prova.dialogo.detti();
    prova.dialogo.rispondi(Risposta::Si);
    prova.premi(u"cmdElimina"_s);
    QCOMPARE(prova.righe(), QString());
    QCOMPARE(prova.dialogo.detti().last(), u"Operazione eseguita correttamente!"_s);
}

void TestTitoliStudio::laModificaTieneCioCheGliElenchiNonSanno()
{
    Prova prova;
    TitoliStudio::tabella.aggiungi(prova.db, {{u"tipo_studio"_s, u"L"_s},
                                              {u"ds_titolo"_s, u"Chimica"_s},
                                              {u"codice_classe"_s, u"62/S"_s},
                                              {u"ds_specializzazione"_s, u"Polimeri"_s}});
    prova.apri();
    QCOMPARE(prova.trova<CampoLista>(u"cmbTipoStudio"_s)->currentText(), u"Laurea"_s);
    QVERIFY(!prova.trova<CampoLista>(u"cmbClasse"_s)->scelto());
    prova.premi(u"cmdModifica"_s);
    prova.trova<CampoTesto>(u"txtDescrizione"_s)->setText(u"Chimica industriale"_s);
    prova.premi(u"cmdConferma"_s);
    QCOMPARE(prova.righe(), u"1|L|Chimica industriale|62/S||Polimeri"_s);
}

void TestTitoliStudio::ilTipoSegueLaClasse()
{
    Prova prova;
    TitoliStudio::tabella.aggiungi(prova.db, {{u"tipo_studio"_s, u"D"_s}, {u"ds_titolo"_s, u"A"_s}});
    TitoliStudio::tabella.aggiungi(
        prova.db, {{u"tipo_studio"_s, u"L"_s}, {u"ds_titolo"_s, u"B"_s}, {u"codice_classe"_s, u"L-7"_s}});
    TitoliStudio::tabella.aggiungi(
        prova.db, {{u"tipo_studio"_s, u"L"_s}, {u"ds_titolo"_s, u"C"_s}, {u"codice_classe"_s, u"LM-4"_s}});
    prova.apri();
    auto *elenco = prova.trova<Griglia>(u"dbgElenco"_s);
    for (const auto &[codice, tipo, classe] :
         {std::tuple{1, u"Diploma"_s, u""_s},
          {2, u"Laurea"_s, u"L-7 - Ingegneria civile e ambientale"_s},
          {3, u"Laurea specialistica"_s, u"LM-4 - Architettura e ingegneria edile-architettura"_s}}) {
        elenco->vaiA(u"cd_titolo"_s, codice);
        QCOMPARE(prova.trova<CampoLista>(u"cmbTipoStudio"_s)->currentText(), tipo);
        QCOMPARE(prova.trova<CampoLista>(u"cmbClasse"_s)->currentText(), classe);
    }
    prova.trova<QCheckBox>(u"chkInUso"_s)->setChecked(true);
    QCOMPARE(elenco->righe(), 0);
    prova.premi(u"cmdNuovo"_s);
    QCOMPARE(elenco->righe(), 3);
}

void TestTitoliStudio::chiVedeSoltantoNonCambia()
{
    Prova prova;
    prova.sessione.utente.livello = u"2"_s;
    prova.sessione.utente.diritti = {{Area::Albo, Aprire}, {Area::Praticanti, Aprire}};
    prova.apri();
    for (const QString &nome : {u"cmdNuovo"_s, u"cmdModifica"_s, u"cmdElimina"_s, u"cmdConferma"_s})
        QVERIFY(!prova.trova<QPushButton>(nome)->isEnabled());
}

PROVA(TestTitoliStudio)
#include "test_study_titles.moc"
