#include "exchange/online/link/service.h"

#include "core/secrets.h"
#include "core/setting_names.h"

namespace Sorvane {

namespace {

const QString erroreDiConnessione = u"Si è verificato un errore sulla connessione al database Sorvane: "_s;

QString impostata(const QString &connessione, const Testuale &impostazione)
{
    esigi(!connessione.isEmpty(),
          erroreDiConnessione + u"manca il parametro %1 nella tabella VekGenerali."_s.arg(impostazione.nome));
    return connessione;
}

std::unique_ptr<Database> apri(const QString &connessione, std::chrono::seconds attesa)
{
    try {
        return Database::odbc(connessione, attesa);
    } catch (const ErroreDatabase &causa) {
        throw Rifiuto(erroreDiConnessione + causa.descrizione() + u' ' + QString::number(causa.numero()));
    }
}

// The directory says which server holds the tenant; without a clear answer it does so itself.
QString cercaServer(const Accesso &accesso, std::chrono::seconds attesa)
{
    QString aperta = accesso.directory;
    std::unique_ptr<Database> directory;
    try {
        directory = apri(impostata(aperta, Impostazioni::SorvaneCnnDirectory), attesa);
    } catch (const Rifiuto &) {
        if (accesso.riserva.isEmpty())
            throw;
        aperta = accesso.riserva;
        directory = apri(aperta, attesa);
    }
    const auto righe =
        directory->tutte(u"SELECT Valore FROM Z_Opzioni WHERE Gruppo = 'FPC' AND Nome = 'NumeroServer'"_s);
    const int numero = righe.size() == 1 ? righe.front().testo(0).trimmed().toInt() : 0;
    return numero == 1   ? impostata(accesso.server1, Impostazioni::SorvaneCnnServer1)
           : numero == 2 ? impostata(accesso.server2, Impostazioni::SorvaneCnnServer2)
                         : aperta;
}

QString nomeServer(QString connessione)
{
    static const QRegularExpression traGraffe(uR"(\{(?:[^}]|\}\})*\})"_s); // a password may hold anything
    static const QRegularExpression voce(uR"((?:^|;)\s*(?:Server|Servername|Data Source|DSN)\s*=([^;]*))"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    return voce.match(connessione.remove(traGraffe)).captured(1).trimmed();
}

} // namespace

QString segreto(const Sessione &sessione, const Testuale &impostazione)
{
    const QString memorizzato = sessione.impostazioni(impostazione);
    if (!memorizzato.isEmpty() && !Segreti::protetto(memorizzato))
        sessione.impostazioni.imposta(impostazione, Segreti::proteggi(sessione.cartelle, memorizzato));
    return Segreti::rivela(sessione.cartelle, memorizzato);
}

Accesso Accesso::di(const Sessione &sessione)
{
    esigi(!sessione.collegio.codiceCliente.isEmpty(), u"Attenzione il codice cliente non è stato attivato!"_s);
    Accesso accesso{.CodCliente = sessione.collegio.codiceCliente, .IDCliente = sessione.collegio.idCliente};
    accesso.SorvaneCnn = Segreti::rivela(sessione.cartelle, QSettings().value(u"DBSECTION/SorvaneCnn"_s).toString());
    if (!accesso.SorvaneCnn.isEmpty())
        return accesso;
    accesso.directory = segreto(sessione, Impostazioni::SorvaneCnnDirectory);
    accesso.riserva = segreto(sessione, Impostazioni::SorvaneCnnRiserva);
    accesso.server1 = segreto(sessione, Impostazioni::SorvaneCnnServer1);
    accesso.server2 = segreto(sessione, Impostazioni::SorvaneCnnServer2);
    return accesso;
}

clsSorvane::clsSorvane(const Accesso &accesso, std::chrono::seconds attesa) : m_codCliente(accesso.CodCliente)
{
    const QString connessione = accesso.SorvaneCnn.isEmpty() ? cercaServer(accesso, attesa) : accesso.SorvaneCnn;
    m_cnn = apri(connessione, attesa);
    m_server = nomeServer(connessione);
    riconosci(accesso.IDCliente);
    m_newPwd =
        m_cnn->valore(u"SELECT ValoreB FROM OpzioneGlobale WHERE CodOpzioneGlobale = 'PasswordConHash'"_s).toBool();
}

void clsSorvane::riconosci(int IDCliente)
{
    const auto clienti =
        m_cnn->tutte(u"SELECT IDCliente, SalvaPasswordPerInvioEmail FROM Cliente WHERE CodCliente = ?"_s, m_codCliente);
    esigi(clienti.size() == 1, u"Cliente non riconosciuto nella gestione Sorvane!"_s);
    esigi(!clienti.front().nullo(0) && clienti.front().intero(0) == IDCliente,
          u"ID Cliente non riconosciuto nella gestione Sorvane!"_s);
    m_salvaPassword = clienti.front().vero(1);
}

} // namespace Sorvane
