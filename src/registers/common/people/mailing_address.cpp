/*
 * Decides where a person gets his post from the table recapiti, which lists each class's kinds of
 * address with their choice codes and columns. SqlPosta turns it and a Regola into SQL: di() gives
 * one part of one kind, secondo() puts a value for each kind into a CASE whose order is the
 * priority, and operator[] combines the two. IndirizzoPostale::di() runs this in two steps, first
 * for the kind, then for that kind's parts.
 */
#include "registers/common/people/mailing_address.h"

#include "registers/common/people/person_class.h"

namespace {

using enum IndirizzoPostale::Tipo;
using enum IndirizzoPostale::Parte;

struct Recapito
{
    // Empty for the marked address, whose columns in altri_recapiti serve all classes.
    QStringView classe;
    IndirizzoPostale::Tipo tipo;
    QStringView scelta; // its code in the record
    // The position between semicolons is the value of Parte: in ";ds_dom;;cd_cap_dom" Presso (0)
    // is empty, Via (1) is ds_dom and Cap (3) is cd_cap_dom. An expression may stand there as long
    // as it has no semicolon.
    QStringView parti; // in SQL, in their order; empty: it has none
};

// The last one of a class is where all other choices lead. Where it is empty, the first takes its place for who has
// not chosen it: a member's own office, but never that of a trainee's supervisor, where others open his post.
constexpr Recapito recapiti[]{
    {{}, Altro, {}, u"ds_presso;ds_indirizzo;;cd_cap;ds_localita;cd_provincia;;nr_telefono;;;nr_fax"},
    {u"C", Studio, u"1",
     u"ds_presso_studio;ds_ind_studio;ds_localita_studio;cd_cap_studio;ds_comune_studio;cd_sg_prov_studio;"
     "cd_nazione_studio;nr_tl_studio;nr_tl_studio2;nr_tl_studio3;nr_fax_studio;nr_fax_studio2;nr_fax_studio3"},
    {u"C", Residenza, u"2",
     u";ds_ind_res;ds_localita_res;cd_cap_res;ds_comune_res;cd_sg_prov_res;cd_nazione_res;nr_tl_res;nr_tl_res2;;"
     "nr_fax_res;nr_fax_res2"},
    {u"P", Domicilio, u"3", u";ds_dom;;cd_cap_dom;ds_com_dom;ds_prov_dom;;ds_tel_dom"},
    {u"P", Studio, u"1",
     u"trim(COALESCE(ds_cognome_prof, '') || ' ' || COALESCE(ds_nome_prof, ''));ds_ind_studio_prof;;ds_cap_prof;"
     "ds_comune_prof;ds_prov_prof;;ds_tel_prof"},
    {u"P", Residenza, u"2", u";ds_ind_res;;cd_cap_res;ds_com_res;cd_prov_res;;ds_tel_res;ds_tel_res2;ds_tel_res3"},
    {u"S", Studio, u"2", u";ds_indirizzo_St;;cd_cap_St;ds_localita_St;cd_provincia_St;;nr_telefono_St;;;nr_fax_St"},
    {u"S", Residenza, u"1", u";ds_indirizzo_Ab;;cd_cap_Ab;ds_localita_Ab;cd_provincia_ab;;nr_telefono_ab;;;nr_fax_ab"},
    {u"A",
     Sede,
     {},
     u";ds_indirizzo;;cd_cap;ds_localita;cd_provincia;;nr_telefono;nr_telefono2;nr_telefono3;"
     "nr_fax;nr_fax2;nr_fax3"},
    {u"G", Sede, {}, u";ds_indirizzo;;cd_cap;ds_localita;cd_provincia;;nr_telefono;;;nr_fax"},
    {u"E", Sede, {}, u";ds_ind;;cd_cap;ds_comune;cd_sg_prov;;nr_tel1;nr_tel2;;nr_fax"},
};

// Keeps the order of recapiti, on which secondo() relies for the first and the last.
QList<Recapito> diClasse(QStringView classe)
{
    QList<Recapito> suoi;
    std::ranges::copy_if(recapiti, std::back_inserter(suoi), [&](const Recapito &uno) { return uno.classe == classe; });
    return suoi;
}

} // namespace

QString IndirizzoPostale::colonnaScelta(QStringView classe)
{
    // NULL is meant as SQL text: NULL = '1' is never true and COALESCE(NULL, '') is empty, so
    // these classes count as having made no choice.
    return classe == u"C" ? u"fl_recapito"_s : classe == u"P" || classe == u"S" ? u"fl_recapito_pr"_s : u"NULL"_s;
}

IndirizzoPostale IndirizzoPostale::di(Database &db, const QString &classe, int chiave, const Regola &regola)
{
    const SqlPosta posta(classe, regola);
    const auto [nome, colonna] = tabellaPersona(classe);
    const QString suo = u" FROM %1 WHERE %2 = ?"_s.arg(nome, colonna);
    QMap<Tipo, QString> tipi;
    // Each kind's value is its own enum number, so the CASE answers with the kind itself: 2,
    // Studio, for a member who gets his post at the office.
    for (const Recapito &recapito : recapiti)
        tipi[recapito.tipo] = QString::number(recapito.tipo);
    // A null becomes 0, Nessuno, for which SqlPosta::di() gives NULL whatever the part.
    const Tipo tipo = Tipo(db.valore(u"SELECT "_s + posta.secondo(tipi) + suo, chiave).toInt());
    QStringList parti;
    // In the order of the struct's fields, which the return below fills by position.
    for (const Parte parte : {Presso, Via, Cap, Comune, Provincia})
        parti << posta.di(tipo, parte);
    const auto riga = db.primaRiga(u"SELECT "_s + parti.join(u", ") + suo, chiave);
    const auto testo = [&riga](int posto) { return riga ? riga->testo(posto).trimmed() : QString(); };
    return {tipo, testo(0), testo(1), testo(2), testo(3), testo(4)};
}

// riga only serves the subquery on altri_recapiti. The record's own columns come out unqualified,
// so a table joined to it must not have columns of the same names.
SqlPosta::SqlPosta(const QString &classe, const IndirizzoPostale::Regola &regola, const QString &riga)
    : m_classe(classe),
      m_regola(regola),
      m_scelta(regola.scelta.isEmpty() ? IndirizzoPostale::colonnaScelta(classe) : regola.scelta),
      m_riga(riga.isEmpty() ? tabellaPersona(classe).nome : riga)
{
}

QString SqlPosta::operator[](Parte parte) const
{
    QMap<Tipo, QString> valori;
    // A kind that several classes have comes up more than once, but di() goes by m_classe, so it
    // gives the same text each time.
    for (const Recapito &recapito : recapiti)
        valori[recapito.tipo] = di(recapito.tipo, parte);
    return secondo(valori);
}

QString SqlPosta::secondo(const QMap<Tipo, QString> &valori) const
{
    QString casi;
    // A kind counts only with a street. A null street fails too, as null <> '' isn't true, and the
    // CASE goes on to the next. Nessuno has no street to test.
    const auto caso = [&](Tipo tipo, const QString &quando = u"1"_s) {
        const QString esiste = tipo == Nessuno ? u"1"_s : u"trim(%1) <> ''"_s.arg(di(tipo, Via));
        casi += u" WHEN %1 AND %2 THEN %3"_s.arg(quando, esiste, valori.value(tipo, u"NULL"_s));
    };
    if (m_regola.altro == Regola::Prima)
        caso(Altro);
    // The class needs at least one row in recapiti, as takeLast() can't take from an empty list.
    // For P, altri keeps Domicilio and Studio and casa is Residenza; for A, altri is empty and
    // casa is Sede.
    QList<Recapito> altri = diClasse(m_classe);
    const Recapito casa = altri.takeLast();
    for (const Recapito &recapito : altri)
        caso(recapito.tipo, u"%1 = '%2'"_s.arg(m_scelta, recapito.scelta));
    const QString senzaScelta = u"COALESCE(%1, '') IN ('', '0')"_s.arg(m_scelta);
    if (m_regola.altro == Regola::SenzaScelta)
        caso(Altro, senzaScelta);
    // The default needs no case of its own, since ELSE already leads to casa.
    if (m_regola.senzaScelta != Residenza)
        caso(m_regola.senzaScelta, senzaScelta);
    // A member with no choice and no home street gets his post at the office, if that has a
    // street. With 2 chosen he falls through to ELSE and keeps his home, though it is empty.
    if (!altri.isEmpty())
        caso(altri.first().tipo, u"COALESCE(%1, '') <> '%2' AND COALESCE(trim(%3), '') = ''"_s.arg(
                                     IndirizzoPostale::colonnaScelta(m_classe), casa.scelta, di(casa.tipo, Via)));
    const QString altrimenti = valori.value(casa.tipo, u"NULL"_s);
    // SQL allows no CASE without a WHEN, and class A with the rule Mai yields none.
    return casi.isEmpty() ? altrimenti : u"CASE%1 ELSE %2 END"_s.arg(casi, altrimenti);
}

QString SqlPosta::scelto(const QMap<Tipo, QString> &valori) const
{
    QString casi;
    // The codes differ by class: 1 is the office for C but the home for S.
    for (const Recapito &recapito : diClasse(m_classe))
        casi += u" WHEN '%1' THEN %2"_s.arg(recapito.scelta, valori.value(recapito.tipo, u"NULL"_s));
    return m_scelta == u"NULL" ? m_scelta : u"CASE %1%2 ELSE %1 END"_s.arg(m_scelta, casi);
}

QString SqlPosta::di(Tipo tipo, Parte parte) const
{
    // Altro has a single row without a class, so the class is compared for the other kinds only.
    const auto recapito = std::ranges::find_if(
        recapiti, [&](const Recapito &suo) { return suo.tipo == tipo && (tipo == Altro || suo.classe == m_classe); });
    const QString colonna =
        recapito == std::end(recapiti) ? QString() : recapito->parti.toString().section(u';', parte, parte);
    if (colonna.isEmpty() || tipo != Altro)
        return colonna.isEmpty() ? u"NULL"_s : colonna;
    // The outer key needs m_riga before it: for a member, a bare cd_matr would mean that of
    // altri_recapiti itself and match all its rows. Should several be marked, the lowest number
    // wins.
    return u"(SELECT %1 FROM altri_recapiti WHERE cd_classe = '%2' AND altri_recapiti.cd_matr = %3.%4 "
           "AND flg_invio_corr ORDER BY progressivo_recapito LIMIT 1)"_s.arg(colonna, m_classe, m_riga,
                                                                             tabellaPersona(m_classe).chiave);
}
