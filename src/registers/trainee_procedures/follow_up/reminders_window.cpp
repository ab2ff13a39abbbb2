/*
 * Lets the user search for late attestations, select trainees and produce their reminders as one
 * document. Opening the window aligns the stored dates and marks, but the list stays empty until a
 * search. cerca() fills the grid from the chosen criteria, and the grid's model reset then decides
 * which buttons are usable. sollecita() takes the selected rows through building, showing and
 * recording the letters, and finally marks them in the grid.
 */
#include "letters/engine/college_fields.h"
#include "letters/engine/show_document.h"
#include "letters/engine/signer_options.h"
#include "registers/trainee_procedures/follow_up/reminders.h"
#include "registers/trainee_procedures/window_parts.h"
#include "ui/grid.h"
#include "ui/progress.h"

using namespace PratichePrat;

// The trainees whose attestation is late, and their letters.
class frm16 : public Finestra
{
public:
    frm16(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void cerca();
    void sollecita();

    // The codes count like Termine and Firma.
    CampoOpzioni *m_termine =
        conNome(u"tipologia"_s, new CampoOpzioni({{u"Termini di presentazione attestato in scadenza"_s, u"0"_s},
                                                  {u"Termini di presentazione attestato scaduti"_s, u"1"_s},
                                                  {u"Tutti"_s, u"2"_s}},
                                                 u"2"_s));
    // The search reads this code as a boolean: "1" leaves out those already reminded.
    CampoOpzioni *m_solleciti =
        conNome(u"tipo"_s, new CampoOpzioni({{u"Tutti"_s, u"0"_s}, {u"Sollecito non inviato"_s, u"1"_s}}, u"0"_s));
    OpzioniFirma *m_firma = conNome(u"firma"_s, new OpzioniFirma(Qt::Horizontal, {}));
    CampoSpunta *m_intestata = conNome(u"intesta"_s, new CampoSpunta(u"&Intestazione"_s));
    Griglia *m_elenco = conNome(u"Grid1"_s, new Griglia);
    QPushButton *m_tutti = pulsante(u"cmdSeleziona"_s, u"Seleziona &tutto"_s, [this] { m_elenco->selectAll(); });
    QPushButton *m_lettera = pulsante(u"stutti"_s, u"&Lettera di sollecito"_s, [this] { sollecita(); });
};

// Ties the name frm16 to this class and to the area whose Modificare right also governs the
// letters.
static const Catalogo::Voce<frm16> voce(u"frm16", Area::PraticantiScadenze);

frm16::frm16(const Sessione &sessione, const Passaggio &apertura, QWidget *padre) : Finestra(sessione, apertura, padre)
{
    setWindowTitle(sessione.collegio.nome + u" - Relazioni praticanti"_s);
    // Makes a centred column that shows the query's 1 or 0 as one of two words.
    const auto siNo = [](const QString &chiave, const QString &titolo, const QString &si, const QString &no) {
        return ColonnaGriglia{
            .chiave = chiave, .titolo = titolo, .centrata = true, .valori = {{u"1"_s, si}, {u"0"_s, no}}};
    };
    m_elenco->impostaColonne({{u"cd_matr"_s, u"N. Iscr."_s, 8, Formato::Numero},
                              {u"nome"_s, u"Cognome e Nome"_s, 40},
                              siNo(u"scaduto"_s, u"Term. pres. attestato"_s, u"Scaduti"_s, u"In scadenza"_s),
                              {u"dt_scadenza_relazione"_s, u"Data scadenza"_s, 15, Formato::Data},
                              siNo(u"flag_sollecito"_s, u"Sollecito"_s, u"Si"_s, u"No"_s),
                              {u"dt_sollecito"_s, u"In data"_s, 12, Formato::Data}});
    QPushButton *ricerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); });
    QPushButton *statistica =
        pulsante(u"cmdStatEsamiAbilit"_s, u"Statistica &esami di abilitazione"_s, u"frmStatEsamiAbilit"_s,
                 [this, &sessione] { Catalogo::apri(sessione, u"frmStatEsamiAbilit"_s, {}, this); });
    disponi(this, Colonna{Gruppo{u"Criteri di ricerca", Fila{Gruppo{u"Opzioni", m_termine},
                                                             Gruppo{u"Sollecito", m_solleciti}, Spazio{}, ricerca}},
                          m_elenco,
                          Gruppo{u"Invio lettere di sollecito", Fila{etichetta(u"Firma"_s, m_firma), m_firma, Spazio{},
                                                                     m_intestata, m_tutti, m_lettera}},
                          Pulsanti{{statistica, valoreFisso(u"citta"_s, sessione.collegio.citta),
                                    valoreFisso(u"dataora"_s, testoData(dialogo().oggi()))},
                                   {uscita(u"esci"_s, u"&Uscita!"_s)}}});
    voceMenu(*this, barraMenu(*this)->addMenu(u"&Stampa"_s), u"elsoll"_s, u"&Praticanti a cui inviare il sollecito"_s,
             u"frmstampa"_s, [this, &sessione] {
                 Catalogo::apri(sessione, u"frmstampa"_s,
                                {.operazione = u"ES"_s, .titolo = u"Elenco praticanti da sollecitare"_s}, this);
             });
    ricerca->setDefault(true);
    // Several rows must be selectable at once, for "Seleziona tutto" and for letters to a chosen
    // group.
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
    m_tutti->setEnabled(false);
    m_lettera->setEnabled(false);
    // Runs whenever the model is reset, so the buttons follow what the grid holds. Selecting needs
    // only some rows; the letter also needs the right to modify, because sending it writes events.
    quando(m_elenco->modello(), &QAbstractItemModel::modelReset, [this, &sessione] {
        m_tutti->setEnabled(m_elenco->righe() > 0);
        m_lettera->setEnabled(m_elenco->righe() > 0 && sessione.utente.puo(Area::PraticantiScadenze, Modificare));
    });
    // A changed criterion empties the list, so that letters cannot go to rows found under the
    // previous choice.
    for (CampoOpzioni *criterio : {m_termine, m_solleciti})
        quando(criterio, &CampoOpzioni::cambiata, [this] { m_elenco->modello()->svuota(); });
    tenta([&] { SollecitiPrat::allinea(sessione); }); // with the register busy the stored dates will do
}

void frm16::cerca()
{
    // The cast relies on the option codes "0", "1" and "2" matching InScadenza, Scaduti and Tutti.
    // Reordering either side would silently change the search.
    const Condizione elenco = SollecitiPrat::CercaScadenze(
        dialogo().oggi(), SollecitiPrat::Termine(m_termine->valore().toInt()), m_solleciti->valore().toBool());
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
    // Checked after the grid is filled, so an unsuccessful search also replaces the earlier rows.
    // The steps below need a first row to go to.
    esigi(m_elenco->righe() > 0, u"Nessun praticante soddisfa il criterio di ricerca !"_s, {}, Icona::Informazione);
    m_elenco->vaiA(0);
    m_elenco->setFocus();
}

void frm16::sollecita()
{
    // The row numbers are kept because the same rows are marked in the grid at the end.
    const QList<int> righe = m_elenco->selezionate();
    std::vector<Record> scelti;
    QVariantList chiavi;
    for (const int riga : righe) {
        scelti.push_back(m_elenco->modello()->record(riga));
        chiavi << scelti.back().valore(u"cd_matr");
    }
    // With nothing selected the work stops here; lettere() cannot return a document for an empty
    // list.
    proseguiSe(!scelti.empty());
    const Clessidra attesa;
    const DocumentoWord lettere =
        SollecitiPrat::lettere(sessione(), scelti, m_intestata->isChecked(), m_firma->firma());
    CampiEnte::avvisaSeVacante(sessione(), lettere, m_firma->firma());
    mostraDocumento(sessione(), lettere, u"Sollecito"_s);
    // Recording comes last: if building or showing the letters throws, no trainee is marked as
    // reminded.
    SollecitiPrat::registra(sessione(), chiavi);
    // Repeats in the grid what registra() stored, without a new search. A trainee just reminded
    // therefore stays visible even when the list was limited to those not yet reminded.
    for (const int riga : righe) {
        m_elenco->modello()->imposta(riga, u"flag_sollecito"_s, 1);
        m_elenco->modello()->imposta(riga, u"dt_sollecito"_s, dialogo().oggi().toString(Qt::ISODate));
    }
}
