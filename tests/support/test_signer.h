#pragma once

#include "core/session.h"
#include "core/workstation.h"
#include "platform/process/program.h"
#include "platform/values/files.h"

inline QString strumentiDelProgetto()
{
    QDir progetto(QCoreApplication::applicationDirPath());
    while (!progetto.exists(u"tools/sign"_s) && progetto.cdUp())
        ;
    return progetto.filePath(u"tools"_s);
}

// An installation with a maker's key of its own, which signs with the project's tool.
class InstallazioneProva
{
public:
    InstallazioneProva()
    {
        creaCartella(percorso(u"data"_s));
        Programma{u"openssl"_s, {u"genpkey"_s, u"-algorithm"_s, u"ed25519"_s, u"-out"_s, m_chiave}}.leggi();
        scriviFile(percorso(u"data/firma.pem"_s),
                   Programma{u"openssl"_s, {u"pkey"_s, u"-pubout"_s, u"-in"_s, m_chiave}}.leggi());
    }

    QString percorso(const QString &nome) const { return m_cartella.filePath(nome); }
    Cartelle cartelle() const { return PostazioneLocale::installazioneDi(percorso(u"TESSAVORNE"_s)); }

    // Writes a file of the installation and signs it; returns its path.
    QString firmato(const QString &nome, const QByteArray &contenuto, const QString &versione = u"2.0"_s) const
    {
        creaCartella(QFileInfo(percorso(nome)).path());
        scriviFile(percorso(nome), contenuto);
        Programma{strumentiDelProgetto() + u"/sign"_s, {m_chiave, versione, percorso(nome)}}.leggi();
        return percorso(nome);
    }

private:
    const QTemporaryDir m_cartella;
    const QString m_chiave = m_cartella.filePath(u"chiave.pem"_s);
};

// What an office program leaves in the settings of the workstation, for as long as the object lives.
class ApplicazioneProva
{
public:
    ApplicazioneProva(const QString &nome, const QString &database, const QString &programma)
        : m_sue(QSettings::IniFormat, QSettings::UserScope, QCoreApplication::organizationName(), nome)
    {
        m_sue.setValue(PostazioneLocale::percorsoDatabase, database);
        m_sue.setValue(PostazioneLocale::percorsoProgramma, programma);
        m_sue.sync();
    }
    ~ApplicazioneProva() { m_sue.clear(); }

private:
    QSettings m_sue;
};
