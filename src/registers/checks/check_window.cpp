/*
 * Shows one person's check and lets the user edit its dates and issuers, print the notices and
 * close the case. The record in m_controllo is read when the window is built and again at each
 * carica; adatta then derives from it what is enabled and which status each document shows.
 * Printing and closing take a lock, reload, act on the fresh record and reload again, so that the
 * window shows what was stored. A document's index ties everything together: it is the position in
 * m_righe and the number in the column names.
 */
#include "core/editor.h"
#include "letters/engine/show_document.h"
#include "registers/checks/notices.h"
#include "registers/checks/signer_choice.h"
#include "registers/checks/twins.h"
#include "ui/lists.h"
#include "ui/progress.h"

using namespace Autocert;

// One person's self-certified documents, with their notices and answers. Opened with the check's row and his key.
class frmGestAutocert : public Finestra
{
public:
    frmGestAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const Registro &registro);

private:
    // The widgets of one line in the table of documents. The line's position in m_righe is the
    // document's index in the register.
    struct RigaDocumento
    {
        QLabel *nome;
        QLabel *stato;
        CampoData *notifica;
        CampoData *consegna;
        CampoSpunta *scelto;
    };

    Maschera::Regole regole();
    Elemento documenti();
    Elemento istituto(const QString &colonna, const QString &nome);
    Elemento enti();
    void carica();
    void adatta();
    QList<int> scelti() const;
    void stampa();
    void fineGestione();

    // The order of these members matters: regole is called to build m_maschera and uses the
    // register and m_campi, which must exist by then.
    const Registro &m_registro;
    Record m_controllo;
    CampiTabella m_campi;
    Maschera m_maschera;
    // Empty until documenti has run. adatta indexes it for each document of the register, so the
    // layout has to be built before m_maschera.avvia.
    std::vector<RigaDocumento> m_righe;
    QList<QLabel *> m_citta;
    SceltaFirma m_firma;
    QPushButton *m_stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { stampa(); });
};

// Enters the same class under two names, one for the members and one for the trainees.
static const Gemelle<frmGestAutocert> voci(u"frmGestAutocertAlbo"_s, u"frmGestAutocertPrat"_s);

frmGestAutocert::frmGestAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                                 const Registro &registro)
    : Finestra(sessione, apertura, padre),
      m_registro(registro),
      m_controllo(leggi(db(), registro, apertura.riga, apertura.cdMatr)),
      m_campi(sessione.schema.tabella(registro.tabella)),
      m_maschera(this, regole())
{
    setWindowTitle(
        u"Gestione iscritti %1 con autocertificazione"_s.arg(Ambito{registro, apertura.elencoSpeciale}.dove()));
    // Only members get this button, because a trainee's check is not closed by hand.
    std::vector<Elemento> altri;
    if (!registro.praticanti)
        altri.emplace_back(
            m_maschera.comeModifica(pulsante(u"cmdFineGestione"_s, u"&Fine Gestione"_s, [this] { fineGestione(); })));
    const Colonna contenuto{
        Gruppo{u"Iscritto",
               Quadro{{{u"Protocollo", m_campi.crea<CampoTesto>(u"nr_protocollo"_s, u"s_txtProtocollo"_s)},
                       {u"Cognome", conNome(u"v_lblCognome"_s, new Scritta(m_controllo.testo(u"cognome")))},
                       {u"Nome", conNome(u"v_lblNome"_s, new Scritta(m_controllo.testo(u"nome")))}}}},
        documenti(),
        enti(),
        m_maschera.inVista(Gruppo{u"Stampa notifiche", Fila{m_firma.gruppo(*this), m_stampa}}.riquadro()),
        Spazio{},
        m_maschera.pulsanti(altri),
    };
    disponi(this, contenuto);
    m_maschera.avvia();
    // Proposes the documents that were declared and have no notice date yet. This happens once, at
    // opening: carica and adatta leave the ticks alone, so the user's choice outlives a reload.
    for (int i = 0; i < registro.quanti(); ++i)
        m_righe[size_t(i)].scelto->setChecked(m_controllo.vero(colonna(u"allegato_", i))
                                              && m_controllo.nullo(colonna(u"dt_notifica_", i)));
}

Maschera::Regole frmGestAutocert::regole()
{
    // The three callbacks carry the window's own work. salva passes on only the changed fields,
    // together with the record they were read from.
    return {.area = m_registro.area,
            .campi = {&m_campi},
            .blocco = {m_registro.tabella, apertura().cdMatr},
            .comandi = {.uscita = {u"mnuUscita"_s, u"&Uscita!"_s}},
            .carica = [this] { carica(); },
            .adatta = [this] { adatta(); },
            .salva = [this] { salva(db(), m_registro, m_controllo, m_campi.cambiati()); }};
}

Elemento frmGestAutocert::documenti()
{
    auto *tabella = new QGridLayout;
    tabella->addWidget(etichetta(u"Allegato"_s), 0, 0);
    // This heading spans two columns, since the status text and the date field next to it read as
    // one phrase: "Notifica inviata il" and then the day.
    tabella->addWidget(etichetta(u"Stato Notifica"_s), 0, 1, 1, 2);
    tabella->addWidget(etichetta(u"Data Consegna"_s), 0, 3);
    tabella->addWidget(etichetta(u"Selez. Notifica"_s), 0, 4);
    tabella->setColumnStretch(0, 1);
    tabella->setHorizontalSpacing(16);
    for (int i = 0; i < m_registro.quanti(); ++i) {
        // Ties a date field to its column by the index: for document 0 the column dt_notifica_0 is
        // edited in the widget s_mskDataNotifica0.
        const auto data = [this, i](QStringView prefisso, QStringView nome) {
            auto *campo = m_campi.crea<CampoData>(colonna(prefisso, i), colonna(nome, i));
            campo->seErrato(u"Data non valida !"_s);
            return campo;
        };
        const RigaDocumento riga{
            new Scritta(m_registro.documento(i).didascalia), conNome(colonna(u"lblStato", i), new Scritta),
            data(u"dt_notifica_", u"s_mskDataNotifica"), data(u"dt_consegna_", u"s_mskDataConsegna"),
            conNome(colonna(u"chkSelezNotifica", i), new CampoSpunta)};
        riga.nome->setWordWrap(true);
        riga.nome->setMinimumWidth(fontMetrics().averageCharWidth() * 56);
        // The box has no text of its own, so a screen reader would otherwise have nothing to say
        // which document it belongs to.
        riga.scelto->setAccessibleName(riga.nome->text());
        // Row 0 holds the headings, hence i + 1.
        tabella->addWidget(riga.nome, i + 1, 0);
        tabella->addWidget(riga.stato, i + 1, 1);
        tabella->addWidget(riga.notifica, i + 1, 2);
        tabella->addWidget(riga.consegna, i + 1, 3);
        tabella->addWidget(riga.scelto, i + 1, 4, Qt::AlignCenter);
        quando(riga.scelto, &QCheckBox::toggled, [this] { adatta(); });
        m_righe.push_back(riga);
    }
    return tabella;
}

Elemento frmGestAutocert::istituto(const QString &colonna, const QString &nome)
{
    auto *lista = m_campi.usa(colonna, nuovaLista(db(), u"SELECT istituto FROM istituti"_s), u"s_cmb"_s + nome);
    auto *citta = conNome(u"v_lblCitta"_s + nome, new Scritta);
    // QComboBox sends activated only when the user picks an entry, not when the program sets one.
    // The city therefore appears after a choice and not when a record is loaded.
    quando(lista, &QComboBox::activated, [this, lista, citta] {
        const QString sua = db().valore(u"SELECT citta FROM istituti WHERE istituto = ?"_s, lista->codice()).toString();
        citta->setText(sua.isEmpty() ? sua : u"di "_s + sua);
    });
    m_citta << citta;
    return Fila{lista, citta, Spazio{}};
}

Elemento frmGestAutocert::enti()
{
    // The bound flag switches the test on the code off: trainees see every court that is not a
    // detached section, members only those with a code above 0.
    auto *tribunali = nuovaLista(db(),
                                 u"SELECT ds_tribunale FROM tribunale WHERE (? OR codice_trib > 0) "
                                 "AND NOT fl_sez_distaccata ORDER BY ds_tribunale"_s,
                                 m_registro.praticanti);
    tribunali->ancheAltro();
    std::vector<Modulo::Voce> righe{
        {u"Titolo di studio conseguito presso:", istituto(u"titolo_studio"_s, u"TitoloStudio"_s)}};
    if (!m_registro.praticanti)
        righe.emplace_back(u"Abilitazione conseguita presso:", istituto(u"abilitazione"_s, u"Abilitazione"_s));
    righe.emplace_back(u"Tribunale di:", Fila{m_campi.usa(u"tribunale"_s, tribunali, u"s_cmbTribunale"_s), Spazio{}});
    return Modulo(righe);
}

// Reads the row again instead of reusing the old one, and refuses when it is gone. The cities are
// cleared because they belong to a choice made before the reload.
void frmGestAutocert::carica()
{
    m_controllo = leggi(db(), m_registro, apertura().riga, apertura().cdMatr);
    m_campi.mostra(m_controllo);
    std::ranges::for_each(m_citta, &QLabel::clear);
}

void frmGestAutocert::adatta()
{
    for (int i = 0; i < m_registro.quanti(); ++i) {
        const RigaDocumento &riga = m_righe[size_t(i)];
        const bool dichiarato = m_controllo.vero(colonna(u"allegato_", i));
        for (QWidget *parte : QList<QWidget *>{riga.nome, riga.stato, riga.notifica, riga.consegna, riga.scelto})
            parte->setEnabled(dichiarato);
        // Three cases: not declared gives no text, declared without a date is still to be sent,
        // declared with a date has been sent.
        riga.stato->setText(!dichiarato                                      ? QString()
                            : m_controllo.nullo(colonna(u"dt_notifica_", i)) ? u"Notifica da inviare"_s
                                                                             : u"Notifica inviata il "_s);
    }
    m_stampa->setEnabled(!scelti().isEmpty());
}

// The indices returned are those of the register's documents, so they can go straight to
// notificaSingola and segnaNotificati.
QList<int> frmGestAutocert::scelti() const
{
    QList<int> indici;
    for (int i = 0; i < m_registro.quanti(); ++i) {
        if (m_righe[size_t(i)].scelto->isChecked())
            indici << i;
    }
    return indici;
}

// A notice that does not come out is reported and stays undated; the others go on.
void frmGestAutocert::stampa()
{
    // The lock is held to the end of the method, through printing and dating. Without permission
    // there is none, and the notices can still be printed.
    std::optional<BloccoRecord> blocco;
    if (m_maschera.permesso())
        blocco.emplace(db(), m_registro.tabella, apertura().cdMatr);
    m_maschera.ricarica();
    QList<int> stampati;
    for (const int documento : scelti()) {
        // The index is added after the document has been shown, so a failure on the way leaves it
        // out. With 0 and 2 chosen and 2 failing, only document 0 is dated below.
        tenta([&] {
            const Clessidra attesa;
            const Lettera lettera = notificaSingola(sessione(), m_registro, documento, m_controllo, m_firma.firma());
            mostraDocumento(sessione(), lettera.documento(), u"Notifica"_s);
            stampati << documento;
        });
    }
    // The question is not asked when nothing came out. Without the lock the method stops here even
    // after a yes, and no date is written.
    proseguiSe(!stampati.isEmpty()
               && dialogo().conferma(u"Le Notifiche sono state stampate ?"_s, sessione().edizione.titoloEnte)
               && blocco);
    segnaNotificati(db(), m_registro, {m_controllo}, stampati, dialogo().oggi());
    m_maschera.ricarica();
}

// Turns the flag over. The reload under the lock comes before the flag is read, so the question
// and the new value rest on what is stored now. The next salva works the flag out again from the
// delivery dates.
void frmGestAutocert::fineGestione()
{
    const BloccoRecord blocco(db(), m_registro.tabella, apertura().cdMatr);
    m_maschera.ricarica();
    const bool conclusa = m_controllo.vero(u"fine_gestione");
    proseguiSe(dialogo().conferma((conclusa ? u"Annullare"_s : u"Attivare"_s)
                                  + u" fine gestione della pratica selezionata ?"_s));
    impostaFineGestione(db(), m_registro, m_controllo, !conclusa);
    m_maschera.ricarica();
}
