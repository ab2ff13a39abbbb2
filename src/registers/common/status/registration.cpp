#include "registers/common/status/history.h"

// What he has been registered with, from three sources: each step completes or corrects what the ones before it have
// found.
class Storia::Ricostruzione
{
public:
    Ricostruzione(const Storia &storia, const Evento &evento);

    void dagliEventi();
    void dallaScheda();
    void daiSettori(QDate giorno);
    void secondaSezione(QDate giorno);

    Iscrizione sua;

private:
    bool nellaScheda(const Evento &evento) const;
    bool ultima(bool fraTutte) const;
    QDate entrata(const QString &sezione) const;

    const Storia &m_storia;
    const Evento *m_inizio; // the registration; the event itself where an old history lacks it
};

Storia::Ricostruzione::Ricostruzione(const Storia &storia, const Evento &evento) : m_storia(storia), m_inizio(&evento)
{
    const auto sua = [&](const Evento &altro) { return altro.iscrive() && altro.stessoRegistro(evento); };
    const std::span fino(storia.m_eventi.data(), &evento + 1);
    if (const auto trovata = std::ranges::find_if(fino | std::views::reverse, sua); trovata != fino.rend())
        m_inizio = &*trovata;
}

// Old events may lack the number. The section changes with a later one, too.
void Storia::Ricostruzione::dagliEventi()
{
    sua.dal = m_inizio->data;
    for (const Evento &evento : std::span(m_inizio, m_storia.m_eventi.data() + m_storia.m_eventi.size())) {
        if (!evento.stessoRegistro(*m_inizio))
            continue;
        if (evento.iscrive() && &evento != m_inizio)
            break;
        if (sua.numero == 0)
            sua.numero = evento.numero;
        if (!evento.sezione.isEmpty() || evento.nrSezione != 0)
            sua.sezione = {evento.sezione, evento.nrSezione};
    }
}

// It is right about his latest registration, and says of an older one what no event does.
void Storia::Ricostruzione::dallaScheda()
{
    const Scheda &scheda = m_storia.m_scheda;
    const bool elenco = m_inizio->elencoSpeciale;
    if (scheda.date[elenco].isValid() && ultima(false))
        sua.dal = scheda.date[elenco];
    const auto prendi = [attuale = ultima(true)]<typename T>(T &valore, const T &scritto) {
        if (scritto != T() && (attuale || valore == T()))
            valore = scritto;
    };
    prendi(sua.numero, scheda.numeri[elenco]);
    prendi(sua.sezione.lettera, scheda.sezione(0).lettera);
    prendi(sua.sezione.numero, scheda.sezione(0).numero);
}

// A sector brings him into another section than he was registered in, without any event.
void Storia::Ricostruzione::daiSettori(QDate giorno)
{
    const std::vector<Sezione> &sezioni = m_storia.m_sezioni;
    const QString prima = !m_inizio->sezione.isEmpty() || sezioni.empty() ? m_inizio->sezione : sezioni.front().lettera;
    const QDate cambio = prima.isEmpty() || prima == sua.sezione.lettera ? QDate() : entrata(sua.sezione.lettera);
    if (cambio > giorno)
        sua.sezione = {prima, m_inizio->nrSezione != 0 ? m_inizio->nrSezione : sua.sezione.numero, sua.dal};
    else
        sua.sezione.dal = std::max(cambio, sua.dal);
}

// His record has it, also after a passage. Without a day it may be of a later registration.
void Storia::Ricostruzione::secondaSezione(QDate giorno)
{
    const Sezione seconda = m_storia.m_scheda.sezione(1);
    const QDate dal = entrata(seconda.lettera);
    if (!seconda.lettera.isEmpty() && seconda.lettera != sua.sezione.lettera && dal <= giorno
        && (dal.isValid() || ultima(true)))
        sua.seconda = {seconda.lettera, seconda.numero, dal.isValid() ? dal : sua.dal};
}

// A passage reaches his record on its day.
bool Storia::Ricostruzione::nellaScheda(const Evento &evento) const
{
    return m_storia.suo(evento) && !(evento.passaggio() && evento.dal > m_storia.m_oggi);
}

// Of those in his record: on its register, or on both.
bool Storia::Ricostruzione::ultima(bool fraTutte) const
{
    const std::span dopo(m_inizio + 1, m_storia.m_eventi.data() + m_storia.m_eventi.size());
    return nellaScheda(*m_inizio) && std::ranges::none_of(dopo, [&](const Evento &altra) {
               return altra.iscrive() && nellaScheda(altra) && (fraTutte || altra.stessoRegistro(*m_inizio));
           });
}

QDate Storia::Ricostruzione::entrata(const QString &sezione) const
{
    const auto sua = std::ranges::find(m_storia.m_sezioni, sezione, &Sezione::lettera);
    return sua == m_storia.m_sezioni.end() ? QDate() : sua->dal;
}

Storia::Iscrizione Storia::iscrizione(const Evento &evento, Giorno giorno) const
{
    Ricostruzione iscrizione(*this, evento);
    iscrizione.dagliEventi();
    iscrizione.dallaScheda();
    iscrizione.daiSettori(giorno.value_or(evento.dal));
    iscrizione.secondaSezione(giorno.value_or(evento.dal));
    return iscrizione.sua;
}

Storia::Iscrizione Storia::iscrizione(bool elencoSpeciale, Giorno giorno) const
{
    if (const Evento *evento = posizione(elencoSpeciale, giorno).evento)
        return iscrizione(*evento, giorno.value_or(m_oggi));
    Iscrizione sua{m_scheda.numeri[elencoSpeciale], m_scheda.date[elencoSpeciale], m_scheda.sezione(0),
                   m_scheda.sezione(1)};
    sua.sezione.dal = sua.seconda.dal = sua.dal;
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

QDate Storia::iscrittoDal(QDate giorno) const
{
    // Who passes to the other register, or to the college that his own became part of, stays a member.
    const auto entra = [](const Evento &evento) {
        return evento.iscrive() && !evento.passaggio() && evento.motivo != u"PC" && evento.motivo != u"PR";
    };
    const Evento *entrata = ultimo(entra, giorno);
    const QDate ravi = m_scheda.date[false];
    if (giorno < m_oggi && ravi > giorno) { // he has been registered again since
        if (!entrata) // an old history may begin with a passage
            entrata = ultimo(&Evento::iscrive, giorno);
        return entrata ? entrata->dal : ravi;
    }
    const bool elenco = ultimoElenco(giorno);
    const QDate qui = iscrizione(elenco, giorno).dal;
    if (!elenco)
        return qui > m_oggi ? qui : ravi; // a passage that is still to come gives him a new day
    // On the Elenco Speciale he keeps his day on the Ravi, unless he was never there or had left before he came.
    const Evento *uscita =
        entrata && entrata->elencoSpeciale ? ultimo(&Evento::cancella, entrata->dal.addDays(-1)) : nullptr;
    return ravi.isValid() && ravi <= qui && !(uscita && uscita->dal > ravi) ? ravi : qui;
}
