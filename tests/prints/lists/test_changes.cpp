#include "letters/engine/letter_templates.h"
#include "platform/documents/word_document.h"
#include "prints/lists/change_card.h"
#include "prints/lists/changes.h"
#include "prints/lists/printed_pages.h"
#include "support/test_main.h"

namespace {

const Variazioni::Richiesta anno{{2024, 1, 1}, {2024, 12, 31}};

void evento(RegistroProva &prova, int chiave, const QString &codici, QDate giorno, QDate decorrenza = {})
{
    const QStringList parti = codici.split(u' ');
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                    "dt_dec_canc, fl_iscritto_elenco, nr_protocollo) VALUES (?, ?, ?, ?, ?, ?, ?, '7')"_s,
                    chiave, parti[0], parti[1], parti[2], giorno, decorrenza, parti[0] == u"EL");
}

QString campi(const QStringList &scheda, const QString &nomi)
{
    QStringList valori;
    for (const QString &nome : nomi.split(u' '))
        valori << scheda.at(Variazioni::campiScheda().indexOf(nome));
    return valori.join(u'|');
}

} // namespace

class TestVariazioni : public QObject
{
    Q_OBJECT

private slots:
    void trasferito();
    void ogniSezione();
    void ilNumeroDelRegistro();
    void posizioneCassa();
};

void TestVariazioni::trasferito()
{
    RegistroConStampe prova;
    prova.iscritto(u"ROSSI"_s, u"MARIO"_s,
                   {{u"cd_fiscale"_s, u"RSSMRA70A01A944X"_s},
                    {u"ds_ind_res"_s, u"VIA\tROMA\r\n1"_s},
                    {u"cd_sg_prov_res"_s, u"BO"_s}});
    evento(prova, 1, u"AL CA TR"_s, {2024, 6, 20}, {2024, 6, 30});
    Pilota finestra(prova.sessione, u"frmstampaVA");
    QVERIFY(!finestra.visibile(u"tipo") && !finestra.visibile(u"selez"));
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La data iniziale è errata!"_s});
    finestra.scrivi(u"dataiscrizione2", u"01/01/2050");
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La data finale è precedente alla data iniziale"_s});
    finestra.scrivi(u"dataiscrizione2", u"01/01/2025");
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.documenti().size(), 1); // no event, no cards

    // An office's own template may be protected; what comes out of it is still to be completed.
    DocumentoWord protetto = ModelliLettera::apri(prova.sessione, u"varia.doc"_s);
    protetto.proteggi();
    protetto.salva(prova.sessione.cartelle.stampe() + u"varia.docx"_s);
    finestra.scrivi(u"dataiscrizione2", u"01/01/2024");
    finestra.scrivi(u"DataIscrizione", u"31/12/2024");
    finestra.premi(u"Stampa");
    const QStringList documenti = prova.dialogo.documenti();
    QCOMPARE(documenti.size(), 2);
    QCOMPARE(
        mancanti(DocumentoWord(documenti[0]).testo(),
                 {u"dal 01/01/2024 al 31/12/2024",
                  u"1\tROSSI MARIO\tRSSMRA70A01A944X\t101\t20/06/2024\n\tTrasferimento - Data decorrenza: 30/06/2024"}),
        QString());
    QVERIFY(!DocumentoWord(documenti[0]).protetto());
    QCOMPARE(DocumentoWord(documenti[1]).testo().count(u"Scheda di Cancellazione del 20/06/2024"), 1);

    QFile dati(Cartelle::temporanea() + u"DatiVariazioni.txt"_s);
    QVERIFY(dati.open(QIODevice::ReadOnly));
    const QStringList righe = QString::fromLatin1(dati.readAll()).split(u"\r\n"_s);
    QCOMPARE(righe.size(), 3);
    const QStringList scheda = righe[1].split(u'\t');
    QCOMPARE(scheda.size(), 34);
    QCOMPARE(
        campi(scheda, u"Tipo Ravi/Elenco Numero DtIscrizione Comune Regione IndAbita Provabi AltriAlbi Radia/Sosp"_s),
        u"Cancellazione|A|101|12/05/2010|| |VIA ROMA 1|BO| |"_s);
}

void TestVariazioni::ogniSezione()
{
    RegistroProva prova;
    const QDate giorno(2024, 3, 1);
    prova.iscritto(u"ALFA"_s, u"A"_s, {{u"dt_prima_iscrizione"_s, QDate(2001, 2, 3)}, {u"cd_ordine1"_s, 1}});
    prova.iscritto(
        u"BETA"_s, u"B"_s,
        {{u"fl_iscritto_elenco"_s, true}, {u"nr_elenco"_s, 5}, {u"dt_iscrizione_elenco"_s, QDate(2024, 1, 1)}});
    prova.iscritto(u"GAMMA"_s, u"C"_s, {{u"nr_albo"_s, 2}});
    prova.db.eseguiTutti(
        u"INSERT INTO tb_indirizzo (cd_matr, progressivo, dt_cambio, tipo) VALUES (1, 1, '2024-12-31', 'P'), "
        "(1, 2, '2025-01-01', 'S');"
        "INSERT INTO tb_domande_rag (cd_matr, nr_protocollo, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, "
        "ds_motivo) VALUES (2, '7', 'EL', 'CA', 'AL', 'Incompatibilità'), (2, '7', 'AL', 'IS', 'IS', 'Altra domanda')"_s);
    evento(prova, 1, u"AL IS IS"_s, {2024, 1, 1}); // entered twice in the year
    evento(prova, 1, u"AL IS RE"_s, giorno);
    evento(prova, 2, u"EL IS IS"_s, {2024, 1, 1});
    evento(prova, 2, u"EL CA AL"_s, giorno, giorno);
    evento(prova, 3, u"AL CA RA"_s, giorno.addDays(9));
    evento(prova, 1, u"AL IS SO"_s, giorno, giorno.addDays(1));
    prova.db.esegui(u"UPDATE status_ragioniere SET dt_fine_sosp = '2024-05-31' WHERE cd_mot_evento = 'SO'"_s);
    evento(prova, 1, u"AL IS RS"_s, giorno.addDays(4));

    const Variazioni::Raccolta raccolta = Variazioni::raccogli(prova.sessione, anno);
    QStringList testi;
    for (const auto &[segnalibro, righe] : raccolta.sezioni)
        testi << segnalibro + u": "_s + righe.join(u"; "_s).simplified();
    QCOMPARE(testi,
             QStringList(
                 {u"iscrizioni: 1 ALFA A 101 01/01/2024; 2 ALFA A 101 01/03/2024 Reiscrizione - Data prima iscrizione: "
                  "03/02/2001; 3 BETA B 5 01/01/2024"_s,
                  u"cancellazioni: 1 GAMMA C 103 10/03/2024 Radiazione - Data decorrenza: ; 2 BETA B 5 01/03/2024 "
                  "Incompatibilità - Data decorrenza: 01/03/2024"_s,
                  u"variazione: 1 ALFA A 101 31/12/2024 Pec"_s, u"sospensioni: 1 ALFA A 101 01/03/2024"_s,
                  u"revoche: 1 ALFA A 101 05/03/2024"_s}));
    testi.clear();
    for (const QStringList &scheda : raccolta.schede)
        testi << campi(scheda, u"Tipo Ravi/Elenco Numero Radia/Sosp"_s);
    QCOMPARE(
        testi,
        QStringList({u"Iscrizione|A|101|"_s, u"Iscrizione|A|101|"_s, u"Iscrizione|E|5|"_s,
                     u"Cancellazione|A|103|Radiazione in data 10/03/2024"_s, u"Cancellazione|E|5|"_s,
                     u"Variazione|A|101|"_s,
                     u"Variazione|A|101|Sospeso dall'Ravi professionale per il periodo dal 02/03/2024 a 31/05/2024"_s,
                     u"Variazione|A|101|Sospensione revocata in data 05/03/2024"_s}));
    QVERIFY(campi(raccolta.schede[0], u"AltriAlbi"_s).endsWith(u" -  "));

    // The chosen register does not limit the Elenco Speciale.
    QCOMPARE(Variazioni::raccogli(prova.sessione, {anno.dal, anno.al, 2}).schede.size(), size_t(3));
}

// The cards' receivers know no other; the list beside them has that of the section.
void TestVariazioni::ilNumeroDelRegistro()
{
    RegistroProva prova(u"FALCORIN"_s);
    prova.iscritto(u"ALFA"_s, u"EVA"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 9}, {u"cd_sesso"_s, u"F"_s}});
    evento(prova, 1, u"AL IS RE"_s, {2024, 1, 1});
    const Variazioni::Raccolta raccolta = Variazioni::raccogli(prova.sessione, anno);
    QCOMPARE(campi(raccolta.schede.at(0), u"Numero Titolo"_s), u"101| "_s);
    QVERIFY(raccolta.sezioni[0].righe.at(0).contains(u"\t9 A\t"));
}

void TestVariazioni::posizioneCassa()
{
    RegistroProva prova(u"LUMERADO"_s);
    prova.iscritto(u"ROSSI"_s, u"MARIO"_s);
    prova.db.esegui(
        u"INSERT INTO variazioni_eppi (cd_matr, progressivo, dt_cambio, stato) VALUES (1, 1, '2024-05-06', 1)"_s);
    const Variazioni::Raccolta raccolta = Variazioni::raccogli(prova.sessione, anno);
    QCOMPARE(raccolta.sezioni.back().righe,
             QStringList{u"1\tROSSI MARIO\t\t101\t06/05/2024\n\t\t\t\t\t\tNon Iscritto"_s});
    QVERIFY(raccolta.schede.empty());
}

PROVA(TestVariazioni)
#include "test_changes.moc"
