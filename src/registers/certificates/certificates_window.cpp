/*
 * Shows the certificates offered to one person and prints the one chosen. The constructor reads
 * the person and the list of types, then each change of selection goes through scegli, which
 * enables the print button only for a type that fits his state. stampa reads the person again,
 * checks the type against that fresh reading, turns the controls into a Richiesta and hands it to
 * the builder for members or for trainees. Questions to the user and the storing of the
 * certificate date come before the letter is built.
 */
#include "core/window.h"
#include "letters/engine/college_fields.h"
#include "letters/engine/letter_templates.h"
#include "letters/engine/show_document.h"
#include "letters/engine/signer_options.h"
#include "registers/certificates/certificates.h"
#include "ui/progress.h"

using namespace Certificati;

namespace {

const QString invito = u"Selezionare il certificato desiderato ..."_s;
const QString incompatibile = u"Il certificato selezionato e' incompatibile con lo stato corrente !"_s;

} // namespace

// The certificates of one person. Opened with his class, C or P, and his record key.
class frm04 : public Finestra
{
public:
    frm04(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QString titolo() const;
    void collega();
    void scegli();
    void stampa();

    // Read once when the window opens. It must stay declared before m_tipi, whose initialiser uses
    // its praticante flag.
    const Intestatario m_chi;
    // In the same order as the rows of m_elenco: scegli and stampa use the row number as the index
    // here. Sorting or filtering the list alone would select the wrong type.
    const std::vector<Tipo> m_tipi;
    QListWidget *m_elenco = conNome(u"lista_cert"_s, new QListWidget);
    QLabel *m_scelto = conNome(u"descrivi_op"_s, new Scritta(invito));
    OpzioniFirma *m_firma = conNome(u"firma"_s, new OpzioniFirma(Qt::Vertical));
    CampoOpzioni *m_carta =
        conNome(u"legale"_s, new CampoOpzioni({{u"Carta semplice"_s, u"0"_s}, {u"Carta legale"_s, u"1"_s}}, u"0"_s));
    CampoSpunta *m_intestazione = conNome(u"intesta"_s, new CampoSpunta(u"&Intestazione"_s));
    CampoSpunta *m_bollo = conNome(u"sscUsoBollo"_s, new CampoSpunta(u"Uso &bollo"_s));
    QPushButton *m_stampa = pulsante(u"Stampa"_s, u"&Stampa"_s, [this] { stampa(); });
};

static const Catalogo::Voce<frm04> voce(u"frm04", Area::Libera);

frm04::frm04(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_chi(leggi(sessione, apertura.classe == u"P", apertura.cdMatr, apertura.elencoSpeciale)),
      m_tipi(tipi(db(), m_chi.praticante))
{
    setWindowTitle(titolo());
    for (const Tipo &tipo : m_tipi)
        m_elenco->addItem(tipo.nome);
    m_elenco->setMinimumWidth(fontMetrics().averageCharWidth() * 60);
    m_scelto->setWordWrap(true);
    // Set before collega connects the signals, so that restoring the stored choice doesn't write
    // it back.
    m_intestazione->setChecked(opzione(db(), u"cd_intestazione"_s));
    m_stampa->setEnabled(false);
    const Colonna contenuto{
        Intestazione{{u"Nominativo", conNome(u"nomecognome"_s, new Scritta(m_chi.nominativo))},
                     {u"Stato attuale", conNome(u"statoa"_s, new Scritta(m_chi.testoStato))}},
        Fila{Gruppo{u"Certificati a disposizione", m_elenco},
             Colonna{Gruppo{u"Firma", m_firma}, Gruppo{u"Opzioni", Colonna{m_intestazione, m_carta, m_bollo}},
                     Spazio{}}},
        m_scelto,
        Pulsanti{{}, {m_stampa, uscita(u"esci"_s, u"&Uscita!"_s)}},
    };
    disponi(this, contenuto);
    m_carta->setVisible(!m_chi.praticante); // no certificate of a trainee names the paper
    collega();
    if (!m_chi.conStato)
        dialogo().mostra(u"Non risulta alcuno stato per "_s + m_chi.nominativo, Icona::Avviso);
}

QString frm04::titolo() const
{
    if (!m_chi.conStato)
        return sessione().collegio.nome;
    if (m_chi.praticante)
        return u"Stampa Certificati - Registro Praticanti"_s;
    return (m_chi.elencoSpeciale ? u"Stampa Certificati - Elenco Speciale "_s : u"Stampa Certificati - Ravi "_s)
           + sessione().edizione.professionisti;
}

void frm04::collega()
{
    quando(m_elenco, &QListWidget::itemSelectionChanged, [this] { scegli(); });
    quando(m_intestazione, &QCheckBox::toggled, [this](bool si) {
        ricordaOpzione(sessione(), u"cd_intestazione"_s, si);
        scegli();
    });
    // With stamp duty the heading can't be chosen, though the box keeps its tick for when the duty
    // is taken off. For a member, certificatoIscritto writes the heading itself in that case.
    quando(m_bollo, &QCheckBox::toggled, [this](bool si) {
        m_intestazione->setEnabled(!si);
        scegli();
    });
    quando(m_carta, &CampoOpzioni::cambiata,
           [this] { ricordaOpzione(sessione(), u"cd_carta"_s, m_carta->valore().toInt() != 0); });
}

void frm04::scegli()
{
    const QModelIndexList scelte = m_elenco->selectionModel()->selectedRows();
    // Null when no row is selected: the button goes off and the invitation returns, but without
    // the message on incompatibility, which is for a type that was really chosen.
    const Tipo *tipo = scelte.isEmpty() ? nullptr : &m_tipi[size_t(scelte.front().row())];
    const bool adatto = tipo && tipo->adatto(m_chi);
    m_stampa->setEnabled(adatto);
    m_scelto->setText(adatto ? u"Selezionato certificato di "_s + tipo->nome + u"..."_s : invito);
    // Comes last, so that the button and the text are already right when it refuses.
    esigi(adatto || !tipo, incompatibile);
}

void frm04::stampa()
{
    // The button is enabled only while a fitting row is selected. Without a selection row() would
    // be -1, and at() throws where an index in brackets would read outside the vector.
    const Tipo &tipo = m_tipi.at(size_t(m_elenco->selectionModel()->selectedRows().value(0).row()));
    // Another workstation may have cancelled him since the window opened.
    const Intestatario adesso = leggi(sessione(), m_chi.praticante, m_chi.cdMatr, m_chi.elencoSpeciale);
    esigi(tipo.adatto(adesso), incompatibile);
    // With stamp duty "certis5.doc" becomes "bcertis5.doc", and this longer name is the one that
    // the checks below and the builder see.
    const Richiesta richiesta{.modello = m_bollo->isChecked() ? u'b' + tipo.modello : tipo.modello,
                              .firma = m_firma->firma(),
                              .usoBollo = m_bollo->isChecked(),
                              .cartaLegale = m_carta->valore().toInt() != 0,
                              .elencoSpeciale = m_chi.elencoSpeciale};
    // Checked before the questions, so that a missing template neither troubles the user nor
    // leaves a certificate date stored for a letter that can't be printed.
    esigi(ModelliLettera::esiste(sessione(), richiesta.modello), u"Non esiste la stampa di questo certificato !"_s);
    if (const QString dubbio = riserva(db(), adesso, richiesta.modello); !dubbio.isEmpty())
        proseguiSe(dialogo().confermaConNo(dubbio + u"\nStampare comunque il certificato?"_s));
    // Only for a trainee in state FP who had no certificate date when the window opened. The
    // question stands last in the condition, so a user without the right to modify trainees isn't
    // asked.
    if (m_chi.tirocinioFinito() && !m_chi.dataCertificato.isValid()
        && sessione().utente.puo(Area::Praticanti, Modificare)
        && dialogo().conferma(u"Vuoi memorizzare la data di stampa del certificato?"_s)) {
        memorizzaDataCertificato(sessione(), m_chi.cdMatr);
        m_esito.confermato = true;
    }

    const Clessidra attesa;
    // A trainee's letter is built from the person already read; a member's gets only the key and
    // reads his row anew.
    const Lettera lettera = m_chi.praticante ? certificatoPraticante(sessione(), m_chi, richiesta)
                                             : certificatoIscritto(sessione(), m_chi.cdMatr, richiesta);
    CampiEnte::avvisaSeVacante(sessione(), lettera.documento(), richiesta.firma);
    mostraDocumento(sessione(), lettera.documento(), u"Certificato"_s);
}
