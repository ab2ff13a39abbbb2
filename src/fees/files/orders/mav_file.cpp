/*
 * Builds the MAV order file and its readable listing in memory and writes both to disk at the end.
 * PreparaFileMav creates a FileMav, whose constructor puts down the header, then runs the
 * selection, adds the orders class by class and closes with the trailer. Each order becomes a run
 * of records that share its running number, while counters and total grow along the way, which is
 * why the trailer must come last. dubbiSuiMav goes through the same selection and the same orders
 * without writing anything, to tell the user what may be wrong.
 */
#include "fees/files/orders/mav_file.h"

#include "core/setting_names.h"
#include "fees/common/dues.h"
#include "fees/files/orders/mav_debtors.h"
#include "fees/files/orders/mav_records.h"
#include "fees/files/orders/mav_selection.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "ui/progress.h"

namespace Quote {

namespace {

// Counts records, not lines: an open due takes a whole record, while a text file puts two lines in
// each and so may have 40.
constexpr int massimoRecord59 = 20;
// Must equal the width that the layout of record 59 gives to each of its two parts.
constexpr int parteRecord59 = 55;
// Nine records of 120 characters, each with its line end. A wrong estimate costs only memory or
// another move.
constexpr int bytePerOrdine = 9 * 122; // as a rule; a large file is costly to move while it grows

struct Estratto
{
    QStringList aperte; // a line for each open due
    Euro somma;
};
using Estratti = std::map<std::pair<int, QString>, Estratto>; // by debtor and, where they are ordered apart, instalment

// "230", "12,5"
QString senzaZeri(Euro importo)
{
    // "230,00" loses ",00" and "12,50" loses its last zero, while "12,05" stays. The text needs
    // its two decimals, since the second alternative would make "23" of a bare "230".
    static const QRegularExpression zeri(u"(,00|0)$"_s);
    return importo.testo().remove(u'.').remove(zeri);
}

Estratti leggiEstratti(Database &db, const clsExportQuote &scelte, const QString &classe)
{
    // The key has to match the rata that qImportiMav gives to the orders. When unpaid dues are
    // summed by debtor, the selection fills in no instalment, so none may be used here either.
    const bool perRata = scelte.NumeroRata == clsExportQuote::Suddivise && scelte.insoluti == Insoluti::Nessuno;
    const Condizione dove = dovuteInEstratto(scelte, classe);
    Estratti estratti;
    for (const Riga &riga :
         db.righe(u"SELECT cd_matr, pr_rata, Causale, %1 AS aperto FROM quote_dovute d WHERE %2 AND aperto <> 0 "
                  "ORDER BY progressivo"_s.arg(sqlResiduo, dove.testo),
                  dove.valori)) {
        Estratto &suo = estratti[{riga.intero(u"cd_matr"), perRata ? riga.testo(u"pr_rata") : QString()}];
        const Euro aperto = riga.euro(u"aperto");
        suo.somma += aperto;
        // Credits and single cents count in the sum but get no line of their own.
        if (aperto.centesimi() > 1)
            suo.aperte << riga.testo(u"Causale").trimmed() + u' ' + senzaZeri(aperto) + u" EURO"_s;
    }
    return estratti;
}

QString contoIntero(const clsExportQuote &scelte)
{
    // "1234567" becomes "000001234567". An empty account stays empty instead of turning into
    // twelve zeros, so that ibanGiusto rejects it by its length.
    return scelte.Conto.isEmpty() ? QString() : scelte.Conto.rightJustified(12, u'0');
}

// Only with both are the coordinates written.
bool conIban(const clsExportQuote &scelte)
{
    bool numerico = false;
    // toUInt also fails on an empty text, so an empty check digit means no IBAN.
    scelte.CheckDigit.toUInt(&numerico);
    return numerico && !scelte.Cin.isEmpty();
}

// Checks the IBAN by the usual remainder of 97, with country and check digits moved to the end,
// where the result must be 1. The length must be 23 as well: 1 for the CIN, 5 for the ABI, 5 for
// the CAB and 12 for the account.
bool ibanGiusto(const clsExportQuote &scelte)
{
    const QString coordinate =
        scelte.Cin + scelte.ABI.rightJustified(5, u'0') + scelte.CAB.rightJustified(5, u'0') + contoIntero(scelte);
    int resto = 0;
    for (const QChar cifra : QString(coordinate + scelte.SiglaStato + scelte.CheckDigit.rightJustified(2, u'0'))) {
        const int valore = cifra.isDigit() ? cifra.digitValue() : cifra.toUpper().unicode() - u'A' + 10;
        // Letters count from A = 10 to Z = 35 and so push the remainder two places, digits one.
        // With remainder 5 the letter C gives 5 * 100 + 12 = 512, which leaves 27. Taking the
        // remainder at each step keeps the number small enough for an int.
        resto = (resto * (valore > 9 ? 100 : 10) + valore) % 97;
    }
    return coordinate.size() == 23 && resto == 1;
}

QStringList righeDelTesto(const QString &percorso)
{
    QStringList righe = daUtf8OAnsi(leggiFile(percorso)).remove(u'\r').split(u'\n');
    // Splitting gives at least one element even for an empty file, so last() has something to
    // return. A final line end leaves an empty line, which would otherwise count as text.
    if (righe.last().isEmpty())
        righe.removeLast();
    return righe.mid(0, 2 * massimoRecord59);
}

// The state of one file while it is being made. It keeps references to the session and the
// choices, so both must outlive it. The calls go in the order constructor, aggiungi for each
// class, concludi once, scritti.
class FileMav
{
public:
    FileMav(const Sessione &sessione, const clsExportQuote &scelte);

    void aggiungi(const QString &classe);
    void concludi();
    OrdiniScritti scritti() const { return {m_ordini, m_totale, m_avvisi}; }

private:
    void scrivi(const Tracciato &tracciato, const QVariantMap &valori);
    void scriviInOrdine(const Tracciato &tracciato, QVariantMap valori);
    void scrivi59(const QString &prima, const QString &seconda);
    void scriviTestoLungo(const QString &testo) { scrivi59(testo.left(parteRecord59), testo.mid(parteRecord59)); }
    void scriviParti(const OrdineMav &ordine);
    void scriviDescrizione(const OrdineMav &ordine, const Estratto &estratto);
    void elenca(const OrdineMav &ordine, const Estratto &estratto);
    // Control characters become blanks before the line end is added, so that a line break inside a
    // name cannot split a line of the listing.
    void elenca(const QString &riga) { m_elenco += QString(riga).replace(m_controlli, u" "_s) + u"\r\n"_s; }
    DescrizioneDebito descrizione(const QString &classe) const;
    QString indirizzoElettronico(const OrdineMav &ordine) const;

    const Sessione &m_sessione;
    const clsExportQuote &m_scelte;
    // Refers to one of the static layouts, which last as long as the program.
    const Tracciato &m_record50;
    const QRegularExpression m_controlli{uR"([\x00-\x1f])"_s};
    QStringList m_testo59;
    QVariantMap m_supporto; // what header and trailer both say
    QByteArray m_file;
    QString m_elenco;
    QStringList m_avvisi;
    int m_ordini = 0;
    int m_record = 0;
    Euro m_totale;
};

FileMav::FileMav(const Sessione &sessione, const clsExportQuote &scelte)
    : m_sessione(sessione),
      m_scelte(scelte),
      m_record50(sessione.impostazioni(Impostazioni::MavRiga50Stringa55) ? record50Largo() : RecordMav(50))
{
    // In the other modes the list stays empty, and scriviDescrizione writes no text from a file.
    if (scelte.UsaMavRecord59 == DescrizioneDebito::DaFile)
        m_testo59 = righeDelTesto(scelte.FileTestoRecord59);
    const QDate oggi = sessione.dialogo.oggi();
    m_supporto = {{u"sia"_s, scelte.CodiceAzienda},
                  {u"abi"_s, scelte.ABI},
                  {u"creazione"_s, oggi},
                  {u"supporto"_s, u"VEK "_s + oggi.toString(u"ddMMyy")}};
    // The header passes through scrivi like the rest and is therefore record number 1.
    scrivi(RecordMav(TestaMav), m_supporto);
}

void FileMav::aggiungi(const QString &classe)
{
    const bool conEstratto = descrizione(classe) == DescrizioneDebito::EstrattoConto;
    Estratti estratti = conEstratto ? leggiEstratti(m_sessione.db, m_scelte, classe) : Estratti();
    LavoroLungo lavoro(u"Preparazione del file MAV ..."_s);
    const std::vector<OrdineMav> ordini = ordiniMav(m_sessione, classe, m_scelte.TipoIndirizzo);
    m_file.reserve(m_file.size() + std::ssize(ordini) * bytePerOrdine);
    for (const OrdineMav &ordine : ordini) {
        lavoro.vaiA();
        // The subscript is deliberate: a debtor without a statement gets an empty one, with no
        // lines and a sum of zero.
        const Estratto &estratto = estratti[{ordine.cdMatr, ordine.rata}];
        // Must come before the records and the listing, since both take the number of the order
        // from this counter.
        ++m_ordini;
        m_totale += ordine.importo;
        scriviParti(ordine);
        scriviDescrizione(ordine, estratto);
        // TipoBollettino is an index into the text: 0 gives a blank, 1 gives "P", 2 gives "B".
        scriviInOrdine(RecordMav(70), {{u"bollettino"_s, u" PB"_s.mid(m_scelte.TipoBollettino, 1)}});
        elenca(ordine, estratto);
        // Only whole euros are compared: 100,10 against 100,90 passes, 99,00 against 100,00 is
        // noted. The order has been written in either case.
        if (conEstratto && std::floor(estratto.somma.importo()) != std::floor(ordine.importo.importo()))
            m_avvisi << u"Importi incongruenti %1 cd_matr: %2"_s.arg(ordine.nominativo, QString::number(ordine.cdMatr));
    }
}

void FileMav::concludi()
{
    QVariantMap coda = m_supporto;
    // The trailer counts itself, and scrivi raises m_record only after formatting. A header and
    // one order of seven records make 8, so the trailer says 9.
    coda.insert({{u"ordini"_s, m_ordini}, {u"totale"_s, m_totale.centesimi()}, {u"record"_s, m_record + 1}});
    scrivi(RecordMav(CodaMav), coda);
    elenca({});
    elenca(u"Importo totale "_s + m_totale.conSimbolo());
    const QString &percorso = m_scelte.PathFileExport;
    // Up to here all is in memory, so a failure while the records are built leaves the older files
    // untouched. The check on the path has to precede both writes.
    rifiutaDatabaseAperto(percorso);
    scriviFile(elencoEsteso(percorso), inAnsi(m_elenco));
    scriviFile(percorso, m_file);
}

void FileMav::scrivi(const Tracciato &tracciato, const QVariantMap &valori)
{
    m_file += tracciato.scrivi(valori);
    m_file += Tracciato::fineRiga;
    ++m_record;
}

void FileMav::scriviInOrdine(const Tracciato &tracciato, QVariantMap valori)
{
    valori.insert(u"progressivo"_s, m_ordini);
    scrivi(tracciato, valori);
}

void FileMav::scrivi59(const QString &prima, const QString &seconda)
{
    scriviInOrdine(RecordMav(59), {{u"prima"_s, prima}, {u"seconda"_s, seconda}});
}

// The amount, the creditor and the debtor.
void FileMav::scriviParti(const OrdineMav &ordine)
{
    // Keys come from a different table for each class and may coincide, so all but members carry
    // their class in front: "1234" for a member, "P1234" for a trainee.
    const QString debitore = (ordine.classe == u"C" ? QString() : ordine.classe) + QString::number(ordine.cdMatr);
    scriviInOrdine(RecordMav(14), {{u"scadenza"_s, ordine.scadenza},
                                   {u"importo"_s, ordine.importo.centesimi()},
                                   {u"abi"_s, m_scelte.ABI},
                                   {u"cab"_s, m_scelte.CAB},
                                   {u"conto"_s, contoIntero(m_scelte)},
                                   {u"sia"_s, m_scelte.CodiceAzienda},
                                   {u"debitore"_s, debitore}});
    if (conIban(m_scelte)) {
        scriviInOrdine(RecordMav(16), {{u"stato"_s, m_scelte.SiglaStato},
                                       {u"controllo"_s, m_scelte.CheckDigit},
                                       {u"cin"_s, m_scelte.Cin},
                                       {u"abi"_s, m_scelte.ABI},
                                       {u"cab"_s, m_scelte.CAB},
                                       {u"conto"_s, contoIntero(m_scelte)}});
    }
    scriviInOrdine(RecordMav(20), {{u"creditore"_s, m_scelte.DescrCreditore}});
    scriviInOrdine(RecordMav(30), {{u"nome"_s, ordine.nome}, {u"fiscale"_s, ordine.codiceFiscale}});
    scriviInOrdine(RecordMav(40), {{u"via"_s, ordine.via}, {u"cap"_s, ordine.cap}, {u"comune"_s, ordine.comune}});
}

void FileMav::scriviDescrizione(const OrdineMav &ordine, const Estratto &estratto)
{
    using enum DescrizioneDebito;
    const DescrizioneDebito modo = descrizione(ordine.classe);
    const QString nota = m_scelte.note.left(40);
    // Only the standard description uses record 50, which goes before record 51; the other kinds
    // follow it as records 59.
    if (modo == Standard)
        scriviInOrdine(m_record50, {{u"prima"_s, nota}, {u"seconda"_s, ordine.iscrizione}});
    scriviInOrdine(RecordMav(51), {{u"disposizione"_s, ordine.disposizione}});
    if (modo == Email || modo == Pec) {
        // The prefix takes 3 of the 55 characters in the first part, so an address runs into the
        // second part after its 52nd character. Note and registration then get a record 59, as
        // there is no record 50 to hold them.
        scriviTestoLungo(u"EML"_s + indirizzoElettronico(ordine));
        scrivi59(nota, ordine.iscrizione);
    }
    for (qsizetype i = 0; i < m_testo59.size(); i += 2)
        scrivi59(m_testo59[i], m_testo59.value(i + 1));
    // Lines beyond the twentieth are dropped from the file, though their amounts are in the sum;
    // the listing says so.
    for (const QString &aperta : estratto.aperte.mid(0, massimoRecord59))
        scriviTestoLungo(aperta);
}

void FileMav::elenca(const OrdineMav &ordine, const Estratto &estratto)
{
    // Cuts as well as pads, so the columns line up. The widths are those of records 30 and 40.
    const auto largo = [](const QString &testo, int larghezza) { return testo.leftJustified(larghezza, u' ', true); };
    elenca(QString::number(m_ordini) + u"  "_s + largo(ordine.nome, 60));
    elenca(largo(ordine.via, 30) + u' ' + largo(ordine.cap, 5) + u' ' + largo(ordine.comune, 25));
    if (m_scelte.UsaMavRecord59 == DescrizioneDebito::Email)
        elenca(u"Email "_s + indirizzoElettronico(ordine));
    if (m_scelte.UsaMavRecord59 == DescrizioneDebito::Pec)
        elenca(u"PEC "_s + indirizzoElettronico(ordine));
    elenca(u"Quota creata il "_s + testoData(ordine.creazione) + u" in scadenza il "_s + testoData(ordine.scadenza));
    elenca(u"Importo EUR "_s + ordine.importo.testo());
    if (estratto.aperte.size() > massimoRecord59)
        elenca(u"E/C MAGGIORE DI 20 RIGHE: %1 cd_matr: %2"_s.arg(ordine.nominativo, QString::number(ordine.cdMatr)));
    elenca({});
}

// Trainees get no account statement, and an order needs some description.
DescrizioneDebito FileMav::descrizione(const QString &classe) const
{
    const bool senzaEstratto = classe == u"P" && m_scelte.UsaMavRecord59 == DescrizioneDebito::EstrattoConto;
    return senzaEstratto ? DescrizioneDebito::Standard : m_scelte.UsaMavRecord59;
}

QString FileMav::indirizzoElettronico(const OrdineMav &ordine) const
{
    // The kind that was asked for comes first, and the other one stands in when it is empty. With
    // neither, the result is empty.
    const bool pec = m_scelte.UsaMavRecord59 == DescrizioneDebito::Pec ? !ordine.pec.isEmpty() : ordine.email.isEmpty();
    return pec ? ordine.pec : ordine.email;
}

} // namespace

QString dubbiSuiMav(const Sessione &sessione, const clsExportQuote &scelte)
{
    const Clessidra attesa;
    QStringList scaduti, senzaIndirizzo, senzaCodice;
    // Defines qImportiMav, which ordiniMav reads below. PreparaFileMav selects anew, so the file
    // does not depend on this call.
    selezionaMav(sessione, scelte);
    for (const QString &classe : scelte.classi()) {
        for (const OrdineMav &ordine : ordiniMav(sessione, classe, scelte.TipoIndirizzo)) {
            // An order due today is not late, and one without a date is not reported. Names are
            // gathered by order, so a debtor with two late instalments counts twice.
            if (ordine.scadenza.isValid() && ordine.scadenza < sessione.dialogo.oggi())
                scaduti << ordine.nominativo;
            if (ordine.via.isEmpty() || ordine.cap.trimmed().isEmpty() || ordine.comune.trimmed().isEmpty())
                senzaIndirizzo << ordine.nominativo;
            if (ordine.codiceFiscale.trimmed().isEmpty())
                senzaCodice << ordine.nominativo;
        }
    }
    QStringList dubbi;
    if (conIban(scelte) && !ibanGiusto(scelte))
        dubbi << u"Le coordinate IBAN del conto da accreditare sono errate."_s;
    const auto aggiungi = [&dubbi](const QString &testo, const QStringList &nomi) {
        constexpr int nominati = 3;
        // With five names the line shows the number 5, the first three names and "...". A kind
        // without names adds no line, which keeps the result empty when all is in order.
        if (!nomi.isEmpty())
            dubbi << u"%1: %2 (%3%4)"_s.arg(testo, QString::number(nomi.size()), nomi.mid(0, nominati).join(u", "_s),
                                            nomi.size() > nominati ? u", ..."_s : QString());
    };
    aggiungi(u"Disposizioni già scadute"_s, scaduti);
    aggiungi(u"Debitori con indirizzo incompleto"_s, senzaIndirizzo);
    aggiungi(u"Debitori senza codice fiscale"_s, senzaCodice);
    return dubbi.join(u'\n');
}

QString elencoEsteso(const QString &fileMav)
{
    // "Ruoli.txt" gives "RuoliEsteso.txt". The last four characters go whatever they are, but
    // never more than the file name has, so that the cut cannot reach into the folder.
    const qsizetype estensione = std::min<qsizetype>(4, QFileInfo(fileMav).fileName().size());
    return fileMav.chopped(estensione) + u"Esteso.txt"_s;
}

OrdiniScritti PreparaFileMav(const Sessione &sessione, const clsExportQuote &scelte)
{
    FileMav file(sessione, scelte);
    selezionaMav(sessione, scelte);
    for (const QString &classe : scelte.classi())
        file.aggiungi(classe);
    file.concludi();
    return file.scritti();
}

} // namespace Quote
