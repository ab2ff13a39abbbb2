/*
 * Saves which columns of a grid are shown, and where, as one text per named layout, and applies
 * such a text to the fields again. Only shown columns are written, so a key's absence from the
 * text is what hides a column.
 */
#include "registers/lists/filter_layouts.h"

#include "platform/database/database.h"

namespace {

// A line for each shown column: its key, this character, its position.
constexpr QChar separatore(1);

} // namespace

void LayoutGriglia::applica(Database &db, int idLayout, claCampi &campi)
{
    QHash<QString, int> posizioni;
    const QString testo = db.valore(u"SELECT Campi FROM Layout WHERE IdLayout = ?"_s, idLayout).toString();
    // Each line ends with a line break, so the empty piece after the last one is skipped.
    for (const QString &riga : testo.split(u"\r\n"_s, Qt::SkipEmptyParts))
        posizioni.insert(riga.section(separatore, 0, 0), riga.section(separatore, 1).toInt());
    for (claCampo &campo : campi) {
        campo.flDisplay = posizioni.contains(campo.Key);
        // A hidden column keeps the position it had.
        campo.VisiblePosition = posizioni.value(campo.Key, campo.VisiblePosition);
    }
}

int LayoutGriglia::trova(Database &db, const QString &griglia, const QString &nome)
{
    return db.valore(u"SELECT IdLayout FROM Layout WHERE Oggetto = ? AND Layout = ?"_s, griglia, nome).toInt();
}

int LayoutGriglia::salva(Database &db, const QString &griglia, const QString &nome, const claCampi &campi)
{
    QString testo;
    for (const claCampo &campo : campi) {
        if (campo.flDisplay)
            testo += campo.Key + separatore + QString::number(campo.VisiblePosition) + u"\r\n"_s;
    }
    Transazione transazione(db);
    // Looked up inside the transaction, together with the write that depends on it. An existing
    // layout is updated in place and so keeps its IdLayout.
    int chiave = trova(db, griglia, nome);
    if (chiave != 0) {
        db.esegui(u"UPDATE Layout SET Layout = ?, Campi = ? WHERE IdLayout = ?"_s, nome, testo, chiave);
    } else {
        db.esegui(u"INSERT INTO Layout (Layout, Oggetto, Campi) VALUES (?, ?, ?)"_s, nome, griglia, testo);
        chiave = int(db.ultimaChiave());
    }
    transazione.conferma();
    return chiave;
}

void LayoutGriglia::elimina(Database &db, int idLayout)
{
    db.esegui(u"DELETE FROM Layout WHERE IdLayout = ?"_s, idLayout);
}
