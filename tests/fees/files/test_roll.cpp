#include "fees/files/file_register.h"
#include "fees/files/roll/cnc_export.h"
#include "support/impatient_user.h"
#include "support/stand_in.h"

using namespace Quote;

class TestRuoli : public QObject
{
    Q_OBJECT

private slots:
    void fileCnc();
    void ruoloSuppletivo();
    void filtri();
    void esattoria();
};

namespace {

// Three members with five roll dues; two of them live in a place that no table has.
void conRuoli(RegistroFile &prova)
{
    prova.iscritto(u"VERDI"_s, u"EVA"_s, {{u"ds_legalmail"_s, u"eva@pec.it"_s}, {u"cd_stato_attuale"_s, u"SO"_s}});
    for (const int iscritto : {1, 1, 2, 2, 3})
        prova.deve(iscritto, 2026, 100);
    prova.deve(1, 2026, 5, u"P"_s);
    prova.db.eseguiTutti(
        u"UPDATE quote_dovute SET cd_tip_pagamento = '3', anno_emissione_ruolo = '2026', cd_tipo_ruolo = 'P', "
        "cd_tributo = '0592', Causale = 'Quota';"
        "UPDATE ragioniere SET ds_comune_res = 'BORGO', cd_cap_res = '40999', cd_sg_prov_res = 'BO';"
        "UPDATE ragioniere SET fl_Cartella = '1', ds_ind_studio = 'VIA PO', ds_comune_studio = 'ALTROVE', "
        "cd_sg_prov_studio = 'BO', "
        "dt_nascita = '1980-01-02' WHERE cd_matr = 1;"
        "INSERT INTO italia_comuni (ISTAT, Comune, Provincia, DataFine) VALUES ('X001', 'ALTROVE', 'BO', "
        "'1999-01-01'), "
        "('X002', 'ALTROVE', 'BO', NULL)"_s);
}

} // namespace

void TestRuoli::fileCnc()
{
    RegistroFile prova;
    conRuoli(prova);
    const Controfigura comuni(u"frmIstatByElenco", Passaggio{.dati = ComuneTrovato{u"Z999"_s}, .confermato = true});
    Pilota finestra(prova.sessione, u"frmQuoteEsportazioneCNC");
    QCOMPARE(finestra.testo(u"lbl"), u"N. Ruoli da esportare 5"_s);
    QCOMPARE(QDir(finestra.testo(u"txtPath")), QDir(prova.sessione.cartelle.database));
    QVERIFY(finestra.spuntato(u"ChkDaVersare"));
    finestra.scrivi(u"txtPath", prova.percorso({}));
    finestra.premi(u"cmdRun");
    QCOMPARE(finestra.testo(u"lbl"), u"Il codice dell'Ente impositore deve essere un numero."_s);
    finestra.scrivi(u"txtEnte", u"123");
    finestra.scrivi(u"txtTributo", u"0592");
    finestra.spunta(u"chkEsportaLocalita");
    finestra.spunta(u"chkEsportaCausale");
    {
        const UtenteImpaziente utente;
        finestra.premi(u"cmdRun");
        QCOMPARE(prova.dialogo.detti(), {u"Operazione interrotta."_s});
        QVERIFY(!QFile::exists(prova.percorso(u"00123261.001"_s)));
    }
    finestra.premi(u"cmdRun");
    QCOMPARE(prova.dialogo.detti(), {u"Creato il file \n"_s + prova.percorso(u"00123261.001"_s)});
    QCOMPARE(finestra.testo(u"lbl"), u"Esportazione anagrafica 3 di 5 Tributi"_s);

    QCOMPARE(leggiFile(prova.percorso(u"00123261.001"_s)).size(), 12 * 292);
    QStringList record = prova.record(u"00123261.001"_s);
    QCOMPARE(record[0].simplified(), u"N00012320260316 R02"_s);
    QCOMPARE(record[1].trimmed(), u"N1000000011000001000005"_s.leftJustified(42) + u"00"_s);
    QCOMPARE(campo(record[2], 100, 129).trimmed(), u"40999Z999BORGO"_s);
    QCOMPARE(campo(record[5], 100, 129).trimmed(), u"00000X002"_s);
    QCOMPARE(campo(record[5], 209, 290).simplified(), u"1D'AMICO ANNA F02011980A944"_s);
    QCOMPARE(record[6].simplified(), u"N4000000011 20260592000000000000000000000100000000000000 Quota"_s);
    QCOMPARE(record[10].trimmed(), u"N5000000010000010000000300000000000005000000000050000"_s);
    QCOMPARE(record[11].trimmed(), u"N900123000001200000010000003000000000000050000001"_s);

    prova.paga(1, 100);
    prova.paga(2, 40);
    finestra.scrivi(u"txtImportoSpese", u"2,50");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdRun");
    record = prova.record(u"00123261.001"_s);
    QCOMPARE(campo(record[record.size() - 2], 32, 53), u"0000008000000000037000"_s);
    QCOMPARE(comuni.aperture(), 1);
}

// April's roll has been given out when September's follows.
void TestRuoli::ruoloSuppletivo()
{
    RegistroFile prova;
    conRuoli(prova);
    prova.db.eseguiTutti(
        u"UPDATE quote_dovute SET mese_emissione_ruolo = '04';"
        "UPDATE quote_dovute SET mese_emissione_ruolo = '09', cd_tipo_ruolo = 'S' WHERE progressivo = 5;"
        "UPDATE ragioniere SET ds_comune_res = 'ALTROVE'"_s);
    const QString file = prova.percorso(u"00123261.001"_s);
    scriviFile(file, "aprile");
    Pilota finestra(prova.sessione, u"frmQuoteEsportazioneCNC");
    finestra.scrivi(u"txtPath", prova.percorso({}));
    finestra.scrivi(u"txtEnte", u"123");
    finestra.scrivi(u"txtTributo", u"0592");
    finestra.premi(u"cmdRun");
    QCOMPARE(finestra.testo(u"lbl"), u"Ci sono più ruoli dell'anno: indicare quale esportare."_s);
    finestra.scegli(u"cmbRuolo", u"Suppletivo 09/2026");
    QCOMPARE(finestra.testo(u"lbl"), u"N. Ruoli da esportare 1"_s);
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdRun");
    QCOMPARE(leggiFile(file), "aprile");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdRun");
    QCOMPARE(leggiFile(file).size(), 6 * 292);
    finestra.scegli(u"cmbRuolo", u"(tutti)");
    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdRun");
    QCOMPARE(leggiFile(file).size(), 12 * 292);
}

void TestRuoli::filtri()
{
    RegistroFile prova;
    conRuoli(prova);
    clsExportCNC cnc(prova.sessione, [](const ComuneCercato &, int) { return QString(); });
    ParametriCNC parametri{.CodiceEnte = u"00001"_s, .Anno = u"2026"_s, .percorso = prova.percorso({})};
    parametri.Status = ParametriCNC::Iscritti;
    parametri.EmailPec = ParametriCNC::ConPec;
    QCOMPARE(cnc.ContaRuoli(parametri), 4);
    QCOMPARE(cnc.Esporta(parametri), QString());
    parametri.Status = ParametriCNC::IscrittiESospesi;
    QCOMPARE(leggiFile(cnc.Esporta(parametri)).size(), 6 * 292);
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 1, cd_stato_elenco = 'IS', cd_stato_attuale = 'CA' "
                    "WHERE cd_matr = 2"_s);
    parametri.AlbooElenco = ParametriCNC::SoloElenco;
    QCOMPARE(cnc.ContaRuoli(parametri), 2);
}

void TestRuoli::esattoria()
{
    RegistroFile prova;
    prova.sessione.collegio.cdConcessione = 37;
    prova.sessione.collegio.citta = u"IMOLA"_s;
    prova.db.eseguiTutti(u"INSERT INTO tb_comune VALUES ('037002', 'IMOLA', 'BO'), ('037001', 'BUDRIO', 'BO');"
                         "INSERT INTO concessionario VALUES (37, '037001', 'RISCOSSIONI', 'VIA A', '40100');"
                         "INSERT INTO tb_conc_com SELECT 37, cd_comune FROM tb_comune;"
                         "INSERT INTO tb_compenso VALUES (37, 0.065, 1500000, NULL, NULL, NULL);"
                         "UPDATE ragioniere SET ds_comune_res = 'IMOLA', cd_sg_prov_res = 'BO';"
                         "UPDATE ragioniere SET ds_comune_studio = 'BUDRIO' WHERE cd_matr = 1;"
                         "UPDATE praticante SET ds_comune_prof = '037002', ds_com_res = '9', ds_com_dom = 'OZ', "
                         "ds_prov_dom = 'XX'"_s);
    Pilota finestra(prova.sessione, u"frmconcessione");
    QStringList letti;
    for (const char16_t *nome : {u"pnlLuogo", u"pnlAliquota", u"pnlMinimo", u"pnlMassimo", u"pnlCodiceEsattoria"})
        letti << finestra.testo(nome);
    QCOMPARE(letti.join(u'|'), u"BUDRIO|6,50%|15.000||002"_s);
    finestra.quandoSiApre(u"frmcomuni", [](Pilota &comuni) {
        QCOMPARE(comuni.colonna(u"grdComuni", u"ds_comune"), QStringList({u"BUDRIO"_s, u"IMOLA"_s}));
    });
    finestra.premi(u"cmdComuni");

    Pilota controllo(prova.sessione, u"listconc");
    const auto comuni = [&](std::initializer_list<QStringView> colonne) {
        QStringList celle;
        for (const QStringView colonna : colonne)
            celle += controllo.colonna(u"grdControllo", colonna);
        return celle.join(u'|');
    };
    controllo.premi(u"cmdControllo0");
    QCOMPARE(comuni({u"studio", u"residenza", u"provincia"}), u"Non trovato|BUDRIO||IMOLA||BO"_s);
    controllo.premi(u"cmdControllo1");
    QCOMPARE(comuni({u"studio", u"residenza", u"domicilio", u"provincia"}), u"IMOLA|Non trovato|OZ|XX"_s);
    QCOMPARE(controllo.testo(u"lblTotale"), u"Totale Praticanti: 1"_s);
}

PROVA(TestRuoli)
#include "test_roll.moc"
