/*
 * Builds the page on which register entries are filtered and then printed as a list or as labels.
 * The widgets are made by the member initialisers; the methods that return an Elemento fill them,
 * connect them and lay them out. From then on adatta keeps direction, class and chosen party
 * consistent, and selezione gathers the fields into the SelezioneStampa from which stampa has the
 * report prepared. The chosen party's key lives in m_parte, while the fields show only his name,
 * so both are changed together through mostraParte. The flag interno is fixed at construction: it
 * hides the direction and makes the kind INT.
 */
#include "core/setting_names.h"
#include "prints/data/report_printing.h"
#include "protocol/prints/activity.h"
#include "protocol/prints/lists/register_list.h"
#include "protocol/prints/pages.h"
#include "protocol/service/entry_checks.h"
#include "protocol/service/numbering.h"
#include "protocol/service/party_choice.h"
#include "protocol/service/rights.h"
#include "ui/lists.h"
#include "ui/period.h"
#include "ui/progress.h"

namespace Protocollo {

namespace {

// Digits alone are accepted, so estremo can convert the text without a check of its own.
CampoTesto *cifre(const QString &nome, int quante)
{
    auto *campo = conNome(nome, new CampoTesto(quante));
    campo->accetta(u"\\d*"_s);
    return campo;
}

// The boxes of one end of the range: "Dal" or "Al".
struct CampiEstremo
{
    // The suffix completes the object names: "Dal" gives mskDataProtDal. It must differ between
    // the two ends to keep the names distinct.
    explicit CampiEstremo(const QString &lato)
        : data(conNome(u"mskDataProt"_s + lato, new CampoData)),
          anno(cifre(u"mskAnnoProt"_s + lato, 4)),
          mese(cifre(u"mskMeseProt"_s + lato, 2)),
          numero(cifre(u"mskIdProt"_s + lato, 7))
    {
    }

    Estremo estremo() const
    {
        // An empty box means no limit given and is kept apart from a typed 0. The month set to "0"
        // by estremi therefore arrives as 0, not as nullopt.
        const auto letto = [](const CampoTesto *campo) {
            return campo->testo().isEmpty() ? std::nullopt : std::optional(campo->testo().toInt());
        };
        return {letto(anno), letto(mese), letto(numero)};
    }

    // Plain pointers: a copy of this struct, as the loops and lambdas of the page make, still
    // refers to the same widgets.
    CampoData *data;
    CampoTesto *anno;
    CampoTesto *mese;
    CampoTesto *numero;
};

class PaginaElenco : public QWidget
{
public:
    PaginaElenco(Finestra &finestra, bool interno);

private:
    Elemento estremi();
    Elemento dati();
    Elemento parti();
    Elemento argomenti();
    Elemento comandi();
    void adatta();
    void scegliParte();
    void mostraParte(const CorrispondenteScelto &scelto);
    void annulla();
    SelezioneStampa selezione() const;
    void stampa(bool etichette);

    Finestra &m_finestra;
    // The initialisers below use m_finestra and m_sessione, so these two must stay declared first.
    const Sessione &m_sessione = m_finestra.sessione();
    const bool m_interno;
    // The party whose id goes into the selection. adatta drops him when the chosen class is no
    // longer his.
    Corrispondente m_parte;
    const CampiEstremo m_dal{u"Dal"_s};
    const CampiEstremo m_al{u"Al"_s};
    // The empty code stands for both directions; adatta treats it like OUT, since outgoing entries
    // are among those asked for.
    BarraScelte *m_verso = conNome(u"optProt"_s, new BarraScelte({{u"optProt2"_s, u"Ingresso &e Uscita"_s, QString()},
                                                                  {u"optProt1"_s, u"&Ingresso"_s, u"IN"_s},
                                                                  {u"optProt0"_s, u"&Uscita"_s, u"OUT"_s}}));
    CampoTesto *m_riferimento = conNome(u"mskNumRif"_s, new CampoTesto(15));
    CampoTesto *m_archivio = conNome(u"mskArchivio"_s, new CampoTesto(15));
    CampoTesto *m_parola = conNome(u"txtOggetto"_s, new CampoTesto);
    CampoLista *m_unita = conNome(u"cmbUoR"_s, new CampoLista);
    BarraScelte *m_classe = sceltaClasse(m_sessione, u"optDest"_s, true);
    QPushButton *m_destinazione =
        m_finestra.pulsante(u"cmdCorrispondente"_s, u"&Destinazione"_s, [this] { scegliParte(); });
    CampoTesto *m_denominazione = conNome(u"lblDenominazione"_s, new CampoTesto);
    CampoTesto *m_attenzione = conNome(u"lblCA"_s, new CampoTesto);
    QListWidget *m_argomenti = conNome(u"lstContenuti"_s, new QListWidget);
    CampoSpunta *m_conArgomenti = conNome(u"chkArgomenti"_s, new CampoSpunta(u"Stampa Argomenti"_s));
    CampoSpunta *m_anteprima = conNome(u"chkAnteprima"_s, new CampoSpunta(u"Anteprima di stampa"_s));
    CampoLista *m_stampante = conNome(u"cmbStampanti"_s, new CampoLista);
    QPushButton *m_stampa = m_finestra.pulsante(u"cmdStampa0"_s, u"&Stampa"_s, [this] { stampa(false); });
    QPushButton *m_etichette = m_finestra.pulsante(u"cmdStampa1"_s, u"Etichette"_s, [this] { stampa(true); });
};

PaginaElenco::PaginaElenco(Finestra &finestra, bool interno) : m_finestra(finestra), m_interno(interno)
{
    const Gruppo verso{u"Protocollo", Fila{m_verso, Spazio{}}};
    disponi(this, Colonna{Fila{Colonna{verso, estremi(), dati(), parti(), Spazio{}}, argomenti()}, comandi()});
    verso.riquadro()->setHidden(interno);
    mostraRiga(m_unita, DataUnitaOrganizzative(m_sessione).isValid());
    // The labels button is offered only while this setting is 0.
    m_etichette->setVisible(m_sessione.impostazioni(Impostazioni::ProtocolloEtichetteWord) == 0);
    m_classe->mostra(u"P"_s, true);
    m_classe->imposta(QString());
    // Connected after the starting class has been set, so adatta is called once by hand to bring
    // the page into line with it.
    for (BarraScelte *scelta : {m_verso, m_classe})
        finestra.quando(scelta, &BarraScelte::cambiata, [this] { adatta(); });
    adatta();
}

Elemento PaginaElenco::estremi()
{
    for (const CampiEstremo &lato : {m_dal, m_al}) {
        lato.data->impostaData(m_sessione.dialogo.oggi());
        lato.data->seErrato(u"Data non valida !"_s);
        m_finestra.quandoLascia(lato.data, [lato] { lato.data->esigiLeggibile(); });
        // Runs at each change of the year, also while it is being typed, so the state that counts
        // is the one after the last digit. If the year has a single numbering, the month is locked
        // at 0. Otherwise it is unlocked and emptied, which also discards a month entered before
        // the year.
        m_finestra.quando(lato.anno, &QLineEdit::textChanged, [this, lato] {
            const bool senzaMesi = numerazioneUnica(m_sessione, lato.anno->testo().toInt());
            lato.mese->setDisabled(senzaMesi);
            lato.mese->setText(senzaMesi ? u"0"_s : QString());
        });
    }
    return Gruppo{
        u"Date e numeri",
        Quadro{{{u"Dalla data", m_dal.data}, {u"Anno", m_dal.anno}, {u"Mese", m_dal.mese}, {u"Numero", m_dal.numero}},
               {{u"Alla data", m_al.data}, {u"Anno", m_al.anno}, {u"Mese", m_al.mese}, {u"Numero", m_al.numero}}}};
}

Elemento PaginaElenco::dati()
{
    m_riferimento->soloMaiuscole();
    m_archivio->soloMaiuscole();
    // The text and the values bound to it belong together and are passed on as a pair. The units
    // offered depend on the operator.
    const Condizione unita = sqlUnitaOperatore(m_sessione);
    riempiLista(m_unita, m_sessione.db, unita.testo, unita.valori);
    m_unita->insertItem(0, QString()); // all of them
    return Gruppo{u"Dati della registrazione", Modulo{{u"N. &Riferimento", m_riferimento},
                                                      {u"&Posizione Archivio", m_archivio},
                                                      {u"Parola contenuta nell'&oggetto", m_parola},
                                                      {u"Unità Organi&zzativa", m_unita}}};
}

Elemento PaginaElenco::parti()
{
    m_denominazione->soloLettura(true);
    m_attenzione->soloLettura(true);
    return Gruppo{u"Mittente o destinatario",
                  Colonna{Fila{m_classe, m_destinazione, Spazio{}},
                          Modulo{{u"Denominazione", m_denominazione}, {u"C.A.", m_attenzione}}}};
}

Elemento PaginaElenco::argomenti()
{
    m_argomenti->setSelectionMode(QAbstractItemView::MultiSelection);
    for (const Riga &riga : m_sessione.db.righe(u"SELECT descr, id FROM prot_contenuti ORDER BY descr"_s)) {
        m_argomenti->addItem(riga.testo(0));
        // The id travels with the item, out of sight, and selezione reads it back. The description
        // alone wouldn't do, as it need not be unique.
        m_argomenti->item(m_argomenti->count() - 1)->setData(Qt::UserRole, riga.valore(1));
    }
    return Gruppo{u"Argomenti", Colonna{m_argomenti, m_conArgomenti}};
}

Elemento PaginaElenco::comandi()
{
    for (const QString &nome : m_sessione.dialogo.stampanti())
        m_stampante->aggiungi(nome, nome);
    // If the default printer isn't in the list, findText gives -1 and no printer is selected.
    m_stampante->setCurrentIndex(m_stampante->findText(m_sessione.dialogo.stampantePredefinita()));
    m_anteprima->setChecked(true);
    return Pulsanti{{etichetta(u"Sta&mpante"_s, m_stampante), m_stampante, m_anteprima},
                    {m_stampa, m_etichette, m_finestra.pulsante(u"cmdannulla"_s, u"&Annulla"_s, [this] { annulla(); }),
                     m_finestra.uscita(u"cmdEsci"_s, u"C&hiudi"_s)}};
}

void PaginaElenco::adatta()
{
    // Class L is offered only where outgoing entries can be among the results: not on the internal
    // page, nor when the direction is IN.
    const bool conListe = !m_interno && m_verso->codice() != u"IN"_s;
    // Comes before the option is hidden, or a class that the user can no longer see would stay
    // chosen and go into the selection.
    if (!conListe && m_classe->codice() == u"L"_s)
        m_classe->imposta(QString());
    m_classe->mostra(u"L"_s, conListe);
    // Read only now, because the lines above may have reset the class.
    const QString classe = m_classe->codice().toString();
    // The search needs a class to look in, and the user must be able to open it.
    m_destinazione->setEnabled(!classe.isEmpty() && Catalogo::apribile(m_sessione, ricercaCorrispondente));
    // With a party of class C chosen, a change to A empties the key and both names. Where his
    // class is still the chosen one, he stays.
    if (classe != m_parte.tipo) // his key would be somebody else's there
        mostraParte({});
}

void PaginaElenco::scegliParte()
{
    const CorrispondenteScelto scelto = scegliCorrispondente(m_finestra, u'S' + m_classe->codice().toString());
    // Done also when the search returns nobody: the party chosen earlier is then replaced by one
    // without a key, and the class stays as it is.
    mostraParte(scelto);
    // The search may return a party of another class than the one asked for. Without this line the
    // next run of adatta would find the two different and drop him.
    if (scelto.corrispondente.id != 0)
        m_classe->imposta(scelto.corrispondente.tipo);
}

// Every change of the party goes through here, so the names on the page can't differ from the key
// used for printing.
void PaginaElenco::mostraParte(const CorrispondenteScelto &scelto)
{
    m_parte = scelto.corrispondente;
    m_denominazione->setText(scelto.Denominazione);
    m_attenzione->setText(scelto.CAttenzione);
}

void PaginaElenco::annulla()
{
    for (const CampiEstremo &lato : {m_dal, m_al}) {
        // The year must be emptied before the month: its change runs the handler set in estremi,
        // which may write 0 into the month.
        for (Campo *campo : std::initializer_list<Campo *>{lato.data, lato.anno, lato.mese, lato.numero})
            campo->svuota();
    }
    m_riferimento->svuota();
    m_archivio->svuota();
    m_classe->imposta(QString());
    m_argomenti->clearSelection();
}

SelezioneStampa PaginaElenco::selezione() const
{
    // Comes first, so a period that is refused ends the command before anything is gathered.
    esigiPeriodo(m_dal.data, m_al.data);
    QVariantList scelti;
    for (const QListWidgetItem *voce : m_argomenti->selectedItems())
        scelti << voce->data(Qt::UserRole);
    // C++ requires these names in the order in which the struct declares them. A class can go out
    // with id 0, when it has been chosen without a party.
    return {.tipo = m_interno ? u"INT"_s : m_verso->codice().toString(),
            .dal = m_dal.data->data(),
            .al = m_al.data->data(),
            .primo = m_dal.estremo(),
            .ultimo = m_al.estremo(),
            .riferimento = m_riferimento->testo(),
            .archivio = m_archivio->testo(),
            .parola = m_parola->testo(),
            .idUo = m_unita->codice(),
            .argomenti = scelti,
            .parte = {m_classe->codice().toString(), m_parte.id},
            .conArgomenti = m_conArgomenti->isChecked()};
}

void PaginaElenco::stampa(bool etichette)
{
    // Gathered before the wait object exists, so a refused period never reaches it.
    const SelezioneStampa scelta = selezione();
    // Needs a name to last until the end of the method; an unnamed object would be destroyed on
    // this very line.
    const Clessidra attesa;
    const ElencoDaStampare elenco = preparaElenco(m_sessione, scelta, etichette);
    Stampe::stampa(m_sessione, elenco.report,
                   m_interno ? u"Protocollo Interno"_s : u"Protocollo in Ingresso e Uscita"_s, m_anteprima->isChecked(),
                   &m_finestra, m_stampante->currentText());
    // Recorded after the call to print, with the subtitle that preparaElenco returned. An
    // exception in either call leaves no record.
    registraAttivitaRGP(m_sessione, u"Attivato stampa del protocollo (Sottotitolo = \"%1\")"_s.arg(elenco.Sottotitolo));
}

} // namespace

QWidget *paginaElenco(Finestra &finestra, bool interno)
{
    // Created without a parent, so the caller has to take it over. The page keeps a reference to
    // finestra, which must outlive it.
    return new PaginaElenco(finestra, interno);
}

} // namespace Protocollo
