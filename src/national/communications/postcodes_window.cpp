/*
 * Asks whether to check or also to replace postcodes, gets a file name and runs
 * ControlloCap::esegui(). The update box steers the titles, the suggested file name and the run
 * itself; the outcome comes back as a count and perhaps a second file to mention.
 */
#include "core/window.h"
#include "national/communications/export_files.h"
#include "national/communications/postcodes.h"
#include "ui/fields.h"
#include "ui/save_choice.h"

// Finds the postcodes that are out of date and, when asked, replaces them.
class frmParametri15 : public Finestra
{
public:
    frmParametri15(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void intitola(bool aggiorna);
    void conferma();

    CampoSpunta *m_aggiorna =
        conNome(u"chkAggiorna"_s,
                new CampoSpunta(
                    u"Seleziona per aggiornamento massivo Cap obsoleti professionisti, altrimenti solo controllo"_s));
    CampoSpunta *m_cancellati =
        conNome(u"chkAggCancellati"_s, new CampoSpunta(u"Seleziona anche professionisti cancellati"_s));
    // Must stay declared after the two boxes: members are initialised in order of declaration, and
    // this one uses both pointers.
    QGroupBox *m_pagina = Gruppo{u"Controlla Cap", Colonna{m_aggiorna, m_cancellati}}.riquadro();
};

static const Catalogo::Voce<frmParametri15> voce(u"frmParametri15", Area::Utilita);

frmParametri15::frmParametri15(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Aggiornamento/Controllo Cap obsoleti anagrafica professionisti"_s);
    disponi(this,
            Colonna{m_pagina, Spazio{},
                    Pulsanti{{}, {pulsante(u"cmdConferma11"_s, u"&Conferma"_s, [this] { conferma(); }), uscita()}}});
    m_aggiorna->setEnabled(sessione.utente.puo(Area::Albo, Modificare)); // checking alone is for everybody
    quando(m_aggiorna, &CampoSpunta::toggled, [this](bool aggiorna) { intitola(aggiorna); });
}

void frmParametri15::intitola(bool aggiorna)
{
    m_pagina->setTitle(aggiorna ? u"Aggiorna Cap"_s : u"Controlla Cap"_s);
    // Built from the group's title, which must be set first: ticking the box gives "Aggiorna Cap
    // obsoleti su anagrafica professionisti".
    setWindowTitle(m_pagina->title() + u" obsoleti su anagrafica professionisti"_s);
}

void frmParametri15::conferma()
{
    const bool aggiorna = m_aggiorna->isChecked();
    const QString percorso =
        fileDaSalvare(dialogo(), (aggiorna ? u"Aggiornamento"_s : u"Controllo"_s) + u" Cap obsoleti professionisti"_s,
                      aggiorna ? u"CapAggiornati.csv"_s : u"CapControllati.csv"_s, Comunicazioni::fileCsv);
    // The braces fill Opzioni by position, aggiorna before ancheCancellati. Both are bool, so
    // swapping them would compile and update the database when only a check was asked for.
    const auto [obsoleti, nonTrovati] =
        ControlloCap::esegui(sessione(), {aggiorna, m_cancellati->isChecked()}, percorso);
    // The count is of distinct pairs of place and old postcode, so it can be lower than the number
    // of addresses corrected.
    dialogo().mostra(u"Sono stati trovati %1 Cap obsoleti"_s.arg(obsoleti)
                     + (nonTrovati.isEmpty() ? QString() : u"\nCap non trovati sul file "_s + nonTrovati));
}
