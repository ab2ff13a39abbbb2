#include "registers/common/status/history.h"

#include "core/setting_names.h"

namespace {

using Evento = Storia::Evento;

int posto(const Evento &evento)
{
    return !evento.cancella() ? 1 : evento.passaggio() ? 0 : 2;
}

void metti(Evento &evento, QDate decorrenza, bool perDecorrenza, Storia::Conta conta)
{
    const bool conDecorrenza = decorrenza.isValid() && (evento.cancella() || evento.sospende());
    evento.data = conDecorrenza ? decorrenza : evento.giorno;
    evento.dal = conta == Storia::Conta::DaDelibera ? evento.giorno : evento.data;
    if (evento.sospende() && !perDecorrenza && evento.giorno.isValid())
        evento.dal = std::min(evento.dal, evento.giorno);
}

// What the records of ragioniere say today: of the Ravi, and of the Elenco Speciale.
const QString scheda =
    u", r.nr_collegio, r.nr_elenco, r.dt_iscrizione, r.dt_iscrizione_elenco, r.\"Set\", r.nr_sezione, r.SetBis, "
    "r.nr_sezioneBis"_s;

} // namespace

Storia Storia::di(Database &db, const Edizione &edizione, int cdMatr)
{
    std::vector<Storia> sue = tutte(db, edizione, cdMatr);
    return sue.empty() ? Storia() : std::move(sue.front());
}

std::vector<Storia> Storia::tutte(Database &db, const Edizione &edizione, int cdMatr, Conta conta)
{
    const bool soloIlSuo = edizione.codice == u"DORVALIS";
    const bool perDecorrenza = clsVekGenerali(db)(Impostazioni::SospensioniPerDataDecorrenza);
    const QString sql =
        u"SELECT r.cd_matr, COALESCE(r.nr_albo, 0), s.rowid, s.cd_evento = 'EL', "
        "COALESCE(s.nr_albo, r.nr_albo, 0), s.cd_tip_evento, s.cd_mot_evento, s.dt_evento, s.dt_dec_canc, "
        "s.dt_fine_sosp, s.nr_sospensione, "
        "COALESCE(IIF(s.cd_evento = 'EL', s.nr_elenco, NULL), s.nr_collegio), s.\"Set\", s.nr_sezione"_s
        + scheda
        + u" FROM ragioniere r %1 status_ragioniere s ON s.cd_matr = r.cd_matr AND s.cd_evento IN ('AL', 'EL') "
          "AND s.cd_tip_evento IN ('IS', 'CA') WHERE %2"_s.arg(
              cdMatr ? u"LEFT JOIN"_s : u"JOIN"_s, cdMatr ? u"r.cd_matr = ?"_s : u"? = 0 ORDER BY s.cd_matr"_s);
    std::vector<Storia> storie;
    for (const Riga &riga : db.righe(sql, cdMatr)) {
        if (const int chiave = riga.intero(0); storie.empty() || storie.back().m_cdMatr != chiave) {
            Storia &nuova = storie.emplace_back();
            nuova.m_cdMatr = chiave;
            nuova.m_nrAlbo = riga.intero(1);
            nuova.m_soloIlSuo = soloIlSuo;
            nuova.m_scheda = leggiScheda(riga, 14, edizione.numerazione == Numerazione::SezioneDoppia);
        }
        if (riga.nullo(2))
            continue;
        Evento &evento = storie.back().m_eventi.emplace_back();
        evento.riga = riga.lungo(2);
        evento.elencoSpeciale = riga.vero(3);
        evento.nrAlbo = riga.intero(4);
        evento.tipo = riga.testo(5);
        evento.motivo = riga.testo(6);
        evento.giorno = riga.data(7);
        evento.fine = riga.data(9);
        if (!riga.nullo(10))
            evento.sospensione = riga.intero(10);
        evento.numero = riga.intero(11);
        evento.sezione = riga.testo(12);
        evento.nrSezione = riga.intero(13);
        metti(evento, riga.data(8), perDecorrenza, conta);
    }
    for (Storia &storia : storie) {
        std::ranges::sort(storia.m_eventi, {},
                          [](const Evento &evento) { return std::tuple(evento.dal, posto(evento), evento.riga); });
    }
    if (edizione.conLettera())
        leggiSezioni(db, storie, cdMatr);
    return storie;
}

Storia::Scheda Storia::leggiScheda(const Riga &riga, int prima, bool conSeconda)
{
    const auto sezione = [&](int colonna) {
        return Sezione{riga.testo(colonna).trimmed(), riga.intero(colonna + 1), {}};
    };
    Scheda scheda{{riga.intero(prima), riga.intero(prima + 1)}, {riga.data(prima + 2), riga.data(prima + 3)}, {}};
    if (conSeconda)
        scheda.sezioni = {sezione(prima + 4), sezione(prima + 6)};
    else if (!riga.nullo(prima + 4) || !riga.nullo(prima + 5))
        scheda.sezioni = {sezione(prima + 4)};
    return scheda;
}

// A sector begins its section.
void Storia::leggiSezioni(Database &db, std::vector<Storia> &storie, int cdMatr)
{
    const QString sql = u"SELECT cd_matr, trim(Sezione), MIN(DataIscr) AS dal FROM Settori_Rag WHERE "_s
                        + (cdMatr ? u"cd_matr = ?"_s : u"? = 0"_s) + u" GROUP BY 1, 2 ORDER BY 1, dal"_s;
    auto sua = storie.begin();
    for (const Riga &riga : db.righe(sql, cdMatr)) {
        const int chiave = riga.intero(0);
        while (sua != storie.end() && sua->m_cdMatr < chiave)
            ++sua;
        if (sua != storie.end() && sua->m_cdMatr == chiave)
            sua->m_sezioni.push_back({riga.testo(1), 0, riga.data(2)});
    }
}

Storia::Posizione Storia::posizione(bool elencoSpeciale, QDate giorno, std::optional<int> nrAlbo) const
{
    const Evento *ultimo = nullptr;
    const Evento *sullaSua = nullptr;
    for (const Evento &evento : m_eventi) {
        if (evento.dal > giorno)
            break;
        if (evento.elencoSpeciale != elencoSpeciale || evento.nrAlbo != nrAlbo.value_or(evento.nrAlbo))
            continue;
        ultimo = &evento;
        if (evento.nrAlbo == m_nrAlbo)
            sullaSua = &evento;
    }
    if (!nrAlbo && (sullaSua || m_soloIlSuo))
        ultimo = sullaSua;
    if (!ultimo)
        return {};

    Posizione posizione{ultimo->tipo, ultimo->motivo, ultimo->data, ultimo};
    QDate dal = ultimo->sospende() ? QDate() : ultimo->dal;
    const Evento *sospeso = nullptr;
    for (const Sospensione &sospensione : sospensioni()) {
        const Evento &sua = *sospensione.evento;
        if (!sua.stessoRegistro(*ultimo) || sua.dal > giorno)
            continue;
        if (sospensione.inCorso(giorno)) {
            sospeso = &sua;
        } else if (!sospensione.interrotta(giorno) && sua.fine >= dal) {
            dal = sua.fine.addDays(1);
            posizione = {u"IS"_s, u"RS"_s, dal, &sua};
        }
    }
    return sospeso ? Posizione{u"SO"_s, u"SO"_s, sospeso->data, sospeso} : posizione;
}

std::vector<Storia::Sospensione> Storia::sospensioni() const
{
    std::vector<Sospensione> tutte;
    for (const Evento &evento : m_eventi) {
        std::vector<Sospensione *> aperte;
        for (Sospensione &sospensione : tutte) {
            if (sospensione.evento->stessoRegistro(evento) && sospensione.inCorso(evento.dal))
                aperte.push_back(&sospensione);
        }
        const auto stessoNumero = [&](const Sospensione *aperta) {
            return aperta->evento->sospensione == evento.sospensione;
        };
        // A revocation names its suspension; one that names none of them ends them all.
        const bool una = evento.riprende() && std::ranges::any_of(aperte, stessoNumero);
        for (Sospensione *aperta : aperte) {
            if (!evento.sospende() && (!una || stessoNumero(aperta)))
                aperta->ripresa = evento.dal;
            else if (evento.sospende() && evento.sospensione && stessoNumero(aperta))
                aperta->sostituita = evento.dal;
        }
        if (evento.sospende())
            tutte.push_back({&evento});
    }
    return tutte;
}

const Storia::Evento *Storia::ultimo(QDate giorno, const std::function<bool(const Evento &)> &quale) const
{
    const auto trovato = std::ranges::find_if(
        m_eventi | std::views::reverse, [&](const Evento &evento) { return evento.dal <= giorno && quale(evento); });
    return trovato == m_eventi.rend() ? nullptr : &*trovato;
}

const Storia::Evento *Storia::ultimaCancellazione(bool elencoSpeciale, QDate giorno) const
{
    return ultimo(giorno, [elencoSpeciale](const Evento &evento) {
        return evento.cancella() && evento.elencoSpeciale == elencoSpeciale;
    });
}

QDate Storia::uscitaPrimaDellElenco(QDate giorno) const
{
    const Evento *entrata =
        ultimo(giorno, [](const Evento &evento) { return evento.elencoSpeciale && evento.iscrive(); });
    const Evento *uscita = entrata && !entrata->passaggio() ? ultimo(entrata->dal, &Evento::cancella) : nullptr;
    // Where two colleges became one he only went on.
    if (uscita && uscita->elencoSpeciale && (entrata->motivo == u"PC" || entrata->motivo == u"PR"))
        return uscitaPrimaDellElenco(uscita->dal.addDays(-1));
    return uscita && !uscita->passaggio() ? uscita->dal : QDate();
}

Storia::Iscrizione Storia::iscrizione(bool elencoSpeciale, QDate giorno, QDate oggi) const
{
    if (const Evento *evento = posizione(elencoSpeciale, giorno).evento)
        return iscrizione(*evento, giorno, oggi);
    Iscrizione sua{m_scheda.numeri[elencoSpeciale], m_scheda.date[elencoSpeciale], m_scheda.sezione(0),
                   m_scheda.sezione(1)};
    sua.sezione.dal = sua.seconda.dal = sua.dal;
    return sua;
}

Storia::Iscrizione Storia::iscrizione(const Evento &evento, QDate giorno, QDate oggi) const
{
    const auto comincia = [&](const Evento &altro) { return altro.iscrive() && altro.stessoRegistro(evento); };
    const std::span fino(m_eventi.data(), &evento + 1);
    const auto trovata = std::ranges::find_if(fino | std::views::reverse, comincia);
    const Evento &inizio = trovata == fino.rend() ? evento : *trovata; // old events may lack it

    // A passage reaches his record on its day.
    const auto nellaScheda = [&](const Evento &altro) {
        return suo(altro) && !(altro.passaggio() && altro.dal > oggi);
    };
    bool ultima = nellaScheda(inizio); // on this register
    bool attuale = ultima; // on both
    Iscrizione sua{.dal = inizio.data};
    for (const Evento &altro : std::span(&inizio, m_eventi.data() + m_eventi.size())) {
        if (&altro != &inizio && altro.iscrive()) {
            attuale &= !nellaScheda(altro);
            if (comincia(altro)) {
                ultima &= !nellaScheda(altro);
                break;
            }
        }
        if (!altro.stessoRegistro(evento))
            continue;
        if (sua.numero == 0)
            sua.numero = altro.numero;
        if (!altro.sezione.isEmpty() || altro.nrSezione != 0)
            sua.sezione = {altro.sezione, altro.nrSezione};
    }

    if (const QDate dal = m_scheda.date[evento.elencoSpeciale]; dal.isValid() && ultima)
        sua.dal = dal;
    if (const int numero = m_scheda.numeri[evento.elencoSpeciale]; numero != 0 && (attuale || sua.numero == 0))
        sua.numero = numero;
    const Sezione adesso = m_scheda.sezione(0); // who has none may have a number
    if (!adesso.lettera.isEmpty() && (attuale || sua.sezione.lettera.isEmpty()))
        sua.sezione.lettera = adesso.lettera;
    if (adesso.numero != 0 && (attuale || sua.sezione.numero == 0))
        sua.sezione.numero = adesso.numero;

    // He may have come into it later than on the register.
    const QString prima = !inizio.sezione.isEmpty() || m_sezioni.empty() ? inizio.sezione : m_sezioni.front().lettera;
    const QDate cambio = prima.isEmpty() || prima == sua.sezione.lettera ? QDate() : entrata(sua.sezione.lettera);
    if (cambio > giorno)
        sua.sezione = {prima, inizio.nrSezione != 0 ? inizio.nrSezione : sua.sezione.numero, sua.dal};
    else
        sua.sezione.dal = std::max(cambio, sua.dal);
    // A passage leaves him the second one; without a day it may be of a later registration.
    const Sezione seconda = m_scheda.sezione(1);
    const QDate dal = entrata(seconda.lettera);
    if (!seconda.lettera.isEmpty() && seconda.lettera != sua.sezione.lettera && dal <= giorno
        && (attuale || dal.isValid()))
        sua.seconda = {seconda.lettera, seconda.numero, dal.isValid() ? dal : sua.dal};
    return sua;
}

void Storia::Iscrizione::scriviIn(Record &iscritto, bool elencoSpeciale) const
{
    const auto oNull = [](int valore) { return valore == 0 ? QVariant() : QVariant(valore); };
    iscritto.imposta(u"fl_iscritto_elenco", int(elencoSpeciale));
    iscritto.imposta(u"nr_collegio", oNull(numero));
    if (elencoSpeciale)
        iscritto.imposta(u"nr_elenco", oNull(numero));
    iscritto.imposta(u"Set", testoONull(sezione.lettera));
    iscritto.imposta(u"nr_sezione", oNull(sezione.numero));
    iscritto.imposta(u"SetBis", testoONull(seconda.lettera));
    iscritto.imposta(u"nr_sezioneBis", oNull(seconda.numero));
    iscritto.imposta(elencoSpeciale ? u"dt_iscrizione_elenco" : u"dt_iscrizione", sezione.dal.toString(Qt::ISODate));
}

QDate Storia::entrata(const QString &sezione) const
{
    const auto sua = std::ranges::find(m_sezioni, sezione, &Sezione::lettera);
    return sua == m_sezioni.end() ? QDate() : sua->dal;
}

std::vector<Storia::Periodo> Storia::periodi(bool elencoSpeciale, QDate giorno) const
{
    std::vector<Periodo> periodi;
    std::set<int> registri; // those that he is on
    for (const Evento &evento : m_eventi) {
        if (evento.dal > giorno)
            break;
        if (evento.elencoSpeciale != elencoSpeciale || evento.sospende() || evento.riprende())
            continue;
        if (evento.cancella()) {
            if (registri.erase(evento.nrAlbo) > 0 && registri.empty())
                periodi.back().al = evento.data;
        } else {
            if (registri.empty())
                periodi.push_back({evento.data, {}});
            registri.insert(evento.nrAlbo);
        }
    }
    return periodi;
}

bool Storia::ultimoElenco(QDate giorno) const
{
    const auto fino = [&](bool elencoSpeciale) {
        const std::vector<Periodo> suoi = periodi(elencoSpeciale, giorno);
        return suoi.empty() ? QDate() : suoi.back().al.isValid() ? suoi.back().al : QDate(9999, 12, 31);
    };
    return fino(true) > fino(false);
}
