/*
 * Collects the choices for the export in a window, shows how many dues they cover and runs it. A
 * change of register, year or amount option refills the list of rolls and counts again; parametri
 * turns the fields into the one structure that the list, the count and the export take. On Avvio
 * the fields are checked and completed before they are read, and the question about replacing a
 * file comes before the export. While it runs, the exporter calls back into the window to show
 * progress and to ask for municipality codes.
 */
#include "core/error_log.h"
#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/files/roll/cnc_export.h"
#include "platform/values/long_work.h"
#include "ui/save_choice.h"

using namespace Quote;

// Writes the roll dues of a year for the consortium of the tax collectors.
class frmQuoteEsportazioneCNC : public Finestra
{
public:
    frmQuoteEsportazioneCNC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento contenuto();
    ParametriCNC parametri() const;
    void conta();
    void elencaRuoli();
    void sfoglia();
    void verifica(bool condizione, const QString &testo, QWidget *campo);
    void controlla();
    void avvia();
    QString chiediComune(const ComuneCercato &comune, int cdMatr);
    void avanza(int anagrafica, int tributi);

    // Built before the fields below it, which is fine as long as its constructor only stores the
    // callback and doesn't call it.
    clsExportCNC m_export{sessione(), std::bind_front(&frmQuoteEsportazioneCNC::chiediComune, this)};
    // parametri reads the status from here and not from m_stato, so the list of rolls and the
    // count follow the status of the last run, and Tutti before the first. A new choice in m_stato
    // takes effect with Avvio.
    ParametriCNC::Posizione m_statoUsato = ParametriCNC::Tutti; // by the last run
    // The number given to these text fields equals the width of the matching column in the
    // records, such as 5 for the entity and 75 for the description. A column that changes its
    // width needs a change here too.
    CampoTesto *m_ente = conNome(u"txtEnte"_s, new CampoTesto(5));
    CampoTesto *m_convenzione = conNome(u"txtConvenzione"_s, new CampoTesto(2));
    CampoTesto *m_anno = conNome(u"txtAnno"_s, new CampoTesto(4));
    CampoTesto *m_tributo = conNome(u"txtTributo"_s, new CampoTesto(4));
    CampoTesto *m_descrizione = conNome(u"txtDescrizione"_s, new CampoTesto(75));
    CampoTesto *m_tributoSpese = conNome(u"txtTributoSpese"_s, new CampoTesto(4));
    CampoImporto *m_spese = new CampoImporto(u"txtImportoSpese"_s);
    CampoTesto *m_cartella = conNome(u"txtPath"_s, new CampoTesto);
    CampoSpunta *m_daVersare = conNome(u"ChkDaVersare"_s, new CampoSpunta(u"Esporta solo importo da versare"_s));
    CampoSpunta *m_localita = conNome(u"chkEsportaLocalita"_s, new CampoSpunta(u"Esporta campo località"_s));
    CampoSpunta *m_causale = conNome(u"chkEsportaCausale"_s, new CampoSpunta(u"Esporta Causale  E/C (75 caratteri)"_s));
    CampoLista *m_articolo = conNome(u"cmb"_s, new CampoLista);
    CampoLista *m_ruolo = conNome(u"cmbRuolo"_s, new CampoLista);
    CampoLista *m_albo = conNome(u"cmbAlbo"_s, new CampoLista);
    CampoLista *m_posta = conNome(u"cmbEmail"_s, new CampoLista);
    CampoLista *m_stato = conNome(u"cmbStatus"_s, new CampoLista);
    QLabel *m_messaggio = conNome(u"lbl"_s, new Scritta);
};

// Nothing refers to this object by name; constructing it, with the window's name and area, is its
// whole use here.
static const Catalogo::Voce<frmQuoteEsportazioneCNC> voce(u"frmQuoteEsportazioneCNC", Area::Quote);

namespace {

bool numerico(const CampoTesto *campo)
{
    // The plus asks for at least one digit, so an empty field is not numeric.
    static const QRegularExpression cifre(u"^[0-9]+$"_s);
    return campo->testo().contains(cifre);
}

} // namespace

frmQuoteEsportazioneCNC::frmQuoteEsportazioneCNC(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    using enum ParametriCNC::Posizione;
    setWindowTitle(u"Esportazione Ruoli x CNC"_s);
    m_articolo->addItems({u"ART.64 DPR.43/88"_s, u"ART 65 DPR.43/88"_s, u"ART.89 DPR 43/88"_s});
    // parametri casts the index straight to Registro, so the entries must stay in the order of
    // that enum. The same holds for the first six of m_posta and Posta.
    m_albo->addItems({u"Ravi + Elenco"_s, u"Ravi"_s, u"Elenco Speciale"_s});
    // The empty entry takes a choice back.
    m_posta->addItems({u"Con Email"_s, u"Senza Email"_s, u"Con PEC"_s, u"Senza PEC"_s, u"Con Email e/o PEC"_s,
                       u"Senza Email e PEC"_s, QString()});
    // The entries carry their own codes because they are not in the order of the enum: Iscritti e
    // Sospesi is shown fourth but has the value 4, where the fourth place has index 3.
    riempiLista(m_stato, {{u"(Tutti)"_s, int(Tutti)},
                          {u"Iscritti"_s, int(Iscritti)},
                          {u"Sospesi"_s, int(Sospesi)},
                          {u"Iscritti e Sospesi"_s, int(IscrittiESospesi)},
                          {u"Cancellati"_s, int(Cancellati)}});
    for (CampoLista *lista : {m_articolo, m_albo, m_stato})
        lista->setCurrentIndex(0);
    m_posta->setCurrentIndex(-1);
    // The defaults are set before the signals are connected below, so they don't run a query each;
    // the call at the end of the constructor fills the list once.
    m_anno->imposta(dialogo().oggi().year());
    m_cartella->imposta(QDir::toNativeSeparators(sessione.cartelle.database));
    m_daVersare->setChecked(true);
    disponi(this, contenuto());
    m_export.ScrittaUnaRiga = std::bind_front(&frmQuoteEsportazioneCNC::avanza, this);
    quando(m_albo, &QComboBox::currentIndexChanged, [this] { elencaRuoli(); });
    // Fires at each keystroke, so a year that is half typed is looked up as well.
    quando(m_anno, &QLineEdit::textChanged, [this] { elencaRuoli(); });
    quando(m_daVersare, &QCheckBox::toggled, [this] { elencaRuoli(); });
    // activated comes only from a choice by the user. Refilling the list in code doesn't raise it,
    // and elencaRuoli does its own count at the end.
    quando(m_ruolo, &QComboBox::activated, [this] { conta(); });
    // The file takes its description either from the due or from this field, so the typed text is
    // dropped and locked while the due's own is wanted.
    quando(m_causale, &QCheckBox::toggled, [this](bool si) {
        m_descrizione->clear();
        m_descrizione->setEnabled(!si);
    });
    elencaRuoli();
}

Elemento frmQuoteEsportazioneCNC::contenuto()
{
    m_localita->setToolTip(u"Esporta campo località se non codificata in tabella comuni ISTAT"_s);
    m_causale->setToolTip(u"Esporta i primi 75 caratteri della causale della quota dovuta"_s);
    m_tributoSpese->setToolTip(u"Codice Tributo spese"_s);
    m_spese->setToolTip(u"Eventuale importo spese di riscossione"_s);
    return Colonna{
        Quadro{{{u"Codice Ente Impositore", m_ente}, {u"Numero Convenzione", m_convenzione}},
               {{u"Anno", m_anno}, {u"DPR.43/88", m_articolo}},
               {{u"Codice tributo quota", m_tributo}, {u"Ravi", m_albo}},
               {{u"E-Mail / PEC", m_posta}, {u"Status Anagrafico", m_stato}},
               {{u"Ruolo", m_ruolo}}},
        Fila{m_daVersare, m_localita, m_causale, Spazio{}},
        etichetta(u"Informazioni da riportare sulla cartella (75 caratteri)"_s, m_descrizione),
        m_descrizione,
        Gruppo{u"Spese ", Fila{etichetta(u"Codice tributo "_s, m_tributoSpese), m_tributoSpese,
                               etichetta(u"Importo"_s, m_spese), m_spese, Spazio{}}},
        Fila{etichetta(u"Cartella di destinazione"_s, m_cartella), m_cartella,
             pulsante(u"cmdPath"_s, u"&Sfoglia"_s, [this] { sfoglia(); })},
        m_messaggio,
        Spazio{},
        Pulsanti{{}, {pulsante(u"cmdRun"_s, u"&Avvio"_s, [this] { avvia(); }), uscita()}},
    };
}

ParametriCNC frmQuoteEsportazioneCNC::parametri() const
{
    // Designated initialisers must follow the order of the members in ParametriCNC. TipoPagamento
    // is left out and keeps its default. A relative folder is taken from cartellaDocumenti, an
    // absolute one stays as it is. The empty entry of m_posta has index 6, outside Posta, so the
    // text is tested and gives -1. Expenses that can't be read as an amount count as zero and so
    // add no record.
    return {.CodiceEnte = m_ente->testo(),
            .Anno = m_anno->testo(),
            .Ruolo = m_ruolo->codice().toString(),
            .NumeroConvenzione = m_convenzione->testo(),
            .percorso = QDir(cartellaDocumenti()).absoluteFilePath(m_cartella->testo()),
            .AlbooElenco = ParametriCNC::Registro(m_albo->currentIndex()),
            .Status = m_statoUsato,
            .EmailPec = ParametriCNC::Posta(m_posta->currentText().isEmpty() ? -1 : m_posta->currentIndex()),
            .SoloDaVersare = m_daVersare->isChecked(),
            .EsportaLocalita = m_localita->isChecked(),
            .EsportaCausale = m_causale->isChecked(),
            .DescrizioneTributo = m_descrizione->testo(),
            .CodiceTributoSpese = m_tributoSpese->testo(),
            .ImportoSpese = Euro::daTesto(m_spese->text()).value_or(Euro())};
}

void frmQuoteEsportazioneCNC::conta()
{
    // ContaRuoli leaves out the e-mail choice, so the export may write fewer dues than this line
    // announces.
    m_messaggio->setText(u"N. Ruoli da esportare %1"_s.arg(m_export.ContaRuoli(parametri())));
}

// What is on one roll of the year isn't asked for again with the next: of several one has to be chosen.
void frmQuoteEsportazioneCNC::elencaRuoli()
{
    // Read before the list is refilled, which would lose the choice.
    const QVariant scelto = m_ruolo->codice();
    riempiLista(m_ruolo, m_export.ruoli(parametri()));
    // A single roll is chosen at once. With several, an entry with an empty code is added, which
    // daRuoli takes as no limit, and the earlier choice is put back. With no roll the list stays
    // empty.
    if (m_ruolo->count() == 1) {
        m_ruolo->setCurrentIndex(0);
    } else if (m_ruolo->count() > 1) {
        m_ruolo->aggiungi(u"(tutti)"_s, u""_s);
        m_ruolo->imposta(scelto);
    }
    // Comes last, because the count depends on the roll that has just been selected.
    conta();
}

void frmQuoteEsportazioneCNC::sfoglia()
{
    const QString scelta = dialogo().scegliCartella(u"Scegli la cartella di destinazione"_s, m_cartella->testo());
    if (!scelta.isEmpty())
        m_cartella->imposta(QDir::toNativeSeparators(scelta));
}

// This window says what is wrong in its own line, not in a box.
void frmQuoteEsportazioneCNC::verifica(bool condizione, const QString &testo, QWidget *campo)
{
    // A check that passes clears the line, so the complaint of an earlier attempt doesn't stay on
    // screen.
    m_messaggio->setText(condizione ? QString() : testo);
    if (!condizione)
        QApplication::beep();
    proseguiSe(condizione, campo);
}

// Besides checking it completes two fields, so it must run before parametri reads them.
void frmQuoteEsportazioneCNC::controlla()
{
    verifica(m_anno->testo().size() == 4 && numerico(m_anno),
             u"L'anno non è corretto, serve un valore a quattro cifre."_s, m_anno);
    // A missing or wrong agreement number is replaced and not refused.
    if (!numerico(m_convenzione))
        m_convenzione->imposta(u"00"_s);
    verifica(numerico(m_ente), u"Il codice dell'Ente impositore deve essere un numero."_s, m_ente);
    verifica(m_tributo->testo().size() == 4, u"Manca il codice tributo o è errato"_s, m_tributo);
    // With one roll elencaRuoli has already chosen it, and with none there is nothing to choose,
    // so only a longer list needs an answer.
    verifica(m_ruolo->count() < 2 || m_ruolo->scelto(), u"Ci sono più ruoli dell'anno: indicare quale esportare."_s,
             m_ruolo);
    // The code fills five columns and starts the file name: 123 becomes 00123. It is padded after
    // the check, since an empty field would otherwise turn into 00000 and pass as a number.
    m_ente->imposta(m_ente->testo().rightJustified(5, u'0'));
}

void frmQuoteEsportazioneCNC::avvia()
{
    // Must come before parametri, which reads this member.
    m_statoUsato = ParametriCNC::Posizione(m_stato->codice().toInt());
    controlla();
    const ParametriCNC voluti = parametri();
    // The path comes from the same function and parameters that Esporta uses, so the question is
    // about the very file that would be written. The count ignores the e-mail choice, so the
    // question can come up even when Esporta then finds nothing.
    if (m_export.ContaRuoli(voluti) > 0)
        chiediSeSostituire(dialogo(), {clsExportCNC::percorsoFile(voluti)});
    try {
        const QString file = m_export.Esporta(voluti);
        dialogo().mostra(file.isEmpty() ? u"Non ci sono ruoli da esportare per questa selezione."_s
                                        : u"Creato il file \n"_s + QDir::toNativeSeparators(file),
                         Icona::Informazione, sessione().edizione.codice);
    } catch (const Interrotto &) {
        // Progress has overwritten the message line, so the count is shown again before the
        // interruption is passed on. It is not logged as an error.
        conta();
        throw;
    } catch (const std::exception &errore) {
        scriviErrorLog(dialogo(), u"Esportazione Ruoli CNC"_s, errore);
    }
}

QString frmQuoteEsportazioneCNC::chiediComune(const ComuneCercato &comune, int cdMatr)
{
    // The window is opened by its name, with the municipality and the member as its input. When it
    // returns no municipality the code is empty, which codiceComune takes as no choice.
    return Catalogo::apri(sessione(), u"frmIstatByElenco"_s, {.cdMatr = cdMatr, .dati = comune}, this)
        .dati.comeOVuoto<ComuneTrovato>()
        .codice;
}

void frmQuoteEsportazioneCNC::avanza(int anagrafica, int tributi)
{
    // Called once for each member, with the members so far and the dues in all. The two count
    // different things: three members with two dues each end at 3 of 6.
    m_messaggio->setText(u"Esportazione anagrafica %1 di %2 Tributi"_s.arg(anagrafica).arg(tributi));
}
