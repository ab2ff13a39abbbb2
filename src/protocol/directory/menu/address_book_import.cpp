#include "protocol/directory/menu/address_book_import.h"

#include "core/secrets.h"
#include "core/setting_names.h"
#include "platform/values/long_work.h"

namespace {

const QString tabella = u"prot_corrispondenti"_s;
const QString esterna = u"CliFor"_s; // of the accounting database

// The driver's own words may quote the connection text, so nobody gets to see them.
std::unique_ptr<Database> collega(const Sessione &sessione)
{
    const QString memorizzata = sessione.impostazioni(Impostazioni::QuastrelWinTopConn);
    esigi(!memorizzata.isEmpty(), u"Manca la stringa di connessione al database QuastrelWinTop!"_s);
    const QString connessione = Segreti::rivela(sessione.cartelle, memorizzata);
    if (!Segreti::protetto(memorizzata))
        sessione.impostazioni.imposta(Impostazioni::QuastrelWinTopConn,
                                      Segreti::proteggi(sessione.cartelle, connessione));
    try {
        return Database::odbc(connessione);
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &) {
        throw Rifiuto(u"Si è verificato un errore sulla connessione al database QuastrelWinTop!"_s);
    }
}

QVariantMap comeCorrispondente(const Schema &schema, const Record &voce)
{
    static const QMap<QString, QString> origini{{u"denominazione"_s, u"RagSoc"_s},
                                                {u"attenzione"_s, u"Contatto"_s},
                                                {u"indirizzo"_s, u"indirizzo"_s},
                                                {u"cap"_s, u"cap"_s},
                                                {u"citta"_s, u"Localita"_s},
                                                {u"provincia"_s, u"provincia"_s},
                                                {u"nazione"_s, u"nazione"_s},
                                                {u"e-mail"_s, u"email"_s},
                                                {u"pec"_s, u"pec"_s},
                                                {u"cd_fiscale"_s, u"codfisc"_s}};
    QVariantMap valori{{u"id"_s, voce.intero(u"codice")}};
    for (const auto &[colonna, origine] : origini.asKeyValueRange()) {
        const int dimensione = schema.colonna(tabella, colonna)->dimensione;
        const QString testo = voce.testo(origine);
        valori[colonna] = testoONull(dimensione > 0 ? testo.left(dimensione) : testo);
    }
    if (valori[u"denominazione"_s].isNull())
        valori[u"denominazione"_s] = u""_s;
    return valori;
}

} // namespace

QString Corrispondenti::ImportaQuastrelWinTop(const Sessione &sessione)
{
    esigi(sessione.collegio.codiceCliente == u"VEK", u"Attenzione, procedura non attivata!"_s);
    const std::vector<Record> rubrica = collega(sessione)->tutte(u"SELECT * FROM %1 ORDER BY RagSoc"_s.arg(esterna));

    Database &db = sessione.db;
    Transazione transazione(db);
    int inserite = 0;
    for (const Record &voce : rubrica) {
        const QVariantMap valori = comeCorrispondente(sessione.schema, voce);
        if (db.aggiorna(tabella, valori, {u"id = ?"_s, {valori[u"id"_s]}}) > 0)
            continue;
        db.inserisci(tabella, valori);
        ++inserite;
    }
    const int totale = db.valore(u"SELECT COUNT(*) FROM prot_corrispondenti"_s).toInt();
    transazione.conferma();
    return u"Sono state importate dalla Rubrica Vek alla tabella 'corrispondenti' %1 anagrafiche, inserite %2, "
           "modificate %3.\nLe anagrafiche sulla tabella 'corrispondenti' del Protocollo sono:  %4!"_s
               .arg(rubrica.size())
               .arg(inserite)
               .arg(int(rubrica.size()) - inserite)
               .arg(totale);
}
