#include "mail/sender/queue.h"

#include "platform/values/long_work.h"
#include "prints/data/print_data.h"

namespace Spedizione {

Coda::Coda(const Sessione &sessione, Tabella tabella, bool recenti)
    : m_sessione(&sessione), m_tabella(tabella), m_recenti(recenti)
{
    if (tabella == tmpMailFax && !sessione.db.esisteTabella(nome()))
        Stampe::creaTabella(sessione, nome());
}

Coda Coda::lotto(bool recenti) const
{
    Coda altra = *this;
    altra.m_recenti = recenti;
    return altra;
}

void Coda::consegna(const std::vector<Destinatario> &destinatari) const
{
    Transazione transazione(m_sessione->db);
    accantona();
    aggiungi(destinatari);
    transazione.conferma();
}

void Coda::aggiungi(const std::vector<Destinatario> &destinatari) const
{
    Transazione transazione(m_sessione->db);
    LavoroLungo lavoro(u"Preparazione dell'elenco dei destinatari"_s, int(destinatari.size()));
    for (int fatti = 0; const Destinatario &destinatario : destinatari) {
        lavoro.vaiA(fatti++);
        QVariantMap valori = colonneDelCanale(destinatario.canale);
        valori[u"npc"_s] = m_sessione->postazione;
        valori[u"bozza"_s] = m_recenti;
        valori[u"tClasse"_s] = testoONull(destinatario.classe);
        valori[u"id_dest"_s] = destinatario.classe.isEmpty() ? QVariant() : destinatario.id;
        valori[u"ds_dest"_s] = destinatario.nome;
        valori[u"internetfax"_s] = testoONull(destinatario.indirizzo);
        if (m_tabella == tmpMailFax) {
            const bool conDocumenti = !destinatario.documenti.isEmpty();
            valori[u"Parametri"_s] = testoONull(destinatario.parametri);
            valori[u"Automatico"_s] = destinatario.automatico || conDocumenti;
            valori[u"FilesAuto"_s] = conDocumenti ? destinatario.documenti.join(u"\r\n") + u"\r\n"_s : QVariant();
            valori[u"Allegati"_s] = valori[u"flInviaDaProcedura"_s] = conDocumenti;
        }
        m_sessione->db.inserisci(nome(), valori);
    }
    transazione.conferma();
}

void Coda::accantona() const
{
    lotto(false).aggiorna({{u"bozza"_s, true}});
}

Condizione Coda::selezione(const QString &colonne, const Condizione &quali) const
{
    return Condizione{u"SELECT %1 FROM %2 WHERE "_s.arg(colonne, nome())} + dove(quali);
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
    m_sessione->db.aggiorna(nome(), valori, dove(quali));
}

void Coda::elimina(const Condizione &quali) const
{
    const Condizione righe = dove(quali);
    m_sessione->db.esegui(u"DELETE FROM %1 WHERE "_s.arg(nome()) + righe.testo, righe.valori);
}

Coda::Totali Coda::totali() const
{
    const Condizione sql = selezione(u"TIPO, tClasse, COUNT(*)"_s);
    Totali totali;
    for (const Riga &riga : m_sessione->db.righe(sql.testo + u" GROUP BY 1, 2"_s, sql.valori)) {
        totali.perCanale[riga.testo(0).leftJustified(1).front()] += riga.intero(2);
        totali.perClasse[riga.testo(1)] += riga.intero(2);
        totali.righe += riga.intero(2);
    }
    return totali;
}

QString Coda::nome() const
{
    return m_tabella == tmppf ? u"tmppf"_s : u"tmpMailFax"_s;
}

Condizione Coda::dove(const Condizione &quali) const
{
    // The plus keeps the engine from walking all of the workstation's rows to find a few by their key.
    return Condizione{u"+npc = ? AND bozza = ?"_s, {m_sessione->postazione, m_recenti}} + eAnche(quali);
}

Condizione diCanale(const QString &canali)
{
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
    return {{u"TIPO"_s, QString(canale)},
            {u"tipoemail"_s, canale == Canale::Email},
            {u"tipopec"_s, canale == Canale::Pec},
            {u"tipofax"_s, canale == Canale::Fax},
            {u"tipoposta"_s, canale == Canale::Etichetta}};
}

} // namespace Spedizione
