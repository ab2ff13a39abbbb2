/*
 * Checks, files, corrects and deletes applications to the register, and keeps the marks on the
 * member's record that follow from them. registra() makes a record for a first applicant, under a
 * negative key, and adds one row, or two for a passage. modifica() and elimina() work on rows
 * still pending, which leggiInAttesa() makes sure of, and reach the second half of a passage
 * through altraMeta(). A change in what is pending must be followed by aggiornaSegni() as long as
 * the member's record remains.
 */
#include "registers/procedures/applications.h"

#include "platform/database/locks.h"
#include "protocol/service/person_removal.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/search_surname.h"
#include "registers/common/procedures/protocol_number.h"

namespace {

using Domande::Domanda;
using Domande::Presentata;
using Domande::Tipo;

const QString dataErrata = u"Data non corretta!"_s;

struct Richiesto
{
    QString testo;
    QString colonna;
};

// What must be there, in the order in which it is asked for.
const std::vector<Richiesto> perChiEntra{
    {u"E' obbligatorio fornire nome e cognome!"_s, u"ds_cognome"_s},
    {u"E' obbligatorio fornire nome e cognome!"_s, u"ds_nome"_s},
    {u"E' obbligatorio il luogo di nascita!"_s, u"ds_luogo_nascita"_s},
    {u"E' obbligatorio fornire la provincia di nascita!"_s, u"cd_sg_prov_nascita"_s},
    {dataErrata, u"dt_nascita"_s},
    {u"Occorre inserire il luogo di residenza!"_s, u"ds_comune_res"_s},
    {u"Occorre inserire la provincia di residenza!"_s, u"cd_sg_prov_res"_s},
    {u"Occorre inserire il C.A.P. di residenza!"_s, u"cd_cap_res"_s},
    {u"Occorre inserire la via di residenza!"_s, u"ds_ind_res"_s},
    {u"E' obbligatorio fornire il codice fiscale!"_s, u"cd_fiscale"_s},
    {u"E' obbligatorio fornire la nazionalità!"_s, u"cd_sta_nascita"_s},
    {dataErrata, u"cd_data_pres"_s},
    {u"Occorre inserire il tribunale!"_s, u"codice_trib"_s},
};
const std::vector<Richiesto> perIscrizione{
    {dataErrata, u"cd_data_pres"_s},
    {dataErrata, u"dt_protocollo"_s},
    {u"E' obbligatorio inserire il numero di protocollo!"_s, u"nr_protocollo"_s},
};
const std::vector<Richiesto> perCancellazione{
    {u"E' obbligatorio inserire la data di presentazione della domanda"_s, u"cd_data_pres"_s},
    {u"E' obbligatorio inserire la data di protocollo della domanda"_s, u"dt_protocollo"_s},
    {u"E' obbligatorio inserire il numero di protocollo"_s, u"nr_protocollo"_s},
};

// Tells date columns by their names. Empty passes, as a date may be optional. In dt_nascita the
// text 2023-02-30 fails, while the same text in nr_protocollo isn't looked at.
bool impossibile(const QString &colonna, const QVariant &valore)
{
    return (colonna.startsWith(u"dt_") || colonna.startsWith(u"cd_data_")) && !valore.toString().isEmpty()
           && !valore.toDate().isValid();
}

std::vector<Richiesto> richiesti(Tipo tipo)
{
    if (tipo != Tipo::Iscrizione)
        return tipo == Tipo::Reiscrizione ? perIscrizione : perCancellazione;
    // A first application asks for the personal data and then for its own. cd_data_pres is in both
    // lists, so obbligatori() names it twice and controlla() tests it twice.
    std::vector<Richiesto> tutti = perChiEntra;
    tutti.insert(tutti.end(), perIscrizione.begin(), perIscrizione.end());
    return tutti;
}

bool iscritto(Database &db, int cdMatr)
{
    return db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND "_s + sqlPresente(), cdMatr);
}

QString registro(bool elencoSpeciale)
{
    return elencoSpeciale ? u"EL"_s : u"AL"_s;
}

// Both halves of a passage name the other register: TE on the Ravi, TA on the Elenco Speciale.
QString motivoPassaggio(bool elencoSpeciale)
{
    return elencoSpeciale ? u"TA"_s : u"TE"_s;
}

void inserisci(Database &db, const Domanda &domanda, int cdMatr, const QString &tipo, bool elencoSpeciale,
               const QString &motivo)
{
    // The member's record must exist already, which is why registra() creates a first applicant
    // before it gets here.
    const Record membro = *db.primaRiga(u"SELECT nr_albo, nr_collegio FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    QVariantMap valori = domanda.dati;
    // These override what the form sent under the same names: the motive of a passage, for one,
    // replaces the form's. fl_prov is true for IS with TR alone, a transfer from elsewhere.
    valori.insert({{u"cd_tipo_domanda"_s, tipo},
                   {u"cd_mot_domanda"_s, registro(elencoSpeciale)},
                   {u"cd_mot_evento"_s, motivo},
                   {u"fl_iscritto_elenco"_s, elencoSpeciale},
                   {u"fl_prov"_s, tipo == u"IS" && motivo == u"TR"},
                   {u"cd_matr"_s, cdMatr},
                   {u"nr_albo"_s, membro.valore(0)},
                   {u"nr_collegio"_s, membro.valore(1)},
                   {u"st_istruttoria"_s, u"DP"_s},
                   {u"dt_istruttoria"_s, domanda.dati[u"cd_data_pres"_s]}});
    db.inserisci(u"tb_domande_rag"_s, valori);
}

// A former trainee keeps what the application doesn't ask for, unless somebody else was typed over him: his tax code or
// his name may have been corrected, not both.
void portaDalTirocinio(Database &db, int chiave, int praticante)
{
    // AND binds more tightly than OR: either the tax code matches, or surname and name both do.
    // The new record must be inserted already, as it is compared here.
    if (!db.esiste(u"SELECT 1 FROM praticante p JOIN ragioniere r ON r.cd_matr = ? WHERE p.cd_matr = ? AND "
                   "(p.cd_fiscale = r.cd_fiscale OR p.ds_cognome = r.ds_cognome AND p.ds_nome = r.ds_nome)"_s,
                   chiave, praticante))
        return;
    db.esegui(u"INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, tipo_studio, data_titolo_studio, "
              "ds_votazione, ds_istituto, ds_citta) SELECT ?, progressivo, cd_titolo, tipo_studio, data_titolo_studio, "
              "ds_votazione, ds_istituto, ds_citta FROM titolo_studio_prat WHERE cd_matr = ?"_s,
              chiave, praticante);
    // A member's record has no domicile, and two telephones.
    db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_presso, ds_indirizzo, cd_cap, "
              "ds_localita, cd_provincia, nr_telefono, nr_fax, flg_invio_corr) SELECT 'C', ?1, row_number() OVER (), * "
              "FROM (SELECT ds_presso, ds_indirizzo, cd_cap, ds_localita, cd_provincia, nr_telefono, nr_fax, "
              "flg_invio_corr FROM altri_recapiti WHERE cd_classe = 'P' AND cd_matr = ?2 "
              "UNION ALL SELECT NULL, ds_dom, cd_cap_dom, ds_com_dom, ds_prov_dom, ds_tel_dom, NULL, "
              "fl_recapito_pr IS '3' FROM praticante WHERE cd_matr = ?2 AND trim(ds_dom) <> '')"_s,
              chiave, praticante);
    // The second telephone is the trainee's ds_tel_res2, or ds_tel_res3 when that is empty, or
    // null when both are.
    db.esegui(u"UPDATE ragioniere SET ds_internet = p.ds_internet, ds_legalmail = p.ds_legalmail, "
              "nr_tl_res2 = COALESCE(NULLIF(ds_tel_res2, ''), NULLIF(ds_tel_res3, '')) "
              "FROM praticante p WHERE ragioniere.cd_matr = ?1 AND p.cd_matr = ?2"_s,
              chiave, praticante);
}

int nuovoRichiedente(Database &db, const Domanda &domanda)
{
    const int chiave = ChiavePersona::perRichiedente(db, u"C");
    Foto::libera(Cartelle::di(db.percorso()), u"C", chiave);
    QVariantMap persona = domanda.persona;
    // The key stands in for the number in the register too, and for the one in the Elenco Speciale
    // if he applies there; otherwise nr_elenco stays null.
    persona.insert({{u"cd_matr"_s, chiave},
                    {u"nr_albo"_s, domanda.nrAlbo},
                    {u"nr_collegio"_s, chiave},
                    {u"nr_elenco"_s, domanda.elencoSpeciale ? QVariant(chiave) : QVariant()},
                    {u"cd_classe"_s, u"C"_s}});
    // The record comes before the next two calls: portaDalTirocinio() compares and updates it, and
    // CognomeRicerca::aggiorna() works from its key.
    db.inserisci(u"ragioniere"_s, persona);
    portaDalTirocinio(db, chiave, domanda.praticante);
    CognomeRicerca::aggiorna(db, chiave);
    return chiave;
}

} // namespace

QStringList Domande::obbligatori(Tipo tipo)
{
    // Drawn from the same lists as controlla(), so the boxes marked as required are those that are
    // checked.
    QStringList colonne;
    for (const Richiesto &richiesto : richiesti(tipo))
        colonne << richiesto.colonna;
    return colonne;
}

void Domande::controlla(Database &db, const Domanda &domanda)
{
    // Personal data and application are checked as one map; where a column is in both, the
    // application's value counts.
    QVariantMap valori = domanda.persona;
    valori.insert(domanda.dati);
    // The test for empty goes first, so that a missing value gets its own message and an
    // impossible date gets dataErrata.
    for (const auto &[testo, colonna] : richiesti(domanda.tipo)) {
        esigi(!valori.value(colonna).toString().trimmed().isEmpty(), testo, colonna);
        esigi(!impossibile(colonna, valori.value(colonna)), dataErrata, colonna);
    }
    const bool trasferisce = domanda.tipo == Tipo::Cancellazione && valori.value(u"cd_mot_evento"_s) == u"TR"_s;
    esigi(!trasferisce || !valori.value(u"cd_sg_prov_collegio"_s).toString().trimmed().isEmpty(), senzaDestinazione,
          u"cd_sg_prov_collegio"_s);
    // One of an older register that nobody could be found for is filed again, under its own number.
    const auto [uguale, protocollo] = stessoProtocollo(domanda.dati);
    // A stored application skips this, or it would collide with its own number. Both rows of a
    // passage carry one number, but they are inserted after the check.
    esigi(domanda.riga
              || !db.esiste(
                  u"SELECT 1 FROM tb_domande_rag WHERE %1 AND NOT (cd_matr IS NULL AND %2)"_s.arg(uguale, inAttesa),
                  protocollo),
          u"Numero di protocollo già assegnato!"_s, u"nr_protocollo"_s);
    // Goes over the optional dates as well, such as dt_nulla_osta, that the loop above left out.
    for (const auto &[colonna, valore] : valori.asKeyValueRange())
        esigi(!impossibile(colonna, valore), dataErrata, colonna);
    if (domanda.tipo == Tipo::Reiscrizione) {
        esigi(!iscritto(db, domanda.cdMatr), giaIscritto);
        // A death that was entered by mistake is taken back in his record.
        esigi(!db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND "_s + sqlDeceduto(), domanda.cdMatr),
              u"Il nominativo risulta deceduto!"_s);
    }
}

void Domande::controllaIstituto(const Domanda &domanda)
{
    esigi(!domanda.dati.value(u"cd_allegato8"_s).toBool()
              || !domanda.dati.value(u"titolo_studio"_s).toString().isEmpty(),
          u"Specificare l'istituto dove si ha conseguito il titolo di studio !"_s, u"titolo_studio"_s);
}

std::optional<Omonimo> Domande::omonimo(Database &db, const QVariantMap &persona)
{
    // Searches by tax code and puts a registered person of the same name first. A match under
    // another name, or no longer registered, is returned with iscritto false, so registra() lets
    // it pass while the window can ask.
    const auto trovato =
        db.primaRiga(u"SELECT *, cd_sg_prov_nascita AS provincia, %1 AS stato, ds_cognome = ?1 AND ds_nome = ?2 AND %2 "
                     "AS iscritto FROM ragioniere WHERE cd_fiscale = ?3 ORDER BY iscritto DESC"_s.arg(
                         sqlStatoIscritto(), sqlPresente()),
                     persona[u"ds_cognome"_s], persona[u"ds_nome"_s], persona[u"cd_fiscale"_s]);
    if (!trovato)
        return {};
    return Omonimo(*trovato, trovato->vero(u"iscritto"));
}

int Domande::registra(Database &db, const Domanda &domanda)
{
    Transazione transazione(db);
    // Another workstation may have taken the number or registered the person since the window looked.
    controlla(db, domanda);
    int chiave = domanda.cdMatr;
    if (domanda.tipo == Tipo::Iscrizione) {
        if (const auto altro = omonimo(db, domanda.persona); altro && altro->iscritto)
            throw Errore(giaIscritto);
        chiave = nuovoRichiedente(db, domanda);
    }

    const bool elenco = domanda.elencoSpeciale;
    const QString motivo = domanda.dati[u"cd_mot_evento"_s].toString();
    switch (domanda.tipo) {
    case Tipo::Iscrizione:
    case Tipo::Reiscrizione: inserisci(db, domanda, chiave, u"IS"_s, elenco, motivo); break;
    case Tipo::Cancellazione: inserisci(db, domanda, chiave, u"CA"_s, elenco, motivo); break;
    // A member leaving the ordinary register, elenco false, gets a CA row with TE there and an IS
    // row with TA for the Elenco Speciale. Both carry the form's protocol number, by which
    // altraMeta() pairs them.
    case Tipo::Passaggio:
        inserisci(db, domanda, chiave, u"CA"_s, elenco, motivoPassaggio(elenco));
        inserisci(db, domanda, chiave, u"IS"_s, !elenco, motivoPassaggio(!elenco));
        break;
    }
    aggiornaSegni(db, chiave);
    transazione.conferma();
    return chiave;
}

Tipo Domande::Presentata::genere() const
{
    // A passage is tested first because one of its rows is of type CA as well. A negative key
    // marks someone never registered, so an IS row with key -5 is a first application and one with
    // key 120 a re-registration.
    if (passaggio())
        return Tipo::Passaggio;
    if (tipo() == u"CA")
        return Tipo::Cancellazione;
    return cdMatr() < 0 ? Tipo::Iscrizione : Tipo::Reiscrizione;
}

Domande::Presentata Domande::leggi(Database &db, qint64 riga)
{
    const auto dati = db.primaRiga(u"SELECT * FROM tb_domande_rag WHERE rowid = ?"_s, riga);
    const auto persona =
        dati ? db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, dati->valore(u"cd_matr")) : std::nullopt;
    if (!persona)
        throw Errore(u"Dati non trovati per la selezione effettuata !"_s);
    return {riga, *dati, *persona};
}

Domande::Presentata Domande::leggi(Database &db, qint64 riga, int cdMatr)
{
    if (riga)
        return leggi(db, riga);
    // Without a row the latest application is taken, by highest rowid. If there is none, MAX gives
    // null, which becomes 0, and leggi() finds nothing and throws.
    return leggi(db, db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag WHERE cd_matr = ?"_s, cdMatr).toLongLong());
}

Domande::Presentata Domande::leggiInAttesa(Database &db, qint64 riga)
{
    Presentata domanda = leggi(db, riga);
    esigi(db.esiste(u"SELECT 1 FROM tb_domande_rag WHERE rowid = ? AND "_s + inAttesa, riga),
          u"La domanda è già stata deliberata!"_s);
    return domanda;
}

Domande::Presentata Domande::altraMeta(Database &db, const Presentata &domanda)
{
    // IS matches a null date too, which = would not. The opposite type picks the other half; none
    // or several matches throw rather than let a row be guessed.
    const auto trovate = db.tutte(u"SELECT rowid FROM tb_domande_rag WHERE nr_protocollo = ? AND dt_protocollo IS ? "
                                  "AND cd_matr = ? AND cd_tipo_domanda <> ? AND cd_mot_evento IN ('TE', 'TA') AND "_s
                                      + inAttesa,
                                  domanda.dati.valore(u"nr_protocollo"), domanda.dati.valore(u"dt_protocollo"),
                                  domanda.cdMatr(), domanda.tipo());
    if (trovate.size() != 1)
        throw Errore(u"Dati non trovati per la selezione effettuata !"_s);
    return leggi(db, trovate.front().lungo(0));
}

void Domande::modifica(Database &db, const Domanda &domanda)
{
    controlla(db, domanda);
    Transazione transazione(db);
    const Presentata presentata = leggiInAttesa(db, domanda.riga);
    QVariantMap dati = domanda.dati;
    dati.insert(u"dt_istruttoria"_s, dati[u"cd_data_pres"_s]);
    // The number and what is asked for stay; only why somebody leaves can be corrected.
    dati.remove(u"nr_protocollo"_s);
    // Otherwise the motive is dropped: in a passage the halves have different ones, TE and TA, and
    // both are updated below with the same values.
    if (presentata.tipo() != u"CA" || presentata.passaggio())
        dati.remove(u"cd_mot_evento"_s);
    db.aggiorna(u"tb_domande_rag"_s, dati, {u"rowid = ?"_s, {domanda.riga}});
    if (presentata.passaggio())
        db.aggiorna(u"tb_domande_rag"_s, dati, {u"rowid = ?"_s, {altraMeta(db, presentata).riga}});
    if (presentata.cdMatr() < 0 && !domanda.persona.isEmpty()) {
        db.aggiorna(u"ragioniere"_s, domanda.persona, {u"cd_matr = ?"_s, {presentata.cdMatr()}});
        CognomeRicerca::aggiorna(db, presentata.cdMatr());
    }
    transazione.conferma();
}

void Domande::elimina(const Sessione &sessione, qint64 riga)
{
    Database &db = sessione.db;
    // The lock is taken before the row is read and held to the end of the function.
    const BloccoRecord blocco(db, u"tb_domande_rag"_s, riga);
    Transazione transazione(db);
    const Presentata domanda = leggiInAttesa(db, riga);
    const int chiave = domanda.cdMatr();
    if (chiave < 0)
        Anagrafiche::esigiEliminabile(db, u"C", chiave);
    if (domanda.passaggio())
        db.esegui(u"DELETE FROM tb_domande_rag WHERE rowid = ?"_s, altraMeta(db, domanda).riga);
    db.esegui(u"DELETE FROM tb_domande_rag WHERE rowid = ?"_s, riga);
    // Whoever was never registered is here only for his applications.
    if (chiave < 0 && !db.esiste(u"SELECT 1 FROM tb_domande_rag WHERE cd_matr = ?"_s, chiave))
        return Anagrafiche::elimina(sessione, transazione, u"C", chiave);
    aggiornaSegni(db, chiave);
    transazione.conferma();
}

void Domande::aggiornaSegni(Database &db, int cdMatr)
{
    // Applications that are pending, or that still hold a negative number, follow the member's
    // nr_collegio; a decided one with a real number keeps it.
    db.esegui(u"UPDATE tb_domande_rag SET nr_collegio = r.nr_collegio FROM ragioniere r WHERE r.cd_matr = ?1 "
              "AND tb_domande_rag.cd_matr = ?1 AND (tb_domande_rag.nr_collegio < 0 OR "_s
                  + inAttesa + u')',
              cdMatr);
    // Left open at the end: the 0 or 1 and the closing bracket are added below. A member with one
    // pending application, to the Elenco Speciale, gets cd_domanda 0 and cd_domanda_elenco 1; a
    // pending passage sets both to 1.
    const QString pendente = u"EXISTS (SELECT 1 FROM tb_domande_rag d WHERE d.cd_matr = ragioniere.cd_matr AND "_s
                             + inAttesa + u" AND d.fl_iscritto_elenco = "_s;
    db.esegui(u"UPDATE ragioniere SET cd_domanda = "_s + pendente + u"0), cd_domanda_elenco = "_s + pendente
                  + u"1) WHERE cd_matr = ?"_s,
              cdMatr);
}
