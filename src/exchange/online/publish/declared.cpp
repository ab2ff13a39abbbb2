/*
 * Reads occupations and specific activities from the tables of the running edition and returns
 * them as pairs of key and text. occupazioni and attivita give the lists to choose from,
 * occupazioniDi and attivitaDi what one member has declared. Each pair of functions must branch on
 * the same editions and build keys alike, or a member's choice would not match an entry of the
 * list.
 */
#include "exchange/online/publish/declared.h"

#include "exchange/online/link/declared_keys.h"

namespace Sorvane {

namespace {

// The text comes last, after a key of one column or of two.
template<class... V> std::vector<VoceDichiarata> voci(const Sessione &sessione, const QString &sql, const V &...valori)
{
    std::vector<VoceDichiarata> trovate;
    for (const Riga &riga : sessione.db.righe(sql, valori...)) {
        // The number of columns decides: two are key and text, otherwise the first two are whole
        // numbers joined by SetChiaveDoppia and the third is the text. A query passed in has to
        // return two or three.
        if (riga.colonne().nomi().size() == 2)
            trovate.push_back({riga.testo(0), riga.valore(1)});
        else
            trovate.push_back({SetChiaveDoppia(riga.intero(0), riga.intero(1)), riga.valore(2)});
    }
    return trovate;
}

// The row with cd_dettaglio 0 is the heading of its cd_base. With base 3 "Area" and detail 2
// "Legale", the entry has the key of 3 and 2 and the text "Area Legale". A detail without a
// heading row is left out; COALESCE keeps one NULL description from making the whole text NULL.
std::vector<VoceDichiarata> coppie(const Sessione &sessione, const QString &tipo)
{
    return voci(sessione,
                u"SELECT d.cd_base, d.cd_dettaglio, COALESCE(b.descr, '') || ' ' || COALESCE(d.descr, '') "
                "FROM tb_altri_dati d JOIN tb_altri_dati b ON b.tipo = d.tipo AND b.cd_base = d.cd_base "
                "AND b.cd_dettaglio = 0 WHERE d.tipo = ? AND d.cd_dettaglio <> 0 ORDER BY 1, 2"_s,
                tipo);
}

// The two joins add no columns: they drop declared pairs that coppie would not list. The text is
// the member's note.
std::vector<VoceDichiarata> coppieDi(const Sessione &sessione, const QString &tipo, int cdMatr)
{
    return voci(sessione,
                u"SELECT a.cd_base, a.cd_dettaglio, COALESCE(a.ds_note, '') FROM altri_dati a "
                "JOIN tb_altri_dati d USING (tipo, cd_base, cd_dettaglio) "
                "JOIN tb_altri_dati b ON b.tipo = a.tipo AND b.cd_base = a.cd_base AND b.cd_dettaglio = 0 "
                "WHERE a.cd_matr = ? AND a.tipo = ? AND a.cd_dettaglio <> 0"_s,
                cdMatr, tipo);
}

} // namespace

std::vector<VoceDichiarata> occupazioni(const Sessione &sessione)
{
    // The column is selected twice because here the key is also what is shown.
    if (sessione.edizione.e({u"TESSAVORNE"}))
        return voci(sessione, u"SELECT DISTINCT DatiProf, DatiProf FROM dati_professionali_dich ORDER BY 1"_s);
    if (sessione.edizione.e({u"SOLVARIS"}))
        return coppie(sessione, u"DP"_s);
    return voci(sessione, u"SELECT DISTINCT occupazione, occupazione FROM occupazioni_dichiarate ORDER BY 1"_s);
}

std::vector<VoceDichiarata> attivita(const Sessione &sessione, const QString &TipoAttivita)
{
    // The one edition that filters by TipoAttivita; activities with a blank description are left
    // out.
    if (sessione.edizione.e({u"DORVALIS"})) {
        return voci(sessione,
                    u"SELECT cd_att, descrizione_estesa FROM tb_attivita "
                    "WHERE tipo_att = ? AND TRIM(descrizione_estesa) <> '' ORDER BY 1"_s,
                    TipoAttivita);
    }
    if (sessione.edizione.e({u"SOLVARIS"}))
        return coppie(sessione, u"AP"_s);
    return voci(sessione, u"SELECT attspec, attspec FROM attivita_specifiche ORDER BY 1"_s);
}

std::vector<VoceDichiarata> occupazioniDi(const Sessione &sessione, int cdMatr)
{
    // NULL stands in the place of the text: no note is read for these occupations.
    if (sessione.edizione.e({u"TESSAVORNE"}))
        return voci(sessione, u"SELECT DatiProf, NULL FROM dati_professionali_dich WHERE cd_matr = ?"_s, cdMatr);
    if (sessione.edizione.e({u"SOLVARIS"}))
        return coppieDi(sessione, u"DP"_s, cdMatr);
    // The descending order puts rows with the higher Predefinito first.
    return voci(sessione,
                u"SELECT occupazione, NULL FROM occupazioni_dichiarate WHERE cd_matr = ? ORDER BY Predefinito DESC"_s,
                cdMatr);
}

std::vector<VoceDichiarata> attivitaDi(const Sessione &sessione, const QString &TipoAttivita, int cdMatr)
{
    // The same test on descrizione_estesa as in attivita, so that a member's activity left out of
    // the list is left out here too.
    if (sessione.edizione.e({u"DORVALIS"})) {
        return voci(sessione,
                    u"SELECT cd_att, ds_descrizione FROM altreattivita JOIN tb_attivita USING (tipo_att, cd_att) "
                    "WHERE cd_matr = ? AND tipo_att = ? AND TRIM(descrizione_estesa) <> ''"_s,
                    cdMatr, TipoAttivita);
    }
    if (sessione.edizione.e({u"SOLVARIS"}))
        return coppieDi(sessione, u"AP"_s, cdMatr);
    return voci(sessione, u"SELECT attspec, ds_note FROM attivita_specifiche_dichiarate WHERE cd_matr = ?"_s, cdMatr);
}

// "AB c  " becomes "ab c": blanks at the start or inside stay. The parameter is a copy, so the
// caller's key is untouched.
QString comeSulServer(QString chiave)
{
    while (chiave.endsWith(u' '))
        chiave.chop(1);
    return chiave.toLower();
}

} // namespace Sorvane
