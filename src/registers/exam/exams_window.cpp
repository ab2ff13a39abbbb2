/*
 * Runs the window of the qualifying exams: it joins the exam list, the candidate list and the
 * automatic selection, and decides which tabs, panels and buttons are available. Opened for one
 * trainee, it shows the card in place of the exam details. Changes to candidates go through the
 * Esami functions or the candidate table, and the lists are then reloaded. adatta is the one place
 * where the state of both lists is turned into what can be seen and used.
 */
#include "registers/exam/exams_window.h"

#include "core/operations.h"
#include "registers/exam/exams.h"
#include "ui/progress.h"

static const Catalogo::Voce<frmEsami_Abilitazione> voce(u"frmEsami_Abilitazione", Area::Praticanti);

frmEsami_Abilitazione::Elenco::Elenco(Finestra *finestra, Regole regole) : MascheraElenco(finestra, std::move(regole))
{
    // Added after the base has taken over the rules, because annulla has to call abbandona on this
    // very object.
    m_regole.domandaAbbandono = [] { return u"Confermi l'annullamento delle modifiche apportate?"_s; };
    m_regole.annulla = [this] { abbandona(); };
}

// The members are initialised in the order of their declaration, lists before panel. The panel's
// callback uses m_selezione, which is set by the time it runs.
frmEsami_Abilitazione::frmEsami_Abilitazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_esami(this, regoleEsami()),
      m_candidati(this, regoleCandidati()),
      m_selezione(new PannelloSelezione(*this, [this] {
          m_selezione->elabora(esame());
          m_candidati.ricarica();
      }))
{
    setWindowTitle(u"Dati Esame Abilitazione"_s);
    const QString titolo =
        m_cdMatr ? u"Elenco Esami di Abilitazione del Candidato"_s : u"Elenco Esami di Abilitazione"_s;
    // The order must match the enum Pagina, since the tabs are addressed by index.
    const Schede pagine{{u"Ricerca", Colonna{Gruppo{titolo, m_esami.elenco()}}},
                        {u"Dettaglio Esame", dettaglio()},
                        {u"Scheda Candidato", scheda()},
                        {u"Ricalcolo Scadena Pratica", ricalcolo()}};
    m_pagine = conNome(u"tabEsame"_s, pagine.linguette());
    disponi(this, Colonna{pagine, m_esami.pulsanti()});
    layout()->setMenuBar(m_esami.inVista(creaMenu()));
    m_pagine->setTabVisible(Dettaglio, !m_cdMatr);
    m_pagine->setTabVisible(Scheda, m_cdMatr);
    m_pagine->setTabVisible(Ricalcolo, false);

    // Leaving the card hides it again, except in a trainee's window or while a candidate is being
    // edited, when it must stay reachable.
    quando(m_pagine, &QTabWidget::currentChanged, [this](int pagina) {
        if (!m_cdMatr && pagina != Scheda && !m_candidati.scrive() && m_pagine->isTabVisible(Scheda))
            m_pagine->setTabVisible(Scheda, false);
    });
    // The lists start only once the pages exist, because their rules call back into widgets that
    // are null or not laid out before.
    m_esami.avvia();
    m_candidati.avvia();
    m_esami.griglia()->setFocus();
}

void frmEsami_Abilitazione::mostra(Pagina pagina)
{
    m_pagine->setTabVisible(pagina, true);
    m_pagine->setCurrentIndex(pagina);
}

// The automatic selection is offered only while an exam has no candidates.
void frmEsami_Abilitazione::adatta()
{
    // An exam still being entered does not count, since it cannot have candidates yet.
    const bool conEsame = esame() && !m_esami.inserisce();
    const int candidati = m_candidati.griglia()->righe();
    m_iscritti->setVisible(conEsame && candidati > 0);
    m_iscritti->setTitle(u"Candidati all'Esame n. %1"_s.arg(candidati));
    m_selezione->setVisible(conEsame && candidati == 0);
    for (QPushButton *comando : m_perEsame)
        comando->setEnabled(conEsame && !m_esami.scrive() && !m_candidati.scrive());
    // In a trainee's window the card can be opened only if there is a candidate row to show.
    m_pagine->setTabEnabled(Scheda, !m_cdMatr || candidati > 0);

    const auto candidato = m_candidati.griglia()->corrente();
    m_iscritto->setText(candidato ? Esami::intestazione(*candidato) : QString());
    m_descrizione->setText(conEsame ? m_esami.corrente()->testo(u"Descrizione") : QString());
}

void frmEsami_Abilitazione::confermaDati() const
{
    // A refusal stops the save; both lists use this as their last check.
    proseguiSe(dialogo().conferma(u"Confermi i dati inseriti?"_s));
}

void frmEsami_Abilitazione::cerca()
{
    // Compares the start of the full name without regard to case, so "ros" or "rossi a" finds
    // "ROSSI ANNA". The first match from the top wins, and an empty text matches the first row.
    const QVariantList nomi = m_candidati.griglia()->modello()->valori(u"CognomeNome"_s);
    const auto trovato = std::ranges::find_if(nomi, [this](const QVariant &nome) {
        return nome.toString().startsWith(m_cognome->testo(), Qt::CaseInsensitive);
    });
    esigi(trovato != nomi.end(), u"Nessun Candidato trovato"_s, m_cognome, Icona::Informazione);
    // The names come one for each row, so the position found is the row number.
    m_candidati.griglia()->vaiA(int(trovato - nomi.begin()));
    m_candidati.griglia()->setFocus();
}

void frmEsami_Abilitazione::aggiungi()
{
    const int scelto =
        Catalogo::apri(sessione(), u"RicPrat"_s, {.operazione = Operazioni::SceltaCandidato}, this).cdMatr;
    // Zero means that nobody was chosen, and the method ends without a message.
    proseguiSe(scelto != 0);
    const bool nuovo = Esami::iscrivi(db(), esame(), {scelto}) > 0;
    // Reloading and moving to the row come before the warning, which ends the method. A trainee
    // who was already a candidate is thus brought into view as well.
    m_candidati.ricarica();
    m_candidati.griglia()->vaiA(u"cd_matr", scelto);
    esigi(nuovo, u"Attenzione, il praticante selezionato è già candidato all'Esame di Abilitazione!"_s, {},
          Icona::Avviso);
}

void frmEsami_Abilitazione::togli()
{
    QVariantList chiavi;
    for (const int riga : m_candidati.griglia()->selezionate())
        chiavi << m_candidati.griglia()->modello()->record(riga).valore(u"cd_matr");
    // With nothing selected the question is not even asked.
    proseguiSe(!chiavi.isEmpty() && dialogo().confermaConNo(u"Vuoi eliminare le righe selezionate?"_s));
    Esami::togli(db(), esame(), chiavi);
    m_candidati.ricarica();
}

void frmEsami_Abilitazione::eliminaScheda(const Record &candidato)
{
    m_candidati.tabella().elimina(db(), candidato);
    // Leaves the card of a row that no longer exists. The exams are reloaded too, since in a
    // trainee's window this exam drops out of the list.
    mostra(Ricerca);
    m_esami.ricarica();
}

void frmEsami_Abilitazione::ricalcola()
{
    // The inner block ends the wait cursor before the closing message appears.
    proseguiSe(dialogo().conferma(u"Confermi il ricalcolo della scadenza pratica per tutti i praticanti attivi?"_s));
    {
        const Clessidra attesa;
        Esami::ricalcolaScadenze(sessione(), m_calcolo->valore().toString());
    }
    dialogo().mostra(u"Elaborazione terminata!"_s);
    mostra(Ricerca);
    // Hidden only after the search tab has become current, so the current tab is never the one
    // removed.
    m_pagine->setTabVisible(Ricalcolo, false);
}
