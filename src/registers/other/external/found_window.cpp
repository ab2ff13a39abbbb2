/*
 * Lists the persons found by the Esterni::Ricerca that the opener passes in, and lets the user
 * pick one, print them, export them or book labels. The constructor runs the query and refuses to
 * open on an empty result; afterwards scegli returns one key through m_esito, while stampa and
 * esporta work on the keys of the whole list.
 */
#include "registers/lists/list_window.h"
#include "registers/other/export_file.h"
#include "registers/other/external/external_persons.h"
#include "registers/other/external/external_prints.h"

// The external persons that an Esterni::Ricerca finds.
class frmlsimp : public FinestraElenco
{
public:
    frmlsimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QVariantList chiavi() const { return m_elenco->modello()->valori(u"cd_matr"_s); }
    void scegli();
    void stampa();
    void esporta();

    QString m_file = u"Esterni.xls"_s;
};

static const Catalogo::Voce<frmlsimp> voce(u"frmlsimp", Area::Esterni);

frmlsimp::frmlsimp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraElenco(sessione, apertura, padre, u"S"_s)
{
    setWindowTitle(u"Elenco Esterni"_s);
    m_elenco->setObjectName(u"GrdSimp"_s);
    m_elenco->setSelectionMode(QAbstractItemView::ContiguousSelection);
    m_elenco->impostaColonne({{u"cd_matr"_s, u"Matricola"_s, 0, Formato::Numero},
                              {u"nominativo"_s, u"Cognome e nome"_s, 38},
                              {u"ds_ente"_s, u"Ente"_s, 40}});
    QPushButton *scelti =
        pulsanteEtichette(u"ButEtic"_s, u"Nominativi se&lezionati"_s, [this] { return m_elenco->selezionate(); });
    const Colonna contenuto{
        Gruppo{u"Elenco degli Esterni", m_elenco},
        Gruppo{u"Prenotazione etichette",
               Fila{pulsanteEtichette(u"ButEticTot"_s, u"&Tutti i nominativi"_s, [this] { return tutteLeRighe(); }),
                    scelti, Spazio{}}},
        Pulsanti{{pulsante(u"ButStampa"_s, u"&Stampa personalizzata"_s, [this] { stampa(); }),
                  pulsante(u"butEsporta"_s, u"&Esportazione Excel"_s, [this] { esporta(); })},
                 {pulsante(u"cmdSeleziona"_s, u"Sele&ziona"_s, [this] { scegli(); }),
                  uscita(u"ButAnnulla"_s, u"&Annulla"_s)}},
    };
    disponi(this, contenuto);
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });
    // possibile keeps the state in which the button was created. A button that starts disabled
    // therefore stays so, and one that starts enabled follows the selection.
    quando(m_elenco->selectionModel(), &QItemSelectionModel::selectionChanged,
           [this, scelti, possibile = scelti->isEnabled()] {
               scelti->setEnabled(possibile && m_elenco->selectionModel()->hasSelection());
           });

    // An opener that passes no search gets an empty Ricerca, with no example and not limited to
    // professionals.
    const Condizione sql = apertura.dati.comeOVuoto<Esterni::Ricerca>().istruzione();
    m_elenco->mostra(db(), sql.testo, sql.valori);
    // Checked after the grid is filled, since the number of rows is the answer. The refusal leaves
    // the constructor, and frmSimp::trova recognises it by the missing data.
    esigi(m_elenco->righe() > 0, u" Nessun elemento trovato "_s, {}, Icona::Avviso, sessione.edizione.titoloEnte);
}

// Needs a current row, as corrente() is used untested. confermato is set along with the key before
// closing.
void frmlsimp::scegli()
{
    m_esito.classe = u"S"_s;
    m_esito.cdMatr = m_elenco->corrente()->intero(u"cd_matr");
    m_esito.confermato = true;
    close();
}

void frmlsimp::stampa()
{
    // Every person listed is chosen, not just the selected rows. This must precede the opening of
    // simpsta, which prints what it finds in tmp_simp.
    StampaEsterni::scegli(sessione(), chiavi());
    Catalogo::apri(sessione(), u"simpsta"_s, passaggio(), this);
}

void frmlsimp::esporta()
{
    AltriRegistri::esportaElenco(dialogo(), m_file,
                                 [this](const QString &percorso) { Esterni::esporta(db(), chiavi(), percorso); });
}
