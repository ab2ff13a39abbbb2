/*
 * An object takes a lock in its constructor and gives back the same one in its destructor.
 * UsoCondiviso draws a new UUID for its name, so that several users can be listed side by side.
 */
#include "platform/database/presence.h"

#include "platform/database/lock_file.h"

namespace {

Blocchi::Nome tutti()
{
    return {Blocchi::programmi, u""_s};
}

} // namespace

UsoCondiviso::UsoCondiviso(Database &db)
    : m_blocchi(db.blocchi()), m_nome(Blocchi::programmi, QUuid::createUuid().toString())
{
    m_blocchi->prendi(m_nome, {QCoreApplication::applicationName(), db.postazione().macchina});
}

UsoCondiviso::~UsoCondiviso()
{
    m_blocchi->lascia(m_nome);
}

UsoEsclusivo::UsoEsclusivo(const QString &percorso) : m_blocchi(std::make_unique<Blocchi>(percorso))
{
    m_blocchi->prendi(tutti(), {QCoreApplication::applicationName()});
}

UsoEsclusivo::~UsoEsclusivo()
{
    m_blocchi->lascia(tutti());
}
