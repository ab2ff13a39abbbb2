/*
 * Serves two forms of one page, chosen by the etichette flag: the register of a period on the
 * screen, or the labels of its entries. Both begin with periodo, which refuses missing or wrong
 * dates. The register then goes through ElaboraProt and StampaProtGG and is logged as an activity;
 * the labels add a number range and print options and pass to another window.
 */
#include "core/setting_names.h"
#include "protocol/prints/activity.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/prints/pages.h"
#include "protocol/service/register_data.h"
#include "protocol/service/rights.h"
#include "ui/fields.h"
#include "ui/period.h"

namespace Protocollo {

namespace {

const QString finestraEtichette = u"frmetch1"_s;

// The register of some days on the screen, or the labels of their entries.
class PaginaDate : public QWidget
{
public:
    PaginaDate(Finestra &finestra, bool etichette);

private:
    Elemento numeri();
    VociDaStampare periodo() const;
    void stampaRegistro();
    void stampaEtichette();

    Finestra &m_finestra;
    const Sessione &m_sessione = m_finestra.sessione();
    CampoData *m_dal = conNome(u"mskDataDal"_s, new CampoData);
    CampoData *m_al = conNome(u"mskDataAl"_s, new CampoData);
    CampoTesto *m_primo = conNome(u"mskProtIni"_s, new CampoTesto(7));
    CampoTesto *m_ultimo = conNome(u"mskProtFin"_s, new CampoTesto(7));
    CampoTesto *m_primaEtichetta = conNome(u"mskPrimaEtichetta"_s, new CampoTesto(2));
};

PaginaDate::PaginaDate(Finestra &finestra, bool etichette) : m_finestra(finestra)
{
    QPushButton *stampa =
        etichette ? finestra.pulsante(u"cmdStampaGG"_s, u"&Stampa"_s, finestraEtichette, [this] { stampaEtichette(); })
                  : finestra.pulsante(u"cmdStampaGG"_s, u"&Stampa"_s, [this] { stampaRegistro(); });
    // Built in both forms and merely hidden for the register, so the layout is the same.
    QWidget *perEtichette = conNome(u"fraParamNum"_s, numeri().widget());
    disponi(this, Colonna{Gruppo{u"Date di protocollo", Quadro{{{u"&Dal", m_dal}, {u"&Al", m_al}}}}, perEtichette,
                          Spazio{}, Pulsanti{{}, {stampa, finestra.uscita()}}});
    setMinimumWidth(440);
    perEtichette->setVisible(etichette);
    if (!etichette)
        return;
    // Reached by the label form alone, which starts from today and the first label.
    for (CampoData *data : {m_dal, m_al})
        data->impostaData(m_sessione.dialogo.oggi());
    m_primaEtichetta->setText(u"1"_s);
}

Elemento PaginaDate::numeri()
{
    for (CampoTesto *numero : {m_primo, m_ultimo, m_primaEtichetta})
        numero->accetta(u"\\d*"_s);
    return Gruppo{u"Stampa etichette", Quadro{{{u"Dal &numero", m_primo}, {u"Al nu&mero", m_ultimo}},
                                              {{u"&Prima etichetta", m_primaEtichetta}}}};
}

VociDaStampare PaginaDate::periodo() const
{
    for (CampoData *data : {m_dal, m_al})
        esigi(data->valida(), u"Occorre indicare le date di elaborazione!"_s, data);
    esigiPeriodo(m_dal, m_al);
    // Fills the first two members by position, so their order in VociDaStampare matters.
    return {m_dal->data(), m_al->data()};
}

void PaginaDate::stampaRegistro()
{
    const VociDaStampare voci = periodo();
    // Must precede the print, which shows what ElaboraProt has prepared and needs the first number
    // it returns.
    const int primo = ancheSenzaImpronta(m_sessione.dialogo, [&](const QStringList &senzaImpronta) {
        return ElaboraProt(m_sessione, voci, modificheTra(voci.parDataIni, voci.parDataFin), senzaImpronta);
    });
    StampaProtGG(m_sessione, voci, primo);
    registraAttivitaRGP(m_sessione, u"Attivato stampa del registro di protocollo dal %1 al %2"_s.arg(
                                        testoData(voci.parDataIni), testoData(voci.parDataFin)));
}

void PaginaDate::stampaEtichette()
{
    VociDaStampare voci = periodo();
    // An empty field converts to 0, which as a lower bound excludes no positive number. As an
    // upper bound 0 would exclude them all, so an empty last number leaves parNumFin at its
    // default.
    voci.parNumIni = m_primo->testo().toInt();
    if (!m_ultimo->testo().isEmpty())
        voci.parNumFin = m_ultimo->testo().toInt();
    const QDate inizioUnita = DataUnitaOrganizzative(m_sessione);
    // Compared with the end of the period: units starting on the 10th count for the 1st to the
    // 30th, but not for the 1st to the 9th.
    voci.flParamUO = inizioUnita.isValid() && inizioUnita <= voci.parDataFin;
    voci.flParamOperatore = m_sessione.impostazioni(Impostazioni::ProtocolloSicurezza) == 1; // administrators too
    // The first label is at least 1: an empty field or 0 becomes 1, and 3 stays 3.
    Catalogo::apri(m_sessione, finestraEtichette,
                   {.dati = EtichetteProtocollo{voci, std::max(1, m_primaEtichetta->testo().toInt())}}, &m_finestra);
}

} // namespace

QWidget *paginaDate(Finestra &finestra, bool etichette)
{
    return new PaginaDate(finestra, etichette);
}

} // namespace Protocollo
