#pragma once

#include "fees/files/accounts.h"

namespace Quote {

enum class TracciatoFlusso { F24, Generico, Personalizzato };

enum class ErroreFlusso {
    Nessuno,
    AnagraficaInesistente,
    QuotaNonRegistrata,
    QuotaGiaRiscossa,
    QuotaInsufficiente,
    QuotaRipetuta,
    VersamentoInferiore,
    NomeDiverso,
    GiaElaborato,
    ImportoNegativo,
};

// One payment of a flow, named like the columns of tmpFlusso.
struct RigaFlusso
{
    // As the file gives it.
    QString CodFlusso;
    QString CodCausale;
    QString CodiceFiscale;
    QString CognomeNome;
    QString Posizione;
    QDate DataVersamento;
    QDate DataBonifico;
    QDate DataAccredito;
    QString InizioPeriodo;
    QString FinePeriodo;
    Euro Importo;

    // What the register makes of it.
    std::optional<Debitore> debitore;
    QString CognomeNomeAlbo;
    QString StatoAttuale;
    ErroreFlusso CodErrore = ErroreFlusso::Nessuno;
    QString Nota;
    bool FlEscludi = false;
    bool giaPortata = false; // by an earlier reading of its flow
    std::optional<Euro> DaRiscuotere;
    std::optional<Euro> Differenza;
    std::optional<Euro> Mora;

    // What it comes to, beside the payer's other rows.
    enum Resto { DaDecidere, Credito, Interessi };
    Resto resto = DaDecidere; // what the user takes for that which the dues don't take
    bool diTroppo = false; // in error only because other rows have paid its dues
    std::vector<Parte> parti; // the dues that it pays

    bool errata() const { return CodErrore != ErroreFlusso::Nessuno && !FlEscludi; }
    bool copre(const VoceConto &quota) const
    {
        const int fine = FinePeriodo.toInt();
        return (fine <= 1900 || quota.anno <= fine) && QString::number(quota.anno) >= InizioPeriodo;
    }
};

} // namespace Quote
