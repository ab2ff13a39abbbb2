#include "sample/site.h"

namespace {

// What hangs on a member besides his own record: now this, now that.
class Dettagli
{
public:
    Dettagli(Cantiere &cantiere, int cdMatr, QDate iscrizione) : m(cantiere), m_cdMatr(cdMatr), m_iscrizione(iscrizione)
    {
    }

    void titoli();
    void lingue();
    void altroRecapito();
    void cambiIndirizzo();
    void dichiarazioni();
    void consensi();
    void disciplinare();

private:
    Cantiere &m;
    const int m_cdMatr;
    const QDate m_iscrizione;
};

void Dettagli::titoli()
{
    const int quanti = m.caso.ogni(6) ? 2 : 1;
    for (int progressivo = 1; progressivo <= quanti; ++progressivo) {
        m.db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, tipo_studio, data_titolo_studio, "
                    "ds_votazione, ds_istituto, ds_citta) SELECT ?, ?, cd_titolo, tipo_studio, ?, ?, ?, 'BOLOGNA' "
                    "FROM titolo_studio WHERE cd_titolo = ?"_s,
                    m_cdMatr, progressivo, QString::number(m_iscrizione.year() - 3 + progressivo),
                    QString::number(m.caso.tra(60, 100)),
                    progressivo == 1 ? u"I.T.I. DEL PORTO"_s : u"UNIVERSITÀ DEGLI STUDI"_s,
                    progressivo == 1 ? m.caso.tra(1, 3) : m.caso.tra(5, 8));
    }
}

void Dettagli::lingue()
{
    const int quante = m.caso.tra(0, 2);
    for (int progressivo = 1; progressivo <= quante; ++progressivo)
        m.db.esegui(u"INSERT INTO lingue_rag VALUES (?, ?, ?, ?)"_s, m_cdMatr, progressivo, progressivo,
                    m.caso.tra(1, 3));
}

void Dettagli::altroRecapito()
{
    const Domicilio altro = m.anagrafe.recapito();
    m.db.esegui(u"INSERT INTO altri_recapiti VALUES ('C', ?, 1, ?, ?, ?, ?, ?, ?, NULL, ?)"_s, m_cdMatr,
                m.caso.ogni(2) ? u"STUDIO TECNICO"_s : QString(), altro.indirizzo, altro.comune.cap, altro.comune.nome,
                altro.comune.provincia, altro.telefono, m.caso.ogni(3));
    m.db.esegui(u"UPDATE ragioniere SET progressivo_recapito = 1 WHERE cd_matr = ?"_s, m_cdMatr);
}

void Dettagli::cambiIndirizzo()
{
    const int quanti = m.caso.tra(1, 3);
    for (int progressivo = 1; progressivo <= quanti; ++progressivo) {
        const Domicilio nuovo = m.anagrafe.recapito();
        m.db.esegui(
            u"INSERT INTO tb_indirizzo (cd_matr, progressivo, dt_cambio, tipo, ds_ind, ds_comune, ds_cap, cd_prov, "
            "nr_tel) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
            m_cdMatr, progressivo, m_iscrizione.addDays(progressivo * m_iscrizione.daysTo(m.misura.oggi) / 4),
            m.caso.ogni(2) ? u"S"_s : u"R"_s, nuovo.indirizzo, nuovo.comune.nome, nuovo.comune.cap,
            nuovo.comune.provincia, nuovo.telefono);
    }
}

void Dettagli::dichiarazioni()
{
    m.db.esegui(u"INSERT INTO altri_dati VALUES (?, 'AP', ?, 0, NULL), (?, 'DP', 1, ?, NULL)"_s, m_cdMatr,
                m.caso.tra(1, 2), m_cdMatr, m.caso.tra(1, 2));
    m.db.esegui(
        u"INSERT INTO dati_professionali_dich SELECT ?, DatiProf, NULL FROM dati_professionali WHERE rowid % 3 = ?"_s,
        m_cdMatr, m.caso.tra(0, 2));
    m.db.esegui(u"INSERT INTO occupazioni_dichiarate VALUES (?, 'Libero professionista', 1)"_s, m_cdMatr);
}

void Dettagli::consensi()
{
    m.db.esegui(u"INSERT INTO privacy (id, classe, cd_matr, aut_email, aut_legalmail, aut_studio, aut_tel_studio1, "
                "data_autorizzazione) VALUES (1, 'C', ?, ?, 1, 1, ?, ?)"_s,
                m_cdMatr, m.caso.ogni(2), m.caso.ogni(2), m_iscrizione);
}

void Dettagli::disciplinare()
{
    const QDate inizio = m.misura.oggi.addDays(-m.caso.tra(30, 900));
    const bool chiuso = m.caso.ogni(2);
    m.db.esegui(u"INSERT INTO disciplinare (cd_matr, id_tipo_disciplinare, descrizione, dt_istruttoria, dt_chiusura, "
                "tipo_provvedimento) VALUES (?, ?, 'Procedimento d''ufficio', ?, ?, ?)"_s,
                m_cdMatr, m.caso.tra(1, 3), inizio, chiuso ? inizio.addDays(25) : QDate(),
                chiuso ? m.caso.tra(1, 3) : 0);
}

// What the lists by qualification and instrument select on.
void aggiungiQualifiche(Database &db)
{
    db.eseguiTutti(
        u"UPDATE ragioniere SET \"legge494/96\" = cd_matr % 4 = 0, \"legge46/90\" = cd_matr % 5 = 0, "
        "fl_ctg = cd_matr % 9 = 0 WHERE cd_matr > 0;"
        "UPDATE ragioniere SET legge818 = printf('BO%05dP%05d', nr_collegio, cd_matr), "
        "Requisiti818 = 'ART. 3 - a,b', dt_delibera818 = date(dt_iscrizione, '+1 month') "
        "WHERE cd_matr > 0 AND cd_matr % 7 = 0 AND nr_collegio > 0;"
        "UPDATE ragioniere SET dt_modifica818 = date(dt_delibera818, '+1 year') WHERE cd_matr % 14 = 0;"
        "INSERT INTO strumentazioni_dichiarate SELECT cd_matr, strumentazione FROM ragioniere, strumentazioni "
        "WHERE cd_matr > 0 AND cd_matr % 3 = 0 AND (cd_matr + strumentazioni.rowid) % 4 = 0"_s);
}

// Lists that the unloading gathers: specific activities and stamps.
void aggiungiElenchi(Database &db)
{
    db.eseguiTutti(
        u"INSERT INTO attivita_specifiche_dichiarate (cd_matr, attspec) SELECT cd_matr, attspec "
        "FROM ragioniere, attivita_specifiche WHERE cd_matr > 0 AND (cd_matr + attivita_specifiche.rowid) % 5 = 0;"
        "INSERT INTO tb_sigilli (cd_matr, Progressivo, numero, dt_sigillo, fl_consegnato) "
        "SELECT cd_matr, 1, nr_collegio, date(dt_iscrizione, '+1 month'), 1 FROM ragioniere "
        "WHERE cd_matr > 0 AND cd_matr % 4 = 2 AND nr_collegio > 0"_s);
}

} // namespace

void aggiungiDettagli(Cantiere &cantiere)
{
    Caso &caso = cantiere.caso;
    for (const Record &membro :
         cantiere.db.tutte(u"SELECT cd_matr, dt_prima_iscrizione FROM ragioniere WHERE cd_matr > 0 "
                           "ORDER BY cd_matr"_s)) {
        Dettagli dettagli(cantiere, membro.intero(0), membro.data(1));
        dettagli.titoli();
        dettagli.lingue();
        if (caso.ogni(5))
            dettagli.altroRecapito();
        if (caso.ogni(3))
            dettagli.cambiIndirizzo();
        if (caso.ogni(2))
            dettagli.dichiarazioni();
        if (caso.percento(80))
            dettagli.consensi();
        if (caso.ogni(40))
            dettagli.disciplinare();
    }
    aggiungiQualifiche(cantiere.db);
    aggiungiElenchi(cantiere.db);
    // The council: offices are events too.
    static constexpr std::array cariche{u"PR", u"VP", u"SG", u"TS", u"CN", u"CN", u"CN"};
    const auto consiglieri = cantiere.db.tutte(u"SELECT cd_matr, ds_cognome, ds_nome FROM ragioniere WHERE "
                                               "cd_stato_attuale = 'IS' ORDER BY cd_matr LIMIT ? OFFSET 5"_s,
                                               int(cariche.size()));
    for (size_t i = 0; i < consiglieri.size(); ++i) {
        const QString carica = QStringView(cariche[i]).toString();
        cantiere.db.esegui(
            u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, dt_evento) VALUES (?, 'CS', ?, ?)"_s,
            consiglieri[i].intero(0), carica, cantiere.misura.oggi.addDays(-400));
        cantiere.db.esegui(u"UPDATE ragioniere SET Carica = ? WHERE cd_matr = ?"_s, carica, consiglieri[i].intero(0));
    }
    cantiere.db.esegui(
        u"UPDATE collegio_provinciale SET cd_matr_pres = ?, ds_cognome_pres = ?, ds_nome_pres = ?, "
        "cd_matr_vpres = ?, ds_cognome_vpres = ?, ds_nome_vpres = ?, cd_matr_seg = ?, seg_cognome = ?, "
        "seg_nome = ?, ds_ind = 'PIAZZA DEI MESTIERI, 1', cd_cap = '40100', nr_tl_collegio = '051 0001000', "
        "e_mail = 'segreteria@ordine.example', legalmail = 'ordine@pec.example', cd_piva = '00000000000', "
        "cod_ipa = 'ord_prova', "
        "cd_natura_ente = 15, cod_ipa = 'ord_es'"_s,
        consiglieri[0].valori(), consiglieri[1].valori(), consiglieri[2].valori());
}
