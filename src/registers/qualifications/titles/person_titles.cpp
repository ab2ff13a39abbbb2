/*
 * Lists, numbers and deletes the titles of study of one person, with the same code for members and
 * trainees: class P selects titolo_studio_prat, any other titolo_studio_rag. The rows of elenco()
 * carry the rowid as riga and the person's cd_matr, and elimina() needs both. What is written
 * through tabella() has the person's web flag as its follow-up.
 */
#include "registers/qualifications/titles/person_titles.h"

#include "registers/common/people/web_flag.h"

namespace {

QString nomeTabella(const QString &classe)
{
    return classe == u"P" ? u"titolo_studio_prat"_s : u"titolo_studio_rag"_s;
}

} // namespace

RigheTabella TitoliPersona::tabella(const Sessione &sessione, const QString &classe, int cdMatr)
{
    // Class and key are copied into the callback, but the session is held by reference and has to
    // outlive it.
    return {.nome = nomeTabella(classe),
            .proprietario = {{u"cd_matr"_s, cdMatr}},
            .numero = u"progressivo"_s,
            .senzaBuchi = true,
            .insieme = [&sessione, classe, cdMatr] { FlagWeb::impostaClasse(sessione, classe, cdMatr); }};
}

Condizione TitoliPersona::elenco(const QString &classe, int cdMatr)
{
    // P.* already brings the person's own tipo_studio, so the code table's kind is given the name
    // tipo to keep the two apart.
    return {u"SELECT P.rowid AS riga, P.*, codice_classe, T.tipo_studio AS tipo, CASE T.tipo_studio "
            "WHEN 'D' THEN 'Diploma di: ' WHEN 'L' THEN 'Laurea in: ' WHEN 'U' THEN 'Diploma Univ. in: ' "
            "WHEN 'S' THEN 'Specializzazione in: ' WHEN 'M' THEN 'Master in: ' ELSE '' END || %2 AS titolo "
            "FROM %1 P JOIN titolo_studio T USING (cd_titolo) WHERE cd_matr = ? ORDER BY progressivo"_s.arg(
                nomeTabella(classe), Elenchi::titolo),
            {cdMatr}};
}

void TitoliPersona::elimina(const Sessione &sessione, const QString &classe, const Record &titolo)
{
    Database &db = sessione.db;
    const int cdMatr = titolo.intero(u"cd_matr");
    Transazione transazione(db);
    if (classe == u"C") { // a title's new number is its place among those that stay
        // Must run before the deletion, while the old numbers still stand. If title 2 of 1, 2, 3
        // goes, title 3 gets place 2: a sector on 3 moves to 2, and one on 2 finds no place and
        // gets 0 from COALESCE.
        db.esegui(u"UPDATE Settori_Rag SET ProgressivoTS = COALESCE((SELECT posto FROM "
                  "(SELECT progressivo, row_number() OVER (ORDER BY progressivo) AS posto FROM titolo_studio_rag "
                  " WHERE cd_matr = ?1 AND rowid <> ?2) WHERE progressivo = ProgressivoTS), 0) WHERE cd_matr = ?1"_s,
                  cdMatr, titolo.lungo(u"riga"));
    }
    tabella(sessione, classe, cdMatr).elimina(db, titolo);
    transazione.conferma();
}

DaBloccare TitoliPersona::blocco(const QString &classe, int cdMatr)
{
    return {nomeTabella(classe), cdMatr};
}

QString TitoliPersona::tipoUsuale(const Edizione &edizione)
{
    const bool laureati = edizione.e({u"FALCORIN", u"KELVANTO", u"DORVALIS", u"BELMIRAX", u"SOLVARIS", u"QUINTAVE",
                                      u"CARVENTI", u"NEBROVA", u"GALDRONE", u"ZORVANTE"});
    return laureati ? u"L"_s : u"D"_s;
}

QString TitoliPersona::avvisoLaurea(Database &db, int codice)
{
    const auto titolo = db.primaRiga(u"SELECT tipo_laurea FROM titolo_studio WHERE cd_titolo = ?"_s, codice);
    esigi(titolo.has_value(), u"Attenzione, errore durante la lettura del titolo di studio!"_s);
    // A degree type made of spaces counts as not given.
    if (!titolo->testo(0).trimmed().isEmpty())
        return {};
    return u"Attenzione: manca la definizione del tipo di laurea! Aprire la tabella 'Titoli di Studio' dal menù "
           "'Strumenti' e aggiornare il titol di studio selezionato."_s;
}
