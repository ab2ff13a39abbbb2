/*
 * Declares how the windows for self-certification checks, seals, discipline and notes are to be
 * opened. Building the table at the end registers its entries; the functions above it run later,
 * when a sample database is at hand, and add or look up the rows a window needs. A window listed
 * more than once is opened once per entry, with different data.
 */
#include "openings/openings.h"
#include "registers/discipline/notes/rich_text.h"
#include "registers/lists/defaulter_procedures.h"

namespace {

// The table name is captured by value because the returned function outlives this call. It needs
// at least one row in that table, and passes its rowid on as riga.
Apertura::Prepara conControllo(const QString &tabella)
{
    return [tabella](Campione &prova) {
        const Record primo = prova.db.primaRiga(u"SELECT rowid, cd_matr FROM "_s + tabella).value();
        return Passaggio{.cdMatr = primo.intero(1), .riga = primo.lungo(0)};
    };
}

// Nothing is handed over: the window has to find the inserted case by itself.
Passaggio conProcedimento(Campione &prova)
{
    prova.db.esegui(u"INSERT INTO disciplinare (cd_matr, id_tipo_disciplinare, dt_istruttoria, cd_classe_comm, "
                    "cd_matr_comm) VALUES (1, 1, '2030-01-01', 'C', 2)"_s);
    return {};
}

// Calls conIscritto's preparation at once, just to borrow a valid cd_matr for the text.
Passaggio conNote(Campione &prova)
{
    const int iscritto = conIscritto()(prova).cdMatr;
    return {.titolo = u"Note"_s,
            .dati = TestoRicco{u"C"_s, iscritto, u"SchedaDisciplinare"_s, Area::Albo, u"Disciplinare.rtf"_s}};
}

// Every save works out the two flags anew.
const Eccezioni conStati{.timbri = {u"notifiche_inviate"_s, u"fine_gestione"_s}, .senzaFlagWeb = true};

const Aperture aperture{
    {u"frmRicAutocertAlbo", Passaggio{}},
    {u"frmRicAutocertPrat", Passaggio{}},
    {u"frmGestAutocertAlbo", conControllo(u"allegati_albo"_s), conStati},
    {u"frmGestAutocertPrat", conControllo(u"allegati_prat"_s), conStati},
    {u"frmStampaAutocertAlbo", {.operazione = u"0"_s}, {.senzaFlagWeb = true}},
    {u"frmStampaAutocertAlbo", {.operazione = u"3"_s}, {.senzaFlagWeb = true}},
    {u"frmStampaAutocertPrat", {.operazione = u"2"_s}, {.senzaFlagWeb = true}},
    {u"frm04", conIscritto(u"CO"_s)},
    {u"frm04", conPraticante(u"PR"_s)},
    {u"frmsigillo", conIscritto(), {.senzaFlagWeb = true}},
    {u"frmDisciplinare", conProcedimento},
    {u"frmDisciplinare", conIscritto()},
    {u"frmDisciplinare", {.dati = ProcedimentoMorosi{{{1, u"2025"_s}}}}, {.atto = true, .senzaFlagWeb = true}},
    {u"frmRTF", conNote, {.daNonPremere = {u"cmdColore"_s}, .senzaFlagWeb = true}},
};

} // namespace
