#pragma once

#include "core/session.h"

// What a member was, is and will be, from his dated events. Whoever asks on which register somebody is on a day, since
// when, or whether he is suspended, asks here: nothing else reads that out of status_ragioniere.
//
//   Storia::di(sessione, cdMatr).posizione(elencoSpeciale).stato
class Storia
{
public:
    // A registration, a cancellation, a suspension or its end.
    struct Evento
    {
        qint64 riga = 0;
        bool elencoSpeciale = false;
        int nrAlbo = 0;
        QString tipo; // IS, CA
        QString motivo;
        QDate giorno; // as recorded: mostly that of the deliberation
        QDate data; // shown with the state that it gives
        QDate dal; // counts from here: a suspension, also from its deliberation where that is earlier
        QDate fine; // last day of a fixed-term suspension
        std::optional<int> sospensione;
        int numero = 0; // on the register
        int nrSezione = 0;
        QString sezione;

        bool cancella() const { return tipo == u"CA"; }
        bool sospende() const { return !cancella() && motivo == u"SO"; }
        bool riprende() const { return !cancella() && motivo == u"RS"; }
        bool iscrive() const { return !cancella() && !sospende() && !riprende(); }
        bool passaggio() const { return motivo == u"TA" || motivo == u"TE"; }
        bool stessoRegistro(const Evento &altro) const
        {
            return elencoSpeciale == altro.elencoSpeciale && nrAlbo == altro.nrAlbo;
        }
    };

    struct Posizione
    {
        QString stato; // IS, SO, CA; empty for who was never there
        QString motivo; // RS also after a suspension that ran out
        QDate data;
        const Evento *evento = nullptr; // it lives as long as the history

        bool iscritto() const { return stato == u"IS" || stato == u"SO"; }
    };

    // On both registers. The Elenco Speciale counts only for who isn't on the Ravi.
    struct Posizioni
    {
        Posizione ravi;
        Posizione elenco;

        bool inElenco() const { return elenco.iscritto() && !ravi.iscritto(); }
    };

    struct Sospensione
    {
        const Evento *evento = nullptr;
        QDate ripresa; // the day on which a revocation, a cancellation or a registration ended it before its time
        QDate sostituita; // from this day another one stands under its number

        bool interrotta(QDate giorno) const
        {
            return (ripresa.isValid() && ripresa <= giorno) || (sostituita.isValid() && sostituita <= giorno);
        }
        bool inCorso(QDate giorno) const
        {
            return evento->dal <= giorno && !interrotta(giorno) && (!evento->fine.isValid() || evento->fine >= giorno);
        }
    };

    struct Periodo
    {
        QDate dal;
        QDate al; // invalid while he is registered
    };

    struct Sezione
    {
        QString lettera;
        int numero = 0; // within the section
        QDate dal;
    };

    // What he has been registered with. A section that he came into later has its own date.
    struct Iscrizione
    {
        int numero = 0; // on the register
        QDate dal;
        Sezione sezione;
        Sezione seconda; // where one may be registered in two

        // Over a row of ragioniere: whoever reads number, section and date there then speaks of that day.
        void scriviIn(Record &iscritto, bool elencoSpeciale) const;
    };

    // By the deliberations, events count from the day they were recorded with.
    enum class Conta { DaDecorrenza, DaDelibera };

    static Storia di(const Sessione &sessione, int cdMatr);
    // Of all members with events, by their key; or of one alone, who may have none.
    static std::vector<Storia> tutte(const Sessione &sessione, int cdMatr = 0, Conta conta = Conta::DaDecorrenza);

    int cdMatr() const { return m_cdMatr; }
    bool suo(const Evento &evento) const { return evento.nrAlbo == m_nrAlbo; } // on his own register, by its number
    // In the order in which they take effect. On one day a cancellation for a passage comes first, then the
    // registrations, then the other cancellations.
    const std::vector<Evento> &eventi() const { return m_eventi; }

    // The day on which the history was read. What follows holds for another one where it is given.
    QDate oggi() const { return m_oggi; }
    using Giorno = std::optional<QDate>;

    // A college may keep several registers, by their number. Where none is given his own one answers; in most editions
    // the latest of the others does when he has no event there.
    Posizione posizione(bool elencoSpeciale, Giorno giorno = {}, std::optional<int> nrAlbo = {}) const;
    Posizioni posizioni(Giorno giorno = {}) const { return {posizione(false, giorno), posizione(true, giorno)}; }
    std::vector<Sospensione> sospensioni() const; // in the order of their beginning
    // The latest event of a kind that has taken effect, or nullptr. Stato::ultimoEvento() in SQL.
    const Evento *ultimo(const std::function<bool(const Evento &)> &quale, Giorno giorno = {}) const;

    // Number, section and date on a register; or those that an event of his gave him, on its day.
    Iscrizione iscrizione(bool elencoSpeciale, Giorno giorno = {}) const;
    Iscrizione iscrizione(const Evento &evento, Giorno giorno = {}) const;
    // Since when he is a member, or was last: fees and the tax registry go by it.
    QDate iscrittoDal(QDate giorno) const;

    // When he was registered, suspended or not; on several registers at once counts as one.
    std::vector<Periodo> periodi(bool elencoSpeciale, Giorno giorno = {}) const;
    // The same where he is registered, or was last; and whether that is the Elenco Speciale.
    std::vector<Periodo> ultimoRegistro(Giorno giorno = {}) const { return periodi(ultimoElenco(giorno), giorno); }
    bool ultimoElenco(Giorno giorno = {}) const;

private:
    // What his record says today.
    struct Scheda
    {
        std::array<int, 2> numeri{}; // on the Ravi and on the Elenco Speciale
        std::array<QDate, 2> date;
        std::vector<Sezione> sezioni; // a second one where there may be two

        Sezione sezione(size_t quale) const { return quale < sezioni.size() ? sezioni[quale] : Sezione(); }
    };

    static Scheda leggiScheda(const Riga &riga, int prima, bool conSeconda);
    static void leggiSezioni(Database &db, std::vector<Storia> &storie, int cdMatr);
    class Ricostruzione; // of a registration

    int m_cdMatr = 0;
    QDate m_oggi;
    int m_nrAlbo = 0; // his own register
    bool m_soloIlSuo = false;
    std::vector<Evento> m_eventi;
    Scheda m_scheda;
    std::vector<Sezione> m_sezioni; // those of his sectors, the first one first
};
