#include "core/window.h"
#include "prints/data/report_printing.h"
#include "prints/lists/member_list.h"
#include "registers/common/people/registration_number.h"
#include "ui/fields.h"
#include "ui/lists.h"

// The classic lists of a register. The operation code says which one; so far there is the list of the members.
class frmstampa : public Finestra
{
public:
    frmstampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void scegliAlbi();
    void scegliLettere();
    void scegliStato();
    ElencoIscritti elenco() const;
    void stampa();

    CampoOpzioni *m_registro;
    CampoLista *m_albo;
    CampoSpunta *m_tuttiAlbi;
    CampoTesto *m_dalla;
    CampoTesto *m_alla;
    CampoSpunta *m_tutteLettere;
    CampoOpzioni *m_stato;
    CampoData *m_dal;
    CampoData *m_al;
    CampoOpzioni *m_ordine;
    CampoSpunta *m_anteprima;
};

static const Catalogo::Voce<frmstampa> voce(u"frmstampa", Area::Albo);

namespace {

template<class C> C *nominato(const QString &nome, C *campo)
{
    campo->setObjectName(nome);
    return campo;
}

CampoTesto *lettera(const QString &nome)
{
    auto *campo = nominato(nome, new CampoTesto(1));
    campo->accetta(u"[A-Za-z]?"_s);
    campo->soloMaiuscole();
    campo->setFixedWidth(campo->fontMetrics().horizontalAdvance(u"MM"_s) + 16);
    return campo;
}

} // namespace

frmstampa::frmstampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_registro(nominato(u"tipo1"_s, new CampoOpzioni({{u"Ravi "_s + sessione.edizione.professionistiBreve, u"A"_s},
                                                        {u"Elenco Speciale"_s, u"E"_s}},
                                                       u"A"_s, Qt::Horizontal))),
      m_albo(nominato(u"anagrafiche"_s, new CampoLista)),
      m_tuttiAlbi(nominato(u"Checkana"_s, new CampoSpunta(u"Tutti"_s))),
      m_dalla(lettera(u"dalla"_s)),
      m_alla(lettera(u"alla"_s)),
      m_tutteLettere(nominato(u"selez"_s, new CampoSpunta(u"Tutti"_s))),
      m_stato(nominato(
          u"tipo"_s,
          new CampoOpzioni(
              {{u"Iscritti"_s, u"IS"_s}, {u"Cancellati"_s, u"CA"_s}, {u"Sospesi"_s, u"SO"_s}, {u"Tutti"_s, u""_s}}))),
      m_dal(nominato(u"dataiscrizione2"_s, new CampoData)),
      m_al(nominato(u"DataIscrizione"_s, new CampoData)),
      m_ordine(nominato(u"sort01"_s, new CampoOpzioni({{u"Per numero di iscrizione"_s, u"0"_s},
                                                       {u"Per cognome, nome"_s, u"1"_s},
                                                       {u"Per data iscrizione"_s, u"2"_s}},
                                                      u"0"_s))),
      m_anteprima(nominato(u"Video"_s, new CampoSpunta(u"Anteprima di stampa"_s)))
{
    if (QStringList{u"PP"_s, u"ES"_s, u"PS"_s, u"SS"_s, u"VA"_s}.contains(apertura.operazione))
        throw Errore(u"Questa stampa non è ancora disponibile."_s);
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Stampa elenco "_s + sessione.edizione.professionisti);

    const Gruppo albo(u"Scelta Ravi", Fila{m_albo, m_tuttiAlbi});
    auto *conferma = pulsante(u"Stampa"_s, u"&Stampa"_s, [this] { stampa(); });
    const Colonna contenuto{
        m_registro,
        albo,
        Fila{
            Gruppo{u"Opzioni", Colonna{m_stato, Modulo{{u"Situazione dal", m_dal}, {u"al", m_al}}}},
            Colonna{
                Gruppo{u"Ordinamento", m_ordine},
                Gruppo{u"Selezione",
                       Colonna{m_tutteLettere, Modulo{{u"Dalla lettera", m_dalla}, {u"Alla lettera", m_alla}}}},
            },
        },
        Fila{m_anteprima, Spazio{}, conferma, pulsante(u"esc"_s, u"&Uscita!"_s, [this] { close(); })},
    };
    disponi(this, contenuto);
    albo.riquadro()->setVisible(sessione.collegio.numeroAlbi >= 2);
    conferma->setDefault(true);

    riempiLista(m_albo, db(), u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s);
    m_al->impostaData(dialogo().oggi());
    m_anteprima->setChecked(true);
    quando(m_tuttiAlbi, &QCheckBox::toggled, [this] { scegliAlbi(); });
    quando(m_tutteLettere, &QCheckBox::toggled, [this] { scegliLettere(); });
    quando(m_stato, &CampoOpzioni::cambiata, [this] { scegliStato(); });
    m_tuttiAlbi->setChecked(true);
    m_tutteLettere->setChecked(true);
    scegliStato();
    m_anteprima->setFocus();
}

void frmstampa::scegliAlbi()
{
    m_albo->setEnabled(!m_tuttiAlbi->isChecked());
    m_albo->setCurrentIndex(m_tuttiAlbi->isChecked() ? -1 : 0);
}

void frmstampa::scegliLettere()
{
    const bool tutte = m_tutteLettere->isChecked();
    for (CampoTesto *campo : {m_dalla, m_alla}) {
        campo->setEnabled(!tutte);
        if (tutte)
            campo->clear();
    }
    if (!tutte)
        m_dalla->setFocus();
}

// With everybody on the list the days only go into its heading.
void frmstampa::scegliStato()
{
    const bool unoStato = !m_stato->valore().toString().isEmpty();
    m_dal->setEnabled(unoStato);
    m_al->setEnabled(unoStato);
}

ElencoIscritti frmstampa::elenco() const
{
    return {.elencoSpeciale = m_registro->valore() == u"E"_s,
            .nrAlbo = m_albo->codice().toInt(),
            .stato = m_stato->valore().toString(),
            .periodo = {m_dal->data(), m_al->data()},
            .dallaLettera = m_dalla->testo(),
            .allaLettera = m_alla->testo(),
            .ordine = ElencoIscritti::Ordine(m_ordine->valore().toInt())};
}

void frmstampa::stampa()
{
    const ElencoIscritti scelto = elenco();
    if (!scelto.periodo.valido())
        return dialogo().mostra(u"Occorre almeno una data!"_s, Icona::Errore, u"Attenzione!"_s);
    if (!scelto.esiste(db())) {
        return dialogo().mostra(u"Non ci sono "_s + sessione().edizione.professionisti + u" da stampare!"_s,
                                Icona::Errore);
    }
    Report report = Stampe::apriReport(sessione(), u"elenco.rpt"_s);
    report.seleziona(scelto.selezione());
    report.ordina(scelto.campiOrdine());
    scelto.periodo.scriviTestata(db(), scelto.tipo());
    scelto.periodo.scriviTestata(report, scelto.tipo());
    if (report.haFormula(u"Intestazione"_s))
        report.imposta(u"Intestazione"_s, sessione().collegio.nome);
    if (report.haFormula(u"Numero"_s))
        report.impostaSql(u"Numero"_s, NumeroIscrizione::espressioneTesto(sessione(), u"C"));
    Stampe::stampa(sessione(), report, windowTitle(), m_anteprima->isChecked(), this);
}
