/*
 * Builds the boxes in which a search of members is described and reads them back as a
 * CriteriaPersona. One line is in sight; a toggle button unfolds addresses, sex, e-mail and
 * section below it, and goes bold when something set there is folded away. The constructor fills
 * the lists, lays everything out, proposes a register and ends by emptying the panel, which needs
 * all the boxes in place. Register, number and section stay out of criteri() and have getters of
 * their own. Clearing the panel leaves the chosen register as it is.
 */
#include "registers/members/search/search_panel.h"

#include "core/setting_names.h"
#include "registers/members/search/search.h"
#include "ui/layout.h"
#include "ui/lists.h"

namespace {

// A box for so many letters; more can be typed into it.
CampoTesto *casella(const QString &nome, int lettere)
{
    // The width is the letters times the font's average, plus 16 pixels: 6 letters of 7 pixels
    // give 58. With the maximum equal to the minimum, the layout can't stretch the box.
    auto *campo = conNome(nome, new CampoTesto);
    campo->setMinimumWidth(lettere * campo->fontMetrics().averageCharWidth() + 16);
    campo->setMaximumWidth(campo->minimumWidth());
    return campo;
}

// One that takes the room that its row has left.
CampoTesto *casellaElastica(const QString &nome, int almeno)
{
    // Only the upper limit is lifted again, so the box still can't shrink below its letters.
    CampoTesto *campo = casella(nome, almeno);
    campo->setMaximumWidth(QWIDGETSIZE_MAX);
    return campo;
}

} // namespace

PannelloCriteri::PannelloCriteri(const Sessione &sessione, Parole parole)
    : m_sessione(sessione),
      m_cognome(casellaElastica(u"TxtCognome"_s, 12)),
      m_nome(casellaElastica(u"TxtNome"_s, 10)),
      m_codiceFiscale(casella(u"TxtCodiceFiscale"_s, 19)),
      m_numero(conNome(u"txtMatricola"_s, new CampoNumero)),
      m_registro(conNome(u"anagrafiche"_s, new CampoLista)),
      m_tuttiRegistri(conNome(u"Checkana"_s, new CampoSpunta(u"&Tutti"_s))),
      m_apri(conNome(u"cmdAltriCampi"_s, new QToolButton)),
      m_piega(new QWidget),
      m_comuneStudio(casellaElastica(u"citta"_s, 24)),
      m_capStudio(casella(u"cap"_s, 6)),
      m_provinciaStudio(casella(u"Prov"_s, 4)),
      m_comuneResidenza(casellaElastica(u"cittares"_s, 24)),
      m_capResidenza(casella(u"capres"_s, 6)),
      m_provinciaResidenza(casella(u"ProvRes"_s, 4)),
      m_sesso(conNome(u"cmbSesso"_s, new CampoLista)),
      m_email(conNome(u"cmbEmail"_s, new CampoLista)),
      m_settore(conNome(u"cmbSettore"_s, new CampoLista))
{
    const bool ricerca = parole == Ricerca;
    m_numero->setMaxLength(8);
    m_numero->setFixedWidth(9 * fontMetrics().averageCharWidth() + 16);
    // The empty entry comes first because svuota() goes back to index 0, which must mean either
    // sex.
    for (const QString &sesso : {u""_s, u"M"_s, u"F"_s})
        m_sesso->aggiungi(sesso, sesso);
    // The choice window gets the first 6 entries of vociEmail(), the search 7, or 9 with the
    // setting. The code of an entry is its position there, so reordering that table changes what a
    // code stands for.
    const int voci = !ricerca ? 6 : sessione.impostazioni(Impostazioni::PecQza04) ? 9 : 7;
    // -1 is no criterion, as in criteri() when nothing is chosen; 0 is already the first real
    // entry.
    m_email->aggiungi({}, -1);
    for (int i = 0; i < voci; ++i)
        m_email->aggiungi(CriteriPersona::vociEmail()[i], i);

    auto *nomeSezione = conNome(u"lblSezione"_s, etichetta(u"S&ezione"_s, m_settore));
    if (ricerca) {
        for (const auto &[testo, codice] : settoriRicerca(sessione))
            m_settore->aggiungi(testo, codice);
    }
    // A list of one entry leaves nothing to choose. In the choice window it's empty, so the label
    // and the box go there too.
    if (m_settore->count() < 2) {
        nomeSezione->hide();
        m_settore->hide();
    }

    m_apri->setText(u"A&ltri campi"_s);
    m_apri->setToolTip(u"Recapiti, residenza, sesso, e-mail"_s);
    m_apri->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    m_apri->setArrowType(Qt::RightArrow);
    m_apri->setAutoRaise(true);
    m_apri->setCheckable(true);
    // By default a tool button takes the focus with Tab but not with a click; this allows both.
    m_apri->setFocusPolicy(Qt::StrongFocus);

    disponi(m_piega, Quadro{
                         {{ricerca ? u"Località Recapito Professionale" : u"Citta' Studio", m_comuneStudio},
                          {u"C.A.P.", m_capStudio},
                          {u"Prov.", m_provinciaStudio},
                          {u"Sesso", Fila{m_sesso, nomeSezione, m_settore, Spazio{}}}},
                         {{ricerca ? u"Località Residenza" : u"Citta' Residenza", m_comuneResidenza},
                          {u"C.A.P.", m_capResidenza},
                          {u"Prov.", m_provinciaResidenza},
                          {ricerca ? u"E-Mail / PEC" : u"E-Mail", Fila{m_email, Spazio{}}}},
                     });
    m_piega->layout()->setContentsMargins(0, 0, 0, 0);
    // Hidden explicitly, so that isHidden() is true from the start: segnalaNascosti() relies on it
    // before the window is ever shown.
    m_piega->hide();
    disponi(this, Colonna{Fila{etichetta(u"&Cognome"_s, m_cognome), m_cognome, etichetta(u"&Nome"_s, m_nome), m_nome,
                               etichetta(u"Codice &Fiscale"_s, m_codiceFiscale), m_codiceFiscale,
                               etichetta(u"N. Iscri&zione"_s, m_numero), m_numero, m_registro, m_tuttiRegistri, m_apri},
                          m_piega});
    layout()->setContentsMargins(0, 0, 0, 0);

    connect(m_apri, &QToolButton::toggled, this, [this](bool aperti) {
        m_piega->setVisible(aperti);
        m_apri->setArrowType(aperti ? Qt::DownArrow : Qt::RightArrow);
        segnalaNascosti();
    });
    preparaRegistri();
    svuota();
}

void PannelloCriteri::preparaRegistri()
{
    // With a single register there is nothing to choose, so the list isn't even filled.
    if (m_sessione.collegio.numeroAlbi < 2)
        return nascondiRegistri();
    // Number 0 is left out because nrAlbo() uses it for all registers.
    riempiLista(m_registro, m_sessione.db,
                u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0 ORDER BY nr_albo"_s);
    m_registro->setFixedWidth(14 * fontMetrics().averageCharWidth() + 16);
    m_registro->view()->setMinimumWidth(m_registro->view()->sizeHintForColumn(0) + 24);
    const QVariant proposto = m_sessione.db.valore(u"SELECT nr_albo FROM tb_collegio_setup WHERE fl_default"_s);
    // Without a default register the search starts on all of them.
    m_tuttiRegistri->setChecked(proposto.isNull());
    // Called by hand, as the signal is connected only at the end. It selects the first entry, so
    // it has to come before the default is set: with default 2, the list goes to its first
    // register and then to 2. The other way round the default would be lost.
    scegliRegistro();
    if (!proposto.isNull())
        m_registro->imposta(proposto);
    connect(m_tuttiRegistri, &QCheckBox::toggled, this, [this] { scegliRegistro(); });
}

void PannelloCriteri::nascondiRegistri()
{
    m_registro->hide();
    m_tuttiRegistri->hide();
}

void PannelloCriteri::scegliRegistro()
{
    const bool tutti = m_tuttiRegistri->isChecked();
    m_registro->setEnabled(!tutti);
    // Index -1 leaves no register chosen. Unticking the box goes to the first register, not back
    // to the one chosen before.
    m_registro->setCurrentIndex(tutti ? -1 : 0);
}

CriteriPersona PannelloCriteri::criteri() const
{
    // Designated initializers have to follow the order in which CriteriPersona declares its
    // fields; a field moved there must move here too.
    return {.cognome = m_cognome->text(),
            .nome = m_nome->text(),
            .codiceFiscale = m_codiceFiscale->text(),
            .sesso = m_sesso->currentText(),
            .comuneStudio = m_comuneStudio->text(),
            .capStudio = m_capStudio->text(),
            .provinciaStudio = m_provinciaStudio->text(),
            .comuneResidenza = m_comuneResidenza->text(),
            .capResidenza = m_capResidenza->text(),
            .provinciaResidenza = m_provinciaResidenza->text(),
            .email = m_email->scelto() ? m_email->codice().toInt() : -1};
}

void PannelloCriteri::svuota()
{
    svuotaDigitati();
    for (CampoTesto *campo : {m_comuneResidenza, m_provinciaStudio, m_capResidenza, m_provinciaResidenza})
        campo->clear();
    m_sesso->setCurrentIndex(0);
    m_email->setCurrentIndex(0);
    // An empty list has no index 0, hence -1 in the choice window.
    m_settore->setCurrentIndex(m_settore->count() > 0 ? 0 : -1);
    // Comes last, when the boxes are already empty; otherwise the button would stay bold for
    // criteria that are gone.
    segnalaNascosti();
}

void PannelloCriteri::svuotaDigitati()
{
    for (CampoTesto *campo : {m_cognome, m_nome, m_codiceFiscale, m_comuneStudio, m_capStudio})
        campo->clear();
    m_numero->clear();
}

// A criterion that can't be seen must not narrow the search unnoticed.
void PannelloCriteri::segnalaNascosti()
{
    // Works on a copy: surname, name and tax code are in sight anyway, so they are blanked, and
    // whatever the description still says comes from the fold. The section isn't part of the
    // criteria and is added by its code. With a province set, folding makes the button bold and
    // unfolding makes it plain again.
    CriteriPersona nascosti = criteri();
    nascosti.cognome = nascosti.nome = nascosti.codiceFiscale = QString();
    const bool attivi = m_piega->isHidden() && !(nascosti.descrizione() + settore()).isEmpty();
    QFont carattere = font();
    carattere.setBold(attivi);
    m_apri->setFont(carattere);
}
