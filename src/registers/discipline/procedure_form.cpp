/*
 * Shows, checks and collects the data of one disciplinary procedure. Most boxes are tied to a
 * column through the table fields, while the subject and the complainant live in two keys and two
 * name boxes and reach the caller through persone() or personeCambiate(). The form must be built
 * with modulo() before anything is shown or adapted, because the buttons and date boxes are made
 * there. After that mostra() fills it, adatta() follows the state of the mask, and controlla() and
 * chiediConferma() come before a save.
 */
#include "registers/discipline/procedure_form.h"

#include "core/operations.h"
#include "core/setting_names.h"
#include "registers/common/status/discipline.h"
#include "registers/discipline/procedures.h"

#include <QShortcut>

using namespace Procedimenti;

namespace {

const QString senzaChiusura = u"Indicare la data di chiusura del provvedimento!"_s;

// A missing key is stored as NULL, not as a member numbered 0.
QVariant chiaveONull(int chiave)
{
    return chiave == 0 ? QVariant() : QVariant(chiave);
}

} // namespace

int Procedimenti::scegliIscritto(Finestra &finestra, bool elencoSpeciale)
{
    const Passaggio scelto = Catalogo::apri(
        finestra.sessione(), u"frm00"_s,
        {.operazione = Operazioni::SceltaParte, .classe = u"C"_s, .elencoSpeciale = elencoSpeciale}, &finestra);
    return scelto.confermato ? scelto.cdMatr : 0;
}

// The shortcut belongs to the control and works only while the focus is in it or in one of its
// children, so Delete keeps its usual meaning in the rest of the window.
void Procedimenti::quandoCancella(Finestra &finestra, QWidget *controllo, const std::function<void()> &azione)
{
    auto *tasto = new QShortcut(QKeySequence(Qt::Key_Delete), controllo);
    tasto->setContext(Qt::WidgetWithChildrenShortcut);
    finestra.quando(tasto, &QShortcut::activated, azione);
}

Dettaglio::Dettaglio(Finestra &finestra, Maschera &maschera, CampiTabella &campi)
    : m_finestra(finestra),
      m_maschera(maschera),
      m_campi(campi),
      m_chiCommette(conNome(u"optCommittente"_s, new CampoOpzioni({{finestra.sessione().edizione.professione, u"C"_s},
                                                                   {u"Esterno"_s, u"E"_s}},
                                                                  u"E"_s, Qt::Horizontal))),
      m_tipo(campi.usa(u"id_tipo_disciplinare"_s, new CampoLista, u"cmbTipi"_s)),
      m_misura(campi.usa(u"tipo_provvedimento"_s, nuovaLista(Disciplina::tipi()), u"cmbTipoProvvedimento"_s))
{
    caricaTipi();
}

// Must run once before adatta(), perMorosi() and controlla(), which use the buttons, the row and
// the date boxes created here. The publication box is created and tied to its column under every
// setting, and merely hidden when the setting is not 2.
Elemento Dettaglio::modulo()
{
    const auto memo = [this](const QString &colonna, const QString &nome) {
        auto *campo = m_campi.crea<CampoMemo>(colonna, nome);
        campo->setMaximumHeight(campo->fontMetrics().lineSpacing() * 5);
        return campo;
    };
    const Sessione &sessione = m_finestra.sessione();
    auto *pubblica = m_campi.usa(u"fl_pubblicazione"_s, new CampoSpunta(u"Pubblicazione "_s), u"chkPubblicazione"_s);
    if (sessione.impostazioni(Impostazioni::PubblicazioneDisciplina) != 2)
        pubblica->hide();
    return Colonna{Modulo{{sessione.edizione.professione, rigaSoggetto()},
                          {u"Tipo procedura", Fila{m_tipo, Spazio{}}},
                          {u"Descrizione", m_campi.crea<CampoTesto>(u"descrizione"_s, u"txtDescrizione"_s)},
                          {u"Committente", rigaCommittente()},
                          {u"Relatore", m_campi.crea<CampoTesto>(u"relatore"_s, u"txtRelatore"_s)},
                          {u"", date()},
                          {u"Provvedimento ", memo(u"Provvedimento"_s, u"txtProvvedimento"_s)},
                          {u"Tipo ", Fila{m_misura, pubblica, Spazio{}}},
                          {u"Note", memo(u"note"_s, u"txtNote"_s)}},
                   Spazio{}};
}

Elemento Dettaglio::rigaSoggetto()
{
    // The name only mirrors m_cdMatr, so it changes through the choice of a member and not by
    // typing.
    m_soggetto->soloLettura(true);
    m_scegliSoggetto = m_finestra.pulsante(u"cmdProfessionista"_s, u"Seleziona"_s, [this] {
        if (const int scelto = scegliIscritto(m_finestra, m_finestra.apertura().elencoSpeciale))
            impostaSoggetto(scelto);
    });
    return Fila{m_soggetto, m_scegliSoggetto};
}

Elemento Dettaglio::rigaCommittente()
{
    m_scegliCommittente = m_finestra.pulsante(u"cmdCommittente"_s, u"Seleziona"_s, [this] {
        if (const int scelto = scegliIscritto(m_finestra, false))
            impostaCommittente(scelto);
    });
    // A complainant is either a member with a key or an outsider with a typed name. Switching
    // between the two empties both the key and the name, so that nothing of the former kind is
    // saved with the new one.
    m_finestra.quando(m_chiCommette, &CampoOpzioni::cambiata, [this] {
        impostaCommittente(0);
        adatta();
    });
    QWidget *riga = Fila{m_maschera.inModifica(m_chiCommette), m_committente, m_scegliCommittente}.widget();
    riga->layout()->setContentsMargins({});
    // A member's name cannot be edited in its box, so Delete anywhere in the row removes him. For
    // an outsider the shortcut does nothing, as his name is ordinary text.
    quandoCancella(m_finestra, riga, [this] {
        if (m_maschera.scrive() && committenteIscritto())
            impostaCommittente(0);
    });
    return riga;
}

Elemento Dettaglio::date()
{
    const auto casella = [this](int numero, const QString &colonna) {
        return m_campi.crea<CampoData>(colonna, u"txtData%1"_s.arg(numero));
    };
    CampoData *istruttoria = casella(1, u"dt_istruttoria"_s);
    istruttoria->segnaObbligatorio(true);
    m_tipo->segnaObbligatorio(true);
    return Fila{Quadro{{{u"Data Istruttoria", istruttoria},
                        {u"Data Affidamento", casella(2, u"dt_affidamento"_s)},
                        {u"Data Relazione", casella(3, u"dt_relazione"_s)}},
                       {{u"Data Consiglio", casella(4, u"dt_consiglio"_s)},
                        {u"Data Chiusura", casella(5, u"dt_chiusura"_s)},
                        {u"Data fine pubblicazione", casella(6, u"dt_fine_pub"_s)}}},
                Spazio{}};
}

// The choice is kept by code across the refill, so the list can be loaded again while a procedure
// is on show. With no types in the table the list gets a single notice with code -1, which
// controlla() refuses.
void Dettaglio::caricaTipi()
{
    const QVariant scelto = m_tipo->codice();
    riempiLista(m_tipo, m_finestra.db(), u"SELECT ds_disciplinare, id_tipo_disciplinare FROM tb_tipi_disciplinare"_s);
    if (m_tipo->count() == 0)
        m_tipo->aggiungi(u"Inserire almeno un tipo"_s, -1);
    m_tipo->imposta(scelto);
}

void Dettaglio::mostra(const std::optional<Record> &procedimento)
{
    const bool iscritto = procedimento && procedimento->testo(u"cd_classe_comm") == u"C";
    impostaSoggetto(procedimento ? procedimento->intero(u"cd_matr") : 0);
    // The option is set before the complainant, because the handler of its change empties him. The
    // outsider's name comes last, since impostaCommittente(0) clears the box.
    m_chiCommette->imposta(iscritto ? u"C"_s : u"E"_s);
    impostaCommittente(iscritto ? procedimento->intero(u"cd_matr_comm") : 0);
    if (procedimento && !iscritto)
        m_committente->imposta(procedimento->valore(u"committente"));
    // Taken from the boxes and not from the record, so that personeCambiate() later compares
    // values of the same form. It has to follow all the settings above.
    m_mostrate = persone();
}

void Dettaglio::fissaSoggetto(int cdMatr)
{
    m_soggettoFisso = cdMatr != 0;
    impostaSoggetto(cdMatr);
}

void Dettaglio::perMorosi(int quanti)
{
    m_morosi = m_soggettoFisso = true;
    // This text also satisfies controlla(), which looks at the name and not at the key.
    m_soggetto->setText(u"<Selezione Morosi> (%1)"_s.arg(quanti));
    // The parent is the row built by rigaCommittente(), so the option and the button are disabled
    // together with the name.
    m_committente->parentWidget()->setEnabled(false);
}

void Dettaglio::impostaSoggetto(int cdMatr)
{
    m_cdMatr = cdMatr;
    m_soggetto->setText(nominativo(m_finestra.db(), cdMatr));
}

void Dettaglio::impostaCommittente(int cdMatr)
{
    m_cdMatrCommittente = cdMatr;
    m_committente->setText(nominativo(m_finestra.db(), cdMatr));
}

void Dettaglio::adatta()
{
    const Sessione &sessione = m_finestra.sessione();
    const bool scrive = m_maschera.scrive();
    // Choosing a member needs both the writing state and the right to open the list of members.
    const bool sceglie = scrive && Catalogo::apribile(sessione, u"frm00"_s);
    m_scegliSoggetto->setEnabled(sceglie && !m_soggettoFisso);
    m_scegliCommittente->setEnabled(sceglie && committenteIscritto());
    m_scegliSoggetto->setVisible(m_maschera.permesso());
    m_scegliCommittente->setVisible(m_maschera.permesso());
    m_committente->soloLettura(!scrive || committenteIscritto() || m_morosi);
    // The end of publication is disabled only while writing, and then only if neither of the two
    // settings allows it to be typed.
    data(u"dt_fine_pub"_s)
        ->setEnabled(!scrive || sessione.impostazioni(Impostazioni::DataFinePubblicazione)
                     || sessione.impostazioni(Impostazioni::PubblicazioneDisciplina) == 4);
}

void Dettaglio::controlla()
{
    CampoData *istruttoria = data(u"dt_istruttoria"_s);
    CampoData *chiusura = data(u"dt_chiusura"_s);
    esigi(!m_soggetto->testo().isEmpty(), u"Indicare il soggetto!"_s, m_scegliSoggetto, Icona::Avviso);
    esigi(m_tipo->scelto() && m_tipo->codice() != -1, u"Indicare il tipo di procedimento!"_s, m_tipo, Icona::Avviso);
    esigi(istruttoria->valida(), u"Indicare la data istruttoria!"_s, istruttoria, Icona::Avviso);
    // A measure closes the procedure, so it cannot be given without the closing date.
    esigi(m_misura->currentText().isEmpty() || chiusura->valida(), senzaChiusura, chiusura, Icona::Avviso);
    controllaPubblicazione();
}

// Without an end date there is nothing to check. With one, the closing date is needed even if no
// measure is chosen, because the expected end is counted from it. If 31 March is expected, 31
// March passes and 30 March asks the user; a measure without an expected end passes with any date.
void Dettaglio::controllaPubblicazione()
{
    CampoData *chiusura = data(u"dt_chiusura"_s);
    CampoData *fine = data(u"dt_fine_pub"_s);
    if (!fine->valida())
        return;
    esigi(chiusura->valida(), senzaChiusura, chiusura, Icona::Avviso);
    const int misura = m_misura->codice().toInt();
    const QDate prevista = Disciplina::finePubblicazione(m_finestra.sessione(), misura, chiusura->data());
    if (!prevista.isValid() || fine->data() >= prevista)
        return;
    const QString domanda =
        u"Attenzione, la data fine pubblicazione disciplina è inferiore ai %1 previsti per %2! Confermi?"_s;
    proseguiSe(m_finestra.dialogo().conferma(domanda.arg(Disciplina::durataPubblicazione(m_finestra.sessione(), misura),
                                                         m_misura->currentText())),
               fine);
}

// Kept apart from controlla() so that the caller can ask just before it writes.
void Dettaglio::chiediConferma()
{
    proseguiSe(m_finestra.dialogo().conferma(u"Confermi i dati inseriti?"_s));
}

// The complainant's name is given for a member too, next to his key. For an outsider the class and
// the key are null and the name stands alone.
QVariantMap Dettaglio::persone() const
{
    return {{u"cd_matr"_s, m_cdMatr},
            {u"cd_classe_comm"_s, committenteIscritto() ? QVariant(u"C"_s) : QVariant()},
            {u"cd_matr_comm"_s, chiaveONull(m_cdMatrCommittente)},
            {u"committente"_s, m_committente->valore()}};
}

// Only what differs from the state after mostra(). If member 12 gives way to an outsider as
// complainant, his class, key and name are returned and cd_matr is left out. With no difference
// the map is empty.
QVariantMap Dettaglio::personeCambiate() const
{
    QVariantMap cambiate = persone();
    cambiate.removeIf([this](QVariantMap::iterator voce) { return m_mostrate.value(voce.key()) == voce.value(); });
    return cambiate;
}
