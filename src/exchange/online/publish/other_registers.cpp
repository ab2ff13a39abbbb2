/*
 * Keeps trainees, practices and groups on the service in step with the register.
 * SincronizzaAltreAnagrafiche collects the local keys of each kind and hands them to its publisher
 * together with a set of marks. perOgnuno walks a list of keys and settles the marks, while
 * RigheRemote finds, writes and deletes the service's rows by local key and stamps what it writes
 * with the current run. In a whole run, rows that still carry an older stamp are then deleted,
 * unless their mark says they were left; the marks are therefore closed last.
 */
#include "exchange/online/publish/other_registers.h"

namespace Sorvane {

namespace {

template<class... V> QVariantList chiavi(Giro &giro, bool pubblicati, const QString &sql, const V &...valori)
{
    QVariantList trovate;
    // A kind that is turned off gives no keys, so its publisher has none to work on; in a whole
    // run its rows with an older stamp then become candidates for deletion.
    if (!pubblicati)
        return trovate;
    for (const Riga &riga : giro.db.righe(sql, valori...))
        trovate << riga.intero(0);
    return trovate;
}

// Rows without a stamp are not ours, and whom an error kept from being published is still in the register.
void eliminaNonPubblicati(Giro &giro, const QString &tabella, const QString &evento,
                          const std::function<bool(const Record &)> &rimasta,
                          const std::function<void(int)> &primaDiEliminare)
{
    // In SQL a comparison with null isn't true, so the first test already leaves out null stamps,
    // and the second leaves out the empty ones.
    for (const Record &riga : giro.cnn.tutte(u"SELECT * FROM %1 WHERE CodCliente = ? AND ElaborazioneAlbo <> ? "
                                             "AND ElaborazioneAlbo <> ''"_s.arg(tabella),
                                             giro.CodCliente, giro.ElaborazioneAlbo)) {
        if (rimasta(riga))
            continue;
        const int id = riga.intero(u"Id"_s + tabella);
        const QString codice = riga.testo(u"codicefiscale");
        giro.tenta(codice, [&] {
            Transazione transazione(giro.cnn);
            ScriviLogEvento(giro.sessione, giro.servizio, EsitoEvento::Eliminazione, id, evento + codice);
            // If this throws, the transaction is not confirmed and the row stays, still with its
            // old stamp.
            primaDiEliminare(id);
            giro.cnn.esegui(u"DELETE FROM %1 WHERE Id%1 = ?"_s.arg(tabella), id);
            transazione.conferma();
        });
    }
}

void controllaCongruenza(Giro &giro, const SegniWeb &praticanti, const SegniWeb &studi, const SegniWeb &gruppi)
{
    giro.spettatore.esportazione(u"Controllo di congruenza sulle altre anagrafiche ..."_s);
    eliminaNonPubblicati(
        giro, u"Praticante"_s, u"Eliminato praticante non presente nella pubblicazione: "_s,
        [&](const Record &riga) { return praticanti.lasciato(riga.intero(u"CdMatr")); },
        [&](int id) {
            if (giro.foto && (giro.opzioni.FlFoto || giro.opzioni.FlPraticantiFoto))
                giro.foto->EliminaFotoRemota(id, prefissoPraticanti);
        });
    eliminaNonPubblicati(
        giro, u"Soggetto"_s, u"Eliminato soggetto non presente nella pubblicazione: "_s,
        [&](const Record &riga) {
            // Practices and groups share the table Soggetto but take their keys from two local
            // tables, so the same IdAlbo can occur in both; the type decides which marks to ask.
            return (riga.testo(u"CodTipoSoggetto") == u"G" ? gruppi : studi).lasciato(riga.intero(u"IdAlbo"));
        },
        [&](int id) { svuotaSoggetto(giro.cnn, id); });
}

} // namespace

RigheRemote::RigheRemote(Giro &giro, const QString &tabella, const QString &chiave, const Valori &quali,
                         const QString &registro)
    : m_giro(giro),
      m_tabella(tabella),
      m_chiave(chiave),
      m_quali(con(quali, {{u"CodCliente"_s, giro.CodCliente}})),
      m_registro(registro)
{
    leggi(m_quali);
}

void RigheRemote::leggi(const Valori &quali)
{
    // With the columns CodCliente and CodTipoSoggetto the condition becomes CodCliente = ? AND
    // CodTipoSoggetto = ?. Both callers include the tenant, so the list of columns isn't empty.
    // What is found is added to the ids already known.
    for (const Riga &riga : m_giro.cnn.righe(
             u"SELECT %1, Id%2 FROM %2 WHERE %3 = ?"_s.arg(m_chiave, m_tabella, quali.keys().join(u" = ? AND "_s)),
             quali))
        m_id.insert(riga.intero(0), riga.intero(1));
}

std::optional<int> RigheRemote::id(int chiave) const
{
    const QList<int> trovate = m_id.values(chiave);
    esigi(trovate.size() <= 1,
          u"Attenzione, si è verificato un errore nella sincronizzazione %1 (666)!"_s.arg(m_registro));
    return trovate.isEmpty() ? std::nullopt : std::optional(trovate.first());
}

int RigheRemote::scrivi(int chiave, const Valori &valori)
{
    const Valori timbrati = con(valori, {{u"ElaborazioneAlbo"_s, m_giro.ElaborazioneAlbo}});
    if (const std::optional<int> presente = id(chiave)) {
        m_giro.cnn.aggiorna(m_tabella, con(timbrati, firmaModifica(m_giro.sessione)),
                            {u"Id%1 = ?"_s.arg(m_tabella), {*presente}});
    } else {
        const Valori sua = con(m_quali, {{m_chiave, chiave}});
        m_giro.cnn.inserisci(m_tabella, con(con(timbrati, sua), firmaInserimento(m_giro.sessione)));
        // The id of the new row comes from the database, so that row is read back; without this
        // the lookup below would find nothing and value() would throw.
        leggi(sua);
    }
    return id(chiave).value();
}

void RigheRemote::elimina(int chiave)
{
    if (const std::optional<int> presente = id(chiave))
        m_giro.cnn.esegui(u"DELETE FROM %1 WHERE Id%1 = ?"_s.arg(m_tabella), *presente);
    // Forgetting the id lets a later scrivi for the same key insert a row instead of updating one
    // that is gone.
    m_id.remove(chiave);
}

int perOgnuno(Giro &giro, const QVariantList &chiavi, SegniWeb &segni, const Specie &specie)
{
    int numero = 0;
    int pubblicati = 0;
    for (const QVariant &voce : chiavi) {
        const int chiave = voce.toInt();
        ++numero;
        if (const std::optional<Record> riga = specie.leggi(chiave)) { // unless deleted meanwhile
            const QString nome = riga->contiene(u"Denominazione") ? riga->testo(u"Denominazione") : nominativo(*riga);
            giro.spettatore.esportazione(passo(specie.cosa, numero, chiavi.size()) + u" [%1]"_s.arg(nome));
            const bool riuscito = giro.tenta(nome, [&] {
                // A false answer is not a failure: the entry is neither counted nor marked as
                // published, and it isn't left either.
                if (!specie.pubblica(chiave, *riga))
                    return;
                segni.pubblicato(chiave);
                ++pubblicati;
            });
            // controllaCongruenza asks for this through lasciato, so the row of an entry that
            // failed isn't deleted although its stamp is old.
            if (!riuscito)
                segni.lascia(chiave);
        }
        proseguiSe(!giro.spettatore.interrotto());
    }
    return pubblicati;
}

void SincronizzaAltreAnagrafiche(Giro &giro)
{
    const Opzioni &opzioni = giro.opzioni;
    const QDate oggi = giro.sessione.dialogo.oggi();
    giro.spettatore.esportazione(u"Sincronizzazione altre anagrafiche ..."_s);
    // The day on which a practice or a group ceases comes without a save, so the ceased ones are looked at every time.
    const QVariantList praticanti =
        chiavi(giro, opzioni.flPraticanti, u"SELECT cd_matr FROM praticante WHERE fl_web AND cd_stato_corr <> ''"_s);
    const QVariantList studi =
        chiavi(giro, opzioni.flSTP || opzioni.FlStudiAssociati,
               u"SELECT cd_gruppo FROM associati WHERE fl_web OR date(dt_cessazione) <= ?"_s, oggi);
    const QVariantList gruppi = chiavi(
        giro, opzioni.FlGruppi, u"SELECT cd_gruppo FROM gruppi WHERE fl_web OR date(dt_cessazione) <= ?"_s, oggi);
    SegniWeb segniPraticanti(giro.db, u"P", praticanti);
    SegniWeb segniStudi(giro.db, u"A", studi);
    SegniWeb segniGruppi(giro.db, u"G", gruppi);

    giro.conta(pubblicaPraticanti(giro, praticanti, segniPraticanti), u" praticanti pubblicati"_s);
    giro.conta(pubblicaStudi(giro, studi, segniStudi), u" STP e studi associati pubblicati"_s);
    giro.conta(pubblicaGruppi(giro, gruppi, segniGruppi), u" gruppi e commissioni pubblicati"_s);
    if (giro.richiesta.tutte && !giro.spettatore.interrotto())
        controllaCongruenza(giro, segniPraticanti, segniStudi, segniGruppi);
    // The check above still reads the marks, so they are closed only now.
    for (SegniWeb *segni : {&segniPraticanti, &segniStudi, &segniGruppi})
        segni->chiudi();
    giro.spettatore.esportazione({});
}

} // namespace Sorvane
