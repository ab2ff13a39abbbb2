#pragma once

#include "exchange/online/link/kept_link.h"
#include "exchange/online/review/comparison.h"

namespace Sorvane {

class Applicazione;

// The review of one staged change: new (N) or suspended (S), it ends applied (E) or rejected (A). Every outcome is
// refused when another workstation has given one meanwhile.
class Revisione
{
public:
    // Shows its warnings.
    Revisione(const Sessione &sessione, Collegamento &collegamento, const Opzioni &opzioni, int IdAggiornamento);

    const Confronto &confronto() const { return m_confronto; }
    QString stato() const { return m_confronto.variazione.testo(u"Stato"); }
    QString nominativo() const; // "ROSSI ADA (12)"
    QString note() const; // the member's; of a closed change, what became of it too

    Agg scambia(int differenza); // between yes and no

    void accetta() const; // asks about removals and the history of addresses first
    void sospendi() const;
    void annulla() const;
    void chiudiSenzaDifferenze() const;

private:
    void mostraAvvisi() const;
    void confermaSenzaOpzioni() const;
    std::vector<Storico> chiediStorico(const Applicazione &applicazione) const;
    Confronto riletto() const;
    void chiudi(const QString &nuovo) const;
    void CambiaStato(const QString &nuovo, const QString &TestoDifferenze = {}) const;
    void comunicaEsito(const QString &nuovo) const;

    const Sessione &m_sessione;
    Collegamento &m_collegamento;
    Confronto m_confronto;
};

} // namespace Sorvane
