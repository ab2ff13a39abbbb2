/*
 * Lets the user choose a saved layout by name, see its groups as ticked boxes and print the
 * selected trainees with it. The name in m_nome drives the rest: mostra() reads its record into
 * m_prospetto and the boxes, and adatta() opens printing only while there is a record and nothing
 * is being written. A new layout takes its name from nuovo() and its ticks from the boxes, and the
 * rule .salva stores both. The selection must stay filled while the window is open, so it is
 * emptied only on closing.
 */
#include "core/editor.h"
#include "registers/lists/selection.h"
#include "registers/trainees/print/custom_print.h"
#include "ui/lists.h"

using namespace StampaPraticanti;

// Prints the trainees that the opener has put into this workstation's selection, which ends with the window.
class pratsta : public Finestra
{
public:
    pratsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool puoChiudere() override;
    Maschera::Regole regole();
    Elemento caselle();
    void carica();
    void mostra();
    void adatta();
    void nuovo();
    void elimina();

    QString m_nome; // of the layout in hand
    std::optional<Record> m_prospetto;
    CampiTabella m_gruppi;
    CampoLista *m_elenco = conNome(u"cmbNome"_s, new CampoLista);
    CampoOpzioni *m_ordine;
    CampoSpunta *m_anteprima = conNome(u"chkAnteprima"_s, new CampoSpunta(u"Ante&prima di stampa"_s));
    QPushButton *m_stampa;
    Maschera m_maschera;
};

static const Catalogo::Voce<pratsta> voce(u"pratsta", Area::Praticanti);

pratsta::pratsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_gruppi(sessione.schema.tabella(u"tb_st_praticante")),
      m_ordine(conNome(u"optOrdine"_s, new CampoOpzioni({{u"per numero d'iscrizione"_s, QString::number(PerNumero)},
                                                         {u"per cognome e nome"_s, QString::number(PerNome)},
                                                         {u"per C.A.P."_s, QString::number(PerCap)}},
                                                        QString::number(PerNome)))),
      m_stampa(pulsante(u"cmdStampa"_s, u"&Stampa"_s,
                        [this] {
                            // The option's value is the enum's number as text, so it converts
                            // straight back: "1" is PerNome. The record is dereferenced without a
                            // test because adatta() keeps this button disabled while m_prospetto
                            // is empty.
                            stampa(this->sessione(), *m_prospetto, Ordine(m_ordine->valore().toInt()),
                                   m_anteprima->isChecked(), this);
                        })),
      m_maschera(this, regole())
{
    setWindowTitle(u"Stampa personalizzata Praticanti"_s);
    m_anteprima->setChecked(true);
    QPushButton *nuovo = pulsante(u"cmdNuovo"_s, u"&Nuovo  prospetto"_s, [this] { this->nuovo(); });
    nuovo->setEnabled(m_maschera.permesso());
    QPushButton *elimina = pulsante(u"cmdElimina"_s, u"&Elimina prospetto"_s, [this] { this->elimina(); });
    const Colonna contenuto{
        Modulo{{u"P&rospetto", m_maschera.inVista(m_elenco)}},
        Fila{Gruppo{u"Selezione campi per la stampa", caselle()},
             Colonna{Gruppo{u"Ordinamento", m_ordine}, m_anteprima, Spazio{}}},
        m_maschera.pulsanti({m_maschera.inVista(nuovo), m_maschera.comeModifica(elimina), m_stampa}),
    };
    disponi(this, contenuto);
    // Qt emits activated only for the user's own choice, so the calls of imposta() in this class
    // don't come back here. The record is read before the refresh, because presente and adatta()
    // depend on it.
    quando(m_elenco, &QComboBox::activated, [this] {
        m_nome = m_elenco->currentText();
        mostra();
        m_maschera.aggiorna();
    });
    m_maschera.avvia();
}

// A saved layout is not changed in place.
Maschera::Regole pratsta::regole()
{
    return {.area = Area::Praticanti,
            .campi = {&m_gruppi},
            .comandi = {.inserisci = {}, .modifica = {}, .uscita = {u"cmdEsci"_s, u"&Uscita!"_s}},
            .carica = [this] { carica(); },
            .nuovo =
                [this] {
                    // The name is not in the table until the save, so the list filled by carica()
                    // lacks it and it has to be added before it can be shown as current.
                    m_elenco->aggiungi(m_nome, m_nome);
                    m_elenco->imposta(m_nome);
                },
            .adatta = [this] { adatta(); },
            .salva = [this] { prospetti.salva(db(), m_nome, m_gruppi.valori()); },
            .presente = [this] { return m_prospetto.has_value(); }};
}

Elemento pratsta::caselle()
{
    auto *griglia = new QGridLayout;
    for (int posto = 0; const auto &[colonna, testo] : gruppi()) {
        // Fills columns of five from top to bottom: the eighth group has posto 7 and goes to row
        // 2, column 1, as chkCampo7.
        griglia->addWidget(m_gruppi.usa(colonna, new CampoSpunta(testo), u"chkCampo%1"_s.arg(posto)), posto % 5,
                           posto / 5);
        ++posto;
    }
    return griglia;
}

bool pratsta::puoChiudere()
{
    if (!Finestra::puoChiudere())
        return false;
    // Comes after the base class has agreed, so that a refused closing leaves the trainees
    // selected for further prints.
    Selezione::scriviPraticanti(sessione(), {});
    return true;
}

void pratsta::carica()
{
    riempiLista(m_elenco, db(), u"SELECT nome_stampa FROM tb_st_praticante ORDER BY rowid"_s);
    m_elenco->imposta(m_nome);
    mostra();
}

void pratsta::mostra()
{
    // A name without a row, as after elimina(), gives no record; the boxes are then cleared and
    // printing is closed.
    m_prospetto = prospetti.leggi(db(), m_nome);
    m_prospetto ? m_gruppi.mostra(*m_prospetto) : m_gruppi.svuota();
}

void pratsta::adatta()
{
    // During an insertion m_prospetto still holds the layout read before, not the ticks being
    // made, so printing then would use the wrong groups.
    const bool stampabile = m_prospetto && !m_maschera.scrive();
    m_stampa->setEnabled(stampabile);
    m_ordine->setEnabled(stampabile);
    m_anteprima->setEnabled(stampabile || m_maschera.scrive());
}

void pratsta::nuovo()
{
    // A cancelled dialog counts as an empty name. The text is cut to the column's width before the
    // search below, so two long names that differ only beyond that width are recognised as the
    // same layout.
    const QString nome = dialogo()
                             .chiediTesto(u"Indicare il nome con cui si vuole memorizzare la stampa "_s)
                             .value_or(QString())
                             .trimmed()
                             .left(sessione().schema.colonna(u"tb_st_praticante", u"nome_stampa")->dimensione);
    if (nome.isEmpty())
        return;
    esigi(!prospetti.leggi(db(), nome), u"Il prospetto %1 esiste già!"_s.arg(nome), {}, Icona::Avviso,
          u"Nuovo prospetto"_s);
    // Must precede inserisci(), since the rules .nuovo and .salva take the name from here.
    m_nome = nome;
    m_maschera.inserisci();
}

void pratsta::elimina()
{
    if (!dialogo().confermaConNo(u"Confermi la cancellazione del prospetto %1?"_s.arg(m_nome),
                                 u"Cancellazione prospetto"_s))
        return;
    prospetti.elimina(db(), m_nome);
    m_maschera.ricarica();
}
