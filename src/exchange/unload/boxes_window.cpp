/*
 * Runs the export window that its subclasses fill with boxes. Choosing a layout sets the boxes,
 * and a later change to a box marks the layout as modified, which is what allows saving it. The
 * start button depends on the file name, and starting hands the destination to the subclass's
 * scarica(). The boxes must exist before componi(), which finishes by loading the layouts and
 * applying the empty one.
 */
#include "exchange/unload/boxes_window.h"

#include "exchange/unload/layout_names.h"

using namespace Scarico;

// The number is the key by which layouts and exports find the box, so it must be unique: a second
// box with the same number would take the first one's place in the map.
QCheckBox *FinestraScarico::nuovaCasella(int numero, const QString &testo, bool abilitata)
{
    auto *nuova = conNome(u"chkSelezione%1"_s.arg(numero), new QCheckBox(testo));
    nuova->setEnabled(abilitata);
    quando(nuova, &QCheckBox::toggled, [this] { m_prospettoModificato = true; });
    return m_caselle[numero] = nuova;
}

void FinestraScarico::componi(const Elemento &caselle, const std::optional<Elemento> &inTesta)
{
    auto *avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { avvia(); });
    avvio->setEnabled(false);
    avvio->setDefault(true);
    const Gruppo prospetto{u"&Nome prospetto", Colonna{m_prospetti}};
    const Colonna contenuto{
        inTesta ? Fila{*inTesta, prospetto} : Fila{prospetto},
        Gruppo{u"Selezione dati", Fila{caselle, comandiSelezione()}},
        nomeFile(),
        Pulsanti{{}, {avvio, uscita(u"mnuUscita"_s)}},
    };
    disponi(this, contenuto);

    // The button starts disabled and is judged again at each change of the text, including when a
    // change of file type clears it.
    quando(m_nomeFile, &QLineEdit::textChanged,
           [avvio](const QString &nome) { avvio->setEnabled(percorsoUtilizzabile(percorsoDigitato(nome))); });
    quando(m_prospetti, &QComboBox::currentIndexChanged, [this] { scegliProspetto(); });
    // Comes last because it applies a layout, which needs the boxes and the delete button that
    // comandiSelezione() has created.
    CaricaProspetti();
}

Elemento FinestraScarico::comandiSelezione()
{
    m_elimina = pulsante(u"cmdDelete"_s, u"&Elimina"_s, [this] {
        eliminaProspetto(m_prospetti->currentText());
        // Reloading without a name selects the empty entry, which also clears the boxes.
        CaricaProspetti();
    });
    return Colonna{pulsante(u"cmdSelezionaTutto1"_s, u"Seleziona &Tutto"_s, [this] { spuntaTutte(true); }),
                   pulsante(u"cmdSelezionaTutto0"_s, u"&Deseleziona Tutto"_s, [this] { spuntaTutte(false); }),
                   pulsante(u"cmdSalva"_s, u"&Salva"_s, [this] { SalvaProspetto(); }), m_elimina, Spazio{}};
}

Elemento FinestraScarico::nomeFile()
{
    auto *access = conNome(u"optFile0"_s, new QRadioButton(u"&Access"_s));
    // Set before the handler below is connected, so the handler doesn't run; the group's first
    // title already speaks of Excel.
    m_excel->setChecked(true); // most programs read it
    const Gruppo gruppo{
        u"Nome del file di Excel",
        Fila{access, m_excel, m_nomeFile, pulsante(u"cmdSfoglia"_s, u"S&foglia"_s, [this] { sfoglia(); })}};
    // Changing the type clears the path, so one chosen for an .xls file isn't kept for an .mdb
    // file.
    quando(m_excel, &QRadioButton::toggled,
           [this, riquadro = conNome(u"fraNomeFile"_s, gruppo.riquadro())](bool excel) {
               riquadro->setTitle(excel ? u"Nome del file di Excel"_s : u"Nome del file di Access"_s);
               m_nomeFile->clear();
           });
    return gruppo;
}

// A hidden box is only ever cleared: a layout may have ticked it.
void FinestraScarico::spuntaTutte(bool si)
{
    for (const auto &[numero, controllo] : m_caselle) {
        if (controllo->isEnabled() && !(si && controllo->isHidden()))
            controllo->setChecked(si);
    }
}

void FinestraScarico::CaricaProspetti(const QString &nome)
{
    {
        // Clearing and refilling the list would otherwise fire the change signal and apply layouts
        // halfway. The block ends with this scope, and the selection is then applied once by hand,
        // even if the index is the same as before.
        const QSignalBlocker zitta(m_prospetti);
        m_prospetti->clear();
        m_prospetti->addItems(QStringList{QString()} + prospetti());
        // An unknown name gives -1, which becomes 0, the empty entry.
        m_prospetti->setCurrentIndex(std::max(0, m_prospetti->findText(nome)));
    }
    scegliProspetto();
}

void FinestraScarico::scegliProspetto()
{
    const QString nome = m_prospetti->currentText();
    if (!ApplicaProspetto(nome)) {
        // The list is reloaded before the refusal is thrown, so the deleted name is gone when the
        // message appears. The nested call ends there, because the empty name only clears the
        // boxes.
        CaricaProspetti();
        throw Rifiuto(u"Il prospetto è stato eliminato da un'altra postazione."_s, m_prospetti, Icona::Avviso);
    }
    m_elimina->setEnabled(!nome.isEmpty());
    // Must follow ApplicaProspetto(), whose changes to the boxes have just set this mark.
    m_prospettoModificato = false;
}

void FinestraScarico::SalvaProspetto()
{
    if (!m_prospettoModificato)
        return;
    const QString scelto = m_prospetti->currentText();
    const QString nome = ChiediNomeProspetto(dialogo(), scelto, prospetti());
    if (nome.isEmpty())
        return;
    // Keeping the selected name overwrites that layout; another name counts as new, and the list
    // is then reloaded with it selected.
    ScriviProspetto(nome, nome != scelto);
    dialogo().mostra(u"Aggiornamento eseguito"_s, Icona::Informazione, u"Gestione progetto"_s);
    if (nome != scelto)
        CaricaProspetti(nome);
}

void FinestraScarico::sfoglia()
{
    const bool excel = m_excel->isChecked();
    const QString percorso = dialogo().salvaFile(windowTitle(), m_nomeFile->text(),
                                                 excel ? u"Foglio Excel (*.xls)"_s : u"Database Access (*.mdb)"_s);
    // An empty answer leaves the present name as it was.
    if (!percorso.isEmpty())
        m_nomeFile->setText(QDir::toNativeSeparators(percorso));
}

void FinestraScarico::avvia()
{
    const Destinazione destinazione{percorsoDigitato(m_nomeFile->text()),
                                    m_excel->isChecked() ? TipoFile::Excel : TipoFile::Access};
    controlla(sessione(), destinazione, m_excel->isChecked() ? QStringList() : QStringList{NomeTabella()},
              NomeTabella());
    // A ticked but hidden box doesn't count here: if there are no others, nothing is exported and
    // no message appears.
    if (std::ranges::none_of(m_caselle,
                             [](const auto &voce) { return voce.second->isChecked() && !voce.second->isHidden(); }))
        return;
    const auto avvisi = conAvanzamento([&](const Progresso &progresso) { return scarica(destinazione, progresso); });
    for (const QString &avviso : *avvisi)
        dialogo().mostra(avviso, Icona::Avviso);
    dialogo().mostra(u"Scarico dati completato !\n\n"_s + destinazione.descrizione());
}
