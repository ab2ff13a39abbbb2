#include "exchange/online/link/declared_keys.h"
#include "exchange/online/publish/declared.h"
#include "exchange/online/publish/run.h"
#include "exchange/online/review/review.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/web_flag.h"
#include "support/test_main.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

using namespace Sorvane;

namespace {

// Agrees to all that is proposed, and keeps no history of addresses.
class Segretaria : public DialogoProva
{
public:
    Risposta domanda(const QString &, const QString &, std::initializer_list<Risposta> risposte, Icona,
                     std::optional<Risposta>) override
    {
        return *risposte.begin() == Risposta::Ok ? Risposta::Ok : Risposta::No;
    }
};

// Two members of the sample, published with every option. The office and they themselves change their data at random,
// in any order; each value is new, so that nobody writes what the other has.
class DueParti
{
public:
    DueParti(const QString &edizione, quint32 seme)
        : m_registro(edizione, {}, {}, &m_segretaria),
          m_sessione(m_registro.sessione),
          m_db(m_registro.db),
          m_web(m_sessione, u"*"_s),
          m_caso(seme)
    {
        m_registro.popola();
        m_db.esegui(u"UPDATE SorvaneAnagrafica SET Stato = 'E'"_s); // the sample's own change
        m_registro.impostazioni.ScriviByNome(u"Sorvane"_s, u"1"_s, u"<AltreAbilitazioni>S</AltreAbilitazioni>"_s);
        if (m_sessione.edizione.e({u"LUMERADO", u"DORVALIS"})) // these have none
            m_web.db->esegui(u"DELETE FROM ClienteOpzione WHERE CodOpzione LIKE 'FlgOccupazione%'"_s);
        sincronizza(true);
        for (const Riga &riga : m_web.db->righe(u"SELECT CdMatr, IDAnagrafica FROM Anagrafica WHERE flgRadiato = 0 "
                                                "ORDER BY (SELECT COUNT(*) FROM AnagraficaAltriDati d "
                                                "WHERE d.IDAnagrafica = Anagrafica.IDAnagrafica) DESC, 1 LIMIT 2"_s))
            m_iscritti.emplace_back(riga.intero(0), riga.intero(1));
    }

    // Returns what went wrong.
    QString vivi(int passi)
    {
        for (m_passo = 1; m_passo <= passi && m_errore.isEmpty(); ++m_passo) {
            const auto [cdMatr, IDAnagrafica] = m_iscritti[size_t(m_caso.bounded(2))];
            const int cosa = m_passo == passi ? 9 : m_caso.bounded(10);
            if (cosa < 4)
                cambiaUfficio(cdMatr);
            else if (cosa < 8)
                cambiaIscritto(cdMatr, IDAnagrafica);
            if (cosa >= 8)
                sincronizza(false);
            if (cosa == 9)
                rivedi();
        }
        return m_errore;
    }

    // One of them changes all that he can and is accepted, twice: the second time nothing was empty before. Returns the
    // fields that weren't proposed.
    QStringList cambiaTutto()
    {
        const auto [cdMatr, IDAnagrafica] = m_iscritti.front();
        QStringList scartati;
        for (const QString &nuovo : {u"1"_s, u"2"_s}) {
            cambiaColonne(u"SorvaneAnagrafica"_s, u"Anagrafica"_s, IDAnagrafica, nuovo);
            cambiaColonne(u"SorvaneIndirizzo"_s, u"Indirizzo"_s, IDAnagrafica, nuovo);
            m_web.db->esegui(
                u"UPDATE AnagraficaTitoloStudio SET ds_citta = '%1', ds_votazione = '%1', ds_istituto = '%1', "
                "data_titolo_studio = '%1', ds_matricola = '%1' WHERE IDAnagrafica = ?"_s.arg(nuovo),
                IDAnagrafica);
            m_web.db->esegui(
                u"UPDATE AnagraficaAltriDati SET note = ? WHERE IDAnagrafica = ? AND IDRigaComboAltriDati IN "
                "(SELECT IDRigaCombo FROM LC_AltriDati WHERE TipoCombo = ?)"_s,
                nuovo, IDAnagrafica, comboAttivita); // those of occupations aren't published
            m_web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE IDAnagrafica = ?"_s, IDAnagrafica);
            sincronizza(false);
            Collegamento collegamento(m_sessione);
            const Revisione revisione(m_sessione, collegamento, LeggiOpzioni(collegamento.apri(), m_segretaria),
                                      m_db.valore(u"SELECT MAX(IdAggiornamento) FROM SorvaneAnagrafica"_s).toInt());
            const std::vector<Differenza> &campi = revisione.confronto().differenze;
            if (campi.size() < 30)
                scartati << u"soltanto %1 campi"_s.arg(campi.size());
            for (const Differenza &campo : campi) {
                if (campo.modo.agg == Agg::No)
                    scartati << nuovo + u": "_s + campo.Campo + u'|' + campo.Ravi + u'|' + campo.Web;
            }
            revisione.accetta();
            sincronizza(false);
        }
        return scartati;
    }

private:
    void cambiaColonne(const QString &tabella, const QString &inLinea, int IDAnagrafica, const QString &nuovo)
    {
        static const QStringList sue =
            u"PARTITAIVA EMAIL EMAIL2 LEGALMAIL PECREGINDE SITOWEB CompagniaAssicurazione PRESSO INDIRIZZO PROVINCIA "
            "COMUNE FRAZIONE CAP TEL1 TEL2 TEL3 FAX1 FAX2 FAX3"_s.split(u' ');
        QStringList cambi;
        for (const ColonnaSchema &colonna : m_sessione.schema.tabella(tabella)->colonne) {
            const QString &nome = colonna.nome;
            if (nome.startsWith(u"FLG") || nome == u"NEWSLETTER")
                cambi << nome + u" = 1 - "_s + nome;
            else if (nome.startsWith(u"DATA") && nome != u"DATANASCITA")
                cambi << nome + u" = '200%1-02-03'"_s.arg(nuovo);
            else if (nome.startsWith(u"NUMISCR") || nome.startsWith(u"REGIONE") || sue.contains(nome))
                cambi << nome + (nome == u"CompagniaAssicurazione" ? u"Professionale"_s : QString())
                             + u" = '%1'"_s.arg(nuovo);
        }
        m_web.db->esegui(u"UPDATE %1 SET %2 WHERE IDAnagrafica = ?"_s.arg(inLinea, cambi.join(u", "_s)), IDAnagrafica);
    }

    using Voci = std::map<QString, QString>; // "RECAPITO|VIA 12", with its telephone
    struct Variazione
    {
        int cdMatr = 0;
        std::map<QString, std::optional<QString>> cambi; // nothing for what he has removed
        std::set<QString> nuove; // of them
    };

    Voci voci(int cdMatr)
    {
        Voci trovate;
        for (const Riga &riga : m_db.righe(
                 u"SELECT 'EMAIL', ds_internet FROM ragioniere WHERE cd_matr = ?1 "
                 "UNION ALL SELECT 'TELEFONO', nr_tl_res FROM ragioniere WHERE cd_matr = ?1 "
                 "UNION ALL SELECT 'RECAPITO|' || ds_indirizzo, nr_telefono FROM altri_recapiti WHERE cd_classe = 'C' "
                 "AND cd_matr = ?1 "
                 "UNION ALL SELECT 'TITOLO|' || progressivo, ds_citta FROM titolo_studio_rag WHERE cd_matr = ?1 "
                 "UNION ALL SELECT 'OCCUPAZIONE|' || occupazione, '' FROM occupazioni_dichiarate WHERE cd_matr = ?1 "
                 "UNION ALL SELECT 'OCCUPAZIONE|' || DatiProf, note FROM dati_professionali_dich WHERE cd_matr = ?1 "
                 "UNION ALL SELECT 'ATTIVITA_SPECIFICHE|' || attspec, ds_note FROM attivita_specifiche_dichiarate "
                 "WHERE cd_matr = ?1 "
                 "UNION ALL SELECT IIF(tipo_att = 'S', 'ATTIVITA_SPECIFICHE|', tipo_att) || cd_att, ds_descrizione "
                 "FROM altreattivita WHERE cd_matr = ?1 "
                 "UNION ALL SELECT CASE tipo WHEN 'DP' THEN 'OCCUPAZIONE|' WHEN 'AP' THEN 'ATTIVITA_SPECIFICHE|' "
                 "ELSE tipo END || cd_base || '_' || cd_dettaglio, ds_note FROM altri_dati WHERE cd_matr = ?1"_s,
                 cdMatr))
            trovate[riga.testo(0)] = riga.testo(1);
        return trovate;
    }

    void cambiaUfficio(int cdMatr)
    {
        const QString nuovo = QString::number(m_passo);
        if (const int cosa = m_caso.bounded(7); cosa == 0) {
            m_db.esegui(u"UPDATE ragioniere SET ds_internet = ? WHERE cd_matr = ?"_s, nuovo, cdMatr);
        } else if (cosa == 1) {
            m_db.esegui(u"UPDATE ragioniere SET nr_tl_res = ? WHERE cd_matr = ?"_s, nuovo, cdMatr);
        } else if (cosa == 2) {
            AltriRecapiti::aggiungi(m_sessione, u"C"_s, cdMatr, {{u"ds_indirizzo"_s, u"VIA "_s + nuovo}});
        } else if (cosa <= 4) {
            const std::vector<Record> recapiti = m_db.tutte(
                u"SELECT rowid AS riga, * FROM altri_recapiti WHERE cd_classe = 'C' AND cd_matr = ?"_s, cdMatr);
            if (recapiti.empty())
                return;
            Record recapito = recapiti[size_t(m_caso.bounded(int(recapiti.size())))];
            if (cosa == 3)
                AltriRecapiti::elimina(m_sessione, recapito);
            else
                AltriRecapiti::modifica(m_sessione, recapito, {{u"nr_telefono"_s, nuovo}});
        } else if (cosa == 5) {
            const int numero =
                m_db.valore(u"SELECT MAX(progressivo) FROM titolo_studio_rag WHERE cd_matr = ?"_s, cdMatr).toInt() + 1;
            m_db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, ds_citta) "
                        "SELECT ?, ?, MIN(cd_titolo), ? FROM titolo_studio"_s,
                        cdMatr, numero, nuovo);
        } else {
            dichiaraAttivita(cdMatr, nuovo);
        }
        FlagWeb::imposta(m_sessione, cdMatr);
    }

    void dichiaraAttivita(int cdMatr, const QString &nota)
    {
        const Voci sue = voci(cdMatr);
        for (const VoceDichiarata &attivita : Sorvane::attivita(m_sessione, u"S"_s)) {
            const QString voce = comboAttivita + u'|' + attivita.chiave;
            if (sue.contains(voce) || !m_dichiarate.insert(voce).second)
                continue;
            if (m_sessione.edizione.e({u"SOLVARIS"})) {
                const auto codici = GetChiaveDoppia(attivita.chiave).value();
                m_db.esegui(u"INSERT INTO altri_dati VALUES (?, 'AP', ?, ?, ?)"_s, cdMatr, codici.first, codici.second,
                            nota);
            } else if (m_sessione.edizione.e({u"DORVALIS"})) {
                m_db.esegui(u"INSERT INTO altreattivita (cd_matr, tipo_att, cd_att, ds_descrizione) "
                            "VALUES (?, 'S', ?, ?)"_s,
                            cdMatr, attivita.chiave.toInt(), nota);
            } else {
                m_db.esegui(u"INSERT INTO attivita_specifiche_dichiarate VALUES (?, ?, ?)"_s, cdMatr, attivita.chiave,
                            nota);
            }
            return;
        }
    }

    void cambiaIscritto(int cdMatr, int IDAnagrafica)
    {
        Database &web = *m_web.db;
        const QString nuovo = QString::number(m_passo);
        auto &[chi, cambi, nuove] = m_inCorso[cdMatr];
        const auto una = [&](const QString &sql) {
            const std::vector<Record> righe = web.tutte(sql, IDAnagrafica);
            return righe.empty() ? std::nullopt : std::optional(righe[size_t(m_caso.bounded(int(righe.size())))]);
        };
        const QString altri = u"SELECT IDIndirizzo, Indirizzo FROM Indirizzo WHERE IDAnagrafica = ? "
                              "AND CodTipoIndirizzo IN ('1', '2', '3') ORDER BY 1"_s;
        if (const int cosa = m_caso.bounded(7); cosa == 0) {
            web.esegui(u"UPDATE Anagrafica SET email = ? WHERE IDAnagrafica = ?"_s, nuovo, IDAnagrafica);
            cambi[u"EMAIL"_s] = nuovo;
        } else if (cosa == 1) {
            web.esegui(u"UPDATE Indirizzo SET Tel1 = ? WHERE IDAnagrafica = ? AND CodTipoIndirizzo = 'R'"_s, nuovo,
                       IDAnagrafica);
            cambi[u"TELEFONO"_s] = nuovo;
        } else if (cosa == 2) {
            for (const QString &posto : {u"1"_s, u"2"_s, u"3"_s}) {
                if (web.esiste(u"SELECT 1 FROM Indirizzo WHERE IDAnagrafica = ? AND CodTipoIndirizzo = ?"_s,
                               IDAnagrafica, posto))
                    continue;
                web.esegui(u"INSERT INTO Indirizzo (IDAnagrafica, CodTipoIndirizzo, Indirizzo, Tel1) "
                           "VALUES (?, ?, ?, '')"_s,
                           IDAnagrafica, posto, u"VIA "_s + nuovo);
                cambi[u"RECAPITO|VIA "_s + nuovo] = QString();
                nuove.insert(u"RECAPITO|VIA "_s + nuovo);
                break;
            }
        } else if (cosa <= 4) {
            const auto recapito = una(altri);
            if (!recapito)
                return;
            const QString voce = u"RECAPITO|"_s + recapito->testo(1);
            if (cosa == 3) {
                web.esegui(u"DELETE FROM Indirizzo WHERE IDIndirizzo = ?"_s, recapito->intero(0));
                cambi[voce] = std::nullopt;
            } else {
                web.esegui(u"UPDATE Indirizzo SET Tel1 = ? WHERE IDIndirizzo = ?"_s, nuovo, recapito->intero(0));
                cambi[voce] = nuovo;
            }
        } else if (cosa == 5) {
            const auto titolo =
                una(u"SELECT Progressivo FROM AnagraficaTitoloStudio WHERE IDAnagrafica = ? ORDER BY 1"_s);
            if (!titolo)
                return;
            web.esegui(u"DELETE FROM AnagraficaTitoloStudio WHERE IDAnagrafica = ? AND Progressivo = ?"_s, IDAnagrafica,
                       titolo->intero(0));
            cambi[u"TITOLO|"_s + titolo->testo(0)] = std::nullopt;
        } else {
            const auto dichiarata = una(u"SELECT IDRigaCombo, TipoCombo, KeyKestrova FROM AnagraficaAltriDati "
                                        "JOIN LC_AltriDati ON IDRigaCombo = IDRigaComboAltriDati "
                                        "WHERE IDAnagrafica = ? ORDER BY 1"_s);
            if (!dichiarata)
                return;
            web.esegui(u"DELETE FROM AnagraficaAltriDati WHERE IDAnagrafica = ? AND IDRigaComboAltriDati = ?"_s,
                       IDAnagrafica, dichiarata->intero(0));
            cambi[dichiarata->testo(1) + u'|' + dichiarata->testo(2)] = std::nullopt;
        }
        web.esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE IDAnagrafica = ?"_s, IDAnagrafica);
    }

    void sincronizza(bool tutte)
    {
        const int ultima = m_db.valore(u"SELECT MAX(IdAggiornamento) FROM SorvaneAnagrafica"_s).toInt();
        Spettatore nessuno;
        const Opzioni opzioni = LeggiOpzioni(clsSorvane(m_sessione), m_segretaria);
        Sincronizzazione(m_sessione, {.opzioni = opzioni, .tutte = tutte}, nessuno);
        for (const Riga &nuova :
             m_db.righe(u"SELECT IdAggiornamento, CDMATR FROM SorvaneAnagrafica WHERE IdAggiornamento > ?"_s, ultima)) {
            m_variazioni[nuova.intero(0)] = m_inCorso[nuova.intero(1)];
            m_variazioni[nuova.intero(0)].cdMatr = nuova.intero(1);
        }
        m_inCorso.clear();
    }

    void rivedi()
    {
        Collegamento collegamento(m_sessione);
        const Opzioni opzioni = LeggiOpzioni(collegamento.apri(), m_segretaria);
        std::map<int, Variazione> variazioni = std::exchange(m_variazioni, {});
        for (const auto &[id, variazione] : variazioni) {
            Voci attese = voci(variazione.cdMatr);
            const Revisione revisione(m_sessione, collegamento, opzioni, id);
            const bool accolta = m_caso.bounded(6) > 0;
            if (revisione.confronto().differenze.empty())
                revisione.chiudiSenzaDifferenze();
            else
                accolta ? revisione.accetta() : revisione.annulla();
            for (const auto &[voce, valore] : variazione.cambi) {
                // What has gone here since stays away, and so does an address that was refused.
                if (!accolta || (!attese.contains(voce) && !variazione.nuove.contains(voce)))
                    continue;
                attese.erase(voce);
                if (valore)
                    attese[voce] = *valore;
            }
            if (const Voci dopo = voci(variazione.cdMatr); dopo != attese && m_errore.isEmpty())
                m_errore = u"Passo %1, variazione %2\n"_s.arg(m_passo).arg(id) + differenza(attese, dopo)
                           + m_db.valore(u"SELECT Differenze FROM SorvaneAnagrafica WHERE IdAggiornamento = ?"_s, id)
                                 .toString();
        }
    }

    static QString differenza(const Voci &attese, const Voci &dopo)
    {
        QString testo;
        for (const auto &[voce, valore] : attese) {
            if (!dopo.contains(voce))
                testo += u"manca %1\n"_s.arg(voce);
            else if (dopo.at(voce) != valore)
                testo += u"%1 è %2, non %3\n"_s.arg(voce, dopo.at(voce), valore);
        }
        for (const auto &[voce, valore] : dopo) {
            if (!attese.contains(voce))
                testo += u"c'è ancora %1\n"_s.arg(voce);
        }
        return testo;
    }

    Segretaria m_segretaria;
    RegistroProva m_registro;
    Sessione &m_sessione;
    Database &m_db;
    SorvaneProva m_web;
    QRandomGenerator m_caso;
    std::vector<std::pair<int, int>> m_iscritti;
    int m_passo = 0;
    QString m_errore;
    std::map<int, Variazione> m_inCorso; // by member, since the last run
    std::map<int, Variazione> m_variazioni; // that wait for their review
    std::set<QString> m_dichiarate;
};

} // namespace

class TestDueParti : public QObject
{
    Q_OBJECT

private slots:
    void nienteSiPerde_data()
    {
        QTest::addColumn<QString>("edizione");
        for (const Edizione &edizione : Edizione::tutte())
            QTest::newRow(qPrintable(edizione.codice)) << edizione.codice;
    }
    // What the office has added, changed or not published is still there, and what the member has removed is gone.
    void nienteSiPerde()
    {
        QFETCH(QString, edizione);
        // Others are tried with SEME=7 PASSI=200.
        const int seme = qEnvironmentVariable("SEME", QString::number(edizione.size())).toInt();
        const int passi = qEnvironmentVariable("PASSI", u"40"_s).toInt();
        QCOMPARE(DueParti(edizione, quint32(seme)).vivi(passi), QString());
    }

    void cioCheCambiaLuiEProposto()
    {
        for (const QString &edizione : {u"FALCORIN"_s, u"SOLVARIS"_s, u"LUMERADO"_s}) // with fields of their own
            QCOMPARE(DueParti(edizione, 1).cambiaTutto().join(u'\n'), QString());
    }
};

PROVA(TestDueParti)
#include "test_both_sides.moc"
