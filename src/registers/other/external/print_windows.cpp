/*
 * Holds two print windows. simpsta manages named layouts, each a set of ticked data groups, and
 * prints the persons that frmlsimp has put into tmp_simp; its Maschera drives loading, defining
 * and deleting through the callbacks given in regole, with m_salvato carrying the layout's name
 * from one reload to the next. elsimp needs no choice beforehand and prints its fixed report of
 * the whole archive.
 */
#include "core/editor.h"
#include "prints/data/report_printing.h"
#include "registers/other/external/external_prints.h"
#include "ui/lists.h"

using namespace StampaEsterni;

// Prints the persons that the opener has chosen for this workstation; the choice ends with the window.
class simpsta : public Finestra
{
public:
    simpsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool puoChiudere() override;
    Maschera::Regole regole();
    Elemento caselle();
    void carica();
    void nuovo();
    void conferma();
    void adatta();
    void stampa();

    QString m_salvato; // the name of the layout in hand
    CampiTabella m_campi;
    CampoTesto *m_nome;
    CampoLista *m_elenco = conNome(u"cmbnome"_s, new CampoLista);
    // Each option's code is the number of its Ordine value, which stampa turns back into the enum.
    // Renumbering Ordine is harmless, but an option has to keep a code that prepara knows.
    CampoOpzioni *m_ordine =
        conNome(u"sort01"_s, new CampoOpzioni({{u"Per numero di matricola"_s, QString::number(PerMatricola)},
                                               {u"Per cognome, nome"_s, QString::number(PerNome)},
                                               {u"Per C.A.P."_s, QString::number(PerCap)}}));
    CampoSpunta *m_anteprima = conNome(u"Video"_s, new CampoSpunta(u"Ante&prima di stampa"_s));
    QPushButton *m_stampa = pulsante(u"ButStampa"_s, u"&Stampa"_s, [this] { stampa(); });
    QLabel *m_avviso = new Scritta(u"Premere Conferma per eliminare il prospetto."_s);
    // Members are built in the order of their declaration, so m_campi, whose address regole passes
    // on, and the boxes already exist when the Maschera is made.
    Maschera m_maschera;
};

static const Catalogo::Voce<simpsta> voce(u"simpsta", Area::Esterni);

simpsta::simpsta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"tb_st_simpatizzante")),
      m_nome(m_campi.crea<CampoTesto>(u"nome_stampa"_s, u"outnome"_s)),
      m_maschera(this, regole())
{
    setWindowTitle(sessione.collegio.nome + u" - creazione stampe personalizzate"_s);
    m_anteprima->setChecked(true);
    const Colonna contenuto{
        Modulo{{u"P&rospetti", m_maschera.inVista(m_elenco)}, {u"&Nome", m_maschera.inInserimento(m_nome)}},
        Fila{Gruppo{u"Selezione campi per la stampa", caselle()},
             Colonna{Gruppo{u"Ordinamento", m_ordine}, m_anteprima, Spazio{}}},
        m_avviso,
        m_maschera.pulsanti({m_stampa}),
    };
    disponi(this, contenuto);
    // m_salvato has to change before the reload, because carica selects and reads the layout by
    // that name.
    quando(m_elenco, &QComboBox::activated, [this] {
        m_salvato = m_elenco->currentText();
        m_maschera.ricarica();
    });
    m_maschera.avvia();
}

// A saved layout is never changed: the one thing to confirm about it is its deletion.
Maschera::Regole simpsta::regole()
{
    return {.area = Area::Libera,
            .campi = {&m_campi},
            .comandi = {.inserisci = {u"ButNuovo"_s, u"&Definisce prospetto"_s},
                        .modifica = {u"ButCancella"_s, u"&Elimina  prospetto"_s},
                        .conferma = {u"Butconferma"_s, u"&Conferma"_s},
                        .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                        .uscita = {u"cmdEsci"_s, u"&Uscita!"_s}},
            .carica = [this] { carica(); },
            .nuovo = [this] { nuovo(); },
            .adatta = [this] { adatta(); },
            .salva = [this] { conferma(); },
            .presente = [this] { return m_elenco->scelto(); }};
}

Elemento simpsta::caselle()
{
    const auto casella = [this](const QString &colonna, const QString &testo, const QString &nome = {}) {
        return m_maschera.inInserimento(m_campi.usa(colonna, new CampoSpunta(testo), nome));
    };
    return Colonna{casella(u"matr"_s, u"Matricola"_s),
                   casella(u"nominativo"_s, u"Nominativo"_s),
                   casella(u"titolo"_s, u"Titolo"_s),
                   casella(u"Ente"_s, u"Ente"_s),
                   casella(u"fiscale"_s, u"Codice fiscale"_s, u"fiscale_iva"_s),
                   casella(u"abitazione"_s, u"Indirizzo residenza"_s, u"ind_residenza"_s),
                   casella(u"studio"_s, u"Indirizzo studio"_s, u"ind_studio"_s)};
}

// Empties this workstation's choice by choosing nobody. The base class is asked first: if it
// refuses, the window stays open and still has its persons to print.
bool simpsta::puoChiudere()
{
    if (!Finestra::puoChiudere())
        return false;
    scegli(sessione(), {});
    return true;
}

// Rereads the names each time, so a layout just saved appears and one just deleted goes. When
// m_salvato names no stored layout, as at the start or after a deletion, the boxes are emptied.
void simpsta::carica()
{
    riempiLista(m_elenco, db(), u"SELECT nome_stampa FROM tb_st_simpatizzante ORDER BY rowid"_s);
    m_elenco->imposta(m_salvato);
    const auto prospetto = prospetti.leggi(db(), m_salvato);
    prospetto ? m_campi.mostra(*prospetto) : m_campi.svuota();
}

// Dropping the name and reloading empties the ticks of the former layout before a name is asked
// for. Cancelling the question counts as an empty name, and neither lets the definition go on.
void simpsta::nuovo()
{
    m_salvato.clear();
    m_maschera.ricarica();
    const QString nome =
        dialogo().chiediTesto(u"Indicare il nome con cui si vuole memorizzare la stampa "_s).value_or(QString());
    proseguiSe(!nome.isEmpty());
    m_nome->imposta(nome);
}

// Confirming means two things: while a layout is being defined it is saved, otherwise the one in
// hand is deleted. After a save m_salvato takes the new name, so that the next carica selects it.
void simpsta::conferma()
{
    if (!m_maschera.inserisce())
        return prospetti.elimina(db(), m_salvato);
    prospetti.salva(db(), m_nome->testo(), m_campi.valori());
    m_salvato = m_nome->testo();
}

// Printing is possible for a chosen layout and also while one is being defined, since stampa takes
// name and ticks from the boxes and not from the table. The hint on deletion shows only in the
// mode that the delete button starts.
void simpsta::adatta()
{
    for (QWidget *controllo : std::initializer_list<QWidget *>{m_stampa, m_ordine, m_anteprima})
        controllo->setEnabled(m_elenco->scelto() || m_maschera.inserisce());
    m_avviso->setVisible(m_maschera.modo() == Modo::Modifica);
}

void simpsta::stampa()
{
    Report report = Stampe::apriElenco(sessione(), u"par_simp.rpt"_s, u"S");
    // Writes the ticks into the chosen rows before printing, as the report reads them there.
    prepara(sessione(), report, m_nome->testo(), m_campi.valori(), Ordine(m_ordine->valore().toInt()));
    Stampe::stampa(sessione(), report, u"Stampa personalizzata esterni "_s + m_nome->testo(), m_anteprima->isChecked(),
                   this);
}

// The printed list of all external persons.
class elsimp : public Finestra
{
public:
    elsimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void stampa();

    CampoSpunta *m_anteprima = conNome(u"chkAnteprima"_s, new CampoSpunta(u"Ante&prima di stampa"_s));
};

// Named differently from voce above, as both are static variables of the same file.
static const Catalogo::Voce<elsimp> voceElenco(u"elsimp", Area::Esterni);

elsimp::elsimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco degli Esterni"_s);
    m_anteprima->setChecked(true);
    QPushButton *stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { this->stampa(); });
    disponi(this, Colonna{u"Tutti gli esterni in archivio, in ordine alfabetico, con i loro recapiti.", m_anteprima,
                          Pulsanti{{}, {stampa, uscita()}}});
}

void elsimp::stampa()
{
    // No filter or order is passed on, so the report's own definition decides them.
    Stampe::stampa(sessione(), Stampe::apriElenco(sessione(), u"elsimp.rpt"_s, u"S"), windowTitle(),
                   m_anteprima->isChecked(), this);
}
