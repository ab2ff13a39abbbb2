/*
 * Checks whether a saved entry may still be touched and carries out the changes made outside the
 * card: annulling, notes, notifications, file flags and stray pages. annullaVoce and
 * salvaAnnotazioni write the entry and its log inside one transaction, confirmed as the last step,
 * so that neither is kept without the other. The age checks are separate functions, which
 * annullaVoce does not call itself: the caller has to run them first.
 */
#include "protocol/entries/entry_actions.h"

#include "core/setting_names.h"
#include "protocol/service/folders.h"
#include "protocol/service/logs.h"
#include "protocol/service/numbering.h"
#include "protocol/service/page_images.h"

namespace Protocollo {

namespace {

bool piuVecchiaDi(const Sessione &sessione, const Voce &voce, int anni)
{
    // An entry exactly anni years old does not count as older yet; it does from the next day. One
    // without a valid date is never too old.
    return voce.dt_protocollo.isValid() && voce.dt_protocollo.addYears(anni) < sessione.dialogo.oggi();
}

void cambiaAnnotazioni(const Sessione &sessione, const Chiave &chiave, const QString &annotazioni)
{
    // The state before the change must be read ahead of the update, since the log of modifications
    // is built from the difference between the two copies.
    const Voce prima = Voce::leggi(sessione, chiave);
    Voce dopo = prima;
    dopo.note_ext = annotazioni;
    // Saving the same text again leaves no modification in the log, but the activity below is
    // recorded all the same.
    if (const QString modifiche = PreparaModifiche(sessione, prima, dopo); !modifiche.isEmpty())
        RegProtModifica(sessione, chiave, modifiche);
    sessione.db.aggiorna(chiave.tabella(), {{u"note_ext"_s, testoONull(annotazioni)}}, chiave.dove());
    RegProtAttivita(sessione, chiave, u"Modificato il contenuto del campo annotazioni"_s);
}

} // namespace

bool conParte(const Sessione &sessione, const Voce &voce)
{
    return !voce.corrispondente.tipo.isEmpty() || sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1;
}

bool documentiAccessibili(const Utente &utente, const Voce &voce)
{
    // An entry whose user is "*" is open to everybody; otherwise the codes are compared without
    // regard to case.
    return voce.nuova || !utente.soloProprie || voce.cd_utente == u"*"
           || voce.cd_utente.compare(utente.codice, Qt::CaseInsensitive) == 0;
}

void controllaModificabile(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    // The limits hold only under the informatico regime: ten years for a modification here, one
    // year for annulling below.
    if (!regime.informatico())
        return;
    controllaGiornoModifica(sessione);
    esigi(!piuVecchiaDi(sessione, voce, 10),
          u"Non è consentito la modifica di un protocollo decorsi dieci anni dall'inserimento!"_s);
}

void controllaAnnullabile(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    esigi(!regime.informatico() || !piuVecchiaDi(sessione, voce, 1),
          u"Non è consentito l'annullamento di un protocollo decorso un anno dall'inserimento!"_s);
}

void annullaVoce(const Sessione &sessione, const Voce &voce, const QString &motivo)
{
    const Chiave &chiave = voce.chiave;
    // Declared before the transaction, so it is destroyed after it: the record stays locked until
    // the transaction is over.
    const BloccoRecord blocco(sessione.db, chiave.tabella(), chiaveBlocco(chiave));
    Transazione transazione(sessione.db);
    // The user decided by the copy on the screen. Reading again under the lock shows whether
    // annullato or dataora has changed since; without this, a second desk could flip a state it
    // had never seen.
    const Voce attuale = Voce::leggi(sessione, chiave);
    esigi(attuale.annullato == voce.annullato && attuale.dataora == voce.dataora,
          u"Il protocollo è stato cambiato nel frattempo da un altro utente!"_s);
    sessione.db.aggiorna(chiave.tabella(), {{u"annullato"_s, !voce.annullato}}, chiave.dove());
    // voce still holds the old state, so true here means that the entry has just been made valid
    // again, and motivo is left out.
    RegProtModifica(sessione, chiave,
                    u"PROTOCOLLO "_s + (voce.annullato ? u" RIATTIVATO"_s : u" ANNULLATO: "_s + motivo));
    transazione.conferma();
}

void salvaAnnotazioni(const Sessione &sessione, const Chiave &chiave, const std::optional<QString> &annotazioni,
                      const QStringList &daNotificare)
{
    Transazione transazione(sessione.db);
    // No value means that the notes were not touched; an empty string is a value and does replace
    // them.
    if (annotazioni)
        cambiaAnnotazioni(sessione, chiave, *annotazioni);
    for (const QString &operatore : daNotificare)
        RegProtAttivita(sessione, chiave, u"Notifica generata dall'operatore "_s + sessione.utente.codice, operatore,
                        true);
    transazione.conferma();
}

QStringList operatoriNotificati(Database &db, const Chiave &chiave)
{
    // Read notifications count too: any non-empty cd_notifica qualifies, both the S of a waiting
    // one and the L that MarcaNotificheLette puts in its place.
    const Condizione dove = chiave.doveConTipo();
    QStringList operatori;
    for (const Riga &riga :
         db.righe(u"SELECT cd_utente FROM prot_reg_att WHERE cd_notifica <> '' AND "_s + dove.testo, dove.valori))
        operatori << riga.testo(0);
    return operatori;
}

bool MarcaNotificheLette(const Sessione &sessione, const Chiave &chiave)
{
    const Condizione sue{u" AND cd_notifica = 'S' AND cd_utente = ?"_s, {sessione.utente.codice}};
    // A second call finds no S left, changes no row and returns false.
    return sessione.db.aggiorna(u"prot_reg_att"_s, {{u"cd_notifica"_s, u"L"_s}}, chiave.doveConTipo() + sue) > 0;
}

void impostaSegno(Database &db, const Chiave &chiave, const QString &colonna, bool presenti)
{
    db.aggiorna(chiave.tabella(), {{colonna, presenti}}, chiave.dove());
}

void riprendiPagineDiGennaio(const Sessione &sessione, const Chiave &chiave)
{
    // Only keys without a month, in the year the single numbering began, can have pages left under
    // January.
    if (chiave.mese != 0 || chiave.anno != sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica))
        return;
    const Chiave gennaio{chiave.anno, 1, chiave.numero, chiave.tipo};
    // Only the front of each path is exchanged. If the January base has 40 characters, whatever
    // follows them is put unchanged behind the new base. QFile::rename does not overwrite, so a
    // page already in place is kept.
    const qsizetype inizio = CalcolaPercorso(sessione, gennaio).size();
    for (const QString &pagina : cVekscan(sessione, gennaio).pagine())
        QFile::rename(pagina, CalcolaPercorso(sessione, chiave) + pagina.mid(inizio)); // one that can't stays there
}

} // namespace Protocollo
