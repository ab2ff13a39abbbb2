/*
 * Keeps the sections and sector texts in a member's record in step with his rows in Settori_Rag
 * and, in one edition, with his events. Sezioni::aggiorna() is the centre: it gathers the sectors
 * per member, clears the old texts, writes the new ones and refreshes the copies, all in one
 * transaction; key 0 stands for all members. When a single member comes into another section, his
 * number is settled before the record is overwritten. Sezioni::iscrizioni() reads the sections out
 * of the history instead, and what it finds current can replace what the sectors gave.
 */
#include "registers/common/status/sections.h"

#include "platform/values/format.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/status/registration_numbers.h"
#include "registers/common/status/status_conditions.h"

namespace {

// Sectors count only with the title that the edition gives them.
const QString settori = u" FROM Settori_Rag JOIN tb_settori USING (Sezione, Settore) WHERE AppName = ? "
                        "AND (? = 0 OR cd_matr = ?) ORDER BY cd_matr, DataIscr, Sezione, Settore"_s;

// Collects one member's sectors row by row; the short and the long texts have an entry for each
// row, in the same order.
struct Derivati
{
    QStringList brevi;
    QStringList estesi;
    QString sezione; // the first one other than B
    // Starts true because the rows are joined with "and": a single sector without the flag makes
    // it false.
    bool vecchioOrdinamento = true;
};

// Relies on the rows coming by date, since the first suitable section wins.
void aggiungi(Derivati &derivati, const Riga &riga, const Edizione &edizione)
{
    const bool conSettore = !edizione.e({u"QUINTAVE", u"DORVALIS", u"CARVENTI", u"NEBROVA", u"GALDRONE"});
    const QString sezione = riga.testo(u"Sezione");
    const QString settore = riga.testo(u"Settore");
    const QString titolo = riga.testo(u"Titolo");
    const QDate dal = riga.data(u"DataIscr");

    // For sector "a" of section A this gives "A - a architetto", or "A architetto" in the editions
    // listed above.
    derivati.brevi << sezione + (conSettore ? u" - "_s + settore : QString()) + u' ' + titolo;
    QString esteso = u"Sezione "_s + sezione + (conSettore ? u" Settore "_s + settore : QString()) + u' ' + titolo;
    if (dal.isValid() && !edizione.e({u"DORVALIS"}))
        esteso += u" ("_s + testoData(dal) + u')';
    derivati.estesi << esteso;
    // A B gives way to whatever the next row has, anything else stays: B, A, C ends with A, and B
    // alone remains B.
    if (derivati.sezione.isEmpty() || derivati.sezione == u"B")
        derivati.sezione = sezione;
    derivati.vecchioOrdinamento &= riga.vero(u"fl_old_ordinamento");
}

// He is in this section from today, also in what has been decided of him for a later day. 0: he has no number in it.
void cambia(const Sessione &sessione, int cdMatr, const QString &sezione, int numero)
{
    // Without a number the column is left out of the update, so nr_sezione keeps what it holds.
    QVariantMap sua{{u"Set"_s, sezione}};
    if (numero > 0)
        sua[u"nr_sezione"_s] = numero;
    sessione.db.aggiorna(u"ragioniere"_s, sua, {u"cd_matr = ?"_s, {cdMatr}});
    // Events that have already taken effect keep the section they were recorded with; segui()
    // finds a former number by it.
    sessione.db.aggiorna(u"status_ragioniere"_s, sua,
                         {u"cd_matr = ? AND cd_evento IN ('AL', 'EL') AND %1 > ?"_s.arg(Stato::decorrenza()),
                          {cdMatr, sessione.dialogo.oggi()}});
}

// Who comes into another section keeps his number unless it is somebody else's there. Back in a former one he has again
// the number that he was registered with.
void segui(const Sessione &sessione, int cdMatr, const QString &sezione)
{
    // No row comes back when the record has no section yet or already has this one. Then there is
    // nothing to follow, and a first section is written by Sezioni::aggiorna() alone.
    const auto membro = sessione.db.primaRiga(u"SELECT nr_sezione, nr_albo FROM ragioniere WHERE cd_matr = ? "
                                              "AND trim(\"Set\") <> '' AND trim(\"Set\") <> ?"_s,
                                              cdMatr, sezione);
    if (!membro)
        return;
    int numero = sessione.edizione.conSezioni() ? membro->intero(u"nr_sezione") : 0;
    if (numero > 0) {
        // Only registrations that have taken effect by today are looked at, and the latest of them
        // in this section gives the number.
        const Storia storia = Storia::di(sessione, cdMatr);
        const Storia::Evento *suo = storia.ultimo([&](const Storia::Evento &evento) {
            return evento.iscrive() && evento.sezione == sezione && evento.nrSezione > 0;
        });
        const auto numeri = NumeriIscrizione::dellaSezione(sessione, membro->intero(u"nr_albo"), sezione);
        if (suo)
            numero = suo->nrSezione;
        // Also a former number is checked. Someone with 120 who comes into a section where another
        // member has 120 and the highest is 340 gets 341.
        if (numeri.usato(numero, cdMatr))
            numero = numeri.prossimo();
    }
    cambia(sessione, cdMatr, sezione, numero);
}

// The exam session and the place of the earliest qualification.
void copiaPrimaAbilitazione(Database &db, int cdMatr)
{
    // Undated qualifications sort last, so one counts only when there is no dated one. TRIM
    // removes the blank left when session or year is missing. The condition on Settori_Rag spares
    // members without sectors, whose two fields the empty subquery would otherwise set to NULL.
    db.esegui(u"UPDATE ragioniere SET (ds_sessione_esame, ds_prov_abil) = "
              "(SELECT TRIM(COALESCE(SessioneAbil, '') || ' ' || COALESCE(strftime('%Y', DataAbil), '')), LuogoAbil "
              " FROM Settori_Rag S WHERE S.cd_matr = ragioniere.cd_matr ORDER BY DataAbil IS NULL, DataAbil LIMIT 1) "
              "WHERE cd_matr IN (SELECT cd_matr FROM Settori_Rag) AND (? = 0 OR cd_matr = ?)"_s,
              cdMatr, cdMatr);
}

// The first two sections a member is registered in stand in his record.
void derivaDagliEventi(const Sessione &sessione, int cdMatr)
{
    std::vector<Sezioni::Iscrizione> attuali = Sezioni::iscrizioni(sessione, Storia::di(sessione, cdMatr));
    // Sections he was cancelled from drop out, and the next one moves up: with C cancelled and D
    // current, D becomes the first.
    std::erase_if(attuali, [](const Sezioni::Iscrizione &iscrizione) { return !iscrizione.attuale; });
    // Whoever is in no section any more keeps in his record the last ones written there.
    if (attuali.empty())
        return;
    // Cuts off a third section, and with only one adds an empty entry, so that attuali[1] can be
    // read and SetBis is cleared.
    attuali.resize(2);
    const auto numero = [](int valore) { return valore != 0 ? QVariant(valore) : QVariant(); };
    sessione.db.aggiorna(u"ragioniere"_s,
                         {{u"Set"_s, attuali[0].sezione},
                          {u"nr_sezione"_s, numero(attuali[0].numero)},
                          {u"SetBis"_s, testoONull(attuali[1].sezione)},
                          {u"nr_sezioneBis"_s, numero(attuali[1].numero)}},
                         {u"cd_matr = ?"_s, {cdMatr}});
}

} // namespace

bool Sezioni::esistono(const Sessione &sessione)
{
    return sessione.db.esiste(u"SELECT 1 FROM tb_settori WHERE AppName = ?"_s, sessione.edizione.codice);
}

QStringList Sezioni::tutte(const Sessione &sessione)
{
    QStringList sezioni;
    for (const Riga &riga :
         sessione.db.righe(u"SELECT DISTINCT Sezione FROM tb_settori WHERE UPPER(AppName) = ? ORDER BY Sezione"_s,
                           sessione.edizione.codice))
        sezioni << riga.testo(0);
    // Where the edition has no sectors listed, A and B stand in.
    return sezioni.isEmpty() ? QStringList{u"A"_s, u"B"_s} : sezioni;
}

// One match is enough: his first section, his second or that of any sector. The terms are joined
// by OR without brackets around the whole, which matters to whoever adds a further condition with
// AND.
Condizione Sezioni::appartiene(const QVariantList &sezioni)
{
    return traValori(u"ragioniere.\"Set\""_s, sezioni) + Condizione{u" OR "_s}
           + traValori(u"ragioniere.SetBis"_s, sezioni)
           + Condizione{u" OR ragioniere.cd_matr IN (SELECT cd_matr FROM Settori_Rag WHERE "_s}
           + traValori(u"Sezione"_s, sezioni) + Condizione{u")"_s};
}

QString Sezioni::principale(Database &db, int cdMatr)
{
    return db.valore(u"SELECT trim(\"Set\") FROM ragioniere WHERE cd_matr = ?"_s, cdMatr).toString();
}

// To be called once the new section is in the record, with the one from before as prima; if they
// are equal nothing happens.
void Sezioni::seguiCategoria(const Sessione &sessione, int cdMatr, const QString &prima)
{
    const QString sezione = principale(sessione.db, cdMatr);
    // A gives 1 and D gives 4; a section not among the four gives 0 and is passed over. An empty
    // text would be found at position 0 and pass for A, hence the separate test for it.
    const int categoria = 1 + int(u"ABCD"_s.indexOf(sezione));
    // A missing category or one from 0 to 4 follows the section; any other, say 7, was not derived
    // from it and stays.
    if (sessione.edizione.e({u"NEBROVA"}) && !sezione.isEmpty() && sezione != prima && categoria > 0)
        sessione.db.esegui(u"UPDATE ragioniere SET cd_categoria = ? WHERE cd_matr = ? "
                           "AND COALESCE(cd_categoria, 0) BETWEEN 0 AND 4"_s,
                           categoria, cdMatr);
}

void Sezioni::aggiorna(const Sessione &sessione, int cdMatr)
{
    Database &db = sessione.db;
    const Edizione &edizione = sessione.edizione;
    Transazione transazione(db);
    std::map<int, Derivati> membri;
    // The rows arrive by member and date, which is the order that the texts and the choice of the
    // section need.
    for (const Riga &riga : db.righe(u"SELECT *"_s + settori, edizione.codice, cdMatr, cdMatr))
        aggiungi(membri[riga.intero(u"cd_matr")], riga, edizione);

    // Members who have lost their last sector don't appear in the map, so the loop never reaches
    // them; their old texts have to go here.
    db.esegui(u"UPDATE ragioniere SET Settori = NULL, SettoriExt = NULL WHERE ? = 0 OR cd_matr = ?"_s, cdMatr, cdMatr);
    for (const auto &[chiave, derivati] : membri) {
        QVariantMap valori{{u"Settori"_s, derivati.brevi.join(u", "_s)},
                           {u"SettoriExt"_s, derivati.estesi.join(u", "_s)},
                           {u"fl_old_ordinamento"_s, derivati.vecchioOrdinamento}};
        // With double sections the sectors don't decide on Set, so neither section nor number is
        // touched here.
        if (edizione.numerazione != Numerazione::SezioneDoppia) {
            // Has to run before the update below: it compares the new section with the one still
            // in the record.
            if (cdMatr) // a rebuild of all changes nobody's number unsaid
                segui(sessione, cdMatr, derivati.sezione);
            valori.insert(u"Set"_s, derivati.sezione);
        }
        db.aggiorna(u"ragioniere"_s, valori, {u"cd_matr = ?"_s, {chiave}});
        // Comes after the update, so that the sections from the events prevail over the one from
        // the sectors.
        if (edizione.e({u"NEBROVA"}))
            derivaDagliEventi(sessione, chiave);
    }
    if (edizione.e({u"ZORVANTE"}))
        copiaPrimaAbilitazione(db, cdMatr);
    CopieProfessionista::aggiorna(db, u"C", cdMatr);
    transazione.conferma();
}

// Returns an entry for each section named by an event that has taken effect, in the order in which
// he first came into them; derivaDagliEventi() takes first and second section by that order.
std::vector<Sezioni::Iscrizione> Sezioni::iscrizioni(const Sessione &sessione, const Storia &storia)
{
    std::vector<Iscrizione> iscrizioni;
    for (const Storia::Evento &evento : storia.eventi()) {
        if (evento.sezione.isEmpty() || evento.dal > storia.oggi())
            continue;
        auto sua = std::ranges::find(iscrizioni, evento.sezione, &Iscrizione::sezione);
        if (sua == iscrizioni.end()) {
            const QDate iscrizione =
                sessione.db
                    .valore(u"SELECT MIN(DataIscr) FROM Settori_Rag WHERE cd_matr = ? AND Sezione = ?"_s,
                            storia.cdMatr(), evento.sezione)
                    .toDate();
            // The date is fixed when the section first turns up: the earliest one of his sectors
            // there, or else that of the event. Later events leave it alone.
            sua = iscrizioni.insert(sua, {evento.sezione, iscrizione.isValid() ? iscrizione : evento.data});
        }
        // Each event overwrites the one before, so the last decides. Registered in C, then in D,
        // then cancelled from C, he is left with D as current; a suspension doesn't end a section.
        sua->attuale = !evento.cancella();
        sua->numero = evento.nrSezione;
    }
    return iscrizioni;
}
