/*
 * Shows the waiting photos in a grid, with the received picture and the office's own side by side.
 * A change of row redraws both pictures through mostraFoto. The two buttons share elabora, which
 * asks, runs accettaFoto or annullaFoto on the current row and then reloads the list.
 */
#include "exchange/online/photos/photos_panel.h"

#include "exchange/online/link/staged_list.h"
#include "exchange/online/photos/photo_review.h"
#include "registers/common/people/photos.h"

namespace Sorvane {

namespace {

QLabel *riquadro(const QString &nome)
{
    auto *nuovo = conNome(nome, new Scritta);
    nuovo->setFrameShape(QFrame::StyledPanel);
    nuovo->setAlignment(Qt::AlignCenter);
    // A fixed size keeps the two pictures comparable and the layout still when the row changes.
    nuovo->setFixedSize(150, 190);
    return nuovo;
}

} // namespace

PannelloFoto::PannelloFoto(Finestra &finestra, std::function<void()> caricato)
    : m_finestra(finestra),
      m_caricato(std::move(caricato)),
      m_elenco(conNome(u"dbgFoto"_s, new Griglia(colonneInAttesa(u"IDProgressivo"_s)))),
      m_web(riquadro(u"picFotoWeb"_s)),
      m_albo(riquadro(u"picFotoAlbo"_s))
{
    QPushButton *aggiorna = finestra.pulsante(u"cmdAggiornaFoto"_s, u"&Aggiorna"_s, [this] {
        elabora(u"Confermi l'aggiornamento della foto su Ravi?"_s, &accettaFoto);
    });
    QPushButton *annulla = finestra.pulsante(u"cmdAnnullaFoto"_s, u"Annulla"_s, [this] {
        elabora(u"La foto inserita dall'iscritto sta per essere eliminata.\r\n"
                "Confermi l'annullamento dell'aggiornamento della foto?"_s,
                &annullaFoto);
    });
    aggiorna->setToolTip(u"Aggiorna la foto su Ravi"_s);
    annulla->setToolTip(u"Annulla e cancella la foto su Sorvane"_s);
    // The right is read once, when the panel is built; without it the photos can be looked at but
    // not settled.
    for (QPushButton *pulsante : {aggiorna, annulla})
        pulsante->setEnabled(finestra.sessione().utente.puo(Area::Albo, Modificare));
    finestra.quando(m_elenco, &Griglia::rigaCambiata, [this] { mostraFoto(); });

    const Fila foto{Spazio{}, Colonna{conNome(u"lblFotoAlbo"_s, etichetta(u"Ravi"_s)), m_albo},
                    Colonna{conNome(u"lblFotoWeb"_s, etichetta(u"Web"_s)), m_web}, Spazio{}};
    disponi(this, Colonna{m_elenco, foto, Fila{Spazio{}, aggiorna, annulla}});
}

// The callback runs after the grid is filled, so vuoto() already answers for the new list.
// mostraFoto is called here too, which clears both frames when the list has become empty.
void PannelloFoto::CaricaFoto()
{
    m_elenco->mostra(m_finestra.db(), fotoInAttesa);
    m_caricato();
    mostraFoto();
}

bool PannelloFoto::vuoto() const
{
    return m_elenco->righe() == 0;
}

void PannelloFoto::mostraFoto()
{
    for (QLabel *immagine : {m_web, m_albo}) // never the face of the row before
        immagine->setText(u"Nessuna foto"_s);
    const std::optional<Record> foto = m_elenco->corrente();
    if (!foto)
        return;
    // The left side of the data is a file path built from the row, the right one is looked up by
    // class and number.
    Foto::mostra(fotoRicevuta(m_finestra.sessione(), *foto), m_web);
    Foto::mostra(m_finestra.sessione(), foto->testo(u"Classe"), foto->intero(u"CdMatr"), m_albo);
}

void PannelloFoto::elabora(const QString &domanda, void (*azione)(const Sessione &, const Record &))
{
    // Taken before the question, so that the answer applies to the row that was current when the
    // button was pressed.
    const std::optional<Record> foto = m_elenco->corrente();
    // Without a row the question is not asked. The dereference below relies on proseguiSe leaving
    // this method when the condition is false.
    proseguiSe(foto && m_finestra.dialogo().conferma(domanda));
    m_finestra.tenta([&] { azione(m_finestra.sessione(), *foto); });
    CaricaFoto(); // also when another workstation came first
}

} // namespace Sorvane
