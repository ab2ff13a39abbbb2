#pragma once

#include "platform/database/condition.h"
#include "platform/values/format.h"

namespace Protocollo {

// Which entry. Incoming and outgoing ones stand in prot_registrazione, internal ones in prot_interno.
struct Chiave
{
    int anno = 0;
    int mese = 0; // 0 in the years of single numbering
    int numero = 0;
    QString tipo; // "IN", "OUT", "INT"; the activity log also knows "RGP" and "DEL"

    // From a row with anno, mese, id_prot and, unless it is an internal entry, tipo.
    template<class Riga> static Chiave di(const Riga &riga)
    {
        return {riga.intero(u"anno"), riga.intero(u"mese"), riga.intero(u"id_prot"),
                riga.contiene(u"tipo") ? riga.testo(u"tipo") : u"INT"_s};
    }
    bool operator==(const Chiave &) const = default;

    bool interno() const { return tipo == u"INT"; }
    QString tabella() const { return interno() ? u"prot_interno"_s : u"prot_registrazione"_s; }
    QString tabellaArgomenti() const { return interno() ? u"prot_int_contenuti"_s : u"prot_reg_contenuti"_s; }

    // Its rows in those two tables; in the logs and the files, which always keep the kind; in a table that never does.
    Condizione dove() const { return interno() ? doveSenzaTipo() : doveConTipo(); }
    Condizione doveConTipo() const { return doveSenzaTipo() + Condizione{u" AND tipo = ?"_s, {tipo}}; }
    Condizione doveSenzaTipo() const { return {u"anno = ? AND mese = ? AND id_prot = ?"_s, {anno, mese, numero}}; }
};

// "0000042"
inline QString numeroTesto(int numero)
{
    return u"%1"_s.arg(numero, 7, 10, QChar(u'0'));
}

// "0000042/2025"
inline QString numeroConAnno(int numero, int anno)
{
    return numeroTesto(numero) + u'/' + QString::number(anno);
}

// "0000042 del 16/03/2026"; the register's mark follows the number.
inline QString numeroConData(int numero, QDate data, const QString &sigla = {})
{
    return numeroTesto(numero) + sigla + u" del "_s + testoData(data);
}

} // namespace Protocollo
