#pragma once

#include "fees/files/flows/flow_payers.h"
#include "fees/files/flows/flow_row.h"

namespace Quote {

enum class Soluzione {
    PeriodiPrecedenti = 1,
    Accetta, // the excess as a credit, or less than is owed as a part payment
    AnagraficaCorretta,
    SoloUltimoAnno,
    Posponi,
    Interessi,
    PeriodiSuccessivi,
    Escludi = 99,
};
std::vector<std::pair<QString, Soluzione>> soluzioniPer(ErroreFlusso errore);

struct OpzioniFlusso
{
    TracciatoFlusso tracciato = TracciatoFlusso::Generico;
    bool controllaNomi = false;
    bool raggruppa = false;
};

// The payments of a file, matched with the payers' dues as these stood at the reading, and the user's corrections.
// After each change tmpFlusso shows them; the register is not touched.
class Flusso
{
public:
    Flusso(const Sessione &sessione, const OpzioniFlusso &opzioni, std::vector<RigaFlusso> lette);

    const std::map<int, RigaFlusso> &righe() const { return m_righe; } // by Id, the order of work
    TracciatoFlusso tracciato() const { return m_opzioni.tracciato; }
    const Conti &conti() const { return m_conti; }
    qint64 ultimoVersamento() const { return m_ultimoVersamento; } // the key of the latest one at the reading

    // To a row in error and, if asked for, to those after it with the same error.
    void applica(int id, Soluzione soluzione, bool ancheAlleSeguenti);
    // Refuses somebody who is in the flow already.
    void assegna(int id, const Pagante &pagante);

private:
    void riconosci(std::vector<RigaFlusso> &lette) const;
    void caricaConti(const std::set<Debitore> &debitori, const std::set<QString> &flussi);
    int accoda(RigaFlusso riga);
    void posponi(int id);
    void applica(int id, Soluzione soluzione);
    void AbbinaVersamento(int id);
    Euro altriVersamenti(int id);
    void salva();

    const Sessione &m_sessione;
    const OpzioniFlusso m_opzioni;
    const qint64 m_ultimoVersamento;
    Conti m_conti;
    std::set<std::pair<Debitore, QString>> m_giaElaborati; // payers with the F24 flows that they were recorded from
    std::map<int, RigaFlusso> m_righe;
    QHash<QString, std::set<int>> m_perCodice; // rows by tax code
    std::set<int> m_cambiate; // since tmpFlusso was written
    int m_ultimoId = 0;
};

} // namespace Quote
