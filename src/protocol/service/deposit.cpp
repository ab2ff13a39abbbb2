#include "protocol/service/deposit.h"

#include "core/set_aside.h"
#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QUuid>

namespace Protocollo {

namespace {

const QString tolto = u"tolto-"_s; // begins the name of a file that has made room for another

// What was only prepared can go. A file that was set aside may be the only copy, and keeps its folder.
void sgombra(const QDir &sala, const QDateTime &adesso)
{
    for (const QFileInfo &cartella : sala.entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        if (cartella.lastModified() >= adesso.addDays(-1)) // it may wait for a user's answer
            continue;
        for (const QFileInfo &file : QDir(cartella.filePath()).entryInfoList(QDir::Files | QDir::Hidden)) {
            if (!file.fileName().startsWith(tolto))
                QFile::remove(file.filePath());
        }
        sala.rmdir(cartella.fileName());
    }
}

QString nomeUnico()
{
    return QUuid::createUuid().toString(QUuid::Id128);
}

} // namespace

Deposito::Deposito(const Cartelle &cartelle, const QString &cartella)
    : m_sala(cartelle.scan() + u".attesa"_s), m_cartella(cartella)
{
}

Deposito::~Deposito()
{
    if (!m_attesa)
        return;
    bool rimessi = true;
    for (; !m_spostati.empty(); m_spostati.pop_back())
        rimessi &= QDir().rename(m_spostati.back().a, m_spostati.back().da);
    if (rimessi) // else it may hold the only copy of a file
        m_attesa->removeRecursively();
    if (m_creata)
        QDir().rmdir(m_cartella.path()); // stays when something was put there
}

QString Deposito::nuovoPosto(const QString &prefisso)
{
    if (!m_attesa) {
        // No temporary folder: that would be this account's alone, and no colleague could clear it.
        const QString sua = m_sala.filePath(nomeUnico());
        creaCartella(sua);
        m_attesa = std::make_unique<QDir>(sua);
        sgombra(m_sala, QFileInfo(sua).lastModified()); // by the share's clock: this workstation's may be wrong
    }
    return m_attesa->filePath(prefisso + QString::number(++m_posti));
}

QString Deposito::prepara(const QByteArray &contenuto)
{
    const QString posto = nuovoPosto();
    scriviFile(posto, contenuto);
    return posto;
}

QString Deposito::aggiungi(const QString &nome, const QByteArray &contenuto)
{
    return m_file[nome] = prepara(contenuto);
}

void Deposito::togli(const QString &nome)
{
    m_file[nome].clear();
}

void Deposito::sposta(const QString &da, const QString &a)
{
    spostaFile(da, a);
    m_spostati.push_back({da, a});
}

void Deposito::metti()
{
    const auto file = std::exchange(m_file, {});
    for (const auto &[nome, posto] : file) { // all at first: a share may take two names that differ in capitals for one
        if (const QString percorso = m_cartella.filePath(nome); QFileInfo::exists(percorso))
            sposta(percorso, nuovoPosto(tolto));
    }
    for (const auto &[nome, posto] : file) {
        if (posto.isEmpty())
            continue;
        const QString percorso = m_cartella.filePath(nome);
        m_creata |= !m_cartella.exists();
        creaCartella(m_cartella.path());
        sposta(posto, percorso);
    }
}

void Deposito::conferma(Transazione &transazione, std::initializer_list<Deposito *> depositi)
{
    try {
        transazione.conferma();
    } catch (const EsitoIncerto &) {
        std::ranges::for_each(depositi, &Deposito::tieniTutto);
        throw;
    }
    for (Deposito *deposito : depositi)
        deposito->conferma();
}

// What was only taken away comes back; what another file has replaced stays where it waits.
void Deposito::tieniTutto()
{
    for (const Spostamento &spostamento : std::exchange(m_spostati, {})) {
        if (!QFileInfo::exists(spostamento.da) && QFileInfo(spostamento.a).fileName().startsWith(tolto))
            QDir().rename(spostamento.a, spostamento.da);
    }
    m_attesa.reset();
}

} // namespace Protocollo
