/*
 * Gives the list windows their common controls and the checks before printing. A derived class
 * passes its states and orders to the constructor and then calls componi, which lays out, fills
 * and connects the controls and sets their first values. The print button checks the days and
 * calls the derived stampa, which can pass its report to manda. Changes to what is visible or
 * enabled belong after componi, because the group boxes are null until then.
 */
#include "prints/lists/list_choices_window.h"

#include "prints/data/report_printing.h"
#include "ui/lists.h"
#include "ui/period.h"

CampoTesto *campoLettera(const QString &nome)
{
    auto *campo = conNome(nome, new CampoTesto(1));
    // The question mark also accepts an empty box, which means no limit on that side.
    campo->accetta(u"[A-Za-z]?"_s);
    campo->soloMaiuscole();
    campo->setFixedWidth(campo->fontMetrics().horizontalAdvance(u"MM"_s) + 16);
    return campo;
}

FinestraStampa::Scelte FinestraStampa::statiIscritti()
{
    // The order matters: frmstampa::stati changes the third entry by its index and counts on
    // "Tutti" being last. The empty code stands for every status.
    return {{u"Iscritti"_s, u"IS"_s}, {u"Cancellati"_s, u"CA"_s}, {u"Sospesi"_s, u"SO"_s}, {u"Tutti"_s, u""_s}};
}

FinestraStampa::Scelte FinestraStampa::ordini(int quanti)
{
    // Each position is the code, so the names must follow the Ordine enumerations of the lists.
    // ordini(3) gives codes 0 to 2 and leaves out the last name; quanti must not exceed 4.
    const QStringList nomi{u"Per numero di iscrizione"_s, u"Per cognome, nome"_s, u"Per data iscrizione"_s,
                           u"Per professionista"_s};
    Scelte scelte;
    for (int i = 0; i < quanti; ++i)
        scelte.emplace_back(nomi[i], QString::number(i));
    return scelte;
}

FinestraStampa::FinestraStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const Scelte &stati,
                               const Scelte &ordini)
    : Finestra(sessione, apertura, padre),
      m_stato(conNome(u"tipo"_s, new CampoOpzioni(stati))),
      m_ordine(conNome(u"sort01"_s, new CampoOpzioni(ordini, u"0"_s))),
      m_dalla(campoLettera(u"dalla"_s)),
      m_alla(campoLettera(u"alla"_s))
{
    m_dal->seErrato(u"La data iniziale è errata!"_s);
    m_al->seErrato(u"La data finale è errata!"_s);
}

void FinestraStampa::componi(const Elemento &primaRiga, const Elemento &sottoOrdini)
{
    // These three groups have names because their boxes are fetched after the layout, to be shown,
    // hidden or disabled later.
    const Gruppo albo(u"Scelta Ravi", Fila{m_albo, m_tuttiAlbi});
    const Gruppo ordinamento(u"Ordinamento", Colonna{m_ordine, sottoOrdini});
    const Gruppo filtro(u"Selezione",
                        Colonna{m_tutteLettere, Modulo{{u"Dalla lettera", m_dalla}, {u"Alla lettera", m_alla}}});
    auto *conferma = pulsante(u"Stampa"_s, u"&Stampa"_s, [this] {
        // PeriodoLista relies on this: with neither day its formula would compare with an invalid
        // date.
        esigi(m_dal->valida() || m_al->valida(), u"Occorre almeno una data!"_s, m_al);
        esigiPeriodo(m_dal, m_al);
        stampa();
    });
    disponi(this, Colonna{primaRiga, albo,
                          Fila{Gruppo{u"Opzioni",
                                      Colonna{m_stato, Modulo{{u"Situazione dal", m_dal}, {u"al", m_al}}, Spazio{}}},
                               Colonna{ordinamento, filtro}},
                          Pulsanti{{m_anteprima}, {conferma, uscita(u"esc"_s, u"&Uscita!"_s)}}});
    m_riquadroAlbo = conNome(u"albo"_s, albo.riquadro());
    m_ordinamento = conNome(u"ordinamento"_s, ordinamento.riquadro());
    m_filtro = conNome(u"filtro"_s, filtro.riquadro());
    m_riquadroAlbo->setVisible(sessione().collegio.numeroAlbi >= 2);
    setMinimumWidth(fontMetrics().horizontalAdvance(windowTitle()) + 120); // room for the caption

    riempiLista(m_albo, db(), u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s);
    m_al->impostaData(dialogo().oggi());
    quando(m_tuttiAlbi, &QCheckBox::toggled, [this] { scegliAlbi(); });
    quando(m_tutteLettere, &QCheckBox::toggled, [this] { scegliLettere(); });
    quando(m_stato, &CampoOpzioni::cambiata, [this] { scegliStato(); });
    // Ticked after the connections and after the list is filled, so that toggled runs scegliAlbi
    // and scegliLettere and brings the controls into line.
    for (CampoSpunta *spunta : {m_anteprima, m_tuttiAlbi, m_tutteLettere})
        spunta->setChecked(true);
    // No change of status has been signalled yet, so the day fields are set by a direct call.
    scegliStato();
    m_anteprima->setFocus();
}

void FinestraStampa::manda(const Report &report)
{
    Stampe::stampa(sessione(), report, windowTitle(), m_anteprima->isChecked(), this);
}

void FinestraStampa::scegliAlbi()
{
    m_albo->setEnabled(!m_tuttiAlbi->isChecked());
    // Index -1 leaves no register chosen, which nrAlbo reports as 0, all of them. Unticking
    // proposes the first.
    m_albo->setCurrentIndex(m_tuttiAlbi->isChecked() ? -1 : 0);
}

// The letters are emptied as well as disabled, because iniziali reads the text whether or not the
// boxes are enabled.
void FinestraStampa::scegliLettere()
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
void FinestraStampa::scegliStato()
{
    m_dal->setEnabled(!StatoScelto().isEmpty());
    m_al->setEnabled(!StatoScelto().isEmpty());
}
