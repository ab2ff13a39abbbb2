#pragma once

// What an opener wants of the register's pickers, lists and forms: the codes of Passaggio::operazione. A window's own
// kinds, as those of a statistic, stay with it and its menu entry.
namespace Operazioni {

inline const QString SolaLettura = u"V"_s; // of a text or of a record

// of whom is picked (frm00, RicPrat, frmSimp)
inline const QString Scheda = u"I"_s; // opens his record
inline const QString SchedaInModifica = u"M"_s;
inline const QString Certificato = u"C"_s;
inline const QString CertificatoPraticante = u"CP"_s;
inline const QString EstrattoConto = u"GQ"_s;
inline const QString Cariche = u"EL"_s;
inline const QString CaricheConsiglio = u"MC"_s; // the same, from the college's record
inline const QString Scelta = u"GP"_s; // hands him back, as do those that follow
inline const QString SceltaParte = u"PD"_s; // of a disciplinary procedure, or the subject of a fee report
inline const QString SceltaSupervisore = u"RC"_s; // a trainee's, among the members
inline const QString SceltaSupervisoreEsterno = u"PR"_s;
inline const QString SceltaComponente = u"CG"_s; // of a work group
inline const QString SceltaSocio = u"CS"_s; // of a practice or company
inline const QString SceltaSocieta = u"STP"_s; // that has paid
inline const QString SceltaCandidato = u"EA"_s; // for an exam
inline const QString SceltaRichiedente = u"X"_s; // of a trainee's application
inline const QString SceltaExPraticante = u"RP"_s; // who applies to become a member

// new applications
inline const QString DomandaIscrizione = u"NI"_s;
inline const QString DomandaReiscrizione = u"RE"_s;
inline const QString DomandaCancellazione = u"CA"_s;
inline const QString DomandaPassaggio = u"PS"_s; // between Ravi and Elenco Speciale

// applications that are listed
inline const QString DeliberaIscrizione = u"IA"_s;
inline const QString DeliberaIscrizioni = u"IM"_s; // several at once
inline const QString DeliberaCancellazione = u"CC"_s;
inline const QString NotificaDomanda = u"SN"_s;
inline const QString ModificaDomanda = u"MO"_s;
inline const QString EliminaDomanda = u"CP"_s;

// the council's decisions
inline const QString SospensioneIscritto = u"SO"_s;
inline const QString SospensionePratica = u"DS"_s;
inline const QString RevocaSospensione = u"RS"_s; // of either
inline const QString InterruzionePratica = u"IP"_s;
inline const QString RipresaPratica = u"RP"_s;
inline const QString FinePratica = u"FP"_s;
inline const QString EsperienzaFormativa = u"EF"_s; // days of training that count

} // namespace Operazioni
