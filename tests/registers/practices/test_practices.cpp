#include "../other/other_fixture.h"
#include "platform/values/files.h"
#include "prints/data/report_printing.h"
#include "protocol/service/requests.h"
#include "registers/lists/requests.h"
#include "registers/practices/company_events.h"
#include "registers/practices/partners.h"
#include "registers/practices/practice_prints.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"

namespace {

struct RegistroStudi : RegistroAltri
{
    using RegistroAltri::RegistroAltri;

    int studio(const QString &nome, QVariantMap altro = {})
    {
        std::optional<Record> nessuno;
        altro.insert({{u"ds_descrizione"_s, nome}, {u"fl_spedizione"_s, u"2"_s}});
        return Studi::salva(sessione, nessuno, altro);
    }
    QVariantMap evento(int gruppo, const QString &codice, const QVariantMap &altro = {})
    {
        QVariantMap valori = Stp::proposta(db, Stp::Storia::di(db, gruppo), codice);
        const QDate giorno(2025, 5, 5);
        valori.insert({{u"cd_evento"_s, codice},
                       {u"dt_evento"_s, giorno},
                       {u"dt_delibera"_s, giorno},
                       {u"dt_protocollo"_s, giorno},
                       {u"nr_protocollo"_s, u"1"_s}});
        valori.insert(altro);
        return valori;
    }
    void accade(int gruppo, const QString &codici, const QVariantMap &altro = {})
    {
        for (const QString &codice : codici.split(u' ', Qt::SkipEmptyParts))
            Stp::aggiungi(sessione, Stp::Storia::di(db, gruppo), evento(gruppo, codice, altro));
    }
    QString stato(int gruppo)
    {
        return db
            .valore(
                u"SELECT format('%s|%d|%d|%s|%s', cd_stato_attuale, fl_domanda, cd_iter, nr_sezione, dt_iscrizione) "
                "FROM associati WHERE cd_gruppo = ?"_s,
                gruppo)
            .toString();
    }
    QString stampato(const Studi::Filtro &filtro)
    {
        Report report = Stampe::apriReport(sessione, u"stmasso2.rpt"_s);
        StampeStudi::preparaElenco(sessione, report, filtro);
        Stampe::stampa(sessione, report, {}, false, nullptr);
        return testoDelPdf(leggiFile(dialogo.stampati().at(0).pdf));
    }
};

QString rifiuto(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const Rifiuto &rifiuto) {
        return rifiuto.testo;
    }
    return {};
}

} // namespace

class TestStudi : public QObject
{
    Q_OBJECT

private slots:
    void unaSocieta();
    void statoDagliEventi();
    void eventiRifiutati();
    void trasferimento();
    void filtri();
    void schedaEPassaggi();
    void soci();
    void documenti();
};

void TestStudi::unaSocieta()
{
    RegistroStudi prova;
    const int rossi = prova.iscritto(u"ROSSI"_s, u"MARIO"_s);
    prova.esterno(rossi, u"VERDI"_s);
    Controfigura iscritti(u"frm00", Passaggio{.cdMatr = rossi, .confermato = true});
    Controfigura esterni(u"frmSimp", Passaggio{.cdMatr = rossi, .confermato = true});
    Pilota studi(prova.sessione, u"frmAssociati");
    studi.premi(u"ButNuovo");
    studi.scrivi(u"FldDs_descrizione", u"D'ALFA STP");
    studi.scrivi(u"FldDs_oggetto_prof", u"Progetti");
    studi.scrivi(u"FldNr_Massimale", u"500.000");
    studi.premi(u"ButConferma");
    QCOMPARE(studi.trova(u"Spedizione")->accessibleDescription(), u"obbligatorio"_s);
    QCOMPARE(prova.dialogo.detti(), {u"Il tipo di spedizione e' obbligatorio!"_s});
    studi.scegli(u"Spedizione", u"Posta");
    studi.premi(u"ButConferma");
    studi.quandoSiApre(u"frmAssociato", [&](Pilota &socio) {
        for (const QString &tipo : {u"butTipoAnagr0"_s, u"butTipoAnagr3"_s}) {
            socio.quandoSiApre(u"frmclasse", [&](Pilota &classe) { classe.premi(tipo); });
            socio.premi(u"ButNuovo");
            socio.spunta(u"Fl_legale_rapp");
            socio.premi(u"ButConferma");
        }
        prova.db.esegui(u"UPDATE componenti_associati SET dt_cessazione = '2026-03-01' WHERE cd_classe = 'S'"_s);
    });
    studi.premi(u"ButComponenti");
    QCOMPARE(studi.testo(u"Fld_Legale_Rapp"), u"ROSSI MARIO - Interno");

    QVERIFY(!studi.attivo(u"mnuIscrizione"));
    studi.premi(u"mnuDomanda");
    studi.scrivi(u"DtEvento", u"10/01/2026");
    studi.scegli(u"cmbMotivoEvento", u"Prima iscrizione");
    studi.spunta(u"chkAllegato1");
    studi.spunta(u"chkAllegato2");
    prova.dialogo.rispondi(Risposta::Si); // without a protocol
    studi.premi(u"ButConferma");
    studi.premi(u"mnuIscrizione");
    QCOMPARE(studi.testo(u"NrIscrizione"), u"1");
    studi.scrivi(u"DtEvento", u"02/02/2026");
    studi.scrivi(u"DtDelibera", u"02/02/2026");
    prova.dialogo.rispondi(Risposta::Si);
    studi.premi(u"ButConferma");
    QCOMPARE(prova.stato(1), u"IS|0|1|1|2026-02-02");
    QCOMPARE(studi.testo(u"FldStato"), u"Iscritta");
    QCOMPARE(studi.testo(u"FldUltimoEvento"), u"Iscrizione (Prima iscrizione)");
    QVERIFY(!studi.attivo(u"ButCancella"));

    const QString elenco = prova.stampato({.stati = {u"IS"_s}});
    QVERIFY(elenco.contains(u"ELENCO SOCIETA' TRA PROFESSIONISTI"));
    QCOMPARE(elenco.count(u"D'ALFA STP"), 1);

    studi.quandoSiApre(u"frmcertasso", [](Pilota &certificato) { certificato.premi(u"Stampa"); });
    studi.premi(u"cmdCertificato");
    const QString file = prova.dialogo.documenti().value(0);
    QVERIFY(DocumentoWord(file).testo().contains(
        u"Il %1 Rossi Mario è regolarmente iscritto"_s.arg(prova.sessione.edizione.professione)));
    const QString xml = QString::fromUtf8(Pacchetto(file).leggi(u"word/document.xml"_s));
    QVERIFY(xml.contains(QRegularExpression(uR"(<w:b\b((?!</w:r>).)*Rossi Mario, [^<]*Verdi Eva\.<)"_s)));

    studi.vaiA(u"dbgStatus", 0);
    QVERIFY(!studi.attivo(u"cmdStatusElimina"));
    studi.vaiA(u"dbgStatus", 1);
    prova.dialogo.rispondi(Risposta::Si);
    studi.premi(u"cmdStatusElimina");
    QCOMPARE(prova.stato(1), u"|1|1||");
    QVERIFY(studi.attivo(u"mnuIscrizione"));
}

void TestStudi::statoDagliEventi()
{
    RegistroStudi prova;
    const int alfa = prova.studio(u"ALFA"_s);
    const std::pair<QString, QString> passi[]{{u"DI DR"_s, u"|0|1||"_s},
                                              {u"DI IS SO"_s, u"SO|0|2|1|2025-05-05"_s},
                                              {u"TS"_s, u"IS|0|2|1|2025-05-05"_s},
                                              {u"CA"_s, u"CA|0|2|1|2025-05-05"_s}};
    for (const auto &[eventi, stato] : passi) {
        prova.accade(alfa, eventi);
        QCOMPARE(prova.stato(alfa), stato);
    }
    prova.accade(alfa, u"DI IS CA"_s, {{u"cd_ordine_collegio_iter_ext"_s, 5}});
    QCOMPARE(prova.stato(alfa), u"CA|0|2|1|2025-05-05");
    prova.accade(alfa, u"DI"_s);
    QCOMPARE(prova.stato(alfa), u"|1|4||");
    const int gamma = prova.studio(u"GAMMA"_s); // the number stays ALFA's, which may be registered again
    prova.accade(gamma, u"DI"_s);
    QCOMPARE(Stp::proposta(prova.db, Stp::Storia::di(prova.db, gamma), u"IS"_s)[u"nr_sezione"_s], 2);
    QVERIFY(rifiuto([&] { prova.accade(gamma, u"IS"_s, {{u"nr_sezione"_s, 1}}); }).contains(u"'ALFA'"));
    Stp::elimina(prova.sessione, Stp::Storia::di(prova.db, alfa));
    QCOMPARE(prova.stato(alfa), u"CA|0|2|1|2025-05-05");

    // Another workstation was quicker: with the number, with an event. Nothing is left behind.
    const int beta = prova.studio(u"BETA"_s);
    const Stp::Storia vecchia = Stp::Storia::di(prova.db, beta);
    const QVariantMap domanda = prova.evento(beta, u"DI"_s);
    prova.accade(beta, u"DI"_s);
    QVERIFY(rifiuto([&] { Stp::aggiungi(prova.sessione, vecchia, domanda); }).contains(u"congruità"));
    QVERIFY(rifiuto([&] { prova.accade(beta, u"IS"_s, {{u"nr_sezione"_s, 1}}); }).contains(u"'ALFA'"));
    QCOMPARE(Stp::Storia::di(prova.db, beta).progressivo(), 1);
}

void TestStudi::eventiRifiutati()
{
    RegistroStudi prova;
    prova.accade(prova.studio(u"ALFA"_s), u"DI IS"_s, {{u"dt_evento"_s, QDate(2025, 6, 1)}});
    const struct
    {
        QString prima;
        QString evento;
        QVariantMap valori;
        QString detto;
    } casi[]{
        {{}, u"DI"_s, {}, u"Il motivo non è indicato!"_s},
        {{}, u"DI"_s, {{u"cd_motivo"_s, u"TR"_s}}, u"Provenienza non è indicata!"_s},
        {{}, u"DI"_s, {{u"cd_motivo"_s, u"IS"_s}, {u"fl_allegato1"_s, 1}}, u"tutti gli allegati"_s},
        {u"DI"_s, u"DR"_s, {{u"dt_evento"_s, QDate(2025, 5, 4)}}, u"precedente all'ultimo"_s},
        {u"DI"_s, u"DR"_s, {{u"dt_delibera"_s, {}}}, u"della delibera"_s},
        {u"DI"_s, u"IS"_s, {{u"nr_sezione"_s, 1}}, u"'ALFA'"_s},
        {u"DI"_s, u"IS"_s, {{u"nr_sezione"_s, {}}}, u"Il numero di iscrizione non è indicato"_s},
        {u"DI"_s, u"IS"_s, {}, u"la data di iscrizione non è in sequenza"_s},
        {u"DI IS"_s, u"SO"_s, {{u"cd_motivo"_s, u"TD"_s}}, u"fine sospensione non è corretta"_s},
        {u"DI IS"_s, u"SO"_s, {{u"cd_motivo"_s, u"TD"_s}, {u"dt_fine_sosp"_s, QDate(2025, 1, 1)}}, u"è precedente"_s},
    };
    for (int numero = 0; const auto &caso : casi) {
        const int gruppo = prova.studio(QString::number(++numero));
        prova.accade(gruppo, caso.prima);
        const QString detto = rifiuto([&] {
            Stp::controlla(prova.sessione, Stp::Storia::di(prova.db, gruppo),
                           prova.evento(gruppo, caso.evento, caso.valori));
        });
        QVERIFY2(detto.contains(caso.detto), qPrintable(caso.detto + u" / "_s + detto));
    }
}

// Also where the orders have no type of their own, as the program's list has them or as the office has entered them.
void TestStudi::trasferimento()
{
    RegistroStudi prova(u"RUSTAVEN"_s);
    prova.db.esegui(u"UPDATE ElencoOrdini SET CodTipoOrdine = '' WHERE Sigla = 'BO'"_s);
    prova.accade(prova.studio(u"ALFA"_s), u"DI IS"_s, {{u"cd_motivo"_s, u"IS"_s}});
    Pilota studi(prova.sessione, u"frmAssociati");
    studi.premi(u"mnuCancellazione");
    studi.scrivi(u"DtEvento", u"10/01/2026");
    studi.scrivi(u"DtDelibera", u"10/01/2026");
    studi.scegli(u"cmbMotivoEvento", u"Trasferimento ad altro ordine");
    QVERIFY(studi.voci(u"cmbOrdineCollegio").contains(u"BOLOGNA"));
    studi.scegli(u"cmbOrdineCollegio", u"PARMA");
    prova.dialogo.rispondi(Risposta::Si); // without a protocol
    studi.premi(u"ButConferma");
    QCOMPARE(prova.stato(1).left(2), u"CA");
}

void TestStudi::filtri()
{
    RegistroStudi prova;
    prova.accade(prova.studio(u"A"_s, {{u"ds_localita"_s, u"SAN LAZZARO"_s}}), u"DI IS SO TS SO"_s);
    prova.accade(prova.studio(u"B"_s, {{u"ds_internet"_s, u"b@x.it"_s}}), u"DI IS"_s);
    prova.accade(prova.studio(u"C"_s, {{u"dt_cessazione"_s, QDate(2030, 1, 1)}}), u"DI"_s);
    const struct
    {
        Studi::Filtro filtro;
        QString elenco;
        QString stampa = elenco;
    } casi[]{{{.denominazione = u"à"_s}, u"A"_s},
             {{.localita = u"lazz"_s}, {}, u"A"_s},
             {{.email = u"x.it"_s}, {}, u"B"_s},
             {{.email = u"?@*"_s}, u"B"_s, {}},
             {{.senzaCessati = true}, u"AB"_s},
             {{.senzaStp = true}, u"C"_s},
             {{.domanda = true, .stati = {u"IS"_s}}, u"C"_s},
             {{.stati = {u"IS"_s, u"SO"_s}}, u"AB"_s},
             {{.stati = {u"IS"_s, u"SO"_s}, .anno = 2025}, u"A"_s},
             {{.stati = {u"IS"_s}, .anno = 2024}, {}},
             {{.numero = 2}, u"B"_s}};
    const auto trovati = [&](const Condizione &dove) {
        QString nomi;
        for (const Riga &riga : prova.db.righe(Studi::elenco(dove).testo, dove.valori))
            nomi += riga.testo(u"ds_descrizione");
        return nomi;
    };
    for (const auto &caso : casi) {
        QCOMPARE(trovati(caso.filtro.condizione(Studi::Filtro::Elenco)), caso.elenco);
        QCOMPARE(trovati(caso.filtro.condizione(Studi::Filtro::Stampa)), caso.stampa);
    }
    QVERIFY(!prova.stampato({.numero = 9}).contains(u"Sospesa"));

    Pilota scelta(prova.sessione, u"frmAssociati", {.operazione = u"STP"_s});
    scelta.premi(u"cmdSvuotaFiltro");
    scelta.premi(u"cmdCerca");
    QCOMPARE(scelta.righe(u"dbgRicerca"), 2);
    scelta.apriRiga(u"dbgRicerca", 1);
    QCOMPARE(scelta.esito().cdMatr, 2);
}

void TestStudi::schedaEPassaggi()
{
    RegistroStudi prova;
    prova.studio(u"ALFA CITTÀ"_s, {{u"cd_fiscale"_s, u"00743110157"_s}});
    const int beta = prova.studio(u"BETA"_s);
    QVERIFY(rifiuto([&] { prova.studio(u"Alfa Città"_s); }).startsWith(u"Esiste già"));
    Soci::aggiungi(prova.sessione, {beta, u"S"_s, 1}, {});
    Controfigura etichette(u"frmetic");
    Controfigura protocollo(u"frmProtRegistrazione");
    Pilota studi(prova.sessione, u"frmAssociati");
    studi.premi(u"ButEticTot");
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({1, 2}));
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().associati, RichiestaEtichette::SoloStudi);
    studi.premi(u"cmdProt1");
    QCOMPARE(protocollo.ricevuto().dati.come<RichiestaProtocollo>().codiceFiscale, u"00743110157");
    studi.scegli(u"OptEsporta", u"Esportazione Excel");
    const QString file = prova.salvaCome(u"studi.xlsx"_s);
    studi.premi(u"ButEticTot");
    QVERIFY(Pacchetto(file).leggi(u"xl/workbook.xml"_s).contains("StudiAssociati"));

    Pilota suoi(prova.sessione, u"frmLAsso", {.classe = u"S"_s, .cdMatr = 1});
    QCOMPARE(suoi.cella(u"GrdGruppi", 0, u"Fl_legale_rapp"), u"");
    suoi.quandoSiApre(u"frmAssociati", [](Pilota &solo) {
        QCOMPARE(solo.testo(u"FldDs_descrizione"), u"BETA");
        QVERIFY(!solo.attivo(u"ButNuovo") && !solo.attivo(u"ButCancella") && solo.attivo(u"ButModifica"));
    });
    suoi.apriRiga(u"GrdGruppi", 0);
    QVERIFY(!Pilota(prova.sessione, u"frmLAsso", {.classe = u"C"_s, .cdMatr = 1}).aperta());

    prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito) VALUES ('A', ?, 1)"_s,
                    beta);
    studi.vaiA(u"dbgRicerca", 1);
    prova.dialogo.rispondi(Risposta::Si);
    studi.premi(u"ButCancella");
    QCOMPARE(studi.righe(u"dbgRicerca"), 1);
    QVERIFY(!Soci::leggi(prova.db, {beta, u"S"_s, 1}));
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM altri_recapiti"_s)); // these and its documents stay
}

void TestStudi::soci()
{
    RegistroStudi prova;
    const Soci::Socio eva{prova.studio(u"ALFA"_s, {{u"dt_istituzione"_s, QDate(2020, 1, 1)}}), u"S"_s, 1};
    prova.esterno(1, u"VERDI"_s);
    Soci::aggiungi(prova.sessione, eva, {});
    QVERIFY(rifiuto([&] { Soci::aggiungi(prova.sessione, eva, {}); }).startsWith(u"Componente già"));
    Pilota socio(prova.sessione, u"frmAssociato",
                 {.classe = u"S"_s, .cdMatr = 1, .dati = Componenti::Appartenenza{1, true}});
    socio.premi(u"ButModifica");
    prova.dialogo.rispondi(Risposta::No); // no qualification
    socio.premi(u"ButConferma");
    socio.scegli(u"optQualifica", u"Socio tecnico");
    socio.scrivi(u"txtDtIngresso", u"01/01/2020");
    socio.premi(u"ButConferma");
    socio.premi(u"ButModifica");
    socio.scrivi(u"txtDtIngresso", u"31/12/2019");
    socio.premi(u"ButConferma");
    QVERIFY(prova.dialogo.detti().last().startsWith(u"La data di ingresso/cessazione"));
    QCOMPARE(socio.testo(u"txtDtIngresso"), u"01/01/2020");
    QVERIFY(Soci::leggi(prova.db, eva)->vero(u"fl_socio_tecnico"));

    prova.db.esegui(u"INSERT INTO enti (cd_ente, ds_ente) VALUES (1, 'ASL')"_s);
    Soci::aggiungi(prova.sessione, {eva.gruppo, u"E"_s, 1}, {});
    for (const auto &[classe, chiave, riquadro] :
         {std::tuple(QString(), 0, u"Studio"_s), {u"S"_s, 1, u"Studio"_s}, {u"E"_s, 1, u"Recapito"_s}}) {
        Pilota altro(prova.sessione, u"frmAssociato",
                     {.classe = classe, .cdMatr = chiave, .dati = Componenti::Appartenenza{1, true}});
        QCOMPARE(altro.trova<QGroupBox>(u"frmStudio")->title(), riquadro);
    }
}

void TestStudi::documenti()
{
    RegistroStudi prova;
    const int alfa = prova.studio(u"ALFA"_s, {{u"nr_telefono2"_s, u"051"_s}});
    const int zeta = prova.studio(u"ZETA"_s);
    Soci::aggiungi(prova.sessione, {alfa, u"C"_s, prova.iscritto(u"ROSSI"_s, u"MARIO"_s)}, {});
    Soci::aggiungi(prova.sessione, {alfa, u"C"_s, prova.iscritto(u"NERI"_s, u"UGO"_s)},
                   {{u"dt_cessazione"_s, QDate(2024, 1, 1)}});
    const int luca = prova.iscritto(u"BIANCHI"_s, u"LUCA"_s, {{u"cd_stato_attuale"_s, u"CA"_s}});
    const int ida = prova.iscritto(u"VERDI"_s, u"IDA"_s, // she has been on the Elenco Speciale
                                   {{u"cd_stato_attuale"_s, QVariant()}, {u"cd_stato_elenco"_s, u"CA"_s}});
    for (const int cancellato : {luca, ida})
        Soci::aggiungi(prova.sessione, {alfa, u"C"_s, cancellato}, {});

    const QString sintetico = StampeStudi::CertificatoSintetico(prova.sessione, alfa, Firma::Presidente).testo();
    QVERIFY(sintetico.contains(u"I Periti Industriali Neri Ugo, Rossi Mario sono regolarmente"));
    Soci::aggiungi(prova.sessione, {zeta, u"C"_s, luca}, {}); // no member of the register is in it
    QVERIFY(
        !StampeStudi::CertificatoSintetico(prova.sessione, zeta, Firma::Presidente).testo().contains(u"regolarmente"));
    const int eva = prova.iscritto(u"GALLI"_s, u"EVA"_s,
                                   {{u"fl_iscritto_elenco"_s, 1},
                                    {u"cd_stato_attuale"_s, u"CA"_s},
                                    {u"cd_stato_elenco"_s, u"IS"_s},
                                    {u"nr_elenco"_s, 9},
                                    {u"dt_iscrizione_elenco"_s, QDate(2015, 5, 4)}});
    Soci::aggiungi(prova.sessione, {zeta, u"C"_s, eva}, {});
    QVERIFY(StampeStudi::CertificatoDettagliato(prova.sessione, zeta, Firma::Presidente)
                .testo()
                .contains(u"al n° 9 dal 04/05/2015"));
    const QString articoli = Edizione::trova(u"SOLVARIS"_s).il() + Edizione::trova(u"ZORVANTE"_s).il()
                             + Edizione::trova(u"FALCORIN"_s).i() + Edizione::trova(u"ZORVANTE"_s).i();
    QCOMPARE(articoli, u"L'Lo Gli Gli ");
    QCOMPARE(sintetico.count(u"Bianchi"), 1);
    QCOMPARE(
        StampeStudi::CertificatoDettagliato(prova.sessione, alfa, Firma::Presidente).testo().count(u"regolarmente"), 2);

    Pilota stampa(prova.sessione, u"frmStampaStudiAssociati");
    stampa.scegli(u"optLettere", u"Dalla lettera");
    stampa.scrivi(u"txtLettera1", u"m");
    stampa.premi(u"cmdStampa");
    const QString elenco = DocumentoWord(prova.dialogo.documenti().value(0)).testo();
    QVERIFY2(elenco.contains(u"Alfa\n\nTel. 051\nFax \n") && elenco.contains(u"Mario Rossi"), qPrintable(elenco));
    QVERIFY(!elenco.contains(u"Neri") && !elenco.contains(u"Zeta"));
    QVERIFY(elenco.contains(u"Luca Bianchi") && elenco.count(u"Perito Industriale") == 1); // he has left

    // Who leaves in December is still there in March.
    prova.db.esegui(u"UPDATE componenti_associati SET dt_cessazione = '2026-12-31' WHERE dt_cessazione IS NOT NULL"_s);
    QVERIFY(StampeStudi::scheda(prova.sessione, alfa).testo().contains(u"Neri"));

    prova.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = 'SO' WHERE ds_cognome = 'ROSSI'"_s);
    Pilota certificato(prova.sessione, u"frmcertasso", {.cdMatr = alfa});
    for (const Risposta risposta : {Risposta::No, Risposta::Si}) {
        prova.dialogo.rispondi(risposta);
        certificato.premi(u"Stampa");
        QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Per ROSSI MARIO risulta una sospensione in corso."));
        QCOMPARE(prova.dialogo.documenti().size(), risposta == Risposta::Si);
    }
}

PROVA(TestStudi)
#include "test_practices.moc"
