/*
 * One window serves three lists. The constructor takes the kind from the operation that opened it
 * and fills the choices accordingly; stampa gathers what the user has set, here and in the fields
 * of FinestraStampa, and sends the report.
 */
#include "prints/lists/criterion_list.h"
#include "prints/lists/list_choices_window.h"

// The members by specialisation (operation SP), qualification (AB) or instrument (ST).
class frmstampa2 : public FinestraStampa
{
public:
    frmstampa2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void stampa() override;

    // Set before the constructor's body, which already needs it for title and choices.
    const ElencoPerCriterio::Tipo m_tipo;
    CampoLista *m_scelto = conNome(u"cmbSelezione"_s, new CampoLista);
};

static const Catalogo::Voce<frmstampa2> voce(u"frmstampa2", Area::Albo);

frmstampa2::frmstampa2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraStampa(sessione, apertura, padre, statiIscritti(), ordini(2)),
      m_tipo(apertura.operazione == u"AB"   ? ElencoPerCriterio::Abilitazione
             : apertura.operazione == u"ST" ? ElencoPerCriterio::Strumentazione
                                            : ElencoPerCriterio::Specializzazione)
{
    // Indexed by m_tipo, so the names must keep the order of ElencoPerCriterio::Tipo.
    const QString nome = QStringList{u"Specializzazione"_s, u"Abilitazione"_s, u"Strumentazione"_s}[m_tipo];
    setWindowTitle(u"Stampa elenco "_s + sessione.edizione.professionisti + u" per "_s + nome.toLower());
    componi(Modulo{{nome, m_scelto}});
    riempiLista(m_scelto, ElencoPerCriterio::voci(sessione, m_tipo));
    // The first entry is the one for all, except among qualifications.
    m_scelto->setCurrentIndex(0);
    m_ordine->imposta(int(ElencoIscritti::PerCognome));
}

void frmstampa2::stampa()
{
    // The order's value is the number of an ElencoIscritti::Ordine, as set in the constructor, so
    // it is cast straight back.
    const ElencoIscritti elenco{.nrAlbo = nrAlbo(),
                                .stato = StatoScelto(),
                                .periodo = periodo(),
                                .iniziali = iniziali(),
                                .ordine = ElencoIscritti::Ordine(m_ordine->valore().toInt())};
    manda(ElencoPerCriterio{m_tipo, m_scelto->codice(), elenco}.ImpostaSelezione(sessione()));
}
