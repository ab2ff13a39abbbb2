#include "card_office.h"
#include "core/setting_names.h"
#include "mail/cards/card_fields.h"
#include "support/driver.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Tesserini;

class TestTesserini : public QObject
{
    Q_OBJECT

private slots:
    void rilascio();
    void campi_data();
    void campi();
    void ogniChiaveDelCatalogo();
    void banda();
};

namespace {

void praticante(RegistroProva &prova)
{
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, nr_collegio, sezione, nr_sezione, ds_cognome, ds_nome, cd_fiscale, "
        u"ds_com_res) "
        "VALUES (8, 999, 'B', 3, 'NERI', 'UGO', 'NREGUO90A01A944Y', 'Imola');"
        "INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (57, 'P', 8, '2025-11-02')"_s);
}

} // namespace

void TestTesserini::rilascio()
{
    RegistroProva prova;
    const int chiave = conTesserino(prova);
    conTesserino(prova, u"ALTRA"_s, 60);
    prova.db.esegui(
        u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (57, 'P', ?, '2025-11-02')"_s,
        chiave);
    prova.db.esegui(u"UPDATE tb_tesserini SET Password = 'anna' WHERE numero = 57"_s);
    const auto suoi = [&] {
        return colonnaDi(prova.db,
                         u"SELECT numero || ':' || fl_annullato || fl_cns || COALESCE(Password, '') "
                         "FROM tb_tesserini WHERE cd_classe = 'C' AND cd_matr = ? ORDER BY numero"_s,
                         {chiave})
            .join(u' ');
    };
    Pilota finestra(prova.sessione, u"frmTesseriniGest", {.classe = u"C"_s, .cdMatr = chiave});
    const auto rifiuto = [&] {
        finestra.premi(u"cmdConferma");
        return prova.dialogo.detti().join(u'|');
    };
    QVERIFY(!finestra.visibile(u"cmdBadge"));

    finestra.premi(u"cmdInserisce");
    QVERIFY(!finestra.attivo(u"mskNumero") && !finestra.attivo(u"mskSmartCard") && finestra.spuntato(u"chkConsegnato"));
    QVERIFY(rifiuto().contains(u"un tesserino valido!"));
    finestra.spunta(u"chkCNS");
    QVERIFY(!finestra.attivo(u"chkSmartCard") && finestra.attivo(u"mskSmartCard"));
    finestra.scrivi(u"mskData", u"");
    QCOMPARE(rifiuto(), u"Inserire la data di riferimento");
    finestra.scrivi(u"mskData", u"1/2/2026");
    QCOMPARE(rifiuto(), u"");

    finestra.vaiA(u"grdTesserini", 1);
    finestra.premi(u"cmdModifica");
    finestra.spunta(u"chkAnnullato");
    QCOMPARE(rifiuto(), u"");
    prova.impostazioni.imposta(Impostazioni::ModificaNumeroTesserino, true);
    finestra.premi(u"cmdInserisce");
    finestra.scrivi(u"mskNumero", u"60");
    QVERIFY(rifiuto().contains(u"con questo numero!"));
    finestra.scrivi(u"mskNumero", u"70");
    QCOMPARE(rifiuto(), u"");
    QCOMPARE(suoi(), u"57:10anna 61:01 70:00");

    finestra.vaiA(u"grdTesserini", 2);
    QVERIFY(!finestra.attivo(u"cmdTesserino") && !finestra.attivo(u"cmdModifica"));
    finestra.premi(u"cmdInserisce");
    finestra.premi(u"cmdAnnulla");
    finestra.premi(u"cmdModifica");
    finestra.spunta(u"chkAnnullato", false);
    QVERIFY(rifiuto().contains(u"un tesserino valido!"));
    finestra.premi(u"cmdAnnulla");

    for (const Risposta ancheIlNome : {Risposta::No, Risposta::Si}) {
        QVERIFY(suoi().startsWith(u"57"));
        prova.dialogo.rispondi(Risposta::Si);
        prova.dialogo.rispondi(ancheIlNome);
        finestra.premi(u"cmdCancella");
    }
    QCOMPARE(suoi(), u"61:01 70:00");
}

void TestTesserini::campi_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("cliente");
    QTest::addColumn<QString>("cambio");
    QTest::addColumn<QStringList>("attesi");
    const auto caso = [](const char *nome, const char *edizione, const char *cliente, const char *cambio,
                         QStringView attesi) {
        QTest::newRow(nome) << edizione << cliente << cambio << attesi.toString().split(u';');
    };
    caso("solito", "TESSAVORNE", "", "",
         u"dati_tesserino=Tesserino nr. 57 del 15/03/2024;mese_anno_tesserino=Marzo 2024;dt_nascita=01/01/1980;"
         "cognome_titolo_nome=DE ROSSI Albo|Elenco ANNA;dati_nascita=Nata a Imola (BO) il 01/01/1980;SetBis=A;"
         "dati_iscrizione=Iscritta all'Ravi al nr. 1234 dal 01/02/2003;dati_iscrizione_uno=1234 - 01/02/2003;"
         "dati_iscrizione_Anno=Iscritta all'Ravi al nr. 1234 dall'anno 2003;descrizione_albo_elenco=Albo;"
         "dt_prima_iscrizione=01/02/2003;data_anzianita_ext=;cd_fiscale_barcode=*DRSNNA80A41A944X*;"
         "settore_1_ing=Ab Industriale;settore_3_ing=;settori_codice=c-b;titolo_geometra_laureato=Geometra");
    caso("elenco", "TESSAVORNE", "QZA-16",
         "UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_elenco = 9, cd_sesso = NULL",
         u"dati_iscrizione_bis=Iscritto all'Elenco al nr. 9;descrizione_albo_elenco=Elenco;settore_2_ing=c) "
         u"Dell'Informazione");
    caso("reiscritta", "FALCORIN", "QZA-06",
         "DELETE FROM stato_attuale; INSERT INTO stato_attuale (cd_matr, cd_mot_evento_al) VALUES (1, 'RE')",
         u"dt_prima_iscrizione=05/06/2010;titolo_cognome_nome=Ing. DE ROSSI ANNA;settore_1_ing=INDUSTRIALE;"
         "dati_iscrizione_uno=A21 - 01/02/2003");
    caso("per sezione", "DORVALIS", "", "",
         u"nr_collegio=21 A;dati_iscrizione=Iscritta all'Ravi al nr. 21A anzianità 07/08/1999;"
         "dati_iscrizione_ext=Iscritta all'Ravi al nr. 21 Sez. A con anzianità 07/08/1999;"
         "dati_iscrizione_Anno=Iscritta all'Ravi al nr. 21A anzianità 1999;titolo_settore=Ragioniere dottore "
         "commercialista;"
         "titolo_onorifico_settore=Dott.;titolo_onorifico_settore_multiplo=Dott. - Rag.;settore=Sezione A - Conti");
    caso("passata dalla B", "DORVALIS", "",
         "INSERT OR REPLACE INTO tb_settori (AppName, Sezione, Settore, Titolo, NomeSettore) "
         "VALUES ('DORVALIS', 'B', 'z', 'esperto contabile', 'Esperti'); INSERT INTO Settori_Rag (IDSettoreRag, "
         "cd_matr, Sezione, Settore, DataIscr) VALUES (-1, 1, 'B', 'z', '1990-01-01')",
         u"titolo_settore=Ragioniere dottore commercialista;settore=Sezione A - Conti");
    caso("sezione solo senza data", "CARVENTI", "", "",
         u"nr_collegio=21 A;dati_iscrizione_uno=A21 - 01/02/2003;dati_iscrizione_ter=Iscritta all'Ravi al nr. 21A;"
         "dati_iscrizione_ext=Iscritta all'Ravi al nr. 1234 dal 01/02/2003");
    caso("numero del registro", "FALCORIN", "", "",
         u"nr_collegio=1234;dati_iscrizione_uno=A21 - 01/02/2003;dati_iscrizione_bis=Iscritta all'Ravi al nr. 1234;"
         "dati_iscrizione=Iscritta all'Ravi al nr. 1234 dal 01/02/2003;numero_registro=Iscritta all'Ravi al nr. 21 A");
    caso("senza numero di sezione", "SOLVARIS", "", "UPDATE ragioniere SET nr_sezione = NULL",
         u"dati_iscrizione_uno=A1234 - 01/02/2003;numero_registro=Iscritta all'Ravi al nr. 1234 A");
    caso("medico e odontoiatra", "CARVENTI", "", "UPDATE ragioniere SET SetBis = 'B', nr_sezioneBis = 5",
         u"numero_registro=Iscritta all'Ravi al nr. 21 A, 5 B;SetBis=A;professione=Medico");
    caso("solo odontoiatra", "CARVENTI", "", "UPDATE ragioniere SET \"Set\" = 'B'", u"professione=Odontoiatra");
    caso("elenco dei giornalisti", "NEBROVA", "", "UPDATE ragioniere SET \"Set\" = 'D'",
         u"numero_registro=Iscritta all'Elenco al nr. 21 D;dati_iscrizione_ter=Iscritta all'Ravi al nr. 21D");
    caso("sezione con più titoli", "SOLVARIS", "", "UPDATE ragioniere SET \"Set\" = 'B'", u"professione=");
    caso("senza settore", "SOLVARIS", "", "DELETE FROM Settori_Rag", u"professione=Architetto");
    caso("sezione senza titoli", "ZORVANTE", "",
         "UPDATE ragioniere SET \"Set\" = 'B'; DELETE FROM tb_settori WHERE Sezione = 'B'", u"professione=Psicologa");
    caso("due numeri", "QUINTAVE", "", "", u"nr_collegio=1234;dati_iscrizione_uno=1234 - 01/02/2003");
    caso("controllo", "ZORVANTE", "QZA-01", "UPDATE ragioniere SET controllo_qza01 = 'K'", u"nr_collegio=21 K");
    caso("vecchio ordinamento", "ZORVANTE", "QZA-03", "UPDATE ragioniere SET fl_old_ordinamento = 1",
         u"nr_collegio= 21");
    caso("impostazioni", "TESSAVORNE", "",
         "INSERT OR REPLACE INTO VekGenerali (Nome, Valore) VALUES ('ds_cognomeTesseriniInizialiMaiuscole', '1'), "
         "('SanMarino', '1')",
         u"ds_cognome=De Rossi;ds_nome=ANNA;luogo_nascita_ext=Nata a Imola (ITALIA)");
}

void TestTesserini::campi()
{
    QFETCH(QString, edizione);
    QFETCH(QString, cliente);
    QFETCH(QString, cambio);
    QFETCH(QStringList, attesi);
    RegistroProva prova(edizione);
    prova.sessione.collegio.codiceCliente = cliente;
    conTesserino(prova);
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET dt_nascita = '1980-01-01', ds_luogo_nascita = 'Imola ', cd_sg_prov_nascita = 'BO', "
        "cd_sta_nascita = 'ITALIA', \"Set\" = 'A', nr_sezione = 21, dt_prima_iscrizione = '2003-02-01', "
        "dt_iscrizione = '2010-06-05', dt_anzianita = '1999-08-07';"
        "INSERT OR REPLACE INTO tb_settori (AppName, Sezione, Settore, Titolo, NomeSettore, TitoloOnorifico) VALUES "
        "('DORVALIS', 'A', 'b', 'dottore commercialista', 'Bilanci', 'Dott.'), "
        "('DORVALIS', 'A', 'c', 'ragioniere commercialista', 'Conti', 'Rag.');"
        "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataAbil, DataIscr) VALUES "
        "(1, 'A', 'c', '2001-01-01', '2002-01-01'), (1, 'A', 'b', '2005-01-01', '2006-01-01');"_s
        + cambio);
    const Tesserino tesserino = Tesserino::leggi(prova.db, u"C"_s, 57);
    for (const QString &atteso : attesi)
        QCOMPARE(CreaCampo(prova.sessione, tesserino, atteso.section(u'=', 0, 0), u"Albo|Elenco"_s).testo,
                 atteso.section(u'=', 1));
}

void TestTesserini::ogniChiaveDelCatalogo()
{
    for (const QString &edizione : {u"TESSAVORNE"_s, u"DORVALIS"_s}) {
        RegistroProva prova(edizione);
        conTesserino(prova);
        praticante(prova);
        for (const QString &classe : {u"C"_s, u"P"_s}) {
            const Tesserino tesserino = Tesserino::leggi(prova.db, classe, 57);
            for (const VoceCatalogo &voce : catalogo()) {
                if (!voce.chiave.isEmpty())
                    QCOMPARE(CreaCampo(prova.sessione, tesserino, voce.chiave, u"a|b"_s).errore, QString());
            }
        }
        const Tesserino suo = Tesserino::leggi(prova.db, u"P"_s, 57);
        QCOMPARE(CreaCampo(prova.sessione, suo, u"nr_collegio"_s).testo, edizione == u"DORVALIS" ? u"3 B"_s : u"8"_s);
        QCOMPARE(CreaCampo(prova.sessione, suo, u"titolo_geometra_laureato"_s).testo, QString());
        QCOMPARE(CreaCampo(prova.sessione, suo, u"descrizione_albo_elenco"_s, u"uno"_s).testo, u"#ERRATO#");
        QVERIFY(!CreaCampo(prova.sessione, suo, u"ignoto"_s).errore.isEmpty());
    }
}

void TestTesserini::banda()
{
    const auto righe = [](RegistroProva &prova, const QString &classe) {
        return righeDellaBanda(prova.sessione, Tesserino::leggi(prova.db, classe, 57), false);
    };
    const auto unite = [](QString testo) { return testo.remove(u' '); };
    RegistroProva prova;
    conTesserino(prova);
    praticante(prova);
    QCOMPARE(righe(prova, u"P"_s)[0], unite(u"~1 000057 1125 0503700 3B 000008 000000 000000 NERI,UGO"_s));
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_elenco = 9, cd_fiscale = 'A1'"_s);
    QCOMPARE(rifiutoDi([&] { righe(prova, u"C"_s); }),
             u"Attenzione, Codice Fiscale errato o mancante! (DE ROSSI,ANNA)");
    prova.impostazioni.imposta(Impostazioni::SanMarino, true);
    QCOMPARE(righe(prova, u"C"_s).mid(1), QStringList({unite(u"~2 000057 0324 0503701 02 000009 000000 000000"_s),
                                                       u"~36549"_s + u"32"_s.repeated(14)}));

    RegistroProva sezioni(u"NEBROVA"_s);
    conTesserino(sezioni, QString(38, u'W'));
    sezioni.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'A', nr_sezione = 21"_s);
    QCOMPARE(righe(sezioni, u"C"_s)[0],
             unite(u"~1 000057 0324 0503701 1A 000021 000000 000000 %1,"_s.arg(QString(38, u'W'))));
}

PROVA(TestTesserini)
#include "test_card_register.moc"
