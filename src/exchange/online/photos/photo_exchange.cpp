/*
 * Moves photos over FTP between local folders and one of three sites, and updates the matching
 * photo columns in Anagrafica. scambioFoto hands out a ScambioFtp bound to one session, service
 * and site; its operations go through ConnettiFtp, which connects on first need and remembers a
 * failure. Without a connection, fetching and publishing are refused, while a deletion is skipped.
 * VerificaSitoFtp stands apart: it probes the internal site with a client of its own.
 */
#include "exchange/online/photos/photo_exchange.h"

#include "core/catalogue.h"
#include "core/setting_names.h"
#include "platform/ftp/ftp_client.h"
#include "platform/values/files.h"
#include "platform/values/loose_thread.h"

namespace Sorvane {

namespace {

struct ImpostazioniSito
{
    Testuale host;
    Intera porta;
    Testuale utente;
    Testuale password;
};

// Holds the names of the settings, not their values. at() throws std::out_of_range for a Sito
// without a row, so a new site needs one here. The map is static, so the returned reference stays
// valid.
const ImpostazioniSito &impostazioniDi(Sito sito)
{
    using namespace Impostazioni;
    static const std::map<Sito, ImpostazioniSito> siti{
        {Sito::Pubblico, {SorvaneFtpHost, SorvaneFtpPorta, SorvaneFtpUtente, SorvaneFtpPassword}},
        {Sito::Interno,
         {SorvaneFtpInternoHost, SorvaneFtpInternoPorta, SorvaneFtpInternoUtente, SorvaneFtpInternoPassword}},
        {Sito::Interno2,
         {SorvaneFtpInterno2Host, SorvaneFtpInterno2Porta, SorvaneFtpInterno2Utente, SorvaneFtpInterno2Password}},
    };
    return siti.at(sito);
}

AccessoFtp accessoA(const Sessione &sessione, Sito sito)
{
    const ImpostazioniSito &suo = impostazioniDi(sito);
    // The host is trimmed so that a setting of blanks counts as missing in the isEmpty() tests of
    // the callers.
    return {sessione.impostazioni(suo.host).trimmed(), segreto(sessione, suo.utente), segreto(sessione, suo.password),
            sessione.impostazioni(suo.porta)};
}

class ScambioFtp : public ScambioFoto
{
public:
    ScambioFtp(const Sessione &sessione, const clsSorvane &servizio, Sito sito)
        : m_sessione(sessione),
          m_servizio(servizio),
          m_sito(sito),
          m_cartella(u"/Foto/%1/"_s.arg(servizio.CodCliente()))
    {
    }

    void ScaricaFoto(const QString &classe, int cdMatr, const QString &FileFotoAggiornata) override;
    void PubblicaFoto(const QString &classe, int cdMatr, int idRemoto, const QString &prefisso) override;
    void EliminaFotoRemota(int idRemoto, const QString &prefisso) override;

private:
    // Prefix "A" and id 57 give "A57.jpg"; local files are named by nomeFoto instead, from class
    // and number.
    static QString nomeRemoto(int idRemoto, const QString &prefisso)
    {
        return prefisso + QString::number(idRemoto) + u".jpg"_s;
    }
    AccessoFtp accesso() const;
    bool ConnettiFtp();

    // Both are held by reference: the session and the service must outlive this object.
    const Sessione &m_sessione;
    const clsSorvane &m_servizio;
    const Sito m_sito;
    // Ends with a slash, because EliminaFotoRemota appends the file name directly.
    const QString m_cartella;
    cFtpDotNet m_ftp;
    bool m_irraggiungibile = false; // a run waits for a silent site once, not for every person
};

// The public site is on the tenant's database server, where that is known to have one.
AccessoFtp ScambioFtp::accesso() const
{
    AccessoFtp scelto = accessoA(m_sessione, m_sito);
    if (m_sito != Sito::Pubblico)
        return scelto;
    // The first listed name found inside the database server's name wins, whatever its case. With
    // "alfa; beta" and a server "SRV-BETA" the host becomes "beta"; port, user and password stay
    // those of the settings.
    for (const QString &voce : m_sessione.impostazioni(Impostazioni::SorvaneFtpServerNoti).split(u';')) {
        const QString noto = voce.trimmed();
        // An empty entry, as after a final semicolon, has to be skipped: every string contains the
        // empty one.
        if (!noto.isEmpty() && m_servizio.server().contains(noto, Qt::CaseInsensitive)) {
            scelto.ServerFTP = noto;
            break;
        }
    }
    return scelto;
}

// Tries in order: a failure already met, a connection still open, then a new attempt. A connection
// that has dropped is therefore opened again by the next operation.
bool ScambioFtp::ConnettiFtp()
{
    if (m_irraggiungibile)
        return false;
    if (m_ftp.Connected())
        return true;
    // A missing host is treated as a failed connection: its text goes into UltimoErrore, where the
    // dialog below and the callers' refusals find it.
    if (const AccessoFtp scelto = accesso(); scelto.ServerFTP.isEmpty())
        m_ftp.UltimoErrore =
            u"manca il parametro %1 nella tabella VekGenerali."_s.arg(impostazioniDi(m_sito).host.nome);
    else if (m_ftp.InitFtp(scelto))
        return true;
    // Nothing resets this, so after one failure the object stays unusable; a new attempt takes a
    // new object.
    m_irraggiungibile = true;
    // The internal site fails without a dialog; the caller still gets false.
    if (m_sito == Sito::Interno)
        return false;
    m_sessione.dialogo.mostra(u"Errore durante la connessione FTP: "_s + m_ftp.UltimoErrore, Icona::Errore);
    if (m_sessione.assistenza && !m_sessione.automatico)
        Catalogo::apri(m_sessione, u"frmShow"_s, {.testo = m_ftp.UltimoErrore}, QApplication::activeWindow());
    return false;
}

void ScambioFtp::ScaricaFoto(const QString &classe, int cdMatr, const QString &FileFotoAggiornata)
{
    // The name is appended to a remote folder, so it must be a plain file name: "foto.12.jpg"
    // passes, "a/b.jpg" and ".." do not. \A and \z make the whole text count, a final line break
    // included.
    static const QRegularExpression nomeSemplice(uR"(\A(?!\.+\z)[^/\\:\x00-\x1f]+\z)"_s);
    const QString errore = u"Errore sulla ricezione della foto! "_s;
    esigi(ConnettiFtp(), errore);
    esigi(nomeSemplice.match(FileFotoAggiornata).hasMatch(),
          errore + u"Il nome della foto ricevuta non è valido: "_s + FileFotoAggiornata);
    // The local name comes from class and number, not from the uploaded name, so that fotoRicevuta
    // can find the file again from its row.
    const QString locale = cartellaFotoRicevute(m_sessione) + nomeFoto(classe, cdMatr);
    if (!m_ftp.DownloadFile(locale, u"/UploadTemp/"_s + FileFotoAggiornata))
        throw Rifiuto(errore + m_ftp.UltimoErrore);
}

void ScambioFtp::PubblicaFoto(const QString &classe, int cdMatr, int idRemoto, const QString &prefisso)
{
    using enum cFtpDotNet::Esito;
    const QString errore = u"Errore sulla pubblicazione della foto! "_s;
    esigi(ConnettiFtp(), errore);
    const auto esito = m_ftp.SincronizzaRemoto(m_sessione.cartelle.tesserini() + nomeFoto(classe, cdMatr), m_cartella,
                                               nomeRemoto(idRemoto, prefisso));
    if (esito == Fallito)
        throw Rifiuto(errore + m_ftp.UltimoErrore);
    // The database is touched for class C alone, and not when the site already had this photo.
    if (classe != u"C" || esito == Invariato)
        return;
    Database &cnn = m_servizio.Cnn();
    // Of the outcomes that get this far, Inviato sets the flag and anything else clears it.
    cnn.esegui(u"UPDATE Anagrafica SET flgFotoApprovataCaricata = ? WHERE IDAnagrafica = ?"_s, esito == Inviato,
               idRemoto);
    if (esito == Inviato)
        dimenticaFotoInviata(m_servizio, idRemoto);
}

void ScambioFtp::EliminaFotoRemota(int idRemoto, const QString &prefisso)
{
    if (ConnettiFtp())
        m_ftp.DeleteFile(m_cartella + nomeRemoto(idRemoto, prefisso)); // most have none
}

} // namespace

std::unique_ptr<ScambioFoto> scambioFoto(const Sessione &sessione, const clsSorvane &servizio, Sito sito)
{
    return std::make_unique<ScambioFtp>(sessione, servizio, sito);
}

// The future comes from a packaged_task, so unlike one from std::async its destructor does not
// wait: the caller may drop it.
std::future<bool> VerificaSitoFtp(const Sessione &sessione)
{
    const AccessoFtp accesso = accessoA(sessione, Sito::Interno);
    // The settings were read on the calling thread and are copied in, so the worker does not need
    // the session to live on.
    std::packaged_task prova([accesso] {
        cFtpDotNet ftp;
        ftp.attesa = std::chrono::seconds(5);
        return !accesso.ServerFTP.isEmpty() && ftp.InitFtp(accesso);
    });
    // Has to be taken before the task is moved into the thread.
    std::future<bool> risposta = prova.get_future();
    // Without a host the task runs at once on this thread and the future is ready with false.
    if (accesso.ServerFTP.isEmpty())
        prova();
    else
        ThreadLiberi::avvia(std::move(prova)).detach(); // it shares nothing
    return risposta;
}

void dimenticaFotoInviata(const clsSorvane &servizio, int IDAnagrafica)
{
    servizio.Cnn().esegui(u"UPDATE Anagrafica SET FileFotoAggiornata = NULL "
                          "WHERE CodCliente = ? AND IDAnagrafica = ? AND flgFotoAggiornata = 0"_s,
                          servizio.CodCliente(), IDAnagrafica);
}

// Class "c" and number 7 give "C7.jpg". Demanding a single letter also keeps separators out of the
// paths built from this name.
QString nomeFoto(const QString &classe, int cdMatr)
{
    esigi(classe.size() == 1 && classe.front().isLetter(), u"La classe della foto non è valida: "_s + classe);
    return classe.toUpper() + QString::number(cdMatr) + u".jpg"_s;
}

// Asking for the path also creates the folder, so a download can write there straight away.
QString cartellaFotoRicevute(const Sessione &sessione)
{
    const QString cartella = sessione.cartelle.padre() + u"Sorvane/"_s;
    creaCartella(cartella);
    return cartella;
}

} // namespace Sorvane
