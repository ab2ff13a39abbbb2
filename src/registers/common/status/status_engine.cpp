/*
 * Turns the event histories of the members into the rows that searches read. A rebuild loads the
 * histories once, compares the states they give with stato_attuale and then with ragioniere, and
 * writes the differences in a single transaction, collecting warnings and changed members on the
 * way. The printing table is filled by a separate path, which asks the same histories for the
 * state on a given day and passes the results to SQL as JSON.
 */
#include "registers/common/status/status_engine.h"

#include "platform/database/condition.h"

namespace {

// Appended behind an existing WHERE clause, hence the leading AND. Key 0 gives no text and no
// values, so the query runs over everybody.
Condizione delMembro(int cdMatr)
{
    return cdMatr ? Condizione{u" AND cd_matr = ?"_s, {cdMatr}} : Condizione{};
}

// What tmpStampaAlbo says of a registration, behind the event that gave the state.
const QStringList colonneIscrizione =
    u"NumeroStatus DataIscrStatus SezioneStatus NrSezioneStatus SezioneBisStatus NrSezioneBisStatus DataIscrBisStatus"_s
        .split(u' ');

// Position 0 is the rowid of the event, and positions 1 to 7 must keep the order of
// colonneIscrizione, because the INSERT pairs them by index alone. Zero numbers and empty texts
// become NULL.
QVariantList conIscrizione(const Storia::Evento &evento, const Storia::Iscrizione &iscrizione)
{
    const auto oNull = [](int numero) { return numero == 0 ? QVariant() : QVariant(numero); };
    const auto giorno = [](QDate data) { return testoONull(data.toString(Qt::ISODate)); };
    const auto &[numero, dal, sezione, seconda] = iscrizione;
    return {evento.riga,           oNull(numero),
            giorno(sezione.dal),   testoONull(sezione.lettera),
            oNull(sezione.numero), testoONull(seconda.lettera),
            oNull(seconda.numero), giorno(seconda.dal)};
}

using Registro = std::tuple<int, bool, int>; // a member on the Elenco Speciale or not, and the number of the register

struct Attuale
{
    QString tipo;
    QString motivo;
    QDate data;

    bool operator==(const Attuale &) const = default;
};

// Gives one entry for each register that a member's events name, keyed by member, list and
// register number. A member whose events give no state yet still gets one entry, holding only a
// date.
std::map<Registro, Attuale> attuali(const std::vector<Storia> &storie)
{
    std::map<Registro, Attuale> tutti;
    for (const Storia &storia : storie) {
        if (storia.eventi().empty())
            continue;
        std::map<Registro, Attuale> suoi;
        for (const Storia::Evento &evento : storia.eventi()) {
            // The first event of a register creates its entry; later ones find it there and skip
            // the calculation, since posizione() already answers for the register as a whole.
            const auto [nuovo, aggiunto] =
                suoi.try_emplace({storia.cdMatr(), evento.elencoSpeciale, evento.nrAlbo}, Attuale());
            if (!aggiunto)
                continue;
            const Storia::Posizione posizione = storia.posizione(evento.elencoSpeciale, {}, evento.nrAlbo);
            // A suspended member remains registered in stato_attuale: state SO is stored as type
            // IS with its own reason, which is the pair that Stato::sospeso() looks for.
            nuovo->second = {posizione.stato == u"SO" ? u"IS"_s : posizione.stato, posizione.motivo, posizione.data};
        }
        std::erase_if(suoi, [](const auto &voce) { return voce.second.tipo.isEmpty(); }); // registered from a later day
        if (suoi.empty()) {
            // Without a row no search would find him, nor could anybody correct a mistyped date.
            const Storia::Evento &primo = storia.eventi().front();
            suoi[{storia.cdMatr(), primo.elencoSpeciale, primo.nrAlbo}].data = primo.data;
        }
        tutti.merge(suoi);
    }
    return tutti;
}

// An entirely empty state means that the row must go. One with a date but no type is kept and
// written with NULL type and reason. The REPLACE names no other columns, so those of a replaced
// row are lost until the closing UPDATE of scriviStatoAttuale() fills them again.
void scrivi(Database &db, const Registro &registro, const Attuale &stato)
{
    const auto &[cdMatr, elenco, albo] = registro;
    if (stato == Attuale())
        db.esegui(u"DELETE FROM stato_attuale WHERE (cd_matr, fl_iscritto_elenco, nr_albo) = (?, ?, ?)"_s, cdMatr,
                  elenco, albo);
    else
        db.esegui(u"REPLACE INTO stato_attuale (cd_matr, fl_iscritto_elenco, nr_albo, cd_tip_evento_al, "
                  "cd_mot_evento_al, dt_evento_al, dt_evento_el) VALUES (?, ?, ?, ?, ?, ?, ?)"_s,
                  cdMatr, elenco, albo, testoONull(stato.tipo), testoONull(stato.motivo), stato.data,
                  elenco ? stato.data : QDate());
}

QString parola(const Attuale &stato)
{
    if (stato.tipo.isEmpty())
        return u"nessuno"_s;
    return (stato.tipo == u"CA"     ? u"Cancellato"_s
            : stato.motivo == u"SO" ? u"Sospeso"_s
                                    : u"Iscritto"_s)
           + u" ("_s + stato.motivo + u')';
}

} // namespace

// Both tables are written from the same histories inside one transaction, so they cannot be left
// disagreeing. The result only reports events without a member; the work is confirmed in either
// case.
bool clsStatus::ricostruisci(int cdMatr)
{
    Transazione transazione(m_db);
    const std::vector<Storia> storie = Storia::tutte(m_sessione, cdMatr);
    const bool riuscito = scriviStatoAttuale(storie, cdMatr);
    scriviRagioniere(storie, cdMatr);
    transazione.conferma();
    return riuscito;
}

// Only what differs is written: most rebuilds change nothing, and the other workstations wait on this file.
bool clsStatus::scriviStatoAttuale(const std::vector<Storia> &storie, int cdMatr)
{
    m_avvisi.clear();
    m_cambiati.clear();
    const Condizione membro = delMembro(cdMatr);
    for (const Riga &riga : m_db.righe(u"SELECT DISTINCT cd_matr FROM status_ragioniere WHERE cd_matr NOT IN "
                                       "(SELECT cd_matr FROM ragioniere)"_s
                                           + membro.testo,
                                       membro.valori))
        m_avvisi << u"Anagrafica professionista inesistente! ("_s + riga.testo(0) + u')';
    const bool completo = m_avvisi.isEmpty();

    std::map<Registro, Attuale> nuovi = attuali(storie);
    std::map<Registro, std::pair<Attuale, Attuale>> cambiati;
    for (const Riga &riga : m_db.righe(u"SELECT cd_matr, fl_iscritto_elenco, nr_albo, cd_tip_evento_al, "
                                       "cd_mot_evento_al, dt_evento_al FROM stato_attuale WHERE 1"_s
                                           + membro.testo,
                                       membro.valori)) {
        const Registro registro{riga.intero(0), riga.vero(1), riga.intero(2)};
        const Attuale vecchio{riga.testo(3), riga.testo(4), riga.data(5)};
        // Extracting takes the register out of the new states, so what is left in nuovi after the
        // loop has no row yet. A row found here without a new state is paired with an empty one,
        // which makes scrivi() delete it.
        const auto nuovo = nuovi.extract(registro);
        if (nuovo.empty() || nuovo.mapped() != vecchio)
            cambiati[registro] = {vecchio, nuovo.empty() ? Attuale() : nuovo.mapped()};
    }
    // The first half of the pair stays empty, so the warning reads for example "nessuno ->
    // Iscritto (IS)".
    for (const auto &[registro, stato] : nuovi)
        cambiati[registro].second = stato;

    for (const auto &[registro, stati] : cambiati) {
        const auto &[prima, dopo] = stati;
        scrivi(m_db, registro, dopo);
        // A change of date alone is written, but neither reported nor counted.
        if (prima.tipo != dopo.tipo || prima.motivo != dopo.motivo)
            annota(std::get<0>(registro), std::get<1>(registro), parola(prima) + u" -> "_s + parola(dopo));
    }
    const QString numero = u"IIF(s.fl_iscritto_elenco, r.nr_elenco, r.nr_collegio)"_s;
    // SQLite takes the type and reason from the row that holds MAX(dt_evento), so p is the latest
    // PE event of each member. IS NOT compares NULLs as values and leaves rows that already agree
    // untouched. The member condition stands once in the subselect and once outside, where cd_matr
    // needs the prefix s; that is why its values are passed twice.
    m_db.esegui(u"UPDATE stato_attuale AS s SET nr_collegio = %1, cd_tip_evento_pe = p.cd_tip_evento, "
                "cd_mot_evento_pe = p.cd_mot_evento FROM ragioniere r LEFT JOIN (SELECT cd_matr, cd_tip_evento, "
                "cd_mot_evento, MAX(dt_evento) FROM status_ragioniere WHERE cd_evento = 'PE'%2 GROUP BY cd_matr) p "
                "USING (cd_matr) WHERE r.cd_matr = s.cd_matr AND (s.nr_collegio, cd_tip_evento_pe, cd_mot_evento_pe) "
                "IS NOT (%1, p.cd_tip_evento, p.cd_mot_evento)"_s.arg(numero, membro.testo)
                    + QString(membro.testo).replace(u"cd_matr"_s, u"s.cd_matr"_s),
                membro.valori, membro.valori);
    return completo;
}

void clsStatus::annota(int cdMatr, bool elencoSpeciale, const QString &cambio)
{
    const auto persona = m_db.primaRiga(
        u"SELECT ds_cognome || ' ' || COALESCE(ds_nome, '') FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    if (!persona)
        return;
    // A set, so a member who changes on two registers gives two lines but counts once.
    m_cambiati.insert(cdMatr);
    m_avvisi << persona->testo(0) + (elencoSpeciale ? u" (Elenco Speciale): "_s : u": "_s) + cambio;
}

// Walks the records and the histories side by side, which works only while both are in ascending
// order of cd_matr. With histories 3 and 7 and records 3, 5 and 7, the iterator waits at 7 while 5
// is handled; 5 has no history, so its states are emptied.
void clsStatus::scriviRagioniere(const std::vector<Storia> &storie, int cdMatr)
{
    const Condizione membro = delMembro(cdMatr);
    struct Stati
    {
        int cdMatr;
        QString ravi, elenco;
        bool inElenco;
    };
    std::vector<Stati> cambiati;
    auto storia = storie.begin();
    for (const Riga &riga :
         m_db.righe(u"SELECT cd_matr, cd_stato_attuale, cd_stato_elenco, fl_iscritto_elenco FROM ragioniere WHERE 1"_s
                        + membro.testo + u" ORDER BY cd_matr"_s,
                    membro.valori)) {
        const int chiave = riga.intero(0);
        while (storia != storie.end() && storia->cdMatr() < chiave)
            ++storia;
        Storia::Posizioni sue;
        if (storia != storie.end() && storia->cdMatr() == chiave)
            sue = storia->posizioni();
        if (riga.testo(1) != sue.ravi.stato || riga.testo(2) != sue.elenco.stato || riga.vero(3) != sue.inElenco())
            cambiati.push_back({chiave, sue.ravi.stato, sue.elenco.stato, sue.inElenco()});
    }
    for (const auto &[chiave, ravi, elenco, inElenco] : cambiati)
        m_db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = ?, cd_stato_elenco = ?, fl_iscritto_elenco = ? "
                    "WHERE cd_matr = ?"_s,
                    testoONull(ravi), testoONull(elenco), inElenco, chiave);
    if (m_sessione.edizione.codice != u"DORVALIS")
        return;
    // Fills the date only where none is present, so a typed one survives. Events with reason SO or
    // RS don't count as a first registration. The member condition is prefixed because prima has a
    // cd_matr too.
    m_db.esegui(u"UPDATE ragioniere SET dt_prima_iscrizione = prima.data FROM ("
                "SELECT cd_matr, MIN(dt_evento) AS data FROM status_ragioniere WHERE cd_evento IN ('AL', 'EL') "
                "AND cd_tip_evento = 'IS' AND cd_mot_evento NOT IN ('SO', 'RS') GROUP BY cd_matr) prima "
                "WHERE prima.cd_matr = ragioniere.cd_matr AND ragioniere.dt_prima_iscrizione IS NULL"_s
                    + QString(membro.testo).replace(u"cd_matr"_s, u"ragioniere.cd_matr"_s),
                membro.valori);
}

void clsStatus::CoerenzaStatoAttualeAlboElenco(const QString &tabella, const Situazione &situazione)
{
    // Bound by position: the names must follow the order of the fields in Situazione.
    const auto &[stati, giorno, elencoSpeciale, cancellatiDal, perDelibera, nrAlbo] = situazione;
    std::map<QString, QVariantList> eventi; // that gave the state
    for (const Storia &storia :
         Storia::tutte(m_sessione, 0, perDelibera ? Storia::Conta::DaDelibera : Storia::Conta::DaDecorrenza)) {
        // Here 0 means no filter by register, unlike in attuali(), which passes the number of each
        // event even when it is 0.
        const Storia::Posizione posizione =
            storia.posizione(elencoSpeciale, giorno, nrAlbo ? std::optional(nrAlbo) : std::nullopt);
        // An unset cancellatiDal is an invalid QDate, which sorts before real dates, so no
        // cancellation is left out.
        if (posizione.evento && stati.contains(posizione.stato)
            && (posizione.stato != u"CA" || posizione.evento->dal >= cancellatiDal))
            eventi[posizione.stato] << QVariant(
                conIscrizione(*posizione.evento, storia.iscrizione(*posizione.evento, giorno)));
    }
    QStringList iscrizione;
    for (int i = 1; i <= colonneIscrizione.size(); ++i)
        iscrizione << u"value ->> %1"_s.arg(i);
    m_db.esegui(u"DELETE FROM "_s + tabella);
    for (const auto &[stato, righe] : eventi) {
        // One INSERT for each state: ?1 is the state and ?2 a JSON array holding one inner array
        // per member. Element 0 leads back to the event, and the elements from 1 on fill the
        // registration columns. A suspension counts as fixed-term when it has an end date,
        // otherwise as indefinite. The join drops events whose member has no record.
        m_db.esegui(u"INSERT INTO %1 (CdMatr, FlIscrittoElenco, StatoAttuale, NrAlbo, FlSospTempoDet, FlSospTempoInd, "
                    "TipEventoStatus, MotEventoStatus, DtEventoStatus, DtDecCancStatus, DtFineSospStatus, %2) "
                    "SELECT cd_matr, s.cd_evento = 'EL', ?1, COALESCE(s.nr_albo, r.nr_albo, 0), "
                    "?1 = 'SO' AND s.dt_fine_sosp IS NOT NULL, ?1 = 'SO' AND s.dt_fine_sosp IS NULL, s.cd_tip_evento, "
                    "s.cd_mot_evento, s.dt_evento, s.dt_dec_canc, s.dt_fine_sosp, %3 FROM json_each(?2) "
                    "JOIN status_ragioniere s ON s.rowid = value ->> 0 JOIN ragioniere r USING (cd_matr)"_s.arg(
                        tabella, colonneIscrizione.join(u", "_s), iscrizione.join(u", "_s)),
                    stato, comeElenco(righe));
    }
}
