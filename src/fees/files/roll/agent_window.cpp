/*
 * Three windows that show the tax collector's data without changing them. frmconcessione shows
 * what Esattoria::leggi finds and opens the other two by their names in the catalogue. frmcomuni
 * lists the municipalities tied to the concession of the session's college. listconc runs one of
 * the two checks of agent.h at the press of a button and fits its grid to the rows that come back.
 */
#include "core/window.h"
#include "fees/files/roll/agent.h"
#include "ui/fields.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

using namespace Quote;

namespace {

// Makes, fills and locks a field in one call, so that the layout of frmconcessione can be written
// as a single expression.
CampoTesto *dato(const QString &nome, const QString &testo, int caratteri = 0)
{
    auto *campo = conNome(nome, new CampoTesto(caratteri));
    campo->imposta(testo);
    campo->soloLettura(true);
    return campo;
}

ColonnaGriglia centrata(const QString &chiave, const QString &titolo, bool nascosta = false)
{
    return {.chiave = chiave, .titolo = titolo, .nascosta = nascosta, .centrata = true};
}

// Columns that nothing fills are hidden: they would push the municipalities off the screen.
std::vector<ColonnaGriglia> colonneControllo(bool praticanti)
{
    // Trainees have three municipalities and members two, so the columns are narrower for
    // trainees: 3 * 16 = 48 against 2 * 26 = 52.
    const int comune = praticanti ? 16 : 26;
    // The order is that of the cells in controllaComuniIscritti and controllaComuniPraticanti.
    // Hidden columns still take a cell, so removing one here means removing it from both rows as
    // well.
    std::vector<ColonnaGriglia> colonne{{.chiave = u"cd_matr"_s, .titolo = u"Matricola"_s, .nascosta = true},
                                        {u"tipo"_s, u"Descrizione"_s, praticanti ? 10 : 15},
                                        {u"nominativo"_s, u"Cognome e Nome"_s, praticanti ? 22 : 30},
                                        centrata(u"contribuente"_s, u"Cod. Contribuente"_s, !praticanti),
                                        centrata(u"codiceProvincia"_s, u"Cod. Prov."_s, !praticanti),
                                        centrata(u"codiceEsattoria"_s, u"Cod. Esa."_s, true),
                                        centrata(u"corrispondente"_s, u"Comune corr. in tabella"_s, true),
                                        {u"cartella"_s, u"Invio Cartella Esat."_s, 17},
                                        {u"studio"_s, u"Comune Studio"_s, comune},
                                        centrata(u"provinciaStudio"_s, u"Prov."_s),
                                        {u"residenza"_s, u"Comune Residenza"_s, comune}};
    // The domicile goes in before the last province, which therefore belongs to the domicile for
    // trainees and to the residence for members.
    if (praticanti)
        colonne.push_back({u"domicilio"_s, u"Comune Domicilio"_s, comune});
    colonne.push_back(centrata(u"provincia"_s, u"Prov."_s));
    return colonne;
}

} // namespace

// The tax collector of the college's province, and what it keeps for itself.
class frmconcessione : public Finestra
{
public:
    frmconcessione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QPushButton *verso(const QString &nome, const QString &testo, const QString &finestra)
    {
        // The name is captured by value: the parameter is a reference that may be gone when the
        // button is pressed. It must be one under which a window is registered in the catalogue,
        // such as frmcomuni or listconc.
        return pulsante(nome, testo, finestra, [=, this] { Catalogo::apri(sessione(), finestra, {}, this); });
    }
};

static const Catalogo::Voce<frmconcessione> voceConcessione(u"frmconcessione", Area::Quote);

frmconcessione::frmconcessione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Dati Esattoria"_s);
    // Read once, while the window is being built; a later change in the tables shows when it is
    // opened again. What the tables lack appears as an empty field.
    const Esattoria dati = Esattoria::leggi(sessione);
    const Colonna contenuto{
        Quadro{
            {{u"Ravi di:", dato(u"pnlCitta"_s, sessione.collegio.citta)}},
            {{u"Codice Provincia:", dato(u"pnlCodiceProvincia"_s, dati.codiceProvincia)},
             {u"Codice Esattoria:", dato(u"pnlCodiceEsattoria"_s, dati.codiceEsattoria)}},
            {{u"Cod. Concessione:", dato(u"pnlConcessione"_s, dati.concessione)}},
            {{u"Concessionario:", dato(u"pnlConcessionario"_s, dati.nome)}},
            {{u"Indirizzo:", dato(u"pnlIndirizzo"_s, dati.indirizzo)}, {u"C.A.P.:", dato(u"pnlCap"_s, dati.cap)}},
            {{u"Luogo:", dato(u"pnlLuogo"_s, dati.luogo)}, {u"Provincia:", dato(u"pnlProvincia"_s, dati.provincia)}}},
        Gruppo{u"Compensi trattenuti dall'esattoria per la riscossione di tributi tramite Ruoli",
               Modulo{{u"Aliquota ruoli:", dato(u"pnlAliquota"_s, dati.aliquota)},
                      {u"Imp. minimo ruoli:", dato(u"pnlMinimo"_s, dati.minimo)},
                      {u"Imp. massimo ruoli:", dato(u"pnlMassimo"_s, dati.massimo)}}},
        Spazio{},
        Pulsanti{{verso(u"cmdComuni"_s, u"&Lista Comuni per Concessione"_s, u"frmcomuni"_s),
                  verso(u"cmdControllo"_s, u"&Controllo Comuni Prof. e Prat."_s, u"listconc"_s)},
                 {uscita()}},
    };
    disponi(this, contenuto);
}

// The municipalities that it serves.
class frmcomuni : public Finestra
{
public:
    frmcomuni(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<frmcomuni> voceComuni(u"frmcomuni", Area::Quote);

frmcomuni::frmcomuni(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Lista Comuni per Concessione"_s);
    auto *comuni = conNome(u"grdComuni"_s, new Griglia({centrata(u"cd_concessione"_s, u"Cod. Concessione"_s),
                                                        centrata(u"cd_comune"_s, u"Cod. Comune"_s),
                                                        {u"ds_comune"_s, u"Comune"_s, 36},
                                                        centrata(u"cd_sg_prov"_s, u"Provincia"_s)}));
    // The join leaves out a municipality that tb_conc_com names but tb_comune lacks, so the total
    // does not count it either.
    comuni->mostra(db(),
                   u"SELECT cd_concessione, cd_comune, ds_comune, cd_sg_prov FROM tb_conc_com JOIN tb_comune "
                   "USING (cd_comune) WHERE cd_concessione = ? ORDER BY ds_comune"_s,
                   sessione.collegio.cdConcessione);
    // Made after the grid has been filled, because its text takes the number of rows at that
    // moment.
    QLabel *totale = conNome(u"lblTotale"_s, new Scritta(u"Totale Comuni: %1"_s.arg(comuni->righe())));
    disponi(this, Colonna{comuni, Pulsanti{{totale}, {uscita()}}});
    resize(sizeHint().width(), 520);
}

// Shows whose municipalities the collector would not recognise.
class listconc : public Finestra
{
public:
    listconc(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void controlla(bool praticanti);

    // Begins with the members' columns so that the empty grid has headings; controlla sets the
    // right ones at each run.
    Griglia *m_elenco = conNome(u"grdControllo"_s, new Griglia(colonneControllo(false)));
    QLabel *m_totale = conNome(u"lblTotale"_s, new Scritta);
};

static const Catalogo::Voce<listconc> voceControllo(u"listconc", Area::Quote);

listconc::listconc(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    const Edizione &edizione = sessione.edizione;
    setWindowTitle(u"Controllo Comuni (Codici Comuni ed Indirizzi %1 e Praticanti)"_s.arg(edizione.professionisti));
    // The access key is the first letter of a word that depends on the edition, while the
    // trainees' button has a fixed one, the n.
    QPushButton *iscritti =
        pulsante(u"cmdControllo0"_s, u"Controllo &"_s + edizione.professionistiBreve, [this] { controlla(false); });
    QPushButton *praticanti = pulsante(u"cmdControllo1"_s, u"Controllo Pratica&nti"_s, [this] { controlla(true); });
    disponi(this, Colonna{m_elenco, Pulsanti{{iscritti, praticanti, m_totale}, {uscita()}}});
    resize(1300, 560);
}

// Clears the total and the rows first, so that a failing check does not leave old figures on view
// and the columns change on an empty grid. The columns must be set before the values, and for the
// same kind of person: members' rows have twelve cells, trainees' thirteen.
void listconc::controlla(bool praticanti)
{
    const Clessidra attesa;
    m_totale->clear();
    m_elenco->modello()->svuota();
    m_elenco->impostaColonne(colonneControllo(praticanti));
    mostraValori(*m_elenco, db(), praticanti ? controllaComuniPraticanti(db()) : controllaComuniIscritti(sessione()));
    // Counts the registered persons listed, not the doubtful municipalities: those whose names are
    // all known have a row too.
    m_totale->setText(u"Totale %1: %2"_s.arg(praticanti ? u"Praticanti"_s : sessione().edizione.professionistiBreve)
                          .arg(m_elenco->righe()));
}
