/*
 * Two line edits that turn typed figures into numbers and write numbers back in one fixed form.
 * Both share perCifre, which aligns them and tidies the text when the box is left.
 */
#include "registers/fee_notes/amount_fields.h"

#include "platform/values/rounding.h"
#include "registers/fee_notes/tariff.h"

namespace {

template<class C> void perCifre(C *campo, const QString &laPiuLunga)
{
    campo->setAlignment(Qt::AlignRight);
    campo->setFixedWidth(campo->fontMetrics().horizontalAdvance(laPiuLunga) + 24);
    QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo] {
        // setText clears Qt's modified flag, so it is kept and put back: tidying must not make a
        // typed value look untouched.
        const bool cambiato = campo->isModified();
        if (!campo->errato())
            campo->imposta(campo->valore());
        campo->setModified(cambiato);
    });
}

} // namespace

CampoIntero::CampoIntero(const QString &zero) : m_zero(zero)
{
    seErrato(u"Importo non valido!"_s);
    perCifre(this, u"0.000.000.000"_s);
}

std::optional<int> CampoIntero::letto() const
{
    const auto importo = text().trimmed().isEmpty() ? Euro() : Euro::daTesto(text());
    if (!importo)
        return {};
    // Worked in cents: 250 gives 2, 350 gives 4. What does not fit an int counts as an error.
    const qint64 intero = dividiAlPari(importo->centesimi(), 100);
    return std::in_range<int>(intero) ? std::optional(int(intero)) : std::nullopt;
}

QVariant CampoIntero::valore() const
{
    esigiLeggibile();
    return letto().value_or(0);
}

void CampoIntero::imposta(const QVariant &valore)
{
    const qint64 intero = arrotondaAlPari(valore.toDouble());
    setText(intero == 0 ? m_zero : Tariffa::testo(intero));
}

CampoPercento::CampoPercento()
{
    seErrato(u"Attenzione! Percentuale non corretta!"_s);
    perCifre(this, u"000,00"_s);
}

bool CampoPercento::errato() const
{
    // "7" and "7,25" pass; "100" and an empty box do not.
    static const QRegularExpression forma(uR"(^\d{1,2}([.,]\d{1,2})?$)"_s);
    return !forma.match(text().trimmed()).hasMatch();
}

QVariant CampoPercento::valore() const
{
    esigiLeggibile();
    return text().replace(u',', u'.').toDouble() / 100;
}

void CampoPercento::imposta(const QVariant &valore)
{
    // 0.075 becomes 7.5, then "07,50".
    setText(u"%1"_s.arg(valore.toDouble() * 100, 5, 'f', 2, u'0').replace(u'.', u','));
}
