/*
 * Keeps an entry's scanned pages as files whose number in the name gives their order; the paths
 * are not stored, so the disk is searched again whenever they are needed. A new entry's pages
 * collect in a temporary folder, and m_scansionate remembers how many there should be. Salva
 * compares that count with the files it finds and puts their contents into a Deposito under the
 * final names. An entry that already has its key works directly on its own files, and the count is
 * not consulted.
 */
#include "protocol/service/page_images.h"

#include "platform/values/files.h"
#include "protocol/service/folders.h"
#include "protocol/service/scanning.h"

namespace Protocollo {

namespace {

constexpr int massimoPagine = 999;

QString filePagina(const QString &percorso, int numero)
{
    return percorso + u"-%1.pic"_s.arg(numero, 3, 10, QChar(u'0'));
}

// They are asked for by name: the folder may hold the pages of every entry there ever was.
QStringList cercaPagine(const QString &percorso, int lacunaMassima)
{
    // With lacunaMassima 5 and pages 1 and 2 found, the search goes on to 8: five missing numbers
    // in a row are bridged, a sixth ends it.
    QStringList trovate;
    for (int numero = 1, ultima = 0; numero <= std::min(massimoPagine, ultima + 1 + lacunaMassima); ++numero) {
        if (QFileInfo::exists(filePagina(percorso, numero))) {
            trovate << filePagina(percorso, numero);
            ultima = numero;
        }
    }
    return trovate;
}

// Closes the gaps.
int rinumeraPagine(const QString &percorso, const QStringList &pagine)
{
    // The list has to be ascending: a page then only moves down, onto a number that is free or
    // just vacated. 001, 003, 004 become 001, 002, 003.
    int numero = 0;
    for (const QString &pagina : pagine) {
        const QString nuova = filePagina(percorso, ++numero);
        if (pagina != nuova && !QFile::rename(pagina, nuova))
            throw Errore(u"Impossibile rinominare il file '"_s + QDir::toNativeSeparators(pagina) + u"'."_s);
    }
    return numero;
}

void esigiTutte(int scansionate, int presenti)
{
    esigi(presenti >= scansionate,
          u"Non si trovano più %1 delle %2 pagine scansionate. Vanno scansionate di nuovo, con \"Immagine\"."_s
              .arg(scansionate - presenti)
              .arg(scansionate));
}

} // namespace

// m_provvisoria is declared before m_percorso and so is initialised first; the path needs the
// folder.
cVekscan::cVekscan(const Sessione &sessione)
    : m_sessione(sessione),
      m_provvisoria(std::make_unique<CartellaProvvisoria>()),
      m_percorso(m_provvisoria->filePath(u"Prot"_s))
{
}

cVekscan::cVekscan(const Sessione &sessione, const Chiave &chiave)
    : m_sessione(sessione), m_percorso(CalcolaPercorso(sessione, chiave))
{
}

QStringList cVekscan::pagine() const
{
    return cercaPagine(m_percorso, 5);
}

void cVekscan::aggiungi(const QImage &pagina)
{
    const int numero = rinumeraPagine(m_percorso, pagine()) + 1;
    if (numero > massimoPagine)
        throw Rifiuto(u"Un protocollo non può avere più di %1 pagine!"_s.arg(massimoPagine));
    creaCartella(QFileInfo(m_percorso).path());
    scriviFile(filePagina(m_percorso, numero), comeJpeg(pagina, 80));
    ++m_scansionate;
}

void cVekscan::togli(int pagina)
{
    QStringList restanti = pagine();
    if (pagina < 0 || pagina >= restanti.size())
        return;
    eliminaFile(restanti.takeAt(pagina));
    --m_scansionate;
    rinumeraPagine(m_percorso, restanti);
}

// A gap as wide as the limit makes the search try all 999 names.
void cVekscan::Elimina()
{
    for (const QString &pagina : cercaPagine(m_percorso, massimoPagine))
        eliminaFile(pagina);
}

void cVekscan::riconta()
{
    if (!Nuovo())
        return;
    // The new count is stored before the check can refuse: with 5 scanned and 3 left the first
    // call refuses, the next compares 3 with 3.
    const int prima = std::exchange(m_scansionate, NumPagine());
    esigiTutte(prima, m_scansionate);
}

Deposito cVekscan::Salva(const Chiave &chiave) const
{
    const QFileInfo definitivo(CalcolaPercorso(m_sessione, chiave));
    Deposito deposito(m_sessione.cartelle, definitivo.path());
    const QStringList inAttesa = Nuovo() ? pagine() : QStringList();
    if (Nuovo())
        esigiTutte(m_scansionate, int(inAttesa.size()));
    // Counted anew, so that a gap among the waiting files does not reach the final names.
    int numero = 0;
    for (const QString &pagina : inAttesa)
        deposito.aggiungi(filePagina(definitivo.fileName(), ++numero), leggiFile(pagina));
    return deposito;
}

QStringList pagineAbbandonate(const Sessione &sessione, const Chiave &chiave)
{
    const QString percorso = CalcolaPercorso(sessione, chiave);
    if (!QFileInfo::exists(filePagina(percorso, 1))) // they are placed in their order
        return {};
    // Another row with this year and number may yield the same path; the pages could then be its
    // own, and none is returned.
    for (const Record &riga : sessione.db.tutte(
             u"SELECT * FROM %1 WHERE anno = ? AND id_prot = ?"_s.arg(chiave.tabella()), chiave.anno, chiave.numero)) {
        if (const Chiave altra = Chiave::di(riga); altra != chiave && CalcolaPercorso(sessione, altra) == percorso)
            return {};
    }
    return cercaPagine(percorso, massimoPagine);
}

} // namespace Protocollo
