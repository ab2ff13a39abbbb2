/*
 * Lets the user produce the INI-PEC file, repeat the one of an earlier day or, when there is no
 * news, send a pro-forma with one member. esporta() stores the office's code, asks for
 * confirmation and a path, and calls scrivi() once for the ordinary file and, if that finds
 * nobody, once more for the pro-forma. scrivi() computes the file, stops on errors and otherwise
 * saves it and shows the instructions for sending it.
 */
#include "core/editor.h"
#include "core/setting_names.h"
#include "national/communications/export_files.h"
#include "national/communications/ini_pec.h"
#include "ui/save_choice.h"

#include <QListWidget>

// The file that keeps the national index of certified addresses up to date.
class frmParametri5 : public Finestra
{
public:
    frmParametri5(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    // An invalid day unless exactly one row is selected.
    QDate scelto() const;
    void esporta();
    bool scrivi(const IniPec::Opzioni &opzioni, const QString &percorso);

    CampoTesto *m_codice = conNome(u"txtCodIPA"_s, new CampoTesto(30));
    QListWidget *m_invii = conNome(u"lstInvii"_s, new QListWidget);
    CampoSpunta *m_rielabora = conNome(u"chkRielabora"_s, new CampoSpunta(u"Rielabora l'invio selezionato"_s));
    CampoSpunta *m_senzaErrate = conNome(u"chkNoPecErrate"_s, new CampoSpunta(u"Escludi Pec errate"_s));
    QPlainTextEdit *m_istruzioni = conNome(u"txtInvioINI_PEC"_s, new QPlainTextEdit);
    // Declared after the fields, so they already exist when the constructor builds it.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmParametri5> voce(u"frmParametri5", Area::Export);

frmParametri5::frmParametri5(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this, {.area = Area::Export,
                        .subito = Modo::Inserimento,
                        .poi = Maschera::Poi::Ancora,
                        .comandi = {.conferma = {u"cmdINI_PEC"_s, u"&Esporta"_s}},
                        .carica = [this] { carica(); },
                        .salva = [this] { esporta(); }})
{
    setWindowTitle(u"Esportazione INI-PEC"_s);
    auto *filtro = conNome(u"lblFiltro"_s, new Scritta(u"Includi solo PEC attivate"_s));
    m_istruzioni->setReadOnly(true);
    m_istruzioni->setPlainText(IniPec::istruzioni(sessione));
    m_istruzioni->setMinimumHeight(16 * fontMetrics().lineSpacing());
    disponi(this, Colonna{Modulo{{u"Codice &IPA dell'Ente", m_codice}, {u"&Cronologia esportazioni", m_invii}},
                          m_rielabora, m_senzaErrate, filtro, m_istruzioni, m_maschera.pulsanti()});
    filtro->setVisible(sessione.impostazioni(Impostazioni::PecQza04));
    m_istruzioni->hide();
    // The tick to repeat a file makes no sense without a day, so it goes when the selection does.
    quando(m_invii, &QListWidget::itemSelectionChanged, [this] {
        if (!scelto().isValid())
            m_rielabora->setChecked(false);
    });
    // The instructions are hidden by now, so their sixteen lines do not count in the height.
    resize(780, sizeHint().height());
    m_maschera.avvia();
}

void frmParametri5::carica()
{
    m_codice->setText(IniPec::codiceIpa(db()));
    m_invii->clear();
    // The date itself is stored with the row, so scelto() need not parse the text shown. The list
    // owns the new item.
    for (const QDate giorno : IniPec::invii(db()))
        (new QListWidgetItem(giorno.toString(u"dd-MM-yyyy"), m_invii))->setData(Qt::UserRole, giorno);
}

QDate frmParametri5::scelto() const
{
    const QList<QListWidgetItem *> scelti = m_invii->selectedItems();
    return scelti.size() == 1 ? scelti[0]->data(Qt::UserRole).toDate() : QDate();
}

void frmParametri5::esporta()
{
    m_istruzioni->hide();
    // Comes before the question, so a corrected code is kept even if the export is then declined.
    IniPec::impostaCodiceIpa(db(), m_codice->testo());
    proseguiSe(dialogo().conferma(u"La procedura prevede l'esportazione di tutti i nominativi con Pec. Continuo?"_s));
    const QString percorso =
        fileDaSalvare(dialogo(), windowTitle(),
                      u"aggiornamenti_pec_%1_%2.csv"_s.arg(m_codice->testo(), dialogo().oggi().toString(u"yyyyMMdd")),
                      Comunicazioni::fileCsv);
    const bool senzaErrate = m_senzaErrate->isChecked();
    // An invalid day means the ordinary file, so a day counts only together with the tick.
    if (scrivi({m_rielabora->isChecked() ? scelto() : QDate(), senzaErrate}, percorso))
        return;
    proseguiSe(
        dialogo().conferma(u"Non esistono anagrafiche da comunicare! Vuoi inviare una comunicazione pro-forma?\n"
                           "N.B. La comunicazione pro-forma crea un file di aggiornamento con un solo nominativo."_s));
    // The pro-forma has no day to repeat, even if the first attempt had one, but keeps the choice
    // about wrong addresses.
    esigi(scrivi({.senzaErrate = senzaErrate, .proForma = true}, percorso),
          u"Non esistono anagrafiche da comunicare!"_s, {}, Icona::Avviso);
}

// False when there is nobody to tell of.
bool frmParametri5::scrivi(const IniPec::Opzioni &opzioni, const QString &percorso)
{
    // Holds the lock until this method returns, messages included. The first attempt has thus
    // released it before the user is asked about a pro-forma and the second takes it anew.
    const IniPec::Invio invio(sessione(), opzioni);
    // Shows every error before stopping, so that they can be corrected together; nothing has been
    // written yet.
    for (const QString &errore : invio.errori())
        dialogo().mostra(errore, Icona::Avviso);
    esigi(invio.errori().isEmpty(), u"Elaborazione interrotta!"_s);
    if (invio.righe() == 0)
        return false;
    invio.salva(percorso);
    m_istruzioni->show();
    dialogo().mostra(u"Esportazione terminata correttamente (%1 anagrafiche)!"_s.arg(invio.righe()));
    return true;
}
