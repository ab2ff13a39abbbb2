/*
 * Turns the rows waiting in tmpAnaTri into the text of the communication and, on request, into a
 * spreadsheet. The text is built whole in memory from fixed-width records: A and B describe the
 * sender and the kind of communication, one C follows for each row, and Y and Z close it. The work
 * table must be filled beforehand and stay unchanged meanwhile, since its rows are counted first
 * and read later. Both outputs use the same query, so their rows come in the same order.
 */
#include "national/tax_registry/communication_file.h"

#include "platform/sheets/sheet_writer.h"
#include "platform/values/fixed_record.h"
#include "platform/values/long_work.h"
#include "platform/values/texts.h"

using namespace AnagrafeTributaria;

namespace {

constexpr int lunghezza = 1900;
constexpr auto Maiuscolo = Tracciato::Maiuscolo;
constexpr auto Data = Tracciato::Data;
const QString inOrdine = u"SELECT * FROM locale.tmpAnaTri ORDER BY Ravi, CodiceFiscale, DataIscrizione"_s;

// Completes a layout with what each record has: its type in column 1 and an A in column 1898,
// after which two of the 1900 bytes remain for the line end. Columns count from 1, and a field is
// given as start, length and name.
Tracciato record(const QString &tipo, std::vector<Tracciato::Campo> campi)
{
    campi.push_back(Tracciato::fisso(1, tipo));
    campi.push_back(Tracciato::fisso(lunghezza - 2, u"A"_s));
    return {lunghezza - 2, campi};
}

QByteArray testata(const Sessione &sessione, const Opzioni &opzioni, const Record &ente)
{
    // The fields follow on without a gap from column 16: ORD00 fills 16 to 20, the next starts at
    // 21 and the last ends at 268. Changing a length means moving all the later starts.
    const Tracciato a = record(u"A"_s, {Tracciato::fisso(16, u"ORD00"_s),
                                        {21, 2, u"fornitore"_s},
                                        {23, 16, u"mittente"_s, Maiuscolo},
                                        {39, 11, u"ente"_s, Maiuscolo},
                                        {50, 60, u"nome"_s},
                                        {110, 40, u"comune"_s},
                                        {150, 2, u"provincia"_s, Maiuscolo},
                                        {152, 16, u"intermediario"_s, Maiuscolo},
                                        {168, 1, u"impegno"_s},
                                        {169, 100, u"email"_s, Maiuscolo}});
    const QString codice = ente.testo(u"cd_piva").trimmed();
    // Whether opzioni.intermediario is set, not what it contains, decides four fields together:
    // with it the supply is 10, the sender is the intermediary and impegno is 1; without it the
    // supply is 01 and the body sends for itself.
    return a.scrivi({{u"fornitore"_s, opzioni.intermediario ? u"10"_s : u"01"_s},
                     {u"mittente"_s, opzioni.intermediario.value_or(codice)},
                     {u"ente"_s, codice},
                     {u"nome"_s, Testi::normalizzaLettere(sessione.collegio.nome, true).trimmed()},
                     {u"comune"_s, Testi::normalizzaLettere(ente.testo(u"ds_citta"), true).trimmed()},
                     {u"provincia"_s, ente.testo(u"cd_sg_prov").trimmed()},
                     {u"intermediario"_s, opzioni.intermediario.value_or(QString())},
                     {u"impegno"_s, opzioni.intermediario ? u"1"_s : QString()},
                     {u"email"_s, opzioni.email}});
}

QByteArray frontespizio(const Sessione &sessione, const Opzioni &opzioni, const Record &ente)
{
    const Tracciato b = record(u"B"_s, {{2, 1, u"tipo"_s},
                                        {3, 17, u"protocollo"_s},
                                        {20, 6, u"progressivo"_s},
                                        {26, 4, u"anno"_s},
                                        Tracciato::fisso(90, CodiceTipoEnte(sessione.edizione)),
                                        {92, 2, u"territorio"_s, Maiuscolo},
                                        {94, 11, u"ente"_s, Maiuscolo}});
    // The territory is the region in two digits, so region 5 becomes 05, or the body's province
    // where no region is set.
    QVariantMap valori{{u"tipo"_s, int(opzioni.tipo)},
                       {u"anno"_s, opzioni.anno},
                       {u"territorio"_s, opzioni.regione ? QString::asprintf("%02d", *opzioni.regione)
                                                         : ente.testo(u"cd_sg_prov").trimmed()},
                       {u"ente"_s, ente.testo(u"cd_piva").trimmed()}};
    // Only a communication that replaces or annuls another refers to an earlier protocol; text
    // left over in these options is dropped for an ordinary one.
    if (opzioni.tipo != Tipo::Ordinaria)
        valori.insert({{u"protocollo"_s, opzioni.protocollo}, {u"progressivo"_s, opzioni.progressivo}});
    return b.scrivi(valori);
}

// Its fields are named as the columns of the work table.
std::vector<Tracciato::Campo> campiDettaglio()
{
    std::vector<Tracciato::Campo> campi{{2, 16, u"CodiceFiscale"_s},
                                        {18, 9, u"NumIscrizione"_s},
                                        {27, 8, u"DataIscrizione"_s, Data},
                                        {35, 8, u"DataCancellazione"_s, Data},
                                        {43, 1, u"FlagCPI"_s},
                                        {44, 1, u"FlagSS"_s},
                                        {45, 1, u"FlagEA"_s},
                                        {46, 8, u"DataFineEA"_s, Data},
                                        {54, 8, u"DataRipresaEA"_s, Data},
                                        {62, 1, u"FlagSO"_s}};
    // Five pairs of dates of 16 columns each, right after FlagSO in 62: the first pair starts at
    // 63 and 71, the fifth at 127 and 135, so the last column used is 142.
    for (int n = 1; n <= 5; ++n) {
        campi.push_back({47 + 16 * n, 8, u"DataInizioSO_%1"_s.arg(n), Data});
        campi.push_back({55 + 16 * n, 8, u"DataFineSO_%1"_s.arg(n), Data});
    }
    return campi;
}

} // namespace

int AnagrafeTributaria::selezionati(Database &db)
{
    return db.valore(u"SELECT COUNT(*) FROM locale.tmpAnaTri"_s).toInt();
}

// For the year 2023 and type 1, on 31 January 2024 at 9:30, this gives
// AnaTrib2023_1_240131_0930.txt.
QString AnagrafeTributaria::nomeProposto(const Opzioni &opzioni, const QDateTime &adesso)
{
    return u"AnaTrib%1_%2_%3.txt"_s.arg(opzioni.anno).arg(int(opzioni.tipo)).arg(adesso.toString(u"yyMMdd_HHmm"));
}

QByteArray AnagrafeTributaria::comunicazione(const Sessione &sessione, const Opzioni &opzioni)
{
    const auto ente = sessione.db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    esigi(ente.has_value(), u"ATTENZIONE: dati dell'ente mancanti!"_s);
    const int quanti = selezionati(sessione.db);
    QByteArray file;
    file.reserve(qsizetype(quanti + 4) * lunghezza);
    const auto aggiungi = [&file](const QByteArray &riga) { file.append(riga).append(Tracciato::fineRiga); };
    aggiungi(testata(sessione, opzioni, *ente));
    aggiungi(frontespizio(sessione, opzioni, *ente));

    const std::vector<Tracciato::Campo> campi = campiDettaglio();
    const Tracciato c = record(u"C"_s, campi);
    LavoroLungo lavoro(u"Scrittura della comunicazione"_s, quanti);
    for (int scritte = 0; const Riga &riga : sessione.db.righe(inOrdine)) {
        lavoro.vaiA(scritte++);
        QVariantMap valori;
        for (const Tracciato::Campo &campo : campi) {
            if (const QVariant valore = riga.valore(campo.nome); !valore.isNull())
                valori.insert(campo.nome, valore);
        }
        // The two dates count only beside a FlagEA of 2; with another value, or a null, they are
        // withheld even if the table has them.
        if (valori.value(u"FlagEA"_s) != u"2"_s) {
            valori.remove(u"DataFineEA"_s);
            valori.remove(u"DataRipresaEA"_s);
        }
        aggiungi(c.scrivi(valori));
    }
    // The count was taken before the loop and must equal the number of C records; it is 0 for an
    // annulment without names.
    aggiungi(record(u"Y"_s, {{2, 9, u"quanti"_s, Tracciato::Numero}}).scrivi({{u"quanti"_s, quanti}}));
    aggiungi(record(u"Z"_s, {Tracciato::fisso(2, u"000000001"_s)}).scrivi({}));
    return file;
}

QString AnagrafeTributaria::scriviCopiaExcel(Database &db, const QString &comunicazione)
{
    const QFileInfo testo(comunicazione);
    const QString percorso = testo.dir().filePath(testo.completeBaseName() + u".xls"_s);
    // Only the last suffix is replaced, so a communication saved as .xls would yield its own path
    // and be overwritten. The check comes before anything is written.
    esigi(percorso != comunicazione, u"La copia Excel prenderebbe il posto della comunicazione!"_s);
    std::vector<ColonnaFoglio> colonne;
    // Headings and values meet by position alone: the table's columns here, SELECT * below.
    // Columns whose name starts with Data are formatted as dates.
    for (const QString &nome : db.colonne(u"tmpAnaTri"_s))
        colonne.push_back({nome, nome.startsWith(u"Data") ? Formato::Data : Formato::Testo});
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"AnagrafeTributaria"_s, colonne);
    for (const Riga &riga : db.righe(inOrdine))
        fogli.riga(Record(riga).valori());
    fogli.concludi();
    return percorso;
}
