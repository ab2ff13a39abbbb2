/*
 * Finds past sendings in the PostaFax table and lays out one of them as a Word document.
 * spedizioni() builds the query of the list; a record from that list goes to documentoDi(), which
 * reads the matching rows again and turns them into an e-mail and a fax section. A mail row holds
 * all its recipients in lists closed by "?", while faxes have a row for each recipient.
 */
#include "mail/sending/older/mailings.h"

#include "core/setting_names.h"

namespace Spedizione::PostaFax {
namespace {

// What follows the last "?" is no entry.
QStringList vociDi(const QString &lista)
{
    // "a?b?" splits into "a", "b" and an empty piece, which is dropped. An empty list still splits
    // into one piece, so removeLast() has something to remove and the result is empty.
    QStringList voci = lista.split(u'?');
    voci.removeLast();
    return voci;
}

QString OscuraMail(const QString &indirizzo)
{
    // Keeps what stands before the first "@" and replaces the domain. An entry without "@" becomes
    // empty, so it is not printed as it is.
    return indirizzo.contains(u'@') ? indirizzo.section(u'@', 0, 0) + u"@xxxxxxxxx.xx"_s : QString();
}

std::vector<Record> righeDi(Database &db, const Record &spedizione, const QString &tipo)
{
    // These four columns together tell one sending from another. They are compared with IS because
    // "=" finds no row where a value is NULL; Tipo uses "=", so a NULL type matches nothing.
    return db.tutte(uR"(SELECT * FROM PostaFax WHERE "Data Emissione" IS ? AND "Ora Emissione" IS ? AND npc IS ? )"
                    "AND Oggetto IS ? AND Tipo = ? ORDER BY ID"_s,
                    spedizione.valore(u"Data Emissione"), spedizione.valore(u"Ora Emissione"),
                    spedizione.valore(u"npc"), spedizione.valore(u"Oggetto"), tipo);
}

struct Sezione
{
    QString canale; // "e-mail", "fax"
    QString titoloIndirizzi;
    QString testo;
    QString files;
    QList<QStringList> destinatari = {};
};

void aggiungi(Word::Documento &documento, const Sezione &sezione)
{
    Word::Tabella messaggio{{110, 60}};
    messaggio.aggiungi({u"Messaggio "_s + sezione.canale, u"Files"_s});
    // Removing the carriage returns leaves a single "\n" for each Windows line end.
    messaggio.aggiungi({QString(sezione.testo).remove(u'\r'), vociDi(sezione.files).join(u'\n')});
    Word::Tabella destinatari{{85, 85}};
    destinatari.aggiungi({u"Destinatario"_s, sezione.titoloIndirizzi});
    for (const QStringList &destinatario : sezione.destinatari)
        destinatari.aggiungi(destinatario);
    destinatari.aggiungi({u"Totale "_s + sezione.canale, QString::number(sezione.destinatari.size())}, Qt::AlignRight);
    // The empty paragraph between the tables keeps Word from joining them into one.
    documento.testo.insert(documento.testo.end(), {messaggio, Word::Paragrafo{}, destinatari, Word::Paragrafo{}});
}

Sezione sezioneEmail(const Sessione &sessione, const Record &riga)
{
    Sezione sezione{u"e-mail"_s, u"Indirizzo e-mail"_s, riga.testo(u"Messaggio"), riga.testo(u"Files")};
    const bool oscura = sessione.impostazioni(Impostazioni::StampaMailFaxOscuraEmail);
    const QStringList nomi = vociDi(riga.testo(u"nominativiemail"));
    const QStringList indirizzi = vociDi(riga.testo(u"internetfax"));
    // Whoever has two addresses has one name: then nobody can tell which belongs to which.
    const bool appaiati = nomi.size() == indirizzi.size();
    for (qsizetype i = 0; i < indirizzi.size(); ++i)
        sezione.destinatari << QStringList{appaiati ? nomi[i] : QString(),
                                           oscura ? OscuraMail(indirizzi[i]) : indirizzi[i]};
    // Needs at least one row to write into; each row was made with two cells, so the inner first()
    // exists.
    if (!appaiati && !sezione.destinatari.isEmpty())
        sezione.destinatari.first().first() = nomi.join(u", ");
    return sezione;
}

Sezione sezioneFax(const std::vector<Record> &righe)
{
    // Cover text and files are taken from the first row for the whole sending, so righe must not
    // be empty; documentoDi() checks that.
    Sezione sezione{u"fax"_s, u"Numero fax"_s, righe.front().testo(u"Testo Copertina"), righe.front().testo(u"Files")};
    for (const Record &riga : righe)
        sezione.destinatari << QStringList{riga.testo(u"destinatario"), riga.testo(u"internetfax")};
    return sezione;
}

} // namespace

Condizione spedizioni(const Ricerca &ricerca)
{
    // DISTINCT folds the rows of a fax sending, one for each recipient, into one line if the
    // selected columns agree. WHERE 1 holds for each row, so the filters below can be joined in
    // the same way, and with none of them the whole table is listed.
    Condizione sql{uR"(SELECT DISTINCT cd_utente, Oggetto, "Data Emissione", "Ora Emissione", Inviata, )"
                   "'Dettaglio' AS Visualizza, npc, Tipo FROM PostaFax WHERE 1"_s};
    if (!ricerca.oggetto.isEmpty())
        sql += eAnche(contiene(u"Oggetto"_s, ricerca.oggetto));
    if (!ricerca.messaggio.isEmpty())
        sql += eAnche(contiene(u"Messaggio"_s, ricerca.messaggio));
    // One valid date is enough to filter by.
    if (ricerca.dal.isValid() || ricerca.al.isValid())
        sql += eAnche(traDate(identificatore(u"Data Emissione"_s), ricerca.dal, ricerca.al));
    if (!ricerca.utente.isEmpty())
        sql += eAnche({u"cd_utente = ?"_s, {ricerca.utente}});
    return sql + Condizione{uR"( ORDER BY "Data Emissione" DESC, "Ora Emissione" DESC)"_s};
}

Word::Documento documentoDi(const Sessione &sessione, const Record &spedizione)
{
    // The two tabs match the two tab stops set for this paragraph below. The time is cut to five
    // characters: "14:30:00" becomes "14:30".
    const QString quando = u"Data sped.: %1\tOra sped.: %2\tUtente: %3"_s.arg(
        spedizione.data(u"Data Emissione").toString(u"dd/MM/yy"_s), spedizione.testo(u"Ora Emissione").left(5),
        spedizione.testo(u"cd_utente"));
    Word::Documento documento{
        .testata = {Word::Paragrafo{{{.testo = u"Elenco spedizione e-mail e fax"_s, .grassetto = true, .corpo = 14}}},
                    Word::Paragrafo{.brani = {{quando}}, .tabulazioni = {{50}, {100}}},
                    Word::Paragrafo{.brani = {{u"Oggetto: "_s + spedizione.testo(u"Oggetto")}}, .dopo = 4}},
        .piede = {Word::Paragrafo{{Word::numeroPagina}, Qt::AlignRight}},
        .corpo = 10};
    if (const auto righe = righeDi(sessione.db, spedizione, spedizione.testo(u"Tipo")); !righe.empty())
        aggiungi(documento, sezioneEmail(sessione, righe.front()));
    // Faxes of the same sending are looked up by their own type, whatever type the chosen record
    // has, so one document can show both channels.
    if (const auto fax = righeDi(sessione.db, spedizione, u"F"_s); !fax.empty())
        aggiungi(documento, sezioneFax(fax));
    return documento;
}

} // namespace Spedizione::PostaFax
