/*
 * Builds the box of selection criteria and, on request, turns them into enrolments for one exam.
 * The button does not call elabora itself: it runs the callback of the owner, who knows the exam
 * and passes its key to elabora.
 */
#include "registers/exam/selection_panel.h"

#include "core/setting_names.h"
#include "registers/exam/exams.h"

PannelloSelezione::PannelloSelezione(Finestra &finestra, std::function<void()> quandoElabora)
    : QGroupBox(u"Parametri di Selezione Praticanti"_s), m_finestra(finestra)
{
    setObjectName(u"fraSelezionePraticanti"_s);
    auto *spunte = new QHBoxLayout;
    spunte->addWidget(m_esterni);
    // With the setting off no box is made, m_semestri stays empty and elabora sends no semester at
    // all.
    const int semestri = finestra.sessione().impostazioni(Impostazioni::RelazioniSemestraliPraticanti) ? 4 : 0;
    for (int semestre = 1; semestre <= semestri; ++semestre) {
        auto *spunta = new QCheckBox(u"Attestato %1° Semestre "_s.arg(semestre));
        spunte->addWidget(m_semestri.emplace_back(conNome(u"chkSemestre%1"_s.arg(semestre), spunta)));
    }
    spunte->addStretch();
    m_dal->segnaObbligatorio(true);
    m_al->segnaObbligatorio(true);
    const Modulo date{{u"Data &Fine Pratica dal", m_dal},
                      {u"Data Fine Pratica al", m_al},
                      {u"Data Invito Esame", m_invito},
                      {u"Escludi Praticanti DPR 137/2012 con Data Fine Pratica dal",
                       Fila{m_escludiDal, etichetta(u"al"_s, m_escludiAl), m_escludiAl, Spazio{}}}};
    disponi(this, Colonna{date, spunte,
                          Fila{finestra.pulsante(u"cmdElabora"_s, u"E&labora"_s, quandoElabora), Spazio{}}, Spazio{}});
}

void PannelloSelezione::elabora(int esame)
{
    Dialogo &dialogo = m_finestra.dialogo();
    // Both ends of the period are needed; the first that is not valid stops the work and is handed
    // to esigi as the field at fault.
    for (CampoData *data : {m_dal, m_al})
        esigi(data->valida(), u"Attenzione, le date non sono state inserite o non sono corrette!"_s, data);
    Esami::Criteri criteri{.dal = m_dal->data(),
                           .al = m_al->data(),
                           .esterni = m_esterni->isChecked(),
                           .escludiDal = m_escludiDal->data(),
                           .escludiAl = m_escludiAl->data()};
    // Positions start at 0 and semesters at 1: ticks on the second and fourth boxes give 2 and 4.
    for (size_t posto = 0; posto < m_semestri.size(); ++posto) {
        if (m_semestri[posto]->isChecked())
            criteri.semestri << int(posto) + 1;
    }
    const QDate invito = m_invito->data();
    // The keys are gathered once, before the question, so the number that the user confirms is the
    // number of keys given to iscrivi.
    const QVariantList chiavi = Esami::ammissibili(m_finestra.db(), esame, criteri);
    esigi(!chiavi.isEmpty(), u"Nessun praticante trovato!"_s, {}, Icona::Avviso);
    // A "no" leaves here, with nothing enrolled.
    proseguiSe(dialogo.conferma(u"Confermi l'iscrizione all'esame per %1 praticanti?"_s.arg(chiavi.size())));
    Esami::iscrivi(m_finestra.db(), esame, chiavi, invito);
    dialogo.mostra(u"Elaborazione terminata correttamente!"_s);
}
