/*
 * Manages how members get into the online service: it creates first passwords, checks one that a
 * member quotes, issues reset links and opens the site with encrypted login data. New passwords,
 * salts and tokens come from inediti, which draws until the table Password holds none of them, and
 * are written inside senzaRivelare, which mutes the log and replaces the database's error. A
 * PasswordIscritto loads the member's one row when it is built, and its methods then work from
 * that copy. FlNewPwd decides whether a password is compared through hash and salt or directly.
 */
#include "exchange/online/link/passwords.h"

#include "core/aes.h"
#include "core/setting_names.h"
#include "exchange/online/link/remote_rows.h"
#include "exchange/online/link/row_owner.h"

namespace Sorvane {

namespace {

// Has neither 0 nor O, which are easily mistaken for each other when a password is copied by hand.
constexpr QStringView alfabetoPassword = u"123456789ABCDEFGHIJKLMNPQRSTUVWXYZ";
constexpr QStringView alfabetoToken = u"123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr QStringView alfabetoSalt = u"0123456789ABCDEFGHILMNOPQRSTUVZabcdefghijklmnopqrstuvwxyz";
constexpr int giriHash = 10;
constexpr int giorniToken = 5;

QString casuale(QStringView alfabeto, int lunghezza)
{
    QString testo;
    // The upper bound is excluded, so the index stays inside the alphabet; the numbers come from
    // the operating system's cryptographic source.
    while (testo.size() < lunghezza)
        testo += alfabeto[QRandomGenerator::system()->bounded(int(alfabeto.size()))];
    return testo;
}

// Different ones that no row of the table Password holds in that column.
QStringList inediti(Database &cnn, const QString &colonna, qsizetype quanti, const std::function<QString()> &sorteggia)
{
    QStringList testi;
    // Each round fills the list, drops what the table already holds and what was drawn twice, and
    // starts again if any went. With three wanted and one taken, two remain, one more is drawn and
    // all three are checked again. When none is wanted no query is run.
    while (testi.size() < quanti) {
        while (testi.size() < quanti)
            testi << sorteggia();
        const Condizione presi = traValori(colonna, QVariantList(testi.begin(), testi.end()));
        for (const Riga &riga :
             cnn.righe(u"SELECT %1 FROM Password WHERE %2"_s.arg(colonna, presi.testo), presi.valori))
            testi.removeIf(
                [&](const QString &testo) { return testo.compare(riga.testo(0), Qt::CaseInsensitive) == 0; });
        testi.removeDuplicates();
    }
    return testi;
}

// A server quotes the row that it refuses, and the driver would also log its words.
template<class Scrittura> void senzaRivelare(Scrittura scrivi)
{
    // The handler belongs to the whole process: while scrivi runs, Qt messages from other threads
    // are dropped too, so only the writing itself should go in here.
    const QtMessageHandler prima =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    // Puts the former handler back also when scrivi throws.
    const auto dopo = qScopeGuard([prima] { qInstallMessageHandler(prima); });
    try {
        scrivi();
    } catch (const ErroreDatabase &errore) {
        // The number is kept, so that a caller can still tell one error from another; only the
        // text is replaced.
        throw ErroreDatabase(errore.numero(), u"Impossibile scrivere la password dell'iscritto su Sorvane"_s);
    }
}

QString richiesta(const QString &valore, const Testuale &impostazione)
{
    esigi(!valore.isEmpty(), u"Attenzione, manca il parametro %1 nella tabella VekGenerali!"_s.arg(impostazione.nome));
    return valore;
}

QString pagina(const Sessione &sessione, Sito sito, QStringView percorso)
{
    const Testuale impostazione = sito == Sito::Pubblico  ? Impostazioni::SorvaneSitoPubblico
                                  : sito == Sito::Interno ? Impostazioni::SorvaneSitoInterno
                                                          : Impostazioni::SorvaneSitoInterno2;
    const QString indirizzo = richiesta(sessione.impostazioni(impostazione).trimmed(), impostazione);
    // The paths passed in begin with a slash, so one at the end of the setting is dropped.
    return (indirizzo.endsWith(u'/') ? indirizzo.chopped(1) : indirizzo) + percorso.toString();
}

// A fresh initialisation vector, then the text under AES-256-CBC, both in hexadecimal.
QString CifraAes(const Sessione &sessione, const QString &testo, const Testuale &impostazione)
{
    const QByteArray chiave = QByteArray::fromHex(richiesta(segreto(sessione, impostazione), impostazione).toLatin1());
    // fromHex skips characters that aren't hexadecimal instead of failing, so the length is what
    // is left to test.
    esigi(chiave.size() == Aes::lunghezzaChiave,
          u"Attenzione, il parametro %1 non è una chiave valida!"_s.arg(impostazione.nome));
    // Being random, these 16 bytes make equal texts come out different each time. They become the
    // first 32 digits of the result, where whoever decrypts it finds them.
    const QByteArray vettore = Aes::casuali(16);
    const auto cifrato = Aes::cifra(chiave, vettore, testo.toUtf8());
    if (!cifrato)
        throw Errore(u"Impossibile cifrare i dati di accesso all'area riservata."_s);
    return QString::fromLatin1((vettore + *cifrato).toHex().toUpper());
}

} // namespace

QString CalcolaHash(const QString &password, const QString &salt)
{
    const QByteArray seguito = (salt + password).toUtf8();
    QByteArray hash;
    // Each round hashes the previous result, written as 64 small hexadecimal digits, followed by
    // salt and password; the first starts from nothing. The number of rounds, the order and the
    // small letters are all part of what is stored: change one and no existing hash matches any
    // more.
    for (int giro = 0; giro < giriHash; ++giro)
        hash = QCryptographicHash::hash(hash + seguito, QCryptographicHash::Sha256).toHex();
    return QString::fromLatin1(hash);
}

bool VerificaPw(const QString &password, const QString &hash, const QString &salt)
{
    return CalcolaHash(password, salt) == hash;
}

void creaPrimePassword(const Sessione &sessione, const clsSorvane &servizio, const QList<int> &IDAnagrafica)
{
    if (IDAnagrafica.isEmpty())
        return;
    Database &cnn = servizio.Cnn();
    const qsizetype quante = IDAnagrafica.size();
    // One draw serves the whole batch, and the index i then ties each person to a password and a
    // salt.
    const QStringList password = inediti(cnn, u"Password"_s, quante, [] { return casuale(alfabetoPassword, 8); });
    // Salts have 25 to 40 characters, as the upper bound is excluded. Without FlNewPwd the list
    // stays empty, and the loop below goes on to the next person before it would index it.
    const QStringList salt =
        servizio.FlNewPwd() ? inediti(cnn, u"PwdSalt"_s, quante,
                                      [] { return casuale(alfabetoSalt, QRandomGenerator::system()->bounded(25, 41)); })
                            : QStringList();
    std::vector<Valori> righe;
    for (qsizetype i = 0; i < quante; ++i) {
        Valori &riga = righe.emplace_back(Valori{{u"IDAnagrafica"_s, IDAnagrafica[i]}, {u"Password"_s, password[i]}});
        if (!servizio.FlNewPwd())
            continue;
        riga.insert({{u"Password"_s, u"Eijjayuewa Cslm"_s}, // what the service expects in its place
                     {u"PwdHash"_s, CalcolaHash(password[i], salt[i])},
                     {u"PwdSalt"_s, salt[i]}});
        if (servizio.FlSalvaPasswordPerInvioEmail())
            riga.insert(u"PrimaPasswordPerInvioEmail"_s, password[i]);
    }
    // The query after the insertion is inside as well, because an error of the rows may come up
    // only there.
    senzaRivelare([&] {
        inserisciTutte(cnn, u"Password"_s, righe, firmaInserimento(sessione));
        cnn.esiste(u"SELECT 1 FROM Password WHERE IDAnagrafica = ?"_s, IDAnagrafica.first()); // waits for their error
    });
}

PasswordIscritto::PasswordIscritto(const Sessione &sessione, int cdMatr) : m_sessione(sessione), m_servizio(sessione)
{
    const QString nonTrovato = u"Errore sulla ricerca del nominativo selezionato!"_s;
    Database &cnn = m_servizio.Cnn();
    const QVariant codice = sessione.db.valore(u"SELECT cd_fiscale FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    auto iscritti =
        cnn.tutte(u"SELECT %1 FROM Anagrafica WHERE CodCliente = ? AND (CdMatr = ? OR CodiceFiscale = ?)"_s.arg(
                      colonneProprietario),
                  m_servizio.CodCliente(), cdMatr, codice);
    // The search by number or tax code may also find rows of someone else, so only those that
    // proprietario assigns to this member are kept. Exactly one has to remain, or it would be
    // unclear whose password is meant.
    std::erase_if(iscritti, [&](const Record &riga) { return proprietario(sessione.db, riga) != cdMatr; });
    esigi(iscritti.size() == 1, nonTrovato, {}, Icona::Nessuna);
    const auto righe = cnn.tutte(u"SELECT * FROM Password WHERE IDAnagrafica = ?"_s, iscritti.front().intero(0));
    esigi(righe.size() == 1, m_servizio.FlNewPwd() ? nonTrovato : u"Errore sulla ricerca della password!"_s, {},
          Icona::Nessuna);
    m_riga = righe.front();
}

bool PasswordIscritto::corretta(const QString &comunicata) const
{
    return m_servizio.FlNewPwd() ? VerificaPw(comunicata, m_riga.testo(u"PwdHash"), m_riga.testo(u"PwdSalt"))
                                 : comunicata == m_riga.testo(u"Password");
}

QString PasswordIscritto::linkReset() const
{
    // Comes first, so that a missing setting refuses before any token is written.
    const QString indirizzo = pagina(m_sessione, Sito::Pubblico, u"/Sorvane/RecuperoPassword.aspx?t=");
    const QDate emesso = m_riga.data(u"DataGenerazioneResetPasswordToken");
    QString token = m_riga.testo(u"ResetPasswordToken");
    // A recent token is used again, so that a second link doesn't replace the first. One issued on
    // the 1st is kept on the 5th, after 4 days, and replaced on the 6th, after 5.
    if (token.isEmpty() || !emesso.isValid() || emesso.daysTo(m_sessione.dialogo.oggi()) >= giorniToken)
        token =
            inediti(m_servizio.Cnn(), u"ResetPasswordToken"_s, 1, [] { return casuale(alfabetoToken, 12); }).first();
    // The date is renewed even when the token is kept, so the days count from the latest link.
    const Valori valori{{u"ResetPasswordToken"_s, token},
                        {u"DataGenerazioneResetPasswordToken"_s, m_sessione.dialogo.adesso()}};
    senzaRivelare([&] {
        m_servizio.Cnn().aggiorna(u"Password"_s, con(valori, firmaModifica(m_sessione)),
                                  {u"IDAnagrafica = ?"_s, {m_riga.intero(u"IDAnagrafica")}});
    });
    return indirizzo + token;
}

void ApriSorvaneLogin(const Sessione &sessione, const QString &codiceFiscale, Sito sito)
{
    esigi(!codiceFiscale.isEmpty(), u"Anagrafica non selezionata correttamente!"_s);
    const QString indirizzo = pagina(sessione, sito, u"/Sorvane/ExternalLogin/ExternalLoginPage.aspx");
    // Read once, so that both encrypted parts carry the same instant: 14 digits, the day first.
    const QString istante = sessione.dialogo.adesso().toString(u"ddMMyyyyHHmmss"_s);
    const QString ordine = istante + sessione.collegio.codiceCliente + QString(34, u' ');
    // The parts follow each other without a separator, each under its own key and with its own
    // vector in front. Being all hexadecimal, they need no escaping in the address.
    const QString dati = CifraAes(sessione, ordine, Impostazioni::SorvaneChiave1)
                         + CifraAes(sessione, istante + codiceFiscale, Impostazioni::SorvaneChiave2);
    const QString parametro =
        richiesta(segreto(sessione, Impostazioni::SorvaneVekParam), Impostazioni::SorvaneVekParam);
    sessione.dialogo.apriIndirizzo(QUrl(indirizzo + u"?VekData="_s + dati + u"&VekParam="_s + parametro));
}

} // namespace Sorvane
