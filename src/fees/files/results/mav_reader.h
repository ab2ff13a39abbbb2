#pragma once

#include "core/session.h"
#include "platform/values/euro.h"

namespace Quote {

enum class StatoMav {
    Aggiornabile,
    NonAggiornabile,
    GiaInserita,
    DiInvio,
    SenzaQuota,
    PagataConAltroFlusso,
    PagataInQuestoFlusso,
    ConCredito = 9,
};

// One result of the bank's file, named like the columns of the work table. A field that says nothing has no value.
struct DisposizioneMav
{
    QDate DataScadenza;
    StatoMav Stato = StatoMav::Aggiornabile;
    std::optional<int> Causale;
    std::optional<Euro> ImportoPagato;
    std::optional<int> TipoCodice;
    QString CodiceDebitore;
    QString CodiceFiscaleDebitore;
    QString DescrizioneDebitore;
    QString IndirizzoDebitore;
    QString CapDebitore;
    QString ComuneProvDebitore;
    QString DescrizioneDebito;
    std::optional<int> NumeroDisposizione;
    QString CodiceUnivoco;
    std::optional<Euro> ImportoCommissioni;
    QDate ValutaCommissioni;
    QDate DataAccredito;
    QDate DataPagamento;
    QString TipoCollegio = u"C"_s;
    QString NomeSupporto;
};

// It begins like a CBI file of MAV records; False also when it can't be read.
bool VerificaFileMav(const QString &percorso);

// Appends the dispositions that the file holds whole. One without its number is an error; those before it stay.
void leggiDisposizioni(const Sessione &sessione, const QString &percorso, std::vector<DisposizioneMav> &lette);

} // namespace Quote
