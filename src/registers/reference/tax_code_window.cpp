/*
 * Puts two tax codes side by side and lets the user pick one, which tieni() hands back in m_esito.
 * The caller must pass a CodiceFiscale::Confronto with both codes, surname and name. When the
 * window only shows them, both choices are hidden and the remaining button is labelled as an exit.
 */
#include "core/operations.h"
#include "core/window.h"
#include "registers/common/people/tax_code_check.h"
#include "ui/fields.h"

// The typed tax code beside the computed one. Operation V only shows them.
class frmFisc2 : public Finestra
{
public:
    frmFisc2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void tieni(const QString &codice);
};

static const Catalogo::Voce<frmFisc2> voce(u"frmFisc2", Area::Libera);

namespace {

CampoTesto *codiceMostrato(const QString &nome, const QString &codice)
{
    auto *campo = conNome(nome, new CampoTesto(16));
    campo->setText(codice);
    campo->setReadOnly(true);
    campo->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    campo->setMinimumWidth(campo->fontMetrics().horizontalAdvance(u'M') * 19); // no letter of this font is narrow
    return campo;
}

} // namespace

frmFisc2::frmFisc2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Controllo Codice Fiscale"_s);
    const auto &[digitato, calcolato, cognome, nome] = apertura.dati.come<CodiceFiscale::Confronto>();
    // When this is empty, the window says instead that the typed code doesn't match the personal
    // data.
    const QString errore = CodiceFiscale::errore(digitato, cognome, nome);
    const bool puoCambiare = apertura.operazione != Operazioni::SolaLettura;

    // The lambda copies the code, because the button outlives the names bound in this constructor.
    // The button is disabled when there is no computed code to use.
    auto *usa =
        pulsante(u"cmdCalcolato"_s, u"&Usa il codice calcolato"_s, [this, codice = calcolato] { tieni(codice); });
    usa->setEnabled(!calcolato.isEmpty());
    auto *mantieni =
        pulsante(u"cmdDigitato"_s, u"&Mantieni il codice immesso"_s, [this, codice = digitato] { tieni(codice); });

    const Colonna contenuto{
        Intestazione{cognome + u' ' + nome},
        Modulo{{u"Codice immesso", codiceMostrato(u"txtDigitato"_s, digitato)},
               {u"Codice calcolato", codiceMostrato(u"txtCalcolato"_s, calcolato)}},
        errore.isEmpty() ? u"Il codice immesso non corrisponde ai dati anagrafici."_s : errore,
        Pulsanti{{mantieni, usa}, {uscita(u"cmdAnnulla"_s, puoCambiare ? u"&Annulla"_s : u"&Uscita"_s)}},
    };
    disponi(this, contenuto);
    // Comes after disponi() has placed the buttons: in Qt, showing a widget that has no parent
    // would open it as a window of its own.
    usa->setVisible(puoCambiare);
    mantieni->setVisible(puoCambiare);
}

// Both choices end here and differ only in the code. The result must be complete before close().
void frmFisc2::tieni(const QString &codice)
{
    m_esito.testo = codice;
    m_esito.confermato = true;
    close();
}
