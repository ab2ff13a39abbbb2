/*
 * Turns a sheet of dues into checked lines and later stores the good ones as dues of members. The
 * heading row fixes where each column is; after that every line collects its own error texts, so
 * one bad line doesn't stop the reading. Counting repetitions and writing both pass over the lines
 * with errors. Writing counts the repetitions again inside its transaction, so a caller has to
 * count them first and hand on the number that the user has accepted.
 */
#include "fees/generation/import/dues_import.h"

#include "fees/common/tying.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "registers/common/people/member.h"
#include "registers/common/people/tax_code.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

// The order is that of intestazioni, and the values are indexes into Posizioni. A new column has
// to take the same place in both lists, ahead of Voci, which gives the size.
enum Voce { Fiscale, CognomeNome, Anno, Importo, ImportoCN, DataScadenza, Causale, Voci };
using Posizioni = std::array<int, Voci>; // -1: the file has no such column

const QStringList intestazioni{u"CodiceFiscale"_s, u"CognomeNome"_s,  u"Anno"_s,   u"Importo"_s,
                               u"ImportoCN"_s,     u"DataScadenza"_s, u"Causale"_s};

Foglio carica(const QString &percorso)
try {
    return Foglio::leggi(percorso);
} catch (const Interrotto &) {
    // Stands ahead of the handler for Errore, so that an interruption leaves as it is and isn't
    // reported as a loading error.
    throw;
} catch (const Errore &errore) {
    throw Rifiuto(u"Attenzione: errore durante il caricamento del file.\n"_s + QString::fromUtf8(errore.what()));
}

// Gives the place of each known column in the file. An unknown heading is passed over only if the
// user agrees; when a heading occurs twice, the later place counts.
Posizioni riconosci(Dialogo &dialogo, const QStringList &colonne, const QString &percorso)
{
    Posizioni posizioni;
    posizioni.fill(-1);
    for (int i = 0; i < colonne.size(); ++i) {
        // Blanks and case don't matter: "Data Scadenza" and "datascadenza" both match
        // DataScadenza.
        const QString nome = QString(colonne[i]).remove(u' ');
        const auto nota = std::ranges::find_if(
            intestazioni, [&](const QString &voce) { return voce.compare(nome, Qt::CaseInsensitive) == 0; });
        if (nota != intestazioni.end())
            posizioni[size_t(nota - intestazioni.begin())] = i;
        else if (!dialogo.conferma(u"Campo [%1] non riconosciuto; continuo?"_s.arg(colonne[i]), {}, Icona::Avviso))
            throw Rifiuto(u"Campo [%1] non riconosciuto!"_s.arg(colonne[i]));
    }
    // Missing columns are gathered first, so that one message names them together. CognomeNome and
    // ImportoCN aren't tested and may stay at -1.
    QString mancanti;
    for (const Voce voce : {Fiscale, Anno, Importo, DataScadenza, Causale}) {
        if (posizioni[voce] < 0)
            mancanti += u"\nManca il campo "_s + intestazioni[voce];
    }
    esigi(mancanti.isEmpty(),
          u"Attenzione, [%1] il tracciato del file non corrisponde al formato richiesto!"_s.arg(percorso) + mancanti);
    return posizioni;
}

// Members by tax code, each as of his latest registration; 0 for one who is neither registered nor suspended.
QHash<QString, int> iscrittiPerCodice(Database &db)
{
    // A later row replaces an earlier one with the same code, so the sort by date leaves the
    // latest registration. On equal dates the second sort key puts 0 before a member's key, and
    // the key is what stays.
    QHash<QString, int> chiavi;
    for (const Riga &riga :
         db.righe(u"SELECT UPPER(cd_fiscale), IIF(%1, cd_matr, 0) FROM ragioniere ORDER BY dt_iscrizione, 2"_s.arg(
             sqlPresente())))
        chiavi.insert(riga.testo(0), riga.intero(1));
    return chiavi;
}

// Gives the first fault found, or an empty text for a code that belongs to a present member.
QString erroreCodice(const QString &codice, const QHash<QString, int> &iscritti)
{
    if (codice.size() != 16)
        return u"Codice fiscale non valido!"_s;
    if (!CodiceFiscale::valido(codice))
        return u"Codice fiscale errato!"_s;
    // Has to come before the last test: a const QHash gives 0 for a missing key, so an unknown
    // code would be reported as that of a member who is no longer registered.
    if (!iscritti.contains(codice))
        return u"Codice fiscale non trovato sull'Ravi!"_s;
    return iscritti[codice] == 0 ? u"Il professionista non risulta attualmente iscritto all'Ravi!"_s : QString();
}

// Reads just the leading digits: "2024/1" gives 2024. Text that begins otherwise gives 0, and so
// does a number too large for int; leggiRiga then rejects the year.
int numeroIniziale(const QString &testo)
{
    const auto fine = std::ranges::find_if_not(testo, [](QChar c) { return c.isDigit(); });
    return QStringView(testo.begin(), fine).toInt();
}

// Notes every fault of the line in errori, so that the user sees them together. cdMatr stays 0
// unless the code is accepted.
Contributo leggiRiga(const Foglio &foglio, size_t riga, const Posizioni &posizioni, const QHash<QString, int> &iscritti)
{
    const auto testo = [&](Voce voce) { return foglio.testo(riga, posizioni[voce]); };
    const QString codice = testo(Fiscale).toUpper();
    // The text is tried first; if it is no date, the sheet's own reading of the cell as a date is
    // taken.
    const QDate scadenza = dataDaTesto(testo(DataScadenza));
    Contributo contributo{.codiceFiscale = codice.trimmed().left(16),
                          .nome = testo(CognomeNome).trimmed().left(100),
                          .anno = numeroIniziale(testo(Anno).trimmed()),
                          .scadenza = scadenza.isValid() ? scadenza : foglio.data(riga, posizioni[DataScadenza]),
                          .causale = testo(Causale).trimmed().left(100),
                          .importo = foglio.euro(riga, posizioni[Importo]).value_or(Euro())};
    // Without the column nazionale stays empty; with it, a cell that gives no amount counts as
    // zero.
    if (posizioni[ImportoCN] >= 0)
        contributo.nazionale = foglio.euro(riga, posizioni[ImportoCN]).value_or(Euro());
    if (const QString errore = erroreCodice(codice, iscritti); errore.isEmpty())
        contributo.cdMatr = iscritti[codice];
    else
        contributo.errori << errore;
    if (!contributo.scadenza.isValid())
        contributo.errori << u"Data scadenza non valida!"_s;
    if (contributo.anno < 1900 || contributo.anno > 9999)
        contributo.errori << u"Anno non valido!"_s;
    // The total has to be above zero, while nazionale may be zero but not negative: 100 with 0
    // passes, 0 with 0 doesn't.
    if (contributo.importo <= Euro() || contributo.nazionale.value_or(Euro()) < Euro())
        contributo.errori << u"Importo non valido!"_s;
    return contributo;
}

// A view that filters while it is walked and copies nothing, so the vector must outlive it.
auto senzaErrori(const std::vector<Contributo> &contributi)
{
    return contributi | std::views::filter([](const Contributo &contributo) { return contributo.errori.isEmpty(); });
}

} // namespace

std::vector<Contributo> LeggiFileContributi(const Sessione &sessione, const QString &percorso)
{
    const Foglio foglio = carica(percorso);
    // Comes before the test for rows, so a file of another kind is refused for its columns even if
    // it has no rows.
    const Posizioni posizioni = riconosci(sessione.dialogo, foglio.colonne, percorso);
    esigi(!foglio.righe.empty(), u"Attenzione, [%1] non esistono righe da elaborare!"_s.arg(percorso));
    const QHash<QString, int> iscritti = iscrittiPerCodice(sessione.db);
    std::vector<Contributo> contributi;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga)
        contributi.push_back(leggiRiga(foglio, riga, posizioni, iscritti));
    return contributi;
}

int contaDoppi(Database &db, const std::vector<Contributo> &contributi)
{
    // The stored dues are fetched once for each distinct date, not once for each line.
    std::set<QDate> scadenze;
    for (const Contributo &contributo : senzaErrori(contributi))
        scadenze.insert(contributo.scadenza);
    // Stored dues and lines already seen share one set, and a line that can't be added is a
    // repetition. Two equal lines count 2 if the due is already stored, otherwise 1.
    std::set<std::tuple<int, int, QDate, Euro>> visti;
    for (const QDate scadenza : scadenze) {
        // The plus sign keeps SQLite from using an index on cd_tip_collegio, which leaves the
        // search to the date.
        for (const Riga &riga : db.righe(u"SELECT cd_matr, cd_ann_comp, ip_quotaEuro FROM quote_dovute "
                                         "WHERE dt_scadenza = ? AND +cd_tip_collegio = 'C'"_s,
                                         scadenza))
            visti.emplace(riga.intero(0), riga.intero(1), scadenza, riga.euro(2));
    }
    int doppi = 0;
    for (const Contributo &contributo : senzaErrori(contributi))
        doppi += !visti.emplace(contributo.cdMatr, contributo.anno, contributo.scadenza, contributo.importo).second;
    return doppi;
}

int GeneraContributi(const Sessione &sessione, const std::vector<Contributo> &contributi, const QString &tipoPagamento,
                     const QString &tipoVersamento, int doppiAccettati)
{
    const QDate oggi = sessione.dialogo.oggi();
    LavoroLungo lavoro(u"Generazione dei contributi"_s, int(contributi.size()));
    Transazione transazione(sessione.db);
    // Counted again inside the transaction, against what is stored by now. If the number has
    // grown, the exception leaves before the confirmation.
    esigi(contaDoppi(sessione.db, contributi) <= doppiAccettati,
          u"Nel frattempo un altro utente ha inserito alcune di queste quote.\nGenerazione annullata!"_s);
    QVariantList addebitati;
    std::map<int, QVariantList> perAnno;
    for (const Contributo &contributo : senzaErrori(contributi)) {
        lavoro.vaiA(int(addebitati.size()));
        inserisci(sessione.db, Dovuta{.cdMatr = contributo.cdMatr,
                                      .anno = contributo.anno,
                                      .importo = contributo.importo,
                                      .quotaNazionale = contributo.nazionale,
                                      .scadenza = contributo.scadenza,
                                      .creazione = oggi,
                                      .tipoPagamento = tipoPagamento,
                                      .tipoVersamento = tipoVersamento,
                                      .causale = contributo.causale.trimmed()});
        // A member is entered once for each of his lines, so the size is the number of dues
        // written, not of members.
        addebitati << contributo.cdMatr;
        perAnno[contributo.anno] << contributo.cdMatr;
    }
    // Tying takes one year at a time, hence the grouping, and it runs once the dues of all years
    // are inserted.
    for (const auto &[anno, chiavi] : perAnno)
        abbinaVersamenti(sessione.db, u"C", anno, chiavi);
    FlagWeb::impostaTutti(sessione, u"C", addebitati);
    // Last of all, so that a failure in tying or in the web flags leaves the dues unconfirmed too.
    transazione.conferma();
    return int(addebitati.size());
}

} // namespace Quote
