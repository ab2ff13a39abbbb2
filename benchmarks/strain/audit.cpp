/*
 * Audits a register after the strain run and returns a line for each fault; an empty list means
 * that none was found. verifica joins three checks: the queries look for contradictions within the
 * database, persi holds it against what the workstations reported, and allegatiSbagliati holds its
 * entries against the files of the archive. The entries made by the run are told by a note of 32
 * characters, which is also what their attachments must contain.
 */
#include "work.h"

#include "fees/common/dues.h"
#include "platform/values/files.h"
#include "protocol/service/attachments.h"
#include "sample/sample.h"

#include <QDirIterator>

namespace Sforzo {

namespace {

// Each query lists the cases of one fault.
const std::pair<QString, QString> regole[] = {
    {u"file danneggiato"_s, u"SELECT * FROM pragma_integrity_check WHERE integrity_check <> 'ok'"_s},
    {u"riga orfana in"_s, u"SELECT \"table\" FROM pragma_foreign_key_check"_s},
    {u"numeri di protocollo doppi o saltati nel"_s,
     u"SELECT anno FROM prot_registrazione GROUP BY anno "
     "HAVING COUNT(*) <> MAX(id_prot) OR COUNT(DISTINCT id_prot) <> COUNT(*)"_s},
    {u"voce senza il suo argomento"_s,
     u"SELECT id_prot FROM prot_registrazione r WHERE length(note) = 32 AND (anno, mese, id_prot, tipo) NOT IN "
     "(SELECT anno, mese, id_prot, tipo FROM prot_reg_contenuti)"_s},
    {u"voce di un altro giorno"_s, u"SELECT id_prot FROM prot_registrazione WHERE length(note) = 32 "
                                   "AND dt_protocollo <> '%1'"_s.arg(Misura().oggi.toString(Qt::ISODate))},
    // What a payment has too much goes to another due of his, under the same receipt.
    {u"ricevute doppie o saltate nel"_s,
     u"SELECT cd_ann_comp FROM quote_pagate WHERE cd_ann_comp = '%1' GROUP BY cd_ann_comp "
     "HAVING COUNT(DISTINCT nr_ricevuta) <> MAX(nr_ricevuta) "
     "OR COUNT(DISTINCT nr_ricevuta || '/' || cd_matr) <> MAX(nr_ricevuta)"_s.arg(annoRiscosso)},
    {u"pagato diverso dai versamenti nella quota"_s,
     u"SELECT progressivo FROM quote_dovute d WHERE quota_pagataEuro <> "
     "(SELECT COALESCE(SUM(ip_versatoEuro), 0) FROM quote_pagate WHERE link_dovuto = d.progressivo)"_s},
    {u"rate doppie o mancanti per"_s,
     u"SELECT cd_matr || '/' || cd_ann_comp FROM quote_dovute WHERE cd_ann_comp >= '%1' GROUP BY cd_matr, cd_ann_comp "
     "HAVING COUNT(*) <> %2"_s.arg(annoRiscosso)
         .arg(rate)},
    {u"quote senza emissione nel"_s, u"SELECT cd_ann_comp FROM quote_dovute WHERE cd_ann_comp >= '%1' "
                                     "EXCEPT SELECT CAST(cd_anno AS TEXT) FROM quote_param"_s.arg(annoRiscosso)},
    {u"emissione senza quote nel"_s,
     u"SELECT CAST(cd_anno AS TEXT) FROM quote_param WHERE cd_anno >= %1 EXCEPT SELECT cd_ann_comp FROM quote_dovute"_s
         .arg(annoRiscosso)},
    {u"domanda e iscrizione in disaccordo per"_s,
     u"SELECT ds_nome FROM ragioniere LEFT JOIN tb_domande_rag d USING (cd_matr) WHERE ds_cognome = '%1' "
     "GROUP BY ragioniere.cd_matr HAVING COUNT(d.rowid) <> 1 OR (st_istruttoria = 'DP') <> (cd_stato_attuale IS NULL)"_s
         .arg(cognome)},
    {u"numeri di iscrizione doppi o saltati dal"_s,
     u"SELECT MIN(nr_collegio) FROM ragioniere WHERE ds_cognome = '%1' AND cd_stato_attuale IS NOT NULL "
     "GROUP BY ds_cognome HAVING COUNT(DISTINCT nr_collegio) <> COUNT(*) "
     "OR MAX(nr_collegio) - MIN(nr_collegio) + 1 <> COUNT(*)"_s.arg(cognome)},
};

// By the first word of a reported line; the other words are bound.
const std::map<QString, QString> riscontri = {
    {u"voce"_s, u"SELECT 1 FROM prot_registrazione WHERE id_prot = ? AND note = ?"_s},
    {u"allegati"_s, u"SELECT 1 FROM prot_registrazione WHERE note = ? AND allegati"_s},
    {u"versamento"_s, u"SELECT 1 FROM quote_pagate AS sua WHERE progressivo = ? AND CAST(? AS INTEGER) = "
                      "(SELECT SUM(ip_incassatoEuro) FROM quote_pagate AS parte "
                      "WHERE parte.cd_ann_comp = sua.cd_ann_comp AND parte.nr_ricevuta = sua.nr_ricevuta)"_s},
    {u"saldo"_s, u"SELECT 1 FROM quote_dovute WHERE progressivo = ? AND NOT "_s + Quote::sqlAperta},
    {u"domanda"_s, u"SELECT 1 FROM ragioniere WHERE ds_nome = ?"_s},
    {u"delibera"_s, u"SELECT 1 FROM ragioniere WHERE cd_matr = ? AND nr_collegio = ?"_s},
};

// Who was told that his work has failed does it again.
const QString avvenuto = u"SELECT 1 FROM prot_registrazione WHERE note = ?1 UNION ALL "
                         "SELECT 1 FROM ragioniere WHERE ds_nome = substr(upper(?1), 1, 20)"_s;

// The first word of a line picks the query and the others are bound in their order, so a "voce"
// line must carry exactly a number and a note. A first word without a query, such as "rifiuto",
// has nothing to be held against and passes.
QStringList persi(Database &db, const QStringList &riferiti)
{
    QStringList guasti;
    for (const QString &riga : riferiti) {
        QStringList parole = riga.split(u' ');
        const auto sql = riscontri.find(parole.takeFirst());
        // The blank in "fallito " guarantees a second word, so this test must come before
        // parole[0] is read. That word is empty when no attempt was named, and then there is
        // nothing to look for.
        if (riga.startsWith(u"fallito ") && !parole[0].isEmpty() && db.esiste(avvenuto, parole[0]))
            guasti << u"dato per fallito, e salvato: "_s + riga;
        // No row means that the register has lost what it confirmed: after "delibera 7 31", member
        // 7 must still hold number 31.
        if (sql != riscontri.end() && !db.esiste(sql->second, QVariantList(parole.begin(), parole.end())))
            guasti << u"confermato e poi perso: "_s + riga;
    }
    return guasti;
}

// Every entry has its own attachments and no others, and the archive holds nothing else.
QStringList allegatiSbagliati(const Sessione &sessione)
{
    QStringList guasti;
    QSet<QString> archiviati;
    // Gathers the files whose name has 32 characters before the dot. The entries below strike off
    // their own, and what remains belongs to nobody.
    for (QDirIterator file(sessione.cartelle.scan() + u"IN-OUT"_s, {QString(32, u'?') + u".*"_s}, QDir::Files,
                           QDirIterator::Subdirectories);
         file.hasNext();)
        archiviati << file.next();
    for (const Record &voce : sessione.db.tutte(
             u"SELECT anno, mese, id_prot, tipo, note, allegati FROM prot_registrazione WHERE length(note) = 32"_s)) {
        const Protocollo::cDocumento documento(sessione,
                                               {voce.intero(0), voce.intero(1), voce.intero(2), voce.testo(3)});
        const QString oggetto = voce.testo(4);
        // An entry marked as having attachments must have exactly two, any other none. In the loop
        // remove comes first in the condition, so a file is struck off even when the entry is
        // already wrong; otherwise it would be reported again as a stray. A file claimed by two
        // entries is gone at the second, which then counts as wrong.
        bool giusti = std::ssize(documento.allegati()) == (voce.vero(5) ? 2 : 0);
        for (const Protocollo::cAllegato &allegato : documento.allegati()) {
            // One that the search above missed is a fault too: it would miss the strays as well.
            giusti = archiviati.remove(allegato.FullPathName) && giusti
                     && leggiFile(allegato.FullPathName) == oggetto.toUtf8();
        }
        if (!giusti)
            guasti << u"allegati mancanti o altrui nella voce "_s + voce.testo(2);
    }
    for (const QString &file : archiviati)
        guasti << u"allegato senza voce: "_s + file;
    return guasti;
}

} // namespace

QStringList verifica(const Sessione &sessione, const QStringList &riferiti)
{
    QStringList guasti;
    // Counts find both doubles and gaps: protocol numbers 1, 2, 4 are three entries against a
    // highest of 4, while 1, 2, 2, 4 are four but only three distinct. Registration numbers
    // needn't start at 1, so their span is compared: 101, 102, 104 span four for three members.
    for (const auto &[guasto, sql] : regole) {
        // The first column completes the sentence of its rule, as the year does after "nel", so a
        // new query must select that first.
        for (const Record &caso : sessione.db.tutte(sql))
            guasti << guasto + u' ' + caso.testo(0);
    }
    return guasti + persi(sessione.db, riferiti) + allegatiSbagliati(sessione);
}

} // namespace Sforzo
