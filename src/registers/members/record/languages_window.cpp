#include "core/window.h"
#include "registers/members/record/languages.h"
#include "ui/fields.h"
#include "ui/grid.h"
#include "ui/lists.h"

// The foreign languages of the member that the record window shows. Opened with his key and a caption.
class lingue : public Finestra
{
public:
    lingue(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica() { m_elenco->mostra(db(), Lingue::elenco, apertura().cdMatr); }
    void prepara();
    void conferma();
    void cancella();

    Griglia *m_elenco;
    CampoLista *m_lingua;
    CampoLista *m_grado;
    QPushButton *m_inserisci;
    QPushButton *m_conferma;
    QPushButton *m_cancella;
};

static const Catalogo::Voce<lingue> voce(u"lingue", Area::Albo);

lingue::lingue(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(new Griglia({{u"progressivo"_s, u"Pr."_s, 5, Formato::Numero},
                            {u"lingua"_s, u"Lingue conosciute"_s, 32},
                            {u"grado_conoscenza"_s, u"Grado di conoscenza"_s, 24}})),
      m_lingua(new CampoLista),
      m_grado(new CampoLista),
      m_inserisci(pulsante(u"cmdinserisci"_s, u"&Inserisci"_s, [this] { prepara(); })),
      m_conferma(pulsante(u"cmdconferma"_s, u"&Conferma"_s, [this] { conferma(); })),
      m_cancella(pulsante(u"cmdcancella"_s, u"Ca&ncella"_s, [this] { cancella(); }))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Lingue Conosciute"_s);
    m_lingua->setObjectName(u"linguest"_s);
    m_grado->setObjectName(u"grado"_s);
    const Colonna contenuto{
        m_elenco,
        Modulo{{u"&Lingua Straniera", m_lingua}, {u"&Grado di Conoscenza", m_grado}},
        Fila{m_inserisci, m_conferma, m_cancella, Spazio{}, pulsante(u"cmdesci"_s, u"&Uscita"_s, [this] { close(); })},
    };
    disponi(this, contenuto);

    const bool modifica = sessione.utente.puo(Area::Albo, Modificare);
    m_inserisci->setEnabled(modifica);
    m_cancella->setEnabled(modifica);
    m_lingua->setEnabled(false);
    m_grado->setEnabled(false);
    m_conferma->setEnabled(false);

    riempiLista(m_lingua, db(), u"SELECT lingua, cd_lingua FROM tb_lingue WHERE cd_lingua <> 0"_s);
    riempiLista(m_grado, db(),
                u"SELECT grado_conoscenza, codice_grado FROM tb_conoscenza_lingue WHERE codice_grado <> 0"_s);
    carica();
}

void lingue::prepara()
{
    m_lingua->setEnabled(true);
    m_grado->setEnabled(true);
    m_conferma->setEnabled(true);
    m_lingua->setFocus();
}

void lingue::conferma()
{
    if (!m_lingua->scelto()) {
        dialogo().mostra(u"Non è stata inserita la lingua!"_s, Icona::Errore);
        return m_lingua->setFocus();
    }
    if (!m_grado->scelto()) {
        dialogo().mostra(u"Il grado di conoscenza è obbligatorio!"_s, Icona::Errore);
        return m_grado->setFocus();
    }
    Lingue::aggiungi(db(), apertura().cdMatr, m_lingua->codice().toInt(), m_grado->codice().toInt());
    carica();
    dialogo().mostra(u"Operazione correttamente eseguita!"_s, Icona::Informazione, sessione().edizione.titoloEnte);
    m_conferma->setEnabled(false);
    m_lingua->svuota();
    m_grado->svuota();
}

void lingue::cancella()
{
    const auto riga = m_elenco->corrente();
    if (!riga || !dialogo().conferma(u"Vuoi cancellare la riga selezionata?"_s))
        return;
    Lingue::elimina(db(), apertura().cdMatr, riga->intero(u"progressivo"));
    carica();
    dialogo().mostra(u"Operazione correttamente eseguita!"_s, Icona::Avviso, sessione().edizione.titoloEnte);
}
