/*
 * Describes the sheet of personal data as a list of columns, each with an SQL expression and some
 * with a step that reshapes the text once it is read. Members and trainees get the same headings
 * in the same order although their tables name the fields differently. Addresses kept in one text
 * are divided here: each resulting column reads the whole text again and keeps its own piece.
 */
#include "exchange/exports/national_sheets.h"
#include "exchange/unload/person_columns.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/places/places.h"

using namespace Scarico;

namespace RaviUnico {
namespace {

// An SQL expression whose quotes belong to it, for columns that are to hold an empty text.
constexpr QStringView vuoto = u"''";

constexpr QChar interoDaQui = u'\x1'; // begins an address that has its locality elsewhere

// The locality follows the first hyphen ("Via Roma 12-14 - Frazione Alta") that joins neither two house numbers, or the
// parts of one ("12-B", "12-bis", but not "12-S. Pietro"), nor two parts of a name ("Via Saint-Exupery 4").
std::pair<QString, QString> separaLocalita(const QString &indirizzo)
{
    // The first alternative takes a hyphen followed by neither digit nor letter, as in "Roma -
    // Borgo". The second takes one with no letter before it, unless a digit or a lone letter or
    // suffix follows: "12-Borgo" is split, "12-14" and "12-B" are not. Ignoring case makes
    // "12-BIS" count as a suffix too.
    static const QRegularExpression trattino(
        uR"(-(?![\d\p{L}])|(?<!\p{L})-(?!\d|(\p{L}|bis|ter|quater)(?![\p{L}.'’])))"_s,
        QRegularExpression::CaseInsensitiveOption);
    // A marked address is returned whole, hyphens included, and only the mark is removed.
    if (indirizzo.startsWith(interoDaQui))
        return {indirizzo.mid(1), {}};
    // The hyphen itself goes to neither side: "Via Roma 12-14 - Frazione Alta" gives "Via Roma
    // 12-14" and "Frazione Alta". Without a match the locality is empty.
    const qsizetype dove = indirizzo.indexOf(trattino);
    return dove < 0 ? std::pair(indirizzo.trimmed(), QString())
                    : std::pair(indirizzo.left(dove).trimmed(), indirizzo.mid(dove + 1).trimmed());
}

// Counterpart of localita: both must be given the same SQL expression, or street and locality
// would come from different addresses.
Dato senzaLocalita(QStringView nome, const QString &indirizzo)
{
    return testo(nome, oVuoto(indirizzo)).poi([](int, const QVariant &letto) -> QVariant {
        return separaLocalita(letto.toString()).first;
    });
}

Dato localita(QStringView nome, const QString &indirizzo)
{
    return testo(nome, oVuoto(indirizzo)).poi([](int, const QVariant &letto) -> QVariant {
        return separaLocalita(letto.toString()).second;
    });
}

// "Via", "Roma", "12-14"
std::array<QString, 3> separaResidenza(const QString &indirizzo)
{
    // Without a space the position is -1: mid(0) then passes on the whole text and the first part
    // stays empty. The max is needed because left(-1) would return the whole text, which would
    // then appear twice.
    const qsizetype spazio = indirizzo.indexOf(u' ');
    const auto [strada, civico] = Luoghi::separaIndirizzoCivico(indirizzo.mid(spazio + 1));
    return {indirizzo.left(std::max<qsizetype>(spazio, 0)), strada, civico};
}

// parte is an index from 0 to 2 into the result of separaResidenza. The locality is cut off first,
// so that the house number stands at the end when street and number are parted.
Dato dellaResidenza(QStringView nome, int parte)
{
    return testo(nome, oVuoto(u"ds_ind_res")).poi([parte](int, const QVariant &letto) -> QVariant {
        return separaResidenza(separaLocalita(letto.toString()).first)[parte];
    });
}

Dati identita(const Sessione &sessione, bool praticante)
{
    // The age is a difference of years and ignores the birthday: someone born in December 1990
    // counts as 34 throughout 2024. NULLIF turns a cd_titolo of 0 into NULL, so no title is looked
    // up under 0.
    return Dati{testo(u"CodiceFiscale", u"cd_fiscale")} + nominativo()
           + Dati{
               data(u"DataNascita", u"dt_nascita"),
               testo(u"LuogoNascita", u"ds_luogo_nascita").poi([](int, const QVariant &letto) -> QVariant {
                   // Done here because SQLite's own upper changes only ASCII letters by default,
                   // while toUpper also handles accented ones.
                   return letto.toString().toUpper();
               }),
               testo(u"ProvNascita", praticante ? u"cd_prov_nascita" : u"cd_sg_prov_nascita"),
               sesso(),
               {u"Eta"_s, Tipo::Intero, u"? - strftime('%Y', dt_nascita)"_s, {sessione.dialogo.oggi().year()}},
               testo(u"TitoloOnorifico",
                     praticante ? vuoto.toString()
                                : descrizione(u"NULLIF(p.cd_titolo, 0)", u"titolo", u"cd_titolo", u"titolo")),
               data(u"DataIscrizioneRegistroPraticanti", praticante ? u"dt_iscrizione" : u"dt_prima_iscrizione"),
               intero(u"NumeroIscrizione", praticante ? u"p.cd_matr" : u"nr_collegio"),
               testo(u"SuffissoIscrizione", vuoto),
           };
}

// Of several current states the last one read counts: that of the member's own register.
Dati statoIscritto()
{
    // The comparison yields 0 or 1, so among rows with equal fl_iscritto_elenco the one with the
    // member's own nr_albo is read last. The LEFT JOIN keeps members who have no row in
    // stato_attuale.
    const Origine stati{u"ragioniere p LEFT JOIN stato_attuale s ON s.cd_matr = p.cd_matr"_s, u"p.cd_matr"_s,
                        u"s.fl_iscritto_elenco DESC, s.nr_albo = p.nr_albo"_s};
    return {testo(u"StatoIscrizione",
                  u"CASE cd_stato_attuale WHEN 'IS' THEN 'ISCRITTO' WHEN 'SO' THEN 'SOSPESO' "
                  "WHEN 'CA' THEN iif(s.cd_mot_evento_al = 'DE', 'DECEDUTO', 'CANCELLATO') ELSE '' END")
                .da(stati),
            data(u"DataDecorrenzaStato", u"s.dt_evento_al").da(stati)};
}

Dati statoPraticante()
{
    // A true fl_esito_esame outranks cd_stato_corr. Both columns test it, so that ABILITATO goes
    // with the date of the exam and every other state with the date from stato_attuale_prat.
    return {
        testo(u"StatoIscrizione",
              u"iif(fl_esito_esame, 'ABILITATO', CASE cd_stato_corr WHEN 'IS' THEN 'ISCRITTO' "
              "WHEN 'FP' THEN 'PRONTO PER L''ESAME' WHEN 'IN' THEN 'SOSPESO' WHEN 'CA' THEN 'ARCHIVIATO' ELSE '' END)"),
        data(u"DataDecorrenzaStato", u"iif(fl_esito_esame, dt_esame, %1)"_s.arg(
                                         descrizione(u"p.cd_matr", u"stato_attuale_prat", u"cd_matr", u"dt_evento")))};
}

Dati residenza(bool praticante)
{
    return {
        dellaResidenza(u"ViaPiazza", 0),
        dellaResidenza(u"IndirizzoResidenza", 1),
        dellaResidenza(u"NumeroCivico", 2),
        testo(u"CapResidenza", u"cd_cap_res"),
        localita(u"LocalitaResidenza", u"ds_ind_res"_s),
        testo(u"ComuneResidenza", praticante ? u"ds_com_res" : u"ds_comune_res"),
        testo(u"ProvinciaResidenza", praticante ? u"cd_prov_res" : u"cd_sg_prov_res"),
        testo(u"TelefonoResidenza", praticante ? u"ds_tel_res" : u"nr_tl_res"),
        testo(u"FaxResidenza", praticante ? u"NULL" : u"nr_fax_res"),
        testo(u"CellulareResidenza", praticante ? u"ds_tel_res2" : u"nr_tl_res2"),
        testo(u"EmailResidenza", vuoto),
    };
}

Dati studio()
{
    return {
        testo(u"DenominazioneStudio", vuoto),        senzaLocalita(u"IndirizzoStudio", u"ds_ind_studio"_s),
        testo(u"CapStudio", u"cd_cap_studio"),       localita(u"LocalitaStudio", u"ds_ind_studio"_s),
        testo(u"ComuneStudio", u"ds_comune_studio"), testo(u"ProvinciaStudio", u"cd_sg_prov_studio"),
        testo(u"TelefonoStudio", u"nr_tl_studio"),   testo(u"FaxStudio", u"nr_fax_studio"),
        testo(u"CellulareStudio", u"nr_tl_studio2"), testo(u"EmailStudio", vuoto),
        testo(u"SitoWebStudio", u"ds_sitoweb"),
    };
}

Dati posta()
{
    using enum IndirizzoPostale::Tipo;
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"C"_s, {SqlPosta::Regola::SenzaScelta, Nessuno}, u"p"_s);
    // The Altro address gets char(1) in front, which makes separaLocalita leave it whole with an
    // empty locality. Studio and Residenza addresses carry no mark and are split at their hyphen.
    // The mark is gone again before the value reaches the sheet.
    const QString via = posta.secondo({{Altro, u"char(%1) || "_s.arg(interoDaQui.unicode()) + posta.di(Altro, Via)},
                                       {Studio, posta.di(Studio, Via)},
                                       {Residenza, posta.di(Residenza, Via)}});
    return {
        senzaLocalita(u"IndirizzoPostale", via),
        testo(u"CapPostale", posta[Cap]),
        localita(u"LocalitaPostale", via),
        testo(u"ComunePostale", posta[Comune]),
        testo(u"ProvinciaPostale", posta[Provincia]),
        testo(u"TelefonoPostale", posta[Tel]),
        testo(u"FaxPostale", posta[Fax]),
        testo(u"CellularePostale", posta[Tel2]),
    };
}

} // namespace

Piano anagrafiche(const Sessione &sessione, const Richiesta &richiesta)
{
    const bool praticante = richiesta.praticanti;
    Dati dati = identita(sessione, praticante) + (praticante ? statoPraticante() : statoIscritto());
    dati << testo(u"Esercita", vuoto) << testo(u"Specializzazione", vuoto) << testo(u"Abilitazione", vuoto)
         << residenza(praticante);
    // For trainees only the headings of these columns are kept, without the members' expressions.
    // Leaving the columns out would shift all that follow.
    for (const Dato &dato : studio() + posta())
        dati << (praticante ? testo(dato.nome) : dato);
    dati << testo(u"EmailPostale", vuoto) << testo(u"EmailPrincipale", u"ds_internet")
         << testo(u"EmailPEC", u"ds_legalmail")
         << Dato{u"Ente"_s, Tipo::Testo, u"?"_s, {sessione.collegio.citta.toUpper()}}
         << testo(u"Ravi", praticante ? u"'Praticante'" : u"'Ravi'");
    // The alias p is needed by expressions such as p.cd_matr and p.cd_titolo. The list of keys
    // stays empty until ExportazioneAlboUnico sets it.
    return {u"Anagrafiche"_s, {}, {praticante ? u"praticante p"_s : u"ragioniere p"_s, u"p.cd_matr"_s}, dati};
}

} // namespace RaviUnico
