#pragma once

#include "core/settings.h"

// Every setting of the register. Only sources include this list: it changes often.
namespace Impostazioni {

// unattended tasks; note: task keywords (SincronizzaSorvane) and IdAccount= with the account that mails the report
inline constexpr Intera AggiornamentiAutomatici{u"AggiornamentiAutomatici"};
// date and time of the run: marker: external supervisors of trainees already updated
inline constexpr Presenza AggiornaProfPraticanti{u"AggiornaProfPraticanti"};
// consent lists offer each profile a second time with residence mandatory (ID + 1000000)
inline constexpr Logica AggiungiProfiloPrivacyResidenza{u"AggiungiProfiloPrivacyResidenza"};
// register search shows the roll-of-honour button
inline constexpr Logica AlboOnore{u"AlboOnore"};
// 0 off, else on: MERIDANT: notices to the national unified register are queued
inline constexpr Intera AlboUnico{u"AlboUnico"};
// access code: allows a notice whose registration date differs from the national one
inline constexpr Testuale AlboUnicoAutorizzazione{u"AlboUnicoAutorizzazione"};
// note: options of the last tax-registry export (FlagCPI, FlagSS, <FlagEA>, <Intermediario>, <Email>)
inline constexpr Testuale AnagrafeTributariaParam{u"AnagrafeTributariaParam"};
// a year: from this year IN and OUT entries are numbered through the year (mese 0)
inline constexpr Intera AnnoProtocolloNumerazioneUnica{u"AnnoProtocolloNumerazioneUnica", 2004};
// edition code, lower case: register application the database belongs to
inline constexpr Testuale AppName{u"AppName"};
// section B numbers above 10000 are shown and unloaded less 10000
inline constexpr Logica ArchAltraNumSezioneB{u"ArchAltraNumSezioneB"};
// 1 yes, 0 no: answer and marker: 81/08 qualification given to holders of 494/96
inline constexpr Logica AssegnazioneLegge8108{u"AssegnazioneLegge8108"};
// note = name of activity kind 1: its own column in unloadings; a note beginning Autocertificazion adds the search list
inline constexpr Presenza AttivitaAggiuntiva1{u"AttivitaAggiuntiva1"};
// the same for activity kind 2 (column only)
inline constexpr Presenza AttivitaAggiuntiva2{u"AttivitaAggiuntiva2"};
// the same for activity kind 3 (column only)
inline constexpr Presenza AttivitaAggiuntiva3{u"AttivitaAggiuntiva3"};
// the same for activity kind 4 (column only)
inline constexpr Presenza AttivitaAggiuntiva4{u"AttivitaAggiuntiva4"};
// above 0: on: letters and multiple prints offer protocol registration and sending
inline constexpr Intera AutomazioneProtEmail{u"AutomazioneProtEmail"};
// negative or no number: no warnings: days ahead for warnings about the end of traineeships
inline constexpr Intera AvvisoScadenzaPraticantiGG{u"AvvisoScadenzaPraticantiGG", -1};
// colour: background of a member's contacts without consent row
inline constexpr Intera BackColorNoPcy{u"BackColorNoPcy"};
// colour: background of a contact whose consent is refused
inline constexpr Intera BackColorPcy{u"BackColorPcy"};
// -1 rule of the edition, 0 no, else yes: length of traineeship counted in days
inline constexpr Intera CalcoloInGiorniScadenzaPratica{u"CalcoloInGiorniScadenzaPratica", -1};
// -1 rule of the edition, 0 no, else yes: length of traineeship counted in 30-day months
inline constexpr Intera CalcoloInMesiScadenzaPratica{u"CalcoloInMesiScadenzaPratica", -1};
// the archive-position list of a protocol entry offers the values in use
inline constexpr Logica CaricaComboArchivio{u"CaricaComboArchivio"};
// page images are filed in yearly folders
inline constexpr Presenza CartellaImmaginiAnnuale{u"CartellaImmaginiAnnuale"};
// column of ragioniere that holds the mobile number
inline constexpr Testuale Cellulare{u"Cellulare"};
// access code: who has it as DEBUG in the section DU of his workstation works in the support mode
inline constexpr Testuale CodiceAssistenza{u"CodiceAssistenza"};
// MAV results: code type 3 holds the tax code as debtor code
inline constexpr Logica CodiceClienteDebitore{u"CodiceClienteDebitore"};
// surnames and names in capitals: written by the update, read by nothing
inline constexpr Logica CognomiNomiMaiuscoli{u"CognomiNomiMaiuscoli", true};
// https address of the preservation service; empty: nothing is sent
inline constexpr Testuale ConservazioneIndirizzo{u"ConservazioneIndirizzo"};
// MERIDANT: always on: end of traineeship moves off Sundays and public holidays
inline constexpr Logica ControlloFestivitaScadenzaPratica{u"ControlloFestivitaScadenzaPratica"};
// date and time of the run: marker: section numbers already copied (FALCORIN, QUINTAVE)
inline constexpr Presenza CopiaNrCollegioInNrSezione{u"CopiaNrCollegioInNrSezione"};
// registration-year dues: "Inserisci anche la quota pagata" starts ticked; stored when changed
inline constexpr Logica CreaQuotaIscrizionePagata{u"CreaQuotaIscrizionePagata"};
// registration-year dues: "Non contabilizzare le quote generate" starts ticked; stored when changed
inline constexpr Logica CreaQuotaNoContabilita{u"CreaQuotaNoContabilita"};
// check of postcode, municipality and province
inline constexpr Intera CtrlCapComuneProv{u"CtrlCapComuneProv"};
// yyyymmddhhnn: date of the reference database last applied
inline constexpr Testuale DataBrunnak{u"DataBrunnak"};
// first day of the electronic protocol register
inline constexpr DataInNota DataProtocolloInformatico{u"ProtocolloInformatico"};
// publication of a disciplinary measure stops at its end date
inline constexpr Logica DataFinePubblicazione{u"DataFinePubblicazione"};
// register print abbreviates declared professional data
inline constexpr Logica DatiProfAbbreviati{u"DatiProfAbbreviati"};
// data version of the database: a program opens only its own (note: text of the last step, read by nothing)
inline constexpr Testuale DBVersione{u"DBVersione"};
// SOLVARIS: unloading adds the column Denominazione Studio
inline constexpr Logica DenominazioneStudio{u"DenominazioneStudio"};
// days, also negative: added to the computed end of traineeship
inline constexpr Intera DifferenzaInGiorniScadenzaPratica{u"DifferenzaInGiorniScadenzaPratica"};
// note containing TipoDisciplinareSO: with that note: procedure types have a code
inline constexpr Logica Disciplinare{u"Disciplinare"};
// an archived document may stay modifiable
inline constexpr Logica DocumentiModifica{u"DocumentiModifica"};
// labels can be printed directly
inline constexpr Logica EDEtichetteDirette{u"EDEtichetteDirette"};
// direct labels: labels across
inline constexpr Intera EDEtichetteOrizzontale{u"EDEtichetteOrizzontale", 3};
// direct labels: labels down
inline constexpr Intera EDEtichetteVerticale{u"EDEtichetteVerticale", 8};
// pattern with wildcards: direct labels: printer font
inline constexpr Testuale EDFontName{u"EDFontName"};
// direct labels: font size
inline constexpr Intera EDFontSize{u"EDFontSize", 10};
// length in twips, or ending in cm or ": direct labels: left margin
inline constexpr Lunghezza EDMargineSx{u"EDMargineSx", 0};
// as EDMargineSx: direct labels: top margin
inline constexpr Lunghezza EDMargineTop{u"EDMargineTop", 0};
// as EDMargineSx: direct labels: horizontal pitch
inline constexpr Lunghezza EDPassoOrizzontale{u"EDPassoOrizzontale", 5880};
// direct labels: vertical pitch (row name so spelled; the property is EDPassoVerticale)
inline constexpr Lunghezza EDPassoVerrticale{u"EDPassoVerrticale", 2160};
// contacts window does not colour by consents
inline constexpr Logica EscludiControlloPrivacy{u"EscludiControlloPrivacy"};
// register print leaves out full-time teachers
inline constexpr Logica EscludiProfessori{u"EscludiProfessori"};
// labels write "Egr." or "Gent." before the title
inline constexpr Logica EtichetteEgrGent{u"EtichetteEgrGent", true};
// number pattern: member's registration number on labels
inline constexpr Testuale EtichetteFormatIscrizioneAlbo{u"EtichetteFormatIscrizioneAlbo"};
// number pattern: trainee's registration number on labels
inline constexpr Testuale EtichetteFormatIscrizionePraticanti{u"EtichetteFormatIscrizionePraticanti"};
// the client of the fax server; it takes the arguments of HylaFAX's sendfax
inline constexpr Testuale FaxComando{u"FaxComando", u"sendfax"};
// name of the fax server
inline constexpr Testuale FaxServer{u"FaxServer"};
// key of the training library that older versions used: no effect
inline constexpr Testuale FpcChiave{u"FpcChiave"};
// note = path of the continuing-training database
inline constexpr Nota FpcDB{u"FpcDB"};
// label: older sending window: adds a line with the date to the queued text
inline constexpr Testuale frmSpedizioneAggiungiData{u"frmSpedizioneAggiungiData"};
// label: older sending window: adds the time after the date
inline constexpr Testuale frmSpedizioneAggiungiOra{u"frmSpedizioneAggiungiOra"};
// label: older sending window: adds the line "sent by"
inline constexpr Testuale frmSpedizioneAggiungiSpeditoDa{u"frmSpedizioneAggiungiSpeditoDa"};
// multiple prints: consent profile locked at "(stampa tutti i dati)"
inline constexpr Presenza frmStampeMultiplePrivacyBloccata{u"frmStampeMultiplePrivacyBloccata"};
// label: adds the date to the logged body of a sending
inline constexpr Testuale frmVekMailFaxAggiungiData{u"frmVekMailFaxAggiungiData"};
// label: adds the time after the date
inline constexpr Testuale frmVekMailFaxAggiungiOra{u"frmVekMailFaxAggiungiOra"};
// label: adds the sender's user code
inline constexpr Testuale frmVekMailFaxAggiungiSpeditoDa{u"frmVekMailFaxAggiungiSpeditoDa"};
// multiple collection: "Genera un flusso per la contabilità" starts ticked
inline constexpr Logica GeneraFlussoCoGe{u"GeneraFlussoCoGe"};
// seniority columns in searches and in the member print row
inline constexpr Logica GestioneAnzianita{u"GestioneAnzianita"};
// mailboxes are read through the alternative IMAP client: there is only one, so it has no effect
inline constexpr Logica ImapDotNet{u"ImapDotNet"};
// page-image names without the month
inline constexpr Presenza ImmaginiSenzaMese{u"ImmaginiSenzaMese"};
// register print: tax-code heading
inline constexpr Logica IntestaCodiceFiscale{u"IntestaCodiceFiscale"};
// register print: heading names the chosen register
inline constexpr Logica IntestaNrAlbo{u"IntestaNrAlbo"};
// address,port of a mail and fax server; nothing in these programs asks for it
inline constexpr Testuale MailFaxServerIP{u"MailFaxServerIP"};
// SOLVARIS: unloading adds the column Mandamento
inline constexpr Logica MandamentoResidenza{u"MandamentoResidenza"};
// MAV file: record 50 holds two parts of 55 characters
inline constexpr Presenza MavRiga50Stringa55{u"MavRiga50Stringa55"};
// above 0: on: with the next one: disposition number read from record 59
inline constexpr Intera MavRiga59ColonnaNumeroDisposizione{u"MavRiga59ColonnaNumeroDisposizione"};
// which record 59: record 59 of a MAV result that holds the disposition number
inline constexpr Intera MavRiga59LineaNumeroDisposizione{u"MavRiga59LineaNumeroDisposizione"};
// 0 oldest due first, 1 from the MAV's due backwards: how a MAV payment is spread over open dues
inline constexpr Intera MetodoRecuperoMav{u"MetodoRecuperoMav"};
// card numbers can be typed
inline constexpr Logica ModificaNumeroTesserino{u"ModificaNumeroTesserino"};
// late fees: penalty steps and legal interest on dues paid late
inline constexpr Logica MorePagamentiInRitardo{u"MorePagamentiInRitardo"};
// NEBROVA: stored as 1: late fee is a percentage
inline constexpr Logica MorePercentuale{u"MorePercentuale"};
// payments get receipt numbers; the payment channel becomes compulsory
inline constexpr Logica NumeratoreRicevute{u"NumeratoreRicevute"};
// 1 one number per subject, day and kind; 0 yearly sequence: how receipts are numbered
inline constexpr Logica NumeratoreRicevutePerData{u"NumeratoreRicevutePerData"};
// registration numbers are unique across registers
inline constexpr Logica NumerazioneUnicaNrAlbo{u"NumerazioneUnicaNrAlbo"};
// 1 one numbering, 0 per section: DORVALIS, KELVANTO: numbering of trainees
inline constexpr Logica NumerazioneUnicaPratODC{u"NumerazioneUnicaPratODC"};
// multiple prints offered in the register search and, in LUMERADO, in the trainee menu
inline constexpr Logica OperazioniMultiple{u"OperazioniMultiple"};
// certified addresses are told apart by "activated" (search, reminders, INI-PEC export)
inline constexpr Logica PecQza04{u"PecQza04"};
// protocol offers the multiple insertion
inline constexpr Presenza ProtInserimentoMultiplo{u"ProtInserimentoMultiplo"};
// IdAccount of the sent-mail database; 0 none: account that mails the notice of registration
inline constexpr Intera ProtocolloAccountNotifiche{u"ProtocolloAccountNotifiche"};
// protocol menu shows the predefined subjects
inline constexpr Logica ProtocolloAnnotazioni{u"ProtocolloAnnotazioni"};
// manual annotations and notifications; note = user codes allowed, one a line
inline constexpr Intera ProtocolloAnnotazioniExt{u"ProtocolloAnnotazioniExt"};
// 0 list, 1 topic tree, 2 also assigned from the tree, 3 also searched by it: topics in levels
inline constexpr Intera ProtocolloArgomentiMultilivello{u"ProtocolloArgomentiMultilivello", 0, 0, 3};
// caption: custom field of a protocol entry; note = its length (50 when not above 0)
inline constexpr Testuale ProtocolloCampoPersonalizzato{u"ProtocolloCampoPersonalizzato"};
// 0: only on "&Ricerca": the correspondent picker fills its list at once
inline constexpr Intera ProtocolloCaricaCorrispondenti{u"ProtocolloCaricaCorrispondenti", 1};
// hidden protocol settings panel and hidden buttons; same purpose as ProtocolloCodiceManutenzione
inline constexpr Testuale ProtocolloCodiceAccesso{u"ProtocolloCodiceAccesso"};
// party of an entry in change unlocked; same purpose as ProtocolloCodiceModificaCorrispondente
inline constexpr Testuale ProtocolloCodiceAnagrafica{u"ProtocolloCodiceAnagrafica"};
// access code: catch-up button of an entry; same purpose as ProtocolloCodiceRecupero
inline constexpr Testuale ProtocolloCodiceArretrato{u"ProtocolloCodiceArretrato"};
// access code: export of entries with documents
inline constexpr Testuale ProtocolloCodiceEsportazione{u"ProtocolloCodiceEsportazione"};
// access code: protocol maintenance: electronic register on, party unlocked, export of entries
inline constexpr Testuale ProtocolloCodiceManutenzione{u"ProtocolloCodiceManutenzione"};
// access code: second code of the button that changes the correspondent
inline constexpr Testuale ProtocolloCodiceModificaCorrispondente{u"ProtocolloCodiceModificaCorrispondente"};
// access code: catch-up mode: numbers and dates typed by hand
inline constexpr Testuale ProtocolloCodiceRecupero{u"ProtocolloCodiceRecupero"};
// the day on which a user allowed new entries although a daily register was not sent: no check needs it
inline constexpr Testuale ProtocolloDataTmpBypass{u"ProtocolloDataTmpBypass"};
// above 0: on: a file taken from the intake folder is deleted once its entry is saved
inline constexpr Intera ProtocolloEliminaFileDopoConferma{u"ProtocolloEliminaFileDopoConferma"};
// 0 off, -1 on, n on with label format n: protocol labels are printed through the word processor
inline constexpr Intera ProtocolloEtichetteWord{u"ProtocolloEtichetteWord"};
// forced to 1 once prot_reg_fascicoli has rows: an entry may belong to several files
inline constexpr Logica ProtocolloFascicoliMultipli{u"ProtocolloFascicoliMultipli"};
// electronic protocol register; note = date of the first daily register (property DataProtocolloInformatico)
inline constexpr Intera ProtocolloInformatico{u"ProtocolloInformatico", 0, 0, 2};
// 0 no button, 1 mailto link, 2 EML draft: mail button of a protocol entry
inline constexpr Intera ProtocolloMailto{u"ProtocolloMailto"};
// 1 on: parties are typed as free text, no party records
inline constexpr Intera ProtocolloNoCorrispondenti{u"ProtocolloNoCorrispondenti"};
// 1 on: a new entry shows its probable number
inline constexpr Intera ProtocolloNumeroSuccessivo{u"ProtocolloNumeroSuccessivo"};
// Valore ".": note = folder of message files to register as incoming
inline constexpr Nota ProtocolloPercorsoI{u"ProtocolloPercorsoI"};
// containing Annotazioni: changes of annotations go to the change log
inline constexpr Testuale ProtocolloRegVarAgg{u"ProtocolloRegVarAgg"};
// the daily register of the current day may be produced
inline constexpr Logica ProtocolloRgpOggi{u"ProtocolloRgpOggi", true};
// written by a restore, once for each sequence, "ProtocolloRipristino 2026/0/IN": the last number that the office had
// given; note: the one with which it goes on, as the user says. "ProtocolloRipristino 2026/0/IN?": there may be more
inline constexpr QStringView ProtocolloRipristino = u"ProtocolloRipristino";
// 0 none, 1 automatic, 2 manual: scanning in the protocol entry and document archive
inline constexpr Intera ProtocolloScanner{u"ProtocolloScanner", 0, 0, 2};
// protocol stamp on PDF and EML files; note: text after the tag <DatiAgg>
inline constexpr Testuale ProtocolloSegnatura{u"ProtocolloSegnatura"};
// which protocol entries ordinary users see
inline constexpr Intera ProtocolloSicurezza{u"ProtocolloSicurezza", 0, 0, 2};
// register mark after the number in stamps
inline constexpr Testuale ProtocolloSigla{u"ProtocolloSigla"};
// organisational units in use from this day
inline constexpr Testuale ProtocolloUnitaOrganizzative{u"ProtocolloUnitaOrganizzative"};
// not 0: on: workflows of protocol entries with notifications to their users
inline constexpr Intera ProtocolloWorkflow{u"ProtocolloWorkflow"};
// 0 none, -1 all, n lists of up to n members: lists written out on the register print
inline constexpr Intera ProtSviluppoListe{u"ProtSviluppoListe", -1};
// stored by the export: tax-registry export includes suspensions for arrears
inline constexpr Logica PubblicaMorositaSosp{u"PubblicaMorositaSosp"};
// which disciplinary measures are published and printed
inline constexpr Intera PubblicazioneDisciplina{u"PubblicazioneDisciplina", 0, 0, 6};
// customer VEK: note = connection text of the outside accounting database
inline constexpr Nota QuastrelWinTopConn{u"QuastrelWinTopConn"};
// SOLVARIS: unloading takes other data from questionnaire answers
inline constexpr Logica Questionario2K{u"Questionario2K"};
// stored by its check box: account statement lists the newest year first
inline constexpr Logica QuoteOrdinamentoInverso{u"QuoteOrdinamentoInverso"};
// access code: deletion of the last RegIndE communication
inline constexpr Testuale RegIndECodiceManutenzione{u"RegIndECodiceManutenzione"};
// the day of the older copy that this register is, until somebody has been told
inline constexpr QStringView RegistroRimesso = u"RegistroRimesso";
// "RegistroVisto DESK": its last mark, as seconds since 1970. Alone: when the register was put back; note: its name
inline constexpr QStringView RegistroVisto = u"RegistroVisto";
// trainees: four semester attestations in record and search
inline constexpr Logica RelazioniSemestraliPraticanti{u"RelazioniSemestraliPraticanti"};
// ID cards: San Marino birth place and tax code
inline constexpr Logica SanMarino{u"SanMarino"};
// not in DORVALIS, TESSAVORNE: trainee reports fall due yearly, not every six months
inline constexpr Logica ScadRelazPratAnnuale{u"ScadRelazPratAnnuale"};
// random draw in search and selection
inline constexpr Logica SelezioneSorteggio{u"SelezioneSorteggio"};
// LUMERADO: separator between a member's instruments in the unloading
inline constexpr Testuale SepStrumentazione{u"SepStrumentazione"};
// 1 Prima/Seconda, 2 1°/2° Sessione, else free text: exam session list
inline constexpr Intera SessioneAbilitazioneTipo{u"SessioneAbilitazioneTipo"};
// customer QZA-01: note = path of the outside database with e-mail history
inline constexpr Nota SincroDB{u"SincroDB"};
// address of the maker's update site; empty: no check
inline constexpr Testuale SitoAggiornamenti{u"SitoAggiornamenti"};
// qualification data come from the sectors only; SOLVARIS unloading hides "Abilitazione Profess."
inline constexpr Logica SoloAbilitazione328{u"SoloAbilitazione328"};
// 0 off, else on: online service in use; note: tag <AltreAbilitazioni> S, P or C (DORVALIS)
inline constexpr Intera Sorvane{u"Sorvane"};
// secrets: the two AES-256 keys, in hexadecimal, and the fixed parameter of the login into a member's area
inline constexpr Testuale SorvaneChiave1{u"SorvaneChiave1"};
inline constexpr Testuale SorvaneChiave2{u"SorvaneChiave2"};
inline constexpr Testuale SorvaneVekParam{u"SorvaneVekParam"};
// secrets: ODBC connection texts of the online service's directory, of its fallback and of its two servers
inline constexpr Testuale SorvaneCnnDirectory{u"SorvaneCnnDirectory"};
inline constexpr Testuale SorvaneCnnRiserva{u"SorvaneCnnRiserva"};
inline constexpr Testuale SorvaneCnnServer1{u"SorvaneCnnServer1"};
inline constexpr Testuale SorvaneCnnServer2{u"SorvaneCnnServer2"};
// written by a restore: what the service counts as fetched may be missing here
inline constexpr QStringView SorvaneDopoRipristino = u"SorvaneDopoRipristino";
// FTP site of the online service's photos: the database servers that are one too (separated by ";"), the host for the
// others, the port and, as secrets, the login
inline constexpr Testuale SorvaneFtpServerNoti{u"SorvaneFtpServerNoti"};
inline constexpr Testuale SorvaneFtpHost{u"SorvaneFtpHost"};
inline constexpr Intera SorvaneFtpPorta{u"SorvaneFtpPorta", 52473};
inline constexpr Testuale SorvaneFtpUtente{u"SorvaneFtpUtente"};
inline constexpr Testuale SorvaneFtpPassword{u"SorvaneFtpPassword"};
// the same for the two internal sites of the support
inline constexpr Testuale SorvaneFtpInternoHost{u"SorvaneFtpInternoHost"};
inline constexpr Intera SorvaneFtpInternoPorta{u"SorvaneFtpInternoPorta", 21};
inline constexpr Testuale SorvaneFtpInternoUtente{u"SorvaneFtpInternoUtente"};
inline constexpr Testuale SorvaneFtpInternoPassword{u"SorvaneFtpInternoPassword"};
inline constexpr Testuale SorvaneFtpInterno2Host{u"SorvaneFtpInterno2Host"};
inline constexpr Intera SorvaneFtpInterno2Porta{u"SorvaneFtpInterno2Porta", 21};
inline constexpr Testuale SorvaneFtpInterno2Utente{u"SorvaneFtpInterno2Utente"};
inline constexpr Testuale SorvaneFtpInterno2Password{u"SorvaneFtpInterno2Password"};
// web addresses of the online service: the public site (https://...), and the two internal ones of the support
inline constexpr Testuale SorvaneSitoPubblico{u"SorvaneSitoPubblico"};
inline constexpr Testuale SorvaneSitoInterno{u"SorvaneSitoInterno"};
inline constexpr Testuale SorvaneSitoInterno2{u"SorvaneSitoInterno2"};
// suspensions count from their effective date, not from the day of the decision
inline constexpr Logica SospensioniPerDataDecorrenza{u"SospensioniPerDataDecorrenza"};
// 2: suffix "Stp": companies in the register print
inline constexpr Intera StampaAlboStudiAssociatiSTP{u"StampaAlboStudiAssociatiSTP"};
// printed list of sent messages masks the e-mail addresses
inline constexpr Presenza StampaMailFaxOscuraEmail{u"StampaMailFaxOscuraEmail"};
// printers that write the magnetic stripe of ID cards, separated by ";"; note: those that don't
inline constexpr Testuale StampantiTesserini{u"StampantiTesserini"};
// print queries leave out address and contacts of the practice
inline constexpr Logica StudioAssociatoSenzaRecapiti{u"StudioAssociatoSenzaRecapiti"};
// note = work folder of the label data files
inline constexpr Nota TempAlternativa{u"TempAlternativa"};
// NEBROVA: publication periods in dati, as <measure>unit count (a or y, m or M, g or d)
inline constexpr Testuale TipiProvvedimento{u"TipiProvvedimento"};
// code of tb_tip_pagamento: payment kind preselected for MAV results
inline constexpr Testuale TipoPagamentoMav{u"TipoPagamentoMav", u"4"};
// payment kind preselected for registration-year dues; stored when changed
inline constexpr Testuale TipoPagamentoQuotaIscrizione{u"TipoPagamentoQuotaIscrizione"};
// 1 by tax code: how MAV debtors are recognised
inline constexpr Intera TipoRiconoscimentoMAV{u"TipoRiconoscimentoMAV"};
// code of tb_tip_versamento: channel preselected for the rate Intera
inline constexpr Testuale TipoVersamentoQuotaIscrizioneIntera{u"TipoVersamentoQuotaIscrizioneIntera"};
// code of tb_tip_versamento: channel preselected for the rate Ridotta
inline constexpr Testuale TipoVersamentoQuotaIscrizioneRidotta{u"TipoVersamentoQuotaIscrizioneRidotta"};
// code of tb_tip_versamento: channel preselected for the rate Senior
inline constexpr Testuale TipoVersamentoQuotaIscrizioneSenior{u"TipoVersamentoQuotaIscrizioneSenior"};
// code of tb_tip_versamento: channel preselected for the rate Zero
inline constexpr Testuale TipoVersamentoQuotaIscrizioneZero{u"TipoVersamentoQuotaIscrizioneZero"};
// code of titolo_studio, above 0: preselected for a new title of study
inline constexpr Intera TitoloStudioDefault{u"TitoloStudioDefault"};
// note = the last day for which what time changes by itself was written: states, council offices
inline constexpr DataInNota UltimoGiorno{u"UltimoGiorno"};
// "UltimoRichiedenteC" of members, "...P" of trainees: the lowest key that an applicant has had
inline constexpr QStringView UltimoRichiedente = u"UltimoRichiedente";
// 0: none: database update works without a transaction
inline constexpr Testuale UsaTransazione{u"UsaTransazione"};
// the older main window is used
inline constexpr Logica VecchioMenu{u"VecchioMenu"};
// sections window shows the box "Vecchio Ordinamento"
inline constexpr Logica VecchioOrdinamentoSettori{u"VecchioOrdinamentoSettori"};
// mail and fax sending is on
inline constexpr Logica VekMailFax{u"VekMailFaxDB"};
// path of the sent-mail database
inline constexpr Nota VekMailFaxDB{u"VekMailFaxDB"};

} // namespace Impostazioni
