/*
 * Shows and edits the party of one entry: the chosen contact or list is in m_scelto, the single
 * names it stands for in m_parti. mostra loads both from an entry, scegli and the manual list
 * change them, and completa writes them back if the party is unlocked. Those that load or choose
 * finish in aggiorna, which works out from this state what is visible and enabled. The rows of
 * m_elenco are filled in late, so they may lag behind m_parti but keep its order.
 */
#include "protocol/entries/card/parties_panel.h"

#include "core/setting_names.h"

namespace Protocollo {

PannelloMittDest::PannelloMittDest(Finestra &finestra, const QString &tipo)
    : QGroupBox(tipo == u"OUT" ? u"Destinatario"_s : u"Mittente"_s),
      m_finestra(finestra),
      m_tipo(tipo),
      m_senzaCorrispondenti(finestra.sessione().impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1),
      m_classe(sceltaClasse(finestra.sessione(), u"optTipoCorr"_s, false)),
      m_scegli(finestra.pulsante(u"cmdCorrispondente"_s, tipo == u"OUT" ? u"&Destinazione"_s : u"&Mittente"_s,
                                 [this] { scegli(); })),
      m_elimina(
          finestra.pulsante(u"cmdEliminaSelezionato"_s, u"Elimina selezionato"_s, [this] { eliminaSelezionato(); })),
      m_svuota(finestra.pulsante(u"cmdSvuotaLista"_s, u"Svuota lista"_s, [this] { SvuotaMittDest(); }))
{
    disponi(this, Colonna{Fila{m_classe, m_scegli, Spazio()},
                          Modulo{{u"Denominazione", m_nome}, {u"Alla cortese attenzione di:", m_attenzione}}, m_elenco,
                          Fila{m_manuale, m_elimina, m_svuota, Spazio()}, m_esame});
    // The view can then measure one row instead of thousands.
    m_elenco->setUniformItemSizes(true);
    m_attenzione->soloLettura(true);
    m_classe->mostra(u"L"_s, tipo == u"OUT");
    m_classe->setHidden(m_senzaCorrispondenti);
    m_esame->setVisible(tipo == u"IN" && finestra.sessione().collegio.codiceCliente == u"TAR-VO");
    // Unlike toggled, clicked is not emitted by setChecked. mostra sets this box in code, and must
    // not thereby run cambiaListaManuale, which would wipe the party being loaded.
    finestra.quando(m_manuale, &QCheckBox::clicked, [this](bool manuale) { cambiaListaManuale(manuale); });
    finestra.quando(m_classe, &BarraScelte::cambiata, [this] {
        m_esame->setChecked(false);
        aggiorna();
    });
}

void PannelloMittDest::mostra(const Voce &voce)
{
    const Sessione &sessione = m_finestra.sessione();
    m_scelto = voce.corrispondente;
    // The old names must go first: AggiungiMittDest appends, and would report as duplicates any
    // names shared with the entry shown before.
    SvuotaMittDest();
    AggiungiMittDest(voce.parti());
    const bool conosciuta = QStringList{u"A"_s, u"L"_s, u"P"_s}.contains(m_scelto.tipo);
    // Any type other than A, L or P, the empty one included, is shown under C.
    m_classe->imposta(conosciuta ? m_scelto.tipo : u"C"_s);
    m_manuale->setChecked(voce.conLista() && m_scelto == listaManuale);
    m_nome->imposta(m_scelto.tipo.isEmpty() ? voce.mittdest_ext : LeggiMittDest(sessione, m_scelto).denominazione);
    m_attenzione->clear();
    m_esame->setChecked(false);
    aggiorna();
}

void PannelloMittDest::completa(Voce &voce) const
{
    voce.aggiornaEsame = m_esame->isChecked();
    // A locked party leaves the entry's own values untouched; the exam flag is written before this
    // test because it does not depend on the lock.
    if (!m_sbloccata)
        return;
    voce.corrispondente = m_manuale->isChecked() ? listaManuale : m_scelto;
    voce.componenti = voce.conLista() ? m_parti : QList<Corrispondente>();
    if (libera())
        voce.mittdest_ext = m_nome->testo();
}

void PannelloMittDest::adatta(bool scrive, bool sbloccata)
{
    m_scrive = scrive;
    // Unlocked implies writing, so the other methods need to test only m_sbloccata.
    m_sbloccata = scrive && sbloccata;
    aggiorna();
}

void PannelloMittDest::aggiorna()
{
    const bool manuale = m_manuale->isChecked();
    // An entry with no party type still shows its name row if it has a text, even in an office
    // that does not type its parties.
    const bool testo = m_scelto.tipo.isEmpty() && (m_senzaCorrispondenti || !m_nome->text().isEmpty());
    // A single party is read in the list below, so the name row is kept for typed text and for the
    // name of a chosen list.
    mostraRiga(m_nome, testo || (m_scelto.tipo == u"L" && !manuale));
    mostraRiga(m_attenzione, !m_attenzione->text().isEmpty());
    m_nome->soloLettura(!m_sbloccata || !libera());
    m_elenco->setVisible(!libera());
    m_scegli->setVisible(!libera());
    m_scegli->setEnabled(m_sbloccata && Catalogo::apribile(m_finestra.sessione(), ricercaCorrispondente));
    m_classe->setEnabled(m_sbloccata);
    m_manuale->setVisible(m_tipo != u"INT" && !libera());
    m_manuale->setEnabled(m_sbloccata);
    for (QPushButton *pulsante : {m_elimina, m_svuota}) {
        pulsante->setVisible(manuale);
        pulsante->setEnabled(m_sbloccata);
    }
    // Tied to m_scrive and not to the lock, which matches the order in completa.
    m_esame->setEnabled(m_scrive && m_classe->codice() == u"P"_s);
}

void PannelloMittDest::scegli()
{
    const CorrispondenteScelto scelto = scegliCorrispondente(m_finestra, u'R' + m_classe->codice().toString());
    m_scelto = scelto.corrispondente;
    m_nome->imposta(scelto.Denominazione);
    m_attenzione->imposta(scelto.CAttenzione);
    // A normal choice replaces the names; with the manual list ticked each choice is added to
    // them.
    if (!m_manuale->isChecked())
        SvuotaMittDest();
    // A list is expanded into its members, except in the internal register, where it falls to the
    // next branch and stays one row. With no type nothing is added.
    if (m_scelto.tipo == u"L" && m_tipo != u"INT") {
        AggiungiMittDest(componentiDellaLista(m_finestra.db(), m_scelto.id));
    } else if (!m_scelto.tipo.isEmpty()) {
        AggiungiMittDest({m_scelto});
    }
    aggiorna();
}

// Two lists may share thousands of members: that is said once.
void PannelloMittDest::AggiungiMittDest(const QList<Corrispondente> &parti)
{
    // The set keeps lookups cheap: 2000 names against 2000 present take about 4000 steps, not four
    // million.
    const QSet<Corrispondente> presenti(m_parti.begin(), m_parti.end());
    QList<Corrispondente> nuove = parti;
    const bool doppie = nuove.removeIf([&](const Corrispondente &parte) { return presenti.contains(parte); }) > 0;
    m_parti += nuove;
    if (isVisible()) // not for every entry that the user passes in the table
        elencaNomi();
    if (doppie)
        m_finestra.dialogo().mostra(u"Attenzione: il nominativo selezionato è già presente nella lista!"_s,
                                    Icona::Errore);
}

void PannelloMittDest::elencaNomi()
{
    // With 3 rows shown and 5 parties held, mid(3) yields just the last two. This works because
    // names are appended only at the end, and clearing or removing acts on both lists.
    if (m_elenco->count() < m_parti.size())
        m_elenco->addItems(nomiDi(m_finestra.sessione(), m_parti.mid(m_elenco->count())));
}

void PannelloMittDest::showEvent(QShowEvent *)
{
    m_finestra.tenta([this] { elencaNomi(); });
}

void PannelloMittDest::SvuotaMittDest()
{
    m_parti.clear();
    m_elenco->clear();
}

void PannelloMittDest::eliminaSelezionato()
{
    // With one name or none there is nothing to choose between, so no selection is asked for.
    if (m_parti.size() < 2)
        return SvuotaMittDest();
    const int riga = m_elenco->currentRow();
    esigi(riga >= 0, u"Nessun elemento selezionato!"_s, m_elenco, Icona::Avviso);
    m_parti.removeAt(riga);
    // takeItem gives up ownership, hence the delete. The same index leaves both lists, which keeps
    // the rows in step with m_parti.
    delete m_elenco->takeItem(riga);
}

void PannelloMittDest::cambiaListaManuale(bool manuale)
{
    // Unticking starts over with no party; ticking keeps the names already there as the beginning
    // of the manual list.
    if (!manuale) {
        SvuotaMittDest();
        m_scelto = {};
        m_nome->clear();
        m_attenzione->clear();
    }
    aggiorna();
}

} // namespace Protocollo
