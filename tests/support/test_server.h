#pragma once

// A real server for a test or a measurement: on a free port of 127.0.0.1, with its files in a temporary folder. It ends
// with this object, and with the test program should that crash.
//
//   ServerProva server(ServerProva::SenzaPrivilegi);
//   const QString regole = server.scrivi(u"server.conf"_s, u"port = %1"_s.arg(server.porta()));
//   server.avvia(u"dovecot"_s, {u"-F"_s, u"-c"_s, regole});
class ServerProva
{
public:
    // Some servers refuse to run as root: when the tests do, these run as "nobody".
    enum Diritti { ComeLeProve, SenzaPrivilegi };

    explicit ServerProva(Diritti diritti = ComeLeProve);
    ServerProva(const ServerProva &) = delete;
    ~ServerProva() { ferma(); }

    quint16 porta() const { return m_porta; }
    static quint16 portaLibera(); // a second one, or one where nobody answers
    // The system account that it runs as.
    QString utente() const;
    QString gruppo() const;

    QString percorso(const QString &nome = {}) const { return m_cartella.filePath(nome); }
    QString scrivi(const QString &nome, const QString &contenuto) const; // returns the file's path

    // PEM files for "localhost" and 127.0.0.1. The certificate signs itself: a client is told to trust it.
    struct Certificato
    {
        QString certificato;
        QString chiave;
    };
    Certificato certificato() const;

    // Runs a program that sets the server's files up, under its account. Both throw with what the program has said.
    void prepara(const QString &programma, const QStringList &argomenti);
    // The server must stay in the foreground. Returns once its port answers.
    void avvia(const QString &programma, const QStringList &argomenti);
    void ferma();
    QString diario() const; // all that it has printed

private:
    void lancia(const QString &programma, const QStringList &argomenti);
    [[noreturn]] void segnala(const QString &accaduto) const;

    QTemporaryDir m_cartella;
    const quint16 m_porta = portaLibera();
    uint m_utente;
    uint m_gruppo;
    QProcess m_processo;
};
