/*
 * Decides the practice flag and its days for a member in the year of competence, and supplies the
 * choices from which the user sets the rule. The constructor of RegoleEsercizio loads declarations
 * or fund changes once, so that di can then judge member after member without further queries. In
 * di the mode's own source speaks first and the tags in the member's note last, so the note can
 * override it. Days of end and resumption go through applica, which holds the rules about the
 * year.
 */
#include "national/tax_registry/practice.h"

#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/codes/code_lists.h"
#include "ui/list_entries.h"

using namespace AnagrafeTributaria;
using enum ModoEsercizio;

namespace {

// For these modes the selected codes are fund states; for the others with a list they are values
// that members have declared.
bool perCassa(ModoEsercizio modo)
{
    return modo == CassaLumerado || modo == CassaTessavorne;
}

// What members declare: the choices, and who has declared one of them.
struct Dichiarazione
{
    // A query that yields the text shown first and the stored value second.
    QString voci;
    QString tabella;
    QString colonna;
};

// Returns nothing for a mode that does not rest on declarations, and both callers then skip the
// query.
std::optional<Dichiarazione> dichiarazione(const Sessione &sessione, ModoEsercizio modo)
{
    // Here the text is its own code, hence the same column twice.
    const auto perNome = [](const QString &codici, const QString &dichiarate, const QString &colonna) {
        return Dichiarazione{u"SELECT %1, %1 FROM %2 ORDER BY 1"_s.arg(colonna, codici), dichiarate, colonna};
    };
    const auto altriDati = [&](const QString &tipo) {
        const bool questionario = sessione.collegio.codiceCliente == u"QZA-04";
        // The fragment brings its own WHERE, so the query below goes on with AND. For type AP it
        // becomes "tb_altri_dati WHERE tipo = 'AP' AND cd_base <> 0", while the declarations are
        // read from altri_dati with the same filter.
        const QString righe =
            questionario ? u"altri_dati2 WHERE tipo = 'B'"_s : u"altri_dati WHERE tipo = '%1'"_s.arg(tipo);
        return Dichiarazione{
            u"SELECT descr, cd_base FROM tb_%1 AND cd_base <> 0 AND cd_dettaglio = 0 ORDER BY 1"_s.arg(righe),
            u"(SELECT * FROM %1)"_s.arg(righe), u"cd_base"_s};
    };
    switch (modo) {
    case AttivitaSpecifiche:
        return perNome(u"attivita_specifiche"_s, u"attivita_specifiche_dichiarate"_s, u"attspec"_s);
    case DatiProfessionali: return perNome(u"dati_professionali"_s, u"dati_professionali_dich"_s, u"DatiProf"_s);
    case Occupazioni: return perNome(u"occupazioni"_s, u"occupazioni_dichiarate"_s, u"occupazione"_s);
    case AttivitaPrevalenti: return altriDati(u"AP"_s);
    case AltriDatiProfessionali: return altriDati(u"DP"_s);
    default: return {};
    }
}

} // namespace

std::vector<VoceLista> AnagrafeTributaria::modiEsercizio(const Edizione &edizione)
{
    std::vector<VoceLista> voci;
    // A choice with no editions named is offered everywhere.
    const auto offri = [&](ModoEsercizio modo, const QString &testo, std::initializer_list<QStringView> dove = {}) {
        if (dove.size() == 0 || edizione.e(dove))
            voci.push_back({testo, int(modo)});
    };
    const QString cassa = u"Utilizza gli stati Cassa di Previdenza e variazioni selezionate"_s;
    const QString professionali = u"Utilizza i dati professionali selezionati (vedi elenco)"_s;
    offri(SenzaInformazioni, u"Assenza di informazioni"_s);
    offri(SempreEsercente, u"Iscriz. non prevista senza esercizio attività"_s);
    offri(Escluso, u"Non includere la sezione nel tracciato"_s);
    offri(CassaLumerado, cassa, {u"LUMERADO"});
    offri(NonEsercente, u"Utilizza info 'Non Esercente'"_s, {u"DORVALIS", u"MERIDANT", u"LUMERADO"});
    offri(AttivitaSpecifiche, u"Utilizza le attività specifiche selezionate (vedi elenco)"_s,
          {u"FALCORIN", u"LUMERADO", u"TESSAVORNE", u"QUINTAVE"});
    offri(CassaTessavorne, cassa, {u"TESSAVORNE"});
    offri(AttivitaPrevalenti, u"Utilizza le attività prevalenti selezionate (vedi elenco)"_s, {u"SOLVARIS"});
    offri(AltriDatiProfessionali, professionali, {u"SOLVARIS"});
    offri(DatiProfessionali, professionali, {u"LUMERADO", u"TESSAVORNE", u"QUINTAVE"});
    offri(Occupazioni, u"Utilizza le occupazioni dichiarate selezionate (vedi elenco)"_s,
          {u"ZORVANTE", u"FALCORIN", u"BELMIRAX", u"PALMERODE"});
    offri(SoloNote, u"Utilizza solo il campo note dell'anagrafica"_s);
    return voci;
}

std::vector<VoceLista> AnagrafeTributaria::vociEsercizio(const Sessione &sessione, ModoEsercizio modo)
{
    if (perCassa(modo))
        return Elenchi::statiCassa(sessione.edizione);
    const auto dichiarata = dichiarazione(sessione, modo);
    return dichiarata ? vociDa(sessione.db.righe(dichiarata->voci)) : std::vector<VoceLista>();
}

// Needs a chosen mode, since value() throws without one. For 2023 the eve is 31 December 2022,
// which prima still counts as before the year.
RegoleEsercizio::RegoleEsercizio(const Sessione &sessione, const Opzioni &opzioni)
    : m_modo(opzioni.modo.value()), m_anno(opzioni.anno), m_vigilia(opzioni.inizio().addDays(-1))
{
    if (const auto dichiarata = dichiarazione(sessione, m_modo)) {
        const Condizione scelte = traValori(dichiarata->colonna, opzioni.nonEsercenti);
        for (const Riga &riga : sessione.db.righe(
                 u"SELECT cd_matr FROM %1 WHERE %2"_s.arg(dichiarata->tabella, scelte.testo), scelte.valori))
            m_nonEsercenti << riga.intero(0);
    }
    if (!perCassa(m_modo))
        return;
    for (const QVariant &stato : opzioni.nonEsercenti)
        m_stati << stato.toInt();
    // The order by day and then by number is what annota relies on to let the last change of a day
    // prevail. An empty state becomes -1, and changes without a day are left out.
    for (const Riga &riga : sessione.db.righe(u"SELECT cd_matr, dt_cambio, COALESCE(stato, -1) FROM variazioni_eppi "
                                              "WHERE dt_cambio IS NOT NULL ORDER BY dt_cambio, progressivo"_s))
        annota(m_cambi[riga.intero(0)], {riga.data(1), riga.intero(2)});
}

Esercizio RegoleEsercizio::predefinito() const
{
    return {.FlagEA = m_modo == Escluso ? u' ' : m_modo == SenzaInformazioni ? u'3' : u'1'};
}

Esercizio RegoleEsercizio::di(const Record &membro) const
{
    Esercizio esercizio = predefinito();
    if (m_modo == NonEsercente)
        daScheda(esercizio, membro);
    else if (perCassa(m_modo))
        daCassa(esercizio, membro);
    else if (m_nonEsercenti.contains(membro.intero(u"cd_matr")))
        esercizio.FlagEA = u'0';
    // An excluded section keeps its blank flag, whatever the note says.
    if (m_modo != Escluso)
        daNote(esercizio, membro.testo(u"ds_note"));
    return esercizio;
}

// What comes after the year has not happened yet. Of an end and a resumption before it the later one counts.
void RegoleEsercizio::applica(Esercizio &esercizio, QDate fine, QDate ripresa) const
{
    // A day after the year, or none at all, meets neither condition and leaves the result as it
    // was. For 2023, an end on 10 May 2023 gives 2 and keeps a resumption already recorded, while
    // one in 2021 gives 0 and clears both days.
    if (nellAnno(fine))
        esercizio = {u'2', fine, esercizio.DataRipresaEA};
    else if (prima(fine))
        esercizio = {u'0'};
    // A missing end compares as earlier than any valid day, so an old resumption alone gives 1.
    // For 2023, an end in 2021 and a resumption in 2022 give first 0, then 1; an end in 2022 after
    // a resumption in 2021 stays 0. An end later than the year cannot hold back an earlier
    // resumption.
    if (nellAnno(ripresa))
        esercizio = {u'2', esercizio.DataFineEA, ripresa};
    else if (prima(ripresa) && (fine <= ripresa || fine.year() > m_anno))
        esercizio = {u'1'};
}

// Who has resumed keeps the mark, and the day of his end with it.
void RegoleEsercizio::daScheda(Esercizio &esercizio, const Record &membro) const
{
    const QDate fine = membro.data(u"dt_fine_attivita");
    const QDate ripresa = membro.data(u"dt_ripresa_attivita");
    // A mark without a day counts from the eve, which gives 0 for the whole year.
    if (membro.vero(u"fl_non_esercente"))
        applica(esercizio, fine.isValid() ? fine : m_vigilia, {});
    // The resumption is applied separately, so that it can follow an end assumed on the eve. One
    // from before the year needs a known end that is not later, otherwise it would undo a mark
    // without a day. For 2023, a marked member with an end in 2020 and a resumption on 5 May 2023
    // goes from 0 to 2.
    if (nellAnno(ripresa) || (fine.isValid() && fine <= ripresa))
        applica(esercizio, {}, ripresa);
}

// The last word of a day counts, and what is not known to be later replaces what was said before.
void RegoleEsercizio::annota(std::vector<Cambio> &cambi, const Cambio &nuovo)
{
    if (!cambi.empty() && nuovo.giorno <= cambi.back().giorno)
        cambi.back() = nuovo;
    else
        cambi.push_back(nuovo);
}

void RegoleEsercizio::daCassa(Esercizio &esercizio, const Record &membro) const
{
    // Without a current state on the record the default stands, even if changes were noted.
    if (membro.testo(u"iscr_eppi").isEmpty())
        return;
    const int stato = membro.intero(u"iscr_eppi");
    const QDate dal = membro.data(u"dt_iscr_eppi");
    // This is a copy, so the corrections below do not reach the changes loaded for everybody.
    std::vector<Cambio> cambi = m_cambi.value(membro.intero(u"cd_matr"));
    // When the last noted change does not lead to the current state, the record's own state is
    // added as the latest, from its day or else from the eve. When it does and is a state of rest,
    // the record's day replaces the noted one, provided it falls in the year and after the change
    // before.
    if (cambi.empty() || cambi.back().stato != stato) // the user need not have noted the change
        annota(cambi, {dal.isValid() ? dal : m_vigilia, stato});
    else if (m_stati.contains(stato) && nellAnno(dal) && (cambi.size() == 1 || cambi.end()[-2].giorno < dal))
        cambi.back().giorno = dal;

    // Members start as practising, so only passages into and out of rest reach applica. For 2023,
    // rest from 5 February 2022 gives 0, and an active state from 1 June 2023 then gives 2 with
    // that day as the resumption.
    bool fermo = false;
    for (const Cambio &cambio : cambi) {
        if (m_stati.contains(cambio.stato) == fermo)
            continue; // from one state of rest to another
        fermo = !fermo;
        applica(esercizio, fermo ? cambio.giorno : QDate(), fermo ? QDate() : cambio.giorno);
    }
}

void RegoleEsercizio::daNote(Esercizio &esercizio, const QString &note) const
{
    const auto giorno = [&](const QString &tag) {
        // The value runs up to the next tag: the note may go on after the day.
        const QString valore = Testi::leggiTag(note, tag).value_or(QString()).simplified().section(u' ', 0, 0);
        return valore.isEmpty() ? QDate() : dataDaTesto(valore);
    };
    // A note without these tags passes two invalid days, which change nothing.
    applica(esercizio, giorno(u"DataFineEA"_s), giorno(u"DataRipresaEA"_s));
}
