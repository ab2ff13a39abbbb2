#pragma once

#include "ui/layout.h"
#include "ui/lists.h"

// The boxes that the windows of the fees have in common.
namespace Quote {

// An amount; an empty box counts as nothing.
class CampoImporto : public CampoEuro
{
public:
    explicit CampoImporto(const QString &nome);
    Euro euro(); // refuses a negative one, which would lower every due of a run
};

// A year or a count; 0 is shown as an empty box.
class CampoCifre : public CampoNumero
{
public:
    explicit CampoCifre(const QString &nome, int cifre = 4);
    void impostaIntero(int numero) { imposta(numero == 0 ? QVariant() : numero); }
    QWidget *frecce(const QString &nome, int minimo, int massimo); // two buttons that count it up and down
};

CampoData *nuovaData(const QString &nome, const QString &seErrata = u"Data non corretta"_s);

// How new dues are to be paid.
struct CampiPagamento
{
    explicit CampiPagamento(Database &db);
    Elemento modulo() const;
    QString tipoPagamento() const { return pagamento->codice().toString(); }
    QString tipoVersamento() const { return versamento->codice().toString(); }

    CampoLista *pagamento;
    CampoLista *versamento;
};

// One register, or "Tutti".
struct CampiAlbo
{
    CampiAlbo(Database &db, const QString &nomeLista);
    Elemento fila() const { return Fila{lista, tutti}; }
    int nrAlbo() const; // 0 for all; refuses when nothing is chosen
    void imposta(int nrAlbo) const;

    CampoLista *lista;
    CampoSpunta *tutti;
    int proposto;
};

} // namespace Quote
