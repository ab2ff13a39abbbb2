#pragma once

#include "national/tax_registry/practice.h"
#include "national/tax_registry/suspension_periods.h"

// What one person's events say of his membership in the year of competence.
namespace AnagrafeTributaria {

inline const QDate maiCancellato(9999, 12, 31);

// A registration or a cancellation.
struct Evento
{
    bool cancellazione = false;
    QString motivo; // its code
    bool elencoSpeciale = false;
    QDate giorno; // as recorded
    QDate data; // by the chosen way of dating
    bool perIncompatibilita = false;
    QString numero; // the registration number it gave; null where the edition keeps today's
};
using Eventi = std::vector<Evento>; // latest first; on one day cancellations before registrations

struct Candidato
{
    int chiave = 0;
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

class Appartenenza
{
public:
    Appartenenza(const Opzioni &opzioni, const Eventi &eventi, const Avviso &avvisa)
        : m_opzioni(opzioni), m_eventi(eventi), m_avvisa(avvisa)
    {
    }

    // For one whose record does not tell whether he was registered at the year's end.
    void aFineAnno(Candidato &candidato) const;
    // His record holds a registration of a later year: the one before it counts.
    void iscrizioneDellAnno(Candidato &candidato) const;
    // Turns the candidate into his membership before this one; False when none ended in the year.
    bool precedente(Candidato &candidato) const;

private:
    Eventi prima(QDate iscrizione, bool ancheQuelGiorno) const;
    void cancella(Candidato &candidato, const Evento &evento, QDate giorno) const;
    void inatteso(const Candidato &candidato, const Evento &trovato, QStringView atteso) const;

    const Opzioni &m_opzioni;
    const Eventi &m_eventi;
    const Avviso &m_avvisa;
};

} // namespace AnagrafeTributaria
