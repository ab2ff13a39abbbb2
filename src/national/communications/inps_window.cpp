/*
 * Asks for a period, or for a first sending of all members, and writes the resulting table to a
 * workbook. esporta() checks the days, asks for the path, has perInps() build the table and saves
 * it if it has rows. The first sending calls perInps() without days, which is what makes it take
 * everybody registered or suspended instead of the changes.
 */
#include "core/window.h"
#include "national/communications/inps.h"
#include "ui/fields.h"
#include "ui/period.h"
#include "ui/save_choice.h"

// The workbook by which the INPS enables the members to its online services.
class frmParametri6 : public Finestra
{
public:
    frmParametri6(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void esporta();

    CampoData *m_dal = conNome(u"mskINPS_DataDal"_s, new CampoData);
    CampoData *m_al = conNome(u"mskINPS_DataAl"_s, new CampoData);
    CampoSpunta *m_primo = conNome(u"chkINPS_PrimoInvio"_s, new CampoSpunta(u"&Primo invio (tutti gli iscritti)"_s));
};

static const Catalogo::Voce<frmParametri6> voce(u"frmParametri6", Area::Export);

frmParametri6::frmParametri6(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione INPS"_s);
    auto *invito = new Scritta(u"Inserire la data di partenza relativa alle variazioni di stato da comunicare ed "
                               "eventuale data di fine periodo"_s);
    invito->setWordWrap(true);
    invito->setMinimumWidth(400);
    disponi(this, Colonna{invito, Modulo{{u"&Dal", m_dal}, {u"&Al", m_al}}, m_primo, Spazio{},
                          Pulsanti{{}, {pulsante(u"cmdINPS"_s, u"&Esporta"_s, [this] { esporta(); }), uscita()}}});
    // The beginning is what tells a period from a first sending, so it cannot be entered while the
    // tick is set.
    connect(m_primo, &CampoSpunta::toggled, m_dal, &QWidget::setDisabled);
}

void frmParametri6::esporta()
{
    const bool primo = m_primo->isChecked();
    // A first sending reads neither day, so neither is checked. For a period the beginning is
    // required, while the end only must not be wrong: perInps() puts today in place of a missing
    // one.
    if (!primo) {
        esigi(m_dal->valida(), u"Occorre indircare la data di elaborazione!"_s, m_dal);
        esigi(!m_al->errato(), u"La data di elaborazione finale non è corretta!"_s, m_al);
        esigiPeriodo(m_dal, m_al);
    }
    // The proposed name ends in "PrimoInvio" for a first sending and otherwise in today's date,
    // not in the period asked for.
    const QString percorso = fileDaSalvare(
        dialogo(), u"Esportazione Excel"_s,
        u"Esportazione_INPS_%1.xls"_s.arg(primo ? u"PrimoInvio"_s : dialogo().oggi().toString(u"ddMMyyyy")));
    const TabellaFoglio tabella =
        primo ? Comunicazioni::perInps(sessione()) : Comunicazioni::perInps(sessione(), m_dal->data(), m_al->data());
    // Checked before writing, so an empty result leaves no workbook behind.
    esigi(!tabella.righe.empty(), u"Non esistono anagrafiche da comunicare!"_s, {}, Icona::Avviso);
    tabella.scrivi(percorso);
    dialogo().mostra(u"Esportazione terminata correttamente (n. %1 anagrafiche elaborate)"_s.arg(tabella.righe.size()));
}
