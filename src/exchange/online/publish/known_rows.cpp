/*
 * Keeps in SorvaneInviate one JSON copy per row of what the service holds of a member. Rows with
 * IdAggiornamento 0 are the present state; under another number they show the state before that
 * change. annotaInLinea replaces the present state, passaAllaVariazione moves it to a change and
 * notes the fetched rows instead, and NoteInLinea reads one such set back by table.
 */
#include "exchange/online/publish/known_rows.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace Sorvane {

namespace {

// Of the columns that the table has, those that aren't empty, in lower case.
Valori daTenere(const TabellaSchema &tabella, const Valori &riga)
{
    QSet<QString> colonne;
    for (const ColonnaSchema &colonna : tabella.colonne)
        colonne << colonna.nome.toLower();
    Valori tenute;
    for (const auto &[colonna, valore] : riga.asKeyValueRange()) {
        // Null, an empty text and a zero are left out alike, so to a reader a missing key can
        // stand for each of them.
        if (!valore.toString().isEmpty() && valore != QVariant(0) && colonne.contains(colonna.toLower()))
            tenute.insert(colonna.toLower(), valore);
    }
    return tenute;
}

} // namespace

void annotaInLinea(const Sessione &sessione, int cdMatr, const RigheInLinea &righe)
{
    sessione.db.esegui(u"DELETE FROM SorvaneInviate WHERE cd_matr = ? AND IdAggiornamento = 0"_s, cdMatr);
    std::vector<Valori> note;
    for (const auto &[tabella, sue] : righe) {
        for (const Valori &riga : sue) {
            const Valori valori = daTenere(*sessione.schema.tabella(tabella), riga);
            // In lower case, as daTenere has made the keys.
            const QVariant numero = valori.value(u"progressivoindirizzoalbo"_s);
            note.push_back({{u"Tabella"_s, tabella},
                            {u"NumeroInLinea"_s, numero},
                            {u"Numero"_s, numero},
                            {u"Valori"_s,
                             QString::fromUtf8(
                                 QJsonDocument(QJsonObject::fromVariantMap(valori)).toJson(QJsonDocument::Compact))}});
        }
    }
    inserisciTutte(sessione.db, u"SorvaneInviate"_s, note, {{u"cd_matr"_s, cdMatr}});
}

void passaAllaVariazione(const Sessione &sessione, int cdMatr, int IdAggiornamento, const RigheInLinea &scaricate)
{
    Database &db = sessione.db;
    // Has to come first: annotaInLinea deletes what still has 0, and the state before the change
    // would be lost.
    db.esegui(u"UPDATE SorvaneInviate SET IdAggiornamento = ? WHERE cd_matr = ? AND IdAggiornamento = 0"_s,
              IdAggiornamento, cdMatr);
    annotaInLinea(sessione, cdMatr, scaricate);
    // If online number 2 was noted as 5 in the register, the fetched row with 2 gets 5 as well.
    // Rows without an online number stay as they are, since Null equals nothing.
    db.esegui(u"UPDATE SorvaneInviate SET Numero = prima.Numero FROM SorvaneInviate prima WHERE prima.cd_matr = ?1 "
              "AND prima.IdAggiornamento = ?2 AND prima.NumeroInLinea = SorvaneInviate.NumeroInLinea "
              "AND SorvaneInviate.cd_matr = ?1 AND SorvaneInviate.IdAggiornamento = 0"_s,
              cdMatr, IdAggiornamento);
    // The staged addresses are renumbered by the same pairs; one that the earlier notes don't know
    // keeps the number it came with.
    db.esegui(u"UPDATE SorvaneIndirizzo SET PROGRESSIVOINDIRIZZOALBO = Numero FROM SorvaneInviate prima "
              "WHERE prima.cd_matr = ?1 AND prima.IdAggiornamento = ?2 AND NumeroInLinea = PROGRESSIVOINDIRIZZOALBO "
              "AND SorvaneIndirizzo.IdAggiornamento = ?2"_s,
              cdMatr, IdAggiornamento);
}

NoteInLinea::NoteInLinea(Database &db, int cdMatr, int IdAggiornamento)
{
    for (const Riga &riga : db.righe(u"SELECT Tabella, Valori, Numero FROM SorvaneInviate "
                                     "WHERE cd_matr = ? AND IdAggiornamento = ?"_s,
                                     cdMatr, IdAggiornamento)) {
        // JSON has no type for dates, so they come back as text.
        Valori valori = QJsonDocument::fromJson(riga.testo(1).toUtf8()).object().toVariantMap();
        valori.insert(u"numero"_s, riga.valore(2));
        m_righe[riga.testo(0)].push_back(valori);
    }
}

} // namespace Sorvane
