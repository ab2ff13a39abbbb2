/*
 * Shows the bodies in a grid, ticks those that are told about applications of the type chosen in
 * the list, and stores the ticks for that type. The Maschera runs the window through its
 * callbacks: carica() fills the grid, and segnati() collects the ticked codes, both for saving and
 * as content of the form beside its fields. A change of type goes through cambiaTipo(), which
 * either starts the form again or puts the former type back.
 */
#include "core/editor.h"
#include "registers/procedures/notifications.h"
#include "ui/grid.h"

// Which bodies are told about the applications of each kind.
class frmEntiDest : public Finestra
{
public:
    frmEntiDest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void cambiaTipo();
    QVariantList segnati() const;

    CampoLista *m_tipo = new CampoLista;
    // Saving uses this and not the list's entry, because the list already shows the new type while
    // cambiaTipo() is deciding whether the old one may be left.
    QString m_mostrato; // the type that the ticks belong to
    Griglia *m_enti;
    Maschera m_maschera;
};

static const Catalogo::Voce<frmEntiDest> voce(u"frmEntiDest", Area::AlboPratiche);

frmEntiDest::frmEntiDest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_enti(new Griglia({{u"ds_ente"_s, u"Ente"_s, 48}, {u"ds_comune"_s, u"Comune"_s, 24}})),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .blocco = {u"destinatari delle notifiche"_s, 1},
                     .subito = Modo::Modifica,
                     .poi = Maschera::Poi::Ancora,
                     .comandi = {.conferma = {u"conferma"_s, u"&Conferma"_s}, .uscita = {u"esci"_s, u"&Uscita"_s}},
                     .carica = [this] { carica(); },
                     .salva = [this] { Notifiche::impostaDestinatari(db(), m_mostrato, segnati()); },
                     .eseguita = u"Operazione correttamente eseguita"_s,
                     .altroContenuto = [this] { return segnati(); },
                 })
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Destinatari delle notifiche"_s);
    m_tipo->aggiungi(u"Domande di iscrizione"_s, u"IS"_s);
    m_tipo->aggiungi(u"Domande di cancellazione"_s, u"CA"_s);
    m_enti->modello()->impostaSegnabile(true);
    // carica() takes the type from the list, so an entry must be current before the form starts.
    m_tipo->setCurrentIndex(0);
    disponi(this, Colonna{Modulo{{u"&Tipo", m_tipo}}, m_enti, m_maschera.pulsanti()});
    quando(m_tipo, &CampoLista::activated, [this] { cambiaTipo(); });
    m_maschera.avvia();
}

void frmEntiDest::carica()
{
    m_mostrato = m_tipo->codice().toString();
    // The type is compared in the join and not in a WHERE, which would drop the bodies without a
    // row for it; they stay in the list with 0 and are shown without a tick.
    m_enti->mostra(db(),
                   u"SELECT e.cd_ente, e.ds_ente, e.ds_comune, COALESCE(d.fl_abil, 0) AS fl_abil FROM enti e "
                   "LEFT JOIN enti_dest d ON d.cd_ente = e.cd_ente AND d.cd_tipo_domanda = ? ORDER BY e.ds_ente"_s,
                   m_mostrato);
    for (int riga = 0; riga < m_enti->righe(); ++riga)
        m_enti->modello()->segna(riga, m_enti->modello()->record(riga).vero(u"fl_abil"));
}

void frmEntiDest::cambiaTipo()
{
    // If the form cannot be left, the list returns to the type whose ticks the grid still holds,
    // so that list, grid and m_mostrato agree.
    m_maschera.lasciabile() ? m_maschera.avvia() : m_tipo->imposta(m_mostrato);
}

// The order is that of the codes as text, 10 before 9: it only has to be the same each time for
// the same ticks.
QVariantList frmEntiDest::segnati() const
{
    QVariantList enti;
    for (const int riga : m_enti->modello()->segnate())
        enti << m_enti->modello()->record(riga).valore(u"cd_ente");
    std::ranges::sort(enti, {}, &QVariant::toString); // however the grid is sorted
    return enti;
}
