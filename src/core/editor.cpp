/*
 * Takes one form of a window through viewing, inserting and modifying. entra() locks the record,
 * loads or empties the fields and remembers their content; conferma() checks and saves; esci()
 * drops the lock and reads the record again. entra() and conferma() change the mode only after the
 * rules they call first have succeeded, so a refusal there leaves it as it was. Forms of the same
 * window find each other through its list m_maschere, which is how one sees that another is
 * editing.
 */
#include "core/editor.h"

#include "ui/field_name.h"

namespace {

void esegui(const Maschera::Azione &azione)
{
    if (azione)
        azione();
}

QString mancante(const QWidget *campo)
{
    const QString nome = nomeDi(campo);
    return nome.isEmpty() ? u"Il campo è obbligatorio!"_s : u"Il campo \"%1\" è obbligatorio!"_s.arg(nome);
}

} // namespace

Maschera::Maschera(Finestra *finestra, Regole regole) : m_regole(std::move(regole)), m_finestra(finestra)
{
    // The window keeps plain pointers in order of construction, the order in which attiva() and
    // aggiorna() go through them, so the destructor has to take this one out.
    m_finestra->m_maschere.push_back(this);
}

Maschera::~Maschera()
{
    std::erase(m_finestra->m_maschere, this);
}

void Maschera::avvia()
{
    for (const CampiTabella *tabella : m_regole.campi) {
        // try_emplace leaves an earlier registration alone: a key given to inInserimento() stays
        // closed during a modification.
        for (Campo *campo : tabella->tutti())
            m_seguiti.try_emplace(campo->widget(), Seguito{Quando::Scrive, true});
    }
    // Looks up each mandatory field at once, so a wrong name throws here and not at the first
    // save.
    for (const Obbligatorio &obbligatorio : m_regole.obbligatori)
        campo(obbligatorio)->segnaObbligatorio(true);
    // Set before entering or leaving, because aggiorna() passes over a Maschera that is not
    // started.
    m_avviata = true;
    sempreAperta() && permesso() ? entra(m_regole.subito) : esci();
}

bool Maschera::permesso() const
{
    return !m_vietata && m_finestra->sessione().utente.puo(m_regole.area, Modificare);
}

void Maschera::vieta()
{
    m_vietata = true;
}

Maschera *Maschera::attiva() const
{
    const auto trovata = std::ranges::find_if(m_finestra->m_maschere, &Maschera::scrive);
    return trovata == m_finestra->m_maschere.end() ? nullptr : *trovata;
}

Campo *Maschera::campo(const Obbligatorio &obbligatorio) const
{
    const Colpevole &cercato = obbligatorio.campo;
    for (Campo *campo : caselle()) {
        if (campo->widget() == cercato.controllo || siChiama(campo->widget(), cercato.nome))
            return campo;
    }
    throw std::logic_error((u"Campo obbligatorio sconosciuto: "_s + cercato.nome).toStdString());
}

// In the order of the Tab key.
std::vector<Campo *> Maschera::caselle() const
{
    std::vector<Campo *> trovati;
    for (QWidget *dopo = m_finestra->nextInFocusChain(); dopo != m_finestra; dopo = dopo->nextInFocusChain()) {
        if (auto *campo = m_seguiti.contains(dopo) ? dynamic_cast<Campo *>(dopo) : nullptr) {
            if (const Quando quando = m_seguiti.at(dopo).quando;
                quando == Quando::Scrive || quando == Quando::Inserisce)
                trovati.push_back(campo);
        }
    }
    return trovati;
}

// An unreadable field stands as "?", so turning a readable value into nonsense counts as a change.
// With "Rossi" in one field, an unreadable second one and no altroContenuto, the list is "Rossi",
// "?" and an empty QVariant.
QVariantList Maschera::contenuto() const
{
    QVariantList scritti;
    for (Campo *campo : caselle())
        scritti << (campo->errato() ? QVariant(u"?"_s) : campo->valore());
    return scritti << (m_regole.altroContenuto ? m_regole.altroContenuto() : QVariant());
}

bool Maschera::cambiata() const
{
    return scrive() && contenuto() != m_iniziale;
}

std::unique_ptr<BloccoRecord> Maschera::blocca(Modo modo) const
{
    const auto [tabella, chiave] = daBloccare(modo);
    return tabella.isEmpty() ? nullptr : std::make_unique<BloccoRecord>(m_finestra->db(), tabella, chiave);
}

void Maschera::rileggi()
{
    esegui(m_regole.carica);
}

// The lock first: what is read under it stays true.
void Maschera::entra(Modo modo)
{
    std::unique_ptr<BloccoRecord> blocco = blocca(modo);
    if (modo == Modo::Modifica || sempreAperta())
        rileggi();
    if (modo == Modo::Inserimento && !sempreAperta()) {
        std::ranges::for_each(caselle(), &Campo::svuota);
        std::ranges::for_each(m_regole.campi, &CampiTabella::svuota);
    }
    // presente is asked after the rereading under the lock: when the record has gone meanwhile,
    // the form stays in its old mode and the lock ends with the local pointer.
    try {
        if (modo == Modo::Inserimento)
            esegui(m_regole.nuovo);
        else if (m_regole.presente && !m_regole.presente())
            return aggiorna();
    } catch (const Rifiuto &) {
        ricarica(); // the fields were emptied for a record that is not going to be
        throw;
    }
    m_blocco = std::move(blocco);
    m_fuoco = m_finestra->focusWidget();
    m_modo = modo;
    aggiorna();
    // Taken after nuovo and adatta have run, so what they fill in does not count as a change.
    m_iniziale = contenuto();
    alPrimoCampo();
}

void Maschera::esci()
{
    // Mode and lock go before the reading, so carica and adatta already find the view. On the
    // first avvia() m_fuoco is still null and the focus is left alone.
    m_modo = Modo::Vista;
    m_blocco.reset();
    ricarica();
    if (QWidget *fuoco = m_fuoco && m_fuoco->isEnabled() && !sempreAperta() ? m_fuoco.data() : m_uscita;
        fuoco && m_fuoco)
        fuoco->setFocus();
}

void Maschera::ricarica()
{
    try {
        esegui(m_regole.carica);
    } catch (...) {
        aggiornaControlli(); // the buttons tell the mode all the same
        throw;
    }
    aggiorna();
}

void Maschera::inserisci()
{
    if (permesso() && !attiva())
        entra(Modo::Inserimento);
}

void Maschera::modifica()
{
    if (vale(Quando::PuoCambiare) && m_regole.salva && !m_regole.comandi.modifica.nome.isEmpty())
        entra(Modo::Modifica);
}

void Maschera::elimina()
{
    if (!vale(Quando::PuoCambiare))
        return;
    {
        // Held while the user is asked and during the deletion. A No releases it on return;
        // otherwise the closing brace does, before the record is read again.
        const std::unique_ptr<BloccoRecord> blocco = blocca(Modo::Modifica);
        esegui(m_regole.primaDiEliminare);
        const QString suo = m_regole.titoloElimina;
        const QString domanda = m_regole.domandaElimina; // none for a window that deletes without asking
        if (!domanda.isEmpty() && !m_finestra->dialogo().confermaConNo(domanda, suo.isEmpty() ? titolo() : suo))
            return;
        try {
            m_regole.elimina();
        } catch (const Errore &) {
            ricarica(); // what stood in the way may be another workstation's change
            throw;
        }
    }
    m_finestra->m_esito.confermato = true;
    ricarica();
    avvisa(m_regole.eliminata);
}

void Maschera::controlla() const
{
    for (const Obbligatorio &obbligatorio : m_regole.obbligatori) {
        Campo *richiesto = campo(obbligatorio);
        // A field that cannot be written in now is passed over. The test is on the text, so a 0
        // counts as filled.
        if (!richiesto->scrivibile() || !richiesto->valore().toString().isEmpty())
            continue;
        throw Rifiuto(obbligatorio.seVuoto.isEmpty() ? mancante(richiesto->widget()) : obbligatorio.seVuoto, richiesto,
                      obbligatorio.icona, obbligatorio.titolo);
    }
    esegui(m_regole.controlla);
    for (const Campo *campo : caselle())
        campo->esigiLeggibile();
}

// An exception from the checks or from salva leaves mode and lock in place for another try.
// Afterwards a normal form returns to the view through esci(), an always open one with Poi::Ancora
// enters its mode anew, and with another Poi it keeps its fields without reading them again.
void Maschera::conferma()
{
    if (!scrive())
        return;
    controlla();
    m_regole.salva();
    m_finestra->m_esito.confermato = true;
    if (sempreAperta() && m_regole.poi != Poi::Ancora) { // it goes on showing what was entered
        m_modo = Modo::Vista;
        m_blocco.reset();
        aggiorna();
        if (m_uscita)
            m_uscita->setFocus();
    } else {
        sempreAperta() ? entra(m_regole.subito) : esci();
    }
    avvisa(m_regole.eseguita);
    esegui(m_regole.salvato);
    if (m_regole.poi == Poi::Chiude)
        m_finestra->close();
}

void Maschera::annulla()
{
    if (m_regole.annulla)
        return m_regole.annulla();
    if (!sempreAperta())
        return esci();
    m_iniziale = contenuto(); // given up: nothing to ask about
    m_finestra->close();
}

bool Maschera::lasciabile()
{
    if (!cambiata())
        return true;
    const QString domanda = m_regole.domandaAbbandono
                                ? m_regole.domandaAbbandono()
                                : u"Attenzione, confermi l'annullamento delle modifiche apportate?"_s;
    return m_finestra->dialogo().confermaConNo(domanda);
}

// True means that Esc was dealt with, even when the user chose to go on editing.
bool Maschera::abbandona()
{
    if (!scrive() || sempreAperta())
        return false;
    if (lasciabile())
        esci();
    return true;
}

QString Maschera::titolo() const
{
    return m_regole.titolo.isEmpty() ? m_finestra->sessione().edizione.titoloEnte : m_regole.titolo;
}

void Maschera::avvisa(const QString &testo) const
{
    if (!testo.isEmpty())
        m_finestra->dialogo().mostra(testo, Icona::Informazione, titolo());
}
