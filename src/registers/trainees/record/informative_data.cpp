/*
 * Keeps the classification entries in tb_altri_dati_prat and their assignment to trainees in
 * altri_dati_prat. One table holds both levels: a base is the row with cd_dettaglio 0, and its
 * details share its cd_base with numbers other than 0. The queries name an entry by number and
 * description together, and aggiungi() searches for that same text before it assigns anything.
 */
#include "registers/trainees/record/informative_data.h"

namespace {

// The fixed column selects the level and "numero" is the one that counts within it. For the
// details of base 3, cd_base is fixed at 3 and cd_dettaglio varies; the filter on 0 leaves out the
// row of the base itself.
RigheTabella descrizioni(const QString &fissa, int valore, const QString &numero)
{
    return {.nome = u"tb_altri_dati_prat"_s,
            .proprietario = {{u"tipo"_s, u"DI"_s}, {fissa, valore}},
            .filtro = numero + u" <> 0"_s,
            .ordine = u"descr"_s,
            .numero = numero,
            .unici = {u"descr"_s},
            .duplicato = u"La descrizione è già presente in archivio !"_s,
            .inUso = u"La descrizione è utilizzata nell'albo !"_s};
}

// By its key alone an entry could be another by now: the number of a deleted one goes to the next.
const QString chiave = u"d.cd_base || '/' || d.cd_dettaglio || ' ' || d.descr"_s;

// Joins each detail d to the row of its base b. Base 2 "Lingue" with detail 5 "Inglese" gives dext
// "Lingue - Inglese" and voce "2/5 Inglese". The alias d is fixed, because chiave is written with
// it.
QString inOrdine(const QString &colonne, const QString &legame)
{
    return u"SELECT b.descr || ' - ' || d.descr AS dext, %3 AS voce%1 FROM tb_altri_dati_prat d "
           "JOIN tb_altri_dati_prat b USING (tipo, cd_base)%2 "
           "WHERE d.tipo = 'DI' AND b.cd_dettaglio = 0 AND d.cd_dettaglio <> 0 ORDER BY b.descr, d.descr"_s.arg(
               colonne, legame, chiave);
}

} // namespace

RigheTabella DatiInformativi::basi()
{
    return descrizioni(u"cd_dettaglio"_s, 0, u"cd_base"_s);
}

RigheTabella DatiInformativi::dettagli(int base)
{
    return descrizioni(u"cd_base"_s, base, u"cd_dettaglio"_s);
}

bool DatiInformativi::haDettagli(Database &db, int base)
{
    const Condizione suoi = dettagli(base).elenco();
    return db.esiste(suoi.testo, suoi.valori);
}

bool DatiInformativi::inUso(Database &db, const Record &dettaglio)
{
    return db.esiste(u"SELECT 1 FROM altri_dati_prat WHERE tipo = ? AND cd_base = ? AND cd_dettaglio = ?"_s,
                     dettaglio.valore(u"tipo"), dettaglio.valore(u"cd_base"), dettaglio.valore(u"cd_dettaglio"));
}

Condizione DatiInformativi::voci()
{
    return {inOrdine({}, {}), {}};
}

Condizione DatiInformativi::diPraticante(int cdMatr)
{
    return {inOrdine(u", ds_note, d.cd_base, d.cd_dettaglio"_s,
                     u" JOIN altri_dati_prat a ON a.cd_matr = ? AND a.tipo = d.tipo "
                     "AND a.cd_base = d.cd_base AND a.cd_dettaglio = d.cd_dettaglio"_s),
            {cdMatr}};
}

void DatiInformativi::aggiungi(Database &db, int cdMatr, const QString &voce, const QVariant &nota)
{
    Transazione transazione(db);
    // If detail 5 has been renamed or its number reused since the list was read, "2/5 Inglese"
    // finds no row, and the refusal comes before anything is written.
    const auto scelta =
        db.primaRiga(u"SELECT * FROM tb_altri_dati_prat d WHERE tipo = 'DI' AND %1 = ?"_s.arg(chiave), voce);
    esigi(scelta.has_value(), u"La descrizione è stata modificata da un altro utente."_s);
    // A conflict with a row he already has leaves that row as it is, with its old note.
    db.esegui(u"INSERT INTO altri_dati_prat (cd_matr, tipo, cd_base, cd_dettaglio, ds_note) VALUES (?, 'DI', ?, ?, ?) "
              "ON CONFLICT DO NOTHING"_s,
              cdMatr, scelta->valore(u"cd_base"), scelta->valore(u"cd_dettaglio"), nota);
    transazione.conferma();
}

void DatiInformativi::elimina(Database &db, int cdMatr, const Record &suo)
{
    db.esegui(u"DELETE FROM altri_dati_prat WHERE cd_matr = ? AND tipo = 'DI' AND cd_base = ? AND cd_dettaglio = ?"_s,
              cdMatr, suo.valore(u"cd_base"), suo.valore(u"cd_dettaglio"));
}
