#include "core/window.h"
#include "ui/fields.h"
#include "ui/grid.h"

// Which bodies are told about the applications of each kind.
class frmEntiDest : public Finestra
{
public:
    frmEntiDest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void conferma();

    CampoLista *m_tipo = new CampoLista;
    Griglia *m_enti;
};

static const Catalogo::Voce<frmEntiDest> voce(u"frmEntiDest", Area::AlboPratiche);

frmEntiDest::frmEntiDest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_enti(new Griglia({{u"ds_ente"_s, u"Ente"_s, 48}, {u"ds_comune"_s, u"Comune"_s, 24}}))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Destinatari delle notifiche"_s);
    m_tipo->aggiungi(u"Domande di iscrizione"_s, u"IS"_s);
    m_tipo->aggiungi(u"Domande di cancellazione"_s, u"CA"_s);
    m_enti->modello()->impostaSegnabile(true);
    QPushButton *conferma = pulsante(u"conferma"_s, u"&Conferma"_s, [this] { this->conferma(); });
    conferma->setEnabled(sessione.utente.puo(Area::AlboPratiche, Modificare));
    disponi(this, Colonna{Modulo{{u"&Tipo", m_tipo}}, m_enti,
                          Fila{Spazio{}, conferma, pulsante(u"esci"_s, u"&Uscita"_s, [this] { close(); })}});
    quando(m_tipo, &CampoLista::currentIndexChanged, [this] { carica(); });
    m_tipo->setCurrentIndex(0);
    carica();
}

void frmEntiDest::carica()
{
    m_enti->mostra(db(),
                   u"SELECT e.cd_ente, e.ds_ente, e.ds_comune, COALESCE(d.fl_abil, 0) AS fl_abil FROM enti e "
                   "LEFT JOIN enti_dest d ON d.cd_ente = e.cd_ente AND d.cd_tipo_domanda = ? ORDER BY e.ds_ente"_s,
                   m_tipo->codice());
    for (int riga = 0; riga < m_enti->righe(); ++riga)
        m_enti->modello()->segna(riga, m_enti->modello()->record(riga).vero(u"fl_abil"));
}

void frmEntiDest::conferma()
{
    Transazione transazione(db());
    db().esegui(u"DELETE FROM enti_dest WHERE cd_tipo_domanda = ?"_s, m_tipo->codice());
    for (const int riga : m_enti->modello()->segnate())
        db().esegui(u"INSERT INTO enti_dest (cd_ente, cd_tipo_domanda, fl_abil) VALUES (?, ?, 1)"_s,
                    m_enti->modello()->record(riga).valore(u"cd_ente"), m_tipo->codice());
    transazione.conferma();
    dialogo().mostra(u"Operazione correttamente eseguita"_s, Icona::Informazione, sessione().edizione.titoloEnte);
}
