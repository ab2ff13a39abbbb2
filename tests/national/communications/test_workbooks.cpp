#include "national/communications/cnog.h"
#include "national/communications/courses.h"
#include "national/communications/inps.h"
#include "national/office.h"
#include "platform/sheets/sheet_reader.h"
#include "registers/lists/selection.h"
#include "support/driver.h"
#include "support/test_main.h"

namespace {

// Each row as the values of those columns.
QStringList righe(const TabellaFoglio &tabella, const QStringList &titoli)
{
    QStringList lette;
    for (const QVariantList &riga : tabella.righe) {
        QStringList valori;
        for (const QString &titolo : titoli) {
            const auto colonna = std::ranges::find(tabella.colonne, titolo, &ColonnaFoglio::titolo);
            valori << riga.value(colonna - tabella.colonne.begin(), u"?"_s).toString();
        }
        lette << (size_t(riga.size()) == tabella.colonne.size() ? valori.join(u' ').simplified() : u"spostata"_s);
    }
    return lette;
}

} // namespace

class TestCartelleNazionali : public QObject
{
    Q_OBJECT

private slots:
    void inps()
    {
        UfficioInRegola prova(u"MERIDANT"_s);
        prova.sospendi(prova.membro(u"ROSSI"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 12}}), {2024, 1, 14}, {});
        prova.evento(prova.membro(u"USCITA"_s), u"CA DI", {2024, 2, 1});
        prova.evento(prova.membro(u"ANTICA"_s), u"IS IS", {2007, 12, 31});
        const QStringList colonne{u"Cognome"_s, u"NumeroIscrizione"_s, u"Stato"_s};
        QCOMPARE(righe(Comunicazioni::perInps(prova.sessione), colonne),
                 QStringList({u"ANTICA Iscritto"_s, u"ROSSI A 12 Sospeso"_s}));
        QVERIFY(Comunicazioni::perInps(prova.sessione, {2000, 1, 1}, {2009, 1, 1}).righe.empty());

        // Each counts from its day, and a suspension ends by itself.
        prova.evento(prova.membro(u"DIMESSA"_s), u"CA RI", {2024, 3, 10}, {{u"dt_dec_canc"_s, QDate(2024, 12, 31)}});
        prova.sospendi(prova.membro(u"TORNATA"_s), {2024, 3, 14}, {2024, 12, 30});
        prova.evento(prova.membro(u"MORTA"_s), u"CA DE", {2024, 4, 12}, {{u"dt_dec_canc"_s, QDate(2024, 3, 28)}});
        const auto inviati = [&](QDate dal, QDate al) {
            return righe(Comunicazioni::perInps(prova.sessione, dal, al), {u"Cognome"_s, u"Stato"_s});
        };
        QCOMPARE(inviati({2024, 3, 1}, {2024, 3, 31}), QStringList{u"TORNATA Sospeso"_s});
        QCOMPARE(inviati({2024, 4, 1}, {}),
                 QStringList({u"DIMESSA Cancellato"_s, u"MORTA Cancellato"_s, u"TORNATA Iscritto"_s}));

        Pilota finestra(prova.sessione, u"frmParametri6");
        finestra.scrivi(u"mskINPS_DataDal", u"15/02/2024");
        finestra.scrivi(u"mskINPS_DataAl", u"01/02/2024");
        finestra.premi(u"cmdINPS");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"La data finale è precedente alla data iniziale"_s});
        finestra.scrivi(u"mskINPS_DataDal", u"15/01/2024");
        const QString file = prova.sceglie(u"inps.xls"_s);
        finestra.premi(u"cmdINPS");
        const Foglio foglio = Foglio::leggi(file);
        QCOMPARE(foglio.righe.size(), 1u);
        QCOMPARE(foglio.testo(0, foglio.colonna(u"Stato")), u"Cancellato"_s);
    }

    void corsi()
    {
        using namespace EsportazioneCorsi;
        UfficioInRegola prova;
        Selezione::scrivi(prova.sessione, {prova.membro(u"ROSSI"_s, {{u"dt_delibera818"_s, QDate(2015, 3, 10)}}),
                                           prova.membro(u"VERDI"_s), prova.membro(u"NULLA"_s)});
        prova.db.eseguiTutti(
            u"INSERT INTO attestati_frequenza (attfreq, tip_attfreq) VALUES ('A', 1), ('B', 1), ('C', 2); "
            "INSERT INTO attestati_frequenza_dich (cd_matr, attfreq, dt_corso, ore_corso) VALUES "
            "(1, 'A', '2020-03-09', 8), (1, 'B', '2025-03-09', 40), (1, 'C', '2023-01-01', 8), "
            "(2, 'A', '2022-01-01', 25), (2, 'B', NULL, 30)"_s);
        Opzioni opzioni{.tipo = 1, .controllo = {2024, 6, 1}, .soloSessione = true, .quali = Quali::InRegola};
        const QStringList colonne{u"Cognome"_s,      u"Descrizione Corso"_s,    u"Situazione Ore"_s,
                                  u"Ore mancanti"_s, u"Data Inizio Sessione"_s, u"Warning"_s};
        QCOMPARE(righe(elabora(prova.sessione, opzioni).tabella, colonne),
                 QStringList{u"ROSSI B >=40 0 2020-03-10 ?"_s});
        opzioni.quali = Quali::NonInRegola;
        QCOMPARE(righe(elabora(prova.sessione, opzioni).tabella, colonne),
                 QStringList({u"VERDI A <40 15 2021-08-27"_s, u"VERDI B <40 15 2021-08-27 Data corso non valida!"_s,
                              u"NULLA <40 40 2021-08-27"_s}));

        Pilota finestra(prova.sessione, u"frmParametri1");
        finestra.scegli(u"cmbTipAttFreq", u"DL 818/84");
        finestra.scrivi(u"mskDataCorsiAl", u"01/06/2024");
        prova.dialogo.rispondi(Risposta::Si); // without the invalid ones
        const QString file = prova.sceglie(u"corsi.xls"_s);
        finestra.premi(u"cmdAvvio");
        const Foglio foglio = Foglio::leggi(file);
        QCOMPARE(foglio.righe.size(), 3u);
        QCOMPARE(foglio.data(0, foglio.colonna(u"Data Corso")), QDate(2020, 3, 9));
        QCOMPARE(foglio.colonne.last(), u"Note"_s);
        finestra.scegli(u"optStatoCorsi", u"In regola con corsi di aggiornamento");
        QVERIFY(finestra.spuntato(u"chkUltimaSessione") && !finestra.attivo(u"chkUltimaSessione"));
    }

    void cnog()
    {
        UfficioInRegola prova(u"NEBROVA"_s);
        const int censurata =
            prova.membro(u"A"_s, {{u"Set"_s, u"B"_s}, {u"SetBis"_s, u"P"_s}, {u"cd_fiscale"_s, u"X"_s}});
        prova.db.esegui(u"INSERT INTO disciplinare (cd_matr, tipo_provvedimento, dt_chiusura, dt_istruttoria) "
                        "VALUES (?1, 2, '2026-02-01', ?2), (?1, 3, '2025-06-01', ?2), (?1, 3, '2020-01-01', ?2)"_s,
                        censurata, QDate(2019, 1, 1));
        prova.sospendi(prova.membro(u"B"_s, {{u"Set"_s, u"A"_s}}), {2025, 1, 1}, {2025, 6, 30});
        prova.sospendi(prova.membro(u"C"_s), {2019, 1, 1}, {});
        prova.evento(prova.membro(u"D"_s), u"CA RA", {2025, 5, 5});
        const int morta = prova.membro(u"E"_s, {{u"dt_decesso"_s, QDate(2025, 7, 1)}});
        prova.sospendi(morta, {2011, 1, 1}, {2011, 6, 30}); // no longer published
        prova.evento(morta, u"CA DE", {2025, 7, 7});
        prova.evento(prova.membro(u"F"_s), u"CA TR", {2025, 8, 8});
        prova.db.esegui(u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) "
                        "VALUES (7, 'C', ?1, '2020-01-01'), (3, 'P', ?1, '2020-01-01')"_s,
                        censurata);
        const Cnog::Esito esito = Cnog::elabora(prova.sessione, {2025, 1, 1}, {2025, 12, 31});
        QCOMPARE(righe(esito.tabella, {u"COGNOME"_s, u"CATEGORIA"_s, u"PROVVEDIMENTI_DISCIPLINARI"_s,
                                       u"DATA_INIZIO_CANCELLAZIONE"_s, u"NAZIONE"_s, u"DATA_DECESSO"_s, u"TESSERA"_s}),
                 QStringList({u"A PRA_PUB SANZIONATO_CENSURA IT 7"_s, u"B PRO SOSPESO_05MESI IT"_s,
                              u"C SOSPENSIONE_UFFICIO IT"_s, u"D SANZIONATO_RADIAZIONE 2025-05-05 IT"_s,
                              u"E IT 2025-07-01"_s}));
        QCOMPARE(esito.anomalie.count(u"Codice fiscale errato!"), 1);
        QCOMPARE(Cnog::elabora(prova.sessione).tabella.righe.size(), 3u);

        // Only who is a trainee now, too; a trainee may have the key of a member.
        const int pubblicista = prova.membro(u"G"_s, {{u"Set"_s, u"B"_s}});
        prova.membro(u"H"_s, {{u"Set"_s, u"B"_s}, {u"cd_fiscale"_s, QVariant()}});
        prova.membro(u"I"_s, {{u"Set"_s, u"B"_s}});
        prova.db.esegui(u"INSERT INTO praticante (cd_matr, cd_fiscale, cd_stato_corr) "
                        "VALUES (?1 + 1, ?2, 'IS'), (?1, NULL, 'IS'), (?1 + 2, ?3, 'FP')"_s,
                        pubblicista, prova.codiceDi(u"G"_s), prova.codiceDi(u"I"_s));
        QCOMPARE(righe(Cnog::elabora(prova.sessione).tabella, {u"COGNOME"_s, u"CATEGORIA"_s}).sliced(3),
                 QStringList({u"G PRA_PUB"_s, u"H PUB"_s, u"I PUB"_s}));

        Pilota finestra(prova.sessione, u"frmParametri16");
        finestra.scrivi(u"mskDataCancDal", u"01/01/2025");
        finestra.premi(u"cmdConferma12");
        QCOMPARE(finestra.fuoco(), u"mskDataCancAl"_s);
        finestra.scrivi(u"mskDataCancAl", u"31/12/2025");
        prova.cambia(censurata, {{u"dt_nascita"_s, {}}});
        const QString file = prova.sceglie(u"albo.xls"_s);
        finestra.premi(u"cmdConferma12");
        QVERIFY(prova.dialogo.detti().last().endsWith(u"non è inserita!") && !QFile::exists(file));
    }
};

PROVA(TestCartelleNazionali)
#include "test_workbooks.moc"
