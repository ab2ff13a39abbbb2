/*
 * Builds the main window of the trainees' procedures, from which the other windows are opened.
 * Each button or menu entry is a step made of a name, a caption, a target window and often an
 * operation. Many steps share a target, so the operation is what tells that window why it was
 * opened. apribile() decides whether a step can be used, and passaggio() turns it into the data
 * passed to its window.
 */
#include "core/operations.h"
#include "core/setting_names.h"
#include "registers/common/procedures/procedure_menu.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "registers/trainee_procedures/expiries.h"
#include "registers/trainee_procedures/window_parts.h"

using namespace Operazioni;
using namespace PratichePrat;

// The procedures of the register of trainees.
class pratistr : public FinestraPratiche
{
public:
    pratistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void preparaMenu();
    bool apribile(const Passo &passo) const override;
    Passaggio passaggio(const Passo &passo) const override;
};

static const Catalogo::Voce<pratistr> voce(u"pratistr", Area::PraticantiPratiche);
// Kept as one constant because passaggio() compares a step's window with it to decide on the
// title.
static const QString domande = u"selpistr"_s;

pratistr::pratistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraPratiche(sessione, apertura, padre, Area::PraticantiPratiche)
{
    setWindowTitle(sessione.collegio.nome + u" - Gestione pratiche Praticanti"_s);
    const QString scelta = u"RicPrat"_s;
    // "Iscrizione al Registro" and "Iscrizione diretta Esame" open the same list with the same
    // operation. Only the PerEsame value carried by the second tells them apart, so it must reach
    // the window through passaggio().
    const Fila passi{
        gruppo(u"Domande", {{u"domiscr"_s, u"Domanda di iscrizione"_s, u"domprat"_s, DomandaIscrizione},
                            {u"domcanc"_s, u"Domanda di cancellazione"_s, u"domprat"_s, DomandaCancellazione}}),
        gruppo(u"Delibere", {{u"iscralbo"_s, u"Iscrizione al Registro"_s, domande, DeliberaIscrizione},
                             {u"iscresame"_s,
                              u"Iscrizione diretta Esame"_s,
                              domande,
                              DeliberaIscrizione,
                              true,
                              {},
                              DomandePrat::PerEsame{true}},
                             {u"cancalbo"_s, u"Cancellazione dal Registro"_s, domande, DeliberaCancellazione}}),
        gruppo(u"Svolgimento della pratica",
               {{u"cmdinterruzione"_s, u"Interruzione Pratica"_s, scelta, InterruzionePratica},
                {u"cmdripresa"_s, u"Ripresa Pratica"_s, scelta, RipresaPratica},
                {u"cmddelibera"_s, u"Delibera di Sospensione"_s, scelta, SospensionePratica},
                {u"cmdrevoca"_s, u"Revoca di Sospensione"_s, scelta, RevocaSospensione},
                {u"cmdfine"_s, u"Fine Pratica"_s, scelta, FinePratica}}),
        gruppo(u"Stampe e consultazione",
               {{u"stampnot"_s, u"Stampa notifiche"_s, domande, NotificaDomanda},
                {u"cmdcertificato"_s, u"Stampa Certificati"_s, scelta, CertificatoPraticante},
                {u"cmdGestAutocert"_s, u"Gestione Autocertificazione"_s, u"frmRicAutocertPrat"_s, {}, false},
                {u"Anag_pra"_s, u"Registro dei praticanti"_s, scelta, Scheda, false}}),
    };
    disponi(this, Colonna{passi, Pulsanti{{valoreFisso(u"prov01"_s, sessione.collegio.citta),
                                           valoreFisso(u"dataora"_s, testoData(dialogo().oggi()))},
                                          {uscita(u"Esci"_s, u"&Uscita!"_s)}}});
    preparaMenu();
}

void pratistr::preparaMenu()
{
    QMenuBar *barra = barraMenu(*this);
    menu(barra, u"&Modifiche"_s,
         {{u"modifpra"_s, u"&Mod. Domande Iscrizione/Cancellazione"_s, domande, ModificaDomanda}});

    QMenu *cancellazioni =
        menu(barra, u"&Cancellazioni"_s,
             {{u"cancprat"_s, u"&Cancella Domande Iscriz./Cancellazione"_s, domande, EliminaDomanda}});
    QAction *scaduti = azione(u"mnuCancPratCCT"_s, u"Cancellazione praticanti con CCT scaduto"_s,
                              [this] { ScadenzePrat::CancellaPraticantiCCTScaduto(sessione()); });
    // This action runs a procedure directly instead of being a step, so apribile() does not cover
    // it and the right to write is applied here.
    scaduti->setEnabled(puoScrivere());
    cancellazioni->addAction(scaduti);

    const QMenu *stampe = menu(
        barra, u"&Stampe"_s,
        {{u"mnuStampaDomande"_s, u"&Elenco Domande Iscrizione/Cancellazione"_s, u"frmStampaPratichePrat"_s, {}, false},
         {u"mnuOMStampe"_s, u"&Stampe multiple"_s, u"frmStampeMultiple"_s, {}, false}});
    // Acts on the last action of the menu, so "Stampe multiple" must stay the last entry in the
    // list above. It is shown only when both the edition and the setting allow it.
    stampe->actions().constLast()->setVisible(sessione().edizione.e({u"LUMERADO"})
                                              && sessione().impostazioni(Impostazioni::OperazioniMultiple));
}

bool pratistr::apribile(const Passo &passo) const
{
    // The step's own target is the chooser RicPrat, so the right to open frm04 has to be asked
    // separately. The usual check still applies afterwards.
    if (passo.nome == u"cmdcertificato" && !Catalogo::apribile(sessione(), u"frm04"_s))
        return false;
    return FinestraPratiche::apribile(passo);
}

Passaggio pratistr::passaggio(const Passo &passo) const
{
    Passaggio apertura{.operazione = passo.operazione, .classe = u"P"_s, .dati = passo.dati};
    // The title tells the user which entry opened the shared list. The menu's & is removed first:
    // "&Cancella Domande Iscriz./Cancellazione" loses its leading mark. Steps with another target
    // leave the title unset.
    if (passo.finestra == domande) // one list serves six entries
        apertura.titolo = sessione().collegio.nome + u" - "_s + QString(passo.testo).remove(u'&');
    return apertura;
}
