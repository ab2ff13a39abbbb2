/*
 * Turns the rows of qImportiMav into orders that carry the debtor's name, address and registration
 * as the bank file needs them. ordiniMav runs one query for a class, built by sqlOrdini, which
 * joins the summed amounts with the table of that class and picks the address columns. Each row is
 * then shaped in memory: blanks trimmed, accents replaced, long texts cut. qImportiMav must have
 * been defined on the same database beforehand.
 */
#include "fees/files/orders/mav_debtors.h"

#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace Quote {

namespace {

// Tax bills have a choice of their own. A trainee's first address is his domicile.
SqlPosta recapitoDi(const QString &classe, bool cartella)
{
    using enum IndirizzoPostale::Tipo;
    // Without the tax bill address, and for class A in either case, the ordinary address rule of
    // the class holds.
    if (!cartella || classe == u"A")
        return SqlPosta(classe);
    const bool iscritto = classe == u"C";
    // Class C uses its stored choice as it is and falls back on the office. The others fall back
    // on the domicile, and their stored '1' is read as '3' while a '2' stays '2'.
    return SqlPosta(classe, {.altro = SqlPosta::Regola::Mai,
                             .senzaScelta = iscritto ? Studio : Domicilio,
                             .scelta = iscritto ? u"fl_Cartella"_s : u"replace(fl_cartella_pr, '1', '3')"_s});
}

QString iscrizioneInElenco(const Edizione &edizione, const Riga &iscritto)
{
    // These editions number the list within each section, so the section goes before the number;
    // the others have one number for the whole list.
    const bool perSezione =
        edizione.e({u"FALCORIN", u"DORVALIS", u"ZORVANTE", u"QUINTAVE", u"CARVENTI", u"GALDRONE", u"NEBROVA"});
    return u"Elenco speciale N. "_s
           + (perSezione ? iscritto.testo(u"Set") + u' ' + iscritto.testo(u"nr_sezione")
                         : iscritto.testo(u"nr_elenco"));
}

QString iscrizioneInAlbo(const Sessione &sessione, const Riga &iscritto)
{
    if (!sessione.edizione.conSezioni())
        return u"Iscritto all'albo N."_s + iscritto.testo(u"nr_collegio");
    const QString inizio = u"Iscritto all'albo N. "_s;
    const QString sezione = iscritto.testo(u"Set");
    const QString numero = iscritto.testo(u"nr_sezione");
    const QString &cliente = sessione.collegio.codiceCliente;
    // The number is filled to five digits and followed by its control character: 42 becomes
    // "00042". The section is not written, and any other section of this client falls through to
    // the last return.
    if (cliente == u"QZA-01" && sezione == u"A")
        return inizio + numero.rightJustified(5, u'0') + u' ' + iscritto.testo(u"controllo_qza01");
    if (cliente == u"QZA-03" && iscritto.vero(u"fl_old_ordinamento"))
        return inizio + numero;
    // Section B with number 42 gives "B42" for the two clients named here and "B 42" for the rest.
    return inizio + sezione + (cliente == u"QZA-01" || cliente == u"QZA-03" ? QString() : u" "_s) + numero;
}

// Each branch reads columns that sqlOrdini selects for that class alone, so a column added here
// must be added to numeri there. Whatever is neither A nor C is described as a trainee.
QString iscrizioneDi(const Sessione &sessione, const QString &classe, const Riga &riga)
{
    if (classe == u"A")
        return u"Societa' tra professionisti N."_s + riga.testo(u"nr_sezione");
    if (classe == u"C")
        return riga.vero(u"fl_iscritto_elenco") ? iscrizioneInElenco(sessione.edizione, riga)
                                                : iscrizioneInAlbo(sessione, riga);
    const bool perSezione = sessione.edizione.praticantiPerSezione;
    return u"Registro praticanti n."_s
           + (perSezione ? riga.testo(u"sezione") + u' ' + riga.testo(u"nr_sezione") : riga.testo(u"cd_matr"));
}

QString sqlOrdini(const Edizione &edizione, const QString &classe, bool cartella)
{
    using enum IndirizzoPostale::Parte;
    const TabellaPersona tabella = tabellaPersona(classe);
    // Class A has a single name column; the empty nome keeps the aliases the same for each class,
    // so that ORDER BY and ordiniMav need no special case.
    const QString nomi =
        classe == u"A" ? u"ds_descrizione AS cognome, '' AS nome"_s : u"ds_cognome AS cognome, ds_nome AS nome"_s;
    const QString numeri = classe == u"C" ? u"%1 AS fl_iscritto_elenco, nr_collegio, nr_elenco, \"Set\", nr_sezione, "
                                            "controllo_qza01, fl_old_ordinamento"_s.arg(sqlInElenco())
                           : classe == u"P" ? u"sezione, nr_sezione"_s
                                            : u"nr_sezione"_s;
    const SqlPosta posta = recapitoDi(classe, cartella);
    // On tax bills only these editions keep the "c/o" of a member. Elsewhere the column is NULL,
    // and the name goes out alone.
    const bool conPresso =
        classe == u"C"
        && (!cartella
            || edizione.e({u"FALCORIN", u"SOLVARIS", u"DORVALIS", u"MERIDANT", u"CARVENTI", u"GALDRONE", u"NEBROVA"}));
    const QString indirizzo = u"%1 AS via, %2 AS cap, %3 AS comune, %4 AS provincia, %5 AS presso"_s.arg(
        posta[Via], posta[Cap], posta[Comune], posta[Provincia], conPresso ? posta[Presso] : u"NULL"_s);
    // In SQLite a CROSS JOIN keeps the tables in the order written, so the few orders are walked
    // and each debtor is looked up by key. The highest due key comes last in the sort, which gives
    // two instalments of one debtor with the same date a fixed order.
    return u"SELECT q.*, %1, %2, %3, cd_fiscale, ds_internet, ds_legalmail FROM qImportiMav q "
           "CROSS JOIN %4 ON %4.%5 = q.cd_matr WHERE q.cd_tip_collegio = ? "
           "ORDER BY DataScadenza, cognome, nome, q.cd_matr, UltimoProgressivo"_s.arg(nomi, numeri, indirizzo,
                                                                                      tabella.nome, tabella.chiave);
}

// One that is too long loses the end of its name and keeps the province.
QString comuneConProvincia(const Riga &riga)
{
    const QString comune =
        SostituisciAccentate((riga.testo(u"comune").trimmed() + u' ' + riga.testo(u"provincia")).trimmed());
    // 25 is the width of this field in record 40. A text of 30 characters keeps its first 22 and
    // its last 3, which are the blank and a province of two letters. The accents are replaced
    // before the cut, because each one adds a character.
    return comune.size() > 25 ? comune.left(22) + comune.right(3) : comune;
}

} // namespace

std::vector<OrdineMav> ordiniMav(const Sessione &sessione, const QString &classe, int tipoIndirizzo)
{
    std::vector<OrdineMav> ordini;
    for (const Riga &riga : sessione.db.righe(sqlOrdini(sessione.edizione, classe, tipoIndirizzo == 1), classe)) {
        // The outer trim removes the blank left over when nome is empty, as it is for class A.
        const QString nominativo = (riga.testo(u"cognome").trimmed() + u' ' + riga.testo(u"nome").trimmed()).trimmed();
        const QString presso = riga.testo(u"presso").trimmed();
        // nominativo keeps its accents for messages to the user, while nome is the version for the
        // file, with "c/o" where there is one. iscrizione is cut to 40, the width of one half of
        // an ordinary record 50.
        ordini.push_back(
            {.classe = classe,
             .cdMatr = riga.intero(u"cd_matr"),
             .rata = riga.testo(u"rata"),
             .importo = riga.euro(u"TotaleMav"),
             .scadenza = riga.data(u"DataScadenza"),
             .creazione = riga.data(u"DataCreazione"),
             .disposizione = riga.lungo(u"UltimoProgressivo"),
             .nominativo = nominativo,
             .nome = SostituisciAccentate(presso.isEmpty() ? nominativo : nominativo + u" c/o "_s + presso),
             .codiceFiscale = riga.testo(u"cd_fiscale"),
             .via = SostituisciAccentate(riga.testo(u"via").trimmed()),
             .cap = riga.testo(u"cap"),
             .comune = comuneConProvincia(riga),
             .iscrizione = iscrizioneDi(sessione, classe, riga).left(40),
             .email = riga.testo(u"ds_internet").trimmed(),
             .pec = riga.testo(u"ds_legalmail").trimmed()});
    }
    return ordini;
}

QString SostituisciAccentate(const QString &testo)
{
    // The two strings are read in parallel by index, so they must keep the same length and order.
    constexpr QStringView accentate = u"àèéìòùÀÈÉÌÒÙ";
    constexpr QStringView semplici = u"aeeiouAEEIOU";
    // A letter followed by a combining accent is first joined into one character; otherwise it
    // would not be found in the table.
    QString sostituito = testo.normalized(QString::NormalizationForm_C);
    for (qsizetype i = 0; i < sostituito.size(); ++i) {
        const QChar lettera = sostituito.at(i);
        // Plain ASCII skips the search. The replacement is two characters long, so the next turn
        // meets the apostrophe and passes over it. Letters outside the table, such as "ü", stay as
        // they are.
        if (const qsizetype quale = lettera.unicode() < 0x80 ? -1 : accentate.indexOf(lettera); quale >= 0)
            sostituito.replace(i, 1, semplici[quale] + u"'"_s);
    }
    return sostituito;
}

} // namespace Quote
