/*
 * Shows the registrations waiting for one register as a list with tick marks, and decides the
 * ticked ones one after the other with the same date and number of deliberation. The mask drives
 * the work through its callbacks: carica() fills the list, iscrivi() decides, and the last
 * callback gives notice of the members collected in m_iscritti. Checks that concern the whole
 * batch come before the first decision; from then on each row is completed before the next one is
 * begun.
 */
#include "core/editor.h"
#include "core/operations.h"
#include "national/link/notices.h"
#include "platform/values/long_work.h"
#include "registers/common/status/distant_day.h"
#include "registers/procedures/application_list.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/procedure_fields.h"
#include "ui/enter_key.h"
#include "ui/grid.h"

// Registers many applicants with one deliberation. Each registration stands by itself: what was done before a failure
// or a stop stays, and the rest stays in the list. The section is for those who had none: who comes back keeps his.
class frmIscrizioniMultiple : public Finestra
{
public:
    frmIscrizioniMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void iscrivi();

    Griglia *m_elenco;
    CampoData *m_delibera = conNome(u"delibera"_s, new CampoData);
    CampoTesto *m_numero = new CampoTesto(20);
    CampoLista *m_sezione;
    QVariantList m_iscritti; // by the last confirmation
    // Must stay below m_delibera: members are built in order of declaration, and the initializer
    // of the mask takes that pointer.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmIscrizioniMultiple> voce(u"frmIscrizioniMultiple", Area::AlboPratiche);

frmIscrizioniMultiple::frmIscrizioniMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(conNome(u"elenco"_s, new Griglia({{u"nr_protocollo"_s, u"Num. prot."_s, 14},
                                                 {u"nome"_s, u"Cognome e Nome"_s, 36},
                                                 {u"tipo"_s, u"Tipo"_s, 40},
                                                 {.chiave = u"Set"_s,
                                                  .titolo = u"Sez."_s,
                                                  .nascosta = !sessione.edizione.conLettera(),
                                                  .centrata = true}}))),
      m_sezione(listaSezioni(sessione)),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .subito = Modo::Modifica,
                     .poi = Maschera::Poi::Ancora,
                     .comandi = {.conferma = {u"conferma"_s, u"&Conferma"_s}, .uscita = {u"esci"_s, u"&Uscita"_s}},
                     .obbligatori = {{m_delibera, u"E' necessario digitare una data delibera !"_s}},
                     .carica = [this] { carica(); },
                     .salva = [this] { iscrivi(); },
                     .salvato = [this] { Delibere::avvisaEseguita(this->sessione(), m_iscritti); },
                 })
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Iscrizioni multiple - "_s
                       + nomeRegistro(sessione, apertura.elencoSpeciale));
    m_delibera->seErrato(u"La data introdotta non e' corretta !"_s);
    m_elenco->modello()->impostaSegnabile(true);
    // Makes both buttons. segnate is captured by value, because the click comes long after this
    // constructor has returned.
    const auto tutte = [this](const QString &nome, const QString &testo, bool segnate) {
        return pulsante(nome, testo, [this, segnate] { m_elenco->modello()->segnaTutte(segnate); });
    };
    const Modulo::Voce data{u"&Data delibera", m_maschera.inModifica(m_delibera)};
    const Modulo::Voce numero{u"&Numero delibera", m_maschera.inModifica(m_numero)};
    // Editions without section letters do not show the box, as they hide the column in the grid.
    // m_sezione exists all the same, and iscrivi() reads it in either case.
    const Elemento delibera = sessione.edizione.conLettera()
                                  ? Elemento(Quadro{{data, numero, {u"Se&zione", m_maschera.inModifica(m_sezione)}}})
                                  : Elemento(Quadro{{data, numero}});
    disponi(this, Colonna{delibera, m_elenco,
                          m_maschera.pulsanti({tutte(u"cmdSeleziona"_s, u"&Seleziona tutto"_s, true),
                                               tutte(u"cmdDeseleziona"_s, u"Deselezi&ona tutto"_s, false)})});
    // The button is looked up by its object name, so this has to follow disponi(), which puts the
    // buttons of the mask into the window.
    TastoInvio::escludi(findChild<QPushButton *>(u"conferma"_s));
    m_maschera.avvia();
}

void frmIscrizioniMultiple::carica()
{
    // The operation is fixed here and not taken from apertura(): whatever opened the window, the
    // list holds what can be decided in a batch.
    const Condizione elenco =
        Domande::elenco({.operazione = Operazioni::DeliberaIscrizioni, .elencoSpeciale = apertura().elencoSpeciale},
                        sessione().edizione);
    m_elenco->mostra(db(), elenco.testo, elenco.valori);
}

void frmIscrizioniMultiple::iscrivi()
{
    // These are row positions in the grid, good only until the list is loaded again. That is why
    // the loop below never reloads.
    const QList<int> segnate = m_elenco->modello()->segnate();
    esigi(!segnate.isEmpty(), u"Nessuna domanda selezionata!"_s, m_elenco);
    confermaLontane(dialogo(), {m_delibera});
    // Starts as a null date, which sorts before every valid one. With applications of 3 and 10
    // March it ends as 10 March, and a single question about the latest one covers the whole
    // batch.
    QDate ultima;
    for (const int riga : segnate)
        ultima = std::max(ultima, m_elenco->modello()->record(riga).data(u"cd_data_pres"));
    confermaDopoLaDomanda(dialogo(), m_delibera, ultima);
    // Emptied after the questions and before the first decision, so that it holds the keys of this
    // confirmation alone.
    m_iscritti.clear();
    try {
        LavoroLungo lavoro(u"Iscrizioni multiple"_s, int(segnate.size()));
        for (int fatte = 0; fatte < segnate.size(); ++fatte) {
            // Asked before a row is begun, so a stop never cuts a registration in half. fatte is
            // also the count of those done: a stop at 3 with 10 ticked reports 3 out of 10, rows 0
            // to 2 of the selection.
            if (!lavoro.prosegue(fatte))
                throw Interrotto(
                    u"Operazione interrotta: iscrizioni eseguite %1 su %2."_s.arg(fatte).arg(segnate.size()));
            const Record elencata = m_elenco->modello()->record(segnate[fatte]);
            const qint64 domanda = Domande::rigaElencata(db(), elencata);
            // The section in the box serves those whose own is empty: with A in the box, a person
            // listed with B is registered in B.
            const QString sua = elencata.testo(u"Set");
            const Delibere::Risultato deciso = Delibere::decidi(
                sessione(), {.domanda = domanda,
                             .data = m_delibera->data(),
                             .numero = m_numero->testo(),
                             .numeri = {.sezione = sua.isEmpty() ? m_sezione->codice().toString() : sua}});
            // Set inside the loop and not at the end: if the third registration fails, the first
            // two are done, and whoever opened the window must learn that something has changed.
            m_esito.confermato = true;
            m_iscritti << deciso.cdMatr;
            // The decision comes first because both following calls need the key or the result it
            // returns.
            AlboUnico::accoda(sessione(), deciso.cdMatr, {.completa = true});
            Delibere::concludi(sessione(), deciso);
        }
    } catch (const Errore &) {
        // Takes the registrations already made out of the list. The exception then goes on
        // unchanged, so that the failure or the stop is not mistaken for a finished batch.
        carica();
        throw;
    }
}
