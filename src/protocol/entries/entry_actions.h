#pragma once

#include "protocol/service/entry_checks.h"

// What is done to a saved entry besides modifying it.
namespace Protocollo {

inline const QString erroreMicroREI = u"Attenzione, errore su protocollatore MicroREI. Inserimento annullato!"_s;

// It names a party in the way this office does; the others can only be looked at.
bool conParte(const Sessione &sessione, const Voce &voce);
// Some operators get at the attachments and pages of their own entries only.
bool documentiAccessibili(const Utente &utente, const Voce &voce);
void controllaModificabile(const Sessione &sessione, const Voce &voce, const Regime &regime);
void controllaAnnullabile(const Sessione &sessione, const Voce &voce, const Regime &regime);
// Annuls it, or makes an annulled one valid again; refuses when somebody else has just done so.
void annullaVoce(const Sessione &sessione, const Voce &voce, const QString &motivo);

// The caller has locked the entry. Nobody is notified twice.
void salvaAnnotazioni(const Sessione &sessione, const Chiave &chiave, const std::optional<QString> &annotazioni,
                      const QStringList &daNotificare);
QStringList operatoriNotificati(Database &db, const Chiave &chiave);
bool MarcaNotificheLette(const Sessione &sessione, const Chiave &chiave); // False when the user had none

// "allegati" or "Image": whether the entry has such files.
void impostaSegno(Database &db, const Chiave &chiave, const QString &colonna, bool presenti);
// In the first year of the single numbering some pages were stored under January.
void riprendiPagineDiGennaio(const Sessione &sessione, const Chiave &chiave);

} // namespace Protocollo
