/*
 * Turns the events of one person into the movements that the survey counts. Each of the two
 * functions at the end builds a walk, whose constructor checks the first event and then goes
 * through them all in the order given, and takes the result once with concludi(). Events before
 * the period become initial members, with +1 for coming and -1 for going; those inside it get a
 * category, and later ones are left out. Notes gather in m_note until the next row is written, and
 * a serious error turns every row from then on into Errata.
 */
#include "national/communications/survey_events.h"

using namespace Rilevazione;

namespace {

bool interno(const Evento &evento)
{
    return evento.motivo == u"TA" || evento.motivo == u"TE";
}

bool cambiaSezione(const Evento &evento)
{
    return evento.motivo == u"BA";
}

// These are stored as registrations but do not make anybody a member, so the walk of members must
// set them aside before it checks the sequence.
bool sospensione(const Evento &evento)
{
    return evento.tipo == u"IS" && (evento.motivo == u"SO" || evento.motivo == u"RS");
}

// The journalists keep their Elenco Speciale and that of foreigners as sections C and D of the register.
bool elencoAnnesso(const Evento &evento)
{
    return evento.registro == u"AL" && (evento.sezione == u"C" || evento.sezione == u"D");
}

// What the walks of members and of trainees share.
class Percorso
{
public:
    Percorso(const Persona &persona, const Opzioni &opzioni, QDate oggi, const QString &iscrizione);
    std::vector<Movimento> concludi();

protected:
    void avviso(const QString &testo) { m_note += u"Warning! "_s + testo + u"\r\n"_s; }
    void annota(const QString &testo) { m_note += u"Errore! "_s + testo + u"\r\n"_s; }
    void errore(const QString &testo);
    void senzaDomanda(const Evento &evento);
    bool prima(QDate data) const { return data.isValid() && data < m_opzioni.dal; }
    // An invalid QDate sorts before any valid one, so an event without a date passes this test and
    // scrivi() can mark it as an error instead of losing it.
    bool conta(QDate data) const { return prima(data) ? m_opzioni.conIniziali() : data <= m_opzioni.al; }
    void scrivi(const Evento &evento, QDate data, Categoria categoria, int quanti, const QString &colonna);

    // References, and m_precedente points into the events of the person: he and the options must
    // outlive the walk.
    const Persona &m_persona;
    const Opzioni &m_opzioni;
    const Evento *m_precedente = nullptr;
    std::vector<Movimento> m_movimenti;

private:
    const QDate m_oggi;
    QString m_note; // since the last row
    bool m_errato = false;
};

Percorso::Percorso(const Persona &persona, const Opzioni &opzioni, QDate oggi, const QString &iscrizione)
    : m_persona(persona), m_opzioni(opzioni), m_oggi(oggi)
{
    // Needs at least one event. A first one that is not a registration makes all the rows of this
    // person errors, while an unusual motive only leaves a warning.
    const Evento &primo = persona.eventi.front();
    if (primo.tipo != u"IS")
        errore(u"Manca %1 iniziale -> [%2]"_s.arg(iscrizione.toLower(), primo.codici()));
    else if (interno(primo) || primo.motivo == u"RS")
        avviso(u"%1 iniziale = %2"_s.arg(iscrizione, primo.motivo));
}

// From here on nothing of this person is counted.
void Percorso::errore(const QString &testo)
{
    annota(testo);
    m_errato = true;
}

void Percorso::senzaDomanda(const Evento &evento)
{
    avviso(u"Manca Domanda (%1) con protocollo %2"_s.arg(evento.codici(), evento.protocollo));
}

void Percorso::scrivi(const Evento &evento, QDate data, Categoria categoria, int quanti, const QString &colonna)
{
    // Only notes added from here on make this row an error. Those gathered earlier are printed
    // with it but do not change its category, unless errore() has set m_errato.
    const qsizetype annotate = m_note.size();
    const bool conSezione = evento.sezione == u"A" || evento.sezione == u"B" || elencoAnnesso(evento);
    if (!conSezione)
        annota(u"Sezione errata su (%1) del %2"_s.arg(evento.codici(), testoData(data)));
    if (!data.isValid())
        annota(u"Manca data su (%1) "_s.arg(evento.codici()));
    if (m_opzioni.perSesso && m_persona.sesso != u"M" && m_persona.sesso != u"F")
        annota(u"manca Sesso!"_s);
    if (categoria == Errata)
        annota(u"manca Stato!"_s);
    const bool errato = m_errato || m_note.size() > annotate;
    // The notes are moved out, so each is printed once, on the first row written after it. Without
    // a date the row takes today's.
    m_movimenti.push_back({errato ? Errata : categoria, evento.sezione, evento.numero,
                           u"%1 (%2)"_s.arg(evento.descrizione, evento.codici()), data.isValid() ? data : m_oggi,
                           conSezione ? colonna : QString(), quanti, std::exchange(m_note, {})});
}

// Who had come and gone before the period is no initial member.
std::vector<Movimento> Percorso::concludi()
{
    // Summed by column. Registered in A in 2005 and cancelled in 2012, with the period in 2020,
    // gives +1 - 1 = 0, and both rows go; without the cancellation the sum is 1 and the row stays.
    // Rows marked as errors are not Iniziali and remain.
    QHash<QString, int> somme;
    for (const Movimento &movimento : m_movimenti) {
        if (movimento.categoria == Iniziali)
            somme[movimento.colonna] += movimento.quanti;
    }
    std::erase_if(m_movimenti, [&](const Movimento &movimento) {
        return movimento.categoria == Iniziali && somme[movimento.colonna] == 0;
    });
    return std::move(m_movimenti);
}

class PercorsoIscritto : public Percorso
{
public:
    PercorsoIscritto(const Persona &persona, const Opzioni &opzioni, QDate oggi)
        : Percorso(persona, opzioni, oggi, u"Iscrizione"_s)
    {
        for (const Evento &evento : persona.eventi)
            passo(evento);
    }

private:
    void passo(const Evento &evento);
    void controllaSequenza(const Evento &evento);
    QDate riferimento(const Evento &evento);
    std::pair<Categoria, int> classifica(const Evento &evento);

    int m_sospensioni = 0;
    bool m_inPassaggio = false; // from section B to A
};

void PercorsoIscritto::passo(const Evento &evento)
{
    // Suspensions and revocations are only balanced against each other. They return before
    // m_precedente is set, so the next event is compared with the last real one.
    if (sospensione(evento)) {
        if (evento.motivo == u"SO")
            ++m_sospensioni;
        else if (--m_sospensioni < 0)
            avviso(u"Manca Sospensione alla Revoca del "_s + testoData(evento.giorno));
        return;
    }
    // An event made together with another, such as that of a second section, is counted but
    // neither checked nor remembered as the previous one.
    if (!evento.conIlSettore) {
        controllaSequenza(evento);
        m_precedente = &evento;
    }
    const QDate data = riferimento(evento);
    if (!conta(data))
        return;
    // classifica() is called only inside the period, so a passage from B to A before it is not
    // noted: its two events simply weigh -1 on B and +1 on A.
    const auto [categoria, quanti] =
        prima(data) ? std::pair(Iniziali, evento.tipo == u"CA" ? -1 : 1) : classifica(evento);
    const bool inElenco = evento.registro == u"EL" || elencoAnnesso(evento);
    scrivi(evento, data, categoria, quanti, inElenco ? u"Elenco"_s : u"Sezione"_s + evento.sezione);
}

void PercorsoIscritto::controllaSequenza(const Evento &evento)
{
    const QString tipoPrima = m_precedente ? m_precedente->tipo : QString();
    // A second registration is allowed when some event takes effect on that very day, as a
    // cancellation dated later but effective from then does.
    if (evento.tipo == u"IS" && m_precedente && tipoPrima != u"CA"
        && std::ranges::count(m_persona.eventi, evento.giorno, &Evento::decorrenza) == 0)
        errore(u"Iscrizione doppia del "_s + testoData(evento.giorno));
    if (evento.tipo == u"CA" && tipoPrima != u"IS")
        errore(u"Manca iscrizione per evento del "_s + testoData(evento.giorno));
}

QDate PercorsoIscritto::riferimento(const Evento &evento)
{
    if (!evento.conDomanda && evento.tipo != u"CA" && evento.motivo != u"DE")
        senzaDomanda(evento);
    // Either date may be missing, and the day of the event then takes its place.
    const QDate scelta = m_opzioni.perDelibera ? evento.dallaDomanda : evento.decorrenza;
    return scelta.isValid() ? scelta : evento.giorno;
}

std::pair<Categoria, int> PercorsoIscritto::classifica(const Evento &evento)
{
    if (evento.tipo == u"IS") {
        if (evento.motivo == u"TR")
            return {InEntrata, 1};
        // exchange() is reached only if the first two tests fail, so an internal registration does
        // not use up the flag. The first ordinary one after a passage does: it counts as Interni
        // +1 against the -1 of the cancellation.
        return {interno(evento) || cambiaSezione(evento) || std::exchange(m_inPassaggio, false) ? Interni : Iscrizioni,
                1};
    }
    if (evento.tipo != u"CA")
        return {Errata, 1};
    if (interno(evento) || cambiaSezione(evento))
        return {Interni, -1};
    if (evento.motivo == u"TR")
        return {InUscita, 1};
    // The address arithmetic needs evento to be the element inside m_persona.eventi, never a copy.
    // A cancellation from B is a passage if any ordinary registration in A follows, even one not
    // next to it.
    m_inPassaggio =
        evento.sezione == u"B" && std::any_of(&evento + 1, &m_persona.eventi.back() + 1, [](const Evento &dopo) {
            return dopo.tipo == u"IS" && !sospensione(dopo) && !cambiaSezione(dopo) && dopo.sezione == u"A";
        });
    return m_inPassaggio ? std::pair(Interni, -1) : std::pair(Cancellazioni, 1);
}

class PercorsoPraticante : public Percorso
{
public:
    PercorsoPraticante(const Persona &persona, const Opzioni &opzioni, QDate oggi)
        : Percorso(persona, opzioni, oggi, u"Iscr."_s)
    {
        for (const Evento &evento : persona.eventi) {
            if (contato(evento))
                passo(evento);
        }
    }

private:
    bool contato(const Evento &evento);
    QDate riferimento(const Evento &evento);
    void passo(const Evento &evento);

    bool m_passato = false; // from section B to A
};

bool PercorsoPraticante::contato(const Evento &evento)
{
    const bool iscrizione = evento.tipo == u"IS" && (evento.motivo == u"IS" || evento.motivo == u"TR");
    const bool passaggio = evento.tipo == u"IS" && cambiaSezione(evento);
    const bool uscita = evento.tipo == u"CA" || evento.tipo == u"FP";
    if (!iscrizione && !passaggio && !uscita)
        return false;
    // Set also for an exit that is refused below, so after FP and CA a new registration finds CA
    // before it. Events dropped above leave it alone.
    const Evento *prima = std::exchange(m_precedente, &evento);
    const QString tipoPrima = prima ? prima->tipo : QString();
    m_passato |= passaggio;
    if (iscrizione && prima && tipoPrima != u"CA" && tipoPrima != u"FP")
        errore(u"Iscr. doppia del "_s + testoData(evento.giorno));
    // Whoever has finished is already out: a cancellation after FP would count him twice.
    if (uscita && tipoPrima == u"FP")
        return false;
    if (evento.tipo == u"CA" && tipoPrima != u"IS")
        errore(u"Manca iscr. per evento del "_s + testoData(evento.giorno));
    // Only a note on the next row, which keeps its category. m_passato stays set after the first
    // passage, so later exits are not noted.
    if (uscita && prima && prima->sezione != evento.sezione && !m_passato)
        annota(u"Manca passaggio da sez.B a sez.A "_s);
    return true;
}

QDate PercorsoPraticante::riferimento(const Evento &evento)
{
    if (!evento.conDomanda)
        senzaDomanda(evento);
    const QDate finale = evento.decorrenza.isValid() ? evento.decorrenza : evento.dallaDomanda;
    // The final date wins, unless the count is by deliberation and the event has a day of its own.
    if (finale.isValid() && (!m_opzioni.perDelibera || !evento.giorno.isValid()))
        return finale;
    if (evento.giorno.isValid())
        return evento.giorno;
    errore(u"Manca data(%1) con protocollo %2"_s.arg(evento.codici(), evento.protocollo));
    // The last day of the period, so that conta() accepts the event and the error gets a row.
    return m_opzioni.al;
}

void PercorsoPraticante::passo(const Evento &evento)
{
    const QDate data = riferimento(evento);
    if (!conta(data))
        return;
    const bool entra = evento.tipo == u"IS";
    if (!prima(data)) {
        const Categoria categoria = evento.motivo == u"TR"  ? (entra ? InEntrata : InUscita)
                                    : !entra                ? Cancellazioni
                                    : cambiaSezione(evento) ? Interni
                                                            : Iscrizioni;
        return scrivi(evento, data, categoria, 1, u"Registro"_s + evento.sezione);
    }
    scrivi(evento, data, Iniziali, entra ? 1 : -1, u"Registro"_s + evento.sezione);
    // The passage adds 1 to RegistroA but nothing takes him out of B. The extra row brings
    // RegistroB from 1 to 0, and concludi() then drops its rows. If scrivi() has made the passage
    // an error, there is nothing to balance.
    if (entra && cambiaSezione(evento) && evento.sezione == u"A" && m_movimenti.back().categoria == Iniziali) {
        m_movimenti.push_back({Iniziali,
                               u"B"_s,
                               evento.numero,
                               u"Cancellazione fittizia sezione B per passaggio alla sezione A"_s,
                               data,
                               u"RegistroB"_s,
                               -1,
                               {}});
    }
}

} // namespace

std::vector<Movimento> Rilevazione::movimentiDiIscritto(const Persona &persona, const Opzioni &opzioni, QDate oggi)
{
    return PercorsoIscritto(persona, opzioni, oggi).concludi();
}

std::vector<Movimento> Rilevazione::movimentiDiPraticante(const Persona &persona, const Opzioni &opzioni, QDate oggi)
{
    return PercorsoPraticante(persona, opzioni, oggi).concludi();
}
