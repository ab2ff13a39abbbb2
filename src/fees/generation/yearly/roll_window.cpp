/*
 * Asks for the four values that put dues on a tax roll: kind, year, month and tax code. The
 * constructor fills the fields from the DatiRuolo it is opened with, and conferma checks them one
 * by one before it hands back a new DatiRuolo through m_esito.
 */
#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/common/roll.h"

using namespace Quote;

// The tax roll that dues go on. Opened with the DatiRuolo to propose; hands back those confirmed.
class frmQuoteRuolo : public Finestra
{
public:
    frmQuoteRuolo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();

    CampoLista *m_tipo = conNome(u"CmbTipoRuolo"_s, new CampoLista);
    CampoCifre *m_anno = new CampoCifre(u"FldAnno"_s);
    CampoCifre *m_mese = new CampoCifre(u"FldMese"_s, 2);
    CampoTesto *m_tributo = conNome(u"FldTributo"_s, new CampoTesto(4));
};

static const Catalogo::Voce<frmQuoteRuolo> voce(u"frmQuoteRuolo", Area::Quote);

frmQuoteRuolo::frmQuoteRuolo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Dati emissione ruolo"_s);
    setMinimumWidth(320); // for the title
    const auto proposti = apertura.dati.comeOVuoto<DatiRuolo>();
    const QString tipo = proposti.tipo.trimmed();
    // The proposed kind joins P and S so that imposta below finds it in the list; findData keeps
    // it from being listed twice when it is one of those two, and an empty one adds no entry.
    for (const QString &codice : {u"P"_s, u"S"_s, tipo}) { // a stored due may hold another one
        if (!codice.isEmpty() && m_tipo->findData(codice) < 0)
            m_tipo->aggiungi(DescrizioneTipoRuolo(codice), codice);
    }
    m_tipo->imposta(tipo);
    m_anno->setText(proposti.anno.trimmed());
    m_mese->setText(proposti.mese.trimmed());
    m_tributo->setText(proposti.tributo.trimmed());

    for (Campo *richiesto : std::array<Campo *, 4>{m_tipo, m_anno, m_mese, m_tributo})
        richiesto->segnaObbligatorio(true);

    QPushButton *conferma = pulsante(u"ButConferma"_s, u"&Conferma"_s, [this] { this->conferma(); });
    disponi(this,
            Colonna{
                Modulo{{u"Tipo &ruolo", m_tipo}, {u"Anno e &mese", Fila{m_anno, m_mese}}, {u"&Tributo", m_tributo}},
                Pulsanti{{}, {conferma, uscita(u"ButAnnulla"_s, u"&Annulla"_s)}},
            });
}

void frmQuoteRuolo::conferma()
{
    // A year or month of zero counts as missing, and the tax code must fill its four places
    // exactly.
    esigi(m_anno->intero() != 0, u"L'Anno è obbligatorio!"_s, m_anno, Icona::Nessuna);
    esigi(m_mese->intero() != 0, u"Il Mese è obbligatorio!"_s, m_mese, Icona::Nessuna);
    esigi(m_tipo->scelto(), u"Il Tipo ruolo è obbligatorio!"_s, m_tipo, Icona::Nessuna);
    esigi(m_tributo->testo().size() == 4, u"Il Tributo è obbligatorio!"_s, m_tributo, Icona::Nessuna);
    // Zeros are put in front to give fixed widths: month 3 is handed back as "03". The outcome has
    // to be complete before accept(), which closes the window.
    m_esito.dati = DatiRuolo{m_anno->text().rightJustified(4, u'0'), m_mese->text().rightJustified(2, u'0'),
                             m_tipo->codice().toString(), m_tributo->testo()};
    m_esito.confermato = true;
    accept();
}
