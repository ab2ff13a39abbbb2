/*
 * Holds the engine's accounts against the notebook's: statements and open dues, the files for
 * banks and collectors, receipt numbers and the list of defaulters. The notebook counts in cents,
 * so engine amounts are turned into cents before they are compared with it. Two checks need no
 * notebook, because they ask whether the database agrees with itself: a due with its payments, and
 * a receipt number with its payer. The export files are read back by fixed positions and added up
 * by debtor.
 */
#include "checks.h"

#include "fees/collections/statement/statement.h"
#include "fees/files/orders/corit_file.h"
#include "fees/files/orders/mav_file.h"
#include "fees/files/roll/cnc_export.h"
#include "fees/reminders/defaulters_list.h"
#include "platform/values/files.h"

namespace Anni {

// What each owes, has paid and has too much, year by year.
void Controlli::soldi()
{
    for (const Persona *persona :
         m_ufficio.taccuino.tutte([](const Persona &una) { return !una.dovute.empty() || !una.pagamenti.empty(); })) {
        const Quote::Intestatario intestatario =
            Quote::leggiIntestatario(m_ufficio.sessione, {.classe = persona->classe(), .cdMatr = persona->chiave});
        for (const int anno : persona->anni()) {
            const auto estratto = Quote::leggiEstratto(m_db, intestatario, {Quote::AnniEstratto::Singolo, anno});
            // May be below zero, for somebody who has paid too much; the notebook's figure keeps
            // the sign too.
            const qint64 trovati = (estratto.dovuto - estratto.versato).centesimi();
            if (trovati != persona->deve(anno))
                guasto(u"statement"_s, persona->sigla,
                       u"deve %1 centesimi per il %2, per l'estratto conto %3"_s.arg(persona->deve(anno))
                           .arg(anno)
                           .arg(trovati));
            // Adds only what is still open on each due, so that a surplus on one can't hide a debt
            // on another. Residues of 5000 and -2000 give 5000; if the person owes 3000 in all,
            // that is reported, because the surplus should have been set against the open due.
            qint64 aperto = 0;
            for (const Record &dovuta : m_db.tutte(estratto.dovute.testo, estratto.dovute.valori))
                aperto += std::max<qint64>(dovuta.euro(u"residuo").centesimi(), 0);
            if (aperto != std::max<qint64>(persona->deve(anno), 0)) // else lists and orders ask who has paid
                guasto(u"dues-left"_s, persona->sigla,
                       u"deve %1 centesimi per il %2, le sue quote ne chiedono %3"_s.arg(persona->deve(anno))
                           .arg(anno)
                           .arg(aperto));
        }
    }
    // The key gets a second name, progressivo_, because inside the subquery a column progressivo
    // of quote_pagate would be taken before the outer one. A due without payments counts as 0
    // paid.
    for (const Record &riga :
         m_db.tutte(u"SELECT progressivo, cd_tip_collegio, cd_matr, quota_pagataEuro, COALESCE((SELECT "
                    "SUM(ip_versatoEuro) FROM quote_pagate WHERE link_dovuto = progressivo_), 0) FROM "
                    "(SELECT *, progressivo AS progressivo_ FROM quote_dovute)"_s))
        if (riga.euro(3) != riga.euro(4))
            guasto(u"due-paid"_s, sigla(riga.intero(2), riga.testo(1)),
                   u"una quota ha %1 di pagato, i suoi versamenti sono %2"_s.arg(riga.euro(3).testo(),
                                                                                 riga.euro(4).testo()));
}

namespace {

// Cents by debtor, whose name and amount stand at these places of the records that begin so.
void somma(std::map<QString, qint64> &somme, const QString &file, QByteArrayView inizio, std::pair<int, int> chi,
           std::pair<int, int> quanto)
{
    // Positions count from one, as in a record layout, hence the minus one: {98, 16} reads 16
    // bytes from offset 97. Amounts are digits in cents, so 0000000012345 adds 12345, and a field
    // that isn't a number adds nothing. An empty beginning takes every record that isn't empty.
    // Sums are added to what the map already holds, so that several files can go into one.
    for (const QByteArray &record : leggiFile(file).split('\n'))
        if (!record.isEmpty() && record.startsWith(inizio))
            somme[QString::fromLatin1(record.mid(chi.first - 1, chi.second)).trimmed()] +=
                record.mid(quanto.first - 1, quanto.second).toLongLong();
}

} // namespace

// The files for the bank and the tax collectors ask each for what he owes, once.
void Controlli::incassi()
{
    using namespace Quote;
    const QTemporaryDir cartella;
    std::map<QString, qint64> mav, corit, cnc;
    // Every kind of payment is exported under the same file name, so its records must be added up
    // before the next round writes there.
    for (const Record &tipo : m_db.tutte(u"SELECT cd_tip_pagamento, fl_ruolo FROM tb_tip_pagamento"_s)) {
        const clsExportQuote scelte{.PathFileExport = cartella.filePath(u"Ruoli.txt"_s),
                                    .anno = m_giorno.year(),
                                    .TipoPagamento = tipo.testo(0),
                                    .TipoPersonaProfessionisti = true,
                                    .TipoPersonaES = true,
                                    .TipoPersonaPraticanti = true,
                                    .TipoPersonaSTP = true,
                                    .IncludiSospesi = true,
                                    .IncludiCancellati = true};
        // Kinds that don't go on the roll are asked through the bank's file. The others are
        // written in both roll formats, which are compared with each other further down.
        if (!tipo.vero(1)) {
            PreparaFileMav(m_ufficio.sessione, scelte);
            somma(mav, scelte.PathFileExport, " 14", {98, 16}, {34, 13});
            continue;
        }
        PreparaFileCorit(m_db, scelte);
        somma(corit, scelte.PathFileExport, "", {149, 16}, {293, 9});
        // The question about a municipality is always answered with an empty text, so that the
        // export runs without anybody at the screen.
        clsExportCNC consorzio(m_ufficio.sessione, [](const ComuneCercato &, int) { return QString(); });
        const QString ruoli = consorzio.Esporta({.CodiceEnte = u"00001"_s,
                                                 .Anno = QString::number(m_giorno.year()),
                                                 .percorso = cartella.path(),
                                                 .TipoPagamento = tipo.testo(0),
                                                 .SoloDaVersare = true});
        // An empty path means that there is no file to read.
        if (!ruoli.isEmpty())
            somma(cnc, ruoli, "N4", {11, 14}, {46, 13});
    }
    for (const Persona *persona : m_ufficio.taccuino.tutte([](const Persona &una) { return una.chiave > 0; })) {
        const QString chiave = QString::number(persona->chiave);
        const qint64 aRuolo = persona->iscritto() ? cnc[chiave] : 0;
        // Members stand in the bank's file under their bare key, others with their class before
        // it: key 12 of class P is looked up as P12. So equal keys of two classes aren't added
        // together. Somebody missing from a file has been asked for 0.
        const qint64 chiesti = aRuolo + mav[persona->iscritto() ? chiave : persona->classe() + chiave];
        const qint64 deve = std::max<qint64>(persona->deve(m_giorno.year()), 0);
        // Nobody may be asked for more than he owes, but one cent less for each of his dues is let
        // pass. With two dues and 10001 cents owed, 9999 is accepted and 9998 reported.
        if (chiesti > deve || chiesti + std::ssize(persona->dovute) < deve) // banks are not asked for a single cent
            guasto(u"asked"_s, persona->sigla, u"deve %1 centesimi, i file ne chiedono %2"_s.arg(deve).arg(chiesti));
        // Both files come from the same dues, so here not even a cent may differ.
        if (persona->iscritto() && corit[persona->codiceFiscale] != aRuolo)
            guasto(u"rolls-differ"_s, persona->sigla,
                   u"CNC %1 centesimi, CO.RI.T %2"_s.arg(aRuolo).arg(corit[persona->codiceFiscale]));
    }
}

// No receipt number twice in its sequence, but for what one person has paid at once.
void Controlli::ricevute()
{
    // A sequence is the year of the dues, the year of payment and the kind of payment. One
    // person's payments on one day may share a number; the same person on two days is already
    // reported, and then both names in the message are his.
    for (const Record &riga : m_db.tutte(
             u"SELECT cd_ann_comp, strftime('%Y', dt_versamento), COALESCE(cd_tip_versamento, ''), nr_ricevuta, "
             "MIN(cd_tip_collegio || cd_matr), MAX(cd_tip_collegio || cd_matr) FROM %1 "
             "WHERE nr_ricevuta > 0 GROUP BY 1, 2, 3, 4 "
             "HAVING COUNT(DISTINCT cd_tip_collegio || cd_matr || dt_versamento) > 1"_s.arg(Quote::sqlVersamenti)))
        guasto(u"receipt-twice"_s, {},
               u"la ricevuta %1 del %2/%3 è di %4 e di %5"_s.arg(riga.testo(3), riga.testo(0), riga.testo(1),
                                                                 riga.testo(4), riga.testo(5)));
}

// Whoever owes something that has fallen due is listed with that amount, and nobody else.
void Controlli::morosi()
{
    using Anno = std::pair<int, int>; // of a person
    // Class by class, because the maps below know a person only by his key.
    for (const QString &classe : {u"C"_s, u"P"_s}) {
        // Dues added after a reminder stand on a row of their own. What was paid for one that isn't due yet settles
        // that one there, so that the rows together show more than is overdue, but never more than is open.
        std::set<Anno> suDueRighe;
        // A missing state counts as 0, so that the two together don't make a second row.
        for (const Riga &riga : m_db.righe(u"SELECT cd_matr, cd_ann_comp FROM quote_dovute WHERE cd_tip_collegio = ? "
                                           "GROUP BY 1, 2 HAVING COUNT(DISTINCT COALESCE(stato, 0)) > 1"_s,
                                           classe))
            suDueRighe.insert({riga.intero(0), riga.intero(1)});
        std::map<Anno, std::pair<qint64, qint64>> attesi; // at least, at most
        for (const Persona *persona :
             m_ufficio.taccuino.tutte([&](const Persona &una) { return una.classe() == classe; }))
            for (const int anno : persona->anni()) {
                // An example in June: 10000 cents due in March, 5000 due in September, 4000 paid.
                // Then tutti is 15000, dovuta 10000 and pagato 4000. At least 6000 must be listed,
                // and at most 6000 too, or 11000 if the dues stand on two rows.
                qint64 dovuta = 0, tutti = 0, pagato = 0;
                for (const Dovuta &una : persona->dovute)
                    if (una.anno == anno) {
                        tutti += una.centesimi - una.abbuonato;
                        dovuta += una.fino <= m_giorno ? una.centesimi - una.abbuonato : 0;
                    }
                for (const Pagamento &una : persona->pagamenti)
                    pagato += una.anno == anno ? una.centesimi : 0;
                // Who has settled everything, or has nothing due by today, gets no entry, and so
                // must not be listed with any amount.
                if (tutti <= pagato || dovuta <= 0)
                    continue;
                const Anno suo{persona->chiave, anno};
                const qint64 scoperta = std::max<qint64>(dovuta - pagato, 0); // nothing for who has paid ahead
                attesi[suo] = {scoperta, suDueRighe.contains(suo) ? tutti - pagato : scoperta};
            }
        Quote::FiltriMorosi filtro;
        filtro.scelta.classe = classe;
        filtro.scelta.soloMorosi = true;
        const Condizione sql = Quote::sqlMorosi(m_ufficio.sessione, filtro);
        std::map<Anno, qint64> trovati;
        // Several rows for the same person and year are added together before they are judged.
        for (const Record &riga : m_db.tutte(sql.testo, sql.valori))
            trovati[{riga.intero(u"cd_matr"), riga.intero(u"anni")}] += riga.euro(u"Scoperto").centesimi();
        // Whoever is expected but not listed enters with 0, or the loop below would never look at
        // him.
        for (const auto &[suo, limiti] : attesi)
            trovati.try_emplace(suo, 0);
        for (const auto &[suo, centesimi] : trovati) {
            // Somebody listed but not expected gets the limits 0 and 0 here, so that any amount
            // above zero is reported.
            const auto [almeno, alPiu] = attesi[suo];
            if (const qint64 trovata = std::max<qint64>(centesimi, 0); trovata < almeno || trovata > alPiu)
                guasto(u"defaulters"_s, sigla(suo.first, classe),
                       u"deve oggi %1 centesimi per il %2, elencato con %3"_s.arg(almeno).arg(suo.second).arg(trovata));
        }
    }
}

} // namespace Anni
