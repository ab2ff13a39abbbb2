/*
 * Turns rights tables and settings into SQL conditions and yes-or-no answers about what an
 * operator may see. DirittiUnita loads his grants once, on construction, and its Where methods
 * build their conditions through unaTra; the free functions read settings and workflows at each
 * call. Among the conditions an empty one means no limit, while FALSE means nothing at all, and
 * the two must not be confused.
 */
#include "protocol/service/rights.h"

#include "core/setting_names.h"
#include "core/users.h"
#include "platform/values/format.h"

namespace Protocollo {

namespace {

// Serves both as the neutral start of a chain of ORs and as the answer for someone without rights.
const Condizione nessuno{u"FALSE"_s, {}};

bool ruoloSenzaLimiti(const Sessione &sessione, const QString &operatore)
{
    const Utente utente = operatore.isEmpty()
                              ? sessione.utente
                              : Utenti::leggi(sessione.db, sessione.edizione, operatore).value_or(Utente());
    return QStringList{u"1"_s, u"V"_s, u"T"_s}.contains(utente.livello);
}

QVariantList registriDi(const Riga &permesso)
{
    QVariantList registri;
    for (const QString &tipo : {u"IN"_s, u"OUT"_s, u"INT"_s}) {
        if (permesso.vero(QString(u"fl_prot_"_s + tipo)))
            registri << tipo;
    }
    return registri;
}

} // namespace

QDate DataUnitaOrganizzative(const Sessione &sessione)
{
    const QString valore = sessione.impostazioni(Impostazioni::ProtocolloUnitaOrganizzative).trimmed();
    // Two forms are taken: 2015-03-01 is read as ISO, while 01/03/2015 fails there and goes on to
    // dataDaTesto.
    const QDate data = QDate::fromString(valore.left(10), Qt::ISODate);
    return data.isValid() ? data : dataDaTesto(valore.section(u' ', 0, 0));
}

QString LeggiIdUO(Database &db, const QVariant &idUo)
{
    if (idUo.isNull())
        return {};
    const auto unita = db.primaRiga(u"SELECT descrizione FROM prot_uo WHERE id_uo = ?"_s, idUo);
    return unita ? unita->testo(0) : u"Unità Organizzativa inesistente!"_s;
}

DirittiUnita::DirittiUnita(const Sessione &sessione, const QString &cd_utente)
{
    if (!DataUnitaOrganizzative(sessione).isValid())
        return;
    for (const Riga &riga : sessione.db.righe(u"SELECT * FROM prot_sicurezza WHERE cd_utente = ?"_s,
                                              cd_utente.isEmpty() ? sessione.utente.codice : cd_utente))
        m_permessi.push_back({riga.valore(u"id_uo"), registriDi(riga)});
    // all_of is true for an empty list, so an operator without grants is judged apart, by his
    // level.
    m_vedeTutto =
        m_permessi.empty()
            ? ruoloSenzaLimiti(sessione, cd_utente)
            : std::ranges::all_of(m_permessi, [](const Permesso &permesso) { return permesso.unita.isNull(); });
    // One grant without unit for the three registers lets ControllaTipoIdUO say yes to them
    // without a special case.
    if (m_vedeTutto)
        m_permessi = {{{}, {u"IN"_s, u"OUT"_s, u"INT"_s}}};
}

Condizione DirittiUnita::unaTra(const QString &colonna,
                                const std::function<Condizione(const Permesso &)> &registri) const
{
    if (m_vedeTutto)
        return {};
    Condizione dove = nessuno;
    // IS, unlike =, also matches null: grants for unit 3 and for no unit give (FALSE OR id_uo IS 3
    // OR id_uo IS NULL). Without grants (FALSE) remains, and the parentheses hold the ORs together
    // beside an AND.
    for (const Permesso &permesso : m_permessi)
        dove += Condizione{u" OR "_s + colonna + u" IS ?"_s, {permesso.unita}} + eAnche(registri(permesso));
    return {u'(' + dove.testo + u')', dove.valori};
}

Condizione DirittiUnita::WhereIdUO() const
{
    return unaTra(u"id_uo"_s, [](const Permesso &) { return Condizione(); });
}

Condizione DirittiUnita::WhereIdUO_Tipo() const
{
    return unaTra(u"prot_registrazione.id_uo"_s, [](const Permesso &permesso) {
        // A grant with no register flagged must add nothing, so its unit is joined with FALSE.
        return permesso.registri.isEmpty() ? nessuno : traValori(u"prot_registrazione.tipo"_s, permesso.registri);
    });
}

Condizione DirittiUnita::WhereIdUO_TipoInt() const
{
    return unaTra(u"prot_interno.id_uo"_s, [](const Permesso &permesso) {
        // prot_interno holds a single register, so the flag is tested here and not in SQL.
        return permesso.registri.contains(u"INT"_s) ? Condizione() : nessuno;
    });
}

bool DirittiUnita::ControllaTipoIdUO(const QString &tipo, int idUo) const
{
    return std::ranges::any_of(m_permessi, [&](const Permesso &permesso) {
        return (permesso.unita.isNull() || permesso.unita.toInt() == idUo) && permesso.registri.contains(tipo);
    });
}

bool operatoreSemplice(const Utente &utente)
{
    return QStringList{u"2"_s, u"3"_s, u"F"_s}.contains(utente.livello);
}

bool SoloProtocolliPropri(const Sessione &sessione)
{
    return sessione.impostazioni(Impostazioni::ProtocolloSicurezza) == 1 && operatoreSemplice(sessione.utente);
}

bool soloPropriWorkflow(const Sessione &sessione)
{
    // The setting is 2 here and 1 in SoloProtocolliPropri, so the two limits are never both on.
    return sessione.impostazioni(Impostazioni::ProtocolloSicurezza) == 2 && !sessione.utente.powerUser
           && !QStringList{u"1"_s, u"T"_s}.contains(sessione.utente.livello);
}

QStringList elencoOperatori(const QString &righe)
{
    // A CRLF splits twice and leaves an empty piece between, which SkipEmptyParts drops.
    static const QRegularExpression aCapo(u"[\r\n]"_s);
    return righe.split(aCapo, Qt::SkipEmptyParts);
}

QVariantList WorkflowOperatore(const Sessione &sessione)
{
    QVariantList suoi;
    for (const Riga &riga : sessione.db.righe(u"SELECT id_workflow, Utenti FROM prot_workflow"_s)) {
        // Whole lines are compared, so operator AB isn't found in a line ABC.
        if (elencoOperatori(riga.testo(1)).contains(sessione.utente.codice, Qt::CaseInsensitive))
            suoi << riga.intero(0);
    }
    return suoi;
}

Condizione WhereWorkflow(const Sessione &sessione)
{
    const QVariantList suoi = WorkflowOperatore(sessione);
    // Someone in no workflow gets FALSE; an empty condition would show him everything.
    return suoi.isEmpty() ? nessuno : traValori(u"prot_contenuti.id_workflow"_s, suoi);
}

QStringList OperatoriAnnotazioniNotifiche(const Sessione &sessione)
{
    return elencoOperatori(sessione.impostazioni(Nota{Impostazioni::ProtocolloAnnotazioniExt.nome}).toUpper());
}

bool CercaOperatoreAnnotazioniNotifiche(const Sessione &sessione, const QString &operatore)
{
    return OperatoriAnnotazioniNotifiche(sessione).contains(operatore.toUpper());
}

} // namespace Protocollo
