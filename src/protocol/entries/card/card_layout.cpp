/*
 * Builds the card in two columns, with the entry's own boxes on the left and the parties, topics
 * and attachments on the right. The constructor first lays out the rows through dati(), testata()
 * and argomenti(), which also create the buttons and the boxes that depend on the register. The
 * prepara functions then fill the lists, set lengths and labels, hide unneeded rows and connect
 * the checks.
 */
#include "core/setting_names.h"
#include "protocol/entries/card/card.h"
#include "protocol/service/rights.h"
#include "ui/lists.h"

// How the card is built; card.cpp says what it does.
namespace Protocollo {

SchedaVoce::SchedaVoce(Finestra &finestra, const QString &tipo, const Regime &regime)
    : m_finestra(finestra),
      m_sessione(finestra.sessione()),
      m_registro{.tipo = tipo},
      m_regime(regime),
      m_campi(m_sessione.schema.tabella(m_registro.tabella())),
      m_parti(conNome(u"panMittenteDest"_s, new PannelloMittDest(finestra, tipo))),
      m_allegati(new PannelloAllegati(finestra)),
      m_multiplo(conNome(u"panMultiplo"_s,
                         new PannelloMultiplo(finestra, [this](bool grande) { m_sinistra->setHidden(grande); })))
{
    // The callback handed to PannelloMultiplo above looks at m_sinistra only when it runs, so it
    // must not be called before this line.
    m_sinistra = Colonna{dati(), m_emergenza}.widget();
    QWidget *destra = Colonna{m_parti, m_multiplo, argomenti(), m_allegati}.widget();
    auto *fila = new QHBoxLayout(this);
    fila->setContentsMargins({});
    fila->setSpacing(14);
    fila->addWidget(m_sinistra, 1);
    fila->addWidget(destra, 1);

    // These come after the layout because they change labels and rows that it has just made.
    preparaArchivio();
    preparaPersonalizzato();
    preparaControlli();
}

Elemento SchedaVoce::testata()
{
    m_anno->soloLettura(true);
    m_mese->soloLettura(true);
    // Up to seven digits and an optional question mark, so that an expected number such as
    // "1234567?" is accepted too.
    m_numero->accetta(u"\\d{0,7}\\??"_s);
    m_annullato->setStyleSheet(u"color: #B3261E; font-weight: bold;"_s);
    m_emergenza->setStyleSheet(u"color: #B3261E;"_s);
    m_emergenza->setWordWrap(true);
    return Fila{m_numero,   etichetta(u"Anno"_s, m_anno), m_anno, etichetta(u"Mese"_s, m_mese), m_mese, Spazio(),
                m_annullato};
}

Elemento SchedaVoce::dati()
{
    const auto con = [](QWidget *primo, const QString &testo, QWidget *secondo) {
        return Fila{primo, etichetta(testo, secondo), secondo};
    };
    m_mezzi = m_finestra.pulsante(u"cmdMezziSped"_s, u"Mezzi sped."_s, [this] { gestisciMezzi(); });
    m_mezzo->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    // Collected in a vector because the last rows depend on the register.
    std::vector<Modulo::Voce> voci{
        {u"Protocollo", testata()},
        {u"Data Protocollo",
         con(m_dataProtocollo, m_registro.tipo == u"OUT" ? u"Data Sped."_s : u"Data Ricev."_s, m_dataRicevSped)},
        {u"Data Riferimento", con(m_dataRiferimento, u"Num. Riferimento"_s, m_riferimento)},
        {u"&Oggetto", m_oggetto},
        {u"Mezzo Spedizione", Fila{m_mezzo, m_mezzi}},
        {u"Posizione Archivio", m_archivio},
        {u"Unità Organizzativa", m_unita},
        {u"Campo personalizzato", m_personalizzato}};
    // Internal registers get the source box and leave m_fascicoli and m_annotazioni null; code
    // that uses those two must check for that first.
    if (m_registro.interno()) {
        voci.emplace_back(u"Fonte", m_campi.crea(u"fonte"_s, u"sf_mskFonte"_s)->widget());
    } else {
        m_fascicoli = new CampoFascicoli(m_sessione, &m_finestra,
                                         m_sessione.impostazioni(Impostazioni::ProtocolloFascicoliMultipli));
        m_annotazioni = m_campi.crea<CampoMemo>(u"note_ext"_s, u"sf_txtAnnotazioniExt"_s);
        voci.emplace_back(u"Fascicolo", m_fascicoli);
        voci.emplace_back(u"Annotazioni", m_annotazioni);
    }
    return Modulo(voci);
}

Elemento SchedaVoce::argomenti()
{
    m_contenuti =
        m_finestra.pulsante(u"cmdContenuti"_s, u"Argomen&ti (Classificazione)"_s, [this] { scegliArgomenti(); });
    // Room for four lines of text and 8 pixels more: with a font 16 high, 72 pixels.
    m_argomenti->setFixedHeight(fontMetrics().height() * 4 + 8);
    m_argomenti->setFocusPolicy(Qt::ClickFocus);
    const Gruppo gruppo{u"Argomenti", Fila{m_argomenti, Colonna{m_contenuti, Spazio()}}};
    gruppo.riquadro()->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    return gruppo;
}

void SchedaVoce::preparaArchivio()
{
    // This client gets a single fixed value, with no empty row and no values from earlier entries.
    if (m_sessione.collegio.codiceCliente == u"QZA-11") {
        m_archivio->addItem(u"ATTI"_s);
    } else {
        // Offers the values already used in the register, each once; with the setting off only the
        // empty row is there.
        if (m_sessione.impostazioni(Impostazioni::CaricaComboArchivio))
            riempiLista(m_archivio, m_sessione.db,
                        u"SELECT DISTINCT archivio FROM prot_registrazione WHERE archivio <> '' ORDER BY 1"_s);
        m_archivio->insertItem(0, QString());
    }
    m_archivio->ancheAltro();
    auto *casella = new CampoTesto(30);
    casella->soloMaiuscole();
    // The combo box takes ownership of the line edit, so it must not be deleted elsewhere.
    m_archivio->setLineEdit(casella);
}

void SchedaVoce::preparaPersonalizzato()
{
    constexpr int lunghezzaUsuale = 50;
    const QMap<QString, std::pair<QString, int>> deiClienti{{u"QZA-27"_s, {u"Rif."_s, 10}},
                                                            {u"MORVESSA"_s, {u"Note"_s, 250}}};
    // A client not in the map gets an empty label and length 0.
    auto [testo, lunghezza] = deiClienti.value(m_sessione.collegio.codiceCliente);
    if (const QString scelto = m_sessione.impostazioni(Impostazioni::ProtocolloCampoPersonalizzato).trimmed();
        !scelto.isEmpty()) {
        // A label in the settings replaces both the client's label and its length, so 250 from the
        // map does not survive here.
        testo = scelto;
        lunghezza = m_sessione.impostazioni(Nota{Impostazioni::ProtocolloCampoPersonalizzato.nome}).toInt();
    }
    // A length of 0, also the result of a note that is not a number, becomes 50. The limit already
    // set on the box is never exceeded: 250 on a box limited to 100 gives 100.
    m_personalizzato->setMaxLength(
        std::min(lunghezza > 0 ? lunghezza : lunghezzaUsuale, m_personalizzato->maxLength()));
    etichettaDi(m_personalizzato)->setText(testo);
    // Without a label the row is hidden.
    mostraRiga(m_personalizzato, !testo.isEmpty());
}

void SchedaVoce::preparaControlli()
{
    const Condizione unita = sqlUnitaOperatore(m_sessione);
    riempiLista(m_unita, m_sessione.db, unita.testo, unita.valori);
    // The unit row is shown only if there is a valid date for the organisational units.
    mostraRiga(m_unita, DataUnitaOrganizzative(m_sessione).isValid());
    m_riferimento->soloMaiuscole();
    m_dataProtocollo->seErrato(u"Data di protocollo non valida!"_s);
    // textChanged also fires when code sets the date, so the unit list follows mostra() and
    // aggiornaGiorno() as well as typing.
    m_finestra.quando(m_dataProtocollo, &QLineEdit::textChanged, [this] { aggiornaUnita(); });
    m_finestra.quandoLascia(m_dataProtocollo, [this] {
        // The check takes a fresh voce() so that it sees the date just typed; a card that is only
        // read is not checked.
        if (m_scrive)
            ControllaDataProtocollo(m_sessione, voce(), m_regime);
    });
    // The pointer is captured by value, so each handler keeps its own box after the loop ends.
    for (CampoData *data : {m_dataRicevSped, m_dataRiferimento})
        m_finestra.quandoLascia(data, [data] { data->esigiLeggibile(); });
}

} // namespace Protocollo
