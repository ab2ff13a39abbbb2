/*
 * Carries a supervisor's data into the rows that name him by class and key. aggiorna copies who he
 * is, straight from his table to praticante and status_prof_praticante. aggiornaStudio copies his
 * office to praticante alone, from values that the caller passes; given the earlier ones, it first
 * strikes out what has not changed. Both set fl_web on the trainees they write.
 */
#include "registers/common/people/supervisor_copies.h"

#include "registers/common/people/person_class.h"

namespace {

// A column of the copying table and its source in the supervisor's. Both go into the SQL as they
// stand, so a name such as Set brings its own quotes.
struct Copia
{
    QStringView copiata;
    QStringView sua;
};

// inoltre is appended to the SET list and therefore begins with a comma.
void copia(Database &db, const QString &tabella, QStringView classe, int chiave, const std::vector<Copia> &colonne,
           const QString &inoltre = {})
{
    QStringList valori;
    QStringList diverse;
    for (const auto &[copiata, sua] : colonne) {
        valori << u"%1 = suo.%2"_s.arg(copiata, sua);
        // IS NOT treats NULL as a value: a copy that is NULL differs from "Rossi", where <> would
        // yield NULL and pass the row over. Rows whose copies already agree are left alone, and
        // their fl_web with them.
        diverse << u"%1.%2 IS NOT suo.%3"_s.arg(tabella, copiata, sua);
    }
    const Condizione quali = chiave ? Condizione{u" AND cd_matr_prof = ?"_s, {chiave}} : Condizione();
    // The class is compared as well as the key, because the key is looked up in that class's
    // table. The OR chain needs its parentheses, as AND binds more tightly.
    db.esegui(u"UPDATE %1 SET %2%3 FROM %4 suo WHERE suo.cd_matr = cd_matr_prof AND (%5) AND cd_classe_prof = ?"_s.arg(
                  tabella, valori.join(u", "_s), inoltre, tabellaPersona(classe).nome, diverse.join(u" OR "_s))
                  + quali.testo,
              classe.toString(), quali.valori);
}

} // namespace

void CopieProfessionista::aggiorna(Database &db, QStringView classe, int chiave)
{
    std::vector<Copia> delPraticante{{u"ds_cognome_prof", u"ds_cognome"}, {u"ds_nome_prof", u"ds_nome"}};
    std::vector<Copia> dellaPermanenza{{u"cognome", u"ds_cognome"}, {u"nome", u"ds_nome"}};
    if (classe == u"C") { // an external person's registration may be typed for each trainee
        delPraticante.insert(delPraticante.end(), {{u"dt_iscrizione_prof", u"dt_iscrizione"},
                                                   {u"cd_nr_collegio", u"nr_collegio"},
                                                   {u"cd_nr_albo", u"nr_albo"},
                                                   {u"nr_sezione_prof", u"nr_sezione"},
                                                   {u"sezione_prof", u"\"Set\""}});
        dellaPermanenza.insert(dellaPermanenza.end(), {{u"dt_iscrizione", u"dt_iscrizione"},
                                                       {u"nr_collegio", u"nr_collegio"},
                                                       {u"nr_albo", u"nr_albo"},
                                                       {u"nr_sezione", u"nr_sezione"}});
    }
    // Trainees and stays change together or not at all.
    Transazione transazione(db);
    copia(db, u"praticante"_s, classe, chiave, delPraticante, u", fl_web = 1"_s);
    copia(db, u"status_prof_praticante"_s, classe, chiave, dellaPermanenza);
    transazione.conferma();
}

int CopieProfessionista::aggiornaStudio(const Sessione &sessione, QStringView classe, int chiave, QVariantMap studio,
                                        const QVariantMap &prima)
{
    const Edizione &edizione = sessione.edizione;
    const bool soloInCorso = edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"});
    const QString telefono = u"ds_tel_prof"_s;
    if (edizione.e({u"COLLEGIO"}))
        studio.remove(telefono);
    // Without the earlier values everything passed is written.
    if (!prima.isEmpty()) {
        const auto uguale = [&](const QString &colonna) { return prima.value(colonna) == studio.value(colonna); };
        if (uguale(telefono)) // his trainee may have a line of his own
            studio.remove(telefono);
        const QStringList indirizzo{u"ds_ind_studio_prof"_s, u"ds_cap_prof"_s, u"ds_comune_prof"_s, u"ds_prov_prof"_s};
        // One changed part keeps all four: a new postcode is written with street, town and
        // province, so that no address is mixed from two.
        if (std::ranges::all_of(indirizzo, uguale))
            studio.removeIf([&](const auto &voce) { return indirizzo.contains(voce.key()); });
    }
    // Must come before fl_web is added, after which the map is never empty and trainees would be
    // marked although nothing had changed.
    if (studio.isEmpty())
        return 0;
    Condizione suoi{u"cd_classe_prof = ? AND cd_matr_prof = ?"_s, {classe.toString(), chiave}};
    // COALESCE keeps trainees without a state: NULL NOT IN (...) is NULL and would leave them out.
    if (soloInCorso)
        suoi.testo += u" AND COALESCE(cd_stato_corr, '') NOT IN ('CA', 'FP')"_s;
    studio[u"fl_web"_s] = true;
    if (!soloInCorso && !edizione.e({u"COLLEGIO"}))
        studio.insert({{u"ds_ordine_prof"_s, sessione.collegio.citta.toUpper()}, {u"studio_prof"_s, true}});
    return sessione.db.aggiorna(u"praticante"_s, studio, suoi);
}

int CopieProfessionista::aggiornaStudio(const Sessione &sessione, const Record &prima, const Record &dopo)
{
    // Names the office columns of ragioniere as praticante does. Both rows go through it, so that
    // old and new values can be compared under the same keys.
    const auto studioDi = [](const Record &iscritto) {
        return QVariantMap{{u"ds_ind_studio_prof"_s, iscritto.valore(u"ds_ind_studio")},
                           {u"ds_comune_prof"_s, iscritto.valore(u"ds_comune_studio")},
                           {u"ds_cap_prof"_s, iscritto.valore(u"cd_cap_studio")},
                           {u"ds_prov_prof"_s, iscritto.valore(u"cd_sg_prov_studio")},
                           {u"ds_tel_prof"_s, iscritto.valore(u"nr_tl_studio")}};
    };
    return aggiornaStudio(sessione, u"C", dopo.intero(u"cd_matr"), studioDi(dopo), studioDi(prima));
}
