/*
 * Builds the columns for what a member declares and what is noted about him: single values from
 * his row, codes turned into words, and lists gathered from side tables. The lists share a few
 * sources: risposte() for coded answers, attivita for the other activities, and dichiarati() for
 * the plain tables of declarations. Two functions must look something up before they know their
 * columns: questionario() queries the database and altreAttivitaPerTipo() reads the settings.
 */
#include "core/setting_names.h"
#include "exchange/unload/members/groups.h"
#include "prints/data/print_query.h"

namespace Scarico {
namespace {

const Origine attivita{u"altreattivita d JOIN tb_attivita t ON t.tipo_att = d.tipo_att AND t.cd_att = d.cd_att"_s,
                       u"d.cd_matr"_s, u"d.rowid"_s};

// The answers d, each with its own code row t and the base row b of its group.
Origine risposte(const QString &tabella, const QString &dove)
{
    // An answer appears only if both its own code row and the group's row, the one with
    // cd_dettaglio 0, exist. The table name is pasted into the SQL, so it must be a fixed one;
    // "altri_dati2" reads tb_altri_dati2 as well.
    return {u"%1 d CROSS JOIN tb_%1 t ON t.tipo = d.tipo AND t.cd_base = d.cd_base AND t.cd_dettaglio = d.cd_dettaglio "
            "CROSS JOIN tb_%1 b ON b.tipo = d.tipo AND b.cd_base = d.cd_base AND b.cd_dettaglio = 0"_s.arg(tabella),
            u"d.cd_matr"_s, u"d.cd_base, d.cd_dettaglio"_s, dove};
}

QString baseEDettaglio()
{
    return oVuoto(u"b.descr") + u" || "_s + conEtichetta(u": ", u"t.descr");
}

Dato nazione(QStringView nome, QStringView codice)
{
    return testo(nome, descrizioneOCodice(codice, u"tb_nazioni", u"cd_nazione", u"ds_nazione"));
}

} // namespace

Dato lingue()
{
    return elenco(u"Lingue",
                  {u"lingue_rag d JOIN tb_lingue USING (cd_lingua) JOIN tb_conoscenza_lingue USING (codice_grado)"_s,
                   u"d.cd_matr"_s, u"d.progressivo"_s},
                  Espressioni::unite({u"lingua"_s, u"grado_conoscenza"_s}, u" - "));
}

Dati altroAlbo()
{
    return {testo(u"Altro Ravi", descrizione(u"r.cd_ordine1", u"altri_albi", u"albo", u"ds_albo")),
            testo(u"Altro Ravi Descr", u"r.ds_ordine1")};
}

Dato tribunale()
{
    return testo(u"Tribunale", descrizione(u"r.codice_trib", u"tribunale", u"codice_trib", u"ds_tribunale"));
}

Dato titoloOnorifico()
{
    // Code 0 counts as no title, so it is made NULL before the lookup.
    return testo(u"Titolo Onorifico",
                 descrizioneOCodice(u"NULLIF(r.cd_titolo, 0)", u"titolo", u"cd_titolo", u"titolo"));
}

// The cover in whole euros.
Dato assicurazione()
{
    // The amount is held in cents, and adding 50 before the integer division rounds it to the
    // nearest euro: 150000050 gives 1500001, printed as 1,500,001 and turned into 1.500.001. An
    // amount of 0 or NULL adds nothing; without ds_assicurazione the whole text is NULL.
    return testo(u"Assicurazione Professionale",
                 u"ds_assicurazione || iif(nr_assicurazione_massimale, ' - Massimale € ' "
                 "|| replace(printf('%,d', (nr_assicurazione_massimale + 50) / 100), ',', '.'), '')");
}

Dato note()
{
    return testo(u"Note", u"ds_commento1");
}

Dato noteConCategoria()
{
    // With a category the text is "category: note", even when the note is missing. Without one the
    // || chain is NULL and the plain note is taken.
    return testo(u"Note", u"COALESCE(%1 || ': ' || COALESCE(ds_commento1, ''), ds_commento1)"_s.arg(
                              descrizione(u"NULLIF(r.cd_commento1, 0)", u"tab_note", u"Nota", u"ds_nota")));
}

Dato noteMemo()
{
    return testo(u"NoteMemo", u"ds_note");
}

Dati alboDiProvenienza()
{
    // The blank after ds_ordine is inside the COALESCE so that it vanishes together with a missing
    // name.
    return {
        testo(u"Ravi di Appartenenza", descrizioneOCodice(u"r.cd_ordine_attuale", u"altri_albi", u"albo", u"ds_albo")),
        testo(u"Ravi di Provenienza", u"%1 || COALESCE(ds_ordine || ' ', '') || COALESCE(cd_ordine, '')"_s.arg(
                                          conEtichetta({}, Espressioni::giorno(u"dt_ordine"), u" "))),
        titoloOnorifico()};
}

Dati nazioni()
{
    return {nazione(u"Nazione di Provenienza", u"r.cd_nazio"),
            nazione(u"Corrispondenza con Studi Esteri", u"r.cd_naz_con_corr"),
            nazione(u"Corrispondenza di Studi Esteri", u"r.cd_naz_di_corr"),
            testo(u"Professione Precedente", u"ds_attivita")};
}

Dati revisore(bool conNumero)
{
    Dati dati{spunta(u"Attività Professionale Esclusiva", u"fl_attivita_ex"),
              spunta(u"Abilitazione Insegnamento", u"fl_abil_insegnamento"),
              spunta(u"Revisore Legale", u"fl_revisore_conta"),
              data(u"Data Decreto Revisore", u"dt_decreto_rev"),
              data(u"Data Gazzetta Revisore", u"dt_gazzetta_rev"),
              testo(u"Numero Gazzetta Revisore", u"nr_gazzetta_rev")};
    // This is added here, and not at the end, because list order is column order. An empty text is
    // no number, so it becomes NULL.
    if (conNumero)
        dati << intero(u"Numero Iscrizione Revisore", u"NULLIF(nr_iscr_rev, '')");
    return dati << spunta(u"Revisore Enti Pubblici", u"fl_revisore_enti")
                << testo(u"Comitato Regionale Controllo", u"ds_comitato");
}

Dato studiAssociati()
{
    return elenco(u"Studi Associati",
                  {u"componenti_associati d JOIN associati a ON a.cd_gruppo = d.cd_gruppo"_s, u"d.cd_matr"_s,
                   u"d.cd_gruppo"_s, u"d.cd_classe = 'C'"_s},
                  u"%1 || %2"_s.arg(oVuoto(u"a.ds_descrizione"), conEtichetta(u" P.IVA:", u"a.cd_iva")), u" - ");
}

Dato dichiarati(QStringView nome, QStringView tabella, QStringView colonna, bool conSpunte)
{
    // colonna may be a whole expression, as in datiProfessionali(); the tick columns then use the
    // same one.
    return elenco(nome, {tabella.toString(), u"cd_matr"_s, u"rowid"_s}, colonna)
        .conSpunte(conSpunte ? colonna : QStringView());
}

Dato attivitaSpecifiche(bool conSpunte, QStringView nome)
{
    return dichiarati(nome, u"attivita_specifiche_dichiarate", u"attspec", conSpunte);
}

Dato datiProfessionali()
{
    // The ticks go by DatiProf alone, so different notes do not split one item into several.
    return dichiarati(u"Dati Professionali", u"dati_professionali_dich",
                      u"COALESCE(DatiProf, '') || COALESCE(' - ' || note, ' ')")
        .conSpunte(u"DatiProf");
}

// As prints have them: the preferred one first, and no more than 255 characters.
Dato occupazioni(bool conSpunte)
{
    // The new order matters for the cut below: it falls on the joined text, so what comes first
    // survives and the last occupation may be broken off.
    Dato dato = dichiarati(u"Occupazioni Dichiarate", u"occupazioni_dichiarate", u"occupazione", conSpunte);
    dato.origine.ordine = u"Predefinito DESC, rowid"_s;
    return dato.poi([](int, const QVariant &tutte) { return testoONull(tutte.toString().left(255)); });
}

Dato altriDati(QStringView nome, QStringView tipo)
{
    return elenco(nome, risposte(u"altri_dati"_s, u"d.tipo = '%1'"_s.arg(tipo)),
                  tipo == u"DS" ? u"t.descr"_s : baseEDettaglio());
}

Dato Risposte::di(Casella casella) const
{
    // dove is joined by AND without brackets, so a condition containing OR must bring its own.
    const auto delTipo = [this](QStringView nome, QStringView quali, const QString &voce) {
        return elenco(nome, risposte(tabella, u"%1 AND %2"_s.arg(dove, quali)), voce)
            .conSpunte(u"COALESCE(b.descr, '') || ' - ' || iif(d.cd_dettaglio <> 0, COALESCE(t.descr, ''), '')");
    };
    // DS alone admits answers with detail 0. A box not named here falls through to the IF answers,
    // where without conNote the entry just ends in a blank.
    switch (casella) {
    case Professionali:
        return delTipo(u"Dati Professionali", u"d.tipo = 'DP' AND d.cd_dettaglio <> 0", baseEDettaglio());
    case Prevalente: return delTipo(u"Attività Prevalente", u"d.tipo = 'AP' AND d.cd_dettaglio <> 0", baseEDettaglio());
    case Disponibilita: return delTipo(u"Disponibilità", u"d.tipo = 'DS'", u"t.descr"_s);
    default:
        return delTipo(u"Informazioni Facoltative", u"d.tipo = 'IF' AND d.cd_dettaglio <> 0",
                       baseEDettaglio() + u" || ' ' || "_s + oVuoto(conNote ? u"d.ds_note" : u"NULL"));
    }
}

Dati Risposte::questionario(Database &db) const
{
    // Each question, a row with detail 0, becomes one column. The questions come from
    // tb_altri_dati2 whatever tabella says, so the caller must set tabella to the table that holds
    // their answers; dove and conNote play no part.
    constexpr int lunghezzaNome = 64;
    Dati dati;
    for (
        const Riga &voce : db.righe(
            u"SELECT tipo, cd_base, descr FROM tb_altri_dati2 WHERE cd_base <> 0 AND cd_dettaglio = 0 ORDER BY tipo, cd_base"_s)) {
        // The columns share one source, and iif() picks the answers to this question while the
        // others give NULL. Those kept carry their own "; ", hence the empty separator.
        dati << elenco(u"%1 - %2"_s.arg(voce.testo(0), voce.testo(2)).left(lunghezzaNome),
                       risposte(tabella, u"d.cd_dettaglio <> 0"_s),
                       u"iif(d.tipo = ? AND d.cd_base = ?, t.descr || '; ', NULL)", u"");
        // The order must match the two ? of the expression: first tipo, then cd_base.
        dati.last().parametri = {voce.valore(0), voce.valore(1)};
    }
    return dati;
}

Dato altreAttivita()
{
    // For type 3 the name is looked up under 'AttivitaAggiuntiva3'. The inner COALESCE covers a
    // row without a note, which gives an empty name; the outer one covers a missing row, which
    // gives 'Specialistica'.
    return elenco(u"Altre Attività", attivita,
                  u"CASE d.tipo_att WHEN 'C' THEN 'Collaterale' WHEN 'P' THEN 'Pubblicistica' ELSE COALESCE((SELECT "
                  u"COALESCE(note, '') "
                  "FROM VekGenerali WHERE Nome = 'AttivitaAggiuntiva' || d.tipo_att), 'Specialistica') END || ': ' "
                  "|| COALESCE(t.descrizione, '') || ' - ' || COALESCE(d.ds_descrizione, '')");
}

Dati altreAttivitaPerTipo(const Sessione &sessione, QList<TipoAttivita> tipi)
{
    // tipi is a copy, so the caller's list stays as it was. Only settings that exist add a column,
    // headed by their note, with the last character of the setting's name as the type.
    for (const Presenza &aggiuntiva : {Impostazioni::AttivitaAggiuntiva1, Impostazioni::AttivitaAggiuntiva2,
                                       Impostazioni::AttivitaAggiuntiva3, Impostazioni::AttivitaAggiuntiva4}) {
        if (const auto voce = sessione.impostazioni.LeggiByNome(aggiuntiva.nome.toString()))
            tipi.append({voce->note.trimmed(), aggiuntiva.nome.last(1).toString()});
    }
    // The first column holds the activities of all types; those after it read the same source and
    // give NULL for the other types.
    Dati dati{altreAttivita().conSpunte(u"t.descrizione")};
    for (const TipoAttivita &tipo : std::as_const(tipi))
        dati << elenco(tipo.colonna, attivita, u"iif(d.tipo_att = '%1', t.descrizione, NULL)"_s.arg(tipo.tipo));
    return dati;
}

} // namespace Scarico
