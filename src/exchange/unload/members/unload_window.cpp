#include "core/window.h"
#include "exchange/unload/members/layouts.h"
#include "exchange/unload/members/member_unload.h"
#include "ui/progress.h"

#include <QRadioButton>
#include <QScopedValueRollback>

using namespace Scarico;

// Unloads the ticked groups of data of the members that a search has chosen.
class frmUnloadData : public Finestra
{
public:
    frmUnloadData(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override { return !m_inCorso; }

private:
    Elemento caselle();
    Elemento comandiSelezione();
    Elemento nomeFile();
    Caselle spuntate(bool soloAbilitate) const;
    void spuntaTutte(bool si);
    void CaricaProspetti(const QString &nome = {});
    void scegliProspetto();
    void SalvaProspetto();
    void sfoglia();
    void avvia();

    const std::vector<Offerta> m_offerte;
    std::map<Casella, QCheckBox *> m_caselle;
    CampoLista *m_privacy;
    CampoLista *m_prospetti = conNome(u"cmbNomeProspetto"_s, new CampoLista);
    QLineEdit *m_nomeFile = conNome(u"txtNomeFile"_s, new QLineEdit);
    QRadioButton *m_excel = conNome(u"optFile1"_s, new QRadioButton(u"E&xcel"_s));
    QPushButton *m_elimina = nullptr;
    bool m_prospettoModificato = false;
    bool m_inCorso = false;
};

static const Catalogo::Voce<frmUnloadData> voce(u"frmUnloadData", Area::Libera);

frmUnloadData::frmUnloadData(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_offerte(ImpostaCaselle(sessione)),
      m_privacy(conNome(u"cmbPrivacy"_s, nuovaLista(Consensi::profili(sessione))))
{
    setWindowTitle(u"Scarico dati su file"_s);
    auto *avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { avvia(); });
    avvio->setEnabled(false);
    const Colonna contenuto{
        Fila{Gruppo{u"Profilo &privacy da rispettare", Colonna{m_privacy}},
             Gruppo{u"&Nome prospetto", Colonna{m_prospetti}}},
        Gruppo{u"Selezione dati", Fila{caselle(), comandiSelezione()}},
        nomeFile(),
        Pulsanti{{}, {avvio, uscita(u"mnuUscita"_s)}},
    };
    disponi(this, contenuto);

    quando(m_nomeFile, &QLineEdit::textChanged,
           [avvio](const QString &nome) { avvio->setEnabled(percorsoUtilizzabile(nome.trimmed())); });
    quando(m_privacy, &QComboBox::currentIndexChanged,
           [this] { m_caselle[Privacy]->setEnabled(m_privacy->codice().toInt() > 0); });
    quando(m_prospetti, &QComboBox::currentIndexChanged, [this] { scegliProspetto(); });
    m_privacy->imposta(int(Consensi::TuttiIDati));
    CaricaProspetti();
    tenta([&] { esigiEdizionePrevista(sessione.edizione); });
}

Elemento frmUnloadData::caselle()
{
    auto *colonne = new QHBoxLayout;
    QVBoxLayout *colonna = nullptr;
    for (const Offerta &offerta : m_offerte) {
        if (offerta.casella == Nominativo || offerta.casella == Titoli || offerta.casella == Lingue) {
            colonna = new QVBoxLayout;
            colonna->setSpacing(0);
            colonna->addStretch();
            colonne->addLayout(colonna, 1);
        }
        auto *casella = conNome(u"chkSelezione%1"_s.arg(int(offerta.casella)), new QCheckBox(offerta.testo));
        casella->setEnabled(offerta.abilitata);
        if (!offerta.visibile)
            casella->hide();
        colonna->insertWidget(colonna->count() - 1, casella);
        m_caselle[offerta.casella] = casella;
        quando(casella, &QCheckBox::toggled, [this, escluse = escluseDa(offerta.casella)](bool si) {
            m_prospettoModificato = true;
            for (const Casella esclusa : si ? escluse : Caselle())
                m_caselle[esclusa]->setChecked(false);
        });
    }
    return colonne;
}

Elemento frmUnloadData::comandiSelezione()
{
    m_elimina = pulsante(u"cmdDelete"_s, u"&Elimina"_s, [this] {
        Prospetti::elimina(db(), m_prospetti->currentText());
        CaricaProspetti();
    });
    return Colonna{pulsante(u"cmdSelezionaTutto1"_s, u"Seleziona &Tutto"_s, [this] { spuntaTutte(true); }),
                   pulsante(u"cmdSelezionaTutto0"_s, u"&Deseleziona Tutto"_s, [this] { spuntaTutte(false); }),
                   pulsante(u"cmdSalva"_s, u"&Salva"_s, [this] { SalvaProspetto(); }), m_elimina, Spazio{}};
}

Elemento frmUnloadData::nomeFile()
{
    auto *access = conNome(u"optFile0"_s, new QRadioButton(u"&Access"_s));
    access->setChecked(true);
    const Gruppo gruppo{
        u"Nome del file di Access",
        Fila{access, m_excel, m_nomeFile, pulsante(u"cmdSfoglia"_s, u"S&foglia"_s, [this] { sfoglia(); })}};
    quando(m_excel, &QRadioButton::toggled,
           [this, riquadro = conNome(u"fraNomeFile"_s, gruppo.riquadro())](bool excel) {
               riquadro->setTitle(excel ? u"Nome del file di Excel"_s : u"Nome del file di Access"_s);
               m_nomeFile->clear();
           });
    return gruppo;
}

Caselle frmUnloadData::spuntate(bool soloAbilitate) const
{
    Caselle scelte;
    for (const auto &[casella, controllo] : m_caselle) {
        if (controllo->isChecked() && (controllo->isEnabled() || !soloAbilitate))
            scelte.insert(casella);
    }
    return scelte;
}

// A hidden box is only ever cleared: a layout may have ticked it.
void frmUnloadData::spuntaTutte(bool si)
{
    for (const auto &[casella, controllo] : m_caselle) {
        if (controllo->isEnabled() && !(si && controllo->isHidden()))
            controllo->setChecked(si);
    }
}

void frmUnloadData::CaricaProspetti(const QString &nome)
{
    {
        const QSignalBlocker zitta(m_prospetti);
        m_prospetti->clear();
        m_prospetti->addItems(QStringList{QString()} + Prospetti::nomi(db()));
        m_prospetti->setCurrentIndex(std::max(0, m_prospetti->findText(nome)));
    }
    scegliProspetto();
}

void frmUnloadData::scegliProspetto()
{
    const QString nome = m_prospetti->currentText();
    const auto salvate = nome.isEmpty() ? Caselle() : Prospetti::leggi(sessione(), nome);
    if (!salvate) {
        CaricaProspetti();
        throw Rifiuto(u"Il prospetto è stato eliminato da un'altra postazione."_s, m_prospetti, Icona::Avviso);
    }
    for (const Offerta &offerta : m_offerte) {
        if (nome.isEmpty() || !offerta.colonna.isEmpty())
            m_caselle[offerta.casella]->setChecked(salvate->contains(offerta.casella));
    }
    m_elimina->setEnabled(!nome.isEmpty());
    m_prospettoModificato = false;
}

void frmUnloadData::SalvaProspetto()
{
    if (!m_prospettoModificato)
        return;
    const QString scelto = m_prospetti->currentText();
    const QString nome = Prospetti::chiediNome(sessione(), scelto);
    if (nome.isEmpty())
        return;
    Prospetti::scrivi(sessione(), nome, spuntate(false), nome != scelto);
    dialogo().mostra(u"Aggiornamento eseguito"_s, Icona::Informazione, u"Gestione progetto"_s);
    if (nome != scelto)
        CaricaProspetti(nome);
}

void frmUnloadData::sfoglia()
{
    const bool excel = m_excel->isChecked();
    QString percorso = dialogo().salvaFile(windowTitle(), m_nomeFile->text(),
                                           excel ? u"Foglio Excel (*.xls)"_s : u"Database Access (*.mdb)"_s);
    if (percorso.isEmpty())
        return;
    if (QFileInfo(percorso).suffix().isEmpty())
        percorso += excel ? u".xls"_s : u".mdb"_s;
    m_nomeFile->setText(QDir::toNativeSeparators(percorso));
}

void frmUnloadData::avvia()
{
    if (m_inCorso)
        return;
    const QScopedValueRollback inCorso(m_inCorso, true);
    const Destinazione destinazione{m_nomeFile->text().trimmed(),
                                    m_excel->isChecked() ? TipoFile::Excel : TipoFile::Access};
    controlla(destinazione, sessione().edizione.professionisti);
    if (std::ranges::all_of(spuntate(false), [this](Casella casella) { return m_caselle[casella]->isHidden(); }))
        return;
    const auto avvisi = [&] {
        const Clessidra clessidra;
        Avanzamento avanzamento(windowTitle(), 100, this);
        // The last tenth is for closing the file.
        return scaricaIscritti(sessione(), {spuntate(true), m_privacy->codice().toInt(), apertura().elencoSpeciale},
                               destinazione,
                               [&](int fatte, int tutte) { return avanzamento.vaiA(90 * fatte / tutte); });
    }();
    if (!avvisi)
        return;
    for (const QString &avviso : *avvisi)
        dialogo().mostra(avviso, Icona::Avviso);
    dialogo().mostra(u"Scarico dati completato !"_s);
}
