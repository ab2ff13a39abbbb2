#include "fees/files/flows/flow_recording.h"

#include "platform/values/long_work.h"
#include "ui/progress.h"

namespace Quote {

namespace {

struct Scrittura
{
    Versamento versamento; // tied to no due, it is a credit
    QDate pagataIl;
    std::shared_ptr<const Dovuta> interessi = {}; // a due to be made for it
};

// What a flow comes to, worked out on the accounts as they were read.
class Piano
{
public:
    Piano(const Sessione &sessione, const Flusso &flusso)
        : m_dialogo(sessione.dialogo),
          m_origine(flusso.tracciato() == TracciatoFlusso::F24 ? u"Delega F24 "_s : u"Riscossione flusso "_s),
          m_conti(flusso.conti())
    {
        for (const auto &[id, riga] : flusso.righe()) {
            esigi(!riga.errata(), u"Il flusso contiene ancora versamenti da correggere."_s);
            if (!riga.FlEscludi)
                aggiungi(riga);
        }
    }

    std::vector<Scrittura> scritture;
    std::set<Debitore> debitori;

private:
    void aggiungi(const RigaFlusso &riga);
    void aggiungiInteressi(const RigaFlusso &riga, const VoceConto &ultima);
    void aggiungiCredito(const RigaFlusso &riga, Euro importo);
    Versamento versamento(const RigaFlusso &riga, const VoceConto &quota, Euro importo) const;
    static QString riferimento(const RigaFlusso &riga)
    {
        return riga.CodFlusso + u" di "_s + riga.Importo.conSimbolo();
    }

    Dialogo &m_dialogo;
    const QString m_origine;
    const Conti &m_conti;
    QHash<qint64, Euro> m_versato; // by due, in the rows so far
};

void Piano::aggiungi(const RigaFlusso &riga)
{
    debitori.insert(*riga.debitore);
    Euro resto = riga.Importo;
    VoceConto ultima;
    for (const VoceConto &quota : m_conti.at(*riga.debitore)) {
        const Euro aperto = quota.aperto - m_versato.value(quota.progressivo);
        if (resto == Euro() || quota.aperto <= Euro() || aperto <= Euro() || !riga.copre(quota))
            continue;
        const Euro parte = std::min(resto, aperto);
        scritture.push_back({versamento(riga, quota, parte), riga.DataBonifico});
        m_versato[quota.progressivo] += parte;
        resto -= parte;
        ultima = quota;
    }
    if (resto <= Euro())
        return;
    if (resto == riga.Mora)
        return aggiungiInteressi(riga, ultima);
    esigi(riga.Differenza.value_or(resto) == resto,
          u"Attenzione, differenza non prevista in aggiornamento sul nominativo "_s
              + (riga.CognomeNome.trimmed().isEmpty() ? riga.CognomeNomeAlbo : riga.CognomeNome));
    aggiungiCredito(riga, resto);
}

// They follow the last due that the row has paid, where it has paid one.
void Piano::aggiungiInteressi(const RigaFlusso &riga, const VoceConto &ultima)
{
    const bool conQuota = ultima.progressivo != 0;
    const int annoBonifico = riga.DataBonifico.year();
    const bool nellAnnoDelBonifico =
        !conQuota || ultima.anno == annoBonifico
        || m_dialogo.conferma(u"L'anno di competenza è diverso dall'anno di versamento!\n"
                              "L'eccedenza deve essere registrata nell'anno %1?"_s.arg(annoBonifico),
                              riga.CognomeNomeAlbo);
    Versamento saldo = versamento(riga, ultima, *riga.Mora);
    saldo.anno = nellAnnoDelBonifico ? annoBonifico : ultima.anno;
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
    scritture.push_back({saldo, riga.DataBonifico, std::make_shared<const Dovuta>(interessi)});
}

void Piano::aggiungiCredito(const RigaFlusso &riga, Euro importo)
{
    scritture.push_back({{.classe = riga.debitore->classe,
                          .cdMatr = riga.debitore->cdMatr,
                          .anno = riga.DataBonifico.year(),
                          .data = riga.DataBonifico,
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

// A credit changes no due, so new payments count as a change too.
std::optional<Debitore> primoCambiato(Database &db, const Flusso &flusso, const std::set<Debitore> &debitori)
{
    for (const Riga &nuovo :
         db.righe(u"SELECT cd_tip_collegio, cd_matr FROM quote_pagate NOT INDEXED WHERE progressivo > ?"_s,
                  flusso.ultimoVersamento())) {
        if (const Debitore debitore{nuovo.testo(0), nuovo.intero(1)}; debitori.contains(debitore))
            return debitore;
    }
    for (const auto &[debitore, conto] : leggiConti(db, debitori)) {
        if (conto != flusso.conti().at(debitore))
            return debitore;
    }
    return std::nullopt;
}

void esigiInvariati(Database &db, const Flusso &flusso, const std::set<Debitore> &debitori)
{
    if (const auto cambiato = primoCambiato(db, flusso, debitori)) {
        throw Rifiuto(u"L'estratto conto di %1 è cambiato dopo la lettura del flusso, forse da un'altra postazione.\n"
                      "Nessun versamento è stato registrato: elaborare di nuovo il file."_s.arg(
                          CaricaAnagraficaScelta(db, *cambiato).value_or(Pagante()).nome));
    }
}

} // namespace

void registraFlusso(const Sessione &sessione, const Flusso &flusso)
{
    Database &db = sessione.db;
    Piano piano(sessione, flusso);
    const Clessidra attesa;
    LavoroLungo lavoro(u"Registrazione dei pagamenti"_s, int(piano.scritture.size()));
    Transazione transazione(db);
    esigiInvariati(db, flusso, piano.debitori);
    int ricevuta = db.valore(u"SELECT MAX(nr_ricevuta) FROM quote_pagate"_s).toInt();
    for (int scritti = 0; auto &[versamento, pagataIl, interessi] : piano.scritture) {
        lavoro.vaiA(scritti++);
        versamento.ricevuta = ++ricevuta;
        if (interessi)
            versamento.dovuta = inserisci(db, *interessi);
        if (versamento.dovuta != 0)
            accredita(db, versamento, pagataIl, false);
        else
            inserisci(db, versamento);
    }
    segnaPerIlWeb(sessione, piano.debitori);
    transazione.conferma();
}

} // namespace Quote
