/*
 * Finds free keys for persons, and changes or deletes a key wherever it stands. The lists name the
 * columns that hold such keys; colonne() joins those of one class, and Classe keeps them with one
 * query that returns the positions of those where a given key is found. primaLibera() uses it to
 * skip keys still in use, cambia() and elimina() to touch only the tables concerned. A column that
 * isn't listed is neither moved nor seen as used, so a new table with a person's key must be
 * entered here.
 */
#include "registers/common/people/person_key.h"

#include "core/setting_names.h"
#include "registers/common/people/person_class.h"

using ChiavePersona::Colonna;

namespace {

// An entry with a table alone leaves the column to the default of Colonna. A condition here must
// be complete, since colonne() fills in the letter only for the shared lists.
const std::vector<Colonna> degliIscritti{
    {u"allegati_albo"_s},
    {u"altreattivita"_s},
    {u"altri_dati"_s},
    {u"altri_dati2"_s},
    {u"attestati_frequenza_arch"_s},
    {u"attestati_frequenza_dich"_s},
    {u"attivita_specifiche_dichiarate"_s},
    {u"collegio_provinciale"_s, u"cd_matr_pres"_s},
    {u"collegio_provinciale"_s, u"cd_matr_seg"_s},
    {u"collegio_provinciale"_s, u"cd_matr_vpres"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato2"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato3"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop1"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop2"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop3"_s},
    {u"componenti_sorteggio"_s},
    {u"ComunicazioniAnagrafiche"_s, u"CdMatr"_s},
    {u"consulenze_giudice_dichiarate"_s},
    {u"dati_professionali_dich"_s},
    {u"disciplinare"_s},
    {u"disciplinare"_s, u"cd_matr_comm"_s, u"cd_classe_comm = 'C'"_s},
    {u"disponibilita_dichiarate"_s},
    {u"lingue_rag"_s},
    {u"occupazioni_dichiarate"_s},
    {u"parcelle"_s},
    {u"Settori_Rag"_s},
    {u"SorvaneInviate"_s},
    {u"stato_attuale"_s},
    {u"status_anzianita"_s},
    {u"status_ragioniere"_s},
    {u"strumentazioni_dichiarate"_s},
    {u"tb_domande_rag"_s},
    {u"tb_indirizzo"_s},
    {u"tb_sigilli"_s},
    {u"titolo_studio_rag"_s},
    {u"variazioni_eppi"_s},
    {u"zone_comuni_preferenze"_s},
};

const std::vector<Colonna> deiPraticanti{
    {u"allegati_prat"_s},
    {u"altri_dati_prat"_s},
    {u"controlli_prat"_s},
    {u"del_praticante"_s},
    {u"esami_abilitazione_praticanti"_s},
    {u"stato_attuale_prat"_s},
    {u"status_praticante"_s},
    {u"status_prof_praticante"_s},
    {u"tb_domande_prat"_s, u"nr_collegio"_s},
    {u"titolo_studio_prat"_s},
};

// Each class needs an entry: Classe::di() is built from these keys, and at() throws for a letter
// that isn't among them. The two lists above must stay defined before this map, which copies them
// when the program starts.
const std::map<QStringView, std::vector<Colonna>> proprie{
    {u"C", degliIscritti},
    {u"P", deiPraticanti},
    {u"S", {{u"praticante"_s, u"cd_matr_esterno"_s}, {u"status_prof_praticante"_s, u"cd_matr_esterno"_s}}},
    {u"E", {{u"enti_dest"_s, u"cd_ente"_s}}},
    {u"A", {{u"associati_status"_s, u"cd_gruppo"_s}, {u"componenti_associati"_s, u"cd_gruppo"_s}}},
    {u"G",
     {{u"componenti"_s, u"cd_gruppo"_s},
      {u"gruppi"_s, u"cd_gruppo_padre"_s},
      {u"gruppi_calendario"_s, u"cd_gruppo"_s},
      {u"gruppi_responsabili"_s, u"cd_gruppo"_s}}},
};

// Tables of several classes; the class's letter completes the condition.
const std::vector<Colonna> comuni{
    {u"altri_recapiti"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
    {u"componenti"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
    {u"componenti_associati"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
    {u"documenti"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
    {u"etichette_prenotate"_s, u"cd_matr"_s, u"classe = '%1'"_s},
    {u"gruppi"_s, u"cd_matr_resp"_s, u"cd_classe_resp = '%1'"_s},
    {u"gruppi_responsabili"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
    {u"praticante"_s, u"cd_matr_prof"_s, u"cd_classe_prof = '%1'"_s},
    {u"privacy"_s, u"cd_matr"_s, u"classe = '%1'"_s},
    {u"quote_dovute"_s, u"cd_matr"_s, u"cd_tip_collegio = '%1'"_s},
    {u"quote_pagate"_s, u"cd_matr"_s, u"cd_tip_collegio = '%1'"_s},
    {u"status_prof_praticante"_s, u"cd_matr_prof"_s, u"cd_classe_prof = '%1'"_s},
    {u"tb_tesserini"_s, u"cd_matr"_s, u"cd_classe = '%1'"_s},
};

// The protocol has letters of its own.
const std::map<QStringView, QStringView> lettereDelProtocollo{{u"C", u"A"}, {u"P", u"P"}, {u"S", u"S"}};
// For a member %1 becomes A, giving tipo_corrispondente = 'A'. Practices, groups and bodies have
// no letter in the map above and get none of these columns; a practice's own A would hit the
// members' rows.
const std::vector<Colonna> delProtocollo{
    {u"prot_interno"_s, u"id_corrispondente"_s, u"tipo_corrispondente = '%1'"_s},
    {u"prot_lista_componenti"_s, u"id_componente"_s, u"tipo_componente = '%1'"_s},
    {u"prot_registrazione"_s, u"id_corrispondente"_s, u"tipo_corrispondente = '%1'"_s},
    {u"prot_sviluppo_liste"_s, u"id_componente"_s, u"tipo_componente = '%1'"_s},
};

QString dove(const Colonna &c)
{
    // Holds exactly one question mark, the key; the statements built on this bind it once, so a
    // condition must not bring another.
    return u" WHERE "_s + c.colonna + u" = ?"_s + (c.condizione.isEmpty() ? QString() : u" AND "_s + c.condizione);
}

// The places in colonne() of those that hold a key: one question for all of them, as most hold none.
QString sqlDoveSta(const std::vector<Colonna> &colonne)
{
    QStringList casi;
    // The number selected is the entry's position in colonne, as casi grows by one each time. For
    // S the first part is SELECT 0 WHERE EXISTS (SELECT 1 FROM praticante WHERE cd_matr_esterno =
    // ?1). With ?1 throughout, one bound key serves all the parts.
    for (const Colonna &c : colonne)
        casi << u"SELECT %1 WHERE EXISTS (SELECT 1 FROM "_s.arg(casi.size()) + c.tabella
                    + dove(c).replace(u'?', u"?1"_s) + u')';
    return casi.join(u" UNION ALL "_s);
}

struct Classe
{
    // Members are initialised in the order of their declaration, not of this list: doveSta is made
    // from colonne, which must therefore stay declared before it.
    explicit Classe(QStringView lettera)
        : tabella(tabellaPersona(lettera)), colonne(ChiavePersona::colonne(lettera)), doveSta(sqlDoveSta(colonne))
    {
    }
    static const Classe &di(QStringView lettera)
    {
        // Built for all classes at the first call and unchanged afterwards, so the references
        // handed out stay valid.
        static const std::map<QStringView, Classe> tutte = [] {
            std::map<QStringView, Classe> classi;
            for (const auto &[lettera, sue] : proprie)
                classi.emplace(lettera, lettera);
            return classi;
        }();
        return tutte.at(lettera);
    }

    const TabellaPersona tabella;
    const std::vector<Colonna> colonne;
    const QString doveSta;
};

// The first free key beyond that one and all those of the class, upwards (1) or downwards (-1).
int primaLibera(Database &db, QStringView lettera, int passo, int oltre = 0)
{
    const Classe &classe = Classe::di(lettera);
    // The inner MAX or MIN is the aggregate over the table; the outer one, with two arguments, is
    // SQLite's plain function. Upwards, with keys up to 40, this gives 40. Downwards, with 3 as
    // the lowest key and oltre -7, it gives -7. An empty table counts as 0.
    int chiave = db.valore(u"SELECT %1(COALESCE(%1(%2), 0), ?) FROM %3"_s.arg(
                               passo > 0 ? u"MAX"_s : u"MIN"_s, classe.tabella.chiave, classe.tabella.nome),
                           oltre)
                     .toInt();
    // Steps before it asks, as the start value may be taken: 40 leads to 41, or to 42 if some
    // listed column still holds 41. Such rows can outlast their person, since elimina() leaves
    // some, and would otherwise pass to the new one.
    do
        chiave += passo;
    while (db.esiste(classe.doveSta, chiave));
    return chiave;
}

} // namespace

std::vector<Colonna> ChiavePersona::colonne(QStringView classe)
{
    std::vector<Colonna> tutte = proprie.at(classe);
    // Works on copies, so the shared lists keep their %1 for the next class.
    const auto aggiungi = [&tutte](const std::vector<Colonna> &altre, QStringView lettera) {
        for (const Colonna &c : altre)
            tutte.push_back({c.tabella, c.colonna, c.condizione.arg(lettera)});
    };
    aggiungi(comuni, classe);
    if (lettereDelProtocollo.contains(classe))
        aggiungi(delProtocollo, lettereDelProtocollo.at(classe));
    return tutte;
}

int ChiavePersona::nuova(Database &db, QStringView classe)
{
    // Reserves nothing: until a record with this key is stored, another call gives the same one.
    return primaLibera(db, classe, 1);
}

int ChiavePersona::perRichiedente(Database &db, QStringView classe)
{
    const QString nome = Impostazioni::UltimoRichiedente.toString() + classe.toString();
    const Intera ultimo{nome};
    clsVekGenerali impostazioni(db);
    // Starts below the last key given as well as the lowest in the table, so that none is given
    // twice: if -4 was the last and its record has since gone, the next is still -5 or lower.
    const int chiave = primaLibera(db, classe, -1, impostazioni(ultimo));
    impostazioni.imposta(ultimo, chiave);
    return chiave;
}

void ChiavePersona::cambia(Database &db, QStringView lettera, int vecchia, int nuova)
{
    // nuova isn't tested here: the caller must pass a free key, or the rows of two persons could
    // no longer be told apart.
    const Classe &classe = Classe::di(lettera);
    const auto sposta = [&](const Colonna &c) {
        // The new key is bound first, for SET, the old one second, for the condition.
        db.esegui(u"UPDATE "_s + c.tabella + u" SET "_s + c.colonna + u" = ?"_s + dove(c), nuova, vecchia);
    };
    Transazione transazione(db);
    sposta({classe.tabella.nome, classe.tabella.chiave});
    // Reads the positions that sqlDoveSta() selected; they are valid only for the very list the
    // query was made from, which is why Classe holds both.
    for (const Record &posto : db.tutte(classe.doveSta, vecchia))
        sposta(classe.colonne[size_t(posto.intero(0))]);
    transazione.conferma();
}

void ChiavePersona::elimina(Database &db, QStringView lettera, int chiave)
{
    const Classe &classe = Classe::di(lettera);
    Transazione transazione(db);
    for (const Record &posto : db.tutte(classe.doveSta, chiave)) {
        const Colonna &c = classe.colonne[size_t(posto.intero(0))];
        // For the external person 12 his rows in privacy go, as their column is cd_matr, but a row
        // of praticante with cd_matr_esterno 12 stays, being a trainee's own record. The key left
        // there keeps primaLibera() from giving 12 to somebody else.
        if (c.colonna == u"cd_matr"
            || c.colonna == classe.tabella.chiave) // others have names that say what he is there
            db.esegui(u"DELETE FROM "_s + c.tabella + dove(c), chiave);
    }
    db.esegui(u"DELETE FROM %1 WHERE %2 = ?"_s.arg(classe.tabella.nome, classe.tabella.chiave), chiave);
    transazione.conferma();
}
