/*
 * Our row of a person or company is held against the national record, and each difference becomes
 * a flag in the notice, some with a line in its note. ConfrontaAnagrafica is the way in: it judges
 * the state, clears the flags that are decided anew, then runs the comparison for a company or a
 * member, the one for correspondence and the one for e-mail. Nothing is written to the database
 * here; one query fetches the additional address.
 */
#include "national/link/comparison.h"

#include "platform/values/texts.h"

using namespace AlboUnico;

namespace {

// It ends with a line break, which lets altro append the next line without a separator, and holds
// the word that confrontaIscritto looks for in the note.
const QString revisore = u"Aggiornata l'abilitazione revisore legale\r\n"_s;

QString NormalizzaTesto(const QString &testo)
{
    // Upper-casing has to come first, since the pattern would drop lower-case letters. "Via Roma,
    // 12/a" and "VIA ROMA 12 A" both become VIAROMA12A.
    static const QRegularExpression altro(u"[^A-Z0-9]"_s);
    return testo.toUpper().remove(altro);
}

bool testiDiversi(const QStringList &nostri, const QStringList &loro)
{
    // Compares place by place, and lists of unequal length always differ. Both sides must
    // therefore name the same fields in the same order.
    return !std::ranges::equal(nostri, loro, {}, NormalizzaTesto, NormalizzaTesto);
}

// Each side has three places, and an empty one counts as a value: ours must all be among theirs.
bool TelefoniDiversi(QStringList nostri, QStringList loro)
{
    // Short lists are filled up with empty texts. The order doesn't matter: ours {A, B} agrees
    // with theirs {B, A}. But ours {A} against theirs {A, B, C} differs, as our empty places find
    // no empty one there.
    nostri.resize(3);
    loro.resize(3);
    std::ranges::transform(loro, loro.begin(), Testi::soloCifre);
    return std::ranges::any_of(nostri, [&](const QString &numero) { return !loro.contains(Testi::soloCifre(numero)); });
}

QStringList testi(const Record &riga, std::initializer_list<QStringView> colonne)
{
    QStringList letti;
    for (const QStringView colonna : colonne)
        letti << riga.testo(colonna);
    return letti;
}

// The street's column also holds the hamlet, after a tab.
QStringList viaEFrazione(const Record &riga, QStringView colonna)
{
    // Always gives two entries, the second empty when there is no tab, so that the fields after it
    // keep their places in testiDiversi.
    const QString testo = riga.testo(colonna).trimmed();
    return {testo.section(u'\t', 0, 0), testo.section(u'\t', 1)};
}

bool numeriDiversi(const QStringList &telefoni, const QStringList &fax, const Indirizzo &loro)
{
    // Their mobile number is one of the three telephone places, so it may match a number in any of
    // our telephone columns.
    return TelefoniDiversi(telefoni, {loro.Tel1, loro.Tel2, loro.Cell}) || TelefoniDiversi(fax, {loro.Fax});
}

void altro(Notifica &notifica, const QString &riga)
{
    // The flag is set even with an empty line, which is how a caller reports a difference that the
    // note already tells.
    notifica.parti |= FlAltro;
    if (!riga.isEmpty() && !notifica.Note.isEmpty() && !notifica.Note.endsWith(u'\n'))
        notifica.Note += u"\r\n"_s;
    notifica.Note += riga;
}

bool revisoreDiverso(const Record &nostra, QStringView abilitato, QStringView numero, const Record &loro)
{
    // The number counts only where we have one: a null on our side is no difference, while the
    // flags must always agree.
    return nostra.vero(abilitato) != loro.vero(u"flRevisoreContabile")
           || (!nostra.nullo(numero) && nostra.intero(numero) != loro.intero(u"NrRevisoreContabile"));
}

void confrontaSocieta(const Record &nostra, const Scheda &loro, Notifica &notifica)
{
    const Indirizzo &sede = loro.studio;
    if (testiDiversi(testi(nostra, {u"ds_indirizzo", u"ds_localita", u"cd_provincia", u"cd_cap"}),
                     {sede.Via, sede.Comune, sede.Provincia, sede.Cap})
        || numeriDiversi(testi(nostra, {u"nr_telefono", u"nr_telefono2", u"nr_telefono3"}),
                         testi(nostra, {u"nr_fax", u"nr_fax2", u"nr_fax3"}), sede))
        notifica.parti |= FlSedeLegale;
    if (revisoreDiverso(nostra, u"fl_revisore_legale", u"nr_revisore_legale", loro.anagrafica))
        altro(notifica, revisore);
}

void confrontaIscritto(const Record &nostra, const Scheda &loro, Notifica &notifica)
{
    const Indirizzo &casa = loro.residenza;
    if (testiDiversi(viaEFrazione(nostra, u"ds_ind_res")
                         + testi(nostra, {u"ds_comune_res", u"cd_sg_prov_res", u"cd_cap_res"}),
                     {casa.Via, casa.Frazione, casa.Comune, casa.Provincia, casa.Cap})
        || numeriDiversi(testi(nostra, {u"nr_tl_res", u"nr_tl_res2"}), testi(nostra, {u"nr_fax_res"}), casa))
        notifica.parti |= FlResidenza;
    const Indirizzo &studio = loro.studio;
    // Six fields on each side, since the office also has a "care of" name; the residence above has
    // five.
    if (testiDiversi(
            viaEFrazione(nostra, u"ds_ind_studio")
                + testi(nostra, {u"ds_comune_studio", u"cd_sg_prov_studio", u"cd_cap_studio", u"ds_presso_studio"}),
            {studio.Via, studio.Frazione, studio.Comune, studio.Provincia, studio.Cap, studio.Presso})
        || numeriDiversi(testi(nostra, {u"nr_tl_studio", u"nr_tl_studio2", u"nr_tl_studio3"}),
                         testi(nostra, {u"nr_fax_studio"}), studio))
        notifica.parti |= FlStudio;
    // If the note already speaks of it, only the flag is set, so the line isn't added a second
    // time.
    if (revisoreDiverso(nostra, u"fl_revisore_conta", u"nr_iscr_rev", loro.anagrafica))
        altro(notifica, notifica.Note.contains(u"revisore") ? QString() : revisore);
    if (std::ranges::any_of(std::array{1, 2, 3}, [&](int n) {
            return nostra.intero(u"cd_ordine%1"_s.arg(n)) != loro.anagrafica.intero(u"IDAltroAlbo%1"_s.arg(n));
        }))
        altro(notifica, u"Aggiornata appartenenza ad altro ordine\r\n"_s);
}

void confrontaCorrispondenza(Database &db, const Record &nostra, const Scheda &loro, Notifica &notifica)
{
    // The classes are A for companies and C for members. Of several addresses marked for
    // correspondence, the one with the lowest progressive number counts.
    const auto recapito = db.primaRiga(u"SELECT * FROM altri_recapiti WHERE cd_classe = ? AND cd_matr = ? "
                                       "AND flg_invio_corr ORDER BY progressivo_recapito"_s,
                                       notifica.FlSTP ? u"A"_s : u"C"_s, notifica.CdMatr);
    const Indirizzo &suo = loro.corrispondenza;
    if (recapito
        && (testiDiversi(testi(*recapito, {u"ds_indirizzo", u"ds_localita", u"cd_provincia", u"cd_cap", u"ds_presso"}),
                         {suo.Via, suo.Comune, suo.Provincia, suo.Cap, suo.Presso})
            || numeriDiversi(testi(*recapito, {u"nr_telefono"}), testi(*recapito, {u"nr_fax"}), suo)))
        notifica.parti |= FlAltroRecapito;
    // An additional address gives 1, otherwise a company gives L. For a member, fl_recapito 1
    // gives S and 2 gives R; any other number falls to an empty text, which agrees with a blank
    // type on their side.
    const QString atteso = recapito         ? u"1"_s
                           : notifica.FlSTP ? u"L"_s
                                            : QStringList{{}, u"S"_s, u"R"_s}.value(nostra.intero(u"fl_recapito"));
    if (atteso != loro.anagrafica.testo(u"CodTipoIndirizzoPredefinito").trimmed())
        notifica.parti |= FlCorrispondenza;
}

} // namespace

void AlboUnico::ConfrontaAnagrafica(Database &db, const Record &nostra, const Scheda &loro, Notifica &notifica)
{
    const QString stato = nostra.testo(u"cd_stato_attuale");
    const QString nazionale = loro.anagrafica.testo(u"CodStato").trimmed();
    if (!stato.isEmpty() && ((nazionale == u"I" && stato != u"IS") || (nazionale == u"S" && stato != u"SO")))
        notifica.parti |= FlStato;
    // Drops the address and e-mail flags that came with the notice, so that one whose difference
    // has since vanished doesn't stay. It must run before the comparisons below set them again.
    notifica.parti &= FlCompleta | FlAltro | FlStato;
    // Returning after the clearing leaves a notice in this state with no address or e-mail flags
    // at all.
    if (stato == u"CA")
        return;
    notifica.FlSTP ? confrontaSocieta(nostra, loro, notifica) : confrontaIscritto(nostra, loro, notifica);
    confrontaCorrispondenza(db, nostra, loro, notifica);
    if (nostra.testo(u"ds_internet").trimmed() != loro.anagrafica.testo(u"email")
        || nostra.testo(u"ds_legalmail").trimmed() != loro.anagrafica.testo(u"legalmail"))
        notifica.parti |= FlEmailPec;
}
