/*
 * Shows who entered a record and on which computer, above two grids of one make, for changes and
 * for activities. The constructor builds the widgets once; mostra then rewrites the sentence and
 * fills both grids with the same key condition, so that they belong to one entry.
 */
#include "protocol/entries/info_panel.h"

namespace Protocollo {

namespace {

Griglia *diario(const QString &nome, const QString &colonna, const QString &titolo)
{
    // Carriage returns go and the ends are trimmed, so that a row gets no blank lines at its
    // edges.
    const auto righe = [](const Record &, Cella &cella) { cella.testo = cella.testo.remove(u'\r').trimmed(); };
    auto *griglia =
        conNome(nome, new Griglia({{u"dataora"_s, u"Data e Ora"_s, 20, Formato::DataOra},
                                   {u"cd_utente"_s, u"Operatore"_s, 14},
                                   {u"Username"_s, u"Computer"_s, 16},
                                   {.chiave = colonna, .titolo = titolo, .larghezza = 60, .aspetto = righe}}));
    griglia->setWordWrap(true); // a change has a line for each field
    griglia->verticalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    return griglia;
}

} // namespace

PannelloInfo::PannelloInfo()
    : m_modifiche(diario(u"grdModifiche"_s, u"modifica"_s, u"Modifica"_s)),
      m_attivita(diario(u"grdAttivita"_s, u"attivita"_s, u"Attività"_s))
{
    disponi(this, Colonna{m_autore, etichetta(u"Modifiche registrate"_s, m_modifiche), m_modifiche,
                          etichetta(u"Attività registrate"_s, m_attivita), m_attivita});
    layout()->setContentsMargins({});
}

void PannelloInfo::mostra(Database &db, const Voce &voce, bool conAttivita)
{
    // Without a valid time of entry the protocol date stands in. The quotes keep the letters of
    // alle from being read as format codes.
    const QString quando =
        voce.dataora.isValid() ? voce.dataora.toString(u"dd/MM/yyyy 'alle' HH:mm") : testoData(voce.dt_protocollo);
    m_autore->setText(u"Protocollo inserito dall'operatore %1 sul computer %2 in data %3"_s.arg(voce.cd_utente,
                                                                                                voce.Username, quando));
    // Only the text of the condition enters the SQL; its values travel separately. In both queries
    // rowid settles the order of equal times.
    const Condizione dove = voce.chiave.doveConTipo();
    m_modifiche->mostra(db, u"SELECT * FROM prot_reg_mod WHERE %1 ORDER BY dataora, rowid"_s.arg(dove.testo),
                        dove.valori);
    m_attivita->mostra(db, u"SELECT * FROM prot_reg_att WHERE %1 ORDER BY dataora, rowid"_s.arg(dove.testo),
                       dove.valori);
    mostraRiga(m_attivita, conAttivita);
}

} // namespace Protocollo
