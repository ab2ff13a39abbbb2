#include "letters/multiple/office.h"

#include "letters/engine/letter_templates.h"
#include "letters/engine/letters.h"
#include "platform/documents/libreoffice.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"

using namespace StampeMultiple;

class TestStampeMultiple : public QObject
{
    Q_OBJECT

private slots:
    void elencoDiQuestaPostazione();
    void ricercaDelleDomande_data();
    void ricercaDelleDomande();
    void modelliDellaRicerca();
    void nienteDellaPersonaPrima();
    void chiaveProvvisoriaPassataAUnAltro();
    void colonnePerEdizione_data();
    void colonnePerEdizione();
    void tuttiIDatiDiUnIscritto();
    void praticanti();
    void gruppiDiQuattro();
    void etichetteInUnSoloPdf();
    void salvatiConLibreOffice();
    void stampaSuCarta();
    void foglioDiIndirizzi();
    void riepilogoEdEsportazione();
    void righeDellaLetteraSingola();
};

namespace {

// "ROSSI|MARIO" for "Cognome Nome".
QString valori(const TabellaLotto &dati, size_t riga, const QString &colonne)
{
    QStringList trovati;
    for (const QString &colonna : colonne.split(u' '))
        trovati << dati.righe.at(riga).value(dati.colonne.indexOf(colonna), u"(manca)"_s);
    return trovati.join(u'|');
}

void ordineDiMilano(UfficioLettere &ufficio)
{
    ufficio.db.esegui(u"DELETE FROM ElencoOrdini"_s);
    ufficio.db.esegui(u"INSERT INTO ElencoOrdini (ID, Sigla, CodTipoOrdine, Ordine, Comune) "
                      "VALUES (1, 'MI', 'ALTRI', 'MILANO', 'Altrove')"_s); // another profession's
    ufficio.db.inserisci(u"ElencoOrdini"_s,
                         {{u"ID"_s, 2},
                          {u"Sigla"_s, u"MI"_s},
                          {u"CodTipoOrdine"_s, testoONull(ufficio.sessione.edizione.siglaTipoOrdine)},
                          {u"Ordine"_s, u"MILANO"_s},
                          {u"Comune"_s, u"Milano"_s},
                          {u"cap"_s, u"20100"_s}});
}

const Ricerca deliberate{.modo = Ricerca::Deliberate, .dal = QDate(2026, 3, 10), .al = QDate(2026, 3, 10)};

} // namespace

void TestStampeMultiple::elencoDiQuestaPostazione()
{
    UfficioLettere ufficio;
    const Passaggio elenco = ufficio.elenco({u"VERDI LUCA"_s, u"ROSSI MARIO"_s, u"BIANCHI ANNA"_s});
    ufficio.db.inserisci(u"tmp_rag"_s,
                         {{u"UserName"_s, u"ALTRA"_s}, {u"cd_matr"_s, ufficio.iscritto(u"NERI"_s, u"IDA"_s)}});
    ufficio.db.esegui(
        u"UPDATE ragioniere SET ds_ind_res = 'VIA', cd_cap_res = cd_matr, ds_ind_studio = 'VIA PO', cd_cap_studio = 9, "
        "fl_recapito = IIF(cd_matr = 1, 1, 2), dt_prima_iscrizione = '1999-02-01'"_s);
    ufficio.impostazioni.ScriviByNome(u"frmStampeMultiplePrivacyBloccata"_s, u"0"_s);
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", elenco);
    QCOMPARE(finestra.colonna(u"grdElenco", u"ds_cognome"), QStringList({u"BIANCHI"_s, u"ROSSI"_s, u"VERDI"_s}));
    QVERIFY(!finestra.attivo(u"cmdStampa0") && !finestra.attivo(u"cmdRicerca"));

    finestra.segna(u"grdElenco", 0);
    QVERIFY(!finestra.attivo(u"cmbPrivacy"));
    finestra.scegli(u"cmbOrdinamento", u"Cap corrispondenza");
    QCOMPARE(finestra.colonna(u"grdElenco", u"ds_cognome"), QStringList({u"ROSSI"_s, u"BIANCHI"_s, u"VERDI"_s}));
    finestra.seleziona(u"grdElenco", {2});
    finestra.premi(u"cmdSelParziale1");
    finestra.scegli(u"cmbStampe", u"Verifica dei dati");
    ufficio.dialogo.detti();
    finestra.premi(u"cmdStampa0");
    QCOMPARE(ufficio.dialogo.detti().filter(u"la firma sarà senza nome"_s).size(), 2); // of secretary and president
    const QString testo = DocumentoWord(ufficio.dialogo.documenti().value(0)).testo();
    QVERIFY2(testo.contains(u"BIANCHI"_s) && testo.contains(u"VERDI"_s) && !testo.contains(u"ROSSI"_s),
             qPrintable(testo));
    QVERIFY2(testo.contains(u"Prima iscrizione\n01/02/1999"_s), qPrintable(testo));

    ufficio.db.esegui(u"UPDATE ragioniere SET fl_decesso = 'S' WHERE ds_cognome = 'VERDI'"_s);
    finestra.premi(u"cmdStampa0");
    QVERIFY(!DocumentoWord(ufficio.dialogo.documenti().value(0)).testo().contains(u"VERDI"_s));
    QVERIFY(ufficio.dialogo.detti().contains(u"Non si scrive a chi è deceduto:\nVERDI LUCA"_s));
    finestra.premi(u"cmdSeleziona0");
    QVERIFY(!finestra.attivo(u"cmdStampa0") && !finestra.attivo(u"cmdStampa1"));
}

void TestStampeMultiple::ricercaDelleDomande_data()
{
    QTest::addColumn<QString>("modo");
    QTest::addColumn<QString>("tipo");
    QTest::addColumn<QString>("motivo");
    QTest::addColumn<QString>("trovati");
    QTest::addColumn<QString>("titolo");
    const QString tutti = u"(Tutti)"_s;
    QTest::newRow("deliberated") << u"optStato1"_s << tutti << tutti << u"A B D"_s << u"delibere di (Tutti) (3)"_s;
    QTest::newRow("registered") << u"optStato1"_s << u"Iscrizione"_s << tutti << u"A"_s
                                << u"delibere di Iscrizione (1)"_s;
    QTest::newRow("none") << u"optStato1"_s << u"Cancellazione"_s << u"Decesso"_s << QString()
                          << u"delibere di Cancellazione vuoto"_s;
    QTest::newRow("submitted") << u"optStato0"_s << tutti << tutti << u"C D"_s
                               << u"domande presentate di (Tutti) (2)"_s;
    QTest::newRow("cleared") << u"optStato0"_s << u"Cancellazione"_s << u"Nulla osta per trasferimento"_s << u"D"_s
                             << u"domande presentate di Cancellazione (1)"_s;
}

void TestStampeMultiple::ricercaDelleDomande()
{
    QFETCH(QString, modo);
    QFETCH(QString, tipo);
    QFETCH(QString, motivo);
    UfficioLettere ufficio;
    ufficio.elenco(u"A x,B x,C x,D x,E x"_s.split(u','));
    const QVariantMap presentata{{u"st_istruttoria"_s, u"DP"_s}, {u"dt_istruttoria"_s, {}}};
    QVariantMap conNullaOsta = presentata;
    conNullaOsta[u"dt_nulla_osta"_s] = QDate(2026, 3, 10);
    ufficio.domanda(1, u"IS"_s, u"IS"_s);
    ufficio.domanda(1, u"IS"_s, u"SO"_s);
    ufficio.domanda(2, u"CA"_s, u"AL"_s);
    ufficio.domanda(3, u"CA"_s, u"TR"_s, presentata);
    ufficio.domanda(4, u"CA"_s, u"TR"_s, conNullaOsta);
    ufficio.domanda(5, u"IS"_s, u"IS"_s, {{u"dt_istruttoria"_s, QDate(2025, 1, 9)}});
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple");
    finestra.premi(modo);
    finestra.scegli(u"cmbTipo", tipo);
    finestra.scegli(u"cmbMotivo", motivo);
    finestra.premi(u"cmdRicerca");
    QCOMPARE(ufficio.dialogo.detti(), QStringList());
    QTEST(finestra.colonna(u"grdElenco", u"ds_cognome").join(u' '), "trovati");
    QTEST(finestra.trova<QGroupBox>(u"fraElenco")->title().mid(7), "titolo");
}

void TestStampeMultiple::modelliDellaRicerca()
{
    UfficioLettere ufficio;
    for (const QString &nome :
         u"SU_D_CA_RI_L_a SU_D_CA_RI_D_B SU_D_CA_XX_Q_Sollecito SU_D_IS_XX_L_C SU_P_XX_XX_L_D"_s.split(u' '))
        ufficio.modello(nome, u"Cognome"_s);
    scriviFile(ufficio.sessione.cartelle.database + u"SU_D_CA_RI_L_A.docx"_s, "");
    QStringList file;
    for (const Modello &modello :
         modelliPer(ufficio.sessione, {.modo = Ricerca::Deliberate, .tipo = Ricerca::Cancellazione, .motivo = 4}))
        file << modello.file;
    QCOMPARE(file.join(u' '),
             u"SU_D_CA_RI_L_a.doc SU_D_CA_XX_Q_Sollecito.doc SU_X_XX_XX_C_Elenco.doc SU_X_XX_XX_E_Etichette.doc "
             "SU_X_XX_XX_L_Verifica dei dati.doc"_s);

    ufficio.elenco({u"ROSSI MARIO"_s});
    QCOMPARE(rifiutoDi([&] { unisci(ufficio.sessione, {file[1]}, ufficio.lotto()); }),
             u"Manca il modello SU_D_CA_XX_D_Sollecito.doc"_s);
}

void TestStampeMultiple::nienteDellaPersonaPrima()
{
    UfficioLettere ufficio;
    ufficio.elenco({u"A x"_s, u"B x"_s, u"C x"_s});
    ufficio.db.esegui(
        u"UPDATE ragioniere SET ds_ind_res = 'VIA' || char(9) || 'ROMA, ' || cd_matr, ds_internet = 'a@b.it', "
        "ds_legalmail = 'a@pec.it', nr_tl_res = '051', fl_recapito = IIF(cd_matr < 3, '0', NULL)"_s);
    for (const auto &[classe, chiave] : {std::pair(u"C"_s, 1), std::pair(u"P"_s, 2)})
        ufficio.db.inserisci(u"altri_recapiti"_s, {{u"cd_classe"_s, classe},
                                                   {u"cd_matr"_s, chiave},
                                                   {u"progressivo_recapito"_s, 1},
                                                   {u"ds_presso"_s, u"ACME"_s},
                                                   {u"ds_indirizzo"_s, u"VIA PO 1"_s},
                                                   {u"flg_invio_corr"_s, true}});
    ufficio.db.esegui(u"INSERT OR IGNORE INTO tb_privacy (ID, Profilo) VALUES (1, 'Web')"_s);
    ufficio.db.inserisci(u"privacy"_s,
                         {{u"classe"_s, u"C"_s}, {u"cd_matr"_s, 1}, {u"id"_s, 1}, {u"aut_email"_s, true}});
    Lotto lotto = ufficio.lotto();
    lotto.profilo = 1;
    const TabellaLotto dati = datiUnione(ufficio.sessione, lotto, PerChi::Lui);
    const QString colonne = u"PressoCorr IndirizzoCorr TelFaxCorr eMail Pec InarCivicoRes Progressivo DataIscrizione"_s;
    QCOMPARE(valori(dati, 0, colonne), u"c/o ACME|VIA PO 1| |a@b.it||1||12/05/2010"_s);
    QCOMPARE(valori(dati, 1, colonne), u"|VIA ROMA, 2|Tel: 051 |||2||12/05/2010"_s);
    QCOMPARE(valori(dati, 2, colonne), u"|VIA ROMA, 3|Tel: 051 |||3||12/05/2010"_s);

    // In a list each by what he allows; in his own letter, and with all data, everything is there.
    ufficio.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'CF', nr_fax_res = '052'"_s);
    ufficio.db.inserisci(u"privacy"_s, {{u"classe"_s, u"C"_s},
                                        {u"cd_matr"_s, 3},
                                        {u"id"_s, 1},
                                        {u"aut_fax_res1"_s, true},
                                        {u"aut_cd_fiscale"_s, true}});
    const QStringList tutto{u"CF|Tel:051Fax:052|051"_s, u"CF|Tel: 051 Fax: 052|051"_s};
    for (const auto &[profilo, chi, attesi] : {std::tuple(1, PerChi::Altri, QStringList{u"||"_s, u"CF| Fax: 052|"_s}),
                                               {int(Consensi::TuttiIDati), PerChi::Altri, tutto},
                                               {1, PerChi::Lui, tutto}}) {
        lotto = ufficio.lotto();
        lotto.profilo = profilo;
        const TabellaLotto tutti = datiCompleti(ufficio.sessione, lotto, chi);
        QCOMPARE(valori(tutti, 0, u"CodiceFiscale TelResidProf TelRes"_s).remove(u' '), attesi[0]);
        QCOMPARE(valori(tutti, 2, u"CodiceFiscale TelResidProf TelRes"_s), attesi[1]);
    }
}

void TestStampeMultiple::chiaveProvvisoriaPassataAUnAltro()
{
    UfficioLettere ufficio;
    const QVariantMap provvisoria{{u"cd_matr"_s, -1}, {u"nr_collegio"_s, -1}};
    ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s, provvisoria);
    ufficio.domanda(-1, u"IS"_s, u"IS"_s, {{u"nr_collegio"_s, -1}, {u"st_istruttoria"_s, u"DP"_s}});
    const Lotto lotto = ufficio.lotto({.modo = Ricerca::Presentate});
    QCOMPARE(lotto.persone.front().testo(u"NumeroIscrizione"), QString());
    QCOMPARE(valori(datiUnione(ufficio.sessione, lotto, PerChi::Lui), 0, u"Cognome NrIscrizione"_s), u"ROSSI|"_s);

    ufficio.db.esegui(u"UPDATE ragioniere SET cd_matr = 7, nr_collegio = 107"_s);
    ufficio.iscritto(u"VERDI"_s, u"LUCA"_s, provvisoria);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, datiUnione(ufficio.sessione, lotto, PerChi::Lui));
}

void TestStampeMultiple::colonnePerEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("colonne");
    QTest::addColumn<QString>("attesi");
    QTest::newRow("a transfer") << u"TESSAVORNE"_s
                                << u"ProvOrdProv ProvOrdDest OrdineTrasf CapOrdineTrasf Ravi/Elenco Note"_s
                                << u"MI||MILANO|20100|Ravi professionale|(manca)"_s;
    QTest::newRow("orders by name") << u"DORVALIS"_s << u"ProvOrdProv ComuneOrdineTrasf Note"_s
                                    << u"MILANO|Milano|una nota"_s;
    QTest::newRow("no list of orders") << u"RUSTAVEN"_s << u"ProvOrdProv OrdineTrasf ComuneOrdineTrasf"_s << u"MI||"_s;
    QTest::newRow("engineers") << u"FALCORIN"_s << u"DataDeliberaEstesa DataIscrTesserino TelefonoStudio3 IsVocale"_s
                               << u"martedì 10 marzo 2026|01/02/1999|333|(manca)"_s;
    QTest::newRow("exam of the sector") << u"SOLVARIS"_s << u"AnnoAbilitazione DataAbilitazione TitoloDpr328 IsVocale"_s
                                        << u"I 2005|04/07/2005|Architetto|1"_s;
}

void TestStampeMultiple::colonnePerEdizione()
{
    QFETCH(QString, edizione);
    QFETCH(QString, colonne);
    UfficioLettere ufficio(edizione);
    ordineDiMilano(ufficio);
    ufficio.impostazioni.imposta(Impostazioni::SoloAbilitazione328, true);
    ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s,
                     {{u"ds_commento1"_s, u"una\r\nnota"_s},
                      {u"dt_prima_iscrizione"_s, QDate(1999, 2, 1)},
                      {u"nr_tl_studio3"_s, u"333"_s}});
    ufficio.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, SessioneAbil, DataAbil) SELECT 1, Sezione, "
                      "Settore, 'I 2005', '2005-07-04' FROM tb_settori WHERE AppName = ? ORDER BY 2, 3 LIMIT 1"_s,
                      edizione);
    ufficio.domanda(1, u"IS"_s, u"TR"_s, {{u"cd_sg_prov_collegio"_s, u"MI"_s}, {u"ds_ordine"_s, u"MILANO"_s}});
    const TabellaLotto dati = datiUnione(ufficio.sessione, ufficio.lotto(deliberate), PerChi::Lui);
    QCOMPARE(dati.colonne.size(), ufficio.sessione.edizione.conLettera() ? 66 : 64);
    QTEST(valori(dati, 0, colonne), "attesi");
}

void TestStampeMultiple::tuttiIDatiDiUnIscritto()
{
    UfficioLettere ufficio;
    ordineDiMilano(ufficio);
    ufficio.iscritto(u"A"_s, u"x"_s, {{u"dt_decesso"_s, QDate(2024, 1, 12)}, {u"legge818"_s, u"BO123"_s}});
    ufficio.iscritto(u"B"_s, u"x"_s);
    ufficio.domanda(1, u"CA"_s, u"DE"_s);
    ufficio.domanda(2, u"IS"_s, u"TR"_s,
                    {{u"cd_sg_prov_collegio"_s, u"MI"_s},
                     {u"cd_data_dal"_s, QDate(2001, 2, 3)},
                     {u"cd_data_al"_s, QDate(2025, 4, 5)}});
    const TabellaLotto dati = datiCompleti(ufficio.sessione, ufficio.lotto(deliberate), PerChi::Lui);
    QCOMPARE(dati.colonne.size(), 125);
    const QString colonne = u"NumAlbo Legge818 MotivoCancArch IscrPrec DataPrimaIscrizione CorrispondenzaResidenza"_s;
    QCOMPARE(valori(dati, 0, colonne), u"101|BO123|Cancellazione per decesso avvenuto il 12/01/2024||10/03/2026|C"_s);
    QCOMPARE(valori(dati, 1, colonne), u"102|||precedentemente iscritto all'Ravi del Collegio di MILANO dal 03/02/2001 "
                                       "al 05/04/2025|10/03/2026|C"_s);
}

void TestStampeMultiple::praticanti()
{
    UfficioLettere ufficio;
    ufficio.iscritto(u"NERI"_s, u"IDA"_s, {{u"cd_sesso"_s, u"F"_s}, {u"ds_ind_res"_s, u"VIA DI UN ALTRO"_s}});
    ufficio.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, fl_recapito_pr, ds_dom, "
        u"dt_iscrizione) "
        "VALUES (1, 'GIALLI', 'UGO', 'FP', '3', 'VIA PO 1', '2023-03-15');"
        "INSERT INTO status_prof_praticante (cd_matr, progressivo, data_cambio, cognome, nome, nr_collegio, "
        "cd_classe_prof, cd_matr_prof) VALUES (1, 1, '2023-03-15', 'BLU', 'LEO', 0, NULL, NULL), "
        "(1, 2, '2024-01-08', 'NERI', 'IDA', 101, 'C', 1);"
        "INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
        "dt_finale) "
        "VALUES (1, 1, 'PR', 'FP', '00', '2024-02-01', '2024-01-07'), (1, 2, 'PR', 'FP', '00', '2025-04-01', "
        "'2025-03-14');"
        "INSERT INTO tb_domande_prat (nr_collegio, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, st_istruttoria, "
        "dt_istruttoria, nr_protocollo) VALUES (1, 'AL', 'CA', 'FP', 'FP', '2025-04-01', '911103000')"_s);
    ufficio.domanda(1, u"IS"_s, u"IS"_s, {{u"dt_istruttoria"_s, QDate(2025, 4, 1)}});
    ufficio.modello(u"SM_RiepilogoStatisticoStampaMultipla"_s, u"{DataDelibera} {Iscritti}"_s);
    ufficio.modello(u"PU_D_CA_FP_T_Fine"_s, u"IndirizzoCorr IlLaDominus CognomeDominus NrIscrDominus StatoAttuale "
                                            "StatoAttualeDecorrenza DataDeliberaFP DataInizioPratica ListaStudi4"_s);
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", {.classe = u"P"_s});
    finestra.premi(u"cmdStampaRiepilogo"); // of that day's applications of members
    QCOMPARE(DocumentoWord(ufficio.dialogo.documenti().value(0)).testo().trimmed(), u"01/04/2025;1;"_s);
    finestra.scegli(u"cmbTipo", u"Fine Pratica");
    QVERIFY(!finestra.attivo(u"cmbMotivo"));
    finestra.premi(u"cmdRicerca");
    QCOMPARE(finestra.colonna(u"grdElenco", u"TipoDomanda"), QStringList{u"Fine Pratica"_s});
    QCOMPARE(finestra.colonna(u"grdElenco", u"nr_protocollo"), QStringList{QString()}); // the program's own
    ufficio.db.esegui(u"UPDATE tb_domande_prat SET st_istruttoria = 'NS'"_s); // its notice is printed
    finestra.premi(u"cmdRicerca");
    QCOMPARE(finestra.righe(u"grdElenco"), 1);
    finestra.premi(u"cmdSeleziona1");
    finestra.premi(u"cmdStampa0");
    QCOMPARE(ufficio.dialogo.detti(), QStringList());
    const QString testo = DocumentoWord(ufficio.dialogo.documenti().value(0)).testo();
    QVERIFY2(testo.startsWith(u"VIA PO 1;la;NERI;101;Fine pratica;14/03/2025;01/04/2025;15/03/2023;- dal 15/03/2023"),
             qPrintable(testo));

    ufficio.modello(u"LP_Scadenze"_s, u"{dtiniziopratica} {DataInizioPrat} {scadenza1} {scadenza4} {listastudi}"_s);
    const QString sua = letteraPraticante(ufficio.sessione, {u"LP_Scadenze.doc"_s, 1}).documento().testo();
    QVERIFY2(sua.startsWith(u"15/03/2023;15/03/2023;30/06/2023;31/12/2024;") && sua.contains(u"LEO BLU"_s)
                 && sua.contains(u"IDA NERI"_s),
             qPrintable(sua));
}

void TestStampeMultiple::gruppiDiQuattro()
{
    UfficioLettere ufficio;
    ufficio.elenco(u"A x,B x,C x,D x,E x,F x,G x,H x,I x"_s.split(u','));
    ufficio.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'CF'"_s); // not for the others to read
    ufficio.modello(u"SU_X_XX_XX_4_Gruppi"_s, u"Cognome Progressivo CodiceFiscale"_s);
    ufficio.modello(u"SU_X_XX_XX_D_Gruppi"_s, u"{NrDocumento} #SuDatiCatalogo"_s);
    const QString involucro = ufficio.sessione.cartelle.stampe() + u"SU_X_XX_XX_D_Gruppi.docx"_s;
    const QString corpo = u"word/document.xml"_s;
    Pacchetto pacchetto(involucro); // somebody has struck out a word there, with tracked changes
    pacchetto.scrivi(corpo, pacchetto.leggi(corpo).replace("<w:body>", "<w:body><w:p><w:del w:id=\"1\" w:author=\"A\">"
                                                                       "<w:r><w:delText>barrato</w:delText></w:r>"
                                                                       "</w:del></w:p>"));
    pacchetto.salva(involucro);
    Lotto lotto = ufficio.lotto();
    lotto.protocollo = u"77"_s;
    lotto.progressivo = 1;
    lotto.profilo = 1;
    const auto testi = [&] {
        QStringList tutti;
        for (const DocumentoWord &documento : unisci(ufficio.sessione, {u"SU_X_XX_XX_4_Gruppi.doc"_s}, lotto))
            tutti << documento.testo().remove(u'\n').remove(u';');
        return tutti.join(u' ');
    };
    QCOMPARE(testi(), u"77A1B2C3D4 77E5F6G7H8 77I9"_s);
    const auto pdf = unisciInPdf(ufficio.sessione, {u"SU_X_XX_XX_4_Gruppi.doc"_s}, lotto);
    const QString stampato = testoDelPdf(pdf.at(0).FileDocumento);
    QCOMPARE(stampato.count(u"77"_s), 3);
    QVERIFY2(!stampato.contains(u"barrato"_s), qPrintable(stampato));
    lotto.persone.pop_back();
    QCOMPARE(testi(), u"77A1B2C3D4 77E5F6G7H8"_s);
}

void TestStampeMultiple::etichetteInUnSoloPdf()
{
    UfficioLettere ufficio;
    ufficio.elenco(QStringList(25, u"ROSSI MARIO"_s));
    const auto pdf = unisciInPdf(ufficio.sessione, {u"SU_X_XX_XX_E_Etichette.doc"_s}, ufficio.lotto());
    QCOMPARE(pdf.size(), 1);
    QVERIFY(pdf.front().destinatari.front().nessuno());
    const QStringList pagine = testoDelPdf(pdf.front().FileDocumento).split(u'\f');
    QCOMPARE(pagine.size(), 3); // and nothing after the last
    QCOMPARE(pagine[0].count(u"ROSSI"_s), 24);
    QCOMPARE(pagine[1].count(u"ROSSI"_s), 1);
}

// An office changes its templates with LibreOffice, which drops the field NEXT and every condition.
void TestStampeMultiple::salvatiConLibreOffice()
{
    UfficioLettere ufficio;
    ufficio.elenco({u"ROSSI MARIO"_s, u"VERDI ANNA"_s, u"ZETA UGO"_s});
    ufficio.db.esegui(u"UPDATE ragioniere SET cd_sesso = IIF(ds_nome = 'ANNA', 'F', 'M')"_s);
    ufficio.modello(u"SU_X_XX_XX_L_Circolare"_s, u"EgrGent Titolo Nome Cognome"_s);
    const auto unito = [&ufficio](const QString &modello) {
        QString testo;
        for (const DocumentoWord &documento : unisci(ufficio.sessione, {modello}, ufficio.lotto()))
            testo += documento.testo();
        return testo;
    };
    for (const QString &modello : {u"SU_X_XX_XX_L_Circolare.doc"_s, u"SU_X_XX_XX_E_Etichette.doc"_s}) {
        const QString prima = unito(modello);
        QVERIFY2(prima.contains(u"ROSSI") && prima.contains(u"VERDI") && prima.contains(u"ZETA"), qPrintable(prima));
        const QString file = ModelliLettera::trova(ufficio.sessione, modello);
        LibreOffice::converti(file, ufficio.sessione.cartelle.stampe() + QFileInfo(file).fileName());
        QCOMPARE(unito(modello), prima);
    }
    QVERIFY(unito(u"SU_X_XX_XX_L_Circolare.doc"_s).contains(u"Gent.;ANNA;VERDI"));
}

void TestStampeMultiple::stampaSuCarta()
{
    UfficioLettere ufficio;
    const QString finto = ufficio.cartella.filePath(u"soffice"_s);
    scriviFile(finto, "#!/bin/sh\nshift 3; test -s \"$3\" && echo \"$1 $2\" > \"$0.log\"");
    QFile::setPermissions(finto, QFile::ReadOwner | QFile::ExeOwner);
    const QByteArray percorsi = qgetenv("PATH");
    const auto ripristina = qScopeGuard([&] { qputenv("PATH", percorsi); });
    qputenv("PATH", QFile::encodeName(ufficio.cartella.path()) + ':' + percorsi);
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", ufficio.elenco({u"ROSSI MARIO"_s}));
    finestra.premi(u"cmdSeleziona1");
    finestra.spunta(u"chkStampaAutomatica");
    finestra.premi(u"cmdStampa0");
    QCOMPARE(leggiFile(finto + u".log"_s), "--pt Laser\n");
}

void TestStampeMultiple::foglioDiIndirizzi()
{
    UfficioLettere ufficio(u"DORVALIS"_s);
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple", ufficio.elenco({u"=ROSSI MARIO"_s}));
    ufficio.db.esegui(u"UPDATE ragioniere SET cd_cap_res = '00100'"_s);
    finestra.premi(u"cmdSeleziona1");
    finestra.premi(u"cmdStampa1");
    const Foglio foglio = Foglio::leggi(ufficio.dialogo.documenti().value(0));
    QCOMPARE(foglio.colonne.value(10), u"NrIscrizione"_s);
    QCOMPARE(foglio.colonna(u"Presidente"), -1);
    QCOMPARE(foglio.testo(0, 0) + foglio.testo(0, foglio.colonna(u"CapCorr")), u"=ROSSI00100"_s);
}

void TestStampeMultiple::riepilogoEdEsportazione()
{
    UfficioLettere ufficio(u"FALCORIN"_s);
    ufficio.impostazioni.imposta(Impostazioni::Cellulare, u"nr_tl_studio2"_s);
    ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s, {{u"nr_tl_studio2"_s, u"333"_s}, {u"ds_legalmail"_s, u"a@pec.it"_s}});
    ufficio.iscritto(u"VERDI"_s, u"LUCA"_s);
    ufficio.domanda(1, u"IS"_s, u"TR"_s, {{u"cd_sg_prov_collegio"_s, u"MI"_s}, {u"st_istruttoria"_s, u"NS"_s}});
    for (const QString &motivo : {u"RI"_s, u"IR"_s, u"DE"_s})
        ufficio.domanda(2, u"CA"_s, motivo);
    ufficio.domanda(2, u"IS"_s, u"SO"_s);
    ufficio.domanda(2, u"CA"_s, u"TR"_s, {{u"st_istruttoria"_s, u"DP"_s}, {u"dt_nulla_osta"_s, QDate(2026, 3, 10)}});
    ufficio.modello(u"SM_RiepilogoStatisticoStampaMultipla"_s,
                    u"{DataDelibera} {Iscritti} {Cancellati} {Trasferiti} {Deceduti} {NullaOsta}"_s);
    ufficio.db.eseguiTutti(
        u"INSERT INTO tb_privacy (ID, Profilo) VALUES (7, 'Solo email');"
        "INSERT INTO privacy (id, classe, cd_matr, aut_email, aut_tel_res1) VALUES (7, 'C', 1, 1, 1);"
        "UPDATE ragioniere SET nr_tl_res = '051', nr_tl_res2 = '052'"_s);
    Lotto lotto = ufficio.lotto(deliberate);
    lotto.profilo = 7;
    QCOMPARE(valori(datiUnione(ufficio.sessione, lotto, PerChi::Lui), 0, u"TelefonoResidenza1 TelefonoResidenza2"_s),
             u"051|"_s);
    Pilota finestra(ufficio.sessione, u"frmStampeMultiple");
    finestra.premi(u"cmdStampaRiepilogo");
    QCOMPARE(DocumentoWord(ufficio.dialogo.documenti().value(0)).testo().trimmed(), u"10/03/2026;1;2;0;1;1;"_s);

    finestra.scegli(u"cmbTipo", u"Iscrizione");
    finestra.premi(u"cmdRicerca");
    finestra.premi(u"cmdSeleziona1");
    const auto esportato = [&] {
        const QString file = ufficio.cartella.filePath(u"cassa.xls"_s);
        ufficio.dialogo.scrivi(file);
        finestra.premi(u"cmdInarCassa");
        const Foglio foglio = Foglio::leggi(file);
        QStringList celle;
        for (const QStringView colonna : {u"Cognome", u"Data iscrizione", u"PEC", u"cellulare", u"Ordine provenienza"})
            celle << foglio.testo(0, foglio.colonna(colonna));
        return celle.join(u'|');
    };
    QCOMPARE(esportato(), u"ROSSI|12/05/2010|a@pec.it|333|MILANO"_s);
    for (const QStringView profilo : {u"(solo dati obbligatori)", u"Solo email"}) {
        finestra.scegli(u"cmbPrivacy", profilo);
        QCOMPARE(esportato(), u"ROSSI|12/05/2010|||MILANO"_s);
    }
}

void TestStampeMultiple::righeDellaLetteraSingola()
{
    UfficioLettere ufficio;
    ordineDiMilano(ufficio);
    const int membro = ufficio.iscritto(u"ROSSI"_s, u"MARIO"_s);
    ufficio.domanda(membro, u"CA"_s, u"TR"_s, {{u"cd_sg_prov_collegio"_s, u"MI"_s}});
    ufficio.domanda(membro, u"IS"_s, u"SO"_s, {{u"nr_protocollo"_s, u"9"_s}, {u"ds_motivo"_s, u"morosità"_s}});
    ufficio.domanda(55, u"IS"_s, u"SO"_s, {{u"nr_protocollo"_s, u"9"_s}, {u"ds_motivo"_s, u"di un altro"_s}});
    ufficio.db.eseguiTutti(
        u"INSERT INTO status_ragioniere (cd_matr, nr_albo, nr_collegio, cd_evento, cd_tip_evento, cd_mot_evento, "
        "dt_evento, nr_protocollo, nr_sospensione) VALUES (1, 1, 101, 'AL', 'IS', 'SO', '2020-01-02', '9', 1), "
        "(1, 1, 101, 'AL', 'IS', 'RS', '2020-06-03', '10', 1);"
        "INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (5, 'C', 1, '2020-01-01'), "
        "(6, 'P', 1, '2021-01-01');"
        "UPDATE collegio_provinciale SET cd_matr_vpres = 1, ds_nome_vpres = 'MARIO', ds_cognome_vpres = 'ROSSI'"_s);
    ufficio.modello(u"LA_Righe"_s, u"{DataDelibIscr_2} {CapOrdDest} {MotivoSP_3} {DataSosp} {DataRevoca} {TesNumero} "
                                   "{Sesso} {Firma_2} {TitoloFirma} {TitoloFirmaSegr} {DataDelibCanc}"_s);
    const Lettera lettera =
        letteraIscritto(ufficio.sessione,
                        {.modello = u"LA_Righe.doc"_s, .chiave = membro, .nrAlbo = 1, .firma = Firma::VicePresidente});
    QCOMPARE(ufficio.dialogo.detti().join(u" "_s), QString());
    QCOMPARE(lettera.documento().testo().trimmed(), u"12/05/2010;20100;morosità;02/01/2020;03/06/2020;5;Maschio;"
                                                    "MARIO ROSSI;Il Vice Presidente;Il Segretario;?;"_s);
}

PROVA(TestStampeMultiple)
#include "test_merge.moc"
