/*
 * Asks for a year, the categories and optionally an amount, and returns them as a
 * SceltaElencoQuote in the window's result. Nothing is returned as confirmed until conferma has
 * passed its checks, so the caller can go by the confermato flag. The queries and printing are
 * left to the caller.
 */
#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/menu/fee_lists.h"
#include "ui/fields.h"

using namespace Quote;

// Which dues to list: hands back a SceltaElencoQuote.
class frmQuoteStampa : public Finestra
{
public:
    frmQuoteStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();

    CampoCifre *m_anno = new CampoCifre(u"FldAnno"_s);
    CampoSpunta *m_albo = conNome(u"fl_albo"_s, new CampoSpunta(u"Iscritti all'&Ravi"_s));
    CampoSpunta *m_elenco = conNome(u"fl_elenco"_s, new CampoSpunta(u"Iscritti all'&Elenco Speciale"_s));
    CampoSpunta *m_praticanti = conNome(u"fl_praticante"_s, new CampoSpunta(u"&Praticanti"_s));
    CampoSpunta *m_societa = conNome(u"fl_stp"_s, new CampoSpunta(u"Società &tra Professionisti"_s));
    CampoSpunta *m_perImporto = conNome(u"chkImportoQuota"_s, new CampoSpunta(u"&Importo Quota"_s));
    CampoImporto *m_importo = new CampoImporto(u"txtImportoQuota"_s);
};

// The fee menu opens this window by this exact name.
static const Catalogo::Voce<frmQuoteStampa> voce(u"frmQuoteStampa", Area::Quote);

frmQuoteStampa::frmQuoteStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Parametri di stampa"_s);
    m_anno->imposta(dialogo().oggi().year());
    m_importo->setToolTip(u"Importo = 0 seleziona tutte le quote"_s);
    // Empties the amount at each change of the box, so a value typed earlier can't remain as a
    // filter once the box is cleared.
    const auto perImporto = [this](bool si) {
        m_importo->setEnabled(si);
        m_importo->impostaImporto({});
    };
    // Called by hand because toggled fires on a change only, and the box starts clear.
    perImporto(false);
    quando(m_perImporto, &QCheckBox::toggled, perImporto);
    QPushButton *stampa = pulsante(u"ButConferma"_s, u"&Stampa"_s, [this] { conferma(); });
    disponi(this, Colonna{Modulo{{u"A&nno", m_anno}}, m_albo, m_elenco, m_praticanti, m_societa,
                          Fila{m_perImporto, m_importo, Spazio{}},
                          Pulsanti{{}, {stampa, uscita(u"ButAnnulla"_s, u"&Annulla"_s)}}});
    // Hidden but still read by conferma, where it counts as not chosen.
    m_elenco->setHidden(sessione.edizione.e({u"MERIDANT"}));
}

void frmQuoteStampa::conferma()
{
    SceltaElencoQuote scelta{m_anno->intero(), m_albo->isChecked(), m_elenco->isChecked(), m_praticanti->isChecked(),
                             m_societa->isChecked()};
    // Zero and a wrong year get different messages: 0 is reported as missing, 1899 as wrong.
    esigi(scelta.anno != 0, u"L'Anno è obbligatorio!"_s, m_anno, Icona::Nessuna);
    esigi(scelta.anno >= 1900, u"L'Anno è errato!"_s, m_anno, Icona::Nessuna);
    esigi(scelta.albo || scelta.elenco || scelta.praticanti || scelta.societa,
          u"Occorre selezionare almeno una categoria di iscritti!"_s, m_albo, Icona::Nessuna);
    // Zero leaves the optional unset, which means dues of any amount.
    if (const auto importo = m_importo->importo(); importo != Euro())
        scelta.importo = importo;
    m_esito.dati = scelta;
    m_esito.confermato = true;
    accept();
}
