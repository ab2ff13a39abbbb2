#pragma once

#include "core/session.h"
#include "platform/values/euro.h"

namespace Quote {

enum class TracciatoExport { Corit = 1, Mav };
enum class Insoluti { Nessuno, Precedenti, DellAnno };
enum class DescrizioneDebito { Standard, DaFile, Email, Pec, EstrattoConto };

struct OrdiniScritti
{
    int quanti = 0;
    Euro totale;
    QStringList avvisi = {}; // for each order whose account statement adds up to another amount
};

// The dues of one year as a file for whoever collects them: MAV orders for the bank, or a CO.RI.T roll. It only reads.
struct clsExportQuote
{
    enum Rate { Tutte = -3, Suddivise = -2, SenzaNumero = -1 };

    TracciatoExport tracciato = TracciatoExport::Mav;
    QString PathFileExport;
    QString note;

    // Which dues. An empty code is any.
    int anno = 0;
    QString TipoQuota = u"T"_s; // T all, P principal, S supplementary
    QString TipoPagamento = u"3"_s;
    QString TipoVersamento; // "Null": those without a channel
    int NumeroRata = Tutte; // or one instalment
    Insoluti insoluti = Insoluti::Nessuno;
    Euro ImportoMinimo;

    // Whose.
    bool TipoPersonaProfessionisti = false;
    bool TipoPersonaES = false;
    bool TipoPersonaPraticanti = false;
    bool TipoPersonaSTP = false;
    QString TipoPagamentoAnag;
    bool IncludiIscrittiAnno = false;
    bool IncludiSospesi = false;
    bool IncludiCancellati = false;

    // What the orders say.
    QDate DataScadenza; // without one each keeps its own
    int TipoIndirizzo = 0; // 0 for mail, 1 for tax bills
    int TipoBollettino = 1; // 0 as agreed with the bank, 1 postal, 2 for banks only
    DescrizioneDebito UsaMavRecord59 = DescrizioneDebito::Standard;
    QString FileTestoRecord59;

    // The creditor.
    QString DescrCreditore;
    QString CodiceAzienda;
    QString SiglaStato;
    QString CheckDigit;
    QString Cin;
    QString ABI;
    QString CAB;
    QString Conto;

    QStringList classi() const; // of the debtors, in the order of the file
    // Nothing when something that the file needs is not given, or after an error, which it reports. An older file is
    // replaced only by a whole one.
    std::optional<OrdiniScritti> PreparaFile(const Sessione &sessione) const;
};

// Name and address of the college, 48 characters each; empty without its record.
QString descrizioneCreditore(Database &db);

} // namespace Quote
