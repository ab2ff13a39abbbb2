#include "letters/multiple/search.h"
#include "mail/cards/selection.h"
#include "prints/data/print_table.h"
#include "prints/lists/member_list.h"
#include "prints/lists/printed_pages.h"
#include "prints/lists/statistics.h"
#include "prints/lists/trainee_list.h"
#include "protocol/directory/lists/generation.h"
#include "registers/common/status/status_engine.h"
#include "registers/lists/selection.h"
#include "registers/members/search/search.h"
#include "registers/trainees/search/search.h"
#include "support/test_entries.h"
#include "support/test_main.h"

// Whoever asks for the people of a register finds the same ones, in the order of the alphabet.
class TestNomiOvunque : public QObject
{
    Q_OBJECT

private slots:
    void tuttiTrovanoGliStessi_data();
    void tuttiTrovanoGliStessi();
    void anchePraticanti();
};

namespace {

struct Prova : RegistroConStampe
{
    explicit Prova(bool elenco) : elencoSpeciale(elenco)
    {
        db.esegui(u"INSERT INTO prot_liste (id, descr) VALUES (1, 'Tutti')"_s);
        for (const QString &nome : QStringList{u"ŽERJAL"_s, u"CALZOLARI"_s, u"ÈVOLI"_s, u"CALÒ"_s, u"ČOK"_s, u"LOI"_s})
            entra(nome, elenco);
        esce(entra(u"ÀLFANO"_s, elenco));
        esce(entra(u"ZÙ"_s, elenco));
        entra(u"DELL'ALTRO"_s, !elenco); // was never on this register
        clsStatus(sessione).ricostruisci();
    }
    int entra(const QString &cognome, bool elenco)
    {
        const int chi = iscritto(cognome, u"ANNA"_s, {{u"dt_nascita"_s, QDate(1980, 1, 1)}});
        const int numero = chi + 100;
        db.esegui(u"DELETE FROM stato_attuale WHERE cd_matr = ?"_s, chi);
        db.esegui(u"UPDATE status_ragioniere SET fl_iscritto_elenco = ?, cd_evento = ? WHERE cd_matr = ?"_s,
                  int(elenco), elenco ? u"EL"_s : u"AL"_s, chi);
        if (elenco)
            db.esegui(u"UPDATE ragioniere SET nr_collegio = NULL, dt_iscrizione = NULL, nr_elenco = ?, "
                      "dt_iscrizione_elenco = '2010-05-12' WHERE cd_matr = ?"_s,
                      numero, chi);
        db.inserisci(u"tb_tesserini"_s, {{u"numero"_s, chi},
                                         {u"cd_classe"_s, u"C"_s},
                                         {u"cd_matr"_s, chi},
                                         {u"dt_tesserino"_s, QDate(2020, 1, 1)}});
        return chi;
    }
    void esce(int chi)
    {
        db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                  "dt_dec_canc, nr_albo, nr_collegio, fl_iscritto_elenco) SELECT cd_matr, cd_evento, 'CA', 'RI', "
                  "'2020-01-01', '2020-01-01', nr_albo, nr_collegio, fl_iscritto_elenco FROM status_ragioniere "
                  "WHERE cd_matr = ?"_s,
                  chi);
    }
    QString nomi(const QString &sql, const QVariantList &valori = {}) { return colonnaDi(db, sql, valori).join(u' '); }

    QString ricerca(const QString &stato)
    {
        const QVariantList trovati = RicercaAlbo{.elencoSpeciale = elencoSpeciale, .stato = stato}.trovati(sessione);
        Selezione::scrivi(sessione, trovati);
        return nomi(u"SELECT ds_cognome FROM json_each(?) JOIN ragioniere ON cd_matr = value ORDER BY key"_s,
                    {comeElenco(trovati)});
    }
    QString lettere()
    {
        const Condizione sql = StampeMultiple::sqlElenco(sessione, {});
        return nomi(u"SELECT ds_cognome FROM ("_s + sql.testo + u')', sql.valori);
    }
    QString stampaAlbo(const QString &stato)
    {
        Stampe::creaQStampa(sessione, {.situazione = {.stati = stato, .elencoSpeciale = elencoSpeciale},
                                       .dallaLettera = u"A"_s,
                                       .allaLettera = u"Z"_s});
        return nomi(u"SELECT CognomeProf FROM locale.qStampa ORDER BY rowid"_s);
    }
    QString elenco(const QString &stato)
    {
        return RegistroConStampe::nomi(ElencoIscritti{.elencoSpeciale = elencoSpeciale,
                                                      .stato = stato,
                                                      .periodo = {{}, dialogo.oggi()},
                                                      .iniziali = {u"A"_s, u"Z"_s},
                                                      .ordine = ElencoIscritti::PerCognome}
                                           .prepara(sessione));
    }
    QString generazione(const QString &stato, const QString &da = u"A"_s, const QString &a = u"Z"_s)
    {
        db.esegui(u"DELETE FROM prot_lista_componenti"_s);
        Liste::genera(sessione, 1,
                      {.registro = elencoSpeciale ? Liste::ElencoSpeciale : Liste::Albo,
                       .cognomeDa = da,
                       .cognomeA = a,
                       .iscrizioneDa = QDate(2010, 5, 12),
                       .iscrizioneA = QDate(2010, 5, 12),
                       .stato = stato});
        return nomi(u"SELECT ds_cognome FROM prot_lista_componenti JOIN ragioniere ON cd_matr = id_componente "
                    "ORDER BY ds_cognome COLLATE nomi"_s);
    }
    QString tesserini()
    {
        QStringList cognomi;
        for (const Record &riga :
             Tesserini::Selezione{.ordine = Tesserini::Selezione::Alfabetico, .dalNome = u"A"_s, .alNome = u"L"_s}
                 .tesserini(sessione))
            cognomi << riga.testo(u"ds_cognome");
        return cognomi.join(u' ');
    }

    const bool elencoSpeciale;
};

} // namespace

void TestNomiOvunque::tuttiTrovanoGliStessi_data()
{
    QTest::addColumn<bool>("elenco");
    QTest::newRow("Ravi") << false;
    QTest::newRow("Elenco Speciale") << true;
}

void TestNomiOvunque::tuttiTrovanoGliStessi()
{
    QFETCH(const bool, elenco);
    Prova prova(elenco);
    const std::pair<QString, QString> attesi[]{{u"CA"_s, u"ÀLFANO ZÙ"_s},
                                               {u"IS"_s, u"CALÒ CALZOLARI ČOK ÈVOLI LOI ŽERJAL"_s}};
    for (const auto &[stato, nomi] : attesi) {
        QCOMPARE(prova.ricerca(stato), nomi);
        QCOMPARE(prova.lettere(), nomi);
        QCOMPARE(prova.stampaAlbo(stato), nomi);
        QCOMPARE(prova.elenco(stato), nomi);
        QCOMPARE(prova.generazione(stato), nomi);
    }
    const Statistica quanti =
        Statistiche::perStato(prova.db, elenco ? Statistiche::Registro::ElencoSpeciale : Statistiche::Registro::Ravi);
    QCOMPARE(quanti.quanti, QList<int>({6, 2, 0}));
    QCOMPARE(quanti.totale, 8);

    QCOMPARE(prova.generazione(u"IS"_s, u"CAL"_s, u"L"_s), u"CALÒ CALZOLARI ČOK ÈVOLI LOI"_s);
    QCOMPARE(prova.generazione(u"IS"_s, u"calò"_s, u"CO"_s), u"CALÒ CALZOLARI ČOK"_s);
    QCOMPARE(prova.tesserini(), u"CALÒ CALZOLARI ČOK DELL'ALTRO ÈVOLI LOI"_s);
}

void TestNomiOvunque::anchePraticanti()
{
    RegistroConStampe prova;
    const QStringList nomi{u"ŽERJAL"_s, u"CALZOLARI"_s, u"CALÒ"_s, u"ČOK"_s, u"LOI"_s};
    for (int i = 0; i < nomi.size(); ++i)
        prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_iscrizione) "
                        "VALUES (?, ?, 'ANNA', 'IS', '2024-01-01')"_s,
                        i + 1, nomi[i]);
    const QString attesi = u"CALÒ CALZOLARI ČOK LOI ŽERJAL"_s;
    QStringList trovati;
    for (const Praticanti::Trovato &trovato : Praticanti::Ricerca{.stato = u"IS"_s}.esegui(prova.db))
        trovati << nomi[trovato.cdMatr - 1];
    QCOMPARE(trovati.join(u' '), attesi);
    const auto elenco = [&](const QString &dalla, const QString &alla) {
        return prova.nomi(ElencoPraticanti{.stato = u"IS"_s,
                                           .periodo = {{}, prova.dialogo.oggi()},
                                           .iniziali = {dalla, alla},
                                           .ordine = ElencoPraticanti::PerCognome}
                              .prepara(prova.sessione));
    };
    QCOMPARE(elenco(u"A"_s, u"Z"_s), attesi);
    QCOMPARE(elenco(u"Č"_s, u"È"_s), u"CALÒ CALZOLARI ČOK"_s);
}

PROVA(TestNomiOvunque)
#include "test_names.moc"
