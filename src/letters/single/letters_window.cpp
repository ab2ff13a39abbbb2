/*
 * Shows the templates suited to one kind of subject and writes the chosen one. The opener's tag
 * selects a Genere, which supplies the template prefix, the queries for name and state, and the
 * function that composes the letter. On printing, the window's choices are gathered into
 * DatiLettera and composed; the document is then shown, or turned into PDF and forwarded if the
 * user asked for it and the letter is complete.
 */
#include "core/setting_names.h"
#include "core/window.h"
#include "letters/engine/college_fields.h"
#include "letters/engine/letter_templates.h"
#include "letters/engine/letters.h"
#include "letters/engine/outputs_panel.h"
#include "letters/engine/pdf_documents.h"
#include "letters/engine/show_document.h"
#include "registers/common/status/traineeship.h"
#include "ui/progress.h"

#include <QButtonGroup>

namespace {

// What the window writes letters for. The opener names it by its tag, in Passaggio::operazione.
struct Genere
{
    QString tag;
    QString prefisso; // of the templates
    QString nome; // query of the subject's name
    QString stato; // query of his status code
    Lettera (*componi)(const Sessione &, const DatiLettera &);
};

// The table is static because the window keeps a reference to its row. An unknown tag throws, and
// the window is not built.
const Genere &genereDi(const QString &tag)
{
    static const QString iscritto = u"SELECT ds_nome || ' ' || ds_cognome FROM ragioniere WHERE cd_matr = ?"_s;
    // On the special list the register number is not compared: the flag alone satisfies the
    // bracket. The three placeholders follow the order of the keys in leggiStato.
    static const QString statoIscritto = u"SELECT cd_tip_evento_al FROM stato_attuale WHERE cd_matr = ? "
                                         "AND fl_iscritto_elenco = ? AND (fl_iscritto_elenco OR nr_albo = ?)"_s;
    static const QString praticante = u"SELECT ds_nome || ' ' || ds_cognome FROM praticante WHERE cd_matr = ?"_s;
    // An empty query means that the kind has no single subject, so neither name nor state is
    // shown.
    static const Genere generi[]{
        {u""_s, u"L_"_s, {}, {}, letteraGenerica},
        {u"A"_s, u"LA_"_s, iscritto, statoIscritto, letteraIscritto},
        {u"C"_s, u"LC_"_s, iscritto, statoIscritto, letteraIscritto},
        {u"P"_s, u"LP_"_s, praticante,
         // A report changes no state.
         u"SELECT IIF(cd_tip_evento = 'RE', cd_stato_corr, cd_tip_evento) FROM status_praticante s "
         "JOIN praticante USING (cd_matr) WHERE s.rowid = "_s
             + Tirocinio::sqlUltimoEvento(u"?"_s),
         letteraPraticante},
        {u"X"_s, u"LX_"_s, u"SELECT ds_descrizione FROM associati WHERE cd_gruppo = ?"_s,
         u"SELECT cd_stato_attuale FROM associati WHERE cd_gruppo = ?"_s, letteraStudioAssociato},
        {u"CT"_s, u"LCT_"_s, {}, {}, letteraCommissione},
    };
    const auto trovato = std::ranges::find(generi, tag, &Genere::tag);
    if (trovato == std::end(generi))
        throw Errore(u"Lettere di tipo sconosciuto: "_s + tag);
    return *trovato;
}

// SO and PD read the same to the user; a code not listed gives "Sconosciuto".
QString testoStato(const QString &codice)
{
    static const QHash<QString, QString> testi{{u"IS"_s, u"Iscritto"_s},
                                               {u"CA"_s, u"Cancellato"_s},
                                               {u"FP"_s, u"Fine pratica"_s},
                                               {u"SO"_s, u"Sospeso"_s},
                                               {u"PD"_s, u"Sospeso"_s},
                                               {u"IN"_s, u"Interruzione pratica"_s},
                                               {u"DP"_s, u"Domanda di iscrizione"_s}};
    return testi.value(codice, u"Sconosciuto"_s);
}

} // namespace

// Writes one letter from a template of the office and leaves it open for the user; a member's may go to the protocol
// and to sending instead. It takes a RichiestaLettera.
class frmStampaLettere : public Finestra
{
public:
    frmStampaLettere(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QString titolo() const;
    QString leggiStato() const;
    Elemento soggetto();
    Elemento firme();
    Elemento opzioni();
    DatiLettera dati() const;
    void stampa();
    Lettera componi(const QString &nome) const;
    void inoltra(const Lettera &lettera, const UsciteDocumenti &uscite);

    // Must stay declared before m_stato: members are initialised in this order, and leggiStato()
    // reads the queries from here.
    const Genere &m_genere;
    const RichiestaLettera m_richiesta;
    const QString m_stato;
    QListWidget *m_modelli;
    // Null when the kind offers no choice of signature; dati() and stampa() test it.
    QGroupBox *m_conFirma = nullptr;
    // Null unless a member's letter can be protocolled and sent.
    RiquadroUscite *m_uscite = nullptr;
    QButtonGroup *m_firme;
    QPushButton *m_stampa;
};

static const Catalogo::Voce<frmStampaLettere> voce(u"frmStampaLettere", Area::Libera);

frmStampaLettere::frmStampaLettere(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_genere(genereDi(apertura.operazione)),
      m_richiesta(apertura.dati.comeOVuoto<RichiestaLettera>()),
      m_stato(leggiStato()),
      m_modelli(conNome(u"lstLettere"_s, new QListWidget)),
      m_firme(new QButtonGroup(this)),
      m_stampa(pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { stampa(); }))
{
    setWindowTitle(titolo());
    // With a template fixed by the opener the list has one entry, which serves only as a title;
    // otherwise its texts are also parts of file names.
    if (m_richiesta.modello.isEmpty())
        m_modelli->addItems(ModelliLettera::elenco(sessione, m_genere.prefisso));
    else // the title of a notice says more than its file name; a slash would make a folder of it
        m_modelli->addItem(apertura.titolo.isEmpty() ? QFileInfo(m_richiesta.modello).completeBaseName()
                                                     : QString(apertura.titolo).replace(u'/', u'-'));
    m_modelli->setCurrentRow(0);

    const Colonna contenuto{
        soggetto(),
        Gruppo{u"Lettere a disposizione", m_modelli},
        firme(),
        opzioni(),
        Pulsanti{{}, {m_stampa, uscita(u"esci"_s, u"&Uscita"_s)}},
    };
    disponi(this, contenuto);
    quando(m_modelli, &QListWidget::itemActivated, [this] { stampa(); });
    // Without templates there is nothing to print; stampa() also checks that a row is selected.
    m_stampa->setEnabled(m_modelli->count() > 0);
    m_modelli->setFocus();
}

QString frmStampaLettere::titolo() const
{
    const QString base = u"Stampa Lettere"_s;
    const QString &tag = m_genere.tag;
    if (tag == u"A" || tag == u"C")
        return base + (apertura().elencoSpeciale ? u" - Elenco Speciale "_s : u" - Ravi "_s)
               + sessione().edizione.professionisti;
    if (tag == u"P")
        return base
               + (sessione().edizione.e({u"SOLVARIS"}) ? u" - Registro Tirocinanti"_s : u" - Registro Praticanti"_s);
    if (tag == u"X")
        return base + u" - Studio Associato"_s;
    return tag == u"CT" ? base + u" - Commissione Tecnica"_s : base;
}

QString frmStampaLettere::leggiStato() const
{
    if (m_genere.stato.isEmpty())
        return {};
    // The queries use one, two or three of these keys, always from the first, so only as many as
    // their question marks are passed. A query with a fourth would need another key here.
    const QVariantList chiavi{apertura().cdMatr, int(apertura().elencoSpeciale), apertura().nrAlbo};
    const auto riga = db().primaRiga(m_genere.stato, chiavi.first(m_genere.stato.count(u'?')));
    // No state recorded means that the person is still an applicant.
    return riga ? riga->testo(0) : u"DP"_s;
}

Elemento frmStampaLettere::soggetto()
{
    const auto dato = [](const QString &nome, const QString &testo) { return conNome(nome, new Scritta(testo)); };
    // A commission has no record to query: the municipality comes from the request.
    if (m_genere.tag == u"CT")
        return Intestazione{{u"", dato(u"nomecognome"_s, u"Comune di "_s + m_richiesta.commissione.comune)}};
    if (m_genere.nome.isEmpty())
        return Fila{};
    return Intestazione{
        {u"", dato(u"nomecognome"_s, db().valore(m_genere.nome, apertura().cdMatr).toString())},
        {u"Stato attuale", dato(u"statoa"_s, testoStato(m_stato))},
    };
}

Elemento frmStampaLettere::firme()
{
    if (m_genere.tag == u"CT") // the president always signs
        return Fila{};
    int numero = 0;
    for (const QString &nome :
         {u"&Presidente"_s, u"&Vice Presidente"_s, u"Se&gretario"_s, u"Segretario &e Presidente"_s}) {
        auto *scelta = conNome(u"firma%1"_s.arg(numero), new QRadioButton(nome));
        // The button's number is later cast to Firma, so the order of the names must follow that
        // enumeration.
        m_firme->addButton(scelta, numero++);
    }
    // One button is always checked, so checkedId() never gives -1.
    m_firme->button(0)->setChecked(true);
    const Gruppo gruppo{u"&Firma",
                        Fila{m_firme->button(0), m_firme->button(1), m_firme->button(2), m_firme->button(3)}};
    m_conFirma = conNome(u"chkFirma"_s, gruppo.riquadro());
    // Unticking the group means a letter without signature: dati() then leaves firma unset.
    m_conFirma->setCheckable(true);
    return gruppo;
}

Elemento frmStampaLettere::opzioni()
{
    const bool iscritto = m_genere.tag == u"A" || m_genere.tag == u"C";
    // Only members' letters can be forwarded, and only where the setting is on; otherwise printing
    // just shows the document.
    if (!iscritto || sessione().impostazioni(Impostazioni::AutomazioneProtEmail) <= 0)
        return Fila{};
    m_uscite = new RiquadroUscite(sessione(), RiquadroUscite::SenzaStampa);
    return m_uscite;
}

DatiLettera frmStampaLettere::dati() const
{
    DatiLettera dati{.chiave = apertura().cdMatr,
                     .nrAlbo = apertura().nrAlbo,
                     .elencoSpeciale = apertura().elencoSpeciale,
                     .stato = m_stato,
                     .commissione = m_richiesta.commissione,
                     .domanda = m_richiesta.domanda,
                     .protocollo = m_richiesta.protocollo};
    if (m_conFirma && m_conFirma->isChecked())
        dati.firma = Firma(m_firme->checkedId());
    return dati;
}

// The outputs are read before composing, and the letter is composed once for whichever way it
// takes.
void frmStampaLettere::stampa()
{
    const QListWidgetItem *scelta = m_modelli->currentItem();
    if (!scelta)
        return;
    const UsciteDocumenti uscite = m_uscite ? m_uscite->scelte() : UsciteDocumenti();
    const Lettera lettera = componi(scelta->text());
    // Where there is no choice of signature the president is checked; with the group unticked
    // nobody signs, so no warning is due.
    if (!m_conFirma || m_conFirma->isChecked())
        CampiEnte::avvisaSeVacante(sessione(), lettera.documento(),
                                   m_conFirma ? Firma(m_firme->checkedId()) : Firma::Presidente);
    // An incomplete letter is never forwarded: the user is told and gets it open instead, to
    // finish it by hand.
    if (uscite.richiedonoPdf() && lettera.completa()) {
        inoltra(lettera, uscite);
    } else {
        if (uscite.richiedonoPdf())
            dialogo().mostra(u"La lettera è incompleta: non viene protocollata né inoltrata."_s, Icona::Avviso);
        mostraDocumento(sessione(), lettera.documento(), scelta->text());
    }
    // Reached by both ways; leaving early without a template does not confirm.
    m_esito.confermato = true;
}

Lettera frmStampaLettere::componi(const QString &nome) const
{
    const Clessidra attesa;
    // The local name hides the method, hence this->.
    DatiLettera dati = this->dati();
    // A fixed template is used as given; otherwise the name is rebuilt from the list: under tag A,
    // "Conferma" becomes "LA_Conferma.doc".
    dati.modello = m_richiesta.modello.isEmpty() ? m_genere.prefisso + nome + u".doc"_s : m_richiesta.modello;
    return m_genere.componi(sessione(), dati);
}

void frmStampaLettere::inoltra(const Lettera &lettera, const UsciteDocumenti &uscite)
{
    const int chiave = apertura().cdMatr;
    // Looks only among members, which is enough because opzioni() offers forwarding to no other
    // kind.
    const QVariant nome = db().valore(
        u"SELECT COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '') FROM ragioniere WHERE cd_matr = ?"_s, chiave);
    PdfInUscita pdf;
    // The key is "A" with the member's number for both tags A and C. The PDF must be added before
    // concludi() hands the documents over for forwarding.
    pdf.CreaPdfDocumento(lettera.documento(), {{u"A"_s, chiave}, nome.toString()}, lettera.modello());
    Stampe::inoltraDocumenti(sessione(), pdf.concludi(), uscite, this);
}
