/*
 * Answers whether a text is the name of a window, from a fixed list and without asking the
 * catalogue. The names stand in one long literal, separated by spaces and grouped by subject for
 * the reader only. The first call of nomiDiFinestra cuts it into a list, and nomeDiFinestra
 * searches that same list. The compiler joins the pieces of the literal without adding anything,
 * so each piece has to end with a space: without it, the last name of one line and the first of
 * the next would become a single wrong name.
 */
#include "core/window_names.h"

namespace {

// Every window that works on a session.
constexpr char16_t nomi[] =
    // Start, main window and common windows
    u"frmShow frmTextBox frmExport About frmMain frmMainOLD frmOpzioni frmuser "
    // Choosers and reference tables
    u"frmIstatByElenco frmRicerca frmclasse scegli frmFiltro frmSelezioneAvanzata frmTabelle frm03 italia "
    u"frmPrivacyPersona frmFisc2 "
    // Members and their procedures
    u"frmrecap frm15 address lingue inforag frm01 selrag2 frm00 frmRicAlbo frm06 frmDomandeAlbo "
    u"frmIscrizioniMultiple frmistr frm05 frm10 frmcaric frmEntiDest frm02 frm09 "
    // Lists and statistics
    u"frmstampa frmstampaPP frmstampaVA frmstampa2 frmStampa3 frmStampeUtenteElenco frmstat frmstat3 ragsta "
    // Qualifications, discipline, checks and certificates
    u"titolo frmSettore frmGestTitoliStudi frmAbilitazione abilitazione frmDisciplinare frmGestTipiDisciplinare "
    u"frmRTF frmDatiProf frmAttSpecDich frmAttFreqDich frmGestAttFreq frmGestDatiProf frmGestAttSpec "
    u"frmAttFreqArch frmGestAutocertAlbo frmGestAutocertPrat frmRicAutocertAlbo frmRicAutocertPrat "
    u"frmStatoAutocert frmIstitutiAutocert frmCasellGiudizAutocert frmComuniAutocert frm04 frmStampaAutocertAlbo "
    u"frmStampaAutocertPrat frmsigillo frmStampaTimbri frmFPC frmFiltroFPC "
    // Trainees
    u"frm12 RicPrat pratreca frmDatiPrat frmDatiPratGest FrmLPrat pratistr domprat selpistr istrprat delibpra "
    u"delibpra2 frm14 frm13 NotPrati relprat esitorel controllo frmStampaControlliPraticanti frm16 FrmCambioStudio "
    u"FrmGestCambi frmCalcola frmEsami_Abilitazione frmExportEsami frmStampaEsami frmRequisitiPrat "
    u"frmStatEsamiAbilit frmStampaPratichePrat pratsta "
    // Practices, fee notes, external persons and groups
    u"frmAssociati frmAssociato frmLAsso frmcertasso frmStampaStudiAssociati frmonorari Parcelle selparc frmSimp "
    u"elsimp enti frmlsimp simpsta frmGrup frmComp componenti frmSelRespGrup frmStoricoRespGrup frmRelazGrup "
    u"frmLGrup "
    // Fees
    u"frmQuoteGenerazione frmQuoteParametri frmQuoteDaIscrizione frmQuoteParamGenAutomatica frmQuoteRicerca "
    u"frmQuoteRuolo frmQuoteImporta frmQuoteMora frmQuoteEC frmQuoteMain frmQuoteStampa frmStampaMorosi "
    u"frmQuoteMultiple frmQuoteStampaRicevute frmQuoteStampa2 "
    // Fee files and national bodies
    u"frmQuoteExport frmconcessione frmcomuni listconc frmQuoteRecuperoMav frmQuoteRecuperoExt frmVarAnagTrib "
    u"frmNaturaEnte frmQuoteEsportazioneCNC frmVarStatoEppi frmParametri8 frmParametri13 frmParametri2 "
    u"frmParametri5 frmParametri6 frmParametri4 frmParametri0 frmParametri1 frmParametri16 frmParametri15 "
    u"frmParametri12 frmAlboUnicoAna frmParametri9 frmParametri11 frmParametri14 "
    // Protocol
    u"frmProtRegistrazione frmProtMenu frmProtCorrispondenti frmProtAggGruppiStAss frmProtRicCorrispondente "
    u"frmProtListe frmProtListaComponenti frmProtRicComponenti frmProtListaGenerazione frmProtElimina "
    u"frmProtContenuti frmProtSelContenuti frmProtWorkflow frmProtNote frmMezziSpedizione frmProtUO frmScan "
    u"frmScanner frmPagine "
    u"frmDocumenti frmEmail frmAllegati frmProtStampa frmProtParametri frmFascicoli frmDelibRegistrazione "
    u"frmDelibContenuti "
    u"frmDelibSelContenuti "
    // Letters
    u"frmStampaLettere frmStampeMultiple "
    // Mail
    u"frmVekMailFax frmSpedizione frmDatiRecenti frmStampaMailFax frmEditorHTML frmAggiungiDestinatari frmRubrica "
    // Labels and cards
    u"frmetic frmetch3 frmetch4 frmetch frmetch2 frmStampaDistinta frmetch1 frmTesseriniGest frmTesserino "
    u"frmTesseriniStampa "
    // Unloading and exports
    u"frmUnloadData frmUnloadDataPrat frmTiravel frmTiravelPrat frmEsportazioneAlboUnico frmExport818 "
    // Online service
    u"frmSorvane ";

} // namespace

// The reference stays valid until the program ends, so callers may keep it without a copy. The
// names come in the order of the literal, which is by subject and not by alphabet.
const QStringList &nomiDiFinestra()
{
    // Being static, the list is built once, at the first call, and later calls only return it. The
    // literal ends with a space, which leaves an empty part after the last name; SkipEmptyParts
    // drops it, so an empty text never counts as a window. A doubled space between two names would
    // do no harm either.
    static const QStringList elenco = QStringView(nomi).toString().split(u' ', Qt::SkipEmptyParts);
    return elenco;
}

// Compares whole names and minds upper and lower case: frmMain is found, frmmain is not. The case
// has to count, because titolo and scegli are names just as FrmLPrat is. The search goes through
// the list from the start.
bool nomeDiFinestra(const QString &nome)
{
    return nomiDiFinestra().contains(nome);
}
