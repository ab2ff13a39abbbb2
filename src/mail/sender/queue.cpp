/*
 * Keeps recipients as rows of tmpMailFax, and the message and state of each list in
 * tmpMailFaxElenchi. A hand-over copies temporary documents to a lasting folder, sets earlier
 * lists aside and writes the new one in one transaction, and only then switches the object to it.
 * Methods on recipients go through dove, which ties them to m_elenco; those on whole lists go
 * through suoiElenchi or elenchiInVista. The constructor prepares the tables, so the other methods
 * can rely on them.
 */
#include "mail/sender/queue.h"

#include "mail/sender/queue_tables.h"
#include "mail/sender/sent_mail.h"
#include "platform/documents/replace_file.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"

namespace Spedizione {
namespace {

// Letters are made in the temporary folder, which is emptied before long, but the list may be sent another day. One
// letter goes to several people.
void conservaDocumenti(std::vector<Destinatario> &destinatari, const QString &dove)
{
    // From the temporary path to the copy, so that a document shared by several recipients is
    // copied once and all of them get the same new path.
    QHash<QString, QString> copie;
    LavoroLungo lavoro(u"Preparazione dei documenti da spedire"_s, int(destinatari.size()));
    for (int fatti = 0; Destinatario & destinatario : destinatari) {
        lavoro.vaiA(fatti++);
        for (QString &documento : destinatario.documenti) {
            if (!documento.startsWith(Cartelle::temporanea()))
                continue;
            // The lookup already inserts an empty entry, so copie.size() below counts this
            // document too: the first goes to folder 1, the second to folder 2. Separate folders
            // keep two documents with the same file name from overwriting each other.
            QString &copia = copie[documento];
            if (copia.isEmpty()) {
                const QString cartella = dove + u"/%1/"_s.arg(copie.size());
                creaCartella(cartella);
                copia = cartella + QFileInfo(documento).fileName();
                sostituisciFile(documento, copia);
            }
            documento = copia;
        }
    }
}

} // namespace

Coda::Coda(const Sessione &sessione, Tabella tabella, qint64 elenco)
    : m_sessione(&sessione), m_tabella(tabella), m_elenco(elenco)
{
    // Must come before the query below, which needs the lists' table and its column vecchia.
    preparaCoda(sessione);
    // Without a named list the highest ID in view that is not set aside is taken. MAX over no rows
    // is NULL, which becomes 0, the mark for no list.
    if (elenco == 0) {
        const Condizione suoi = elenchiInVista();
        m_elenco =
            sessione.db
                .valore(u"SELECT MAX(ID) FROM tmpMailFaxElenchi WHERE NOT bozza AND "_s + suoi.testo, suoi.valori)
                .toLongLong();
    }
}

bool Coda::recente() const
{
    return m_sessione->db.esiste(u"SELECT 1 FROM tmpMailFaxElenchi WHERE ID = ? AND bozza"_s, m_elenco);
}

Condizione Coda::recenti() const
{
    // The inner join also does the filtering: a list without recipients has no group in the
    // subquery and drops out.
    return Condizione{uR"(SELECT ID, Oggetto, "Data Emissione", "Ora Emissione", destinatari FROM tmpMailFaxElenchi )"
                      "JOIN (SELECT elenco, COUNT(*) AS destinatari FROM tmpMailFax GROUP BY elenco) ON elenco = ID "
                      "WHERE bozza AND "_s}
           + elenchiInVista() + Condizione{u" ORDER BY ID DESC"_s};
}

void Coda::consegna(std::vector<Destinatario> destinatari)
{
    // Until setAutoRemove(false) the folder is deleted when this goes out of scope, so an
    // exception while copying or writing leaves no copies behind. It is made only if somebody has
    // documents.
    std::optional<QTemporaryDir> cartella;
    if (std::ranges::any_of(destinatari, [](const Destinatario &uno) { return !uno.documenti.isEmpty(); })) {
        cartella.emplace(modelloCartella());
        esigi(cartella->isValid(), u"Errore: "_s + cartella->errorString());
        conservaDocumenti(destinatari, cartella->path());
    }
    // The work is done on a copy whose m_elenco of 0 forces aggiungi to start a list. This object
    // takes it over after the commit, so on failure it still shows its old list.
    Coda nuova = *this;
    nuova.m_elenco = 0;
    Transazione transazione(m_sessione->db);
    nuova.aggiungi(destinatari);
    // Only the folder's own name is stored; eliminaFiniti puts the attachments folder in front of
    // it again.
    if (cartella)
        nuova.scrivi({{u"Cartella"_s, QDir(cartella->path()).dirName()}});
    transazione.conferma();
    if (cartella)
        cartella->setAutoRemove(false);
    *this = nuova;
}

void Coda::aggiungi(const std::vector<Destinatario> &destinatari)
{
    // Also runs inside the transaction of consegna. The member m_elenco changes only after the
    // commit at the end, hence the local key until then.
    Transazione transazione(m_sessione->db);
    qint64 elenco = m_elenco;
    if (elenco == 0 || conta() == 0) { // whom the last message was for has got it
        const QDateTime adesso = m_sessione->dialogo.adesso();
        // Has to precede the insert, or the update would set the new list aside together with the
        // earlier ones.
        accantona();
        m_sessione->db.inserisci(u"tmpMailFaxElenchi"_s, {{u"npc"_s, m_sessione->postazione},
                                                          {u"vecchia"_s, m_tabella == tmppf},
                                                          {u"Data Emissione"_s, adesso.date()},
                                                          {u"Ora Emissione"_s, adesso.toString(u"HH:mm:ss"_s)}});
        elenco = m_sessione->db.ultimaChiave();
    }
    LavoroLungo lavoro(u"Preparazione dell'elenco dei destinatari"_s, int(destinatari.size()));
    for (int fatti = 0; const Destinatario &destinatario : destinatari) {
        lavoro.vaiA(fatti++);
        QVariantMap valori = colonneDelCanale(destinatario.canale);
        valori[u"elenco"_s] = elenco;
        valori[u"tClasse"_s] = testoONull(destinatario.classe);
        // Without a class there is no record to point to, so the key is NULL and not the default
        // 0.
        valori[u"id_dest"_s] = destinatario.classe.isEmpty() ? QVariant() : destinatario.id;
        valori[u"ds_dest"_s] = destinatario.nome;
        valori[u"internetfax"_s] = testoONull(destinatario.indirizzo);
        const bool conDocumenti = !destinatario.documenti.isEmpty();
        valori[u"Parametri"_s] = testoONull(destinatario.parametri);
        // Having documents implies Automatico, even where the caller left the flag false.
        valori[u"Automatico"_s] = destinatario.automatico || conDocumenti;
        // Every path ends with CR LF, the last one included: documents a and b become
        // "a\r\nb\r\n". Without documents the column is NULL.
        valori[u"FilesAuto"_s] = conDocumenti ? destinatario.documenti.join(u"\r\n") + u"\r\n"_s : QVariant();
        valori[u"flInviaDaProcedura"_s] = conDocumenti;
        valori[u"cd_utente"_s] = m_sessione->utente.codice;
        m_sessione->db.inserisci(u"tmpMailFax"_s, valori);
    }
    transazione.conferma();
    m_elenco = elenco;
}

void Coda::accantona() const
{
    // Reaches the lists of this workstation and window whoever made them, since suoiElenchi does
    // not look at the user.
    m_sessione->db.aggiorna(u"tmpMailFaxElenchi"_s, {{u"bozza"_s, true}}, suoiElenchi());
}

void Coda::eliminaFiniti() const
{
    Database &db = m_sessione->db;
    const Condizione suoi = suoiElenchi();
    // Rows whose recipient is gone are deleted first, so that a list made up only of them is empty
    // by the next statement and goes with it.
    db.esegui(
        u"DELETE FROM tmpMailFax WHERE TIPO = 'N' AND elenco IN (SELECT ID FROM tmpMailFaxElenchi WHERE %1)"_s.arg(
            suoi.testo),
        suoi.valori);
    // No row of tmpMailFax may have a NULL elenco here: NOT IN over a set that contains NULL is
    // true for no list, and nothing would be deleted. RETURNING gives the folders while the rows
    // that name them disappear.
    const std::vector<Record> finiti = db.tutte(u"DELETE FROM tmpMailFaxElenchi WHERE ID NOT IN (SELECT elenco FROM "
                                                "tmpMailFax) AND %1 RETURNING Cartella"_s.arg(suoi.testo),
                                                suoi.valori);
    for (const Record &elenco : finiti) {
        // The check for an empty name is vital: without it the path would be the attachments
        // folder itself, and everything in it would be removed.
        if (const QString cartella = elenco.testo(0); !cartella.isEmpty())
            QDir(m_sessione->cartelle.allegati() + cartella).removeRecursively();
    }
}

void Coda::eliminaRecenti() const
{
    // Deletes recipients only. The emptied lists vanish from recenti at once through its join,
    // while their rows and folders remain until eliminaFiniti.
    const Condizione suoi = elenchiInVista();
    m_sessione->db.esegui(
        u"DELETE FROM tmpMailFax WHERE elenco IN (SELECT ID FROM tmpMailFaxElenchi WHERE bozza AND %1)"_s.arg(
            suoi.testo),
        suoi.valori);
}

QString Coda::modelloCartella() const
{
    return m_sessione->cartelle.allegati() + u"Elenco"_s;
}

std::optional<Record> Coda::messaggio() const
{
    return m_sessione->db.primaRiga(u"SELECT * FROM tmpMailFaxElenchi WHERE ID = ?"_s, m_elenco);
}

void Coda::scrivi(const QVariantMap &messaggio) const
{
    m_sessione->db.aggiorna(u"tmpMailFaxElenchi"_s, messaggio, {u"ID = ?"_s, {m_elenco}});
}

Condizione Coda::selezione(const QString &colonne, const Condizione &quali) const
{
    // The columns are pasted into the SQL as text, and only the condition's values are bound. The
    // statement ends with the condition, so that righe can append its ORDER BY and totali its
    // GROUP BY.
    return Condizione{u"SELECT %1 FROM tmpMailFax WHERE "_s.arg(colonne)} + dove(quali);
}

std::vector<Record> Coda::righe(const QString &colonne, const Condizione &quali) const
{
    const Condizione sql = selezione(colonne, quali);
    return m_sessione->db.tutte(sql.testo + u" ORDER BY ID"_s, sql.valori);
}

int Coda::conta(const Condizione &quali) const
{
    const Condizione sql = selezione(u"COUNT(*)"_s, quali);
    return m_sessione->db.valore(sql.testo, sql.valori).toInt();
}

void Coda::aggiorna(const QVariantMap &valori, const Condizione &quali) const
{
    m_sessione->db.aggiorna(u"tmpMailFax"_s, valori, dove(quali));
}

void Coda::elimina(const Condizione &quali) const
{
    const Condizione righe = dove(quali);
    m_sessione->db.esegui(u"DELETE FROM tmpMailFax WHERE "_s + righe.testo, righe.valori);
}

Coda::Totali Coda::totali() const
{
    const Condizione sql = selezione(u"TIPO, tClasse, COUNT(*)"_s);
    Totali totali;
    for (const Riga &riga : m_sessione->db.righe(sql.testo + u" GROUP BY 1, 2"_s, sql.valori)) {
        // An empty TIPO is padded to a blank, since front() needs at least one character. Each
        // group counts in both maps: 3 rows of channel E with class C and 2 of E with class S give
        // 5 under E, 3 under C, 2 under S and 5 in all.
        totali.perCanale[riga.testo(0).leftJustified(1).front()] += riga.intero(2);
        totali.perClasse[riga.testo(1)] += riga.intero(2);
        totali.righe += riga.intero(2);
    }
    return totali;
}

Condizione Coda::suoiElenchi() const
{
    return {u"npc = ? AND vecchia = ?"_s, {m_sessione->postazione, m_tabella == tmppf}};
}

Condizione Coda::elenchiInVista() const
{
    // An empty code means no restriction. Otherwise one row queued by the user is enough to bring
    // the whole list into view.
    const QString solo = soloInviatiDa(m_sessione->utente);
    return solo.isEmpty()
               ? suoiElenchi()
               : suoiElenchi() + eAnche({u"ID IN (SELECT elenco FROM tmpMailFax WHERE cd_utente = ?)"_s, {solo}});
}

Condizione Coda::dove(const Condizione &quali) const
{
    // The plus keeps the engine from walking the whole list to find a few rows by their key.
    return Condizione{u"+elenco = ?"_s, {m_elenco}} + eAnche(quali);
}

bool eAncoraLui(const QString &nellElenco, const QString &inArchivio)
{
    // Runs of blanks are collapsed, then either name may contain the other, whatever the case:
    // "Studio  Alfa" matches "studio alfa srl". An empty name in the archive is ruled out first,
    // because every string contains the empty one.
    const QString uno = nellElenco.simplified();
    const QString altro = inArchivio.simplified();
    return !altro.isEmpty() && (uno.contains(altro, Qt::CaseInsensitive) || altro.contains(uno, Qt::CaseInsensitive));
}

Condizione diCanale(const QString &canali)
{
    // One value for each letter, so "EC" selects the rows whose TIPO is E or C.
    QVariantList lettere;
    for (const QChar canale : canali)
        lettere << QString(canale);
    return traValori(u"TIPO"_s, lettere);
}

Condizione laRiga(qint64 id)
{
    return {u"ID = ?"_s, {id}};
}

QVariantMap colonneDelCanale(QChar canale)
{
    // All four ticks are written each time, so a change of channel also clears the old one.
    // Channels without a tick, such as N, T and A, set all four to false.
    return {{u"TIPO"_s, QString(canale)},
            {u"tipoemail"_s, canale == Canale::Email},
            {u"tipopec"_s, canale == Canale::Pec},
            {u"tipofax"_s, canale == Canale::Fax},
            {u"tipoposta"_s, canale == Canale::Etichetta}};
}

} // namespace Spedizione
