/*
 * Reads the partners of a practice and words them in Italian for a letter. elenco runs one query
 * that joins members, external persons and bodies, then sends each row by its class to iscritto,
 * esterno or ente, which build the sentence from shared pieces. The pieces for birth and domicile
 * begin with their own blank, so they can be joined or left out freely. legaliRappresentanti uses
 * the same joins but returns bare names.
 */
#include "letters/single/practice_members.h"

#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/places/places.h"
#include "registers/common/status/company_status.h"

namespace {

// Members (C), external persons (S) and bodies (E) under the same names.
const QString soci =
    u"FROM componenti_associati c "
    "LEFT JOIN ragioniere r ON c.cd_classe = 'C' AND r.cd_matr = c.cd_matr "
    "LEFT JOIN simpatizzante s ON c.cd_classe = 'S' AND s.cd_matr = c.cd_matr "
    "LEFT JOIN enti e ON c.cd_classe = 'E' AND e.cd_ente = c.cd_matr "
    "LEFT JOIN altri_albi a ON a.albo = s.cd_albo LEFT JOIN tb_italia_prov p ON p.cd_sg_prov = s.prov_iscrizione "
    "WHERE c.cd_gruppo = ? AND %1 "_s;
// The joins leave ds_ente null for a person, so the name falls back to surname and first name;
// trim drops the blank left over when one of them is missing.
const QString nomeSocio = u"COALESCE(e.ds_ente, trim(COALESCE(r.ds_cognome, s.ds_cognome, '') || ' ' || "
                          "COALESCE(r.ds_nome, s.ds_nome, '')))"_s;

QString iniziali(const Record &socio, QStringView colonna)
{
    return Testi::inizialiMaiuscole(socio.testo(colonna));
}

QString giorno(const Record &socio, QStringView colonna)
{
    return testoData(socio.data(colonna));
}

QString persona(const Record &socio)
{
    const QString titolo = socio.testo(u"titolo");
    return (titolo.isEmpty() ? titolo : titolo + u' ')
           + QString(socio.testo(u"ds_cognome") + u' ' + socio.testo(u"ds_nome")).toUpper();
}

// The four values go in by a single arg call, so a percent sign in a value is not taken for a
// placeholder.
QString nascita(const Record &socio, const QString &o)
{
    return u" nat%1 a %2 il %3 CF %4,"_s.arg(o, socio.testo(u"ds_luogo_nascita").toUpper(),
                                             giorno(socio, u"dt_nascita"), socio.testo(u"cd_fiscale"));
}

QString domicilio(const Record &socio, const QString &o)
{
    return u" domiciliat%1 in %2, %3"_s.arg(o, iniziali(socio, u"comune"), iniziali(socio, u"indirizzo"));
}

// The short form keeps to the name and the registration; birth is added for the long one.
QString iscritto(const Sessione &sessione, const Record &socio, bool dettagliato, bool conDomicilio)
{
    const QString o = socio.testo(u"cd_sesso") == u"M" ? u"o"_s : u"a"_s;
    const QString testo = persona(socio) + (dettagliato ? nascita(socio, o) : QString())
                          + (conDomicilio ? domicilio(socio, o) : QString());
    // Someone who does not count as registered is named without number and date.
    if (!figuraIscritto(socio))
        return testo;
    return testo
           + u" risulta iscritt%1 all'%2 al n° %3 dal %4"_s.arg(
               o, Luoghi::registroDellEnte(sessione), NumeroIscrizione::testo(sessione, u"C", socio.intero(u"cd_matr")),
               giorno(socio, u"dt_iscrizione"));
}

// Takes no form: birth data are written for an external person even in the short list.
QString esterno(const Record &socio, bool conDomicilio)
{
    const QString sesso = socio.testo(u"cd_sesso");
    const QString o = sesso == u"M" ? u"o"_s : u"a"_s;
    QString testo = persona(socio) + nascita(socio, o) + (conDomicilio ? domicilio(socio, o) : QString());
    if (socio.vero(u"fl_professionista")) {
        testo += u" risulta iscritt"_s + (sesso == u"F" ? u"a "_s : u"o "_s)
                 + Edizione::alRegistro(iniziali(socio, u"ds_albo")) + u" di "_s + iniziali(socio, u"ds_provincia")
                 + u" al n° "_s + socio.testo(u"nr_iscrizione");
    }
    return testo;
}

// The feminine ending is fixed, as a body has no cd_sesso to go by.
QString ente(const Record &socio, bool conDomicilio)
{
    const QString fiscale = socio.testo(u"cd_fiscale");
    return socio.testo(u"ds_ente").toUpper() + u' ' + (fiscale.isEmpty() ? QString() : u" CF "_s + fiscale.toUpper())
           + (conDomicilio ? domicilio(socio, u"a"_s) : QString());
}

} // namespace

QString SociStudio::elenco(const Sessione &sessione, int gruppo, Forma forma, std::optional<bool> investitori)
{
    const Condizione ancora = ancoraSocio(sessione.dialogo.oggi(), u"c."_s);
    // The values follow the order of the placeholders in the joined text: practice, those of
    // ancora, investitori. An unset investitori has to arrive as NULL, so that the COALESCE
    // compares the column with itself and lets both groups through.
    const std::vector<Record> trovati = sessione.db.tutte(
        u"SELECT c.cd_classe, c.cd_matr, c.Fl_legale_rapp, %1 AS titolo, e.ds_ente, a.ds_albo, p.ds_provincia, "
        "COALESCE(r.ds_cognome, s.ds_cognome) AS ds_cognome, COALESCE(r.ds_nome, s.ds_nome) AS ds_nome, "
        "COALESCE(r.cd_sesso, s.cd_sesso) AS cd_sesso, COALESCE(r.dt_nascita, s.dt_nascita) AS dt_nascita, "
        "COALESCE(r.ds_luogo_nascita, s.ds_luogo_nascita) AS ds_luogo_nascita, "
        "COALESCE(r.cd_fiscale, s.cd_fiscale, e.cd_fiscale) AS cd_fiscale, "
        "COALESCE(r.ds_comune_res, s.ds_localita_Ab, e.ds_comune) AS comune, "
        "COALESCE(r.ds_ind_res, s.ds_indirizzo_Ab, e.ds_ind) AS indirizzo, "
        "CASE WHEN %2 THEN r.dt_iscrizione_elenco ELSE r.dt_iscrizione END AS dt_iscrizione, "
        "%3 AS cd_stato_attuale, %4 AS deceduto, s.fl_professionista, s.nr_iscrizione "_s.arg(
            sqlTitoloInternoOEsterno(u"r", u"s"), sqlInElenco(u"r."), sqlStatoIscritto(u"r."), sqlDeceduto(u"r."))
            + soci.arg(ancora.testo)
            + u"AND NOT c.Fl_non_socio AND c.Fl_socio_invest = COALESCE(?, c.Fl_socio_invest) "
              "ORDER BY c.Fl_legale_rapp DESC, "_s
            + nomeSocio,
        gruppo, ancora.valori, investitori);
    // Leaves before the heading is written, so a heading never stands without names.
    if (trovati.empty())
        return {};

    QString testo;
    if (investitori) {
        testo = *investitori ? u"\nE dai seguenti soci con finalità di investimento:"_s
                             : u"\nComposta dai seguenti soci professionisti:"_s;
    }
    const bool dettagliato = forma == Dettagliato;
    // A split list leaves the domicile out even in the long form.
    const bool conDomicilio = dettagliato && !investitori;
    int numero = 0;
    for (const Record &socio : trovati) {
        const QString classe = socio.testo(u"cd_classe");
        // Investors go without a number. For the others ++numero runs before each name, giving "1)
        // ", "2) " and so on, and the label of a legal representative follows the number.
        testo += u'\n' + (investitori.value_or(false) ? QString() : QString::number(++numero) + u") "_s)
                 + (socio.vero(u"Fl_legale_rapp") ? u"Legale rappresentante "_s : QString())
                 + (classe == u"C"   ? iscritto(sessione, socio, dettagliato, conDomicilio)
                    : classe == u"S" ? esterno(socio, conDomicilio)
                                     : ente(socio, conDomicilio))
                 + u'.';
    }
    return testo;
}

// Each name brings its blank in front, so the text starts with one, and it is empty when there is
// no representative. Unlike elenco, this does not test Fl_non_socio, so a representative who is no
// partner is named too.
QString SociStudio::legaliRappresentanti(const Sessione &sessione, int gruppo)
{
    const Condizione ancora = ancoraSocio(sessione.dialogo.oggi(), u"c."_s);
    QString nomi;
    for (const Riga &riga : sessione.db.righe(u"SELECT "_s + nomeSocio + u' ' + soci.arg(ancora.testo)
                                                  + u"AND c.Fl_legale_rapp ORDER BY 1"_s,
                                              gruppo, ancora.valori))
        nomi += u' ' + riga.testo(0);
    return nomi;
}
