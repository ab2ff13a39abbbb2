/*
 * Drives the entry fields with the events a user would cause: keys, focus and the wheel. One test
 * binds fields to columns through CampiTabella, shows them a row from a database in memory and
 * asks which columns have changed. The others use fields on their own, without a database.
 */
#include "platform/database/database.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"

class TestCampi : public QObject
{
    Q_OBJECT

private slots:
    void cambiatiSoltantoDallUtente();
    void unClicScegliTuttoLImporto();
    void soltantoQuelCheServe();
    void laRotellaCambiaSoloLaListaInUso();
    void ilFuocoVaAllOpzioneScelta();
};

// A save writes what was typed, and leaves alone what a box can't show: a code that its list lacks, blanks around a
// text.
void TestCampi::cambiatiSoltantoDallUtente()
{
    CampiTabella campi(RegistroProva::schema().tabella(u"ragioniere"));
    const std::unique_ptr<CampoTesto> cognome(campi.crea<CampoTesto>(u"ds_cognome"_s));
    const std::unique_ptr<CampoData> nascita(campi.crea<CampoData>(u"dt_nascita"_s));
    const std::unique_ptr<CampoSpunta> ridotta(campi.crea<CampoSpunta>(u"fl_quota_ridotta"_s));
    const std::unique_ptr<CampoLista> titolo(campi.usa(u"cd_titolo"_s, new CampoLista));
    titolo->aggiungi(u"Dott."_s, 1);

    Database db(u":memory:"_s, Database::CreaSeManca);
    // Each value is one that its field can't show faithfully: blanks around a name, a date that is
    // none, a null for a check box, and code 99 where the list knows only 1.
    campi.mostra(*db.primaRiga(u"SELECT ' ROSSI ' AS ds_cognome, 'ignota' AS dt_nascita, NULL AS fl_quota_ridotta, "
                               "99 AS cd_titolo"_s));
    // Showing the row must not count as a change, or a save would overwrite these values.
    QCOMPARE(campi.cambiati(), QVariantMap());
    cognome->setText(u"BIANCHI"_s);
    titolo->setCurrentIndex(0);
    QCOMPARE(campi.cambiati(), (QVariantMap{{u"ds_cognome"_s, u"BIANCHI"_s}, {u"cd_titolo"_s, 1}}));
}

void TestCampi::unClicScegliTuttoLImporto()
{
    CampoEuro importo;
    importo.impostaImporto({});
    QFocusEvent ingresso(QEvent::FocusIn, Qt::MouseFocusReason);
    // A mouse click first gives the focus and then places the cursor, which would undo a selection
    // made at once. The events processed afterwards give the field its chance to select
    // everything.
    QApplication::sendEvent(&importo, &ingresso);
    importo.setCursorPosition(0);
    QApplication::processEvents();
    QTest::keyClicks(&importo, u"70"_s);
    // Typing replaced the whole text: 70 euros are 7000 cents.
    QCOMPARE(importo.importo(), Euro::daCentesimi(7000));
}

// Typed or pasted.
void TestCampi::soltantoQuelCheServe()
{
    CampoData data;
    CampoEuro importo;
    CampoNumero numero;
    CampoNumero ore(2);
    // Each row holds a field, the keys typed and what must remain. In "12e,5o" the letters go and
    // the comma stays; a minus is kept in an amount but dropped from a number, so "-5x" leaves
    // "5".
    for (const auto &[campo, scritto, resta] :
         {std::tuple<QLineEdit *, QString, QString>{&data, u"12a/04/1970"_s, u"12/04/1970"_s},
          {&data, u"1-2.24"_s, u"1-2.24"_s},
          {&data, u"1 2 24"_s, u"1 2 24"_s},
          {&importo, u"12e,5o"_s, u"12,5"_s},
          {&importo, u"-3"_s, u"-3"_s},
          {&numero, u"-5x"_s, u"5"_s},
          {&ore, u"-1,5"_s, u"1,5"_s}}) {
        campo->clear();
        QTest::keyClicks(campo, scritto);
        QCOMPARE(campo->text(), resta);
    }
    importo.clear();
    // insert takes the path of pasted text: currency sign and thousands dot must still read as
    // 123456 cents.
    importo.insert(u"€ 1.234,56"_s);
    QCOMPARE(importo.importo(), Euro::daCentesimi(123456));
}

void TestCampi::laRotellaCambiaSoloLaListaInUso()
{
    QWidget finestra;
    auto *altro = new QLineEdit(&finestra);
    auto *lista = new CampoLista(&finestra);
    lista->addItems({u"A"_s, u"B"_s});
    lista->setCurrentIndex(0);
    finestra.show();
    QVERIFY(QTest::qWaitForWindowActive(&finestra));
    // The wheel turns one notch down over the list in both rounds. While the other field has the
    // focus the list stays at 0; once it has the focus itself it moves to 1.
    for (QWidget *inUso : std::initializer_list<QWidget *>{altro, lista}) {
        inUso->setFocus();
        QWheelEvent giro({5, 5}, lista->mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(lista, &giro);
        QCOMPARE(lista->currentIndex(), inUso == lista ? 1 : 0);
    }
}

void TestCampi::ilFuocoVaAllOpzioneScelta()
{
    CampoOpzioni opzioni({{u"Email"_s, u"0"_s}, {u"Fax"_s, u"1"_s}, {u"Posta"_s, u"2"_s}});
    opzioni.segnaObbligatorio(true);
    opzioni.show();
    QVERIFY(QTest::qWaitForWindowActive(&opzioni));
    const QList<QRadioButton *> pulsanti = opzioni.findChildren<QRadioButton *>();
    // Code "2" puts the focus on the third button. An empty code matches no option, so the first
    // one gets it.
    for (const auto &[codice, quale] : {std::pair(u"2"_s, 2), std::pair(QString(), 0)}) {
        opzioni.imposta(codice);
        opzioni.setFocus();
        QCOMPARE(QApplication::focusWidget(), pulsanti[quale]);
        // Clearing the focus makes the next round prove its own move.
        pulsanti[quale]->clearFocus();
    }
}

PROVA(TestCampi)
#include "test_fields.moc"
