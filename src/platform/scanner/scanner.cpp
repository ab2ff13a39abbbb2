#include "platform/scanner/scanner.h"

#include "platform/values/error.h"
#include "platform/values/long_work.h"
#include "platform/values/loose_thread.h"

#include <sane/sane.h>
#include <sane/saneopts.h>

#include <csignal>
#include <future>

namespace {

void controlla(SANE_Status stato)
{
    static const std::map<SANE_Status, QString> motivi{
        {SANE_STATUS_DEVICE_BUSY, u"è occupato"_s},
        {SANE_STATUS_JAMMED, u"la carta è inceppata"_s},
        {SANE_STATUS_COVER_OPEN, u"il coperchio è aperto"_s},
        {SANE_STATUS_IO_ERROR, u"non risponde"_s},
        {SANE_STATUS_INVAL, u"non è collegato o non accetta le impostazioni"_s},
        {SANE_STATUS_ACCESS_DENIED, u"l'accesso è negato"_s}};
    if (stato == SANE_STATUS_GOOD)
        return;
    const QString motivo = motivi.contains(stato) ? motivi.at(stato) : QString::fromUtf8(sane_strstatus(stato));
    throw Errore(u"Errore dello scanner: "_s + motivo + u'.');
}

// Their threads may hold a lock of the C library, for which an orderly end would wait for ever.
void contaDriver()
{
    static const int finoAllaFine = ++ThreadLiberi::alLavoro;
    std::ignore = finoAllaFine;
}

// Loading the drivers takes seconds, so they stay until the program ends.
void caricaDriver()
{
    contaDriver();
    // After a stop a driver's thread may still write to its closed pipe. Merely ignoring the signal would not last:
    // drivers put the deadly default back.
    std::signal(SIGPIPE, [](int) {});
    static const SANE_Status stato = sane_init(nullptr, nullptr);
    controlla(stato);
}

// What a driver calls an option. One that it lacks or doesn't let us set stays as it is.
class Opzione
{
public:
    Opzione(SANE_Handle scanner, std::string_view nome) : m_scanner(scanner)
    {
        for (; (m_forma = sane_get_option_descriptor(scanner, m_numero)); ++m_numero) {
            if (m_forma->name && m_forma->name == nome && SANE_OPTION_IS_ACTIVE(m_forma->cap))
                break;
        }
    }

    // The first of the driver's choices that fits.
    bool scegli(const std::function<bool(const QString &)> &adatta)
    {
        if (!m_forma || m_forma->constraint_type != SANE_CONSTRAINT_STRING_LIST)
            return false;
        for (const SANE_String_Const *scelta = m_forma->constraint.string_list; *scelta; ++scelta) {
            if (adatta(QString::fromUtf8(*scelta))) {
                imposta(QByteArray(*scelta).leftJustified(m_forma->size, '\0').data());
                return true;
            }
        }
        return false;
    }

    // Returns what the driver has made of it.
    int numero(int voluto)
    {
        if (!m_forma || m_forma->size != sizeof(SANE_Word))
            return voluto;
        const bool conVirgola = m_forma->type == SANE_TYPE_FIXED;
        SANE_Word valore = conVirgola ? SANE_FIX(voluto) : voluto;
        imposta(&valore);
        controlla(sane_control_option(m_scanner, m_numero, SANE_ACTION_GET_VALUE, &valore, nullptr));
        return conVirgola ? qRound(SANE_UNFIX(valore)) : valore;
    }

    // A length in millimetres, as far as the scanner reaches.
    void almeno(int millimetri)
    {
        if (!m_forma || m_forma->unit != SANE_UNIT_MM || m_forma->size != sizeof(SANE_Word)
            || m_forma->constraint_type != SANE_CONSTRAINT_RANGE)
            return;
        SANE_Word attuale = 0;
        controlla(sane_control_option(m_scanner, m_numero, SANE_ACTION_GET_VALUE, &attuale, nullptr));
        SANE_Word voluto = std::min(m_forma->type == SANE_TYPE_FIXED ? SANE_FIX(millimetri) : millimetri,
                                    m_forma->constraint.range->max);
        if (attuale < voluto)
            imposta(&voluto);
    }

private:
    void imposta(void *valore)
    {
        if (SANE_OPTION_IS_SETTABLE(m_forma->cap))
            controlla(sane_control_option(m_scanner, m_numero, SANE_ACTION_SET_VALUE, valore, nullptr));
    }

    SANE_Handle m_scanner;
    int m_numero = 1;
    const SANE_Option_Descriptor *m_forma = nullptr;
};

// A driver may start with a smaller area, such as the American sheet, and cut off the foot of a page.
void copriA4(SANE_Handle scanner)
{
    for (const char *larghezza : {SANE_NAME_PAGE_WIDTH, SANE_NAME_SCAN_BR_X})
        Opzione(scanner, larghezza).almeno(210);
    for (const char *altezza : {SANE_NAME_PAGE_HEIGHT, SANE_NAME_SCAN_BR_Y})
        Opzione(scanner, altezza).almeno(297);
}

bool eAlimentatore(const QString &sorgente)
{
    return sorgente.contains(u"ADF") || sorgente.contains(u"feeder", Qt::CaseInsensitive);
}

// Sheet-fed scanners don't know beforehand how many lines there will be.
QImage immagineDa(const QByteArray &dati, const SANE_Parameters &forma)
{
    const bool colori = forma.format == SANE_FRAME_RGB;
    if ((!colori && forma.format != SANE_FRAME_GRAY) || (forma.depth != 8 && (colori || forma.depth != 1))
        || forma.bytes_per_line <= 0 || dati.size() < forma.bytes_per_line)
        throw Errore(u"Errore dello scanner: il formato dell'immagine non è previsto."_s);
    const auto formato = colori             ? QImage::Format_RGB888
                         : forma.depth == 1 ? QImage::Format_Mono
                                            : QImage::Format_Grayscale8;
    QImage immagine = QImage(reinterpret_cast<const uchar *>(dati.constData()), forma.pixels_per_line,
                             int(dati.size() / forma.bytes_per_line), forma.bytes_per_line, formato)
                          .copy();
    if (forma.depth == 1)
        immagine.setColorTable({qRgb(255, 255, 255), qRgb(0, 0, 0)});
    return immagine;
}

std::vector<Scanner::Dispositivo> chiediAiDriver()
{
    caricaDriver();
    const SANE_Device **trovati = nullptr;
    controlla(sane_get_devices(&trovati, SANE_FALSE));
    std::vector<Scanner::Dispositivo> elenco;
    for (; *trovati; ++trovati) {
        const SANE_Device &trovato = **trovati;
        elenco.push_back({QString::fromUtf8(trovato.name),
                          QString::fromUtf8(trovato.vendor) + u' ' + QString::fromUtf8(trovato.model)});
    }
    return elenco;
}

// A search that the user has stopped goes on, and serves the next one: the drivers take one call at a time.
std::future<std::vector<Scanner::Dispositivo>> ricerca;
std::vector<Scanner::Dispositivo> noti;

} // namespace

bool Scanner::giaCercati()
{
    if (!noti.empty())
        return true;
    if (!ricerca.valid()) {
        contaDriver(); // the program may end before the search has begun
        ricerca = std::async(std::launch::async, chiediAiDriver);
    }
    return ricerca.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::vector<Scanner::Dispositivo> Scanner::dispositivi()
{
    for (LavoroLungo attesa(u"Ricerca dello scanner"_s); !giaCercati(); attesa.vaiA())
        ricerca.wait_for(std::chrono::milliseconds(20));
    if (noti.empty())
        noti = ricerca.get();
    return noti;
}

void Scanner::dimentica()
{
    noti.clear();
}

Scanner::Scanner(const QString &nome, const Opzioni &opzioni)
{
    caricaDriver();
    const SANE_Status stato = sane_open(nome.toUtf8().constData(), &m_maniglia);
    if (stato != SANE_STATUS_GOOD)
        dimentica(); // plugged in again, it has another name
    controlla(stato);
    auto chiudi = qScopeGuard([this] { sane_close(m_maniglia); });

    Opzione sorgente(m_maniglia, SANE_NAME_SCAN_SOURCE);
    m_alimentatore = opzioni.alimentatore && sorgente.scegli(eAlimentatore);
    if (!m_alimentatore)
        sorgente.scegli(std::not_fn(eAlimentatore));
    Opzione(m_maniglia, SANE_NAME_SCAN_MODE).scegli([&](const QString &modo) {
        return modo.contains(opzioni.colori ? u"color" : u"gray", Qt::CaseInsensitive);
    });
    Opzione(m_maniglia, SANE_NAME_BIT_DEPTH).numero(8);
    m_risoluzione = std::max(1, Opzione(m_maniglia, SANE_NAME_SCAN_RESOLUTION).numero(opzioni.risoluzione));
    copriA4(m_maniglia);
    chiudi.dismiss();
}

Scanner::~Scanner()
{
    sane_cancel(m_maniglia);
    sane_close(m_maniglia);
}

std::optional<QImage> Scanner::pagina(const Avanza &avanza)
{
    // A feeder goes on from sheet to sheet; everything else ends the scanner's job.
    auto termina = qScopeGuard([this] { sane_cancel(m_maniglia); });
    SANE_Status stato = sane_start(m_maniglia);
    SANE_Parameters forma{};
    if (stato == SANE_STATUS_GOOD)
        stato = sane_get_parameters(m_maniglia, &forma);

    const qint64 attesi = qint64(forma.bytes_per_line) * forma.lines;
    QByteArray dati;
    std::vector<SANE_Byte> blocco(1 << 16);
    while (stato == SANE_STATUS_GOOD) {
        SANE_Int letti = 0;
        stato = sane_read(m_maniglia, blocco.data(), SANE_Int(blocco.size()), &letti);
        dati.append(reinterpret_cast<const char *>(blocco.data()), letti);
        if (avanza && !avanza(attesi > 0 ? int(dati.size() * 100 / attesi) : 0))
            return std::nullopt;
    }
    if (stato == SANE_STATUS_NO_DOCS || stato == SANE_STATUS_CANCELLED)
        return std::nullopt;
    if (stato != SANE_STATUS_EOF)
        controlla(stato);

    QImage immagine = immagineDa(dati, forma);
    immagine.setDotsPerMeterX(qRound(m_risoluzione / 0.0254));
    immagine.setDotsPerMeterY(immagine.dotsPerMeterX());
    if (m_alimentatore)
        termina.dismiss();
    return immagine;
}
