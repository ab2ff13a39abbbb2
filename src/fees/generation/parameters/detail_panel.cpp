/*
 * Edits the rows of a set of fee parameters whose amounts vary by key, by range of dates or by
 * both. mostra() copies the set into m_parametri, fits the two sections to its criteria through
 * prepara() and loads their grids. Choosing a row copies it into the boxes; the buttons of either
 * section add what leggi() reads from the boxes or delete the current row, then reload both grids.
 * The ranges are those of the key in m_valore, so that box has to be set before caricaIntervalli()
 * runs.
 */
#include "fees/generation/parameters/detail_panel.h"

#include "fees/common/roll.h"
#include "fees/generation/parameters/set_fields.h"

namespace Quote {

namespace {

// The heading for a kind of key, and the message when none has been chosen.
struct TestiChiave
{
    QString titolo;
    QString mancante;
};
// The map is const, so looking up a subdivision without an entry yields empty texts and inserts
// nothing.
const QMap<Suddivisione, TestiChiave> testi{
    {Suddivisione::Tribunale, {u"Tribunale"_s, u"Occorre specificare il tribunale!"_s}},
    {Suddivisione::Sezione, {u"Sezione"_s, u"Occorre specificare la sezione!"_s}},
    {Suddivisione::StatoCassa, {u"Stato Cassa Prev."_s, u"Occorre specificare lo stato della cassa di previdenza!"_s}},
    {Suddivisione::Categoria, {u"Categoria"_s, u"Occorre specificare la categoria!"_s}}};

// Whose amounts a run takes: its own, or for want of them those of the other emission.
ColonnaGriglia colonnaEmissione()
{
    return {.chiave = u"tipo"_s,
            .titolo = u"Emissione"_s,
            .larghezza = 11,
            .valori = {{u"P"_s, DescrizioneTipoRuolo(u"P"_s)}, {u"S"_s, DescrizioneTipoRuolo(u"S"_s)}}};
}

// With no row chosen, so that the boxes stay free for the next one.
void riempi(Griglia *griglia, Database &db, const Condizione &righe)
{
    // Loading and clearing would otherwise emit rigaCambiata and run chiaveScelta() or
    // intervalloScelto() halfway through. The block ends with the function.
    const QSignalBlocker muta(griglia);
    griglia->mostra(db, righe.testo, righe.valori);
    griglia->selectionModel()->clear();
    griglia->setEnabled(griglia->righe() > 0);
}

} // namespace

// nuovaSezione() already uses m_finestra, so that member must be initialized before the two
// sections.
PannelloRighe::PannelloRighe(Finestra &finestra)
    : m_finestra(finestra), m_chiavi(nuovaSezione(0, u"GridCombo"_s)), m_intervalli(nuovaSezione(1, u"Grid"_s))
{
    const auto importo = [&](const Sezione &sezione, int aiuto) {
        return Modulo::Voce{u"Importo Quota Netto", Fila{sezione.importo, aiutoQuota(finestra.dialogo(), aiuto)}};
    };
    // Keeps the widget with the boxes and buttons in the section, so that it can be disabled or
    // hidden apart from the grid.
    const auto comandi = [](Sezione &sezione, const Modulo &campi) {
        return sezione.comandi = Colonna{campi, Fila{sezione.conferma, sezione.cancella, Spazio{}}, Spazio{}}.widget();
    };
    const Fila chiavi{comandi(m_chiavi, {importo(m_chiavi, 4), {u"Importo Quota CN", m_nazionale}}), m_chiavi.griglia};
    // m_valore stands outside the commands because it still chooses the key when prepara() hides
    // them for ranges of dates.
    m_chiavi.riquadro = Gruppo{u"", Colonna{m_valore, chiavi}}.riquadro();
    m_intervalli.riquadro =
        Gruppo{u"", Fila{comandi(m_intervalli, {{u"&Dal", m_dal}, {u"A&l", m_al}, importo(m_intervalli, 3)}),
                         m_intervalli.griglia}}
            .riquadro();
    disponi(this, Fila{m_chiavi.riquadro, m_intervalli.riquadro});
    layout()->setContentsMargins({});
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);

    // These columns are the same for every set, while those of the keys depend on the subdivision
    // and are set in prepara().
    m_intervalli.griglia->impostaColonne({{u"dt_inizio"_s, u"Dal"_s, 12, Formato::Data},
                                          {u"dt_fine"_s, u"Al"_s, 12, Formato::Data},
                                          {u"ip_quotaEuro"_s, u"Importo"_s, 10, Formato::Euro},
                                          colonnaEmissione()});
    // activated comes from a choice by the user, not from a change made in code, so chiaveScelta()
    // can set the box without loading the ranges twice.
    finestra.quando(m_valore, &QComboBox::activated, [this] { caricaIntervalli(); });
    finestra.quando(m_chiavi.griglia, &Griglia::rigaCambiata, [this] { chiaveScelta(); });
    finestra.quando(m_intervalli.griglia, &Griglia::rigaCambiata, [this] { intervalloScelto(); });
}

// The number tells the controls of the sections apart: 1 gives txtImporto1, Conferma1 and
// Cancella1. The buttons of both call the same two methods, which find their section through
// attiva().
PannelloRighe::Sezione PannelloRighe::nuovaSezione(int numero, const QString &griglia)
{
    return {conNome(griglia, new Griglia), new CampoImporto(u"txtImporto%1"_s.arg(numero)),
            m_finestra.pulsante(u"Conferma%1"_s.arg(numero), u"Conferma"_s, [this] { aggiungi(); }),
            m_finestra.pulsante(u"Cancella%1"_s.arg(numero), u"Cancella"_s, [this] { elimina(); })};
}

void PannelloRighe::mostra(const std::optional<ParametriQuota> &parametri)
{
    const bool conRighe = parametri && parametri->criteri.modello() == Modello::Suddivisa;
    setVisible(conRighe);
    if (!conRighe)
        return;
    m_parametri = *parametri;
    prepara();
    caricaChiavi();
    // Loading leaves no row chosen. Going to the first key puts it into m_valore through
    // chiaveScelta(), so that the ranges shown belong to a key that has some.
    if (criteri().perData() && m_chiavi.griglia->righe() > 0)
        m_chiavi.griglia->vaiA(0);
    caricaIntervalli();
}

void PannelloRighe::abilita(bool si)
{
    attiva().comandi->setEnabled(si);
    // isHidden() tells whether the panel itself was hidden, even before the window is shown. A
    // hidden panel must not claim the Enter key.
    attiva().conferma->setDefault(si && !isHidden());
}

void PannelloRighe::prepara()
{
    const QString titolo = testi[criteri().suddivisione].titolo;
    const bool perCategoria = criteri().suddivisione == Suddivisione::Categoria;
    const std::vector<VoceLista> voci = valoriChiave(m_finestra.sessione(), criteri().suddivisione);
    riempiLista(m_valore, voci);
    ColonnaGriglia chiave{u"valore"_s, titolo, 24};
    // The grid receives the stored code and shows its description, so the code must have the same
    // text form as in the column valore.
    for (const VoceLista &voce : voci)
        chiave.valori[voce.codice.toString()] = voce.testo;
    // With dates the amount belongs to each range and not to the key, so this grid leaves it out;
    // the CN amount appears for categories alone, like its box below.
    m_chiavi.griglia->impostaColonne({chiave,
                                      {u"ip_quotaEuro"_s, u"Importo Quota"_s, 0, Formato::Euro, criteri().perData()},
                                      {u"ip_quota_CN_Euro"_s, u"Importo CN"_s, 0, Formato::Euro, !perCategoria},
                                      colonnaEmissione()});
    m_chiavi.riquadro->setTitle(titolo);
    m_chiavi.riquadro->setVisible(criteri().perChiave());
    // With dates, rows are added and deleted in the section of the ranges, and this grid serves
    // just to choose the key.
    m_chiavi.comandi->setVisible(!criteri().perData());
    mostraRiga(m_nazionale, perCategoria);
    m_intervalli.riquadro->setTitle(criteri().nascita ? u"Data Nascita"_s : u"Data Iscrizione"_s);
    m_intervalli.riquadro->setVisible(criteri().perData());
    etichettaDi(m_intervalli.importo)->setText(criteri().nascita ? u"Importo Quota Netto"_s : u"Importo Quota"_s);
}

void PannelloRighe::caricaChiavi()
{
    // A key with three ranges has three rows; grouping shows it once. Both endings are appended to
    // the query of selezioneRighe(), hence the leading space.
    const Condizione ordine{criteri().perData() ? u" GROUP BY valore"_s : u" ORDER BY valore"_s, {}};
    riempi(m_chiavi.griglia, m_finestra.db(), selezioneRighe(m_parametri) + ordine);
    m_chiavi.importo->impostaImporto({});
    m_nazionale->impostaImporto({});
    m_chiavi.cancella->setEnabled(false);
}

void PannelloRighe::caricaIntervalli()
{
    // Continues the condition of selezioneRighe(), which must therefore end inside a WHERE clause.
    const Condizione delValore{u" AND valore = ? ORDER BY dt_inizio"_s, {u""_s + m_valore->codice().toString()}};
    riempi(m_intervalli.griglia, m_finestra.db(), selezioneRighe(m_parametri) + delValore);
    m_dal->clear();
    m_al->clear();
    m_intervalli.importo->impostaImporto({});
    m_intervalli.cancella->setEnabled(false);
}

void PannelloRighe::chiaveScelta()
{
    const auto riga = m_chiavi.griglia->corrente();
    if (!riga)
        return;
    // Comes first, because caricaIntervalli() filters by this box.
    m_valore->imposta(riga->testo(u"valore"));
    if (criteri().perData())
        return caricaIntervalli();
    m_chiavi.importo->impostaImporto(riga->euro(u"ip_quotaEuro"));
    m_nazionale->impostaImporto(riga->euro(u"ip_quota_CN_Euro"));
    // The grid can also show amounts of the other emission; the button opens just for a row that
    // propria() accepts.
    m_chiavi.cancella->setEnabled(propria(*riga));
}

void PannelloRighe::intervalloScelto()
{
    const auto riga = m_intervalli.griglia->corrente();
    if (!riga)
        return;
    m_dal->impostaData(riga->data(u"dt_inizio"));
    m_al->impostaData(riga->data(u"dt_fine"));
    m_intervalli.importo->impostaImporto(riga->euro(u"ip_quotaEuro"));
    m_intervalli.cancella->setEnabled(propria(*riga));
}

// Checks in the order of the boxes and stops at the first fault, naming the control concerned. The
// amount comes from the active section and must be above zero. Without dates, dal and al keep
// their defaults; with them, equal days pass, so a range may last a single day.
RigaParametri PannelloRighe::leggi() const
{
    esigi(!criteri().perChiave() || m_valore->scelto(), testi[criteri().suddivisione].mancante, m_valore,
          Icona::Nessuna);
    RigaParametri riga{
        .valore = m_valore->codice().toString(), .importo = attiva().importo->euro(), .nazionale = m_nazionale->euro()};
    esigi(riga.importo > Euro(), u"Occorre inserire l'importo della quota!"_s, attiva().importo, Icona::Nessuna);
    if (!criteri().perData())
        return riga;
    esigi(m_dal->valida(), u"Data iniziale non corretta!"_s, m_dal, Icona::Nessuna);
    esigi(m_al->valida(), u"Data finale non corretta!"_s, m_al, Icona::Nessuna);
    riga.dal = m_dal->data();
    riga.al = m_al->data();
    esigi(riga.dal <= riga.al, u"Le date non sono congruenti!"_s, m_dal, Icona::Nessuna);
    return riga;
}

void PannelloRighe::aggiungi()
{
    // leggi() runs before aggiungiRiga(), so faulty input never reaches the database. If the row
    // is refused, the reload is skipped and the boxes keep what was typed.
    esigi(aggiungiRiga(m_finestra.db(), m_parametri, leggi()), u"Parametri già registrati!"_s);
    // Neither reload changes m_valore, so the ranges of the same key come back and the next one
    // can be typed at once.
    caricaChiavi();
    caricaIntervalli();
    portaA(criteri().perData() ? static_cast<QWidget *>(m_dal) : m_valore);
}

void PannelloRighe::elimina()
{
    const auto riga = attiva().griglia->corrente();
    // The row is read before the grids are reloaded, which leaves none chosen. The outcome is
    // reported last, so that the grids are up to date even when nothing was deleted.
    const bool eliminata = riga && eliminaRiga(m_finestra.db(), riga->testo(u"chiave"));
    caricaChiavi();
    caricaIntervalli();
    esigi(eliminata, u"Nessun parametro selezionato!"_s);
}

} // namespace Quote
