// Bank files, workbooks and the other lists that come as rows.
#include "fees/files/flows/flow.h"
#include "fees/files/flows/flow_reader.h"
#include "fees/files/results/mav_results.h"
#include "fees/generation/import/dues_import.h"
#include "mail/sending/recipients/address_files.h"
#include "national/tax_registry/pension_fund.h"
#include "national/tax_registry/receipt.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "protocol/prints/emergency/emergency_sheet.h"
#include "reader.h"
#include "update/patch/patch_list.h"

namespace {

using Quote::TracciatoFlusso;

// The lines once for each of some members' dues, whose columns they name in braces.
QByteArray perOgniQuota(const Sessione &sessione, const QString &righe)
{
    // The names match the query's columns by position, so a new one goes into both at the same
    // place. A due of 12345 cents gives {euro} 123 and {centesimi} 0000000012345.
    const QStringList colonne = u"codice cognome anno euro centesimi chiave numero"_s.split(u' ');
    QString file;
    // The order is fixed so that each run builds its seeds from the same dues, eight at most;
    // otherwise the same number could give another file.
    for (const Record &quota : sessione.db.tutte(
             u"SELECT cd_fiscale, ds_cognome, cd_ann_comp, ip_quotaEuro / 100, printf('%013d', ip_quotaEuro), "
             "printf('%010d', r.cd_matr), printf('%010d', progressivo) FROM quote_dovute q "
             "JOIN ragioniere r ON r.cd_matr = q.cd_matr AND cd_tip_collegio = 'C' "
             "ORDER BY r.cd_matr, progressivo LIMIT 8"_s)) {
        QString sue = righe;
        for (int i = 0; i < colonne.size(); ++i)
            sue.replace(u'{' + colonne[i] + u'}', quota.valori()[i].toString());
        file += sue;
    }
    return file.toUtf8();
}

// Throws a logic error, which the trial reports as an unsound reading and not as a refusal.
void pretendiImporto(Euro importo)
{
    // That is 100,000,000,000,000 euro; the limit itself is already out, on both sides.
    constexpr Euro massimo = Euro::daCentesimi(10'000'000'000'000'000); // sums must still fit
    pretendi(importo < massimo && importo > -massimo, "importo senza senso");
}

Semi semiMav(const Sessione &sessione)
{
    // Nothing but their place separates the fields, so amounts and keys come padded with zeros,
    // the name is filled up to 60 characters and the gaps are counted blanks. A value of another
    // width would push the rest of its line aside.
    const QString disposizione =
        u" 140000001100326      31032607000{centesimi}+"_s + QString(49, u' ') + u"4{chiave}      \r\n"_s
        + u" 300000001"_s + u"ROSSI ANNA"_s.leftJustified(60) + u"{codice}\r\n"_s
        + u" 400000001VIA ROMA 1                    40100BOLOGNA BO\r\n 500000001QUOTA {anno}\r\n"_s
        + u" 510000001{numero}"_s + QString(54, u' ') + u"00{numero}00150110326            100326\r\n"_s
        + u" 590000001DISPOSIZIONE N.{numero}\r\n 700000001\r\n"_s;
    return {QByteArray(" IM01005A1234120326ESITI MARZO\r\n" + perOgniQuota(sessione, disposizione) + " EF\r\n")};
}

// The functions are called later, when the trial has a register. No name may be used twice:
// emplace would keep the first reader and drop the second without a word.
const LettoreDiFile mav({u"esiti-mav.txt"_s, semiMav, [](const Sessione &sessione, const QString &file) {
                             const QString tabella = Quote::nuovaTabellaMav(sessione.dialogo.adesso());
                             Quote::CreaStatiMav(sessione);
                             esigi(Quote::VerificaFileMav(file), u"Non è un file di esiti."_s);
                             Quote::LeggiFileMav(sessione, file, tabella);
                             // The rows are dropped: the queries run so that a value which was
                             // read, but which they can't handle, shows up as a database error.
                             sessione.db.tutte(Quote::sqlRiepiloghiMav(tabella));
                             sessione.db.tutte(Quote::sqlEsitiMav(tabella));
                         }});

// The lambdas copy what they use, since they stay in the list after the strings given here are
// gone.
LettoreDiFile::Dati flusso(const QString &nome, TracciatoFlusso tracciato, const QString &riga)
{
    return {nome,
            [=](const Sessione &sessione) { return Semi{QByteArray("CodFlusso;\r\n" + perOgniQuota(sessione, riga))}; },
            [=](const Sessione &sessione, const QString &file) {
                // Two options follow the size of the file, so that both settings get tried and yet
                // the same file is read the same way again: 1,200 bytes turn them on, 1,201 off.
                const bool pari = QFileInfo(file).size() % 2 == 0;
                const Quote::Flusso letto(sessione, {tracciato, pari, pari}, leggiFlusso(sessione, tracciato, file));
                for (const auto &[id, sua] : letto.righe())
                    pretendiImporto(sua.Importo);
            }};
}

const LettoreDiFile f24(flusso(
    u"flusso-f24.csv"_s, TracciatoFlusso::F24,
    u"F1;E065;{codice};{cognome};ANNA;10/03/2026;11/03/2026 00:00;{chiave};01{anno};12{anno};{euro},00;0\r\n"_s));
const LettoreDiFile generico(flusso(u"flusso-generico.csv"_s, TracciatoFlusso::Generico,
                                    u"{codice};{cognome};{anno};10/03/2026;{euro},00;12/03/2026;F2\r\n"_s));
// The amount goes in cents, 13 digits without a comma. In the last field the key 0000000012 and
// the year 2025 give 000000000012202500.
const LettoreDiFile poste(flusso(u"flusso-poste.csv"_s, TracciatoFlusso::Personalizzato,
                                 u"10/03/2026;896;1;{centesimi};12/03/2026;00{chiave}{anno}00\r\n"_s));

// The rows as CSV, and as a workbook in which numbers and days are such.
Semi fogli(const QByteArray &csv, const QString &libro = u"seme.xlsx"_s)
{
    // The last row ends in a line break too, and the empty piece after it must not become a row.
    // The title line has to be there, as first() is taken unasked.
    const QStringList righe = QString::fromUtf8(csv).split(u"\r\n"_s, Qt::SkipEmptyParts);
    const auto tipica = [](const QString &testo) -> CellaFoglio {
        // Only text with a slash can become a day: 31/12/2024 does, while 2025-06-01 00:00 goes on
        // to the next test. What is no amount either stays text.
        if (const QDate giorno = dataDaTesto(testo); giorno.isValid() && testo.contains(u'/'))
            return {giorno, Formato::Data};
        const auto importo = Euro::daTesto(testo);
        return importo ? CellaFoglio{QVariant::fromValue(*importo), Formato::Euro} : CellaFoglio{testo};
    };
    std::vector<ColonnaFoglio> colonne;
    for (const QString &titolo : righe.first().split(u';'))
        colonne.push_back({titolo});
    const QString percorso = fileDiLavoro(libro);
    ScrittoreFogli scrittore(percorso);
    scrittore.foglio(u"Foglio1"_s, colonne);
    for (const QString &riga : righe.mid(1)) {
        std::vector<CellaFoglio> celle;
        // Split at each semicolon with no heed to quotes: a quoted field keeps its quotes in the
        // workbook, and one with a semicolon inside would become two cells.
        std::ranges::transform(riga.split(u';'), std::back_inserter(celle), tipica);
        scrittore.rigaLibera(celle);
    }
    scrittore.concludi();
    // An .xlsx gives two seeds, the CSV as number 0 and the workbook as number 1. Both are tried
    // under the reader's one name, so contributi.csv may hold a workbook and foglio.xlsx plain
    // text, and refusing either unchanged counts as a fault. An .xls gives only its raw bytes.
    return libro.endsWith(u'x') ? Semi{csv, Seme::daPacchetto(percorso)} : Semi{leggiFile(percorso)};
}

QByteArray contributi(const Sessione &sessione)
{
    // The last field is quoted with doubled quotes inside, and its accent takes two bytes in
    // UTF-8. Three readers build their seeds from these rows, so a change here reaches all of
    // them.
    return "CodiceFiscale;CognomeNome;Anno;Importo;ImportoCN;DataScadenza;Causale\r\n"
           + perOgniQuota(sessione, u"{codice};{cognome};{anno};{euro},50;30;31/03/2026;\"Quota \"\"è\"\"\"\r\n"_s);
}

// Asks for each cell in all three ways, whatever it holds, since damage can put a day where an
// amount was. A cell that gives no amount counts as zero and passes.
void leggiOgniCella(const Sessione &, const QString &file)
{
    const Foglio foglio = Foglio::leggi(file);
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga) {
        for (int colonna = 0; colonna < foglio.righe[riga].size(); ++colonna) {
            foglio.testo(riga, colonna);
            foglio.data(riga, colonna);
            pretendiImporto(foglio.euro(riga, colonna).value_or(Euro()));
        }
    }
}

const LettoreDiFile foglio({u"foglio.xlsx"_s, [](const Sessione &sessione) { return fogli(contributi(sessione)); },
                            leggiOgniCella});
// Each takes a start of LibreOffice.
const LettoreDiFile vecchio({u"foglio-vecchio.xls"_s,
                             [](const Sessione &sessione) { return fogli(contributi(sessione), u"seme.xls"_s); },
                             leggiOgniCella, 50});

const LettoreDiFile quote({u"contributi.csv"_s, [](const Sessione &sessione) { return fogli(contributi(sessione)); },
                           [](const Sessione &sessione, const QString &file) {
                               const auto letti = Quote::LeggiFileContributi(sessione, file);
                               Quote::contaDoppi(sessione.db, letti);
                               for (const Quote::Contributo &letto : letti)
                                   pretendiImporto(letto.importo);
                           }});

const LettoreDiFile cassa({u"cassa.xlsx"_s,
                           [](const Sessione &sessione) {
                               // The two days come in two forms; in the workbook the first is a
                               // date cell and the second is not.
                               return fogli("Codice fiscale;Ultima cessazione attività;Ultima ripresa attività\r\n"
                                            + perOgniQuota(sessione, u"{codice};31/12/2024;2025-06-01 00:00\r\n"_s));
                           },
                           [](const Sessione &, const QString &file) { CassaPrevidenza::leggiFileCassa(file); }});

const LettoreDiFile emergenza(
    {u"emergenza.xlsx"_s,
     [](const Sessione &sessione) {
         return fogli(
             "Numero;IN/OUT;Data protocollo;Data spedizione;Riferimento numero;Data riferimento;"
             "Mittente/destinatario;CF/email;Oggetto;Argomenti\r\n"
             + perOgniQuota(sessione,
                            u"7;IN;16/03/2026;16/03/2026;A1;02/03/2026;{cognome};{codice};Domanda;Varie\r\n"_s));
     },
     [](const Sessione &sessione, const QString &file) { Protocollo::leggiEmergenza(sessione, file, 6); }});

const LettoreDiFile
    rubrica({u"rubrica.csv"_s,
             [](const Sessione &sessione) {
                 return fogli("Cognome;E-mail;PEC\r\n"
                              + perOgniQuota(sessione, u"{cognome};SMTP:a{anno}@esempio.it;b.c@pec.esempio.it\r\n"_s));
             },
             [](const Sessione &, const QString &file) {
                 // The second reader gets only the files that the first has not refused, since an
                 // exception ends the function.
                 Spedizione::leggiIndirizziCsv(file);
                 Spedizione::leggiRubrica(file);
             }});

const LettoreDiFile ricevuta(
    {u"ricevuta-anagrafe.txt"_s,
     [](const Sessione &sessione) {
         // The pieces for the dues carry no line break, so they stand in one line after the C, up
         // to eight in a row.
         return Semi{QByteArray("A00000000000000RIC00    80012345678ORDINE.TXT\r\nB26031610300012345000001\r\nC"
                                + perOgniQuota(sessione, u"000001{codice}1       "_s) + "\r\nZ\r\n")};
     },
     [](const Sessione &sessione, const QString &file) { AnagrafeTributaria::Ricevuta().leggi(sessione, file); }});

const LettoreDiFile patch({u"PatchList.txt"_s,
                           [](const Sessione &) {
                               // No register is needed for this seed. It has a comment on a line
                               // of its own and one after a value, and a name that comes back with
                               // another action: AlboExe with COPY and with RUN.
                               return Semi{
                                   "' Aggiornamento 2.1\r\nRavi-PRG=TESSAVORNE\r\nAlboExe-COPY=Lindovar ' le stampe\r\n"
                                   "AlboDb-DEL=vecchio.txt\r\nAlboStampe-COPY=elenco.rpt\r\nAlboExe-RUN=Brunnak\r\n"};
                           },
                           [](const Sessione &, const QString &file) {
                               Aggiornamento::GetPaths(Aggiornamento::GetKeys(leggiFile(file)));
                           }});

} // namespace
