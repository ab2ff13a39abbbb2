/*
 * Matches the payments read from a file with the payers' dues, in memory, and mirrors the result
 * in tmpFlusso. The constructor finds the payers, marks what was recorded before, queues the rows
 * by Id and compares those without error with the dues of their period; ripartisci then shares the
 * dues out among the rows of one tax code. applica, assegna and riabbina repeat what they need of
 * these steps and end in salva. A payer's account must be in m_conti before his rows are matched,
 * and m_perCodice and m_cambiate must follow the rows when they move.
 */
#include "fees/files/flows/flow.h"

#include "platform/values/long_work.h"
#include "prints/data/print_data.h"

namespace Quote {

namespace {

using enum ErroreFlusso;

// The note is picked by the numeric value of the error, so the list must keep the order of
// ErroreFlusso. For NomeDiverso the payer must be set already, as his class decides the wording.
void segna(RigaFlusso &riga, ErroreFlusso errore)
{
    static const std::array<QString, 10> note{QString(),
                                              u"Anagrafica inesistente con questo codice fiscale"_s,
                                              u"Quota non registrata"_s,
                                              u"Quota già riscossa o abbuonata"_s,
                                              u"Quota non sufficiente a coprire il versamento"_s,
                                              u"Quota presente più volte nello stesso flusso"_s,
                                              u"Versamento inferiore alla quota dovuta"_s,
                                              u"Cognome e nome non corrispondenti sull'anagrafica"_s,
                                              u"Flusso già elaborato in precedenza"_s,
                                              u"Importo negativo: il versamento può solo essere escluso"_s};
    riga.CodErrore = errore;
    riga.Nota = errore == NomeDiverso && riga.debitore->classe == u"A"
                    ? u"Denominazione non corrispondente sull'anagrafica"_s
                    : note[size_t(errore)];
}

void accetta(RigaFlusso &riga)
{
    riga.diTroppo = false;
    segna(riga, Nessuno);
}

void segnaSenzaQuota(RigaFlusso &riga, ErroreFlusso errore, Euro differenza)
{
    riga.DaRiscuotere = Euro();
    riga.Differenza = differenza;
    segna(riga, errore);
}

void segnaSuperiore(RigaFlusso &riga, Euro eccesso)
{
    segnaSenzaQuota(riga, QuotaRipetuta, eccesso);
    // Has to follow segna, which overwrites Nota.
    riga.Nota += u" con importo superiore alla quota dovuta"_s;
}

void intesta(RigaFlusso &riga, const Pagante &pagante)
{
    riga.debitore = pagante.debitore;
    riga.CognomeNomeAlbo = pagante.nome;
    riga.StatoAttuale = pagante.stato == u"SO"   ? u"*** SOSPESO ***"_s
                        : pagante.stato == u"CA" ? u"*** CANCELLATO ***"_s
                                                 : QString();
}

qint64 ultimoVersamento(Database &db)
{
    return db.valore(u"SELECT MAX(progressivo) FROM quote_pagate"_s).toLongLong();
}

// What is not given is equal to nothing.
bool raggruppabili(const RigaFlusso &a, const RigaFlusso &b)
{
    // InizioPeriodo is not compared here because altriVersamenti has done so before it asks.
    return a.giaPortata == b.giaPortata && a.DataAccredito.isValid() && !a.InizioPeriodo.isEmpty()
           && !a.FinePeriodo.isEmpty() && a.DataVersamento == b.DataVersamento && a.DataBonifico == b.DataBonifico
           && a.DataAccredito == b.DataAccredito && a.FinePeriodo == b.FinePeriodo;
}

// Those that make up the amount; all where it can't be told, so that nothing is recorded twice.
std::vector<RigaFlusso *> cheFanno(Euro somma, const std::vector<RigaFlusso *> &righe)
{
    // Each bit of quali stands for a row, so 12 rows mean at most 4095 combinations. The first
    // that fits wins, and low bits come first: for 50 among 30, 20 and 50, quali 3 picks the first
    // two before 4 could pick the last.
    constexpr size_t alPiu = 12;
    for (size_t quali = 1; righe.size() <= alPiu && quali < size_t(1) << righe.size(); ++quali) {
        std::vector<RigaFlusso *> scelte;
        Euro loro;
        for (size_t i = 0; i < righe.size(); ++i) {
            if (quali >> i & 1) {
                scelte.push_back(righe[i]);
                loro += righe[i]->Importo;
            }
        }
        if (loro == somma)
            return scelte;
    }
    return righe;
}

// Nothing when the period has no due at all.
std::optional<Euro> apertoNelPeriodo(const Conto &conto, const RigaFlusso &riga)
{
    // Nothing and zero lead to different errors: a period without dues is not registered, one with
    // 0 open is already paid. A negative open amount counts as 0, so that it does not lower the
    // others.
    std::optional<Euro> aperto;
    for (const VoceConto &quota : conto) {
        if (riga.copre(quota))
            aperto = aperto.value_or(Euro()) + std::max(quota.aperto, Euro());
    }
    return aperto;
}

// With 100 open and no other rows, 60 is VersamentoInferiore, and 120 is QuotaInsufficiente with a
// difference of 20. With 60 from other rows, 30 passes although 10 stay open, while another 60 is
// marked as repeated with 20 too much.
void confronta(RigaFlusso &riga, Euro aperto, Euro altri)
{
    const Euro eccesso = altri + riga.Importo - aperto;
    riga.Differenza = std::max(eccesso, Euro());
    if (eccesso <= Euro()) {
        segna(riga, eccesso < Euro() && altri == Euro() ? VersamentoInferiore : Nessuno);
    } else if (altri == Euro()) {
        segna(riga, aperto > Euro() ? QuotaInsufficiente : QuotaGiaRiscossa);
    } else {
        segnaSuperiore(riga, eccesso);
    }
}

} // namespace

// Errors that no branch names, such as an unknown payer or a negative amount, offer exclusion
// alone. Accetta stands behind two texts; applica tells credit from part payment by the row's
// error.
std::vector<std::pair<QString, Soluzione>> soluzioniPer(ErroreFlusso errore)
{
    using enum Soluzione;
    const std::pair credito{u"Aggiungi un versamento eccedente (credito)"_s, Accetta};
    std::vector<std::pair<QString, Soluzione>> offerte;
    if (errore == QuotaNonRegistrata || errore == QuotaGiaRiscossa || errore == QuotaInsufficiente) {
        offerte = {{u"Considera anche i periodi precedenti"_s, PeriodiPrecedenti},
                   {u"Considera anche i periodi successivi"_s, PeriodiSuccessivi},
                   credito,
                   {u"Aggiungi interessi/sanzioni per la parte eccedente"_s, Interessi}};
    } else if (errore == QuotaRipetuta) {
        offerte = {credito};
    } else if (errore == NomeDiverso) {
        offerte = {{u"Considera corretta l'anagrafica trovata"_s, AnagraficaCorretta}};
    } else if (errore == VersamentoInferiore) {
        offerte = {{u"Considera solo l'ultimo anno"_s, SoloUltimoAnno},
                   {u"Inserisci un versamento parziale"_s, Accetta},
                   {u"Posponi il versamento nel flusso"_s, Posponi}};
    }
    offerte.emplace_back(u"Escludi questo versamento dall'aggiornamento automatico"_s, Escludi);
    return offerte;
}

Flusso::Flusso(const Sessione &sessione, const OpzioniFlusso &opzioni, std::vector<RigaFlusso> lette)
    : m_sessione(sessione), m_opzioni(opzioni), m_ultimoVersamento(ultimoVersamento(sessione.db))
{
    LavoroLungo lavoro(u"Abbinamento dei versamenti"_s, int(lette.size()));
    Stampe::creaTabella(sessione, u"tmpFlusso"_s);
    for (const RigaFlusso &riga : lette)
        m_flussi.insert(riga.CodFlusso);
    // The order matters: this asks for the flows gathered above, riconosci finds the payers, and
    // segnaPortate needs both, with all rows at hand to tell which make up a recorded amount.
    caricaPortati();
    riconosci(lette);
    std::set<Debitore> debitori;
    std::vector<RigaFlusso *> righe;
    for (RigaFlusso &riga : lette) {
        if (riga.debitore)
            debitori.insert(*riga.debitore);
        righe.push_back(&riga);
    }
    segnaPortate(righe);
    lavoro.vaiA();
    caricaConti(debitori);
    for (RigaFlusso &riga : lette) {
        lavoro.vaiA(int(&riga - lette.data()));
        // Read before the row is moved away. Rows in error are queued too, so that they can be
        // corrected, but they are not matched yet.
        const bool daAbbinare = !riga.errata();
        if (const int id = accoda(std::move(riga)); daAbbinare)
            AbbinaVersamento(id);
    }
    for (const QString &codice : m_perCodice.keys())
        ripartisci(codice);
    salva();
}

void Flusso::riconosci(std::vector<RigaFlusso> &lette)
{
    if (m_opzioni.tracciato == TracciatoFlusso::Personalizzato) {
        const QMultiHash<qint64, QString> codici = codiciPerPosizione(m_sessione.db);
        for (RigaFlusso &riga : lette) {
            // A position that leads to several tax codes, or to none, leaves the row's own code in
            // place.
            if (const qint64 numero = riga.Posizione.toLongLong(); codici.count(numero) == 1)
                riga.CodiceFiscale = codici.value(numero);
        }
    }
    const QHash<QString, QList<Pagante>> paganti = pagantiPerCodice(m_sessione);
    std::set<Debitore> incerti; // a trainee who has become a member, say
    for (const RigaFlusso &riga : lette) {
        if (const QList<Pagante> suoi = paganti.value(riga.CodiceFiscale.toUpper()); suoi.size() > 1) {
            for (const Pagante &pagante : suoi)
                incerti.insert(pagante.debitore);
        }
    }
    // chiDoveva reads these accounts with at(), so they must be there before the next loop.
    caricaConti(incerti);
    for (RigaFlusso &riga : lette) {
        const QList<Pagante> suoi = paganti.value(riga.CodiceFiscale.toUpper());
        if (suoi.isEmpty()) {
            segna(riga, AnagraficaInesistente);
            continue;
        }
        const Pagante &pagante = suoi.size() > 1 ? chiDoveva(riga, suoi) : suoi.first();
        intesta(riga, pagante);
        if (m_opzioni.controllaNomi && riga.CognomeNome.trimmed().toUpper() != pagante.nome.toUpper())
            segna(riga, NomeDiverso);
    }
}

// Replaces the accounts of these payers and keeps the others. leggiConti gives an entry also to a
// payer without dues, and the later at() calls rely on that.
void Flusso::caricaConti(const std::set<Debitore> &debitori)
{
    for (auto &[debitore, conto] : leggiConti(m_sessione.db, debitori))
        m_conti[debitore] = std::move(conto);
}

void Flusso::caricaPortati()
{
    m_portati.clear();
    if (m_opzioni.tracciato != TracciatoFlusso::F24)
        return;
    // The query groups by the code as stored, but the key is in upper case, so codes that differ
    // only in case are added up.
    for (const Riga &riga : m_sessione.db.righe(
             u"SELECT cd_tip_collegio, cd_matr, ds_supporto_mav, cd_ann_comp, SUM(ip_versatoEuro) FROM "
             "quote_pagate WHERE ds_supporto_mav IN (SELECT value FROM json_each(?)) GROUP BY 1, 2, 3, 4"_s,
             comeElenco({m_flussi.begin(), m_flussi.end()})))
        m_portati[{{riga.testo(0), riga.intero(1)}, riga.testo(2).toUpper()}][riga.intero(3)] += riga.euro(4);
}

// A row that was excluded then can be recorded now.
void Flusso::segnaPortate(const std::vector<RigaFlusso *> &righe) const
{
    std::map<std::pair<Debitore, QString>, std::vector<RigaFlusso *>> perFlusso;
    for (RigaFlusso *riga : righe) {
        riga->giaPortata = false;
        if (!riga->debitore || riga->Importo < Euro())
            continue;
        if (const std::pair chiave{*riga->debitore, riga->CodFlusso.toUpper()}; m_portati.contains(chiave))
            perFlusso[chiave].push_back(riga);
    }
    // Say 100 was recorded for 2023 and the file has 100 for 2022 and 100 for 2023. The sort puts
    // the 2023 row first, cheFanno picks it alone, and the 2022 row can still be recorded.
    for (auto &[chiave, sue] : perFlusso) {
        const Debitore &debitore = chiave.first;
        // Of two that are alike, that of its year.
        std::ranges::stable_sort(sue, std::greater(),
                                 [&](const RigaFlusso *riga) { return portatoNelPeriodo(debitore, *riga); });
        Euro tutti;
        for (const auto &[anno, importo] : m_portati.at(chiave))
            tutti += importo;
        for (RigaFlusso *riga : cheFanno(tutti, sue))
            riga->giaPortata = true;
    }
}

Euro Flusso::portatoNelPeriodo(const Debitore &debitore, const RigaFlusso &riga) const
{
    Euro somma;
    if (const auto portati = m_portati.find({debitore, riga.CodFlusso.toUpper()}); portati != m_portati.end()) {
        for (const auto &[anno, importo] : portati->second)
            somma += riga.copre({.anno = anno}) ? importo : Euro();
    }
    return somma;
}

// Of several with one tax code the one whom its flow was recorded for, else who owes just that for the period, or
// something, or had a due of it.
const Pagante &Flusso::chiDoveva(const RigaFlusso &riga, const QList<Pagante> &paganti) const
{
    // The tuples compare from left to right, so a later test decides only when the earlier ones
    // are equal; a full tie goes to the first payer. An aperto without value equals no amount and
    // is not above zero. The list must not be empty.
    return *std::ranges::max_element(paganti, {}, [&](const Pagante &pagante) {
        const std::optional<Euro> aperto = apertoNelPeriodo(m_conti.at(pagante.debitore), riga);
        return std::tuple(portatoNelPeriodo(pagante.debitore, riga) > Euro(), aperto == riga.Importo,
                          m_portati.contains({pagante.debitore, riga.CodFlusso.toUpper()}), aperto > Euro(),
                          aperto.has_value());
    });
}

// Ids only grow, so a new row comes last in m_righe and in its set. Rows without a tax code stay
// out of m_perCodice, where they would pass for one payer's.
int Flusso::accoda(RigaFlusso riga)
{
    const int id = ++m_ultimoId;
    if (!riga.CodiceFiscale.isEmpty())
        m_perCodice[riga.CodiceFiscale.toUpper()].insert(id);
    m_righe.emplace(id, std::move(riga));
    m_cambiate.insert(id);
    return id;
}

// The row keeps its error but gets a new Id at the end, and references to it become invalid. The
// old Id stays in m_cambiate, so that salva finds no row for it and deletes its line.
void Flusso::posponi(int id)
{
    RigaFlusso riga = std::move(m_righe.extract(id).mapped());
    m_perCodice[riga.CodiceFiscale.toUpper()].erase(id);
    m_cambiate.insert(id);
    accoda(std::move(riga));
}

void Flusso::AbbinaVersamento(int id)
{
    // Comes first because it can add the amounts of grouped rows to this one, and the tests below
    // need the final Importo.
    const Euro altri = altriVersamenti(id);
    RigaFlusso &riga = m_righe.at(id);
    riga.resto = RigaFlusso::DaDecidere;
    riga.Mora.reset();
    if (riga.Importo < Euro())
        return segnaSenzaQuota(riga, ImportoNegativo, Euro());
    if (riga.giaPortata)
        return segnaSenzaQuota(riga, GiaElaborato, riga.Importo);
    riga.DaRiscuotere = apertoNelPeriodo(m_conti.at(*riga.debitore), riga);
    if (riga.DaRiscuotere)
        return confronta(riga, *riga.DaRiscuotere, altri);
    riga.Differenza.reset();
    segna(riga, QuotaNonRegistrata);
}

// What the payer's other rows bring to the same period. Those that are the same payment go into this row, and one
// that fits the due worse than this row gives way to it.
Euro Flusso::altriVersamenti(int id)
{
    RigaFlusso &riga = m_righe.at(id);
    Euro somma;
    // Runs over a copy of the set, since posponi changes the index meanwhile.
    for (const int altroId : m_perCodice.value(riga.CodiceFiscale.toUpper())) {
        RigaFlusso &altra = m_righe.at(altroId);
        if (altroId == id || altra.FlEscludi || (altra.giaPortata && !riga.giaPortata)
            || altra.InizioPeriodo != riga.InizioPeriodo)
            continue;
        if (m_opzioni.raggruppa && raggruppabili(riga, altra)) {
            riga.Importo += std::exchange(altra.Importo, Euro());
            altra.FlEscludi = true;
            m_cambiate.insert(altroId);
        } else if (altra.DaRiscuotere == riga.Importo && altra.DaRiscuotere != altra.Importo) {
            // For instance 100 is due, an earlier row brought 60 and this one brings 100: the
            // earlier row becomes a repeated payment, goes to the end and is not added to somma.
            // It is marked first because posponi makes altra invalid.
            segnaSenzaQuota(altra, QuotaRipetuta, altra.Importo);
            posponi(altroId);
        } else {
            somma += std::max(altra.Importo, Euro());
        }
    }
    return somma;
}

// In their order his rows take what they ask for. One that is left with more than its dues take is in error, until the
// user has said what the rest is.
void Flusso::ripartisci(const QString &codiceFiscale)
{
    // Works on copies, so that m_conti keeps the dues as read and the sharing can start afresh
    // after a correction. With 100 due and two rows of 60, the first takes 60; the second could
    // take 40 and has 20 too much, so it gets no parts and the 40 stay open for later rows. Once
    // accepted, it keeps the 40, and the 20 go to Differenza as a credit or to Mora as interest.
    std::map<Debitore, Conto> conti;
    for (const int id : m_perCodice.value(codiceFiscale.toUpper())) {
        RigaFlusso &riga = m_righe.at(id);
        riga.parti.clear();
        // The excess found by an earlier round may be gone, so its error is lifted and
        // DaRiscuotere, which segnaSuperiore had set to zero, is worked out anew.
        if (std::exchange(riga.diTroppo, false)) {
            segna(riga, Nessuno);
            riga.DaRiscuotere = apertoNelPeriodo(m_conti.at(*riga.debitore), riga);
        }
        if (!riga.debitore || riga.FlEscludi || riga.errata())
            continue;
        m_cambiate.insert(id);
        Conto &conto = conti.try_emplace(*riga.debitore, m_conti.at(*riga.debitore)).first->second;
        // Kept to put the dues back, because the call below takes the amounts off conto through
        // the pointers.
        const Conto prima = conto;
        std::vector<VoceConto *> coperte;
        for (VoceConto &quota : conto) {
            if (riga.copre(quota))
                coperte.push_back(&quota);
        }
        Euro resto = riga.Importo;
        riga.parti = Quote::ripartisci(resto, coperte);
        resto = std::max(resto, Euro());
        if (resto > Euro() && riga.resto == RigaFlusso::DaDecidere) {
            riga.parti.clear();
            conto = prima;
            segnaSuperiore(riga, resto);
            riga.diTroppo = true;
        } else if (riga.resto == RigaFlusso::Interessi) {
            riga.Mora = resto;
        } else {
            riga.Differenza = resto;
        }
    }
}

std::set<Debitore> Flusso::pagatiNelFrattempo() const
{
    std::set<Debitore> pagati;
    // m_conti also holds candidates whom chiDoveva passed over, so these can be reported too.
    for (const Riga &nuovo :
         m_sessione.db.righe(u"SELECT cd_tip_collegio, cd_matr FROM quote_pagate NOT INDEXED WHERE progressivo > ?"_s,
                             m_ultimoVersamento)) {
        if (const Debitore debitore{nuovo.testo(0), nuovo.intero(1)}; m_conti.contains(debitore))
            pagati.insert(debitore);
    }
    return pagati;
}

void Flusso::riabbina(std::set<Debitore> debitori)
{
    // Read before the search for new payments: one that arrives in between lies above the new mark
    // and is found the next time.
    const qint64 ultimo = ultimoVersamento(m_sessione.db);
    debitori.merge(pagatiNelFrattempo());
    m_ultimoVersamento = ultimo;
    caricaConti(debitori);
    caricaPortati();
    std::set<QString> codici;
    std::vector<RigaFlusso *> righe;
    for (auto &[id, riga] : m_righe) {
        if (!riga.debitore || !debitori.contains(*riga.debitore))
            continue;
        codici.insert(riga.CodiceFiscale.toUpper());
        righe.push_back(&riga);
    }
    segnaPortate(righe);
    for (const QString &codice : codici) {
        // The set is emptied and refilled, so a row meets just those before it. A row that
        // altriVersamenti postpones has been visited already; its new Id enters the index but not
        // this loop.
        for (const int id : std::exchange(m_perCodice[codice], {})) { // one after the other, as when they were read
            m_perCodice[codice].insert(id);
            m_cambiate.insert(id);
            if (!m_righe.at(id).FlEscludi)
                AbbinaVersamento(id);
        }
        ripartisci(codice);
    }
    salva();
}

void Flusso::applica(int id, Soluzione soluzione, bool ancheAlleSeguenti)
{
    const ErroreFlusso errore = m_righe.at(id).CodErrore;
    const int ultima = ancheAlleSeguenti ? m_ultimoId : id; // a row that moves to the end is not met again
    // The next row is looked up anew after each step, since a solution can take this row away or
    // move others. The tax code is copied below for the same reason.
    for (auto riga = m_righe.find(id); riga != m_righe.end() && riga->first <= ultima; riga = m_righe.upper_bound(id)) {
        id = riga->first;
        if (riga->second.errata() && riga->second.CodErrore == errore) {
            const QString codice = riga->second.CodiceFiscale;
            applica(id, soluzione);
            ripartisci(codice);
        }
    }
    salva();
}

// Exclusion, postponement and acceptance return without matching, which would reset resto and
// could bring the error back. The other solutions change the period or confirm the payer, and so
// need the match.
void Flusso::applica(int id, Soluzione soluzione)
{
    RigaFlusso &riga = m_righe.at(id);
    m_cambiate.insert(id);
    switch (soluzione) {
    case Soluzione::Escludi: riga.FlEscludi = true; return;
    case Soluzione::Posponi: return posponi(id);
    case Soluzione::Accetta:
        // A part payment leaves no excess to decide on; should one turn up later, ripartisci still
        // reports it.
        riga.resto = riga.CodErrore == VersamentoInferiore ? RigaFlusso::DaDecidere : RigaFlusso::Credito;
        return accetta(riga);
    case Soluzione::Interessi:
        riga.resto = RigaFlusso::Interessi;
        riga.Differenza = Euro();
        return accetta(riga);
    // With another start the row no longer meets those of its old period in altriVersamenti; dues
    // that both claim come to light in ripartisci.
    case Soluzione::PeriodiPrecedenti: riga.InizioPeriodo.clear(); break;
    case Soluzione::PeriodiSuccessivi: riga.FinePeriodo.clear(); break;
    case Soluzione::SoloUltimoAnno:
        riga.InizioPeriodo = riga.FinePeriodo = QString::number(riga.DataVersamento.year());
        break;
    case Soluzione::AnagraficaCorretta: break;
    }
    AbbinaVersamento(id);
}

void Flusso::assegna(int id, const Pagante &pagante)
{
    // Checked before anything changes. The row itself counts too, so its present payer is refused
    // as well.
    esigi(std::ranges::none_of(m_righe, [&](const auto &riga) { return riga.second.debitore == pagante.debitore; }),
          u"Attenzione, l'anagrafica selezionata è già associata ad altri versamenti nel flusso!"_s);
    RigaFlusso &riga = m_righe.at(id);
    caricaConti({pagante.debitore});
    m_perCodice[riga.CodiceFiscale.toUpper()].erase(id);
    riga.CodiceFiscale = pagante.codiceFiscale;
    if (!riga.CodiceFiscale.isEmpty())
        m_perCodice[riga.CodiceFiscale.toUpper()].insert(id);
    intesta(riga, pagante);
    // Given a single row, cheFanno returns it whether or not the amount agrees, so it is marked as
    // soon as its flow was recorded for this payer.
    segnaPortate({&riga});
    m_cambiate.insert(id);
    AbbinaVersamento(id);
    ripartisci(pagante.codiceFiscale);
    salva();
}

void Flusso::salva()
{
    Database &db = m_sessione.db;
    Transazione transazione(db);
    for (const int id : m_cambiate) {
        const auto trovata = m_righe.find(id);
        if (trovata == m_righe.end()) {
            db.esegui(u"DELETE FROM tmpFlusso WHERE Id = ?"_s, id);
            continue;
        }
        const RigaFlusso &r = trovata->second;
        const QString classe = r.debitore ? r.debitore->classe : QString();
        db.esegui(
            u"REPLACE INTO tmpFlusso VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
            id, r.CodFlusso, r.CodCausale, classe, DescrizioneClasse(m_sessione.edizione, classe),
            r.debitore ? QVariant(r.debitore->cdMatr) : QVariant(), int(r.CodErrore), r.FlEscludi, r.CodiceFiscale,
            r.CognomeNome, r.CognomeNomeAlbo, r.Posizione, r.StatoAttuale, r.DataVersamento, r.DataBonifico,
            r.DataAccredito, r.InizioPeriodo, r.FinePeriodo, r.Importo, r.DaRiscuotere, r.Differenza, r.Mora, r.Nota);
    }
    // The Ids are cleared after the commit, so that they are still due for writing if something
    // above throws.
    transazione.conferma();
    m_cambiate.clear();
}

} // namespace Quote
