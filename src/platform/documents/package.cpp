/*
 * Holds an Office file as a zip archive in memory, with changed parts kept beside it. Reading
 * prefers a changed part to the one in the archive. Saving builds a new archive from the untouched
 * entries, the changed parts and, if given, one long part delivered in pieces. libzip fetches all
 * this only when the new archive is closed, so every source must live and stay unchanged until
 * then.
 */
#include "platform/documents/package.h"

#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "platform/values/unreadable_file.h"

#include <QtEndian>

#include <malloc.h>
#include <zip.h>

namespace {

// A thousand letters take and return the same memory a thousand times: asking the system for it again and again would
// cost more than writing them.
const bool memoriaTenuta =
    mallopt(M_MMAP_THRESHOLD, 4 * 1024 * 1024) != 0 && mallopt(M_TRIM_THRESHOLD, 64 * 1024 * 1024) != 0;

// How large a part may claim to be. Honest XML shrinks some twenty times in the archive; a trap a thousand times.
quint64 limitePerParte(qsizetype archivio)
{
    // An archive of 50 kB may hold parts of up to 16 MB, one of 1 MB up to 100 MB, and from 4 MB
    // on the limit stays at 400 MB.
    constexpr quint64 mega = 1024 * 1024;
    return std::clamp(100 * quint64(archivio), 16 * mega, 400 * mega);
}

[[noreturn]] void nonScrivibile(const QString &percorso, const char *motivo)
{
    throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(percorso),
                                                              QString::fromLocal8Bit(motivo)));
}

// The older file stays when the user stops it.
void comprimi(zip_t *archivio, const QString &percorso)
{
    LavoroLungo lavoro(u"Scrittura del documento"_s);
    // Asked by libzip while it closes the archive; anything but zero stops the writing, and
    // zip_close then fails with ZIP_ER_CANCELLED.
    const auto fermato = [](zip_t *, void *suo) { return int(!static_cast<LavoroLungo *>(suo)->prosegue()); };
    zip_register_cancel_callback_with_state(archivio, fermato, nullptr, &lavoro);
    if (zip_close(archivio) == 0)
        return;
    if (zip_error_code_zip(zip_get_error(archivio)) == ZIP_ER_CANCELLED)
        throw Interrotto();
    nonScrivibile(percorso, zip_strerror(archivio));
}

// Gives the archive the text of a long part, one piece after the other.
class APezzi
{
public:
    // Keeps only a reference: the pieces must outlive the object.
    explicit APezzi(const std::vector<QByteArray> &pezzi) : m_pezzi(pezzi) { }

    static zip_int64_t rispondi(void *suo, void *dati, zip_uint64_t quanti, zip_source_cmd_t comando)
    {
        APezzi &io = *static_cast<APezzi *>(suo);
        switch (comando) {
        // Starts again at the first piece, so that the source can be opened more than once.
        case ZIP_SOURCE_OPEN:
            io.m_prossimo = 0;
            io.m_resto = {};
            return 0;
        case ZIP_SOURCE_READ: return io.leggi(static_cast<char *>(dati), qsizetype(quanti));
        case ZIP_SOURCE_STAT: {
            auto &stato = *static_cast<zip_stat_t *>(dati);
            zip_stat_init(&stato);
            stato.size = io.lunghezza();
            stato.valid = ZIP_STAT_SIZE;
            return sizeof stato;
        }
        case ZIP_SOURCE_SUPPORTS: return ZIP_SOURCE_SUPPORTS_READABLE;
        // Closing and freeing need nothing, since the object belongs to salva.
        default: return 0;
        }
    }

private:
    zip_int64_t leggi(char *dove, qsizetype quanti)
    {
        // Only one piece is unpacked at a time, and a read gives at most the rest of it. Zero
        // bytes mean the end to libzip, so no piece may be empty.
        if (m_resto.isEmpty() && m_prossimo < m_pezzi.size()) {
            m_pezzo = qUncompress(m_pezzi[m_prossimo++]);
            // m_resto only points into m_pezzo, which therefore has to be a member and may change
            // only once the rest is used up.
            m_resto = m_pezzo;
        }
        quanti = std::min(quanti, m_resto.size());
        std::memcpy(dove, m_resto.data(), size_t(quanti));
        m_resto = m_resto.sliced(quanti);
        return quanti;
    }
    zip_uint64_t lunghezza() const
    {
        zip_uint64_t insieme = 0;
        for (const QByteArray &pezzo : m_pezzi)
            insieme += qFromBigEndian<quint32>(pezzo.constData()); // qCompress writes it in front
        return insieme;
    }

    const std::vector<QByteArray> &m_pezzi;
    size_t m_prossimo = 0;
    QByteArray m_pezzo;
    QByteArrayView m_resto;
};

} // namespace

Pacchetto::Pacchetto(const QString &percorso) : m_percorso(percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw FileIllegibile(percorso, file.errorString());
    const QByteArray contenuto = file.readAll();
    m_limite = limitePerParte(contenuto.size());

    zip_error_t errore;
    zip_error_init(&errore);
    zip_source_t *origine = zip_source_buffer_create(contenuto.constData(), zip_uint64_t(contenuto.size()), 0, &errore);
    zip_t *archivio = origine ? zip_open_from_source(origine, ZIP_RDONLY, &errore) : nullptr;
    zip_error_fini(&errore);
    if (!archivio) {
        // A failed opening leaves the source with the caller, who has to free it; after a
        // successful one the archive owns it.
        zip_source_free(origine);
        throw FileIllegibile(percorso, u"non è un documento valido."_s);
    }
    // The archive reads from the buffer as long as it is open.
    m_archivio.reset(archivio, [contenuto](zip_t *aperto) { zip_discard(aperto); });
    // A name's position in m_lette is its index in the archive; leggi, data and salva count on
    // that.
    for (zip_int64_t i = 0; i < zip_get_num_entries(archivio, 0); ++i)
        m_lette << QString::fromUtf8(zip_get_name(archivio, zip_uint64_t(i), 0));
}

QByteArray Pacchetto::leggi(const QString &parte) const
{
    if (const auto scritta = m_scritte.constFind(parte); scritta != m_scritte.cend())
        return *scritta;
    const qsizetype posizione = m_lette.indexOf(parte);
    // A missing part is no error here but gives empty content.
    if (posizione < 0)
        return {};
    zip_stat_t dati;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t *)> aperta(
        zip_fopen_index(m_archivio.get(), zip_uint64_t(posizione), 0), zip_fclose);
    if (!aperta || zip_stat_index(m_archivio.get(), zip_uint64_t(posizione), 0, &dati) != 0)
        throw FileIllegibile(m_percorso, u"è danneggiato (%1)."_s.arg(parte));
    // Checked before the memory is requested, since the size is only what the archive claims.
    if (dati.size > m_limite)
        throw FileIllegibile(m_percorso, u"il contenuto è troppo grande (%1)."_s.arg(parte));
    QByteArray contenuto(qsizetype(dati.size), Qt::Uninitialized);
    char oltre = 0; // the checksum is compared only by a read that meets the end
    if (zip_fread(aperta.get(), contenuto.data(), dati.size) != zip_int64_t(dati.size)
        || zip_fread(aperta.get(), &oltre, 1) != 0)
        throw FileIllegibile(m_percorso, u"è danneggiato (%1)."_s.arg(parte));
    return contenuto;
}

// Looks only in the archive: for a part that was changed since, it still gives the older date.
QDateTime Pacchetto::data(const QString &parte) const
{
    zip_stat_t dati;
    const qsizetype posizione = m_lette.indexOf(parte);
    const bool nota = posizione >= 0 && zip_stat_index(m_archivio.get(), zip_uint64_t(posizione), 0, &dati) == 0
                      && (dati.valid & ZIP_STAT_MTIME) != 0;
    return nota ? QDateTime::fromSecsSinceEpoch(dati.mtime) : QDateTime();
}

// True if both share the same opened archive and every part that the other one changed has the
// same content here. Parts changed only here do not count against it.
bool Pacchetto::comprende(const Pacchetto &altro) const
{
    const auto uguale = [&](const QString &parte) { return m_scritte.value(parte) == altro.m_scritte.value(parte); };
    return m_archivio == altro.m_archivio && std::ranges::all_of(altro.m_scritte.keys(), uguale);
}

void Pacchetto::salva(const QString &percorso, const Lunga &lunga) const
{
    rifiutaDatabaseAperto(percorso);
    APezzi testo(lunga.pezzi); // the archive still asks it when it is closed
    int codice = 0;
    std::unique_ptr<zip_t, void (*)(zip_t *)> nuovo(
        zip_open(QFile::encodeName(percorso).constData(), ZIP_CREATE | ZIP_TRUNCATE, &codice), zip_discard);
    if (!nuovo) {
        zip_error_t errore;
        zip_error_init_with_code(&errore, codice);
        const QByteArray motivo = zip_error_strerror(&errore);
        zip_error_fini(&errore);
        nonScrivibile(percorso, motivo.constData());
    }

    // Once added, a source belongs to the archive; if adding fails, it must be freed here.
    const auto aggiungi = [&](const QString &parte, zip_source_t *origine) {
        const zip_int64_t posizione = zip_file_add(nuovo.get(), parte.toUtf8().constData(), origine, ZIP_FL_ENC_UTF_8);
        if (posizione < 0) {
            zip_source_free(origine);
            nonScrivibile(percorso, zip_strerror(nuovo.get()));
        }
        return zip_uint64_t(posizione);
    };
    // The long part is left out of this loop and the next, so that its name does not come twice
    // into the archive.
    for (qsizetype i = 0; i < m_lette.size(); ++i) {
        if (!m_scritte.contains(m_lette[i]) && m_lette[i] != lunga.nome)
            aggiungi(m_lette[i], zip_source_zip(nuovo.get(), m_archivio.get(), zip_uint64_t(i), 0, 0, -1));
    }
    // Letters are written by the thousand and read once: fast before small.
    const auto scritta = [&](const QString &parte, zip_source_t *origine) {
        zip_set_file_compression(nuovo.get(), aggiungi(parte, origine), ZIP_CM_DEFLATE, 1);
    };
    for (const auto &[parte, contenuto] : m_scritte.asKeyValueRange()) {
        // The buffers are not copied: libzip reads straight from m_scritte while closing.
        if (parte != lunga.nome)
            scritta(parte, zip_source_buffer(nuovo.get(), contenuto.constData(), zip_uint64_t(contenuto.size()), 0));
    }
    if (!lunga.pezzi.empty())
        scritta(lunga.nome, zip_source_function(nuovo.get(), &APezzi::rispondi, &testo));
    comprimi(nuovo.get(), percorso);
    // After a successful close the handle is already freed, so the pointer must let go of it
    // without calling zip_discard. If comprimi throws, this line is not reached and zip_discard
    // cleans up.
    static_cast<void>(nuovo.release());
}
