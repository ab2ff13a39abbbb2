/*
 * Turns the key of a layout's field into the text printed on the card. CreaCampo() wraps session,
 * card and parameter in a Fonte and passes it to testoDi(), which looks for a rule in perTutti,
 * then in perGliIscritti, and at last for a column of the record. The rules share a few builders
 * for the registration wording, which differ by edition, by client and by whether the holder is a
 * trainee, a member or on the special list. A wrong key or parameter comes back as an error beside
 * the text, so it doesn't stop the card.
 */
#include "mail/cards/card_fields.h"

#include "core/setting_names.h"
#include "mail/cards/sector_titles.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/professional_title.h"

namespace Tesserini {

namespace {

// What the text of a field is made of.
struct Fonte
{
    // References, not copies: a Fonte is good only while the arguments of CreaCampo() live and
    // mustn't be stored.
    const Sessione &sessione;
    const Tesserino &tesserino;
    const QString &parametro;

    QString operator[](QStringView colonna) const { return tesserino.dati.testo(colonna); }
    QDate data(QStringView colonna) const { return tesserino.dati.data(colonna); }
    int cdMatr() const { return tesserino.cdMatr(); }
    bool cliente(QStringView codice) const { return sessione.collegio.codiceCliente == codice; }
    bool dorvalis() const { return sessione.edizione.e({u"DORVALIS"}); }
    bool perSezione() const
    {
        // Trainees follow a setting of their own in the edition, so they may be numbered by
        // section where members aren't, or the reverse.
        return tesserino.praticante() ? sessione.edizione.praticantiPerSezione : numeratiPerSezione(sessione.edizione);
    }
    bool speciale() const { return tesserino.dati.vero(u"fl_iscritto_elenco"); }
    QString iscritto() const { return (*this)[u"cd_sesso"] == u"F" ? u"Iscritta "_s : u"Iscritto "_s; }
    QString nato() const { return (*this)[u"cd_sesso"] == u"F" ? u"Nata a "_s : u"Nato a "_s; }
    QDate primaIscrizione() const
    {
        // lettura() selects the first date as NULL for trainees, who thus get dt_iscrizione.
        const QDate prima = data(u"dt_prima_iscrizione");
        return prima.isValid() ? prima : data(u"dt_iscrizione");
    }
};

QString conSigla(const QString &luogo, const QString &sigla)
{
    return sigla.trimmed().isEmpty() ? luogo.trimmed() : u"%1 (%2)"_s.arg(luogo.trimmed(), sigla.trimmed());
}

QString titoloCognomeNome(const Fonte &f)
{
    // For this client the section decides and the stored title is ignored: "A" gives "Ing.",
    // anything else "Ing. I.". Where there is no title, trimmed() removes the blank left in front.
    const QString titolo = !f.cliente(u"QZA-06") ? f[u"titolo"] : f[u"Set"] == u"A" ? u"Ing."_s : u"Ing. I."_s;
    return QString(titolo + u' ' + f[u"ds_cognome"] + u' ' + f[u"ds_nome"]).trimmed();
}

QString luogoDiNascita(const Fonte &f)
{
    const bool sanMarino = f.sessione.impostazioni(Impostazioni::SanMarino);
    // San Marino shows the state in brackets in place of the province; elsewhere lettura() has
    // already put the province into ds_nascita.
    return f.nato() + (sanMarino ? conSigla(f[u"ds_luogo_nascita"], f[u"cd_sta_nascita"]) : f[u"ds_nascita"]);
}

// The first case that fits wins, so an edition numbered by section never reaches the clients' own
// forms. With number 12 in section B the cases give "12 B", then "B 12" for QZA-01 and "B12" for
// QZA-03, or " 12" under the old rules. What remains is nr_collegio, which for a trainee is his
// cd_matr, set by Tesserino::leggi().
QString numeroDiIscrizione(const Fonte &f)
{
    if (f.perSezione())
        return f[u"nr_sezione"] + u' ' + f[u"Set"];
    if (f.cliente(u"QZA-01") && f[u"Set"] == u"A")
        return f[u"nr_sezione"] + u' ' + f[u"controllo_qza01"];
    if (f.cliente(u"QZA-01"))
        return f[u"Set"] + u' ' + f[u"nr_sezione"];
    if (f.cliente(u"QZA-03"))
        return (f.tesserino.dati.vero(u"fl_old_ordinamento") ? u" "_s : f[u"Set"]) + f[u"nr_sezione"];
    return f[u"nr_collegio"];
}

QString numeroEData(const Fonte &f)
{
    const Edizione &edizione = f.sessione.edizione;
    // The letter and the number are chosen apart: one edition puts the section letter before
    // nr_collegio, another takes nr_sezione for its members but not for its trainees.
    const bool nellaSezione = f.perSezione() || (!f.tesserino.praticante() && edizione.e({u"FALCORIN"}));
    const bool conLettera = nellaSezione || edizione.e({u"SOLVARIS"});
    return (conLettera ? f[u"Set"] : QString()) + f[nellaSezione ? u"nr_sezione" : u"nr_collegio"] + u" - "_s
           + testoData(f.primaIscrizione());
}

QString iscrittoAl(const Fonte &f, bool elenco, const QString &numero)
{
    return f.iscritto() + (elenco ? u"all'Elenco al nr. "_s : u"all'Ravi al nr. "_s) + numero;
}

QString iscrittoAlNumero(const Fonte &f, bool perSezione, bool conParola)
{
    // The special list decides the wording, but perSezione decides the number first. Number 12 of
    // section A reads "12 Sez. A" with the word and "12A" without; nr_elenco comes in only when
    // the section isn't used.
    return iscrittoAl(f, f.speciale(),
                      perSezione ? f[u"nr_sezione"] + (conParola ? u" Sez. "_s : QString()) + f[u"Set"]
                                 : f[f.speciale() ? u"nr_elenco" : u"nr_collegio"]);
}

// The card's own SetBis repeats the first section: the second is that of his record.
QString numeroRegistro(const Fonte &f)
{
    // The expression names the table ragioniere in full, so the query below must not give it an
    // alias.
    const QString numero = NumeroIscrizione::sulRegistro(NumeroIscrizione::espressione(f.sessione, u"C"),
                                                         u"ragioniere.fl_iscritto_elenco"_s);
    // Whether he is on the list depends here on elencoAnnesso(), which also weighs the section,
    // and not on the flag alone.
    return iscrittoAl(
        f, !elencoAnnesso(f.sessione, f.speciale(), f[u"Set"]).isEmpty(),
        f.sessione.db.valore(u"SELECT %1 FROM ragioniere WHERE cd_matr = ?"_s.arg(numero), f.cdMatr()).toString());
}

// The same where a date follows: of the members of the Ravi, one edition alone gives the section.
QString iscrittoDal(const Fonte &f, bool esteso)
{
    // Trainees and the special list follow the edition's numbering, while members of the register
    // show the section in one edition only. The word "Sez." is left out for the special list even
    // in the long form.
    const bool sempre = f.tesserino.praticante() || f.speciale();
    return iscrittoAlNumero(f, sempre ? f.perSezione() : f.dorvalis(), esteso && !f.speciale());
}

QString datiIscrizione(const Fonte &f, bool esteso)
{
    if (!f.dorvalis())
        return iscrittoDal(f, esteso) + u" dal "_s + testoData(f.primaIscrizione());
    return iscrittoDal(f, esteso) + (esteso ? u" con anzianità "_s : u" anzianità "_s)
           + testoData(f.data(u"dt_anzianita"));
}

QString annoIscrizione(const Fonte &f)
{
    // Must pick the same date as datiIscrizione(), or two fields on one card could disagree:
    // seniority in one edition, first registration in the others.
    const QDate giorno = f.dorvalis() ? f.data(u"dt_anzianita") : f.primaIscrizione();
    return iscrittoDal(f, false) + (f.dorvalis() ? u" anzianità "_s : u" dall'anno "_s) + giorno.toString(u"yyyy"_s);
}

QString meseEAnno(const Fonte &f)
{
    // The locale is fixed so that the month doesn't follow the computer's language. Italian month
    // names come in small letters, hence the capitals added after.
    return Testi::inizialiMaiuscole(QLocale(QLocale::Italian).toString(f.data(u"dt_tesserino"), u"MMMM yyyy"_s));
}

QString TitoloPraticante(const Fonte &f)
{
    static const QMap<QString, QString> titoli{{u"A"_s, u"Tirocinanti Commercialisti"_s},
                                               {u"B"_s, u"Tirocinanti Esperti Contabili"_s}};
    // A section other than these two gives an empty text, as do the other editions.
    return f.dorvalis() ? titoli.value(f[u"sezione"]) : QString();
}

// What his sectors call him, and until they are entered his section, if it has one title alone. Section A has the
// profession's name, as who is in none.
QString professione(const Fonte &f)
{
    const Edizione &edizione = f.sessione.edizione;
    if (f.tesserino.praticante())
        return u"Praticante"_s;
    if (const QString suo = TitoloSettore(f.sessione, f.cdMatr()); !suo.isEmpty())
        return suo;
    // The aggregate returns one row even when nothing matches. Several titles give an empty text,
    // a single one comes with its first letter made capital, and none, as for section A, gives
    // NULL.
    const QVariant dellaSezione = f.sessione.db.valore(
        u"SELECT IIF(COUNT(DISTINCT Titolo) > 1, '', upper(substr(Titolo, 1, 1)) || substr(Titolo, 2)) FROM tb_settori "
        "WHERE AppName = ? AND Sezione = ? AND Sezione <> 'A' AND Titolo <> ''"_s,
        edizione.codice, f[u"Set"]);
    // NULL and empty differ here: empty means that the section has several titles and the field
    // stays blank, while NULL goes on to the profession's name. Testing for isEmpty() would print
    // that name in both cases.
    if (!dellaSezione.isNull())
        return dellaSezione.toString();
    return f[u"cd_sesso"] == u"F" ? edizione.professioneF : edizione.professione;
}

using Regola = std::function<QString(const Fonte &)>;

// By key, in small letters.
const QHash<QString, Regola> perTutti{
    {u"dati_tesserino"_s,
     [](auto &f) { return u"Tesserino nr. %1 del %2"_s.arg(f[u"numero"], testoData(f.data(u"dt_tesserino"))); }},
    {u"mese_anno_tesserino"_s, meseEAnno},
    {u"cognome_titolo_nome"_s, [](auto &f) { return u"%1 %2 %3"_s.arg(f[u"ds_cognome"], f.parametro, f[u"ds_nome"]); }},
    {u"titolo_cognome_nome"_s, titoloCognomeNome},
    {u"titolo_nome_cognome"_s,
     [](auto &f) { return u"%1 %2 %3"_s.arg(f[u"titolo"], f[u"ds_nome"], f[u"ds_cognome"]).trimmed(); }},
    {u"nome_cognome"_s, [](auto &f) { return u"%1 %2"_s.arg(f[u"ds_nome"], f[u"ds_cognome"]); }},
    {u"cognome_nome"_s, [](auto &f) { return u"%1 %2"_s.arg(f[u"ds_cognome"], f[u"ds_nome"]); }},
    {u"luogo_nascita_ext"_s, luogoDiNascita},
    {u"dati_nascita"_s,
     [](auto &f) { return u"%1%2 il %3"_s.arg(f.nato(), f[u"ds_nascita"], testoData(f.data(u"dt_nascita"))); }},
    {u"luogo_residenza_provincia"_s, [](auto &f) { return conSigla(f[u"ds_comune_res"], f[u"cd_sg_prov_res"]); }},
    {u"nr_collegio"_s, numeroDiIscrizione},
    {u"dt_prima_iscrizione"_s,
     [](auto &f) {
         // With the event "RE" the date is that of the present registration, even when an earlier
         // first one is recorded.
         return testoData(f[u"cd_mot_evento_al"] == u"RE" ? f.data(u"dt_iscrizione") : f.primaIscrizione());
     }},
    {u"dati_iscrizione_uno"_s, numeroEData},
    {u"dati_iscrizione"_s, [](auto &f) { return datiIscrizione(f, false); }},
    {u"dati_iscrizione_ext"_s, [](auto &f) { return datiIscrizione(f, true); }},
    {u"dati_iscrizione_anno"_s, annoIscrizione},
    {u"dati_iscrizione_ter"_s, [](auto &f) { return iscrittoAlNumero(f, f.perSezione(), false); }},
    {u"dati_iscrizione_bis"_s, [](auto &f) { return iscrittoAlNumero(f, f.perSezione(), true); }},
    {u"data_anzianita_ext"_s,
     [](auto &f) { return f.dorvalis() ? u"con anzianità %1"_s.arg(testoData(f.data(u"dt_anzianita"))) : QString(); }},
    {u"iscritto"_s, &Fonte::iscritto},
    {u"professione"_s, professione},
    {u"ente"_s, [](auto &f) { return f.sessione.collegio.nome; }},
    {u"descrizione_albo_elenco"_s, [](auto &f) { return f.parametro.section(u'|', f.speciale(), f.speciale()); }},
    {u"cd_fiscale_barcode"_s, [](auto &f) { return u"*%1*"_s.arg(f[u"cd_fiscale"]); }},
    {u"titolo_settore"_s,
     [](auto &f) { return f.tesserino.praticante() ? TitoloPraticante(f) : TitoloSettore(f.sessione, f.cdMatr()); }},
};

// testoDi() leaves these blank for a trainee without calling the rule: numeroRegistro(), for one,
// would look up his cd_matr in ragioniere, the members' table.
const QHash<QString, Regola> perGliIscritti{
    {u"numero_registro"_s, numeroRegistro},
    {u"titolo_onorifico_settore"_s, [](auto &f) { return TitoliOnorifici(f.sessione, f.cdMatr()).value(0); }},
    {u"titolo_onorifico_settore_multiplo"_s,
     [](auto &f) { return TitoliOnorifici(f.sessione, f.cdMatr()).join(u" - "); }},
    {u"titolo_geometra_laureato"_s, [](auto &f) { return TitoloGeometra(f.sessione, f.cdMatr()); }},
    {u"settore"_s, [](auto &f) { return DescrizioneSettore(f.sessione, f.cdMatr()); }},
    {u"settore_1_ing"_s, [](auto &f) { return SettoreIngegneri(f.sessione, f.cdMatr(), 1); }},
    {u"settore_2_ing"_s, [](auto &f) { return SettoreIngegneri(f.sessione, f.cdMatr(), 2); }},
    {u"settore_3_ing"_s, [](auto &f) { return SettoreIngegneri(f.sessione, f.cdMatr(), 3); }},
    {u"settori_codice"_s, [](auto &f) { return SettoriCodice(f.sessione, f.cdMatr(), f[u"Set"]); }},
};

TestoCampo testoDi(const Fonte &f, const QString &chiave)
{
    // The rule uses the flag of the special list as an index: "Ravi|Elenco Speciale" gives "Ravi"
    // at 0 and "Elenco Speciale" at 1. A text without exactly one bar would quietly yield a blank
    // or a wrong part, so it is caught before the rule runs.
    if (chiave == u"descrizione_albo_elenco" && f.parametro.count(u'|') != 1)
        return {u"#ERRATO#"_s, u"Campo 'descrizione_albo_elenco' errato: inserire 'descr_albo|descr_elenco'"_s};
    // A key without a rule yields an empty function, which tests as false. Rules come before
    // columns, so nr_collegio and dt_prima_iscrizione give the composed text and not the bare
    // column.
    if (const Regola regola = perTutti.value(chiave))
        return {regola(f)};
    if (const Regola regola = perGliIscritti.value(chiave))
        return {f.tesserino.praticante() ? QString() : regola(f)};
    if (!f.tesserino.dati.contiene(chiave))
        return {{}, u"Errore: il campo '%1' non è tra i dati del tesserino."_s.arg(chiave)};
    // The column's name decides the format: a date whose name doesn't begin with "dt_" would come
    // out as plain text.
    return {chiave.startsWith(u"dt_") ? testoData(f.data(chiave)) : f[chiave]};
}

} // namespace

bool haParametro(const QString &chiave)
{
    // These are the two rules that read f.parametro; a new one that does so must be added here
    // too.
    return chiave == u"cognome_titolo_nome" || chiave == u"descrizione_albo_elenco";
}

TestoCampo CreaCampo(const Sessione &sessione, const Tesserino &tesserino, const QString &chiave,
                     const QString &parametro)
{
    TestoCampo campo = testoDi({sessione, tesserino, parametro}, chiave.toLower());
    // The setting is looked up under the key as the caller wrote it, while testoDi() gets it in
    // small letters.
    if (sessione.impostazioni.InizialiMaiuscole(chiave + u"Tesserini"_s))
        campo.testo = Testi::capitalizzaTesto(campo.testo);
    return campo;
}

} // namespace Tesserini
