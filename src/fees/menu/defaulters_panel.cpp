#include "fees/menu/defaulters_panel.h"

#include "fees/common/dues.h"
#include "ui/layout.h"
#include "ui/lists.h"

namespace Quote {

PannelloMorosi::PannelloMorosi(const Sessione &sessione)
    : m_sessione(sessione),
      m_annoDal(conNome(u"txtAnnoIni"_s, new CampoNumero)),
      m_annoAl(conNome(u"txtAnnoFin"_s, new CampoNumero)),
      m_status(conNome(u"cmbStatus"_s, new CampoLista)),
      m_sollecito(conNome(u"cmbStato"_s, new CampoLista)),
      m_datiProfessionali(conNome(u"cmbDatiProf"_s, new CampoLista)),
      m_soloMorosi(conNome(u"chkSoloMorosi"_s, new CampoSpunta(u"Solo nominativi morosi"_s))),
      m_elenchi{pulsante(u"ButRagMorosi"_s), pulsante(u"ButPratMorosi"_s), pulsante(u"ButStpMorose"_s)}
{
    const auto casella = [](const QString &nome, const QString &testo) {
        return conNome(nome, new CampoSpunta(testo));
    };
    CampoData *documento = conNome(u"txtDataDocumento"_s, new CampoData);
    disponi(this, Colonna{
                      Modulo{{u"Anno dal", Fila{m_annoDal, etichetta(u"Al"_s, m_annoAl), m_annoAl}},
                             {u"Scadenze fino al", conNome(u"txtScadenzaAl"_s, new CampoData)},
                             {u"Status Anagrafico", m_status},
                             {u"Stato sollecito", m_sollecito},
                             {u"Dati Professionali", m_datiProfessionali}},
                      m_soloMorosi,
                      casella(u"chkScoperto"_s, u"Includi scoperto non scaduto"_s),
                      casella(u"chkNoParziali"_s, u"Escludi i nominativi parzialmente Morosi"_s),
                      casella(u"chkNoDeceduti"_s, u"Escludi deceduti"_s),
                      casella(u"chkRaggruppaAnni"_s, u"Raggruppa gli anni"_s),
                      Fila{m_elenchi[0], m_elenchi[1], m_elenchi[2]},
                      Gruppo{u"Stampa unione",
                             Modulo{{u"Data documento", documento},
                                    {u"Nr. Protocollo", conNome(u"txtProtocollo"_s, new CampoTesto)},
                                    {u"Nr. documento progr.", conNome(u"txtNrDocumento"_s, new CampoNumero)}}},
                      Gruppo{u"Etichette", Fila{pulsante(u"butEtic"_s, u"Nominativi selezionati"_s),
                                                pulsante(u"ButEticTot"_s, u"Tutti i nominativi"_s)}},
                      Spazio{},
                  });
    layout()->setContentsMargins({});
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    mostraRiga(m_datiProfessionali, sessione.edizione.e({u"LUMERADO"}));

    const QDate oggi = sessione.dialogo.oggi();
    m_annoDal->imposta(1900);
    m_annoAl->imposta(oggi.year());
    documento->impostaData(oggi);
    connect(m_soloMorosi, &QCheckBox::toggled, this, &PannelloMorosi::intitolaPulsanti);
    m_soloMorosi->setChecked(true);
    for (const QString &status : {u"(Tutti)"_s, u"Iscritti"_s, u"Sospesi"_s, u"Iscritti e Sospesi"_s, u"Cancellati"_s})
        m_status->aggiungi(status, m_status->count());
    for (const QString &stato : QStringList{u"(qualsiasi)"_s} + statiSollecito())
        m_sollecito->aggiungi(stato, m_sollecito->count() - 1);
}

QPushButton *PannelloMorosi::pulsante(const QString &nome, const QString &testo)
{
    auto *nuovo = conNome(nome, new QPushButton(testo));
    nuovo->setAutoDefault(false);
    nuovo->setEnabled(false);
    return nuovo;
}

void PannelloMorosi::intitolaPulsanti()
{
    const bool morosi = m_soloMorosi->isChecked();
    const QString cosa = morosi ? u" Morosi"_s : u" Quote"_s;
    m_elenchi[0]->setText(m_sessione.edizione.professionistiBreve + cosa);
    m_elenchi[1]->setText(u"Praticanti"_s + cosa);
    m_elenchi[2]->setText(morosi ? u"Società Morose"_s : u"Società Quote"_s);
}

void PannelloMorosi::azzeraFiltri()
{
    m_status->setCurrentIndex(0);
    m_sollecito->setCurrentIndex(0);
}

} // namespace Quote
