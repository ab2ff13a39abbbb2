/*
 * Lists the events of a member and deletes the latest one on request. Eventi supplies the query,
 * the check before a deletion and the deletion itself, while the Maschera calls them in that order
 * through its callbacks. After a deletion the national register is notified and the question about
 * the 818 variation follows. Nothing is entered or saved here.
 */
#include "core/editor.h"
#include "national/link/notices.h"
#include "registers/procedures/events.h"
#include "ui/grid.h"

// What happened to a member on the register. Only the latest event can be taken back.
class frm02 : public Finestra
{
public:
    frm02(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void elimina();
    // Needs a current row in the grid; the presente callback answers false when there is none to
    // delete.
    Record scelto() const { return *m_eventi->corrente(); }

    Griglia *m_eventi;
    Maschera m_maschera;
};

static const Catalogo::Voce<frm02> voce(u"frm02", Area::Albo);

frm02::frm02(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_eventi(new Griglia({{u"data"_s, u"Data"_s, 12, Formato::Data},
                            {u"registro"_s, u"Registro"_s, 16},
                            {u"evento"_s, u"Evento"_s, 70}})),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .comandi = {.elimina = {u"cancella"_s, u"Ca&ncella"_s}, .uscita = {u"esci"_s, u"&Uscita!"_s}},
                     .carica = [this] { carica(); },
                     .presente = [this] { return m_eventi->righe() > 0; },
                     .primaDiEliminare = [this] { Eventi::daEliminare(db(), scelto()); },
                     .elimina = [this] { elimina(); },
                     .eliminata = u"Operazione correttamente eseguita"_s,
                 })
{
    // A title given by the opening is kept; otherwise the name is read from the database, without
    // the blanks that pad its columns.
    if (apertura.titolo.isEmpty())
        setWindowTitle(
            u"Storico - "_s
            + db().valore(u"SELECT RTRIM(ds_cognome) || ' ' || RTRIM(ds_nome) FROM ragioniere WHERE cd_matr = ?"_s,
                          apertura.cdMatr)
                  .toString());
    disponi(this, Colonna{m_eventi, m_maschera.pulsanti()});
    m_maschera.avvia();
}

void frm02::carica()
{
    const Condizione storico = Eventi::storico(apertura().cdMatr);
    m_eventi->mostra(db(), storico.testo, storico.valori);
}

void frm02::elimina()
{
    // The event goes first, so that the notice and the question that follow meet a history without
    // it. The notice is limited to the part FlStato.
    Eventi::eliminaUltimo(sessione(), scelto());
    AlboUnico::notifica(sessione(), this, apertura().cdMatr, {.parti = AlboUnico::FlStato});
    Eventi::chiediVariazione818(sessione(), apertura().cdMatr);
}
