/*
 * Turns menu commands into changes on the layout of a card class and has the view redraw it. The
 * constructor builds two menus, and avvia() reads the layout again under a record lock before it
 * shows the one with the fields. The context menu acts on whatever m_vista.scelto() returns at
 * that moment. Changes stay in memory, flagged by m_modificato, until concludi() asks about them
 * and gives up the lock.
 */
#include "mail/cards/designer.h"

#include "mail/cards/card_fields.h"
#include "platform/values/files.h"

namespace Tesserini {

static const QString domandaDescrizione = u"Inserire la descrizione del campo:"_s;

Progettista::Progettista(Finestra &finestra, VistaTesserino &vista, Impaginazione &impaginazione, const QString &classe)
    : m_finestra(finestra),
      m_vista(vista),
      m_impaginazione(impaginazione),
      m_classe(classe),
      m_campi(conNome(u"mnuCampi"_s, new QMenu(u"&Campi"_s, &finestra))),
      m_contestuale(conNome(u"mnuContesto"_s, new QMenu(&finestra)))
{
    creaCampi();
    creaContestuale();
    m_campi->menuAction()->setVisible(false);
    // The view's own changes reach the flag here, without the redraw that cambiato() would add.
    finestra.quando(&vista, &VistaTesserino::toccata, [this] { m_modificato = true; });
    finestra.quando(&vista, &VistaTesserino::trascinata,
                    [&vista](QPointF dove, bool angolo) { vista.porta(dove, angolo); });
    finestra.quando(&vista, &VistaTesserino::menuChiesto, [this](const QPoint &dove) { apriContestuale(dove); });
}

void Progettista::creaCampi()
{
    for (const VoceCatalogo &campo : catalogo()) {
        // The lambda holds a reference to the catalogue entry, so the catalogue has to outlive the
        // menu.
        QAction *voce =
            m_finestra.azione(campo.nome, campo.titolo, [this, &campo](bool si) { mostraCampo(campo.chiave, si); });
        voce->setCheckable(true);
        // spuntaCampi() compares this key with the elements of the layout to set the tick.
        voce->setData(campo.chiave);
        voce->setEnabled(!campo.chiave.isEmpty());
        m_campi->addAction(voce);
    }
    m_bordo = m_finestra.azione(u"mnuBordoFoto"_s, u"Bordo sulla Foto"_s, [this](bool si) {
        // foto() is not tested here: spuntaCampi() enables the entry only when the layout has a
        // photo.
        m_impaginazione.foto()->bordo = si;
        cambiato();
    });
    m_bordo->setCheckable(true);
    m_campi->addSeparator();
    m_campi->addAction(m_bordo);
}

void Progettista::creaContestuale()
{
    using E = ElementoCarta;
    // Pairs each command with the test that tells for which elements it is offered. The test may
    // be a lambda or a pointer to member such as &E::scritta, because std::function calls both in
    // the same way.
    const auto comando = [this](const QString &nome, const QString &testo, auto azione, auto per) {
        QAction *voce = m_finestra.azione(nome, testo, azione);
        // Hidden until apriContestuale() has put the test to the chosen element.
        voce->setVisible(false);
        m_contestuale->addAction(voce);
        m_comandi.emplace_back(voce, per);
    };
    const auto sempre = [](const E &) { return true; };
    const auto cancella = [this] {
        // The element is just flagged here; it stays in the layout object.
        m_vista.scelto().eliminato = true;
        cambiato();
    };
    comando(
        u"mnuNuovaDescrizione"_s, u"Nuova Descrizione"_s, [this] { nuovaDescrizione(); }, sempre);
    comando(
        u"mnuNuovoSfondo"_s, u"Nuovo Sfondo"_s, [this] { nuovoSfondo(); }, sempre);
    comando(
        u"mnuModifica"_s, u"Modifica"_s, [this] { modifica(); },
        [](const E &e) { return e.tipo == E::Descrizione || (e.tipo == E::Campo && haParametro(e.chiave)); });
    // A field has no Cancella: it is switched off through its tick in the Campi menu.
    comando(u"mnuCancella"_s, u"Cancella"_s, cancella,
            [](const E &e) { return e.tipo == E::Descrizione || e.tipo == E::Sfondo; });
    comando(
        u"mnuCarattere"_s, u"Carattere"_s, [this] { carattere(); }, &E::scritta);
    comando(
        u"mnuColore"_s, u"Colore"_s, [this] { colore(); }, &E::scritta);
    comando(
        u"mnuCambiaSfondo"_s, u"Cambia Sfondo"_s, [this] { cambiaSfondo(); },
        [](const E &e) { return e.tipo == E::Sfondo; });
}

void Progettista::avvia()
{
    // The lock is held in a local first. If reading or completing the layout throws, the local
    // goes away with it and attivo() stays false; m_blocco takes it over once the layout is ready.
    auto blocco = std::make_unique<BloccoRecord>(m_finestra.db(), u"tb_tesserini_setup"_s, m_classe);
    // The assignment goes through the reference, so the owner of the layout gets the new content
    // too, and whatever was in it before is replaced.
    m_impaginazione = Impaginazione(m_finestra.db(), m_classe); // what is read under the lock stays true
    m_vista.ricomponi();
    m_impaginazione.completa();
    m_blocco = std::move(blocco);
    m_vista.progetta();
    spuntaCampi();
    m_campi->menuAction()->setVisible(true);
}

void Progettista::concludi()
{
    // With no change there is no question. A refusal stores nothing, and the next avvia() reads
    // the layout afresh.
    if (m_modificato
        && m_finestra.dialogo().conferma(u"Vuoi registrare le modifiche apportate?"_s, u"Gestione Tesserini"_s))
        m_impaginazione.salva();
    m_modificato = false;
    // Released last, so that salva() still runs under the lock.
    m_blocco.reset();
}

void Progettista::spuntaCampi()
{
    // The loop also meets the separator and m_bordo, which carry no key.
    for (QAction *voce : m_campi->actions()) {
        voce->setChecked(std::ranges::any_of(m_impaginazione.elementi, [voce](const ElementoCarta &elemento) {
            return elemento.tipo == ElementoCarta::Campo && elemento.visibile
                   && elemento.chiave.compare(voce->data().toString(), Qt::CaseInsensitive) == 0;
        }));
    }
    // Has to follow the loop, which has just set the tick of m_bordo as if it were a field.
    const ElementoCarta *foto = m_impaginazione.foto();
    m_bordo->setEnabled(foto);
    m_bordo->setChecked(foto && foto->bordo);
}

void Progettista::apriContestuale(const QPoint &dove)
{
    // The menu is fitted to the element each time it opens. A background, for example, gets the
    // two "Nuovo" commands, Cancella and Cambia Sfondo, but not Modifica.
    for (const auto &[voce, per] : m_comandi)
        voce->setVisible(per(m_vista.scelto()));
    m_contestuale->popup(dove);
}

void Progettista::cambiato()
{
    m_modificato = true;
    m_vista.ricomponi();
}

void Progettista::mostraCampo(const QString &chiave, bool visibile)
{
    // Runs on the way out even after an exception, so the ticks show what the layout holds and not
    // what was clicked.
    const auto comunque = qScopeGuard([this] { spuntaCampi(); });
    m_impaginazione.mostraCampo(chiave, visibile);
    m_vista.scegli(ElementoCarta::Campo, chiave);
    m_vista.ricomponi();
}

QString Progettista::chiedi(const QString &domanda, const QString &titolo, const QString &proposta) const
{
    // A cancelled question becomes an empty text and is treated like a blank answer. Callers use
    // the result untested and rely on proseguiSe() to stop them. The text comes back untrimmed.
    const QString risposta = m_finestra.dialogo().chiediTesto(domanda, titolo, proposta).value_or(QString());
    proseguiSe(!risposta.trimmed().isEmpty());
    return risposta;
}

void Progettista::aggiungi(const ElementoCarta &nuovo)
{
    m_impaginazione.aggiungi(nuovo);
    // Choosing the new element makes it the target of the next context command.
    m_vista.scegli(nuovo.tipo, nuovo.chiave);
    cambiato();
}

void Progettista::nuovaDescrizione()
{
    const QString testo = chiedi(domandaDescrizione, u"Nuova Descrizione"_s);
    // The text serves as key and as description. modifica() changes the description alone, so the
    // key keeps the first wording.
    aggiungi({ElementoCarta::Descrizione, testo, testo, {2, 2, 0, 0}});
}

void Progettista::nuovoSfondo()
{
    const QString nome = chiedi(u"Inserire il nome dello sfondo:"_s, u"Nuovo Sfondo"_s).trimmed();
    // cambiaSfondo() looks for a bare file name in the Tesserini folder, so a path is refused.
    esigi(!nome.contains(u'/') && !nome.contains(u'\\'),
          u"Indicare il solo nome di un file della cartella Tesserini."_s);
    // The area is in millimetres: 10 by 10, placed at 2, 2.
    aggiungi({ElementoCarta::Sfondo, nome, {}, {2, 2, 10, 10}});
}

void Progettista::modifica()
{
    // The right side is evaluated first, so if the question is abandoned the old text stays as it
    // was.
    m_vista.scelto().descrizione = chiedi(domandaDescrizione, u"Modifica Descrizione"_s, m_vista.scelto().descrizione);
    cambiato();
}

void Progettista::carattere()
{
    ElementoCarta &scritta = m_vista.scelto();
    // The constructor takes whole points only; the size, which may have a fraction, is set on the
    // next line.
    QFont proposto(scritta.carattere, -1, scritta.grassetto ? QFont::Bold : QFont::Normal, scritta.corsivo);
    proposto.setPointSizeF(scritta.corpo);
    const auto scelto = m_finestra.dialogo().scegliCarattere(proposto);
    if (!scelto)
        return;
    scritta.carattere = scelto->family();
    scritta.corpo = scelto->pointSizeF();
    scritta.grassetto = scelto->bold();
    scritta.corsivo = scelto->italic();
    // The lettering also takes the last colour picked in colore(), black until there is one.
    scritta.colore = m_ultimoColore;
    cambiato();
}

void Progettista::colore()
{
    if (const auto scelto = m_finestra.dialogo().scegliColore(m_vista.scelto().colore)) {
        // Remembered for the next call of carattere() as well.
        m_vista.scelto().colore = m_ultimoColore = *scelto;
        cambiato();
    }
}

// The desk's program needs a file to work on: a background without one begins as a white picture of its size.
void Progettista::cambiaSfondo()
{
    const ElementoCarta &sfondo = m_vista.scelto();
    QString file = Compositore::fileDelloSfondo(m_finestra.sessione(), sfondo.chiave);
    if (file.isEmpty()) {
        // 300 dots per inch over 25.4 mm gives about 11.81 dots per mm, so a side of 10 mm becomes
        // 118 pixels.
        constexpr double puntiPerMillimetro = 300 / 25.4;
        const QFileInfo nome(sfondo.chiave);
        // A name without a suffix gets .bmp: "fondo" becomes "fondo.bmp", while "fondo.png" stays
        // as it is.
        file = m_finestra.sessione().cartelle.tesserini() + nome.fileName()
               + (nome.suffix().isEmpty() ? u".bmp"_s : QString());
        QImage bianca((sfondo.area.size() * puntiPerMillimetro).toSize(), QImage::Format_RGB32);
        bianca.fill(Qt::white);
        componiFile(file, [&](QIODevice &disegno) {
            // The suffix picks the image format; one that Qt cannot write makes save() fail and
            // ends in the error.
            if (!bianca.save(&disegno, QFileInfo(file).suffix().toLatin1()))
                throw Errore(u"Impossibile scrivere il file "_s + QDir::toNativeSeparators(file));
        });
    }
    cambiato();
    m_finestra.dialogo().mostraDocumento(file);
}

} // namespace Tesserini
