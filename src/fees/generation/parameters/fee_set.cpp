/*
 * Turns a fee set into table columns and back, and stores, finds and deletes it. Scope and type
 * alone identify a set: the conditions for its own row and for its detail rows are built from
 * them, not from its criteria. The criteria are stored as flags, and the model worked out from
 * them decides which amount columns are written. Some columns serve two models with different
 * meanings, so a change to the columns of one model has to be checked against the other.
 */
#include "fees/generation/parameters/fee_set.h"

namespace Quote {

namespace {

constexpr std::array<std::pair<Suddivisione, QStringView>, 4> colonneSuddivisione{
    {{Suddivisione::Tribunale, u"fl_tribunale"},
     {Suddivisione::Sezione, u"fl_sezione"},
     {Suddivisione::StatoCassa, u"fl_stato_cassa"},
     {Suddivisione::Categoria, u"fl_categoria_anagrafica"}}};

// The first flagged key in the order of colonneSuddivisione wins, because perChiave() is true from
// then on. A row with both fl_sezione and fl_categoria_anagrafica set is read as Sezione.
Criteri criteriDi(const Record &riga)
{
    Criteri criteri{.quotaUnica = riga.vero(u"fl_quota_fissa"),
                    .nascita = riga.vero(u"fl_nascita"),
                    .abilitazione = riga.vero(u"fl_iscriz_abilitazione")};
    for (const auto &[suddivisione, colonna] : colonneSuddivisione) {
        if (!criteri.perChiave() && riga.vero(colonna))
            criteri.suddivisione = suddivisione;
    }
    // fl_iscrizione decides whether a registration date counts at all, and the other two flags
    // only say which one. With fl_iscrizione and fl_anzianita set the result is Anzianita; with
    // fl_iscrizione off, the other two are ignored.
    if (riga.vero(u"fl_iscrizione")) {
        criteri.iscrizione = riga.vero(u"fl_prima_iscrizione") ? DataIscrizione::Prima
                             : riga.vero(u"fl_anzianita")      ? DataIscrizione::Anzianita
                                                               : DataIscrizione::Iscrizione;
    }
    return criteri;
}

// The false flags are written as well, so that criteriDi() gets the same criteria back from the
// row. A new criterion needs its column in both functions.
QVariantMap colonneDi(const Criteri &criteri)
{
    QVariantMap colonne{{u"fl_quota_fissa"_s, criteri.quotaUnica},
                        {u"fl_nascita"_s, criteri.nascita},
                        {u"fl_iscrizione"_s, criteri.perIscrizione()},
                        {u"fl_prima_iscrizione"_s, criteri.iscrizione == DataIscrizione::Prima},
                        {u"fl_anzianita"_s, criteri.iscrizione == DataIscrizione::Anzianita},
                        {u"fl_iscriz_abilitazione"_s, criteri.abilitazione}};
    for (const auto &[suddivisione, colonna] : colonneSuddivisione)
        colonne[colonna.toString()] = criteri.suddivisione == suddivisione;
    return colonne;
}

// The two groups of the new-member model have the same columns, told apart by a letter.
Agevolazione agevolazioneDi(const Record &riga, QChar gruppo)
{
    return {riga.intero(u"anno_iscr_%1_dal"_s.arg(gruppo)), riga.intero(u"anno_iscr_%1_al"_s.arg(gruppo)),
            riga.data(u"dt_rif_nascita_%1"_s.arg(gruppo)), riga.euro(u"ip_quota_%1Euro"_s.arg(gruppo))};
}

QVariantMap colonneDi(const Agevolazione &agevolazione, QChar gruppo)
{
    return {{u"anno_iscr_%1_dal"_s.arg(gruppo), agevolazione.dal},
            {u"anno_iscr_%1_al"_s.arg(gruppo), agevolazione.al},
            {u"dt_rif_nascita_%1"_s.arg(gruppo), agevolazione.nascita},
            {u"ip_quota_%1Euro"_s.arg(gruppo), agevolazione.importo.centesimi()}};
}

QVariantMap importiDi(const ParametriQuota &parametri)
{
    QVariantMap colonne{{u"ip_quota_fissaEuro"_s, parametri.importo.centesimi()}};
    switch (parametri.criteri.modello()) {
    case Modello::QuotaUnica: colonne[u"ip_quota_ridottaEuro"_s] = parametri.ridotta.centesimi(); break;
    case Modello::NuoviIscritti:
        colonne.insert(colonneDi(parametri.nuovi, u'g'));
        colonne.insert(colonneDi(parametri.senior, u's'));
        break;
    case Modello::Abilitazione:
        // Two of these columns belong to the new-member model too. Here anno_iscr_s_dal holds a
        // number of years since graduation, not a calendar year: with iscrittiDal 2015 and
        // anniLaurea 40, the row has 2015 in anno_iscr_g_dal and 40 in anno_iscr_s_dal.
        colonne.insert({{u"ip_quota_ridottaEuro"_s, parametri.ridotta.centesimi()},
                        {u"anno_iscr_g_dal"_s, parametri.abilitazione.iscrittiDal},
                        {u"diff_iscr_abil"_s, parametri.abilitazione.entroAnni},
                        {u"anno_iscr_s_dal"_s, parametri.abilitazione.anniLaurea},
                        {u"ip_maggiorazione_posta"_s, parametri.abilitazione.maggiorazionePosta.centesimi()}});
        break;
    // The amounts of a split set are in its detail rows, so even ip_quota_fissaEuro is left out of
    // the insert.
    case Modello::Suddivisa: return {};
    }
    return colonne;
}

QString nomeData(DataIscrizione data)
{
    return data == DataIscrizione::Prima       ? u"data di prima iscrizione"_s
           : data == DataIscrizione::Anzianita ? u"data di anzianità"_s
                                               : u"data di iscrizione"_s;
}

// Expects criteria for which suddivide() holds, as descrizione() makes sure: that is why the last
// line can take whatever remains for a category. Category has no entry in the map, so a category
// combined with a date is described by the date alone. Sezione with Prima gives "sezione/data di
// prima iscrizione".
QString suddivisaPer(const Criteri &criteri)
{
    static const QMap<Suddivisione, QString> chiavi{{Suddivisione::Tribunale, u"tribunale"_s},
                                                    {Suddivisione::Sezione, u"sezione"_s},
                                                    {Suddivisione::StatoCassa, u"stato iscr. cassa prev."_s}};
    if (const QString chiave = chiavi.value(criteri.suddivisione); !chiave.isEmpty()) {
        if (criteri.perIscrizione())
            return chiave + u'/' + nomeData(criteri.iscrizione);
        return criteri.nascita ? chiave + u"/data di nascita"_s : chiave;
    }
    if (criteri.nascita)
        return u"data di nascita"_s;
    if (criteri.perIscrizione())
        return nomeData(criteri.iscrizione);
    return criteri.abilitazione ? u"data iscrizione e data abilitazione"_s : u"categoria anagrafica"_s;
}

} // namespace

// fl_albo is derived from nrAlbo here and in the conditions below, so a row written with these
// columns is found again by dove().
QVariantMap Ambito::colonne() const
{
    return {{u"cd_anno"_s, anno},
            {u"fl_elenco"_s, soggetti == Soggetti::Elenco},
            {u"fl_praticante"_s, soggetti == Soggetti::Praticanti},
            {u"fl_stp"_s, soggetti == Soggetti::Societa},
            {u"fl_albo"_s, nrAlbo != 0},
            {u"nr_albo"_s, nrAlbo}};
}

Condizione Ambito::dove() const
{
    return diSoggetti(soggetti)
           + Condizione{u" AND cd_anno = ? AND fl_albo = ? AND nr_albo = ?"_s, {anno, nrAlbo != 0, nrAlbo}};
}

// The first bound value is a condition by itself: when iscritti() is false for these subjects, the
// whole test is false and no late-fee run matches.
Condizione Ambito::more() const
{
    return {u"? AND cd_anno = ? AND fl_elenco = ? AND fl_albo = ? AND nr_albo = ?"_s,
            {iscritti(soggetti), anno, soggetti == Soggetti::Elenco, nrAlbo != 0, nrAlbo}};
}

// The flags can overlap, so the order of the tests decides. A birth date together with a
// registration date gives NuoviIscritti even beside a key or abilitazione, while a birth date
// alone ends up as Suddivisa.
Modello Criteri::modello() const
{
    if (quotaUnica)
        return Modello::QuotaUnica;
    if (nascita && perIscrizione())
        return Modello::NuoviIscritti;
    return abilitazione ? Modello::Abilitazione : Modello::Suddivisa;
}

// Empty when the set is neither a single fee nor split by anything. The reduced amount is
// mentioned only when it is above zero.
QString ParametriQuota::descrizione() const
{
    if (!criteri.quotaUnica)
        return criteri.suddivide() ? u"Quota suddivisa per "_s + suddivisaPer(criteri) : QString();
    const QString fissa = u"Quota fissa di "_s + importo.conSimbolo();
    return ridotta > Euro() ? fissa + u" - Quota Ridotta di "_s + ridotta.conSimbolo() : fissa;
}

ParametriQuota ParametriQuota::da(const Record &riga)
{
    // The flags are tried in this order, and a row with none of the three belongs to Albo.
    const Soggetti soggetti = riga.vero(u"fl_elenco")       ? Soggetti::Elenco
                              : riga.vero(u"fl_praticante") ? Soggetti::Praticanti
                              : riga.vero(u"fl_stp")        ? Soggetti::Societa
                                                            : Soggetti::Albo;
    // The shared columns are read into both models whatever the criteria are: for a set of the
    // Abilitazione model, nuovi.dal comes out equal to abilitazione.iscrittiDal. Use nuovi, senior
    // and abilitazione only as modello() says.
    return {.ambito = {riga.intero(u"cd_anno"), soggetti, riga.intero(u"nr_albo")},
            .tipo = riga.testo(u"tipo"),
            .criteri = criteriDi(riga),
            .importo = riga.euro(u"ip_quota_fissaEuro"),
            .ridotta = riga.euro(u"ip_quota_ridottaEuro"),
            .nuovi = agevolazioneDi(riga, u'g'),
            .senior = agevolazioneDi(riga, u's'),
            .abilitazione = {riga.intero(u"anno_iscr_g_dal"), riga.intero(u"diff_iscr_abil"),
                             riga.intero(u"anno_iscr_s_dal"), riga.euro(u"ip_maggiorazione_posta")}};
}

QString nomeAlbo(Database &db, int nrAlbo)
{
    if (nrAlbo == 0)
        return u"Tutti"_s;
    return db.valore(u"SELECT ds_collegio FROM tb_collegio_setup WHERE nr_albo = ?"_s, nrAlbo).toString();
}

Condizione diSoggetti(Soggetti soggetti)
{
    return {u"fl_elenco = ? AND fl_praticante = ? AND fl_stp = ?"_s,
            {soggetti == Soggetti::Elenco, soggetti == Soggetti::Praticanti, soggetti == Soggetti::Societa}};
}

// Only the scope and type of cercati are looked at; its criteria and amounts play no part in the
// search.
std::optional<ParametriQuota> leggiParametri(Database &db, const ParametriQuota &cercati)
{
    const Condizione dove = cercati.dove();
    const auto riga = db.primaRiga(u"SELECT * FROM tb_quote WHERE "_s + dove.testo, dove.valori);
    return riga ? std::optional(ParametriQuota::da(*riga)) : std::nullopt;
}

bool salvaParametri(Database &db, const ParametriQuota &parametri)
{
    QVariantMap valori = parametri.ambito.colonne();
    valori[u"tipo"_s] = parametri.tipo;
    valori.insert(colonneDi(parametri.criteri));
    valori.insert(importiDi(parametri));
    Transazione transazione(db);
    // The criteria don't count in this test: a set by court for 2024 keeps out a set by section
    // with the same year, subjects, register and type. The check comes before the insert and
    // leaves without writing.
    if (leggiParametri(db, parametri))
        return false;
    db.inserisci(u"tb_quote"_s, valori);
    transazione.conferma();
    return true;
}

bool eliminaParametri(Database &db, const ParametriQuota &parametri)
{
    const Condizione questi = parametri.dove();
    const Condizione more = parametri.ambito.more();
    Transazione transazione(db);
    // The set's own row goes first: when there is none to delete, the function leaves before it
    // touches the detail rows or the late-fee runs.
    if (db.esegui(u"DELETE FROM tb_quote WHERE "_s + questi.testo, questi.valori) == 0)
        return false;
    // The condition includes the type, so detail rows stored with the other type or with none
    // stay, even where selezioneRighe() returned them for this set.
    db.esegui(u"DELETE FROM tb_quote_param WHERE "_s + questi.testo, questi.valori);
    db.esegui(u"DELETE FROM tb_quote_mora WHERE "_s + more.testo
                  + u" AND NOT EXISTS (SELECT 1 FROM quote_dovute WHERE id_quota = tb_quote_mora.id_quota)"_s,
              more.valori);
    transazione.conferma();
    return true;
}

} // namespace Quote
