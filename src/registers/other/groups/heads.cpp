/*
 * Keeps and reads the heads of a group from two places: the head columns of its row in gruppi and
 * the list of appointments in gruppi_responsabili. nomina() writes both together; firmatario()
 * reads the first, ultimoTraIComponenti() and storico() the second. People live in a separate
 * table for each class, so the lists are unions over the classes, and single names are looked up
 * by class and key.
 */
#include "registers/other/groups/heads.h"

#include "registers/common/people/honorary_title.h"
#include "registers/common/people/person_class.h"
#include "registers/other/records.h"

namespace {

// The order matters: perOgniClasse() pairs these letters by position with its labels.
const QStringList classi{u"C"_s, u"P"_s, u"S"_s};

// The union of one selection for each class. It has the class's table as %1, and takes its label, letter and group.
Condizione perOgniClasse(const Edizione &edizione, int gruppo, const QString &selezione, const QString &ordine)
{
    const QStringList nomi{edizione.professione, u"Praticante"_s, u"Professionista"_s};
    Condizione sql;
    // Each of the three rounds binds label, class and group, in that order, so the question marks
    // in selezione must come in the same order. The ORDER BY applies to the whole union and must
    // use names from its result columns.
    for (int i = 0; i < classi.size(); ++i)
        sql += {(i ? u" UNION "_s : QString()) + selezione.arg(tabellaPersona(classi[i]).nome),
                {nomi[i], classi[i], gruppo}};
    return sql + Condizione{u" ORDER BY "_s + ordine, {}};
}

// Of somebody who is still a member.
std::optional<Record> ultimaNomina(Database &db, int gruppo)
{
    // The join drops appointments of people who have left the group. Of two on the same day, the
    // one inserted later wins.
    return db.primaRiga(u"SELECT cd_classe, cd_matr, dt_nomina FROM gruppi_responsabili r "
                        "JOIN componenti USING (cd_gruppo, cd_classe, cd_matr) WHERE cd_gruppo = ? "
                        "ORDER BY dt_nomina DESC, r.rowid DESC"_s,
                        gruppo);
}

} // namespace

Condizione Responsabili::candidati(const Edizione &edizione, int gruppo)
{
    // IS compares NULL as an ordinary value. With = a group that has no head would make the
    // condition NULL and list no candidates; this way it lists all its members.
    return perOgniClasse(edizione, gruppo,
                         u"SELECT c.cd_matr AS cd_matr, c.cd_classe AS tipo, p.ds_cognome AS ds_cognome, "
                         "p.ds_nome AS ds_nome, ? AS descr FROM componenti c JOIN %1 p ON p.cd_matr = c.cd_matr "
                         "JOIN gruppi g ON g.cd_gruppo = c.cd_gruppo WHERE c.cd_classe = ? AND c.cd_gruppo = ? "
                         "AND NOT (c.cd_classe IS g.cd_classe_resp AND c.cd_matr IS g.cd_matr_resp)"_s,
                         u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s);
}

void Responsabili::nomina(Database &db, int gruppo, const QString &classe, int chiave, QDate giorno)
{
    Transazione transazione(db);
    // The candidate may have been removed from the group since the list was shown, so membership
    // is checked again inside the transaction.
    esigi(db.esiste(u"SELECT 1 FROM componenti WHERE cd_gruppo = ? AND cd_classe = ? AND cd_matr = ?"_s, gruppo, classe,
                    chiave),
          u"La persona scelta non fa più parte del gruppo."_s);
    // The row takes the new head whatever the date: an appointment dated before the previous one
    // still replaces it here, while ultimaNomina() goes by date.
    db.esegui(u"UPDATE gruppi SET cd_classe_resp = ?, cd_matr_resp = ? WHERE cd_gruppo = ?"_s, classe, chiave, gruppo);
    db.esegui(u"INSERT INTO gruppi_responsabili (cd_gruppo, cd_classe, cd_matr, dt_nomina) VALUES (?, ?, ?, ?)"_s,
              gruppo, classe, chiave, giorno);
    transazione.conferma();
}

QString Responsabili::firmatario(Database &db, int gruppo)
{
    const auto suo = db.primaRiga(u"SELECT cd_classe_resp, cd_matr_resp FROM gruppi WHERE cd_gruppo = ?"_s, gruppo);
    const QString classe = suo ? suo->testo(0) : QString();
    // An empty class is not in classi, so suo is not dereferenced when the group was not found.
    const auto persona = classi.contains(classe) ? AltriRegistri::leggi(db, classe, suo->intero(1)) : std::nullopt;
    if (!persona)
        return {};
    const QVariant titolo =
        classe == u"C" ? db.valore(u"SELECT %1 FROM ragioniere r WHERE cd_matr = ?"_s.arg(sqlTitoloOnorifico(u"r")),
                                   persona->valore(u"cd_matr"))
                       : QVariant();
    // With no title the text starts with a blank, which simplified() removes: " ANNA ROSSI"
    // becomes "ANNA ROSSI".
    return u"%1 %2 %3"_s.arg(titolo.toString(), persona->testo(u"ds_nome"), persona->testo(u"ds_cognome")).simplified();
}

QString Responsabili::ultimoTraIComponenti(Database &db, int gruppo)
{
    const auto ultima = ultimaNomina(db, gruppo);
    if (!ultima)
        return {};
    // Only the classes in classi have a known table of people, so for another one a notice takes
    // the place of the name.
    if (!classi.contains(ultima->testo(u"cd_classe")))
        return u"Tipo componente non previsto"_s;
    const auto persona = AltriRegistri::leggi(db, ultima->testo(u"cd_classe"), ultima->intero(u"cd_matr"));
    if (!persona)
        return {};
    return u"%1 %2 dal %3"_s.arg(persona->testo(u"ds_cognome"), persona->testo(u"ds_nome"),
                                 testoData(ultima->data(u"dt_nomina")));
}

Condizione Responsabili::storico(const Edizione &edizione, int gruppo)
{
    return perOgniClasse(edizione, gruppo,
                         u"SELECT r.dt_nomina AS dt_nomina, p.ds_cognome AS ds_cognome, p.ds_nome AS ds_nome, "
                         "? AS descr FROM gruppi_responsabili r JOIN %1 p ON p.cd_matr = r.cd_matr "
                         "WHERE r.cd_classe = ? AND r.cd_gruppo = ?"_s,
                         u"dt_nomina"_s);
}
