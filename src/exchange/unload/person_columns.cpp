/*
 * Builds columns and origins for data about a person: a Dato holds a column name with an SQL
 * expression, and an Origine says from which rows it is read. Nothing is queried here; the
 * expressions become part of the queries that the unload puts together later.
 */
#include "exchange/unload/person_columns.h"

#include "prints/data/print_query.h"

namespace Scarico {

Dati nominativo()
{
    return {testo(u"Cognome", u"ds_cognome"), testo(u"Nome", u"ds_nome")};
}

Dato sesso()
{
    return testo(u"Sesso", u"cd_sesso");
}

Dato codiceFiscale()
{
    return testo(u"Codice Fiscale", u"cd_fiscale");
}

Dati email(bool seconda, bool regIndE)
{
    Dati dati{testo(u"EMail", u"ds_internet"), testo(u"PEC", u"ds_legalmail")};
    // Position 1 puts it between EMail and PEC.
    if (seconda)
        dati.insert(1, testo(u"EMail 2", u"ds_internet2"));
    if (regIndE)
        dati << testo(u"PEC RegIndE", u"ds_legalmail2");
    return dati;
}

Dati altriRecapiti(QStringView classe)
{
    const Origine recapiti{u"altri_recapiti"_s, u"cd_matr"_s, u"progressivo_recapito"_s,
                           u"cd_classe = '%1'"_s.arg(classe)};
    Dati dati{testo(u"Presso", u"ds_presso"),
              testo(u"Indirizzo1", u"ds_indirizzo"),
              testo(u"Località1", u"ds_localita"),
              testo(u"Prov1", u"cd_provincia"),
              testo(u"CAP1", u"cd_cap"),
              testo(u"Telefono1", u"nr_telefono"),
              testo(u"Fax1", u"nr_fax")};
    // Equal origins make the unload fill these columns with a single query.
    for (Dato &dato : dati)
        dato.origine = recapiti;
    return dati;
}

Origine titoliIn(QStringView tabella)
{
    return {u"%1 d JOIN titolo_studio t ON t.cd_titolo = d.cd_titolo"_s.arg(tabella), u"d.cd_matr"_s,
            u"d.progressivo"_s};
}

QString tipoTitolo()
{
    // The row's own type wins over that of the title's code, and an empty one counts as missing:
    // '' in d and 'l' in t give L.
    return u"upper(COALESCE(NULLIF(d.tipo_studio, ''), t.tipo_studio))"_s;
}

Dato titoliConDettagli(const Origine &titoli, const QString &nomeTitolo)
{
    // In SQL one NULL operand makes the whole || chain NULL, so nomeTitolo has to be an expression
    // that yields text.
    const QStringList parti{nomeTitolo, conEtichetta(u" in data ", u"data_titolo_studio"),
                            conEtichetta(u" Istituto: ", u"ds_istituto"), conEtichetta(u" Città: ", u"ds_citta"),
                            conEtichetta(u" Votazione: ", u"ds_votazione")};
    return elenco(u"Titoli di Studio", titoli, parti.join(u" || "_s));
}

Dato elencoTesserini(const Origine &tesserini)
{
    // The origin has to offer the columns numero and dt_tesserino.
    return elenco(u"Tesserino", tesserini,
                  u"'Tesserino nr.' || %1 || %2"_s.arg(conEtichetta(u" ", u"numero"),
                                                       conEtichetta(u" del ", Espressioni::giorno(u"dt_tesserino"))));
}

} // namespace Scarico
