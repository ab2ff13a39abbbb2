/*
 * Marks database rows for publication, both the record itself and the rows that mention it. The
 * calls for the record itself end in segna and differ in the key condition that they pass, one key
 * or a list. Rows that mention somebody are found by his class and key, through the component
 * tables of two group tables and directly in praticante.
 */
#include "registers/common/people/web_flag.h"

#include "registers/common/people/person_class.h"

namespace {

void segna(const Sessione &sessione, QStringView classe, const Condizione &chiave)
{
    // The length test is needed because contains also accepts an empty text and pieces such as
    // "PA".
    if (!QStringView(u"CPAG").contains(classe) || classe.size() != 1)
        throw Errore(u"SetFlWebClasse: codice classe errato! (%1)"_s.arg(classe));
    const TabellaPersona tabella = tabellaPersona(classe);
    const bool ancheAlboUnico = classe == u"C" && sessione.edizione.e({u"FALCORIN"});
    // Rows that are already marked aren't written again. IS NOT also catches NULL, which a plain
    // <> 1 would miss, and the brackets keep the OR within the chosen keys.
    sessione.db.esegui(u"UPDATE %1 SET fl_web = 1%2 WHERE %3 %4 AND (fl_web IS NOT 1%5)"_s.arg(
                           tabella.nome, ancheAlboUnico ? u", fl_albo_unico = 1"_s : QString(), tabella.chiave,
                           chiave.testo, ancheAlboUnico ? u" OR fl_albo_unico IS NOT 1"_s : QString()),
                       chiave.valori);
}

} // namespace

void FlagWeb::imposta(const Sessione &sessione, int cdMatr)
{
    impostaClasse(sessione, u"C", cdMatr);
}

void FlagWeb::impostaClasse(const Sessione &sessione, QStringView classe, int chiave)
{
    segna(sessione, classe, {u"= ?"_s, {chiave}});
}

void FlagWeb::impostaTutti(const Sessione &sessione, QStringView classe, const QVariantList &chiavi)
{
    // The whole list travels as one bound JSON text, so its length doesn't count against SQLite's
    // limit on parameters.
    segna(sessione, classe, {u"IN (SELECT value FROM json_each(?))"_s, {comeElenco(chiavi)}});
}

void FlagWeb::impostaChiLoNomina(Database &db, QStringView classe, int chiave)
{
    for (const auto &[tabella, componenti] :
         {std::pair{u"associati"_s, u"componenti_associati"_s}, {u"gruppi"_s, u"componenti"_s}})
        db.esegui(u"UPDATE %1 SET fl_web = 1 WHERE cd_gruppo IN (SELECT cd_gruppo FROM %2 WHERE cd_classe = ? "
                  "AND cd_matr = ?)"_s.arg(tabella, componenti),
                  classe.toString(), chiave);
    db.esegui(u"UPDATE praticante SET fl_web = 1 WHERE cd_classe_prof = ? AND cd_matr_prof = ?"_s, classe.toString(),
              chiave);
}

void FlagWeb::impostaChiLoNomina(Database &db, QStringView classe, int chiave, const QVariantMap &cambiati)
{
    // A column counts by being in the map; its value isn't compared with the old one.
    static const QStringList chiE{u"ds_cognome"_s, u"ds_nome"_s, u"ds_ente"_s, u"cd_fiscale"_s, u"fl_decesso"_s};
    if (std::ranges::any_of(chiE, [&](const QString &colonna) { return cambiati.contains(colonna); }))
        impostaChiLoNomina(db, classe, chiave);
}
