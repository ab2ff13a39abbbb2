/*
 * Runs a libcurl transfer on a worker thread while the caller's event loop keeps turning. esegui()
 * clears the last answer, starts trasferisci() on a new QThread and waits for it to finish; a
 * timer meanwhile asks prosegue and turns a no into an interruption request, which
 * fermaSeChiesto() passes on to libcurl. The callbacks fill m_risposta from the worker, so
 * esegui() reads it only after wait().
 */
#include "platform/transfer/transfer.h"

#include "platform/values/loose_thread.h"

#include <QEventLoop>
#include <QThread>

namespace {

constexpr long secondiPerCollegarsi = 30;

template<class M> M *nuova(M *(*crea)())
{
    static const CURLcode avviato = curl_global_init(CURL_GLOBAL_DEFAULT);
    M *maniglia = avviato == CURLE_OK ? crea() : nullptr;
    if (!maniglia)
        throw Errore(u"Impossibile avviare il componente per i collegamenti."_s);
    return maniglia;
}

size_t accoda(char *dati, size_t, size_t quanti, void *dove)
{
    static_cast<QByteArray *>(dove)->append(dati, qsizetype(quanti));
    return quanti;
}

int fermaSeChiesto(void *, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    // libcurl calls this on the thread that performs the transfer, so it is the worker's flag;
    // anything but 0 ends with CURLE_ABORTED_BY_CALLBACK.
    return QThread::currentThread()->isInterruptionRequested();
}

} // namespace

Trasferimento::Trasferimento(std::chrono::seconds silenzio, qsizetype rispostaMassima)
    : m_massimo(rispostaMassima),
      m_motore(nuova(&curl_multi_init), &curl_multi_cleanup),
      m_curl(nuova(&curl_easy_init), &curl_easy_cleanup)
{
    // Without this libcurl may use signals for its timeouts, which doesn't go with several
    // threads.
    imposta(CURLOPT_NOSIGNAL, 1L);
    imposta(CURLOPT_CONNECTTIMEOUT, std::min(secondiPerCollegarsi, long(silenzio.count())));
    imposta(CURLOPT_SERVER_RESPONSE_TIMEOUT, long(silenzio.count()));
    imposta(CURLOPT_LOW_SPEED_LIMIT, 1L);
    imposta(CURLOPT_LOW_SPEED_TIME, long(silenzio.count()));
    if (const QByteArray autorita = qgetenv("SSL_CERT_FILE"); !autorita.isEmpty())
        imposta(CURLOPT_CAINFO, autorita.constData());
    imposta(CURLOPT_ERRORBUFFER, m_dettaglio.data());
    imposta(CURLOPT_WRITEFUNCTION, &ricevi);
    imposta(CURLOPT_WRITEDATA, this);
    imposta(CURLOPT_HEADERFUNCTION, &accoda);
    imposta(CURLOPT_HEADERDATA, &m_risposta.righe);
    imposta(CURLOPT_XFERINFOFUNCTION, &fermaSeChiesto);
    // The progress callback is called only when this is off.
    imposta(CURLOPT_NOPROGRESS, 0L);
}

// libcurl takes leave of the server when the connection goes, and waits for the answer.
Trasferimento::~Trasferimento()
{
    // The easy handle goes first; the lambda merely owns the multi handle, whose cleanup then
    // happens on the loose thread.
    m_curl.reset();
    ThreadLiberi::avvia([motore = std::move(m_motore)] {}).detach();
}

void Trasferimento::accedi(const QString &utente, const QString &password)
{
    // libcurl copies strings, so the temporary may go at once.
    imposta(CURLOPT_USERNAME, utente.toUtf8().constData());
    imposta(CURLOPT_PASSWORD, password.toUtf8().constData());
}

size_t Trasferimento::ricevi(char *dati, size_t, size_t quanti, void *trasferimento)
{
    auto &suo = *static_cast<Trasferimento *>(trasferimento);
    // Taking fewer bytes than offered makes libcurl stop with CURLE_WRITE_ERROR.
    return suo.m_risposta.dati.append(dati, qsizetype(quanti)).size() > suo.m_massimo ? 0 : quanti;
}

// Left to itself, libcurl sleeps up to a second before it opens many an FTP data channel, or hears that it is to stop.
CURLcode Trasferimento::trasferisci()
{
    constexpr int millisecondi = 5;
    CURLM *motore = m_motore.get();
    int inCorso = 0;
    CURLMcode stato = curl_multi_add_handle(motore, m_curl.get());
    while (stato == CURLM_OK && curl_multi_perform(motore, &inCorso) == CURLM_OK && inCorso > 0)
        stato = curl_multi_poll(motore, nullptr, 0, millisecondi, nullptr);
    const CURLMsg *fine = curl_multi_info_read(motore, &inCorso);
    // No message is there when the loop ended on an error of the multi handle.
    const CURLcode esito = fine ? fine->data.result : CURLE_FAILED_INIT;
    // Must be taken out before the next request can add it again; the connection stays with the
    // multi handle.
    curl_multi_remove_handle(motore, m_curl.get());
    return esito;
}

// libcurl waits for some answers without giving the control back, so it gets a thread of its own.
Trasferimento::Risposta Trasferimento::esegui(const std::function<bool()> &prosegue)
{
    m_risposta = {};
    m_dettaglio[0] = '\0';
    const std::unique_ptr<QThread> lavoro(QThread::create([this] { m_risposta.esito = trasferisci(); }));
    QEventLoop attesa;
    // The signal comes from the worker, so quit() is queued here: a transfer that ends before
    // exec() begins still ends the wait.
    QObject::connect(lavoro.get(), &QThread::finished, &attesa, &QEventLoop::quit);
    QTimer sguardo;
    sguardo.callOnTimeout([&] {
        if (!prosegue())
            lavoro->requestInterruption();
    });
    if (prosegue)
        sguardo.start(std::chrono::milliseconds(50));
    lavoro->start();
    attesa.exec(QEventLoop::ExcludeUserInputEvents);
    lavoro->wait();
    m_risposta.dettaglio =
        QString::fromUtf8(m_dettaglio[0] ? m_dettaglio.data() : curl_easy_strerror(m_risposta.esito));
    return std::exchange(m_risposta, {});
}
