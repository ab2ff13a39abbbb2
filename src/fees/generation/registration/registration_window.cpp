/*
 * Lets the user pick a year and a register, lists the members without a due, proposes an amount
 * for each and creates the dues of the ticked rows. Choosing the year looks for the registers that
 * have a run and clicks the first register, which sets m_emissione. The search needs that run: it
 * fills the list, builds m_addebiti from its rows and prices them one by one. Creation then works
 * from the records of the list, so what the user has edited there counts. adatta() decides after
 * these steps which buttons are enabled.
 */
#include "core/editor.h"
#include "fees/common/failure_text.h"
#include "fees/common/fee_fields.h"
#include "fees/generation/registration/registration_list.h"
#include "registers/common/codes/code_lists.h"
#include "ui/progress.h"

using namespace Quote;

// Gives the members who were registered after a year's run their due of that year.
class frmQuoteDaIscrizione : public Finestra
{
public:
    frmQuoteDaIscrizione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento ricerca();
    Elemento versamenti();
    Elemento pagamento();
    Elemento pulsanti();
    void annoScelto();
    void registroScelto(Soggetti soggetti);
    void cerca();
    QString aggiunta() const;
    Euro proposto(TipoQuota tipo) const;
    void assegna(int riga, TipoQuota tipo);
    void segna(bool si, bool tutte);
    void adatta();
    ScelteIscrizione scelte() const;
    void escludiAltrove();
    void elabora();
    bool prosegueDopo(const std::exception &errore, int riga);
    void esporta(ElencoIscrizioni::Quali quali);

    Maschera m_maschera{this, {Area::Quote}};
    // What was last stored in the settings. ricorda() compares with it to write only the
    // differences, so it is replaced after that call and not before.
    ScelteIscrizione m_ricordate = ScelteIscrizione::leggi(sessione().impostazioni);
    std::optional<Emissione> m_emissione; // of the chosen year and register
    AddebitiIscrizione m_addebiti; // of the listed members
    CampoLista *m_anno = conNome(u"cmbAnno"_s, new CampoLista);
    QButtonGroup m_registri; // by Soggetti
    QPushButton *m_cerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); });
    CampoLista *m_pagamento = conNome(u"cmbTipoPagamento0"_s, nuovaLista(Elenchi::tipiPagamento(db())));
    // Holds only the types that versamenti() gives a line. assegna() looks a type up with at(),
    // which throws for a missing one, so a type that a row can take needs an entry here.
    std::map<TipoQuota, std::pair<CampoLista *, CampoImporto *>> m_tipi; // channel and amount
    Scritta *m_aggiunta = conNome(u"lblAggiunta"_s, new Scritta);
    CampoSpunta *m_nonContabilizzare = new CampoSpunta(u"Non contabilizzare le quote generate"_s);
    CampoSpunta *m_pagate = new CampoSpunta(u"Inserisci anche la quota pagata"_s);
    CampoSpunta *m_flusso = new CampoSpunta(u"Genera un flusso per la contabilità"_s);
    ElencoIscrizioni *m_elenco = conNome(u"grdElenco"_s, new ElencoIscrizioni(sessione()));
    QGroupBox *m_riquadro = nullptr;
    std::vector<QWidget *> m_sulleRighe; // buttons that need rows
    QPushButton *m_elabora = pulsante(u"cmdElabora"_s, u"&Crea le quote"_s, [this] { elabora(); });
};

static const Catalogo::Voce<frmQuoteDaIscrizione> voce(u"frmQuoteDaIscrizione", Area::Quote);

frmQuoteDaIscrizione::frmQuoteDaIscrizione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Generazione quote dopo delibera iscrizione"_s);
    const Fila scelte{ricerca(), pagamento(), versamenti()};
    m_riquadro = conNome(u"fraElenco"_s, Gruppo{u"Elenco quote da generare", m_elenco}.riquadro());
    m_riquadro->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    disponi(this, Colonna{scelte, m_riquadro, pulsanti()});
    quando(m_elenco->modello(), &ModelloGriglia::segniCambiati, [this] { adatta(); });
    // Only a new type changes the amount. Edits of the reason, the payment type or the date leave
    // it alone.
    quando(m_elenco, &Griglia::cellaModificata, [this](int riga, const QString &chiave) {
        if (chiave == u"tipo_quota")
            assegna(riga, m_elenco->quota(riga).tipo);
    });
    m_maschera.avvia();
    // Comes last, because it uses the group box, the amount fields and the row buttons, which
    // exist only after the layout has been built.
    annoScelto();
}

Elemento frmQuoteDaIscrizione::ricerca()
{
    // The year after the current one is offered too: in 2025 the list ends with 2026.
    for (int anno = 2006; anno <= dialogo().oggi().year() + 1; ++anno)
        m_anno->aggiungi(QString::number(anno), anno);
    m_anno->imposta(dialogo().oggi().year());
    QRadioButton *ravi = conNome(u"optTipo0"_s, new QRadioButton(u"Ravi"_s));
    QRadioButton *elenco = conNome(u"optTipo1"_s, new QRadioButton(u"Elenco Speciale"_s));
    // The button's id is the value of the register, so the click handler and annoScelto() can turn
    // it straight back into a Soggetti.
    m_registri.addButton(ravi, int(Soggetti::Albo));
    m_registri.addButton(elenco, int(Soggetti::Elenco));
    quando(m_anno, &QComboBox::activated, [this] { annoScelto(); });
    quando(&m_registri, &QButtonGroup::idClicked, [this](int quale) { registroScelto(Soggetti(quale)); });
    return Gruppo{u"Delibere da ricercare",
                  Colonna{Modulo{{u"&Anno", m_anno}}, Fila{ravi, elenco}, Spazio{}, Fila{Spazio{}, m_cerca}}};
}

Elemento frmQuoteDaIscrizione::pagamento()
{
    m_pagamento->imposta(m_ricordate.tipoPagamento);
    m_nonContabilizzare->setChecked(m_ricordate.nonContabilizzare);
    m_pagate->setChecked(m_ricordate.pagate);
    // The flow can be asked for only together with the paid dues. Its own tick isn't restored,
    // since it is not among the remembered choices.
    m_flusso->setEnabled(m_ricordate.pagate);
    quando(m_pagamento, &QComboBox::activated, [this] { adatta(); });
    quando(m_pagate, &QCheckBox::toggled, [this](bool si) {
        m_flusso->setEnabled(si);
        // Cleared whichever way the other box goes, so no tick is left on a disabled box and the
        // flow has to be chosen anew each time.
        m_flusso->setChecked(false);
    });
    return Gruppo{u"Tipo pagamento",
                  Colonna{m_pagamento, conNome(u"chkNoContabilita"_s, m_nonContabilizzare),
                          conNome(u"chkQuotePagate"_s, m_pagate), conNome(u"chkFlusso"_s, m_flusso)}};
}

// The senior amount is never offered.
Elemento frmQuoteDaIscrizione::versamenti()
{
    const std::pair<TipoQuota, QString> righe[]{
        {QuotaIntera, u"Quote intera"_s}, {QuotaRidotta, u"Quota ridotta"_s}, {QuotaZero, u"Quote a zero"_s}};
    std::vector<Modulo::Voce> voci;
    for (const auto &[tipo, testo] : righe) {
        // The number in the names is the value of the type, so they end in 0, 1 and 3; the missing
        // 2 is the senior type. The same value is the index into tipiVersamento.
        auto *canale = conNome(u"cmbTipoVersamento%1"_s.arg(tipo), nuovaLista(Elenchi::tipiVersamento(db())));
        canale->imposta(m_ricordate.tipiVersamento[tipo]);
        quando(canale, &QComboBox::activated, [this] { adatta(); });
        m_tipi[tipo] = {canale, new CampoImporto(u"txtQuota%1"_s.arg(tipo))};
        voci.emplace_back(testo, Fila{canale, m_tipi[tipo].second});
    }
    return Gruppo{u"Tipo versamento", Colonna{Modulo(voci), m_aggiunta}};
}

Elemento frmQuoteDaIscrizione::pulsanti()
{
    using enum ElencoIscrizioni::Quali;
    // The Excel label is among them, so that it greys out with its buttons. m_elabora is kept
    // apart because it depends on more than there being rows.
    m_sulleRighe = {pulsante(u"cmdSeleziona1"_s, u"Seleziona &tutto"_s, [this] { segna(true, true); }),
                    pulsante(u"cmdSeleziona0"_s, u"Deseleziona t&utto"_s, [this] { segna(false, true); }),
                    pulsante(u"cmdSelParziale1"_s, u"&Seleziona"_s, [this] { segna(true, false); }),
                    pulsante(u"cmdSelParziale0"_s, u"&Deseleziona"_s, [this] { segna(false, false); }),
                    etichetta(u"  Excel:"_s),
                    pulsante(u"cmdExcel0"_s, u"Tutto"_s, [this] { esporta(Tutte); }),
                    pulsante(u"cmdExcel1"_s, u"Selezionati"_s, [this] { esporta(Selezionate); }),
                    pulsante(u"cmdExcel2"_s, u"Elaborati"_s, [this] { esporta(Elaborate); })};
    return Pulsanti({m_sulleRighe.begin(), m_sulleRighe.end()}, {m_elabora, uscita(u"cmdEsci"_s, u"Usc&ita"_s)});
}

void frmQuoteDaIscrizione::annoScelto()
{
    // The run, the text on its additions and the rows all belong to the year chosen before, so
    // they go before the registers are looked up again.
    m_emissione.reset();
    m_aggiunta->clear();
    m_elenco->modello()->svuota();
    // An exclusive group doesn't let its checked button be unchecked, so exclusivity is lifted
    // while the buttons are cleared. It must be back before the click below.
    m_registri.setExclusive(false);
    for (QAbstractButton *registro : m_registri.buttons()) {
        registro->setChecked(false);
        registro->setEnabled(
            emissioneIscrizione(db(), m_anno->codice().toInt(), Soggetti(m_registri.id(registro))).has_value());
    }
    m_registri.setExclusive(true);
    const bool conParametri = std::ranges::any_of(m_registri.buttons(), &QAbstractButton::isEnabled);
    m_riquadro->setTitle(
        u"Elenco quote da generare"_s
        + (conParametri ? QString() : u": mancano i parametri delle quote del "_s + m_anno->currentText()));
    // click() does nothing on a disabled button. Where the Ravi register has no run, m_emissione
    // therefore stays empty and the search is disabled until the other register, if it has one, is
    // clicked. Otherwise the click leads to registroScelto().
    m_registri.button(int(Soggetti::Albo))->click();
    adatta();
}

void frmQuoteDaIscrizione::registroScelto(Soggetti soggetti)
{
    m_emissione = emissioneIscrizione(db(), m_anno->codice().toInt(), soggetti);
    // Puts the proposals of this register over whatever was typed. assegna() relies on this: a
    // field that differs from its proposal has been changed by the user.
    for (const auto &[tipo, campi] : m_tipi)
        campi.second->impostaImporto(proposto(tipo));
    m_aggiunta->setText(aggiunta());
    adatta();
}

// What the run has added to the set's amounts; empty where the rows have it already.
QString frmQuoteDaIscrizione::aggiunta() const
{
    if (!m_emissione || comeLaGenerazione(sessione(), *m_emissione) || !leggiEmissione(db(), m_emissione->parametri))
        return {};
    const Euro contributo = m_emissione->contributo;
    // With a contribution of 10, a national share of 50 and a reduced share of 25, the text says
    // 60, and 35 for those with the reduction. Without a reduced share only the 60 appears.
    const Euro intera = contributo + m_emissione->nazionale;
    if (intera == Euro())
        return {};
    const QString testo = u"La generazione dell'anno vi ha aggiunto "_s + intera.conSimbolo();
    const Euro agevolata = m_emissione->nazionaleAgevolata.importo;
    return agevolata > Euro() ? testo + u", con l'agevolazione "_s + (contributo + agevolata).conSimbolo() : testo;
}

void frmQuoteDaIscrizione::cerca()
{
    // m_emissione must be set, which adatta() ensures by enabling the search button only then. The
    // payment type may still be empty; elabora() fills it in later.
    const Condizione iscrizioni =
        iscrizioniSenzaQuota(sessione(), m_emissione->parametri.ambito.anno, m_pagamento->codice().toString());
    m_elenco->mostra(db(), iscrizioni.testo, iscrizioni.valori);
    const int trovati = m_elenco->righe();
    // Needs the rows just loaded, and must be in place before the loop, because assegna() takes
    // each amount from it.
    m_addebiti = AddebitiIscrizione(sessione(), *m_emissione, m_elenco->modello()->tutti());
    // The first proposal is the reduced or the full type. The user can change it afterwards in the
    // row.
    for (int riga = 0; riga < trovati; ++riga)
        assegna(riga, m_addebiti.tipo(m_elenco->quota(riga).cdMatr));
    if (!m_addebiti.scoperti().isEmpty())
        dialogo().mostra(m_addebiti.scoperti().join(u'\n'), Icona::Avviso);
    // Warns only where it matters: there are rows, their amounts include what the run adds, the
    // national share isn't zero, and the year's own run is not found.
    if (trovati > 0 && comeLaGenerazione(sessione(), *m_emissione) && m_emissione->nazionale > Euro()
        && !leggiEmissione(db(), m_emissione->parametri))
        dialogo().mostra(u"Le quote del %1 non sono ancora state generate: la quota del Consiglio Nazionale proposta è "
                         "quella della generazione precedente, %2."_s.arg(m_anno->currentText(),
                                                                          m_emissione->nazionale.conSimbolo()));
    m_riquadro->setTitle(trovati == 0 ? u"Elenco quote da generare vuoto"_s
                                      : u"Elenco quote da generare:  (%1)"_s.arg(trovati));
    adatta();
}

Euro frmQuoteDaIscrizione::proposto(TipoQuota tipo) const
{
    // No run and the zero type both give zero, so for them any other amount in the field counts as
    // typed.
    if (!m_emissione || tipo == QuotaZero)
        return {};
    return tipo == QuotaRidotta ? m_emissione->parametri.nuovi.importo : m_emissione->parametri.importo;
}

// An amount that the user has typed is everybody's.
void frmQuoteDaIscrizione::assegna(int riga, TipoQuota tipo)
{
    // The due is a copy built from the record, so it has to be written back at the end. The type
    // is set first, because the amount is looked up by it.
    QuotaIscrizione quota = m_elenco->quota(riga);
    quota.tipo = tipo;
    m_addebiti.assegna(quota);
    // If the field proposes 200 and the member's own due comes to 230, an untouched field leaves
    // 230, while 180 typed there gives 180 to each row of that type. The field is read at a search
    // and when a row's type changes, not during typing.
    if (const Euro importo = m_tipi.at(tipo).second->euro(); importo != proposto(tipo))
        quota.importo = importo;
    m_elenco->mostraQuota(riga, quota);
}

void frmQuoteDaIscrizione::segna(bool si, bool tutte)
{
    const QList<int> scelte = m_elenco->selezionate();
    for (int riga = 0; riga < m_elenco->righe(); ++riga) {
        // Selected rows are the highlighted ones, ticked rows those to be charged. Done rows
        // aren't skipped here: the list takes their tick away itself.
        if (tutte || scelte.contains(riga))
            m_elenco->modello()->segna(riga, si);
    }
}

void frmQuoteDaIscrizione::adatta()
{
    // Each of the three types needs its channel, even if no ticked row uses it.
    const bool conCanali = std::ranges::all_of(m_tipi, [](const auto &tipo) { return tipo.second.first->scelto(); });
    m_cerca->setEnabled(m_emissione.has_value());
    m_elenco->setEnabled(m_elenco->righe() > 0);
    for (QWidget *pulsante : m_sulleRighe)
        pulsante->setEnabled(m_elenco->righe() > 0);
    m_elabora->setEnabled(m_maschera.permesso() && m_pagamento->scelto() && conCanali
                          && !m_elenco->modello()->segnate().isEmpty());
}

ScelteIscrizione frmQuoteDaIscrizione::scelte() const
{
    // Starts from the remembered channels, so the senior one, which has no field, keeps its value
    // and isn't stored as a change.
    ScelteIscrizione fatte{m_pagamento->codice().toString(), m_ricordate.tipiVersamento,
                           m_nonContabilizzare->isChecked(), m_pagate->isChecked(), m_flusso->isChecked()};
    for (const auto &[tipo, campi] : m_tipi)
        fatte.tipiVersamento[tipo] = campi.first->codice().toString();
    return fatte;
}

// The list has the members of both registers, with the fee of the chosen one.
void frmQuoteDaIscrizione::escludiAltrove()
{
    QList<int> altrove = m_elenco->modello()->segnate();
    // Leaves only the ticked rows whose member is on another register. If the user declines, they
    // stay ticked and are charged the amount shown.
    altrove.removeIf([&](int riga) { return !m_addebiti.altrove(m_elenco->quota(riga).cdMatr); });
    if (altrove.isEmpty())
        return;
    if (dialogo().conferma(u"Selezionati per i quali è proposta la quota di un registro che non è il loro: %1.\n"
                           "Vuoi escluderli?"_s.arg(altrove.size()),
                           u"Creazione quote"_s)) {
        for (const int riga : altrove)
            m_elenco->modello()->segna(riga, false);
    }
}

void frmQuoteDaIscrizione::elabora()
{
    // Has to run before the ticked rows are gathered, since it may untick some.
    escludiAltrove();
    const ScelteIscrizione fatte = scelte();
    // Stored before the first due is created, so the choices are remembered even if the rows fail.
    fatte.ricorda(sessione().impostazioni, m_ricordate);
    m_ricordate = fatte;
    int elaborate = 0;
    int errate = 0;
    for (const int riga : m_elenco->modello()->segnate()) {
        try {
            // Lives inside the try block, so it is gone before the handler asks its question.
            const Clessidra attesa;
            QuotaIscrizione quota = m_elenco->quota(riga);
            if (quota.tipoPagamento.isEmpty()) // none was chosen yet when the search ran
                quota.tipoPagamento = fatte.tipoPagamento;
            // The row is marked only after the due has been created. If that throws, the row stays
            // ticked and free, and can be tried again.
            m_elenco->segnaElaborata(riga, creaQuotaIscrizione(sessione(), quota, fatte));
            ++elaborate;
        } catch (const Errore &errore) {
            // Cancelling ends the loop but not the rows already done. With five rows ticked, a
            // failure on the third and a cancel, the message says 2 done and 1 with errors, and
            // three rows remain ticked.
            ++errate;
            if (!prosegueDopo(errore, riga))
                break;
        }
    }
    // Failed rows may still be ticked, so the button is switched off here. The next change of a
    // tick or a choice lets adatta() enable it again.
    m_elabora->setEnabled(false);
    dialogo().mostra(u"Righe elaborate: %1\nRighe con errori: %2"_s.arg(elaborate).arg(errate), Icona::Nessuna,
                     u"Creazione quote"_s);
}

bool frmQuoteDaIscrizione::prosegueDopo(const std::exception &errore, int riga)
{
    const QString testo = testoErrore(u"Si è verificato l'errore "_s, errore)
                          + u"\ndurante la creazione della quota d'iscrizione di %1\n"
                            "Premere Ok per continuare con il successivo nominativo, oppure premere Annulla per "
                            "interrompere l'esecuzione dell'operazione."_s.arg(m_elenco->modello()->testo(riga, 0));
    // Only Ok goes on with the next row.
    return dialogo().domanda(testo, u"Creazione quote"_s, {Risposta::Ok, Risposta::Annulla}, Icona::Avviso)
           == Risposta::Ok;
}

void frmQuoteDaIscrizione::esporta(ElencoIscrizioni::Quali quali)
{
    // The time down to the second is in the name, so a later export doesn't replace one that may
    // still be open.
    const QString percorso =
        Cartelle::temporanea() + u"Quote iscrizione %1.xlsx"_s.arg(dialogo().adesso().toString(u"yyyyMMdd-HHmmss"_s));
    m_elenco->esporta(quali, percorso);
    dialogo().mostraDocumento(percorso);
}
