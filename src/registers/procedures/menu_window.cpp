/*
 * Gathers the procedures for the members' registers behind buttons and menus, which name the
 * window to open and, where it matters, the operation to do there. Two radio buttons choose the
 * register, and passaggio() puts that choice and the finished title into what the next window
 * receives. The constructor lays out the buttons, adds the menus and then applies the limits of a
 * closed Elenco Speciale; that last step finds buttons by name, so it has to follow the layout.
 * The base class keeps its own test for steps, to which apribile() adds a condition for the person
 * picker.
 */
#include "core/menu_bar.h"
#include "core/operations.h"
#include "registers/common/people/member.h"
#include "registers/common/procedures/procedure_menu.h"
#include "registers/lists/picker_operations.h"

using namespace Operazioni;

// The procedures of the Ravi and of the Elenco Speciale.
class frm05 : public FinestraPratiche
{
public:
    frm05(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void preparaMenu();
    void chiudiElenco();
    bool apribile(const Passo &passo) const override;
    Passaggio passaggio(const Passo &passo) const override;

    QRadioButton *m_ravi;
    QRadioButton *m_elenco;
};

static const Catalogo::Voce<frm05> voce(u"frm05", Area::AlboPratiche);

frm05::frm05(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraPratiche(sessione, apertura, padre, Area::AlboPratiche),
      m_ravi(conNome(u"optRegistro0"_s, new QRadioButton(u"&"_s + sessione.edizione.nomeRegistro()))),
      m_elenco(conNome(u"optRegistro1"_s, new QRadioButton(u"&Elenco Speciale"_s)))
{
    // A title that comes with the opening wins; this one is for an opening without any.
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Gestione pratiche "_s + sessione.edizione.professionisti);
    (apertura.elencoSpeciale ? m_elenco : m_ravi)->setChecked(true);
    const QString nome = sessione.collegio.nome;
    const QString scelta = u"frm00"_s; // the person picker
    const QString domande = u"frmDomandeAlbo"_s;
    // Kept in a variable because its frame is hidden further down when the session has no Elenco
    // Speciale. The radio buttons exist even then, so m_elenco can be asked in either case.
    const Gruppo registro{u"Registro", Fila{m_ravi, m_elenco, Spazio{}}};
    // An entry gives the button's name, its label and the window it opens, then the operation
    // where one is needed. The %1 and %2 in the titles stay as they are here: passaggio() fills
    // them in at the moment of opening, when the chosen register is known.
    disponi(
        this,
        Colonna{
            registro,
            Fila{
                gruppo(u"Domande", {{u"domiscr"_s, u"Domanda di iscrizione"_s, u"frm06"_s},
                                    {u"Command3D1"_s, u"Domanda di Reiscrizione"_s, scelta, DomandaReiscrizione, true,
                                     nome + u" - Domanda di reiscrizione all'%1"_s},
                                    {u"Anag_pra"_s, u"Domanda di cancellazione"_s, scelta, DomandaCancellazione, true,
                                     nome + u" - Domanda di cancellazione"_s},
                                    {u"cmdpassaggio"_s, u"Passaggio Ravi / Elenco Speciale"_s, scelta, DomandaPassaggio,
                                     true, nome + u" - Passaggio %2 "_s + sessione.edizione.professionisti}}),
                gruppo(u"Delibere", {{u"iscralbo"_s, u"Iscrizione"_s, domande, DeliberaIscrizione},
                                     {u"iscrmultiple"_s, u"Iscrizioni multiple"_s, u"frmIscrizioniMultiple"_s},
                                     {u"cancalbo"_s, u"Cancellazione"_s, domande, DeliberaCancellazione},
                                     {u"sospendi"_s, u"Delibere di Sospensione"_s, scelta, SospensioneIscritto},
                                     {u"revsosp"_s, u"Revoca di Sospensioni"_s, scelta, RevocaSospensione}}),
                gruppo(u"Stampe e consultazione",
                       {{u"stampnot"_s, u"Stampa notifiche"_s, domande, NotificaDomanda},
                        {u"cmdcertificati"_s, u"Stampa Certificati"_s, scelta, Certificato, false},
                        {u"cmdGestAutocert"_s, u"Gestione Autocertificazione"_s, u"frmRicAutocertAlbo"_s, {}, false},
                        {u"Cmd_cariche"_s, u"Gestione Cariche"_s, scelta, Cariche},
                        {u"Command3D2"_s, u"Anagrafica "_s + sessione.edizione.professionisti, scelta, Scheda, false}}),
            },
            Pulsanti{{}, {uscita(u"Esci"_s, u"&Uscita!"_s)}},
        });
    preparaMenu();
    registro.riquadro()->setVisible(tieneElencoSpeciale(sessione));
    if (elencoSpecialeChiuso(sessione.edizione))
        chiudiElenco();
}

void frm05::preparaMenu()
{
    QMenuBar *barra = barraMenu(*this);
    menu(barra, u"&Pratiche"_s,
         {{u"modifpra"_s, u"&Mod. Domande Iscrizione/Cancellazione"_s, u"frmDomandeAlbo"_s, ModificaDomanda},
          {u"cancprat"_s, u"&Cancella Domande Iscriz./Cancellazione"_s, u"frmDomandeAlbo"_s, EliminaDomanda},
          {u"mnuDestinatari"_s, u"&Destinatari delle notifiche"_s, u"frmEntiDest"_s},
          {u"mnuOMGenerazioneQuote"_s, u"&Generazione quote"_s, u"frmQuoteDaIscrizione"_s}});
    menu(barra, u"&Disciplinare"_s,
         {{u"mnuDisciplinare"_s, u"Procedure e Provvedimenti Disciplinari"_s, u"frmDisciplinare"_s, {}, false}});
    menu(barra, u"&Stampe"_s, {{u"mnuStampe"_s, u"&Stampe multiple"_s, u"frmStampeMultiple"_s, {}, false}});
}

// Nobody new comes on it; who is there passes to the Ravi, and who was struck off there can only come back to it.
void frm05::chiudiElenco()
{
    // Both are looked up by the names given in the constructor and used without a test for null,
    // so a name changed there must be changed here too.
    auto *iscrizione = findChild<QPushButton *>(u"domiscr"_s);
    auto *passaggio = findChild<QPushButton *>(u"cmdpassaggio"_s);
    passaggio->setVisible(tieneElencoSpeciale(sessione()));
    // What was enabled before is copied now, so that the register can only take a button away and
    // not give back one that was already disabled. With both enabled at the start, choosing the
    // Elenco leaves the passage alone usable, and choosing the Ravi the application for
    // registration.
    const auto adatta = [=, this, iscrive = iscrizione->isEnabled(), passa = passaggio->isEnabled()] {
        iscrizione->setEnabled(iscrive && !m_elenco->isChecked());
        passaggio->setEnabled(passa && m_elenco->isChecked());
    };
    quando(m_elenco, &QRadioButton::toggled, adatta);
    // The signal comes only when the choice changes; this call settles the buttons for the
    // register that is already chosen at opening.
    adatta();
}

// The person picker serves many operations, so that its window may be opened does not settle the
// matter: the chosen operation must also be possible in this session. Steps to other windows skip
// that lookup and get the base class's test alone.
bool frm05::apribile(const Passo &passo) const
{
    if (passo.finestra == u"frm00" && !OperazioneScelta::trova(passo.operazione).possibile(sessione()))
        return false;
    return FinestraPratiche::apribile(passo);
}

Passaggio frm05::passaggio(const Passo &passo) const
{
    const bool elenco = m_elenco->isChecked();
    const QString ravi = sessione().edizione.nomeRegistro();
    const QString registro = elenco ? u"Elenco Speciale"_s : ravi;
    // From where to where. If the register is called Albo, "Passaggio %2" becomes "Passaggio Albo
    // / Elenco S." for the Ravi and "Passaggio Elenco S. / Albo" for the Elenco. Titles without a
    // mark pass unchanged, and an empty one stays empty.
    const QString verso = elenco ? u"Elenco S. / "_s + ravi : ravi + u" / Elenco S."_s;
    return {.operazione = passo.operazione,
            .classe = u"C"_s,
            .elencoSpeciale = elenco,
            .titolo = QString(passo.titolo).replace(u"%1"_s, registro).replace(u"%2"_s, verso)};
}
