/*
 * Does random pieces of work on a register that several workstations use at the same time. prepara
 * has to run first, because it saves the fees and issues the dues that the paying jobs look for.
 * After that each call of unLavoroACaso runs one job, which returns lines for what it has written,
 * or none when it found nothing to work on. The name of a new entry or applicant is put in provato
 * before the save, so tentativo can still give it when a job has thrown.
 */
#include "work.h"

#include "core/setting_names.h"
#include "exchange/unload/members/member_unload.h"
#include "fees/collections/multiple/multiple_collection.h"
#include "fees/collections/statement/payments.h"
#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/yearly/rates.h"
#include "protocol/service/entry_save.h"
#include "registers/lists/selection.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"

#include <QRandomGenerator>
#include <QThread>
#include <QUuid>

namespace Sforzo {

namespace {

// The result runs from 0 to quanti - 1, so callers that need at least 1 add it themselves. quanti
// must be above 0.
int aCaso(int quanti)
{
    return QRandomGenerator::global()->bounded(quanti);
}

QString provato;

// Returns a reference to provato itself, so the text changes with the next call and callers take a
// copy. Id128 gives 32 hexadecimal digits without braces or dashes.
const QString &nuovoNome()
{
    return provato = QUuid::createUuid().toString(QUuid::Id128);
}

Protocollo::Voce nuovaVoce(const Sessione &sessione)
{
    auto voce = Protocollo::Voce::diOggi(sessione, aCaso(2) ? u"IN"_s : u"OUT"_s);
    voce.note = nuovoNome();
    voce.argomenti = {1};
    voce.corrispondente = {u"A"_s, 1};
    return voce;
}

QString rigaDi(const Protocollo::Chiave &chiave, const QString &oggetto)
{
    return u"voce %1 %2"_s.arg(chiave.numero).arg(oggetto);
}

QStringList protocollaPerMolti(const Sessione &sessione)
{
    const Protocollo::Voce voce = nuovaVoce(sessione);
    QStringList fatti;
    for (const auto &chiave : Protocollo::salvaVoceMultipla(sessione, voce, {{u"A"_s, 1}, {u"A"_s, 2}}, {}))
        fatti << rigaDi(chiave, voce.note);
    return fatti;
}

// One of the first few, so that workstations meet on the same due.
std::optional<Record> unaDovutaAperta(Database &db)
{
    // The offset is 0 to 3. With only two open dues left, an offset of 2 or 3 finds no row, and
    // the caller then reports nothing although there are dues to pay.
    return db.primaRiga(u"SELECT progressivo, cd_matr FROM quote_dovute WHERE cd_ann_comp = ? AND %1 "
                        "ORDER BY progressivo LIMIT 1 OFFSET ?"_s.arg(Quote::sqlAperta),
                        QString::number(annoRiscosso), aCaso(4));
}

QStringList versa(const Sessione &sessione)
{
    const auto dovuta = unaDovutaAperta(sessione.db);
    if (!dovuta)
        return {};
    // Pays 1 to 3000 cents, at most 30.00 euro against a yearly fee of 230.00, whatever the due
    // still lacks. The due was read beforehand, so another workstation may have paid on it in the
    // meantime.
    const Quote::Versamento versamento{.cdMatr = dovuta->intero(1),
                                       .anno = annoRiscosso,
                                       .dovuta = dovuta->lungo(0),
                                       .data = sessione.dialogo.oggi(),
                                       .incassato = Euro::daCentesimi(1 + aCaso(3000))};
    return {u"versamento %1 %2"_s.arg(Quote::registraVersamento(sessione, versamento, false))
                .arg(versamento.incassato.centesimi())};
}

QStringList riscuoti(const Sessione &sessione)
{
    const auto dovuta = unaDovutaAperta(sessione.db);
    if (!dovuta)
        return {};
    Quote::riscuoti(sessione, {{dovuta->lungo(0)}}, sessione.dialogo.oggi(), false);
    return {u"saldo %1"_s.arg(dovuta->lungo(0))};
}

Quote::Emissione emissione(int anno)
{
    Quote::Emissione quote{
        .parametri = {.ambito = {anno}, .criteri = {.iscrizione = Quote::DataIscrizione::Iscrizione}},
        .tipoPagamento = u"4"_s};
    // The dates fall on the first of March, June and September for three instalments. A fifth
    // would ask for month 15, which gives an invalid date.
    for (int rata = 1; rata <= rate; ++rata)
        quote.scadenze << QDate(anno, 3 * rata, 1);
    return quote;
}

void emetti(const Sessione &sessione, const Quote::Emissione &quote)
{
    Quote::emetti(sessione, quote, Quote::calcolaQuote(sessione, quote).annuali, true);
}

QStringList emettiOAnnulla(const Sessione &sessione)
{
    // Draws from 2091 to 2095 and never 2090, so the dues that versa and riscuoti work on are not
    // withdrawn under them.
    const Quote::Emissione quote = emissione(annoRiscosso + 1 + aCaso(anniEmessi));
    // Works as a switch: a year that has been issued is undone, and one that has not is issued.
    // The parameters come from emissione, as in prepara, so both look up the same issue.
    if (Quote::leggiEmissione(sessione.db, quote.parametri))
        Quote::annullaEmissione(sessione, quote.parametri);
    else
        emetti(sessione, quote);
    return {u"emissione"_s};
}

QStringList presentaDomanda(const Sessione &sessione)
{
    // The register gets the first 20 digits in upper case, while provato keeps all 32 in lower
    // case. Whoever compares the two has to shorten and convert in the same way.
    const QString nome = nuovoNome().left(20).toUpper();
    const QDate oggi = sessione.dialogo.oggi();
    Domande::registra(sessione.db, {.persona = {{u"ds_cognome"_s, cognome},
                                                {u"ds_nome"_s, nome},
                                                {u"cd_sesso"_s, u"F"_s},
                                                {u"dt_nascita"_s, QDate(1985, 4, 12)},
                                                {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                                {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                                {u"cd_sta_nascita"_s, u"ITA"_s},
                                                {u"cd_fiscale"_s, u"RSSNNA85D52E289X"_s},
                                                {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                                                {u"ds_comune_res"_s, u"IMOLA"_s},
                                                {u"cd_cap_res"_s, u"40026"_s},
                                                {u"cd_sg_prov_res"_s, u"BO"_s},
                                                {u"codice_trib"_s, 1}},
                                    .dati = {{u"cd_data_pres"_s, oggi},
                                             {u"dt_protocollo"_s, oggi},
                                             {u"nr_protocollo"_s, nome.left(12)},
                                             {u"cd_mot_evento"_s, u"IS"_s}}});
    return {u"domanda "_s + nome};
}

// Everybody takes the oldest, so that they meet on it.
QStringList delibera(const Sessione &sessione)
{
    const QVariant domanda =
        sessione.db.valore(u"SELECT MIN(d.rowid) FROM tb_domande_rag d JOIN ragioniere USING (cd_matr) "
                           "WHERE ds_cognome = ? AND "_s
                               + Domande::inAttesa,
                           cognome);
    // MIN over no rows still yields one row, holding NULL, so an empty queue shows as a null
    // value.
    if (domanda.isNull())
        return {};
    const QDate oggi = sessione.dialogo.oggi();
    const auto esito = Delibere::decidi(sessione, {.domanda = domanda.toLongLong(), .data = oggi, .decorrenza = oggi});
    // A decision that brought no registration number is reported with 0.
    return {u"delibera %1 %2"_s.arg(esito.cdMatr).arg(esito.numeri.iscrizione.value_or(0))};
}

// All of them run on one computer, and each unloads whom it has chosen itself.
QStringList scegliEScarica(const Sessione &sessione)
{
    QList<int> scelti;
    // The divisor is 1 to 20: 1 takes everybody, 20 only the numbers divisible by 20. The
    // ascending order is needed for the comparison below.
    for (const Riga &riga :
         sessione.db.righe(u"SELECT cd_matr FROM stato_attuale WHERE NOT fl_iscritto_elenco AND cd_tip_evento_al <> '' "
                           "AND cd_matr % ? = 0 ORDER BY cd_matr"_s,
                           1 + aCaso(20)))
        scelti << riga.intero(0);
    Selezione::scrivi(sessione, QVariantList(scelti.begin(), scelti.end()));
    // Waits up to 19 ms between writing the selection and reading it back, which gives other
    // programs time to write theirs.
    QThread::msleep(ulong(aCaso(20)));
    QList<int> scaricati = Scarico::pianoIscritti(sessione, {}).chiavi;
    // Lists are compared element by element, so a different order alone would count as a foreign
    // selection.
    std::ranges::sort(scaricati);
    if (scaricati != scelti)
        throw std::logic_error("members that another program has chosen");
    return {u"scelta"_s};
}

} // namespace

void prepara(const Sessione &sessione)
{
    sessione.impostazioni.ScriviByNome(u"NumeratoreRicevute"_s, u"1"_s);
    sessione.impostazioni.ScriviByNome(u"NumeratoreRicevutePerData"_s, u"0"_s);
    // Payments by hand and collections then draw from one sequence, which begins at 1.
    sessione.db.esegui(u"UPDATE quote_pagate SET nr_ricevuta = NULL"_s);
    // Covers 2090 to 2095, since emettiOAnnulla may issue any of the later years and needs their
    // fees in place.
    for (int anno = annoRiscosso; anno <= annoRiscosso + anniEmessi; ++anno) {
        const Quote::ParametriQuota parametri = emissione(anno).parametri;
        std::ignore = Quote::salvaParametri(sessione.db, parametri);
        std::ignore =
            Quote::aggiungiRiga(sessione.db, parametri, {{}, {1900, 1, 1}, {anno, 12, 31}, Euro::daCentesimi(23000)});
    }
    // Only the first year is issued here, after the loop has saved its parameters and fee.
    emetti(sessione, emissione(annoRiscosso));
}

// Each attachment is named after its entry's subject, and holds it.
QStringList protocolla(const Sessione &sessione)
{
    const Protocollo::Voce voce = nuovaVoce(sessione);
    Protocollo::cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, true);
    for (const QString &estensione : {u".csv"_s, u".txt"_s})
        documento.NuovoAllegato(voce.note + estensione, voce.note.toUtf8());
    // The save is evaluated first, and if it throws neither line is returned, so nothing is
    // reported that was not saved.
    return {rigaDi(Protocollo::salvaVoce(sessione, voce, documento, {}), voce.note), u"allegati "_s + voce.note};
}

QString tentativo()
{
    return provato;
}

QStringList unLavoroACaso(const Sessione &sessione)
{
    // Otherwise a job that makes no name, such as versa, would leave the name of an earlier job
    // standing.
    provato.clear();
    // Repetition sets the weight: of eleven places protocolla has three and versa two, the others
    // one each.
    static constexpr std::array lavori{protocolla, protocolla,     protocolla,    protocollaPerMolti,
                                       versa,      versa,          riscuoti,      presentaDomanda,
                                       delibera,   emettiOAnnulla, scegliEScarica};
    return lavori[size_t(aCaso(lavori.size()))](sessione);
}

} // namespace Sforzo
