/*
 * Prints the labels of the booked members of class 'C' on a grid of continuous forms. One SQL
 * query gives each member's raw columns, which the filter and the order then use by their aliases;
 * each row becomes a list of text lines, and the layout step puts those lines at measured places
 * on the pages. The warning about bookings whose addressee is gone comes first, because the query
 * itself drops them silently. The printer is opened before the layout, which needs its page size.
 */
#include "mail/labels/output/direct_print.h"

#include "core/setting_names.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "platform/reports/document.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"

#include <QFontDatabase>
#include <QPrinter>

namespace Etichette {

namespace {

Condizione prenotati(const QString &tipoPosta)
{
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"C"_s);
    // The aliases are shared with dove, ordinePer and righeDi, so a renamed column must change
    // there too. NrMatricola is 'E.S.' and nr_elenco for those in the list, as in E.S.12, else
    // nr_collegio when above zero. Stato turns NULL into '', because NULL would satisfy neither IN
    // nor NOT IN and the row would vanish from both the Italian and the foreign labels.
    const QStringList colonne{
        u"progressivo, cd_sesso, ds_cognome AS Cognome, ds_nome AS Nome, ds_cognome_acq, fl_cognome_acq"_s,
        sqlDeceduto() + u" AS deceduto"_s,
        sqlTitoloOnorifico(u"ragioniere") + u" AS titolo"_s,
        u"iif(%1, 'E.S.' || nr_elenco, iif(nr_collegio > 0, nr_collegio, NULL)) AS NrMatricola"_s.arg(sqlInElenco()),
        posta[Presso] + u" AS Presso"_s,
        posta[Via] + u" AS Via"_s,
        posta[Frazione] + u" AS Frazione"_s,
        posta[Cap] + u" AS Cap"_s,
        posta[Comune] + u" COLLATE NOCASE AS Comune"_s,
        posta[Provincia] + u" AS Provincia"_s,
        u"COALESCE(ds_stato_estero, '') COLLATE NOCASE AS Stato"_s};
    // The inner join leaves out bookings with no member; the left join keeps a member whose nation
    // isn't in the table.
    const QString tabelle = u"etichette_prenotate p JOIN ragioniere ON ragioniere.cd_matr = p.cd_matr "
                            "LEFT JOIN tb_cittadinanze ON id_cittadinanza = "_s
                            + posta[Nazione];
    return Condizione{u"SELECT %1 FROM %2 WHERE classe = 'C'"_s.arg(colonne.join(u", "), tabelle), {}}
           + eAnche(diTipo(tipoPosta));
}

// The condition is applied outside the query of prenotati, so it can name only that query's
// aliases.
Condizione dove(const FiltroDiretta &filtro)
{
    static const QRegularExpression numero(u"^\\d+$"_s);
    if (filtro.dove == FiltroDiretta::Tutte)
        return {u"1"_s, {}};
    // Italia and PerCap both start from the Italian addresses; postcode limits never select
    // foreign ones.
    Condizione condizione{
        filtro.dove == FiltroDiretta::Estero ? u"Stato NOT IN ('', 'Italia')"_s : u"Stato IN ('', 'Italia')"_s, {}};
    // Each limit stands alone: dalCap "20100" with an empty alCap gives only Cap >= '20100'. Text
    // and value are added together, which keeps placeholders and values in step.
    for (const auto &[cap, limite] : {std::pair(filtro.dalCap, u"Cap >= ?"_s), {filtro.alCap, u"Cap <= ?"_s}}) {
        if (filtro.dove == FiltroDiretta::PerCap && numero.match(cap).hasMatch())
            condizione += eAnche({limite, {cap}});
    }
    return condizione;
}

// The booking number comes last, to settle ties and to keep the ORDER BY valid when there are no
// keys. The key Nome alone gives surname, name, progressivo; a key that is neither Cap nor Nome
// sorts by town.
QString ordinePer(const Ordinamento &ordine)
{
    QString colonne;
    for (const QChar chiave : ordine.chiavi)
        colonne += chiave == Ordinamento::Cap    ? u"Cap, "_s
                   : chiave == Ordinamento::Nome ? u"Cognome COLLATE nomi, Nome COLLATE nomi, "_s
                                                 : u"Comune, "_s;
    return colonne + u"progressivo"_s;
}

QString nomeDi(const Riga &riga)
{
    // The flag is the index of the form: Rossi Anna with Bianchi and 2 becomes "Rossi Anna vedova
    // Bianchi". A value outside 0 to 3 takes the first form.
    static const QStringList forme{u" %1"_s, u" in %1"_s, u" vedova %1"_s, u" (%1)"_s};
    const QString nome = riga.testo(u"Cognome") + u' ' + riga.testo(u"Nome");
    const QString acquisito = riga.testo(u"ds_cognome_acq");
    return acquisito.isEmpty() ? nome
                               : nome + forme.value(riga.intero(u"fl_cognome_acq"), forme.front()).arg(acquisito);
}

QStringList righeDi(const Riga &riga)
{
    const QString sesso = riga.testo(u"cd_sesso");
    const QString cortesia = sesso == u"M" ? u"Egr."_s : sesso == u"F" ? u"Gent."_s : QString();
    const QString presso = riga.testo(u"Presso");
    const QString saluto = riga.vero(u"deceduto") ? agliEredi : cortesia + u' ' + riga.testo(u"titolo");
    // An empty "c/o" still takes a line, so the street is always the fourth; the hamlet and the
    // foreign state take one only when present.
    QStringList righe{saluto + QString(20, u' ') + riga.testo(u"NrMatricola"), nomeDi(riga),
                      presso.isEmpty() ? presso : u"c/o "_s + presso, riga.testo(u"Via")};
    if (const QString frazione = riga.testo(u"Frazione"); !frazione.isEmpty())
        righe << frazione;
    righe << riga.testo(u"Cap") + u' ' + riga.testo(u"Comune") + u' ' + riga.testo(u"Provincia");
    if (const QString stato = riga.testo(u"Stato"); !stato.isEmpty() && stato != u"Italia")
        righe << stato;
    // Done after the lines are composed, since impagina gives each string the height of exactly
    // one line.
    std::ranges::transform(righe, righe.begin(), suUnaRiga);
    return righe;
}

// Zero or less falls back on the setting's default. The label counts end up as divisors in
// impagina, so those defaults must be above zero.
int positivo(const clsVekGenerali &impostazioni, const Intera &quale)
{
    const int valore = impostazioni(quale);
    return valore > 0 ? valore : quale.predefinita;
}

StileStampa carattere(const clsVekGenerali &impostazioni)
{
    // The setting may be a wildcard, such as "Courier*"; the first installed family that matches
    // in full, case included, is taken.
    const auto modello = QRegularExpression::fromWildcard(impostazioni(Impostazioni::EDFontName), Qt::CaseSensitive);
    StileStampa stile;
    stile.impostaCarattere(QFontDatabase::families().filter(modello).value(0, u"Liberation Sans"_s),
                           positivo(impostazioni, Impostazioni::EDFontSize), false, false);
    return stile;
}

// On paper narrower than the stock, the columns beyond its edge would be lost without a word. Millimetres.
int colonneSulFoglio(int colonne, double passo, double larghezza)
{
    // The last column needs half its pitch, or 50 mm if that is less. With 3 columns, a pitch of
    // 100 and a width of 200, 200 + 50 is too much and 100 + 50 fits, so 2 remain. One column is
    // kept however narrow the paper.
    constexpr double perUnIndirizzo = 50;
    while (colonne > 1 && (colonne - 1) * passo + std::min(passo / 2, perUnIndirizzo) > larghezza)
        --colonne;
    return colonne;
}

DocumentoStampa impagina(const clsVekGenerali &impostazioni, const std::vector<QStringList> &etichette,
                         const QPageLayout &pagina)
{
    // The measures are stored in 1440ths of an inch, so 1440 gives 25.4 mm.
    const auto millimetri = [&impostazioni](const Lunghezza &quale) { return impostazioni(quale) * 25.4 / 1440; };
    const QRectF stampabile = pagina.paintRect(QPageLayout::Millimeter);
    // The margins count from the printable area, not from the edge of the sheet.
    const QPointF origine =
        stampabile.topLeft() + QPointF(millimetri(Impostazioni::EDMargineSx), millimetri(Impostazioni::EDMargineTop));
    const QSizeF passo(millimetri(Impostazioni::EDPassoOrizzontale), millimetri(Impostazioni::EDPassoVerrticale));
    const int colonne = colonneSulFoglio(positivo(impostazioni, Impostazioni::EDEtichetteOrizzontale), passo.width(),
                                         stampabile.right() - origine.x());
    const int perPagina = colonne * positivo(impostazioni, Impostazioni::EDEtichetteVerticale);
    const StileStampa stile = carattere(impostazioni);

    DocumentoStampa documento(pagina, {stile});
    for (int numero = 0; numero < int(etichette.size()); ++numero) {
        const int posto = numero % perPagina;
        if (posto == 0)
            documento.nuovaPagina();
        // With 2 columns and 8 rows, label 19 has place 3 on its page: column 1, row 1, both
        // counted from zero.
        QPointF punto = origine + QPointF(posto % colonne * passo.width(), int(posto / colonne) * passo.height());
        for (const QString &riga : etichette[size_t(numero)]) {
            // A line that would reach past the printable bottom is skipped.
            if (punto.y() < stampabile.bottom() - stile.altezzaRiga())
                documento.aggiungi({Segno::Testo, 0, QRectF(punto, passo), riga});
            punto.ry() += stile.altezzaRiga();
        }
    }
    return documento;
}

} // namespace

std::vector<QStringList> etichetteDirette(Database &db, const FiltroDiretta &filtro, const Ordinamento &ordine)
{
    const Condizione righe = prenotati(filtro.tipoPosta);
    const Condizione quali = dove(filtro);
    std::vector<QStringList> etichette;
    // The inner query stands first in the text, so its values are bound before those of the
    // filter.
    for (const Riga &riga :
         db.righe(u"SELECT * FROM (%1) WHERE %2 ORDER BY %3"_s.arg(righe.testo, quali.testo, ordinePer(ordine)),
                  righe.valori, quali.valori))
        etichette.push_back(righeDi(riga));
    return etichette;
}

void stampaDiretta(const Sessione &sessione, const FiltroDiretta &filtro, const Ordinamento &ordine,
                   const QString &stampante)
{
    avvisaScomparsi(sessione, diTipo(filtro.tipoPosta) + Condizione{u" AND classe = 'C'"_s, {}});
    const std::vector<QStringList> etichette = etichetteDirette(sessione.db, filtro, ordine);
    // Checked after the filter, which may leave nothing even where the class has bookings.
    esigi(!etichette.empty(), u"Nessuna etichetta da stampare!"_s);
    const std::unique_ptr<QPrinter> aperta = sessione.dialogo.apriStampante(stampante);
    impagina(sessione.impostazioni, etichette, aperta->pageLayout()).stampa(*aperta);
}

} // namespace Etichette
