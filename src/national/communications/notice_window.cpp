/*
 * Lets the user choose which parts of a record go into a notice, and hands the edited notice back
 * to the opener. The constructor copies the Notifica out of the opening data and builds its tick
 * boxes through casella(), which files them in m_caselle by flag. conferma() reads that same map
 * back into the notice, so a box made any other way would be left out of the result.
 */
#include "core/window.h"
#include "national/link/notices.h"
#include "ui/fields.h"

using namespace AlboUnico;

// Which parts of a record the national council is told of. It stores nothing: the notice goes back to its opener.
class frmParametri12 : public Finestra
{
public:
    frmParametri12(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    CampoSpunta *casella(const QString &nome, const QString &dati, Parte parte);
    void mostraScheda();
    void conferma();

    Notifica m_notifica;
    // Holds an entry for either FlSedeLegale or FlStudio, never both, as FlSTP decides. conferma()
    // therefore leaves the other of the two flags in parti as it came.
    std::map<Parte, CampoSpunta *> m_caselle;
    CampoMemo *m_note = conNome(u"txtAU_Note"_s, new CampoMemo);
};

static const Catalogo::Voce<frmParametri12> voce(u"frmParametri12", Area::Libera);

frmParametri12::frmParametri12(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_notifica(apertura.dati.come<Notifica>())
{
    setWindowTitle(u"Definizione Notifica CNO"_s);
    const bool stp = m_notifica.FlSTP;
    CampoSpunta *completa = casella(u"chkAU_AnagraficaCompleta"_s, u"dell'anagrafica completa"_s, FlCompleta);
    const Gruppo singole{
        u"Singoli dati",
        Colonna{casella(u"chkAU_Studio"_s, stp ? u"dei dati della sede legale"_s : u"dei dati dello studio"_s,
                        stp ? FlSedeLegale : FlStudio),
                casella(u"chkAU_Residenza"_s, u"dei dati della residenza"_s, FlResidenza),
                casella(u"chkAU_AltroRecapito"_s, u"dei dati altro recapito"_s, FlAltroRecapito),
                casella(u"chkAU_Corrispondenza"_s, u"dell'indirizzo di corrispondenza"_s, FlCorrispondenza),
                casella(u"chkAU_EmailPec"_s, u"dell'indirizzo email e/o PEC"_s, FlEmailPec),
                casella(u"chkAU_Altro"_s, u"altri dati"_s, FlAltro)}};
    QPushButton *scheda =
        pulsante(u"cmdAU_Scheda"_s, u"&Scheda AlboUnico"_s, u"frmAlboUnicoAna"_s, [this] { mostraScheda(); });
    scheda->setToolTip(u"Visualizza la scheda anagrafica su AlboUnico"_s);
    QPushButton *confermaTutto = pulsante(u"cmdAU_Conferma"_s, u"&Conferma"_s, [this] { conferma(); });
    disponi(this, Colonna{completa, singole, etichetta(u"&Note per il Consiglio Nazionale"_s, m_note), m_note,
                          Pulsanti{{scheda}, {confermaTutto, uscita(u"cmdAU_Annulla"_s, u"&Annulla"_s)}}});
    scheda->setVisible(m_notifica.confrontata);
    // A hidden box keeps the tick it got from casella(), so conferma() still passes on the
    // FlResidenza value that came with the notice.
    m_caselle[FlResidenza]->setVisible(!stp);
    m_note->imposta(m_notifica.Note);
    QGroupBox *riquadro = conNome(u"fraCdAlboUnico"_s, singole.riquadro());
    // The starting state is set by hand because toggled fires only on a change, and casella()
    // ticked the box before the connection below existed.
    riquadro->setDisabled(completa->isChecked());
    connect(completa, &CampoSpunta::toggled, riquadro, &QWidget::setDisabled);
}

CampoSpunta *frmParametri12::casella(const QString &nome, const QString &dati, Parte parte)
{
    auto *nuova = conNome(nome, new CampoSpunta(u"Invia notifica di variazione "_s + dati));
    nuova->setChecked(m_notifica.parti.testFlag(parte));
    return m_caselle[parte] = nuova;
}

void frmParametri12::mostraScheda()
{
    Catalogo::apri(sessione(), u"frmAlboUnicoAna"_s,
                   {.classe = m_notifica.FlSTP ? u"A"_s : u"C"_s,
                    .numero = m_notifica.NumIscrizione,
                    .testo = m_notifica.CodiceFiscale},
                   this);
}

void frmParametri12::conferma()
{
    QString note = m_note->toPlainText();
    // Checked before m_notifica is touched. A note of blanks alone counts as missing, and the tick
    // on FlAltro counts even while the group is disabled.
    esigi(!m_caselle[FlAltro]->isChecked() || !note.trimmed().isEmpty(),
          u"Occorre specificare per quali dati si intende inviare la notifica!"_s, m_note);
    for (const auto &[parte, casella] : m_caselle)
        m_notifica.parti.setFlag(parte, casella->isChecked());
    // toPlainText() separates lines with a bare \n, so "a\nb" is stored as "a\r\nb".
    m_notifica.Note = note.replace(u'\n', u"\r\n"_s);
    m_esito.dati = m_notifica;
    m_esito.confermato = true;
    accept();
}
