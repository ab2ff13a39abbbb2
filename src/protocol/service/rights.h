#pragma once

#include "core/session.h"

// Who sees and writes which entries. An empty condition is no restriction: append them with eAnche().
namespace Protocollo {

// From which day entries belong to organisational units; invalid while there are none.
QDate DataUnitaOrganizzative(const Sessione &sessione);
// The name of a unit; empty for Null.
QString LeggiIdUO(Database &db, const QVariant &idUo);

// The units and registers that an operator was granted, as they stood when it was made. There is no such object
// without them: a failure throws, and so shows nothing.
class DirittiUnita
{
public:
    explicit DirittiUnita(const Sessione &sessione, const QString &cd_utente = {}); // else the user at the desk

    Condizione WhereIdUO() const; // on the id_uo of any one table
    Condizione WhereIdUO_Tipo() const; // on prot_registrazione
    Condizione WhereIdUO_TipoInt() const; // on prot_interno
    // He may write that register of that unit. Only to be asked while units are in use.
    bool ControllaTipoIdUO(const QString &tipo, int idUo) const;

private:
    struct Permesso
    {
        QVariant unita; // Null: entries without a unit, and the right to write in every unit
        QVariantList registri;
    };
    Condizione unaTra(const QString &colonna, const std::function<Condizione(const Permesso &)> &registri) const;

    std::vector<Permesso> m_permessi;
    bool m_vedeTutto = true;
};

bool operatoreSemplice(const Utente &utente); // by his role he administers nothing

// The user at the desk sees only the entries that he registered; only those with a topic of his workflows.
bool SoloProtocolliPropri(const Sessione &sessione);
bool soloPropriWorkflow(const Sessione &sessione);

// The operators of a text that holds one on each line.
QStringList elencoOperatori(const QString &righe);
// The keys of the workflows that the user at the desk takes part in.
QVariantList WorkflowOperatore(const Sessione &sessione);
// On prot_contenuti: the topics of those workflows. Without any it lets nothing through.
Condizione WhereWorkflow(const Sessione &sessione);

// In capitals: those who may annotate and notify without the right to modify.
QStringList OperatoriAnnotazioniNotifiche(const Sessione &sessione);
bool CercaOperatoreAnnotazioniNotifiche(const Sessione &sessione, const QString &operatore);

} // namespace Protocollo
