#include "mail/sending/recipients/resolution.h"
#include "mail_office.h"
#include "support/test_main.h"

using namespace Spedizione;

namespace {

// A record of the class with these "column=value", under the key 7.
void creaRecord(Database &db, const QString &classe, const QString &colonne)
{
    static const QHash<QString, QStringList> tabelle{
        {u"C"_s, {u"ragioniere"_s, u"cd_matr"_s}},    {u"P"_s, {u"praticante"_s, u"cd_matr"_s}},
        {u"S"_s, {u"simpatizzante"_s, u"cd_matr"_s}}, {u"A"_s, {u"associati"_s, u"cd_gruppo"_s}},
        {u"E"_s, {u"enti"_s, u"cd_ente"_s}},          {u"G"_s, {u"gruppi"_s, u"cd_gruppo"_s}},
        {u"D"_s, {u"prot_corrispondenti"_s, u"Id"_s}}};
    QVariantMap valori{{tabelle[classe][1], 7}};
    for (const QString &colonna : colonne.split(u',', Qt::SkipEmptyParts))
        valori[colonna.section(u'=', 0, 0)] = u""_s + colonna.section(u'=', 1);
    db.inserisci(tabelle[classe][0], valori);
}

QString esito(const Coda &coda)
{
    return coda.righe(u"TIPO || ':' || coalesce(internetfax, '')"_s).at(0).testo(0);
}

} // namespace

class TestResolution : public QObject
{
    Q_OBJECT

private slots:
    void theRecordDecidesTheChannel()
    {
        const QString etichetta = u"P:PRENOTAZIONE ETICHETTA"_s;
        const QString lungo = u"x"_s.repeated(90);
        const std::vector<std::array<QString, 4>> casi{
            {u"C"_s, u"E"_s, u"ds_internet=%1,ds_internet2=%1"_s.arg(lungo), u"E:%1?%1"_s.arg(lungo)},
            {u"C"_s, u"T"_s, u"ds_internet=a,ds_legalmail=p"_s, u"E:a"_s},
            {u"C"_s, u"T"_s, u"ds_legalmail=p"_s, u"C:p"_s},
            {u"P"_s, u"T"_s, u"ds_internet=a"_s, u"E:a"_s},
            {u"A"_s, u"T"_s, u""_s, etichetta},
            {u"C"_s, u"E"_s, u"ds_legalmail=p"_s, etichetta},
            {u"C"_s, u"C"_s, u"ds_internet=a,ds_internet2=b,ds_legalmail= "_s, u"E:a?b"_s},
            {u"C"_s, u"E"_s, u"ds_internet2=b"_s, etichetta},
            {u"C"_s, u"T"_s, u"ds_internet=a,ds_legalmail=p,fl_decesso=s"_s, etichetta}, // his heirs get post
            {u"C"_s, u"F"_s, u"fl_recapito=1,nr_fax_studio=,nr_fax_studio3=3"_s, u"F:3"_s},
            {u"C"_s, u"F"_s, u"nr_fax_studio=1"_s, etichetta},
            {u"C"_s, u"F"_s, u"fl_recapito=3,nr_fax_studio=1"_s, u"F:"_s},
            {u"C"_s, u"A"_s, u"fl_spedizione=0,ds_internet=,fl_recapito=2,nr_fax_studio=1,nr_fax_res2=5"_s, u"F:5"_s},
            {u"C"_s, u"A"_s, u"fl_spedizione=1,ds_internet=a,nr_fax_res=4"_s, u"F:4"_s},
            {u"C"_s, u"A"_s, u"fl_spedizione=2,ds_internet=a"_s, etichetta},
            {u"P"_s, u"C"_s, u"ds_internet=a,ds_legalmail=p"_s, u"C:p"_s},
            {u"P"_s, u"A"_s, u""_s, etichetta},
            {u"S"_s, u"A"_s, u"ds_internet=a"_s, u"E:a"_s},
            {u"S"_s, u"A"_s, u"fl_spedizione=1,ds_internet=a,nr_fax_st=1"_s, u"E:a"_s},
            {u"S"_s, u"F"_s, u"fl_recapito_pr=1,nr_fax_st=1,nr_fax_ab=2"_s, u"F:2"_s},
            {u"A"_s, u"A"_s, u"fl_spedizione=1,ds_internet=a"_s, etichetta},
            {u"E"_s, u"A"_s, u"fl_spedizione=1,ind_internet=a"_s, u"E:a"_s},
            {u"E"_s, u"T"_s, u"ind_internet=a,ds_legalmail=p"_s, u"C:p"_s},
            {u"G"_s, u"C"_s, u"ds_internet=a"_s, u"E:a"_s},
            {u"D"_s, u"T"_s, u"denominazione=x,e-mail=a,pec=p"_s, u"C:p"_s},
            {u"D"_s, u"E"_s, u"denominazione=x,e-mail=a,pec=p"_s, u"E:a"_s},
        };
        UfficioPosta ufficio;
        for (const auto &[classe, canale, colonne, atteso] : casi) {
            const Transazione annullata(ufficio.db);
            creaRecord(ufficio.db, classe, colonne);
            ufficio.coda.consegna({{classe, 7, u"ROSSI"_s, canale.front()}});
            QCOMPARE(RisolviRecapiti(ufficio.coda, canale.front()), 0);
            QVERIFY2(esito(ufficio.coda) == atteso, qPrintable(classe + canale + colonne + esito(ufficio.coda)));
        }
    }

    // A trainee with his key has other addresses.
    void theUsersChoiceStaysUntilTheRecordHasItNoMore()
    {
        const QString etichetta = u"P:PRENOTAZIONE ETICHETTA"_s;
        for (const QString &deceduto : {u""_s, u"S"_s}) {
            UfficioPosta ufficio;
            creaRecord(ufficio.db, u"P"_s, u"ds_cognome=ROSSI,ds_internet=z"_s);
            creaRecord(ufficio.db, u"C"_s,
                       u"ds_cognome=ROSSI,ds_internet=a,ds_internet2=b,ds_legalmail=p,fl_decesso="_s + deceduto);
            Coda &coda = ufficio.coda;
            coda.consegna({{u"C"_s, 7, u"ROSSI"_s, Canale::Email}});
            RisolviRecapiti(coda, Canale::Email);
            QCOMPARE(esito(coda), deceduto.isEmpty() ? u"E:a?b"_s : etichetta); // his heirs read his post
            const auto prima = [&](const QString &cambio) {
                ufficio.db.esegui(u"UPDATE ragioniere SET "_s + cambio);
                rileggiIndirizzi(coda);
                return esito(coda);
            };
            const qint64 riga = coda.righe(u"ID"_s).at(0).lungo(0);
            QVERIFY(impostaCanale(coda, riga, Canale::Pec));
            QCOMPARE(prima(u"nr_albo = 1"_s), u"C:p"_s);
            QVERIFY(impostaCanale(coda, riga, Canale::Email));
            QCOMPARE(prima(u"nr_albo = 1"_s), u"E:a"_s);
            QCOMPARE(prima(u"ds_internet = 'c'"_s), u"E:c"_s);
            coda.aggiorna({{u"internetfax"_s, u"c?b"_s}});
            QCOMPARE(prima(u"ds_internet = 'd'"_s), u"E:d?b"_s);
            QCOMPARE(prima(u"ds_internet2 = NULL"_s), u"E:d"_s);
            QCOMPARE(prima(u"ds_internet = NULL"_s), etichetta);
        }
    }

    void aMissingRecordIsMarkedAndThenDropped()
    {
        UfficioPosta ufficio;
        creaRecord(ufficio.db, u"C"_s, u"ds_internet=iscritto"_s);
        ufficio.coda.consegna({{u"P"_s, 7, u"PRATICANTE"_s, Canale::Email},
                               {u"Z"_s, 7, u"IGNOTO"_s, Canale::Email},
                               UfficioPosta::libero(u"a@esempio.it"_s, Canale::Pec)});
        QCOMPARE(RisolviRecapiti(ufficio.coda, Canale::Email), 1);
        QCOMPARE(esito(ufficio.coda), u"N:"_s);
        RisolviRecapiti(ufficio.coda, Canale::Email);
        QCOMPARE(ufficio.colonna(u"SELECT ds_dest || TIPO FROM tmpMailFax"_s), (QStringList{u"IGNOTOE"_s, u"aC"_s}));
    }
};

PROVA(TestResolution)
#include "test_resolution.moc"
