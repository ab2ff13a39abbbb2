#include "office.h"
#include "protocol/prints/lists/register_list.h"
#include "protocol/service/pickers.h"
#include "support/stand_in.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

// "2003/2/5", "2005//5"
Estremo estremo(const QString &testo)
{
    const auto parte = [&](int posto) {
        const QString cifre = testo.section(u'/', posto, posto);
        return cifre.isEmpty() ? std::nullopt : std::optional(cifre.toInt());
    };
    return {parte(0), parte(1), parte(2)};
}

// Beside the correspondent's 14 to 17: 20 to the member, 21 to a list with both, 22 to an empty list, 23 free text.
struct ConListe : Segreteria
{
    ConListe()
    {
        const auto a = [this](int numero, const QVariant &tipo, int id, QVariantMap altro = {}) {
            altro.insert({{u"tipo_corrispondente"_s, tipo}, {u"id_corrispondente"_s, id}});
            voce(numero, u"OUT"_s, u"Quota 100%"_s, dialogo.oggi(), altro);
        };
        db.eseguiTutti(u"INSERT INTO prot_liste VALUES (7, 'Enti'), (8, 'Vuota');"
                       "INSERT INTO prot_uo (id_uo, descrizione) VALUES (1, 'Cassa')"_s);
        a(20, u"A"_s, rossi, {{u"Riferimento"_s, u"AB/1"_s}, {u"cd_utente"_s, u"PROVA"_s}});
        a(21, u"L"_s, 7, {{u"Riferimento"_s, u"1/AB"_s}, {u"id_uo"_s, 1}});
        a(22, u"L"_s, 8, {{u"archivio"_s, u"SCAFFALE"_s}});
        a(23, {}, 0, {{u"mittdest_ext"_s, u"Un passante"_s}});
        voce(1, u"INT"_s, u"Verbale"_s);
        db.eseguiTutti(u"INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 21, 7, 'C', 1), (2026, 0, 21, 7, 'A', 1), "
                       "(2026, 0, 21, 7, 'P', 99), (2025, 0, 21, 7, 'A', 1);"
                       "INSERT INTO prot_reg_contenuti VALUES (2026, 0, 20, 'OUT', 1), (2026, 0, 20, 'OUT', 2), "
                       "(2026, 0, 15, 'IN', 2)"_s);
    }
    QString righe()
    {
        return leggi(u"SELECT id_prot || substr(Denominazione, 1, 1) FROM ProtInOut ORDER BY id_prot, Denominazione"_s)
            .join(u' ');
    }
};

} // namespace

class TestLists : public QObject
{
    Q_OBJECT

private slots:
    void bounds()
    {
        // 2002 and 2003 have the numbers 1 to 9 in each of three months; 2004 and 2005 the numbers 1 to 9.
        RegistroProva prova;
        prova.db.eseguiTutti(
            u"CREATE TEMP TABLE voci AS SELECT a.value AS anno, m.value AS mese, n.value AS id_prot "
            "FROM json_each('[2002,2003,2004,2005]') a, json_each('[0,1,2,3]') m, json_each('[1,2,3,4,5,6,7,8,9]') n "
            "WHERE (a.value < 2004) = (m.value > 0)"_s);
        // From | to | the first and last entry found, as yymn | the description.
        const QStringList casi{
            u"//3|//5|211 509|"_s,
            u"2003//3|2003//5|311 339|Anno 2003"_s,
            u"2003/2/3|2003/2/3|323 323|Anno 2003, mese 2, prot. nr. 3"_s,
            u"2003/2/3|2003/2/5|323 325|Anno 2003, mese 2, dal prot. nr. 3 al prot. nr. 5"_s,
            u"2003/2/3|2003/2|323 329|Anno 2003, mese 2, dal prot. nr. 3"_s,
            u"2003/1/5|2003/2/3|315 323|Anno 2003, dal mese 1 prot. nr. 5 al mese 2 prot. nr. 3"_s,
            u"2003/1/5|2003/2|315 329|Anno 2003, dal mese 1 prot. nr. 5 all'ultimo numero del mese 2"_s,
            u"2003/2|2003/3/3|321 333|Anno 2003, dal primo numero del mese 2 al mese 3 prot. nr. 3"_s,
            u"2003/2|2003//3|321 339|Anno 2003, dal primo numero del mese 2"_s,
            u"2003//5|2003/2/3|311 323|Anno 2003, fino al mese 2 prot. nr. 3"_s,
            u"2003|2003/2|311 329|Anno 2003, fino all'ultimo numero del mese 2"_s,
            u"2004/0/3|2004/0/5|403 405|Anno 2004, dal prot. nr. 3 al nr. 5"_s,
            u"2004/0|2004/0/5|401 405|Anno 2004, fino al prot. nr. 5"_s,
            u"2002/2/5|2003/1/3|225 313|dal prot. nr. 5 del mese 2 anno 2002, fino al prot. nr. 3 del mese 1 anno 2003"_s,
            u"2002/2|2003/1|221 319|dal primo protocollo del mese 2 anno 2002, fino all'ultimo protocollo del mese 1 anno 2003"_s,
            u"2003//5||311 509|dal primo protocollo dell'anno 2003"_s,
            u"|2002//5|211 239|fino all'ultimo protocollo dell'anno 2002"_s,
            u"2003/3/5|2004/0/3|335 403|dal prot. nr. 5 del mese 3 anno 2003, fino al prot. nr. 3 anno 2004"_s,
            u"2004/0/5|2005/0/3|405 503|dal prot. nr. 5 anno 2004, fino al prot. nr. 3 anno 2005"_s,
            u"2004/0|2005/0|401 509|dal primo protocollo dell'anno 2004, fino all'ultimo protocollo dell' anno 2005"_s,
            u"|2004/0/3|211 403|fino al prot. nr. 3 anno 2004"_s};
        for (const QString &caso : casi) {
            const QStringList parti = caso.split(u'|');
            const FiltroStampa filtro = filtroEstremi(estremo(parti[0]), estremo(parti[1]), 2004);
            const QStringList trovate = colonnaDi(
                prova.db,
                u"SELECT (anno % 10) || mese || id_prot FROM voci WHERE TRUE%1 ORDER BY 1"_s.arg(filtro.dove.testo),
                filtro.dove.valori);
            QCOMPARE(QStringList({parti[0], parti[1], trovate.value(0) + u' ' + trovate.value(trovate.size() - 1),
                                  filtro.descrizione.join(u", ")})
                         .join(u'|'),
                     caso);
        }
    }

    void selections()
    {
        ConListe prova;
        const std::vector<std::tuple<SelezioneStampa, QString, QString>> casi{
            {{}, u"14C 15C 16C 17C 20R 21C 21R 22V 23U"_s, u"Protocollo Ingresso e Uscita"_s},
            {{.tipo = u"IN"_s, .dal = prova.venerdi}, u"15C 17C"_s, u"Solo Prot. Ingresso, dal 13/03/2026"_s},
            {{.tipo = u"INT"_s, .parola = u"erba"_s},
             u"1C"_s,
             u"Protocollo Interno, oggetto contente la parola 'erba'"_s},
            {{.al = prova.venerdi, .parola = u"%"_s}, {}, u"fino al 13/03/2026, oggetto contenente la parola '%'"_s},
            {{.riferimento = u"AB"_s}, u"20R"_s, u"nr. riferimento= AB"_s},
            {{.archivio = u"SCAF"_s}, u"22V"_s, u"archivio= SCAF"_s},
            {{.idUo = 1}, u"21C 21R"_s, u"Unità Organizzativa 'Cassa'"_s},
            {{.argomenti = {1, 2}}, u"15C 20R"_s, u"Argomenti: Contabilità, Iscritti"_s},
            {{.parte = {u"A"_s, 1}}, u"20R 21R"_s, u"solo Professionista"_s},
            {{.tipo = u"OUT"_s, .parte = {u"C"_s}}, u"16C 21C"_s, u"Solo Prot. Uscita"_s},
            {{.parte = {u"L"_s, 7}}, u"21C 21R"_s, u"solo Lista"_s},
            {{.dal = prova.venerdi, .al = prova.venerdi, .primo = {.numero = 15}, .ultimo = {.numero = 16}},
             u"15C 16C"_s,
             u"Anno 2026, dal prot. nr. 15 al nr. 16"_s},
            {{.parola = QString(300, u'x')}, {}, u"xxx..."_s}};
        for (const auto &[selezione, righe, fine] : casi) {
            const QString sottotitolo = PreparaProtInOut(prova.sessione, selezione);
            QVERIFY2(sottotitolo.endsWith(fine) && sottotitolo.size() <= 254, qPrintable(sottotitolo));
            QCOMPARE(prova.righe(), righe);
        }

        QVERIFY(rifiutoDi([&] { PreparaProtInOut(prova.sessione, {.primo = {.numero = 15}}); }).contains(u"l'anno"));

        prova.sessione.utente.livello = u"2"_s;
        prova.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, 1);
        QVERIFY(PreparaProtInOut(prova.sessione, {.conArgomenti = true}).startsWith(u"Operatore: PROVA, "));
        QCOMPARE(prova.leggi(u"SELECT Contenuti FROM ProtInOut"_s), QStringList{u"Iscritti\r\nContabilità\r\n"_s});
        prova.db.esegui(u"INSERT INTO prot_reg_att (anno, mese, id_prot, tipo, cd_utente, cd_notifica) "
                        "SELECT anno, mese, id_prot, tipo, 'PROVA', 'S' FROM prot_registrazione"_s);
        PreparaProtInOut(prova.sessione, {});
        QCOMPARE(prova.righe(), u"20R"); // not what colleagues have registered, though he may read it
        prova.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, 2);
        prova.db.eseguiTutti(u"INSERT INTO prot_workflow (id_workflow, Utenti) VALUES (1, 'PROVA');"
                             "UPDATE prot_contenuti SET id_workflow = 1 WHERE id = 1"_s);
        PreparaProtInOut(prova.sessione, {});
        QCOMPARE(prova.righe(), u"20R");
        PreparaProtInOut(prova.sessione, {.argomenti = {2}});
        QCOMPARE(prova.righe(), QString());
    }

    void page()
    {
        ConListe prova;
        const Controfigura ricerca(u"frmProtRicCorrispondente",
                                   Passaggio{.dati = CorrispondenteScelto{{u"L"_s, 7}, u"Enti"_s}, .confermato = true});
        const auto finestra = prova.apri(0);
        finestra->scrivi(u"mskAnnoProtDal", u"2026");
        QVERIFY(finestra->testo(u"mskMeseProtDal") == u"0" && !finestra->attivo(u"mskMeseProtDal"));
        finestra->scrivi(u"mskDataProtAl", u"31/02/2026");
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Data non valida !\nCampo: Alla data"_s});
        finestra->premi(u"cmdannulla");
        QVERIFY(finestra->attivo(u"mskMeseProtDal") && !finestra->attivo(u"cmdCorrispondente"));

        finestra->premi(u"optDest2");
        finestra->premi(u"cmdCorrispondente");
        QCOMPARE(ricerca.ricevuto().operazione, u"SL");
        finestra->spunta(u"chkAnteprima", false);
        QCOMPARE(prova.premi(*finestra, u"cmdStampa0"_s), QString());
        const QString testo = prova.stampato();
        QVERIFY2(testo.contains(u"solo Lista") && testo.contains(u"COMUNE [Enti]") && !testo.contains(u"Vuota"),
                 qPrintable(testo));

        finestra->premi(u"optProt1");
        QVERIFY(!finestra->visibile(u"optDest2") && finestra->spuntato(u"optDest4"));
        finestra->scegli(u"cmbStampanti", u"Tesserini");
        finestra->premi(u"cmdStampa1");
        const auto etichette = prova.dialogo.stampati().at(0);
        QCOMPARE(etichette.stampante, u"Tesserini");
        QCOMPARE(testoDelPdf(leggiFile(etichette.pdf)).count(u"Bologna"), 3);

        const auto interno = prova.apri(1);
        QVERIFY(!interno->visibile(u"optDest2") && !interno->visibile(u"optProt1"));
        prova.sessione.utente = {.codice = u"ANNA"_s, .livello = u"2"_s, .diritti = {{Area::Protocollo, Aprire}}};
        QVERIFY(prova.apri(0)->visibile(u"optDest3")); // the trainees' letters are the protocol's
    }
};

PROVA(TestLists)
#include "test_lists.moc"
