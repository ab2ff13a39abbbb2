#include "office.h"
#include "support/test_main.h"

class TestImportazione : public QObject
{
    Q_OBJECT

private slots:
    void accodaSenzaToccareLAlbo();
    void unAltraPersonaNonFermaNessuno();
    void laPrimaVariazione();
    void chiTornaTrovaCioCheHaMandato();
    void unaConfermaPersaNonRaddoppia();
    void autocertificazioniEFoto();
};

void TestImportazione::accodaSenzaToccareLAlbo()
{
    Ufficio u(
        u"FlgCertificazioneAcusticaAgg FlgAssicurazioneProfessionaleAgg FlgTitoloDiStudioAgg FlgOccupazioneAgg"_s);
    u.segnato(u"ROSSI"_s);
    u.sincronizza();
    u.db.esegui(u"INSERT INTO SorvaneAnagrafica (IdAggiornamento, Stato) VALUES (57, 'E')"_s);
    for (
        const QString &sql :
        {u"UPDATE Anagrafica SET flgModificato = 1, Nome = 'Adà', email = 'Ada@example.org', LuogoNascita = NULL, "
         "sitoweb = NULL, NotePerSegreteria = 'grazie', FlgRSPP = 1, FlgTecnicoAcustico = 1, NumIscrTecnicoAcustico = "
         "4, "
         "DataTecnicoAcustico = '2020-05-06', RegioneTecnicoAcustico = ' Lazio', CompagniaAssicurazioneProfessionale = 'Alfa '"_s,
         u"UPDATE Indirizzo SET Comune = 'Imola' WHERE CodTipoIndirizzo = 'R'"_s,
         u"INSERT INTO Privacy (IDAnagrafica, IDProfiloPrivacy, AutCF) VALUES (1, 3, 1)"_s,
         u"INSERT INTO LC_TitoloStudio (CodCliente, cd_titolo) VALUES ('BO1', 44)"_s,
         u"INSERT INTO AnagraficaTitoloStudio (IDAnagrafica, IDLcTitoloStudio, ds_votazione) "
         "VALUES (1, 1, ' centodieci con la lode')"_s,
         u"INSERT INTO LC_AltriDati (CodCliente, TipoCombo, RigaComboValue) "
         "VALUES ('BO1', 'OCCUPAZIONE', 'Docente '), ('BO1', 'ATTIVITA_SPECIFICHE', 'Stime')"_s,
         u"INSERT INTO AnagraficaAltriDati (IDAnagrafica, IDRigaComboAltriDati) VALUES (1, 3), (1, 4)"_s,
         u"INSERT INTO Anagrafica (CodCliente, CdMatr, flgModificato) VALUES ('ALTRO', 1, 1)"_s})
        u.web.db->esegui(sql);
    const QStringList albo = u.leggi(u"SELECT * FROM ragioniere"_s);

    QCOMPARE(u.sincronizza(), completato(u"1 variazioni anagrafiche importate"_s));
    QCOMPARE(u.leggi(u"SELECT IdAggiornamento, Nome, Email, LuogoNascita, SitoWeb, NotePerSegreteria, FlgRSPP, "
                     "FlgTecnicoAcustico, NumIscrTecnicoAcustico, DataTecnicoAcustico, RegioneTecnicoAcustico, "
                     "CompagniaAssicurazione FROM SorvaneAnagrafica WHERE Stato = 'N'"_s),
             {u"58;ADÀ;Ada@example.org;;Null;grazie;0;1;4;2020-05-06;LAZIO;Alfa"_s});
    QCOMPARE(u.leggi(u"SELECT CodTipoIndirizzo, Comune, ProgressivoIndirizzoAlbo FROM SorvaneIndirizzo"_s),
             QStringList({u"S;;Null"_s, u"R;IMOLA;Null"_s}));
    QCOMPARE(u.leggi(u"SELECT IdAggiornamento, IdProfiloPrivacy, AutCF FROM SorvanePrivacy"_s), {u"58;3;1"_s});
    QCOMPARE(u.leggi(u"SELECT CdTitolo, Votazione FROM SorvaneTitoloStudio"_s), {u"44;centodieci con "_s});
    QCOMPARE(u.leggi(u"SELECT TipoCombo, chiave FROM SorvaneAltriDati"_s), {u"OCCUPAZIONE;Docente"_s});
    QCOMPARE(u.leggi(u"SELECT * FROM ragioniere"_s), albo);
    QCOMPARE(u.web.leggi(u"SELECT flgModificato, flgModifichePendenti, NotePerSegreteria FROM Anagrafica "
                         "ORDER BY IDAnagrafica"_s),
             QStringList({u"0;1;Null"_s, u"1;0;Null"_s}));
}

void TestImportazione::unAltraPersonaNonFermaNessuno()
{
    Ufficio u;
    u.segnato(u"A"_s);
    u.segnato(u"B"_s);
    u.sincronizza();
    u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1"_s);
    u.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'CFZ', fl_web = 1 WHERE cd_matr = 2"_s);
    QCOMPARE(u.sincronizza().size(), 1); // he is known by the code that he was published with
    QCOMPARE(u.leggi(u"SELECT Cognome FROM SorvaneAnagrafica"_s), QStringList({u"A"_s, u"B"_s}));
    u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1, email = 'nuova'"_s);
    // The service's support has corrected his code: the row stays his, his change waits for the office.
    u.web.db->esegui(u"UPDATE Anagrafica SET CodiceFiscale = 'CFX' WHERE Cognome = 'B'"_s);
    u.db.esegui(u"UPDATE ragioniere SET fl_web = 1 WHERE cd_matr = 2"_s);
    QCOMPARE(u.sincronizza(), lasciati({u"B ADA - CFZ: Attenzione, il codice fiscale dell'anagrafica (CFX) non "
                                        "corriponde sull'Ravi (CFZ"_s})
                                  + completato(u"1 variazioni anagrafiche importate"_s));
    QCOMPARE(u.leggi(u"SELECT Cognome FROM SorvaneAnagrafica WHERE email = 'nuova'"_s), {u"A"_s});
    QCOMPARE(u.web.leggi(u"SELECT CdMatr, CodiceFiscale FROM Anagrafica ORDER BY 1"_s),
             QStringList({u"1;CFA"_s, u"2;CFX"_s}));
    u.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'CFX' WHERE cd_matr = 2"_s);
    QCOMPARE(u.sincronizza(), completato(u"1 variazioni anagrafiche importate\r\n1 anagrafiche pubblicate"_s));
}

// An earlier version has published them, and noted nothing. What B has is to be sent, so nobody knows what he removed.
void TestImportazione::laPrimaVariazione()
{
    for (const bool tutti : {false, true}) {
        Ufficio u(u"FlgTitoloDiStudio FlgTitoloDiStudioAgg"_s);
        for (const QString &cognome : {u"A"_s, u"B"_s, u"C"_s})
            u.segnato(cognome);
        u.db.eseguiTutti(
            u"INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (901, 'Fisica');"
            "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 901), (1, 2, 901), "
            "(2, 1, 901), (3, 1, 901)"_s);
        u.sincronizza();
        u.db.eseguiTutti(u"DELETE FROM SorvaneInviate; UPDATE ragioniere SET fl_web = 1 WHERE cd_matr = 2"_s);
        u.web.db->esegui(u"DELETE FROM AnagraficaTitoloStudio"_s);
        u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE CdMatr < 3"_s);
        tutti ? u.pubblicaTutti() : u.sincronizza();
        QCOMPARE(u.leggi(u"SELECT cd_matr, Valori ->> '$.progressivo' FROM SorvaneInviate WHERE IdAggiornamento > 0 "
                         "AND Tabella = 'SorvaneTitoloStudio' ORDER BY 2"_s),
                 QStringList({u"1;1"_s, u"1;2"_s}));
    }
}

// After a restore the service has a change and a photo of one whom the register has lost.
void TestImportazione::chiTornaTrovaCioCheHaMandato()
{
    struct Foto : Sorvane::ScambioFoto
    {
        explicit Foto(QStringList &ricevute) : ricevute(ricevute) { }
        void ScaricaFoto(const QString &classe, int cdMatr, const QString &file) override
        {
            ricevute << classe + QString::number(cdMatr) + file;
        }
        void PubblicaFoto(const QString &, int, int, const QString &) override { }
        void EliminaFotoRemota(int, const QString &) override { }
        QStringList &ricevute;
    };
    Ufficio u(u"FlgFotoAgg"_s);
    QStringList ricevute;
    u.estensioni.foto = [&](const Sorvane::clsSorvane &) { return std::make_unique<Foto>(ricevute); };
    u.segnato(u"RESTA"_s);
    u.segnato(u"PERSO"_s);
    u.sincronizza();
    u.web.db->esegui(u"UPDATE Anagrafica SET flgModifichePendenti = 1, flgFotoAggiornata = 1, email = 'sua', "
                     "FileFotoAggiornata = 'sua.jpg' WHERE Cognome = 'PERSO'"_s);
    u.db.eseguiTutti(
        u"DELETE FROM ragioniere WHERE cd_matr = 2; DELETE FROM stato_attuale WHERE cd_matr = 2;"
        "DELETE FROM status_ragioniere WHERE cd_matr = 2; DELETE FROM SorvaneInviate WHERE cd_matr = 2;"
        "UPDATE ragioniere SET fl_web = 1; INSERT INTO VekGenerali (Nome) VALUES ('SorvaneDopoRipristino')"_s);
    for (int volte = 0; volte < 2; ++volte)
        QCOMPARE(u.sincronizza().first().count(u"PERSO ADA - CFPERSO: "), 1);
    QCOMPARE(u.segnati() + ricevute, QStringList());

    u.segnato(u"ALTRO"_s);
    QCOMPARE(u.segnato(u"PERSO"_s), 3);
    QVERIFY(u.sincronizza().last().contains(u"1 variazioni anagrafiche importate"));
    QCOMPARE(ricevute, {u"C3sua.jpg"_s});
    QCOMPARE(u.leggi(u"SELECT CdMatr, email FROM SorvaneAnagrafica"_s), {u"3;sua"_s});
    QCOMPARE(u.leggi(u"SELECT CdMatr, Stato FROM SorvaneFoto"_s), {u"3;N"_s});
}

void TestImportazione::unaConfermaPersaNonRaddoppia()
{
    Ufficio u;
    u.segnato(u"A"_s);
    u.sincronizza();
    // As the service stands when its commit never arrived.
    const auto modifica = [&](const QString &email) {
        u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1, email = ?"_s, email);
        u.dialogo.attendi(std::chrono::minutes(5));
        u.sincronizza();
        return u.leggi(u"SELECT Email FROM SorvaneAnagrafica"_s).join(u' ');
    };
    QCOMPARE(modifica(u"a"_s), u"a"_s);
    QCOMPARE(modifica(u"a"_s), u"a"_s);
    QCOMPARE(modifica(u"b"_s), u"a b"_s);
    u.db.esegui(u"UPDATE SorvaneAnagrafica SET Stato = 'A'"_s);
    QCOMPARE(modifica(u"b"_s), u"a b b"_s);
}

void TestImportazione::autocertificazioniEFoto()
{
    struct Foto : Sorvane::ScambioFoto
    {
        explicit Foto(QStringList &diario) : fatto(diario) { }
        void ScaricaFoto(const QString &, int, const QString &file) override
        {
            esigi(file != u"rotta.jpg", u"rotta"_s);
        }
        void PubblicaFoto(const QString &classe, int cdMatr, int id, const QString &) override
        {
            fatto << u"%1%2 come %3"_s.arg(classe).arg(cdMatr).arg(id);
        }
        void EliminaFotoRemota(int id, const QString &) override { fatto << u"via %1"_s.arg(id); }
        QStringList &fatto;
    };
    Ufficio u(u"FlgAutocertificazione FlgFoto FlgFotoAgg"_s);
    QStringList fatto;
    bool guasta = true;
    u.estensioni.foto = [&](const Sorvane::clsSorvane &) { return std::make_unique<Foto>(fatto); };
    u.web.db->esegui(u"SET lock_timeout = 2000"_s);
    u.estensioni.ImportaAutocertificazioni = [&](const Sorvane::clsSorvane &, int, int) {
        u.web.db->esegui(u"UPDATE Anagrafica SET sitoweb = 'suo'"_s); // he can, while the office is asked
        return Sorvane::AutocertificazioniLette{2, {}, [&](int) {
                                                    esigi(!guasta, u"guasta"_s);
                                                    return u"differenze"_s;
                                                }};
    };
    u.segnato(u"A"_s);
    u.sincronizza();
    u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1, flgFotoAggiornata = 1, FileFotoAggiornata = 'a.jpg'"_s);
    const auto stato = [&] {
        return u.web.leggi(u"SELECT flgModificato, flgFotoAggiornata FROM Anagrafica"_s).first();
    };
    QCOMPARE(u.sincronizza(), lasciati({u"A ADA - CFA: guasta"_s}) + completato());
    QCOMPARE(stato(), u"1;0"_s);
    guasta = false;
    QCOMPARE(u.sincronizza(), completato(u"1 variazioni anagrafiche importate\r\nScaricate 2 autocertificazioni"_s));
    QCOMPARE(u.leggi(u"SELECT Differenze FROM SorvaneAnagrafica"_s), {u"differenze"_s});
    QCOMPARE(stato(), u"0;0"_s);

    u.web.db->esegui(u"UPDATE Anagrafica SET flgFotoAggiornata = 1, FileFotoAggiornata = 'rotta.jpg'"_s);
    QCOMPARE(u.sincronizza(), lasciati({u"A ADA - CFA: rotta"_s}) + completato());
    u.web.db->esegui(u"UPDATE Anagrafica SET FileFotoAggiornata = 'b.jpg'"_s);
    u.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = 'CA', fl_web = 1"_s);
    QCOMPARE(u.sincronizza(), completato());
    QCOMPARE(u.leggi(u"SELECT Classe, CdMatr, Stato FROM SorvaneFoto"_s), {u"C;1;N"_s});
    QCOMPARE(fatto, QStringList({u"C1 come 1"_s, u"via 1"_s}));
}

PROVA(TestImportazione)
#include "test_import.moc"
