#include "protocol/service/deposit.h"

#include "platform/values/error.h"
#include "platform/values/files.h"

namespace Protocollo {

Deposito::~Deposito()
{
    if (!m_attesa)
        return;
    for (; !m_spostati.empty(); m_spostati.pop_back()) {
        if (!QDir().rename(m_spostati.back().a, m_spostati.back().da))
            m_attesa->setAutoRemove(false); // it may hold the only copy of a file
    }
    m_attesa.reset();
    if (m_creata)
        QDir().rmdir(m_cartella.path()); // stays when something was put there
}

QString Deposito::nuovoPosto()
{
    if (!m_attesa) {
        m_creata = !m_cartella.exists();
        creaCartella(m_cartella.path());
        m_attesa = std::make_unique<QTemporaryDir>(m_cartella.filePath(u".attesa-XXXXXX"_s));
    }
    if (!m_attesa->isValid())
        throw Errore(u"Impossibile scrivere nella cartella %1: %2"_s.arg(QDir::toNativeSeparators(m_cartella.path()),
                                                                         m_attesa->errorString()));
    return m_attesa->filePath(QString::number(++m_posti));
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
    if (QFileInfo(da).isDir() || !QDir().rename(da, a))
        throw Errore(
            u"Impossibile spostare il file %1 in %2."_s.arg(QDir::toNativeSeparators(da), QDir::toNativeSeparators(a)));
    m_spostati.push_back({da, a});
}

void Deposito::metti()
{
    for (const auto &[nome, posto] : std::exchange(m_file, {})) {
        const QString percorso = m_cartella.filePath(nome);
        if (QFileInfo::exists(percorso))
            sposta(percorso, nuovoPosto());
        if (!posto.isEmpty())
            sposta(posto, percorso);
    }
}

} // namespace Protocollo
