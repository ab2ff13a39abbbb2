#pragma once

#include "core/session.h"
#include "fees/common/roll.h"

// Dues (quote_dovute) and payments (quote_pagate). Whoever writes one does so inside a transaction, and marks its
// subject there with FlagWeb.
namespace Quote {

// cd_status. Nothing writes Sollecitato, Ruolo and Moroso any more; older rows hold them.
enum class Stato { Emesso, Sollecitato, Ruolo, Moroso, Pagato, Abbuonato };
QString codice(Stato stato);
QString nomeStato(const QString &codice);
// The reminder states, in the order of their numbers in the column stato; an empty one is the first.
const QStringList &statiSollecito();

// One instalment that one subject owes for one year. It is born issued and unpaid.
struct Dovuta
{
    QString classe = u"C"_s; // C member, P trainee, A company
    int cdMatr = 0;
    int anno = 0;
    QString tipo; // of the yearly run that issued it; empty for any other due
    int rata = 1;
    int rate = 1;
    Euro importo;
    std::optional<Euro> quotaNazionale = Euro(); // contained in the amount
    bool nazionaleAgevolata = false;
    QDate scadenza;
    QDate creazione;
    QString tipoPagamento;
    QString tipoVersamento;
    QString codiceContribuente;
    DatiRuolo ruolo;
    bool agevolata = false; // computed under the rules for new members
    bool mora = false;
    int idMora = 0; // the late-fee run that charged it
    int idEmissione = 0; // the yearly run
    bool travasata = false; // transferred to accounting
    QString causale;

    bool operator==(const Dovuta &) const = default;
};

// The same due for many subjects. A run has few different ones, and each is written in one statement.
struct DovuteUguali
{
    Dovuta dovuta;
    QVariantList chiavi;
};
std::vector<DovuteUguali> raggruppa(const std::vector<Dovuta> &dovute);
void inserisci(Database &db, const DovuteUguali &uguali);

struct Versamento
{
    QString classe = u"C"_s;
    int cdMatr = 0;
    int anno = 0;
    qint64 dovuta = 0; // the due that it is meant for; 0 for none
    QDate data;
    QDate accredito;
    QString tipoPagamento;
    QString tipoVersamento;
    Euro incassato;
    Euro aggio; // the collection agent's fee
    Euro iva; // on that fee
    Euro interessi;
    QString causale;
    std::optional<int> ricevuta;
    bool travasato = false;
    QString flusso; // the file that brought it, or its mark for accounting

    Euro versato() const { return incassato + aggio + iva; }
};

// Both return the key of the new row. A payment counts for its due at once; which ones it pays in the end is decided by
// abbinaVersamenti.
qint64 inserisci(Database &db, const Dovuta &dovuta);
qint64 inserisci(Database &db, const Versamento &versamento);

// Removes dues of one class, marks their subjects for publication and returns them. What was paid for the dues is free.
QVariantList eliminaDovute(const Sessione &sessione, QStringView classe, const Condizione &dove);

// A due has been paid what its subject paid in with the payments tied to it, an agent's fee included, on the day of the
// last one. Its status follows.
void segnaPagata(Database &db, qint64 dovuta, Euro pagato, QDate giorno);
// From its payments, once one of them has changed or is gone. Nothing happens when the due is gone.
void RicalcolaDovuto(Database &db, qint64 dovuta);

// Refuses to remove such dues of one class, and names whose they are.
void verificaNonMovimentate(Database &db, QStringView classe, const Condizione &dove, const QString &rifiuto);
// A question before removing dues says how many of them have been written off: who makes them anew asks for all again.
QString conAbbuoni(Database &db, const Condizione &dove, const QString &domanda);

// Groups the payments of one day for accounting: "CQ-20240305".
QString marcaFlusso(QStringView origine, QDate giorno);

// What is left to pay of a due: in SQL, and of a row that has been read.
inline const QString sqlResiduo = u"(ip_quotaEuro - quota_pagataEuro - ip_abbuonoEuro)"_s;
template<class Riga> Euro residuo(const Riga &dovuta)
{
    return dovuta.euro(u"ip_quotaEuro") - dovuta.euro(u"quota_pagataEuro") - dovuta.euro(u"ip_abbuonoEuro");
}

// In place of quote_pagate for who means payments, not what each due has got of them: a payment that is divided among
// dues is one, with its whole amount and the key of its first row.
extern const QString sqlVersamenti;

// Conditions on quote_dovute.
inline const QString sqlAperta = sqlResiduo + u" > 0"_s;
// No undo removes a due that has been transferred, or paid since the day on which it was made. What had been paid by
// then is free again.
inline const QString sqlMovimentata =
    u"(fl_travaso OR quota_pagataEuro > (SELECT TOTAL(ip_versatoEuro) FROM quote_pagate "
    "WHERE link_dovuto = quote_dovute.progressivo AND dt_versamento <= dt_creazione))"_s;

} // namespace Quote
