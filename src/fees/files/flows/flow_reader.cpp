/*
 * Turns a payment file into RigaFlusso records. The file is decoded to text, cut into lines and
 * then into numbered fields, and one of three converters, chosen by the layout, fills a record
 * from them. A field that fails its check throws a Rifiuto, which leaves leggiFlusso before it has
 * returned anything, so no partial list gets out. The flow code is cut to the width of the
 * database column before it is compared or kept, because later steps look for recorded payments by
 * that code.
 */
#include "fees/files/flows/flow_reader.h"

#include "fees/common/dues.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"

namespace Quote {

namespace {

QString testoDelFile(const QString &percorso)
{
    const QByteArray contenuto = leggiFile(percorso);
    // A byte order mark decides the encoding where there is one; daUtf8OAnsi handles the files
    // that have none.
    const auto dichiarata = QStringConverter::encodingForData(contenuto);
    return dichiarata ? QString(QStringDecoder(*dichiarata)(contenuto)) : daUtf8OAnsi(contenuto);
}

// Without the header, and without those that say nothing. A generic file may begin with a payment: a tax code heads no
// column.
QStringList righeDelFile(const QString &percorso, TracciatoFlusso tracciato)
{
    // Eleven digits, or sixteen letters and digits with at least one digit among them, up to a
    // semicolon. The digit is what tells a code from a heading of sixteen letters.
    static const QRegularExpression codiceFiscale(uR"re(^\s*"?(\d{11}|(?=[A-Za-z]*\d)[A-Za-z\d]{16})"?\s*;)re"_s);
    // A CR LF pair becomes two line breaks, and the empty line between them is dropped further
    // down. Splitting gives at least one element even for an empty text, so first() and
    // removeFirst() have something to work on.
    QStringList righe = testoDelFile(percorso).replace(u'\r', u'\n').split(u'\n');
    if (tracciato != TracciatoFlusso::Generico || !codiceFiscale.match(righe.first()).hasMatch())
        righe.removeFirst();
    // An empty line passes all_of too, so it goes out with those made of semicolons, blanks or a
    // closing Ctrl-Z.
    righe.removeIf([](const QString &riga) {
        return std::ranges::all_of(riga, [](QChar c) { return c.isSpace() || c == u';' || c == u'\x1a'; });
    });
    return righe;
}

// The fields of a line, from 1. Each is asked for with the name that the user reads when it is at fault.
class Campi
{
public:
    // Both alternatives of the pattern capture into group 1, because (?| restarts the numbering
    // for each. A quoted field may therefore hold semicolons: "Rossi; Bianchi";2023 gives two
    // fields, not three.
    explicit Campi(const QString &riga)
    {
        // In quotes where a spreadsheet puts them; one within is written twice.
        static const QRegularExpression campo(uR"re((?:^|;)(?|\s*"((?:[^"]++|"")*+)"\s*(?=;|$)|([^;]*)))re"_s);
        for (const QRegularExpressionMatch &trovato : campo.globalMatch(riga))
            m_campi << trovato.captured(1).replace(u"\"\""_s, u"\""_s);
    }

    // A number beyond the end of the line gives an empty text, so optional trailing columns need
    // no test of their own.
    QString operator[](int numero) const { return m_campi.value(numero - 1).trimmed(); }
    QString testo(int numero, QStringView nome, int massimo) const
    {
        const QString letto = (*this)[numero];
        verifica(letto.size() <= massimo, nome, QString::number(numero));
        return letto;
    }
    QDate forseData(int numero) const { return dataDaTesto((*this)[numero].section(u' ', 0, 0)); } // a time may follow
    QDate data(int numero, QStringView nome) const
    {
        const QDate letta = forseData(numero);
        verifica(letta.isValid(), nome, QString::number(numero));
        return letta;
    }
    static void verifica(bool convertito, QStringView nome, const QString &campo)
    {
        if (!convertito) {
            throw Rifiuto(
                u"Errore durante la conversione del flusso (%1 - campo %2)\nVerificare che il flusso dati sia "
                "corretto e che corrisponda al tracciato indicato."_s.arg(nome, campo));
        }
    }

private:
    QStringList m_campi;
};

RigaFlusso daF24(const Campi &campi, QDate accredito)
{
    RigaFlusso riga{.CodFlusso = campi[1],
                    .CodCausale = campi.testo(2, u"CodCausale", 4),
                    .CodiceFiscale = campi.testo(3, u"CodiceFiscale", 16),
                    .CognomeNome = (campi[4] + u' ' + campi[5]).left(255),
                    .Posizione = campi.testo(8, u"Posizione", 10),
                    .DataVersamento = campi.data(6, u"DataVersamento"),
                    .DataBonifico = campi.data(7, u"DataBonifico"),
                    .DataAccredito = accredito,
                    .InizioPeriodo = campi[9].right(4),
                    .FinePeriodo = campi[10].right(4)};
    // An empty part counts as zero, so a debit of 100 with no credit gives 100, and a debit of 100
    // with a credit of 20 gives 80. With both parts empty the sum would be a plausible zero, hence
    // the separate test for that case below.
    const auto parte = [&](int numero) { return Euro::daTesto(campi[numero].isEmpty() ? u"0"_s : campi[numero]); };
    const auto debito = parte(11), credito = parte(12); // one may be left out
    Campi::verifica(debito && credito && !(campi[11] + campi[12]).isEmpty(), u"Importo", u"11 e 12"_s);
    riga.Importo = *debito - *credito;
    return riga;
}

RigaFlusso daGenerico(const Campi &campi, const QString &codiceProprio)
{
    RigaFlusso riga{.CodFlusso = campi[7].isEmpty() ? codiceProprio : campi[7],
                    .CodiceFiscale = campi.testo(1, u"CodiceFiscale", 16),
                    .CognomeNome = campi.testo(2, u"CognomeNome", 255),
                    .DataAccredito = campi.forseData(6)};
    riga.InizioPeriodo = riga.FinePeriodo = campi.testo(3, u"Anno", 4);
    riga.DataVersamento = riga.DataBonifico = campi.data(4, u"DataVersamento");
    const auto importo = Euro::daTesto(campi[5]);
    Campi::verifica(importo.has_value(), u"Importo", u"5"_s);
    riga.Importo = *importo;
    return riga;
}

RigaFlusso daPoste(const Campi &campi)
{
    // Field 6 packs several values by place: two characters are skipped, the next ten are the
    // position and the four after them the year. This layout has no tax code, so CodiceFiscale
    // stays empty here.
    RigaFlusso riga{
        .Posizione = campi[6].mid(2, 10), .DataAccredito = campi.forseData(5), .FinePeriodo = campi[6].mid(12, 4)};
    riga.DataVersamento = riga.DataBonifico = campi.data(1, u"DataOperazione");
    bool letto = false;
    // The field is a whole number of cents: 12550 stands for 125,50. The success flag is tested
    // after the assignment, and a failure throws before the record is returned.
    riga.Importo = Euro::daCentesimi(campi[4].toInt(&letto));
    Campi::verifica(letto, u"Importo", u"4"_s);
    if (riga.DataAccredito.isValid())
        riga.CodFlusso = u"Poste-"_s + riga.DataAccredito.toString(Qt::ISODate);
    return riga;
}

// The agency sends the day of the credit in a second file, beside that of the details.
QDate dataAccreditoF24(const QString &percorso)
{
    const QFileInfo dettagli(percorso);
    // What stands before "Dettagli" is kept: "X_Dettagli.csv" leads to "X_Accrediti.csv" in the
    // same folder. Without that word, that file or a readable date the result is an invalid date,
    // and the flow is still read.
    const qsizetype parola = dettagli.fileName().indexOf(u"Dettagli"_s, 0, Qt::CaseInsensitive);
    if (parola < 0)
        return {};
    const QString accrediti =
        Cartelle::cerca(dettagli.absolutePath() + u'/', dettagli.fileName().left(parola) + u"Accrediti.csv"_s);
    return accrediti.isEmpty() ? QDate() : Campi(righeDelFile(accrediti, TracciatoFlusso::F24).value(0)).forseData(6);
}

QString comeRegistrato(const Sessione &sessione, const QString &codiceFlusso)
{
    // A code longer than the column would never equal its recorded form, so the comparison and the
    // rows both use the cut one.
    return sessione.schema.taglia(u"quote_pagate", u"ds_supporto_mav", codiceFlusso);
}

void chiediSeGiaElaborato(const Sessione &sessione, const QString &codiceFlusso)
{
    const int registrate = sessione.db
                               .valore(u"SELECT COUNT(*) FROM %1 WHERE ds_supporto_mav = ?"_s.arg(sqlVersamenti),
                                       comeRegistrato(sessione, codiceFlusso))
                               .toInt();
    // With nothing recorded under this code the first operand is true and the question isn't
    // asked.
    proseguiSe(
        registrate == 0
        || sessione.dialogo.confermaConNo(
            u"Esistono già %1 riscossioni elaborate per questo flusso. Vuoi continuare comunque?"_s.arg(registrate)));
}

void esigiCodiceFiscale(const QString &codice, const QString &riga)
{
    if (codice.size() != 16 && (codice.size() != 11 || Testi::soloCifre(codice) != codice))
        throw Rifiuto(u"Attenzione, codice fiscale non corretto per la riga: [%1]"_s.arg(riga.left(500)));
}

} // namespace

bool VerificaFileF24(const QString &percorso)
{
    return testoDelFile(percorso).startsWith(u"CodFlusso"_s);
}

std::vector<RigaFlusso> leggiFlusso(const Sessione &sessione, TracciatoFlusso tracciato, const QString &percorso)
{
    const QStringList righe = righeDelFile(percorso, tracciato);
    const bool f24 = tracciato == TracciatoFlusso::F24;
    // The first line speaks for the whole file. Asking here lets the user stop before the lines
    // are converted.
    if (f24 && !righe.isEmpty())
        chiediSeGiaElaborato(sessione, Campi(righe.first())[1]);
    const QDate accredito = f24 ? dataAccreditoF24(percorso) : QDate();
    // Made once, before the loop, so that the rows without a code of their own share one and still
    // belong together if the minute changes meanwhile.
    const QString codiceProprio = u"Flusso"_s + sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmm");
    std::vector<RigaFlusso> lette;
    for (const QString &riga : righe) {
        const Campi campi(riga);
        // These lines are passed over before conversion; daF24 would refuse the whole file for an
        // empty field 6, since it requires a date there.
        if (f24 && (campi[8] == u"XXXX" || campi[6].isEmpty()))
            continue;
        // This layout leaves the loop early because esigiCodiceFiscale would refuse its rows,
        // which carry no tax code.
        if (tracciato == TracciatoFlusso::Personalizzato) {
            lette.push_back(daPoste(campi));
            continue;
        }
        RigaFlusso &letta = lette.emplace_back(f24 ? daF24(campi, accredito) : daGenerico(campi, codiceProprio));
        esigiCodiceFiscale(letta.CodiceFiscale, riga);
        letta.CodFlusso = comeRegistrato(sessione, letta.CodFlusso);
    }
    return lette;
}

} // namespace Quote
