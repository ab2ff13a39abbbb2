/*
 * Shows the table tb_requisiti_prat as a list with one editable box, the description. Nearly
 * everything is declared in the initializer of m_righe, which is built before the constructor's
 * body runs; the constructor only lays out its parts and then starts it.
 */
#include "core/list_editor.h"

// The code table of what entitles a person to sit the exam without a traineeship.
class frmRequisitiPrat : public Finestra
{
public:
    frmRequisitiPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre)
    {
        setWindowTitle(u"Requisiti Iscrizione all'Esame di Abilitazione"_s);
        disponi(this, Colonna{Gruppo{u"Lista", m_righe.elenco()}, m_righe.modulo(), m_righe.pulsanti()});
        m_righe.avvia();
    }

private:
    // Called through primaDiEliminare. It looks for trainees who hold the code of the current row
    // and refuses with the same text as inUso, so the user reads one message whichever check finds
    // the use. There must be a current row, since corrente() is dereferenced.
    void esigiLibero()
    {
        esigi(!db().esiste(u"SELECT 1 FROM praticante WHERE cd_requisito = ?"_s,
                           m_righe.corrente()->valore(u"cd_requisito")),
              m_righe.tabella().inUso);
    }

    // The lambda keeps a pointer to this window, which owns m_righe and so outlives it.
    MascheraElenco m_righe{
        this,
        {.area = Area::Libera,
         .tabella = {.nome = u"tb_requisiti_prat"_s,
                     .numero = u"cd_requisito"_s,
                     .unici = {u"descrizione"_s},
                     .duplicato = u"Il requisito è già presente in archivio!"_s,
                     .usi = {u"praticante.cd_requisito"_s, u"tb_domande_prat.cd_requisito"_s},
                     .inUso = u"Il requisito è utilizzato. Cancellazione annullata."_s},
         .voci = {{.colonna = u"descrizione"_s,
                   .etichetta = u"&Requisito"_s,
                   .nome = u"txtDescrizione"_s,
                   .obbligatoria = u"Inserire la descrizione del requisito."_s,
                   .lunghezza = 100}},
         .griglia = u"grdRequisiti"_s,
         .colonne = {{u"cd_requisito"_s, u"Codice"_s, 0, Formato::Numero}, {u"descrizione"_s, u"Requisito"_s, 60}},
         .domandaElimina = u"Cancellare il requisito selezionato?"_s,
         .primaDiEliminare = [this] { esigiLibero(); }}};
};

static const Catalogo::Voce<frmRequisitiPrat> voce(u"frmRequisitiPrat", Area::Libera);
