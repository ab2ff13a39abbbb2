/*
 * Reads, saves, checks and exports records whose table and key column depend on a class code, so
 * one set of functions serves several registers. A caller reads with leggi and hands the same
 * optional record back to scrivi, where its presence decides between changing a row and adding
 * one. The name check looks at the values about to be written against the rows already stored, so
 * it belongs before scrivi.
 */
#include "registers/other/records.h"

#include "platform/database/row_update.h"
#include "platform/sheets/sheet_writer.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/web_flag.h"

std::optional<Record> AltriRegistri::leggi(Database &db, QStringView classe, int chiave)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    return db.primaRiga(u"SELECT * FROM %1 WHERE %2 = ?"_s.arg(tabella.nome, tabella.chiave), chiave);
}

int AltriRegistri::scrivi(Database &db, QStringView classe, std::optional<Record> &letto, QVariantMap valori)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    Transazione transazione(db);
    // A new key is drawn inside the transaction, so that it and the row using it are confirmed
    // together.
    const int chiave = letto ? letto->intero(tabella.chiave) : ChiavePersona::nuova(db, classe);
    if (letto) {
        aggiornaLetta(db, tabella.nome, *letto, valori, {tabella.chiave + u" = ?"_s, {chiave}});
        FlagWeb::impostaChiLoNomina(db, classe, chiave, valori);
    } else {
        valori[tabella.chiave] = chiave;
        db.inserisci(tabella.nome, valori);
    }
    transazione.conferma();
    return chiave;
}

void AltriRegistri::esigiNomeNuovo(Database &db, QStringView classe, const std::optional<Record> &letto,
                                   const QVariantMap &valori, const QString &rifiuto)
{
    const QString nome = valori.value(u"ds_descrizione"_s).toString(); // empty where it hasn't changed
    const TabellaPersona tabella = tabellaPersona(classe);
    // A record that was read is left out by its key, otherwise it would collide with its own name;
    // a new one has no key yet and passes 0.
    esigi(nome.isEmpty()
              || !db.esiste(u"SELECT 1 FROM %1 WHERE ds_descrizione LIKE ? ESCAPE '\\' AND %2 <> ?"_s.arg(
                                tabella.nome, tabella.chiave),
                            testoPerLike(nome), letto ? letto->intero(tabella.chiave) : 0),
          rifiuto, u"ds_descrizione"_s);
}

QVariant AltriRegistri::dopo(const std::optional<Record> &letto, const QVariantMap &valori, const QString &colonna)
{
    // A column present in valori wins even when its new value is null; the record read counts only
    // for columns that are absent.
    return valori.value(colonna, letto ? letto->valore(colonna) : QVariant());
}

void AltriRegistri::esporta(Database &db, const Condizione &righe, const QString &percorso, const QString &foglio,
                            const QHash<QString, Formato> &formati)
{
    ScrittoreFogli fogli(percorso);
    { // the register is free again before the file is converted
        Righe lette = db.righe(righe.testo, righe.valori);
        bool altra = lette.avanti();
        std::vector<ColonnaFoglio> colonne;
        for (const QString &nome : lette.colonne().nomi())
            colonne.push_back({nome, formati.value(nome, Formato::Testo)});
        fogli.foglio(foglio, colonne);
        // The first row is already fetched, so the loop tests before it advances; without rows the
        // sheet still gets its columns.
        for (; altra; altra = lette.avanti())
            fogli.riga(Record(lette.riga()).valori());
    }
    fogli.concludi();
}
