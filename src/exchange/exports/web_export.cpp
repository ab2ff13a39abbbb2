/*
 * Exports a register in two stages: a database file whose texts are fitted to the receiver's
 * limits, then, if wanted, a workbook copied from that file. EsportaExcel therefore needs a
 * finished EsportaDati for the same path, and the workbook holds the same shortened texts.
 * Whatever had to be changed is gathered by person during the first stage and returned as readable
 * lines.
 */
#include "exchange/exports/web_export.h"

#include "exchange/exports/web_tables.h"

using namespace Scarico;

namespace Tiravel {
namespace {

using Difetti = QHash<int, QStringList>; // of each person

// The column with only such texts as the receiver takes; what had to be changed is noted.
Dato suMisura(const Campo &campo, Difetti &difetti)
{
    if (campo.dato.tipo != Tipo::Testo)
        return campo.dato;
    // campo is copied into the lambda, but difetti is only referred to and must outlive the plans.
    // The column's own ritocco runs first, so that the length is measured on the final text.
    return campo.dato.poi([campo, &difetti](int chiave, const QVariant &letto) -> QVariant {
        QVariant valore = campo.dato.ritocco ? campo.dato.ritocco(chiave, letto) : letto;
        const QString scritto = valore.toString();
        // With a limit of 30, a text of 34 characters keeps its first 30 and the person gets a
        // note. A text of exactly 30 passes unchanged.
        if (scritto.size() > campo.lunghezza) {
            difetti[chiave] << u"%1 troncato a %2 caratteri"_s.arg(campo.dato.nome).arg(campo.lunghezza);
            return scritto.left(campo.lunghezza);
        }
        // NULL passes even where empty text is not admitted. There, an empty text is noted and
        // becomes NULL.
        if (campo.vuoto == Campo::Ammesso || valore.isNull() || !scritto.isEmpty())
            return valore;
        difetti[chiave] << u"%1 vuoto"_s.arg(campo.dato.nome);
        return {};
    });
}

std::optional<Esito> scrivi(Database &db, const Contenuto &file, const QString &percorso, const Progresso &progresso)
{
    // Both lists grow together, so index i means the same person in each.
    QList<int> chiavi;
    QStringList nomi;
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, ds_cognome, ds_nome FROM %1 WHERE cd_matr >= 0 AND %2 "
                  "ORDER BY ds_cognome, ds_nome, dt_nascita, cd_matr"_s.arg(file.persona.da, file.iscritti))) {
        chiavi << riga.intero(0);
        nomi << riga.testo(1) + u' ' + riga.testo(2);
    }
    // Filled only while eseguiInsieme runs, so the result can be put together only after it.
    Difetti difetti;
    QList<Piano> piani;
    for (const Tabella &tabella : file.tabelle) {
        piani << Piano{tabella.nome, chiavi, file.persona, {}};
        for (const Campo &campo : tabella.campi)
            piani.last().dati << suMisura(campo, difetti);
    }
    if (!eseguiInsieme(db, piani, {percorso}, progresso))
        return {};

    Esito esito{int(chiavi.size()), {}};
    // Going through chiavi keeps the order by name, which a QHash does not have. Notes from
    // several tables come together in one line for the person.
    for (qsizetype i = 0; i < chiavi.size(); ++i) {
        if (difetti.contains(chiavi[i]))
            esito.incomplete << nomi[i] + u": "_s + difetti[chiavi[i]].join(u", "_s);
    }
    return esito;
}

// The exported table serves as the source, with its rowid as the key, so the rows keep the order
// of the file. Each column is read by its bare name, since its text was already fitted when the
// file was written.
Piano copiaDi(Database &esportato, const Tabella &tabella)
{
    Piano piano{tabella.foglio, {}, {identificatore(tabella.nome), u"rowid"_s}, {}};
    for (const Riga &riga : esportato.righe(u"SELECT rowid FROM %1 ORDER BY rowid"_s.arg(piano.persona.da)))
        piano.chiavi << riga.intero(0);
    for (const Campo &campo : tabella.campi)
        piano.dati << Dato{campo.dato.nome, campo.dato.tipo, identificatore(campo.dato.nome)};
    return piano;
}

} // namespace

// Replaces the last three characters, so the path must end in an extension of that length:
// "albo.mdb" becomes "albo.xls".
QString percorsoExcel(const QString &percorso)
{
    return percorso.chopped(3) + u"xls"_s;
}

void controlla(const Sessione &sessione, Registro registro, const QString &percorso, bool ancheExcel)
{
    // The database names its tables by nome and the workbook its sheets by foglio, so each check
    // gets its own list.
    QStringList tabelle;
    QStringList fogli;
    for (const Tabella &tabella : contenuto(sessione, registro).tabelle) {
        tabelle << tabella.nome;
        fogli << tabella.foglio;
    }
    const QString &titolo = sessione.edizione.professionisti;
    Scarico::controlla(sessione, {percorso}, tabelle, titolo,
                       {u"Il nome del file non è un Database Access!"_s,
                        u"Il database potrebbe essere aperto da un altro programma!"_s});
    if (ancheExcel)
        Scarico::controlla(sessione, {percorsoExcel(percorso), TipoFile::Excel}, fogli, titolo);
}

std::optional<Esito> EsportaDati(const Sessione &sessione, Registro registro, const QString &percorso,
                                 const Progresso &progresso)
{
    const Contenuto file = contenuto(sessione, registro);
    try {
        return scrivi(sessione.db, file, percorso, progresso);
    } catch (const ErroreDatabase &errore) {
        throw erroreIn(file.procedura, errore);
    }
}

bool EsportaExcel(const Sessione &sessione, Registro registro, const QString &percorso, const Progresso &progresso)
{
    const Contenuto file = contenuto(sessione, registro);
    try {
        // Opened for reading only, so making the workbook cannot alter the file it is copied from.
        Database esportato(percorso, Database::SolaLettura);
        QList<Piano> piani;
        for (const Tabella &tabella : file.tabelle)
            piani << copiaDi(esportato, tabella);
        return eseguiInsieme(esportato, piani, {percorsoExcel(percorso), TipoFile::Excel}, progresso).has_value();
    } catch (const ErroreDatabase &errore) {
        throw erroreIn(file.procedura, errore);
    }
}

} // namespace Tiravel
