/*
 * Holds the filters for the defaulters list and the data for its reminders, and tells the owner
 * when to load or clear the list. The three list buttons pass a class code and their own caption
 * to azioni.elenca; the owner then calls filtri to read the controls. Changes to the years, the
 * status lists and some of the boxes call azioni.svuota. Start values are set before collega
 * connects the signals, so building the panel doesn't call back into an owner that is still being
 * built.
 */
#include "fees/menu/defaulters_panel.h"

#include "fees/common/dues.h"
#include "fees/reminders/status_list.h"

namespace Quote {

PannelloMorosi::PannelloMorosi(Finestra &finestra, QWidget *etichette, const Azioni &azioni)
    : m_sessione(finestra.sessione()), m_status(listaStatus())
{
    for (const auto &[nome, classe] :
         {std::pair(u"ButRagMorosi"_s, u"C"_s), {u"ButPratMorosi"_s, u"P"_s}, {u"ButStpMorose"_s, u"A"_s}}) {
        // The index is taken before push_back adds the button, giving 0, 1 and 2. The caption is
        // read at click time, so the list title follows the current wording, in capitals.
        m_elenchi.push_back(finestra.pulsante(nome, {}, [this, azioni, classe, posto = m_elenchi.size()] {
            azioni.elenca(classe, m_elenchi[posto]->text().toUpper());
        }));
    }
    disponi(this, Colonna{
                      Modulo{{u"Anno dal", Fila{m_annoDal, etichetta(u"Al"_s, m_annoAl), m_annoAl}},
                             {u"Scadenze fino al", m_scadenza},
                             {u"Status Anagrafico", m_status},
                             {u"Stato sollecito", m_sollecito},
                             {u"Dati Professionali", m_datiProfessionali}},
                      m_soloMorosi,
                      m_scoperto,
                      m_senzaParziali,
                      m_senzaDeceduti,
                      m_raggruppa,
                      m_elenchi[0],
                      Fila{m_elenchi[1], m_elenchi[2]},
                      Gruppo{u"Stampa unione", Modulo{{u"Data documento", m_dataDocumento},
                                                      {u"Nr. Protocollo", m_protocollo},
                                                      {u"Nr. documento progr.", m_numeroDocumento}}},
                      etichette,
                      Spazio{},
                  });
    layout()->setContentsMargins({});
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    mostraRiga(m_datiProfessionali, m_sessione.edizione.e({u"LUMERADO"}));

    const QDate oggi = m_sessione.dialogo.oggi();
    m_annoDal->imposta(1900);
    m_annoAl->imposta(oggi.year());
    m_dataDocumento->impostaData(oggi);
    // The code is the entry's position less one: "(qualsiasi)" gets -1 and the first real state 0.
    // filtri relies on this to tell no filter from state 0.
    for (const QString &stato : QStringList{u"(qualsiasi)"_s} + statiSollecito())
        m_sollecito->aggiungi(stato, m_sollecito->count() - 1);
    collega(finestra, azioni);
    // Must follow collega: ticking m_soloMorosi fires the signal that gives the list buttons their
    // captions, which are empty until then.
    for (CampoSpunta *casella : {m_soloMorosi, m_senzaDeceduti})
        casella->setChecked(true);
}

void PannelloMorosi::collega(Finestra &finestra, const Azioni &azioni)
{
    finestra.quando(m_soloMorosi, &QCheckBox::toggled, [this] { intitolaPulsanti(); });
    // Grouping rules out a filter on a single reminder state, so the list returns to "(qualsiasi)"
    // and is locked until the box is cleared.
    finestra.quando(m_raggruppa, &QCheckBox::toggled, [this](bool si) {
        if (si)
            m_sollecito->setCurrentIndex(0);
        m_sollecito->setEnabled(!si);
    });
    for (CampoLista *lista : {m_status, m_sollecito})
        finestra.quando(lista, &QComboBox::currentIndexChanged, azioni.svuota);
    for (CampoSpunta *casella : {m_scoperto, m_senzaParziali, m_raggruppa})
        finestra.quando(casella, &QCheckBox::toggled, azioni.svuota);
    for (CampoCifre *anno : {m_annoDal, m_annoAl}) {
        finestra.quando(anno, &QLineEdit::textChanged, [this, azioni] {
            // Equal years leave nothing to group: 2022 to 2022 clears and disables the box. Going
            // back to 2021 to 2022 enables it again but doesn't restore the tick.
            const bool uno = m_annoDal->intero() == m_annoAl->intero();
            m_raggruppa->setChecked(raggruppa() && !uno);
            m_raggruppa->setEnabled(!uno);
            azioni.svuota();
        });
    }
}

void PannelloMorosi::intitolaPulsanti()
{
    const bool morosi = m_soloMorosi->isChecked();
    const QString cosa = morosi ? u" Morosi"_s : u" Quote"_s;
    m_elenchi[0]->setText(m_sessione.edizione.professionistiBreve + cosa);
    m_elenchi[1]->setText(u"Praticanti"_s + cosa);
    m_elenchi[2]->setText(morosi ? u"Società Morose"_s : u"Società Quote"_s);
}

void PannelloMorosi::CaricaDatiProfessionali()
{
    riempiLista(m_datiProfessionali, m_sessione.db, u"SELECT DISTINCT datiprof FROM dati_professionali ORDER BY 1"_s);
    // Added after the query has filled the list, so that it stands first and is the entry
    // selected.
    m_datiProfessionali->insertItem(0, u"(qualsiasi)"_s);
    m_datiProfessionali->setCurrentIndex(0);
}

void PannelloMorosi::azzeraFiltri()
{
    // Only lists are reset; years, dates and checkboxes keep what the user entered.
    m_status->setCurrentIndex(0);
    m_sollecito->setCurrentIndex(0);
    if (m_sessione.edizione.e({u"LUMERADO"}))
        CaricaDatiProfessionali();
}

// Grouping takes effect only if the end year is later than the start. With 2022 to 2020 the box
// can still be ticked, yet the result is ungrouped. Restricting to overdue dues needs m_soloMorosi
// ticked and m_scoperto clear, which is the initial state.
FiltriMorosi PannelloMorosi::filtri(const QString &classe) const
{
    const int sollecito = m_sollecito->codice().toInt();
    return {{.classe = classe,
             .stato = SceltaMorosi::Stato(m_status->codice().toInt()),
             .dallAnno = m_annoDal->intero(),
             .allAnno = m_annoAl->intero(),
             .senzaVersamenti = m_senzaParziali->isChecked(),
             .soloMorosi = m_soloMorosi->isChecked(),
             .soloScaduti = m_soloMorosi->isChecked() && !m_scoperto->isChecked(),
             .scadenzaEntro = m_scadenza->data(),
             .senzaDeceduti = m_senzaDeceduti->isChecked(),
             .datiProfessionali = m_datiProfessionali->codice().toString()},
            raggruppa() && piuAnni(),
            sollecito < 0 ? std::nullopt : std::optional(sollecito)};
}

LottoSolleciti PannelloMorosi::lotto() const
{
    return {raggruppa(), m_dataDocumento->data(), m_protocollo->testo(), m_numeroDocumento->intero()};
}

} // namespace Quote
