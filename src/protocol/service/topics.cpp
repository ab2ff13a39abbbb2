/*
 * Turns flat rows, each naming its parent, into nested topics and shows them in a tree widget.
 * Albero indexes the rows by parent, then places each topic once, descending from the roots. The
 * order of the rows carries over to every level, so the query's sorting is what orders the tree.
 */
#include "protocol/service/topics.h"

namespace Protocollo {

namespace {

class Albero
{
public:
    explicit Albero(std::vector<Record> righe) : m_righe(std::move(righe))
    {
        // The index holds pointers into m_righe, which is const and so never moves its rows. A
        // copy of the object would still point into the first one.
        for (const Record &riga : m_righe) {
            m_daPorre << riga.intero(u"id");
            if (!riga.nullo(u"id_padre"))
                m_figli[riga.intero(u"id_padre")].push_back(&riga);
        }
    }

    std::vector<Argomento> radici()
    {
        // The set of all ids, copied before poni starts to take topics out of m_daPorre.
        const QSet<int> presenti = m_daPorre;
        std::vector<Argomento> radici;
        for (const Record &riga : m_righe) {
            if (riga.nullo(u"id_padre") || !presenti.contains(riga.intero(u"id_padre")))
                poni(riga, radici);
        }
        // In a ring no topic counts as a root. If 7 has the parent 9 and 9 the parent 7, the one
        // that comes first in the rows goes to the top with the other under it.
        for (const Record &riga : m_righe) // topics that are one another's parents
            poni(riga, radici);
        return radici;
    }

private:
    void poni(const Record &riga, std::vector<Argomento> &fratelli)
    {
        Argomento argomento{riga.intero(u"id"), riga.testo(u"descr"), riga.vero(u"fl_chiuso")};
        // Taken out before going down to the children: this ends the recursion in a ring, and lets
        // an id that occurs twice appear once.
        if (!m_daPorre.remove(argomento.id))
            return;
        for (const Record *figlio : m_figli.value(argomento.id))
            poni(*figlio, argomento.figli);
        fratelli.push_back(std::move(argomento));
    }

    const std::vector<Record> m_righe;
    QHash<int, std::vector<const Record *>> m_figli;
    QSet<int> m_daPorre;
};

void aggiungiVoci(QTreeWidgetItem *padre, const std::vector<Argomento> &argomenti, bool flSelect)
{
    for (const Argomento &argomento : argomenti) {
        auto *voce = new QTreeWidgetItem(padre, {argomento.descr});
        voce->setData(0, Qt::UserRole, argomento.id);
        voce->setData(0, ruoloChiuso, argomento.chiuso);
        if (flSelect)
            voce->setCheckState(0, Qt::Unchecked);
        else
            voce->setIcon(0, QApplication::style()->standardIcon(argomento.chiuso ? QStyle::SP_DialogCancelButton
                                                                                  : QStyle::SP_DirOpenIcon));
        aggiungiVoci(voce, argomento.figli, flSelect);
    }
}

} // namespace

std::vector<Argomento> comeAlbero(std::vector<Record> righe)
{
    return Albero(std::move(righe)).radici();
}

std::vector<Argomento> alberoArgomenti(Database &db, bool flChiusi)
{
    return comeAlbero(db.tutte(u"SELECT * FROM prot_contenuti WHERE ? OR NOT fl_chiuso ORDER BY descr"_s, flChiusi));
}

void mostraAlbero(QTreeWidget *albero, const std::vector<Argomento> &radici, bool flSelect)
{
    albero->clear();
    aggiungiVoci(albero->invisibleRootItem(), radici, flSelect);
    // An empty tree has no first item; the null pointer then leaves none current.
    albero->setCurrentItem(albero->topLevelItem(0));
}

void RiempiTree(Database &db, QTreeWidget *tvwContenuti, bool flChiusi, bool flSelect)
{
    mostraAlbero(tvwContenuti, alberoArgomenti(db, flChiusi), flSelect);
    tvwContenuti->expandAll();
}

} // namespace Protocollo
