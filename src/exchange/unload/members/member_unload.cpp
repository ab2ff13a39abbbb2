/*
 * Turns a request for members' data into a Piano and hands it to esegui(). The edition selects an
 * entry of a fixed table, which gives the function that builds the column groups and the flags for
 * duplicates, order and error text. pianoIscritti() gathers the columns first, then masks them by
 * the privacy profile, and last reads from tmp_rag which members go out and in what order.
 */
#include "exchange/unload/members/member_unload.h"

#include "exchange/unload/members/editions.h"

namespace Scarico {
namespace {

struct Procedura
{
    // Separate bits, because the table below joins them with |: UnaVolta | ErroreACapo is 5, and
    // ha() tests one bit of it.
    enum Modo { UnaVolta = 1, SempreInOrdine = 2, ErroreACapo = 4 }; // UnaVolta: also who was chosen twice

    QStringView edizione;
    QStringView nome;
    GruppiDati (*gruppi)(const Contesto &);
    int modo = 0;

    bool ha(Modo quale) const { return (modo & quale) != 0; }
};

const Procedura &procedura(const Edizione &edizione)
{
    using enum Procedura::Modo;
    // Static, because the function returns a reference to one of these entries. Two editions may
    // share the function for the groups, and even the name, which becomes the title of a database
    // error.
    static constexpr Procedura procedure[]{
        {u"TESSAVORNE", u"UnloadDataTessavorne", tessavorne},
        {u"LUMERADO", u"UnloadDataLumerado", lumerado, ErroreACapo},
        {u"SOLVARIS", u"UnloadDataSolvaris", solvaris, ErroreACapo},
        {u"SEVRANTE", u"UnloadDataSevrante", sevrante, ErroreACapo},
        {u"QUINTAVE", u"UnloadDataQuintave", quintave, UnaVolta},
        {u"FALCORIN", u"UnloadDataFalcorin", falcorin},
        {u"RUSTAVEN", u"UnloadDataFalcorin", falcorin},
        {u"ZORVANTE", u"UnloadDataZorvante", zorvante},
        {u"PALMERODE", u"UnloadDataPalmerode", palmerodeEBelmirax},
        {u"BELMIRAX", u"UnloadDataBelmirax", palmerodeEBelmirax},
        {u"COLLEGIO", u"UnloadDataCollegio", collegio, UnaVolta | SempreInOrdine},
        {u"KELVANTO", u"UnloadDataKelvanto", kelvanto, UnaVolta | SempreInOrdine | ErroreACapo},
        {u"DORVALIS", u"UnloadDataDorvalis", dorvalis, UnaVolta | ErroreACapo},
        {u"MERIDANT", u"UnloadDataMeridant", meridant, UnaVolta | ErroreACapo},
        {u"NEBROVA", u"UnloadDataNebrova", nebrovaECarventi, UnaVolta | ErroreACapo},
        {u"CARVENTI", u"UnloadDataCarventi", nebrovaECarventi, UnaVolta | ErroreACapo},
        {u"GALDRONE", u"UnloadDataCarventi", nebrovaECarventi, UnaVolta | ErroreACapo},
    };
    const auto sua = std::ranges::find(procedure, QStringView(edizione.codice), &Procedura::edizione);
    esigi(sua != std::end(procedure), u"Categoria professionale non prevista!"_s);
    return *sua;
}

// The groups that the boxes give, in the order of their columns.
GruppiDati gruppiScelti(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    GruppiDati gruppi = procedura(edizione).gruppi(in);
    gruppi << GruppoDati{Privacy, consensi()} << GruppoDati{Sigillo, {timbriSigilli(edizione)}};
    // Where a group sets preso, that decides, whatever its box says; otherwise the box does.
    // Groups without columns go as well.
    gruppi.removeIf([&](const GruppoDati &gruppo) {
        return gruppo.dati.isEmpty() || !gruppo.preso.value_or(in.preso(gruppo.casella));
    });
    return gruppi;
}

int numeroProfilo(const Richiesta &richiesta)
{
    // Codes above the base are the same profiles shifted up: base + 2 gives 2, the id to look for
    // in the table privacy, while a code up to the base is used as it is.
    const int base = Consensi::ResidenzaObbligatoria;
    return richiesta.profilo > base ? richiesta.profilo - base : richiesta.profilo;
}

// Of several states in the list being searched, that of the member's own register counts.
Origine rigaIscritto(const Richiesta &richiesta)
{
    // Shared by the join and the NOT EXISTS below, so that both look at the same list. In the
    // subquery the inner s hides the outer one, while r is still the member of the outer row.
    const QString stato =
        u"cd_matr = r.cd_matr AND s.fl_iscritto_elenco = "_s + QString::number(int(richiesta.elencoSpeciale));
    // SQLite keeps the order of tables around a CROSS JOIN, so it starts from the member and then
    // looks for the states. The LEFT JOIN keeps members without a privacy row for this profile;
    // their consents read as NULL. The last text prefers the state with the member's own nr_albo
    // and accepts the others when none has it.
    return {u"ragioniere r CROSS JOIN stato_attuale s ON s.%1 "
            "LEFT JOIN privacy p ON p.id = %2 AND p.classe = 'C' AND p.cd_matr = r.cd_matr"_s.arg(
                stato, QString::number(numeroProfilo(richiesta))),
            u"r.cd_matr"_s,
            {},
            u"s.nr_albo = r.nr_albo OR NOT EXISTS (SELECT 1 FROM stato_attuale s WHERE s.%1 "
            "AND s.nr_albo = r.nr_albo)"_s.arg(stato)};
}

void scegliIscritti(const Sessione &sessione, const Richiesta &richiesta, const Procedura &come, Piano &piano)
{
    // Selected as a column instead of filtering the rows, so that members who are refused are
    // still read and can be counted in the notice.
    Condizione ammesso{u"EXISTS (SELECT 1 FROM stato_attuale WHERE cd_matr = r.cd_matr AND fl_iscritto_elenco = ? "
                       "AND cd_tip_evento_al <> '')"_s,
                       {int(richiesta.elencoSpeciale)}};
    // With the consents among the columns, who has signed only other profiles stays out.
    if (richiesta.caselle.contains(Privacy)) {
        // MAX(id = ?) is 1 when one of the member's rows has this profile and 0 when they all have
        // another. Without rows it is NULL, and COALESCE lets the member in.
        ammesso += {u" AND COALESCE((SELECT MAX(id = ?) FROM privacy WHERE classe = 'C' AND cd_matr = r.cd_matr), 1)"_s,
                    {numeroProfilo(richiesta)}};
    }
    // Otherwise the order of the selection, progressivo, counts; with names it decides between
    // equal ones.
    const bool perNome = richiesta.caselle.contains(Nominativo) || come.ha(Procedura::SempreInOrdine);
    const QString sql =
        u"SELECT t.cd_matr, %1 FROM tmp_rag t LEFT JOIN ragioniere r ON r.cd_matr = t.cd_matr WHERE t.UserName = ? "
        "ORDER BY %2 t.progressivo"_s.arg(ammesso.testo,
                                          perNome ? u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi,"_s : QString());
    QSet<int> scelti;
    QSet<int> scritti;
    // The values of the condition come before the workstation because its placeholders stand
    // earlier in the SQL.
    for (const Riga &riga : sessione.db.righe(sql, ammesso.valori, sessione.postazione)) {
        const int chiave = riga.intero(0);
        scelti << chiave;
        // A member whose r row is missing from the LEFT JOIN fails the EXISTS and is skipped here
        // too.
        if (!riga.vero(1) || (come.ha(Procedura::UnaVolta) && scritti.contains(chiave)))
            continue;
        scritti << chiave;
        piano.chiavi << chiave;
    }
    // Both sets count persons, not rows. With 7, 7 and 9 chosen and 9 refused, the notice says 1
    // of 2, even if 7 is written twice.
    if (scritti.size() < scelti.size()) {
        piano.avvisi << u"Nominativi scaricati: %1 su %2 scelti.\nGli altri non hanno uno stato in questo elenco o "
                        "hanno firmato solo altri profili privacy."_s.arg(scritti.size())
                            .arg(scelti.size());
    }
}

// What is not let out is never read: no failure can leave it in a file.
void MascheraPrivacy(const Sessione &sessione, const Richiesta &richiesta, Dati &dati)
{
    if (richiesta.profilo == Consensi::TuttiIDati || richiesta.profilo == 0)
        return;
    // Maps the name of a column to the SQL expression of the consent it needs. A column without an
    // entry keeps its value.
    const QHash<QString, QString> consensi =
        consensiRichiesti(sessione, richiesta.profilo > Consensi::ResidenzaObbligatoria);
    for (Dato &dato : dati) {
        QString consenso = consensi.value(dato.nome);
        if (consenso.isEmpty())
            continue;
        if (!dato.origine.da.isEmpty()) {
            // Columns with an origin of their own are read by another query, where the p of
            // rigaIscritto() does not exist, so the consent is fetched by a subquery. It puts da
            // before .cd_matr, as in altri_recapiti.cd_matr, so da has to be a plain table name
            // here.
            consenso =
                u"(SELECT %1 FROM privacy p WHERE p.id = %2 AND p.classe = 'C' AND p.cd_matr = %3.cd_matr)"_s.arg(
                    consenso, QString::number(numeroProfilo(richiesta)), dato.origine.da);
        }
        // The column stays in the file and its cells become empty. A consent that is NULL counts
        // as refused, since iif() then takes its last argument.
        dato.valore = richiesta.profilo == Consensi::SoloObbligatori
                          ? u"NULL"_s
                          : u"iif(%1, %2, NULL)"_s.arg(consenso, dato.valore);
    }
}

void aggiungi(Piano &piano, const GruppoDati &gruppo)
{
    // A copy, because its name may change before it joins the plan.
    for (Dato dato : gruppo.dati) {
        // The office names some columns of other activities itself.
        if (gruppo.casella == AltreAttivita && (dato.nome.isEmpty() || piano.ha(dato.nome))) {
            piano.avvisi << u"Un'attività aggiuntiva non è stata scaricata: il suo nome (\"%1\") è vuoto o già "
                            "utilizzato."_s.arg(dato.nome);
            continue;
        }
        // A clash in the other groups is settled with a number instead of leaving the column out.
        dato.nome = piano.nomeLibero(dato.nome);
        piano.dati << dato;
    }
}

} // namespace

void esigiEdizionePrevista(const Edizione &edizione)
{
    // The result is dropped: what matters is the refusal that procedura() raises for an unknown
    // code.
    procedura(edizione);
}

Piano pianoIscritti(const Sessione &sessione, const Richiesta &richiesta)
{
    const Procedura &come = procedura(sessione.edizione);
    Piano piano{sessione.edizione.professionisti, {}, rigaIscritto(richiesta), {}};
    for (const GruppoDati &gruppo : gruppiScelti({sessione, richiesta.caselle}))
        aggiungi(piano, gruppo);
    // Has to follow the loop, because it rewrites the columns already gathered in the plan.
    MascheraPrivacy(sessione, richiesta, piano.dati);
    scegliIscritti(sessione, richiesta, come, piano);
    return piano;
}

std::optional<QStringList> scaricaIscritti(const Sessione &sessione, const Richiesta &richiesta,
                                           const Destinazione &destinazione, const Progresso &progresso)
{
    const Procedura &come = procedura(sessione.edizione);
    try {
        // The plan is built inside the try, so that database errors while choosing the members are
        // reported like those while writing. Other errors pass through unchanged.
        return esegui(sessione.db, pianoIscritti(sessione, richiesta), destinazione, progresso);
    } catch (const ErroreDatabase &errore) {
        throw erroreIn(come.nome, errore, come.ha(Procedura::ErroreACapo));
    }
}

} // namespace Scarico
