#include "registers/common/people/web_flag.h"

#include "registers/common/people/person_class.h"

namespace {

void segna(const Sessione &sessione, QStringView classe, const Condizione &chiave)
{
    if (!QStringView(u"CPAG").contains(classe) || classe.size() != 1)
        throw Errore(u"SetFlWebClasse: codice classe errato! (%1)"_s.arg(classe));
    const TabellaPersona tabella = tabellaPersona(classe);
    const bool ancheAlboUnico = classe == u"C" && sessione.edizione.e({u"FALCORIN"});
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
    segna(sessione, classe, {u"IN (SELECT value FROM json_each(?))"_s, {comeElenco(chiavi)}});
}
