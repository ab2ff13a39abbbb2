/*
 * Two windows on the heads of a group, whose code both receive as the key of the opening. The
 * first lists the members who can be appointed, takes a date and passes the choice to
 * Responsabili::nomina(), which does the checking and writing. The second just shows the
 * appointments, read once on opening. Both grids get their columns for the person from
 * conPersona().
 */
#include "core/editor.h"
#include "core/refusal_title.h"
#include "registers/common/status/distant_day.h"
#include "registers/other/groups/heads.h"
#include "ui/grid.h"

// Puts the columns of the person after those given. Their names must match the aliases selected by
// candidati() and storico().
static std::vector<ColonnaGriglia> conPersona(std::vector<ColonnaGriglia> colonne)
{
    colonne.insert(colonne.end(),
                   {{u"ds_cognome"_s, u"Cognome"_s, 24}, {u"ds_nome"_s, u"Nome"_s, 22}, {u"descr"_s, u"Tipo"_s, 22}});
    return colonne;
}

// Appoints one of its members head of the group whose code is the key.
class frmSelRespGrup : public Finestra
{
public:
    frmSelRespGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void salva();

    Griglia *m_candidati = conNome(u"grdSelResp"_s, new Griglia(conPersona({})));
    CampoData *m_giorno = conNome(u"mskDataNomina"_s, new CampoData);
    // Declared after the grid and the date field, which its callbacks use, so that both exist when
    // it is constructed.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmSelRespGrup> voce(u"frmSelRespGrup", Area::Gruppi);

// The mask starts directly in editing and closes after saving, with the group's row in gruppi
// named as its lock.
frmSelRespGrup::frmSelRespGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this, {.area = Area::Gruppi,
                        .blocco = {u"gruppi"_s, apertura.cdMatr},
                        .subito = Modo::Modifica,
                        .poi = Maschera::Poi::Chiude,
                        .comandi = {.conferma = {u"cmdOK"_s, u"&OK"_s}},
                        .carica = [this] { carica(); },
                        .salva = [this] { salva(); }})
{
    setWindowTitle(u"Selezione Responsabile"_s);
    intitolaRifiutiAllEnte(*this);
    m_giorno->segnaObbligatorio(true);
    disponi(this,
            Colonna{m_candidati, Modulo{{u"&Data Nomina", m_maschera.inModifica(m_giorno)}}, m_maschera.pulsanti()});
    // Choosing a person does not save yet; it moves on to the date, which is still needed.
    quando(m_candidati, &Griglia::scelta, [this] { m_giorno->setFocus(); });
    m_maschera.avvia();
    m_candidati->setFocus();
}

void frmSelRespGrup::carica()
{
    const Condizione sql = Responsabili::candidati(sessione().edizione, apertura().cdMatr);
    m_candidati->mostra(db(), sql.testo, sql.valori);
}

void frmSelRespGrup::salva()
{
    const auto scelto = m_candidati->corrente();
    if (!scelto)
        return;
    // The date is required, and a distant one has to be confirmed, before anything is written.
    esigi(!m_giorno->vuoto(), u"Inserire la data di nomina."_s, m_giorno, Icona::Avviso);
    confermaLontane(dialogo(), {m_giorno});
    // tipo holds the class letter that nomina() stores; descr, shown in the grid under the heading
    // Tipo, is just its label.
    Responsabili::nomina(db(), apertura().cdMatr, scelto->testo(u"tipo"), scelto->intero(u"cd_matr"), m_giorno->data());
}

// Every appointment in the group whose code is the key.
class frmStoricoRespGrup : public Finestra
{
public:
    frmStoricoRespGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<frmStoricoRespGrup> voceStorico(u"frmStoricoRespGrup", Area::Gruppi);

frmStoricoRespGrup::frmStoricoRespGrup(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Storico dei Responsabili"_s);
    auto *nomine =
        conNome(u"grdStoricoResp"_s, new Griglia(conPersona({{u"dt_nomina"_s, u"Data nomina"_s, 12, Formato::Data}})));
    disponi(this, Colonna{nomine, Pulsanti{{}, {uscita()}}});
    // People who have since left the group are included, as storico() does not look at membership.
    const Condizione sql = Responsabili::storico(sessione.edizione, apertura.cdMatr);
    nomine->mostra(db(), sql.testo, sql.valori);
}
