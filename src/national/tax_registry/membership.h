#pragma once

#include "national/tax_registry/practice.h"
#include "national/tax_registry/suspension_periods.h"
#include "registers/common/status/history.h"

namespace AnagrafeTributaria {

inline const QDate maiCancellato(9999, 12, 31);

struct Candidato
{
    int chiave = 0;
    Record scheda = {}; // a member's
    bool societa = false;
    QString Cognome, Nome, Denominazione;
    QString CodiceFiscale;
    QString Sezione;
    QString NumIscrizione;
    bool incluso = false;
    bool cancellato = false;
    QDate DataIscrizione;
    QDate DataCancellazione = maiCancellato;
    QChar FlagCPI = u' ';
    QChar FlagSS = u' ';
    Esercizio esercizio;
    QString Nota;

    QString nome() const { return u"%1 (%2)"_s.arg(societa ? Denominazione : Cognome + u' ' + Nome, CodiceFiscale); }
};

// What a member's events say of his membership in the year of competence.
class Appartenenza
{
public:
    // The history counts by the chosen way of dating.
    Appartenenza(const Sessione &sessione, const Opzioni &opzioni, const Storia &storia, const Avviso &avvisa)
        : m_sessione(sessione), m_opzioni(opzioni), m_storia(storia), m_avvisa(avvisa)
    {
    }

    bool sullElenco() const; // at the year's end
    // What he was at the year's end, or what became of him in the year.
    void aFineAnno(Candidato &candidato) const;
    // Turns the candidate into his membership before this one; False when none ended in the year.
    bool precedente(Candidato &candidato) const;

private:
    using Evento = Storia::Evento;

    bool iscritto(bool elencoSpeciale) const;
    void numero(Candidato &candidato, const Evento &evento, QDate giorno) const; // and section, as he had them then
    const Evento *inizio(const Candidato &candidato, const Evento &suo) const;
    void cancella(Candidato &candidato, const Evento &uscita) const;
    void inatteso(const Candidato &candidato, const Evento &trovato, QStringView atteso) const;

    const Sessione &m_sessione;
    const Opzioni &m_opzioni;
    const Storia &m_storia;
    const Avviso &m_avvisa;
};

} // namespace AnagrafeTributaria
