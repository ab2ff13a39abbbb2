/*
 * One window serves several prints, and the operation code in apertura decides its states, title,
 * visible controls and report. The constructor gives the base its choices, lays the window out,
 * checks the rights and then adapts the controls. The base's print button leads to stampa, which
 * either sends the result of report to manda or, for VA, writes documents instead. A new code must
 * be considered in each of these places, since any unknown one is treated as the list of members.
 */
#include "prints/lists/changes_document.h"
#include "prints/lists/list_choices_window.h"
#include "prints/lists/member_list.h"
#include "prints/lists/record_cards.h"
#include "prints/lists/trainee_list.h"
#include "ui/progress.h"

// The classic prints of a register, by operation code: PP the trainees, ES those to remind, PS and SS the card of the
// trainee or member with that key, VA the changes of a period, any other the members.
class frmstampa : public FinestraStampa
{
public:
    frmstampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    static Scelte stati(const QString &operazione);
    bool modo(std::initializer_list<QStringView> codici) const
    {
        return std::ranges::count(codici, apertura().operazione);
    }
    QString titolo() const;
    void adatta();
    void stampa() override;
    Report report();
    void StampaVariazioni();

    CampoOpzioni *m_registro;
    CampoSpunta *m_oltreTre = conNome(u"chkControllo2Prat"_s, new CampoSpunta(u"con più di 3 praticanti"_s));
};

// The two that the menu opens have names of their own.
template<char16_t prima, char16_t seconda> struct frmstampaPer : frmstampa
{
    // The operation comes from the template arguments and the Passaggio received is ignored: 'V'
    // and 'A' make "VA".
    frmstampaPer(const Sessione &sessione, const Passaggio &, QWidget *padre)
        : frmstampa(sessione, {.operazione = QString(QChar(prima)) + QChar(seconda)}, padre)
    {
    }
};

// This entry is in the free area because the right needed depends on the operation; the
// constructor checks it.
static const Catalogo::Voce<frmstampa> voce(u"frmstampa", Area::Libera);
static const Catalogo::Voce<frmstampaPer<u'P', u'P'>> vocePraticanti(u"frmstampaPP", Area::Praticanti);
static const Catalogo::Voce<frmstampaPer<u'V', u'A'>> voceVariazioni(u"frmstampaVA", Area::Albo);

// The base is not built yet when its arguments are worked out, so they read the parameter
// apertura. Only PP gets the fourth order, by professional.
frmstampa::frmstampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraStampa(sessione, apertura, padre, stati(apertura.operazione),
                     ordini(apertura.operazione == u"PP" ? 4 : 3)),
      m_registro(conNome(u"tipo1"_s, new CampoOpzioni({{u"Ravi "_s + sessione.edizione.professionistiBreve, u"A"_s},
                                                       {u"Elenco Speciale"_s, u"E"_s}},
                                                      u"A"_s, Qt::Horizontal)))
{
    setWindowTitle(titolo());
    componi(m_registro, m_oltreTre);
    const Area area = modo({u"ES"}) ? Area::PraticantiScadenze : modo({u"PP", u"PS"}) ? Area::Praticanti : Area::Albo;
    esigi(sessione.utente.puo(area, Aprire), u"Mancano i diritti per aprire questa finestra."_s);
    // Must follow componi, which creates the boxes and sets their first state; before it the box
    // pointers are null.
    adatta();
    // The limit of 3 trainees applies only to status IS sorted by professional. Each change of
    // status or order also removes the tick, so a disabled box cannot pass on an old choice.
    const auto rivedi = [this] {
        m_oltreTre->setChecked(false);
        m_oltreTre->setEnabled(StatoScelto() == u"IS"
                               && m_ordine->valore().toInt() == ElencoPraticanti::PerProfessionista);
    };
    quando(m_stato, &CampoOpzioni::cambiata, rivedi);
    quando(m_ordine, &CampoOpzioni::cambiata, rivedi);
    rivedi();
}

FinestraStampa::Scelte frmstampa::stati(const QString &operazione)
{
    Scelte scelte = statiIscritti();
    if (operazione == u"ES")
        return {scelte.back()};
    if (operazione == u"PP") {
        // Index 2 is "Sospesi", which has code PD for trainees instead of SO. The two further
        // states go in before the last entry, giving IS, CA, PD, IN, FP and the empty code.
        scelte[2].second = u"PD"_s;
        scelte.insert(scelte.end() - 1, {{u"Pratica interrotta"_s, u"IN"_s}, {u"Fine Pratica"_s, u"FP"_s}});
    }
    return scelte;
}

QString frmstampa::titolo() const
{
    if (modo({u"PP"}))
        return u"Stampa dei praticanti presenti in archivio"_s;
    if (modo({u"ES"}))
        return u"Elenco praticanti da sollecitare"_s;
    if (modo({u"VA"}))
        return u"Stampa variazioni per il Consiglio Nazionale e/o Cassa"_s;
    return modo({u"PS", u"SS"}) ? u"Stampa anagrafica"_s : u"Stampa elenco "_s + sessione().edizione.professionisti;
}

// Each print shows the choices that it has.
void frmstampa::adatta()
{
    m_registro->setVisible(!modo({u"PP", u"ES", u"PS", u"SS", u"VA"}));
    m_oltreTre->setVisible(modo({u"PP"}));
    m_ordinamento->setVisible(!modo({u"ES", u"PS", u"SS", u"VA"}));
    m_filtro->setVisible(!modo({u"PS", u"SS", u"VA"}));
    m_filtro->setEnabled(!modo({u"ES"}));
    m_stato->setEnabled(!modo({u"PS", u"SS"}));
    if (modo({u"PP", u"ES", u"PS", u"SS"}))
        m_riquadroAlbo->hide();
    if (modo({u"VA"})) {
        m_stato->hide();
        m_anteprima->hide();
        // The hidden status must not decide about the days, since this print needs both.
        m_dal->setEnabled(true);
        m_al->setEnabled(true);
        m_dal->setFocus();
    }
}

void frmstampa::stampa()
{
    modo({u"VA"}) ? StampaVariazioni() : manda(report());
}

Report frmstampa::report()
{
    const int ordine = m_ordine->valore().toInt();
    if (modo({u"ES"}))
        return ElencoDaSollecitare(sessione());
    if (modo({u"PS"}))
        return schedaPraticante(sessione(), apertura().cdMatr);
    if (modo({u"SS"}))
        return schedaIscritto(sessione(), apertura().cdMatr);
    if (!modo({u"PP"})) {
        // The values follow the order of the fields in ElencoIscritti, so moving a field there
        // changes their meaning here.
        return ElencoIscritti{m_registro->valore() == u"E"_s, nrAlbo(), StatoScelto(), periodo(), iniziali(),
                              ElencoIscritti::Ordine(ordine)}
            .prepara(sessione());
    }
    // With all states the day fields are disabled, so the heading gets today as its last day. This
    // must come before periodo reads the field.
    if (StatoScelto().isEmpty())
        m_al->impostaData(dialogo().oggi());
    return ElencoPraticanti{StatoScelto(), periodo(), iniziali(), ElencoPraticanti::Ordine(ordine),
                            m_oltreTre->isChecked()}
        .prepara(sessione());
}

void frmstampa::StampaVariazioni()
{
    // The base is content with one day, but the changes need a beginning and an end.
    esigi(m_dal->valida(), u"La data iniziale è errata!"_s, m_dal);
    esigi(m_al->valida(), u"La data finale è errata!"_s, m_al);
    const Clessidra attesa;
    const Variazioni::Richiesta richiesta{m_dal->data(), m_al->data(), nrAlbo()};
    // The documents are all written before the first is shown, because the list is worked out
    // once, at the start of the loop.
    for (const QString &documento : Variazioni::scriviDocumenti(sessione(), richiesta, Cartelle::temporanea()))
        dialogo().mostraDocumento(documento);
}
