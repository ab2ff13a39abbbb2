/*
 * Writes the member's professional title, the sectors he is qualified in and the state of this
 * year's fee. scriviQualifiche runs the helpers in turn; they share nothing but the
 * LetteraInCorso, and each leaves fields alone where it has nothing to say. testoAbilitazione328
 * is separate: it returns text and writes no field, and scriviPersona places the result in the
 * letter.
 */
#include "letters/single/member_letter.h"

#include "letters/engine/standing.h"
#include "platform/values/format.h"
#include "registers/common/status/professional_title.h"

namespace {

// The words of DORVALIS for its sections. Where none fits, the template keeps its own.
void scriviProfessione(LetteraInCorso &in)
{
    if (const QString titolo = professioneDi(in.iscritto.testo(u"Settori")); !titolo.isEmpty())
        in.lettera.ImpostaFormField(u"titoloprof"_s, titolo.toLower());
    const QString sezione = in.iscritto.testo(u"Set");
    if (sezione == u"A" || sezione == u"B")
        in.lettera.ImpostaFormField(u"txtsez"_s, sezione == u"A" ? u"commercialisti"_s : u"esperti contabili"_s);
}

// Fields that list sectors join the values of all the records, while those for a single
// qualification take the last record. Only sectors defined for the running edition are read.
void scriviSettori(LetteraInCorso &in)
{
    // In DORVALIS the sort by DataIscr makes the last record the one registered most recently, and
    // that is the one the single fields show.
    const std::vector<Record> settori = in.sessione.db.tutte(
        u"SELECT r.*, s.Titolo, s.Descrizione FROM Settori_Rag r JOIN tb_settori s USING (Sezione, Settore) "
        "WHERE r.cd_matr = ? AND s.AppName = ?"_s
            + (in.edizione({u"DORVALIS"}) ? u" ORDER BY r.DataIscr"_s : QString()),
        in.dati.chiave, in.sessione.edizione.codice);
    // Also guards settori.back() further down, which is undefined on an empty vector.
    if (settori.empty())
        return;
    // A null is left out together with its sign, so no doubled separators appear: sectors 1 and 3
    // around a null give "1 - 3".
    const auto uniti = [&](QStringView colonna, const QString &segno) {
        QStringList parti;
        for (const Record &settore : settori) {
            if (!settore.nullo(colonna))
                parti << settore.testo(colonna);
        }
        return parti.join(segno);
    };
    const auto conFine = [&](QStringView colonna, const QString &segno) { // the sign also after the last one
        const QString testo = uniti(colonna, segno);
        // An empty list stays empty, as the sign alone would put a blank line or a space in the
        // field.
        return testo.isEmpty() ? testo : testo + segno;
    };
    const auto giorno = [](const Record &riga, QStringView colonna) { return testoData(riga.data(colonna)); };
    QStringList estesi;
    QString date;
    for (const Record &settore : settori) {
        estesi << u"settore %1 (%2)"_s.arg(settore.testo(u"Settore"), settore.testo(u"Descrizione"));
        // A null DataAbil adds no line, while each date that is there ends with a line break, the
        // last one too.
        if (!settore.nullo(u"DataAbil"))
            date += giorno(settore, u"DataAbil") + u'\n';
    }
    const Record &ultimo = settori.back();
    // The validity test below is needed because year() of an invalid QDate is 0, which would be
    // printed as a year.
    const QDate abilitato = ultimo.data(u"DataAbil");
    const std::pair<QStringView, QString> valori[]{
        {u"tipoabil", conFine(u"Descrizione", u"\n"_s)},
        {u"provabil", date},
        {u"titoloabilall", conFine(u"Titolo", u"\n"_s)},
        {u"titoloabilall2", conFine(u"Titolo", u" "_s)},
        {u"SettoriAbil", uniti(u"Settore", u" - "_s)},
        {u"SettoriAbilDescr", uniti(u"Descrizione", u" - "_s)},
        {u"SettoriAbilDescrExt", estesi.join(u", "_s)},
        {u"TitoloAbil", ultimo.testo(u"Titolo")},
        {u"DescrAbil", ultimo.testo(u"Descrizione")},
        {u"SessioneAbil", ultimo.testo(u"SessioneAbil")},
        {u"LuogoAbil", ultimo.testo(u"LuogoAbil")},
        {u"IstitutoAbil", ultimo.testo(u"IstitutoAbil")},
        {u"VotoAbil", ultimo.testo(u"VotoAbil")},
        {u"DataAbil", giorno(ultimo, u"DataAbil")},
        {u"DataIscr", giorno(ultimo, u"DataIscr")},
        {u"AnnoAbil", abilitato.isValid() ? QString::number(abilitato.year()) : QString()}};
    for (const auto &[campo, valore] : valori)
        in.lettera.ImpostaFormField(campo.toString(), valore);
}

void scriviQuota(LetteraInCorso &in)
{
    const QString anno = QString::number(in.sessione.dialogo.oggi().year());
    // A SUM without GROUP BY returns one row even when no fee matches, which is why somme is used
    // without a test. With 120.40 due and 120 paid both sides round to 120 and annoquota is not
    // written; with 120 due and 100 paid the difference is 20 and it is.
    const auto somme = in.sessione.db.primaRiga(u"SELECT SUM(ip_quotaEuro), SUM(quota_pagataEuro) FROM quote_dovute "
                                                "WHERE cd_tip_collegio = 'C' AND cd_matr = ? AND cd_ann_comp = ?"_s,
                                                in.dati.chiave, anno);
    // Whole euros, halves to the even one: a few cents are no debt.
    if (std::nearbyint(somme->euro(0).importo()) - std::nearbyint(somme->euro(1).importo()) >= 1)
        in.lettera.imposta(u"annoquota"_s, anno);
    in.lettera.ImpostaFormFieldDaSQL(u"SELECT data_pagamento AS DataPagamentoQuota FROM quote_dovute "
                                     "WHERE cd_tip_collegio = 'C' AND cd_matr = ? AND cd_ann_comp = ?"_s,
                                     in.dati.chiave, anno);
}

} // namespace

void scriviQualifiche(LetteraInCorso &in)
{
    // Both section letters go in as one string: A and B are passed as "AB".
    in.lettera.ImpostaFormField(
        u"titoloprofessionale"_s,
        titoloProfessionale(in.sessione, in.dati.chiave, in.iscritto.testo(u"Set") + in.iscritto.testo(u"SetBis")));
    if (in.edizione({u"DORVALIS"}))
        scriviProfessione(in);
    scriviSettori(in);
    scriviQuota(in);
}

QString testoAbilitazione328(Database &db, int cdMatr, bool suPiuRighe)
{
    QStringList righe;
    for (const Riga &riga : db.righe(
             u"SELECT Sezione, Settore, SessioneAbil FROM Settori_Rag WHERE cd_matr = ? ORDER BY Sezione, Settore"_s,
             cdMatr))
        righe << u"Sezione %1 Settore %2 Sessione %3"_s.arg(riga.testo(0), riga.testo(1), riga.testo(2));
    // An empty list has to leave here, or the one-line form would return a lone space. That form
    // otherwise ends with a space, so that text can follow it: "Sezione A Settore 1 Sessione 2005
    // ".
    if (suPiuRighe || righe.isEmpty())
        return righe.join(u'\n');
    return righe.join(u' ') + u' ';
}
