/*
 * Prints cards, singly or for a whole selection, through a Lavoro that gathers pages and sends
 * them. The printer's name decides how: "PDF" and "XID" in it are recognised, and for other
 * printers the user is asked whether the driver writes the magnetic stripe. stampa_tesserino()
 * lets a refusal reach its caller, while EseguiStampa() reports it and goes on with the next card.
 */
#include "mail/cards/printing.h"

#include "core/report_error.h"
#include "core/setting_names.h"
#include "mail/cards/card_page.h"
#include "ui/progress.h"

#include <QPrinter>

namespace Tesserini {

namespace {

const QString postoStampante = u"STAMPANTI/tesserini"_s;

// The driver of a card printer writes the codes on the stripe; any other printer puts them over the card. Nobody can
// tell by the name, so the office is asked about each printer, once.
bool scriveLaBanda(const Sessione &sessione, const QString &stampante, Resa resa)
{
    const Testuale &scrivono = Impostazioni::StampantiTesserini;
    // The printers that write the stripe and those that do not are kept in two lists under one
    // name, told apart by the type of the setting.
    const Nota altre{scrivono.nome};
    const auto elenco = [&](const auto &quali) { return sessione.impostazioni(quali).split(u';', Qt::SkipEmptyParts); };
    if (elenco(scrivono).contains(stampante))
        return true;
    // A recorded "no" settles the matter for whole cards only. For the stripe alone the question
    // comes again, and a "yes" then enters the first list, which is looked up first.
    if (resa == Resa::Intero && elenco(altre).contains(stampante))
        return false;
    const bool scrive = sessione.dialogo.confermaConNo(
        u"La stampante «%1» è una stampante di tesserini, che ne scrive la banda magnetica?\n"
        "Una stampante comune scriverebbe i codici della banda sopra il tesserino."_s.arg(stampante),
        u"Stampa Tesserini"_s);
    // Without the right to change Albo the answer holds for this job and is not stored.
    if (!sessione.utente.puo(Area::Albo, Modificare))
        return scrive; // he answers for himself
    QStringList nomi = scrive ? elenco(scrivono) : elenco(altre);
    nomi << stampante;
    // A second "no" for the same printer, possible with SoloBanda, would otherwise list it twice.
    nomi.removeDuplicates();
    scrive ? sessione.impostazioni.imposta(scrivono, nomi.join(u';'))
           : sessione.impostazioni.imposta(altre, nomi.join(u';'));
    return scrive;
}

// Cards on their way to the printer. Its name tells what its driver wants.
class Lavoro
{
public:
    Lavoro(const Sessione &sessione, const Impaginazione &impaginazione, Resa resa);

    void aggiungi(const Tesserino &tesserino); // a refused one leaves no trace
    void invia();
    bool unoAllaVolta() const { return marca(u"PDF") || marca(u"XID"); }

private:
    bool marca(QStringView parola) const { return m_stampante.contains(parola, Qt::CaseInsensitive); }

    const Sessione &m_sessione;
    const Compositore m_compositore;
    const Resa m_resa;
    // Initialised from m_compositore, so it must stay declared after it.
    DocumentoStampa m_pagine;
    QString m_stampante = stampanteScelta();
    bool m_conBanda = false;
    QStringList m_detti; // a fault of the layout is told once
};

Lavoro::Lavoro(const Sessione &sessione, const Impaginazione &impaginazione, Resa resa)
    : m_sessione(sessione), m_compositore(sessione, impaginazione), m_resa(resa), m_pagine(m_compositore.documento())
{
    esigi(sessione.collegio.idCliente != 0 && sessione.collegio.idTipoOrdine != 0,
          u"Attenzione, l'identificativo del Cliente non è stato attivato oppure non è corretto.\r\n"
          "Contattare l'assistenza tecnica."_s);
    // No choice of the user's means the default printer, which must pass the same checks below.
    if (m_stampante.isEmpty())
        m_stampante = sessione.dialogo.stampantePredefinita();
    esigi(!m_stampante.isEmpty(), u"Attenzione, selezionare la stampante!"_s, {}, Icona::Avviso);
    esigi(sessione.dialogo.stampanti().contains(m_stampante),
          u"Attenzione, la stampante configurata non esiste! (%1)"_s.arg(m_stampante), {}, Icona::Avviso);
    // XID writes the stripe without a question, PDF without XID does not, and the others depend on
    // scriveLaBanda().
    m_conBanda = marca(u"XID") || (!marca(u"PDF") && scriveLaBanda(sessione, m_stampante, resa));
    // A job for the stripe alone is refused on an ordinary printer; PDF is let through.
    esigi(m_conBanda || resa == Resa::Intero || marca(u"PDF"),
          u"La banda magnetica si scrive con la stampante dei tesserini: sceglierla nell'elenco \"Stampante\"."_s, {},
          Icona::Avviso);
}

void Lavoro::aggiungi(const Tesserino &tesserino)
{
    const QStringList banda = righeDellaBanda(m_sessione, tesserino, marca(u"XID"));
    // For the stripe alone the card starts empty, with no marks, faults or unreadable images.
    Compositore::Carta carta = m_resa == Resa::Intero ? m_compositore.componi(tesserino) : Compositore::Carta();
    // The message is built even when the list is empty, hence value(0), which then gives an empty
    // text where an index would fail.
    esigi(carta.illeggibili.isEmpty(),
          u"Impossibile leggere l'immagine "_s + QDir::toNativeSeparators(carta.illeggibili.value(0)));
    // Faults of the layout are shown but do not stop the card.
    for (const QString &errore : std::as_const(carta.errori)) {
        if (!m_detti.contains(errore))
            m_sessione.dialogo.mostra(m_detti.emplace_back(errore), Icona::Errore, m_sessione.edizione.titoloEnte);
    }
    if (m_conBanda)
        std::ranges::move(m_compositore.banda(banda), std::back_inserter(carta.segni));
    // Whatever can refuse the card comes before this, so a refused one leaves no blank page
    // behind.
    m_pagine.nuovaPagina();
    for (Segno &segno : carta.segni)
        m_pagine.aggiungi(std::move(segno));
}

void Lavoro::invia()
{
    // A fresh document takes the place of the full one before printing starts, so no page is sent
    // twice and the job can take more cards. With no pages the printer is not even opened.
    if (m_pagine.pagine() > 0)
        std::exchange(m_pagine, m_compositore.documento()).stampa(*m_sessione.dialogo.apriStampante(m_stampante));
}

} // namespace

QString stampanteScelta()
{
    // Read at each call, so a choice made in any window counts from the next job on.
    return QSettings().value(postoStampante).toString();
}

void scegliStampante(const QString &nome)
{
    QSettings().setValue(postoStampante, nome);
}

void stampa_tesserino(const Sessione &sessione, const Tesserino &tesserino, const Impaginazione &impaginazione,
                      Resa resa)
{
    const Clessidra attesa;
    Lavoro lavoro(sessione, impaginazione, resa);
    lavoro.aggiungi(tesserino);
    lavoro.invia();
}

void EseguiStampa(const Sessione &sessione, const Selezione &selezione, Resa resa,
                  const std::function<bool(const Record &)> &prosegui)
{
    selezione.controlla();
    const Clessidra attesa;
    // The printer is checked before the cards are looked up, so a wrong one is reported without
    // running the query.
    Lavoro lavoro(sessione, Impaginazione(sessione.db, selezione.classe), resa);
    const std::vector<Record> righe = selezione.tesserini(sessione);
    esigi(!righe.empty(), u"Nessun tesserino da stampare."_s, {}, Icona::Informazione);
    for (const Record &riga : righe) {
        // Leaving here drops the pages gathered so far. If the third card is declined, a PDF
        // printer has already had the first two and an ordinary one has had none.
        if (prosegui && !prosegui(riga))
            return;
        try {
            lavoro.aggiungi(Tesserino::leggi(sessione.db, selezione.classe, riga.intero(u"numero")));
        } catch (const Rifiuto &rifiuto) {
            // Only a Rifiuto is confined to its card; any other exception ends the run.
            segnalaErrore(sessione.dialogo, rifiuto, u"EseguiStampa"_s);
        }
        if (lavoro.unoAllaVolta())
            lavoro.invia();
    }
    // Sends the single job of an ordinary printer. After one job for each card nothing is left and
    // this does nothing.
    lavoro.invia();
}

} // namespace Tesserini
