#include "mail/cards/card_page.h"

#include "mail/cards/card_fields.h"
#include "registers/common/people/photos.h"

#include <QImageReader>

namespace Tesserini {

static constexpr double twip = 25.4 / 1440;
static constexpr std::array riduzioni{1.0, 0.85, 0.7, 0.55}; // of the letters of a text that is too long

// These stand where the photo begins, whatever their length.
static bool accantoAllaFoto(const ElementoCarta &elemento)
{
    return elemento.chiave == u"ente" || elemento.chiave == u"professione";
}

Compositore::Compositore(const Sessione &sessione, const Impaginazione &impaginazione)
    : m_sessione(sessione), m_impaginazione(impaginazione)
{
    for (const double riduzione : riduzioni) {
        for (const ElementoCarta &elemento : impaginazione.elementi) {
            StileStampa &stile = m_stili.emplace_back();
            if (!elemento.scritta())
                continue;
            stile.impostaCarattere(elemento.carattere, elemento.corpo * riduzione, elemento.grassetto,
                                   elemento.corsivo);
            stile.colore = elemento.colore;
        }
    }
    for (const double corpo : {7.5, 3.0})
        m_stili.emplace_back().impostaCarattere(u"Times New Roman"_s, corpo, false, false);
}

DocumentoStampa Compositore::documento() const
{
    const QPageSize carta(m_impaginazione.dimensioni(), QPageSize::Millimeter, {}, QPageSize::ExactMatch);
    return {QPageLayout(carta, QPageLayout::Portrait, {}, QPageLayout::Millimeter), m_stili};
}

Compositore::Carta Compositore::componi(const Tesserino &tesserino) const
{
    Carta carta;
    for (const ElementoCarta &elemento : m_impaginazione.elementi) {
        const int numero = int(carta.aree.size());
        QRectF area = elemento.area;
        if (!elemento.inVista())
            area = {};
        else if (elemento.scritta())
            area = scritta(carta, numero, tesserino);
        else if (elemento.tipo == ElementoCarta::Sfondo)
            immagine(carta, numero, fileDelloSfondo(m_sessione, elemento.chiave));
        else if (elemento.tipo == ElementoCarta::Foto)
            immagine(carta, numero, Foto::percorso(m_sessione, tesserino.classe, tesserino.cdMatr()));
        carta.aree.push_back(area);
    }
    return carta;
}

QRectF Compositore::scritta(Carta &carta, int numero, const Tesserino &tesserino) const
{
    const ElementoCarta &elemento = m_impaginazione.elementi[size_t(numero)];
    const bool campo = elemento.tipo == ElementoCarta::Campo;
    const auto [testo, errore] = campo ? CreaCampo(m_sessione, tesserino, elemento.chiave, elemento.descrizione)
                                       : TestoCampo{elemento.descrizione};
    if (!errore.isEmpty())
        carta.errori << errore;

    const QSizeF pagina = m_impaginazione.dimensioni();
    const double spazio = spazioPer(elemento);
    const bool aCapo = campo && (elemento.chiave == u"titolo_cognome_nome" || accantoAllaFoto(elemento));
    QRectF area(elemento.area.topLeft(), QSizeF(0, 0));
    QStringList righe;
    int stile = numero;
    for (const double riduzione : riduzioni) {
        const StileStampa &suo = m_stili[size_t(stile)];
        righe = aCapo ? suo.righe(testo, spazio - 50 * twip, 0) : QStringList{testo};
        if (riduzione == riduzioni.back()
            || std::ranges::all_of(righe, [&](const QString &riga) { return suo.larghezza(riga) <= spazio; }))
            break;
        stile += int(m_impaginazione.elementi.size());
    }
    for (const QString &riga : std::as_const(righe)) {
        if (area.bottom() > pagina.height())
            break;
        const StileStampa &suo = m_stili[size_t(stile)];
        const QRectF sua(area.bottomLeft(), QSizeF(suo.larghezza(riga), suo.altezzaRiga()));
        carta.segni.push_back({Segno::Testo, stile, sua, riga});
        area.setSize({std::max(area.width(), sua.width()), area.height() + sua.height()});
    }
    return area;
}

// From a text's left edge to that of the card, or of the photo.
double Compositore::spazioPer(const ElementoCarta &elemento) const
{
    const double sinistra = elemento.area.left();
    double destra = m_impaginazione.dimensioni().width();
    for (const ElementoCarta &altro : m_impaginazione.elementi) {
        const bool davanti = altro.tipo == ElementoCarta::Foto && altro.inVista() && accantoAllaFoto(elemento);
        if (davanti && altro.area.left() > sinistra && altro.area.bottom() > elemento.area.top())
            destra = altro.area.left();
    }
    return destra - sinistra;
}

void Compositore::immagine(Carta &carta, int numero, const QString &file) const
{
    if (file.isEmpty())
        return;
    const QImageReader lettore(file);
    QSizeF misure = lettore.size();
    if (misure.isEmpty()) {
        carta.illeggibili << file;
        return;
    }
    if (lettore.transformation() & QImageIOHandler::TransformationRotate90)
        misure.transpose();
    const ElementoCarta &elemento = m_impaginazione.elementi[size_t(numero)];
    QRectF area = elemento.area;
    area.setHeight(std::min(area.height(), misure.height() * area.width() / misure.width()));
    if (elemento.bordo)
        carta.segni.push_back({Segno::Riquadro, numero, area.adjusted(-5 * twip, -5 * twip, 2 * twip, 2 * twip), {}});
    carta.segni.push_back({Segno::Ritaglio, numero, area, file});
}

std::vector<Segno> Compositore::banda(const QStringList &righe) const
{
    const int normale = int(m_stili.size()) - 2;
    const StileStampa &stile = m_stili[size_t(normale)];
    const QSizeF misura(m_impaginazione.dimensioni().width(), stile.altezzaRiga());
    std::vector<Segno> segni;
    for (const QString &riga : righe) {
        const bool entra = stile.larghezza(riga) <= misura.width(); // what leaves the page may never reach the driver
        const QPointF punto(0, double(segni.size()) * misura.height());
        segni.push_back({Segno::Testo, entra ? normale : normale + 1, QRectF(punto, misura), riga});
    }
    return segni;
}

QString Compositore::fileDelloSfondo(const Sessione &sessione, const QString &nome)
{
    const QString file = sessione.cartelle.tesserini() + QFileInfo(nome).fileName();
    for (const QString &percorso : {file, QString(file + u".bmp"_s)}) {
        if (QFileInfo(percorso).isFile())
            return percorso;
    }
    return {};
}

} // namespace Tesserini
