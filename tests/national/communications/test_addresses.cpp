#include "national/communications/ini_pec.h"
#include "national/communications/reginde.h"
#include "national/office.h"
#include "platform/database/locks.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "support/driver.h"
#include "support/test_main.h"

namespace {

QStringList operazioni(const QString &file)
{
    QStringList lette;
    static const QRegularExpression operazione(
        u"Richiesta>(\\w+)</OperazioneRichiesta><Soggetto codiceFiscale=\"(...)"_s);
    for (const QRegularExpressionMatch &una : operazione.globalMatch(QString::fromUtf8(leggiFile(file))))
        lette << una.captured(1) + u' ' + una.captured(2);
    return lette;
}

// What the RegIndE makes of these operations, one after the other. It refuses whom it has already, or has not.
void ricevi(QStringList &presenti, const QStringList &operazioni)
{
    for (const QString &una : operazioni) {
        const QString chi = una.section(u' ', 1);
        QVERIFY2(presenti.contains(chi) != una.startsWith(u"inserimento"), qPrintable(una));
        if (una.startsWith(u"inserimento"))
            presenti << chi;
        else if (una.startsWith(u"cancellazione"))
            presenti.removeOne(chi);
    }
    presenti.sort();
}

QStringList storico(UfficioInRegola &prova)
{
    return prova.testi(u"SELECT IDComunicazione || Cognome FROM ComunicazioniAnagrafiche ORDER BY 1"_s);
}

} // namespace

// What the RegIndE and the INI-PEC are told of the members' addresses.
class TestIndirizziElettronici : public QObject
{
    Q_OBJECT

private slots:
    void regindeInteroPoiLeModifiche()
    {
        UfficioInRegola prova;
        const int rossi =
            prova.membro(u"ROSSI"_s, {{u"nr_tl_res"_s, u"051 12-34"_s}, {u"ds_legalmail"_s, u"r@pec.it"_s}});
        const int verdi = prova.membro(u"VERDI"_s, {{u"ds_ind_studio"_s, u"RUE <A> & B"_s},
                                                    {u"ds_comune_studio"_s, u"PARIS"_s},
                                                    {u"cd_sg_prov_studio"_s, u"EE"_s}});
        prova.evento(prova.membro(u"USCITA"_s), u"CA DI", {2020, 1, 1});
        Pilota finestra(prova.sessione, u"frmParametri2");
        const auto esporta = [&] {
            const QString file = prova.sceglie(u"r.xml"_s);
            finestra.premi(u"cmdRegIndE0");
            return operazioni(file);
        };
        QCOMPARE(esporta(), QStringList({u"inserimento RSS"_s, u"inserimento VRD"_s}));
        QVERIFY(leggiFile(prova.uscita.filePath(u"r.xml"_s))
                    .contains("<Riferimenti xmlns=\"TipiBaseReginde\"><telefono>00390511234</telefono><e-mail"));
        QVERIFY(!finestra.attivo(u"optRegIndE0"));
        QCOMPARE(finestra.testo(u"optRegIndE1"), u"Comunicazione modifiche successive al 16/03/2026"_s);
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(prova.dialogo.detti().last().contains(u"non ci sono anagrafiche"));

        prova.cambia(rossi, {{u"cd_fiscale"_s, prova.codiceDi(u"BIANCHI"_s)}});
        QCOMPARE(esporta(), QStringList({u"inserimento BNC"_s, u"cancellazione RSS"_s}));
        QCOMPARE(storico(prova), QStringList({u"1ROSSI"_s, u"1VERDI"_s, u"2ROSSI"_s}));
        QVERIFY(finestra.testo(u"txtWarning").startsWith(u"Professionisti con codice fiscale variato (1):"));

        prova.cambia(rossi, {{u"nr_tl_res"_s, u"0033 1"_s}});
        prova.evento(verdi, u"CA DI", {2026, 1, 1});
        QCOMPARE(esporta(), QStringList({u"modifica BNC"_s, u"cancellazione VRD"_s}));

        prova.impostazioni.ScriviByNome(u"RegIndECodiceManutenzione"_s, u"apriti"_s);
        prova.dialogo.rispondi(Risposta::Si);
        for (const QString &codice : {u"sesamo"_s, u"apriti"_s}) {
            QCOMPARE(storico(prova).size(), 5);
            prova.dialogo.scrivi(codice);
            finestra.premi(u"cmdRegIndE1");
        }
        QCOMPARE(storico(prova).size(), 3);
    }

    void ilRegindeHaChiCE()
    {
        for (const bool conElenco : {true, false}) {
            UfficioInRegola prova;
            QStringList presenti;
            const auto comunica = [&] {
                const bool primo = !RegIndE::ultimoInvio(prova.db).isValid();
                const QString file = prova.uscita.filePath(u"r.xml"_s);
                RegIndE::Comunicazione(prova.sessione,
                                       {.interoAlbo = primo, .elencoSpeciale = conElenco, .senzaEstero = true})
                    .salva(file);
                ricevi(presenti, operazioni(file));
            };
            const auto correggi = [&](int chi, const QString &cognome) {
                prova.cambia(chi, {{u"cd_fiscale"_s, prova.codiceDi(cognome)}});
            };
            const QVariantMap elenco{{u"cd_evento"_s, u"EL"_s}};
            const int corretto = prova.membro(u"ROSSI"_s);
            const int torna = prova.membro(u"VERDI"_s);
            const int tornaCorretto = prova.membro(u"NERI"_s);
            const int passa = prova.membro(u"BIANCHI"_s);
            const int esceCorretto = prova.membro(u"GALLI"_s);
            const int emigra = prova.membro(u"SERRA"_s);
            const int uscito = prova.membro(u"MAI"_s);
            prova.evento(uscito, u"CA DI", {2020, 1, 1});
            comunica();

            prova.dialogo.impostaAdesso({{2026, 9, 1}, {9, 0}});
            correggi(corretto, u"RUSSO"_s);
            correggi(esceCorretto, u"GRILLI"_s);
            prova.cambia(emigra, {{u"cd_sg_prov_res"_s, u"EE"_s}});
            for (const int chi : {torna, tornaCorretto, esceCorretto})
                prova.evento(chi, u"CA DI", {2026, 6, 1});
            prova.evento(passa, u"CA TE", {2026, 6, 1});
            prova.evento(passa, u"IS TE", {2026, 6, 1}, elenco);
            const int nuovo = prova.membro(u"FERRI"_s);
            const int soloInElenco = prova.inElenco(u"CONTI"_s);
            const int restaInElenco = prova.inElenco(u"LONGO"_s);
            comunica();

            prova.dialogo.impostaAdesso({{2027, 3, 1}, {9, 0}});
            correggi(tornaCorretto, u"NERONI"_s);
            for (const int chi : {torna, tornaCorretto, uscito})
                prova.evento(chi, u"IS RE", {2026, 11, 1});
            prova.evento(nuovo, u"CA DI", {2026, 10, 1}); // and back before anybody is told
            prova.evento(nuovo, u"IS RE", {2026, 12, 1});
            prova.evento(emigra, u"CA DI", {2026, 11, 1});
            for (const int chi : {passa, soloInElenco})
                prova.evento(chi, u"CA DI", {2026, 11, 1}, elenco);
            comunica();
            QCOMPARE(presenti, prova.testi(u"SELECT substr(cd_fiscale, 1, 3) FROM ragioniere WHERE cd_stato_attuale = "
                                           "'IS' OR cd_matr = %1 ORDER BY 1"_s.arg(conElenco ? restaInElenco : 0)));
            QCOMPARE(presenti.size(), 5 + conElenco);
        }
    }

    void regindeNonDimenticaUnAltroRegistro()
    {
        UfficioInRegola prova(u"DORVALIS"_s);
        const int rossi = prova.membro(u"ROSSI"_s, {{u"nr_albo"_s, 1}});
        const auto comunica = [&](bool interoAlbo) {
            const QString file = prova.uscita.filePath(u"r.xml"_s);
            RegIndE::Comunicazione(prova.sessione, {.interoAlbo = interoAlbo}).salva(file);
            return operazioni(file).join(u' ');
        };
        QCOMPARE(comunica(true), u"inserimento RSS"_s);
        prova.db.esegui(u"UPDATE tb_collegio_setup SET fl_default = 0"_s);
        prova.db.esegui(u"INSERT INTO tb_collegio_setup (nr_albo, fl_default) VALUES (2, 1)"_s);
        prova.membro(u"VERDI"_s, {{u"nr_albo"_s, 1}});
        prova.evento(rossi, u"CA DI", {2026, 1, 1});
        QCOMPARE(comunica(false), u"cancellazione RSS"_s);
    }

    void regindeFermatoNellaConvalidaNonHaErrori()
    {
        UfficioInRegola prova;
        prova.membro(u"ROSSI"_s);
        Pilota finestra(prova.sessione, u"frmParametri2");
        LavoroLungo::mostraCon(
            [](const QString &titolo, int) { return [titolo](int) { return !titolo.startsWith(u"Convalida"); }; }, {});
        const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
        finestra.premi(u"cmdRegIndE0");
        QCOMPARE(prova.dialogo.detti().last(), u"Operazione interrotta."_s);
        QVERIFY(storico(prova).isEmpty());
    }

    void regindeCheNonRiesceNonLasciaTraccia()
    {
        UfficioInRegola prova;
        const int membro = prova.membro(u"ROSSI"_s, {{u"cd_sg_prov_res"_s, u"EE"_s}, {u"ds_internet"_s, u"rossi"_s}});
        Pilota finestra(prova.sessione, u"frmParametri2");
        finestra.premi(u"cmdRegIndE0");
        for (const QStringView atteso : {u"XML non valido", u"Indirizzo residenza e studio mancanti!",
                                         u"Indirizzo email (rossi) errato!", u"all'estero (1):"})
            QVERIFY(finestra.testo(u"txtWarning").contains(atteso));

        prova.cambia(membro, {{u"cd_sg_prov_res"_s, u"BO"_s}, {u"ds_nome"_s, QVariant()}});
        finestra.spunta(u"chkNoEmailPecErrate");
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(finestra.testo(u"txtWarning").contains(u"ROSSI"));

        prova.cambia(membro, {{u"ds_nome"_s, u"UGO"_s}});
        prova.dialogo.scrivi({});
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(prova.dialogo.detti().last().endsWith(u"annullata!"));
        prova.sceglie(u"manca/r.xml"_s);
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(prova.dialogo.detti().last().endsWith(u"interrotta per errori!"));
        {
            Database altra(prova.db.percorso());
            const BloccoTabella blocco(altra, u"ComunicazioniAnagrafiche"_s);
            finestra.premi(u"cmdRegIndE0");
            QVERIFY(prova.dialogo.detti().join(u' ').contains(u"in uso dall'utente"));
        }
        prova.db.esegui(
            u"CREATE TRIGGER guasto BEFORE UPDATE ON ComunicazioniAnagrafiche BEGIN SELECT RAISE(ABORT, 'x'); END"_s);
        const QString file = prova.sceglie(u"r.xml"_s);
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(!QFile::exists(file));

        scriviFile(prova.sessione.cartelle.database + u"ComunicazioniSoggetti.XSD"_s,
                   "<schema xmlns='http://www.w3.org/2001/XMLSchema'><element name='Altro'/></schema>");
        finestra.premi(u"cmdRegIndE0");
        QVERIFY(finestra.testo(u"txtWarning").startsWith(u"XML non valido"));
        QCOMPARE(storico(prova), QStringList());
    }

    void iniPec()
    {
        UfficioInRegola prova;
        const int rossi = prova.membro(u"ROSSI"_s, {{u"ds_legalmail"_s, u"r@pec.it"_s}});
        prova.membro(u"ERRATA"_s, {{u"ds_legalmail"_s, u"e e@pec.it"_s}});
        prova.evento(prova.membro(u"MAI"_s, {{u"ds_legalmail"_s, u"m@pec.it"_s}}), u"CA DI", {2020, 1, 1});
        Pilota finestra(prova.sessione, u"frmParametri5");
        finestra.scrivi(u"txtCodIPA", u"ord_fc");
        const auto esporta = [&] {
            prova.dialogo.rispondi(Risposta::Si);
            const QString file = prova.sceglie(u"p.csv"_s);
            QFile::remove(file);
            finestra.premi(u"cmdINI_PEC");
            const QString stati = prova.testi(u"SELECT cd_ini_pec FROM ragioniere ORDER BY cd_matr"_s).join(QString());
            return stati + u' ' + (QFile::exists(file) ? QString::fromLatin1(leggiFile(file)) : QString());
        };
        const QString sua = u"\"r@pec.it\";\"ANNA\";\"ROSSI\";\"101\";\"%1\";"_s.arg(prova.codiceDi(u"ROSSI"_s));
        QCOMPARE(esporta(), u"000 "_s);
        QCOMPARE(prova.dialogo.detti().last(), u"Elaborazione interrotta!"_s);
        finestra.spunta(u"chkNoPecErrate");
        QCOMPARE(esporta(), u"100 %1\"2\";;;\"16-03-2026\"\r\n"_s.arg(sua));
        QVERIFY(finestra.visibile(u"txtInvioINI_PEC"));
        const QString istruzioni = finestra.testo(u"txtInvioINI_PEC");
        QVERIFY(istruzioni.startsWith(u"ATTENZIONE") && !istruzioni.contains(u'@') && !istruzioni.contains(u"http"));
        for (const Testuale &voce : {IniPec::SitoServizio, IniPec::SitoIpa, IniPec::IndirizzoAggiornamenti})
            prova.impostazioni.imposta(voce, u"invii.example.org"_s);
        QVERIFY(
            IniPec::istruzioni(prova.sessione).startsWith(u"Il file esportato deve essere caricato sul sito invii."));

        prova.dialogo.impostaAdesso({{2026, 3, 17}, {9, 0}});
        finestra.vaiA(u"lstInvii", 0);
        finestra.spunta(u"chkRielabora");
        QCOMPARE(esporta(), u"100 %1\"2\";;;\"17-03-2026\"\r\n"_s.arg(sua));
        prova.dialogo.rispondi(Risposta::Si); // the pro-forma
        QCOMPARE(esporta(), u"300 %1\"1\";;;\"17-03-2026\"\r\n"_s.arg(sua));
        prova.cambia(rossi, {{u"ds_legalmail"_s, {}}}); // the index still has it
        prova.evento(rossi, u"CA DI", {2026, 2, 1}, {{u"dt_dec_canc"_s, QDate(2026, 1, 31)}});
        QCOMPARE(esporta(), u"400 %1\"3\";;\"31-01-2026\";\"17-03-2026\"\r\n"_s.arg(sua));
    }

    // The index is told to forget what it has, whatever stands on the record by then.
    void iniPecDimenticaLIndirizzoInviato()
    {
        UfficioInRegola prova;
        const int membro = prova.membro(u"ROSSI"_s, {{u"ds_legalmail"_s, u"prima@pec.it"_s}});
        const auto invia = [&] {
            const QString file = prova.uscita.filePath(u"p.csv"_s);
            IniPec::Invio(prova.sessione, {}).salva(file);
            const QStringList campi = QString::fromLatin1(leggiFile(file)).remove(u'"').split(u';');
            return campi.value(0) + u' ' + campi.value(5) + u' ' + campi.value(7);
        };
        QCOMPARE(invia(), u"prima@pec.it 2 "_s);
        prova.cambia(membro, {{u"ds_legalmail"_s, u""_s}, {u"cd_ini_pec"_s, 2}});
        QCOMPARE(invia(), u"prima@pec.it 3 16-03-2026"_s);
        QCOMPARE(invia(), u"  "_s);
        prova.cambia(membro, {{u"ds_legalmail"_s, u"dopo@pec.it"_s}});
        QCOMPARE(invia(), u"dopo@pec.it 2 "_s);
        prova.cambia(membro, {{u"ds_legalmail"_s, u"mai.inviata@pec.it"_s}, {u"cd_ini_pec"_s, 2}});
        prova.evento(membro, u"CA DI", {2026, 2, 1});
        QCOMPARE(invia(), u"dopo@pec.it 3 01-02-2026"_s);
    }

    void iniPecSaChiLasciaLElencoSpeciale()
    {
        UfficioInRegola prova;
        const int membro = prova.inElenco(u"ROSSI"_s, {{u"ds_legalmail"_s, u"r@pec.it"_s}, {u"nr_elenco"_s, 7}});
        const auto invia = [&] {
            const QString file = prova.uscita.filePath(u"p.csv"_s);
            IniPec::Invio(prova.sessione, {}).salva(file);
            return QString::fromLatin1(leggiFile(file)).section(u';', 3).remove(prova.codiceDi(u"ROSSI"_s));
        };
        QCOMPARE(invia(), u"\"7\";\"\";\"2\";;;\"16-03-2026\"\r\n"_s);
        prova.evento(membro, u"CA DI", {2026, 2, 1}, {{u"cd_evento"_s, u"EL"_s}});
        QCOMPARE(invia(), u"\"7\";\"\";\"3\";;\"01-02-2026\";\"16-03-2026\"\r\n"_s);
        QCOMPARE(invia(), QString());
    }

    void capObsoleti()
    {
        UfficioInRegola prova;
        const QVariantMap vecchio{{u"cd_cap_res"_s, u"40020"_s}};
        prova.membro(u"ROSSI"_s, vecchio);
        prova.evento(prova.membro(u"USCITA"_s, vecchio), u"CA DI", {2020, 1, 1});
        prova.membro(u"VERDI"_s, {{u"ds_comune_res"_s, u"BOLOGNA"_s}, {u"cd_cap_res"_s, u"40121"_s}});
        prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, ds_localita, cd_provincia, cd_cap, "
                        "progressivo_recapito) VALUES ('S', 3, 'Imola', 'BO', '1', 1)"_s);
        prova.db.esegui(u"INSERT INTO italia_comuni (ISTAT, Comune, Provincia, Cap) VALUES ('X', 'ALTROVE', 'BO', "
                        "'40026')"_s); // they may share a postcode
        prova.membro(u"NERI"_s, {{u"ds_comune_res"_s, u"ALTROVE"_s}, {u"cd_cap_res"_s, u"40020"_s}});
        prova.membro(u"BIANCHI"_s, vecchio);
        const QString caps =
            u"SELECT cd_cap_res || fl_web FROM ragioniere UNION ALL SELECT cd_cap FROM altri_recapiti"_s;
        Pilota finestra(prova.sessione, u"frmParametri15");
        for (const bool aggiorna : {false, true}) {
            QCOMPARE(prova.testi(caps).join(u' '), u"400200 400200 401210 400200 400200 1"_s);
            finestra.spunta(u"chkAggiorna", aggiorna);
            const QString file = prova.sceglie(u"c.csv"_s);
            finestra.premi(u"cmdConferma11");
            QCOMPARE(leggiFile(file), "Comune;Provincia;VecchioCap;NuovoCap;Note;\r\nALTROVE;BO;40020;40026;;\r\n"
                                      "IMOLA;BO;40020;40026;;\r\nImola;BO;1;40026;;\r\n");
            QVERIFY(prova.dialogo.detti().last().startsWith(u"Sono stati trovati 3 Cap obsoleti"));
        }
        QCOMPARE(prova.testi(caps).join(u' '), u"400261 400200 401210 400261 400261 40026"_s);
        QCOMPARE(leggiFile(prova.uscita.filePath(u"CapNonTrovati.csv"_s)),
                 "BOLOGNA;BO;40121;;Cap non trovato su ItaliaComuni;\r\n");
    }
};

PROVA(TestIndirizziElettronici)
#include "test_addresses.moc"
