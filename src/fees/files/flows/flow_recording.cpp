/*
 * Turns the settled rows of a flow into payments and writes them in one transaction. Piano first
 * works out in memory what is to be written, asking its questions before anything is locked, and
 * remembers how much was open on each due. Within the transaction those amounts are compared with
 * the database. A difference ends the attempt and has the payers concerned matched again;
 * otherwise receipts are numbered, interest dues created and payments inserted, and the commit
 * comes last.
 */
#include "fees/files/flows/flow_recording.h"

#include "fees/common/tying.h"
#include "platform/values/long_work.h"
#include "ui/progress.h"

namespace Quote {

namespace {

struct Scrittura
{
    Versamento versamento; // meant for no due, it is a credit
    std::shared_ptr<const Dovuta> interessi = {}; // a due to be made for it
};

// What the rows of a flow come to as payments.
class Piano
{
public:
    Piano(const Sessione &sessione, const Flusso &flusso)
        : m_dialogo(sessione.dialogo),
          m_origine(flusso.tracciato() == TracciatoFlusso::F24 ? u"Delega F24 "_s : u"Riscossione flusso "_s)
    {
        // A faulty row stops the plan even if the others are good. An excluded row never counts as
        // faulty, so it gets past the check and is then left out.
        for (const auto &[id, riga] : flusso.righe()) {
            esigi(!riga.errata(), u"Il flusso contiene ancora versamenti da correggere."_s);
            if (!riga.FlEscludi)
                aggiungi(riga);
        }
    }

    // The payers one of whose dues is not as the flow has read it.
    std::set<Debitore> cambiati(Database &db) const;

    std::vector<Scrittura> scritture;
    std::set<Debitore> debitori;

private:
    void aggiungi(const RigaFlusso &riga);
    void aggiungiInteressi(const RigaFlusso &riga, Euro importo);
    void aggiungiCredito(const RigaFlusso &riga, Euro importo);
    Versamento versamento(const RigaFlusso &riga, const VoceConto &quota, Euro importo) const;
    static QString riferimento(const RigaFlusso &riga)
    {
        return riga.CodFlusso + u" di "_s + riga.Importo.conSimbolo();
    }

    Dialogo &m_dialogo;
    const QString m_origine;
    std::map<qint64, std::pair<Debitore, Euro>> m_aperte; // the dues that are paid, with what was open of them
};

void Piano::aggiungi(const RigaFlusso &riga)
{
    debitori.insert(*riga.debitore);
    Euro resto = riga.Importo;
    for (const auto &[quota, importo] : riga.parti) {
        // Several rows may pay the same due. try_emplace keeps the entry of the first, so the
        // later ones don't replace the open amount that cambiati() compares.
        m_aperte.try_emplace(quota.progressivo, *riga.debitore, quota.aperto);
        scritture.push_back({versamento(riga, quota, importo)});
        resto -= importo;
    }
    // A row of 500 that pays dues of 300 and 150 leaves 50. That becomes interest if the user has
    // said so, and a credit in the other cases, DaDecidere included.
    if (resto > Euro())
        riga.resto == RigaFlusso::Interessi ? aggiungiInteressi(riga, resto) : aggiungiCredito(riga, resto);
}

// They follow the last due that the row has paid, where it has paid one.
void Piano::aggiungiInteressi(const RigaFlusso &riga, Euro importo)
{
    const bool conQuota = !riga.parti.empty();
    const VoceConto ultima = conQuota ? riga.parti.back().quota : VoceConto();
    const int annoBonifico = riga.DataBonifico.year();
    // The question is put only when there is a last due and its year differs from that of the
    // transfer. With a due of 2022 and a transfer in 2023, yes books the interest in 2023 and no
    // in 2022.
    const bool nellAnnoDelBonifico =
        !conQuota || ultima.anno == annoBonifico
        || m_dialogo.conferma(u"L'anno di competenza è diverso dall'anno di versamento!\n"
                              "L'eccedenza deve essere registrata nell'anno %1?"_s.arg(annoBonifico),
                              riga.CognomeNomeAlbo);
    // This copies the number of the last due into saldo.dovuta, or 0 without one. It is
    // provisional: registraFlusso reads it to choose the receipt and then replaces it with the new
    // interest due.
    Versamento saldo = versamento(riga, ultima, importo);
    saldo.anno = nellAnnoDelBonifico ? annoBonifico : ultima.anno;
    // Class, payer, year and amount are taken from the payment, so the new due is covered exactly
    // by it.
    const Dovuta interessi{.classe = saldo.classe,
                           .cdMatr = saldo.cdMatr,
                           .anno = saldo.anno,
                           .importo = saldo.incassato,
                           .scadenza = riga.DataBonifico,
                           .creazione = m_dialogo.oggi(),
                           .tipoPagamento = ultima.tipoPagamento,
                           .tipoVersamento = ultima.tipoVersamento,
                           .ruolo = {.tipo = ultima.tipoRuolo},
                           .mora = true,
                           .causale = u"Interessi e sanzioni su riscossione quota"_s
                                      + (conQuota ? u" %1"_s.arg(ultima.anno) : QString())};
    scritture.push_back({saldo, std::make_shared<const Dovuta>(interessi)});
}

void Piano::aggiungiCredito(const RigaFlusso &riga, Euro importo)
{
    scritture.push_back({{.classe = riga.debitore->classe,
                          .cdMatr = riga.debitore->cdMatr,
                          .anno = riga.DataBonifico.year(),
                          .data = riga.DataVersamento,
                          .incassato = importo,
                          .causale = u"Eccedenza su flusso "_s + riferimento(riga),
                          .flusso = riga.CodFlusso}});
}

Versamento Piano::versamento(const RigaFlusso &riga, const VoceConto &quota, Euro importo) const
{
    return {.classe = riga.debitore->classe,
            .cdMatr = riga.debitore->cdMatr,
            .anno = quota.anno,
            .dovuta = quota.progressivo,
            .data = riga.DataVersamento,
            .accredito = riga.DataAccredito,
            .tipoPagamento = quota.tipoPagamento,
            .tipoVersamento = quota.tipoVersamento,
            .incassato = importo,
            .causale = m_origine + riferimento(riga),
            .flusso = riga.CodFlusso};
}

std::set<Debitore> Piano::cambiati(Database &db) const
{
    // Every due starts as changed and is struck off once the database shows the same open amount.
    // One that has been deleted meanwhile yields no row, so it stays in the map and its payer is
    // reported too.
    std::map<qint64, std::pair<Debitore, Euro>> diverse = m_aperte;
    QVariantList chiavi;
    for (const auto &[chiave, aperta] : m_aperte)
        chiavi << chiave;
    for (const Riga &dovuta : db.righe(
             u"SELECT progressivo, %1 FROM quote_dovute WHERE progressivo IN (SELECT value FROM json_each(?))"_s.arg(
                 sqlResiduo),
             comeElenco(chiavi))) {
        // The query returns just the keys that were put into the map, so find() has an entry to
        // return for each of its rows.
        if (const auto sua = diverse.find(dovuta.lungo(0)); sua->second.second == dovuta.euro(1))
            diverse.erase(sua);
    }
    std::set<Debitore> trovati;
    for (const auto &[chiave, aperta] : diverse)
        trovati.insert(aperta.first);
    return trovati;
}

QStringList nomi(Database &db, const std::set<Debitore> &debitori)
{
    QStringList trovati;
    for (const Debitore &debitore : debitori)
        trovati << CaricaAnagraficaScelta(db, debitore).value_or(Pagante()).nome;
    return trovati;
}

} // namespace

QStringList registraFlusso(const Sessione &sessione, Flusso &flusso)
{
    Database &db = sessione.db;
    // Built before the transaction opens, because it may wait for the user's answer about the
    // year. It isn't const: the writing loop below fills in receipts and dues.
    Piano piano(sessione, flusso);
    const Clessidra attesa;
    LavoroLungo lavoro(u"Registrazione dei pagamenti"_s, int(piano.scritture.size()));
    // What takes long is looked at before the others have to wait. Receipts that are new since are seen below.
    const Record ultimi = *db.primaRiga(u"SELECT MAX(nr_ricevuta), MAX(progressivo) FROM quote_pagate"_s);
    std::optional<Transazione> transazione(db);
    std::set<Debitore> cambiati = piano.cambiati(db);
    for (const Debitore &pagato : flusso.pagatiNelFrattempo()) { // a credit changes no due
        if (piano.debitori.contains(pagato))
            cambiati.insert(pagato);
    }
    if (!cambiati.empty()) {
        // Nothing has been written yet. The transaction is closed before the rows are matched
        // again, so that work runs outside it.
        transazione.reset();
        flusso.riabbina(cambiati);
        return nomi(db, cambiati);
    }
    // Only payments added after the first look need reading here. If that look found receipt 120
    // and others have since reached 123, the next one is 124.
    int ricevuta = std::max(
        ultimi.intero(0),
        db.valore(u"SELECT MAX(nr_ricevuta) FROM quote_pagate NOT INDEXED WHERE progressivo > ?"_s, ultimi.lungo(1))
            .toInt());
    PagamentiInsieme insieme(db);
    // All payments are handed over and cercaAltri() is called before the first insertion. The flag
    // is true for a payment of an existing due, false for credits and interest.
    for (const auto &[versamento, interessi] : piano.scritture)
        insieme.aggiungi(versamento, versamento.dovuta != 0 && !interessi);
    insieme.cercaAltri();
    for (int scritti = 0; auto &[versamento, interessi] : piano.scritture) {
        lavoro.vaiA(scritti++);
        // The test must come before dovuta is overwritten below. A row that pays two dues and then
        // interest gets 124, 125 and 125; interest with no due before it, or a credit, takes a
        // number of its own.
        if (!interessi || versamento.dovuta == 0) // interest shares the receipt of the due before it
            ++ricevuta;
        versamento.ricevuta = ricevuta;
        // The interest due has to exist first, since its payment refers to the key that this
        // insertion returns.
        if (interessi)
            versamento.dovuta = inserisci(db, *interessi);
        inserisci(db, versamento);
    }
    insieme.abbina();
    // Done before the commit, so the marks and the payments stand or fall together.
    segnaPerIlWeb(sessione, piano.debitori);
    transazione->conferma();
    return {};
}

} // namespace Quote
