#include "core/report_error.h"
#include "exchange/online/review/review.h"
#include "platform/database/locks.h"
#include "registers/common/people/further_addresses.h"
#include "support/test_main.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

using namespace Sorvane;

namespace {

// ROSSI and a change of his that so far says what the register says. There is no service to tell the outcome.
class Scrivania : public RegistroProva
{
public:
    explicit Scrivania(const QString &sql, const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        iscritto(u"ROSSI"_s, u"ADA"_s, {{u"cd_fiscale"_s, u"CF"_s}, {u"ds_sitoweb"_s, u""_s}});
        db.eseguiTutti(u"UPDATE ragioniere SET fl_recapito = NULL, fl_spedizione = NULL, fl_web = 0;"
                       "INSERT INTO SorvaneAnagrafica (IdAggiornamento, Stato, CdMatr, Classe, CodiceFiscale, "
                       "DataAggiornamento) VALUES (7, 'N', 1, 'C', 'CF', '2026-03-01 09:00:00');"_s
                       + sql);
    }

    QStringList apri()
    {
        revisione.emplace(sessione, collegamento, opzioni, 7);
        QStringList righe;
        for (const Differenza &campo : revisione->confronto().differenze)
            righe << campo.Campo + u'|' + campo.Ravi + u'|' + campo.Web;
        return righe;
    }
    void scarta(std::initializer_list<int> righe)
    {
        for (const int riga : righe)
            revisione->scambia(riga);
    }
    void accogliCancellazioni()
    {
        const std::vector<Differenza> &campi = revisione->confronto().differenze;
        for (int i = 0; i < std::ssize(campi); ++i) {
            if (campi[size_t(i)].Web == u"<ELIMINATO!>" && campi[size_t(i)].modo.agg == Agg::No)
                revisione->scambia(i);
        }
    }
    QString scelte() const
    {
        QString scelte;
        for (const Differenza &campo : revisione->confronto().differenze)
            scelte += campo.modo.agg == Agg::Si ? u'S' : campo.modo.agg == Agg::No ? u'N' : u'-';
        return scelte;
    }
    // Returns what the user is told.
    QStringList accetta(std::initializer_list<Risposta> risposte = {})
    {
        for (const Risposta risposta : risposte)
            dialogo.rispondi(risposta);
        try {
            revisione->accetta();
        } catch (const Errore &errore) {
            segnalaErrore(dialogo, errore, {});
        }
        QStringList detti = dialogo.detti();
        detti.removeIf([](const QString &testo) { return testo.startsWith(u"L'esito è stato registrato, ma"); });
        return detti;
    }
    QString leggi(const QString &sql) { return righeInChiaro(db, sql).join(u' '); }
    QString stato() { return leggi(u"SELECT Stato FROM SorvaneAnagrafica"_s); }

    Opzioni opzioni{.lette = true};
    Collegamento collegamento{sessione};
    std::optional<Revisione> revisione;
};

const QString recapitiInLinea = u"INSERT INTO SorvaneIndirizzo (IdAggiornamento, CodTipoIndirizzo, "
                                "ProgressivoIndirizzoAlbo, Indirizzo) VALUES "_s;
const QString recapitiInAlbo = u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, "
                               "flg_invio_corr) VALUES "_s;
const QString recapiti = u"SELECT cd_classe, progressivo_recapito, ds_indirizzo, flg_invio_corr FROM altri_recapiti "
                         "ORDER BY 1, 2"_s;
const QString altriDati = u"INSERT INTO SorvaneAltriDati (IdAggiornamento, TipoCombo, chiave, Valore) VALUES "_s;

} // namespace

class TestRevisione : public QObject
{
    Q_OBJECT

private slots:
    void abilitazioniComeValori();
    void polizzaAppenaDichiarata();
    void tuttiICampiInOgniEdizione();
    void recapitiConLeStesseEtichette();
    void indirizzoPredefinito();
    void predefinitoTolto();
    void storicoDiCioCheEAccolto();
    void consensi();
    void codiceFiscaleCorrettoNelFrattempo();
    void cosaSegueDaUnaConferma();
    void titoli();
    void soloCioCheHaCambiatoLui();
    void dueRecapitiAllaStessaPorta();
    void occupazioniEAttivita_data();
    void occupazioniEAttivita();
    void provinciaDiUnAltroOrdine();
    void rifiuti_data();
    void rifiuti();
    void secondaPostazione();
};

void TestRevisione::abilitazioniComeValori()
{
    Scrivania s(u"UPDATE ragioniere SET nr_certificatore_energetico = 0, dt_RSPP626 = '2020-01-02 00:00:00', "
                "ds_reg_cert_energetico = 'LAZIO', ds_legalmail = 'a@pec.it', cd_ini_pec = 4;"
                "UPDATE SorvaneAnagrafica SET FlgRSPP = 1, DataRSPP = '2020-01-02', LegalMail = 'b@pec.it', "
                "DataCertificatoreEnergetico = '2021-03-04', CodTipoRecapitoPredefinito = 'E'"_s,
                u"FALCORIN"_s);
    s.opzioni.FlRSPPAgg = s.opzioni.FlCertificazioneEnergeticaAgg = true;
    QCOMPARE(s.apri(), QStringList({u"LegalMail|a@pec.it|b@pec.it"_s, u"Preferenza Invio Corrispondenza||Email"_s,
                                    u"Abil. RSPP 81/08|No|Sì"_s, u"Data certificatore energetico||04/03/2021"_s,
                                    u"Regione certificatore energetico|LAZIO|"_s}));
    s.accetta({Risposta::No});
    QCOMPARE(s.leggi(u"SELECT fl_RSPP626, dt_certificatore_energetico, ds_reg_cert_energetico, fl_spedizione, "
                     "cd_ini_pec, fl_web, fl_albo_unico FROM ragioniere"_s),
             u"1;2021-03-04;Null;0;4;1;1"_s);
}

void TestRevisione::polizzaAppenaDichiarata()
{
    for (const auto &[voce, polizza] : {std::pair{20250210, u"Alfa"_s}, {20250000, u"Beta"_s}, {20240210, u"Beta"_s}}) {
        Scrivania s(
            u"UPDATE ragioniere SET ds_assicurazione = 'Alfa';"
            "UPDATE SorvaneAnagrafica SET CompagniaAssicurazione = 'Beta';"
            "INSERT INTO altreattivita (cd_matr, tipo_att, cd_att, Progressivo) VALUES (1, '1', 20250000, 2025);"_s
            + altriDati + u"(7, 'QPD %1', '', '')"_s.arg(voce));
        s.opzioni.FlAssicurazioneProfessionaleAgg = true;
        QCOMPARE(s.apri(), {u"Assicurazione professionale|Alfa|Beta"_s});
        s.accetta();
        QCOMPARE(s.leggi(u"SELECT ds_assicurazione FROM ragioniere"_s), polizza);
    }
}

void TestRevisione::tuttiICampiInOgniEdizione()
{
    for (const auto &[edizione, righe, avvisi] :
         {std::tuple{u"FALCORIN"_s, 46, 0}, {u"SOLVARIS"_s, 46, 1}, {u"TESSAVORNE"_s, 43, 1}, {u"LUMERADO"_s, 46, 1}}) {
        Scrivania s(recapitiInLinea + u"(7, 'S', NULL, ''), (7, 'R', NULL, '');"_s + altriDati
                        + u"(7, 'QPD 20250000', '2025 inviata', ''); UPDATE SorvaneAnagrafica SET Stato = 'E', "
                          "CodiceFiscale = 'ALTRO'"_s,
                    edizione);
        Opzioni &o = s.opzioni;
        o.FlPecRegIndEAgg = o.FlSicurezzaSulLavoroAgg = o.FlRSPPAgg = o.FlSicurezzaCantieriAgg = true;
        o.FlCertificazioneEnergeticaAgg = o.FlCertificazioneEnergetica2Agg = o.FlCertificazioneAcusticaAgg = true;
        o.FlAssicurazioneProfessionaleAgg = o.FlNewsletterAgg = o.FlAutocertificazione = true;
        QCOMPARE(s.apri().size(), righe);
        QCOMPARE(s.dialogo.detti().size(), avvisi);
        QCOMPARE(s.apri().last(), u"Autocertificazione||2025 inviata\r\n"_s);
    }
}

void TestRevisione::recapitiConLeStesseEtichette()
{
    Scrivania s(recapitiInAlbo
                + u"('C', 1, 1, 'VIA A', 0), ('C', 1, 2, 'VIA B', 0), ('C', 1, 3, 'VIA C', 0), "
                  "('C', 1, 4, 'MAI PUBBLICATA', 0), ('P', 1, 0, 'ALTRUI', 0), ('P', 1, 9, 'DI UN ALTRO', 1);"_s
                + recapitiInLinea + u"(7, '1', 2, 'VIA B2'), (7, '2', 3, 'VIA C2'), (7, '3', NULL, 'VIA D')"_s);
    const QStringList righe = s.apri();
    QCOMPARE(righe.filter(u"Indirizzo Recapito"_s),
             QStringList({u"Indirizzo Recapito|VIA B|VIA B2"_s, u"Indirizzo Recapito|VIA C|VIA C2"_s,
                          u"Indirizzo Recapito|<NUOVO>|VIA D"_s, u"Indirizzo Recapito|VIA A|<ELIMINATO!>"_s}));
    s.scarta({1});
    s.accogliCancellazioni();
    QCOMPARE(s.accetta(), QStringList());
    QCOMPARE(s.leggi(recapiti),
             u"C;1;VIA B2;0 C;2;VIA C;0 C;3;MAI PUBBLICATA;0 C;10;VIA D;0 P;0;ALTRUI;0 P;9;DI UN ALTRO;1"_s);
}

void TestRevisione::indirizzoPredefinito()
{
    const auto dopo = [](const QString &scelto, const QString &scartata) {
        Scrivania s(recapitiInAlbo + u"('C', 1, 1, 'A', 1), ('C', 2, 0, 'VERDI', 1);"_s + recapitiInLinea
                    + u"(7, '1', 1, 'A'), (7, '2', NULL, 'B'); UPDATE ragioniere SET fl_recapito = '0';"
                      "UPDATE SorvaneAnagrafica SET CodTipoIndirizzoPredefinito = '%1'"_s.arg(scelto));
        const QStringList righe = s.apri();
        if (!scartata.isEmpty())
            s.scarta({int(righe.indexOf(righe.filter(scartata).first()))});
        s.accetta();
        return s.leggi(recapiti) + u' ' + s.leggi(u"SELECT fl_recapito FROM ragioniere"_s);
    };
    QCOMPARE(dopo(u"2"_s, {}), u"C;0;VERDI;1 C;1;A;0 C;2;B;1 0"_s);
    QCOMPARE(dopo(u"R"_s, {}), u"C;0;VERDI;1 C;1;A;0 C;2;B;0 2"_s);
    QCOMPARE(dopo(u"2"_s, u"Predefinito|Altro Recapito 01|Altro Recapito 02"_s), u"C;0;VERDI;1 C;1;A;1 C;2;B;0 0"_s);
    QCOMPARE(dopo(u"2"_s, u"<NUOVO>|B"_s), u"C;0;VERDI;1 C;1;A;1 0"_s);
}

// The post goes to a further address, whatever the member's own record says besides.
void TestRevisione::predefinitoTolto()
{
    const auto proposto = [](const QString &sql, const QString &prima, const QString &scelto) {
        Scrivania s(sql + u"UPDATE ragioniere SET fl_recapito = '1';"_s);
        annotaInLinea(
            s.sessione, 1,
            {{u"SorvaneAnagrafica"_s, {{{u"CodTipoIndirizzoPredefinito"_s, prima}}}},
             {u"SorvaneIndirizzo"_s,
              {{{u"CodTipoIndirizzo"_s, u"1"_s}, {u"ProgressivoIndirizzoAlbo"_s, 1}, {u"Indirizzo"_s, u"A"_s}}}}});
        passaAllaVariazione(s.sessione, 1, 7, {});
        s.db.esegui(u"UPDATE SorvaneAnagrafica SET CodTipoIndirizzoPredefinito = ?"_s, scelto);
        const QString riga = s.apri().filter(u"Predefinito"_s).join(u' ') + u' ' + s.scelte().right(1);
        s.accetta();
        return riga + u' ' + s.leggi(recapiti) + u' ' + s.leggi(u"SELECT fl_recapito FROM ragioniere"_s);
    };
    const QString suo = recapitiInAlbo + u"('C', 1, 1, 'A', 1);"_s;
    QCOMPARE(proposto(suo, u"1"_s, u"R"_s), u"Indirizzo Predefinito|Altro Recapito|Residenza S  2"_s);
    QCOMPARE(proposto(suo, u"1"_s, u"1"_s), u" S  1"_s); // he has chosen no other
    QCOMPARE(proposto(suo + recapitiInLinea + u"(7, '1', NULL, 'B');"_s, u"1"_s, u"1"_s),
             u"Indirizzo Predefinito|Altro Recapito|Altro Recapito 01 S C;1;B;1 0"_s);
    // The office has chosen it since, and he another one.
    QCOMPARE(proposto(recapitiInAlbo + u"('C', 1, 1, 'A', 0), ('C', 1, 2, 'DELL''UFFICIO', 1);"_s + recapitiInLinea
                          + u"(7, '1', 1, 'A');"_s,
                      u"S"_s, u"R"_s),
             u"Indirizzo Predefinito|Altro Recapito|Residenza S C;1;A;0 C;2;DELL'UFFICIO;0 2"_s);
}

void TestRevisione::storicoDiCioCheEAccolto()
{
    Scrivania s(u"UPDATE ragioniere SET ds_ind_res = 'VIA A', ds_comune_res = NULL, cd_cap_res = NULL, "
                "cd_sg_prov_res = NULL;"_s
                + recapitiInLinea + u"(7, 'R', NULL, 'VIA B'); UPDATE SorvaneIndirizzo SET Tel1 = '051'"_s);
    QCOMPARE(s.apri(), QStringList({u"Indirizzo Residenza|VIA A|VIA B"_s, u"Telefono Residenza||051"_s}));
    s.scarta({0});
    QCOMPARE(s.accetta({Risposta::Si}), {u"Vuoi registrare la variazione di indirizzo della residenza?"_s});
    QCOMPARE(s.leggi(u"SELECT progressivo, dt_cambio, tipo, ds_ind, nr_tel, ds_note FROM tb_indirizzo"_s),
             u"1;2026-03-16;R;VIA A;051;Modifica Sorvane 7"_s);
}

void TestRevisione::consensi()
{
    Scrivania s(
        u"INSERT INTO tb_privacy VALUES (1, 'Albo'), (2, 'L''elenco'), (3, 'Sito');"
        "INSERT INTO privacy (id, classe, cd_matr, aut_email, aut_foto) VALUES (1, 'C', 1, 1, 1), (2, 'P', 1, 1, 0), "
        "(3, 'C', 1, 0, 0), (3, 'C', 2, 0, 0);"
        "INSERT INTO SorvanePrivacy (IdAggiornamento, IdProfiloPrivacy, AutCF, AutTelStudio2) VALUES (7, 88, 1, 0), "
        "(7, 1, 0, 0), (7, 2, 1, 1), (7, 3, 0, 0)"_s);
    const QStringList righe = s.apri();
    QVERIFY(s.dialogo.detti().join(u' ').startsWith(u"Attenzione, profilo privacy inesistente! 88"));
    QCOMPARE(righe.size(), 16);
    QCOMPARE(righe.first(), u"Privacy->Albo->Email|Autorizza|Non autorizza"_s);
    QCOMPARE(righe.last(), u"*Privacy->L'elenco->Cod.Fiscale|Non autorizza|Autorizza"_s);
    s.accetta();
    QCOMPARE(s.leggi(u"SELECT id, classe, aut_email, aut_foto, aut_cd_fiscale, aut_tel_studio2, data_autorizzazione "
                     "FROM privacy ORDER BY 2, 1, cd_matr"_s),
             u"1;C;0;1;0;0;2026-03-16 2;C;0;0;1;1;2026-03-16 3;C;0;0;0;0;2026-03-16 3;C;0;0;0;0;Null "
             "2;P;1;0;0;0;Null"_s);
}

// He is known by the one that he was published with, and by no other.
void TestRevisione::codiceFiscaleCorrettoNelFrattempo()
{
    const auto con = [](const QString &codice) {
        return RigheInLinea{{u"SorvaneAnagrafica"_s, {{{u"codicefiscale"_s, codice}}}}};
    };
    for (const QString &pubblicato : {u"cf "_s, u"ALTRO"_s}) {
        Scrivania s(u"UPDATE SorvaneAnagrafica SET SitoWeb = 'nuovo'"_s);
        annotaInLinea(s.sessione, 1, con(pubblicato));
        annotaInLinea(s.sessione, 2, con(u"CF"_s));
        passaAllaVariazione(s.sessione, 1, 7, {});
        s.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'GIUSTO'"_s);
        annotaInLinea(s.sessione, 1, con(u"GIUSTO"_s));
        if (pubblicato == u"ALTRO") {
            QVERIFY_THROWS_EXCEPTION(Rifiuto, s.apri());
            continue;
        }
        s.apri();
        s.accetta();
        QCOMPARE(s.leggi(u"SELECT ds_sitoweb, cd_fiscale FROM ragioniere"_s) + s.stato(), u"nuovo;GIUSTOE"_s);
    }
}

// His trainees move with him, and a sector doesn't keep the title that he has removed.
void TestRevisione::cosaSegueDaUnaConferma()
{
    Scrivania s(u"UPDATE ragioniere SET ds_ind_studio = 'VIA A', ds_comune_studio = NULL, cd_cap_studio = NULL, "
                "cd_sg_prov_studio = NULL;"
                "INSERT INTO praticante (cd_matr, cd_stato_corr, cd_classe_prof, cd_matr_prof, ds_ind_studio_prof) "
                "VALUES (1, 'IS', 'C', 1, 'VIA A'), (2, 'IS', 'C', 1, 'ALTROVE'), (3, 'IS', 'C', 2, 'VIA A');"
                "INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (901, 'Fisica');"
                "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 901), (1, 2, 901);"
                "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, ProgressivoTS) VALUES (1, 'A', 'b', 1), "
                "(1, 'A', 'c', 2);"
                "INSERT INTO SorvaneTitoloStudio (IdAggiornamento, Progressivo, CdTitolo) VALUES (7, 2, 901);"_s
                + recapitiInLinea + u"(7, 'S', NULL, 'VIA B')"_s);
    s.opzioni.FlTitoloDiStudioAgg = true;
    s.apri();
    s.accogliCancellazioni();
    s.accetta({Risposta::Ok, Risposta::No});
    QCOMPARE(s.leggi(u"SELECT ds_ind_studio_prof, fl_web FROM praticante ORDER BY cd_matr"_s),
             u"VIA B;1 VIA B;1 VIA A;0"_s);
    QCOMPARE(s.leggi(u"SELECT Settore, ProgressivoTS FROM Settori_Rag ORDER BY 1"_s), u"b;0 c;2"_s);
}

void TestRevisione::titoli()
{
    Scrivania s(
        u"INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (901, 'Fisica'), (902, 'Chimica');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 901), (1, 2, 901), "
        "(1, 3, 901), (1, 4, 902), (1, 5, 902);"
        "INSERT INTO SorvaneTitoloStudio (IdAggiornamento, Progressivo, CdTitolo, Votazione, TipoStudio) VALUES "
        "(7, 1, 901, '110', NULL), (7, 2, 902, '99', NULL), (7, 3, 902, '', NULL), (7, 6, 902, '', 'L')"_s);
    s.opzioni.FlTitoloDiStudioAgg = true;
    const QString titoli =
        u"SELECT progressivo, cd_titolo, ds_votazione, tipo_studio FROM titolo_studio_rag ORDER BY 1"_s;
    const QString prima = s.leggi(titoli);
    const QStringList avviso{u"Attenzione, l'iscritto ha cancellato uno o più titoli di studio. L'aggiornamento della "
                             "scheda comporterà la cancellazione su Ravi dei titoli di studio omessi."_s};
    QCOMPARE(
        s.apri().mid(0, 7),
        QStringList({u"Votazione Titolo di Studio (1)||110"_s, u"Titolo di Studio (2)|Fisica|Chimica"_s,
                     u"Votazione Titolo di Studio (2)||99"_s, u"Titolo di Studio (3)|Fisica|Chimica"_s,
                     u"*Titolo di Studio (6)|<Nuovo>|Chimica"_s, u"*Tipo Titolo di Studio (6)|(non definito)|Laurea"_s,
                     u"Titolo di Studio (4)|Chimica|<ELIMINATO!>"_s}));
    QCOMPARE(s.dialogo.detti(), avviso);
    QVERIFY(s.scelte().endsWith(u"S-S-"));
    s.db.esegui(u"UPDATE ragioniere SET fl_web = 1"_s); // the service may never have got them
    s.apri();
    QCOMPARE(s.dialogo.detti(), QStringList());
    QVERIFY(s.scelte().endsWith(u"N-N-"));
    s.scarta({0, 1});
    s.accogliCancellazioni();
    QCOMPARE(s.accetta({Risposta::Annulla}), avviso);
    QCOMPARE(s.leggi(titoli) + s.stato(), prima + u'N');
    s.accetta({Risposta::Ok});
    QCOMPARE(s.leggi(titoli), u"1;901;110;Null 2;901;Null;Null 3;902;Null;Null 6;902;Null;L"_s);
    QVERIFY(s.leggi(u"SELECT Differenze FROM SorvaneAnagrafica"_s)
                .contains(u">>> [Votazione Titolo di Studio (2)] <<< (scartato)\r\nRavi=\r\nWeb=99\r\n"));
}

void TestRevisione::soloCioCheHaCambiatoLui()
{
    Scrivania s(u"UPDATE ragioniere SET ds_internet = 'ufficio', ds_internet2 = 'ufficio', ds_sitoweb = 'vecchio';"
                "UPDATE SorvaneAnagrafica SET email = 'prima', Email2 = 'sua', SitoWeb = 'nuovo';"
                "INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (901, 'Fisica');"
                "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, ds_citta) VALUES (1, 1, 901, 'PISA'), "
                "(1, 2, 901, 'ROMA'), (1, 3, 901, 'NUOVA');"_s
                + recapitiInAlbo + u"('C', 1, 1, 'VIA A', 0), ('C', 1, 2, 'VIA B', 0), ('C', 1, 3, 'AGGIUNTA', 0)"_s);
    const auto recapito = [](int numero, const QString &via) {
        return Valori{{u"CodTipoIndirizzo"_s, QString::number(numero)},
                      {u"ProgressivoIndirizzoAlbo"_s, numero},
                      {u"Indirizzo"_s, via}};
    };
    const auto titolo = [](int numero, const QString &citta) {
        return Valori{{u"Progressivo"_s, numero}, {u"CdTitolo"_s, 901}, {u"Citta"_s, citta}};
    };
    annotaInLinea(s.sessione, 1,
                  {{u"SorvaneAnagrafica"_s,
                    {{{u"email"_s, u"prima"_s}, {u"email2"_s, u"prima"_s}, {u"sitoweb"_s, u"vecchio"_s}}}},
                   {u"SorvaneIndirizzo"_s, {recapito(1, u"VIA A"_s), recapito(2, u"VIA B"_s)}},
                   {u"SorvaneTitoloStudio"_s, {titolo(1, u"PISA"_s), titolo(2, u"PADOVA"_s)}}});
    // He has moved the second address and dropped both titles, of which one is changed here meanwhile. So is his second
    // e-mail; the first address is deleted, and a title added, where he has added another one.
    passaAllaVariazione(s.sessione, 1, 7, {});
    s.db.eseguiTutti(recapitiInLinea
                     + u"(7, '1', 1, 'VIA A'), (7, '2', 2, 'VIA B2'); INSERT INTO SorvaneTitoloStudio "
                       "(IdAggiornamento, Progressivo, CdTitolo, Citta) VALUES (7, 3, 901, 'BARI')"_s);
    AltriRecapiti::elimina(
        s.sessione, *s.db.primaRiga(u"SELECT rowid AS riga, * FROM altri_recapiti WHERE ds_indirizzo = 'VIA A'"_s));
    s.opzioni.FlTitoloDiStudioAgg = true;
    const QStringList righe = s.apri().filter(QRegularExpression(u"^(Email|Sito|Indirizzo|Titolo|Città)"_s));
    QCOMPARE(righe,
             QStringList({u"Email|ufficio|prima"_s, u"Email2|ufficio|sua"_s, u"Sito Web|vecchio|nuovo"_s,
                          u"Indirizzo Recapito|<NUOVO>|VIA A"_s, u"Indirizzo Recapito|VIA B|VIA B2"_s,
                          u"Città Titolo di Studio (3)|NUOVA|BARI"_s, u"Titolo di Studio (1)|Fisica|<ELIMINATO!>"_s,
                          u"Titolo di Studio (2)|Fisica|<ELIMINATO!>"_s}));
    QCOMPARE(s.scelte(), u"NSSNNNNNNNSNS-S-"_s);
    s.accetta({Risposta::Ok, Risposta::No});
    QCOMPARE(s.leggi(u"SELECT ds_internet, ds_internet2, ds_sitoweb FROM ragioniere"_s), u"ufficio;sua;nuovo"_s);
    QCOMPARE(s.leggi(recapiti), u"C;1;VIA B2;0 C;2;AGGIUNTA;0"_s);
    QCOMPARE(s.leggi(u"SELECT ds_citta FROM titolo_studio_rag"_s), u"NUOVA"_s);
}

void TestRevisione::dueRecapitiAllaStessaPorta()
{
    Scrivania s(recapitiInAlbo + u"('C', 1, 1, 'VIA A', 0), ('C', 1, 2, 'VIA A', 0), ('C', 1, 3, 'VIA A', 0);"_s
                + u"UPDATE altri_recapiti SET ds_presso = 'DA ' || progressivo_recapito"_s);
    const auto recapito = [](int numero) {
        return Valori{{u"CodTipoIndirizzo"_s, QString::number(numero)},
                      {u"ProgressivoIndirizzoAlbo"_s, numero},
                      {u"Indirizzo"_s, u"VIA A"_s},
                      {u"Presso"_s, u"DA %1"_s.arg(numero)}};
    };
    annotaInLinea(s.sessione, 1,
                  {{u"SorvaneAnagrafica"_s, {{{u"email"_s, u"lui"_s}}}},
                   {u"SorvaneIndirizzo"_s, {recapito(1), recapito(2), recapito(3)}}});
    passaAllaVariazione(s.sessione, 1, 7, {});
    s.db.eseguiTutti(recapitiInLinea + u"(7, '2', 2, 'VIA A'), (7, '3', 3, 'VIA A');"_s
                     + u"UPDATE SorvaneIndirizzo SET Presso = 'DA ' || ProgressivoIndirizzoAlbo"_s);
    QCOMPARE(s.apri(), {u"Indirizzo Recapito|VIA A|<ELIMINATO!>"_s});
    QCOMPARE(s.accetta(), QStringList());
    QCOMPARE(s.leggi(u"SELECT ds_presso FROM altri_recapiti ORDER BY 1"_s), u"DA 2 DA 3"_s);
}

void TestRevisione::occupazioniEAttivita_data()
{
    for (const char *colonna : {"edizione", "prima", "righe", "domanda", "dopo"})
        QTest::addColumn<QString>(colonna);
    QTest::newRow("occupazioni") << u"FALCORIN"_s
                                 << u"INSERT INTO occupazioni_dichiarate VALUES (1, 'Docente', 1), (1, 'Perito', 0);"_s
                                        + altriDati
                                        + u"(7, 'OCCUPAZIONE', 'Docente', ''), (7, 'OCCUPAZIONE', 'D''altro', '')"_s
                                 << u"*Occupazione (2)|<Nuovo>|D'altro Occupazione|Perito|<ELIMINATO!>"_s
                                 << u"SELECT * FROM occupazioni_dichiarate ORDER BY 2"_s
                                 << u"1;D'altro;0 1;Docente;1"_s;
    QTest::newRow("dati professionali") << u"TESSAVORNE"_s
                                        << u"INSERT INTO dati_professionali VALUES ('Stime');"_s + altriDati
                                               + u"(7, 'OCCUPAZIONE', 'Stime', '')"_s
                                        << u"*Occupazione (1)|<Nuovo>|Stime"_s
                                        << u"SELECT cd_matr, DatiProf FROM dati_professionali_dich"_s << u"1;Stime"_s;
    QTest::newRow("solo la nota") << u"FALCORIN"_s
                                  << u"INSERT INTO attivita_specifiche VALUES ('Stime');"
                                     "INSERT INTO attivita_specifiche_dichiarate VALUES (1, 'Stime', 'a');"_s
                                         + altriDati + u"(7, 'ATTIVITA_SPECIFICHE', 'Stime', 'b')"_s
                                  << u"Att.Spec. Note (1)|a|b"_s << u"SELECT * FROM attivita_specifiche_dichiarate"_s
                                  << u"1;Stime;b"_s;
    QTest::newRow("coppie di codici")
        << u"SOLVARIS"_s
        << u"INSERT INTO tb_altri_dati (tipo, cd_base, cd_dettaglio, descr) VALUES ('DP', 90, 0, 'Ente'), "
           "('DP', 90, 1, 'locale'), ('DP', 90, 2, 'statale');"
           "INSERT INTO altri_dati VALUES (1, 'DP', 90, 1, NULL), (1, 'AP', 90, 1, 'a'), (1, 'XX', 90, 1, NULL);"_s
               + altriDati
               + u"(7, 'OCCUPAZIONE', '90_2', 'n'), (7, 'OCCUPAZIONE', 'rotta', 'x'), "
                 "(7, 'ATTIVITA_SPECIFICHE', '90_1', 'b')"_s
        << u"*Occupazione (1)|<Nuovo>|Ente statale Occupazione|Ente locale|<ELIMINATO!> Attività Note (1)|a|b"_s
        << u"SELECT * FROM altri_dati ORDER BY 2"_s << u"1;AP;90;1;b 1;DP;90;2;n 1;XX;90;1;Null"_s;
    QTest::newRow("la nota dell'ufficio resta")
        << u"SOLVARIS"_s
        << u"INSERT INTO tb_altri_dati (tipo, cd_base, cd_dettaglio, descr) VALUES ('DP', 90, 1, 'locale');"
           "INSERT INTO altri_dati VALUES (1, 'DP', 90, 1, 'dal 2020'); UPDATE SorvaneAnagrafica SET SitoWeb = 'x';"_s
               + altriDati + u"(7, 'OCCUPAZIONE', '90_1', NULL)"_s
        << u"Sito Web||x"_s << u"SELECT * FROM altri_dati"_s << u"1;DP;90;1;dal 2020"_s;
    QTest::newRow("ogni attività ha la data e il numero della variazione")
        << u"DORVALIS"_s
        << u"INSERT INTO tb_attivita VALUES ('S', 1, '', 'Uno'), ('S', 2, '', 'Due');"
           "INSERT INTO altreattivita (cd_matr, tipo_att, cd_att, dt_att, Progressivo, ds_descrizione) VALUES "
           "(1, 'S', 1, '2020-01-01', 1, 'a'), (2, 'S', 1, '2020-01-01', 1, 'a');"_s
               + altriDati + u"(7, 'ATTIVITA_SPECIFICHE', '2', 'n'), (7, 'ATTIVITA_SPECIFICHE', '1', 'a')"_s
        << u"*Attività (1)|<NUOVO>|Due *Attività Note (1)|<NUOVO>|n"_s
        << u"SELECT cd_matr, cd_att, ds_descrizione, dt_att, Progressivo FROM altreattivita ORDER BY 1, 2"_s
        << u"1;1;a;2026-03-01;2 1;2;n;2026-03-01;1 2;1;a;2020-01-01;1"_s;
    QTest::newRow("attività di un tipo")
        << u"DORVALIS"_s
        << u"INSERT INTO tb_attivita VALUES ('S', 1, '', 'Uno'), ('S', 2, '', ''), ('S', 3, '', 'Tre');"
           "INSERT INTO altreattivita (cd_matr, tipo_att, cd_att) VALUES (1, 'S', 1), (1, 'S', 2), (1, 'P', 1);"_s
               + altriDati + u"(7, 'ATTIVITA_SPECIFICHE', '3', 'n')"_s
        << u"*Attività (1)|<NUOVO>|Tre *Attività Note (1)|<NUOVO>|n Attività|Uno|<ELIMINATO!> "
           "Attività Note||<ELIMINATO!>"_s
        << u"SELECT tipo_att, cd_att, ds_descrizione, dt_att, Progressivo FROM altreattivita ORDER BY 1, 2"_s
        << u"P;1;Null;Null;Null S;2;Null;Null;Null S;3;n;2026-03-01;1"_s;
}

void TestRevisione::occupazioniEAttivita()
{
    QFETCH(QString, edizione);
    QFETCH(QString, prima);
    QFETCH(QString, domanda);
    Scrivania s(prima, edizione);
    s.impostazioni.ScriviByNome(u"Sorvane"_s, u"1"_s, u"<AltreAbilitazioni>S"_s);
    s.opzioni.FlOccupazioneAgg = s.opzioni.FlAttivitaSpecificheAgg = true;
    QTEST(s.apri().join(u' '), "righe");
    s.accogliCancellazioni();
    QCOMPARE(s.accetta().contains(u"Attenzione, chiave dei dati professionali non trovata!"), prima.contains(u"rotta"));
    QTEST(s.leggi(domanda), "dopo");
}

void TestRevisione::provinciaDiUnAltroOrdine()
{
    for (const auto &[edizione, comune, avvisato] : {std::tuple{u"DORVALIS"_s, u"VICINO"_s, false},
                                                     {u"DORVALIS"_s, u"LONTANO"_s, true},
                                                     {u"MERIDANT"_s, u"VICINO"_s, true},
                                                     {u"FALCORIN"_s, u"LONTANO"_s, false}}) {
        Scrivania s(u"INSERT INTO italia_comuni (Istat, Comune) VALUES ('ZZ99', 'VICINO');"
                    "INSERT INTO italia_comuni_tribunale VALUES ('ZZ99', 999);"
                    "INSERT INTO SorvaneIndirizzo (IdAggiornamento, CodTipoIndirizzo, Comune, Provincia) "
                    "VALUES (7, 'R', '%1', 'MO')"_s.arg(comune),
                    edizione);
        s.sessione.collegio.provincia = u"BO"_s;
        s.sessione.collegio.codiceTribunale = 999;
        s.apri();
        QCOMPARE(s.dialogo.detti().join(QString()).contains(u"di residenza (MO) e dello studio () non"), avvisato);
    }
}

void TestRevisione::rifiuti_data()
{
    QTest::addColumn<QString>("nelFrattempo");
    QTest::addColumn<QString>("testo");
    QTest::newRow("sospeso") << u"UPDATE SorvaneAnagrafica SET Stato = 'S'"_s << u"già stato elaborato"_s;
    QTest::newRow("cambiato") << u"UPDATE ragioniere SET ds_sitoweb = 'altro'"_s << u"sono cambiati"_s;
    QTest::newRow("un altro") << u"UPDATE ragioniere SET cd_fiscale = 'Z'"_s << u"(CF) non corriponde sull'Ravi (Z"_s;
    QTest::newRow("sparito") << u"UPDATE SorvaneAnagrafica SET CdMatr = 9"_s << u"anagrafica non trovata"_s;
    QTest::newRow("guasto") << u"CREATE TEMP TRIGGER t BEFORE UPDATE ON SorvaneAnagrafica "
                               "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s
                            << u"guasto"_s;
}

void TestRevisione::rifiuti()
{
    QFETCH(QString, nelFrattempo);
    QFETCH(QString, testo);
    Scrivania s(u"UPDATE SorvaneAnagrafica SET SitoWeb = 'nuovo', PartitaIVA = '123456789012'"_s);
    s.apri();
    QVERIFY(s.accetta().first().contains(u"'Partita IVA' supera i 11 caratteri"));
    s.scarta({0});
    s.db.eseguiTutti(nelFrattempo);
    QVERIFY(s.accetta().first().contains(testo));
    QVERIFY(s.stato() != u"E" && !s.db.esiste(u"SELECT 1 FROM ragioniere WHERE ds_sitoweb = 'nuovo' OR fl_web"_s));
}

void TestRevisione::secondaPostazione()
{
    Scrivania s(u"UPDATE SorvaneAnagrafica SET SitoWeb = 'nuovo'"_s);
    s.opzioni.lette = false;
    s.apri();
    Database altro(s.db.percorso());
    altro.impostaPostazione({u"ANNA"_s, u"PC2"_s});
    {
        const BloccoRecord blocco(altro, u"ragioniere"_s, 1);
        const QString rifiuto = s.accetta().first();
        QVERIFY(rifiuto.contains(u"ANNA") && rifiuto.contains(u"PC2"));
    }
    QVERIFY(s.accetta({Risposta::No}).first().startsWith(u"Le opzioni di Sorvane non sono state lette"));
    QCOMPARE(s.stato(), u"N"_s);
    const Revisione seconda(s.sessione, s.collegamento, s.opzioni, 7);
    s.accetta({Risposta::Si});
    QVERIFY_THROWS_EXCEPTION(Rifiuto, seconda.accetta());
    QVERIFY_THROWS_EXCEPTION(Rifiuto, seconda.annulla());
    QVERIFY_THROWS_EXCEPTION(Rifiuto, seconda.sospendi());
    QCOMPARE(s.stato(), u"E"_s);
}

PROVA(TestRevisione)
#include "test_review.moc"
