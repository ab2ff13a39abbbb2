/*
 * Writes the accepted differences of a Confronto to the register. The constructor sorts them once,
 * into values by destination and a set of refused destinations, and scrivi() works from these:
 * deletions first, then the rows of the lists, and last the member's own record, which may refer
 * to a row just added. The Confronto is held by reference and has to outlive the object. A choice
 * changed after construction would reach accolta() but not the gathered values, so it needs a new
 * object.
 */
#include "exchange/online/review/application.h"

#include "exchange/online/link/differences.h"
#include "registers/common/people/address_history.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"

namespace Sorvane {

namespace {

const QString altriRecapiti = u"altri_recapiti"_s;

bool altroRecapito(const QString &codice)
{
    return codice.size() == 2;
}

} // namespace

Applicazione::Applicazione(const Confronto &confronto) : m_confronto(confronto), m_db(confronto.sessione.db)
{
    // One pass relies on the order of the differences. A head has to come before the rest of its
    // destination, and the fields of a further address before fl_recapito, because accolta() looks
    // at m_rifiutate and m_valori as filled so far.
    for (const Differenza &differenza : confronto.differenze) {
        if (differenza.modo.capo && differenza.modo.agg == Agg::No)
            m_rifiutate << differenza.destinazione;
        if (!accolta(differenza) || differenza.colonna.isEmpty())
            continue;
        // Cut short, an address would be another one.
        const QString &tabella = confronto.destinazioni[size_t(differenza.destinazione)].tabella;
        const int massimo = confronto.sessione.schema.colonna(tabella, differenza.colonna)->dimensione;
        // A size of 0 sets no limit. fl_recapito is exempt because its code can be longer than
        // what is stored: of 02, scriviAnagrafica() keeps the 0.
        esigi(massimo == 0 || differenza.valore.toString().size() <= massimo || differenza.colonna == u"fl_recapito",
              u"Il valore di '%1' supera i %2 caratteri: scartarlo e correggerlo nell'anagrafica."_s.arg(
                  differenza.Campo, QString::number(massimo)));
        m_valori[differenza.destinazione].insert(differenza.colonna, differenza.valore);
    }
}

bool Applicazione::accolta(const Differenza &differenza) const
{
    // The post can't go to an address that was refused.
    const QString valore = differenza.valore.toString();
    // The codes 1 and 2 are no rows of their own and skip this test.
    if (differenza.colonna == u"fl_recapito" && altroRecapito(valore) && !haRecapito(valore))
        return false;
    return differenza.modo.agg != Agg::No && !m_rifiutate.contains(differenza.destinazione);
}

// Of a new address of which nothing is accepted, no empty row is left.
bool Applicazione::haRecapito(const QString &codice) const
{
    const std::vector<Destinazione> &destinazioni = m_confronto.destinazioni;
    // A row in the register is enough. A new address needs at least one accepted value that isn't
    // null; if none was accepted, m_valori gives an empty set, for which all_of is true.
    const auto trovata = std::ranges::find(destinazioni, codice, &Destinazione::recapito);
    return trovata != destinazioni.end()
           && (trovata->attuale
               || !std::ranges::all_of(m_valori[int(trovata - destinazioni.begin())], &QVariant::isNull));
}

QString Applicazione::TestoDifferenze() const
{
    QString testo;
    for (const Differenza &differenza : m_confronto.differenze)
        testo += testoDifferenza(differenza.Campo, accolta(differenza), differenza.Ravi, differenza.Web);
    return testo;
}

bool Applicazione::cambia(Storico indirizzo) const
{
    return std::ranges::any_of(m_confronto.differenze, [&](const Differenza &differenza) {
        return differenza.modo.storico == indirizzo && accolta(differenza);
    });
}

void Applicazione::scrivi() const
{
    const std::vector<Destinazione> &destinazioni = m_confronto.destinazioni;
    for (int dove = 0; dove < std::ssize(destinazioni); ++dove) {
        const Destinazione &destinazione = destinazioni[size_t(dove)];
        if (!destinazione.eliminata || m_rifiutate.contains(dove))
            continue;
        const qint64 riga = destinazione.attuale->lungo(u"riga");
        // Sectors that refer to this title by its number are set to 0 first, or they would keep
        // the number of a title that is gone.
        if (destinazione.tabella == u"titolo_studio_rag") // the others keep their numbers: the service has them, too
            m_db.esegui(u"UPDATE Settori_Rag SET ProgressivoTS = 0 WHERE cd_matr = ? AND ProgressivoTS = ?"_s,
                        m_confronto.cdMatr, destinazione.attuale->intero(u"progressivo"));
        if (destinazione.tabella == altriRecapiti) // read again: the deletion before may have renumbered it
            AltriRecapiti::elimina(m_confronto.sessione, AltriRecapiti::cerca(m_db, riga).value());
        else
            m_db.esegui(u"DELETE FROM %1 WHERE rowid = ?"_s.arg(destinazione.tabella), riga);
    }
    QHash<QString, qint64> recapiti; // the rows of the further addresses, by their code
    // Starts behind the member's own record, which has to wait: it may prefer an address that gets
    // its rowid only here.
    for (int dove = Confronto::anagrafica + 1; dove < std::ssize(destinazioni); ++dove) {
        const Destinazione &destinazione = destinazioni[size_t(dove)];
        if (destinazione.eliminata || m_rifiutate.contains(dove))
            continue;
        // The table is tested in both branches, so that a further address with nothing accepted
        // falls through both and isn't written at all.
        if (destinazione.tabella == altriRecapiti && haRecapito(destinazione.recapito))
            recapiti.insert(destinazione.recapito, scriviRecapito(destinazione, m_valori[dove]));
        else if (destinazione.tabella != altriRecapiti)
            scriviRiga(destinazione, con(destinazione.fissi, m_valori[dove]));
    }
    scriviAnagrafica(recapiti);
}

qint64 Applicazione::scriviRiga(const Destinazione &destinazione, const Valori &valori) const
{
    if (!destinazione.attuale) {
        m_db.inserisci(destinazione.tabella, valori);
        // Has to follow the insert directly, as it returns the key of the last one.
        return m_db.ultimaChiave();
    }
    const qint64 riga = destinazione.attuale->lungo(u"riga");
    // With nothing accepted the row stays as it is, but its rowid is still needed, as the address
    // may become the preferred one.
    if (!valori.isEmpty())
        m_db.aggiorna(destinazione.tabella, valori, {u"rowid = ?"_s, {riga}});
    return riga;
}

qint64 Applicazione::scriviRecapito(const Destinazione &destinazione, const Valori &valori) const
{
    if (destinazione.attuale)
        return scriviRiga(destinazione, valori);
    // A new address isn't inserted directly: AltriRecapiti gives no rowid if the member already
    // has it, and the message then asks to refuse the new one.
    const auto riga = AltriRecapiti::aggiungi(m_confronto.sessione, u"C"_s, m_confronto.cdMatr, valori);
    esigi(riga.has_value(),
          u"L'iscritto ha già un recapito in '%1': scartare quello nuovo."_s.arg(valori[u"ds_indirizzo"_s].toString()));
    return *riga;
}

void Applicazione::scriviAnagrafica(const QHash<QString, qint64> &recapiti) const
{
    Valori valori = m_valori[Confronto::anagrafica];
    if (const QString predefinito = valori.value(u"fl_recapito"_s).toString(); !predefinito.isEmpty()) {
        // 02 is stored as 0, and the flag on the row tells which address it is; 1 and 2 are stored
        // as they are. The flags are cleared in each case, or a further address would stay
        // preferred beside the office or the residence.
        valori.insert(u"fl_recapito"_s, predefinito.left(1));
        m_db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = 0 WHERE cd_classe = 'C' AND cd_matr = ?"_s,
                    m_confronto.cdMatr);
        // The code is among recapiti: accolta() let it through by haRecapito(), the same test by
        // which scrivi() fills them.
        if (altroRecapito(predefinito))
            AltriRecapiti::scambiaPrincipale(m_confronto.sessione,
                                             AltriRecapiti::cerca(m_db, recapiti[predefinito]).value());
    }
    // The national index of certified addresses has to learn of it, unless it never had his or has struck him off.
    const int statoPec = m_confronto.iscritto.intero(u"cd_ini_pec");
    if (valori.contains(u"ds_legalmail"_s) && statoPec > 0 && statoPec != 4)
        valori.insert(u"cd_ini_pec"_s, 2);
    scriviRiga(m_confronto.destinazioni[Confronto::anagrafica], valori);
    // Read back after the update, so that the copies are made from the member as he was and as he
    // is now. This and the web flag follow even if nothing of his own record was accepted.
    CopieProfessionista::aggiornaStudio(
        m_confronto.sessione, m_confronto.iscritto,
        *m_db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, m_confronto.cdMatr));
    FlagWeb::imposta(m_confronto.sessione, m_confronto.cdMatr);
}

// From the register, not from the change: what was refused of an address is not its history.
void Applicazione::RegistraStoricoIndirizzo(Storico indirizzo) const
{
    // Two addresses share the letter E and two the letter P; the column tells them apart. A
    // Storico without an entry here makes at() throw.
    static const std::map<Storico, std::pair<QString, QString>> voci{
        {Storico::Studio, {u"S"_s, {}}},
        {Storico::Residenza, {u"R"_s, {}}},
        {Storico::Email, {u"E"_s, u"ds_internet"_s}},
        {Storico::Email2, {u"E"_s, u"ds_internet2"_s}},
        {Storico::Pec, {u"P"_s, u"ds_legalmail"_s}},
        {Storico::Pec2, {u"P"_s, u"ds_legalmail2"_s}},
    };
    const auto &[tipo, colonna] = voci.at(indirizzo);
    // iscritto is still the record from before scrivi(), this one is from after it. Called
    // earlier, both would be the same and show no change.
    const Record scritto = *m_db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, m_confronto.cdMatr);
    StoricoRecapiti::registra(m_db, m_confronto.iscritto, scritto,
                              {tipo, m_confronto.sessione.dialogo.oggi(), colonna,
                               u"Modifica Sorvane %1"_s.arg(m_confronto.IdAggiornamento)});
}

} // namespace Sorvane
