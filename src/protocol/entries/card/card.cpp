/*
 * Puts an entry into the boxes of the card, reads it back and decides what may be edited. mostra()
 * keeps the entry in m_voce, and voce() starts from that copy and lays the changed boxes over it.
 * Topics are changed directly in m_voce, since no box of m_campi holds them. After mostra() the
 * card does not write until adatta() gives it a mode.
 */
#include "protocol/entries/card/card.h"

#include "core/setting_names.h"
#include "protocol/service/numbering.h"
#include "protocol/service/rights.h"
#include "ui/lists.h"

namespace Protocollo {

namespace {

const QString sceltaArgomenti = u"frmProtSelContenuti"_s;
const QString mezziSpedizione = u"frmMezziSpedizione"_s;

// As CampiTabella reads a row.
struct Valori
{
    // A column that is not in the map gives an invalid QVariant.
    QVariant valore(QStringView colonna) const { return colonne.value(colonna.toString()); }
    QVariantMap colonne;
};

} // namespace

void SchedaVoce::mostra(const std::optional<Voce> &voce)
{
    // Filling the date box sets off aggiornaUnita(), which with m_scrive still true could select a
    // unit by itself.
    m_scrive = false; // until the mode is known
    m_parti->adatta(false, false);
    // Without an entry the boxes show a blank one of this register, not marked as new; m_allegati
    // gets the original optional and can tell the difference.
    m_voce = voce.value_or(Voce{.chiave = m_registro, .nuova = false});
    // The list has to hold its rows before m_campi selects one. A new entry is offered only the
    // means still open.
    SetupMezziSped(m_voce.nuova);
    m_campi.mostra(Valori{m_voce.colonne()});
    mostraNumero(m_voce);
    mostraArgomenti();
    m_annullato->setVisible(m_voce.annullato);
    m_emergenza->setText(u"* Recupero dal registro emergenza *\n"_s + m_voce.emergenza);
    m_emergenza->setVisible(!m_voce.emergenza.isEmpty());
    if (!m_registro.interno()) {
        m_fascicoli->imposta(m_voce.fascicoli.value(0));
        if (m_voce.fascicoli.size() > 1)
            m_fascicoli->Carica(m_voce.chiave);
        const int modo = m_sessione.impostazioni(Impostazioni::ProtocolloAnnotazioniExt);
        // Modes 1 and 3 always show the annotations; in the others the row appears only if the
        // entry already has some text there.
        mostraRiga(m_annotazioni, modo == 1 || modo == 3 || !m_voce.note_ext.trimmed().isEmpty());
    }
    m_parti->mostra(m_voce);
    m_allegati->mostra(voce);
    // The entry names a unit, but the list has no row for it.
    if (!m_voce.id_uo.isNull() && !m_unita->scelto())
        m_sessione.dialogo.mostra(u"Nessuna Unità Organizzativa trovata!"_s, Icona::Errore);
}

void SchedaVoce::mostraNumero(const Voce &voce)
{
    const auto &[anno, mese, numero, tipo] = voce.chiave;
    const bool previsto = voce.nuova && m_sessione.impostazioni(Impostazioni::ProtocolloNumeroSuccessivo) == 1;
    // An expected number ends in a question mark, a number already given stands alone, and zero
    // leaves the box empty.
    m_numero->setText(previsto     ? numeroTesto(NewIdProt(m_sessione, anno, mese, tipo)) + u'?'
                      : numero > 0 ? numeroTesto(numero)
                                   : QString());
    m_numero->setStyleSheet(u"QLineEdit { font-weight: bold; %1 }"_s.arg(previsto ? u"background: #FFF3A0;" : u""));
    m_anno->imposta(anno > 0 ? QVariant(anno) : QVariant());
    // Month 3 reads "03"; month 0 hides the row.
    m_mese->imposta(u"%1"_s.arg(mese, 2, 10, QChar(u'0')));
    mostraRiga(m_mese, mese != 0);
}

void SchedaVoce::mostraArgomenti()
{
    m_argomenti->clear();
    for (const int id : std::as_const(m_voce.argomenti))
        m_argomenti->addItem(m_sessione.db.valore(u"SELECT descr FROM prot_contenuti WHERE id = ?"_s, id).toString());
}

Voce SchedaVoce::voce() const
{
    Voce scritta = m_voce;
    scritta.imposta(m_campi.cambiati());
    if (scritta.nuova && m_regime.ModoRecupero)
        scritta.chiave.numero = m_numero->testo().toInt(); // the expected one, with its question mark, is none
    seguiOrologio(m_sessione, scritta, m_regime);
    // Null for internal entries, which keep the list copied from m_voce.
    if (m_fascicoli) {
        scritta.fascicoli.clear();
        for (const clsFascicolo::Fascicolo &fascicolo : m_fascicoli->fascicoli().elenco())
            scritta.fascicoli << fascicolo.id;
    }
    m_parti->completa(scritta);
    return scritta;
}

void SchedaVoce::aggiornaGiorno()
{
    const Voce ora = voce();
    if (!ora.nuova || ora.dt_protocollo == m_dataProtocollo->data())
        return;
    // Only the key is taken over, so what was typed stays in the boxes. The number is shown again
    // because the expected one depends on the year and month in the key.
    m_voce.chiave = ora.chiave;
    m_dataProtocollo->impostaData(ora.dt_protocollo);
    mostraNumero(m_voce);
}

void SchedaVoce::adatta(const Stato &stato)
{
    const bool inserisce = stato.modo == Modo::Inserimento;
    m_scrive = stato.modo != Modo::Vista;
    // The number can be typed only for a single new entry in recovery mode.
    m_numero->soloLettura(!inserisce || stato.multiplo || !m_regime.ModoRecupero);
    // When this holds, the date is locked on a new entry, and on a stored one unless
    // dataDaCorreggere() allows it.
    const bool diOggi = m_regime.informatico() && m_regime.ProtocolloInformatico == 2;
    m_dataProtocollo->soloLettura(
        !m_scrive || (diOggi && (m_voce.nuova || !dataDaCorreggere(m_sessione, m_voce.chiave, m_voce.dt_protocollo))));
    aggiornaUnita();
    if (m_fascicoli)
        m_fascicoli->soloLettura(!m_scrive);
    m_contenuti->setEnabled(m_scrive && Catalogo::apribile(m_sessione, sceltaArgomenti));
    m_mezzi->setEnabled(stato.modo != Modo::Modifica && m_sessione.utente.livello != u"3"
                        && Catalogo::apribile(m_sessione, mezziSpedizione));
    m_parti->adatta(m_scrive, inserisce || stato.AnagraficaSbloccata);
    m_allegati->adatta(stato.modo, stato.conSegnatura);
    m_multiplo->hide(); // all three at once would lengthen the window
    m_parti->setHidden(stato.multiplo);
    m_allegati->setHidden(stato.multiplo);
    m_multiplo->setVisible(stato.multiplo);
    if (!stato.multiplo)
        m_multiplo->svuota();
}

void SchedaVoce::aggiornaUnita()
{
    const bool serve = m_scrive && conUnita(m_sessione, dataDaTesto(m_dataProtocollo->text()));
    // The list is disabled only when writing with a date for which no unit is required; in view
    // mode it stays enabled.
    m_unita->setEnabled(serve || !m_scrive);
    if (serve && m_unita->count() == 1)
        m_unita->setCurrentIndex(0);
}

void SchedaVoce::scegliArgomenti()
{
    const Passaggio esito = Catalogo::apri(
        m_sessione, sceltaArgomenti,
        {.dati = SceltaArgomenti{.argomenti = m_voce.argomenti, .flCaricaChiusi = !m_voce.nuova}}, &m_finestra);
    if (!esito.confermato)
        return;
    // Reached only on confirmation, so cancelling leaves the topics as they were.
    m_voce.argomenti = esito.dati.come<SceltaArgomenti>().argomenti;
    mostraArgomenti();
}

void SchedaVoce::SetupMezziSped(bool soloAperti)
{
    // With soloAperti true the closed rows drop out; with false the bracket is false and every row
    // but id 0 stays.
    riempiLista(m_mezzo, m_sessione.db,
                u"SELECT descr, id FROM mezzi_spedizione WHERE id <> 0 AND NOT (fl_chiuso AND ?) ORDER BY descr"_s,
                soloAperti);
    m_mezzo->insertItem(0, QString());
}

void SchedaVoce::gestisciMezzi()
{
    // Filling the list again loses the selection, so it is saved first and put back after.
    const QVariant scelto = m_mezzo->valore();
    Catalogo::apri(m_sessione, mezziSpedizione, {}, &m_finestra);
    SetupMezziSped(m_voce.nuova);
    m_mezzo->imposta(scelto);
}

} // namespace Protocollo
