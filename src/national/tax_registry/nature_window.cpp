/*
 * Shows the stored legal nature in a list and writes back the one the user picks. The mask drives
 * the dialog through its callbacks: loading reads the code with naturaEnte, and confirming passes
 * through salva to impostaNaturaEnte. It opens directly in edit mode, so there is no separate step
 * to start a change.
 */
#include "core/editor.h"
#include "national/tax_registry/options.h"
#include "ui/lists.h"

// The legal nature of the order, which the file of variations carries.
class frmNaturaEnte : public Finestra
{
public:
    frmNaturaEnte(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void salva();

    CampoLista *m_natura;
    Maschera m_maschera;
};

static const Catalogo::Voce<frmNaturaEnte> voce(u"frmNaturaEnte", Area::Export);

frmNaturaEnte::frmNaturaEnte(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_natura(conNome(u"cmbNatura"_s, nuovaLista(db(), u"SELECT ds_ente, cd_ente FROM natura_ente"_s))),
      m_maschera(this, {
                           .area = Area::Ordine,
                           .blocco = {u"collegio_provinciale"_s, 1},
                           .subito = Modo::Modifica,
                           .poi = Maschera::Poi::Chiude,
                           .comandi = {.conferma = {u"cmdOk"_s, u"OK"_s}, .annulla = {u"cmdAnnulla"_s, u"Annulla"_s}},
                           .carica = [this] { m_natura->imposta(AnagrafeTributaria::naturaEnte(db())); },
                           .salva = [this] { salva(); },
                       })
{
    setWindowTitle(u"Natura dell'ente"_s);
    m_natura->setMinimumContentsLength(60);
    disponi(this, Colonna{Modulo{{u"&Natura ente", m_maschera.inModifica(m_natura)}}, m_maschera.pulsanti()});
    m_maschera.avvia();
}

void frmNaturaEnte::salva()
{
    // Confirming an untouched form writes nothing, so the stored code stays as it was.
    if (m_maschera.cambiata())
        AnagrafeTributaria::impostaNaturaEnte(db(), m_natura->valore());
}
