/*
 * Builds the window for multiple prints: a search, a list of people to tick, the settings of the
 * merge and the buttons that start the work. The constructor lays out the panels, fills the lists,
 * connects the signals and only then sets the starting state. m_daElenco splits the two ways in:
 * with a list handed over, the search panel is locked and cerca() runs at once; otherwise the user
 * searches for himself. The panel methods also set member pointers that the constructor uses
 * later, so they come first.
 */
#include "letters/multiple/multiple_window.h"

#include "core/setting_names.h"
#include "registers/lists/requests.h"

namespace StampeMultiple {

// Nothing below refers to this object: it takes effect by being constructed, under the name given
// here.
static const Catalogo::Voce<frmStampeMultiple> voce(u"frmStampeMultiple", Area::Libera);

frmStampeMultiple::frmStampeMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_classe(apertura.classe == u"P" ? u"P"_s : u"C"_s),
      m_daElenco(!apertura.dati.vuoti())
{
    apertura.dati.comeOVuoto<ElencoScelto>(); // throws on anything else
    setWindowTitle(m_classe == u"P" ? u"Stampe Multiple Praticanti"_s : u"Stampe Multiple Professionisti"_s);
    disponi(this, Colonna{riquadroRicerca(), riquadroElenco(), riquadroStampa(), riquadroPersonalizzata(), m_uscite,
                          pulsanti()});
    creaMenu();
    mostraRiga(m_disponibilita, sessione.edizione.e({u"FALCORIN"}) && m_classe == u"C");
    m_uscite->setHidden(sessione.impostazioni(Impostazioni::AutomazioneProtEmail) <= 0);
    m_personalizzata->hide();
    resize(1240, 680);
    // The lists are filled before the signals are connected, so that filling them does not set off
    // the handlers.
    riempiListe();

    quando(m_modi, &QButtonGroup::idClicked, [this] { modoScelto(); });
    // Both lists hold the same dates, so the same index is the same day. A new start resets the
    // end, which can then be moved on its own.
    quando(m_dal, &QComboBox::currentIndexChanged, [this](int scelta) { m_al->setCurrentIndex(scelta); });
    quando(m_tipo, &QComboBox::currentIndexChanged, [this] { tipoScelto(); });
    quando(m_motivo, &QComboBox::currentIndexChanged, [this] { motivoScelto(); });
    quando(m_ordine, &QComboBox::currentIndexChanged, [this] { riordina(); });
    quando(m_elenco->modello(), &ModelloGriglia::segniCambiati, [this] { adatta(); });

    // The register search cannot be picked by hand; it is set below when a list was handed over.
    for (QAbstractButton *modo : m_modi->buttons())
        modo->setEnabled(!m_daElenco && m_modi->id(modo) != Ricerca::SuAlbo);
    m_modi->button(m_daElenco ? Ricerca::SuAlbo : Ricerca::Deliberate)->setChecked(true);
    // setChecked() does not emit idClicked, so the handler is called by hand.
    modoScelto();
    m_riquadroRicerca->setEnabled(!m_daElenco && m_dal->count() > 0);
    if (m_daElenco)
        cerca();
    else if (m_dal->count() == 0)
        m_riquadroElenco->setTitle(u"Non ci sono ancora delibere"_s);
}

Elemento frmStampeMultiple::riquadroRicerca()
{
    // The id is the position in this list and is compared with values such as Ricerca::SuAlbo, so
    // the texts must keep the order of those values.
    for (int modo = 0;
         const QString &testo : {u"Domande presentate"_s, u"Delibere dalla data"_s, u"Ricerca su albo"_s}) {
        m_modi->addButton(conNome(u"optStato%1"_s.arg(modo), new QRadioButton(testo)), modo);
        ++modo;
    }
    m_riepilogo = pulsante(u"cmdStampaRiepilogo"_s, u"Stampa Riepilogo"_s, [this] { stampaRiepilogo(); });
    m_motivo->setMinimumContentsLength(26);
    m_tipo->setMinimumContentsLength(12);
    const Gruppo gruppo{u"Ricerca iscrizioni/cancellazioni",
                        Colonna{Fila{m_modi->button(0), m_modi->button(1), m_dal, etichetta(u"alla data"_s, m_al), m_al,
                                     m_modi->button(2), Spazio(), m_riepilogo},
                                Fila{Modulo{{u"T&ipo", m_tipo}}, Modulo{{u"&Motivo", m_motivo}},
                                     Modulo{{u"Disponibilità", m_disponibilita}}, Spazio(),
                                     pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); })}}};
    m_riquadroRicerca = gruppo.riquadro();
    return gruppo;
}

Elemento frmStampeMultiple::riquadroElenco()
{
    ModelloGriglia *righe = m_elenco->modello();
    righe->impostaSegnabile(true);
    // Highlighted rows and ticks are separate things: several rows can be highlighted and then
    // ticked or unticked together with the two partial buttons.
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
    const Fila comandi{
        pulsante(u"cmdSeleziona1"_s, u"Seleziona &tutto"_s, [righe] { righe->segnaTutte(true); }),
        pulsante(u"cmdSeleziona0"_s, u"Deseleziona t&utto"_s, [righe] { righe->segnaTutte(false); }),
        pulsante(u"cmdSelParziale1"_s, u"Se&leziona"_s, [this] { segna(m_elenco->selezionate(), true); }),
        pulsante(u"cmdSelParziale0"_s, u"&Deseleziona"_s, [this] { segna(m_elenco->selezionate(), false); }),
        Spazio(),
        etichetta(u"&Ordinamento"_s, m_ordine),
        m_ordine};
    const Gruppo gruppo{QString(), Colonna{comandi, m_elenco}};
    m_riquadroElenco = conNome(u"fraElenco"_s, gruppo.riquadro());
    return gruppo;
}

Elemento frmStampeMultiple::riquadroStampa()
{
    m_data->impostaData(dialogo().oggi());
    // Digits or nothing: both numbers may be left empty.
    for (CampoTesto *numero : {m_protocollo, m_progressivo})
        numero->accetta(uR"(\d*)"_s);
    const Gruppo gruppo{
        u"Stampa unione da lanciare",
        Colonna{Quadro{{{u"Mod&ello", m_stampe}, {u"Pri&vacy", m_profilo}}},
                Fila{etichetta(u"D&ata documento"_s, m_data), m_data, etichetta(u"Proto&collo"_s, m_protocollo),
                     m_protocollo, etichetta(u"Pro&gressivo"_s, m_progressivo), m_progressivo, Spazio(), m_suCarta}}};
    m_riquadroStampa = gruppo.riquadro();
    return gruppo;
}

Elemento frmStampeMultiple::riquadroPersonalizzata()
{
    const Gruppo gruppo{
        u"Stampa unione personalizzata",
        Colonna{Quadro{{{u"File DOC", m_fileModello}, {u"File XLS", m_fileDati}}},
                new Scritta(u"Scrivere i percorsi del modello e del foglio dei nominativi, poi scegliere "
                            "di nuovo la voce del menù Strumenti."_s)}};
    m_personalizzata = conNome(u"fraAdHoc"_s, gruppo.riquadro());
    return gruppo;
}

Elemento frmStampeMultiple::pulsanti()
{
    m_unione = pulsante(u"cmdStampa0"_s, u"&Prepara stampa unione"_s, [this] { stampaUnione(); });
    m_foglio = pulsante(u"cmdStampa1"_s, u"Indirizzi su foglio E&xcel"_s, [this] { mostraFoglio(); });
    m_cassa = pulsante(u"cmdInarCassa"_s, u"Esportazione INARCASSA"_s, [this] { esportaPerLaCassa(); });
    // The button is made in each edition and only hidden here, so m_cassa is set either way.
    if (!sessione().edizione.e({u"FALCORIN", u"SOLVARIS"}))
        m_cassa->hide();
    return Pulsanti{{m_foglio, m_cassa}, {m_unione, uscita(u"cmdEsci"_s, u"Uscita"_s)}};
}

void frmStampeMultiple::creaMenu()
{
    // With the automation off only support gets the menu; with it on everyone does, but the custom
    // item stays with support.
    if (sessione().impostazioni(Impostazioni::AutomazioneProtEmail) <= 0 && !sessione().assistenza)
        return;
    auto *barra = new QMenuBar;
    QMenu *strumenti = conNome(u"mnuStrumenti"_s, barra->addMenu(u"&Strumenti"_s));
    strumenti->addAction(azione(u"mnuGeneraPDFdaRPT"_s, u"Genera PDF da report"_s, [this] { generaDaReport(); }));
    if (sessione().assistenza)
        strumenti->addAction(azione(u"mnuGeneraPdfCustom"_s, u"Genera PDF da stampa unione personalizzata"_s,
                                    [this] { generaDaFoglio(); }));
    // Needs the window's layout, so creaMenu() is called after disponi(). The bar has no parent
    // until the layout takes it.
    layout()->setMenuBar(barra);
}

void frmStampeMultiple::riempiListe()
{
    riempiLista(m_profilo, Consensi::profili(sessione()));
    m_profilo->imposta(Consensi::TuttiIDati);
    // When locked, the profile stays at TuttiIDati from the line above.
    m_profilo->setDisabled(sessione().impostazioni(Impostazioni::frmStampeMultiplePrivacyBloccata));
    // The positions must match the sort values of Ricerca, since PerNome is used as an index.
    m_ordine->addItems({u"Numero di iscrizione"_s, u"Cognome e nome"_s, u"Cap residenza"_s, u"Cap corrispondenza"_s});
    m_ordine->setCurrentIndex(Ricerca::PerNome);
    // The rest serves only the search, which is locked when a list was handed over.
    if (m_daElenco)
        return;
    const std::vector<VoceLista> date = dateDelibere(db(), m_classe);
    for (CampoLista *lista : {m_dal, m_al}) {
        lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon); // thousands of days, all as wide
        riempiLista(lista, date);
    }
    riempiLista(m_disponibilita, db(),
                u"SELECT DISTINCT disponibilita FROM disponibilita_dichiarate WHERE disponibilita <> '' ORDER BY 1"_s);
    // Inserted after the query's values have been loaded, so that it stands first and is the
    // choice at the start.
    m_disponibilita->insertItem(0, u"(qualsiasi)"_s);
    for (CampoLista *lista : {m_dal, m_al, m_disponibilita})
        lista->setCurrentIndex(0);
}

} // namespace StampeMultiple
