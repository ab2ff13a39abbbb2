#include "exchange/exports/national_sheets.h"
#include "exchange/trainee_unload/groups.h"
#include "exchange/unload/members/groups.h"
#include "fees/accounts.h"
#include "fees/collections/reports/report_sources.h"
#include "fees/files/orders/corit_file.h"
#include "fees/files/orders/mav_debtors.h"
#include "fees/files/roll/cnc_export.h"
#include "fees/reminders/reminder_letter.h"
#include "letters/multiple/merge.h"
#include "letters/multiple/search.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/direct_print.h"
#include "platform/sheets/sheet_reader.h"
#include "prints/data/defaulters.h"
#include "protocol/directory/people_sql.h"
#include "registers/lists/selection.h"
#include "registers/other/external/external_persons.h"
#include "registers/other/groups/members.h"

// Everybody who writes to a person is asked where he gets his post.
class TestPosta : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanupTestCase() { m_prova.reset(); }
    void tuttiSannoDoveScrivere_data();
    void tuttiSannoDoveScrivere();

private:
    std::optional<RegistroConti> m_prova; // in each class somebody has the key 1
};

namespace {

// Finds the street in what is written for that person.
using Lettore = std::function<QString(RegistroConti &)>;

QString prima(Database &db, const QString &colonna, const QString &da)
{
    return db.valore(u"SELECT %1 FROM %2"_s.arg(colonna, da)).toString();
}

Lettore scarico(const Scarico::Dati &dati, const QString &colonna, const QString &da)
{
    const auto dato = std::ranges::find(dati, colonna, &Scarico::Dato::nome);
    return [valore = dato->valore, da](RegistroConti &prova) { return prima(prova.db, valore, da); };
}

void prenota(RegistroConti &prova, const QString &classe)
{
    prova.db.esegui(u"DELETE FROM etichette_prenotate"_s);
    Etichette::PrenotaDaElenco(prova.sessione, classe, {.chiavi = {1}, .associati = RichiestaEtichette::SoloStudi},
                               u"R"_s);
}

Lettore etichette(const QString &classe)
{
    return [classe](RegistroConti &prova) {
        prenota(prova, classe);
        return Etichette::indirizzi(prova.sessione, Etichette::ogniTipo, Etichette::Numeri::Senza).at(0).via;
    };
}

Lettore distinta(const QString &classe)
{
    return [classe](RegistroConti &prova) {
        prenota(prova, classe);
        Etichette::distinta(prova.sessione);
        return prima(prova.db, u"via"_s, u"qDistinta"_s);
    };
}

Lettore lettera(const QString &classe)
{
    return [classe](RegistroConti &prova) { return IndirizzoPostale::di(prova.db, classe, 1).via; };
}

Lettore sollecito(const QString &classe)
{
    return [classe](RegistroConti &prova) { return Quote::LeggiRecapitoCorrispondenza(prova.db, classe, 1).via; };
}

Lettore banca(const QString &classe, int tipoIndirizzo = 0)
{
    return [=](RegistroConti &prova) {
        prova.db.creaVista(u"qImportiMav"_s,
                           u"SELECT 1 AS cd_matr, '%1' AS cd_tip_collegio, 1 AS rata, 1 AS TotaleMav, NULL AS "
                           "DataScadenza, NULL AS DataCreazione, 1 AS UltimoProgressivo"_s.arg(classe));
        return Quote::ordiniMav(prova.sessione, classe, tipoIndirizzo).at(0).via;
    };
}

Lettore unione(const QString &classe)
{
    return [classe](RegistroConti &prova) {
        using namespace StampeMultiple;
        Selezione::scrivi(prova.sessione, {1});
        prova.db.esegui(
            u"INSERT INTO tmp_prat (username, matricola) SELECT ?, 1 WHERE NOT EXISTS (SELECT 1 FROM tmp_prat)"_s,
            prova.sessione.postazione);
        const Condizione sql = sqlElenco(prova.sessione, {.classe = classe});
        const TabellaLotto dati =
            datiUnione(prova.sessione, {classe, prova.db.tutte(sql.testo, sql.valori)}, PerChi::Lui);
        return dati.righe.at(0).at(dati.colonne.indexOf(u"IndirizzoCorr"));
    };
}

Lettore protocollo(const QString &tipo, IndirizzoPostale::Tipo senzaScelta = IndirizzoPostale::Residenza)
{
    return [=](RegistroConti &prova) {
        const auto parte = Protocollo::SqlParte::di(prova.sessione, tipo, senzaScelta);
        return prima(prova.db, parte.indirizzo, parte.tabella);
    };
}

Lettore gruppo(const QString &classe)
{
    return [classe](RegistroConti &prova) {
        const Condizione sql = Componenti::elenco(prova.sessione, u"G", 1);
        for (const Record &riga : prova.db.tutte(sql.testo, sql.valori)) {
            if (riga.testo(u"Classe") == classe)
                return riga.testo(u"Indirizzo");
        }
        return u"?"_s;
    };
}

QString esterni(RegistroConti &prova)
{
    const QString file = prova.sessione.cartelle.database + u"esterni.xlsx"_s;
    Esterni::esporta(prova.db, {1}, file);
    const Foglio foglio = Foglio::leggi(file);
    return foglio.testo(0, foglio.colonna(u"ViaCorr"));
}

QString estratti(RegistroConti &prova)
{
    Quote::StampaEstrattiConto(prova.sessione, {.tipo = Quote::SceltaStampaQuote::LettereMorosi});
    return prima(prova.db, u"IndCorr"_s, u"tmp_quote_dovute_pagate"_s);
}

QString morosi(RegistroConti &prova)
{
    const Condizione sql = Stampe::SQLStampaMorosi(prova.sessione, {});
    return prova.db.primaRiga(sql.testo, sql.valori)->testo(u"Indirizzo");
}

QString corit(RegistroConti &prova)
{
    const QString file = prova.sessione.cartelle.database + u"corit.txt"_s;
    Quote::PreparaFileCorit(prova.db, {.PathFileExport = file, .anno = 2026, .TipoPagamento = u"4"_s});
    return QString::fromLatin1(leggiFile(file));
}

QString cnc(RegistroConti &prova)
{
    Quote::clsExportCNC esportazione(prova.sessione, [](const auto &...) { return u"X"_s; });
    return QString::fromLatin1(leggiFile(esportazione.Esporta({.CodiceEnte = u"00001"_s,
                                                               .Anno = u"2026"_s,
                                                               .percorso = prova.sessione.cartelle.database,
                                                               .TipoPagamento = u"4"_s})));
}

} // namespace

void TestPosta::initTestCase()
{
    m_prova.emplace();
    m_prova->db.esegui(u"PRAGMA synchronous = OFF"_s); // it writes a few thousand times
    m_prova->deve(1, 2026, 100);
    m_prova->db.eseguiTutti(
        u"UPDATE quote_dovute SET anno_emissione_ruolo = '2026';"
        "INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome) VALUES (1, 'BRUNI', 'LIA');"
        "UPDATE associati SET ds_indirizzo = 'VIA CASA';"
        "INSERT INTO gruppi (cd_gruppo, ds_descrizione, ds_indirizzo) VALUES (1, 'Catasto', 'VIA CASA');"
        "INSERT INTO enti (cd_ente, ds_ente, ds_ind) VALUES (1, 'Comune', 'VIA CASA');"
        "INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'C', 1), (1, 'P', 1), (1, 'S', 1);"
        "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo) SELECT value, 1, 1, "
        "'VIA ALTROVE' FROM json_each('[\"C\", \"P\", \"S\", \"A\", \"G\", \"E\"]')"_s);
}

// A letter for each choice (never saved, none, then the codes of the class): A another address, U the office, C home or
// the seat, D the domicile, - nowhere. The groups: all addresses there; another one marked; office and domicile empty,
// without and with a marked one; home empty: who has not chosen it gets his post at his own office or domicile.
void TestPosta::tuttiSannoDoveScrivere_data()
{
    QTest::addColumn<QString>("classe");
    QTest::addColumn<Lettore>("lettore");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, QStringView classe, const Lettore &lettore, QStringView atteso) {
        QTest::addRow("%s %s", nome, qPrintable(classe.toString()))
            << classe.toString() << lettore << atteso.toString();
    };
    const std::map<QString, QString> ovunque{{u"C"_s, u"CCUC AAAA CCCC AAAA UUU-"_s},
                                             {u"P"_s, u"CCUCD AAAAA CCCCC AAAAA DDU-D"_s},
                                             {u"S"_s, u"CCCU AAAA CCCC AAAA UU-U"_s},
                                             {u"A"_s, u"C A C A C"_s},
                                             {u"G"_s, u"C A C A C"_s},
                                             {u"E"_s, u"C A C A C"_s}};
    for (const auto &[classe, atteso] : ovunque) {
        caso("lettera", classe, lettera(classe), atteso);
        caso("etichette", classe, etichette(classe), atteso);
        caso("distinta", classe, distinta(classe), atteso);
    }
    caso(
        "modulo continuo", u"C",
        [](RegistroConti &prova) {
            prenota(prova, u"C"_s);
            return Etichette::etichetteDirette(prova.db, {}, {}).at(0).join(u' ');
        },
        ovunque.at(u"C"_s));
    caso("estratti conto", u"C", estratti, ovunque.at(u"C"_s));
    caso("scarico", u"C", scarico(Scarico::corrispondenza({}), u"Indirizzo Recapito"_s, u"ragioniere r"_s),
         ovunque.at(u"C"_s));
    caso("scarico", u"P", scarico(Scarico::Prat::corrispondenza(), u"Indirizzo Recapito"_s, u"praticante p"_s),
         ovunque.at(u"P"_s));

    for (const QString &classe : {u"C"_s, u"P"_s, u"A"_s}) {
        caso("sollecito", classe, sollecito(classe), ovunque.at(classe));
        caso("banca", classe, banca(classe), ovunque.at(classe));
    }
    caso("unione", u"C", unione(u"C"_s), ovunque.at(u"C"_s));
    caso("unione", u"P", unione(u"P"_s), ovunque.at(u"P"_s));

    // The choice counts before the marked address, and without either he has none.
    caso("albo unico", u"C",
         scarico(RaviUnico::anagrafiche(m_prova->sessione, {}).dati, u"IndirizzoPostale"_s, u"ragioniere p"_s),
         u"--UC AAUC --CC AACC --U-");
    caso("esterni", u"S", esterni, u"--CU AACU --CC AACC ---U");

    // The record alone.
    caso("liste", u"C", protocollo(u"A"_s), u"CCUC CCUC CCCC CCCC UUU-");
    caso("liste", u"P", protocollo(u"P"_s), u"CCUCD CCUCD CCCCC CCCCC DDU-D");
    caso("liste", u"S", protocollo(u"S"_s), u"CCCU CCCU CCCC CCCC UU-U");
    caso("ricerca", u"C", protocollo(u"A"_s, IndirizzoPostale::Nessuno), u"--UC --UC --CC --CC --U-");
    caso("gruppo", u"C", gruppo(u"C"_s), u"CCUC CCUC CCCC CCCC UUU-");
    caso("gruppo", u"P", gruppo(u"P"_s), u"CCUCD CCUCD CCCCC CCCCC DDU-D");
    caso("gruppo", u"S", gruppo(u"S"_s), u"CCCU CCCU CCCC CCCC UU-U");
    caso("morosi", u"C", morosi, u"CUUC CUUC CCCC CCCC UUU-");
    caso("corit", u"C", corit, u"CCUC CCUC CCCC CCCC UUU-");
    // Tax bills have a choice of their own, here never made.
    caso("cartella", u"C", banca(u"C"_s, 1), u"UUUU UUUU CCCC CCCC UUUU");
    caso("cartella", u"P", banca(u"P"_s, 1), u"DDDDD DDDDD CCCCC CCCCC DDDDD");
    caso("ruolo", u"C", cnc, u"CCCC CCCC CCCC CCCC UUU-");
}

void TestPosta::tuttiSannoDoveScrivere()
{
    QFETCH(QString, classe);
    QFETCH(Lettore, lettore);
    RegistroConti &prova = *m_prova;
    const QVariantList scelte = classe == u"P"             ? QVariantList{{}, u"0"_s, u"1"_s, u"2"_s, u"3"_s}
                                : u"CS"_s.contains(classe) ? QVariantList{{}, u"0"_s, u"1"_s, u"2"_s}
                                                           : QVariantList{{}};
    const QString pieni =
        u"UPDATE ragioniere SET ds_ind_res = 'VIA CASA', ds_ind_studio = 'VIA UFFICIO';"
        "UPDATE praticante SET ds_ind_res = 'VIA CASA', ds_dom = 'VIA DOMICILIO', ds_ind_studio_prof = 'VIA UFFICIO';"
        "UPDATE simpatizzante SET ds_indirizzo_Ab = 'VIA CASA', ds_indirizzo_St = 'VIA UFFICIO';"_s;
    const QString senzaAltri = pieni
                               + u"UPDATE ragioniere SET ds_ind_studio = ' ';"
                                 "UPDATE praticante SET ds_dom = NULL, ds_ind_studio_prof = '';"
                                 "UPDATE simpatizzante SET ds_indirizzo_St = NULL;"_s;
    const QString senzaCasa = pieni
                              + u"UPDATE ragioniere SET ds_ind_res = NULL; UPDATE praticante SET ds_ind_res = '';"
                                "UPDATE simpatizzante SET ds_indirizzo_Ab = ' ';"_s;
    QStringList trovati;
    for (const auto &[indirizzi, segnato] :
         {std::pair(pieni, false), {pieni, true}, {senzaAltri, false}, {senzaAltri, true}, {senzaCasa, false}}) {
        prova.db.eseguiTutti(indirizzi);
        prova.db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = ?"_s, segnato);
        QString &gruppo = trovati.emplace_back();
        for (const QVariant &scelta : scelte) {
            prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = ?"_s, scelta);
            prova.db.esegui(u"UPDATE praticante SET fl_recapito_pr = ?"_s, scelta);
            prova.db.esegui(u"UPDATE simpatizzante SET fl_recapito_pr = ?"_s, scelta);
            const QString testo = lettore(prova);
            QChar trovata = u'-';
            for (const QChar lettera : u"AUCD"_s) {
                if (testo.contains(u"VIA "_s + lettera))
                    trovata = lettera;
            }
            gruppo += trovata;
        }
    }
    QTEST(trovati.join(u' '), "atteso");
}

PROVA(TestPosta)
#include "test_post.moc"
