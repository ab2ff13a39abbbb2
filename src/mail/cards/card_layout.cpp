/*
 * Loads the layout of one class's cards from tb_tesserini_setup, fills in what is lacking and
 * writes changes back. The constructor makes the elements, where riga 0 marks one that has no row
 * yet; completa() gives such elements their rows and must come before salva(), which updates by
 * rowid. Adding, showing and hiding a field reach the table at once, while positions, fonts and
 * deletions wait for salva(). The elements stay sorted by type throughout.
 */
#include "mail/cards/card_layout.h"

#include "platform/values/refusal.h"

namespace Tesserini {

namespace {

const QString tabella = u"tb_tesserini_setup"_s;
// The place in the list is the value of ElementoCarta::Tipo, in reading and in writing: the order
// must match the enum's.
const QStringList tipi{u"Form"_s, u"Sfondo"_s, u"Foto"_s, u"Descrizione"_s, u"Campo"_s};
constexpr QRectF cartaSolita(0, 0, 85, 54);

ElementoCarta daRiga(const Riga &riga, ElementoCarta::Tipo tipo)
{
    const int colore = riga.intero(u"ForeColor");
    // The colour has red in its lowest byte, then green, then blue: 255 is pure red. Text with
    // neither font name nor size stored counts as bold. For a photo, FontSize 1 means a border.
    ElementoCarta elemento{.tipo = tipo,
                           .chiave = riga.testo(u"NomeCampo"),
                           .descrizione = riga.testo(u"Descrizione"),
                           .area = {riga.reale(u"MargineSin"), riga.reale(u"MargineSup"), riga.reale(u"Larghezza"),
                                    riga.reale(u"Altezza")},
                           .visibile = riga.vero(u"Visualizza"),
                           .grassetto = riga.vero(u"FontBold") || (riga.nullo(u"FontName") && riga.nullo(u"FontSize")),
                           .corsivo = riga.vero(u"FontItalic"),
                           .colore = QColor(colore & 0xff, colore >> 8 & 0xff, colore >> 16 & 0xff),
                           .bordo = tipo == ElementoCarta::Foto && riga.intero(u"FontSize") == 1,
                           .riga = riga.lungo(u"riga")};
    if (!riga.testo(u"FontName").isEmpty())
        elemento.carattere = riga.testo(u"FontName");
    if (riga.reale(u"FontSize") > 0)
        elemento.corpo = riga.reale(u"FontSize");
    // The card itself starts at 0, 0 whatever its row says. If either side is missing the usual
    // size replaces both, so 90 by 0 becomes 85 by 54.
    if (tipo == ElementoCarta::Form)
        elemento.area = elemento.area.isEmpty() ? cartaSolita : QRectF({}, elemento.area.size());
    return elemento;
}

QVariantMap misure(const ElementoCarta &elemento)
{
    QVariantMap valori;
    if (elemento.tipo != ElementoCarta::Form)
        valori.insert({{u"MargineSin"_s, elemento.area.left()}, {u"MargineSup"_s, elemento.area.top()}});
    if (!elemento.scritta())
        valori.insert({{u"Larghezza"_s, elemento.area.width()}, {u"Altezza"_s, elemento.area.height()}});
    return valori;
}

QVariantMap aspetto(const ElementoCarta &elemento)
{
    // A photo has no font, so its border goes into FontSize as 0 or 1, where daRiga() looks for
    // it.
    if (elemento.tipo == ElementoCarta::Foto)
        return {{u"FontSize"_s, int(elemento.bordo)}};
    if (!elemento.scritta())
        return {};
    const QColor &colore = elemento.colore;
    // The size is stored as a whole number, 9.5 becoming 10. The colour is packed as daRiga()
    // unpacks it: 1, 2, 3 gives 1 + 512 + 196608 = 197121.
    return {{u"Descrizione"_s, testoONull(elemento.descrizione)},
            {u"FontName"_s, elemento.carattere},
            {u"FontSize"_s, qRound(elemento.corpo)},
            {u"FontBold"_s, elemento.grassetto},
            {u"FontItalic"_s, elemento.corsivo},
            {u"ForeColor"_s, colore.red() | colore.green() << 8 | colore.blue() << 16}};
}

Condizione laSua(const ElementoCarta &elemento)
{
    return {u"rowid = ?"_s, {elemento.riga}};
}

} // namespace

// Keeps the address of the database, which must outlive the layout.
Impaginazione::Impaginazione(Database &db, const QString &classe) : m_db(&db), m_classe(classe)
{
    for (const Riga &riga :
         db.righe(u"SELECT rowid AS riga, * FROM tb_tesserini_setup WHERE Classe = ? ORDER BY NomeCampo"_s, classe)) {
        // Rows of an unknown type are passed over and stay in the table as they are.
        if (const qsizetype tipo = tipi.indexOf(riga.testo(u"Tipo")); tipo >= 0)
            elementi.push_back(daRiga(riga, ElementoCarta::Tipo(tipo)));
    }
    // This test must precede the one for the Form: a Form added first would make the list
    // non-empty, and the photo would be left out.
    if (elementi.empty())
        elementi.push_back({ElementoCarta::Foto, u"foto"_s, {}, {50, 2, 30, 30}});
    if (std::ranges::count(elementi, ElementoCarta::Form, &ElementoCarta::tipo) == 0)
        elementi.push_back({ElementoCarta::Form, {}, {}, cartaSolita});
    // Stable, so that within a type the order by NomeCampo from the query remains.
    std::ranges::stable_sort(elementi, {}, &ElementoCarta::tipo);
}

ElementoCarta *Impaginazione::foto()
{
    const auto trovata = std::ranges::find(elementi, ElementoCarta::Foto, &ElementoCarta::tipo);
    // Points into the list, so it mustn't be kept across aggiungi(). Null when the layout has no
    // photo.
    return trovata == elementi.end() ? nullptr : &*trovata;
}

void Impaginazione::inserisci(ElementoCarta &elemento) const
{
    QVariantMap valori = misure(elemento);
    valori.insert({{u"Classe"_s, m_classe},
                   {u"Tipo"_s, tipi[elemento.tipo]},
                   {u"Visualizza"_s, true},
                   {u"NomeCampo"_s, testoONull(elemento.chiave)},
                   {u"Descrizione"_s, testoONull(elemento.descrizione)},
                   {u"FontBold"_s, elemento.scritta()}});
    m_db->inserisci(tabella, valori);
    // Must follow the insert directly, before another one changes the last key.
    elemento.riga = m_db->ultimaChiave();
}

void Impaginazione::completa()
{
    for (ElementoCarta &elemento : elementi) {
        if (elemento.riga == 0)
            inserisci(elemento);
    }
}

void Impaginazione::aggiungi(ElementoCarta nuovo)
{
    const auto gemello = [&nuovo](const ElementoCarta &altro) {
        return altro.tipo == nuovo.tipo && altro.chiave.compare(nuovo.chiave, Qt::CaseInsensitive) == 0;
    };
    esigi(std::ranges::none_of(elementi, gemello), u"Errore: \"%1\" è già presente nel tesserino."_s.arg(nuovo.chiave));
    // The row comes first because it sets nuovo.riga, which the list then copies. The other way
    // round the copy would keep 0, and completa() would insert it a second time.
    inserisci(nuovo);
    // upper_bound puts it after the others of its type and keeps the list sorted.
    elementi.insert(std::ranges::upper_bound(elementi, nuovo.tipo, {}, &ElementoCarta::tipo), nuovo);
}

void Impaginazione::mostraCampo(const QString &chiave, bool visibile)
{
    const auto campo = std::ranges::find_if(elementi, [&chiave](const ElementoCarta &elemento) {
        return elemento.tipo == ElementoCarta::Campo && elemento.chiave.compare(chiave, Qt::CaseInsensitive) == 0;
    });
    if (campo == elementi.end()) {
        // A field that isn't there can be shown, which adds it, but not hidden. The parameter
        // given below has the single bar that testoDi() demands.
        esigi(visibile, u"Campo inesistente!"_s);
        const QString parametro = chiave == u"descrizione_albo_elenco" ? u"Ravi|Elenco Speciale"_s : QString();
        return aggiungi({ElementoCarta::Campo, chiave, parametro, {1, 1, 0, 0}});
    }
    m_db->aggiorna(tabella, {{u"Visualizza"_s, visibile}}, laSua(*campo));
    campo->visibile = visibile;
}

void Impaginazione::salva() const
{
    // The changes count only from conferma(): an exception on the way leaves the table as it was.
    Transazione transazione(*m_db);
    for (const ElementoCarta &elemento : elementi) {
        QVariantMap valori = misure(elemento);
        valori.insert(aspetto(elemento));
        // Deletion comes first, so a hidden element can be deleted too. Other hidden elements keep
        // their rows untouched, except the Form, whose size is saved regardless.
        if (elemento.eliminato)
            m_db->esegui(u"DELETE FROM tb_tesserini_setup WHERE rowid = ?"_s, elemento.riga);
        else if (elemento.visibile || elemento.tipo == ElementoCarta::Form)
            m_db->aggiorna(tabella, valori, laSua(elemento));
    }
    transazione.conferma();
}

} // namespace Tesserini
