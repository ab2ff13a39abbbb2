#pragma once

#include "core/session.h"
#include "support/test_server.h"

// An FTP server for the user "ordine" with the password "segreta". A download of "rotta.jpg" breaks off half way; who
// first asks for "attesa.jpg" finds that the server has waited too long.
class ServerFtp
{
public:
    enum Cifratura { Nessuna, Esplicita, Implicita }; // the last two refuse to speak in clear
    explicit ServerFtp(Cifratura cifratura = Nessuna);

    quint16 porta() const { return m_server.porta(); }
    QString percorso(const QString &remoto) const { return m_server.percorso(u"radice"_s + remoto); }
    int accessi() const; // logins so far
    // Becomes the public site of the session's online service, with its folders.
    void ospita(const Sessione &sessione) const;

private:
    ServerProva m_server;
};
