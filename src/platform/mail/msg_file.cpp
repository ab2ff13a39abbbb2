/*
 * Converts a message in Outlook's compound format into an EML. Contenitore reads properties from
 * one storage, and emlDaMsg opens the outermost one and checks it. Then emlDi either keeps the
 * content of a signed message byte for byte or has messaggioDi gather a Messaggio, which it writes
 * as a copy. A message attached to another goes from allegatoDi back to emlDi, with livello
 * counting the depth. What the properties lack is filled in last, from the headers that the
 * message travelled with.
 */
#include "platform/mail/msg_file.h"

#include "platform/mail/message.h"
#include "platform/mail/mime.h"
#include "platform/mail/msg_rtf.h"
#include "platform/values/ansi.h"
#include "platform/values/error.h"

#include <QMimeDatabase>
#include <QtEndian>

#pragma push_macro("signals")
#undef signals
#include <gsf/gsf.h>
#pragma pop_macro("signals")

namespace Posta {
namespace {

// These numbers are the first half of a stream's name, and Tipo is the second: Testo as Unicode is
// in "__substg1.0_1000001F".
enum Proprieta {
    Classe = 0x001A,
    Oggetto = 0x0037,
    Spedito = 0x0039,
    PerContoDiNome = 0x0042,
    PerContoDi = 0x0065,
    Intestazioni = 0x007D,
    TipoDestinatario = 0x0C15,
    NomeMittente = 0x0C1A,
    Mittente = 0x0C1F,
    Ricevuto = 0x0E06,
    Testo = 0x1000,
    Rtf = 0x1009,
    Html = 0x1013,
    IdMessaggio = 0x1035,
    Nome = 0x3001,
    Recapito = 0x3003,
    Creato = 0x3007,
    Contenuto = 0x3701,
    NomeBreve = 0x3704,
    NomeLungo = 0x3707,
    TipoMime = 0x370E,
    IdContenuto = 0x3712,
    RecapitoSmtp = 0x39FE,
    MittenteSmtp = 0x5D01,
    PerContoDiSmtp = 0x5D02,
};
// Archivio marks a storage with children of its own, the others a stream of bytes.
enum Tipo { Archivio = 0x000D, Ansi = 0x001E, Unicode = 0x001F, Binario = 0x0102 };
// How many bytes come before the properties of fixed length.
enum Testata { DelMessaggio = 32, DellInterno = 24, DellaParte = 8 };

Errore illeggibile()
{
    return Errore(u"Il messaggio di posta non è leggibile."_s);
}

// A storage of the compound file: the message, a recipient, an attachment.
class Contenitore
{
public:
    // It takes over the reference to radice, which may be null: esiste tells. The testata must fit
    // the kind of storage, or numero reads its entries from the wrong place.
    Contenitore(GsfInput *radice, Testata testata) : m_radice(radice), m_testata(testata) { }

    // The order counts: elenco may be used only once it is known that there is an input and that
    // it is an infile. A plain stream has a negative number of children.
    bool esiste() const { return m_radice && GSF_IS_INFILE(m_radice.get()) && gsf_infile_num_children(elenco()) >= 0; }
    Contenitore interno(Proprieta quale) const { return {figlio(nome(quale, Archivio)), DellInterno}; }
    QByteArray dati(Proprieta quale, Tipo tipo = Binario) const { return flusso(nome(quale, tipo)); }

    std::vector<Contenitore> parti(QByteArrayView prefisso) const
    {
        QByteArrayList nomi;
        for (int i = 0; i < gsf_infile_num_children(elenco()); ++i)
            nomi << gsf_infile_name_by_index(elenco(), i);
        // Sorting by name gives recipients and attachments a fixed order, whatever the order in
        // the file.
        std::ranges::sort(nomi); // they end in their number
        std::vector<Contenitore> trovate;
        for (const QByteArray &suo : nomi) {
            // An entry with the right name that isn't a storage makes the whole message
            // unreadable, rather than being left out silently.
            if (suo.startsWith(prefisso) && !trovate.emplace_back(figlio(suo), DellaParte).esiste())
                throw illeggibile();
        }
        return trovate;
    }

    QString testo(Proprieta quale) const
    {
        QString letto = QStringDecoder(QStringDecoder::Utf16LE)(dati(quale, Unicode));
        // The same property may be stored as Unicode, as 8-bit text or as binary. A missing stream
        // adds no bytes, so joining the last two gives the one that is there.
        if (letto.isEmpty())
            letto = daUtf8OAnsi(QByteArray(dati(quale, Ansi) + dati(quale)));
        return letto.remove(QChar(0)).replace(u"\r\n"_s, u"\n"_s);
    }

    // The first that is there and holds the character; inside a company an address may be a directory's name.
    QString primo(std::initializer_list<Proprieta> quali, QStringView con = u"") const
    {
        for (const Proprieta quale : quali) {
            if (const QString letto = testo(quale); !letto.isEmpty() && letto.contains(con))
                return letto;
        }
        return {};
    }

    qint64 numero(Proprieta quale) const
    {
        constexpr int passo = 16; // type, property, flags, eight bytes of value
        const QByteArray fisse = flusso("__properties_version1.0");
        // For the message itself the first entry begins at byte 32, with its number at 34 and its
        // value at 40. An incomplete entry at the end isn't read. A missing property gives 0, just
        // like a stored zero.
        for (qsizetype i = m_testata; i + passo <= fisse.size(); i += passo) {
            if (qFromLittleEndian<quint16>(fisse.constData() + i + 2) == quale)
                return qFromLittleEndian<qint64>(fisse.constData() + i + 8);
        }
        return 0;
    }

private:
    static QByteArray nome(Proprieta quale, Tipo tipo)
    {
        return QString::asprintf("__substg1.0_%04X%04X", quale, tipo).toLatin1();
    }
    GsfInfile *elenco() const { return GSF_INFILE(m_radice.get()); }
    GsfInput *figlio(const QByteArray &nome) const { return gsf_infile_child_by_name(elenco(), nome.constData()); }

    // A stream that isn't there gives no bytes, which callers treat as a missing property. One
    // that is there but can't be read throws.
    QByteArray flusso(const QByteArray &nome) const
    {
        const Mime::Oggetto<GsfInput> ingresso(figlio(nome));
        QByteArray letto(ingresso ? gsf_input_size(ingresso.get()) : 0, '\0');
        if (!letto.isEmpty()
            && !gsf_input_read(ingresso.get(), size_t(letto.size()), reinterpret_cast<guint8 *>(letto.data())))
            throw illeggibile();
        return letto;
    }

    Mime::Oggetto<GsfInput> m_radice;
    Testata m_testata;
};

// Declared ahead because allegatoDi and emlDi lead to each other.
QByteArray emlDi(const Contenitore &contenitore, int livello);

QDateTime dataDi(const Contenitore &contenitore)
{
    constexpr qint64 secondiDal1601 = 11'644'473'600;
    for (const Proprieta quale : {Spedito, Ricevuto, Creato}) {
        // The value counts tenths of a microsecond from 1601, and zero or less passes to the next
        // property. For example, 116444736000000000 divided by ten million is 11644473600, and
        // minus secondiDal1601 that is 0, the start of 1970.
        if (const qint64 decimiDiMicrosecondo = contenitore.numero(quale); decimiDiMicrosecondo > 0)
            return QDateTime::fromSecsSinceEpoch(decimiDiMicrosecondo / 10'000'000 - secondiDal1601);
    }
    return {};
}

Allegato allegatoDi(const Contenitore &parte, int livello)
{
    Allegato allegato{parte.primo({NomeLungo, NomeBreve, Nome}), parte.testo(TipoMime), parte.dati(Contenuto),
                      parte.testo(IdContenuto)};
    // For a file, Contenuto is a stream; for a message, it is a storage under the same number but
    // another type. In that case the data read above are replaced by an EML.
    if (const Contenitore interno = parte.interno(Contenuto); interno.esiste()) {
        allegato.dati = emlDi(interno, livello + 1);
        allegato.tipo = u"message/rfc822"_s;
        if (allegato.nome.isEmpty())
            allegato.nome = u"allegato"_s;
        // The ending is what identifies the file later, as the writer sends this type as
        // application/octet-stream: "Verbale" becomes "Verbale.eml".
        if (!allegato.nome.endsWith(u".eml", Qt::CaseInsensitive))
            allegato.nome += u".eml"_s;
    }
    // Only the name is consulted here, not the content. An unknown ending gives
    // application/octet-stream.
    if (allegato.tipo.isEmpty())
        allegato.tipo = QMimeDatabase().mimeTypeForFile(allegato.nome, QMimeDatabase::MatchExtension).name();
    return allegato;
}

// The headers that it travelled with; a line of the server's own may stand before them. Empty without any.
QString intestazioniDi(const Contenitore &contenitore)
{
    // The first line that starts with a word and a colon opens the real headers, and all before it
    // is cut off.
    static const QRegularExpression prima(uR"(^[\w-]+:)"_s, QRegularExpression::MultilineOption);
    const QString tutte = contenitore.testo(Intestazioni);
    const qsizetype inizio = tutte.indexOf(prima);
    return inizio < 0 ? QString() : tutte.sliced(inizio);
}

// They know what the properties lack.
void completa(Messaggio &messaggio, const QString &intestazioni)
{
    if (intestazioni.isEmpty())
        return;
    // The empty line ends the headers, so that they parse as a message without a body.
    const Messaggio viaggiato = Messaggio::leggi(intestazioni.toUtf8() + "\n\n");
    if (messaggio.mittente.indirizzo.isEmpty() && !viaggiato.mittente.indirizzo.isEmpty())
        messaggio.mittente = viaggiato.mittente;
    if (messaggio.intestazioni.isEmpty())
        messaggio.intestazioni = viaggiato.intestazioni;
    if (messaggio.a.isEmpty())
        messaggio.a = viaggiato.a;
}

Messaggio messaggioDi(const Contenitore &contenitore, int livello)
{
    constexpr int massimoLivello = 16;
    // The outermost message has level 0, so 16 levels of attached messages are read, and one more
    // makes the whole file fail.
    if (!contenitore.esiste() || livello > massimoLivello)
        throw illeggibile();
    // The first property that isn't empty wins, so PerContoDiNome goes before NomeMittente. An
    // address must contain an @ too, or the next property is tried.
    Messaggio messaggio{.mittente = {contenitore.primo({PerContoDiNome, NomeMittente}),
                                     contenitore.primo({PerContoDiSmtp, PerContoDi, MittenteSmtp, Mittente}, u"@")},
                        .oggetto = contenitore.testo(Oggetto),
                        .data = dataDi(contenitore),
                        .testo = contenitore.testo(Testo),
                        .html = contenitore.testo(Html)};
    // It comes before the attachments, whose pictures are looked up in this HTML. If the RTF
    // wasn't made from HTML, the field stays empty and the plain text is the body.
    if (messaggio.html.isEmpty())
        messaggio.html = htmlDaRtf(contenitore.dati(Rtf));
    // Messaggio::eml takes the Message-ID of a copy from this list.
    if (const QString id = contenitore.testo(IdMessaggio); !id.isEmpty())
        messaggio.intestazioni.emplace_back(u"Message-ID"_s, id);
    for (const Contenitore &parte : contenitore.parti("__recip_version1.0_")) {
        // Only the two lowest bits count: 2 is cc, 3 is ccn, and 0 or 1 goes to a. The mask also
        // drops the upper half of the eight bytes that numero reads.
        const qint64 tipo = parte.numero(TipoDestinatario) & 3;
        (tipo == 2   ? messaggio.cc
         : tipo == 3 ? messaggio.ccn
                     : messaggio.a)
            << Indirizzo{parte.testo(Nome), parte.primo({RecapitoSmtp, Recapito}, u"@")};
    }
    for (const Contenitore &parte : contenitore.parti("__attach_version1.0_")) {
        const Allegato allegato = allegatoDi(parte, livello);
        const bool mostrata = !allegato.cid.isEmpty() && messaggio.html.contains(u"cid:"_s + allegato.cid);
        (mostrata ? messaggio.immagini : messaggio.allegati) << allegato;
    }
    completa(messaggio, intestazioniDi(contenitore));
    return messaggio;
}

// Of a signed message Outlook keeps the whole content, with the headers that describe it, as the one attachment.
QByteArray emlDi(const Contenitore &contenitore, int livello)
{
    // Folded continuation lines go together with their header. Each line must end in a line feed
    // to match, the last one too.
    static const QRegularExpression delContenuto(uR"(^(MIME-Version|Content-[\w-]+):.*\n([ \t].*\n)*)"_s,
                                                 QRegularExpression::MultilineOption
                                                     | QRegularExpression::CaseInsensitiveOption);
    const std::vector<Contenitore> parti = contenitore.parti("__attach_version1.0_");
    const bool firmato = parti.size() == 1 && contenitore.testo(Classe).endsWith(u".SMIME.MultipartSigned");
    // The signature covers the exact bytes, so this content mustn't be parsed and written again.
    // If it is missing, the message is rebuilt from its properties like any other.
    const QByteArray contenuto = firmato ? parti.front().dati(Contenuto) : QByteArray();
    if (contenuto.isEmpty())
        return messaggioDi(contenitore, livello).eml(Messaggio::Copia);
    QString testata = intestazioniDi(contenitore);
    // Without travelled headers a copy is made just for its header block. The carriage returns are
    // removed so that the empty line after it can be found as two line feeds.
    if (testata.isEmpty())
        testata = QString::fromUtf8(messaggioDi(contenitore, livello).eml(Messaggio::Copia)).remove(u'\r');
    testata = testata.section(u"\n\n"_s, 0, 0).trimmed() + u'\n';
    // No empty line is put between the two: the content begins with its own Content-Type, which
    // takes the place of the headers removed here.
    return testata.remove(delContenuto).replace(u'\n', u"\r\n"_s).toUtf8() + contenuto;
}

} // namespace

QByteArray emlDaMsg(const QByteArray &msg)
{
    gsf_init();
    // With false the library doesn't free the buffer. It still belongs to msg, which has to live
    // until the reading is done.
    const Mime::Oggetto<GsfInput> memoria(
        gsf_input_memory_new(reinterpret_cast<const guint8 *>(msg.constData()), msg.size(), false));
    const Contenitore contenitore(GSF_INPUT(gsf_infile_msole_new(memoria.get(), nullptr)), DelMessaggio);
    if (!contenitore.esiste() || contenitore.testo(Classe).isEmpty()) // old documents and sheets are compound files too
        throw illeggibile();
    return emlDi(contenitore, 0);
}

} // namespace Posta
