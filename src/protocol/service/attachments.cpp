/*
 * Manages the attachments of one protocol entry, from the moment they are added until they lie in
 * the entry's folder. New ones wait in a provisional folder, while saved ones are listed from the
 * real one; m_allegati holds both, told apart by flNuovo. On saving, numera() fixes the key,
 * chiediSegnature() puts its questions, SalvaAllegati() prepares a Deposito for the caller to
 * finish, and EliminaTemp() returns the object to the state on disk. Removing a saved attachment,
 * or adding a scan to a saved entry, takes effect in the folder at once.
 */
#include "protocol/service/attachments.h"

#include "core/setting_names.h"
#include "platform/pdf/pdf_stamp.h"
#include "platform/values/files.h"
#include "protocol/service/fingerprint.h"
#include "protocol/service/folders.h"
#include "protocol/service/logs.h"
#include "protocol/service/message_stamp.h"
#include "protocol/service/scanning.h"

namespace Protocollo {

namespace {

// The folder's listing would never show it again, or it would lie somewhere else.
void controllaNome(const QString &nome)
{
    // The fingerprint's ending is refused because TrovaAllegati() skips files that bear it.
    if (nome.isEmpty() || nome.startsWith(u'.') || nome.endsWith(estensioneImpronta) || nome.contains(u'/')
        || nome.contains(u'\\'))
        throw Rifiuto(u"Un allegato non può chiamarsi '%1'!"_s.arg(nome));
}

QString improntaSePossibile(const QString &percorso)
try {
    return CalcolaImpronta(percorso);
} catch (const Errore &) {
    // An unreadable file gets an empty fingerprint and does not stop the listing.
    return {};
}

} // namespace

void aggiungiNumerato(FileNominati &file, const QString &nome, const QByteArray &contenuto)
{
    const QString base = nome.endsWith(estensioneImpronta) ? nome + u".txt"_s : nome; // it would pass for ours
    QString libero = base;
    // Captures libero by reference, so each round tests the latest candidate. If "A.pdf" is there,
    // "a.pdf" becomes "2_a.pdf", and the next one "3_a.pdf".
    const auto uguale = [&](const auto &altro) { return libero.compare(altro.first, Qt::CaseInsensitive) == 0; };
    for (int copia = 2; std::ranges::any_of(file, uguale); ++copia)
        libero = u"%1_"_s.arg(copia) + base;
    file.emplace_back(libero, contenuto);
}

// The temporary Lettura lives until the other constructor has finished, so everything read there
// falls within it.
cDocumento::cDocumento(const Sessione &sessione, const Chiave &chiave, QDate DtProtocollo, bool Nuovo)
    : cDocumento(Lettura(sessione.db), sessione, chiave, DtProtocollo, Nuovo)
{
}

cDocumento::cDocumento(const Lettura &, const Sessione &sessione, const Chiave &chiave, QDate DtProtocollo, bool Nuovo)
    : m_sessione(sessione),
      m_segnatura(ParametriSegnatura::leggi(sessione.impostazioni(Impostazioni::ProtocolloSegnatura))),
      m_impronte(informatico(sessione)),
      m_primoAnnoUnico(sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica)),
      m_chiave(chiave),
      m_data(DtProtocollo),
      m_nuovo(Nuovo)
{
    // Wrong stamping parameters are reported but do not prevent the entry from being opened.
    if (!m_segnatura.validi())
        sessione.dialogo.mostra(
            u"Attenzione, parametri errati sulla assegnazione automatica della segnatura su file PDF!"_s,
            Icona::Errore);
    TrovaAllegati();
}

QString cDocumento::Cartella() const
{
    // Depends on the current key, so numera() can change the folder. With 2015 as the first year,
    // 2015 passes true and 2014 false.
    return cartellaAllegati(m_sessione, m_chiave, m_chiave.anno >= m_primoAnnoUnico);
}

bool cDocumento::flSegnatura() const
{
    return std::ranges::any_of(
        m_allegati, [](const cAllegato &allegato) { return QDir::match(u"segnatura*.xml"_s, allegato.Key); });
}

// Prefers the exact spelling and falls back on one that differs only in capitals. Returns the end
// of m_allegati if there is neither.
std::vector<cAllegato>::const_iterator cDocumento::cerca(const QString &nome) const
{
    // Files that came into the folder by other ways may differ in their capitals alone.
    const auto esatto = std::ranges::find(m_allegati, nome, &cAllegato::Key);
    if (esatto != m_allegati.end())
        return esatto;
    return std::ranges::find_if(
        m_allegati, [&](const cAllegato &allegato) { return allegato.Key.compare(nome, Qt::CaseInsensitive) == 0; });
}

// Throws if the name is unknown. The reference points into m_allegati and does not survive a
// change of that list.
const cAllegato &cDocumento::allegato(const QString &nome) const
{
    const auto trovato = cerca(nome);
    if (trovato == m_allegati.end())
        throw Errore(u"L'allegato '%1' non esiste."_s.arg(nome));
    return *trovato;
}

QStringList cDocumento::nomi() const
{
    QStringList nomi;
    for (const cAllegato &allegato : m_allegati)
        nomi << allegato.Key;
    return nomi;
}

// Reads the saved attachments afresh and keeps the pending ones, so it can be called again at any
// time before saving. Returns the number of both together.
int cDocumento::TrovaAllegati(bool flImpronta)
{
    std::erase_if(m_allegati, [](const cAllegato &allegato) { return !allegato.flNuovo; });
    std::vector<cAllegato> salvati;
    // A new entry has nothing in a folder of its own yet, so none is read.
    for (const QFileInfo &file : m_nuovo ? QFileInfoList() : QDir(Cartella()).entryInfoList(QDir::Files)) {
        // Leaves out fingerprints, files waiting to be replaced, and files whose name a pending
        // attachment already has. Saved files are gathered apart, so two that differ only in
        // capitals both appear.
        if (!file.fileName().endsWith(estensioneImpronta) && !m_sostituiti.contains(file.fileName())
            && cerca(file.fileName()) == m_allegati.end())
            salvati.push_back({file.fileName(), file.filePath(), false,
                               flImpronta ? improntaSePossibile(file.filePath()) : QString()});
    }
    // Saved attachments come before the pending ones.
    m_allegati.insert(m_allegati.begin(), salvati.begin(), salvati.end());
    return int(m_allegati.size());
}

cAllegato cDocumento::inAttesa(const QString &nome, const QByteArray &contenuto)
{
    controllaNome(nome);
    // The provisional folder is made only when the first attachment needs it.
    if (!m_provvisoria)
        m_provvisoria = std::make_unique<CartellaProvvisoria>();
    // A numbered subfolder for each keeps the real file name and lets a replacement have the same
    // name as an earlier pending file.
    const QString cartella = m_provvisoria->filePath(QString::number(++m_aggiunti));
    creaCartella(cartella);
    const cAllegato nuovo{nome, cartella + u'/' + nome, true};
    scriviFile(nuovo.FullPathName, contenuto);
    return nuovo;
}

cAllegato cDocumento::NuovoAllegato(const QString &percorso)
{
    // The content is copied now, so later changes to the source file have no effect.
    return NuovoAllegato(QFileInfo(percorso).fileName(), leggiFile(percorso));
}

cAllegato cDocumento::NuovoAllegato(const QString &nome, const QByteArray &contenuto)
{
    // cerca() ignores capitals, so "Atto.pdf" is refused beside "atto.pdf".
    if (cerca(nome) != m_allegati.end())
        throw Rifiuto(u"Esiste già un allegato con lo stesso nome!"_s);
    // The file is written first; if that fails, the list stays as it was.
    m_allegati.push_back(inAttesa(nome, contenuto));
    annota(u"Inserito"_s, nome, false);
    return m_allegati.back();
}

void cDocumento::RimuoviAllegato(const QString &nome)
{
    // A copy, not a reference, because it is used until the entry is erased from the list. Its
    // path decides whether the provisional or the real folder is worked on.
    const cAllegato tolto = allegato(nome);
    Deposito deposito(m_sessione.cartelle, QFileInfo(tolto.FullPathName).path());
    deposito.togli(tolto.Key);
    deposito.togli(tolto.Key + estensioneImpronta);
    deposito.metti();
    // Noted before the confirmation, so a failure to log leaves the removal unconfirmed. For a
    // pending attachment the note waits for the save.
    annota(u"Rimosso"_s, tolto.Key, !tolto.flNuovo);
    deposito.conferma();
    m_allegati.erase(cerca(nome));
}

void cDocumento::sostituisciTutti(const FileNominati &file)
{
    std::vector<cAllegato> nuovi;
    // All replacements are written before the list changes, so a refused name leaves the old
    // attachments in place. Duplicates are not checked here, unlike in NuovoAllegato().
    for (const auto &[nome, contenuto] : file)
        nuovi.push_back(inAttesa(nome, contenuto));
    for (const cAllegato &vecchio : std::exchange(m_allegati, nuovi)) {
        // Saved files stay on disk until SalvaAllegati() removes them; until then TrovaAllegati()
        // must not list them again.
        if (!vecchio.flNuovo)
            m_sostituiti << vecchio.Key;
        annota(u"Rimosso"_s, vecchio.Key, false);
    }
    for (const cAllegato &nuovo : nuovi)
        annota(u"Inserito"_s, nuovo.Key, false);
}

bool cDocumento::inArchivio() const
{
    // Replaced files still count, since they are in the folder until the save. An entry without
    // attachments gives false.
    return !m_sostituiti.isEmpty() || !std::ranges::all_of(m_allegati, &cAllegato::flNuovo);
}

// What has happened in the folder is logged whether or not the entry is saved afterwards.
void cDocumento::annota(const QString &azione, const QString &nome, bool giaSuDisco)
{
    const QString riga = azione + u" allegato ["_s + nome + u"]\r\n"_s;
    // What is already done on disk goes to the log at once; the rest collects in m_modifiche.
    if (giaSuDisco)
        RegProtModifica(m_sessione, m_chiave, u"ALLEGATI:\r\n"_s + riga);
    else
        m_modifiche += riga;
}

// Must come before SalvaAllegati(), because the folder and the stamp are both derived from these
// two values.
void cDocumento::numera(const Chiave &chiave, QDate DtProtocollo)
{
    m_chiave = chiave;
    m_data = DtProtocollo;
}

void cDocumento::deposita(Deposito &deposito, const QString &nome, const QByteArray &contenuto) const
{
    // The fingerprint is taken from the file as the deposit wrote it, so it covers the stamped
    // content.
    const QString scritto = deposito.aggiungi(nome, contenuto);
    if (m_impronte)
        deposito.aggiungi(nome + estensioneImpronta, CalcolaImpronta(scritto).toLatin1() + "\r\n");
    else
        deposito.togli(nome + estensioneImpronta); // it would accuse the new content
}

bool cDocumento::daSegnare(const Segnatura &segnatura, const cAllegato &allegato) const
{
    // A saved attachment is stamped only if the settings include those already archived, and one
    // the user declined is left out.
    return segnatura.riguarda(allegato.Key) && (allegato.flNuovo || segnatura.ancheGiaArchiviati())
           && !m_senzaSegnatura.contains(allegato.Key);
}

// Puts its questions ahead of SalvaAllegati(), which reads the answers through daSegnare() and
// does not ask again.
void cDocumento::chiediSegnature()
{
    m_senzaSegnatura.clear();
    const Segnatura segnatura(m_sessione, m_segnatura, m_chiave, m_data);
    for (const cAllegato &allegato : m_allegati) {
        // The order of the conditions spares work: the file is read only if it is a message due
        // for stamping, and the question comes only if its stamp box is damaged. A refusal leaves
        // the message without a new stamp.
        if (allegato.Key.endsWith(u".eml", Qt::CaseInsensitive) && daSegnare(segnatura, allegato)
            && riquadroGuasto(leggiFile(allegato.FullPathName))
            && !m_sessione.dialogo.conferma(
                u"Non riesco a trovare il tag relativo al protocollo. Vuoi inserire una nuova segnatura?"_s))
            m_senzaSegnatura << allegato.Key;
    }
}

// The returned deposit is only prepared; the caller has to put it in place and confirm it. Notices
// about stamping are held in m_avvisi until EliminaTemp().
Deposito cDocumento::SalvaAllegati(const Classificazione &classificazione)
{
    m_avvisi.clear();
    Deposito deposito(m_sessione.cartelle, Cartella());
    // Removals come before additions, since a new attachment may have the name of one it replaces.
    for (const QString &nome : m_sostituiti) {
        deposito.togli(nome);
        deposito.togli(nome + estensioneImpronta);
    }
    const Segnatura segnatura(m_sessione, m_segnatura, m_chiave, m_data, classificazione);
    for (const cAllegato &allegato : m_allegati) {
        const bool segna = daSegnare(segnatura, allegato);
        // A saved attachment that needs no stamp is not even read.
        if (!allegato.flNuovo && !segna)
            continue;
        const QByteArray contenuto = leggiFile(allegato.FullPathName);
        QString avviso;
        const auto segnato = segna ? segnatura.ApponiSegnatura(allegato.Key, contenuto, avviso) : std::nullopt;
        // The same notice for several attachments is shown once.
        if (!avviso.isEmpty() && !m_avvisi.contains(avviso))
            m_avvisi << avviso;
        // A saved attachment is rewritten only if a stamp was really applied; a new one is filed
        // in either case, with its original content if there is no stamp.
        if (segnato || allegato.flNuovo)
            deposita(deposito, allegato.Key, segnato.value_or(contenuto));
    }
    return deposito;
}

void cDocumento::EliminaTemp()
{
    // From here on the entry counts as saved, so the last call to TrovaAllegati() reads its
    // folder.
    m_nuovo = false;
    m_allegati.clear();
    m_sostituiti.clear();
    m_modifiche.clear();
    m_provvisoria.reset();
    TrovaAllegati();
    // The notices are taken out before they are shown, so they cannot appear a second time.
    if (const QStringList avvisi = std::exchange(m_avvisi, {}); !avvisi.isEmpty())
        m_sessione.dialogo.mostra(avvisi.join(u'\n'), Icona::Avviso);
}

bool cDocumento::AttivaProtocollazione(const QString &NomeFile)
{
    const QByteArray scansione = scansionaPdf(m_sessione);
    // An empty scan adds nothing and makes the method return false.
    if (!scansione.isEmpty())
        aggiungiScansione(scansione, NomeFile);
    return !scansione.isEmpty();
}

void cDocumento::dimentica(const QString &nome) noexcept
{
    // Drops a pending attachment without logging it; a saved one of the same name stays.
    std::erase_if(m_allegati, [&](const cAllegato &allegato) { return allegato.flNuovo && allegato.Key == nome; });
}

QString cDocumento::nomeScansione() const
{
    // Number 12 in 2024 gives "Prot.12-2024.pdf", then "Prot.12-2024 (2).pdf". Names of files
    // waiting to be replaced are avoided too, as these are still in the folder.
    const QString base = u"Prot.%1-%2"_s.arg(m_chiave.numero).arg(m_data.year());
    QString nome = base + u".pdf"_s;
    for (int copia = 2; cerca(nome) != m_allegati.end() || m_sostituiti.contains(nome); ++copia)
        nome = u"%1 (%2).pdf"_s.arg(base).arg(copia);
    return nome;
}

QString cDocumento::aggiungiScansione(const QByteArray &scansione, const QString &NomeFile)
{
    // Stamped before it is joined to anything, so the pages of an existing attachment do not get
    // this stamp.
    QByteArray pdf = Segnatura(m_sessione, m_segnatura, m_chiave, m_data).timbraScansione(scansione);
    QString nome = NomeFile;
    QString avviso;
    TrovaAllegati(); // a colleague may have scanned something meanwhile
    try {
        // Thrown to share the way out of a PDF that cannot be extended: the scan becomes an
        // attachment of its own and the user is told why.
        if (!nome.isEmpty() && !nome.endsWith(u".pdf", Qt::CaseInsensitive)) // "lettera.pdf.p7m"
            throw Pdf::NonModificabile(u"il file non è un PDF"_s);
        if (!nome.isEmpty())
            pdf = Pdf::accoda(leggiFile(allegato(nome).FullPathName), pdf);
    } catch (const Pdf::NonModificabile &motivo) {
        nome.clear();
        avviso = u"La scansione viene archiviata a parte. Allegato '%1': %2."_s.arg(NomeFile,
                                                                                    QString::fromUtf8(motivo.what()));
    }
    // Empty if no attachment was named or the named one could not be extended.
    if (nome.isEmpty())
        nome = nomeScansione();

    const auto presente = cerca(nome);
    // A pending attachment is rewritten in its provisional folder and filed with the others on
    // saving.
    if (presente != m_allegati.end() && presente->flNuovo) {
        scriviFile(presente->FullPathName, pdf);
        annota(u"Aggiornato"_s, nome, false);
    } else if (m_nuovo) {
        // The entry is not saved yet, so the scan waits like any other new attachment.
        NuovoAllegato(nome, pdf);
    } else {
        const bool nuovo = presente == m_allegati.end();
        Deposito deposito(m_sessione.cartelle, Cartella());
        // An existing file keeps its own capitals, whatever the caller typed.
        deposita(deposito, nuovo ? nome : presente->Key, pdf);
        deposito.metti();
        // Logged between putting the file in place and confirming it, as in RimuoviAllegato().
        annota(nuovo ? u"Inserito"_s : u"Aggiornato"_s, nome, true);
        deposito.conferma();
        // Brings the list up to date with the folder. It also ends the use of presente, which
        // pointed into the old list.
        TrovaAllegati();
    }
    if (!avviso.isEmpty())
        m_sessione.dialogo.mostra(avviso, Icona::Avviso);
    // May differ from the name asked for if the scan had to be archived apart.
    return nome;
}

} // namespace Protocollo
