#include "core/setting_names.h"
#include "core/unattended.h"
#include "fees/common/dues.h"
#include "letters/engine/letter_templates.h"
#include "platform/values/files.h"
#include "protocol/service/archive.h"
#include "registers/common/people/photos.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_seniority.h"
#include "registers/procedures/application_list.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/events.h"
#include "registers/procedures/notifications.h"
#include "registers/procedures/offices.h"
#include "registers/procedures/status_upkeep.h"
#include "registers/procedures/suspensions.h"
#include "support/test_main.h"
#include "support/test_register.h"

// One person's way through the register, and what it says of him after each step.
class TestVita : public QObject
{
    Q_OBJECT

private slots:
    void vita_data();
    void vita();
    void rifiuti_data();
    void rifiuti();
    void protocolloDiUnAltroAnno();
    void iscrittoDallaDecorrenza();
    void quoteDopoLaCancellazione();
    void dalTirocinio();
    void trasferimenti();
    void inUnaSezioneSola_data();
    void inUnaSezioneSola();
    void tornaInAltraSezione();
    void laCategoriaSegueLaSezione();
    void omonimi();
    void chiEMortoNonTorna();
    void ilGiornoDellaMorte();
    void dueDomandeDueNumeri();
    void numeroInUso();
    void domandaGiaDeliberata();
    void nienteAMeta();
    void respinta();
    void autocertificazione();
    void eliminaDomanda();
    void eliminaEventi();
    void sospensioniInsieme();
    void sospensioneDiUnCancellato();
    void notifiche();
    void scadenze();
    void finisceAncheInLinea();
    void orologioSbagliato();
    void caricheNelTempo();
    void successoreMaiSubentrato();
    void senzaNessunoAlBanco();
    void delibereSenzaEffetto();
    void laFotoSegueLaDelibera();
    void ogniDeliberaHaLaSuaNotifica();
    void dueConUnNumero();
    void passaggioDecisoInAnticipo();
    void uscitaGiaDecisa();
};

namespace {

using Domande::Domanda;
using Domande::Tipo;

struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    static QVariantMap persona()
    {
        return {{u"ds_cognome"_s, u"ROSSI"_s},
                {u"ds_nome"_s, u"ANNA"_s},
                {u"cd_sesso"_s, u"F"_s},
                {u"dt_nascita"_s, u"1985-04-12"_s},
                {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                {u"cd_sg_prov_nascita"_s, u"BO"_s},
                {u"cd_sta_nascita"_s, u"ITA"_s},
                {u"cd_fiscale"_s, u"RSSNNA85D52E289X"_s},
                {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                {u"ds_comune_res"_s, u"IMOLA"_s},
                {u"cd_cap_res"_s, u"40026"_s},
                {u"cd_sg_prov_res"_s, u"BO"_s},
                {u"codice_trib"_s, 1}};
    }
    QVariantMap dati(const QString &giorno, const QString &motivo = {})
    {
        return {{u"cd_data_pres"_s, giorno},
                {u"dt_protocollo"_s, giorno},
                {u"nr_protocollo"_s, QString::number(++protocollo)},
                {u"cd_mot_evento"_s, motivo}};
    }
    qint64 ultima(const QString &tipo)
    {
        return db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag WHERE cd_tipo_domanda = ?"_s, tipo).toLongLong();
    }
    int nuova(const QVariantMap &altro = {}, bool elenco = false)
    {
        QVariantMap chi = persona();
        chi.insert(altro);
        return Domande::registra(db,
                                 {.elencoSpeciale = elenco, .persona = chi, .dati = dati(u"2015-02-01"_s, u"IS"_s)});
    }
    Delibere::Risultato approva(const QString &tipo, QDate giorno, const QString &sezione = {})
    {
        return Delibere::decidi(
            sessione, {.domanda = ultima(tipo), .data = giorno, .decorrenza = giorno, .numeri = {.sezione = sezione}});
    }
    void sospendi(int chi, bool revoca, const QString &dal, const QString &al = {})
    {
        QVariantMap valori = dati(dal);
        valori.remove(u"cd_data_pres"_s);
        valori.insert({{u"dt_istruttoria"_s, dal}, {u"dt_dec_canc"_s, dal}, {u"dt_fine_sosp"_s, testoONull(al)}});
        Sospensioni::registra(sessione, {.revoca = revoca, .cdMatr = chi, .dati = valori});
    }
    // Ravi, Elenco Speciale, number, waiting for a decision
    QString diceDi(int chi)
    {
        const Record r = *db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, chi);
        const auto stato = [&](QStringView colonna) { return r.nullo(colonna) ? u"-"_s : r.testo(colonna); };
        return u"%1 %2 %3%4%5"_s.arg(stato(u"cd_stato_attuale"), stato(u"cd_stato_elenco"), r.testo(u"nr_collegio"),
                                     r.vero(u"cd_domanda") ? u" domanda"_s : QString(),
                                     r.vero(u"cd_domanda_elenco") ? u" domanda ES"_s : QString());
    }
    QString errore(const std::function<void()> &azione)
    {
        try {
            azione();
        } catch (const Errore &errore) {
            return QString::fromUtf8(errore.what());
        }
        return {};
    }
    int protocollo = 100;
};

} // namespace

void TestVita::vita_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("sezione");
    QTest::newRow("senza sezioni") << u"TESSAVORNE"_s << QString();
    QTest::newRow("con sezioni") << u"DORVALIS"_s << u"B"_s;
}

void TestVita::vita()
{
    QFETCH(QString, edizione);
    QFETCH(QString, sezione);
    Prova prova(edizione);
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 500}, {u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 20}});

    int chi = prova.nuova();
    QCOMPARE(chi, -1);
    QCOMPARE(prova.diceDi(chi), u"- - -1 domanda"_s);

    chi = prova.approva(u"IS"_s, {2015, 3, 10}, sezione).cdMatr;
    QCOMPARE(chi, 2);
    QCOMPARE(prova.diceDi(chi), u"IS - 501"_s);
    const Record iscritta = *prova.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = 2"_s);
    QCOMPARE(iscritta.testo(u"dt_iscrizione"), u"2015-03-10"_s);
    QCOMPARE(iscritta.testo(u"dt_prima_iscrizione"), u"2015-03-10"_s);
    QCOMPARE(iscritta.testo(u"Set"), sezione);
    QCOMPARE(iscritta.intero(u"nr_sezione"), sezione.isEmpty() ? 0 : 21);

    prova.sospendi(chi, false, u"2018-01-01"_s);
    QCOMPARE(prova.diceDi(chi), u"SO - 501"_s);
    prova.sospendi(chi, true, u"2018-06-01"_s);
    QCOMPARE(prova.diceDi(chi), u"IS - 501"_s);

    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = chi, .dati = prova.dati(u"2019-01-01"_s)});
    QCOMPARE(prova.diceDi(chi), u"IS - 501 domanda domanda ES"_s);
    prova.approva(u"IS"_s, {2019, 2, 1}, sezione);
    QCOMPARE(prova.diceDi(chi), u"CA IS 1"_s);

    Domande::registra(prova.db, {.tipo = Tipo::Cancellazione,
                                 .elencoSpeciale = true,
                                 .cdMatr = chi,
                                 .dati = prova.dati(u"2020-01-01"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2020, 2, 1});
    QCOMPARE(prova.diceDi(chi), u"CA CA 1"_s);

    Domande::registra(prova.db,
                      {.tipo = Tipo::Reiscrizione, .cdMatr = chi, .dati = prova.dati(u"2021-01-01"_s, u"RE"_s)});
    QCOMPARE(prova.diceDi(chi), u"CA CA 1 domanda"_s);
    prova.approva(u"IS"_s, {2021, 2, 1}, sezione);
    QCOMPARE(prova.diceDi(chi), u"IS CA 502"_s);
    QCOMPARE(prova.db.valore(u"SELECT dt_iscrizione FROM ragioniere WHERE cd_matr = 2"_s), u"2021-02-01"_s);
    QCOMPARE(prova.db.valore(u"SELECT dt_prima_iscrizione FROM ragioniere WHERE cd_matr = 2"_s), u"2015-03-10"_s);

    // Four years on the Ravi count when she comes back.
    const Record anzianita =
        *prova.db.primaRiga(u"SELECT dt_anzianita, ds_anzianita FROM ragioniere WHERE cd_matr = 2"_s);
    QCOMPARE(anzianita.data(0), QDate(2021, 2, 1).addDays(-QDate(2015, 3, 10).daysTo({2019, 2, 1})));
    QCOMPARE(anzianita.testo(1), u"Iscritto dal 10/03/2015 al 01/02/2019 e dal 01/02/2021"_s);
    QVERIFY(Anzianita::concorda(prova.sessione, chi, false));

    // Every application of hers is the one of an event, under the number she had then.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_tipo_domanda || cd_mot_evento || nr_collegio, ' ') "
                             "FROM tb_domande_rag"_s),
             u"ISIS501 ISSO501 ISRS501 CATE501 ISTA1 CARI1 ISRE502"_s);
    QCOMPARE(
        prova.db.valore(u"SELECT count(*) FROM status_ragioniere s JOIN tb_domande_rag d ON d.nr_protocollo = "
                        "s.nr_protocollo AND d.nr_collegio = s.nr_collegio AND d.cd_mot_evento = s.cd_mot_evento"_s),
        7);
}

void TestVita::rifiuti_data()
{
    QTest::addColumn<QString>("colonna");
    QTest::addColumn<QVariant>("valore");
    QTest::addColumn<QString>("atteso");
    QTest::newRow("cognome") << u"ds_cognome"_s << QVariant(u" "_s) << u"E' obbligatorio fornire nome e cognome!"_s;
    QTest::newRow("nascita") << u"dt_nascita"_s << QVariant(u"31/02/1985"_s) << u"Data non corretta!"_s;
    QTest::newRow("tribunale") << u"codice_trib"_s << QVariant() << u"Occorre inserire il tribunale!"_s;
    QTest::newRow("presentazione") << u"cd_data_pres"_s << QVariant(u"30/02/2015"_s) << u"Data non corretta!"_s;
    QTest::newRow("protocollo") << u"nr_protocollo"_s << QVariant()
                                << u"E' obbligatorio inserire il numero di protocollo!"_s;
    QTest::newRow("protocollo usato") << u"nr_protocollo"_s << QVariant(u"101"_s)
                                      << u"Numero di protocollo già assegnato!"_s;
    QTest::newRow("altra data") << u"cd_data_al"_s << QVariant(u"99/99/2015"_s) << u"Data non corretta!"_s;
}

void TestVita::rifiuti()
{
    QFETCH(QString, colonna);
    QFETCH(QVariant, valore);
    QFETCH(QString, atteso);
    Prova prova;
    prova.nuova({{u"ds_cognome"_s, u"BIANCHI"_s}});
    Domanda domanda{.persona = Prova::persona(), .dati = prova.dati(u"2015-02-01"_s, u"IS"_s)};
    (domanda.persona.contains(colonna) ? domanda.persona : domanda.dati)[colonna] = valore;
    try {
        Domande::controlla(prova.db, domanda);
        QFAIL("accepted");
    } catch (const Rifiuto &rifiuto) {
        QCOMPARE(rifiuto.testo, atteso);
        QCOMPARE(rifiuto.campo.nome, colonna);
    }
    QCOMPARE(prova.errore([&] { Domande::registra(prova.db, domanda); }), atteso);
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM ragioniere"_s), 1);
}

// Numbers begin again each year.
void TestVita::protocolloDiUnAltroAnno()
{
    Prova prova;
    const int chi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.nuova();
    prova.protocollo = 100;
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2016-01-10"_s, u"RI"_s)});
    prova.protocollo = 100;
    prova.sospendi(chi, false, u"2017-01-10"_s, u"2017-02-10"_s);
    prova.protocollo = 100;
    QCOMPARE(prova.errore([&] { prova.sospendi(chi, false, u"2017-03-10"_s, u"2017-04-10"_s); }),
             u"Numero di protocollo già assegnato!"_s);
}

// Admitted in March from a later day on; for who was admitted from an earlier one the deliberation counts.
void TestVita::iscrittoDallaDecorrenza()
{
    Prova prova;
    const auto ammessa = [&](QDate decorrenza, const QVariantMap &persona) {
        prova.nuova(persona);
        return Delibere::decidi(prova.sessione,
                                {.domanda = prova.ultima(u"IS"_s), .data = {2026, 3, 16}, .decorrenza = decorrenza})
            .cdMatr;
    };
    const int dopo = ammessa({2026, 4, 1}, {});
    const int prima =
        ammessa({2026, 2, 1}, {{u"ds_cognome"_s, u"BIANCHI"_s}, {u"cd_fiscale"_s, u"BNCNNA85D52E289J"_s}});
    const auto iscritti = [&] {
        return prova.diceDi(dopo) + u", "_s + prova.diceDi(prima)
               + prova.db.valore(u"SELECT group_concat(' ' || dt_iscrizione, '') FROM ragioniere"_s).toString();
    };
    QCOMPARE(iscritti(), u"- - 1, IS - 2 2026-04-01 2026-03-16"_s);
    prova.dialogo.impostaAdesso(QDate(2026, 4, 1).startOfDay());
    Scadenze::nuovoGiorno(prova.sessione);
    QCOMPARE(iscritti(), u"IS - 1, IS - 2 2026-04-01 2026-03-16"_s);
}

// The run for next year was made before the council decided.
void TestVita::quoteDopoLaCancellazione()
{
    Prova prova;
    const int chi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    for (const int anno : {2025, 2026, 2027})
        Quote::inserisci(prova.db, Quote::Dovuta{.cdMatr = chi, .anno = anno, .importo = Euro::daCentesimi(20000)});
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2026-02-01"_s, u"RI"_s)});
    const auto deciso = Delibere::decidi(
        prova.sessione, {.domanda = prova.ultima(u"CA"_s), .data = {2026, 3, 16}, .decorrenza = {2025, 12, 31}});
    Delibere::concludi(prova.sessione, deciso);
    QCOMPARE(prova.dialogo.detti().value(0),
             u"È cancellato dal 31/12/2025, ma ha quote ancora aperte per gli anni successivi:\n"
             "2026: € 200,00\n2027: € 200,00\nSe non sono dovute, vanno eliminate nel suo estratto conto."_s);

    // That of the Elenco Speciale may be lower.
    const int passa = prova.iscritto(u"NERI"_s, u"EVA"_s);
    Quote::inserisci(prova.db, Quote::Dovuta{.cdMatr = passa, .anno = 2027, .importo = Euro::daCentesimi(20000)});
    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = passa, .dati = prova.dati(u"2026-02-01"_s)});
    Delibere::concludi(prova.sessione, Delibere::decidi(prova.sessione, {.domanda = prova.ultima(u"CA"_s),
                                                                         .data = {2026, 3, 16},
                                                                         .decorrenza = {2027, 1, 1}}));
    QCOMPARE(prova.dialogo.detti().value(0),
             u"Passa all'altro registro dal 01/01/2027, ma ha quote ancora aperte per gli anni successivi:\n"
             "2027: € 200,00\nSe non sono dovute, vanno eliminate nel suo estratto conto."_s);
}

// What the application doesn't ask for comes along with who was picked, also after his tax code or his name was
// corrected in it, and after an exam without a traineeship. From nobody else, though his tax code be the same.
void TestVita::dalTirocinio()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_fiscale, ds_internet, ds_legalmail, ds_tel_res, "
        "ds_tel_res2, ds_tel_res3, ds_ind_res, ds_dom, ds_tel_dom, fl_recapito_pr) VALUES "
        "(5, 'ROSSI', 'ANNA', 'RSSNNA85D52E289X', 'anna@posta.it', 'anna@pec.it', '051', '333', '334', 'VIA EMILIA 1', "
        "'VIA ROMA 2', '06', '3'), "
        "(6, 'VERDI', 'UGO', 'VRDGUO80A01A944X', 'ugo@posta.it', 'ugo@pec.it', '051', '335', '', 'VIA PO 3', '', '', "
        "''), (-5, 'ROSSO', 'ANNA', 'RSSNNA85D52E292X', 'nuova@posta.it', NULL, '', '', '336', '', '', '', '')"
        ";INSERT INTO titolo_studio_prat (cd_matr, progressivo, tipo_studio, ds_istituto) "
        "VALUES (5, 1, 'D', 'LICEO'), (5, 2, 'L', 'BOLOGNA'), (6, 1, 'L', 'PISA');"
        "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, nr_telefono) "
        "VALUES ('P', 5, 7, 'LIDO 4', '0544'), ('P', 6, 8, 'LIDO 5', '0545')"_s);
    const auto portati = [&](int scelto, const QString &codice) {
        QVariantMap persona = prova.persona();
        persona[u"cd_fiscale"_s] = codice;
        const int chi = Domande::registra(
            prova.db, {.praticante = scelto, .persona = persona, .dati = prova.dati(u"2015-02-01"_s, u"IS"_s)});
        const Record suo = *prova.db.primaRiga(
            u"SELECT ds_internet, ds_legalmail, nr_tl_res2, (SELECT group_concat(tipo_studio || "
            "ds_istituto, ' ') FROM titolo_studio_rag t WHERE t.cd_matr = r.cd_matr), (SELECT "
            "group_concat(progressivo_recapito || ds_indirizzo || ' ' || nr_telefono || flg_invio_corr, ' ') "
            "FROM altri_recapiti a WHERE cd_classe = 'C' AND a.cd_matr = r.cd_matr) FROM ragioniere r WHERE cd_matr = ?"_s,
            chi);
        return QVariant(suo.valori()).toStringList().join(u' ').trimmed();
    };
    QCOMPARE(portati(0, u"RSSNNA85D52E289X"_s), QString());
    QCOMPARE(portati(5, u"RSSNNA85D52E290X"_s),
             u"anna@posta.it anna@pec.it 333 DLICEO LBOLOGNA 1LIDO 4 05440 2VIA ROMA 2 061"_s);
    QCOMPARE(portati(6, u"RSSNNA85D52E291X"_s), QString());
    QCOMPARE(portati(-5, u"RSSNNA85D52E292X"_s), u"nuova@posta.it  336"_s);
}

// Where he came from stays in his record; where he goes to, the other order is written to.
void TestVita::trasferimenti()
{
    Prova prova;
    QVariantMap dati = prova.dati(u"2015-02-01"_s, u"TR"_s);
    dati.insert(
        {{u"cd_sg_prov_collegio"_s, u"MO"_s}, {u"ds_ordine"_s, u"MODENA"_s}, {u"cd_data_dal"_s, u"2009-05-04"_s}});
    Domande::registra(prova.db, {.persona = prova.persona(), .dati = dati});
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}).cdMatr;
    QCOMPARE(prova.db.valore(u"SELECT cd_ordine || ds_ordine || dt_ordine FROM ragioniere"_s), u"MOMODENA2009-05-04"_s);

    Domande::Domanda esce{.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2020-01-01"_s, u"TR"_s)};
    QCOMPARE(prova.errore([&] { Domande::registra(prova.db, esce); }),
             u"Occorre inserire la provincia in cui si trasferisce!"_s);
    esce.dati[u"cd_sg_prov_collegio"_s] = u"FE"_s;
    Domande::registra(prova.db, esce);
    prova.db.esegui(u"UPDATE tb_domande_rag SET cd_sg_prov_collegio = NULL"_s); // it waits since before that was asked
    QVERIFY(prova.errore([&] { prova.approva(u"CA"_s, {2020, 2, 1}); }).startsWith(Domande::senzaDestinazione));
}

void TestVita::inUnaSezioneSola_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::newRow("giornalisti") << u"NEBROVA"_s;
    QTest::newRow("medici") << u"CARVENTI"_s;
}

// Who comes back in B was in A before, and in B with another number.
void TestVita::inUnaSezioneSola()
{
    QFETCH(QString, edizione);
    Prova prova(edizione);
    const int chi =
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                       {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 5}, {u"SetBis"_s, u"B"_s}, {u"nr_sezioneBis"_s, 27}});
    prova.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr, NrSezioneBis) "
                    "VALUES (?1, 'A', '-', NULL, NULL), (?1, 'B', '-', '2012-01-01', 27)"_s,
                    chi);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2020-01-01"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2020, 2, 1});
    Domande::registra(prova.db,
                      {.tipo = Tipo::Reiscrizione, .cdMatr = chi, .dati = prova.dati(u"2021-01-01"_s, u"RE"_s)});
    const int numero = *prova.approva(u"IS"_s, {2021, 2, 1}, u"B"_s).numeri.nellaSezione;
    QCOMPARE(prova.db.valore(u"SELECT \"Set\" || nr_sezione || COALESCE(SetBis, '-') || COALESCE(nr_sezioneBis, 0) || "
                             "(SELECT group_concat(Sezione) FROM Settori_Rag) FROM ragioniere"_s),
             u"B%1-0B"_s.arg(numero));
    QVERIFY(!prova.db.valore(u"SELECT Settori FROM ragioniere"_s).toString().contains(u','));
}

// The sector that she enters in section B doesn't lead her back to her old number in A.
void TestVita::tornaInAltraSezione()
{
    Prova prova(u"FALCORIN"_s);
    const int chi = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 28}});
    const QString settore = u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (?, ?, 'b')"_s;
    prova.db.esegui(settore, chi, u"A"_s);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2020-01-01"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2020, 2, 1});
    Domande::registra(prova.db,
                      {.tipo = Tipo::Reiscrizione, .cdMatr = chi, .dati = prova.dati(u"2021-01-01"_s, u"RE"_s)});
    const int numero = *prova.approva(u"IS"_s, {2021, 2, 1}, u"B"_s).numeri.nellaSezione;
    Delibere::avvisaEseguita(prova.sessione, {chi});
    QVERIFY(prova.dialogo.detti().join(u'\n').contains(u"ROSSI ANNA"));
    prova.db.esegui(settore, chi, u"B"_s);
    Sezioni::aggiorna(prova.sessione, chi);
    QCOMPARE(prova.db.valore(u"SELECT \"Set\" || nr_sezione || Settori FROM ragioniere"_s),
             u"B%1B - b ingegnere industriale iunior"_s.arg(numero));
}

// Of the journalists; their fee goes by it.
void TestVita::laCategoriaSegueLaSezione()
{
    Prova prova(u"NEBROVA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"Set"_s, u"B"_s}, {u"cd_categoria"_s, 1}}); // so the office wants it
    prova.nuova();
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}, u"B"_s).cdMatr;
    const auto categorie = [&] {
        return prova.db.valore(u"SELECT group_concat(cd_categoria) FROM ragioniere ORDER BY cd_matr"_s).toString();
    };
    QCOMPARE(categorie(), u"1,2"_s);
    const auto torna = [&](int anno, const QString &sezione) {
        const QString giorno = QString::number(anno) + u"-01-01"_s;
        Domande::registra(prova.db, {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(giorno, u"RI"_s)});
        prova.approva(u"CA"_s, {anno, 2, 1});
        Domande::registra(prova.db, {.tipo = Tipo::Reiscrizione, .cdMatr = chi, .dati = prova.dati(giorno, u"RE"_s)});
        prova.approva(u"IS"_s, {anno, 2, 2}, sezione);
    };
    torna(2020, u"A"_s);
    QCOMPARE(categorie(), u"1,1"_s);
    prova.db.esegui(u"UPDATE ragioniere SET cd_categoria = 11 WHERE cd_matr = ?"_s, chi); // a pensioner
    torna(2021, u"B"_s);
    QCOMPARE(categorie(), u"1,11"_s);

    // From the other register, on a later day.
    prova.db.esegui(u"DELETE FROM ragioniere WHERE cd_matr = ?"_s, chi);
    prova.nuova({}, true);
    const int speciale = prova.approva(u"IS"_s, {2015, 3, 10}, u"A"_s).cdMatr;
    Domande::registra(
        prova.db,
        {.tipo = Tipo::Passaggio, .elencoSpeciale = true, .cdMatr = speciale, .dati = prova.dati(u"2026-03-01"_s)});
    Delibere::decidi(prova.sessione, {.domanda = prova.ultima(u"CA"_s),
                                      .data = {2026, 3, 16},
                                      .decorrenza = {2026, 4, 1},
                                      .numeri = {.sezione = u"C"_s}});
    QCOMPARE(categorie(), u"1,1"_s);
    prova.dialogo.impostaAdesso({{2026, 4, 1}, {8, 0}});
    Scadenze::nuovoGiorno(prova.sessione);
    QCOMPARE(categorie(), u"1,3"_s);
}

void TestVita::omonimi()
{
    Prova prova;
    QVERIFY(!Domande::omonimo(prova.db, Prova::persona()));
    prova.nuova();
    QVERIFY(!Domande::omonimo(prova.db, Prova::persona())->iscritto);
    prova.approva(u"IS"_s, {2015, 3, 10});
    QVariantMap altraGrafia = Prova::persona(); // the tax code tells who it is
    altraGrafia[u"ds_cognome"_s] = u"ROSSI'"_s;
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, confermaNuovaAnagrafica(prova.dialogo, Domande::omonimo(prova.db, altraGrafia)));
    QVERIFY(prova.dialogo.detti().value(0).contains(u"è già presente in archivio"));
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    const auto trovato = Domande::omonimo(prova.db, Prova::persona());
    QVERIFY(trovato->iscritto);
    QCOMPARE(trovato->testo,
             u"Nominativo: ROSSI ANNA\nCodice Fiscale : RSSNNA85D52E289X\nLuogo di nascita: IMOLA (BO)\n"
             "Data nascita : 12/04/1985\nStato corrente: IS"_s);
    QCOMPARE(prova.errore([&] { prova.nuova(); }), giaIscritto);
    QCOMPARE(prova.errore([&] {
        Domande::registra(prova.db,
                          {.tipo = Tipo::Reiscrizione, .cdMatr = 1, .dati = prova.dati(u"2021-01-01"_s, u"RE"_s)});
    }),
             giaIscritto);
    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = 1, .dati = prova.dati(u"2021-01-01"_s)});
    prova.approva(u"IS"_s, {2021, 2, 1});
    QCOMPARE(Domande::omonimo(prova.db, Prova::persona())->testo.right(2), u"IS"_s); // no longer on the Ravi
}

void TestVita::chiEMortoNonTorna()
{
    Prova prova;
    const int verdi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = verdi, .dati = prova.dati(u"2026-03-01"_s, u"DE"_s)});
    prova.approva(u"CA"_s, {2026, 3, 10});
    QCOMPARE(prova.errore([&] {
        Domande::registra(prova.db,
                          {.tipo = Tipo::Reiscrizione, .cdMatr = verdi, .dati = prova.dati(u"2026-03-12"_s, u"RE"_s)});
    }),
             u"Il nominativo risulta deceduto!"_s);
}

// The office may have entered it before the council decided.
void TestVita::ilGiornoDellaMorte()
{
    Prova prova;
    const std::pair<QString, QString> casi[]{
        {u"fl_decesso = 'N'"_s, u"2026-03-10"_s},
        {u"fl_decesso = 'S'"_s, u"2026-03-10"_s},
        {u"fl_decesso = 'S', dt_decesso = '2025-12-20'"_s, u"2025-12-20"_s},
        {u"fl_decesso = 'N', dt_decesso = '2025-12-20'"_s, u"2026-03-10"_s}, // taken back
    };
    for (const auto &[scheda, giorno] : casi) {
        const int chi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
        prova.db.esegui(u"UPDATE ragioniere SET %1 WHERE cd_matr = ?"_s.arg(scheda), chi);
        Domande::registra(prova.db,
                          {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2026-03-01"_s, u"DE"_s)});
        prova.approva(u"CA"_s, {2026, 3, 10});
        QCOMPARE(prova.db.valore(u"SELECT fl_decesso || dt_decesso FROM ragioniere WHERE cd_matr = ?"_s, chi),
                 u'S' + giorno);
    }
}

void TestVita::dueDomandeDueNumeri()
{
    Prova prova;
    prova.nuova({{u"ds_cognome"_s, u"BIANCHI"_s}});
    const qint64 prima = prova.ultima(u"IS"_s);
    prova.nuova();
    const qint64 seconda = prova.ultima(u"IS"_s);
    // Both windows proposed 1; a proposal that nobody changed gives way.
    QCOMPARE(*Delibere::decidi(prova.sessione, {.domanda = seconda, .data = {2015, 3, 1}}).numeri.iscrizione, 1);
    QCOMPARE(*Delibere::decidi(prova.sessione, {.domanda = prima, .data = {2015, 3, 1}}).numeri.iscrizione, 2);
}

void TestVita::numeroInUso()
{
    Prova prova;
    prova.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}});
    prova.db.esegui(u"UPDATE ragioniere SET nr_collegio = 9"_s); // he had 7 before
    prova.nuova();
    for (const int numero : {7, 9}) {
        QCOMPARE(prova.errore([&] {
            Delibere::decidi(
                prova.sessione,
                {.domanda = prova.ultima(u"IS"_s), .data = {2015, 3, 1}, .numeri = {.iscrizione = numero}});
        }),
                 u"Il numero di iscrizione fornito risulta gia' presente in archivio ! "_s);
    }
    QCOMPARE(prova.diceDi(-1), u"- - -1 domanda"_s);
    // The Elenco Speciale counts on from its own highest, past those that the Ravi has given.
    prova.db.esegui(u"UPDATE ragioniere SET nr_elenco = 6 WHERE cd_matr > 0"_s);
    QCOMPARE(*Delibere::proponi(prova.sessione, 1, false, {}).iscrizione, 10);
    QCOMPARE(*Delibere::proponi(prova.sessione, 1, true, {}).iscrizione, 8);
    prova.db.esegui(u"UPDATE ragioniere SET nr_collegio = 8 WHERE cd_matr > 0"_s);
    QCOMPARE(*Delibere::proponi(prova.sessione, 1, true, {}).iscrizione, 9);

    // Architects of section B may be numbered from 10001 on, until somebody has 10000.
    for (const QString &edizione : {u"SOLVARIS"_s, u"FALCORIN"_s}) {
        RegistroProva registro(edizione);
        registro.iscritto(u"VERDI"_s, u"UGO"_s, {{u"nr_collegio"_s, 120}});
        const auto proposti = [&registro] {
            return std::pair(*Delibere::proponi(registro.sessione, 1, false, u"A"_s).iscrizione,
                             *Delibere::proponi(registro.sessione, 1, false, u"B"_s).iscrizione);
        };
        QCOMPARE(proposti(), std::pair(121, 121));
        registro.iscritto(u"NERI"_s, u"EVA"_s, {{u"nr_collegio"_s, 10001}});
        QCOMPARE(proposti(), std::pair(edizione == u"SOLVARIS" ? 121 : 10002, 10002));
        registro.iscritto(u"BINI"_s, u"IDA"_s, {{u"nr_collegio"_s, 10000}});
        QCOMPARE(proposti(), std::pair(10002, 10002));
    }
}

void TestVita::domandaGiaDeliberata()
{
    Prova prova;
    prova.nuova();
    prova.approva(u"IS"_s, {2015, 3, 10});
    QCOMPARE(prova.errore([&] { prova.approva(u"IS"_s, {2015, 3, 10}); }), u"La domanda è già stata deliberata!"_s);
    QCOMPARE(prova.errore([&] { Domande::elimina(prova.sessione, prova.ultima(u"IS"_s)); }),
             u"La domanda è già stata deliberata!"_s);
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM status_ragioniere"_s), 1);
}

void TestVita::nienteAMeta()
{
    Prova prova;
    prova.nuova();
    // The last write of a registration fails.
    prova.db.esegui(u"CREATE TRIGGER guasto BEFORE UPDATE OF cd_stato_attuale ON ragioniere "
                    "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QVERIFY(!prova.errore([&] { prova.approva(u"IS"_s, {2015, 3, 10}); }).isEmpty());
    QCOMPARE(prova.diceDi(-1), u"- - -1 domanda"_s);
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM status_ragioniere"_s), 0);
    QCOMPARE(prova.db.valore(u"SELECT st_istruttoria FROM tb_domande_rag"_s), u"DP"_s);
}

void TestVita::respinta()
{
    Prova prova(u"DORVALIS"_s);
    prova.nuova();
    const qint64 domanda = prova.ultima(u"IS"_s);
    const auto decidi = [&](Delibere::Esito esito) {
        Delibere::decidi(prova.sessione, {.domanda = domanda, .esito = esito, .data = {2015, 3, 1}});
        return prova.db.valore(u"SELECT st_istruttoria FROM tb_domande_rag"_s).toString() + u", "_s + prova.diceDi(-1);
    };
    QCOMPARE(decidi(Delibere::Esito::AltriOstativi), u"O2, - - -1 domanda"_s);
    QCOMPARE(decidi(Delibere::Esito::Respinta), u"DR, - - -1"_s);
}

void TestVita::autocertificazione()
{
    Prova prova;
    prova.db.eseguiTutti(u"INSERT INTO istituti (istituto) VALUES ('ITIS');"
                         "INSERT OR REPLACE INTO tribunale VALUES (1, 'Bologna', 0)"_s);
    QVariantMap dati = prova.dati(u"2015-02-01"_s, u"IS"_s);
    dati.insert({{u"cd_allegato8"_s, true}, {u"cd_allegato1"_s, true}, {u"cd_allegato3"_s, true}});
    QCOMPARE(prova.errore([&] { Domande::controllaIstituto({.dati = dati}); }),
             u"Specificare l'istituto dove si ha conseguito il titolo di studio !"_s);
    dati[u"titolo_studio"_s] = u"ITIS"_s;
    Domande::registra(prova.db, {.persona = Prova::persona(), .dati = dati});
    prova.approva(u"IS"_s, {2015, 3, 10});
    QCOMPARE(
        prova.db.valore(u"SELECT cd_matr || ' ' || allegato_0 || allegato_1 || allegato_2 || allegato_3 || allegato_4 "
                        "|| titolo_studio || tribunale || notifiche_inviate FROM allegati_albo"_s),
        u"1 11100ITISBologna0"_s);
}

void TestVita::eliminaDomanda()
{
    Prova prova;
    prova.nuova();
    prova.db.eseguiTutti(u"INSERT INTO prot_registrazione (anno, mese, id_prot, tipo, tipo_corrispondente, "
                         "id_corrispondente) VALUES (2026, 0, 1, 'IN', 'A', -1)"_s);
    QVERIFY(
        prova.errore([&] { Domande::elimina(prova.sessione, prova.ultima(u"IS"_s)); })
            .startsWith(u"Ci sono dei Protocolli inseriti per questa anagrafica. Cancellazione annullata!\n\n1/2026"));
    prova.db.eseguiTutti(u"DELETE FROM prot_registrazione; INSERT INTO prot_interno (anno, mese, id_prot, "
                         "tipo_corrispondente, id_corrispondente) VALUES (2026, 0, 1, 'A', -1)"_s);
    QVERIFY(prova.errore([&] { Domande::elimina(prova.sessione, prova.ultima(u"IS"_s)); })
                .startsWith(u"Ci sono dei Protocolli (Interno) inseriti"));
    prova.db.esegui(u"DELETE FROM prot_interno"_s);
    // All that is his goes along, and nothing of the trainee with the same key.
    const QString carta = prova.sessione.cartelle.stampe() + u"carta.pdf"_s;
    scriviFile(carta, "%PDF");
    for (const QString &classe : {u"C"_s, u"P"_s}) {
        Archivio::NuovoDocumento(prova.sessione,
                                 {{u"cd_matr"_s, -1},
                                  {u"cd_classe"_s, classe},
                                  {u"cd_proc"_s, u"SC"_s},
                                  {u"ds_documento"_s, u"Carta d'identità"_s},
                                  {u"dt_documento"_s, QDate(2015, 2, 1)}},
                                 carta, true);
        prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito) VALUES (?, -1, 1)"_s,
                        classe);
    }
    prova.db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo) VALUES (-1, 1)"_s);
    Domande::elimina(prova.sessione, prova.ultima(u"IS"_s));
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM ragioniere"_s), 0);
    QCOMPARE(
        prova.db.valore(u"SELECT (SELECT group_concat(cd_classe) FROM documenti) || (SELECT group_concat(cd_classe) "
                        "FROM altri_recapiti) || (SELECT count(*) FROM titolo_studio_rag)"_s),
        u"PP0"_s);
    QCOMPARE(QDir(prova.sessione.cartelle.padre() + u"Documenti"_s).entryList(QDir::Files).size(), 1);

    const int membro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = membro, .dati = prova.dati(u"2019-01-01"_s)});
    Domande::elimina(prova.sessione, prova.ultima(u"CA"_s));
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM tb_domande_rag"_s), 0);
    QCOMPARE(prova.diceDi(membro), u"IS - 101"_s);
}

void TestVita::eliminaEventi()
{
    Prova prova;
    const int membro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    const auto ultimo = [&](const QString &motivo) {
        return *prova.db.primaRiga(u"SELECT MAX(rowid) AS riga, * FROM status_ragioniere WHERE cd_mot_evento = ?"_s,
                                   motivo);
    };
    const auto elimina = [&](const QString &motivo) {
        return prova.errore([&] { Eventi::eliminaUltimo(prova.sessione, ultimo(motivo)); });
    };
    QCOMPARE(elimina(u"IS"_s), u"La prima iscrizione non può essere eliminata!"_s);
    prova.sospendi(membro, false, u"2018-01-01"_s);
    QCOMPARE(elimina(u"IS"_s), u"Si può eliminare soltanto l'ultimo evento!"_s);
    QVERIFY(elimina(u"SO"_s).startsWith(u"Le sospensioni"));
    prova.sospendi(membro, true, u"2018-02-01"_s);
    QCOMPARE(prova.errore([&] { Sospensioni::elimina(prova.sessione, ultimo(u"SO"_s)); }),
             u"Occorre prima eliminare la revoca della sospensione!"_s);
    Sospensioni::elimina(prova.sessione, ultimo(u"RS"_s));
    QCOMPARE(prova.diceDi(membro), u"SO - 101"_s);
    Sospensioni::elimina(prova.sessione, ultimo(u"SO"_s));

    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = membro, .dati = prova.dati(u"2019-01-01"_s)});
    prova.approva(u"CA"_s, {2019, 2, 1});
    QCOMPARE(prova.diceDi(membro), u"CA IS 1"_s);
    QCOMPARE(elimina(u"TE"_s), QString());
    QCOMPARE(prova.diceDi(membro), u"IS - 101"_s);
    QCOMPARE(prova.db.valore(u"SELECT count(*) FROM tb_domande_rag"_s), 0);
    QVERIFY(prova.db.valore(u"SELECT nr_elenco FROM ragioniere"_s).isNull());
}

// An old suspension that was never recorded is none of the one in course; a new one takes its place.
void TestVita::sospensioniInsieme()
{
    Prova prova;
    const int membro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.sospendi(membro, false, u"2018-01-01"_s);
    prova.sospendi(membro, false, u"2012-01-01"_s, u"2012-06-30"_s);
    prova.sospendi(membro, false, u"2019-01-01"_s);
    QCOMPARE(
        prova.db.valore(u"SELECT group_concat(nr_sospensione) FROM status_ragioniere WHERE cd_mot_evento = 'SO'"_s),
        u"1,2,1"_s);
    QCOMPARE(prova.diceDi(membro), u"SO - 101"_s);
}

// He was cancelled while suspended; ending the suspension must not register him again.
void TestVita::sospensioneDiUnCancellato()
{
    Prova prova;
    const int membro = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.sospendi(membro, false, u"2018-01-01"_s);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = membro, .dati = prova.dati(u"2019-01-01"_s, u"RA"_s)});
    prova.approva(u"CA"_s, {2019, 2, 1});
    for (const bool revoca : {true, false})
        QCOMPARE(prova.errore([&] { prova.sospendi(membro, revoca, u"2020-01-01"_s); }), Domande::nonIscritto);
    QCOMPARE(prova.diceDi(membro), u"CA - 101"_s);
}

void TestVita::notifiche()
{
    Prova prova(u"DORVALIS"_s);
    prova.nuova();
    const auto offerte = [&](int chi) {
        const Condizione elenco = Notifiche::elenco(Notifiche::leggi(prova.db, u"C"_s, 0, chi));
        QStringList modelli;
        for (const Riga &riga : prova.db.righe(elenco.testo, elenco.valori))
            modelli << riga.testo(1).chopped(4);
        return modelli.join(u' ');
    };
    const auto notifica = [&](int chi) {
        Notifiche::segna(prova.db, Notifiche::leggi(prova.db, u"C"_s, 0, chi), u"N1"_s);
        return prova.db.valore(u"SELECT st_istruttoria || nr_prot_notifica FROM tb_domande_rag"_s);
    };
    const auto inStato = [&](const QString &stato) {
        prova.db.esegui(u"UPDATE tb_domande_rag SET st_istruttoria = ?"_s, stato);
        return offerte(-1);
    };
    QCOMPARE(inStato(u"O1"_s), u"mod06 mod07 mod01 mod02 mod03 mod04 mod14 mod16 notrig"_s);
    QCOMPARE(inStato(u"DR"_s), u"mod08 mod09 mod10 mod11 notrig mod02 mod03 mod04 mod14 mod16"_s);
    QCOMPARE(inStato(u"DP"_s), u"mod01 mod02 mod03 mod04 mod14 mod16 notrig"_s);
    QCOMPARE(notifica(-1), u"DPN1"_s); // and still waits for its decision
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}, u"A"_s).cdMatr;
    const QString accolto = u"notis mod02 mod03 mod04 mod14 mod15 mod16 notrig"_s;
    QCOMPARE(offerte(chi), accolto);
    QCOMPARE(notifica(chi), u"NSN1"_s);
    QCOMPARE(offerte(chi), accolto);
    prova.db.esegui(u"UPDATE tb_domande_rag SET cd_mot_evento = 'TR'"_s);
    QCOMPARE(offerte(chi), u"mod05 "_s + accolto);
    prova.db.esegui(u"INSERT INTO tb_notifiche (Progressivo, ds_notifica, cd_rep_nome, cd_tipo, cd_stato, cd_statomot) "
                    "SELECT 200, ds_notifica, cd_rep_nome, cd_tipo, cd_stato, 'IS' FROM tb_notifiche "
                    "WHERE cd_rep_nome = 'mod02.doc'"_s);
    QCOMPARE(offerte(chi).count(u"mod02"), 1);
}

// Today is 16/03/2026.
void TestVita::scadenze()
{
    Prova prova;
    const int sospeso = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int rientrato = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    const int lontano = prova.iscritto(u"NERI"_s, u"IDA"_s);
    prova.sospendi(sospeso, false, u"2026-03-16"_s, u"2026-12-31"_s);
    prova.sospendi(rientrato, false, u"2026-01-01"_s, u"2026-03-15"_s);
    prova.sospendi(lontano, false, u"2026-01-01"_s, u"2026-03-16"_s);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(fl_web) FROM ragioniere"_s), u"1,1,1"_s);
    prova.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s); // published since
    QCOMPARE(Scadenze::nuovoGiorno(prova.sessione),
             (QStringList{u"Inizio sospensione: ROSSI ANNA (101)"_s, u"Fine sospensione: BIANCHI UGO (102)"_s}));
    QCOMPARE(prova.db.valore(u"SELECT group_concat(fl_web) FROM ragioniere"_s), u"1,1,0"_s);
    QCOMPARE(Scadenze::nuovoGiorno(prova.sessione), QStringList()); // another workstation, later in the day

    // On Monday it makes up for the days on which nobody was there.
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = sospeso, .dati = prova.dati(u"2026-03-01"_s, u"RI"_s)});
    Delibere::decidi(prova.sessione,
                     {.domanda = prova.ultima(u"CA"_s), .data = {2026, 3, 16}, .decorrenza = {2026, 3, 19}});
    QCOMPARE(prova.diceDi(sospeso), u"SO - 101"_s);
    prova.dialogo.impostaAdesso({{2026, 3, 23}, {8, 0}});
    QCOMPARE(
        Scadenze::nuovoGiorno(prova.sessione),
        (QStringList{u"ROSSI ANNA: Sospeso (SO) -> Cancellato (RI)"_s, u"NERI IDA: Sospeso (SO) -> Iscritto (RS)"_s,
                     u"Fine sospensione: NERI IDA (103)"_s, u"Cancellazione: ROSSI ANNA (101)"_s}));
    QCOMPARE(prova.diceDi(sospeso), u"CA - 101"_s);

    prova.dialogo.impostaAdesso({{2027, 1, 1}, {8, 0}}); // when his suspension would have ended
    QCOMPARE(Scadenze::nuovoGiorno(prova.sessione), QStringList());
}

// The online service shows something for a time, and nobody saves anything when that ends.
void TestVita::finisceAncheInLinea()
{
    Prova prova;
    prova.impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 4);
    const int punito = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int sospeso = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    prova.iscritto(u"NERI"_s, u"IDA"_s);
    prova.sospendi(sospeso, false, u"2023-03-18"_s, u"2023-06-30"_s);
    prova.db.esegui(u"INSERT INTO disciplinare (cd_matr, tipo_provvedimento, dt_istruttoria, dt_chiusura, dt_fine_pub) "
                    "VALUES (?, 3, '2025-01-10', '2025-01-10', '2026-03-18')"_s,
                    punito);
    prova.db.eseguiTutti(u"INSERT INTO associati (cd_gruppo) VALUES (1), (2);"
                         "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, dt_cessazione) "
                         "VALUES (1, 'C', 1, '2026-03-19'), (2, 'C', 1, '2026-03-20')"_s);
    const auto segnatiIl = [&](int giorno) {
        prova.db.eseguiTutti(u"UPDATE ragioniere SET fl_web = 0; UPDATE associati SET fl_web = 0"_s);
        prova.dialogo.impostaAdesso({{2026, 3, giorno}, {8, 0}});
        Scadenze::nuovoGiorno(prova.sessione);
        return prova.db
            .valore(u"SELECT group_concat(chi) FROM (SELECT ds_cognome AS chi FROM ragioniere WHERE fl_web UNION ALL "
                    "SELECT cd_gruppo FROM associati WHERE fl_web)"_s)
            .toString();
    };
    QCOMPARE(segnatiIl(16), QString());
    QCOMPARE(segnatiIl(18), QString());
    QCOMPARE(segnatiIl(19), u"ROSSI,BIANCHI,1"_s);
}

void TestVita::orologioSbagliato()
{
    Prova prova;
    const QDateTime adesso = QDateTime::currentDateTime();
    const auto sbagliato = [&](const QDateTime &postazione) {
        return prova.errore([&] { Scadenze::oggiAncheSulServer(prova.db, postazione); })
            .startsWith(u"L'orologio di questa postazione segna ");
    };
    QVERIFY(!sbagliato(adesso));
    QVERIFY(sbagliato(adesso.addDays(1)));
    QVERIFY(sbagliato(adesso.addYears(-10)));

    // The computer whose clock has gone back is alone, so no other clock tells.
    prova.impostazioni.imposta(Impostazioni::UltimoGiorno, prova.dialogo.oggi().addDays(1));
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(prova.errore([&] { svolgiNuovoGiorno(prova.sessione); }),
             u"Correggere l'orologio del computer e riavviare il programma!"_s);
    prova.dialogo.rispondi(Risposta::Si);
    svolgiNuovoGiorno(prova.sessione);
    QCOMPARE(prova.impostazioni(Impostazioni::UltimoGiorno), prova.dialogo.oggi());
}

// Today is 16/03/2026.
void TestVita::caricheNelTempo()
{
    Prova prova;
    const int rossi = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int verdi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    const QString presidente =
        prova.db.valore(u"SELECT cd_tip_evento FROM tb_cariche WHERE ds_tip_evento = 'Presidente'"_s).toString();
    const auto firma = [&](QDate oggi) {
        prova.dialogo.impostaAdesso(oggi.startOfDay());
        Scadenze::nuovoGiorno(prova.sessione);
        return prova.db
            .valore(u"SELECT COALESCE(ds_cognome_pres, '-') || ' ' || (SELECT group_concat(COALESCE(Carica, '-')) "
                    "FROM ragioniere) FROM collegio_provinciale"_s)
            .toString();
    };
    Cariche::assegna(prova.sessione, rossi, presidente, {2026, 1, 1}, {2026, 3, 31});
    Cariche::assegna(prova.sessione, verdi, presidente, {2026, 4, 10}, {});
    QCOMPARE(firma({2026, 3, 31}), u"ROSSI PR,-"_s);
    QCOMPARE(firma({2026, 4, 1}), u"ROSSI -,-"_s); // until there is a successor
    QCOMPARE(firma({2026, 4, 12}), u"VERDI -,PR"_s);
    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = verdi, .dati = prova.dati(u"2026-03-01"_s)});
    prova.approva(u"IS"_s, {2026, 4, 12}); // on the other register he stays in office

    // Chosen by hand in the college's record, he stays.
    prova.db.esegui(u"UPDATE collegio_provinciale SET cd_matr_pres = ?, ds_cognome_pres = 'ROSSI'"_s, rossi);
    QCOMPARE(firma({2026, 4, 13}), u"ROSSI -,PR"_s);

    Domande::registra(prova.db, {.tipo = Tipo::Cancellazione,
                                 .elencoSpeciale = true,
                                 .cdMatr = verdi,
                                 .dati = prova.dati(u"2026-03-01"_s, u"DE"_s)});
    prova.approva(u"CA"_s, {2026, 4, 13});
    QCOMPARE(firma({2026, 4, 14}), u"ROSSI -,-"_s);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = rossi, .dati = prova.dati(u"2026-04-14"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2026, 4, 15});
    QCOMPARE(firma({2026, 4, 16}), u"- -,-"_s);
}

// An office that has not lived through a new day with this program yet.
void TestVita::successoreMaiSubentrato()
{
    Prova prova;
    const int rossi = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int verdi = prova.iscritto(u"VERDI"_s, u"UGO"_s);
    const auto carica = [&](const QString &nome) {
        return prova.db.valore(u"SELECT cd_tip_evento FROM tb_cariche WHERE ds_tip_evento = ?"_s, nome).toString();
    };
    prova.dialogo.impostaAdesso({{2025, 1, 1}, {8, 0}});
    Cariche::assegna(prova.sessione, rossi, carica(u"Presidente"_s), {2022, 1, 1}, {2025, 12, 31});
    Cariche::assegna(prova.sessione, rossi, carica(u"Segretario"_s), {2022, 1, 1}, {2025, 12, 31});
    Cariche::assegna(prova.sessione, verdi, carica(u"Presidente"_s), {2026, 1, 1}, {});
    prova.dialogo.impostaAdesso({{2026, 3, 16}, {8, 0}});
    const auto firmano = [&] {
        return prova.db
            .valore(u"SELECT ds_cognome_pres || ' ' || COALESCE(seg_cognome, '-') FROM collegio_provinciale"_s)
            .toString();
    };
    Scadenze::nuovoGiorno(prova.sessione);
    QCOMPARE(firmano(), u"VERDI ROSSI"_s); // without a successor nobody is taken away unasked
    prova.impostazioni.imposta(Impostazioni::UltimoGiorno, QDate());
    prova.dialogo.rispondi(Risposta::No);
    svolgiNuovoGiorno(prova.sessione);
    QCOMPARE(firmano(), u"VERDI -"_s);
}

// A suspension that has run out since the last night.
void TestVita::senzaNessunoAlBanco()
{
    Prova prova;
    const int chi = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const QDate ieri = QDate::currentDate().addDays(-1);
    prova.dialogo.impostaAdesso(ieri.startOfDay());
    prova.sospendi(chi, false, u"2020-01-01"_s, ieri.toString(Qt::ISODate));
    QCOMPARE(prova.diceDi(chi), u"SO - 101"_s);

    prova.impostazioni.ScriviByNome(u"AggiornamentiAutomatici"_s, u"1"_s);
    DialogoAutomatico notte(prova.sessione.cartelle.database + u"log.txt"_s);
    const Sessione sessione{.db = prova.db,
                            .schema = RegistroProva::schema(),
                            .edizione = prova.sessione.edizione,
                            .impostazioni = prova.impostazioni,
                            .dialogo = notte,
                            .automatico = true};
    eseguiAggiornamentiAutomatici(sessione, notte);
    QCOMPARE(prova.diceDi(chi), u"IS - 101"_s);
    QVERIFY(notte.registro().contains(u"ROSSI ANNA: Sospeso (SO) -> Iscritto (RS)"));
    QVERIFY(notte.registro().contains(u"Fine sospensione: ROSSI ANNA (101)"));
}

void TestVita::delibereSenzaEffetto()
{
    Prova prova;
    prova.nuova();
    const auto rifiuto = [&](const QString &tipo, QDate giorno) {
        return prova.errore([&] { prova.approva(tipo, giorno); });
    };
    QCOMPARE(rifiuto(u"IS"_s, {1985, 4, 11}), u"La data è precedente alla data di nascita!"_s);
    const QDate iscrizione(2015, 3, 10);
    const QString tardi = Eventi::senzaEffetto(iscrizione);
    const int chi = prova.approva(u"IS"_s, iscrizione).cdMatr;
    QCOMPARE(prova.errore([&] { prova.sospendi(chi, false, u"2015-03-09"_s); }), tardi);

    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = chi, .dati = prova.dati(u"2015-01-01"_s)});
    QCOMPARE(rifiuto(u"CA"_s, iscrizione), tardi); // she would be on both registers
    Domande::elimina(prova.sessione, prova.ultima(u"CA"_s));

    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2015-01-01"_s, u"RI"_s)});
    QCOMPARE(rifiuto(u"CA"_s, iscrizione.addDays(-1)), tardi);
    const Delibere::Delibera retrodatata{
        .domanda = prova.ultima(u"CA"_s), .data = iscrizione.addDays(-1), .decorrenza = iscrizione.addYears(1)};
    QCOMPARE(prova.errore([&] { Delibere::decidi(prova.sessione, retrodatata); }), tardi);
    QCOMPARE(prova.diceDi(chi), u"IS - 1 domanda"_s);
    QCOMPARE(rifiuto(u"CA"_s, iscrizione), QString());

    Domande::registra(prova.db,
                      {.tipo = Tipo::Reiscrizione, .cdMatr = chi, .dati = prova.dati(u"2015-01-01"_s, u"RE"_s)});
    QCOMPARE(rifiuto(u"IS"_s, iscrizione), tardi);
    QCOMPARE(prova.diceDi(chi), u"CA - 1 domanda"_s);
    Domande::elimina(prova.sessione, prova.ultima(u"IS"_s));

    Domande::registra(prova.db, {.tipo = Tipo::Reiscrizione,
                                 .elencoSpeciale = true,
                                 .cdMatr = chi,
                                 .dati = prova.dati(u"2015-01-01"_s, u"RE"_s)});
    QCOMPARE(rifiuto(u"IS"_s, iscrizione.addDays(-1)), tardi); // she would be on both registers until then
    QCOMPARE(rifiuto(u"IS"_s, iscrizione), QString());
}

// Today is 16/03/2026.
void TestVita::passaggioDecisoInAnticipo()
{
    Prova prova;
    prova.nuova();
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}).cdMatr;
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2026-02-01"_s, u"RI"_s)});
    Domande::registra(prova.db, {.tipo = Tipo::Passaggio, .cdMatr = chi, .dati = prova.dati(u"2026-03-01"_s)});
    Delibere::decidi(prova.sessione,
                     {.domanda = prova.ultima(u"CA"_s), .data = {2026, 3, 16}, .decorrenza = {2026, 4, 1}});
    const auto posizione = [&](QDate giorno) {
        prova.dialogo.impostaAdesso(giorno.startOfDay());
        Scadenze::nuovoGiorno(prova.sessione);
        // The last is the number of the application that still waits.
        return prova.diceDi(chi)
               + prova.db
                     .valore(u"SELECT ' ' || COALESCE(dt_iscrizione_elenco, '-') || ' ' || d.nr_collegio "
                             "FROM ragioniere JOIN tb_domande_rag d USING (cd_matr) WHERE st_istruttoria = 'DP'"_s)
                     .toString();
    };
    QCOMPARE(posizione({2026, 3, 31}), u"IS - 1 domanda - 1"_s);
    QCOMPARE(posizione({2026, 4, 3}), u"CA IS 2 domanda 2026-04-01 2"_s);
}

// Whoever leaves a register on a later day can't leave it again after that: it would change nothing, or enter him
// twice.
void TestVita::uscitaGiaDecisa()
{
    Prova prova;
    prova.nuova();
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}).cdMatr;
    const auto decidi = [&](Tipo tipo, QDate decorrenza) {
        Domande::registra(prova.db, {.tipo = tipo,
                                     .cdMatr = chi,
                                     .dati = prova.dati(u"2026-03-01"_s, tipo == Tipo::Passaggio ? u""_s : u"RI"_s)});
        return prova.errore([&] {
            Delibere::decidi(prova.sessione,
                             {.domanda = prova.ultima(u"CA"_s), .data = {2026, 3, 16}, .decorrenza = decorrenza});
        });
    };
    QCOMPARE(decidi(Tipo::Passaggio, {2026, 4, 1}), QString());
    const QString uscito = u"Il nominativo non è più iscritto nel registro dal 01/04/2026!"_s;
    QCOMPARE(decidi(Tipo::Cancellazione, {2026, 5, 1}), uscito);
    QCOMPARE(decidi(Tipo::Passaggio, {2026, 5, 1}), uscito);
}

void TestVita::laFotoSegueLaDelibera()
{
    Prova prova;
    const QString sua = prova.sessione.cartelle.tesserini() + u"C-1.jpg"_s;
    for (const int chiave : {-1, 1}) // of members whom a restored register has lost
        scriviFile(prova.sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(chiave), "di un altro");
    prova.nuova();
    QVERIFY(!QFileInfo::exists(sua));
    scriviFile(sua, "sua");
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}).cdMatr;
    QCOMPARE(leggiFile(Foto::percorso(prova.sessione, u"C", chi)), "sua");
    QCOMPARE(QDir(prova.sessione.cartelle.scan() + u"SenzaProtocollo"_s).entryList({u"Foto_*"_s}).size(), 2);
    QCOMPARE(Foto::percorso(prova.sessione, u"C", prova.nuova({{u"ds_cognome"_s, u"BIANCHI"_s}})), QString());
    QCOMPARE(prova.db.valore(u"SELECT fl_web FROM ragioniere WHERE cd_matr = ?"_s, chi), 1);
}

void TestVita::ogniDeliberaHaLaSuaNotifica()
{
    Prova prova;
    const auto offerte = [&](int chi) {
        const Condizione elenco = Notifiche::elenco(Notifiche::leggi(prova.db, u"C"_s, 0, chi));
        QStringList modelli;
        for (const Riga &riga : prova.db.righe(elenco.testo, elenco.valori))
            modelli << riga.testo(1);
        return modelli.join(u' ');
    };
    QCOMPARE(offerte(prova.nuova()), QString()); // not decided yet
    const int chi = prova.approva(u"IS"_s, {2015, 3, 10}).cdMatr;
    QCOMPARE(offerte(chi), u"notis.doc"_s);
    Notifiche::segna(prova.db, Notifiche::leggi(prova.db, u"C"_s, 0, chi), u"N1"_s);
    QCOMPARE(offerte(chi), u"notis.doc"_s); // it can be printed again
    prova.sospendi(chi, false, u"2018-01-01"_s);
    QCOMPARE(offerte(chi), u"notso.doc"_s);
    prova.sospendi(chi, true, u"2018-02-01"_s);
    QCOMPARE(offerte(chi), u"notrs.doc"_s);
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = chi, .dati = prova.dati(u"2019-01-01"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2019, 2, 1});
    QCOMPARE(offerte(chi), u"notca.doc"_s);
    prova.db.esegui(u"UPDATE ragioniere SET fl_decesso = 'S' WHERE cd_matr = ?"_s, chi);
    QCOMPARE(offerte(chi), u"notcade.doc"_s); // his heirs'

    const Prova dorvalis(u"DORVALIS"_s);
    for (const Record &riga :
         dorvalis.sessione.db.tutte(u"SELECT cd_rep_nome FROM tb_notifiche WHERE cd_tipo <> 'PR'"_s))
        ModelliLettera::trova(dorvalis.sessione, riga.testo(0)); // throws when it is missing
}

// Registers that come from before give the number of who has left to somebody else. Whatever happens to one of them
// leaves the other, his applications and his trainee as they were.
void TestVita::dueConUnNumero()
{
    Prova prova;
    const int vecchio = prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"nr_collegio"_s, 7}});
    Domande::registra(prova.db,
                      {.tipo = Tipo::Cancellazione, .cdMatr = vecchio, .dati = prova.dati(u"2012-01-01"_s, u"RI"_s)});
    prova.approva(u"CA"_s, {2012, 2, 1});
    const int nuovo = prova.iscritto(u"NERI"_s, u"IDA"_s, {{u"nr_collegio"_s, 7}});
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, cd_classe_prof, cd_matr_prof, cd_nr_collegio) "
                    "VALUES (1, 'ALLIEVO', 'C', ?, 7), (2, 'ALLIEVA', 'C', ?, 7)"_s,
                    vecchio, nuovo);

    const auto tutto = [&](int chi) {
        QVariantList suo;
        for (const QString &tabella :
             {u"ragioniere"_s, u"stato_attuale"_s, u"status_ragioniere"_s, u"tb_domande_rag"_s, u"praticante"_s}) {
            const QString chiave = tabella == u"praticante" ? u"cd_matr_prof"_s : u"cd_matr"_s;
            for (const Record &riga : prova.db.tutte(u"SELECT * FROM %1 WHERE %2 = ?"_s.arg(tabella, chiave), chi))
                suo << riga.valori();
        }
        return suo;
    };
    const auto soloA = [&](int chi, const std::function<void()> &atto) {
        const int altro = chi == vecchio ? nuovo : vecchio;
        const QVariantList prima = tutto(altro);
        const QVariantList sue = tutto(chi);
        atto();
        return tutto(altro) == prima && tutto(chi) != sue;
    };
    const auto presenta = [&](int chi, Tipo tipo, const QString &motivo, bool elenco = false) {
        return soloA(chi, [&] {
            Domande::registra(
                prova.db,
                {.tipo = tipo, .elencoSpeciale = elenco, .cdMatr = chi, .dati = prova.dati(u"2020-01-01"_s, motivo)});
        });
    };
    const auto approva = [&](int chi, const QString &tipo, QDate giorno) {
        return soloA(chi, [&] { prova.approva(tipo, giorno); });
    };
    const auto notifica = [&](int chi) {
        return soloA(chi, [&] { Notifiche::segna(prova.db, Notifiche::leggi(prova.db, u"C"_s, 0, chi), u"N1"_s); });
    };
    const auto eliminaUltimo = [&](int chi) {
        const Condizione storico = Eventi::storico(chi);
        const Record ultimo = *prova.db.primaRiga(storico.testo, storico.valori);
        return soloA(chi, [&] { Eventi::eliminaUltimo(prova.sessione, ultimo); });
    };

    QVERIFY(soloA(nuovo, [&] { prova.sospendi(nuovo, false, u"2018-01-01"_s); }));
    QCOMPARE(prova.diceDi(vecchio), u"CA - 7"_s);
    QVERIFY(soloA(nuovo, [&] { prova.sospendi(nuovo, true, u"2018-02-01"_s); }));
    QVERIFY(notifica(vecchio) && notifica(nuovo));

    QVERIFY(presenta(nuovo, Tipo::Cancellazione, u"DE"_s));
    const Condizione elenco = Domande::elenco({.operazione = u"SN"_s}, prova.sessione.edizione);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(nome, ', ') FROM (%1)"_s.arg(elenco.testo), elenco.valori),
             u"BIANCHI UGO, NERI IDA, NERI IDA, NERI IDA"_s);
    QVERIFY(presenta(vecchio, Tipo::Reiscrizione, u"RE"_s));
    QVERIFY(approva(nuovo, u"CA"_s, {2020, 2, 1}));
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_matr) FROM ragioniere WHERE fl_decesso = 'S'"_s),
             QString::number(nuovo));
    QVERIFY(soloA(vecchio, [&] { Domande::elimina(prova.sessione, prova.ultima(u"IS"_s)); }));
    QVERIFY(eliminaUltimo(nuovo));
    QCOMPARE(prova.diceDi(nuovo), u"IS - 7"_s);

    // A new number reaches his trainee; the notice of a decision under the old one can still be printed.
    QVERIFY(presenta(nuovo, Tipo::Passaggio, {}));
    QVERIFY(approva(nuovo, u"IS"_s, {2021, 2, 1}));
    QVERIFY(presenta(vecchio, Tipo::Reiscrizione, u"RE"_s));
    QVERIFY(approva(vecchio, u"IS"_s, {2021, 3, 1}));
    QCOMPARE(prova.diceDi(vecchio), u"IS - 8"_s);
    QCOMPARE(prova.db.valore(u"SELECT group_concat(cd_nr_collegio || ds_cognome_prof) FROM praticante"_s),
             u"8BIANCHI,1NERI"_s);
    QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM (%1)"_s.arg(elenco.testo), elenco.valori), 5);

    // An application of which an update could not tell whose it is can be filed again.
    const Domanda domanda{.tipo = Tipo::Cancellazione, .cdMatr = vecchio, .dati = prova.dati(u"2022-01-01"_s, u"RI"_s)};
    Domande::registra(prova.db, domanda);
    prova.db.esegui(u"UPDATE tb_domande_rag SET cd_matr = NULL WHERE nr_protocollo = ?"_s,
                    domanda.dati[u"nr_protocollo"_s]);
    QCOMPARE(Domande::registra(prova.db, domanda), vecchio);
}

PROVA(TestVita)
#include "test_member_life.moc"
