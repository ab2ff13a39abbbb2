/*
 * Keeps a grid and the fields of its current row in step, and carries what the user types back to
 * the table. The constructor turns each of the voci into a field. carica() fills the lists and the
 * grid and ends in mostra(), which reads the selected row into m_corrente; locking, changing and
 * deleting start from that record. salva() can leave a row number in m_salvata for the next
 * carica() to go to.
 */
#include "core/list_editor.h"

#include <QScopedValueRollback>

namespace {

ColonnaGriglia colonnaDi(const ColonnaSchema &colonna, const VoceTabella &voce)
{
    const QString titolo = QString(voce.etichetta).remove(u'&');
    switch (colonna.tipo) {
    case TipoColonna::Testo:
    case TipoColonna::Memo:
        // A size of 10 gives a width of 12, one of 50 stops at 36, and a column without a size
        // gets 36 as well.
        return {colonna.nome, titolo, colonna.dimensione > 0 ? std::min(colonna.dimensione + 2, 36) : 36};
    case TipoColonna::Logico: return {colonna.nome, titolo, 0, Formato::Spunta};
    case TipoColonna::Data:
    case TipoColonna::DataOra: return {colonna.nome, titolo, 12, Formato::Data};
    case TipoColonna::Euro: return {colonna.nome, titolo, 12, Formato::Euro};
    default: return {colonna.nome, titolo, 0, Formato::Numero};
    }
}

} // namespace

// The base class is built first, so regole.area is read before the rules are moved into m_dati.
// m_campi and m_griglia read m_dati, which has to stay declared ahead of them.
MascheraElenco::MascheraElenco(Finestra *finestra, Regole regole)
    : Maschera(finestra, {regole.area}),
      m_dati(std::move(regole)),
      m_campi(finestra->sessione().schema.tabella(m_dati.tabella.nome)),
      m_griglia(inVista(conNome(m_dati.griglia, new Griglia)))
{
    // Comes before the loop: creaCampo() adds to m_regole.obbligatori, and assigning the rules
    // later would drop those entries.
    m_regole = regoleComuni();
    std::vector<ColonnaGriglia> colonne;
    for (const VoceTabella &voce : m_dati.voci) {
        creaCampo(voce);
        colonne.push_back(colonnaDi(*finestra->sessione().schema.colonna(m_dati.tabella.nome, voce.colonna), voce));
    }
    std::ranges::copy(m_dati.obbligatori, std::back_inserter(m_regole.obbligatori));
    m_griglia->impostaColonne(m_dati.colonne.empty() ? colonne : m_dati.colonne);

    connect(m_griglia, &Griglia::scelta, this,
            [this, finestra] { finestra->tenta([this] { m_dati.scelta ? m_dati.scelta() : modifica(); }); });
    // While carica() fills the grid its signals are ignored, as they are while scrive() holds.
    // aggiorna() follows only when tenta() returned true for mostra().
    connect(m_griglia, &Griglia::rigaCambiata, this, [this, finestra] {
        if (!m_carica && !scrive() && finestra->tenta([this] { mostra(); }))
            finestra->tenta([this] { aggiorna(); });
    });
}

// The steps of this class go in as lambdas that read m_dati and m_corrente when they run; the
// window's own functions are copied, so changing them in m_dati later has no effect here. A
// protected row counts as not present.
Maschera::Regole MascheraElenco::regoleComuni()
{
    return {.area = m_dati.area,
            .campi = {&m_campi},
            .comandi = m_dati.comandi,
            .carica = [this] { carica(); },
            .nuovo = m_dati.nuovo ? m_dati.nuovo : [] {},
            .inseribile = m_dati.inseribile,
            .adatta = m_dati.adatta,
            .controlla = [this] { controlla(); },
            .salva = [this] { salva(); },
            .eseguita = m_dati.eseguita,
            .salvato = m_dati.salvato,
            .presente = [this] { return m_corrente && !(m_dati.protetta && m_dati.protetta(*m_corrente)); },
            .primaDiEliminare = m_dati.primaDiEliminare,
            .domandaElimina = m_dati.domandaElimina,
            .elimina = [this] { eliminaCorrente(); },
            .eliminata = m_dati.eliminata,
            .titolo = m_dati.titolo,
            .titoloElimina = m_dati.titoloElimina,
            .altroContenuto = m_dati.altroContenuto};
}

void MascheraElenco::creaCampo(const VoceTabella &voce)
{
    Campo *campo = voce.lista.isEmpty() ? m_campi.crea(voce.colonna, voce.nome)
                                        : m_campi.usa(voce.colonna, new CampoLista, voce.nome);
    // Only a CampoTesto takes these three limits; on another kind of field they are passed over
    // without a word.
    if (auto *testo = dynamic_cast<CampoTesto *>(campo)) {
        if (voce.maiuscole)
            testo->soloMaiuscole();
        if (voce.lunghezza > 0)
            testo->setMaxLength(voce.lunghezza);
        if (!voce.forma.isEmpty())
            testo->accetta(voce.forma);
    }
    if (voce.chiave)
        inInserimento(campo);
    if (!voce.obbligatoria)
        return;
    m_regole.obbligatori.push_back({campo, *voce.obbligatoria});
    campo->widget()->setToolTip(voce.obbligatoria->trimmed());
}

// Makes the label that mostra() writes to. A window that never calls this has none, and mostra()
// then skips it.
Elemento MascheraElenco::elenco()
{
    m_posizione = etichetta({});
    return Colonna{m_griglia, m_posizione.data()};
}

Elemento MascheraElenco::modulo()
{
    std::vector<Modulo::Voce> voci;
    for (const VoceTabella &voce : m_dati.voci)
        voci.emplace_back(voce.etichetta, m_campi.campo(voce.colonna)->widget());
    return Modulo(voci);
}

// std::exchange stores the new owner and returns the old one, so the same owner again reloads
// nothing. Until avviata() is true the value is only stored.
void MascheraElenco::impostaProprietario(const QVariantMap &proprietario)
{
    if (std::exchange(m_dati.tabella.proprietario, proprietario) != proprietario && avviata())
        ricarica();
}

DaBloccare MascheraElenco::daBloccare(Modo modo) const
{
    if (!m_dati.blocco.tabella.isEmpty() || modo == Modo::Inserimento)
        return m_dati.blocco;
    // Needs a current row. For row 12 the lock is on the table's name with "riga 12".
    return {m_dati.tabella.nome, u"riga "_s + m_corrente->testo(u"riga")};
}

void MascheraElenco::rileggi()
{
    if (mostra(); m_corrente)
        return;
    // The list is read again before the throw, which ends the method; otherwise the grid would go
    // on showing the deleted row.
    ricarica();
    throw Rifiuto(u"Il record è stato cancellato da un altro utente."_s);
}

// The user stays on his row; when it is gone, on the one that took its place.
void MascheraElenco::carica()
{
    Database &db = finestra().db();
    const int posto = m_griglia->rigaCorrente();
    // Taken before the grid is refilled. A row just saved wins, because after an insertion
    // m_corrente is still the earlier one; m_salvata is then cleared, or every later load would
    // jump back to it.
    const QVariant riga = m_salvata ? QVariant(*m_salvata) : m_corrente ? m_corrente->valore(u"riga") : QVariant();
    m_salvata.reset();
    for (const VoceTabella &voce : m_dati.voci) {
        if (!voce.lista.isEmpty())
            riempiLista(m_campi.campo<CampoLista>(voce.colonna), db, voce.lista);
    }
    {
        const QScopedValueRollback inCorso(m_carica, true);
        const Condizione elenco = m_dati.elenco ? m_dati.elenco() : m_dati.tabella.elenco();
        m_griglia->mostra(db, elenco.testo, elenco.valori);
        // With the last of three rows gone, posto is 2 and two rows remain, so min(2, 1) selects
        // the new last one. An empty grid gives -1.
        if (!m_griglia->vaiA(u"riga", riga))
            m_griglia->vaiA(std::min(posto, m_griglia->righe() - 1));
    }
    mostra();
}

void MascheraElenco::mostra()
{
    // The grid supplies only the row number and the record is read from the table, so m_corrente
    // can be empty for a row that the grid still shows. rileggi() relies on that.
    const auto scelta = m_griglia->corrente();
    m_corrente = scelta ? m_dati.tabella.leggi(finestra().db(), scelta->lungo(u"riga")) : std::nullopt;
    if (m_posizione)
        m_posizione->setText(scelta ? u"Record %1 di %2"_s.arg(m_griglia->rigaCorrente() + 1).arg(m_griglia->righe())
                                    : QString());
    if (m_dati.mostra)
        m_dati.mostra();
    m_corrente ? m_campi.mostra(*m_corrente) : m_campi.svuota();
}

void MascheraElenco::controlla()
{
    for (const Obbligatorio &obbligatorio : m_regole.obbligatori) {
        Campo *richiesto = campo(obbligatorio);
        // Passes when the option is off, the field cannot be written to, or its value has no
        // quote: an old value in a locked field does not stop the saving.
        esigi(!m_dati.senzaVirgolette || !richiesto->scrivibile() || !richiesto->valore().toString().contains(u'"'),
              u"Il campo non può contenere il carattere \"."_s, richiesto);
    }
    if (m_dati.controlla)
        m_dati.controlla();
}

void MascheraElenco::salva()
{
    QVariantMap valori = inserisce() ? m_campi.valori() : m_campi.cambiati();
    if (m_dati.completa)
        m_dati.completa(valori);
    // m_dati.salva serves new and changed rows alike. The plain modifica() leaves m_salvata empty,
    // and carica() then finds the row through m_corrente.
    if (m_dati.salva)
        m_salvata = m_dati.salva(valori);
    else if (inserisce())
        m_salvata = m_dati.tabella.aggiungi(finestra().db(), valori);
    else
        m_dati.tabella.modifica(finestra().db(), *m_corrente, valori);
}

void MascheraElenco::eliminaCorrente()
{
    m_dati.elimina ? m_dati.elimina(*m_corrente) : m_dati.tabella.elimina(finestra().db(), *m_corrente);
}

FinestraTabella::FinestraTabella(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                                 const QString &titolo, MascheraElenco::Regole regole)
    : Finestra(sessione, apertura, padre), m_righe(this, std::move(regole))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(titolo);
    // tutto() creates the position label, so it comes before avvia(): a mostra() that ran earlier
    // would leave the label blank.
    disponi(this, m_righe.tutto());
    m_righe.avvia();
}
