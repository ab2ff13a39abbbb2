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

// The payments of a file, matched with the payers' dues as these stood at the reading, and the user's corrections. Each
// row holds what it pays, and that is what will be recorded. After each change tmpFlusso shows them; the register is
// not touched.
class Flusso
{
public:
    Flusso(const Sessione &sessione, const OpzioniFlusso &opzioni, std::vector<RigaFlusso> lette);

    const std::map<int, RigaFlusso> &righe() const { return m_righe; } // by Id, the order of work
    TracciatoFlusso tracciato() const { return m_opzioni.tracciato; }
    std::set<Debitore> pagatiNelFrattempo() const; // its payers who have got another payment since they were read

    // To a row in error and, if asked for, to those after it with the same error.
    void applica(int id, Soluzione soluzione, bool ancheAlleSeguenti);
    // Refuses somebody who is in the flow already.
    void assegna(int id, const Pagante &pagante);
    // Reads these payers' dues again and matches their rows with them; all others stay as they are.
    void riabbina(std::set<Debitore> debitori);

private:
    void riconosci(std::vector<RigaFlusso> &lette);
    const Pagante &chiDoveva(const RigaFlusso &riga, const QList<Pagante> &paganti) const;
    void caricaPortati();
    Euro portatoNelPeriodo(const Debitore &debitore, const RigaFlusso &riga) const;
    void segnaPortate(const std::vector<RigaFlusso *> &righe) const;
    void caricaConti(const std::set<Debitore> &debitori);
    int accoda(RigaFlusso riga);
    void posponi(int id);
    void applica(int id, Soluzione soluzione);
    void AbbinaVersamento(int id);
    Euro altriVersamenti(int id);
    void ripartisci(const QString &codiceFiscale);
    void salva();

    const Sessione &m_sessione;
    const OpzioniFlusso m_opzioni;
    qint64 m_ultimoVersamento; // the key of the latest one at the reading
    std::set<QString> m_flussi;
    Conti m_conti;
    // By payer and F24 flow, what was recorded from it for each year.
    std::map<std::pair<Debitore, QString>, std::map<int, Euro>> m_portati;
    std::map<int, RigaFlusso> m_righe;
    QHash<QString, std::set<int>> m_perCodice; // rows by tax code
    std::set<int> m_cambiate; // since tmpFlusso was written
    int m_ultimoId = 0;
};

} // namespace Quote
