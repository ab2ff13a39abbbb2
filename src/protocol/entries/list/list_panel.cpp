/*
 * Shows a register's entries in a grid, either those of a period or the result of a search. A
 * change of period or order doesn't load anything here: it calls the owner's ricarica, and the
 * rows change when AggiornaElenco or cerca is called. Both go through carica, which sets
 * m_filtrato and with it the state of the order controls. In number order the rows are loaded
 * without members' names, and m_conTuttiINomi keeps the full query until leggiTuttiINomi has to
 * run it.
 */
#include "protocol/entries/list/list_panel.h"

#include "protocol/service/numbering.h"
#include "protocol/service/register_days.h"
#include "ui/enter_key.h"
#include "ui/progress.h"

namespace Protocollo {

PannelloElenco::PannelloElenco(Finestra &finestra, const QString &tipo, const Azioni &azioni)
    : m_finestra(finestra), m_tipo(tipo), m_azioni(azioni)
{
    m_periodo = Fila{etichetta(u"Anno"_s, m_anno), m_anno, etichetta(u"Mese"_s, m_mese), m_mese}.widget();
    // False is "Disc", so the list opens with the highest numbers on top.
    m_direzione->imposta(false);
    m_numero->accetta(u"\\d*"_s);
    m_numero->setToolTip(u"Invio cerca il numero nell'anno; Canc nella casella vuota torna all'elenco"_s);
    m_numero->installEventFilter(this);
    TastoInvio::lasciaA(m_numero);
    m_griglia->modello()->impostaColore(
        [](const Record &riga) { return riga.vero(u"annullato") ? QColor(0xF8, 0xDE, 0xDC) : QColor(); });
    disponi(this, Colonna{Fila{m_periodo, etichetta(u"Colonna ordinamento"_s), m_colonna, etichetta(u"Direzione"_s),
                               m_direzione, etichetta(u"Ricerca &Numero"_s, m_numero), m_numero, Spazio(), m_posizione},
                          m_griglia});
    layout()->setContentsMargins({});
    // Done before the connections below, so that filling the year and month fields doesn't ask for
    // a reload.
    preparaPeriodo();

    // Another year opens at December. mostraMese silences the month field, so the change brings
    // one reload and not two.
    finestra.quando(m_anno, &QComboBox::currentIndexChanged, [this] {
        mostraMese(12);
        m_azioni.ricarica();
    });
    // Qt emits activated only when the user picks an item, so a year set by the program leaves the
    // flag alone.
    finestra.quando(m_anno, &QComboBox::activated, [this] { m_annoDiUnaVoce = false; });
    finestra.quando(m_mese, &QSpinBox::valueChanged, m_azioni.ricarica);
    finestra.quando(m_colonna, &BarraScelte::cambiata, m_azioni.ricarica);
    finestra.quando(m_direzione, &BarraScelte::cambiata, m_azioni.ricarica);
    finestra.quando(m_griglia, &Griglia::rigaCambiata, [this] { mostraPosizione(); });
    // Sorting by name needs every name, and the quick list lacks those of members.
    finestra.quando(m_griglia->horizontalHeader(), &QHeaderView::sortIndicatorChanged,
                    [this](int colonna, Qt::SortOrder) {
                        if (colonna == m_griglia->modello()->colonna(u"denominazione"))
                            leggiTuttiINomi();
                    });
}

// The initialiser of m_griglia calls this before the constructor's body runs, so it may rely only
// on members declared ahead of m_griglia, as m_finestra and m_tipo are.
std::vector<ColonnaGriglia> PannelloElenco::colonne() const
{
    const bool uscita = m_tipo == u"OUT";
    const auto numero = [](const Record &riga, Cella &cella) {
        cella.testo = numeroTesto(riga.intero(u"id_prot"));
        if (riga.vero(u"annullato")) // that column is out of sight
            cella = {.testo = cella.testo + u" annullato"_s, .colore = QColor(0xB3, 0x26, 0x1E)};
    };
    // A null name, as sqlElencoRapido leaves for members, is looked up for the single cell.
    const auto nome = [this](const Record &riga, Cella &cella) {
        const Corrispondente parte{riga.testo(u"tipo_corrispondente").toUpper(), riga.intero(u"id_corrispondente")};
        if (riga.nullo(u"denominazione"))
            cella.testo = LeggiMittDest(m_finestra.sessione(), parte).denominazione;
    };
    // Line breaks and runs of blanks in the subject become single spaces, to keep it on one line.
    const auto suUnaRiga = [](const Record &, Cella &cella) { cella.testo = cella.testo.simplified(); };
    return {{.chiave = u"id_prot"_s, .titolo = u"Protocollo"_s, .aspetto = numero},
            {u"dt_protocollo"_s, u"Data"_s, 11, Formato::Data},
            {u"dt_ricev_sped"_s, uscita ? u"Data Sped."_s : u"Data Ricev."_s, 11, Formato::Data},
            {.chiave = u"denominazione"_s, .titolo = uscita ? u"Destinatario"_s : u"Mittente"_s, .aspetto = nome},
            {.chiave = u"Nota"_s, .titolo = u"Oggetto"_s, .aspetto = suUnaRiga},
            {u"allegati"_s, u"Allegati"_s, 0, Formato::Spunta},
            {u"riferimento"_s, u"Riferimento"_s},
            {u"dt_riferimento"_s, u"Data Rif."_s, 11, Formato::Data},
            {u"annullato"_s, u"Annullato"_s, 0, Formato::Spunta},
            {u"archivio"_s, u"Archivio"_s},
            {u"attenzione"_s, u"Attenzione"_s, 16},
            {u"image"_s, u"Immagine"_s, 0, Formato::Spunta},
            {u"cd_utente"_s, u"Utente"_s, 14},
            {u"username"_s, u"Computer"_s, 14}};
}

void PannelloElenco::preparaPeriodo()
{
    const QDate oggi = Protocollo::oggi(m_finestra.sessione());
    const QVariant primo = m_finestra.db().valore(u"SELECT MIN(anno) FROM "_s + Chiave{.tipo = m_tipo}.tabella());
    // The years run without gaps from the first in the table to the current one: 2021 to 2024
    // gives four. An empty table, or one that starts later than today, gives the current year
    // alone.
    for (int anno = primo.isNull() ? oggi.year() : std::min(primo.toInt(), oggi.year()); anno <= oggi.year(); ++anno)
        m_anno->aggiungi(QString::number(anno), anno);
    m_anno->setMinimumContentsLength(5);
    m_anno->imposta(oggi.year());
    m_mese->setRange(1, 12);
    // Otherwise typing 12 would reload for month 1 first and then again for 12.
    m_mese->setKeyboardTracking(false);
    mostraMese(oggi.month());
}

void PannelloElenco::passaAllAnnoNuovo()
{
    const QDate oggi = Protocollo::oggi(m_finestra.sessione());
    const int anno = oggi.year();
    // A missing current year means that it began after the list of years was filled. If it is
    // there already, the panel moves only when mostraPeriodo, not the user, brought it to another
    // year.
    if (m_anno->findData(anno) < 0)
        m_anno->aggiungi(QString::number(anno), anno);
    else if (!m_annoDiUnaVoce || periodo().anno == anno)
        return;
    mostraPeriodo({anno, oggi.month()});
    if (!m_filtrato) // who gives up the new entry is back at his search
        m_azioni.ricarica();
}

void PannelloElenco::mostraMese(int mese)
{
    const QSignalBlocker senzaRicaricare(m_mese);
    m_mese->setValue(mese);
    // The field itself never gives less than 1, so a month of 0 can only mean that the year has a
    // single numbering; the field is hidden then. The year must therefore be set before this is
    // called.
    mostraRiga(m_mese, periodo().mese != 0);
}

Chiave PannelloElenco::periodo() const
{
    const int anno = m_anno->codice().toInt();
    return {anno, numerazioneUnica(m_finestra.sessione(), anno) ? 0 : m_mese->value(), 0, m_tipo};
}

std::optional<Chiave> PannelloElenco::corrente() const
{
    const auto riga = m_griglia->corrente();
    if (!riga)
        return std::nullopt;
    // The query doesn't select the register's type, so it comes from the panel.
    return Chiave{riga->intero(u"anno"), riga->intero(u"mese"), riga->intero(u"id_prot"), m_tipo};
}

void PannelloElenco::AggiornaElenco()
{
    const Ordinamento ordine{m_colonna->codice().toBool(), m_direzione->codice().toBool()};
    const Condizione intero = sqlElenco(m_finestra.sessione(), periodo(), ordine);
    // Sorting by name needs all the names at once, so the quick query is of no use here.
    if (ordine.perDenominazione)
        return carica(intero, false);
    carica(sqlElencoRapido(m_finestra.sessione(), periodo(), ordine.crescente), false);
    // Set after carica, which empties it.
    m_conTuttiINomi = intero;
}

void PannelloElenco::leggiTuttiINomi()
{
    if (m_conTuttiINomi.vuota())
        return;
    // Loading replaces all the rows, so the current entry is remembered by its key and looked up
    // again in the new ones.
    const std::optional<Chiave> era = corrente();
    const Clessidra attesa;
    m_griglia->mostra(m_finestra.db(), m_conTuttiINomi.testo, m_conTuttiINomi.valori);
    // Emptied so that the full query runs once for each list; later calls return at the top.
    m_conTuttiINomi = {};
    vaiA(era);
}

std::vector<Record> PannelloElenco::tutte()
{
    leggiTuttiINomi();
    return m_griglia->modello()->tutti();
}

bool PannelloElenco::cerca(const Criteri &criteri)
{
    carica(sqlRicerca(m_finestra.sessione(), m_tipo, criteri), true);
    m_griglia->vaiA(0);
    return m_griglia->righe() > 0;
}

// The texts of the first rows decide how wide their columns are: the others may never be read.
void PannelloElenco::carica(const Condizione &sql, bool filtrato)
{
    constexpr int primeRighe = 100;
    const QMap<QString, int> massime{
        {u"id_prot"_s, 18}, {u"denominazione"_s, 40}, {u"Nota"_s, 54}, {u"riferimento"_s, 24}, {u"archivio"_s, 24}};
    const Clessidra attesa;
    // Drops the query kept for the previous list: a sort by name would otherwise put that list in
    // place of a search result.
    m_conTuttiINomi = {};
    {
        // Holds back the grid's signals while rows and columns change. rigaCambiata is emitted by
        // hand at the end, once m_filtrato is set, because mostraPosizione reads it.
        const QSignalBlocker nessunaMossa(m_griglia);
        m_griglia->mostra(m_finestra.db(), sql.testo, sql.valori);
        std::vector<ColonnaGriglia> misurate = colonne();
        for (int riga = 0; riga < std::min(primeRighe, m_griglia->righe()); ++riga) {
            for (const auto &[chiave, massima] : massime.asKeyValueRange()) {
                const int colonna = m_griglia->modello()->colonna(chiave);
                const int lunghezza = int(m_griglia->modello()->testo(riga, colonna).size()) + 2;
                int &larghezza = misurate[size_t(colonna)].larghezza;
                // Widths only grow from those in colonne(), up to the column's maximum. With two
                // characters to spare, a name of 10 asks for 12, and one of 60 asks for 62 but
                // gets 40.
                larghezza = std::max(larghezza, std::min(lunghezza, massima));
            }
        }
        m_griglia->impostaColonne(std::move(misurate));
        m_griglia->setCurrentIndex({});
    }
    m_filtrato = filtrato;
    // A search has its fixed order, from the newest year down, so these choices would have no
    // effect on it.
    m_colonna->setEnabled(!filtrato);
    m_direzione->setEnabled(!filtrato);
    emit m_griglia->rigaCambiata();
}

bool PannelloElenco::vaiA(const std::optional<Chiave> &chiave)
{
    const bool trovato = chiave && m_griglia->vaiA(u"posto", postoDi(*chiave));
    if (!trovato)
        m_griglia->setCurrentIndex({});
    return trovato;
}

void PannelloElenco::mostraPeriodo(const Chiave &chiave)
{
    // Without this a new year would jump to December and reload. It lasts through mostraMese,
    // which has its own guard for the month.
    const QSignalBlocker senzaRicaricare(m_anno);
    // Compared before the year is set, or the two would always be equal. The |= keeps an earlier
    // change on record until the user picks a year himself.
    m_annoDiUnaVoce |= m_anno->codice() != chiave.anno;
    m_anno->imposta(chiave.anno);
    mostraMese(chiave.mese);
}

void PannelloElenco::mostraPosizione()
{
    m_posizione->setText(u" %1 di %2"_s.arg(m_griglia->rigaCorrente() + 1).arg(m_griglia->righe())
                         + (m_filtrato ? u" (Filtrato)"_s : QString()));
}

bool PannelloElenco::eventFilter(QObject *, QEvent *evento)
{
    // The filter is installed on m_numero alone. Events other than a key press give 0, which
    // matches none of the keys below.
    const int tasto = evento->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(evento)->key() : 0;
    const int numero = m_numero->testo().toInt();
    const bool invio = tasto == Qt::Key_Return || tasto == Qt::Key_Enter;
    if (invio && numero > 0)
        m_finestra.tenta([&] { m_azioni.cercaNumero(numero); });
    else if (tasto == Qt::Key_Delete && m_numero->text().isEmpty() && m_filtrato)
        m_finestra.tenta(m_azioni.ricarica);
    // Enter is consumed even when there is no number to look for; Delete goes on to the field as
    // usual.
    return invio;
}

} // namespace Protocollo
