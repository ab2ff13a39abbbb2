/*
 * Edits the annotations of one entry and the list of operators notified of it, and saves both with
 * one call. The rights are tested in titolo(), where an empty title means there is nothing to
 * open. The window hands its callbacks to m_maschera, which loads, asks for the ticked operators
 * as further content and saves through them. What was loaded is kept in m_lette and m_notificati,
 * to tell what has changed and which ticks must stay.
 */
#include "protocol/entries/notes_window.h"

#include "core/setting_names.h"
#include "core/users.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

// Bits of a mask, whose sum is also the index of the title in titolo().
enum Funzione { Annotazioni = 1, Notifiche = 2 };

int funzioni(const Sessione &sessione, const QString &tipo)
{
    // The register INT has no annotations whatever the setting: 3 & 2 gives 2, notifications
    // alone, and 1 & 2 gives 0, nothing at all.
    return sessione.impostazioni(Impostazioni::ProtocolloAnnotazioniExt)
           & (tipo == u"INT" ? Notifiche : Annotazioni | Notifiche);
}

} // namespace

QString FinestraAnnotazioni::titolo(const Sessione &sessione, const QString &tipo)
{
    // Either the right to modify or being found among these operators is enough.
    if (!sessione.utente.puo(Area::Protocollo, Modificare)
        && !CercaOperatoreAnnotazioniNotifiche(sessione, sessione.utente.codice))
        return {};
    // The mask can't exceed 3, so it stays within the four titles; 0 picks the empty one.
    return QStringList{QString(), u"Annotazioni"_s, u"Notifiche"_s,
                       u"Annotazioni e Notifiche"_s}[funzioni(sessione, tipo)];
}

FinestraAnnotazioni::FinestraAnnotazioni(const Sessione &sessione, const Chiave &chiave, QWidget *padre)
    : Finestra(sessione, {}, padre),
      m_chiave(chiave),
      m_maschera(this, {.area = Area::Libera, // who may is said by titolo()
                        .blocco = {chiave.tabella(), chiaveBlocco(chiave)},
                        .subito = Modo::Modifica,
                        .poi = Maschera::Poi::Chiude,
                        .comandi = {.conferma = {u"cmdConfermaAN"_s, u"&Comferma"_s},
                                    .annulla = {u"cmdAnnullaAN"_s, u"&Annulla"_s}},
                        .carica = [this] { carica(); },
                        .salva = [this] { salva(); },
                        .altroContenuto = [this] { return spuntati(); },
                        .domandaAbbandono = [] { return u"Vuoi annullare le modifiche effettuate?"_s; },
                        .annulla = [this] { close(); }})
{
    setObjectName(u"panAN"_s);
    setWindowTitle(titolo(sessione, chiave.tipo) + u" - Protocollo "_s + numeroConAnno(chiave.numero, chiave.anno));
    const Schede schede{{u"Annotazioni", m_maschera.inModifica(m_annotazioni)}, {u"Notifiche", m_operatori}};
    // Removed, not hidden: the editor turns to the tab of its first field.
    if (const int offerte = funzioni(sessione, chiave.tipo); offerte != (Annotazioni | Notifiche))
        schede.linguette()->removeTab(offerte == Annotazioni ? 1 : 0);
    schede.linguette()->setMinimumWidth(fontMetrics().averageCharWidth() * 70);
    disponi(this, Colonna{schede, m_maschera.pulsanti()});
    m_maschera.avvia();
    // The list of operators was not passed through inModifica(), so it gets the focus here when
    // its tab is the one in front.
    if (schede.linguette()->currentWidget()->isAncestorOf(m_operatori))
        m_operatori->setFocus();
    // itemChanged also fires for ticks set by code, so it is connected only after the editor has
    // started.
    quando(m_operatori, &QListWidget::itemChanged, [this](QListWidgetItem *operatore) { tieniNotifica(operatore); });
}

void FinestraAnnotazioni::carica()
{
    m_annotazioni->imposta(Voce::leggi(sessione(), m_chiave).note_ext);
    // Taken from the field and not from the record, so that salva() compares two values of the
    // same form.
    m_lette = m_annotazioni->valore();
    m_notificati = operatoriNotificati(db(), m_chiave);
    for (const QString &codice : Utenti::elenco(db(), sessione().edizione, true))
        (new QListWidgetItem(codice, m_operatori))
            ->setCheckState(m_notificati.contains(codice, Qt::CaseInsensitive) ? Qt::Checked : Qt::Unchecked);
}

void FinestraAnnotazioni::tieniNotifica(QListWidgetItem *operatore)
{
    // Only a tick that was there on loading is protected; one added in this window may be taken
    // off again.
    if (operatore->checkState() == Qt::Checked || !m_notificati.contains(operatore->text(), Qt::CaseInsensitive))
        return;
    // The tick is restored before the refusal is thrown, or the box would stay empty. This fires
    // itemChanged again, and that inner call returns at the test above.
    operatore->setCheckState(Qt::Checked);
    throw Rifiuto(u"Attenzione, non è consentito eliminare le notifiche inserite precedentemente!"_s);
}

QStringList FinestraAnnotazioni::spuntati() const
{
    QStringList codici;
    for (int i = 0; i < m_operatori->count(); ++i) {
        if (m_operatori->item(i)->checkState() == Qt::Checked)
            codici << m_operatori->item(i)->text();
    }
    return codici;
}

void FinestraAnnotazioni::salva()
{
    // No value means the text is unchanged, which differs from an empty text, meaning that the
    // user has deleted it.
    const QVariant scritte = m_annotazioni->valore();
    salvaAnnotazioni(sessione(), m_chiave, scritte == m_lette ? std::nullopt : std::optional(scritte.toString()),
                     spuntati());
}

} // namespace Protocollo
