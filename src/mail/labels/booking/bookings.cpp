/*
 * Turns what the user picked, or the postal rows of the sending queue, into numbered rows of
 * etichette_prenotate. From a list, persone() expands groups and practices and drops the dead,
 * then prenota() inserts; destinatari() uses the same selection for the sending queue. sqlNome()
 * looks up names for rows that a query must call p, with the columns classe and cd_matr. Numbers
 * shift when bookings are deleted, so elimina(), eliminaTutte() and cambiaCosto() compare what the
 * user saw with the table before they write, in the same transaction.
 */
#include "mail/labels/booking/bookings.h"

#include "mail/sender/office_costs.h"
#include "platform/database/row_update.h"
#include "registers/common/status/company_status.h"
#include "registers/lists/deceased.h"

namespace Etichette {

namespace {

struct Persona
{
    QString classe;
    int chiave;
};

// The name of the one that the columns p.classe and p.cd_matr stand for.
QString sqlNome()
{
    // COALESCE keeps a missing surname or first name from making the whole name NULL. NULL is left
    // to say that there is no record: a subquery without a row gives it, and so does a letter that
    // the CASE does not list.
    const QString persona = u"rtrim(COALESCE(ds_cognome, '')) || ' ' || rtrim(COALESCE(ds_nome, ''))"_s;
    return u"CASE p.classe WHEN 'C' THEN (SELECT %1 FROM ragioniere WHERE cd_matr = p.cd_matr) "
           "WHEN 'P' THEN (SELECT %1 FROM praticante WHERE cd_matr = p.cd_matr) "
           "WHEN 'S' THEN (SELECT %1 FROM simpatizzante WHERE cd_matr = p.cd_matr) "
           "WHEN 'A' THEN (SELECT rtrim(COALESCE(ds_descrizione, '')) FROM associati WHERE cd_gruppo = p.cd_matr) "
           "WHEN 'G' THEN (SELECT rtrim(COALESCE(ds_descrizione, '')) FROM gruppi WHERE cd_gruppo = p.cd_matr) "
           "WHEN 'E' THEN (SELECT rtrim(COALESCE(ds_ente, '')) FROM enti WHERE cd_ente = p.cd_matr) END"_s.arg(persona);
}

std::vector<Persona> gruppo(Database &db, int chiave)
{
    std::vector<Persona> persone;
    if (db.esiste(u"SELECT 1 FROM gruppi WHERE cd_gruppo = ?"_s, chiave))
        persone.push_back({u"G"_s, chiave});
    for (const Riga &riga : db.righe(u"SELECT cd_classe, cd_matr FROM componenti WHERE cd_gruppo = ?"_s, chiave))
        persone.push_back({riga.testo(0), riga.intero(1)});
    return persone;
}

std::vector<Persona> studio(const Sessione &sessione, int chiave, RichiestaEtichette::Associati chi)
{
    Database &db = sessione.db;
    std::vector<Persona> persone;
    if (chi != RichiestaEtichette::SoloComponenti
        && db.esiste(u"SELECT 1 FROM associati WHERE cd_gruppo = ?"_s, chiave))
        persone.push_back({u"A"_s, chiave});
    if (chi == RichiestaEtichette::SoloStudi)
        return persone;
    const Condizione ancora = ancoraSocio(sessione.dialogo.oggi());
    // sqlNome() in the ORDER BY needs a p with the column classe, hence the subquery and the
    // renaming. The ? of cd_gruppo stands before those in ancora.testo, so chiave is passed first.
    const QString sql = u"SELECT * FROM (SELECT cd_classe AS classe, cd_matr FROM componenti_associati "
                        "WHERE cd_gruppo = ? AND %1) p ORDER BY %2 COLLATE nomi"_s.arg(ancora.testo, sqlNome());
    for (const Riga &riga : db.righe(sql, chiave, ancora.valori))
        persone.push_back({riga.testo(0), riga.intero(1)});
    return persone;
}

std::vector<Persona> gruppiEStudi(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta)
{
    std::vector<Persona> tutte;
    QSet<std::pair<QString, int>> gia; // who belongs to two groups
    for (const int chiave : richiesta.chiavi) {
        for (Persona &persona :
             classe == u"G" ? gruppo(sessione.db, chiave) : studio(sessione, chiave, richiesta.associati)) {
            // Class and code together decide, and the first occurrence stays: when C 12 is in the
            // chosen groups 3 and 7, in this order, it comes out with those of 3. chi holds its
            // own copy of the class, so persona can be moved afterwards.
            if (const std::pair chi(persona.classe, persona.chiave); !gia.contains(chi)) {
                gia.insert(chi);
                tutte.push_back(std::move(persona));
            }
        }
    }
    return tutte;
}

struct Persone
{
    std::vector<Persona> vive;
    QMap<int, QString> decedute;
};

Persone persone(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta)
{
    // The length is tested too, because contains() alone would let an empty string or CP through.
    esigi(classe.size() == 1 && u"CPSEGA"_s.contains(classe), u"Attenzione: codice di elaborazione non impostato!"_s);
    const bool conMembri = classe == u"G" || classe == u"A";
    Persone persone;
    if (conMembri)
        persone.vive = gruppiEStudi(sessione, classe, richiesta);
    else
        std::ranges::transform(richiesta.chiavi, std::back_inserter(persone.vive), [&](int chiave) {
            return Persona{classe, chiave};
        });
    QVariantList membri;
    for (const auto &[sua, chiave] : persone.vive) {
        if (sua == u"C")
            membri << chiave;
    }
    persone.decedute = (conMembri ? Deceduti::tra : Deceduti::traScelti)(sessione.db, membri);
    // decedute is searched with codes of class C and keyed by the code alone. Without the test of
    // the class, P 5 would be dropped because C 5 has died.
    std::erase_if(persone.vive,
                  [&](const Persona &una) { return una.classe == u"C" && persone.decedute.contains(una.chiave); });
    return persone;
}

// In the caller's transaction.
int prenota(const Sessione &sessione, const std::vector<Persona> &persone, const QString &tipo)
{
    Database &db = sessione.db;
    const Euro costo = TipoPosta::di(tipo).costo(db);
    const QString oggi = sessione.dialogo.oggi().toString(Qt::ISODate);
    // MAX over an empty table is NULL and becomes 0, so numbering starts at 1; after 7, two people
    // get 8 and 9. Outside a transaction another user could take the same numbers between the
    // reading and the inserts.
    int numero = db.valore(u"SELECT MAX(progressivo) FROM etichette_prenotate"_s).toInt();
    for (const auto &[classe, chiave] : persone)
        db.esegui(u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr, tipo_posta, data_sped, costo) "
                  "VALUES (?, ?, ?, ?, ?, ?)"_s,
                  ++numero, classe, chiave, tipo, oggi, costo);
    return int(persone.size());
}

const QString cambiate = u"Le prenotazioni sono state modificate da un altro utente: controllare l'elenco."_s;

// Leaves out progressivo, which shifts when others are deleted, and costo, so a new cost does not
// make it another booking.
bool laStessa(const Prenotazione &una, const Prenotazione &altra)
{
    return una.classe == altra.classe && una.cdMatr == altra.cdMatr && una.tipo == altra.tipo;
}

// The number finds the row, laStessa() tells whether it is still the booking the user saw. After a
// deletion by somebody else, number 4 may be gone or belong to another booking, and both end in
// the same message.
void esigiLaStessa(Database &db, const Prenotazione &vista)
{
    const auto riga = db.primaRiga(u"SELECT * FROM etichette_prenotate WHERE progressivo = ?"_s, vista.progressivo);
    esigi(riga && laStessa(Prenotazione::da(*riga), vista), cambiate);
}

} // namespace

const std::array<TipoPosta, 4> &TipoPosta::tutti()
{
    // Keep the order: salvaCosti() and the postage window pair amounts with classes by position.
    // Amounts are in cents, 560 being 5.60 euro.
    static const std::array<TipoPosta, 4> tipi{{
        {u"R"_s, u"Racc"_s, u"Costo affrancatura Raccomandata"_s, Euro::daCentesimi(560)},
        {u"AR"_s, u"RaccAR"_s, u"Costo affrancatura Raccomandata A. R."_s, Euro::daCentesimi(620)},
        {u"A"_s, u"Assicurata"_s, u"Costo affrancatura Assicurata"_s, Euro::daCentesimi(580)},
        {u"OR"_s, u"Postaord"_s, u"Costo affrancatura PostaOrdinaria"_s, Euro::daCentesimi(60)},
    }};
    return tipi;
}

const TipoPosta &TipoPosta::di(const QString &codice)
{
    // For a code that is not in the table, such as ogniTipo or a lower case r, find() returns the
    // end, the index becomes 4 and at() throws std::out_of_range.
    return tutti().at(size_t(std::ranges::find(tutti(), codice, &TipoPosta::codice) - tutti().begin()));
}

Euro TipoPosta::costo(Database &db) const
{
    return CostiUfficio::leggi(db, nomeCosto, costoIniziale, descrizioneCosto);
}

void salvaCosti(Database &db, const std::array<Euro, 4> &costi)
{
    Transazione transazione(db);
    for (size_t i = 0; i < costi.size(); ++i) {
        if (const TipoPosta &tipo = TipoPosta::tutti()[i]; tipo.costo(db) != costi[i])
            CostiUfficio::salva(db, tipo.nomeCosto, costi[i], tipo.descrizioneCosto);
    }
    transazione.conferma();
}

Condizione diTipo(const QString &tipo)
{
    return tipo.isEmpty() || tipo == ogniTipo ? Condizione{u"1"_s, {}} : Condizione{u"tipo_posta = ?"_s, {tipo}};
}

int PrenotaDaElenco(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta,
                    const QString &tipo)
{
    Transazione transazione(sessione.db);
    const int quante = prenota(sessione, persone(sessione, classe, richiesta).vive, tipo);
    transazione.conferma();
    return quante;
}

int PrenotaDaCoda(const Spedizione::Coda &coda, const QString &tipo)
{
    const Condizione postali = Spedizione::diCanale(QChar(Spedizione::Canale::Etichetta));
    Transazione transazione(coda.sessione().db);
    const Condizione righe = coda.selezione(u"ID, tClasse AS classe, id_dest AS cd_matr, ds_dest"_s, postali);
    std::vector<Persona> inCoda;
    QVariantList prenotate;
    for (const Record &riga : coda.sessione().db.tutte(
             u"SELECT *, %1 AS nome FROM (%2) AS p ORDER BY ID"_s.arg(sqlNome(), righe.testo), righe.valori)) {
        // ds_dest is the name kept in the queue, nome the one found now for the same class and
        // code. A skipped row enters neither inCoda nor prenotate, so what is deleted below is
        // exactly what was booked.
        if (!Spedizione::eAncoraLui(riga.testo(u"ds_dest"), riga.testo(u"nome")))
            continue;
        inCoda.push_back({riga.testo(u"classe"), riga.intero(u"cd_matr")});
        prenotate << riga.valore(u"ID");
    }
    const int quante = prenota(coda.sessione(), inCoda, tipo);
    coda.elimina(traValori(u"ID"_s, prenotate));
    transazione.conferma();
    return quante;
}

std::vector<Spedizione::Destinatario> destinatari(const Sessione &sessione, const QString &classe,
                                                  const RichiestaEtichette &richiesta, QChar canale)
{
    // C and 123 become C123, and the list travels as one JSON parameter that the query takes apart
    // again. The key of json_each is the position in the array, so ORDER BY key keeps the order of
    // persone().
    QVariantList cercate;
    for (const auto &[sua, chiave] : persone(sessione, classe, richiesta).vive) {
        if (classe != u"G" || sua != u"E") // of a work group only the people are written to
            cercate << QString(sua + QString::number(chiave));
    }
    // One query for all: each would lock the shared file anew.
    const QString sql =
        u"SELECT classe, cd_matr, %1 FROM (SELECT key, substr(value, 1, 1) AS classe, "
        "CAST(substr(value, 2) AS INTEGER) AS cd_matr FROM json_each(?)) p ORDER BY key"_s.arg(sqlNome());
    std::vector<Spedizione::Destinatario> trovati;
    for (const Riga &riga : sessione.db.righe(sql, comeElenco(cercate))) {
        if (!riga.nullo(2))
            trovati.push_back({riga.testo(0), riga.intero(1), riga.testo(2), canale, {}, richiesta.parametri});
    }
    return trovati;
}

void avvisaDeceduti(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta)
{
    Deceduti::nomina(sessione, persone(sessione, classe, richiesta).decedute);
}

Condizione elenco(const Condizione &quali)
{
    // quali follows WHERE, so its text must not be empty; diTipo() gives 1, true for every row,
    // when nothing is to be filtered.
    return {u"SELECT *, %1 AS destinatario FROM etichette_prenotate p WHERE %2 ORDER BY progressivo"_s.arg(sqlNome(),
                                                                                                           quali.testo),
            quali.valori};
}

Prenotazione Prenotazione::da(const Record &riga)
{
    return {riga.intero(u"progressivo"), riga.testo(u"classe"), riga.intero(u"cd_matr"), riga.testo(u"tipo_posta"),
            riga.euro(u"costo")};
}

QString Prenotazione::nome() const
{
    static const QMap<QString, QString> classi{{u"C"_s, u"iscritto"_s}, {u"P"_s, u"praticante"_s},
                                               {u"S"_s, u"esterno"_s},  {u"A"_s, u"studio associato"_s},
                                               {u"G"_s, u"gruppo"_s},   {u"E"_s, u"ente"_s}};
    return u"Prenotazione %1: %2 con codice %3"_s.arg(progressivo)
        .arg(classi.value(classe, u"destinatario"_s))
        .arg(cdMatr);
}

void elimina(Database &db, const std::vector<Prenotazione> &prenotazioni)
{
    Transazione transazione(db);
    // Nothing is renumbered between two deletions, because the numbers in prenotazioni are those
    // the user saw. With 2 and 4 chosen out of five, renumbering after the first would turn 4 into
    // 3, and the check would meet another booking.
    for (const Prenotazione &prenotazione : prenotazioni) {
        esigiLaStessa(db, prenotazione);
        db.esegui(u"DELETE FROM etichette_prenotate WHERE progressivo = ?"_s, prenotazione.progressivo);
    }
    rinumera(db, u"etichette_prenotate"_s, diTipo(ogniTipo));
    transazione.conferma();
}

void eliminaTutte(Database &db, const QString &tipo, const std::vector<Prenotazione> &viste)
{
    const Condizione quali = diTipo(tipo);
    Transazione transazione(db);
    const auto attuali =
        db.tutte(u"SELECT * FROM etichette_prenotate WHERE %1 ORDER BY progressivo"_s.arg(quali.testo), quali.valori);
    // Compares row by row, so viste must come in the order of progressivo and under the same
    // filter. A booking added or removed by another user breaks the match; a mere change of
    // numbers does not, since laStessa() ignores them.
    esigi(std::ranges::equal(attuali, viste, laStessa, Prenotazione::da), cambiate);
    db.esegui(u"DELETE FROM etichette_prenotate WHERE "_s + quali.testo, quali.valori);
    transazione.conferma();
}

void cambiaCosto(Database &db, const Prenotazione &prenotazione, Euro costo)
{
    Transazione transazione(db);
    esigiLaStessa(db, prenotazione);
    db.esegui(u"UPDATE etichette_prenotate SET costo = ? WHERE progressivo = ?"_s, costo, prenotazione.progressivo);
    transazione.conferma();
}

QMap<QString, Totale> totali(Database &db)
{
    QMap<QString, Totale> perTipo;
    Totale tutte;
    for (const Riga &riga :
         db.righe(u"SELECT upper(tipo_posta), COUNT(*), SUM(costo) FROM etichette_prenotate GROUP BY 1"_s)) {
        perTipo[riga.testo(0)] = {riga.intero(1), riga.euro(2)};
        tutte.quante += riga.intero(1);
    }
    // The amounts are summed over the known classes, while quante has counted every group. Two R
    // at 5.60 and one X at 1.00 give 3 bookings and 11.20 under ogniTipo. value() yields an empty
    // Totale for a class without bookings.
    for (const TipoPosta &tipo : TipoPosta::tutti())
        tutte.importo += perTipo.value(tipo.codice).importo;
    perTipo[ogniTipo] = tutte;
    return perTipo;
}

} // namespace Etichette
