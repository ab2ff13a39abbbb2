/*
 * Provides the input fields that fee forms share: amounts, short numbers with arrows, dates,
 * payment methods and the choice of register. The fields check what is typed when their value is
 * read or while it is entered. In the register choice, the list and the Tutti box move together
 * through a signal, and 0 stands for all registers when a value is set.
 */
#include "fees/common/fee_fields.h"

#include "registers/common/codes/code_lists.h"

namespace Quote {

CampoImporto::CampoImporto(const QString &nome)
{
    setObjectName(nome);
    setFixedWidth(fontMetrics().horizontalAdvance(u"000.000,00"_s) + 24);
    impostaImporto({});
}

Euro CampoImporto::euro()
{
    // A field without an amount reads as zero; a negative one is refused.
    const Euro letto = importo().value_or(Euro());
    esigi(letto >= Euro(), u"L'importo non può essere negativo!"_s, this);
    return letto;
}

CampoCifre::CampoCifre(const QString &nome, int cifre)
{
    setObjectName(nome);
    // With cifre at 4 the field takes from none to four digits, so it may also be left empty.
    setValidator(new QRegularExpressionValidator(QRegularExpression(u"\\d{0,%1}"_s.arg(cifre)), this));
    setFixedWidth(fontMetrics().horizontalAdvance(u'0') * cifre + 24);
}

QWidget *CampoCifre::frecce(const QString &nome, int minimo, int massimo)
{
    const auto freccia = [=, this](const QString &verso, Qt::ArrowType segno, int passo) {
        auto *nuova = conNome(nome + verso, new QToolButton);
        nuova->setArrowType(segno);
        nuova->setAutoRepeat(true);
        // A click leaves the keyboard focus where it was.
        nuova->setFocusPolicy(Qt::NoFocus);
        nuova->setFixedSize(18, sizeHint().height() / 2);
        // The limit applies after the step, so a typed value outside the range is brought back at
        // the first click: between 1 and 12, 99 becomes 12. The minimum must not exceed the
        // maximum, as std::clamp requires.
        connect(nuova, &QToolButton::clicked, this,
                [=, this] { impostaIntero(std::clamp(intero() + passo, minimo, massimo)); });
        return nuova;
    };
    QWidget *coppia = Colonna{freccia(u"Su"_s, Qt::UpArrow, 1), freccia(u"Giu"_s, Qt::DownArrow, -1)}.widget();
    coppia->layout()->setSpacing(0);
    coppia->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return conNome(nome, coppia);
}

CampoData *nuovaData(const QString &nome, const QString &seErrata)
{
    auto *campo = conNome(nome, new CampoData);
    campo->seErrato(seErrata);
    return campo;
}

CampiPagamento::CampiPagamento(Database &db)
    : pagamento(conNome(u"cmb_tip_pagamento"_s, nuovaLista(Elenchi::tipiPagamento(db)))),
      versamento(conNome(u"cmb_tip_versamento"_s, nuovaLista(Elenchi::tipiVersamento(db))))
{
}

Elemento CampiPagamento::modulo() const
{
    return Quadro{{{u"Modalità di &Pagamento", pagamento}, {u"Tipo di &Versamento", versamento}}};
}

CampiAlbo::CampiAlbo(Database &db, const QString &nomeLista)
    : lista(
        conNome(nomeLista, nuovaLista(db, u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s))),
      tutti(conNome(u"ckTutti"_s, new CampoSpunta(u"Tutti"_s))),
      proposto(db.valore(u"SELECT nr_albo FROM tb_collegio_setup WHERE fl_default AND nr_albo <> 0"_s).toInt())
{
    // The handler captures the list pointer and not this object, so it does not depend on where
    // the CampiAlbo lives. Unticking selects the first entry.
    QObject::connect(tutti, &QCheckBox::toggled, lista, [albi = lista](bool si) {
        albi->setCurrentIndex(si ? -1 : 0);
        albi->setEnabled(!si);
    });
    imposta(proposto);
}

int CampiAlbo::nrAlbo() const
{
    // A missing choice in the list is accepted only while Tutti is ticked, since ticking it clears
    // the list.
    esigi(tutti->isChecked() || lista->scelto(), u"Occorre inserire l'albo di riferimento!"_s, lista, Icona::Avviso);
    return lista->codice().toInt();
}

void CampiAlbo::imposta(int nrAlbo) const
{
    // The box comes first: unticking it makes the handler select the first entry, which would
    // overwrite a register set before.
    tutti->setChecked(nrAlbo == 0);
    lista->imposta(nrAlbo);
}

} // namespace Quote
