/*
 * Makes two copies of the sample register for each chosen edition: one left as it is, and one
 * whose rows are then rewritten with Nulls, stale values or unknown codes. Each edition has a
 * thread of its own, and its place in the list decides the kind of disorder. The spoiling goes by
 * the schema and spares the columns that rows are found and joined by.
 */
#include "catalogue/samples.h"

#include "core/new_register.h"
#include "platform/database/database.h"
#include "platform/values/files.h"
#include "support/sample_file.h"
#include "support/test_register.h"

#include <future>

namespace {

// The last name counts the kinds and is none itself: crea takes the place modulo Disordini, so
// places 0 to 3 give Residui, Nulli, CodiciIgnoti, Residui.
enum Disordine { Residui, Nulli, CodiciIgnoti, Disordini };

// What holds the register together stays as it is, or no window would find its row.
bool portante(const TabellaSchema &tabella, const ColonnaSchema &colonna)
{
    static const QRegularExpression nomi(u"^(cd_matr|cd_classe|classe|nr_albo|nr_collegio|nr_elenco|fl_iscritto_elenco|"
                                         "cd_gruppo|progressivo.*|cd_prg|id_.*|fl_web)$"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    // guasta gives all rows of a table the same value, which a unique index could refuse at the
    // second row.
    const auto unico = [&](const IndiceSchema &indice) {
        return indice.unico && indice.colonne.contains(colonna.nome);
    };
    const auto rimanda = [&](const RiferimentoSchema &riferimento) {
        return riferimento.colonne.contains(colonna.nome);
    };
    return colonna.chiave || colonna.tipo == TipoColonna::Contatore || nomi.match(colonna.nome).hasMatch()
           || std::ranges::any_of(tabella.indici, unico) || std::ranges::any_of(tabella.riferimenti, rimanda);
}

bool codice(const ColonnaSchema &colonna)
{
    static const QRegularExpression nomi(u"^(cd_|cod|tipo)"_s, QRegularExpression::CaseInsensitiveOption);
    return nomi.match(colonna.nome).hasMatch() || (colonna.dimensione > 0 && colonna.dimensione <= 2);
}

// A value that no box would have written.
QString estraneo(const ColonnaSchema &colonna)
{
    switch (colonna.tipo) {
    // Cut to the size of the column: 2 gives 'z9', 5 gives 'z9 ve'. Size 0 counts as no limit, and
    // left(-1) returns the whole text.
    case TipoColonna::Testo: return u"'%1'"_s.arg(u"z9 vecchio "_s.left(colonna.dimensione ? colonna.dimensione : -1));
    case TipoColonna::Memo: return u"'vecchia' || char(13, 10) || 'nota '"_s;
    case TipoColonna::Data: return u"'1999-12-31'"_s;
    case TipoColonna::DataOra: return u"'1999-12-31 10:20:30'"_s;
    case TipoColonna::Reale: return u"1.234567"_s;
    case TipoColonna::Logico: return u"1"_s;
    case TipoColonna::Binario: return u"x'00FF'"_s;
    default: return u"97"_s;
    }
}

void guasta(const QString &percorso, Disordine disordine)
{
    // Not asked for Residui, which is dealt with first: there collegio_provinciale and
    // tb_collegio_setup still have their Nulls filled, while the check before the UPDATE holds
    // back the others.
    static const QRegularExpression intatte(u"^(VekGenerali|italia_.*|collegio_provinciale|tb_collegio_setup)$"_s);
    Database db(percorso);
    db.esegui(u"PRAGMA foreign_keys = OFF"_s);
    Transazione transazione(db);
    for (const TabellaSchema &tabella : RegistroProva::schema().tabelle()) {
        QStringList cambi;
        for (const ColonnaSchema &colonna : tabella.colonne) {
            const QString nome = identificatore(colonna.nome);
            if (portante(tabella, colonna))
                continue;
            // COALESCE fills only what is Null, so a value that the sample does have stays.
            if (disordine == Residui)
                cambi << u"%1 = COALESCE(%1, %2)"_s.arg(nome, estraneo(colonna));
            else if (intatte.match(tabella.nome).hasMatch())
                continue;
            else if (disordine == Nulli && !colonna.obbligatoria && colonna.dimensione <= 20)
                cambi << nome + u" = NULL"_s; // names stay, or nearly every window would refuse to save
            else if (disordine == CodiciIgnoti && codice(colonna))
                cambi << nome + u" = "_s + estraneo(colonna);
        }
        // With no column to change, SET would have nothing after it and the statement would fail.
        if (!cambi.isEmpty() && !tabella.nome.startsWith(u"italia_") && tabella.nome != u"VekGenerali")
            db.esegui(u"UPDATE %1 SET %2"_s.arg(identificatore(tabella.nome), cambi.join(u", "_s)));
    }
    transazione.conferma();
}

} // namespace

std::vector<Edizione> Campioni::edizioni()
{
    std::vector<Edizione> scelte = Edizione::tutte();
    if (const QString nomi = qEnvironmentVariable("EDIZIONI"); !nomi.isEmpty())
        std::erase_if(scelte, [&](const Edizione &edizione) { return !nomi.contains(edizione.codice); });
    if (scelte.empty())
        throw std::logic_error("EDIZIONI non nomina alcuna edizione");
    return scelte;
}

void Campioni::crea(const QString &cartella)
{
    std::vector<std::future<void>> lavori;
    for (const Edizione &edizione : edizioni()) {
        // The kind is worked out before push_back adds the job, so the first edition gets 0. The
        // folder can be captured by reference because crea waits for the threads; the edition is
        // copied, as the loop moves on.
        lavori.push_back(
            std::async(std::launch::async, [&cartella, edizione, disordine = Disordine(lavori.size() % Disordini)] {
                const QString ordinato = percorso(cartella, edizione.codice);
                const QString originale = campione(edizione.codice);
                creaCartella(QFileInfo(ordinato).path());
                QFile::copy(originale, ordinato);
                QFile::copy(QFileInfo(originale).dir().filePath(nomeDatabasePosta),
                            QFileInfo(ordinato).dir().filePath(nomeDatabasePosta));
                QFile::copy(ordinato, percorso(cartella, edizione.codice, true));
                guasta(percorso(cartella, edizione.codice, true), disordine);
            }));
    }
    // get also throws again here what a thread has thrown, so a failed edition does not pass
    // unnoticed.
    for (std::future<void> &lavoro : lavori)
        lavoro.get();
}

QString Campioni::percorso(const QString &cartella, const QString &edizione, bool inDisordine)
{
    return u"%1/%2/Db/%3.mdb"_s.arg(cartella, edizione, inDisordine ? u"disordine"_s : u"campione"_s);
}
