#include "national/communications/survey.h"
#include "national/office.h"
#include "support/driver.h"
#include "support/test_main.h"

namespace {

QStringList movimenti(UfficioInRegola &prova)
{
    return prova.testi(u"SELECT printf('%d %s %d %d %d %d', Stato, Nome, SezioneA, SezioneB, RegistroA, RegistroB) "
                       "FROM tmpRSO WHERE CdMatr IS NOT NULL ORDER BY Stato, Nome, rowid"_s);
}

} // namespace

class TestRilevazione : public QObject
{
    Q_OBJECT

private slots:
    void iscrittiEPraticanti()
    {
        UfficioInRegola prova(u"DORVALIS"_s);
        const QVariantMap inA{{u"Set"_s, u"A"_s}, {u"dt_dec_canc"_s, QDate(2023, 12, 20)}};
        const int ferma = prova.membro(u"FERMA"_s);
        prova.sospendi(ferma, {2024, 1, 10}, {});
        prova.evento(ferma, u"IS RS", {2024, 2, 10});
        prova.evento(prova.membro(u"PASSATA"_s), u"CA DI", {2023, 1, 1});
        prova.evento(prova.membro(u"PARTITA"_s), u"CA TR", {2023, 12, 20}, {{u"dt_dec_canc"_s, QDate(2024, 1, 2)}});
        const int monca = prova.membro(u"MONCA"_s);
        prova.db.esegui(u"UPDATE status_ragioniere SET cd_tip_evento = 'CA' WHERE cd_matr = ?"_s, monca);
        prova.db.esegui(u"UPDATE status_ragioniere SET \"Set\" = 'A'"_s);
        const int salita = prova.membro(u"SALITA"_s);
        prova.evento(salita, u"CA DI", {2024, 3, 1});
        prova.db.esegui(u"UPDATE status_ragioniere SET \"Set\" = 'B' WHERE cd_matr = ?"_s, salita);
        prova.evento(salita, u"IS RE", {2024, 3, 1}, inA);
        prova.db.eseguiTutti(
            u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_sesso) VALUES (1, 'ALLIEVA', 'EVA', 'F'), "
            "(2, 'TORNATA', 'EVA', 'F'); "
            "INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
            "Sezione) "
            "VALUES (1, 1, 'PR', 'IS', 'IS', '2022-01-01', 'B'), (1, 2, 'PR', 'IS', 'BA', '2023-01-01', 'A'), "
            "(1, 3, 'PR', 'FP', 'FP', '2024-02-01', 'A'), (1, 4, 'PR', 'CA', 'FP', '2024-03-01', 'A'), "
            "(2, 1, 'PR', 'IS', 'IS', '2018-01-01', 'A'), (2, 2, 'PR', 'FP', '00', '2020-01-01', NULL), "
            "(2, 3, 'PR', 'IS', 'IS', '2024-03-01', 'A')"_s);

        Rilevazione::elabora(prova.sessione, {{2024, 1, 1}, {2024, 3, 31}});
        QCOMPARE(movimenti(prova),
                 QStringList({u"0 MONCA ANNA -1 0 0 0"_s, u"1 ALLIEVA EVA 0 0 1 0"_s, u"1 FERMA ANNA 1 0 0 0"_s,
                              u"1 PARTITA ANNA 1 0 0 0"_s, u"1 SALITA ANNA 0 1 0 0"_s, u"2 TORNATA EVA 0 0 1 0"_s,
                              u"3 ALLIEVA EVA 0 0 1 0"_s, u"5 PARTITA ANNA 1 0 0 0"_s, u"6 SALITA ANNA 0 -1 0 0"_s,
                              u"6 SALITA ANNA 1 0 0 0"_s}));
        QVERIFY(prova.testi(u"SELECT Note FROM tmpRSO WHERE Stato = 0"_s)[0].startsWith(
            u"Errore! Manca iscrizione iniziale -> [AL CA IS]"));
        Rilevazione::elabora(prova.sessione, {.dal = {2024, 1, 1}, .al = {2024, 3, 31}, .perDelibera = true});
        QCOMPARE(movimenti(prova).filter(u"PARTITA"_s), QStringList());
    }

    void trimestreSenzaMovimenti()
    {
        UfficioInRegola prova;
        prova.membro(u"ROSSI"_s);
        Pilota finestra(prova.sessione, u"frmParametri4");
        finestra.scrivi(u"mskAnno", u"2024");
        finestra.scrivi(u"mskTrimestre", u"5");
        finestra.premi(u"cmdRSO");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Anno e/o Trimestre errati!"_s});
        finestra.scrivi(u"mskTrimestre", u"2");
        QCOMPARE(finestra.testo(u"mskDataRsoAl"), u"30/06/2024"_s);
        finestra.premi(u"cmdRSO");
        QCOMPARE(prova.dialogo.detti(), QStringList());
        const QStringList righe = prova.testi(u"SELECT Nome FROM tmpRSO"_s);
        QCOMPARE(righe.size(), 5);
        QCOMPARE(righe[0], u"Iscrizioni mancanti nel trimestre!"_s);
    }
};

PROVA(TestRilevazione)
#include "test_survey.moc"
