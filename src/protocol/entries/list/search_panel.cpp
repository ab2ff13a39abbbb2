/*
 * Lays out the fields with which a list of entries is searched and turns them into a Criteri
 * value. The constructor builds four groups, and only then applies settings and the initial state,
 * because the groups create some of the widgets. Two calls write into the fields from outside:
 * preimposta() fixes a party, scriviNumero() leaves a year and number that belong to another
 * search. criteri() is the way out, and it may empty the year and number boxes before it reads
 * them.
 */
#include "protocol/entries/list/search_panel.h"

#include "core/setting_names.h"
#include "protocol/service/entry_checks.h"
#include "protocol/service/rights.h"
#include "protocol/service/topics.h"
#include "protocol/service/visibility.h"
#include "ui/lists.h"

namespace Protocollo {

PannelloRicerca::PannelloRicerca(Finestra &finestra, const QString &tipo, const std::function<void()> &cerca)
    : m_finestra(finestra), m_tipo(tipo), m_cerca(finestra.pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, cerca))
{
    const Sessione &sessione = finestra.sessione();
    // destinazione() sets m_classe and m_riquadro, and argomenti() sets either m_lista or
    // m_albero, so the groups have to exist before the calls further down that use these pointers.
    const Colonna sinistra{parametri(), destinazione(), Spazio()};
    const Colonna destra{argomenti(), notifiche(), Fila{Spazio(), m_cerca}};
    disponi(this, Fila{sinistra, destra});
    layout()->setContentsMargins({});

    mostraRiga(m_unita, DataUnitaOrganizzative(sessione).isValid());
    m_riquadro->setHidden(sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1);
    // The empty class was set before its signal was connected, so the dependent fields are brought
    // into line by hand.
    cambiaClasse();
    // With a count of zero the box for entries to be viewed stays disabled until a real count
    // arrives.
    NuoveNotifiche(0);
}

Elemento PannelloRicerca::parametri()
{
    for (CampoTesto *campo : {m_riferimento, m_archivio, m_codiceFiscale})
        campo->soloMaiuscole();
    for (CampoTesto *campo : {m_annoDal, m_annoAl, m_numeroDal, m_numeroAl}) {
        // The pattern also accepts an empty box, which letti() then reads as 0.
        campo->accetta(u"\\d*"_s);
        campo->setFixedWidth(m_dal->maximumWidth());
    }
    m_oggetto->setToolTip(u"Più parole in alternativa si separano con ||"_s);
    const Condizione unita = sqlUnitaOperatore(m_finestra.sessione());
    riempiLista(m_unita, m_finestra.db(), unita.testo, unita.valori);
    m_unita->setToolTip(u"Il tasto Canc toglie la scelta"_s);
    // The shortcut works only while the list itself has the focus, so Delete keeps its usual
    // meaning in the text fields.
    m_finestra.quando(new QShortcut(QKeySequence::Delete, m_unita, nullptr, nullptr, Qt::WidgetShortcut),
                      &QShortcut::activated, [this] { m_unita->svuota(); });
    m_finestra.quandoLascia(m_dal, [this] { m_dal->esigiLeggibile(); });

    const QString parola = m_tipo == u"IN"    ? u"Parola contenuta nel mittente"_s
                           : m_tipo == u"OUT" ? u"Parola contenuta nel destinatario"_s
                                              : u"Parola contenuta nella denominazione"_s;
    const auto finoA = [](QWidget *dal, QWidget *al) { return Fila{dal, etichetta(u"al"_s, al), al, Spazio()}; };
    return Gruppo{u"Sele&zione Parametri", Modulo{{u"Parola contenuta nell'oggetto", m_oggetto},
                                                  {parola, m_parola},
                                                  {u"Data protocollo dal", finoA(m_dal, m_al)},
                                                  {u"Anno dal", finoA(m_annoDal, m_annoAl)},
                                                  {u"Numero dal", finoA(m_numeroDal, m_numeroAl)},
                                                  {u"N. Riferimento", m_riferimento},
                                                  {u"Posizione Archivio", m_archivio},
                                                  {u"Codice Fiscale", m_codiceFiscale},
                                                  {u"Unità Organizzativa", m_unita}}};
}

Elemento PannelloRicerca::destinazione()
{
    m_classe = sceltaClasse(m_finestra.sessione(), u"optDest"_s, true);
    // Set before the connection below, so cambiaClasse() is not called while the group is still
    // being built.
    m_classe->imposta(QString());
    m_finestra.quando(m_classe, &BarraScelte::cambiata, [this] { cambiaClasse(); });
    m_nome->soloLettura(true);
    m_attenzione->soloLettura(true);
    QPushButton *scegli =
        m_finestra.pulsante(u"cmdCorrispondenteR"_s, m_ruolo, ricercaCorrispondente, [this] { scegliDestinazione(); });
    const Gruppo gruppo{m_ruolo,
                        Colonna{Fila{m_classe, scegli, Spazio(), m_senzaListe},
                                Quadro{{{u"Denominazione", m_nome}, {u"Alla cortese attenzione di:", m_attenzione}}}}};
    // Kept because the constructor may hide the whole box and preimposta() disables it.
    m_riquadro = conNome(u"fraDest"_s, gruppo.riquadro());
    return gruppo;
}

Elemento PannelloRicerca::argomenti()
{
    // From 3 upwards the topics are a tree with check boxes, below that a flat list. Only one of
    // the two pointers is set, and argomentiScelti() tells by m_lista which one to read.
    constexpr int adAlbero = 3;
    if (m_finestra.sessione().impostazioni(Impostazioni::ProtocolloArgomentiMultilivello) >= adAlbero) {
        m_albero = conNome(u"tvwContenuti"_s, new QTreeWidget);
        m_albero->setHeaderHidden(true);
        RiempiTree(m_finestra.db(), m_albero, true, true);
        return Gruppo{u"Argomenti", m_albero};
    }
    m_lista = conNome(u"lstContenutiR"_s, new QListWidget);
    m_lista->setSelectionMode(QAbstractItemView::MultiSelection);
    // The text shown is descr, while the id travels in UserRole, where argomentiScelti() finds it.
    for (const Riga &riga : m_finestra.db().righe(u"SELECT descr, id FROM prot_contenuti ORDER BY descr"_s))
        (new QListWidgetItem(riga.testo(0), m_lista))->setData(Qt::UserRole, riga.intero(1));
    return Gruppo{u"Argomenti", m_lista};
}

Elemento PannelloRicerca::notifiche()
{
    m_finestra.quando(m_visionati, &QCheckBox::toggled, [this](bool si) {
        if (si)
            m_daVisionare->setChecked(false);
    });
    const Gruppo gruppo{u"Notifiche", Colonna{m_daVisionare, m_visionati}};
    if (!conNotifiche(m_finestra.sessione(), m_tipo)) // shown before it has a parent, it would be a window
        gruppo.riquadro()->hide();
    return gruppo;
}

void PannelloRicerca::cambiaClasse()
{
    // Only the empty class takes the chosen party away. A change between two classes keeps it
    // until scegliDestinazione() replaces it.
    const QString classe = m_classe->codice().toString();
    m_senzaListe->setEnabled(classe != u"L");
    if (!classe.isEmpty())
        return;
    m_destinazione = {};
    m_nome->clear();
    m_attenzione->clear();
    m_senzaListe->setChecked(false);
}

void PannelloRicerca::scegliDestinazione()
{
    const QString classe = m_classe->codice().toString();
    esigi(!classe.isEmpty(), u"Selezionare un %1!"_s.arg(m_ruolo), {}, Icona::Avviso);
    // The class becomes part of the kind of search: with class L the argument is "SL". That is why
    // an empty class is refused first.
    const CorrispondenteScelto scelto = scegliCorrispondente(m_finestra, u'S' + classe);
    // The whole party goes into the criteria from here; the two read-only fields merely display
    // its name and addressee.
    m_destinazione = scelto.corrispondente;
    m_nome->imposta(scelto.Denominazione);
    m_attenzione->imposta(scelto.CAttenzione);
}

QVariantList PannelloRicerca::argomentiScelti() const
{
    QVariantList scelti;
    if (m_lista) {
        for (const QListWidgetItem *voce : m_lista->selectedItems())
            scelti << voce->data(Qt::UserRole);
        return scelti;
    }
    // The iterator visits checked items only, and dereferences to null after the last, which ends
    // the loop.
    for (QTreeWidgetItemIterator voce(m_albero, QTreeWidgetItemIterator::Checked); *voce; ++voce)
        scelti << (*voce)->data(0, Qt::UserRole);
    return scelti;
}

Criteri PannelloRicerca::criteri()
{
    // Years and numbers are zeroed before the comparison because m_preimpostati does not hold
    // them; otherwise a number alone would count as something else being searched. If the boxes
    // still hold 2024 and 15 from scriviNumero() and the user has typed a subject, the values
    // differ and the boxes are emptied. Hence the fields are read a second time for the result.
    Criteri altri = letti();
    altri.annoDal = altri.annoAl = altri.numeroDal = altri.numeroAl = 0;
    if (altri != m_preimpostati)
        dimenticaNumero();
    return letti();
}

Criteri PannelloRicerca::letti() const
{
    // An empty or unreadable year or number becomes 0. The notification is S for entries to be
    // viewed, L for viewed ones and a null string when neither box is ticked.
    return {.riferimento = m_riferimento->testo(),
            .archivio = m_archivio->testo(),
            .oggetto = m_oggetto->testo(),
            .denominazione = m_parola->testo(),
            .codiceFiscale = m_codiceFiscale->testo(),
            .idUo = m_unita->valore(),
            .destinazione = m_destinazione,
            .senzaListe = m_senzaListe->isChecked(),
            .dal = m_dal->data(),
            .al = m_al->data(),
            .annoDal = m_annoDal->testo().toInt(),
            .annoAl = m_annoAl->testo().toInt(),
            .numeroDal = m_numeroDal->testo().toInt(),
            .numeroAl = m_numeroAl->testo().toInt(),
            .argomenti = argomentiScelti(),
            .notifica = m_daVisionare->isChecked() ? u"S"_s
                        : m_visionati->isChecked() ? u"L"_s
                                                   : QString()};
}

void PannelloRicerca::preimposta(const Criteri &criteri, const QString &nominativo)
{
    // The class goes first: if its change reaches cambiaClasse() with an empty type, that clears
    // the party and the name, which are written only afterwards.
    m_classe->imposta(criteri.destinazione.tipo);
    m_destinazione = criteri.destinazione;
    m_nome->imposta(nominativo);
    m_codiceFiscale->imposta(criteri.codiceFiscale);
    if (criteri.numeroDal > 0)
        scriviNumero(criteri.annoDal, criteri.numeroDal);
    // scriviNumero() has just recorded its numbers. With the record empty, the four texts of
    // numeri() can't equal it, so dimenticaNumero() leaves the boxes alone.
    m_numeroCercato.clear(); // the opener's stays
    // The baseline for criteri(): a field set here but missing from it would look like a change
    // made by the user.
    m_preimpostati = {.codiceFiscale = criteri.codiceFiscale, .destinazione = criteri.destinazione};
    m_riquadro->setEnabled(false);
}

void PannelloRicerca::scriviNumero(int anno, int numero)
{
    // Both ends of each range get the same value, so 2024 and 15 search from 15 to 15 within 2024.
    for (CampoTesto *casella : {m_annoDal, m_annoAl})
        casella->imposta(anno > 0 ? QVariant(anno) : QVariant()); // none within a person's letters
    for (CampoTesto *casella : {m_numeroDal, m_numeroAl})
        casella->imposta(numero);
    // Read back from the boxes, not taken from the arguments, so that the later comparison is
    // between texts of the same form.
    m_numeroCercato = numeri();
}

void PannelloRicerca::dimenticaNumero()
{
    // The boxes are emptied only if they still hold what was written. If the user has changed one
    // 15 to 20, all four stay. The record is dropped either way, so a second call clears nothing.
    if (numeri() == m_numeroCercato) {
        for (CampoTesto *casella : {m_annoDal, m_annoAl, m_numeroDal, m_numeroAl})
            casella->clear();
    }
    m_numeroCercato.clear();
}

QStringList PannelloRicerca::numeri() const
{
    return {m_annoDal->text(), m_annoAl->text(), m_numeroDal->text(), m_numeroAl->text()};
}

void PannelloRicerca::NuoveNotifiche(int quante)
{
    if (quante > 0)
        m_daVisionare->setText(u"Protocolli da visionare (%1)"_s.arg(quante));
    m_daVisionare->setEnabled(quante > 0);
}

} // namespace Protocollo
