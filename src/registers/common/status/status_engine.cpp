#include "registers/common/status/status_engine.h"

#include "core/setting_names.h"
#include "registers/common/status/status_conditions.h"

namespace {

Condizione delMembro(const QString &colonna, int cdMatr)
{
    return cdMatr ? Condizione{u" AND "_s + colonna + u" = ?"_s, {cdMatr}} : Condizione{};
}

// The last event of each group that has taken effect. On one day a cancellation for a passage comes first, then the
// registrations, then the other cancellations; what remains goes by order of entry.
Condizione ultimiEventi(const QString &gruppo, const Condizione &quali, int cdMatr, bool perDelibera = false)
{
    const Condizione membro = delMembro(u"s.cd_matr"_s, cdMatr);
    return {u"SELECT * FROM (SELECT *, row_number() OVER (PARTITION BY "_s + gruppo
                + u" ORDER BY decorrenza DESC, CASE WHEN cd_tip_evento = 'IS' THEN 1 "
                  "WHEN cd_mot_evento IN ('TA', 'TE') THEN 0 ELSE 2 END DESC, riga DESC) AS posizione "
                  "FROM (SELECT s.*, s.rowid AS riga, s.cd_evento = 'EL' AS elenco, "
                  "COALESCE(s.nr_albo, r.nr_albo, 0) AS albo, "_s
                + (perDelibera ? u"s.dt_evento"_s : Stato::decorrenza(u"s"_s))
                + u" AS decorrenza FROM status_ragioniere s JOIN ragioniere r USING (cd_matr) "
                  "WHERE s.cd_evento IN ('AL', 'EL') AND s.cd_tip_evento IN ('IS', 'CA')"_s
                + membro.testo + u") WHERE "_s + quali.testo + u") WHERE posizione = 1"_s,
            membro.valori + quali.valori};
}

const QString colonne = u"cd_matr, fl_iscritto_elenco, nr_albo, nr_collegio, cd_tip_evento_al, cd_mot_evento_al, "
                        "dt_evento_al, dt_evento_el, cd_tip_evento_pe, cd_mot_evento_pe"_s;

// The state that ragioniere keeps for one register, 0 Ravi or 1 Elenco Speciale, from its rows of stato_attuale.
const QString statoRegistro = u"(SELECT CASE WHEN cd_tip_evento_al = 'IS' AND cd_mot_evento_al = 'SO' THEN 'SO' "
                              "ELSE cd_tip_evento_al END FROM stato_attuale s "
                              "WHERE s.cd_matr = r.cd_matr AND s.fl_iscritto_elenco = :registro"_s;
const QString statoSuo = statoRegistro + u" AND s.nr_albo = r.nr_albo)"_s;
const QString statoUltimo = statoRegistro + u" ORDER BY s.dt_evento_al DESC LIMIT 1)"_s;

QString parola(const QString &tipo, const QString &motivo)
{
    if (tipo.isEmpty())
        return u"nessuno"_s;
    return (tipo == u"CA" ? u"Cancellato"_s : motivo == u"SO" ? u"Sospeso"_s : u"Iscritto"_s) + u" ("_s + motivo + u')';
}

} // namespace

clsStatus::clsStatus(Database &db, const Edizione &edizione, QDate oggi)
    : m_db(db),
      m_perRegistro(edizione.codice == u"DORVALIS"),
      m_perDecorrenza(clsVekGenerali(db)(Impostazioni::SospensioniPerDataDecorrenza)),
      m_oggi(oggi)
{
}

bool clsStatus::ricostruisci(int cdMatr)
{
    Transazione transazione(m_db);
    const bool riuscito = CoerenzaStatoAttuale(cdMatr);
    m_perRegistro ? CoerenzaRagioniereEC(cdMatr) : CoerenzaRagioniere(cdMatr);
    transazione.conferma();
    return riuscito;
}

bool clsStatus::CoerenzaStatoAttuale(int cdMatr)
{
    m_avvisi.clear();
    Transazione transazione(m_db);
    const Condizione membro = delMembro(u"cd_matr"_s, cdMatr);
    for (const Riga &riga : m_db.righe(u"SELECT DISTINCT cd_matr FROM status_ragioniere WHERE cd_matr NOT IN "
                                       "(SELECT cd_matr FROM ragioniere)"_s
                                           + membro.testo,
                                       membro.valori))
        m_avvisi << u"Anagrafica professionista inesistente! ("_s + riga.testo(0) + u')';
    const bool completo = m_avvisi.isEmpty();

    calcola(cdMatr);
    confronta(cdMatr);

    // Only what differs is written: most rebuilds change nothing, and the other workstations wait on this file.
    m_db.esegui(u"DELETE FROM stato_attuale WHERE (cd_matr, fl_iscritto_elenco, nr_albo) NOT IN "
                "(SELECT cd_matr, fl_iscritto_elenco, nr_albo FROM temp.nuovo_stato)"_s
                    + membro.testo,
                membro.valori);
    m_db.esegui(u"REPLACE INTO stato_attuale ("_s + colonne + u") SELECT "_s + colonne
                    + u" FROM temp.nuovo_stato EXCEPT SELECT "_s + colonne + u" FROM stato_attuale WHERE 1"_s
                    + membro.testo,
                membro.valori);
    transazione.conferma();
    return completo;
}

// The rows that stato_attuale should have, into a table of this connection.
void clsStatus::calcola(int cdMatr)
{
    m_db.esegui(
        u"CREATE TEMP TABLE IF NOT EXISTS nuovo_stato (cd_matr INTEGER, fl_iscritto_elenco INTEGER, "
        "nr_albo INTEGER, nr_collegio INTEGER, cd_tip_evento_al TEXT, cd_mot_evento_al TEXT, dt_evento_al TEXT, "
        "dt_evento_el TEXT, cd_tip_evento_pe TEXT, cd_mot_evento_pe TEXT, "
        "PRIMARY KEY (cd_matr, fl_iscritto_elenco, nr_albo)) WITHOUT ROWID"_s);
    m_db.esegui(u"DELETE FROM temp.nuovo_stato"_s);

    const Condizione valide =
        m_perDecorrenza ? Condizione{u"cd_mot_evento <> 'SO' OR decorrenza <= ?"_s, {m_oggi}} : Condizione{u"1"_s, {}};
    const Condizione ultimi = ultimiEventi(u"cd_matr, elenco, albo"_s, valide, cdMatr);
    m_db.esegui(u"INSERT INTO temp.nuovo_stato ("_s + colonne
                    + u") SELECT cd_matr, elenco, albo, CASE WHEN elenco THEN r.nr_elenco ELSE r.nr_collegio END, "
                      "e.cd_tip_evento, CASE WHEN scaduta THEN 'RS' ELSE e.cd_mot_evento END, data, "
                      "CASE WHEN elenco THEN data END, pensione.cd_tip_evento, pensione.cd_mot_evento "
                      "FROM (SELECT *, CASE WHEN scaduta THEN date(dt_fine_sosp, '+1 day') ELSE decorrenza END AS data "
                      "FROM (SELECT *, cd_mot_evento = 'SO' AND COALESCE(dt_fine_sosp < ?, 0) AS scaduta FROM ("_s
                    + ultimi.testo
                    + u"))) e JOIN ragioniere r USING (cd_matr) LEFT JOIN "
                      "(SELECT cd_matr, cd_tip_evento, cd_mot_evento, MAX(dt_evento) FROM status_ragioniere "
                      "WHERE cd_evento = 'PE' GROUP BY cd_matr) pensione USING (cd_matr)"_s,
                m_oggi, ultimi.valori);
}

void clsStatus::confronta(int cdMatr)
{
    m_cambi.clear();
    const Condizione membro = delMembro(u"v.cd_matr"_s, cdMatr);
    for (const Riga &riga : m_db.righe(
             u"SELECT cd_matr, elenco, ds_cognome || ' ' || ds_nome, tip1, mot1, tip2, mot2 FROM ("
             "SELECT n.cd_matr, n.fl_iscritto_elenco AS elenco, v.cd_tip_evento_al AS tip1, "
             "v.cd_mot_evento_al AS mot1, n.cd_tip_evento_al AS tip2, n.cd_mot_evento_al AS mot2 "
             "FROM temp.nuovo_stato n LEFT JOIN stato_attuale v USING (cd_matr, fl_iscritto_elenco, nr_albo) "
             "WHERE v.cd_tip_evento_al IS NOT n.cd_tip_evento_al OR v.cd_mot_evento_al IS NOT n.cd_mot_evento_al "
             "UNION ALL SELECT v.cd_matr, v.fl_iscritto_elenco, v.cd_tip_evento_al, v.cd_mot_evento_al, NULL, NULL "
             "FROM stato_attuale v LEFT JOIN temp.nuovo_stato n USING (cd_matr, fl_iscritto_elenco, nr_albo) "
             "WHERE n.cd_matr IS NULL"_s
                 + membro.testo + u") JOIN ragioniere USING (cd_matr) ORDER BY cd_matr, elenco"_s,
             membro.valori)) {
        m_cambi.push_back({riga.intero(0), riga.testo(2), riga.vero(1)});
        m_avvisi << riga.testo(2) + (riga.vero(1) ? u" (Elenco Speciale): "_s : u": "_s)
                        + parola(riga.testo(3), riga.testo(4)) + u" -> "_s + parola(riga.testo(5), riga.testo(6));
    }
}

int clsStatus::ContaCambiStatoAttuale() const
{
    std::set<int> membri;
    for (const Cambio &cambio : m_cambi)
        membri.insert(cambio.cdMatr);
    return int(membri.size());
}

// The row of the member's own register decides; without one, the latest of the others.
void clsStatus::CoerenzaRagioniere(int cdMatr)
{
    scriviStati(u"COALESCE("_s + statoSuo + u", "_s + statoUltimo + u')', cdMatr);
}

void clsStatus::CoerenzaRagioniereEC(int cdMatr)
{
    Transazione transazione(m_db);
    scriviStati(statoSuo, cdMatr);
    const Condizione membro = delMembro(u"ragioniere.cd_matr"_s, cdMatr);
    m_db.esegui(u"UPDATE ragioniere SET dt_prima_iscrizione = prima.data FROM ("
                "SELECT cd_matr, MIN(dt_evento) AS data FROM status_ragioniere WHERE cd_evento IN ('AL', 'EL') "
                "AND cd_tip_evento = 'IS' AND cd_mot_evento NOT IN ('SO', 'RS') GROUP BY cd_matr) prima "
                "WHERE prima.cd_matr = ragioniere.cd_matr AND ragioniere.dt_prima_iscrizione IS NULL"_s
                    + membro.testo,
                membro.valori);
    transazione.conferma();
}

void clsStatus::scriviStati(const QString &stato, int cdMatr)
{
    const Condizione membro = delMembro(u"r.cd_matr"_s, cdMatr);
    const auto sul = [&](const QString &registro) { return QString(stato).replace(u":registro"_s, registro); };
    m_db.esegui(
        u"UPDATE ragioniere SET cd_stato_attuale = n.ravi, cd_stato_elenco = n.elenco, "
        "fl_iscritto_elenco = n.in_elenco FROM (SELECT *, COALESCE(elenco IN ('IS', 'SO'), 0) "
        "AND NOT COALESCE(ravi IN ('IS', 'SO'), 0) AS in_elenco FROM (SELECT r.cd_matr, "_s
            + sul(u"0"_s) + u" AS ravi, "_s + sul(u"1"_s) + u" AS elenco FROM ragioniere r WHERE 1"_s + membro.testo
            + u")) n WHERE n.cd_matr = ragioniere.cd_matr AND (ragioniere.cd_stato_attuale IS NOT n.ravi "
              "OR ragioniere.cd_stato_elenco IS NOT n.elenco OR ragioniere.fl_iscritto_elenco <> n.in_elenco)"_s,
        membro.valori);
}

void clsStatus::CoerenzaStatoAttualeAlboElenco(const QString &tabella, const Situazione &situazione, int cdMatr)
{
    const auto &[stati, giorno, elencoSpeciale, cancellatiDal, perDelibera, nrAlbo] = situazione;
    const Condizione quali{u"elenco = ? AND decorrenza <= ? AND ? IN (0, albo)"_s,
                           {int(elencoSpeciale), giorno, nrAlbo}};
    const Condizione ultimi = ultimiEventi(u"cd_matr"_s, quali, cdMatr, perDelibera);
    m_db.esegui(u"DELETE FROM "_s + tabella);
    m_db.esegui(
        u"INSERT INTO "_s + tabella
            + u" (CdMatr, FlIscrittoElenco, StatoAttuale, NrAlbo, FlSospTempoDet, FlSospTempoInd, TipEventoStatus, "
              "MotEventoStatus, DtEventoStatus, DtDecCancStatus, DtFineSospStatus, NrSezioneStatus, SezioneStatus) "
              "SELECT cd_matr, elenco, stato, albo, stato = 'SO' AND dt_fine_sosp IS NOT NULL, "
              "stato = 'SO' AND dt_fine_sosp IS NULL, cd_tip_evento, cd_mot_evento, dt_evento, dt_dec_canc, "
              "dt_fine_sosp, nr_sezione, \"Set\" FROM (SELECT *, CASE WHEN cd_tip_evento = 'CA' THEN 'CA' "
              "WHEN cd_mot_evento = 'SO' AND COALESCE(dt_fine_sosp >= ?, 1) THEN 'SO' ELSE 'IS' END AS stato FROM ("_s
            + ultimi.testo + u")) WHERE instr(?, stato) > 0 AND (stato <> 'CA' OR decorrenza >= COALESCE(?, ''))"_s,
        giorno, ultimi.valori, stati, cancellatiDal);
}
