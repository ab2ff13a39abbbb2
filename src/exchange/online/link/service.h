#pragma once

#include "core/session.h"

namespace Sorvane {

// A setting that holds a secret. One that was entered in the clear is protected at its first use.
QString segreto(const Sessione &sessione, const Testuale &impostazione);

// Where the service is and who we are there. Plain values: another thread may open a link with them.
struct Accesso
{
    QString SorvaneCnn; // of this workstation; it takes the place of the other four
    QString directory;
    QString riserva;
    QString server1;
    QString server2;
    QString CodCliente;
    int IDCliente = 0;

    static Accesso di(const Sessione &sessione); // refuses without a customer code
};

// An open link to the tenant's server (OpenDbSorvane), for the length of one operation. That server is not ours: write
// only SQL that SQL Server and PostgreSQL both take, and finish reading before writing.
class clsSorvane
{
public:
    // Both refuse when the server can't be reached or doesn't know the tenant.
    explicit clsSorvane(const Accesso &accesso, std::chrono::seconds attesa = std::chrono::seconds(15));
    explicit clsSorvane(const Sessione &sessione) : clsSorvane(Accesso::di(sessione)) { }

    Database &Cnn() const { return *m_cnn; }
    const QString &CodCliente() const { return m_codCliente; }
    const QString &server() const { return m_server; } // its name alone, fit to be shown
    bool FlNewPwd() const { return m_newPwd; } // passwords are kept as salted hashes
    bool FlSalvaPasswordPerInvioEmail() const { return m_salvaPassword; }

private:
    void riconosci(int IDCliente);

    std::unique_ptr<Database> m_cnn;
    QString m_codCliente;
    QString m_server;
    bool m_newPwd = false;
    bool m_salvaPassword = false;
};

} // namespace Sorvane
