#include "exchange/online/window/sorvane_window.h"

#include "core/operations.h"
#include "exchange/online/link/passwords.h"
#include "exchange/online/link/staged_list.h"
#include "exchange/online/photos/photo_exchange.h"
#include "exchange/online/photos/photos_panel.h"
#include "exchange/online/review/review_panel.h"
#include "exchange/online/window/run_panel.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/member.h"
#include "ui/lists.h"

namespace Sorvane {

namespace {

const Catalogo::Voce<frmSorvane> voce(u"frmSorvane", Area::Connessioni);

void abilita(QMenu *menu, bool si)
{
    menu->menuAction()->setEnabled(si);
    for (QAction *azione : menu->actions())
        azione->setEnabled(si);
}

} // namespace

frmSorvane::frmSorvane(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_collegamento(sessione),
      m_servizio(Servizio::leggi(sessione, m_collegamento))
{
    setWindowTitle(u"Sincronizzazione Aggiornamenti con Sorvane (%1)"_s.arg(m_servizio.server));
    m_esecuzione = new PannelloSincronizzazione(*this);
    m_revisione = new PannelloRevisione(*this, m_collegamento, [this] { CaricaElenco(); });
    m_foto = new PannelloFoto(*this, [this] { adattaFoto(); });
    const Schede schede{{u"Elenco Aggiornamenti", elenco()},
                        {u"Scheda Aggiornamento", m_revisione},
                        {u"Sincronizzazione", m_esecuzione},
                        {u"Aggiornamenti Foto", m_foto}};
    m_schede = conNome(u"tabSorvane"_s, schede.linguette());
    m_schede->setTabVisible(Esecuzione, false);
    m_schede->setTabVisible(Foto, false);
    disponi(this, Colonna{schede, Pulsanti{{}, {uscita()}}});
    layout()->setMenuBar(menu());
    resize(900, 640);

    m_siti->setVisible(sessione.assistenza && !scambiaFoto());
    if (scambiaFoto()) {
        tenta([this] { scegliSito(); });
        m_foto->CaricaFoto();
    }
    CaricaElenco();
    adatta();
    if (!m_servizio.avviso.isEmpty())
        dialogo().mostra(m_servizio.avviso);
}

Elemento frmSorvane::elenco()
{
    m_professionista = conNome(u"txtProfessionista"_s, new QLineEdit);
    m_professionista->setReadOnly(true);
    m_professionista->setPlaceholderText(u"Tutti gli iscritti"_s);
    QPushButton *scelta = pulsante(u"cmdProfessionista"_s, u"Sele&ziona"_s, u"frm00"_s, [this] { scegliIscritto(); });
    m_password = pulsante(u"cmdPassword"_s, u"Pass&word"_s, [this] { verificaPassword(); });
    m_stato = conNome(u"cmbStato"_s, nuovaLista({{u"Nuovi Aggiornamenti"_s, u"N"_s},
                                                 {u"Aggiornamenti Sospesi"_s, u"S"_s},
                                                 {u"Aggiornamenti Elaborati"_s, u"E"_s},
                                                 {u"Aggiornamenti Annullati"_s, u"A"_s}}));
    m_stato->setCurrentIndex(0);
    quando(m_stato, &QComboBox::currentIndexChanged, [this] { CaricaElenco(); });
    m_sospesi = conNome(u"lblSospesi"_s, new Scritta);
    m_elenco = conNome(u"dbgElenco"_s, new Griglia(colonneInAttesa(u"IdAggiornamento"_s)));
    quando(m_elenco, &Griglia::scelta, [this] { ElaboraScheda(); });
    return Colonna{Modulo{{u"Anagrafica", Fila{m_professionista, scelta, m_password}},
                          {u"Stato", Fila{m_stato, m_sospesi, Spazio{}}}},
                   siti(), Gruppo{u"Aggiornamenti dal Sito Web", m_elenco}};
}

QWidget *frmSorvane::siti()
{
    auto *pubblico = conNome(u"optPubblico"_s, new QRadioButton(u"Pubblico"_s));
    pubblico->setChecked(true);
    m_interno = conNome(u"optInterno"_s, new QRadioButton(u"Interno"_s));
    m_interno2 = conNome(u"optMax"_s, new QRadioButton(u"Secondo interno"_s));
    m_siti = conNome(u"frmSitoFTP"_s, Gruppo{u"Sito", Fila{pubblico, m_interno, m_interno2, Spazio{}}}.riquadro());
    return m_siti;
}

QMenuBar *frmSorvane::menu()
{
    auto *barra = new QMenuBar;
    m_portale = conNome(u"mnuPortale"_s, barra->addMenu(u"&Portale"_s));
    m_portale->addAction(azione(u"mnuSincronizza"_s, u"Sincronizza Sorvane"_s, [this] { sincronizza(false); }));
    m_portale->addSeparator();
    m_portale->addAction(
        azione(u"mnuPubblicaTutti"_s, u"Pubblica tutte le anagrafiche"_s, [this] { sincronizza(true); }));

    m_stampa = conNome(u"mnuStampa"_s, barra->addMenu(u"&Stampa"_s));
    m_stampa->addAction(azione(u"mnuStampaSchede"_s, u"Stampa Schede"_s, [this] {
        Stampe::stampa(sessione(), stampaSchede(sessione(), StatoElenco(), m_cdMatrFiltro), windowTitle(), true, this);
    }));

    m_strumenti = conNome(u"mnuStrumenti"_s, barra->addMenu(u"S&trumenti"_s));
    m_areaRiservata = conNome(u"mnuAreaRiservata"_s, m_strumenti->addMenu(u"&Area Riservata"_s));
    m_areaRiservata->addActions({
        azione(u"mnuAreaRiservataIscritto"_s, u"Accedi all'area riservata dell'iscritto"_s,
               [this] { ApriSorvaneLogin(sessione(), m_codiceFiscaleIscritto, sito()); }),
        azione(u"mnuLinkResetPassword"_s, u"Genera link di reset della password dell'iscritto"_s,
               [this] { copiaLinkReset(); }),
        azione(u"mnuVerificaPassword"_s, u"Verifica password dell'iscritto"_s, [this] { verificaPassword(); }),
    });
    return barra;
}

void frmSorvane::adatta()
{
    const bool puoScrivere = sessione().utente.puo(Area::Albo, Modificare) && !m_inCorso;
    const bool conIscritto = puoScrivere && m_cdMatrFiltro != 0;
    abilita(m_portale, puoScrivere);
    abilita(m_stampa, !m_inCorso);
    abilita(m_strumenti, puoScrivere);
    abilita(m_areaRiservata, conIscritto && m_servizio.FlNewPwd);
    m_strumenti->menuAction()->setVisible(m_servizio.FlNewPwd);
    m_password->setVisible(!m_servizio.FlNewPwd);
    m_password->setEnabled(conIscritto);
    m_schede->setTabEnabled(Elenco, !m_inCorso);
    m_schede->setTabEnabled(Foto, !m_inCorso);
    m_schede->setTabVisible(Esecuzione, m_inCorso);
}

// During a run, closing only asks it to stop.
bool frmSorvane::puoChiudere()
{
    if (m_inCorso)
        m_esecuzione->interrompi();
    return !m_inCorso && Finestra::puoChiudere();
}

void frmSorvane::CaricaElenco()
{
    ChiudiScheda();
    const int sospesi = db().valore(u"SELECT COUNT(*) FROM SorvaneAnagrafica WHERE Stato = 'S'"_s).toInt();
    m_sospesi->setText(sospesi > 0 ? u"%1 aggiornamenti sospesi ..."_s.arg(sospesi) : QString());
    // Those that wait are taken from the oldest; of the others the newest matter most.
    m_elenco->mostra(db(),
                     u"SELECT IdAggiornamento, Cognome, Nome, CodiceFiscale, DataAggiornamento, Stato, CdMatr "
                     "FROM SorvaneAnagrafica WHERE Stato = ?1 AND ?2 IN (0, CdMatr) "
                     "ORDER BY IIF(Stato IN ('N', 'S'), IdAggiornamento, -IdAggiornamento)"_s,
                     StatoElenco(), m_cdMatrFiltro);
}

void frmSorvane::ChiudiScheda()
{
    m_schede->setCurrentIndex(Elenco);
    m_schede->setTabEnabled(Aggiornamento, false);
    m_revisione->svuota();
}

void frmSorvane::ElaboraScheda()
{
    const int IdAggiornamento = m_elenco->corrente().value().intero(u"IdAggiornamento");
    ChiudiScheda();
    if (!m_revisione->apri(m_servizio.opzioni, IdAggiornamento))
        return;
    m_schede->setTabEnabled(Aggiornamento, true);
    m_schede->setCurrentIndex(Aggiornamento);
    m_revisione->setFocus();
}

void frmSorvane::adattaFoto()
{
    if (m_foto->vuoto())
        m_schede->setCurrentIndex(Elenco);
    m_schede->setTabVisible(Foto, !m_foto->vuoto());
}

// The public site serves until the internal one answers.
void frmSorvane::scegliSito()
{
    auto *orologio = new QTimer(this);
    connect(orologio, &QTimer::timeout, this, [this, orologio, risposta = VerificaSitoFtp(sessione()).share()] {
        if (risposta.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        orologio->stop();
        m_siti->setVisible(risposta.get());
        m_interno->setChecked(risposta.get());
    });
    orologio->start(50);
}

void frmSorvane::scegliIscritto()
{
    const QString finestra = sessione().edizione.e({u"DORVALIS"}) ? u"scegli"_s : u"frm00"_s;
    const Passaggio scelto = Catalogo::apri(sessione(), finestra, {.operazione = Operazioni::Scelta}, this);
    const auto iscritto = scelto.cdMatr != 0 ? clsRagioniere::cerca(sessione(), scelto.cdMatr) : std::nullopt;
    m_cdMatrFiltro = iscritto ? scelto.cdMatr : 0;
    m_codiceFiscaleIscritto = iscritto ? iscritto->testo(u"cd_fiscale") : QString();
    m_professionista->setText(iscritto ? iscritto->cognomenome() : QString());
    adatta();
    CaricaElenco();
}

QString frmSorvane::StatoElenco() const
{
    return m_stato->codice().toString();
}

Sito frmSorvane::sito() const
{
    return m_interno->isChecked() ? Sito::Interno : m_interno2->isChecked() ? Sito::Interno2 : Sito::Pubblico;
}

void frmSorvane::sincronizza(bool tutte)
{
    proseguiSe(tutte ? dialogo().confermaConNo(
                   u"ATTENZIONE: la pubblicazione di tutte le anagrafiche consente di aggiornare tutti i dati presenti "
                   "sul web.\r\nConfermi la pubblicazione di tutte le anagrafiche su Sorvane?"_s)
                     : dialogo().conferma(u"Confermi la sincronizzazione con Sorvane?"_s));
    if (!m_servizio.opzioni.lette) // the service may be back by now
        m_servizio = Servizio::leggi(sessione(), m_collegamento);
    const bool conFoto =
        !tutte
        || (m_servizio.opzioni.FlFoto && dialogo().conferma(u"Vuoi sincronizzare anche le foto degli iscritti?"_s));
    tenta([&] { esegui({m_servizio.opzioni, tutte, conFoto, estensioni(sessione(), sito())}); });
    CaricaElenco(); // also what came in before an error
    if (scambiaFoto())
        m_foto->CaricaFoto();
}

void frmSorvane::esegui(const Richiesta &richiesta)
{
    const auto allaFine = qScopeGuard([this] {
        m_inCorso = false;
        unsetCursor();
        adatta();
    });
    ChiudiScheda();
    m_inCorso = true;
    setCursor(Qt::BusyCursor);
    adatta();
    m_schede->setCurrentIndex(Esecuzione);
    m_esecuzione->inizia();
    Sincronizzazione(sessione(), richiesta, *m_esecuzione);
}

void frmSorvane::verificaPassword()
{
    const PasswordIscritto password(sessione(), m_cdMatrFiltro);
    const QString comunicata =
        dialogo()
            .chiediPassword(u"Inserisci la password comunicata dall'iscritto:"_s, u"Verifica Password"_s)
            .value_or(QString());
    proseguiSe(!comunicata.isEmpty());
    esigi(password.corretta(comunicata), u"La password è errata!"_s);
    dialogo().mostra(u"La password è corretta"_s);
}

void frmSorvane::copiaLinkReset()
{
    const QString testo = u"Ho copiato negli appunti il link per il ripristino della password di %1:\r\n%2"_s.arg(
        m_professionista->text(), PasswordIscritto(sessione(), m_cdMatrFiltro).linkReset());
    dialogo().copia(testo);
    dialogo().mostra(testo);
}

} // namespace Sorvane
