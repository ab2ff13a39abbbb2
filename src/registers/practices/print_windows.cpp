/*
 * Two windows that gather choices and hand them to StampeStudi, which writes the Word document
 * that is then shown. The first prints a certificate for the practice given at opening and lists
 * its members beforehand; the second prints a list of practices by initial letter, order and
 * dates. Both disable their print button for users without the print right. In the second, Setta()
 * keeps the fields in step with the options, and stampa() relies on that: a disabled letter field
 * counts as empty.
 */
#include "core/window.h"
#include "letters/engine/college_fields.h"
#include "letters/engine/show_document.h"
#include "letters/engine/signer_options.h"
#include "registers/practices/partners.h"
#include "registers/practices/practice_prints.h"
#include "ui/grid_values.h"
#include "ui/period.h"
#include "ui/progress.h"

// The certificate of the practice whose key and name it is given.
class frmcertasso : public Finestra
{
public:
    frmcertasso(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // One row per member, with the values in the order of the grid's columns: name, then type.
    QList<QVariantList> soci() const;
    void stampa();

    OpzioniFirma *m_firma = conNome(u"firma"_s, new OpzioniFirma(Qt::Horizontal));
    CampoSpunta *m_dettagliato = conNome(u"Check"_s, new CampoSpunta(u"Certificato &dettagliato"_s));
};

static const Catalogo::Voce<frmcertasso> voceCertificato(u"frmcertasso", Area::StudiAssociati);

frmcertasso::frmcertasso(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Certificati per Studi Associati"_s);
    auto *elenco =
        conNome(u"Grid_componenti"_s, new Griglia({{u"Nome"_s, u"Componente"_s, 36}, {u"Tipo"_s, u"Tipo"_s, 46}}));
    mostraValori(*elenco, db(), soci());
    QPushButton *avvia = pulsante(u"Stampa"_s, u"&Stampa"_s, [this] { stampa(); });
    avvia->setEnabled(sessione.utente.puo(Area::StudiAssociati, Stampare));
    QLabel *nome = conNome(u"descrizione"_s, new Scritta(apertura.nominativo));
    nome->setWordWrap(true);
    disponi(this, Colonna{Intestazione{{u"", nome}}, elenco, Gruppo{u"Firma", m_firma}, m_dettagliato,
                          Pulsanti{{}, {avvia, uscita(u"men_exit"_s)}}});
    m_firma->setFocus(); // in the list Enter would do nothing
}

QList<QVariantList> frmcertasso::soci() const
{
    std::vector<Record> tutti = Soci::di(db(), apertura().cdMatr);
    // Sorts by class code, not by the label shown, so the groups come as C, E, P, S. Being stable,
    // it keeps the order of Soci::di() within a class.
    std::ranges::stable_sort(tutti, {}, [](const Record &socio) { return socio.testo(u"cd_classe"); });
    // The hash is const, so looking up a code that isn't here gives an empty text and adds
    // nothing.
    const QHash<QString, QString> tipi{{u"C"_s, sessione().edizione.professione},
                                       {u"P"_s, u"Praticante"_s},
                                       {u"S"_s, u"Esterno"_s},
                                       {u"E"_s, u"Enti e Società"_s}};
    QList<QVariantList> righe;
    for (const Record &socio : tutti) {
        // Goes after the type: a member of class S with the flag set and register "Roma" reads
        // "Esterno - Iscritto Roma".
        const QString altrove =
            socio.vero(u"fl_professionista") ? u" - Iscritto "_s + socio.testo(u"registro") : QString();
        righe.append({u"%1 %2"_s.arg(socio.testo(u"cognome"), socio.testo(u"nome")),
                      QString(tipi[socio.testo(u"cd_classe")] + altrove)});
    }
    return righe;
}

void frmcertasso::stampa()
{
    // Chooses between two functions, not two values; the one chosen is called further down, after
    // the user's confirmation.
    const auto certificato =
        m_dettagliato->isChecked() ? StampeStudi::CertificatoDettagliato : StampeStudi::CertificatoSintetico;
    // The reservations are shown one per line and the user decides. Nothing has been written yet,
    // so a refusal leaves no document behind.
    if (const QStringList riserve = StampeStudi::riserve(db(), apertura().cdMatr); !riserve.isEmpty())
        proseguiSe(dialogo().confermaConNo(riserve.join(u'\n') + u"\nStampare comunque il certificato?"_s));
    const DocumentoWord scritto = certificato(sessione(), apertura().cdMatr, m_firma->firma());
    // Needs the finished document and the chosen signature, and warns before the document is
    // opened.
    CampiEnte::avvisaSeVacante(sessione(), scritto, m_firma->firma());
    mostraDocumento(sessione(), scritto, u"Certificato studio associato"_s);
}

// The practices with their members, as a Word document.
class frmStampaStudiAssociati : public Finestra
{
public:
    frmStampaStudiAssociati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void Setta();
    void stampa();

    CampoOpzioni *m_lettere =
        conNome(u"optLettere"_s,
                new CampoOpzioni({{u"&Tutti"_s, u"0"_s}, {u"&Dalla lettera"_s, u"1"_s}}, u"0"_s, Qt::Horizontal));
    CampoTesto *m_dalla = conNome(u"txtLettera0"_s, new CampoTesto(1));
    CampoTesto *m_alla = conNome(u"txtLettera1"_s, new CampoTesto(1));
    CampoSpunta *m_senzaCessati = conNome(u"chkEscludiCessati"_s, new CampoSpunta(u"&Escludi gli studi cessati"_s));
    // The values are column names and go to the print as they are. Setta() recognises dates by the
    // prefix dt_, so a new date order must keep to it.
    CampoOpzioni *m_ordine =
        conNome(u"optOrdinamento"_s, new CampoOpzioni({{u"De&nominazione"_s, u"ds_descrizione"_s},
                                                       {u"Data &costituzione"_s, u"dt_istituzione"_s},
                                                       {u"Data cessa&zione"_s, u"dt_cessazione"_s},
                                                       {u"Codice &Progressivo"_s, u"cd_gruppo"_s}},
                                                      u"ds_descrizione"_s));
    CampoData *m_dal = conNome(u"mskData0"_s, new CampoData);
    CampoData *m_al = conNome(u"mskData1"_s, new CampoData);
    QGroupBox *m_date = nullptr;
};

// The print menu of frmAssociati opens the window by this name.
static const Catalogo::Voce<frmStampaStudiAssociati> voceElenco(u"frmStampaStudiAssociati", Area::StudiAssociati);

frmStampaStudiAssociati::frmStampaStudiAssociati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa elenco studi associati"_s);
    // The full range is only a proposal: with "Tutti" the fields are disabled and their letters
    // are not passed on.
    m_dalla->imposta(u"A"_s);
    m_alla->imposta(u"Z"_s);
    const Gruppo date{u"Ricerca per Date", Modulo{{u"dal", m_dal}, {u"al", m_al}}};
    // Setta() dereferences m_date, so it must be set before the first call at the end.
    m_date = conNome(u"fraDate"_s, date.riquadro());
    QPushButton *avvia = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { stampa(); });
    avvia->setEnabled(sessione.utente.puo(Area::StudiAssociati, Stampare));
    disponi(this, Colonna{Gruppo{u"Studi", Colonna{Fila{m_lettere, m_dalla, etichetta(u"alla &Lettera"_s, m_alla),
                                                        m_alla, Spazio{}},
                                                   m_senzaCessati}},
                          Fila{Gruppo{u"Ordinamento", m_ordine}, date}, Pulsanti{{}, {avvia, uscita()}}});
    quando(m_lettere, &CampoOpzioni::cambiata, [this] { Setta(); });
    quando(m_ordine, &CampoOpzioni::cambiata, [this] { Setta(); });
    // The signals come only with a change, so the starting state has to be applied by hand.
    Setta();
}

void frmStampaStudiAssociati::Setta()
{
    m_dalla->setEnabled(m_lettere->valore() == u"1"_s);
    m_alla->setEnabled(m_dalla->isEnabled());
    // On for ordering by date of constitution or of cessation, off for name and progressive
    // number.
    m_date->setEnabled(m_ordine->valore().toString().startsWith(u"dt_"));
}

void frmStampaStudiAssociati::stampa()
{
    // Checked before the wait cursor appears and before anything is read for the print.
    esigiPeriodo(m_dal, m_al);
    // An empty letter stands for no limit, so that "Tutti" doesn't turn into A to Z and lose names
    // starting with a digit.
    const auto lettera = [](const CampoTesto *campo) { return campo->isEnabled() ? campo->testo() : QString(); };
    // Filled by position: swapping the two letters or the two dates would still compile.
    const StampeStudi::Scelta scelta{
        lettera(m_dalla), lettera(m_alla), m_senzaCessati->isChecked(), m_ordine->valore().toString(),
        m_dal->data(),    m_al->data()};
    // Has to be a named object: it lasts until the end of the method, while a temporary would be
    // gone before the document is written.
    const Clessidra attesa;
    mostraDocumento(sessione(), StampeStudi::elenco(sessione(), scelta), u"Elenco studi associati"_s);
}
