/*
 * Prints or encodes the cards of one class that fall within the chosen limits. The constructor
 * takes one of two paths: an opening that names a holder goes straight to subito(), any other
 * builds the fields from which stampa() makes its selection. Both end in EseguiStampa, but
 * stampa() also hands it prosegui(), which shows the card in hand and answers whether to go on.
 * During such a run m_fermare carries the wish to stop from puoChiudere() to prosegui(), and the
 * disabled m_comandi is the sign that a run is under way.
 */
#include "mail/cards/printer_list.h"
#include "ui/enter_key.h"

using namespace Tesserini;

// Prints or encodes a run of cards. Handed a holder, by key or by registration number, it does his at once and never
// shows: the operation "Badge" only encodes them, "BadgeSmartCard" his smart cards.
class frmTesseriniStampa : public Finestra
{
public:
    frmTesseriniStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    static CampoNumero *numero(const QString &nome);
    void subito() const;
    Elemento scelte();
    Elemento ordine(CampoSpunta *spunta, CampoSpunta *altra, const Elemento &limiti);
    Selezione selezione() const;
    void stampa();
    bool prosegui(const Record &tesserino);

    CampoOpzioni *m_classe = nullptr;
    CampoNumero *m_dal = nullptr, *m_al = nullptr, *m_dallIscrizione = nullptr, *m_allIscrizione = nullptr;
    CampoData *m_dallaData = nullptr, *m_allaData = nullptr;
    CampoTesto *m_dalNome = nullptr, *m_alNome = nullptr;
    CampoSpunta *m_alfabetico = nullptr, *m_perIscrizione = nullptr, *m_conFoto = nullptr, *m_soloBanda = nullptr;
    CampoLista *m_stampanti = nullptr;
    QLabel *m_stato = nullptr;
    QWidget *m_scelte = nullptr, *m_comandi = nullptr;
    // Set by puoChiudere() and consumed by prosegui().
    bool m_fermare = false;
};

static const Catalogo::Voce<frmTesseriniStampa> voce(u"frmTesseriniStampa", Area::Albo);

frmTesseriniStampa::frmTesseriniStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    // subito() runs before the widgets are made, so it may use the session and the opening but not
    // the fields, whose pointers are still null.
    if (apertura.cdMatr != 0 || apertura.numero != 0) {
        subito();
        proseguiSe(false);
    }
    setWindowTitle(u"Stampa Tesserini"_s);
    m_stato = conNome(u"sspInfo"_s, new Scritta);
    // Room for the two lines that prosegui() writes, kept while the label is empty between runs.
    m_stato->setMinimumHeight(2 * fontMetrics().lineSpacing());
    QPushButton *stampa = pulsante(u"cmdStampa"_s, u"Stampa"_s, [this] { this->stampa(); });
    TastoInvio::escludi(stampa);
    m_scelte = scelte().widget();
    m_comandi = Colonna{Pulsanti{{}, {stampa, uscita()}}}.widget();
    disponi(this, Colonna{m_scelte, m_stato, m_comandi});
}

void frmTesseriniStampa::subito() const
{
    const Passaggio &chi = apertura();
    // "BadgeSmartCard" passes both tests: its end picks the smart cards and its beginning
    // Resa::SoloBanda. "Badge" passes the second alone. A class other than "P" counts as "C", and
    // the registration number is handed on only where the key is 0. No callback is given, since
    // prosegui() needs the label, which doesn't exist yet.
    EseguiStampa(sessione(),
                 {.classe = chi.classe == u"P" ? chi.classe : u"C"_s,
                  .smartCard = chi.operazione.endsWith(u"SmartCard"),
                  .cdMatr = chi.cdMatr,
                  .numiscr = chi.cdMatr == 0 ? chi.numero : 0},
                 chi.operazione.startsWith(u"Badge") ? Resa::SoloBanda : Resa::Intero);
}

CampoNumero *frmTesseriniStampa::numero(const QString &nome)
{
    auto *casella = conNome(nome, new CampoNumero);
    // Nine digits stay below 2,147,483,647, the greatest 32-bit int; ten could exceed it.
    casella->setMaxLength(9);
    return casella;
}

Elemento frmTesseriniStampa::scelte()
{
    m_classe = conNome(u"optClasse"_s,
                       new CampoOpzioni({{sessione().edizione.professionistiBreve, u"C"_s}, {u"Praticanti"_s, u"P"_s}},
                                        u"C"_s, Qt::Horizontal));
    // Both boxes must exist before ordine() is called below, as each call ties one to the other.
    m_alfabetico = conNome(u"chkAlfa"_s, new CampoSpunta(u"Stampa in ordine alfabetico"_s));
    m_perIscrizione = conNome(u"chkIscr"_s, new CampoSpunta(u"Stampa in ordine di iscrizione"_s));
    const Quadro limiti{
        {{u"dal Tesserino nr.", m_dal = numero(u"mskDa"_s)}, {u"al Tesserino nr.", m_al = numero(u"mskA"_s)}},
        {{u"dalla data ", m_dallaData = conNome(u"txtDataTesserinoDa"_s, new CampoData)},
         {u"alla data", m_allaData = conNome(u"txtDataTesserinoA"_s, new CampoData)}}};
    const Modulo nomi{{u"Dal Nominativo", m_dalNome = conNome(u"txtAlfaDal"_s, new CampoTesto(24))},
                      {u"Al Nominativo", m_alNome = conNome(u"txtAlfaAl"_s, new CampoTesto(24))}};
    const Modulo iscrizioni{{u"Dal Numero", m_dallIscrizione = numero(u"mskIscrDal"_s)},
                            {u"Al Numero", m_allIscrizione = numero(u"mskIscrAl"_s)}};
    for (CampoTesto *nome : {m_dalNome, m_alNome})
        nome->setMaxLength(100);
    return Colonna{
        Gruppo{u"Tesserini", Colonna{Fila{m_classe, Spazio{}}, limiti}},
        Gruppo{u"Ordinamento",
               Fila{ordine(m_alfabetico, m_perIscrizione, nomi), ordine(m_perIscrizione, m_alfabetico, iscrizioni)}},
        Fila{m_conFoto = conNome(u"chkFoto"_s, new CampoSpunta(u"Foto Inserita"_s)),
             m_soloBanda = conNome(u"chkBadge"_s, new CampoSpunta(u"Solo magnetizzazione"_s)), Spazio{}},
        Modulo{{u"Stampante", m_stampanti = listaStampanti(*this)}},
    };
}

Elemento frmTesseriniStampa::ordine(CampoSpunta *spunta, CampoSpunta *altra, const Elemento &limiti)
{
    QWidget *riquadro = limiti.widget();
    riquadro->setEnabled(false);
    // Ticking one box unticks the other, whose own toggled(false) then disables its frame. That
    // second call has si false and touches nothing else, so the two don't chase each other. Both
    // may be off, never both on.
    quando(spunta, &QCheckBox::toggled, [riquadro, altra](bool si) {
        riquadro->setEnabled(si);
        if (si)
            altra->setChecked(false);
    });
    return Colonna{spunta, riquadro};
}

Selezione frmTesseriniStampa::selezione() const
{
    Selezione scelta{.classe = m_classe->valore().toString(),
                     .dalNumero = m_dal->intero(),
                     .alNumero = m_al->intero(),
                     .dallaData = m_dallaData->data(),
                     .allaData = m_allaData->data(),
                     .dalNome = m_dalNome->testo(),
                     .alNome = m_alNome->testo(),
                     .soloConFoto = m_conFoto->isChecked()};
    // With neither box ticked, the order stays the one that Selezione starts with.
    if (m_alfabetico->isChecked())
        scelta.ordine = Selezione::Alfabetico;
    // The registration limits are read only under their own order: numbers left in the disabled
    // frame don't count.
    if (m_perIscrizione->isChecked()) {
        scelta.ordine = Selezione::PerIscrizione;
        scelta.dallIscrizione = m_dallIscrizione->intero();
        scelta.allIscrizione = m_allIscrizione->intero();
    }
    return scelta;
}

void frmTesseriniStampa::stampa()
{
    const Selezione scelta = selezione();
    scelta.controlla();
    esigi(m_stampanti->scelto(), u"Attenzione, selezionare la stampante!"_s, m_stampanti, Icona::Avviso);
    // An earlier attempt to close may have left the flag set, and the first card would then ask
    // whether to stop.
    m_fermare = false;
    m_scelte->setEnabled(false);
    m_comandi->setEnabled(false);
    // Runs also when an exception leaves the function. Without it m_comandi would stay disabled,
    // and puoChiudere() would go on refusing to close the window.
    const auto finito = qScopeGuard([this] {
        m_scelte->setEnabled(true);
        m_comandi->setEnabled(true);
        m_stato->clear();
    });
    EseguiStampa(sessione(), scelta, m_soloBanda->isChecked() ? Resa::SoloBanda : Resa::Intero,
                 [this](const Record &tesserino) { return prosegui(tesserino); });
}

bool frmTesseriniStampa::prosegui(const Record &tesserino)
{
    m_stato->setText(u"Elaborazione Tesserino nr. %1 (%2 %3)\nPremere ESC per terminare"_s.arg(
        tesserino.testo(u"numero"), tesserino.testo(u"ds_cognome"), tesserino.testo(u"ds_nome")));
    // Lets the label repaint and lets Esc or the close box reach puoChiudere() while the run holds
    // the thread.
    QCoreApplication::processEvents();
    // The request is cleared as it is read, so after a "no" the run goes on and a later Esc asks
    // again. False comes back only when the user confirms the stop.
    return !std::exchange(m_fermare, false) || !dialogo().conferma(u"Vuoi interrompere l'operazione di stampa?"_s);
}

// During a run Esc and the close box ask it to stop.
bool frmTesseriniStampa::puoChiudere()
{
    m_fermare = true;
    // stampa() disables the buttons for the length of the run, so the window, which the callback
    // uses, stays open until then. Disabling m_comandi for another reason would also keep it open.
    return m_comandi->isEnabled();
}
