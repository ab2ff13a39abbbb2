/*
 * Copies the files named in a signed list from the patch folder to the folders of an installation.
 * The constructor checks the list, reads its entries and works out the target folders;
 * provaCartelle can then test these for writing before StartCopy passes the entries one by one to
 * installa. The installation chosen at the start supplies the key for every signature check, so it
 * must be settled before the list is read. A file that fails is counted and logged, and the next
 * one follows.
 */
#include "update/patch/installer.h"

#include "core/error_log.h"
#include "core/signature.h"
#include "core/signed_copy.h"
#include "core/workstation.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"

namespace Aggiornamento {

namespace {

// This program's own or, when it runs from a folder without a key, that of an office program of this workstation.
Cartelle installazioneFidata()
{
    const auto haLaChiave = [](const Cartelle &cartelle) { return QFileInfo::exists(cartelle.dati + u"firma.pem"_s); };
    const Cartelle propria = PostazioneLocale::installazioneDi(QCoreApplication::applicationFilePath());
    if (haLaChiave(propria))
        return propria;
    // The first edition whose installation has the key wins, in the order of Edizione::tutte().
    for (const Edizione &edizione : Edizione::tutte()) {
        const QString programma = PostazioneLocale::programmaDi(edizione.codice);
        if (!programma.isEmpty() && haLaChiave(PostazioneLocale::installazioneDi(programma)))
            return PostazioneLocale::installazioneDi(programma);
    }
    return propria;
}

// Nothing is registered on this system.
bool siCopia(const VocePatch &voce)
{
    // Entries with other operations, such as PRG, tell GetPaths about folders but copy nothing.
    return voce.e(u"AGG") || voce.e(u"SOST") || voce.e(u"RegS");
}

QString nomeDi(const VocePatch &voce)
{
    // With one kind of separator the checks in installa need to look for '/' only.
    return QString(voce.valore).replace(u'\\', u'/');
}

} // namespace

Patch::Patch(const QString &cartella, Dialogo &dialogo, const std::optional<Installata> &installata)
    : m_cartella(cartella + u'/'),
      m_installazione(installata ? PostazioneLocale::installazioneDi(installata->programma) : installazioneFidata()),
      m_dialogo(dialogo)
{
    verificaFirma(m_installazione, m_cartella + nomeListaPatch);
    // Read from a copy of our own, which nobody can change after its check.
    const QTemporaryDir propria;
    copiaFirmata(m_installazione, m_cartella + nomeListaPatch, propria.filePath(nomeListaPatch));
    m_voci = GetKeys(leggiFile(propria.filePath(nomeListaPatch)));
    // The keys of this map are in lower case, hence the toLower() at each lookup.
    m_cartelle = GetPaths(m_voci, installata);
}

void Patch::provaCartelle() const
{
    QSet<QString> provate;
    for (const VocePatch &voce : m_voci) {
        const QString cartella = m_cartelle.value(voce.chiave.toLower());
        // An unknown folder is passed over here; installa reports it as an error of that entry.
        if (!siCopia(voce) || cartella.isEmpty())
            continue;
        // Climbs to the nearest folder that exists: for "A/B/C/x.dll" with only A present, A is
        // tested.
        QString dove = QFileInfo(cartella + nomeDi(voce)).path();
        while (!QFileInfo::exists(dove)) // it will be made
            dove = QFileInfo(dove).path();
        if (!provate.contains(dove))
            provaScrittura(dove);
        provate << dove;
    }
}

void Patch::StartCopy(const std::function<void(const QString &)> &ScriviLogPatch)
{
    m_annullata = false;
    std::map<Esito, int> conteggi;
    size_t fatte = 0;
    // The flag is looked at between entries only. fatte counts entries of every kind: with ten
    // entries and a stop during the fourth it ends at 4, and 6 are reported as skipped.
    for (; fatte < m_voci.size() && !m_annullata; ++fatte) {
        const VocePatch &voce = m_voci[fatte];
        if (!siCopia(voce))
            continue;
        const QString cartella = m_cartelle.value(voce.chiave.toLower());
        ScriviLogPatch((voce.e(u"AGG") ? u"Aggiorno '"_s : u"Sostituisco '"_s) + voce.valore + u"'\n in '"_s + cartella
                       + u"'..."_s);
        const Esito esito = installa(voce, cartella);
        ++conteggi[esito];
        ScriviLogPatch(esito == Errato          ? u"ERRORE!!!\n\n"_s
                       : esito == NonAggiornato ? u"non necessario.\n\n"_s
                                                : u"fatto.\n\n"_s);
    }
    // Indexed by Esito, so the order must be that of the enum. An outcome that never occurred gets
    // no line.
    const QStringList totali{u"File Aggiornati %1\n"_s, u"File NON Aggiornati %1\n"_s, u"File Sostituiti %1\n"_s,
                             u"ERRORI %1\n\n"_s};
    for (const auto &[esito, quanti] : conteggi)
        ScriviLogPatch(totali[esito].arg(quanti));
    ScriviLogPatch(m_annullata ? u"File saltati %1\nEsecuzione terminata dall'utente. \n"_s.arg(m_voci.size() - fatte)
                               : u"Aggiornamento terminato, puoi uscire."_s);
}

Patch::Esito Patch::installa(const VocePatch &voce, const QString &cartella)
{
    const QString nome = nomeDi(voce);
    const QFileInfo sorgente(m_cartella + nome);
    const QFileInfo destinazione(cartella + nome);
    try {
        if (cartella.isEmpty())
            throw Errore(u"La cartella %1 non è nota su questa postazione."_s.arg(voce.chiave));
        // Refuses absolute names, drive letters and parent steps. The name is split because only a
        // whole part ".." climbs: "a..b.dll" may pass, "x/../b.dll" may not.
        if (nome.startsWith(u'/') || nome.contains(u':') || nome.split(u'/').contains(u".."))
            throw Errore(u"Il nome %1 porta fuori dalla cartella."_s.arg(voce.valore));
        // A bad signature ends the entry before any retry. A missing source is no error yet; the
        // copy below decides its outcome.
        if (sorgente.exists())
            verificaFirma(m_installazione, sorgente.filePath());
    } catch (const Errore &errore) {
        annotaErrorLog(
            m_dialogo, u"StartCopy"_s,
            u"Errore nella copia del file %1\n%2"_s.arg(sorgente.filePath(), QString::fromUtf8(errore.what())));
        return Errato;
    }
    // Only AGG compares dates, and only a strictly older source is left out; with equal dates the
    // file is copied again.
    if (voce.e(u"AGG") && sorgente.exists() && destinazione.exists()
        && sorgente.lastModified() < destinazione.lastModified())
        return NonAggiornato;
    if (!CopiaConRiprova(m_dialogo, std::chrono::seconds(15),
                         [&] { CopiaFile(sorgente.filePath(), destinazione.filePath()); }))
        return Errato;
    return voce.e(u"AGG") ? Aggiornato : Sostituito;
}

void Patch::CopiaFile(const QString &sorgente, const QString &destinazione) const
{
    creaCartella(QFileInfo(destinazione).path());
    // canonicalFilePath() is empty for a file that doesn't exist, so a new file takes the plain
    // way.
    if (QFileInfo(destinazione).canonicalFilePath() != QCoreApplication::applicationFilePath())
        return copiaFirmata(m_installazione, sorgente, destinazione);
    // The running program stays beside its successor.
    const QString precedente = destinazione + u'.' + m_dialogo.adesso().toString(u"yyyyMMdd_HHmmss"_s);
    copiaFile(destinazione, precedente);
    // If the signed copy throws, the spare copy is removed again; dismiss() keeps it after a
    // success.
    auto pulisci = qScopeGuard([&precedente] { QFile::remove(precedente); });
    copiaFirmata(m_installazione, sorgente, destinazione);
    pulisci.dismiss();
}

} // namespace Aggiornamento
