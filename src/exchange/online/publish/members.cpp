/*
 * Brings members marked for the web from the local register to the service and removes those with
 * no place there. Keys go in lots and each lot in groups: a group is looked up on the service, its
 * members are prepared, then written in one remote transaction, with dues and photographs after
 * it. What was written waits in m_daAnnotare until the lot closes, when local annotations and
 * marks are saved together. A group that fails is halved until the member at fault stands alone.
 * The check for leftover rows compares the stamp ElaborazioneAlbo, so it follows only a completed
 * run.
 */
#include "exchange/online/link/passwords.h"
#include "exchange/online/link/row_owner.h"
#include "exchange/online/publish/fees.h"
#include "exchange/online/publish/member_details.h"
#include "exchange/online/publish/member_row.h"
#include "exchange/online/publish/web_marks.h"
#include "platform/database/reading.h"
#include "platform/values/long_work.h"

namespace Sorvane {

namespace {

constexpr qsizetype iscrittiPerLotto = 200; // whose marks are cleared together
// With 450 marked members the lots are 200, 200 and 50, and the groups 100 four times and then 50.
constexpr qsizetype iscrittiPerTransazione = 100;

bool inStato(const Record &iscritto, QStringView stato)
{
    return iscritto.testo(u"cd_stato_attuale") == stato || iscritto.testo(u"cd_stato_elenco") == stato;
}

class Pubblicazione
{
public:
    explicit Pubblicazione(Giro &giro) : m_giro(giro), m_anagrafica(giro), m_dipendenti(giro) { }

    bool pubblicaSegnati(); // False when the user stopped it
    void riferisci();
    void controllaCongruenza();
    void annota(int cdMatr) const; // as if he had just been published

private:
    // A member on the service.
    struct Remoto
    {
        int IDAnagrafica = 0;
        bool conPassword = false;
    };
    using Remoti = QMultiHash<int, Remoto>; // by record key
    // One who is to be written there.
    struct Pronto
    {
        Record iscritto;
        Valori valori;
        RigheDipendenti::Lette dipendenti;
        std::optional<Remoto> remoto;
        // Decided once, in prepara. remoto can't tell it later, because scrivi fills remoto for
        // new members too, and a failed attempt is repeated with the same Pronto.
        bool nuovo = false;
        bool cambiato = false; // by himself, meanwhile

        int cdMatr() const { return iscritto.intero(u"cd_matr"); }
        void annota(const Sessione &sessione) const;
    };

    bool pubblicaLotto(const QVariantList &chiavi);
    void chiudi(SegniWeb &segni);
    bool pubblicaInsieme(const QVariantList &chiavi, SegniWeb &segni);
    std::optional<Valori> posizione(const Record &iscritto) const;
    Remoti cerca(const QVariantList &chiavi, const Condizione &solo = {}) const;
    static std::optional<Remoto> unico(const Remoti &remoti, const Record &iscritto);
    Pronto leggi(const Record &iscritto, const Valori &stato) const;
    std::optional<Pronto> prepara(const Record &iscritto, const Remoti &remoti);
    void scrivi(std::span<Pronto> pronti);
    void concludi(std::span<Pronto> pronti, SegniWeb &segni);
    std::vector<bool> pubblicaQuote(std::span<const Pronto> pronti);
    void elimina(int IDAnagrafica);

    Giro &m_giro;
    const RigaAnagrafica m_anagrafica;
    const RigheDipendenti m_dipendenti;
    std::vector<Pronto> m_daAnnotare; // written since the last marks were cleared
    qsizetype m_totale = 0;
    qsizetype m_visti = 0;
    int m_attivi = 0;
    qsizetype m_pubblicati = 0;
    QString m_etichetta;
    QString m_anomalie;
};

// Stores in the register what the service has now received: the dependent rows and, unless valori
// is empty, the member's own row. One who was removed from the service has empty valori, so no row
// of his own is added.
void Pubblicazione::Pronto::annota(const Sessione &sessione) const
{
    RigheInLinea righe = dipendenti.daAnnotare;
    const QVariant compagnia = valori.value(u"CompagniaAssicurazioneProfessionale"_s);
    if (!valori.isEmpty())
        righe.emplace_back(u"SorvaneAnagrafica"_s,
                           std::vector{con(valori, {{u"CompagniaAssicurazione"_s, compagnia}})});
    annotaInLinea(sessione, cdMatr(), righe);
}

bool Pubblicazione::pubblicaSegnati()
{
    QVariantList chiavi;
    for (const Riga &riga :
         m_giro.db.righe(u"SELECT cd_matr FROM ragioniere WHERE fl_web "
                         "AND (cd_stato_attuale <> '' OR cd_stato_elenco <> '') ORDER BY ds_cognome, ds_nome"_s))
        chiavi << riga.intero(0);
    m_totale = chiavi.size();
    for (qsizetype primo = 0; primo < m_totale; primo += iscrittiPerLotto) {
        if (!pubblicaLotto(chiavi.mid(primo, iscrittiPerLotto)))
            return false;
    }
    // A stop can also come while the last group is being written, after the last look in
    // pubblicaInsieme, and the run must not count as complete then.
    return !m_giro.spettatore.interrotto();
}

bool Pubblicazione::pubblicaLotto(const QVariantList &chiavi)
{
    SegniWeb segni(m_giro.db, u"C", chiavi);
    bool avanti = true;
    // Errors that arrive here were not settled for a single member, such as a failed lookup in
    // cerca. They end the run, but only after the lot is closed.
    try {
        for (qsizetype primo = 0; avanti && primo < chiavi.size(); primo += iscrittiPerTransazione)
            avanti = pubblicaInsieme(chiavi.mid(primo, iscrittiPerTransazione), segni);
    } catch (const Errore &) {
        chiudi(segni); // those before him are done
        throw;
    }
    chiudi(segni);
    return avanti;
}

void Pubblicazione::chiudi(SegniWeb &segni)
{
    // One local transaction for both: if an annotation fails, the marks are not closed either, and
    // the two can't disagree.
    Transazione transazione(m_giro.db);
    for (const Pronto &scritto : std::exchange(m_daAnnotare, {}))
        scritto.annota(m_giro.sessione);
    segni.chiudi();
    transazione.conferma();
}

// The server may be far away: a few members share its answers. False when the user stopped it.
bool Pubblicazione::pubblicaInsieme(const QVariantList &chiavi, SegniWeb &segni)
{
    const Remoti remoti = cerca(chiavi);
    std::vector<Pronto> pronti;
    bool avanti = true;
    // A stop ends the reading, not the work: those already prepared are still written by concludi
    // below.
    for (auto chiave = chiavi.begin(); avanti && chiave != chiavi.end(); ++chiave) {
        ++m_visti;
        const std::optional<Record> iscritto = m_anagrafica.leggi(chiave->toInt()); // unless deleted meanwhile
        if (!iscritto)
            continue;
        m_giro.tenta(conCodiceFiscale(*iscritto), [&] {
            if (std::optional<Pronto> pronto = prepara(*iscritto, remoti))
                pronti.push_back(std::move(*pronto));
            else
                segni.pubblicato(chiave->toInt());
        });
        avanti = !m_giro.spettatore.interrotto();
    }
    concludi(pronti, segni);
    return avanti;
}

// Nothing for one who has no place on the service. Of those who were cancelled, the struck off stay there as such.
std::optional<Valori> Pubblicazione::posizione(const Record &iscritto) const
{
    // An active state prevails over a cancellation: with cd_stato_attuale CA and cd_stato_elenco
    // IS he is published as active. The empty DataCancellazione clears a date left from an earlier
    // cancellation.
    if (inStato(iscritto, u"IS") || inStato(iscritto, u"SO"))
        return Valori{{u"flgRadiato"_s, false}, {u"DataCancellazione"_s, QVariant()}};
    if (!inStato(iscritto, u"CA"))
        return std::nullopt;
    // fl_iscritto_elenco picks the events of the state that is cancelled: false when
    // cd_stato_attuale is CA, true when only cd_stato_elenco is. If both are CA, those with false
    // are looked at.
    const auto ultima =
        m_giro.db.primaRiga(u"SELECT cd_mot_evento_al, dt_evento_al FROM stato_attuale WHERE cd_matr = ? "
                            "AND cd_tip_evento_al = 'CA' AND fl_iscritto_elenco = ? ORDER BY dt_evento_al DESC"_s,
                            iscritto.intero(u"cd_matr"), iscritto.testo(u"cd_stato_attuale") != u"CA");
    // Only the latest event counts: an RA followed by a newer cancellation for another reason
    // gives him no place.
    if (!ultima || ultima->testo(0) != u"RA")
        return std::nullopt;
    return Valori{{u"flgRadiato"_s, true}, {u"DataCancellazione"_s, ultima->data(1)}};
}

// Looks only at rows of this tenant. Keys without a row are simply absent, and scrivi relies on
// that: it narrows the search with solo and takes the absent ones as not written.
Pubblicazione::Remoti Pubblicazione::cerca(const QVariantList &chiavi, const Condizione &solo) const
{
    const Condizione loro = traValori(u"a.CdMatr"_s, chiavi) + eAnche(solo);
    Remoti remoti;
    for (const Riga &riga : m_giro.cnn.righe(u"SELECT a.CdMatr, a.IDAnagrafica, (SELECT COUNT(*) FROM Password p "
                                             "WHERE p.IDAnagrafica = a.IDAnagrafica) FROM Anagrafica a "
                                             "WHERE a.CodCliente = ? AND "_s
                                                 + loro.testo,
                                             m_giro.CodCliente, loro.valori))
        remoti.insert(riga.intero(0), {riga.intero(1), riga.vero(2)});
    return remoti;
}

// Gives nothing when there is no row, and refuses two or more rather than choose one. In prepara
// the refusal concerns one member; in scrivi it fails the whole group, which concludi then halves.
std::optional<Pubblicazione::Remoto> Pubblicazione::unico(const Remoti &remoti, const Record &iscritto)
{
    const QList<Remoto> trovati = remoti.values(iscritto.intero(u"cd_matr"));
    esigi(trovati.size() <= 1, u"Si è verificato un errore durante l'esportazione su Sorvane:\r\nL'iscritto "_s
                                   + nominativo(iscritto) + u" è stato trovato più volte!"_s);
    return trovati.isEmpty() ? std::nullopt : std::optional(trovati.first());
}

Pubblicazione::Pronto Pubblicazione::leggi(const Record &iscritto, const Valori &stato) const
{
    Pronto pronto{.iscritto = iscritto,
                  .valori = con(m_anagrafica.valori(iscritto), stato),
                  .dipendenti = m_dipendenti.leggi(iscritto)};
    // The column is left out when there is no default address, one of the reasons why rows of the
    // same group can have different columns.
    if (!pronto.dipendenti.indirizzoPredefinito.isEmpty())
        pronto.valori.insert(u"CodTipoIndirizzoPredefinito"_s, pronto.dipendenti.indirizzoPredefinito);
    return pronto;
}

// Nothing for one who has no place there: then he is gone from it.
std::optional<Pubblicazione::Pronto> Pubblicazione::prepara(const Record &iscritto, const Remoti &remoti)
{
    const std::optional<Valori> stato = posizione(iscritto);
    m_attivi += stato.has_value();
    m_etichetta = passo(u"Esportazione Anagrafiche"_s, m_visti, m_totale)
                  + u" [%1]\nAnagrafiche attive: %2"_s.arg(nominativo(iscritto), QString::number(m_attivi));
    m_giro.spettatore.esportazione(m_etichetta);

    const Lettura insieme(m_giro.db); // not before: who watches may take his time
    const std::optional<Remoto> remoto = unico(remoti, iscritto);
    // He is put among those to annotate only after elimina has succeeded; if it throws, he is
    // neither annotated nor marked as published.
    if (!stato) {
        if (remoto)
            elimina(remoto->IDAnagrafica);
        m_daAnnotare.push_back({.iscritto = iscritto});
        return std::nullopt;
    }
    Pronto pronto = leggi(iscritto, *stato);
    pronto.remoto = remoto;
    pronto.nuovo = !remoto;
    pronto.valori.insert({{u"CodCliente"_s, m_giro.CodCliente},
                          {u"flgModificato"_s, false},
                          {u"flgModifichePendenti"_s, false},
                          {u"ElaborazioneAlbo"_s, m_giro.ElaborazioneAlbo}});
    pronto.valori.insert(pronto.nuovo ? firmaInserimento(m_giro.sessione) : firmaModifica(m_giro.sessione));
    return pronto;
}

// In one transaction, so that nobody ever finds himself half written. Who has changed his data meanwhile is left alone.
void Pubblicazione::scrivi(std::span<Pronto> pronti)
{
    std::map<QStringList, std::vector<Valori>> nuovi; // by their columns: not all have the same
    std::map<QStringList, std::vector<Valori>> presenti;
    QVariantList chiavi;
    for (const Pronto &pronto : pronti) {
        chiavi << pronto.cdMatr();
        if (pronto.nuovo)
            nuovi[pronto.valori.keys()].push_back(pronto.valori);
        else
            presenti[pronto.valori.keys()].push_back(
                con(pronto.valori, {{u"IDAnagrafica"_s, pronto.remoto->IDAnagrafica}}));
    }
    // Leaving by an exception skips conferma, so the group stays unwritten; concludi needs that in
    // order to try it again in halves.
    Transazione transazione(m_giro.cnn);
    for (const auto &[colonne, righe] : nuovi)
        inserisciTutte(m_giro.cnn, u"Anagrafica"_s, righe, {});
    for (const auto &[colonne, righe] : presenti)
        aggiornaTutte(m_giro.cnn, u"Anagrafica"_s, u"IDAnagrafica"_s, u"flgModificato"_s, righe, {});
    // Reading back serves two ends: it gives the IDAnagrafica of the new rows, and it shows who
    // was really written. A row that has flgModificato set again, or lacks the stamp of this run,
    // is not found, and its member is taken as changed.
    const Remoti scritti =
        cerca(chiavi, {u"a.flgModificato = 0 AND a.ElaborazioneAlbo = ?"_s, {m_giro.ElaborazioneAlbo}});
    std::vector<RigheDipendenti::DaScrivere> dipendenti;
    QList<int> senzaPassword;
    for (Pronto &pronto : pronti) {
        const std::optional<Remoto> scritto = unico(scritti, pronto.iscritto);
        pronto.cambiato = !scritto;
        if (pronto.cambiato)
            continue;
        pronto.remoto = scritto;
        esigi(!pronto.nuovo || !scritto->conPassword,
              u"Attenzione, nuova anagrafica con Password già inserita: "_s + conCodiceFiscale(pronto.iscritto));
        if (!scritto->conPassword)
            senzaPassword << scritto->IDAnagrafica;
        dipendenti.push_back({&pronto.dipendenti, scritto->IDAnagrafica, pronto.nuovo});
    }
    creaPrimePassword(m_giro.sessione, m_giro.servizio, senzaPassword);
    m_dipendenti.scrivi(dipendenti);
    transazione.conferma();
}

// Marks those whom the service then has as the register does.
void Pubblicazione::concludi(std::span<Pronto> pronti, SegniWeb &segni)
{
    if (pronti.empty())
        return;
    try {
        scrivi(pronti);
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &errore) {
        if (pronti.size() == 1)
            return m_giro.lascia(conCodiceFiscale(pronti[0].iscritto), errore);
        // With 100 members and one at fault, the groups holding him shrink to 50, 25, 13 and so
        // on, and he is alone after seven divisions at most. A group of 5 splits into 2 and 3, so
        // neither part is empty.
        const size_t meta = pronti.size() / 2; // one of them is at fault: the others go all the same
        concludi(pronti.first(meta), segni);
        return concludi(pronti.subspan(meta), segni);
    }
    std::vector<Pronto> scritti;
    for (const Pronto &pronto : pronti) {
        const QString chi = conCodiceFiscale(pronto.iscritto);
        if (pronto.cambiato && m_giro.lasciati.contains(chi))
            continue; // his change could not be fetched
        if (pronto.cambiato) {
            m_giro.sessione.dialogo.mostra(
                u"Attenzione, l'anagrafica non può essere pubblicata in quanto è stata aggiornata "
                "dall'iscritto su Sorvane durante la pubblicazione: "_s
                    + chi,
                Icona::Avviso);
            continue;
        }
        scritti.push_back(pronto);
        // Queued before dues and photographs, because his record is already confirmed on the
        // service and must be annotated even if those fail.
        m_daAnnotare.push_back(pronto);
    }
    m_pubblicati += std::ssize(scritti);
    // With dues turned off everyone counts as having them; otherwise a step that was not asked for
    // would keep the marks unsettled.
    const std::vector<bool> conQuote =
        m_giro.opzioni.FlQuote ? pubblicaQuote(scritti) : std::vector<bool>(scritti.size(), true);
    const bool conFoto = m_giro.opzioni.FlFoto && m_giro.richiesta.conFoto;
    for (size_t i = 0; i < scritti.size(); ++i) {
        const Pronto &scritto = scritti[i];
        // Without photographs to publish this is true at once. One whose photograph fails stays
        // counted and annotated, but isn't marked as published.
        const bool foto = !conFoto || m_giro.tenta(conCodiceFiscale(scritto.iscritto), [&] {
            m_giro.pubblicaFoto(u"C"_s, scritto.cdMatr(), scritto.remoto->IDAnagrafica, {});
        });
        if (conQuote[i] && foto)
            segni.pubblicato(scritto.cdMatr());
    }
}

// Whose dues are there now.
std::vector<bool> Pubblicazione::pubblicaQuote(std::span<const Pronto> pronti)
{
    // Needed also for the halving below: a database error on an empty group would otherwise divide
    // it into empty groups without end.
    if (pronti.empty())
        return {};
    try {
        std::vector<PersonaRemota> persone;
        for (const Pronto &pronto : pronti)
            persone.push_back({pronto.cdMatr(), pronto.remoto->IDAnagrafica});
        const std::vector<QString> avvisi = PubblicaQuote(m_giro, u"C"_s, persone);
        for (size_t i = 0; i < pronti.size(); ++i) {
            if (!avvisi[i].isEmpty())
                m_anomalie += conCodiceFiscale(pronti[i].iscritto) + u"\r\n"_s + avvisi[i];
        }
        return std::vector<bool>(pronti.size(), true);
    } catch (const ErroreDatabase &errore) {
        if (pronti.size() == 1) {
            m_giro.lascia(conCodiceFiscale(pronti[0].iscritto), errore);
            return {false};
        }
    }
    const size_t meta = pronti.size() / 2;
    std::vector<bool> pubblicate = pubblicaQuote(pronti.first(meta));
    // The first half's answers must come before the second's, since concludi matches them by
    // position: for 5 members with the third at fault the result is true, true, false, true, true.
    std::ranges::copy(pubblicaQuote(pronti.subspan(meta)), std::back_inserter(pubblicate));
    return pubblicate;
}

void Pubblicazione::elimina(int IDAnagrafica)
{
    Transazione transazione(m_giro.cnn);
    EliminaAnagraficaRemota(m_giro.servizio, IDAnagrafica);
    transazione.conferma();
    // The photograph goes after the confirmed deletion, so a failed transaction leaves both row
    // and photograph in place.
    if (m_giro.opzioni.FlFoto && m_giro.foto)
        m_giro.foto->EliminaFotoRemota(IDAnagrafica, {});
}

void Pubblicazione::riferisci()
{
    m_giro.conta(int(m_pubblicati), u" anagrafiche pubblicate"_s);
    if (!m_anomalie.isEmpty())
        m_giro.mostraElenco(u"Pubblicazione estratti conto"_s,
                            u"ANOMALIE RISCONTRATE NELLA PUBBLICAZIONE DEGLI ESTRATTI CONTO\r\n"_s + m_anomalie);
}

// The rows that a whole publication has not reached.
void Pubblicazione::controllaCongruenza()
{
    m_giro.spettatore.esportazione(m_etichetta + u"\nControllo di congruenza sulle anagrafiche ..."_s);
    // A row without a stamp is taken too: here, unlike in the other registers, null counts as not
    // reached. After an interrupted run the members not yet visited would appear as well, hence
    // the condition in pubblicaIscritti.
    for (const Record &riga :
         m_giro.cnn.tutte(u"SELECT %1 FROM Anagrafica WHERE CodCliente = ? "
                          "AND (ElaborazioneAlbo IS NULL OR ElaborazioneAlbo <> ?)"_s.arg(colonneProprietario),
                          m_giro.CodCliente, m_giro.ElaborazioneAlbo)) {
        const std::optional<Record> iscritto = m_anagrafica.leggi(riga.intero(u"CdMatr"));
        // One who still has a place is not deleted here: he is only named to the user, and not
        // even that if he is among lasciati.
        if (iscritto && posizione(*iscritto)) {
            const QString chi = conCodiceFiscale(*iscritto);
            if (!m_giro.lasciati.contains(chi))
                m_giro.sessione.dialogo.mostra(u"Attenzione, anagrafica non aggiornata su Sorvane: "_s + chi,
                                               Icona::Avviso);
            continue;
        }
        // Nobody could fetch what he has sent.
        m_giro.lasciati.remove(iscritto ? conCodiceFiscale(*iscritto) : comeInLinea(riga));
        m_giro.tenta(comeInLinea(riga), [&] {
            ScriviLogEvento(m_giro.sessione, m_giro.servizio, EsitoEvento::Eliminazione, riga.intero(u"IDAnagrafica"),
                            u"Eliminata anagrafica non trovata su Ravi: "_s + riga.testo(u"CodiceFiscale"));
            elimina(riga.intero(u"IDAnagrafica"));
        });
    }
}

void Pubblicazione::annota(int cdMatr) const
{
    const std::optional<Record> iscritto = m_anagrafica.leggi(cdMatr);
    const std::optional<Valori> stato = iscritto ? posizione(*iscritto) : std::nullopt;
    if (!stato)
        return;
    const Pronto pronto = leggi(*iscritto, *stato);
    Transazione transazione(m_giro.db);
    pronto.annota(m_giro.sessione);
    transazione.conferma();
}

} // namespace

void annotaMaiAnnotati(Giro &giro, const QVariantList &chiavi, const QSet<int> &appenaSegnati)
{
    // The keys travel as one JSON list, so their number isn't bound by the limit on SQL
    // parameters. Those who already have a row in SorvaneInviate are left out.
    std::vector<Record> loro = giro.db.tutte(u"SELECT cd_matr, fl_web FROM ragioniere WHERE cd_matr IN "
                                             "(SELECT value FROM json_each(?)) "
                                             "AND cd_matr NOT IN (SELECT cd_matr FROM SorvaneInviate)"_s,
                                             comeElenco(chiavi));
    // Of those with fl_web set, only the ones just marked stay: with fl_web on and the key absent
    // from appenaSegnati he is dropped, with fl_web off he is kept whatever the set says.
    std::erase_if(loro, [&](const Record &suo) { return suo.vero(1) && !appenaSegnati.contains(suo.intero(0)); });
    if (loro.empty())
        return;
    const Pubblicazione pubblicazione(giro);
    for (const Record &suo : loro) {
        // A refusal concerns one member and the loop goes on; other errors leave the function,
        // with the annotations before him already confirmed.
        try {
            pubblicazione.annota(suo.intero(0));
        } catch (const Rifiuto &) {
            // His next publication will name him.
        }
    }
}

bool pubblicaIscritti(Giro &giro)
{
    Pubblicazione pubblicazione(giro);
    const bool completata = pubblicazione.pubblicaSegnati();
    pubblicazione.riferisci();
    if (!giro.richiesta.tutte)
        return completata;
    if (completata)
        pubblicazione.controllaCongruenza();
    giro.spettatore.esportazione(u"Eliminazione tabelle non utilizzate ..."_s);
    return completata;
}

} // namespace Sorvane
