#pragma once

struct zip;

// The parts of an Office file (.docx, .xlsx): a zip archive of XML texts and pictures. Copies share what was read.
class Pacchetto
{
public:
    Pacchetto() = default; // an empty one, to be filled
    explicit Pacchetto(const QString &percorso); // throws with the name of the file

    QStringList parti() const { return m_lette; } // of the file, in their order
    bool contiene(const QString &parte) const { return m_scritte.contains(parte) || m_lette.contains(parte); }
    QByteArray leggi(const QString &parte) const; // empty when there is none; throws when it is damaged
    QDateTime data(const QString &parte) const; // invalid when the file doesn't say
    void scrivi(const QString &parte, const QByteArray &contenuto) { m_scritte.insert(parte, contenuto); }
    // All that the other one has stands here under the same names.
    bool comprende(const Pacchetto &altro) const;

    // A part that is too long for the memory: its text in pieces from qCompress.
    struct Lunga
    {
        QString nome;
        std::vector<QByteArray> pezzi;
    };
    // Writes beside the target and then replaces it. The long part is written in place of the one of its name.
    void salva(const QString &percorso, const Lunga &lunga = {}) const;

private:
    QString m_percorso;
    quint64 m_limite = 0; // for the size of a part
    std::shared_ptr<zip> m_archivio;
    QStringList m_lette; // in the order of the archive
    QMap<QString, QByteArray> m_scritte;
};
