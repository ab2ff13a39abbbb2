/*
 * Edits the single row of collegio_provinciale, with Maschera calling carica(), adatta(),
 * controlla() and salva() as the user works. The names of the council are labels read from the
 * same row: they are changed in another window and read again afterwards. At a first start the
 * title differs, the province becomes compulsory and the window closes after saving; otherwise it
 * stays open and says that the new data count from the next start.
 */
#include "core/editor.h"
#include "core/operations.h"
#include "registers/common/people/email.h"
#include "registers/common/people/tax_code.h"
#include "registers/common/places/address_check.h"
#include "registers/reference/code_tables.h"
#include "registers/reference/college.h"
#include "ui/lists.h"

// The college's own record. Whoever is in office is entered among the council offices.
// Operation "A": the first start of a new register, which goes on once the record is saved.
class frm03 : public Finestra
{
public:
    frm03(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void adatta();
    void controlla();
    void salva();
    void mostraConsiglio();
    void consiglio();

    CampiTabella m_campi;
    Maschera m_maschera;
    AvvisoIndirizzo *m_avviso = nullptr;
    QLabel *m_presidente = new Scritta;
    QLabel *m_vicepresidente = new Scritta;
    QLabel *m_segretario = new Scritta;
};

static const Catalogo::Voce<frm03> voce(u"frm03", Area::Amministratori);

static bool primoAvvio(const Passaggio &apertura)
{
    return apertura.operazione == u"A";
}

// m_campi must be declared before m_maschera, which receives its address. The lambdas use fields
// and m_avviso, which the body creates later, so none of them may run before avvia() at the end of
// the constructor.
frm03::frm03(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"collegio_provinciale")),
      m_maschera(
          this,
          {
              .area = Area::Amministratori,
              .campi = {&m_campi},
              .blocco = {u"collegio_provinciale"_s, 1},
              .subito = Modo::Modifica,
              .poi = primoAvvio(apertura) ? Maschera::Poi::Chiude : Maschera::Poi::Ancora,
              .obbligatori = {{u"ds_collegio"_s, u"Inserire la denominazione!"_s},
                              {u"ds_citta"_s, u"Inserire la città!"_s}},
              .carica = [this] { carica(); },
              .adatta = [this] { adatta(); },
              .controlla = [this] { controlla(); },
              .salva = [this] { salva(); },
              .eseguita =
                  primoAvvio(apertura)
                      ? QString()
                      : u"Operazione correttamente eseguita!\nI nuovi dati valgono dal prossimo avvio del programma."_s,
          })
{
    setWindowTitle(primoAvvio(apertura) ? u"Primo avvio - Anagrafica Ente"_s : u"Anagrafica Ente"_s);
    // crea() makes a field for a column, while usa() ties a field built here to one, as for the
    // postcode with its limit of 5 characters. Either way the column takes part in mostra() and
    // cambiati().
    const auto campo = [this](const QString &colonna) { return m_campi.crea<CampoTesto>(colonna); };
    CampoTesto *cap = m_campi.usa(u"cd_cap"_s, new CampoTesto(5));
    CampoTesto *citta = campo(u"ds_citta"_s);
    CampoTesto *provincia = campo(u"cd_sg_prov"_s);
    provincia->soloMaiuscole();
    m_avviso = new AvvisoIndirizzo(sessione, cap, citta, provincia);
    auto *reginde = m_campi.usa(u"ente_reginde"_s, new CampoLista);
    reginde->aggiungi(u"Codice fiscale"_s, u""_s);
    reginde->aggiungi(u"Partita IVA"_s, u"I"_s);
    // Its orders are regional, and their letters name the region.
    CampoLista *ordine =
        m_campi.usa(u"cd_ordine"_s, nuovaLista(db(), u"SELECT ds_ordine, cd_ordine FROM tb_ordini ORDER BY 1"_s));
    auto *componenti = pulsante(u"mnuConsiglio"_s, u"Componenti Co&nsiglio"_s, [this] { consiglio(); });
    // The button is enabled only if this session may open the window that consiglio() asks for.
    componenti->setEnabled(Catalogo::apribile(sessione, u"scegli"_s));

    const Colonna contenuto{
        Gruppo{u"Ente", Modulo{{u"&Denominazione", campo(u"ds_collegio"_s)},
                               {u"&Ordine", ordine},
                               {u"&Indirizzo", campo(u"ds_ind"_s)},
                               {u"CA&P", Fila{cap, u"Città", citta, u"Prov.", provincia, m_avviso}},
                               {u"&Telefono", Fila{campo(u"nr_tl_collegio"_s), u"Fax", campo(u"nr_fax"_s)}},
                               {u"&Email", campo(u"e_mail"_s)},
                               {u"PEC", campo(u"legalmail"_s)}}},
        Gruppo{u"Codici",
               Quadro{{{u"Codice &fiscale", campo(u"cd_piva"_s)}, {u"Partita I&VA", campo(u"cd_partita_iva"_s)}},
                      {{u"Codice IPA", campo(u"cod_ipa"_s)}, {u"Ente pubblico", campo(u"cd_ente_pubblico"_s)}},
                      {{u"Codice cliente", campo(u"CodiceCliente"_s)},
                       {u"Id cliente", m_campi.crea<CampoNumero>(u"IDCliente"_s)}},
                      {{u"Codice per Re&gIndE", Fila{reginde}},
                       {u"Id tipo ordine", m_campi.crea<CampoNumero>(u"IDTipoOrdine"_s)}}}},
        Gruppo{u"Consiglio", Fila{Modulo{{u"Presidente", m_presidente},
                                         {u"Vicepresidente", m_vicepresidente},
                                         {u"Segretario", m_segretario}},
                                  Spazio{}, componenti}},
        m_maschera.pulsanti({pulsante(u"cmdRegistri"_s, u"&Registri tenuti"_s,
                                      [this] {
                                          // Passing a SolaTabella makes frmTabelle open on that
                                          // table and lock its list. The this-> is needed because
                                          // the constructor's parameter of the same name hides the
                                          // method.
                                          Catalogo::apri(this->sessione(), u"frmTabelle"_s,
                                                         {.dati = SolaTabella{u"tb_collegio_setup"_s}}, this);
                                      })}),
    };
    disponi(this, contenuto);
    // The order has its field in every edition, and only its row on the screen depends on the
    // edition, so the column stays tied to a field either way.
    mostraRiga(ordine, sessione.edizione.e({u"ZORVANTE"}));
    m_maschera.avvia();
}

// The row must exist already, even at a first start, since the result is dereferenced without a
// test. m_avviso is told after mostra(), when the postcode, city and province it was built on hold
// their values.
void frm03::carica()
{
    m_campi.mostra(*db().primaRiga(u"SELECT * FROM collegio_provinciale"_s));
    m_avviso->mostrato();
    mostraConsiglio();
}

// Reads the row afresh because the fields of this window don't hold these columns and consiglio()
// may just have changed them. Name and surname are joined by a space, which is all that remains
// when both are empty.
void frm03::mostraConsiglio()
{
    const auto riga = db().primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    m_presidente->setText(riga->testo(u"ds_cognome_pres") + u' ' + riga->testo(u"ds_nome_pres"));
    m_vicepresidente->setText(riga->testo(u"ds_cognome_vpres") + u' ' + riga->testo(u"ds_nome_vpres"));
    m_segretario->setText(riga->testo(u"seg_cognome") + u' ' + riga->testo(u"seg_nome"));
}

// These tie the register to the online service, to the customer's own rules and to his ID cards.
void frm03::adatta()
{
    for (const QString &colonna : {u"CodiceCliente"_s, u"IDCliente"_s, u"IDTipoOrdine"_s})
        m_campi.campo(colonna)->soloLettura(!sessione().assistenza);
}

// A missing province stops the save outright, while a wrong code only raises a question that the
// user can overrule.
void frm03::controlla()
{
    // Reads as "if this is a first start, the province must be filled in". Later on an empty
    // province passes.
    esigi(!primoAvvio(apertura()) || !m_campi.valore(u"cd_sg_prov"_s).toString().isEmpty(), u"Inserire la provincia!"_s,
          u"cd_sg_prov"_s);
    // A valid code skips the question, because || stops at the first true part. For an invalid
    // one, "yes" to correcting gives false and stops the save at that column; "no" goes on with
    // the code as typed.
    for (const auto &[colonna, domanda] :
         {std::pair(u"cd_piva"_s, u"Attenzione, il codice fiscale non è corretto. Vuoi correggere?"_s),
          std::pair(u"cd_partita_iva"_s, u"Attenzione, la partita IVA non è corretta. Vuoi correggere?"_s)})
        proseguiSe(CodiceFiscale::valido(m_campi.valore(colonna).toString()) || !dialogo().conferma(domanda), colonna);
    proseguiSe(controllaCampoEmail(dialogo(), m_campi.campo<CampoTesto>(u"e_mail"_s), u"Email"_s));
    proseguiSe(controllaCampoEmail(dialogo(), m_campi.campo<CampoTesto>(u"legalmail"_s), u"PEC"_s));
}

void frm03::salva()
{
    // If nothing changed the map is empty, and SchedaEnte::salva() leaves the database alone.
    SchedaEnte::salva(db(), m_campi.cambiati());
}

void frm03::consiglio()
{
    // Only the labels are refreshed when the other window returns. Calling carica() here would
    // overwrite what the user has typed but not yet saved.
    Catalogo::apri(sessione(), u"scegli"_s, {.operazione = Operazioni::CaricheConsiglio}, this);
    mostraConsiglio();
}
