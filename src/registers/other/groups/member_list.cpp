/*
 * Composes the one query that lists the members of a group or practice, though their names and
 * addresses lie in a different table for each class of person. A column holds its SQL by class, at
 * the index that the class has in classi; seleziona makes one SELECT per class out of them, joins
 * these with UNION ALL and sorts the whole. The names given by colonne and the query given by
 * elenco both come from tutte, so for the same session and owner they agree in number and order.
 */
#include "protocol/service/parties.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/person_class.h"
#include "registers/other/groups/members.h"
#include "registers/other/records.h"

namespace {

// This order is a key: the SQL lists of the columns and tipi in seleziona are matched to it by
// index, so a change here means a change in all of them.
const QStringList classi{u"C"_s, u"S"_s, u"P"_s, u"E"_s};

// A column of the list, with its SQL for each of those classes; none is Null. The membership's row is "t".
struct ColonnaElenco
{
    QString nome;
    // May be shorter than classi: what is missing or empty becomes NULL in seleziona. Three
    // entries, for instance, serve C, S and P and leave out E.
    QStringList sql;
};

ColonnaElenco perTutti(const QString &nome, const QString &sql)
{
    return {nome, QStringList(classi.size(), sql)};
}

QList<ColonnaElenco> persona(const Sessione &sessione)
{
    const Protocollo::SqlNumIscr numeri = Protocollo::PreparaSQLNumIscr(sessione);
    // TRIM with this second argument takes blanks and brackets off both ends, so "(123)" is listed
    // as "123".
    const auto senzaParentesi = [](const QString &numero) { return u"TRIM(''%1, ' ()')"_s.arg(numero); };
    // One NULL would make the whole || chain NULL, hence a COALESCE around each part. Who is not
    // fl_professionista gets NULL.
    const QString altroAlbo =
        u"IIF(fl_professionista, COALESCE((SELECT a.ds_albo FROM altri_albi a WHERE a.albo = cd_albo), '') || ' ' "
        "|| COALESCE(prov_iscrizione, '') || ' ' || COALESCE(' ' || nr_iscrizione, ''), NULL)"_s;
    // Tipo is a placeholder, bound by seleziona ahead of the class and the code. Values go by
    // position, so another "?" in a column needs its own value there, in the right place.
    return {perTutti(u"Tipo"_s, u"?"_s),
            {u"Cognome"_s, QStringList(3, u"ds_cognome"_s)},
            {u"Nome"_s, QStringList(3, u"ds_nome"_s)},
            {u"Denominazione"_s, {{}, {}, {}, u"ds_ente"_s}},
            {u"Iscrizione"_s, {senzaParentesi(numeri.strSQL_C), altroAlbo, senzaParentesi(numeri.strSQL_P)}}};
}

QList<ColonnaElenco> ruolo(QStringView proprietario)
{
    const auto siNo = [](const QString &nome, const QString &colonna) {
        // A NULL flag counts as not true and reads "No".
        return perTutti(nome, u"IIF(t.%1, 'Sì', 'No')"_s.arg(colonna));
    };
    // Needed for both owners: the query sorts by Classe, and the list window opens a member by
    // Classe and CdMatr.
    const QList<ColonnaElenco> chi{perTutti(u"Classe"_s, u"t.cd_classe"_s), perTutti(u"CdMatr"_s, u"t.cd_matr"_s)};
    if (proprietario == u"G")
        return QList{perTutti(u"Carica"_s, u"t.ds_carica"_s)} + chi;
    return QList{siNo(u"Legale_Rappresentante"_s, u"Fl_legale_rapp"_s),
                 siNo(u"Altro_Professionista"_s, u"fl_altro_prof"_s),
                 siNo(u"Socio_Tecnico"_s, u"fl_socio_tecnico"_s),
                 siNo(u"Socio_Investitore"_s, u"Fl_socio_invest"_s),
                 siNo(u"Non_Socio"_s, u"Fl_non_socio"_s),
                 perTutti(u"DataIngresso"_s, u"t.dt_ingresso"_s),
                 perTutti(u"DataUscita"_s, u"t.dt_cessazione"_s)}
           + chi;
}

// The address of his record that each has chosen.
QList<ColonnaElenco> recapiti()
{
    using enum IndirizzoPostale::Parte;
    using enum IndirizzoPostale::Tipo;
    QList<ColonnaElenco> colonne{
        perTutti(u"CodiceFiscale"_s, u"cd_fiscale"_s),
        {u"PartitaIVA"_s, {u"cd_partita_iva"_s, u"cd_iva"_s, {}, u"cd_partita_iva"_s}},
        {u"Email"_s, {u"ds_internet"_s, u"ds_internet"_s, u"ds_internet"_s, u"ind_internet"_s}},
        perTutti(u"Pec"_s, u"ds_legalmail"_s),
        {u"CodTipoIndirizzo"_s},
        {u"Indirizzo"_s},
        {u"Provincia"_s},
        {u"Comune"_s},
        {u"CAP"_s},
        {u"Tel1"_s},
        {u"Tel2"_s},
        {u"Tel3"_s},
        {u"Fax"_s}};
    for (const QString &classe : classi) {
        const SqlPosta posta(classe, {.altro = SqlPosta::Regola::Mai});
        // Skips the four columns that already have their SQL. Each turn of the outer loop then
        // adds one entry to each of the other nine, the address type and eight parts, so that
        // entry i belongs to classi[i]. The parts must follow the order of the names above, with
        // Provincia before Comune, and a column put in front of them changes the 4.
        auto colonna = colonne.begin() + 4;
        colonna++->sql << posta.secondo({{Studio, u"'Studio'"_s},
                                         {Residenza, u"'Residenza'"_s},
                                         {Domicilio, u"'Domicilio'"_s},
                                         {Sede, u"'Sede Legale'"_s}});
        for (const auto parte : {Via, Provincia, Comune, Cap, Tel, Tel2, Tel3, Fax})
            colonna++->sql << posta[parte];
    }
    return colonne;
}

bool conCellulare(const Sessione &sessione)
{
    // Asked both by tutte and by esporta, so the Cellulare that the short export names is in the
    // query.
    return sessione.collegio.codiceCliente == u"QZA-01";
}

QList<ColonnaElenco> tutte(const Sessione &sessione, QStringView proprietario)
{
    QList<ColonnaElenco> colonne = persona(sessione) + ruolo(proprietario) + recapiti();
    // These two extra columns have SQL at index 0 only: classes S, P and E get NULL.
    if (sessione.edizione.e({u"DORVALIS", u"NEBROVA", u"CARVENTI", u"GALDRONE"}))
        colonne.append({u"TitoloProfessionale"_s, {u"settori"_s}});
    if (conCellulare(sessione))
        colonne.append({u"Cellulare"_s, {u"nr_tl_res2"_s}});
    return colonne;
}

Condizione seleziona(const Sessione &sessione, QStringView proprietario, int codice, const QString &cosa)
{
    // Parallel to classi: the word at index i is the Tipo of class classi[i].
    const QStringList tipi{sessione.edizione.professione, u"Esterno"_s, u"Praticante"_s, u"Ente"_s};
    const QString soci = proprietario == u"G" ? u"componenti"_s : u"componenti_associati"_s;
    const QList<ColonnaElenco> colonne = tutte(sessione, proprietario);
    QStringList selezioni;
    QVariantList valori;
    for (int i = 0; i < classi.size(); ++i) {
        QStringList campi;
        for (const auto &[nome, sql] : colonne)
            campi << (sql.value(i).isEmpty() ? u"NULL"_s : sql[i]) + u" AS "_s + nome;
        const TabellaPersona tabella = tabellaPersona(classi[i]);
        // A single arg call with all four values fills the places at once, so a percent sign
        // inside a column's SQL is not taken for a place.
        selezioni << u"SELECT %1 FROM %2 t JOIN %3 ON %3.%4 = t.cd_matr WHERE t.cd_classe = ? AND t.cd_gruppo = ?"_s
                         .arg(campi.join(u", "), soci, tabella.nome, tabella.chiave);
        // Same order as the placeholders in each SELECT. For code 7 the list runs: profession, C,
        // 7, Esterno, S, 7, Praticante, P, 7, Ente, E, 7.
        valori << tipi[i] << classi[i] << codice;
    }
    // The outer SELECT lets cosa pick columns by alias and sorts the four parts together. Classes
    // come out by letter, C, E, P, S, not in the order of classi. Bodies have no Cognome, so
    // Denominazione orders them.
    return {
        u"SELECT %1 FROM (%2) ORDER BY Classe, Cognome COLLATE nomi, Denominazione COLLATE nomi, Nome COLLATE nomi"_s
            .arg(cosa, selezioni.join(u" UNION ALL ")),
        valori};
}

} // namespace

QStringList Componenti::colonne(const Sessione &sessione, QStringView proprietario)
{
    QStringList nomi;
    for (const ColonnaElenco &colonna : tutte(sessione, proprietario))
        nomi << colonna.nome;
    return nomi;
}

Condizione Componenti::elenco(const Sessione &sessione, QStringView proprietario, int codice)
{
    return seleziona(sessione, proprietario, codice, u"*"_s);
}

void Componenti::esporta(const Sessione &sessione, QStringView proprietario, int codice, const QString &percorso)
{
    // The short list applies to groups only; otherwise the workbook gets the columns of the query,
    // in its order.
    const QString cosa =
        conCellulare(sessione) && proprietario == u"G"
            ? u"Cognome, Nome, Iscrizione, Carica, Email, Cellulare, Indirizzo, CAP, Comune, Provincia"_s
            : u"*"_s;
    AltriRegistri::esporta(
        sessione.db, seleziona(sessione, proprietario, codice, cosa), percorso, u"Componenti"_s,
        {{u"CdMatr"_s, Formato::Numero}, {u"DataIngresso"_s, Formato::Data}, {u"DataUscita"_s, Formato::Data}});
}
