/*
 * Looks up a party by typed text within one of four kinds and returns the chosen row through
 * m_esito. SetForm() sets the kind and drops the old snapshot, cerca() builds a new one when there
 * is none and fills the grid from it, and conferma() turns the current row into the result and
 * closes. While m_parti is kept, searches run on data read earlier, so the paths that may have
 * changed the archive reset or rebuild it first.
 */
#include "core/setting_names.h"
#include "core/window.h"
#include "protocol/directory/correspondents/party_search.h"
#include "protocol/directory/search_keys.h"
#include "protocol/service/pickers.h"
#include "ui/fields.h"
#include "ui/grid.h"

using namespace Protocollo;

// Picks the party of an entry or of a filter, and hands it back as a CorrispondenteScelto.
class frmProtRicCorrispondente : public Finestra
{
public:
    frmProtRicCorrispondente(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QMenuBar *creaMenu();
    void SetForm(const QString &tipo);
    void cerca(bool comunque = false);
    void rubrica();
    void nuovo();
    void conferma();

    // When set, typing searches at once and Enter confirms; otherwise the grid stays empty until
    // the search button is pressed, which is then the default button.
    const bool m_subito = sessione().impostazioni(Impostazioni::ProtocolloCaricaCorrispondenti) != 0;
    QString m_tipo;
    // Empty until cerca() needs it, so that opening the window without immediate search reads no
    // parties.
    std::optional<RicercaParti> m_parti;
    CampoTesto *m_testo = conNome(u"txtRicerca"_s, new CampoTesto);
    CampoSpunta *m_cessati = conNome(u"chkCessati"_s, new CampoSpunta(u"&Visualizza cessati"_s));
    Griglia *m_griglia = conNome(u"grdRicerca"_s, new Griglia({{u"DenominazioneCalc"_s, u"Denominazione"_s, 46},
                                                               {u"cd_fiscale"_s, u"Codice Fiscale"_s, 21},
                                                               {u"indirizzo"_s, u"Indirizzo"_s, 28},
                                                               {u"citta"_s, u"Città"_s, 22}}));
    QPushButton *m_rubrica = pulsante(u"cmdCorrispondenti"_s, u"C&orrispondenti"_s, [this] { rubrica(); });
};

static const Catalogo::Voce<frmProtRicCorrispondente> voce(u"frmProtRicCorrispondente", Area::Protocollo);

frmProtRicCorrispondente::frmProtRicCorrispondente(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    QPushButton *aggiunge = pulsante(u"cmdNuovo"_s, u"&Nuovo"_s, [this] { nuovo(); });
    aggiunge->setEnabled(sessione.utente.puo(Area::Protocollo, Modificare));
    QPushButton *sceglie = pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); });
    QPushButton *ricerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] {
        // Dropping the snapshot makes the button read the archive again, whereas typing sifts the
        // one already there.
        m_parti.reset();
        cerca(true);
    });
    disponi(this, Colonna{Fila{etichetta(u"C&erca"_s, m_testo), m_testo, ricerca, m_cessati, Spazio{}}, m_griglia,
                          Pulsanti{{m_rubrica, aggiunge}, {sceglie, uscita()}}});
    m_griglia->setMinimumSize(920, 360);
    (m_subito ? sceglie : ricerca)->setDefault(true);
    layout()->setMenuBar(creaMenu());
    scorriDa(m_testo, m_griglia);
    quando(m_testo, &QLineEdit::textChanged, [this] { cerca(); });
    quando(m_griglia, &Griglia::scelta, [this] { conferma(); });
    // The last letter of the operation picks the kind: one ending in L opens on the lists, an
    // empty one on C.
    SetForm(apertura.operazione.isEmpty() ? u"C"_s : apertura.operazione.right(1));
}

QMenuBar *frmProtRicCorrispondente::creaMenu()
{
    auto *barra = new QMenuBar(this);
    QMenu *strumenti = barra->addMenu(u"&Strumenti"_s);
    const auto modo = [&](const QString &tipo, const QString &testo, bool offerto) {
        QAction *nuova = azione(u"mnuRicerca"_s + tipo, testo, [this, tipo] { SetForm(tipo); });
        nuova->setVisible(offerto);
        strumenti->addAction(nuova);
    };
    const Edizione &edizione = sessione().edizione;
    modo(u"C"_s, u"Ricerca &Corrispondenti"_s, true);
    modo(u"L"_s, u"Ricerca &Liste"_s, true);
    modo(u"A"_s, u"Ricerca &Professionisti"_s, !edizione.e({u"PROTOCOLLO"}));
    modo(u"P"_s, u"Ricerca Pra&ticanti"_s, edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"}));
    return barra;
}

void frmProtRicCorrispondente::SetForm(const QString &tipo)
{
    static const QHash<QString, QString> titoli{{u"C"_s, u"Ricerca nei Corrispondenti"_s},
                                                {u"L"_s, u"Ricerca nelle Liste"_s},
                                                {u"A"_s, u"Ricerca nell'Ravi"_s},
                                                {u"P"_s, u"Ricerca nei Praticanti"_s}};
    m_tipo = tipo;
    m_parti.reset();
    setWindowTitle(titoli.value(tipo));
    m_rubrica->setVisible(tipo == u"C");
    m_cessati->setVisible(tipo == u"C");
    m_testo->setFocus();
    cerca();
}

void frmProtRicCorrispondente::cerca(bool comunque)
{
    // Emptied before the early return, so that results of an earlier text don't stay beside a
    // changed one.
    m_griglia->modello()->svuota();
    if (!m_subito && !comunque)
        return;
    if (!m_parti)
        m_parti.emplace(sessione(), m_tipo);
    // The checkbox is hidden for kinds other than C, but its state does no harm there: their rows
    // carry 0 as cessato.
    const Condizione sql = m_parti->con(m_testo->text(), m_cessati->isChecked());
    m_griglia->mostra(db(), sql.testo, sql.valori);
    // After an explicit search the arrows work in the grid at once. While typing, the focus stays
    // in the text, and a single match stays selected for Enter to take.
    if (comunque && m_griglia->righe() > 0)
        m_griglia->setFocus();
    else if (m_griglia->righe() > 1)
        m_griglia->selectionModel()->clear(); // else Enter would take the first
}

void frmProtRicCorrispondente::rubrica()
{
    Catalogo::apri(sessione(), u"frmProtCorrispondenti"_s, {}, this);
    // Rebuilds the snapshot, since parties may have been changed in the window just closed.
    SetForm(m_tipo);
}

void frmProtRicCorrispondente::nuovo()
{
    const Passaggio esito =
        Catalogo::apri(sessione(), u"frmProtCorrispondenti"_s, {.dati = NuovoCorrispondente{}}, this);
    if (!esito.confermato || m_tipo != u"C")
        return SetForm(m_tipo);
    // Goes round cerca(), which could return early or filter by the text still in the field. The
    // fresh snapshot holds the new party, and the condition on id leaves just its row for
    // conferma().
    m_parti.emplace(sessione(), m_tipo);
    const Condizione sql = m_parti->con({}, m_cessati->isChecked()) + eAnche({u"id = ?"_s, {esito.riga}});
    m_griglia->mostra(db(), sql.testo, sql.valori);
    conferma();
}

void frmProtRicCorrispondente::conferma()
{
    const auto riga = m_griglia->corrente();
    // Rows without a current one call for a choice: with 5 found and none selected, the message
    // says 5. An empty grid passes here and ends quietly below.
    esigi(riga || m_griglia->righe() == 0,
          u"I nominativi trovati sono %1: sceglierne uno con le frecce o con il mouse."_s.arg(m_griglia->righe()),
          m_testo, Icona::Informazione);
    if (!riga)
        return;
    m_esito.dati = CorrispondenteScelto{
        {m_tipo, riga->intero(u"id")}, riga->testo(u"DenominazioneCalc"), riga->testo(u"attenzione")};
    m_esito.confermato = true;
    close();
}
