/*
 * Supplies the trainee side of the shared export window: the boxes on offer, their saved layouts
 * and the export itself. The base class drives the flow and calls back through the overrides,
 * while offerte() links each box on screen to its number in the layouts and in the export.
 */
#include "exchange/trainee_unload/layouts.h"
#include "exchange/trainee_unload/trainee_unload.h"
#include "exchange/unload/boxes_window.h"

using namespace Scarico;
using namespace Scarico::Prat;

// Unloads the ticked groups of data of the trainees that a search has chosen.
class frmUnloadDataPrat : public FinestraScarico
{
public:
    frmUnloadDataPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento caselle();
    Caselle spuntate() const;

    QStringList prospetti() const override { return Prospetti::nomi(db()); }
    bool ApplicaProspetto(const QString &nome) override;
    void ScriviProspetto(const QString &nome, bool nuovo) override { Prospetti::scrivi(db(), nome, spuntate(), nuovo); }
    void eliminaProspetto(const QString &nome) override { Prospetti::elimina(db(), nome); }
    QString NomeTabella() const override { return nomeTabella; }
    std::optional<QStringList> scarica(const Destinazione &destinazione, const Progresso &progresso) override
    {
        return scaricaPraticanti(sessione(), spuntate(), destinazione, progresso);
    }
};

static const Catalogo::Voce<frmUnloadDataPrat> voce(u"frmUnloadDataPrat", Area::Libera);

frmUnloadDataPrat::frmUnloadDataPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraScarico(sessione, apertura, padre)
{
    setWindowTitle(u"Scarico dati su file Access"_s);
    // The boxes are made before componi() runs, because it ends by applying the empty layout,
    // which looks up every offered box. It has to be called from this constructor: during the base
    // class's own, the overrides below would not be in force yet.
    componi(caselle());
    tenta([&] { esigiEdizionePrevista(sessione.edizione); });
}

Elemento frmUnloadDataPrat::caselle()
{
    auto *griglia = new QGridLayout;
    griglia->setVerticalSpacing(0);
    // Fills the grid column by column. With 20 offers there are 10 to a column, and the box at
    // place 13 goes to row 3 of the second column.
    const int perColonna = int(offerte().size()) / 2;
    int posto = 0;
    for (const Offerta &offerta : offerte()) {
        griglia->addWidget(
            nuovaCasella(offerta.casella, offerta.testo.toString(), offerta.abilitata(sessione().edizione)),
            posto % perColonna, posto / perColonna);
        ++posto;
    }
    // The empty row below the last box takes the spare height, so the boxes stay together at the
    // top.
    griglia->setRowStretch(perColonna, 1);
    return Fila{griglia, Spazio{}};
}

// A disabled box counts too, once a layout has ticked it.
Caselle frmUnloadDataPrat::spuntate() const
{
    Caselle scelte;
    for (const Offerta &offerta : offerte()) {
        if (casella(offerta.casella)->isChecked())
            scelte.insert(offerta.casella);
    }
    return scelte;
}

bool frmUnloadDataPrat::ApplicaProspetto(const QString &nome)
{
    // The empty name gives an empty set, not a missing one, so it clears the boxes and counts as
    // success.
    const auto salvate = nome.isEmpty() ? Caselle() : Prospetti::leggi(db(), nome);
    if (!salvate)
        return false;
    // Disabled boxes are set too. Each change marks the layout as modified, and the caller resets
    // that mark afterwards.
    for (const Offerta &offerta : offerte())
        casella(offerta.casella)->setChecked(salvate->contains(offerta.casella));
    return true;
}
