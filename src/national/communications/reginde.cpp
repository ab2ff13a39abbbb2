/*
 * Works out what the RegIndE must be told, by comparing the members with the history in
 * ComunicazioniAnagrafiche, and records it once sent. The constructor of Comunicazione does the
 * whole computation under a table lock: it reads the history, passes the members through
 * esamina(), which adds to both the XML and the pending history rows, and validates the result.
 * The caller then consults inviabile() and resoconto(), and salva() writes the file and the rows.
 */
#include "national/communications/reginde.h"

#include "national/communications/export_files.h"
#include "national/communications/reginde_document.h"
#include "platform/values/long_work.h"
#include "platform/xml/xml_files.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"

using namespace RegIndE;
using Comunicazioni::aCapo;

namespace {

const QString storico = u"ComunicazioniAnagrafiche"_s;
// These three texts go into the XML and into the OperazioneRichiesta column, and censiti()
// compares stored rows with them. Changing one would stop older rows from being recognised.
const QString inserimento = u"inserimento"_s;
const QString modifica = u"modifica"_s;
const QString cancellazione = u"cancellazione"_s;

QString enteMittente(Database &db)
{
    // cd_partita_iva is used only when ente_reginde is 'I' and it is filled in; in the other cases
    // cd_piva is taken.
    const QString codice =
        db.valore(u"SELECT CASE WHEN ente_reginde = 'I' AND cd_partita_iva <> '' THEN cd_partita_iva "
                  "ELSE cd_piva END FROM collegio_provinciale"_s)
            .toString()
            .trimmed();
    esigi(codice.size() == 11, u"Attenzione, codice fiscale/partita IVA non inserito o non corretto per l'Ente!"_s);
    return codice;
}

// Who is on the RegIndE, by his key, as he was last communicated. A whole register takes the place of all before it,
// and a change brings nobody back who was cancelled.
QHash<int, Record> censiti(Database &db)
{
    const auto cancellato = [](const Record &riga) { return riga.testo(u"OperazioneRichiesta") == cancellazione; };
    QHash<int, Record> noti;
    // Rows come in order of communication, so the later one replaces the earlier. Without a whole
    // register COALESCE gives 0 and all the history is read.
    for (const Riga &riga :
         db.righe(u"SELECT * FROM ComunicazioniAnagrafiche WHERE IDComunicazione >= COALESCE((SELECT "
                  "MAX(IDComunicazione) FROM ComunicazioniAnagrafiche WHERE flgInvioInteroAlbo), 0) "
                  "ORDER BY IDComunicazione"_s)) {
        const int chiave = riga.intero(u"CdMatr");
        const auto prima = noti.constFind(chiave);
        // After inserimento, cancellazione, modifica the last row is ignored and he stays
        // cancelled; had it been inserimento, he would be back.
        if (prima == noti.cend() || !cancellato(*prima) || riga.testo(u"OperazioneRichiesta") != modifica)
            noti.insert(chiave, Record(riga));
    }
    // Cancelled entries go only now, because the loop needs them to hold back a later modifica.
    noti.removeIf([&](const auto &voce) { return cancellato(voce.value()); });
    return noti;
}

bool stessoCodice(const Soggetto &soggetto, const Record &noto)
{
    return noto.testo(u"codicefiscale").trimmed().compare(soggetto.codiceFiscale, Qt::CaseInsensitive) == 0;
}

bool cambiato(const QVariantMap &dati, const Record &noto)
{
    // Only the columns present in dati are compared. Those that the options leave out, such as
    // telephones, can't make a change by themselves.
    for (const auto &[colonna, valore] : dati.asKeyValueRange()) {
        if (noto.testo(colonna).simplified() != valore.toString())
            return true;
    }
    return false;
}

QString elenco(const QString &titolo, const QStringList &righe)
{
    if (righe.isEmpty())
        return {};
    return aCapo + u"%1 (%2):"_s.arg(titolo).arg(righe.size()) + aCapo + righe.join(aCapo) + aCapo;
}

} // namespace

QDate RegIndE::ultimoInvio(Database &db)
{
    // An aggregate without GROUP BY gives one row even on an empty table, so there is a row to
    // read, holding NULL.
    return db.primaRiga(u"SELECT MAX(DataInvio) FROM ComunicazioniAnagrafiche"_s)->data(0);
}

void RegIndE::eliminaUltimaComunicazione(Database &db)
{
    const BloccoTabella blocco(db, storico);
    // All rows with the highest number go together, and the next communication takes that number
    // again. On an empty table MAX is NULL and nothing matches.
    db.esegui(u"DELETE FROM ComunicazioniAnagrafiche "
              "WHERE IDComunicazione = (SELECT MAX(IDComunicazione) FROM ComunicazioniAnagrafiche)"_s);
}

// m_blocco is taken in the initialiser list, before the history is read, and held as long as the
// object lives. That keeps m_numero and the comparison valid until salva().
Comunicazione::Comunicazione(const Sessione &sessione, const Opzioni &opzioni)
    : m_sessione(sessione), m_opzioni(opzioni), m_blocco(sessione.db, storico)
{
    Database &db = sessione.db;
    Documento documento(enteMittente(db), opzioni.interoAlbo);
    // A whole register is accepted only while nothing has been sent, and changes only once
    // something has. The test has to come after the lock to mean anything.
    esigi(opzioni.interoAlbo != ultimoInvio(db).isValid(),
          u"Le comunicazioni al RegIndE sono cambiate da un'altra postazione: riaprire la finestra!"_s);
    // MAX is NULL on an empty history and becomes 0, so the first communication is number 1.
    m_numero = db.valore(u"SELECT MAX(IDComunicazione) FROM ComunicazioniAnagrafiche"_s).toInt() + 1;
    // With no known entries, operazione() can answer only inserimento or nothing, as a whole
    // register requires.
    const QHash<int, Record> noti = opzioni.interoAlbo ? QHash<int, Record>() : censiti(db);
    const std::vector<Record> tutti = membri();
    LavoroLungo lavoro(u"Comunicazione al RegIndE"_s, int(tutti.size()));
    for (const Record &membro : tutti) {
        lavoro.vaiA(int(&membro - tutti.data()));
        const auto trovato = noti.constFind(membro.intero(u"cd_matr"));
        const Record *noto = trovato == noti.cend() ? nullptr : &*trovato;
        // membri() also returns people known from old history. Someone already cancelled and not
        // to be registered has no entry in noti and is passed over here.
        if (noto || membro.vero(u"DaCensire"))
            esamina(Soggetto(membro, noto, opzioni), noto, documento);
    }
    esigi(m_soggetti > 0, u"Attenzione, non ci sono anagrafiche professionisti da comunicare al RegIndE!"_s, {},
          Icona::Informazione);
    m_xml = documento.concludi();
    try {
        // A failed validation doesn't stop the construction: its message goes into m_nonValida,
        // which makes inviabile() false and opens the report. An interruption is passed on
        // instead.
        FileXml::convalida(m_xml, schema(sessione.cartelle));
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &errore) {
        m_nonValida = QString::fromUtf8(errore.what());
        for (const auto &[chi, riga] : m_storico) { // the schema doesn't tell whose name it lacks
            if (riga[u"Nome"_s].toString().isEmpty())
                m_anomalie += chi + aCapo + u"Nome mancante!"_s + aCapo + aCapo;
        }
    }
}

// Those of the communicated register, and whoever has been communicated before: he may have to be cancelled.
std::vector<Record> Comunicazione::membri() const
{
    Condizione quali{u"(cd_stato_attuale <> '' OR cd_stato_elenco <> '')"_s, {}};
    if (m_opzioni.interoAlbo)
        quali = {m_opzioni.elencoSpeciale ? sqlPresente() : u"cd_stato_attuale IN ('IS', 'SO')"_s, {}};
    // In this edition nr_albo narrows DaCensire further. The second value differs from the first
    // for one client code only.
    if (m_sessione.edizione.e({u"DORVALIS"})) {
        const int predefinito = Comunicazioni::registroPredefinito(m_sessione.db);
        quali += eAnche(
            traValori(u"nr_albo"_s, {predefinito, m_sessione.collegio.codiceCliente == u"QZA-22" ? 2 : predefinito}));
    }
    // The condition appears once, as the column DaCensire, and WHERE refers to it by that alias.
    // Repeating its text would need its values bound twice.
    return m_sessione.db.tutte(
        u"SELECT %1, %2 AS Numero, %3 AS DaCensire FROM ragioniere WHERE DaCensire OR cd_matr IN "
        "(SELECT CdMatr FROM ComunicazioniAnagrafiche) ORDER BY ds_cognome, ds_nome"_s.arg(
            Soggetto::colonne, NumeroIscrizione::espressioneTesto(m_sessione, u"C"), quali.testo),
        quali.valori);
}

// Empty when the RegIndE has nothing to learn of him.
QString Comunicazione::operazione(const Soggetto &soggetto, const QVariantMap &dati, const Record *noto) const
{
    // Someone unknown is inserted unless he has left, or is in the special list and that list
    // wasn't asked for.
    if (!noto)
        return soggetto.uscito() || (soggetto.inElenco && !m_opzioni.elencoSpeciale) ? QString() : inserimento;
    // Tested before the tax code, so whoever has left is just cancelled even if his code has
    // changed too.
    if (soggetto.uscito())
        return cancellazione;
    if (!stessoCodice(soggetto, *noto))
        return inserimento;
    return cambiato(dati, *noto) ? modifica : QString();
}

void Comunicazione::esamina(const Soggetto &soggetto, const Record *noto, Documento &documento)
{
    // Noted before the next test, so the report also names those whom senzaEstero leaves out.
    if (soggetto.allEstero && m_opzioni.interoAlbo)
        m_allEstero << soggetto.etichetta();
    // Someone who has left goes on even from abroad, since the RegIndE may still hold him and need
    // the cancellation.
    if (soggetto.allEstero && m_opzioni.senzaEstero && !soggetto.uscito())
        return;
    QVariantMap dati = soggetto.dati(m_opzioni);
    const QString richiesta = operazione(soggetto, dati, noto);
    if (richiesta.isEmpty())
        return;
    // Checked once it is known that he must be communicated; a missing status then ends the whole
    // communication, not just his entry.
    if (soggetto.status().isEmpty()) {
        throw Rifiuto(u"Attenzione, manca lo stato attuale del professionista %1 su %2!\r\n"
                      "(Sistemarlo e rifare la comunicazione al RegIndE)\r\n\r\n%3"_s.arg(
                          soggetto.nominativo(), soggetto.inElenco ? u"Elenco Speciale"_s : u"Ravi"_s, annullata),
                      {}, Icona::Avviso);
    }
    // A cancellation carries the code that was last communicated, the one he is known by there.
    // noto can't be null then, because operazione() gives cancellazione only for a known person.
    const QString codice = richiesta == cancellazione ? noto->testo(u"codicefiscale") : soggetto.codiceFiscale;
    documento.aggiungi(soggetto, richiesta, codice);
    ++m_soggetti;
    // A known person is inserted only when his code has changed. From code X to Y the XML gets
    // inserimento Y and cancellazione X and m_soggetti rises by two, but the history gets one row,
    // with Y as its code and X in CodiceFiscaleDaCancellare.
    if (noto && richiesta == inserimento) {
        const QString vecchio = noto->testo(u"codicefiscale");
        documento.aggiungi(soggetto, cancellazione, vecchio);
        ++m_soggetti;
        dati.insert(u"CodiceFiscaleDaCancellare"_s, vecchio);
        m_codiciVariati << u"%1 [%2]: %3 [<OperazioneRichiesta>cancellazione</OperazioneRichiesta>] sostituito con %4 "
                           "[<OperazioneRichiesta>inserimento</OperazioneRichiesta>]"_s.arg(
                               soggetto.nominativo(), soggetto.numero, vecchio, soggetto.codiceFiscale);
    }
    // Added after operazione() has compared dati; a new IDComunicazione among the compared columns
    // would make everybody look changed.
    dati.insert({{u"IDComunicazione"_s, m_numero},
                 {u"CdMatr"_s, soggetto.cdMatr},
                 {u"classe"_s, soggetto.classe},
                 {u"codicefiscale"_s, codice},
                 {u"OperazioneRichiesta"_s, richiesta},
                 {u"flgIscrittoELenco"_s, soggetto.inElenco},
                 {u"flgInvioInteroAlbo"_s, m_opzioni.interoAlbo},
                 {u"flgInvioElencoSpeciale"_s, m_opzioni.elencoSpeciale}});
    m_storico.emplace_back(soggetto.etichetta(), std::move(dati));
    if (!soggetto.anomalie.isEmpty())
        m_anomalie += soggetto.etichetta() + aCapo + soggetto.anomalie.join(aCapo) + aCapo + aCapo;
}

QString Comunicazione::resoconto() const
{
    QString testo;
    // m_nonValida may be empty here, when anomalies alone prevent sending; the final trimmed()
    // removes the blank line that it would leave at the top.
    if (!inviabile())
        testo = m_nonValida + aCapo + u"Sono state elaborate %1 anagrafiche!"_s.arg(m_soggetti) + aCapo + aCapo;
    if (!m_anomalie.isEmpty())
        testo += u"Attenzione, anomalie riscontrate per i seguenti professionisti:"_s + aCapo + m_anomalie;
    return (testo + elenco(u"Professionisti con residenza e/o studio all'estero"_s, m_allEstero)
            + elenco(u"Professionisti con codice fiscale variato"_s, m_codiciVariati))
        .trimmed();
}

void Comunicazione::salva(const QString &percorso) const
{
    Database &db = m_sessione.db;
    esigi(inviabile(), annullata);
    Comunicazioni::salvaERegistra(db, percorso, m_xml, [&] {
        for (const auto &[chi, riga] : m_storico) {
            try {
                db.inserisci(storico, riga);
            } catch (const ErroreDatabase &errore) {
                throw ErroreSulSoggetto(errore, chi);
            }
        }
        // The date is set by one statement after all the rows are in, so they share one moment,
        // which ultimoInvio() later reads.
        db.aggiorna(storico, {{u"DataInvio"_s, m_sessione.dialogo.adesso()}}, {u"IDComunicazione = ?"_s, {m_numero}});
    });
}
