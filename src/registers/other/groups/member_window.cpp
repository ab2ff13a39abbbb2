/*
 * Completes the common member window with the role in a work group and with the commands to
 * insert, change and remove. The mask drives it through the callbacks of regole, and they all work
 * on m_chi: carica and nuovo set it, salva and elimina write it to the table.
 */
#include "core/operations.h"
#include "registers/other/groups/member_form.h"

// One member of a work group, with his role.
class frmComp : public FinestraComponente
{
public:
    frmComp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void carica();
    void mostra();
    void nuovo();
    void salva();

    CampoTesto *m_carica = conNome(u"Carica"_s, new CampoTesto);
    Maschera m_maschera;
};

static const Catalogo::Voce<frmComp> voce(u"frmComp", Area::Gruppi);

frmComp::frmComp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraComponente(sessione, apertura, padre, u"Componente del Gruppo"_s), m_maschera(this, regole())
{
    conNome(u"PanClasse"_s, m_tipo);
    componi(m_maschera, Quadro{{{u"Ca&rica/Ruolo", m_maschera.inModifica(m_carica)}}});
    // Last, once the fields and buttons are laid out.
    m_maschera.avvia();
}

Maschera::Regole frmComp::regole()
{
    return {.area = Area::Gruppi,
            .blocco = {u"gruppi"_s, m_proprietario.gruppo},
            .comandi = comandi,
            .carica = [this] { carica(); },
            .nuovo = [this] { nuovo(); },
            .salva = [this] { salva(); },
            .presente = [this] { return m_chi.chiave != 0; },
            .domandaElimina = {},
            .elimina = [this] { Componenti::togli(sessione(), m_chi); }};
}

// Outside an insertion only a member is shown.
void frmComp::carica()
{
    if (!Componenti::carica(db(), m_chi))
        m_chi = {m_proprietario.gruppo};
    mostra();
}

void frmComp::mostra()
{
    // A person just chosen for insertion has no row yet, so his role starts empty.
    m_carica->imposta(Componenti::carica(db(), m_chi).value_or(QString()));
    mostraPersona(Componenti::scheda(sessione(), m_chi.classe, m_chi.chiave));
}

void frmComp::nuovo()
{
    m_chi = {m_proprietario.gruppo};
    m_maschera.ricarica();
    // If the user gives up, this assignment is not reached and m_chi stays as emptied above.
    m_chi = scegli({{ClassiOfferte::Ravi, ClassiOfferte::Praticante, ClassiOfferte::Esterno}},
                   Operazioni::SceltaComponente);
    mostra();
}

void frmComp::salva()
{
    // With neither an insertion nor a change, nothing is written and the group is not marked.
    if (m_maschera.inserisce())
        Componenti::aggiungi(sessione(), m_chi, m_carica->testo());
    else if (m_maschera.cambiata())
        Componenti::cambiaCarica(sessione(), m_chi, m_carica->testo());
}
