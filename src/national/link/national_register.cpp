/*
 * Opens the connection to the national register and reads members, companies, addresses and
 * payments from it. The constructor tries the configured servers in turn, then checks the office's
 * code and the register's version. A failure is shown to the user and leaves the object without a
 * server, so callers have to ask collegato or accept the answers given in that case. The searches
 * for members and companies are confined to the office's own code.
 */
#include "national/link/national_register.h"

#include "core/report_error.h"
#include "core/secrets.h"
#include "core/setting_names.h"
#include "ui/progress.h"

#include <QSettings>

using namespace AlboUnico;

namespace {

constexpr int ultimaVersione = 14; // of the notices that we write
constexpr std::chrono::seconds attesa(3); // for each of two servers: the user hears within ten seconds

// The registers whose user has switched the access off.
QSet<QString> &disattivati()
{
    // Holds database paths, so switching the access off for one database leaves it on for another
    // opened by the same program. Nothing is saved.
    static QSet<QString> registri;
    return registri;
}

QString inChiaro(const Sessione &sessione, const QString &memorizzata, const std::function<void(QString)> &riscrivi)
{
    // Reading also converts: a text found in clear is written back protected through riscrivi, so
    // the next reading finds it protected. The line below still works on the text as it was read.
    if (!memorizzata.isEmpty() && !Segreti::protetto(memorizzata))
        riscrivi(Segreti::proteggi(sessione.cartelle, memorizzata));
    return Segreti::rivela(sessione.cartelle, memorizzata);
}

// In the order in which they are tried.
QStringList connessioni(const Sessione &sessione)
{
    const auto predefinita = [&](const Nota &voce) {
        return inChiaro(sessione, sessione.impostazioni(voce),
                        [&](const QString &protetta) { sessione.impostazioni.imposta(voce, protetta); });
    };
    QStringList testi{predefinita(ConnessionePrimaria), predefinita(ConnessioneSecondaria)};
    // Must come before the empty texts are removed. Otherwise, with no primary server set,
    // removeFirst would drop the secondary one.
    if (sessione.dialogo.adesso() <= QDateTime(QDate(2025, 1, 31), QTime(16, 0))) // the primary server began then
        testi.removeFirst();
    testi.removeAll(QString());
    const QString propria =
        inChiaro(sessione, QSettings().value(connessionePropria).toString(),
                 [](const QString &protetta) { QSettings().setValue(connessionePropria, protetta); });
    // The workstation's own text replaces both servers, so if it doesn't answer there is no
    // falling back on them.
    return propria.isEmpty() ? testi : QStringList{propria};
}

std::unique_ptr<Database> primoCheRisponde(const Sessione &sessione)
{
    const Clessidra clessidra;
    for (const QString &testo : connessioni(sessione)) {
        try {
            return Database::odbc(testo, attesa);
        } catch (const ErroreDatabase &) {
            continue; // the driver's words may quote the login, so nobody gets to see them
        }
    }
    // Reached when no server answered and also when no connection text is set; the caller treats
    // both alike.
    return nullptr;
}

std::unique_ptr<Database> ApriConnessioneAlboUnico(const Sessione &sessione)
{
    // Two kinds of failure leave this function: no answer from a server ends in a message and a
    // null pointer, while a failed check throws and is reported by the constructor.
    const QString ordine = sessione.collegio.codiceCliente;
    esigi(!ordine.isEmpty(), u"Attenzione: codice Ordine non attivato! Per attivare il collegamento col server di "
                             "AlboUnico occorre definire il codice Ordine!"_s);
    std::unique_ptr<Database> server = primoCheRisponde(sessione);
    if (!server) {
        sessione.dialogo.mostra(u"Si è verificato un errore sulla connessione al database AlboUnico!"_s, Icona::Errore);
        // An automatic run is never asked, so it can't switch the access off either.
        if (!sessione.automatico
            && sessione.dialogo.conferma(u"Vuoi disattivare temporaneamente l'accesso al database di AlboUnico?"_s))
            disattivati() << sessione.db.percorso();
        return nullptr;
    }
    esigi(server->tutte(u"SELECT CodOrdine FROM Ordine WHERE CodOrdine = ?"_s, ordine).size() == 1,
          u"Ordine non riconosciuto nella gestione AlboUnico!"_s);
    const std::vector<Record> configurazione = server->tutte(u"SELECT NtfVers FROM Config"_s);
    esigi(configurazione.size() == 1, u"Errore nella configurazione di AlboUnico!"_s);
    // An older register passes: 13 and 14 are accepted, 15 asks for an update of the program.
    esigi(configurazione[0].intero(0) <= ultimaVersione,
          u"La versione dell'Ravi non corrisponde alla versione di AlboUnico, occorre aggiornare la procedura!"_s);
    return server;
}

QString delTipo(bool flSTP)
{
    // The office's code is the first parameter of every query built on this text. Companies and
    // persons are kept apart, so the same number may occur once in each group.
    return u" FROM Anagrafica WHERE flEsterno = 0 AND flSTP %1 0 AND CodOrdine = ?"_s.arg(flSTP ? u"<>"_s : u"="_s);
}

QString iscritti(bool flSTP)
{
    // Ends inside the WHERE clause, so that callers can append further conditions with AND.
    return u"SELECT *"_s + delTipo(flSTP) + u" AND flPraticante = 0"_s;
}

Indirizzo indirizzo(const std::vector<Record> &tutti, const QString &tipo)
{
    // Takes the first address of the type. With none, the result has all its fields empty, and the
    // comparison reads them as blanks.
    for (const Record &riga : tutti) {
        if (riga.testo(u"CodTipoIndirizzo").trimmed().compare(tipo, Qt::CaseInsensitive) != 0)
            continue;
        // Filled by position in the order of the fields of Indirizzo; the column Indirizzo goes
        // into Via.
        return {riga.testo(u"Presso"), riga.testo(u"Indirizzo"), riga.testo(u"Frazione"), riga.testo(u"Comune"),
                riga.testo(u"CAP"),    riga.testo(u"Provincia"), riga.testo(u"Cell"),     riga.testo(u"Tel1"),
                riga.testo(u"Tel2"),   riga.testo(u"Fax")};
    }
    return {};
}

} // namespace

bool AlboUnico::attivo(const Sessione &sessione)
{
    return sessione.edizione.e({u"MERIDANT"}) && sessione.impostazioni(Impostazioni::AlboUnico) != 0;
}

clsAlboUnico::clsAlboUnico(const Sessione &sessione) : m_ordine(sessione.collegio.codiceCliente)
{
    // Leaves m_server null without a message, as the user has already chosen this.
    if (disattivati().contains(sessione.db.percorso()))
        return;
    try {
        m_server = ApriConnessioneAlboUnico(sessione);
    } catch (const Errore &errore) {
        segnalaErrore(sessione.dialogo, errore, u"AlboUnico"_s);
    }
}

Scheda clsAlboUnico::LeggiAnagrafica(const QString &codiceFiscale, int numero, bool flSTP) const
{
    esigi(collegato(), u"Attenzione: impossibile stabilire una connessione col Consiglio Nazionale!"_s);
    // If the tax code occurs more than once, the highest number wins. COALESCE puts rows without a
    // number last on both servers, which sort nulls differently.
    const auto sua =
        m_server->primaRiga(iscritti(flSTP) + u" AND CodiceFiscale = ? ORDER BY COALESCE(NumIscrizione, 0) DESC"_s,
                            m_ordine, codiceFiscale);
    // The tax code is unknown, so the number is looked up to choose the message: either someone
    // else holds it, and he is named, or there is no record at all.
    if (!sua) {
        const auto altra = m_server->primaRiga(iscritti(flSTP) + u" AND NumIscrizione = ?"_s, m_ordine, numero);
        esigi(altra.has_value(),
              u"Attenzione: non esiste nessuna anagrafica sull'AlboUnico con questo codice fiscale!"_s);
        throw Rifiuto(u"Attenzione: esiste già una anagrafica sull'AlboUnico con questo numero! (%1 - %2 %3 %4)"_s.arg(
            altra->testo(u"CodiceFiscale"), altra->testo(u"Cognome"), altra->testo(u"Nome"),
            altra->testo(u"Denominazione")));
    }
    esigi(sua->intero(u"NumIscrizione") == numero,
          u"Attenzione: il numero di iscrizione sull'AlboUnico (%1) non corrisponde!"_s.arg(
              sua->testo(u"NumIscrizione")));
    const std::vector<Record> indirizzi =
        m_server->tutte(u"SELECT * FROM Indirizzo WHERE IdAnagrafica = ?"_s, sua->intero(u"IdAnagrafica"));
    // A company has its seat under L and no residence; a member has office S and residence R. The
    // default type picks the last address, which may repeat one of the others.
    return {*sua, indirizzo(indirizzi, flSTP ? u"L"_s : u"S"_s), flSTP ? Indirizzo{} : indirizzo(indirizzi, u"R"_s),
            indirizzo(indirizzi, sua->testo(u"CodTipoIndirizzoPredefinito").trimmed())};
}

std::vector<Record> clsAlboUnico::contributi(const Scheda &scheda) const
{
    // Needs a connection and doesn't check for one; a Scheda read through this same object implies
    // it.
    return m_server->tutte(u"SELECT * FROM F24Dettaglio WHERE IdAnagrafica = ? AND DataVersamento IS NOT NULL "
                           "ORDER BY Anno, DataVersamento, CodiceCausale"_s,
                           scheda.anagrafica.intero(u"IdAnagrafica"));
}

bool clsAlboUnico::IsNumIscrizione(int numero, bool flSTP) const
{
    // Without a connection the answer is false too, so false doesn't prove that the number is
    // free.
    return collegato() && m_server->tutte(iscritti(flSTP) + u" AND NumIscrizione = ?"_s, m_ordine, numero).size() == 1;
}

int clsAlboUnico::LastNumIscrizione(bool flSTP) const
{
    // With no rows MAX gives null, which becomes 0; only -1 means that the register could not be
    // asked.
    return collegato() ? m_server->valore(u"SELECT MAX(NumIscrizione)"_s + delTipo(flSTP), m_ordine).toInt() : -1;
}

QString clsAlboUnico::GetTipoTitoloStudio(const QString &tipo)
{
    static const QHash<QString, QString> nomi{{u"D"_s, u"Diploma"_s},
                                              {u"V"_s, u"Laurea vecchio ordinamento"_s},
                                              {u"B"_s, u"Laurea breve"_s},
                                              {u"M"_s, u"Laurea magistrale"_s},
                                              {u""_s, u"*** sconosciuto ***"_s}};
    // A blank code gives the text for unknown, whereas a code that isn't in the table gives an
    // empty text.
    return nomi.value(tipo.trimmed());
}
