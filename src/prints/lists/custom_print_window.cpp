/*
 * Lets the user pick a saved print, shows its ticks and runs it, or stores a new one under a name.
 * The name in m_scelta ties the parts together: the list sets it, loading reads the row by it,
 * saving replaces it, and printing and deleting use it. The callbacks in regole connect these
 * steps to m_maschera. The list's signal must be blocked whenever the code itself changes the
 * list, or loading would start again from within.
 */
#include "core/editor.h"
#include "prints/data/report_printing.h"
#include "prints/lists/custom_print.h"
#include "registers/lists/selection.h"
#include "ui/lists.h"

// Composes, keeps and runs the prints of the members that the opener has chosen.
class ragsta : public Finestra
{
public:
    ragsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    Elemento spunte();
    void carica();
    void CaricaStampaPersonalizzata();
    void nuova();
    void stampa();
    bool puoChiudere() override;

    // Empty when no print is shown; then there is nothing to print or delete.
    QString m_scelta; // the name of the print that is shown
    // Must stay above m_nome, because members are initialised in the order of their declaration
    // and m_nome is created through this one.
    CampiTabella m_campi{sessione().schema.tabella(u"tb_st_ragioniere"_s)};
    CampoLista *m_nomi = conNome(u"cmbnome"_s, new CampoLista);
    CampoTesto *m_nome = m_campi.crea<CampoTesto>(u"nome_stampa"_s, u"outnome"_s);
    // The codes are the values of StampaPersonalizzata::Ordine, to which stampa casts them: 2 is
    // PerDataIscrizione. Change both together.
    CampoOpzioni *m_ordine = conNome(u"sort01"_s, new CampoOpzioni({{u"Per numero di iscrizione"_s, u"0"_s},
                                                                    {u"Per cognome, nome"_s, u"1"_s},
                                                                    {u"Per data iscrizione"_s, u"2"_s},
                                                                    {u"Per data di nascita"_s, u"3"_s}},
                                                                   u"1"_s, Qt::Horizontal));
    CampoSpunta *m_anteprima = conNome(u"Video"_s, new CampoSpunta(u"Anteprima di stampa"_s));
    QPushButton *m_stampa = pulsante(u"ButStampa"_s, u"&Stampa"_s, [this] { stampa(); });
    Maschera m_maschera{this, regole()};
};

static const Catalogo::Voce<ragsta> voce(u"ragsta", Area::Albo);

ragsta::ragsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(sessione.collegio.nome + u" - Creazione stampe personalizzate"_s);
    disponi(this, Colonna{Modulo{{u"&Prospetti salvati", m_maschera.inVista(m_nomi)}, {u"Nome", m_nome}},
                          Gruppo{u"Selezione campi per la stampa", spunte()}, Gruppo{u"Ordinamento", m_ordine},
                          m_anteprima, m_maschera.pulsanti({m_stampa})});
    m_anteprima->setChecked(true);
    // Qt sends this signal for changes made by the code as well as by the user.
    quando(m_nomi, &QComboBox::currentTextChanged, [this](const QString &nome) {
        m_scelta = nome;
        CaricaStampaPersonalizzata();
        m_maschera.aggiorna();
    });
    m_maschera.avvia();
}

Maschera::Regole ragsta::regole()
{
    return {.area = Area::Albo,
            .campi = {&m_campi},
            .comandi = {.inserisci = {u"ButNuovo"_s, u"&Nuovo prospetto"_s},
                        .modifica = {},
                        .elimina = {u"Butcancella"_s, u"&Elimina  prospetto"_s},
                        .conferma = {u"Butconferma"_s, u"&Conferma"_s},
                        .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                        .uscita = {u"esc"_s, u"&Uscita!"_s}},
            .obbligatori = {{u"nome_stampa"_s}},
            .carica = [this] { carica(); },
            .nuovo = [this] { nuova(); },
            .adatta =
                [this] {
                    // Printing takes its title from m_scelta and its ticks from the fields. While
                    // a new print is being entered these two do not belong together, so the button
                    // stays off.
                    m_stampa->setEnabled(!m_scelta.isEmpty() && !m_maschera.scrive());
                    m_ordine->setEnabled(m_stampa->isEnabled());
                },
            .salva =
                [this] {
                    StampaPersonalizzata::prospetti.salva(db(), m_nome->testo(), m_campi.valori());
                    // The new name becomes the current one, so that a later loading looks for the
                    // row just saved.
                    m_scelta = m_nome->testo();
                },
            .presente = [this] { return !m_scelta.isEmpty(); },
            .domandaElimina = u"Vuoi eliminare il prospetto di stampa?"_s,
            .elimina = [this] { StampaPersonalizzata::prospetti.elimina(db(), m_scelta); }};
}

// In three columns, read downwards.
Elemento ragsta::spunte()
{
    // The count before adding is the position, with eight rows to a column: the ninth group,
    // "ind_residenza", has position 8 and goes to row 0 of column 1. More than 24 groups would
    // open a fourth column.
    auto *griglia = new QGridLayout;
    for (const auto &gruppo : StampaPersonalizzata::gruppi(sessione())) {
        const int posto = griglia->count();
        griglia->addWidget(m_campi.usa(gruppo.colonna, new CampoSpunta(gruppo.etichetta), gruppo.colonna), posto % 8,
                           posto / 8);
    }
    return griglia;
}

void ragsta::carica()
{
    // Refilling the list changes its current text, and the handler would then overwrite m_scelta
    // before the wanted print is loaded.
    const QSignalBlocker muta(m_nomi);
    riempiLista(m_nomi, db(), u"SELECT nome_stampa FROM tb_st_ragioniere ORDER BY 1"_s);
    CaricaStampaPersonalizzata();
}

// Another workstation may have deleted it meanwhile.
void ragsta::CaricaStampaPersonalizzata()
{
    const std::optional<Record> salvata = StampaPersonalizzata::prospetti.leggi(db(), m_scelta);
    salvata ? m_campi.mostra(*salvata) : m_campi.svuota();
    // Taken back from the name field, so that a print no longer found does not stay behind as the
    // current one.
    m_scelta = m_nome->text();
    const QSignalBlocker muta(m_nomi);
    // findText gives -1 for a name that is not in the list, and index -1 leaves nothing chosen.
    m_nomi->setCurrentIndex(m_nomi->findText(m_scelta));
}

void ragsta::nuova()
{
    // A cancelled question counts as an empty name. Neither that nor a name of blanks alone goes
    // on to the name field.
    const QString nome =
        dialogo().chiediTesto(u"Indicare il nome con cui si vuole memorizzare la stampa "_s).value_or(QString());
    proseguiSe(!nome.trimmed().isEmpty());
    m_nome->setText(nome.trimmed());
}

void ragsta::stampa()
{
    const auto ordine = StampaPersonalizzata::Ordine(m_ordine->valore().toInt());
    Stampe::stampa(sessione(), StampaPersonalizzata::prepara(sessione(), m_scelta, m_campi.valori(), ordine), m_scelta,
                   m_anteprima->isChecked(), this);
}

bool ragsta::puoChiudere()
{
    // The base is asked first: if it keeps the window open, the chosen members must remain, since
    // printing still needs them. They are cleared only once the closing is agreed.
    if (!Finestra::puoChiudere())
        return false;
    Selezione::scrivi(sessione(), {});
    return true;
}
