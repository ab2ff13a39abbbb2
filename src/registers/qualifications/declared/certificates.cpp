/*
 * Keeps the certificates of attendance of the members, in the table that Corsi names for the
 * edition. tabella() describes a member's rows and the web flag to be set with them, and
 * aggiungi() and modifica() both write through it. The type of a certificate lives in
 * attestati_frequenza; it filters the list and decides whether a member may hold the same
 * certificate twice.
 */
#include "registers/qualifications/declared/certificates.h"

#include "registers/common/codes/courses.h"
#include "registers/common/people/web_flag.h"

bool Attestati::conTipi(const Edizione &edizione)
{
    return Corsi::voci(edizione).size() > 1;
}

ColonnaGriglia Attestati::colonnaTipo(const Edizione &edizione)
{
    ColonnaGriglia colonna{
        .chiave = u"tip_attfreq"_s, .titolo = u"Tipo corso"_s, .larghezza = 24, .nascosta = !conTipi(edizione)};
    // Lets the grid show the name of a type in place of its code.
    for (const VoceLista &voce : Corsi::voci(edizione))
        colonna.valori.insert(voce.codice.toString(), voce.testo);
    return colonna;
}

int Attestati::tipoDi(Database &db, const QString &attestato)
{
    // A certificate that is not found gives 0, the same as one of type 0.
    return db.valore(u"SELECT tip_attfreq FROM attestati_frequenza WHERE attfreq = ?"_s, attestato).toInt();
}

RigheTabella Attestati::tabella(const Sessione &sessione, int cdMatr)
{
    // The callback holds the session by reference, so the session must outlive the returned
    // description.
    return {.nome = Corsi::tabellaAttestati(sessione.edizione),
            .proprietario = {{u"cd_matr"_s, cdMatr}},
            .insieme = [&sessione, cdMatr] { FlagWeb::imposta(sessione, cdMatr); }};
}

Condizione Attestati::elenco(const Edizione &edizione, int cdMatr, int tipo)
{
    // With tipo 0 the test is true for each row, even one whose certificate has no type; with 2
    // only type 2 remains. The table name is put into the text because a placeholder can stand
    // only for a value.
    return {u"SELECT A.rowid AS riga, A.*, tip_attfreq FROM %1 A LEFT JOIN attestati_frequenza USING (attfreq) "
            "WHERE cd_matr = ? AND ? IN (0, tip_attfreq) ORDER BY dt_corso, attfreq"_s.arg(
                Corsi::tabellaAttestati(edizione)),
            {cdMatr, tipo}};
}

qint64 Attestati::aggiungi(const Sessione &sessione, int cdMatr, QVariantMap valori)
{
    Database &db = sessione.db;
    const RigheTabella suoi = tabella(sessione, cdMatr);
    const QString attestato = valori.value(u"attfreq"_s).toString();
    Transazione transazione(db);
    const QVariant ultimo = db.valore(
        u"SELECT MAX(Progressivo) FROM %1 WHERE cd_matr = ? AND attfreq = ?"_s.arg(suoi.nome), cdMatr, attestato);
    // Certificates of type 0 can be held once. Others may repeat and are told apart by
    // Progressivo: 0 for the first, then 1, 2 and so on. Reading the maximum and inserting share a
    // transaction, so that two additions do not take the same number.
    esigi(ultimo.isNull() || tipoDi(db, attestato) != 0, duplicato, u"attfreq"_s);
    valori.insert(u"Progressivo"_s, ultimo.isNull() ? 0 : ultimo.toInt() + 1);
    const qint64 riga = suoi.aggiungi(db, valori);
    transazione.conferma();
    return riga;
}

qint64 Attestati::modifica(const Sessione &sessione, Record &letto, const QVariantMap &cambiati)
{
    tabella(sessione, letto.intero(u"cd_matr")).modifica(sessione.db, letto, cambiati);
    return letto.lungo(u"riga");
}

int Attestati::titolari(const Sessione &sessione, const QString &attestato)
{
    const QString tabella = Corsi::tabellaAttestati(sessione.edizione);
    // Counts in the table of this edition only, unlike inUso(). A member who holds the certificate
    // twice counts twice.
    return sessione.db.valore(u"SELECT COUNT(*) FROM %1 WHERE attfreq = ?"_s.arg(tabella), attestato).toInt();
}

// Either table may refer to it, whatever the edition.
bool Attestati::inUso(Database &db, const QString &attestato)
{
    // ?1 stands in both halves, so the one value serves for both tables.
    return db.esiste(u"SELECT 1 FROM attestati_frequenza_dich WHERE attfreq = ?1 "
                     "UNION ALL SELECT 1 FROM attestati_frequenza_arch WHERE attfreq = ?1"_s,
                     attestato);
}

void Attestati::togliATutti(Database &db, const QString &attestato)
{
    // Keeps the two deletions together, so that the certificate does not vanish from one table and
    // stay in the other.
    Transazione transazione(db);
    db.esegui(u"DELETE FROM attestati_frequenza_dich WHERE attfreq = ?"_s, attestato);
    db.esegui(u"DELETE FROM attestati_frequenza_arch WHERE attfreq = ?"_s, attestato);
    transazione.conferma();
}
