/*
 * Runs the window that prints the register or exports it to a sheet. The constructor builds the
 * controls, fills them and then connects the signals that keep them consistent. Both ways out
 * begin by gathering the controls into one SceltaStampa and having Stampe::creaQStampa fill the
 * work table from it. Printing then opens one or two reports over that table, or hands over the
 * list with photos, while the export writes the table to a file chosen beforehand.
 */
#include "prints/lists/register_print_window.h"

#include "core/setting_names.h"
#include "prints/data/report_printing.h"
#include "prints/lists/register_print.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

static const Catalogo::Voce<frmStampa3> voce(u"frmStampa3", Area::Albo);

frmStampa3::frmStampa3(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco degli Iscritti all'Ravi"_s);
    // The order counts: the layout below takes the buttons by index, with 0 for the export. They
    // must exist before abilita runs, since it goes through this list.
    m_comandi = {pulsante(u"cmdExcel"_s, u"Excel"_s, [this] { esporta(); }),
                 pulsante(u"cmdAnteprima"_s, u"Ante&prima"_s, [this] { StampaAlboAllaData(); }),
                 pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { StampaAlboAllaData(); })};
    // The four builders run inside this expression and create fields that riempi, adatta and
    // abilita use.
    disponi(this, Colonna{Fila{Colonna{chi(), selezione()}, Colonna{ordinamento(), contenuto()}},
                          Pulsanti{{m_comandi[0]}, {m_comandi[1], m_comandi[2], uscita(u"cmdEsci"_s, u"&Esci"_s)}}});
    riempi();
    adatta();
    // Connected after the filling, so that the starting values don't set off abilita again and
    // again; the single call at the end covers them.
    for (CampoSpunta *spunta : {m_iscritti, m_sospesi, m_cancellati, m_conIndice, m_titoloSolito})
        quando(spunta, &QCheckBox::toggled, [this] { abilita(); });
    for (CampoData *data : {m_giorno, m_cancellatiDal})
        quando(data, &QLineEdit::textChanged, [this] { abilita(); });
    quando(m_lettere, &CampoOpzioni::cambiata, [this] { abilita(); });
    abilita();
}

SceltaStampa frmStampa3::scelta() const
{
    QStringList stati;
    // The fixed order gives the codes the form that StampaAlbo::titolo looks up: registered and
    // cancelled ticked gives "IS-CA".
    for (const auto &[spunta, stato] :
         {std::pair{m_iscritti, u"IS"_s}, {m_sospesi, u"SO"_s}, {m_cancellati, u"CA"_s}}) {
        if (spunta->isChecked())
            stati << stato;
    }
    const bool perLettere = m_dalla->isEnabled();
    const int albo = m_albo->codice().toInt();
    const QString settore = m_settore->currentText(); // "A", or "A - b  Descrizione"
    return {.situazione = {.stati = stati.join(u'-'),
                           .giorno = m_giorno->vuoto() ? dialogo().oggi() : m_giorno->data(),
                           .elencoSpeciale = m_registro->valore().toInt() == 1,
                           .cancellatiDal = m_cancellati->isChecked() ? m_cancellatiDal->data() : QDate()},
            .cancellatiPerDelibera = m_dataCancellazione->valore().toInt() == 1,
            .nrAlbo = sessione().impostazioni(Impostazioni::NumerazioneUnicaNrAlbo) ? albo : std::max(albo, 1),
            .dallaLettera = perLettere ? m_dalla->testo() : QString(),
            .allaLettera = perLettere ? m_alla->testo() : QString(),
            .sezione = m_sezione->currentIndex() > 0 ? std::optional(m_sezione->codice().toString()) : std::nullopt,
            .sezioneDelSettore = settore.left(1),
            .settore = settore.mid(4, 1),
            .ordine = SceltaStampa::Ordine(m_ordine->valore().toInt()),
            .profilo = m_profilo->codice().toInt(),
            .disciplina = m_disciplina->isChecked(),
            .studiMultipli = m_conFoto->isChecked()};
}

QString frmStampa3::titolo(const SceltaStampa &scelta) const
{
    if (!m_titoloSolito->isChecked())
        return m_titolo->text();
    // The section list has no text in editions without sections; such empty parts are taken out
    // before joining, so no stray dash appears.
    QStringList parti{StampaAlbo::titolo(scelta.situazione), m_sezione->currentText()};
    if (m_albo->currentIndex() > 0 && sessione().impostazioni(Impostazioni::IntestaNrAlbo))
        parti << m_albo->currentText();
    // mid(6) skips "A - b ", so "A - b  Descrizione" becomes "Sezione A Descrizione". For "A"
    // alone nothing is left after the cut, and simplified removes the trailing space.
    if (!scelta.sezioneDelSettore.isEmpty())
        parti << u"Sezione %1 %2"_s.arg(scelta.sezioneDelSettore, m_settore->currentText().mid(6)).simplified();
    parti.removeAll(QString());
    return parti.join(u" - "_s);
}

// A whole register is looked at before it goes to the printer.
void frmStampa3::StampaAlboAllaData()
{
    const Clessidra attesa;
    const SceltaStampa scelti = scelta();
    const QDate giorno = scelti.situazione.giorno;
    const bool tuttiGliIndirizzi = m_indirizzi->valore().toInt() == 1;
    // Has to come first: the reports opened below read the table it fills.
    Stampe::creaQStampa(sessione(), scelti);
    // The choice of all addresses wins over the photos, as it does over the short list further
    // down.
    if (m_conFoto->isChecked() && !tuttiGliIndirizzi) {
        StampaAlbo::avviaElencoFoto(sessione());
    } else {
        const QString file = tuttiGliIndirizzi ? u"Ute_ElencoIndMul.rpt"_s : u"Ute_Elenco.rpt"_s;
        Stampe::stampa(sessione(), StampaAlbo::apri(sessione(), file, titolo(scelti), giorno, scelti.profilo),
                       u"Stampa dell'albo"_s, true, this);
    }
    if (m_conIndice->isChecked() && !tuttiGliIndirizzi) {
        Stampe::stampa(sessione(),
                       StampaAlbo::indice(sessione(), titolo(scelti), giorno, m_ordineIndice->valore().toInt() == 1),
                       u"Indice alfabetico"_s, true, this);
    }
}

void frmStampa3::esporta()
{
    const SceltaStampa scelti = scelta();
    const QString percorso =
        fileDaSalvare(dialogo(), u"Esportazione Excel Dati Stampa Ravi"_s, u"DatiStampaAlbo.xls"_s);
    {
        const Clessidra attesa;
        // The last step is the writing of the file.
        Avanzamento avanzamento(u"Esportazione Excel"_s, Stampe::creaQStampa(sessione(), scelti) + 1, this);
        StampaAlbo::esporta(db(), percorso, [&] { proseguiSe(avanzamento.avanza()); });
    }
    dialogo().mostra(u"Esportazione completata! (%1)"_s.arg(QDir::toNativeSeparators(percorso)));
}
