/*
 * Edits the single tariff row as a form that opens straight into changing and closes after saving.
 * The constructor builds two like groups of fields, for fees and for expenses, and one field for
 * the stamp. Loading and saving go through Tariffa, with m_campi carrying the values between the
 * row and the fields.
 */
#include "core/editor.h"
#include "registers/fee_notes/amount_fields.h"
#include "registers/fee_notes/tariff.h"

// The tariff for assessing fee notes.
class frmonorari : public Finestra
{
public:
    frmonorari(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    CampoIntero *importo(const QString &colonna) { return m_campi.usa(colonna, new CampoIntero(u"0"_s)); }
    Elemento voce(const QString &titolo, const QString &colonna);

    // The row as it was loaded, or empty while there is no tariff. It decides what is saved: only
    // the changed columns for an existing row, all of them for a first one, which has to be
    // inserted whole.
    std::optional<Record> m_letta;
    CampiTabella m_campi;
    Maschera m_maschera;
};

static const Catalogo::Voce<frmonorari> voceTariffa(u"frmonorari", Area::Parcelle);

frmonorari::frmonorari(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"tb_parcelle"_s)),
      m_maschera(this,
                 {.area = Area::Parcelle,
                  .campi = {&m_campi},
                  .blocco = {u"tb_parcelle"_s, 1},
                  .subito = Modo::Modifica,
                  .poi = Maschera::Poi::Chiude,
                  .carica = [this] { (m_letta = Tariffa::leggi(db())) ? m_campi.mostra(*m_letta) : m_campi.svuota(); },
                  .salva = [this] { Tariffa::salva(db(), m_letta ? m_campi.cambiati() : m_campi.valori()); }})
{
    setWindowTitle(u"Tabella Onorari, Spese e Bollo"_s);
    disponi(this, Colonna{Fila{voce(u"Onorari"_s, u"ip_onorari"_s), voce(u"Spese"_s, u"ip_spese"_s)},
                          Modulo{{u"Importo &Bollo", importo(u"ip_bollo"_s)}}, Spazio{}, m_maschera.pulsanti()});
    // Comes last because the fields are created while the layout above is being built, and loading
    // needs them to be there.
    m_maschera.avvia();
}

Elemento frmonorari::voce(const QString &titolo, const QString &colonna)
{
    // The column names are put together from the stem: ip_spese leads to ip_spese_min,
    // ip_spese_max, ip_spese_sca1 and ip_spese_per1. Tariffa::calcola builds the same names, so
    // both must change together.
    std::vector<Modulo::Voce> voci{
        {u"Importo fisso", importo(colonna)},
        {u"Importo minimo", importo(colonna + u"_min"_s)},
        {u"Importo massimo", importo(colonna + u"_max"_s)},
        {u" ", Fila{etichetta(u"Importo Parcella"_s), Spazio{}, etichetta(u"Percentuale"_s)}}};
    for (int scaglione = 1; scaglione <= 3; ++scaglione) {
        voci.emplace_back(u"%1° Scaglione"_s.arg(scaglione),
                          Fila{importo(colonna + u"_sca%1"_s.arg(scaglione)), Spazio{},
                               m_campi.usa(colonna + u"_per%1"_s.arg(scaglione), new CampoPercento),
                               etichetta(u"%"_s)});
    }
    return Gruppo{titolo, Modulo(voci)};
}
