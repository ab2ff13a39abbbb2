/*
 * Shows the offered boxes of data and a list of privacy profiles, and turns the user's choice into
 * a Richiesta for scaricaIscritti(). The offers are computed once, and the check boxes, the
 * reading of ticks and the layouts all walk that same list. Named layouts are read and written
 * through Prospetti.
 */
#include "exchange/unload/boxes_window.h"
#include "exchange/unload/members/layouts.h"
#include "exchange/unload/members/member_unload.h"

using namespace Scarico;

// Unloads the ticked groups of data of the members that a search has chosen.
class frmUnloadData : public FinestraScarico
{
public:
    frmUnloadData(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento caselle();
    Caselle spuntate(bool soloAbilitate) const;

    QStringList prospetti() const override { return Prospetti::nomi(db()); }
    bool ApplicaProspetto(const QString &nome) override;
    void ScriviProspetto(const QString &nome, bool nuovo) override
    {
        // A layout also keeps ticks on disabled boxes, whereas the unload below takes those of
        // enabled ones.
        Prospetti::scrivi(sessione(), nome, spuntate(false), nuovo);
    }
    void eliminaProspetto(const QString &nome) override { Prospetti::elimina(db(), nome); }
    QString NomeTabella() const override { return sessione().edizione.professionisti; }
    std::optional<QStringList> scarica(const Destinazione &destinazione, const Progresso &progresso) override
    {
        return scaricaIscritti(sessione(), {spuntate(true), m_privacy->codice().toInt(), apertura().elencoSpeciale},
                               destinazione, progresso);
    }

    const std::vector<Offerta> m_offerte;
    CampoLista *m_privacy;
};

static const Catalogo::Voce<frmUnloadData> voce(u"frmUnloadData", Area::Libera);

frmUnloadData::frmUnloadData(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraScarico(sessione, apertura, padre),
      m_offerte(ImpostaCaselle(sessione)),
      m_privacy(conNome(u"cmbPrivacy"_s, nuovaLista(Consensi::profili(sessione))))
{
    setWindowTitle(u"Scarico dati su file"_s);
    componi(caselle(), Gruppo{u"Profilo &privacy da rispettare", Colonna{m_privacy}});
    // The consents can be chosen only with a profile whose code is above 0. A tick made earlier
    // stays on the disabled box, but spuntate(true) leaves it out.
    quando(m_privacy, &QComboBox::currentIndexChanged,
           [this] { casella(Privacy)->setEnabled(m_privacy->codice().toInt() > 0); });
    m_privacy->imposta(int(Consensi::TuttiIDati));
    tenta([&] { esigiEdizionePrevista(sessione.edizione); });
}

Elemento frmUnloadData::caselle()
{
    auto *colonne = new QHBoxLayout;
    QVBoxLayout *colonna = nullptr;
    for (const Offerta &offerta : m_offerte) {
        // These three boxes open a new column. The first offer has to be one of them, since
        // colonna is null until then.
        if (offerta.casella == Nominativo || offerta.casella == Titoli || offerta.casella == Lingue) {
            colonna = new QVBoxLayout;
            colonna->setSpacing(0);
            colonna->addStretch();
            colonne->addLayout(colonna, 1);
        }
        QCheckBox *nuova = nuovaCasella(offerta.casella, offerta.testo, offerta.abilitata);
        // Created even when hidden, so that casella() can find it for the other methods.
        if (!offerta.visibile)
            nuova->hide();
        // Goes in before the stretch, which stays last: with two boxes and the stretch, count() is
        // 3 and the new box gets index 2.
        colonna->insertWidget(colonna->count() - 1, nuova);
        // Ticking a box clears those it excludes. Clearing them fires toggled(false), which loops
        // over an empty set, so the signals do not chase each other.
        quando(nuova, &QCheckBox::toggled, [this, escluse = escluseDa(offerta.casella)](bool si) {
            for (const Casella esclusa : si ? escluse : Caselle())
                casella(esclusa)->setChecked(false);
        });
    }
    return colonne;
}

Caselle frmUnloadData::spuntate(bool soloAbilitate) const
{
    Caselle scelte;
    for (const Offerta &offerta : m_offerte) {
        const QCheckBox *controllo = casella(offerta.casella);
        if (controllo->isChecked() && (controllo->isEnabled() || !soloAbilitate))
            scelte.insert(offerta.casella);
    }
    return scelte;
}

bool frmUnloadData::ApplicaProspetto(const QString &nome)
{
    // An empty name gives an empty set, not a missing one, so the loop below clears the boxes.
    const auto salvate = nome.isEmpty() ? Caselle() : Prospetti::leggi(sessione(), nome);
    if (!salvate)
        return false;
    for (const Offerta &offerta : m_offerte) {
        // With a named layout, boxes without a column keep their state, because the layout knows
        // nothing of them.
        if (nome.isEmpty() || !offerta.colonna.isEmpty())
            casella(offerta.casella)->setChecked(salvate->contains(offerta.casella));
    }
    return true;
}
