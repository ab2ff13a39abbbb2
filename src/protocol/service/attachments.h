#pragma once

#include "core/temporary_files.h"
#include "platform/database/reading.h"
#include "protocol/service/deposit.h"
#include "protocol/service/stamp.h"

namespace Protocollo {

struct cAllegato
{
    QString Key; // the file's name; no two differ in their capitals alone
    QString FullPathName;
    bool flNuovo = false; // it waits in a temporary folder until the entry is saved
    QString Impronta; // only when listed with fingerprints; empty when it can't be read
};

// Files that become attachments, by name.
using FileNominati = std::vector<std::pair<QString, QByteArray>>;
// One out of a message or an invoice, which may hold several of one name: the second becomes "2_lettera.pdf".
void aggiungiNumerato(FileNominati &file, const QString &nome, const QByteArray &contenuto);

// The attachments of one entry. The entry's save, with its number drawn under BloccoNumerazione:
//
//   documento.chiediSegnature(); // before the lock: nobody else can register while he thinks
//   documento.numera(chiave, data);
//   Deposito deposito = documento.SalvaAllegati({argomenti, unita});
//   ... the transaction, as Deposito shows it ...
//   documento.EliminaTemp();
class cDocumento
{
public:
    // Lists the attachments of a saved entry. A new one has none, and may lack number and date.
    cDocumento(const Sessione &sessione, const Chiave &chiave, QDate DtProtocollo = {}, bool Nuovo = false);

    const Chiave &chiave() const { return m_chiave; }
    QDate DtProtocollo() const { return m_data; }
    bool Nuovo() const { return m_nuovo; }
    QString Cartella() const; // where they lie once they are saved
    bool flMicroREI() const { return m_segnatura.modo == u"M"; }
    bool flSegnatura() const; // one of them is a stamp file
    const QString &Modifiche() const { return m_modifiche; } // for the change log, one on each line

    const std::vector<cAllegato> &allegati() const { return m_allegati; }
    const cAllegato &allegato(const QString &nome) const;
    QStringList nomi() const;
    // Reads the folder again; what waits to be saved stays. Returns how many there are.
    int TrovaAllegati(bool flImpronta = false);

    // Takes a copy. Both refuse a name that is there already.
    cAllegato NuovoAllegato(const QString &percorso);
    cAllegato NuovoAllegato(const QString &nome, const QByteArray &contenuto);
    // A saved one goes at once, and stands in the change log at once.
    void RimuoviAllegato(const QString &nome);
    // Other files in place of all. The saved ones go with the save.
    void sostituisciTutti(const FileNominati &file);
    bool inArchivio() const; // some lie there already

    void numera(const Chiave &chiave, QDate DtProtocollo);
    // May a message whose stamp has been tampered with get a second one?
    void chiediSegnature();
    // Stamps and fingerprints. It is also for an entry without attachments, which must not inherit those left under its
    // number.
    [[nodiscard]] Deposito SalvaAllegati(const Classificazione &classificazione = {});
    // After the commit and the lock: it is the saved entry now, with no changes pending. Says what has no stamp.
    void EliminaTemp();

    // Scans paper and stamps it with the entry's number, behind the pages of a PDF attachment if one is named. False
    // when nothing was scanned.
    bool AttivaProtocollazione(const QString &NomeFile = {});
    // The same with what was scanned before; for a new entry between numera() and SalvaAllegati(). Returns its name.
    QString aggiungiScansione(const QByteArray &scansione, const QString &NomeFile = {});
    void dimentica(const QString &nome) noexcept; // one that waits to be saved

private:
    cDocumento(const Lettura &insieme, const Sessione &sessione, const Chiave &chiave, QDate DtProtocollo, bool Nuovo);
    std::vector<cAllegato>::const_iterator cerca(const QString &nome) const;
    QString nomeScansione() const; // that no other has
    cAllegato inAttesa(const QString &nome, const QByteArray &contenuto);
    void deposita(Deposito &deposito, const QString &nome, const QByteArray &contenuto) const;
    void annota(const QString &azione, const QString &nome, bool giaSuDisco);
    bool daSegnare(const Segnatura &segnatura, const cAllegato &allegato) const;

    const Sessione &m_sessione;
    const ParametriSegnatura m_segnatura;
    const bool m_impronte;
    const int m_primoAnnoUnico; // of the single numbering
    Chiave m_chiave;
    QDate m_data;
    bool m_nuovo;
    std::vector<cAllegato> m_allegati;
    QStringList m_sostituiti; // saved ones that others replace
    QString m_modifiche;
    QStringList m_senzaSegnatura; // as the user wants
    QStringList m_avvisi; // for after the save
    std::unique_ptr<CartellaProvvisoria> m_provvisoria;
    int m_aggiunti = 0;
};

// What frmAllegati and frmEmail are handed.
struct AllegatiDaGestire
{
    cDocumento *Documento = nullptr;
    bool ReadOnly = true;
};

} // namespace Protocollo
