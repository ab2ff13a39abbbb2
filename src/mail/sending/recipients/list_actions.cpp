#include "mail/sending/recipients/address_files.h"
#include "mail/sending/recipients/list_window.h"
#include "mail/sending/recipients/resolution.h"

namespace Spedizione {

static const QString titoloEliminazione = u"Conferma eliminazione"_s;

void FinestraInvio::agisciSullaCella(bool conAvviso)
{
    if (const auto riga = m_elenco->corrente())
        cellaScelta(*riga, m_elenco->modello()->colonne().at(size_t(m_elenco->currentIndex().column())).chiave,
                    conAvviso);
}

void FinestraInvio::cellaScelta(const Record &riga, const QString &colonna, bool conAvviso)
{
    static const QHash<QString, QChar> canali{{u"tipoemail"_s, Canale::Email},
                                              {u"tipopec"_s, Canale::Pec},
                                              {u"tipofax"_s, Canale::Fax},
                                              {u"tipoposta"_s, Canale::Etichetta}};
    constexpr QStringView giro = u"ECFP";
    const qint64 id = riga.lungo(u"ID");
    const int colonnaScelta = m_elenco->currentIndex().column();
    const int scorrimento = m_elenco->horizontalScrollBar()->value();
    int prossimoPasso = 0;
    if (colonna == u"TIPO" && conAvviso) {
        cambiaCanale(id, giro[m_passo], conAvviso);
        prossimoPasso = (m_passo + 1) % int(giro.size());
    } else if (canali.contains(colonna)) {
        cambiaCanale(id, canali[colonna], conAvviso);
    } else if (colonna == u"eliminare") {
        InvertiEliminare(m_coda, id);
    } else {
        return;
    }
    ricarica();
    m_passo = prossimoPasso;
    m_elenco->setCurrentIndex(m_elenco->modello()->index(m_elenco->modello()->cerca(u"ID"_s, id), colonnaScelta));
    m_elenco->horizontalScrollBar()->setValue(scorrimento);
}

void FinestraInvio::cambiaCanale(qint64 riga, QChar canale, bool conAvviso)
{
    if (impostaCanale(m_coda, riga, canale) || !conAvviso)
        return;
    dialogo().mostra(canale == Canale::Email ? m_parole.nessunaEmail
                     : canale == Canale::Pec ? u"Nessuna PEC trovata!"_s
                                             : u"Nessun numero di fax trovato!"_s,
                     Icona::Informazione, u"Info"_s);
}

void FinestraInvio::aggiungiDestinatari()
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmAggiungiDestinatari"_s, {}, this);
    if (!scelta.confermato)
        return;
    const Coda allargato = m_coda.conta() > 0 ? m_coda : corrente();
    accogli(aggiungiDallaRubrica(allargato, scelta.dati.come<QList<Posta::Indirizzo>>()));
}

void FinestraInvio::esigiConfermaEliminazione(const QString &domanda) const
{
    proseguiSe(dialogo().domanda(domanda, titoloEliminazione, {Risposta::Si, Risposta::No, Risposta::Annulla},
                                 Icona::Domanda, Risposta::No)
               == Risposta::Si);
}

void FinestraInvio::eliminaLotto(bool recenti)
{
    esigiConfermaEliminazione(
        u"Confermi l'eliminazione di tutti i %1?"_s.arg(recenti ? u"dati recenti"_s : m_parole.correnti));
    const bool sparisce = recenti && m_coda.recente();
    proseguiSe(!sparisce || puoLasciareIlMessaggio());
    if (recenti)
        corrente().eliminaRecenti();
    else
        corrente().elimina();
    sparisce ? mostraElenco(corrente()) : passaA(corrente());
}

void FinestraInvio::eliminaCorrente()
{
    const auto riga = m_elenco->corrente();
    esigi(riga.has_value(), u"Non ci sono dati da cancellare."_s, {}, Icona::Informazione, u"Info"_s);
    proseguiSe(dialogo().confermaConNo(u"Confermi l'eliminazione del dato selezionato?"_s, titoloEliminazione));
    eliminaRiga(riga->lungo(u"ID"));
}

void FinestraInvio::eliminaRiga(qint64 riga)
{
    m_coda.elimina(laRiga(riga));
    ricarica();
}

void FinestraInvio::eliminaSegnate()
{
    if (m_elenco->righe() == 0)
        throw m_parole.elencoVuoto;
    const Condizione segnate{u"eliminare"_s};
    esigi(m_coda.conta(segnate) > 0, m_parole.nessunaSegnata, {}, Icona::Informazione);
    m_coda.elimina(segnate);
    ricarica();
}

void FinestraInvio::eliminaTipo(QChar canale, const QString &nome)
{
    proseguiSe(dialogo().confermaConNo(u"Confermi l'eliminazione di tutte le righe di tipo %1?"_s.arg(nome),
                                       titoloEliminazione));
    m_coda.elimina(diCanale(canale));
    ricarica();
}

} // namespace Spedizione
