/*
 * Fills a tree from the table of informative data and reports which details are ticked. The
 * constructor turns sorted rows into headings, bases and details, and keeps each detail's node
 * beside its codes, so ticks are read without walking the tree.
 */
#include "registers/trainees/search/data_tree.h"

using namespace Praticanti;

AlberoDati::AlberoDati(Database &db)
{
    setHeaderHidden(true);
    QTreeWidgetItem *scheda = nullptr;
    QTreeWidgetItem *base = nullptr;
    QString tipo;
    for (const Riga &riga : db.righe(u"SELECT * FROM tb_altri_dati_prat ORDER BY tipo, cd_base, cd_dettaglio"_s)) {
        const DatoInformativo dato{riga.testo(u"tipo"), riga.intero(u"cd_base"), riga.intero(u"cd_dettaglio")};
        const QStringList testo{riga.testo(u"descr")};
        // The exchange stands first so that tipo is updated for each row. Rows (A,0,0), (A,1,0),
        // (A,1,1) give a heading, a base under it and a tickable detail; without the first row the
        // heading reads "Scheda A".
        if (std::exchange(tipo, dato.tipo) != dato.tipo || !scheda || dato.base == 0)
            base = scheda = new QTreeWidgetItem(this, dato.base == 0 ? testo : QStringList{u"Scheda "_s + tipo});
        if (dato.base != 0 && dato.dettaglio == 0)
            base = new QTreeWidgetItem(scheda, testo);
        else if (dato.base != 0)
            m_dettagli.emplace_back(new QTreeWidgetItem(base, testo), dato);
    }
    // Setting a check state is also what makes Qt draw the box.
    svuota();
}

std::vector<DatoInformativo> AlberoDati::spuntati() const
{
    std::vector<DatoInformativo> dati;
    for (const auto &[nodo, dato] : m_dettagli) {
        if (nodo->checkState(0) == Qt::Checked)
            dati.push_back(dato);
    }
    return dati;
}

void AlberoDati::svuota()
{
    for (const auto &[nodo, dato] : m_dettagli)
        nodo->setCheckState(0, Qt::Unchecked);
}
