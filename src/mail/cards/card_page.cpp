#include "mail/cards/card_page.h"

#include "mail/cards/card_fields.h"
#include "registers/common/people/photos.h"

#include <QImageReader>

namespace Tesserini {

static constexpr double twip = 25.4 / 1440;

Compositore::Compositore(const Sessione &sessione, const Impaginazione &impaginazione)
    : m_sessione(sessione), m_impaginazione(impaginazione)
{
    for (const ElementoCarta &elemento : impaginazione.elementi) {
        StileStampa &stile = m_stili.emplace_back();
        if (!elemento.scritta())
            continue;
        stile.impostaCarattere(elemento.carattere, elemento.corpo, elemento.grassetto, elemento.corsivo);
        stile.colore = elemento.colore;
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
    const StileStampa &stile = m_stili[size_t(numero)];
    const bool campo = elemento.tipo == ElementoCarta::Campo;
    const auto [testo, errore] = campo ? CreaCampo(m_sessione, tesserino, elemento.chiave, elemento.descrizione)
                                       : TestoCampo{elemento.descrizione};
    if (!errore.isEmpty())
        carta.errori << errore;

    const QSizeF pagina = m_impaginazione.dimensioni();
    const bool aCapo = campo && elemento.chiave == u"titolo_cognome_nome";
    QRectF area(elemento.area.topLeft(), QSizeF(0, 0));
    for (const QString &riga :
         aCapo ? stile.righe(testo, pagina.width() - area.left() - 50 * twip, 0) : QStringList{testo}) {
        if (area.bottom() > pagina.height())
            break;
        const QRectF sua(area.bottomLeft(), QSizeF(stile.larghezza(riga), stile.altezzaRiga()));
        carta.segni.push_back({Segno::Testo, numero, sua, riga});
        area.setSize({std::max(area.width(), sua.width()), area.height() + sua.height()});
    }
    return area;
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
