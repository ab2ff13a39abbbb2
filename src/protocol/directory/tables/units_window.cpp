#include "core/list_editor.h"
#include "core/users.h"

namespace {

const QString domanda = u"Cancellare il contenuto selezionato ?"_s;
const QString inUso = u"L'argomento è utilizzato nei protocolli !"_s;

MascheraElenco::Regole unita()
{
    return {.area = Area::Protocollo,
            .tabella = {.nome = u"prot_uo"_s,
                        .ordine = u"descrizione"_s,
                        .unici = {u"descrizione"_s},
                        .duplicato = u"L'area organizzativa è già presente in archivio!"_s,
                        .inUso = inUso},
            .voci = {{u"descrizione"_s, u"Descrizione"_s, u"uo_so_txtDescrizione"_s, u"Inserire la descrizione"_s},
                     {u"cd_aoo"_s, u"Cod. AOO"_s, u"uo_sf_txtAOO"_s}},
            .senzaVirgolette = true,
            .griglia = u"grdUO"_s,
            .colonne = {{u"descrizione"_s, u"Descrizione Unità Organizzativa"_s, 55}, {u"cd_aoo"_s, u"AOO"_s, 14}},
            .domandaElimina = domanda};
}

MascheraElenco::Regole permessi(const Edizione &edizione)
{
    return {.area = Area::Protocollo,
            .tabella = {.nome = u"prot_sicurezza"_s,
                        .unici = {u"cd_utente"_s, u"id_uo"_s},
                        .duplicato = u"L'utente è già presente in archivio!"_s,
                        .inUso = inUso},
            .voci = {{.colonna = u"cd_utente"_s,
                      .etichetta = u"Operatori"_s,
                      .nome = u"so_cmbOperatore"_s,
                      .obbligatoria = u"Inserire l'operatore"_s,
                      .lista = u"SELECT trim(cd_utente) FROM %1 ORDER BY 1"_s.arg(Utenti::tabella(edizione))},
                     {.colonna = u"id_uo"_s,
                      .etichetta = u"Unità Org."_s,
                      .nome = u"sf_cmbUO"_s,
                      .lista = u"SELECT descrizione, id_uo FROM prot_uo UNION ALL SELECT '', NULL ORDER BY 1"_s},
                     {u"fl_prot_in"_s, u"Autorizza protocollo in ingresso"_s, u"sf_chkIn"_s},
                     {u"fl_prot_out"_s, u"Autorizza protocollo in uscita"_s, u"sf_chkOut"_s},
                     {u"fl_prot_int"_s, u"Autorizza protocollo in interno"_s, u"sf_chkInt"_s}},
            .griglia = u"grdSicurezza"_s,
            .colonne = {{u"cd_utente"_s, u"Operatore"_s, 16},
                        {u"descrizione"_s, u"Unità Organizzativa"_s, 40},
                        {u"fl_prot_in"_s, u"IN"_s, 0, Formato::Spunta},
                        {u"fl_prot_out"_s, u"OUT"_s, 0, Formato::Spunta},
                        {u"fl_prot_int"_s, u"INT"_s, 0, Formato::Spunta}},
            .elenco =
                [] {
                    return Condizione{u"SELECT s.rowid AS riga, s.*, descrizione FROM prot_sicurezza s "
                                      "LEFT JOIN prot_uo USING (id_uo) ORDER BY cd_utente, descrizione"_s,
                                      {}};
                },
            .comandi = {.inserisci = {u"cmdInserisceSic"_s, u"&Inserisce"_s},
                        .modifica = {u"cmdModificaSic"_s, u"&Modifica"_s},
                        .elimina = {u"cmdCancellaSic"_s, u"C&ancella"_s}},
            .domandaElimina = domanda};
}

Elemento pagina(MascheraElenco &righe)
{
    return Colonna{righe.elenco(), righe.modulo(), Fila{righe.comandi(), Spazio{}}};
}

} // namespace

// The office's organisational units, and which operator may work on whose entries.
class frmProtUO : public Finestra
{
public:
    frmProtUO(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco m_unita;
    MascheraElenco m_permessi;
};

static const Catalogo::Voce<frmProtUO> voce(u"frmProtUO", Area::Protocollo);

frmProtUO::frmProtUO(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_unita(this, unita()), m_permessi(this, permessi(sessione.edizione))
{
    setWindowTitle(u"Unità Organizzative e Sicurezza Operatori"_s);
    const Schede pagine{{u"Unità &Organizzative", pagina(m_unita)}, {u"&Sicurezza Operatori", pagina(m_permessi)}};
    disponi(this, Colonna{conNome(u"tabUO"_s, pagine.linguette()), m_unita.pulsanti()});
    m_permessi.campi().campo(u"id_uo"_s)->widget()->setToolTip(u"Inserire l'Unità Organizzativa"_s);
    m_unita.avvia();
    m_permessi.avvia();
    quando(pagine.linguette(), &QTabWidget::currentChanged, [this] {
        if (!m_permessi.scrive()) // the grants offer the units as they are now
            m_permessi.ricarica();
    });
}
