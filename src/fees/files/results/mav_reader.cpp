/*
 * Turns a bank's file of MAV results into DisposizioneMav values. leggiDisposizioni hands the
 * records in file order to a single LettoreMav, which picks a handler by the record's type. A
 * record 14 opens a disposition, later ones fill it in, and a record 70 closes it and appends it
 * to the caller's vector, unless it is to be discarded. The name made from the IM record is copied
 * at the opening, so IM has to come before the 14s that it names. The codes of closed dispositions
 * are kept for the whole file, to mark repeated ones.
 */
#include "fees/files/results/mav_reader.h"

#include "core/setting_names.h"
#include "fees/files/accounts.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"
#include "platform/values/texts.h"
#include "platform/values/unreadable_file.h"
#include "registers/common/people/member.h"

namespace Quote {

namespace {

// Banks fill their records in many ways: a field that makes no sense has no value. Positions count from 1.
class RecordLetto
{
public:
    RecordLetto(QByteArrayView record, int ultimoAnno) : m_record(record), m_ultimoAnno(ultimoAnno) { }

    QByteArrayView campo(int posizione, int larghezza) const
    {
        // Both lengths are capped because sliced and first must not pass the end. In a record of
        // 60 bytes, position 71 gives an empty field, and position 51 with width 40 gives the 10
        // bytes left.
        const QByteArrayView resto = m_record.sliced(std::min<qsizetype>(posizione - 1, m_record.size()));
        return resto.first(std::min<qsizetype>(larghezza, resto.size())).trimmed();
    }
    QString testo(int posizione, int larghezza) const
    {
        const QByteArrayView byte = campo(posizione, larghezza);
        const bool semplice = std::ranges::all_of(byte, [](uchar c) { return c < 0x80; });
        return semplice ? QString::fromLatin1(byte) : daAnsi(byte);
    }
    std::optional<qint64> lungo(int posizione, int larghezza) const
    {
        bool letto = false;
        const qint64 numero = campo(posizione, larghezza).toLongLong(&letto);
        return letto ? std::optional(numero) : std::nullopt;
    }
    std::optional<int> intero(int posizione, int larghezza) const
    {
        const auto numero = lungo(posizione, larghezza);
        // A good number beyond int has no value here, while lungo still gives it; esito relies on
        // the difference.
        return numero && std::in_range<int>(*numero) ? std::optional(int(*numero)) : std::nullopt;
    }
    std::optional<Euro> importo(int posizione, int larghezza) const
    {
        const auto centesimi = lungo(posizione, larghezza);
        return centesimi ? std::optional(Euro::daCentesimi(*centesimi)) : std::nullopt;
    }
    // Zeros stand for no day; otherwise a day or a month out of its range carries over.
    QDate data(int posizione) const
    {
        const QByteArrayView scritta = campo(posizione, 6);
        const auto giorno = intero(posizione, 2), mese = intero(posizione + 2, 2), anno = intero(posizione + 4, 2);
        if (scritta.size() != 6 || scritta == "000000" || !giorno || !mese || !anno)
            return {};
        // Adding to 1 January turns an impossible day into a later one: 310224 is 1 February 2024
        // plus 30 days, 2 March 2024. With 2029 as the latest year, 29 means 2029 and 30 means
        // 1930.
        return QDate(*anno + (2000 + *anno <= m_ultimoAnno ? 2000 : 1900), 1, 1)
            .addMonths(*mese - 1)
            .addDays(*giorno - 1);
    }

private:
    QByteArrayView m_record;
    int m_ultimoAnno; // the latest that two digits can mean
};

// Debtors by tax code. A cancelled member counts only where no other has his code.
class CodiciFiscali
{
public:
    explicit CodiciFiscali(Database &db)
        : m_societa(leggi(db, u"SELECT cd_fiscale, cd_gruppo FROM associati WHERE cd_stato_attuale <> ''"_s)),
          m_iscritti(leggi(db, u"SELECT cd_fiscale, cd_matr FROM ragioniere WHERE "_s + sqlPresente())),
          m_cancellati(leggi(
              db, u"SELECT cd_fiscale, cd_matr FROM ragioniere WHERE 'CA' IN (cd_stato_attuale, cd_stato_elenco)"_s))
    {
    }

    // Expects the code in upper case, like the keys. An empty or unknown code gives nothing, and
    // so does one that several share, since a payment must not go to a guessed debtor.
    std::optional<Debitore> unico(const QString &codice) const
    {
        const bool societa = Testi::soloCifre(codice) == codice;
        // The cancelled are consulted only when m_iscritti lacks the code altogether: two present
        // members with one code give nothing, not a cancelled third.
        const Chiavi &tra = societa ? m_societa : m_iscritti.contains(codice) ? m_iscritti : m_cancellati;
        if (codice.isEmpty() || tra.count(codice) != 1)
            return std::nullopt;
        return Debitore{societa ? u"A"_s : u"C"_s, tra.value(codice)};
    }

private:
    using Chiavi = QMultiHash<QString, int>;
    static Chiavi leggi(Database &db, const QString &sql)
    {
        Chiavi chiavi;
        for (const Riga &riga : db.righe(sql))
            chiavi.insert(riga.testo(0).toUpper(), riga.intero(1));
        return chiavi;
    }

    Chiavi m_societa;
    Chiavi m_iscritti;
    Chiavi m_cancellati;
};

class LettoreMav
{
public:
    LettoreMav(const Sessione &sessione, const QString &percorso, std::vector<DisposizioneMav> &lette);
    void leggi(const RecordLetto &record);

private:
    void testa(const RecordLetto &record);
    void apri(const RecordLetto &record);
    void codiceDebitore(const RecordLetto &record);
    void debitore(const RecordLetto &record);
    void indirizzo(const RecordLetto &record);
    void esito(const RecordLetto &record);
    void descrizione(const RecordLetto &record);
    void chiudi();

    const QString m_percorso;
    const QString m_cliente;
    const bool m_codiceCliente;
    int m_rigaDelNumero = 0; // the record 59 that holds the disposition's number, if one does
    std::optional<CodiciFiscali> m_codiciFiscali; // where debtors are recognised by them
    std::vector<DisposizioneMav> &m_lette;

    QSet<QString> m_univoci;
    QString m_supporto;
    std::optional<DisposizioneMav> m_aperta;
    int m_righe59 = 0;
    // Set by a record 10, before or after the 14, and cleared by the next 70.
    bool m_daScartare = false;
};

LettoreMav::LettoreMav(const Sessione &sessione, const QString &percorso, std::vector<DisposizioneMav> &lette)
    : m_percorso(percorso),
      m_cliente(sessione.collegio.codiceCliente),
      m_codiceCliente(sessione.impostazioni(Impostazioni::CodiceClienteDebitore)),
      m_lette(lette)
{
    // Without a column the line stays 0, which the count in descrizione never equals, as its first
    // value is 1.
    if (sessione.impostazioni(Impostazioni::MavRiga59ColonnaNumeroDisposizione) > 0)
        m_rigaDelNumero = sessione.impostazioni(Impostazioni::MavRiga59LineaNumeroDisposizione);
    if (sessione.impostazioni(Impostazioni::TipoRiconoscimentoMAV) == 1)
        m_codiciFiscali.emplace(sessione.db);
}

void LettoreMav::leggi(const RecordLetto &record)
{
    const QByteArrayView tipo = record.campo(2, 2);
    if (tipo == "IM")
        testa(record);
    else if (tipo == "14")
        apri(record);
    else if (tipo == "10")
        m_daScartare = true;
    else if (tipo == "70")
        chiudi();
    else if (!m_aperta)
        return;
    else if (tipo == "30")
        debitore(record);
    else if (tipo == "40")
        indirizzo(record);
    else if (tipo == "50")
        m_aperta->DescrizioneDebito = record.testo(11, 40) + u"\r\n"_s + record.testo(51, 40);
    else if (tipo == "51")
        esito(record);
    else if (tipo == "59")
        descrizione(record);
}

// By this name a file that was recorded is known again, so it is never empty.
void LettoreMav::testa(const RecordLetto &record)
{
    const QString nome = record.data(14).toString(u"yyMMdd") + record.testo(20, 20);
    m_supporto = (nome.isEmpty() ? QFileInfo(m_percorso).fileName() : nome).left(20);
}

void LettoreMav::apri(const RecordLetto &record)
{
    // Replaces whatever was open: a disposition whose 70 never came is dropped, not stored half
    // filled.
    m_aperta = DisposizioneMav{.DataScadenza = record.data(23),
                               .Causale = record.intero(29, 5),
                               .ImportoPagato = record.importo(34, 13),
                               .TipoCodice = record.intero(97, 1),
                               .DataPagamento = record.data(11),
                               .NomeSupporto = m_supporto};
    m_righe59 = 0;
    if (m_aperta->ImportoPagato && record.campo(47, 1) == "-")
        m_aperta->ImportoPagato = -*m_aperta->ImportoPagato;
    if (m_cliente == u"QZA-20")
        m_aperta->DataAccredito = record.data(114);
    // In this mode esito doesn't read the number. The 0 satisfies chiudi, and the due is looked
    // for later by debtor and due date.
    if (m_codiciFiscali)
        m_aperta->NumeroDisposizione = 0;
    codiceDebitore(record);
}

void LettoreMav::codiceDebitore(const RecordLetto &record)
{
    if (m_codiceCliente && m_aperta->TipoCodice == 3) {
        m_aperta->CodiceDebitore = m_aperta->CodiceFiscaleDebitore = record.testo(98, 16);
        return;
    }
    const QString lettera = record.testo(98, 1);
    // Type 4 may have a class letter before the number: A and then 000000000001234 give class A
    // and debtor 1234. Otherwise the number starts at the letter's place and the class stays C.
    const bool conClasse = m_aperta->TipoCodice == 4 && (lettera == u"A" || lettera == u"P");
    if (conClasse)
        m_aperta->TipoCollegio = lettera;
    if (const auto chiave = conClasse ? record.intero(99, 16) : record.intero(98, 16))
        m_aperta->CodiceDebitore = QString::number(*chiave);
}

void LettoreMav::debitore(const RecordLetto &record)
{
    m_aperta->DescrizioneDebitore = record.testo(11, 60);
    if (!m_codiceCliente)
        m_aperta->CodiceFiscaleDebitore = record.testo(71, 16);
    if (!m_codiciFiscali)
        return;
    const auto trovato = m_codiciFiscali->unico(m_aperta->CodiceFiscaleDebitore.toUpper());
    // Replaces what codiceDebitore took from the record 14. Without a single match the debtor is
    // 0, and the disposition is still stored, with a state that says so.
    m_aperta->CodiceDebitore = QString::number(trovato ? trovato->cdMatr : 0);
    if (trovato)
        m_aperta->TipoCollegio = trovato->classe;
    else
        m_aperta->Stato = StatoMav::SenzaQuota;
}

void LettoreMav::indirizzo(const RecordLetto &record)
{
    m_aperta->IndirizzoDebitore = record.testo(11, 30);
    m_aperta->CapDebitore = record.testo(41, 5);
    m_aperta->ComuneProvDebitore = record.testo(46, 25);
}

void LettoreMav::esito(const RecordLetto &record)
{
    // A number too big for int, such as 9999999999, becomes 0 and is accepted as naming no due. A
    // blank or unreadable field leaves no number, and then chiudi throws unless a record 59
    // supplies one.
    if (!m_codiciFiscali && record.lungo(11, 10))
        m_aperta->NumeroDisposizione = record.intero(11, 10).value_or(0);
    m_aperta->CodiceUnivoco = record.testo(75, 12);
    m_aperta->ImportoCommissioni = record.importo(87, 5);
    m_aperta->ValutaCommissioni = record.data(92);
    if (const QDate pagata = record.data(110); pagata.isValid())
        m_aperta->DataPagamento = pagata;
    if (m_univoci.contains(m_aperta->CodiceUnivoco))
        m_aperta->Stato = StatoMav::PagataInQuestoFlusso;
}

void LettoreMav::descrizione(const RecordLetto &record)
{
    QString &testo = m_aperta->DescrizioneDebito;
    if (!testo.isEmpty())
        testo += u'\n';
    testo += record.testo(11, 55) + u'\n' + record.testo(66, 55);
    // The number lies within the first of the two texts, so it stays in the description too. If
    // the field is not a number, what esito found stands.
    if (++m_righe59 == m_rigaDelNumero && record.intero(26, 10))
        m_aperta->NumeroDisposizione = record.intero(26, 10);
}

void LettoreMav::chiudi()
{
    std::optional<DisposizioneMav> chiusa = std::exchange(m_aperta, {});
    // The exchange comes first in the condition: the flag must be cleared even when nothing is
    // open, or it would discard the next disposition.
    if (std::exchange(m_daScartare, false) || !chiusa)
        return;
    // Tested after the discarding, so a discarded disposition may lack its number. The message
    // counts the stored ones: after 4 it names the fifth.
    if (!chiusa->NumeroDisposizione)
        throw FileIllegibile(m_percorso, u"la disposizione %1 non ha il suo numero."_s.arg(m_lette.size() + 1));
    if (m_cliente == u"QZA-42")
        chiusa->DataAccredito = chiusa->DataPagamento;
    if (!chiusa->CodiceUnivoco.isEmpty() && chiusa->CodiceUnivoco != u"000000000000")
        m_univoci.insert(chiusa->CodiceUnivoco);
    m_lette.push_back(std::move(*chiusa));
}

} // namespace

bool VerificaFileMav(const QString &percorso)
{
    QFile file(percorso);
    return file.open(QIODevice::ReadOnly) && file.read(3) == " IM";
}

void leggiDisposizioni(const Sessione &sessione, const QString &percorso, std::vector<DisposizioneMav> &lette)
{
    LettoreMav lettore(sessione, percorso, lette);
    // Two digits reach at least to next year: in 2040 the limit is 2041, so 41 means 2041 and 42
    // means 1942.
    const int ultimoAnno = std::max(2029, sessione.dialogo.oggi().year() + 1);
    for (const QByteArray &record : Tracciato::righe(leggiFile(percorso)))
        lettore.leggi(RecordLetto(record, ultimoAnno));
}

} // namespace Quote
