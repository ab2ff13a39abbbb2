#include "mail/sending/recipients/list_window.h"

#include "mail/sending/recipients/resolution.h"
#include "mail/sending/run/personal_reports.h"
#include "registers/lists/requests.h"
#include "ui/grid_values.h"
#include "ui/progress.h"

namespace Spedizione {

static const QString domandaAnnullamento = u"Attenzione, confermi l'annullamento delle modifiche apportate?"_s;

FinestraInvio::FinestraInvio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Coda::Tabella tabella,
                             Parole parole)
    : Finestra(sessione, apertura, padre),
      m_coda(sessione, tabella),
      m_messaggio(*this, m_coda),
      m_parole(std::move(parole))
{
    m_coda.eliminaFiniti();
    m_elenco->installEventFilter(this);
    quando(m_elenco, &Griglia::scelta, [this] { agisciSullaCella(true); });
}

// What was applied comes back with its list; anything else that was written for it would be lost.
bool FinestraInvio::tuttoApplicato() const
{
    const Bozza scritta = m_messaggio.bozza();
    return scritta == Bozza() || applicata(m_coda, scritta);
}

bool FinestraInvio::puoLasciareIlMessaggio() const
{
    return tuttoApplicato() || dialogo().confermaConNo(domandaAnnullamento);
}

bool FinestraInvio::puoChiudere()
{
    return m_coda.conta(diCanale(u"ECF"_s)) == 0 || puoLasciareIlMessaggio();
}

void FinestraInvio::showEvent(QShowEvent *evento)
{
    Finestra::showEvent(evento);
    if (!std::exchange(m_mostrata, true))
        QTimer::singleShot(0, this, [this] { tenta([this] { ProponiDatiRecenti(); }); });
}

bool FinestraInvio::eventFilter(QObject *oggetto, QEvent *evento)
{
    if (oggetto != m_elenco || evento->type() != QEvent::KeyPress
        || static_cast<QKeyEvent *>(evento)->key() != Qt::Key_Space)
        return Finestra::eventFilter(oggetto, evento);
    tenta([this] { agisciSullaCella(false); });
    return true;
}

Elemento FinestraInvio::affiancati(const Elemento &messaggio, const Elemento &accanto)
{
    QWidget *largo = messaggio.widget();
    QWidget *stretto = accanto.widget();
    largo->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    stretto->setFixedWidth(420);
    return Fila{largo, stretto};
}

Elemento FinestraInvio::elenco(std::vector<ColonnaGriglia> colonne)
{
    m_elenco->impostaColonne(std::move(colonne));
    m_elenco->setMinimumHeight(120);
    const auto perTipo = [this](int numero, const QString &testo, QChar canale, const QString &nome) {
        return soloSulLotto(
            pulsante(u"cmdEliminaTipo%1"_s.arg(numero), testo, [this, canale, nome] { eliminaTipo(canale, nome); }));
    };
    return Colonna{
        m_titolo, m_elenco,
        Fila{soloSulLotto(
                 pulsante(u"cmdAggiungiDestinatario"_s, u"Aggiungi destinatario"_s, [this] { aggiungiDestinatari(); })),
             pulsante(u"cmdElimina1"_s, u"&Elimina riga"_s, [this] { eliminaCorrente(); }),
             soloSulLotto(pulsante(u"cmdEliminaSel"_s, u"Elimina righe sele&zionate"_s, [this] { eliminaSegnate(); })),
             Spazio{}, perTipo(0, u"Elimina Etichette"_s, Canale::Etichetta, u"Posta"_s),
             perTipo(1, u"Elimina Fax"_s, Canale::Fax, u"Fax"_s),
             perTipo(2, u"Elimina Email"_s, Canale::Email, u"Email"_s),
             perTipo(3, u"Elimina Pec"_s, Canale::Pec, u"Pec"_s)}};
}

Elemento FinestraInvio::riepilogo(const QString &canali)
{
    m_canaliContati = canali;
    m_totali->impostaColonne({{u"Riepilogo"_s, u"Riepilogo"_s, 24},
                              {.chiave = u"Tipo"_s, .titolo = u"Tipo"_s, .larghezza = 10, .centrata = true},
                              {.chiave = u"Totale"_s, .titolo = u"Totale"_s, .centrata = true}});
    m_totali->setSortingEnabled(false);
    m_totali->setSelectionMode(QAbstractItemView::NoSelection);
    m_totali->setFocusPolicy(Qt::NoFocus);
    m_totali->setFixedHeight(m_totali->horizontalHeader()->sizeHint().height() + 2 * m_totali->frameWidth()
                             + int(canali.size() + 1) * m_totali->verticalHeader()->defaultSectionSize());
    return m_totali;
}

QList<QAction *> FinestraInvio::vociDeiLotti()
{
    auto *separatore = new QAction(this);
    separatore->setSeparator(true);
    m_vociRecenti = {separatore, azione(u"mnuVisualizza2"_s, u"Visualizza dati recenti"_s, [this] { scegliRecente(); }),
                     azione(u"mnuElimina2"_s, u"Elimina dati recenti"_s, [this] { eliminaLotto(true); })};
    return QList{azione(u"mnuVisualizza1"_s, u"Visualizza "_s + m_parole.correnti, [this] { passaA(corrente()); }),
                 azione(u"mnuElimina1"_s, u"Elimina "_s + m_parole.correnti, [this] { eliminaLotto(false); })}
           + m_vociRecenti;
}

void FinestraInvio::AbilitaInvio(bool si)
{
    for (QWidget *controllo : std::as_const(m_delLotto))
        controllo->setEnabled(si);
}

// Once its recipients are gone a list is nobody's, but who sees only his own may still be writing its message.
Coda FinestraInvio::corrente() const
{
    const Coda suo(sessione(), m_coda.tabella());
    return suo.elenco() == 0 && !m_coda.recente() ? m_coda : suo;
}

Coda FinestraInvio::consegnata(QChar canale) const
{
    const Coda elenco = corrente();
    const int sconosciute = [&] {
        const Clessidra clessidra;
        return RisolviRecapiti(elenco, canale);
    }();
    if (sconosciute > 0)
        dialogo().mostra(u"Attenzione, classe non prevista!"_s, Icona::Errore);
    return elenco;
}

bool FinestraInvio::esistonoRecenti() const
{
    const Condizione recenti = m_coda.recenti();
    return db().esiste(recenti.testo, recenti.valori);
}

void FinestraInvio::ProponiDatiRecenti()
{
    if (!esistonoRecenti())
        return;
    const QString domanda = u"Sono presenti dei dati recenti vuoi visualizzarli?"_s;
    if (m_coda.conta() > 0 ? dialogo().confermaConNo(domanda) : dialogo().conferma(domanda))
        scegliRecente();
}

void FinestraInvio::scegliRecente()
{
    const Condizione sql = m_coda.recenti();
    const std::vector<Record> recenti = db().tutte(sql.testo, sql.valori);
    esigi(!recenti.empty(), u"Non ci sono dati recenti."_s, {}, Icona::Informazione);
    qint64 scelto = recenti.front().lungo(u"ID");
    if (recenti.size() > 1) {
        const Passaggio scelta = Catalogo::apri(sessione(), u"frmDatiRecenti"_s, {.dati = m_coda}, this);
        proseguiSe(scelta.confermato);
        scelto = scelta.riga;
    }
    passaA(Coda(sessione(), m_coda.tabella(), scelto));
}

void FinestraInvio::passaA(const Coda &elenco)
{
    if (elenco.elenco() == m_coda.elenco())
        return mostraRighe(elenco);
    proseguiSe(puoLasciareIlMessaggio());
    mostraElenco(elenco);
}

// Who writes first and then looks for the recipients has written to them.
void FinestraInvio::accogli(const Coda &elenco)
{
    const bool scrittoPrima = m_coda.conta() == 0 && !tuttoApplicato() && bozzaDi(elenco) == Bozza();
    scrittoPrima ? mostraRighe(elenco) : passaA(elenco);
}

void FinestraInvio::mostraElenco(const Coda &elenco)
{
    mostraRighe(elenco);
    PulisciMessaggio();
    m_messaggio.imposta(m_coda.conta(diCanale(u"ECF"_s)) > 0 ? bozzaDi(m_coda) : Bozza());
}

void FinestraInvio::mostraRighe(const Coda &elenco)
{
    m_coda = elenco;
    m_titolo->setText(u"Elenco Destinatari (%1)"_s.arg(elenco.recente() ? u"Dati Recenti"_s : m_parole.titoloCorrenti));
    ricarica();
}

void FinestraInvio::ricarica()
{
    if (const auto messaggio = m_coda.messaggio()) {
        Condizione sql{u"ID"_s};
        for (const ColonnaGriglia &colonna : m_elenco->modello()->colonne()) {
            const QString nome = identificatore(colonna.chiave);
            if (colonna.chiave == u"Allegati")
                sql += {u", TIPO <> 'P' AND (flInviaDaProcedura OR ?) AS "_s + nome,
                        {!messaggio->testo(u"Files").isEmpty()}};
            else if (colonna.chiave == u"Messaggio") // a cell shows a line of it
                sql += {u", iif(TIPO = 'P', NULL, ?) AS "_s + nome,
                        {messaggio->testo(u"Messaggio").left(100).replace(u'\n', u' ')}};
            else if (messaggio->colonne().contiene(colonna.chiave))
                sql += {u", iif(TIPO = 'P', NULL, ?) AS "_s + nome, {messaggio->valore(colonna.chiave)}};
            else
                sql.testo += u", "_s + nome;
        }
        const Condizione righe = m_coda.selezione(sql.testo);
        m_elenco->mostra(db(), righe.testo + u" ORDER BY ID"_s, sql.valori + righe.valori);
    } else {
        m_elenco->modello()->svuota();
    }
    m_messaggio.allegati()->mostraDocumenti();
    AggiornaTotali();
    for (QAction *voce : std::as_const(m_vociRecenti))
        voce->setVisible(m_coda.tabella() == Coda::tmppf || esistonoRecenti());
}

void FinestraInvio::AggiornaTotali()
{
    static const QMap<QChar, QString> nomi{{Canale::Etichetta, u"Etichette"_s},
                                           {Canale::Fax, u"Fax"_s},
                                           {Canale::Email, u"Posta elettronica"_s},
                                           {Canale::Pec, u"PEC"_s}};
    const Coda::Totali totali = m_coda.totali();
    QList<QVariantList> righe;
    for (const QChar canale : std::as_const(m_canaliContati))
        righe << QVariantList{nomi[canale], QString(canale), totali.perCanale.value(canale)};
    righe << QVariantList{u"Totale"_s, u"*"_s, totali.righe};
    mostraValori(*m_totali, db(), righe);
    m_passo = 0;
}

void FinestraInvio::InviaEtichette()
{
    esigi(m_elenco->righe() > 0, u"Nessun dato selezionato"_s, {}, Icona::Informazione, u"Info"_s);
    if (m_coda.conta(diCanale(u"P"_s)) == 0)
        return;
    esigiDirittoDiInviare(sessione());
    apriLettereDelleEtichette(m_coda);
    stampaAllegatiDelleEtichette(m_coda, m_messaggio.bozza().allegati);
    const RichiestaEtichette richiesta{.origine = RichiestaEtichette::Coda,
                                       .elencoInCoda = m_coda.elenco(),
                                       .vecchiaCoda = m_coda.tabella() == Coda::tmppf};
    Catalogo::apri(sessione(), u"frmetic"_s, {.dati = richiesta}, this);
    ricarica();
}

} // namespace Spedizione
