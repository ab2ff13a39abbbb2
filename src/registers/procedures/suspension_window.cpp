/*
 * Enters a suspension or its revocation and lists those already recorded; m_revoca, set from the
 * operation at opening, selects between the two throughout. On saving, dati() gathers the fields,
 * Sospensioni::controlla() checks them, the user answers what is doubtful and
 * Sospensioni::registra() writes. A deletion first passes esigiNonComunicata(), which asks the
 * national register. Both ways end in concludi(), which sends the notice.
 */
#include "core/editor.h"
#include "core/operations.h"
#include "core/setting_names.h"
#include "national/link/notices.h"
#include "registers/common/status/distant_day.h"
#include "registers/procedures/events.h"
#include "registers/procedures/procedure_fields.h"
#include "registers/procedures/suspensions.h"
#include "ui/grid.h"
#include "ui/lists.h"

// The suspension of a member (operation SO), or its end (RS).
class frm09 : public Finestra
{
public:
    frm09(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento estremi();
    bool conTipoDisciplinare() const;
    void carica();
    QVariantMap dati() const;
    bool sostituisce(const QVariantMap &dati);
    void salva();
    void esigiNonComunicata();
    void concludi();

    // Must stay ahead of m_elenco: members are initialised in the order of their declaration, and
    // the columns of the grid depend on this value.
    const bool m_revoca;
    CampiTabella m_campi;
    // Exists in every case but is placed in the window only by estremi(), for offices that use it;
    // left empty, it adds nothing to the reason in dati().
    CampoLista *m_tipo = new CampoLista;
    CampoMemo *m_motivo = conNome(u"motivo"_s, new CampoMemo);
    Griglia *m_elenco;
    std::optional<clsAlboUnico> m_nazionale; // connected when first needed
    Maschera m_maschera;
};

static const Catalogo::Voce<frm09> voce(u"frm09", Area::AlboPratiche);

// The first column changes its title because the event of a suspension is dated by its
// deliberation and that of a revocation by the day it takes effect. The two columns with the
// period are of use only for suspensions.
frm09::frm09(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_revoca(apertura.operazione == Operazioni::RevocaSospensione),
      m_campi(sessione.schema.tabella(u"tb_domande_rag")),
      m_elenco(new Griglia({{u"dt_evento"_s, m_revoca ? u"Dal"_s : u"Delibera"_s, 12, Formato::Data},
                            {u"dt_dec_canc"_s, u"Dal"_s, 12, Formato::Data, m_revoca},
                            {u"dt_fine_sosp"_s, u"Al"_s, 12, Formato::Data, m_revoca},
                            {u"nr_protocollo"_s, u"Num. prot."_s, 14}})),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .campi = {&m_campi},
                     .subito = Modo::Inserimento,
                     .comandi = {.elimina = {u"elimina"_s, u"&Elimina"_s},
                                 .conferma = {u"conferma"_s, u"&Conferma"_s},
                                 .annulla = {u"annulla"_s, u"&Annulla"_s}},
                     .obbligatori = {{u"dt_istruttoria"_s, Sospensioni::dataErrata},
                                     {u"dt_dec_canc"_s, Sospensioni::dataErrata},
                                     {u"dt_protocollo"_s, Sospensioni::dataErrata},
                                     {u"nr_protocollo"_s, u"E' obbligatorio inserire il numero di protocollo!"_s}},
                     .carica = [this] { carica(); },
                     .salva = [this] { salva(); },
                     .eseguita = u"Operazione terminata correttamente !"_s,
                     .salvato = [this] { concludi(); },
                     .presente = [this] { return m_elenco->righe() > 0; },
                     .primaDiEliminare = [this] { esigiNonComunicata(); },
                     .elimina =
                         [this] {
                             Sospensioni::elimina(this->sessione(), *m_elenco->corrente());
                             // After a save the salvato callback does this; a deletion calls it
                             // here, once the event is gone.
                             concludi();
                         },
                     .eliminata = u"Operazione correttamente eseguita"_s,
                 })
{
    setWindowTitle((m_revoca ? u"Termine della "_s : u"Delibera di "_s) + u"Sospensione - "_s
                   + nomeRegistro(sessione, apertura.elencoSpeciale) + u' ' + sessione.edizione.professionisti);
    disponi(this, Colonna{intestazioneMembro(sessione, apertura.cdMatr), Gruppo{u"Estremi della delibera", estremi()},
                          Gruppo{m_revoca ? u"Revoche registrate" : u"Sospensioni registrate", m_elenco},
                          m_maschera.pulsanti()});
    m_maschera.avvia();
}

Elemento frm09::estremi()
{
    // Ties a date field to its column and to its own name, and gives it the same message that
    // Sospensioni::controlla() uses for a wrong date.
    const auto data = [this](const char16_t *colonna, const char16_t *nome) {
        auto *campo = m_campi.usa(QStringView(colonna).toString(), new CampoData, QStringView(nome).toString());
        campo->seErrato(Sospensioni::dataErrata);
        return campo;
    };
    auto *delibera = data(u"dt_istruttoria", u"datadelibera");
    auto *dal = data(u"dt_dec_canc", u"datada");
    auto *fine = data(u"dt_fine_sosp", u"dataal");
    // A revocation takes effect on one day and has no period, so there is no end to enter.
    fine->setEnabled(!m_revoca);
    m_motivo->setFixedHeight(3 * fontMetrics().lineSpacing());
    const Quadro estremi{
        {{u"Data della deli&bera", delibera}, {u"&Dal", dal}, {u"A&l", fine}},
        {{u"Data &protocollo", data(u"dt_protocollo", u"dataprot")},
         {u"&Numero di protocollo", m_campi.usa(u"nr_protocollo"_s, new CampoTesto(15), u"numproto"_s)}},
        {{u"&Motivo", m_maschera.inModifica(m_motivo)}},
    };
    if (m_revoca || !conTipoDisciplinare())
        return estremi;
    // Only the descriptions are read, since dati() stores the chosen text as part of the reason
    // and not a code.
    riempiLista(m_tipo, db(),
                u"SELECT ds_disciplinare FROM tb_tipi_disciplinare WHERE cd_tipo_disciplinare <> '' "
                "ORDER BY ds_disciplinare"_s);
    return Colonna{estremi, Modulo{{u"&Tipo procedimento disciplinare", m_maschera.inModifica(m_tipo)}}};
}

// Offices that sort their suspensions by the code of the procedure.
bool frm09::conTipoDisciplinare() const
{
    // Two conditions: the setting itself must be on, and the note kept under the same name must
    // contain the word.
    return sessione().impostazioni(Impostazioni::Disciplinare)
           && sessione().impostazioni(Nota{Impostazioni::Disciplinare.nome}).contains(u"TipoDisciplinareSO");
}

void frm09::carica()
{
    // The list shows the kind that the window enters, revocations or suspensions, and only on the
    // register it was opened for.
    const Condizione elenco = Sospensioni::elenco(apertura().cdMatr, apertura().elencoSpeciale, m_revoca);
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
}

QVariantMap frm09::dati() const
{
    QVariantMap dati = m_campi.valori();
    // The type and the free text share one column: "A" and "b" become "A - b". Empty parts are
    // removed before joining, so that one alone is stored without a dash.
    QStringList motivo{m_tipo->currentText(), m_motivo->toPlainText().trimmed()};
    motivo.removeAll(QString());
    dati[u"ds_motivo"_s] = testoONull(motivo.join(u" - "_s));
    return dati;
}

// A member has one suspension at a time.
bool frm09::sostituisce(const QVariantMap &dati)
{
    // A revocation is meant to meet an open suspension, so there is nothing to ask. For a new
    // suspension, an end date left empty arrives as an invalid date, which Sospensioni::aperta()
    // takes as without end.
    const auto aperta = m_revoca
                            ? std::nullopt
                            : Sospensioni::aperta(Storia::di(sessione(), apertura().cdMatr), apertura().elencoSpeciale,
                                                  dati[u"dt_dec_canc"_s].toDate(), dati[u"dt_fine_sosp"_s].toDate());
    if (!aperta)
        return true;
    return dialogo().conferma(u"Il nominativo è già sospeso dal "_s + testoData(aperta->dal)
                              + (aperta->al.isValid() ? u" al "_s + testoData(aperta->al) : QString())
                              + u".\nLa nuova sospensione prende il posto di quella in corso: confermi?"_s);
}

// The check comes before the questions, so that the user is asked only about data that can be
// recorded. registra() runs the same check again in its transaction, because time passes while the
// questions are open.
void frm09::salva()
{
    const Sospensioni::Delibera delibera{m_revoca, apertura().cdMatr, apertura().elencoSpeciale, dati()};
    Sospensioni::controlla(sessione(), delibera);
    confermaLontane(dialogo(),
                    {m_campi.campo<CampoData>(u"dt_istruttoria"_s), m_campi.campo<CampoData>(u"dt_dec_canc"_s)});
    proseguiSe(sostituisce(delibera.dati));
    Sospensioni::registra(sessione(), delibera);
    // Fills the grid again so that the new entry is listed and can be chosen for deletion.
    carica();
}

void frm09::esigiNonComunicata()
{
    // Where the link with the national register is not active there is nothing to ask it, and the
    // deletion is not held back.
    if (!AlboUnico::attivo(sessione()))
        return;
    // Made once and kept, so that further deletions in this window use the same connection.
    if (!m_nazionale)
        m_nazionale.emplace(sessione());
    bool comunicata = false;
    // riga is the rowid of the event, which the query of Sospensioni::elenco() adds under that
    // name.
    tenta([&] { comunicata = Sospensioni::comunicata(db(), *m_nazionale, m_elenco->corrente()->lungo(u"riga")); });
    esigi(!comunicata, u"Impossibile eliminare la %1: è già stata comunicata al Consiglio Nazionale!"_s.arg(
                           m_revoca ? u"revoca"_s : u"sospensione"_s));
}

void frm09::concludi()
{
    // The notice is a complete one, and it must follow the change in the database that it reports.
    AlboUnico::notifica(sessione(), this, apertura().cdMatr, {.completa = true});
    Eventi::chiediVariazione818(sessione(), apertura().cdMatr);
}
